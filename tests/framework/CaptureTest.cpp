/*
 * Captures a camera's picture, cuts out and saves a part of it, and puts the whole into the
 * device's gallery, once with success and once with failure.
 */
#include <gtest/gtest.h>

#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/Files.h"
#include "framework/CameraRoll.h"
#include "framework/ScreenCapture.h"
#include "player/File.h"

using namespace Orvane;

TEST(CaptureTest, APictureGoesFromTheCameraIntoTheGallery) {
  const auto drawing = engine::MakeDrawing({"Test", 65, 40, true, 1});
  ASSERT_TRUE(drawing);
  engine::World world;
  auto* camera = world.scene().Create("camera")->AddComponent<engine::Camera>();
  camera->backgroundColor = {1, 0.5f, 0, 1};

  ScreenCapture* capture = ScreenCapture::Capture(camera);
  EXPECT_FALSE(capture->IsCaptured());
  // The picture is taken when a frame is drawn, not by the call to Capture.
  world.Step(0, 1);
  ASSERT_TRUE(capture->IsCaptured());
  // The odd width of 65 loses a column.
  EXPECT_EQ(capture->GetTextureWidth(), 64);
  const engine::Color color = capture->GetTexture()->GetPixel(60, 30);
  EXPECT_NEAR(color.r, 1, 0.02f);
  EXPECT_NEAR(color.g, 0.5f, 0.02f);
  // A part that reaches over the edge of the picture.
  capture->Save("part", 50, -2, 21, 10, true);
  // Only 14 of the 21 columns lie inside the picture, yet the part is not clipped to them; it
  // merely becomes even.
  EXPECT_EQ(capture->GetSavedTextureWidth(), 20);
  EXPECT_TRUE(engine::Files::Exists(capture->GetFilePath())) << capture->GetFilePath();

  std::string told;
  CameraRoll* roll = CameraRoll::GetInstance();
  const auto save = [&] {
    roll->SaveTextureInCameraRoll(capture->GetTexture(), [&] { told += "saved "; }, [&] { told += "failed "; });
    for (int i = 0; i < 5; i++) world.Step(0, 1);
    EXPECT_TRUE(roll->IsFinishedSaveTexture());
  };
  save();
  const std::string* scanned = engine::Device::Current().Done(engine::Device::Action::ScanFile);
  ASSERT_TRUE(scanned);
  EXPECT_TRUE(engine::Files::Exists(*scanned));
  // The name is the world's starting time.
  EXPECT_TRUE(scanned->ends_with("/Screenshots/20210101_090000.png")) << *scanned;
  // This is no folder, so no file can be made in it. Saving must still finish, and call the second
  // callback.
  engine::Device::Current().picturesFolder = "/dev/null";
  save();
  EXPECT_EQ(told, "saved failed ");
}

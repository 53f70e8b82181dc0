/*
 * Shows, hides, saves and restores a BlurBase on a 2D camera and reads the result from the camera
 * and its blur effect. Changes take effect as the world steps, so each check follows a few steps.
 */
#include "ui/BlurBase.h"

#include "MenuFixture.h"
#include "engine/Camera.h"
#include "graphics/CameraEffects.h"
#include "graphics/Graphic.h"

using BlurBaseTest = MenuTest;

TEST_F(BlurBaseTest, ComesAndGoesWithTheMenusAboveIt) {
  Camera* camera = Graphic::GetInstance()->Add2DCamera();
  auto* blur = Add<BlurBase>(camera);
  const auto* effect = camera->GetEffect<BlurCameraEffect>();
  world.Step(5, 5);
  EXPECT_FALSE(camera->IsShown());

  blur->Show();
  blur->Hide();
  world.Step(1, 1);
  EXPECT_FALSE(camera->IsShown()) << "hidden before it came";

  // Each part is brought into its range: 300 becomes 255, -5 becomes 0, and an alpha of 2 becomes
  // 1.
  blur->SetColor(300, -5, 128, 2);
  EXPECT_EQ(Color(255, 0, 128, 1), effect->GetColor());
  blur->SetDepth(7);
  blur->Save();
  blur->Show();
  EXPECT_TRUE(blur->IsBusy());
  world.Step(3, 3);
  EXPECT_TRUE(!blur->IsBusy() && camera->IsShown() && effect->enabled());
  blur->SetColor(0, 0, 0, 1);
  blur->SetDepth(9);
  blur->Restore();
  world.Step(2, 2);
  EXPECT_FALSE(camera->IsShown()) << "it was hidden when it was saved";
  EXPECT_EQ(Color(255, 0, 128, 1), effect->GetColor());
  EXPECT_EQ(7, camera->GetDepth());
}

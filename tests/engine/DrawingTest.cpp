/*
 * Draws small scenes on a real device and judges them by the mean colours of regions of the
 * picture read back. Each test starts from a frame cleared to black. Quads, meshes or copies are
 * drawn into it, and TakePicture brings the pixels back for Mean and IsNear. The device is shared
 * by the whole suite, so a test that sets another target sets the screen again before it copies or
 * measures.
 */
#include "Pixels.h"

#include "engine/ContentFolder.h"
#include "engine/Image.h"
#include "engine/Picture.h"
#include "engine/ShaderWarmup.h"
#include "engine/World.h"

#include <filesystem>

namespace engine {
namespace {

class GlDrawingTest : public PictureTest {
 protected:
  void SetUp() override {
    PictureTest::SetUp();
    // A fatal failure in the base class ends only its own SetUp, so without this check a missing
    // device would be used below.
    if (HasFatalFailure()) return;
    drawing->BeginFrame();
    // The depth is cleared too, since the mesh test compares depths and the device still holds
    // what the test before has drawn.
    drawing->Clear(ClearColor | ClearDepth, Color::Black());
  }
};

/// A square of the unit view, -1 to 1.
void AddQuad(std::vector<QuadVertex>& corners, Rect place, const Color& color, uint8_t slot = 0) {
  // The corners run round the square with v rising along y, so the first row of a texture lands at
  // y = -1. The slot is the index into the batch's textures.
  const uint32_t packed = PackColor(color);
  corners.push_back({{place.x, place.y, 0}, {0, 0}, packed, slot});
  corners.push_back({{place.x, place.yMax(), 0}, {0, 1}, packed, slot});
  corners.push_back({{place.xMax(), place.yMax(), 0}, {1, 1}, packed, slot});
  corners.push_back({{place.xMax(), place.y, 0}, {1, 0}, packed, slot});
}

TEST_F(GlDrawingTest, ShadersAreReadyBeforeAPictureNeedsThem) {
  const auto surface = Shader::Find("Custom/Standard/Standard");
  ASSERT_NE(surface, nullptr);
  // The shader may have been built by an earlier test, so its device part is dropped to make the
  // warm-up build it again.
  surface->device.reset();
  ShaderWarmup warmup;
  // The bound turns a warm-up that never ends into a failure instead of a hang.
  int steps = 0;
  while (warmup.Next()) ASSERT_LT(++steps, 200);
  EXPECT_NE(surface->device, nullptr);
  // The warm-up has to leave the screen as the target, or the next drawing would land elsewhere.
  EXPECT_EQ(&drawing->target(), drawing->screen().get());
}

TEST_F(GlDrawingTest, QuadsOfSeveralTexturesComeOutInOneCall) {
  Texture2D flag(2, 2);
  // Without blending between texels, each of the four stays a flat block whose mean can be
  // compared.
  flag.filter = TextureFilter::Point;
  flag.SetPixels(std::vector<Color>{RED, GREEN, BLUE, Color()});
  std::vector<QuadVertex> corners;
  // This is the left half, pixels 0 to 31, so each texel of the flag covers 16 by 32 pixels.
  AddQuad(corners, {-1, -1, 1, 2}, Color());
  AddQuad(corners, {0, -1, 1, 2}, {1, 1, 0, 0.5f}, 1);
  drawing->SetQuads(corners);
  QuadBatch batch{.quadCount = 2, .textureCount = 2};
  batch.textures = {&flag, Texture2D::White().get()};
  drawing->DrawQuads(batch);
  EXPECT_EQ(drawing->counts().drawCalls, 1);
  const auto picture = drawing->TakePicture();
  // The measured regions keep a margin inside their texel: columns 2 to 11 of 0 to 15, and rows 2
  // to 27 of 0 to 31.
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 10, 26), RED));
  EXPECT_TRUE(IsNear(Mean(*picture, 18, 2, 10, 26), GREEN));
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 36, 10, 26), BLUE));
  // Yellow at half alpha over black gives 0.5 in red and green.
  EXPECT_TRUE(IsNear(Mean(*picture, 36, 4, 24, 50), {0.5f, 0.5f, 0}));
}

TEST_F(GlDrawingTest, WhatCanBeDrawnAgainLeavesTheMemoryAndStillTellsItsPixels) {
  int drawn = 0;
  // The counter tells how often the pixels had to be made, here one red and one blue.
  const auto draw = [&drawn] { return ++drawn, std::vector<uint8_t>{255, 0, 0, 255, 0, 0, 255, 255}; };
  const auto flag = Texture2D::WithoutPixels(2, 1);
  flag->filter = TextureFilter::Point;
  const auto expectShown = [&](const Color& left, const Color& right) {
    drawing->Copy(flag.get(), nullptr);
    const auto picture = drawing->TakePicture();
    EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 28, 60), left));
    EXPECT_TRUE(IsNear(Mean(*picture, 34, 2, 28, 60), right));
  };
  EXPECT_TRUE(flag->blank());
  expectShown(Color::Black(), Color::Black());
  // The texture gets the bytes and also the function that makes them again. The direct call here
  // is the first of the count.
  flag->TakeBytes(draw(), draw);
  expectShown(RED, BLUE);
  EXPECT_EQ(drawn, 1);
  // Reading a pixel needs bytes that are no longer held after the upload, so the function runs a
  // second time.
  EXPECT_EQ(flag->GetPixel(1, 0), BLUE);
  EXPECT_EQ(drawn, 2);
  // Another device draws it anew, and what has been changed stays so.
  flag->device.reset();
  expectShown(RED, BLUE);
  flag->SetPixel(0, 0, GREEN);
  flag->Apply();
  // After SetPixel and Apply the function no longer describes the texture. If it were asked again,
  // the left half would be red.
  expectShown(GREEN, BLUE);
  EXPECT_EQ(flag->GetPixel(0, 0), GREEN);
}

TEST_F(GlDrawingTest, ADrawnPictureHasNoLineAtItsEdge) {
  World world;
  const auto image = Picture{.size = {40, 40}, .shapes = {Shape{}}}.MakeImage("white");
  const auto smooth = RenderTexture::GetTemporary(64, 64, 0, RenderTextureFormat::Default, RenderTextureReadWrite::Default, 4);
  drawing->SetTarget(smooth.get());
  // The ground has the colour of the quad, so a fringe at the edge shows as a difference.
  drawing->Clear(ClearColor, Color());
  std::vector<QuadVertex> corners;
  // It ends a little within a pixel, whose middle lies outside.
  const float side = 33.2f / 32;
  AddQuad(corners, {-0.5f, -0.5f, side, side}, Color());
  const float page = static_cast<float>(image->texture->width());
  for (QuadVertex& corner : corners) {
    // The corners' 0 to 1 is mapped into the image's rectangle on its page. Both axes are divided
    // by the width, which takes the page to be square.
    corner.uv = {(image->rect.x + corner.uv.x * image->rect.width) / page, (image->rect.y + corner.uv.y * image->rect.height) / page};
  }
  drawing->SetQuads(corners);
  QuadBatch batch{.quadCount = 1, .textureCount = 1};
  batch.textures = {image->texture.get()};
  drawing->DrawQuads(batch);
  drawing->SetTarget(nullptr);
  drawing->Copy(smooth.get(), nullptr);
  const auto picture = drawing->TakePicture();
  // Row 32 crosses the left and the right edge. The tolerance is a quarter of the usual one,
  // because a faint line must fail too.
  for (int x = 0; x < 64; ++x) EXPECT_TRUE(IsNear(picture->GetPixel(x, 32), Color(), 0.005f)) << x;
  RenderTexture::ReleaseTemporary(smooth);
}

TEST_F(GlDrawingTest, MasksHoldTheirContentAndEndWithIt) {
  std::vector<QuadVertex> corners;
  // Quad 0 is the mask over the left half, quad 1 the content over the lower half, and quad 2 lies
  // in the upper right corner, outside the mask.
  AddQuad(corners, {-1, -1, 1, 2}, Color());
  AddQuad(corners, {-1, -1, 2, 1}, RED);
  AddQuad(corners, {0.5f, 0.5f, 0.5f, 0.5f}, GREEN);
  drawing->SetQuads(corners);
  QuadBatch batch{.quadCount = 1, .textures = {Texture2D::White().get()}, .textureCount = 1};
  // Entering draws the mask's own quad hidden, so it marks its area without showing its white.
  batch.maskStep = QuadBatch::MaskStep::Enter, batch.hidden = true;
  drawing->DrawQuads(batch);
  // At depth 1 the red quad shows only where the mask was drawn, which leaves the lower left
  // quarter.
  batch.maskStep = QuadBatch::MaskStep::None, batch.hidden = false, batch.maskDepth = 1, batch.firstQuad = 1;
  drawing->DrawQuads(batch);
  // Leaving draws the same quad as entering did, to take the mark back. The upper left must stay
  // black, so this step shows no colour either.
  batch.maskStep = QuadBatch::MaskStep::Leave, batch.maskDepth = 0, batch.firstQuad = 0;
  drawing->DrawQuads(batch);
  // Green is drawn at depth 0 after the mask has ended. A mask left behind would swallow it.
  batch.maskStep = QuadBatch::MaskStep::None, batch.firstQuad = 2;
  drawing->DrawQuads(batch);
  const auto picture = drawing->TakePicture();
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 28, 28), RED));
  EXPECT_TRUE(IsNear(Mean(*picture, 34, 2, 28, 28), Color::Black()));
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 34, 28, 28), Color::Black()));
  EXPECT_TRUE(IsNear(Mean(*picture, 50, 50, 12, 12), GREEN));
}

TEST_F(GlDrawingTest, MeshesHideWhatLiesBehindAndTurnTheirBackAway) {
  View view{.width = 64, .height = 64};
  view.projection = Matrix4::Perspective(60, 1, 0.1f, 100);
  drawing->SetView(view);
  Material red(Shader::Find("Unlit/Texture")), green(red);
  auto color = std::make_shared<Texture2D>(1, 1);
  color->SetPixel(0, 0, RED);
  red.SetMainTexture(color);
  color = std::make_shared<Texture2D>(1, 1);
  color->SetPixel(0, 0, GREEN);
  green.SetMainTexture(color);
  // The quads are 20 wide, so x = 10 covers the right half of the view, x = 0 all of it and x =
  // -10 the left half.
  const auto at = [](float x, float z, float turn = 0) {
    return std::array{Matrix4::Trs({x, 0, z}, Quaternion::Euler({0, turn, 0}), {20, 20, 1})};
  };
  Mesh& quad = *Mesh::Get(Mesh::Primitive::Quad);
  drawing->DrawMesh(quad, 0, red, at(10, 4), {});
  // Green lies farther away but is drawn later, so only the depth test keeps it off the right
  // half.
  drawing->DrawMesh(quad, 0, green, at(0, 8), {});
  // This one is nearest on the left but turned by 180 degrees. If backs were drawn, the left half
  // would be red.
  drawing->DrawMesh(quad, 0, red, at(-10, 2, 180), {});
  const auto picture = drawing->TakePicture();
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 28, 60), GREEN));
  EXPECT_TRUE(IsNear(Mean(*picture, 34, 2, 28, 60), RED));
}

TEST_F(GlDrawingTest, CopiesFillTheirTargetAlsoFromItself) {
  const auto small = RenderTexture::GetTemporary(8, 0, 0);
  // A height of 0 is raised to 1.
  EXPECT_EQ(small->height(), 1);
  drawing->SetTarget(small.get());
  drawing->Clear(ClearColor, BLUE);
  drawing->SetTarget(nullptr);
  drawing->Copy(small.get(), nullptr);
  EXPECT_TRUE(IsNear(Mean(*drawing->TakePicture(), 0, 0, 64, 64), BLUE));
  const auto invert = Shader::Parse("Invert", "property _MainTex texture\nproperty _Color color 1 1 1 1\npass a\npass b\ncode\n"
      "vec4 Pixel() { return PASS == 1 ? _Color - texture(_MainTex, uv) : vec4(0.0); }", "Invert");
  ASSERT_NE(invert, nullptr);
  const Material material(invert);
  // The screen is source and target at once. Pass 1 takes blue from white and gives yellow, while
  // pass 0 would give black.
  drawing->Copy(drawing->screen().get(), nullptr, &material, 1);
  EXPECT_TRUE(IsNear(Mean(*drawing->TakePicture(), 0, 0, 64, 64), {1, 1, 0}));
  RenderTexture::ReleaseTemporary(small);
  // A released target is handed out again for the same size, and the heights 0 and 1 count as the
  // same.
  EXPECT_EQ(RenderTexture::GetTemporary(8, 1, 0), small);
}

TEST_F(GlDrawingTest, ABrokenShaderDrawsPlainly) {
  const auto broken = Shader::Parse("Broken", "code\nvec4 Pixel() { return nothing; }", "Broken");
  Material material(broken);
  material.SetColor(RED);
  std::vector<QuadVertex> corners;
  AddQuad(corners, {-1, -1, 2, 2}, Color());
  drawing->SetQuads(corners);
  // Capturing starts after Parse, so the message has to come when the shader is first drawn with.
  testing::internal::CaptureStderr();
  drawing->DrawQuads({.quadCount = 1, .material = &material, .textures = {Texture2D::White().get()}, .textureCount = 1});
  EXPECT_NE(testing::internal::GetCapturedStderr().find("Broken"), std::string::npos);
  EXPECT_FALSE(broken->isSupported);
  EXPECT_TRUE(IsNear(Mean(*drawing->TakePicture(), 0, 0, 64, 64), RED));
}

TEST_F(GlDrawingTest, EveryShaderOfTheGameBuilds) {
  const auto folder = std::filesystem::path(ContentFolder()) / "Shaders";
  int count = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ".shader") continue;
    // The name is the path below the folder without its extension, such as
    // Custom/Standard/Standard.
    const auto shader = Shader::Find(std::filesystem::relative(file, folder).replace_extension().string());
    ASSERT_NE(shader, nullptr) << file.path();
    Material material(shader);
    for (const std::string& keyword : shader->keywords) material.EnableKeyword(keyword);
    // The draw makes the shader build with all its keywords on, so isSupported is read only
    // afterwards.
    drawing->Copy(Texture2D::White().get(), nullptr, &material);
    EXPECT_TRUE(shader->isSupported) << file.path();
    ++count;
  }
  // An empty folder would pass the loop without a single check.
  EXPECT_GT(count, 10);
}

}  // namespace
}  // namespace engine

/*
 * Draws small pictures through each camera effect and compares the colours at chosen places. Two
 * background cameras paint the ground, the camera under test adds its effects on top, and Show
 * renders a frame into the picture that Look then reads. A change to an effect or to the ground is
 * therefore visible to Look only after another Show. Tolerances are wide where an effect spreads
 * colour and narrow where the result can be calculated.
 */
#include "graphics/CameraEffects.h"

#include "engine/Mesh.h"
#include "engine/Renderers.h"
#include "engine/World.h"
#include "graphics/Camera.h"
#include "graphics/CaptureCameraEffect.h"
#include "graphics/DepthOfFieldLegacyCameraEffect.h"

#include "../engine/Pixels.h"

using namespace Orvane;
using engine::IsNear;
using engine::Mean;
using Resolution = BaseCameraEffect::Resolution;

namespace {

constexpr engine::Color BLACK{0, 0, 0, 1}, WHITE{1, 1, 1, 1};

/// The left half of the picture is black and the right half red, until an effect works on it.
class CameraEffectsTest : public engine::PictureTest {
 protected:
  // The tested camera neither clears nor draws a layer, so what it shows is the ground as its
  // effects leave it.
  CameraEffectsTest() {
    left = AddGround({0, 0, 0.5f, 1}, BLACK), right = AddGround({0.5f, 0, 0.5f, 1}, engine::RED);
    camera = world.scene().Create()->AddComponent<Camera>();
    camera->SetClearFlag(Camera::ClearFlags::Nothing);
    camera->ClearRenderLayer();
  }

  engine::Camera* AddGround(const engine::Rect& rect, const engine::Color& color) {
    auto* ground = world.scene().Create()->AddComponent<engine::Camera>();
    ground->rect = rect;
    ground->backgroundColor = color;
    // With no layer to draw, this camera merely fills its rectangle with the background colour.
    ground->cullingMask = 0;
    // A low depth makes the ground render before the tested camera, whose effects need it as
    // input.
    ground->depth = -5;
    return ground;
  }

  /// What a frame shows in a square of four pixels around a place.
  engine::Color Look(int x, int y) { return Mean(*picture, x - 2, y - 2, 4, 4); }
  // Renders one frame and replaces the picture. Call it before the first Look, as there is no
  // picture until then.
  void Show() {
    world.Step(0, 1);
    picture = drawing->TakePicture();
  }

  engine::World world;
  engine::Camera *left, *right;
  Camera* camera;
  std::shared_ptr<engine::Texture2D> picture;
};

}  // namespace

TEST_F(CameraEffectsTest, DrawTheirPictures) {
  // Pure red turned grey keeps the usual luminance weight of red, 0.299. The middle colour is the
  // mean of black and red, which a mosaic block over both halves must give.
  const engine::Color red = engine::RED, toned{0.299f, 0.299f, 0.299f, 1}, middle{0.5f, 0, 0, 1};
  const struct {
    Camera::EffectType type;
    float volume;
    /// Left, left of the edge, right of the edge, right.
    engine::Color colors[4];
  } cases[] = {
      {Camera::EffectType::Mosaic, 64, {middle, middle, middle, middle}},
      {Camera::EffectType::Outline, 10, {BLACK, BLACK, BLACK, red}},
      {Camera::EffectType::MonoTone, 1, {BLACK, BLACK, toned, toned}},
      {Camera::EffectType::ColorCorrection, 1, {BLACK, BLACK, red, red}},
      {Camera::EffectType::DepthOfField, 1, {BLACK, BLACK, red, red}},
  };
  for (const auto& [type, volume, colors] : cases) {
    SCOPED_TRACE(static_cast<int>(type));
    camera->AddEffect(type);
    camera->SetEffectVolume(type, volume);
    Show();
    // The squares around 28 and 35 cover columns 26 to 29 and 33 to 36, close to the edge on
    // either side without touching it. The outline reaches 35 and blackens it but leaves 56 red.
    constexpr int PLACES[] = {8, 28, 35, 56};
    for (int i = 0; i < 4; i++) EXPECT_TRUE(IsNear(Look(PLACES[i], 32), colors[i])) << "at " << PLACES[i];
    // Without this the next case would be drawn on top of the current effect.
    camera->RemoveEffect(type);
  }
}

TEST_F(CameraEffectsTest, BlurTintsAndCanKeepOnePicture) {
  auto* blur = camera->AddEffect<BlurCameraEffect>();
  // No iterations means no blur, so half-transparent black over red must give exactly 0.5 red.
  blur->blurIterations = 0;
  blur->SetColor({0, 0, 0, 0.5f});
  Show();
  EXPECT_TRUE(IsNear(Look(56, 32), {0.5f, 0, 0, 1})) << "tint alone";

  // Zero alpha takes the tint away again, leaving the blur as the sole change. Colour channels run
  // to 255 here, but alpha runs to 1.
  blur->SetColor({255, 255, 255, 0});
  blur->blurIterations = 2;
  blur->SetVolume(4);
  for (const Resolution resolution : {Resolution::Full, Resolution::Half, Resolution::Quarter}) {
    blur->resolution = resolution;
    Show();
    // Red must spill over the edge to the left and thin out on the right, while places far from
    // the edge stay as they were at each resolution.
    EXPECT_GT(Look(28, 32).r, 0.1f);
    EXPECT_LT(Look(35, 32).r, 0.9f);
    EXPECT_TRUE(IsNear(Look(4, 32), BLACK, 0.05f));
    EXPECT_TRUE(IsNear(Look(60, 32), engine::RED, 0.05f));
  }

  // In this mode the first frame drawn is kept and shown again. The texture is null until that
  // frame, and ResetRenderTexture makes the next frame be taken afresh.
  blur->SetMode(BlurCameraEffect::Mode::OnceOnly);
  EXPECT_TRUE(blur->IsNullRenderTexture());
  Show();
  EXPECT_FALSE(blur->IsNullRenderTexture());
  // Changing the ground makes a kept picture distinguishable from a new one.
  left->backgroundColor = WHITE;
  Show();
  EXPECT_TRUE(IsNear(Look(4, 32), BLACK, 0.05f)) << "still the first picture";
  blur->ResetRenderTexture();
  Show();
  EXPECT_TRUE(IsNear(Look(4, 32), WHITE, 0.05f));
}

TEST_F(CameraEffectsTest, BrightPlacesGlow) {
  auto* bloom = camera->AddEffect<BloomCameraEffect>();
  bloom->SetVolume(3);
  bloom->resolution = Resolution::Half;
  Show();
  // The glow of the red half crosses the edge but does not reach column 4.
  EXPECT_GT(Look(29, 32).r, 0.05f);
  EXPECT_TRUE(IsNear(Look(4, 32), BLACK));
  // Full red does not exceed a threshold of 1, so no glow is left.
  bloom->threshold = 1;
  Show();
  EXPECT_TRUE(IsNear(Look(29, 32), BLACK)) << "nothing is bright enough";
}

TEST_F(CameraEffectsTest, OnlyABandStaysSharp) {
  auto* tilt = camera->AddEffect<TiltShiftCameraEffect>();
  tilt->SetVolume(12);
  for (const int32_t downsample : {0, 1}) {
    tilt->downsample = downsample;
    Show();
    // Both places lie in the same column beside the edge. In the middle row no red may spill over,
    // near the top row it must, whether or not the picture is scaled down.
    EXPECT_TRUE(IsNear(Look(29, 32), BLACK, 0.05f));
    EXPECT_GT(Look(29, 61).r, 0.1f);
  }
}

TEST_F(CameraEffectsTest, TheLensIsFocusedOnOneDistance) {
  camera->SetDefaultSetting(Camera::TargetMode::Target3D, false);
  camera->SetBackGroundColor(Color::black());
  // White squares up to the middle, one near below and one far above.
  for (const float distance : {5.0f, 50.0f}) {
    engine::SceneObject* square = world.scene().Create();
    // Size and offset grow with the distance, so both squares look equally large and their right
    // edges meet the middle column. The near one fills the lower rows and the far one the upper.
    square->SetPosition({-distance / 2, distance == 5 ? -distance / 2 : distance / 2, distance});
    square->SetLocalScale({distance, distance, 1});
    auto* renderer = square->AddComponent<engine::MeshRenderer>();
    renderer->mesh = engine::Mesh::Get(engine::Mesh::Primitive::Quad);
    renderer->SetSharedMaterial(std::make_shared<engine::Material>(engine::Shader::Find("Unlit/Texture")));
  }
  auto* lens = camera->AddEffect<DepthOfFieldLegacyCameraEffect>();
  lens->smoothness = 0.05f;
  lens->maxBlurSpread = 20;
  lens->quality = DepthOfFieldLegacyCameraEffect::DofQualitySetting::BackgroundAndForeground;
  // Measures the white that spills just right of the squares' edge: the blurrier the square in
  // that row, the higher the value.
  const auto softness = [&](int y) { return Mean(*picture, 33, y, 2, 4).g; };
  lens->focalPoint = 5;
  Show();
  EXPECT_GT(softness(46), 3 * softness(14)) << softness(14);
  // The value set above, 0.05, has been raised to the lower limit of 0.1 by the time a frame is
  // drawn.
  EXPECT_EQ(0.1f, lens->smoothness) << "no lens is that sharp";

  lens->CreateFocusObject();
  // The focus object and focalPoint both move to 50, so the roles swap: the near square must now
  // be the soft one.
  lens->SetFocusObjectPositon({0, 0, 50}, true);
  lens->BindFocusObject();
  lens->focalPoint = 50;
  Show();
  EXPECT_GT(softness(14), 3 * softness(46)) << softness(46);
}

TEST_F(CameraEffectsTest, EarlierFramesShowThrough) {
  auto* blend = camera->AddEffect<BlendCameraEffect>();
  // Volumes above 1 are cut to 1, otherwise the kept frame would weigh more than the whole
  // picture.
  blend->SetVolume(1.5f);
  EXPECT_EQ(1, blend->power);
  blend->SetVolume(0.5f);
  blend->StartCapture();
  blend->ClearCapture();
  Show();
  // The kept frame is red and the new one black, so half of each gives 0.5 red.
  right->backgroundColor = BLACK;
  Show();
  EXPECT_TRUE(IsNear(Look(56, 32), {0.5f, 0, 0, 1}));
  blend->SetEnabled(false);
  blend->SetEnabled(true);
  // Still 0.5: the kept frame is the first one, not the last mixture, which would have given 0.25
  // by now.
  Show();
  EXPECT_TRUE(IsNear(Look(56, 32), {0.5f, 0, 0, 1})) << "the kept frame outlives a pause";
  blend->ClearCapture();
  Show();
  EXPECT_TRUE(IsNear(Look(56, 32), BLACK));
  camera->RemoveEffect(Camera::EffectType::Blend);

  auto* trail = camera->AddEffect<MotionBlurCameraEffect>();
  trail->SetVolume(2);
  // The limit stays below 1, because at 1 the old picture would never fade.
  EXPECT_EQ(0.92f, trail->blurAmount);
  trail->SetVolume(0.5f);
  Show();
  left->backgroundColor = WHITE;
  // Here each mixture feeds the next, so every frame covers half of what is missing: 0.5, then
  // 0.75, then 0.875.
  for (const float wanted : {0.5f, 0.75f, 0.875f}) {
    Show();
    EXPECT_NEAR(wanted, Look(8, 32).g, 0.02f);
  }
}

TEST_F(CameraEffectsTest, CapturesOneFrame) {
  auto* capture = camera->AddEffect<CaptureCameraEffect>();
  EXPECT_FALSE(capture->enabled());
  // The captured texture is drawn through the camera to read a pixel from the right half. The cast
  // is unchecked and relies on the capture being a RenderTexture.
  const auto look = [&] {
    const auto shown = std::static_pointer_cast<engine::RenderTexture>(capture->GetCaptureTexture());
    return camera->Capture(shown, nullptr)->GetPixel(56, 32);
  };
  // Capture only places a request, which the next drawn frame fulfils. A later call replaces the
  // earlier picture.
  capture->Capture();
  EXPECT_FALSE(capture->IsCaptured());
  Show();
  EXPECT_TRUE(capture->IsCaptured());
  right->backgroundColor = engine::BLUE;
  Show();
  EXPECT_TRUE(IsNear(look(), engine::RED)) << "the frame after it is not taken";
  capture->Capture();
  Show();
  EXPECT_TRUE(IsNear(look(), engine::BLUE));
}

TEST_F(CameraEffectsTest, StillsAndLowResolution) {
  // Over a clear ground colours stand multiplied by their alpha; a still has them whole.
  camera->SetClearFlag(Camera::ClearFlags::SolidColor);
  camera->SetBackGroundColor({0, 255, 0, 0.5f});
  EXPECT_NEAR(0.5f, camera->Capture(8, 8, 1)->GetPixel(4, 4).g, 0.01f);
  // The arguments 4 and 6, with 90 at the end, give a still 6 wide and 4 high. Its green is
  // divided by the alpha again: 0.5 / 0.5 = 1, with alpha kept at 0.5.
  const auto still = camera->Capture(8, 8, 4, 6, 1, false, true, 90);
  EXPECT_EQ(6, still->width());
  EXPECT_EQ(4, still->height());
  EXPECT_NEAR(1, still->GetPixel(2, 2).g, 0.01f);
  EXPECT_NEAR(0.5f, still->GetPixel(2, 2).a, 0.01f);

  camera->SetBackGroundColor({0, 255, 0});
  camera->EnableLowResolution(-1, engine::TextureFilter::Bilinear);
  Show();
  EXPECT_TRUE(IsNear(Look(8, 32), engine::GREEN)) << "the small picture fills the screen";
  camera->DisableLowResolution();
  // The camera has to stop clearing, or its green would hide the black ground that proves the
  // normal path is back.
  camera->SetClearFlag(Camera::ClearFlags::Nothing);
  Show();
  EXPECT_TRUE(IsNear(Look(8, 32), BLACK));
}

TEST(ColorCorrectionTest, BakesCurves) {
  engine::World world;
  auto* effect = world.scene().Create()->AddComponent<ColorCorrectionCameraEffect>();
  // A channel without keys yields no texture at all.
  effect->greenChannel.keys.clear();
  effect->UpdateParameters();
  EXPECT_EQ(nullptr, effect->GetRgbChannelTexture());
  effect->greenChannel = effect->DEFAULT_CURVE;
  effect->UpdateParameters();
  const auto& curves = *effect->GetRgbChannelTexture();
  for (int row = 0; row < 3; row++) {
    EXPECT_EQ(0, curves.GetPixel(0, row).r);
    EXPECT_EQ(1, curves.GetPixel(255, row).g);
    // On a straight line column 32 would be 32 / 255, about 0.125, and column 223 about 0.875. The
    // limits 0.1 and 0.9 therefore demand an S-shaped curve.
    EXPECT_LT(curves.GetPixel(32, row).b, 0.1f) << "flat at both ends";
    EXPECT_GT(curves.GetPixel(223, row).b, 0.9f);
  }
}

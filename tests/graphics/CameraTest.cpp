/*
 * Tests the game's Camera on top of the engine camera it drives, along with the Graphic and
 * Quality settings that act on it. Nothing is rendered for real: NullDrawing supplies a screen
 * size, and world.Step moves shakes, blends and removals forward. Most tests change the game
 * camera and then read the engine camera or convert a position, so they check both layers at once.
 * Objects that exit or get destroyed leave the scene at a later step, which is why several tests
 * step before looking.
 */
#include "graphics/Camera.h"

#include "engine/Camera.h"
#include "engine/Colliders.h"
#include "engine/Drawing.h"
#include "engine/Light.h"
#include "engine/Material.h"
#include "engine/SoundComponents.h"
#include "framework/DefineTypes.h"
#include "framework/WorkArea.h"
#include "graphics/BaseCameraEffect.h"
#include "graphics/Graphic.h"
#include "graphics/Quality.h"

#include <gtest/gtest.h>

using namespace Orvane;
using engine::SceneObject;
using engine::Vector3;
using EffectKind = Camera::EffectType;
using Projection = Camera::ProjectionMode;

namespace {

/// A tall phone's screen that nobody sees.
class CameraTest : public testing::Test {
 protected:
  SceneObject* Add(std::string_view name, Vector3 place = {}) {
    SceneObject* object = world.scene().Create(name);
    object->SetPosition(place);
    return object;
  }
  // The position is set through Camera and not on the scene object, since Camera keeps its own
  // resting position apart from the one a shake produces.
  Camera* AddCamera(Vector3 place = {}) {
    auto* added = Add("view")->AddComponent<Camera>();
    added->SetPosition(place);
    return added;
  }

  // The order of these members matters: the world is built after the drawing, AddCamera needs the
  // world, and the view comes from the camera. Destruction runs the other way round.
  engine::NullDrawing drawing{1080, 2160};
  engine::World world;
  Camera* camera = AddCamera({0, 0, -10});
  engine::Camera* view = camera->GetEngineCamera();
};

void ExpectNear(const Vector3& is, const Vector3& wanted, float distance = 1e-3f) {
  EXPECT_LT((is - wanted).Length(), distance) << is.x << ", " << is.y << ", " << is.z;
}

}  // namespace

TEST_F(CameraTest, Settings) {
  camera->SetDefaultSetting(Camera::TargetMode::Target3D, true);
  EXPECT_TRUE(camera->IsAudioListenerEnabled());
  // The mask has one bit per layer: 1 is layer 0 for the 3D setting, and 256 below is 1 << 8,
  // layer 8, for the 2D one.
  EXPECT_EQ(1u, view->cullingMask);
  EXPECT_EQ(Projection::Perspective, camera->GetProjectionMode());
  EXPECT_EQ(90, camera->GetFieldOfView());
  camera->SetDefaultSetting(Camera::TargetMode::Target2D, false);
  EXPECT_FALSE(camera->IsAudioListenerEnabled());
  EXPECT_EQ(256u, view->cullingMask);
  EXPECT_EQ(480, camera->GetOrthographicSize());

  camera->SetClearFlag(Camera::ClearFlags(7));
  EXPECT_EQ(engine::ClearFlag::Depth, view->clearFlag) << "unknown flags change nothing";
  camera->ClearRenderLayer();
  // Layer numbers wrap at 32, so 33 sets bit 1 and the mask becomes 2.
  camera->AddRenderLayer(33);
  EXPECT_EQ(2u, view->cullingMask);
  EXPECT_TRUE(camera->CheckRenderLayer(1));
}

TEST_F(CameraTest, ShakesWithinAShrinkingRadius) {
  camera->PlayShake(0.5f, 10);
  for (int frame = 0; frame < 10; frame++) {
    world.Step(0, 1);
    // The object strays from the resting position that GetPosition still reports. The allowed
    // distance falls by 0.5 / 10 = 0.05 a frame, from 0.501 in the first to 0.051 in the tenth.
    EXPECT_LE((camera->sceneObject()->position() - camera->GetPosition()).Length(), 0.501f - 0.05f * static_cast<float>(frame));
  }
  world.Step(0, 2);
  EXPECT_FALSE(camera->IsShaking());
  EXPECT_EQ(camera->GetPosition(), camera->sceneObject()->position());

  // A negative length shakes until StopShake, which puts the object back at once without another
  // step.
  camera->PlayShake(0.5f, -1);
  world.Step(0, 100);
  EXPECT_TRUE(camera->IsShaking());
  camera->StopShake();
  EXPECT_EQ(camera->GetPosition(), camera->sceneObject()->position());
}

TEST_F(CameraTest, GoesOverToTheOtherProjection) {
  camera->SetFieldOfView(60);
  camera->ProjectionBlend(Projection::Perspective, {.time = 5});
  EXPECT_FALSE(camera->IsProjectionBlending()) << "it stands there already";
  // Remembers where a point in the plane z = 0 appears. Both projections must show it in the same
  // place, so the view does not jump when a blend ends.
  const Vector3 seen = camera->WorldToViewportPosition({2, 1, 0});

  camera->ProjectionBlend(Projection::Orthographic, {.time = 5});
  world.Step(0, 3);
  // During the blend the old mode is still reported; the new one counts only when all 5 frames are
  // over.
  EXPECT_EQ(Projection::Perspective, camera->GetProjectionMode());
  EXPECT_TRUE(camera->IsProjectionBlending());
  world.Step(0, 5);
  EXPECT_FALSE(camera->IsProjectionBlending());
  EXPECT_EQ(Projection::Orthographic, camera->GetProjectionMode());
  ExpectNear(camera->WorldToViewportPosition({2, 1, 0}), seen);

  camera->ProjectionBlend(Projection::Perspective, {.time = 5});
  world.Step(0, 2);
  // Cancelling after 2 of 5 frames goes straight to the target projection, with its field of view
  // restored, and not back to the starting one.
  camera->CancelBlendProjection();
  EXPECT_FALSE(camera->IsProjectionBlending());
  EXPECT_EQ(Projection::Perspective, camera->GetProjectionMode());
  EXPECT_NEAR(60, camera->GetFieldOfView(), 1e-3f);
  ExpectNear(camera->WorldToViewportPosition({2, 1, 0}), seen);
}

TEST_F(CameraTest, ANarrowScreenSeesAsMuchAtTheSides) {
  camera->SetFieldOfView(60);
  const Vector3 side{2, 0, 0};
  const float narrow = view->WorldToViewportPoint(side).x;
  // The screen's aspect is 1080 / 2160 = 0.5, so a minimum of 0.4 has no effect.
  view->leastAspect = 0.4f;
  EXPECT_EQ(view->WorldToViewportPoint(side).x, narrow) << "it is wider than that";
  view->leastAspect = 1;
  // A minimum of 1 doubles the visible width, so the point's distance from the centre halves:
  // about 0.846 becomes 0.673. The configured field of view reads the same as before.
  EXPECT_NEAR(view->WorldToViewportPoint(side).x - 0.5f, (narrow - 0.5f) / 2, 1e-4f);
  EXPECT_EQ(camera->GetFieldOfView(), 60);
}

TEST_F(CameraTest, TurnsByTheShortestWay) {
  constexpr float CASES[][3] = {{10, 350, -10}, {350, 10, 370}, {0, 180, 180}, {40, 40, 40}};
  // The target is shifted by 360 where that shortens the turn: from 350 to 10 it becomes 370, a
  // turn of 20 and not of -340. A half turn stays as it is.
  for (const auto& [from, to, wanted] : CASES) EXPECT_EQ(wanted, Camera::CorrectAngle(from, to));

  camera->SetRotation({0, 350, 0});
  // From (0, 0, -10) the target lies at a yaw of 45, which is 405 when counted on from 350. This
  // call only calculates; LookAt below is what turns the camera.
  ExpectNear(camera->GetLookAtRotationWithCorrect({10, 0, 0}), {0, 405, 0});
  ExpectNear(camera->sceneObject()->localEulerAngles(), {0, 350, 0});
  camera->LookAt({10, 0, 0});
  ExpectNear(camera->GetRotation(), {0, 45, 0});
}

TEST_F(CameraTest, OneRayAFrame) {
  SceneObject* ball = Add("ball", {0, 0, 0});
  ball->AddComponent<engine::SphereCollider>();
  ball->tag = "Ball";
  ball->layer = 3;
  SceneObject* post = Add("post", {3, 0, 0});
  post->AddComponent<engine::SphereCollider>();

  EXPECT_EQ(ball, camera->Raycast({0, 0, 0}, "Ball"));
  // Raycast keeps its answer for the rest of the frame, even for another place. A caller that
  // needs a new answer has to wait for a step.
  EXPECT_EQ(ball, camera->Raycast({3, 0, 0})) << "the first answer holds";
  world.Step(0, 1);
  EXPECT_EQ(post, camera->Raycast({3, 0, 0}));
  world.Step(0, 1);
  // The ray meets the post, but an object without the wanted tag counts as no hit.
  EXPECT_EQ(nullptr, camera->Raycast({3, 0, 0}, "Ball"));

  const Vector3 onBall = camera->WorldToScreenPosition({0, 0, 0});
  // The middle of a 1080 by 2160 screen, with the distance from the camera as z.
  ExpectNear(onBall, {540, 1080, 10}, 0.01f);
  // This lookup is not held for the frame: the same position gives another answer below as soon as
  // the layer is removed.
  EXPECT_EQ(ball, camera->GetGameObjectByScreenPosition(onBall));
  camera->RemoveRenderLayer(3);
  EXPECT_EQ(nullptr, camera->GetGameObjectByScreenPosition(onBall)) << "it does not see that layer";
}

TEST_F(CameraTest, LowResolutionKeepsScreenPositions) {
  const Vector3 place{1, 2, 0}, before = camera->WorldToScreenPosition(place);
  camera->EnableLowResolution(-1, engine::TextureFilter::Bilinear);
  // After this second call the target measures 540 by 1080, half the screen and not 100 high.
  camera->EnableLowResolution(100, engine::TextureFilter::Bilinear);
  EXPECT_EQ(540, view->targetTexture->width());
  EXPECT_EQ(1080, view->targetTexture->height());
  // Positions stay in full screen pixels although the target is smaller, so touch and layout code
  // need not know about it.
  ExpectNear(camera->WorldToScreenPosition(place), before, 0.01f);
  ExpectNear(camera->ScreenToWorldPosition(before), place, 0.01f);
  ExpectNear(camera->ScreenPositionToRay(before).GetPoint((place - Vector3{0, 0, -10}).Length()), place, 0.5f);

  // Holding the pointer lets the test see that the texture is destroyed on disabling, even while
  // someone still refers to it.
  const auto low = view->targetTexture;
  EXPECT_EQ(30, camera->Capture(20, 30, 1)->height());
  // Capture draws into a target of its own and must put the low-resolution one back afterwards.
  EXPECT_EQ(low, view->targetTexture);
  camera->DisableLowResolution();
  EXPECT_EQ(nullptr, view->targetTexture);
  EXPECT_TRUE(low->destroyed());
  world.Step(0, 1);
  EXPECT_EQ(nullptr, world.scene().Find("LowResolutionCamera"));
  camera->EnableLowResolution(9999, engine::TextureFilter::Point);
  EXPECT_EQ(2160, view->targetTexture->height()) << "never above the screen";
}

TEST_F(CameraTest, WithoutAGraphicsCardWorldsAreDrawnSmallAndLayoutsWhole) {
  Quality::SetSparing(true);
  using enum Define::RenderQuality;
  // The heights are three quarters, half and all of the 2160 screen rows.
  for (const auto& [quality, height] : {std::pair(Unset, 1620), {Low, 1080}, {High, 2160}}) {
    Work().SetRenderQuality(quality, camera);
    ASSERT_NE(nullptr, view->targetTexture);
    EXPECT_EQ(height, view->targetTexture->height());
    // One sample means no multisampling, neither on the camera's target nor on the screen.
    EXPECT_EQ(1, view->targetTexture->antiAliasing);
    EXPECT_EQ(1, drawing.screen()->antiAliasing);
  }
  engine::NullDrawing laptop{405, 720};
  Quality::SetSparing(true);
  Work().SetRenderQuality(Low, camera);
  // Half of 720 would be 360, but the reduction stops at 568.
  EXPECT_EQ(568, view->targetTexture->height()) << "with less nobody can read the signs on the pitch";
}

TEST_F(CameraTest, OwnsTheTargetItHasMade) {
  const auto make = [&](int32_t side) {
    return camera->CreateRenderTexture(side, side, 1, 24, engine::RenderTextureFormat::ARGB32,
                                       engine::RenderTextureReadWrite::Default);
  };
  const auto own = make(64);
  // A second request reuses the same texture object and resizes it, so earlier pointers remain
  // valid.
  EXPECT_EQ(own, make(32));
  EXPECT_EQ(32, own->width());
  const auto lent = std::make_shared<engine::RenderTexture>(8, 8, 0);
  camera->SetRenderTexture(lent);
  // The camera destroys a target it made itself once another replaces it, but leaves a lent one to
  // its lender.
  EXPECT_TRUE(own->destroyed());
  camera->SetRenderTexture(nullptr);
  EXPECT_FALSE(lent->destroyed());
}

TEST_F(CameraTest, LeavesABorrowedObjectAsItWas) {
  SceneObject* menu = Add("camera(menu)");
  // The object already has an engine camera before Camera is added, which makes it borrowed: Exit
  // must restore its name and remove nothing but what Camera brought along.
  auto* engineCamera = menu->AddComponent<engine::Camera>();
  auto* borrowed = menu->AddComponent<Camera>();
  EXPECT_EQ("Camera", menu->name());
  borrowed->AddEffect(EffectKind::Blur);
  borrowed->Exit();
  camera->Exit();
  world.Step(0, 1);
  EXPECT_EQ("camera(menu)", menu->name());
  ASSERT_EQ(1u, menu->components().size());
  EXPECT_EQ(engineCamera, menu->components()[0]);
  EXPECT_EQ(nullptr, world.scene().Find("Camera")) << "its own object goes with it";
}

TEST_F(CameraTest, EffectsAreWantedAndHeldBack) {
  auto quality = Define::RenderQuality::Low;
  Graphic* graphic = Graphic::GetInstance();
  // The lambda reads the local variable by reference, so assigning quality later changes what
  // Graphic sees.
  graphic->SetRenderQualitySource([&] { return quality; });
  BaseCameraEffect* smooth = camera->AddEffect(EffectKind::Antialiasing);
  BaseCameraEffect* depth = camera->AddEffect(EffectKind::DepthOfField);
  // Each kind exists once per camera, so adding it again returns the present effect.
  EXPECT_EQ(smooth, camera->AddEffect(EffectKind::Antialiasing));
  EXPECT_TRUE(smooth->enabled());
  graphic->DisableCameraEffect(camera, quality);
  EXPECT_FALSE(smooth->enabled() || depth->enabled());

  // A wish is stored separately from the enabled state. It takes effect when the quality allows it
  // and EnableCameraEffect is called.
  camera->EnableEffect(EffectKind::Antialiasing, true);
  EXPECT_FALSE(smooth->enabled()) << "wanted, but too dear";
  quality = Define::RenderQuality::High;
  graphic->EnableCameraEffect(camera);
  EXPECT_TRUE(smooth->enabled());
  EXPECT_FALSE(depth->enabled()) << "nobody wants it";

  camera->EnableEffect(EffectKind::DepthOfField, true);
  // Depth of field is still allowed at Middle and is switched off at Low, yet its wish flag
  // survives that.
  graphic->DisableCameraEffect(camera, Define::RenderQuality::Middle);
  EXPECT_TRUE(depth->enabled());
  graphic->DisableCameraEffect(camera, Define::RenderQuality::Low);
  EXPECT_FALSE(depth->enabled());
  EXPECT_TRUE(camera->GetCameraEffectFlag(EffectKind::DepthOfField));
  // The flag is set even for a kind that was never added.
  EXPECT_TRUE(camera->GetCameraEffectFlag(EffectKind::Bloom));

  engine::Ref<BaseCameraEffect> old = smooth;
  camera->RemoveEffect(EffectKind::Antialiasing);
  // A Ref turns null when its component is gone, whereas the raw pointer smooth would dangle.
  EXPECT_EQ(nullptr, old);
  EXPECT_EQ(nullptr, camera->GetEffect(EffectKind::Antialiasing));
  // Setting the volume of a missing effect must be harmless and must not create one.
  camera->SetEffectVolume(EffectKind::Antialiasing, 1);
  EXPECT_NE(nullptr, camera->AddEffect(EffectKind::Antialiasing));
}

TEST_F(CameraTest, SceneLook) {
  Graphic* graphic = Graphic::GetInstance();
  graphic->SetAmbientColor({300, -5, 128});
  // Channels are clamped to the range 0 to 255.
  EXPECT_EQ(Color(255, 0, 128), graphic->GetAmbientColor());
  auto& skybox = engine::SceneLook::Current().skybox;
  skybox = std::make_shared<engine::Material>(engine::Shader::Find("Sky/Gradient"));
  // A material that cannot be found keeps the present skybox; an empty path is the way to remove
  // it.
  graphic->SetSkybox("Materials/nowhere");
  EXPECT_NE(nullptr, skybox);
  graphic->SetSkybox("");
  EXPECT_EQ(nullptr, skybox);
}

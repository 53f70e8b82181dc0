/*
 * Builds small scenes, runs frames of them and checks the mean colour of patches in the picture
 * that comes out. Stage holds a World and the helpers that fill its scene; world.Step draws, and
 * drawing->TakePicture reads back what was drawn. Under Stage's own cameras one unit is one pixel
 * of the 64 by 64 picture, so the numbers of rectangles and patches can be compared directly. The
 * SceneDrawingStepsTest cases take no picture and check materials, hooks, sizes and draw calls
 * instead.
 */
#include "Pixels.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Light.h"
#include "engine/Material.h"
#include "engine/SceneDrawing.h"
#include "engine/World.h"

using namespace engine;

namespace {

/// Draws the picture as its negative, and notes what it was given.
class Negative final : public ImageEffect {
 public:
  DECLARE_CLASS()
  void HandleImage(const std::shared_ptr<RenderTexture>& source, const std::shared_ptr<RenderTexture>& target) override {
    // Parsed on the first call and kept. Alpha is set to 1 rather than turned, so an opaque
    // picture stays opaque.
    static const Material material(Shader::Parse("Negative", "property _MainTex texture\ncode\n"
        "vec4 Pixel() { return vec4(1.0 - texture(_MainTex, uv).rgb, 1.0); }", "Negative"));
    sizes.push_back({static_cast<float>(source->width()), static_cast<float>(source->height())});
    if (draws) Drawing::Current().Copy(source.get(), target.get(), &material);
  }
  std::vector<Vector2> sizes;
  bool draws = true;
};
DEFINE_CLASS(Negative, ImageEffect, "Negative")

/// Notes whether some camera sees its object; even switched off.
class Watcher final : public Component {
 public:
  DECLARE_CLASS()
  void HandleVisible(bool visible) override { told.push_back(visible); }
  // Holds one entry per call, which lets a test see that the hook comes on changes and not per
  // frame.
  std::vector<bool> told;
};
DEFINE_CLASS(Watcher, Component, "Watcher")

/// A scene of 64 by 64 units, seen from the front.
struct Stage {
  // From (32, 32) an orthographic half height of 32 covers 0 to 64 upwards, and as much across
  // when the picture is square. The mask lets a single layer through: layer 3 gives the bit value
  // 8. With the default flag nothing is cleared, so the camera draws over what lower depths have
  // left.
  Camera* AddCamera(float depth, int layer, ClearFlag clear = ClearFlag::Nothing) {
    auto* camera = scene.Create("camera")->AddComponent<Camera>();
    camera->sceneObject()->SetPosition({32, 32, -50});
    camera->orthographic = true, camera->orthographicSize = 32;
    camera->depth = depth, camera->cullingMask = 1u << layer, camera->clearFlag = clear;
    camera->backgroundColor = Color::Black();
    return camera;
  }
  // SetPosition takes world units, so a place counts from the scene's origin and not from the
  // parent's corner. With the pivot at (0, 0) it is the lower left corner: {16, 0, 48, 64} reaches
  // from 16 to 64 across.
  SceneObject* AddRect(SceneObject* parent, const Rect& place, int layer = 0) {
    SceneObject* object = scene.Create("part", parent);
    object->layer = layer;
    auto* rect = object->AddComponent<RectTransform>();
    rect->SetPivot({0, 0});
    rect->SetSize({place.width, place.height});
    object->SetPosition({place.x, place.y, 0});
    return object;
  }
  SceneObject* AddCanvas(int layer = 0, int order = 0) {
    SceneObject* object = AddRect(nullptr, {0, 0, 64, 64}, layer);
    object->AddComponent<Canvas>()->sortingOrder = order;
    return object;
  }
  // The part itself stays on layer 0 whatever the layer of its canvas. Tests with a canvas on
  // another layer rely on the canvas's layer being the one held against a camera's mask.
  ImageGraphic* AddPicture(SceneObject* parent, const Rect& place, const Color& color) {
    auto* graphic = AddRect(parent, place)->AddComponent<ImageGraphic>();
    graphic->SetColor(color);
    return graphic;
  }

  World world;
  Scene& scene = world.scene();
};

class SceneDrawingTest : public PictureTest {
 protected:
  /// Where the processor draws, batches and programs are others, and the picture is the same.
  static void ExpectSameWhenSparing(Stage& stage) {
    // The caller's picture has to be the last one drawn, since it is the measure here. Whole PNGs
    // are compared, so a single differing pixel fails where the mean of a patch could hide it.
    const auto before = drawing->TakePicture()->EncodeToPng();
    drawing->sparing = true;
    stage.world.Step(0, 1);
    // Set back at once, as drawing is not part of the stage and would carry the flag into later
    // frames.
    drawing->sparing = false;
    EXPECT_EQ(before, drawing->TakePicture()->EncodeToPng());
  }
};

}  // namespace

TEST_F(SceneDrawingTest, CamerasShareOnePictureAndItsEffectsSeeAllBelow) {
  Stage stage;
  stage.AddPicture(stage.AddCanvas(1), {0, 0, 64, 32}, RED);
  stage.AddPicture(stage.AddCanvas(2), {0, 0, 32, 64}, GREEN);
  stage.AddPicture(stage.AddCanvas(3), {40, 40, 20, 20}, RED);
  // Not added in the order of drawing: depth decides, giving 0, 1, 1.125 and 2. The effect thus
  // comes after the large red and green pictures and before the small red square.
  stage.AddCamera(2, 3);
  stage.AddCamera(0, 1, ClearFlag::SolidColor);
  // Sees nothing itself, yet turns what the other two have drawn.
  auto* effect = stage.AddCamera(1.125f, 9)->sceneObject()->AddComponent<Negative>();
  stage.AddCamera(1, 2);
  stage.world.Step(0, 1);
  const auto picture = drawing->TakePicture();
  EXPECT_EQ(effect->sizes, (std::vector<Vector2>{{64, 64}}));
  // Green covers red here, and its negative is (1, 0, 1). Where neither lies, the black ground
  // turns white; the square at 40 is drawn after the effect and keeps its red.
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 28, 60), {1, 0, 1}));
  EXPECT_TRUE(IsNear(Mean(*picture, 34, 2, 28, 28), {0, 1, 1}));
  EXPECT_TRUE(IsNear(Mean(*picture, 34, 33, 5, 5), {1, 1, 1}));
  EXPECT_TRUE(IsNear(Mean(*picture, 42, 42, 16, 16), RED));

  // An effect that draws nothing leaves the picture as it was.
  effect->draws = false;
  stage.world.Step(0, 1);
  EXPECT_TRUE(IsNear(Mean(*drawing->TakePicture(), 2, 2, 28, 60), GREEN));
}

TEST_F(SceneDrawingTest, LayoutsSortByOrderAndKeepInsideTheirMasks) {
  Stage stage;
  stage.AddCamera(0, 0, ClearFlag::SolidColor);
  SceneObject* front = stage.AddCanvas(0, 5);
  SceneObject* back = stage.AddCanvas(0, -5);
  stage.AddPicture(back, {0, 0, 64, 64}, BLUE);
  ImageGraphic* window = stage.AddPicture(front, {0, 0, 32, 32}, GREEN);
  // The mask still cuts with its shape while its own green is hidden. Red spans 16 to 64 across
  // but is let through from 16 to 32, where the window ends.
  window->sceneObject()->AddComponent<Mask>()->showMaskGraphic = false;
  stage.AddPicture(window->sceneObject(), {16, 0, 48, 64}, RED);
  // A touch blocker catches, but does not show.
  stage.AddPicture(front, {0, 0, 64, 64}, {1, 1, 1, 0});
  stage.world.Step(0, 1);
  const auto picture = drawing->TakePicture();
  EXPECT_TRUE(IsNear(Mean(*picture, 1, 1, 14, 30), BLUE));
  EXPECT_TRUE(IsNear(Mean(*picture, 17, 1, 14, 30), RED));
  EXPECT_TRUE(IsNear(Mean(*picture, 33, 1, 30, 62), BLUE));
  ExpectSameWhenSparing(stage);
}

TEST_F(SceneDrawingTest, WhatHasEndedIsNotSeenBesideWhatTookItsPlace) {
  Stage stage;
  stage.AddCamera(0, 0, ClearFlag::SolidColor);
  SceneObject* canvas = stage.AddCanvas();
  SceneObject* old = stage.AddPicture(canvas, {0, 0, 32, 64}, RED)->sceneObject();
  stage.world.Step(0, 1);
  EXPECT_TRUE(IsNear(Mean(*drawing->TakePicture(), 2, 2, 28, 60), RED));
  stage.AddPicture(canvas, {32, 0, 32, 64}, GREEN);
  // Destroy queues the object, so the coming frame has to both end it and draw without it. The
  // green picture joins the same canvas while the old one still exists.
  stage.scene.Destroy(old);
  stage.world.Step(0, 1);
  const auto picture = drawing->TakePicture();
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 28, 60), Color::Black()));
  EXPECT_TRUE(IsNear(Mean(*picture, 34, 2, 28, 60), GREEN));
}

TEST_F(SceneDrawingTest, ACurtainShowsWhatLiesBehindItsHole) {
  Stage stage;
  stage.AddCamera(0, 0, ClearFlag::SolidColor)->backgroundColor = BLUE;
  auto* curtain = stage.AddRect(stage.AddCanvas(), {0, 0, 64, 64})->AddComponent<RawImageGraphic>();
  curtain->SetColor(RED);
  curtain->material = std::make_shared<Material>(Shader::Find("Custom/Pin Hole Mask"));
  curtain->material->SetFloat("_HoleSize", 0.25f);
  // The place counts from the middle in parts of the curtain: -0.25 of 64 units is 16 to the left
  // of 32. The blue patch from 8 to 24 has its middle there.
  curtain->material->SetFloat("_HolePosX", -0.25f);
  stage.world.Step(0, 1);
  auto picture = drawing->TakePicture();
  EXPECT_TRUE(IsNear(Mean(*picture, 8, 24, 16, 16), BLUE));
  EXPECT_TRUE(IsNear(Mean(*picture, 36, 2, 26, 60), RED));
  // Half as wide as the curtain and a quarter as high.
  curtain->material->SetFloat("_HolePosX", 0);
  curtain->material->SetFloat("_HoleSize", 0.5f);
  curtain->material->SetFloat("_SquareEnable", 1);
  curtain->material->SetFloat("_SquareSizeWidth", 0.5f);
  curtain->material->SetFloat("_SquareSizeHeight", 0.25f);
  stage.world.Step(0, 1);
  picture = drawing->TakePicture();
  EXPECT_TRUE(IsNear(Mean(*picture, 18, 26, 28, 12), BLUE));
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 12, 60), RED));
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 42, 60, 20), RED));
}

TEST_F(SceneDrawingTest, FiguresWithClearGroundStandInLayouts) {
  Stage stage;
  stage.AddCamera(1, 0, ClearFlag::SolidColor);
  Camera* portrait = stage.AddCamera(0, 4, ClearFlag::SolidColor);
  portrait->backgroundColor = Color::Clear();
  portrait->targetTexture = std::make_shared<RenderTexture>(32, 32, 24);
  portrait->sceneObject()->SetActive(false);
  stage.AddPicture(stage.AddCanvas(4), {0, 0, 32, 64}, {1, 0, 0, 0.5f});
  SceneObject* canvas = stage.AddCanvas();
  stage.AddPicture(canvas, {0, 0, 64, 64}, BLUE);
  stage.AddRect(canvas, {0, 0, 64, 64})->AddComponent<RawImageGraphic>()->texture = portrait->targetTexture;
  // Also while its object is hidden.
  portrait->Render();
  stage.world.Step(0, 1);
  const auto picture = drawing->TakePicture();
  // Half red over blue. The red is dimmed by its alpha once, when drawn into the texture; dimming
  // it again when the texture is shown would leave 0.25.
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 28, 60), {0.5f, 0, 0.5f}));
  EXPECT_TRUE(IsNear(Mean(*picture, 34, 2, 28, 60), BLUE));
  ExpectSameWhenSparing(stage);

  Texture2D read(4, 1);
  RenderTexture::SetActive(portrait->targetTexture);
  // The texture has 32 pixels for 64 units, so red ends at pixel 16. The pixels read are 14 to 17:
  // the first lies in red, the last on the clear ground.
  read.ReadPixels({14, 8, 4, 1}, 0, 0);
  RenderTexture::SetActive(nullptr);
  // The alpha has to arrive as it was drawn. Blended like a colour, 0.5 times 0.5, it would be
  // 0.25.
  EXPECT_NEAR(read.GetPixel(0, 0).a, 0.5f, 0.01f);
  EXPECT_EQ(read.GetPixel(3, 0).a, 0);
}

TEST_F(SceneDrawingTest, ASurfaceCoversWhatLiesBehindItButForItsHoles) {
  Stage stage;
  stage.AddCamera(0, 0, ClearFlag::SolidColor);
  const auto shader = Shader::Parse("Holed", "property _Color color\nproperty _Hole float 0\nholes _Hole\ncode\n"
      "vec4 Pixel() { if (position.x < _Hole) discard; return _Color; }", "Holed");
  const auto add = [&](float distance, const Color& color, float hole) {
    const auto material = std::make_shared<Material>(shader);
    material->SetColor(color);
    material->SetFloat("_Hole", hole);
    auto* renderer = stage.scene.Create("wall")->AddComponent<MeshRenderer>();
    renderer->mesh = Mesh::Get(Mesh::Primitive::Cube);
    renderer->SetSharedMaterials({material});
    renderer->sceneObject()->SetPosition({32, 32, distance});
    renderer->sceneObject()->SetLocalScale({64, 64, 1});
  };
  // The nearest wall is added first. Left of 32 it must leave no depth behind, or its hole would
  // hide the blue wall; green lies behind blue throughout and must not show.
  add(0, RED, 32);
  add(10, BLUE, 0);
  add(20, GREEN, 0);
  stage.world.Step(0, 1);
  const auto picture = drawing->TakePicture();
  EXPECT_TRUE(IsNear(Mean(*picture, 2, 2, 28, 60), BLUE));
  EXPECT_TRUE(IsNear(Mean(*picture, 34, 2, 28, 60), RED));
  ExpectSameWhenSparing(stage);
}

TEST_F(SceneDrawingTest, ALightLightsOnlyTheLayersOfItsMask) {
  Stage stage;
  // Without ambient light a ball that the sun leaves out stays dark, which makes the light's mask
  // visible.
  SceneLook::Current().ambientLight = Color::Black();
  stage.AddCamera(0, 0, ClearFlag::SolidColor)->cullingMask = 0xFF;
  auto* light = stage.scene.Create("sun")->AddComponent<Light>();
  light->type = LightType::Directional;
  light->cullingMask = 1u << 3;
  for (const int layer : {3, 5}) {
    SceneObject* ball = stage.scene.Create("ball");
    ball->layer = layer;
    ball->SetPosition({layer == 3 ? 16.0f : 48.0f, 32, 0});
    ball->SetLocalScale({30, 30, 30});
    ball->AddComponent<MeshRenderer>()->mesh = Mesh::Get(Mesh::Primitive::Sphere);
  }
  stage.world.Step(0, 1);
  const auto picture = drawing->TakePicture();
  EXPECT_GT(Mean(*picture, 12, 28, 8, 8).g, 0.8f);
  EXPECT_LT(Mean(*picture, 44, 28, 8, 8).g, 0.2f);
  ExpectSameWhenSparing(stage);
}

TEST_F(SceneDrawingTest, TheSunThrowsShadowsOnTheGround) {
  Stage stage;
  auto* camera = stage.scene.Create("camera")->AddComponent<Camera>();
  camera->sceneObject()->SetPosition({0, 10, -10});
  camera->sceneObject()->LookAt({0, 0, 0});
  camera->fieldOfView = 40;
  const auto add = [&](Mesh::Primitive shape, Vector3 place, Vector3 size) {
    auto* renderer = stage.scene.Create("shape")->AddComponent<MeshRenderer>();
    renderer->mesh = Mesh::Get(shape);
    renderer->sceneObject()->SetPosition(place);
    renderer->sceneObject()->SetLocalScale(size);
  };
  add(Mesh::Primitive::Plane, {0, 0, 0}, {3, 1, 3});
  // Above the picture, between the ground and the sun.
  add(Mesh::Primitive::Cube, {3, 20, 0}, {3, 1, 3});
  auto* sun = stage.scene.Create("sun")->AddComponent<Light>();
  sun->type = LightType::Directional;
  sun->shadows = LightShadows::Soft;
  // Turned by 90 degrees around x the sun shines straight down, so the cube at x 3, 3 units wide,
  // shades the ground from 1.5 to 4.5. The camera looks down at the origin and does not see the
  // cube, which must throw its shadow all the same.
  sun->sceneObject()->SetEulerAngles({90, 0, 0});
  stage.world.Step(0, 1);
  const auto picture = drawing->TakePicture();
  EXPECT_GT(Mean(*picture, 12, 28, 6, 6).g, 0.9f);
  EXPECT_LT(Mean(*picture, 48, 28, 6, 6).g, 0.6f);
  ExpectSameWhenSparing(stage);
}

TEST_F(SceneDrawingTest, ALightThrowsAPicture) {
  Stage stage;
  auto* camera = stage.scene.Create("camera")->AddComponent<Camera>();
  camera->sceneObject()->SetPosition({0, 10, 0});
  camera->sceneObject()->SetEulerAngles({90, 0, 0});
  camera->fieldOfView = 40;
  stage.scene.Create("ground")->AddComponent<MeshRenderer>()->mesh = Mesh::Get(Mesh::Primitive::Plane);
  auto* light = stage.scene.Create("light")->AddComponent<Light>();
  light->sceneObject()->SetPosition({0, 10, 0});
  light->sceneObject()->SetEulerAngles({90, 0, 0});
  // From a height of 10 a cone of 80 degrees reaches about 8.4 units from the middle, while the
  // camera sees about 3.6 to each side, so the cone's edge stays out of the picture.
  light->intensity = 4, light->range = 100, light->spotAngle = 80;
  const auto window = std::make_shared<Texture2D>(2, 1);
  window->SetPixels(std::array{Color::Black(), Color()});
  window->filter = TextureFilter::Point;
  light->cookie = window;
  for (const LightType type : {LightType::Directional, LightType::Spot}) {
    light->type = type;
    stage.world.Step(0, 1);
    const auto picture = drawing->TakePicture();
    EXPECT_GT(Mean(*picture, 40, 28, 6, 6).g, Mean(*picture, 18, 28, 6, 6).g + 0.2f);
    ExpectSameWhenSparing(stage);
  }
}

TEST(SceneDrawingStepsTest, OwnMaterialsAreCopiesWhateverWasSharedBefore) {
  World world;
  auto* renderer = world.scene().Create("figure")->AddComponent<MeshRenderer>();
  const auto skin = std::make_shared<Material>(nullptr), dress = std::make_shared<Material>(nullptr),
             shirt = std::make_shared<Material>(nullptr);
  renderer->SetSharedMaterials({skin, dress});
  const std::shared_ptr<Material> own = renderer->materials()[1];
  EXPECT_NE(own, dress);
  // Replaces the first material and leaves the second alone. The later materials() must therefore
  // give back the earlier copy of dress and not make a new one.
  renderer->SetSharedMaterial(shirt);
  EXPECT_EQ(renderer->sharedMaterial(), shirt);
  EXPECT_NE(renderer->material(), shirt);
  EXPECT_EQ(renderer->materials()[1], own);
}

TEST(SceneDrawingStepsTest, HooksAndSizesAreTheSameWithoutADevice) {
  const NullDrawing none(640, 1136);
  Stage stage;
  Camera* camera = stage.AddCamera(0, 0);
  auto* effect = camera->sceneObject()->AddComponent<Negative>();
  SceneObject* ball = stage.scene.Create("ball");
  ball->SetPosition({32, 32, 0});
  ball->AddComponent<MeshRenderer>()->mesh = Mesh::Get(Mesh::Primitive::Sphere);
  auto* watcher = ball->AddComponent<Watcher>();
  watcher->SetEnabled(false);
  stage.world.Step(0, 3);
  EXPECT_EQ(effect->sizes, std::vector<Vector2>(3, {640, 1136}));
  // Three frames, yet one entry. For this narrow size the view reaches about 18 units to each side
  // of x 32, so moving the ball to 500 takes it out of sight and brings the second entry.
  EXPECT_EQ(watcher->told, std::vector<bool>{true});
  ball->SetPosition({500, 32, 0});
  stage.world.Step(0, 2);
  EXPECT_EQ(watcher->told, (std::vector<bool>{true, false}));
}

TEST(SceneDrawingStepsTest, ALayoutOfManyPicturesAndTextsIsDrawnInOneCall) {
  const NullDrawing none(640, 1136);
  Stage stage;
  stage.AddCamera(0, 0);
  SceneObject* canvas = stage.AddCanvas();
  std::vector<std::shared_ptr<Texture>> textures;
  for (int i = 0; i < 6; ++i) textures.push_back(std::make_shared<Texture2D>(8, 8));
  for (int i = 0; i < 40; ++i) {
    // Each part is 20 wide and starts one unit right of the last, so neighbours overlap and their
    // order counts. Pictures and texts take turns, so the one call has to hold several textures
    // and the letters together.
    SceneObject* part = stage.AddRect(canvas, {static_cast<float>(i), 0, 20, 20});
    if (i % 2 == 0) part->AddComponent<RawImageGraphic>()->texture = textures[i % 6];
    else part->AddComponent<TextGraphic>()->SetText("Goal 決定");
  }
  stage.world.Step(0, 2);
  EXPECT_EQ(none.counts().drawCalls, 1);
}

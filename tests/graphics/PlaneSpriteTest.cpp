// Flat rectangles, and what moves on the materials of others.
#include "graphics/PlaneSprite.h"

#include "engine/Colliders.h"
#include "engine/Drawing.h"
#include "engine/Json.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Renderers.h"
#include "engine/Template.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "graphics/MaterialHelpers.h"
#include "graphics/TextureScroller.h"
#include "ui/DisplayWidgets.h"

#include <gtest/gtest.h>

using namespace Orvane;
using engine::Material;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

/// Half as many pixels as the game is designed for.
class PlaneSpriteTest : public testing::Test {
 protected:
  // The design size of 640 by 1136 is twice the screen below in each direction, so a plane that
  // follows the screen is drawn at double size. The two components on the start object come first,
  // before the singletons are used, and the plane's own object is found by name below its sprite.
  PlaneSpriteTest() {
    SceneObject* start = world.scene().Create("K4");
    start->AddComponent<SystemConfig>();
    start->AddComponent<StartingObject>();
    Task* owner = TaskManager::GetInstance()->Add(MakeTask<Task>());
    Display::GetInstance()->Adjust(Graphic::GetInstance()->Add2DCamera(nullptr, true, owner), 640, 1136);
    plane = Graphic::GetInstance()->AddPlaneSprite(owner);
    object = plane->sceneObject()->FindPath("plane");
  }
  // The text goes the same way as a prefab file: parsed, read as a template, then instantiated. It
  // has to be valid JSON, as the result of Parse is used unchecked.
  SceneObject* Make(std::string_view json) {
    return engine::Template::Read(*engine::Json::Parse(json), "test", "thing")->Instantiate();
  }

  // Members are built in this order and destroyed in reverse, so the drawing is there before the
  // world and outlasts it.
  engine::NullDrawing drawing{320, 568};
  engine::World world;
  PlaneSprite* plane;
  SceneObject* object;
};

}  // namespace

TEST_F(PlaneSpriteTest, SizeFollowsTheScreenUnlessItIsToldNotTo) {
  const engine::Mesh& mesh = *object->GetComponent<engine::MeshRenderer>()->mesh;
  const auto* outline = object->GetComponent<engine::PolygonCollider2D>();
  // Corner 1 lies opposite corner 3 about the middle, so one corner gives the whole rectangle. The
  // outline of the collider has to keep up with the mesh.
  const auto expect = [&](Vector2 corner) {
    EXPECT_EQ(mesh.vertices[1], Vector3(corner));
    EXPECT_EQ(mesh.vertices[3], Vector3(corner) * -1);
    EXPECT_EQ(outline->points[1], corner);
  };
  // The size of 1 by 1 is doubled for the half-size screen, which puts the corner at 1. Without
  // the adjustment it is at half the size, 0.5.
  expect({1, 1});
  plane->DisableAutoAdjustSize();
  expect({0.5f, 0.5f});
  EXPECT_EQ(plane->GetSize(), Vector2(1, 1));
  EXPECT_FALSE(outline->enabled());

  // The first pair is the lower left of the window and the second its extent, so the right edge is
  // at 0.5 + 0.5 = 1.
  plane->SetUVPosition({0.5f, 0}, {0.5f, 1});
  EXPECT_EQ(mesh.uv[0], Vector2(0.5f, 1));
  EXPECT_EQ(mesh.uv[2], Vector2(1, 0));
  // A new size also resets the window. Had it been kept, the lower left corner would still read
  // (0.5, 0).
  plane->SetSize({1280, 720});
  expect({640, 360});
  EXPECT_EQ(mesh.uv[3], Vector2(0, 0)) << "the whole texture again";
}

TEST_F(PlaneSpriteTest, LookLiesInItsOwnMaterial) {
  const auto material = plane->GetMaterial(PartAddress());
  const auto white = engine::Texture2D::White();
  plane->SetTexture(white);
  // A texture that is not loaded leaves the current one in place.
  plane->SetTexture("Textures/not loaded");
  EXPECT_EQ(material->mainTexture(), white);
  plane->SetTexture("");
  EXPECT_EQ(material->mainTexture(), nullptr);
  plane->SetColor({255, 0, 0});
  EXPECT_EQ(material->color(), (engine::Color{1, 0, 0, 1}));
  plane->SetColorPropertyName("_Unknown", {});
  plane->SetColor({0, 0, 255});
  EXPECT_EQ(material->color(), (engine::Color{0, 0, 1, 1})) << "the main colour stands in";

  // Setting a material takes over its look but not the object. The plane keeps its own material,
  // so pointers handed out earlier remain the right ones.
  const auto other = std::make_shared<Material>(PlaneSprite::GetShader());
  other->SetMainTexture(white);
  plane->SetMaterial(other, PartAddress());
  EXPECT_EQ(plane->GetMaterial(PartAddress()), material);
  EXPECT_EQ(material->mainTexture(), white);
}

TEST_F(PlaneSpriteTest, TexturesScrollWhileTheirDrawableIsNotPaused) {
  using Direction = TextureScroller::DIRECTION;
  auto* scroller = object->AddComponent<TextureScroller>();
  const auto offset = [&] { return plane->GetMaterial(PartAddress())->GetTextureOffset("_MainTex"); };
  // At 0.5 a second, 15 frames of 1/30 s move the texture by 0.25. In 90 frames it covers 1.5,
  // which is wrapped to 0.5. An angle of 90 degrees goes the same way as UP. Each case starts
  // again from zero because the list is replaced.
  for (const auto& [direction, frames, wanted] : std::initializer_list<std::tuple<Direction, int, Vector2>>{
           {Direction::UP, 90, {0, 0.5f}}, {Direction::DOWN, 15, {0, -0.25f}}, {Direction::LEFT, 15, {-0.25f, 0}},
           {Direction::RIGHT, 90, {0.5f, 0}}, {Direction::ANGLE, 15, {0, 0.25f}}, {Direction::UNSET, 15, {0, 0}}}) {
    // The last two entries name materials that the plane does not have, and they must be skipped
    // without disturbing the first.
    scroller->scrollInfos = {
        {.direction = direction, .angle = 90, .speed = 0.5f}, {.targetMaterialNo = 7}, {.targetMaterialNo = -1}};
    world.Step(0, frames);
    EXPECT_NEAR(offset().x, wanted.x, 1e-4f) << +direction;
    EXPECT_NEAR(offset().y, wanted.y, 1e-4f) << +direction;
  }
  // Six frames add 0.1. The six under the pause add nothing, so 0.2 is reached after the third
  // run, while x rests on the given offset of 0.25.
  scroller->scrollInfos = {{.direction = Direction::UP, .speed = 0.5f, .offsetUV = {0.25f, 0}}};
  world.Step(0, 6);
  const Vector2 before = offset();
  plane->OnPause(true);
  world.Step(0, 6);
  EXPECT_EQ(offset(), before);
  plane->OnPause(false);
  world.Step(0, 6);
  EXPECT_NEAR(offset().y, 0.2f, 1e-4f);
  EXPECT_EQ(offset().x, 0.25f);
  EXPECT_EQ(scroller->GetName(), "plane") << "animations know its object by name";
}

TEST_F(PlaneSpriteTest, AWidgetMovesTheWindowOfItsTexture) {
  // At 45 degrees the speed splits into 6 a second for each axis, or 0.2 in one frame. From 0.9
  // that gives 1.1, wrapped to 0.1 by the width of 1. The height is tiny, so y passes it some
  // 200000 times in one frame and must still end inside it.
  SceneObject* thing = Make(R"({"size": [100, 100], "UITexture": {"uvRect": [0.9, 0, 1, 0.000001]},
    "TextureScroller": {"scrollInfos": [{"direction": "angle", "angle": 45, "speed": 8.4852814}]}})");
  world.Step(0, 1);
  const engine::Rect& window = thing->GetComponent<UITexture>()->uvRect;
  EXPECT_NEAR(window.x, 0.1f, 1e-4f);
  EXPECT_TRUE(window.y >= 0 && window.y <= window.height) << window.y;
}

TEST_F(PlaneSpriteTest, AnimationsReachPrivateCopiesOfMaterials) {
  const char* const PARTS = R"("parts": {
    "a": {"engine.MeshRenderer": {"materials": ["m", "m"]}}, "b": {"engine.MeshRenderer": {"materials": ["m", "m"]}}})";
  const std::string material = R"({"shader": "UI/Default"})";
  // The helper sits on the parent and reaches the children through "applyInChild". "color_1" is
  // enabled without a property name, and slot 4 is used with none before it, to show that gaps do
  // no harm.
  SceneObject* thing = Make(engine::Replace(R"({
    "MaterialAnimationHelper": {
      "applyInChild": true, "color_0": {"enabled": true, "propertyName": "_Color"}, "color_1": {"enabled": true},
      "textureOffset_4": {"enabled": true, "propertyName": "_MainTex", "textureOffset": [0.5, 0]}
    },
    "engine.Animator": {"controller": {"first": "glow", "states": {"glow": {"tracks": {
      ".": {"MaterialAnimationHelper.color_0.color": [[0, "#FF0000"], [0.2, "#00FF00"]]}}}}}}, )" + std::string(PARTS) + "}", "\"m\"", material));
  // A second object from the same material text serves as the witness: it stays white if the
  // animation writes to private copies.
  const auto shared = Make("{" + engine::Replace(PARTS, "\"m\"", material) + "}")->FindPath("a")->GetComponent<engine::MeshRenderer>()->sharedMaterial();
  // Ten frames are 0.33 s, past the last key at 0.2 s, so the colour has settled on green.
  world.Step(0, 10);
  std::vector<std::shared_ptr<Material>> shown;
  for (const char* part : {"a", "b"})
    for (const auto& m : thing->FindPath(part)->GetComponent<engine::MeshRenderer>()->sharedMaterials()) shown.push_back(m);
  // Two parts with two slots each, so the check covers the later slots as well as the first.
  ASSERT_EQ(shown.size(), 4u);
  for (const auto& m : shown) {
    EXPECT_EQ(m->color(), (engine::Color{0, 1, 0, 1}));
    EXPECT_EQ(m->GetTextureOffset("_MainTex"), Vector2(0.5f, 0));
  }
  EXPECT_EQ(shared->color(), (engine::Color{1, 1, 1, 1}));
}

TEST_F(PlaneSpriteTest, TheStandardShaderIsAnimatedByItsOwnNames) {
  SceneObject* thing = Make(R"({
    "StandardShaderAnimationHelper": {"rimColor": {"enabled": true, "color": "#0000FF"}, "rimSize": {"enabled": true, "volume": 0.75}, "rimIntensity": {"volume": 9}},
    "engine.MeshRenderer": {"materials": [{"shader": "Custom/Standard/Standard"}]}})");
  const auto material = thing->GetComponent<engine::MeshRenderer>()->sharedMaterial();
  // The value is read before the step because "rimIntensity" has a volume but is not enabled, and
  // its 9 must not reach the material.
  const float intensity = material->GetFloat("_RimIntensity");
  world.Step(0, 1);
  EXPECT_EQ(material->GetColor("_RimColor"), (engine::Color{0, 0, 1, 1}));
  EXPECT_EQ(material->GetFloat("_RimSize"), 0.75f);
  EXPECT_EQ(material->GetFloat("_RimIntensity"), intensity);
}

TEST_F(PlaneSpriteTest, AHoleWritesOnlyWhatHasChanged) {
  auto* hole = world.scene().Create("hole")->AddComponent<PinHoleShader>();
  const auto first = std::make_shared<Material>(engine::Shader::Find("Custom/Pin Hole Mask"));
  first->SetFloat("_HoleSize", 0.25f);
  // Reading from a material gives the hole its starting values, and writing them back leaves
  // nothing marked as changed.
  hole->ReflectPropertyFromMaterial(first);
  EXPECT_EQ(hole->size(), 0.25f);
  hole->ReflectPropertyToMaterial(first);

  const auto second = std::make_shared<Material>(*first);
  second->SetFloat("_BlurThick", 0.5f);
  // The size alone has changed since the last write, so the blur that was set on the second
  // material directly survives.
  hole->SetSize(0.75f);
  hole->ReflectPropertyToMaterial(second);
  EXPECT_EQ(second->GetFloat("_HoleSize"), 0.75f);
  EXPECT_EQ(second->GetFloat("_BlurThick"), 0.5f);
  // Switching the hole off counts as a change of its own: the next write sets the blur to 0.
  hole->SetEnabled(false);
  hole->ReflectPropertyToMaterial(second);
  EXPECT_EQ(second->GetFloat("_BlurThick"), 0);
}

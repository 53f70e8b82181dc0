// Lamps, the light that fills in a face, and lines in the world.
#include "ModelFixture.h"
#include "engine/Light.h"
#include "engine/Renderers.h"
#include "graphics/Light.h"
#include "graphics/PrimitiveShape.h"

using namespace Orvane;
using engine::Vector3;

namespace {

class LightsTest : public DrawablesTest {
 protected:
  /// Shapes draw with lines that stand at the top of the scene.
  const engine::LineRenderer* FindLine(std::string_view name) {
    // Searches the top level only, and the first object with the name decides. The result is null
    // if there is none or if it has no line.
    for (const engine::SceneObject* object : world.scene().roots())
      if (object->name() == name) return object->GetComponent<engine::LineRenderer>();
    return nullptr;
  }
};

void ExpectPoints(const std::vector<Vector3>& wanted, const std::vector<Vector3>& points) {
  // A failed ASSERT leaves just this helper, not the calling test, but it keeps the loop from
  // reading past the shorter list.
  ASSERT_EQ(wanted.size(), points.size());
  for (size_t i = 0; i < wanted.size(); ++i) EXPECT_LT((wanted[i] - points[i]).Length(), 1e-3f) << "point " << i;
}

}  // namespace

TEST_F(LightsTest, ALampLightsTheLayersItIsGiven) {
  Light* light = graphic->AddLight(owner);
  const engine::Light& lamp = *light->GetEngineLight();
  EXPECT_EQ(light->GetName(), "LightObject");
  EXPECT_EQ(lamp.cullingMask, 1u) << "that of three-dimensional things";
  light->ClearRenderLayer();
  for (const int32_t layer : {14, 33, 14}) light->AddRenderLayer(layer);
  light->RemoveRenderLayer(3);
  // Layer 33 wraps to 1, so the bits are 1 << 14 and 1 << 1, together 0x4002. Adding 14 twice and
  // removing the absent layer 3 change nothing, as they would if bits were toggled.
  EXPECT_EQ(lamp.cullingMask, 0x4002u);

  light->SetColor(Color(300, -5, 128, 0.5f));
  // Channels are clamped and scaled to the range 0 to 1, and the alpha is ignored.
  EXPECT_EQ(lamp.color, engine::Color(1, 0, 128 / 255.0f, 1));
  light->SetTexture("Textures/lost");
  light->Hide();
  EXPECT_FALSE(lamp.enabled() || light->IsShown());

  light->SetRange(4);
  light->MoveRange(10, {30});
  world.Step(15, 15);
  // Halfway through 30 frames the range is halfway from 4 to 10, which is 7.
  EXPECT_NEAR(light->GetRange(), 7, 0.3f);
  graphic->PauseOfLight(true, owner);
  const float range = light->GetRange();
  world.Step(5, 5);
  // A paused light must not use up any of its movement time.
  EXPECT_EQ(light->GetRange(), range);
  graphic->PauseOfLight(false, owner);
  world.Step(20, 20);
  // With 15 + 20 frames the 30 are over, and the range has to end exactly on its target, not
  // beyond it.
  EXPECT_EQ(light->GetRange(), 10);
  // Without a duration the new range applies immediately and no movement starts.
  light->MoveRange(3, {});
  EXPECT_TRUE(light->GetRange() == 3 && !light->IsRangeMoving());

  // The light leaves with its owner, so the pointers to it must not be used from here on.
  owner->Exit();
  world.Step(2, 2);
  graphic->Reflesh(true);
  EXPECT_EQ(graphic->GetNumOfLight(), 0);
  EXPECT_EQ(world.scene().Find("LightObject"), nullptr);
}

TEST_F(LightsTest, TheSecondLampFillsWhatTheFirstMisses) {
  Light* main = graphic->AddLight();
  Light* fill = graphic->AddLight();
  // The fill light brightens as it turns away from the main one: black in the same direction, 40
  // at a right angle and 122 when opposite.
  const std::pair<float, int32_t> cases[] = {{0, 0}, {90, 40}, {120, 93}, {180, 122}};
  for (const auto& [turn, grey] : cases) {
    fill->SetRotation({0, turn, 0});
    ZqStandardSimple::SetLightColorCharacter(*main, *fill);
    EXPECT_EQ(fill->GetColor(), Color(grey, grey, grey)) << turn;
  }
}

TEST_F(LightsTest, AnArrowEndsWhereItIsTold) {
  auto* arrow = graphic->AddPrimitiveShape<PrimitiveArrow>(owner);
  const auto *shaft = FindLine("PrimitiveArrow"), *head = FindLine("ArrowHead");
  ASSERT_TRUE(shaft != nullptr && head != nullptr);
  arrow->SetColor(Color(255, 0, 0, 0.5f));
  arrow->SetWidth(5);
  EXPECT_FALSE(shaft->enabled() || head->enabled()) << "nothing is drawn yet";
  arrow->Draw({}, {0, 0, 100});
  // The shaft stops one width short of the end: 100 - 5 = 95.
  ExpectPoints({{}, {0, 0, 95}}, shaft->positions);
  // The two barbs start 10 behind the tip and 10 * tan(30°) = 5.7735 to either side.
  ExpectPoints({{5.7735f, 0, 85}, {0, 0, 95}, {-5.7735f, 0, 85}}, head->positions);
  EXPECT_EQ(head->startColor, engine::Color(1, 0, 0, 0.5f));
  arrow->SetHeadRotation(90);
  // Turning the head by 90 degrees rolls it around the shaft, so the barbs move from x to y while
  // the tip stays.
  ExpectPoints({{0, 5.7735f, 85}, {0, 0, 95}, {0, -5.7735f, 85}}, head->positions);
  // A new width recalculates the points without another Draw: 100 - 1 = 99.
  arrow->SetWidth(1);
  ExpectPoints({{}, {0, 0, 99}}, shaft->positions);
  arrow->SetRenderLayer(7);
  EXPECT_TRUE(head->sceneObject()->layer == 7 && shaft->sceneObject()->layer == 7);
  arrow->Hide();
  EXPECT_FALSE(shaft->enabled() || head->enabled());

  owner->Exit();
  world.Step(2, 2);
  EXPECT_TRUE(FindLine("PrimitiveArrow") == nullptr && FindLine("ArrowHead") == nullptr);
}

TEST_F(LightsTest, ACircleLiesFlatOrFacesTheScreen) {
  auto* circle = graphic->AddPrimitiveShape<PrimitiveCircle>();
  const auto* line = FindLine("PrimitiveCircle");
  ASSERT_NE(line, nullptr);
  circle->Draw({}, 1);
  EXPECT_EQ(line->positions.size(), 18u);
  // The line closes itself, so the first point is not repeated at the end.
  EXPECT_TRUE(line->loop);
  // Asking for 3 points gives 4, a quarter turn apart. Points and radius change at once, without
  // another Draw.
  circle->SetVertexNum(3);
  circle->SetRadius(2);
  ExpectPoints({{2, 0, 0}, {0, 0, -2}, {-2, 0, 0}, {0, 0, 2}}, line->positions);
  circle->Draw2D({0, 5, 0}, 1);
  // In 2D the circle stands upright facing the screen, so its depth stays 0.
  for (const Vector3& point : line->positions) EXPECT_NEAR(point.z, 0, 1e-5f);
  EXPECT_EQ(circle->GetMaterial(PartAddress()), nullptr);
}

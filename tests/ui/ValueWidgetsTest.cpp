/*
 * Shows small JSON layouts with numbers, pie charts and pin holes, drives them through free
 * functions and reads the result back from scene objects, materials or the matching getters. A
 * call without a widget name is not tied to one widget, so several tests put a second one beside
 * the first to see which answers. Changes over time, and what a pin hole tells its material,
 * become visible only after the world has been stepped; a layout has to be shown before there is
 * anything to find.
 */
#include "ui/ValueWidgets.h"

#include "engine/Material.h"
#include "ui/DisplayWidgets.h"
#include "ui/LayoutFixture.h"
#include "ui/UIPinHole.h"

using namespace Orvane;
using engine::SceneObject;
using engine::Vector2;

using ValueWidgetsTest = LayoutTest;
using PinHoleTest = LayoutTest;

namespace {

/// Digits 40 apart, the ones at 100, and a comma between the thousands and the hundreds.
const std::string NUMBER = R"({
  "UINumber": {"numberImageName": "number_@", "numberObjects": ["d0", "d1", "d2", "d3", "d4"], "showCommas": true, "commaObjects": ["comma"],
               "marks": [{"gameObject": "plus", "location": "leftDigit", "offsetPosition": [-30, 0, 0]}]},
  "parts": {"d0": {"at": [100, 0]}, "d1": {"at": [60, 0]}, "d2": {"at": [20, 0]}, "d3": {"at": [-20, 0]}, "d4": {"at": [-60, 0]},
            "comma": {"at": [0, -10]}, "plus": {}}
})";

}  // namespace

TEST_F(ValueWidgetsTest, DigitsStandByAlignment) {
  Show(R"({"number": )" + NUMBER + "}");
  // Writes the x of each part from left to right, a dash for a hidden one, and after the plus sign
  // the x of the mark. So "+-90" is a mark at -90, not a sum.
  const auto places = [&] {
    std::string text;
    for (const char* name : {"d4", "d3", "comma", "d2", "d1", "d0"}) {
      const SceneObject* part = layout->FindPath("number/" + std::string(name));
      text += part->activeSelf() ? std::to_string(static_cast<int>(part->localPosition().x)) + " " : "- ";
    }
    return text + "+" + std::to_string(static_cast<int>(layout->FindPath("number/plus")->localPosition().x));
  };
  // The visible digits move as one block within the five places from -60 to 100. For 42 they stand
  // at 60 and 100; centred, their middle goes from 80 to 20, which gives 0 and 40, and the mark
  // stands 30 left of the leftmost digit, at -30. Padding shows all five digits and the comma.
  // 1234567 has more digits than places, and just the five places are filled.
  const struct {
    int64_t volume;
    AlignmentType alignment;
    bool padded;
    const char* places;
  } cases[] = {
      {42, AlignmentType::Right, false, "- - - - 60 100 +30"},
      {42, AlignmentType::Right, true, "-60 -20 0 20 60 100 +-90"},
      {42, AlignmentType::Left, false, "- - - - -60 -20 +-90"},
      {42, AlignmentType::Center, false, "- - - - 0 40 +-30"},
      {0, AlignmentType::Center, false, "- - - - - 20 +-10"},
      {999, AlignmentType::Right, false, "- - - 20 60 100 +-10"},
      {1234, AlignmentType::Left, false, "- -60 -40 -20 20 60 +-90"},
      {1234567, AlignmentType::Right, false, "-60 -20 0 20 60 100 +-90"},
  };
  // One widget goes through all cases in turn, so a place must not depend on the shift that the
  // case before it left behind.
  for (const auto& c : cases) {
    SetNumberValue(c.volume, c.alignment, c.padded, "number");
    EXPECT_EQ(places(), c.places) << c.volume << " " << static_cast<int>(c.alignment) << " " << c.padded;
  }
}

TEST_F(ValueWidgetsTest, NumbersCountAndRoll) {
  Show(R"({"number": )" + NUMBER + R"(, "bad": {"UINumber": {}}})");
  EXPECT_TRUE(Find<UINumber>("bad")->IsError());
  const auto digits = [&] {
    int shown = 0;
    for (int i = 0; i < 5; i++) shown += layout->FindPath("number/d" + std::to_string(i))->activeSelf();
    return shown;
  };
  // The move takes 30 steps: after 20 the number still has two digits, the 30 paused steps do not
  // count, and 12 more lead past the end, to 100 with its three digits.
  MoveNumberVolume(100, {30});
  EXPECT_TRUE(IsNumberVolumeMoving("number"));
  world.Step(0, 20);
  EXPECT_EQ(digits(), 2);
  PauseNumber(true);
  world.Step(0, 30);
  EXPECT_EQ(digits(), 2) << "a pause holds it";
  PauseNumber(false);
  world.Step(0, 12);
  EXPECT_EQ(digits(), 3);
  EXPECT_FALSE(IsNumberVolumeMoving());
  MoveNumberVolume(7, {0});
  EXPECT_EQ(digits(), 1) << "no time: at once";

  // Four random digits, of which nothing is seen during the first three steps; the fourth step
  // brings them.
  PlayNumberDrumRoll(4, 3);
  world.Step(0, 3);
  EXPECT_EQ(digits(), 1);
  world.Step(0, 1);
  EXPECT_EQ(digits(), 4);
  StopNumberDrumRoll();
  EXPECT_EQ(digits(), 4) << "the last random number stays until the next change";
  // Setting the alignment draws the number again, from the 7 that was kept during the roll.
  SetNumberAlignment(AlignmentType::Right);
  EXPECT_EQ(digits(), 1) << "the number itself was kept";
}

TEST_F(ValueWidgetsTest, PieChartsShareTheCircle) {
  EXPECT_EQ(AddPieChartElement(1, Color::red()), -1) << "no layout";
  Show(R"({"empty": {"UIPieChart": {}}, "piechart": {"UIPieChart": {"baseChartElementImage": "base"}, "parts": {"base": {"UIImage": {"type": "filled"}}}}})");
  EXPECT_EQ(AddPieChartElement(1, Color::red(), "empty"), -1) << "nothing to copy";
  // The volumes add up to 4, so the shares are a quarter, a quarter and a half. Each element is
  // turned by what lies before it: 0, -90 and -180 degrees.
  for (int volume : {1, 1, 2}) AddPieChartElement(volume, Color::red(), "piechart");
  const auto shares = [&] {
    std::string text;
    for (const SceneObject* element : layout->FindPath("piechart")->children())
      if (const auto* image = element->GetComponent<UIImage>(); image->enabled())
        text += std::to_string(static_cast<int>(image->fillAmount * 100)) + "%" +
                std::to_string(static_cast<int>(element->localEulerAngles().z)) + " ";
    return text;
  };
  EXPECT_EQ(shares(), "25%0 25%-90 50%-180 ");
  EXPECT_EQ(GetNumOfPieChartElements(), 3) << "an empty chart has nothing to say";
  // A negative volume counts as 0, which leaves 1 and 2 of a total of 3: 33% from 0 degrees and
  // 66% from -120, both cut to whole numbers. The two removals after it name no element and change
  // nothing.
  SetPieChartElementVolume(0, -3);
  RemovePieChartElement(5);
  RemovePieChartElement(-1);
  EXPECT_EQ(shares(), "0%0 33%0 66%-120 ");
  RemovePieChartElement(1);
  // After the removal the last element has moved up to index 1. With its volume at 0 the total is
  // 0 too, and the shares must come out as 0 instead of a division by zero.
  SetPieChartElementVolume(1, 0);
  EXPECT_EQ(shares(), "0%0 0%0 ") << "nothing to share";
}

TEST_F(PinHoleTest, TellsItsCurtainOnlyWhatChanged) {
  Show(R"({"hole": {"UIPinHole": {"holeSize": 0.25, "shapeType": "square", "squareSize": [0.5, 0.25]}}})");
  auto* hole = Find<UIPinHole>("hole");
  world.Step(0, 1);
  auto material = hole->material;
  ASSERT_TRUE(material);
  EXPECT_EQ(material->GetFloat("_HoleSize"), 0.25f);
  EXPECT_EQ(material->GetFloat("_SquareEnable"), 1);
  EXPECT_EQ(material->GetFloat("_SquareSizeHeight"), 0.25f);

  // A value that the widget itself never set. If it is still there after the next step, the size
  // was not written again, though colour and shape were.
  material->SetFloat("_HoleSize", 9);
  SetPinHoleLineColor(Color::red());
  SetPinHoleShapeType(PinHoleShapeType::Texture, "hole");
  world.Step(0, 1);
  EXPECT_EQ(material->GetFloat("_HoleSize"), 9);
  EXPECT_EQ(material->GetFloat("_MaskTexEnable"), 1);
  EXPECT_EQ(material->GetFloat("_SquareEnable"), 0);
  EXPECT_EQ(material->GetColor("_HoleLineColor").g, 0);

  const engine::SceneObject* copy = world.scene().Clone(*hole->sceneObject());
  EXPECT_NE(copy->GetComponent<UIPinHole>()->material, material) << "each curtain has its own hole";
  hole->SetEnabled(false);
  EXPECT_FALSE(hole->material);
  hole->SetEnabled(true);
  world.Step(0, 1);
  EXPECT_EQ(hole->material->GetFloat("_HoleSize"), 0.25f) << "a new material is told everything";
}

TEST_F(PinHoleTest, Moves) {
  Show(R"({"hole": {"UIPinHole": {"holeSize": 0}}})");
  MovePinHoleSize(2.5f, {15}, "hole");
  MovePinHolePosition({0.3f, 0.5f}, {0});
  EXPECT_FALSE(IsPinHolePositionMoving());
  EXPECT_EQ(GetPinHolePosition(), (Vector2{0.3f, 0.5f}));
  // 8 of 15 steps towards 2.5 would be about 1.33, and 7 would be 1.17; the tolerance takes
  // either, so the test does not depend on whether the first step counts.
  world.Step(0, 8);
  const float half = GetPinHoleSize();
  EXPECT_NEAR(half, 1.25f, 0.2f);
  PausePinHole(true);
  world.Step(0, 8);
  EXPECT_EQ(GetPinHoleSize(), half);
  PausePinHole(false);
  // The running move writes its own size in the next step and so overrides this 0. Only after the
  // move is cancelled does a size that was set stay.
  SetPinHoleSize(0);
  world.Step(0, 1);
  EXPECT_GT(GetPinHoleSize(), half) << "a running move wins";
  CancelMovePinHoleSize();
  SetPinHoleSize(0.1f);
  world.Step(0, 1);
  EXPECT_EQ(GetPinHoleSize(), 0.1f);
}

TEST_F(PinHoleTest, QuestionsOverSeveralAreAnsweredByTheFirstWithSomethingToSay) {
  EXPECT_EQ(GetPinHoleShapeType(), PinHoleShapeType::Circle) << "no layout";
  Show(R"({"a": {"UIPinHole": {"holeSize": 0}}, "b": {"UIPinHole": {"holeSize": 0.4, "shapeType": "square", "holePosition": [0.3, 0.5]}}})");
  // The size 0 of a, and its circle below, count as nothing to say, so the question goes on to b.
  EXPECT_EQ(GetPinHoleSize(), 0.4f);
  EXPECT_EQ(GetPinHolePosition(), (Vector2{0.3f, 0.5f}));
  EXPECT_EQ(GetPinHoleShapeType(), PinHoleShapeType::Square);
  SetPinHoleSize(-1, "a");
  SetPinHoleSize(-2, "b");
  // Neither size is above 0 now, and the answer is that of b, the later one.
  EXPECT_EQ(GetPinHoleSize(), -2);
  // The red of a does not get through: the answer is the white of b, and further down the blue of
  // b.
  SetPinHoleLineColor(Color::red(), "a");
  EXPECT_EQ(GetPinHoleLineColor(), Color::white());
  SetPinHoleLineColor(Color::blue(), "b");
  EXPECT_EQ(GetPinHoleLineColor().b(), 255);
  EXPECT_EQ(GetPinHoleLineColor().r(), 0);
}

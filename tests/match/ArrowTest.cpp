// Arrows of the game's own content, pulled without anybody on the pitch.
#include "masterdata/Store.h"
#include "match/play/ArrowGuides.h"
#include "match/play/Match.h"

namespace Orvane {

using engine::Vector3;

// Pulls each kind of arrow by code, without touch input, and checks the angles, distances, forces
// and end points it gives back. The constructor loads the master data and waits for it before it
// begins a match, and sets the pitch's rect last, because the passes are cut at its lines. Add
// then hangs an arrow under the store's owner and steps frames until it has loaded. Every test
// works on an arrow that is ready, and time passes only where a test calls Step.
struct ArrowTest : testing::Test {
  ArrowTest() {
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    store.Wait();
    RunningMatch::GetInstance().Begin();
    Match().pitch.rect = {0, 0, 50, 80};
  }
  template <class T>
  T* Add() {
    // A fresh arrow must still be loading, or the wait would prove nothing. The cap of 300 frames
    // turns a load that hangs into a failure that prints the collected errors.
    T* arrow = store.owner->AddTask(MakeTask<T>());
    EXPECT_TRUE(arrow->IsLoading());
    for (int i = 0; i < 300 && arrow->IsLoading(); ++i) store.Step();
    EXPECT_FALSE(arrow->IsLoading()) << store.errors;
    return arrow;
  }

  Store store;
};

// Linear moves cover the same way in each tick, so a test can work out the ticks as way divided by
// speed.
constexpr auto LINEAR = Interpolation::Mode::Linear;
constexpr auto ONCE = Interpolation::LoopType::None;

TEST_F(ArrowTest, AimsAreWholeNumbers) {
  auto* arrow = Add<ArrowPass>();
  arrow->SetAngle(-90);
  // Angles are wrapped into 0 to 360 and scaled by 65535: -90 becomes 270, and 270 * 65535 =
  // 17694450. 360 wraps to 0.
  EXPECT_EQ(arrow->GetAngleToInt(), 17694450);
  arrow->SetAngle(360);
  EXPECT_EQ(arrow->GetAngleToInt(), 0);
  arrow->SetDistance(10);
  EXPECT_EQ(arrow->GetDistanceToInt(), 655350);
  arrow->SetLimitOfDistance(2, 8);
  // The limits are applied on reading, when true is passed; the raw distance is kept, so 1 reads
  // as 2 or as 1.
  EXPECT_EQ(arrow->GetDistance(true), 8);
  arrow->SetDistance(1);
  EXPECT_EQ(arrow->GetDistance(true), 2);
  EXPECT_EQ(arrow->GetDistance(false), 1);
}

TEST_F(ArrowTest, MovesTakeTheShorterWay) {
  auto* arrow = Add<ArrowPass>();
  arrow->SetAngle(350);
  arrow->MoveAngle(10, 2, LINEAR, ONCE);
  float turned = 0, last = 350;
  int32_t ticks = 0;
  for (; arrow->IsAngleMoving() && ticks < 100; ++ticks) {
    store.Step();
    // The remainder brings the step over 360 back to a small one: from 359 to 1 counts 2, not 358.
    // The long way round would add up to 340.
    turned += std::fabs(std::remainder(arrow->GetAngle() - last, 360.0f));
    last = arrow->GetAngle();
  }
  EXPECT_NEAR(turned, 20, 0.1f);
  // 20 degrees at 2 a tick take 10 ticks, and about one more to notice the end.
  EXPECT_NEAR(ticks, 11, 2);
  EXPECT_NEAR(arrow->GetAngle(), 10, 0.01f);

  arrow->MoveAngle(11, 2, LINEAR, ONCE);
  EXPECT_FALSE(arrow->IsAngleMoving()) << "less than a tick's way is done at once";
  EXPECT_NEAR(arrow->GetAngle(), 11, 0.01f);
  arrow->MoveDistanceFromInt(655350, 0, LINEAR, ONCE);
  EXPECT_FALSE(arrow->IsDistanceMoving());
  EXPECT_EQ(arrow->GetDistance(false), 10);
  arrow->MoveDistance(20, 1, LINEAR, ONCE);
  store.Step();
  arrow->CancelMove();
  EXPECT_LT(arrow->GetDistance(false), 20);
}

TEST_F(ArrowTest, PassesEndAtTheLines) {
  auto* arrow = Add<ArrowPass>();
  const auto tail = [arrow](const Vector3& from, float angle, float distance) {
    arrow->SetPositionCenter(from);
    arrow->Pull(angle, distance);
    return arrow->GetPositionTail();
  };
  // The rect's 80 puts the line at z 40. A pull to 50 is cut to 39.2, a little inside; across, the
  // line at 25 gives 24.5.
  EXPECT_NEAR(tail({0, 2.4f, 30}, 0, 20).z, 39.2f, 0.01f);
  EXPECT_NEAR(tail({20, 2.4f, 0}, 90, 10).x, 24.5f, 0.01f);
  EXPECT_NEAR(tail({0, 2.4f, 30}, 0, 5).z, 35, 0.01f);
  EXPECT_TRUE(arrow->IsShown());
  arrow->Pull(0, 0);
  EXPECT_FALSE(arrow->IsShown()) << "too short to count";

  arrow->DisableControl();
  arrow->Pull(90, 7);
  EXPECT_EQ(arrow->GetAngle(), 0);

  ArrowPassGuide* guide = arrow->GetArrowPassGuide();
  guide->Use(true);
  guide->Pull(180, 12);
  EXPECT_FALSE(guide->IsShown());
  // The guide's pull counts for the pass although the guide is not shown: 30 - 12 = 18.
  EXPECT_NEAR(arrow->CalcPassPosition().z, 18, 0.01f);
}

TEST_F(ArrowTest, TheForceGrowsWithTheSquareOfThePull) {
  auto* arrow = Add<ArrowShot>();
  arrow->SetLimitOfDistance(2, 12);
  const float rate = Match().defines->ToHundredth(Define::ParamType::ArrowPullForceRate);
  // With limits 2 and 12 the force is (2 + 10 * ((d - 2) / 10)^2) * rate: a pull of 7 gives 2 + 10
  // * 0.25 = 4.5.
  EXPECT_NEAR(arrow->CalcForce(2, 0).z, 2 * rate, 0.01f);
  EXPECT_NEAR(arrow->CalcForce(7, 0).z, 4.5f * rate, 0.01f);
  EXPECT_NEAR(arrow->CalcForce(12, 90).x, 12 * rate, 0.01f);

  arrow->SetHeadAngleOffset(50);
  // The offset stops at 45 degrees to either side: 45 * 65535 = 2949075.
  EXPECT_EQ(arrow->GetHeadAngleOffsetToInt(), 2949075);
  arrow->SetHeadAngleOffset(-50);
  EXPECT_EQ(arrow->GetHeadAngleOffsetToInt(), -2949075);
  arrow->SetAngle(350);
  // The head may point up to 90 degrees away from the arrow: 350 + 90 wraps to 80.
  EXPECT_TRUE(arrow->IsHeadMovable(80));
  EXPECT_FALSE(arrow->IsHeadMovable(81));

  arrow->SetForce({1, 0, 0});
  ArrowShotGuide* guide = arrow->GetArrowShotGuide();
  guide->SetForce({0, 0, 9});
  EXPECT_EQ(arrow->GetForce(true).x, 1) << "a hidden guide has no say";
  guide->Pull(0, 10);
  EXPECT_TRUE(guide->IsShown());
  EXPECT_EQ(arrow->GetForce(true).z, 9);
  EXPECT_EQ(arrow->GetForce(false).x, 1);
}

TEST_F(ArrowTest, ThrowsFillTheirCircle) {
  auto* arrow = Add<ArrowThrow>();
  arrow->SetLimitOfDistance(0, 5);
  EXPECT_EQ(arrow->CalcThrowDistance({0, 0, 8}), 0) << "no circle yet";
  arrow->SetCircleSize(10);
  // The finger's way is scaled from the circle to the limit: 8 * 5 / 10 = 4. GetPositionThrow goes
  // back the other way, 2.5 * 10 / 5 = 5.
  EXPECT_NEAR(arrow->CalcThrowDistance({0, 0, 8}), 4, 0.001f);
  arrow->Pull(0, 2.5f);
  EXPECT_NEAR(arrow->GetPositionThrow().z, 5, 0.001f);
  EXPECT_NEAR(arrow->GetPositionTail().z, -2.5f, 0.001f) << "the finger is behind";
}

TEST_F(ArrowTest, TheFingersArrowWaitsForAPullThatCounts) {
  auto* arrow = Add<ArrowFinger>();
  arrow->Pull(0, 1.45f);
  EXPECT_FALSE(arrow->IsShown());
  arrow->Pull(0, 1.5f);
  EXPECT_TRUE(arrow->IsShown());
  // Once shown, the arrow stays when the pull falls back to nothing; the threshold of 1.5 holds
  // only for its first showing.
  arrow->PullFromInt(0, 0);
  EXPECT_TRUE(arrow->IsShown());
}

}  // namespace Orvane

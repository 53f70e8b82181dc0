/*
 * Checks arithmetic, geometry and easing helpers against values worked out beforehand. The
 * functions are called directly, without a world, and the cases lean on borders: halves, overflow,
 * segments without length, touching shapes and numbers outside an enum. The curves are sampled at
 * a few times over a rising and a falling range, so a curve that ignores its start or its
 * direction fails.
 */
#include "framework/Mathf.h"

#include <gtest/gtest.h>

#include "framework/Interpolation.h"
#include "partner/Easing.h"

using namespace Orvane;

using engine::Vector3;
using KvSystem::Easing;
using KvSystem::EasingType;

namespace {

// Compares by the distance between the points, so the tolerance bounds the whole offset and not
// one coordinate at a time.
void ExpectNear(const Vector3& expected, const Vector3& v) {
  EXPECT_NEAR(0, Vector3::Distance(expected, v), 1e-4f) << v.x << " " << v.y << " " << v.z;
}

}  // namespace

TEST(MathfTest, Numbers) {
  EXPECT_FLOAT_EQ(1, Mathf::Sin(90));
  EXPECT_FLOAT_EQ(-1, Mathf::Cos(180));
  // The arguments are value, minimum, maximum. Here the limits are crossed, and 10 comes back
  // although the maximum is 0.
  EXPECT_EQ(10, Mathf::Clamp(5, 10, 0)) << "the minimum wins";
  EXPECT_EQ(0.5f, Mathf::Clamp(0.5f, 0, 1));
  // The positive counterpart of INT32_MIN does not fit in 32 bits, so the value stays as it is.
  EXPECT_EQ(INT32_MIN, Mathf::Abs(INT32_MIN));
  // Halves go away from zero on both sides, not to the nearest even number, which would give 2 and
  // -2.
  EXPECT_EQ(3, Mathf::Round(2.5f));
  EXPECT_EQ(-3, Mathf::Round(-2.5f));
  EXPECT_EQ(0, Mathf::RoundToInt(-0.4f));
  // A float beyond the range of int32_t is held at the largest value instead of being cast, which
  // would be undefined.
  EXPECT_EQ(INT32_MAX, Mathf::CeilToInt(1e20f));
  // Zero counts as one digit, a minus sign counts as none, and the last case needs more than 32
  // bits.
  EXPECT_EQ(1, Mathf::GetDigitNumber(0));
  EXPECT_EQ(3, Mathf::GetDigitNumber(-120));
  EXPECT_EQ(10, Mathf::GetDigitNumber(9999999999));
  EXPECT_EQ(1, Mathf::ByteToMByte(1048576));
}

TEST(MathfTest, Angles) {
  // Straight down is 270 and not -90: angles are given as positive turns.
  EXPECT_FLOAT_EQ(270, Mathf::CalcAngle(0, 0, 0, -1));
  // Whole turns are added or taken off: -30 + 360 = 330 and 725 - 2 * 360 = 5.
  EXPECT_EQ(330, Mathf::AdjustAngle(-30));
  EXPECT_EQ(5, Mathf::AdjustAngle(725));
  // The result is the shorter signed turn from the second angle to the first: 10 - 350 = -340
  // becomes 20. Exactly half a turn stays positive here.
  EXPECT_EQ(20, Mathf::CalcAngleDistance(10, 350));
  EXPECT_EQ(-20, Mathf::CalcAngleDistance(350, 10));
  EXPECT_EQ(180, Mathf::CalcAngleDistance(190, 10));
  // A ball of radius 5 that rolls its own circumference, 2 * PI * 5, has turned once.
  EXPECT_FLOAT_EQ(360, Mathf::GetAngleByBallMove(2 * Mathf::PI * 5, 5));
}

TEST(MathfTest, LinesAndSegments) {
  const Vector3 a(0, 0, 0), b(10, 0, 0);
  EXPECT_EQ(Vector3(4, 0, 0), Mathf::GetNearestPointOnSegment(a, b, {4, 3, 0}));
  // The foot of the perpendicular would be at x = 14, so the end at 10 is taken. A segment without
  // length gives its one point.
  EXPECT_EQ(b, Mathf::GetNearestPointOnSegment(a, b, {14, 3, 0}));
  EXPECT_EQ(a, Mathf::GetNearestPointOnSegment(a, a, {14, 3, 0}));
  // Two equal points span no line, so the distance to that point counts: 3 and 4 give 5. With a
  // real line along x, just the height of 4 is left.
  EXPECT_EQ(5, Mathf::GetDistanceToPointFromLine(a, Vector3(), {3, 4, 0}));
  EXPECT_EQ(4, Mathf::GetDistanceToPointFromLine(a, b, {3, 4, 0}));
  // The first argument is the normal. Its length of 2 does not count: the other two points differ
  // by 4 along it, and the result is 4, not 8.
  EXPECT_EQ(4, Mathf::GetDistanceFromPlaneToPoint({0, 2, 0}, {1, 5, 1}, {0, 1, 0}));

  Vector3 out1, out2;
  // The nearest pair is found from an end of one segment and its nearest point on the other. out1
  // is that end, so here it lies on the second segment. With the two single points below, all ends
  // are equally far and out2 lies on the second.
  EXPECT_EQ(2, Mathf::GetDistanceFromSegmentToSegment(a, b, {5, 2, 0}, {5, 9, 0}, out1, out2));
  EXPECT_EQ(Vector3(5, 2, 0), out1);
  EXPECT_EQ(Vector3(5, 0, 0), out2);
  EXPECT_EQ(3, Mathf::GetDistanceFromSegmentToSegment(a, b, {5, -3, 0}, {5, 4, 0}, out1, out2)) << "only ends count";
  EXPECT_EQ(5, Mathf::GetDistanceFromSegmentToSegment(a, a, {3, 4, 0}, {3, 4, 0}, out1, out2));
  EXPECT_EQ(Vector3(3, 4, 0), out2);

  bool found = false;
  // Each line is a point and a direction, without ends: the nearest points, x = 4 on the first and
  // z = 0 on the second, lie outside the stretch the vectors cover.
  EXPECT_EQ(3, Mathf::GetDistanceFromLineToLine(a, {2, 0, 0}, {4, 3, 5}, {0, 0, 1}, out1, out2, found, true));
  EXPECT_TRUE(found);
  ExpectNear({4, 0, 0}, out1);
  ExpectNear({4, 3, 0}, out2);
  // Cleared because the call before set it. Parallel lines still have a distance, but no single
  // nearest pair, so the flag must stay false.
  found = false;
  EXPECT_EQ(3, Mathf::GetDistanceFromLineToLine(a, {2, 0, 0}, {4, 3, 0}, {1, 0, 0}, out1, out2, found, true));
  EXPECT_FALSE(found);

  // The crossing is sought in x and z; height plays no part. The first line is 3.5 high at x = 5,
  // yet y comes out as 0. Without a crossing the zero vector is returned.
  ExpectNear({5, 0, 0}, Mathf::CalcIntersectionLineAndLine({0, 7, 0}, b, {5, 0, -5}, {5, 0, 5}));
  EXPECT_EQ(Vector3(), Mathf::CalcIntersectionLineAndLine(a, b, {5, 0, 1}, {5, 0, 5})) << "beyond an end";
  EXPECT_EQ(Vector3(), Mathf::CalcIntersectionLineAndLine(a, b, {0, 0, 1}, {10, 0, 1})) << "parallel";
}

TEST(MathfTest, Hits) {
  // A rectangle is given by its centre and full size, so this one spans x from -2 to 2 and y from
  // -1 to 1.
  const Mathf::Rect rect{{0, 0}, 4, 2};
  EXPECT_TRUE(Mathf::HitTest(rect, Mathf::Rect{{3, 0}, 2, 2})) << "a shared edge hits";
  EXPECT_FALSE(Mathf::HitTest(rect, Mathf::Rect{{0, 3}, 2, 2}));
  EXPECT_FALSE(Mathf::HitTest(Mathf::Circle{{0, 0}, 1}, Mathf::Circle{{2, 0}, 1})) << "touching circles do not";
  EXPECT_TRUE(Mathf::HitTest(rect, Mathf::Circle{{0, 2}, 1}));
  // The corner is at (2, 1). This centre is 0.6 off both ways, about 0.85 away and within the
  // radius; the next is 0.8 off both ways, about 1.13 away.
  EXPECT_TRUE(Mathf::HitTest(rect, Mathf::Circle{{2.6f, 1.6f}, 1}));
  EXPECT_FALSE(Mathf::HitTest(rect, Mathf::Circle{{2.8f, 1.8f}, 1})) << "past the corner";
}

TEST(MathfTest, LinesCutCircles) {
  using Points = std::array<engine::Vector2, 2>;
  // A level line at height y against the unit circle: two points at 0, the same point twice where
  // it touches at 1, nothing at 2.
  const auto cut = [](float y) { return Mathf::GetIntersectionOfLineAndCircle({-2, y}, {2, y}, {0, 0}, 1); };
  EXPECT_EQ(cut(0), (Points{engine::Vector2(1, 0), engine::Vector2(-1, 0)}));
  EXPECT_EQ(cut(1), (Points{engine::Vector2(0, 1), engine::Vector2(0, 1)}));
  EXPECT_FALSE(cut(2));
  EXPECT_FALSE(Mathf::GetIntersectionOfLineAndCircle({1, 1}, {1, 1}, {0, 0}, 5)) << "a point is no line";
  // The height of 50 is ignored; on the ground 2.9 is less than the radii 1 + 2. A point exactly
  // on the radius, as below, is outside.
  EXPECT_TRUE(Mathf::IsInRangeByCircle({0, 50, 0}, 1, {0, 0, 2.9f}, 2));
  EXPECT_FALSE(Mathf::IsInRangeByPoint({}, 2, {0, 0, 2}));
}

TEST(InterpolationTest, Curves) {
  using Mode = Interpolation::Mode;
  // From 0 to 1 at 0.2, 0.45 and 0.8.
  const float expected[][3] = {
      {0.2f, 0.45f, 0.8f},                    // Linear
      {0.04f, 0.2025f, 0.64f},                // Add
      {0.36f, 0.6975f, 0.96f},                // Sub
      {0.557300f, 1.000346f, 0.972358f},      // Spring
      {0.048943f, 0.239594f, 0.690983f},      // InSine
      {0.309017f, 0.649448f, 0.951057f},      // OutSine
      {0.095492f, 0.421783f, 0.904508f},      // InOutSine
      {0.060000f, 0.249844f, 0.697500f},      // InBounce
      {0.302500f, 0.818906f, 0.940000f},      // OutBounce
      {0.113750f, 0.462188f, 0.886250f},      // InOutBounce
      {-0.046451f, -0.098388f, 0.294198f},    // InBack
      {0.705802f, 1.065253f, 1.046451f},      // OutBack
      {-0.092556f, 0.259406f, 1.092556f},     // InOutBack
      {0.04f, 0.2025f, 0.64f},                // InQuad
      {0.36f, 0.6975f, 0.96f},                // OutQuad
      {0.08f, 0.405f, 0.92f},                 // InOutQuad
      {0, 0, 0},                              // Switch
      {-0.001953f, 0.011049f, -0.125f},       // InElastic
      {1.125f, 1.044194f, 1.001953f},         // OutElastic
      {0.007812f, -0.125f, 0.992188f},        // InOutElastic
      {0.0016f, 0.041006f, 0.4096f},          // InQuart
      {0.5904f, 0.908494f, 0.9984f},          // OutQuart
      {0.0128f, 0.328050f, 0.9872f},          // InOutQuart
      {0.003906f, 0.022097f, 0.25f},          // InExpo
      {0.75f, 0.955806f, 0.996094f},          // OutExpo
      {0.007812f, 0.25f, 0.992188f},          // InOutExpo
  };
  // The mode's number picks the row of the table, so the rows must keep the order of the enum, and
  // a new mode needs its row at the same place.
  for (int i = 0; i <= +Mode::InOutExpo; ++i) {
    const Mode mode{i};
    const float v[] = {0.2f, 0.45f, 0.8f};
    for (int k = 0; k < 3; ++k) {
      EXPECT_NEAR(expected[i][k], Interpolation::Calc(0, 1, v[k], mode), 2e-5f) << i << " at " << v[k];
      // The same fraction over a falling range: linear at 0.2 gives 7 - 4 * 0.2 = 6.2. The
      // tolerance is wider because the span of 4 also stretches the error.
      EXPECT_NEAR(7 - 4 * expected[i][k], Interpolation::Calc(7, 3, v[k], mode), 1e-4f) << i << " at " << v[k];
    }
    // The curves come within 2^-10 of the span, or half that for the two-sided one: InExpo starts
    // at 7 - 4 / 1024, about 6.996, instead of 7.
    const float miss = mode == Mode::InOutExpo ? 4 / 2048.0f : 4 / 1024.0f;  // the exponential curves miss their ends
    const bool missesStart = mode == Mode::InExpo || mode == Mode::InOutExpo;
    const bool missesEnd = mode == Mode::OutExpo || mode == Mode::InOutExpo;
    EXPECT_NEAR(missesStart ? 7 - miss : 7, Interpolation::Calc(7, 3, 0, mode), 2e-6f) << i;
    EXPECT_NEAR(missesEnd ? 3 + miss : 3, Interpolation::Calc(7, 3, 1, mode), 2e-6f) << i;
  }
  // A number outside the enum gives the end value at once, whatever the time.
  EXPECT_EQ(3, Interpolation::Calc(7, 3, 0.5f, Mode{26}));
  EXPECT_EQ(3, Interpolation::Calc(7, 3, 0.5f, Mode{-1}));
  EXPECT_EQ(3, Interpolation::Calc(7, 3, 1.5f, Mode::Linear));
  EXPECT_EQ(2.25f, Interpolation::Calc(0, 1, 1.5f, Mode::InQuad)) << "only linear and spring are held";
  // A vector is eased by component with one fraction, 0.5 * 0.5 = 0.25; y has equal ends and stays
  // at 1.
  EXPECT_EQ(Vector3(0.25f, 1, -0.5f), Interpolation::Calc(Vector3(0, 1, 0), Vector3(1, 1, -2), 0.5f, Mode::InQuad));
}

TEST(EasingTest, CurvesOfTheirOwn) {
  const struct { KvSystem::EasingDelegate curve; float at2, at8; } cases[] = {
      {Easing::EaseInCubic, 0.008f, 0.512f},       {Easing::EaseOutCubic, 0.488f, 0.992f},
      {Easing::EaseInOutCubic, 0.032f, 0.968f},    {Easing::EaseInQuint, 0.00032f, 0.32768f},
      {Easing::EaseOutQuint, 0.67232f, 0.99968f},  {Easing::EaseInOutQuint, 0.00512f, 0.99488f},
      {Easing::EaseInCirc, 0.020204f, 0.4f},       {Easing::EaseOutCirc, 0.6f, 0.979796f},
      {Easing::EaseInOutCirc, 0.041742f, 0.958258f},
      {Easing::EaseInOutBack, -0.092556f, 1.092556f}};
  for (const auto& [curve, at2, at8] : cases) {
    EXPECT_NEAR(at2, curve(0, 1, 0.2f), 1e-6f) << &curve - &cases[0].curve;
    EXPECT_NEAR(3 - 2 * at8, curve(3, 1, 0.8f), 1e-6f);
  }
  // Clerp takes the short way round and does not wrap its result: 350 to 10 is 20 forwards,
  // halfway is 360, and the way back gives 0.
  EXPECT_EQ(360, Easing::Clerp(350, 10, 0.5f));
  EXPECT_EQ(0, Easing::Clerp(10, 350, 0.5f));
  EXPECT_EQ(45, Easing::Clerp(0, 90, 0.5f));
  EXPECT_EQ(0, Easing::Punch(1, 1));
  EXPECT_NEAR(-0.649519f, Easing::Punch(3, 0.2f), 1e-5f);
}

// Compares addresses, so a different function with equal values would fail. The numbers 40 and -1
// yield Linear, not a null pointer.
TEST(EasingTest, FunctionsByType) {
  const auto function = [](int type) { return KvSystem::EasingTypeExtension::GetFunction(EasingType{type}); };
  EXPECT_EQ(&Easing::EaseOutExpo, function(19));
  EXPECT_EQ(&Easing::EaseInOutCirc, function(23));
  EXPECT_EQ(&Easing::EaseInOutElastic, function(32));
  EXPECT_EQ(&Easing::Linear, function(40));
  EXPECT_EQ(&Easing::Linear, function(-1));
}

// What an aimed shot shows before it is played.
#include <gtest/gtest.h>

#include "match/Pitches.h"
#include "match/core/Hits.h"
#include "match/core/ShotPaths.h"

namespace Orvane {

using engine::Vector3;

// Predicts on a fresh copy of the pitch, so one prediction does not build on another and the pitch
// stays as it was. The path is reused: what Predict returns is overwritten by the next call, so
// values to be compared are copied first.
struct ShotPathsTest : testing::Test {
  ShotPathsTest() {
    using Define::ParamType;
    pitch.defines.Set(ParamType::DribbleShootPowerRate, 320);
    pitch.defines.Set(ParamType::PassCatchRange, 400);
    pitch.defines.Set(ParamType::PassCatchableSpeed, 1000);
    pitch.AddWalls();
    shooter = pitch.AddCharacter(GameTeam::Left, {0, 0, -20});
    ball = pitch.AddBall({0, 1.6f, 0});
  }
  const ShotPath& Predict(const Vector3& force, bool dribbled = false, float headAngle = 0) {
    *ahead = *pitch.state;
    ShotPaths::Predict(*ahead, {shooter, force, headAngle, dribbled}, *path);
    return *path;
  }
  // Needs a line with at least one point.
  static const Vector3& End(const ShotPath::Line& line) { return line.points[static_cast<size_t>(line.count - 1)]; }

  TestPitch pitch;
  CharacterNo shooter;
  BodyNo ball;
  std::unique_ptr<MatchState> ahead = std::make_unique<MatchState>();
  std::unique_ptr<ShotPath> path = std::make_unique<ShotPath>();
};

/// The match itself, which hears of its contacts.
struct RealStep final : ContactListener {
  explicit RealStep(MatchState& state) : state(state) {}
  void OnContact(const Contact& first, const Contact&) override { Hits::Count(state, first); }
  MatchState& state;
};

TEST_F(ShotPathsTest, TheShotGoesWhereTheLineShows) {
  pitch.AddCharacter(GameTeam::Right, {14, 0, 6});
  for (const float x : {-3.0f, 0.0f, 2.0f}) {
    const Vector3 force(x, 0, 45);
    Predict(force);
    EXPECT_TRUE(path->ballMoved);
    // The shooter touches the ball when their centres are 3.3 + 1.65 = 4.95 apart.
    EXPECT_NEAR(path->character.reflect.z, -5, 1) << "where it strikes the ball";

    const auto match = std::make_unique<MatchState>(*pitch.state);
    RealStep real(*match);
    Physics::AddForce(*match, match->object(shooter).body, force, 1);
    Vector3 last;
    for (int32_t i = 0; i < 900 && match->object(BALL_NO).reflectCount <= 1; ++i) {
      // Taken before the update, so when the ball is reflected a second time this is where it was
      // just before. If that does not happen, the loop ends once both have come to rest.
      last = match->physics[ball].position;
      Physics::Step(*match, i % 3, &real);
      if (i > 3 && !match->physics[ball].IsVelocityUpdating() && !match->BodyOf(shooter)->IsVelocityUpdating()) break;
    }
    const Vector3 shown = End(path->ball);
    EXPECT_NEAR(shown.x, last.x, 1) << x;
    EXPECT_NEAR(shown.z, last.z, 1) << x;
  }
  EXPECT_EQ(pitch.state->physics[ball].position, Vector3(0, 1.6f, 0)) << "nothing has happened yet";
}

TEST_F(ShotPathsTest, TheHeadAngleBendsThePath) {
  // Moved out of the way, so that the curve is not broken by a hit.
  pitch.state->physics[ball].position = {-20, 1.6f, 20};
  const float straight = End(Predict({0, 0, 30}).character).x;
  const float right = End(Predict({0, 0, 30}, false, 30).character).x, left = End(Predict({0, 0, 30}, false, -30).character).x;
  EXPECT_NEAR(straight, 0, 0.01f);
  EXPECT_GT(std::fabs(right), 1);
  EXPECT_NEAR(right, -left, 0.1f);
}

TEST_F(ShotPathsTest, ADribbleBendsAsItsLineShows) {
  pitch.state->character(shooter).param.SetDribbleSpeedRatePercentage(70);
  // The ball lies ahead of the dribbler and would otherwise be struck.
  pitch.state->physics[ball].simulated = false;
  const Vector3 shown = End(Predict({0, 0, 30}, true, 30).character);

  MatchState& match = *pitch.state;
  RigidBody& body = *match.BodyOf(shooter);
  Physics::AddTorque(body, Vector3::Up(), 30);
  Physics::AddForce(match, match.object(shooter).body, {0, 0, 30}, 1);
  // Matches the 70 percent set above. It comes after AddForce, since the body has no speed to
  // reduce before.
  body.velocity *= 0.7f;
  RealStep real(match);
  // The line's length says how long to run, with three updates to a tick.
  for (int32_t i = 0; i < path->character.count - 2; ++i) Physics::Step(match, i % 3, &real);
  EXPECT_NEAR(shown.x, body.position.x, 0.1f);
  EXPECT_NEAR(shown.z, body.position.z, 0.1f);
}

TEST_F(ShotPathsTest, TheFirstTeamMateInTheWayReceivesTheBall) {
  const CharacterNo opponent = pitch.AddCharacter(GameTeam::Right, {20, 0, 20});
  const CharacterNo mate = pitch.AddCharacter(GameTeam::Left, {0, 0, 14});
  EXPECT_EQ(Predict({0, 0, 60}).passReceived, mate);
  pitch.state->character(mate).fieldPosition = Define::FieldPosition::GK;
  EXPECT_EQ(Predict({0, 0, 60}).passReceived, NO_OBJECT);
  EXPECT_EQ(Predict({60, 0, 0}).passReceived, NO_OBJECT) << "without the ball nobody receives it";
  EXPECT_NE(path->passReceived, opponent);
}

TEST_F(ShotPathsTest, AFastBallPassesATeamMateWhomItDoesNotTouch) {
  // The ball runs along x = 0 and would have to come within 3.3 + 1.65 = 4.95 to touch him, so it
  // misses by 0.35. He can still catch it, but the slow one of 18 and not the fast one of 60.
  const CharacterNo mate = pitch.AddCharacter(GameTeam::Left, {5.3f, 0, 12});
  EXPECT_EQ(Predict({0, 0, 60}).passReceived, NO_OBJECT);
  EXPECT_GT(End(path->ball).z, 20) << "the line goes on";
  EXPECT_EQ(Predict({0, 0, 18}).passReceived, mate);
}

TEST_F(ShotPathsTest, TheHoleThatSwallowsTheBallIsMarked) {
  const BodyNo hole = pitch.Add(CollisionShapeKind::Capsule, {0, 0, 14}, 2);
  pitch.state->physics[hole].type = RigidBodyType::Kinematic;
  pitch.state->physics[hole].affected = false;
  pitch.state->gimmick(FIRST_GIMMICK_NO).type = Define::GimmickType::Hole;
  pitch.Join(FIRST_GIMMICK_NO, hole);
  for (const int32_t turn : {1, 2}) {
    pitch.state->turn.turnChangeCount = turn;
    const Vector3& mark = Predict({0, 0, 60}).ball.penguin;
    EXPECT_EQ(mark != Vector3(), turn == 2) << "its penguin sleeps for two turns";
    // The ball meets the hole's edge at about 14 - 2 - 1.65 = 10.35; without a mark z is 0.
    EXPECT_NEAR(mark.z, turn == 2 ? 10 : 0, 2);
  }
}

TEST_F(ShotPathsTest, ADribbleBecomesAShotInFrontOfTheGoalItAttacks) {
  CharacterState& character = pitch.state->character(shooter);
  character.param.SetSpecialMoveRangeDribble(1000);
  character.param.SetDribbleSpeedRatePercentage(100);
  for (const float side : {1.0f, -1.0f}) {
    pitch.state->BodyOf(shooter)->position = {0, 0, side * 26};
    // 5 ahead is just beyond the touching distance of 4.95, so the dribble starts clear of the
    // ball.
    pitch.state->physics[ball].position = {0, 1.6f, side * 31};
    Predict({0, 0, side * 40}, true);
    EXPECT_EQ(path->ballMoved, side > 0);
    EXPECT_EQ(path->ball.count > 1, side > 0);
    if (side > 0) {
      EXPECT_GT(path->ball.points[0].z, 26) << "the ball leaves from where the dribbler is";
    }
  }
  // The loop has left both at the end with negative z, so the half is the one thing that differs
  // from the refused case.
  pitch.state->turn.half = GameHalf::Second;
  EXPECT_TRUE(Predict({0, 0, -40}, true).ballMoved) << "sides have changed";
}

TEST_F(ShotPathsTest, DotsKeepTheirDistanceAcrossPoints) {
  const auto place = [](std::initializer_list<Vector3> points, size_t max = 80) {
    ShotPath::Line line;
    for (const Vector3& point : points) line.points[static_cast<size_t>(line.count++)] = point;
    std::vector<ShotPaths::Dot> dots(max);
    dots.resize(static_cast<size_t>(ShotPaths::PlaceDots(line, 2.5f, dots)));
    return dots;
  };
  // A dot comes after each full 2.5 of path, not at its start: 12.4 leaves room for those at 2.5,
  // 5, 7.5 and 10.
  EXPECT_EQ(place({{0, 2.4f, 0}, {12.4f, 2.4f, 0}}).size(), 4);
  EXPECT_TRUE(place({{0, 0, 0}, {0, 0, 2.4f}}).empty());
  const auto bent = place({{0, 2.4f, 0}, {0, 2.4f, 1.5f}, {0, 2.4f, 1.5f}, {1.5f, 2.4f, 1.5f}});
  // 1.5 along z and 1 more along x make 2.5. The doubled point adds no length and must not upset
  // the direction, which is 90 for +x.
  ASSERT_EQ(bent.size(), 1);
  EXPECT_NEAR(Vector3::Distance(bent[0].position, {1, 2.4f, 1.5f}), 0, 0.001f);
  EXPECT_NEAR(bent[0].angle, 90, 0.01f);
  EXPECT_EQ(place({{0, 0, 0}, {0, 0, 1000}}).size(), 80) << "and the rest of a path too long is left out";
}

}  // namespace Orvane

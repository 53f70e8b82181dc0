/*
 * Runs the match physics on small hand-built pitches and compares places, speeds and contacts with
 * worked-out values. A test adds bodies through the TestPitch it inherits, gives them a velocity
 * or a force, steps the state and reads the bodies back. Contacts come through a listener handed
 * to the step, which may itself change the state in the middle of it. Look-ahead tests prepare a
 * state first and then let it step whole ticks.
 */
#include <gtest/gtest.h>

#include "match/Pitches.h"
#include "match/core/Contacts.h"
#include "match/core/PitchAreas.h"

#include <cmath>
#include <cstring>
#include <functional>

namespace Orvane {

using engine::Vector3;
using Kind = CollisionShapeKind;

// TestPitch is a base and not a member, so its state exists by the time the physics reference
// below is bound. Replacing state later would leave that reference dangling.
struct PhysicsTest : testing::Test, TestPitch {
  struct Listener : ContactListener {
    void OnContact(const Contact& first, const Contact&) override { contacts.push_back(first); }
    std::vector<Contact> contacts;
  };

  PhysicsState& physics = state->physics;
  Listener listener;
  // A tick is numUpdatePerFrame updates, and the index passed on starts again at 0 with every
  // tick.
  void Step(int32_t ticks = 1) {
    for (int32_t i = 0; i < ticks * physics.numUpdatePerFrame; ++i)
      Physics::Step(*state, i % physics.numUpdatePerFrame, &listener);
  }
  static PlacedShape Placed(const RigidBody& body) {
    PlacedShape placed;
    PlaceShape(body, placed);
    return placed;
  }
  static void ExpectNear(const Vector3& a, const Vector3& b, float tolerance) {
    EXPECT_LT((a - b).Length(), tolerance) << a.x << " " << a.y << " " << a.z;
  }
};

TEST_F(PhysicsTest, ShapesTouchAsCirclesAndRectangles) {
  // The ball and the round shapes have a radius of 1, so a capsule 1.5 away bites 2 - 1.5 = 0.5
  // deep, although the ball's centre is 1.6 higher. On the diagonal the box's edge is 1 past the
  // centre, which gives 1 + 1 = 2.
  const struct { Kind a; Vector3 at; Vector3 boxSize; float yaw; bool touches; Vector3 normal; float depth; } cases[] = {
      {Kind::Capsule, {1.5f, 0, 0}, {}, 0, true, {-1, 0, 0}, 0.5f},
      {Kind::Capsule, {2.1f, 0, 0}, {}, 0, false, {}, 0},
      {Kind::Sphere, {0, 0, 0}, {}, 0, true, {0, 0, 1}, 2},
      // Turned by 90 degrees the box is 2 wide and 4 deep; at other angles, and below the ground, it is not there.
      {Kind::Box, {0, 0, 2.5f}, {4, 1, 2}, 90, true, {0, 0, -1}, 0.5f},
      {Kind::Box, {2.5f, 0, 0}, {4, 1, 2}, 90, false, {}, 0},
      {Kind::Box, {2.5f, 0, 0}, {4, 1, 2}, 0, true, {-1, 0, 0}, 0.5f},
      {Kind::Box, {1, 0, 0}, {4, 1, 2}, 45, false, {}, 0},
      {Kind::Box, {1, 0, 0}, {4, 1, 2}, -90, false, {}, 0},
      {Kind::Box, {1, -1, 0}, {4, 1, 2}, 0, false, {}, 0},
      // On the diagonal it leaves along z.
      {Kind::Box, {-1, 0, -1}, {4, 1, 4}, 0, true, {0, 0, 1}, 2},
  };
  for (const auto& c : cases) {
    RigidBody ball, other;
    ball.shape.kind = Kind::Sphere;
    ball.position.y = 1.6f;
    other.shape.kind = c.a;
    other.shape.size = c.boxSize;
    other.position = c.at;
    other.rotation.y = c.yaw;
    Touch touch;
    ASSERT_EQ(TestTouch(ball, Placed(ball), other, Placed(other), touch), c.touches) << &c - cases;
    if (!c.touches) continue;
    ExpectNear(touch.normal, c.normal, 1e-4f);
    EXPECT_NEAR(touch.biteDistance, c.depth, 1e-4f);
    // The other way round it is pushed the other way.
    Touch back;
    ASSERT_TRUE(TestTouch(other, Placed(other), ball, Placed(ball), back));
    // Bodies with the same centre have no direction to turn round, so there the touch alone
    // counts.
    if (c.at.x != 0 || c.at.z != 0) ExpectNear(back.normal, -c.normal, 1e-4f);
  }
}

TEST_F(PhysicsTest, BodiesKeepTheirPlacesAndTheirOrder) {
  for (int i = 0; i < PhysicsState::RIGID_BODY_NUM; ++i) EXPECT_EQ(Physics::AddBody(physics), i);
  EXPECT_EQ(Physics::AddBody(physics), NO_BODY);
  // Removing 3 closes the gap in the order, so 4 moves up to index 3. The number 3 is then given
  // out again, but its body comes last: numbers stay with their bodies, the order follows the
  // adding.
  Physics::RemoveBody(physics, 3);
  EXPECT_EQ(physics.order[3], 4);
  EXPECT_EQ(Physics::AddBody(physics), 3);
  EXPECT_EQ(physics.order[77], 3);
}

TEST_F(PhysicsTest, WallsAndMedalsGiveBackWhatTheGameWants) {
  const BodyNo runner = Add(Kind::Capsule, {0, 0, 0});
  physics[runner].velocity = {30, 0, 0};
  // The wall's near face is at 2 - 1.1 = 0.9, inside the runner's radius of 1, so they touch from
  // the first update.
  AddWall({2, 0, 0}, {2.2f, 1, 10});
  Step();
  EXPECT_NEAR(physics[runner].velocity.x, -3.6f, 0.02f);

  TestPitch dead;
  const BodyNo stopped = dead.Add(Kind::Capsule, {0, 0, 0});
  dead.state->physics[stopped].velocity = {30, 0, 0};
  dead.AddWall({2, 0, 0}, {2.2f, 1, 10}, 0);
  Physics::Step(*dead.state, 0, &listener);
  EXPECT_EQ(dead.state->physics[stopped].velocity, Vector3());

  TestPitch medals;
  const BodyNo mover = medals.Add(Kind::Capsule, {0, 0, 0}), resting = medals.Add(Kind::Capsule, {1.9f, 0, 0});
  medals.state->physics[mover].velocity = {30, 0, 0};
  Physics::Step(*medals.state, 0, &listener);
  // The mover all but stops.
  EXPECT_NEAR(medals.state->physics[mover].velocity.x, 0, 0.31f);
  EXPECT_NEAR(medals.state->physics[resting].velocity.x, 17.55f, 0.02f);
}

TEST_F(PhysicsTest, AContactIsToldOnceWhileItLasts) {
  const BodyNo a = Add(Kind::Capsule, {0, 0, 0});
  AddWall({1, 0, 0}, {2, 1, 10});
  physics[a].reduceMode = ReduceMode::Caught;
  Step(4);
  EXPECT_EQ(listener.contacts.size(), 1u);
  // One tick apart is enough to end the contact; the return then counts as a new one.
  physics[a].position.x = -10;
  Step();
  physics[a].position.x = 0;
  Step();
  EXPECT_EQ(listener.contacts.size(), 2u);
}

TEST_F(PhysicsTest, WhatAContactChangesHoldsInItsOwnStep) {
  // Lets each part of the test put in its own reaction. One must be set before stepping, as
  // calling an empty std::function throws.
  struct Hook : ContactListener {
    void OnContact(const Contact& first, const Contact&) override { onContact(first); }
    std::function<void(const Contact&)> onContact;
  } hook;
  // An item ends as it is taken, and something else appears: the runner goes on.
  const BodyNo runner = Add(Kind::Capsule, {0, 0, 0});
  const BodyNo item = Add(Kind::Capsule, {1.5f, 0, 0});
  physics[item].type = RigidBodyType::Kinematic;
  physics[item].affected = false;
  physics[runner].velocity = {30, 0, 0};
  // The item's number is freed, taken again by one of the three new bodies, and removed once more
  // under its old name. That leaves 2 - 1 + 3 - 1 = 3 bodies, and the step has to carry on
  // although the bodies have changed beneath it.
  hook.onContact = [&](const Contact& contact) {
    Physics::RemoveBody(physics, contact.opponent);
    for (int i = 0; i < 3; ++i) Physics::AddBody(physics);
    Physics::RemoveBody(physics, item);
  };
  Physics::Step(*state, 0, &hook);
  EXPECT_EQ(physics.count, 3);
  EXPECT_NEAR(physics[runner].velocity.x, 30, 0.01f);

  // While somebody dribbles nobody is heavier than he is, from the contact on that begins it.
  float speeds[2];
  for (const bool before : {true, false}) {
    TestPitch pitch;
    const CharacterNo left = pitch.AddCharacter(GameTeam::Left, {0, 0, 0}),
                      right = pitch.AddCharacter(GameTeam::Right, {6, 0, 0});
    pitch.state->BodyOf(left)->velocity = {60, 0, 0};
    pitch.state->BodyOf(left)->isPulled = true;
    pitch.state->turn.dribbled = left;
    pitch.state->character(left).dribbling = before;
    // Captures this round's pitch by reference, so the hook must be set again before another step
    // is made with it.
    hook.onContact = [&](const Contact&) { pitch.state->character(left).dribbling = true; };
    Physics::Step(*pitch.state, 0, &hook);
    // The flag is the index: speeds[0] is from the round in which the dribble begins with the
    // contact, speeds[1] from the one where it was already on.
    speeds[before] = pitch.state->BodyOf(right)->velocity.x;
  }
  EXPECT_GT(speeds[0], 0);
  EXPECT_EQ(speeds[0], speeds[1]);
}

TEST_F(PhysicsTest, ABodyWithoutAPlaceHarmsNobody) {
  const BodyNo lost = Add(Kind::Capsule, {NAN, 0, NAN}), other = Add(Kind::Capsule, {5, 0, 5});
  Step();
  EXPECT_EQ(physics[other].position, Vector3(5, 0, 5));
  // Nor does a flight that starts from there go on for ever.
  Physics::JumpToPosition(*state, lost, {}, true, false);
  // Without any friction a body still comes to rest.
  physics.floorFriction = physics[other].dynamicFriction = 0;
  // The last argument, false, asks for a prediction, which must give a number even where friction
  // never ends the roll.
  EXPECT_FALSE(std::isnan(Physics::JumpToPosition(*state, other, {}, true, false).rollingEndPosition.x));
  physics[other].velocity = {0, 0, 10};
  Step(90);
  EXPECT_EQ(physics[other].velocity, Vector3());
}

TEST_F(PhysicsTest, ALookAheadFliesAFailedPassOnce) {
  const CharacterNo played = AddCharacter(GameTeam::Left, {-20, 0, -20});
  AddCharacter(GameTeam::Left, {20, 0, 20});
  const BodyNo ball = AddBall({0, 1.6f, 0});
  state->turn.played = played;
  defines.Set(Define::ParamType::FlyBallSuitableRate, -200);
  defines.Set(Define::ParamType::FlyBallSuitableRate_MF, -200);
  Physics::PrepareLookAhead(*state, state->object(played).body, ball);
  physics[ball].velocity = {0, 0, 60};
  physics[ball].throwInCount = 30;
  Physics::Step(*state, 1);
  EXPECT_TRUE(physics[ball].isJumping);
  // The flight has begun, and with it the draw is over: a second draw in the next two ticks would
  // change the generator's bytes.
  const XorShift drawn = state->random;
  Physics::StepTick(*state);
  Physics::StepTick(*state);
  EXPECT_EQ(std::memcmp(&drawn, &state->random, sizeof drawn), 0);
  EXPECT_GT(physics[ball].position.y, 1.6f);
}

TEST_F(PhysicsTest, NobodyLeavesThePitch) {
  // The pitch is 56 by 82, so its edges are at 28 and 41. A ball at x = 5 may stay behind the goal
  // line, at x = 13 it is put back to 41. A keeper is drawn into the penalty area, whose width of
  // 30 ends at 15.
  const struct { bool ball, keeper; Vector3 from, to; } cases[] = {
      {true, false, {5, 1.6f, 45}, {5, 1.6f, 45}}, {true, false, {13, 1.6f, 45}, {13, 1.6f, 41}},
      {false, false, {30, 0, 50}, {28, 0, 41}},    {false, true, {0, 0, 10}, {0, 0, 28}},
      {false, true, {-20, 0, -35}, {-15, 0, -35}},
  };
  for (const auto& c : cases) {
    TestPitch pitch;
    const BodyNo no = c.ball ? pitch.AddBall(c.from) : pitch.Add(Kind::Capsule, c.from);
    if (c.keeper) pitch.state->physics[no].notAffectGroupMask = 2432;
    Physics::Step(*pitch.state, 0, &listener);
    ExpectNear(pitch.state->physics[no].position, c.to, 1e-4f);
  }
}

TEST_F(PhysicsTest, FlicksFaceTheirForceAndCountTheOldSpeedTwice) {
  // Yaw is measured from +z towards +x and kept from 0 to 360: (3, 4) gives 36.87 and (-3, 4)
  // gives 360 - 36.87 = 323.13. Forces of length 5, 20 and 40 give powers of 30, 60 and 100.
  const struct { Vector3 force; float yaw, power; } cases[] = {
      {{0, 0, 5}, 0, 30}, {{0, 0, -5}, 180, 30}, {{5, 0, 0}, 90, 30}, {{-5, 0, 0}, 270, 30}, {{3, 0, 4}, 36.87f, 30},
      {{-3, 0, 4}, 323.13f, 30}, {{20, 0, 0}, 90, 60}, {{40, 0, 0}, 90, 100},
  };
  const BodyNo no = Add(Kind::Capsule, {});
  for (const auto& c : cases) {
    physics[no].velocity = {};
    Physics::AddForce(*state, no, c.force, 1);
    EXPECT_NEAR(physics[no].rotation.y, c.yaw, 0.01f);
    EXPECT_FLOAT_EQ(physics[no].powCount, c.power);
    EXPECT_FALSE(physics[no].isPulled);
  }
  physics[no].velocity = {2, 0, 0};
  Physics::AddForce(*state, no, {1, 0, 0}, 1);
  // Twice the old 2 plus the new 1.
  EXPECT_FLOAT_EQ(physics[no].velocity.x, 5);
  physics[no].velocity = {};
  Physics::AddTorque(physics[no], Vector3::Up(), 10);
  EXPECT_NEAR(physics[no].angularVelocity.y, -10, 1e-3f);
  Physics::SetForce(*state, no, {0, 0, 10}, ReduceMode::Normal);
  // The spin left by AddTorque turns the force: 10 of torque becomes 20 degrees towards +x, so the
  // order of these calls matters.
  EXPECT_NEAR(std::atan2(physics[no].velocity.x, physics[no].velocity.z) * 57.29578f, 20, 0.01f);
}

TEST_F(PhysicsTest, FlightsLandWhereTheyAim) {
  const BodyNo ball = AddBall({0, 1.6f, 0});
  Physics::JumpToPosition(*state, ball, {0, 0, 10}, true, true);
  // 12 ticks at a speed of 25 cover the 10 units at thirty ticks a second: 25 * 12 / 30 = 10. Half
  // of them, 6, bring the ball to its top and the other 6 to its first bounce.
  EXPECT_EQ(physics[ball].throwInMax, 12);
  EXPECT_FLOAT_EQ(physics[ball].velocity.z, 25);
  EXPECT_FLOAT_EQ(physics[ball].throwInHeight, 13.25f);
  Step(6);
  EXPECT_NEAR(physics[ball].position.y, 1.6f + 13.25f, 0.01f);
  Step(6);
  EXPECT_EQ(physics[ball].boundCount, 1);
  EXPECT_NEAR(physics[ball].position.z, 10, 0.2f);
  Step(300);
  EXPECT_FALSE(physics[ball].isJumping);
  EXPECT_FLOAT_EQ(physics[ball].position.y, 1.6f);

  // A prediction moves nothing.
  const RigidBody before = physics[ball];
  const JumpingPosition end = Physics::JumpToPosition(*state, ball, before.position + Vector3(0, 0, -20), true, false);
  EXPECT_EQ(physics[ball].position, before.position);
  EXPECT_FALSE(physics[ball].isJumping);
  EXPECT_LT(end.rollingEndPosition.z, end.boundEndPosition.z);
}

TEST_F(PhysicsTest, ALookAheadCountsHitsAndLeavesTheMatchAlone) {
  AddWalls();
  const CharacterNo shooter = AddCharacter(GameTeam::Left, {0, 0, 0}), far = AddCharacter(GameTeam::Left, {-20, 0, -20});
  const BodyNo ball = AddBall({0, 1.6f, 8});
  state->turn.played = shooter;
  const auto ahead = std::make_unique<MatchState>(*state);
  Physics::PrepareLookAhead(*ahead, ahead->object(shooter).body, ball);
  Physics::AddForce(*ahead, ahead->object(shooter).body, {0, 0, 30}, 1);
  // No listener is passed: a prepared state counts its hits by itself.
  for (int tick = 0; tick < 60; ++tick) Physics::StepTick(*ahead);
  EXPECT_TRUE(ahead->ball.ExistHitList(shooter));
  EXPECT_TRUE(ahead->ball.passed);
  EXPECT_EQ(ahead->object(shooter).firstHit, HitRigidBodyType::Ball);
  EXPECT_GT(ahead->physics[ball].position.z, 9);
  EXPECT_FALSE(ahead->BodyOf(far)->effective);
  EXPECT_EQ(state->physics[ball].position, Vector3(0, 1.6f, 8));
  EXPECT_EQ(state->ball.GetHitCount(), 0);
}

TEST_F(PhysicsTest, EverythingComesToRest) {
  AddWalls();
  for (int i = 0; i < 5; ++i) {
    // Neighbours stand 8 apart and are 6.6 wide, so nobody overlaps at the start.
    AddCharacter(GameTeam::Left, {-16.0f + 8 * static_cast<float>(i), 0, -12});
    AddCharacter(GameTeam::Right, {-16.0f + 8 * static_cast<float>(i), 0, 12});
  }
  AddBall({0, 1.6f, 0});
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) state->BodyOf(no)->velocity = {20.0f - 4 * static_cast<float>(no), 0, 15};
  Step(300);
  for (int32_t i = 0; i < physics.count; ++i) {
    const RigidBody& body = physics[physics.order[i]];
    EXPECT_EQ(body.velocity, Vector3()) << i;
    EXPECT_FALSE(std::isnan(body.position.x));
  }
}

TEST_F(PhysicsTest, GoalsCountForTheSideThatAttacksThem) {
  AddWalls();
  const Vector3 inBottom(3, 0, -42);
  EXPECT_TRUE(Areas::IsInGoal(*state, inBottom, false));
  EXPECT_FALSE(Areas::IsGoal(*state, inBottom, GameTeam::Right));
  // 2 is the ball's group in AddBall. Until the barrier lets that group through, a place behind
  // the line is in the goal but is no goal.
  physics[state->pitch.goals[1]].SetNotAffectGroup(2);
  EXPECT_TRUE(Areas::IsGoal(*state, inBottom, GameTeam::Right));
  state->turn.half = GameHalf::Second;
  EXPECT_TRUE(Areas::IsGoal(*state, inBottom, GameTeam::Left));
  EXPECT_FALSE(Areas::IsInGoal(*state, {12, 0, -42}, false));
  // Going from z = 30 to 60, the path crosses 41 at x = 11 / 30, well inside the goal.
  EXPECT_TRUE(Areas::IsHitGoalLine(state->pitch, {0, 0, 30}, {1, 0, 60}, FieldGoalArea::All));
  EXPECT_FALSE(Areas::IsHitGoalLine(state->pitch, {0, 0, 30}, {1, 0, 60}, FieldGoalArea::Bottom));
}

}  // namespace Orvane

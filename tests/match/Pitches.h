/*
 * Builds a match state by hand, with just the bodies and players a test asks for. The constructor
 * supplies the parameters and the field's rectangles; after that walls, players and the ball are
 * made through Add and then given their kind and owner. x runs across the pitch and z along it,
 * between the goals.
 */
#pragma once

#include "match/core/Physics.h"

#include <memory>

namespace Orvane {

/// A state with as much of a pitch as a test asks for.
struct TestPitch {
  TestPitch() {
    using Define::ParamType;
    // The state points into this object, so a TestPitch must stay where it was made.
    state->defines = &defines;
    for (const auto& [type, value] : {std::pair{ParamType::SelectedCharacterHeavyRate, 2}, {ParamType::BallHeavyRate, 2},
                                      {ParamType::ThrowInVelocity, 60}, {ParamType::CrowdedDistance, 10},
                                      {ParamType::FlyBallSuitableRate, 50}, {ParamType::FlyBallSuitableRate_MF, 50},
                                      {ParamType::SpecialMoveConsumeGPRate, 50}, {ParamType::ReduceSpecialMoveConsumeGP_GK, 0}}) {
      defines.Set(type, value);
    }
    // Centre first, then the full size: the edges lie at x = 28 and z = 41 on either side. In the
    // pairs below the area at +z comes first, as it does among the goals.
    state->pitch.rect = {0, 0, 56, 82};
    state->pitch.goalWidth = 12;
    state->pitch.penaltyAreas = {PitchRect{0, 34, 30, 14}, {0, -34, 30, 14}};
    state->pitch.goalAreas = {PitchRect{0, 38, 24, 6}, {0, -38, 24, 6}};
  }

  // Needs a free place, as the new number is used as an index at once.
  BodyNo Add(CollisionShapeKind kind, const engine::Vector3& position, float radius = 1) {
    const BodyNo no = Physics::AddBody(state->physics);
    RigidBody& body = state->physics[no];
    body.position = position;
    body.shape.kind = kind;
    body.shape.radius = radius;
    return no;
  }
  BodyNo AddWall(const engine::Vector3& position, const engine::Vector3& size, float restitution = 0.8f) {
    const BodyNo no = Add(CollisionShapeKind::Box, position);
    RigidBody& body = state->physics[no];
    body.shape.size = size;
    body.type = RigidBodyType::Static;
    body.gameType = RigidBodyGameType::Wall;
    body.restitution = restitution;
    body.groupNo = 3;
    Pitch::Add(state->pitch.lines, no);
    return no;
  }
  /// Four walls around, both goal barriers among them, and four posts.
  void AddWalls() {
    for (const float side : {-1.0f, 1.0f}) {
      AddWall({side * 32, 0, 0}, {4, 10, 100});
      // The barrier covers x from -12 to 12 and its neighbours go on from 12 to 32, so there is no
      // gap.
      state->pitch.goals[side > 0 ? 0 : 1] = AddWall({0, 0, side * 44}, {24, 10, 4});
      for (const float x : {-22.0f, 22.0f}) AddWall({x, 0, side * 44}, {20, 10, 4});
      for (const float x : {-1.0f, 1.0f}) {
        const BodyNo no = Add(CollisionShapeKind::Capsule, {x * 30, 0, side * 43}, 3);
        state->physics[no].type = RigidBodyType::Static;
        state->physics[no].forceNormalVector = {-x, 0, -side};
      }
    }
  }
  CharacterNo AddCharacter(GameTeam team, const engine::Vector3& position) {
    const CharacterNo no = static_cast<CharacterNo>(+team * SIDE_CHARACTER_NUM + state->side(team).characterNum++);
    CharacterState& character = state->character(no);
    character.ID = 100 + no;
    character.team = team;
    character.fieldPosition = Define::FieldPosition::MF;
    character.radius = 3.3f;
    character.collisionEndurePowerRate = 100;
    // Body and owner are linked before BodyOf looks the body up by the player's number.
    Join(no, Add(CollisionShapeKind::Capsule, position, character.radius));
    state->BodyOf(no)->gameType =
        team == GameTeam::Left ? RigidBodyGameType::LeftTeamCharacter : RigidBodyGameType::RightTeamCharacter;
    return no;
  }
  BodyNo AddBall(const engine::Vector3& position) {
    const BodyNo no = Add(CollisionShapeKind::Sphere, position, 1.65f);
    state->ball.radius = 1.65f;
    state->physics[no].gameType = RigidBodyGameType::Ball;
    state->physics[no].groupNo = 2;
    Join(BALL_NO, no);
    return no;
  }
  void Join(ObjectNo object, BodyNo body) {
    state->object(object).body = body;
    // A copy taken now, so the body must already be in its place.
    state->object(object).position = state->physics[body].position;
    state->physics[body].owner = object;
  }

  DefineParams defines;
  std::unique_ptr<MatchState> state = std::make_unique<MatchState>();
};

}  // namespace Orvane

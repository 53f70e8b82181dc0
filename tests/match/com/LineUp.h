/*
 * Sets up a full match from real content for tests of the computer player, without the tasks that
 * would show the characters. The constructor loads the team data, begins the running match, waits
 * for field and ball, then enters both teams and gives each character a body in the physics. Tests
 * change the result through state and Place(), which keeps an object and its body together. Since
 * state is the running match itself, changes reach whatever else reads Match().
 */
#pragma once

#include "engine/ContentFolder.h"
#include "masterdata/Stages.h"
#include "match/com/Node.h"
#include "match/core/Dribbles.h"
#include "match/core/Formations.h"
#include "match/core/Physics.h"
#include "match/core/Turns.h"
#include "match/play/Ball.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMovePower.h"
#include "player/StarterPlayer.h"
#include "player/strength/TeamParam.h"

namespace Orvane {

/// Two teams of the game's own content and the ball on its pitch, as numbers: nobody stands behind the characters.
class LineUp : public StarterPlayer {
 protected:
  LineUp() {
    Data::LoadGroupOfTeam(StageCategory::Normal, 280000100);
    store.Wait();
    RunningMatch::GetInstance().Begin();
    Playing().field = field = store.owner->AddTask(MakeTask<Field>());
    ball = store.owner->AddTask(MakeTask<Ball>(Ball::Type::Normal));
    field->SetData(230000001);
    ball->SetData(1);
    // Loading goes on only while the store steps. The bound of 300 turns a load that never ends
    // into a failed expectation instead of a hang.
    for (int i = 0; i < 300 && (field->IsLoading() || ball->IsLoading()); ++i) store.Step();
    EXPECT_TRUE(field->IsReady() && !ball->IsLoading()) << store.errors;
    field->AddFieldObject(ball);

    const StageInfo* stage = Data::GetStageInfo(290000101, Define::DifficultyLevel::Lv1);
    state.turn.playCount = 2;
    state.turn.activeTeam = GameTeam::Left;
    for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
      const TeamParam teamParam(team == GameTeam::Left ? TeamParam::Owner::Myself : TeamParam::Owner::Enemy, stage);
      state.side(team).characterNum = SIDE_CHARACTER_NUM;
      for (int32_t place = 0; place < SIDE_CHARACTER_NUM; ++place) {
        Enter(Turns::ToNo(team, place), teamParam.characterEntities[static_cast<size_t>(place)],
              Formations::GetPosition(team, Data::GetFormationPositionInfo(200004000), place, 200004000, stage->ID));
      }
      // Comes after the loop because it works on the characters of this team that have just been
      // entered.
      UpdateContests(state, teamParam, stage);
      // teamParam ends with this round of the loop. The list keeps its members alive for the whole
      // test.
      members.insert(members.end(), teamParam.characterEntities.begin(), teamParam.characterEntities.end());
    }
    Place(BALL_NO, {});
  }

  // Does by hand what a character needs to take part in the physics. Object and body are linked
  // both ways, and this must be done before Place(), which reaches the body through the object.
  void Enter(CharacterNo no, const std::shared_ptr<CharacterEntity>& member, const engine::Vector3& position) {
    EnterPitch(state, no, *member, false);
    CharacterState& character = state.character(no);
    const BodyNo bodyNo = Physics::AddBody(state.physics);
    RigidBody& body = state.physics[bodyNo];
    body.shape.kind = CollisionShapeKind::Capsule;
    body.shape.radius = character.radius;
    body.mass = character.weight;
    body.freezePositionY = true;
    body.gameType =
        character.team == GameTeam::Left ? RigidBodyGameType::LeftTeamCharacter : RigidBodyGameType::RightTeamCharacter;
    body.owner = no;
    state.object(no).body = bodyNo;
    Dribbles::UpdateBodyGroup(body, character.fieldPosition == Define::FieldPosition::GK);
    Dribbles::UpdateFrictionAndRestitution(body, character, *state.defines,
                                           {.baseFriction = character.param.medalFriction(), .restitution = 50});
    // Set after EnterPitch() and alike for everybody, so that differences in passing range do not
    // decide a test.
    character.distancePass = 30'000;
    character.distancePassSuccess = 25'000;
    character.distanceAfterPass = 5'000;
    Place(no, position);
  }
  // Only x and z of the given position count. The object lies at height 0, while the ball's body
  // is held at the height the physics keeps for it.
  void Place(ObjectNo no, const engine::Vector3& position) {
    state.object(no).position = {position.x, 0, position.z};
    state.BodyOf(no)->position = {position.x, no == BALL_NO ? state.physics.ballPosY : 0, position.z};
  }
  static std::shared_ptr<const NodeList> LoadGraph(const std::string& name) {
    auto list = std::make_shared<NodeList>();
    const auto text = engine::ReadContentFile("Binaries/COMs/" + name + ".bytes");
    // A graph that cannot be loaded fails the test here, but the list is returned all the same and
    // is then empty.
    EXPECT_TRUE(text && list->Load(engine::AsBytes(*text))) << name;
    return list;
  }

  // Bound before the constructor's body calls Begin(), so Match() must keep giving the same object
  // afterwards.
  MatchState& state = Match();
  engine::Ref<Field> field;
  engine::Ref<Ball> ball;
  std::vector<std::shared_ptr<CharacterEntity>> members;
};

}  // namespace Orvane

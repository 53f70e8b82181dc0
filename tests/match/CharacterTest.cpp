// Characters of the game's own content on its pitch.
#include "engine/Colliders.h"
#include "framework/Define.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/EffectRange.h"
#include "match/show/Medal.h"
#include "player/StarterPlayer.h"

namespace Orvane {

using engine::Vector3;

// Builds one small match by hand: a field, a ball and three characters, all run by the store's
// tasks. The tests then move these and step the store themselves, so time passes only where a test
// asks for it.
struct CharacterTest : StarterPlayer {
  static constexpr int32_t PARALYSIS = 1, BURN = 2, FEAR = 5;
  static constexpr int32_t STRIKER = 100000100, MATE = 100000200, ENEMY = 100000300;

  // The match is begun first, because the characters join it further down and their state lives in
  // it. Field and ball are entered in Playing() before a character is made.
  CharacterTest() {
    RunningMatch::GetInstance().Begin();
    Playing().field = field = store.owner->AddTask(MakeTask<Field>());
    ball = store.owner->AddTask(MakeTask<Ball>(Ball::Type::Normal));
    Playing().field = field;
    Playing().ball = ball;
    field->SetData(230000001);
    ball->SetData(1);
    mine = Add(STRIKER, 0);
    mate = Add(MATE, 1);
    enemy = Add(ENEMY, 5);
    // Loading goes on across steps, so the store is stepped until all five are done. The bound of
    // 300 turns a load that never ends into a failed expectation instead of a test that hangs.
    for (int i = 0; i < 300 && (field->IsLoading() || ball->IsLoading() || mine->IsLoading() || mate->IsLoading() || enemy->IsLoading()); ++i) store.Step();
    EXPECT_FALSE(mine->IsLoading()) << store.errors;
    field->AddFieldObject(ball);
    // Lifted by its own radius, the ball touches the ground at y = 0 with its lowest point. At z =
    // 20 it is far from the characters, who start at z = -20.
    ball->SetPosition(0, ball->GetRadius(), 20);
    for (Character* character : {mine, mate, enemy}) {
      field->AddFieldObject(character);
      character->SyncToRigidBody(true);
      // The numbers 0, 1 and 5 give x = -20, -10 and 30, so nobody starts inside anybody else.
      character->SetPosition(static_cast<float>(10 * character->no()) - 20, 0, -20);
    }
    // The world is switched on last, when the bodies have their places. Otherwise a first tick
    // could push apart what still stands in one spot.
    field->GetDynamicWorld()->Enable();
  }
  // The order counts: the data and the player's own entity are set before JoinMatch enters the
  // character under its number. The owner keeps the task, and the pointer returned is only a view
  // of it.
  Character* Add(int32_t characterID, CharacterNo no) {
    Character* character = store.owner->AddTask(MakeTask<Character>());
    character->SetData(characterID);
    character->SetCharacterEntity(Own(characterID));
    character->JoinMatch(no);
    return character;
  }
  void Run(int ticks) {
    while (ticks-- > 0) store.Step();
  }

  engine::Ref<Field> field;
  engine::Ref<Ball> ball;
  Character *mine = nullptr, *mate = nullptr, *enemy = nullptr;
};

TEST_F(CharacterTest, WhoJoinsStandsInTheMatchWithBodyAndNumbers) {
  const CharacterState& state = Match().character(0);
  // Addresses are compared, not values: the character works directly on the match's own state, so
  // a change made through either is seen by both.
  EXPECT_EQ(&state, &mine->state());
  EXPECT_EQ(state.ID, STRIKER);
  EXPECT_EQ(enemy->GetTeam(), GameTeam::Right);
  EXPECT_GT(state.param.GP(), 0);
  // The numbers are shared as well. What the match takes from the parameters is taken from the
  // entity itself, with no copying back at the end.
  EXPECT_EQ(&mine->GetCharacterEntity()->status().param(), &state.param);
  const RigidBody* body = Match().BodyOf(0);
  ASSERT_NE(body, nullptr);
  EXPECT_EQ(body->position, mine->GetPosition());
  EXPECT_GT(body->mass, 0);
  EXPECT_TRUE(body->IsNotAffectGroup(5)) << "a field player leaves the penalty area as it likes";
  EXPECT_FALSE(mine->GetMedal()->IsShown());
  mine->SetViewMode(Character::ViewMode::Medal);
  EXPECT_TRUE(mine->GetMedal()->IsShown());

  // The body pointer fetched above is kept on purpose: a change of position has to alter the body
  // already in the world, not put another in its place.
  mine->SetFieldPosition(Define::FieldPosition::GK);
  EXPECT_TRUE(body->isKeeper);
  EXPECT_FALSE(body->IsNotAffectGroup(5));

  // The shared pointer keeps the entity alive past Exit(). GP is copied as a number, since the
  // state it is read from is cleared once the character has left.
  const std::shared_ptr<CharacterEntity> entity = mine->GetCharacterEntity();
  const int32_t GP = state.param.GP();
  field->RemoveFieldObject(mine);
  mine->Exit();
  Run(2);
  EXPECT_EQ(entity->status().param().GP(), GP) << "its pools live on without the match";
  EXPECT_EQ(Match().character(0).ID, -1);
}

TEST_F(CharacterTest, AFlickedCharacterRunsIntoOthersAndTheBall) {
  for (Character* character : {mine, mate, enemy}) character->EnableHitEffect();
  Match().turn.played = 0;
  // The ball lies 12 ahead at the same x, so a push along +z meets it head on and the speed it
  // gains shows in z alone.
  ball->SetPosition(mine->GetPosition() + Vector3(0, ball->GetRadius(), 12));
  const Vector3 from = ball->GetPosition();
  mine->GetRigidBody()->AddForce({0, 0, 60});
  Run(40);
  EXPECT_GT(ball->GetPosition().z, from.z + 1);
  EXPECT_EQ(ball->GetLastHitCharacter(), mine);
  EXPECT_TRUE(ball->IsPassed());
  EXPECT_EQ(mine->GetPosition(), Match().BodyOf(0)->position);
  EXPECT_EQ(mine->GetHitCharacter(), nullptr) << "a meeting lasts for one tick";
}

TEST_F(CharacterTest, ADribblerTakesTheBallAlongAndLaysItDown) {
  mine->Dribble(ball, DribbleType::Normal);
  EXPECT_TRUE(mine->IsDribble());
  EXPECT_EQ(mine->GetHoldBall(), ball);
  EXPECT_GT(mine->state().dribbleTimeMax, 0);
  // The dribbler is moved after he has taken the ball. Finding it between z = 2.5 and 7.5 shows
  // that it has followed him and is carried in front.
  mine->SetPosition(0, 0, 0);
  Run(3);
  EXPECT_NEAR(ball->GetPosition().z, 5, 2.5f);
  mine->StopDribble();
  // Laying the ball down takes time after StopDribble(). The wait is read from the state, one tick
  // more than the longest dribble, so it stays long enough when that number changes.
  Run(mine->state().dribbleTimeMax + 1);
  EXPECT_FALSE(mine->IsDribble());
  EXPECT_EQ(mine->GetHoldBall(), nullptr);
  EXPECT_EQ(mine->GetPhase(), Character::PHASE_WAIT);
  EXPECT_EQ(ball->GetPosition(), Match().BodyOf(BALL_NO)->position);
}

TEST_F(CharacterTest, AFallEndsOnTheGround) {
  // He starts 20 above the ground, so five ticks leave him in the air and the loop below has a
  // landing to wait for. Landing must set y to exactly 0 and keep x = 3 and z = 4.
  mine->SetPosition(3, 20, 4);
  mine->Fall();
  Run(5);
  EXPECT_FALSE(mine->IsFallen());
  EXPECT_LT(mine->GetPosition().y, 20);
  for (int i = 0; i < 60 && !mine->IsFallen(); ++i) Run(1);
  EXPECT_TRUE(mine->IsFallen());
  EXPECT_EQ(mine->GetPosition(), Vector3(3, 0, 4));
  // Being back in the simulation is part of landing: a body left out of it could not be hit any
  // more.
  EXPECT_TRUE(Match().BodyOf(0)->simulated);
}

TEST_F(CharacterTest, MarksComeAndGoWithWhatAilsACharacter) {
  using Effect = Character::EffectType;
  mine->PlayEffect(Effect::Stun);
  EXPECT_FALSE(mine->IsEffectPlaying(Effect::Stun)) << "who does not rest is not stunned";
  mine->PlayEffect(Effect::Sweat);
  EXPECT_FALSE(mine->IsEffectPlaying(Effect::Sweat));
  // Sweat depends on GP: the same call that did nothing two lines earlier works once GP is 0.
  mine->state().param.SetGP(0);
  mine->PlayEffect(Effect::Sweat);
  EXPECT_TRUE(mine->IsEffectPlaying(Effect::Sweat));
  mine->PlayEffect(Effect::Burn);
  mine->ChangeStatusCondition(true);
  mine->SetViewMode(Character::ViewMode::Medal);
  Run(3);
  EXPECT_TRUE(mine->IsEffectPlaying(Effect::Burn));
  // Num is no effect of its own here but stands for all of them: one call ends both Sweat and
  // Burn, which were started separately.
  mine->StopEffect(Effect::Num);
  Run(1);
  EXPECT_FALSE(mine->IsEffectPlaying(Effect::Sweat));
  EXPECT_FALSE(mine->IsEffectPlaying(Effect::Burn));
}

TEST_F(CharacterTest, AnArrowShowsWhoWillReceiveTheBall) {
  auto* arrow = store.owner->AddTask(MakeTask<ArrowShot>());
  for (int i = 0; i < 300 && arrow->IsLoading(); ++i) store.Step();
  // With the world at rest, a ball that moves could only have been moved by the arrow's
  // prediction, which is what the comparison with its old place checks.
  field->GetDynamicWorld()->Disable();
  // Shooter, ball and mate stand on one line at z = -10, 0 and 9, so a pull at angle 0 sends the
  // ball straight to the mate.
  mine->SetPosition(0, 0, -10);
  mate->SetPosition(0, 0, 9);
  ball->SetPosition(0, ball->GetRadius(), 0);
  const Vector3 place = ball->GetPosition();
  arrow->SetPositionCenter({0, 2.4f, -10});
  arrow->SelectCharacter(mine);
  arrow->SetLimitOfDistance(*mine);
  arrow->Pull(0.0f, arrow->GetDistanceMax());
  EXPECT_TRUE(arrow->IsShown());
  EXPECT_TRUE(arrow->IsBallMoved());
  EXPECT_EQ(arrow->GetPassReceivedCharacter(), mate);
  EXPECT_EQ(ball->GetBodyPosition(), place) << "only a copy has played on";
  EXPECT_FALSE(mine->IsVelocityUpdating());
  // The ray falls from y = 50 at z = -5, halfway between the shooter and the ball, where nothing
  // but the drawn line can stop it.
  const engine::RaycastHit hit = engine::physics::Raycast({{0, 50, -5}, {0, -1, 0}});
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit.object->tag, Define::TAG_GAME_ARROW) << "a finger takes hold of the line";

  // The same strength turned half round leads away from the ball, and the receiver found before
  // must be forgotten. A pull of length 0 then hides the arrow altogether.
  arrow->Pull(180.0f, arrow->GetDistanceMax());
  EXPECT_EQ(arrow->GetPassReceivedCharacter(), nullptr);
  arrow->Pull(0.0f, 0.0f);
  EXPECT_FALSE(arrow->IsShown());
}

TEST_F(CharacterTest, TheBallsCircleIsOpenWhereAnOpponentStands) {
  Match().turn.playTurn = GamePlayTurn::First;
  ball->SetPosition(0, ball->GetRadius(), 0);
  // Both stand 8 from the ball, on opposite sides. The distance being equal, only the team can
  // explain why the circle is open at one and closed at the other.
  mine->SetPosition(0, 0, -8);
  enemy->SetPosition(0, 0, 8);
  mine->state().param.SetSpecialMoveRangeShoot(1000);
  ball->ShowEffectRange(EffectRangeType::Shoot, *mine);
  EXPECT_TRUE(ball->IsEffectRangeShown(EffectRangeType::Shoot));
  EXPECT_TRUE(ball->IsEffectRangeCircleLacked(EffectRangeType::Shoot, *enemy));
  EXPECT_FALSE(ball->IsEffectRangeCircleLacked(EffectRangeType::Shoot, *mine));
  ball->HideEffectRangeExceptOverride();
  EXPECT_FALSE(ball->IsEffectRangeShown(EffectRangeType::Shoot));
}

TEST_F(CharacterTest, FearWeakensUntilItEnds) {
  const CharacterStatus& status = mine->GetCharacterEntity()->status();
  // Both numbers are copied while he is still well. The status is a reference, so the later reads
  // see the values as fear changes them.
  const int32_t kick = status.totalParam().stepPointKick(), GP = status.totalParam().GP();
  StatusCondition& conditions = mine->GetStatusCondition();
  // Fear is set for two turns. The first AddTurn() leaves 1, the second leaves none, which stops
  // the mark and gives back the exact kick.
  conditions.SetStatusCondition(FEAR, 2);
  EXPECT_TRUE(mine->IsEffectPlaying(Character::EffectType::Fear));
  EXPECT_LT(status.totalParam().stepPointKick(), kick);
  EXPECT_EQ(status.totalParam().GP(), GP);
  conditions.AddTurn();
  EXPECT_EQ(conditions.GetAppliedConditionTurn(Define::StatusCondition::Fear), 1);
  conditions.AddTurn();
  EXPECT_FALSE(mine->IsEffectPlaying(Character::EffectType::Fear));
  EXPECT_EQ(status.totalParam().stepPointKick(), kick);
}

TEST_F(CharacterTest, ABurnHurtsAndTheGaugeShowsIt) {
  Run(20);
  CharacterGauge& gauge = *mine->GetCharacterGuage();
  const int32_t GP = mine->state().param.GP();
  StatusCondition& conditions = mine->GetStatusCondition();
  // The order matters: the ailment set later takes the place of the earlier one, so it is the burn
  // that hurts when the turn is counted.
  conditions.SetStatusCondition(PARALYSIS);
  conditions.SetStatusCondition(BURN);
  EXPECT_FALSE(conditions.IsAppliedCondition(Define::StatusCondition::Paralysis)) << "one ailment at a time";
  conditions.AddTurn();
  EXPECT_LT(mine->state().param.GP(), GP);
  EXPECT_TRUE(gauge.IsAnimating());
  // The match waits for it, also when there is nothing more to move.
  gauge.Open(CharacterGauge::StatusType::GP, GP, GP, CharacterGauge::DisplayPosition::CharacterBottom, true);
  Run(60);
  EXPECT_FALSE(gauge.IsAnimating());
  EXPECT_FALSE(gauge.IsNotClose());

  std::array<int32_t, 2> IDs;
  std::array<uint8_t, 2> turnCounts;
  conditions.Store(IDs, turnCounts);
  // There are two places to store into but only one ailment, and the free place is filled with -1.
  // Restore() gets the same arrays, so it has to skip such a place.
  EXPECT_EQ(IDs, (std::array{BURN, -1}));
  mate->GetStatusCondition().Restore(IDs, turnCounts);
  EXPECT_EQ(mate->GetStatusCondition().GetAppliedConditionTurn(Define::StatusCondition::Burn), turnCounts[0]);
}

TEST_F(CharacterTest, TheMenuListsMovesAndSaysWhatIsMissing) {
  using Type = Define::SpecialMoveType;
  constexpr std::array ALL{Type::Shoot, Type::Dribble, Type::Block, Type::Keeper};
  // With TP full, a missing amount of TP cannot be what disables a move in the first search.
  mine->state().param.SetTP(mine->state().maxTP);
  Character::UsableSpecialMoves moves;
  mine->SearchUsableSpecialMoves(ALL, moves, true);
  ASSERT_FALSE(moves.empty());
  // This refers into the list, which the second search fills anew. It must not be read after that,
  // so the later checks call front() again.
  const Character::UsableSpecialMove& first = moves.front();
  EXPECT_EQ(first.buttonEnabled, first.conditionEnabled && first.sufficientGP && first.sufficientTP);
  const int32_t TP = mine->state().param.TP();
  mine->state().param.SetTP(0);
  mine->SearchUsableSpecialMoves(ALL, moves, true);
  EXPECT_FALSE(moves.front().sufficientTP);
  EXPECT_FALSE(moves.front().IsActive());
  mine->state().param.SetTP(TP);
}

TEST_F(CharacterTest, RingsAreCutWhereSomebodyStands) {
  EffectRange* ring = store.owner->AddTask(MakeTask<EffectRange>());
  ring->SetRangeType(EffectRangeType::Dribble, true);
  // The gap runs from 340 over 0 to 20, so its start is the larger number. 350, 0 and 10 lie
  // inside, which a plain comparison of start and end would miss.
  ring->LackRangeCircle(340, 20, true);
  for (const float angle : {0.0f, 350.0f, 10.0f}) EXPECT_TRUE(ring->IsRangeCircleLacked(angle));
  EXPECT_FALSE(ring->IsRangeCircleLacked(90));
  // Angles are asked for as seen after turning: half a turn carries the gap to 160 up to 200, so
  // 180 is open now and 0 is closed.
  ring->SetRotation(180);
  EXPECT_TRUE(ring->IsRangeCircleLacked(180)) << "the ring has turned with the view";
  EXPECT_FALSE(ring->IsRangeCircleLacked(0));
  ring->ResetRangeCircleLacked(true);
  EXPECT_FALSE(ring->IsRangeCircleLacked(180));
}

}  // namespace Orvane

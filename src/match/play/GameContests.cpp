/*
 * Calculates the powers of moves that meet and judges which side wins. The powers lie in one
 * shared slot for each type of move: a shot fills its slot when it starts, and blocks and the
 * keeper are measured against it later, so the shot must come first. CalcSpecialMoveBattleResult
 * chooses the judgement by the type of the move and by what it is up against. Plain actions and
 * counter shots get reusable moves of their own, so they can go the same way.
 */
#include "match/play/GameContests.h"

#include "framework/Mathf.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Stages.h"
#include "match/core/BallSearches.h"
#include "match/core/Verdicts.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "rules/GameInfo.h"

#include <limits>

namespace Orvane {

using Define::ParamType;
using Define::SpecialMoveBlockEffect;
using Result = SpecialMoveResult;

namespace {

// Compared with the count in the shot's slot: 0 after a special shot, 1 after the first counter, 2
// after the second. At 2 a block still holds but no longer shoots back.
constexpr int32_t COUNTER_SHOOT_MAX = 2;

/// In a contest everything counts. Whether the success is drawn differs.
Powers::PowerOptions Drawing(bool successCorrectionEnabled) {
  return {.successCorrectionEnabled = successCorrectionEnabled, .randomSkillEnabled = true, .resetSuccessCount = true};
}

}  // namespace

void GameContests::CreateSpecialMove() { f_specialMove = f_game.AddTask(MakeTask<SpecialMove>()); }

// Clears the moves and flags of a contest. Shoot type and use timings are left alone; BeginShot
// sets those.
void GameContests::Reset() {
  passComboPlayed = specialMovePlayed = specialMoveSucceeded = f_shootChained = false;
  f_attackSpecialMove = f_defendSpecialMove = nullptr;
  f_specialMoves.values.fill(nullptr);
}

void GameContests::BeginShot() {
  shootType = ShootType::Normal;
  f_specialMoveUseTimings.fill(SpecialMoveUseTiming::None);
}

// Powers

/// With its special move, or as a plain action.
void GameContests::CalcPartyPower(const SpecialMovePower::Party& mine, const SpecialMovePower::Party& enemy,
                                  PowerSituation situation, bool successCorrectionEnabled) {
  // No move, or one with the ID -1, counts as a plain action and goes without the options for
  // drawing.
  if (mine.specialMove == nullptr || mine.specialMove->ID() == -1)
    SpecialMovePower::CalcNormalPower(mine, enemy, true, situation);
  else SpecialMovePower::CalcPower(mine, enemy, situation, Drawing(successCorrectionEnabled));
}

void GameContests::CalcSpecialMovePowerOfShoot(const MovePtr& specialMove, Character& shooter) {
  SpecialMovePower& shoot = GetSpecialMovePower(SpecialMoveType::Shoot);
  const Character* keeper = ToCharacter(Rules::GetGoalKeeper(Match(), GetNotPlayingTeam()));
  MovePower* power = &shoot;
  // A chained shot gets a power of its own beside the first one, whose slot is not initialised
  // again.
  if (f_shootChained) {
    // What the first shot has gathered stays with it.
    shoot.shootChainPower = std::make_shared<MovePower>();
    power = shoot.shootChainPower.get();
  } else {
    // Read before Init(), so that the count goes on through a row of counters. A shot with a real
    // ID sets it back to 0.
    const int32_t counterShootCount = shoot.counterShootCount;
    shoot.Init();
    shoot.counterShootMode = specialMove->ID() == -1;
    shoot.counterBasePower = shoot.counterShootMode ? f_counterBasePower : 0;
    shoot.counterShootCount = shoot.counterShootMode ? counterShootCount + 1 : 0;
  }
  // The keeper of the other side is the opponent, without move or power, since nobody has answered
  // yet. In a chain the success correction is off.
  SpecialMovePower::CalcPower({specialMove.get(), &shooter, power, SpecialMoveType::Shoot},
                              {.character = keeper, .type = SpecialMoveType::Keeper},
                              f_shootChained ? PowerSituation::ShootChain : PowerSituation::None, Drawing(!f_shootChained));
  shoot.shootChained = f_shootChained;
  const bool fromOwnHalf = Playing().field->IsInCoat(Match().ball.positionShoot, shooter.GetTeam());
  // Moves that are not long shots have one rate wherever they start; long ones have two, depending
  // on the half from which the ball was shot.
  const ParamType attenuation = !specialMove->info->longShoot ? ParamType::AttenuationRateOfSpecialMoveShoot
                                : fromOwnHalf                 ? ParamType::AttenuationRateOfSpecialMoveShootLongMine
                                                              : ParamType::AttenuationRateOfSpecialMoveShootLongEnemy;
  power->attenuationRate = Match().defines->ToHundredth(attenuation);
  f_game.OnSpecialMovePowerCalculated(&shooter, specialMove.get(), shoot);
}

/// A block or a keeper against the shot, which then meets the skills of that one.
void GameContests::CalcSpecialMovePowerOfShootDefence(const MovePtr& specialMove, Character& defender, SpecialMoveType type) {
  Character* shooter = ToCharacter(Match().turn.shooted);
  SpecialMovePower &shoot = GetSpecialMovePower(SpecialMoveType::Shoot), &defence = GetSpecialMovePower(type);
  // The flag alone is not enough: without a chain power the defence meets the first shot.
  const bool chained = shoot.shootChained && shoot.shootChainPower != nullptr;
  const SpecialMovePower::Party mine{specialMove.get(), &defender, &defence, type};
  const SpecialMovePower::Party enemy{f_attackSpecialMove.get(), shooter, chained ? shoot.shootChainPower.get() : &shoot,
                                      SpecialMoveType::Shoot};
  defence.Init();
  // The order matters: first the defender's power against the shot, then the shot once more
  // against the defender's skills. Whoever reads the shot's total afterwards gets the weakened
  // one.
  CalcPartyPower(mine, enemy, type == SpecialMoveType::Block ? PowerSituation::ShootBlock : PowerSituation::None, true);
  SpecialMovePower::RecalculationVsSkill(enemy, mine, shoot.shootChained ? PowerSituation::ShootChain : PowerSituation::None);
  f_game.OnSpecialMovePowerCalculated(&defender, specialMove.get(), defence);
}

void GameContests::CalcSpecialMovePowerOfDribbleVSBlock() {
  Character *dribbler = ToCharacter(Match().turn.dribbled), *blocker = ToCharacter(Match().turn.blocked);
  SpecialMovePower &dribble = GetSpecialMovePower(SpecialMoveType::Dribble), &block = GetSpecialMovePower(SpecialMoveType::Block);
  const SpecialMovePower::Party dribbleParty{f_attackSpecialMove.get(), dribbler, &dribble, SpecialMoveType::Dribble};
  const SpecialMovePower::Party blockParty{f_defendSpecialMove.get(), blocker, &block, SpecialMoveType::Block};
  // Success is drawn only if both sides have chosen a move.
  const bool contested = f_attackSpecialMove != nullptr && f_defendSpecialMove != nullptr;
  // Both first: skills of the one may weaken the other.
  dribble.Init();
  block.Init();
  // Whoever meets nobody has his power all the same, and it is shown.
  if (dribbler != nullptr) CalcPartyPower(dribbleParty, blockParty, PowerSituation::None, contested);
  if (blocker != nullptr) CalcPartyPower(blockParty, dribbleParty, PowerSituation::None, contested);
  // Told after both calculations, so that each power already includes what the other side does to
  // it, and not told for someone without a move.
  if (dribbler != nullptr && f_attackSpecialMove != nullptr)
    f_game.OnSpecialMovePowerCalculated(dribbler, f_attackSpecialMove.get(), dribble);
  if (blocker != nullptr && f_defendSpecialMove != nullptr)
    f_game.OnSpecialMovePowerCalculated(blocker, f_defendSpecialMove.get(), block);
}

// Results, as the side of the move sees them

SpecialMoveResult GameContests::CalcSpecialMoveBattleResult(const MovePtr& specialMove) {
  const SpecialMoveType type = specialMove->info->type;
  const bool againstShoot = f_attackSpecialMove != nullptr && f_attackSpecialMove->info->type == SpecialMoveType::Shoot;
  // Cleared first, because shot and keeper name no winner and the one of an earlier contest would
  // remain.
  SetLastSpecialMoveBattleWinTeam(Team::None);
  switch (type) {
    case SpecialMoveType::Shoot:
      // It always starts. Blocks and the keeper decide.
      CalcSpecialMovePowerOfShoot(specialMove, *GetActivePlayer()->GetSelectedCharacter());
      return Result::Success;
    case SpecialMoveType::Keeper: {
      Character& keeper = *GetActivePlayer()->GetSelectedCharacter();
      CalcSpecialMovePowerOfShootDefence(specialMove, keeper, type);
      // The shot's power has just changed through the keeper's skills, so those who count it are
      // told before the comparison.
      RecalculateShootPower();
      const int32_t shoot = GetSpecialMovePower(SpecialMoveType::Shoot).CalcTotalPower();
      // The keeper needs more than the shot: 500 against 500 is a failure.
      return GetSpecialMovePower(type).CalcTotalPower() > shoot ? Result::Success : Result::Failed;
    }
    // The same kind of block serves against shots and dribbles; the attacking move decides which
    // judgement applies.
    case SpecialMoveType::Block: return againstShoot ? JudgeShootBlock(specialMove) : JudgeDribbleBlock(type);
    case SpecialMoveType::Dribble: return JudgeDribbleBlock(type);
    default: return Result::Success;
  }
}

SpecialMoveResult GameContests::JudgeShootBlock(const MovePtr& specialMove) {
  // Shooter and blocker must both be entered in the turn, for they are used without a check.
  Character *shooter = ToCharacter(Match().turn.shooted), *blocker = ToCharacter(Match().turn.blocked);
  CalcSpecialMovePowerOfShootDefence(specialMove, *blocker, SpecialMoveType::Block);
  const SpecialMovePower& shoot = GetSpecialMovePower(SpecialMoveType::Shoot);
  const Verdicts::ShootBlock verdict = Verdicts::JudgeShootBlock(
      shoot.CalcTotalPower(), GetSpecialMovePower(SpecialMoveType::Block).CalcTotalPower(), shoot.baseValue);
  // Kept whether the block holds or not, so what is left of the shot is known in both cases.
  f_specialMoveShootPowerAfterBlock = verdict.shootPower;
  const bool held = verdict.result == Result::Success;
  SetLastSpecialMoveBattleWinTeam((held ? blocker : shooter)->GetTeam());
  // The verdict's own result is passed on, and the shot's power is not reported here.
  if (!held) return verdict.result;
  RecalculateShootPower();
  const bool counter =
      specialMove->info->blockEffect() == SpecialMoveBlockEffect::CounterShoot && shoot.counterShootCount < COUNTER_SHOOT_MAX;
  return counter ? Result::CounterShoot : Result::Success;
}

SpecialMoveResult GameContests::JudgeDribbleBlock(SpecialMoveType type) {
  // Calculated even if nobody answers, since the power is shown all the same.
  CalcSpecialMovePowerOfDribbleVSBlock();
  // A dribble looks for a defending move, a block for an attacking one. If the opponent or his
  // move is absent, the move succeeds and no winner is set.
  if (Match().turn.dribbled == NO_OBJECT || Match().turn.blocked == NO_OBJECT ||
      (type == SpecialMoveType::Dribble ? f_defendSpecialMove : f_attackSpecialMove) == nullptr)
    return Result::Success;
  const Team won = GetDribbleBlockWinner();
  SetLastSpecialMoveBattleWinTeam(won);
  const bool blocked = won == ToCharacter(Match().turn.blocked)->GetTeam();
  // A move succeeds if its own side won: a block when blocked is true, a dribble when it is false.
  // The other two combinations fail.
  if (blocked != (type == SpecialMoveType::Block)) return Result::Failed;
  return blocked && f_defendSpecialMove->info->blockEffect() == SpecialMoveBlockEffect::CounterShoot ? Result::CounterShoot
                                                                                                     : Result::Success;
}

/// A draw goes to the move that was chosen first.
GameContests::Team GameContests::GetDribbleBlockWinner() {
  const int32_t dribble = GetSpecialMovePower(SpecialMoveType::Dribble).CalcTotalPower();
  const int32_t block = GetSpecialMovePower(SpecialMoveType::Block).CalcTotalPower();
  // At 300 against 300 f_blockFirst decides; at 301 for the block it plays no part.
  const bool blocked = dribble == block ? f_blockFirst : block > dribble;
  return Match().character(blocked ? Match().turn.blocked : Match().turn.dribbled).team;
}

void GameContests::SetLastSpecialMoveBattleWinTeam(Team team) {
  f_lastSpecialMoveBattleWinTeam = team;
  // None just clears the winner. Any other call adds points to the loser on top of those he has,
  // so a contest may call this with a team just once.
  if (team == Team::None) return;
  // Who loses may flick more.
  TeamPoints& loser = Match().side(Turns::Opponent(team)).points;
  loser.SetAddOhajikiPoint(loser.addOhajikiPoint() + (*Match().defines)[ParamType::OKPRecoveryValueOfSpecialMoveBattleLose]);
}

Define::KeeperSpecialMoveBattleType GameContests::GetShootVsKeeperType() const {
  return Work().gameInfo->formMatchInfo.keeperBattleType;
}

// Plain actions and counter shots, which are in nobody's list of moves

GameContests::MovePtr GameContests::GetNomralSpecialMove(SpecialMoveType type, Character* parentCharacter) {
  // Shots are refused here; GetCounterShootSpecialMove makes those.
  if (type != SpecialMoveType::Dribble && type != SpecialMoveType::Block && type != SpecialMoveType::Keeper) return nullptr;
  const MovePtr& specialMove = MakePlaceholder(type, *parentCharacter);
  // Chance says whether a keeper holds the ball or punches it away.
  f_dummySpecialMoveInfos[type]->effect =
      type == SpecialMoveType::Keeper ? Match().random.NextInt(std::numeric_limits<int32_t>::max(), 0) & 1 : 0;
  return specialMove;
}

GameContests::MovePtr GameContests::GetCounterShootSpecialMove(const Move& counterSpecialMove, Character* character) {
  const MovePtr& specialMove = MakePlaceholder(SpecialMoveType::Shoot, *character);
  SpecialMoveInfo& info = *f_dummySpecialMoveInfos[SpecialMoveType::Shoot];
  // Written after MakePlaceholder, which resets ID and attribute. The counter flag is not reset
  // there, and need not be, since the move for shots is made in this method alone.
  info.ID = counterSpecialMove.ID();
  info.attribute = Define::Attribute::Naught;
  info.counterShootMode = true;
  specialMove->partnerCharacterEntityList = counterSpecialMove.partnerCharacterEntityList;
  return specialMove;
}

/// One of each kind serves the whole match.
const GameContests::MovePtr& GameContests::MakePlaceholder(SpecialMoveType type, const Character& character) {
  // The next call for the same type changes the object handed out before, so nobody should hold on
  // to it as a record of an earlier action. The info is passed by address and belongs to
  // f_dummySpecialMoveInfos.
  MovePtr& specialMove = f_dummySpecialMoves[type];
  if (specialMove == nullptr) {
    specialMove = std::make_shared<Move>(nullptr, false);
    f_dummySpecialMoveInfos[type] = std::make_shared<SpecialMoveInfo>();
  }
  SpecialMoveInfo& info = *f_dummySpecialMoveInfos[type];
  specialMove->info = &info;
  specialMove->SetParentCharacter(character.GetCharacterEntity().get());
  info.ID = info.statusCondition = -1;
  info.type = type;
  info.effect = 0;
  info.attribute = Define::Attribute::None;
  return specialMove;
}

// What others ask and are told

void GameContests::SetCounterDamagedCharacter(const Character* character) { f_counterDamagedCharacter = ToNo(character); }

void GameContests::SetSpecialMoveSelected(Team team, SpecialMoveType type, bool selected) {
  for (CharacterState& character : Turns::Characters(Match(), team)) character.specialMoveSelecteds[type] = selected;
}

SpecialMoveUseTiming GameContests::GetCharacterSpecialMoveUseTiming(const Character* character) const {
  // Without a character the first slot answers.
  return f_specialMoveUseTimings[character == nullptr ? 0 : static_cast<size_t>(+character->GetTeam())];
}

void GameContests::PlayJudgeEffect(BlockType type, const Character& defender, SpecialMoveResult result) {
  // The roulette has told it.
  if (type == BlockType::Catch && GetShootVsKeeperType() != Define::KeeperSpecialMoveBattleType::PowerCompare) return;
  Hud().PlayTelop(Verdicts::GetJudgeTelop(type, ExistsCharacterInMyTeam(&defender), result));
}

void GameContests::RecalculateShootPower() {
  // Called when a keeper answers and when a block holds. Shooter and shot must be set, as the move
  // is read without a check. The score attack is told if there is one, the counter of total power
  // in any case.
  realculatedShootPower = true;
  const SpecialMovePower& power = GetSpecialMovePower(SpecialMoveType::Shoot);
  const Character* shooter = ToCharacter(Match().turn.shooted);
  const Move& shoot = *GetSpecialMove(SpecialMoveType::Shoot);
  if (GameScoreAttack* scoreAttack = f_game.GetScoreAttack()) scoreAttack->EventShootPowerRealculated(shooter, &shoot, power);
  specialMoveTotalPowerCounter.OnShootPowerRealculated(shooter, *shoot.info, power);
}

int32_t GameContests::GetMySpecialMoveTotalPower(const StageInfo& stageInfo) const {
  ParamType bonus = ParamType::RankingSpecialMoveTotalPowerBonusBoss;
  if (stageInfo.category == StageCategory::Ranking) {
    // The levels must follow one another in ParamType: difficulty 0 gives Lv1 itself, 2 the second
    // entry after it.
    bonus = static_cast<ParamType>(+ParamType::RankingSpecialMoveTotalPowerBonusLv1 + +stageInfo.rankingDifficultyLevel);
  } else if (stageInfo.category != StageCategory::RankingBoss) {
    return specialMoveTotalPowerCounter.totalPower;
  }
  // -1 means that no bonus is set, and the total stays as it is.
  const float rate = (*Match().defines)[bonus] == -1 ? 1 : Match().defines->ToHundredth(bonus);
  return Mathf::RoundToInt(rate * static_cast<float>(specialMoveTotalPowerCounter.totalPower));
}

/// After a while without a special shot.
void GameContests::RemindOfSpecialMoves() {
  constexpr int32_t PATIENCE = 3, GREAT_DIFFERENCE = 2;
  // Three calls pass in silence; the fourth speaks and starts the count again.
  if (++freeCountOfSpecialMove <= PATIENCE) return;
  freeCountOfSpecialMove = 0;
  using Voice = Define::AnnouncerVoice;
  const int32_t left = Match().side(Team::Left).points.score(), right = Match().side(Team::Right).points.score();
  // A difference above 2 goes before everything else: 3:0 gives NoUseSpecialMove5, 0:0 NoShoot,
  // 1:0 one of two voices by chance, 2:1 NoUseSpecialMove1 and 2:2 NoUseSpecialMove4. The chance
  // comes from the generator for voices, so the announcer does not disturb the draws of the match.
  Voice voice = left == right ? Voice::NoUseSpecialMove4 : Voice::NoUseSpecialMove1;
  if (std::abs(left - right) > GREAT_DIFFERENCE) voice = Voice::NoUseSpecialMove5;
  else if (left + right == 0) voice = Voice::NoShoot;
  else if (left == 0 || right == 0)
    voice = Random::GetInstance().generators[Define::RANDOM_VOICE].NextInt(2, 0) != 0 ? Voice::NoUseSpecialMove3
                                                                                      : Voice::NoUseSpecialMove2;
  Hud().Say(voice);
}

}  // namespace Orvane

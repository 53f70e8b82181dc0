/*
 * Tallies the feats of the player's own side and turns the tallies into points on demand. The
 * constructor attaches the event's rules to slots of one list, and the Event methods then raise
 * the counts in those slots whether or not a rule is attached. Nothing is scored as it happens:
 * the Calc methods read the counts afresh, pass them through ScorePoints and build the total from
 * flat points, percentages, member skills and the item boost. Counts such as the remaining GP and
 * TP are filled in by EventGameFinished, so a total that is to include them must be read after it.
 * Storing and restoring carry the running counts across an interrupted match, while the rules come
 * from construction.
 */
#include "match/play/GameScoreAttack.h"

#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/ScorePoints.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameGoals.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMovePower.h"
#include "player/GameSaveData.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"

#include <algorithm>
#include <utility>

namespace Orvane {

using PointType = GameScoreAttack::PointType;
using Define::SpecialMoveType;
using engine::Wrap::Saturated;

namespace {

using Saved = GameSnapshot::ScoreAttackInfo;

/// The others follow from the score, or are taken at the start or the end of the match.
constexpr std::pair<PointType, int32_t Saved::*> SAVED_COUNTS[]{
    {PointType::SpecialMoveCount, &Saved::specialMoveCount},
    {PointType::ShootChainCount, &Saved::shootChainCount},
    {PointType::ShootBlock, &Saved::shootBlockCount},
    {PointType::SuperSuccessCount, &Saved::superSuccessCount},
    {PointType::TeamTotalSpPower, &Saved::teamTotalPower},
    {PointType::AttributeBonus, &Saved::bestAttributeBonus},
    {PointType::TotalGPDamage, &Saved::totalGPDamage},
    {PointType::NormalShootCount, &Saved::normalShootCount},
    {PointType::DribbleMoveCount, &Saved::dribbleMoveCount},
    {PointType::PassCount, &Saved::passCount},
    {PointType::PassCutCount, &Saved::passCutCount},
    {PointType::TacticsCount, &Saved::tacticsCount},
    {PointType::OhajikiCount, &Saved::ohajikiCount},
    {PointType::ItemCount, &Saved::itemGetCount},
    {PointType::BallPossession, &Saved::ballkeepCount},
    {PointType::TotalPower, &Saved::maxTotalPower},
    {PointType::ShootCount, &Saved::shootCount},
    {PointType::OhajikiPointCount, &Saved::ohajikiPointCount},
    {PointType::OhajikiShootCount, &Saved::ohajikiShootCount},
    {PointType::FlyPass, &Saved::flyPassSuccessCount},
    {PointType::Offensive, &Saved::offensivePoint},
    {PointType::Defensive, &Saved::defensivePoint},
    {PointType::SpecialMoveDribbleCount, &Saved::specialMoveDribbleCount},
    {PointType::SpecialMoveBlockCount, &Saved::specialMoveBlockCount},
    {PointType::ComboShootCount, &Saved::comboShoot},
    {PointType::TeamTotalPower, &Saved::teamAllTotalPower},
};

// Relies on the order of the enumerators: whatever lies from EnemyScore to Skill, both included,
// is shut out of Sum even with a rule. A new type placed between the two would be shut out as
// well.
constexpr bool IsUnused(PointType type) { return type >= PointType::EnemyScore && type <= PointType::Skill; }

bool IsMine(GameTeam team) { return team == WorkArea::GetMyTeam(); }
// A null character or one with ID -1 belongs to nobody, so event methods that test this first may
// be handed either.
bool IsMine(const Character* character) {
  return character != nullptr && character->GetID() != -1 && IsMine(character->GetTeam());
}

// Dividing as float keeps the fraction of the rate and avoids an overflowing integer product: 15
// percent of 1000 is 0.15 * 1000 = 150. Values above 2^24 may lose their last digits in the float.
int32_t Percent(int32_t rate, int32_t of) { return Mathf::RoundToInt(static_cast<float>(rate) / 100 * static_cast<float>(of)); }

int32_t GetScore(GameTeam team) { return Match().side(team).points.score(); }

/// What the level of the event is worth, and the bosses that the player has beaten there.
int32_t CalcStageLevel(const ScoreAttackTypeInfo& rule) {
  const int32_t rankingID = Work().gameInfo->rankingID;
  const ScoreAttackInfo* event = Data::GetScoreAttackInfo(Data::GetScoreAttackID(rankingID));
  const auto* ranking = Work().serverSaveData->rankingDictionary.Find(rankingID);
  if (event == nullptr || ranking == nullptr) return 0;
  // The place of the ranking in the event's list is its level, and it picks the entry of the same
  // index from the magnifications.
  const auto level = std::ranges::find(event->rankingIDs, rankingID) - event->rankingIDs.begin();
  // Beaten bosses index typeParams, so the number is held within the table; wins beyond the last
  // entry are worth as much as the last.
  const int32_t won = std::clamp((*ranking)->bossWonCount.value(), 0, ScoreAttackTypeInfo::PARAM_NUM - 1);
  // A magnification of 100 adds nothing. One of 120 with a typeParams entry of 15 gives 120 - 100
  // + 15 = 35; a negative result becomes 0.
  return std::max(event->scoreMagnifications.values[static_cast<size_t>(level)] - 100 + rule.typeParams[static_cast<size_t>(won)],
                  0);
}

// Null while no game is being played, which callers have to expect.
const TeamParam* GetMyTeamParam() {
  return Playing().game == nullptr ? nullptr : Playing().game->GetTeamParam(WorkArea::GetMyTeam());
}

}  // namespace

GameScoreAttack::GameScoreAttack(int32_t pointTypeSetID) { SetupPointTypes(pointTypeSetID); }

void GameScoreAttack::SetupPointTypes(int32_t pointTypeSetID) {
  // Without a set every rule stays null: feats are still counted, but Sum skips them and the match
  // totals 0.
  const ScoreAttackTypeInfoSet* set = pointTypeSetID == -1 ? nullptr : Data::GetScoreAttackTypeInfoSet(pointTypeSetID);
  if (set == nullptr) return;
  for (const int32_t ID : set->typeParams) {
    const ScoreAttackTypeInfo* rule = ID == -1 ? nullptr : Data::GetScoreAttackTypeInfo(ID);
    // An ID of -1, an unknown rule and a type that the list does not hold are each passed over,
    // and the rest of the set still applies.
    ScorePointData* data = rule == nullptr ? nullptr : f_scorePointDataList.At(rule->type);
    if (data == nullptr) continue;
    data->rule = rule;
    // These two counts are taken here and by no event, which is why Reset must leave them alone.
    // The team's power stays 0 if no game exists yet.
    if (rule->type == PointType::StageLevel) data->count = CalcStageLevel(*rule);
    if (rule->type == PointType::TeamPower && GetMyTeamParam() != nullptr)
      data->count = GetMyTeamParam()->CalcTeamPower(TeamParam::MemberCategory::All, true);
  }
}

// One feat

bool GameScoreAttack::IsEnabled(PointType type) const {
  const ScorePointData* data = f_scorePointDataList.At(type);
  return data != nullptr && data->rule != nullptr && !IsUnused(type);
}

bool GameScoreAttack::IsRateScore(PointType type) const {
  const ScorePointData* data = f_scorePointDataList.At(type);
  return data != nullptr && ScorePoints::IsRate(data->rule);
}

int32_t GameScoreAttack::GetScoreCount(PointType type) const {
  const ScorePointData* data = f_scorePointDataList.At(type);
  if (data == nullptr) return -1;
  // Scores are read from the match at the moment of asking, so they need no event and cannot lag
  // behind it.
  const auto mine = [] { return GetScore(WorkArea::GetMyTeam()); };
  const auto others = [] { return GetScore(WorkArea::GetEnemyTeam()); };
  switch (type) {
    // A draw counts as 0, like a defeat.
    case PointType::GameResult: return mine() > others() ? 1 : 0;
    case PointType::Score: return mine();
    case PointType::EnemyScore: return others();
    case PointType::LeadingScore: return std::max(mine() - others(), 0);
    case PointType::BallPossession:
      // The stored count is a number of plays and becomes a percentage only here: 7 of 20 plays
      // give 35. The lower bound of 1 avoids a division by zero before the first play.
      return Mathf::RoundToInt(static_cast<float>(data->count) * 100 / static_cast<float>(std::max(f_playCount, 1)));
    default: return data->count;
  }
}

void GameScoreAttack::SetScoreCount(PointType type, int32_t value) {
  // For the types that GetScoreCount reads from the live score, a value set here is stored but not
  // returned. For BallPossession it is a number of plays, not a percentage.
  if (ScorePointData* data = f_scorePointDataList.At(type)) data->count = value;
}

bool GameScoreAttack::IsPercentCount(PointType type) {
  return type == PointType::BallPossession || type == PointType::RemainingRateGP || type == PointType::RemainingRateTP;
}

/// Level and team are those of the match.
void GameScoreAttack::Reset() {
  for (int32_t i = 0; i < +PointType::Num; ++i)
    if (const auto type = static_cast<PointType>(i); type != PointType::StageLevel && type != PointType::TeamPower)
      f_scorePointDataList[type].count = 0;
  f_playCount = f_flyPassCount = 0;
  // No play has made a plain shot yet, so the next one counts.
  f_lastCheckPlayCount = -1;
}

int32_t GameScoreAttack::CalcPoint(PointType type) const {
  // Goes through GetScoreCount rather than the stored count, so that live scores and the
  // possession percentage reach the rule.
  return ScorePoints::Calc(f_scorePointDataList[type].rule, GetScoreCount(type));
}

int32_t GameScoreAttack::GetRateScorePercentage(PointType type) const {
  if (!f_scorePointDataList.Contains(type)) return -1;
  // For a rate, the result of the rule is itself the percentage; a type worth flat points yields
  // 0.
  return IsRateScore(type) ? CalcPoint(type) : 0;
}

int32_t GameScoreAttack::GetScoreTotalPoint(PointType type, int32_t sumPoint) const {
  if (!f_scorePointDataList.Contains(type)) return -1;
  const int32_t point = CalcPoint(type);
  // A rate of 15 on a sum of 2000 is worth 300, whereas a flat feat ignores sumPoint.
  return IsRateScore(type) ? Mathf::RoundToInt(static_cast<float>(sumPoint) * static_cast<float>(point) / 100) : point;
}

// The match

int32_t GameScoreAttack::Sum(bool rates) const {
  int32_t sum = 0;
  for (int32_t i = 0; i < +PointType::Num; ++i) {
    const auto type = static_cast<PointType>(i);
    // Flat points and percentages must not be mixed in one sum, so each call takes one kind. Rates
    // are added up, not compounded: 10 and 20 make 30. Saturated addition keeps a huge sum from
    // wrapping round.
    if (IsEnabled(type) && IsRateScore(type) == rates) sum = Saturated(sum, CalcPoint(type));
  }
  return sum;
}

int32_t GameScoreAttack::CalcAddScoreTotalPoints() const { return Sum(false); }
int32_t GameScoreAttack::CalcRateScoreTotalPercentage() const { return Sum(true); }
int32_t GameScoreAttack::CalcRateScoreTotalPoints() const {
  return Percent(CalcRateScoreTotalPercentage(), CalcAddScoreTotalPoints());
}

int32_t GameScoreAttack::CalcCharacterSkillBonusPoints(const CharacterEntity* characterEntity) const {
  // Rounded for each member separately, so small shares can vanish: with 30 points, three members
  // at 1 percent get 0.3 each and add 0, while 3 percent taken at once would round to 1.
  return Percent(GetCharacterSkillBonusRate(characterEntity), CalcAddScoreTotalPoints());
}

int32_t GameScoreAttack::GetCharacterSkillBonusRate(const CharacterEntity* characterEntity) {
  return characterEntity == nullptr ? 0 : characterEntity->status().param().scoreAttackPointRatePercentage();
}
int32_t GameScoreAttack::GetSkillBonusRate(const TeamParam* teamParam) {
  return teamParam == nullptr ? 0 : teamParam->CalcCaracterParamValueTotal(CharacterParam::ValueType::ScoreAttackPointRate);
}
int32_t GameScoreAttack::GetSkillBonusRate() { return GetSkillBonusRate(GetMyTeamParam()); }
int32_t GameScoreAttack::GetItemBoostRatePercentage() { return Choices().rankingGameBoostItemRate; }

int32_t GameScoreAttack::CalcSkillBonusPoints() const {
  const TeamParam* team = GetMyTeamParam();
  int32_t sum = 0;
  if (team == nullptr) return sum;
  // An empty place in the team adds 0, since the rate of a null member is 0.
  for (const auto& member : team->characterEntities) sum = Saturated(sum, CalcCharacterSkillBonusPoints(member.get()));
  return sum;
}

int32_t GameScoreAttack::CalcNoItemTotalScorePoints() const {
  // Skills and rates both work on the flat points alone, not on each other. With 1000 flat points,
  // 5 percent from one member and rates of 20 percent, this is 1000 + 50 + 200 = 1250.
  return Saturated(Saturated(CalcAddScoreTotalPoints(), CalcSkillBonusPoints()), CalcRateScoreTotalPoints());
}
// The item works on the sum that already holds skills and rates: 10 percent of 1250 is 125, for a
// final total of 1375.
int32_t GameScoreAttack::GetItemBoostPoint() const { return Percent(GetItemBoostRatePercentage(), CalcNoItemTotalScorePoints()); }
int32_t GameScoreAttack::CalcTotalScorePoints() const { return Saturated(CalcNoItemTotalScorePoints(), GetItemBoostPoint()); }

// What happens in the match

void GameScoreAttack::Add(PointType type, int32_t num) {
  int32_t& count = f_scorePointDataList[type].count;
  // Stops at the limit of the integer instead of wrapping to a negative count, which matters for
  // the types that gather powers and damage.
  count = Saturated(count, num);
}

void GameScoreAttack::EventSpecialMoveUsed(const Character* character, const SpecialMove* specialMove,
                                           SpecialMoveUseTiming useTiming) {
  if (!IsMine(character)) return;
  // Counted before the move is examined, so a move without info still counts as used, though under
  // no particular kind.
  Add(PointType::SpecialMoveCount);
  if (specialMove == nullptr || specialMove->info == nullptr) return;
  switch (specialMove->info->type) {
    case SpecialMoveType::Shoot:
      // A shot with ID -1 raises the general count only, not the shot counts.
      if (specialMove->ID() == -1) break;
      Add(PointType::ShootCount);
      if (useTiming == SpecialMoveUseTiming::ShootChain) Add(PointType::ShootChainCount);
      if (useTiming == SpecialMoveUseTiming::PassCombo) Add(PointType::ComboShootCount);
      break;
    case SpecialMoveType::Dribble: Add(PointType::SpecialMoveDribbleCount); break;
    case SpecialMoveType::Block:
      Add(PointType::SpecialMoveBlockCount);
      // ShootBlock is a part of SpecialMoveBlockCount: a block against a shot raises both, another
      // block only the latter.
      if (useTiming == SpecialMoveUseTiming::ShootBlock) Add(PointType::ShootBlock);
      break;
    default: break;
  }
}

void GameScoreAttack::AddPower(const SpecialMove& specialMove, const SpecialMovePower& specialMovePower) {
  const int32_t power = specialMovePower.CalcTotalPower();
  Add(PointType::TeamTotalPower, power);
  // The power of a move with ID -1 enters the team's whole power but not the part made by special
  // moves.
  if (specialMove.ID() != -1) Add(PointType::TeamTotalSpPower, power);
}

void GameScoreAttack::EventSpecialMovePowerCalculated(const Character* character, const SpecialMove* specialMove,
                                                      const SpecialMovePower& specialMovePower) {
  if (!IsMine(character)) return;
  // These two types hold the highest value so far, not a sum: 300, then 250, then 400 leaves 400.
  const auto keepBest = [&](PointType type, int32_t value) {
    int32_t& best = f_scorePointDataList[type].count;
    best = std::max(best, value);
  };
  keepBest(PointType::AttributeBonus, specialMovePower.GetTotalAttributeBonus());
  keepBest(PointType::TotalPower, specialMovePower.CalcTotalPower());
  // Shots are left out because EventShootPowerRealculated adds their power; adding it here too
  // would count it twice.
  if (specialMove != nullptr && specialMove->info->type != SpecialMoveType::Shoot) AddPower(*specialMove, specialMovePower);
}

void GameScoreAttack::EventShootPowerRealculated(const Character* character, const SpecialMove* specialMove,
                                                 const SpecialMovePower& specialMovePower) {
  if (IsMine(character) && specialMove != nullptr && specialMove->info->type == SpecialMoveType::Shoot)
    AddPower(*specialMove, specialMovePower);
}

void GameScoreAttack::EventSpecialMoveCalcSuccess(const Character* character, const SpecialMove* specialMove,
                                                  const MovePower& movePower) {
  const bool counts = IsMine(character) && specialMove != nullptr && specialMove->ID() != -1;
  if (counts && movePower.specialMoveProbabilityType == Define::SpecialMoveProbabilityType::SuperSuccess)
    Add(PointType::SuperSuccessCount);
}

/// Where the members stand as the others begin.
void GameScoreAttack::EventTurnChanged(bool myTurnStarted, bool offenceOnTop) {
  // Forgets the last play that made a plain shot. Otherwise a shot in the new turn would be lost
  // if its playCount equalled the remembered one.
  f_lastCheckPlayCount = -1;
  if (myTurnStarted) return;
  const MatchState& match = Match();
  for (int32_t i = 0; i < match.side(WorkArea::GetMyTeam()).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(WorkArea::GetMyTeam(), i);
    const float z = match.object(no).position.z;
    // Both halves follow from the sign of z and the side being attacked: with offenceOnTop false,
    // a member at z = -3 is offensive and one at z = 3 defensive. Keepers and members exactly on
    // the middle line count for neither.
    if (!IsKeeper(match.character(no)) && z != 0)
      Add((z > 0) == offenceOnTop ? PointType::Offensive : PointType::Defensive);
  }
}

// Counts attempts, adding 1 for the player's side and 0 for the other; passes that arrive are
// counted by EventPassSucceeded.
void GameScoreAttack::EventFlyPassUsed(GameTeam team) { f_flyPassCount += IsMine(team); }

void GameScoreAttack::EventPassSucceeded(const Character* character, bool flyPass) {
  if (!IsMine(character)) return;
  Add(PointType::PassCount);
  // A fly pass that arrives counts twice, as a pass and as a fly pass.
  if (flyPass) Add(PointType::FlyPass);
}

void GameScoreAttack::EventPassCut(const Character* character) {
  if (IsMine(character)) Add(PointType::PassCutCount);
}

void GameScoreAttack::AddNormalShoot() {
  const int32_t playCount = Match().turn.playCount;
  // Several events can report the same shot. If a penalty area shot in play 4 then scores, the
  // first call stores 4 and counts, and the second finds 4 already there and does not.
  if (std::exchange(f_lastCheckPlayCount, playCount) != playCount) Add(PointType::NormalShootCount);
}

void GameScoreAttack::EventScoreUpdated(GameTeam team, GameShootType shootType, bool flickShotShoot) {
  if (!IsMine(team)) return;
  // Flick shot goals have their own count and do not mark the play as having made a plain shot.
  if (flickShotShoot) Add(PointType::OhajikiShootCount);
  else if (shootType == GameShootType::Normal) AddNormalShoot();
}

void GameScoreAttack::EventPenaltyAreaShoot(const Character* character) {
  if (IsMine(character)) AddNormalShoot();
}

void GameScoreAttack::EventKeeperShotBlocked(const Character* gkCharacter) {
  // The keeper who blocked is on the other side, so the shot was the player's. The null test has
  // to stand here, because IsMine is false for null and its negation would let it through.
  if (gkCharacter != nullptr && !IsMine(gkCharacter)) AddNormalShoot();
}

void GameScoreAttack::EventStartFlickShot(GameTeam team) {
  if (IsMine(team)) Add(PointType::OhajikiCount);
}

void GameScoreAttack::EventAddedFlickShotPoint(GameTeam team, int32_t addPoint) {
  if (IsMine(team)) Add(PointType::OhajikiPointCount, addPoint);
}

void GameScoreAttack::EventDamagedGP(GameTeam damagedCharacterTeam, int32_t damageValue) {
  // Damage is credited to the side that dealt it, so it counts when the other side is hit.
  if (!IsMine(damagedCharacterTeam) && damageValue > 0) Add(PointType::TotalGPDamage, damageValue);
}

void GameScoreAttack::EventPlayStart() {
  // Raised for plays of both sides, as it is the divisor of the possession percentage. The count
  // below grows by at most one a play, so the share stays within 100.
  ++f_playCount;
  if (std::ranges::any_of(Turns::Characters(Match(), WorkArea::GetMyTeam()), &CharacterState::ballPossession))
    Add(PointType::BallPossession);
}

void GameScoreAttack::EventPlayActionShot(const Character* character, bool dribble) {
  if (dribble && IsMine(character)) Add(PointType::DribbleMoveCount);
}

void GameScoreAttack::EventTacticsUsed(GameTeam team) {
  if (IsMine(team)) Add(PointType::TacticsCount);
}

void GameScoreAttack::EventItemGot(const Character* character) {
  if (IsMine(character)) Add(PointType::ItemCount);
}

void GameScoreAttack::EventGameFinished(const TeamParam& teamParam, bool soccerBattle) {
  constexpr int32_t HATTRICK = 3;
  constexpr int64_t SECOND = 1'000'000;
  using ValueType = CharacterParam::ValueType;
  // Replaces the count instead of adding to it, since these values describe the end of the match.
  const auto set = [&](PointType type, int32_t count) { f_scorePointDataList[type].count = count; };
  const auto setRemaining = [&](ValueType value, PointType valueType, PointType rateType) {
    const int32_t left =
        soccerBattle ? teamParam.CalcMainMemberParamValueTotal(value) : teamParam.CalcCaracterParamValueTotal(value);
    // Must cover the same members as the value above, main members or all, or the rate would
    // compare different groups. 45 left of 60 gives 75; a full value of 0 gives 0 instead of a
    // division by zero.
    const int32_t full =
        soccerBattle ? teamParam.CalcMainMemberTotalParamValueTotal(value) : teamParam.CalcCaracterTotalParamValueTotal(value);
    set(valueType, left);
    set(rateType, full == 0 ? 0 : Mathf::RoundToInt(static_cast<float>(left) / static_cast<float>(full) * 100));
  };
  setRemaining(ValueType::GP, PointType::RemainingValueGP, PointType::RemainingRateGP);
  setRemaining(ValueType::TP, PointType::RemainingValueTP, PointType::RemainingRateTP);
  set(PointType::Skill, teamParam.CalcCaracterParamValueTotal(ValueType::ScoreAttackPointFixed));
  set(PointType::Hattrick, static_cast<int32_t>(std::ranges::count_if(teamParam.characterEntities, [](const auto& member) {
        // Counts members, not goals: one with three goals and one with seven make 2.
        return member != nullptr && Playing().game->goals->CountGoals(WorkArea::GetMyTeam(), member->ID()) >= HATTRICK;
      })));
  set(PointType::ControlTime, static_cast<int32_t>(Match().side(WorkArea::GetMyTeam()).elapsedPlayTimeMicroseconds / SECOND));
}

// An interrupted match

void GameScoreAttack::StoreGameSaveData(GameSnapshot& snapshot) const {
  // Storing and restoring walk the same table, so a count added there is carried both ways. Raw
  // counts are saved, with possession as a number of plays, hence playCount must go along to give
  // the same percentage.
  for (const auto& [type, field] : SAVED_COUNTS) snapshot.scoreAttackInfo.*field = f_scorePointDataList[type].count;
  snapshot.scoreAttackInfo.playCount = f_playCount;
  snapshot.scoreAttackInfo.flyPassCount = f_flyPassCount;
}

void GameScoreAttack::RestoreGameSaveData(const GameSnapshot& snapshot) {
  // Overwrites what was counted so far, so events reported before this call are lost for these
  // types. Rules, level and team power are not touched and remain as construction set them.
  for (const auto& [type, field] : SAVED_COUNTS) f_scorePointDataList[type].count = snapshot.scoreAttackInfo.*field;
  f_playCount = snapshot.scoreAttackInfo.playCount;
  f_flyPassCount = snapshot.scoreAttackInfo.flyPassCount;
}

}  // namespace Orvane

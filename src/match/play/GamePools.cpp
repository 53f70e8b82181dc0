// What sides and characters gain and spend: TP, TTP and flick points.
#include "match/play/GamePools.h"

#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "match/core/Pools.h"
#include "match/gimmicks/PenguinGuards.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"

#include <algorithm>
#include <utility>

namespace Orvane {

namespace {

using Define::Prohibition;

// Places in gameImprovementActivates: the first lets ResetGoalOhajikiPoint work, the second makes
// CanStartOhajikiMode stricter.
constexpr size_t IMPROVEMENT_ACTIVATE_OHAJIKI_RESET = 7, IMPROVEMENT_ACTIVATE_NO_KICKOFF_OHAJIKI = 8;

/// No special action goes with a flick.
constexpr Prohibition OHAJIKI_PROHIBITIONS[]{
    // Through this list AddTPOfCharacter and SetTTP do nothing while flick mode lasts.
    // Prohibition::OhajikiMode is not in it, as it would also stop AddOhajikiPoint and
    // ResetOhajikiPoint.
    Prohibition::Pass,    Prohibition::Dribble, Prohibition::PassCombo,          Prohibition::Kizuna,
    Prohibition::Tactics, Prohibition::SpecialMoveAll, Prohibition::Penguin,     Prohibition::FlyPass,
    Prohibition::KeeperBallSlowDown, Prohibition::CharacterParamIncOrDec, Prohibition::CharacterCollisionEndurePower,
};

int32_t Percent(int32_t percent, int32_t of) {
  // Divides as float, since 33 / 100 in integers would be 0: 33 percent of 200 gives 66.
  return Mathf::RoundToInt(static_cast<float>(percent) / 100 * static_cast<float>(of));
}

/// What the side's tactics cost; 0 without any.
int32_t CalcTTP(const TeamParam& teamParam, int32_t reduction) {
  const TacticsInfo* info = Data::GetTacticsInfo(teamParam.teamEntity->tacticsID);
  return info == nullptr ? 0 : info->CalcTTP(reduction);
}

}  // namespace

// TP

void GamePools::AddTPOfCharacter(Character* character, int32_t TP, bool characterGaugeShowed, bool effectEnabled) {
  if (IsProhibition(Prohibition::CharacterParamIncOrDec)) return;
  CharacterState& state = character->state();
  // Kept from before the change, because the gauge is opened with both the old and the new value.
  const int32_t before = state.param.TP();
  Pools::AddTP(Match(), state, TP);
  // The TP has been added by now; only the display is left out, the character's gauge included,
  // even if characterGaugeShowed is set.
  if (!effectEnabled) return;
  if (characterGaugeShowed) {
    character->GetCharacterGuage()->Open(CharacterGauge::StatusType::TP, before, state.param.TP(),
                                         GaugeDisplayPosition::CharacterCenter, true);
  }
  Hud().OnTPChanged(*character, character->GetTeam() == WorkArea::GetMyTeam());
}

void GamePools::AddTPAtTurnStart(Team team) {
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    const CharacterState& state = character->state();
    // Both rates are shares of maxTP and are added before rounding: 0.1 and 0.05 with a maxTP of
    // 200 give 30 TP.
    const float rate = character->GetTPRecoveryRate(TPRecoveryType::TurnStart) + state.param.TPChargeRate();
    AddTPOfCharacter(character.get(), Mathf::RoundToInt(rate * static_cast<float>(state.maxTP)), false, true);
  }
}

void GamePools::AddTPAtShot(Team team, Character* shotCharacter, bool effectEnabled) {
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    const int32_t TP = Pools::CalcTPAtShot(Match(), character->state(), character.get() == shotCharacter);
    AddTPOfCharacter(character.get(), TP, false, effectEnabled);
  }
}

void GamePools::AddTurnStatusCondition() {
  EachCharacter([](Character& character) { character.GetStatusCondition().AddTurn(); });
}

// TTP

void GamePools::SetTTP(Team team, int32_t TTP, bool gaugeMoving) {
  if (IsProhibition(Prohibition::Tactics)) return;
  TeamPoints& points = Match().side(team).points;
  // Told before the points change, because it needs the old value beside the requested one.
  Hud().OnTTPChanged(team, points.TTP(), TTP, gaugeMoving);
  const int32_t full = (*Match().defines)[Define::ParamType::TTPMax], before = points.TTP();
  points.SetTTP(TTP);
  // Set only on the step across the limit, judged by the value actually stored. With a limit of
  // 1000, going from 990 to 1000 sets it; staying at 1000 does not set it again.
  if (before < full && points.TTP() >= full) Notes().Set(MatchNotes::VariableType::TacticsGaugeFull);
}

void GamePools::AddTTP(Team team, int32_t addTTP, bool gaugeMoving) {
  const TeamPoints& points = Match().side(team).points;
  // The charge rate applies first and the cast then drops the fraction: 10 at a rate of 1.25 adds
  // 12.
  SetTTP(team, points.TTP() + static_cast<int32_t>(points.chargeTTPRate() * static_cast<float>(addTTP)), gaugeMoving);
}

int32_t GamePools::GetReduceTTP(Team team) const {
  const TeamParam& teamParam = *GetTeamParam(team);
  if (Data::GetTacticsInfo(teamParam.teamEntity->tacticsID) == nullptr) return 0;
  // Before the side has characters in the match, the team's total is used. Afterwards the single
  // highest value counts and not the sum: 5, 10 and 3 give 10.
  if (GetCharacters(team).empty()) return teamParam.CalcCharacterTotalReduceTTP();
  int32_t most = 0;
  for (const CharacterState& character : Turns::Characters(Match(), team)) {
    most = std::max(most, character.param.tacticsReducedTTPPercentage());
  }
  return most;
}

int32_t GamePools::GetTacticsTTP(Team team) const { return CalcTTP(*GetTeamParam(team), GetReduceTTP(team)); }

void GamePools::ApplyMaxTTP(Team team) {
  TeamPoints& points = Match().side(team).points;
  const int32_t before = points.TTP();
  points.maxTTP = GetTacticsTTP(team);
  // The old value is set again after maxTTP has changed, so that SetTTP handles it under the new
  // maximum.
  points.SetTTP(before);
  Hud().OnMaxTTPChanged(team);
}

// What a side brings along

void GamePools::SetupTeamParam(TeamParam& teamParam) {
  // The order matters: totals are synced before they are locked, and maxTTP and the zeroed TTP
  // must stand before the two Reflect calls, which add percentages of maxTTP. With a maxTTP of
  // 500, 10 percent from the coach and 20 from the characters start the side at 150.
  teamParam.SyncTotalParam(false);
  teamParam.LockTotalParam(true);
  teamParam.InitGPAndTP();
  TeamPoints& points = teamParam.points();
  points.maxTTP = CalcTTP(teamParam, teamParam.CalcCharacterTotalReduceTTP());
  points.SetTTP(0);
  points.maxOhajikiPoint = 100;
  points.SetOhajikiPoint(0);
  points.lastSuccessType = Define::SpecialMoveProbabilityType::None;
  points.failureCount = 0;
  ReflectCoachSkill(teamParam);
  ReflectFirstTTP(teamParam);
}

void GamePools::ReflectSpecialSkill(TeamParam& teamParam) {
  const StageInfo* stageInfo = Work().gameInfo->stageInfo();
  // A selected event is the only one enabled, and the open events below are not looked at.
  if (Choices().selectedEventID != -1) return teamParam.EnableSpecialSkill(Choices().selectedEventID, stageInfo, true);
  teamParam.DisableSpecialSkill();
  for (const auto& [ID, info] : Data::GetEventInfoDictionary()) {
    if (!info->IsOpening(Work().GetUnixTime()) || info->eventType != Define::EventTypeSort::None) continue;
    // Of the open events without a special type, those of strong enemies give no skill here.
    if (WorkArea::GetEventType(ID) != Define::EventType::StrongEnemy) teamParam.EnableSpecialSkill(ID, stageInfo, false);
  }
}

void GamePools::ReflectCoachSkill(TeamParam& teamParam) {
  const CoachEntity* coach = teamParam.coachEntity.get();
  // A missing coach, a stage that forbids coaches and an unknown ID all end as null, which leaves
  // charge rate and TTP as they were.
  const CoachInfo* info = coach == nullptr || IsProhibition(Prohibition::Coach) ? nullptr : Data::GetCoachInfo(coach->ID);
  if (info == nullptr) return;
  TeamPoints& points = teamParam.points();
  for (const CoachInfo::Effect& effect : info->effects) {
    const int32_t value = effect.GetValue(0, coach->limitBreakCount());
    // A value of 20 gives a rate of 1.2. The rate is set, so a second effect of this type replaces
    // the first, while starting TTP from several effects adds up.
    if (effect.type == Define::CoachEffectType::TTPChargeRate) points.SetChargeTTPRate(static_cast<float>(value) * 0.01f + 1);
    if (effect.type == Define::CoachEffectType::StartTTPRate) points.SetTTP(points.TTP() + Percent(value, points.maxTTP));
  }
}

void GamePools::ReflectFirstTTP(TeamParam& teamParam) {
  const int32_t rate = teamParam.CalcCaracterParamValueTotal(CharacterParam::ValueType::FirstTTPRate);
  TeamPoints& points = teamParam.points();
  if (rate > 0) points.SetTTP(points.TTP() + Percent(rate, points.maxTTP));
}

void GamePools::ResetCharacterCorrectionSkill(Team team) {
  if (team == Team::None) {
    ResetCharacterCorrectionSkill(Team::Left);
    return ResetCharacterCorrectionSkill(Team::Right);
  }
  TeamParam& teamParam = *GetTeamParam(team);
  // The totals are unlocked only while the correction skills are worked out and locked again
  // afterwards, as SetupTeamParam left them. The contests follow, since they compare the sides by
  // their new values.
  teamParam.LockTotalParam(false);
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    character->GetCharacterEntity()->status().CalcCorrectionSkill(teamParam);
  }
  teamParam.LockTotalParam(true);
  f_game.UpdateContestsOfSides();
  Hud().OnAllPointsChanged(false);
}

// Flick points

bool GamePools::CanStartOhajikiMode() const {
  const TurnState& turn = Match().turn;
  // Without the improvement one change of turn is enough. With it, a count of 1 allows the mode
  // only until that turn has started, and from 2 on it is always allowed.
  if (!Match().rules.gameImprovementActivates[IMPROVEMENT_ACTIVATE_NO_KICKOFF_OHAJIKI]) return turn.turnChangeCount > 0;
  return turn.turnChangeCount > 1 || (turn.turnChangeCount == 1 && !turn.turnStarted);
}

void GamePools::AddOhajikiPoint(Team team, int32_t point) {
  if (IsProhibition(Prohibition::OhajikiMode)) return;
  TeamPoints& points = Match().side(team).points;
  if (GameScoreAttack* scoreAttack = f_game.GetScoreAttack()) scoreAttack->EventAddedFlickShotPoint(team, point);
  points.SetOhajikiPoint(points.ohajikiPoint() + point);
  // Points gained while the side is using its own are still stored, but the display is not told.
  if (!IsOhajikiPointUsed(team)) Hud().OnFlickPointsChanged(team, point, true);
}

void GamePools::UseOhajikiPoint(Team team) {
  f_ohajikiPointUsed[static_cast<size_t>(+team)] = true;
  Hud().OnFlickTurnBegan(team);
}

void GamePools::ResetOhajikiPoint() {
  if (IsProhibition(Prohibition::OhajikiMode)) return;
  for (const Team team : {Team::Left, Team::Right}) {
    // Reads and clears the mark in one step: only a side that has used its points loses them, and
    // a second call changes nothing.
    if (!std::exchange(f_ohajikiPointUsed[static_cast<size_t>(+team)], false)) continue;
    TeamPoints& points = Match().side(team).points;
    // Has to come before the points are zeroed, since the amount shown as lost is read from them.
    Hud().OnFlickPointsChanged(team, -points.ohajikiPoint(), false);
    points.SetOhajikiPoint(0);
  }
}

void GamePools::ResetGoalOhajikiPoint() {
  // Takes the points of both sides, used or not, and leaves the marks of UseOhajikiPoint alone.
  if (!Match().rules.gameImprovementActivates[IMPROVEMENT_ACTIVATE_OHAJIKI_RESET]) return;
  for (const Team team : {Team::Left, Team::Right}) {
    TeamPoints& points = Match().side(team).points;
    Hud().OnFlickPointsChanged(team, -points.ohajikiPoint(), false);
    points.SetOhajikiPoint(0);
    points.SetAddOhajikiPoint(0);
  }
}

void GamePools::EnableOhajikiMode() {
  MatchRules& rules = Match().rules;
  // Without this a repeated call would spend another penguin guard of the defender.
  if (rules.ohajikiMode) return;
  rules.ohajikiMode = Match().physics.ohajikiMode = true;
  // Only adds to what the stage already forbids. DisableOhajikiMode therefore copies the
  // prohibitions from the game info again instead of clearing these, which would lift the stage's
  // own as well.
  for (const Prohibition prohibition : OHAJIKI_PROHIBITIONS) rules.prohibitions[prohibition] = true;
  GetActivePlayer()->CancelControl({.effectShowed = true});
  Playing().ball->SetTrailType(Ball::TrailType::Ohajiki);
  Playing().field->ShowOhajikiGroundEffect();
  // Must follow the change of the mode flags, because the friction is chosen by
  // IsOhajikiModeEnabled; the same order holds in DisableOhajikiMode.
  ResetKeeperFriction();
  if (GameScoreAttack* scoreAttack = f_game.GetScoreAttack()) scoreAttack->EventStartFlickShot(Match().turn.activeTeam);
  Player& defender = *GetPlayer(GetNotPlayingTeam());
  // The guard belongs to the side that does not play and costs it one of its count each time the
  // mode begins.
  if (!defender.IsPenguinGuardEnabled()) return;
  defender.SubPenguinGuardCount();
  f_game.GetGuardGimmick()->AddPenguinGuard();
}

void GamePools::DisableOhajikiMode() {
  MatchRules& rules = Match().rules;
  if (!rules.ohajikiMode) return;
  rules.ohajikiMode = Match().physics.ohajikiMode = false;
  f_game.CopyProhibitions(*Work().gameInfo);
  Playing().ball->SetTrailType(Ball::TrailType::Normal);
  Playing().field->HideOhajikiGroundEffect();
  ResetKeeperFriction();
  f_game.GetGuardGimmick()->RemovePenguinGuard();
}

void GamePools::ResetKeeperFriction() {
  for (const Team team : {Team::Left, Team::Right}) {
    // A side may be without a keeper, and is then passed over.
    if (Character* keeper = GetGoalKeeper(team)) keeper->UpdateaFrictionAndRestiution(IsOhajikiModeEnabled(), false);
  }
}

void GamePools::ResetCharacterFriction(Team team) {
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    character->UpdateaFrictionAndRestiution(IsOhajikiModeEnabled(), false);
  }
}

// Covers the side that is not on the ball, taken from activeTeam at the time of the call.
void GamePools::ResetInactiveCharacterFriction() { ResetCharacterFriction(Turns::Opponent(Match().turn.activeTeam)); }

void GamePools::ResetStatusCondition() {
  EachCharacter([](Character& character) { character.GetStatusCondition().Reset(); });
}

}  // namespace Orvane

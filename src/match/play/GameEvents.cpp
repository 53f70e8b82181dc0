// What the match tells those who count what a player does.
#include "match/play/Game.h"

#include "analytics/GameLog.h"
#include "framework/WorkArea.h"
#include "masterdata/Fields.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Turns.h"
#include "match/play/AchievementChecker.h"
#include "match/play/Character.h"
#include "match/play/GameContests.h"
#include "match/play/GameGoals.h"
#include "match/play/GameSavePoints.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/SpecialRewardChecker.h"
#include "player/records/RecordManager.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

namespace Orvane {

namespace {

/// Null for what the other side does, too.
RecordManager* RecordsOf(const Game& game, const Character* character) {
  // A null character gives null too, so callers may pass an unknown shooter or passer and need a
  // single check before they record.
  return character != nullptr && character->GetTeam() == WorkArea::GetMyTeam() ? game.GetRecords() : nullptr;
}

}  // namespace

void Game::OnGameStarted() {
  Notes().Set(MatchNotes::VariableType::GameLoaded);
  // The assignment replaces the whole list, so the log holds one formation: the one the player's
  // own team begins with.
  GameLog::Current().formationIDList = {GetTeamParam(WorkArea::GetMyTeam())->teamEntity->formationID};
  Playing().achievementChecker->ProcessGameStart(*GetTeamParam(WorkArea::GetMyTeam()));
  if (RecordManager* records = GetRecords()) records->RecordGameStarted();
}

// GameGoals::AddScore calls this after it has put the goal into the history, so back() is the goal
// just counted. With an empty history that access would be invalid.
void Game::OnScored() {
  const Character* shooter = GetLastShootedCharacter();
  const GameGoals::GoalHistory& goal = goals->GetGoalHistoryList().back();
  // The history names the shooter's team, not the team that gains the point. An own goal by
  // someone from Left is stored under Left and counted here for Right.
  const Team scored = goal.ownGoal ? Turns::Opponent(goal.team) : goal.team;
  Notes().Set(MatchNotes::VariableType::ScoreUpdated);
  Playing().achievementChecker->ProcessScoreUpdated(scored, shooter, contests->shootType,
                                                    contests->GetCharacterSpecialMoveUseTiming(shooter), GetHalf(),
                                                    contests->passComboPlayed);
  // An own goal is passed on without its shooter, so the checker cannot credit him with it.
  if (Playing().specialRewardChecker != nullptr)
    Playing().specialRewardChecker->ProcessScoreUpdated(goal.ownGoal ? nullptr : shooter);
  // A null shooter has no records here, which is why his ID can be read without another check.
  if (RecordManager* records = RecordsOf(*this, shooter))
    records->RecordScoreUpdated(*Work().gameInfo, shooter->GetID(), contests->shootType, goal.ownGoal);
  // Own goals are left out of the score attack, while the records above take them with a flag.
  if (f_gameScoreAttack != nullptr && !goal.ownGoal)
    f_gameScoreAttack->EventScoreUpdated(goal.team, contests->shootType, IsOhajikiModeEnabled());
}

void Game::OnPassSucceeded() {
  Character* passer = GetPassedCharacter();
  // Without a passer there is nothing to tell, and the calls below dereference him. Passer and
  // receiver are both read from the current state, so this must run before either is cleared.
  if (passer == nullptr) return;
  Notes().OnGamePassSuccess(passer, GetSelectedCharacter());
  Playing().achievementChecker->ProcessPassSucceeded(*passer, Match().physics.flyPassSucceeded);
  if (RecordManager* records = RecordsOf(*this, passer)) records->RecordPassSucceeded(*Work().gameInfo);
  if (f_gameScoreAttack != nullptr)
    f_gameScoreAttack->EventPassSucceeded(GetSelectedCharacter(), Match().physics.flyPassSucceeded);
}

void Game::OnTacticsUsed(Player* player, const TacticsInfo& tacticsInfo) {
  Notes().OnGameTacticsUsed();
  Playing().achievementChecker->ProcessTacticsUsed(player->GetTeam(), tacticsInfo);
  RecordManager* records = GetRecords();
  // The team is compared by hand, since RecordsOf needs a character and there is only a player
  // here. Notes, achievements and score attack hear of both sides.
  if (records != nullptr && player->GetTeam() == WorkArea::GetMyTeam()) records->RecordTacticsUsed(*Work().gameInfo);
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventTacticsUsed(player->GetTeam());
}

void Game::OnRecoveryItemGot(const Character* character, const GimmickInfo& item) {
  if (RecordManager* records = RecordsOf(*this, character)) records->RecordRecoveryItemGotInGame(*Work().gameInfo, item.skill);
  // The log takes the item whichever side got it; the records above take the player's own side
  // alone.
  GameLog::Current().usedItemIDList.push_back(item.ID);
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventItemGot(character);
}

// There must be a selected character and an active player when this is called: both are
// dereferenced before the first check.
void Game::OnSpecialMoveUsed() {
  Character& user = *GetSelectedCharacter();
  const MovePtr& specialMove = GetActivePlayer()->GetParam()->useSpecialMove;
  // A move without its info tells nothing, as the calls below need its ID and details.
  if (specialMove == nullptr || specialMove->info == nullptr) return;
  Notes().OnGameSpecialMoveUse(&user, specialMove->info->ID);
  // Read once and handed to everybody below, so that log, achievements, rewards, records and score
  // attack agree on when the move was used.
  const SpecialMoveUseTiming timing = contests->GetCharacterSpecialMoveUseTiming(&user);
  GameLog::Current().AddLogSpecialMoveUsed(user, specialMove->info->ID, timing);
  Playing().achievementChecker->ProcessSpecialMoveUsed(user, *specialMove->info, timing);
  if (Playing().specialRewardChecker != nullptr)
    Playing().specialRewardChecker->ProcessSpecialMoveUsed(user, *specialMove->info, timing);
  if (RecordManager* records = RecordsOf(*this, &user))
    records->RecordSpecialMoveUsed(*Work().gameInfo, *specialMove->info, timing);
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventSpecialMoveUsed(&user, specialMove.get(), timing);
}

void Game::OnSpecialMoveSucceeded(Character* character, const SpecialMoveInfo* specialMoveInfo) {
  if (character == nullptr || specialMoveInfo == nullptr) return;
  // Timing and counter shot are looked up in the contests, by character and by type of move. They
  // must therefore still hold this contest when the success is told.
  Playing().achievementChecker->ProcessSpecialMoveSucceeded(
      *character, *specialMoveInfo, contests->GetCharacterSpecialMoveUseTiming(character),
      contests->GetSpecialMovePower(specialMoveInfo->type).counterShootMode);
  if (RecordManager* records = RecordsOf(*this, character))
    records->RecordSpecialMoveSucceeded(*Work().gameInfo, character->GetID(), *specialMoveInfo);
}

void Game::OnSpecialMovePowerCalculated(Character* character, const Move* specialMove, const SpecialMovePower& power) {
  // The score attack hears of a contest even when no special move was in it; what follows needs
  // one.
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventSpecialMovePowerCalculated(character, specialMove, power);
  if (specialMove == nullptr) return;
  contests->specialMoveTotalPowerCounter.OnSpecialMovePowerCalculated(character, *specialMove->info, power);
  if (RecordManager* records = RecordsOf(*this, character))
    records->RecordSpecialMovePowerCalculated(character->GetID(), specialMove->ID(), power.CalcTotalPower(),
                                              power.shootChained);
}

// Told to the score attack alone, so in other matches this does nothing.
void Game::OnSpecialMoveCalcSuccess(const Character* character, const Move* specialMove, const MovePower& power) {
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventSpecialMoveCalcSuccess(character, specialMove, power);
}

void Game::OnDamagedGP(const Character& character, int32_t damage) {
  if (f_gameScoreAttack != nullptr) f_gameScoreAttack->EventDamagedGP(character.GetTeam(), damage);
}

// Whether the match was won must be settled before this call, because it is asked three times
// below. GameGoals::GameSet sets it first.
void Game::OnGameFinished() {
  Notes().Set(MatchNotes::VariableType::GameEnded);
  if (f_gameScoreAttack != nullptr && IsGameCleared()) {
    const bool battle = Work().gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
    f_gameScoreAttack->EventGameFinished(*GetTeamParam(WorkArea::GetMyTeam()), battle);
  }
  // This stands before the early return, so a match resumed in its result is logged as well.
  GameLog::Current().AddLogGameFinished(*Work().gameInfo, IsGameCleared(), Playing().autoModeEnabled);
  // Scores are turned from sides into mine and theirs. If the player is Right and it stands 1 to
  // 3, mine is 3 and others is 1.
  const auto score = [](Team team) { return Match().side(team).points.score(); };
  const int32_t mine = score(WorkArea::GetMyTeam()), others = score(WorkArea::GetEnemyTeam());
  const TeamEntity& team = *GetTeamParam(WorkArea::GetMyTeam())->teamEntity;
  RecordManager* records = GetRecords();
  // A match that was cut short in its result has told this before.
  if (savePoints->GetRestorePhase() == PHASE_RESULT)
    return records != nullptr ? records->RecordResultResumed(*Work().gameInfo, mine, others) : void();
  // Told for a win, a draw and a defeat alike; a resumed result has already left and is not
  // counted again.
  if (records != nullptr) records->RecordGameFinished(*Work().gameInfo, mine, others, Playing().autoModeEnabled, &team);
  // From here on it is about wins. Whoever has not cleared the match gets no clear record,
  // achievement or reward.
  if (!IsGameCleared()) return;
  if (records != nullptr) records->RecordGameCleared(Work().gameInfo->stageInfo()->ID, team);
  Playing().achievementChecker->ProcessGameClear(*GetTeamParam(WorkArea::GetMyTeam()), GetLastShootedCharacter(),
                                                 contests->shootType);
  if (Playing().specialRewardChecker != nullptr)
    Playing().specialRewardChecker->ProcessGameClear(*GetTeamParam(WorkArea::GetMyTeam()));
}

}  // namespace Orvane

// The match as it is saved at its save points, and how one that was interrupted goes on.
#include "match/play/GameSavePoints.h"

#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/core/Scores.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/play/AchievementChecker.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameChanges.h"
#include "match/play/GameContests.h"
#include "match/play/GameGoals.h"
#include "match/play/GamePools.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/play/SpecialRewardChecker.h"
#include "player/GameSaveData.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane {

namespace {

using ValueType = CharacterParam::ValueType;

// The order fixes which place in the saved row belongs to which value: GP is at 0, StepPointCatch
// at 7. Storing and restoring both follow it, so a changed order would give older saves the wrong
// values. The number of entries has to match the 8 places of the saved row.
constexpr ValueType SAVED_VALUES[]{ValueType::GP,           ValueType::TP,           ValueType::KP,
                                   ValueType::SP,           ValueType::StepPointKick, ValueType::StepPointDribble,
                                   ValueType::StepPointBlock, ValueType::StepPointCatch};
// Place of the substitute in memberIDs and in the saved characterInfos. StoreSide fills the places
// from 0 on with the characters on the pitch.
constexpr size_t BENCH = 5;
// Microseconds in a second: the clock counts in these, the save in whole seconds.
constexpr int64_t SECOND = 1'000'000;

void StoreParam(std::array<int32_t, 8>& saved, const CharacterParam& param) {
  for (size_t i = 0; i < saved.size(); ++i) saved[i] = param[SAVED_VALUES[i]];
}
void RestoreParam(CharacterParam& param, const std::array<int32_t, 8>& saved) {
  for (size_t i = 0; i < saved.size(); ++i) param.Set(SAVED_VALUES[i], saved[i]);
}

// RestoreCharacter is the counterpart, field by field. A field added only here is never put back,
// and one added only there is read from a place that this function has not written.
void StoreCharacter(GameSnapshot::CharacterInfo& saved, const Character& character) {
  const CharacterState& state = character.state();
  // RestoreSide finds the character again by this ID and not by its place in the list.
  saved.ID = character.GetID();
  StoreParam(saved.param, state.param);
  saved.position = character.GetPosition();
  saved.rotation = character.GetRotation();
  saved.restCount = state.restCount;
  saved.shotCount = state.shotCount;
  saved.playEnded = state.playEnded;
  saved.overrideEnabled = state.overrideEnabled;
  saved.specialMoveUsed = state.specialMoveUsed;
  saved.blowOff = state.blowOff;
  saved.specialMoveSelecteds = state.specialMoveSelecteds.values;
  const RigidBody& body = character.body();
  // The motion is saved along with the place; position and rotation alone would not bring back a
  // body that was moving.
  saved.velocity = body.velocity;
  saved.reduceCount = body.reduceCount;
  saved.powCount = body.powCount;
}

// The saved ID is not compared here, so the caller has to bring the matching character, as
// RestoreSide does.
void RestoreCharacter(const GameSnapshot::CharacterInfo& saved, Character& character) {
  CharacterState& state = character.state();
  RestoreParam(state.param, saved.param);
  character.SetPosition(saved.position);
  character.SetRotation(saved.rotation);
  state.restCount = saved.restCount;
  state.shotCount = saved.shotCount;
  state.playEnded = saved.playEnded;
  state.overrideEnabled = saved.overrideEnabled;
  state.specialMoveUsed = saved.specialMoveUsed;
  state.blowOff = saved.blowOff;
  state.specialMoveSelecteds.values = saved.specialMoveSelecteds;
  RigidBody& body = character.body();
  body.velocity = saved.velocity;
  body.reduceCount = saved.reduceCount;
  body.powCount = saved.powCount;
}

}  // namespace

// Saving

void GameSavePoints::SaveGameData() {
  // An exchange begins anew with the luck that it had.
  if (!IsSpecialMoveRestorePhase(GetPhase())) SaveGameRandomSeeds();
  GameSaveData& saveData = *Work().gameSaveData;
  // With a game ID of -1 nothing is stored or written, and only the playing flag is set in memory.
  if (saveData.gameInfo.gameID != -1) {
    StoreMatch(saveData);
    // Set before Save, so that the written data already says that a match is being played.
    saveData.gameInfo.playing = true;
    saveData.Save(true);
  }
  saveData.gameInfo.playing = true;
}

void GameSavePoints::StoreMatch(GameSaveData& saveData) {
  const MatchState& match = Match();
  GameSnapshot::GameInfo& info = saveData.gameInfo;
  // Fractions of a second are dropped: 12'700'000 is saved as 12, and RestoreMatch goes on from
  // 12'000'000.
  info.gameTime = static_cast<int32_t>(Clocks::GameTime(match.clock) / SECOND);
  info.gameTurn = match.clock.gameTurn;
  info.half = GetHalf();
  info.firstPlayTeam = match.turn.firstPlayTeam;
  info.playTurn = GetPlayTurn();
  info.playCount = match.turn.playCount;
  info.turnChangeCount = match.turn.turnChangeCount;
  info.teamNo = Work().serverSaveData->GetSelectedTeamNo();
  // GetRestoreStartPhase later chooses from this phase where the match goes on.
  info.savePhase = GetPhase();
  info.myTeam = WorkArea::GetMyTeam();
  info.weakened = f_game.IsWeakened();
  // Taken from the kept copies and not from the generators. In an exchange SaveGameData leaves the
  // copies alone, so these are still the seeds of an earlier save or load.
  info.gameRandomSeeds = f_storeGameRandomSeeds;
  info.gimmickRandomSeeds = f_storeGimmickRandomSeeds;
  f_game.contests->StoreUsedSpecialMove(saveData);
  for (const Team team : {Team::Left, Team::Right}) StoreSide(saveData, team);

  const Ball& ball = *Playing().ball;
  saveData.ballInfo = {ball.GetPosition(), ball.GetRotation(), ball.state().positionShoot};
  f_game.goals->Store(saveData);
  f_game.GetItemGimmick()->Store(saveData);
  f_game.GetFixedItemGimmick()->Store(saveData);
  Playing().achievementChecker->Store(saveData);
  // This checker and the record manager below may be absent. Their part is then skipped, here as
  // well as in RestoreMatch.
  if (Playing().specialRewardChecker != nullptr)
    saveData.specialRewardCount = Playing().specialRewardChecker->GetTempSpecialRewardCount();
  if (Work().recordManager != nullptr) Work().recordManager->Store(*Work().gameInfo, saveData);
  StoreGameSaveData(saveData);
}

void GameSavePoints::StoreSide(GameSnapshot& snapshot, Team team) const {
  const TeamParam& teamParam = *GetTeamParam(team);
  const SideState& side = Match().side(team);
  GameSnapshot::TeamInfo& info = snapshot.teamInfos[static_cast<size_t>(+team)];
  info.score = side.points.score();
  // What the next change of turns would add is earned, and a gauge in use will be empty then.
  const TeamPoints& points = side.points;
  // Where tactics are prohibited nothing is earned. Otherwise a rate of 1.5 with 5 to add makes
  // 7.5, and the cast below keeps 7. With 96 in the gauge and a maximum of 100, 100 is saved.
  const float earnedTTP =
      IsProhibition(Define::Prohibition::Tactics) ? 0 : points.chargeTTPRate() * static_cast<float>(points.addTTP());
  info.TTP = std::min(points.TTP() + static_cast<int32_t>(earnedTTP), points.maxTTP);
  // Points in use count as spent, while new ones are kept: 40 held and 10 to add are saved as 10
  // if the side has used them and as 50 if not, but never as more than the maximum.
  info.ohajikiPoint = std::min((f_game.pools->IsOhajikiPointUsed(team) ? 0 : points.ohajikiPoint()) + points.addOhajikiPoint(),
                               points.maxOhajikiPoint);
  info.lastSuccessType = +side.points.lastSuccessType;
  info.failureCount = side.points.failureCount;
  info.remainingPlayCount = side.remainingPlayCount;
  info.formationID = teamParam.teamEntity->formationID;
  info.elapsedPlayTimeMicroseconds = side.elapsedPlayTimeMicroseconds;
  info.penguinGuard = side.penguinGuard;
  for (size_t slot = 0; slot < info.memberIDs.size(); ++slot) {
    // An ID that has no entity in the team is saved as -1, and RestoreTeams then leaves that slot
    // alone.
    const auto member = GetCharacterEntity(team, teamParam.teamEntity->memberIDs[slot]);
    info.memberIDs[slot] = member == nullptr ? -1 : member->ID();
    info.memberChanges[slot] = member != nullptr && member->memberChanged;
  }
  const TeamChange change = ChangeOf(team);
  // A row of nothing but -1 stands for no reserved change, and RestoreTeams tests for just that.
  // Without the fill, the row of an earlier save could remain.
  info.reserveChangeIDs.fill(-1);
  if (change.changed) info.reserveChangeIDs = *change.changed;
  info.reserveFormationID = change.formationID;
  info.reserveCaptainID = change.captainID;
  info.captainID = teamParam.teamEntity->captainID;

  auto& characterInfos = snapshot.characterInfos[static_cast<size_t>(+team)];
  auto& conditionInfos = snapshot.statusConditionInfos[static_cast<size_t>(+team)];
  const Characters& characters = GetCharacters(team);
  for (size_t i = 0; i < characters.size(); ++i) {
    StoreCharacter(characterInfos[i], *characters[i]);
    // The ailments lie at the same index as the character, in a row of their own. RestoreSide
    // reads both rows with one index, so they have to be filled side by side.
    characters[i]->GetStatusCondition().Store(conditionInfos[i].statusConditionIDs, conditionInfos[i].statusConditionTurnCounts);
  }
  // Needs the loop over the slots above, which has filled memberIDs. Only the ID and the values
  // are saved for the substitute, and the values come from its status; place, motion and ailments
  // are left out.
  if (const auto substitute = GetCharacterEntity(team, info.memberIDs[BENCH])) {
    characterInfos[BENCH].ID = substitute->ID();
    StoreParam(characterInfos[BENCH].param, substitute->status().param());
  }
}

// Resuming

void GameSavePoints::RestoreTeams(const GameSnapshot& snapshot) {
  // Half and phase are set here and not in RestoreMatch, which brings back the other values of
  // turn and clock.
  Match().turn.half = snapshot.gameInfo.half;
  SetRestorePhase(snapshot.gameInfo.savePhase);
  for (const Team team : {Team::Left, Team::Right}) {
    const GameSnapshot::TeamInfo& info = snapshot.teamInfos[static_cast<size_t>(+team)];
    TeamParam& teamParam = *GetTeamParam(team);
    // Score, TTP and flick points are put back here, through the TeamParam. RestoreSide does not
    // set them again.
    teamParam.points().SetScore(info.score);
    teamParam.points().SetTTP(info.TTP);
    teamParam.points().SetOhajikiPoint(info.ohajikiPoint);
    teamParam.teamEntity->formationID = info.formationID;
    for (size_t slot = 0; slot < info.memberIDs.size(); ++slot) {
      // Only an ID above 0 replaces a member, so a slot saved as -1 keeps what the team has there.
      if (info.memberIDs[slot] > 0) teamParam.teamEntity->memberIDs[slot] = info.memberIDs[slot];
      if (const auto member = GetCharacterEntity(team, info.memberIDs[slot])) member->memberChanged = info.memberChanges[slot];
    }
    TeamChange change = ChangeOf(team);
    change.Clear();
    if (std::ranges::any_of(info.reserveChangeIDs, [](int32_t ID) { return ID != -1; })) {
      change.old = info.memberIDs;
      change.changed = info.reserveChangeIDs;
    }
    change.formationID = info.reserveFormationID;
    change.captainID = info.reserveCaptainID;
    // The same rule as for the members: 0 or less leaves the present captain.
    if (info.captainID > 0) teamParam.teamEntity->captainID = info.captainID;
  }
}

void GameSavePoints::RestoreMatch(const GameSaveData& saveData) {
  MatchState& match = Match();
  const GameSnapshot::GameInfo& info = saveData.gameInfo;
  match.turn.firstPlayTeam = info.firstPlayTeam;
  match.turn.playTurn = info.playTurn;
  // The two counts are added to what the match holds, while the values around them replace it.
  // They come out as saved if the match begins at 0.
  match.turn.playCount += info.playCount;
  match.turn.turnChangeCount += info.turnChangeCount;
  // SECOND has 64 bits, and so has the product: 3'600 seconds make 3'600'000'000, which a signed
  // 32-bit number cannot hold.
  Clocks::SetGameTime(match.clock, info.gameTime * SECOND);
  match.clock.gameTurn = info.gameTurn;
  // The characters should be on the pitch by now. RestoreSide looks them up, and one that is not
  // found there gets no place, motion or ailments back.
  for (const Team team : {Team::Left, Team::Right}) RestoreSide(saveData, team);

  Ball& ball = *Playing().ball;
  ball.SetPosition(saveData.ballInfo.position);
  ball.SetRotation(saveData.ballInfo.rotation);
  ball.SetPositionShoot(saveData.ballInfo.shootPosition);
  f_game.goals->Restore(saveData);
  f_game.contests->RestoreUsedSpecialMove(saveData);
  f_game.GetItemGimmick()->Restore(saveData);
  f_game.GetFixedItemGimmick()->Restore(saveData);
  Playing().achievementChecker->Restore(saveData);
  if (Playing().specialRewardChecker != nullptr)
    Playing().specialRewardChecker->SetTempSpecialRewardCount(saveData.specialRewardCount);
  if (Work().recordManager != nullptr) Work().recordManager->Restore(*Work().gameInfo, saveData);
  RestoreGameSaveData(saveData);
  // Comes last, so that the display is told only when both sides have their values again.
  Hud().OnAllPointsChanged(false);
}

void GameSavePoints::RestoreSide(const GameSnapshot& snapshot, Team team) {
  const GameSnapshot::TeamInfo& info = snapshot.teamInfos[static_cast<size_t>(+team)];
  SideState& side = Match().side(team);
  Hud().OnMaxTTPChanged(team);
  Hud().OnFlickPointsChanged(team, info.ohajikiPoint, false);
  side.points.lastSuccessType = static_cast<Define::SpecialMoveProbabilityType>(info.lastSuccessType);
  side.points.failureCount = info.failureCount;
  side.remainingPlayCount = info.remainingPlayCount;
  side.elapsedPlayTimeMicroseconds = info.elapsedPlayTimeMicroseconds;
  side.penguinGuard = info.penguinGuard;
  // The rows of both sides have the same length, so the first one serves for either. The bench is
  // part of the row.
  for (size_t i = 0; i < snapshot.characterInfos[0].size(); ++i) {
    const GameSnapshot::CharacterInfo& saved = snapshot.characterInfos[static_cast<size_t>(+team)][i];
    // A saved ID of -1 means that the place holds nobody.
    if (saved.ID == -1) continue;
    // Found by ID, so a different order on the pitch does no harm. Whoever is not on the pitch is
    // looked for in the team and gets only the values back, in the same status that StoreSide
    // reads for the bench.
    if (Character* character = SearchCharacter(team, saved.ID)) {
      RestoreCharacter(saved, *character);
      const auto& conditions = snapshot.statusConditionInfos[static_cast<size_t>(+team)][i];
      character->GetStatusCondition().Restore(conditions.statusConditionIDs, conditions.statusConditionTurnCounts);
    } else if (const auto member = GetCharacterEntity(team, saved.ID)) {
      RestoreParam(member->status().param(), saved.param);
    }
  }
}

/// Where an interrupted match goes on.
int32_t GameSavePoints::GetRestoreStartPhase() {
  switch (f_restorePhase) {
    case PHASE_RESULT:
      // This case does more than choose a phase: the result is put back as well, before the phase
      // is handed out.
      f_game.goals->RestoreResult();
      return PHASE_GAME_SET;
    case PHASE_GOAL_PERFORMANCE_PLAY: {
      // The goal may have ended the match. If it did not, a formation change on the Left side may
      // come first; -1 means that there is none, and the match goes on with the change of turns.
      if (f_game.goals->IsGameFinished()) return PHASE_GAME_SET;
      const int32_t phase = f_game.changes->GetFormationChangePhase(Team::Left);
      return phase == -1 ? PHASE_TURN_CHANGE : phase;
    }
    // With oldEnemyCharacterIDs set, the enemy's switch comes next, otherwise the change of turns.
    case PHASE_SWITCH_POSITION: return Playing().oldEnemyCharacterIDs ? PHASE_ENEMY_SWITCH_POSITION : PHASE_TURN_CHANGE;
    // The phases of a special move exchange are entered again as they were saved. Every phase
    // without a case of its own goes on with the change of turns.
    default: return IsSpecialMoveRestorePhase(f_restorePhase) ? f_restorePhase : PHASE_TURN_CHANGE;
  }
}

// Luck

void GameSavePoints::SaveGameRandomSeeds() {
  // Copies, because the generators go on drawing. StoreMatch writes these, whatever has been drawn
  // since.
  f_storeGameRandomSeeds = Match().random.GetSeed();
  f_storeGimmickRandomSeeds = Match().gimmickRandom.GetSeed();
}

void GameSavePoints::LoadGameRandomSeeds(const GameSaveData& saveData) {
  const auto load = [](const XorShift::Seeds& saved, XorShift::Seeds& stored, XorShift& random) {
    // A row of nothing but zeros counts as no saved seeds, and then both the kept copy and the
    // generator stay as they are. A single word other than 0 is enough to load the row.
    if (std::ranges::all_of(saved, [](int64_t word) { return word == 0; })) return;
    // The copy has to follow the generator. If the match resumes in an exchange, the next save
    // there takes no new seeds and writes this copy again.
    stored = saved;
    random.SetSeed(saved);
  };
  // Gimmicks draw from a generator of their own, so the two rows are tested and loaded
  // independently.
  load(saveData.gameInfo.gameRandomSeeds, f_storeGameRandomSeeds, Match().random);
  load(saveData.gameInfo.gimmickRandomSeeds, f_storeGimmickRandomSeeds, Match().gimmickRandom);
}

void GameSavePoints::StoreGameSaveData(GameSaveData& saveData) {
  saveData.gameInfo.mySpecialMoveTotalPower = f_game.contests->specialMoveTotalPowerCounter.totalPower;
  // GetScoreAttack may give null. Its part is then skipped, here and in RestoreGameSaveData.
  if (GameScoreAttack* scoreAttack = f_game.GetScoreAttack()) scoreAttack->StoreGameSaveData(saveData);
}

void GameSavePoints::RestoreGameSaveData(const GameSaveData& saveData) {
  // RestoreMatch calls this after the sides, the ball and the gimmicks, so numbers drawn while
  // those were restored do not shift the saved sequence.
  LoadGameRandomSeeds(saveData);
  f_game.contests->specialMoveTotalPowerCounter.totalPower = saveData.gameInfo.mySpecialMoveTotalPower;
  if (GameScoreAttack* scoreAttack = f_game.GetScoreAttack()) scoreAttack->RestoreGameSaveData(saveData);
}

}  // namespace Orvane

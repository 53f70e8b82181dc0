/*
 * Decides, phase by phase, what becomes of the battle that the server save data still holds.
 * Select compares it with the snapshot on the device, then asks the player or goes straight to an
 * ending. Going on leads to StageDataLoad, by way of a request if the match has a ranking; it
 * fills Playing and Choices and exits with the code of the place to return to. Giving up leads to
 * GameDataDelete, which tells the server before it deletes the file. Dialogs and requests are held
 * in Own pointers, where null means not yet started.
 */
#include "screens/startup/GameRestartConfirm.h"

#include "analytics/GameLog.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/RankingRequests.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/GameSaveData.h"
#include "player/LocalSaveData.h"
#include "player/NetworkPlayer.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "repository/PublishedTeams.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "ui/Dialog.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

namespace Orvane {

void GameRestartConfirm::OnAwake() {
  SetName("GameRestartConfirm");
  // The server save data must hold a battle when this task starts.
  const BattleEntity& battle = *Work().serverSaveData->battle;
  Choices().rankingInfo = Data::GetRankingInfo(battle.eventID);
  // Only a league knows its rivals.
  const auto* ranking = StageInfo::GetCategory(battle.stageID) == StageCategory::RankingBoss
                            ? Work().serverSaveData->rankingDictionary.Find(battle.eventID)
                            : nullptr;
  // Select waits for this load before it builds the game info.
  if (ranking != nullptr) Data::LoadGroupOfRankingBossTeam(battle.eventID, (*ranking)->bossWonCount);
  SetPhase(PHASE_SELECT);
}

void GameRestartConfirm::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_SELECT: return Select();
    case PHASE_CONNECT_RANKING: return ConnectRanking();
    case PHASE_STAGE_DATA_LOAD: return StageDataLoad();
    case PHASE_NETWORK_BATTLE_FORCE_END: return TellOfForcedEnd();
    case PHASE_GAME_DATA_DELETE: return GameDataDelete();
    default: return TipsClose();
  }
}

bool GameRestartConfirm::IsSnapshotOfBattle() const {
  return Work().gameSaveData->gameInfo.gameID == Work().serverSaveData->battle->gameID;
}

// False for a match without a ranking, as there is no event that could be over.
bool GameRestartConfirm::IsEventOver() {
  return Choices().rankingInfo != nullptr && Ranking::Find(Choices().rankingInfo->ID) == nullptr;
}

// No value means that the player is asked. That does not yet mean the match can go on, since a
// snapshot of another battle gives no value either.
std::optional<int32_t> GameRestartConfirm::FindEndPhase() const {
  const GameSnapshot& snapshot = *Work().gameSaveData;
  const GameInfo& game = *Work().gameInfo;
  // Comes first, because the checks below and the phases that go on with the match use the stage
  // without asking for null.
  if (game.stageInfo() == nullptr) return PHASE_GAME_DATA_DELETE;
  // The checks that follow judge the snapshot, which says nothing about this battle if it belongs
  // to another.
  if (!IsSnapshotOfBattle()) return std::nullopt;
  if (snapshot.saveVersion < GameSnapshot::SAVE_DATA_VERSION) return PHASE_GAME_DATA_DELETE;
  // Nobody waits for the player in a battle that was left. Once it has ended, it still counts.
  if (game.stageInfo()->IsNetworkBattle() && snapshot.gameInfo.savePhase != Game::PHASE_RESULT)
    return snapshot.gameInfo.gameStarted ? PHASE_NETWORK_BATTLE_FORCE_END : PHASE_GAME_DATA_DELETE;
  if (game.stageInfo()->IsNetworkBattle() && Playing().opponent == nullptr) return PHASE_GAME_DATA_DELETE;
  // One that is closed, or in its next season, still gives the match's prizes. The result tells that its points are lost.
  if (IsEventOver()) return PHASE_NETWORK_BATTLE_FORCE_END;
  return std::nullopt;
}

// Runs on each update until the phase changes: it waits for the data, then picks an ending or
// opens the dialog, then waits for the answer.
void GameRestartConfirm::Select() {
  if (f_yesNoDialog == nullptr) {
    if (Data::IsLoading()) return;
    Work().gameInfo = Work().serverSaveData->battle->CreateGameInfo();
    // Without a readable snapshot there is nothing to check or to go on with, so the player is
    // told and the battle given up.
    const auto end = Work().gameSaveData->Load() ? FindEndPhase() : PHASE_NETWORK_BATTLE_FORCE_END;
    if (end) return SetPhase(*end);
    f_yesNoDialog = MakeTask<YesNoDialog>(
        Data::GetText(IsSnapshotOfBattle() ? "GAME_DIALOG_RESTART" : "GAME_DIALOG_RESTART_ERROR_ALREADY_PLAY", true));
    AddTask(f_yesNoDialog);
  } else if (f_yesNoDialog->IsExited()) {
    // exchange empties the member and hands back the old owner, which keeps the dialog alive until
    // the answer has been read.
    const bool yes = std::exchange(f_yesNoDialog, nullptr)->GetSelectedButton() == Dialog::Button::Yes;
    // Yes depends on the question. For this battle Yes goes on and No gives up; for another one
    // Yes gives this battle up, and No goes to the title with both left as they are.
    if (!IsSnapshotOfBattle()) SetPhase(yes ? PHASE_GAME_DATA_DELETE : PHASE_TIPS_CLOSE);
    else if (!yes) SetPhase(PHASE_GAME_DATA_DELETE);
    else SetPhase(Choices().rankingInfo != nullptr ? PHASE_CONNECT_RANKING : PHASE_STAGE_DATA_LOAD);
  }
}

/// The result compares the player's place with the one before the match; it can do without.
void GameRestartConfirm::ConnectRanking() {
  if (f_rankGet == nullptr) {
    f_rankGet = Network::MakeRequest<Network::Connector::RankingMyRankGet>(Work().gameInfo->rankingID);
    Work().network->RequestToServer(f_rankGet, Network::IconType::Normal, true);
  } else if (!f_rankGet->IsConnecting()) {
    // Reached after a failed request too, as success is not asked for.
    SetPhase(PHASE_STAGE_DATA_LOAD);
  }
}

void GameRestartConfirm::TellOfForcedEnd() {
  if (f_okDialog == nullptr) {
    // Of a file that is gone or damaged nothing has been taken over.
    f_okDialog = MakeTask<OKDialog>(Data::GetText(!IsSnapshotOfBattle() ? "GAME_DIALOG_RESTART_UNREADABLE"
                                                  : IsEventOver()       ? "GAME_DIALOG_RESTART_EVENT_OVER"
                                                                        : "GAME_DIALOG_NETWORK_BATTLE_FORCE_END", true));
    AddTask(f_okDialog);
  } else if (f_okDialog->IsExited()) {
    SetPhase(PHASE_GAME_DATA_DELETE);
  }
}

/// As if the player had come from where the match was chosen.
void GameRestartConfirm::ChooseWayBack() {
  // There is a stage here: FindEndPhase has sent matches without one to GameDataDelete.
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  const AreaInfo* area = Data::GetAreaInfo(stage.areaID);
  switch (stage.category) {
    case StageCategory::Stadium:
      Choices().selectedEventID = stage.eventID;
      return SetExitCode(EXIT_CODE_GAME_STADIUM);
    case StageCategory::Ranking:
    case StageCategory::RankingBoss:
      Choices().selectedEventID = Choices().homeSelectRankingID = Choices().homeSelectScoreAttackID = Work().gameInfo->rankingID;
      return SetExitCode(EXIT_CODE_GAME_RANKING);
    case StageCategory::TrainingGround:
      Choices().areaIDInTrainingGround = stage.areaID;
      Choices().selectedTrainingGroundStageID = stage.ID;
      return SetExitCode(EXIT_CODE_GAME_TRAINING_GROUND);
    // No map shows those of a weekday.
    case StageCategory::DayOfWeek: return SetExitCode(EXIT_CODE_GAME_STORY);
    // Friends meet nowhere on the map: it stays where the player has left it.
    case StageCategory::Friend:
      Choices().areaIDInMap = Work().localSaveData->area.selectedAreaID();
      return SetExitCode(EXIT_CODE_GAME_STORY);
    case StageCategory::Pickup:
    case StageCategory::EventNoDifficulty: Choices().selectedEventID = stage.areaID; break;
    case StageCategory::StrongEnemy: Choices().selectedEventID = area == nullptr ? -1 : area->eventID; break;
    default: break;
  }
  Choices().selectedTrekkalStageID = stage.ID;
  // This also moves the map in the local save data, whereas the Friend case only reads it.
  Choices().areaIDInMap = Work().localSaveData->area.selectedAreaID() = stage.areaID;
  SetExitCode(EXIT_CODE_GAME_STORY);
}

/// Music and voices are those of the event, or of the place on the map.
void GameRestartConfirm::ChooseSounds() {
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  // For these the area last chosen on the map gives the sounds, not the area of the stage.
  const bool elsewhere = stage.IsNetworkBattle() || Choices().rankingInfo != nullptr;
  const AreaInfo* area = Data::GetAreaInfo(elsewhere ? Work().localSaveData->area.selectedAreaID() : stage.areaID);
  // A soundSetID of -1 means that the ranking has no sounds of its own, and the area decides.
  if (Choices().rankingInfo != nullptr && Choices().rankingInfo->soundSetID != -1)
    SOUND::SOUND_GROUP_SET(Choices().rankingInfo->soundSetID);
  else if (area != nullptr) SOUND::SOUND_GROUP_SET(area->soundSetID);
}

// The first update starts the loads and closes the tips; later ones wait until both are done and
// then exit.
void GameRestartConfirm::StageDataLoad() {
  if (GetPhaseTime() == 0) {
    const StageInfo& stage = *Work().gameInfo->stageInfo();
    const GameSnapshot::GameInfo& begun = Work().gameSaveData->gameInfo;
    Playing().gameRestarted = true;
    Playing().gameWeakened = begun.weakened;
    Choices().rankingGameStartTime = begun.rankingGameStartTime;
    Choices().rankingGameBoostItemRate = begun.rankingGameBoostItemRate;
    // Before ChooseWayBack, which may overwrite the selected area that is read here.
    ChooseSounds();
    ChooseWayBack();
    // Stadium and Ranking load with -1 in place of an area. RankingBoss is not among them and
    // passes the area of its stage.
    const bool everywhere = stage.category == StageCategory::Stadium || stage.category == StageCategory::Ranking;
    Data::LoadGroupOfTeam(stage.category, everywhere ? -1 : stage.areaID);
    if (Work().tips) Work().tips->Close(true);
  } else if (!resourceLoader()->IsLoading() && !Data::IsLoading() && !Work().tips) {
    // Of the network battles, only those saved in the result phase get this far. Their opponent is
    // built anew, once the loads are over.
    if (Work().gameInfo->stageInfo()->IsNetworkBattle()) {
      Network::ApplyCharacters();
      Playing().opponent = Network::CreateNetworkPlayer();
    }
    Work().wipe->Blank();
    Exit();
  }
}

// Tells the server whether the player gives up while behind. right selects the player's own team
// and !right the other: with 2 points against 3, losing is true, while a draw does not count as
// losing. The scores are read before the request, as the snapshot is deleted after it.
void GameRestartConfirm::GameDataDelete() {
  if (f_gameRetire == nullptr) {
    const GameSnapshot& snapshot = *Work().gameSaveData;
    const bool right = snapshot.gameInfo.myTeam == GameTeam::Right;
    const bool losing = snapshot.teamInfos[right].score < snapshot.teamInfos[!right].score;
    GameLog::Current() = {};
    f_gameRetire = Network::MakeRequest<Network::Connector::GameRetire>(
        losing, Playing().opponent == nullptr ? 0 : Playing().opponent->numTrophies);
    Work().network->RequestToServer(f_gameRetire, Network::IconType::Normal, false);
  } else if (!f_gameRetire->IsConnecting()) {
    // What could not be saved is asked for again at the next start.
    if (f_gameRetire->IsSuccess()) {
      Work().gameInfo = nullptr;
      Work().gameSaveData->Delete();
    }
    SetExitCode(f_gameRetire->IsSuccess() ? EXIT_CODE_HOME : EXIT_CODE_TITLE);
    Exit();
  }
}

// Without tips it exits in its first update. Otherwise it asks them once to close and waits until
// Work().tips is null.
void GameRestartConfirm::TipsClose() {
  if (GetPhaseTime() == 0 && Work().tips) Work().tips->Close(true);
  if (Work().tips) return;
  SetExitCode(EXIT_CODE_TITLE);
  Exit();
}

}  // namespace Orvane

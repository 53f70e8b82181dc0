#include "screens/startup/GameRestartConfirm.h"

#include "analytics/GameLog.h"
#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/play/GameInfo.h"
#include "player/GameSaveData.h"
#include "player/LocalSaveData.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "ui/Dialog.h"
#include "ui/Tips.h"
#include "ui/Wipe.h"

namespace Orvane {

void GameRestartConfirm::OnAwake() {
  SetName("GameRestartConfirm");
  const BattleEntity& battle = *Work().serverSaveData->battle;
  Work().rankingInfo = Data::GetRankingInfo(battle.eventID);
  // Only a league knows its rivals.
  const auto* ranking = StageInfo::GetCategory(battle.stageID) == StageCategory::RankingBoss ? Work().serverSaveData->rankingDictionary.Find(battle.eventID) : nullptr;
  if (ranking != nullptr) Data::LoadGroupOfRankingBossTeam(battle.eventID, (*ranking)->bossWonCount);
  SetPhase(PHASE_SELECT);
}

void GameRestartConfirm::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_SELECT: return Select();
    case PHASE_STAGE_DATA_LOAD: return StageDataLoad();
    case PHASE_GAME_DATA_DELETE: return GameDataDelete();
    default: return TipsClose();
  }
}

bool GameRestartConfirm::IsSnapshotOfBattle() const { return Work().gameSaveData->gameInfo.gameID == Work().serverSaveData->battle->gameID; }

void GameRestartConfirm::Select() {
  GameSaveData& snapshot = *Work().gameSaveData;
  if (f_yesNoDialog == nullptr) {
    if (Data::IsLoading()) return;
    Work().gameInfo = Work().serverSaveData->battle->CreateGameInfo();
    const StageInfo* stage = Work().gameInfo->stageInfo();
    // Nobody waits for the player in a battle that was left.
    const bool lost = !snapshot.Load() || stage == nullptr || stage->IsNetworkBattle() || (IsSnapshotOfBattle() && snapshot.saveVersion < GameSnapshot::SAVE_DATA_VERSION);
    if (lost) return SetPhase(PHASE_GAME_DATA_DELETE);
    f_yesNoDialog = MakeTask<YesNoDialog>(Data::GetText(IsSnapshotOfBattle() ? "GAME_DIALOG_RESTART" : "GAME_DIALOG_RESTART_ERROR_ALREADY_PLAY", true));
    AddTask(f_yesNoDialog);
  } else if (f_yesNoDialog->IsExited()) {
    const bool yes = std::exchange(f_yesNoDialog, nullptr)->GetSelectedButton() == Dialog::Button::Yes;
    if (IsSnapshotOfBattle()) SetPhase(yes ? PHASE_STAGE_DATA_LOAD : PHASE_GAME_DATA_DELETE);
    else SetPhase(yes ? PHASE_GAME_DATA_DELETE : PHASE_TIPS_CLOSE);
  }
}

void GameRestartConfirm::StageDataLoad() {
  if (GetPhaseTime() == 0) {
    const StageInfo& stage = *Work().gameInfo->stageInfo();
    Work().gameRestarted = true;
    Work().selectedTrekkalStageID = stage.ID;
    Work().areaIDInMap = Work().localSaveData->area.selectedAreaID() = stage.areaID;
    Data::LoadGroupOfTeam(stage.category, stage.areaID);
    if (Work().tips) Work().tips->Close(true);
  } else if (!resourceLoader()->IsLoading() && !Data::IsLoading() && !Work().tips) {
    Work().wipe->Blank();
    SetExitCode(EXIT_CODE_GAME_STORY);
    Exit();
  }
}

void GameRestartConfirm::GameDataDelete() {
  if (f_gameRetire == nullptr) {
    const GameSnapshot& snapshot = *Work().gameSaveData;
    const bool right = snapshot.gameInfo.myTeam == GameTeam::Right;
    const bool losing = snapshot.teamInfos[right].score < snapshot.teamInfos[!right].score;
    GameLog::Current() = {};
    f_gameRetire = Network::MakeRequest<Network::Connector::GameRetire>(losing, 0);
    Work().network->RequestToServer(f_gameRetire, Network::IconType::Normal, false);
  } else if (!f_gameRetire->IsConnecting() && f_gameRetire->IsSuccess()) {
    Work().gameInfo = nullptr;
    Work().gameSaveData->Delete();
    SetExitCode(EXIT_CODE_HOME);
    Exit();
  }
}

void GameRestartConfirm::TipsClose() {
  if (GetPhaseTime() == 0 && Work().tips) Work().tips->Close(true);
  if (Work().tips) return;
  SetExitCode(EXIT_CODE_TITLE);
  Exit();
}

}  // namespace Orvane

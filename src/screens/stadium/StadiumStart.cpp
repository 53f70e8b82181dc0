// From the detail of a stadium to the kick-off.
#include "assets/SoundPlayers.h"
#include "backend/requests/GameStart.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "match/play/GameInfo.h"
#include "match/play/TeamParam.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "screens/home/Home.h"
#include "screens/stadium/StadiumDetail.h"
#include "screens/stage/StageCost.h"
#include "ui/Wipe.h"

#include <algorithm>

namespace Orvane {

using StadiumProgress::TeamError;

namespace {

constexpr int32_t SHOP_PAGE = 3;
/// Ticks of the curtain before a match.
constexpr int32_t TIME_GAME_START = 60;

/// Nothing that fans send now would find a place.
bool IsFullOfGifts() {
  return std::ranges::all_of(Work().serverSaveData->club->gifts, [](const ClubEntity::Gift& gift) { return gift.postDate > 0; });
}

}  // namespace

void StadiumDetail::SetControl(bool enabled) {
  enabled ? EnableAllButton() : DisableAllButton();
  f_team.SetControl(enabled);
}

void StadiumDetail::OnButtonDecidedOfFooter(Footer::Button button, int32_t) {
  if (button == Footer::Button::Auto) return;
  f_team.TurnToFront();
  SetControl(false);
}

void StadiumDetail::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (GetNumChildMenus() > 0) return;
  switch (button) {
    case Footer::Button::Play: return Play();
    case Footer::Button::Close: return Leave(EXIT_CODE_CLOSE);
    case Footer::Button::Auto: return WorkArea::ChangePlayMode(true);
    case Footer::Button::Team:
      // The player comes back to this stadium.
      Work().interruptedStageID = f_stage.ID;
      return Work().home->OpenScene(Home::Scene::Team, -1, true, true);
    default: return;
  }
}

void StadiumDetail::Play() {
  const TeamEntity& team = *Work().serverSaveData->teamDictionary[f_team.teamNo()];
  const TeamError error = StadiumProgress::CheckTeam(f_stage, team, StadiumProgress::CalcTeamPower(f_stage, TeamParam(f_team.teamNo())));
  if (error != TeamError::None) {
    const bool battle = StadiumProgress::IsSoccerBattle(f_stage);
    const char* text = error == TeamError::ShortageMainTeam ? "GAME_DIALOG_ERROR_TEXT_SHORTAGE_MAIN_TEAM"
                       : error == TeamError::Prohibition    ? "STADIUM_CANNOT_PLAY_STADIAM"
                       : battle                             ? "STADIUM_SHORTAGE_STARTMEMBER_POWER"
                                                            : "STADIUM_SHORTAGE_TEAM_POWER";
    OKDialog* dialog = CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(text, true))), CHILD_MENU_ERROR);
    return dialog->SetOpenSound(error == TeamError::ShortageMainTeam ? Define::SE::Alarm : Define::SE::Error);
  }
  if (!IsFullOfGifts()) return ConnectStadiumGameStart();
  f_yesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(Data::GetText("STADIUM_FULL_OF_PRESENT", true))), CHILD_MENU_GIFTS);
  f_yesNoDialog->SetOpenSound(Define::SE::Alarm);
}

void StadiumDetail::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_GIFTS && f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes) return ConnectStadiumGameStart();
  SetControl(true);
}

/// What is counted for a special reward belongs to that reward alone.
void StadiumDetail::SelectStage() {
  Work().gameInfo = std::make_shared<GameInfo>(f_stage.ID, Define::DifficultyLevel::Lv1);
  StageEntity& stage = *f_info.stageEntity;
  StadiumProgress::UpdateBoost(stage);
  const SpecialRewardInfo* reward = Data::GetCanUsedSpecialRewardInfo(f_stage.ID);
  if (reward == nullptr || stage.specialRewardID == reward->uniqueID) return;
  stage.specialRewardID = reward->uniqueID;
  stage.specialRewardCount = 0;
  stage.specialRewardReceiveDate = 0;
}

void StadiumDetail::ConnectStadiumGameStart() {
  SelectStage();
  WorkArea::SelectTeam(f_team.teamNo());
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  game->cost = f_stage.cost;
  using Network::Connector::GameStartStadium;
  ConnectServer(Network::MakeRequest<GameStartStadium>(game, GameStartStadium::TeamOf(*game)),
                CallbackMethodConnectEnded::Once(this, [this](bool success, Network::ErrorType errorType, int32_t) {
                  if (success) return OnGameStarted();
                  SetControl(true);
                  if (errorType == Network::ErrorType::TransitionGameMoneyShop) Work().home->CallInterruptShop(Define::SHOP_ID_VELQUINMART, SHOP_PAGE);
                }));
}

/// The list of stadiums compares what the player had before.
void StadiumDetail::OnGameStarted() {
  const ServerSaveData& player = *Work().serverSaveData;
  const int32_t most = player.teamRecord->maxTrophies;
  const ClassInfo* highest = Data::GetClassInfoByNumTrophy(most);
  Work().oldTrophyNumber = (*player.trophyDictionary.Find(TrophyEntity::STADIUM_COMMON_ID))->num;
  Work().oldTrophyHighScore = most;
  Work().oldTrophyRank = highest == nullptr ? 0 : highest->number;
  Work().selectedEventID = f_stage.eventID;
  if (!ShowStageCost(PointConsumptionEffect::CallbackMethodExit::Once(this, [this] { StartGame(); }))) StartGame();
}

void StadiumDetail::StartGame() {
  SOUND::BGM().STOP();
  if (Wipe* wipe = Work().wipe) wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::GameStart);
  EntryTimerEvent([this] { Exit(EXIT_CODE_GAME); }, TIME_GAME_START);
}

}  // namespace Orvane

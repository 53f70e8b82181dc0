// Coming home: the screen is uncovered once all stands, the player is logged in, and sees what the day brings.
#include "backend/requests/AccountRequests.h"
#include "backend/requests/AsyncServerConnector.h"
#include "backend/requests/InformationRequests.h"
#include "framework/WorkArea.h"
#include "graphics/Sprite.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/records/MissionChecker.h"
#include "player/Reward.h"
#include "rules/Flags.h"
#include "screens/account/Q7iDRewardListDialog.h"
#include "screens/diorama/Diorama.h"
#include "screens/gacha/ChanceGame.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/homecharacter/HomeGreeting.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/login/LoginBonus.h"
#include "screens/news/EventInformation.h"
#include "screens/news/Information.h"
#include "ui/Screens.h"
#include "ui/Tips.h"

namespace Orvane {

using Network::Connector::Login;
using Network::Connector::NotificationHomeCountGet;
using Network::Connector::Q7iDStatusUpdate;
using Network::Q7iDConnector;

/// What there was to read while the game loaded.
void Diorama::CloseTips() {
  Tips* tips = Work().tips;
  if (tips == nullptr || tips->IsExited()) return WaitForStage();
  // Home may be about to close them.
  if (!tips->IsOpened() || tips->IsClosing()) {
    EntryTimerEvent([this] { CloseTips(); }, 1);
  } else {
    f_tipsClosing = true;
    tips->Close(true);
  }
}

void Diorama::OnTipsExited() {
  Work().tips = nullptr;
  if (!std::exchange(f_tipsClosing, false)) return;
  DisableMenuTouch();
  WaitForStage();
}

void Diorama::WaitForStage() {
  if (f_stand.IsChanging() || f_background.IsChanging() || !IsFigureSetAll()) EntryTimerEvent([this] { WaitForStage(); }, 1);
  else FadeIn();
}

void Diorama::FadeIn() {
  Work().header->Open();
  if (f_homeWipeEnabled) WipeIn();
  else Work().wipe->FadeIn(Wipe::PlayTime::LittleFast);
  EntryTimerEvent([this] { WaitForFadeIn(); }, 1);
}

void Diorama::WaitForFadeIn() {
  const Wipe& wipe = f_homeWipeEnabled ? *Work().homeWipe : *Work().wipe;
  if (wipe.IsPlaying()) EntryTimerEvent([this] { WaitForFadeIn(); }, 1);
  // The first day begins with lessons.
  else if (!Flags().tutorialFinished) ChangeMode(Mode::DioramaView);
  else ConnectQ7iDStatusUpdate();
}

/// The rank of the player's account, for which the login has rewards.
void Diorama::ConnectQ7iDStatusUpdate() {
  if (Q7iDConnector::Current().offline) return ConnectLogin();
  ConnectServer(Network::MakeRequest<Q7iDStatusUpdate>(true), CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType errorType, int32_t) {
    Q7iDConnector::Current().NoteEnd(success, errorType);
    ConnectLogin();
  }), -1, Network::IconType::Small, false);
}

void Diorama::ConnectLogin() {
  ConnectServer(
      f_login = Network::MakeRequest<Login>(),
      CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType, int32_t) { OnConnectedOfLogin(success); }));
  if (Work().cache) Work().cache->UpdateByAsyncServerConnection();
}

void Diorama::OnConnectedOfLogin(bool success) {
  // What the day has brought may wait in the present box, or stand in the news.
  ConnectServer(Network::MakeRequest<NotificationHomeCountGet>(NotificationHomeCountGet::ConnectType::Normal),
                CallbackMethodConnectEnded::Weak(Screens().home, [](bool, auto&&...) { Screens().home->UpdateNotifyMark(); }), -1,
                Network::IconType::None, false);
  Flags().enableCheckLoginMission = true;
  Work().missionChecker->CheckMission();
  Flags().enableCheckLoginMission = false;
  WorkArea::CheckStadiumUnlock();
  // Without the backend's answer the player is at home all the same.
  if (!success) return ChangeMode(Mode::DioramaView);
  TellOfRanks();
}

/// One after the other. They wait in the present box.
void Diorama::TellOfRanks() {
  auto& rewards = f_login->response.q7iDRewardList;
  if (rewards.empty()) return StampLoginBonus();
  const Q7iDInfo& rank = *rewards.front();
  rewards.erase(rewards.begin());
  CreateChildMenu(AddTask(Q7iDRewardListDialog::TellOfRank(rank)), CHILD_MENU_RANK_REWARD);
}

void Diorama::StampLoginBonus() {
  const auto& stamped = f_login->response.loginBonusList;
  if (stamped.empty()) return TellOfEvents();
  CreateChildMenu(AddTask(MakeTask<LoginBonus>(LoginBonus::Mode::RewardGet, stamped)), CHILD_MENU_LOGIN_BONUS);
}

void Diorama::OnChanceGame() {
  CreateChildMenu(AddTask(MakeTask<ChanceGame>(ChanceGame::PlayMode::Free)), CHILD_MENU_CHANCE_GAME);
}

void Diorama::UpdateHomeCharacterInfo() { HomeGreeting::Prepare(*this); }

void Diorama::TellOfEvents() { CreateChildMenu(AddTask(MakeTask<EventInformation>()), CHILD_MENU_EVENT_INFORMATION); }

void Diorama::OnEventsTold() {
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](bool, Network::ErrorType, int32_t) {
    if (!Information::IsWanted()) return ChangeMode(Mode::DioramaView);
    HideBaseAll();
    CreateChildMenu(AddTask(MakeTask<Information>(Information::Mode::First)), CHILD_MENU_INFORMATION);
  }), 0);
}

}  // namespace Orvane

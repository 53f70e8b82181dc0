// Coming home: the screen is uncovered once all stands, the player is logged in, and sees what the day brings.
#include "backend/requests/AsyncServerConnector.h"
#include "backend/requests/MailRequests.h"
#include "framework/WorkArea.h"
#include "graphics/Sprite.h"
#include "player/records/MissionChecker.h"
#include "screens/diorama/Diorama.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/login/LoginBonus.h"
#include "screens/news/EventInformation.h"
#include "screens/news/Information.h"
#include "ui/Tips.h"

namespace Orvane {

using Network::Connector::Login;
using Network::Connector::MailGet;

/// What there was to read while the game loaded.
void Diorama::CloseTips() {
  Tips* tips = Work().tips;
  if (tips == nullptr || tips->IsExited()) return WaitForStage();
  if (!tips->IsOpened()) {
    EntryTimerEvent([this] { CloseTips(); }, 1);
  } else if (!tips->IsClosing()) {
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
  else if (!Work().tutorialFinished) ChangeMode(Mode::DioramaView);
  else ConnectLogin();
}

void Diorama::ConnectLogin() {
  ConnectServer(f_login = Network::MakeRequest<Login>(),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType, int32_t) { OnConnectedOfLogin(success); }));
  if (Work().cache) Work().cache->UpdateByAsyncServerConnection();
}

void Diorama::OnConnectedOfLogin(bool success) {
  // What was won, and what the day has brought, may wait in the present box.
  ConnectServer(Network::MakeRequest<MailGet>(MailGet::Type::BadgeGet),
                CallbackMethodConnectEnded::Weak(Work().home, [](bool, auto&&...) { Work().home->UpdateNotifyMark(); }), -1, Network::IconType::None, false);
  Work().enableCheckLoginMission = true;
  Work().missionChecker->CheckMission();
  Work().enableCheckLoginMission = false;
  WorkArea::CheckStadiumUnlock();
  // Without the backend's answer the player is at home all the same.
  if (!success) return ChangeMode(Mode::DioramaView);
  const auto& stamped = f_login->response.loginBonusList;
  if (stamped.empty()) return TellOfEvents();
  CreateChildMenu(AddTask(MakeTask<LoginBonus>(LoginBonus::Mode::RewardGet, stamped)), CHILD_MENU_LOGIN_BONUS);
}

void Diorama::TellOfEvents() { CreateChildMenu(AddTask(MakeTask<EventInformation>()), CHILD_MENU_EVENT_INFORMATION); }

void Diorama::OnEventsTold() {
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](bool, Network::ErrorType, int32_t) {
    if (!Information::IsWanted()) return ChangeMode(Mode::DioramaView);
    HideBaseAll();
    CreateChildMenu(AddTask(MakeTask<Information>(Information::Mode::First)), CHILD_MENU_INFORMATION);
  }), 0);
}

}  // namespace Orvane

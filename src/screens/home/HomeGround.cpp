/*
 * Runs home's own scene: it shows the next stage to play, logs the player in and presents the
 * login bonus. OnOpen opens the home footer and menu, and after that OnUpdate can send the one
 * login request. Its answer goes to OnLogin, which either finishes at once or closes the menu and
 * shows the bonus, whose exit opens the menu again. f_loggedIn stays false until then, and IsBusy
 * reports that.
 */
#include "screens/home/HomeGround.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/MailRequests.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/home/NewsBanner.h"
#include "screens/login/LoginBonus.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Network::Connector::MailGet;

namespace {

constexpr int32_t DRAW_PRIORITY_NEWS = 50;
constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_home_ground";

// Only Lv1 counts. A stage without a record fails one of the two lookups and is taken as not
// cleared.
bool IsCleared(int32_t stageID) {
  const auto* levels = Work().serverSaveData->stageDictionary.Find(stageID);
  const auto* stage = levels == nullptr ? nullptr : levels->Find(Define::DifficultyLevel::Lv1);
  return stage != nullptr && (*stage)->firstClearDate > 0;
}

}  // namespace

void HomeGround::OnAwake() {
  BackSubScreen::OnAwake();
  SetName("HomeGround");
  DisableBase();
  Work().newsBanner = AddTask(MakeTask<NewsBanner>());
  Work().newsBanner->SetRenderLayer(Define::RENDER_LAYER_UI);
  Work().newsBanner->SetDrawPriority(DRAW_PRIORITY_NEWS);
}

void HomeGround::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void HomeGround::OnMenuSpriteSet() {
  MenuSprite* ground = SetData(LAYOUT, 0, Define::CONTROL_MASK_UI);
  ground->SetDrawPriority(0);
  if (const StageInfo* stage = NextStage()) ground->SetText(stage->name, "text_stage");
  SOUND::BGM().PLAY(Define::BGM::Tutorial, 2);
  Open();
}

void HomeGround::OnOpen(int32_t groupNo) {
  BackSubScreen::OnOpen(groupNo);
  Work().header->CloseSub();
  Work().footer->Close();
  Work().homeFooter->Open();
  Work().home->OpenMenu();
}

/// The player logs in once home can be seen.
void HomeGround::OnUpdate() {
  BackSubScreen::OnUpdate();
  // f_login doubles as the sign that the request has been made, so later updates stop here. It is
  // kept afterwards because OnLogin reads the bonus list from its response.
  if (f_login != nullptr || !CanMenuTouch() || !Work().home->CanMenuCall()) return;
  ConnectServer(f_login = Network::MakeRequest<Network::Connector::Login>(),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType, int32_t) { OnLogin(success); }));
}

void HomeGround::OnLogin(bool success) {
  // What was won, and what the day has brought, may wait in the present box.
  ConnectServer(Network::MakeRequest<MailGet>(MailGet::Type::BadgeGet),
                CallbackMethodConnectEnded::Weak(Work().home, [](bool, auto&&...) { Work().home->UpdateNotifyMark(); }), -1, Network::IconType::None, false);
  const auto& stamped = f_login->response.loginBonusList;
  // A failed login counts as finished too, or IsBusy would stay true.
  f_loggedIn = !success || stamped.empty();
  if (f_loggedIn) return;
  Work().home->CloseMenu();
  CreateChildMenu(AddTask(MakeTask<LoginBonus>(LoginBonus::Mode::RewardGet, stamped)), CHILD_MENU_LOGIN_BONUS);
}

void HomeGround::OnChildMenuExited(int32_t childMenuNo) {
  BackSubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo != CHILD_MENU_LOGIN_BONUS) return;
  f_loggedIn = true;
  Work().home->OpenMenu();
  EnableAllButton();
}

void HomeGround::EnableAllButton() {
  Work().homeFooter->EnableButton();
  Work().header->EnableButton(Header::Button::Num);
  EnableButton();
}

void HomeGround::DisableAllButton(bool) {
  Work().homeFooter->DisableButton();
  Work().header->DisableButton(Header::Button::Num);
  DisableButton();
}

StageInfo* HomeGround::NextStage() {
  std::vector<StageInfo*> stages;
  for (const AreaInfo* area : Data::GetAreaInfoList(false, Work().GetUnixTime())) {
    const RecordList<StageInfo>* list = area->GetStageInfoList(Define::DifficultyLevel::Lv1);
    // An area may have no stages at this level.
    if (list == nullptr) continue;
    std::ranges::copy_if(*list, std::back_inserter(stages), [](const StageInfo* stage) {
      return stage->category == StageCategory::Normal && (stage->type == Define::StageType::Match || stage->type == Define::StageType::Boss);
    });
  }
  // The stages were gathered area by area, so only sorting makes the first uncleared one the
  // lowest ID. With 101 and 103 cleared out of 101, 102 and 103, the next is 102; with all three
  // cleared it is 103.
  std::ranges::sort(stages, {}, &StageInfo::ID);
  const auto next = std::ranges::find_if_not(stages, [](const StageInfo* stage) { return IsCleared(stage->ID); });
  return next != stages.end() ? *next : stages.empty() ? nullptr : stages.back();
}

}  // namespace Orvane

#include "screens/missions/MissionMenu.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/MissionClear.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Missions.h"
#include "screens/home/Header.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/missions/MissionWays.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Type = MissionChecker::Type;
using Network::Connector::MissionClear;

namespace {
constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_mission_page", ROW = "MenuPrefabs/Systems/child_scroll_mission";
struct Tab {
  std::string_view button, list;
};
/// By type. Above the missions of an event stands its banner.
constexpr Tab TABS[] = {{"button_tab_0", "scroll_view"}, {"button_tab_1", "scroll_view"}, {"button_tab_2", "scroll_view_event"}};
constexpr std::string_view BUTTON_PREVIOUS = "button_arrow_left", BUTTON_NEXT = "button_arrow_right";

bool IsOfMenu(Type type) { return type >= Type::Daily && type < Type::Num; }
}  // namespace

MissionMenu::MissionMenu(Type type, int32_t eventID) : f_openType(type), f_defaultEventID(eventID) {}
MissionMenu::~MissionMenu() = default;

void MissionMenu::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("MissionMenu");
  SetPlayGuide(Define::URLType::PlayGuide_Mission);
  if (f_openType != Type::None || MissionChecker::GetEventCardMissionSheets().empty()) SetFooterButtons({Footer::Button::Back, Footer::Button::Center});
  else SetFooterButtons({Footer::Button::Back, Footer::Button::Center, Footer::Button::Mission});
  Work().missionChecker->CheckMission();
  FindEvents();
}

void MissionMenu::FindEvents() {
  for (const MissionChecker::MissionData& mission : Work().missionChecker->GetMissionDatas(Type::Event))
    if (std::ranges::count(f_eventIDList, mission.missionInfo->eventID) == 0) f_eventIDList.push_back(mission.missionInfo->eventID);
  std::ranges::stable_sort(f_eventIDList, {}, [this](int32_t eventID) {
    const EventMissionScheduleInfo* schedule = eventID != f_defaultEventID ? Data::GetEventMissionScheduleInfo(eventID, false) : nullptr;
    return schedule != nullptr ? schedule->sortNum : -1;
  });
}

void MissionMenu::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this); }

void MissionMenu::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  if (Work().footer) Work().footer->SetButtonLabel(Footer::Button::Center, "まとめて");
  const bool today = !Work().missionChecker->GetMissionDatas(Type::Daily).empty();
  ChangeType(IsOfMenu(f_openType) ? f_openType : today ? Type::Daily : Type::Normal);
  Open();
}

void MissionMenu::OnOpen(int32_t groupNo) {
  HeaderSubScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  if (Work().header) Work().header->OpenSub(Data::GetText("TEAM_SUBHEADER_MISSION", true));
  if (Footer* footer = Work().footer) {
    footer->SetButtonLabel(Footer::Button::Mission, Data::GetText("SUBHEADER_CARD_MISSION", true), 0, "text_label");
    footer->HideButtonGuide(Footer::Button::Mission);
  }
}

void MissionMenu::OnClose(int32_t groupNo) {
  HeaderSubScreen::OnClose(groupNo);
  if (groupNo == 0 && Work().header) Work().header->CloseSub();
}

void MissionMenu::ChangeType(Type type) {
  f_type = type;
  Update();
}

void MissionMenu::Update() {
  const bool ofEvent = f_type == Type::Event;
  f_missions = Work().missionChecker->GetMissionDatas(f_type);
  if (ofEvent && !f_eventIDList.empty())
    std::erase_if(f_missions, [this](const MissionChecker::MissionData& mission) { return mission.missionInfo->eventID != f_eventIDList[f_event]; });
  const Tab& tab = TABS[static_cast<size_t>(f_type)];
  for (size_t i = 0; i < std::size(TABS); ++i) {
    const auto& missions = Work().missionChecker->GetMissionDatas(static_cast<Type>(i));
    f_sprite->SetShown(std::ranges::any_of(missions, &MissionChecker::MissionData::IsWaiting), {"notice", TABS[i].button});
    f_sprite->SetShown(&TABS[i] == &tab, {"selected", TABS[i].button});
    f_sprite->SetShown(TABS[i].list == tab.list, TABS[i].list);
  }
  f_sprite->SetShown(ofEvent && !f_missions.empty(), "event");
  if (ofEvent && !f_missions.empty()) ShowEvent();
  f_sprite->SetShown(f_missions.empty(), "text_empty");
  SetList(*f_sprite, ROW, SCROLL_MAX, static_cast<int32_t>(f_missions.size()), tab.list);
}

void MissionMenu::ShowEvent() {
  const EventMissionScheduleInfo* schedule = Data::GetEventMissionScheduleInfo(f_eventIDList[f_event], false);
  const std::string banner = schedule != nullptr && !schedule->banner.empty() ? "Textures/" + schedule->banner : std::string();
  if (!banner.empty()) resourceLoader()->LoadRsTexture(banner, this);
  f_sprite->SetTexture(banner, "texture_banner");
  const int64_t end = f_missions.front().missionInfo->closeUnixTime();
  f_sprite->SetText(end > 0 ? Date::UnixTimeToString(end, "yyyy/M/d H:mm") + "まで" : std::string(), "text_guide");
  for (const std::string_view arrow : {BUTTON_PREVIOUS, BUTTON_NEXT}) f_sprite->SetShown(f_eventIDList.size() > 1, arrow);
}

void MissionMenu::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_missions)) return;
  const MissionChecker::MissionData& mission = f_missions[static_cast<size_t>(index)];
  MissionInfo& info = *mission.missionInfo;
  row->SetText(info.GetReplacedTitle(), "text_mission_index");
  row->SetText(info.GetReplacedText(), "text_mission_detail");
  row->SetShown(mission.IsWaiting(), "card_cleared");
  row->SetShown(mission.received, "stamp");
  const bool counted = !mission.received && !mission.IsWaiting() && mission.countMax > 1;
  row->SetText(counted ? std::to_string(std::max(mission.count, 0)) + "/" + std::to_string(mission.countMax) : std::string(), "text_percentage");
  row->SetSliderValue(static_cast<float>(mission.clearRate) / 100, "slider");
  if (info.item.ID != -1) SetItemIcon(*row, info.item.ID, info.item.num);
}

void MissionMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  for (size_t i = 0; i < std::size(TABS); ++i) {
    if (buttonName == TABS[i].button && f_type != static_cast<Type>(i)) return ChangeType(static_cast<Type>(i));
  }
  const size_t num = f_eventIDList.size();
  if (num == 0 || (buttonName != BUTTON_PREVIOUS && buttonName != BUTTON_NEXT)) return;
  f_event = (f_event + (buttonName == BUTTON_NEXT ? 1 : num - 1)) % num;
  Update();
}

void MissionMenu::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (itemIndex < 0 || itemIndex >= std::ssize(f_missions)) return;
  const MissionChecker::MissionData& mission = f_missions[static_cast<size_t>(itemIndex)];
  if (mission.IsWaiting()) return ConnectMissionClear({mission.missionInfo}, false);
  if (f_type != Type::Daily || GetNumChildMenus() > 0 || !MissionWays::IsOpen(*mission.missionInfo)) return;
  f_tried = mission.missionInfo;
  const std::string question = engine::FormatText(Data::GetText("HOME_DAILYMISSION_TRY_CONFIRM", true), mission.missionInfo->GetReplacedTitle());
  f_yesNoDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(question)), CHILD_MENU_TRYCONFIRM_DIALOG);
}

void MissionMenu::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (GetNumChildMenus() > 0) return;
  if (button == Footer::Button::Back) Leave(0);
  if (button == Footer::Button::Center) ReceiveRewardAll();
  if (button == Footer::Button::Mission) Leave(EXIT_CODE_EVENTCARD);
}

void MissionMenu::ReceiveRewardAll() {
  std::vector<MissionInfo*> missions;
  for (const Type type : {Type::Daily, Type::Normal, Type::Event}) {
    for (const MissionChecker::MissionData& mission : Work().missionChecker->GetMissionDatas(type)) {
      if (mission.IsWaiting()) missions.push_back(mission.missionInfo);
    }
  }
  ConnectMissionClear(std::move(missions), true);
}

void MissionMenu::ConnectMissionClear(std::vector<MissionInfo*> missions, bool several) {
  f_missionClear = Network::MakeRequest<MissionClear>(several ? MissionClear::OperationType::Multiple : MissionClear::OperationType::Single, std::move(missions));
  ConnectServer(f_missionClear, CallbackMethodConnectEnded::Weak(this, [this](bool success, auto&&...) {
    Work().missionChecker->CheckMission();
    Update();
    if (!success || f_missionClear->receivedItems.empty()) return;
    std::vector<ItemGetDialog::GotItemInfo> items;
    for (const DataInfo::Item& item : f_missionClear->receivedItems) items.push_back({item.ID, item.num});
    CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::move(items))), CHILD_MENU_RECEIVE);
  }));
}

void MissionMenu::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_TRYCONFIRM_DIALOG && f_yesNoDialog->GetSelectedButton() == Dialog::Button::Yes) return MissionWays::Go(*f_tried);
  if (Work().header) Work().header->Update();
  EnableAllButton();
}

}  // namespace Orvane

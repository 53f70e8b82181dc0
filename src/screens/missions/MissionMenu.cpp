/*
 * Lists the missions of a day, the lasting ones and those of events, and lets the player take
 * their rewards. Renew has the mission checker look again and collects the events; ChangeTab picks
 * the tab, event and row; Update then filters the missions into f_missions and sets every part of
 * the page from them. Rows and touches refer to f_missions by index, so it must match the list on
 * screen. A touch asks a question first, OnChildMenuExited acts on the answer, and after the
 * server has replied Refresh runs before the result is shown.
 */
#include "screens/missions/MissionMenu.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/MissionClear.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Missions.h"
#include "player/LocalSaveData.h"
#include "player/Mail.h"
#include "player/Reward.h"
#include "screens/character/CharacterGet.h"
#include "screens/home/Header.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/items/MailBox.h"
#include "screens/items/RewardDetail.h"
#include "screens/missions/MissionWays.h"
#include "screens/stadium/StadiumDialogs.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Pager.h"

#include <algorithm>

namespace Orvane {

using Network::Connector::MissionClear;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_mission_page", ROW = "MenuPrefabs/Systems/child_scroll_mission";
constexpr std::string_view BANNER = "MenuPrefabs/Systems/child_scroll_banner", BANNERS = "banners";
/// The arrows stand beside the one in the middle.
constexpr float BANNER_SCALE = 0.82f;
constexpr engine::Vector2 BANNER_SIZE{357, 128};
/// One for each type.
constexpr std::string_view TABS[] = {"button_tab_0", "button_tab_1", "button_tab_2"};
// There are five places for the second row, while the lasting missions fill four and an event as
// many as its schedule names.
constexpr std::string_view SUB_TABS[] = {"button_detail_0", "button_detail_1", "button_detail_2", "button_detail_3",
                                         "button_detail_4"};
/// One for each `Define::MissionCategory`.
constexpr std::string_view CATEGORIES[] = {"MISSION_CATEGORY_GAME", "MISSION_CATEGORY_TEAM", "MISSION_CATEGORY_FIGURE",
                                           "MISSION_CATEGORY_OTHER"};
constexpr std::string_view BUTTON_PREVIOUS = "button_arrow_left", BUTTON_NEXT = "button_arrow_right";

/// The list begins below the tabs, a second row of them, the banner of an event, or both.
constexpr std::string_view LISTS[] = {"scroll_view", "scroll_view_tabs", "scroll_view_event", "scroll_view_event_tabs"};
constexpr float SUB_TABS_Y = 284, SUB_TABS_Y_EVENT = 122, SUB_TAB_WIDTH = 118;

std::string Text(std::string_view name) { return Data::GetText(name, true); }

const MissionChecker::Missions& MissionsOf(MissionChecker::Type type) { return Work().missionChecker->GetMissionDatas(type); }

// Decides the notice on a main tab: a reward to take or a mission not seen before. The second row
// is stricter and counts only rewards that wait.
bool HasNews(const MissionChecker::MissionData& mission) { return mission.IsWaiting() || mission.newAdded; }

}  // namespace

MissionMenu::MissionMenu(Type type, int32_t eventID) : f_openType(type), f_defaultEventID(eventID) {}
MissionMenu::~MissionMenu() = default;

// Life

void MissionMenu::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("MissionMenu");
  SetPlayGuide(Define::URLType::PlayGuide_Mission);
  // The way to the event cards is offered only when the menu was opened without a fixed type and
  // there are cards to see.
  if (f_openType != Type::None || MissionChecker::GetEventCardMissionSheets().empty())
    SetFooterButtons({Footer::Button::Back, Footer::Button::Center});
  else SetFooterButtons({Footer::Button::Back, Footer::Button::Center, Footer::Button::Mission});
  TakeBars(Text("TEAM_SUBHEADER_MISSION"));
  // The events must be known before OnMenuSpriteSet, where the first ChangeTab reads them.
  Renew();
}

void MissionMenu::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, ROW, BANNER}, this); }

void MissionMenu::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  if (Work().footer) Work().footer->SetButtonLabel(Footer::Button::Center, Text("MISSION_FOOTER_BUTTON_ALL"));
  const int32_t last = Work().localSaveData->diorama.missionMode;
  // The saved number is clamped to the valid types before the cast, so an old or odd value, say
  // -1, becomes 0 instead of an index outside TABS.
  const Type type =
      f_openType != Type::None ? f_openType : static_cast<Type>(std::clamp(last, 0, static_cast<int32_t>(Type::Num) - 1));
  // A day without missions opens on the lasting ones instead, even if Daily was asked for. Event 0
  // is the default event if that one has missions, because FindEvents sorts it to the front.
  ChangeTab(type == Type::Daily && MissionsOf(type).empty() ? Type::Normal : type, 0);
  Open();
}

void MissionMenu::OnOpen(int32_t groupNo) {
  HeaderSubScreen::OnOpen(groupNo);
  // The banners are a group of their own, and only the page itself, group 0, has to set up the
  // footer.
  if (groupNo != 0) return;
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  footer->SetButtonLabel(Footer::Button::Mission, Text("SUBHEADER_CARD_MISSION"), 0, "text_label");
  const int32_t left = MissionChecker::GetUnclearedEventCardMissionNum();
  if (left > 0) footer->ShowButtonGuide(Footer::Button::Mission, engine::FormatText(Text("MISSION_LEFT_NUM"), left));
  else footer->HideButtonGuide(Footer::Button::Mission);
}

/// Where the banners are, is known once the page stands.
void MissionMenu::OnOpened(int32_t groupNo) {
  HeaderSubScreen::OnOpened(groupNo);
  if (groupNo == 0) SetBannersTurnable();
}

void MissionMenu::OnUpdate() {
  HeaderSubScreen::OnUpdate();
  // The change of day waits while a child menu is open, so the list is not replaced beneath a
  // question. Renew sets f_nextDay to the following day, so this does not run again in every
  // frame.
  if (!IsOpened() || GetNumChildMenus() > 0 || Work().GetUnixTime() < f_nextDay) return;
  Refresh();
}

void MissionMenu::OnDestroy() {
  HeaderSubScreen::OnDestroy();
  Work().missionChecker->ForgetNew();
  // The tab shown last is stored, and OnMenuSpriteSet starts from it the next time no type is
  // given.
  Work().localSaveData->diorama.missionMode = static_cast<int32_t>(f_type);
  Work().localSaveData->Save(true);
}

// Which missions are listed

void MissionMenu::Renew() {
  // The checker has to run before FindEvents, which reads the event missions from it.
  Work().missionChecker->CheckMission();
  f_nextDay = WorkArea::GetUnixTimeOfNextDay(Work().GetUnixTime());
  FindEvents();
}

/// Something has been done, here or in a shop: the player goes on where he was.
void MissionMenu::Refresh() {
  // The position is read before Update, which may switch f_list to another list and sets its rows
  // anew. It is put back into whichever list is shown then.
  const float place = f_sprite->GetScrollValue(f_list);
  Renew();
  Update();
  f_sprite->SetScrollValue(place, f_list);
}

void MissionMenu::FindEvents() {
  f_eventIDList.clear();
  // Each event is entered once, at its first mission, however many missions it has.
  for (const MissionChecker::MissionData& mission : MissionsOf(Type::Event))
    if (std::ranges::count(f_eventIDList, mission.missionInfo->eventID) == 0)
      f_eventIDList.push_back(mission.missionInfo->eventID);
  // The default event gets -1 without a look at its schedule, and so does an event that has none.
  // With sort numbers 5 and 2 and a default event, the order is default, 2, 5. The sort is stable,
  // so equal numbers keep the order of the missions.
  std::ranges::stable_sort(f_eventIDList, {}, [this](int32_t eventID) {
    const EventMissionScheduleInfo* schedule =
        eventID != f_defaultEventID ? Data::GetEventMissionScheduleInfo(eventID, false) : nullptr;
    return schedule != nullptr ? schedule->sortNum : -1;
  });
  // f_event is a position in the list, not an ID. If three events shrink to two while the third is
  // shown, position 2 no longer exists and the first is shown instead.
  if (f_event >= f_eventIDList.size()) f_event = 0;
}

const EventMissionScheduleInfo* MissionMenu::GetSchedule() const {
  // Null on the other tabs and when there are no events. An event may also lack a schedule, so
  // callers have to check the result.
  return f_type != Type::Event || f_eventIDList.empty() ? nullptr
                                                        : Data::GetEventMissionScheduleInfo(f_eventIDList[f_event], false);
}

std::vector<std::string> MissionMenu::GetSubTabs() const {
  std::vector<std::string> names;
  if (f_type == Type::Normal) std::ranges::transform(CATEGORIES, std::back_inserter(names), Text);
  const EventMissionScheduleInfo* schedule = GetSchedule();
  // A -1 ends the parts early: tabNo {1, 2, -1} gives two names. The names are read at the same
  // positions, so tabName needs an entry for each number before the -1.
  for (size_t i = 0; schedule != nullptr && i < schedule->tabNo.size() && schedule->tabNo[i] != -1; ++i)
    names.push_back(schedule->tabName[i]);
  return names;
}

MissionChecker::Missions MissionMenu::GetMissionsOfTab() const {
  // This is a copy, so that removing the other events' missions leaves the checker's own list
  // whole.
  MissionChecker::Missions missions = MissionsOf(f_type);
  if (f_type == Type::Event && !f_eventIDList.empty())
    std::erase_if(missions, [this](const MissionChecker::MissionData& mission) {
      return mission.missionInfo->eventID != f_eventIDList[f_event];
    });
  return missions;
}

size_t MissionMenu::GetSubTab(const MissionInfo& missionInfo) const {
  using enum Define::MissionCategory;
  // The category serves directly as the position in CATEGORIES, so both must keep the same order.
  // Missions without a category are listed with the figures.
  if (f_type == Type::Normal) return static_cast<size_t>(missionInfo.category == None ? Figure : missionInfo.category);
  const EventMissionScheduleInfo* schedule = GetSchedule();
  // The position of the mission's tabNo among those of the schedule. A number that is not found
  // gives the size of tabNo, which matches no row.
  return schedule == nullptr
             ? 0
             : static_cast<size_t>(std::ranges::find(schedule->tabNo, missionInfo.tabNo) - schedule->tabNo.begin());
}

void MissionMenu::ChangeTab(Type type, size_t event) {
  // Type and event are set first because GetSubTabs, GetMissionsOfTab and GetSubTab all read them.
  f_type = type;
  f_event = event;
  const size_t num = GetSubTabs().size();
  const MissionChecker::Missions missions = GetMissionsOfTab();
  const auto isShown = [this](const MissionChecker::MissionData& mission) { return GetSubTab(*mission.missionInfo) == f_subTab; };
  // The lambda reads f_subTab itself, so each step of the loop tests the next row. If rows 0 and 1
  // are empty and row 2 has a mission, it stops at 2; if none has any, f_subTab reaches num and
  // goes back to 0. Without rows the loop does not run.
  f_subTab = 0;
  while (f_subTab < num && std::ranges::none_of(missions, isShown)) ++f_subTab;
  if (f_subTab == num) f_subTab = 0;
  Update();
}

// What is shown

void MissionMenu::Update() {
  const std::vector<std::string> subTabs = GetSubTabs();
  f_missions = GetMissionsOfTab();
  // The rows get the missions before the filter below, since their notices also tell of rewards in
  // rows that are not shown.
  UpdateSubTabs(f_missions, subTabs);
  if (!subTabs.empty())
    std::erase_if(f_missions,
                  [this](const MissionChecker::MissionData& mission) { return GetSubTab(*mission.missionInfo) != f_subTab; });
  bool waiting = false;
  // The main tabs stand in the order of Type, so the index is cast to it. All of them are
  // searched, not only the one shown, because the button in the middle of the footer takes the
  // rewards of every tab.
  for (size_t i = 0; i < std::size(TABS); ++i) {
    const MissionChecker::Missions& missions = MissionsOf(static_cast<Type>(i));
    waiting |= std::ranges::any_of(missions, &MissionChecker::MissionData::IsWaiting);
    f_sprite->SetShown(std::ranges::any_of(missions, HasNews), {"notice", TABS[i]});
    f_sprite->SetShown(static_cast<Type>(i) == f_type, {"selected", TABS[i]});
  }
  AllowButtonOfFooter(waiting, Footer::Button::Center);
  const bool ofEvent = f_type == Type::Event && !f_eventIDList.empty();
  f_sprite->SetShown(ofEvent, "event");
  if (ofEvent) ShowEvent();
  // Runs on every update, so that a pager just made gets its touch area and one on a hidden tab
  // stops turning.
  SetBannersTurnable();
  // Needs a listed mission as well, so that a day without missions shows the empty text and not
  // the praise for having done all.
  const bool dayDone = f_type == Type::Daily && !f_missions.empty() && Work().missionChecker->GetUnclearedDailyMissionNum() == 0;
  f_sprite->SetShown(dayDone, "guide_clear");
  f_sprite->SetShown(f_missions.empty(), "text_empty");
  // The 2 makes room for the banner and the 1 for a second row, in the order of LISTS: an event
  // with parts gives 3, scroll_view_event_tabs. The message that the day is done needs the same
  // room as the second row, so it gives 1 although Daily has no rows.
  f_list = LISTS[(ofEvent ? 2 : 0) + (subTabs.empty() && !dayDone ? 0 : 1)];
  for (const std::string_view each : LISTS) f_sprite->SetShown(each == f_list, each);
  // The rows are filled by OnScrolling from f_missions, so the filter has to be finished by now.
  SetList(*f_sprite, ROW, SCROLL_MAX, static_cast<int32_t>(f_missions.size()), f_list);
}

void MissionMenu::UpdateSubTabs(const MissionChecker::Missions& missions, const std::vector<std::string>& names) {
  // Centres the row by moving it half the width of the missing buttons: four names out of five
  // places give 1 * 118 / 2 = 59. There may be no more names than places, as the subtraction is
  // unsigned.
  const float left = static_cast<float>(std::size(SUB_TABS) - names.size()) * SUB_TAB_WIDTH / 2;
  const float top = GetResolutionDifference().y + (f_type == Type::Event ? SUB_TABS_Y_EVENT : SUB_TABS_Y);
  f_sprite->SetPosition({left, top, 0}, "buttons");
  f_sprite->SetShown(!names.empty(), "buttons");
  for (size_t i = 0; i < std::size(SUB_TABS); ++i) {
    f_sprite->SetShown(i < names.size(), SUB_TABS[i]);
    if (i >= names.size()) continue;
    f_sprite->SetText(names[i], {"text_label", SUB_TABS[i]});
    f_sprite->SetShown(i == f_subTab, {"selected", SUB_TABS[i]});
    // GetSubTab is asked for each row here, not compared with f_subTab, so that a row in the
    // background shows its notice too.
    const auto isWaiting = [&](const MissionChecker::MissionData& mission) {
      return mission.IsWaiting() && GetSubTab(*mission.missionInfo) == i;
    };
    f_sprite->SetShown(std::ranges::any_of(missions, isWaiting), {"notice", SUB_TABS[i]});
  }
}

void MissionMenu::ShowEvent() {
  // The banners are made again only if the events or their order have changed. Otherwise the pager
  // stays, which matters because turning a page leads here through ChangeTab.
  if (f_bannerEventIDs != f_eventIDList) CreateBanners();
  // The first mission listed gives the end for the whole event. An empty list or an end of 0
  // leaves the text blank.
  const int64_t end = f_missions.empty() ? 0 : f_missions.front().missionInfo->closeUnixTime();
  f_sprite->SetText(
      end > 0 ? engine::FormatText(Text("HOME_UNTIL"), Date::UnixTimeToString(end, "yyyy/M/d H:mm")) : std::string(),
      "text_guide");
  for (const std::string_view arrow : {BUTTON_PREVIOUS, BUTTON_NEXT}) f_sprite->SetShown(f_eventIDList.size() > 1, arrow);
}

void MissionMenu::CreateBanners() {
  // The old pager has to go before its successor takes over f_pager.
  if (f_pager != nullptr) f_pager->Exit();
  // Remembered as the list these banners were made for; ShowEvent compares against it. The list is
  // not empty here, because Update calls ShowEvent only with an event, and pages.front() below
  // relies on that.
  f_bannerEventIDs = f_eventIDList;
  const MenuSprites banners = SetData(std::vector<std::string_view>(f_eventIDList.size(), BANNER), GROUP_BANNERS);
  // They come and go with the page.
  GetGroupInfo(GROUP_BANNERS)->isList = true;
  std::vector<MenuSprite*> pages(banners.begin(), banners.end());
  for (size_t i = 0; i < pages.size(); ++i) {
    const EventMissionScheduleInfo* schedule = Data::GetEventMissionScheduleInfo(f_eventIDList[i], false);
    if (schedule != nullptr && !schedule->banner.empty()) SetPicture(*pages[i], "Textures/" + schedule->banner, "texture_banner");
    // One above the page, or the banners would not be sure to lie over it.
    pages[i]->SetDrawPriority(f_sprite->GetDrawPriority() + 1);
  }
  f_pager = AddTask(MakeTask<Pager>(pages, pages.front()->GetSize().x * 0.85f, 0.0f, engine::Vector2(), Pager::Mode::Loop,
                                    Pager::MoveStartCallback(), Pager::MoveStopCallback::Weak(this, [this] {
                                      // Page numbers equal positions in f_eventIDList. The
                                      // comparison leaves out a stop on the same page, such as a
                                      // swipe that falls back, which would otherwise jump to the
                                      // first row with missions.
                                      if (const auto event = static_cast<size_t>(f_pager->GetCurrentPage()); event != f_event)
                                        ChangeTab(f_type, event);
                                    })));
  f_pager->Hook(f_sprite->GetGameObject(BANNERS));
  f_pager->LieUnderMask();
  f_pager->HideCursor();
  f_pager->SetInertiaRate(0.01f);
  f_pager->SetTurnPageSE(Define::SE::PageTurn);
  // Starts at the event already chosen, so that the banner agrees with the missions listed.
  f_pager->SetCurrentPage(static_cast<int32_t>(f_event));
  for (MenuSprite* page : pages) page->SetScale({BANNER_SCALE, BANNER_SCALE, 1});
}

void MissionMenu::SetBannersTurnable() {
  if (f_pager == nullptr) return;
  const engine::Vector3 middle = f_sprite->GetGameObject(BANNERS)->position();
  // The area is centred on the banners: with a size of 357 by 128 its corner lies 178.5 and 64
  // before the middle. It follows the position at the time of the call, hence the second call from
  // OnOpened.
  f_pager->SetTouchArea(engine::Rect(middle.x - BANNER_SIZE.x / 2, middle.y - BANNER_SIZE.y / 2, BANNER_SIZE.x, BANNER_SIZE.y));
  // The pager lives on when another tab is chosen, so its scrolling has to be stopped there.
  f_type == Type::Event ? f_pager->EnableScroll() : f_pager->DisableScroll();
}

void MissionMenu::OnScrolling(MenuSprite* row, int32_t index) {
  // An index can lie outside the missions listed, so it is checked before use.
  if (index < 0 || index >= std::ssize(f_missions)) return;
  const MissionChecker::MissionData& mission = f_missions[static_cast<size_t>(index)];
  MissionInfo& info = *mission.missionInfo;
  row->SetText(info.GetReplacedTitle(), "text_mission_index");
  row->SetText(info.GetReplacedText(), "text_mission_detail");
  row->SetShown(mission.IsWaiting(), "card_cleared");
  row->SetShown(mission.received, "stamp");
  row->SetShown(mission.newAdded, "notice");
  // The count is shown only while there is something to count: not after the goal is reached, nor
  // for a mission done in a single step. Three of ten reads 3/10, and a negative count is shown as
  // 0.
  const bool counted = !mission.received && !mission.IsWaiting() && mission.countMax > 1;
  row->SetText(counted ? std::to_string(std::max(mission.count, 0)) + "/" + std::to_string(mission.countMax) : std::string(),
               "text_percentage");
  // clearRate is a percentage and the slider wants a fraction: 45 becomes 0.45.
  row->SetSliderValue(static_cast<float>(mission.clearRate) / 100, "slider");
  // An item ID of -1 means that there is no item, so neither button nor icon is set.
  row->SetShown(mission.item->ID != -1, "button_reward");
  if (mission.item->ID != -1) SetItemIcon(*row, mission.item->ID, mission.item->num);
  ShowWhyLeft(*row, mission.item->ID, mission.item->num, MultipleReceive::Type::Mission,
              mission.IsWaiting() && mission.item->ID != -1);
}

// Buttons

void MissionMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  for (size_t i = 0; i < std::size(TABS); ++i) {
    // The position of the event is kept through a visit to another tab, so coming back shows the
    // same banner. Touching the tab already shown does nothing.
    if (buttonName == TABS[i] && f_type != static_cast<Type>(i)) return ChangeTab(static_cast<Type>(i), f_event);
  }
  for (size_t i = 0; i < std::size(SUB_TABS); ++i) {
    if (buttonName != SUB_TABS[i] || f_subTab == i) continue;
    // Only Update is needed here; ChangeTab would choose a row by itself and overrule the touch.
    f_subTab = i;
    return Update();
  }
  if (f_pager == nullptr) return;
  // The arrows only move the pager. The list follows when it stops, through the callback set in
  // CreateBanners.
  if (buttonName == BUTTON_PREVIOUS) f_pager->MoveToPrevPage(true, true);
  if (buttonName == BUTTON_NEXT) f_pager->MoveToNextPage(true, true);
}

void MissionMenu::Ask(Dialog* question, int32_t childMenuNo) {
  // Only dialogs opened this way have an answer that OnChildMenuExited will read.
  f_question = engine::Own<Dialog>(CreateChildMenu(question, childMenuNo));
}

void MissionMenu::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // One dialog at a time: a second touch would replace f_selected and f_question while the first
  // is still open.
  if (itemIndex < 0 || itemIndex >= std::ssize(f_missions) || GetNumChildMenus() > 0) return;
  const MissionChecker::MissionData& mission = f_missions[static_cast<size_t>(itemIndex)];
  MissionInfo& info = *mission.missionInfo;
  if (buttonName == "button_reward") {
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(mission.item->ID)), CHILD_MENU_DIALOG);
    return;
  }
  // A copy, because Update may replace f_missions before the answer comes.
  f_selected = mission;
  if (mission.IsWaiting())
    return Ask(AddTask(MakeTask<ItemGetConfirmDialog>(mission.item->ID, mission.item->num, "", Text("MISSION_RECEIVE_CONFIRM"),
                                                      info.GetReplacedTitle())),
               CHILD_MENU_CONFIRM_RECEIVE);
  // Only missions of today lead somewhere. A locked one is asked about as well, and a yes then
  // explains the lock instead of going there.
  if (f_type == Type::Daily && (MissionWays::IsOpen(info) || MissionWays::IsLocked(info)))
    Ask(AddTask(MakeTask<YesNoDialog>(engine::FormatText(Text("HOME_DAILYMISSION_TRY_CONFIRM"), info.GetReplacedTitle()))),
        CHILD_MENU_TRYCONFIRM_DIALOG);
}

void MissionMenu::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (GetNumChildMenus() > 0) return;
  if (button == Footer::Button::Back) Leave(0);
  // The footer may still report a button that Update has turned off, so its state is checked again
  // before asking.
  if (button == Footer::Button::Center && Work().footer != nullptr && !Work().footer->IsButtonInvalidated(button))
    Ask(AddTask(MakeTask<YesNoDialog>(Text("MISSION_ALL_RECEIVE_CONFIRM"))), CHILD_MENU_CONFIRM_RECEIVE_ALL);
  if (button == Footer::Button::Mission) Leave(EXIT_CODE_EVENTCARD);
}

void MissionMenu::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  // Taken out of the member, so that the next dialog to close, perhaps a plain notice, is not
  // mistaken for this answer.
  const engine::Own<Dialog> question = std::exchange(f_question, nullptr);
  if (question != nullptr && question->GetSelectedButton() == Dialog::Button::Yes) {
    // These paths return without enabling the buttons. The reply of the server does that, or the
    // dialog that shows the result, when it exits through here.
    if (childMenuNo == CHILD_MENU_CONFIRM_RECEIVE) return ConnectMissionClear({{f_selected.missionInfo, f_selected.item}}, false);
    if (childMenuNo == CHILD_MENU_CONFIRM_RECEIVE_ALL) return ReceiveRewardAll();
    // What remains is the question whether to go to a mission of today.
    if (!MissionWays::IsLocked(*f_selected.missionInfo)) return MissionWays::Go(*f_selected.missionInfo);
    CreateChildMenu(AddTask(MakeTask<StadiumLockedDialog>()), CHILD_MENU_DIALOG);
    return;
  }
  // Reached after a no and after dialogs without a question. The header is updated because a
  // reward may have changed what it shows.
  if (Work().header) Work().header->Update();
  EnableAllButton();
}

/// Back from a shop, where something may have been done.
void MissionMenu::OnSignal(int32_t signalCode) {
  HeaderSubScreen::OnSignal(signalCode);
  // Before the page is open there is no list to renew, and other signals are left to the base
  // class.
  if (signalCode != Define::SIGNAL_SHOP_END || !IsOpened()) return;
  Refresh();
  EnableAllButton();
}

// Rewards

void MissionMenu::ReceiveRewardAll() {
  std::vector<MissionClear::Prize> prizes;
  // Goes through the checker's lists and not f_missions, so rewards on other tabs, rows and events
  // are taken too.
  for (const Type type : {Type::Daily, Type::Normal, Type::Event}) {
    for (const MissionChecker::MissionData& mission : MissionsOf(type))
      if (mission.IsWaiting()) prizes.push_back({mission.missionInfo, mission.item});
  }
  ConnectMissionClear(std::move(prizes), true);
}

void MissionMenu::ConnectMissionClear(std::vector<MissionClear::Prize> prizes, bool several) {
  f_missionClear = Network::MakeRequest<MissionClear>(
      several ? MissionClear::OperationType::Multiple : MissionClear::OperationType::Single, std::move(prizes));
  ConnectServer(f_missionClear, CallbackMethodConnectEnded::Weak(this, [this](bool success, auto&&...) {
    // The missions are renewed after a failure as well, so the list matches the checker's state
    // either way. ShowReceived leaves the buttons to its dialog; a failure opens none here, so
    // they are enabled at once.
    Refresh();
    success ? ShowReceived() : EnableAllButton();
  }));
}

void MissionMenu::ShowReceived() {
  // A new character comes before the items: the first one gets its own screen, and the item dialog
  // is not opened then.
  if (const auto& characters = f_missionClear->afterAcquisitionInfo.characterList; !characters.empty()) {
    CreateChildMenu(AddTask(MakeTask<CharacterGet>(characters.front(), CharacterGet::EndedCallbackMethod(), false)),
                    CHILD_MENU_DIALOG);
    return;
  }
  std::vector<ItemGetDialog::GotItemInfo> items;
  for (const DataInfo::Item& item : f_missionClear->receivedItems) items.push_back({item.ID, item.num});
  // A successful reply can still bring no items, and the player is told so instead of seeing an
  // empty dialog.
  if (items.empty()) {
    CreateChildMenu(AddTask(MakeTask<OKDialog>(Text("UNABLE_RECEIVE_MISSION_REWARD"))), CHILD_MENU_DIALOG);
    return;
  }
  const bool several = items.size() > 1;
  CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::move(items), "", "", several)), CHILD_MENU_DIALOG);
}

}  // namespace Orvane

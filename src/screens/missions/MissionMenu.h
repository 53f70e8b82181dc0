#pragma once

#include "backend/requests/MissionClear.h"
#include "player/records/MissionChecker.h"
#include "ui/SubScreen.h"

#include <string>

namespace Orvane {

class Dialog;
class Pager;
struct EventMissionScheduleInfo;
struct MissionInfo;

/// What the player can do for a reward, today, at any time and in each event, and how far each is. A touch takes a reward that waits,
/// or leads to where a mission of today is done.
class MissionMenu final : public HeaderSubScreen {
 public:
  /// Without a type it shows what the player has looked at last. `eventID`: comes before the other events.
  explicit MissionMenu(MissionChecker::Type type = MissionChecker::Type::None, int32_t eventID = -1);
  ~MissionMenu() override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnDestroy() override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnSignal(int32_t signalCode) override;

 private:
  using Type = MissionChecker::Type;
  enum : int32_t { CHILD_MENU_DIALOG, CHILD_MENU_CONFIRM_RECEIVE, CHILD_MENU_CONFIRM_RECEIVE_ALL, CHILD_MENU_TRYCONFIRM_DIALOG };
  static constexpr int32_t SCROLL_MAX = 8, EXIT_CODE_EVENTCARD = 2, GROUP_BANNERS = 2;

  // Which missions are listed
  /// A day has missions of its own, and events come and go.
  void Renew();
  void Refresh();
  void FindEvents();
  const EventMissionScheduleInfo* GetSchedule() const;
  /// Below the tabs: kinds of missions, or the parts of an event. Some events have none.
  std::vector<std::string> GetSubTabs() const;
  /// All missions of the tab that is shown, without regard to the row below.
  MissionChecker::Missions GetMissionsOfTab() const;
  size_t GetSubTab(const MissionInfo& missionInfo) const;
  /// From the first row that has any.
  void ChangeTab(Type type, size_t event);

  void Update();
  void UpdateSubTabs(const MissionChecker::Missions& missions, const std::vector<std::string>& names);
  void ShowEvent();
  /// A banner for each event, in a ring that follows the finger.
  void CreateBanners();
  void SetBannersTurnable();
  /// Why "all at once" will leave it.

  void Ask(Dialog* question, int32_t childMenuNo);
  void ReceiveRewardAll();
  void ConnectMissionClear(std::vector<Network::Connector::MissionClear::Prize> prizes, bool several);
  void ShowReceived();

  int64_t f_nextDay = 0;
  const Type f_openType;
  const int32_t f_defaultEventID;
  Type f_type = Type::Daily;
  size_t f_subTab = 0;
  /// The one that is shown: they leave room for different things.
  std::string_view f_list;
  /// Those that are listed now.
  MissionChecker::Missions f_missions;
  std::vector<int32_t> f_eventIDList;
  size_t f_event = 0;
  /// Those that have a banner.
  std::vector<int32_t> f_bannerEventIDs;
  engine::Ref<Pager> f_pager;
  engine::Ref<MenuSprite> f_sprite;
  engine::Own<Network::Connector::MissionClear> f_missionClear;
  engine::Own<Dialog> f_question;
  /// The mission that it is about.
  MissionChecker::MissionData f_selected;
};

}  // namespace Orvane

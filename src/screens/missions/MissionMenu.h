#pragma once

#include "player/records/MissionChecker.h"
#include "ui/SubScreen.h"

namespace Orvane {

namespace Network::Connector {
class MissionClear;
}
class YesNoDialog;
struct MissionInfo;

/// What the player can do for a reward, today, at any time and in each event, and how far each is. A touch takes a reward that waits,
/// or leads to where a mission of today is done.
class MissionMenu final : public HeaderSubScreen {
 public:
  /// `eventID`: comes before the other events.
  explicit MissionMenu(MissionChecker::Type type = MissionChecker::Type::None, int32_t eventID = -1);
  ~MissionMenu() override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t SCROLL_MAX = 8, CHILD_MENU_RECEIVE = 0, CHILD_MENU_TRYCONFIRM_DIALOG = 5, EXIT_CODE_EVENTCARD = 2;

  void FindEvents();
  void ChangeType(MissionChecker::Type type);
  void Update();
  void ShowEvent();
  void ReceiveRewardAll();
  void ConnectMissionClear(std::vector<MissionInfo*> missions, bool several);

  const MissionChecker::Type f_openType;
  const int32_t f_defaultEventID;
  MissionChecker::Type f_type = MissionChecker::Type::Daily;
  /// Those that are listed now.
  MissionChecker::Missions f_missions;
  std::vector<int32_t> f_eventIDList;
  size_t f_event = 0;
  engine::Ref<MenuSprite> f_sprite;
  engine::Own<Network::Connector::MissionClear> f_missionClear;
  /// Asks whether the player wants to go there.
  engine::Ref<YesNoDialog> f_yesNoDialog;
  const MissionInfo* f_tried = nullptr;
};

}  // namespace Orvane

#pragma once

#include "online/KeloPrivateRoomAdmin.h"
#include "screens/online/MatchingScreen.h"

namespace Orvane {

class FriendBattleRuleDialog;
class FriendTeamCard;
class GameInfo;

/// Invites a friend to a match, and waits for ten minutes at most. Once the friend has come, home ends and the match begins.
class FriendBattleHost final : public MatchingScreen {
 public:
  static constexpr int32_t EXIT_CODE_CANCEL = 0;

  FriendBattleHost(std::shared_ptr<Network::Player> friend_, bool teamLevelFixedEnabled);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_TEAM_CARD_FRIEND = 1001, CHILD_MENU_FRIEND_BATTLE_RULE_DIALOG = 1002 };
  using Status = Network::KeloPrivateRoomAdmin::Status;

  void OnCanceled() override;
  void ConnectApplyForMatch();
  /// Two friends who invite each other to the same match do not both wait.
  void JoinWhoAsksToo();
  void OnStageEnterWait();
  void OnStatusUpdated(Status status, std::shared_ptr<Network::Player> player);
  void OnMatchingAnnounce();

  const std::shared_ptr<Network::Player> f_friend;
  const int32_t f_ruleID;
  engine::Ref<FriendTeamCard> f_friendTeamCard;
  engine::Ref<FriendBattleRuleDialog> f_ruleDialog;
  /// Unix seconds.
  int64_t f_waitStartTime = 0;
  /// The friend has come, or the player goes to the friend.
  bool f_friendEntered = false;
};

}  // namespace Orvane

#pragma once

#include "online/KeloManager.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/SubScreen.h"

namespace Orvane {

/// The friends who would like to play the player right now. Accepting one leads into the match.
class FriendBattleGuest final : public SubScreen {
 public:
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnDestroy() override;
  void OnUpdate() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_FRIEND_DETAIL = 100, CHILD_MENU_OK_DIALOG = 200 };
  using BattleMessage = Network::KeloManager::BattleMessage;

  void UpdatePlayerList();
  void ConnectStageEnter(const BattleMessage& battleMessage);
  void OnConnectedStageEnter(bool success, Network::ErrorType errorType);

  engine::Ref<MenuSprite> f_base;
  engine::Ref<PlayerTeamCard> f_teamCard;
  /// As the list shows them.
  std::vector<BattleMessage> f_battleMessages;
  int64_t f_shownDate = 0;
  /// The invitation that the player has accepted.
  std::optional<BattleMessage> f_accepted;
};

}  // namespace Orvane

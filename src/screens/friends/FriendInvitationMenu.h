#pragma once

#include "masterdata/Record.h"
#include "ui/SubScreen.h"

#include <memory>
#include <vector>

namespace Orvane {

struct FriendSupportRewardInfo;

namespace Network {
class Player;
}

/// The campaign in which players invite their friends: who has come, and what it earns.
class FriendInvitationMenu final : public SubScreen {
 public:
  enum : int32_t { PAGE_FRIEND, PAGE_REWARD, PAGE_MAX };

  /// Friends may invite each other now.
  static bool IsOpen();
  /// An invitation to the game, to be pasted wherever friends read it.
  static void Share(std::string_view textName);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CHILD_MENU_NOTICE = 100;

  void ConnectFriends();
  void ChangePage(int32_t pageNo);
  void UpdateNotice();
  void ShowNotice(std::string_view textName);

  engine::Ref<MenuSprite> f_sprite;
  std::vector<std::shared_ptr<Network::Player>> f_friends;
  bool f_friendsKnown = false;
  int32_t f_pageNo = PAGE_FRIEND;
};

}  // namespace Orvane

#pragma once

#include "ui/Dialog.h"

#include <memory>

namespace Orvane {

namespace Network {
class Player;
}
class FriendInvitationMessageEntity;

/// A question or a notice about another player, above that player's card.
class FriendProfileDialog : public Dialog {
 public:
  void OnMenuSpriteSet() override;

 protected:
  FriendProfileDialog(const DialogLook& look, std::shared_ptr<const Network::Player> player, std::string_view text);

 private:
  const std::shared_ptr<const Network::Player> f_player;
};

class FriendYesNoDialog final : public FriendProfileDialog {
 public:
  FriendYesNoDialog(std::shared_ptr<const Network::Player> player, std::string_view text);
};

class FriendOkDialog final : public FriendProfileDialog {
 public:
  FriendOkDialog(std::shared_ptr<const Network::Player> player, std::string_view text);
};

/// A friend invites the player to the campaign. The dialog stays until the player is sure of the answer.
class FriendInvitationRequestGetDialog final : public FriendProfileDialog {
 public:
  /// Fetches what friends have sent, once the badge has heard of it. The oldest invitation opens over the menu once home has come to rest.
  static void Receive(Menu& menu);

  FriendInvitationRequestGetDialog(std::shared_ptr<const Network::Player> player, const FriendInvitationMessageEntity& message);

  void OnAwake() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_FRIEND_INVITATION_DISCARD_DIALOG = 100, CHILD_FRIEND_INVITATION_ACCEPT_DIALOG = 110, CHILD_FRIEND_INVITATION_OVER_DIALOG = 120 };

  const int32_t f_playerID;
  const int64_t f_messageID;
  engine::Ref<Dialog> f_question;
};

/// Whom to look for: a number or a name, which the phone's keyboard writes.
class FriendSearchDialog final : public Dialog {
 public:
  enum class FriendSearchKind : int32_t { Login, ID, Name, Reset, Num };

  FriendSearchDialog(std::string_view message, std::string_view title);

  void SetFriednSearchData(FriendSearchKind searchKind, std::string_view initialValue);
  void SetSearchValue(std::string_view value);

  void OnUpdate() override;
  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  FriendSearchKind f_searchKind = FriendSearchKind::ID;
  std::string f_value;
  bool f_typing = false;
};

/// The player may have more friends than before.
class FriendNumUpDialog final : public Dialog {
 public:
  /// -1 is the player's present level.
  explicit FriendNumUpDialog(int32_t level);

  void OnMenuSpriteSet() override;

 private:
  const int32_t f_limit;
};

}  // namespace Orvane

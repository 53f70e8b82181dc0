#pragma once

#include "ui/Dialog.h"

#include <memory>

namespace Orvane {

namespace Network {
class Player;
}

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

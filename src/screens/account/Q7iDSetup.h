#pragma once

#include "backend/requests/AccountRequests.h"
#include "ui/Menu.h"

#include <vector>

namespace Orvane {

class Dialog;

/// Ties the game on this device to an account of the publisher, or takes over the one that the account already has. It has
/// no picture of its own: requests and dialogs lead from one to the next. Its exit code is a `Result`.
class Q7iDSetup final : public Menu {
 public:
  enum class Mode : int32_t {
    Auto,    ///< on the way into the game: only new players are asked
    Manual,  ///< the player wants it
  };
  enum class Result : int32_t {
    Success,  ///< the game goes on
    Cancel,   ///< back to the title
    Restart,  ///< somebody else plays from now on
  };

  explicit Q7iDSetup(Mode mode) : f_mode(mode) {}

  void OnAwake() override;
  void OnStart() override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t {
    CHILD_MENU_Q7ID_DETAIL = 101,
    CHILD_MENU_Q7ID_CONFIRM_MIGRATION = 102,
    CHILD_MENU_Q7ID_CONFIRM_LOGIN = 103,
    CHILD_MENU_LINK_SUCCESS = 104,
    CHILD_MENU_LOGIN = 105,
    CHILD_MENU_PLAYER_SELECT = 106,
    CHILD_MENU_PLAYER_SELECT_CONFIRM = 107,
    CHILD_MENU_PLAYER_SELECT_DECIDE = 108,
    CHILD_MENU_LINK_CANCELED = 109,
  };

  template <class X>
  void Connect(engine::Own<X> request, void (Q7iDSetup::*succeeded)(X&), void (Q7iDSetup::*failed)() = nullptr);
  template <class X, class... Args>
  void Ask(int32_t childMenuNo, Args&&... args);

  void OnKeysLinked(Network::Connector::VintPlayerKeyLink& request);
  void OnKeysRefused();
  void AskForLogin();
  void SearchPlayers();
  void OnPlayersFound(Network::Connector::VintPlayerSearch& request);
  void SelectPlayers();
  void TakeSelected();
  void OnUDKeySelected(Network::Connector::Q7iDUDKeySelect& request);
  void OnPlayerKeyCreated(Network::Connector::VintPlayerKeyCreate& request);
  void TellSuccess();
  /// The rank of the account is news, and never stops the game.
  void UpdateStatus(void (Q7iDSetup::*next)());
  void ConfirmLink();
  void Finish() { End(Result::Success); }
  void Cancel() { End(Result::Cancel); }
  void End(Result result) { Exit(static_cast<int32_t>(result)); }

  const Mode f_mode;
  engine::Ref<Dialog> f_dialog;
  std::vector<Q7iDPlayerInfo> f_q7iDPlayerInfoList;
  Q7iDPlayerInfo f_selectedQ7iDPlayerInfo;
  /// The account had this game before: what this device has played is given up.
  bool f_takeover = false;
};

}  // namespace Orvane

#pragma once

#include "backend/requests/LoginRequests.h"
#include "ui/SubScreen.h"

namespace Orvane {

struct StageInfo;

/// Home's own scene: the club's pitch, and what comes next.
class HomeGround final : public BackSubScreen {
 public:
  void EnableAllButton() override;
  void DisableAllButton(bool invalidated = false) override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnBackKey() override {}
  void OnUpdate() override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  /// Until the player has got what the day brings.
  bool IsBusy() const override { return !f_loggedIn; }

  /// The next match: the first that the player has not won yet, or the last of all. Null without any.
  static StageInfo* NextStage();

 private:
  static constexpr int32_t CHILD_MENU_LOGIN_BONUS = 210;

  void OnLogin(bool success);

  engine::Own<Network::Connector::Login> f_login;
  bool f_loggedIn = false;
};

}  // namespace Orvane

#pragma once

#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/StartRequests.h"
#include "ui/SubScreen.h"

namespace Orvane {

/// The title: behind its picture the game connects to the backend; a touch begins the game.
class Title final : public SubScreen {
 public:
  enum : int32_t {
    EXIT_CODE_HOME = 0,
    EXIT_CODE_INITIAL = 1,  ///< the player has no name yet
    EXIT_CODE_RESTART = 2,
  };
  enum : int32_t {
    CHILD_MENU_TERMS_OF_SERVICE_CONFIRM = 100,
    CHILD_MENU_TITLE_MENU = 101,
    CHILD_MENU_Q7ID_SETUP = 102,
    CHILD_MENU_Q7ID_STATUS = 103,
    CHILD_MENU_PLAYER_RESTORED = 104,
    CHILD_MENU_EXIT_CONFIRM = 206,
    CHILD_MENU_TERMS_OF_SERVICE_DIALOG = 207,
    CHILD_MENU_SERVICE_STOP_DIALOG = 210,
    CHILD_MENU_REFUND = 211,
    CHILD_MENU_REFUND_CONFIRM_DIALOG = 212
  };

  /// `appLaunched`: the picture comes out of the white of the very first one.
  explicit Title(bool appLaunched) : f_appLaunched(appLaunched) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnUpdate() override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnBackKey() override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t GROUP_BASE = 0, GROUP_DECO = 1;
  enum Deco : int32_t {
    SPRITE_DECO_SX7_ID_UNLINK, SPRITE_DECO_SX7_ID_LINKED, SPRITE_DECO_MENU, SPRITE_DECO_VERSION, SPRITE_DECO_LOGO,
    SPRITE_DECO_COPYRIGHT, SPRITE_DECO_NUM
  };
  using ReadyUp = Network::Connector::NetworkReadyUp;
  using Ended = void (Title::*)(bool success, Network::ErrorType errorType);

  void ChooseSkin();
  void OpenDeco();
  void UpdatePlayerID();
  bool CanScreenTouch() const;

  // Requests, in the order in which they are sent.
  void Connect(engine::Own<ReadyUp> request, Ended ended, float iconPositonByRatioY = DEFAULT_ICON_POSITION);
  void OnConnected_CreateInstance(bool success, Network::ErrorType errorType);
  /// The account service. The game begins without it, if need be.
  void ConnectQ7iD(engine::Own<Network::ServerConnector> request, void (Title::*next)());
  void ConnectQ7iDStatusUpdate();
  void OnInstanceCreated() { f_networkInstanceCreated = true; }
  void BeginGame();
  void OnConnected_MaintenaceCheck(bool success, Network::ErrorType errorType);
  void ConfirmTerms();
  void ConnectNetwork_InitSetting();
  void OnConnected_InitSetting(bool success, Network::ErrorType errorType);

  /// Waits until everything stands, and then for the player.
  void OnWait();
  void BackToTouchWait();
  void BlinkPrompt();
  void UpdateQ7iDButton();

  // After the end of the service
  void UpdateServiceStop();
  void OpenServiceStopDialog();
  void ShowServiceButton();
  void OnServiceButtonDecided(std::string_view buttonName);
  void ConnectRefundReadyUp();
  void OpenRefundForm() const;

  const bool f_appLaunched;
  std::string f_baseLayout, f_footerLayout, f_bgmSheet;
  int32_t f_bgm = 0;
  engine::Ref<MenuSprite> f_base;
  MenuSprites f_deco;
  engine::Own<ReadyUp> f_networkReadyUp;
  engine::Ref<Menu> f_child;
  engine::Own<Network::Connector::RefundReadyUp> f_refundReadyUp;

  bool f_titleDemoStarted = false;
  bool f_networkInstanceCreated = false;
  /// From the player's touch to the end of the title, or until something stops it.
  bool f_preparationStarted = false;
  bool f_nameInitialized = false;
  /// The player has begun with the button of the account.
  bool f_q7iDButtonDecided = false;
  bool f_restart = false;
  /// The player has yet to hear that something is lost.
  bool f_playerRestored = false;
  /// The game's clock has passed the end of the service.
  bool f_serviceStop = false;
  bool f_serviceButtonShown = false;
  /// Between a press and its animation's end.
  bool f_buttonDowned = false;
  /// Ticks in which a touch does not follow a button, and no button a touch.
  int32_t f_screenTouchBlankCount = 0, f_buttonTouchBlankCount = 0;
};

}  // namespace Orvane

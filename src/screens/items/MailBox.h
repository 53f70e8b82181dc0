#pragma once

#include "backend/requests/MailRequests.h"
#include "player/Mail.h"
#include "ui/Dialog.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

/// The row of a thing that waits to be taken tells why "take all" will leave it.
void ShowWhyLeft(MenuSprite& row, int32_t itemID, int32_t num, MultipleReceive::Type list, bool waiting);

/// The present box: what waits for the player, and what he has taken out of it. A touch takes one thing, the bar's button all.
class MailBox final : public HeaderSubScreen {
 public:
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnUpdate() override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  using Mail = Network::Connector::MailGet::Mail;
  using Mails = Network::Connector::MailGet::Mails;
  enum class Mode : int32_t { Unread, Read };
  enum : int32_t {
    CHILD_MENU_ITEM_GET_CONFIRM_DIALOG = 100,
    CHILD_MENU_ITEM_GET_DIALOG = 110,
    CHILD_MENU_ALL_ITEM_GET_CONFIRM_DIALOG = 120,
    CHILD_MENU_CHARACTER_GET = 140,
    CHILD_MENU_REWARD_DETAIL_DIALOG = 150,
    CHILD_MENU_MAILBOX_SETTING_DIALOG = 160,
  };

  void Fetch();
  void ChangeMode(Mode mode);
  void Update();
  void AskForAll();
  void Receive(engine::Own<Network::Connector::MailReceive> mailReceive, Mails mails);
  void ShowReceived(const Mails& mails);

  Mode f_mode = Mode::Unread;
  /// The second whose rest of time the rows tell.
  int64_t f_shownTime = 0;
  /// Where the player was, by mode.
  std::array<float, 2> f_scrollValues{};
  engine::Ref<MenuSprite> f_sprite;
  engine::Own<Network::Connector::MailGet> f_mailGet;
  engine::Own<Network::Connector::MailReceive> f_mailReceive;
  /// What is shown, the newest first.
  Mails f_mailList;
  std::shared_ptr<Mail> f_selectedMail;
  /// Until its answer is read.
  engine::Own<Dialog> f_question;
};

/// What "take all" leaves in the box.
class MailBoxSettingDialog final : public Dialog {
 public:
  MailBoxSettingDialog();

  void OnMenuSpriteSet() override;
  void OnClose(int32_t groupNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void SetSwitches();
};

}  // namespace Orvane

// After the end of the service nobody gets into the game any more. The title tells so, and leads to what is paid back.
#include "backend/requests/NetworkManager.h"
#include "backend/data/ServerTime.h"
#include "engine/Device.h"
#include "engine/Encoding.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "screens/account/Q7iDDialogs.h"
#include "screens/news/WebGuides.h"
#include "screens/title/Title.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Button = Dialog::Button;
using Network::Connector::RefundReadyUp;

namespace {

constexpr std::string_view BUTTONS = "buttons", BUTTON_REFUND = "button_1", BUTTON_GUIDE = "button_2";
// Yes and No are tied to button names in the layout; OnChildMenuExited opens the form on Yes
// alone.
constexpr Dialog::ButtonInfo DETAIL_BUTTONS[]{{Button::Yes, "button_get_refund"}, {Button::No, "button_cancel"}};
constinit const DialogLook DETAIL{.name = "RefundDetailDialog", .objectName = "RefundDetailDialog", .layout = "MenuPrefabs/Dialogs/dialog_refund_detail",
                                  .loadPriority = Menu::LOAD_PRIORITY_HIGH, .buttons = DETAIL_BUTTONS};

/// Who the player is, and how much can be paid back. Yes goes on to the form.
class RefundDetailDialog final : public Dialog {
 public:
  explicit RefundDetailDialog(const RefundReadyUp& refund)
      : Dialog(DETAIL), f_playerName(refund.name), f_numChargedMoneies(refund.numChargedMoneies) {
    // One text carries both title and message and is split into the two. Which text it is depends
    // on whether anything is left to pay back.
    SplitText(Data::GetText(f_numChargedMoneies > 0 ? "TITLE_TEXT_CASH_BACK" : "TITLE_TEXT_UNABLE_CASH_BACK", true), f_title,
              f_message);
  }

  void OnMenuSpriteSet() override {
    Dialog::OnMenuSpriteSet();
    MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
    sprite.SetNameText(f_playerName, "text_user_name");
    sprite.SetText(engine::ToText(Work().serverSaveData->playerID), "text_user_id");
    sprite.SetText(engine::FormatText("{0:N0}", f_numChargedMoneies), "text_coin_value");
    // With nothing to pay back, the way to the form disappears, and the remaining No button is
    // labelled as a plain close.
    if (f_numChargedMoneies <= 0) {
      sprite.Hide("button_get_refund");
      sprite.SetText(Data::GetText("BUTTON_CLOSE", true), {"text_label", "button_cancel"});
    }
    Open();
  }
  void OnBackKey() override {
    // Answers with No, so the back key never leads to the form.
    if (CanMenuTouch()) f_menuSprites[SPRITE_DIALOG]->SetButtonStatus(ButtonStatus::Decided, GetButtonName(Button::No));
  }

 private:
  const std::string f_playerName;
  const int32_t f_numChargedMoneies;
};

class RefundGuide final : public WebGuide {
 public:
  RefundGuide() : WebGuide("RefundGuide", "WEBVIEW_TITLE_TEXT_REFUDE_GUIDE", +Define::URLType::Refude_Guide) {}
};

/// A name may hold whatever an address gives a meaning of its own.
std::string EscapeForAddress(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    // Only ASCII digits and letters pass unchanged. Everything else is written byte by byte as a
    // percent sign and hexadecimal digits: "A b&c" becomes "A%20b%26c". A character of several
    // bytes in UTF-8 gives several such groups.
    const bool plain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    if (plain) escaped += c;
    else escaped.append("%").append(engine::ToHex({{static_cast<uint8_t>(c)}}));
  }
  return escaped;
}

}  // namespace

void Title::UpdateServiceStop() {
  const NetworkManager& network = *Work().network;
  // Once true it stays true, and the clock is not asked again. Before the first chain of requests
  // is done, the end of the service is not considered at all.
  if (!f_serviceStop)
    f_serviceStop = f_networkInstanceCreated && !network.maintenanceEnabled &&
                    KvSystem::ServerTime::Instance().IsServiceEnded(Work().GetUnixTime());
  // Runs on every update, so it waits for a quiet moment: decorations open, no child menu, no
  // start under way. f_serviceButtonShown lets the rest happen once.
  if (!f_serviceStop || f_serviceButtonShown || f_preparationStarted || !IsOpened(GROUP_DECO) || GetNumChildMenus() > 0) return;
  // Whose game may belong to an account goes the usual way first: the refund is for the right player.
  if (!Work().localSaveData->cooperation.linkConfirmed || network.maintenanceMenuDisabled) return;
  // Sets f_serviceButtonShown, after which the notice comes back only through a tap on the screen.
  ShowServiceButton();
  OpenServiceStopDialog();
}

void Title::OpenServiceStopDialog() {
  // Not stored in f_child, because there is no answer to read when it exits.
  CreateChildMenu(AddTask(MakeTask<LargeOKDialog>(Data::GetText("TITLE_TEXT_SERVICE_END", true))),
                  CHILD_MENU_SERVICE_STOP_DIALOG);
}

void Title::ShowServiceButton() {
  f_serviceButtonShown = true;
  f_base->MoveAlpha(0, {.time = 30}, "touch");
  // The service buttons in the footer take over from the ordinary menu.
  f_deco[SPRITE_DECO_MENU]->Hide();
  MenuSprite& band = *f_deco[SPRITE_DECO_COPYRIGHT];
  band.Show(BUTTONS);
  band.EnableButton();
  // Made transparent after being shown, so that the buttons fade in rather than appear at once.
  band.SetAlpha(0, BUTTONS);
  band.MoveAlpha(1, {.time = 30}, BUTTONS);
}

void Title::OnServiceButtonDecided(std::string_view buttonName) {
  // Names other than these two lead to the contact page. Guide and contact share one child number,
  // as nothing has to happen when they exit.
  if (buttonName == BUTTON_REFUND) ConnectRefundReadyUp();
  else if (buttonName == BUTTON_GUIDE) CreateChildMenu(AddTask(MakeTask<RefundGuide>()), CHILD_MENU_REFUND);
  else CreateChildMenu(AddTask(MakeTask<ContactUs>()), CHILD_MENU_REFUND);
}

void Title::ConnectRefundReadyUp() {
  // Held in a member because it is needed long after the request ends: by the callback for the
  // dialog, and by OpenRefundForm for the address.
  f_refundReadyUp = Network::MakeRequest<RefundReadyUp>();
  ConnectServer(f_refundReadyUp, CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType, int32_t) {
                  if (success)
                    f_child = CreateChildMenu(AddTask(MakeTask<RefundDetailDialog>(*f_refundReadyUp)),
                                              CHILD_MENU_REFUND_CONFIRM_DIALOG);
                }));
}

void Title::OpenRefundForm() const {
  // Reached only after Yes in a dialog that a successful request created, so f_refundReadyUp is
  // set. Only the name needs escaping. "A b" with ID 12 and 300 left gives
  // "?player_name=A%20b&player_id=12&paid_item_balance_ios=300".
  const std::string query =
      engine::FormatText("?player_name={0}&player_id={1}&paid_item_balance_ios={2}", EscapeForAddress(f_refundReadyUp->name),
                         Work().serverSaveData->playerID, f_refundReadyUp->numChargedMoneies);
  engine::Device::Current().Do(engine::Device::Action::OpenAddress, Data::GetText("WEBVIEW_REFUDE_PRODUCTION_URL", true) + query);
}

}  // namespace Orvane

/*
 * Shows the dialogs that link this device to an account and let the player pick one of its games.
 * Each constructor hands a constant look to its base class and, the plain text dialog aside,
 * fetches title and message; OnMenuSpriteSet fills in what needs the sprite and opens the dialog.
 * The login dialog stays busy after that: it copies the keyboard's text on each update and closes
 * with Yes only when the server has accepted name and password. What the player chose stays behind
 * as the selected button, and in the list as an index, for Q7iDSetup to read.
 */
#include "screens/account/Q7iDDialogs.h"

#include "assets/ResourceLoader.h"
#include "engine/Device.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Date.h"
#include "framework/Input.h"
#include "framework/SwKeyboard.h"
#include "masterdata/Data.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Button = Dialog::Button;
using Network::ErrorType;

namespace {

constexpr std::string_view CARD = "MenuPrefabs/Systems/child_scroll_sx7id_data", BUTTON_NAME = "button_name",
                           BUTTON_PASSWORD = "button_password";
constexpr int32_t CARDS_MAX = 8;
// No stands for signing up here, not for declining, so leaving the dialog needs Close as a third
// answer. Q7iDSetup relies on this when it turns No into a sign-up.
constexpr Dialog::ButtonInfo LOGIN_BUTTONS[]{
    {Button::No, "button_signup"}, {Button::Yes, "button_login"}, {Button::Close, "button_close"}};

constinit const DialogLook LARGE_OK{.name = "LargeOKDialog", .objectName = "LargeOKDialog", .layout = "MenuPrefabs/Dialogs/dialog_sx7id_detail", .loadPriority = Menu::LOAD_PRIORITY_HIGH};
constinit const DialogLook LINK_CONFIRM{.name = "Q7iDLinkConfirmDialog", .objectName = "Q7iDLinkConfirmDialog", .layout = "MenuPrefabs/Dialogs/dialog_sx7id_id", .message = {"text_message", "footer"}};
constinit const DialogLook LOGIN_CONFIRM{.name = "Q7iDLoginConfirmDialog",
                                         .objectName = "Q7iDLoginConfirmDialog",
                                         .layout = "MenuPrefabs/Dialogs/dialog_sx7id_data",
                                         .message = {"text_message", "main"},
                                         .buttons = LOGIN_BUTTONS};
constinit const DialogLook LOGIN{
    .name = "Q7iDLoginDialog", .objectName = "Q7iDLoginDialog", .layout = "MenuPrefabs/Dialogs/dialog_sx7id_login"};
constinit const DialogLook DATA_SELECT{.name = "Q7iDDataSelectDialog",
                                       .objectName = "Q7iDDataSelectDialog",
                                       .layout = "MenuPrefabs/Dialogs/dialog_sx7id_data_select"};
constinit const DialogLook DATA_CONFIRM{.name = "Q7iDDataConfirmDialog",
                                        .objectName = "Q7iDDataConfirmDialog",
                                        .layout = "MenuPrefabs/Dialogs/dialog_save_data_yesno"};
constinit const DialogLook DATA_DECIDE{
    .name = "Q7iDDataDecideDialog", .objectName = "Q7iDDataDecideDialog", .layout = "MenuPrefabs/Dialogs/dialog_save_data_ok"};

// Fills a row of the list as well as the confirm dialog. Both layers are set on each call, one
// shown and the other hidden, so a card that showed another player before keeps nothing of it.
void ShowCard(MenuSprite& card, const Q7iDPlayerInfo& player) {
  const bool named = player.playerNameInisialized;
  card.SetShown(named, "data");
  card.SetShown(!named, "new_data");
  card.SetText(engine::ToText(player.playerID), "text_user_id");
  card.SetNameText(named ? player.playerName : Data::GetText("TITLE_DIALOG_TITLE_SORELLID_DATA_NEW_START", true),
                   "text_user_name");
  // The case of the letters matters: MM is the month and mm the minute, and HH counts the hours to
  // 23, so four past seven in the evening of 5 March ends in 03/05 19:04.
  card.SetText(Date::UnixTimeToDateTime(player.loginDate).ToText("yyyy/MM/dd HH:mm"), "text_user_login");
}

}  // namespace

LargeOKDialog::LargeOKDialog(std::string_view text) : TextDialog(text, LARGE_OK) {}

Q7iDLinkConfirmDialog::Q7iDLinkConfirmDialog() : Dialog(LINK_CONFIRM) {
  f_title = Data::GetText("TITLE_DIALOG_TITLE_SORELLID_MIGRATION", true);
  f_message = Data::GetText("TITLE_DIALOG_INFORMATION_SORELLID_MIGRATION_LATER", true);
}

// The button texts go straight into the sprite, which is why they are set here and not in the
// constructor. Open comes last, so that the texts stand before the dialog appears.
void Q7iDLinkConfirmDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->SetText(Data::GetText("TITLE_DIALOG_INFORMATION_SORELLID_START_SOON", true),
                                        {"text_message", "button_no"});
  f_menuSprites[SPRITE_DIALOG]->SetText(Data::GetText("TITLE_DIALOG_INFORMATION_SORELLID_WILL_MIGRATION", true),
                                        {"text_message", "button_yes"});
  Open();
}

Q7iDLoginConfirmDialog::Q7iDLoginConfirmDialog() : Dialog(LOGIN_CONFIRM) {
  f_title = Data::GetText("TITLE_DIALOG_TITLE_SORELLID_MIGRATION", true);
  f_message = Data::GetText("TITLE_DIALOG_GUIDE_SORELLID_LOGIN_ACCOUNT", true);
}

void Q7iDLoginConfirmDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->SetText(Data::GetText("TITLE_DIALOG_INFORMATION_SORELLID_NOT_HAVE_ACCOUNT", true),
                                        {"text_message", "left"});
  f_menuSprites[SPRITE_DIALOG]->SetText(Data::GetText("TITLE_DIALOG_INFORMATION_SORELLID_ALREADY_HAVE_ACCOUNT", true),
                                        {"text_message", "right"});
  Open();
}

// Signing in

Q7iDLoginDialog::Q7iDLoginDialog(bool signUp) : Dialog(LOGIN), f_signUp(signUp) {
  // Title and message come from a single text, which SplitText divides between the two fields.
  SplitText(Data::GetText(signUp ? "TITLE_DIALOG_SORELLID_SIGN_UP" : "TITLE_DIALOG_SORELLID_SIGN_IN", true), f_title, f_message);
}

void Q7iDLoginDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  // The two text fields are buttons as well, and a login can be refused, so a decided button must
  // not end this dialog. Closing is left to OnButtonDecidedEnd and Link.
  DisableAutoClose();
  ShowTexts();
  Open();
}

void Q7iDLoginDialog::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  // Runs after the base class, so that the texts and the state of the Yes button set by ShowTexts
  // have the last word.
  ShowTexts();
}

/// Nobody who looks over the player's shoulder learns more of the password than its length.
void Q7iDLoginDialog::ShowTexts() {
  // Yes needs both texts and a closed keyboard. With a name but no password, or with both while
  // one is still being typed, it stays off.
  const bool complete = !f_name.empty() && !f_password.empty() && f_typed == nullptr;
  // The field being typed is told by its address, not by its content, so the second argument must
  // be the member itself and not a copy. The first may differ from it: a password of five units in
  // the middle of typing shows as *****|.
  const auto show = [this](const std::string& shown, const std::string& typed, std::string_view button) {
    f_menuSprites[SPRITE_DIALOG]->SetText(f_typed == &typed ? shown + "|" : shown, {"text_typed", button});
  };
  show(f_name, f_name, BUTTON_NAME);
  show(std::string(engine::CountUnits(f_password), '*'), f_password, BUTTON_PASSWORD);
  InvalidateButton(Button::Yes, !complete);
  if (complete) EnableButton(Button::Yes);
  else DisableButton(Button::Yes);
}

void Q7iDLoginDialog::OnUpdate() {
  Dialog::OnUpdate();
  if (f_typed == nullptr) return;
  // The text is copied before the keyboard is asked whether it is still open, so what stood there
  // as it closed is kept too.
  const SwKeyboard& keyboard = *input()->swKeyboard;
  *f_typed = keyboard.GetText();
  if (!keyboard.IsOpen()) {
    // This has to be cleared before ShowTexts runs below, or the cursor would stay in the field
    // and Yes would stay off.
    f_typed = nullptr;
    Menu::EnableButton();
  }
  ShowTexts();
}

void Q7iDLoginDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  constexpr int32_t LENGTH_MAX = 32;
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName == BUTTON_NAME || buttonName == BUTTON_PASSWORD) {
    // Points into this dialog itself. From here on OnUpdate writes to the chosen member until the
    // keyboard closes.
    f_typed = buttonName == BUTTON_NAME ? &f_name : &f_password;
    // Switched on again by OnUpdate once the keyboard has closed. Until then no second field can
    // be chosen and no login sent.
    Menu::DisableButton();
    input()->swKeyboard->Open(*f_typed, LENGTH_MAX);
    if (const auto& keyboard = engine::Device::Current().keyboard()) keyboard->hidesLine = true;
  } else if (GetSelectedButton() == Button::Yes) {
    Link();
  } else if (GetSelectedButton() == Button::Close) {
    Menu::Close();
  }
}

void Q7iDLoginDialog::Link() {
  using Network::Connector::Q7iDAutoLinkDevice;
  // Forgets the Yes that led here. If it stayed after a refused login and the player then left the
  // dialog, Q7iDSetup could take the device for linked.
  ResetSelectedButton();
  // The callback keeps hold of the request, because the reason for a refusal is read from it after
  // the answer has come.
  const auto request = Network::MakeRequest<Q7iDAutoLinkDevice>(f_name, f_password, f_signUp);
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, ErrorType, int32_t) {
    // Success only means that the server answered. The login itself went well if the refusal is
    // empty too.
    if (success && request->refusal.empty()) {
      f_selectedButton = Button::Yes;
      return Menu::Close();
    }
    // The name is kept and the password has to be typed again; with it empty, ShowTexts switches
    // Yes off.
    f_password.clear();
    ShowTexts();
    // The refusal is the tail of a text key: a refusal of ABC looks up TITLE_DIALOG_SORELLID_ABC.
    // A failed connection brings no such reason, so the message stays as it was.
    if (success)
      f_menuSprites[SPRITE_DIALOG]->SetText(Data::GetText("TITLE_DIALOG_SORELLID_" + request->refusal, true), "text_message");
  }));
}

// The games of an account

Q7iDDataSelectDialog::Q7iDDataSelectDialog(std::vector<Q7iDPlayerInfo> list)
    : Dialog(DATA_SELECT), f_q7iDPlayerInfoList(std::move(list)) {
  SplitText(Data::GetText("TITLE_DIALOG_GUIDE_SORELLID_DATA_SELECT", true), f_title, f_message);
}

void Q7iDDataSelectDialog::OnLoad() {
  Dialog::OnLoad();
  // Loaded ahead of OnMenuSpriteSet, where SetList asks for the prefab by the same name.
  resourceLoader()->LoadRsPrefab(CARD, this);
}

void Q7iDDataSelectDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  SetList(*f_menuSprites[SPRITE_DIALOG], CARD, CARDS_MAX, static_cast<int32_t>(f_q7iDPlayerInfoList.size()));
  Open();
}

// Besides scrolling, OnScrollButtonDecided calls this to redraw rows. The cursor is worked out
// anew each time by comparing the index with the chosen one, so a row needs no memory of its own.
void Q7iDDataSelectDialog::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_q7iDPlayerInfoList)) return;
  ShowCard(*row, f_q7iDPlayerInfoList[static_cast<size_t>(index)]);
  row->SetShown(index == f_selectedSaveDataIndex, "anim_cursor");
}

// A tap only moves the choice and leaves the dialog open. All rows are redrawn, because the row
// chosen before has to lose its cursor as well. Without a tap the choice is index 0, the first
// game.
void Q7iDDataSelectDialog::OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                 int32_t groupNo) {
  if (itemIndex < 0 || itemIndex >= std::ssize(f_q7iDPlayerInfoList)) return;
  f_selectedSaveDataIndex = itemIndex;
  for (const auto& row : GetMenuSprites(GROUP_LIST))
    OnScrolling(row, f_menuSprites[SPRITE_DIALOG]->GetScrollIndexOfItem(row, "scroll_view"));
}

// With only one game there is nothing to decide, so both look and text change from a question to
// plain news, and Q7iDSetup goes on without reading an answer.
Q7iDDataConfirmDialog::Q7iDDataConfirmDialog(Q7iDPlayerInfo info, bool onlyOne)
    : Dialog(onlyOne ? DATA_DECIDE : DATA_CONFIRM), f_q7iDPlayerInfo(std::move(info)) {
  SplitText(Data::GetText(onlyOne ? "TITLE_DIALOG_GUIDE_SORELLID_DATA_SELECT_CONFIRM_SINGLE"
                                  : "TITLE_DIALOG_GUIDE_SORELLID_DATA_SELECT_CONFIRM",
                          true),
            f_title, f_message);
}

void Q7iDDataConfirmDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  ShowCard(*f_menuSprites[SPRITE_DIALOG], f_q7iDPlayerInfo);
  Open();
}

}  // namespace Orvane

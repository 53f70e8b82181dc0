/*
 * Fills the dialogs that ask before a draw is paid for, with tickets or with coins, as well as the
 * question of the tutorial and the detail of a character. The constructors work out limits and
 * texts, OnLoad asks for icons, and the sprite is filled once it exists. These dialogs do not send
 * the draw themselves.
 */
#include "screens/gacha/GachaDialogs.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Shops.h"
#include "player/Reward.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
// Held to the largest number that the input can show, so the stock on display and the limit of the
// counter follow the same cap.
int32_t Owned(int32_t ticketItemID) { return std::min(Reward::GetNumPossessions(ticketItemID), NumericInputDialog::COUNT_MAX); }
}  // namespace

// The upper limit is the smaller of what the caller allows and what the player owns: ten allowed
// and three owned give three.
GachaTicketPaymentConfirmDialog::GachaTicketPaymentConfirmDialog(int32_t maxTickets, int32_t ticketItemID)
    : NumericInputDialog(1, std::min(maxTickets, Owned(ticketItemID)), 1), f_ticketItemID(ticketItemID),
      f_numTickets(Owned(ticketItemID)), f_textureName(IconOf(ticketItemID)) {
  f_menuSpritePrefab = "MenuPrefabs/Dialogs/dialog_gacha_confirm_ticket";
}

void GachaTicketPaymentConfirmDialog::OnLoad() {
  NumericInputDialog::OnLoad();
  // Requested here because OnLoaded puts this very texture on the sprite.
  resourceLoader()->LoadRsTexture(f_textureName, this);
}

void GachaTicketPaymentConfirmDialog::OnLoaded() {
  NumericInputDialog::OnLoaded();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // With a limit of one there is nothing to count, so another sentence and another table are
  // shown.
  const bool one = f_counter.max == 1;
  const std::string_view message = one ? "GACHA_DIALOG_CONFIRM_TICKET_ONE_VALUE" : "GACHA_DIALOG_CONFIRM_TICKET_MULTI_VALUE";
  sprite.SetText(Data::GetText("GACHA_DIALOG_CONFIRM_TICKET_TITLE", false), {"text_title", "window"});
  // The text holds the mark "${0}", which is replaced by the name of the ticket.
  sprite.SetText(engine::Replace(Data::GetText(message, false), "${0}", Reward::GetName(f_ticketItemID)), "text_message");
  sprite.SetTexture(f_textureName, "texture_item");
  sprite.SetShown(one, "table_b");
  sprite.SetShown(!one, "table_a");
}

// Shows the stock before and after: eight owned and three chosen give 8 and 5.
void GachaTicketPaymentConfirmDialog::OnCountUpdate(int32_t count) {
  f_menuSprites[SPRITE_DIALOG]->SetText(
      engine::FormatText(Data::GetText("GACHA_DIALOG_CONFIRM_TICKET_SUB_VALUE", false), f_numTickets, f_numTickets - count),
      {"text_money", "possession"});
}

// Coins

namespace {
const DialogLook MONEY_LOOK{.name = "GachaMoneyPaymentConfirmDialog", .objectName = "GachaMoneyPaymentConfirmDialog", .layout = "MenuPrefabs/Dialogs/dialog_gacha_confirm_money",
                            .title = {"text_title", "window"}, .message = {"text_message", "table"}, .openSound = Define::SE::Dialog,
                            .buttonSounds = {{{Dialog::Button::Yes, Define::SE::Decide}, {Dialog::Button::No, Define::SE::Cancel}}}};

}  // namespace

GachaMoneyPaymentConfirmDialog::GachaMoneyPaymentConfirmDialog(GachaDrawType drawType, Define::MoneyType moneyType,
                                                               int32_t needMoney, int32_t haveMoney)
    : HeaderDialog(MONEY_LOOK), f_moneyType(moneyType), f_needMoney(needMoney), f_haveMoney(haveMoney) {
  // Puts this extra button among those that close the dialog.
  f_closeButtonList.push_back(Button::Item_A);
  // How many they are, the button that was pressed has said.
  f_title = engine::Replace(Data::GetText(drawType == GachaDrawType::MultipleWithMoney ? "GACHA_DIALOG_MULTI_TITLE" : "GACHA_DIALOG_SINGLE_TITLE", false), "${0}", "10");
  // Any kind of coin other than the charged one gets the text for free coins.
  const char* message = moneyType == Define::MoneyType::ChargedGameMoney ? "GACHA_DIALOG_CONFIRM_CHARGED_MONEY_TEXT"
                                                                         : "GACHA_DIALOG_CONFIRM_FREE_MONEY_TEXT";
  // The price is put into the text now, so the message does not follow later changes.
  f_message = engine::FormatText(Data::GetText(message, false), needMoney);
}

void GachaMoneyPaymentConfirmDialog::OnLoad() {
  HeaderDialog::OnLoad();
  resourceLoader()->LoadRsTexture(IconOf(ItemOfMoney(f_moneyType)), this);
}

void GachaMoneyPaymentConfirmDialog::OnMenuSpriteSet() {
  HeaderDialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // N0 groups the digits, so 3000 is written as "3,000" in the invariant or English format.
  sprite.SetText(engine::FormatText("{0:N0}", f_needMoney), {"text_value", "button"});
  // Red marks a price below one or above what the player has. A price equal to the stock keeps its
  // colour, and nothing but the colour is changed here.
  if (f_needMoney < 1 || f_needMoney > f_haveMoney) sprite.SetColor(Color::red(), {"text_value", "button"});
  sprite.SetTexture(IconOf(ItemOfMoney(f_moneyType)), "texture_item");
  sprite.SetText(Data::GetText(f_moneyType == Define::MoneyType::FreeGameMoney ? "GACHA_DIALOG_MONEY_FREE" : "GACHA_DIALOG_MONEY_CHARGED", true), "index_money");
  // Opened last, when texts, colour and icon are in place.
  Open();
}

void GachaPayConfirmDialog::OnAwake() {
  Dialog::OnAwake();
  SetName("GachaPayConfirmDialog");
}

// The first three

namespace {
// constinit has this built at compile time, so it is ready before any constructor of a global
// object could ask for it.
constinit const DialogLook FIRST_THREE{.name = "TutorialGachaYesNoDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_tutorial_gacha_yesno", .openSound = Define::SE::Information,
                                       .buttonSounds = {{{Dialog::Button::Yes, Define::SE::Decide}, {Dialog::Button::No, Define::SE::Cancel}}}};
}  // namespace

TutorialGachaYesNoDialog::TutorialGachaYesNoDialog()
    : TextDialog(Data::GetText("GACHA_TUTORIAL_YES_NO_DIALOG_MESSAGE", false), FIRST_THREE) {
  // The base constructor takes the message and the look, and the title is added afterwards.
  f_title = Data::GetText("GACHA_TUTORIAL_YES_NO_DIALOG_TITLE", false);
}

void TutorialGachaYesNoDialog::OnAwake() {
  TextDialog::OnAwake();
  DisableBase();
}

void TutorialGachaYesNoDialog::OnMenuSpriteSet() {
  // The labels are given before the base sets up the sprite, while the supplement is written
  // straight into the sprite after it.
  SetButtonLabel(Button::Yes, Data::GetText("GACHA_TUTORIAL_YES_NO_DIALOG_BUTTON_YES", false));
  SetButtonLabel(Button::No, Data::GetText("GACHA_TUTORIAL_YES_NO_DIALOG_BUTTON_NO", false));
  TextDialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->SetText(Data::GetText("GACHA_TUTORIAL_YES_NO_DIALOG_SUPPLEMENT", false),
                                        "text_message_supplement");
}

void RateUpCharacterDetail::OnAwake() {
  // The base goes first, so the name set below is the one that remains.
  RewardDetailDialog::OnAwake();
  SetName("RateUpCharacterDetail");
}

}  // namespace Orvane

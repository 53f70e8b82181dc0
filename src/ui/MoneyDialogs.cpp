/*
 * Fills the dialogs that deal with the player's coins: what is owned, what is lacking, and which
 * kind to pay with. Their texts are settled in the constructors or when the sprite is set, the
 * amounts come from the ServerSaveData in the work area, and the two dialogs that show amounts
 * open themselves once they are filled. CoinSelectDialog also raises the header while it is open
 * and lowers it when it is destroyed. Its buttons stand for fixed kinds of money, Item_A for free
 * and Item_B for charged coins, both when prices are set and when the answer is read.
 */
#include "ui/MoneyDialogs.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "screens/home/Header.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view FREE_COIN_TEXTURE = "Textures/Items/item_0300031", PAID_COIN_TEXTURE = "Textures/Items/item_0300041";
/// From the middle of its plate, a price makes room for the old one above.
const engine::Vector3 BELOW_OLD_PRICE{0, -8, 0};
}  // namespace

// OwnMoneyDialog

OwnMoneyDialog::OwnMoneyDialog() : Dialog(DialogLooks::OWN_MONEY) {}

void OwnMoneyDialog::OnMenuSpriteSet() {
  f_title = Data::GetText("SHOP_REALSHOP_BUY_INFO_TITLE", true);
  f_message = Data::GetText("SHOP_REALSHOP_BUY_INFO_TEXT", true);
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const ServerSaveData& player = *Work().serverSaveData;
  sprite.SetText(engine::FormatText("{0:#,##0}", player.freeGameMoney), "text_free_money");
  sprite.SetText(engine::FormatText("{0:#,##0}", player.chargedGameMoney), "text_charge_money");
  sprite.SetText(Data::GetText("SHOP_REALSHOP_BUY_INFO_SUBTITLE", true), "index_headline");
  // Both capsules hold a picture of the same name, so the parent in the path tells them apart.
  const auto setIcon = [&](int32_t itemID, std::string_view parent) {
    SetPicture(sprite, IconOf(itemID), {"texture_item", parent});
  };
  setIcon(Define::ITEM_ID_CHAGED_GAME_MONEY, "capsule_1");
  setIcon(Define::ITEM_ID_FREE_GAME_MONEY, "capsule_2");
  Open();
}

// MoneyShortageDialog

MoneyShortageDialog::MoneyShortageDialog(Define::MoneyType moneyType)
    : YesNoDialog(Data::GetText("MONEY_SHORTAGE_DIALOG", true)) {
  // Indexed by the number of the MoneyType, so the order here must follow that enum. The value 0
  // gives the keys "MONEY_TYPE_TITLE_POINT" and "MONEY_TYPE_NAME_POINT".
  constexpr std::string_view KINDS[] = {"POINT", "CHARGED_GAME_MONEY", "FREE_GAME_MONEY", "ITEM", "REAL_MONEY"};
  const auto kind = static_cast<size_t>(moneyType);
  // A negative value turns into a huge one in the cast and is caught here too. The dialog then
  // keeps its general texts and its usual opening sound.
  if (kind >= std::size(KINDS)) return;
  const auto textOf = [&](std::string_view use) {
    return Data::GetText(engine::FormatText("MONEY_TYPE_{0}_{1}", use, KINDS[kind]), true);
  };
  // The title has its gap at {0}, the message at {1}.
  f_title = engine::Replace(f_title, "{0}", textOf("TITLE"));
  f_message = engine::Replace(f_message, "{1}", textOf("NAME"));
  SetOpenSound(Define::SE::Alarm);
}

// The header

void RaiseHeader(int32_t renderLayer) {
  if (Header* header = Work().header) header->SetRenderLayer(renderLayer);
}

// Counterpart of RaiseHeader. Both do nothing while there is no header, so a dialog may call them
// on any screen.
void LowerHeader(Menu& dialog) {
  Header* header = Work().header;
  if (header == nullptr) return;
  header->ResetRenderLayer();
  if (dialog.ExistsFrontMenu(&dialog)) dialog.EvacuateHeaderMenu();
}

// CoinSelectDialog

CoinSelectDialog::CoinSelectDialog(std::string_view message, std::string_view title, int32_t needChargedGameMoney,
                                   int32_t needFreeGameMoney, int32_t originalChargedGameMoney, int32_t originalFreeGameMoney,
                                   bool rateUp, std::string_view supplement)
    : Dialog(DialogLooks::COIN_SELECT), f_supplement(supplement), f_needChargedGameMoney(needChargedGameMoney),
      f_needFreeGameMoney(needFreeGameMoney), f_originalChargedGameMoney(originalChargedGameMoney),
      f_originalFreeGameMoney(originalFreeGameMoney), f_rateUp(rateUp) {
  f_title = title;
  f_message = message;
}

CoinSelectDialog::CoinSelectDialog(std::string_view text, int32_t needChargedGameMoney, int32_t needFreeGameMoney,
                                   int32_t originalChargedGameMoney, int32_t originalFreeGameMoney, bool rateUp,
                                   std::string_view supplement)
    : CoinSelectDialog({}, {}, needChargedGameMoney, needFreeGameMoney, originalChargedGameMoney, originalFreeGameMoney, rateUp,
                       supplement) {
  // The other constructor has been given an empty title and message; both are filled here from the
  // one text.
  SplitText(text, f_title, f_message);
}

// Prices are for all pieces together: 3 pieces at 50 cost 150. A negative unit price stays
// negative for a positive count and so still takes its choice away. The zeros for the original
// prices mean that no sale is shown.
CoinSelectDialog::CoinSelectDialog(std::string_view text, const ShopListing::ShopItem& item, int32_t count,
                                   std::string_view supplement)
    : CoinSelectDialog(text, item.PriceIn(Define::MoneyType::ChargedGameMoney) * count,
                       item.PriceIn(Define::MoneyType::FreeGameMoney) * count, 0, 0, false, supplement) {}

// The pairs must match those in OnMenuSpriteSet, or the player would pay with the other kind of
// coin than the one shown on the button.
Define::MoneyType CoinSelectDialog::GetSelectedMoney() const {
  switch (GetSelectedButton()) {
    case Button::Item_A: return Define::MoneyType::FreeGameMoney;
    case Button::Item_B: return Define::MoneyType::ChargedGameMoney;
    default: return Define::MoneyType::None;
  }
}

void CoinSelectDialog::OnAwake() {
  Dialog::OnAwake();
  f_closeButtonList.insert(f_closeButtonList.end(), {Button::Item_A, Button::Item_B});
}

void CoinSelectDialog::OnLoad() {
  Dialog::OnLoad();
  // SetChoice later sets these textures by the same names.
  for (const std::string_view name : {FREE_COIN_TEXTURE, PAID_COIN_TEXTURE}) resourceLoader()->LoadRsTexture(name, this);
}

void CoinSelectDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  if (!f_supplement.empty()) {
    sprite.SetText(f_supplement, "text_message_supplement");
    sprite.Show("text_message_supplement");
  }
  const ServerSaveData& player = *Work().serverSaveData;
  SetChoice(Button::Item_A, f_needFreeGameMoney, f_originalFreeGameMoney, player.freeGameMoney, FREE_COIN_TEXTURE);
  SetChoice(Button::Item_B, f_needChargedGameMoney, f_originalChargedGameMoney, player.chargedGameMoney, PAID_COIN_TEXTURE);
  Open();
}

void CoinSelectDialog::OnOpen(int32_t groupNo) {
  // Each raise here is undone by LowerHeader in OnLateDestroy.
  RaiseHeader(Define::RENDER_LAYER_DIALOG);
  Dialog::OnOpen(groupNo);
}

void CoinSelectDialog::OnLateDestroy() {
  LowerHeader(*this);
  Dialog::OnLateDestroy();
}

// Fills one button. At a price of 300, an original price of 500 and 200 coins owned, "300" stands
// in red, 8 lower than usual, with "500" as the old price and the sale note shown. A price equal
// to what is owned is not red.
void CoinSelectDialog::SetChoice(Button button, int32_t price, int32_t originalPrice, int32_t possession,
                                 std::string_view textureName) {
  if (price < 0) return HideButton(button);
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const std::string_view choice = GetButtonName(button);
  // Hiding takes away only the one note and leaves "guide" alone, since another note of the same
  // button may need it.
  const auto showNote = [&](std::string_view part, bool shown) {
    if (!shown) return sprite.Hide({part, choice});
    sprite.Show({"guide", choice});
    sprite.Show({part, choice});
  };
  sprite.SetText(engine::FormatText("{0:N0}", price), {"text_value", choice});
  if (price > possession) sprite.SetColor(Color::red(), {"text_value", choice});
  sprite.SetTexture(textureName, {"texture_item", choice});

  const bool onSale = originalPrice >= 1;
  showNote("guide_sale", onSale);
  if (onSale) {
    sprite.SetText(engine::FormatText("{0:N0}", originalPrice), {"text_value_sale", choice});
    sprite.Show({"text_value_sale", choice});
    sprite.SetPositionOffset(BELOW_OLD_PRICE, {"text_value", choice});
  } else {
    sprite.Hide({"text_value_sale", choice});
  }
  // A price of 0 is a choice like the others, marked as free; only a negative one is hidden.
  showNote("guide_free", price == 0);
  showNote("guide_success_rate", f_rateUp && button == Button::Item_B);
  showNote("guide_bonus_established", false);
}

}  // namespace Orvane

#include "screens/gacha/GachaDialogs.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
int32_t Owned(int32_t ticketItemID) { return std::min(Reward::GetNumPossessions(ticketItemID), NumericInputDialog::COUNT_MAX); }
}  // namespace

GachaTicketPaymentConfirmDialog::GachaTicketPaymentConfirmDialog(int32_t maxTickets, int32_t ticketItemID)
    : NumericInputDialog(1, std::min(maxTickets, Owned(ticketItemID)), 1), f_ticketItemID(ticketItemID), f_numTickets(Owned(ticketItemID)),
      f_textureName(IconOf(ticketItemID)) {
  f_menuSpritePrefab = "MenuPrefabs/Dialogs/dialog_gacha_confirm_ticket";
}

void GachaTicketPaymentConfirmDialog::OnLoad() {
  NumericInputDialog::OnLoad();
  resourceLoader()->LoadRsTexture(f_textureName, this);
}

void GachaTicketPaymentConfirmDialog::OnLoaded() {
  NumericInputDialog::OnLoaded();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const bool one = f_counter.max == 1;
  const std::string_view message = one ? "GACHA_DIALOG_CONFIRM_TICKET_ONE_VALUE" : "GACHA_DIALOG_CONFIRM_TICKET_MULTI_VALUE";
  sprite.SetText(Data::GetText("GACHA_DIALOG_CONFIRM_TICKET_TITLE", false), {"text_title", "window"});
  sprite.SetText(engine::Replace(Data::GetText(message, false), "${0}", Reward::GetName(f_ticketItemID)), "text_message");
  sprite.SetTexture(f_textureName, "texture_item");
  sprite.SetShown(one, "table_b");
  sprite.SetShown(!one, "table_a");
}

void GachaTicketPaymentConfirmDialog::OnCountUpdate(int32_t count) {
  f_menuSprites[SPRITE_DIALOG]->SetText(engine::FormatText(Data::GetText("GACHA_DIALOG_CONFIRM_TICKET_SUB_VALUE", false), f_numTickets, f_numTickets - count),
                                        {"text_money", "possession"});
}

}  // namespace Orvane

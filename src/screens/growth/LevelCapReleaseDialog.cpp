/*
 * Tells what is missing for a level cap step, picks the shop page that sells it, and confirms the
 * step in a dialog showing the old level, the new level and the cost. The two functions read the
 * current possessions at each call; the dialog only shows the numbers it was given.
 */
#include "screens/growth/LevelCapReleaseDialog.h"

#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "player/Reward.h"
#include "screens/shop/Shop.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"

namespace Orvane {

namespace {
constinit const DialogLook LOOK{.name = "LevelCapReleaseDialog",
                                .objectName = "Dialog",
                                .layout = "MenuPrefabs/Dialogs/dialog_character_limitbreak_confirm",
                                .openSound = Define::SE::Dialog,
                                .buttonSounds = {{{Dialog::Button::No, Define::SE::Cancel}}}};
}  // namespace

// An empty result means that nothing is missing. For 3 items and 1000 points, owning 1 and 500
// gives the text for both, 1 and 2000 the one for the item, and 3 and 500 the one for points. An
// itemID of -1 asks for points alone.
std::string GetLevelCapShortage(const LevelCapInfo& step) {
  const int32_t points = Reward::GetNumPossessions(Define::ITEM_ID_POINT);
  if (step.itemID != -1 && Reward::GetNumPossessions(step.itemID) < step.itemNum) {
    const std::string_view text = points < step.money ? "TEAM_ALERT_SHORTAGE_BOTH" : "TEAM_ALERT_SHORTAGE_ITEM";
    return engine::FormatText(Data::GetText(text, false), Reward::GetName(step.itemID), step.itemNum, step.money, points);
  }
  return points < step.money ? engine::FormatText(Data::GetText("NETWORK_ERROR_SHORTAGE_POINT", false), points, step.money)
                             : std::string();
}

int32_t GetShopPageFor(const LevelCapInfo& step) {
  // Points go first: if both are short, the page for points is chosen. The item is not checked, so
  // the answer has a meaning only after a shortage was found.
  return Reward::GetNumPossessions(Define::ITEM_ID_POINT) < step.money ? Shop::VELQUINMART_PAGE_RECOVERY : Shop::VELQUINMART_PAGE_RANKUP;
}

LevelCapReleaseDialog::LevelCapReleaseDialog(int32_t nowLevel, int32_t newLevel, int32_t cost)
    : TopDialog(LOOK), f_nowLevel(nowLevel), f_newLevel(newLevel), f_cost(cost) {
  f_title = Data::GetText("TEAM_LEVEL_CAP_RELEASE_DIALOG_TITLE", false);
  f_message = Data::GetText("TEAM_LEVEL_CAP_RELEASE_DIALOG_MESSAGE", false);
}

void LevelCapReleaseDialog::OnMenuSpriteSet() {
  TopDialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  dialog.SetText(engine::ToText(f_nowLevel), "text_number_before");
  dialog.SetText(engine::ToText(f_newLevel), "text_number_after");
  dialog.SetText(engine::ToText(f_cost, "N0") + Data::GetText("TEAM_LEVEL_CAP_RELEASE_DIALOG_VALUE", false), "text_value");
  Open();
}

void LevelCapReleaseDialog::OnOpen(int32_t groupNo) {
  RaiseHeader(f_menuSprites[SPRITE_DIALOG]->GetRenderLayer());
  TopDialog::OnOpen(groupNo);
}

void LevelCapReleaseDialog::OnLateDestroy() {
  // Takes back what OnOpen did to the header.
  LowerHeader(*this);
  TopDialog::OnLateDestroy();
}

}  // namespace Orvane

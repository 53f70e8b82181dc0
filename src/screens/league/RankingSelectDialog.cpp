/*
 * Lets the player pick one of six classes for a ranking and hands the choice back through
 * `classNo`.
 */
#include "screens/league/RankingSelectDialog.h"

#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "ui/DialogLooks.h"

namespace Orvane {

namespace {
using Button = Dialog::Button;

constexpr Dialog::ButtonInfo BUTTONS[] = {{Button::Item_0, "button_item_0"}, {Button::Item_1, "button_item_1"}, {Button::Item_2, "button_item_2"}, {Button::Item_3, "button_item_3"},
                                          {Button::Item_4, "button_item_4"}, {Button::Item_5, "button_item_5"}, {Button::Close, "button_close"}};
const DialogLook LOOK{.name = "RankingSelectDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Subs/sub_multi_league_ranking_menu", .openSound = Define::SE::Dialog,
                      .buttonSounds = {{{Button::Close, Define::SE::Cancel}}}, .buttons = BUTTONS};
}  // namespace

RankingSelectDialog::RankingSelectDialog(int32_t rankingID) : Dialog(LOOK) {
  // Each class button closes the dialog. This needs `Item_0` to `Item_5` to be consecutive values,
  // as does `classNo`.
  for (int32_t i = 0; i < CLASS_NUM; ++i) f_closeButtonList.push_back(static_cast<Button>(+Button::Item_0 + i));
  // An unknown ranking leaves the title as the base set it.
  if (const RankingInfo* ranking = Data::GetRankingInfo(rankingID)) f_title = ranking->name;
}

int32_t RankingSelectDialog::classNo() const {
  // The distance from `Item_0` is the class, so `Item_3` gives 3. The close button lies outside
  // the six and gives -1.
  const int32_t chosen = +GetSelectedButton() - +Button::Item_0;
  return chosen >= 0 && chosen < CLASS_NUM ? chosen : -1;
}

void RankingSelectDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  Open();
}

}  // namespace Orvane

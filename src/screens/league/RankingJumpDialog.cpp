/*
 * Offers the pages of a ranking and the player's own surroundings as rows of a list, and keeps the
 * index of the touched row as the page that its owner reads after closing.
 */
#include "screens/league/RankingJumpDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_multi_ranking_1", BUTTON = "button";
constexpr int32_t ROWS_MAX = 9, PLACES = 50;
const DialogLook LOOK{.name = "RankingJumpDialog", .objectName = "RankingJumpDialog", .layout = "MenuPrefabs/Subs/sub_multi_ranking_menu", .drawPriority = 230,
                      .openSound = Define::SE::Dialog, .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}};

}  // namespace

RankingJumpDialog::RankingJumpDialog(bool placed) : Dialog(LOOK), f_placed(placed) {
  f_title = Data::GetText("RANKING_BATTLE_JUMP_TITLE", true);
}

std::string RankingJumpDialog::GetName(int32_t page) {
  if (page == AROUND_SELF) return Data::GetText("RANKING_BATTLE_YOUR_RANK", true);
  // Page 1 starts at place 1, page 2 at 51 and page 3 at 101; that number is part of the text's
  // ID.
  return Data::GetText("RANKING_BATTLE_RANK_" + engine::ToText(PLACES * (page - 1) + 1) + "_TO", true);
}

void RankingJumpDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void RankingJumpDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  // One row more than PAGE_NUM, as the indices run from 0 to PAGE_NUM inclusive.
  SetList(*f_menuSprites[SPRITE_DIALOG], ROW, ROWS_MAX, PAGE_NUM + 1);
  Open();
}

void RankingJumpDialog::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index > PAGE_NUM) return;
  row->SetText(GetName(index), {"text_label", BUTTON});
  row->InvalidateButton(index == AROUND_SELF && !f_placed, BUTTON);
}

void RankingJumpDialog::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view, int32_t, int32_t) {
  // Refuses the same row that OnScrolling disables. Otherwise f_page would name surroundings that
  // a player without a place doesn't have.
  if (itemIndex < 0 || itemIndex > PAGE_NUM || (itemIndex == AROUND_SELF && !f_placed)) return;
  f_page = itemIndex;
  Close();
}

}  // namespace Orvane

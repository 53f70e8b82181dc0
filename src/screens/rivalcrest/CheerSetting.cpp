/*
 * Extends a ranking list with buttons to cheer for a player and with a card of those already
 * chosen. Both change the CheeredPlayers object shared with the screen that opened the list, and
 * ShowCheered then repaints card and rows together. These methods do not save the choice:
 * RivalcrestBase calls SaveRanking once this screen has exited.
 */
#include "screens/rivalcrest/CheerSetting.h"

#include "framework/WorkArea.h"
#include "player/Ranking.h"
#include "player/ServerSaveData.h"
#include "screens/rivalcrest/CheeredPlayers.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr const char *LIST = "MenuPrefabs/Subs/sub_rival_crest_watching_list",
                     *ROW = "MenuPrefabs/Systems/child_scroll_rival_crest_watching";
constexpr std::string_view BUTTON_CHEER = "button_cheer";
}  // namespace

CheerSetting::CheerSetting(int32_t rankingID, std::shared_ptr<CheeredPlayers> cheered)
    : RankingBoard(rankingID, nullptr, LIST, ROW), f_rankingID(rankingID), f_cheered(std::move(cheered)) {}

void CheerSetting::OnMenuSpriteSet() {
  RankingBoard::OnMenuSpriteSet();
  f_cheered->Show(*this, board(), true);
}

/// After the round everybody would cheer for the best.
void CheerSetting::OnUpdate() {
  RankingBoard::OnUpdate();
  const auto ranking = Ranking::Find(f_rankingID);
  // Waits until no child menu is open, so that the list does not leave from under a detail. A
  // ranking that can no longer be found counts as over.
  if (IsOpened() && GetNumChildMenus() == 0 && (ranking == nullptr || !ranking->IsOpening())) Leave(0);
}

/// Nobody cheers for themselves.
void CheerSetting::OnScrolling(MenuSprite* row, int32_t index) {
  RankingBoard::OnScrolling(row, index);
  if (index < 0 || index >= std::ssize(ranks())) return;
  const int32_t playerID = ranks()[static_cast<size_t>(index)].playerID;
  const bool cheered = f_cheered->IsCheered(playerID);
  row->SetShown(playerID != Work().serverSaveData->playerID && !cheered, BUTTON_CHEER);
  // With all slots taken the button still shows for the other players, but it is invalidated.
  row->InvalidateButton(!f_cheered->IsRoom(), BUTTON_CHEER);
  row->SetShown(cheered, "guide_cheer");
}

void CheerSetting::ShowCheered() {
  f_cheered->Show(*this, board(), true);
  // One change can concern the buttons of every row, since taking the last free slot locks them
  // and freeing one unlocks them.
  for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, board().GetScrollIndexOfItem(row, "scroll_view"));
}

void CheerSetting::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                            int32_t groupNo) {
  if (buttonName != BUTTON_CHEER) return RankingBoard::OnScrollButtonDecidedEnd(itemIndex, buttonName, spriteIndex, groupNo);
  if (itemIndex < 0 || itemIndex >= std::ssize(ranks())) return;
  f_cheered->Add(ranks()[static_cast<size_t>(itemIndex)]);
  ShowCheered();
}

void CheerSetting::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The buttons of the card are tried first; a name that yields neither a rank nor a slot goes to
  // the base class.
  if (const auto* rank = f_cheered->GetRank(buttonName)) return OpenDetail(*rank);
  const int32_t removed = CheeredPlayers::GetRemoved(buttonName);
  if (removed < 0) return RankingBoard::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  f_cheered->Remove(removed);
  ShowCheered();
}

}  // namespace Orvane

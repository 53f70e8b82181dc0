/*
 * Shows a ranking as a scrolling list that the player can move to another page, narrow to a class
 * or switch to another level. Such a change goes through Ask, which sends a request and replaces
 * level, page, class and rows together once it has succeeded. SetRanks then filters the rows and
 * marks the buttons that apply. Rows are filled from the filtered list by index, and the dialogs
 * for page and class are read as they close.
 */
#include "screens/league/RankingBoard.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/NetworkPlayer.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "screens/friends/FriendDetail.h"
#include "screens/league/RankingJumpDialog.h"
#include "screens/league/RankingSelectDialog.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using namespace Network::Connector;

namespace {
constexpr const char *BOARD = "MenuPrefabs/Subs/sub_multi_league_ranking_board",
                     *BOARD_LEVELS = "MenuPrefabs/Subs/sub_score_attack_display_list",
                     *ROW = "MenuPrefabs/Systems/child_scroll_multi_league_ranking_0";
constexpr int32_t SCROLL_ITEM_NUM = 10;
constexpr std::string_view BUTTON_TOP = "button_0", BUTTON_SELF_RANK = "button_1", BUTTON_JUMP = "button_head_line",
                           BUTTON_CLASS = "button_class";
constexpr int32_t AROUND_SELF = RankingJumpDialog::AROUND_SELF, TOP = 1;

/// Ordered by the power of the team that somebody shows.
bool IsOfClass(const RankingBoard::Rank& rank, int32_t classNo) {
  // Somebody without a player or a team belongs to no class. Team classes count from 1 and classNo
  // from 0, so classNo 0 matches class 1.
  if (rank.player == nullptr || rank.player->team == nullptr) return false;
  return TeamParam::FindTeamClassNumber(TeamParam(*rank.player, nullptr).CalcTeamPower(TeamParam::MemberCategory::All, true)) ==
         classNo + 1;
}
}  // namespace

RankingBoard::RankingBoard(int32_t rankingID, const ScoreAttackInfo* levels)
    : RankingBoard(rankingID, levels, levels != nullptr ? BOARD_LEVELS : BOARD, ROW) {}
RankingBoard::RankingBoard(int32_t rankingID, const ScoreAttackInfo* levels, const char* layout, const char* row)
    : f_layout(layout), f_row(row), f_levels(rankingID, levels) {}

void RankingBoard::OnAwake() {
  SubScreen::OnAwake();
  SetName("Ranking");
  SetFooterButtons({Footer::Button::Back});
  TakeBars(Data::GetText("RANKING_TITLE", true));
}

void RankingBoard::OnLoad() { resourceLoader()->LoadRsPrefab({f_layout, f_row}, this); }

void RankingBoard::OnMenuSpriteSet() {
  f_board = SetData(f_layout, 0, 1);
  // Sets up the marks and an empty list before there is an answer. f_page is still -1, which keeps
  // "text_empty" hidden meanwhile.
  SetRanks({});
  Open();
}

void RankingBoard::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo == 0) Ask(f_levels, AROUND_SELF);
}

bool RankingBoard::IsPlaced(const LevelTabs& levels) {
  const auto ranking = Ranking::Find(levels.rankingID());
  // A ranking that isn't found and a rank of 0 both count as having no place.
  return ranking != nullptr && ranking->rank > 0;
}

void RankingBoard::Ask(const LevelTabs& levels, int32_t page, int32_t classNo) {
  // Whoever has no place yet looks at the best.
  if (page == AROUND_SELF && !IsPlaced(levels)) page = TOP;
  engine::Own<RankingRankGet> request;
  if (page == AROUND_SELF) request = Network::MakeRequest<RankingAroundSelfRankGet>(levels.rankingID());
  else request = Network::MakeRequest<RankingTopRankGet>(levels.rankingID(), page);
  // Everything is captured by value, because levels may be a local of the caller, as in
  // OnButtonDecidedEnd, and is gone when the answer comes.
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [=, this](bool success, Network::ErrorType, int32_t) {
    // An empty board would say that nobody plays.
    if (!success) return f_page == -1 ? Leave(0) : void();
    // Reached only on success, so a later failure leaves the list and its marks as they were.
    // While f_page is -1 nothing has been shown yet, and a failure leaves the screen.
    f_levels = levels;
    f_page = page;
    f_rankingClassNo = classNo;
    SetRanks(std::move(request->ranks));
  }));
}

// f_page, f_levels and f_rankingClassNo have to be set before, as the filter and the marks read
// them.
void RankingBoard::SetRanks(std::vector<Rank> ranks) {
  f_ranks = std::move(ranks);
  // Whoever has no points has no place either.
  std::erase_if(f_ranks, [this](const Rank& rank) {
    return rank.score < 1 || (f_rankingClassNo != -1 && !IsOfClass(rank, f_rankingClassNo));
  });
  f_levels.Show(*f_board);
  f_board->SetShown(f_page != -1 && f_ranks.empty(), "text_empty");
  f_board->SetShown(f_page == TOP, {"selected", BUTTON_TOP});
  f_board->SetShown(f_page == AROUND_SELF, {"selected", BUTTON_SELF_RANK});
  f_board->SetShown(f_page > TOP, {"selected", BUTTON_JUMP});
  f_board->SetShown(f_rankingClassNo != -1, {"selected", BUTTON_CLASS});
  f_board->SetText(f_rankingClassNo == -1 ? Data::GetText("RANKING_CLASS_ANY", true)
                                          : engine::FormatText(Data::GetText("RANKING_CLASS", true), f_rankingClassNo + 1),
                   {"text_label", BUTTON_CLASS});
  // Counted after the filter, so that the indices of the list are those of f_ranks.
  SetList(*f_board, f_row, SCROLL_ITEM_NUM, static_cast<int32_t>(f_ranks.size()));
  const auto own = std::ranges::find(f_ranks, Work().serverSaveData->playerID, &Rank::playerID);
  // The player's own row may have been filtered out, for its class or for lack of points; the list
  // then isn't scrolled.
  if (f_page == AROUND_SELF && own != f_ranks.end())
    f_board->SetScrollValueByIndex(static_cast<int32_t>(own - f_ranks.begin()), "scroll_view");
}

void RankingBoard::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_ranks)) return;
  const Rank& rank = f_ranks[static_cast<size_t>(index)];
  const bool own = rank.playerID == Work().serverSaveData->playerID;
  row->SetShown(own, "set_player");
  row->SetText(rank.no < 1 ? "-" : engine::ToText(rank.no), "text_rank");
  row->SetText(engine::FormatText("{0:#,0}pt", rank.score), "text_point");
  row->SetNameText(rank.player == nullptr ? std::string() : rank.player->playerName, "text_name");
  // A sticker that the master data doesn't know counts as none, so no picture is asked for it.
  const bool sealed = rank.player != nullptr && Data::GetStickerInfo(rank.player->stickerID) != nullptr;
  row->SetShown(sealed, "texture_seal");
  if (!sealed) return;
  SetPicture(*row, IconOf(rank.player->stickerID), "texture_seal");
}

void RankingBoard::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  // Press works on a copy, so f_levels stays with the ranking in view until the answer comes.
  // Another level starts from the best and without a class.
  if (LevelTabs levels = f_levels; levels.Press(buttonName)) Ask(levels, TOP);
  const bool all = f_rankingClassNo == -1;
  // Asking without a class drops the filter. The button therefore does nothing only when its page
  // is already shown unfiltered; with a class chosen it leads back to all teams.
  if (buttonName == BUTTON_TOP && !(all && f_page == TOP)) Ask(f_levels, TOP);
  if (buttonName == BUTTON_SELF_RANK && !(all && f_page == AROUND_SELF)) Ask(f_levels, AROUND_SELF);
  if ((buttonName != BUTTON_JUMP && buttonName != BUTTON_CLASS) || GetNumChildMenus() > 0) return;
  // Undone by EnableAllButton in OnChildMenuExited.
  DisableAllButton();
  // Without levels the player's own surroundings can be chosen in any case, and Ask falls back to
  // the best for whoever has no place. With levels the choice needs a place.
  if (buttonName == BUTTON_JUMP)
    f_jumpDialog =
        CreateChildMenu(AddTask(MakeTask<RankingJumpDialog>(!f_levels.exist() || IsPlaced(f_levels))), CHILD_MENU_RANKING_JUMP);
  else
    f_rankingSelectDialog =
        CreateChildMenu(AddTask(MakeTask<RankingSelectDialog>(f_levels.rankingID())), CHILD_MENU_RANKING_SELECT_DIALOG);
}

void RankingBoard::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view, int32_t, int32_t) {
  if (itemIndex >= 0 && itemIndex < std::ssize(f_ranks)) OpenDetail(f_ranks[static_cast<size_t>(itemIndex)]);
}

void RankingBoard::OpenDetail(const Rank& rank) {
  // Without a player and a team there is nothing to show, and the touch is ignored.
  if (rank.player == nullptr || rank.player->team == nullptr || GetNumChildMenus() > 0) return;
  DisableAllButton();
  CreateChildMenu(AddTask(MakeTask<FriendDetail>(rank.player, FriendDetail::ButtonDispKind::AllHide)), CHILD_MENU_RANKING_DETAIL);
}

void RankingBoard::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
  // -1 means that the dialog was closed without a choice. A jump drops the class, whereas choosing
  // a class keeps the page.
  if (childMenuNo == CHILD_MENU_RANKING_JUMP && f_jumpDialog->page() != -1) Ask(f_levels, f_jumpDialog->page());
  if (childMenuNo == CHILD_MENU_RANKING_SELECT_DIALOG && f_rankingSelectDialog->classNo() != -1)
    Ask(f_levels, f_page, f_rankingSelectDialog->classNo());
}

void RankingBoard::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (button == Footer::Button::Back && GetNumChildMenus() == 0) Leave(0);
}

}  // namespace Orvane

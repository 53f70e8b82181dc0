#pragma once

#include "backend/requests/RankingRequests.h"
#include "screens/league/LevelTabs.h"
#include "ui/SubScreen.h"

#include <vector>

namespace Orvane {

class RankingJumpDialog;
class RankingSelectDialog;

/// Who stands where in a ranking: those around the player, or the best, all of them or one class of teams. A touch shows who
/// somebody is.
class RankingBoard : public SubScreen {
 public:
  using Rank = Network::Connector::RankingRankGet::Rank;

  /// `levels`: for a ranking of a score attack, to look at the other ones as well.
  explicit RankingBoard(int32_t rankingID, const ScoreAttackInfo* levels = nullptr);

  const std::vector<Rank>& ranks() const { return f_ranks; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 protected:
  /// With a list and rows of its own.
  RankingBoard(int32_t rankingID, const ScoreAttackInfo* levels, const char* layout, const char* row);

  MenuSprite& board() const { return *f_board; }
  /// Who that is.
  void OpenDetail(const Rank& rank);

 private:
  enum : int32_t { CHILD_MENU_RANKING_JUMP = 3, CHILD_MENU_RANKING_DETAIL = 5, CHILD_MENU_RANKING_SELECT_DIALOG = 100 };

  static bool IsPlaced(const LevelTabs& levels);
  /// Pages and classes as `RankingJumpDialog` and `RankingSelectDialog` count them. What is shown stays until the answer comes.
  void Ask(const LevelTabs& levels, int32_t page, int32_t classNo = -1);
  void SetRanks(std::vector<Rank> ranks);

  const char *const f_layout, *const f_row;
  LevelTabs f_levels;
  engine::Ref<MenuSprite> f_board;
  std::vector<Rank> f_ranks;
  engine::Ref<RankingJumpDialog> f_jumpDialog;
  engine::Ref<RankingSelectDialog> f_rankingSelectDialog;
  /// -1: nothing yet, and of all teams.
  int32_t f_page = -1, f_rankingClassNo = -1;
};

}  // namespace Orvane

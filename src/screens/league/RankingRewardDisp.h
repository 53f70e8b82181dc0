#pragma once

#include "player/Ranking.h"
#include "screens/league/LevelTabs.h"
#include "ui/SubScreen.h"

#include <memory>
#include <string>
#include <vector>

namespace Orvane {

/// What a ranking gives: for places at its end, and for points on the way.
class RankingRewardDisp final : public SubScreen {
 public:
  using Item = Ranking::RankReward::Item;

  /// `levels`: for a ranking of a score attack, to look at the other ones as well.
  explicit RankingRewardDisp(std::shared_ptr<Ranking> ranking, const ScoreAttackInfo* levels = nullptr)
      : f_levels(ranking->ID, levels), f_ranking(std::move(ranking)) {}
  /// As players look for them: characters before what makes them stronger, and coins last. What only an event's matches use is not
  /// shown.
  static void SortItems(std::vector<Item>& items);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CHILD_DETAIL_CARD = 10, CHILD_DETAIL_REWARD = 11;

  struct RankingBattleItemList {
    std::string title;
    std::vector<Item> items;
    /// The player stands here now, or has been given it.
    bool own = false, received = false;
  };

  const char* Layout() const;
  /// What the rewards for points go by.
  int32_t GetPoints() const;
  void ShowHead();
  void ShowRewards(bool nowRankingReward);

  LevelTabs f_levels;
  std::shared_ptr<Ranking> f_ranking;
  engine::Ref<MenuSprite> f_rewardSprite;
  std::vector<RankingBattleItemList> f_rewards;
  bool f_nowRankingReward = false;
  /// Points still count.
  bool f_open = false;
};

}  // namespace Orvane

#include "screens/league/RankingRewardDisp.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "screens/home/Header.h"
#include "screens/items/RewardDetail.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;

namespace {
constexpr const char *PANEL = "MenuPrefabs/Subs/sub_multi_ranking_display_reward", *PANEL_LEVELS = "MenuPrefabs/Subs/sub_score_attack_display_reward", *ROW = "MenuPrefabs/Systems/child_scroll_ranking_reward";
constexpr int32_t SCROLL_PARTS_MAX = 10;
/// In a row.
constexpr int32_t ITEM_PARTS_MAX = 5;
constexpr std::string_view BUTTON_ITEM = "button_item_", TAB_POINTS = "button_tab_0", TAB_RANKS = "button_tab_1";
}  // namespace

void RankingRewardDisp::OnAwake() {
  SubScreen::OnAwake();
  SetName("RankingBattleRewardDisp");
  SetFooterButtons({Footer::Button::Back});
}

const char* RankingRewardDisp::Layout() const { return f_levels.exist() ? PANEL_LEVELS : PANEL; }

void RankingRewardDisp::OnLoad() { resourceLoader()->LoadRsPrefab({Layout(), ROW}, this); }

void RankingRewardDisp::OnMenuSpriteSet() {
  f_rewardSprite = SetData(Layout(), 0, 1);
  if (Header* header = Work().header) header->OpenSub("ランキング報酬");
  // Some rank only.
  const bool points = f_ranking->info->scoreRewardEnabled;
  f_rewardSprite->SetShown(points, TAB_POINTS);
  ShowRewards(!points);
  Open();
}

void RankingRewardDisp::ShowRewards(bool nowRankingReward) {
  f_nowRankingReward = nowRankingReward;
  f_rewards.clear();
  if (nowRankingReward) {
    for (const Ranking::RankReward& band : f_ranking->rankRewardList) {
      const bool own = f_ranking->rank >= band.highRank && (band.lowRank == -1 || f_ranking->rank <= band.lowRank);
      const std::string title = band.lowRank == -1             ? FormatText("{0}位-", band.highRank)
                                : band.lowRank == band.highRank ? FormatText("{0}位", band.highRank)
                                                                : FormatText("{0}-{1}位", band.highRank, band.lowRank);
      f_rewards.push_back({.title = title, .items = band.itemList, .own = own});
    }
  } else {
    for (const RankingScoreRewardInfo& reward : f_ranking->scoreRewardInfoList) {
      RankingBattleItemList& entry = f_rewards.emplace_back(RankingBattleItemList{.title = FormatText("{0:#,0}pt", reward.score)});
      for (const auto& item : reward.items)
        if (item.ID > 0 && item.num >= 0) entry.items.push_back({item.ID, item.num});
      entry.received = f_ranking->rankingEntity != nullptr && f_ranking->rankingEntity->lastUpdatedScore >= reward.score;
    }
    // The next one to reach.
    const auto next = std::ranges::find(f_rewards, false, &RankingBattleItemList::received);
    if (next != f_rewards.end()) next->own = true;
  }
  f_levels.Show(*f_rewardSprite);
  f_rewardSprite->SetShown(!nowRankingReward, {"selected", TAB_POINTS});
  f_rewardSprite->SetShown(nowRankingReward, {"selected", TAB_RANKS});
  SetList(*f_rewardSprite, ROW, SCROLL_PARTS_MAX, static_cast<int32_t>(f_rewards.size()));
  const auto own = std::ranges::find(f_rewards, true, &RankingBattleItemList::own);
  if (own != f_rewards.end()) f_rewardSprite->SetScrollValueByIndex(static_cast<int32_t>(own - f_rewards.begin()), "scroll_view");
}

void RankingRewardDisp::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_rewards)) return;
  const RankingBattleItemList& reward = f_rewards[static_cast<size_t>(index)];
  row->SetText(reward.title, "text_title");
  row->SetShown(reward.own, "anim_cursor");
  row->SetShown(reward.received, "stamp");
  for (int32_t i = 0; i < ITEM_PARTS_MAX; ++i) {
    const std::string button = std::string(BUTTON_ITEM) + engine::ToText(i);
    row->SetShown(i < std::ssize(reward.items), button);
    if (i >= std::ssize(reward.items)) continue;
    const auto& item = reward.items[static_cast<size_t>(i)];
    const std::string icon = Reward::GetIconTextureFullName(item.ID, Define::TextureSize::X128);
    resourceLoader()->LoadRsTexture(icon, this);
    row->SetTexture(icon, {"texture_item", button});
    row->SetText(item.num > 1 ? FormatText("×{0}", item.num) : std::string(), {"text_reward", button});
  }
}

void RankingRewardDisp::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  if (f_levels.Press(buttonName)) {
    if (const auto ranking = Ranking::Find(f_levels.rankingID())) f_ranking = ranking;
    ShowRewards(f_nowRankingReward);
  }
  if ((buttonName == TAB_POINTS || buttonName == TAB_RANKS) && (buttonName == TAB_RANKS) != f_nowRankingReward) ShowRewards(!f_nowRankingReward);
}

void RankingRewardDisp::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t) {
  if (itemIndex < 0 || itemIndex >= std::ssize(f_rewards) || !buttonName.starts_with(BUTTON_ITEM) || GetNumChildMenus() > 0) return;
  const auto& items = f_rewards[static_cast<size_t>(itemIndex)].items;
  const auto item = engine::ParseNumber<size_t>(buttonName.substr(BUTTON_ITEM.size()));
  if (!item || *item >= items.size()) return;
  DisableAllButton();
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(items[*item].ID)), CHILD_DETAIL_REWARD);
}

void RankingRewardDisp::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
}

void RankingRewardDisp::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (button != Footer::Button::Back || GetNumChildMenus() > 0) return;
  if (Header* header = Work().header) header->CloseSub();
  Leave(0);
}

}  // namespace Orvane

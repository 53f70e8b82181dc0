/*
 * Builds a screen that lists what a ranking gives, either by place or by points, as two tabs over
 * one scroll list. `ShowRewards` is the centre: it may switch to the ranking of another level,
 * redraws the head, refills `f_rewards` and points the list at it. The rows and their buttons then
 * refer back to `f_rewards` by index, so the order set there is the one the player sees and
 * presses. A press on a tab or level runs `ShowRewards` again, while `OnUpdate` redraws just the
 * head when the ranking opens or closes.
 */
#include "screens/league/RankingRewardDisp.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "screens/items/RewardDetail.h"
#include "screens/league/EventBoard.h"
#include "screens/team/CharacterDetail.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;

namespace {
constexpr const char *PANEL = "MenuPrefabs/Subs/sub_multi_ranking_display_reward",
                     *PANEL_LEVELS = "MenuPrefabs/Subs/sub_score_attack_display_reward",
                     *ROW = "MenuPrefabs/Systems/child_scroll_ranking_reward";
constexpr int32_t SCROLL_PARTS_MAX = 10;
/// In a row, which shows more than five of them smaller.
constexpr int32_t ITEM_PARTS_MAX = 10, LARGE_ITEMS_MAX = 5;
constexpr std::string_view BUTTON_ITEM = "button_item_", BUTTON_SMALL = "button_small_", TAB_POINTS = "button_tab_0",
                           TAB_RANKS = "button_tab_1";

// In which order a row shows its items: by the numbers of their kinds. A single one may stand apart from its kind.
constexpr struct {
  // Both ends belong to the range, and the first range that fits wins, so the order matters twice.
  // 360500700 fits 360500681 to 360500831 as well as the wider 360500000 to 360599999, and takes
  // the earlier place because the narrow range stands first.
  int32_t first, last;
} ITEM_GROUPS[]{
    {354000000, 354999999},
    {Define::CHARACTER_ID_DEFINITION_MIN, Define::CHARACTER_ID_DEFINITION_MAX},
    {360400000, 360499999},
    {361700000, 361799999},
    {361800000, 361899999},
    {360500681, 360500831},
    {360200000, 360299999},
    {360900000, 360999999},
    {Define::EQUIPMENT_ID_MIN, Define::EQUIPMENT_ID_MAX},
    {360800000, 360899999},
    {360500000, 360599999},
    {360600000, 360699999},
    {Define::COACH_ID_MIN, Define::COACH_ID_MAX},
    {Define::MANAGER_ID_MIN, Define::MANAGER_ID_MAX},
    {Define::TACTICS_ID_MIN, Define::TACTICS_ID_MAX},
    {Define::FORMATION_ID_MIN, Define::FORMATION_ID_MAX},
    {Define::STICKER_ID_MIN, Define::STICKER_ID_MAX},
    {Define::DIORAMA_ID_MIN, Define::DIORAMA_ID_MAX},
    {Define::HOME_BACK_GROUND_ID_MIN, Define::HOME_BACK_GROUND_ID_MAX},
    {Define::STAMP_ID_MIN, Define::STAMP_ID_MAX},
    {Define::ITEM_ID_EXPRESS_TICKET, Define::ITEM_ID_EXPRESS_TICKET},
    {Define::ITEM_ID_CHANCE_GAME_TICKET, Define::ITEM_ID_CHANCE_GAME_TICKET},
    {Define::BOOST_ITEM_ID_MIN, Define::BOOST_ITEM_ID_MAX},
};
// Looked up before the ranges, so these end up behind everything else even if a range holds their
// number.
constexpr int32_t LAST_ITEMS[]{Define::ITEM_ID_CHAGED_GAME_MONEY, Define::ITEM_ID_FREE_GAME_MONEY, Define::ITEM_ID_STAMINA,
                               Define::ITEM_ID_POINT};

/// -1 for what is not shown.
int64_t GetItemGroup(int32_t ID) {
  // There are 23 ranges, so they give the groups 0 to 22. A shown item without a range gets 23,
  // and the last items get 24 to 27.
  if (const auto last = std::ranges::find(LAST_ITEMS, ID); last != std::end(LAST_ITEMS))
    return std::ssize(ITEM_GROUPS) + 1 + (last - std::begin(LAST_ITEMS));
  const auto group = std::ranges::find_if(ITEM_GROUPS, [ID](const auto& kind) { return kind.first <= ID && ID <= kind.last; });
  // Hidden are numbers from 360000000 to 369999999 that no range covers, except those starting
  // with 3603. With no range for it, 362000123 gives 36 and 3620 and is hidden, while 360300001
  // gives 3603 and is shown in group 23.
  const bool hidden = group == std::end(ITEM_GROUPS) && ID / 10'000'000 == 36 && ID / 100'000 != 3603;
  return hidden ? -1 : group - std::begin(ITEM_GROUPS);
}
}  // namespace

void RankingRewardDisp::SortItems(std::vector<Item>& items) {
  // Hidden items have to go first, since their -1 would otherwise sort them to the front.
  std::erase_if(items, [](const Item& item) { return GetItemGroup(item.ID) == -1; });
  // Within the group of characters the negated number puts the higher one first: 9 before 5, as -9
  // is below -5. Other items tie at 0 within their group and keep the order they came in, thanks
  // to the stable sort.
  std::ranges::stable_sort(items, {}, [](const Item& item) {
    // The newest characters first.
    return std::pair(GetItemGroup(item.ID), Reward::GetType(item.ID) == Reward::Type::Character ? -item.ID : 0);
  });
}

void RankingRewardDisp::OnAwake() {
  SubScreen::OnAwake();
  SetName("RankingBattleRewardDisp");
  SetFooterButtons({Footer::Button::Back});
}

// Asked once for loading and again for building the sprite, so both calls must give the same name.
const char* RankingRewardDisp::Layout() const { return f_levels.exist() ? PANEL_LEVELS : PANEL; }

void RankingRewardDisp::OnLoad() { resourceLoader()->LoadRsPrefab({Layout(), ROW}, this); }

void RankingRewardDisp::OnMenuSpriteSet() {
  // Null until here, which is why `OnUpdate` tests it before it touches the head.
  f_rewardSprite = SetData(Layout(), 0, 1);
  // Some rank only.
  const bool points = f_ranking->info->scoreRewardEnabled;
  // Without rewards for points their tab is hidden and the screen starts with the ranks. Otherwise
  // it starts with the points.
  f_rewardSprite->SetShown(points, TAB_POINTS);
  ShowRewards(!points);
  Open();
}

void RankingRewardDisp::OnUpdate() {
  SubScreen::OnUpdate();
  if (f_rewardSprite != nullptr && f_open != f_ranking->IsOpening()) ShowHead();
}

/// In a score attack only the best match gives a place, but all of them together earn these.
int32_t RankingRewardDisp::GetPoints() const {
  if (!f_levels.exist()) return f_ranking->score;
  // The record is looked up by the ranking now selected, so it follows a change of level. Without
  // a record the player has 0 points.
  const auto* record = Work().serverSaveData->rankingRecordDictionary.Find(f_ranking->ID);
  return record == nullptr ? 0 : (*record)->numAcquiredPoints.value();
}

void RankingRewardDisp::ShowHead() {
  using Banner = RankingInfo::BannerType;
  // Remembering the state here keeps `OnUpdate` from redrawing the head until it changes again.
  f_open = f_ranking->IsOpening();
  const std::string banner = "Textures/" + f_ranking->info->bannerTextureNames[f_open ? Banner::EventStart : Banner::EventEnd];
  SetPicture(*f_rewardSprite, banner, "texture_banner");
  EventBoard::ShowPeriod(*f_rewardSprite, *f_ranking);
  f_rewardSprite->SetText(f_ranking->rank < 1 ? "-" : engine::ToText(f_ranking->rank), "text_ranking");
  f_rewardSprite->SetText(FormatText("{0:#,0}", GetPoints()), "text_point");
}

void RankingRewardDisp::ShowRewards(bool nowRankingReward) {
  f_nowRankingReward = nowRankingReward;
  // Points go along to another level, and what they have earned there as well.
  if (!nowRankingReward) f_levels.PressJoined();
  // If no ranking is found for the chosen level, the former one stays. What follows reads
  // `f_ranking`, so the switch has to come before the head and the list.
  if (const auto ranking = Ranking::Find(f_levels.rankingID())) f_ranking = ranking;
  ShowHead();
  TakeBars(Data::GetText(nowRankingReward ? "RANKING_REWARD_TITLE_RANK" : "RANKING_REWARD_TITLE_POINT", true));
  f_rewards.clear();
  if (nowRankingReward) {
    for (const Ranking::RankReward& band : f_ranking->rankRewardList) {
      // `highRank` is the smaller number, and a `lowRank` of -1 leaves the band open at the end.
      // Rank 30 lies in a band from 11 to 50. Rank 0, which the head shows as "-", lies in no band
      // that starts at 1.
      const bool own = f_ranking->rank >= band.highRank && (band.lowRank == -1 || f_ranking->rank <= band.lowRank);
      const std::string_view places = band.lowRank == -1              ? "RANKING_REWARD_PLACES_FROM"
                                      : band.lowRank == band.highRank ? "RANKING_REWARD_PLACE"
                                                                      : "RANKING_REWARD_PLACES";
      f_rewards.push_back(
          {.title = FormatText(Data::GetText(places, true), band.highRank, band.lowRank), .items = band.itemList, .own = own});
    }
  } else {
    // Sorted as a copy, by rising score. The search for the next reward below relies on that
    // order.
    auto rewards = f_ranking->scoreRewardInfoList;
    std::ranges::stable_sort(rewards, {}, &RankingScoreRewardInfo::score);
    for (const RankingScoreRewardInfo& reward : rewards) {
      RankingBattleItemList& entry = f_rewards.emplace_back(
          RankingBattleItemList{.title = FormatText(Data::GetText("RANKING_REWARD_POINT", true), reward.score)});
      for (const auto& item : reward.items)
        if (item.ID > 0 && item.num >= 0) entry.items.push_back({item.ID, item.num});
      // Measured by `lastUpdatedScore`, not by the points in the head, so the two can differ.
      // Without an entity nothing counts as received.
      entry.received = f_ranking->rankingEntity != nullptr && f_ranking->rankingEntity->lastUpdatedScore >= reward.score;
    }
    // As the scores rise, the received rewards come first. With 100, 200 and 300 and a last score
    // of 250, the search stops at 300 and the row of 200 becomes the player's own. If nothing is
    // received, or the list is empty, the search stops at the beginning and no row is marked. If
    // everything is received, the last row is.
    const auto next = std::ranges::find(f_rewards, false, &RankingBattleItemList::received);
    if (next != f_rewards.begin()) std::prev(next)->own = true;
  }
  for (RankingBattleItemList& reward : f_rewards) SortItems(reward.items);
  // The empty text clears what the tab of the ranks may have written before.
  f_rewardSprite->SetText(nowRankingReward ? Data::GetText("RANKING_REWARD_MESSAGE_RANK", true) : std::string(),
                          "text_reward_message");
  f_levels.Show(*f_rewardSprite, !nowRankingReward);
  f_rewardSprite->SetShown(!nowRankingReward, {"selected", TAB_POINTS});
  f_rewardSprite->SetShown(nowRankingReward, {"selected", TAB_RANKS});
  // `f_rewards` must be complete and sorted by now, because `OnScrolling` fills the rows from it.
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
  // The player's chosen sticker marks the own row, unless there is no data for its number.
  const int32_t stickerID = Work().serverSaveData->profile->selectedStickerID;
  const bool sealed = reward.own && Data::GetStickerInfo(stickerID) != nullptr;
  row->SetShown(sealed, "texture_sticker");
  if (sealed) {
    SetPicture(*row, IconOf(stickerID), "texture_sticker");
  }
  // A row has two sets of buttons, and both are set on each pass so that nothing remains of a
  // reward shown there earlier. Seven items use `button_small_0` to `button_small_6` and hide the
  // large set; three use `button_item_0` to `button_item_2`. Items beyond the tenth get no button.
  const bool small = std::ssize(reward.items) > LARGE_ITEMS_MAX;
  for (int32_t i = 0; i < ITEM_PARTS_MAX; ++i) {
    const std::string number = engine::ToText(i), button = std::string(small ? BUTTON_SMALL : BUTTON_ITEM) + number;
    const bool shown = i < std::ssize(reward.items);
    row->SetShown(shown && small, std::string(BUTTON_SMALL) + number);
    if (i < LARGE_ITEMS_MAX) row->SetShown(shown && !small, std::string(BUTTON_ITEM) + number);
    if (!shown) continue;
    const auto& item = reward.items[static_cast<size_t>(i)];
    SetPicture(*row, Reward::GetIconTextureFullName(item.ID, Define::TextureSize::X128), {"texture_item", button});
    row->SetText(item.num > 1 ? FormatText("×{0:N0}", item.num) : std::string(), {"text_reward", button});
  }
}

void RankingRewardDisp::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  if (f_levels.Press(buttonName)) ShowRewards(f_nowRankingReward);
  // A press on the tab already shown changes nothing, so the list keeps its scroll position.
  if ((buttonName == TAB_POINTS || buttonName == TAB_RANKS) && (buttonName == TAB_RANKS) != f_nowRankingReward)
    ShowRewards(!f_nowRankingReward);
}

void RankingRewardDisp::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t) {
  const std::string_view stem = buttonName.starts_with(BUTTON_SMALL) ? BUTTON_SMALL : BUTTON_ITEM;
  if (itemIndex < 0 || itemIndex >= std::ssize(f_rewards) || !buttonName.starts_with(stem) || GetNumChildMenus() > 0) return;
  const auto& items = f_rewards[static_cast<size_t>(itemIndex)].items;
  // The rest of the name is the index into the sorted items: `button_small_3` opens the fourth. A
  // rest that is no number, or one past the items, is ignored.
  const auto item = engine::ParseNumber<size_t>(buttonName.substr(stem.size()));
  if (!item || *item >= items.size()) return;
  // Comes after the last early return, since the buttons are enabled again in `OnChildMenuExited`,
  // once a child menu has closed.
  DisableAllButton();
  const int32_t ID = items[*item].ID;
  if (Reward::GetType(ID) == Reward::Type::Character) CreateChildMenu(AddTask(CharacterDetail::AtBest(ID)), CHILD_DETAIL_CARD);
  else CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(ID)), CHILD_DETAIL_REWARD);
}

void RankingRewardDisp::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
}

void RankingRewardDisp::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (button == Footer::Button::Back && GetNumChildMenus() == 0) Leave(0);
}

}  // namespace Orvane

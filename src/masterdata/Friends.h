/*
 * Describes friend battle rules, friend limits by level and rewards for invited friends. Rows are
 * read as they are, except that a rule's text is completed when it is first asked for.
 */
#pragma once

#include "masterdata/Rewards.h"

namespace Orvane {

struct FriendBattleRuleInfo : Table<FriendBattleRuleInfo> {
  TABLE(143, FriendBattleRuleInfo, Common, "friend_battle_rule_info", mutable GetFriendBattleRuleInfo[ID],
        GetFriendBattleRuleInfoList)
  static constexpr int PARAM_NUM = 5;

  // Not const: the first call overwrites text itself, so reading the field directly before that
  // shows the raw form.
  const std::string& GetReplacedText();

  COLUMN(ID) int32_t ID = 0;
  COLUMN(TEXT) std::string text;
  COLUMN(CATEGORY) Define::FriendBattleRuleCategory category{};
  COLUMN(RULE) Define::FriendBattleRule rule{};
  COLUMN(TYPE_PARAM) std::array<int32_t, PARAM_NUM> typeParams{};
  // Guards against a second replacement, which would treat inserted values as part of the
  // template.
  bool textReplaced = false;
};

struct FriendLimitInfo : Table<FriendLimitInfo> {
  // Keyed by level, as the rows have no ID.
  TABLE(141, FriendLimitInfo, Important, "friend_limit_info", GetFriendLimitInfo[level], GetFriendLimitInfoList)
  int32_t Key() const { return level; }

  COLUMN(LEVEL) int32_t level = 0;
  COLUMN(NUM) int32_t num = 0;
  COLUMN(PRESENT_NUM) int32_t numPresents = 0;
  static constexpr int32_t stageID = -1;
};

/// What a number of invited friends who stay earns.
struct FriendSupportRewardInfo : Table<FriendSupportRewardInfo> {
  TABLE(144, FriendSupportRewardInfo, Common, "friend_support_reward_info", GetFriendSupportRewardInfoList,
        GetFriendSupportRewardInfoList[supportNum...])
  static constexpr int REWARD_ITEM_NUM = 5;
  using RewardItem = DataInfo::Item;

  // The number of friends is the key, so each number can have one row.
  int32_t Key() const { return supportNum; }

  COLUMN(SUPPORT_NUM) int32_t supportNum = 0;
  COLUMN(REWARD, ID) COLUMN(REWARD_NUM, num) COLUMN(REWARD_ACHIEVEMENT_KEY, achievementKey)
  std::array<RewardItem, REWARD_ITEM_NUM> rewardItems;
};

}  // namespace Orvane

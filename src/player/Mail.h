#pragma once

#include "player/MailEntities.h"
#include "player/Reward.h"

#include <optional>
#include <string>
#include <string_view>

namespace Orvane {

/// A reward that the backend hands out itself, by its key; the mail that announces it is worded by these numbers.
struct AchievementClaim {
  std::string achievementKey;
  RewardRoute route{};
  Define::MailType mailType{};
  MailTextParams textParams{};
};

/// Sends to the present box what the player is given but cannot, or should not, take at once. Most rewards may have a key in
/// the master data: then there is no mail, and the caller claims it from the backend. Whoever sends a mail saves.
struct Mail {
  using Claim = std::optional<AchievementClaim>;

  static Claim CreateStageFirstClearReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t stageID,
                                           Define::DifficultyLevel level);
  static void CreateStageAchievementReward(int32_t itemID, int32_t numItems, int32_t stageID, Define::DifficultyLevel level,
                                           int32_t achievementID);
  static Claim CreateStageAchievementCompleteReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t stageID,
                                                    Define::DifficultyLevel level);
  static void CreateExceededDropItem(int32_t itemID, int32_t numItems, int32_t stageID, Define::DifficultyLevel level);
  static void CreateExceededStageTypeIsItem(int32_t itemID, int32_t numItems, int32_t stageID, Define::DifficultyLevel level);
  static Claim CreateLoginBonus(std::string_view key, int32_t itemID, int32_t numItems, int32_t loginBonusID, int32_t day);
  static Claim CreateQ7iD(std::string_view key, int32_t itemID, int32_t numItems, int32_t statusPoint);
  static Claim CreateChanceGame(std::string_view key, int32_t itemID, int32_t numItems);
  static void CreateClubGift(int32_t itemID, int32_t numItems);
  static Claim CreateRankingScoreReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t rankingID, int32_t score);
  static Claim CreateBeginnersGuideReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t missionID);
  static Claim CreateBeginnersGuideSheetReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t missionID);
  static Claim CreateEventCardMissonReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t missionID);
  static Claim CreateEventCardMissionSheetReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t missionID);
  static void CreatePowerUpBoard(int32_t itemID, int32_t numItems);
  static void CreateCharacterLimitBreakMaxConvertedItem(int32_t itemID, int32_t numItems, RewardRoute route);
  static Claim CreatePreregisterReward(std::string_view key, int32_t itemID, int32_t numItems);
  static Claim CreateApology(std::string_view key, int32_t itemID, int32_t numItems, int32_t eventID);
  static void CreateApologyOfTeamStory(int32_t itemID, int32_t numItems, int32_t areaID, int32_t stageID,
                                       Define::DifficultyLevel level);
  static void CreateExceededShopItem(int32_t itemID, int32_t numItems, int32_t shopID, int32_t shopItemID);
  static void CreateDuplicateSecretBookByCharacterRarityUp(int32_t itemID, int32_t numItems, int32_t characterID,
                                                           Define::Rarity rarity);
  static void CreateGachaItem(int32_t itemID, int32_t numItems, int32_t gachaID);
  static void CreateApologyOfStoryMap(int32_t itemID, int32_t numItems, int32_t stageID, Define::DifficultyLevel level);
  static Claim CreateLeagueSupportReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t leagueID);
  static Claim CreateFriendSupportReward(std::string_view key, int32_t itemID, int32_t numItems, int32_t numInvitedFriends);
  static void CreateExceededFriendPresent(int32_t itemID, int32_t numItems);

  /// The story and the pick-up stages exist at several levels, which their mails name.
  static bool IsNeedStageDifficultyLevel(int32_t stageID);
  /// Such a mail waits for ever; the others go after a month.
  static bool IsIndefinitely(Define::MailType mailType, int32_t itemID);
};

/// Where many rewards are taken with one touch, some stay behind.
struct MultipleReceive {
  enum class Type : int32_t { Mail, Mission };

  static bool CanReceived(Type type, int32_t itemID);
};

}  // namespace Orvane

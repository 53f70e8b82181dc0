#pragma once

#include "framework/DefineTypes.h"

#include <cstdint>
#include <string>

namespace Orvane {

enum class RewardType : int32_t {
  None = -1, Character, Coach, Formation, HomeBackGround, Item, Manager, Sticker, Tactics, Stamp, CharacterBase, Diorama
};

/// Where a reward came from. Mails keep the number.
enum class RewardRoute : int32_t {
  Inventory = -1, Debug, Init, LoginBonus, ChanceGame, Shop, StageDropCharacter, StageDrop, StageFirstClear,
  StageAchivementClear, StageAchivementComplate, StageSpecial, StageVictiory, StageSkillEffect, StageTypeIsItem, Mail,
  Gacha, Mission, PowerUpBoard, Q7iD, ClubGift, GameResult, CharacterStrengthening, CharacterRarityUp,
  PlayStageOfTrekkal, PlayStageOfDayOfWeek, PlayStageOfPickUp, PlayStageOfStadium, PlayStageOfRanking,
  EquipmentStrengtheing, RankingScoreReward, BeginnersGuide, RankingBossCall, FriendStaminaPresent, GameCancel,
  PreregisterRewardGet, GameGiveUp, ExceededDropItem, Apology, PlayStageOfTrainingGround, TrainingGroundChallengeAdd,
  TrainingGroundChallengeInit, ExceededStageTypeIsItem, ExceededShopItem, LeagueSupportReward, Recycle,
  FriendSupportReward, GameSkip, ProvisionalContract
};

/// Everything that a player can be given has an ID of nine digits.
struct Reward {
  using Type = RewardType;
  using Route = RewardRoute;

  /// The first two digits tell it.
  static Type GetType(int32_t ID);
  /// As it is shown to the player.
  static std::string GetName(int32_t ID);
  /// Empty without a picture. Characters have one of 256 pixels alone.
  static std::string GetIconTextureFullName(int32_t ID, Define::TextureSize textureSize);

  /// Gives it to the player, as much as fits. Whoever has given something calls `UpdatePlayerData`, and saves.
  static void Add(Route route, int32_t ID, int32_t num);
  static void UpdatePlayerData();
};

}  // namespace Orvane

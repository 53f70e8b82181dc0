#pragma once

#include "framework/DefineTypes.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Orvane {

class TrophyEntity;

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

/// Kinds of items, by what counts them.
enum class RewardItemType : int32_t {
  None = -1, Point, Stamina, FreeGameMoney, ChargedGameMoney, Equipment, BoostItem, Other, Ranking, GachaTicket, Trophy,
  TrainingGround, StrongEnemy, Recycle
};

/// Everything that a player can be given has an ID of nine digits. What is given and taken changes the player's entities at
/// once, and goes along with the next save.
struct Reward {
  using Type = RewardType;
  using ItemType = RewardItemType;
  using Route = RewardRoute;

  /// What a character turned into that the player could not use any more. It waits in the present box.
  struct ConvertedItem {
    int32_t ID = -1;
    int32_t num = 0;
  };
  using ConvertedItems = std::vector<ConvertedItem>;

  /// The first two digits tell it.
  static Type GetType(int32_t ID);
  static ItemType GetItemType(int32_t ID);
  static bool IsSecretBook(int32_t ID);
  /// As it is shown to the player.
  static std::string GetName(int32_t ID);
  static std::string GetDetail(int32_t ID);
  /// Empty without a picture. Characters have one of 256 pixels alone.
  static std::string GetIconTextureFullName(int32_t ID, Define::TextureSize textureSize);

  static int32_t GetNumPossessions(int32_t ID);
  /// What still fits of that many.
  static int32_t GetCanAddCount(int32_t ID, int32_t num);
  static bool CanAdd(int32_t ID, int32_t num) { return GetCanAddCount(ID, num) >= num; }
  static bool CanConsume(int32_t ID, int32_t num);
  /// Trophies count for the stadium, or for the ranking that names them.
  static std::shared_ptr<TrophyEntity> GetTrophyEntity(int32_t trophyID);
  static int32_t TrophyIDToRankingID(int32_t trophyID);

  /// Coins and gacha tickets: the backend counts them, and nothing here can give or take any.
  static bool IsHeldByBackend(int32_t ID);
  /// Gives as much as fits; who must not lose the rest sends it to the present box (`Mail`). Boosts begin
  /// to work, once however many there are. An event lends characters for as long as it lasts.
  static ConvertedItems Add(Route route, int32_t ID, int32_t num, int32_t eventID = -1);
  /// Items alone can be taken. A piece of equipment is named by its unique ID.
  static bool Consume(Route route, int32_t ID, int32_t num, int64_t uniqueID = -1);
};

/// The picture of whatever a player can get, as most screens show it. Empty without one.
inline std::string IconOf(int32_t ID) { return Reward::GetIconTextureFullName(ID, Define::TextureSize::X256); }

}  // namespace Orvane

#pragma once

#include "engine/EnumArray.h"
#include "engine/OrderedMap.h"
#include "masterdata/Characters.h"
#include "match/core/ContestTraits.h"
#include "player/Entity.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace Orvane {

class BoardEntity;
class CharacterEntity;
class CharacterStatus;
class EquipmentEntity;
enum class RewardRoute : int32_t;
struct FriendBattleRuleInfo;
struct LevelUpParamInfo;
struct LimitBreakUpInfo;
struct SpecialMoveInfo;
struct StageInfo;

/// GP to SP hold the points themselves, the others the experience from which counts follow.
enum class StrengtheningEXPType : int32_t { GP, TP, KP, SP, Kick, Dribble, Block, Catch, Num };
using StrengtheningExps = engine::EnumArray<StrengtheningEXPType, int32_t>;
/// The rarity of each bond partner, -1 for one that is not there.
using KizunaRanks = std::array<int32_t, Define::KIZUNA_CHARACTER_NUM>;
using SkillFlags = std::array<int32_t, Define::CHARACTER_SKILL_FLAG_NUM>;
using CharacterDictionary = engine::OrderedMap<int32_t, std::shared_ptr<CharacterEntity>>;
using BoardDictionary = engine::OrderedMap<int32_t, std::shared_ptr<BoardEntity>>;
/// Entries may be null.
using TeamMembers = std::span<const std::shared_ptr<CharacterEntity>>;

inline constexpr int32_t SPECIAL_MOVE_SLOT_NUM = 2;

/// What a new entity has grown to already. Members of the computer's teams take most of it from their master record.
struct CharacterGrowth {
  int32_t rarity = 0, exp = 0, levelCap = 0, limitBreakExp = 0, numFans = 0;
  std::optional<SkillFlags> skillFlags;
  std::optional<StrengtheningExps> strengtheningExps;
  std::optional<std::array<int32_t, SPECIAL_MOVE_SLOT_NUM>> specialMoveIDs, specialMoveLimitBreakExps, specialMoveGrades;
  KizunaRanks kizunaRanks{-1, -1, -1, -1, -1};
  std::array<std::shared_ptr<EquipmentEntity>, 2> equipmentEntities;
};

/// One soccer character: the player's own, one of another player's team, or one of the computer's. What it has grown to
/// is saved; its levels and its worth follow from that.
class CharacterEntity final : public TrackedEntity<CharacterEntity>, public std::enable_shared_from_this<CharacterEntity> {
 public:
  /// `None` is made from a master ID alone, `MultiBattle` belongs to another player's published team.
  enum class PlayerDataType : int32_t { None, Mine, MultiBattle, Enemy };
  enum class FlagType : int32_t { FilterHide, ProvisionalContract };

  static constexpr int32_t POWERSYNC_STRENGTH_DIV_COUNT = 30;

  /// A slot for a special move, or an override move that team-mates make possible.
  class SpecialMove {
   public:
    enum class CorrectionType : int32_t { Skill, SpecialSkill, PowerUpBoard, Num };
    using Rates = engine::EnumArray<CorrectionType, int32_t>;

    /// Only changes of a registered move are saved with its character.
    SpecialMove(CharacterEntity* parentCharacter, bool registered);
    SpecialMove(CharacterEntity* parentCharacter, bool registered, int32_t ID, int32_t limitBreakCount, int32_t grade);
    /// The experience stays.
    void Init(int32_t ID);

    /// -1: empty.
    int32_t ID() const { return f_ID; }
    void SetID(int32_t ID);
    int32_t limitBreakExp() const { return f_limitBreakExp; }
    void SetLimitBreakExp(int32_t limitBreakExp);
    int32_t maxLimitBreakExp() const { return f_limitBreakExp.maxValue; }
    int32_t limitBreakCount() const { return f_limitBreakCount; }
    void SetLimitBreakCount(int32_t limitBreakCount);
    /// Gives it the experience that the count takes.
    void SetNumLimitBreaks(int32_t limitBreakCount);
    void AddLimitBreakExp(int32_t limitBreakExp, RewardRoute route, bool logSendEnabled);

    /// A count of -1 is the present one.
    int32_t CalcPower(int32_t limitBreakCount = -1) const;
    int32_t CalcCost(int32_t limitBreakCount = -1) const;
    static int32_t CalcPower(const SpecialMoveInfo* info, int32_t limitBreakCount, int32_t rate);
    static int32_t CalcCost(const SpecialMoveInfo* info, int32_t limitBreakCount, int32_t rate);
    static int32_t ToNumLimitBreaks(Define::SpecialMoveRarity rarity, int32_t limitBreakExp);
    static int32_t ToLimitBreakExp(Define::SpecialMoveRarity rarity, int32_t limitBreakCount);

    /// The members of an override move but its holder.
    std::vector<std::shared_ptr<CharacterEntity>> SearchOverridePartnerCharacters() const;
    /// Counts the step points of all members, the weaker ones for less.
    int32_t CalcTotalStepPointMainOfOverrideCharacter() const;

    /// Null once the character has gone.
    CharacterEntity* parentCharacter() const { return f_parentCharacter == nullptr ? nullptr : *f_parentCharacter; }
    void SetParentCharacter(const CharacterEntity* parentCharacter);
    /// Changes no longer count for the character.
    void Unregister();

    const SpecialMoveInfo* info = nullptr;
    TrackedInt grade;
    /// Corrections in percent.
    Rates powerRates, totalPowerRates, TPCostRates;
    /// Who takes part with the user, found by the match.
    std::vector<std::weak_ptr<CharacterEntity>> partnerCharacterEntityList;
    /// Who forms an override move, the holder first, and the move that each brings.
    std::vector<std::weak_ptr<CharacterEntity>> overrideCharacterEntityList;
    std::vector<std::weak_ptr<SpecialMove>> overrideSpecialMoveList;

    TRACKED_FIELDS(f_ID, f_limitBreakExp, grade)

   private:
    std::shared_ptr<CharacterEntity* const> f_parentCharacter;
    TrackedInt f_ID, f_limitBreakExp;
    int32_t f_limitBreakCount = 0;
  };
  using SpecialMoves = std::array<std::shared_ptr<SpecialMove>, SPECIAL_MOVE_SLOT_NUM>;

  /// Further copies of the character that the player keeps, of one kind.
  struct Stock {
    explicit Stock(Entity* parentEntity) : ID(parentEntity), num(parentEntity, {.min = 0, .max = 10}) {}
    TRACKED_FIELDS(ID, num)

    TrackedInt ID;
    TrackedInt num;
  };
  using StockDictionary = engine::OrderedMap<int32_t, std::shared_ptr<Stock>>;

  /// A rule of friend battles: everybody stands at the same level.
  struct LevelForceParam {
    void Setup(const FriendBattleRuleInfo& ruleInfo);

    int32_t Level = 0;
    Define::Rarity Rarity{};
    int32_t LimitBreak = 0;
    int32_t SpecialMoveLevel = 0;
  };

  explicit CharacterEntity(int32_t ID, const CharacterGrowth& growth = {}, PlayerDataType playerDataType = PlayerDataType::None);
  ~CharacterEntity() override;
  /// For previews: stands in no table.
  std::shared_ptr<CharacterEntity> CreateCopy() const;
  /// For a member of the computer's teams that was made before its master record was loaded.
  void SetupFixationCharacterInfo();

  const PlayerDataType playerDataType;
  TrackedInt numFans{this, {.min = 0, .max = Define::CHARACTER_FAN_MAX}};
  /// A flag for each slot of the skill list. `EnableSkill` also lets the skill act.
  TrackedFlags<Define::CHARACTER_SKILL_FLAG_NUM> skillFlags{this};
  TrackedBool favorite{this};
  /// Unix time of the first and the last time that the character was got.
  TrackedLong createDate{this}, latestAcquisitionDate{this};
  TrackedBool brandNew{this};
  TrackedFlags<Define::CHARACTER_FLAG_NUM> flags{this};
  /// -1 without one.
  TrackedInt provisionalContractEventID{this, {.min = -1}};
  /// Came on as a substitute.
  bool memberChanged = false;
  int32_t numNearKizunaCharacters = 0;

  int32_t ID() const { return f_ID; }
  void SetID(int32_t ID);
  /// Null for an unknown ID.
  CharacterInfo* info() const { return f_info; }
  CharacterStatus& status() const { return *f_status; }

  // In this order: each sets the bounds of the next.
  Define::Rarity rarity() const { return static_cast<Define::Rarity>(f_rarity.value()); }
  void SetRarity(Define::Rarity rarity);
  int32_t levelCap() const { return f_levelCap; }
  void SetLevelCap(int32_t levelCap);
  int32_t exp() const { return f_exp; }
  void SetExp(int32_t exp);
  int32_t maxExp() const { return f_exp.maxValue; }
  int32_t level() const { return f_level; }
  void SetLevel(int32_t level);
  int32_t maxLevel() const { return f_maxLevel; }
  void SetMaxLevel(int32_t maxLevel) { f_maxLevel = maxLevel; }
  int32_t limitBreakExp() const { return f_limitBreakExp; }
  void SetLimitBreakExp(int32_t limitBreakExp);
  int32_t maxLimitBreakExp() const { return f_limitBreakExp.maxValue; }
  int32_t limitBreakCount() const { return f_limitBreakCount; }
  void SetLimitBreakCount(int32_t limitBreakCount);

  static int32_t GetMinimumLevelCap(Define::Rarity rarity, int32_t level);
  static int32_t ToExp(Define::Rarity rarity, int32_t level);
  static int32_t ToLimitBreakExp(Define::Rarity rarity, int32_t limitBreakCount);
  static int32_t ToNumLimitBreaks(Define::Rarity rarity, int32_t limitBreakExp);
  static int32_t ToStrengtheningExp(StrengtheningEXPType type, int32_t strengtheningValue);

  // Growth of the player's own characters. Others ignore it.
  void AddExp(int32_t exp, RewardRoute route, bool logSendEnabled);
  void AddLimitBreakExp(int32_t limitBreakExp, RewardRoute route, bool logSendEnabled);
  /// Starts again at the first level.
  void IncreaseRarity(Define::Rarity rarity, RewardRoute route, bool logSendEnabled);
  void IncreaseLevelCap(int32_t levelCap, RewardRoute route, bool logSendEnabled);
  void AddStrengtheningExps(StrengtheningEXPType type, int32_t exp, RewardRoute route, bool logSendEnabled);
  void LearnSpecialMove(int32_t specialMoveID, int32_t specialMoveIndex, RewardRoute route, bool logSendEnabled);

  int32_t GetStrengtheningExps(StrengtheningEXPType type) const { return f_strengtheningExps[static_cast<size_t>(type)]; }
  StrengtheningExps GetStrengtheningExps() const;
  void SetStrengtheningExps(StrengtheningEXPType type, int32_t exp);
  /// Within the limit of the rarity. The character's worth stays until it is worked out again.
  void SetStrengtheningExpValue(StrengtheningEXPType type, int32_t exp);

  void EnableSkill(int32_t index);
  void DisableSkill(int32_t index);
  bool IsSkllEnabled(int32_t index) const { return skillFlags.IsSet(index); }
  bool IsSkllEnabledByID(int32_t ID) const;
  SkillFlags SkillFlagsToArray() const;
  void EnableFlag(FlagType flagType) { flags.Set(+flagType, true); }
  void DisableFlag(FlagType flagType) { flags.Set(+flagType, false); }
  bool IsFlagEnabled(FlagType flagType) const { return flags.IsSet(+flagType); }

  void AddStock(int32_t characterID, int32_t num);
  void ConsumeStock(int32_t characterID, int32_t num);
  std::shared_ptr<Stock> GetStock(Define::Rarity rarity) const;
  StockDictionary& GetStockDictionary() { return f_stockDictionary; }
  /// Whether the player has what the next rarity takes.
  bool CanEvolution() const;

  const SpecialMoves& specialMoves() const { return f_specialMoves; }
  std::shared_ptr<SpecialMove> GetSpecialMove(int32_t specialMoveID) const;

  bool CanEquip(int32_t equipmentID) const;
  const std::shared_ptr<EquipmentEntity>& GetEquipmentEntity(int32_t part) const { return f_equipmentEntities.at(part); }
  void SetEquipmentEntity(int32_t part, std::shared_ptr<EquipmentEntity> equipment);
  /// All that worn equipment does now. Whoever asks what it gives asks here: a piece that its wearer cannot use does nothing.
  EquipmentEffects GetEquipmentEffects() const;
  int32_t GetEquipmentValue(Define::EquipmentEffectType effectType, int32_t typeArgument) const;

  const KizunaRanks& kizunaRanks() const { return f_kizunaRanks; }
  /// From the partners that the player has.
  void UpdateKizunaCorrection();
  void UpdateKizunaCorrection(int32_t fiexedKizunaRank);
  void UpdateKizunaCorrection(const KizunaRanks& kizunaRanks);
  /// Tells those who have a bond with this character.
  void UpdateKizunaCorrectionOfKizunaPartner() const;
  void ResetKizunaStatus();

  /// The boards belong to the player or to the team's owner.
  void SetPowerUpBoardDictionary(const std::shared_ptr<BoardDictionary>& boardEntityDictionary) {
    f_boardEntityDictionary = boardEntityDictionary;
  }
  std::shared_ptr<BoardDictionary> GetPowerUpBoardDictionary() const { return f_boardEntityDictionary.lock(); }
  void UpdatePowerUpBoardCorrection();

  // What the team gives.
  /// Where the character plays; `None` on the bench and outside of teams.
  Define::FieldPosition placementFieldPosition() const { return f_placementFieldPosition; }
  void SetPlacementFieldPosition(Define::FieldPosition placementFieldPosition);
  /// Finds the override moves that the members make possible, and lets skills that look at the team act.
  void UpdateTeamCorrection(TeamMembers teamCharacterEntities);
  void UpdateOverrideSpecialMove(TeamMembers teamCharacterEntities);
  const std::vector<std::shared_ptr<SpecialMove>>& usableOverrideSpecialMoveList() const {
    return f_usableOverrideSpecialMoveList;
  }
  void CopyTeamCorrection(const CharacterEntity& srcCharacter);
  void ResetTeamCorrection();
  void EnableSpecialSkill(int32_t eventID, const StageInfo* stageInfo, bool initParamCorrection);
  void DisableSpecialSkill();

  // Power, all in all and by where it comes from.
  static int32_t CalcTotalPower(const CharacterEntity& character);
  int32_t CalcCharacterParamInfoPower(const CharacterParamInfo* characterParamInfo) const;
  int32_t CalcLevelPower(const LevelUpParamInfo* levelUpParamInfo, bool totalParamUsed) const;
  int32_t CalcLimitBreakPower(const LimitBreakUpInfo* limitBreakUpInfo, int32_t limitBreakCount, bool totalParamUsed) const;
  int32_t CalcSpecialMovePower() const;

  // A power limit cuts the character's growth back until it is no stronger than another one times a factor; a level force
  // puts it at a given level. One of them holds at a time, and each gives back what was there before.
  /// -1 when there is nothing to cut.
  int32_t CalcPowerLimitReduceValue(const CharacterEntity* limitPowerCharacter, float magnification) const;
  bool IsCharacterPowerLimitOver(const CharacterEntity* limitPowerCharacter, float magnification) const;
  void CalcCharacterPowerLimit(const CharacterEntity* limitPowerCharacter, float magnification);
  void ResetCharacterPowerLimit();
  bool IsUsedCharacterPowerLimit() const { return f_powerLimitUsed; }
  void EnableCharacterLevelForce(const LevelForceParam& levelForceParam);
  void DisableCharacterLevelForce();
  bool IsUsedCharacterLevelForce() const { return f_levelForceUsed; }

  // For previews of what a character can become.
  void SetMaxParameter();
  bool IsMaxParameterSet() const { return f_maxParameterSet; }
  /// With all bonds and without equipment.
  void SetAllInMaxParameter();

  TRACKED_FIELDS(f_ID, f_exp, f_limitBreakExp, f_levelCap, f_rarity, numFans, skillFlags, f_specialMoves,
                 f_strengtheningExps, favorite, createDate, latestAcquisitionDate, brandNew, flags, f_stockDictionary,
                 provisionalContractEventID)

 private:
  /// The growth that a power limit or a level force has changed.
  struct SavedGrowth {
    Define::Rarity rarity{};
    int32_t levelCap = 0, exp = 0, limitBreakExp = 0;
    StrengtheningExps strengtheningExps;
    std::array<int32_t, SPECIAL_MOVE_SLOT_NUM> specialMoveExps{};
    SkillFlags skillFlags{};
  };

  void InitFixation();
  /// Opens the skills of the rarity; shuts the others if told to.
  void EnableSkillsOfRarity(bool othersDisabled);
  void CalcStrengthening();
  void UpdateEquipmentCorrection();
  bool HasOwnerTable() const;

  void ReduceSpecialMove(const CharacterEntity& limitPowerCharacter, float magnification);
  void ReduceCharacterPower(int32_t reduceValue);
  int32_t ReduceStrengthening(int32_t reduceValue);
  int32_t ReduceLimitBreak(int32_t reduceValue);
  int32_t ReduceCharacterLevel(int32_t reduceValue);
  void ReduceSpecialMoveTpOver();
  void StoreCharacterParams();
  void RestoreStrengthening();

  TrackedInt f_ID{this};
  TrackedInt f_exp{this, {.min = 0, .max = Define::CHARACTER_EXP_MAX}};
  TrackedInt f_limitBreakExp{this, {.min = 0, .max = Define::CHARACTER_LIMIT_BREAK_EXP_MAX}};
  TrackedInt f_levelCap{this, {.min = 0, .max = Define::CHARACTER_LEVEL_CAP_MAX}};
  TrackedInt f_rarity{this, {.min = +Define::Rarity::E, .max = +Define::Rarity::SSS}};
  TrackedIntArray<+StrengtheningEXPType::Num> f_strengtheningExps{this,
                                                                  {.min = 0, .max = Define::CHARACTER_STRENGTHENING_EXP_MAX}};
  SpecialMoves f_specialMoves;
  StockDictionary f_stockDictionary;

  CharacterInfo* f_info = nullptr;
  const std::unique_ptr<CharacterStatus> f_status;
  int32_t f_level = 0, f_maxLevel = 0, f_limitBreakCount = 0;
  Define::FieldPosition f_placementFieldPosition = Define::FieldPosition::None;
  std::array<std::shared_ptr<EquipmentEntity>, 2> f_equipmentEntities;
  KizunaRanks f_kizunaRanks{-1, -1, -1, -1, -1};
  std::weak_ptr<BoardDictionary> f_boardEntityDictionary;
  std::vector<std::shared_ptr<SpecialMove>> f_usableOverrideSpecialMoveList;
  bool f_maxParameterSet = false, f_powerLimitUsed = false, f_levelForceUsed = false;
  SavedGrowth f_savedGrowth;
  /// Its moves know the character by it: null from the character's end on.
  const std::shared_ptr<CharacterEntity*> f_self = std::make_shared<CharacterEntity*>(this);
};

}  // namespace Orvane

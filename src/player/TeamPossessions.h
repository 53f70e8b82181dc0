#pragma once

#include "engine/EnumArray.h"
#include "engine/OrderedMap.h"
#include "framework/Define.h"
#include "player/Entity.h"

#include <array>
#include <cstdint>
#include <memory>

namespace Orvane {

struct ClubGiftInfo;
struct CoachExpTableInfo;
struct EquipmentInfo;
struct ManagerExpTableInfo;

// What the player has to build teams from, and the bests of those teams.

class FormationEntity final : public TrackedEntity<FormationEntity> {
 public:
  explicit FormationEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, brandNew)

  TrackedInt ID;
  TrackedBool brandNew{this};
};

class TacticsEntity final : public TrackedEntity<TacticsEntity> {
 public:
  explicit TacticsEntity(int32_t ID) : ID(this, {.start = ID}) {}
  TRACKED_FIELDS(ID, brandNew)

  TrackedInt ID;
  TrackedBool brandNew{this, true};
};

/// A coach or a manager. Every further copy of one adds experience, which breaks its limits one by one.
template <class Self, class ExpTableInfo>
class StaffEntity : public TrackedEntity<Self> {
 public:
  StaffEntity(int32_t ID, int32_t limitBreakExp);
  TRACKED_FIELDS(ID, numUses, f_limitBreakExp, brandNew)

  /// The experience that the count takes.
  static int32_t CalcLimitBreakFromLimitBreakExp(int32_t limitBreakCount);
  int32_t limitBreakExp() const { return f_limitBreakExp; }
  void SetLimitBreakExp(int32_t limitBreakExp);
  void SetNumLimitBreaks(int32_t limitBreakCount) { SetLimitBreakExp(CalcLimitBreakFromLimitBreakExp(limitBreakCount)); }
  int32_t limitBreakCount() const { return f_limitBreakCount; }

  TrackedInt ID;
  /// Matches played with it.
  TrackedInt numUses{this, {.min = 0, .max = 999999999}};
  TrackedBool brandNew{this, true};

 private:
  TrackedInt f_limitBreakExp;
  int32_t f_limitBreakCount = 0;
};

class CoachEntity final : public StaffEntity<CoachEntity, CoachExpTableInfo> {
 public:
  using StaffEntity::StaffEntity;
};

class ManagerEntity final : public StaffEntity<ManagerEntity, ManagerExpTableInfo> {
 public:
  using StaffEntity::StaffEntity;
};

/// One piece of equipment; the player may have several of a kind.
class EquipmentEntity final : public TrackedEntity<EquipmentEntity> {
 public:
  /// The server has no record yet for a piece with the unique ID -1.
  EquipmentEntity(int32_t ID, int32_t limitBreakExp, int64_t uniqueID);
  TRACKED_FIELDS(uniqueID, f_ID, f_limitBreakExp, locked)

  static int32_t CalcLimitBreakFromLimitBreakExp(int32_t limitBreakCount, Define::EquipmentType equipmentType,
                                                 Define::ItemRarity rarity);
  int32_t ID() const { return f_ID; }
  void SetID(int32_t ID);
  int32_t limitBreakExp() const { return f_limitBreakExp; }
  void SetLimitBreakExp(int32_t limitBreakExp);
  void SetNumLimitBreaks(int32_t limitBreakCount);
  int32_t maxLimitBreakExp() const { return f_limitBreakExp.maxValue; }
  int32_t limitBreakCount() const { return f_limitBreakCount; }
  EquipmentInfo* info() const { return f_info; }

  TrackedLong uniqueID;
  TrackedBool locked{this};

 private:
  TrackedInt f_ID{this};
  TrackedInt f_limitBreakExp{this, {.min = 0, .max = 999999}};
  int32_t f_limitBreakCount = 0;
  EquipmentInfo* f_info = nullptr;
};

/// Gifts on their way to the player's club.
class ClubEntity final : public TrackedEntity<ClubEntity> {
 public:
  class Gift {
   public:
    explicit Gift(Entity* parentEntity) : postDate(parentEntity), expressed(parentEntity), f_ID(parentEntity, {.start = -1}) {}
    TRACKED_FIELDS(f_ID, postDate, expressed)

    /// -1: no gift.
    int32_t ID() const { return f_ID; }
    void SetID(int32_t ID);
    const ClubGiftInfo* clubGiftInfo() const { return f_clubGiftInfo; }
    bool IsArrived(int64_t unixTime) const;
    int64_t GetArrivalTime() const;

    TrackedLong postDate;
    /// There at once.
    TrackedBool expressed;

   private:
    TrackedInt f_ID;
    const ClubGiftInfo* f_clubGiftInfo = nullptr;
  };

  TRACKED_FIELDS(gifts)

  std::array<Gift, 4> gifts{Gift(this), Gift(this), Gift(this), Gift(this)};
};

/// The strongest and the best loved team that the player has had, and who was in it.
class TeamRecordEntity final : public TrackedEntity<TeamRecordEntity> {
 public:
  TRACKED_FIELDS(maxPowers, maxPowerMemberIDs, maxFans, maxFanMemberIDs, maxTrophies)

  TrackedInt maxPowers{this, {.min = 0, .max = 999999}};
  TrackedIntArray<Define::TEAM_MEMBER_NUM> maxPowerMemberIDs{this, {.start = -1}};
  TrackedInt maxFans{this, {.min = 0, .max = 99999999}};
  TrackedIntArray<Define::TEAM_MEMBER_NUM> maxFanMemberIDs{this, {.start = -1}};
  TrackedInt maxTrophies{this, {.min = 0, .max = 999999}};
};

class EquipmentRecordEntity final : public TrackedEntity<EquipmentRecordEntity> {
 public:
  /// A kind that the player has had at some time.
  struct Equipment {
    Equipment(Entity* parentEntity, int32_t ID) : ID(parentEntity, {.start = ID}) {}
    TRACKED_FIELDS(ID)

    TrackedInt ID;
  };
  using Kinds = engine::OrderedMap<int32_t, std::shared_ptr<Equipment>>;

  TRACKED_FIELDS(maxStrengthens, maxHaveKinds)

  TrackedIntArray<4> maxStrengthens{this, {.min = 0, .max = 999}};
  engine::EnumArray<Define::EquipmentType, Kinds> maxHaveKinds;
};

class CharacterRecordEntity final : public TrackedEntity<CharacterRecordEntity> {
 public:
  TRACKED_FIELDS(numStrengthenParams, numLevelUpSpecialMoves, maxSpecialMoveLevels, numRankUps, numLevelCapBreaks,
                 maxLevels, numExpItemUses)

  /// Counted by `Define::CharacterParameterType`.
  TrackedIntArray<8> numStrengthenParams{this, {.min = 0, .max = 99999999}};
  /// Counted by `Define::SpecialMoveType`.
  TrackedIntArray<4> numLevelUpSpecialMoves{this, {.min = 0, .max = 99999}};
  TrackedIntArray<4> maxSpecialMoveLevels{this, {.min = 0, .max = 999}};
  /// Counted by the rarity reached.
  TrackedIntArray<8> numRankUps{this, {.min = 0, .max = 999999}};
  TrackedInt numLevelCapBreaks{this, {.min = 0, .max = 9999999}};
  TrackedInt maxLevels{this, {.min = 0, .max = 999}};
  TrackedInt numExpItemUses{this, {.min = 0, .max = 99999}};
};

}  // namespace Orvane

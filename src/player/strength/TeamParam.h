#pragma once

#include "framework/Define.h"
#include "match/core/CharacterParam.h"
#include "match/core/Lent.h"
#include "match/core/TeamPoints.h"
#include "player/TeamEntity.h"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace Orvane {

namespace Network {
class Player;
}
class BoostItemEntity;
class ManagerEntity;
class SpecialMovePower;
enum class GameTeam : int32_t;
struct GimmickInfo;
struct StageInfo;
struct TeamClassInfo;
struct TeamColorInfo;
struct TeamInfo;

/// One side as it takes part in a match, or as a screen shows its power. A saved team of the player has the player's own
/// characters as members: who lets something act on them takes it back in the end.
class TeamParam {
 public:
  enum class Owner : int32_t { Myself, Enemy };
  /// Five on the pitch, one on the bench.
  enum class MemberCategory : int32_t { Main, Bench, All };
  /// What the power leaves out.
  enum class CharacterPowerCalcType : int32_t { Default, ExcludeAdujstMent, ExcludeTeamCorrection };
  enum class PowerSyncMode : int32_t { All, MainOnly };
  using Members = std::array<std::shared_ptr<CharacterEntity>, Define::TEAM_MEMBER_NUM>;
  using ValueType = CharacterParam::ValueType;

  static constexpr int32_t COM_ID_DEFAULT = 14000;
  static constexpr int32_t COM_ID_DEFAULT_NETWORK = 18000;
  static constexpr int32_t COM_ID_DEFAULT_IMPROVE = 21000;
  static constexpr int32_t COM_ID_STRONG_ENEMY_IMPROVE = 24000;
  static constexpr int32_t COM_ID_FIXED_ITEM_COLLECT = 25000;

  /// A saved team of the player.
  explicit TeamParam(int32_t myTeamNo);
  /// The player's selected team, or the one that the stage gives to either side.
  TeamParam(Owner owner, const StageInfo* stageInfo);
  /// Another player's team.
  TeamParam(const Network::Player& player, const StageInfo* stageInfo);
  TeamParam(const TeamParam&) = delete;

  const Owner owner;
  /// The team as it plays this match, never the saved one.
  const std::shared_ptr<TeamEntity> teamEntity;
  /// The last place is the bench; free places are null.
  Members characterEntities;
  std::shared_ptr<ManagerEntity> managerEntity;
  std::shared_ptr<CoachEntity> coachEntity;
  const TeamColorInfo* teamColorInfo = nullptr;
  /// The decisions of its computer player.
  int32_t COMID = COM_ID_DEFAULT_IMPROVE;
  std::string playerName;
  int32_t stickerID = 0;

  /// Score, TTP and flick points. They stand in the match's state while it runs.
  TeamPoints& points() { return *f_points; }
  const TeamPoints& points() const { return *f_points; }
  void LendPoints(TeamPoints& place) { f_points.LendTo(place); }
  void TakeBackPoints() { f_points.TakeBack(); }

  GameTeam GetTeam() const;

  /// Null for an ID of -1, and for a character that the player does not have.
  static std::shared_ptr<CharacterEntity> CreateCharacterEntity(int32_t characterID, Owner owner, const StageInfo* stageInfo,
                                                                Define::FieldPosition placementFieldPosition,
                                                                bool becameCaptain);
  /// False when the category has no free place.
  bool AddCharacterEntity(std::shared_ptr<CharacterEntity> characterEntity, MemberCategory memberCategory);
  std::span<const std::shared_ptr<CharacterEntity>> members(MemberCategory memberCategory) const;

  static int32_t CalcCharacterPower(const CharacterEntity* characterEntity, bool totalParamUsed,
                                    CharacterPowerCalcType characterPowerCalcType = CharacterPowerCalcType::Default);
  int32_t CalcTeamPower(MemberCategory memberCategory, bool totalParamUsed) const;
  static std::shared_ptr<CharacterEntity> FindMinPowerCharacter(TeamMembers members);
  std::shared_ptr<CharacterEntity> FindMinPowerCharacter(MemberCategory memberCategory) const {
    return FindMinPowerCharacter(members(memberCategory));
  }
  /// As strong as the limit lets it be.
  static int32_t CalcCharacterLimitPower(CharacterEntity* characterEntity, const CharacterEntity* limitPowerCharacter,
                                         float magnification, bool totalParamUsed,
                                         CharacterPowerCalcType characterPowerCalcType = CharacterPowerCalcType::Default);
  int32_t CalcPowerSyncTeamPower(MemberCategory memberCategory, bool totalParamUsed) const;
  static const TeamClassInfo* FindTeamClassInfo(int32_t teamPower);
  static int32_t FindTeamClassNumber(int32_t teamPower);

  // Sums over the members: live values, totals, or what members give to the team.
  int32_t CalcCaracterParamValueTotal(ValueType valueType) const;
  int32_t CalcMainMemberParamValueTotal(ValueType valueType) const;
  int32_t CalcGameMainMemberParamValueTotal(ValueType valueType) const;
  int32_t CalcGameMainMemberParamValueMax(ValueType valueType) const;
  int32_t CalcCaracterTotalParamValueTotal(ValueType valueType) const;
  int32_t CalcMainMemberTotalParamValueTotal(ValueType valueType) const;
  int32_t CalcMainMemberTeamParamValueTotal(ValueType valueType, const CharacterEntity* exclusionCharacter) const;
  int32_t CalcCharacterTotalItemGetRate(int32_t itemID) const;
  int32_t CalcCharacterTotalItemGetFixed(int32_t itemID) const;
  int32_t CalcCharacterTotalReduceTTP() const { return CalcGameMainMemberParamValueMax(ValueType::TacticsReducedTTP); }
  int32_t GetTotalFan() const;

  // For every member.
  void InitGPAndTP();
  void SyncTotalParam(bool synced);
  void LockTotalParam(bool locked);
  void EnableSpecialSkill(int32_t eventID, const StageInfo* stageInfo, bool initParamCorrection);
  void DisableSpecialSkill();
  void CalcCorrectionSkill();
  void EnableBoostItem(int32_t eventID);
  void DisableBoostItem();
  void EnableRankingTicketCorrection();
  void DisableRankingTicketCorrection();

  /// The player's boost items that act now, in the event and everywhere.
  static int32_t CalcBoostItemEffectValueTotal(Define::ItemEffectType itemEffectType, int32_t eventID);
  static int32_t CalcBoostItemEffectValue(Define::ItemEffectType itemEffectType,
                                          std::span<const std::shared_ptr<BoostItemEntity>> boostItemEntityList);

  // Rules of friend battles. With power sync nobody is much stronger than the weakest.
  static MemberCategory GetPowerSyncMemberCategory(PowerSyncMode powerSyncMode);
  void EnableCharacterPowerSync(PowerSyncMode powerSyncMode, MemberCategory targetMember);
  void DisableCharacterPowerSync();
  bool IsAppliedCharacterPowerSync(PowerSyncMode powerSyncMode, MemberCategory memberCategory) const;
  void EnableCharacterLevelForce(const CharacterEntity::LevelForceParam& levelForceParam);
  void DisableCharacterLevelForce();
  void EnableFriendBattleRule(int32_t ruleID);
  void DisableFriendBattleRule();

  /// False for an item that is none of the team's.
  bool GiveTeamItem(const GimmickInfo* itemInfo, float effectRate);
  void ApplySpecialMoveSuccess(Define::SpecialMoveProbabilityType specialMoveProbabilityType);

 private:
  void CreateMyTeam(int32_t teamNo, const StageInfo* stageInfo);
  void CreateMyTeamOfStage(const StageInfo& stageInfo);
  /// Name and sticker of the player.
  void TakeProfile();
  void CreateEnemyTeam(const StageInfo* stageInfo);
  void CreateNetworkPlayerTeam(const Network::Player& player, const StageInfo* stageInfo);
  template <class F>
  int32_t Sum(MemberCategory memberCategory, F&& f) const;
  template <class F>
  void Each(F&& f) const;
  static bool IsOnField(const CharacterEntity& member);

  Lent<TeamPoints> f_points;
};

}  // namespace Orvane

#pragma once

#include "framework/DefineTypes.h"
#include "screens/map/MapBoardStageBase.h"

namespace Orvane {


/// A stage of the story: a match with the character that can be won there, a box, a gate to another place.
class MapBoardStageStory final : public MapBoardStageBase {
 public:
  /// What keeps it locked: a condition, or a date that has not come.
  enum class LockType : int32_t { None = -1, UnlockCondition, TimedExpression };

  static constexpr const char* PREFAB_NAME_STAGE_STORY = "ModelPrefabs/Areas/Commons/area_stage";
  static constexpr const char* PREFAB_NAME_STAGE_TEAM_STORY = "ModelPrefabs/Areas/Commons/area_stage_event";
  static constexpr const char* PREFAB_NAME_STAGE_STRONG_ENEMY = "ModelPrefabs/Areas/Commons/area_stage_strong_enemy";
  static const char* GetLayoutName(Define::Series series);

  MapBoardStageStory(const StageInfo& stageInfo, Info info, int64_t unixTime);

  void Update(bool setOpenEffectMode) override;
  void UpdateInfo(Info info) override;
  /// Shows the power at the difficulty that is played now.
  void UpdateTeamParam();
  void UpdateVelquin();
  void UpdateStamp(Define::DifficultyLevel difficultyLevel);
  /// The character that can be won, as fine as the camera is near.
  void SetTexture(Define::TextureSize textureSize);
  LockType GetLockType() const;

  void OnAwake() override;
  void OnUpdate() override;

 protected:
  void _Play() override;
  void UpdatePartsName() override;
  void UpdateStatus(bool setOpenEffectMode) override;
  void UpdateAnimation(bool setOpenEffectMode) override;

 private:
  Status StatusByRoute() const;
  Define::DifficultyLevel difficulty() const;
  int32_t GetEnemyTeamPower(Define::DifficultyLevel level);
  void SetDrawPriorities(const PartsNames& names);
  void SetLoadedTextures();
  void UpdatePositionArrow();
  void PlayUnlock();
  void PlayOpen();
  void PlayOpenSecret();

  const Define::Series f_series;
  /// Its date has not come.
  const bool f_locked;
  /// One for each difficulty; worked out when first shown.
  std::array<int32_t, 3> f_teamPowers{-1, -1, -1};
  bool f_landed = false;
  std::string f_textureNameFigure, f_textureNamePedestal;
  bool f_loadTexture = false;
};

}  // namespace Orvane

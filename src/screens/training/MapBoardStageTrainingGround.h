#pragma once

#include "screens/map/MapBoardStageBase.h"

namespace Orvane {

/// A square of a training ground: a match that trains one thing, or a box. Whatever opens for the first time is veiled before.
class MapBoardStageTrainingGround final : public MapBoardStageBase {
 public:
  static constexpr std::string_view PrefabNames[]{"ModelPrefabs/Areas/Commons/area_stage_training_ground",
                                                  "SpritePrefabs/Effects/Areas/effect_area_open_stage_training_ground",
                                                  "SpritePrefabs/Effects/Areas/effect_area_open_stage_daily_short"};

  explicit MapBoardStageTrainingGround(const StageInfo& stageInfo);

  /// On an earlier day, or from the start: it opens quickly.
  bool ReleasedStage() const;
  void UpdateInfo(Info info) override;

  void OnAwake() override;

 protected:
  void _Play() override;
  void UpdatePartsName() override;
  void UpdateStatus(bool setOpenEffectMode) override;
  void UpdateAnimation(bool setOpenEffectMode) override;
};

}  // namespace Orvane

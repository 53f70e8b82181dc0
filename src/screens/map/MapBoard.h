#pragma once

#include "screens/map/MapBoardStageStory.h"
#include "screens/map/StageBoard.h"

namespace Orvane {

class MapTelop;

/// A place of the story.
class MapBoard final : public StageBoard {
 public:
  using Info = MapBoardStageBase::Info;

  MapBoard(AreaInfo& areaInfo, CallbackCreatedBoard callback);
  ~MapBoard() override;
  void OnDestroy() override;

  MapBoardStageStory::LockType GetLockType(int32_t stageID) const;
  void UpdateStage(bool setupStageOpenAnimation) override;
  void SetStageSpriteInfo(Info infoType);
  /// After a change of difficulty.
  void UpdateStageSpriteInfo(Info infoType);
  /// Arrows point to what comes next.
  void ShowArrow(Define::DifficultyLevel difficultyLevel);
  void HideArrow();
  /// Puts the board into its closed box, for the effect `AreaOpen`. What opens on the board follows unless it is disabled.
  void SetAreaOpen(bool disabledStageOpenEffect);

 private:
  std::vector<std::string_view> GetLayoutNames() const override;
  engine::Own<MapBoardStageBase> CreateSquare(const StageInfo& stage) const override;
  MapBoardLine::Type GetLineType(const StageInfo& from, const StageInfo& to) const override;
  int32_t selectedStageID() const override;
  void PlayAreaOpen() override;
  void OnCloseUp(bool begins) override;

  template <class F>
  void ForSquares(F f) const;
  void SetupUnlockCondition();
  /// Every square whose stage has been reached loads its pictures anew.
  void SetTextureSizeCharacterThumbnail(Define::TextureSize textureSize);
  void OnRecievedAnimationParam(int32_t param);
  /// Out of the box.
  void ReleaseCamera();

  engine::Own<MapTelop> f_telop;
  bool f_disabledStageOpenEffect = false;
  // What the camera had before it went into the closed box.
  Vector3 f_copyRotation;
  float f_copyNear = -1, f_copyFar = -1;
};

}  // namespace Orvane

#pragma once

#include "engine/Delegate.h"
#include "graphics/Camera.h"
#include "screens/map/Board.h"
#include "screens/map/MapBoardLine.h"
#include "screens/map/MapBoardStageStory.h"

#include <vector>

namespace Orvane {

class MapTelop;
struct AreaInfo;
struct MapLayout;

/// A place of the story: its board in a box, a square for each stage, the routes between them, and what lies beside them. It
/// keeps them in step with the player's progress and shows what has opened.
class MapBoard final : public Board {
 public:
  enum class EffectType : int32_t { None = -1, AreaOpen, StageOpen, StageUnlcok, ItemOpen };
  using CallbackCreatedBoard = engine::Delegate<void()>;
  using CallbackPlayEndedEffect = engine::Delegate<void()>;
  using Info = MapBoardStageBase::Info;

  MapBoard(AreaInfo& areaInfo, CallbackCreatedBoard callback);

  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }

  // By stage ID; a stage without a square answers nothing.
  MapBoardStageStory* GetStageSprite(int32_t stageID) const;
  void SetStageStatus(int32_t stageID, ButtonStatus status);
  Vector3 GetPositionStage(int32_t stageID) const;
  MapBoardStageStory::LockType GetLockType(int32_t stageID) const;

  /// Redraws all from the player's progress. With `setupStageOpenAnimation` what the last victory has opened waits for its effect.
  void UpdateStage(bool setupStageOpenAnimation);
  void SetStageSpriteInfo(Info infoType);
  /// After a change of difficulty.
  void UpdateStageSpriteInfo(Info infoType);
  /// Arrows point to what comes next.
  void ShowArrow(Define::DifficultyLevel difficultyLevel);
  void HideArrow();

  /// The callback comes once, when it has ended.
  void PlayEffect(EffectType effectType, CallbackPlayEndedEffect callback);
  EffectType GetEffectType() const { return f_effectType; }
  /// Puts the board into its closed box, for the effect `AreaOpen`. What opens on the board follows unless it is disabled.
  void SetAreaOpen(bool disabledStageOpenEffect);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_DOWNLOAD, PHASE_PLAY_EFFECT };

  /// A way from a stage to one that its victory releases.
  struct LineInfo {
    engine::Ref<MapBoardLine> sprite;
    const StageInfo* connectStageInfo;
  };
  struct MapStageInfo {
    const StageInfo* stageInfo;
    engine::Ref<MapBoardStageStory> stageSprite;
    engine::Ref<MapBoardCut> cutSprite;
    std::vector<LineInfo> lineInfoList;
  };
  /// What a victory has opened, and how far the camera has followed it.
  struct OpenStageInfo {
    enum class Phase : int32_t { Init, ResetCamera, MoveCameraCut, MoveCameraLine, MovecameraStage, AnimationCut, AnimationLine, AnimationStage };

    int32_t ID = -1;
    engine::Ref<MapBoardCut> cutSprite;
    std::vector<LineInfo> lineSpriteList;
    /// Where the lines lead.
    std::vector<engine::Ref<MapBoardStageStory>> stageSpriteList;
    Phase phase = Phase::Init;
    int32_t cutCount = 0, stageCount = 0, waitTime = 0;
  };

  // Loading
  bool HasBackGround() const;
  void Load();
  void LoadFiles();
  void CreateBoard();
  void CreateBackGround();
  void CreateStages();
  void PlaceStages();
  void CreateLines();
  void CreateCuts();
  std::string GetCutFileName(std::string_view name) const;
  MapStageInfo* FindByNumber(int32_t number);
  MapStageInfo* FindByID(int32_t stageID);
  const MapStageInfo* FindByID(int32_t stageID) const { return const_cast<MapBoard*>(this)->FindByID(stageID); }

  // What the player has reached
  bool IsLineOpen(const MapStageInfo& from, const LineInfo& line) const;
  void SetupStageOpen();
  void SetupUnlockCondition();
  void SetupLine(LineInfo& line, MapStageInfo& target, bool waits);
  /// Every square whose stage has been reached loads its pictures anew.
  void SetTextureSizeCharacterThumbnail(Define::TextureSize textureSize);

  // Effects, one tick of each
  void PlayAreaOpen();
  void PlayStageOpen();
  void PlayStageUnlock();
  void PlayItemOpen();
  void EndEffect();
  void OnRecievedAnimationParam(int32_t param);
  void SetOpenPhase(OpenStageInfo::Phase phase);
  /// To the next route, or back.
  void NextLine();
  bool CountDown();
  float effectDistance() const;

  AreaInfo& f_areaInfo;
  std::unique_ptr<MapLayout> f_layout;
  engine::Ref<Model> f_backGround;
  engine::Ref<Sprite> f_crease;
  std::vector<MapStageInfo> f_mapStageInfoList;  // by number
  bool f_loadCut = false;
  CallbackCreatedBoard f_callBackCreatedBoard;

  EffectType f_effectType = EffectType::None;
  CallbackPlayEndedEffect f_callBackPlayEndedEffect;
  OpenStageInfo f_openStageInfo;
  engine::Ref<MapBoardStageStory> f_stageSprite;
  engine::Own<MapTelop> f_telop;
  bool f_disabledStageOpenEffect = false;
  /// Of the camera, before an effect; a distance of -1 for none.
  Vector3 f_copyPosition, f_copyRotation;
  float f_copyDistance = -1, f_copyNear = -1, f_copyFar = -1;
};

}  // namespace Orvane

#pragma once

#include "engine/Delegate.h"
#include "framework/DefineTypes.h"
#include "graphics/Camera.h"
#include "screens/map/Board.h"
#include "screens/map/MapBoardLine.h"
#include "screens/map/MapBoardStageBase.h"

#include <memory>
#include <vector>

namespace Orvane {

struct AreaInfo;
struct MapLayout;

/// A place with stages: its board in a box, a square for each stage, the routes between them, and what lies beside them. It
/// keeps them in step with the player's progress and shows what has opened.
class StageBoard : public Board {
 public:
  ~StageBoard() override;

  enum class EffectType : int32_t { None = -1, AreaOpen, StageOpen, StageUnlcok, ItemOpen };
  using CallbackCreatedBoard = engine::Delegate<void()>;
  using CallbackPlayEndedEffect = engine::Delegate<void()>;

  // The table with the box of a place, once both files are there.
  static std::string BackGroundName(const AreaInfo& area);
  static std::string BoxTextureName(const AreaInfo& area);
  static Model* AddBackGround(const AreaInfo& area, Task& owner);

  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }

  // These take a stage's ID; a stage without a square answers nothing.
  MapBoardStageBase* GetStageSprite(int32_t stageID) const;
  void SetStageStatus(int32_t stageID, ButtonStatus status);
  Vector3 GetPositionStage(int32_t stageID) const;

  /// Redraws all from the player's progress. With `setupStageOpenAnimation` what the last victory has opened waits for its effect.
  virtual void UpdateStage(bool setupStageOpenAnimation);

  /// The callback comes once, when it has ended.
  void PlayEffect(EffectType effectType, CallbackPlayEndedEffect callback);
  EffectType GetEffectType() const { return f_effectType; }
  /// What opens stands open at once.
  void StopStageOpen();
  /// The stages that the last effect has shown, one after the other.
  const std::vector<int32_t>& GetShownStageIDs() const { return f_shownStageIDs; }
  /// The last of them; -1 for none.
  int32_t GetShownStageID() const { return f_shownStageIDs.empty() ? -1 : f_shownStageIDs.back(); }

  void OnAwake() override;
  void OnUpdate() override;

 protected:
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_DOWNLOAD, PHASE_PLAY_EFFECT };

  /// A way from a stage to one that its victory releases.
  struct LineInfo {
    engine::Ref<MapBoardLine> sprite;
    const StageInfo* connectStageInfo;
  };
  struct MapStageInfo {
    const StageInfo* stageInfo;
    engine::Ref<MapBoardStageBase> stageSprite;
    engine::Ref<MapBoardCut> cutSprite;
    std::vector<LineInfo> lineInfoList;
  };
  /// What a victory has opened, and how far the camera has followed it.
  struct OpenStageInfo {
    enum class Phase : int32_t {
      Init, ResetCamera, MoveCameraCut, MoveCameraLine, MovecameraStage, AnimationCut, AnimationLine, AnimationStage
    };

    int32_t ID = -1;
    engine::Ref<MapBoardCut> cutSprite;
    std::vector<LineInfo> lineSpriteList;
    /// Where the lines lead.
    std::vector<engine::Ref<MapBoardStageBase>> stageSpriteList;
    Phase phase = Phase::Init;
    int32_t cutCount = 0, stageCount = 0, waitTime = 0;
  };

  StageBoard(AreaInfo& areaInfo, CallbackCreatedBoard callback);

  // What kinds of boards differ in
  /// Layouts of squares, lines and effects.
  virtual std::vector<std::string_view> GetLayoutNames() const = 0;
  virtual engine::Own<MapBoardStageBase> CreateSquare(const StageInfo& stage) const = 0;
  virtual MapBoardLine::Type GetLineType(const StageInfo& from, const StageInfo& to) const = 0;
  virtual MapBoardLine::WaitTime GetLineWaitTime(const MapBoardStageBase& target) const { return MapBoardLine::WaitTime::Normal; }
  /// That the player has chosen last.
  virtual int32_t selectedStageID() const = 0;
  virtual void PlayAreaOpen() { EndEffect(); }
  /// The camera comes near the squares, or leaves them.
  virtual void OnCloseUp(bool begins) {}

  bool HasBackGround() const;
  MapStageInfo* FindByID(int32_t stageID);
  const MapStageInfo* FindByID(int32_t stageID) const { return const_cast<StageBoard*>(this)->FindByID(stageID); }
  void SetupLine(LineInfo& line, MapStageInfo& target, bool waits);
  void EndEffect();

  AreaInfo& f_areaInfo;
  engine::Ref<Model> f_backGround;
  std::vector<MapStageInfo> f_mapStageInfoList;  // by number
  OpenStageInfo f_openStageInfo;
  EffectType f_effectType = EffectType::None;
  /// Where the camera was before an effect; -1 for none.
  float f_copyDistance = -1;

 private:
  // Loading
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

  // What the player has reached
  bool IsLineOpen(const MapStageInfo& from, const LineInfo& line) const;
  void SetupStageOpen();

  // Effects, one tick of each
  void PlayStageOpen();
  void PlayStageUnlock();
  void PlayItemOpen();
  void SetOpenPhase(OpenStageInfo::Phase phase);
  /// To the next route, or back.
  void NextLine();
  bool CountDown();
  float effectDistance() const;

  std::unique_ptr<MapLayout> f_layout;
  engine::Ref<Sprite> f_crease;
  bool f_loadCut = false;
  CallbackCreatedBoard f_callBackCreatedBoard;
  CallbackPlayEndedEffect f_callBackPlayEndedEffect;
  engine::Ref<MapBoardStageBase> f_stageSprite;
  std::vector<int32_t> f_shownStageIDs;
};

}  // namespace Orvane

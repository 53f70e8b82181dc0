#pragma once

#include "screens/map/MatchScreen.h"

namespace Orvane {

class MapBoardStageBase;
class StageBoard;
struct AreaInfo;
struct StageInfo;

/// A board of stages under the player's fingers.
class BoardScreen : public MatchScreen {
 public:
  enum class DistanceType : int32_t { ZoomOut, Default, ZoomIn };

  /// The camera goes there, and reports when it has arrived.
  void MoveCamera(int32_t stageID);

  void OnOpen(int32_t groupNo) override;
  using MatchScreen::OnButtonDecided;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override { ReleaseStage(); }
  void OnScreenTouchCanceled(const engine::Vector3& touchPosition) override { ReleaseStage(); }
  void OnPinchBegan(float pinchDistance) override;
  void OnPinching(float pinchDistance) override;
  void OnPinchEnded(float pinchDistance) override;

 protected:
  BoardScreen(AreaInfo& area, int32_t gameExitCode) : MatchScreen(gameExitCode), f_areaInfo(area) {}

  virtual StageBoard* stageBoard() const = 0;
  virtual bool CanTouch(const StageInfo& stage) const = 0;
  virtual void DecideStage(const StageInfo& stage) = 0;
  virtual void OnCameraMoved() = 0;
  /// The player has come nearer, or gone back.
  virtual void OnDistanceChosen(float distance) {}
  /// The covers have gone.
  virtual void OnFadeInFinished() = 0;
  void Rest() override { DisableMap(); }
  /// From which the player went to his team, to go on with it now; -1 for none. One of another place is forgotten.
  int32_t GetInterruptedStageID() const;

  /// The board stands, and the player looks at the stage. Nothing can be touched yet.
  void SetUpCamera(float fieldOfView, const engine::Vector3& rotation, float distance, int32_t stageID);
  /// Clear of bars, panels and buttons, which take so many pixels of a layout at the right. The camera goes no further than it
  /// takes; where there is no room for all of them, the last counts.
  void BringIntoSight(const std::vector<int32_t>& stageIDs, float right);
  /// The buttons for near and far.
  void SetScaleSprite(MenuSprite& scale);
  void Uncover();

  void EnableMap();
  /// Until `EnableMap`.
  void DisableMap();
  void SetBoardControl(bool enabled);

  AreaInfo& f_areaInfo;

 private:
  StageInfo* FindTouchedStage() const;
  /// The finger pulls the board instead, or has gone.
  void ReleaseStage();
  DistanceType GetDistanceType(float distance) const;
  float GetDistance(DistanceType type) const;
  void Zoom(int32_t step);
  void UpdateScaleSprite(float distance, bool updateControl);

  engine::Ref<MenuSprite> f_scale;
  DistanceType f_distanceType = DistanceType::Default;
  bool f_enabledTouch = false;
  engine::Ref<MapBoardStageBase> f_touchStage;
  engine::Vector3 f_touchStartPosition;
};

}  // namespace Orvane

#pragma once

#include "ui/PointConsumptionEffect.h"
#include "ui/SubScreen.h"

namespace Orvane {

class MapBoardStageBase;
class StageBoard;
class StageDetailDialog;
struct AreaInfo;
struct StageInfo;

/// A board of stages under the player's fingers, and the way from a square to its match.
class BoardScreen : public SubScreen {
 public:
  enum class DistanceType : int32_t { ZoomOut, Default, ZoomIn };

  bool IsBusy() const override { return !IsOpened(); }
  /// What lies in front of it, or null.
  Menu* child() const { return f_child; }
  /// The camera goes there, and reports when it has arrived.
  void MoveCamera(int32_t stageID);

  void OnOpen(int32_t groupNo) override;
  using SubScreen::OnButtonDecided;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override;
  void OnPinchBegan(float pinchDistance) override;
  void OnPinching(float pinchDistance) override;
  void OnPinchEnded(float pinchDistance) override;

 protected:
  BoardScreen(AreaInfo& area, int32_t gameExitCode) : f_areaInfo(area), f_gameExitCode(gameExitCode) {}

  virtual StageBoard* stageBoard() const = 0;
  virtual bool CanTouch(const StageInfo& stage) const = 0;
  virtual void DecideStage(const StageInfo& stage) = 0;
  virtual void OnCameraMoved() = 0;
  /// The player has come nearer, or gone back.
  virtual void OnDistanceChosen(float distance) {}
  /// The covers have gone.
  virtual void OnFadeInFinished() = 0;
  /// What the match costs flies to its button. False when there is nothing to see.
  virtual bool ShowCost(PointConsumptionEffect::CallbackMethodExit ended) = 0;
  /// The player has been told why.
  virtual void OnGameStartRefused(Network::ErrorType errorType) {}

  /// The board stands, and the player looks at the stage. Nothing can be touched yet.
  void SetUpCamera(float fieldOfView, const engine::Vector3& rotation, float distance, int32_t stageID);
  /// The buttons for near and far.
  void SetScaleSprite(MenuSprite& scale);
  void Uncover();

  void OpenBars();
  void CloseBars();
  void EnableMap();
  /// Until `EnableMap`.
  void DisableMap();
  void SetBoardControl(bool enabled);

  /// With the team that is chosen now.
  void ConnectGameStart(const engine::Own<Network::ServerConnector>& request);
  void StartGame();
  void Leave(int32_t exitCode);

  AreaInfo& f_areaInfo;
  engine::Ref<Menu> f_child;
  engine::Ref<StageDetailDialog> f_stageDetail;
  /// The match has been paid.
  bool f_starts = false;

 private:
  StageInfo* FindTouchedStage() const;
  /// The finger pulls the board instead.
  void ReleaseStage();
  DistanceType GetDistanceType(float distance) const;
  float GetDistance(DistanceType type) const;
  void Zoom(int32_t step);
  void UpdateScaleSprite(float distance, bool updateControl);
  void OnConnectedGameStart(bool success, Network::ErrorType errorType);

  const int32_t f_gameExitCode;
  engine::Ref<MenuSprite> f_scale;
  DistanceType f_distanceType = DistanceType::Default;
  bool f_enabledTouch = false, f_left = false;
  engine::Ref<MapBoardStageBase> f_touchStage;
  engine::Vector3 f_touchStartPosition;
};

}  // namespace Orvane

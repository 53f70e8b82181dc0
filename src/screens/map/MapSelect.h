#pragma once

#include "masterdata/Record.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/map/MapBoard.h"
#include "screens/map/MapDialogs.h"
#include "ui/SubScreen.h"

#include <deque>

namespace Orvane {

class StageDetailDialog;
class StageUnlock;

/// One place of the story: its board under the player's fingers, and what leads from its squares to a match, to other places
/// and back. Its exit code is one of `Map`, or the ID of the place to go to.
class MapSelect final : public SubScreen {
 public:
  /// How it comes into sight: from under the tips, from another place, or from under a plain cover.
  enum class TransitionType : int32_t { None = -1, Tips, AreaMove, TeamStoryTelop };
  enum class DistanceType : int32_t { ZoomOut, Default, ZoomIn };
  /// What is told before the player may go on.
  enum class EffectType : int32_t {
    AreaOpen, StageOpen, StageUnlock, StageItemGet, ScriptPlay, TutorialPlay, AreaClear, SeriesClear, CostConsume, FriendNumUp, ConditionClear,
    StadiumUnlock, DifficultyUnlock, ProvisionalContract
  };
  enum class ChildMenuType : int32_t {
    None = -1, SeriesSelect, AreaSelect, StageDetail, UnlockCondition, ItemGetDialog, OKDilalog, AreaLockDialog, ConditionClearDialog,
    FriendNumUpDialog, StadiumUnlockDialog, DifficultyUnlockDialog, ScriptPlayer, Mission, RewardDetail, Telop
  };

  explicit MapSelect(AreaInfo& area) : f_areaInfo(area) {}

  bool IsBusy() const override { return !IsOpened(); }
  MapBoard* board() const { return f_board; }
  /// What lies in front of it, or null.
  Menu* child() const { return f_child; }
  /// The camera goes there; a child menu that waits for it opens then.
  void MoveCamera(int32_t stageID);

  void OnAwake() override;
  void OnStart() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  using SubScreen::OnButtonDecided;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override;
  void OnPinchBegan(float pinchDistance) override;
  void OnPinching(float pinchDistance) override;
  void OnPinchEnded(float pinchDistance) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnTipsExited() override;
  void OnWipeInFinished() override;
  void OnWipeOutFinished() override;

 private:
  enum : size_t { SPRITE_HEADER, SPRITE_INFO, SPRITE_SCALE };

  // Coming and going
  void OnMapBoardCreated();
  void In();
  void Uncover();
  void OnFadeInFinished();
  void MoveArea(int32_t areaID);
  /// Boxes are opened for good.
  void ConnectStageItemGet(const StageInfo& stage);
  void ConnectGameStart();
  void OnConnectedGameStart(bool success);
  void StartGame();
  void Leave(int32_t exitCode);

  // What has happened since the map was last seen
  void CheckEffect(bool playEffect, bool unlockedStage);
  /// Of the harder difficulties only the end is told.
  void CheckHarder();
  /// True when the place is new or a stage was won there, and more is to be told.
  bool CheckArea(bool unlockedStage);
  void CheckRouteOpen();
  void PlayNextEffect();
  void PlayEffect(EffectType effectType);
  void OnEffectPlayEnded();
  void OnStageUnlockConditionClosed(bool opened);
  void OnConnectedEffectPlayEnded();

  // Panels and what the player may touch
  void UpdateStageInfoSprite();
  void UpdateDifficultySprite(Define::DifficultyLevel difficultyLevel);
  void UpdateGuide();
  void OpenButtons();
  void CloseButtons();
  void OpenBars();
  void CloseBars();
  void EnableMap();
  /// Until `EnableMap`.
  void DisableMap();
  void SetBoardControl(bool enabled);
  void ChangeDifficulty();
  /// To where the player should go next.
  void ShowLatestStage();

  // Touches and zoom
  StageInfo* FindTouchedStage() const;
  bool CanTouch(const StageInfo& stage) const;
  /// The finger pulls the board instead.
  void ReleaseStage();
  void DecideStage(const StageInfo& stage);
  DistanceType GetDistanceType(float distance) const;
  float GetDistance(DistanceType type) const;
  void Zoom(int32_t step);
  void UpdateScaleSprite(float distance, bool updateControl);

  // Child menus
  void OpenLater(ChildMenuType type) { f_pendingChild = type; }
  void OpenPendingChild();
  void OpenChild(ChildMenuType type);
  void ShowChild(ChildMenuType type, Menu* menu, bool parentControlEnabled = false);
  void ShowDialog(ChildMenuType type, Dialog* dialog, bool parentControlEnabled = false);

  AreaInfo& f_areaInfo;
  engine::Ref<MapBoard> f_board;
  MenuSprites f_sprites;
  TransitionType f_transitionType = TransitionType::None;
  DistanceType f_distanceType = DistanceType::Default;
  std::deque<EffectType> f_effectQueue;
  engine::Ref<Menu> f_child;
  engine::Ref<StageDetailDialog> f_stageDetail;
  engine::Ref<StageUnlock> f_stageUnlock;
  /// What was in the box that opens now.
  std::vector<ItemGetDialog::GotItemInfo> f_itemInfoList;
  /// Waits until the panels have gone, or the camera has arrived.
  ChildMenuType f_pendingChild = ChildMenuType::None;
  /// Of the route that was opened.
  int32_t f_routeAchievementID = -1;
  StageRouteOpenDialog::TextType f_routeTextType = StageRouteOpenDialog::TextType::Stage;

  bool f_enabledTouch = false;
  engine::Ref<MapBoardStageStory> f_touchStage;
  engine::Vector3 f_touchStartPosition;
  /// The list of places was reached from the shelf of stories.
  bool f_seriesSelected = false;
  /// The match has been paid; the screen has ended.
  bool f_starts = false, f_left = false;
};

}  // namespace Orvane

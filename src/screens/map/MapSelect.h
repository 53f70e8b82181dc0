#pragma once

#include "masterdata/Record.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/map/BoardScreen.h"
#include "screens/map/MapBoard.h"
#include "screens/map/MapDialogs.h"

#include <deque>

namespace Orvane {

class NewsBanner;
class Puppet;
class StageUnlock;

/// One place of the story: its board under the player's fingers, and what leads from its squares to a match, to other places
/// and back. Its exit code is one of `Map`, or the ID of the place to go to.
class MapSelect final : public BoardScreen {
 public:
  /// How it comes into sight: from under the tips, from another place, or from under a plain cover.
  enum class TransitionType : int32_t { None = -1, Tips, AreaMove, TeamStoryTelop };
  /// What is told before the player may go on.
  enum class EffectType : int32_t {
    AreaOpen, StageOpen, StageUnlock, StageItemGet, ScriptPlay, AreaClear, SeriesClear, CostConsume, FriendNumUp, ConditionClear,
    StadiumUnlock, DifficultyUnlock, ProvisionalContract
  };
  enum class ChildMenuType : int32_t {
    None = -1, SeriesSelect, AreaSelect, StageDetail, UnlockCondition, ItemGetDialog, OKDilalog, AreaLockDialog,
    ConditionClearDialog, FriendNumUpDialog, StadiumUnlockDialog, DifficultyUnlockDialog, ScriptPlayer, Mission, RewardDetail,
    Telop, Balloon, ProvisionalContract, ProvisionalContractEffect
  };

  /// Somebody at the lower edge of an event's map. The higher the priority, the further back.
  struct TeamStoryPuppetInfo {
    engine::Ref<Puppet> puppet;
    int32_t priority = -1;
  };
  class Balloon;

  explicit MapSelect(AreaInfo& area);

  MapBoard* board() const { return f_board; }
  /// Finds a stage by its number in this place; -1 when there is none.
  int32_t GetStageID(int32_t number) const;

  void OnAwake() override;
  void OnStart() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  using BoardScreen::OnButtonDecided;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnTipsExited() override;
  void OnWipeInFinished() override;
  void OnWipeOutFinished() override;
  /// A shop may take what is counted in the head.
  void OnSignal(int32_t signalCode) override;

 private:
  enum : size_t { SPRITE_HEADER, SPRITE_INFO, SPRITE_SCALE, SPRITE_STAGE };

  StageBoard* stageBoard() const override { return f_board; }
  bool CanTouch(const StageInfo& stage) const override;
  void DecideStage(const StageInfo& stage) override;
  void OnCameraMoved() override;
  void OnDistanceChosen(float distance) override;

  // Coming and going
  void OnMapBoardCreated();
  void CreateBanner();
  void In();
  void Appear();
  void OnFadeInFinished() override;
  void MoveArea(int32_t areaID);
  /// Boxes are opened for good.
  void ConnectStageItemGet(const StageInfo& stage);
  /// False when the player has to be told something first.
  bool CanStart();
  void ConnectGameStart();
  void OnGameStarted() override;

  // What has happened since the map was last seen
  void CheckEffect(bool playEffect, bool unlockedStage);
  /// Of the harder difficulties only the end is told.
  void CheckHarder();
  /// True when the place is new or a stage was won there, and more is to be told.
  bool CheckArea(bool unlockedStage);
  void CheckRouteOpen();
  /// Adds the story of the stage that was won, or of one that this has opened; nothing for a stage without one.
  void AddStory(int32_t scriptID);
  void AddStoryOfStage(const StageInfo& stage, bool cleared);
  void PlayStories();
  void Teach();
  void PlayNextEffect();
  void PlayEffect(EffectType effectType);
  void OnEffectPlayEnded();
  void OnStageUnlockConditionClosed(bool opened);
  void OnConnectedEffectPlayEnded();

  // Panels and what the player may touch
  /// Events and strong rivals have a head of their own, and somebody who stands below.
  std::vector<std::string> GetLayouts() const;
  std::string GetHeaderTexture() const;
  void UpdateStageInfoSprite();
  /// Shown once the harder matches are open.
  void UpdateDifficultySprite();
  void UpdateGuide();
  /// How much of an event is done, and what the last of its missions gives.
  void UpdateEvent();
  /// What strong rivals leave behind.
  void UpdateHeaderStrongEnemy();
  /// After anything that wins or spends what stands in the head.
  void UpdateHead();
  /// Who plays on trial for as long as this event goes on, or -1.
  int32_t FindTrialCharacter() const;
  void SetStage();
  void CreatePuppets();
  void OpenButtons();
  /// Those below begin to talk, and the banner unfolds.
  void OpenExtras();
  void CloseButtons();
  void ChangeDifficulty();
  /// To where the player should go next.
  void ShowLatestStage();
  /// The arrows, and the last of them neither out of sight nor below the panels.
  void ShowNextStage();

  // Child menus
  void OpenLater(ChildMenuType type) { f_pendingChild = type; }
  void OpenPendingChild();
  void OpenChild(ChildMenuType type);
  void ShowChild(ChildMenuType type, Menu* menu, bool parentControlEnabled = false);
  void ShowDialog(ChildMenuType type, Dialog* dialog, bool parentControlEnabled = false);

  const bool f_event;
  engine::Ref<MapBoard> f_board;
  MenuSprites f_sprites;
  TransitionType f_transitionType = TransitionType::None;
  std::deque<EffectType> f_effectQueue;
  /// One for each `ScriptPlay` that waits.
  std::deque<int32_t> f_scriptIDQueue;
  engine::Ref<StageUnlock> f_stageUnlock;
  /// What was in the box that opens now.
  std::vector<ItemGetDialog::GotItemInfo> f_itemInfoList;
  /// Waits until the panels have gone, or the camera has arrived.
  ChildMenuType f_pendingChild = ChildMenuType::None;
  /// What has opened the route.
  int32_t f_routeAchievementID = -1;
  StageRouteOpenDialog::TextType f_routeTextType = StageRouteOpenDialog::TextType::Stage;
  std::vector<TeamStoryPuppetInfo> f_teamStoryPuppetInfoList;
  engine::Ref<Balloon> f_balloon;
  /// Tells of items that drop everywhere for a while.
  engine::Ref<NewsBanner> f_banner;
  /// What an event gives for the last of its missions.
  int32_t f_rewardID = -1;
  /// The list of places was reached from the shelf of stories.
  bool f_seriesSelected = false;
};

}  // namespace Orvane

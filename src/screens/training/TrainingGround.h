#pragma once

#include "screens/items/ItemGetDialog.h"
#include "screens/map/BoardScreen.h"

#include <deque>

namespace Orvane {

class TrainingGroundBoard;
class TrainingGroundHeader;

/// A training ground: its board, on which each match can be won once a day, and the tickets that it costs.
class TrainingGround final : public BoardScreen {
 public:
  static constexpr int32_t EXIT_CODE_GAME = 1;
  enum class ChildMenuType : int32_t {
    None = -1, StageDetail, ItemGetDialog, OKDilalog, UnlockDialog, MoneySelectDialog, SubHeader, Telop
  };
  /// What is shown before the player may go on.
  enum class EffectType : int32_t { AreaOpen, AreaClear, StageOpen, StageUnlock, StageItemGet, CostCousume };

  explicit TrainingGround(AreaInfo& area) : BoardScreen(area, EXIT_CODE_GAME) {}

  TrainingGroundBoard* board() const { return f_board; }
  TrainingGroundHeader* header() const { return f_subHeader; }

  // With those of the strip.
  void EnableAllButton() override;
  void DisableAllButton(bool invalidated = false) override;
  void OnAwake() override;
  void OnStart() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  using BoardScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnTipsExited() override;
  /// What opens on the first visit of the day can be skipped.
  bool CanMenuTouch() const override { return Menu::CanMenuTouch() && (IsOpened() || f_skippable); }

 private:
  enum : size_t { SPRITE_SCALE, SPRITE_SKIP };

  StageBoard* stageBoard() const override;
  bool CanTouch(const StageInfo& stage) const override;
  void DecideStage(const StageInfo& stage) override;
  void OnCameraMoved() override;
  void OnFadeInFinished() override;
  bool ShowCost(PointConsumptionEffect::CallbackMethodExit ended) override;
  void OnGameStartRefused(Network::ErrorType errorType) override;

  void OnBoardCreated();
  void In();
  void OpenButtons();
  void CloseButtons();
  void SetSkippable(bool skippable);
  /// The player is back where matches are chosen.
  void Resume();
  void TellOfNewDay();

  void CheckEffect();
  void PlayNextEffect();
  void OnEffectPlayEnded();
  void OnConnectedEffectPlayEnded();
  void ConnectStageItemGet(const StageInfo& stage);
  void OpenItemGetDialog();

  /// While something is bought above the board, or above a stage's detail.
  void SetControl(bool enabled);
  void OnPurchased(Define::ShopItemCategory category);

  engine::Ref<TrainingGroundBoard> f_board;
  engine::Ref<TrainingGroundHeader> f_subHeader;
  MenuSprites f_sprites;
  std::deque<EffectType> f_playEffectQueue;
  bool f_playEffectFirstOpen = false, f_skippable = false, f_opensDetail = false, f_closesTips = false;
  /// From a box, waiting for its dialog.
  std::vector<ItemGetDialog::GotItemInfo> f_itemInfoList;
  bool f_mailSent = false;
  /// The tickets and stages that are shown end then.
  int64_t f_nextDay = 0;
};

}  // namespace Orvane

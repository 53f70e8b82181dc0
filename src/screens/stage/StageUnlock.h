#pragma once

#include "screens/stage/UnlockDialog.h"

namespace Orvane {

class CoinSelectDialog;
struct AreaInfo;
struct StageInfo;

/// With a lock above the ways to open it, and a bar that tells what to do.
class StageUnlockDialog final : public UnlockDialog {
 public:
  enum class Type : int32_t { Map, TrainingGround };

  /// `inside`: what lies behind the lock, where nothing else tells.
  StageUnlockDialog(std::vector<MenuContent> menuContentList, Type type, std::string inside = {})
      : UnlockDialog(std::move(menuContentList)), f_type(type), f_inside(std::move(inside)) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;

 private:
  static constexpr int32_t GROUP_ICON = 1;

  const Type f_type;
  const std::string f_inside;
};

/// Opens stages that can be reached but are locked. It lives as long as the map that made it, and shows nothing of its own.
class StageUnlock final : public Menu {
 public:
  using MenuContent = UnlockDialog::MenuContent;
  using CallbackReleaseConditionDialogClosed = engine::Delegate<void(bool unlockStage)>;

  StageUnlock(AreaInfo& areaInfo, CallbackReleaseConditionDialogClosed callback)
      : f_callbackReleaseConditionDialogClosed(std::move(callback)), f_areaInfo(areaInfo) {}

  /// The player chooses how to open the stage; the callback comes when that is over.
  void OpenConditionDialog(StageInfo& stageInfo);
  /// While it is open.
  StageUnlockDialog* dialog() const { return f_unlockConditionDialog; }
  /// Counts the player's fans and stars again.
  void Update();

  void OnAwake() override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnScrollButtonDecidedEndOfChildMenu(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                           int32_t childMenuNo) override;

 private:
  enum : int32_t { MENU_DIALOG_UNLOCK_CONDITION, MENU_DIALOG_OK, MENU_DIALOG_YES_NO, MENU_DIALOG_MONEY_SELECT };

  std::vector<MenuContent> GetMenuContentList() const;
  int32_t GetNumAchievement() const;
  void CreateOKDialog(std::string_view textName);
  void CreateYesNoDialog(std::string_view textName);
  void CreateCoinDialog();
  void OnClosedShop();
  using Menu::Unlock;
  void Unlock();
  void UnlockForCoins(Define::MoneyType moneyType);
  void OnConnectedPointConsumed();

  const CallbackReleaseConditionDialogClosed f_callbackReleaseConditionDialogClosed;
  AreaInfo& f_areaInfo;
  StageInfo* f_stageInfo = nullptr;
  MenuContent f_selectedMenuContent;
  engine::Ref<StageUnlockDialog> f_unlockConditionDialog;
  engine::Ref<YesNoDialog> f_YesNoDialog;
  engine::Ref<CoinSelectDialog> f_coinSelectDialog;
  int32_t f_numAchievement = -1, f_numFan = -1;
  bool f_stageUnlocked = false;
  /// The question is whether to buy more.
  bool f_shortagePoint = false;
};

}  // namespace Orvane

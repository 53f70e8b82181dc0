#pragma once

#include "rules/StadiumProgress.h"
#include "screens/map/MatchDetail.h"
#include "ui/CounterDialogs.h"

namespace Orvane {

class EnearnedWinEffect;
class YesNoDialog;

/// One stadium before a match there: what it asks and gives, whom the player may meet, and the team that is chosen.
class StadiumDetail final : public MatchDetail {
 public:
  static constexpr int32_t EXIT_CODE_GAME = 3;

  using Won = engine::Delegate<void()>;

  /// `numMatches`: the next one of so many begins by itself. `won`: by a ticket, and the page stays open.
  explicit StadiumDetail(const StadiumProgress::Info& info, int32_t numMatches = 0, Won won = {});

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void EnableAllButton() override;
  void OnSignal(int32_t signalCode) override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_GIFTS = CHILD_MENU_OWN, CHILD_MENU_SKIP_CONFIRM, CHILD_MENU_SKIP, CHILD_MENU_REPEAT_PLAY };

  // The panel
  void SetPanel() override;
  void SetEntryCondition();
  void SetRewards();
  void SetReward(int32_t button, int32_t itemID, int32_t num);
  void SetDropItems();
  void SetRules();
  void SetSpecialReward();
  void UpdateBoost();
  void OnTeamChanged() override;

  // The way to the match
  void SelectStage() override;
  void Play() override;
  /// Whoever cannot play with the team is told why.
  bool CanPlay();
  /// A ticket wins without a match.
  void ConfirmSkip();
  void Skip();
  void OnSkipped();
  void ChooseMatch();
  void ConnectStadiumGameStart();
  void OnGameStartRefused(Network::ErrorType errorType) override;
  bool ShowCost(PointConsumptionEffect::CallbackMethodExit ended) override;

  const StadiumProgress::Info f_info;
  int32_t f_numMatches;
  const Won f_won;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  engine::Own<RepeatPlaySettingDialog> f_repeatPlay;
  engine::Ref<EnearnedWinEffect> f_skip;
  std::vector<int32_t> f_victoryIDList;
  /// The chain of victories that the panel shows still counts.
  bool f_boosted = false;
};

}  // namespace Orvane

#pragma once

#include "backend/requests/GameEnd.h"
#include "rules/LeagueScore.h"
#include "screens/result/ResultPages.h"

#include <memory>
#include <optional>

namespace Orvane {

class CharacterFigure;
class ConfettiEffect;
class GameAdviceDialog;
class GameScoreAttack;
class LineupClipDirector;
class OKDialog;
class StageDetailDialog;
class TrainingGroundHeader;
class WeakenOffer;

/// Closes every match: gives the player what it has earned, lets the backend save it, and shows it page by page. In the end the
/// player leaves, or plays the stage again.
class GameResult final : public ResultPages {
 public:
  static constexpr int32_t EXIT_CODE_EXIT = 0, EXIT_CODE_RETRY = 1, EXIT_CODE_HOME = 2;
  enum : int32_t {
    PHASE_ITEM_CHECK = 0, PHASE_LOAD = 1, PHASE_SCORE = 5, PHASE_REWARD = 6, PHASE_CONFIRM_RETRY = 13, PHASE_RETRY_CONNECT = 14,
    PHASE_RETRY_WIPEOUT = 18, PHASE_RANKING = 21, PHASE_RANKING_BOSS = 22, PHASE_CONFIRM_WEAKEN = 23, PHASE_ADVICE = 28,
    PHASE_EVENT_ENDED = 31, PHASE_STOP_REPEAT = 32,
  };

  GameResult();
  ~GameResult() override;

  void OnAwake() override;
  void OnDestroy() override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  /// Whoever has too few points is led to the shop, and comes back to the result.
  void OnSignal(int32_t signalCode) override;

 private:
  void RunPhase() override;
  void CountLosses() const;
  static const GameScoreAttack* GetScoreAttack();
  void ItemCheck();
  void Load();
  void OpenResult();

  // Behind the pages
  void LoadBenchFigure();
  void StartLineup();
  void OnLineupStarted();
  void EndConfetti();

  // Pages
  void Score();
  void Reward();
  void OnRewardsShown() override;
  void League();
  void Rivals();
  void OpenEventResult(engine::Own<Menu> page);
  /// The player has read it, and goes on.
  bool IsEventResultLeft();
  void LevelUp() override;
  void Advice();
  void End(int32_t exitCode) override;
  /// The player reads it, and then something else follows.
  bool IsNoticeRead(std::string_view textName);

  // Once more
  bool CanRetry() const;
  bool IsWeakenOffered() const;
  void OfferWeakening();
  void AddTrainingGroundHeader();
  void StartRetry();
  void ConfirmRetry();
  void ConnectGameStart();
  void OnGameStartRefused(Network::ErrorType errorType);
  bool ShowCost();
  void WipeOutForRetry();
  /// The event of the stage is over.
  bool IsEventOver() const;
  void EndEvent();

  // Several matches in a row
  bool IsRepeating() const;
  void StopRepeat();

  engine::Own<Network::Connector::GameEnd> f_gameEnd;
  LeagueScore f_leagueScore;
  RivalPower f_rivalPower;
  /// The result of the event that the match belongs to.
  engine::Own<Menu> f_eventResult;
  engine::Own<GameAdviceDialog> f_gameAdviceDialog;
  engine::Own<OKDialog> f_OKDialog;
  engine::Own<StageDetailDialog> f_stageDetailDialog;
  engine::Own<WeakenOffer> f_weakenOffer;
  engine::Ref<TrainingGroundHeader> f_trainingGroundHeader;
  engine::Ref<LineupClipDirector> f_lineupClipDirector;
  engine::Ref<CharacterFigure> f_benchFigure;
  engine::Ref<ConfettiEffect> f_confettiEffect;
  bool f_losed = false, f_adviceGiven = false, f_eventEnded = false;
  /// The next feat to light.
  int32_t f_rewardCount = 0;
};

}  // namespace Orvane

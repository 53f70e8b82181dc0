#pragma once

#include "backend/requests/GameEnd.h"
#include "screens/league/LeagueScore.h"
#include "ui/SubScreen.h"

#include <memory>
#include <optional>

namespace Orvane {

class CharacterGet;
class ConfettiEffect;
class FanGetEffect;
class GameAdviceDialog;
class GameResultMenu;
class GameScoreAttack;
class LineupClipDirector;
class MatchRewards;
class StageDetailDialog;
class TrainingGroundHeader;
class WeakenOffer;

/// Closes every match: gives the player what it has earned, lets the backend save it, and shows it page by page. In the end the
/// player leaves, or plays the stage again.
class GameResult final : public SubScreen {
 public:
  static constexpr int32_t EXIT_CODE_EXIT = 0, EXIT_CODE_RETRY = 1, EXIT_CODE_HOME = 2;
  enum : int32_t {
    PHASE_ITEM_CHECK = 0, PHASE_LOAD = 1, PHASE_FADE_OUT = 4, PHASE_SCORE = 5, PHASE_REWARD = 6, PHASE_LEVELUP = 7, PHASE_EXIT = 8, PHASE_CHARACTER_GET = 9,
    PHASE_ITEM_GET = 11, PHASE_CONFIRM_RETRY = 13, PHASE_RETRY_CONNECT = 14, PHASE_RETRY_WIPEOUT = 18, PHASE_FAN_GET = 20, PHASE_RANKING = 21,
    PHASE_CONFIRM_WEAKEN = 23, PHASE_ADVICE = 28,
  };

  GameResult();
  ~GameResult() override;

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;
  /// Only the bar's buttons lead on.
  void OnBackKey() override {}
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  void CountLosses() const;
  static const GameScoreAttack* GetScoreAttack();
  void ItemCheck();
  void Load();
  void OpenResult();

  // Behind the pages
  void StartLineup();
  void OnLineupStarted();
  void EndConfetti();

  // Pages
  void Score();
  void League();
  void Reward();
  void ItemGet();
  void FanGet();
  void GetCharacter();
  void LevelUp();
  void Advice();
  void FadeOut();
  void End(int32_t exitCode);
  /// Closes the present page for good.
  void Leave();

  /// Who played was the player's own.
  bool HasOwnTeam() const;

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

  bool IsCenterDecidedEnd() const;
  /// Presses the button for a player who only watches.
  void AutoSended();

  std::unique_ptr<MatchRewards> f_rewards;
  engine::Own<Network::Connector::GameEnd> f_gameEnd;
  engine::Ref<GameResultMenu> f_resultMenu;
  LeagueScore f_leagueScore;
  /// Of the event that the match belongs to.
  engine::Own<Menu> f_eventResult;
  engine::Own<GameAdviceDialog> f_gameAdviceDialog;
  engine::Own<FanGetEffect> f_fanGetEffect;
  engine::Own<CharacterGet> f_characterGet;
  engine::Own<StageDetailDialog> f_stageDetailDialog;
  engine::Own<WeakenOffer> f_weakenOffer;
  engine::Ref<TrainingGroundHeader> f_trainingGroundHeader;
  engine::Ref<LineupClipDirector> f_lineupClipDirector;
  engine::Ref<ConfettiEffect> f_confettiEffect;
  bool f_losed = false, f_adviceGiven = false;
  /// The next feat to light, and the next reward to show.
  int32_t f_rewardCount = 0, f_itemAppearCount = 0;
  /// Ticks without a touch.
  int32_t f_autoSendingCounter = 0;
  /// Of the sound that goes on while experience is counted; -1 for none.
  int32_t f_gaugeUpSeChannel = -1;
};

}  // namespace Orvane

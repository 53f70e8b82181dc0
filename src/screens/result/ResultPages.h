#pragma once

#include "ui/SubScreen.h"

#include <memory>

namespace Orvane {

class CharacterGet;
class FanGetEffect;
class GameResultMenu;
class MatchRewards;

/// What a victory or a defeat has brought, page by page: the rewards, the stadium's fans, a character that joins, and how the
/// members grow by it. The bar below leads on.
class ResultPages : public SubScreen {
 public:
  enum : int32_t {
    PHASE_FADE_OUT = 4, PHASE_LEVELUP = 7, PHASE_EXIT = 8, PHASE_CHARACTER_GET = 9, PHASE_ITEM_GET = 11, PHASE_FAN_GET = 20,
  };

  ResultPages();
  ~ResultPages() override;

  void OnAwake() override;
  void OnUpdate() override;
  /// Only the bar's buttons lead on.
  void OnBackKey() override {}

 protected:
  /// Runs the phase of the present page.
  virtual void RunPhase();
  /// True when nothing is left to count.
  bool ShowExperience();
  virtual void LevelUp();
  /// The rewards have been seen, and whoever has joined the team.
  virtual void OnRewardsShown();
  void FadeOut();
  virtual void End(int32_t exitCode);
  /// Closes the present page for good.
  void Leave();

  /// Who played was the player's own.
  bool HasOwnTeam() const;
  bool IsCenterDecidedEnd() const;
  /// Presses the button for a player who only watches.
  void AutoSended();

  std::unique_ptr<MatchRewards> f_rewards;
  engine::Ref<GameResultMenu> f_resultMenu;
  /// Ticks without a touch.
  int32_t f_autoSendingCounter = 0;

 private:
  void ItemGet();
  void FanGet();
  void GetCharacter();

  engine::Own<FanGetEffect> f_fanGetEffect;
  engine::Own<CharacterGet> f_characterGet;
  /// The next reward to show.
  int32_t f_itemAppearCount = 0;
  /// The channel of the sound that goes on while experience is counted; -1 for none.
  int32_t f_gaugeUpSeChannel = -1;
};

}  // namespace Orvane

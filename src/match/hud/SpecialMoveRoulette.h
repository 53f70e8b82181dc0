#pragma once

#include "match/core/MovePower.h"
#include "match/core/RouletteWheel.h"
#include "match/play/SpecialMove.h"
#include "ui/Menu.h"

namespace Orvane {

/// The wheel of chance between a shot and the keeper. Both powers decide how large the shares are; the needle does the rest.
/// All is told from the side of the player who looks at it.
class SpecialMoveRoulette final : public Menu, public ISpecialMoveAdditionalEvent {
 public:
  /// What the player's own side does.
  enum class RouletteType : int32_t { None = -1, Shoot, Keeper };
  enum class Result : int32_t { None = -1, Success, Failure };
  using BonusTelop = RouletteBonusTelop;

  // In ticks
  static constexpr int32_t OPEN_VIEW_TIME = 15, ROULETTE_TIME = 45, DECIDED_VIEW_TIME = 15, RESULT_VIEW_TIME = 30, BLINK_SWITCH_TIME = 10;

  SpecialMoveRoulette(int32_t shootPower, int32_t keeperPower, GameTeam shootedTeam, int32_t renderLayer, int32_t winningCorrectionRate);

  bool IsFinished() const override { return IsExited(); }
  // Neither before the needle has stopped
  bool IsSuccessed() const override { return f_result == Result::Success; }
  bool IsFailed() const override { return f_result == Result::Failure; }

  void OnAwake() override;
  void OnUpdate() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;

 private:
  enum SpriteGroup : int32_t { SPRITE_GROUP_ROULETTE, SPRITE_GROUP_BALLOON, SPRITE_GROUP_TELOP };

  Result ResultOf(const RouletteWheel::Part& part) const;
  void ShowChance(int32_t chance);
  void ShowBonus(int32_t chance);
  void ShowWheel(int32_t keeperRate);
  void StartRoulette();
  void StopRoulette();
  void ShowResult();
  void ResetColor();
  void UpdateColor();
  void UpdateBlink();

  const RouletteType f_rouletteType;
  const int32_t f_layer;
  const RouletteRates f_rates;
  RouletteWheel f_wheel;
  /// The chart's number of each part.
  std::vector<int32_t> f_elements;
  engine::Ref<MenuSprite> f_roulette;
  int32_t f_stopAngle = 0;
  size_t f_decidedPart = 0;
  Result f_result = Result::None;
  bool f_playing = false, f_blinking = false;
  int32_t f_blinkTime = 0, f_seChannel = -1;
};

}  // namespace Orvane

#pragma once

#include "match/play/KeeperWheel.h"
#include "ui/Menu.h"

namespace Orvane {

/// Shows the wheel of chance between a shot and the keeper: the match spins it once the needle starts. All is told from the side
/// of the player who looks at it.
class SpecialMoveRoulette final : public Menu {
 public:
  /// What the player's own side does.
  enum class RouletteType : int32_t { None = -1, Shoot, Keeper };
  enum class Result : int32_t { Success, Failure };
  using BonusTelop = RouletteBonusTelop;

  // In ticks
  static constexpr int32_t OPEN_VIEW_TIME = 15, ROULETTE_TIME = 45, DECIDED_VIEW_TIME = 15, RESULT_VIEW_TIME = 30,
                           BLINK_SWITCH_TIME = 10;

  SpecialMoveRoulette(std::shared_ptr<KeeperWheel> wheel, int32_t renderLayer);

  void OnAwake() override;
  void OnUpdate() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;

 private:
  enum SpriteGroup : int32_t { SPRITE_GROUP_ROULETTE, SPRITE_GROUP_BALLOON, SPRITE_GROUP_TELOP };

  Result ResultOf(const RouletteWheel::Part& part) const { return f_wheel->IsWon(part) ? Result::Success : Result::Failure; }
  void ShowChance(int32_t chance);
  void ShowBonus(int32_t chance);
  void ShowWheel();
  void StartRoulette();
  void StopRoulette();
  void ShowResult();
  void ResetColor();
  void LightUp(size_t part);
  void UpdateColor();
  void UpdateBlink();

  const std::shared_ptr<KeeperWheel> f_wheel;
  const RouletteType f_rouletteType;
  const int32_t f_layer;
  /// The chart's number of each part.
  std::vector<int32_t> f_elements;
  engine::Ref<MenuSprite> f_roulette, f_guide;
  bool f_playing = false, f_blinking = false;
  int32_t f_blinkTime = 0, f_seChannel = -1;
};

}  // namespace Orvane

#pragma once

#include "framework/Define.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"

#include <array>

namespace Orvane {

class MenuSprite;

/// The banners across the screen, one at a time: whose turn it is, goals, what has become of a shot.
class Telop final : public Task {
 public:
  using Type = TelopType;

  static constexpr int32_t PHASE_WAIT = 0, PHASE_LOAD = 1, PHASE_SHOW = 2, PHASE_CLOSE = 3;
  static constexpr float OFFSET_Y = 24;

  /// Takes the place of the present one at once.
  void Play(Type type, float speed = 1, int32_t renderLayer = Define::RENDER_LAYER_SUBSCREEN);
  /// One that has opened still closes.
  void Stop();
  bool IsPlaying() const { return GetPhase() != PHASE_WAIT; }
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  bool IsClosing() const { return GetPhase() == PHASE_CLOSE; }
  bool IsOpened() const { return f_opened; }
  /// The cue of the card before the kick-off; -1 until it comes.
  int32_t GetReceiveParam() const;

  void OnAwake() override;
  void OnUpdate() override;
  void OnSignal(int32_t signalCode) override;

 private:
  enum Slot : size_t { MENU_MAIN, MENU_SUB, MENU_NUM };

  void Load();
  void Show();
  void FillCard();
  void FillRule();
  void ShowGoal();
  void ShowRemainingTime();
  void CloseSprites();
  void End();
  MenuSprite& Build(Slot slot, std::string_view layout, std::string_view animation);
  bool IsIdle(Slot slot) const;

  std::array<engine::Ref<MenuSprite>, MENU_NUM> f_sprites;
  Type f_type = Type::None;
  bool f_opened = false;
  float f_speed = 1;
  int32_t f_renderLayer = Define::RENDER_LAYER_SUBSCREEN;
};

}  // namespace Orvane

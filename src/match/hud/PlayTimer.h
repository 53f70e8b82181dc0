#pragma once

#include "framework/Tween.h"
#include "match/core/Clocks.h"
#include "match/play/Match.h"
#include "ui/Menu.h"

namespace Orvane {

class Character;
class Sprite;

/// The time that a side has for a play: the seconds beside the centre spot, the last ones counted aloud. The numbers are those of
/// `Match()`.
class PlayTimer final : public Menu {
 public:
  using TimerMode = PlayTimerMode;
  enum class ColorType : int32_t { Normal, Danger, Num };

  explicit PlayTimer(GameTeam team) : f_team(team) {}

  GameTeam GetTeam() const { return f_team; }
  PlayClock& clock() const { return Match().side(f_team).playClock; }

  void SetTimeLimit(TimerMode mode, int32_t seconds) { SetTimeLimitMicroseconds(mode, seconds * int64_t{1'000'000}); }
  void SetTimeLimitMicroseconds(TimerMode mode, int64_t limit) { clock().timeLimitMicroseconds[mode] = limit; }
  int64_t GetTimeLimitToMicroseconds(TimerMode mode) const { return Clocks::TimeLimit(clock(), mode); }
  bool IsTimeLimit() const { return Clocks::IsTimeLimit(clock()); }
  int64_t GetTimeMicroseconds() const { return clock().timeMicroseconds; }
  void SetTimeMicroseconds(int64_t time) { Clocks::SetTime(clock(), time); }
  int64_t GetRemainingTimeToMicroseconds() const { return Clocks::RemainingTime(clock()); }
  /// In seconds that have begun.
  int32_t GetRemainingTime() const;
  void ResetTime();
  void Start() { clock().started = true; }
  void Stop() { clock().started = false; }
  void SetTimerMode(TimerMode mode);
  TimerMode GetTimerMode() const { return clock().mode; }

  void EnableNumberUpdate() { f_numberUpdateEnabled = true; }
  void DisableNumberUpdate() { f_numberUpdateEnabled = false; }
  void EnableAlert() { f_alertEnabled = true; }
  void DisableAlert() { f_alertEnabled = false; }
  void EnableAutoUpdateTime() { clock().autoUpdateEnabled = true; }
  void DisableAutoUpdateTime() { clock().autoUpdateEnabled = false; }
  void SetColorType(ColorType colorType);
  using Menu::Show;
  using Menu::Hide;
  /// The number is seen while the play's time runs, and never at other times.
  void Show() { f_shown = true; }
  void Hide() { f_shown = false; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnOpen(int32_t groupNo) override;

 private:
  void UpdateNumber();
  void UpdateAlert();
  void UpdateVisibility();

  const GameTeam f_team;
  engine::Ref<MenuSprite> f_menuSprite;
  ColorType f_colorType = ColorType::Normal;
  int32_t f_shownNumber = -1;
  /// How many of the last seconds have been called.
  int32_t f_alertStep = 0;
  bool f_alertEnabled = true, f_numberUpdateEnabled = true;
  bool f_shown = false, f_visible = false;
};

/// A ring around the character whose player must hurry.
class PlayTimerGauge final : public Task {
 public:
  enum class ColorType : int32_t { CautionNormal, CautionExtra, Warning };
  static constexpr int32_t PHASE_LOAD = 0, PHASE_WAIT = 1, PHASE_OPEN = 2, PHASE_CLOSE = 3;

  /// Round whom the side has selected: not before little of the time is left.
  void Follow(GameTeam team);
  void Open();
  void Close();
  bool IsOpening() const { return GetPhase() == PHASE_OPEN; }
  bool IsOpened() const { return f_opened; }
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  void SetPosition(const engine::Vector3& position);
  void SetPosition(const Character& character);
  engine::Vector3 GetPosition() const;
  void SetFillAmount(float fillAmount);
  float GetFillAmount() const;
  void MoveFillAmount(float fillAmount, int32_t time, Interpolation::Mode mode);
  bool IsFillAmountMoving() const;
  void Show();
  void Hide();
  void SetColorType(ColorType colorType);
  ColorType GetColorType() const { return f_colorType; }
  void Blink(bool blinked);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  engine::Ref<MenuSprite> f_menuSprite;
  ColorType f_colorType = ColorType::CautionNormal;
  bool f_opened = false, f_blinked = false;
  int32_t f_blinkUpdateTime = 0;
};

/// The last seconds of a play, written large on the pitch.
class CountDownEffect final : public Task {
 public:
  static constexpr int32_t PHASE_LOAD = 0, PHASE_WAIT = 1;

  void SetPosition(const engine::Vector3& position);
  void SetRotation(const engine::Vector3& rotation);
  void MoveRotation(const engine::Vector3& rotation, const MoveTiming& timing);
  void SetNumber(int32_t number);
  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }
  bool IsShown() const { return f_shown; }
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void SetShown(bool shown);

  engine::Ref<Sprite> f_sprite;
  engine::Vector3 f_position, f_rotation;
  bool f_shown = false;
  int32_t f_number = 0;
};

}  // namespace Orvane

#pragma once

#include "engine/Controls.h"
#include "engine/EnumArray.h"
#include "ui/ControlWidget.h"

#include <array>

namespace Orvane {

/// What buttons and toggles have in common: they follow one finger, and turn what it does into states that last until
/// their next update, with colours, images and sounds. Held, they repeat.
class PressWidget : public ControlWidget {
 public:
  struct StatusInfo {
    static std::span<const engine::Field> Fields();
    std::shared_ptr<engine::Image> normalSprite, touchedSprite;
  };
  /// An image that changes with the state, and with the switch number.
  struct SpriteInfo {
    static std::span<const engine::Field> Fields();
    engine::Ref<engine::ImageGraphic> targetSprite;
    std::vector<StatusInfo> statusInfos;
  };
  struct ColorInfo {
    static std::span<const engine::Field> Fields();
    engine::ColorBlock colors;
    engine::Color touchedInvalidColor;
    /// One for each number of a colour set; one that is missing has the colours above.
    std::vector<engine::ColorBlock> colorSets;
    std::vector<engine::Color> touchedInvalidColors;
    engine::Ref<engine::Graphic> graphicObject;
  };

  // From the layout.
  bool enabledColor = false;
  std::vector<ColorInfo> colorInfos;
  bool enabledSprite = false;
  int32_t maxOfSwitches = 0;
  std::vector<SpriteInfo> spriteInfos;

  bool IsDowned() const { return f_downed; }
  bool IsTouched() const { return f_touched; }
  bool IsRepeatTouched() const { return f_repeatTouched; }
  bool IsDecided() const { return f_decided; }
  bool IsCanceled() const { return f_released && !f_decided; }
  /// Held, and the finger has left it.
  bool IsOuted() const { return f_touched && f_outed; }
  /// Updates for which it has been held.
  int32_t GetTouchingTime() const { return f_touchingTime; }

  /// Greyed, it still answers touches in its own way.
  bool IsEnabled() const { return f_control->interactable(); }
  virtual void EnableEvent() = 0;
  virtual void DisableEvent() = 0;
  void StoreControl();
  void RestoreControl();
  void Pause(bool paused);

  void SetRepeatIntervalTime(int32_t ticks) { f_repeatIntervalTime = ticks; }
  void SetRepeatDelayTime(int32_t ticks) { f_repeatDelayTime = ticks; }
  /// The sound of a state, or the one that a greyed widget has instead. States without a sound of their own are ignored.
  void SetSound(const WidgetSound& sound, ButtonStatus status, bool invalidated = false);
  int32_t GetSwitchImageNo() const { return f_switchImageNo; }
  /// A decision before the next update then does not move it on.
  void SetSwitchImageNo(int32_t switchImageNo);

  void Bind(BaseMenuSprite* menuSprite) override;

 protected:
  static constexpr int32_t NO_FINGER = INT32_MAX;

  explicit PressWidget(engine::Selectable* control) : f_control(control) {}

  /// Calls whoever waits for the state.
  virtual void Call(ButtonStatus status) = 0;
  /// Tells the observers, who hear of all states.
  virtual void Notify(ButtonStatus status) {}
  void Tell(ButtonStatus status) {
    Call(status);
    Notify(status);
  }
  virtual void ShowColor(ButtonStatus status);
  virtual void PlayAnimation(ButtonStatus status) {}
  virtual int32_t colorSet() const { return -1; }
  void Look(ButtonStatus status) {
    ShowColor(status);
    PlayAnimation(status);
  }
  void SetImage(ButtonStatus status);
  void PlaySound(ButtonStatus status) const;
  bool HasNamedCancelSound() const { return !f_sounds[0][ButtonStatus::Canceled].name.empty(); }

  /// Back to where nothing touches it.
  virtual void Reset();
  virtual void Cancel() = 0;
  virtual void SetNormal() { f_touched ? Cancel() : Reset(); }
  void BeginTouch();
  /// As if held, without a finger.
  void SimulateTouch();
  void SimulateRepeat();
  bool CatchFinger(int32_t pointerId);
  void LetFingerGo();
  /// In every update: a decision moves the image on.
  void AdvanceSwitchImage();
  /// What an update does while it is held.
  void Hold();
  void Rest();
  void OnSuspend() { SetNormal(); }
  int32_t id() const { return f_control->instanceID(); }

  engine::Selectable* const f_control;
  bool f_paused = false;
  bool f_downed = false, f_touched = false, f_released = false, f_decided = false, f_repeatTouched = false;
  bool f_outed = false;
  /// A release was taken, and its look has yet to be shown.
  bool f_upped = false;
  int32_t f_currentMainFingerID = NO_FINGER;
  bool f_waitingForInput = true;
  bool f_eventTriggerEnabled = true;

 private:
  int32_t f_repeatCounter = 0, f_repeatIntervalTime = 15, f_repeatDelayTime = 15;
  int32_t f_touchingTime = 0;
  int32_t f_switchImageNo = 0;
  bool f_changedSwitchImageNo = false;
  bool f_storeEventTriggerEnabled = true, f_stored = false;
  /// For an enabled and for a greyed widget. States that share one have it at the first of them.
  std::array<engine::EnumArray<ButtonStatus, WidgetSound>, 2> f_sounds;
};

/// For the field list of a widget's class.
#define PRESS_WIDGET_FIELDS(Class)                                                                                     \
  FIELD(Class, enabledColor), FIELD(Class, colorInfos), FIELD(Class, enabledSprite), FIELD(Class, maxOfSwitches),      \
      FIELD(Class, spriteInfos)

}  // namespace Orvane

/*
 * Turns a press into flags, colours, images, sounds and calls that buttons and toggles share.
 * BeginTouch starts a press, Hold counts it and gives out repeats, and Rest clears up once it has
 * been released; Reset drops everything at once. Derived classes decide when these steps run and
 * supply Call, Cancel and the event switches. A finger belongs to one widget through a list of ids
 * kept by Graphic, so whatever catches it must also let it go.
 */
#include "ui/PressWidget.h"

#include "assets/Sound.h"
#include "engine/Image.h"
#include "framework/SystemConfig.h"
#include "graphics/Graphic.h"

namespace Orvane {

// Layout

std::span<const engine::Field> PressWidget::StatusInfo::Fields() {
  static const engine::Field fields[] = {FIELD(StatusInfo, normalSprite), FIELD(StatusInfo, touchedSprite)};
  return fields;
}

std::span<const engine::Field> PressWidget::SpriteInfo::Fields() {
  static const engine::Field fields[] = {FIELD(SpriteInfo, targetSprite), FIELD(SpriteInfo, statusInfos)};
  return fields;
}

std::span<const engine::Field> PressWidget::ColorInfo::Fields() {
  static const engine::Field fields[] = {FIELD(ColorInfo, colors), FIELD(ColorInfo, touchedInvalidColor),
                                         FIELD(ColorInfo, colorSets), FIELD(ColorInfo, touchedInvalidColors),
                                         FIELD(ColorInfo, graphicObject)};
  return fields;
}

void PressWidget::Bind(BaseMenuSprite* menuSprite) {
  ControlWidget::Bind(menuSprite);
  const SystemConfig::Input& input = Object::systemConfig()->input;
  SetRepeatIntervalTime(input.buttonRepeatIntervalTime);
  SetRepeatDelayTime(input.buttonRepeatDelayTime);
  const Graphic* graphic = Graphic::GetInstance();
  // A file number goes before a name; -1 means that there is no number.
  const auto sound = [](int32_t number, const std::string& name) {
    return number != -1 ? WidgetSound(number) : WidgetSound(name);
  };
  // Touched fills the slot from which Downed is played, so these four reach each slot that SoundOf
  // can name.
  for (const ButtonStatus status :
       {ButtonStatus::Touched, ButtonStatus::Decided, ButtonStatus::Canceled, ButtonStatus::RepeatTouched}) {
    SetSound(
        sound(graphic->GetValidatedButtonSoundDefaultFileNo(status), graphic->GetValidatedButtonSoundDefaultFileName(status)),
        status);
    SetSound(
        sound(graphic->GetInvalidatedButtonSoundDefaultFileNo(status), graphic->GetInvalidatedButtonSoundDefaultFileName(status)),
        status, true);
  }
}

// Switches

void PressWidget::StoreControl() {
  f_storeEventTriggerEnabled = f_eventTriggerEnabled;
  f_stored = true;
}

void PressWidget::RestoreControl() {
  // Does nothing unless StoreControl has run before. The stored value is kept, so restoring twice
  // gives the same result.
  if (f_stored) f_storeEventTriggerEnabled ? EnableEvent() : DisableEvent();
}

void PressWidget::Pause(bool paused) {
  // Only a change counts. Pausing and resuming both drop a touch, while a repeated call with the
  // same value leaves it alone.
  if (std::exchange(f_paused, paused) != paused) SetNormal();
}

// Looks

void PressWidget::ShowColor(ButtonStatus status) {
  if (!enabledColor || !f_control->sceneObject()->activeInHierarchy()) return;
  // The default set of -1 becomes the largest size_t and fails the range checks below, so the
  // plain colours are used. The same goes for set 2 when the layout has only two.
  const auto set = static_cast<size_t>(colorSet());
  for (const ColorInfo& info : colorInfos) {
    if (info.graphicObject == nullptr) continue;
    const engine::ColorBlock& colors = set < info.colorSets.size() ? info.colorSets[set] : info.colors;
    const bool greyed = !IsEnabled();
    if (status == ButtonStatus::Downed) {
      const engine::Color& invalid =
          set < info.touchedInvalidColors.size() ? info.touchedInvalidColors[set] : info.touchedInvalidColor;
      info.graphicObject->CrossFadeColor(greyed ? invalid : colors.pressedColor, colors.fadeDuration);
    } else {
      // Going back to Normal while greyed skips the fade; other changes take the block's
      // fadeDuration.
      const bool atOnce = greyed && status == ButtonStatus::Normal;
      info.graphicObject->CrossFadeColor(greyed ? colors.disabledColor : colors.normalColor, atOnce ? 0 : colors.fadeDuration);
    }
  }
}

void PressWidget::SetImage(ButtonStatus status) {
  if (!enabledSprite || status == ButtonStatus::DecidedEnd) return;
  const bool touched = status == ButtonStatus::Downed || status == ButtonStatus::Touched || status == ButtonStatus::RepeatTouched;
  for (const SpriteInfo& info : spriteInfos) {
    // A switch number without images leaves the target as it is. A negative one turns into a huge
    // index and is skipped too.
    if (info.targetSprite == nullptr || static_cast<size_t>(f_switchImageNo) >= info.statusInfos.size()) continue;
    const StatusInfo& images = info.statusInfos[static_cast<size_t>(f_switchImageNo)];
    const auto& image = touched ? images.touchedSprite : images.normalSprite;
    if (image != nullptr) info.targetSprite->image = image;
  }
}

void PressWidget::SetSwitchImageNo(int32_t switchImageNo) {
  f_switchImageNo = switchImageNo;
  f_changedSwitchImageNo = true;
}

void PressWidget::AdvanceSwitchImage() {
  // Cleared in each call, decided or not, so a number set by hand holds back no later decision.
  // With maxOfSwitches at 3, decisions lead through 0, 1, 2 and back to 0.
  const bool chosen = std::exchange(f_changedSwitchImageNo, false);
  // A tab has no switches: touched again, the page that is open stays bright.
  if (f_decided && enabledSprite && !chosen && maxOfSwitches > 0 && ++f_switchImageNo >= maxOfSwitches) f_switchImageNo = 0;
}

namespace {
/// `Normal` for the states that are silent.
ButtonStatus SoundOf(ButtonStatus status) {
  // States that sound alike are folded into one slot, for storing and for playing.
  switch (status) {
    case ButtonStatus::Downed:
    case ButtonStatus::Touched: return ButtonStatus::Downed;
    case ButtonStatus::Decided:
    case ButtonStatus::DecidedEnd: return ButtonStatus::Decided;
    case ButtonStatus::Canceled:
    case ButtonStatus::RepeatTouched: return status;
    default: return ButtonStatus::Normal;
  }
}
}  // namespace

void PressWidget::SetSound(const WidgetSound& sound, ButtonStatus status, bool invalidated) {
  // Silent states are dropped here, so the Normal slot that PlaySound reads for them keeps its
  // default.
  if (SoundOf(status) != ButtonStatus::Normal) f_sounds[invalidated][SoundOf(status)] = sound;
}

void PressWidget::PlaySound(ButtonStatus status) const {
  const WidgetSound& sound = f_sounds[IsEnabled() ? 0 : 1][SoundOf(status)];
  if (!sound.name.empty()) {
    Sound::GetInstance()->effect().PlayOneShot(sound.name);
  } else if (sound.number != -1) {
    Sound::GetInstance()->effect().PlayOneShot(sound.number);
  }
}

// Steps

void PressWidget::Reset() {
  // The flags fall before the finger is let go. The repeat counter is not touched here.
  f_downed = f_touched = f_released = f_decided = f_repeatTouched = f_outed = false;
  SetImage(ButtonStatus::Normal);
  LetFingerGo();
}

void PressWidget::BeginTouch() {
  // All flags are set before anyone is told, so a callback that asks for the state already sees
  // the press.
  f_downed = f_touched = f_repeatTouched = true;
  f_released = f_decided = f_outed = false;
  f_repeatCounter = 0;
  Look(ButtonStatus::Downed);
  PlaySound(ButtonStatus::Downed);
  Tell(ButtonStatus::Downed);
  // The press is the first repeat.
  Tell(ButtonStatus::RepeatTouched);
}

void PressWidget::SimulateTouch() {
  // A press under way, real or simulated, is kept as it is.
  if (f_touched) return;
  Reset();
  f_downed = f_touched = true;
  f_outed = false;
  Look(ButtonStatus::Downed);
  // Those who wait are called with Touched, while observers hear Downed. No sound is played.
  Call(ButtonStatus::Touched);
  Notify(ButtonStatus::Downed);
}

void PressWidget::SimulateRepeat() {
  SimulateTouch();
  if (f_repeatCounter >= f_repeatIntervalTime) return;
  // Raising the counter marks the repeat as given: with an interval of 15, a call at 0 sets 15,
  // and another one then returns above.
  f_repeatCounter = f_repeatIntervalTime;
  f_repeatTouched = true;
}

bool PressWidget::CatchFinger(int32_t pointerId) {
  Graphic* graphic = Graphic::GetInstance();
  // When Graphic refuses the id, nothing has changed and the finger stays free for another widget.
  if (!graphic->CanInstanceIDAddToSelectingInstanceIDList(id(), 0)) return false;
  graphic->AddInstanceIDToSelectingInstanceIDList(id());
  f_currentMainFingerID = pointerId;
  return true;
}

void PressWidget::LetFingerGo() {
  // The id leaves the list only if a finger was held, so Reset can call this at any time.
  if (std::exchange(f_currentMainFingerID, NO_FINGER) != NO_FINGER)
    Graphic::GetInstance()->RemoveInstanceIDFromSelectingInstanceIDList(id());
}

void PressWidget::Hold() {
  Tell(ButtonStatus::Touched);
  ++f_touchingTime;
  // With a delay of 30 and an interval of 10, repeats fall due at counts 30, 40 and 50. An
  // interval of 0 gives a single repeat, at 30, and keeps the remainder from dividing by zero.
  const int32_t since = ++f_repeatCounter - f_repeatDelayTime;
  const bool due = since >= 0 && (f_repeatIntervalTime == 0 ? since == 0 : since % f_repeatIntervalTime == 0);
  // While the finger is outside, a repeat that falls due is swallowed.
  f_repeatTouched = due && !f_outed;
  if (f_outed) {
    // After the finger has come back the delay begins anew.
    SetImage(ButtonStatus::Outed);
    f_repeatCounter = 0;
  } else if (due) {
    SetImage(ButtonStatus::RepeatTouched);
    PlaySound(ButtonStatus::RepeatTouched);
    Tell(ButtonStatus::RepeatTouched);
  } else {
    SetImage(ButtonStatus::Touched);
  }
}

void PressWidget::Rest() {
  f_touchingTime = 0;
  // The touch flags outlive the release until this step, so they can still be read in between.
  // f_released and f_decided stay as they are.
  if (f_released) {
    f_touched = f_outed = f_repeatTouched = false;
    f_repeatCounter = 0;
  }
  SetImage(ButtonStatus::Normal);
}

}  // namespace Orvane

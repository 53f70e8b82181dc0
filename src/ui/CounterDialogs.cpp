#include "ui/CounterDialogs.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr std::string_view NUMERIC_INPUT_LAYOUT = "MenuPrefabs/Subs/sub_shop_counter";
constexpr std::string_view COUNTER_LAYOUT = "MenuPrefabs/Subs/sub_common_counter";
constexpr std::string_view CountNumberNames[]{"number_0", "number_1", "number_2", "number_3", "number_4",
                                              "number_5", "number_6", "number_7", "number_8", "number_9"};
}  // namespace

// NumericInputDialog

NumericInputDialog::NumericInputDialog(int32_t initCount, int32_t countMax, int32_t countMin)
    : f_count(initCount), f_countMax(std::min(countMax, COUNT_MAX)), f_countMin(std::max(countMin, COUNT_MIN)) {}

void NumericInputDialog::OnAwake() {
  HeaderDialog::OnAwake();
  SetName("NumericInputDialog");
}

void NumericInputDialog::OnLoad() { resourceLoader()->LoadRsPrefab(NUMERIC_INPUT_LAYOUT, this); }

void NumericInputDialog::OnMenuSpriteSet() {
  f_menuSprites = SetData({&NUMERIC_INPUT_LAYOUT, 1});
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetPositionByRatio({0, -25});
  SetButtonSound(Button::Plus, Define::SE::None);
  SetButtonSound(Button::Minus, Define::SE::None);
  SetButtonSound(Button::Yes, Define::SE::TitleDecide);
  SetButtonSound(Button::No, Define::SE::Cancel);
  sprite.Show(f_countMax < 100 ? "count_2" : "count_3");
  sprite.Hide(f_countMax < 100 ? "count_3" : "count_2");
  UpdateCounter();
  Open();
}

void NumericInputDialog::UpdateCounter() {
  // "0x" holds the tens and "x0" the ones; with three digits "0xx" comes first.
  struct Digit {
    std::string_view part;
    int32_t unit;
  };
  static constexpr Digit DIGITS[]{{"0xx", 100}, {"x0x", 10}, {"xx0", 1}, {"0x", 10}, {"x0", 1}};
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  for (const Digit& digit : DIGITS) sprite.SetImage(CountNumberNames[f_count / digit.unit % 10], digit.part);
  if (f_countMax == f_countMin) {
    InvalidateButton(Button::Plus, true);
    InvalidateButton(Button::Minus, true);
  }
  OnCountUpdate(f_count);
}

void NumericInputDialog::OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const bool first = std::exchange(f_countFirst, false);
  const bool plus = buttonName == GetButtonName(Button::Plus);
  if (!plus && buttonName != GetButtonName(Button::Minus)) return;
  const int32_t limit = plus ? f_countMax : f_countMin, other = plus ? f_countMin : f_countMax;
  const int32_t before = f_count;
  if (f_count == limit) {
    if (first) f_count = other;
  } else {
    f_count = std::clamp(f_count + (plus ? 1 : -1), f_countMin, f_countMax);
  }
  if (f_count != before) SOUND::SE().PLAY(Define::SE::Select);
  UpdateCounter();
}

void NumericInputDialog::OnBackKey() {
  if (!CanMenuTouch()) return;
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const std::string_view no = GetButtonName(Button::No);
  if (!sprite.IsButtonInvalidated(no) && sprite.IsButtonEnabled(no)) sprite.SetButtonStatus(ButtonStatus::Decided, no);
}

// CounterDialog

void CounterDialog::OnAwake() {
  Dialog::OnAwake();
  SetName("CounterDialog");
}

void CounterDialog::OnLoad() { resourceLoader()->LoadRsPrefab(COUNTER_LAYOUT, this); }

void CounterDialog::OnMenuSpriteSet() {
  static constexpr ButtonInfo BUTTON_INFOS[]{
      {Button::OK, "button_yes"}, {Button::No, "button_no"}, {Button::Plus, "button_plus"}, {Button::Minus, "button_minus"}};
  f_menuSprites = SetData({&COUNTER_LAYOUT, 1});
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetPositionByRatio({0, -30});
  sprite.SetDrawPriority(50);
  sprite.SetText(f_text, "index_total");
  f_buttonInfos = BUTTON_INFOS;
  UpdateCounter();
  Open();
}

void CounterDialog::UpdateCounter() {
  f_counter = std::min(f_counter, COUNTER_MAX);
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetNumberValue(f_counter, AlignmentType::Center, false);
  sprite.SetText(engine::FormatText("{0}→{1}", f_max, f_max - f_counter), "text_total");
}

void CounterDialog::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_yes" || buttonName == "button_no") Dialog::OnButtonDecided(buttonName, spriteIndex, groupNo);
}

void CounterDialog::OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_plus") f_counter = std::min({f_counter + 1, f_max, f_upperLimit});
  if (buttonName == "button_minus") f_counter = std::max(f_counter - 1, 0);
  UpdateCounter();
}

}  // namespace Orvane

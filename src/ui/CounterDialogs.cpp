/*
 * Lets the player pick a number with plus and minus and shows what the choice means, such as a
 * total price or what is left of an item. In the dialogs with a HeldCounter, a repeated touch goes
 * to Repeat, which moves the count within its limits, and a true result makes the dialog redraw
 * through UpdateCounter. CounterDialog steps a plain integer instead and does not wrap. Each
 * dialog draws its first number in OnMenuSpriteSet, when the sprites exist, and only then opens.
 */
#include "ui/CounterDialogs.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "player/Reward.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr std::string_view CountNumberNames[]{"number_0", "number_1", "number_2", "number_3", "number_4",
                                              "number_5", "number_6", "number_7", "number_8", "number_9"};

/// "0x" holds the tens and "x0" the ones; in layouts for three digits "0xx" comes first.
void ShowDigits(MenuSprite& sprite, int32_t count) {
  struct Digit {
    std::string_view part;
    int32_t unit;
  };
  static constexpr Digit DIGITS[]{{"0xx", 100}, {"x0x", 10}, {"xx0", 1}, {"0x", 10}, {"x0", 1}};
  // Parts that the layout lacks are skipped, so one table serves both widths. For 345 the
  // divisions give 345 / 100 % 10 = 3, 345 / 10 % 10 = 4 and 345 / 1 % 10 = 5. A negative count is
  // drawn as zeros.
  for (const Digit& digit : DIGITS)
    if (sprite.GetGameObject(digit.part) != nullptr)
      sprite.SetImage(CountNumberNames[std::max(count, 0) / digit.unit % 10], digit.part);
}

}  // namespace

bool HeldCounter::Repeat(std::string_view buttonName) {
  // The flag is used up by the first repeat after OnButtonDowned, so later repeats of the same
  // hold count as held.
  const bool pressed = std::exchange(fresh, false);
  const bool plus = buttonName == "button_plus";
  if (!plus && buttonName != "button_minus") return false;
  const int32_t before = count;
  if (plus) {
    // With limits 1 to 10, a fresh press at 10 gives 1, while a held one gives min(11, 10) and
    // stays at 10.
    count = pressed && count == max ? min : std::min(count + 1, max);
  } else {
    count = pressed && count == min ? max : std::max(count - 1, min);
  }
  // A button held at its limit changes nothing and stays silent, but the result is still true.
  if (count != before) SOUND::SE().PLAY(Define::SE::Select);
  return true;
}

void SetCounterSounds(MenuSprite& row) {
  for (const std::string_view button : {"button_plus", "button_minus"})
    row.SetButtonSound(+Define::SE::None, ButtonStatus::Decided, button);
}

// NumericInputDialog

NumericInputDialog::NumericInputDialog(int32_t initCount, int32_t countMax, int32_t countMin)
    : HeaderDialog(DialogLooks::NUMERIC_INPUT), f_counter{initCount, std::min(countMax, COUNT_MAX),
                                                          std::max(countMin, COUNT_MIN)} {}

void NumericInputDialog::OnMenuSpriteSet() {
  // The base version is not called: it would run SetUp, which OnLoaded does already for this
  // dialog.
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // A maximum of 99 still fits the two-digit part; from 100 on the three-digit one is shown.
  sprite.Show(f_counter.max < 100 ? "count_2" : "count_3");
  sprite.Hide(f_counter.max < 100 ? "count_3" : "count_2");
  UpdateCounter();
  Open();
}

void NumericInputDialog::OnOpened(int32_t groupNo) {
  // All buttons can be pressed now: those that change nothing go back.
  HeaderDialog::OnOpened(groupNo);
  UpdateCounter();
}

void NumericInputDialog::UpdateCounter() {
  ShowDigits(*f_menuSprites[SPRITE_DIALOG], f_counter.count);
  // With a single possible value, stepping and wrapping both end on the same number, so both
  // buttons are greyed.
  if (f_counter.max == f_counter.min) {
    InvalidateButton(Button::Plus, true);
    InvalidateButton(Button::Minus, true);
  }
  OnCountUpdate(f_counter.count);
}

void NumericInputDialog::OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (f_counter.Repeat(buttonName)) UpdateCounter();
}

void NumericInputDialog::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  HeaderDialog::OnButtonDecided(buttonName, spriteIndex, groupNo);
  // This has to follow the base call, which resets the selection to None. The choice can thus be
  // read before OnButtonDecidedEnd.
  f_selectedButton = FindButton(buttonName);
}

void NumericInputDialog::OnBackKey() {
  if (!CanMenuTouch()) return;
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const std::string_view no = GetButtonName(Button::No);
  // The back key stands for No alone here, and only while No could be pressed.
  if (!sprite.IsButtonInvalidated(no) && sprite.IsButtonEnabled(no)) sprite.SetButtonStatus(ButtonStatus::Decided, no);
}

// RegisterDialog

void RegisterDialog::OnLoad() {
  NumericInputDialog::OnLoad();
  // These are the icons that OnCountUpdate puts into the layout, so they are requested while the
  // dialog loads.
  for (const int32_t itemID : {Define::ITEM_ID_FREE_GAME_MONEY, Define::ITEM_ID_CHAGED_GAME_MONEY, f_moneyID})
    resourceLoader()->LoadRsTexture(IconOf(itemID), this, LOAD_PRIORITY_HIGH);
}

void RegisterDialog::OnCountUpdate(int32_t count) {
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // The price is widened before it is multiplied: 5,000,000 times 999 is 4,995,000,000, which does
  // not fit into 32 bits.
  sprite.SetText(engine::FormatText("{0:N0}", int64_t{f_price} * count), "text_total");
  sprite.SetTexture(IconOf(f_moneyID), "texture_item_money");
  // Who has no free coins left pays with bought ones.
  if (f_moneyID == Define::ITEM_ID_FREE_GAME_MONEY) {
    sprite.SetTexture(IconOf(Define::ITEM_ID_CHAGED_GAME_MONEY), "texture_item_money_sub");
    sprite.Show("texture_item_money_sub");
  } else {
    sprite.Hide("texture_item_money_sub");
  }
}

// RepeatPlaySettingDialog

RepeatPlaySettingDialog::RepeatPlaySettingDialog(std::string_view text, std::string_view additionalText, int32_t itemID,
                                                 int32_t numNeedItems, int32_t initCount, int32_t numItems)
    : Dialog(DialogLooks::REPEAT_PLAY), f_additionalText(additionalText), f_itemID(itemID), f_numNeedItems(numNeedItems),
      f_numItems(numItems), f_counter{initCount, numNeedItems != 0 ? std::clamp(numItems / numNeedItems, 1, REPEAT_PLAY_MAX) : 1, 1} {
  // What he has chosen before may cost more than he has now.
  f_counter.count = std::clamp(initCount, f_counter.min, f_counter.max);
  SplitText(text, f_title, f_message);
}

void RepeatPlaySettingDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsTexture(IconOf(f_itemID), this, LOAD_PRIORITY_HIGH);
}

void RepeatPlaySettingDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetText(f_additionalText, "text_message_supplement");
  sprite.SetTexture(IconOf(f_itemID), "texture_item");
  UpdateCounter();
  Open();
}

void RepeatPlaySettingDialog::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  UpdateCounter();
}

void RepeatPlaySettingDialog::UpdateCounter() {
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetText(engine::ToText(f_numItems, "N0"), "text_number_before");
  // With 25 items and 10 for each round, the constructor limits the count to 25 / 10 = 2, and a
  // count of 2 leaves 25 - 20 = 5.
  sprite.SetText(engine::ToText(f_numItems - f_numNeedItems * f_counter.count, "N0"), "text_number_after");
  ShowDigits(sprite, f_counter.count);
  // Both limits are 1 when a round costs nothing or the items cover fewer than two rounds.
  if (f_counter.max != f_counter.min) return;
  InvalidateButton(Button::Plus, true);
  InvalidateButton(Button::Minus, true);
}

void RepeatPlaySettingDialog::OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (f_counter.Repeat(buttonName)) UpdateCounter();
}

// CounterDialog

CounterDialog::CounterDialog(std::string_view text, int32_t max) : Dialog(DialogLooks::COUNTER), f_max(max) { f_message = text; }

void CounterDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  UpdateCounter();
  Open();
}

void CounterDialog::UpdateCounter() {
  // This cap holds beside the limits of the plus button: with f_max 150 and the default upper
  // limit, a step from 99 gives 100 and is brought back to 99 here.
  f_counter = std::min(f_counter, COUNTER_MAX);
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetNumberValue(f_counter, AlignmentType::Center, false);
  sprite.SetText(engine::FormatText("{0}→{1}", f_max, f_max - f_counter), "text_total");
}

void CounterDialog::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // Other buttons, plus and minus among them, do not reach the base and so leave f_selectedButton
  // as it is.
  if (buttonName == "button_yes" || buttonName == "button_no") Dialog::OnButtonDecided(buttonName, spriteIndex, groupNo);
}

void CounterDialog::OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The tightest limit wins: with f_max 5 and an upper limit of 3, the counter stops at 3. Minus
  // goes down to 0, though the counter starts at 1.
  if (buttonName == "button_plus") f_counter = std::min({f_counter + 1, f_max, f_upperLimit});
  if (buttonName == "button_minus") f_counter = std::max(f_counter - 1, 0);
  UpdateCounter();
}

}  // namespace Orvane

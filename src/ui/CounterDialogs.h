#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// A number that the player changes with plus and minus, which repeat while they are held.
struct HeldCounter {
  int32_t count, max, min;
  /// At a limit only a fresh press jumps to the other end, not a held one.
  bool fresh = false;

  /// One step, with its sound. False for any other button.
  bool Repeat(std::string_view buttonName);
};
/// Each step of a row's plus and minus is heard, and not the finger that goes.
void SetCounterSounds(MenuSprite& row);

/// The player chooses a number. Dialogs with another layout set theirs before it loads.
class NumericInputDialog : public HeaderDialog {
 public:
  static constexpr int32_t COUNT_MIN = 1, COUNT_MAX = 999;

  explicit NumericInputDialog(int32_t initCount = 0, int32_t countMax = COUNT_MAX, int32_t countMin = COUNT_MIN);

  virtual int32_t GetCount() const { return f_counter.count; }

  /// The sprite is there from here on.
  void OnLoaded() override { SetUp(); }
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnBackKey() override;
  void OnButtonDowned(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override { f_counter.fresh = true; }
  void OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 protected:
  virtual void UpdateCounter();
  /// After every redraw.
  virtual void OnCountUpdate(int32_t count) {}

  HeldCounter f_counter;
};

/// How many of something to buy, and what that costs.
class RegisterDialog final : public NumericInputDialog {
 public:
  RegisterDialog(int32_t moneyID, int32_t price, int32_t countMax)
      : NumericInputDialog(1, countMax, 1), f_moneyID(moneyID), f_price(price) {}

  void OnLoad() override;

 protected:
  void OnCountUpdate(int32_t count) override;

 private:
  int32_t f_moneyID, f_price;
};

/// How often to play a stage in a row. Each time takes some of an item.
class RepeatPlaySettingDialog final : public Dialog {
 public:
  static constexpr int32_t REPEAT_PLAY_MAX = 10;

  /// `numItems`: what the player has of it.
  RepeatPlaySettingDialog(std::string_view text, std::string_view additionalText, int32_t itemID, int32_t numNeedItems,
                          int32_t initCount, int32_t numItems);

  int32_t GetCount() const { return f_counter.count; }

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDowned(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override { f_counter.fresh = true; }
  void OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void UpdateCounter();

  std::string f_additionalText;
  int32_t f_itemID, f_numNeedItems, f_numItems;
  HeldCounter f_counter;
};

/// A number beside a total and what remains of it.
class CounterDialog final : public Dialog {
 public:
  CounterDialog(std::string_view text, int32_t max);

  int32_t GetCounterNum() const { return f_counter; }
  void SetUpperLimit(int32_t upperLimit) { f_upperLimit = upperLimit; }

  void OnMenuSpriteSet() override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  static constexpr int32_t COUNTER_MAX = 99;
  void UpdateCounter();

  int32_t f_max;
  int32_t f_counter = 1;
  int32_t f_upperLimit = 100;
};

}  // namespace Orvane

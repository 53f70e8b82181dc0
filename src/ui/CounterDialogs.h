#pragma once

#include "framework/Dialog.h"

namespace Orvane {

/// The player chooses a number with plus and minus, which repeat while they are held.
class NumericInputDialog : public HeaderDialog {
 public:
  static constexpr int32_t COUNT_MIN = 1, COUNT_MAX = 999;

  explicit NumericInputDialog(int32_t initCount = 0, int32_t countMax = COUNT_MAX, int32_t countMin = COUNT_MIN);

  virtual int32_t GetCount() const { return f_count; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnBackKey() override;
  using HeaderDialog::OnButtonDowned;
  using HeaderDialog::OnButtonRepeatTouched;
  void OnButtonDowned(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override { f_countFirst = true; }
  void OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 protected:
  /// After every redraw.
  virtual void OnCountUpdate(int32_t count) {}
  void UpdateCounter();

 private:
  int32_t f_count;
  const int32_t f_countMax, f_countMin;
  /// At a limit only a fresh press jumps to the other end, not a held one.
  bool f_countFirst = false;
};

/// A number beside a total and what remains of it.
class CounterDialog final : public Dialog {
 public:
  CounterDialog(std::string_view text, int32_t max) : f_text(text), f_max(max) {}

  int32_t GetCounterNum() const { return f_counter; }
  void SetUpperLimit(int32_t upperLimit) { f_upperLimit = upperLimit; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using Dialog::OnButtonDecided;
  using Dialog::OnButtonRepeatTouched;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  static constexpr int32_t COUNTER_MAX = 99;
  void UpdateCounter();

  std::string f_text;
  int32_t f_max;
  int32_t f_counter = 1;
  int32_t f_upperLimit = 100;
};

}  // namespace Orvane

#pragma once

#include "graphics/Effect.h"

namespace Orvane {

class MenuSprite;

/// How many fans the match has won, counted up before the player's eyes, and the parcel that they send. Whoever shows it closes
/// it, and waits for its end.
class FanGetEffect final : public EffectObject {
 public:
  /// `rare`: the parcel is an unusual one.
  FanGetEffect(int32_t numOldFan, int32_t numNewFan, bool present, bool rare)
      : f_numOldFan(numOldFan), f_numNewFan(numNewFan), f_present(present), f_rare(rare),
        f_numTempFan(static_cast<float>(numOldFan)) {}

  /// The player has seen what matters.
  bool CanClose() const { return f_canClose; }
  void Close();

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_LOAD, PHASE_OPEN, PHASE_INCREASE, PHASE_TIE, PHASE_DECREASE, PHASE_CLOSE };

  void Open();
  void PlaySounds();
  void Count();

  const int32_t f_numOldFan, f_numNewFan;
  const bool f_present, f_rare;
  float f_numTempFan;
  engine::Ref<MenuSprite> f_menuSprite;
  size_t f_seCounter = 0;
  bool f_canClose = false;
};

}  // namespace Orvane

#pragma once

#include "framework/Object.h"

namespace Orvane {

/// Base of what the player holds in hand: panels, keyboards, joypads.
class InputObject : public Object {
 public:
  DECLARE_CLASS()

  void SetRepeatCount(int32_t count) { f_repeatCount = count; }
  void OnAwake() override;

 protected:
  /// Updates between the repeats of a held key.
  int32_t f_repeatCount = 0;
};

}  // namespace Orvane

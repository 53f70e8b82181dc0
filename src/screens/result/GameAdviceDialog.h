#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// A word of advice after a defeat. For a player who lets the result go on by itself, so does this.
class GameAdviceDialog final : public TextDialog<Dialog> {
 public:
  GameAdviceDialog();
  /// There is something to say.
  static bool Exists();

  void OnUpdate() override;

 private:
  int32_t f_autoCounter = 0;
};

}  // namespace Orvane

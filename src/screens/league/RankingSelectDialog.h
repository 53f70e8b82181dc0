#pragma once

#include "ui/Dialog.h"

namespace Orvane {

/// One of the six classes that teams belong to by their power.
class RankingSelectDialog final : public Dialog {
 public:
  static constexpr int32_t CLASS_NUM = 6;

  explicit RankingSelectDialog(int32_t rankingID);

  /// From 0 on; -1 when the player has chosen none.
  int32_t classNo() const;

  void OnMenuSpriteSet() override;
};

}  // namespace Orvane

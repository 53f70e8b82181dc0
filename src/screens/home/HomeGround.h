#pragma once

#include "ui/SubScreen.h"

namespace Orvane {

struct StageInfo;

/// Home's own scene: the club's pitch, and what comes next.
class HomeGround final : public BackSubScreen {
 public:
  void EnableAllButton() override;
  void DisableAllButton(bool invalidated = false) override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnBackKey() override {}

  /// The next match: the first that the player has not won yet, or the last of all. Null without any.
  static StageInfo* NextStage();
};

}  // namespace Orvane

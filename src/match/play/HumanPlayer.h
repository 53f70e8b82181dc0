#pragma once

#include "match/play/Player.h"

namespace Orvane {

/// Touches, turned into arrows and choices.
class HumanPlayer final : public Player {
 public:
  using Player::Player;

  void OnAwake() override;

 protected:
  void OnDefenseControl(int32_t updateTime) override;
  void OnShootControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnDribbleControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnBlockControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnCatchControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnPassComboControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }
  void OnShootChainControl(int32_t updateTime) override { OnSpecialMoveSelect(updateTime); }

 private:
  void OnSpecialMoveSelect(int32_t updateTime);
};

}  // namespace Orvane

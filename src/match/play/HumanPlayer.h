#pragma once

#include "match/play/Player.h"

namespace Orvane {

/// Touches, turned into arrows and choices.
class HumanPlayer final : public Player {
 public:
  using Player::Player;

  /// Goes on with a touch that began while the computer played.
  void SetupSemiAutoControl();

  void Init() override;
  void ShowRangeOfKeeperThrow(Character* character) override;
  void HideRangeOfKeeperThrow() override;
  void SetPullMode(PullMode pullMode) override;
  void OnAwake() override;

 protected:
  void OnOffenceControlBegan() override;
  void OnOffenceControl(int32_t updateTime) override;
  void OnOffenceAction(int32_t updateTime) override;
  void OnDefenseControl(int32_t updateTime) override;
  void OnShootControl(int32_t updateTime) override;
  void OnDribbleControl(int32_t updateTime) override;
  void OnBlockControl(int32_t updateTime) override;
  void OnCatchControl(int32_t updateTime) override;
  void OnPassComboControl(int32_t updateTime) override;
  void OnShootChainControl(int32_t updateTime) override;
  void OnSendStamp(int32_t stampID) override;
};

}  // namespace Orvane

#pragma once

#include "screens/online/MatchingScreen.h"

namespace Orvane {

namespace Network::Connector {
class KeloRandomMatch;
}

/// Looks for somebody who wants to play the same match right now. Without one, the match goes on against the team that the
/// backend has found.
class EnemyChoice final : public MatchingScreen {
 public:
  static constexpr int32_t EXIT_CODE_GAME = 0, EXIT_CODE_HOME = 1;

  EnemyChoice() : MatchingScreen(SPRITE_DUMMY_NUM) {}

  void OnAwake() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;

 private:
  static constexpr int32_t SPRITE_DUMMY_NUM = 10;

  void OnCanceled() override;
  void Search();
  void OnMatched(const Network::Connector::KeloRandomMatch& search);
  /// Fetches the team of who has been found, and begins.
  void MeetOpponent(int32_t playerID);
  void OnMatchingAnnounce();
  /// What the match has cost comes back, whatever else fails.
  void GiveUp();
};

}  // namespace Orvane

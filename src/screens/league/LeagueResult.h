#pragma once

#include "rules/LeagueScore.h"
#include "ui/Menu.h"

namespace Orvane {

namespace Network::Connector {
class GameEnd;
}

/// What a match has been worth to the player's place in a league. Whoever opens it closes it.
class LeagueResult final : public Menu {
 public:
  /// `gameEnd` has succeeded, and lives as long.
  LeagueResult(const LeagueScore& score, const Network::Connector::GameEnd& gameEnd) : f_score(score), f_gameEnd(gameEnd) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnClosed(int32_t groupNo) override { Exit(); }

  /// The player's place before the match and after it.
  static void ShowPlace(MenuSprite& sprite, const Network::Connector::GameEnd& gameEnd);

 private:
  const LeagueScore f_score;
  const Network::Connector::GameEnd& f_gameEnd;
};

}  // namespace Orvane

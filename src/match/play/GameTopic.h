#pragma once

#include "match/play/GameSituation.h"

namespace Orvane {

class Game;
class Player;
class TeamParam;

/// One topic of the match: what it does in the phases that `Game` hands to it, and what it has to remember for that.
class GameTopic : protected GameSituation {
 public:
  explicit GameTopic(Game& game) : f_game(game) {}
  GameTopic(const GameTopic&) = delete;
  GameTopic& operator=(const GameTopic&) = delete;

 protected:
  // The match is in one phase at a time, whoever leads it there.
  int32_t GetPhase() const;
  int32_t GetPhaseTime() const;
  void SetPhase(int32_t phase, bool forced = false);
  void SetPhaseTime(int32_t phaseTime);

  Player* GetPlayer(Team team) const;
  Player* GetActivePlayer() const;
  TeamParam* GetTeamParam(Team team) const;
  std::shared_ptr<CharacterEntity> GetCharacterEntity(Team team, int32_t characterID) const;

  Game& f_game;
};

}  // namespace Orvane

/*
 * Passes the questions of a topic about phase, players and teams on to the Game it was built with.
 * A phase set by one topic is thereby the phase of the whole match, and no topic keeps a copy that
 * could grow old.
 */
#include "match/play/GameTopic.h"

#include "match/play/Game.h"

namespace Orvane {

int32_t GameTopic::GetPhase() const { return f_game.GetPhase(); }
int32_t GameTopic::GetPhaseTime() const { return f_game.GetPhaseTime(); }
void GameTopic::SetPhase(int32_t phase, bool forced) { f_game.SetPhase(phase, forced); }
void GameTopic::SetPhaseTime(int32_t phaseTime) { f_game.SetPhaseTime(phaseTime); }

Player* GameTopic::GetPlayer(Team team) const { return f_game.GetPlayer(team); }
Player* GameTopic::GetActivePlayer() const { return f_game.GetActivePlayer(); }
TeamParam* GameTopic::GetTeamParam(Team team) const { return f_game.GetTeamParam(team); }
std::shared_ptr<CharacterEntity> GameTopic::GetCharacterEntity(Team team, int32_t characterID) const {
  return f_game.GetCharacterEntity(team, characterID);
}

}  // namespace Orvane

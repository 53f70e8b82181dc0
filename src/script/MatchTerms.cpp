/*
 * Turns the plain numbers of scripts into teams, players and characters of the running match.
 * Lookups that find nothing answer with null, so callers have to test the result.
 */
#include "script/MatchTerms.h"

#include "framework/WorkArea.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"

namespace Orvane::MatchTerms {

GameTeam ToTeam(int32_t side) { return side == 0 || side == 1 ? GameTeam(side) : GameTeam::None; }
GameTeam SelectTeam(int32_t selector) { return selector == 1 ? WorkArea::GetEnemyTeam() : WorkArea::GetMyTeam(); }

Player* FindPlayer(GameTeam team) { return Playing().game != nullptr ? Playing().game->GetPlayer(team) : nullptr; }
Player* FindActivePlayer() { return FindPlayer(Match().turn.activeTeam); }

Character* FindCharacter(GameTeam team, int32_t index) {
  if (team != GameTeam::Left && team != GameTeam::Right) return nullptr;
  const auto& characters = Playing().charactersOf(team);
  // The range is tested before the cast, so a negative index never becomes a huge one. With 5
  // characters, 4 is the last valid place.
  return index >= 0 && index < std::ssize(characters) ? characters[static_cast<size_t>(index)].get() : nullptr;
}

}  // namespace Orvane::MatchTerms

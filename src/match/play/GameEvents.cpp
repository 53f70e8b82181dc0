// What the match tells those who count what a player does.
#include "match/play/Game.h"

#include "framework/WorkArea.h"
#include "masterdata/SpecialMoves.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/AchievementChecker.h"
#include "match/play/Character.h"
#include "match/play/Player.h"
#include "match/play/TeamParam.h"

namespace Orvane {

void Game::OnGameStarted() { Work().achievementChecker->ProcessGameStart(*GetTeamParam(WorkArea::GetMyTeam())); }

void Game::OnScored() {
  const Character* shooter = GetLastShootedCharacter();
  Work().achievementChecker->ProcessScoreUpdated(*Work().scoreBoard, shooter, f_shootType, GetCharacterSpecialMoveUseTiming(shooter), GetHalf(), f_passComboPlayed);
}

void Game::OnPassSucceeded() {
  if (const Character* passer = GetPassedCharacter()) Work().achievementChecker->ProcessPassSucceeded(*passer, Match().physics.flyPassSucceeded);
}

void Game::OnTacticsUsed(Player* player, const TacticsInfo& tacticsInfo) {
  Work().achievementChecker->ProcessTacticsUsed(player->GetTeam(), tacticsInfo);
}

void Game::OnSpecialMoveUsed() {
  const Character& user = *GetSelectedCharacter();
  const MovePtr& specialMove = GetActivePlayer()->GetParam()->useSpecialMove;
  if (specialMove != nullptr && specialMove->info != nullptr) {
    Work().achievementChecker->ProcessSpecialMoveUsed(user, *specialMove->info, GetCharacterSpecialMoveUseTiming(&user));
  }
}

void Game::OnSpecialMoveSucceeded(Character* character, const SpecialMoveInfo* specialMoveInfo) {
  if (character == nullptr || specialMoveInfo == nullptr) return;
  Work().achievementChecker->ProcessSpecialMoveSucceeded(*character, *specialMoveInfo, GetCharacterSpecialMoveUseTiming(character),
                                                         GetSpecialMovePower(specialMoveInfo->type).counterShootMode);
}

void Game::OnGameFinished() {
  // A match that was cut short in its result has told this before.
  if (!f_gameCleared || f_restorePhase == PHASE_RESULT) return;
  Work().achievementChecker->ProcessGameClear(*GetTeamParam(WorkArea::GetMyTeam()), *Work().scoreBoard, GetLastShootedCharacter(), f_shootType);
}

}  // namespace Orvane

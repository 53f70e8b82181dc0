/*
 * Answers questions about the running match and makes small changes to its state, such as passing
 * the turn or ending the game. The rules come from the stage and the rule IDs in Work(), turn and
 * points from Match(), the ball and the characters from Playing(). Lookups of players, characters
 * and the ball give raw pointers to objects held elsewhere, and a search that finds nobody gives
 * null. Team::None is accepted when asking for a TeamParam or a Player, but not for the
 * characters.
 */
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "rules/Choices.h"

#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "masterdata/Rankings.h"
#include "match/core/Scores.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Player.h"
#include "player/LocalSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane {

namespace {

// Also false when there is no game info or no stage info, so the callers need no check of their
// own.
bool HasCategory(StageCategory category) {
  const GameInfo* gameInfo = Work().gameInfo.get();
  return gameInfo != nullptr && gameInfo->stageInfo() != nullptr && gameInfo->stageInfo()->category == category;
}

}  // namespace

// What the stage says.

bool Game::IsTutorial() const { return HasCategory(StageCategory::Tutorial); }
bool Game::IsFriendBattle() const { return HasCategory(StageCategory::Friend); }
// Made of two negations, so it also holds for a match without stage info.
bool Game::IsMissionCheck() const { return !IsTutorial() && !IsFriendBattle(); }

bool Game::IsLevelForceRule() const {
  const GameInfo* gameInfo = Work().gameInfo.get();
  // An ID of -1 is not looked up. A rule of the Default category does not count, even if it is
  // LevelForce.
  return gameInfo != nullptr && std::ranges::any_of(gameInfo->ruleIDs, [](int32_t ruleID) {
    const FriendBattleRuleInfo* info = ruleID == -1 ? nullptr : Data::GetFriendBattleRuleInfo(ruleID);
    return info != nullptr && info->category != Define::FriendBattleRuleCategory::Default &&
           info->rule == Define::FriendBattleRule::LevelForce;
  });
}

bool Game::IsCOMOnlyNetworkBattle() const {
  const bool againstPlayers = Work().localSaveData->config.playAgainstPlayer;
  // In a stadium the player's setting decides alone. In a ranking, a score attack or VsHumanOff
  // also means the computer, whatever the setting says. Every other category gives false.
  if (HasCategory(StageCategory::Stadium)) return !againstPlayers;
  if (!HasCategory(StageCategory::Ranking)) return false;
  const RankingInfo* ranking = Choices().rankingInfo;
  return !againstPlayers || (ranking != nullptr && (ranking->type == Define::RankingType::ScoreAttack ||
                                                    ranking->versusType == Define::RankingVersusType::VsHumanOff));
}

// Sides and ends.

TeamParam* Game::GetTeamParam(Team team) const {
  // None has no place in the array, so it has to be caught before the team becomes an index.
  return team == Team::None ? nullptr : f_teamParams[static_cast<size_t>(+team)].get();
}

Player* Game::GetPlayer(Team team) const {
  return team == Team::None ? nullptr : f_players[static_cast<size_t>(+team)].get();
}

Player* Game::GetPlayer(PlayTurn playTurn) const {
  // A copy, so that asking who plays in another turn does not change the turn of the match.
  TurnState turn = Match().turn;
  turn.playTurn = playTurn;
  return GetPlayer(Turns::PlayingTeam(turn));
}

// Null while no team is active, which is why ChangeTurn and DebugResetGame test it.
Player* Game::GetActivePlayer() const { return GetPlayer(Match().turn.activeTeam); }

Define::Direction Game::GetDirectionOfTeam(Half half, Team team) {
  return Scores::AttacksTop(half, team) ? Define::Direction::BottomToTop : Define::Direction::TopToBottom;
}

Define::Direction Game::GetDirectionOfPlayingTeam() const { return GetDirectionOfTeam(GetHalf(), GetPlayingTeam()); }
bool Game::IsOffenceOnTop(Team team) const { return Scores::AttacksTop(GetHalf(), team); }
bool Game::ExistsBallInCoat(Team team) const { return Scores::IsBallInOwnHalf(Match(), team); }

void Game::ChangeTurn(Team team) {
  Player* active = GetActivePlayer();
  // While a player is active, only its turn is ended and playTurn stays as it is; if it already
  // belongs to the wanted team, nothing happens. Without an active player playTurn is flipped
  // instead, and only if the wanted team is not the one that plays.
  if (active != nullptr) {
    if (active->GetTeam() != team) active->EndTurn();
  } else if (team != GetPlayingTeam()) {
    TurnState& turn = Match().turn;
    turn.playTurn = turn.playTurn == PlayTurn::First ? PlayTurn::Second : PlayTurn::First;
  }
}

void Game::ResetOnceAgainMyTurn(Team team) { Turns::ResetOnceAgain(Match(), team); }

void Game::ToPlay() {
  // Cleared before the phase is set, so whatever SetPhase sets off already finds a turn that has
  // not started.
  Match().turn.turnStarted = false;
  SetPhase(PHASE_PLAY);
}

void Game::TransitionToGameClear() {
  f_gameCleared = true;
  SetPhase(PHASE_GAME_SET);
}

void Game::DebugResetGame() {
  if (Player* active = GetActivePlayer()) active->CancelControl({});
  f_nextPhase = -1;
  SOUND::BGM().STOP();
  SOUND::SE().STOP_ALL(0);
  // In place before the fade-out is set, so that the way out already carries the retry.
  SetExitCode(EXIT_CODE_RETRY);
  SetPhase(PHASE_FADE_OUT);
}

void Game::SetTutorialPositionInfo(int32_t tutorialPositionID) { f_fixedPositions = Data::GetTutorialPositionInfo(tutorialPositionID); }

void Game::SetGoalClipPlay(bool enabled, bool scoreAdditionEnabled) {
  goalClipPlayEnabled = enabled;
  goalScoreAdditionEnabled = scoreAdditionEnabled;
}

// Who is on the pitch.

Ball* Game::GetBall() const { return Playing().ball.get(); }
// The team has to be Left or Right, as it is used as the index directly. The searches below test
// each entry before they use it, because a ref may be empty.
Game::Characters& Game::GetCharacters(Team team) const { return Playing().characters[static_cast<size_t>(+team)]; }

Character* Game::SearchCharacter(Team team, int32_t characterID) const {
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    if (character && character->GetID() == characterID) return character.get();
  }
  return nullptr;
}

Character* Game::SearchCharacter(const CharacterEntity* characterEntity) const {
  if (characterEntity == nullptr) return nullptr;
  for (const Team team : {Team::Left, Team::Right}) {
    for (const engine::Ref<Character>& character : GetCharacters(team)) {
      // Compared by identity and not by ID: another entity with the same ID is not found.
      if (character && character->GetCharacterEntity().get() == characterEntity) return character.get();
    }
  }
  return nullptr;
}

Game::Team Game::SearchCharacterTeam(const CharacterEntity* characterEntity) const {
  const Character* character = SearchCharacter(characterEntity);
  return character == nullptr ? Team::None : character->GetTeam();
}

int32_t Game::CalcScoreLead(const CharacterEntity* characterEntity) const {
  const Team team = SearchCharacterTeam(characterEntity);
  // Seen from the character's side: at 3 to 1 it is 2 for one team and -2 for the other. 0 means a
  // draw or an entity without a character on the pitch.
  return team == Team::None ? 0 : Match().side(team).points.score() - Match().side(Turns::Opponent(team)).points.score();
}

bool Game::ExistsCharacterInMyTeam(const Character* character) const {
  // Null is turned away first, since an empty ref in the list would otherwise match it.
  return character != nullptr && std::ranges::any_of(GetCharacters(WorkArea::GetMyTeam()), [&](const engine::Ref<Character>& mine) {
    return mine.get() == character;
  });
}

Character* Game::GetLastShootedCharacter() const {
  const TurnState& turn = Match().turn;
  // Without a recorded shooter, the character in turn.played is taken. The result can still be
  // null, and IsOwnGoal checks for that.
  return ToCharacter(turn.shooted != NO_OBJECT ? turn.shooted : turn.played);
}

bool Game::IsOwnGoal() const {
  const Character* shooter = GetLastShootedCharacter();
  // If a Left character shot and Right got the point, it is an own goal. Without a shooter the
  // answer is false.
  return shooter != nullptr && shooter->GetTeam() != GetLastScoredTeam();
}

int32_t Game::GetNumTeamMembers(Team team, Member targetMember) const {
  const TeamParam* teamParam = GetTeamParam(team);
  if (teamParam == nullptr || teamParam->teamEntity == nullptr) return 0;
  // The main members come first in memberIDs and the substitutes behind them. Sub starts after the
  // main ones, Main stops before the substitutes, and any other value counts the whole team.
  const int32_t first = targetMember == Member::Sub ? Define::TEAM_MEMBER_NUM_MAIN : 0;
  const int32_t last = targetMember == Member::Main ? Define::TEAM_MEMBER_NUM_MAIN : Define::TEAM_MEMBER_NUM;
  int32_t count = 0;
  for (int32_t i = first; i < last; ++i) count += teamParam->teamEntity->memberIDs[i] != -1 ? 1 : 0;
  return count;
}

std::shared_ptr<CharacterEntity> Game::GetCharacterEntity(Team team, int32_t characterID) const {
  const TeamParam* teamParam = GetTeamParam(team);
  if (teamParam == nullptr) return nullptr;
  // Looks through the entities of the team and not the characters on the pitch, so a substitute is
  // found too; GameSavePoints needs this for the bench.
  const auto found = std::ranges::find_if(teamParam->characterEntities, [&](const std::shared_ptr<CharacterEntity>& member) {
    return member != nullptr && member->ID() == characterID;
  });
  return found == std::end(teamParam->characterEntities) ? nullptr : *found;
}

void Game::AddUnusableCharacterIDList(int32_t characterID) {
  // Keeps the list free of duplicates: adding the same ID twice leaves one entry.
  if (std::ranges::find(f_unchangeableCharacterIDs, characterID) != f_unchangeableCharacterIDs.end()) return;
  f_unchangeableCharacterIDs.push_back(characterID);
}

}  // namespace Orvane

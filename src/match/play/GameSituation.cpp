/*
 * Answers questions about the running match from the shared state behind Match(), Playing() and
 * Work(), and stores no answer. The kind of stage decides whether records count and whether the
 * computer is the opponent. Searches walk the character lists of the two sides and return borrowed
 * pointers, or null when nobody fits. The tests for movement all go through AnyFieldObject, while
 * lead and own goal build on the searches and the turn state. Two calls change the match: one
 * resets the extra turn of a side, the other clears who has kept the ball.
 */
#include "match/play/GameSituation.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "masterdata/Rankings.h"
#include "match/core/Encounters.h"
#include "match/core/Scores.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane {

namespace {

// False as long as there is no game or stage information, whatever category is asked for.
bool HasCategory(StageCategory category) {
  const GameInfo* gameInfo = Work().gameInfo.get();
  return gameInfo != nullptr && gameInfo->stageInfo() != nullptr && gameInfo->stageInfo()->category == category;
}

}  // namespace

// What the stage says.

bool GameSituation::IsTutorial() const { return HasCategory(StageCategory::Tutorial); }
bool GameSituation::IsFriendBattle() const { return HasCategory(StageCategory::Friend); }
// Defined by what the stage is not. It is therefore also true while no stage is known, because
// both tests are false then.
bool GameSituation::IsMissionCheck() const { return !IsTutorial() && !IsFriendBattle(); }

bool GameSituation::IsLevelForceRule() const {
  const GameInfo* gameInfo = Work().gameInfo.get();
  return gameInfo != nullptr && std::ranges::any_of(gameInfo->ruleIDs, [](int32_t ruleID) {
    // A rule ID of -1 is an empty slot and is not looked up. An ID without data gives null and
    // does not count either.
    const FriendBattleRuleInfo* info = ruleID == -1 ? nullptr : Data::GetFriendBattleRuleInfo(ruleID);
    return info != nullptr && info->category != Define::FriendBattleRuleCategory::Default &&
           info->rule == Define::FriendBattleRule::LevelForce;
  });
}

bool GameSituation::IsCOMOnlyNetworkBattle() const {
  const bool againstPlayers = Work().localSaveData->config.playAgainstPlayer;
  // In a stadium the player's setting decides alone. In a ranking the ranking itself can rule
  // people out: with playAgainstPlayer on and the type ScoreAttack the result is still true. Any
  // other stage gives false.
  if (HasCategory(StageCategory::Stadium)) return !againstPlayers;
  if (!HasCategory(StageCategory::Ranking)) return false;
  const RankingInfo* ranking = Choices().rankingInfo;
  return !againstPlayers || (ranking != nullptr && (ranking->type == Define::RankingType::ScoreAttack ||
                                                    ranking->versusType == Define::RankingVersusType::VsHumanOff));
}

// Sides and ends.

Define::Direction GameSituation::GetDirectionOfTeam(Half half, Team team) {
  return Scores::AttacksTop(half, team) ? Define::Direction::BottomToTop : Define::Direction::TopToBottom;
}

Define::Direction GameSituation::GetDirectionOfPlayingTeam() const { return GetDirectionOfTeam(GetHalf(), GetPlayingTeam()); }
bool GameSituation::IsOffenceOnTop(Team team) const { return Scores::AttacksTop(GetHalf(), team); }
bool GameSituation::ExistsBallInCoat(Team team) const { return Scores::IsBallInOwnHalf(Match(), team); }

void GameSituation::ResetOnceAgainMyTurn(Team team) { Turns::ResetOnceAgain(Match(), team); }

// Who is on the pitch.

Ball* GameSituation::GetBall() const { return Playing().ball.get(); }
GameSituation::Characters& GameSituation::GetCharacters(Team team) const {
  return Playing().charactersOf(team);
}

Character* GameSituation::SearchCharacter(Team team, int32_t characterID) const {
  for (const engine::Ref<Character>& character : GetCharacters(team)) {
    // Empty slots are skipped. The ID is compared within the given side only, so the caller has to
    // know the side.
    if (character && character->GetID() == characterID) return character.get();
  }
  return nullptr;
}

Character* GameSituation::SearchCharacter(const CharacterEntity* characterEntity) const {
  if (characterEntity == nullptr) return nullptr;
  for (const Team team : {Team::Left, Team::Right}) {
    for (const engine::Ref<Character>& character : GetCharacters(team)) {
      // Entities are compared by address. A copy with the same values is not found.
      if (character && character->GetCharacterEntity().get() == characterEntity) return character.get();
    }
  }
  return nullptr;
}

GameSituation::Team GameSituation::SearchCharacterTeam(const CharacterEntity* characterEntity) const {
  const Character* character = SearchCharacter(characterEntity);
  return character == nullptr ? Team::None : character->GetTeam();
}

int32_t GameSituation::CalcScoreLead(const CharacterEntity* characterEntity) const {
  const Team team = SearchCharacterTeam(characterEntity);
  // The 0 for somebody without a side makes both the test for leading and the test for trailing in
  // the header false.
  return team == Team::None ? 0 : Scores::GetLead(Match(), team);
}

bool GameSituation::ExistsCharacterInMyTeam(const Character* character) const {
  return character != nullptr && std::ranges::any_of(GetCharacters(WorkArea::GetMyTeam()),
                                                     [&](const engine::Ref<Character>& mine) { return mine.get() == character; });
}

Character* GameSituation::GetLastShootedCharacter() const {
  const TurnState& turn = Match().turn;
  // Without a shot in this play, the character that was played counts as the shooter.
  return ToCharacter(turn.shooted != NO_OBJECT ? turn.shooted : turn.played);
}

bool GameSituation::IsOwnGoal() const {
  const Character* shooter = GetLastShootedCharacter();
  // If a character of Team::Left shot last and Team::Right was given the goal, this is true. Ask
  // before Game::ResetPlay, which empties both numbers the shooter is taken from.
  return shooter != nullptr && shooter->GetTeam() != GetLastScoredTeam();
}

// Everybody on the pitch.

void GameSituation::EachFieldObject(const std::function<void(FieldObject&)>& f) const {
  EachCharacter(f);
  f(*Playing().ball);
}

bool GameSituation::AnyFieldObject(const std::function<bool(const FieldObject&)>& f) const {
  bool any = false;
  // Nothing is cut short: f sees the ball even if a character has already met the test.
  EachFieldObject([&](FieldObject& object) { any |= f(object); });
  return any;
}

Character* GameSituation::GetGoalKeeper(Team team) const {
  const auto& characters = GetCharacters(team);
  const auto keeper = std::ranges::find_if(characters, [](const engine::Ref<Character>& character) {
    return IsKeeper(*character);
  });
  return keeper == characters.end() ? nullptr : keeper->get();
}

bool GameSituation::IsVelocityUpdating() const {
  return AnyFieldObject([](const FieldObject& object) { return object.IsVelocityUpdating(); });
}

bool GameSituation::IsShiftPositionUpdating() const {
  return AnyFieldObject([](const FieldObject& object) { return object.IsShiftPositionUpdating(); });
}

bool GameSituation::IsCharacterMoving() const {
  // The ball is among the objects too. The number test leaves it out, so a ball that rolls alone
  // is no moving character.
  return AnyFieldObject([](const FieldObject& object) { return IsCharacterNo(object.no()) && object.IsPositionMoving(); });
}

bool GameSituation::IsCharacterHitting() const {
  // Read from the match state, not from the figures. It stays true until the last hitCharacter is
  // back at NO_OBJECT.
  return std::ranges::any_of(Match().characters,
                             [](const CharacterState& character) { return character.hitCharacter != NO_OBJECT; });
}

void GameSituation::ClearBallKeptTeam() { Encounters::ClearBallKeptTeam(Match()); }

bool GameSituation::IsBallKeptCharacter(const Character* character) const {
  // Both marks are needed: the side has kept the ball, and this character is the one who has it.
  return character != nullptr && IsBallKeptTeam(character->GetTeam()) && character->state().ballPossession;
}

engine::Vector3 GameSituation::GetAttackedGoalPosition() const {
  // The goal under attack belongs to the side that is not playing. The number of the goal is the
  // index into goalPositions, so the two must keep the same order.
  return Match().pitch.goalPositions[static_cast<size_t>(+Playing().field->GetGoal(GetNotPlayingTeam()))];
}

RecordManager* GameSituation::GetRecords() const { return IsMissionCheck() ? Work().recordManager.get() : nullptr; }

}  // namespace Orvane

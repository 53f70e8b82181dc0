/*
 * Gives the rest of the match one vocabulary for its state: short names for the shared types, the
 * numbers of the phases, and questions about turn, rules, characters and ball. Short answers are
 * read inline from Match(), longer ones are worked out in the source file. Objects are named in
 * the match state by number, and ToCharacter turns such a number into a character. The setters
 * write straight into the same state, so a change is seen by the next question, whoever asks it.
 */
#pragma once

#include "engine/Ref.h"
#include "framework/Define.h"
#include "match/core/MatchState.h"
#include "match/core/Turns.h"
#include "match/play/Match.h"
#include "player/CharacterEntity.h"

#include <functional>
#include <memory>
#include <vector>

namespace Orvane {

// Declared only, since pointers, references and Ref are enough here. Code that calls into these
// types includes their headers itself.
class Ball;
class Character;
class FieldObject;
class RecordManager;

/// How the match stands: whose turn it is, who is where on the pitch, what is forbidden. It keeps nothing itself. `Game` and
/// its topics ask it as their own, everybody else through `Game`.
class GameSituation {
 public:
  using Vector3 = engine::Vector3;
  using Vector2 = engine::Vector2;
  using Team = GameTeam;
  using Half = GameHalf;
  using PlayTurn = GamePlayTurn;
  using Member = GameMember;
  using ViewMode = GameViewMode;
  using PlayMode = GamePlayMode;
  using ClipType = GameClipType;
  using BlockType = GameBlockType;
  using ShootType = GameShootType;
  using Move = CharacterEntity::SpecialMove;
  using MovePtr = std::shared_ptr<Move>;
  using SpecialMoveType = Define::SpecialMoveType;
  using Characters = std::vector<engine::Ref<Character>>;
  template <class T>
  using Pair = std::array<engine::Ref<T>, 2>;

  /// Numbers are kept in snapshots.
  enum Phase : int32_t {
    // The order matters as well as the numbers. IsSpecialMoveRestorePhase tests a range, and
    // Game::UpdateStatusCondition compares with PHASE_FADE_OUT. A phase put in between would move
    // all later ones up to PHASE_TURN_CONTINUE.
    PHASE_WAIT, PHASE_TIPS_OPEN, PHASE_FIRST_TURN_SELECT, PHASE_LOAD, PHASE_TIPS_CLOSE, PHASE_FADE_IN, PHASE_FADE_OUT,
    PHASE_KICKOFF, PHASE_TELOP_BEFORE_PLAY, PHASE_PLAY, PHASE_BALL_MOVE, PHASE_BALL_PASS, PHASE_BALL_SHOOT,
    PHASE_BALL_DRIBBLE, PHASE_BALL_BLOCK, PHASE_BALL_CATCH, PHASE_RIVALRY, PHASE_PASS, PHASE_PASS_COMBO, PHASE_PASS_CUT,
    PHASE_SHOOT_CHAIN, PHASE_BLOWOFF_END_WAIT, PHASE_POSITION_CORRECT, PHASE_PASS_COURSE_SEARCH, PHASE_EFFECT_END_WAIT,
    PHASE_TURN_END_WAIT, PHASE_TIME_OVER, PHASE_GOAL, PHASE_HALF_TIME, PHASE_RESULT, PHASE_VS, PHASE_MEDAL_IN,
    PHASE_MANAGER_EFFECT, PHASE_HALFTIME_RESULT_OPEN, PHASE_HALFTIME_RESULT_CLOSE, PHASE_FOUL, PHASE_TURN_CHANGE,
    // PHASE_TURN_CONTINUE is 39, and the explicit 41 leaves out 40. The later phases count on from
    // here, so PHASE_GAME_SET is 42.
    PHASE_TURN_CHANGE_CLOSE, PHASE_TURN_CHANGE_SYNC, PHASE_TURN_CONTINUE, PHASE_END_CONNECT = 41, PHASE_GAME_SET,
    PHASE_THREE_FOUL, PHASE_CHARACTER_CHANGE, PHASE_GIMMICK_MOVE, PHASE_SPECIAL_MOVE_PLAY, PHASE_TACTICS_PLAY,
    PHASE_GOAL_PERFORMANCE_PLAY, PHASE_TUTORIAL_CHARACTER_RESET, PHASE_FIRST_CHANGE_MEDAL_TO_FIGURE,
    PHASE_SWITCH_POSITION, PHASE_SPECIAL_MOVE_SELECT, PHASE_CHANGE_FORMATION, PHASE_MATCH_TALK,
    PHASE_ENEMY_CHARACTER_CHANGE, PHASE_ENEMY_SWITCH_POSITION, PHASE_FRIEND_BATTLE_END, PHASE_ENEMY_CHANGE_FORMATION,
    // A new phase belongs at the end, where it gives no other phase a new number.
    PHASE_NETWORK_BATTLE_DISCONNECTION, PHASE_TURN_SKIP, PHASE_TUTORIAL, PHASE_COUNTER_SHOOT
  };

  /// An exchange of special moves: a match that was cut here begins it again.
  static constexpr bool IsSpecialMoveRestorePhase(int32_t phase) {
    // The range covers 12 to 16, from the shot to the rivalry. PHASE_PASS is 17 and PHASE_PASS_CUT
    // 19, so both fall between the tests and give false, while 18 and 20 are named singly.
    return (phase >= PHASE_BALL_SHOOT && phase <= PHASE_RIVALRY) || phase == PHASE_PASS_COMBO || phase == PHASE_SHOOT_CHAIN;
  }

  // Sides and turns
  Team GetPlayingTeam() const { return Turns::PlayingTeam(Match().turn); }
  Team GetNotPlayingTeam() const { return Turns::NotPlayingTeam(Match().turn); }
  PlayTurn GetPlayTurn() const { return Match().turn.playTurn; }
  // Any team other than the first one gets Second, Team::None too. It tells the order of the
  // sides, not whose turn it is now.
  PlayTurn GetPlayTurn(Team team) const { return team == Match().turn.firstPlayTeam ? PlayTurn::First : PlayTurn::Second; }
  Half GetHalf() const { return Match().turn.half; }
  static Define::Direction GetDirectionOfTeam(Half half, Team team);
  Define::Direction GetDirectionOfPlayingTeam() const;
  bool IsOffenceOnTop(Team team) const;
  void ResetOnceAgainMyTurn(Team team);
  void ResetRestCount(Team team) { Turns::ResetRestCounts(Match(), team); }

  // Rules
  void EnableProhibition(Define::Prohibition prohibition) { Match().rules.prohibitions[prohibition] = true; }
  // A prohibition is a mark, not a count. Enabled twice, it is gone after one call of this.
  void DisableProhibition(Define::Prohibition prohibition) { Match().rules.prohibitions[prohibition] = false; }
  bool IsProhibition(Define::Prohibition prohibition) const { return Match().rules.IsProhibition(prohibition); }
  bool IsTutorial() const;
  bool IsFriendBattle() const;
  /// Records and missions count this match.
  bool IsMissionCheck() const;
  /// Null where nobody counts: in tutorials, among friends, and on trial.
  RecordManager* GetRecords() const;
  bool IsLevelForceRule() const;
  bool IsCOMOnlyNetworkBattle() const;
  // Game::StartPlay counts playCount up before the play runs. With the count at 1 a foul is
  // possible, from 2 on it is not.
  bool IsFaul() const { return Match().rules.foulEnabled && Match().turn.playCount < 2; }
  bool IsOhajikiModeEnabled() const { return Match().rules.ohajikiMode; }

  // Characters
  Characters& GetCharacters(Team team) const;
  Character* SearchCharacter(Team team, int32_t characterID) const;
  Character* SearchCharacter(const CharacterEntity* characterEntity) const;
  Team SearchCharacterTeam(const CharacterEntity* characterEntity) const;
  Character* GetGoalKeeper(Team team) const;
  Character* GetLastShootedCharacter() const;
  // May be null, because the turn holds NO_OBJECT while nobody is selected. The same goes for the
  // three below.
  Character* GetSelectedCharacter() const { return ToCharacter(Match().turn.selected); }
  Character* GetPassedCharacter() const { return ToCharacter(Match().turn.passed); }
  // Outlives a single play. Game::StartPlay empties it only once previousPassedTurn has run down.
  Character* GetPassedSkillCharacter() const { return ToCharacter(Match().turn.previousPassed); }
  Character* GetItemGetCharacter() const { return ToCharacter(Match().turn.itemGet); }
  bool ExistsCharacterInMyTeam(const Character* character) const;
  bool IsCharacterMoving() const;
  bool IsCharacterHitting() const;
  // Goes through the left side first, then the right, each in the order of its list. Unlike the
  // searches it does not skip empty slots, so each slot must hold a character. The callback must
  // not add or remove characters, as that would upset the loop over the vector.
  template <class F>
  void EachCharacter(F f) const {
    for (const Team team : {Team::Left, Team::Right}) {
      for (const engine::Ref<Character>& character : GetCharacters(team)) f(*character);
    }
  }
  // Runs the test on each character, even after one has passed it.
  template <class F>
  bool AnyCharacter(F test) const {
    bool any = false;
    EachCharacter([&](const Character& character) { any |= test(character); });
    return any;
  }

  // Ball
  Ball* GetBall() const;
  bool ExistsBallInCoat(Team team) const;
  // The mark belongs to the side. Which of its characters has the ball is told by
  // IsBallKeptCharacter.
  bool IsBallKeptTeam(Team team) const { return Match().side(team).ballKept; }
  void SetBallKeptTeam(Team team, bool kept) { Match().side(team).ballKept = kept; }
  void ClearBallKeptTeam();
  bool IsBallKeptCharacter(const Character* character) const;
  bool IsFreeBall() const { return Match().turn.freeBall; }
  // A pass that has touched a penguin no longer counts as one, although passed is still set.
  bool IsPassAllowed() const { return Match().ball.passed && !Match().ball.hitPenguin; }
  Vector3 GetAttackedGoalPosition() const;

  // Characters and ball, the ball last
  void EachFieldObject(const std::function<void(FieldObject&)>& f) const;
  // The function gets the objects as const, so it can look but not change them. EachFieldObject is
  // the one for changes.
  bool AnyFieldObject(const std::function<bool(const FieldObject&)>& f) const;
  bool IsVelocityUpdating() const;
  bool IsShiftPositionUpdating() const;

  // Moves and goals
  SpecialMoveType GetFirstAttackSpecialMoveType() const { return Match().turn.firstAttackType; }
  Team GetLastScoredTeam() const { return Match().turn.lastScoredTeam; }
  bool IsOwnGoal() const;
  /// Its side leads, or trails. Neither for somebody who is not on the pitch.
  bool IsWinTeamCharacter(const CharacterEntity* characterEntity) const { return CalcScoreLead(characterEntity) > 0; }
  bool IsLoseTeamCharacter(const CharacterEntity* characterEntity) const { return CalcScoreLead(characterEntity) < 0; }

 private:
  // Above 0 when the side leads and below 0 when it trails, seen from the character's own side.
  int32_t CalcScoreLead(const CharacterEntity* characterEntity) const;
};

}  // namespace Orvane

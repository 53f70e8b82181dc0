#pragma once

#include "match/play/Character.h"

#include <array>

namespace Orvane {

/// What a side does when its character meets the ball: the moves that it can choose from, the time that it has, and what it has
/// taken. The menu shows it. Whoever decides, a finger, the computer, a script or the other phone, names a place among the moves;
/// the plain action stands behind the last one.
class MoveChoice {
 public:
  using MovePtr = std::shared_ptr<CharacterEntity::SpecialMove>;

  static constexpr int32_t MOVE_MAX = 6, PLACE_MAX = MOVE_MAX + 1;
  /// Ticks in which everybody sees what has been decided.
  static constexpr int32_t SHOW_TIME = 20;

  struct Question {
    engine::Ref<Character> character, opponent;
    PlayerScene scene = PlayerScene::None;
    /// What the opponent has chosen already.
    MovePtr answered;
    /// The player does not see it.
    bool skipped = false;
  };

  void Ask(Question question);
  /// It lies before the side, which has not been answered yet.
  bool IsOpen() const { return f_asked && f_shown; }
  /// The match goes on with it.
  void End() { f_asked = false; }
  /// In every tick, with the time that has passed.
  void Update(int64_t microseconds);

  const Question& question() const { return f_question; }
  /// Those behind `moveNum` have no place.
  Character::UsableSpecialMoves moves;
  int32_t moveNum = 0;
  /// Where a script lets nobody press. At first, what cannot be used.
  std::array<bool, PLACE_MAX> locked{};

  /// The first who decides is right. Answers whether it is that place.
  bool Decide(int32_t place);
  void DecidePlain() { Decide(moveNum); }
  /// The number of a move that can be used; -1 for any other.
  int32_t FindPlace(int32_t specialMoveID) const;
  /// -1 is the plain action.
  void DecideByID(int32_t specialMoveID);
  bool IsDecided() const { return f_place != -1; }
  int32_t GetPlace() const { return f_place; }
  /// Everybody has seen it.
  bool IsMade() const { return IsDecided() && (f_question.skipped || f_shownTime > SHOW_TIME); }
  /// Null for the plain action, and before a decision.
  MovePtr GetMove() const;

  // Time
  int64_t timeMicroseconds = 0, timeLimitMicroseconds = -1;
  bool started = false;
  /// Else it comes from the opponent's device.
  bool autoUpdateEnabled = true;
  int64_t GetRemainingTime() const { return timeLimitMicroseconds - timeMicroseconds; }
  bool IsTimeLimit() const { return timeMicroseconds >= timeLimitMicroseconds; }

 private:
  Question f_question;
  bool f_asked = false, f_shown = false;
  int32_t f_place = -1, f_shownTime = 0;
};

}  // namespace Orvane

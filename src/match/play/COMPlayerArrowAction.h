#pragma once

#include "framework/Task.h"
#include "match/com/Thought.h"

#include <deque>

namespace Orvane {

class Character;
class COMPlayer;

/// Plays what the computer has chosen as a person would: the arrow appears, swings, stretches and settles.
class COMPlayerArrowAction final : public Task {
 public:
  /// Straight to the aim; after some hesitation; after a feint; and passes.
  enum class ArrowMoveMode : int32_t { None = -1, Simple, Worry, Cancel, Pass, Num };

  static constexpr int32_t PHASE_WAIT = 0, PHASE_PLAY = 1;
  static constexpr int32_t FP_WAIT_TIME = 15, GK_WAIT_TIME = 20;
  /// Seconds that a side must have left to hesitate at length.
  static constexpr int32_t REMAINING_TIME_RIMIT = 10;

  explicit COMPlayerArrowAction(COMPlayer* comPlayer) : f_COMPlayer(comPlayer) {}

  /// The thought has found an action; among those that it has stored may be one to feint with.
  void MoveArrow(ArrowMoveMode arrowMoveMode, std::shared_ptr<const Thought> thought);
  void CancelMoveArrow();
  bool IsArrowMoving() const { return GetPhase() != PHASE_WAIT; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  struct Command {
    enum class Type : int32_t {
      ArrowShotPull, ArrowPassPull, ArrowShotAngleMove, ArrowShotDistanceMove, ArrowShotHeadAngleOffsetMove,
      IsArrowPassAngleOrDistanceMoving, IsArrowShotAngleOrDistanceMoving, IsArrowShotHeadAngleOffsetMoving,
      ReturnSelectedCharacter, TimeWait
    };
    Type type;
    /// An angle, a distance or ticks.
    float value = 0;
    /// For a move, how far it goes in a tick; for a pull, its distance.
    float speed = 0;
  };
  using Type = Command::Type;

  void ChangeArrowMove(ArrowMoveMode arrowMoveMode);
  void AddSimple();
  void AddWorry();
  void AddFeint(const ActionResult& feint);
  void AddPass(bool hesitating);
  void Add(Type type, float value = 0, float speed = 0) { f_commandQueue.push_back({type, value, speed}); }
  // Speeds are drawn, in tenths; what follows waits for the end.
  void AddShotMove(float angle, float distance, int32_t speedMin, int32_t speedMax);
  void AddShotTurn(float angle, int32_t speedMin, int32_t speedMax);
  void AddHeadMove(float offset);
  /// False while it holds the queue up.
  bool Play(const Command& command);
  void UpdateArrowStatus();

  const ActionResult& result() const { return *f_thought->selected().actionResult; }
  bool IsBallPassed() const { return !result().IsMove(); }
  /// There is time to hesitate.
  bool IsLong() const;

  COMPlayer* const f_COMPlayer;
  std::shared_ptr<const Thought> f_thought;
  const GraphWalk::ResultInfo* f_useStoredResultInfo = nullptr;
  std::deque<Command> f_commandQueue;
  int32_t f_arrowWaitTime = 0, f_commandTime = 0;
};

}  // namespace Orvane

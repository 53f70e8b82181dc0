#pragma once

#include "match/com/COMPlayerParam.h"
#include "match/com/Candidates.h"
#include "match/core/ArrowForces.h"

#include <memory>
#include <span>
#include <stop_token>

namespace Orvane {

/// Plays through what the characters of the computer's side could do, each time on a fresh copy of the match.
class ActionSearch {
 public:
  using ControlType = ActionResult::ControlType;
  using RouteSearchType = COMPlayerParam::RouteSearchType;

  ActionSearch(const MatchState& state, GameTeam team, RouteSearchMode mode, const XorShift& random, std::stop_token stopped);

  /// Fills the character's results. `infos` are those of the whole side. When somebody stops the search, they end there.
  void SearchMovedPosition(COMCharacterInfo& info, std::span<const COMCharacterInfo> infos);
  /// Sub-steps of all look-aheads so far.
  int64_t GetStepCount() const { return f_stepCount; }

 private:
  enum class SearchType : int32_t { Shot, Dribble, Pass };
  /// A route as chance has bent it.
  struct Pull {
    float distanceRate = 0, angle = 0, headAngle = 0;
    /// To be added to the direction that is looked in.
    bool relativeAngle = true;
  };

  /// Ticks of one look-ahead.
  static constexpr int32_t DYNAMIC_WORLD_UPDATE_LIMIT = 256;
  static constexpr float DESTINATION_DISTANCE_OFFSET = 1;
  static constexpr int32_t RISK_POINT_BALL_ON_ORBIT = 1, RISK_POINT_BALL_IN_RANGE_KEEP_FP = 3,
                           RISK_POINT_BALL_IN_RANGE_KEEP_GK = 5, RISK_POINT_CHARACTER_NOT_IN_MY_COAT = 5,
                           RISK_POINT_DRIBBLE_GOAL = 5;

  // Candidates. False when stopped.
  bool SearchShotOrDribble(ControlType controlType);
  bool SearchPass(std::span<const COMCharacterInfo> infos);
  bool SearchLoopShotOrThrow(ControlType controlType);
  int32_t GetRouteSearchParamCount(RouteSearchType type) const;
  Pull DrawPull(RouteSearchType type, int32_t index);
  bool CanDribble() const;
  /// Towards three mates, then the goal.
  std::array<float, 4> CalcDribbleAngles() const;
  void ApplyMove(ActionResult& result, const engine::Vector3& ballBefore, bool bentDribble) const;
  ActionResult::BallMoveDirection SearchDestinationOfBall(float lastPositionZ) const;
  void SetGimmickInfo(ActionResult& result) const;
  CharacterNo GetPassSucceededCharacter() const;

  // One look-ahead
  void BeginCandidate();
  void PutBallToAngle(float angle);
  /// The passer runs on, a keeper returns.
  void AddForceLoopShotCharacter();
  /// Until all rests or something decisive happens. The forces have been given.
  bool UpdateDynamicWorldUntilFieldObjectMoveEnd(SearchType searchType, ActionResult& result);
  /// Notes who has met the ball of a pass.
  bool MarkPassReceiver();
  /// Whether a contest of special moves ends the move.
  bool SearchContest(SearchType searchType, ActionResult& result);
  void EnterContest(ActionResult& result, Define::SpecialMoveType slot, Define::SpecialMoveType mine, CharacterNo enemy,
                    Define::SpecialMoveType theirs);
  /// The ball is carried on, or lost, or shot at the end of the run: true for a shot. What follows a dribble is a shot's.
  bool UpdateDribble(SearchType& searchType);
  bool SearchPassReceivedCharacter(SearchType searchType);
  bool SlowDownBall();
  int32_t CalcRiskPoints() const;

  RigidBody& body() { return *f_ahead->BodyOf(f_no); }
  RigidBody& ball() { return *f_ahead->BodyOf(BALL_NO); }
  const engine::Vector3& PositionOf(ObjectNo no) const { return f_ahead->BodyOf(no)->position; }
  /// Before anybody has moved. An item that has just come has no body yet.
  const engine::Vector3& StartOf(ObjectNo no) const {
    const RigidBody* body = f_base->BodyOf(no);
    return body == nullptr ? f_base->object(no).position : body->position;
  }
  const CharacterState& character() const { return f_ahead->character(f_no); }

  const GameTeam f_team, f_enemyTeam;
  const RouteSearchMode f_mode;
  const std::stop_token f_stopped;
  XorShift f_random;
  /// The match at rest, and the copy that is played on.
  std::unique_ptr<MatchState> f_base, f_ahead;
  std::vector<ObjectNo> f_items;
  CharacterNo f_enemyKeeper = NO_OBJECT;
  /// What everybody is worth when fresh.
  std::array<int32_t, CHARACTER_NUM> f_powers{};
  int64_t f_stepCount = 0;

  // About the character that is looked at
  COMCharacterInfo* f_info = nullptr;
  CharacterNo f_no = NO_OBJECT;
  ArrowForces::PullLimits f_limits;
  bool f_shootSearched = false;
};

}  // namespace Orvane

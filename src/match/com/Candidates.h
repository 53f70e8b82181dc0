#pragma once

#include "engine/EnumArray.h"
#include "match/com/Node.h"
#include "match/core/MovePower.h"

#include <span>
#include <vector>

namespace Orvane {

/// What a computer opponent could do with a character, and what would come of it. Distances are hundredths.
struct ActionResult {
  enum class ControlType : int32_t { Shot, Dribble, Pass, LoopShot, Throw, Num };
  enum class BallMoveDirection : int32_t { None = -1, Front, Back, Num };

  /// What both sides would do in a contest of special moves on the way.
  struct Contest {
    bool used = false;
    int32_t powerMine = 0, powerEnemy = 0;
  };

  ControlType controlType = ControlType::Shot;
  bool enabled = false;
  // The arrow, in degrees: 0 along +z, 90 along +x. The head's angle bends the path.
  float arrowAngle = 0, arrowAngleOffset = 0, arrowHeadAngle = 0, arrowDistance = 0;
  int32_t numRiskPoints = 0;
  BallMoveDirection ballMoveDirection = BallMoveDirection::None;
  int32_t ballHitCount = 0;
  HitRigidBodyType firstHitRigidBodyType = HitRigidBodyType::None, firstHitAllRigidBodyType = HitRigidBodyType::None;
  /// Stood where shoots are allowed.
  bool shootRange = false;
  CharacterNo passRecievedCharacter = NO_OBJECT;
  engine::Vector3 afterMoveBallPosition, afterMoveCharacterPosition;
  /// Items that the ball has taken.
  std::vector<const GimmickInfo*> gimmickInfoList;
  /// One for each `Node::BetweenAfter...` of the kind.
  std::array<int32_t, 6> distances{};
  /// Power of who gets the ball.
  int32_t targetPower = 0;

  // Shots and dribbles
  bool scored = false, ballSlowedDown = false;
  engine::EnumArray<Define::SpecialMoveType, Contest> contests;
  // Passes
  bool directPass = false, passCut = false;

  bool IsMove() const { return controlType == ControlType::Shot || controlType == ControlType::Dribble; }
};

/// A character of the computer's side as it sees it now.
struct COMCharacterInfo {
  struct SpecialMoveResult {
    const SpecialMoveInfo* specialMoveInfo = nullptr;
    int32_t myPower = 0, enemyPower = 0, cost = 0;
    bool bestShootBlock = false;
  };

  CharacterNo character = NO_OBJECT;
  int32_t distanceToBall = 0;
  /// To the closest of each `SearchNode::ItemTypeIndexes`; -1 without one.
  std::array<int32_t, SearchNode::ItemTypeIndexes.size()> distanceToItems = [] {
    std::array<int32_t, SearchNode::ItemTypeIndexes.size()> none{};
    none.fill(-1);
    return none;
  }();
  /// Who stands close, by side.
  std::array<int32_t, 2> numAroundCharacters{};
  /// Percent: its shots get past the keeper.
  int32_t ballInGoalProbability = 100;

  /// Actions are played through when the first search asks for them.
  bool actionsSearched = false;
  engine::EnumArray<ActionResult::ControlType, std::vector<ActionResult>> actionResults;
  std::vector<SpecialMoveResult> specialMoveResults;

  /// How far ball and items are, and who stands close.
  void UpdateDistances(const MatchState& state);
  /// What each of the moves is worth: a shoot against the keeper opposite, others against the move that they answer.
  void UpdateSpecialMoveResults(MatchState& state, std::span<const UsableMove> moves, const MoveParty& enemy);
  int32_t GetDistanceToItem(SearchNode::ItemType itemType) const;
  /// An item of that skill is so far away.
  void ApplyDistanceToItem(Define::GimmickSkill gimmickSkill, int32_t distance);
};

}  // namespace Orvane

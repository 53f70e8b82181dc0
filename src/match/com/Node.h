#pragma once

#include "engine/Enum.h"
#include "match/core/ItemKinds.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace Orvane {

/// A step of what a computer opponent thinks. It thinks along a graph: roots are the questions, branches order their
/// children, searches offer candidates one by one, conditions let them through, and actions are the answers. People
/// write the graphs as texts (GraphText.h).
struct Node {
  enum class Category : int32_t { None = -1, Root, Branch, Search, Condition, Action, Memo, Num };
  // Distances after a move, from which searches take their order.
  enum class BetweenAfterShot : int32_t {
    None = -1, MyGoalAndCharacter, EnemyGoalAndBall, CharacterAndBall, BeforeMoveBallAndBall, Num
  };
  using BetweenAfterDribble = BetweenAfterShot;
  enum class BetweenAfterPass : int32_t {
    None = -1, MyGoalAndCaughtCharacter, EnemyGoalAndCaughtCharacter, PassedCharacterAndBall, PassedCharacterAndAnyItem,
    PassedCharacterAndTurnItem, PassedCharacterAndGuardItem, Num
  };
  enum class BetweenAfterLoopShot : int32_t { None = -1, EnemyGoalAndBall, MyGoalAndBall, Num };
  using BetweenAfterThrow = BetweenAfterLoopShot;
  enum class BetweenSpecialMove : int32_t { None = -1, MyGoalAndCharacter, EnemyGoalAndCharacter, Num };

  static constexpr int32_t PARENT_NODE_MAX = 4, CHILD_NODE_MAX = 4, SETTING_NUM = 16;
  /// The size of every node but a memo.
  static constexpr int32_t DEFAULT_SAVE_DATA_SIZE = 128;

  int32_t ID = -1;
  Category category = Category::None;
  int32_t nodeType = 0;
  /// Where it stands from left to right; children are tried in this order.
  int32_t x = 0;
  std::array<int32_t, SETTING_NUM> settingValues{};
  std::array<const Node*, CHILD_NODE_MAX> childs{};
  int32_t numChilds = 0, numParents = 0;
  /// From its root on, depth first; -1 without a root.
  int32_t serialNo = -1;
  const Node* parentRootNode = nullptr;

  template <class T>
  T Setting(int32_t slot) const {
    return static_cast<T>(settingValues[static_cast<size_t>(slot)]);
  }
  /// Places for children that a node of the category has.
  static int32_t MaxChilds(Category category);
  /// "B007": the root by a letter, then the number.
  std::string SerialNoToString() const;
};

/// The questions.
struct RootNode {
  enum class NodeType : int32_t {
    Shot = 0x1000, SpecialMoveShoot = 0x1100, SpecialMoveDribble = 0x1200, SpecialMoveBlock = 0x1300,
    SpecialMoveKeeper = 0x1400, PassCombo = 0x1500, ShootChain = 0x1600
  };
};

struct BranchNode {
  enum class NodeType : int32_t { Sequence = 0x1000, Random = 0x1100, Priority = 0x1200 };
  /// Only the first child of the order is tried when this is 1; then come weights or priorities of the children.
  static constexpr int32_t SETTING_EXECUTE_ONCE = 0, SETTING_ORDER_PARAM_1 = 1;
};

struct SearchNode {
  enum class NodeType : int32_t {
    Character = 0x1000, Shot = 0x2000, Dribble = 0x2010, Pass = 0x2100, LoopShot = 0x2150, Throw = 0x2200, SpecialMove = 0x3000
  };
  enum class CharacterCondition : int32_t {
    ID = 0x1000, Index = 0x1100, FieldPosition = 0x1200, GP = 0x2000, TP = 0x2100, Distance = 0x3000
  };
  /// `TotalPower`: by the power of whoever gets the ball.
  enum class ShotCondition : int32_t { DistanceAfter = 0x1000, TotalPower = 0x1100 };
  using DribbleCondition = ShotCondition;
  using PassCondition = ShotCondition;
  enum class LoopShotCondition : int32_t { DistanceAfter = 0x1000 };
  using ThrowCondition = LoopShotCondition;
  enum class SpecialMoveCondition : int32_t { ID = 0x1000, Power = 0x2000, Cost = 0x2100 };
  enum class FieldPosition : int32_t { FW = 0x1000, MF = 0x1100, DF = 0x1200, GK = 0x1300 };
  enum class SortOrder : int32_t { Descend = 0x1000, Ascend = 0x1100 };
  enum class Target : int32_t { All = 0x1000, ExceptGK = 0x2000 };
  /// How many of an ordered list stay; the numbers depend on what is listed.
  enum class Range : int32_t {
    All = 0x1000, OnlyTop = 0x1080, OnlyBottom = 0x1090, UpperOrder = 0x1100, LowerOrder = 0x1200, UpperOrder2 = 0x1300,
    LowerOrder2 = 0x1400
  };
  enum class BetweenBefore : int32_t { None = -1, CharacterAndBall, CharacterAndItem, Num };
  using ItemType = GraphItem;
  /// An item's place in a character's distances to items.
  static constexpr std::array ItemTypeIndexes{
      ItemType::Any,         ItemType::RecoveryGP,      ItemType::RecoveryTP,      ItemType::RecoveryKP, ItemType::RecoverySP,
      ItemType::RecoveryTTP, ItemType::FlickShotGageUp, ItemType::OnceAgainMyTurn, ItemType::FrostGuard};

  static constexpr int32_t SETTING_CONDITION = 0, SETTING_ID = 1, SETTING_INDEX = 1, SETTING_FIELD_POSITION = 1,
                           SETTING_SORT_ORDER = 2, SETTING_BETWEEN = 3, SETTING_TARGET = 4, SETTING_RANGE = 5,
                           SETTING_SHUFFLE = 6, SETTING_EXCLUSION_CURVE_SHOT = 7, SETTING_ITEM_TYPE = 7;
};

struct ConditionNode {
  enum class NodeType : int32_t {
    CharacterParam = 0x1000, PassRecievedCharacter = 0x1050, PassComboCharacter = 0x1060, PassSucceeded = 0x1070,
    SpecialMoveUsed = 0x1100, SpecialMoveUseCostRecoveredAfterAction = 0x1300, RemainingTurnContinueCount = 0x1310,
    EnemyGK = 0x2000, BallPosition = 0x3000, BallPositionAfterMove = 0x3010, GoalProbability = 0x3050, KickOff = 0x3100,
    RiskLevel = 0x3200, FirstHitRigidBodyType = 0x3300, ItemGet = 0x3310, BallHitCount = 0x3400, SpecialMoveBattleWin = 0x4000,
    SpecialMoveStatusCondition = 0x4010, SpecialMoveBestBlock = 0x4020, PlayActionType = 0x4100, PointDifference = 0x5100,
    FlagType = 0x8000, Random = 0x9000
  };
  enum class ComparisonOperator : int32_t {
    GreaterThan = 0x1000, GreaterThanOrEqual = 0x1010, LessThan = 0x1020, LessThanOrEqual = 0x1030, Equal = 0x1040,
    NotEqual = 0x1050
  };
  enum class TruthValue : int32_t { True = 0x1000, False = 0x2000 };
  enum class CharacterComparison : int32_t { GP = 0x1000, PercentGP = 0x1010, TP = 0x1100, PercentTP = 0x1110 };
  enum class PassRecievedCharacterComparison : int32_t {
    GP = 0x1000, PercentGP = 0x1010, TP = 0x1100, PercentTP = 0x1110, AroundCharacterNum = 0x3000, PassCutEnemy = 0x3010,
    NearEnemyGoal = 0x3100, DirectPass = 0x3200, UsableSpecialMoveShoot = 0x4000
  };
  enum class PassComboCharacterComparison : int32_t {
    GP = 0x1000, PercentGP = 0x1010, TP = 0x1100, PercentTP = 0x1110, AroundCharacterNum = 0x3000, NearEnemyGoal = 0x3100
  };
  enum class SpecialMoveUsedComparison : int32_t {
    Shoot = 0x1000, Dribble = 0x1100, Block = 0x1200, Keeper = 0x1300, DribbleOrBlock = 0x2000
  };
  enum class EnemyGKComparison : int32_t {
    GP = 0x1000, PercentGP = 0x1010, TP = 0x1100, PercentTP = 0x1110, CanUseSpecialMove = 0x3000
  };
  enum class BallPositionComparison : int32_t {
    MyCoat = 0x1000, MyPenaltyArea = 0x1100, EnemyCoat = 0x2000, EnemyPenaltyArea = 0x2100, ShootArea = 0x3000
  };
  enum class BallPositionAfterComparison : int32_t {
    MyCoat = 0x1000, MyPenaltyArea = 0x1100, EnemyCoat = 0x2000, EnemyPenaltyArea = 0x2100, GoForward = 0x5000,
    GoBackward = 0x5100
  };
  enum class RiskLevel : int32_t { Low = 0x1000, High = 0x1100 };
  enum class FirstHitRigidBodyType : int32_t {
    Character = 0x1000, Ball = 0x1100, Gimmick = 0x1200, Line = 0x1300, Item = 0x1400
  };
  using ItemType = GraphItem;
  enum class DropItemType : int32_t { Any = 0x1000, A = 0x1100, B = 0x1200, C = 0x1300 };
  enum class CharacterSearchType : int32_t { All = 0x1000, MyTeamOnly = 0x1100, EnemyTeamOnly = 0x1200 };
  enum class ActionType : int32_t { Shot = 0x1000, Dribble = 0x1100, Pass = 0x1200, LoopShot = 0x1300, Throw = 0x1400 };
  enum class PointDifferenceType : int32_t {
    Win = 0x1000, WinDraw = 0x1010, Lose = 0x1020, LoseDraw = 0x1030, Draw = 0x1040, NotEqual = 0x1050
  };
  enum class FlagType : int32_t { ComFixEnabled = 0x1000 };

  static constexpr int32_t SETTING_COMPARISON = 0, SETTING_COMPARISON_OPERATOR = 1, SETTING_COMPARISON_VALUE = 2;
  static constexpr int32_t SETTING_CHARACTER_SEARCH_TYPE = 3, SETTING_SPECIAL_MOVE_BATTLE_WON_ONLY = 3,
                           SETTING_DROP_ITEM_TYPE = 3, SETTING_FLAG_TYPE = 3, SETTING_ITEM_GIMMICK_ENABLED = 3;
};

struct ActionNode {
  /// The storing kinds note a candidate as a feint and go on searching.
  enum class NodeType : int32_t {
    Shot = 0x1000, ShotStore = 0x1001, Dribble = 0x1010, DribbleStore = 0x1011, Pass = 0x1100, PassStore = 0x1101,
    LoopShot = 0x1150, LoopShotStore = 0x1151, Throw = 0x1200, ThrowStore = 0x1201, SpecialMove = 0x2000,
    SpecialMoveNotUse = 0x2900, Tactics = 0x3000
  };
  static constexpr int32_t SETTING_STORE_MAX = 0;
};

/// A whole graph. Its nodes stay where they are, and know each other.
class NodeList {
 public:
  NodeList() = default;
  NodeList(NodeList&&) = default;
  NodeList& operator=(NodeList&&) = default;

  /// A file that is damaged in any way, or whose nodes go round in a circle, leaves the list empty.
  bool Load(std::span<const uint8_t> bytes);
  int32_t Count() const { return static_cast<int32_t>(f_nodes.size()); }
  /// In the order of the file. Null outside.
  const Node* Get(int32_t index) const;
  const Node* SerachByID(int32_t ID) const;
  /// The first root of that kind.
  const Node* FindRoot(RootNode::NodeType nodeType) const;

 private:
  bool Read(std::span<const uint8_t> bytes);
  bool AllocateSerialNo();

  std::vector<Node> f_nodes;
};

}  // namespace Orvane

/*
 * Decides whether a condition node of the graph holds for what the walk currently looks at: a
 * character, one of its special moves, or the result of an action. IsConditionFulfilled branches
 * on the node's type and hands groups of related types to the helpers, with everything it does not
 * list going to IsActionFulfilled. The meaning of a setting depends on the node type, so the same
 * key is read as a number, a truth value or a level. When the needed character, move or result is
 * absent, the answer is false even for a node that asks for False, except for a combo without a
 * partner.
 */
#include "engine/Wrap.h"
#include "framework/Mathf.h"
#include "masterdata/Fields.h"
#include "masterdata/SpecialMoves.h"
#include "match/com/GraphWalk.h"
#include "match/core/ItemKinds.h"
#include "match/core/PitchAreas.h"
#include "match/core/Pools.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"

#include <algorithm>

namespace Orvane {

using ControlType = ActionResult::ControlType;
using Define::SpecialMoveType;
using TruthValue = ConditionNode::TruthValue;

namespace {

// Both bounds are included: up to 3 is low, from 7 is high, and 4 to 6 is neither.
constexpr int32_t RISK_LEVEL_POINT_NUM_LOW = 3, RISK_LEVEL_POINT_NUM_HIGH = 7;

// An unknown operator makes the condition fail.
bool Compare(int32_t a, int32_t b, ConditionNode::ComparisonOperator comparisonOperator) {
  switch (comparisonOperator) {
    case ConditionNode::ComparisonOperator::GreaterThan: return a > b;
    case ConditionNode::ComparisonOperator::GreaterThanOrEqual: return a >= b;
    case ConditionNode::ComparisonOperator::LessThan: return a < b;
    case ConditionNode::ComparisonOperator::LessThanOrEqual: return a <= b;
    case ConditionNode::ComparisonOperator::Equal: return a == b;
    case ConditionNode::ComparisonOperator::NotEqual: return a != b;
    default: return false;
  }
}

// The measured value stands on the left: GreaterThan with 30 asks whether the value is above 30.
bool Compare(int32_t value, const Node& node) {
  return Compare(value, node.Setting<int32_t>(ConditionNode::SETTING_COMPARISON_VALUE),
                 node.Setting<ConditionNode::ComparisonOperator>(ConditionNode::SETTING_COMPARISON_OPERATOR));
}

/// Whether the node asks for the fact, or for its opposite.
bool Holds(bool fact, const Node& node) {
  // A setting that is neither True nor False never holds.
  const auto truthValue = node.Setting<TruthValue>(ConditionNode::SETTING_COMPARISON_VALUE);
  return truthValue == TruthValue::True ? fact : truthValue == TruthValue::False && !fact;
}

/// Cut, not rounded: 53 of 100 are 52 percent.
int32_t CalcRatio(int32_t numerator, int32_t denominator) {
  // A maximum of zero counts as 0 percent. Dividing first, in floats, is what gives the 52.
  // Whole-number maths would give 53 and shift thresholds in the graph.
  return denominator == 0 ? 0 : engine::Wrap::To(static_cast<float>(numerator) / static_cast<float>(denominator) * 100.0f);
}

// DribbleOrBlock ends as None here, because the choice depends on the contests. IsSpecialMoveUsed
// makes it.
SpecialMoveType ToMoveType(int32_t comparison) {
  switch (static_cast<ConditionNode::SpecialMoveUsedComparison>(comparison)) {
    case ConditionNode::SpecialMoveUsedComparison::Shoot: return SpecialMoveType::Shoot;
    case ConditionNode::SpecialMoveUsedComparison::Dribble: return SpecialMoveType::Dribble;
    case ConditionNode::SpecialMoveUsedComparison::Block: return SpecialMoveType::Block;
    case ConditionNode::SpecialMoveUsedComparison::Keeper: return SpecialMoveType::Keeper;
    default: return SpecialMoveType::None;
  }
}

ConditionNode::ItemType ToItemType(Define::GimmickSkill skill) {
  const ItemKind* kind = FindItemKind(skill);
  return kind == nullptr ? ConditionNode::ItemType::Any : kind->graphItem;
}

}  // namespace

bool GraphWalk::IsConditionFulfilled(const Node& node) {
  using NodeType = ConditionNode::NodeType;
  // Kept as a bare number, since each node type has its own enum for it. The unary plus below
  // turns those enums into numbers for the test.
  const int32_t comparison = node.Setting<int32_t>(ConditionNode::SETTING_COMPARISON);
  const GameTeam enemyTeam = Turns::Opponent(f_team);
  const TurnState& turn = f_state.turn;
  switch (static_cast<NodeType>(node.nodeType)) {
    case NodeType::CharacterParam:
      return characterInfo != nullptr && IsCharacterFulfilled(node, f_state.character(characterInfo->character));
    case NodeType::EnemyGK: {
      const auto enemies = Turns::Characters(f_state, enemyTeam);
      const auto keeper = std::ranges::find(enemies, Define::FieldPosition::GK, &CharacterState::fieldPosition);
      // Without a keeper the node fails, whichever truth value it asks for.
      if (keeper == enemies.end()) return false;
      if (comparison != +ConditionNode::EnemyGKComparison::CanUseSpecialMove) return IsCharacterFulfilled(node, *keeper);
      // The rules want the number within the whole match, so it is made from the keeper's place in
      // its side.
      const CharacterNo no = Turns::ToNo(enemyTeam, static_cast<int32_t>(keeper - enemies.begin()));
      return Holds(Rules::CanUseSpecialMove(f_state, no, SpecialMoveType::Keeper), node);
    }
    case NodeType::PassRecievedCharacter: return IsPartnerFulfilled(node, false);
    case NodeType::PassComboCharacter: return IsPartnerFulfilled(node, true);
    case NodeType::SpecialMoveUsed: return IsSpecialMoveUsed(node);
    case NodeType::SpecialMoveUseCostRecoveredAfterAction: {
      const SpecialMoveType type = ToMoveType(comparison);
      if (characterInfo == nullptr) return false;
      const CharacterNo no = characterInfo->character;
      // Counts with the TP that the character would have once it has shot, not with what it has
      // now.
      const int32_t TP = CalcTPAfterShot(f_state.character(no), true);
      // An unknown move type makes the fact false, so a node asking for False holds.
      return Holds(type != SpecialMoveType::None && Rules::GetNumUsableSpecialMove(f_state, no, type, TP) >= 1, node);
    }
    case NodeType::SpecialMoveBattleWin:
      // An enemy power of 0 means that nobody answers, which is not a win: 300 against 0 fails, as
      // does 300 against 300.
      return specialMoveResult != nullptr &&
             Holds(specialMoveResult->enemyPower != 0 && specialMoveResult->myPower > specialMoveResult->enemyPower, node);
    case NodeType::SpecialMoveStatusCondition:
      return specialMoveResult != nullptr && Holds(specialMoveResult->specialMoveInfo->statusCondition >= 1, node);
    case NodeType::SpecialMoveBestBlock: return specialMoveResult != nullptr && Holds(specialMoveResult->bestShootBlock, node);

    case NodeType::RemainingTurnContinueCount: {
      // Between turns no side is active, and there would be no side to read.
      if (turn.activeTeam == GameTeam::None) return false;
      const SideState& side = f_state.side(turn.activeTeam);
      // Compares what is left: with a maximum of 3 and 1 used, that is 2.
      return Compare(side.turnContinueCountMax - side.turnContinueCount, node);
    }
    case NodeType::BallPosition:
      // Whether shoots are allowed comes from the played-through action. The other areas are
      // tested with the ball where it lies now.
      if (comparison == +ConditionNode::BallPositionComparison::ShootArea)
        return actionResult != nullptr && Holds(actionResult->shootRange, node);
      return IsAreaFulfilled(node, f_state.object(BALL_NO).position);
    // Holds for play counts 0 and 1, and only under rules with fouls.
    case NodeType::KickOff: return Holds(f_state.rules.foulEnabled && turn.playCount < 2, node);
    // Own score on the left, the enemy's on the right, so LessThan at 1 to 2 means being behind.
    case NodeType::PointDifference:
      // Its kinds are the operators under other names.
      return Compare(f_state.side(f_team).points.score(), f_state.side(enemyTeam).points.score(),
                     node.Setting<ConditionNode::ComparisonOperator>(ConditionNode::SETTING_COMPARISON_OPERATOR));
    case NodeType::FlagType:
      // A node for another flag fails for both truth values.
      return node.Setting<ConditionNode::FlagType>(ConditionNode::SETTING_FLAG_TYPE) == ConditionNode::FlagType::ComFixEnabled &&
             Holds(comFixEnabled, node);
    // The bound is included, so with 30 a remainder of 30 still holds. A new number is asked for
    // on each visit, so the same node may answer differently next time.
    case NodeType::Random: return DrawNumber() % 100 <= node.Setting<int32_t>(ConditionNode::SETTING_COMPARISON_VALUE);
    // The helper uses the result without testing it, so this check has to stay in front.
    default: return actionResult != nullptr && IsActionFulfilled(node);
  }
}

bool GraphWalk::IsCharacterFulfilled(const Node& node, const CharacterState& character) const {
  switch (node.Setting<ConditionNode::CharacterComparison>(ConditionNode::SETTING_COMPARISON)) {
    case ConditionNode::CharacterComparison::GP: return Compare(character.param.GP(), node);
    // Because the ratio is cut, 1 of 200 is already 0 percent. A percentage of 0 does not mean
    // that nothing is left.
    case ConditionNode::CharacterComparison::PercentGP: return Compare(CalcRatio(character.param.GP(), character.maxGP), node);
    case ConditionNode::CharacterComparison::TP: return Compare(character.param.TP(), node);
    case ConditionNode::CharacterComparison::PercentTP: return Compare(CalcRatio(character.param.TP(), character.maxTP), node);
    default: return false;
  }
}

// `own` is true for the character that shoots and false for the partner who receives the ball.
int32_t GraphWalk::CalcTPAfterShot(const CharacterState& character, bool own) const {
  if (f_state.rules.IsProhibition(Define::Prohibition::CharacterParamIncOrDec)) return character.param.TP();
  // Kept between 0 and the maximum: 90 with a gain of 20 and a maximum of 100 counts as 100.
  return Mathf::Clamp(character.param.TP() + Pools::CalcTPAtShot(f_state, character, own), 0, character.maxTP);
}

// Serves two node types. With `combo` the partner must also be able to afford a shoot with the TP
// it has after the shot. Some comparisons belong to the plain node only and fail for a combo.
bool GraphWalk::IsPartnerFulfilled(const Node& node, bool combo) const {
  using Comparison = ConditionNode::PassRecievedCharacterComparison;
  if (actionResult == nullptr) return false;
  const CharacterNo partner = actionResult->passRecievedCharacter;
  if (combo) {
    // Without a partner who could go on with a shot there is no combo.
    if (partner == NO_OBJECT || Rules::GetNumUsableSpecialMove(f_state, partner, SpecialMoveType::Shoot,
                                                               CalcTPAfterShot(f_state.character(partner), false)) == 0) {
      // A missing combo is a proper answer here, so a node that asks for False holds.
      return node.Setting<TruthValue>(ConditionNode::SETTING_COMPARISON_VALUE) == TruthValue::False;
    }
  } else if (partner == NO_OBJECT || actionResult->controlType == ControlType::Dribble) {
    // For the plain node the character noted in a dribble's result does not count as a receiver,
    // and even a node that asks for False fails.
    return false;
  }
  const bool pass = actionResult->controlType == ControlType::Pass;
  switch (node.Setting<Comparison>(ConditionNode::SETTING_COMPARISON)) {
    case Comparison::AroundCharacterNum: {
      // The counts are those taken by UpdateDistances, not those after the pass. A partner outside
      // the list cannot be judged.
      const auto info = std::ranges::find(characterInfos, partner, &COMCharacterInfo::character);
      if (info == characterInfos.end()) return false;
      const auto& around = info->numAroundCharacters;
      // The counts are indexed by side, and with two sides `1 - own` is the other one.
      const auto own = static_cast<size_t>(+f_state.character(partner).team);
      switch (node.Setting<ConditionNode::CharacterSearchType>(ConditionNode::SETTING_CHARACTER_SEARCH_TYPE)) {
        case ConditionNode::CharacterSearchType::All: return Compare(around[0] + around[1], node);
        case ConditionNode::CharacterSearchType::MyTeamOnly: return Compare(around[own], node);
        case ConditionNode::CharacterSearchType::EnemyTeamOnly: return Compare(around[1 - own], node);
        // An unknown search type counts nobody, but the comparison is still made.
        default: return Compare(0, node);
      }
    }
    case Comparison::NearEnemyGoal: {
      if (characterInfo == nullptr) return false;
      const auto distance = [&](CharacterNo no) {
        // Measured to the enemy's goal from where both stand now, before the action.
        return Areas::CalcDistanceToGoal(f_state, Turns::Opponent(f_team), f_state.object(no).position);
      };
      // The partner must be strictly nearer. At equal distance the fact is false.
      return Holds(distance(partner) < distance(characterInfo->character), node);
    }
    // Only a pass can be cut or direct. For other actions both truth values fail.
    case Comparison::PassCutEnemy: return !combo && pass && Holds(actionResult->passCut, node);
    case Comparison::DirectPass: return !combo && pass && Holds(actionResult->directPass, node);
    case Comparison::UsableSpecialMoveShoot:
      return !combo && Holds(Rules::CanUseSpecialMove(f_state, partner, SpecialMoveType::Shoot), node);
    // What is left are GP and TP, compared as for any other character.
    default: return IsCharacterFulfilled(node, f_state.character(partner));
  }
}

bool GraphWalk::IsSpecialMoveUsed(const Node& node) const {
  // Contests are noted for shots and dribbles only, so other actions fail for both truth values.
  if (actionResult == nullptr || !actionResult->IsMove()) return false;
  const auto& contests = actionResult->contests;
  const int32_t comparison = node.Setting<int32_t>(ConditionNode::SETTING_COMPARISON);
  SpecialMoveType type = ToMoveType(comparison);
  if (comparison == +ConditionNode::SpecialMoveUsedComparison::DribbleOrBlock) {
    // If both were used, the dribble counts and the block is not looked at.
    if (contests[SpecialMoveType::Dribble].used) type = SpecialMoveType::Dribble;
    else if (contests[SpecialMoveType::Block].used) type = SpecialMoveType::Block;
  }
  const ActionResult::Contest* contest = contests.At(type);
  // A type without an entry counts as not used.
  const bool used = contest != nullptr && contest->used;
  const bool wonOnly = node.Setting<int32_t>(ConditionNode::SETTING_SPECIAL_MOVE_BATTLE_WON_ONLY) == 1;
  // Won only narrows a used move and leaves an unused one alone, so a node asking for False can
  // still hold. A contest of 200 against 200 is not won.
  return Holds(used, node) && (!used || !wonOnly || contest->powerMine > contest->powerEnemy);
}

// The caller chooses the position: the ball's present place or the one after the move.
bool GraphWalk::IsAreaFulfilled(const Node& node, const engine::Vector3& position) const {
  using Comparison = ConditionNode::BallPositionComparison;
  const GameTeam enemyTeam = Turns::Opponent(f_team);
  const auto inPenaltyArea = [&](GameTeam team) {
    // The area is looked up through the turn, so it has to be asked for at the time of the test
    // and not kept.
    return Areas::IsInPenaltyArea(f_state.pitch, position, Areas::GetPenaltyArea(f_state.turn, team));
  };
  switch (node.Setting<Comparison>(ConditionNode::SETTING_COMPARISON)) {
    case Comparison::MyCoat: return Holds(Areas::IsInCoat(f_state, position, f_team), node);
    case Comparison::MyPenaltyArea: return Holds(inPenaltyArea(f_team), node);
    case Comparison::EnemyCoat: return Holds(Areas::IsInCoat(f_state, position, enemyTeam), node);
    case Comparison::EnemyPenaltyArea: return Holds(inPenaltyArea(enemyTeam), node);
    // ShootArea also ends here. For the ball's present place the caller has dealt with it before.
    default: return false;
  }
}

bool GraphWalk::IsActionFulfilled(const Node& node) const {
  using NodeType = ConditionNode::NodeType;
  // The caller has made sure that there is a result.
  const ActionResult& result = *actionResult;
  const int32_t comparison = node.Setting<int32_t>(ConditionNode::SETTING_COMPARISON);
  const int32_t value = node.Setting<int32_t>(ConditionNode::SETTING_COMPARISON_VALUE);
  switch (static_cast<NodeType>(node.nodeType)) {
    case NodeType::PassSucceeded: return Holds(result.passRecievedCharacter != NO_OBJECT, node);
    case NodeType::BallPositionAfterMove:
      // A ball without a direction went neither forward nor backward, so asking for False holds in
      // both cases.
      if (comparison == +ConditionNode::BallPositionAfterComparison::GoForward)
        return Holds(result.ballMoveDirection == ActionResult::BallMoveDirection::Front, node);
      if (comparison == +ConditionNode::BallPositionAfterComparison::GoBackward)
        return Holds(result.ballMoveDirection == ActionResult::BallMoveDirection::Back, node);
      return IsAreaFulfilled(node, result.afterMoveBallPosition);
    case NodeType::GoalProbability:
      // No goal gives 0, and a goal with a ball that was not slowed down gives 100. If it was
      // slowed down, the character's own estimate decides: with 40 there, a node asking for at
      // least 50 fails.
      return characterInfo != nullptr && result.IsMove() &&
             Compare(!result.scored ? 0 : !result.ballSlowedDown ? 100 : characterInfo->ballInGoalProbability, node);
    case NodeType::RiskLevel:
      // No truth value is used here. With 5 points neither level holds.
      return (value == +ConditionNode::RiskLevel::High && result.numRiskPoints >= RISK_LEVEL_POINT_NUM_HIGH) ||
             (value == +ConditionNode::RiskLevel::Low && result.numRiskPoints <= RISK_LEVEL_POINT_NUM_LOW);
    case NodeType::FirstHitRigidBodyType: {
      // Chooses between two notes of the first hit: one where items count and one that passes over
      // them.
      const bool itemsCount = node.Setting<int32_t>(ConditionNode::SETTING_ITEM_GIMMICK_ENABLED) != 0;
      const int32_t hit = +(itemsCount ? result.firstHitAllRigidBodyType : result.firstHitRigidBodyType);
      const int32_t first = +ConditionNode::FirstHitRigidBodyType::Character, last = +ConditionNode::FirstHitRigidBodyType::Item;
      // The graph's values lie 0x100 apart, starting at Character, so first + 0x200 stands for hit
      // type 2. Both enums must keep the same order. A value outside the range or between two
      // steps fails for both truth values.
      return comparison >= first && comparison <= last && comparison % 0x100 == 0 &&
             Holds(hit == (comparison - first) / 0x100, node);
    }
    case NodeType::ItemGet:
      // A node asking for False holds when the item was not taken.
      return Holds(IsIncludedItemType(static_cast<ConditionNode::ItemType>(comparison),
                                      node.Setting<ConditionNode::DropItemType>(ConditionNode::SETTING_DROP_ITEM_TYPE)), node);
    case NodeType::BallHitCount: return Compare(result.ballHitCount, node);
    // Relies on both enums having the same order: Dribble is 1 and so Shot + 0x100, Pass is 2 and
    // so Shot + 0x200.
    case NodeType::PlayActionType: return value == +ConditionNode::ActionType::Shot + 0x100 * +result.controlType;
    default: return false;
  }
}

bool GraphWalk::IsIncludedItemType(ConditionNode::ItemType itemType, ConditionNode::DropItemType dropItemType) const {
  // Any is settled by the first item taken, whatever letter the node names.
  if (itemType == ConditionNode::ItemType::Any && !actionResult->gimmickInfoList.empty()) return true;
  // Goes through the items in list order and stops at the first match or the first wrong letter. A
  // match that comes earlier wins over a wrong drop behind it.
  for (const GimmickInfo* gimmick : actionResult->gimmickInfoList) {
    // A drop of another letter spoils the whole way.
    if (gimmick->skill == Define::GimmickSkill::AddDropItem && dropItemType != ConditionNode::DropItemType::Any) {
      // The place in `fixedItemIDs` is the letter: place 0 is A, place 1 is A + 0x100. An ID that
      // is not listed gets the place after the last one.
      const auto letter = std::ranges::find(fixedItemIDs, gimmick->ID) - fixedItemIDs.begin();
      if (+dropItemType != +ConditionNode::DropItemType::A + 0x100 * static_cast<int32_t>(letter)) return false;
    }
    // A skill of unknown kind turns into Any and so matches no particular type.
    if (ToItemType(gimmick->skill) == itemType) return true;
  }
  return false;
}

}  // namespace Orvane

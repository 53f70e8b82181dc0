/*
 * Walks small graphs built by hand over a small pitch and checks which action node comes out.
 * MakeNode() links nodes by plain pointers, the fixture supplies characters and a stub that stands
 * in for the search of actions, and GraphWalk::Search() returns the action reached or null. The
 * walk keeps its current character, current action and noted feints between calls, so within a
 * test the order of the steps matters. The last tests weigh items and special moves on
 * COMCharacterInfo directly, without a graph.
 */
#include <gtest/gtest.h>

#include "../Pitches.h"
#include "masterdata/Fields.h"
#include "masterdata/SpecialMoves.h"
#include "match/com/GraphWalk.h"

using namespace Orvane;
using ControlType = ActionResult::ControlType;
using Condition = ConditionNode::NodeType;
using Define::SpecialMoveType;

namespace {

constexpr int32_t YES = +ConditionNode::TruthValue::True, NO = +ConditionNode::TruthValue::False;
constexpr int32_t GREATER_OR_EQUAL = +ConditionNode::ComparisonOperator::GreaterThanOrEqual;

// Settings and children fill their arrays from the front and the rest keep their defaults. The
// children are not owned, so they must outlive every search through the node. IDs rise by one with
// each call, which lets a test turn an ID back into an index.
Node MakeNode(Node::Category category, int32_t nodeType, std::initializer_list<int32_t> settings,
              std::initializer_list<const Node*> childs = {}) {
  static int32_t lastID = 0;
  Node node;
  node.ID = ++lastID;
  node.category = category;
  node.nodeType = nodeType;
  std::ranges::copy(settings, node.settingValues.begin());
  std::ranges::copy(childs, node.childs.begin());
  node.numChilds = static_cast<int32_t>(childs.size());
  return node;
}

/// Three characters of the left side, the last of them in goal, and a keeper opposite.
class GraphWalkTest : public testing::Test {
 protected:
  GraphWalkTest() {
    for (int32_t i = 0; i < 3; ++i) {
      // The tests address these characters as 0, 1 and 2, so they must be the first ones added to
      // the pitch.
      const CharacterNo no = pitch.AddCharacter(GameTeam::Left, {static_cast<float>(i), 0, -10.0f * static_cast<float>(i)});
      CharacterState& character = state.character(no);
      // The keeper, number 2, gets the highest GP, so a search for the strongest shows whether it
      // really leaves the keeper out.
      character.param.SetGP(std::array{53, 80, 100}[static_cast<size_t>(i)]);
      character.maxGP = 100;
      walk.characterInfos.push_back({.character = no, .distanceToBall = 100 * i});
    }
    state.character(2).fieldPosition = Define::FieldPosition::GK;
    // Replaces the real search of actions by five shots in mixed order, of which the one at 500
    // cannot be done. The counter shows how often the walk asks.
    walk.searchActions = [this](COMCharacterInfo& info) {
      ++searches;
      for (const int32_t distance : {300, 100, 200, 500, 400})
        info.actionResults[ControlType::Shot].push_back({.enabled = distance != 500, .distances = {distance}});
    };
  }

  // Puts one action below the condition: reaching it means that the condition held. The answer is
  // compared while both nodes still exist.
  bool Holds(Condition type, std::initializer_list<int32_t> settings) {
    const Node action = MakeNode(Node::Category::Action, +ActionNode::NodeType::SpecialMoveNotUse, {});
    const Node condition = MakeNode(Node::Category::Condition, +type, settings, {&action});
    return walk.Search(&condition) == &action;
  }

  // Members are initialised in the order they are declared. The state refers into the pitch and
  // the walk is built on the state, so this order has to stay.
  TestPitch pitch;
  MatchState& state = *pitch.state;
  GraphWalk walk{state, GameTeam::Left, XorShift(5)};
  int32_t searches = 0;
};

}  // namespace

TEST_F(GraphWalkTest, SearchesOfferTheirCandidatesInOrder) {
  using S = SearchNode;
  const Node shot = MakeNode(Node::Category::Action, +ActionNode::NodeType::Shot, {});
  const Node pass = MakeNode(Node::Category::Action, +ActionNode::NodeType::Pass, {});
  // Sorted upwards, the shots that can be done are 100, 200, 300, 400. The last two of them
  // remain, and 300 is offered first.
  const Node shots = MakeNode(Node::Category::Search, +S::NodeType::Shot,
                              {+S::ShotCondition::DistanceAfter, 0, +S::SortOrder::Ascend, 0, 0, +S::Range::LowerOrder2}, {&shot});
  // Without the keeper 80 and 53 GP remain, and the top alone is character 1.
  const Node characters = MakeNode(Node::Category::Search, +S::NodeType::Character,
                                   {+S::CharacterCondition::GP, 0, +S::SortOrder::Descend, 0, +S::Target::ExceptGK, +S::Range::OnlyTop}, {&shots});
  ASSERT_EQ(walk.Search(&characters), &shot);
  EXPECT_EQ(walk.selected.characterInfo->character, 1);
  EXPECT_EQ(walk.selected.actionResult->distances[0], 300) << "the two farthest that can be done, nearest first";
  EXPECT_EQ(walk.characterInfo, nullptr) << "what was current before comes back";
  walk.Search(&characters);
  // Two walks, one search: the actions found for a character are kept and used again.
  EXPECT_EQ(searches, 1);

  state.character(1).playEnded = true;
  EXPECT_EQ(walk.Search(&characters), nullptr) << "the strongest has played, and no other is asked";
  // Narrowing the walk to one character happens before the top is taken, so character 0 now is the
  // top.
  walk.onlyPlayCharacter = 0;
  ASSERT_EQ(walk.Search(&characters), &shot);
  EXPECT_EQ(walk.selected.characterInfo->character, 0);

  // A search for shots started by itself has no character search above it, so the current
  // character is set by hand.
  walk.characterInfo = &walk.characterInfos[0];
  const Node passes = MakeNode(Node::Category::Search, +S::NodeType::Shot, {+S::ShotCondition::DistanceAfter}, {&pass});
  EXPECT_EQ(walk.Search(&passes), nullptr) << "a shot is no pass";
  std::stop_source source;
  // The same graph gave an answer a moment ago, so the null comes from the stop alone.
  source.request_stop();
  walk.stopped = source.get_token();
  EXPECT_EQ(walk.Search(&characters), nullptr);
}

TEST_F(GraphWalkTest, FeintsAreNotedUpToTheirLimits) {
  const Node shots = MakeNode(Node::Category::Search, +SearchNode::NodeType::Shot,
                              {+SearchNode::ShotCondition::DistanceAfter, 0, +SearchNode::SortOrder::Ascend});
  // The walk keeps its notes from round to round, and four shots can be done each time. A limit of
  // 0 notes none and 3 notes three. With 9 all four are added, making 7. The next round stops at
  // 10 instead of 11, and the last adds nothing. The node's limit thus counts for one search,
  // while 10 bounds the whole store.
  for (const auto& [limit, expected] : {std::pair{0, 0}, {3, 3}, {9, 7}, {9, 10}, {9, 10}}) {
    const Node store = MakeNode(Node::Category::Action, +ActionNode::NodeType::ShotStore, {limit});
    Node search = shots;
    search.childs[0] = &store;
    walk.characterInfo = &walk.characterInfos[0];
    // Noting a feint is no answer, so the search goes on to the next shot and ends with null.
    EXPECT_EQ(walk.Search(&search), nullptr);
    EXPECT_EQ(walk.stored.size(), static_cast<size_t>(expected));
  }
}

TEST_F(GraphWalkTest, BranchesTryTheirChildrenByWeightOrPriority) {
  std::array<Node, 4> actions;
  for (Node& action : actions) action = MakeNode(Node::Category::Action, +ActionNode::NodeType::SpecialMoveNotUse, {});
  walk.characterInfo = &walk.characterInfos[0];
  const auto first = [&](BranchNode::NodeType type, std::initializer_list<int32_t> settings) {
    const Node branch = MakeNode(Node::Category::Branch, +type, settings, {&actions[0], &actions[1], &actions[2], &actions[3]});
    const Node* answer = walk.Search(&branch);
    // The four actions were made one after another, so the distance of their IDs is the index of
    // the child.
    return answer == nullptr ? -1 : answer->ID - actions[0].ID;
  };
  EXPECT_EQ(first(BranchNode::NodeType::Sequence, {}), 0);
  // The first setting is not a priority. The children have 5, 9, 5, 9, and of the two with 9 the
  // earlier one wins.
  EXPECT_EQ(first(BranchNode::NodeType::Priority, {0, 5, 9, 5, 9}), 1);
  // With no weight at all there is nothing to draw, and the branch gives no answer.
  EXPECT_EQ(first(BranchNode::NodeType::Random, {0, 0, 0, 0, 0}), -1);
  std::array<int32_t, 4> counts{};
  for (int32_t i = 0; i < 1000; ++i) ++counts[static_cast<size_t>(first(BranchNode::NodeType::Random, {0, 1, 0, 3, 0}))];
  EXPECT_EQ(counts[1] + counts[3], 0);
  // Weights 1 and 3 give child 2 three draws in four, 750 of 1000. The generator starts from a
  // fixed seed, so the count is the same on every run.
  EXPECT_NEAR(counts[2], 750, 50);
}

TEST_F(GraphWalkTest, ConditionsLookAtTheMatchAndItsCandidates) {
  walk.characterInfo = &walk.characterInfos[0];
  const int32_t percentGP = +ConditionNode::CharacterComparison::PercentGP;
  EXPECT_TRUE(Holds(Condition::CharacterParam, {percentGP, GREATER_OR_EQUAL, 52}));
  EXPECT_FALSE(Holds(Condition::CharacterParam, {percentGP, GREATER_OR_EQUAL, 53})) << "percents are cut";
  // A maximum of 0 allows no division. The condition then fails even at one percent.
  state.character(0).maxGP = 0;
  EXPECT_FALSE(Holds(Condition::CharacterParam, {percentGP, GREATER_OR_EQUAL, 1}));
  EXPECT_FALSE(Holds(Condition::EnemyGK, {percentGP, GREATER_OR_EQUAL, 0})) << "nobody in goal";
  // Nobody has scored, so the points are equal: that counts as "lose or draw" but not as "not
  // equal".
  EXPECT_TRUE(Holds(Condition::PointDifference, {0, +ConditionNode::PointDifferenceType::LoseDraw}));
  EXPECT_FALSE(Holds(Condition::PointDifference, {0, +ConditionNode::PointDifferenceType::NotEqual}));
  EXPECT_TRUE(Holds(Condition::FlagType, {0, 0, NO, +ConditionNode::FlagType::ComFixEnabled}));
  EXPECT_TRUE(Holds(Condition::Random, {0, 0, 100}));
  EXPECT_FALSE(Holds(Condition::PassSucceeded, {0, 0, NO})) << "no action, no answer";

  ActionResult result{.numRiskPoints = 5};
  walk.actionResult = &result;
  // Five risk points lie between the two levels, so neither Low nor High holds.
  EXPECT_FALSE(Holds(Condition::RiskLevel, {0, 0, +ConditionNode::RiskLevel::Low}));
  EXPECT_FALSE(Holds(Condition::RiskLevel, {0, 0, +ConditionNode::RiskLevel::High}));
  EXPECT_TRUE(Holds(Condition::PassComboCharacter, {+ConditionNode::PassComboCharacterComparison::TP, GREATER_OR_EQUAL, NO}));
  const int32_t either = +ConditionNode::SpecialMoveUsedComparison::DribbleOrBlock;
  EXPECT_TRUE(Holds(Condition::SpecialMoveUsed, {either, 0, NO}));
  // Both powers are 50. The move counts as used, but the last setting of 1 below also asks that it
  // wins.
  result.contests[Define::SpecialMoveType::Block] = {true, 50, 50};
  EXPECT_TRUE(Holds(Condition::SpecialMoveUsed, {either, 0, YES}));
  EXPECT_FALSE(Holds(Condition::SpecialMoveUsed, {either, 0, YES, 1})) << "a tie is not won";

  EXPECT_TRUE(Holds(Condition::ItemGet, {+ConditionNode::ItemType::Any, 0, NO, +ConditionNode::DropItemType::Any}));
  GimmickInfo drop, drink;
  drop.ID = 8;
  drop.skill = Define::GimmickSkill::AddDropItem;
  drink.skill = Define::GimmickSkill::RecoveryGP;
  // The place in this list gives the drop its letter: 8 stands second, so the drop is B and not A.
  walk.fixedItemIDs = {7, 8, 9};
  result.gimmickInfoList = {&drop, &drink};
  const int32_t GP = +ConditionNode::ItemType::RecoveryGP;
  EXPECT_FALSE(Holds(Condition::ItemGet, {GP, 0, YES, +ConditionNode::DropItemType::A})) << "the wrong drop ends the search";
  // The drop fits this time, so the look through the list goes on to the drink, which is the item
  // asked for.
  EXPECT_TRUE(Holds(Condition::ItemGet, {GP, 0, YES, +ConditionNode::DropItemType::B}));
}

TEST_F(GraphWalkTest, TPAfterAShotOpensMovesWithoutChangingAnybody) {
  SpecialMoveInfo info;
  info.type = Define::SpecialMoveType::Shoot;
  CharacterState& character = state.character(0);
  character.moves[0] = {.ID = 1, .info = &info, .TPCost = 30};
  character.moveNum = 1;
  character.maxTP = 100;
  character.param.SetTP(20);
  state.turn.playCount = 2;
  pitch.defines.Set(Define::ParamType::TPRecoveryRateOfShotMine, 10);
  walk.characterInfo = &walk.characterInfos[0];
  const int32_t shoot = +ConditionNode::SpecialMoveUsedComparison::Shoot;
  // The character has 20 TP and recovers 10, which makes 30, exactly the cost of the move.
  EXPECT_TRUE(Holds(Condition::SpecialMoveUseCostRecoveredAfterAction, {shoot, 0, YES}));
  // The recovery is only reckoned with. The real TP must stay as they were, since no shot has been
  // played.
  EXPECT_EQ(character.param.TP(), 20);
  state.rules.prohibitions[Define::Prohibition::CharacterParamIncOrDec] = true;
  // With changes to parameters forbidden nothing is recovered, and 20 TP do not pay for 30.
  EXPECT_FALSE(Holds(Condition::SpecialMoveUseCostRecoveredAfterAction, {shoot, 0, YES}));
}

TEST_F(GraphWalkTest, TheNearestItemOfAKindCounts) {
  COMCharacterInfo info;
  for (const int32_t distance : {500, 300, 400}) info.ApplyDistanceToItem(Define::GimmickSkill::OnceAgainMyTurn, distance);
  // Nearer than all the others, but damage is nothing to go for: Any must still answer 300.
  info.ApplyDistanceToItem(Define::GimmickSkill::Damage, 10);
  EXPECT_EQ(info.GetDistanceToItem(SearchNode::ItemType::OnceAgainMyTurn), 300);
  EXPECT_EQ(info.GetDistanceToItem(SearchNode::ItemType::Any), 300);
  // -1 means that no item of the kind was noted, so it must not be read as a distance.
  EXPECT_EQ(info.GetDistanceToItem(SearchNode::ItemType::RecoveryGP), -1);
}

TEST_F(GraphWalkTest, MovesAreWeighedAgainstWhomTheyMeet) {
  const CharacterNo keeper = pitch.AddCharacter(GameTeam::Right, {0, 0, 40});
  state.character(keeper).fieldPosition = Define::FieldPosition::GK;
  pitch.AddBall({0, 0, 3});
  SpecialMoveInfo shoot, save, block;
  shoot.type = SpecialMoveType::Shoot;
  save.type = SpecialMoveType::Keeper;
  block.type = SpecialMoveType::Block;
  for (SpecialMoveInfo* info : {&shoot, &save, &block}) info->attribute = Define::Attribute::Naught;
  for (CharacterNo no : {CharacterNo{0}, keeper}) state.character(no).level = 10;
  // The keeper's weaker move stands first, so taking simply the first one would show.
  state.character(keeper).moves[0] = {.ID = 1, .info = &save, .power = 20, .stepPower = 1};
  state.character(keeper).moves[1] = {.ID = 2, .info = &save, .power = 50, .stepPower = 1};
  const std::array<UsableMove, 2> moves{UsableMove{.ID = 3, .info = &shoot, .power = 30, .TPCost = 7, .stepPower = 2},
                                        UsableMove{.ID = 4, .info = &block, .power = 5, .stepPower = 2}};
  MovePower shot;
  shot.baseValue = 77;
  COMCharacterInfo& info = walk.characterInfos[0];
  info.UpdateDistances(state);
  // The ball is 3 away on the pitch, and distances are kept in hundredths.
  EXPECT_EQ(info.distanceToBall, 300);
  EXPECT_EQ(info.numAroundCharacters, (std::array{1, 0}));
  info.UpdateSpecialMoveResults(state, moves, {nullptr, keeper, &shot, SpecialMoveType::Shoot});
  ASSERT_EQ(info.specialMoveResults.size(), 2u);
  const auto& [first, second] = std::tie(info.specialMoveResults[0], info.specialMoveResults[1]);
  // Half of 53 GP counts as 26.5. Cut down to 26 it would give 132.
  EXPECT_EQ(first.myPower, 133);  // (53 / 2 + 30 + 10) * 2
  // The better move gives (50 + 10) * 1 = 60, the other one only 30.
  EXPECT_EQ(first.enemyPower, 60) << "the keeper's better move";
  EXPECT_EQ(first.cost, 7);
  // A block is measured against the base value of the shot that is passed in, not against the
  // keeper's moves.
  EXPECT_EQ(second.enemyPower, 77) << "the shot that is to be blocked";
}

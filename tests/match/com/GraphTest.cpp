/*
 * Checks the way of a behaviour graph from text to bytes to linked nodes. Compile() turns a text
 * into a byte image, NodeList::Load() builds the nodes from it, and the tests go from FindRoot()
 * down through the children. Graph files from the content folder pass through the same loader,
 * mistaken texts are stopped by the compiler, and sound images are damaged at chosen offsets to
 * see what the loader refuses.
 */
#include <gtest/gtest.h>

#include "engine/ContentFolder.h"
#include "match/com/GraphText.h"
#include "match/com/Node.h"

using namespace Orvane;

namespace {

// Stands in for the lookup of included texts and finds none, so the case with an include must
// fail.
std::optional<std::string> NoText(std::string_view) { return std::nullopt; }

engine::Bytes Compile(std::string_view text) {
  std::vector<std::string> wrong;
  engine::Bytes bytes = CompileGraph(text, NoText, wrong);
  EXPECT_EQ(wrong, std::vector<std::string>());
  return bytes;
}

// Writes the lowest byte first: 5000 is 0x1388 and becomes 88 13 00 00. The four bytes must
// already exist, as nothing is appended.
void Put(engine::Bytes& bytes, size_t offset, int32_t value) {
  for (size_t i = 0; i < 4; ++i) bytes[offset + i] = static_cast<uint8_t>(value >> 8 * i);
}

}  // namespace

TEST(GraphTest, OpponentsKnowAnAnswerToEveryQuestion) {
  for (const char* name : {"com_usual", "com_calm", "com_gentle", "com_attack", "com_defence", "com_confusion"}) {
    SCOPED_TRACE(name);
    const auto text = engine::ReadContentFile("Binaries/COMs/" + std::string(name) + ".bytes");
    ASSERT_TRUE(text);
    NodeList list;
    ASSERT_TRUE(list.Load(engine::AsBytes(*text)));
    // Seven kinds of root, 0x1000 to 0x1600. A graph without one of them would leave that question
    // unanswered.
    for (int32_t type = 0x1000; type <= 0x1600; type += 0x100) {
      const Node* root = list.FindRoot(static_cast<RootNode::NodeType>(type));
      ASSERT_TRUE(root) << type;
      EXPECT_EQ(root->numChilds, 1);
    }
  }
}

TEST(GraphTest, TextsBecomeNodes) {
  NodeList list;
  ASSERT_TRUE(list.Load(Compile(R"(
part finish   # used below
  when GoalProbability >= 40
    do Shot
root Shot
  branch Random Once
    3 search Shot DistanceAfter EnemyGoalAndBall Descend
      use finish
    1 do Tactics
)")));
  const Node* branch = list.FindRoot(RootNode::NodeType::Shot)->childs[0];
  // The first setting holds the branch's own option, here Once. The weights of the children follow
  // from index 1, so child n has its weight at n + 1.
  EXPECT_EQ(branch->settingValues[0], 1);
  EXPECT_EQ(branch->settingValues[1], 3);
  EXPECT_EQ(branch->settingValues[2], 1);
  const Node* search = branch->childs[0];
  EXPECT_EQ(search->Setting<SearchNode::SortOrder>(SearchNode::SETTING_SORT_ORDER), SearchNode::SortOrder::Descend);
  EXPECT_EQ(search->Setting<Node::BetweenAfterShot>(SearchNode::SETTING_BETWEEN), Node::BetweenAfterShot::EnemyGoalAndBall);
  // The part is written above the root but hangs below the search, where "use finish" names it.
  const Node* condition = search->childs[0];
  EXPECT_EQ(condition->settingValues[ConditionNode::SETTING_COMPARISON_VALUE], 40);
  EXPECT_EQ(condition->childs[0]->nodeType, +ActionNode::NodeType::Shot);
  EXPECT_EQ(branch->childs[1]->SerialNoToString(), "A005");
}

TEST(GraphTest, MistakesAreNamedByLine) {
  const std::pair<const char*, const char*> CASES[] = {
      {"", "1: expected a \"root\""},
      {"root Shot\n  do Nothing", "2: expected a kind behind \"do\""},
      {"root Shot\n  when GoalProbability >\n    do Shot", "2: expected more of"},
      {"root Shot\n  when KickOff Perhaps\n    do Shot", "2: expected True, False, not \"Perhaps\""},
      {"root Shot\n  use ghost", "2: expected the name of a part"},
      {"part a\n  branch Sequence\n    use a\nroot Shot\n  use a", "3: expected parts that do not use themselves"},
      {"root Shot\n  branch Random\n    do Shot", "3: expected a number, then the node"},
      {"root Shot\n  search Shot DistanceAfter", "2: expected something below it"},
      {"include ghost\nroot Shot\n  do Shot", "1: expected the name of another text"}};
  for (const auto& [text, expected] : CASES) {
    std::vector<std::string> wrong;
    CompileGraph(text, NoText, wrong);
    ASSERT_FALSE(wrong.empty()) << text;
    // Only the first complaint is compared, and only its beginning, so later complaints and the
    // rest of the wording may change freely.
    EXPECT_TRUE(wrong[0].starts_with(expected)) << wrong[0];
  }
}

TEST(GraphTest, DamagedFilesAreRefusedWhole) {
  const engine::Bytes sound = Compile("root Shot\n  branch Sequence\n    do Shot\n    do Pass");
  constexpr size_t RECORD = Node::DEFAULT_SAVE_DATA_SIZE, CHILDS = 84;
  // Four nodes without memo text fill exactly four records. The offsets used below count on that.
  ASSERT_EQ(sound.size(), 4 * RECORD);
  const auto loads = [&](auto damage) {
    engine::Bytes bytes = sound;
    damage(bytes);
    NodeList list;
    const bool loaded = list.Load(bytes);
    // A refused file must leave no nodes behind, so the count is above zero exactly when loading
    // succeeded.
    EXPECT_EQ(loaded, list.Count() > 0);
    return loaded;
  };
  EXPECT_TRUE(loads([](engine::Bytes&) {}));
  EXPECT_TRUE(loads([](engine::Bytes& bytes) { Put(bytes, 2 * RECORD + CHILDS, 99); }))
      << "a child that is not there is left out";
  EXPECT_FALSE(loads([](engine::Bytes& bytes) { bytes.pop_back(); }));
  EXPECT_FALSE(loads([](engine::Bytes& bytes) { Put(bytes, 4, 6); })) << "no such category";
  EXPECT_FALSE(loads([](engine::Bytes& bytes) { Put(bytes, 0, 4); })) << "two nodes with one ID";
  // A memo whose text is longer than the file, or of a negative length.
  for (const int32_t length : {1 << 30, -24})
    EXPECT_FALSE(loads([&](engine::Bytes& bytes) { Put(bytes, 4, 5), Put(bytes, 20, length); }));
  // The branch, written after its children, becomes its own child.
  EXPECT_FALSE(loads([](engine::Bytes& bytes) { Put(bytes, 2 * RECORD + CHILDS, 2); }));
}

TEST(GraphTest, ChildrenStandFromLeftToRight) {
  engine::Bytes bytes = Compile("root Shot\n  branch Sequence\n    do Shot\n    do Pass");
  // Offset 12 holds the place that children are sorted by, so the order of the links in the branch
  // does not decide.
  Put(bytes, 12, 5000);  // the shot moves to the right of the pass
  NodeList list;
  ASSERT_TRUE(list.Load(bytes));
  EXPECT_EQ(list.FindRoot(RootNode::NodeType::Shot)->childs[0]->childs[0]->nodeType, +ActionNode::NodeType::Pass);
}

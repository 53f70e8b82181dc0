/*
 * Turns an indented text into the packed records of a node graph. Compile first has ReadLines
 * build a tree of Line objects by indentation, and Sort files the margin lines as roots or parts,
 * reading further texts for includes. Write then walks down from the roots, checks the words
 * against the Kind tables, and hands settings and child numbers to WriteRecord. Since writing
 * starts after all reading, a part may be used above the place where it is defined. Mistakes are
 * collected as messages, and f_file, the prefix of those messages, has to follow whichever text is
 * being handled.
 */
#include "match/com/GraphText.h"

#include "engine/Numbers.h"
#include "match/com/Node.h"

#include <algorithm>
#include <map>
#include <memory>
#include <span>

namespace Orvane {

namespace {

using Category = Node::Category;

/// A word that a node may say, and what it sets.
struct Choice {
  std::string_view name;
  // Index into the settings array of a node, and the value stored there. Choices that share a slot
  // exclude each other.
  int32_t slot, value;
};
// Takes the word of the text from the enumerator itself, so renaming an enumerator also changes
// the language that the texts are written in.
#define CHOICE(SLOT, TYPE, NAME) {#NAME, SLOT, +TYPE::NAME}

/// A kind of node. `needs` has a bit for each slot that must be said; slots that stay unsaid keep their default.
struct Kind {
  std::string_view name;
  // Value from the NodeType enum of the node's own category; the same number can mean another kind
  // elsewhere, so the record stores the category beside it.
  int32_t nodeType;
  std::vector<Choice> choices;
  // Slot that takes a plain number; -1 means that a number is refused.
  int32_t numberSlot = -1;
  uint32_t needs = 0;
  // Pairs of slot and value, put in before the words are read, so that a word for the same slot
  // replaces them.
  std::vector<std::pair<int32_t, int32_t>> defaults = {};
};

// ALL serves below as the default of several slots that the text may leave unsaid.
constexpr int32_t TRUE = +ConditionNode::TruthValue::True, ALL = 0x1000;

using ::operator+;
// Joins lists of choices so that kinds can share them. Declaring an operator+ in this namespace
// hides the global one, which turns enumerators into integers; the using declaration above brings
// that back into view.
std::vector<Choice> operator+(std::vector<Choice> a, const std::vector<Choice>& b) {
  a.insert(a.end(), b.begin(), b.end());
  return a;
}

// The table is static because the span that is returned, and the Kind pointers taken from it,
// refer to its elements after the function has returned. The same holds for the other tables.
std::span<const Kind> Roots() {
  static const std::vector<Kind> kinds{
      {"Shot", +RootNode::NodeType::Shot, {}},
      {"SpecialMoveShoot", +RootNode::NodeType::SpecialMoveShoot, {}},
      {"SpecialMoveDribble", +RootNode::NodeType::SpecialMoveDribble, {}},
      {"SpecialMoveBlock", +RootNode::NodeType::SpecialMoveBlock, {}},
      {"SpecialMoveKeeper", +RootNode::NodeType::SpecialMoveKeeper, {}},
      {"PassCombo", +RootNode::NodeType::PassCombo, {}},
      {"ShootChain", +RootNode::NodeType::ShootChain, {}}};
  return kinds;
}

std::span<const Kind> Branches() {
  // Left unsaid, this slot keeps the zero that the settings array starts with.
  static const std::vector<Choice> once{{"Once", BranchNode::SETTING_EXECUTE_ONCE, 1}};
  static const std::vector<Kind> kinds{{"Sequence", +BranchNode::NodeType::Sequence, once},
                                       {"Random", +BranchNode::NodeType::Random, once},
                                       {"Priority", +BranchNode::NodeType::Priority, once}};
  return kinds;
}

std::span<const Kind> Searches() {
  using S = SearchNode;
  // These lists are built in the order of their declarations on the first call, so a list must
  // stand below those it is joined from.
  static const std::vector<Choice> order{CHOICE(2, S::SortOrder, Ascend), CHOICE(2, S::SortOrder, Descend)};
  // Words for slot 2 and slot 5 are separate choices, so "Descend OnlyTop" is accepted, while
  // "Ascend Descend" is refused as two words for one slot.
  static const std::vector<Choice> list =
      order + std::vector<Choice>{CHOICE(5, S::Range, OnlyTop),       CHOICE(5, S::Range, OnlyBottom),
                                  CHOICE(5, S::Range, UpperOrder),    CHOICE(5, S::Range, LowerOrder),
                                  CHOICE(5, S::Range, UpperOrder2),   CHOICE(5, S::Range, LowerOrder2),
                                  {"Shuffled", S::SETTING_SHUFFLE, 1}};
  static const std::vector<Choice> results{CHOICE(0, S::ShotCondition, DistanceAfter), CHOICE(0, S::ShotCondition, TotalPower)};
  static const std::vector<Choice> moves =
      results + list +
      std::vector<Choice>{CHOICE(3, Node::BetweenAfterShot, MyGoalAndCharacter), CHOICE(3, Node::BetweenAfterShot, EnemyGoalAndBall),
                          CHOICE(3, Node::BetweenAfterShot, CharacterAndBall), CHOICE(3, Node::BetweenAfterShot, BeforeMoveBallAndBall),
                          {"Straight", S::SETTING_EXCLUSION_CURVE_SHOT, 1}};
  static const std::vector<Choice> lofts =
      std::vector<Choice>{CHOICE(0, S::LoopShotCondition, DistanceAfter), CHOICE(3, Node::BetweenAfterLoopShot, EnemyGoalAndBall),
                          CHOICE(3, Node::BetweenAfterLoopShot, MyGoalAndBall)} + list;
  // Sort order, slot 4 and slot 5 need not be said for the kinds that take this list; they have to
  // say slot 0 alone, through the bit 1 << 0.
  static const std::vector<std::pair<int32_t, int32_t>> usual{{2, +S::SortOrder::Ascend}, {4, ALL}, {5, ALL}};
  // Within one kind the names must differ even across slots, because Write takes the first choice
  // that matches. For Character, slot 1 is filled either by a position word or by a plain number:
  // "Character ID 5" stores 5 there, and "Character FieldPosition FW" stores the value of FW.
  static const std::vector<Kind> kinds{
      {"Character", +S::NodeType::Character,
       std::vector<Choice>{CHOICE(0, S::CharacterCondition, ID), CHOICE(0, S::CharacterCondition, Index),
                           CHOICE(0, S::CharacterCondition, FieldPosition), CHOICE(0, S::CharacterCondition, GP),
                           CHOICE(0, S::CharacterCondition, TP), CHOICE(0, S::CharacterCondition, Distance),
                           CHOICE(1, S::FieldPosition, FW), CHOICE(1, S::FieldPosition, MF), CHOICE(1, S::FieldPosition, DF),
                           CHOICE(1, S::FieldPosition, GK), CHOICE(3, S::BetweenBefore, CharacterAndBall),
                           CHOICE(3, S::BetweenBefore, CharacterAndItem), CHOICE(4, S::Target, ExceptGK), CHOICE(7, S::ItemType, Any),
                           CHOICE(7, S::ItemType, RecoveryGP), CHOICE(7, S::ItemType, RecoveryTP), CHOICE(7, S::ItemType, RecoveryKP),
                           CHOICE(7, S::ItemType, RecoverySP), CHOICE(7, S::ItemType, RecoveryTTP), CHOICE(7, S::ItemType, FlickShotGageUp),
                           CHOICE(7, S::ItemType, OnceAgainMyTurn), CHOICE(7, S::ItemType, FrostGuard)} + list,
       1, 1 << 0, {{2, +S::SortOrder::Ascend}, {4, ALL}, {5, ALL}, {7, ALL}}},
      {"Shot", +S::NodeType::Shot, moves, -1, 1 << 0, usual},
      {"Dribble", +S::NodeType::Dribble, moves, -1, 1 << 0, usual},
      {"Pass", +S::NodeType::Pass,
       results + list +
           std::vector<Choice>{CHOICE(3, Node::BetweenAfterPass, MyGoalAndCaughtCharacter), CHOICE(3, Node::BetweenAfterPass, EnemyGoalAndCaughtCharacter),
                               CHOICE(3, Node::BetweenAfterPass, PassedCharacterAndBall), CHOICE(3, Node::BetweenAfterPass, PassedCharacterAndAnyItem),
                               CHOICE(3, Node::BetweenAfterPass, PassedCharacterAndTurnItem), CHOICE(3, Node::BetweenAfterPass, PassedCharacterAndGuardItem)},
       -1, 1 << 0, usual},
      {"LoopShot", +S::NodeType::LoopShot, lofts, -1, 1 << 0, usual},
      {"Throw", +S::NodeType::Throw, lofts, -1, 1 << 0, usual},
      {"SpecialMove", +S::NodeType::SpecialMove,
       std::vector<Choice>{CHOICE(0, S::SpecialMoveCondition, ID), CHOICE(0, S::SpecialMoveCondition, Power),
                           CHOICE(0, S::SpecialMoveCondition, Cost), {"Shuffled", S::SETTING_SHUFFLE, 1}} + order,
       1, 1 << 0, {{2, +S::SortOrder::Ascend}}}};
  return kinds;
}

std::span<const Kind> Conditions() {
  using C = ConditionNode;
  using T = ConditionNode::NodeType;
  // The operators are words like the others, so they need spaces around them: "GP >= 50" is three
  // words, but "GP>=50" is one and matches nothing.
  static const std::vector<Choice> compare{
      {">", 1, +C::ComparisonOperator::GreaterThan}, {">=", 1, +C::ComparisonOperator::GreaterThanOrEqual}, {"<", 1, +C::ComparisonOperator::LessThan},
      {"<=", 1, +C::ComparisonOperator::LessThanOrEqual}, {"==", 1, +C::ComparisonOperator::Equal}, {"!=", 1, +C::ComparisonOperator::NotEqual}};
  // Slot 2 is also the number slot of the kinds that compare. One condition can therefore hold a
  // truth value or a number there, but not both: "GP > 50 True" is refused at the fourth word.
  static const std::vector<Choice> truth{CHOICE(2, C::TruthValue, True), CHOICE(2, C::TruthValue, False)};
  static const std::vector<Choice> values{CHOICE(0, C::CharacterComparison, GP), CHOICE(0, C::CharacterComparison, PercentGP),
                                          CHOICE(0, C::CharacterComparison, TP), CHOICE(0, C::CharacterComparison, PercentTP)};
  static const std::vector<Choice> around{CHOICE(3, C::CharacterSearchType, All), CHOICE(3, C::CharacterSearchType, MyTeamOnly),
                                          CHOICE(3, C::CharacterSearchType, EnemyTeamOnly)};
  static const std::vector<Choice> moves{
      CHOICE(0, C::SpecialMoveUsedComparison, Shoot), CHOICE(0, C::SpecialMoveUsedComparison, Dribble),
      CHOICE(0, C::SpecialMoveUsedComparison, Block), CHOICE(0, C::SpecialMoveUsedComparison, Keeper)};
  static const std::vector<Choice> areas{
      CHOICE(0, C::BallPositionComparison, MyCoat), CHOICE(0, C::BallPositionComparison, MyPenaltyArea),
      CHOICE(0, C::BallPositionComparison, EnemyCoat), CHOICE(0, C::BallPositionComparison, EnemyPenaltyArea)};
  // With these defaults a question such as "when KickOff" needs no further word and asks for True;
  // "when KickOff False" replaces the default.
  static const std::vector<std::pair<int32_t, int32_t>> holds{{2, TRUE}}, partner{{2, TRUE}, {3, ALL}};
  // Bits 1 and 2, together 6: both the operator and the number must be said.
  constexpr uint32_t COMPARED = 1 << 1 | 1 << 2;
  // CharacterParam needs 1 | 6 = 7, so "GP >" lacks bit 2 and is reported. PassRecievedCharacter
  // and similar kinds require slot 0 alone, because they mix comparisons with questions that the
  // default True already completes.
  static const std::vector<Kind> kinds{
      {"CharacterParam", +T::CharacterParam, values + compare, 2, 1 << 0 | COMPARED},
      {"PassRecievedCharacter", +T::PassRecievedCharacter,
       values + compare + truth + around +
           std::vector<Choice>{CHOICE(0, C::PassRecievedCharacterComparison, AroundCharacterNum), CHOICE(0, C::PassRecievedCharacterComparison, PassCutEnemy),
                               CHOICE(0, C::PassRecievedCharacterComparison, NearEnemyGoal), CHOICE(0, C::PassRecievedCharacterComparison, DirectPass),
                               CHOICE(0, C::PassRecievedCharacterComparison, UsableSpecialMoveShoot)},
       2, 1 << 0, partner},
      {"PassComboCharacter", +T::PassComboCharacter,
       values + compare + truth + around +
           std::vector<Choice>{CHOICE(0, C::PassComboCharacterComparison, AroundCharacterNum), CHOICE(0, C::PassComboCharacterComparison, NearEnemyGoal)},
       2, 1 << 0, partner},
      {"PassSucceeded", +T::PassSucceeded, truth, -1, 0, holds},
      {"SpecialMoveUsed", +T::SpecialMoveUsed,
       moves + truth + std::vector<Choice>{CHOICE(0, C::SpecialMoveUsedComparison, DribbleOrBlock), {"Won", C::SETTING_SPECIAL_MOVE_BATTLE_WON_ONLY, 1}}, -1,
       1 << 0, holds},
      {"SpecialMoveUseCostRecoveredAfterAction", +T::SpecialMoveUseCostRecoveredAfterAction, moves + truth, -1, 1 << 0, holds},
      {"RemainingTurnContinueCount", +T::RemainingTurnContinueCount, compare, 2, COMPARED},
      {"EnemyGK", +T::EnemyGK, values + compare + truth + std::vector<Choice>{CHOICE(0, C::EnemyGKComparison, CanUseSpecialMove)}, 2, 1 << 0, holds},
      {"BallPosition", +T::BallPosition, areas + truth + std::vector<Choice>{CHOICE(0, C::BallPositionComparison, ShootArea)}, -1, 1 << 0, holds},
      {"BallPositionAfterMove", +T::BallPositionAfterMove,
       areas + truth + std::vector<Choice>{CHOICE(0, C::BallPositionAfterComparison, GoForward), CHOICE(0, C::BallPositionAfterComparison, GoBackward)}, -1,
       1 << 0, holds},
      {"GoalProbability", +T::GoalProbability, compare, 2, COMPARED},
      {"KickOff", +T::KickOff, truth, -1, 0, holds},
      {"RiskLevel", +T::RiskLevel, {CHOICE(2, C::RiskLevel, Low), CHOICE(2, C::RiskLevel, High)}, -1, 1 << 2},
      {"FirstHitRigidBodyType", +T::FirstHitRigidBodyType,
       truth + std::vector<Choice>{CHOICE(0, C::FirstHitRigidBodyType, Character), CHOICE(0, C::FirstHitRigidBodyType, Ball),
                                   CHOICE(0, C::FirstHitRigidBodyType, Gimmick), CHOICE(0, C::FirstHitRigidBodyType, Line),
                                   CHOICE(0, C::FirstHitRigidBodyType, Item), {"ItemsCount", C::SETTING_ITEM_GIMMICK_ENABLED, 1}},
       -1, 1 << 0, holds},
      {"ItemGet", +T::ItemGet,
       truth + std::vector<Choice>{CHOICE(0, C::ItemType, Any), CHOICE(0, C::ItemType, RecoveryGP), CHOICE(0, C::ItemType, RecoveryTP),
                                   CHOICE(0, C::ItemType, RecoveryKP), CHOICE(0, C::ItemType, RecoverySP), CHOICE(0, C::ItemType, RecoveryTTP),
                                   CHOICE(0, C::ItemType, FlickShotGageUp), CHOICE(0, C::ItemType, OnceAgainMyTurn), CHOICE(0, C::ItemType, AddGuard),
                                   CHOICE(0, C::ItemType, AddDrop), CHOICE(3, C::DropItemType, A), CHOICE(3, C::DropItemType, B), CHOICE(3, C::DropItemType, C)},
       -1, 1 << 0, partner},
      {"BallHitCount", +T::BallHitCount, compare, 2, COMPARED},
      {"SpecialMoveBattleWin", +T::SpecialMoveBattleWin, truth, -1, 0, holds},
      {"SpecialMoveStatusCondition", +T::SpecialMoveStatusCondition, truth, -1, 0, holds},
      {"SpecialMoveBestBlock", +T::SpecialMoveBestBlock, truth, -1, 0, holds},
      {"PlayActionType", +T::PlayActionType,
       {CHOICE(2, C::ActionType, Shot), CHOICE(2, C::ActionType, Dribble), CHOICE(2, C::ActionType, Pass), CHOICE(2, C::ActionType, LoopShot),
        CHOICE(2, C::ActionType, Throw)},
       -1, 1 << 2},
      {"PointDifference", +T::PointDifference,
       {CHOICE(1, C::PointDifferenceType, Win), CHOICE(1, C::PointDifferenceType, WinDraw), CHOICE(1, C::PointDifferenceType, Lose),
        CHOICE(1, C::PointDifferenceType, LoseDraw), CHOICE(1, C::PointDifferenceType, Draw), CHOICE(1, C::PointDifferenceType, NotEqual)},
       -1, 1 << 1},
      {"FlagType", +T::FlagType, truth + std::vector<Choice>{CHOICE(3, C::FlagType, ComFixEnabled)}, -1, 1 << 3, holds},
      {"Random", +T::Random, {}, 2, 1 << 2}};
  return kinds;
}

std::span<const Kind> Actions() {
  using A = ActionNode::NodeType;
  // The kinds ending in Store take one number in slot 0, and needs = 1 is the bit of that slot, so
  // "do ShotStore" without a number is a mistake.
  static const std::vector<Kind> kinds{
      {"Shot", +A::Shot, {}},
      {"ShotStore", +A::ShotStore, {}, 0, 1},
      {"Dribble", +A::Dribble, {}},
      {"DribbleStore", +A::DribbleStore, {}, 0, 1},
      {"Pass", +A::Pass, {}},
      {"PassStore", +A::PassStore, {}, 0, 1},
      {"LoopShot", +A::LoopShot, {}},
      {"LoopShotStore", +A::LoopShotStore, {}, 0, 1},
      {"Throw", +A::Throw, {}},
      {"ThrowStore", +A::ThrowStore, {}, 0, 1},
      {"SpecialMove", +A::SpecialMove, {}},
      {"SpecialMoveNotUse", +A::SpecialMoveNotUse, {}},
      {"Tactics", +A::Tactics, {}}};
  return kinds;
}

struct Keyword {
  std::string_view name;
  Category category;
  // A function instead of a span, since the tables are vectors built at run time and could not be
  // named in a constexpr array.
  std::span<const Kind> (*kinds)();
};
constexpr Keyword KEYWORDS[] = {{"root", Category::Root, Roots},         {"branch", Category::Branch, Branches}, {"search", Category::Search, Searches},
                                {"when", Category::Condition, Conditions}, {"do", Category::Action, Actions}};

/// A line of the text, with what stands further in below it.
struct Line {
  // Counted from 1 within its own text. It is passed on when Write makes a shortened copy of a
  // line, so messages still point to the right place.
  int32_t number = 0;
  // Views into a string kept by f_texts, without copies of their own; the line must not outlive
  // that string.
  std::vector<std::string_view> words;
  std::vector<std::unique_ptr<Line>> below;
};

// Serves a single Compile: roots, parts, included names and the numbering stay filled afterwards.
// Both constructor arguments are kept as references and must outlive the object.
class GraphCompiler {
 public:
  using ReadText = std::function<std::optional<std::string>(std::string_view)>;
  GraphCompiler(const ReadText& readText, std::vector<std::string>& wrong) : f_readText(readText), f_wrong(wrong) {}

  // Returns what was written even if mistakes were found. A child that failed appears as -1 in its
  // parent's record, so the caller has to look at the list of mistakes before using the bytes.
  engine::Bytes Compile(std::string_view text) {
    ReadLines(std::string(text), "");
    // The roots share one writer and one numbering, so node numbers stay unique across all of
    // them.
    for (const auto& [line, file] : f_roots) {
      f_file = file;
      Write(*line, 0);
    }
    if (f_roots.empty()) f_wrong.push_back("1: expected a \"root\"");
    return f_writer.Take();
  }

 private:
  // f_file is empty for the main text and "name:" for an included one, which gives "12: expected
  // ..." or "name:12: expected ...".
  void Expected(const Line& line, std::string_view what) {
    f_wrong.push_back(f_file + engine::ToText(line.number) + ": expected " + std::string(what));
  }

  void ReadLines(std::string whole, const std::string& file) {
    // The strings are held by pointer because includes add to f_texts while views into earlier
    // texts are in use. A short string stored directly in the vector would move its characters
    // when the vector grows.
    const std::string& text = *f_texts.emplace_back(std::make_unique<std::string>(std::move(whole)));
    const std::string outer = std::exchange(f_file, file);
    Line top;
    // Indentation and line for the chain of lines that are still open, outermost first. The plain
    // pointers stay valid because the lines themselves are owned through unique_ptr and do not
    // move.
    std::vector<std::pair<size_t, Line*>> path;
    int32_t number = 0;
    for (std::string_view rest = text; !rest.empty();) {
      const size_t end = std::min(rest.find('\n'), rest.size());
      std::string_view row = rest.substr(0, end);
      // The last row may have no line break; then end + 1 would lie beyond the text, and the
      // smaller value keeps the removal in range.
      rest.remove_prefix(std::min(end + 1, rest.size()));
      // Cuts off a remark. Without a '#', find gives npos and substr keeps the whole row.
      row = row.substr(0, row.find('#'));
      // Skipping '\r' lets texts with Windows line ends work. A tab is not skipped and becomes
      // part of a word.
      const size_t indent = row.find_first_not_of(" \r");
      // Must come before the test for empty rows, so that blank lines and remarks count in the
      // numbers shown to the user.
      ++number;
      if (indent == row.npos) continue;
      auto line = std::make_unique<Line>();
      line->number = number;
      for (size_t at = indent; at != row.npos;) {
        const size_t stop = std::min(row.find_first_of(" \r", at), row.size());
        line->words.push_back(row.substr(at, stop - at));
        at = row.find_first_not_of(" \r", stop);
      }
      while (!path.empty() && path.back().first >= indent) path.pop_back();
      Line* above = path.empty() ? &top : path.back().second;
      path.emplace_back(indent, above->below.emplace_back(std::move(line)).get());
    }
    // Sorting waits until the tree is complete, because a part is judged by the number of lines
    // below it. An include found here calls ReadLines again, which is why f_file is saved above
    // and restored below.
    for (auto& line : top.below) Sort(std::move(line), file);
    f_file = outer;
  }

  void Sort(std::unique_ptr<Line> line, const std::string& file) {
    const std::string_view keyword = line->words[0];
    // Stays empty unless there are exactly two words, so "part A B" ends in the message of the
    // last branch.
    const std::string name(line->words.size() == 2 ? line->words[1] : "");
    if (keyword == "root") {
      // The kind of the root is not checked here; Write does that once all texts are read.
      f_roots.emplace_back(std::move(line), file);
    } else if (keyword == "part" && !name.empty()) {
      if (line->below.size() != 1) return Expected(*line, "one node below the part");
      // Names are shared by all texts. On a repeated name emplace keeps the first part, and the
      // second is reported and dropped. A part that is not used never reaches Write, so mistakes
      // inside it go unreported.
      if (!f_parts.emplace(name, Part{std::move(line->below[0]), file}).second) Expected(*line, "a new name for the part");
    } else if (keyword == "include" && !name.empty()) {
      if (std::ranges::find(f_included, name) != f_included.end()) return;
      // Noted before the text is read, so texts that include each other end at the test above
      // instead of recursing forever. A name that cannot be read is also noted and is reported
      // once.
      f_included.push_back(name);
      if (auto text = f_readText(name)) ReadLines(std::move(*text), name + ":");
      else Expected(*line, "the name of another text");
    } else {
      Expected(*line, "\"root KIND\", \"part NAME\" or \"include NAME\" at the margin");
    }
  }

  // Gives a pointer into the static table, or null if no kind has that name.
  static const Kind* Find(std::span<const Kind> kinds, std::string_view name) {
    const auto found = std::ranges::find(kinds, name, &Kind::name);
    return found != kinds.end() ? &*found : nullptr;
  }

  /// The node's number, or -1 for a mistake.
  int32_t Write(const Line& line, int32_t depth) {
    constexpr int32_t DEEPEST = 64;  // parts that use each other go deeper
    // The comma makes one statement of the report and the result -1. A "use" counts as a level of
    // its own, so it brings the limit nearer just as nested nodes do.
    if (depth > DEEPEST) return Expected(line, "parts that do not use themselves"), -1;
    if (line.words[0] == "use") {
      const auto part = line.words.size() == 2 ? f_parts.find(line.words[1]) : f_parts.end();
      if (part == f_parts.end()) return Expected(line, "the name of a part"), -1;
      // Mistakes inside the part must name the text where the part is written, not the one that
      // uses it, so the prefix is changed for this call and put back afterwards.
      const std::string file = std::exchange(f_file, part->second.file);
      // The part is written anew at each use, with its own node numbers. Its node lies one level
      // deeper than the "use" line, which also places it a row lower.
      const int32_t ID = Write(*part->second.line, depth + 1);
      f_file = file;
      return ID;
    }
    const auto keyword = std::ranges::find(KEYWORDS, line.words[0], &Keyword::name);
    // Compares two truths: a root is accepted at depth 0 and nowhere else, and nothing but a root
    // is accepted there. A part that begins with "root" therefore fails when it is used.
    if (keyword == std::end(KEYWORDS) || (keyword->category == Category::Root) != (depth == 0))
      return Expected(line, depth == 0 ? "a root" : "branch, search, when, do or use"), -1;
    const Kind* kind = line.words.size() > 1 ? Find(keyword->kinds(), line.words[1]) : nullptr;
    if (kind == nullptr)
      return Expected(line, "a kind behind \"" + std::string(keyword->name) + "\": " + NamesOf(keyword->kinds())), -1;

    // Starts with zeros, which is what slots with neither a word nor a default keep.
    std::array<int32_t, Node::SETTING_NUM> settings{};
    for (const auto& [slot, value] : kind->defaults) settings[static_cast<size_t>(slot)] = value;
    // One bit for each slot filled by a word. Defaults do not count, so they neither satisfy needs
    // nor block a word.
    uint32_t said = 0;
    // Words may come in any order. For "when CharacterParam GP >= 50", GP sets bit 0, ">=" bit 1
    // and 50 bit 2, which makes 7 and satisfies needs.
    for (size_t i = 2; i < line.words.size(); ++i) {
      const auto choice = std::ranges::find(kind->choices, line.words[i], &Choice::name);
      const auto number = engine::ParseNumber<int32_t>(line.words[i]);
      // A matching choice wins over a number. A word that is no choice must parse as a number, and
      // the kind must have a slot for it.
      if (choice == kind->choices.end() && (!number || kind->numberSlot < 0))
        return Expected(line, Known(*kind) + ", not \"" + std::string(line.words[i]) + "\""), -1;
      const int32_t slot = choice != kind->choices.end() ? choice->slot : kind->numberSlot;
      // Stops a second word from silently replacing the first. Slots must stay below 32 for this
      // shift.
      if (said & 1u << slot) return Expected(line, "only one of its kind, not also \"" + std::string(line.words[i]) + "\""), -1;
      said |= 1u << slot;
      settings[static_cast<size_t>(slot)] = choice != kind->choices.end() ? choice->value : *number;
    }
    if ((said & kind->needs) != kind->needs) return Expected(line, "more of " + Known(*kind)), -1;

    const int32_t maxChilds = Node::MaxChilds(keyword->category);
    if (std::ssize(line.below) > maxChilds) return Expected(line, "no more than " + engine::ToText(maxChilds) + " below it"), -1;
    // A node that can have children must have at least one; with a limit of 0 the check above has
    // already refused any.
    if (line.below.empty() && maxChilds > 0) return Expected(line, "something below it"), -1;
    // Number and column are taken before the children are written, because the recursion advances
    // both counters. The first node gets number 1, and a parent has a lower number than its
    // descendants.
    const int32_t ID = ++f_lastID, x = f_x;
    std::array<int32_t, Node::CHILD_NODE_MAX> childs;
    // Entries without a child keep -1, the same value that a failed child returns.
    childs.fill(-1);
    for (size_t i = 0; i < line.below.size(); ++i) {
      Line& child = *line.below[i];
      // Below a branch the weight, or the priority, stands in front: "3 do Shot".
      const bool weighed = keyword->category == Category::Branch && kind->nodeType != +BranchNode::NodeType::Sequence;
      const auto weight = weighed ? engine::ParseNumber<int32_t>(child.words[0]) : std::nullopt;
      // A lone number is refused as well, since nothing would remain as the node once it is
      // removed.
      if (weighed && (!weight || child.words.size() == 1)) return Expected(child, "a number, then the node"), -1;
      // Weights lie in the same order as the children: for "3 do Shot" as the second child, i is 1
      // and the 3 goes to the slot after SETTING_ORDER_PARAM_1.
      if (weight) settings[BranchNode::SETTING_ORDER_PARAM_1 + i] = *weight;
      // The first child stays in its parent's column and later ones move right, past whatever the
      // earlier subtrees took up. Three leaves below a node in column 0 get columns 0, 1 and 2.
      if (i > 0) ++f_x;
      // A copy without the weight, so that Write finds the keyword in words[0]. The lines below
      // are lent to it, as unique_ptr cannot be copied.
      Line bare{child.number, {child.words.begin() + (weight ? 1 : 0), child.words.end()}, std::move(child.below)};
      childs[i] = Write(bare, depth + 1);
      // Gives the lines back. A part can be used several times, and the next use would otherwise
      // find nothing below this child.
      child.below = std::move(bare.below);
    }
    // Comes after the loop because the numbers of the children are known only then. In the output
    // the children's records thus precede their parent's.
    WriteRecord(ID, keyword->category, kind->nodeType, x, depth, settings,
                std::span(childs).first(static_cast<size_t>(maxChilds)));
    return ID;
  }

  void WriteRecord(int32_t ID, Category category, int32_t nodeType, int32_t x, int32_t depth,
                   const std::array<int32_t, Node::SETTING_NUM>& settings, std::span<const int32_t> childs) {
    // Distance between columns and rows in the stored position: column 2 at depth 3 gives 520 and
    // 360.
    constexpr int32_t WIDTH = 260, HEIGHT = 120;
    const int64_t start = f_writer.position();
    // The order of these three loops is the layout of the record: five head values, then the
    // settings, then the child numbers. A reader of the bytes depends on it.
    for (const int32_t value : {ID, +category, nodeType, x * WIDTH, depth * HEIGHT}) f_writer.Write(value);
    for (const int32_t value : settings) f_writer.Write(value);
    for (const int32_t value : childs) f_writer.Write(value);
    // Categories differ in how many child numbers they write; filling up to the fixed size makes
    // the records equally long. Head, settings and children must fit into that size, or the count
    // passed here falls below zero.
    f_writer.Fill(start + Node::DEFAULT_SAVE_DATA_SIZE - f_writer.position());
  }

  // Lists the kinds in table order for a message, so the order of a table is also what the user
  // sees.
  static std::string NamesOf(std::span<const Kind> kinds) {
    std::string names;
    for (const Kind& kind : kinds) names.append(names.empty() ? "" : ", ").append(kind.name);
    return names;
  }
  // Describes what may follow a kind. For "do Shot 3" there are neither choices nor a number slot,
  // and the message reads: expected nothing more, not "3".
  static std::string Known(const Kind& kind) {
    std::string names = kind.numberSlot >= 0 ? "a number" : "";
    for (const Choice& choice : kind.choices) names.append(names.empty() ? "" : ", ").append(choice.name);
    return names.empty() ? "nothing more" : names;
  }

  struct Part {
    std::unique_ptr<Line> line;
    // Message prefix of the text that defines the part, needed because it may be used from another
    // one.
    std::string file;
  };
  const ReadText& f_readText;
  std::vector<std::string>& f_wrong;
  std::vector<std::unique_ptr<std::string>> f_texts;  // the words lie in them
  std::vector<std::string> f_included;
  std::vector<std::pair<std::unique_ptr<Line>, std::string>> f_roots;
  // std::less<> allows a lookup with a string_view, so Write need not build a string for the name.
  std::map<std::string, Part, std::less<>> f_parts;
  std::string f_file;
  engine::ByteWriter f_writer;
  // Last number given out, and the column reached so far; both run on through the whole recursion.
  int32_t f_lastID = 0, f_x = 0;
};

}  // namespace

// Adds messages to wrong without clearing it, so a caller who tests for an empty list should pass
// an empty one. readText is asked at most once for a name and returns nullopt if there is no such
// text.
engine::Bytes CompileGraph(std::string_view text,
                           const std::function<std::optional<std::string>(std::string_view name)>& readText,
                           std::vector<std::string>& wrong) {
  return GraphCompiler(readText, wrong).Compile(text);
}

}  // namespace Orvane

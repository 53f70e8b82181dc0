/*
 * Walks a decision graph depth first and returns the first action node that accepts the current
 * candidates. Searches put candidates one after another into characterInfo, actionResult or
 * specialMoveResult, and the nodes below read them there, so searches for actions and special
 * moves need a character set before them. A null answer from a child only means that the next
 * candidate or sibling gets its turn. Since the current candidates are put back on the way up, the
 * accepted choice is copied into selected. Both selected and stored point into characterInfos,
 * which must stay unchanged while they are in use.
 */
#include "match/com/GraphWalk.h"

#include "engine/Wrap.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Turns.h"

#include <algorithm>

namespace Orvane {

using ControlType = ActionResult::ControlType;

namespace {

/// How many entries the ranges keep: one end, an order, a second order.
struct RangeCounts {
  size_t only = 1, order = 0, order2 = 0;
};
constexpr RangeCounts CHARACTER_COUNTS{1, 2, 4};
// Indexed by the control type, in the same order as `types` in ProcessAction: UpperOrder keeps
// four shots or dribbles, two passes, and three loop shots or throws.
constexpr std::array<RangeCounts, 5> ACTION_COUNTS{{{1, 4, 2}, {1, 4, 2}, {1, 2, 2}, {1, 3, 2}, {1, 3, 2}}};

// Cuts an ordered list down to one of its ends without reordering what stays. A list no longer
// than the count is left whole: UpperOrder for characters keeps the first 2 of 5, and both of 2.
// All, like an unknown value, cuts nothing.
template <class T>
void RemoveListByRange(std::vector<T>& list, SearchNode::Range range, const RangeCounts& counts) {
  const auto keep = [&](size_t count, bool top) {
    if (list.size() <= count) return;
    if (top) list.erase(list.begin() + static_cast<std::ptrdiff_t>(count), list.end());
    else list.erase(list.begin(), list.end() - static_cast<std::ptrdiff_t>(count));
  };
  switch (range) {
    case SearchNode::Range::OnlyTop: return keep(counts.only, true);
    case SearchNode::Range::OnlyBottom: return keep(counts.only, false);
    case SearchNode::Range::UpperOrder: return keep(counts.order, true);
    case SearchNode::Range::LowerOrder: return keep(counts.order, false);
    case SearchNode::Range::UpperOrder2: return keep(counts.order2, true);
    case SearchNode::Range::LowerOrder2: return keep(counts.order2, false);
    default: return;
  }
}

// Sorts ascending and then turns the whole list round if asked, so entries with equal keys keep
// their order when ascending but swap it when descending.
template <class T, class Key>
void SortBy(std::vector<T>& list, bool descend, Key key) {
  std::ranges::stable_sort(list, {}, key);
  if (descend) std::ranges::reverse(list);
}

}  // namespace

// Null is a valid input: a root or condition without a child passes on an empty childs[0], and
// that way ends without an answer. The stop request is checked at each node, so after a stop the
// loops above get only null and the walk unwinds.
const Node* GraphWalk::Search(const Node* node) {
  if (node == nullptr || stopped.stop_requested()) return nullptr;
  switch (node->category) {
    case Node::Category::Root: return Search(node->childs[0]);
    case Node::Category::Branch: return ProcessBranch(*node);
    case Node::Category::Search: return ProcessSearch(*node);
    case Node::Category::Condition: return IsConditionFulfilled(*node) ? Search(node->childs[0]) : nullptr;
    case Node::Category::Action: return ProcessAction(*node);
    default: return nullptr;
  }
}

// Orders the children, then asks them in turn until one answers. A weight or priority belongs to
// the child's place from left to right, not to its ID: the second child takes slot
// SETTING_ORDER_PARAM_1 + 1.
const Node* GraphWalk::ProcessBranch(const Node& node) {
  std::vector<std::pair<const Node*, int32_t>> childs;
  for (int32_t i = 0; i < node.numChilds; ++i)
    childs.emplace_back(node.childs[static_cast<size_t>(i)], node.Setting<int32_t>(BranchNode::SETTING_ORDER_PARAM_1 + i));
  switch (static_cast<BranchNode::NodeType>(node.nodeType)) {
    case BranchNode::NodeType::Sequence: break;
    case BranchNode::NodeType::Priority:
      // Stable, so children of equal priority stay in order from left to right.
      std::ranges::stable_sort(childs, std::ranges::greater(), &std::pair<const Node*, int32_t>::second);
      break;
    case BranchNode::NodeType::Random: {
      // A weight below 1 takes a child out of the draw altogether; if that leaves none, the branch
      // has no answer.
      std::erase_if(childs, [](const auto& child) { return child.second < 1; });
      // Draws a full order without putting back: each round picks one of the children from
      // `placed` on, by weight. With weights 3 and 1 the total is 4: drawing 0 to 2 picks the
      // first, 3 the second, and 4 runs past the end and is drawn again.
      for (size_t placed = 0; placed < childs.size();) {
        int32_t total = 0;
        for (size_t i = placed; i < childs.size(); ++i) total = engine::Wrap::Saturated(total, childs[i].second);
        int32_t drawn = f_random.NextInt(total, 0);
        size_t i = placed;
        while (i < childs.size() && drawn >= childs[i].second) drawn -= childs[i++].second;
        // The total itself is nobody's: draw again.
        if (i == childs.size()) continue;
        // Moves the drawn child to the front of the rest, whose order among themselves does not
        // change.
        std::rotate(childs.begin() + static_cast<std::ptrdiff_t>(placed), childs.begin() + static_cast<std::ptrdiff_t>(i),
                    childs.begin() + static_cast<std::ptrdiff_t>(i) + 1);
        ++placed;
      }
      break;
    }
    default: return nullptr;
  }
  // Cut after ordering, so the one child left is the leftmost, the most important or the drawn
  // one, depending on the branch. If it has no answer, its siblings are not asked.
  if (node.Setting<int32_t>(BranchNode::SETTING_EXECUTE_ONCE) == 1 && childs.size() > 1) childs.resize(1);
  for (const auto& [child, order] : childs)
    if (const Node* answer = Search(child)) return answer;
  return nullptr;
}

// ---- Searches ----

template <class T>
void GraphWalk::Shuffle(const Node& node, std::vector<T>& list) {
  if (node.Setting<int32_t>(SearchNode::SETTING_SHUFFLE) != 1) return;
  for (int32_t step = 0; step < 32; ++step) {
    // Drawn before the list is looked at, so a shuffle asks for 64 numbers however long the list
    // is, even when it is empty.
    const int32_t a = DrawNumber(), b = DrawNumber();
    if (!list.empty()) std::swap(list[static_cast<size_t>(a) % list.size()], list[static_cast<size_t>(b) % list.size()]);
  }
}

// The current candidate is put back after success as well as failure, so a search nested below
// another of its kind does not disturb the outer one. An empty list gives null without asking the
// child.
template <class T, class Current>
const Node* GraphWalk::Offer(const Node& node, const std::vector<T>& list, Current& current) {
  const Current before = current;
  const Node* answer = nullptr;
  for (size_t i = 0; i < list.size() && answer == nullptr; ++i) {
    current = list[i];
    answer = Search(node.childs[0]);
  }
  current = before;
  return answer;
}

const Node* GraphWalk::ProcessSearch(const Node& node) {
  switch (static_cast<SearchNode::NodeType>(node.nodeType)) {
    case SearchNode::NodeType::Character: return ProcessCharacters(node);
    case SearchNode::NodeType::Shot: return ProcessActions(node, ControlType::Shot);
    case SearchNode::NodeType::Dribble: return ProcessActions(node, ControlType::Dribble);
    case SearchNode::NodeType::Pass: return ProcessActions(node, ControlType::Pass);
    case SearchNode::NodeType::LoopShot: return ProcessActions(node, ControlType::LoopShot);
    case SearchNode::NodeType::Throw: return ProcessActions(node, ControlType::Throw);
    case SearchNode::NodeType::SpecialMove: return ProcessSpecialMoves(node);
    default: return nullptr;
  }
}

// Besides those who have ended their play, this rules out everybody but the receiver while
// onlyPlayCharacter is set.
bool GraphWalk::IsPlayable(CharacterNo no) const {
  return !f_state.character(no).playEnded && (onlyPlayCharacter == NO_OBJECT || onlyPlayCharacter == no);
}

// The pointer leads into characterInfos and holds only until that vector is changed. Null if the
// character is not listed.
COMCharacterInfo* GraphWalk::FindInfo(CharacterNo no) {
  const auto found = std::ranges::find(characterInfos, no, &COMCharacterInfo::character);
  return found == characterInfos.end() ? nullptr : &*found;
}

// GP and TP take precedence over the distance setting. Without a usable key the order of
// characterInfos stays, or is reversed when descending.
void GraphWalk::SortCharacters(const Node& node, std::vector<COMCharacterInfo*>& list) {
  using Condition = SearchNode::CharacterCondition;
  const auto stateOf = [&](const COMCharacterInfo* info) -> const CharacterState& { return f_state.character(info->character); };
  if (node.Setting<SearchNode::Target>(SearchNode::SETTING_TARGET) == SearchNode::Target::ExceptGK)
    std::erase_if(list, [&](const auto* info) { return IsKeeper(stateOf(info)); });
  const auto condition = node.Setting<Condition>(SearchNode::SETTING_CONDITION);
  const bool descend = node.Setting<SearchNode::SortOrder>(SearchNode::SETTING_SORT_ORDER) == SearchNode::SortOrder::Descend;
  const auto between = node.Setting<SearchNode::BetweenBefore>(SearchNode::SETTING_BETWEEN);
  if (condition == Condition::GP) {
    SortBy(list, descend, [&](const auto* info) { return stateOf(info).param.GP(); });
  } else if (condition == Condition::TP) {
    SortBy(list, descend, [&](const auto* info) { return stateOf(info).param.TP(); });
  } else if (between == SearchNode::BetweenBefore::CharacterAndBall) {
    SortBy(list, descend, &COMCharacterInfo::distanceToBall);
  } else if (between == SearchNode::BetweenBefore::CharacterAndItem) {
    // Whoever knows no such item comes last, by the way to the ball.
    const auto itemType = node.Setting<SearchNode::ItemType>(SearchNode::SETTING_ITEM_TYPE);
    // The leading flag is needed because unknown distances are negative and would otherwise sort
    // in front. Ascending, 5, -1 and 3 become 3, 5, -1.
    SortBy(list, descend, [&](const COMCharacterInfo* info) {
      const int32_t distance = info->GetDistanceToItem(itemType);
      return std::tuple(distance < 0, distance, info->distanceToBall);
    });
  } else if (descend) {
    std::ranges::reverse(list);
  }
  // The range is cut before the shuffle, so the shuffle mixes only those who belong to the wanted
  // end.
  RemoveListByRange(list, node.Setting<SearchNode::Range>(SearchNode::SETTING_RANGE), CHARACTER_COUNTS);
  Shuffle(node, list);
}

// ID, Index and FieldPosition pick by a plain match, without sorting, range or shuffle. GP, TP and
// Distance go through SortCharacters.
const Node* GraphWalk::ProcessCharacters(const Node& node) {
  using Condition = SearchNode::CharacterCondition;
  const int32_t value = node.Setting<int32_t>(SearchNode::SETTING_ID);
  std::vector<COMCharacterInfo*> list;
  for (COMCharacterInfo& info : characterInfos) list.push_back(&info);
  const auto keep = [&](auto fits) {
    std::erase_if(list, [&](const COMCharacterInfo* info) { return !fits(f_state.character(info->character), info->character); });
  };
  switch (node.Setting<Condition>(SearchNode::SETTING_CONDITION)) {
    case Condition::ID: keep([&](const CharacterState& character, CharacterNo) { return character.ID == value; }); break;
    case Condition::Index: keep([&](const CharacterState&, CharacterNo no) { return no == +f_team * SIDE_CHARACTER_NUM + value; }); break;
    case Condition::FieldPosition: {
      // The graph's positions are 0x100 apart from FW on: 0x1100 for MF gives 1, and 0x1300 for GK
      // gives 3.
      const auto wanted = static_cast<Define::FieldPosition>((value - +SearchNode::FieldPosition::FW) / 0x100);
      keep([&](const CharacterState& character, CharacterNo) { return character.fieldPosition == wanted; });
      break;
    }
    case Condition::GP:
    case Condition::TP:
    case Condition::Distance:
      // The receiver is taken alone, as the keeper filter or the range might drop him from the
      // full list.
      if (COMCharacterInfo* only = onlyPlayCharacter == NO_OBJECT ? nullptr : FindInfo(onlyPlayCharacter)) list = {only};
      else SortCharacters(node, list);
      break;
    default: return nullptr;
  }
  // Comes after the range cut, so somebody who has ended his play has still taken up a place in
  // the range.
  std::erase_if(list, [&](const auto* info) { return !IsPlayable(info->character); });
  return Offer(node, list, characterInfo);
}

// Lists the current character's enabled results of one kind, orders them by power or by a distance
// after the move, and offers them as actionResult.
const Node* GraphWalk::ProcessActions(const Node& node, ControlType controlType) {
  if (characterInfo == nullptr) return nullptr;
  // Actions are played through when the first action search reaches the character, so characters
  // that the walk never gets to cost nothing. The flag keeps later searches on the same results,
  // to which the lists and choices hold pointers.
  if (!characterInfo->actionsSearched) {
    characterInfo->actionsSearched = true;
    if (searchActions) searchActions(*characterInfo);
  }
  const auto condition = node.Setting<SearchNode::ShotCondition>(SearchNode::SETTING_CONDITION);
  // Power orders only shots, dribbles and passes; a loop shot or throw that asks for it finds
  // nothing.
  const bool byPower = condition == SearchNode::ShotCondition::TotalPower && controlType <= ControlType::Pass;
  if (!byPower && condition != SearchNode::ShotCondition::DistanceAfter) return nullptr;
  const int32_t between = node.Setting<int32_t>(SearchNode::SETTING_BETWEEN);
  if (controlType == ControlType::Pass && !byPower) {
    using Between = Node::BetweenAfterPass;
    using ItemType = SearchNode::ItemType;
    // A pass ordered by its distance to an item makes no sense when the character knows no such
    // item, so the search gives up before listing anything.
    for (const auto& [kind, itemType] : {std::pair{Between::PassedCharacterAndAnyItem, ItemType::Any},
                                         {Between::PassedCharacterAndTurnItem, ItemType::OnceAgainMyTurn},
                                         {Between::PassedCharacterAndGuardItem, ItemType::FrostGuard}}) {
      if (between == +kind && characterInfo->GetDistanceToItem(itemType) < 0) return nullptr;
    }
  }
  const bool straightOnly =
      controlType <= ControlType::Dribble && node.Setting<int32_t>(SearchNode::SETTING_EXCLUSION_CURVE_SHOT) == 1;
  std::vector<const ActionResult*> list;
  for (const ActionResult& result : characterInfo->actionResults[controlType])
    if (result.enabled && (!straightOnly || result.arrowHeadAngle == 0)) list.push_back(&result);
  // Anything but Ascend sorts descending here, while SortCharacters descends only for Descend: a
  // setting of 0 gives opposite directions in the two.
  SortBy(list, node.Setting<SearchNode::SortOrder>(SearchNode::SETTING_SORT_ORDER) != SearchNode::SortOrder::Ascend, [&](const ActionResult* result) {
    if (byPower) return result->targetPower;
    // `between` serves as an index into the distances. Outside them, as with None at -1, all keys
    // are 0 and sorting changes nothing but the direction.
    return between >= 0 && static_cast<size_t>(between) < result->distances.size()
               ? result->distances[static_cast<size_t>(between)]
               : 0;
  });
  RemoveListByRange(list, node.Setting<SearchNode::Range>(SearchNode::SETTING_RANGE),
                    ACTION_COUNTS[static_cast<size_t>(+controlType)]);
  Shuffle(node, list);
  return Offer(node, list, actionResult);
}

// Offers the current character's special moves, ordered by power or cost, or the single one with
// the wanted ID. The range setting is not used here.
const Node* GraphWalk::ProcessSpecialMoves(const Node& node) {
  using Condition = SearchNode::SpecialMoveCondition;
  if (characterInfo == nullptr) return nullptr;
  std::vector<const SpecialMoveResult*> list;
  for (const SpecialMoveResult& result : characterInfo->specialMoveResults)
    if (result.specialMoveInfo != nullptr) list.push_back(&result);
  const bool descend = node.Setting<SearchNode::SortOrder>(SearchNode::SETTING_SORT_ORDER) != SearchNode::SortOrder::Ascend;
  switch (node.Setting<Condition>(SearchNode::SETTING_CONDITION)) {
    case Condition::ID: {
      const int32_t ID = node.Setting<int32_t>(SearchNode::SETTING_ID);
      const auto found = std::ranges::find_if(list, [&](const auto* result) { return result->specialMoveInfo->ID == ID; });
      // Without the move the child is asked all the same.
      list = {found == list.end() ? nullptr : *found};
      // A null candidate still lets a SpecialMoveNotUse action below answer, whereas a SpecialMove
      // action refuses it.
      return Offer(node, list, specialMoveResult);
    }
    case Condition::Power: SortBy(list, descend, &SpecialMoveResult::myPower); break;
    case Condition::Cost: SortBy(list, descend, &SpecialMoveResult::cost); break;
    default: return nullptr;
  }
  Shuffle(node, list);
  return Offer(node, list, specialMoveResult);
}

// ---- Actions ----

const Node* GraphWalk::ProcessAction(const Node& node) {
  using NodeType = ActionNode::NodeType;
  const auto nodeType = static_cast<NodeType>(node.nodeType);
  switch (nodeType) {
    // Leaves `selected` as it was, so the returned node alone tells of this choice.
    case NodeType::Tactics: return tacticsUsable ? &node : nullptr;
    case NodeType::SpecialMoveNotUse:
    case NodeType::SpecialMove:
      if (characterInfo == nullptr || (nodeType == NodeType::SpecialMove && specialMoveResult == nullptr)) return nullptr;
      // Not using a move is a choice too: it names the character and leaves the move null.
      selected = {-1, characterInfo, nullptr, nodeType == NodeType::SpecialMove ? specialMoveResult : nullptr};
      return &node;
    default: break;
  }
  constexpr std::array types{NodeType::Shot, NodeType::Dribble, NodeType::Pass, NodeType::LoopShot, NodeType::Throw};
  if (characterInfo == nullptr || actionResult == nullptr) return nullptr;
  // An action node accepts only its own kind. A pass candidate that reaches a Shot node gives
  // null, and the search above offers its next one.
  const int32_t type = +types[static_cast<size_t>(+actionResult->controlType)];
  if (node.nodeType == type) {
    selected = {-1, characterInfo, actionResult, nullptr};
    return &node;
  }
  // The storing kinds come next to their own.
  if (node.nodeType == type + 1 && stored.size() < STORED_RESULT_INFO_MAX &&
      std::ranges::count(stored, node.ID, &ResultInfo::nodeID) < node.Setting<int32_t>(ActionNode::SETTING_STORE_MAX)) {
    // Stored only while there are fewer than STORED_RESULT_INFO_MAX in all and fewer than
    // SETTING_STORE_MAX from this node; a maximum of 0 stores nothing. The null that follows keeps
    // the search going, so feints can pile up even when the walk ends without an answer.
    stored.push_back({node.ID, characterInfo, actionResult, nullptr});
  }
  return nullptr;
}

}  // namespace Orvane

/*
 * Turns the bytes of a graph file into linked nodes and answers lookups on them. Load first has
 * Read create the nodes and join them by ID, then has AllocateSerialNo number them from their
 * roots and reject circles. The links are plain pointers into f_nodes, so that vector must not
 * grow once they are set.
 */
#include "match/com/Node.h"

#include "engine/Bytes.h"
#include "engine/Numbers.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

namespace Orvane {

// Also fixes how many child IDs Read takes from the file for a node.
int32_t Node::MaxChilds(Category category) {
  switch (category) {
    case Category::Root:
    case Category::Search:
    case Category::Condition: return 1;
    case Category::Branch: return CHILD_NODE_MAX;
    default: return 0;
  }
}

// A root type of 0x1100 lies 0x100 above Shot and gives 'B', so number 7 below it reads "B007".
// Without a root, or beyond 'G', the letter is '_'.
std::string Node::SerialNoToString() const {
  const int32_t letter = parentRootNode != nullptr ? (parentRootNode->nodeType - +RootNode::NodeType::Shot) / 0x100 : -1;
  return std::string(1, letter >= 0 && letter <= 6 ? static_cast<char>('A' + letter) : '_') + engine::ToText(serialNo, "D3");
}

const Node* NodeList::Get(int32_t index) const {
  return index >= 0 && index < Count() ? &f_nodes[static_cast<size_t>(index)] : nullptr;
}

const Node* NodeList::SerachByID(int32_t ID) const {
  const auto found = std::ranges::find(f_nodes, ID, &Node::ID);
  return found != f_nodes.end() ? &*found : nullptr;
}

const Node* NodeList::FindRoot(RootNode::NodeType nodeType) const {
  for (const Node& node : f_nodes)
    if (node.category == Node::Category::Root && node.nodeType == +nodeType) return &node;
  return nullptr;
}

// An out_of_range thrown while reading counts as damage. Empty input is sound and gives an empty
// list.
bool NodeList::Load(std::span<const uint8_t> bytes) {
  bool sound = false;
  try {
    sound = Read(bytes) && AllocateSerialNo();
  } catch (const std::out_of_range&) {
  }
  if (!sound) f_nodes.clear();
  return sound;
}

// Works in two passes, as a child may come later in the file than its parent, and as adding nodes
// can move those already there.
bool NodeList::Read(std::span<const uint8_t> bytes) {
  f_nodes.clear();
  std::vector<std::array<int32_t, Node::CHILD_NODE_MAX>> childIDs;
  std::unordered_map<int32_t, size_t> places;
  for (engine::ByteReader reader(bytes); reader.remaining() > 0;) {
    const int64_t start = reader.position();
    Node& node = f_nodes.emplace_back();
    node.ID = reader.Read<int32_t>();
    node.category = static_cast<Node::Category>(reader.Read<int32_t>());
    if (node.category < Node::Category::Root || node.category >= Node::Category::Num) return false;
    // IDs must be unique, because the links are found by them.
    if (!places.emplace(node.ID, f_nodes.size() - 1).second) return false;
    node.nodeType = reader.Read<int32_t>();
    node.x = reader.Read<int32_t>();
    reader.Read<int32_t>();  // its height matters to nobody
    auto& childs = childIDs.emplace_back();
    if (node.category == Node::Category::Memo) {
      // A memo has its own length in front instead of the fixed size.
      reader.Read(reader.Read<int32_t>());
      continue;
    }
    for (int32_t& value : node.settingValues) value = reader.Read<int32_t>();
    for (int32_t i = 0; i < Node::MaxChilds(node.category); ++i) childs[static_cast<size_t>(i)] = reader.Read<int32_t>();
    // Skips to the end of the record. A condition has read 20 bytes of head, 64 of settings and 4
    // for its child, so 40 of the 128 remain.
    reader.Read(start + Node::DEFAULT_SAVE_DATA_SIZE - reader.position());
  }
  for (size_t i = 0; i < f_nodes.size(); ++i) {
    Node& node = f_nodes[i];
    for (const int32_t ID : childIDs[i]) {
      const auto place = places.find(ID);
      // Empty places and IDs without a node are passed over, which leaves no gaps in childs.
      if (ID < 1 || place == places.end()) continue;
      Node& child = f_nodes[place->second];
      const auto end = node.childs.begin() + node.numChilds;
      // A repeated child, or a fifth parent for the same child, is dropped without failing the
      // file.
      if (child.numParents == Node::PARENT_NODE_MAX || std::find(node.childs.begin(), end, &child) != end) continue;
      node.childs[static_cast<size_t>(node.numChilds++)] = &child;
      ++child.numParents;
    }
    std::stable_sort(node.childs.begin(), node.childs.begin() + node.numChilds,
                     [](const Node* a, const Node* b) { return a->x < b->x; });
  }
  return true;
}

/// Also finds circles: what hangs in one is below itself, or below no root at all.
bool NodeList::AllocateSerialNo() {
  struct Step {
    Node* node;
    int32_t next;
  };
  std::vector<Step> path;
  // onPath marks the nodes between the start and the current one, seen all that were ever entered.
  // Meeting a seen node again is just a shared child; meeting one on the path is a circle.
  std::vector<bool> onPath(f_nodes.size()), seen(f_nodes.size());
  const auto placeOf = [this](const Node* node) { return static_cast<size_t>(node - f_nodes.data()); };
  for (Node& first : f_nodes) {
    if (first.numParents > 0) continue;
    const Node* root = first.category == Node::Category::Root ? &first : nullptr;
    int32_t serialNo = 0;
    const auto enter = [&](Node* node) {
      // Whoever hangs below two roots belongs to the first.
      if (seen[placeOf(node)]) return;
      seen[placeOf(node)] = onPath[placeOf(node)] = true;
      node->parentRootNode = root;
      node->serialNo = serialNo++;
      path.push_back({node, 0});
    };
    enter(&first);
    while (!path.empty()) {
      Step& step = path.back();
      if (step.next == step.node->numChilds) {
        onPath[placeOf(step.node)] = false;
        path.pop_back();
        continue;
      }
      // `step` is not to be used after enter, whose push may move the path's entries.
      Node* child = &f_nodes[placeOf(step.node->childs[static_cast<size_t>(step.next++)])];
      if (onPath[placeOf(child)]) return false;
      enter(child);
    }
  }
  // In a circle such as A to B to A every node has a parent, so no walk starts there and its nodes
  // stay unseen.
  return std::ranges::find(seen, false) == seen.end();
}

}  // namespace Orvane

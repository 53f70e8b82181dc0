#pragma once

#include "framework/HashCode.h"
#include "framework/Switch.h"

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {
class SceneObject;
}

namespace Orvane {

// What a search sees of an object of the scene.
const std::string& NameOf(const engine::SceneObject* object);
const engine::SceneObject* ParentOf(const engine::SceneObject* object);

/// Names parts of a loaded layout: "icon", "btn_*" with a wildcard, {"icon", "frame"} for those below a part named
/// frame, {"icon", "list/frame"} for those whose path holds these names in a row. Empty means all parts.
struct PartAddress {
  std::string_view parts, parent;

  constexpr PartAddress() = default;
  constexpr PartAddress(std::nullptr_t) {}
  constexpr PartAddress(std::string_view parts, std::string_view parent = {}) : parts(parts), parent(parent) {}
  constexpr PartAddress(const char* parts) : parts(parts != nullptr ? parts : "") {}
  constexpr PartAddress(const char* parts, const char* parent) : PartAddress(parts) {
    if (parent != nullptr) this->parent = parent;
  }
  PartAddress(const std::string& parts) : parts(parts) {}

  constexpr bool all() const { return parts.empty(); }
  /// Addresses that join to the same text share one selection.
  constexpr uint32_t key() const { return HashCode::Make(parent, parts); }
};

/// The addresses that found nothing in this world, each once. A misspelt name does nothing without a word, so a run can
/// ask for them. Wildcards may find nothing, and a question whether there is such a part is no mistake.
class MissingParts {
 public:
  static void Enable() { f_enabled = true; }
  static bool IsEnabled() { return f_enabled; }
  /// For a layout that has been set.
  static void Note(std::string_view layout, const PartAddress& address);
  /// "layout: parent/part"
  static std::vector<std::string>& Get();

 private:
  static inline bool f_enabled = false;
};

/// The names from the top down to the node, each with a "/" behind it.
template <class Node>
std::string PathOf(const Node* node, const Node* top = nullptr) {
  std::string path;
  for (; node != nullptr; node = node != top ? ParentOf(node) : nullptr) path.insert(0, std::string(NameOf(node)) + "/");
  return path;
}

/// Tells whether a part fits an address. `Node` is anything with a name and a parent: `NameOf(node)`, `ParentOf(node)`.
class PartMatcher {
 public:
  explicit PartMatcher(const PartAddress& address);

  bool MatchesName(std::string_view name) const;
  template <class Node>
  bool Matches(const Node* node) const {
    return MatchesName(NameOf(node)) && MatchesParent(node);
  }
  /// Nothing above `top` is looked at.
  template <class Node>
  bool MatchesParent(const Node* node, const Node* top = nullptr) const {
    if (f_parent.empty()) return true;
    if (f_parentIsPath) return PathOf(node, top).find(f_parent) != std::string::npos;
    while (node != top && (node = ParentOf(node)) != nullptr)
      if (NameOf(node) == f_parent) return true;
    return false;
  }

 private:
  std::string f_parts, f_parent;
  bool f_wildcard = false, f_parentIsPath = false;
};

/// Records of one kind, in order of entry, with the selections that addresses have made so far. A selection is made once
/// and stays as it is until the records go; whoever walks one keeps it.
template <class Record>
class PartRegistry {
 public:
  using Records = std::vector<std::shared_ptr<Record>>;
  using Selection = std::shared_ptr<const Records>;

  const Selection& all() const { return f_shown; }
  bool empty() const { return f_records->empty(); }
  size_t size() const { return f_records->size(); }

  Record* Add(std::shared_ptr<Record> record) {
    // Somebody may be walking the list.
    if (f_records.use_count() > 2) f_shown = f_records = std::make_shared<Records>(*f_records);
    f_records->push_back(std::move(record));
    return f_records->back().get();
  }
  void Clear() {
    f_cache.clear();
    f_shown = f_records = std::make_shared<Records>();
  }

  /// `nodeOf` answers what the matcher walks up from, or null for a record that no address selects.
  template <class NodeOf>
  const Selection& Select(const PartAddress& address, uint32_t key, NodeOf nodeOf) {
    return SelectIf(address, key, [&](const PartMatcher& matcher, const Record& record) {
      const auto* node = nodeOf(record);
      return node != nullptr && matcher.Matches(node);
    });
  }
  template <class Matches>
  const Selection& SelectIf(const PartAddress& address, uint32_t key, Matches matches) {
    if (address.all()) return f_shown;
    const auto [entry, made] = f_cache.try_emplace(key);
    if (made) {
      const auto selected = std::make_shared<Records>();
      const PartMatcher matcher(address);
      for (const auto& record : *f_records)
        if (matches(matcher, *record)) selected->push_back(record);
      entry->second = selected;
    }
    return entry->second;
  }

 private:
  std::shared_ptr<Records> f_records = std::make_shared<Records>();
  Selection f_shown = f_records;
  std::unordered_map<uint32_t, Selection> f_cache;
};

}  // namespace Orvane

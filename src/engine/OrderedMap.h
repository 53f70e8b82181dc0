#pragma once

#include <initializer_list>
#include <iterator>
#include <list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

namespace engine {

/// A map that is walked in the order of entry. Entries keep their address until they are removed.
/// Text keys are looked up by any `std::string_view`.
template <class K, class V>
class OrderedMap {
  // The index of a text key views the text in its entry.
  using Look = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;
  using Entries = std::list<std::pair<const K, V>>;

 public:
  using value_type = typename Entries::value_type;
  using iterator = typename Entries::iterator;
  using const_iterator = typename Entries::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const auto& [key, value] : entries) Add(key, value);
  }
  OrderedMap(const OrderedMap& other) {
    for (const auto& [key, value] : other) Add(key, value);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    f_entries.swap(other.f_entries);
    f_index.swap(other.f_index);
  }

  V* Find(const Look& key) {
    auto found = f_index.find(key);
    return found == f_index.end() ? nullptr : &found->second->second;
  }
  const V* Find(const Look& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Contains(const Look& key) const { return f_index.contains(key); }

  /// The value of the key, entered at the end with its default when it is new.
  V& operator[](const Look& key) {
    if (V* value = Find(key)) return *value;
    return Enter(key, V{});
  }

  /// False, and nothing changed, when the key is there already.
  bool Add(const Look& key, V value) {
    if (Contains(key)) return false;
    Enter(key, std::move(value));
    return true;
  }

  bool Remove(const Look& key) {
    auto found = f_index.find(key);
    if (found == f_index.end()) return false;
    auto entry = found->second;
    f_index.erase(found);
    f_entries.erase(entry);
    return true;
  }

  /// Removes during a walk; answers the entry that followed.
  iterator Remove(const_iterator entry) {
    f_index.erase(entry->first);
    return f_entries.erase(entry);
  }

  size_t size() const { return f_index.size(); }
  bool empty() const { return f_index.empty(); }
  void clear() {
    f_index.clear();
    f_entries.clear();
  }

  iterator begin() { return f_entries.begin(); }
  iterator end() { return f_entries.end(); }
  const_iterator begin() const { return f_entries.begin(); }
  const_iterator end() const { return f_entries.end(); }

 private:
  V& Enter(const Look& key, V value) {
    f_entries.emplace_back(K(key), std::move(value));
    auto entry = std::prev(f_entries.end());
    f_index.emplace(entry->first, entry);
    return entry->second;
  }

  Entries f_entries;
  std::unordered_map<Look, iterator> f_index;
};

}  // namespace engine

#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace engine {

/// What ordered maps of all types share, so that it is compiled once: the order of entry, and places by hash.
class EntryChain {
 public:
  size_t size() const { return f_size; }
  bool empty() const { return f_size == 0; }

 protected:
  struct Link {
    uint64_t hash = 0;
    Link *before = nullptr, *after = nullptr;  // in the order of entry
    Link* next = nullptr;                      // at the same place
  };

  void SwapChain(EntryChain& other) noexcept;
  void Append(Link* link);
  void Detach(Link* link);
  /// Leaves the links to the caller.
  Link* DetachAll();
  Link* FirstAt(uint64_t hash) const { return f_size == 0 ? nullptr : f_places[hash >> f_shift]; }

  Link *f_first = nullptr, *f_last = nullptr;

 private:
  void Grow();

  std::unique_ptr<Link*[]> f_places;
  size_t f_size = 0;
  int f_shift = 64;  // the highest bits of the hash name its place
};

/// A map that is walked in the order of entry. Entries keep their address until they are removed.
/// Text keys are looked up by any `std::string_view`.
template <class K, class V>
class OrderedMap : public EntryChain {
  using Look = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;
  struct Node;

  template <class Entry>
  class Walk {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = std::remove_const_t<Entry>;
    using difference_type = std::ptrdiff_t;
    using pointer = Entry*;
    using reference = Entry&;

    Walk() = default;
    explicit Walk(Link* link) : f_link(link) {}
    /// What may change its entry also serves where it is only read.
    template <class Other>
      requires(std::is_same_v<const Other, Entry> && !std::is_same_v<Other, Entry>)
    Walk(const Walk<Other>& other) : f_link(other.f_link) {}

    Entry& operator*() const { return static_cast<Node*>(f_link)->entry; }
    Entry* operator->() const { return &**this; }
    Walk& operator++() {
      f_link = f_link->after;
      return *this;
    }
    Walk operator++(int) { return std::exchange(*this, Walk(f_link->after)); }
    friend bool operator==(const Walk& a, const Walk& b) { return a.f_link == b.f_link; }

   private:
    friend OrderedMap;
    friend Walk<const value_type>;
    Link* f_link = nullptr;
  };

 public:
  using value_type = std::pair<const K, V>;
  using iterator = Walk<value_type>;
  using const_iterator = Walk<const value_type>;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const auto& [key, value] : entries) Add(key, value);
  }
  OrderedMap(const OrderedMap& other) : EntryChain() {
    for (const auto& [key, value] : other) Add(key, value);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  ~OrderedMap() { clear(); }
  void swap(OrderedMap& other) noexcept { SwapChain(other); }

  V* Find(const Look& key) {
    Node* node = NodeOf(key, HashOf(key));
    return node == nullptr ? nullptr : &node->entry.second;
  }
  const V* Find(const Look& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Contains(const Look& key) const { return Find(key) != nullptr; }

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
    Node* node = NodeOf(key, HashOf(key));
    if (node == nullptr) return false;
    Detach(node);
    delete node;
    return true;
  }

  /// Removes during a walk; answers the entry that followed.
  iterator Remove(const_iterator entry) {
    const iterator next(entry.f_link->after);
    Detach(entry.f_link);
    delete static_cast<Node*>(entry.f_link);
    return next;
  }

  void clear() {
    for (Link* link = DetachAll(); link != nullptr;) delete static_cast<Node*>(std::exchange(link, link->after));
  }

  iterator begin() { return iterator(f_first); }
  iterator end() { return {}; }
  const_iterator begin() const { return const_iterator(f_first); }
  const_iterator end() const { return {}; }

 private:
  struct Node : Link {
    Node(const Look& key, V value) : entry(K(key), std::move(value)) {}
    value_type entry;
  };

  /// Numbers hash to themselves; the factor spreads them over the highest bits.
  static uint64_t HashOf(const Look& key) { return std::hash<Look>()(key) * 0x9E3779B97F4A7C15u; }

  Node* NodeOf(const Look& key, uint64_t hash) const {
    for (Link* link = FirstAt(hash); link != nullptr; link = link->next)
      if (link->hash == hash && static_cast<Node*>(link)->entry.first == key) return static_cast<Node*>(link);
    return nullptr;
  }

  V& Enter(const Look& key, V value) {
    auto* node = new Node(key, std::move(value));
    node->hash = HashOf(node->entry.first);
    Append(node);
    return node->entry.second;
  }
};

}  // namespace engine

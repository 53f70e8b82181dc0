#pragma once

#include <initializer_list>
#include <iterator>
#include <string_view>
#include <type_traits>

namespace Orvane {

/// The names that a call is given: "a", {"a", "b"}, or any array of texts, so that one table serves every call. It only
/// looks at them: nobody keeps it.
class NameList {
 public:
  NameList(std::initializer_list<std::string_view> names) : NameList(names.begin(), names.size()) {}
  template <class Names>
  NameList(const Names& names) {
    if constexpr (std::is_convertible_v<const Names&, std::string_view>) {
      f_single = names;
      f_size = 1;
    } else {
      *this = NameList(std::data(names), std::size(names));
    }
  }

  size_t size() const { return f_size; }
  bool empty() const { return f_size == 0; }
  std::string_view operator[](size_t index) const { return f_names != nullptr ? f_read(f_names, index) : f_single; }

  struct Iterator {
    const NameList* names;
    size_t index;
    std::string_view operator*() const { return (*names)[index]; }
    Iterator& operator++() { return ++index, *this; }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {this, 0}; }
  Iterator end() const { return {this, f_size}; }

 private:
  template <class Text>
  NameList(const Text* names, size_t size)
      : f_names(names), f_size(size), f_read([](const void* all, size_t index) -> std::string_view {
          return static_cast<const Text*>(all)[index];
        }) {}

  std::string_view f_single;
  const void* f_names = nullptr;
  size_t f_size = 0;
  std::string_view (*f_read)(const void* names, size_t index) = nullptr;
};

}  // namespace Orvane

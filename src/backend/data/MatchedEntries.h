#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

namespace KvSystem {

/// What a table answers about its rows. It gives them in its own order by `Entries<T>()`.
template <class Table>
class MatchedEntries {
 public:
  /// A new list, so that the table may change while it is walked.
  template <class T>
  std::vector<std::shared_ptr<T>> GetAllMatchedEntry(const std::function<bool(const T&)>& match) const {
    auto rows = static_cast<const Table&>(*this).template Entries<T>();
    std::erase_if(rows, [&](const auto& row) { return !match(*row); });
    return rows;
  }

  // Null when none matches. With a comparison, the first and the last in its order.
  template <class T>
  std::shared_ptr<T> GetFirstMatchedEntry(const std::function<bool(const T&)>& match) const {
    const auto rows = GetAllMatchedEntry<T>(match);
    return rows.empty() ? nullptr : rows.front();
  }
  template <class T>
  std::shared_ptr<T> GetLastMatchedEntry(const std::function<bool(const T&)>& match) const {
    const auto rows = GetAllMatchedEntry<T>(match);
    return rows.empty() ? nullptr : rows.back();
  }
  template <class T, class Less>
  std::shared_ptr<T> GetFirstMatchedEntry(const std::function<bool(const T&)>& match, Less comparison) const {
    const auto rows = GetAllMatchedEntry<T>(match);
    const auto first = std::ranges::min_element(rows, comparison, [](const auto& row) -> const T& { return *row; });
    return first == rows.end() ? nullptr : *first;
  }
  template <class T, class Less>
  std::shared_ptr<T> GetLastMatchedEntry(const std::function<bool(const T&)>& match, Less comparison) const {
    return GetFirstMatchedEntry<T>(match, [&](const T& a, const T& b) { return comparison(b, a); });
  }
};

}  // namespace KvSystem

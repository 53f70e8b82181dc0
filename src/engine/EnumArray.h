#pragma once

#include <array>
#include <cassert>
#include <cstddef>

#include "engine/Enum.h"

namespace engine {

/// The number of values from 0 on: enumerations that index tables end with `Num`.
template <class X>
inline constexpr size_t EnumCount = [] {
  if constexpr (requires { X::Num; }) return static_cast<size_t>(X::Num);
  else return size_t{0};
}();

/// A table with one entry for each value of an enumeration. Values outside, such as `None`, have no entry.
template <class X, class T, size_t N = EnumCount<X>>
struct EnumArray {
  static_assert(N > 0, "an enumeration without Num needs its count as third argument");

  std::array<T, N> values{};

  static constexpr bool Contains(X x) { return Index(x) < N; }

  /// Null for a value outside the table.
  constexpr T* At(X x) { return Contains(x) ? &values[Index(x)] : nullptr; }
  constexpr const T* At(X x) const { return Contains(x) ? &values[Index(x)] : nullptr; }

  constexpr T& operator[](X x) {
    assert(Contains(x));
    return values[Index(x)];
  }
  constexpr const T& operator[](X x) const {
    assert(Contains(x));
    return values[Index(x)];
  }

  static constexpr size_t size() { return N; }
  constexpr auto begin() { return values.begin(); }
  constexpr auto begin() const { return values.begin(); }
  constexpr auto end() { return values.end(); }
  constexpr auto end() const { return values.end(); }

  bool operator==(const EnumArray&) const = default;

 private:
  // A negative value becomes a huge index, so one comparison tests both ends.
  static constexpr size_t Index(X x) { return static_cast<size_t>(static_cast<std::ptrdiff_t>(x)); }
};

}  // namespace engine

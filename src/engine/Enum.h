#pragma once

#include <type_traits>

/// `+x` is the integer of an enumeration value. Another namespace that has enumerations says `using ::operator+;`.
template <class X>
  requires std::is_enum_v<X>
constexpr std::underlying_type_t<X> operator+(X x) {
  return static_cast<std::underlying_type_t<X>>(x);
}

namespace engine {
using ::operator+;
}

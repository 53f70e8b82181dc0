#pragma once

#include <type_traits>

namespace Orvane {

/// A `bool` that stands before the address of a part, where the part's name would otherwise pass for `true`.
class Switch {
 public:
  template <class Bool, class = std::enable_if_t<std::is_same_v<Bool, bool>>>
  constexpr Switch(Bool on) : f_on(on) {}
  constexpr operator bool() const { return f_on; }

 private:
  bool f_on;
};

}  // namespace Orvane

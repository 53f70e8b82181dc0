#pragma once

#include "framework/XorShift.h"

#include <cstddef>
#include <limits>
#include <numeric>
#include <utility>
#include <vector>

namespace Orvane {

/// The places of a list in an order by chance. Two draws for each place, whatever is done with them.
inline std::vector<size_t> DrawOrder(XorShift& random, size_t count) {
  std::vector<size_t> order(count);
  std::iota(order.begin(), order.end(), size_t{0});
  const auto draw = [&] { return static_cast<size_t>(random.NextInt(std::numeric_limits<int32_t>::max(), 0)) % count; };
  for (size_t i = 0; i < count; ++i) {
    const size_t a = draw(), b = draw();
    std::swap(order[b], order[a]);
  }
  return order;
}

}  // namespace Orvane

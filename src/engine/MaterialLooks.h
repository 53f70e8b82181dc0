#pragma once

#include "engine/Material.h"

#include <array>

namespace engine {

/// Every part of a figure has a material of its own, and most of a team's look the same: those are drawn in one go.
class MaterialLooks {
 public:
  void Clear() { ++f_round; }
  /// The first since `Clear` that looks like this one.
  const Material& FirstLike(const Material& material);

 private:
  /// Without its queue, which no version counts.
  uint64_t LookOf(const Material& material);

  struct Known {
    uint64_t version = 0, look = 0;
  };
  struct First {
    uint64_t look = 0;
    const Material* material = nullptr;
    uint32_t round = 0;
  };
  std::array<Known, 1024> f_known;
  std::array<First, 1024> f_first;
  uint32_t f_round = 1;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <string_view>

#include "engine/Text.h"

namespace Orvane {

/// The 32-bit keys of names: resources, widget parts, tags, text ids, sheet columns and cached files.
struct HashCode {
  static constexpr const auto& CRC32TAB = engine::CRC32_TABLE;

  static constexpr uint32_t Make(std::string_view p1, std::string_view p2 = {}) {
    uint32_t crc = 0xFFFFFFFFu;
    CalcValue(crc, p1);
    CalcValue(crc, p2);
    return crc ^ 0xFFFFFFFFu;
  }
  static constexpr void CalcValue(uint32_t& crc, std::string_view p) { engine::HashUnits(crc, p); }
};

}  // namespace Orvane

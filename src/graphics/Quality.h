#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace Orvane {

/// Named levels of how well the device draws. A change holds from the next frame on.
struct Quality {
  static int32_t GetQualityLevel();
  static std::string_view GetQualityLevelName() { return GetQualityNames()[static_cast<size_t>(GetQualityLevel())]; }
  static std::span<const std::string_view> GetQualityNames();
  static void SetQualityLevel(int32_t level);
  /// An unknown name changes nothing.
  static void SetQualityLevel(std::string_view levelName);
};

}  // namespace Orvane

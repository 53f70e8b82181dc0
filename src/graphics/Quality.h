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

  /// Where pixels are dear: one sample each, no smoothing afterwards, and worlds at half the size. Words and signs stay as sharp
  /// as ever, and the edges of large figures smooth.
  static bool IsSparing();
  static void SetSparing(bool sparing);
  /// For whoever fills half of the screen or more: with one sample a pixel, his edges would be torn.
  static int32_t SamplesOfLargeFigures() { return IsSparing() ? 4 : 8; }
  struct Fineness {
    int32_t side, samples;
  };
  /// For a world that stands in a layout as a picture: figures before a match, a special move's hero. `side` is that with a graphics
  /// card, in pixels.
  static Fineness FinenessOfPicture(int32_t side);
  /// Whether a device of that name is a program, which draws without a graphics card.
  static bool IsSoftware(std::string_view deviceName);
};

}  // namespace Orvane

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

  /// Where pixels are dear: one sample each, smoothing afterwards only of who fills the screen in a clip, and worlds with as
  /// many lines as the player's quality allows. Words and signs stay as sharp as ever.
  static bool IsSparing();
  static void SetSparing(bool sparing);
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

#include "graphics/Quality.h"

#include "engine/Drawing.h"

namespace Orvane {

namespace {

constexpr std::string_view NAMES[] = {"Orvane_0.5", "Orvane_0.75", "Orvane_1.0"};
/// Samples a pixel, for smooth edges.
constexpr int SAMPLES[] = {1, 2, 4};

}  // namespace

std::span<const std::string_view> Quality::GetQualityNames() { return NAMES; }

// The screen's samples are the level, so that there is nothing to keep beside them.
int32_t Quality::GetQualityLevel() {
  const int samples = engine::Drawing::Current().screen()->antiAliasing;
  return samples >= SAMPLES[2] ? 2 : samples >= SAMPLES[1] ? 1 : 0;
}

void Quality::SetQualityLevel(int32_t level) {
  if (level >= 0 && level < static_cast<int32_t>(std::size(SAMPLES)))
    engine::Drawing::Current().screen()->antiAliasing = SAMPLES[IsSparing() ? 0 : level];
}

void Quality::SetQualityLevel(std::string_view levelName) {
  const auto found = std::ranges::find(NAMES, levelName);
  if (found != std::end(NAMES)) SetQualityLevel(static_cast<int32_t>(found - NAMES));
}

bool Quality::IsSparing() { return engine::Drawing::Current().sparing; }

void Quality::SetSparing(bool sparing) {
  engine::Drawing::Current().sparing = sparing;
  if (sparing) SetQualityLevel(0);
}

Quality::Fineness Quality::FinenessOfPicture(int32_t side) {
  constexpr int32_t LARGE = 512;
  // With one sample each, the edges of somebody who fills half of the screen are torn.
  return IsSparing() ? Fineness{std::min(side, LARGE), 4} : Fineness{side, 8};
}

bool Quality::IsSoftware(std::string_view deviceName) {
  constexpr std::string_view NAMES[] = {"llvmpipe", "softpipe", "SwiftShader", "Software", "Basic Render"};
  return std::ranges::any_of(NAMES, [deviceName](std::string_view part) { return deviceName.find(part) != deviceName.npos; });
}

}  // namespace Orvane

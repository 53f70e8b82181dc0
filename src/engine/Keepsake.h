#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// Files of a few bytes on which much hangs, such as a device's secret. Beside each lies a copy with its digest, and whichever
/// of the two is lost or damaged comes back from the other.
namespace engine::Keepsake {

/// Nothing when neither can be read.
std::optional<std::vector<uint8_t>> Read(const std::string& path, size_t size);
bool Write(const std::string& path, std::span<const uint8_t> data);

}  // namespace engine::Keepsake

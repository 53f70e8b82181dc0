#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<uint8_t>;

inline std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

/// Two lower-case digits a byte.
std::string ToHex(std::span<const uint8_t> bytes);
/// Nothing when a pair is not hexadecimal; a last odd digit is ignored.
std::optional<Bytes> FromHex(std::string_view hex);

std::string ToBase64(std::span<const uint8_t> bytes);
/// Blanks and line breaks are passed over; nothing for a text that is not Base64.
std::optional<Bytes> FromBase64(std::string_view text);

}  // namespace engine

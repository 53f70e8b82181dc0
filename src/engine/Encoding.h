#pragma once

#include <string>

#include "engine/Bytes.h"

namespace engine {

/// Two lower-case digits a byte.
std::string ToHex(std::span<const uint8_t> bytes);
/// Nothing when a pair is not hexadecimal; a last odd digit is ignored.
std::optional<Bytes> FromHex(std::string_view hex);

std::string ToBase64(std::span<const uint8_t> bytes);
/// Blanks and line breaks are passed over; nothing for a text that is not Base64.
std::optional<Bytes> FromBase64(std::string_view text);

}  // namespace engine

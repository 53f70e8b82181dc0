/*
 * Turns bytes into hexadecimal or Base64 text and back, the readers returning an empty optional
 * for text they cannot decode; OpenSSL does the Base64 work.
 */
#include "engine/Encoding.h"

#include <openssl/evp.h>

#include <algorithm>
#include <charconv>

namespace engine {

std::string ToHex(std::span<const uint8_t> bytes) {
  constexpr char digits[] = "0123456789abcdef";
  std::string hex;
  hex.reserve(bytes.size() * 2);
  for (uint8_t byte : bytes) {
    hex += digits[byte >> 4];
    hex += digits[byte & 15];
  }
  return hex;
}

std::optional<Bytes> FromHex(std::string_view hex) {
  Bytes bytes(hex.size() / 2);
  for (size_t i = 0; i < bytes.size(); ++i) {
    const char* pair = hex.data() + i * 2;
    // Both characters must be consumed: "4g" stops after the 4 and is refused.
    if (std::from_chars(pair, pair + 2, bytes[i], 16).ptr != pair + 2) return std::nullopt;
  }
  return bytes;
}

std::string ToBase64(std::span<const uint8_t> bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the encoder ends with a zero
  // The count returned leaves out the closing zero: one byte gives 4 characters from a buffer of
  // 5.
  text.resize(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), bytes.data(), static_cast<int>(bytes.size())));
  return text;
}

std::optional<Bytes> FromBase64(std::string_view text) {
  std::string dense;
  std::copy_if(text.begin(), text.end(), std::back_inserter(dense),
               [](char c) { return std::string_view(" \t\r\n").find(c) == std::string_view::npos; });
  // The decoder would take "=" anywhere for a zero.
  const size_t padding = dense.size() - std::min(dense.find_last_not_of('=') + 1, dense.size());
  if (dense.size() % 4 != 0 || padding > 2 || dense.find('=') < dense.size() - padding) return std::nullopt;
  Bytes bytes(dense.size() / 4 * 3);
  const int count = EVP_DecodeBlock(bytes.data(), AsBytes(dense).data(), static_cast<int>(dense.size()));
  if (count < 0) return std::nullopt;
  // Four characters decode to three bytes, padding included: "QQ==" gives 3, less 2 for the
  // padding, so one byte is left.
  bytes.resize(count - padding);
  return bytes;
}

}  // namespace engine

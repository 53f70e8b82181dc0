#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <type_traits>

namespace Orvane {

/// Keeps sheets, scripts, map layouts, saves and bundles from being read in passing. It protects nothing.
namespace Scramble {
inline constexpr uint8_t KEY = 0xA7;
inline constexpr int TURN = 3;

template <class T>
constexpr T Decode(T value, std::type_identity_t<T> key) {
  using Bits = std::make_unsigned_t<T>;
  return static_cast<T>(std::rotl(static_cast<Bits>(static_cast<Bits>(value) ^ static_cast<Bits>(key)), TURN));
}
template <class T>
constexpr T Encode(T value, std::type_identity_t<T> key) {
  using Bits = std::make_unsigned_t<T>;
  return static_cast<T>(std::rotr(static_cast<Bits>(value), TURN) ^ static_cast<Bits>(key));
}

inline void Decode(std::span<uint8_t> bytes) {
  for (uint8_t& b : bytes) b = Decode(b, KEY);
}
inline void Encode(std::span<uint8_t> bytes) {
  for (uint8_t& b : bytes) b = Encode(b, KEY);
}
}  // namespace Scramble

}  // namespace Orvane

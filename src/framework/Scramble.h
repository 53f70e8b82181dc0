#pragma once

#include <bit>
#include <cstdint>
#include <span>

namespace Orvane {

/// Keeps sheets, scripts, map layouts and position files from being read in passing. It protects nothing.
namespace Scramble {
inline constexpr uint8_t KEY = 0xA7;
inline constexpr int TURN = 3;

inline void Decode(std::span<uint8_t> bytes) {
  for (uint8_t& b : bytes) b = std::rotl(static_cast<uint8_t>(b ^ KEY), TURN);
}
inline void Encode(std::span<uint8_t> bytes) {
  for (uint8_t& b : bytes) b = static_cast<uint8_t>(std::rotr(b, TURN) ^ KEY);
}
}  // namespace Scramble

}  // namespace Orvane

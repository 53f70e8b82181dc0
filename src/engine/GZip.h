#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// Packed byte buffers. Any thread may use them.
namespace engine::GZip {

std::vector<uint8_t> Deflate(std::span<const uint8_t> data);
/// Throws std::runtime_error when the data is damaged, or would unpack to more than `limit` bytes.
std::vector<uint8_t> Inflate(std::span<const uint8_t> data, size_t limit = static_cast<size_t>(1) << 30);

}  // namespace engine::GZip

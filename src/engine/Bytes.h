#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

using Bytes = std::vector<uint8_t>;

inline std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

/// What fits into a file or a message as it stands: a number, a bool of one byte, an enumeration.
template <class T>
concept ByteValue = std::is_arithmetic_v<T> || std::is_enum_v<T>;

/// Reads saves, messages and compiled content from bytes that it does not own. A read beyond their end throws
/// std::out_of_range and leaves the position where it was.
class ByteReader {
 public:
  explicit ByteReader(std::span<const uint8_t> bytes = {}, std::endian order = std::endian::little)
      : f_bytes(bytes), f_order(order) {}

  template <ByteValue T>
  T Read() {
    std::array<uint8_t, sizeof(T)> value;
    std::ranges::copy(Read(sizeof(T)), value.begin());
    if (f_order != std::endian::native) std::ranges::reverse(value);
    if constexpr (std::is_same_v<T, bool>) return value[0] != 0;
    else return std::bit_cast<T>(value);
  }
  /// The next bytes themselves. A length may come straight from the data: a negative one is refused like one too large.
  std::span<const uint8_t> Read(int64_t length);
  /// A text behind its length in four bytes. It lies in the reader's bytes.
  std::string_view ReadText();

  int64_t position() const { return f_position; }
  int64_t remaining() const { return std::ssize(f_bytes) - f_position; }
  void Seek(int64_t position);  ///< the very end is inside

 private:
  std::span<const uint8_t> f_bytes;
  int64_t f_position = 0;
  std::endian f_order;
};

/// The counterpart of ByteReader. It grows as it writes, or fills a buffer of fixed size and throws std::out_of_range
/// where that ends. What lies behind the position stays, so that a length can be filled in later.
class ByteWriter {
 public:
  explicit ByteWriter(std::endian order = std::endian::little) : f_order(order) {}
  explicit ByteWriter(std::span<uint8_t> buffer, int64_t position = 0, std::endian order = std::endian::little)
      : f_buffer(buffer), f_position(position), f_order(order) {}

  template <ByteValue T>
  void Write(T value) {
    auto bytes = std::bit_cast<std::array<uint8_t, sizeof(T)>>(value);
    if (f_order != std::endian::native) std::ranges::reverse(bytes);
    Write(std::span<const uint8_t>(bytes));
  }
  void Write(std::span<const uint8_t> bytes) { std::ranges::copy(bytes, Extend(std::ssize(bytes)).begin()); }
  /// A text behind its length in four bytes.
  void WriteText(std::string_view text);
  void Fill(int64_t length, uint8_t value = 0) { std::ranges::fill(Extend(length), value); }

  int64_t position() const { return f_position; }
  /// A growing writer may go beyond its end: the next write fills the gap with zeros.
  void Seek(int64_t position);
  /// What a growing writer has written.
  const Bytes& bytes() const { return f_bytes; }
  Bytes Take() { return f_position = 0, std::move(f_bytes); }

 private:
  std::span<uint8_t> Extend(int64_t length);

  Bytes f_bytes;
  std::optional<std::span<uint8_t>> f_buffer;
  int64_t f_position = 0;
  std::endian f_order;
};

/// A little-endian number from anything with `size_t Read(std::span<uint8_t>)`; nothing at its end.
template <ByteValue T, class Stream>
std::optional<T> ReadNumber(Stream& stream) {
  std::array<uint8_t, sizeof(T)> bytes;
  if (stream.Read(bytes) != sizeof(T)) return std::nullopt;
  return ByteReader(bytes).Read<T>();
}

}  // namespace engine

/*
 * Moves a position through bytes for typed and text access. Reads and writes into a fixed buffer
 * are checked before the position moves, so one that fails leaves it in place; a growing writer
 * enlarges its vector instead.
 */
#include "engine/Bytes.h"

#include "engine/Numbers.h"

namespace engine {

namespace {
/// Both arguments may come from damaged data, so nothing is added to them.
void Expect(int64_t position, int64_t length, int64_t size) {
  // Subtracting cannot overflow after the first tests, while position + length could: 8 bytes at 4
  // of 10 fail because 8 > 6.
  if (position < 0 || position > size || length < 0 || length > size - position)
    throw std::out_of_range(FormatText("{0} bytes at {1}, but there are {2} in all", length, position, size));
}
}  // namespace

std::span<const uint8_t> ByteReader::Read(int64_t length) {
  Expect(f_position, length, std::ssize(f_bytes));
  return f_bytes.subspan(static_cast<size_t>(std::exchange(f_position, f_position + length)), static_cast<size_t>(length));
}

std::string_view ByteReader::ReadText() {
  const int64_t start = f_position;
  const int32_t length = Read<int32_t>();
  // The length is already consumed here, so the position goes back before Expect throws.
  if (length < 0 || length > remaining()) f_position = start, Expect(start + 4, length, std::ssize(f_bytes));
  const auto text = Read(length);
  return {reinterpret_cast<const char*>(text.data()), text.size()};
}

void ByteReader::Seek(int64_t position) {
  Expect(position, 0, std::ssize(f_bytes));
  f_position = position;
}

void ByteWriter::WriteText(std::string_view text) {
  const int64_t start = f_position;
  Extend(std::ssize(text) + 4);  // all or nothing
  f_position = start;
  Write(static_cast<int32_t>(text.size()));
  Write(AsBytes(text));
}

void ByteWriter::Seek(int64_t position) {
  // For a growing writer only a negative position gets here, and it throws.
  if (f_buffer || position < 0) Expect(position, 0, f_buffer ? std::ssize(*f_buffer) : 0);
  f_position = position;
}

std::span<uint8_t> ByteWriter::Extend(int64_t length) {
  // The returned span is good only until the vector grows again.
  if (f_buffer) Expect(f_position, length, std::ssize(*f_buffer));
  else if (f_position + length > std::ssize(f_bytes)) f_bytes.resize(static_cast<size_t>(f_position + length));
  return (f_buffer ? *f_buffer : std::span(f_bytes))
      .subspan(static_cast<size_t>(std::exchange(f_position, f_position + length)), static_cast<size_t>(length));
}

}  // namespace engine

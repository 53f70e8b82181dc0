/*
 * Lends byte arrays from a pool and converts between bytes and values or text. Reads check their
 * length with Expect() before they touch the source; writes go to the writer's position, which
 * Seek() shifts and BufferLength() answers.
 */
#include "partner/Bytes.h"

#include <bit>

#include "engine/Text.h"

namespace KvSystem::Native {

int32_t BytesPool::MSBPosition(int32_t value) { return std::bit_width(static_cast<uint32_t>(value)); }

ArraySegment BytesPool::Alloc(int32_t size) {
  if (size < 0 || size >= 1 << 30) throw std::length_error("No pooled array has " + std::to_string(size) + " bytes.");
  const int32_t position = MSBPosition(size);
  // A fresh array has 2^position bytes, and Free() files that length one slot higher: 5 bytes give
  // position 3, an array of 8 and slot 4. A reused array keeps its old contents.
  auto& free = f_pool[position + 1];
  if (free.empty()) return {std::vector<uint8_t>(size_t{1} << position), size};
  ArraySegment segment{std::move(free.back()), size};
  free.pop_back();
  return segment;
}

void BytesPool::Free(std::vector<uint8_t> heap) {
  f_pool[MSBPosition(static_cast<int32_t>(heap.size()))].push_back(std::move(heap));
}

void BytesReader::Expect(int64_t length) const {
  if (length < 0 || length > f_reader.remaining()) throw std::out_of_range("範囲外のメモリアクセスが発生しました");
}

std::string BytesReader::GetAsciiString(int32_t stringLength) {
  const auto bytes = ReadBytes(stringLength);
  std::string text(bytes.begin(), bytes.end());
  for (char& c : text) {
    if (static_cast<uint8_t>(c) > 127) c = '?';
  }
  return text;
}

std::vector<uint8_t> BytesReader::ReadBytes(int32_t length) {
  Expect(length);
  const auto bytes = f_reader.Read(length);
  return {bytes.begin(), bytes.end()};
}

void BytesReader::ReadBytes(std::span<uint8_t> destination) {
  Expect(std::ssize(destination));
  std::ranges::copy(f_reader.Read(std::ssize(destination)), destination.begin());
}

int64_t BytesWriter::Seek(int64_t offset, SeekOrigin origin) {
  const int64_t before = f_writer.position();
  if (origin == SeekOrigin::Current) offset += before;
  if (origin == SeekOrigin::End) offset += std::ssize(f_writer.bytes());
  f_writer.Seek(offset);
  return before;
}

void BytesWriter::Write(char16_t character) {
  std::string text;
  engine::AppendCharacter(text, character);
  Write(engine::AsBytes(text));
}

void BytesWriter::Write(std::string_view text) {
  size_t length = text.size();
  // The low seven bits go first, with the high bit set while more follow: a length of 300 bytes is
  // written as 0xAC, 0x02.
  for (; length > 127; length >>= 7) Write(static_cast<uint8_t>(length | 0x80));
  Write(static_cast<uint8_t>(length));
  Write(engine::AsBytes(text));
}

int32_t BytesWriter::WriteAscii(std::string_view value) {
  const int64_t start = BufferLength();
  engine::ForEachUnit(value, [this](char16_t unit) { Write(static_cast<uint8_t>(unit < 128 ? unit : '?')); });
  // The distance moved, not the size of the buffer, which may reach further after a rewind.
  return static_cast<int32_t>(BufferLength() - start);
}

}  // namespace KvSystem::Native

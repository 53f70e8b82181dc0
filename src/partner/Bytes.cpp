#include "partner/Bytes.h"

#include <bit>

#include "engine/Text.h"

namespace KvSystem::Native {

static_assert(std::endian::native == std::endian::little);

int32_t BytesPool::MSBPosition(int32_t value) { return std::bit_width(static_cast<uint32_t>(value)); }

ArraySegment BytesPool::Alloc(int32_t size) {
  if (size < 0 || size >= 1 << 30) throw std::length_error("No pooled array has " + std::to_string(size) + " bytes.");
  const int32_t position = MSBPosition(size);
  auto& free = f_pool[position + 1];
  if (free.empty()) return {std::vector<uint8_t>(size_t{1} << position), size};
  ArraySegment segment{std::move(free.back()), size};
  free.pop_back();
  return segment;
}

void BytesPool::Free(std::vector<uint8_t> heap) { f_pool[MSBPosition(static_cast<int32_t>(heap.size()))].push_back(std::move(heap)); }

std::span<const uint8_t> BytesReader::Take(int64_t length) {
  if (length < 0 || length > static_cast<int64_t>(f_bytes.size() - f_position)) {
    throw std::out_of_range("範囲外のメモリアクセスが発生しました");
  }
  const auto taken = f_bytes.subspan(f_position, length);
  f_position += length;
  return taken;
}

std::string BytesReader::GetAsciiString(int32_t stringLength) {
  const auto bytes = Take(stringLength);
  std::string text(bytes.begin(), bytes.end());
  for (char& c : text) {
    if (static_cast<uint8_t>(c) > 127) c = '?';
  }
  return text;
}

std::vector<uint8_t> BytesReader::ReadBytes(int32_t length) {
  const auto bytes = Take(length);
  return {bytes.begin(), bytes.end()};
}

void BytesReader::ReadBytes(std::span<uint8_t> destination) {
  std::ranges::copy(Take(destination.size()), destination.begin());
}

uint8_t* BytesWriter::Extend(size_t length) {
  const size_t start = f_position;
  if (start + length > f_buffer.size()) f_buffer.resize(start + length);
  f_position += length;
  return f_buffer.data() + start;
}

int64_t BytesWriter::Seek(int64_t offset, SeekOrigin origin) {
  if (origin == SeekOrigin::Current) offset += f_position;
  if (origin == SeekOrigin::End) offset += f_buffer.size();
  if (offset < 0) throw std::out_of_range("A position before the data.");
  return std::exchange(f_position, offset);
}

void BytesWriter::Prep(int32_t length) { std::fill_n(Extend(length), length, 0); }

void BytesWriter::Write(std::span<const uint8_t> bytes) { std::ranges::copy(bytes, Extend(bytes.size())); }

void BytesWriter::Write(char16_t character) {
  std::string text;
  engine::AppendCharacter(text, character);
  std::ranges::copy(text, Extend(text.size()));
}

void BytesWriter::Write(std::string_view text) {
  size_t length = text.size();
  for (; length > 127; length >>= 7) Write(static_cast<uint8_t>(length | 0x80));
  Write(static_cast<uint8_t>(length));
  std::ranges::copy(text, Extend(text.size()));
}

int32_t BytesWriter::WriteAscii(std::string_view value) {
  const int64_t start = f_position;
  engine::ForEachUnit(value, [this](char16_t unit) { Write(static_cast<uint8_t>(unit < 128 ? unit : '?')); });
  return static_cast<int32_t>(f_position - start);
}

}  // namespace KvSystem::Native

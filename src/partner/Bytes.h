#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Bytes.h"

namespace KvSystem::Native {

/// The first `count` bytes of an array that a BytesPool lends.
struct ArraySegment {
  std::vector<uint8_t> array;
  int32_t count = 0;

  std::span<uint8_t> bytes() { return {array.data(), static_cast<size_t>(count)}; }
};

/// Keeps freed arrays by size, each a power of two, and hands the last one out first. Not for several threads at once.
class BytesPool {
 public:
  static constexpr int32_t SlotCapacity = 33;

  /// Throws for a size that is negative or above 2^30 - 1.
  ArraySegment Alloc(int32_t size);
  void Free(ArraySegment heap) { Free(std::move(heap.array)); }
  void Free(std::vector<uint8_t> heap);

  /// 1 for the lowest bit; 0 when none is set.
  static int32_t MSBPosition(int32_t value);

 private:
  std::array<std::vector<std::vector<uint8_t>>, SlotCapacity> f_pool;
};

/// Reads little-endian values from bytes that it does not own. Reading past their end throws std::out_of_range.
class BytesReader {
 public:
  explicit BytesReader(std::span<const uint8_t> bytes = {}) : f_reader(bytes) {}
  void ClearWith(std::span<const uint8_t> bytes) { *this = BytesReader(bytes); }

  uint8_t ReadByte() { return Read<uint8_t>(); }
  bool ReadBoolean() { return Read<bool>(); }
  int16_t ReadInt16() { return Read<int16_t>(); }
  int32_t ReadInt32() { return Read<int32_t>(); }
  int64_t ReadInt64() { return Read<int64_t>(); }
  float ReadSingle() { return Read<float>(); }
  double ReadDouble() { return Read<double>(); }
  std::string GetAsciiString(int32_t stringLength);  ///< other bytes become "?"
  std::vector<uint8_t> ReadBytes(int32_t length);
  void ReadBytes(std::span<uint8_t> destination);

 private:
  void Expect(int64_t length) const;
  template <class T>
  T Read() {
    Expect(sizeof(T));
    return f_reader.Read<T>();
  }

  engine::ByteReader f_reader;
};

enum class SeekOrigin : int32_t { Begin, Current, End };

/// Builds little-endian data that can be rewound and patched. What lies behind the position stays.
class BytesWriter {
 public:
  /// Both answer the position before.
  int64_t Clear() { return Seek(0, SeekOrigin::Begin); }
  int64_t Seek(int64_t offset, SeekOrigin origin);

  void Prep(int32_t length) { f_writer.Fill(length); }  ///< zeros
  template <class T>
    requires std::is_arithmetic_v<T>
  void Write(T value) {
    f_writer.Write(value);
  }
  void Write(char16_t character);                                          ///< in UTF-8
  void Write(std::span<const uint8_t> bytes) { f_writer.Write(bytes); }  ///< without their length
  void Write(std::string_view text);           ///< in UTF-8 behind its length, seven bits a byte
  int32_t WriteAscii(std::string_view value);  ///< without its length, which is answered; other characters become "?"

  const std::vector<uint8_t>& GetBuffer() const { return f_writer.bytes(); }
  int64_t BufferLength() const { return f_writer.position(); }

 private:
  engine::ByteWriter f_writer;
};

}  // namespace KvSystem::Native

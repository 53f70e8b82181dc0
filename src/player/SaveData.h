#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Bytes.h"

namespace Orvane {

/// Base of the local binary save files. A record writes its fields into a working buffer, little-endian, each write
/// moving the cursor on. A write that would reach the buffer's last byte is refused and answers -1; a read beyond the
/// buffer throws std::out_of_range.
class SaveData {
 public:
  virtual ~SaveData() = default;

  /// Sets every field to its default.
  virtual bool Init() = 0;
  /// With `checkStorage` nothing is written while the device has 50 MB or less.
  virtual bool Save(bool checkStorage) = 0;
  /// False, and nothing changed, when there is no sound file.
  virtual bool Load() = 0;
  virtual bool Delete() = 0;
  static bool HasRoomToSave();

 protected:
  static constexpr int32_t DATA_SIZE_INT = 4;
  /// Megabytes.
  static constexpr float minStorageSize = 50;

  void InitTempBuffer(int32_t bufferSize);
  void InitTempBufferCursor() { tempBufferCursor = 0; }
  int32_t tempBufferSize() const { return static_cast<int32_t>(tempBuffer.size()); }

  int32_t WriteInt(int32_t value);
  /// The bytes are scrambled unless the key is -1. Answers their number and 4 for their count.
  int32_t WriteString(std::string_view str, int32_t cryptKey);
  static int32_t CountWriteStringSize(std::string_view str) { return static_cast<int32_t>(str.size()) + DATA_SIZE_INT; }
  int32_t ReadInt();
  std::string ReadString(int32_t cryptKey);

  std::vector<uint8_t> tempBuffer;
  int32_t tempBufferCursor = 0;

 private:
  bool Fits(size_t width) const { return static_cast<size_t>(tempBufferCursor) + width < tempBuffer.size(); }
  template <class T>
  T Read(T (engine::ByteReader::*read)());
};

}  // namespace Orvane

#include "player/SaveData.h"

#include "engine/Device.h"
#include "engine/Files.h"
#include "framework/Scramble.h"

namespace Orvane {

void SaveData::InitTempBuffer(int32_t bufferSize) {
  tempBuffer.assign(size_t(bufferSize), 0);
  tempBufferCursor = 0;
}

int32_t SaveData::WriteInt(int32_t value) {
  if (!Fits(DATA_SIZE_INT)) return -1;
  for (int shift = 0; shift < 32; shift += 8) tempBuffer[size_t(tempBufferCursor++)] = uint8_t(uint32_t(value) >> shift);
  return DATA_SIZE_INT;
}

int32_t SaveData::WriteString(std::string_view str, int32_t cryptKey) {
  if (!Fits(str.size() + DATA_SIZE_INT)) return -1;
  WriteInt(int32_t(str.size()));
  for (char c : str)
    tempBuffer[size_t(tempBufferCursor++)] = cryptKey == -1 ? uint8_t(c) : Scramble::Encode(uint8_t(c), uint8_t(cryptKey));
  return CountWriteStringSize(str);
}

std::span<const uint8_t> SaveData::Take(int32_t width) {
  if (width < 0 || width > tempBufferSize() - tempBufferCursor) throw std::out_of_range("save file too short");
  const auto bytes = std::span(tempBuffer).subspan(size_t(tempBufferCursor), size_t(width));
  tempBufferCursor += width;
  return bytes;
}

int32_t SaveData::ReadInt() {
  uint32_t value = 0;
  int shift = 0;
  for (uint8_t byte : Take(DATA_SIZE_INT)) value |= uint32_t(byte) << std::exchange(shift, shift + 8);
  return int32_t(value);
}

std::string SaveData::ReadString(int32_t cryptKey) {
  std::string str;
  for (uint8_t byte : Take(ReadInt())) str += char(cryptKey == -1 ? byte : Scramble::Decode(byte, uint8_t(cryptKey)));
  return str;
}

bool SaveData::HasRoomToSave() {
  return engine::Device::Current().FreeStorage(engine::Files::PersistentFolder()) > minStorageSize;
}

}  // namespace Orvane

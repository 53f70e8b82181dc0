/*
 * Moves the fields of a local save through tempBuffer: writes and reads share tempBufferCursor, so
 * a record has to read its fields in the order it wrote them and set the cursor back in between.
 */
#include "player/SaveData.h"

#include "engine/Device.h"
#include "engine/Files.h"
#include "framework/Scramble.h"

namespace Orvane {

void SaveData::InitTempBuffer(int32_t bufferSize) {
  tempBuffer.assign(static_cast<size_t>(bufferSize), 0);
  tempBufferCursor = 0;
}

int32_t SaveData::WriteInt(int32_t value) {
  if (!Fits(DATA_SIZE_INT)) return -1;
  engine::ByteWriter(tempBuffer, tempBufferCursor).Write(value);
  tempBufferCursor += DATA_SIZE_INT;
  return DATA_SIZE_INT;
}

int32_t SaveData::WriteString(std::string_view str, int32_t cryptKey) {
  const int32_t size = CountWriteStringSize(str);
  if (!Fits(static_cast<size_t>(size))) return -1;
  engine::ByteWriter(tempBuffer, tempBufferCursor).WriteText(str);
  tempBufferCursor += size;
  if (cryptKey != -1) {
    // The cursor has already moved on, so the text is the last str.size() bytes before it and the
    // count stays readable: "abc" written at 0 moves the cursor to 7 and scrambles bytes 4 to 6.
    for (uint8_t& byte : std::span(tempBuffer).subspan(static_cast<size_t>(tempBufferCursor) - str.size(), str.size()))
      byte = Scramble::Encode(byte, static_cast<uint8_t>(cryptKey));
  }
  return size;
}

template <class T>
T SaveData::Read(T (engine::ByteReader::*read)()) {
  engine::ByteReader reader(tempBuffer);
  reader.Seek(tempBufferCursor);
  const T value = (reader.*read)();
  // Reached only when the read succeeds, so one that throws leaves the cursor in place.
  tempBufferCursor = static_cast<int32_t>(reader.position());
  return value;
}

int32_t SaveData::ReadInt() { return Read(&engine::ByteReader::Read<int32_t>); }

std::string SaveData::ReadString(int32_t cryptKey) {
  std::string str(Read(&engine::ByteReader::ReadText));
  if (cryptKey != -1) {
    for (char& c : str) c = static_cast<char>(Scramble::Decode(static_cast<uint8_t>(c), static_cast<uint8_t>(cryptKey)));
  }
  return str;
}

bool SaveData::HasRoomToSave() {
  return engine::Device::Current().FreeStorage(engine::Files::PersistentFolder()) > minStorageSize;
}

}  // namespace Orvane

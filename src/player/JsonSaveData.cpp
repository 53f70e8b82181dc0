#include "player/JsonSaveData.h"

#include "framework/Random.h"
#include "framework/Scramble.h"
#include "player/File.h"

namespace Orvane {

bool JsonSaveData::Save(bool checkStorage) {
  const std::string json = ToText();
  const int32_t key = Random::NextInt(2147483647, 0);
  // The key, the text, and the last byte that no field may reach.
  const int32_t size = (DATA_SIZE_INT + CountWriteStringSize(json) + SAVE_DATA_SIZE) / SAVE_DATA_SIZE * SAVE_DATA_SIZE;
  if (size != tempBufferSize()) InitTempBuffer(size);
  InitTempBufferCursor();
  WriteInt(Scramble::Encode(key, KEY_OF_KEY));
  WriteString(json, key);
  if (checkStorage && !HasRoomToSave()) return false;
  return File::Write(f_fileName, File::DOCUMENT_DIRECTORY_NAME, tempBuffer);
}

bool JsonSaveData::Load() {
  auto bytes = File::Read(f_fileName, File::DOCUMENT_DIRECTORY_NAME);
  if (!bytes) return false;
  tempBuffer = std::move(*bytes);
  InitTempBufferCursor();
  try {
    const int32_t key = Scramble::Decode(ReadInt(), KEY_OF_KEY);
    return FromText(ReadString(key));
  } catch (const std::out_of_range&) {
    return false;
  }
}

bool JsonSaveData::Delete() {
  File::Delete(f_fileName, File::DOCUMENT_DIRECTORY_NAME);
  return true;
}

bool JsonSaveData::IsSaveData() const { return File::Exists(f_fileName, File::DOCUMENT_DIRECTORY_NAME); }

}  // namespace Orvane

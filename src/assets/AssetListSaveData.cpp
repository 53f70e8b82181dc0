#include "assets/AssetListSaveData.h"

#include "engine/FieldJson.h"
#include "framework/Random.h"
#include "framework/Scramble.h"
#include "player/File.h"

namespace Orvane {

std::span<const engine::Field> AssetListSaveData::AssetData::Fields() {
  static const engine::Field fields[] = {
      FIELD_NAMED(AssetData, assetRevision, "revision"), FIELD_NAMED(AssetData, versionCode, "version"),
      FIELD_NAMED(AssetData, updateTime, "time"), FIELD_NAMED(AssetData, downloadAssetRevision, "downloadRevision"),
      FIELD_NAMED(AssetData, assetRepair, "repair")};
  return fields;
}

bool AssetListSaveData::Init() {
  assetData = {.assetRepair = assetData.assetRepair};
  return true;
}

bool AssetListSaveData::Save(bool checkStorage) {
  const std::string json = engine::ToJson(assetData);
  const int32_t key = Random::NextInt(2147483647, 0);
  // The key, the text, and the last byte that no field may reach.
  const int32_t size = (DATA_SIZE_INT + CountWriteStringSize(json) + SAVE_DATA_SIZE) / SAVE_DATA_SIZE * SAVE_DATA_SIZE;
  if (size != tempBufferSize()) InitTempBuffer(size);
  InitTempBufferCursor();
  WriteInt(Scramble::Encode(key, KEY_OF_KEY));
  WriteString(json, key);
  if (checkStorage && !HasRoomToSave()) return false;
  return File::Write(SAVE_DATA_FILE_NAME, File::DOCUMENT_DIRECTORY_NAME, tempBuffer);
}

bool AssetListSaveData::Load() {
  auto bytes = File::Read(SAVE_DATA_FILE_NAME, File::DOCUMENT_DIRECTORY_NAME);
  if (!bytes) return false;
  tempBuffer = std::move(*bytes);
  InitTempBufferCursor();
  try {
    const int32_t key = Scramble::Decode(ReadInt(), KEY_OF_KEY);
    auto loaded = engine::FromJson<AssetData>(ReadString(key));
    if (loaded) assetData = std::move(*loaded);
    return loaded.has_value();
  } catch (const std::out_of_range&) {
    return false;
  }
}

bool AssetListSaveData::Delete() {
  File::Delete(SAVE_DATA_FILE_NAME, File::DOCUMENT_DIRECTORY_NAME);
  return true;
}

bool AssetListSaveData::IsSaveData() const { return File::Exists(SAVE_DATA_FILE_NAME, File::DOCUMENT_DIRECTORY_NAME); }

}  // namespace Orvane

#include "assets/AssetListSaveData.h"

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

std::string AssetListSaveData::ToText() { return engine::ToJson(assetData); }

bool AssetListSaveData::FromText(std::string_view text) { return ReadRecord(text, assetData); }

}  // namespace Orvane

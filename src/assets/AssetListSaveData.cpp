/*
 * Keeps the asset record as JSON and answers whether a digest was already found unreadable.
 */
#include "assets/AssetListSaveData.h"

#include <algorithm>

namespace Orvane {

std::span<const engine::Field> AssetListSaveData::AssetData::Fields() {
  static const engine::Field fields[] = {
      FIELD_NAMED(AssetData, assetRevision, "revision"), FIELD_NAMED(AssetData, versionCode, "version"),
      FIELD_NAMED(AssetData, updateTime, "time"), FIELD_NAMED(AssetData, downloadAssetRevision, "downloadRevision"),
      FIELD_NAMED(AssetData, assetRepair, "repair"), FIELD(AssetData, unreadable)};
  return fields;
}

bool AssetListSaveData::Init() {
  // The new record takes its repair marks from the old one; every other field falls back to its
  // default.
  assetData = {.assetRepair = assetData.assetRepair};
  return true;
}

void AssetListSaveData::AddUnreadable(const std::vector<std::string>& hashValues) {
  // With nothing new, or an empty list, there is no save. One new digest appends the whole list,
  // so known ones may repeat.
  if (std::ranges::all_of(hashValues, [this](const std::string& hashValue) { return IsUnreadable(hashValue); })) return;
  assetData.unreadable.insert(assetData.unreadable.end(), hashValues.begin(), hashValues.end());
  Save(true);
}

bool AssetListSaveData::IsUnreadable(std::string_view hashValue) const {
  // Some count only until something new is published.
  const std::string ofRevision = std::string(hashValue) + "@" + assetData.assetRevision;
  // A plain "abcd" counts under every revision, "abcd@12" only while assetRevision is "12".
  return std::ranges::any_of(assetData.unreadable, [&](const std::string& each) { return each == hashValue || each == ofRevision; });
}

std::string AssetListSaveData::ToText() { return engine::ToJson(assetData); }

bool AssetListSaveData::FromText(std::string_view text) { return ReadRecord(text, assetData); }

}  // namespace Orvane

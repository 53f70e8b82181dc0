#pragma once

#include "player/JsonSaveData.h"

#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

/// Remembers across launches which asset files are on the device.
class AssetListSaveData : public JsonSaveData {
 public:
  static constexpr std::string_view SAVE_DATA_FILE_NAME = "mum7i6yjnil3xjbu";

  struct AssetData {
    /// The revision of the last list that was stored.
    std::string assetRevision;
    /// The build that wrote the file.
    std::string versionCode;
    /// When the last list came, in Unix seconds.
    int64_t updateTime = 0;
    /// Every file of this revision is on the device.
    std::string downloadAssetRevision;
    /// A bit for each repair mark.
    int32_t assetRepair = 0;
    /// Digests of files that this build could not read, though they came as they were published.
    std::vector<std::string> unreadable;

    static std::span<const engine::Field> Fields();
  };

  enum class RepairFlag : int32_t { IssueRankingRemoveExcels_1_0_5 = 1 };

  AssetListSaveData() : JsonSaveData(SAVE_DATA_FILE_NAME) {}

  /// The repair marks stay.
  bool Init() override;

  void SetRepairFlag(RepairFlag flag) { assetData.assetRepair |= Bit(flag); }
  void ResetRepairFlag(RepairFlag flag) { assetData.assetRepair &= ~Bit(flag); }
  bool IsRepairFlag(RepairFlag flag) const { return (assetData.assetRepair & Bit(flag)) != 0; }

  void AddUnreadable(const std::vector<std::string>& hashValues);
  /// Fetching it again would not help: what the game has brought along takes its place until another one is published.
  bool IsUnreadable(std::string_view hashValue) const;

  AssetData assetData;

 protected:
  std::string ToText() override;
  bool FromText(std::string_view text) override;

 private:
  static constexpr int32_t Bit(RepairFlag flag) { return static_cast<int32_t>(1u << (static_cast<uint32_t>(flag) & 31)); }
};

}  // namespace Orvane

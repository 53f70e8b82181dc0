#pragma once

#include "framework/DefineTypes.h"

#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

using Define::AssetGroup;

/// One downloadable file as the asset list names it.
struct AssetInfo {
  /// Below the cache root: the group's folder, hashed names, the extension.
  std::string fileName;
  /// MD5 of the whole file.
  std::string hashValue;
  int64_t lastUpdatedAt = 0;  // Unix seconds
  /// 0 when the list gives none: the digest alone decides then.
  int64_t fileSize = 0;
  AssetGroup group = AssetGroup::Unknown;

  /// The first folder of a file's name tells its group.
  static AssetGroup GroupOf(std::string_view fileName);
};

using AssetInfoList = std::vector<AssetInfo>;

struct AssetList {
  /// The name by which the server knows the list of a build.
  static std::string GetFileName(std::string_view version);
};

}  // namespace Orvane

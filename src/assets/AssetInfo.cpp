/*
 * Tells an asset group from a file name's leading folder and makes the list name for a build.
 */
#include "assets/AssetInfo.h"

#include "assets/AssetFile.h"
#include "engine/Text.h"

namespace Orvane {

AssetGroup AssetInfo::GroupOf(std::string_view fileName) {
  // Both arrays are read with one index, so the order here must stay that of
  // AssetFile::GROUP_DIRECTORIES.
  constexpr AssetGroup groups[] = {AssetGroup::Necessary, AssetGroup::General, AssetGroup::Expansion, AssetGroup::Prioritize};
  for (size_t i = 0; i < std::size(groups); ++i)
    if (fileName.starts_with(AssetFile::GROUP_DIRECTORIES[i])) return groups[i];
  return AssetGroup::Unknown;
}

std::string AssetList::GetFileName(std::string_view version) {
  return version.empty() ? "assetlist_android" : "assetlist_android_" + engine::Replace(version, ".", "_");
}

}  // namespace Orvane

#pragma once

#include <cstdint>
#include <string>

namespace Orvane {

/// Turns a folder of content into what the game downloads: a wrapped bundle for each resource and the asset list.
class AssetPacker {
 public:
  struct Options {
    /// The version of the build that will ask: part of the list's name and of the files' address.
    std::string assetVersion;
    std::string baseURL;
    /// When the list was made, in Unix seconds.
    int64_t time = 0;
  };

  /// Files that differ only in their ending are one resource. The folders "Necessaries", "Generals", "Expansions" and
  /// "Prioritizes" at the top sort the resources into groups; what lies outside them is necessary. Sounds stay as they
  /// are, but the sound files that a sheet names go into its ".awb". Answers the number of listed files; throws
  /// std::runtime_error when something cannot be found, read or written.
  static int32_t Pack(std::string from, std::string to, const Options& options);
};

}  // namespace Orvane

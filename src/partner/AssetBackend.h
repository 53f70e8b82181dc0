#pragma once

#include "partner/Future.h"

namespace KvSystem {

/// What the asset road asks of the backend. The backend's client sets both questions when it starts; until then they
/// fail.
struct AssetBackend {
  struct BaseUrlReply {
    std::string BaseUrl;
    std::string AssetVersion;
  };
  struct AssetFile {
    std::string File;
    std::string HashValue;
    int64_t LastUpdatedAt = 0;  ///< Unix seconds
  };
  struct AssetListReply {
    std::string BaseUrl;
    std::vector<AssetFile> Files;
    std::string AssetVersion;
    std::string MasterVersion;
    int64_t ServerTime = 0;
  };

  enum class Manner : int32_t {
    Foreground,  ///< through the game's request queue, with its loading icon, retries and error dialogs
    Background,  ///< fails silently
  };

  std::function<IFuture<BaseUrlReply>()> AskAssetBaseUrl;
  std::function<IFuture<AssetListReply>(const std::string& name, Manner manner)> AskAssetList;

  /// The one of this world.
  static AssetBackend& GetInstance();

  IFuture<BaseUrlReply> GetAssetBaseUrl() const;
  IFuture<AssetListReply> GetAssetList(const std::string& name, Manner manner = Manner::Background) const;
};

namespace Tallisk {

/// Learns where the backend's static assets lie.
class StaticAssets {
 public:
  /// The one of this world.
  static StaticAssets& Default();

  IFuture<Empty> Initialize(const std::string& runtimePlatform);
  /// Drops the last part of the path.
  static std::string ParseBaseUrl(std::string baseUrl);

  /// Empty until it is known.
  std::string BaseUrl;
};

}  // namespace Tallisk
}  // namespace KvSystem

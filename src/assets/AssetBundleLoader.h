#pragma once

#include "engine/AssetBundle.h"
#include "engine/Scene.h"

namespace Orvane::AssetBundle {

/// Something that several users hold. The last to let go releases it.
class Resource : public std::enable_shared_from_this<Resource> {
 public:
  virtual ~Resource() = default;
  void AddRef() { ++m_refCnt; }
  void SubRef() {
    if (m_refCnt-- == 1) Release();
  }
  bool isValid() const { return m_refCnt > 0; }
  virtual void Release() = 0;

  /// One more user for the length of a block.
  class SafeScope {
   public:
    explicit SafeScope(std::shared_ptr<Resource> resource) : m_resource(std::move(resource)) {
      if (m_resource) m_resource->AddRef();
    }
    SafeScope(const SafeScope&) = delete;
    ~SafeScope() { Dispose(); }
    void Dispose() {
      if (const auto resource = std::exchange(m_resource, nullptr)) resource->SubRef();
    }

   private:
    std::shared_ptr<Resource> m_resource;
  };

 private:
  int32_t m_refCnt = 1;
};

/// One bundle under the path by which its users know it, and the assets loaded from it.
class AssetBundleObject : public Resource {
 public:
  explicit AssetBundleObject(std::string filePath) : filePath(std::move(filePath)) {}

  void AddAsset(std::shared_ptr<engine::Asset> asset) { m_assets.push_back(std::move(asset)); }
  std::shared_ptr<engine::Asset> GetAsset(std::string_view name) const;
  int32_t count() const { return static_cast<int32_t>(m_assets.size()); }
  void Release() override;

  const std::string filePath;
  std::shared_ptr<engine::AssetBundle> assetBundle;
  int32_t delayFrameCount = 2;

 private:
  std::vector<std::shared_ptr<engine::Asset>> m_assets;
};

using AssetBundleResource = std::shared_ptr<AssetBundleObject>;

/// A load over some frames.
template <class Result>
struct LoadRequest {
  bool isDone = false;
  /// Empty until it is done, and when there was nothing to load.
  Result result{};
  float progress() const { return isDone ? 1 : 0; }
};

struct AssetBundleLoadRequest : LoadRequest<AssetBundleResource> {
  /// Null again once the bundle has gone.
  AssetBundleResource assetBundleResource() const { return result && result->assetBundle ? result : nullptr; }
};
struct AssetLoadRequest : LoadRequest<std::shared_ptr<engine::Asset>> {
  std::string assetName;
  const std::shared_ptr<engine::Asset>& asset() const { return result; }
};
struct AssetMultiLoadRequest : LoadRequest<std::vector<std::shared_ptr<engine::Asset>>> {
  std::vector<std::string> assetNames;
  /// One for each name, null for those that could not be loaded.
  const std::vector<std::shared_ptr<engine::Asset>>& assets() const { return result; }
};

/// Loads bundles from files, bytes and streams, once for each path. Every further load of a path adds a user, every
/// `Unload` takes one away two frames later; with the last the bundle goes, and everything loaded from it.
class AssetBundleLoader : public engine::Component {
 public:
  DECLARE_CLASS()

  static constexpr int32_t DefaultDelayFrameCount = 2;
  using Stream = std::unique_ptr<engine::ReadStream>;

  /// Null while no scene object has it.
  static AssetBundleLoader* Instance();

  AssetBundleResource LoadFromFile(const std::string& filePath, uint32_t crc = 0, uint64_t offset = 0);
  AssetBundleResource LoadFromBinary(const std::string& filePath, std::vector<uint8_t> binary, uint32_t crc = 0);
  AssetBundleResource LoadFromStream(const std::string& filePath, Stream stream, uint32_t crc = 0);
  std::shared_ptr<AssetBundleLoadRequest> LoadFromFileAsync(const std::string& filePath, uint32_t crc = 0, uint64_t offset = 0);
  std::shared_ptr<AssetBundleLoadRequest> LoadFromBinaryAsync(const std::string& filePath, std::vector<uint8_t> binary,
                                                              uint32_t crc = 0);
  std::shared_ptr<AssetBundleLoadRequest> LoadFromStreamAsync(const std::string& filePath, Stream stream, uint32_t crc = 0);

  std::shared_ptr<engine::Asset> LoadAsset(const AssetBundleResource& resource, const std::string& assetName);
  std::shared_ptr<AssetLoadRequest> LoadAssetAsync(const AssetBundleResource& resource, const std::string& assetName);
  std::vector<std::shared_ptr<engine::Asset>> LoadAllAssets(const AssetBundleResource& resource);
  std::shared_ptr<AssetMultiLoadRequest> LoadAllAssetsAsync(const AssetBundleResource& resource);

  void Unload(const AssetBundleResource& resource);

  void HandleAwake() override;
  void HandleLate() override;
  void HandleDestroy() override;

 private:
  friend class AssetBundleObject;
  using Open = std::function<std::shared_ptr<engine::AssetBundle>()>;
  struct BundleLoad {
    std::string filePath;
    std::shared_ptr<AssetBundleLoadRequest> request;
    AssetBundleResource object;
  };

  AssetBundleResource FindLoaded(std::string_view filePath) const;
  bool IsLoaded(const AssetBundleResource& resource) const;
  AssetBundleResource Load(const std::string& filePath, const Open& open);
  std::shared_ptr<AssetBundleLoadRequest> LoadAsync(const std::string& filePath, const Open& open);
  static std::vector<std::string> AssetNamesOf(const AssetBundleObject& object);
  engine::Routine ExecAssetBundleLoad(std::shared_ptr<AssetBundleLoadRequest> request, AssetBundleResource object,
                                      std::shared_ptr<engine::AssetBundle> bundle);
  /// Finishes the request with what `load` brings in a later frame.
  template <class Request>
  engine::Routine ExecAssetLoad(std::shared_ptr<Request> request, AssetBundleResource object, std::function<void()> load);

  std::vector<BundleLoad> m_assetBundleLoadExecList;
  std::vector<AssetBundleResource> m_assetBundleLoaded;
  std::vector<AssetBundleResource> m_assetBundleUnloads;
};

}  // namespace Orvane::AssetBundle

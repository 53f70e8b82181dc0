#pragma once

#include "partner/AssetBundleCrypter.h"
#include "partner/AssetBundleDownloader.h"
#include "partner/AssetBundleReference.h"

namespace KvSystem::AssetBundle {

using BundleReference = std::shared_ptr<AssetBundleReference>;

/// Every bundle that is open or opening. Main thread only, as all of loading.
class GlobalLoadingContext : public IDisposable, public std::enable_shared_from_this<GlobalLoadingContext> {
 public:
  bool ContainsLoadedReference(const std::string& name) const { return f_assetBundleDictionary.contains(name); }
  BundleReference GetReference(const std::string& name) const { return f_assetBundleDictionary.at(name); }
  /// The context's own, or the global one, or null; a released one counts as none.
  BundleReference ReferenceFor(const class LoadingContext& context, const std::string& name) const;
  void AddReference(const std::string& name, const BundleReference& reference);
  void DeleteReferenceFromPath(const std::string& name);
  /// Releases what nobody holds: failed bundles, and those let go while they were opening.
  void ClearDustReferences();
  void Dispose() override;

 private:
  std::map<std::string, BundleReference> f_assetBundleDictionary;
};

/// Holds the bundles that one caller's loads have opened until the caller disposes it and its last load has ended.
class LoadingContext : public IDisposable {
 public:
  ~LoadingContext() override { DisposeImmidiate(); }

  bool HasAssetBundleFor(const std::string& name) const { return f_assetBundleDictionary.contains(name); }
  BundleReference For(const std::string& name) const { return f_assetBundleDictionary.at(name); }
  std::shared_ptr<engine::AssetBundle> AssetBundleFor(const std::string& name) const { return For(name)->AssetBundle; }
  AssetBundleReference::Statuses StatusFor(const std::string& name) const { return For(name)->Status; }
  /// A bundle is held once, however often it is added.
  void AddReference(const std::string& name, const BundleReference& reference);
  bool RemoveReference(const BundleReference& reference);
  bool HasProgress() const;

  void IncrementLoadingCount();
  void DecrementLoadingCount();
  int32_t LoadingCount() const { return f_loadingCount; }
  bool ShouldDispose() const { return f_disposeRequested && f_loadingCount == 0; }
  bool IsDisposeRequested() const { return f_disposeRequested; }
  bool IsDisposed() const { return f_disposed; }
  void Dispose() override;
  void DisposeImmidiate();

 private:
  std::map<std::string, BundleReference> f_assetBundleDictionary;
  int32_t f_loadingCount = 0;
  bool f_disposeRequested = false;
  bool f_disposed = false;
};

using Context = std::shared_ptr<LoadingContext>;

/// Loads assets by their entry paths. The asynchronous forms fail with a KvSystemException, the others answer null.
class IAssetLoader {
 public:
  using Accepts = engine::AssetBundle::Accepts;
  template <class T> using Asset = std::shared_ptr<T>;

  virtual ~IAssetLoader() = default;

  template <class T> Asset<T> Load(const std::string& path, const Context& context) {
    return std::dynamic_pointer_cast<T>(LoadAccepted(path, context, Is<T>));
  }
  /// Every asset of the bundle whose path begins with `path`.
  template <class T> std::vector<Asset<T>> LoadAll(const std::string& path, const Context& context) {
    std::vector<Asset<T>> assets;
    for (const auto& asset : LoadAllAccepted(path, context, Is<T>)) assets.push_back(std::dynamic_pointer_cast<T>(asset));
    return assets;
  }
  template <class T> IFuture<Asset<T>> LoadAsync(const std::string& path, const Context& context) {
    return Typed<T>(LoadAcceptedAsync(path, context, Is<T>, false));
  }
  /// A bundle that is not open yet is downloaded into memory only.
  template <class T> IFuture<Asset<T>> TemporaryFetchAndLoadAsync(const std::string& path, const Context& context) {
    return Typed<T>(LoadAcceptedAsync(path, context, Is<T>, true));
  }
  /// The bundle is stored first when it is missing.
  template <class T> IFuture<Asset<T>> FetchAndLoadAsync(const std::string& path, const Context& context) {
    return Typed<T>(FetchAndLoadAcceptedAsync(path, context, Is<T>));
  }

  virtual void ClearDustReferences() = 0;
  virtual std::vector<std::string> GetChildEntryPathes(const std::string& rootPath) = 0;
  /// Nothing for a path that no bundle holds.
  virtual std::optional<std::string> GetAssetBundleChecksum(const std::string& path) = 0;

 protected:
  using AnyAsset = std::shared_ptr<engine::Asset>;
  virtual AnyAsset LoadAccepted(const std::string& path, const Context& context, const Accepts& accepts) = 0;
  virtual std::vector<AnyAsset> LoadAllAccepted(const std::string& path, const Context& context, const Accepts& accepts) = 0;
  virtual IFuture<AnyAsset> LoadAcceptedAsync(const std::string& path, const Context& context, const Accepts& accepts,
                                              bool temporary) = 0;
  virtual IFuture<AnyAsset> FetchAndLoadAcceptedAsync(const std::string& path, const Context& context,
                                                      const Accepts& accepts) = 0;

 private:
  template <class T> static bool Is(const AnyAsset& asset) { return std::dynamic_pointer_cast<T>(asset) != nullptr; }
  template <class T> static IFuture<Asset<T>> Typed(const IFuture<AnyAsset>& loaded) {
    return Futures::Select(loaded, [](const IFuture<AnyAsset>& asset) { return std::dynamic_pointer_cast<T>(asset->Result()); });
  }
};

/// Loads from the bundles of a storage, each opened once however many callers use it. Hold it by std::make_shared.
class AssetLoader : public IAssetLoader, public std::enable_shared_from_this<AssetLoader> {
 public:
  AssetLoader(std::shared_ptr<AssetBundleIndex> index, std::shared_ptr<IAssetBundleStorage> storage,
              std::shared_ptr<AssetBundleDownloader> downloader, std::shared_ptr<IDecrypter> decrypter);

  void ClearDustReferences() override { f_globalContext->ClearDustReferences(); }
  std::vector<std::string> GetChildEntryPathes(const std::string& rootPath) override {
    return f_index ? f_index->GetChildEntryPathes(rootPath) : std::vector<std::string>();
  }
  std::optional<std::string> GetAssetBundleChecksum(const std::string& path) override;

 protected:
  AnyAsset LoadAccepted(const std::string& path, const Context& context, const Accepts& accepts) override;
  std::vector<AnyAsset> LoadAllAccepted(const std::string& path, const Context& context, const Accepts& accepts) override;
  IFuture<AnyAsset> LoadAcceptedAsync(const std::string& path, const Context& context, const Accepts& accepts,
                                      bool temporary) override;
  IFuture<AnyAsset> FetchAndLoadAcceptedAsync(const std::string& path, const Context& context, const Accepts& accepts) override;

 private:
  using Bundle = std::shared_ptr<engine::AssetBundle>;

  /// Null for a path that no bundle holds, and without an index.
  const AssetBundleInfo* InfoFor(const std::string& path) const {
    return f_index ? f_index->GetParentAssetBundleInfo(path) : nullptr;
  }
  static bool IsPlain(const AssetBundleInfo& info) {
    return info.encryptionMode == EncryptionModes::None && !info.isAssetCompressed;
  }
  std::shared_ptr<Bytes> ToLoadableBytes(Bytes bytes, EncryptionModes mode) const;

  Bundle ObtainBundle(const AssetBundleInfo& info, LoadingContext& context);
  IFuture<Bundle> ObtainBundleAsync(const AssetBundleInfo& info, const Context& context, bool temporary);
  IFuture<Bundle> OpenStoredBundle(const AssetBundleInfo& info);
  IFuture<Bundle> OpenDownloadedBundle(const AssetBundleInfo& info);
  IFuture<AnyAsset> ExtractAsset(const Bundle& bundle, const AssetBundleInfo& info, const std::string& path,
                                 const Context& context, const Accepts& accepts);

  std::shared_ptr<AssetBundleLoadQueue> f_assetbundleLoadQueue;
  std::shared_ptr<GlobalLoadingContext> f_globalContext;
  std::shared_ptr<AssetBundleIndex> f_index;
  std::shared_ptr<IAssetBundleStorage> f_storage;
  std::shared_ptr<AssetBundleDownloader> f_downloader;
  std::shared_ptr<IDecrypter> f_decrypter;
  Bytes f_fullKey;
  uint8_t f_simpleKey;
};

}  // namespace KvSystem::AssetBundle

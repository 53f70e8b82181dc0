#pragma once

#include "assets/AssetBundleStorageEx.h"
#include "partner/HttpDownloadAgent.h"

namespace Orvane {

using KvSystem::AssetBundle::AssetBundleInfo;
using KvSystem::AssetBundle::AssetProgress;

/// Downloads a set of asset files into the cache, smallest first within each group, so that the count climbs steadily.
/// Hold it by std::make_shared.
class AssetBundleDownloadAgent : public KvSystem::AssetBundle::IHttpDownloadAgent {
 public:
  using Empty = KvSystem::Empty;
  using Storage = std::shared_ptr<AssetBundleStorageEx>;
  using Source = std::shared_ptr<KvSystem::AssetBundle::IAssetBundleSource>;
  using CallbackMethod = std::function<void(const std::string& fileName)>;

  class DownloadAndSaveWorkers : public KvSystem::FutureQueueBase2<KvSystem::AssetBundle::DownloadArgument, Empty> {
   public:
    using Argument = KvSystem::AssetBundle::DownloadArgument;

    DownloadAndSaveWorkers(Source source, Storage storage, int workerCount);
    KvSystem::IFuture<Empty> Process(const Argument& argument) override;
    std::string Description(const Argument& argument, const KvSystem::Future<Empty>& future) override;

    /// Name to digest of everything saved by these workers.
    const std::unordered_map<std::string, std::string>& GetDonwloadFileDictionary() const { return f_donwloadFileDictionary; }
    void SetCallback(CallbackMethod callback) { f_onSuccessCallback = std::move(callback); }

   private:
    KvSystem::IFuture<Empty> DownloadAndSaveAssetBundle(const AssetBundleInfo& info,
                                                        std::shared_ptr<KvSystem::IReporter<float>> notifier);
    void OnDonwloadSuccess(const AssetBundleInfo& entry, AssetProgress* assetProgress);

    Source f_source;
    Storage f_storage;
    std::unordered_map<std::string, std::string> f_donwloadFileDictionary;
    CallbackMethod f_onSuccessCallback;
  };

  AssetBundleDownloadAgent(Source source, Storage storage) : f_source(std::move(source)), f_storage(std::move(storage)) {}

  KvSystem::IFuture<KvSystem::ByteArray> Download(std::string bundleUrl,
                                                  std::shared_ptr<KvSystem::IReporter<float>> progress) override;
  /// The first file that fails ends the set.
  KvSystem::IFuture<Empty> DownloadAndSaveAssetBundles(const std::vector<AssetBundleInfo>& entries,
                                                       std::shared_ptr<AssetProgress> assetProgress) override;
  /// Called once for each file saved. Without workers there is nothing to call it.
  void SetCallback(CallbackMethod callback);
  std::unordered_map<std::string, std::string> GetDownloadFileList() const;
  /// Nothing more arrives, not even what is under way.
  void Dispose() {
    if (f_workers) f_workers->Dispose();
  }

 private:
  static std::vector<AssetBundleInfo> InDownloadOrder(const std::vector<AssetBundleInfo>& entries);

  Source f_source;
  Storage f_storage;
  std::shared_ptr<DownloadAndSaveWorkers> f_workers;
};

}  // namespace Orvane

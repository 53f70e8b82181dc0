#pragma once

#include "partner/AssetBundleStorage.h"
#include "partner/AssetProgress.h"
#include "partner/FutureQueue.h"

namespace KvSystem::AssetBundle {

/// Makes every failure of a download read "WWW Timeout File: " and the address.
IFuture<ByteArray> WithAddress(const IFuture<ByteArray>& download, const std::string& url);

/// What a time-out limits: the whole download, or how long nothing more arrives.
enum class TimeoutKind { Total, Stall };

/// The body of a GET, with the address in its failures.
IFuture<ByteArray> DownloadBytes(const std::string& url, TimeoutKind kind, float timeoutSeconds,
                                 std::shared_ptr<IReporter<float>> progress);

/// One file of a run and where its progress is counted.
struct DownloadArgument {
  AssetBundleInfo Info;
  std::shared_ptr<IReporter<float>> Reporter;
  std::shared_ptr<AssetProgress> Progress;
};

/// Fetches single files into memory, or lists of bundles into the storage. Hold it by std::make_shared.
class HttpDownloadAgent : public IHttpDownloadAgent {
 public:
  class DownloadAndSaveWorkers : public FutureQueueBase<DownloadArgument, Empty> {
   public:
    DownloadAndSaveWorkers(std::shared_ptr<IAssetBundleSource> source, std::shared_ptr<IAssetBundleStorage> storage,
                           IExecuter& executer, int workerCount)
        : FutureQueueBase(executer, workerCount), f_source(std::move(source)), f_storage(std::move(storage)) {}

    IFuture<Empty> Process(const DownloadArgument& argument) override;
    std::string Description(const DownloadArgument& argument, const Future<Empty>& future) override;
    IFuture<Empty> DownloadAndSaveAssetBundle(const AssetBundleInfo& info, std::shared_ptr<IReporter<float>> notifier);

   private:
    static void OnDonwloadSuccess(const AssetBundleInfo& entry, AssetProgress* assetProgress);

    std::shared_ptr<IAssetBundleSource> f_source;
    std::shared_ptr<IAssetBundleStorage> f_storage;
  };

  HttpDownloadAgent(std::shared_ptr<IAssetBundleSource> source, std::shared_ptr<IAssetBundleStorage> storage)
      : f_source(std::move(source)), f_storage(std::move(storage)) {}

  IFuture<ByteArray> Download(std::string url, std::shared_ptr<IReporter<float>> progress) override;
  /// Several at a time in a local network, otherwise one after the other.
  IFuture<Empty> DownloadAndSaveAssetBundles(const std::vector<AssetBundleInfo>& entries,
                                             std::shared_ptr<AssetProgress> assetProgress) override;

 private:
  std::shared_ptr<IAssetBundleSource> f_source;
  std::shared_ptr<IAssetBundleStorage> f_storage;
  std::shared_ptr<DownloadAndSaveWorkers> f_workers;
};

}  // namespace KvSystem::AssetBundle

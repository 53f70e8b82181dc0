#pragma once

#include "engine/Wrap.h"
#include "partner/AssetBundleIndex.h"
#include "partner/WwwBytesFuture.h"

#include <atomic>
#include <optional>

namespace KvSystem::AssetBundle {

enum class AssetProgressStatus : int32_t {
  Start,
  TalliskRequest,
  IndexDownloading,
  IndexLoading,
  AssetListing,
  AssetDownloading,
  AssetDictCreating,
  DisusedAssetListing,
  DisusedAssetDeleting,
  Done,
};

/// The bytes of one run. Progress follows what has been saved, not what has arrived.
class DownloadByteCounter {
 public:
  void SetTotalBytes(uint64_t bytes) { f_totalBytes = bytes; }
  void AddDownloadedBytes(uint64_t bytes) { f_downloadedBytes += bytes; }
  void AddSavedBytes(uint64_t bytes) { f_savedBytes += bytes; }

  uint64_t TotalBytes() const { return f_totalBytes.value_or(0); }
  uint64_t DownloadedBytes() const { return f_downloadedBytes; }
  uint64_t SavedBytes() const { return f_savedBytes; }
  float Progress() const {
    if (!f_totalBytes) return 0;
    return *f_totalBytes == 0 ? 1 : static_cast<float>(static_cast<double>(f_savedBytes) / static_cast<double>(*f_totalBytes));
  }

 private:
  std::optional<uint64_t> f_totalBytes;
  uint64_t f_downloadedBytes = 0;
  uint64_t f_savedBytes = 0;
};

/// One download run: the road fills it, its owner reads it. Main thread only, but for the status: the end of an update
/// runs on a worker.
struct AssetProgress {
  std::atomic<KvSystem::AssetBundle::AssetProgressStatus> AssetProgressStatus = KvSystem::AssetBundle::AssetProgressStatus::Start;
  int32_t CurrentDownloadingAssetPriority = 0;
  /// Shared, since a file that still arrives may outlive the record.
  const std::shared_ptr<KvSystem::AssetBundle::DownloadByteCounter> DownloadByteCounter =
      std::make_shared<KvSystem::AssetBundle::DownloadByteCounter>();
  std::string DownloadUrl;
  std::string AssetVersion;
  int32_t TotalAssetBundleCount = 0;
  int32_t DownloadedAssetBundleCount = 0;
  int32_t SavedAssetBundleCount = 0;

  void SetAssetUrlAndVersion(std::string url, std::string version) {
    DownloadUrl = std::move(url);
    AssetVersion = std::move(version);
  }

  float DownloadProgress() const { return DownloadByteCounter->Progress(); }
  uint64_t TotalBytes() const { return DownloadByteCounter->TotalBytes(); }
  uint64_t DownloadedBytes() const { return DownloadByteCounter->DownloadedBytes(); }
  uint64_t SavedBytes() const { return DownloadByteCounter->SavedBytes(); }
  bool IsProgressing() const { return TotalBytes() != 0; }
};

/// For those who only watch a run.
using IAssetProgress = const AssetProgress;

/// Turns the received fraction of one file into bytes of the run. Bytes once counted are never taken back.
class DownloadProgress : public IReporter<float> {
 public:
  DownloadProgress(std::shared_ptr<DownloadByteCounter> counter, int32_t size) : f_counter(std::move(counter)), f_size(size) {}

  void Report(float value) override {
    const int32_t delta = engine::Wrap::To<int32_t>(static_cast<float>(f_size) * value) - f_addedBytes;
    if (delta < 1) return;
    f_counter->AddDownloadedBytes(static_cast<uint64_t>(delta));
    f_addedBytes += delta;
  }

 private:
  std::shared_ptr<DownloadByteCounter> f_counter;
  int32_t f_size;
  int32_t f_addedBytes = 0;
};

/// Fetches files, and stores those that belong to a list of bundles.
class IHttpDownloadAgent {
 public:
  virtual ~IHttpDownloadAgent() = default;
  virtual IFuture<ByteArray> Download(std::string url, std::shared_ptr<IReporter<float>> progress) = 0;
  virtual IFuture<Empty> DownloadAndSaveAssetBundles(const std::vector<AssetBundleInfo>& entries,
                                                     std::shared_ptr<AssetProgress> assetProgress) = 0;
};

}  // namespace KvSystem::AssetBundle

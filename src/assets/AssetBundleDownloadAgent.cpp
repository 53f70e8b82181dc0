/*
 * Fetches the bundles that the storage lacks and stores them through a queue of workers.
 * DownloadAndSaveAssetBundles sorts the entries and queues them; for each one Process downloads,
 * stores and then counts it in the progress. Download merely hands over the bytes and stores
 * nothing. The workers come into being with the first DownloadAndSaveAssetBundles, so SetCallback
 * takes effect only after it, and GetDownloadFileList is empty until then.
 */
#include "assets/AssetBundleDownloadAgent.h"

#include "partner/AssetBundleSetting.h"
#include "partner/CoroutineExecuter.h"
#include "partner/DeviceInfo.h"
#include "partner/ParallelFuture.h"
#include "partner/WwwBytesFuture.h"

namespace Orvane {

using namespace KvSystem;
using KvSystem::AssetBundle::AssetBundleIndexInfo;

namespace {
constexpr int32_t DOWNLOAD_TIMEOUT = 120;  // seconds

/// Into a buffer that the pool lends out, without what lies there behind the body.
IFuture<ByteArray> Fetch(const std::string& url, std::shared_ptr<IReporter<float>> progress) {
  auto download = std::make_shared<WwwBytesFuture2>(url, engine::TimeSpan::FromSeconds(DOWNLOAD_TIMEOUT), std::move(progress));
  download->IgnoreTimeoutWhenDataReceived = true;
  return KvSystem::AssetBundle::WithAddress(download->Start(), url);
}
}  // namespace

IFuture<ByteArray> AssetBundleDownloadAgent::Download(std::string bundleUrl, std::shared_ptr<IReporter<float>> progress) {
  return Fetch(bundleUrl, std::move(progress));
}

// Groups keep the order in which they first appear; within one, the smallest file comes first and
// equal sizes stay as listed. A5, A2, B1 becomes A2, A5, B1. It counts on the entries of a group
// standing together, because every start of a run gathers the whole group.
std::vector<AssetBundleInfo> AssetBundleDownloadAgent::InDownloadOrder(const std::vector<AssetBundleInfo>& entries) {
  std::vector<AssetBundleInfo> ordered;
  for (size_t i = 0; i < entries.size(); ++i) {
    if (i > 0 && entries[i].group == entries[i - 1].group) continue;
    // An index rather than an iterator, which would become invalid when the vector grows. Sorting
    // from here on leaves the earlier groups alone.
    const auto first = static_cast<std::ptrdiff_t>(ordered.size());
    std::copy_if(entries.begin(), entries.end(), std::back_inserter(ordered),
                 [&](const AssetBundleInfo& entry) { return entry.group == entries[i].group; });
    std::stable_sort(ordered.begin() + first, ordered.end(),
                     [](const AssetBundleInfo& a, const AssetBundleInfo& b) { return a.size < b.size; });
  }
  return ordered;
}

IFuture<Empty> AssetBundleDownloadAgent::DownloadAndSaveAssetBundles(const std::vector<AssetBundleInfo>& entries,
                                                                     std::shared_ptr<AssetProgress> assetProgress) {
  // Made once and kept for later calls, so the number of workers is settled by the first one.
  if (!f_workers)
    f_workers = std::make_shared<DownloadAndSaveWorkers>(
        f_source, f_storage, DeviceInfo::IsLowSpecDevice() ? 1 : AssetBundleIndexInfo::WWWParallelDownloadThreshold);
  f_workers->ResetQueue();
  std::vector<IFuture<Empty>> downloads;
  for (AssetBundleInfo& entry : InDownloadOrder(entries)) {
    // What is stored already takes no place in the queue and adds nothing to the progress here.
    if (f_storage->HasFor(entry.name, entry.checksum)) continue;
    // The size is read here, before the entry is moved into the queue below.
    auto reporter = assetProgress
        ? std::make_shared<KvSystem::AssetBundle::DownloadProgress>(assetProgress->DownloadByteCounter, entry.size) : nullptr;
    downloads.push_back(f_workers->Enqueue({std::move(entry), std::move(reporter), assetProgress}));
  }
  return Futures::Parallel(downloads);
}

void AssetBundleDownloadAgent::SetCallback(CallbackMethod callback) {
  if (f_workers) f_workers->SetCallback(std::move(callback));
}

std::unordered_map<std::string, std::string> AssetBundleDownloadAgent::GetDownloadFileList() const {
  return f_workers ? f_workers->GetDonwloadFileDictionary() : std::unordered_map<std::string, std::string>();
}

AssetBundleDownloadAgent::DownloadAndSaveWorkers::DownloadAndSaveWorkers(Source source, Storage storage, int workerCount)
    : FutureQueueBase2(CoroutineExecuter::Instance(), workerCount), f_source(std::move(source)), f_storage(std::move(storage)) {}

IFuture<Empty> AssetBundleDownloadAgent::DownloadAndSaveWorkers::Process(const Argument& argument) {
  // A second entry of the same name finds its file stored.
  if (f_storage->HasFor(argument.Info.name, argument.Info.checksum)) return Futures::Return(Empty::Default);
  // The continuation may run long after this call returns. It holds the workers alive through self
  // and has its own copy of the argument.
  const auto self = std::static_pointer_cast<DownloadAndSaveWorkers>(shared_from_this());
  // RanToCompletion keeps a failed download or a failed store out of the counts and away from the
  // callback.
  return Futures::Do(DownloadAndSaveAssetBundle(argument.Info, argument.Reporter), [self, argument](const IFuture<Empty>&) {
    self->OnDonwloadSuccess(argument.Info, argument.Progress.get());
  }, FutureStatus::RanToCompletion);
}

std::string AssetBundleDownloadAgent::DownloadAndSaveWorkers::Description(const Argument& argument, const Future<Empty>&) {
  return "{Type=" + ShortTypeName(typeid(*this)) +
         ", Url=" + KvSystem::AssetBundle::WithoutUser(f_source->GetAssetUrl(argument.Info.name)) + "}";
}

IFuture<Empty> AssetBundleDownloadAgent::DownloadAndSaveWorkers::DownloadAndSaveAssetBundle(
    const AssetBundleInfo& info, std::shared_ptr<IReporter<float>> notifier) {
  using namespace KvSystem::AssetBundle;
  const std::string url = f_source->GetAssetUrl(info.name);
  // A buffer of the pool may be longer than the body, so it only serves where the list knows how long the file is.
  const bool sized = info.size > 0;
  const auto bytes =
      sized ? Fetch(url, std::move(notifier)) : DownloadBytes(url, TimeoutKind::Stall, DOWNLOAD_TIMEOUT, std::move(notifier));
  // Takes copies of the storage and the entry, since the reference to info need not last until the
  // bytes arrive. The length goes along because the buffer may be larger: of 4,096 bytes lent for
  // a file of 3,000, only 3,000 belong to it. -1 stands for a length that the list does not tell.
  return Futures::Next(bytes, [storage = f_storage, info, sized](const IFuture<ByteArray>& fetched) {
    return storage->StoreAsync(info.name, info.checksum, fetched->Result(), sized ? info.size : -1);
  });
}

void AssetBundleDownloadAgent::DownloadAndSaveWorkers::OnDonwloadSuccess(const AssetBundleInfo& entry,
                                                                         AssetProgress* assetProgress) {
  // The emplace both remembers the name and tells whether it is new, so a name counts once.
  // Without a progress object nothing is remembered and the callback stays silent.
  if (!assetProgress || !f_donwloadFileDictionary.emplace(entry.name, entry.hash).second) return;
  ++assetProgress->SavedAssetBundleCount;
  // A negative size counts as 0; cast as it is, -1 would add 18,446,744,073,709,551,615 bytes.
  assetProgress->DownloadByteCounter->AddSavedBytes(static_cast<uint64_t>(std::max(entry.size, 0)));
  // Comes last, so that whoever is called finds the counts already raised.
  if (f_onSuccessCallback) f_onSuccessCallback(entry.name);
}

}  // namespace Orvane

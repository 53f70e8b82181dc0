/*
 * Downloads files into memory, or lists of asset bundles into the storage. A single file is
 * fetched by a WwwBytesFuture, and its failures are rewritten to carry the address. A list goes
 * through one worker queue, where an entry not yet stored is fetched, checked for size and MD5 on
 * a pool thread and then stored. The caller's shared progress counts an entry once its future has
 * run to completion.
 */
#include "partner/HttpDownloadAgent.h"

#include "engine/Device.h"
#include "partner/AssetBundleSetting.h"
#include "partner/CoroutineExecuter.h"
#include "partner/DeviceInfo.h"
#include "partner/Executers.h"
#include "partner/ParallelFuture.h"
#include "partner/Viva.h"
#include "partner/WwwBytesFuture.h"

namespace KvSystem::AssetBundle {

// The handler ignores the exception it is given, so the new message tells nothing of the cause.
IFuture<ByteArray> WithAddress(const IFuture<ByteArray>& download, const std::string& url) {
  return Futures::Rethrow<std::exception>(download, [url](const std::exception&) {
    return KvSystemException("WWW Timeout File: " + WithoutUser(url), KvSystemErrorType::AssetBundleWWWError);
  });
}

IFuture<ByteArray> DownloadBytes(const std::string& url, TimeoutKind kind, float timeoutSeconds,
                                 std::shared_ptr<IReporter<float>> progress) {
  // The product is taken in double, since a float has only 24 bits of precision and would round
  // large tick counts.
  const auto timeout =
      engine::TimeSpan{engine::Wrap::To<int64_t>(static_cast<double>(timeoutSeconds) * engine::TimeSpan::TICKS_PER_SECOND)};
  auto download = std::make_shared<WwwBytesFuture>(url, timeout, std::move(progress));
  // Set before Start() so that the download begins with the right kind of limit.
  download->IgnoreTimeoutWhenDataReceived = kind == TimeoutKind::Stall;
  return WithAddress(download->Start(), url);
}

IFuture<ByteArray> HttpDownloadAgent::Download(std::string url, std::shared_ptr<IReporter<float>> progress) {
  return DownloadBytes(url, TimeoutKind::Stall, AssetBundleSetting::Settings().wwwTimeout, std::move(progress));
}

IFuture<Empty> HttpDownloadAgent::DownloadAndSaveAssetBundles(const std::vector<AssetBundleInfo>& entries,
                                                              std::shared_ptr<AssetProgress> assetProgress) {
  // The queue is made by the first call and kept, so a later change of network does not alter its
  // number of workers.
  if (!f_workers) {
    const bool slow = DeviceInfo::IsLowSpecDevice() || engine::Device::Current().network != engine::Device::Network::Local;
    f_workers = std::make_shared<DownloadAndSaveWorkers>(f_source, f_storage, CoroutineExecuter::Instance(),
                                                         slow ? 1 : AssetBundleIndexInfo::WWWParallelDownloadThreshold);
  }
  std::vector<IFuture<Empty>> jobs;
  for (const AssetBundleInfo& entry : entries) {
    // Without a progress object the reporter is null as well, and the download runs without one.
    auto reporter = assetProgress ? std::make_shared<DownloadProgress>(assetProgress->DownloadByteCounter, entry.size) : nullptr;
    jobs.push_back(f_workers->Enqueue({entry, std::move(reporter), assetProgress}));
  }
  return Futures::Parallel(jobs);
}

IFuture<Empty> HttpDownloadAgent::DownloadAndSaveWorkers::Process(const DownloadArgument& argument) {
  // RanToCompletion keeps failed and cancelled entries out of the counts. The argument is captured
  // by value, so its progress object lives until then.
  return Futures::Do(DownloadAndSaveAssetBundle(argument.Info, argument.Reporter), [argument](const IFuture<Empty>&) {
    OnDonwloadSuccess(argument.Info, argument.Progress.get());
  }, FutureStatus::RanToCompletion);
}

std::string HttpDownloadAgent::DownloadAndSaveWorkers::Description(const DownloadArgument& argument, const Future<Empty>&) {
  return "{Type=" + ShortTypeName(typeid(*this)) + ", Url=" + WithoutUser(f_source->GetAssetUrl(argument.Info.name)) + "}";
}

namespace {
/// Whatever stands between here and the server may answer in its place, a login page for one.
bool IsWhole(const AssetBundleInfo& info, std::span<const uint8_t> bundle) {
  // The size is compared first, so a reply of the wrong length costs no MD5.
  return std::ssize(bundle) == info.size && Zelkor::VIVA::ComputeMD5(bundle).ToString() == info.hash;
}
}  // namespace

IFuture<Empty> HttpDownloadAgent::DownloadAndSaveWorkers::DownloadAndSaveAssetBundle(const AssetBundleInfo& info,
                                                                                    std::shared_ptr<IReporter<float>> notifier) {
  // A stored bundle ends here without a report to the notifier, but Process still counts it with
  // its full size.
  if (f_storage->HasFor(info.name, info.checksum)) return Futures::Return(Empty::Default);
  const auto bytes = DownloadBytes(f_source->GetAssetUrl(info.name), TimeoutKind::Stall,
                                   AssetBundleSetting::Settings().wwwTimeout, std::move(notifier));
  const auto checked = Futures::Next(bytes, [info](const IFuture<ByteArray>& downloaded) {
    // Hashing a large bundle takes time, so it runs on the pool instead of the thread that
    // continues the download.
    return Futures::StartNew([info, bundle = downloaded->Result()] {
      // The throw comes before the bytes are handed on, so a wrong reply does not reach the
      // storage.
      if (!IsWhole(info, *bundle)) throw KvSystemException("not the bundle " + info.name, KvSystemErrorType::AssetBundleWWWError);
      return bundle;
    }, ThreadPoolExecuter::Instance());
  });
  return Futures::Next(checked, [storage = f_storage, info](const IFuture<ByteArray>& whole) {
    return storage->StoreAsync(info.name, info.checksum, whole->Result());
  });
}

void HttpDownloadAgent::DownloadAndSaveWorkers::OnDonwloadSuccess(const AssetBundleInfo& entry, AssetProgress* assetProgress) {
  if (!assetProgress) return;
  ++assetProgress->SavedAssetBundleCount;
  // A negative size counts as 0; cast directly, -1 would add 18446744073709551615 bytes.
  assetProgress->DownloadByteCounter->AddSavedBytes(static_cast<uint64_t>(std::max(entry.size, 0)));
}

}  // namespace KvSystem::AssetBundle

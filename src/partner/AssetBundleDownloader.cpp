#include "partner/AssetBundleDownloader.h"

#include "engine/AssetBundle.h"
#include "engine/FieldJson.h"
#include "engine/GZip.h"
#include "engine/Numbers.h"
#include "partner/CoroutineExecuter.h"
#include "partner/Futures.h"
#include "partner/Viva.h"

namespace KvSystem::AssetBundle {

std::shared_ptr<AssetBundleIndex> AssetBundleIndexLoader::Load(const Bytes& bytes) const {
  const auto bundle = engine::AssetBundle::LoadFromMemory(IsGZip(bytes) ? engine::GZip::Inflate(bytes) : bytes);
  const auto text = bundle ? bundle->ReadFile(AssetBundleIndexInfo::AssetName) : std::nullopt;
  const auto json = engine::Json::Parse(text.value_or(std::string()));
  if (!json || !json->IsObject()) throw KvSystemException("the bundle index is damaged", KvSystemErrorType::AssetBundleNullError);
  auto index = std::make_shared<AssetBundleIndex>();
  engine::FieldReader().ReadRecord(AssetBundleIndex::Fields(), index.get(), *json);
  return index;
}

bool AssetBundleIndexLoader::IsGZip(std::span<const uint8_t> source) {
  return source.size() > 34 && source[0] == 0x1F && source[1] == 0x8B;
}

Bytes AssetBundleIndexLoader::Save(const AssetBundleIndex& index) {
  const engine::AssetBundle::File file(AssetBundleIndexInfo::AssetName,
                                       engine::WriteFields(AssetBundleIndex::Fields(), &index).Write());
  return engine::AssetBundle::Pack({&file, 1});
}

namespace {

/// With its maps built: an index that two bundles quarrel over is of no use.
IFuture<AssetBundleIndexResult> Open(const Bytes& bytes, const std::string& version) {
  const AssetBundleIndexResult result{AssetBundleIndexLoader().Load(bytes), version};
  return Futures::Select(result.Index->InitInverseDictAsFuture(), [result](const IFuture<Empty>&) { return result; });
}

}  // namespace

IFuture<AssetBundleIndexResult> AssetBundleIndexDownloader::Fetch() const {
  return Futures::Next(f_source->FetchAssetVersion(), [source = f_source, storage = f_storage,
                                                       agent = f_downloadAgent](const IFuture<std::string>& fetched) {
    const std::string version = fetched->Result();
    if (storage->CurrentIndexVersion() == version) {
      // A cached file that does not open is fetched anew.
      try {
        if (const auto bytes = storage->GetIndex()) return Open(*bytes, version);
      } catch (const std::exception&) {
      }
    }
    return Futures::Next(agent->Download(source->IndexUrl(), nullptr), [storage, version](const IFuture<ByteArray>& downloaded) {
      const ByteArray bytes = downloaded->Result();
      return Futures::Select(Open(*bytes, version), [storage, version, bytes](const IFuture<AssetBundleIndexResult>& opened) {
        storage->StoreIndex(version, *bytes);
        return opened->Result();
      });
    });
  });
}

uint64_t FetchAllAssetBundleContext::DownLoadAssetBundleTotalBytes() const {
  uint64_t total = 0;
  for (const AssetBundleInfo& info : DownLoadAssetBundleList) total += static_cast<uint64_t>(std::max(info.size, 0));
  return total;
}

AssetBundleDownloader::Groups AssetBundleDownloader::BuildDownloadGroupSet(const std::regex& pattern) const {
  Groups groups;
  for (const std::string& group : f_index->groupList)
    if (std::regex_search(group, pattern)) groups.insert(group);
  return groups;
}

void AssetBundleDownloader::SetupDownloadTargets(FetchAllAssetBundleContext& fetchContext, const Groups& targetGroups) const {
  for (const AssetBundleInfo& info : f_index->assetBundleInfoList) {
    fetchContext.ExistAssetBundleList.push_back(info);
    if (targetGroups.contains(info.group) && !f_storage->HasFor(info.name, info.checksum))
      fetchContext.DownLoadAssetBundleList.push_back(info);
  }
}

IFuture<AssetBundleDownloader::Context> AssetBundleDownloader::Prepare(std::shared_ptr<AssetProgress> assetProgress,
                                                                       Groups groups) {
  return Futures::StartNew([self = shared_from_this(), assetProgress, groups = std::move(groups)] {
    auto context = std::make_shared<FetchAllAssetBundleContext>(assetProgress);
    self->SetupDownloadTargets(*context, groups);
    const uint64_t bytes = context->DownLoadAssetBundleTotalBytes();
    const float needed = static_cast<float>(bytes) / 1024 / 1024 * 1.5f;
    const float free = DiskSpaceChecker::DiskSpaceChecker::GetFreeDiskSpace(AssetBundleIndexInfo::CacheBasePath());
    if (free < 0 || free < needed)
      throw KvSystemException("Disc Size Is " + engine::ToText(free) + "MB", KvSystemErrorType::AssetDiskFullError);
    assetProgress->AssetProgressStatus = AssetProgressStatus::AssetDownloading;
    assetProgress->TotalAssetBundleCount = static_cast<int32_t>(context->DownLoadAssetBundleList.size());
    assetProgress->DownloadByteCounter->SetTotalBytes(bytes);
    return context;
  }, CoroutineExecuter::Instance());
}

IFuture<Empty> AssetBundleDownloader::Fetch(std::shared_ptr<AssetProgress> assetProgress, Groups groups) {
  const auto self = shared_from_this();
  return Futures::Next(Prepare(std::move(assetProgress), std::move(groups)), [self](const IFuture<Context>& prepared) {
    const Context context = prepared->Result();
    return Futures::Next(self->DownloadAndSaveAssetBundles(context), [self, context](const IFuture<Empty>&) {
      return Futures::StartNew([self, context] {
        self->AssetBundleIndexInfoPostProcess(*context);
        return Empty::Default;
      }, ThreadPoolExecuter::Instance());
    });
  });
}

IFuture<Empty> AssetBundleDownloader::Check(std::shared_ptr<AssetProgress> assetProgress, Groups groups) {
  return Futures::Select(Prepare(assetProgress, std::move(groups)), [assetProgress](const IFuture<Context>&) {
    assetProgress->AssetProgressStatus = AssetProgressStatus::Done;
    return Empty::Default;
  });
}

IFuture<std::shared_ptr<AssetProgress>> AssetBundleDownloader::Check(Groups groups) {
  const auto progress = std::make_shared<AssetProgress>();
  return Futures::Select(Check(progress, std::move(groups)), [progress](const IFuture<Empty>&) { return progress; });
}

IFuture<Empty> AssetBundleDownloader::DownloadAndSaveAssetBundles(const Context& fetchContext) {
  if (fetchContext->DownLoadAssetBundleList.empty()) return Futures::Return(Empty::Default);
  return f_downloadAgent->DownloadAndSaveAssetBundles(fetchContext->DownLoadAssetBundleList, fetchContext->AssetProgress);
}

void AssetBundleDownloader::AssetBundleIndexInfoPostProcess(FetchAllAssetBundleContext& fetchContext) const {
  Groups listed;
  for (const AssetBundleInfo& info : fetchContext.ExistAssetBundleList) listed.insert(info.name);
  fetchContext.AssetProgress->AssetProgressStatus = AssetProgressStatus::DisusedAssetListing;
  std::vector<std::string> disused = f_storage->StoredAssetNames();
  std::erase_if(disused, [&](const std::string& name) { return listed.contains(name); });
  fetchContext.AssetProgress->AssetProgressStatus = AssetProgressStatus::DisusedAssetDeleting;
  for (const std::string& name : disused) f_storage->Remove(name);
  fetchContext.AssetProgress->AssetProgressStatus = AssetProgressStatus::Done;
  f_storage->Complete(f_targetVersion);
}

IFuture<ByteArray> AssetBundleDownloader::DownloadAssetBundle(const std::string& assetBundleName,
                                                              std::shared_ptr<IReporter<float>> notifier) {
  return f_downloadAgent->Download(f_source->GetAssetUrl(assetBundleName), std::move(notifier));
}

IFuture<Empty> AssetBundleDownloader::DownloadAndSaveAssetBundle(const AssetBundleInfo& info) {
  if (f_storage->HasFor(info.name, info.checksum)) return Futures::Return(Empty::Default);
  return f_downloadAgent->DownloadAndSaveAssetBundles({info}, std::make_shared<AssetProgress>());
}

namespace {

constexpr std::string_view ERROR_TYPE_NAMES[] = {
    "TimeoutError", "AssetNullError", "AssetBundleNullError", "AssetBundleWWWError", "AssetBundleVersionError",
    "AssetRelativePathNullError", "AssetDiskFullError", "InvalidArgumentsError", "LoadingContextDisposedError",
    "RejectByClientError", "InvalidDaoTransactionStatus", "FutureCanceledError", "FutureNotHandledError"};

}  // namespace

AssetBundleError::AssetBundleError(KvSystemErrorType errorType, std::string errorMessage)
    : SimpleErrorObject(std::string(ERROR_TYPE_NAMES[static_cast<size_t>(errorType)]), std::move(errorMessage)),
      AssetBundleErrorType(errorType) {}

std::string AssetBundleError::ToString() const {
  return "[AssetBundleError: ErrorCode=" + ErrorCode() + ", ErrorMessage=" + ErrorMessage() + "]";
}

std::vector<std::string> AssetBundleStorageRepairer::InvalidAssetNames(const AssetBundleIndex& index) const {
  std::vector<std::string> names;
  for (const AssetBundleInfo& info : index.assetBundleInfoList)
    if (f_storage->HasFor(info.name, info.checksum) && Md5Sum(f_storage->Get(info.name)) != info.hash) names.push_back(info.name);
  return names;
}

int32_t AssetBundleStorageRepairer::Repair(const AssetBundleIndex& index, const std::string& assetVersion) const {
  const auto names = InvalidAssetNames(index);
  RemoveAssets(names, assetVersion);
  return static_cast<int32_t>(names.size());
}

int32_t AssetBundleStorageRepairer::RepairByLocal() const {
  const auto bytes = f_storage->GetIndex();
  return bytes ? Repair(*AssetBundleIndexLoader().Load(*bytes), f_storage->CurrentAssetVersion()) : 0;
}

void AssetBundleStorageRepairer::RemoveAssets(const std::vector<std::string>& invalidAssetNames,
                                              const std::string& assetVersion) const {
  for (const std::string& name : invalidAssetNames) f_storage->Remove(name);
  f_storage->Complete(assetVersion);
}

std::string AssetBundleStorageRepairer::Md5Sum(std::span<const uint8_t> bytesToEncrypt) {
  return Zelkor::VIVA::ComputeMD5(bytesToEncrypt).ToString();
}

}  // namespace KvSystem::AssetBundle

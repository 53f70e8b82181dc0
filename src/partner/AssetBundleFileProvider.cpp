#include "partner/AssetBundleFileProvider.h"

#include "engine/Files.h"
#include "engine/Resources.h"
#include "partner/ParallelFuture.h"
#include "partner/StoredFiles.h"

namespace KvSystem::AssetBundle {

AssetBundleCheckSumAccessor::AssetBundleCheckSumAccessor(std::string basePath) : f_basePath(std::move(basePath)) {
  if (!f_basePath.ends_with('/')) f_basePath += '/';
}

bool AssetBundleCheckSumAccessor::IsChangedThan(const std::string& name, const std::string& checkSum) {
  return engine::Files::ReadText(StoredFiles::PathInside(f_basePath, name, VersionSuffix)) != checkSum;
}

void AssetBundleCheckSumAccessor::Changed(const std::string& name, const std::string& checkSum) {
  StoredFiles::Write(StoredFiles::PathInside(f_basePath, name, VersionSuffix), checkSum);
}

IFuture<std::vector<AssetBundleFileProvider::ExtractEntry>> AssetBundleFileProvider::GetExtractEntries(
    const Loader& loader, const CheckSums& checkSumAccessor, std::vector<std::string> childEntries) {
  return Futures::StartNew([loader, checkSumAccessor, childEntries = std::move(childEntries)] {
    std::vector<ExtractEntry> entries;
    for (const std::string& path : childEntries) {
      const auto checksum = loader->GetAssetBundleChecksum(path);
      if (!checksum) throw KvSystemException("assetbundle not found for " + path, KvSystemErrorType::AssetBundleNullError);
      if (checkSumAccessor->IsChangedThan(path, *checksum)) entries.push_back({*checksum, path});
    }
    return entries;
  }, CoroutineExecuter::Instance());
}

IFuture<bool> AssetBundleFileProvider::IsSaveFilesFromAssetBundleRequired(const Loader& loader, const std::string& rootDirectory,
                                                                          const CheckSums& checkSumAccessor) {
  return Futures::Select(GetExtractEntries(loader, checkSumAccessor, loader->GetChildEntryPathes(rootDirectory)),
                         [](const IFuture<std::vector<ExtractEntry>>& entries) { return !entries->Result().empty(); });
}

IFuture<Empty> AssetBundleFileProvider::SaveFilesFromAssetBundle(const Loader& loader, const std::string& rootDirectory,
                                                                 const CheckSums& checkSumAccessor) {
  engine::Files::CreateFolder(StoredFiles::PathInside(checkSumAccessor->BasePath(), rootDirectory));
  const auto context = std::make_shared<LoadingContext>();
  const auto saved = Futures::Next(GetExtractEntries(loader, checkSumAccessor, loader->GetChildEntryPathes(rootDirectory)),
                                   [=](const IFuture<std::vector<ExtractEntry>>& entries) {
    const auto queue = std::make_shared<SaveFileFutureQueue>(loader, checkSumAccessor, context);
    std::vector<IFuture<Empty>> saves;
    for (const ExtractEntry& entry : entries->Result()) saves.push_back(queue->Enqueue(entry));
    return Futures::Parallel(saves);
  });
  // The bundles were opened for the copies alone.
  return Futures::Finally(saved, [context](const IFuture<Empty>&) { context->Dispose(); });
}

IFuture<Empty> AssetBundleFileProvider::SaveFileFutureQueue::Process(const ExtractEntry& argument) {
  return Futures::StartNew([loader = f_loader, checkSums = f_checkSumAccessor, context = f_context, argument] {
    const auto asset = loader->Load<engine::TextAsset>(argument.Entry, context);
    if (!asset) return Empty::Default;
    const std::string target = StoredFiles::PathInside(checkSums->BasePath(), argument.Entry);
    const size_t end = target.rfind('.');
    StoredFiles::Write(end != target.npos && end > target.rfind('/') ? target.substr(0, end) : target, asset->bytes());
    checkSums->Changed(argument.Entry, argument.Checksum);
    return Empty::Default;
  }, CoroutineExecuter::Instance());
}

std::string AssetBundleFileProvider::SaveFileFutureQueue::Description(const ExtractEntry& argument, const Future<Empty>&) {
  return "{'Type':'" + ShortTypeName(typeid(*this)) + "', 'Entry':'" + argument.Entry + "', 'Checksum':'" + argument.Checksum +
         "'}";
}

}  // namespace KvSystem::AssetBundle

#include "partner/AssetBundleIndex.h"

#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "partner/AssetBackend.h"
#include "partner/AssetBundleSetting.h"
#include "partner/Executers.h"
#include "partner/Futures.h"

namespace KvSystem {

namespace AssetBundle {

std::span<const engine::Field> AssetBundleInfo::Fields() {
  static const engine::Field fields[] = {
      FIELD(AssetBundleInfo, name), FIELD(AssetBundleInfo, priority), FIELD(AssetBundleInfo, group),
      FIELD(AssetBundleInfo, checksum), FIELD(AssetBundleInfo, size), FIELD(AssetBundleInfo, isZlibCompressed),
      FIELD(AssetBundleInfo, isAssetCompressed), FIELD(AssetBundleInfo, encryptionMode), FIELD(AssetBundleInfo, pathPrefix),
      FIELD(AssetBundleInfo, entryPathList), FIELD(AssetBundleInfo, hash)};
  return fields;
}

std::span<const engine::Field> AssetBundleIndex::Fields() {
  static const engine::Field fields[] = {FIELD(AssetBundleIndex, buildTime), FIELD(AssetBundleIndex, assetBundleInfoList),
                                         FIELD(AssetBundleIndex, groupList)};
  return fields;
}

void AssetBundleIndex::Enter(InverseDict& dict, const AssetBundleInfo& info, const std::string& path) const {
  if (path.empty() || dict.Add(path, static_cast<size_t>(&info - assetBundleInfoList.data()))) return;
  const std::string error = "EntryPath confliced : " + path + "(" + info.name + ")";
  engine::World& world = engine::World::Current();
  world.executor().Post([&world, error] { world.reportError(error); });
  throw std::invalid_argument(error);
}

IFuture<Empty> AssetBundleIndex::InitInverseDictAsFuture() {
  return Futures::StartNew([self = shared_from_this()] {
    auto dict = std::make_shared<InverseDict>();
    for (const AssetBundleInfo& info : self->assetBundleInfoList)
      for (const std::string& path : info.entryPathList) self->Enter(*dict, info, path);
    std::atomic_store(&self->f_infoInverseDict, std::shared_ptr<const InverseDict>(std::move(dict)));
    return Empty::Default;
  }, ThreadPoolExecuter::Instance());
}

engine::Routine AssetBundleIndex::BuildInverseDict(std::shared_ptr<AssetBundleIndex> self) {
  const auto dict = std::make_shared<InverseDict>();
  std::atomic_store(&self->f_infoInverseDict, std::shared_ptr<const InverseDict>(dict));
  for (const AssetBundleInfo& info : self->assetBundleInfoList)
    for (const std::string& path : info.entryPathList) {
      self->Enter(*dict, info, path);
      co_yield engine::Wait::Frame();
    }
}

const AssetBundleInfo* AssetBundleIndex::GetParentAssetBundleInfo(std::string_view assetEntryPath) const {
  const auto dict = Dict();
  const size_t* place = dict ? dict->Find(assetEntryPath) : nullptr;
  return place ? &assetBundleInfoList[*place] : nullptr;
}

std::string AssetBundleIndex::GetParentAssetBundleName(std::string_view assetEntryPath) const {
  const AssetBundleInfo* info = GetParentAssetBundleInfo(assetEntryPath);
  return info ? info->name : std::string();
}

EncryptionModes AssetBundleIndex::GetParentAssetEncryptionMode(std::string_view assetEntryPath) const {
  const AssetBundleInfo* info = GetParentAssetBundleInfo(assetEntryPath);
  return info ? info->encryptionMode : EncryptionModes::None;
}

bool AssetBundleIndex::GetParentAssetIsCompressed(std::string_view assetEntryPath) const {
  const AssetBundleInfo* info = GetParentAssetBundleInfo(assetEntryPath);
  return info && info->isAssetCompressed;
}

std::vector<std::string> AssetBundleIndex::GetChildEntryPathes(std::string_view directoryPath) const {
  std::vector<std::string> pathes;
  if (const auto dict = Dict())
    for (const auto& [path, info] : *dict)
      if (path.starts_with(directoryPath)) pathes.push_back(path);
  return pathes;
}

uint64_t AssetBundleIndex::AssetBundleTotalBytes() const { return AssetBundleTotalBytes(std::regex(".*")); }

uint64_t AssetBundleIndex::AssetBundleTotalBytes(const GroupFilter& groups) const {
  uint64_t total = 0;
  for (const AssetBundleInfo& info : assetBundleInfoList)
    if (groups.Includes(info.group)) total += static_cast<uint64_t>(std::max(info.size, 0));
  return total;
}

int32_t AssetBundleIndex::AssetBundleTotalCounts(const GroupFilter& groups) const {
  return static_cast<int32_t>(std::ranges::count_if(assetBundleInfoList,
                               [&](const AssetBundleInfo& info) { return groups.Includes(info.group); }));
}

std::string AssetBundleIndexInfo::CacheBasePath() { return engine::Files::PersistentFolder() + "/AssetBundle/"; }

namespace {

IFuture<std::string> VersionOf(const IFuture<AssetBackend::BaseUrlReply>& asked) {
  return Futures::Select(asked, [](const IFuture<AssetBackend::BaseUrlReply>& reply) { return reply->Result().AssetVersion; });
}

}  // namespace

IFuture<std::string> TalliskAssetBundleSourceEx::FetchAssetVersion() {
  return VersionOf(AssetBackend::GetInstance().GetAssetBaseUrl());
}

IFuture<std::string> TalliskAssetBundleSource::FetchAssetVersion() {
  auto asked = AssetBackend::GetInstance().GetAssetBaseUrl();
  return VersionOf(Futures::Do(asked, [self = shared_from_this()](const IFuture<AssetBackend::BaseUrlReply>& reply) {
    self->f_baseUrl = ParseBaseUrl(reply->Result().BaseUrl);
  }, FutureStatus::RanToCompletion));
}

std::string TalliskAssetBundleSource::GetAssetUrl(std::string_view assetPath) const {
  return f_baseUrl + std::string(assetPath) + std::string(AssetBundleIndexInfo::AssetBundleExtention);
}

std::string TalliskAssetBundleSource::ParseBaseUrl(std::string baseUrl) {
  // What follows the path, a query or a fragment, stays behind it.
  const std::string rest = baseUrl.substr(std::min(baseUrl.find_first_of("?#"), baseUrl.size()));
  baseUrl.resize(baseUrl.size() - rest.size());
  if (!baseUrl.ends_with('/')) baseUrl += '/';
  baseUrl += AssetBundleSetting::PlatformRuntimeAssetBasePath(AssetBundleSetting::GetRuntimeAssetList()) + rest;
  while (baseUrl.ends_with('/')) baseUrl.pop_back();
  return baseUrl + '/';
}

}  // namespace AssetBundle
}  // namespace KvSystem

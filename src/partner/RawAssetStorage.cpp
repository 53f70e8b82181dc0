/*
 * Turns the raw asset list into an index that can be asked by path, and keeps the assets as files
 * in one folder with a digest file for each. Both index constructors go through Add, which fills a
 * map for lookups and two lists that run in step. Store writes on the thread pool, while reads and
 * checks run on the caller's thread. The migrator at the end moves an older folder to the place
 * where PathFor looks.
 */
#include "partner/RawAssetStorage.h"

#include "engine/Files.h"
#include "partner/Executers.h"
#include "partner/Futures.h"
#include "partner/KvSystemStorage.h"
#include "partner/RawAssetIndexData_generated.h"
#include "partner/StoredFiles.h"

namespace Files = engine::Files;

namespace KvSystem::RawAsset {

RawAssetIndex::RawAssetIndex(std::span<const uint8_t> data) {
  // This must come before GetRoot, because the accessors below follow offsets in the buffer
  // without checking them.
  if (!flatbuffers::Verifier(data.data(), data.size()).VerifyBuffer<RawAssetIndexData>(nullptr))
    throw std::invalid_argument("the raw asset index is damaged");
  const auto* raw = flatbuffers::GetRoot<RawAssetIndexData>(data.data());
  const auto *pathes = raw->Pathes(), *hashes = raw->Hashes();
  const auto* encrypted = raw->IsEncrypteds();
  // A missing path list counts as empty, so two digests without paths are refused as 2 against 0.
  // Three paths without a digest list are accepted: their entries get an empty text and hasHash
  // false, and HashFor then answers null instead of an empty digest.
  const uint32_t count = pathes ? pathes->size() : 0;
  if ((hashes && hashes->size() != count) || (encrypted && encrypted->size() != count))
    throw std::invalid_argument("the lists of the raw asset index differ in length");
  for (uint32_t i = 0; i < count; ++i)
    Add(pathes->Get(i)->str(),
        {hashes ? hashes->Get(i)->str() : std::string(), hashes != nullptr, encrypted && encrypted->Get(i)});
}

RawAssetIndex::RawAssetIndex(std::vector<std::string> pathes, std::vector<std::string> hashes) {
  if (pathes.size() != hashes.size()) throw std::invalid_argument("raw asset paths and hashes differ in number");
  for (size_t i = 0; i < pathes.size(); ++i) Add(pathes[i], {std::move(hashes[i]), true, true});
}

void RawAssetIndex::Add(const std::string& path, Entry entry) {
  f_pathes.push_back(path);
  // The digest is copied here because the next line moves the entry away. A duplicate path is
  // noticed only after both lists have grown, which does no harm while Add is called from
  // constructors alone: the throw discards the whole index.
  f_hashes.push_back(entry.hash);
  if (!f_entries.Add(path, std::move(entry))) throw std::invalid_argument("raw asset listed twice: " + path);
}

// An unlisted path and one listed without a digest both give null. The pointer leads into the
// index, so it must not outlive it.
const std::string* RawAssetIndex::HashFor(std::string_view path) const {
  const Entry* entry = f_entries.Find(path);
  return entry && entry->hasHash ? &entry->hash : nullptr;
}

bool RawAssetIndex::IsEncryptedFor(std::string_view path) const {
  const Entry* entry = f_entries.Find(path);
  return entry && entry->isEncrypted;
}

std::string RawAssetStorage::CacheBasePath() { return KvSystemStorage::PathForDownload() + "RawAssets"; }
std::string RawAssetStorage::PathFor(std::string_view path) { return StoredFiles::PathInside(CacheBasePath() + "/", path); }
std::string RawAssetStorage::HashPathFor(std::string_view path) {
  return StoredFiles::PathInside(CacheBasePath() + "/", path, HashFileExtension);
}

std::string RawAssetStorage::HashFor(const std::string& path) {
  auto hash = Files::ReadText(HashPathFor(path));
  if (!hash) throw KvSystemException(KvSystemErrorType::AssetBundleNullError);
  return std::move(*hash);
}

IFuture<Empty> RawAssetStorage::Store(const std::string& path, ByteArray data, const std::string& hash) {
  // The task holds its own path, data and digest and does not capture the storage object, so it
  // may run after the caller has let go of them.
  return Futures::StartNew([path, data = std::move(data), hash] {
    // The digest comes last: a store that is cut off leaves an asset that counts as missing.
    StoredFiles::Write(PathFor(path), *data);
    StoredFiles::Write(HashPathFor(path), hash);
    return Empty::Default;
  }, ThreadPoolExecuter::Instance());
}

Bytes RawAssetStorage::Get(const std::string& path) { return StoredFiles::Read(PathFor(path)); }
bool RawAssetStorage::Contains(const std::string& path) { return Files::Exists(PathFor(path)); }
// Compares the digest text that was stored, not the content of the asset, so it does not notice a
// file that changed later. A missing digest file gives an empty optional, which equals no string,
// and the answer is false.
bool RawAssetStorage::Contains(const std::string& path, const std::string& hash) {
  return Contains(path) && Files::ReadText(HashPathFor(path)) == hash;
}

void RawAssetStorage::Clear() {
  for (const std::string& path : Files::List(CacheBasePath())) Files::Delete(path);
}

std::span<const engine::Field> RawAssetSettings::Fields() {
#define SETTING(member) FIELD(RawAssetSettings, member)
  // The returned span points into this array, so it has to be static.
  static const engine::Field fields[] = {SETTING(isBypassMode), SETTING(generatePath), SETTING(generatePathPrefix),
                                         SETTING(searchPath), SETTING(searchPatterns), SETTING(indexName),
                                         SETTING(versionJsonName), SETTING(key), SETTING(wwwTimeout),
                                         SETTING(rawAssetLoadWorkerNum)};
#undef SETTING
  return fields;
}

std::string RawAssetDownloadDataMigrator::PathForOldDownload() { return Files::PersistentFolder() + "/RawAssets/"; }

bool RawAssetDownloadDataMigrator::MigrationAllOldDataToDownlaodPath() {
  const std::string old = PathForOldDownload();
  // Without an old folder there is nothing to move, and that counts as success. The folder name
  // given here must match the end of CacheBasePath, or the moved files would not be found.
  return !Files::ExistsFolder(old) || KvSystemStorage::MoveAllToDownloadPath(old, "RawAssets");
}

}  // namespace KvSystem::RawAsset

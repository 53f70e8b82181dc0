#include "partner/AssetBundleStorage.h"

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Text.h"
#include "partner/AssetBundleIndex.h"
#include "partner/CoroutineExecuter.h"
#include "partner/Executers.h"
#include "partner/Futures.h"
#include "partner/LocalIndexRaw_generated.h"
#include "partner/StoredFiles.h"

namespace Files = engine::Files;

namespace KvSystem::AssetBundle {

bool LocalIndex::Remove(std::string_view path) {
  if (!f_hashDictionary.Remove(path)) return false;
  IsChanged = true;
  return true;
}

bool LocalIndex::IsSameHashFor(std::string_view path, std::string_view hash) const {
  const std::string* recorded = HashFor(path);
  return recorded && *recorded == hash;
}

std::vector<std::string> LocalIndex::Pathes() const {
  std::vector<std::string> pathes;
  for (const auto& [path, hash] : f_hashDictionary) pathes.push_back(path);
  return pathes;
}

void LocalIndex::Record(Dictionary& dictionary, std::string_view key, std::string_view hash) {
  std::string* recorded = dictionary.Find(key);
  if (recorded && *recorded == hash) return;
  (recorded ? *recorded : dictionary[key]) = hash;
  IsChanged = true;
}

Bytes LocalIndex::ToBytes() const {
  flatbuffers::FlatBufferBuilder builder(512000);
  using Texts = std::vector<flatbuffers::Offset<flatbuffers::String>>;
  const auto write = [&](const Dictionary& dictionary, Texts& keys, Texts& hashes) {
    for (const auto& [key, hash] : dictionary) {
      keys.push_back(builder.CreateString(key));
      hashes.push_back(builder.CreateString(hash));
    }
  };
  Texts pathes, hashes, groups, groupHashes;
  write(f_hashDictionary, pathes, hashes);
  write(f_completedGroupDictionary, groups, groupHashes);
  const auto version = builder.CreateString(Version);
  const auto index = builder.CreateString(f_indexHash);
  const auto pathesVector = builder.CreateVector(pathes), hashesVector = builder.CreateVector(hashes);
  const auto groupsVector = builder.CreateVector(groups), groupHashesVector = builder.CreateVector(groupHashes);
  FinishLocalIndexRawBuffer(
      builder, CreateLocalIndexRaw(builder, version, index, pathesVector, hashesVector, groupsVector, groupHashesVector));
  return Bytes(builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize());
}

std::optional<LocalIndex> LocalIndex::Parse(std::span<const uint8_t> buffer) {
  if (!flatbuffers::Verifier(buffer.data(), buffer.size()).VerifyBuffer<LocalIndexRaw>(nullptr)) return std::nullopt;
  const auto* raw = flatbuffers::GetRoot<LocalIndexRaw>(buffer.data());
  using Texts = flatbuffers::Vector<flatbuffers::Offset<flatbuffers::String>>;
  bool sound = true;
  const auto read = [&](const Texts* keys, const Texts* hashes) {
    Dictionary dictionary;
    const uint32_t count = keys ? keys->size() : 0;
    sound = sound && (hashes ? hashes->size() : 0) == count;
    for (uint32_t i = 0; sound && i < count; ++i) sound = dictionary.Add(keys->Get(i)->string_view(), hashes->Get(i)->str());
    return dictionary;
  };
  LocalIndex index(flatbuffers::GetString(raw->Version()), flatbuffers::GetString(raw->IndexHash()),
                   read(raw->Pathes(), raw->Hashes()), read(raw->CompletedGroups(), raw->CompletedGroupHashes()));
  if (!sound) return std::nullopt;
  return index;
}

AssetBundleStorage::AssetBundleStorage(std::string basePath, std::string checksumBasePath, float diskfullMarginRate)
    : f_basePath(std::move(basePath)), f_checksumBasePath(std::move(checksumBasePath)),
      f_diskFullChecker(f_basePath, diskfullMarginRate, false) {
  f_diskFullChecker.Reset();
  std::optional<LocalIndex> saved;
  if (const auto bytes = Files::Read(LocalIndexPath())) saved = LocalIndex::Parse(*bytes);
  f_localIndex = saved ? std::move(*saved) : RebuildIndex();
  ReplayJournal();
}

std::shared_ptr<AssetBundleStorage> AssetBundleStorage::Default() {
  const std::string path = AssetBundleIndexInfo::CacheBasePath();
  return std::make_shared<AssetBundleStorage>(path, path, 1.1f);
}

std::string AssetBundleStorage::AssetBundleFilePath(std::string_view name) const {
  return StoredFiles::PathInside(f_basePath, name, AssetBundleExtension);
}

std::string AssetBundleStorage::AssetBundleMetaFilePath(std::string_view name) const {
  return StoredFiles::PathInside(f_checksumBasePath, name, MetaExtention);
}

std::optional<std::string> AssetBundleStorage::ReadOldMetaContent(std::string_view name) const {
  return Files::ReadText(AssetBundleMetaFilePath(name));
}

LocalIndex AssetBundleStorage::RebuildIndex() const {
  LocalIndex::Dictionary hashes;
  for (const std::string& path : Files::List(f_checksumBasePath)) {
    std::string_view name = std::string_view(path).substr(path.rfind('/') + 1);
    if (path.size() != f_checksumBasePath.size() + name.size() || !name.ends_with(MetaExtention)) continue;
    name.remove_suffix(MetaExtention.size());
    // The version of the cached index lies in the same folder.
    if (name == ChangingName) continue;
    if (auto hash = ReadOldMetaContent(name)) hashes.Add(name, std::move(*hash));
  }
  // Of the other files nobody knows the version. The next update fetches them again, or removes what is listed no more.
  for (const std::string& path : Files::List(f_basePath)) {
    std::string_view name = std::string_view(path).substr(f_basePath.size());
    if (!name.ends_with(AssetBundleExtension)) continue;
    name.remove_suffix(AssetBundleExtension.size());
    if (name != ChangingName) hashes.Add(name, "0");
  }
  LocalIndex index("0", "0", std::move(hashes), {});
  index.IsChanged = true;
  return index;
}

void AssetBundleStorage::ReplayJournal() {
  const std::string text = Files::ReadText(JournalPath()).value_or(std::string());
  for (std::string_view line : engine::Split(text, "\n")) {
    // The last line may have been cut off.
    const auto entry = engine::Json::Parse(line);
    if (!entry || entry->Size() != 2) continue;
    const std::string& name = (*entry)[static_cast<size_t>(0)].AsText();
    if ((*entry)[1].IsText()) f_localIndex.Add(name, (*entry)[1].AsText());
    else f_localIndex.Remove(name);
  }
}

bool AssetBundleStorage::AppendToJournal(std::string_view name, std::string_view hash) {
  const engine::Json entry(std::vector<engine::Json>{name, hash.data() ? engine::Json(hash) : engine::Json()});
  // A line of its own even after one that was cut off.
  return Files::Append(JournalPath(), "\n" + entry.Write());
}

std::optional<std::string> AssetBundleStorage::HashFor(const std::string& assetName) {
  std::lock_guard lock(f_lock);
  const std::string* hash = f_localIndex.HashFor(assetName);
  return hash ? std::optional(*hash) : std::nullopt;
}

Bytes AssetBundleStorage::Get(const std::string& assetName) { return StoredFiles::Read(AssetBundleFilePath(assetName)); }

bool AssetBundleStorage::HasFor(const std::string& assetName, const std::string& hash) {
  std::lock_guard lock(f_lock);
  return f_localIndex.IsSameHashFor(assetName, hash) && Files::Exists(AssetBundleFilePath(assetName));
}

void AssetBundleStorage::Store(const std::string& assetName, const std::string& hash, std::span<const uint8_t> contents) {
  std::lock_guard lock(f_lock);
  // At no moment may the index name a checksum that the file does not have.
  if (f_localIndex.Contains(assetName) && !f_localIndex.IsSameHashFor(assetName, hash) && !AppendToJournal(assetName, {}))
    throw std::runtime_error("cannot write " + JournalPath());
  StoredFiles::Write(AssetBundleFilePath(assetName), contents);
  // Should this line be lost, the next start fetches the bundle again.
  if (!f_localIndex.IsSameHashFor(assetName, hash)) AppendToJournal(assetName, hash);
  f_localIndex.Add(assetName, hash);
  f_diskFullChecker.DecrementFreeDiskSpaceSizeAsByte(static_cast<int64_t>(contents.size()));
}

bool AssetBundleStorage::Remove(const std::string& assetName) {
  std::lock_guard lock(f_lock);
  if (!Files::Delete(AssetBundleFilePath(assetName))) return false;
  if (f_localIndex.Remove(assetName)) AppendToJournal(assetName, {});
  return true;
}

IFuture<Empty> StoreOnWorker(ByteArray contents, int32_t size, std::function<void(std::span<const uint8_t>)> store) {
  return Futures::NextOn(Futures::StartNew([contents = std::move(contents), size, store = std::move(store)] {
    const std::span<const uint8_t> bytes(*contents);
    store(size < 0 ? bytes : bytes.first(std::min(static_cast<size_t>(size), bytes.size())));
    return Empty::Default;
  }, ThreadPoolExecuter::Instance()), CoroutineExecuter::Instance());
}

IFuture<Empty> AssetBundleStorage::StoreAsync(const std::string& assetName, const std::string& hash, ByteArray contents,
                                              int32_t size) {
  return StoreOnWorker(std::move(contents), size, [self = shared_from_this(), assetName, hash](std::span<const uint8_t> bytes) {
    self->Store(assetName, hash, bytes);
  });
}

std::vector<std::string> AssetBundleStorage::StoredAssetNames() {
  std::lock_guard lock(f_lock);
  return f_localIndex.Pathes();
}

std::string AssetBundleStorage::CurrentAssetVersion() {
  std::lock_guard lock(f_lock);
  return f_localIndex.Version;
}

void AssetBundleStorage::Complete(const std::string& completedVersion) {
  std::lock_guard lock(f_lock);
  f_localIndex.Version = completedVersion;
  if (!f_localIndex.IsChanged) return;
  StoredFiles::Write(LocalIndexPath(), f_localIndex.ToBytes());
  Files::Delete(JournalPath());
  f_diskFullChecker.Reset();
}

std::optional<std::string> AssetBundleStorage::CurrentIndexVersion() {
  const auto text = Files::ReadText(AssetBundleIndexVersionPath());
  if (!text) return std::nullopt;
  std::string_view content = *text;
  if (content.ends_with('\n')) content.remove_suffix(1);
  const auto lines = engine::Split(content, "\n");
  return lines.size() == 2 ? std::optional<std::string>(lines[1]) : std::nullopt;
}

std::optional<Bytes> AssetBundleStorage::GetIndex() { return Files::Read(AssetBundleIndexPath()); }

void AssetBundleStorage::StoreIndex(const std::string& assetVersion, const Bytes& bytes) {
  std::lock_guard lock(f_lock);
  Files::Delete(AssetBundleIndexVersionPath());
  StoredFiles::Write(AssetBundleIndexPath(), bytes);
  StoredFiles::Write(AssetBundleIndexVersionPath(), "\n" + assetVersion + "\n");
}

}  // namespace KvSystem::AssetBundle

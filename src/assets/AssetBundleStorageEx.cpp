/*
 * Gives a downloaded file its final name only once it is known to be whole. Store checks the bytes
 * against their digest, writes them under a temporary name, reads them back and then renames the
 * file; StoreAsync has a worker do the same. Saved names go into a dictionary that HasFor consults
 * and ResetDictionary empties, under one lock.
 */
#include "assets/AssetBundleStorageEx.h"

#include "engine/Files.h"
#include "framework/Convert.h"
#include "partner/StoredFiles.h"

#include <cstdio>

namespace Files = engine::Files;

namespace Orvane {

std::string AssetBundleStorageEx::PathFor(const std::string& assetName) {
  return KvSystem::StoredFiles::PathInside(f_basePath, assetName);
}
std::string AssetBundleStorageEx::TempPathFor(const std::string& assetName) {
  return KvSystem::StoredFiles::PathInside(f_basePath, assetName, "_");
}

engine::Bytes AssetBundleStorageEx::Get(const std::string& assetName) { return KvSystem::StoredFiles::Read(PathFor(assetName)); }

void AssetBundleStorageEx::ResetDictionary() {
  std::lock_guard lock(f_lock);
  f_savedDictionary.clear();
}

bool AssetBundleStorageEx::HasFor(const std::string& assetName, const std::string& hash) {
  std::lock_guard lock(f_lock);
  const auto saved = f_savedDictionary.find(assetName);
  return saved != f_savedDictionary.end() && saved->second == hash;
}

void AssetBundleStorageEx::Store(const std::string& assetName, const std::string& hash, std::span<const uint8_t> contents) {
  // Held during the file work too, since two stores of one name would share the temporary file.
  std::lock_guard lock(f_lock);
  const std::string destination = PathFor(assetName), temporary = TempPathFor(assetName);
  if (destination.empty() || Convert::BytesToMD5(contents) != hash) throw AssetBundleDownloadException();
  Files::CreateFolder(destination.substr(0, destination.rfind('/')));
  if (!Files::WriteThrough(temporary, contents)) {
    Files::Delete(temporary);
    throw AssetBundleDownloadException();
  }
  // This checks what can be read from the disk, not the bytes in memory.
  const auto written = Files::Read(temporary);
  if (!written || Convert::BytesToMD5(*written) != hash || std::rename(temporary.c_str(), destination.c_str()) != 0) {
    Files::Delete(temporary);
    throw AssetBundleSaveException();
  }
  // Reached only after the rename, so a failed store adds no entry.
  f_savedDictionary[assetName] = hash;
}

bool AssetBundleStorageEx::Remove(const std::string& assetName) { return Files::Delete(PathFor(assetName)); }

KvSystem::IFuture<KvSystem::Empty> AssetBundleStorageEx::StoreAsync(const std::string& assetName, const std::string& hash,
                                                                     KvSystem::ByteArray contents, int32_t size) {
  // The captured shared pointer keeps the storage alive for the worker; a shared_ptr must already
  // own this object.
  return KvSystem::AssetBundle::StoreOnWorker(
      std::move(contents), size,
      [self = shared_from_this(), assetName, hash](std::span<const uint8_t> bytes) { self->Store(assetName, hash, bytes); });
}

}  // namespace Orvane

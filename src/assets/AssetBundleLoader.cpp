/*
 * Keeps opened bundles in one list, found by path, and counts their users through Resource. The
 * synchronous loads go through Load and the others through LoadAsync, whose routine puts the
 * bundle into the list once it is open. Asset loads accept a resource only while it is in that
 * list, and they keep what they load in the bundle's object. Unload queues a resource, HandleLate
 * drops the user after the delay, and the last SubRef leads to AssetBundleObject::Release, which
 * takes the object out of the list again.
 */
#include "assets/AssetBundleLoader.h"

#include "framework/GameState.h"


namespace Orvane::AssetBundle {

DEFINE_CLASS(AssetBundleLoader, engine::Component, "AssetBundleLoader")

namespace {

struct Current {
  engine::Ref<AssetBundleLoader> loader;
};

engine::Ref<AssetBundleLoader>& CurrentLoader() { return ProgramState<Current>().loader; }

// Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole string is kept.
// "ui/icons/star" becomes "star".
std::string LastName(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }

}  // namespace

std::shared_ptr<engine::Asset> AssetBundleObject::GetAsset(std::string_view name) const {
  // Assets that the engine has destroyed in the meantime stay in the list but are passed over, so
  // LoadAsset loads them anew.
  for (const auto& asset : m_assets)
    if (!asset->destroyed() && asset->name == name) return asset;
  return nullptr;
}

void AssetBundleObject::Release() {
  // The loader's list may hold the last other pointer to this object. This one keeps it alive
  // through the erase below and is also the value to erase.
  const auto self = shared_from_this();
  m_assets.clear();
  // The member is null before the bundle unloads, which is how assetBundleResource() of a finished
  // request turns null for those who still hold it.
  if (const auto bundle = std::exchange(assetBundle, nullptr)) bundle->Unload(true);
  if (AssetBundleLoader* loader = AssetBundleLoader::Instance()) std::erase(loader->m_assetBundleLoaded, self);
}

AssetBundleLoader* AssetBundleLoader::Instance() { return CurrentLoader(); }
void AssetBundleLoader::HandleAwake() { CurrentLoader() = this; }
void AssetBundleLoader::HandleDestroy() {
  // If another loader has awoken since, it has taken the place and must keep it.
  if (CurrentLoader() == this) CurrentLoader() = nullptr;
}

AssetBundleResource AssetBundleLoader::FindLoaded(std::string_view filePath) const {
  for (const AssetBundleResource& object : m_assetBundleLoaded)
    if (object->filePath == filePath) return object;
  return nullptr;
}

bool AssetBundleLoader::IsLoaded(const AssetBundleResource& resource) const {
  // Compares the object itself, not its path. A released object does not pass, even if the same
  // path has been loaded again as a new one.
  return resource && std::ranges::find(m_assetBundleLoaded, resource) != m_assetBundleLoaded.end();
}

AssetBundleResource AssetBundleLoader::Load(const std::string& filePath, const Open& open) {
  // For a path that is already loaded, `open` is not called, so the bytes, stream, checksum or
  // offset of this call have no effect.
  if (const AssetBundleResource loaded = FindLoaded(filePath)) {
    loaded->AddRef();
    return loaded;
  }
  auto bundle = open();
  if (!bundle) return nullptr;
  const auto object = std::make_shared<AssetBundleObject>(filePath);
  object->assetBundle = std::move(bundle);
  // A new object starts with a count of 1, which stands for this caller, so there is no AddRef
  // here. A failed open has returned earlier and leaves no entry behind.
  m_assetBundleLoaded.push_back(object);
  return object;
}

std::shared_ptr<AssetBundleLoadRequest> AssetBundleLoader::LoadAsync(const std::string& filePath, const Open& open) {
  for (const BundleLoad& load : m_assetBundleLoadExecList)
    if (load.filePath == filePath) {
      // Callers that ask while the path is still opening share one request, and each of them
      // counts as a user of the object to come.
      load.object->AddRef();
      return load.request;
    }
  const auto request = std::make_shared<AssetBundleLoadRequest>();
  if (const AssetBundleResource loaded = FindLoaded(filePath)) {
    loaded->AddRef();
    request->result = loaded;
    request->isDone = true;
    return request;
  }
  const auto object = std::make_shared<AssetBundleObject>(filePath);
  m_assetBundleLoadExecList.push_back({filePath, request, object});
  // `open` runs here, in the caller's frame, because its lambda refers to parameters of the
  // calling method. The routine receives the resulting bundle by value and can outlive them. The
  // entry is already in the list, so the routine finds it to erase however soon it ends.
  StartRoutine(ExecAssetBundleLoad(request, object, open()));
  return request;
}

engine::Routine AssetBundleLoader::ExecAssetBundleLoad(std::shared_ptr<AssetBundleLoadRequest> request,
                                                       AssetBundleResource object, std::shared_ptr<engine::AssetBundle> bundle) {
  const Resource::SafeScope scope(object);
  const engine::AssetRequest opening(std::move(bundle));
  while (!opening.isDone()) co_yield engine::Wait::Frame();
  object->assetBundle = opening.result();
  // If the bundle did not open, the request still finishes, with an empty result, and the object
  // does not enter the list.
  if (object->assetBundle) {
    m_assetBundleLoaded.push_back(object);
    request->result = object;
  }
  // Set after the result and the list, so whoever polls isDone can pass the result straight to
  // LoadAsset.
  request->isDone = true;
  std::erase_if(m_assetBundleLoadExecList, [&](const BundleLoad& load) { return load.request == request; });
}

AssetBundleResource AssetBundleLoader::LoadFromFile(const std::string& filePath, uint32_t crc, uint64_t offset) {
  return Load(filePath, [&] { return engine::AssetBundle::LoadFromFile(filePath, crc, offset); });
}
AssetBundleResource AssetBundleLoader::LoadFromBinary(const std::string& filePath, std::vector<uint8_t> binary, uint32_t crc) {
  return Load(filePath, [&] { return engine::AssetBundle::LoadFromMemory(std::move(binary), crc); });
}
AssetBundleResource AssetBundleLoader::LoadFromStream(const std::string& filePath, Stream stream, uint32_t crc) {
  return Load(filePath, [&] { return engine::AssetBundle::LoadFromStream(std::move(stream), crc); });
}
std::shared_ptr<AssetBundleLoadRequest> AssetBundleLoader::LoadFromFileAsync(const std::string& filePath, uint32_t crc,
                                                                             uint64_t offset) {
  return LoadAsync(filePath, [&] { return engine::AssetBundle::LoadFromFile(filePath, crc, offset); });
}
std::shared_ptr<AssetBundleLoadRequest> AssetBundleLoader::LoadFromBinaryAsync(const std::string& filePath,
                                                                               std::vector<uint8_t> binary, uint32_t crc) {
  return LoadAsync(filePath, [&] { return engine::AssetBundle::LoadFromMemory(std::move(binary), crc); });
}
std::shared_ptr<AssetBundleLoadRequest> AssetBundleLoader::LoadFromStreamAsync(const std::string& filePath, Stream stream,
                                                                               uint32_t crc) {
  return LoadAsync(filePath, [&] { return engine::AssetBundle::LoadFromStream(std::move(stream), crc); });
}

std::shared_ptr<engine::Asset> AssetBundleLoader::LoadAsset(const AssetBundleResource& resource, const std::string& assetName) {
  if (!IsLoaded(resource)) return nullptr;
  if (auto cached = resource->GetAsset(assetName)) return cached;
  auto asset = resource->assetBundle->LoadAsset(assetName);
  // A null result is not kept, so a name that failed is looked up in the bundle again next time.
  if (asset) resource->AddAsset(asset);
  return asset;
}

std::vector<std::string> AssetBundleLoader::AssetNamesOf(const AssetBundleObject& object) {
  std::vector<std::string> names = object.assetBundle->GetAllAssetNames();
  for (std::string& name : names) name = LastName(name);
  return names;
}

std::vector<std::shared_ptr<engine::Asset>> AssetBundleLoader::LoadAllAssets(const AssetBundleResource& resource) {
  std::vector<std::shared_ptr<engine::Asset>> assets;
  if (!IsLoaded(resource)) return assets;
  const std::vector<std::string> names = AssetNamesOf(*resource);
  // The number of assets held tells whether everything is there: with 5 names and 5 assets nothing
  // is loaded. The result follows the order of the names, not the order of loading.
  if (resource->count() != static_cast<int32_t>(names.size()))
    for (auto& asset : resource->assetBundle->LoadAllAssets()) resource->AddAsset(std::move(asset));
  for (const std::string& name : names) assets.push_back(resource->GetAsset(name));
  return assets;
}

template <class Request>
engine::Routine AssetBundleLoader::ExecAssetLoad(std::shared_ptr<Request> request, AssetBundleResource object,
                                                 std::function<void()> load) {
  // Holds a user of its own until the routine ends, so an Unload that falls due during the wait
  // cannot release the bundle before `load` has run.
  const Resource::SafeScope scope(object);
  co_yield engine::Wait::Frame();
  load();
  request->isDone = true;
}

std::shared_ptr<AssetLoadRequest> AssetBundleLoader::LoadAssetAsync(const AssetBundleResource& resource,
                                                                    const std::string& assetName) {
  const auto request = std::make_shared<AssetLoadRequest>();
  if (IsLoaded(resource)) {
    request->assetName = assetName;
    request->result = resource->GetAsset(assetName);
  }
  // Done at once in two cases: the asset is held already, or the resource is not loaded, which
  // leaves the result null.
  request->isDone = request->result || !IsLoaded(resource);
  // The lambda takes a plain pointer to the request. That holds because the routine owns the
  // request as its first parameter for as long as the lambda can run.
  if (!request->isDone)
    StartRoutine(ExecAssetLoad(request, resource, [this, request = request.get(), resource] {
      request->result = LoadAsset(resource, request->assetName);
    }));
  return request;
}

std::shared_ptr<AssetMultiLoadRequest> AssetBundleLoader::LoadAllAssetsAsync(const AssetBundleResource& resource) {
  const auto request = std::make_shared<AssetMultiLoadRequest>();
  request->isDone = !IsLoaded(resource);
  if (request->isDone) return request;
  request->assetNames = AssetNamesOf(*resource);
  request->isDone = resource->count() == static_cast<int32_t>(request->assetNames.size());
  if (request->isDone) request->result = LoadAllAssets(resource);
  else
    StartRoutine(ExecAssetLoad(request, resource,
                               [this, request = request.get(), resource] { request->result = LoadAllAssets(resource); }));
  return request;
}

void AssetBundleLoader::Unload(const AssetBundleResource& resource) {
  const bool waiting =
      std::ranges::find(m_assetBundleUnloads, resource) != m_assetBundleUnloads.end();
  if (!waiting && !IsLoaded(resource)) return;
  resource->delayFrameCount = DefaultDelayFrameCount;
  if (!waiting) m_assetBundleUnloads.push_back(resource);
}

void AssetBundleLoader::HandleLate() {
  std::vector<AssetBundleResource> due;
  std::erase_if(m_assetBundleUnloads, [&](const AssetBundleResource& object) {
    // A delay of 2 becomes 1 in the first pass, which keeps the entry, and 0 in the second, which
    // makes it due.
    if (--object->delayFrameCount > 0) return false;
    due.push_back(object);
    return true;
  });
  // Users are dropped after the erase is complete, so a Release finds the queue already settled.
  // `due` keeps the objects alive meanwhile.
  for (const AssetBundleResource& object : due) object->SubRef();
}

}  // namespace Orvane::AssetBundle

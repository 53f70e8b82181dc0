/*
 * Finds the bundle that holds an asset path, opens it or shares one already open, and takes the
 * asset out, either blocking or through futures. The caller's context is asked first, then the
 * dictionary shared by the whole world, and only then is a bundle opened and entered in both.
 * Contexts hold a bundle by raising its count and let go by lowering it. An asynchronous load also
 * raises its context's loading count before opening, so a Dispose() asked for meanwhile waits.
 * Reading and decryption run on workers, and results return to the main thread before a dictionary
 * is touched.
 */
#include "partner/AssetLoader.h"

#include "engine/World.h"
#include "partner/AssetBundleSetting.h"

namespace KvSystem::AssetBundle {

namespace {

template <class T> IFuture<T> Fail(const std::string& message, KvSystemErrorType type) {
  return Futures::Throw<T>(std::make_exception_ptr(KvSystemException(message, type)));
}

template <class T> IFuture<T> FailDisposed() { return Fail<T>("LoadingContext is disposed", KvSystemErrorType::LoadingContextDisposedError); }

/// Brings errors back from the workers as well, since the end of a load may close bundles.
template <class T> IFuture<T> OnMainThread(const IFuture<T>& source) {
  auto delivered = std::make_shared<Future<T>>();
  delivered->SetParent(source);
  // A strong capture would let the source own a callback that owns the source. The posted task
  // does hold it strongly, so the outcome is still there when the main thread copies it.
  source->OnCompleted([delivered, source = std::weak_ptr(source)] {
    CoroutineExecuter::Instance().Post([delivered, source = source.lock()] { delivered->SetOutcomeOf(*source); });
  });
  return delivered;
}

/// An asset is known by the last word of the path it was asked by.
std::string NameOf(std::string_view path) {
  // Without a slash, rfind gives npos and adding 1 wraps to 0, so the whole path is taken.
  // "ui/icons/sword.png" gives "sword", "a.b.png" gives "a.b", and a word without a dot stays
  // whole.
  const std::string_view last = path.substr(path.rfind('/') + 1);
  return std::string(last.substr(0, last.rfind('.')));
}

std::shared_ptr<engine::Asset> Named(std::shared_ptr<engine::Asset> asset, std::string_view path) {
  // The name is written into the asset object itself, so whoever shares that object sees it
  // change. Null passes through for the callers to test.
  if (asset) asset->name = NameOf(path);
  return asset;
}

}  // namespace

BundleReference GlobalLoadingContext::ReferenceFor(const LoadingContext& context, const std::string& name) const {
  BundleReference reference;
  if (context.HasAssetBundleFor(name)) reference = context.For(name);
  else if (ContainsLoadedReference(name)) reference = GetReference(name);
  return reference && reference->Status != AssetBundleReference::Statuses::Disposed ? reference : nullptr;
}

void GlobalLoadingContext::AddReference(const std::string& name, const BundleReference& reference) {
  // An existing entry stays as it was when this throws, so callers ask ReferenceFor() first.
  if (!f_assetBundleDictionary.emplace(name, reference).second) throw std::invalid_argument("bundle opened twice: " + name);
  // The dictionary owns the reference, so a strong capture here would close a ring of ownership.
  reference->Deleted.Add([self = weak_from_this(), name] {
    if (const auto context = self.lock()) context->DeleteReferenceFromPath(name);
  });
}

void GlobalLoadingContext::DeleteReferenceFromPath(const std::string& name) {
  const auto found = f_assetBundleDictionary.find(name);
  if (found == f_assetBundleDictionary.end()) return;
  // The copy keeps the reference alive once its entry is gone. Erasing before Dispose() means that
  // a Deleted event raised by it finds no entry and returns at once.
  const BundleReference reference = found->second;
  f_assetBundleDictionary.erase(found);
  reference->Dispose();
}

void GlobalLoadingContext::ClearDustReferences() {
  // The loop walks a copy, since disposing a reference can erase its entry through the Deleted
  // handler. A bundle that is still opening is passed over until a later call.
  for (const auto& [name, reference] : std::map(f_assetBundleDictionary))
    if (reference->ShouldDispose() && reference->Status == AssetBundleReference::Statuses::Finish) reference->Dispose();
}

void GlobalLoadingContext::Dispose() {
  // The member is emptied first, so Deleted handlers find nothing to erase and cannot disturb the
  // loop.
  for (const auto& [name, reference] : std::exchange(f_assetBundleDictionary, {})) reference->Dispose();
}

void LoadingContext::AddReference(const std::string& name, const BundleReference& reference) {
  // Only the first add of a name raises the count. A second one finds the entry there and changes
  // nothing, which matches the single Decrement() made when the entry goes.
  const bool held = !f_disposed && f_assetBundleDictionary.emplace(name, reference).second;
  if (held || f_disposed) reference->Increment();
  // A context that has ended keeps nothing, and lets go of a bundle that nobody else wants.
  if (f_disposed) reference->Decrement();
}

bool LoadingContext::RemoveReference(const BundleReference& reference) {
  // The entry is found by the reference's own name, which must therefore equal the name it was
  // added under. When there is no entry the count is left alone, so a hold is not given back
  // twice.
  if (f_assetBundleDictionary.erase(reference->AssetBundleName) == 0) return false;
  reference->Decrement();
  return true;
}

bool LoadingContext::HasProgress() const {
  return std::ranges::any_of(f_assetBundleDictionary,
                     [](const auto& each) { return each.second->Status == AssetBundleReference::Statuses::Progress; });
}

void LoadingContext::IncrementLoadingCount() {
  if (!f_disposed) ++f_loadingCount;
}

void LoadingContext::DecrementLoadingCount() {
  // A load may end after DisposeImmidiate() has run; the count no longer matters then.
  if (f_disposed) return;
  --f_loadingCount;
  // With two loads running and a Dispose() requested, the first end takes the count from 2 to 1
  // and keeps the bundles; the second takes it to 0 and releases them.
  if (ShouldDispose()) DisposeImmidiate();
}

void LoadingContext::Dispose() {
  f_disposeRequested = true;
  if (f_loadingCount == 0) DisposeImmidiate();
}

void LoadingContext::DisposeImmidiate() {
  // The flag is set before the bundles are let go, so a reference added from then on is not kept.
  // A second call, such as the destructor's, finds an empty dictionary and lowers no count again.
  f_disposed = true;
  for (const auto& [name, reference] : std::exchange(f_assetBundleDictionary, {})) reference->Decrement();
}

AssetLoader::AssetLoader(std::shared_ptr<AssetBundleIndex> index, std::shared_ptr<IAssetBundleStorage> storage,
                         std::shared_ptr<AssetBundleDownloader> downloader, std::shared_ptr<IDecrypter> decrypter)
    : f_assetbundleLoadQueue(std::make_shared<AssetBundleLoadQueue>()), f_index(std::move(index)), f_storage(std::move(storage)),
      f_downloader(std::move(downloader)), f_decrypter(std::move(decrypter)) {
  // This refers to the world's own slot: the first loader creates the context there and later
  // loaders in the same world share it, and with it the open bundles.
  auto& global = engine::World::Current().State<std::shared_ptr<GlobalLoadingContext>>();
  if (!global) global = std::make_shared<GlobalLoadingContext>();
  f_globalContext = global;
  const AssetBundleSetting& settings = AssetBundleSetting::Settings();
  f_fullKey.assign(settings.fullEncryptionKey.begin(), settings.fullEncryptionKey.end());
  f_simpleKey = static_cast<uint8_t>(settings.simpleEncryptionKey);
}

std::optional<std::string> AssetLoader::GetAssetBundleChecksum(const std::string& path) {
  const AssetBundleInfo* info = InfoFor(path);
  return info ? std::optional(info->checksum) : std::nullopt;
}

std::shared_ptr<Bytes> AssetLoader::ToLoadableBytes(Bytes bytes, EncryptionModes mode) const {
  // Simple decryption works in place on this method's own copy, which is then moved out below.
  // Full decryption yields a new buffer, and other modes pass the bytes on unchanged.
  if (mode == EncryptionModes::Simple) f_decrypter->SimpleDecryption(bytes, f_simpleKey);
  return std::make_shared<Bytes>(mode == EncryptionModes::Full ? f_decrypter->FullDecryption(bytes, f_fullKey)
                                                               : std::move(bytes));
}

AssetLoader::Bundle AssetLoader::ObtainBundle(const AssetBundleInfo& info, LoadingContext& context) {
  if (const BundleReference reference = f_globalContext->ReferenceFor(context, info.name)) {
    // One that is still opening is not waited for.
    if (reference->AssetBundle) context.AddReference(info.name, reference);
    // Null while the bundle is still opening, so a blocking load then answers null. Opening it
    // here a second time would make the global AddReference() throw.
    return reference->AssetBundle;
  }
  // A plain bundle is opened straight from its file. One that is encrypted or marked as compressed
  // goes through memory.
  auto bundle =
      IsPlain(info)
          ? engine::AssetBundle::LoadFromFile(f_storage->PathFor(info.name))
          : engine::AssetBundle::LoadFromMemory(std::move(*ToLoadableBytes(f_storage->Get(info.name), info.encryptionMode)));
  // Nothing has been registered yet, so a failed opening leaves no entry behind and a later load
  // can try again.
  if (!bundle) return nullptr;
  const auto reference = std::make_shared<AssetBundleReference>(bundle);
  reference->AssetBundleName = info.name;
  // The global entry comes first, because it installs the Deleted handler. If the context has
  // already ended, the next line may release the bundle at once, and the handler must be there to
  // remove the entry.
  f_globalContext->AddReference(info.name, reference);
  context.AddReference(info.name, reference);
  return reference->AssetBundle;
}

IAssetLoader::AnyAsset AssetLoader::LoadAccepted(const std::string& path, const Context& context, const Accepts& accepts) {
  const AssetBundleInfo* info = InfoFor(path);
  const Bundle bundle = info ? ObtainBundle(*info, *context) : nullptr;
  return bundle && !context->IsDisposed() ? Named(bundle->LoadAsset(info->GetEntryPath(path), accepts), path) : nullptr;
}

std::vector<IAssetLoader::AnyAsset> AssetLoader::LoadAllAccepted(const std::string& path, const Context& context,
                                                                 const Accepts& accepts) {
  const AssetBundleInfo* info = InfoFor(path);
  const Bundle bundle = info ? ObtainBundle(*info, *context) : nullptr;
  std::vector<AnyAsset> assets;
  if (!bundle || context->IsDisposed()) return assets;
  // The match is on plain text, not on folders: "ui/ic" takes both "ui/icon.png" and
  // "ui/ice/snow.png". Only the one bundle found for the path is searched, and entries that yield
  // no asset are left out.
  for (const std::string& entry : info->entryPathList)
    if (entry.starts_with(path))
      if (auto asset = Named(bundle->LoadAsset(info->GetEntryPath(entry), accepts), entry)) assets.push_back(std::move(asset));
  return assets;
}

IFuture<IAssetLoader::AnyAsset> AssetLoader::LoadAcceptedAsync(const std::string& path, const Context& context,
                                                               const Accepts& accepts, bool temporary) {
  if (!f_index) return Fail<AnyAsset>("AssetBundleIndex is null. Path: " + path, KvSystemErrorType::AssetBundleNullError);
  const AssetBundleInfo* found = InfoFor(path);
  if (!found) return Fail<AnyAsset>("AssetEntry not found. Path: " + path, KvSystemErrorType::AssetBundleNullError);
  // Raised after the early failures, which have nothing to lower, and before the opening, so that
  // Dispose() cannot end the context in between.
  context->IncrementLoadingCount();
  // The continuation runs later, so it keeps its own copy of the info instead of a pointer into
  // the index.
  const auto loaded = Futures::Next(ObtainBundleAsync(*found, context, temporary),
                                    [self = shared_from_this(), info = *found, path, context, accepts](const IFuture<Bundle>& bundle) {
    return self->ExtractAsset(bundle->Result(), info, path, context, accepts);
  });
  return Futures::Finally(loaded, [context](const IFuture<AnyAsset>&) { context->DecrementLoadingCount(); });
}

IFuture<IAssetLoader::AnyAsset> AssetLoader::FetchAndLoadAcceptedAsync(const std::string& path, const Context& context,
                                                                      const Accepts& accepts) {
  const AssetBundleInfo* info = InfoFor(path);
  if (!info) return LoadAcceptedAsync(path, context, accepts, false);
  // The loading count is not raised during the download. A context disposed meanwhile may end at
  // once, and the load that follows then fails with the disposed error.
  return Futures::Next(OnMainThread(f_downloader->DownloadAndSaveAssetBundle(*info)),
                       [self = shared_from_this(), path, context, accepts](const IFuture<Empty>&) {
    return self->LoadAcceptedAsync(path, context, accepts, false);
  });
}

IFuture<AssetLoader::Bundle> AssetLoader::ObtainBundleAsync(const AssetBundleInfo& info, const Context& context, bool temporary) {
  if (context->IsDisposed()) return FailDisposed<Bundle>();
  BundleReference reference = f_globalContext->ReferenceFor(*context, info.name);
  if (reference) {
    context->AddReference(info.name, reference);
    if (reference->Status == AssetBundleReference::Statuses::Finish) return Futures::Return(reference->AssetBundle);
  } else {
    reference = std::make_shared<AssetBundleReference>();
    reference->AssetBundleName = info.name;
    // Registered before the opening starts, so that a second request made meanwhile finds this
    // reference and waits for the same FinishedFuture.
    f_globalContext->AddReference(info.name, reference);
    context->AddReference(info.name, reference);
    const auto opened = OnMainThread(temporary ? OpenDownloadedBundle(info) : OpenStoredBundle(info));
    // The raw pointer keeps the future from owning itself through its own callback.
    opened->OnCompleted([opened = opened.get(), reference, context] {
      if (opened->IsRanToCompletion()) return reference->OnCompleted(opened->GetResult());
      // Only the context that began the opening lets go here. Others that joined keep their hold
      // until they end.
      context->RemoveReference(reference);
      reference->OnError();
    });
  }
  // A future for each holder: one that cancels its load must not cancel the others.
  const auto held = std::make_shared<Future<Bundle>>();
  FutureCompletionSourceEx::From(held, reference->FinishedFuture);
  return held;
}

IFuture<AssetLoader::Bundle> AssetLoader::OpenStoredBundle(const AssetBundleInfo& info) {
  const auto self = shared_from_this();
  if (IsPlain(info))
    return Futures::StartNew([self, name = info.name] { return engine::AssetBundle::LoadFromFile(self->f_storage->PathFor(name)); },
                             CoroutineExecuter::Instance());
  const auto bytes = Futures::StartNew([self, name = info.name, mode = info.encryptionMode] {
    return self->ToLoadableBytes(self->f_storage->Get(name), mode);
  }, ThreadPoolExecuter::Instance());
  // Stored bundles that go through memory share this loader's queue; downloaded ones start a
  // LoadFuture of their own.
  return Futures::Next(bytes, [self](const IFuture<std::shared_ptr<Bytes>>& loadable) {
    return self->f_assetbundleLoadQueue->Enqueue(loadable->Result());
  });
}

IFuture<AssetLoader::Bundle> AssetLoader::OpenDownloadedBundle(const AssetBundleInfo& info) {
  const auto self = shared_from_this();
  return Futures::Next(f_downloader->DownloadAssetBundle(info.name, nullptr), [self, mode = info.encryptionMode](
                                                                                  const IFuture<ByteArray>& downloaded) {
    // Capturing the download keeps its bytes alive until the worker has copied them.
    const auto bytes = Futures::StartNew([self, mode, downloaded] { return self->ToLoadableBytes(*downloaded->Result(), mode); },
                                         ThreadPoolExecuter::Instance());
    const auto opened =
        Futures::Next(Futures::NextOn(bytes, CoroutineExecuter::Instance()), [](const IFuture<std::shared_ptr<Bytes>>& loadable) {
          return std::make_shared<LoadFuture>(loadable->Result())->Start();
        });
    return Futures::Select(opened, [](const IFuture<Bundle>& bundle) {
      // Turning null into an error makes ObtainBundleAsync() take its failure branch instead of
      // completing the reference with no bundle.
      if (!bundle->Result()) throw KvSystemException("AssetBundle is null", KvSystemErrorType::AssetBundleNullError);
      return bundle->Result();
    });
  });
}

IFuture<IAssetLoader::AnyAsset> AssetLoader::ExtractAsset(const Bundle& bundle, const AssetBundleInfo& info,
                                                          const std::string& path, const Context& context,
                                                          const Accepts& accepts) {
  // A missing bundle is reported with the same disposed error as an ended context.
  if (!bundle || context->IsDisposed()) return FailDisposed<AnyAsset>();
  class LoadAssetAsyncFuture : public CoroutineFutureBase<LoadAssetAsyncFuture, AnyAsset> {
   public:
    LoadAssetAsyncFuture(AnyAsset asset, std::string path, Context context)
        : f_request(std::move(asset)), f_path(std::move(path)), f_context(std::move(context)) {}
    engine::Routine Run(std::shared_ptr<Response> response) override {
      while (!f_request.isDone()) co_yield engine::Wait::Frame();
      if (!f_request.result()) throw KvSystemException("Asset not found. File: " + f_path, KvSystemErrorType::AssetNullError);
      // Checked again because frames have passed since the request. Dispose() waits for the
      // loading count, but a direct DisposeImmidiate() does not.
      if (f_context->IsDisposed())
        throw KvSystemException("LoadingContext is disposed", KvSystemErrorType::LoadingContextDisposedError);
      response->SetResult(Named(f_request.result(), f_path));
    }

   private:
    engine::AssetRequest<AnyAsset> f_request;
    std::string f_path;
    Context f_context;
  };
  return std::make_shared<LoadAssetAsyncFuture>(bundle->LoadAsset(info.GetEntryPath(path), accepts), path, context)->Start();
}

}  // namespace KvSystem::AssetBundle

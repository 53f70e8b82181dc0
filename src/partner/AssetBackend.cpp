/*
 * Passes questions about assets to functions that the backend's client plugs in, and derives the
 * static assets' base address from the answer. StaticAssets::Initialize asks through
 * AssetBackend::GetAssetList and stores the shortened address in BaseUrl, so the client must have
 * set AskAssetList before.
 */
#include "partner/AssetBackend.h"

#include "engine/World.h"
#include "partner/Futures.h"

namespace KvSystem {

AssetBackend& AssetBackend::GetInstance() { return engine::World::Current().State<AssetBackend>(); }

IFuture<AssetBackend::BaseUrlReply> AssetBackend::GetAssetBaseUrl() const {
  if (AskAssetBaseUrl) return AskAssetBaseUrl();
  // An unset question becomes a failed future, so callers handle it like any other failure.
  return Futures::Throw<BaseUrlReply>(
      std::make_exception_ptr(InvalidOperationException("no backend to ask for the asset address")));
}

IFuture<AssetBackend::AssetListReply> AssetBackend::GetAssetList(const std::string& name, Manner manner) const {
  if (AskAssetList) return AskAssetList(name, manner);
  return Futures::Throw<AssetListReply>(
      std::make_exception_ptr(InvalidOperationException("no backend to ask for the asset list " + name)));
}

namespace Tallisk {

StaticAssets& StaticAssets::Default() { return engine::World::Current().State<StaticAssets>(); }

IFuture<Empty> StaticAssets::Initialize(const std::string& runtimePlatform) {
  using Reply = AssetBackend::AssetListReply;
  // The callback holds this, so the object has to outlive the pending answer.
  return Futures::Select(AssetBackend::GetInstance().GetAssetList(runtimePlatform), [this](const IFuture<Reply>& listed) {
    BaseUrl = ParseBaseUrl(listed->Result().BaseUrl);
    return Empty::Default;
  });
}

std::string StaticAssets::ParseBaseUrl(std::string baseUrl) {
  const size_t host = baseUrl.find("://") == baseUrl.npos ? 0 : baseUrl.find("://") + 3;
  const size_t path = std::min(baseUrl.find('/', host), baseUrl.size());
  const size_t end = std::min(baseUrl.find_first_of("?#", path), baseUrl.size());
  // Looks only before the query or fragment, whose slashes do not count.
  const size_t last = baseUrl.substr(0, end).rfind('/');
  // The path of a bare host stays "/".
  if (last == baseUrl.npos || last < path) return baseUrl;
  // The path /a/b?q becomes /a?q, and /a becomes /, because path + 1 protects the first slash.
  return baseUrl.erase(std::max(last, path + 1), end - std::max(last, path + 1));
}

}  // namespace Tallisk
}  // namespace KvSystem

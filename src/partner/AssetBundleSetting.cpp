#include "partner/AssetBundleSetting.h"

#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Text.h"
#include "partner/AssetBundleIndex.h"

namespace KvSystem::AssetBundle {

namespace {

std::string JoinPath(std::string_view folder, std::string_view name) {
  std::string path(folder);
  if (!path.empty() && !path.ends_with('/')) path += '/';
  return path.append(name);
}

}  // namespace

std::span<const engine::Field> BundlePlatform::Fields() {
  static const engine::Field fields[] = {FIELD(BundlePlatform, platform)};
  return fields;
}

std::span<const engine::Field> AssetBundleSetting::Fields() {
#define SETTING(member) FIELD(AssetBundleSetting, member)
  static const engine::Field fields[] = {
      SETTING(outputFolder), SETTING(baseUrl), SETTING(indexFolder), SETTING(descriptionFolder), SETTING(originalFolder),
      SETTING(mode), SETTING(debugBuild), SETTING(wwwTimeout), SETTING(assetBundleLoadWorkerNum),
      SETTING(useHttpBasicAuthentication), SETTING(username), SETTING(password), SETTING(preloadPriorityThreshold),
      SETTING(isZlibCompressed), SETTING(usePrefabInAssetBundle), SETTING(zlibCompressedThreshold),
      SETTING(zlibExclusiveAssetBundle), SETTING(assetListPrefix), SETTING(useFullEncryption), SETTING(fullEncryptionSuffix),
      SETTING(fullEncryptionKey), SETTING(useSimpleEncryption), SETTING(simpleEncryptionSuffix), SETTING(simpleEncryptionSpan),
      SETTING(simpleEncryptionInitialSpan), SETTING(simpleEncryptionKey), SETTING(useAssetCompress), SETTING(assetCompressAffix),
      SETTING(assetCompressType), SETTING(assetGroups), SETTING(useGroupDirectory), SETTING(runtimeAssetBasePath),
      SETTING(bundlePlatformList), SETTING(changeDetectionType), SETTING(allDependedFilesSpecificEngineVersion)};
#undef SETTING
  return fields;
}

std::string AssetBundleSetting::GetAssetList(std::string_view platform) {
  const std::string& prefix = Settings().assetListPrefix;
  return prefix.empty() ? std::string(platform) : prefix + "_" + std::string(platform);
}

std::string AssetBundleSetting::PlatformOutputFolder(std::string_view platform) {
  return JoinPath(Settings().outputFolder, GetAssetList(platform));
}

std::string AssetBundleSetting::PlatformRuntimeAssetBasePath(std::string_view platform) {
  return JoinPath(Settings().runtimeAssetBasePath, GetAssetList(platform));
}

std::string AssetBundleSetting::BaseUrl() {
  const AssetBundleSetting& settings = Settings();
  std::string url = settings.baseUrl;
  if (settings.useHttpBasicAuthentication)
    url = engine::Replace(url, "http://", "http://" + settings.username + ":" + settings.password + "@");
  return url + GetRuntimeAssetList() + "/";
}

const BundlePlatform* AssetBundleSetting::GetBundlePlatform(std::string_view platform) {
  for (const BundlePlatform& each : Settings().bundlePlatformList)
    if (each.platform == platform) return &each;
  return nullptr;
}

bool AssetBundleSetting::IsMobileDevice() { return engine::Device::Current().platform == "Android"; }

bool AssetBundleSetting::ShouldUseTalliskAPI() {
  const BuildType mode = Settings().mode;
  return mode == BuildType::UseTalliskAPI || (mode == BuildType::UseLocalBundlePath && IsMobileDevice());
}

void AssetBundleSetting::Clear() {
  const std::string folder = AssetBundleIndexInfo::CacheBasePath();
  for (const std::string& path : engine::Files::List(folder))
    if (path.find('/', folder.size()) == path.npos) engine::Files::Delete(path);
}

std::string WithoutUser(std::string url) {
  const size_t scheme = url.find("://");
  if (scheme == url.npos) return url;
  const size_t host = scheme + 3, end = std::min(url.find_first_of("/?#", host), url.size());
  const size_t at = url.substr(0, end).rfind('@');
  if (at != url.npos && at >= host) url.erase(host, at + 1 - host);
  return url;
}

}  // namespace KvSystem::AssetBundle

/*
 * Finds a resource in the first place that has it, among cache folders, shipped files and built-in
 * resources, in an order set by the load mode. Init comes first, as it sets the name and raises
 * the loading flag; LoadAsync then walks the places, opens a bundle if it found a file, waits for
 * the bundle's dependencies and takes the assets that GetRsType accepts. Finish settles the
 * outcome of that load. Owners are only recorded here: an empty list does not itself unload
 * anything.
 */
#include "assets/RsObject.h"

#include "assets/AssetBundleDecodeStream.h"
#include "assets/AssetFile.h"
#include "assets/Resource.h"
#include "engine/AssetBundle.h"
#include "engine/Enum.h"
#include "engine/Resources.h"
#include "engine/World.h"
#include "framework/BuildTime.h"
#include "framework/HashCode.h"

namespace Orvane {

using Location = AssetFile::AssetLocation;
using engine::Asset;

namespace {

using enum AssetFile::AssetLocation;

// The spans refer to static arrays, so they stay valid after the return. An unknown mode gets an
// empty span, and with it no place to look.
std::span<const Location> LocationsOf(LoadMode mode) {
  static constexpr Location INTERNAL_FIRST[] = {
      InStreamingAssetsDirectory, InResourcesDirectory, InTemporaryCacheNecessaryDirectory, InTemporaryCacheGeneralDirectory,
      InTemporaryCacheExpansionDirectory, InTemporaryCachePrioritizeDirectory, InTemporaryCacheDirectory};
  static constexpr Location EXTERNAL_FIRST[] = {
      InTemporaryCacheNecessaryDirectory, InTemporaryCacheGeneralDirectory, InTemporaryCacheExpansionDirectory,
      InTemporaryCachePrioritizeDirectory, InTemporaryCacheDirectory, InStreamingAssetsDirectory, InResourcesDirectory};
  // The general cache folder is left out in this mode.
  static constexpr Location NECESSARY_FIRST[] = {
      InTemporaryCacheNecessaryDirectory, InTemporaryCacheExpansionDirectory, InTemporaryCachePrioritizeDirectory,
      InTemporaryCacheDirectory, InStreamingAssetsDirectory, InResourcesDirectory};
  switch (mode) {
    case LoadMode::PrioritizeInternal: return INTERNAL_FIRST;
    case LoadMode::PrioritizeExternal: return EXTERNAL_FIRST;
    case LoadMode::PrioritizeExternalNecessary: return NECESSARY_FIRST;
    // Relies on the order above: the two internal places must stay at the head of INTERNAL_FIRST,
    // just as the five cache folders must lead EXTERNAL_FIRST for the next case.
    case LoadMode::InternalOnly: return std::span(INTERNAL_FIRST).first(2);
    case LoadMode::ExternalOnly: return std::span(EXTERNAL_FIRST).first(5);
  }
  return {};
}

std::string FolderOf(Location location) {
  switch (location) {
    case InStreamingAssetsDirectory: return AssetFile::GetStreamingAssetsDirectoryName(true);
    case InTemporaryCacheDirectory: return AssetFile::GetTemporaryCacheDirectoryName(true);
    case InTemporaryCacheNecessaryDirectory:
    case InTemporaryCacheGeneralDirectory:
    case InTemporaryCacheExpansionDirectory:
    case InTemporaryCachePrioritizeDirectory:
      // The type is the distance from the necessary folder, which itself gives 0. The four
      // locations must therefore follow each other in the same order as the bundle types.
      return AssetFile::GetTemporaryCacheDirectoryName(
          static_cast<AssetFile::AssetBundleType>(+location - +InTemporaryCacheNecessaryDirectory), true);
    default: return {};
  }
}

}  // namespace

// The loading flag is up from here on, before any load has begun, so a waiting caller does not
// take the resource for finished. An object or unload request from earlier use is not reset.
void RsObject::Init(std::string_view fileName) {
  f_fileName = fileName;
  f_fileNameHashCode = HashCode::Make(fileName);
  f_error = false;
  f_loading = true;
}

// There is nothing to load without a kind; the flag still has to fall, or IsLoading would stay
// true.
bool RsObject::Load() {
  f_loading = false;
  return false;
}

RsObject::AssetType RsObject::GetRsType() const {
  return [](const std::shared_ptr<Asset>& asset) { return asset != nullptr; };
}

std::vector<RsObject::Place> RsObject::PlacesOf(LoadMode loadMode, std::string_view name) {
  std::vector<Place> places;
  for (const Location location : LocationsOf(loadMode))
    places.push_back({+location, location == InResourcesDirectory ? std::string() : FolderOf(location).append(name)});
  return places;
}

// Built-in resources do not count: their empty path is skipped.
bool RsObject::ExistsAssetBundleFile(std::string_view fileName, LoadMode loadMode) {
  const std::string name = AssetFile::AddExtensionOfAssetEncode(AssetFile::MakeHashCodeFileName(fileName));
  const auto places = PlacesOf(loadMode, name);
  return std::ranges::any_of(places,
                     [](const Place& p) { return !p.path.empty() && engine::Files::Exists(p.path); });
}

// The object is overwritten even when nothing is found, while the location changes only on
// success.
bool RsObject::LoadBuiltIn() {
  f_object = engine::Resources::Get().Find(f_fileName, GetRsType());
  if (f_object == nullptr) return false;
  f_assetLocation = +InResourcesDirectory;
  return true;
}

// Both locals work by their lifetime and must exist until LoadBuiltIn has returned.
bool RsObject::LoadBuiltInAside() {
  const BuildTime reading;
  const engine::DrawPicturesLater later;
  return LoadBuiltIn();
}

// Success is judged by the object alone. On failure the location of a file that was found but gave
// nothing is overwritten with Unknown.
void RsObject::Finish(float started) {
  f_error = f_object == nullptr;
  if (f_error) f_assetLocation = +Unknown;
  f_loading = false;
  f_timeFinishedForLoading = engine::World::Current().clock().realtimeSinceStartup() - started;
}

engine::Routine RsObject::LoadAsync(LoadMode loadMode) {
  // The routine holds its own object, so it can't be destroyed between two frames.
  const std::shared_ptr<RsObject> kept = shared_from_this();
  const float started = engine::World::Current().clock().realtimeSinceStartup();
  const std::string name = AssetFile::AddExtensionOfAssetEncode(AssetFile::MakeHashCodeFileName(f_fileName));
  std::string path;
  for (const Place& place : PlacesOf(loadMode, name)) {
    // The built-in place is tested by loading from it, the others only by whether the file exists.
    // A built-in hit leaves the path empty, which skips the whole bundle part below.
    if (place.path.empty() ? LoadBuiltInAside() : engine::Files::Exists(place.path)) {
      f_assetLocation = place.location;
      path = place.path;
      break;
    }
  }
  if (!path.empty()) {
    std::unique_ptr<AssetBundleDecodeStream> stream;
    try {
      stream = std::make_unique<AssetBundleDecodeStream>(path, f_fileName);
      f_dependencyFileNames = stream->DependencyNames();
    } catch (const std::runtime_error&) {
      // A damaged or foreign file: what is built in takes its place.
    }
    if (stream != nullptr) {
      std::vector<std::shared_ptr<RsObject>> dependencies;
      // Taken by reference: the folder names are stripped in the stored list itself, so
      // GetDependencyFileNames also returns the short names.
      for (std::string& dependency : f_dependencyFileNames) {
        for (const std::string_view group : {AssetFile::NECESSARY_DIRECTORY, AssetFile::GENERAL_DIRECTORY,
                                             AssetFile::EXPANSION_DIRECTORY, AssetFile::PRIORITIZE_DIRECTORY})
          dependency = engine::Replace(dependency, group, "");
        dependencies.push_back(Resource::GetInstance()->LoadDependency(dependency, *this));
      }
      const auto loaded = [&dependencies] {
        // A null dependency counts as done, and so does one that has failed, so neither can hold
        // up the load for ever.
        return std::ranges::none_of(dependencies,
                            [](const auto& d) { return d != nullptr && d->IsLoading(); });
      };
      while (!loaded()) co_yield engine::Wait::Frame();
      // Opened only once no dependency is loading any more; the bundle takes over the stream.
      f_assetBundle = engine::AssetBundle::LoadFromStream(std::move(stream));
      // Created after the wait and gone at the end of this block, so neither is held across a
      // frame.
      const BuildTime reading;
      const engine::DrawPicturesLater later;
      if (f_assetBundle != nullptr) {
        // One file may be several things: a drawn picture is an image, and a texture for whoever asks for that.
        f_objects = f_assetBundle->LoadAllAssets(GetRsType());
        // Nothing fits the kind, so everything is taken. The typed getters may then return null
        // although the load counts as a success.
        if (f_objects.empty()) f_objects = f_assetBundle->LoadAllAssets();
      }
      if (!f_objects.empty()) f_object = f_objects.front();
    }
    // Reached when the file could not be read or held no assets. The built-in resources are tried
    // whatever the mode says.
    if (f_object == nullptr) LoadBuiltInAside();
  }
  // It may also show what another one has ordered. Texts and bytes show nothing.
  if (f_object != nullptr && f_object->kind() != "TextAsset") f_pictures = engine::PicturesAtWork::Now();
  // The time includes the wait for dependencies, but not pictures that are still being drawn.
  Finish(started);
  co_yield engine::Wait::Frame();
}

// Name and owners are kept. Kinds that need the object for their own clean-up must do that before
// calling this.
void RsObject::Unload() {
  f_dependencyFileNames.clear();
  f_objects.clear();
  f_object = nullptr;
  // What was taken from the bundle lives on with whoever shows it.
  if (f_assetBundle != nullptr) f_assetBundle->Unload(false);
  f_assetBundle = nullptr;
}

// Removes one entry only: a task that was added twice still owns the resource after one call.
void RsObject::RemoveOwner(Task* owner) {
  const auto found = std::ranges::find_if(f_owners, [&](const auto& o) { return o == owner; });
  if (found != f_owners.end()) f_owners.erase(found);
  DropEndedOwners();
}

// Entries whose task is gone are passed over before any pointers are compared.
bool RsObject::ExistsOwner(const Task* owner) const {
  return std::ranges::any_of(f_owners, [&](const auto& o) { return o && o.get() == owner; });
}

void RsObject::DropEndedOwners() {
  // What no task asked for stays.
  std::erase_if(f_owners, [](const auto& o) { return o.assigned() && (!o || o->IsExited()); });
}

}  // namespace Orvane

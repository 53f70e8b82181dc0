/*
 * Loads one cue sheet from the download cache or the game's own files and tells Sound which cue
 * numbers it brings. Load and LoadAsync both start with Begin, look for a sheet file and pass its
 * path without the ending to Register, which adds the sheet to the engine under its last name and
 * lists its cues. LoadAsync follows the places its load mode gives, while Load tries the cache
 * first. Unload takes the sheet out again, by the flag and the name that loading left behind.
 */
#include "assets/AssetFile.h"
#include "assets/RsKinds.h"
#include "assets/Sound.h"
#include "engine/Files.h"
#include "engine/SoundComponents.h"
#include "engine/World.h"

namespace Orvane {

namespace {

constexpr int32_t CACHED = +AssetFile::AssetLocation::InTemporaryCacheDirectory;
constexpr int32_t BUILT_IN = +AssetFile::AssetLocation::InResourcesDirectory;

/// Shipped sheets keep their plain names, so they are found as built in.
bool IsShipped(int32_t location) { return location == +AssetFile::AssetLocation::InStreamingAssetsDirectory; }

bool Contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

// Without a slash, rfind gives npos and adding 1 wraps to 0, so the whole name remains.
// "Sounds/abc" has its slash at 6 and yields "abc".
std::string_view LastName(std::string_view fileName) { return fileName.substr(fileName.rfind('/') + 1); }

Sound::Type TypeOf(std::string_view sheetName) {
  if (Contains(sheetName, RsSound::SHEET_NAME_BGM)) return Sound::Type::Stream;
  if (Contains(sheetName, RsSound::SHEET_NAME_EFFECT) || Contains(sheetName, RsSound::SHEET_NAME_JINGLE))
    return Sound::Type::Effect;
  return Contains(sheetName, RsSound::SHEET_NAME_VOICE) ? Sound::Type::Voice : Sound::Type::Effect;
}

std::string With(std::string path, std::string_view ending) { return path.append(ending); }

}  // namespace

bool RsSound::NeedsSoundData(std::string_view sheetName) {
  return Contains(sheetName, SHEET_NAME_BGM) || Contains(sheetName, SHEET_NAME_VOICE);
}

std::shared_ptr<engine::AudioClip> RsSound::GetAudioClip() const {
  return std::dynamic_pointer_cast<engine::AudioClip>(f_object);
}

void RsSound::Begin() {
  f_cueNames.clear();
  f_sheetName = LastName(f_fileName);
  f_error = false;
}

// An empty path or an engine that is not initialized counts as a failure, and AddSheet is then not
// called. The cues are filed under the full file name, by which a channel finds the sheet again,
// but their kind is read from the last name.
void RsSound::Register(const std::string& path) {
  std::vector<std::string> errors;
  f_registered = !path.empty() && engine::CueInitializer::IsInitialized() &&
                 engine::Sounds().AddSheet(f_sheetName, With(path, ACB_FILE_EXTENSION), errors);
  for (const std::string& error : errors) engine::World::Current().reportError(error);
  f_error = !f_registered;
  if (const engine::SoundSheet* sheet = engine::Sounds().FindSheet(f_sheetName)) {
    for (const engine::SoundCue& cue : sheet->cues()) {
      Sound::GetInstance()->AddSoundData(TypeOf(f_sheetName), f_fileName, cue.id);
      f_cueNames[cue.id] = cue.name;
    }
  }
}

bool RsSound::Load() {
  Begin();
  f_loading = false;
  const std::string cached = AssetFile::GetTemporaryCacheDirectoryName(true) + AssetFile::MakeHashCodeFileName(f_fileName);
  if (engine::Files::Exists(With(cached, ACB_FILE_EXTENSION))) {
    f_assetLocation = CACHED;
    Register(cached);
  }
  if (!f_registered) Register(AssetFile::GetStreamingAssetsDirectoryName(true) + f_fileName);
  return !f_error;
}

engine::Routine RsSound::LoadAsync(LoadMode loadMode) {
  // The coroutine outlives the call that starts it, so it holds a reference to its own object
  // until it is done.
  const std::shared_ptr<RsObject> kept = shared_from_this();
  const float started = engine::World::Current().clock().realtimeSinceStartup();
  Begin();
  for (const Place& place : PlacesOf(loadMode, AssetFile::MakeHashCodeFileName(f_fileName))) {
    if (IsShipped(place.location)) continue;
    const bool builtIn = place.path.empty();
    const std::string path = builtIn ? AssetFile::GetStreamingAssetsDirectoryName(true) + f_fileName : place.path;
    if (!engine::Files::Exists(With(path, ACB_FILE_EXTENSION))) continue;
    f_assetLocation = builtIn ? BUILT_IN : CACHED;
    // Music and voices are only whole with their second file; what is built in has both in one.
    if (!builtIn && NeedsSoundData(f_sheetName) && !engine::Files::Exists(With(path, AWB_FILE_EXTENSION))) {
      f_assetLocation = 0;
      break;
    }
    Register(path);
    // A damaged download leaves its place to what is built in.
    if (f_registered) break;
  }
  // Begin has cleared the error, so if no place had a usable file, this empty path sets it again.
  if (!f_registered) Register({});
  f_loading = false;
  f_timeFinishedForLoading = engine::World::Current().clock().realtimeSinceStartup() - started;
  co_yield engine::Wait::Frame();
}

void RsSound::Unload() {
  // Clearing the flag in the same step makes a second call do nothing.
  if (std::exchange(f_registered, false)) engine::Sounds().RemoveSheet(f_sheetName);
}

bool RsSound::ExistsSoundFile(std::string_view fileName, LoadMode loadMode) {
  for (const Place& place : PlacesOf(loadMode, AssetFile::MakeHashCodeFileName(fileName))) {
    // Only downloaded files count here; an empty path stands for what is built in.
    if (place.path.empty() || IsShipped(place.location)) continue;
    if (!engine::Files::Exists(With(place.path, ACB_FILE_EXTENSION))) continue;
    return !NeedsSoundData(LastName(fileName)) || engine::Files::Exists(With(place.path, AWB_FILE_EXTENSION));
  }
  return false;
}

}  // namespace Orvane

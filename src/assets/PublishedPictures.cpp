/*
 * Loads flyers and comic pages from the cache and fetches newer ones from the server. Load starts
 * a phase in which OnUpdate launches Run as a routine; Run hands over to the derived class's
 * LoadFromCacheOrDownload and then clears f_downloading, which lets the next update go idle. Both
 * derived classes call Ask for the server's revision.json first, because Ask also finds the base
 * address that Fetch needs. After a wait they check IsExited before they touch the save data.
 */
#include "assets/PublishedPictures.h"

#include "assets/AssetFile.h"
#include "assets/Resource.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Date.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "partner/AssetBackend.h"
#include "partner/CustomDownloadHandlerScript.h"

#include <algorithm>

namespace Orvane {

using engine::Routine;
using engine::Wait;

namespace {

/// Names come from the server; none may lead out of the folder.
bool IsSafe(std::string_view path) {
  // Two dots are refused wherever they stand, so even "a..b.png" is turned down.
  return !path.empty() && path.front() != '/' && path.find("..") == std::string_view::npos &&
         path.find('\\') == std::string_view::npos;
}

// CachedFiles recognises pictures by this ending, so a file stored under another one would never
// be found again.
std::string ToCacheName(std::string_view path) { return engine::Replace(path, ".png", ".dat"); }

std::vector<std::string> CachedFiles(const std::string& folder) {
  std::vector<std::string> files = File::GetAllFilesInDirectory(folder, File::DirectoryPathType::Absolute);
  std::erase_if(files, [](const std::string& file) { return !file.ends_with(".dat"); });
  return files;
}

}  // namespace

// What both have in common

void PublishedPictures::Load() {
  f_downloadedTexture = nullptr;
  SetPhase(PHASE_LOAD);
}

void PublishedPictures::OnUpdate() {
  if (GetPhase() != PHASE_LOAD) return;
  if (GetPhaseTime() == 0) {
    // Set before the routine starts, because Run clears it and may get there without waiting even
    // once.
    f_downloading = true;
    // One number serves all requests of a load. The next load draws again, so a cache that goes by
    // the full address has no old answer for it.
    f_randomQuery = Random::NextInt(2147483647, 0);
    resource()->StartRoutine(Run());
  } else if (!f_downloading) {
    SetPhase(PHASE_IDLE);
  }
}

void PublishedPictures::Exit() {
  // The pointer is not cleared here: a routine that waits in Ask or Fetch still reads f_www and
  // resets it itself.
  if (f_www != nullptr) f_www->Dispose();
  f_downloadedTexture = f_lastSavedTexture = nullptr;
  Task::Exit();
}

Routine PublishedPictures::Run() {
  // The routine belongs to resource() and uses this object after every wait, so it holds on to the
  // object until it ends.
  const engine::Own<PublishedPictures> kept(this);
  co_yield LoadFromCacheOrDownload();
  // Reached as well when the derived routine gives up early; otherwise the task would stay in its
  // load phase.
  f_downloading = false;
}

Routine PublishedPictures::AskBaseUrl() {
  // A known address is kept for later loads. After a failed reply it stays empty, and the next Ask
  // tries again.
  if (!f_baseUrl.empty()) co_return;
  const auto reply = KvSystem::AssetBackend::GetInstance().GetAssetBaseUrl();
  const auto completed = [reply] { return reply->IsCompleted(); };
  co_yield Wait::Until(completed);
  if (reply->IsFaulted() || reply->IsCanceled()) co_return;
  // The last step of the address is the folder of this version's assets. A host alone has none.
  const std::string& address = reply->Result().BaseUrl;
  const size_t last = address.rfind('/'), host = address.find("://");
  // A path ending in "/a/v12" keeps "/a/". With a host alone the last slash is the second one of
  // "://", so a slash is added instead of cutting the host away. Text without any slash gives an
  // empty address, which counts as none.
  f_baseUrl = host != address.npos && last == host + 2 ? address + "/" : address.substr(0, last + 1);
}

std::string PublishedPictures::Address(std::string_view name) const {
  return engine::FormatText("{0}{1}{2}?key={3}", f_baseUrl, f_serverFolder, name, f_randomQuery);
}

std::string PublishedPictures::CacheFolder() const {
  return AssetFile::GetTemporaryCacheDirectoryName(true).append(f_cacheFolder);
}

Routine PublishedPictures::Ask(std::string name) {
  // An empty answer stands for every kind of failure: no address, an exit or a request error.
  f_answer.clear();
  co_yield AskBaseUrl();
  if (f_baseUrl.empty() || IsExited()) co_return;
  f_www = engine::WebRequest::Get(Address(name));
  f_www->Send();
  const auto done = [this] { return f_www->done(); };
  co_yield Wait::Until(done);
  if (f_www->error().empty()) f_answer = f_www->text();
  f_www = nullptr;
}

Routine PublishedPictures::Fetch(std::string name, std::string fileName) {
  // Failure is assumed from the start, so each early return reports it; only a finished write sets
  // None.
  f_errorType = ErrorType::DownloadFailed;
  if (f_baseUrl.empty() || IsExited()) co_return;
  const auto picture = std::make_shared<CustomDownloadHandlerScript>();
  f_www = engine::WebRequest::Get(Address(name), picture);
  f_www->Send();
  const auto done = [this] { return f_www->done(); };
  co_yield Wait::Until(done);
  // Without an announced length nobody knows whether the picture is whole.
  if (f_www->error().empty() && picture->GetLength() > 0) {
    engine::Files::CreateFolder(fileName.substr(0, fileName.rfind('/')));
    // Only the first GetLength() bytes are written. The buffer must hold at least that many.
    const auto bytes = std::span<const uint8_t>(*picture->GetBytes()).first(static_cast<size_t>(picture->GetLength()));
    f_errorType = engine::Files::Replace(fileName, bytes) ? ErrorType::None : ErrorType::SaveFailed;
  }
  f_www = nullptr;
}

PublishedPictures::Texture PublishedPictures::LoadTexture(const std::string& fileName) {
  const auto bytes = engine::Files::Read(fileName);
  if (!bytes) return nullptr;
  Texture texture = engine::Texture2D::FromFile(*bytes);
  if (texture != nullptr && texture->width() >= TEXTURE_SIZE_MIN && texture->height() >= TEXTURE_SIZE_MIN) return texture;
  // A picture that cannot be decoded or is too small is removed, so that the next load finds no
  // file and fetches it again.
  engine::Files::Delete(fileName);
  return nullptr;
}

// Flyers

std::span<const engine::Field> FlyerConfig::FlyerInfo::Fields() {
  static const engine::Field fields[] = {FIELD(FlyerInfo, ID), FIELD(FlyerInfo, revision)};
  return fields;
}

std::span<const engine::Field> FlyerConfig::Fields() {
  static const engine::Field fields[] = {FIELD(FlyerConfig, shownIDList), FIELD(FlyerConfig, saveInfoList)};
  return fields;
}

std::span<const engine::Field> FlyerDownloader::FlyerInfo::Fields() {
  static const engine::Field fields[] = {FIELD(FlyerInfo, ID), FIELD(FlyerInfo, openDate), FIELD(FlyerInfo, closeDate),
                                         FIELD(FlyerInfo, path), FIELD(FlyerInfo, revision)};
  return fields;
}

// The pointer leads into saveInfoList and may dangle once SetRevision adds an entry.
const FlyerConfig::FlyerInfo* FlyerConfig::FindSaveFlyerInfo(int32_t ID) const {
  const auto found = std::ranges::find(saveInfoList, ID, &FlyerInfo::ID);
  return found != saveInfoList.end() ? &*found : nullptr;
}

// Replaces the entry of a known ID instead of adding a second one. Saving is left to the caller.
void FlyerConfig::SetRevision(int32_t ID, std::string_view revision) {
  const auto found = std::ranges::find(saveInfoList, ID, &FlyerInfo::ID);
  if (found != saveInfoList.end()) {
    found->revision = revision;
  } else {
    saveInfoList.push_back({ID, std::string(revision)});
  }
}

FlyerDownloader::FlyerDownloader() : PublishedPictures("static/flyer/", FLYER_TEXTURE_SUB_URL) {}

std::string FlyerDownloader::ToLocalPath(const FlyerInfo& flyerInfo) const { return CacheFolder() + ToCacheName(flyerInfo.path); }

Routine FlyerDownloader::LoadFromCacheOrDownload() {
  struct FlyerData {
    static std::span<const engine::Field> Fields() {
      static const engine::Field fields[] = {FIELD(FlyerData, datas)};
      return fields;
    }
    std::vector<FlyerInfo> datas;
  };
  co_yield Ask("revision.json");
  // A game that has started anew meanwhile has saves of its own, which may not be read yet.
  if (IsExited()) co_return;
  // Without an answer the flyers of an earlier load stay in use. An answer that cannot be parsed
  // ends the load before anything is deleted.
  if (!f_answer.empty()) {
    auto data = engine::FromJson<FlyerData>(f_answer);
    if (!data) co_return;
    f_flyers = std::move(data->datas);
  }

  const auto timeOf = [](const std::string& date) {
    const auto time = engine::DateTime::Parse(date);
    // An unreadable date becomes 0. As an opening date that means already open, as a closing date
    // long over.
    return time ? Date::GetUnixTime(time->ticks()) : 0;
  };
  const int64_t now = Work().GetUnixTime();
  FlyerConfig& config = Work().flyerSaveData->config;
  std::vector<FlyerInfo> expired, cached, wanted;
  for (const FlyerInfo& flyer : f_flyers) {
    if (!IsSafe(flyer.path)) continue;
    if (now < timeOf(flyer.openDate) || now > timeOf(flyer.closeDate)) {
      expired.push_back(flyer);
      continue;
    }
    const FlyerConfig::FlyerInfo* saved = config.FindSaveFlyerInfo(flyer.ID);
    // All three must hold. With "3" saved and "4" announced the flyer is fetched again, and so it
    // is when only its file is gone.
    const bool current = saved != nullptr && saved->revision == flyer.revision && engine::Files::Exists(ToLocalPath(flyer));
    (current ? cached : wanted).push_back(flyer);
  }
  // Files of wanted flyers get no protection here, since they are fetched below anyway.
  DeleteExpired(expired, cached);
  // Must run before the downloads, because it sets f_shownIDListCleared, which decides below
  // whether a new picture is loaded.
  Pick(cached);

  for (const FlyerInfo& flyer : wanted) {
    const std::string fileName = ToLocalPath(flyer);
    co_yield Fetch(flyer.path, fileName);
    if (IsExited()) co_return;
    // One failure does not stop the others. Its revision is not noted, so the next load tries it
    // again.
    if (f_errorType != ErrorType::None) continue;
    config.SetRevision(flyer.ID, flyer.revision);
    // Takes the first new picture that can be decoded; the others are only stored for later.
    if (!f_shownIDListCleared && f_downloadedTexture == nullptr) f_downloadedTexture = LoadTexture(fileName);
  }
  Work().flyerSaveData->Save(true);
}

void FlyerDownloader::DeleteExpired(const std::vector<FlyerInfo>& expired, const std::vector<FlyerInfo>& cached) const {
  for (const std::string& file : CachedFiles(CacheFolder())) {
    // The slash makes the whole name count: "1.dat" must not match a file called "11.dat".
    const auto isOf = [&file](const FlyerInfo& flyer) { return file.ends_with("/" + ToCacheName(flyer.path)); };
    // A picture may come back under another number.
    if (std::ranges::any_of(expired, isOf) && std::ranges::none_of(cached, isOf)) engine::Files::Delete(file);
  }
}

void FlyerDownloader::Pick(const std::vector<FlyerInfo>& cached) {
  if (cached.empty()) return;
  // Works on a copy; the saved list is not changed here.
  f_shownIDList = Work().flyerSaveData->config.shownIDList;
  const auto next = std::ranges::find_if(cached, [this](const FlyerInfo& flyer) {
    return std::ranges::find(f_shownIDList, flyer.ID) == f_shownIDList.end();
  });
  // Once every cached flyer was shown, the round starts over with an empty list and no picture is
  // chosen. With 1 and 2 shown and 1, 2, 3 cached, 3 is next instead.
  if (next == cached.end()) {
    f_shownIDListCleared = true;
    f_shownIDList.clear();
    return;
  }
  f_shownIDList.push_back(next->ID);
  f_lastSavedTexture = LoadTexture(ToLocalPath(*next));
}

// Comics

std::span<const engine::Field> MangaConfig::Fields() {
  static const engine::Field fields[] = {
      FIELD_NAMED(MangaConfig, mangaRevision, "revision"), FIELD_NAMED(MangaConfig, appVersion, "version"),
      FIELD_NAMED(MangaConfig, viewYear, "year"), FIELD_NAMED(MangaConfig, viewWeekNo, "weekNo")};
  return fields;
}

MangaDownloader::MangaDownloader() : PublishedPictures("static/manga/", MANGA_TEXTURE_SUB_URL) {}

int32_t MangaDownloader::GetWeekNo(int32_t time) {
  // The date is one number, year, month and day in a row: 20240108 gives 2024, 1 and 8.
  const int32_t year = time / 10000;
  const engine::DateTime first(year, 1, 1), date(year, time / 100 % 100, time % 100);
  const auto day = static_cast<int32_t>((date - first).ticks / engine::TimeSpan::FromDays(1).ticks);
  // Counted from Monday.
  const int32_t weekday = (first.dayOfWeek() + 6) % 7;
  // Week 1 begins on 1 January and each Monday starts another. In 2024 that day was a Monday, so 8
  // January has day 7 and weekday 0: 7 / 7 + 1 = 2. In 2023 it was a Sunday, so 2 January is
  // already in week 2: (1 + 6) / 7 + 1.
  return (day + weekday) / 7 + 1;
}

std::string MangaDownloader::GetMangaTextureName(int32_t year, int32_t weekNo, bool fake) {
  // Year 2024 and week 5 give "2024/2024_05". The leading zero keeps the names in order of time
  // when they are compared as text.
  return engine::FormatText("{0}/{0}_{1:D2}", year, weekNo) + (fake ? ".dat" : ".png");
}

Routine MangaDownloader::LoadFromCacheOrDownload() {
  struct ServerData {
    static std::span<const engine::Field> Fields() {
      static const engine::Field fields[] = {FIELD(ServerData, revision)};
      return fields;
    }
    std::string revision;
  };
  // Earlier versions kept the pages under their plain name.
  engine::Files::DeleteFolder(AssetFile::GetTemporaryCacheDirectoryName(true) + "manga");
  const std::vector<std::string> files = CachedFiles(CacheFolder());
  // The greatest path is the latest week, thanks to the fixed width of the names.
  const auto newest = std::ranges::max_element(files);
  // Loaded before the server is asked, so there is a page to show during the wait or when it
  // fails.
  f_lastSavedTexture = newest != files.end() ? LoadTexture(*newest) : nullptr;

  co_yield Ask("revision.json");
  if (IsExited()) co_return;
  MangaSaveData& saved = *Work().mangaSaveData;
  // A missing or broken answer gives an empty revision, which counts as unchanged.
  const std::string revision = engine::FromJson<ServerData>(f_answer).value_or(ServerData()).revision;
  const bool changed = !revision.empty() && revision != saved.mangaRevision;

  const int32_t today = WorkArea::UnixTimeToDateValue(Work().GetUnixTime());
  const int32_t year = today / 10000, weekNo = GetWeekNo(today);
  const std::string fileName = CacheFolder() + GetMangaTextureName(year, weekNo, true);
  // When the cached page is good enough, Fetch never runs and the check at the end must not see an
  // older error.
  f_errorType = ErrorType::None;
  if (changed || !engine::Files::Exists(fileName)) {
    co_yield Fetch(GetMangaTextureName(year, weekNo, false), fileName);
    if (IsExited()) co_return;
    // The revision is noted only once the page is stored; after a failure the next load still sees
    // a change.
    if (changed && f_errorType == ErrorType::None) {
      saved.mangaRevision = revision;
      saved.Save(true);
    }
  }
  if (f_errorType == ErrorType::None) f_downloadedTexture = LoadTexture(fileName);
}

}  // namespace Orvane

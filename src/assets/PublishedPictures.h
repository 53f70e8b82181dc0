#pragma once

#include "engine/Routine.h"
#include "engine/Texture.h"
#include "engine/WebRequest.h"
#include "framework/Task.h"
#include "player/JsonSaveData.h"

namespace Orvane {

/// Fetches pictures that the server publishes for the loading screen, and keeps them as files in the cache. A file that
/// shows no picture of a decent size is deleted when it is read, and so fetched again.
class PublishedPictures : public Task {
 public:
  using Texture = std::shared_ptr<engine::Texture2D>;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1;
  static constexpr int32_t TEXTURE_SIZE_MIN = 320;
  /// Their folders in the cache: the hashes of "flyer" and "manga".
  static constexpr std::string_view FLYER_TEXTURE_SUB_URL = "1543627110/", MANGA_TEXTURE_SUB_URL = "1985650179/";

  enum class ErrorType : int32_t { None = -1, DownloadFailed = 1, SaveFailed = 2 };

  virtual void Load();
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  /// The one that this load has fetched, and the one that was here before. Null without.
  const Texture& GetDownloadedTexture() const { return f_downloadedTexture; }
  const Texture& GetLastSavedTexture() const { return f_lastSavedTexture; }

  void OnUpdate() override;
  using Task::Exit;
  void Exit() override;

 protected:
  /// `serverFolder` lies below the server's folder of assets, `cacheFolder` below the cache.
  PublishedPictures(std::string_view serverFolder, std::string_view cacheFolder)
      : f_serverFolder(serverFolder), f_cacheFolder(cacheFolder) {}

  /// The work of one load, and its end.
  virtual engine::Routine LoadFromCacheOrDownload() = 0;
  std::string CacheFolder() const;
  static Texture LoadTexture(const std::string& fileName);

  // Steps of the work. Each leaves its result in the object.
  /// `f_answer` is the text; empty after a failure.
  engine::Routine Ask(std::string name);
  /// `f_errorType` tells about a failure, which leaves the file as it was.
  engine::Routine Fetch(std::string name, std::string fileName);

  std::string f_answer;
  Texture f_downloadedTexture, f_lastSavedTexture;
  ErrorType f_errorType = ErrorType::None;

 private:
  engine::Routine Run();
  engine::Routine AskBaseUrl();
  std::string Address(std::string_view name) const;

  const std::string_view f_serverFolder, f_cacheFolder;
  std::string f_baseUrl;
  bool f_downloading = false;
  /// Part of every address of a load, so that nobody between here and the server answers from memory.
  int32_t f_randomQuery = 0;
  std::unique_ptr<engine::WebRequest> f_www;
};

/// Which flyers are cached, and which the player has seen.
struct FlyerConfig {
  struct FlyerInfo {
    static std::span<const engine::Field> Fields();
    int32_t ID = -1;
    std::string revision;
  };
  static std::span<const engine::Field> Fields();
  const FlyerInfo* FindSaveFlyerInfo(int32_t ID) const;
  void SetRevision(int32_t ID, std::string_view revision);

  std::vector<int32_t> shownIDList;
  std::vector<FlyerInfo> saveInfoList;
};

class FlyerSaveData final : public RecordSaveData<FlyerConfig> {
 public:
  static constexpr std::string_view SAVE_DATA_FILE_NAME = "rjada6mbl852spvr";
  FlyerSaveData() : RecordSaveData(SAVE_DATA_FILE_NAME) {}
};

/// Keeps the flyers that are on at present, and picks one that the player has not seen yet.
class FlyerDownloader final : public PublishedPictures {
 public:
  struct FlyerInfo {
    static std::span<const engine::Field> Fields();
    int32_t ID = -1;
    std::string openDate, closeDate, path, revision;
  };

  FlyerDownloader();

  /// As this load leaves it: whoever shows the flyer stores it.
  const std::vector<int32_t>& GetShownIDList() const { return f_shownIDList; }
  /// All had been seen, and the round has begun anew.
  bool IsClearShownIDList() const { return f_shownIDListCleared; }

 private:
  engine::Routine LoadFromCacheOrDownload() override;
  std::string ToLocalPath(const FlyerInfo& flyerInfo) const;
  void DeleteExpired(const std::vector<FlyerInfo>& expired, const std::vector<FlyerInfo>& cached) const;
  void Pick(const std::vector<FlyerInfo>& cached);

  std::vector<FlyerInfo> f_flyers;
  std::vector<int32_t> f_shownIDList;
  bool f_shownIDListCleared = false;
};

/// Which comic the player saw last.
struct MangaConfig {
  static std::span<const engine::Field> Fields();
  /// The revision of the cached pages.
  std::string mangaRevision;
  std::string appVersion;
  int32_t viewYear = -1, viewWeekNo = -1;
};

class MangaSaveData final : public JsonSaveData, public MangaConfig {
 public:
  static constexpr std::string_view SAVE_DATA_FILE_NAME = "jpoh4zdo3o8b53qz";
  MangaSaveData() : JsonSaveData(SAVE_DATA_FILE_NAME) {}
  bool Init() override {
    config() = {};
    return true;
  }

 private:
  MangaConfig& config() { return *this; }
  std::string ToText() override { return engine::ToJson(config()); }
  bool FromText(std::string_view text) override { return ReadRecord(text, config()); }
};

/// Keeps the comic page of this week.
class MangaDownloader final : public PublishedPictures {
 public:
  MangaDownloader();

  /// Weeks begin on Monday; the first holds the first of January. `time` is yyyyMMdd.
  static int32_t GetWeekNo(int32_t time);
  /// `fake`: the name in the cache.
  static std::string GetMangaTextureName(int32_t year, int32_t weekNo, bool fake);

 private:
  engine::Routine LoadFromCacheOrDownload() override;
};

}  // namespace Orvane

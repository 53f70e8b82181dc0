#pragma once

#include "assets/AssetInfo.h"
#include "backend/requests/ServerConnector.h"
#include "ui/DownloadDialogs.h"

#include <vector>

namespace Orvane {

/// Between title and home, behind the tips: downloads what has changed, loads the tables and rebuilds what the player owns.
class PreparationData final : public Task {
 public:
  enum : int32_t {
    EXIT_CODE_HOME = 0,
    EXIT_CODE_TITLE = 1,  ///< the player would not download, or could not
  };
  explicit PreparationData(bool fromTitle) : f_fromTitle(fromTitle) {}

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  enum : int32_t {
    PHASE_TIPS_OPEN = 0, PHASE_LOAD = 1, PHASE_CONNECT = 2, PHASE_RIVISION_SAVE = 3, PHASE_FILE_UPDATE_CHECK = 4,
    PHASE_FADE_IN = 5, PHASE_DOWNLOAD = 6, PHASE_FADE_OUT = 7, PHASE_DOWNLOAD_CONFIRM = 8, PHASE_DATA_LOAD = 9,
    PHASE_CLEAN_UP = 10, PHASE_PLAYER_DATA_SYNC = 11, PHASE_PLAYER_DATA_VERSION_UPDATE_SAVE = 12,
    PHASE_COMMON_READY_UP_SEQUENTIAL = 13, PHASE_STORAGE_INSUFFICIENT = 14, PHASE_ASSET_FILE_DELETE = 15,
  };
  enum class TipsType { None, WorldView, Manga, Flyer };
  /// A new player waits for what the next lesson needs. The rest follows beside the game, for whoever agrees.
  enum class DownloadType { Tutorial, BackGround, TutorialGacha, All };
  static constexpr int32_t RESOURCE_LOAD_PARALLEL_LOADING_FILE_MAX = 10;

  void TipsOpen();
  void Load();
  void Connect();
  void RevisionSave();
  void FileUpdateCheck();
  void FadeIn();
  void DownloadConfirm();
  void StorageInsufficient();
  void Download();
  void AssetFileDelete();
  void DataLoad();
  void PlayerDataSync();
  void PlayerDataVersionUpdateSave();
  void CommonReadyUpSequential();
  void FadeOut();
  void CleanUp();

  void ChooseDownload();
  void SetDownload(DownloadType downloadType);
  void LookForRest();
  void StartDownloadWhilePlayingGames();
  void ShowStep(int32_t done, std::string_view textID);
  void ShowProgress(float now, int32_t count, int32_t max, std::string_view textID);
  /// Nothing is missing that this player needs now.
  void GoOn();
  float GetMegabytes() const;
  void ChooseTitleSkin();
  void SaveShownPictures();
  void Refuse();

  const bool f_fromTitle;
  DownloadType f_downloadType = DownloadType::All;
  std::vector<AssetGroup> f_assetGroupList;
  /// The player would rather do without.
  bool f_downloadSkipped = false;
  engine::Own<Network::ServerConnector> f_request;
  engine::Own<DownloadConfirmDialog> f_downloadConfirmDialog;
  engine::Own<OKDialog> f_okDialog;
  TipsType f_tipsType = TipsType::None;
  /// The year and the week of today.
  int32_t f_year = -1, f_weekNo = -1;
  int32_t f_parallelLoads = 0;
  int32_t f_maxOfUpdateFiles = 0;
  /// Steps of loading the tables: the common ones, those of events, the files of places.
  int32_t f_dataStep = 0;
  int32_t f_doneSteps = -1;
};

}  // namespace Orvane

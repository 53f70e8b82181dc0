#pragma once

#include "assets/AssetBundleDownloadAgent.h"
#include "assets/AssetInfo.h"
#include "assets/Downloader.h"

namespace Orvane {

class DownloadIcon;

/// Downloads lists of asset files, however often that fails: it watches the free storage, tries again by itself, and
/// asks the player once it gets no further.
class AssetBundleDownloader : public Task {
 public:
  using ErrorCode = AssetBundle::Downloader::ErrorCode;

  static constexpr int32_t PHASE_IDLE = 0;
  static constexpr int32_t PHASE_DOWNLOAD = 1;
  static constexpr int32_t PHASE_SAVE = 2;
  static constexpr int32_t PHASE_ERROR = 3;
  static constexpr int32_t PHASE_SLEEP = 4;

  enum class ErrorMode : int32_t { DialogOpen, RetryAuto };

  void OnAwake() override;
  void OnUpdate() override;
  using Task::Exit;
  void Exit() override;

  /// Takes the place of a download that is under way. The number of threads is not used.
  void Download(const AssetInfoList& assetInfosList, int32_t numThreads);
  /// The task ends with its next tick.
  void Cancel();
  bool IsProcessing() const { return GetPhase() != PHASE_IDLE; }
  /// Percent.
  float GetTotalProgress() const { return f_assetProgress ? f_assetProgress->DownloadProgress() * 100 : 0; }
  int32_t GetMaxOfDownloadFiles() const { return f_assetProgress ? f_assetProgress->TotalAssetBundleCount : 0; }
  int32_t GetNumOfDownloadedFiles() const { return f_assetProgress ? f_assetProgress->SavedAssetBundleCount : 0; }
  void SetErrorMode(ErrorMode errorMode) { f_errorMode = errorMode; }
  void ShowLoadingIcon();
  void HideLoadingIcon();
  ErrorCode GetErrorCode() const { return f_errorCode; }

 private:
  static constexpr int32_t SLEEP_TIME = 60;
  static constexpr int32_t STORAGE_CHECK_INTERVAL = 90;
  static constexpr int32_t MAX_RETRIES = 2;
  static constexpr int32_t SCREEN_SLEEP_BIT = 2;

  void Stop();
  void UpdateDownload();
  void StartDownload();
  void UpdateError();
  void OnDownloaded(const std::string& fileName);
  void EndDownload();
  void TellOfFailures();
  void Fail(ErrorCode errorCode);
  float GetNeededMegabytes() const;
  std::string GetErrorText() const;
  void SetIconOpened(bool opened);

  ErrorCode f_errorCode = ErrorCode::None;
  ErrorMode f_errorMode = ErrorMode::DialogOpen;
  int32_t f_autoRetryCount = 0;
  float f_lastProgress = -1;
  /// In the last tick.
  float f_seenProgress = -1;
  /// Where the download has broken off, in percent.
  std::vector<int32_t> f_sessionLostProgressList;
  bool f_canceled = false;
  /// Names the failure; the download goes on when the player has closed it.
  engine::Own<Task> f_okDialog;
  engine::Ref<DownloadIcon> f_downloadIcon;
  bool f_loadingIconShowed = true;
  bool f_loadingIconOpened = false;
  std::shared_ptr<AssetBundleStorageEx> f_talliskAssetBundleStorage;
  std::shared_ptr<AssetBundleDownloadAgent> f_downloadAgent;
  std::vector<AssetBundleInfo> f_assetBundleList;
  std::shared_ptr<AssetProgress> f_assetProgress;
  uint64_t f_totalAssetByte = 0;
  KvSystem::IFuture<KvSystem::Empty> f_result;
};

}  // namespace Orvane

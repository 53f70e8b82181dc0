/*
 * Runs one list of asset files through a phase machine that OnUpdate drives tick by tick. Download
 * turns the list into bundle entries and enters the download phase, where the first tick checks
 * the free storage and starts the agent and later ticks poll its future. A fault or a lack of
 * storage goes through Fail into the error phase, and from there a pause or a closed dialog leads
 * back to the download phase with the same entries and the same progress object. Success and
 * cancellation both finish in EndDownload, which returns the task to idle.
 */
#include "assets/AssetBundleDownloader.h"

#include "analytics/HadoopLog.h"
#include "assets/AssetBundleManager.h"
#include "assets/AssetFile.h"
#include "assets/AssetListSaveData.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "partner/Exceptions.h"
#include "partner/WwwBytesFuture.h"
#include "ui/Dialog.h"
#include "ui/DownloadDialogs.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr float MIN_FREE_MEGABYTES = 50;

// Indexed by the numeric value of AssetInfo::group, so the order here has to follow the numbering
// of that enum.
constexpr std::string_view GROUP_NAMES[] = {"Unknown", "Necessary", "General", "Expansion", "Prioritize", "All"};

// HandleError serves as a type test here, with a handler that does nothing. Whatever is neither a
// save nor a download exception becomes FileNotFound, which shares its text with TimeOut.
AssetBundleDownloader::ErrorCode ErrorOf(const std::exception_ptr& error) {
  using ErrorCode = AssetBundleDownloader::ErrorCode;
  const auto ignore = [](const std::exception&) {};
  if (KvSystem::HandleError<AssetBundleSaveException>(error, ignore)) return ErrorCode::FileSaveFailed;
  if (KvSystem::HandleError<AssetBundleDownloadException>(error, ignore)) return ErrorCode::FileBroken;
  return ErrorCode::FileNotFound;
}

std::string_view TextNameOf(AssetBundleDownloader::ErrorCode errorCode) {
  using ErrorCode = AssetBundleDownloader::ErrorCode;
  switch (errorCode) {
    case ErrorCode::TimeOut:
    case ErrorCode::FileNotFound: return "NETWORK_ERROR_ASSETBUNDLE_TIMEOUT";
    case ErrorCode::FileSaveFailed: return "NETWORK_ERROR_ASSETBUNDLE_FILE_SAVE_FAILED";
    case ErrorCode::FileBroken: return "NETWORK_ERROR_ASSETBUNDLE_FILE_BROKEN";
    case ErrorCode::InsufficientStorage: return "NETWORK_ERROR_ASSETBUNDLE_DOWNLOAD_INSUFFICIENT_STORAGE";
    default: return {};
  }
}

}  // namespace

void AssetBundleDownloader::OnAwake() {
  SetName("AssetDownloader");
  KvSystem::WwwBytesFuture2::ResetBuffer();
  f_downloadIcon = AddTask(MakeTask<DownloadIcon>(this));
  f_talliskAssetBundleStorage = std::make_shared<AssetBundleStorageEx>(AssetFile::GetTemporaryCacheDirectoryName(true));
}

void AssetBundleDownloader::Download(const AssetInfoList& assetInfosList, int32_t) {
  using KvSystem::AssetBundle::EncryptionModes;
  // Stop also clears a cancellation that has not been acted on yet, which would otherwise end the
  // new download in its first tick.
  Stop();
  f_totalAssetByte = 0;
  f_assetBundleList.clear();
  f_autoRetryCount = 0;
  f_lastProgress = f_seenProgress = -1;
  f_assetProgress = std::make_shared<AssetProgress>();
  for (const AssetInfo& info : assetInfosList) {
    // Sizes are held in 32 bits here, so a negative one counts as 0 and one of 3,000,000,000 bytes
    // as 2,147,483,647. The total adds up the clamped values.
    const int32_t size = static_cast<int32_t>(std::clamp<int64_t>(info.fileSize, 0, INT32_MAX));
    f_assetBundleList.push_back({info.fileName, 0, std::string(GROUP_NAMES[static_cast<size_t>(info.group)]), info.hashValue, size,
                                 true, true, EncryptionModes::Full, info.fileName, {}, info.hashValue});
    f_totalAssetByte += static_cast<uint64_t>(size);
  }
  f_assetProgress->TotalAssetBundleCount = static_cast<int32_t>(f_assetBundleList.size());
  f_assetProgress->DownloadByteCounter->SetTotalBytes(f_totalAssetByte);
  f_talliskAssetBundleStorage->ResetDictionary();
  // Half of the new files and half of the old ones are no revision at all.
  AssetListSaveData& known = *Work().assetListSaveData;
  // AssetBundleManager skips its check while the saved revision equals the server's, so it is
  // emptied before the first file changes. One that is empty already causes no second save.
  if (!f_assetBundleList.empty() && !std::exchange(known.assetData.downloadAssetRevision, {}).empty()) known.Save(true);
  const std::string url =
      Work().assetBundle->baseURL + "/" + std::string(AssetFile::GetPlatformDirectoryName()) + "/" + Work().assetVersion + "/";
  f_downloadAgent = std::make_shared<AssetBundleDownloadAgent>(
      std::make_shared<KvSystem::AssetBundle::TalliskAssetBundleSourceEx>(url), f_talliskAssetBundleStorage);
  SetPhase(PHASE_DOWNLOAD, true);
}

void AssetBundleDownloader::Cancel() {
  if (!IsProcessing()) return;
  Stop();
  // Stop has just cleared the flag, so it is set afterwards. The phase is left alone, and
  // IsProcessing stays true until OnUpdate sees the flag.
  f_canceled = true;
}

/// The game that starts anew has a downloader of its own, perhaps for another revision of the same files.
void AssetBundleDownloader::Exit() {
  if (f_downloadAgent) f_downloadAgent->Dispose();
  Task::Exit();
}

/// Nothing of the attempt under way goes on, be it a download, a pause or the question to the player.
void AssetBundleDownloader::Stop() {
  f_canceled = false;
  if (const auto result = std::exchange(f_result, nullptr)) result->DisposeRecursive();
  if (const auto dialog = std::exchange(f_okDialog, nullptr); dialog && !dialog->IsExited()) dialog->Exit();
}

void AssetBundleDownloader::OnUpdate() {
  if (std::exchange(f_canceled, false)) return EndDownload();
  switch (GetPhase()) {
    case PHASE_DOWNLOAD: return GetPhaseTime() == 0 ? StartDownload() : UpdateDownload();
    case PHASE_ERROR: return UpdateError();
    case PHASE_SLEEP:
      if (GetPhaseTime() >= SLEEP_TIME) SetPhase(PHASE_DOWNLOAD);
      return;
  }
}

float AssetBundleDownloader::GetNeededMegabytes() const {
  // Files that were tried again have arrived more than once.
  const uint64_t received = std::min(f_assetProgress->DownloadedBytes(), f_totalAssetByte);
  // With 150 MB in total and 50 received, 100 remain, which asks for 100 * 1.5 + 50 = 200. The min
  // above keeps the unsigned subtraction from wrapping.
  return static_cast<float>(f_totalAssetByte - received) / 1024 / 1024 * 1.5f + MIN_FREE_MEGABYTES;
}

void AssetBundleDownloader::StartDownload() {
  if (!(Work().GetFreeSpaceOfStorage() > GetNeededMegabytes())) return Fail(ErrorCode::InsufficientStorage);
  if (f_loadingIconShowed) SetIconOpened(true);
  if (!f_assetBundleList.empty()) KvSystem::WwwBytesFuture2::ResetBuffer();
  f_result = f_downloadAgent->DownloadAndSaveAssetBundles(f_assetBundleList, f_assetProgress);
  // The callback is passed on to the agent's workers, so it is set after the call that puts them
  // to work. The reference is tested because the downloader may be gone when a file is reported.
  f_downloadAgent->SetCallback([self = engine::Ref<AssetBundleDownloader>(this)](const std::string& fileName) {
    if (self) self->OnDownloaded(fileName);
  });
}

void AssetBundleDownloader::OnDownloaded(const std::string& fileName) { Work().assetBundle->RemoveUpdatedAssetInfo(fileName); }

void AssetBundleDownloader::UpdateDownload() {
  // Without a connection it tries again for hours. Until something comes the phone may sleep.
  if (const float progress = GetTotalProgress(); std::exchange(f_seenProgress, progress) != progress)
    Work().DisableDeviceScreenAutoSleep(SCREEN_SLEEP_BIT);
  if (!f_result->IsCompleted()) {
    // The phase time is at least 1 here, so the first look at the storage comes at tick 90. It
    // asks for the fixed reserve alone, not for the larger need that StartDownload checks.
    if (GetPhaseTime() % STORAGE_CHECK_INTERVAL != 0 || Work().GetFreeSpaceOfStorage() > MIN_FREE_MEGABYTES) return;
    std::exchange(f_result, nullptr)->DisposeRecursive();
    return Fail(ErrorCode::InsufficientStorage);
  }
  const auto result = std::exchange(f_result, nullptr);
  if (result->IsFaulted()) return Fail(ErrorOf(result->Exception()));
  KvSystem::WwwBytesFuture2::ResetBuffer();
  // Failures are reported after a success. Those of a cancelled download stay in the list until a
  // later one succeeds.
  TellOfFailures();
  EndDownload();
}

void AssetBundleDownloader::TellOfFailures() {
  for (const int32_t progress : std::exchange(f_sessionLostProgressList, {}))
    HadoopLog::Add(HadoopLogType::AssetDL, {progress, Work().assetBundle->assetRevision});
}

void AssetBundleDownloader::EndDownload() {
  Work().EnableDeviceScreenAutoSleep(SCREEN_SLEEP_BIT);
  if (f_loadingIconShowed) SetIconOpened(false);
  SetPhase(PHASE_IDLE);
}

void AssetBundleDownloader::Fail(ErrorCode errorCode) {
  // Rounds to whole percent, so 41.6 is noted as 42. A value already in the list is not added
  // again, and repeated failures at one spot are reported once.
  const auto progress = static_cast<int32_t>(GetTotalProgress() + 0.5f);
  if (std::ranges::find(f_sessionLostProgressList, progress) == f_sessionLostProgressList.end())
    f_sessionLostProgressList.push_back(progress);
  Work().EnableDeviceScreenAutoSleep(SCREEN_SLEEP_BIT);
  f_errorCode = errorCode;
  SetPhase(PHASE_ERROR);
}

void AssetBundleDownloader::UpdateError() {
  // Later ticks of this phase come about only when the first one opened the dialog, since the
  // other paths leave the phase at once.
  if (GetPhaseTime() > 0) {
    if (f_okDialog && !f_okDialog->IsExited()) return;
    f_okDialog = nullptr;
    return SetPhase(PHASE_DOWNLOAD);
  }
  if (f_errorMode == ErrorMode::RetryAuto) return SetPhase(PHASE_SLEEP);
  // Only a download that gets no further is worth a question.
  const float progress = GetTotalProgress();
  // Three failures in a row at 40 percent: the first stores 40, the second counts 1, the third
  // counts 2 and opens the dialog. The stored progress then returns to -1, so the next failure
  // starts the count afresh.
  if (progress != f_lastProgress) {
    f_lastProgress = progress;
    f_autoRetryCount = 0;
  } else if (++f_autoRetryCount >= MAX_RETRIES) {
    f_autoRetryCount = 0;
    f_lastProgress = -1;
    f_okDialog = engine::Own<Task>(AddTask(MakeTask<SystemOKDialog>(GetErrorText())));
    return;
  }
  SetPhase(PHASE_SLEEP);
}

std::string AssetBundleDownloader::GetErrorText() const {
  const std::string text = Data::GetText(TextNameOf(f_errorCode), true);
  if (f_errorCode != ErrorCode::InsufficientStorage) return text;
  // Space may have been freed since the failure. If nothing is missing any more, the text names 1
  // rather than zero or a negative size.
  const float missing = GetNeededMegabytes() - Work().GetFreeSpaceOfStorage();
  return engine::FormatText(text,
                            engine::FormatText(Data::GetText("NETWORK_ASSETBUNDLE_DATA_SIZE", true), missing > 0 ? missing : 1));
}

void AssetBundleDownloader::ShowLoadingIcon() {
  // While idle the wish is not remembered. HideLoadingIcon, in contrast, also holds for later
  // downloads, until this is called during one.
  if (!IsProcessing()) return;
  f_loadingIconShowed = true;
  SetIconOpened(true);
}

void AssetBundleDownloader::HideLoadingIcon() {
  f_loadingIconShowed = false;
  SetIconOpened(false);
}

void AssetBundleDownloader::SetIconOpened(bool opened) {
  if (std::exchange(f_loadingIconOpened, opened) == opened || f_downloadIcon == nullptr) return;
  opened ? f_downloadIcon->Open() : f_downloadIcon->Close();
}

}  // namespace Orvane

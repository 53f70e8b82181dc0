/*
 * Takes one file through download, check and save, one step per update. Download only stores the
 * request and sets the phase; OnUpdate does the work until the phase is idle again. The write runs
 * on the executor and reports back through f_saved, which the save phase polls.
 */
#include "assets/Downloader.h"

#include "assets/AssetFile.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/WebRequest.h"
#include "engine/World.h"
#include "framework/Convert.h"
#include "framework/SystemConfig.h"
#include "partner/StoredFiles.h"

namespace Orvane::AssetBundle {

Downloader::Downloader(std::string versionDirectory) : versionDirectoryName(std::move(versionDirectory)) {}
Downloader::~Downloader() = default;

void Downloader::Download(std::string url, std::string fileName, std::string hashCode, int64_t fileSize) {
  // The parts are joined without separators, so address and version folder must bring their own
  // slashes. This has to precede the move of fileName below.
  f_url = std::move(url) + versionDirectoryName + fileName;
  f_fileName = std::move(fileName);
  f_hashCode = std::move(hashCode);
  f_fileSize = fileSize;
  SetPhase(PHASE_DONWLOAD);
}

void Downloader::SetError(ErrorCode errorCode) {
  f_errorCode = errorCode;
  f_timeOutCount = 0;
  f_www = nullptr;
  SetPhase(PHASE_IDLE);
}

float Downloader::GetProgress() const { return f_www ? f_www->progress() : 0; }

void Downloader::OnUpdate() {
  if (GetPhase() == PHASE_DONWLOAD) UpdateDownload();
  else if (GetPhase() == PHASE_SAVE) UpdateSave();
}

void Downloader::UpdateDownload() {
  if (GetPhaseTime() == 0) {
    f_timeOutCount = 0;
    f_errorCode = ErrorCode::None;
    f_www = engine::WebRequest::Get(f_url);
    f_www->Send();
  } else if (!f_www->done()) {
    // The limit is counted in updates that find the request unfinished, not in seconds.
    if (++f_timeOutCount >= systemConfig()->networkTimeOut) SetError(ErrorCode::TimeOut);
  } else if (!f_www->error().empty() || static_cast<int64_t>(f_www->data().size()) != f_fileSize) {
    SetError(ErrorCode::FileNotFound);
  } else if (Convert::BytesToMD5(f_www->data()) != f_hashCode) {
    SetError(ErrorCode::FileBroken);
  } else {
    SetPhase(PHASE_SAVE);
  }
}

void Downloader::UpdateSave() {
  if (GetPhaseTime() == 0) {
    // While an earlier write still runs, this one waits, so that f_saved is not exchanged under
    // it.
    if (IsSaving()) return SetPhaseTime(0);
    std::string name = f_fileName;
    if (name.find('.', name.rfind('/') + 1) == name.npos) name += AssetFile::ASSET_ENCODE_FILE_EXTENSION;
    f_saved = std::make_shared<std::atomic<int32_t>>(-1);
    // The task holds copies and a share of f_saved but not the downloader, so it can finish after
    // the downloader is gone.
    engine::World::Current().executor().Run([saved = f_saved, data = f_www->data(), name, root = AssetFile::GetTemporaryCacheDirectoryName(true)] {
      const std::string path = KvSystem::StoredFiles::PathInside(root, name);
      engine::Files::CreateFolder(path.substr(0, path.rfind('/') + 1));
      *saved = !path.empty() && engine::Files::Replace(path, data);
    });
  } else if (!IsSaving()) {
    if (!IsSaveSucceeded()) f_errorCode = ErrorCode::FileSaveFailed;
    SetPhase(PHASE_IDLE);
  }
}

}  // namespace Orvane::AssetBundle

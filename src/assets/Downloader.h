#pragma once

#include "framework/Task.h"

#include <atomic>
#include <memory>

namespace engine {
class WebRequest;
}

namespace Orvane::AssetBundle {

/// Fetches one file, checks it and saves it below the cache root.
class Downloader : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0;
  static constexpr int32_t PHASE_DONWLOAD = 1;
  static constexpr int32_t PHASE_SAVE = 2;

  enum class ErrorCode : int32_t {
    None,
    TimeOut,
    FileNotFound,  ///< not there, or of another size
    FileSaveFailed,
    FileBroken,    ///< another digest
    InsufficientStorage,
  };

  explicit Downloader(std::string versionDirectory);
  ~Downloader() override;

  /// The file lies at the address, behind it the version folder, behind that its name.
  void Download(std::string url, std::string fileName, std::string hashCode, int64_t fileSize);
  void OnUpdate() override;

  bool IsProcessing() const { return GetPhase() != PHASE_IDLE; }
  bool IsError() const { return f_errorCode != ErrorCode::None; }
  ErrorCode GetErrorCode() const { return f_errorCode; }
  void SetError(ErrorCode errorCode);
  float GetProgress() const;
  bool IsSaving() const { return f_saved && *f_saved < 0; }
  bool IsSaveSucceeded() const { return f_saved && *f_saved > 0; }

  const std::string versionDirectoryName;

 private:
  void UpdateDownload();
  void UpdateSave();

  std::string f_url;
  std::string f_fileName;
  std::string f_hashCode;
  int64_t f_fileSize = 0;
  std::unique_ptr<engine::WebRequest> f_www;
  int32_t f_timeOutCount = 0;
  ErrorCode f_errorCode = ErrorCode::None;
  /// -1 while the save runs, then whether it succeeded.
  std::shared_ptr<std::atomic<int32_t>> f_saved;
};

}  // namespace Orvane::AssetBundle

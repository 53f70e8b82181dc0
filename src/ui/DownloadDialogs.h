#pragma once

#include "ui/Dialog.h"

namespace Orvane {

class AssetBundleDownloader;
class Loading;

/// Asks before content is downloaded, and tells how much.
class DownloadConfirmDialog final : public Dialog {
 public:
  /// In megabytes.
  DownloadConfirmDialog(std::string_view text, float dataSize);

  void OnMenuSpriteSet() override;

 private:
  float f_dataSize;
};

/// A small sign in the corner with the progress of a download.
class DownloadIcon final : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_OPEN = 1, PHASE_WAIT = 2, PHASE_CLOSE = 3;

  explicit DownloadIcon(AssetBundleDownloader* assetDownloader);

  void Open();
  void Close();

  void OnAwake() override;
  void OnUpdate() override;

 private:
  engine::Ref<Loading> f_loading;
  engine::Ref<AssetBundleDownloader> f_assetDownloader;
};

/// Shows the same sign for downloads that go on while the player does something else: it comes and goes by itself.
class BackgroundDownloader final : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_DOWNLOAD = 1, PHASE_DOWNLOAD_FINISH = 2;

  void Download() { SetPhase(PHASE_DOWNLOAD); }
  bool IsDownloading() const { return GetPhase() != PHASE_IDLE; }
  bool IsDownloadFinished() const { return GetPhase() == PHASE_DOWNLOAD_FINISH; }
  // Only while it is open.
  void ShowLoadingIcon();
  void HideLoadingIcon();

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  engine::Ref<Loading> f_loading;
};

}  // namespace Orvane

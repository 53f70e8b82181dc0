/*
 * Asks before a download and shows its progress while it runs. The confirmation fills its texts
 * once its layout is there and then opens. The two tasks each own a Loading sign: DownloadIcon is
 * opened and closed by its caller through phases, while BackgroundDownloader watches the shared
 * downloader and opens or closes the sign by itself.
 */
#include "ui/DownloadDialogs.h"

#include "assets/AssetBundleDownloader.h"
#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Device.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "ui/DialogLooks.h"
#include "ui/Loading.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

DownloadConfirmDialog::DownloadConfirmDialog(std::string_view text, float dataSize)
    : Dialog(DialogLooks::DOWNLOAD_CONFIRM), f_dataSize(dataSize) {
  // One text carries both title and message, and SplitText divides it into the two fields before
  // the layout needs them.
  SplitText(text, f_title, f_message);
}

void DownloadConfirmDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // Two decimals are shown, and a download is never nothing.
  const float size = std::max(f_dataSize, 0.01f);
  sprite.SetText(Data::GetText("NETWORK_ASSETBUNDLE_NOTES", true), "text_message_b");
  // A size of 0.003 has been raised to 0.01 by now, so two decimals do not show it as 0.00.
  sprite.SetText(engine::FormatText(Data::GetText("NETWORK_ASSETBUNDLE_DATA_SIZE", true), size), "text_data");
  sprite.SetText(Data::GetText("NETWORK_ASSETBUNDLE_DOWNLOAD_CARRIER_CONNECT", true), "text_supplement");
  sprite.SetShown(Device::GetNetworkConnectMode() == Device::NetworkConnectMode::Carrier, "supplement");
  Open();
}

// DownloadIcon

namespace {
void ShowProgress(Loading& icon, const AssetBundleDownloader& downloader) {
  icon.SetText(engine::FormatText("{0:F2}<b>%</b>", downloader.GetTotalProgress()));
}
}  // namespace

DownloadIcon::DownloadIcon(AssetBundleDownloader* assetDownloader) : f_assetDownloader(assetDownloader) {}

void DownloadIcon::OnAwake() {
  SetName("DownloadIcon");
  SetPauseMask(Define::PAUSE_MASK_DOWNLOAD);
  f_loading = AddTask(MakeTask<Loading>());
}

// A second call during PHASE_OPEN does nothing, and neither does a call before OnAwake has made
// the sign.
void DownloadIcon::Open() {
  if (GetPhase() == PHASE_OPEN || f_loading == nullptr) return;
  f_loading->Open(Loading::Type::Download, Loading::Size::Small);
  SetPhase(PHASE_OPEN);
}

void DownloadIcon::Close() {
  if (GetPhase() == PHASE_CLOSE || f_loading == nullptr) return;
  f_loading->Close();
  SetPhase(PHASE_CLOSE);
}

// Moves the phases on: OPEN becomes WAIT once the sign is open, and CLOSE becomes IDLE once it is
// closed and hidden.
void DownloadIcon::OnUpdate() {
  if (f_loading == nullptr) return;
  if (GetPhase() == PHASE_CLOSE && f_loading->IsClosed()) {
    f_loading->Hide();
    SetPhase(PHASE_IDLE);
  } else if (GetPhase() == PHASE_OPEN && f_loading->IsOpened()) {
    SetPhase(PHASE_WAIT);
  } else if (GetPhase() == PHASE_OPEN && f_loading->IsClosed() && !f_loading->IsOpening()) {
    // It was asked for before its layout had loaded.
    f_loading->Open(Loading::Type::Download, Loading::Size::Small);
  }
  // The text is renewed in every phase but IDLE, so it still follows the download while the sign
  // closes.
  if (GetPhase() != PHASE_IDLE && f_assetDownloader != nullptr) ShowProgress(*f_loading, *f_assetDownloader);
}

// BackgroundDownloader

void BackgroundDownloader::OnAwake() {
  SetName("BackgroundDownloader");
  SetPauseMask(Define::PAUSE_MASK_DOWNLOAD);
}

void BackgroundDownloader::OnStart() {
  f_loading = AddTask(MakeTask<Loading>());
  Download();
}

void BackgroundDownloader::ShowLoadingIcon() {
  if (f_loading != nullptr && f_loading->IsOpened()) f_loading->Show();
}

void BackgroundDownloader::HideLoadingIcon() {
  if (f_loading != nullptr && f_loading->IsOpened()) f_loading->Hide();
}

// Compares what the downloader does with what the sign shows on every update. A missing downloader
// counts as no download, so an open sign is closed.
void BackgroundDownloader::OnUpdate() {
  if (GetPhase() != PHASE_DOWNLOAD || f_loading == nullptr) return;
  const AssetBundleDownloader* downloader = Work().assetDownloader;
  if (downloader != nullptr && downloader->IsProcessing()) {
    // IsOpening is asked as well, since a sign on its way in may still count as closed and would
    // be opened again on each update.
    if (f_loading->IsClosed() && !f_loading->IsOpening()) f_loading->Open(Loading::Type::Download, Loading::Size::Small);
    ShowProgress(*f_loading, *downloader);
  } else if (!f_loading->IsClosing() && !f_loading->IsClosed()) {
    f_loading->Close();
  }
}

}  // namespace Orvane

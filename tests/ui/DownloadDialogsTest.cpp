#include "ui/DownloadDialogs.h"

#include "assets/AssetBundleDownloader.h"
#include "ui/MenuFixture.h"

namespace {
/// Whether a sign on the screen says so.
bool IsShown(std::string_view text) {
  return std::ranges::any_of(MenuSprite::GetMenuSpriteList(), [text](MenuSprite* sprite) {
    return sprite != nullptr && sprite->IsShown() && sprite->GetText("text_percent") == text;
  });
}
}  // namespace

TEST_F(MenuTest, TheSignOfABackgroundDownloadComesAndGoes) {
  const auto signShown = [] { return IsShown("0.00<b>%</b>"); };
  auto* downloader = Add<AssetBundleDownloader>();
  downloader->DisableUpdate();
  Work().assetDownloader = downloader;
  auto* background = Add<BackgroundDownloader>();
  for (int i = 0; i < 40; ++i) world.Step(1, 1);
  EXPECT_FALSE(signShown());
  for (int round = 0; round < 2; ++round) {
    downloader->SetPhase(AssetBundleDownloader::PHASE_DOWNLOAD);
    EXPECT_TRUE(StepUntil(signShown));
    for (int i = 0; i < 40; ++i) world.Step(1, 1);
    background->HideLoadingIcon();
    EXPECT_FALSE(signShown()) << "it has opened";
    background->ShowLoadingIcon();
    EXPECT_TRUE(signShown());
    downloader->SetPhase(AssetBundleDownloader::PHASE_IDLE);
    EXPECT_TRUE(StepUntil([signShown] { return !signShown(); }));
  }
}

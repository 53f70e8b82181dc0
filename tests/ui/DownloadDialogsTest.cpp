/*
 * Drives the asset downloader and the background downloader through the menu fixture, and reads
 * the outcome off the list of live menu sprites. The first test takes one download from a
 * complaint about storage to its progress sign. The second sets the downloader's phase by hand and
 * watches the sign follow it. The three helpers search the sprite list afresh on each call, so
 * they can be polled while sprites come and go.
 */
#include "ui/DownloadDialogs.h"

#include "assets/AssetBundleDownloader.h"
#include "assets/AssetBundleManager.h"
#include "engine/Device.h"
#include "masterdata/Data.h"
#include "ui/MenuFixture.h"

namespace {
/// Whether a sign on the screen says so.
bool IsShown(std::string_view text) {
  return std::ranges::any_of(MenuSprite::GetMenuSpriteList(), [text](MenuSprite* sprite) {
    return sprite != nullptr && sprite->IsShown() && sprite->GetText("text_percent") == text;
  });
}

/// Of all kinds and sizes.
int64_t CountSigns() {
  return std::ranges::count_if(MenuSprite::GetMenuSpriteList(), [](MenuSprite* sprite) {
    return sprite != nullptr && sprite->IsShown() && sprite->GetGameObject("loading") != nullptr;
  });
}

// Gives null when nothing shown has that name, so callers can poll it for both the coming and the
// going.
MenuSprite* FindShown(std::string_view name) {
  const auto& sprites = MenuSprite::GetMenuSpriteList();
  const auto found = std::ranges::find_if(sprites, [name](MenuSprite* sprite) {
    return sprite != nullptr && sprite->IsShown() && sprite->GetName() == name;
  });
  return found != sprites.end() ? found->get() : nullptr;
}
}  // namespace

TEST_F(MenuTest, ADownloadShowsItsSignAndTellsWhatIsWrong) {
  Data::CreateInstance();
  Data::SetOwner(main);
  Data::LoadGroupOfImportant();
  EXPECT_TRUE(StepUntil([] { return !Data::IsLoading(); }));
  Work().assetBundle = Add<AssetBundleManager>();
  engine::Device::Current().freeStorage = 20;
  auto* downloader = Add<AssetBundleDownloader>();
  world.Step(1, 1);
  downloader->Download({{.fileName = "a", .fileSize = 1 << 20}}, -1);
  const auto dialog = [] { return FindShown("SystemOKDialog"); };
  EXPECT_TRUE(StepUntil([&] { return dialog() != nullptr; }));
  // The one file is 1 << 20 bytes, yet 31.50 MB more is asked for, so the check wants room well
  // beyond the file itself.
  EXPECT_EQ(dialog()->GetText("text_message"), "Your device needs 31.50 MB more room for the game's data.");

  // A server that never answers: the sign stays.
  engine::Device::Current().freeStorage = 1000;
  while (dialog() != nullptr) dialog()->SetButtonStatus(ButtonStatus::Decided, "button_ok"), world.Step(1, 1);
  EXPECT_TRUE(StepUntil([] { return IsShown("0.00<b>%</b>"); }));
  EXPECT_EQ(CountSigns(), 1);
  downloader->HideLoadingIcon();
  EXPECT_TRUE(StepUntil([] { return !IsShown("0.00<b>%</b>"); }));
}

TEST_F(MenuTest, TheSignOfABackgroundDownloadComesAndGoes) {
  const auto signShown = [] { return IsShown("0.00<b>%</b>"); };
  auto* downloader = Add<AssetBundleDownloader>();
  // With its own update off, the downloader stays in whatever phase the test sets.
  downloader->DisableUpdate();
  Work().assetDownloader = downloader;
  auto* background = Add<BackgroundDownloader>();
  for (int i = 0; i < 40; ++i) world.Step(1, 1);
  EXPECT_FALSE(signShown());
  // The second round proves that the sign can return after it has gone.
  for (int round = 0; round < 2; ++round) {
    downloader->SetPhase(AssetBundleDownloader::PHASE_DOWNLOAD);
    EXPECT_TRUE(StepUntil(signShown));
    for (int i = 0; i < 40; ++i) world.Step(1, 1);
    // No tick passes before the check, so hiding must work at once, even on a sign that has fully
    // opened.
    background->HideLoadingIcon();
    EXPECT_FALSE(signShown()) << "it has opened";
    background->ShowLoadingIcon();
    EXPECT_TRUE(signShown());
    EXPECT_EQ(CountSigns(), 1);
    downloader->SetPhase(AssetBundleDownloader::PHASE_IDLE);
    EXPECT_TRUE(StepUntil([signShown] { return !signShown(); }));
  }
}

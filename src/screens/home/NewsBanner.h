#pragma once

#include "masterdata/Record.h"
#include "ui/Menu.h"

namespace Orvane {

class OKDialog;
class Pager;
struct BannerInfo;

/// What is on now, in pictures that turn by themselves. A touch leads there.
class NewsBanner final : public Menu {
 public:
  enum class Mode : int32_t { News, Gacha, TeamStory, Story };
  static constexpr int32_t BANNER_SLIDE_TIME = 120;

  /// `firstID` is the banner of the mode `Story`. Without paging it only shows, and cannot be touched.
  explicit NewsBanner(Mode mode = Mode::News, int32_t firstID = -1, bool pageChangeEnabled = true)
      : f_mode(mode), f_firstID(firstID), f_simpleBanner(!pageChangeEnabled) {}

  using Menu::Open;
  using Menu::Close;
  /// Before there are sprites it is remembered.
  void Open() override;
  void Close() override;
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  /// A picture is held, or was a moment ago.
  bool IsBusy() const override { return f_touchFreeCount < 0; }
  void SetRenderLayer(int32_t renderLayer) { f_renderLayer = renderLayer; }
  void SetDrawPriority(int32_t drawPriority);
  void SetPositionByRatio(float x, float y);
  void SetPosition(const engine::Vector3& position);
  /// Before there are sprites it is remembered, too.
  void Hook(engine::SceneObject* target);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_LOAD = 1, PHASE_MAIN = 2, PHASE_IDLE = 3, PHASE_OPEN = 4 };

  void SetEnabled(bool enabled);
  /// Whoever holds a picture does not touch the figures behind it.
  void SetTouched(bool touched);
  void CreateSprites();
  void UpdateMain();
  void Choose(const BannerInfo& banner);
  void Go(const BannerInfo& banner);

  const Mode f_mode;
  const int32_t f_firstID;
  const bool f_simpleBanner;
  RecordList<BannerInfo> f_bannerLists;
  engine::Ref<MenuSprite> f_menuSprite;
  std::vector<engine::Ref<MenuSprite>> f_bannerSprites;
  engine::Ref<Pager> f_pager;
  engine::Ref<OKDialog> f_okDialog;
  /// Ticks since the last touch or turn of the page.
  int32_t f_touchFreeCount = 0;
  bool f_opened = false, f_openRequested = false;
  engine::Ref<engine::SceneObject> f_hookTarget;
  engine::Vector3 f_position;
  int32_t f_drawPriority = 0;
};

}  // namespace Orvane

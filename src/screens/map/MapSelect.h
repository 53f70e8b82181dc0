#pragma once

#include "masterdata/Record.h"
#include "screens/map/MapTelop.h"
#include "ui/SubScreen.h"

#include <deque>

namespace Orvane {

struct AreaInfo;
struct StageInfo;

/// One place on the map with its matches, in a list for as long as there is no board. Its exit code is one of `Map`, or the
/// ID of the place to go to.
class MapSelect final : public SubScreen {
 public:
  explicit MapSelect(AreaInfo& area) : f_areaInfo(area) {}

  bool IsBusy() const override { return !IsOpened(); }
  /// What lies in front of it, or null.
  Menu* child() const { return f_child; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_SERIES_SELECT = 0, CHILD_AREA_SELECT = 1, CHILD_AREA_LOCK_DIALOG = 6, CHILD_TELOP = 14 };

  /// What has happened since the map was last seen is told first.
  void CheckEffect();
  void PlayEffect();

  void OpenSeriesSelect();
  void OpenAreaSelect();
  /// After whatever lay in front.
  void Return();
  void Leave(int32_t exitCode);

  AreaInfo& f_areaInfo;
  RecordList<StageInfo> f_stages;
  std::deque<MapTelop::Type> f_effectQueue;
  engine::Ref<Menu> f_child;
  /// The list of places was reached from the shelf of stories.
  bool f_seriesSelected = false, f_left = false;
};

}  // namespace Orvane

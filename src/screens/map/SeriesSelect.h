#pragma once

#include "masterdata/Record.h"
#include "screens/map/MapList.h"

namespace Orvane {

struct SeriesInfo;

/// The shelf of all stories, three to a row. The chosen one is kept in the settings.
class SeriesSelect final : public MapList {
 public:
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_CHANGE = 1;
  /// The player had chosen none before, and goes straight back to the map.
  static constexpr int32_t EXIT_CODE_NO_AREASELECT = 2;

  explicit SeriesSelect(bool startBlur) : MapList("SeriesSelect", startBlur) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using MapList::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  void CreateList();

  RecordList<SeriesInfo> f_seriesInfoList;
  int32_t f_scrollMax = 0;
};

}  // namespace Orvane

#pragma once

#include "masterdata/Record.h"
#include "screens/map/MapList.h"

namespace Orvane {

struct AreaInfo;

/// The places of one story, the latest first. Its exit code is the ID of the chosen one, or one of the codes below.
class AreaSelect final : public MapList {
 public:
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_SERIES = 1;

  explicit AreaSelect(bool showBlur) : MapList("AreaSelect", showBlur) {}

  void SetSeriesID(int32_t seriesID);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using MapList::OnScrolling;
  void OnScrolling(MenuSprite* card, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  void CreateList();
  void SetScrollItem();

  int32_t f_seriesID = -1;
  RecordList<AreaInfo> f_areaInfoList;
  /// Its layouts are there.
  bool f_ready = false;
};

}  // namespace Orvane

#pragma once

#include "masterdata/Record.h"
#include "ui/SubScreen.h"

namespace Orvane {

struct SeriesInfo;

/// The shelf of all stories, three to a row. The chosen one is kept in the settings.
class SeriesSelect final : public SubScreen {
 public:
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_CHANGE = 1;
  /// The player had chosen none before, and goes straight back to the map.
  static constexpr int32_t EXIT_CODE_NO_AREASELECT = 2;

  /// `showBlur` darkens the map behind it.
  explicit SeriesSelect(bool showBlur) : f_showBlur(showBlur) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  void CreateList();

  const bool f_showBlur;
  RecordList<SeriesInfo> f_seriesInfoList;
};

}  // namespace Orvane

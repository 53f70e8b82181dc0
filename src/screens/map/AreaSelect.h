#pragma once

#include "masterdata/Record.h"
#include "ui/SubScreen.h"

#include <optional>

namespace Orvane {

struct AreaInfo;

/// The places of one story, the latest first; the other side of their cards has what was told there. Its exit code is the ID of the chosen one, or one of the codes below.
class AreaSelect final : public SubScreen {
 public:
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_SERIES = 1;

  /// `showBlur` darkens the map behind it.
  explicit AreaSelect(bool showBlur) : f_showBlur(showBlur) {}

  void SetSeriesID(int32_t seriesID);
  /// Where a story can be played by now, the latest place first.
  static RecordList<AreaInfo> GetPlaces(int32_t seriesID);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* card, int32_t index) override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  void CreateList();
  void SetCards();
  void ShowSide();
  /// Where the list shows the place at which the player is; nothing when all of it is in sight.
  std::optional<float> FindPresentPlace() const;
  void PlayStory(int32_t scriptID);

  const bool f_showBlur;
  int32_t f_seriesID = -1;
  RecordList<AreaInfo> f_areaInfoList;
  /// The cards show their stories.
  bool f_storySelect = false;
  engine::Ref<MenuSprite> f_sprite;
};

}  // namespace Orvane

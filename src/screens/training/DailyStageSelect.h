/*
 * Declares the screen that lists a weekday's matches, with the day, the list and the clock times
 * that its callbacks share.
 */
#pragma once

#include "masterdata/Record.h"
#include "screens/map/MatchScreen.h"

namespace Orvane {

struct StageInfo;

/// The matches of a weekday. On Sundays those of all days are open.
class DailyStageSelect final : public MatchScreen {
 public:
  static constexpr int32_t EXIT_CODE_GAME = 1;

  DailyStageSelect() : MatchScreen(EXIT_CODE_GAME) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpened(int32_t groupNo) override;
  using MatchScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  using MatchScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { MENU_NUMBER_STAGE_DIALOG, MENU_NUMBER_CHANGE_DATE_DIALOG };
  // Positions in f_sprites, in the order in which OnMenuSpriteSet names the layouts.
  enum : size_t { SPRITE_BOARD, SPRITE_HEADLINE };

  void Rest() override { DisableAllButton(); }
  void GoOn();
  void OpenDetail(int32_t stageID);
  /// True when the day's matches are over, which the player is told.
  bool IsRefused();
  void AddStageData() const;
  void SelectDay(Define::DayOfWeek day);
  void UpdateRemainingTime();

  // Today, and the day whose matches are listed. They differ on a Sunday, when the list begins
  // with Monday.
  Define::DayOfWeek f_dayOfWeekType{}, f_selectedDayOfWeekType{};
  // The matches of the selected day in row order: a row's index is the index here.
  RecordList<StageInfo> f_stageInfoList;
  MenuSprites f_sprites;
  // The midnight that ends the day, and the second last written to the headline. No clock shows
  // -1, so the first update writes the text.
  int64_t f_endTime = 0, f_shownTime = -1;
};

}  // namespace Orvane

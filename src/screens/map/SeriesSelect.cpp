/*
 * Shows the open series in rows of three and stores the one that the player picks. `CreateList`
 * has to run in `OnAwake`, because `OnLoad` takes the pictures from the list and `OnMenuSpriteSet`
 * the number of rows; `OnScrolling` then fills a row from it by position. A choice goes into the
 * local save data, and the exit code tells whether one had been stored before. Back stores the
 * series of the current map area instead.
 */
#include "screens/map/SeriesSelect.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "screens/map/AreaSelect.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::MapProgress;
using Define::Series;

namespace {
constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_trekkal_select_series";
constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_trekkal_shelf";
constexpr int32_t ROWS_MAX = 5, COLUMNS = 3, CLOSE_DELAY = 10;
constexpr std::array<std::string_view, COLUMNS> BUTTONS{"button_seriese_0", "button_seriese_1", "button_seriese_2"};

std::string PictureOf(const SeriesInfo& series) { return "Textures/Series/" + series.fileName; }

/// Another one may be selected, which the player has only looked into.
void SelectSeriesOfMap() {
  const AreaInfo* area = Data::GetAreaInfo(Choices().areaIDInMap);
  // Without a known area on the map, the stored series stays as it is.
  if (area == nullptr) return;
  Work().localSaveData->area.selectedSeriesID = area->seriesID;
  Work().localSaveData->Save(true);
}
}  // namespace

void SeriesSelect::OnAwake() {
  SubScreen::OnAwake();
  SetName("SeriesSelect");
  SetFooterButtons({Footer::Button::Back});
  f_showBlur ? EnableBase() : DisableBase();
  // A stored -1 means that nothing has been chosen yet. It has to survive until the player
  // decides, since the exit code depends on it.
  if (Work().localSaveData->area.selectedSeriesID != -1) SelectSeriesOfMap();
  CreateList();
}

void SeriesSelect::CreateList() {
  const RecordList<SeriesInfo>& open = Data::GetSeriesInfoList(Series::None, false, Work().GetUnixTime());
  // A series without areas or with -1 as its `sort` has no place on the shelf, nor have events,
  // the training ground and strong enemies.
  std::ranges::copy_if(open, std::back_inserter(f_seriesInfoList), [](const SeriesInfo* series) {
    return !series->areaInfoList.empty() && series->sort != -1 && !StageProgress::IsEventSeries(series->series) &&
           series->series != Series::TrainingGround && series->series != Series::StrongEnemy;
  });
  // Stable, so that series with equal `sort` keep the order in which they came.
  std::ranges::stable_sort(f_seriesInfoList, {}, &SeriesInfo::sort);
}

void SeriesSelect::OnLoad() {
  resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this);
  for (const SeriesInfo* series : f_seriesInfoList) resourceLoader()->LoadRsTexture(PictureOf(*series), this);
}

void SeriesSelect::OnMenuSpriteSet() {
  // Rounded up: 7 series make (7 + 2) / 3 = 3 rows.
  const int32_t rows = (static_cast<int32_t>(f_seriesInfoList.size()) + COLUMNS - 1) / COLUMNS;
  for (const engine::Ref<MenuSprite>& row : SetList(*SetData(LAYOUT, 0, 1), ROW, ROWS_MAX, rows)) {
    row->SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, {});
    row->SetDrawPriority(100);
  }
  Open();
}

void SeriesSelect::OnScrolling(MenuSprite* row, int32_t index) {
  row->Hide("anim_cursor");
  for (int32_t column = 0; column < COLUMNS; ++column) {
    const std::string_view button = BUTTONS[static_cast<size_t>(column)];
    // Row 2, column 1 is entry 7. What lies past the end is hidden and not read.
    const auto entry = static_cast<size_t>(COLUMNS * index + column);
    row->SetShown(entry < f_seriesInfoList.size(), button);
    if (entry >= f_seriesInfoList.size()) continue;
    const SeriesInfo& series = *f_seriesInfoList[entry];
    row->SetTexture(PictureOf(series), {"texture_series", button});
    row->SetText(series.name, {"text_title", button});
    row->SetShown(WorkArea::IsSeriesPlaying(&series), {"guide_playing", button});
    // The first steps lead to the story beside them.
    const bool next = entry > 0 && f_seriesInfoList[entry - 1]->series == Series::Tutorial && StageProgress::IsStoryNext();
    row->SetShown(next, {"guide_tutorial", button});
    if (next) row->SetText(Data::GetText("HOME_FOOTER_MAP_GUIDE_MESSAGE_DROVAN", true), {"text_message", button});
    const bool cleared = WorkArea::GetSeriesProgress(series, Define::DifficultyLevel::Lv1) >= MapProgress::Cleared;
    // Complete asks for more than cleared: the progress for `DifficultyLevel::None` has to be
    // `Completed` too.
    const bool complete = cleared && WorkArea::GetSeriesProgress(series, Define::DifficultyLevel::None) == MapProgress::Completed;
    row->SetShown(cleared, {"guide", button});
    if (cleared) row->SetImage(complete ? "guide_complete" : "guide_clear", {"guide", button});
  }
}

void SeriesSelect::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                            int32_t groupNo) {
  const auto column = std::ranges::find(BUTTONS, buttonName);
  // Row 1 with the last button gives 3 + 2 = 5. A name that is none of the buttons counts as the
  // first column.
  const auto entry = static_cast<size_t>(COLUMNS * itemIndex + (column != BUTTONS.end() ? column - BUTTONS.begin() : 0));
  if (entry >= f_seriesInfoList.size()) return;
  LocalSaveData& settings = *Work().localSaveData;
  // Read before the next line overwrites the stored series; after it, -1 would be gone.
  const int32_t exitCode = settings.area.selectedSeriesID == -1 ? EXIT_CODE_NO_AREASELECT : EXIT_CODE_CHANGE;
  settings.area.selectedSeriesID = f_seriesInfoList[entry]->ID;
  settings.Save(true);
  // The places come next, on the same base.
  if (AreaSelect::GetPlaces(settings.area.selectedSeriesID).size() != 1) ShowBaseAtClose();
  DisableAllButton();
  // The buttons are off during the wait, so no second choice comes in. `exitCode` is captured by
  // value, since this function has returned when the timer ends.
  EntryTimerEvent([this, exitCode] { Leave(exitCode); }, CLOSE_DELAY);
}

void SeriesSelect::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button != Footer::Button::Back) return;
  // Unlike in `OnAwake`, this also happens when nothing had been chosen before.
  SelectSeriesOfMap();
  Leave(EXIT_CODE_BACK);
}

}  // namespace Orvane

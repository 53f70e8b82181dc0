/*
 * Lists the matches of a weekday in a scrolling menu, counts down to midnight and starts the match
 * the player picks. OnAwake fixes the day and its end, SelectDay fills f_stageInfoList, and the
 * scroll callbacks find a match in that list by its row index. A tapped row leads to OpenDetail,
 * which puts a new GameInfo into the work area, and the footer's play button sends that same
 * object to the server. f_child and f_stageDetail tell which menu lies on top until
 * OnChildMenuExited clears both.
 */
#include "screens/training/DailyStageSelect.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/play/Playing.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"
#include "screens/home/Home.h"
#include "screens/stage/StageDetail.h"
#include "screens/training/BoostTimer.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

using Define::DayOfWeek;
using engine::ToText;

namespace {

constexpr const char *DIRECTORY_NAME_BOARD = "MenuPrefabs/Subs/sub_multi_weekly_board",
                     *DIRECTORY_NAME_BOARD_ALL = "MenuPrefabs/Subs/sub_multi_weekly_board_all";
constexpr const char *DIRECTORY_NAME_HEADLINE = "MenuPrefabs/Subs/sub_multi_weekly_display",
                     *DIRECTORY_NAME_MENU = "MenuPrefabs/Systems/child_scroll_multi_weekly_menu";
constexpr int32_t BANNER_MAX = 6, BANNER_ITEM_MAX = 3;
/// Lets everybody play better.
constexpr int32_t BOOST_ITEM = 360700051;
// The day is the index, so the names must keep the order of DayOfWeek, with Sunday first.
constexpr engine::EnumArray<DayOfWeek, std::string_view, 7> FilePartsNames{"sunday",   "monday", "tuesday", "wednesday",
                                                                           "thursday", "friday", "saturday"};

std::string Headline(DayOfWeek day) { return "Textures/Multies/Weekly/weekly_main_" + std::string(FilePartsNames[day]); }

/// Each area counts its own pictures.
std::string BannerOf(const StageInfo& stage, DayOfWeek day) {
  // Records are compared by address, so the stage must be the one held by the master data and not
  // a copy. The third stage of a Monday area gives "weekly_button_monday_3".
  for (const AreaInfo* area : *Data::GetDayOfWeekAreaInfoList(day)) {
    const RecordList<StageInfo>& stages = StageProgress::GetStages(*area);
    const auto found = std::ranges::find(stages, &stage);
    if (found != stages.end())
      return "Textures/Multies/Weekly/weekly_button_" + std::string(FilePartsNames[day]) + "_" +
             ToText(found - stages.begin() + 1);
  }
  // No area of this day has the stage. OnScrolling hides the picture when the path is empty.
  return {};
}

}  // namespace

void DailyStageSelect::OnAwake() {
  MatchScreen::OnAwake();
  SetName("DaliyStageSelect");
  ShareBars(Data::GetText("MAP_SUB_HEADER_DAILY_STAGE_SELECT", false));
  // Day and end are taken once and kept while the screen lives. After midnight the list stays as
  // it is, and IsRefused turns the player away.
  f_dayOfWeekType = Work().GetDayOfWeekToToday();
  f_endTime = WorkArea::GetUnixTimeOfNextDay(Work().GetUnixTime());
  AddStageData();
}

/// Whoever has never been here has a record of each match from now on.
void DailyStageSelect::AddStageData() const {
  auto& stages = Work().serverSaveData->stageDictionary;
  for (const AreaInfo* area : *Data::GetDayOfWeekAreaInfoList(f_dayOfWeekType)) {
    for (const StageInfo* stage : StageProgress::GetStages(*area)) {
      // This refers to the slot in the dictionary itself, so a new entity is stored there, while a
      // record that exists already keeps its contents.
      std::shared_ptr<StageEntity>& entity = stages[stage->ID][stage->difficultyLevel];
      if (entity == nullptr) entity = std::make_shared<StageEntity>(stage->ID, stage->difficultyLevel);
    }
  }
}

void DailyStageSelect::OnLoad() {
  // OnMenuSpriteSet makes the same choice again, and both must agree, or it would ask for a board
  // that was not requested here.
  const bool all = f_dayOfWeekType == DayOfWeek::Sunday;
  resourceLoader()->LoadRsPrefab(
      {all ? DIRECTORY_NAME_BOARD_ALL : DIRECTORY_NAME_BOARD, DIRECTORY_NAME_HEADLINE, DIRECTORY_NAME_MENU}, this);
  resourceLoader()->LoadRsTexture(Headline(f_dayOfWeekType), this);
  Data::LoadGroupOfTeam(StageCategory::DayOfWeek, -1);
}

void DailyStageSelect::OnMenuSpriteSet() {
  const bool all = f_dayOfWeekType == DayOfWeek::Sunday;
  // The order must match SPRITE_BOARD and SPRITE_HEADLINE, which index the result.
  f_sprites = SetData({all ? DIRECTORY_NAME_BOARD_ALL : DIRECTORY_NAME_BOARD, DIRECTORY_NAME_HEADLINE}, 0, 1);
  f_sprites[SPRITE_HEADLINE]->SetTexture(Headline(f_dayOfWeekType), "texture_main");
  Playing().boostTimer = AddTask(MakeTask<BoostTimer>(BOOST_ITEM));
  // Sunday has no list of its own: it begins with Monday, and the buttons of the board lead to the
  // other days.
  SelectDay(all ? DayOfWeek::Monday : f_dayOfWeekType);
  Open();
}

void DailyStageSelect::SelectDay(DayOfWeek day) {
  // Only the listed day changes here, f_dayOfWeekType remains today. The list has to be full
  // before SetList, which takes the number of rows from it.
  f_selectedDayOfWeekType = day;
  f_stageInfoList.clear();
  for (const AreaInfo* area : *Data::GetDayOfWeekAreaInfoList(day))
    for (StageInfo* stage : StageProgress::GetStages(*area)) f_stageInfoList.push_back(stage);
  SetList(*f_sprites[SPRITE_BOARD], DIRECTORY_NAME_MENU, BANNER_MAX, static_cast<int32_t>(f_stageInfoList.size()));
}

void DailyStageSelect::OnOpened(int32_t groupNo) {
  MatchScreen::OnOpened(groupNo);
  if (groupNo != 0) return;
  EnableAllButton();
  // This comes after the buttons are enabled, because OpenDetail disables them again for its
  // dialog.
  GoOn();
}

/// The player comes back from the team, and goes on with the match. Since midnight it may be over.
void DailyStageSelect::GoOn() {
  const int32_t stageID = Choices().interruptedStageID;
  if (stageID == -1) return;
  for (const AreaInfo* area : *Data::GetDayOfWeekAreaInfoList(f_dayOfWeekType)) {
    if (StageProgress::FindStage(*area, stageID) == nullptr) continue;
    // The list follows the match: on a Sunday that starts with Monday, an interrupted Wednesday
    // match switches it to Wednesday before the detail opens.
    if (area->dayOfWeek != f_selectedDayOfWeekType) SelectDay(area->dayOfWeek);
    return OpenDetail(stageID);
  }
  // Reached only when no area of today has the stage. Forgetting it keeps the search from running
  // again at the next opening.
  Choices().interruptedStageID = Choices().interruptedAreaID = -1;
}

void DailyStageSelect::OnUpdate() {
  MatchScreen::OnUpdate();
  // The sprites exist only from OnMenuSpriteSet on, and the headline is taken from them by index.
  if (!f_sprites.empty()) UpdateRemainingTime();
}

void DailyStageSelect::UpdateRemainingTime() {
  const int64_t now = Work().GetUnixTime(), left = f_endTime - now;
  // The text is written once for each new second. After the end the last text stays.
  if (left < 0 || std::exchange(f_shownTime, now) == now) return;
  const auto two = [](int64_t value) { return engine::FormatText("{0:D2}", value); };
  // With 3725 seconds left the three parts are 01, 02 and 05.
  f_sprites[SPRITE_HEADLINE]->SetText(engine::FormatText(Data::GetText("MAP_DAILY_STAGE_SELECT_REMAINING_TIME", false),
                                                         two(left / 3600), two(left / 60 % 60), two(left % 60)),
                                      "text_term");
}

// The matches

void DailyStageSelect::OnScrolling(MenuSprite* row, int32_t index) {
  // A row beyond the end of the list is left untouched.
  if (index < 0 || index >= std::ssize(f_stageInfoList)) return;
  const StageInfo& stage = *f_stageInfoList[static_cast<size_t>(index)];
  // An empty path hides the part, and no picture is loaded for it.
  const auto show = [&](const std::string& texture, const PartAddress& part) {
    row->SetShown(!texture.empty(), part);
    if (texture.empty()) return;
    SetPicture(*row, texture, part);
  };
  show(BannerOf(stage, f_selectedDayOfWeekType), "texture_button");
  row->SetText(stage.name, "text_title");
  row->SetText(engine::FormatText(Data::GetText("MAP_DAILY_STAGE_SELECT_TEAM_POWER", false), stage.teamPower), "text_detail");
  for (int32_t i = 0; i < BANNER_ITEM_MAX; ++i) {
    // An ID of 0 or less stands for no item, and its place in the row is hidden.
    const int32_t itemID = stage.dropItems[static_cast<size_t>(i)].ID;
    show(itemID > 0 ? IconOf(itemID) : std::string(), "texture_item_" + ToText(i));
  }
}

/// "button_0" is Monday.
void DailyStageSelect::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  MatchScreen::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  constexpr std::string_view STEM = "button_";
  if (f_dayOfWeekType != DayOfWeek::Sunday || groupNo != 0 || !buttonName.starts_with(STEM)) return;
  const auto number = engine::ParseNumber<int32_t>(buttonName.substr(STEM.size()));
  // Six buttons cover Monday to Saturday: "button_2" becomes DayOfWeek(3), Wednesday. A name
  // without a valid number and the day already listed change nothing.
  if (!number || *number < 0 || *number > 5 || DayOfWeek(*number + 1) == f_selectedDayOfWeekType) return;
  SelectDay(DayOfWeek(*number + 1));
}

void DailyStageSelect::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view, int32_t, int32_t) {
  // While a dialog is open, a tap on a row must not open a second one over it.
  if (f_child == nullptr && itemIndex >= 0 && itemIndex < std::ssize(f_stageInfoList))
    OpenDetail(f_stageInfoList[static_cast<size_t>(itemIndex)]->ID);
}

bool DailyStageSelect::IsRefused() {
  // The question has an effect: once the day is over it also opens the dialog, so a caller that
  // gets true has to stop there.
  if (Work().GetUnixTime() < f_endTime) return false;
  f_child = CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("MAP_DAILY_SATGE_SELECT_DIALOG", false))),
                            MENU_NUMBER_CHANGE_DATE_DIALOG);
  return true;
}

void DailyStageSelect::OpenDetail(int32_t stageID) {
  // The buttons rest first, since a dialog opens either way: the detail, or the notice that the
  // day is over.
  Rest();
  if (IsRefused()) return;
  Choices().selectedTrekkalStageID = stageID;
  Work().gameInfo = std::make_shared<GameInfo>(stageID, Define::DifficultyLevel::Lv1);
  f_stageDetail = AddTask(MakeTask<StageDetailDialog>(stageID));
  f_child = CreateChildMenu(f_stageDetail.get(), MENU_NUMBER_STAGE_DIALOG);
}

void DailyStageSelect::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  MatchScreen::OnButtonDecidedEndOfFooter(button, buttonIndex);
  // IsRefused stands last because it may open a dialog. It is asked only when play was pressed
  // with a detail open.
  if (button != Footer::Button::Play || f_stageDetail == nullptr || IsRefused()) return;
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  // This is the object made in OpenDetail. Its cost is set before the request is built from it.
  game->cost = game->stageInfo()->cost;
  using Network::Connector::GameStart;
  ConnectGameStart(Network::MakeRequest<GameStart>(game, GameStart::TeamOf(*game)));
}

void DailyStageSelect::OnChildMenuExited(int32_t childMenuNo) {
  MatchScreen::OnChildMenuExited(childMenuNo);
  f_child = nullptr;
  f_stageDetail = nullptr;
  // After a detail the list can be used again, unless a match is starting. After the notice about
  // the date the player is sent home.
  if (childMenuNo == MENU_NUMBER_STAGE_DIALOG) {
    if (!f_starts) EnableAllButton();
  } else if (Home* home = Screens().home) {
    home->OpenScene(Home::Scene::Diorama);
  }
}

}  // namespace Orvane

/*
 * Lists the places of a series that the player can enter as scrolling cards, and leaves with the
 * ID of the chosen one. f_storySelect turns all cards between two sides: the place with its stars,
 * and the stories already told there, which can be played again. SetSeriesID builds the list and
 * fills the cards if the layout is there; otherwise OnMenuSpriteSet fills them later. OnScrolling
 * writes a whole card from its index, both when the list asks and when the side changes. While
 * Screens holds a story player, the button handlers do nothing.
 */
#include "screens/map/AreaSelect.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "script/story/StoryPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {

constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_trekkal_select_area";
constexpr const char* CARD = "MenuPrefabs/Systems/child_scroll_trekkal_area";
constexpr std::string_view BUTTON_HERE = "button_area";
constexpr int32_t CARDS_MAX = 20, GROUP_LIST = 1;

/// Named by the ID without its first two digits.
std::string PictureOf(const AreaInfo& area) { return "Textures/Areas/Cards/area_image_" + engine::ToText(area.ID).substr(2); }

/// The stars of its matches: how many the player has, and how many there are.
struct Stars {
  int32_t reached = 0, possible = 0;
};
Stars CountStars(const AreaInfo& area) {
  Stars stars;
  // Only records of the difficulty that now holds for this series count; stars won at another one
  // are left out.
  const Define::DifficultyLevel difficulty = WorkArea::GetDifficultyLevel(area.series);
  for (const StageInfo* stage : StageProgress::GetStages(area)) {
    // Lessons and events have none.
    if (stage->category != StageCategory::Normal || !StageProgress::IsPlayed(*stage) || StageProgress::IsToFind(*stage)) continue;
    // Added before the record is looked up, so a match without a record at this difficulty still
    // raises the total.
    stars.possible += StageInfo::ACHIEVEMENT_NORMAL_NUM;
    const auto entity = StageEntity::Find(stage->ID, difficulty);
    if (entity == nullptr) continue;
    // Each date that isn't 0 is one star: the values 0, 5 and 9 add 2.
    for (const int64_t date : entity->clearAchievementDates[0]) stars.reached += date != 0;
  }
  return stars;
}

struct Story {
  int32_t scriptID;
  std::string_view name;
};
constexpr size_t STORY_NUM_MAX = 5;
constexpr std::string_view BUTTON_STORY = "button_story_";

/// What the player has been told there, in its order.
std::vector<Story> GetStories(const AreaInfo& area) {
  std::vector<Story> stories;
  // Takes a story unless its ID is -1, it is already listed or five are there. If two matches name
  // script 12, it appears once, at its first place and with its first name.
  const auto add = [&](int32_t scriptID, std::string_view name) {
    if (scriptID != -1 && stories.size() < STORY_NUM_MAX &&
        std::ranges::find(stories, scriptID, &Story::scriptID) == stories.end())
      stories.push_back({scriptID, name});
  };
  for (const StageInfo* stage : StageProgress::GetStages(area)) {
    // The story of a match's release comes before that of its clearing. The order matters, as
    // button n on a card stands for entry n - 1 of this list.
    if (StageProgress::IsUnlocked(*stage)) add(stage->storyIdOfstageRelease, stage->storyNameOfstageRelease);
    if (StageProgress::IsCleared(*stage)) add(stage->storyIdOfstageClear, stage->storyNameOfstageClear);
  }
  return stories;
}

}  // namespace

void AreaSelect::SetSeriesID(int32_t seriesID) {
  f_seriesID = seriesID;
  CreateList();
  // Before the layout is set there are no cards to fill; OnMenuSpriteSet does it then.
  if (f_sprite != nullptr) SetCards();
}

RecordList<AreaInfo> AreaSelect::GetPlaces(int32_t seriesID) {
  RecordList<AreaInfo> places;
  const SeriesInfo* series = Data::GetSeriesInfo(seriesID);
  if (series == nullptr) return places;
  for (AreaInfo* area : series->areaInfoList) {
    // The first place needs no record in the save data, so a new player has somewhere to start. It
    // must still be usable at the present time.
    const bool met = area == series->areaInfoList.front() || Work().serverSaveData->areaDictionary.Contains(area->ID);
    if (!area->CanUse(Work().GetUnixTime()) || !met) continue;
    // The place is added before the check below, so one won only at a harder difficulty is still
    // listed itself. If that is B in A, B, C, the list holds A and B. Secret places don't end it.
    places.push_back(area);
    // What follows is closed until it has been won at the first difficulty too.
    if (series->series == Define::Series::Series1 && area->type != Define::AreaType::Secret &&
        StageProgress::IsOnlyWonHarder(*area))
      break;
  }
  // Highest sort value first, and equal ones keep the order of the series. Sorting has to wait
  // until here because the break above relies on that order.
  std::ranges::stable_sort(places, std::greater(), &AreaInfo::sort);
  return places;
}

void AreaSelect::CreateList() {
  f_areaInfoList = GetPlaces(f_seriesID);
  // Lessons have no stories to be told again.
  if (!f_areaInfoList.empty() && f_areaInfoList.front()->series == Define::Series::Tutorial)
    SetFooterButtons({Footer::Button::Back});
  for (const AreaInfo* area : f_areaInfoList) resourceLoader()->LoadRsTexture(PictureOf(*area), this);
}

void AreaSelect::OnAwake() {
  SubScreen::OnAwake();
  SetName("AreaSelect");
  SetFooterButtons({Footer::Button::Back, Footer::Button::Story});
  f_showBlur ? EnableBase() : DisableBase();
}

void AreaSelect::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, CARD}, this); }

void AreaSelect::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  f_sprite->SetDrawPriority(60);
  // Nobody asks where there is but one.
  if (f_areaInfoList.size() == 1) f_sprite->SetText(Data::GetSeriesInfo(f_seriesID)->name, "text_title");
  SetCards();
  ShowSide();
  Open();
}

/// The titles and the button say which side of the cards is seen, and which one is next.
void AreaSelect::ShowSide() {
  f_sprite->SetShown(!f_storySelect, "text_title");
  f_sprite->SetShown(f_storySelect, "text_title_story");
  const char* other = f_storySelect ? "MAP_AREASELECT_PLACES" : "MAP_AREASELECT_STORIES";
  Work().footer->SetButtonLabel(Footer::Button::Story, Data::GetText(other, true));
}

void AreaSelect::SetCards() {
  // SetList gets the length of the list as well as the 20 cards, and OnScrolling tells a card
  // which place it shows.
  for (const engine::Ref<MenuSprite>& card : SetList(*f_sprite, CARD, CARDS_MAX, static_cast<int32_t>(f_areaInfoList.size()))) {
    card->SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, "button_area");
    for (size_t i = 1; i <= STORY_NUM_MAX; ++i)
      card->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided, std::string(BUTTON_STORY) + engine::ToText(i));
  }
  // The button that scrolls to the present place is hidden when there is nothing to scroll to.
  f_sprite->SetShown(FindPresentPlace().has_value(), BUTTON_HERE);
}

// Gives the scroll distance that brings the present place to the top. With 10 cards of height 100
// in a view of 400, 600 are hidden: index 3 gives 300, while index 8 would give 800 and is held at
// 600. Empty when the place isn't listed, no cards exist or all of them fit.
std::optional<float> AreaSelect::FindPresentPlace() const {
  const MenuSprites cards = GetMenuSprites(GROUP_LIST);
  const auto present = std::ranges::find(f_areaInfoList, Choices().areaIDInMap, &AreaInfo::ID);
  if (cards.empty() || present == f_areaInfoList.end()) return std::nullopt;
  const float height = cards.front()->GetSize().y,
              hidden = height * static_cast<float>(f_areaInfoList.size()) - f_sprite->GetSize("scroll_view").y;
  if (hidden <= 0) return std::nullopt;
  return std::min(height * static_cast<float>(present - f_areaInfoList.begin()), hidden);
}

void AreaSelect::OnScrolling(MenuSprite* card, int32_t index) {
  // An index outside the list hides the card's content, and nothing else on it is touched.
  const bool used = index >= 0 && static_cast<size_t>(index) < f_areaInfoList.size();
  card->SetShown(used, "transform");
  if (!used) return;
  const AreaInfo& area = *f_areaInfoList[static_cast<size_t>(index)];
  card->SetShown(!f_storySelect, "area");
  card->SetShown(f_storySelect, "story");
  const std::vector<Story> stories = GetStories(area);
  for (size_t i = 0; i < STORY_NUM_MAX; ++i) {
    const std::string button = std::string(BUTTON_STORY) + engine::ToText(i + 1);
    // Sets each story button on every call, so a card that showed a place with more stories keeps
    // none of them.
    card->SetShown(f_storySelect && i < stories.size(), button);
    if (i < stories.size()) card->SetText(stories[i].name, {"text_label", button});
  }
  card->SetShown(f_storySelect && stories.empty(), "text_no_story");
  card->SetTexture(PictureOf(area), "texture_area");
  card->SetText(area.name, "text_area");
  card->SetText(area.name, "text_massage");
  card->SetText(area.detail, "text_edit");
  card->SetNumberValue(area.sort, AlignmentType::Center, true, "number_area");
  const Stars stars = CountStars(area);
  // A place without matches that count, such as one of lessons only, shows no stars at all rather
  // than 0 / 0.
  for (const char* part : {"star", "number_star_numer", "slash", "number_star_denom"}) card->SetShown(stars.possible > 0, part);
  card->SetNumberValue(stars.reached, AlignmentType::Right, false, "number_star_numer");
  card->SetNumberValue(stars.possible, AlignmentType::Left, false, "number_star_denom");
}

void AreaSelect::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (Screens().storyPlayer != nullptr) return;
  // Handled before the scroll button, whose target is worked out anew at the press.
  if (buttonName == "button_series") Leave(EXIT_CODE_SERIES);
  else if (const auto place = FindPresentPlace(); place && buttonName == BUTTON_HERE)
    f_sprite->SetScrollValue(*place, "scroll_view");
}

void AreaSelect::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (Screens().storyPlayer != nullptr || itemIndex < 0 || static_cast<size_t>(itemIndex) >= f_areaInfoList.size()) return;
  const AreaInfo& area = *f_areaInfoList[static_cast<size_t>(itemIndex)];
  // The ID of the place is itself the exit code, next to the codes for going back and for the
  // series.
  if (buttonName == "button_area") return Leave(area.ID);
  if (!buttonName.starts_with(BUTTON_STORY)) return;
  // Built again in the same way as for the card, so the number on the button, which starts at 1,
  // finds the story shown there.
  const std::vector<Story> stories = GetStories(area);
  const auto number = engine::ParseNumber<size_t>(buttonName.substr(BUTTON_STORY.size()));
  if (number && *number >= 1 && *number <= stories.size()) PlayStory(stories[*number - 1].scriptID);
}

void AreaSelect::PlayStory(int32_t scriptID) {
  // Holding the player in Screens is what blocks the buttons of this screen until the story ends.
  Screens().storyPlayer =
      AddTask(MakeTask<StoryPlayer>(std::deque{scriptID}, StoryPlayer::CallbackMethodPlayEnded::Once(this, [] {
                                      // The pointer is cleared before the player exits, which
                                      // frees the buttons again; if it is already null, nothing is
                                      // left to end.
                                      if (StoryPlayer* player = std::exchange(Screens().storyPlayer, nullptr)) player->Exit();
                                    })));
}

void AreaSelect::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (Screens().storyPlayer != nullptr) return;
  if (button == Footer::Button::Story) {
    f_storySelect = !f_storySelect;
    ShowSide();
    // Rewrites the cards at their present indexes, so the list turns over without losing its
    // scroll position.
    for (const auto& card : GetMenuSprites(GROUP_LIST)) OnScrolling(card, f_sprite->GetScrollIndexOfItem(card, "scroll_view"));
  } else if (button == Footer::Button::Back || button == Footer::Button::Center) {
    Leave(EXIT_CODE_BACK);
  }
}

}  // namespace Orvane

/*
 * Lets the player choose a sort key, its direction and filters in a window of pages, whose rows
 * carry up to two buttons. The dialog works on its own copy of the sort settings, and Save is
 * called only for the yes button. Choices are first collected in f_rows, SetUpRows turns them into
 * sprites, and UpdateImages then marks what is chosen, matching rows and sprites by index. These
 * steps must therefore run in this order, and a change of rows needs SetUpRows before the next
 * UpdateImages.
 */
#include "screens/team/SortDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "masterdata/Data.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_team_filter_ver2";
/// The rows of each page are a group of their own.
constexpr int32_t GROUP_ROWS = 1;
// Its size is also the number of choices that AddRows puts in a row.
constexpr std::array BUTTONS{"button_1", "button_2"};

const DialogLook LOOK{
    .name = "SortWindow",
    .layout = "MenuPrefabs/Subs/sub_team_sort_filter_ver2",
    .title = {},
    .message = {},
    .buttonSounds = {{{Dialog::Button::Yes, Define::SE::Decide}, {Dialog::Button::No, Define::SE::Cancel}}},
};

constexpr std::array SIGNS{"icon_type", "icon_attribute"};
/// How far a text makes way for them.
constexpr float SIGNS_WIDTH = 14;
constexpr float TABS_WIDTH = 540, TAB_WIDTH_MAX = 260, TAB_GAP = 8;

std::string Tab(int32_t page) { return "button_" + engine::ToText(page) + "_tab"; }

}  // namespace

SortDialog::SortDialog(const ListSort& sort, Mode mode, int32_t numPages)
    : Dialog(LOOK), f_sort(sort), f_mode(mode), f_numPages(numPages) {}

std::string SortDialog::Page(Mode mode) { return "page_" + engine::ToText(static_cast<int32_t>(mode)); }

void SortDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void SortDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  SetUpTabs();
  // Fills f_rows, which the next two steps read.
  AddChoices();
  for (const Mode mode : {Mode::Sort, Mode::Filtering1}) SetUpRows(mode);
  UpdateImages();
  Open();
}

/// They share the width of the window.
void SortDialog::SetUpTabs() {
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const auto pages = static_cast<float>(f_numPages);
  // Two pages would get 270 each and are held at 260; three get 180 each.
  const float width = std::min(TABS_WIDTH / pages, TAB_WIDTH_MAX);
  sprite.SetShown(f_numPages > 1, "button_tab_reset");
  // Goes through all modes, not just the pages in use, so that the tabs left over are hidden.
  for (int32_t page = 0; page < static_cast<int32_t>(Mode::Num); ++page) {
    const std::string tab = Tab(page);
    sprite.SetShown(page < f_numPages, tab);
    sprite.SetSize({width - TAB_GAP, sprite.GetSize(tab).y}, tab);
    // Centres the tabs as a group around their original place: two of 260 stand at -130 and 130,
    // three of 180 at -180, 0 and 180.
    sprite.SetPositionOffset({(static_cast<float>(page) + 0.5f - pages / 2) * width, 0, 0}, tab);
  }
}

// Appends to what the page already has. Five choices make three rows, the last with a single
// button.
void SortDialog::AddRows(Mode mode, std::vector<Choice> choices) {
  for (size_t i = 0; i < choices.size(); i += BUTTONS.size()) {
    Row row;
    for (size_t j = i; j < std::min(i + BUTTONS.size(), choices.size()); ++j) row.choices.push_back(std::move(choices[j]));
    f_rows[static_cast<size_t>(mode)].push_back(std::move(row));
  }
}

// A key's number is its position in the names, and IsChosen compares it with sortType. The order
// of the names therefore decides which sort a button stands for.
void SortDialog::AddKeys(const std::vector<std::string>& names) {
  std::vector<Choice> keys;
  for (const std::string& name : names) keys.push_back({name, static_cast<int32_t>(keys.size()), {}});
  AddRows(Mode::Sort, std::move(keys));
}

void SortDialog::AddFilter(const FilterKind& kind) {
  // A row without choices is a heading; SetUpRows shows its index part and hides both buttons.
  f_rows[static_cast<size_t>(Mode::Filtering1)].push_back({Data::GetText(kind.heading, true), {}});
  std::vector<Choice> values;
  // Each bit of offered stands for one value: binary 101 with a count of 3 offers values 0 and 2.
  // A choice keeps its value as number even if others before it are left out.
  for (int32_t value = 0; value < kind.count; ++value)
    if ((kind.offered >> value & 1) != 0) values.push_back({Data::GetListText(*kind.list, value), value, kind.word});
  for (const char* text : kind.texts)
    if (text != nullptr) values.push_back({Data::GetText(text, true), static_cast<int32_t>(values.size()), kind.word});
  AddRows(Mode::Filtering1, std::move(values));
}

// Replaces the rows of one page while the window exists. The marks of the new rows come with the
// next UpdateImages.
void SortDialog::SetChoices(Mode mode, std::vector<Choice> choices) {
  f_rows[static_cast<size_t>(mode)].clear();
  AddRows(mode, std::move(choices));
  SetUpRows(mode);
}

void SortDialog::SetUpRows(Mode mode) {
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const std::vector<Row>& rows = f_rows[static_cast<size_t>(mode)];
  const std::string page = Page(mode);
  // Each page has a scroll view of the same name, so the page is part of the address.
  const PartAddress list("scroll_view", page);
  sprite.ClearScrollItems(list);
  // UpdateImages fetches the sprites by the same sum of group and mode.
  const MenuSprites items = SetData(std::vector(rows.size(), ROW), GROUP_ROWS + static_cast<int32_t>(mode));
  for (size_t i = 0; i < rows.size(); ++i) {
    items[i]->SetButtonSound(+Define::SE::Select, ButtonStatus::Decided);
    items[i]->SetShown(rows[i].choices.empty(), "index");
    items[i]->SetText(rows[i].heading, "text_index");
    for (size_t j = 0; j < BUTTONS.size(); ++j) {
      // Runs over both buttons, even in a row with one choice, so that the spare one is hidden.
      items[i]->SetShown(j < rows[i].choices.size(), BUTTONS[j]);
      if (j >= rows[i].choices.size()) continue;
      const Choice& choice = rows[i].choices[j];
      items[i]->SetText(choice.text, {"text_label", BUTTONS[j]});
      // The first sign alone decides whether the text moves aside.
      if (!choice.signs[0].empty()) items[i]->SetPositionOffset({SIGNS_WIDTH, 0, 0}, {"text_label", BUTTONS[j]});
      for (size_t sign = 0; sign < SIGNS.size(); ++sign) {
        items[i]->SetShown(!choice.signs[sign].empty(), {SIGNS[sign], BUTTONS[j]});
        if (!choice.signs[sign].empty()) items[i]->SetImage(choice.signs[sign], {SIGNS[sign], BUTTONS[j]});
      }
    }
    sprite.AddScrollItem(items[i], list);
  }
  sprite.SetScrollItemMax(static_cast<int32_t>(rows.size()), list);
}

// A choice with a filter can be on together with others; one without is a sort key, and only the
// key equal to sortType is on.
bool SortDialog::IsChosen(const Choice& choice) const {
  return choice.filter ? IsFilterOn(*choice.filter, choice.number) : f_sort.sortType == choice.number;
}

void SortDialog::UpdateImages() {
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetImage(f_sort.order == SortOrder::Descend ? "button_sort_descending" : "button_sort_ascending",
                  {"target", "button_switch"});
  for (int32_t page = 0; page < static_cast<int32_t>(Mode::Num); ++page) {
    const Mode mode{page};
    sprite.SetShown(mode == f_mode, Page(mode));
    sprite.SetShown(mode == f_mode, {"chosen", Tab(page)});
    const std::vector<Row>& rows = f_rows[static_cast<size_t>(mode)];
    // Pages without rows are harmless here, as the loops below then touch no sprite.
    const MenuSprites items = GetMenuSprites(GROUP_ROWS + static_cast<int32_t>(mode));
    for (size_t i = 0; i < rows.size(); ++i)
      for (size_t j = 0; j < rows[i].choices.size(); ++j)
        items[i]->SetShown(IsChosen(rows[i].choices[j]), {"chosen", BUTTONS[j]});
  }
}

void SortDialog::OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const std::vector<Row>& rows = f_rows[static_cast<size_t>(f_mode)];
  // Gives 1 for the second button and 0 for any other name. The test below also turns away
  // headings, which have no choices at all.
  const size_t button = buttonName == BUTTONS[1];
  if (itemIndex < 0 || itemIndex >= std::ssize(rows) || button >= rows[static_cast<size_t>(itemIndex)].choices.size()) return;
  const Choice& choice = rows[static_cast<size_t>(itemIndex)].choices[button];
  if (choice.filter) ToggleFilter(*choice.filter, choice.number);
  else f_sort.sortType = choice.number;
  UpdateImages();
}

void SortDialog::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // Ends at f_numPages if the button is no tab in use; it is then the direction switch or a matter
  // for the base class.
  int32_t page = 0;
  while (page < f_numPages && buttonName != Tab(page)) ++page;
  if (page < f_numPages) f_mode = Mode{page};
  else if (buttonName == "button_switch")
    f_sort.order = f_sort.order == SortOrder::Descend ? SortOrder::Ascend : SortOrder::Descend;
  else return Dialog::OnButtonDecided(buttonName, spriteIndex, groupNo);
  UpdateImages();
}

// Resets everything and then puts back what belongs to the other page: on the sort page the filter
// survives, on any other page direction and key do.
void SortDialog::ResetPage() {
  const ListSort before = f_sort;
  Reset();
  if (f_mode == Mode::Sort) f_sort.filter1 = before.filter1;
  else f_sort = {before.order, before.sortType, f_sort.filter1};
}

void SortDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_reset" || buttonName == "button_tab_reset") {
    buttonName == "button_reset" ? Reset() : ResetPage();
    // Returns before the base class hears of the button, so a reset is only a step within the
    // window.
    return UpdateImages();
  }
  if (buttonName == "button_yes") {
    // Saved and given its exit code before the base class handles the button. Any other button
    // passes on without saving, and the changes to the copy are dropped.
    Save();
    SetExitCode(EXIT_CODE_CHANGE);
  }
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

}  // namespace Orvane

/*
 * Shows the player's characters as a scrolling list of boards, with buttons for sorting, filtering
 * and a team's other pages. `OnLoad` and `OnLoaded` prepare the layout, then `OnUpdate` builds the
 * nine boards over as many ticks as they take, and `IsShelfEnable` turns true with the last. From
 * then on `Refresh` turns the base list into the sorted one, `LayOutRows` spreads it over the
 * boards, and `OnScrolling` refills a board that comes round again. Searches for a touched figure
 * leave their result in two indices, which the `GetHit...` methods and `MoveCenter` read
 * afterwards. The sort window and the warning about an empty shelf run as child tasks that
 * `OnUpdate` watches until they exit.
 */
#include "screens/team/CharacterShelf.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/BuildTime.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "rules/Flags.h"
#include "script/tutorial/Tutorials.h"
#include "ui/UIButton.h"

namespace Orvane {

using engine::Vector3;

namespace {

// The order counts: the first becomes SPRITE_SHELF and the second SPRITE_INFOTEXT in
// `f_menuSprites`.
constexpr std::array<std::string_view, 2> TEAM_LAYOUTS{"MenuPrefabs/Subs/sub_team_shelf",
                                                       "MenuPrefabs/Subs/sub_team_shelf_count"};
constexpr std::string_view COMMON_LAYOUT = "MenuPrefabs/Subs/sub_team_shelf_1";
// Indexed by the value of `Button`, so both must keep the same order. `Button::None` is -1 and has
// no name here; it must not reach the methods that take a button.
constexpr std::array<std::string_view, 6> ButtonNames{"button_reset", "button_sort",      "button_equipment",
                                                      "button_plan",  "button_strongest", "button_powerupboard"};
constexpr std::string_view LIST = "scroll_view";
/// Those that lessons wait for.
constexpr std::pair<CharacterShelf::Button, TUTORIAL::BUTTON> LESSON_BUTTONS[] = {
    {CharacterShelf::Button::Equipment, TUTORIAL::BUTTON::TEAM_EQUIPMENT}, {CharacterShelf::Button::Strategy, TUTORIAL::BUTTON::TEAM_STRATEGY},
    {CharacterShelf::Button::Strongest, TUTORIAL::BUTTON::TEAM_STRONGEST}, {CharacterShelf::Button::Board, TUTORIAL::BUTTON::TEAM_POWER_UP_BOARD}};

// Added to the number of a row, which gives 200 to 208 for the nine rows.
constexpr int32_t CHILD_SHELF = 200;
/// Rows that stay before the first one in view, unless a tall phone shows more of the others.
constexpr int32_t RESERVED_ROWS = 6;
/// Between these heights of the world a figure is seen whole.
constexpr float BAND_BOTTOM = -170, BAND_TOP = -40;
const Vector3 NOWHERE{1000, 0, 0};
/// Units that the list moves in a tick, at least, on its way to a figure.
constexpr float SLOWEST_STEP = 3;

}  // namespace

void CharacterShelf::OnAwake() {
  Menu::OnAwake();
  SetName("CharacterShelf");
}

void CharacterShelf::OnLoad() {
  resourceLoader()->LoadRsPrefab({ChildShelf::LAYOUT, FigureThumbnail::FigurePrefab}, this);
  if (f_mode == Mode::TeamEdit) resourceLoader()->LoadRsPrefab(TEAM_LAYOUTS, this);
  else resourceLoader()->LoadRsPrefab(COMMON_LAYOUT, this);
}

void CharacterShelf::OnLoaded() {
  f_menuSprites = f_mode == Mode::TeamEdit ? SetData(TEAM_LAYOUTS) : SetData({COMMON_LAYOUT});
  if (f_mode == Mode::TeamEdit) {
    shelf()->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
    // Needed although nothing rests yet: this call also greys the pages that the flags have not
    // released.
    SetResting(false);
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::TEAM_SHELF, *shelf());
    for (const auto& [button, number] : LESSON_BUTTONS) TUTORIAL::BUTTON_SET(number, *shelf(), ButtonNames[+button]);
  }
  // Place and priority may have been set while there were no sprites. The stored values reach them
  // here.
  SetPosition(f_position);
  SetDrawPriority(f_drawPriority);
  // Stays hidden until `AddRows` has made the last row and shows it.
  Hide();
}

/// With all their figures the rows are too much for one frame. The shelf opens with the last.
void CharacterShelf::AddRows() {
  // Each call starts from 0 again and skips the rows that exist, so the work goes on where the
  // last tick stopped.
  for (int32_t no = 0; no < SHELF_MAX; ++no) {
    auto& row = f_childShelfSprites[static_cast<size_t>(no)];
    if (row != nullptr) continue;
    // `f_shelfEnable` is still false here, so the next `OnUpdate` calls again.
    if (!BuildTime::IsLeft()) return;
    row = CreateChildMenu(AddTask(MakeTask<ChildShelf>(engine::ToText(no), f_selectedMemberIDList)), CHILD_SHELF + no);
    if (f_mode == Mode::Common) row->ShowBoardSigns();
    row->Hide();
  }
  // Must wait for the rows: the layout measures the first of them and hides all nine.
  LayOutRows();
  Show();
  Open();
  Menu::EnableButton();
  f_shelfEnable = true;
}

// Who stands there

ChildShelf::CharacterIDs CharacterShelf::CharactersOfRow(int32_t row) const {
  // Row 2 takes entries 8 to 11. With ten characters that gives entries 8 and 9, then -1 twice.
  // Rows past the end of the list are wholly -1.
  ChildShelf::CharacterIDs characters;
  for (size_t i = 0; i < characters.size(); ++i) {
    const size_t entry = static_cast<size_t>(row) * characters.size() + i;
    characters[i] = entry < f_characterSortInfoList.size() ? f_characterSortInfoList[entry]->characterInfo->ID : -1;
  }
  return characters;
}

// Call it only once `IsShelfEnable` is true, since the rows are used without a check for null. The
// base list stays as it is, so filters can be loosened again later.
void CharacterShelf::Refresh(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort, bool zeroWarning) {
  f_sortEventFunc(sort);
  f_characterSortInfoList = GetListSort(sort, specialMoveSort, f_baseCharacterSortInfoList, false);
  // Kept beyond this call: `UpdateDialogs` asks for it when the sort window closes without a
  // change.
  f_noFigure = f_characterSortInfoList.empty();
  const bool filtered = IsFilterActive(sort, specialMoveSort);
  shelf()->SetShown(filtered, "filter");
  shelf()->SetShown(!filtered, "sort");
  shelf()->SetImage(sort.order == SortOrder::Descend ? "button_sort_descending" : "button_sort_ascending",
                    {"target", "button_sort"});
  const auto sortType = static_cast<CharacterSortType>(sort.sortType);
  const std::string text = GetSortButtonText(sortType);
  // Keeps what stands before the first '['. Without one, `find` gives `npos` and the whole text
  // stays.
  shelf()->SetText(text.substr(0, text.find('[')), "text_sort");
  // The sprite with the count exists in this mode alone; the common layout has a single sprite, so
  // index 1 would lie outside.
  if (f_mode == Mode::TeamEdit)
    f_menuSprites[SPRITE_INFOTEXT]->SetText(
        engine::ToText(f_characterSortInfoList.size()) + "/" + engine::ToText(f_baseCharacterSortInfoList.size()), "text_count");
  for (const engine::Ref<ChildShelf>& row : f_childShelfSprites) {
    row->SetPowerMode(sortType == CharacterSortType::Fan ? ChildShelf::PowerMode::Fan : ChildShelf::PowerMode::Power);
    sortType == CharacterSortType::Power || sortType == CharacterSortType::Fan ? row->ShowPower() : row->HidePower();
  }
  // Laying out clears the list and fills it anew, so the scroll value is taken before and put back
  // after.
  const float scrolled = GetShelfScrollValue();
  LayOutRows();
  SetShelfScrollValue(scrolled);
  // Without any characters there is nothing that a filter could hide.
  if (f_noFigure && zeroWarning && !f_baseCharacterSortInfoList.empty()) Warn();
}

// Example: the list is 3.5 rows high, so `boards` is 4 and `emptyRows` is 2. Ten characters fill 3
// rows, which makes 5 rows in all, each with its own object. A hundred characters make 27 rows,
// for which the 9 objects take turns. With nobody there are still 4 empty boards.
void CharacterShelf::LayOutRows() {
  constexpr int32_t COLUMNS = ChildShelf::FIGURE_MAX;
  const float seen = shelf()->GetSize(LIST).y / f_childShelfSprites[0]->GetShelfMenuSprite()->GetSize().y;
  // The last figures may come up to the middle, but never leave the picture. Boards fill it in any case.
  const int32_t boards = Mathf::CeilToInt(seen), emptyRows = std::clamp(Mathf::FloorToInt(seen) - 1, 1, DUMMY_MAX / COLUMNS);
  // Rounds up, so a last row that is partly filled counts as a whole one.
  const int32_t fullRows = (static_cast<int32_t>(f_characterSortInfoList.size()) + COLUMNS - 1) / COLUMNS;
  const int32_t rowMax = std::max(fullRows + emptyRows, boards);
  // `rows()` goes by this number, so it must be set before the loop below.
  f_numShelfs = std::min(rowMax, SHELF_MAX);
  shelf()->ClearScrollItems(LIST);
  shelf()->SetScrollItemMax(rowMax, LIST);
  shelf()->SetScrollItemReservedCount(std::min(RESERVED_ROWS, SHELF_MAX - boards), LIST);
  // Hides all nine, because a shorter list may need fewer than the last one did.
  for (const engine::Ref<ChildShelf>& row : f_childShelfSprites) row->Hide();
  int32_t no = 0;
  for (const engine::Ref<ChildShelf>& row : rows()) {
    shelf()->AddScrollItem(row->GetShelfMenuSprite(), LIST);
    row->UpdateInfo(no, CharactersOfRow(no));
    row->Show();
    ++no;
  }
}

// `index` is the place in the whole list, not the number of the object. When the first object
// comes round as row 9, it gets entries 36 to 39.
void CharacterShelf::OnScrolling(MenuSprite* menuSprite, int32_t index) {
  for (const engine::Ref<ChildShelf>& row : f_childShelfSprites)
    if (row != nullptr && row->GetShelfMenuSprite() == menuSprite) row->UpdateInfo(index, CharactersOfRow(index));
}

void CharacterShelf::RefreshFigureParameters(bool remake) {
  for (const engine::Ref<ChildShelf>& row : rows()) row->RefreshParameters(remake);
}
void CharacterShelf::UpdateFigureColors(int32_t selectedCharacterID) {
  for (const engine::Ref<ChildShelf>& row : rows()) {
    // Each row holds its own list of members, so changes to the shelf's list must be handed on
    // before the colours are worked out.
    row->SetMemberIDs(f_selectedMemberIDList);
    row->UpdateFigureColor(selectedCharacterID);
  }
}

void CharacterShelf::Warn() {
  f_OKDialog = MakeTask<OKDialog>(Data::GetText("TEAM_SORT_ALERT_NO_EXIST", true));
  f_OKDialog->SetOpenSound(Define::SE::Error);
  AddTask(f_OKDialog);
}

// Touches

bool CharacterShelf::HitTest(const engine::Vector2& screenPosition) {
  // Rows that are scrolled half away reach beyond the list.
  const UIButton* button =
      shelf() != nullptr && shelf()->HitTest(screenPosition, LIST) ? UIButton::Find(screenPosition) : nullptr;
  // Searches even when no button was found, because the search also clears the previous hit.
  return FindFigure([&](const ChildShelf& row, int32_t index) {
    return button != nullptr && row.GetFigureThumbnail(index)->GetSceneObject("button_figure") == button->sceneObject();
  });
}

bool CharacterShelf::FindFigure(const std::function<bool(const ChildShelf& row, int32_t index)>& test) {
  // Cleared before any early return, so that after a failed search the getters report nobody
  // instead of the figure before.
  f_hitShelfIndex = f_hitCharacterIndex = -1;
  // The distance is that of the last tick, as `OnUpdate` measured it. A list that moves faster
  // than the drag threshold yields no hit.
  if (!f_enableTouch || !CanMenuTouch() || std::abs(f_scrollMoveDistance) > static_cast<float>(graphic()->GetDragThreshold()))
    return false;
  for (int32_t row = 0; row < f_numShelfs; ++row) {
    const ChildShelf& shelf = *f_childShelfSprites[static_cast<size_t>(row)];
    for (int32_t index = 0; index < ChildShelf::FIGURE_MAX; ++index) {
      if (shelf.GetCharacterID(index) == -1 || !test(shelf, index)) continue;
      f_hitShelfIndex = row;
      f_hitCharacterIndex = index;
      return true;
    }
  }
  return false;
}

void CharacterShelf::EnableHitTest() {
  f_enableTouch = true;
  for (const engine::Ref<ChildShelf>& row : rows()) row->EnableHitTest();
}
void CharacterShelf::DisableHitTest() {
  f_enableTouch = false;
  for (const engine::Ref<ChildShelf>& row : rows()) row->DisableHitTest();
}
void CharacterShelf::DisableHitTestExceptCharacter(int32_t characterID) {
  // With the flag off, `OnUpdate` does not switch the other figures on again.
  f_enableTouch = false;
  for (const engine::Ref<ChildShelf>& row : rows()) row->DisableHitTestExceptCharacter(characterID);
}

int32_t CharacterShelf::GetHitCharacterID() const {
  return f_hitShelfIndex == -1 ? -1
                               : f_childShelfSprites[static_cast<size_t>(f_hitShelfIndex)]->GetCharacterID(f_hitCharacterIndex);
}
Vector3 CharacterShelf::GetHitCharacterPosition() const {
  return f_hitShelfIndex == -1 ? NOWHERE
                               : f_childShelfSprites[static_cast<size_t>(f_hitShelfIndex)]->GetPosition(f_hitCharacterIndex);
}
bool CharacterShelf::IsSelectedCharacter() const {
  return std::ranges::find(f_selectedMemberIDList, GetHitCharacterID()) != f_selectedMemberIDList.end();
}

void CharacterShelf::MoveCenter() {
  if (f_hitShelfIndex == -1) return;
  const float height = GetHitCharacterPosition().y;
  if (height >= BAND_BOTTOM && height <= BAND_TOP) return;
  // A figure at -200 lies 30 below the band, so the list has to move by 30. The first step is a
  // fifth of that, 6.
  const float distance = std::clamp(height, BAND_BOTTOM, BAND_TOP) - height;
  f_moveCenterScrollValue = GetShelfScrollValue() + distance;
  f_addMoveCenterPosition = distance / 5;
  f_moveCenter = true;
}

void CharacterShelf::UpdateMoveCenter() {
  const float left = f_moveCenterScrollValue - GetShelfScrollValue();
  // The rest is no longer than a step, so the list jumps exactly onto its goal and cannot swing
  // past it.
  if (std::abs(left) <= std::abs(f_addMoveCenterPosition)) {
    f_moveCenter = false;
    return SetShelfScrollValue(f_moveCenterScrollValue);
  }
  SetShelfScrollValue(GetShelfScrollValue() + f_addMoveCenterPosition);
  // Steps shrink by a fifth: 6, 4.8, 3.84, 3.07, then 3 each. The minimum is what ends the
  // movement: the way left shrinks at the same rate and would stay five times the step, so the
  // test above would never hold.
  f_addMoveCenterPosition = std::copysign(std::max(std::abs(f_addMoveCenterPosition) * 0.8f, SLOWEST_STEP), left);
}

// Places

Vector3 CharacterShelf::GetPositionOfCharacter(int32_t characterID) const {
  // Rows know just the characters they hold at the moment. One that is scrolled far away gives
  // zero, like one that the filters hide.
  for (const engine::Ref<ChildShelf>& row : rows())
    if (const Vector3 position = row->GetPositionOfCharacter(characterID); position != Vector3()) return position;
  return {};
}
float CharacterShelf::GetShelfTop() const { return shelf() != nullptr ? shelf()->GetPositionByAbsolute("shelf").y : 0; }
Vector3 CharacterShelf::GetHeadlinePosition() const {
  return shelf() != nullptr ? shelf()->GetPositionByAbsolute(ButtonNames[+Button::Sort]) : Vector3();
}
Vector3 CharacterShelf::GetPositionButton(Button button) const {
  if (shelf() == nullptr) return {};
  const std::string_view name = ButtonNames[static_cast<size_t>(button)];
  // Half the button's height above its position.
  return shelf()->GetPositionByAbsolute(name) + Vector3(0, shelf()->GetSize(name).y / 2, 0);
}
float CharacterShelf::GetShelfScrollValue() const { return shelf() != nullptr ? shelf()->GetScrollValue(LIST) : 0; }
void CharacterShelf::SetShelfScrollValue(float value) {
  if (shelf() != nullptr) shelf()->SetScrollValue(value, LIST);
}

void CharacterShelf::SetPosition(const Vector3& position) {
  f_position = position;
  for (const engine::Ref<MenuSprite>& sprite : f_menuSprites) sprite->SetPosition(position);
}
void CharacterShelf::SetDrawPriority(int32_t drawPriority) {
  f_drawPriority = drawPriority;
  // Sprites get successive priorities: from 10, the shelf has 10 and the count 11.
  for (const engine::Ref<MenuSprite>& sprite : f_menuSprites) sprite->SetDrawPriority(drawPriority++);
}

// Buttons

void CharacterShelf::EnableOperation() {
  Menu::EnableButton();
  EnableScroll();
}
void CharacterShelf::DisableOperation() {
  Menu::DisableButton();
  DisableScroll();
}
void CharacterShelf::EnableButton(Button button) {
  if (shelf() != nullptr) shelf()->EnableButton(ButtonNames[static_cast<size_t>(button)]);
}
void CharacterShelf::DisableButton(Button button) {
  if (shelf() != nullptr) shelf()->DisableButton(ButtonNames[static_cast<size_t>(button)]);
}
void CharacterShelf::InvelidateButton(Button button, bool invalidate) {
  if (shelf() != nullptr) shelf()->InvalidateButton(invalidate, ButtonNames[static_cast<size_t>(button)]);
}
// Strategy depends on `resting` alone. Equipment and the board also need their flags, so
// `SetResting(false)` leaves them grey until these are released.
void CharacterShelf::SetResting(bool resting) {
  InvelidateButton(Button::Strategy, resting);
  InvelidateButton(Button::Equipment, resting || !Flags().equipmentReleased);
  InvelidateButton(Button::Board, resting || !Flags().powerupBoardReleased);
}
void CharacterShelf::ShowButton(Button button) {
  if (shelf() != nullptr) shelf()->Show(ButtonNames[static_cast<size_t>(button)]);
}
void CharacterShelf::HideButton(Button button) {
  if (shelf() != nullptr) shelf()->Hide(ButtonNames[static_cast<size_t>(button)]);
}
bool CharacterShelf::IsButtonDecided(std::string_view buttonName) const {
  return shelf() != nullptr && shelf()->IsButtonDecided(buttonName);
}
bool CharacterShelf::IsButtonDecidedEnd(std::string_view buttonName) const {
  return shelf() != nullptr && shelf()->IsButtonDecidedEnd(buttonName);
}

void CharacterShelf::OnUpdate() {
  Menu::OnUpdate();
  if (!f_shelfEnable && !IsLoading()) AddRows();
  if (!f_shelfEnable) return;
  const float value = GetShelfScrollValue();
  // The way since the last tick: from 42 to 50 it is 8. `exchange` stores the new value at the
  // same time, so this must run once a tick, before a search for figures relies on it.
  f_scrollMoveDistance = value - std::exchange(f_lastScrollValue, value);
  // Figures answer again while a finger is down or the list has nearly come to rest.
  // `DisableHitTest` clears the flag, so this does not undo it.
  if (f_enableTouch && (input()->touchPanel()->IsTouching() || std::abs(f_scrollMoveDistance) <= 1)) EnableHitTest();
  if (f_moveCenter) UpdateMoveCenter();
  if (IsButtonDecidedEnd(ButtonNames[+Button::Sort])) OpenSort();
  UpdateDialogs();
}

void CharacterShelf::OpenSort() {
  // One window at a time. `UpdateDialogs` sets the pointer back to null, and without that the
  // button would open nothing more.
  if (f_sortWindow != nullptr) return;
  // Buttons, scrolling and figures stay off until `UpdateDialogs` sees the window exit and turns
  // them on again.
  DisableOperation();
  DisableHitTest();
  f_sortWindow = MakeTask<TeamSort>();
  AddTask(f_sortWindow);
}

void CharacterShelf::UpdateDialogs() {
  if (f_sortWindow != nullptr && f_sortWindow->IsExited()) {
    if (f_sortWindow->GetExitCode() == TeamSort::EXIT_CODE_CHANGE) {
      // Comes before `EnableHitTest`, as it may change the number of rows in use, and that call
      // reaches no others.
      Refresh(Work().localSaveData->sort, Work().localSaveData->specialMoveSort, true);
      // -1 means that nobody is in the player's hand.
      UpdateFigureColors(-1);
    } else if (f_noFigure) {
      // The window was closed unchanged and still nobody passes the filters. The warning comes
      // again, and when it exits the window opens once more.
      Warn();
    }
    f_sortWindow = nullptr;
    EnableHitTest();
    EnableOperation();
  }
  // Nobody is left alone with an empty shelf.
  if (f_OKDialog == nullptr || !f_OKDialog->IsExited()) return;
  f_OKDialog = nullptr;
  OpenSort();
}

}  // namespace Orvane

/*
 * Shared ground for the lists that lie over the map: they build a sprite and its rows, and say how
 * they were left by an exit code. Sprite group 0 carries the screen: the footer's back button
 * comes and goes with it, and once it has closed the screen exits.
 */
#include "screens/map/MapList.h"

#include "framework/WorkArea.h"
#include "ui/MenuSprite.h"

namespace Orvane {

void MapList::OnAwake() {
  SubScreen::OnAwake();
  SetName(f_listName);
  f_showBlur ? EnableBase() : DisableBase();
}

MenuSprite* MapList::CreateSprite(std::string_view layout) { return f_sprite = SetData(layout, 0, 1); }

void MapList::SetRows(std::string_view layout, size_t rows, int32_t entries, const PartAddress& button) {
  f_sprite->ClearScrollItems("scroll_view");
  const std::vector<std::string_view> layouts(rows, layout);
  for (const engine::Ref<MenuSprite>& row : SetData(layouts, GROUP_SCROLL)) {
    row->SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, button);
    f_sprite->AddScrollItem(row, "scroll_view");
  }
  f_sprite->SetScrollItemMax(entries, "scroll_view");
}

void MapList::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  if (groupNo == 0 && Work().footer != nullptr) Work().footer->Open(Footer::Button::Back);
}
void MapList::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo == 0 && Work().footer != nullptr) Work().footer->Close();
}
void MapList::OnClosed(int32_t groupNo) {
  SubScreen::OnClosed(groupNo);
  if (groupNo == 0) Exit();
}

void MapList::Leave(int32_t exitCode, bool keepBase, int32_t delayTime) {
  // The first call decides: a second one, perhaps while the delay still runs, changes neither the
  // exit code nor the timer.
  if (std::exchange(f_left, true)) return;
  SetExitCode(exitCode);
  if (keepBase) ShowBaseAtClose();
  // With a delay the list stays in sight for a while, so its buttons are shut off before the timer
  // starts.
  DisableAllButton();
  delayTime > 0 ? static_cast<void>(EntryTimerEvent([this] { Close(); }, delayTime)) : Close();
}

}  // namespace Orvane

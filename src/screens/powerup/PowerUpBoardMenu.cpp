/*
 * Holds the power-up screen together as the parent of three child menus: the shelf and the board,
 * made at the start, and the list of boards, made when it is asked for. The board's model reports
 * through SetReady when it can be touched, and only then is the board opened. Which board is shown
 * is kept in Choices() as an index into the open boards, so it outlives this menu. When the board
 * exits, the whole menu does.
 */
#include "screens/powerup/PowerUpBoardMenu.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/PowerUpBoards.h"
#include "rules/Choices.h"
#include "screens/powerup/PowerUpBoard.h"
#include "screens/powerup/PowerUpBoardSelect.h"
#include "screens/team/CharacterShelf.h"

namespace Orvane {

void PowerUpBoardMenu::OnAwake() {
  Menu::OnAwake();
  SetName("PowerUpBoardMenu");
  f_characterShelf = CreateChildMenu(AddTask(MakeTask<CharacterShelf>(CharacterShelf::Mode::Common)), CHILD_MENU_BOARD_SHELF);
  // The shelf waits out of sight until the model, in its shelf phase, has it moved up.
  f_characterShelf->SetPosition(PowerUpBoard::SHELF_HIDE_POSITION);
  f_characterShelf->SetDrawPriority(1);
  f_powerUpBoard = CreateChildMenu(AddTask(MakeTask<PowerUpBoard>(GetPowerUpBoardId(), *this)), CHILD_MENU_BOARD);
}

void PowerUpBoardMenu::OnLoadedOfChildMenu(int32_t childMenuNo) {
  Menu::OnLoadedOfChildMenu(childMenuNo);
  if (childMenuNo != CHILD_MENU_BOARD_SHELF) return;
  for (const auto button : {CharacterShelf::Button::Reset, CharacterShelf::Button::Sort}) f_characterShelf->HideButton(button);
  f_characterShelf->EnableOperation();
}

void PowerUpBoardMenu::SetReady() {
  // The model calls this each time it begins to idle, but the board is opened only the first time.
  if (std::exchange(f_ready, true)) return;
  f_powerUpBoard->Open();
}

void PowerUpBoardMenu::OnUpdate() {
  Menu::OnUpdate();
  if (f_ignoreHitCount > 0) --f_ignoreHitCount;
}

void PowerUpBoardMenu::OnClosedOfChildMenu(int32_t groupNo, int32_t childMenuNo) {
  // SetLeaveCallback has to be called before the board closes, as the callback is used here
  // without a check.
  if (childMenuNo == CHILD_MENU_BOARD && groupNo == 0) f_leaveCallback();
}

void PowerUpBoardMenu::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_BOARD) Exit();
}

// Which board

int32_t PowerUpBoardMenu::GetPowerUpBoardId() {
  const RecordList<PowerUpBoardInfo>& open = Data::GetPowerUpBoardInfoList(false, 0);
  // Should the backend have closed them all, what the player has built can still be seen.
  const RecordList<PowerUpBoardInfo>& boards = open.empty() ? Data::GetPowerUpBoardInfoList(true, 0) : open;
  const auto index = static_cast<size_t>(Choices().powerUpBoardInfoIndex);
  // An index past the end falls back to the first board, and so does a negative one, which becomes
  // huge as size_t. The list itself must not be empty.
  return boards[index < boards.size() ? index : 0]->ID;
}

void PowerUpBoardMenu::SetPowerUpBoardId(int32_t ID) {
  const RecordList<PowerUpBoardInfo>& boards = Data::GetPowerUpBoardInfoList(false, 0);
  // What is stored is the place in the list, not the ID. An ID that is not among the open boards
  // stores 0.
  const auto board = std::ranges::find(boards, ID, [](const PowerUpBoardInfo* info) { return info->ID; });
  Choices().powerUpBoardInfoIndex = board != boards.end() ? static_cast<int32_t>(board - boards.begin()) : 0;
}

void PowerUpBoardMenu::RefreshBoardModel(int32_t boardId) {
  SetPowerUpBoardId(boardId);
  // The ID is read back rather than passed on, so a board that is not open is replaced by the one
  // that will be shown.
  f_powerUpBoard->RefreshBoardDetails(GetPowerUpBoardId());
}

void PowerUpBoardMenu::ToggleBoardSelect() {
  SetIgnoreHitCount();
  // A second call while the list is there sends it away instead of making another.
  if (f_powerUpBoardSelect != nullptr) return f_powerUpBoardSelect->Leave(0);
  f_powerUpBoardSelect =
      CreateChildMenu(AddTask(MakeTask<PowerUpBoardSelect>(f_powerUpBoard->GetPowerUpBoardId(), *this)), CHILD_MENU_BOARD_SELECT);
}

}  // namespace Orvane

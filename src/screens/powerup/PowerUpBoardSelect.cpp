/*
 * Shows the power-up boards as a scrolling list from which the player switches to another board.
 * OnAwake gathers the boards once, and from then on a row's index is an index into f_boards, for
 * the label textures, the painting of rows and the taps. A tap on a released board hands its ID to
 * the PowerUpBoardMenu and toggles the list, while a locked one opens a dialog with its condition.
 * The footer is borrowed while the list is open: OnOpen changes it, OnClose and OnClosed give it
 * back in two steps.
 */
#include "screens/powerup/PowerUpBoardSelect.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/BoardEntity.h"
#include "player/BoardRules.h"
#include "player/ServerSaveData.h"
#include "screens/powerup/PowerUpBoardMenu.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_team_powerupboard_select",
                           ROW = "MenuPrefabs/Systems/child_scroll_powerupboard_select";
constexpr int32_t CHILD_MENU_CONDITION = 78;
constexpr int32_t BASE_TIME = 5;
/// Further digits tell what kind of thing an ID means.
constexpr int32_t ID_EXTRACTION_DIGIT = 10'000'000;

// Only the last seven digits name the file, filled up with zeros: an ID of 20000012 leaves 12 and
// gives "label_0000012".
std::string LabelOf(const PowerUpBoardInfo& board) {
  return "Textures/PowerupBoards/Labels/label_" + engine::ToText(board.ID % ID_EXTRACTION_DIGIT, "0000000");
}
// A board counts as released as soon as the save data has an entry for it.
bool IsReleased(const PowerUpBoardInfo& board) { return Work().serverSaveData->boardDictionary->Contains(board.ID); }

}  // namespace

void PowerUpBoardSelect::OnAwake() {
  FrontSubScreen::OnAwake();
  SetName("PowerUpBoardSelect");
  DisableBase();
  DisableFooterDecide();
  // Boards past the eighth are left out, so the list never has more entries than SetList gets
  // parts for.
  for (const PowerUpBoardInfo* board : Data::GetPowerUpBoardInfoList(false, 0))
    if (f_boards.size() < SCROLL_PARTS_MAX) f_boards.push_back(board);
}

// The labels of all listed boards are requested up front, because OnScrolling sets them by name
// alone.
void PowerUpBoardSelect::OnLoad() {
  resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this);
  for (const PowerUpBoardInfo* board : f_boards) resourceLoader()->LoadRsTexture(LabelOf(*board), this);
}

void PowerUpBoardSelect::OnMenuSpriteSet() {
  SetList(*SetData(LAYOUT, 0, Define::CONTROL_MASK_UI), ROW, SCROLL_PARTS_MAX, static_cast<int32_t>(f_boards.size()));
  Open();
}

// The bar stays in front of what is blurred: its buttons close the list again.
void PowerUpBoardSelect::OnOpen(int32_t groupNo) {
  FrontSubScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  ShowBase(MenuType::Footer, BASE_TIME);
  MarkFooter(true);
  if (Work().footer != nullptr) Work().footer->SetRenderLayer(Define::RENDER_LAYER_FRONT_SUBSCREEN);
}
void PowerUpBoardSelect::OnClose(int32_t groupNo) {
  FrontSubScreen::OnClose(groupNo);
  if (groupNo != 0) return;
  HideBase(MenuType::Footer, BASE_TIME);
  MarkFooter(false);
}
// The layer is reset only here and not in OnClose, so the bar stays in front until closing has
// finished.
void PowerUpBoardSelect::OnClosed(int32_t groupNo) {
  FrontSubScreen::OnClosed(groupNo);
  if (groupNo == 0 && Work().footer != nullptr) Work().footer->ResetRenderLayer();
}

void PowerUpBoardSelect::MarkFooter(bool shown) {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  footer->SetCustomButtonImage(shown, "button_1");
  shown ? footer->HideButton(Footer::Button::Recommend) : footer->ShowButton(Footer::Button::Recommend);
}

// Each mark is set both ways, shown or hidden, so nothing remains from a board that the row showed
// before. The count is asked for only when the board is released, since only then is there an
// entry to count on.
void PowerUpBoardSelect::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_boards)) return;
  const PowerUpBoardInfo& board = *f_boards[static_cast<size_t>(index)];
  const bool released = IsReleased(board);
  row->SetTexture(LabelOf(board), "texture_label");
  row->SetText(board.name, "text_name");
  row->SetShown(released, "number");
  row->SetShown(released, "max");
  row->SetShown(!released, "lock");
  row->InvalidateButton(!released, "button");
  row->SetShown(board.ID == f_selectedDiskId, "selected");
  if (released) row->SetNumberValue(CountCharactersOnBoard(GetPowerUpBoard(board.ID)), AlignmentType::Center, false, "number");
}

void PowerUpBoardSelect::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                  int32_t groupNo) {
  // An index outside f_boards is dropped here as in OnScrolling, before it is used.
  if (f_boardMenu.GetIgnoreHitCount() != 0 || itemIndex < 0 || itemIndex >= std::ssize(f_boards)) return;
  const PowerUpBoardInfo& board = *f_boards[static_cast<size_t>(itemIndex)];
  // The board that is already in use needs no reload; a tap on it leaves the list open.
  if (board.ID == f_selectedDiskId) return;
  if (!IsReleased(board)) return ReleaseConditionDialog(board);
  f_boardMenu.RefreshBoardModel(board.ID);
  f_boardMenu.ToggleBoardSelect();
}

void PowerUpBoardSelect::ReleaseConditionDialog(const PowerUpBoardInfo& board) {
  const PowerUpBoardInfo::ReleaseCondition& condition = board.releaseCondition;
  const RecordList<PowerUpBoardInfo>& boards = Data::GetPowerUpBoardInfoList(false, 0);
  const auto from = std::ranges::find(boards, condition.boardID, &PowerUpBoardInfo::ID);
  // Stays -1 when the board is not found, so a valid gear also proves that `from` may be
  // dereferenced further down.
  const int32_t gear = from != boards.end() ? (*from)->ToGearNo(condition.gearID) : -1;
  const PowerUpBoardEffectInfo* effect = gear != -1 ? (*from)->gearInfos[static_cast<size_t>(gear)]->effectInfo : nullptr;
  if (effect == nullptr) return;
  // What the gear is for, without how much.
  std::string gearName = effect->name;
  // An effect called "Speed +${0}%" becomes "Speed " here, and Trim below takes the last space.
  for (const std::string_view sign : {"${0}", "+", "-", "%"}) gearName = engine::Replace(gearName, sign, "");
  std::string text = Data::GetText("POWERUP_BOARD_DIALOG_RELEASE_MESSAGE", true);
  // The order is that of the placeholders: {0} board, {1} gear, {2} rarity, {3} number of
  // characters.
  const std::string values[] = {(*from)->name, std::string(engine::Trim(gearName)),
                                Data::GetListText(Data::ListType::Rarity, +condition.characterRarity),
                                engine::ToText(condition.numCharacterPuts)};
  for (size_t i = 0; i < std::size(values); ++i) text = engine::Replace(text, "{" + engine::ToText(i) + "}", values[i]);
  CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_MENU_CONDITION);
}

}  // namespace Orvane

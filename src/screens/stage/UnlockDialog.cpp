/*
 * Shows a scrolling list of conditions and remembers which row was pressed. The list is handed
 * over by the owner; ShowRows makes one sprite for each entry, and OnScrolling fills a sprite from
 * the entry at its index. A press is stored as a button number counted from Item_1, which
 * GetSelectedMenuContent turns back into an entry. A derived dialog can add a guide bar, which
 * runs as a child menu and closes with the window.
 */
#include "screens/stage/UnlockDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "script/tutorial/Tutorials.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_condition_select";
constexpr PartAddress LIST{"scroll_view"};

constinit const DialogLook LOOK{.name = "UnlockDialog",
                                .objectName = "UnlockDialog",
                                .layout = "MenuPrefabs/Dialogs/dialog_condition_select",
                                .drawPriority = 1,
                                .place = {0, -45},
                                .title = {},
                                .message = {},
                                .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}};

void SetIcon(MenuSprite& row, const std::string& textureName, std::string_view part) {
  // An icon without a texture name is hidden, so a price row with one currency does not show an
  // empty second icon.
  row.SetShown(!textureName.empty(), {part, "icon"});
  if (!textureName.empty()) row.SetTexture(textureName, {part, "icon"});
}
}  // namespace

UnlockDialog::UnlockDialog(std::vector<MenuContent> menuContentList)
    : HeaderDialog(LOOK), f_menuContentList(std::move(menuContentList)) {}

void UnlockDialog::OnLoad() {
  HeaderDialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void UnlockDialog::OnMenuSpriteSet() {
  HeaderDialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->Hide("ticket_count");
  // The rows are in place before the window opens.
  ShowRows();
  Open();
}

void UnlockDialog::ShowGuide(std::string message, float positionY, InformationBar::Type type) {
  // The settings are stored because the bar's sprites are not there yet; OnChildMenuSpriteSet
  // applies them once they are.
  f_guideMessage = std::move(message);
  f_guidePositionY = positionY;
  f_guideType = type;
  f_informationBar = CreateChildMenu(AddTask(MakeTask<InformationBar>()), CHILD_MENU_INFORMATION_BAR);
}

void UnlockDialog::OnChildMenuSpriteSet(int32_t childMenuNo) {
  HeaderDialog::OnChildMenuSpriteSet(childMenuNo);
  if (childMenuNo != CHILD_MENU_INFORMATION_BAR) return;
  f_informationBar->SetType(f_guideType);
  f_informationBar->SetMessage(f_guideMessage);
  f_informationBar->SetPositionByRatio(f_guidePositionY, AttachMode::Center);
  // Opening brings a layer of its own, behind the blur.
  f_informationBar->Open();
  f_informationBar->SetRenderLayer(Define::RENDER_LAYER_HEADER);
}

void UnlockDialog::OnClose(int32_t groupNo) {
  HeaderDialog::OnClose(groupNo);
  // The bar is a menu of its own and would stay on screen; closing any group other than 0 leaves
  // it open.
  if (groupNo == 0 && f_informationBar != nullptr) f_informationBar->Close();
}

/// The bar is no card that would go first.
void UnlockDialog::OnBackKey() {
  // The bar counts as a child menu but must not block the key. With the bar one child is expected,
  // without it none; any further child keeps the window from closing.
  const int32_t bars = f_informationBar != nullptr ? 1 : 0;
  if (CanMenuTouch() && !IsLocked() && GetNumChildMenus() == bars) ChangeButtonStatusToDecided(Button::Close);
}

void UnlockDialog::UpdateMenuContent(std::vector<MenuContent> menuContentList) {
  f_menuContentList = std::move(menuContentList);
  // The old number could point at a different entry of the new list, so the selection is dropped.
  // Before the sprites exist the list is just stored, and OnMenuSpriteSet shows it later.
  f_selectedButton = Button::None;
  if (!f_menuSprites.empty()) ShowRows();
}

void UnlockDialog::ShowRows() {
  for (const MenuContent& content : f_menuContentList)
    for (const std::string& name : {content.iconTextureName1, content.iconTextureName2})
      if (!name.empty()) resourceLoader()->LoadRsTexture(name, this);
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  // The old rows are removed first, which lets UpdateMenuContent call this again with a list of
  // another length.
  dialog.ClearScrollItems(LIST);
  for (const auto& row : SetData(std::vector<std::string_view>(f_menuContentList.size(), ROW), GROUP_ROWS)) {
    row->SetButtonSound(+Define::SE::Decide, ButtonStatus::Decided);
    dialog.AddScrollItem(row, LIST);
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::DIALOG_UNLOCK_CONDITION, *row);
  }
  dialog.SetScrollItemMax(static_cast<int32_t>(f_menuContentList.size()), LIST);
}

void UnlockDialog::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_menuContentList)) return;
  const MenuContent& content = f_menuContentList[static_cast<size_t>(index)];
  using enum ContentType;
  // Three looks share one prefab: figure, gauge and price. Any type that is not named here, such
  // as Ticket, is drawn as a price. All three parts are set each time, whatever the row showed
  // before.
  const bool figure = content.contentType == Figure;
  const bool gauge = content.contentType == Gauge || content.contentType == Fan || content.contentType == Achievement;
  row->SetShown(!figure && !gauge, "condition_point");
  row->SetShown(gauge, "condition_gauge");
  row->SetShown(figure, "condition_figure");
  row->SetText(content.label, "text_condition");
  // A price has nothing below its name.
  row->SetPositionOffset({0, !figure && !gauge ? -22.0F : 0, 0}, "text_condition");
  // It answers all the same, and tells what is missing.
  row->InvalidateButton(!content.enabled);
  if (gauge) {
    row->SetText(engine::FormatText("{0:N0}/{1:N0}", content.cost, content.max), "text_gauge");
    // What asks for nothing is full.
    const float filled =
        content.max < 1 ? 1 : static_cast<float>(std::clamp(content.cost, 0, content.max)) / static_cast<float>(content.max);
    // 120 of 300 fills 0.4 of the bar. 450 of 300 is clamped to 1, though the text still reads
    // 450/300.
    row->SetScale({filled, 1, 1}, "fill");
  } else if (figure) {
    // For a figure cost is the character's ID; an unknown one leaves name and subtitle empty.
    const CharacterInfo* character = Data::GetCharacterInfo(content.cost);
    const std::string name = character == nullptr ? std::string() : character->fullName,
                      subtitle = character == nullptr ? std::string() : character->subtitle;
    row->SetText(engine::FormatText(Data::GetText("MAP_LOCK_DIALOG_HAVE_FIGURE_TEXT", true), name, subtitle, content.level),
                 "text_figure_name");
    if (!content.iconTextureName1.empty()) row->SetTexture(content.iconTextureName1, "texture_seal");
  } else {
    row->SetText(engine::FormatText("{0:N0}", content.cost), "text_point_value");
    SetIcon(*row, content.iconTextureName1, "texture_item");
    SetIcon(*row, content.iconTextureName2, "texture_item_2");
  }
}

void UnlockDialog::OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  HeaderDialog::OnScrollButtonDecided(itemIndex, buttonName, spriteIndex, groupNo);
  // The third row has index 2 and is stored as Item_1 + 2.
  f_selectedButton = Button(+Button::Item_1 + itemIndex);
}

const UnlockDialog::MenuContent* UnlockDialog::GetSelectedMenuContent() const {
  // Reverses the sum above; a value outside the rows gives null. The pointer leads into
  // f_menuContentList and is valid only until UpdateMenuContent replaces the list.
  const int32_t row = +f_selectedButton - +Button::Item_1;
  return row < 0 || row >= std::ssize(f_menuContentList) ? nullptr : &f_menuContentList[static_cast<size_t>(row)];
}

void UnlockDialog::InvalidateMenuContent() {
  // Every row gets the unavailable look, whatever its enabled says, and then stops taking presses.
  for (const auto& row : GetMenuSprites(GROUP_ROWS)) row->InvalidateButton(true);
  DisableMenuContent();
}
// This and the next method pass on the rows' group alone, so buttons in other groups are not
// addressed.
void UnlockDialog::EnableMenuContent() { HeaderDialog::EnableButton(GROUP_ROWS); }
void UnlockDialog::DisableMenuContent() { HeaderDialog::DisableButton(GROUP_ROWS); }

}  // namespace Orvane

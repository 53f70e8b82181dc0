/*
 * Shows things the player has received, and asks before one is taken. ItemGetDialog decides in its
 * constructor between a single card and a list, and loading, filling and touches all follow that
 * choice. In a list a few row sprites serve all items, and OnScrolling fills a row for the index
 * it is given. NewItemAddDialog is the list with other texts and another layout, while
 * ItemGetConfirmDialog is a separate card for one item. Each of them can open a RewardDetailDialog
 * on top of itself.
 */
#include "screens/items/ItemGetDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/Reward.h"
#include "screens/home/Header.h"
#include "screens/items/RewardDetail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

namespace Orvane {

namespace {
constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_item_get";
// Limits the sprites, not the items: twenty items get eight rows, which are filled anew while
// scrolling.
constexpr size_t ROWS_MAX = 8;
constinit const DialogLook LOOK{.name = "ItemGetDialog",
                                .objectName = "ItemGetDialog",
                                .layout = "MenuPrefabs/Dialogs/dialog_reward_get",
                                .openSound = Define::SE::MinigameBonusA};
constinit const DialogLook CONFIRM_LOOK{.name = "ItemGetConfirmDialog", .objectName = "ItemGetConfirmDialog", .layout = "MenuPrefabs/Dialogs/dialog_reward_get_confirm", .openSound = Define::SE::Information};
constexpr int32_t CHILD_MENU_REWARD_DETAIL_DIALOG = 100;

std::string NameOf(int32_t itemID) {
  const RewardType type = Reward::GetType(itemID);
  // The ID is looked up as a character's only for the two character types; for other types the
  // plain reward name is enough.
  const CharacterInfo* character =
      type == RewardType::Character || type == RewardType::CharacterBase ? Data::GetCharacterInfo(itemID) : nullptr;
  std::string name = Reward::GetName(itemID);
  if (character != nullptr && !character->subtitle.empty()) name += " " + character->subtitle;
  return name;
}

/// The element of the move that a book teaches stands beside its picture.
void ShowAttribute(MenuSprite& sprite, int32_t itemID) {
  const SecretBookInfo* book = Data::GetSecretBookInfo(itemID);
  const SpecialMoveInfo* move = book != nullptr ? book->specialMoveInfo : nullptr;
  // The part "book" is hidden for anything that teaches no move. Sprites in a list are used again,
  // so it has to be set both ways.
  sprite.SetShown(move != nullptr, "book");
  if (move != nullptr) SetSign(sprite, Data::AttributeImageNames, move->attribute, {"attribute", "book"});
}

// An empty text stands for "not given" and is replaced by the master data text called `name`.
std::string OwnOr(std::string_view text, std::string_view name) {
  return text.empty() ? Data::GetText(name, false) : std::string(text);
}
}  // namespace

ItemGetDialog::ItemGetDialog(std::vector<GotItemInfo> gotItemInfoList, std::string_view message, std::string_view title,
                             bool listTypeForced)
    : Dialog(LOOK), f_gotItemInfoList(std::move(gotItemInfoList)), f_list(listTypeForced || f_gotItemInfoList.size() > 1) {
  // The choice of f_list above reads the member, not the parameter, which has already been moved
  // from. This relies on f_gotItemInfoList being declared before f_list.
  f_title = OwnOr(title, "ITEM_GET_DIALOG_TITLE");
  f_message = OwnOr(message, "ITEM_GET_DIALOG_MESSAGE");
  // Replaces the layout that LOOK names, and has to happen before loading starts.
  if (f_list) f_menuSpritePrefab = "MenuPrefabs/Dialogs/dialog_reward_get_all";
}

void ItemGetDialog::OnLoad() {
  Dialog::OnLoad();
  // The single card has no rows, so their prefab is needed only for a list.
  if (f_list) resourceLoader()->LoadRsPrefab(ROW, this);
}

void ItemGetDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  if (f_list) {
    const std::vector<std::string_view> rows(std::min(f_gotItemInfoList.size(), ROWS_MAX), ROW);
    for (const engine::Ref<MenuSprite>& row : SetData(rows, GROUP_ROWS)) dialog.AddScrollItem(row, "scroll_view");
    // The scroll view gets the full number of items, although fewer row sprites may exist.
    dialog.SetScrollItemMax(static_cast<int32_t>(f_gotItemInfoList.size()), "scroll_view");
  } else if (!f_gotItemInfoList.empty()) {
    SetItem(dialog, f_gotItemInfoList.front());
  }
  Open();
}

/// What has come is counted up there, whoever has told of it.
void ItemGetDialog::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  // Closing the group of rows must not count as closing the dialog, hence group 0. There may be no
  // header at all.
  if (groupNo == 0 && Work().header != nullptr) Work().header->Update();
}

void ItemGetDialog::SetItem(MenuSprite& sprite, const GotItemInfo& item) {
  // Rows have room for the number beside the picture.
  SetRewardIcon(sprite, item.ID, f_list ? 0 : item.num);
  if (f_list) {
    sprite.SetShown(item.num > 1, "side_right");
    sprite.SetText(engine::FormatText("×{0:N0}", item.num), "text_item_value");
  }
  // Marks are for characters.
  sprite.Hide({"detail", "item"});
  sprite.SetText(NameOf(item.ID), "text_item_name");
  ShowAttribute(sprite, item.ID);
}

void ItemGetDialog::OnScrolling(MenuSprite* row, int32_t index) {
  // An index outside the list leaves the row as it is.
  if (index >= 0 && index < std::ssize(f_gotItemInfoList)) SetItem(*row, f_gotItemInfoList[static_cast<size_t>(index)]);
}

void ItemGetDialog::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                             int32_t groupNo) {
  if (itemIndex >= 0 && itemIndex < std::ssize(f_gotItemInfoList))
    OpenItemDetailDialog(f_gotItemInfoList[static_cast<size_t>(itemIndex)].ID);
}

void ItemGetDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // Other buttons, such as those that close the dialog, stay with the base class.
  if (buttonName != "button_simple") return Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  OpenItemDetailDialog(f_gotItemInfoList.front().ID);
}

void ItemGetDialog::OpenItemDetailDialog(int32_t itemID) {
  // One child at a time: a second touch while the detail is open does nothing.
  if (GetNumChildMenus() == 0) CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(itemID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

NewItemAddDialog::NewItemAddDialog(std::vector<GotItemInfo> gotItemInfoList, std::string_view title)
    : ItemGetDialog(std::move(gotItemInfoList), {}, title, true) {
  // The base class takes an empty message as a wish for its own text, so the message has to be
  // emptied after it. The layout is likewise set over the base's choice for lists, while the
  // forced list keeps rows in use even for a single item.
  f_message.clear();
  f_menuSpritePrefab = "MenuPrefabs/Dialogs/dialog_new_item_add";
}

// The question

ItemGetConfirmDialog::ItemGetConfirmDialog(int32_t itemID, int32_t num, std::string detail, std::string_view message,
                                           std::string_view title)
    : Dialog(CONFIRM_LOOK), f_itemID(itemID), f_num(num), f_detail(std::move(detail)) {
  f_title = OwnOr(title, "ITEM_GET_CONFIRM_DIALOG_TITLE");
  f_message = OwnOr(message, "ITEM_GET_CONFIRM_DIALOG_MESSAGE");
}

void ItemGetConfirmDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  SetRewardIcon(dialog, f_itemID, f_num);
  dialog.Hide({"detail", "item"});
  dialog.SetText(NameOf(f_itemID), "text_item_name");
  ShowAttribute(dialog, f_itemID);
  // Unlike the rows of a list, this card writes out the number even when it is 1.
  dialog.SetText(Data::GetText("ITEM_GET_CONFIRM_DIALOG_ITEM_COUNT", false) + engine::FormatText("{0:N0}", f_num),
                 "text_item_value");
  dialog.SetText(f_detail, "text_item_detail");
  Open();
}

void ItemGetConfirmDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // Looking at the detail is no answer: the question stays open below it, and other buttons go to
  // the base class.
  if (buttonName != "button_simple") return Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (GetNumChildMenus() == 0) CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(f_itemID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

}  // namespace Orvane

#include "screens/items/ItemGetDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "screens/items/RewardDetail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_item_get";
constexpr size_t ROWS_MAX = 8;
constinit const DialogLook LOOK{.name = "ItemGetDialog", .objectName = "ItemGetDialog", .layout = "MenuPrefabs/Dialogs/dialog_reward_get", .openSound = Define::SE(463203700)};

std::string NameOf(int32_t itemID) {
  const RewardType type = Reward::GetType(itemID);
  const CharacterInfo* character = type == RewardType::Character || type == RewardType::CharacterBase ? Data::GetCharacterInfo(itemID) : nullptr;
  std::string name = Reward::GetName(itemID);
  if (character != nullptr && !character->subtitle.empty()) name += " " + character->subtitle;
  return name;
}
}  // namespace

ItemGetDialog::ItemGetDialog(std::vector<GotItemInfo> gotItemInfoList, std::string_view message, std::string_view title, bool listTypeForced)
    : Dialog(LOOK), f_gotItemInfoList(std::move(gotItemInfoList)), f_list(listTypeForced || f_gotItemInfoList.size() > 1) {
  f_title = title.empty() ? Data::GetText("ITEM_GET_DIALOG_TITLE", false) : std::string(title);
  f_message = message.empty() ? Data::GetText("ITEM_GET_DIALOG_MESSAGE", false) : std::string(message);
  if (f_list) f_menuSpritePrefab = "MenuPrefabs/Dialogs/dialog_reward_get_all";
}

void ItemGetDialog::OnLoad() {
  Dialog::OnLoad();
  if (f_list) resourceLoader()->LoadRsPrefab(ROW, this);
}

void ItemGetDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  if (f_list) {
    const std::vector<std::string_view> rows(std::min(f_gotItemInfoList.size(), ROWS_MAX), ROW);
    for (const engine::Ref<MenuSprite>& row : SetData(rows, GROUP_ROWS)) dialog.AddScrollItem(row, "scroll_view");
    dialog.SetScrollItemMax(static_cast<int32_t>(f_gotItemInfoList.size()), "scroll_view");
  } else if (!f_gotItemInfoList.empty()) {
    SetItem(dialog, f_gotItemInfoList.front());
  }
  Open();
}

void ItemGetDialog::SetItem(MenuSprite& sprite, const GotItemInfo& item) {
  SetRewardIcon(sprite, item.ID, item.num);
  // Marks are for characters.
  sprite.Hide({"detail", "item"});
  sprite.SetText(NameOf(item.ID), "text_item_name");
}

void ItemGetDialog::OnScrolling(MenuSprite* row, int32_t index) {
  if (index >= 0 && index < std::ssize(f_gotItemInfoList)) SetItem(*row, f_gotItemInfoList[static_cast<size_t>(index)]);
}

void ItemGetDialog::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (itemIndex >= 0 && itemIndex < std::ssize(f_gotItemInfoList)) OpenItemDetailDialog(f_gotItemInfoList[static_cast<size_t>(itemIndex)].ID);
}

void ItemGetDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName != "button_simple") return Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  OpenItemDetailDialog(f_gotItemInfoList.front().ID);
}

void ItemGetDialog::OpenItemDetailDialog(int32_t itemID) {
  if (GetNumChildMenus() == 0) CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(itemID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

}  // namespace Orvane

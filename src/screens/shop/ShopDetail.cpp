/*
 * Describes the selected shop item in the place where the clerk otherwise stands. UpdateDetail
 * picks one of three states from `f_selectedItem` (clerk, item card or character card) and hands
 * over to the method that fills the card it has just shown. UpdateLimitTime then keeps the
 * countdown on both cards, and UpdateSpecialMoveCards answers presses on the move cards that
 * UpdateCharacterDetail has made. Apart from UpdateDetail, the methods that read the selection do
 * so without a null check, so call them only while something is selected.
 */
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "match/hud/SpecialMoveCard.h"
#include "player/CharacterEntity.h"
#include "player/Item.h"
#include "player/ItemEntities.h"
#include "player/Reward.h"
#include "player/strength/CharacterStatus.h"
#include "screens/character/SpecialMoveDetail.h"
#include "screens/shop/Shop.h"
#include "script/story/Puppet.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"
#include "ui/UITextPro.h"

/// A card tells more about the chosen thing, in the place of the clerk.
namespace Orvane {

namespace {
// The puppet is not hidden but moved this far along y, and comes back to 0 when nothing is
// selected.
constexpr float OUT_OF_SIGHT = 5000;
}

// The first entry of the item's list decides which card is used, so that list must not be empty.
// Both cards are set on each call, which puts one away when the selection moves from a character
// to an item.
void Shop::UpdateDetail() {
  const bool character =
      f_selectedItem != nullptr && Reward::GetType(f_selectedItem->info->items.front().ID) == RewardType::Character;
  sprite(SPRITE_ITEM_DETAIL).SetShown(f_selectedItem != nullptr && !character);
  sprite(SPRITE_CHARACTER_DETAIL).SetShown(character);
  sprite(SPRITE_BASE).SetShown(f_selectedItem == nullptr, "balloon");
  if (f_puppet != nullptr) f_puppet->SetPosition(engine::Vector3{0, f_selectedItem == nullptr ? 0.0f : OUT_OF_SIGHT, 0});
  if (f_selectedItem != nullptr) character ? UpdateCharacterDetail() : UpdateItemDetail();
}

void Shop::UpdateItemDetail() {
  MenuSprite& card = sprite(SPRITE_ITEM_DETAIL);
  const int32_t itemID = f_selectedItem->info->items.front().ID;
  SetItemIcon(card, itemID);
  card.SetText(Reward::GetName(itemID), "text_item_name");
  ShowDetailPage(card, itemID, f_detailMode, "text_detail");
  const bool boost = Reward::GetItemType(itemID) == Reward::ItemType::BoostItem;
  card.SetShown(boost && Item::GetBoostItemStatus(itemID) == Item::BoostItemStatus::UsingSame, "guide_boost");
  // The count of possessions is left out for boost items, points and stamina. Its text is still
  // written below, but stays unseen with the guide.
  card.SetShown(!boost && itemID != Define::ITEM_ID_POINT && itemID != Define::ITEM_ID_STAMINA, "guide_stock");
  card.SetText(engine::FormatText("{0:N0}/{1:N0}", Reward::GetNumPossessions(itemID), WorkArea::GetMaxItem(itemID)), "text_stock");
}

/// As good as he can get.
void Shop::UpdateCharacterDetail() {
  MenuSprite& card = sprite(SPRITE_CHARACTER_DETAIL);
  // A temporary entity made from the master ID, not one that the player owns. It has to be raised
  // to its maximum before the status is read further down, or the values would be those of a fresh
  // character.
  const auto character = std::make_shared<CharacterEntity>(f_selectedItem->info->items.front().ID);
  character->SetAllInMaxParameter();
  const CharacterInfo* info = character->info();
  if (info == nullptr) return;
  SetPicture(card, info->figureInfo->GetSealTextureName(Define::TextureSize::X256), "texture_character");
  card.SetText(UITextPro::ReplaceRubyCode(info->rubyName), "text_name");
  card.SetText(info->subtitle, "text_name_type");
  SetSign(card, Data::SexImageNames, info->sex, "icon_sex");
  SetSign(card, Data::RarityImageNames, info->rarity, "rarity");
  SetSign(card, Data::FieldPositionImageNames, info->fieldPosition, "position");
  SetSign(card, Data::AttributeImageNames, info->attribute, "attribute");
  const CharacterParam& total = character->status().totalParam();
  // Each name is a part below "text_count", so a new value needs a part of the same name in the
  // layout.
  const std::pair<std::string_view, int32_t> values[] = {{"gp", total.GP()}, {"tp", total.TP()}, {"kick", total.stepPointKick()},
                                                         {"dribble", total.stepPointDribble()}, {"block", total.stepPointBlock()}, {"catch", total.stepPointCatch()}};
  for (const auto& [part, value] : values) card.SetText(engine::ToText(value), {"text_count", part});

  // The move cards are made the first time a character is shown and used again afterwards. Slot 0
  // hangs on "null_special_1", hence the + 1, and the draw priority puts the cards one above their
  // background. They start with empty pointers because ChangeSpecialMove fills them right after,
  // on the first pass as on later ones.
  for (size_t slot = 0; slot < f_specialMoveCards.size(); ++slot) {
    auto& move = f_specialMoveCards[slot];
    if (move == nullptr) {
      move =
          AddTask(MakeTask<SpecialMoveCard>(std::shared_ptr<CharacterEntity>(), std::shared_ptr<CharacterEntity::SpecialMove>()));
      move->SetRenderLayer(card.GetRenderLayer());
      move->SetDrawPriority(card.GetDrawPriority() + 1);
      move->Hook(card.GetGameObject("null_special_" + engine::ToText(slot + 1)));
    }
    move->ChangeSpecialMove(character, character->specialMoves()[slot], -1);
    move->ResetButtonEnable();
  }
}

/// How long it is still sold.
void Shop::UpdateLimitTime() {
  // Hours are the whole time left, not the rest after the days, which is fine because they are
  // read only when days is 0. 7325 seconds give "2:02:05", 754 seconds give "12:34", and 90000
  // seconds count as 1 day. A date already past is held at 0.
  const int64_t left = std::max<int64_t>(f_selectedItem->closeDate - Work().GetUnixTime(), 0), days = left / 86400,
                hours = left / 3600;
  const std::string text = days > 0    ? Data::ReplaceText(Data::GetText("SHOP_LEFT_X_DAY", true), 0, engine::ToText(days))
                           : hours > 0 ? engine::FormatText("{0}:{1:D2}:{2:D2}", hours, left / 60 % 60, left % 60)
                                       : engine::FormatText("{0:D2}:{1:D2}", left / 60, left % 60);
  for (const int32_t card : {SPRITE_ITEM_DETAIL, SPRITE_CHARACTER_DETAIL}) {
    // Items without a closing date and items with a stock of 0 get no balloon. A stock of -1 still
    // passes.
    sprite(card).SetShown(f_selectedItem->closeDate > 0 && f_selectedItem->stock != 0, "balloon");
    sprite(card).SetText(text, {"text_time", "balloon"});
  }
}

/// A touch on a move of the character tells more about it.
void Shop::UpdateSpecialMoveCards() {
  // Entries are null until a character has been shown for the first time. An open child menu
  // blocks the press, so a second dialog is not put on top of the first.
  for (const auto& move : f_specialMoveCards) {
    if (move == nullptr || !move->IsButtonDecidedEnd() || move->GetSpecialMove() == nullptr || GetNumChildMenus() > 0) continue;
    CreateChildMenu(AddTask(MakeTask<SpecialMoveDetailDialog>(move->GetSpecialMove(), move->GetCharacterEntity())),
                    CHILD_MENU_SPECIALMOVE_DETAIL_DIALOG);
  }
}

}  // namespace Orvane

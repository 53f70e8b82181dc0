/*
 * Fills icon sprites from an item number. ShowByKind requests the picture, puts it on the part of
 * its kind and returns that kind, with both sorts of characters merged into one, so that callers
 * test for Character alone. Characters then get their rarity, position and attribute marks;
 * SetItemIcon gives other kinds a count and, for some books, a condition sign, while SetRewardIcon
 * shows the count for characters too.
 */
#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "player/Reward.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

// Pictures of a menu, and what a player can get: a small one with its kind, its number and, for characters, their marks.

namespace Orvane {

namespace {

// ShowByKind never ends up with this kind, because it turns it into Character first.
constexpr auto CHARACTER_BASE = static_cast<size_t>(RewardType::CharacterBase);

/// Puts the picture on the part of its kind, and shows that part alone: outside the icon a "stamp" is a sign for what has been
/// taken. Characters of both sorts look alike.
RewardType ShowByKind(MenuSprite& menuSprite, int32_t itemID, Define::TextureSize textureSize, Task* owner) {
  RewardType type = Reward::GetType(itemID);
  if (type == RewardType::CharacterBase) type = RewardType::Character;
  // A number without a kind is drawn as a plain item, so the tables below are always asked for a
  // real kind.
  if (type == RewardType::None) type = RewardType::Item;
  const std::string fileName = Reward::GetIconTextureFullName(itemID, textureSize);
  Task::resourceLoader()->LoadRsTexture(fileName, owner, 100);
  // The kind is the index into both name tables, which therefore have to keep the order of
  // RewardType.
  const auto kind = static_cast<size_t>(type);
  menuSprite.SetTexture(fileName, Data::ItemImageTextureNames[kind]);
  // The merged kind is left out: it can never equal `kind`, so its turn could only hide a part.
  for (size_t i = 0; i < std::size(Data::ItemCategoryNames); ++i)
    if (i != CHARACTER_BASE) menuSprite.SetShown(i == kind, {Data::ItemCategoryNames[i], "icon"});
  return type;
}

// An unknown character leaves the marks as they were.
void SetCharacterMarks(MenuSprite& menuSprite, int32_t characterID) {
  const CharacterInfo* character = Data::GetCharacterInfo(characterID);
  if (character == nullptr) return;
  SetSign(menuSprite, Data::RarityImageNames, character->rarity, "rarity");
  SetSign(menuSprite, Data::FieldPositionImageNames, character->fieldPosition, "position");
  SetSign(menuSprite, Data::AttributeImageNames, character->attribute, "attribute");
}

/// The number stands below the picture, which makes room for it.
void ShowCount(MenuSprite& menuSprite, int32_t numItems) {
  // Counts below two show no number, and the text is emptied as well as hidden.
  const bool several = numItems >= 2;
  menuSprite.SetShown(several, "text_item_count");
  menuSprite.SetText(several ? engine::FormatText("×{0:N0}", numItems) : std::string(), "text_item_count");
  const PartAddress picture{"texture_item", "item"};
  const float scale = several ? 0.74f : 1;
  menuSprite.SetScale(engine::Vector3(scale, scale, 1), picture);
  // Moves the shrunken picture up by half of the height it lost, so its upper edge stays in place.
  // At a height of 100 it is 74 high and moves by 13. A single item gets scale 1 and offset 0,
  // which undoes an earlier count.
  menuSprite.SetPosition(engine::Vector3(0, (1 - scale) / 2 * menuSprite.GetSize("item").y, 0), picture);
}

}  // namespace

std::string ConditionSignOf(int32_t itemID) {
  const SecretBookInfo* book = Data::GetSecretBookInfo(itemID);
  if (book == nullptr || book->specialMoveInfo == nullptr) return {};
  const StatusConditionInfo* condition = Data::GetStatusConditionInfo(book->specialMoveInfo->statusCondition);
  // Without a condition the number is set to the table's size, so the range test below turns it
  // into an empty string, just as it does for an effect beyond the table.
  const auto number = condition != nullptr ? static_cast<size_t>(condition->effectType) : std::size(Data::StatusConditionIDs);
  return number < std::size(Data::StatusConditionIDs) ? "status_icon_" + std::to_string(Data::StatusConditionIDs[number])
                                                      : std::string();
}

void Menu::SetPicture(MenuSprite& menuSprite, std::string_view textureName, const PartAddress& part, int32_t priority) {
  // A name with a scheme in it is an address and is loaded as an external texture; other names go
  // to the game's own textures.
  const bool external = textureName.find("://") != std::string_view::npos;
  resourceLoader()->AddRsInfo(external ? RsType::ExternalTexture : RsType::Texture, textureName, this, priority);
  menuSprite.SetTexture(textureName, part);
}

void Menu::SetItemIcon(MenuSprite& menuSprite, int32_t itemID, int32_t numItems, Define::TextureSize textureSize) {
  if (ShowByKind(menuSprite, itemID, textureSize, this) == RewardType::Character) {
    SetCharacterMarks(menuSprite, itemID);
    menuSprite.Show({"detail", "player"});
    // Characters return early, so a count left from an earlier item is hidden here.
    menuSprite.Hide("text_item_count");
    return;
  }
  ShowCount(menuSprite, numItems);
  // An empty sign hides the whole detail part, which may still show the sign or the marks of what
  // the icon held before.
  const std::string condition = ConditionSignOf(itemID);
  if (condition.empty()) return menuSprite.Hide("detail");
  menuSprite.SetImage(condition, {"status_condition", "item"});
  menuSprite.Show({"status_condition", "detail"});
  menuSprite.Show("detail");
}

void Dialog::SetRewardIcon(MenuSprite& menuSprite, int32_t itemID, int32_t numItems) {
  if (ShowByKind(menuSprite, itemID, Define::TextureSize::X256, this) == RewardType::Character) {
    SetCharacterMarks(menuSprite, itemID);
    menuSprite.Show("detail");
  }
  // Unlike SetItemIcon there is no early return: two or more of a character also show their
  // number.
  ShowCount(menuSprite, numItems);
}

}  // namespace Orvane

/*
 * Tells from the number of an ID what kind of thing it is, and fetches its name, description and
 * picture from the master data. GetType comes first everywhere but in IsSecretBook, and its answer
 * picks the table to search. A missing entry gives an empty text, so callers need not check the ID
 * beforehand. Only the descriptions of coaches and managers depend on what the player owns.
 */
#include "player/Reward.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Home.h"
#include "masterdata/Items.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"

namespace Orvane {

Reward::Type Reward::GetType(int32_t ID) {
  // Dividing by ten million leaves the first two of nine digits: 360000123 gives 36, an item.
  // Shorter numbers give less than 10 and end as None. Coaches and managers have two ranges each.
  switch (ID / 10'000'000) {
    case 10: return Type::Character;
    case 11:
    case 38: return Type::Coach;
    case 12:
    case 39: return Type::Manager;
    case 19: return Type::Tactics;
    case 20: return Type::Formation;
    case 32: return Type::Diorama;
    case 34: return Type::HomeBackGround;
    case 35: return Type::Sticker;
    case 36: return Type::Item;
    case 42: return Type::Stamp;
    case 49: return Type::CharacterBase;
    default: return Type::None;
  }
}

Reward::ItemType Reward::GetItemType(int32_t ID) {
  if (GetType(ID) != Type::Item) return ItemType::None;
  // These few are known by their ID alone and are settled before the master data is asked,
  // whatever type their entry has.
  switch (ID) {
    case Define::ITEM_ID_POINT: return ItemType::Point;
    case Define::ITEM_ID_STAMINA: return ItemType::Stamina;
    case Define::ITEM_ID_FREE_GAME_MONEY: return ItemType::FreeGameMoney;
    case Define::ITEM_ID_CHAGED_GAME_MONEY: return ItemType::ChargedGameMoney;
    default: break;
  }
  const ItemInfo* info = Data::GetItemInfo(ID);
  // An item missing from the master data counts as Other, not as None, which is kept for IDs that
  // are no items.
  switch (info != nullptr ? info->type : Define::ItemType::Other) {
    case Define::ItemType::Equipment: return ItemType::Equipment;
    case Define::ItemType::GachaTicket: return ItemType::GachaTicket;
    case Define::ItemType::Boost: return ItemType::BoostItem;
    case Define::ItemType::Ranking: return ItemType::Ranking;
    case Define::ItemType::Trophy: return ItemType::Trophy;
    case Define::ItemType::TrainingGround: return ItemType::TrainingGround;
    case Define::ItemType::StrongEnemy: return ItemType::StrongEnemy;
    case Define::ItemType::Recycle: return ItemType::Recycle;
    default: return ItemType::Other;
  }
}

// Secret books have no kind of their own in GetItemType, where they fall under Other, so this
// reads the type from the master data.
bool Reward::IsSecretBook(int32_t ID) {
  const ItemInfo* info = Data::GetItemInfo(ID);
  return info != nullptr && info->type == Define::ItemType::SecretBook;
}

std::string Reward::GetName(int32_t ID) {
  // The field is passed along because the tables name it differently, such as fullName for
  // characters and text for dioramas. The result is a copy.
  const auto of = [](const auto* info, auto name) { return info != nullptr ? info->*name : std::string(); };
  switch (GetType(ID)) {
    case Type::Character:
    case Type::CharacterBase: return of(Data::GetCharacterInfo(ID), &CharacterInfo::fullName);
    case Type::Coach: return of(Data::GetCoachInfo(ID), &CoachInfo::name);
    case Type::Formation: return of(Data::GetFormationInfo(ID), &FormationInfo::name);
    case Type::Item: return of(Data::GetItemInfo(ID), &ItemInfo::name);
    case Type::Manager: return of(Data::GetManagerInfo(ID), &ManagerInfo::name);
    case Type::Sticker: return of(Data::GetStickerInfo(ID), &StickerInfo::name);
    case Type::Tactics: return of(Data::GetTacticsInfo(ID), &TacticsInfo::name);
    case Type::Stamp: return of(Data::GetStampInfo(ID), &StampInfo::name);
    case Type::Diorama: return of(Data::GetDioramaInfo(ID), &DioramaInfo::text);
    case Type::HomeBackGround:
    case Type::None: break;
  }
  return {};
}

std::string Reward::GetDetail(int32_t ID) {
  const auto of = [](const auto* info) { return info != nullptr ? info->detail : std::string(); };
  // What staff do grows with each further copy.
  const auto ofStaff = [ID](const auto* info, const auto& owned) {
    // The save data is searched by the same ID. Staff the player does not own are described with a
    // count of 0, as a first copy would be.
    const auto* entity = owned.Find(ID);
    return info != nullptr ? info->GetReplacedDetail(entity != nullptr ? (*entity)->limitBreakCount() : 0) : std::string();
  };
  switch (GetType(ID)) {
    case Type::Character:
    case Type::CharacterBase: return of(Data::GetCharacterInfo(ID));
    case Type::Coach: return ofStaff(Data::GetCoachInfo(ID), Work().serverSaveData->coachDictionaey);
    case Type::Manager: return ofStaff(Data::GetManagerInfo(ID), Work().serverSaveData->managerDictionaey);
    case Type::Formation: return of(Data::GetFormationInfo(ID));
    case Type::Sticker: return of(Data::GetStickerInfo(ID));
    case Type::Tactics: return of(Data::GetTacticsInfo(ID));
    case Type::Diorama: return of(Data::GetDioramaInfo(ID));
    case Type::Item: {
      std::string detail = of(Data::GetItemInfo(ID));
      // Only equipment has effects to fill in; other items, and equipment without an entry of its
      // own, keep their text as it is.
      const EquipmentInfo* equipment = GetItemType(ID) == ItemType::Equipment ? Data::GetEquipmentInfo(ID) : nullptr;
      if (equipment == nullptr) return detail;
      for (int32_t i = 0; i < EquipmentInfo::EQUIPMENT_EFFECT_NUM; ++i) {
        // Each turn works on the result of the one before, so all effects end up in one text. With
        // first values of 5 and 12, effect 0 puts in 5 and effect 1 puts in 12.
        detail = Data::ReplaceText(detail, i, std::to_string(equipment->effects[static_cast<size_t>(i)].normalValues[0]));
      }
      return detail;
    }
    // Stamps and home backgrounds have no description and end here, along with unknown IDs.
    default: return {};
  }
}

std::string Reward::GetIconTextureFullName(int32_t ID, Define::TextureSize textureSize) {
  // Joins folder and file name into a path below Textures. The whole result is empty without an
  // entry, so no bare folder is returned for an unknown ID.
  const auto in = [](std::string folder, const auto* info, auto name) {
    return info != nullptr ? "Textures/" + folder + "/" + info->*name : std::string();
  };
  switch (GetType(ID)) {
    case Type::Character:
    case Type::CharacterBase: {
      const CharacterInfo* character = Data::GetCharacterInfo(ID);
      // Both the character and its figure may be missing, and either leads to an empty name.
      CharacterFigureInfo* figure = character != nullptr ? character->figureInfo : nullptr;
      return figure != nullptr ? figure->GetSealTextureName(Define::TextureSize::X256) : std::string();
    }
    case Type::Coach: return in("Coaches", Data::GetCoachInfo(ID), &CoachInfo::textureName);
    case Type::Formation: return in("Items", Data::GetFormationInfo(ID), &FormationInfo::textureName);
    case Type::Item: return in("Items", Data::GetItemInfo(ID), &ItemInfo::iconFileName);
    case Type::Manager: return in("Managers", Data::GetManagerInfo(ID), &ManagerInfo::textureName);
    case Type::Sticker: {
      const std::string name = in("Stickers", Data::GetStickerInfo(ID), &StickerInfo::textureName);
      // Stickers alone have a file for each size, told by a suffix with the number of the size.
      // The suffix must not be put on an empty name, or a missing sticker would no longer look
      // like one without a picture.
      return name.empty() ? name : name + "_" + std::to_string(static_cast<int32_t>(textureSize));
    }
    case Type::Tactics: return in("Tactics", Data::GetTacticsInfo(ID), &TacticsInfo::textureName);
    case Type::Stamp: return in("Stamps", Data::GetStampInfo(ID), &StampInfo::textureName);
    case Type::Diorama: return in("Homes/Dioramas", Data::GetDioramaInfo(ID), &DioramaInfo::filename);
    case Type::HomeBackGround:
    case Type::None: break;
  }
  return {};
}

}  // namespace Orvane

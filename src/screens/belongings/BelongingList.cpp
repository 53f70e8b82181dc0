/*
 * Gathers the belongings that one page shows and remembers what the player has marked for
 * exchange. Update empties f_items and refills it from several parts of the save data, each entry
 * passing through Add, and then sorts it. Add also keeps each entry in f_exchangeItems, and both
 * lists share the same objects, so marks and amounts outlive a change of page. GetSelected,
 * CountCoins and ResetSelection therefore work on f_exchangeItems and not on the page in view.
 */
#include "screens/belongings/BelongingList.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/ItemEntities.h"
#include "player/Ranking.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/TeamPossessions.h"

#include <algorithm>

namespace Orvane {

using Define::ItemType;

namespace {

int32_t OrderOf(int32_t itemID) {
  const ItemInfo* info = Data::GetItemInfo(itemID);
  return info != nullptr ? info->sort : 0;
}

/// A page without kinds shows all of them.
bool HasType(int32_t pageNo, ItemType type) {
  // The page number must be a valid index into the categories, and each category must name at
  // least one type, since front needs an element.
  const auto& types = Data::GetBelongingsInfo()->categories[static_cast<size_t>(pageNo)].itemTypes;
  return types.front() == ItemType::None || std::ranges::find(types, type) != types.end();
}

/// What is paid with and played for. It stands on the pages that show everything else.
bool IsCurrency(const ItemInfo& info) {
  switch (info.type) {
    case ItemType::System:
    case ItemType::Boost:
    case ItemType::Ranking:
    case ItemType::Trophy:
    case ItemType::TrainingGround:
    case ItemType::StrongEnemy:
    case ItemType::Recycle: return true;
    default: return info.itemEffectType == Define::ItemEffectType::TrainingGroundCoin;
  }
}

bool IsListed(const ItemInfo& info, int32_t pageNo) {
  // An item with a closing time is limited, except strengthening material, which stays with its
  // kind even when it has one.
  const bool limited = info.closeUnixTime() != 0 && info.type != ItemType::StrengtheningMaterial;
  // Limited items are listed here or nowhere, as the line below turns them away. Currency can
  // still get through below by its type, except System items and the training ground coin: a
  // Trophy item also stands on a page whose types include Trophy.
  if ((limited || IsCurrency(info)) && (pageNo == BelongingList::PAGE_ALL || pageNo == BelongingList::PAGE_ITEM)) return true;
  return !limited && info.type != ItemType::System && info.itemEffectType != Define::ItemEffectType::TrainingGroundCoin &&
         HasType(pageNo, info.type);
}

}  // namespace

void BelongingList::Update(int32_t pageNo, const ListSort& sort, bool exchange) {
  f_items.clear();
  f_exchange = exchange;
  AddItems(pageNo, sort);
  if (HasType(pageNo, ItemType::Equipment)) AddEquipments();
  if (pageNo == PAGE_ALL || pageNo == PAGE_ITEM) {
    AddTickets();
    AddEventMoney();
  }
  if (pageNo != PAGE_FILTER) {
    // Entries of equal order keep the sequence in which they were added, because the sort is
    // stable.
    std::ranges::stable_sort(f_items, {}, [](const Item& item) { return item->order; });
    return;
  }
  // Nothing is checked for null here. That holds because AddItems lets only books with a move onto
  // this page; its category must not let equipment in, which need not have a book.
  const auto moveOf = [](const Item& item) -> const SpecialMoveInfo& {
    return *Data::GetSecretBookInfo(item->ID)->specialMoveInfo;
  };
  std::ranges::stable_sort(
      f_items, [&](const Item& a, const Item& b) { return SpecialMoveSortDialog::IsBefore(moveOf(a), moveOf(b), sort); });
}

void BelongingList::AddItems(int32_t pageNo, const ListSort& sort) {
  for (const auto& [itemID, entity] : PlayerSave().itemDictionary) {
    const ItemInfo* info = Data::GetItemInfo(itemID);
    if (info == nullptr || entity->num < 1 || !info->CanUse(0) || !IsListed(*info, pageNo)) continue;
    const SecretBookInfo* book = Data::GetSecretBookInfo(itemID);
    if (book != nullptr && book->specialMoveInfo == nullptr) continue;
    // CanFiltered answers true for moves that the filter takes out, so those are skipped.
    if (pageNo == PAGE_FILTER && (book == nullptr || SpecialMoveSortDialog::CanFiltered(*book->specialMoveInfo, sort))) continue;
    Add({.ID = itemID, .num = entity->num, .order = info->sort});
  }
}

void BelongingList::AddEquipments() {
  // Each piece is an entry of its own with a count of 1. Two pieces with the same ID stay two
  // rows, because Add tells them apart by their entity.
  for (const auto& piece : PlayerSave().equipmentList)
    Add({.ID = piece->ID(), .num = 1, .equipmentEntity = piece, .order = OrderOf(piece->ID())});
}

void BelongingList::AddTickets() {
  for (const auto& [itemID, ticket] : PlayerSave().gachaTicketDictionary) {
    const ItemInfo* info = Data::GetItemInfo(itemID);
    if (info != nullptr && ticket.num > 0 && info->CanUse(0)) Add({.ID = itemID, .num = ticket.num, .order = info->sort});
  }
}

void BelongingList::AddEventMoney() {
  const int64_t now = Work().GetUnixTime();
  for (const auto& ranking : Ranking::List()) {
    // Event money is shown from the opening until rewards can no longer be received, both moments
    // included.
    if (ranking->info == nullptr || ranking->openDate > now || ranking->rewardReceiveCloseDate < now) continue;
    const int32_t moneyID = ranking->info->moneyIDs[RankingInfo::MoneyType::Event];
    const int32_t num = Data::GetItemInfo(moneyID) != nullptr ? Reward::GetNumPossessions(moneyID) : 0;
    // Two rankings may pay in the same money; Add drops the second entry, so it is listed once.
    if (num > 0) Add({.ID = moneyID, .num = num, .order = OrderOf(moneyID)});
  }
}

void BelongingList::Add(BelongingItem item) {
  const ItemInfo* info = Data::GetItemInfo(item.ID);
  // For an exchange only items that can be turned into another item are of use, which a
  // recycleItemID of 1 or more tells.
  if (f_exchange && (info == nullptr || info->recycleItemID < 1)) return;
  // Equipment is the same if it is the same piece, anything else if the ID matches and neither
  // side is a piece.
  const auto isSame = [&item](const Item& other) {
    return item.equipmentEntity != nullptr ? other->equipmentEntity == item.equipmentEntity
                                           : other->equipmentEntity == nullptr && other->ID == item.ID;
  };
  if (std::ranges::any_of(f_items, isSame)) return;
  // An entry met before is used again with its mark, and only its numbers are brought up to date.
  // The amount to recycle is cut to what is left: with 5 chosen and 3 still owned it becomes 3.
  const auto known = std::ranges::find_if(f_exchangeItems, isSame);
  if (known == f_exchangeItems.end())
    return f_items.push_back(f_exchangeItems.emplace_back(std::make_shared<BelongingItem>(std::move(item))));
  (*known)->num = item.num;
  (*known)->numRecycles = std::min((*known)->numRecycles, item.num);
  f_items.push_back(*known);
}

// Includes marked items that the current page does not show, in the same order as on the pages.
BelongingList::Items BelongingList::GetSelected() const {
  Items selected;
  std::ranges::copy_if(f_exchangeItems, std::back_inserter(selected), [](const Item& item) { return item->seleced; });
  std::ranges::stable_sort(selected, {}, [](const Item& item) { return item->order; });
  return selected;
}

void BelongingList::ResetSelection() {
  for (const Item& item : f_exchangeItems) {
    item->seleced = false;
    item->numRecycles = 0;
  }
}

int64_t BelongingList::CountCoins(int32_t coinID) const {
  int64_t coins = 0;
  for (const Item& item : f_exchangeItems) {
    const ItemInfo* info = item->seleced ? Data::GetItemInfo(item->ID) : nullptr;
    // Widened before multiplying, as 300000 coins times 10000 pieces is 3000000000 and would not
    // fit into 32 bits.
    if (info != nullptr && info->recycleItemID == coinID) coins += int64_t{info->recycleItemNum} * item->numRecycles;
  }
  return coins;
}

bool BelongingList::IsEquipped(const EquipmentEntity& equipmentEntity) {
  // A piece without a number is new, and -1 a free place.
  if (equipmentEntity.uniqueID == -1) return false;
  // A piece counts as equipped if any team uses it, so all teams are searched up to the first
  // match.
  for (const auto& [no, team] : PlayerSave().teamDictionary)
    for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; ++member)
      for (int32_t part = 0; part < TeamEntity::EQUIPMENT_NUM; ++part)
        if (team->GetEquipmentUniqueID(member, part) == equipmentEntity.uniqueID) return true;
  return false;
}

}  // namespace Orvane

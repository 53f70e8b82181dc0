/*
 * Turns the server's offer for a gacha into one flat list and answers questions about it. The
 * constructor appends the characters by rarity and then the items, and ReadSheet adds weights and
 * marks from a sheet with the same order. The sheet must therefore be loaded before an object is
 * made.
 */
#include "screens/gacha/GachaLineup.h"

#include "engine/Numbers.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SheetEx.h"
#include "player/ServerSaveData.h"

#include <algorithm>

namespace Orvane {

using Define::Category;
using Network::Connector::GachaGet;

std::string GachaLineup::GetSheetName(int32_t gachaID) { return "Excels/Gachas/gacha_info_" + engine::ToText(gachaID); }

GachaLineup::GachaLineup(const GachaGet::Response& offer) : f_gachaID(offer.ID) {
  const auto add = [&](Category category, LineupInfo::Type type) {
    // The groups lie in the order of Category, so the category itself is the index.
    const GachaGet::Probability& group = offer.probabilityList[static_cast<size_t>(category)];
    f_probabilities[static_cast<size_t>(category)] = group.probability;
    for (const GachaGet::Item& item : group.itemList) f_lineupInfoList.push_back({type, item.ID, item.probability, item.num});
  };
  // Counts down from SSS to E. This order matters beyond looks, because ReadSheet matches rows to
  // entries by position alone.
  for (int32_t rarity = +Category::SSS; rarity >= +Category::E; --rarity) add(Category(rarity), LineupInfo::Type::Character);
  add(Category::Item, LineupInfo::Type::Item);
  ReadSheet();
}

/// Its rows are those of the list, one by one.
void GachaLineup::ReadSheet() {
  constexpr SheetEx::ColumnInfo ID = "ID", WEIGHT = "WEIGHT", PROBABILITY = "PROBABILITY", INCREASE = "INCREASE";
  try {
    const SheetEx sheet(GetSheetName(f_gachaID), {ID.name, WEIGHT.name, PROBABILITY.name, INCREASE.name});
    // With columns missing, the entries keep their defaults: a weight of -1 and no mark.
    if (sheet.GetMaxColumns() < 4) return;
    // Neither side is overrun if the lengths differ: 40 rows and 38 entries read 38.
    const int32_t rows = std::min(sheet.GetMaxRows(), static_cast<int32_t>(f_lineupInfoList.size()));
    for (int32_t row = 0; row < rows; ++row) {
      LineupInfo& info = f_lineupInfoList[static_cast<size_t>(row)];
      // Whatever stands in the cell marks the entry; only an empty one does not.
      info.increase = !sheet.IsNullOrEmpty(row, INCREASE);
      info.weight = static_cast<float>(sheet.GetInteger(row, WEIGHT));
    }
  } catch (const SheetError& error) {
    // A bad sheet is reported, not passed on. The list stays usable with the rows read so far.
    engine::World::Current().reportError(error.what());
  }
}

// The first entry with this ID counts, whatever its type, and an ID outside the list gives 0.
int32_t GachaLineup::GetDropNum(int32_t ID) const {
  const auto found = std::ranges::find(f_lineupInfoList, ID, &LineupInfo::ID);
  return found != f_lineupInfoList.end() ? found->num : 0;
}

bool GachaLineup::HaveAllLineupCharacter() const {
  bool any = false;
  for (const LineupInfo& info : f_lineupInfoList) {
    if (info.type != LineupInfo::Type::Character) continue;
    // A list without characters answers no, though nothing is lacking in it.
    any = true;
    // Characters that the master data does not know are passed over, so they cannot keep the
    // answer at no.
    if (Data::GetCharacterInfo(info.ID) != nullptr && Work().serverSaveData->GetCharacterEntity(info.ID) == nullptr) return false;
  }
  return any;
}

}  // namespace Orvane

/*
 * Keeps the list of open comeback bonuses, in which -1 marks a free place, and binds stickers to
 * their master data.
 */
#include "player/ProfileEntities.h"

#include "masterdata/Data.h"

#include <algorithm>

namespace Orvane {

bool LoginEntity::IsCamebackLoginBonusID(int32_t loginBonusID) const {
  return std::ranges::any_of(comebackLoginBonusIDs, [loginBonusID](int32_t ID) { return ID == loginBonusID; });
}

void LoginEntity::AddCamebackLoginBonusID(int32_t loginBonusID) {
  if (IsCamebackLoginBonusID(loginBonusID)) return;
  // Takes the first free place; when none is left, the new ID is not stored.
  for (TrackedInt& ID : comebackLoginBonusIDs) {
    if (ID != -1) continue;
    ID = loginBonusID;
    return;
  }
}

void LoginEntity::RemoveCamebackLoginBonusID(int32_t loginBonusID) {
  for (TrackedInt& ID : comebackLoginBonusIDs)
    if (ID == loginBonusID) ID = -1;
}

void StickerEntity::SetID(int32_t ID) {
  f_ID = ID;
  // Looked up again with every change of ID, so that info() matches ID().
  f_info = Data::GetStickerInfo(ID);
}

}  // namespace Orvane

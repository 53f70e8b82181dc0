/*
 * Keeps which ranking of a score attack is chosen, switches it by tab name or to the level the
 * player has joined, and paints the tabs to match.
 */
#include "screens/league/LevelTabs.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Rankings.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

bool LevelTabs::Press(std::string_view buttonName) {
  // A name that is no tab gives the position past the last one, 3, which the next line turns away
  // before it can index rankingIDs.
  const auto level = std::ranges::find(BUTTONS, buttonName) - BUTTONS;
  if (f_levels == nullptr || level >= std::ssize(BUTTONS)) return false;
  const int32_t rankingID = f_levels->rankingIDs.values[static_cast<size_t>(level)];
  // The exchange hands back the previous ID, so pressing the tab already chosen yields false.
  return std::exchange(f_rankingID, rankingID) != rankingID;
}

void LevelTabs::PressJoined() {
  if (const int32_t joinedID = GetJoinedID(); joinedID != -1) f_rankingID = joinedID;
}

int32_t LevelTabs::GetJoinedID() const {
  const auto* entity = f_levels == nullptr ? nullptr : Work().serverSaveData->scoreAttackDictionary.Find(f_levels->ID);
  return entity == nullptr ? -1 : (*entity)->participatedRankingID.value();
}

void LevelTabs::Show(MenuSprite& list, bool joinedOnly) const {
  if (f_levels == nullptr) return;
  const int32_t joinedID = GetJoinedID();
  for (size_t i = 0; i < std::size(BUTTONS); ++i) {
    const int32_t rankingID = f_levels->rankingIDs.values[i];
    list.SetShown(!joinedOnly || joinedID == -1 || rankingID == joinedID, BUTTONS[i]);
    list.SetShown(rankingID == f_rankingID, {"selected", BUTTONS[i]});
    list.SetShown(rankingID == joinedID, {"guide_playing", BUTTONS[i]});
  }
}

}  // namespace Orvane

/*
 * Keeps the progress of missions that lie on cards, in the beginner's guide and for events, and of
 * those in the book of characters. The check methods create missing entries in the player's data
 * and mark missions as achieved; the counting methods then read these marks. An achieved mission
 * without a clear date is waiting, and one with a clear date is finished. Progress on a card is
 * tied to a mission by its place, so the order of missions on a card must stay the same.
 */
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Missions.h"
#include "player/FriendEntities.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "rules/Flags.h"

#include <algorithm>

/// What the mission checker does about cards of missions and about the book of characters.
namespace Orvane {

namespace {

template <class Entity>
Entity& Get(ServerSaveData::Dictionary<Entity>& dictionary, int32_t ID) {
  // Indexing adds an empty entry for an unknown ID, which is then filled, so the reference
  // returned always leads to an entity. Looking something up this way can therefore enlarge the
  // dictionary.
  auto& entity = dictionary[ID];
  if (entity == nullptr) entity = std::make_shared<Entity>(ID);
  return *entity;
}

int32_t CountWaiting(const MissionSheetEntity& sheet) {
  return static_cast<int32_t>(std::ranges::count_if(
      sheet.missions, [](const MissionProgress& mission) { return mission.achieved && mission.clearDate < 1; }));
}

bool IsShown(const EventCardMissionSheetInfo& sheet) {
  if (!sheet.CanUse(0)) return false;
  if (!MissionChecker::IsForInvited(sheet)) return true;
  const EventInfo* event = Data::GetEventInfo(Define::FRIEND_INVITATION_EVENT_ID_RECEIVE_REWARDS);
  // Cards for invited players also need the invitation event to be open and a supporting player to
  // be set, where -1 means none.
  return event != nullptr && event->IsOpening(0) && PlayerSave().friendInvitation->supportPlayerID != -1;
}

}  // namespace

/// What was reached once stays reached.
void MissionChecker::CheckSheet(MissionSheetEntity& sheet, std::span<MissionInfo* const> missions) const {
  for (size_t place = 0; place < missions.size(); ++place) {
    // The same index is used on both sides, so the sheet must have at least as many places as the
    // span.
    MissionProgress& progress = sheet.missions[place];
    // Empty places, missions already reached or cleared and those not usable now are skipped
    // before the costlier measuring.
    if (missions[place] == nullptr || progress.achieved || progress.clearDate > 0 || !missions[place]->CanUse(0)) continue;
    if (CheckMissionRate(*missions[place]).IsDone()) progress.achieved = true;
  }
}

void MissionChecker::CheckBeginnersGuide() {
  for (const BeginnersGuideSheetInfo* sheet : Data::GetBeginnersGuideSheetInfoList())
    CheckSheet(Get(PlayerSave().beginnerGuideDictionary, sheet->ID), sheet->missionInfos);
}

void MissionChecker::CheckEventCards() {
  for (const EventCardMissionSheetInfo* sheet : Data::GetEventCardMissionSheetInfoList()) {
    // The entry is created even if the card cannot be used at present; only the check waits for
    // that.
    EventCardMissionEntity& progress = Get(PlayerSave().eventCardMissionDictionaey, sheet->ID);
    if (sheet->CanUse(0)) CheckSheet(progress, GetEventCardMissions(sheet->ID));
  }
}

void MissionChecker::CheckCharacterBookMission() {
  for (const CharacterBookInfo* book : Data::GetCharacterBookInfoList()) {
    const bool owned = PlayerSave().characterDictionary.Contains(book->characterID);
    for (const CharacterBookInfo::MissionInfo& mission : book->missionInfos) {
      if (mission.missionID < 1) continue;
      CharacterBookMissionEntity& progress = Get(PlayerSave().characterBookMissionDictionary, mission.missionID);
      // Owning the character is all that is needed. The mark is never taken back, even if the
      // character is no longer there later.
      if (owned && !progress.achieved) progress.achieved = true;
    }
  }
}

MissionChecker::SheetMissions MissionChecker::GetEventCardMissions(int32_t sheetID) {
  SheetMissions missions{};
  size_t place = 0;
  // Missions take their places in the order of the table. Places left over stay null, which
  // CheckSheet skips, and missions beyond the last place are dropped.
  for (MissionInfo* mission : *Data::GetEventCardMissionInfoList()) {
    if (mission->beginnersGuideSheetID == sheetID && place < missions.size()) missions[place++] = mission;
  }
  return missions;
}

/// Cards of one event are filled together. One that belongs to no event counts alone.
int32_t MissionChecker::CountDoneOnCards(int32_t sheetID) {
  const auto& sheets = Data::GetEventCardMissionSheetInfoList();
  const auto asked = std::ranges::find(sheets, sheetID, &EventCardMissionSheetInfo::ID);
  if (asked == sheets.end()) return 0;
  const int32_t eventID = (*asked)->eventIDs[0];
  int64_t done = 0;
  for (const EventCardMissionSheetInfo* sheet : sheets) {
    const auto* progress = PlayerSave().eventCardMissionDictionaey.Find(sheet->ID);
    // Only the first event ID of a card is compared. If cards 1 and 2 share event 7, with two and
    // three missions done, asking for either gives 5; with an event ID of 0 each would count
    // alone.
    const bool together = sheet->ID == sheetID || (eventID > 0 && sheet->eventIDs[0] == eventID);
    if (progress == nullptr || !sheet->CanUse(0) || !together) continue;
    done += std::ranges::count_if((*progress)->missions,
                                  [](const MissionProgress& mission) { return mission.achieved || mission.clearDate > 0; });
  }
  return static_cast<int32_t>(done);
}

bool MissionChecker::IsForInvited(const EventCardMissionSheetInfo& sheet) {
  using enum Define::MissionOpenCondition;
  // Relies on the open conditions for invited players standing side by side in the enumeration,
  // both ends included.
  return sheet.openCondition >= SendByFriend && sheet.openCondition <= SendByFriendOld;
}

std::vector<const EventCardMissionSheetInfo*> MissionChecker::GetEventCardMissionSheets() {
  std::vector<const EventCardMissionSheetInfo*> sheets;
  std::ranges::copy_if(Data::GetEventCardMissionSheetInfoList(), std::back_inserter(sheets),
                       [](const EventCardMissionSheetInfo* sheet) { return IsShown(*sheet); });
  // The sort is stable, so cards with the same sort value keep their order from the table.
  std::ranges::stable_sort(sheets, {}, &EventCardMissionSheetInfo::sort);
  return sheets;
}

// Besides counting, this sets a flag: the guide is cleared once no mission lacks a clear date. An
// empty dictionary does not count as cleared, so run CheckBeginnersGuide first, which creates the
// entries.
int32_t MissionChecker::GetClearedBeginnersGuideNum() {
  int32_t waiting = 0;
  bool left = false;
  for (const auto& [ID, sheet] : PlayerSave().beginnerGuideDictionary) {
    waiting += CountWaiting(*sheet);
    left |= std::ranges::any_of(sheet->missions, [](const MissionProgress& mission) { return mission.clearDate < 1; });
  }
  // Home then takes the guide away.
  Flags().beginnersGuideCleared = !left && !PlayerSave().beginnerGuideDictionary.empty();
  return waiting;
}

namespace {
template <class F>
int32_t SumOfCards(F count) {
  int32_t sum = 0;
  // Covers only the cards now shown to the player, and creates an entry for a shown card that has
  // none yet.
  for (const EventCardMissionSheetInfo* sheet : MissionChecker::GetEventCardMissionSheets())
    sum += count(Get(PlayerSave().eventCardMissionDictionaey, sheet->ID));
  return sum;
}
}  // namespace

int32_t MissionChecker::GetClearedEventCardNum() { return SumOfCards(CountWaiting); }

// Missions that are achieved but still waiting count here as well, since only the clear date is
// asked.
int32_t MissionChecker::GetUnclearedEventCardMissionNum() {
  return SumOfCards([](const MissionSheetEntity& card) {
    return static_cast<int32_t>(
        std::ranges::count_if(card.missions, [](const MissionProgress& mission) { return mission.clearDate < 1; }));
  });
}

}  // namespace Orvane

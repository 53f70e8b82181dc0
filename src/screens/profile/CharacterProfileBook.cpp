/*
 * Paints the profile page as the book shows it and runs the exchange of a met character for his
 * reward. ShowBookPage reads the state out of the save data, AskBookReward puts up the
 * confirmation, and TakeBookReward sends the request and paints again when the answer is in. The
 * mission is looked up anew for the character now shown at each of these steps, so leafing to
 * another leaves nothing stale behind.
 */
#include "assets/ResourceLoader.h"
#include "backend/requests/MissionClear.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/CharacterEntity.h"
#include "player/MissionEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/profile/CharacterProfile.h"
#include "screens/team/FigureThumbnail.h"
#include "ui/MenuSprite.h"

/// A profile out of the book of all characters: who has met the character is rewarded, and who has not sees a shadow.
namespace Orvane {

using Network::Connector::MissionClear;

bool CharacterProfile::IsOwned() const { return Work().serverSaveData->characterDictionary.Contains(GetCharacterEntity().ID()); }

// Only the first entry of missionInfos counts. A character with book info must therefore have at
// least one entry there, as front() needs a list that is not empty.
MissionInfo* CharacterProfile::FindBookMission() const {
  const CharacterBookInfo* book = Data::GetCharacterBookInfo(GetCharacterEntity().ID());
  return book == nullptr ? nullptr
                         : Data::GetMissionInfo(DataMissionType::NormalCharacterBook, book->missionInfos.front().missionID);
}

void CharacterProfile::ShowBookPage() {
  const bool owned = IsOwned();
  if (!owned) f_pager.figure().ShowFigureSaturation();
  for (const std::string_view part : {"rarity", "text_level"}) f_display->Hide(part);
  const MissionInfo* mission = FindBookMission();
  // Find gives the place of the entry or null. Without an entry the mission counts as neither met
  // nor taken.
  const auto* progress = mission == nullptr ? nullptr : Work().serverSaveData->characterBookMissionDictionary.Find(mission->ID);
  // A guest who has left again was met all the same.
  const bool met = progress != nullptr && (*progress)->achieved, taken = progress != nullptr && (*progress)->clearDate > 0;
  f_gauges->SetShown(!owned && !met && !taken, "texture_get_yet");
  f_gauges->SetShown(mission != nullptr, "reward");
  if (mission == nullptr) return;
  f_gauges->SetShown(taken, "stamp");
  SetItemIcon(*f_gauges, mission->item.ID, mission->item.num, Define::TextureSize::X256);
  // Met with a clearDate of 0 shows the button and no stamp; once clearDate is above 0 the stamp
  // stands there and the button is gone.
  f_gauges->SetShown(met && !taken, "button_get_reward");
}

void CharacterProfile::AskBookReward() {
  // Needs a character with a mission. ShowBookPage shows the reward button only after it has found
  // one.
  const MissionInfo& mission = *FindBookMission();
  DisableAllButton();
  f_rewardConfirm = CreateChildMenu(
      AddTask(MakeTask<ItemGetConfirmDialog>(mission.item.ID, mission.item.num, Reward::GetDetail(mission.item.ID),
                                             Data::GetText("CHARACTER_BOOK_GET_CONFIRM_DIALOG_1", false),
                                             Data::GetText("CHARACTER_BOOK_GET_CONFIRM_DIALOG_0", false))),
      CHILD_MENU_ITEM_GET_CONFIRM);
}

void CharacterProfile::TakeBookReward() {
  const MissionInfo* mission = FindBookMission();
  f_missionClear = Network::MakeRequest<MissionClear>(MissionClear::OperationType::Single,
                                                      std::vector{MissionClear::Prize{mission, &mission->item}});
  // The request is held in a member because the callback reads receivedItems from it. The page is
  // painted again whether or not the request succeeded, and the buttons come back at once only if
  // there is no item to show.
  ConnectServer(f_missionClear, CallbackMethodConnectEnded::Weak(this, [this](bool success, auto&&...) {
    ShowBookPage();
    if (!success || f_missionClear->receivedItems.empty()) return EnableAllButton();
    const DataInfo::Item& item = f_missionClear->receivedItems.front();
    CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::vector<ItemGetDialog::GotItemInfo>{{item.ID, item.num}},
                                                    Data::GetText("CHARACTER_BOOK_REWARD_GET_DIALOG_1", false),
                                                    Data::GetText("CHARACTER_BOOK_REWARD_GET_DIALOG_0", false))),
                    CHILD_MENU_ITEM_GET_DIALOG);
  }));
}

}  // namespace Orvane

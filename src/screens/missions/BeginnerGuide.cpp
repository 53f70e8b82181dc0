/*
 * Fills the scratch cards of the base class with the beginner sheets and ties the chosen mission
 * to the centre button of the footer. Choosing a mission stores it and sets up the button;
 * pressing the button later reads the stored mission and goes to its place, or explains that it is
 * locked.
 */
#include "screens/missions/BeginnerGuide.h"

#include "analytics/AdjustHelper.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "screens/missions/MissionWays.h"
#include "screens/stadium/StadiumDialogs.h"
#include "script/tutorial/Teach.h"

namespace Orvane {

using Define::TransitionDestination;

void BeginnerGuide::OnAwake() {
  ScratchCards::OnAwake();
  SetName("BeginnerGuide");
  WorkArea::CheckStadiumUnlock();
}

void BeginnerGuide::OnShown() {
  TUTORIAL::TEACH(*this, TUTORIAL::TYPE::BEGGINER_GUIDE, [this] { Claim(); });
}

std::vector<ScratchCards::Card> BeginnerGuide::FindCards() const {
  std::vector<Card> cards;
  for (const BeginnersGuideSheetInfo* sheet : Data::GetBeginnersGuideSheetInfoList()) {
    // The item is a pointer into the sheet, so the master data must outlive the cards.
    cards.push_back({.ID = sheet->ID, .name = sheet->name, .layout = "MenuPrefabs/Subs/sub_beginner_board", .item = &sheet->item, .missions = sheet->missionInfos,
                     .progress = Work().serverSaveData->beginnerGuideDictionary[sheet->ID]});
  }
  return cards;
}

engine::Own<Network::Connector::MissionSheetClear> BeginnerGuide::MakeRequest(Prizes prizes) const {
  return Network::MakeRequest<Network::Connector::MissionClearBeginnersGuid>(std::move(prizes));
}

std::string BeginnerGuide::GetHeaderText() const { return Data::GetText("SUBHEADER_BEGINNERS_GUIDE", true); }

void BeginnerGuide::OnMissionChosen(const MissionInfo* mission) {
  // Stored before the early returns, so that a cleared choice also reaches the button handler.
  f_mission = mission;
  if (Work().footer == nullptr) return;
  if (mission == nullptr || mission->action == TransitionDestination::None)
    return Work().footer->Close(Footer::Button::Center, 0, true);
  OpenCenterButton(Data::GetText("BEGINNERS_GUIDE_FOOTER", true));
  // A mission that isn't open still shows the button, but in its invalid state.
  InvalidateButtonOfFooter(!MissionWays::IsOpen(*mission), Footer::Button::Center);
}

void BeginnerGuide::OnLastCardFilled() { AdjustHelper::SendEvent(AdjustHelper::EventType::BeginnersGuideComplete); }

void BeginnerGuide::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // Without a chosen mission, or while the screen isn't at rest, the press goes to the base class.
  if (IsResting() && button == Footer::Button::Center && f_mission != nullptr) {
    if (!MissionWays::IsLocked(*f_mission)) return MissionWays::Go(*f_mission);
    // The dialog opens only if no child menu exists, so repeated presses don't stack it.
    if (GetNumChildMenus() == 0) CreateChildMenu(AddTask(MakeTask<StadiumLockedDialog>()), CHILD_MENU_LOCKED_DIALOG);
    return;
  }
  ScratchCards::OnButtonDecidedEndOfFooter(button, buttonIndex);
}

}  // namespace Orvane

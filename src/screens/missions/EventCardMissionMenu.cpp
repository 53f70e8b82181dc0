/*
 * Shows the scratch cards of events on top of what ScratchCards does: FindCards turns the master
 * data of each sheet into a card, and MakeRequest supplies the request that clears them. One card
 * may belong to a player invited by a friend, and its text and send button are set anew in
 * OnRested whenever the cards come to rest. Send reports the full card to that friend through the
 * server. Every notice opened here ends the screen once it is closed, since OnChildMenuExited
 * leaves on the dialog's number.
 */
#include "screens/missions/EventCardMissionMenu.h"

#include "backend/requests/FriendInvitation.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "player/FriendEntities.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "screens/home/Badge.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Network::Connector::FriendInvitationMessageSend;

namespace {
constexpr std::string_view BUTTON_SEND = "button_send", PART_FRIEND = "friend";
}

EventCardMissionMenu::EventCardMissionMenu(bool leadsToMissions) : f_leadsToMissions(leadsToMissions) {}
EventCardMissionMenu::~EventCardMissionMenu() = default;

void EventCardMissionMenu::OnAwake() {
  ScratchCards::OnAwake();
  SetName("EventCardMissionMenu");
  // Without the way to the missions the footer stays as ScratchCards::OnAwake left it, and OnOpen
  // then leaves the footer alone too.
  if (f_leadsToMissions) SetFooterButtons({Footer::Button::Back, Footer::Button::Mission});
}

void EventCardMissionMenu::OnOpen(int32_t groupNo) {
  ScratchCards::OnOpen(groupNo);
  // Groups other than 0 open as well, and the footer needs its label only once, with the page
  // itself.
  if (groupNo != 0 || Work().footer == nullptr || !f_leadsToMissions) return;
  Work().footer->SetButtonLabel(Footer::Button::Mission, Data::GetText("TEAM_SUBHEADER_MISSION", true), 0, "text_label");
  // An empty text means there is nothing to point out, so the guide is taken away rather than
  // shown blank.
  if (const std::string left = Badge::GetDailyMissionGuide(); !left.empty())
    Work().footer->ShowButtonGuide(Footer::Button::Mission, left);
  else Work().footer->HideButtonGuide(Footer::Button::Mission);
}

void EventCardMissionMenu::OnOpened(int32_t groupNo) {
  // With no cards the notice takes the place of the base class's own steps, and closing it leaves
  // the screen.
  if (groupNo == 0 && cards().empty()) return OpenNotice("CARDMISSION_NO_EXIST_MISSION");
  ScratchCards::OnOpened(groupNo);
}

std::vector<ScratchCards::Card> EventCardMissionMenu::FindCards() const {
  std::vector<Card> cards;
  for (const EventCardMissionSheetInfo* sheet : MissionChecker::GetEventCardMissionSheets()) {
    // The layout is chosen by the sheet's ID, so sheet 12 needs a prefab named
    // sub_mission_scratch_12. The item is a pointer into the sheet, not a copy, so the sheet must
    // outlive the card.
    cards.push_back({.ID = sheet->ID, .name = sheet->sheetName, .layout = "MenuPrefabs/Events/sub_mission_scratch_" + std::to_string(sheet->ID), .item = &sheet->item,
                     .closeUnixTime = sheet->closeUnixTime(), .closeTimeText = sheet->closeTimeText, .missions = MissionChecker::GetEventCardMissions(sheet->ID),
                     .progress = Work().serverSaveData->eventCardMissionDictionaey[sheet->ID]});
  }
  return cards;
}

engine::Own<Network::Connector::MissionSheetClear> EventCardMissionMenu::MakeRequest(Prizes prizes) const {
  return Network::MakeRequest<Network::Connector::MissionClearEventCard>(std::move(prizes));
}

std::string EventCardMissionMenu::GetHeaderText() const { return Data::GetText("SUBHEADER_CARD_MISSION", true); }

// Time

bool EventCardMissionMenu::IsOutdated() const {
  // A closing time of 0 or less means that the card has no end. The comparison is strict: a card
  // that closes at 1000 still counts at 1000 and is outdated from 1001 on.
  return std::ranges::any_of(
      cards(), [](const Card& card) { return card.closeUnixTime > 0 && card.closeUnixTime < Work().GetUnixTime(); });
}

void EventCardMissionMenu::OpenNotice(std::string_view textName) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(textName, true))), CHILD_MENU_DIALOG);
}

void EventCardMissionMenu::OnChildMenuExited(int32_t childMenuNo) {
  // Only OpenNotice uses this number here, so the exit of any notice ends the screen. Other child
  // menus go to the base class, and the friend's part is set again afterwards because the card may
  // have become full in the meantime.
  if (childMenuNo == CHILD_MENU_DIALOG) return Leave(0);
  ScratchCards::OnChildMenuExited(childMenuNo);
  OnRested();
}

// The friend

const ScratchCards::Card* EventCardMissionMenu::FindCardOfInvited() const {
  // A sheet for the invited counts only if it also has a card in cards(); otherwise the search
  // goes on. The result points into cards(), so fetch it anew each time instead of keeping it.
  for (const EventCardMissionSheetInfo* sheet : MissionChecker::GetEventCardMissionSheets()) {
    if (!MissionChecker::IsForInvited(*sheet)) continue;
    const auto card = std::ranges::find(cards(), sheet->ID, &Card::ID);
    if (card != cards().end()) return &*card;
  }
  return nullptr;
}

bool EventCardMissionMenu::CanSend() const {
  const Card* card = FindCardOfInvited();
  // A missionCompleteDate below 1 means that the friend has not been told yet. The order matters:
  // the card is checked for null before it is asked whether it is full.
  return card != nullptr && card->IsFull() && Work().serverSaveData->friendInvitation->missionCompleteDate < 1;
}

void EventCardMissionMenu::OnRested() {
  const Card* card = FindCardOfInvited();
  if (card == nullptr) return;
  const bool can = CanSend();
  // There are three states: full and not yet told offers to tell, full and told says that the
  // friend knows, and not full says that he waits. The button can be used only in the first.
  card->sprite->SetText(Data::GetText(can ? "CARDMISSION_FRIEND_TELL" : card->IsFull() ? "CARDMISSION_FRIEND_KNOWS" : "CARDMISSION_FRIEND_WAITS", true), "text_friend");
  card->sprite->InvalidateButton(!can, BUTTON_SEND);
  can ? card->sprite->EnableButton(BUTTON_SEND) : card->sprite->DisableButton(BUTTON_SEND);
}

void EventCardMissionMenu::OnMissionChosen(const MissionInfo* mission) {
  // While a mission is chosen the friend's part is hidden; null means that none is chosen any more
  // and brings it back.
  if (const Card* card = FindCardOfInvited()) card->sprite->SetShown(mission == nullptr, PART_FRIEND);
}

void EventCardMissionMenu::Send() {
  // The request is kept in a member because the connection goes on after this method returns.
  f_friendComplete = Network::MakeRequest<FriendInvitationMessageSend>(
      FriendInvitationMessageSend::MessageType::MissionComplete,
      std::vector<int32_t>{Work().serverSaveData->friendInvitation->supportPlayerID});
  ConnectServer(f_friendComplete, CallbackMethodConnectEnded::Weak(this, [this](bool success, auto&&...) {
                  // Success ends the screen by way of the notice. After a failure nothing is
                  // changed here.
                  if (success) OpenNotice("HOME_FRIEND_MISSION_CLEAR_SEND");
                }));
}

// Buttons

void EventCardMissionMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The period is checked before any button is acted on, so that neither a message nor a step of
  // the base class starts from a card that has closed. CanSend is asked again below, whatever
  // state the button was drawn in.
  if (IsResting() && IsOutdated()) return OpenNotice("CARDMISSION_PERIOD_CHANGED");
  if (IsResting() && buttonName == BUTTON_SEND && CanSend()) return Send();
  ScratchCards::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

void EventCardMissionMenu::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // The missions are not opened from here; the exit code tells whoever opened this screen where
  // the player wants to go.
  if (IsResting() && button == Footer::Button::Mission) return Leave(EXIT_CODE_MISSION);
  ScratchCards::OnButtonDecidedEndOfFooter(button, buttonIndex);
}

}  // namespace Orvane

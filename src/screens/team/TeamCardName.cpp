#include "backend/requests/NameRequests.h"
#include "engine/Text.h"
#include "framework/BlankText.h"
#include "framework/Input.h"
#include "framework/SwKeyboard.h"
#include "framework/WorkArea.h"
#include "player/GivenNames.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/team/TeamCard.h"
#include "ui/Footer.h"

// The team's name, which players type into the card.

namespace Orvane {

namespace {

/// The keyboard takes more, so that a sentence can be pasted and cut.
constexpr int32_t KEYBOARD_LENGTH = 100;
constexpr size_t NAME_LENGTH = 8;

std::string Fit(std::string_view name) {
  return std::string(TrimBlanks(WorkArea::StringPermission(engine::CutUnits(name, 0, NAME_LENGTH))));
}

}  // namespace

void TeamCard::NameInput() {
  SwKeyboard& keyboard = *input()->swKeyboard;
  TeamEntity* team = GetTeamEntity();
  if (team == nullptr) return SetPhase(PHASE_WAIT);
  if (GetPhaseTime() == 0) {
    SetNameInput(true);
    f_originalTeamName = team->teamName;
    return keyboard.Open(GivenNames::Read(f_originalTeamName), KEYBOARD_LENGTH);
  }
  const std::string name = Fit(keyboard.GetText());
  if (keyboard.IsOpen()) return f_cardNormalSprite->SetNameText(name, "text_team_name");
  const bool typed = !IsBlankText(name) && name != Fit(GivenNames::Read(f_originalTeamName));
  if (typed) team->teamName = name;
  UpdateNormalContent(f_currentTeamNo);
  SetNameInput(false);
  SetPhase(PHASE_WAIT);
  // Whoever leaves the old name after a refusal has given up: without a connection he would be asked for ever.
  if (std::exchange(f_nameTakenBack, false) && !typed) return;
  ConnectServer(Network::MakeRequest<Network::Connector::TeamNameRegister>(team->teamName.value(), f_currentTeamNo),
                CallbackMethodConnectEnded::Weak(this, [this, teamNo = f_currentTeamNo](bool success, Network::ErrorType errorType, int32_t) {
                  if (!success) TakeBackName(teamNo, errorType);
                }));
}

void TeamCard::SetNameInput(bool typing) {
  for (Menu* bar : std::initializer_list<Menu*>{Work().header.get(), Work().footer.get(), Work().homeFooter.get()})
    if (bar != nullptr) typing ? bar->Lock(this) : bar->Unlock(this);
  for (const engine::Ref<MenuSprite>& face : {f_cardNormalSprite, f_cardExtendSprite})
    typing ? face->DisableButton() : face->EnableButton();
  f_cardNormalSprite->InvalidateButton(typing);
}

void TeamCard::TakeBackName(int32_t teamNo, Network::ErrorType errorType) {
  if (TeamEntity* team = GetTeamEntity(teamNo)) team->teamName = f_originalTeamName;
  UpdateNormalContent(f_currentTeamNo);
  // The player has read why, and tries another one.
  if (errorType != Network::ErrorType::None || teamNo != f_currentTeamNo || !IsOpened()) return;
  f_nameTakenBack = true;
  SetPhase(PHASE_NAME_INPUT);
}

}  // namespace Orvane

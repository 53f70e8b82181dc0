/*
 * Offers the player's team card as a picker in which paging to a team selects it. Prepare creates
 * the card and ties its events to the owner's buttons and the footer, so it has to run before
 * Open; Close, SetControl and SetShown do nothing while there is no card.
 */
#include "screens/team/TeamChoice.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "player/ServerSaveData.h"
#include "ui/Footer.h"

namespace Orvane {

namespace {
constexpr int32_t DRAW_PRIORITY_TEAM_CARD = 1000;
}  // namespace

void TeamChoice::Prepare(Menu& owner, Changed changed) {
  f_card = CreatePlayerTeamCard(Work().serverSaveData->GetSelectedTeamNo(), Menu::MenuType::SubScreen);
  const auto hear = [&owner](auto hook) { return TeamCard::Callback::Weak(&owner, hook); };
  f_card->SetCallbacks({.extendOpen = hear([&owner] { owner.DisableButton(); }),
                        .extendClose = hear([&owner] { owner.EnableButton(); }),
                        .moveOutStart = hear([] { Work().footer->DisableAllButton(); }),
                        .moveInStart = hear([card = f_card, changed] {
                          // Selected first, so that the listener runs with the new team already in
                          // force.
                          WorkArea::SelectTeam(card->GetCurrentTeamNo());
                          changed();
                        }),
                        .moveInEnded = hear([] { Work().footer->EnableAllButton(); })});
  f_card->EnableExtendContent();
  f_card->DisableNameChange();
  f_card->SetDrawPriority(DRAW_PRIORITY_TEAM_CARD);
  f_card->SetRenderLayer(Define::RENDER_LAYER_FOOTER);
}

void TeamChoice::Open(float height) {
  f_card->SetAttachMode(AttachMode::Center);
  // With the default height of -0.3 and a range of 1000, the card is placed at -300.
  f_card->SetPosition({0, height * f_card->display()->GetRangeArea().y, 0});
  f_card->Open();
}

void TeamChoice::Close() {
  if (f_card != nullptr) f_card->Close();
}

void TeamChoice::SetControl(bool enabled) {
  if (f_card == nullptr) return;
  enabled ? f_card->EnableTeamChange() : f_card->DisableTeamChange();
  enabled ? f_card->EnableButton() : f_card->DisableButton();
  enabled ? f_card->ShowCursor(true) : f_card->HideCursor(true);
}

void TeamChoice::SetShown(bool shown) {
  if (f_card != nullptr) shown ? f_card->Show() : f_card->Hide();
}

}  // namespace Orvane

/*
 * Runs a scene in which one base screen, `f_teamEdit`, picks the members and at most one child
 * screen lies in front of it. OnUpdate polls the transition that the base screen asks for and
 * opens the matching child, which `f_screen` then holds; while it is set, no further transition is
 * read. OnChildMenuExited clears `f_screen`, restores the card or the buttons, and returns the
 * base screen to its edit mode. The card is reached through Screens() and shared, so a screen that
 * needs it otherwise has it changed on opening and put back on exit.
 */
#include "screens/team/TeamEditMenu.h"

#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "screens/equipment/TeamEquipment.h"
#include "screens/home/Home.h"
#include "screens/powerup/PowerUpBoardMenu.h"
#include "screens/profile/CharacterProfile.h"
#include "screens/team/HomeFormationEdit.h"
#include "screens/team/PlayerTeamCard.h"
#include "screens/team/TeamEdit.h"
#include "ui/Screens.h"

namespace Orvane {

using engine::Vector2;

namespace {
/// Where the card lies, and where it does below the title of the formation.
constexpr Vector2 CARD_POSITION{0, 62}, CARD_POSITION_FORMATION{0, 50.5F};
/// Its back lies over the shelf, and over the pitch of the formation.
constexpr int32_t CARD_PRIORITY = 10, CARD_PRIORITY_FORMATION = 1700;
}  // namespace

void TeamEditMenu::OnAwake() {
  // It has no layout that could open: the first screen stands for it.
  Menu::OnAwake();
  SetName("TeamEditMenu");
  SetPlayGuide(Define::URLType::PlayGuide_TeamTop);
  SetUpCard();
  f_teamEdit = CreateChildMenu(AddTask(MakeTask<TeamEdit>()), CHILD_MENU_TEAM_EDIT);
}

bool TeamEditMenu::IsOpened() const { return f_teamEdit != nullptr && f_teamEdit->IsOpened(); }
// Without a base screen the menu counts as busy, and OnUpdate returns on that, so the code after
// its check may use `f_teamEdit` without asking for null.
bool TeamEditMenu::IsBusy() const { return f_teamEdit == nullptr || f_teamEdit->IsBusy(); }

void TeamEditMenu::OnDestroy() {
  SubScreen::OnDestroy();
  PlayerTeamCard* card = Screens().playerTeamCard;
  if (card == nullptr) return;
  card->HideMemberEmptyGuide();
  card->Close();
}

// The card

void TeamEditMenu::SetUpCard() {
  PlayerTeamCard* card = CreatePlayerTeamCard(Work().serverSaveData->GetSelectedTeamNo(), MenuType::SubScreen);
  card->SetPositionByRatio(CARD_POSITION);
  card->SetDrawPriority(CARD_PRIORITY);
  card->DisableEmptyTeamSkip();
  card->DisableCharacterDetail();
  card->EnableExtendContent();
  card->EnableNameChange();
  card->ShowOverrideBalloon(true);
  if (!Flags().tutorialFinished) card->ShowMemberEmptyGuide();
  card->ShowCursor(true);
  const auto hear = [this](auto f) { return TeamCard::Callback::Weak(this, f); };
  card->SetExtendOpenCallback(hear([this] { SetSurface(false); }));
  card->SetExtendCloseCallback(hear([this] { SetSurface(true); }));
  // The base screen hears of a page turn in any case, the formation only while it exists.
  // SetTurning(true) here is matched by SetTurning(false) when the move in has ended.
  card->SetMoveOutStartCallback(hear([this] {
    f_teamEdit->PageMoveOutStartCallback();
    if (f_homeFormationEdit != nullptr) f_homeFormationEdit->SetTurning(true);
  }));
  card->SetMoveInEndedCallback(hear([this] {
    f_teamEdit->PageMoveInEndedCallback();
    if (f_homeFormationEdit != nullptr) f_homeFormationEdit->SetTurning(false);
  }));
}

void TeamEditMenu::SetSurface(bool front) {
  // The formation lies over the base screen, so while it exists it alone is told.
  f_homeFormationEdit != nullptr ? f_homeFormationEdit->SetSurface(front) : f_teamEdit->SetSurface(front);
}

void TeamEditMenu::LendCard() {
  f_teamEdit->Save();
  Screens().playerTeamCard->DisableExtendContent();
}

// From screen to screen

void TeamEditMenu::OnUpdate() {
  SubScreen::OnUpdate();
  if (IsBusy()) return;
  // Board and profile are places of their own. Until they are there, the team stays in sight.
  if (f_powerUpBoardMenu != nullptr && f_powerUpBoardMenu->IsReady()) f_teamEdit->SetShown(false);
  // Asked in every update that gets this far, so the team comes back as soon as the profile is no
  // longer opened, even before it has exited.
  if (f_characterProfile != nullptr) f_teamEdit->SetShown(!f_characterProfile->IsOpened());
  if (f_screen != nullptr) return;
  // The exchange clears the flag as it reads it, so the player is led to the formation once; after
  // that the choice on the base screen decides.
  if (std::exchange(f_formationFirst, false)) f_teamEdit->GoTo(TeamEdit::Transition::Formation);
  switch (f_teamEdit->GetTransition()) {
    case TeamEdit::Transition::None: return;
    case TeamEdit::Transition::Profile: return OpenProfile();
    case TeamEdit::Transition::Strength: return OpenStrengthening();
    case TeamEdit::Transition::Equipment: return OpenEquipment();
    case TeamEdit::Transition::Formation: return OpenFormationEdit();
    case TeamEdit::Transition::PowerUpBoard: return OpenPowerUpBoard();
  }
}

void TeamEditMenu::OpenProfile() {
  f_teamEdit->DisableAllButton();
  f_screen = f_characterProfile = CreateChildMenu(
      AddTask(MakeTask<CharacterProfile>(f_teamEdit->GetCharacterAllInfoList(), f_teamEdit->GetSelectedCharacterID())),
      CHILD_MENU_PROFILE);
  f_characterProfile->SetTeamNo(f_teamEdit->GetSelectedTeamNo());
}

/// It is a function of home, which puts the scene to sleep meanwhile.
void TeamEditMenu::OpenStrengthening() {
  // No child menu is made here and `f_screen` stays null, so the base screen has to return to edit
  // mode now: no exit of a child will do it later.
  f_teamEdit->SetEditMode();
  if (Screens().home != nullptr) Screens().home->CallGrowth(Home::Function::Strengthen, f_teamEdit->GetSelectedCharacterID());
}

void TeamEditMenu::OpenFormationEdit() {
  f_teamEdit->Save();
  PlayerTeamCard& card = *Screens().playerTeamCard;
  // Position, priority and character detail are put back in the else branch of OnChildMenuExited.
  // Another change to the card here needs its counterpart there.
  card.SetPositionByRatio(CARD_POSITION_FORMATION);
  card.SetDrawPriority(CARD_PRIORITY_FORMATION);
  card.EnableCharacterDetail();
  card.HideMemberEmptyGuide();
  f_screen = f_homeFormationEdit = CreateChildMenu(AddTask(MakeTask<HomeFormationEdit>()), CHILD_MENU_FORMATION);
}

void TeamEditMenu::OpenEquipment() {
  LendCard();
  f_screen = CreateChildMenu(AddTask(MakeTask<TeamEquipment>()), CHILD_MENU_EQUIPMENT);
}

void TeamEditMenu::OpenPowerUpBoard() {
  f_teamEdit->Save();
  f_teamEdit->DisableAllButton();
  f_screen = f_powerUpBoardMenu = CreateChildMenu(AddTask(MakeTask<PowerUpBoardMenu>()), CHILD_MENU_POWERUPBOARD);
  f_powerUpBoardMenu->SetLeaveCallback(engine::Delegate<void()>::Weak(this, [this] {
    // What the card makes is not the board's.
    const CurrentTaskScope scope(this);
    // While this pointer is set and the board is ready, OnUpdate hides the team. It has to be null
    // before the team is shown again.
    f_powerUpBoardMenu = nullptr;
    // On the boards the player may have turned to another team.
    SetUpCard();
    f_teamEdit->SetShown(true);
  }));
}

/// In the same picture: between the two there would be nothing but the sky.
void TeamEditMenu::OnClosedOfChildMenu(int32_t groupNo, int32_t childMenuNo) {
  if (childMenuNo != CHILD_MENU_PROFILE || groupNo != 0) return;
  const CurrentTaskScope scope(this);
  f_teamEdit->SetShown(true);
}

void TeamEditMenu::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // When the base screen exits there is nothing left to return to, so the whole menu ends and the
  // steps below must not run.
  if (childMenuNo == CHILD_MENU_TEAM_EDIT) return Exit();
  f_screen = nullptr;
  PlayerTeamCard& card = *Screens().playerTeamCard;
  if (childMenuNo == CHILD_MENU_POWERUPBOARD || childMenuNo == CHILD_MENU_PROFILE) {
    f_teamEdit->SetShown(true);
    f_teamEdit->EnableAllButton();
  } else {
    // Formation and equipment come here. LendCard took only the extended content for the
    // equipment, while the formation also moved the card; both get the same settings back.
    card.DisableCharacterDetail();
    card.EnableExtendContent();
    card.SetPositionByRatio(CARD_POSITION);
    card.SetDrawPriority(CARD_PRIORITY);
  }
  f_teamEdit->SetEditMode();
}

void TeamEditMenu::OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button == Footer::Button::Back && f_screen == nullptr && Choices().interruptedStageID != -1 && Screens().home != nullptr)
    Screens().home->OpenPrevScene();
}

void TeamEditMenu::OnBackKey() {
  if (f_screen == nullptr) SubScreen::OnBackKey();
}

}  // namespace Orvane

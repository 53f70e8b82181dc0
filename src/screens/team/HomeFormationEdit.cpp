/*
 * Hosts the formation editor as a child of a home screen and keeps it in step with the team card.
 * OnMenuSpriteSet creates the child, and OnUpdate opens it as soon as it is ready. The footer's
 * buttons switch between the lists through SetMode, and Back closes a list or saves and leaves.
 * Changes on the pitch come back through OnChanged, which refreshes the card. Turning and covering
 * are two separate flags that UpdateRest joins into one decision about input.
 */
#include "screens/team/HomeFormationEdit.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "screens/team/PlayerTeamCard.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {

constexpr std::string_view BACKGROUND = "MenuPrefabs/Subs/sub_common_background_0",
                           CUSTOM_BUTTONS = "MenuPrefabs/Systems/buttons_footer_team_formation";
constexpr int32_t CHILD_MENU_EDIT = 0;
/// The pitch, below the card and above an open list.
constexpr float HEIGHT = -98, HEIGHT_OVER_LIST = 218;
/// The buttons of the bar, and what the header says while their lists are open.
struct ModeLook {
  HomeFormationEdit::Mode mode;
  std::string_view button, title;
};
// OnButtonDecidedEndOfFooter takes the footer's button index straight into this table, so the rows
// have to stay in the order of the buttons: 0 is Coach, 3 is Formation.
constexpr ModeLook MODES[] = {{HomeFormationEdit::Mode::Coach, "button_1", "TEAM_FORMATION_EDIT_SUBHEADER_COACH"},
                              {HomeFormationEdit::Mode::Tactics, "button_2", "TEAM_FORMATION_EDIT_SUBHEADER_TACTICS"},
                              {HomeFormationEdit::Mode::Manager, "button_3", "TEAM_FORMATION_EDIT_SUBHEADER_MANAGER"},
                              {HomeFormationEdit::Mode::Formation, "button_4", "TEAM_FORMATION_EDIT_SUBHEADER_FORMATION"}};

}  // namespace

void HomeFormationEdit::OnAwake() {
  SubScreen::OnAwake();
  SetName("HomeFormationEdit");
  DisableBase();
  SetFooterButtons({Footer::Button::Back, Footer::Button::Custom});
  TakeBars(Data::GetText("TEAM_SUBHEADER_FORMATION_EDIT", true));
}

void HomeFormationEdit::OnLoad() { resourceLoader()->LoadRsPrefab({BACKGROUND, CUSTOM_BUTTONS}, this); }

void HomeFormationEdit::OnMenuSpriteSet() {
  SetData(BACKGROUND, 0, Define::CONTROL_MASK_UI)->SetDrawPriority(5);
  if (Work().footer) Work().footer->SetCustomButtonPrefab(CUSTOM_BUTTONS);
  f_formationEdit = CreateChildMenu(AddTask(MakeTask<FormationEdit>(FormationEdit::Type::Home)), CHILD_MENU_EDIT);
  f_formationEdit->SetPosition({0, HEIGHT, 0});
  f_formationEdit->SetChangedCallback(FormationEdit::ChangedCallback::Weak(this, [this] { OnChanged(); }));
  ShowTeam();
}

void HomeFormationEdit::ShowTeam() {
  const auto* team = Work().serverSaveData->teamDictionary.Find(Screens().playerTeamCard->GetCurrentTeamNo());
  // Does nothing when the card's team is not in the save data or the pitch has not been created
  // yet.
  if (team == nullptr || f_formationEdit == nullptr) return;
  // Members stand in the order in which they are written.
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM_MAIN; ++i) (*team)->fieldPositionIndexs[i] = i;
  f_formationEdit->SetTeam(*team);
}

void HomeFormationEdit::SetTurning(bool turning) {
  f_turning = turning;
  // The new team is set before the pitch wakes, so no touch reaches the old members.
  if (!turning) ShowTeam();
  UpdateRest();
}

void HomeFormationEdit::UpdateRest() {
  if (f_formationEdit == nullptr || !f_formationEdit->IsReady()) return;
  // One reason to rest is enough: when the turning ends while the card still covers the pitch, the
  // menu stays disabled.
  f_turning || f_covered ? f_formationEdit->DisableMenu() : f_formationEdit->EnableMenu();
}

void HomeFormationEdit::OnChanged() {
  PlayerTeamCard& card = *Screens().playerTeamCard;
  card.UpdateContent();
  // Who has changed places does so at home, too.
  for (int32_t i = 0; f_formationEdit->IsChanged() && i < Define::TEAM_MEMBER_NUM; ++i)
    card.GetTeamEntity()->homePositionIndexs[i] = i;
}

void HomeFormationEdit::SetSurface(bool front) {
  f_covered = !front;
  UpdateRest();
  if (f_formationEdit->GetMode() != Mode::None) return;
  // They would stick out below the card's back.
  front ? f_formationEdit->Show(FormationEdit::GROUP_SUPPORTER_CARD) : f_formationEdit->Hide(FormationEdit::GROUP_SUPPORTER_CARD);
}

void HomeFormationEdit::OnUpdate() {
  SubScreen::OnUpdate();
  // Waits in phase 0 until the child is ready; the phase then moves on so that the opening happens
  // once.
  if (GetPhase() != 0 || f_formationEdit == nullptr || !f_formationEdit->IsReady()) return;
  SetPhase(1);
  Open();
  f_formationEdit->Open(FormationEdit::GROUP_NUMBER_FORMATION_EDIT);
}

void HomeFormationEdit::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo == 0) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::STRATEGY_OPENED);
}

void HomeFormationEdit::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  f_formationEdit->Close(FormationEdit::GROUP_NUMBER_FORMATION_EDIT);
}

void HomeFormationEdit::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // An extended card takes the press for itself, whichever button it was, and only shrinks back.
  if (PlayerTeamCard& card = *Screens().playerTeamCard; card.GetDisplayMode() == TeamCard::DisplayMode::Extend)
    return card.ChangeDisplayMode(TeamCard::DisplayMode::Normal);
  if (!f_formationEdit->IsEnableMenu() || !f_formationEdit->CanExit() || f_formationEdit->GetNumChildMenus() > 0) return;
  // Ends a captain choice that is under way. Back then does no more than that, while a custom
  // button still switches the list.
  const bool choseCaptain = f_formationEdit->CancelLeader();
  const Mode mode = f_formationEdit->GetMode();
  if (button == Footer::Button::Custom) {
    const Mode wanted = MODES[static_cast<size_t>(buttonIndex)].mode;
    SetMode(wanted == mode ? Mode::None : wanted);
  } else if (button == Footer::Button::Back && !choseCaptain) {
    mode == Mode::None ? Save() : SetMode(Mode::None);
  }
}

void HomeFormationEdit::Save() {
  if (Work().network == nullptr) return Leave(0);
  // No input may come in while the request runs. The callback ignores the result, so the screen is
  // left after a failed save as well.
  DisableAllButton();
  f_formationEdit->DisableMenu();
  // Whatever this save cannot take along goes with the next.
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](auto&&...) { Leave(0); }));
}

void HomeFormationEdit::SetMode(Mode mode) {
  PlayerTeamCard& card = *Screens().playerTeamCard;
  // The card gives way when the first list opens and returns when the lists close. Going from
  // Coach to Tactics runs neither branch, as the card is closed already.
  if (mode == Mode::None) {
    card.Open();
    card.ShowCursor(false);
  } else if (f_formationEdit->GetMode() == Mode::None) {
    card.Close();
    card.HideCursor(false);
  }
  std::string_view title = "TEAM_SUBHEADER_FORMATION_EDIT";
  for (const ModeLook& look : MODES) {
    if (look.mode == mode) title = look.title;
    // Set for every button in the table, so the one lit before goes out. Mode::None matches no row
    // and keeps the default title.
    if (Work().footer) Work().footer->SetCustomButtonImage(look.mode == mode, look.button);
  }
  TakeBars(Data::GetText(title, true));
  f_formationEdit->SetPosition({0, mode == Mode::None ? HEIGHT : HEIGHT_OVER_LIST, 0});
  // Comes last, because the branch above still needs the mode from before.
  f_formationEdit->SetMode(mode);
}

}  // namespace Orvane

/*
 * Runs the page on which the player rearranges the own side during a match, built around an
 * embedded FormationEdit that holds the arrangement being edited. OnMenuSpriteSet creates the
 * editor and gives it a team, OnUpdate opens everything once the editor is ready, and from then on
 * the footer buttons drive the page. Back leads out through Save, which writes the decisions to
 * the shared Playing() work area and leaves the team on the pitch alone. The exit code tells the
 * parent whether a change was noted, while QuickClose leaves without saving.
 */
#include "match/hud/CharacterChange.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/TeamSetup.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "screens/team/FormationEdit.h"
#include "screens/team/Overrides.h"
#include "ui/Dialog.h"
#include "ui/FadeBase.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Mode = FormationEdit::Mode;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_team_position",
                           CUSTOM_BUTTONS = "MenuPrefabs/Systems/buttons_footer_game_formation",
                           PARTS_NAME_POSITION_FORMATION_EDIT = "sub_team_formation_edit";
constexpr int32_t BUTTON_INDEX_FORMATION = 0, BUTTON_INDEX_OVERRIDES = 1;

/// What tells that the formation stays as it is; empty where it may be changed.
std::string_view FormationRule() {
  // Comes first, so in a soccer battle its text is shown even if the formation is also prohibited.
  if (FormationEdit::IsSoccerBattle()) return "TEAM_SOCCERBATTLE_FOOTER_FORMATION";
  return Playing().game->IsProhibition(Define::Prohibition::FormationChange) ? "GAME_DIALOG_FORMATION_CHANGE_UNABLE" : "";
}

const TeamEntity& TeamOnPitch() { return *Playing().game->GetTeamParam(WorkArea::GetMyTeam())->teamEntity; }

}  // namespace

void CharacterChange::OnAwake() {
  SubScreen::OnAwake();
  SetName("CharacterChange");
  DisableBase();
  // Read once and kept for as long as the page lives, whereas FormationRule asks the game anew at
  // each use.
  f_isProhibition = Playing().game->IsProhibition(Define::Prohibition::CharacterChange);
  f_fadeBase = AddTask(MakeTask<FadeBase>(Define::RENDER_LAYER_SUBSCREEN, 700, true));
}

void CharacterChange::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, CUSTOM_BUTTONS}, this); }

void CharacterChange::OnMenuSpriteSet() {
  // The order matters: the editor takes its place from a part of this sprite, and SetTeam hands
  // the team on to the editor, so both have to exist before it runs.
  f_base = SetData(LAYOUT, 0, 1);
  f_base->SetDrawPriority(701);
  f_formationEdit = CreateChildMenu(AddTask(MakeTask<FormationEdit>(FormationEdit::Type::Game)), FORMATION_EDIT);
  f_formationEdit->SetPosition(f_base->GetPositionByAbsolute(PARTS_NAME_POSITION_FORMATION_EDIT));
  SetTeam(f_team != nullptr ? f_team : MakeTeam());
  // Set last, because OnUpdate uses the editor without a null check once this phase is reached.
  SetPhase(PHASE_LOAD);
}

void CharacterChange::SetTeam(std::shared_ptr<TeamEntity> team) {
  f_team = std::move(team);
  f_formationEdit->SetTeam(f_team);
}

std::shared_ptr<TeamEntity> CharacterChange::MakeTeam() const {
  const TeamEntity& onPitch = TeamOnPitch();
  auto team = std::make_shared<TeamEntity>(onPitch.teamNo);
  // Members decided earlier but not yet played out take precedence over those the page was opened
  // with.
  const MemberIDs& memberIDs = Playing().changedMyCharacterIDs ? *Playing().changedMyCharacterIDs : f_oldCharacterIDs;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) team->memberIDs[i] = memberIDs[static_cast<size_t>(i)];
  CopyTeamSetup(onPitch, *team);
  team->teamName = onPitch.teamName;
  team->formationID =
      Playing().changedFormationID != -1 ? Playing().changedFormationID : static_cast<int32_t>(onPitch.formationID);
  // Here -1 means that nothing new has been decided: with captain 12 on the pitch, -1 gives 12,
  // while a decided 15 gives 15. The formation follows the same rule.
  team->captainID = Playing().changedCaptainID != -1 ? Playing().changedCaptainID : static_cast<int32_t>(onPitch.captainID);
  return team;
}

void CharacterChange::OnUpdate() {
  SubScreen::OnUpdate();
  // It tells how members change places.
  const bool placing = f_formationEdit && f_formationEdit->GetPhase() != FormationEdit::PHASE_LEADER;
  // The exchange stores the new state and returns the last one, so the help part is switched only
  // when the state flips. As f_helpShown starts true, it is hidden at the first update in which no
  // placing goes on.
  if (f_base && std::exchange(f_helpShown, placing) != placing) f_base->SetShown(placing, "help");
  if (GetPhase() != PHASE_LOAD || !f_formationEdit->IsReady()) return;
  f_formationEdit->Open(FormationEdit::GROUP_NUMBER_FORMATION_EDIT);
  Open(0);
  Footer& footer = *Work().footer;
  footer.SetCustomButtonPrefab(CUSTOM_BUTTONS);
  footer.Open(Footer::Button::Back, 0, true, false);
  footer.Open(Footer::Button::Custom, 0, true, false);
  footer.Open(Footer::BaseType::Sub);
  SetPhase(PHASE_WAIT);
}

void CharacterChange::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  f_fadeBase->Show(FadeBase::TIME_RUN, FadeBase::Depth::Normal);
}

void CharacterChange::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  // Quick closing is offered from here until Back begins to save.
  f_canQuickClose = true;
  Notes().Set(MatchNotes::VariableType::ChangedMenuOpen);
  if (!FormationRule().empty()) InvalidateButtonOfFooter(true, Footer::Button::Custom, BUTTON_INDEX_FORMATION);
}

// Its buttons

void CharacterChange::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // The editor itself is one child menu, so a count above one means that a dialog or the override
  // page lies on top, and presses are ignored until it has gone.
  if (GetPhase() != PHASE_WAIT || !f_formationEdit->IsEnableMenu() || GetNumChildMenus() > 1) return;
  if (button == Footer::Button::Center) f_formationEdit->CancelLeader();
  if (button == Footer::Button::Back) return Back();
  if (button != Footer::Button::Custom) return;
  if (buttonIndex == BUTTON_INDEX_OVERRIDES) {
    const TeamParam& team = *Playing().game->GetTeamParam(WorkArea::GetMyTeam());
    CreateChildMenu(AddTask(MakeTask<OverrideDetail>(team, f_formationEdit->GetTeam())), OVERRIDES);
    return;
  }
  // A locked formation answers with the reason, and the mode stays as it is.
  if (const std::string_view rule = FormationRule(); !rule.empty()) return ShowDialog(PROHIBITION, rule);
  // Works as a toggle: from None it enters Formation, and from another mode it goes back to None.
  f_formationEdit->SetMode(f_formationEdit->GetMode() == Mode::None ? Mode::Formation : Mode::None);
}

// Each press undoes one layer: first a captain choice in progress, then forbidden changes, then an
// open edit mode. The page saves and closes only when none of these is left and the editor reports
// no error.
void CharacterChange::Back() {
  if (f_formationEdit->CancelLeader()) return;
  if (f_formationEdit->IsChanged() && f_isProhibition) return ShowDialog(PROHIBITION, "GAME_DIALOG_CHARACTER_CHANGE_UNABLE");
  if (f_formationEdit->GetMode() != Mode::None) return f_formationEdit->SetMode(Mode::None);
  if (f_formationEdit->CheckError()) return;
  // Withdrawn before saving, since QuickClose exits with the code for no change even if one had
  // just been stored.
  f_canQuickClose = false;
  // Has to precede Close, because OnClosed reads the f_changed that is worked out here.
  Save();
  DisableAllButton();
  Work().footer->Close();
  Close(0);
  SetPhase(PHASE_CLOSE);
}

void CharacterChange::Save() {
  const TeamEntity& onPitch = TeamOnPitch();
  const MemberIDs memberIDs = f_formationEdit->GetMemberIDs();
  const int32_t formationID = f_formationEdit->GetFormationID(), captainID = f_formationEdit->GetCaptainID();
  // Turns an unchanged choice into -1, the mark MakeTeam reads as undecided: with formation 3 on
  // the pitch, choosing 3 stores -1 and choosing 5 stores 5.
  const auto ifNew = [](int32_t ID, int32_t before) { return ID == before ? -1 : ID; };
  const bool changed = memberIDs != f_oldCharacterIDs;
  // An opponent may know of a change that is taken back here, and has to learn that everybody stays.
  if (changed || Playing().changedMyCharacterIDs) {
    Playing().oldMyCharacterIDs = f_oldCharacterIDs;
    Playing().changedMyCharacterIDs = memberIDs;
  }
  Playing().changedFormationID = ifNew(formationID, onPitch.formationID);
  Playing().changedCaptainID = ifNew(captainID, onPitch.captainID);
  // With the arrangement decided, GetUnfinishedTeam has nothing left to hand on.
  f_team = nullptr;
  f_changed = changed || Playing().changedFormationID != -1 || Playing().changedCaptainID != -1;
}

// Its end

void CharacterChange::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  f_fadeBase->Hide(FadeBase::TIME_RUN);
  f_formationEdit->Close(FormationEdit::GROUP_NUMBER_FORMATION_EDIT);
}

void CharacterChange::OnClosed(int32_t) {
  // Without a change the page exits at once. Otherwise the exit waits for the notice, and
  // OnChildMenuExited gives the code for a change.
  if (!f_changed) return Exit(EXIT_CODE_BACK);
  ShowDialog(NOTICE, FormationEdit::IsSoccerBattle() ? "GAME_DIALOG_CHARACTER_CHANGE_NOTICE_SOCCER_BATTLE"
                                                     : "GAME_DIALOG_CHARACTER_CHANGE_NOTICE");
}

void CharacterChange::ShowDialog(ChildMenu childMenu, std::string_view textName) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(textName, true))), childMenu);
}

void CharacterChange::OnChildMenuExited(int32_t childMenuNo) {
  if (childMenuNo == NOTICE) return Exit(EXIT_CODE_CHANGED);
  // What may not be is taken back.
  if (childMenuNo == PROHIBITION && f_isProhibition) SetTeam(MakeTeam());
}

// Skips Save and leaves f_team set, so the owner can fetch the unfinished arrangement and pass it
// to the next page.
void CharacterChange::QuickClose() {
  DisableAllButton();
  Work().footer->Close();
  Exit(EXIT_CODE_BACK);
}

}  // namespace Orvane

#include "screens/team/HomeFormationEdit.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ServerSaveData.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view BACKGROUND = "MenuPrefabs/Subs/sub_common_background_0", CUSTOM_BUTTONS = "MenuPrefabs/Systems/buttons_footer_team_formation";
constexpr int32_t CHILD_MENU_EDIT = 0;
/// The pitch, below the card and above an open list.
constexpr float HEIGHT = -98, HEIGHT_OVER_LIST = 218;

}  // namespace

void HomeFormationEdit::OnAwake() {
  SubScreen::OnAwake();
  SetName("HomeFormationEdit");
  SetPlayGuide(Define::URLType::PlayGuide_TeamFormationEdit);
  DisableBase();
  SetFooterButtons({Footer::Button::Back, Footer::Button::Custom});
}

void HomeFormationEdit::OnLoad() { resourceLoader()->LoadRsPrefab({BACKGROUND, CUSTOM_BUTTONS}, this); }

void HomeFormationEdit::OnMenuSpriteSet() {
  SetData(BACKGROUND, 0, Define::CONTROL_MASK_UI)->SetDrawPriority(5);
  if (Work().footer) Work().footer->SetCustomButtonPrefab(CUSTOM_BUTTONS);
  f_formationEdit = CreateChildMenu(AddTask(MakeTask<FormationEdit>(FormationEdit::Type::Home)), CHILD_MENU_EDIT);
  f_formationEdit->SetPosition({0, HEIGHT, 0});
  f_formationEdit->SetChangedCallback(FormationEdit::ChangedCallback::Weak(this, [] { Work().playerTeamCard->UpdateContent(); }));
  ShowTeam();
}

void HomeFormationEdit::ShowTeam() {
  const auto* team = Work().serverSaveData->teamDictionary.Find(Work().playerTeamCard->GetCurrentTeamNo());
  if (team == nullptr || f_formationEdit == nullptr) return;
  // Members stand in the order in which they are written.
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM_MAIN; ++i) (*team)->fieldPositionIndexs[i] = i;
  f_formationEdit->SetTeam(*team);
}

void HomeFormationEdit::OnUpdate() {
  SubScreen::OnUpdate();
  if (GetPhase() != 0 || f_formationEdit == nullptr || !f_formationEdit->IsReady()) return;
  SetPhase(1);
  Open();
  f_formationEdit->Open(FormationEdit::GROUP_NUMBER_FORMATION_EDIT);
}

void HomeFormationEdit::OnOpen(int32_t groupNo) {
  if (Work().homeFooter) Work().homeFooter->Close();
  SubScreen::OnOpen(groupNo);
  if (Work().header) Work().header->OpenSub(Data::GetText("TEAM_SUBHEADER_FORMATION_EDIT", true));
}

void HomeFormationEdit::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  f_formationEdit->Close(FormationEdit::GROUP_NUMBER_FORMATION_EDIT);
  if (Work().header) Work().header->CloseSub();
}

void HomeFormationEdit::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  constexpr Mode MODES[] = {Mode::Coach, Mode::Tactics, Mode::Manager, Mode::Formation};
  if (!f_formationEdit->IsEnableMenu() || !f_formationEdit->CanExit()) return;
  const Mode mode = f_formationEdit->GetMode();
  if (button == Footer::Button::Custom) SetMode(MODES[buttonIndex] == mode ? Mode::None : MODES[buttonIndex]);
  else if (button == Footer::Button::Back) mode == Mode::None ? Leave(0) : SetMode(Mode::None);
}

void HomeFormationEdit::SetMode(Mode mode) {
  PlayerTeamCard& card = *Work().playerTeamCard;
  if (mode == Mode::None) {
    card.Open();
    card.ShowCursor(false);
  } else if (f_formationEdit->GetMode() == Mode::None) {
    card.Close();
    card.HideCursor(false);
  }
  f_formationEdit->SetPosition({0, mode == Mode::None ? HEIGHT : HEIGHT_OVER_LIST, 0});
  f_formationEdit->SetMode(mode);
}

}  // namespace Orvane

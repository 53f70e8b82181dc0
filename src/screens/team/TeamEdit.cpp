#include "screens/team/TeamEdit.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "match/play/TeamParam.h"
#include "player/BoardRules.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "repository/PlayerData.h"
#include "screens/equipment/TeamEquipment.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/powerup/PowerUpBoardMenu.h"
#include "screens/team/CharacterDetail.h"
#include "screens/team/CharacterShelf.h"
#include "screens/team/HomeFormationEdit.h"
#include "screens/team/PlayerTeamCard.h"

namespace Orvane {

using engine::Vector2;
using engine::Vector3;

namespace {

constexpr std::string_view BACKGROUND = "MenuPrefabs/Subs/sub_common_background_0";
constexpr int32_t CHILD_MENU_SHELF = 0, CHILD_MENU_DETAIL = 1, CHILD_MENU_FORMATION = 2, CHILD_MENU_EQUIPMENT = 3, CHILD_MENU_LOCKED = 4, CHILD_MENU_POWERUPBOARD = 8;
/// Where the card lies, and where it does below the title of the formation.
constexpr Vector2 CARD_POSITION{0, 62}, CARD_POSITION_FORMATION{0, 50.5F};
/// Ticks after which a resting finger takes a figure up.
constexpr int32_t GRAB_TIME = 5;
constexpr int32_t DRAW_PRIORITY_SELECTED_FIGURE = 1550, SCALE_TIME = 5;
const Vector3 CARRIED{1.4f, 1.4f, 1};
/// The finger holds the figure in its middle.
constexpr float FIGURE_HEIGHT = 70;
/// A flick down throws a member out.
constexpr float FLICK_WIDTH = 30, FLICK_HEIGHT = 30;

int32_t PlaceOf(const TeamEntity& team, int32_t characterID) {
  const auto found = std::ranges::find(team.memberIDs, characterID);
  return found == team.memberIDs.end() ? -1 : static_cast<int32_t>(found - team.memberIDs.begin());
}

}  // namespace

void RepairCaptain(TeamEntity& team) {
  const int32_t place = team.captainID == -1 ? -1 : PlaceOf(team, team.captainID);
  if (place != -1 && place < Define::TEAM_MEMBER_NUM_MAIN) return;
  const auto first = std::ranges::find_if(team.memberIDs, [](int32_t ID) { return ID != -1; });
  team.captainID = first != team.memberIDs.end() ? first->value() : -1;
}

// Life

void TeamEdit::OnAwake() {
  BackSubScreen::OnAwake();
  SetName("TeamEdit");
  DisableBase();
  Work().teamEdit = this;
  Work().powerupBoardReleased = ArePowerUpBoardsReleased();
  SetUpCard();
  f_characterShelf = CreateChildMenu(AddTask(MakeTask<CharacterShelf>(CharacterShelf::Mode::TeamEdit)), CHILD_MENU_SHELF);
  f_characterShelf->SetCharacterData();
  f_characterShelf->SetDrawPriority(4);
  f_characterShelf->SetSortEvent(CharacterShelf::SortEvent::Weak(this, [this](const CharacterSort&) { f_card->GetTeamEntity()->ResetTeamCorrection(); }));
}

void TeamEdit::SetUpCard() {
  f_card = CreatePlayerTeamCard(Work().serverSaveData->GetSelectedTeamNo(), MenuType::SubScreen);
  f_card->SetPositionByRatio(CARD_POSITION);
  f_card->SetDrawPriority(10);
  f_card->DisableEmptyTeamSkip();
  f_card->DisableCharacterDetail();
  f_card->EnableExtendContent();
  f_card->EnableNameChange();
  f_card->ShowOverrideBalloon(true);
  f_card->ShowCursor(true);
  const auto hear = [this](auto f) { return TeamCard::Callback::Weak(this, f); };
  f_card->SetExtendOpenCallback(hear([this] { SetSurface(false); }));
  f_card->SetExtendCloseCallback(hear([this] { SetSurface(true); }));
  f_card->SetMoveOutStartCallback(hear([this] {
    f_teamMoving = true;
    ReleaseFigure();
  }));
  f_card->SetMoveInEndedCallback(hear([this] {
    f_teamMoving = false;
    WorkArea::SelectTeam(f_card->GetCurrentTeamNo());
    ShowTeam();
    if (f_formationEdit != nullptr) f_formationEdit->ShowTeam();
  }));
}

void TeamEdit::OnLoad() { resourceLoader()->LoadRsPrefab({BACKGROUND, FigureThumbnail::FigurePrefab}, this); }

void TeamEdit::OnMenuSpriteSet() {
  SetData(BACKGROUND, 0, Define::CONTROL_MASK_UI)->SetDrawPriority(0);
  f_selectedFigureSprite = AddTask(MakeTask<FigureThumbnail>(FigureThumbnail::Look()));
  f_selectedFigureSprite->SetDrawPriority(DRAW_PRIORITY_SELECTED_FIGURE);
  f_selectedFigureSprite->SetRenderLayer(GetDefaultRenderLayer(MenuType::SubScreen));
  f_selectedFigureSprite->SetScale(CARRIED);
  f_selectedFigureSprite->DisableHit();
  f_selectedFigureSprite->Hide();
  f_card->Open();
  Open();
}

void TeamEdit::OnOpen(int32_t groupNo) {
  BackSubScreen::OnOpen(groupNo);
  if (Header* header = Work().header) header->CloseSub();
  Footer* footer = Work().footer;
  HomeFooter* homeFooter = Work().homeFooter;
  const bool interrupted = Work().interruptedStageID != -1;
  if (footer != nullptr) interrupted ? footer->Open(Footer::Button::Back) : footer->Close();
  if (homeFooter != nullptr) interrupted ? homeFooter->Close() : homeFooter->Open();
}

void TeamEdit::OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button == Footer::Button::Back && Work().interruptedStageID != -1 && Work().home != nullptr) Work().home->OpenPrevScene();
}

void TeamEdit::OnDestroy() {
  BackSubScreen::OnDestroy();
  if (f_card != nullptr) f_card->Close();
}

void TeamEdit::EnableAllButton() {
  if (Work().homeFooter != nullptr) Work().homeFooter->EnableButton();
  if (Work().header != nullptr) Work().header->EnableButton(Header::Button::Num);
  f_card->EnableButton();
  f_characterShelf->EnableOperation();
}
void TeamEdit::DisableAllButton(bool) {
  if (Work().homeFooter != nullptr) Work().homeFooter->DisableButton();
  if (Work().header != nullptr) Work().header->DisableButton(Header::Button::Num);
  f_card->DisableButton();
  f_characterShelf->DisableOperation();
}

void TeamEdit::OnUpdate() {
  BackSubScreen::OnUpdate();
  if (!f_ready && f_characterShelf->IsShelfEnable() && IsOpened()) {
    f_ready = true;
    Refresh();
    ShowTeam();
  }
  if (f_powerUpBoardMenu != nullptr && f_powerUpBoardMenu->IsReady() && f_shown) SetShown(false);
  if (!f_ready || !f_teamCardSurface || f_teamMoving || f_formationEdit != nullptr || f_teamEquipment != nullptr || f_powerUpBoardMenu != nullptr) return;
  if (f_characterShelf->IsButtonDecidedEnd("button_plan")) return OpenFormationEdit();
  if (f_characterShelf->IsButtonDecidedEnd("button_equipment")) return OpenEquipment();
  if (f_characterShelf->IsButtonDecidedEnd("button_powerupboard")) return OpenPowerUpBoard();
  if (f_characterShelf->IsButtonDecidedEnd("button_strongest")) SetStrongestTeam();
  if (CanMenuTouch()) UpdateTouch();
}

// The team

void TeamEdit::Save() {
  TeamEntity& team = *f_card->GetTeamEntity();
  ServerSaveData& player = *Work().serverSaveData;
  if (player.GetSelectedTeamNo() != team.teamNo) WorkArea::SelectTeam(team.teamNo);
  RepairCaptain(team);
  if (Work().network == nullptr) return;
  Work().network->playerData().Update(player.teamDictionary);
  Work().network->playerData().Update(player.characterDictionary);
}

void TeamEdit::Refresh() { f_characterShelf->Refresh(Work().localSaveData->sort, Work().localSaveData->specialMoveSort, true); }

void TeamEdit::ShowTeam() {
  f_card->UpdateContent();
  f_characterShelf->ResetSelectedMemberIDList();
  for (const int32_t ID : f_card->GetTeamEntity()->memberIDs)
    if (ID != -1) f_characterShelf->AddSelectedMemberID(ID);
  f_characterShelf->UpdateFigureColors(-1);
}

void TeamEdit::ShowGrowth() {
  f_characterShelf->RefreshFigureParameters(false);
  ShowTeam();
}

void TeamEdit::SetSurface(bool front) {
  f_teamCardSurface = front;
  front ? f_card->DisableCharacterDetail() : f_card->EnableCharacterDetail();
  front ? f_characterShelf->EnableHitTest() : f_characterShelf->DisableHitTest();
  front ? f_characterShelf->EnableOperation() : f_characterShelf->DisableOperation();
}

void TeamEdit::SetStrongestTeam() {
  TeamEntity& team = *f_card->GetTeamEntity();
  team.ResetTeamCorrection();
  for (TrackedInt& member : team.memberIDs) member = -1;
  struct Candidate {
    const CharacterInfo* info;
    int32_t power;
  };
  std::vector<Candidate> candidates;
  for (const auto& entry : f_characterShelf->GetCharacterSortInfoList()) {
    entry->characterSaveData->ResetTeamCorrection();
    candidates.push_back({entry->characterInfo, TeamParam::CalcCharacterPower(entry->characterSaveData.get(), true, TeamParam::CharacterPowerCalcType::ExcludeTeamCorrection)});
  }
  int32_t strongest = 0;
  // For a position, or for any.
  const auto fill = [&](int32_t memberNo, std::optional<Define::FieldPosition> position) {
    const Candidate* best = nullptr;
    for (const Candidate& candidate : candidates)
      if (candidate.power > (best != nullptr ? best->power : 0) && (!position || candidate.info->fieldPosition == *position) && PlaceOf(team, candidate.info->ID) == -1) best = &candidate;
    if (best == nullptr) return;
    team.memberIDs[memberNo] = best->info->ID;
    if (memberNo == Define::TEAM_MEMBER_NUM_MAIN || best->power <= strongest) return;
    strongest = best->power;
    team.captainID = best->info->ID;
  };
  const FormationPositionInfo* formation = Data::GetFormationPositionInfo(team.formationID);
  for (int32_t no = 0; formation != nullptr && no < Define::TEAM_MEMBER_NUM_MAIN; ++no) fill(no, formation->GetFieldPosition(no));
  for (int32_t no = 0; no < Define::TEAM_MEMBER_NUM; ++no)
    if (team.memberIDs[no] == -1) fill(no, std::nullopt);
  RepairCaptain(team);
  SOUND::SE().PLAY(Define::SE::Set);
  ShowTeam();
}

void TeamEdit::Put(int32_t memberNo, int32_t characterID, int32_t from) {
  TeamEntity& team = *f_card->GetTeamEntity();
  team.ResetTeamCorrection();
  const int32_t before = team.memberIDs[memberNo];
  const auto onField = [](int32_t place) { return place != -1 && place < Define::TEAM_MEMBER_NUM_MAIN; };
  team.memberIDs[memberNo] = characterID;
  if (from != -1) team.memberIDs[from] = before;
  // Everybody keeps the place on the pitch.
  if (onField(memberNo) && onField(from)) {
    const int32_t index = team.fieldPositionIndexs[memberNo];
    team.fieldPositionIndexs[memberNo] = team.fieldPositionIndexs[from].value();
    team.fieldPositionIndexs[from] = index;
  }
  if (from == -1 && onField(memberNo) && before != -1 && before == team.captainID) team.captainID = characterID;
  RepairCaptain(team);
  SOUND::SE().PLAY(463204100);
}

void TeamEdit::Remove(int32_t memberNo) {
  TeamEntity& team = *f_card->GetTeamEntity();
  team.ResetTeamCorrection();
  team.memberIDs[memberNo] = -1;
  RepairCaptain(team);
  SOUND::SE().PLAY(Define::SE::Cancel);
}

// A finger that rests takes a figure up; one that moves at once scrolls the shelf, or turns the pages of the card.

void TeamEdit::UpdateTouch() {
  using Status = TouchPanel::TouchStatus;
  const TouchPanel& panel = *input()->touchPanel();
  const Vector3 position = panel.GetTouchPosition(TouchPanel::PositionType::View);
  switch (panel.GetTouchStatus()) {
    case Status::None: return;
    case Status::Began:
      ReleaseFigure();
      f_touch.began = position;
      return;
    case Status::Moved:
    case Status::Stationary:
      if (f_touch.characterID == -1) FindTouched();
      if (f_touch.edit) return MoveFigure(position);
      if (f_touch.givenUp) return;
      if (++f_touch.counter < GRAB_TIME) f_touch.givenUp = (position - f_touch.began).Length() > static_cast<float>(graphic()->GetDragThreshold());
      else if (f_touch.characterID != -1 && !f_touch.selected) GrabFigure();
      return;
    default: Drop(position);
  }
}

void TeamEdit::FindTouched() {
  f_touch.memberNo = f_card->GetTouchingMemberNo();
  if (f_touch.memberNo != -1) f_touch.characterID = f_card->GetTeamEntity()->memberIDs[f_touch.memberNo];
  else if (f_characterShelf->HitTest()) f_touch.characterID = f_characterShelf->GetHitCharacterID();
  f_touch.selected = f_touch.memberNo == -1 && f_touch.characterID != -1 && f_characterShelf->IsSelectedCharacter();
}

void TeamEdit::GrabFigure() {
  const std::shared_ptr<CharacterEntity> character = Work().serverSaveData->GetCharacterEntity(f_touch.characterID);
  if (character == nullptr) return;
  f_touch.edit = true;
  if (f_touch.memberNo != -1) f_card->SetColor(TeamCard::ColorType::Selected, f_touch.memberNo);
  f_characterShelf->DisableScroll();
  f_characterShelf->UpdateFigureColors(f_touch.characterID);
  f_card->HideCursor(true);
  f_card->ChangeHitSize(TeamCard::HitSize::Wide);
  f_selectedFigureSprite->ChangeCharacter(FigureThumbnail::Look::Of(*character), FigureThumbnail::Animation::Wait, FigureThumbnail::TextureSize::Small, false);
  f_selectedFigureSprite->Show();
  SOUND::SE().PLAY(Define::SE::Touches);
}

void TeamEdit::MoveFigure(const Vector3& position) {
  f_selectedFigureSprite->SetPosition({position.x, position.y - FIGURE_HEIGHT, 0});
  const int32_t over = f_card->GetTouchingMemberNo();
  if (over == f_teamOverIndex) return;
  if (f_teamOverIndex != -1) f_card->SetColor(TeamCard::ColorType::NoHit, f_teamOverIndex);
  f_teamOverIndex = over;
  f_selectedFigureSprite->MoveScale(over != -1 ? Vector3::One() : CARRIED, SCALE_TIME);
  if (over == -1) return;
  f_card->SetColor(TeamCard::ColorType::Hit, over);
  SOUND::SE().PLAY(Define::SE::Select);
}

void TeamEdit::Drop(const Vector3& position) {
  const Touch touch = f_touch;
  const int32_t over = f_teamOverIndex;
  const TeamEntity& team = *f_card->GetTeamEntity();
  const Vector3 way = position - touch.began;
  const bool flicked = touch.givenUp && std::abs(way.x) < FLICK_WIDTH && way.y < -FLICK_HEIGHT && Work().tutorialFinished;
  if (touch.edit && over != -1) {
    if (over != touch.memberNo) Put(over, touch.characterID, touch.memberNo);
  } else if (touch.edit && touch.memberNo != -1) {
    // Somebody on the shelf takes the place; a member there changes places.
    const Vector3 point = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen);
    const int32_t other = f_characterShelf->HitTest(Vector2(point.x, point.y)) ? f_characterShelf->GetHitCharacterID() : -1;
    if (other == -1) Remove(touch.memberNo);
    else if (other != touch.characterID) Put(touch.memberNo, other, PlaceOf(team, other));
  } else if (flicked && touch.memberNo != -1 && touch.characterID != -1) {
    Remove(touch.memberNo);
  }
  ReleaseFigure();
  if (touch.edit || flicked) ShowTeam();
  else if (!touch.givenUp && touch.counter < GRAB_TIME && touch.characterID != -1) OpenDetail(touch);
}

void TeamEdit::OpenDetail(const Touch& touch) {
  if (touch.memberNo != -1) return f_card->OpenCharacterDetail(touch.memberNo);
  CharacterDetail::CharacterEntities characters;
  size_t index = 0;
  for (const auto& entry : f_characterShelf->GetCharacterSortInfoList()) {
    if (entry->characterInfo->ID == touch.characterID) index = characters.size();
    characters.push_back(entry->characterSaveData);
  }
  SOUND::SE().PLAY(Define::SE::Dialog);
  CreateChildMenu(AddTask(MakeTask<CharacterDetail>(std::move(characters), index)), CHILD_MENU_DETAIL);
}

void TeamEdit::ShareCard() {
  ReleaseFigure();
  f_card->DisableExtendContent();
  f_characterShelf->DisableHitTest();
  f_characterShelf->DisableOperation();
}

void TeamEdit::OpenFormationEdit() {
  ShareCard();
  f_card->SetPositionByRatio(CARD_POSITION_FORMATION);
  f_formationEdit = CreateChildMenu(AddTask(MakeTask<HomeFormationEdit>()), CHILD_MENU_FORMATION);
}

bool TeamEdit::CheckReleased(bool released, std::string_view lockText) {
  if (!released) CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(lockText, true))), CHILD_MENU_LOCKED);
  return released;
}

void TeamEdit::OpenEquipment() {
  if (!CheckReleased(Work().equipmentReleased, "LOCK_TEXT_EQUIPMENT")) return;
  ShareCard();
  Save();
  f_teamEquipment = CreateChildMenu(AddTask(MakeTask<TeamEquipment>()), CHILD_MENU_EQUIPMENT);
}

void TeamEdit::OpenPowerUpBoard() {
  ReleaseFigure();
  if (!CheckReleased(Work().powerupBoardReleased, "LOCK_TEXT_POWERUPBOARD")) return;
  Save();
  DisableAllButton();
  f_characterShelf->DisableHitTest();
  f_powerUpBoardMenu = CreateChildMenu(AddTask(MakeTask<PowerUpBoardMenu>()), CHILD_MENU_POWERUPBOARD);
}

void TeamEdit::SetShown(bool shown) {
  f_shown = shown;
  if (!shown) {
    Hide();
    f_characterShelf->HideAll();
    return f_card->Hide();
  }
  Show();
  f_characterShelf->ShowAll();
  // The player may have turned to another team.
  SetUpCard();
  f_card->Show();
  f_card->Open();
  Refresh();
  ShowTeam();
}

void TeamEdit::OnChildMenuExited(int32_t childMenuNo) {
  if (childMenuNo == CHILD_MENU_POWERUPBOARD) {
    SetShown(true);
    f_characterShelf->EnableHitTest();
    if (Work().homeFooter != nullptr) Work().homeFooter->Open();
    EnableAllButton();
  }
  if (childMenuNo == CHILD_MENU_FORMATION || childMenuNo == CHILD_MENU_EQUIPMENT) {
    f_card->DisableCharacterDetail();
    f_card->EnableExtendContent();
    f_card->SetPositionByRatio(CARD_POSITION);
    f_characterShelf->EnableHitTest();
    f_characterShelf->EnableOperation();
    if (Work().homeFooter != nullptr) Work().homeFooter->Open();
    ShowTeam();
  }
  if (childMenuNo == CHILD_MENU_DETAIL) f_characterShelf->RefreshFigureParameters(false);
}

void TeamEdit::ReleaseFigure() {
  if (f_touch.edit) {
    f_selectedFigureSprite->Hide();
    f_characterShelf->EnableScroll();
    f_card->ChangeHitSize(TeamCard::HitSize::Normal);
    f_card->ShowCursor(true);
    for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; ++member) {
      f_card->SetColor(TeamCard::ColorType::NoHit, member);
      f_card->SetColor(TeamCard::ColorType::Default, member);
    }
  }
  f_touch = {};
  f_teamOverIndex = -1;
}

}  // namespace Orvane

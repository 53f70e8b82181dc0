/*
 * Runs the screen on which teams are put together from a shelf of characters and a team card. Once
 * shelf and screen are ready, OnUpdate looks at the shelf's buttons and then passes the touch to
 * UpdateTouch, which leads through FindTouched, GrabFigure and MoveFigure to Drop. Drop changes
 * the team through Put and Remove, then lets ShowTeam bring card and shelf up to date. f_touch is
 * the running gesture, f_selected the copy of it that opened the balloon. While f_transition names
 * a destination, OnUpdate takes no input; SetEditMode clears it again.
 */
#include "screens/team/TeamEdit.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "player/BoardRules.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "player/strength/StrongestTeam.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/team/BalloonMenu.h"
#include "screens/team/CharacterShelf.h"
#include "screens/team/PlayerTeamCard.h"
#include "screens/team/TeamOverEffect.h"
#include "script/story/StoryPlayer.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Screens.h"

namespace Orvane {

using engine::Vector2;
using engine::Vector3;

namespace {

constexpr std::string_view BACKGROUND = "MenuPrefabs/Subs/sub_common_background_0";
/// Ticks after which a resting finger takes a figure up.
constexpr int32_t GRAB_TIME = 5;
constexpr int32_t DRAW_PRIORITY_SELECTED_FIGURE = 1550, DRAW_PRIORITY_OVER = 100, SCALE_TIME = 5;
const Vector3 CARRIED{1.4f, 1.4f, 1};
/// The finger holds the figure in its middle.
constexpr float FIGURE_HEIGHT = 70;
/// A flick down throws a member out.
constexpr float FLICK_WIDTH = 30, FLICK_HEIGHT = 30;
/// How far the balloon hangs below a member's picture, so that it keeps away from the header, and below the shelf's headline.
constexpr float MEMBER_DISTANCE = 106, HEADLINE_DISTANCE = 20;

// Empty places hold -1, so asking for -1 would find the first empty place instead of failing.
// Callers have to rule that out first.
int32_t PlaceOf(const TeamEntity& team, int32_t characterID) {
  const auto found = std::ranges::find(team.memberIDs, characterID);
  return found == team.memberIDs.end() ? -1 : static_cast<int32_t>(found - team.memberIDs.begin());
}

}  // namespace

// A captain on one of the main places stays. Otherwise the first occupied place takes over, which
// can be on the bench if nobody is on the pitch; an empty team gets -1. With members {-1, 7, 9}
// and a captain who is gone, 7 becomes captain.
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
  // Whoever prepares for a match goes back to it.
  Choices().interruptedStageID != -1 ? SetFooterButtons({Footer::Button::Back}) : ShareBars();
  Screens().teamEdit = this;
  Flags().powerupBoardReleased = ArePowerUpBoardsReleased();
  // The card is borrowed from Screens() and not made here, so it has to exist before this screen
  // awakes: the methods below use it without asking.
  f_card = Screens().playerTeamCard;
  f_characterShelf = CreateChildMenu(AddTask(MakeTask<CharacterShelf>(CharacterShelf::Mode::TeamEdit)), CHILD_MENU_SHELF);
  f_characterShelf->SetCharacterData();
  f_characterShelf->SetDrawPriority(4);
  f_characterShelf->SetSortEvent(
      CharacterShelf::SortEvent::Weak(this, [this](const CharacterSort&) { f_card->GetTeamEntity()->ResetTeamCorrection(); }));
  f_balloonMenu = CreateChildMenu(AddTask(MakeTask<BalloonMenu>()), CHILD_MENU_BALLOON);
}

void TeamEdit::OnLoad() {
  resourceLoader()->LoadRsPrefab({BACKGROUND, FigureThumbnail::FigurePrefab, TeamOverEffect::LAYOUT}, this);
}

void TeamEdit::OnMenuSpriteSet() {
  MenuSprite& ground = *SetData(BACKGROUND, 0, Define::CONTROL_MASK_UI);
  ground.SetDrawPriority(0);
  ground.SetScenery();
  f_selectedFigureSprite = AddTask(MakeTask<FigureThumbnail>(FigureThumbnail::Look()));
  f_selectedFigureSprite->SetDrawPriority(DRAW_PRIORITY_SELECTED_FIGURE);
  f_selectedFigureSprite->SetRenderLayer(GetDefaultRenderLayer(MenuType::SubScreen));
  f_selectedFigureSprite->SetScale(CARRIED);
  f_selectedFigureSprite->DisableHit();
  f_selectedFigureSprite->Hide();
  f_card->Open();
  Open();
}

void TeamEdit::EnableAllButton() {
  if (Work().homeFooter != nullptr) Work().homeFooter->EnableButton();
  SetHeaderAnswers(true);
  f_card->EnableButton();
  f_characterShelf->EnableOperation();
}
void TeamEdit::DisableAllButton(bool) {
  if (Work().homeFooter != nullptr) Work().homeFooter->DisableButton();
  SetHeaderAnswers(false);
  f_card->DisableButton();
  f_characterShelf->DisableOperation();
}

void TeamEdit::OnUpdate() {
  BackSubScreen::OnUpdate();
  // Happens once, in the first tick in which the shelf can be used and the screen is open. Until
  // then IsBusy stays true, and neither buttons nor touches are looked at.
  if (!f_ready && f_characterShelf->IsShelfEnable() && IsOpened()) {
    f_ready = true;
    Refresh();
    ShowTeam();
    TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_OPENED);
    TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::TEAM_CHARACTER_SET);
  }
  if (!f_ready || !f_teamCardSurface || f_teamMoving || f_transition != Transition::None) return;
  FollowFigure();
  if (f_characterShelf->IsButtonDecidedEnd("button_plan")) GoTo(Transition::Formation);
  else if (f_characterShelf->IsButtonDecidedEnd("button_equipment"))
    GoIfReleased(Transition::Equipment, Flags().equipmentReleased, "LOCK_TEXT_EQUIPMENT");
  else if (f_characterShelf->IsButtonDecidedEnd("button_powerupboard"))
    GoIfReleased(Transition::PowerUpBoard, Flags().powerupBoardReleased, "LOCK_TEXT_POWERUPBOARD");
  else if (f_characterShelf->IsButtonDecidedEnd("button_strongest")) SetStrongestTeam();
  // A button may have called GoTo in this very tick. The same touch must not take up a figure
  // again after that.
  if (f_transition != Transition::None) return;
  // Whoever is in the player's hand when something comes over the team goes back.
  CanMenuTouch() ? UpdateTouch() : ReleaseFigure();
}

// Where the player goes from here

void TeamEdit::GoTo(Transition transition) {
  // The figure is let go first, because ReleaseFigure switches the shelf's scrolling on again; the
  // shelf is shut after that. SetEditMode is the way back.
  ReleaseFigure();
  HideMenu();
  if (!f_teamCardSurface) f_card->ChangeDisplayMode(TeamCard::DisplayMode::Normal);
  f_characterShelf->DisableHitTest();
  f_characterShelf->DisableOperation();
  f_transition = transition;
}

void TeamEdit::GoIfReleased(Transition transition, bool released, std::string_view lockText) {
  if (released) return GoTo(transition);
  HideMenu();
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(lockText, true))), CHILD_MENU_LOCKED)
      ->SetOpenSound(Define::SE::Information);
}

void TeamEdit::SetEditMode() {
  f_transition = Transition::None;
  EnableGrabTeamCard();
  f_characterShelf->EnableHitTest();
  f_characterShelf->EnableOperation();
  f_characterShelf->RefreshFigureParameters(false);
  ShowTeam();
}

CharacterSortInfoList TeamEdit::GetCharacterAllInfoList() const {
  return f_selected.memberNo == -1 ? f_characterShelf->GetCharacterSortInfoList() : GetTeamMembers(*f_card->GetTeamEntity());
}

int32_t TeamEdit::GetSelectedTeamNo() const { return f_selected.memberNo == -1 ? -1 : f_card->GetCurrentTeamNo(); }

void TeamEdit::SetShown(bool shown) {
  // A repeated call with the same value ends here, so the card is not opened twice and the shelf
  // not refreshed for nothing.
  if (std::exchange(f_shown, shown) == shown) return;
  ShowLayouts(shown);
  if (shown) f_card->Open();
}

void TeamEdit::ShowLayouts(bool shown) {
  if (!shown) {
    Hide();
    f_characterShelf->HideAll();
    return f_card->Hide();
  }
  Show();
  f_characterShelf->ShowAll();
  f_card->Show();
  // Makes up for what happened while the screen was hidden: ShowGrowth and OnSignal skip their
  // refresh then.
  Refresh();
}

void TeamEdit::OnSignal(int32_t signalCode) {
  BackSubScreen::OnSignal(signalCode);
  // Shops have characters, too.
  if (f_ready && f_shown && signalCode == Define::SIGNAL_SHOP_END) Refresh();
}

// The touch remembers a place by its number. After the page has turned, that number would mean a
// place in another team, so the hand is emptied before.
void TeamEdit::PageMoveOutStartCallback() {
  f_teamMoving = true;
  ReleaseFigure();
  HideMenu();
}

void TeamEdit::PageMoveInEndedCallback() {
  f_teamMoving = false;
  WorkArea::SelectTeam(f_card->GetCurrentTeamNo());
  ShowTeam();
}

// The balloon

void TeamEdit::ShowMenu(const Touch& touch) {
  const std::shared_ptr<CharacterEntity> character = Work().serverSaveData->GetCharacterEntity(touch.characterID);
  if (character == nullptr) return;
  // Kept after the balloon closes, too: PlayCharacterScript and the screens reached from here
  // still ask for this character.
  f_selected = touch;
  SOUND::SE().PLAY(Define::SE::Touches);
  if (touch.memberNo == -1) f_characterShelf->MoveCenter();
  f_balloonMenu->SetNotice(character->CanEvolution());
  f_balloonMenu->Open(character->info()->scriptID > 0 ? BalloonMenu::BalloonType::WithMiniStory
                                                      : BalloonMenu::BalloonType::WithoutUse);
  FollowFigure();
}

void TeamEdit::HideMenu() {
  if (IsMenuOpen()) f_balloonMenu->Close();
}

bool TeamEdit::StepBack() {
  const bool extended = f_card->GetDisplayMode() == TeamCard::DisplayMode::Extend;
  if (!IsInFront() || (!IsMenuOpen() && !extended)) return false;
  HideMenu();
  if (extended) f_card->ChangeDisplayMode(TeamCard::DisplayMode::Normal);
  return true;
}

bool TeamEdit::IsMenuOpen() const { return f_balloonMenu->IsOpened() || f_balloonMenu->IsOpening(); }

void TeamEdit::FollowFigure() {
  if (!IsMenuOpen()) return;
  if (f_selected.memberNo != -1)
    return f_balloonMenu->SetPosition(f_card->GetMemberPosition(f_selected.memberNo, "texture") - Vector3(0, MEMBER_DISTANCE, 0));
  const Vector3 position = f_characterShelf->GetPositionOfCharacter(f_selected.characterID);
  // The balloon moves before its nozzle is measured, since the nozzle moves with it. A zero
  // position means that the shelf has no place for the figure. With the headline at 50, a nozzle
  // above 30 closes the balloon.
  if (position != Vector3()) f_balloonMenu->SetPosition(position);
  if (position == Vector3() ||
      f_balloonMenu->GetNozzlePosition().y > f_characterShelf->GetHeadlinePosition().y - HEADLINE_DISTANCE)
    HideMenu();
}

void TeamEdit::OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                             int32_t childMenuNo) {
  // Once a destination is set, a further press on the balloon cannot replace it.
  if (childMenuNo != CHILD_MENU_BALLOON || f_transition != Transition::None) return;
  if (buttonName == BalloonMenu::STRENGTHENING) GoTo(Transition::Strength);
  else if (buttonName == BalloonMenu::PROFILE) GoTo(Transition::Profile);
  else if (buttonName == BalloonMenu::MINI_STORY) PlayCharacterScript();
}

void TeamEdit::PlayCharacterScript() {
  HideMenu();
  if (Screens().storyPlayer != nullptr) return;
  const int32_t scriptID = Work().serverSaveData->GetCharacterEntity(f_selected.characterID)->info()->scriptID;
  Screens().storyPlayer = AddTask(MakeTask<StoryPlayer>(
      std::deque{scriptID}, StoryPlayer::CallbackMethodPlayEnded::Weak(this, [] { Screens().storyPlayer->Exit(); })));
}

// The team

void TeamEdit::Save() {
  TeamEntity& team = *f_card->GetTeamEntity();
  ServerSaveData& player = *Work().serverSaveData;
  if (player.GetSelectedTeamNo() != team.teamNo) WorkArea::SelectTeam(team.teamNo);
  RepairCaptain(team);
  if (Work().network == nullptr) return;
  RecordManager::RecordSetTeam(team);
  const auto isFull = [](const TeamEntity& each) {
    return each.GetNumMainMember() + each.GetNumBenchMember() == Define::TEAM_MEMBER_NUM;
  };
  // The entry under key 0 is left out, so a full team there does not meet this condition by
  // itself. The team on the card has to be full as well.
  const bool another =
      std::ranges::any_of(player.teamDictionary, [&](const auto& entry) { return entry.first != 0 && isFull(*entry.second); });
  if (another && isFull(team)) RecordManager::RecordOneTime(Define::MissionType::SecondTeamCreated);
}

void TeamEdit::Refresh() { f_characterShelf->Refresh(Work().localSaveData->sort, Work().localSaveData->specialMoveSort, true); }

void TeamEdit::ShowTeam() {
  f_card->UpdateContent();
  f_characterShelf->ResetSelectedMemberIDList();
  for (const int32_t ID : f_card->GetTeamEntity()->memberIDs)
    if (ID != -1) f_characterShelf->AddSelectedMemberID(ID);
  // Here -1 means that nobody is carried; GrabFigure passes the ID of the carried character
  // instead.
  f_characterShelf->UpdateFigureColors(-1);
}

void TeamEdit::ShowGrowth() {
  // Under a profile the shelf keeps quiet: whoever is left of a filter is told once the team is seen again.
  if (!f_shown) return f_characterShelf->HideAll();
  Refresh();
  f_characterShelf->RefreshFigureParameters(false);
  ShowTeam();
}

void TeamEdit::SetSurface(bool front) {
  f_teamCardSurface = front;
  front ? f_card->DisableCharacterDetail() : f_card->EnableCharacterDetail();
  front ? f_characterShelf->EnableHitTest() : f_characterShelf->DisableHitTest();
  front ? f_characterShelf->EnableOperation() : f_characterShelf->DisableOperation();
  // They look out below the card's back.
  f_characterShelf->SetResting(!front);
}

void TeamEdit::SetStrongestTeam() {
  ReleaseFigure();
  TeamEntity& team = *f_card->GetTeamEntity();
  std::vector<CharacterEntity*> candidates;
  // The candidates come from the shelf's present list, not from the player's whole data.
  for (const auto& entry : f_characterShelf->GetCharacterSortInfoList()) candidates.push_back(entry->characterSaveData.get());
  FormStrongestTeam(team, candidates);
  RepairCaptain(team);
  SOUND::SE().PLAY(Define::SE::Set);
  ShowTeam();
}

// `from` is the place the character leaves, or -1 if he comes from the shelf. With members {4, 9,
// -1}, Put(1, 4, 0) swaps to {9, 4, -1}, and Put(2, 4, 0) gives {-1, 9, 4}. From the shelf,
// whoever stood on the place drops out of the team.
void TeamEdit::Put(int32_t memberNo, int32_t characterID, int32_t from) {
  TeamEntity& team = *f_card->GetTeamEntity();
  team.ResetTeamCorrection();
  const int32_t before = team.memberIDs[memberNo];
  const auto onField = [](int32_t place) { return place != -1 && place < Define::TEAM_MEMBER_NUM_MAIN; };
  team.memberIDs[memberNo] = characterID;
  if (from != -1) team.memberIDs[from] = before;
  // Everybody keeps the place on the pitch.
  if (onField(memberNo) && onField(from)) {
    // Positions belong to places, not to characters, so they are swapped along with the members.
    // If place 0 has position 3 and place 1 has 7, the one who moves from 0 to 1 still plays at 3.
    const int32_t index = team.fieldPositionIndexs[memberNo];
    team.fieldPositionIndexs[memberNo] = team.fieldPositionIndexs[from].value();
    team.fieldPositionIndexs[from] = index;
  }
  if (from == -1 && onField(memberNo) && before != -1 && before == team.captainID) team.captainID = characterID;
  // A captain who leaves for an empty place passes on the armband.
  if (from != -1 && before == -1 && characterID == team.captainID) team.captainID = -1;
  // Fills the gap left just above, and also replaces a captain who was swapped onto the bench,
  // whom neither line touches. If the captain moved to an empty place ahead of the others, he is
  // the first one found and gets the armband back.
  RepairCaptain(team);
  SOUND::SE().PLAY(Define::SE::Nice);
}

// Changes the data alone; Drop calls ShowTeam afterwards. The position of the emptied place stays
// as it is for the next member.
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
    case Status::None: return f_touch.edit ? ReleaseFigure() : void();
    case Status::Began: {
      ReleaseFigure();
      const Vector3 point = panel.GetTouchPosition(TouchPanel::PositionType::Screen);
      // Kept in view coordinates, like the positions that HasMoved and Drop compare with it. The
      // hit tests take screen coordinates.
      f_touch.began = position;
      f_touch.onBalloon = f_balloonMenu->HitTest({point.x, point.y});
      if (!f_touch.onBalloon) FindTouched({point.x, point.y});
      if (f_touch.onBalloon || !IsMenuOpen()) return;
      // Remembered so that Drop does not open the same balloon again when this finger lifts. A
      // touch on somebody else closes the old balloon and can still open a new one.
      f_touch.closedCharacterID = f_selected.characterID;
      return HideMenu();
    }
    case Status::Moved:
    case Status::Stationary:
      if (f_touch.onBalloon) return;
      if (!f_touch.edit) {
        if (f_touch.givenUp) return;
        // Ticks 1 to 4 only watch for movement, and moving gives up the grab for the rest of this
        // touch. A finger still resting at tick 5 takes the figure up. From then on movement no
        // longer counts against it.
        if (++f_touch.counter < GRAB_TIME) return void(f_touch.givenUp = HasMoved(position));
        if (f_touch.characterID != -1 && !f_touch.selected && (f_enableGrabTeamCard || f_touch.memberNo == -1)) GrabFigure();
      }
      // At once: whoever is let go now lies over his own place, not beside the card.
      if (f_touch.edit) MoveFigure(position);
      return;
    default: Drop(position);
  }
}

bool TeamEdit::HasMoved(const Vector3& position) const {
  return (position - f_touch.began).Length() > static_cast<float>(graphic()->GetDragThreshold());
}

void TeamEdit::FindTouched(const Vector2& screenPosition) {
  // The card is asked before the shelf, so a member wins where both are hit. An empty place sets
  // memberNo but leaves characterID at -1, and then there is nothing to grab.
  f_touch.memberNo = f_card->FindMember(screenPosition);
  if (f_touch.memberNo != -1) f_touch.characterID = f_card->GetTeamEntity()->memberIDs[f_touch.memberNo];
  else if (f_characterShelf->HitTest(screenPosition)) f_touch.characterID = f_characterShelf->GetHitCharacterID();
  f_touch.selected = f_touch.memberNo == -1 && f_touch.characterID != -1 && f_characterShelf->IsSelectedCharacter();
}

void TeamEdit::GrabFigure() {
  const std::shared_ptr<CharacterEntity> character = Work().serverSaveData->GetCharacterEntity(f_touch.characterID);
  if (character == nullptr) return;
  // Set only after the character was found: ReleaseFigure takes this flag as the sign that
  // scrolling, cursor, hit size and colors have to be put back.
  f_touch.edit = true;
  if (f_touch.memberNo != -1) f_card->SetColor(TeamCard::ColorType::Selected, f_touch.memberNo);
  f_characterShelf->DisableScroll();
  f_characterShelf->UpdateFigureColors(f_touch.characterID);
  f_card->HideCursor(true);
  f_card->ChangeHitSize(TeamCard::HitSize::Wide);
  f_selectedFigureSprite->ChangeCharacter(FigureThumbnail::Look::Of(*character), FigureThumbnail::Animation::Wait,
                                          FigureThumbnail::TextureSize::Small, false);
  f_selectedFigureSprite->Show();
  SOUND::SE().PLAY(Define::SE::Touches);
}

void TeamEdit::MoveFigure(const Vector3& position) {
  f_selectedFigureSprite->SetPosition({position.x, position.y - FIGURE_HEIGHT, 0});
  const int32_t over = f_card->GetTouchingMemberNo();
  // Sound, effect and scaling belong to a change of place, not to each tick. The old place loses
  // its color before SetOver forgets which one it was.
  if (over == f_teamOverIndex) return;
  if (f_teamOverIndex != -1) f_card->SetColor(TeamCard::ColorType::NoHit, f_teamOverIndex);
  SetOver(over);
  f_selectedFigureSprite->MoveScale(over != -1 ? Vector3::One() : CARRIED, SCALE_TIME);
  if (over == -1) return;
  f_card->SetColor(TeamCard::ColorType::Hit, over);
  SOUND::SE().PLAY(Define::SE::Select);
}

void TeamEdit::SetOver(int32_t memberNo) {
  f_teamOverIndex = memberNo;
  if (f_teamOverEffect != nullptr) f_teamOverEffect->Close();
  f_teamOverEffect = nullptr;
  if (memberNo == -1) return;
  f_teamOverEffect =
      Work().effect->Entry(MakeTask<TeamOverEffect>(f_card->GetMemberPosition(memberNo, "texture"), DRAW_PRIORITY_OVER));
  // Entry can come back with nothing, so the effect is opened only if there is one.
  if (f_teamOverEffect != nullptr) f_teamOverEffect->Open();
}

void TeamEdit::Drop(const Vector3& position) {
  if (f_touch.onBalloon) return ReleaseFigure();
  // A quick finger on a slow device: no tick has seen it on its way.
  if (f_touch.counter < GRAB_TIME && HasMoved(position)) f_touch.givenUp = true;
  // Copied, because ReleaseFigure clears both before the last decisions are made. `team` is a
  // reference and shows the members after Put or Remove.
  const Touch touch = f_touch;
  const int32_t over = f_teamOverIndex;
  const TeamEntity& team = *f_card->GetTeamEntity();
  const Vector3 way = position - touch.began;
  // Needs a finger that moved before the grab. A way of (10, -45) is a flick; (10, -30) is too
  // short and (40, -45) too slanted. Before the end of the tutorial nobody can be thrown out like
  // this.
  const bool flicked = touch.givenUp && std::abs(way.x) < FLICK_WIDTH && way.y < -FLICK_HEIGHT && Flags().tutorialFinished;
  // On the card a press may slip, as on any button. On the shelf it moves the figures.
  const bool pressed = !touch.givenUp || (touch.memberNo != -1 &&
                                          f_card->FindMember(input()->touchPanel()->GetTouchPointOnScreen()) == touch.memberNo);
  if (touch.edit && over != -1) {
    if (over != touch.memberNo) Put(over, touch.characterID, touch.memberNo);
  } else if (touch.edit && touch.memberNo != -1) {
    // Somebody on the shelf takes the place; a member there changes places.
    const Vector3 point = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen);
    const int32_t other = f_characterShelf->HitTest(Vector2(point.x, point.y)) ? f_characterShelf->GetHitCharacterID() : -1;
    // With members {4, 9} and 4 carried from place 0: over shelf figure 9 this is Put(0, 9, 1) and
    // gives {9, 4}; over 12, who is not in the team, it gives {12, 9}. Over his own figure nothing
    // changes, and over nobody he leaves.
    if (other == -1) Remove(touch.memberNo);
    else if (other != touch.characterID) Put(touch.memberNo, other, PlaceOf(team, other));
  } else if (touch.edit) {
    SOUND::SE().PLAY(Define::SE::Cancel);
  } else if (flicked && touch.memberNo != -1 && touch.characterID != -1) {
    Remove(touch.memberNo);
  }
  ReleaseFigure();
  // Sent after a carried figure was let go while no place is empty, even if that drop changed
  // nothing.
  if (touch.edit && std::ranges::find(team.memberIDs, -1) == team.memberIDs.end())
    TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_DECIDED);
  // A balloon needs a touch that ended properly before tick 5 and did not just close the balloon
  // of the same character. A carried figure or a flick redraws the team instead.
  if (touch.edit || flicked) ShowTeam();
  else if (input()->touchPanel()->GetTouchStatus() == TouchPanel::TouchStatus::Ended && pressed &&
           touch.counter < GRAB_TIME && touch.characterID != -1 && touch.characterID != touch.closedCharacterID)
    ShowMenu(touch);
}

// Can be called at any time: without a carried figure it merely clears the touch and the place
// under it. Otherwise it takes back what GrabFigure and MoveFigure changed on the card and the
// shelf. The team itself is left alone, so calling it in mid-carry cancels the move.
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
  SetOver(-1);
}

}  // namespace Orvane

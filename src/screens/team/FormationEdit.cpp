/*
 * Lets the player edit a team on a pitch: who stands where, who waits on the bench, who is captain
 * and which formation is used. OnMenuSpriteSet builds the sprites, then SetTeam fills them from
 * f_teamEntity, which the edits write to directly. A drag runs from OnScreenTouchBegan to Drop,
 * which swaps two places, passes on the captaincy if needed and reports through f_changedCallback.
 * Places are indices up to and including BENCH, and each owns a marker and a medal, so a swap
 * changes what the medals show, not which place they belong to. The phase decides whether a touch
 * drags, names a captain or turns a page of the list.
 */
#include "screens/team/FormationEdit.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "masterdata/Teams.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "screens/team/FormationRecommend.h"
#include "screens/team/PlayerTeamCard.h"
#include "script/tutorial/Tutorials.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using Define::FieldPosition;

namespace {

constexpr std::string_view PITCH = "MenuPrefabs/Subs/sub_game_formation_edit", LIST = "MenuPrefabs/Subs/sub_team_formation_list",
                           LEFT = "MenuPrefabs/Systems/button_arrow_left", RIGHT = "MenuPrefabs/Systems/button_arrow_right",
                           PLACE = "MenuPrefabs/Systems/medal_position",
                           FORMATION_CARD = "MenuPrefabs/Systems/child_formation_card",
                           PICTURE_CARD = "MenuPrefabs/Systems/child_coach_card";
constexpr std::string_view BUTTON_NAME_AUTOEDIT = "button_auto_edit", BUTTON_NAME_LEADER = "button_leader",
                           BUTTON_CARD = "button_card";
constexpr std::string_view PARTS_NULL_FORMATION = "null_formation", PARTS_NULL_MEDAL = "null_medal";
// Draw priorities rise from the pitch's 701 through the places and the medals to the dragged medal
// and then the list, whose cards take one more.
constexpr int32_t PRIORITY_MEDAL = 705, PRIORITY_PLACE = 704, PRIORITY_SELECTED = 1000, PRIORITY_LIST = 1200;
constexpr int32_t MOVE_TIME = 5, MATCH_TIME = 10, TOUCH_PAUSE = 15;
constexpr float DROP_RADIUS = 80;
/// A finger over the list, which lies below this height, turns the page.
constexpr float SWIPE_TOP = -30, SWIPE_DISTANCE = 60;

}  // namespace

// Building

void FormationEdit::OnAwake() {
  SubScreen::OnAwake();
  SetName("FormationEdit");
  SetPlayGuide(Define::URLType::PlayGuide_TeamFormationEdit);
  // During a match this screen uses the front menu type instead of the default one.
  if (f_type == Type::Game) ChangeMenuType(MenuType::FrontSubScreen);
  DisableBase();
  DisableFooterDecide();
  // Registered globally for as long as the screen lives; OnDestroy clears the entry so that nobody
  // keeps a dead pointer.
  Screens().formationEdit = this;
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_AWAKED);
}

void FormationEdit::OnDestroy() { Screens().formationEdit = nullptr; }

void FormationEdit::OnLoad() {
  // The build methods below put these prefabs on their sprites, so a prefab newly used there
  // belongs in this list too.
  resourceLoader()->LoadRsPrefab(
      {PITCH, LIST, LEFT, RIGHT, PLACE, FORMATION_CARD, PICTURE_CARD, SUPPORTER_CARD, FormationMedal::MEDAL_CHARACTER_SPRITE,
       FormationMedal::AURA_EFFECT},
      this);
  resourceLoader()->LoadRsPrefab(FormationMedal::PARAM_EFFECTS, this);
}

void FormationEdit::OnMenuSpriteSet() {
  // The pitch comes first because markers and medals are hooked to its nodes. SetPosition may have
  // been called before it existed, so the stored position is applied now.
  f_pitch = SetData(PITCH, GROUP_NUMBER_FORMATION_EDIT, 1);
  f_pitch->SetDrawPriority(701);
  f_pitch->SetPosition(f_position);
  BuildMedals();
  BuildSupporters();
  BuildList();
  Idle(GROUP_NUMBER_FORMATION_EDIT);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::STRATEGY_RECOMMEND, *f_pitch, BUTTON_NAME_AUTOEDIT);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::STRATEGY_CAPTAIN, *f_pitch, BUTTON_NAME_LEADER);
  // Until here SetTeam merely stores the team, as there are no sprites to fill. A team that came
  // early is now shown by calling it again.
  f_ready = true;
  if (f_teamEntity != nullptr) SetTeam(f_teamEntity);
}

void FormationEdit::BuildMedals() {
  for (MedalSpriteInfo& info : f_medalSpriteInfos) {
    info.positionMenuSprite = graphic()->AddMenuSprite(this);
    info.positionMenuSprite->SetData(PLACE);
    info.positionMenuSprite->SetRenderLayer(f_renderLayer);
    info.positionMenuSprite->SetDrawPriority(PRIORITY_PLACE);
    // Markers and medals hang under different nodes of the pitch, which is why positions have to
    // be converted with ToMedalFrame.
    info.positionMenuSprite->Hook(f_pitch->GetGameObject(PARTS_NULL_FORMATION));
    info.medalSprite = AddTask(MakeTask<FormationMedal>(f_renderLayer));
    info.medalSprite->Hook(f_pitch->GetGameObject(PARTS_NULL_MEDAL));
    info.medalSprite->SetDrawPriority(PRIORITY_MEDAL);
  }
  // The bench belongs to no formation, so its marker stays out of sight.
  f_medalSpriteInfos[BENCH].positionMenuSprite->Hide();
  // One extra medal stands in for whichever is being dragged. It isn't hooked to the pitch and
  // takes touch positions as they come.
  f_selectedMedalSprite = AddTask(MakeTask<FormationMedal>(f_renderLayer));
  f_selectedMedalSprite->SetDrawPriority(PRIORITY_SELECTED);
}

void FormationEdit::BuildList() {
  // The order matters: OnButtonDecided reads sprite index 1 as the left arrow and the one after it
  // as the right arrow.
  const MenuSprites list = SetData(NameList{LIST, LEFT, RIGHT}, GROUP_NUMBER_FORMATION_LIST, 1);
  for (const auto& sprite : list) sprite->SetDrawPriority(PRIORITY_LIST);
  list[0]->SetPositionByRatio({0, -41});
  list[1]->Hook(list[0]->GetGameObject("null_left"));
  list[2]->Hook(list[0]->GetGameObject("null_right"));
  for (size_t i = 0; i < LIST_NUM; ++i) {
    // Each slot gets a formation card and a picture card on the same node; f_mode decides which of
    // the two OnUpdate listens to.
    for (const bool picture : {false, true}) {
      MenuSprite* card = graphic()->AddMenuSprite(this);
      card->SetData(picture ? PICTURE_CARD : FORMATION_CARD);
      card->SetRenderLayer(f_renderLayer);
      card->SetDrawPriority(PRIORITY_LIST + 1);
      card->Hook(list[0]->GetGameObject("null_now_" + std::to_string(i)));
      (picture ? f_pictureCards : f_formationCards)[i] = card;
    }
  }
  Idle(GROUP_NUMBER_FORMATION_LIST);
}

// The team

void FormationEdit::SetTeam(std::shared_ptr<TeamEntity> teamEntity) {
  f_teamEntity = std::move(teamEntity);
  // Keeps the line-up as it was handed over, since later edits change the entity itself.
  f_initMemberIDs = GetMemberIDs();
  if (!f_ready) return;
  // An unknown formation is replaced by the one with the lowest `sort`. The list must not be
  // empty, as its smallest element is read without a check.
  if (Data::GetFormationInfo(GetFormationID()) == nullptr) {
    const RecordList<FormationInfo>& formations = Data::GetFormationInfoList();
    f_teamEntity->formationID = (*std::ranges::min_element(formations, {}, &FormationInfo::sort))->ID;
  }
  // Settles the captain before the medals are drawn, because ShowMember reads it. -1 means that no
  // newcomer is preferred.
  PassCaptaincy(-1);
  for (int32_t i = 0; i <= BENCH; ++i) ShowMember(i);
  ChangeFormation(GetFormationID(), false);
  ShowSupporters();
}

FormationEdit::MemberIDs FormationEdit::GetMemberIDs() const {
  MemberIDs memberIDs;
  for (int32_t i = 0; i <= BENCH; ++i) memberIDs[static_cast<size_t>(i)] = f_teamEntity->memberIDs[i];
  return memberIDs;
}

// During a match the members come from the running game, elsewhere from the saved data. Null
// stands for an empty place or an unknown ID.
std::shared_ptr<CharacterEntity> FormationEdit::GetMember(int32_t characterID) const {
  if (characterID == -1) return nullptr;
  return f_type == Type::Game ? Playing().game->GetCharacterEntity(WorkArea::GetMyTeam(), characterID)
                              : Work().serverSaveData->GetCharacterEntity(characterID);
}

// Can be true during a match alone, for a member whose `memberChanged` is set; in other types it
// is false.
bool FormationEdit::HasLeft(int32_t characterID) const {
  const auto member = f_type == Type::Game ? GetMember(characterID) : nullptr;
  return member != nullptr && member->memberChanged;
}

// Three things hold a medal in place: its member has left the match, it is the bench in a soccer
// battle, or its ID is in f_fixedIDs.
bool FormationEdit::CanDrag(int32_t index) const {
  const int32_t ID = f_teamEntity->memberIDs[index];
  return !HasLeft(ID) && !(index == BENCH && IsSoccerBattle()) && std::ranges::find(f_fixedIDs, ID) == f_fixedIDs.end();
}

void FormationEdit::ShowMember(int32_t index) {
  FormationMedal& medal = *f_medalSpriteInfos[static_cast<size_t>(index)].medalSprite;
  const int32_t ID = f_teamEntity->memberIDs[index];
  medal.SetData(ID);
  medal.SetTouchEnabled(CanDrag(index));
  // The test for -1 keeps empty places from wearing the captain's sign when there is no captain.
  medal.SetCaptain(ID != -1 && ID == GetCaptainID());
}

// Keeps the rule that the captain is somebody, and not the one on the bench. A valid captain
// stays. Otherwise the newcomer takes over, or failing that the first suitable member by place. If
// captain 7 goes to the bench for 12, then 12 leads; with all field places empty the result is -1.
void FormationEdit::PassCaptaincy(int32_t incomingID) {
  const auto leads = [this](int32_t ID) { return ID != -1 && ID != f_teamEntity->memberIDs[BENCH]; };
  if (leads(GetCaptainID())) return;
  int32_t captainID = incomingID;
  for (int32_t i = 0; i < BENCH && !leads(captainID); ++i) captainID = f_teamEntity->memberIDs[i];
  f_teamEntity->captainID = captainID;
}

// The prompt for choosing a captain shares the text with the formation's name, so this must run
// again whenever that mode starts or ends.
void FormationEdit::ShowName() {
  const FormationInfo* info = Data::GetFormationInfo(GetFormationID());
  if (f_choosingCaptain) f_pitch->SetText(Data::GetText("TEAM_ALERT_SELECT_CAPTAIN", true), "text_fotmation");
  else if (info != nullptr) f_pitch->SetText(info->name, "text_fotmation");
}

void FormationEdit::ChangeFormation(int32_t formationID, bool effectPlay) {
  const FormationPositionInfo* positions = Data::GetFormationPositionInfo(formationID);
  // Leaves before anything is written, so an unknown ID keeps the current formation.
  if (positions == nullptr) return;
  f_teamEntity->formationID = formationID;
  ShowName();
  for (int32_t i = 0; i < BENCH; ++i) {
    const Vector3 place = positions->GetPosition(i);
    MenuSprite& marker = *f_medalSpriteInfos[static_cast<size_t>(i)].positionMenuSprite;
    // Turns pitch coordinates into screen ones: both axes are flipped and scaled, and depth
    // becomes height. A place at x 5 and z 10 lands at -40 and 10.
    marker.SetPosition({place.x * -8, place.z * -9 + 100, 0});
    marker.SetImage(FormationMedal::POSITION_ICONS[positions->GetFieldPosition(i)], "position");
    ShowMatch(i, effectPlay);
  }
  // Runs after all markers have moved, because GetMemberPosition reads the medals' places from
  // them.
  for (int32_t i = 0; i <= BENCH; ++i) f_medalSpriteInfos[static_cast<size_t>(i)].medalSprite->SetPosition(GetMemberPosition(i));
  // The bench has no position to match, so its medal shows neither result.
  f_medalSpriteInfos[BENCH].medalSprite->SetOff();
}

void FormationEdit::ShowMatch(int32_t index, bool effectPlay) {
  MedalSpriteInfo& info = f_medalSpriteInfos[static_cast<size_t>(index)];
  const CharacterInfo* character = Data::GetCharacterInfo(f_teamEntity->memberIDs[index]);
  const FormationPositionInfo* positions = Data::GetFormationPositionInfo(GetFormationID());
  // An empty place or a missing record gets a neutral marker, and its medal is left alone.
  if (character == nullptr || positions == nullptr) return info.positionMenuSprite->PlayAnimation("off");
  const FieldPosition position = positions->GetFieldPosition(index);
  const bool matches = character->fieldPosition == position;
  info.positionMenuSprite->PlayAnimation(matches ? "match" : "unmatch");
  matches ? info.medalSprite->SetMatch(position, effectPlay) : info.medalSprite->SetUnmatch(position, effectPlay);
  // Starts the countdown after which OnUpdate returns the field medals to their waiting state.
  f_matchCount = MATCH_TIME;
}

// The button's version of PlaceMembers: it also records the mission and tells the owner, which
// PlaceMembers by itself doesn't do.
void FormationEdit::SetRecommendPosition() {
  PlaceMembers();
  RecordManager::RecordOneTime(Define::MissionType::RecommendedSelectionOfPositionChange);
  f_changedCallback();
  ShowSupporters();
}

void FormationEdit::PlaceMembers() {
  const FormationPositionInfo* positions = Data::GetFormationPositionInfo(GetFormationID());
  if (positions == nullptr) return;
  std::vector<FormationCandidate> candidates;
  // Whoever may not come on stays on the bench.
  const int32_t bench = f_teamEntity->memberIDs[BENCH], resting = HasLeft(bench) || IsSoccerBattle() ? bench : -1;
  for (const int32_t ID : GetMemberIDs()) {
    // Leaves out the member who must stay on the bench, as well as empty places and IDs without an
    // entity.
    if (ID == resting || GetMember(ID) == nullptr) continue;
    // Measured by himself: equipment belongs to the place, and stays there.
    const auto member = GetMember(ID)->CreateCopy();
    // The copy gets the board of the original, and the correction is worked out again before its
    // totals are read. The real member isn't changed by the measuring.
    member->SetPowerUpBoardDictionary(GetMember(ID)->GetPowerUpBoardDictionary());
    member->UpdatePowerUpBoardCorrection();
    const CharacterParam& param = member->status().totalParam();
    candidates.push_back(
        {ID, member->info()->fieldPosition,
         TeamParam::CalcCharacterPower(member.get(), true, TeamParam::CharacterPowerCalcType::ExcludeTeamCorrection),
         param.stepPointKick(), param.stepPointBlock(), param.stepPointDribble(), param.stepPointCatch()});
  }
  MemberIDs members = RecommendPlaces(std::move(candidates), *positions);
  // The last entry is the bench. Whoever was held back from the candidates returns there, over
  // whatever was recommended for it.
  if (resting != -1) members.back() = resting;
  for (int32_t i = 0; i <= BENCH; ++i) f_teamEntity->memberIDs[i] = members[static_cast<size_t>(i)];
  // Members are written first, then the captain is checked against them, then the medals are drawn
  // from both. ChangeFormation comes last and plays the match effects.
  PassCaptaincy(-1);
  for (int32_t i = 0; i <= BENCH; ++i) ShowMember(i);
  ChangeFormation(GetFormationID(), true);
}

// Places

engine::Vector3 FormationEdit::GetMemberPosition(int32_t index) const {
  // The bench has a fixed node on the pitch, while the other places follow their markers and so
  // the formation.
  if (index == BENCH) return ToMedalFrame(f_pitch->GetPositionByAbsolute("bench_1"));
  return ToMedalFrame(f_medalSpriteInfos[static_cast<size_t>(index)].positionMenuSprite->GetPositionByAbsolute());
}

engine::Vector3 FormationEdit::ToMedalFrame(const Vector3& viewPosition) const {
  // Medals are positioned relative to this node, so its own position is taken off. With the node
  // at (10, 100), a view point of (50, 140) becomes (40, 40). Depth is dropped to keep distances
  // flat.
  const Vector3 offset = viewPosition - f_pitch->GetPositionByAbsolute(PARTS_NULL_MEDAL);
  return {offset.x, offset.y, 0};
}

/// A free bench takes whoever is dropped beside the pitch.
int32_t FormationEdit::FindPlace(const Vector3& viewPosition) const {
  // Takes the first place within DROP_RADIUS in order of index, not the nearest. A distance of
  // exactly 80 still counts. The bench joins in while its medal accepts touches, and -1 tells Drop
  // to send the medal back.
  const Vector3 point = ToMedalFrame(viewPosition);
  for (int32_t i = 0; i <= BENCH; ++i) {
    const bool open = i < BENCH || f_medalSpriteInfos[BENCH].medalSprite->IsEnableTouched();
    if (open && (GetMemberPosition(i) - point).Length() <= DROP_RADIUS) return i;
  }
  return f_teamEntity->memberIDs[BENCH] == -1 && !IsSoccerBattle() ? BENCH : -1;
}

engine::Vector3 FormationEdit::GetPositionOfMedal(int32_t characterID) const {
  // An ID that isn't in the team yields a default Vector3.
  const int32_t index = FindMedal(characterID);
  return index == -1 ? Vector3() : f_medalSpriteInfos[static_cast<size_t>(index)].medalSprite->GetGlobalPosition();
}

int32_t FormationEdit::FindMedal(int32_t characterID) const {
  const MemberIDs memberIDs = GetMemberIDs();
  const auto member = std::ranges::find(memberIDs, characterID);
  // -1 is refused, as it would otherwise find the first empty place.
  return characterID == -1 || member == memberIDs.end() ? -1 : static_cast<int32_t>(member - memberIDs.begin());
}

void FormationEdit::SetPosition(const Vector3& position) {
  f_position = position;
  // Before the pitch is built the position is just kept, and OnMenuSpriteSet applies it.
  if (f_pitch != nullptr) f_pitch->SetPosition(position);
}

// Dragging

void FormationEdit::OnScreenTouchBegan(const Vector3& touchPosition) {
  f_selectedMedalIndex = -1;
  // Begun ahead of the phase check, since swipes are needed in PHASE_LIST, where the rest of this
  // method doesn't run.
  f_swipe.Begin(touchPosition, touchPosition.y < SWIPE_TOP, {&BUTTON_CARD, 1});
  if ((GetPhase() != PHASE_EDIT && GetPhase() != PHASE_LEADER) || GetNumChildMenus() > 0 || !CanMenuTouch() || f_movedByLesson)
    return;
  const auto medal = std::ranges::find_if(f_medalSpriteInfos,
                                          [&](const MedalSpriteInfo& info) { return info.medalSprite->HitTest(touchPosition); });
  if (medal == f_medalSpriteInfos.end()) {
    // CanDrag locks the bench in a soccer battle, so a touch there is recognised by distance and
    // answered with a message.
    if (IsSoccerBattle() && (GetMemberPosition(BENCH) - ToMedalFrame(touchPosition)).Length() <= DROP_RADIUS)
      Tell("TEAM_SOCCERBATTLE_SUBMEMBER");
    return;
  }
  const auto index = static_cast<int32_t>(medal - f_medalSpriteInfos.begin());
  // While a captain is being chosen a touch is a choice, and no drag begins.
  if (GetPhase() == PHASE_LEADER) return ChooseCaptain(index);
  f_selectedMedalIndex = index;
  MarkOnCard(index);
  // The medal of the place is switched off and the extra one takes over its character and
  // captain's sign. Drop must follow to bring the original back.
  medal->positionMenuSprite->PlayAnimation("off");
  medal->medalSprite->Disable();
  f_selectedMedalSprite->SetData(f_teamEntity->memberIDs[index]);
  f_selectedMedalSprite->SetCaptain(f_teamEntity->memberIDs[index] == GetCaptainID());
  f_selectedMedalSprite->SetOff();
  f_selectedMedalSprite->SetPosition(touchPosition);
  SOUND::SE().PLAY(Define::SE::Touches);
  Notes().OnCharacterChangeTouched(f_teamEntity->memberIDs[index]);
}

void FormationEdit::OnScreenTouching(const Vector3& touchPosition) {
  if (f_selectedMedalIndex != -1) f_selectedMedalSprite->SetPosition(touchPosition);
  // The swipe is asked in the list phase alone; zero means that the finger hasn't gone far enough
  // to turn a page.
  if (const int32_t step = GetPhase() == PHASE_LIST ? f_swipe.Drag(touchPosition, SWIPE_DISTANCE) : 0; step != 0) TurnPage(step);
}

void FormationEdit::OnScreenTouchEnded(const Vector3& touchPosition) {
  if (f_selectedMedalIndex != -1) Drop(FindPlace(touchPosition), touchPosition);
}

void FormationEdit::OnScreenTouchCanceled(const Vector3&) {
  // Does nothing when no medal is held, so OnUpdate can call it whenever the panel reports no
  // touch.
  if (f_selectedMedalIndex != -1) Drop(-1, f_selectedMedalSprite->GetPosition());
}

void FormationEdit::Drop(int32_t target, const Vector3& viewPosition) {
  // Clearing the index at once keeps a later cancel or update from dropping the same medal twice.
  const int32_t source = std::exchange(f_selectedMedalIndex, -1);
  MarkOnCard(-1);
  f_selectedMedalSprite->Disable();
  const bool exchanged = target != -1 && target != source;
  SOUND::SE().PLAY(exchanged ? Define::SE::Decide : Define::SE::Cancel);
  // A cancelled drop aims at its own place. Then `from` and `to` are the same medal, which glides
  // back from the finger.
  if (!exchanged) target = source;
  FormationMedal &from = *f_medalSpriteInfos[static_cast<size_t>(source)].medalSprite,
                 &to = *f_medalSpriteInfos[static_cast<size_t>(target)].medalSprite;
  if (exchanged) {
    // If place 2 holds 7 and is dropped on place 5 with 9, place 2 now holds 9 and place 5 holds
    // 7.
    auto& memberIDs = f_teamEntity->memberIDs;
    const int32_t moved = memberIDs[source], displaced = memberIDs[target];
    memberIDs[source] = displaced;
    memberIDs[target] = moved;
    // Names whoever comes onto the field when the bench is part of the swap: the dragged one if he
    // came from the bench, otherwise the one he replaces. Without the bench the captain still
    // leads and this changes nothing.
    PassCaptaincy(source == BENCH ? moved : displaced);
    Notes().OnCharacterChanged(displaced, moved);
    for (int32_t i = 0; i <= BENCH; ++i) ShowMember(i);
    // After ShowMember the medal of the source place already shows the displaced member. It is set
    // down at the target, where he stood, and glides to his new place, while the target's medal
    // glides in from the finger.
    from.SetPosition(GetMemberPosition(target));
    from.MovePosition(GetMemberPosition(source), MOVE_TIME);
  }
  to.Enable();
  to.SetPosition(ToMedalFrame(viewPosition));
  to.MovePosition(GetMemberPosition(target), MOVE_TIME);
  for (const int32_t place : {source, target}) {
    // Both places have new occupants after a swap and are judged again; the effect is kept for
    // real exchanges.
    if (place < BENCH) ShowMatch(place, exchanged);
    else f_medalSpriteInfos[BENCH].medalSprite->SetOff();
  }
  // Touches rest for a moment after a drop, cancelled or not, so that no new drag starts while
  // medals are gliding.
  DisableMenuTouch();
  EntryTimerEvent([] { EnableMenuTouch(); }, TOUCH_PAUSE);
  // A medal that went back has changed nothing, so the owner isn't told.
  if (!exchanged) return;
  ShowSupporters();
  f_changedCallback();
}

void FormationEdit::MarkOnCard(int32_t index) {
  // The team card is marked in the home type alone. -1 matches no index and so clears all marks.
  PlayerTeamCard* card = f_type == Type::Home ? Screens().playerTeamCard.get() : nullptr;
  for (int32_t i = 0; card != nullptr && i <= BENCH; ++i)
    card->SetColor(i == index ? TeamCard::ColorType::Hit : TeamCard::ColorType::NoHit, i);
}

void FormationEdit::ExchangeMedal(int32_t characterID1, int32_t characterID2) {
  const int32_t index = FindMedal(characterID1);
  if (index == -1) return;
  // Pretends that the first medal is being dragged, so that Drop does the whole exchange with
  // sound, captaincy and callbacks. If the second ID isn't in the team the target is -1, and the
  // medal returns.
  f_selectedMedalIndex = index;
  Drop(FindMedal(characterID2), GetPositionOfMedal(characterID1));
}

// Lessons

void FormationEdit::MovePositionOfMedal(int32_t characterID, const Vector3& movePosition, int32_t time) {
  const int32_t index = FindMedal(characterID);
  if (index == -1) return;
  FormationMedal& medal = *f_medalSpriteInfos[static_cast<size_t>(index)].medalSprite;
  // The goal is global while the medal's position is relative to its node, so the global
  // difference is added to the relative position.
  const Vector3 way = movePosition - medal.GetGlobalPosition();
  medal.MovePosition(medal.GetPosition() + Vector3(way.x, way.y, 0), time);
  // Holds back new drags until ResetPositionOfMedal clears it.
  f_movedByLesson = true;
}

void FormationEdit::ResetPositionOfMedal(int32_t characterID, int32_t time) {
  // Cleared even if the character isn't found, so that touch can't stay blocked.
  f_movedByLesson = false;
  if (const int32_t index = FindMedal(characterID); index != -1)
    f_medalSpriteInfos[static_cast<size_t>(index)].medalSprite->MovePosition(GetMemberPosition(index), time);
}

bool FormationEdit::IsMedalMoving(int32_t characterID) const {
  const int32_t index = FindMedal(characterID);
  return index != -1 && f_medalSpriteInfos[static_cast<size_t>(index)].medalSprite->IsPositionMoving();
}

void FormationEdit::UpdateTouches() {
  for (int32_t i = 0; i <= BENCH; ++i) f_medalSpriteInfos[static_cast<size_t>(i)].medalSprite->SetTouchEnabled(CanDrag(i));
}

void FormationEdit::DisableTouchOfMedal(int32_t characterID) {
  // Locks the character rather than the place, so the lock goes with him. He can still be chosen
  // as captain, as f_disabledIDs is left alone.
  f_fixedIDs.push_back(characterID);
  UpdateTouches();
}

void FormationEdit::EnableMedalAll() {
  f_fixedIDs.clear();
  f_disabledIDs.clear();
  UpdateTouches();
}

void FormationEdit::DisableMedalAll() {
  const MemberIDs memberIDs = GetMemberIDs();
  // Fills both lists: these members can be neither dragged nor made captain. Empty places put -1
  // in the list and are locked too.
  f_fixedIDs.assign(memberIDs.begin(), memberIDs.end());
  f_disabledIDs = f_fixedIDs;
  UpdateTouches();
}

// The captain: whoever is touched last

void FormationEdit::SetChoosingCaptain(bool choosing) {
  // CancelLeader calls this without knowing the state, so an unchanged value must leave phase and
  // footer as they are.
  if (std::exchange(f_choosingCaptain, choosing) == choosing) return;
  SetPhase(choosing ? PHASE_LEADER : PHASE_EDIT);
  ShowName();
  UpdatePitchButtons();
  if (PlayerTeamCard* card = Screens().playerTeamCard; f_type == Type::Home && card != nullptr)
    choosing ? card->DisableTeamChange() : card->EnableTeamChange();
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  footer->SetButtonLabel(Footer::Button::Center, "OK");
  // The Custom button gives way to the Center one as "OK" during the choice, and comes back
  // afterwards.
  footer->Close(choosing ? Footer::Button::Custom : Footer::Button::Center, 0, true);
  footer->Open(choosing ? Footer::Button::Center : Footer::Button::Custom, 0, true);
}

/// The cards below the pitch do nothing while a list is open, or a captain is chosen, and never where they show nobody.
void FormationEdit::EnableButton(int32_t groupNo) {
  // The base class enables first, and the lines below take back what the current mode forbids.
  SubScreen::EnableButton(groupNo);
  if (f_choosingCaptain || f_mode != Mode::None) return DisableButton(GROUP_SUPPORTER_CARD);
  DisableEmptySupporters();
}

/// The buttons on the pitch rest while a list is open, or a captain is chosen.
void FormationEdit::UpdatePitchButtons() {
  for (const std::string_view button : {BUTTON_NAME_AUTOEDIT, BUTTON_NAME_LEADER})
    f_pitch->InvalidateButton(f_choosingCaptain || f_mode != Mode::None, button);
  // Goes through the override above, so the supporter cards follow the same conditions as the two
  // buttons.
  EnableButton(GROUP_SUPPORTER_CARD);
}

void FormationEdit::ChooseCaptain(int32_t index) {
  // The bench can't lead, the same rule that PassCaptaincy keeps, and neither can members in
  // f_disabledIDs.
  if (index == BENCH || std::ranges::find(f_disabledIDs, f_teamEntity->memberIDs[index].value()) != f_disabledIDs.end()) return;
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_DECIDED);
  // Compared before the new captain is written, so touching the present one again doesn't count
  // for the mission.
  if (f_type == Type::Home && f_teamEntity->captainID != f_teamEntity->memberIDs[index])
    RecordManager::RecordOneTime(Define::MissionType::CaptainChanged);
  f_teamEntity->captainID = f_teamEntity->memberIDs[index].value();
  // All medals are updated, so the former captain loses the sign.
  for (int32_t i = 0; i <= BENCH; ++i) f_medalSpriteInfos[static_cast<size_t>(i)].medalSprite->SetCaptain(i == index, i == index);
  SOUND::SE().PLAY(Define::SE::Specialmove);
  f_changedCallback();
}

bool FormationEdit::CancelLeader() {
  // Read before the mode is ended, so the caller learns whether there was anything to cancel.
  const bool choosing = f_choosingCaptain;
  SetChoosingCaptain(false);
  return choosing;
}

bool FormationEdit::CanExit() const {
  // Leaving has to wait while a medal is held or still gliding to its place.
  return f_selectedMedalIndex == -1 && std::ranges::none_of(f_medalSpriteInfos, [](const MedalSpriteInfo& info) {
           return info.medalSprite->IsPositionMoving();
         });
}

// Returns true when there is an error: a field place is empty. An empty bench is allowed.
bool FormationEdit::CheckError() {
  const MemberIDs memberIDs = GetMemberIDs();
  if (std::ranges::find(memberIDs.begin(), memberIDs.begin() + BENCH, -1) == memberIDs.begin() + BENCH) return false;
  Tell("GAME_DIALOG_ERROR_TEXT_SHORTAGE_MAIN_MEMBER");
  return true;
}

void FormationEdit::Tell(std::string_view textName) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(textName, true))), MENU_NUMBER_OK_DIALOG);
}

bool FormationEdit::IsSoccerBattle() {
  // Outside a match there is no game, so that is checked before the match type is read.
  return Playing().game != nullptr && Work().gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
}

// Its life

void FormationEdit::OnUpdate() {
  SubScreen::OnUpdate();
  // The finger was lifted while something else lay over the pitch: whoever it held goes back.
  if (input()->touchPanel()->GetTouchStatus() == TouchPanel::TouchStatus::None) OnScreenTouchCanceled({});
  f_tacticsCost.Update();
  // Each ShowMatch sets the count to 10 again, so the medals go to waiting on the tenth update
  // after the last of them.
  if (f_matchCount > 0 && --f_matchCount == 0)
    for (int32_t i = 0; i < BENCH; ++i) f_medalSpriteInfos[static_cast<size_t>(i)].medalSprite->SetWait();
  if (GetPhase() != PHASE_LIST) return;
  // A card's choice is its slot plus the pages before it: slot 0 of page 1 is entry LIST_NUM. A
  // finger that has turned a page doesn't also pick the card it ends on.
  const Cards& cards = f_mode == Mode::Formation ? f_formationCards : f_pictureCards;
  for (size_t i = 0; i < LIST_NUM; ++i)
    if (!f_swipe.HasTurned() && cards[i]->IsButtonDecided(BUTTON_CARD))
      return Choose(f_choices[static_cast<size_t>(f_pageNo * LIST_NUM) + i].ID);
}

void FormationEdit::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  // The supporter cards are a group of their own but appear with the pitch, and OnClose hides them
  // with it.
  if (groupNo == GROUP_NUMBER_FORMATION_EDIT) Menu::Open(GROUP_SUPPORTER_CARD);
}

void FormationEdit::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo == GROUP_NUMBER_FORMATION_EDIT) {
    SetPhase(PHASE_EDIT);
    TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_OPENED);
  }
  if (groupNo != GROUP_NUMBER_FORMATION_LIST) return;
  // With the list open its buttons work, while those of the pitch beneath it are switched off
  // again.
  EnableAllButton();
  DisableButton(GROUP_NUMBER_FORMATION_EDIT);
}

void FormationEdit::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo == GROUP_NUMBER_FORMATION_EDIT) Hide(GROUP_SUPPORTER_CARD);
}

void FormationEdit::OnClosed(int32_t groupNo) {
  // The base class hears of the pitch's closing but not of the list's, after which the screen
  // stays and gets its buttons back.
  if (groupNo == GROUP_NUMBER_FORMATION_EDIT) SubScreen::OnClosed(groupNo);
  if (groupNo == GROUP_NUMBER_FORMATION_LIST) EnableAllButton();
}

void FormationEdit::EnableMenu() {
  EnableButton();
  // Works out the phase anew after DisableMenu has set it to waiting. An open list comes before
  // the choice of a captain.
  SetPhase(f_mode != Mode::None ? PHASE_LIST : f_choosingCaptain ? PHASE_LEADER : PHASE_EDIT);
}

void FormationEdit::DisableMenu() {
  // Whoever is in the player's hand goes back.
  if (f_selectedMedalIndex != -1) Drop(-1, f_selectedMedalSprite->GetPosition());
  DisableButton();
  SetPhase(PHASE_WAIT);
}

void FormationEdit::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // Sprites 1 and 2 of the list are its arrows. They are handled before the phase check, which
  // would turn them away while the list is open.
  if (groupNo == GROUP_NUMBER_FORMATION_LIST && spriteIndex > 0) return TurnPage(spriteIndex == 1 ? -1 : 1);
  if (GetPhase() != PHASE_EDIT) return;
  if (buttonName == BUTTON_NAME_AUTOEDIT) return SetRecommendPosition();
  if (buttonName == BUTTON_NAME_LEADER) SetChoosingCaptain(true);
}

}  // namespace Orvane

/*
 * Shows, one team at a time, which of the player's members know a given special move.
 * SetSpecialMove chooses the move and UpdateTeamMember redraws the members of team `f_teamNo`,
 * graying those without it. The arrows and a swipe both lead to Turn, which changes the team while
 * the view is off the screen; CanTurn holds back input while that runs. A press on a member opens
 * his details.
 */
#include "screens/shop/SkillMasterCharacterGuide.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Characters.h"
#include "masterdata/Figures.h"
#include "masterdata/SpecialMoves.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "screens/team/CharacterDetail.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_shop_30001_item_guide", LEFT = "button_arrow_left",
                           RIGHT = "button_arrow_right";
// The same index is used for these names, the button names below and the team's `memberIDs`, so
// the three orders must agree: five main members, then the bench.
constexpr std::array<std::string_view, Define::TEAM_MEMBER_NUM> MemberNames = {"membar_1", "membar_2", "membar_3",
                                                                               "membar_4", "membar_5", "bench_1"};
constexpr std::array<std::string_view, Define::TEAM_MEMBER_NUM> MemberButtonNames = {
    "button_member_1", "button_member_2", "button_member_3", "button_member_4", "button_member_5", "button_bench_1"};
constexpr std::array<std::string_view, 10> PageIconImageNames = {"page_on_01", "page_on_02", "page_on_03", "page_on_04",
                                                                 "page_on_05", "page_on_06", "page_on_07", "page_on_08",
                                                                 "page_on_09", "page_on_10"};
// TIME_MOVE is the length of one half of a turn, out or in. The number of teams follows from the
// page icons, so each team has one.
constexpr int32_t TIME_MOVE = 5, TEAMS = static_cast<int32_t>(PageIconImageNames.size());
constexpr float SWIPE = 100;

bool HasMembers(const TeamEntity& team) { return team.GetNumMainMember() + team.GetNumBenchMember() > 0; }
}  // namespace

void SkillMasterCharacterGuide::OnAwake() {
  Menu::OnAwake();
  SetName("SkillMasterCharacterGuide");
  ChangeMenuType(MenuType::SubScreen);
}

void SkillMasterCharacterGuide::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this, LOAD_PRIORITY_HIGH); }

// The move may have been chosen before the layout was there. Setting it again now shows what
// SetSpecialMove could then only store.
void SkillMasterCharacterGuide::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT);
  f_sprite->SetDrawPriority(1);
  SetSpecialMove(f_specialMove);
}

// Dereferenced unchecked, so `f_teamNo` must name a team that exists in the save data.
TeamEntity& SkillMasterCharacterGuide::team() const { return *Work().serverSaveData->teamDictionary[f_teamNo]; }

void SkillMasterCharacterGuide::SetSpecialMove(const SpecialMoveInfo* specialMove) {
  f_specialMove = specialMove;
  if (f_sprite == nullptr) return;
  f_sprite->SetShown(specialMove != nullptr);
  if (specialMove == nullptr) return;
  EnableButton();
  UpdateTeamMember();
}

void SkillMasterCharacterGuide::UpdateTeamMember() {
  for (size_t i = 0; i < MemberNames.size(); ++i) {
    const int32_t ID = team().memberIDs[static_cast<int32_t>(i)];
    // -1 marks an empty place. An ID for which no entity is found is treated in the same way.
    const auto member = ID == -1 ? nullptr : Work().serverSaveData->GetCharacterEntity(ID);
    f_sprite->SetShown(member != nullptr, {"texture_player", MemberNames[i]});
    // A move matches when it points to the same master data entry. Empty move slots are skipped.
    const bool valid = member != nullptr && std::ranges::any_of(member->specialMoves(), [this](const auto& move) {
                         return move != nullptr && move->info == f_specialMove;
                       });
    // Two separate states: invalid depends on knowing the move, enabled on there being a member at
    // all. A member without the move is thus marked invalid but not disabled.
    f_sprite->InvalidateButton(!valid, MemberButtonNames[i]);
    member != nullptr ? f_sprite->EnableButton(MemberButtonNames[i]) : f_sprite->DisableButton(MemberButtonNames[i]);
    if (member == nullptr) continue;
    const std::string& seal = member->info()->figureInfo->GetSealTextureName(Define::TextureSize::X256);
    SetPicture(*f_sprite, seal, {"texture_player", MemberNames[i]}, LOAD_PRIORITY_HIGH);
    f_sprite->SetColor(valid ? Color::white() : Color{150, 150, 165}, {"texture_player", MemberNames[i]});
  }
  for (int32_t i = 0; i < TEAMS; ++i) f_sprite->SetShown(i == f_teamNo, PageIconImageNames[static_cast<size_t>(i)]);
}

// From team to team

bool SkillMasterCharacterGuide::CanTurn() const {
  return f_specialMove != nullptr && f_sprite != nullptr && !f_moving && CanMenuTouch() && GetNumChildMenus() == 0;
}

// With a width of 1000 and a step of 1, the view slides to -1000, is put at 1000 and slides back
// to 0, so the next team comes in from the right. A step of -1 mirrors this.
void SkillMasterCharacterGuide::Turn(int32_t step) {
  SOUND::SE().PLAY(Define::SE::PageTurn);
  // Set before the first timer starts and cleared by the second, so no other turn can begin
  // between the two halves.
  f_moving = true;
  for (const std::string_view arrow : {LEFT, RIGHT}) f_sprite->Hide(arrow);
  const float away = display()->GetRangeArea().x * static_cast<float>(step);
  f_sprite->MovePosition({-away, 0, 0}, {TIME_MOVE, Interpolation::Mode::InOutQuad});
  EntryTimerEvent([this, step, away] {
    const int32_t from = f_teamNo;
    // Adding TEAMS keeps the sum from going below zero: team 0 and a step of -1 give 9. Teams
    // without members are passed over, and the loop ends at the starting team if there is no
    // other.
    do f_teamNo = (f_teamNo + step + TEAMS) % TEAMS;
    while (f_teamNo != from && !HasMembers(team()));
    UpdateTeamMember();
    f_sprite->SetPosition({away, 0, 0});
    f_sprite->MovePosition({}, {TIME_MOVE, Interpolation::Mode::InQuad});
    EntryTimerEvent([this] {
      f_moving = false;
      for (const std::string_view arrow : {LEFT, RIGHT}) f_sprite->Show(arrow);
    }, TIME_MOVE);
  }, TIME_MOVE);
}

void SkillMasterCharacterGuide::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!CanTurn()) return;
  if (buttonName == LEFT) Turn(-1);
  if (buttonName == RIGHT) Turn(1);
  const auto member = std::ranges::find(MemberButtonNames, buttonName);
  // The position among the button names is the member's place in the team.
  if (member != MemberButtonNames.end()) OpenCharacterDetail(static_cast<int32_t>(member - MemberButtonNames.begin()));
}

void SkillMasterCharacterGuide::OnScreenTouchBegan(const engine::Vector3& touchPosition) {
  // A swipe counts only if it starts on the view while a turn is possible.
  f_swipe.Begin(touchPosition, CanTurn() && f_sprite->HitTest(input()->touchPanel()->GetTouchPointOnScreen()), MemberButtonNames);
}

void SkillMasterCharacterGuide::OnScreenTouching(const engine::Vector3& touchPosition) {
  // Drag is not asked while a turn is impossible, and 0 means that the finger has not yet moved
  // far enough for a step.
  if (const int32_t step = CanTurn() ? f_swipe.Drag(touchPosition, SWIPE) : 0; step != 0) Turn(step);
}

void SkillMasterCharacterGuide::OpenCharacterDetail(int32_t memberNo) {
  const int32_t ID = team().memberIDs[memberNo];
  auto member = ID == -1 ? nullptr : Work().serverSaveData->GetCharacterEntity(ID);
  if (member == nullptr) return;
  // Calculated before the detail screen is created, so that the member is shown with the team's
  // current correction.
  team().CalcTeamCorrection();
  CreateChildMenu(AddTask(MakeTask<CharacterDetail>(CharacterDetail::CharacterEntities{std::move(member)})),
                  CHILD_MENU_CHARACTER_DETAIL)
      ->DisableGrowth();
}

}  // namespace Orvane

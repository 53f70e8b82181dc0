/*
 * Gathers the moves that members play together and shows them for one side. GetOverrideMoves
 * builds the list, OverrideDetail lays it out as scrolling rows beside the team's members and
 * staff, and ShowOverride fills a row when it scrolls in. Pressing a row opens
 * OverrideTriggerDialog, which pages through the conditions for that move. The detail dialog reads
 * places, staff and name from f_team, but the members and their strength from f_teamParam.
 */
#include "screens/team/Overrides.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NameRequests.h"
#include "engine/Numbers.h"
#include "framework/BlankText.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/SwKeyboard.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "match/play/Playing.h"
#include "player/GivenNames.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/TeamParam.h"
#include "screens/items/RewardDetail.h"
#include "screens/team/CharacterDetail.h"
#include "screens/team/TeamCard.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

/// Places for the faces of those who can take part.
constexpr int32_t PARTNER_NUM = 5;

/// How a kind of move looks: its sign, and the colours of its button.
struct KindLook {
  std::string_view image;
  int32_t colorSetNo;
};
// Kinds without a look give nullopt. A long shot differs from a shot only in its sign; both take
// colour set 0.
std::optional<KindLook> LookOf(const SpecialMoveInfo& move) {
  using Type = Define::SpecialMoveType;
  switch (move.type) {
    case Type::Shoot: return KindLook{move.longShoot ? "game_special_icon_longshoot" : "game_special_icon_shoot", 0};
    case Type::Dribble: return KindLook{"game_special_icon_dribble", 1};
    case Type::Block: return KindLook{"game_special_icon_block", 2};
    case Type::Keeper: return KindLook{"game_special_icon_catch", 3};
    default: return std::nullopt;
  }
}

void AddOnce(std::vector<int32_t>& list, int32_t ID) {
  if (std::ranges::find(list, ID) == list.end()) list.push_back(ID);
}

/// What the members can play, the first member's moves first.
std::vector<int32_t> GetPlayableOverrides(const TeamParam& teamParam) {
  // A move that several members know is listed once: 7 and 9 from the first, 9 and 4 from the
  // second give 7, 9, 4.
  std::vector<int32_t> moves;
  for (const auto& member : teamParam.characterEntities)
    if (member != nullptr)
      for (const auto& move : member->usableOverrideSpecialMoveList()) AddOnce(moves, move->ID());
  return moves;
}

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_team_card_override";
constexpr std::string_view NAME_BUTTON = "button_team_name";
constexpr int32_t ROWS_MAX = 8, NAME_LENGTH = 13;
constexpr int32_t CHILD_MENU_TRIGGER = 0, CHILD_MENU_CHARACTER = 1, CHILD_MENU_REWARD = 2;
const DialogLook DETAIL_LOOK{
    .name = "OverrideDetail",
    .layout = "MenuPrefabs/Subs/sub_team_card_override",
    .message = {},
    .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}},
};

// Button i stands for condition i, and their number caps how many conditions are collected.
constexpr std::array DETAIL_BUTTONS{"button_detail_0", "button_detail_1", "button_detail_2"};
constexpr std::string_view ARROW_LEFT = "button_arrow_left", ARROW_RIGHT = "button_arrow_right";
const DialogLook TRIGGER_LOOK{
    .name = "OverrideTriggerDialog",
    .layout = "MenuPrefabs/Subs/sub_card_override_detail",
    .title = "text_name",
    .message = "text_detail",
    .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}},
};

}  // namespace

int32_t GetPlayableOverrideCount(const TeamEntity& teamEntity) {
  return static_cast<int32_t>(GetPlayableOverrides(TeamParam(teamEntity.teamNo)).size());
}

std::vector<int32_t> GetOverrideMoves(const TeamParam& teamParam) {
  // The playable ones come first, then the rest in master data order. With 9 playable and ways
  // leading to 7, 7 and 9 the list is 9, 7.
  std::vector<int32_t> moves = GetPlayableOverrides(teamParam);
  for (const SpecialMoveOverrideConditionInfo* way : Data::GetSpecialMoveOverrideConditionInfoList())
    AddOnce(moves, way->overrideSpecialMoveID);
  return moves;
}

void ShowOverride(MenuSprite& item, int32_t specialMoveID, const TeamParam& teamParam) {
  const SpecialMoveInfo* info = Data::GetSpecialMoveInfo(specialMoveID);
  if (info == nullptr) return;
  int32_t partners = 0;
  for (const auto& member : teamParam.characterEntities) {
    const auto knows = [&](const auto& move) { return move->ID() == specialMoveID; };
    // Faces take the places from player_0 on without gaps, in member order; whoever comes after
    // the fifth is not shown.
    if (member == nullptr || partners == PARTNER_NUM || std::ranges::none_of(member->usableOverrideSpecialMoveList(), knows))
      continue;
    const std::string place = "player_" + engine::ToText(partners++);
    item.Show(place);
    item.SetTexture(member->info()->figureInfo->GetSealTextureName(Define::TextureSize::X256), {"texture_seal", place});
  }
  // The item may have shown another move before, so unused places are hidden: with two partners
  // these are player_2 to player_4.
  for (int32_t place = partners; place < PARTNER_NUM; ++place) item.Hide("player_" + engine::ToText(place));
  // With nobody to play it, the move is still listed, but its button is invalidated.
  item.InvalidateButton(partners == 0);

  item.SetText(info->name, "text_special_move");
  item.SetText(engine::ToText(info->TPCost), "text_tp");
  // The cast turns a negative attribute into a huge number, so one comparison covers both ends of
  // the table.
  if (const auto attribute = static_cast<size_t>(info->attribute); attribute < std::size(Data::SpecialMoveImageNames))
    item.SetImage(Data::SpecialMoveImageNames[attribute], "icon_attribute");
  // Moves played together cannot be strengthened.
  item.SetImage("number_limit_1", "icon_level_cap");
  // Stands at the end, as a kind without a look returns here and must not lose the texts and icons
  // above.
  const std::optional<KindLook> look = LookOf(*info);
  if (!look) return;
  item.SetButtonColor(look->colorSetNo);
  item.SetImage(look->image, "icon_special_move_type");
}

// All of a side

OverrideDetail::OverrideDetail(const TeamParam& teamParam, std::shared_ptr<const TeamEntity> team)
    : Dialog(DETAIL_LOOK), f_teamParam(teamParam), f_team(team != nullptr ? std::move(team) : teamParam.teamEntity),
      f_specialMoveList(GetOverrideMoves(teamParam)) {}

void OverrideDetail::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
  for (const auto& member : f_teamParam.characterEntities)
    if (member != nullptr)
      resourceLoader()->LoadRsTexture(member->info()->figureInfo->GetSealTextureName(Define::TextureSize::X256), this);
}

void OverrideDetail::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  // One entry per move; their content comes through OnScrolling. The sound is for rows that
  // ShowOverride has invalidated.
  for (const auto& row : SetList(*f_menuSprites[SPRITE_DIALOG], ROW, ROWS_MAX, static_cast<int32_t>(f_specialMoveList.size())))
    row->SetInvalidatedButtonSound(+Define::SE::Dialog, ButtonStatus::Decided);
  ShowTeam();
  ShowMembers();
  ShowStaff();
  Open();
}

void OverrideDetail::ShowTeam() {
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  const TeamEntity& team = *f_team;
  card.SetNameText(team.teamName.value(), "text_title");
  // During a match it keeps its name, and one that a stage has lent is nobody's to name.
  card.SetShown(Playing().game == nullptr && Work().serverSaveData->teamDictionary.Contains(team.teamNo), NAME_BUTTON);
  // The class is looked up from the same power as the total, so the two agree. A power of 12345
  // reads 12,345.
  const int32_t power = f_teamParam.CalcTeamPower(TeamParam::MemberCategory::All, true);
  card.SetText(engine::FormatText("{0:#,##0}", power), "text_team_power_total");
  card.SetNumberValue(TeamParam::FindTeamClassNumber(power), AlignmentType::Center, false, {"number", "class"});
  const FormationInfo* formation = Data::GetFormationInfo(team.formationID);
  card.SetText(formation != nullptr ? formation->name : "", "text_formation");
}

void OverrideDetail::ShowMembers() {
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  const TeamEntity& team = *f_team;
  // Clears every place first, since the loop below only writes those in which a member is found.
  for (const std::string_view place : TeamCard::MemberNames) TeamCard::ShowMember(*this, card, place, nullptr);
  int32_t fans = 0;
  for (const auto& member : f_teamParam.characterEntities) {
    if (member == nullptr) continue;
    // Fans count for each member present, also for one whose ID has no place in the team.
    fans += member->numFans;
    for (int32_t no = 0; no < Define::TEAM_MEMBER_NUM; ++no) {
      if (team.memberIDs[no] != member->ID()) continue;
      const std::string_view place = TeamCard::MemberNames[static_cast<size_t>(no)];
      TeamCard::ShowMember(*this, card, place, member.get());
      card.SetShown(member->ID() == team.captainID, {"captain_mark", place});
    }
  }
  TeamCard::ShowFieldPositions(card, team.formationID);
  card.SetText(engine::FormatText("{0:#,##0} / {1:#,##0}", fans, WorkArea::GetTotalFanNum()), "text_fan");
}

void OverrideDetail::ShowStaff() {
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  const TeamEntity& team = *f_team;
  // The ID for none is sorted out before the lookup. An ID that finds nothing ends up the same
  // way, with the text for no setting and a cost of 0.
  const TacticsInfo* tactics = team.tacticsID == Define::NO_TACTICS_ID ? nullptr : Data::GetTacticsInfo(team.tacticsID);
  card.SetText(tactics != nullptr ? tactics->name : Data::GetText("FRIEND_NO_SETTING", true), "text_tactics_name");
  card.SetText(engine::ToText(tactics != nullptr ? tactics->consumptionTTP : 0), "text_ttp");
  const CoachInfo* coach = team.coachID == Define::NO_COACH_ID ? nullptr : Data::GetCoachInfo(team.coachID);
  const ManagerInfo* manager = team.managerID == Define::NO_MANAGER_ID ? nullptr : Data::GetManagerInfo(team.managerID);
  SetPicture(card, "Textures/Coaches/" + (coach != nullptr ? coach->textureName : "coach_9000"), "texture_coach");
  SetPicture(card, "Textures/Managers/" + (manager != nullptr ? manager->textureName : "manager_9000"), "texture_manager");
  // These buttons open details by ID, so they are shown only where the lookup found something.
  card.SetShown(coach != nullptr, "button_coach");
  card.SetShown(manager != nullptr, "button_manager");
  card.SetShown(tactics != nullptr, "button_tactics");
}

void OverrideDetail::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const TeamEntity& team = *f_team;
  const int32_t leaderID = buttonName == "button_coach"     ? team.coachID.value()
                           : buttonName == "button_manager" ? team.managerID.value()
                           : buttonName == "button_tactics" ? team.tacticsID.value()
                                                            : -1;
  // The position in MemberButtonNames is also the index into memberIDs, so both need the same
  // order. A name that is not in it gives the size of the list, which together with -1 for the
  // leader means a button for the base dialog.
  const auto& members = TeamCard::MemberButtonNames;
  const auto member = std::ranges::find(members, buttonName) - members.begin();
  if (buttonName == NAME_BUTTON) {
    // The buttons rest while the keyboard is open; OnUpdate picks up what was typed and wakes
    // them.
    DisableButton();
    input()->swKeyboard->Open(GivenNames::Read(team.teamName.value()), NAME_LENGTH);
    f_typing = true;
  } else if (leaderID == -1 && member == std::ssize(members)) {
    Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  } else if (GetNumChildMenus() > 0) {
    // One child at a time: a press while a detail is open is dropped.
    return;
  } else if (leaderID != -1) {
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(leaderID)), CHILD_MENU_REWARD);
  } else {
    const int32_t ID = team.memberIDs[static_cast<int32_t>(member)];
    if (const auto detail = CharacterDetail::OfTeam(f_teamParam.characterEntities, ID))
      CreateChildMenu(AddTask(detail), CHILD_MENU_CHARACTER);
  }
}

void OverrideDetail::OnUpdate() {
  Dialog::OnUpdate();
  // Polls the keyboard until it closes. f_typing is then cleared at once, so a text is taken only
  // once.
  if (!f_typing || input()->swKeyboard->IsOpen()) return;
  f_typing = false;
  EnableButton();
  const std::string typed = WorkArea::StringPermission(input()->swKeyboard->GetText());
  // Blank input keeps the old name; the buttons are awake again by then either way.
  if (!IsBlankText(typed)) KeepName(std::string(TrimBlanks(typed)));
}

void OverrideDetail::KeepName(const std::string& name) {
  TeamEntity& team = *f_teamParam.teamEntity;
  // The new name is kept only once the server has taken it, so ShowTeam draws the old one after a
  // failure. The lambda copies name because the caller's string is gone when the answer comes.
  ConnectServer(Network::MakeRequest<Network::Connector::TeamNameRegister>(name, team.teamNo),
                CallbackMethodConnectEnded::Weak(this, [this, &team, name](bool success, auto&&...) {
                  if (success) team.teamName = name;
                  ShowTeam();
                }));
}

void OverrideDetail::OnScrolling(MenuSprite* row, int32_t index) {
  if (index >= 0 && index < std::ssize(f_specialMoveList))
    ShowOverride(*row, f_specialMoveList[static_cast<size_t>(index)], f_teamParam);
}

void OverrideDetail::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                              int32_t groupNo) {
  if (itemIndex < 0 || itemIndex >= std::ssize(f_specialMoveList) || GetNumChildMenus() > 0) return;
  CreateChildMenu(AddTask(MakeTask<OverrideTriggerDialog>(f_specialMoveList[static_cast<size_t>(itemIndex)])),
                  CHILD_MENU_TRIGGER);
}

// What it takes to play one

OverrideTriggerDialog::OverrideTriggerDialog(int32_t specialID) : Dialog(TRIGGER_LOOK), f_specialID(specialID) {}

void OverrideTriggerDialog::OnMenuSpriteSet() {
  const SpecialMoveInfo* info = Data::GetSpecialMoveInfo(f_specialID);
  // Title and message have to be in place before the base call below, which sets up the dialog.
  if (info != nullptr) f_title = info->name;
  // Ways after the third are left out, as there is no button for them.
  for (const SpecialMoveOverrideConditionInfo* way : Data::GetSpecialMoveOverrideConditionInfoList())
    if (way->overrideSpecialMoveID == f_specialID && f_conditionTexts.size() < DETAIL_BUTTONS.size())
      f_conditionTexts.push_back(way->conditionText);
  if (!f_conditionTexts.empty()) f_message = f_conditionTexts.front();
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const bool several = f_conditionTexts.size() > 1;
  for (size_t i = 0; i < DETAIL_BUTTONS.size(); ++i) {
    sprite.SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, DETAIL_BUTTONS[i]);
    sprite.SetShown(several && i < f_conditionTexts.size(), DETAIL_BUTTONS[i]);
  }
  for (const std::string_view arrow : {ARROW_LEFT, ARROW_RIGHT}) {
    sprite.SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, arrow);
    sprite.SetShown(several, arrow);
  }
  ShowCondition(0);
  Open();
}

void OverrideTriggerDialog::ShowCondition(size_t index) {
  f_pageNo = index;
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // Without conditions the list is empty, and page 0 has no text to set.
  if (index < f_conditionTexts.size()) sprite.SetText(f_conditionTexts[index], "text_detail");
  // The comparison serves as image number: 1 for the current page, 0 for the others.
  for (size_t i = 0; i < DETAIL_BUTTONS.size(); ++i) sprite.SetSwitchImageNo(i == index, DETAIL_BUTTONS[i]);
}

void OverrideTriggerDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The arrows go round: on page 0 of 3, left gives (0 + 3 - 1) % 3 = 2, and adding the count
  // first keeps the unsigned value from wrapping below zero. On page 2, right gives 0. The count
  // is tested because a remainder by zero is undefined.
  const size_t count = f_conditionTexts.size();
  const auto detail = std::ranges::find(DETAIL_BUTTONS, buttonName);
  if (detail != DETAIL_BUTTONS.end()) ShowCondition(static_cast<size_t>(detail - DETAIL_BUTTONS.begin()));
  else if (buttonName == ARROW_LEFT && count > 0) ShowCondition((f_pageNo + count - 1) % count);
  else if (buttonName == ARROW_RIGHT && count > 0) ShowCondition((f_pageNo + 1) % count);
  else Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

}  // namespace Orvane

/*
 * Fills the two layouts of a team card from the team entity, its characters and the master data.
 * `UpdateContent` is the way in for a whole redraw: it settles which team is meant, then hands the
 * number to the front, the back, the page guide and the balloon. The front reads the team's power,
 * possibly under a friend battle rule, and then passes each place to `ShowMember` for what any
 * card can show and to `ShowMarks` for what depends on this team. The back adds fans, formation,
 * tactics and staff. `f_markShown` is shared by the drawing of the marks and by the timer that
 * makes them pulse.
 */
#include "engine/Numbers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Figures.h"
#include "masterdata/Positions.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "match/play/Game.h"
#include "match/play/GamePools.h"
#include "match/play/Playing.h"
#include "player/ServerSaveData.h"
#include "player/Strengthening.h"
#include "player/TeamPossessions.h"
#include "player/strength/TeamParam.h"
#include "screens/team/CharacterList.h"
#include "screens/team/TeamCard.h"
#include "ui/Signs.h"

// What the card shows of a team, in front and behind.

namespace Orvane {

namespace {

// `ShowMember` hides all of these before it draws anyone. A sign that is shown for some members
// only has to be listed here, or it would stay behind when the next member takes the place.
constexpr std::array MEMBER_SIGNS{"captain_mark", "rarity", "rank_up", "levelcap", "limit_base", "number_level", "text_power",
                                  "attribute", "position", "texture", "ground", "event"};
// Indexed with the numeric value of `Define::FieldPosition`, so the order must follow that enum. A
// position past the end has no picture, and `ShowFieldPositions` hides its guide.
constexpr std::array<std::string_view, 4> FieldPositionGuideImageNames{"medal_position_fw", "medal_position_mf",
                                                                       "medal_position_df", "medal_position_gk"};

/// Layout units for each unit of a formation's places, and the height of the pitch's middle.
constexpr float FORMATION_SCALE = -3, FORMATION_MIDDLE = 64;

// 1234 becomes "1,234", and 0 stays "0" because the last digit of the format is obligatory.
std::string Thousands(int32_t value) { return engine::ToText(value, "#,##0"); }
// Pictures count from 1 and the limit breaks from 0: 0 gives `number_limit_1`, 9 gives
// `number_limit_10`. The clamp keeps anything outside 0 to 9 on the first or last picture.
std::string LimitImage(int32_t limitBreakCount) {
  return "number_limit_" + engine::ToText(std::clamp(limitBreakCount, 0, 9) + 1);
}

/// The characters themselves stand under the rule while their power is read.
class RuleForPower {
 public:
  // While a game runs the rule counts as 0, and then neither the constructor nor the destructor
  // touches the characters.
  RuleForPower(TeamParam& teamParam, int32_t ruleID) : f_teamParam(teamParam), f_ruleID(Playing().game == nullptr ? ruleID : 0) {
    if (f_ruleID == 0) return;
    // The bonds have to be copied before the rule is switched on, since the destructor writes
    // these very values back. An empty place gets a default entry, which the destructor passes
    // over.
    std::ranges::transform(teamParam.characterEntities, f_bonds.begin(),
                           [](const auto& member) { return member == nullptr ? KizunaRanks() : member->kizunaRanks(); });
    f_teamParam.EnableFriendBattleRule(f_ruleID);
  }
  // Undoes the constructor in reverse: first the rule goes, then each member gets the bonds that
  // were saved under its index. The list of characters must therefore keep its order while the
  // object lives.
  ~RuleForPower() {
    if (f_ruleID == 0) return;
    f_teamParam.DisableFriendBattleRule();
    // Those of a friend's characters can be worked out on his phone alone.
    for (size_t i = 0; i < f_bonds.size(); ++i)
      if (const auto& member = f_teamParam.characterEntities[i]) member->UpdateKizunaCorrection(f_bonds[i]);
  }

 private:
  TeamParam& f_teamParam;
  const int32_t f_ruleID;
  std::array<KizunaRanks, Define::TEAM_MEMBER_NUM> f_bonds;
};

}  // namespace

void TeamCard::UpdateContent(int32_t teamNo, int32_t overrideEffectDelay) {
  if (f_cardNormalSprite == nullptr) return;
  // Settled once here, so that all four parts below draw the same team and the page guide and the
  // balloon get a real number instead of -1.
  if (teamNo == -1) teamNo = f_currentTeamNo;
  UpdateNormalContent(teamNo);
  UpdateExtendContent(teamNo);
  UpdatePageGuide(teamNo);
  UpdateOverrideBalloon(teamNo, overrideEffectDelay);
}

// The front

void TeamCard::UpdateNormalContent(int32_t teamNo) {
  if (f_cardNormalSprite == nullptr) return;
  if (teamNo == -1) teamNo = f_currentTeamNo;
  const bool exists = GetTeamEntity(teamNo) != nullptr;
  for (const char* part : {"team_number", "text_team_name", "text_team_level", "text_team_power_total", "class"})
    f_cardNormalSprite->SetShown(exists, part);
  // A team that does not exist is drawn as free places without a formation. The return comes
  // before the name and the power are asked for, as there is no team to take them from.
  if (!exists) {
    for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; ++member) UpdateMember(member, -1);
    return ChangeFieldPositionGuide(-1);
  }
  // Teams count from 0 but their pictures from 1, with two digits: team 0 shows `team_number_01`,
  // team 9 `team_number_10`.
  f_cardNormalSprite->SetImage("team_number_" + engine::ToText(teamNo + 1, "D2"), "team_number");
  f_cardNormalSprite->SetNameText(GetTeamName(), "text_team_name");
  const std::unique_ptr<TeamParam> teamParam = GetTeamParam();
  // Stays in force to the end of the method, so the power of each member drawn by `UpdateMember`
  // falls under the rule as well as the total. It holds a reference to `*teamParam` and must be
  // declared after it: locals are destroyed in reverse order, and the destructor still needs the
  // characters.
  const RuleForPower rule(*teamParam, f_friendBattleRuleID);
  ShowPower(*teamParam);
  UpdateMember(teamNo);
  UpdateFieldPositionGuide();
}

// The part `text_team_level` shows a power too, that of the main members alone. The class follows
// from the total with the bench, so it can change when only the bench does.
void TeamCard::ShowPower(const TeamParam& teamParam) {
  const int32_t total = teamParam.CalcTeamPower(TeamParam::MemberCategory::All, true);
  f_cardNormalSprite->SetText(Thousands(teamParam.CalcTeamPower(TeamParam::MemberCategory::Main, true)), "text_team_level");
  f_cardNormalSprite->SetText(Thousands(total), "text_team_power_total");
  f_cardNormalSprite->SetNumberValue(TeamParam::FindTeamClassNumber(total), AlignmentType::Center, false, {"number", "class"});
}

void TeamCard::UpdateMember(int32_t teamNo) {
  const TeamEntity* team = GetTeamEntity(teamNo);
  for (int32_t member = 0; team != nullptr && member < Define::TEAM_MEMBER_NUM; ++member)
    UpdateMember(member, team->memberIDs[member]);
}

// The signs are cleared even when nobody stands there, because `ShowMember` gets null for an ID
// below 1. The marks come second, since `ShowMember` hides them along with the rest.
void TeamCard::UpdateMember(int32_t memberNo, int32_t characterID) {
  if (f_cardNormalSprite == nullptr) return;
  const std::shared_ptr<CharacterEntity> character = characterID < 1 ? nullptr : GetCharacterEntity(characterID);
  ShowMember(*this, *f_cardNormalSprite, MemberNames[static_cast<size_t>(memberNo)], character.get());
  if (character != nullptr) ShowMarks(memberNo, *character);
}

void TeamCard::ShowMember(Menu& menu, MenuSprite& card, std::string_view place, const CharacterEntity* member) {
  for (const char* sign : MEMBER_SIGNS) card.Hide({sign, place});
  const CharacterInfo* info = member == nullptr ? nullptr : member->info();
  if (info == nullptr) return;
  // The result of `SetSign` decides whether the part appears, so rarity, position and attribute
  // are shown one by one here, while the parts that every member has are shown together at the
  // end.
  const auto show = [&](const auto& images, auto value, std::string_view part) {
    card.SetShown(SetSign(card, images, value, {part, place}), {part, place});
  };
  show(Data::RarityImageNames, member->rarity(), "rarity");
  show(Data::FieldPositionImageNames, info->fieldPosition, "position");
  show(Data::AttributeImageNames, info->attribute, "attribute");
  card.SetImage(LimitImage(member->limitBreakCount()), {"limit", place});
  card.SetNumberValue(member->level(), AlignmentType::Right, false, {"number_level", place});
  card.SetText(engine::ToText(TeamParam::CalcCharacterPower(member, true)), {"text_power", place});
  menu.SetPicture(card, info->figureInfo->GetSealTextureName(Define::TextureSize::X256), {"texture", place}, LOAD_PRIORITY_HIGH);
  for (const char* part : {"limit_base", "number_level", "text_power", "texture", "ground"}) card.Show({part, place});
}

// The captain's mark depends on the team alone and stays when `f_markShown` is off. The other
// three need the flag as well as their own condition.
void TeamCard::ShowMarks(int32_t memberNo, const CharacterEntity& character) {
  const std::string_view place = MemberNames[static_cast<size_t>(memberNo)];
  const EventInfo* event = f_markShown ? FindSpecialSkillEvent(character) : nullptr;
  f_cardNormalSprite->SetShown(event != nullptr, {"event", place});
  if (event != nullptr)
    f_cardNormalSprite->SetImage(WorkArea::GetEventTypeSortImageName(event->eventType), {"guide_event", place});
  const TeamEntity* team = GetTeamEntity();
  f_cardNormalSprite->SetShown(team != nullptr && team->captainID == character.ID(), {"captain_mark", place});
  f_cardNormalSprite->SetShown(f_markShown && character.CanEvolution(), {"rank_up", place});
  f_cardNormalSprite->SetShown(f_markShown && CanReleaseLevelCap(character), {"levelcap", place});
}

void TeamCard::UpdateFieldPositionGuide() {
  const TeamEntity* team = GetTeamEntity();
  ChangeFieldPositionGuide(team != nullptr ? team->formationID.value() : -1);
}

void TeamCard::ChangeFieldPositionGuide(int32_t formationID) {
  if (f_cardNormalSprite == nullptr) return;
  ShowFieldPositions(*f_cardNormalSprite, formationID);
  // Another layout behind the card need not have these guides, so the back is left alone then.
  // Only the front is tested for null above, so the back has to exist whenever the front does and
  // shows the team.
  if (f_backShowsTeam) ShowFieldPositions(*f_cardExtendSprite, formationID, "guide_position_sub");
}

void TeamCard::ShowFieldPositions(MenuSprite& card, int32_t formationID, std::string_view part) {
  const FormationPositionInfo* formation = formationID == -1 ? nullptr : Data::GetFormationPositionInfo(formationID);
  for (int32_t member = 0; member < Define::TEAM_MEMBER_NUM; ++member) {
    const auto position =
        static_cast<size_t>(formation != nullptr ? formation->GetFieldPosition(member) : Define::FieldPosition::None);
    // The bench has no place on the pitch and never gets a guide. A negative position would turn
    // into a huge number in the cast, so the one comparison covers both ends of the array.
    const bool shown = member < Define::TEAM_MEMBER_NUM_MAIN && position < FieldPositionGuideImageNames.size();
    const PartAddress guide(part, MemberNames[static_cast<size_t>(member)]);
    card.SetShown(shown, guide);
    if (shown) card.SetImage(FieldPositionGuideImageNames[position], guide);
  }
}

// The back

void TeamCard::UpdateExtendContent(int32_t teamNo) {
  const TeamEntity* team = GetTeamEntity(teamNo);
  // Without a team the back keeps what it showed last; only the front is emptied.
  if (f_cardExtendSprite == nullptr || team == nullptr) return;
  f_cardExtendSprite->SetText(Thousands(GetNumFan(teamNo)) + " / " + Thousands(GetTotalFan()), "text_fan");
  if (const FormationInfo* formation = Data::GetFormationInfo(team->formationID))
    f_cardExtendSprite->SetText(formation->name, "text_formation");
  if (const FormationPositionInfo* formation = Data::GetFormationPositionInfo(team->formationID)) {
    // The layout has marks for the main members only, named from "1" on, so a longer list of
    // positions is cut off.
    const size_t count = std::min<size_t>(formation->positions.size(), Define::TEAM_MEMBER_NUM_MAIN);
    for (size_t i = 0; i < count; ++i) {
      const CharacterPositionInfo& position = formation->positions[i];
      const std::string mark = engine::ToText(i + 1);
      // A position without a picture keeps the one that its mark already has, but the mark is
      // still moved.
      if (const auto image = static_cast<size_t>(position.fieldPosition); image < std::size(Data::FormationImageNames))
        f_cardExtendSprite->SetImage(Data::FormationImageNames[image], {mark, "position"});
      // The negative scale mirrors both axes. A place at X 10 and Z 20 lands at -30 and 64 - 60 =
      // 4.
      f_cardExtendSprite->SetPosition({FORMATION_SCALE * static_cast<float>(position.positionX),
                                       FORMATION_MIDDLE + FORMATION_SCALE * static_cast<float>(position.positionZ), 0},
                                      {mark, "position"});
    }
  }
  ShowTactics(*team);
  ShowStaff(*team);
  if (f_overrideListEnabled) UpdateOverrideList(0);
}

void TeamCard::ShowTactics(const TeamEntity& team) {
  const TacticsInfo* tactics = team.tacticsID == Define::NO_TACTICS_ID ? nullptr : Data::GetTacticsInfo(team.tacticsID);
  const Game* game = Playing().game;
  // During a game the cost comes from the pools of the player's team there, not from `team`.
  // Otherwise it is worked out from what the members take off. It is passed on together with the
  // plain cost of the tactic, and both are 0 without one.
  const int32_t cost = tactics == nullptr ? 0
                       : game != nullptr  ? game->pools->GetTacticsTTP(Playing().myTeam)
                                          : tactics->CalcTTP(GetTeamParam()->CalcCharacterTotalReduceTTP());
  f_tacticsCost.Show(*f_cardExtendSprite, "text_ttp", tactics != nullptr ? tactics->consumptionTTP : 0, cost);
  f_cardExtendSprite->SetText(tactics != nullptr ? tactics->name : Data::GetText("FRIEND_NO_SETTING", true), "text_tactics_name");
  f_cardExtendSprite->Hide("icon_attribute");
  f_cardExtendSprite->InvalidateButton(tactics == nullptr, "button_tactics");
}

void TeamCard::ShowStaff(const TeamEntity& team) {
  const auto show = [this](const auto* info, const auto& owned, int32_t ID, const std::string& folder, const char* nobody,
                           const char* picture, const char* level, const char* button) {
    f_cardExtendSprite->InvalidateButton(info == nullptr, button);
    SetPicture(*f_cardExtendSprite, folder + (info != nullptr ? info->textureName : nobody), picture);
    const auto* entity = info != nullptr ? owned.Find(ID) : nullptr;
    f_cardExtendSprite->SetShown(entity != nullptr, level);
    if (entity != nullptr) f_cardExtendSprite->SetImage(LimitImage((*entity)->limitBreakCount()), level);
  };
  const ServerSaveData& player = *Work().serverSaveData;
  show(team.coachID == Define::NO_COACH_ID ? nullptr : Data::GetCoachInfo(team.coachID), player.coachDictionaey, team.coachID,
       "Textures/Coaches/", "coach_9000", "texture_coach", "level_coach", "button_coach");
  show(team.managerID == Define::NO_MANAGER_ID ? nullptr : Data::GetManagerInfo(team.managerID), player.managerDictionaey,
       team.managerID, "Textures/Managers/", "manager_9000", "texture_manager", "level_manager", "button_manager");
}

// The bench counts as well. Free places and characters that cannot be found add nothing, and a
// missing team gives 0.
int32_t TeamCard::GetNumFan(int32_t teamNo) const {
  const TeamEntity* team = GetTeamEntity(teamNo);
  int32_t fans = 0;
  for (int32_t member = 0; team != nullptr && member < Define::TEAM_MEMBER_NUM; ++member)
    if (const auto character = team->memberIDs[member] == -1 ? nullptr : GetCharacterEntity(team->memberIDs[member]))
      fans += character->numFans;
  return fans;
}

void TeamCard::ShowExtendFieldPosition() {
  if (f_cardExtendSprite != nullptr) f_cardExtendSprite->Show("guide");
}
void TeamCard::HideExtendFieldPosition() {
  if (f_cardExtendSprite != nullptr) f_cardExtendSprite->Hide("guide");
}
void TeamCard::HideTeamNo() {
  if (f_cardNormalSprite != nullptr) f_cardNormalSprite->Hide("team_number");
}
void TeamCard::ShowCard() {
  if (f_cardNormalSprite == nullptr) return;
  f_cardNormalSprite->Show();
  f_cardExtendSprite->Show();
}

// What moves while the card is open

void TeamCard::OnMarkAnimation() {
  // Taken from the running time instead of a counter of its own, so a restarted animation falls in
  // with the same rhythm. The angle goes from 0 to 350 in steps of 10 and begins again after 36.
  const float shine = Mathf::Sin(static_cast<float>(Work().main->GetAliveTime() % 36) * 10);
  const float shown = f_markShown ? 1.0f : 0.0f;
  f_cardNormalSprite->SetAlpha(shine * shown, "rank_up");
  f_cardNormalSprite->SetAlpha(shine * shown, "event");
  // Runs against the other two: when `shine` is 0 they are invisible and this one is fully there,
  // so marks on the same member take turns.
  f_cardNormalSprite->SetAlpha((1 - shine) * shown, "levelcap");
  // Each run books the next one, a tick later, and keeps its ID; cancelling that timer ends the
  // chain. The front is used without a test, so the first run must wait until it is there.
  f_animationTimerEventID = EntryTimerEvent([this] { OnMarkAnimation(); }, 1);
}

// Two separate pairs: `Default` and `Selected` tint the picture, `Hit` and `NoHit` switch the
// shine. Neither pair resets the other, so a member that was both needs both calls. The index goes
// straight into `MemberNames` and must be a valid place.
void TeamCard::SetColor(ColorType colorType, int32_t index) {
  if (f_cardNormalSprite == nullptr) return;
  const std::string_view member = MemberNames[static_cast<size_t>(index)];
  switch (colorType) {
    case ColorType::Default: return f_cardNormalSprite->SetColor(Color::white(), {"texture", member});
    case ColorType::Selected: return f_cardNormalSprite->SetColor(Color(170, 170, 170), {"texture", member});
    case ColorType::Hit: return f_cardNormalSprite->Show({"shine", member});
    case ColorType::NoHit: return f_cardNormalSprite->Hide({"shine", member});
  }
}
void TeamCard::SetColorBackGround(BGColorType colorType, int32_t index) {
  if (f_cardNormalSprite == nullptr) return;
  f_cardNormalSprite->SetColor(colorType == BGColorType::MyTeam ? Color(72, 204, 255) : Color(255, 152, 0),
                               {"base", MemberNames[static_cast<size_t>(index)]});
}

// What teams give to their members

void TeamCard::CalcTeamCorrection() {
  for (const auto& team : f_teamEntityList)
    if (team != nullptr) team->CalcTeamCorrection();
}
// Walks the list as it is now. A team that was put in after `CalcTeamCorrection` is reset too, and
// one that was taken out is not.
void TeamCard::ResetTeamCorrection() {
  for (const auto& team : f_teamEntityList)
    if (team != nullptr) team->ResetTeamCorrection();
}

}  // namespace Orvane

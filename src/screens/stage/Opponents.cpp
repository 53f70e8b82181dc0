/*
 * Writes the opposing team onto the panel of a match: cards of the members, power, formation,
 * tactics and leaders, and characters worth taking along. No state is kept; the functions read the
 * team's master data and the members computed for it, and write to named parts of the panel. A
 * part inside another is addressed by a list with the inner name first. What a team lacks is
 * hidden or gets a fallback text or picture.
 */
#include "screens/stage/Opponents.h"

#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Positions.h"
#include "masterdata/Staff.h"
#include "masterdata/Teams.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "screens/stage/StageDetail.h"
#include "ui/MenuSprite.h"

namespace Orvane::Opponents {

using MemberCategory = TeamParam::MemberCategory;

namespace {

/// Stronger opponents keep it to themselves.
constexpr int32_t LEVEL_SHOWN_MAX = 50;

std::string SealOf(const CharacterInfo& character) {
  return character.figureInfo == nullptr ? std::string() : character.figureInfo->GetSealTextureName(Define::TextureSize::X256);
}
template <size_t SIZE>
std::string_view ImageOf(const std::string_view (&images)[SIZE], int32_t number) {
  // A number outside the table takes the nearest end: with 5 images, 7 gives the last and -1 the
  // first.
  return images[static_cast<size_t>(std::clamp<int32_t>(number, 0, SIZE - 1))];
}

void ShowMember(Menu& menu, MenuSprite& panel, std::string_view card, int32_t ID, const TeamInfo& team, const TeamParam& members,
                bool hidden) {
  // Searched by ID and not by place, and the list may hold empty entries.
  const auto entity = std::ranges::find_if(members.characterEntities,
                                           [ID](const auto& member) { return member != nullptr && member->ID() == ID; });
  const CharacterInfo* info = entity == members.characterEntities.end() ? nullptr : (*entity)->info();
  // A card without a member is hidden and left at that; the remaining parts keep whatever they
  // showed before.
  panel.SetShown(info != nullptr, {"view", card});
  panel.SetShown(info != nullptr, {"texture", card});
  panel.SetShown(info != nullptr && ID == team.captainID, {"captain_mark", card});
  if (info == nullptr) return;

  // Attribute and position are read from the base character, while the seal comes from the
  // character itself. Without a base entry the character serves as its own.
  const CharacterInfo* base = Data::GetCharacterInfo(info->baseID);
  if (base == nullptr) base = info;
  const CharacterEntity& member = **entity;
  menu.SetPicture(panel, SealOf(*info), {"texture", card});
  panel.SetImage(ImageOf(StageDetailDialog::ImageNameRaritys, +member.rarity()), {"rarity", card});
  panel.SetText(hidden || member.level() > LEVEL_SHOWN_MAX ? "??" : std::to_string(member.level()), {"text_level", card});
  panel.SetImage(ImageOf(Data::AttributeImageNames, +base->attribute), {"attribute", card});
  panel.SetImage(ImageOf(Data::FieldPositionImageNames, +base->fieldPosition), {"position", card});
  // The image numbers begin at 1, so a member without any limit break shows number_limit_1.
  panel.SetImage(hidden ? "icon_unknown" : "number_limit_" + std::to_string(member.limitBreakCount() + 1), {"limit", card});
}

void ShowFormation(MenuSprite& panel, int32_t formationID) {
  const FormationInfo* formation = Data::GetFormationInfo(formationID);
  panel.SetText(formation == nullptr ? std::string() : formation->name, "text_formation");
  const FormationPositionInfo* places = Data::GetFormationPositionInfo(formationID);
  panel.SetShown(places != nullptr, {"position", "field"});
  // Without places the field is hidden and the loop does not run. Markers are named from 1, places
  // counted from 0.
  for (int32_t i = 0; places != nullptr && i < Define::TEAM_MEMBER_NUM_MAIN; ++i) {
    const std::string marker = std::to_string(i + 1);
    const engine::Vector3 place = places->GetPosition(i);
    panel.SetImage(ImageOf(Data::FormationImageNames, +places->GetFieldPosition(i)), {marker, "position"});
    // Turns a place on the pitch into one on the panel, three times as large and with both axes
    // reversed. For x = 10 and z = 20 the marker goes to (-30, 4).
    panel.SetPosition({-3 * place.x, 64 - 3 * place.z, 0}, {marker, "position"});
  }
}

void ShowTactics(MenuSprite& panel, const TeamInfo& team, const TeamParam& members) {
  // A team may name tactics whose entry cannot be found; that is treated like having none.
  const TacticsInfo* tactics = team.tacticsID == Define::NO_TACTICS_ID ? nullptr : team.tacticsInfo;
  panel.SetText(tactics == nullptr ? Data::GetText("MAP_STAGEDETAIL_NO_TACTICS", true) : tactics->name, "text_tactics_name");
  if (tactics == nullptr) return panel.SetText("-", "text_ttp");
  // The cost takes into account what the members together save.
  panel.SetText(std::to_string(tactics->CalcTTP(members.CalcCharacterTotalReduceTTP())), "text_ttp");
}

}  // namespace

// Card and member belong together by index, so memberIDs needs at least as many places as there
// are card names.
void ShowMembers(Menu& menu, MenuSprite& panel, const TeamInfo& team, const TeamParam& members, bool hidden) {
  for (size_t i = 0; i < StageDetailDialog::PartsNameMembers.size(); ++i)
    ShowMember(menu, panel, StageDetailDialog::PartsNameMembers[i], team.memberIDs[i], team, members, hidden);
}

void ShowTeam(Menu& menu, MenuSprite& panel, const TeamInfo& team, const TeamParam& members) {
  // The total covers all members and also decides the class below, so the two agree. The second
  // figure counts the main members alone.
  const int32_t power = members.CalcTeamPower(MemberCategory::All, true);
  panel.SetNameText(Network::Player::GetLeaderName(team), "text_team_name");
  panel.SetText(engine::ToText(power, "#,##0"), "text_team_level_total");
  panel.SetText(engine::ToText(members.CalcTeamPower(MemberCategory::Main, true), "#,##0"), "text_team_level");
  panel.SetNumberValue(TeamParam::FindTeamClassNumber(power), AlignmentType::Center, false, {"number", "class"});
  ShowFormation(panel, team.formationID);
  ShowTactics(panel, team, members);
  menu.SetPicture(panel, "Textures/Coaches/" + (team.coachInfo == nullptr ? "coach_9001" : team.coachInfo->textureName),
                  {"texture_coach", "button_coach"});
  menu.SetPicture(panel, "Textures/Managers/" + (team.managerInfo == nullptr ? "manager_9001" : team.managerInfo->textureName),
                  {"texture_manager", "button_manager"});
  // Nobody there, nothing to open.
  for (const std::string_view button : {"button_coach", "button_manager", "button_tactics"})
    panel.PauseButton(FindLeader(team, button) < 1, button);
}

// ShowTeam pauses a button when this is below 1, so the -1 for an unknown name counts as nobody
// too.
int32_t FindLeader(const TeamInfo& team, std::string_view buttonName) {
  if (buttonName == "button_coach") return team.coachID;
  if (buttonName == "button_manager") return team.managerID;
  return buttonName == "button_tactics" ? team.tacticsID : -1;
}

// Without a character the button is hidden and nothing else on it is touched.
void ShowWanted(Menu& menu, MenuSprite& panel, std::string_view button, const CharacterInfo* character, bool inTeam) {
  panel.SetShown(character != nullptr, button);
  if (character == nullptr) return;
  // Both versions of the seal get the same picture, and afterwards exactly one of them is shown.
  for (const std::string_view part : {"texture_seal", "texture_seal_saturation"})
    menu.SetPicture(panel, SealOf(*character), {part, button});
  panel.SetShown(inTeam, {"texture_seal", button});
  panel.SetShown(!inTeam, {"texture_seal_saturation", button});
  // The mark depends on owning the character, not on the team: one who is owned but left out is
  // grey without a mark.
  panel.SetShown(Work().serverSaveData->GetCharacterEntity(character->ID) == nullptr, {"guide", button});
  panel.SetColor(inTeam ? Color(68, 204, 255) : Color(153, 153, 153), {"button", button});
}

}  // namespace Orvane::Opponents

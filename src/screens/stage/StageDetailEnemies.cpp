// Who waits at a stage, whom the player meets there more often, and how the two teams compare.
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Positions.h"
#include "masterdata/Staff.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/play/Game.h"
#include "match/play/GameInfo.h"
#include "match/play/TeamParam.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "screens/stage/StageDetail.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using enum StageCategory;
using MemberCategory = TeamParam::MemberCategory;

namespace {
/// Stronger opponents keep it to themselves.
constexpr int32_t LEVEL_SHOWN_MAX = 50;
constexpr std::string_view NO_TACTICS = "タクティクスなし";

std::string SealOf(const CharacterInfo& character) {
  return character.figureInfo == nullptr ? std::string() : character.figureInfo->GetSealTextureName(Define::TextureSize::X256);
}
template <size_t SIZE>
std::string_view ImageOf(const std::string_view (&images)[SIZE], int32_t number) {
  return images[static_cast<size_t>(std::clamp<int32_t>(number, 0, SIZE - 1))];
}
int32_t CalcOwnPower(MemberCategory members, const StageInfo& stage) {
  // The members of a match are the player's own characters: nothing may act on them anew while it goes on.
  if (const Game* game = Work().game) return game->GetTeamParam(Work().GetMyTeam())->CalcTeamPower(members, true);
  return TeamParam(TeamParam::Owner::Myself, &stage).CalcTeamPower(members, true);
}
}  // namespace

void StageDetailDialog::SetEnemyInfos() {
  const TeamInfo* team = f_stageInfo->enemyTeamInfo;
  if (team == nullptr) return;
  f_enemyTeamParam = std::make_unique<TeamParam>(TeamParam::Owner::Enemy, f_stageInfo);
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) SetEnemyMember(i);

  const int32_t power = f_enemyTeamParam->CalcTeamPower(MemberCategory::All, true);
  f_base->SetText(team->playerName.empty() ? team->name : team->playerName, "text_team_name");
  f_base->SetText(engine::ToText(power, "#,##0"), "text_team_level_total");
  f_base->SetText(engine::ToText(f_enemyTeamParam->CalcTeamPower(MemberCategory::Main, true), "#,##0"), "text_team_level");
  f_base->SetNumberValue(TeamParam::FindTeamClassNumber(power), AlignmentType::Center, false, {"number", "class"});
  SetFormation(team->formationID);
  SetEnemyTactics(*team);
  SetPicture("Textures/Coaches/" + (team->coachInfo == nullptr ? "coach_9001" : team->coachInfo->textureName), {"texture_coach", "button_coach"});
  SetPicture("Textures/Managers/" + (team->managerInfo == nullptr ? "manager_9001" : team->managerInfo->textureName), {"texture_manager", "button_manager"});
  SetWinRateText();
}

void StageDetailDialog::SetEnemyMember(int32_t index) {
  const std::string_view card = PartsNameMembers[static_cast<size_t>(index)];
  const TeamInfo& team = *f_stageInfo->enemyTeamInfo;
  const int32_t ID = team.memberIDs[static_cast<size_t>(index)];
  const auto entity = std::ranges::find_if(f_enemyTeamParam->characterEntities, [ID](const auto& member) { return member != nullptr && member->ID() == ID; });
  const CharacterInfo* info = entity == f_enemyTeamParam->characterEntities.end() ? nullptr : (*entity)->info();
  f_base->SetShown(info != nullptr, {"view", card});
  f_base->SetShown(info != nullptr, {"texture", card});
  f_base->SetShown(info != nullptr && ID == team.captainID, {"captain_mark", card});
  if (info == nullptr) return;

  const CharacterInfo* base = Data::GetCharacterInfo(info->baseID);
  if (base == nullptr) base = info;
  const CharacterEntity& member = **entity;
  const bool hidden = f_category == StrongEnemy;
  SetPicture(SealOf(*info), {"texture", card});
  f_base->SetImage(ImageOf(ImageNameRaritys, +member.rarity()), {"rarity", card});
  f_base->SetText(hidden || member.level() > LEVEL_SHOWN_MAX ? "??" : std::to_string(member.level()), {"text_level", card});
  f_base->SetImage(ImageOf(Data::AttributeImageNames, +base->attribute), {"attribute", card});
  f_base->SetImage(ImageOf(Data::FieldPositionImageNames, +base->fieldPosition), {"position", card});
  f_base->SetImage(hidden ? "icon_unknown" : "number_limit_" + std::to_string(member.limitBreakCount() + 1), {"limit", card});
}

void StageDetailDialog::SetFormation(int32_t formationID) {
  const FormationInfo* formation = Data::GetFormationInfo(formationID);
  f_base->SetText(formation == nullptr ? std::string() : formation->name, "text_formation");
  const FormationPositionInfo* places = Data::GetFormationPositionInfo(formationID);
  f_base->SetShown(places != nullptr, {"position", "field"});
  for (int32_t i = 0; places != nullptr && i < Define::TEAM_MEMBER_NUM_MAIN; ++i) {
    const std::string marker = std::to_string(i + 1);
    const engine::Vector3 place = places->GetPosition(i);
    f_base->SetImage(ImageOf(Data::FormationImageNames, +places->GetFieldPosition(i)), {marker, "position"});
    f_base->SetPosition({-3 * place.x, 64 - 3 * place.z, 0}, {marker, "position"});
  }
}

void StageDetailDialog::SetEnemyTactics(const TeamInfo& team) {
  const TacticsInfo* tactics = team.tacticsID == Define::NO_TACTICS_ID ? nullptr : team.tacticsInfo;
  f_base->SetText(tactics == nullptr ? std::string(NO_TACTICS) : tactics->name, "text_tactics_name");
  if (tactics == nullptr) return f_base->SetText("-", "text_ttp");
  const float reduced = static_cast<float>(f_enemyTeamParam->CalcCharacterTotalReduceTTP()) / 100 * static_cast<float>(tactics->consumptionTTP);
  f_base->SetText(std::to_string(tactics->consumptionTTP - Mathf::RoundToInt(reduced)), "text_ttp");
}

// The chances

void StageDetailDialog::SetWinRateText() {
  if (f_enemyTeamParam == nullptr) return;
  struct Chance {
    Define::ParamType difference;
    Color color;
  };
  static const Color GOOD{0, 204, 255}, EVEN{255, 152, 0}, BAD{255, 52, 70};
  static const Chance CHANCES[]{{Define::ParamType::WinRatePowerDifference1, GOOD}, {Define::ParamType::WinRatePowerDifference2, GOOD},
                                {Define::ParamType::WinRatePowerDifference3, EVEN}, {Define::ParamType::WinRatePowerDifference4, EVEN},
                                {Define::ParamType::WinRatePowerDifference5, EVEN}, {Define::ParamType::WinRatePowerDifference6, BAD}};

  const bool benchLeftOut = Work().gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle || f_category == StrongEnemy;
  const MemberCategory members = benchLeftOut ? MemberCategory::Main : MemberCategory::All;
  const int32_t difference = CalcOwnPower(members, *f_stageInfo) - f_enemyTeamParam->CalcTeamPower(members, true);
  const Chance* chance = std::ranges::find_if(CHANCES, [=](const Chance& c) { return difference >= Data::GetDefineParam(c.difference); });
  f_base->SetText(Data::GetText("MAP_WIN_RATE_" + std::to_string(chance - CHANCES + 1), true), "text_win_count");
  f_base->SetColor(chance == std::end(CHANCES) ? BAD : chance->color, "text_win_count");
}

// Who comes more often when they are in the team

bool StageDetailDialog::ExistInTeam(int32_t characterID) const {
  return f_teamEntity != nullptr && std::ranges::any_of(f_teamEntity->memberIDs, [=](int32_t ID) { return ID == characterID; });
}

void StageDetailDialog::SetProbailityIncreaseCharacter() {
  for (size_t i = 0; i < f_stageInfo->probabilityIncreaseCharacterIDs.size(); ++i) {
    const std::string button = "button_character_" + std::to_string(i);
    const int32_t ID = f_stageInfo->probabilityIncreaseCharacterIDs[i];
    const CharacterInfo* character = ID < 1 ? nullptr : Data::GetCharacterInfo(ID);
    f_base->SetShown(character != nullptr, button);
    if (character == nullptr) continue;
    const bool inTeam = ExistInTeam(ID);
    for (const std::string_view part : {"texture_seal", "texture_seal_saturation"}) SetPicture(SealOf(*character), {part, button});
    f_base->SetShown(inTeam, {"texture_seal", button});
    f_base->SetShown(!inTeam, {"texture_seal_saturation", button});
    f_base->SetShown(Work().serverSaveData->GetCharacterEntity(ID) == nullptr, {"guide", button});
    f_base->SetColor(inTeam ? Color(68, 204, 255) : Color(153, 153, 153), {"button", button});
  }
}

}  // namespace Orvane

/*
 * Turns sheet rows into team records and links them together. The SetData methods let the row fill
 * the marked columns, then add what a plain read leaves out: indexed columns, derived values and
 * requests for position files. Computer teams take two steps. Create reads them into a list and a
 * dictionary per difficulty level, and SetReference then seats characters in them and looks up
 * formation, tactics and staff by ID. The second step finds teams through Data, so they must be
 * available there first.
 */
#include "masterdata/Teams.h"

#include "engine/Numbers.h"
#include "framework/Mathf.h"
#include "masterdata/Data.h"
#include "masterdata/Staff.h"
#include "player/TeamPossessions.h"

namespace Orvane {

namespace {
// Only adds the path to the load in progress. ID 12 under "Texts/Formations/" becomes
// "Texts/Formations/12".
void AskForPositions(const char* directory, int32_t ID) {
  TableLoad::Current().positionFiles.push_back(directory + engine::ToText(ID));
}
}  // namespace

void FormationInfo::SetData(Rows& row) {
  row.Read(this);
  AskForPositions("Texts/Formations/", ID);
}

void TacticsInfo::SetData(Rows& row) {
  constexpr int32_t ACTORS = 8;
  row.Read(this);
  // Keeps the last seven digits: ID 20000123 gives 123. The position file below is still asked for
  // by the full ID.
  fileID = ID % 10000000;
  // All eight slots are read, whatever numOfPlayingActors says, so a fresh record ends up with
  // eight entries in slot order.
  for (int32_t n = 0; n < ACTORS; ++n) {
    auto* actor = MakeRecord<TacticsClipActorInfo>();
    actor->type = static_cast<Define::ActorType>(row.Integer("ACTOR_TYPE", n));
    actor->conditionType = static_cast<Define::ActorConditionType>(row.Integer("ACTOR_CONDITION_TYPE", n));
    actor->subConditionType = static_cast<Define::ActorSubConditionType>(row.Integer("ACTOR_SUB_CONDITION_TYPE", n));
    actor->tacticsEffect = static_cast<Define::TacticsEffect>(row.Integer("ACTOR_EFFECT", n));
    actor->GP = row.Integer("GP", n);
    actor->TP = row.Integer("TP", n);
    actor->KP = row.Integer("KP", n);
    actor->SP = row.Integer("SP", n);
    clipActorInfoList.push_back(actor);
  }
  AskForPositions("Texts/Tactics/", ID);
}

std::string_view TacticsInfo::directoryName() const { return usedDummyData ? "Tactics/_Dummies" : "Tactics"; }

int32_t TacticsInfo::CalcTTP(int32_t reduction) const {
  // A negative reduction counts as 0. With a cost of 40 and a reduction of 15, the share is 0.15,
  // 6 comes off and 34 is left. The amount taken off is rounded, not the result.
  const float share = static_cast<float>(std::max(reduction, 0)) / 100;
  return consumptionTTP - Mathf::RoundToInt(share * static_cast<float>(consumptionTTP));
}

void TeamColorInfo::SetData(Rows& row) {
  row.Read(this);
  // Each of the three columns holds two values in a row: index 0 for color3D and index 1 for
  // color2D.
  const auto color = [&](int32_t n) { return Color(row.Integer("R", n), row.Integer("G", n), row.Integer("B", n), 0); };
  color3D = color(0);
  color2D = color(1);
  // Has to follow Read, which puts the bare frame name into this field.
  color2DFrameName = "Textures/Medals/" + color2DFrameName;
}

// Teams of the computer

namespace {
// Create finds a group's sheet and team type here. The type does not identify the group: three
// groups give Story teams, and two share the Pickup sheet and type.
constexpr struct {
  DataGroup group;
  DataType dataType;
  TeamInfo::Type type;
} TEAM_SHEETS[] = {
    {DataGroup::Team00, DataType::Team00Info, TeamInfo::Type::Story},
    {DataGroup::Team10, DataType::Team10Info, TeamInfo::Type::Story},
    {DataGroup::Team20, DataType::Team20Info, TeamInfo::Type::Story},
    {DataGroup::TeamTest, DataType::TeamTestInfo, TeamInfo::Type::Test},
    {DataGroup::TeamTutorial, DataType::TeamTutorialInfo, TeamInfo::Type::Tutorial},
    {DataGroup::TeamPickup, DataType::TeamPickupInfo, TeamInfo::Type::Pickup},
    {DataGroup::TeamEventNoDifficulty, DataType::TeamPickupInfo, TeamInfo::Type::Pickup},
    {DataGroup::TeamDayOfWeek, DataType::TeamDayOfWeekInfo, TeamInfo::Type::DayOfWeek},
    {DataGroup::TeamMulti, DataType::TeamMultiInfo, TeamInfo::Type::Multi},
    {DataGroup::TeamRanking, DataType::TeamRankingInfo, TeamInfo::Type::Ranking},
    {DataGroup::TeamRankingBoss, DataType::TeamRankingBossInfo, TeamInfo::Type::RankingBoss},
    {DataGroup::TeamTrainingGround, DataType::TeamTrainingGroundInfo, TeamInfo::Type::TrainingGround},
    {DataGroup::TeamStrongEnemy, DataType::TeamStrongEnemyInfo, TeamInfo::Type::StrongEnemy},
};
constexpr Define::DifficultyLevel LEVELS[] = {Define::DifficultyLevel::Lv1, Define::DifficultyLevel::Lv2,
                                              Define::DifficultyLevel::Lv3};
}  // namespace

// The sheet name does not depend on the level, so the levels get separate records with the same
// sheet values. They come to differ when members and staff are linked.
void TeamInfo::Create(DataGroup group, Lists& lists, Dictionaries& dictionaries,
                      const CharacterInfo::FixedDictionaries& fixedCharacterInfoDictionaries) {
  // A boss joins the teams that are there; every other group takes their place.
  const auto goes = [group](const TeamInfo* team) {
    // Loading a Story group therefore removes boss teams too, while loading the bosses removes
    // only earlier bosses.
    return group != DataGroup::TeamRankingBoss || team->type == Type::RankingBoss;
  };
  // This runs before the sheet lookup, so a group that is not in TEAM_SHEETS still leaves lists
  // that exist but are empty.
  for (Define::DifficultyLevel level : LEVELS) {
    if (!lists[+level]) lists[+level].emplace();
    if (!dictionaries[+level]) dictionaries[+level].emplace();
    std::erase_if(*lists[+level], goes);
    // Remove returns the entry to go on with, so the loop never steps on from a removed one.
    for (auto entry = dictionaries[+level]->begin(); entry != dictionaries[+level]->end();)
      entry = goes(entry->second) ? dictionaries[+level]->Remove(entry) : std::next(entry);
  }

  const auto* sheet = std::ranges::find(TEAM_SHEETS, group, [](const auto& entry) { return entry.group; });
  if (sheet == std::end(TEAM_SHEETS)) return;
  for (Define::DifficultyLevel level : LEVELS) {
    // Only the presence of the characters' dictionary counts; a level without one gets no teams.
    if (!fixedCharacterInfoDictionaries[+level]) continue;
    ReadTable(GetSheetName(sheet->dataType), Columns(), [&](Rows& row) {
      auto* team = MakeRecord<TeamInfo>();
      team->SetData(row, sheet->type);
      Enter(row, team, *lists[+level], *dictionaries[+level]);
    });
  }
}

void TeamInfo::SetData(Rows& row, Type kind) {
  type = kind;
  row.Read(this, kind == Type::RankingBoss ? BOSS : OTHERS);
  // These two kinds use their first COM_ID for all three entries.
  if (kind == Type::Multi || kind == Type::Ranking) aiIDs.fill(aiIDs[0]);
}

namespace {
/// The first free place on the field or the bench. Whoever has a place keeps it.
void Place(TeamInfo& team, CharacterInfo* member) {
  // Compares record pointers, not IDs, so linking the same characters again changes nothing.
  if (std::ranges::find(team.memberInfos, member) != team.memberInfos.end()) return;
  // With five main places, the field is 0 to 4 and the bench starts at 5. A member whose part is
  // full gets no place, even if the other part has room.
  const int32_t begin = member->bench ? Define::TEAM_MEMBER_NUM_MAIN : 0;
  const int32_t end = member->bench ? Define::TEAM_MEMBER_NUM : Define::TEAM_MEMBER_NUM_MAIN;
  for (int32_t place = begin; place < end; ++place) {
    if (team.memberIDs[place] != 0) continue;
    team.memberIDs[place] = member->ID;
    team.memberInfos[place] = member;
    return;
  }
}

template <class F>
void ForEachTeam(F&& f) {
  for (Define::DifficultyLevel level : LEVELS)
    if (const RecordList<TeamInfo>* teams = Data::GetTeamInfoList(level))
      for (TeamInfo* team : *teams) f(*team, level);
}
}  // namespace

void TeamInfo::SetReferenceTeamMember(const RecordList<CharacterInfo>& characterInfoList) {
  for (CharacterInfo* member : characterInfoList) {
    // A teamID of 0 means no team. The level is part of the lookup, so a character joins only the
    // team of its own difficulty.
    TeamInfo* team = member->teamID == 0 ? nullptr : Data::GetTeamInfo(member->teamID, member->difficultyLevel);
    if (team == nullptr) continue;
    Place(*team, member);
    if (!member->captain) continue;
    // If several members of a team are marked as captain, the last one in the list stays.
    team->captainID = member->ID;
    team->captainInfo = member;
  }
}

void TeamInfo::SetReference(const RecordList<CharacterInfo>& characterInfoList) {
  SetReferenceTeamMember(characterInfoList);
  ForEachTeam([](TeamInfo& team, Define::DifficultyLevel level) { SetReferenceEquipment(team, level); });
}

void TeamInfo::SetReference(const RecordList<CharacterInfo>& characterInfoList, int32_t rivalTeamID) {
  SetReferenceTeamMember(characterInfoList);
  ForEachTeam([rivalTeamID](TeamInfo& team, Define::DifficultyLevel level) {
    // The rival filter covers only the equipment; the call above seats all characters it is given.
    if (team.type == Type::RankingBoss && team.rivalTeamID == rivalTeamID) SetReferenceEquipment(team, level);
  });
}

void TeamInfo::SetReferenceEquipment(TeamInfo& teamInfo, Define::DifficultyLevel difficultyLevel) {
  teamInfo.formationInfo = Data::GetFormationInfo(teamInfo.formationID);
  teamInfo.tacticsInfo = Data::GetTacticsInfo(teamInfo.tacticsID);
  teamInfo.coachInfo = Data::GetCoachInfo(teamInfo.coachID);
  teamInfo.managerInfo = Data::GetManagerInfo(teamInfo.managerID);
  // Staff is deduced from the shared_ptr, so the same steps serve coach and manager. When no info
  // is found, the count and the entity stay as they were.
  const auto hire = [difficultyLevel]<class Staff>(const auto* info, int32_t ID, int32_t& numLimitBreaks,
                                                   std::shared_ptr<Staff>& staff) {
    if (info == nullptr) return;
    numLimitBreaks = info->limitBreakCount.at(+difficultyLevel);
    staff = std::make_shared<Staff>(ID, Staff::CalcLimitBreakFromLimitBreakExp(numLimitBreaks));
  };
  hire(teamInfo.coachInfo, teamInfo.coachID, teamInfo.numCoachLimitBreaks, teamInfo.coachEntity);
  hire(teamInfo.managerInfo, teamInfo.managerID, teamInfo.numManagerLimitBreaks, teamInfo.managerEntity);
}

}  // namespace Orvane

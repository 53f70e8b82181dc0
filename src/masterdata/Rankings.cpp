/*
 * Loads rankings and the tables around them, and ties them to items, missions, score attack levels
 * and teams. Each Create here empties its output first, so a reload leaves no old entries. The
 * SetReference steps look records up by ID and need the tables they search filled beforehand.
 * Score rewards look up missions while their rows are being read, so missions have to be loaded
 * before them.
 */
#include "masterdata/Rankings.h"

#include "masterdata/Data.h"
#include "masterdata/DataTables.h"

namespace Orvane {

void RankingInfo::SetData(Rows& row) {
  row.Read(this);
  // Defaults come before the range test below, so a row without a type counts as Normal and gets
  // score rewards.
  if (type == Define::RankingType::None) type = Define::RankingType::Normal;
  if (versusType == Define::RankingVersusType::None) versusType = Define::RankingVersusType::VsHumanSelect;
  // A range test on enum values: a type placed between these two would get score rewards as well.
  scoreRewardEnabled = type >= Define::RankingType::Normal && type <= Define::RankingType::Rivalcrest;
}

namespace {
RankingInfo* FindRanking(int32_t ID) { return records::Find(Data::tables().f_rankingInfoDictionary, ID); }

/// The item says by its effect what it is to its events. A place that the event does not have is left out.
void LinkItem(RankingInfo& ranking, const ItemInfo& item) {
  // A negative parameter becomes a huge size_t and fails the size checks below, so -1 needs no
  // test of its own. Stamina and trophy items do not use the place.
  const auto place = static_cast<size_t>(item.itemEffectTypeParam[0]);
  switch (item.itemEffectType) {
    case Define::ItemEffectType::RankingMoney:
      if (place < ranking.moneyIDs.size()) ranking.moneyIDs.values[place] = item.ID;
      break;
    case Define::ItemEffectType::RankingCollection:
      if (place < ranking.collectionIDs.size()) ranking.collectionIDs[place] = item.ID;
      break;
    case Define::ItemEffectType::RankingStamina: ranking.staminaID = item.ID; break;
    case Define::ItemEffectType::RankingTorphy: ranking.trophyID = item.ID; break;
    default: break;
  }
}
}  // namespace

void RankingInfo::SetReference(const RecordList<RankingInfo>&, const ItemInfo::CategoryLists& itemInfoLists) {
  // The link is written on items, not on rankings, so the search starts from them. One item may
  // serve several events; -1 marks an unused entry, and events without a loaded ranking are passed
  // over. If two items claim the same place, the later one stays.
  for (const auto& items : itemInfoLists)
    for (const ItemInfo* item : items)
      for (int32_t eventID : item->eventIDs)
        if (RankingInfo* ranking = eventID == -1 ? nullptr : FindRanking(eventID)) LinkItem(*ranking, *item);
}

void RankingScoreRewardInfo::Create(RecordList<RankingScoreRewardInfo>& list, std::string_view fileName) {
  list.clear();
  ReadTable(fileName, Columns(), [&](Rows& row) {
    auto* reward = MakeRecord<RankingScoreRewardInfo>();
    reward->SetData(row);
    list.push_back(reward);
  });
}

void RankingScoreRewardInfo::SetData(Rows& row) {
  row.Read(this);
  // The first MISSION_ID decides for the whole row: with -1 the items read from the row stay,
  // otherwise all of them are replaced by the rewards of missions.
  missionSystemEnabled = row.Integer("MISSION_ID") != -1;
  if (!missionSystemEnabled) return;
  for (int32_t n = 0; n < ITEM_NUM; ++n) {
    const MissionInfo* mission = Data::GetMissionInfo(row.Integer("MISSION_ID", n));
    // A mission that is not found leaves -1 as ID and number, so no item read from the row shows
    // through.
    items[n] = mission != nullptr ? mission->item : Item{-1, -1, {}};
  }
}

void ScoreAttackInfo::Create(RecordList<ScoreAttackInfo>& list, RecordMap<ScoreAttackInfo>& dictionary,
                             engine::OrderedMap<int32_t, int32_t>& convertRankingIDDictionary) {
  list.clear();
  dictionary.clear();
  convertRankingIDDictionary.clear();
  ReadTable(GetSheetName(DataType::ScoreAttackInfo), Columns(), [&](Rows& row) {
    auto* scoreAttack = MakeRecord<ScoreAttackInfo>();
    row.Read(scoreAttack);
    Enter(row, scoreAttack, list, dictionary);
    // Builds the way back from ranking to level. It holds one level for each ranking, so a second
    // level naming the same one is reported as a failure of the row.
    for (int32_t rankingID : scoreAttack->rankingIDs)
      if (rankingID != -1 && !convertRankingIDDictionary.Add(rankingID, scoreAttack->ID))
        row.Fail("RANKING_ID", "another level has the same ranking");
  });
}

void ScoreAttackInfo::SetReference(const RecordList<ScoreAttackInfo>& list) {
  for (const ScoreAttackInfo* scoreAttack : list) {
    for (int32_t rankingID : scoreAttack->rankingIDs) {
      RankingInfo* ranking = rankingID == -1 ? nullptr : FindRanking(rankingID);
      if (ranking == nullptr) continue;
      // Written to the ranking, not to the level: if level 7 lists ranking 30, ranking 30 gets
      // parentID 7.
      ranking->parent = RankingInfo::Parent::ScoreAttack;
      ranking->parentID = scoreAttack->ID;
    }
  }
}

void LeagueMatchInfo::SetReference(const RecordList<LeagueMatchInfo>& list) {
  // rankingInfos[n] goes with rankingIDs[n]; for -1 the pointer is left untouched.
  for (LeagueMatchInfo* match : list)
    for (int32_t n = 0; n < RANKING_NUM; ++n)
      if (match->rankingIDs[n] != -1) match->rankingInfos[n] = Data::GetRankingInfo(match->rankingIDs[n]);
}

void TeamPowerGroupInfo::Create(Dictionary& dictionary) {
  dictionary.clear();
  // Reads the same sheet once for each difficulty level, with the level as column number: level 2
  // takes the power limits from column 2.
  for (int32_t level = 0; level < +Define::RankingDifficultyLevel::Num; ++level)
    Create(dictionary[static_cast<Define::RankingDifficultyLevel>(level)], DataType::RankingTeamPowerGroupInfo, level);
}

void TeamPowerGroupInfo::Create(RecordList<TeamPowerGroupInfo>& list, DataType dataType, int32_t columnNo) {
  list.clear();
  ReadTable(GetSheetName(dataType), Columns(), [&](Rows& row) {
    auto* group = MakeRecord<TeamPowerGroupInfo>();
    // The group number is shared by all levels; only the power limits depend on columnNo.
    group->groupNumber = row.Integer("GROUP_NUMBER");
    group->minTeamPowers = row.Integer("TEAM_POWER_MIN", columnNo);
    group->maxTeamPowers = row.Cell("TEAM_POWER_MAX").IsEmpty() ? UNBOUNDED : row.Integer("TEAM_POWER_MAX", columnNo);
    list.push_back(group);
  });
}

void DummyTeamInfo::Create(RecordList<DummyTeamInfo>& list, DataType dataType) {
  list.clear();
  // The first row names the stages, the others their teams.
  ReadTable(GetSheetName(dataType), Columns(), [&](Rows& row) {
    // The sheet lies on its side: each DUMMY_TEAM column becomes a record. Row 0 has to come
    // first, because it creates the records that later rows fill.
    if (row.no == 0) {
      const auto columns = std::ssize(row.sheet().GetColumnNos(HashCode::Make("DUMMY_TEAM")));
      for (int32_t n = 0; n < columns; ++n) {
        auto* record = MakeRecord<DummyTeamInfo>();
        record->stageID = row.Integer("DUMMY_TEAM", n);
        // A sheet with fewer rows leaves -1 in the remaining slots, which SetReference skips.
        record->teamIDs.fill(-1);
        list.push_back(record);
      }
    } else if (row.no <= DUMMY_TEAM_MAX) {
      // Row 1 fills teamIDs[0] of every stage, row 2 fills teamIDs[1], and column n belongs to
      // list[n]. Rows past DUMMY_TEAM_MAX are ignored.
      for (int32_t n = 0; n < std::ssize(list); ++n) list[n]->teamIDs[row.no - 1] = row.Integer("DUMMY_TEAM", n);
    }
  });
}

void DummyTeamInfo::SetReference(const RecordList<DummyTeamInfo>& list) {
  // Teams are looked up at level Lv1, whatever the stage.
  for (DummyTeamInfo* record : list)
    for (int32_t n = 0; n < DUMMY_TEAM_MAX; ++n)
      if (record->teamIDs[n] != -1)
        record->teamInfos[n] = Data::GetTeamInfo(record->teamIDs[n], Define::DifficultyLevel::Lv1);
}

}  // namespace Orvane

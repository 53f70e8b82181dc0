/*
 * Ties the rows of missions, play records and ranking events to their entities. Each `Link`
 * overload describes one kind of row for both directions, and `link.reads` decides whether values
 * go from the row to the entity or back. The clients listed in `MakeRecordClients` name the
 * dictionary or single record and its table. Most fields are plain pairs; the functions with
 * branches are those where a direction needs lists made first, a certain order, or a column that
 * is only written.
 */
#include "masterdata/Data.h"
#include "player/BattleRecords.h"
#include "player/MissionEntities.h"
#include "player/RankingEntities.h"
#include "player/TeamPossessions.h"
#include "repository/PlayerTables.h"
#include "repository/TableClients.h"

namespace Orvane::Network {

using KvSystem::OptionalList;
using KvSystem::OptionalText;
using namespace T3K::PlayerData;

// Missions

/// A bit says which were achieved.
template <class Flags, size_t N>
static void LinkSheet(const Columns& link, Flags& achieved, OptionalList<int64_t>& dates, OptionalList<OptionalText>& texts,
                      MissionSheet<N>& missions) {
  // Only when writing: the loop sets bits but does not clear them, so the flags must start at 0,
  // and the lists need their N entries before they are assigned by index.
  if (!link.reads) {
    achieved = 0;
    dates.emplace(N);
    texts.emplace(N);
  }
  for (size_t i = 0; i < N; i++) {
    MissionProgress& mission = missions[i];
    // Mission i owns bit i, so with missions 0 and 3 achieved the flags are 1 + 8 = 9. The 1 has
    // the type of the flags, so that a wide type can also reach its upper bits.
    const Flags bit = Flags{1} << i;
    // Reading sets the mission to true or false, so an old state cannot remain. Writing only adds
    // bits to the cleared flags.
    if (link.reads) mission.achieved = (achieved & bit) != 0;
    else if (mission.achieved) achieved |= bit;
    OptionalText text;
    // A row may hold fewer dates than there are missions. With three dates and N = 5, the last two
    // missions keep the clear date they have. When writing, the list has N entries and the test
    // passes for each.
    if (dates && i < dates->size()) link.DateOrNone((*dates)[i], text, mission.clearDate);
    // The text goes along with the date only on the way out. A row's own texts are not looked at
    // when reading.
    if (!link.reads) (*texts)[i] = text;
  }
}

// Serves any row type with these columns. On top of the missions, the sheet has a date for its
// completion, which may be none.
template <class Row>
static void Link(const Columns& link, Row& row, MissionSheetEntity& sheet) {
  LinkSheet(link, row.achievedFlag, row.clearDates, row.clearDateTexts, sheet.missions);
  link.DateOrNone(row.completedDate, row.completedDateText, sheet.completedDate);
  link.Created(row.createDateText);
  link.Now(row.lastUpdateDateText);
}

// A day has no completion date, but its creation date is linked to the entity as a number too,
// where the sheet above only has a text in the row.
static void Link(const Columns& link, DailyMissionEntry& row, DailyMissionEntity& day) {
  LinkSheet(link, row.achievedFlag, row.clearDates, row.clearDateTexts, day.missions);
  link.Created(row.createDate, row.createDateText, day.createDate);
}

// Creation is only a text in the row here, and the entity does not take part in it.
template <class Row>
static void Link(const Columns& link, Row& row, MissionEntity& mission) {
  link(row.achieved, mission.achieved);
  link.Date(row.clearDate, row.clearDateText, mission.clearDate);
  link.Created(row.createDateText);
}

// Differs from the plain mission in the last line: the entity has a creation date of its own,
// which is linked as well.
static void Link(const Columns& link, EventMissionEntry& row, EventMissionEntity& mission) {
  link(row.achieved, mission.achieved);
  link.Date(row.clearDate, row.clearDateText, mission.clearDate);
  link.Created(row.createDate, row.createDateText, mission.createDate);
}

// Records of play

template <class Row>
static void Link(const Columns& link, Row& row, CountEntity& record) {
  link(row.count, record.count);
}

static void Link(const Columns& link, OneTimeRecordEntry& row, OneTimeRecordEntity& record) { link(row.flags, record.flags); }

// Counters only. The entity has no date linked here, so nothing in this function tells which day
// the numbers belong to.
static void Link(const Columns& link, DailyMissionRecordEntry& row, DailyMissionRecordEntity& record) {
  link(row.numScores, record.numScores);
  link(row.numUsedSpecialMoves, record.numUsedSpecialMoves);
  link(row.numUsedTactics, record.numUsedTactics);
  link(row.numWins, record.numWins);
  link(row.numWinsOfDailyStage, record.numWinsOfDailyStage);
  link(row.numStadiumBattles, record.numStadiumBattles);
  link(row.numTrainingGroundBattles, record.numTrainingGroundBattles);
  link(row.numShopPurchases, record.numShopPurchases);
  link(row.numBallPresents, record.numBallPresents);
  link(row.numChanceGamePlays, record.numChanceGamePlays);
}

static void Link(const Columns& link, TeamRecordEntry& row, TeamRecordEntity& record) {
  link(row.maxPowers, record.maxPowers);
  // The ID lists pass an extra -1, here and for the fans below, while the lists of numbers beside
  // them pass none. Elsewhere in the player's data 0 can be a real ID, so -1 is the value for
  // nobody.
  link(row.maxPowerMemberIDs, record.maxPowerMemberIDs, -1);
  link(row.maxFans, record.maxFans);
  link(row.maxFanMemberIDs, record.maxFanMemberIDs, -1);
  link(row.maxTrophies, record.maxTrophies);
}

static void Link(const Columns& link, CharacterRecordEntry& row, CharacterRecordEntity& record) {
  link(row.numStrengthenParams, record.numStrengthenParams);
  link(row.numLevelUpSpecialMoves, record.numLevelUpSpecialMoves);
  link(row.maxSpecialMoveLevels, record.maxSpecialMoveLevels);
  link(row.numRankUps, record.numRankUps);
  link(row.numLevelCapBreaks, record.numLevelCapBreaks);
  link(row.maxLevels, record.maxLevels);
  link(row.numExpItemUses, record.numExpItemUses);
}

static void Link(const Columns& link, EquipmentRecordEntry& row, EquipmentRecordEntity& record) {
  link(row.maxStrengthens, record.maxStrengthens);
  // One entry for each type must exist before the loop, which runs over the shorter side. Without
  // this a row being written would have no list and the loop would not run at all.
  if (!link.reads) row.maxHaveKinds.emplace(record.maxHaveKinds.size());
  // When reading, a row with three types against an entity with five fills the first three and
  // leaves the other two alone. A row without the column is skipped entirely.
  for (size_t type = 0; row.maxHaveKinds && type < std::min(row.maxHaveKinds->size(), record.maxHaveKinds.size()); type++) {
    auto& IDs = (*row.maxHaveKinds)[type];
    auto& kinds = record.maxHaveKinds.values[type];
    // After this both directions can use the list: a missing one reads as no kinds, and a new one
    // is ready for the IDs to be appended.
    if (!IDs) IDs.emplace();
    if (link.reads)
      for (const int32_t ID : *IDs) {
        // The test keeps an ID that is twice in the row, or already in the record, from being
        // added again. Only the ID is stored, so the entry is rebuilt from that and from the
        // record it belongs to.
        if (!kinds.Contains(ID)) kinds.Add(ID, std::make_shared<EquipmentRecordEntity::Equipment>(&record, ID));
      }
    else
      for (const auto& [ID, kind] : kinds) IDs->push_back(ID);
  }
}

static void Link(const Columns& link, TotalBattleRecordEntry& row, TotalBattleRecordEntity& record) {
  link(row.numMatchWins, record.numMatchWins);
  link(row.numMatchLoses, record.numMatchLoses);
  link(row.numMatchDraws, record.numMatchDraws);
  link(row.numMatchRetires, record.numMatchRetires);
  link(row.numSoccerBattleWins, record.numSoccerBattleWins);
  link(row.numSoccerBattleLoses, record.numSoccerBattleLoses);
  link(row.numSoccerBattleDraws, record.numSoccerBattleDraws);
  link(row.numSoccerBattleRetires, record.numSoccerBattleRetires);
  // The row and the entity spell these names differently. The pairing in each call is what joins
  // them, so a change on one side must keep it.
  link(row.numUsedSpcialMoves, record.numUsedSpecialMoves);
  link(row.numUsedSpcialMovesOfIncarnation, record.numUsedSpecialMovesOfIncarnation);
  link(row.numUsedSpcialMovesOfSoul, record.numUsedSpecialMovesOfSoul);
  link(row.numUsedSpcialMovesOfOverride, record.numUsedSpecialMovesOfOverride);
  link(row.numUsedTactics, record.numUsedTactics);
  link(row.numShootBlacks, record.numShootBlacks);
  link(row.numShootChains, record.numShootChains);
  link(row.numPasses, record.numPasses);
  link(row.numPassCombos, record.numPassCombos);
  link(row.numScores, record.numScores);
  link(row.numUsedRecoveryItems, record.numUsedRecoveryItems);
  link(row.numSendStamps, record.numSendStamps);
}

// The three `maxTotalPowers` lists below are separate columns. They are linked one by one, and
// nothing here checks that their lengths agree.
static void Link(const Columns& link, BestBattleRecordEntry& row, BestBattleRecordEntity& record) {
  link(row.numScores, record.numScores);
  link(row.numShootChains, record.numShootChains);
  link(row.numPasses, record.numPasses);
  link(row.numPassCombos, record.numPassCombos);
  link(row.numOverrides, record.numOverrides);
  link(row.numShootBlacks, record.numShootBlacks);
  link(row.maxTotalPowers, record.maxTotalPowers);
  link(row.maxTotalPowersCharacterIDs, record.maxTotalPowersCharacterIDs);
  link(row.maxTotalPowersSpecialMoveIDs, record.maxTotalPowersSpecialMoveIDs);
  link(row.numUsedSpecialMoves, record.numUsedSpecialMoves);
}

// Ranking events

static void Link(const Columns& link, RankingEntry& row, RankingEntity& ranking) {
  link(row.serverUniqueKey, ranking.serverUniqueKey);
  // The date after the stamina, whose fall would begin a new recovery.
  if (link.reads) ranking.SetStamina(row.stamina, false);
  else row.stamina = ranking.GetStamina(false);
  // This date, like those of the boss battles below, goes through `DateOrNone`, because a ranking
  // may not have one yet.
  link.DateOrNone(row.lastStaminaRecoveryDate, row.lastStaminaRecoveryDateText, ranking.lastStaminaRecoveryDate);
  link(row.monies, ranking.monies);
  link(row.bossWonCount, ranking.bossWonCount);
  link(row.bossCharacterGPs, ranking.bossCharacterGPs);
  link.DateOrNone(row.bossBattleOccurredDate, row.bossBattleOccurredDateText, ranking.bossBattleOccurredDate);
  link.DateOrNone(row.freeBossBattleOccurredDate, row.freeBossBattleOccurredDateText, ranking.freeBossBattleOccurredDate);
  link(row.collections, ranking.collections);
  link(row.flags, ranking.flags);
  link(row.lastUpdatedScore, ranking.lastUpdatedScore);
  link.Created(row.createDateText);
  link.Now(row.lastUpdateDateText);
}

// Plain numbers without dates. They are kept apart from `RankingEntity`, so the client of this
// table has no filter on the event, unlike `RankingClient`.
static void Link(const Columns& link, RankingRecordEntry& row, RankingRecordEntity& record) {
  link(row.numFinalPoints, record.numFinalPoints);
  link(row.numAcquiredPoints, record.numAcquiredPoints);
  link(row.finalRank, record.finalRank);
  link(row.numEventShopItemPurchases, record.numEventShopItemPurchases);
  link(row.maxConsecutiveWins, record.maxConsecutiveWins);
  link(row.numConsecutiveWins, record.numConsecutiveWins);
  link(row.numRandomMatchPlays, record.numRandomMatchPlays);
  link(row.numRandomMatchWins, record.numRandomMatchWins);
  link(row.numBossBattlePlays, record.numBossBattlePlays);
  link(row.numBossBattleWins, record.numBossBattleWins);
}

static void Link(const Columns& link, ScoreAttackEntry& row, ScoreAttackEntity& event) {
  link(row.participatedRankingID, event.participatedRankingID);
  link(row.flags, event.flags);
  link.Created(row.createDateText);
  link.Now(row.lastUpdateDateText);
}

static void Link(const Columns& link, LeagueWatchEntry& row, LeagueWatchEntity& watch) {
  link(row.supportPlayerIDs, watch.supportPlayerIDs, -1);
  link(row.supportRewardRecievedDates, watch.supportRewardRecievedDates);
  link.Now(row.lastUpdateDateText);
  // The texts below are a second form of the dates for the row alone. Reading takes the numbers
  // and is finished here.
  if (link.reads) return;
  // The list is started anew, and the loop appends one text per date in the same order, so that
  // both columns match by index.
  row.supportRewardRecievedDateTexts.emplace();
  for (const int64_t date : watch.supportRewardRecievedDates)
    row.supportRewardRecievedDateTexts->push_back(Date::UnixTimeToString(date, Date::DEFAULT_TIME_TEXT));
}

namespace {

using Save = ServerSaveData;

/// Events end, and their rows stay.
class RankingClient final : public KeyedClient<&Save::rankingDictionary, Ranking> {
  // Keeps only rankings that the master data knows, so that must be loaded before the rows are
  // read. Rows of other events are passed over, not deleted here.
  bool IsRead(uint32_t ID) const override { return Data::GetRankingInfo(static_cast<int32_t>(ID)) != nullptr; }
};

/// All of them are written again with the first change after a load.
class LeagueWatchClient final : public KeyedClient<&Save::leagueWatchDictionary, LeagueWatch> {
 public:
  // The flag is raised after the base has loaded the rows, and again on each later load. It only
  // notes that a rewrite is due; nothing is marked as changed yet.
  void OnSync(PlayerDataClient::Context& context) override {
    KeyedClient::OnSync(context);
    f_loaded = true;
  }

 private:
  void OnUpdateBegan(StorableDaoTransaction&) override {
    // The exchange lowers the flag while testing it, so the rewrite happens once per load: the
    // first update after loading marks each entity, the second marks none, and another load arms
    // it again.
    if (std::exchange(f_loaded, false))
      for (const auto& watch : entityList) watch->AddDifference(Orvane::Entity::SavePriority::High, 1);
  }

  // False until the first load, so an update before that marks nothing.
  bool f_loaded = false;
};

}  // namespace

// Dictionaries get a `KeyedClient` and the records that exist once per player a `SingleClient`.
// `RankingClient` and `LeagueWatchClient` stand in for the plain template where loading or saving
// needs more. A new table needs an entry here and a `Link` that fits its row and entity.
PlayerDataClients MakeRecordClients() {
  return ClientList<
      KeyedClient<&Save::normalMissionDictionaey, NormalMission>, KeyedClient<&Save::dailyMissionDictionaey, DailyMission>,
      KeyedClient<&Save::eventMissionDictionaey, EventMission>, KeyedClient<&Save::eventCardMissionDictionaey, EventCardMission>,
      KeyedClient<&Save::characterBookMissionDictionary, CharacterBookMission>,
      KeyedClient<&Save::beginnerGuideDictionary, BeginnersGuide>, SingleClient<&Save::teamRecord, TeamRecord>,
      SingleClient<&Save::characterRecord, CharacterRecord>, SingleClient<&Save::equipmentRecord, EquipmentRecord>,
      KeyedClient<&Save::bestBattleRecordDictionary, BestBattleRecord>,
      KeyedClient<&Save::totalBattleRecordDictionary, TotalBattleRecord>,
      KeyedClient<&Save::countUpRecordDictionary, CountUpRecord>, KeyedClient<&Save::oneTimeRecordDictionary, OneTimeRecord>,
      KeyedClient<&Save::dailyMissionRecordDictionary, DailyMissionRecord>,
      KeyedClient<&Save::limitedTimeRecordDictionary, LimitedTimeRecord>,
      KeyedClient<&Save::rankingRecordDictionary, RankingRecord>, RankingClient,
      KeyedClient<&Save::scoreAttackDictionary, T3K::PlayerData::ScoreAttack>, LeagueWatchClient>();
}

}  // namespace Orvane::Network

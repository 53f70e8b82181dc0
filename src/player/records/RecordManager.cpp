/*
 * Counts what the player does in matches and elsewhere, in records kept in the player's save, and
 * sets the flags for one-time missions. Getters find a record by its key and make it at the first
 * request, so callers can add to it at once. Match numbers go to a lasting total, to f_best or to
 * both; RecordGameStarted clears f_best, and RecordGameFinished merges it into the stored best
 * record. Store and Restore carry progress over an interrupted match through a GameSnapshot.
 * RecordResultResumed has to follow Restore, because it uses up the flag set there.
 */
#include "player/records/RecordManager.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Items.h"
#include "masterdata/Missions.h"
#include "masterdata/Shops.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/ItemKinds.h"
#include "player/GameSaveData.h"
#include "player/MissionEntities.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamPossessions.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

#include <algorithm>
#include <optional>

namespace Orvane {

using Category = StageCategory;
using Define::FormMatchType;
using LimitedTime = Define::LimitedTimeRecordType;

namespace {

// Gives the record for a key and never a null one. The dictionary keeps ownership, so the
// reference is good only as long as the entry stays in it.
template <class T>
T& FindOrAdd(ServerSaveData::Dictionary<T>& dictionary, int32_t ID) {
  // The index operator adds an empty pointer for an unknown key; the check below fills it, so that
  // loops over the dictionary can dereference what they find.
  std::shared_ptr<T>& entity = dictionary[ID];
  if (entity == nullptr) {
    entity = std::make_shared<T>(ID);
    entity->Store();  // a reset leaves it its ID
  }
  return *entity;
}

// Goes back from a record's key to its category, the reverse of ToBattleRecordID. Story, friends,
// rankings and stages share one range of keys, so the order of the tests decides: the two fixed
// IDs first, then rankings, and only what is left is looked up as a stage.
RecordManager::BattleRecordCategory CategoryOf(int32_t ID) {
  using Records = RecordManager::BattleRecordCategory;
  if (ID == RecordManager::BATTLE_RECORD_ID_TREKKAL) return Records::Trekkal;
  if (ID == RecordManager::BATTLE_RECORD_ID_FRIEND) return Records::Friend;
  if (Data::GetRankingInfo(ID) != nullptr) return Records::Ranking;
  switch (StageInfo::GetCategory(ID)) {
    case Category::Stadium: return Records::Stadium;
    case Category::TrainingGround: return Records::TrainingGround;
    case Category::Pickup: return Records::Event;
    default: return Records::None;
  }
}

// Chooses the counter for a purchased item. Stamina is tested by its ID before the item table is
// asked. An ID that the item table does not know may still be a secret book; otherwise the result
// is empty and the caller counts nothing.
std::optional<RecordManager::CountUpRecordType> PurchaseKindOf(int32_t itemID) {
  using Records = RecordManager::CountUpRecordType;
  if (itemID == Define::ITEM_ID_STAMINA) return Records::NumPurchaseBalls;
  const ItemInfo* item = Data::GetItemInfo(itemID);
  if (item == nullptr)
    return Data::GetSecretBookInfo(itemID) != nullptr ? std::optional(Records::NumPurchaseSecretBooks) : std::nullopt;
  switch (item->type) {
    case Define::ItemType::Equipment: return Records::NumPurchaseEquipments;
    case Define::ItemType::SecretBook: return Records::NumPurchaseSecretBooks;
    case Define::ItemType::Other: return Records::NumPurchaseItems;
    case Define::ItemType::EvolutionMaterial: return Records::NumPurchaseEvolutionMaterial;
    case Define::ItemType::StrengtheningMaterial: return Records::NumPurchaseStrengtheningMaterial;
    default: return std::nullopt;
  }
}

/// Counts only grow, so what was saved after the snapshot stays. The record of another day is left alone.
template <class E, size_t N>
void CatchUp(E& record, const StoredNumbers<E, N>& stored) {
  // The first number serves as the key: if it differs, the two do not belong together and nothing
  // is changed. From index 1 on the greater value wins: with 3 in the record and 5 in the snapshot
  // it becomes 5, with 7 in the record it stays 7. Applying the same snapshot twice therefore does
  // no harm.
  const auto numbers = NumbersOf(record);
  if (*numbers.front() != stored.values.front()) return;
  for (size_t i = 1; i < N; ++i) *numbers.at(i) = std::max(numbers[i]->value(), stored.values[i]);
}

/// The ten tables of records.
template <class F>
void EachTable(F f) {
  // The tables differ in type: some are dictionaries of records, others a pointer to a single
  // record. The callable must accept both, as the generic lambda in Reset does.
  ServerSaveData& player = PlayerSave();
  f(player.totalBattleRecordDictionary), f(player.bestBattleRecordDictionary), f(player.teamRecord), f(player.characterRecord);
  f(player.equipmentRecord), f(player.rankingRecordDictionary), f(player.oneTimeRecordDictionary),
      f(player.countUpRecordDictionary);
  f(player.dailyMissionRecordDictionary), f(player.limitedTimeRecordDictionary);
}

}  // namespace

// Records

int32_t RecordManager::ToBattleRecordID(const GameInfo& gameInfo) {
  // Story and tutorial stages share key 0 and friend matches key 1. Ranking matches go by the
  // ranking rather than the stage, so its random matches and boss battles add to the same record.
  const StageInfo& stage = *gameInfo.stageInfo();
  switch (stage.category) {
    case Category::Normal:
    case Category::Tutorial: return BATTLE_RECORD_ID_TREKKAL;
    case Category::Friend: return BATTLE_RECORD_ID_FRIEND;
    case Category::Ranking:
    case Category::RankingBoss: return gameInfo.rankingID;
    default: return stage.ID;
  }
}

TotalBattleRecordEntity& RecordManager::GetTotalBattleRecord(const GameInfo& gameInfo) {
  return FindOrAdd(PlayerSave().totalBattleRecordDictionary, ToBattleRecordID(gameInfo));
}
BestBattleRecordEntity& RecordManager::GetBestBattleRecord(int32_t ID) {
  return FindOrAdd(PlayerSave().bestBattleRecordDictionary, ID);
}
OneTimeRecordEntity& RecordManager::GetOneTimeRecord(Define::MissionFlagCategory missionFlagCategory) {
  // The offset keeps mission flags at keys from 10000 up: category 2 is found at 10002. Store
  // subtracts the same base when it writes a snapshot, and Restore comes back through this getter.
  return FindOrAdd(PlayerSave().oneTimeRecordDictionary, ONE_TIME_RECORD_BASE_ID_MISSION + +missionFlagCategory);
}
CountUpRecordEntity& RecordManager::GetCountUpRecord(CountUpRecordType countUpRecordType) {
  return FindOrAdd(PlayerSave().countUpRecordDictionary, static_cast<int32_t>(countUpRecordType));
}
DailyMissionRecordEntity& RecordManager::GetDailyMissionRecord() {
  // The date is the key, so the first call on a new day makes a new record. Ask again for each
  // event instead of keeping the reference past midnight.
  return FindOrAdd(PlayerSave().dailyMissionRecordDictionary, WorkArea::UnixTimeToDateValue(Work().GetUnixTime()));
}
LimitedTimeRecordEntity& RecordManager::GetLimitedTimeRecord(int32_t ID) {
  return FindOrAdd(PlayerSave().limitedTimeRecordDictionary, ID);
}
RankingRecordEntity& RecordManager::GetRankingRecord(int32_t rankingID) {
  return FindOrAdd(PlayerSave().rankingRecordDictionary, rankingID);
}

void RecordManager::CalcTotalBattleRecord(TotalBattleRecordEntity& sum, BattleRecordCategory category) {
  // What the caller had in sum is dropped first, so the result does not depend on earlier use.
  // With All the category is not looked up, which also takes in records whose category is None.
  sum.Init();
  for (const auto& [ID, record] : PlayerSave().totalBattleRecordDictionary) {
    if (category == BattleRecordCategory::All || CategoryOf(ID) == category) sum.Add(*record);
  }
}

void RecordManager::CalcBestBattleRecord(BestBattleRecordEntity& best, BattleRecordCategory category) {
  // Starts from a cleared record as well, but Compare merges where the total adds up, so the
  // values in the result may come from different matches.
  best.Init();
  for (const auto& [ID, record] : PlayerSave().bestBattleRecordDictionary) {
    if (category == BattleRecordCategory::All || CategoryOf(ID) == category) best.Compare(*record);
  }
}

void RecordManager::Reset() {
  // One lambda handles the different kinds of table at compile time. A table that offers Restore
  // through an arrow is a pointer to one record; the others are dictionaries and are walked entry
  // by entry. The limited-time table has to be tested first, or the last branch would take it back
  // too. The parameter is a reference, hence the ampersand in the type comparison. f_best is not
  // among the tables and keeps its numbers.
  EachTable([](auto& table) {
    // Events count what was done, whatever became of the match.
    if constexpr (std::is_same_v<decltype(table), decltype(PlayerSave().limitedTimeRecordDictionary)&>) return;
    else if constexpr (requires { table->Restore(); }) table->Restore();
    else for (const auto& [ID, record] : table) record->Restore();
  });
}

// A match

void RecordManager::RecordPassSucceeded(const GameInfo& gameInfo) {
  // The total runs on over many matches, while f_best holds this match alone and is compared with
  // the stored best at the end.
  GetTotalBattleRecord(gameInfo).numPasses += 1;
  f_best.numPasses += 1;
}

void RecordManager::RecordTacticsUsed(const GameInfo& gameInfo) {
  GetTotalBattleRecord(gameInfo).numUsedTactics += 1;
  GetDailyMissionRecord().numUsedTactics += 1;
  RecordLimitedTime(LimitedTime::NumUsedTactics, gameInfo);
}

void RecordManager::RecordRecoveryItemGotInGame(const GameInfo& gameInfo, Define::GimmickSkill skill) {
  // A skill that has no item kind, or one that does not restore anything, is passed over. Kinds
  // are grouped by countedAs, so several of them can share one counter.
  const ItemKind* kind = FindItemKind(skill);
  if (kind != nullptr && kind->isRecovery) GetTotalBattleRecord(gameInfo).numUsedRecoveryItems[+kind->countedAs] += 1;
}

void RecordManager::RecordSpecialMoveUsed(const GameInfo& gameInfo, const SpecialMoveInfo& specialMoveInfo,
                                          SpecialMoveUseTiming specialMoveUseTiming) {
  TotalBattleRecordEntity& total = GetTotalBattleRecord(gameInfo);
  // The category's number is the index into this table, so its order must follow the values of
  // SpecialMoveCategory. Within each entry the type picks one of four counters.
  TrackedIntArray<4>* const counts[] = {&total.numUsedSpecialMoves, &total.numUsedSpecialMovesOfIncarnation,
                                        &total.numUsedSpecialMovesOfSoul, &total.numUsedSpecialMovesOfOverride};
  const int32_t kind = +specialMoveInfo.category, type = +specialMoveInfo.type;
  // A category or type outside the table skips only this counter; the timing, daily and event
  // counts below still go on.
  if (kind >= 0 && kind < std::ssize(counts) && type >= 0 && type < 4) (*counts[kind])[type] += 1;
  if (specialMoveInfo.category == Define::SpecialMoveCategory::Override) f_best.numOverrides += 1;
  // Adds one to a lasting counter and to its partner in f_best, so that the two cannot drift
  // apart.
  const auto count = [](TrackedInt& all, TrackedInt& best) {
    all += 1;
    best += 1;
  };
  if (specialMoveUseTiming == SpecialMoveUseTiming::ShootBlock) count(total.numShootBlacks, f_best.numShootBlacks);
  if (specialMoveUseTiming == SpecialMoveUseTiming::ShootChain) count(total.numShootChains, f_best.numShootChains);
  if (specialMoveUseTiming == SpecialMoveUseTiming::PassCombo) count(total.numPassCombos, f_best.numPassCombos);
  // Here the lasting partner is the record of the day, since the total already counts moves by
  // category and type above.
  count(GetDailyMissionRecord().numUsedSpecialMoves, f_best.numUsedSpecialMoves);
  if (specialMoveUseTiming == SpecialMoveUseTiming::ShootChain) RecordLimitedTime(LimitedTime::NumShootChains, gameInfo);
  if (specialMoveUseTiming == SpecialMoveUseTiming::PassCombo) RecordLimitedTime(LimitedTime::NumPassCombos, gameInfo);
}

void RecordManager::RecordSpecialMoveSucceeded(const GameInfo& gameInfo, int32_t characterID,
                                               const SpecialMoveInfo& specialMoveInfo) {
  // A counter shot bears the number of the move that it answers with.
  if (specialMoveInfo.ID == -1 || specialMoveInfo.counterShootMode) return;
  // An option of -1 accepts any type. For the character records the first option is the character
  // and the second the type: options 7 and -1 count every move of character 7, while 7 and 2 count
  // only those of type 2.
  const auto isType = [type = +specialMoveInfo.type](int32_t option) { return option == -1 || option == type; };
  RecordLimitedTime(LimitedTime::NumUsedSpecialMoves, gameInfo,
                    [&](std::span<const int32_t> options) { return isType(options[0]); });
  RecordLimitedTime(LimitedTime::NumTimesCharacterUsedSpecialMoves, gameInfo,
                    [&](std::span<const int32_t> options) { return options[0] == characterID && isType(options[1]); });
}

void RecordManager::RecordSpecialMovePowerCalculated(int32_t characterID, int32_t specialMoveID, int32_t power,
                                                     bool shootChained) {
  // Slot 0 holds the highest power of any move, slot 1 the highest that was reached without a
  // chain, along with the character and the move. After 400 alone and 500 in a chain the slots
  // read 500 and 400. An equal power does not replace the earlier holder.
  if (f_best.maxTotalPowers[0] < power) f_best.maxTotalPowers[0] = power;
  if (shootChained || f_best.maxTotalPowers[1] >= power) return;
  f_best.maxTotalPowers[1] = power;
  f_best.maxTotalPowersCharacterIDs[1] = characterID;
  f_best.maxTotalPowersSpecialMoveIDs[1] = specialMoveID;
}

void RecordManager::RecordScoreUpdated(const GameInfo& gameInfo, int32_t shooterID, GameShootType shootType, bool ownGoal) {
  // These are the positions in numScores. The array is part of the record that is stored, so
  // changing their order would change the meaning of counts already there.
  enum { Normal, SpecialMove, OwnGoal, Counter };
  auto& scores = GetTotalBattleRecord(gameInfo).numScores;
  if (ownGoal) {
    // An own goal enters the total only. The return keeps it out of the match's best, the day's
    // goals and the events, where it would otherwise count for a shooter.
    scores[OwnGoal] += 1;
    return;
  }
  // A goal without a shot type has no slot in the total but still counts as a goal below. Types
  // other than Counter and SpecialMove fall into Normal.
  if (shootType != GameShootType::None)
    scores[shootType == GameShootType::Counter ? Counter : shootType == GameShootType::SpecialMove ? SpecialMove : Normal] += 1;
  f_best.numScores += 1;
  GetDailyMissionRecord().numScores += 1;
  RecordLimitedTime(LimitedTime::NumScores, gameInfo);
  RecordLimitedTime(LimitedTime::NumTimesCharacterScores, gameInfo,
                    [shooterID](std::span<const int32_t> options) { return options[0] == shooterID; });
}

namespace {
// Adds one finished match to the record of its ranking. RecordGameFinished calls it in the normal
// course, RecordResultResumed after a restored match that the save had not counted.
void RecordRankingMatch(const GameInfo& gameInfo, bool won) {
  // The time at which the match began decides the season, so a match from a season that is over
  // leaves the record untouched.
  if (Ranking::IsOfPastSeason(gameInfo.rankingID, gameInfo.startUnixTime)) return;
  RankingRecordEntity& record = RecordManager::GetRankingRecord(gameInfo.rankingID);
  const StageInfo& stage = *gameInfo.stageInfo();
  if (stage.category == Category::RankingBoss) {
    record.numBossBattlePlays += 1;
    if (won) record.numBossBattleWins += 1;
    // Boss battles leave here, so they neither lengthen nor break the run of wins in random
    // matches.
    return;
  }
  const int32_t level = +stage.rankingDifficultyLevel;
  record.numRandomMatchPlays[level] += 1;
  if (won) record.numRandomMatchWins[level] += 1;
  // A draw ends the run just as a loss does. The current run must be updated before the maximum:
  // after a fourth win in a row both can read 4, and the next loss sets the run to 0 while the
  // maximum stays at 4.
  record.numConsecutiveWins = won ? record.numConsecutiveWins + 1 : 0;
  record.maxConsecutiveWins = std::max(record.maxConsecutiveWins.value(), record.numConsecutiveWins.value());
}
}  // namespace

void RecordManager::RecordGameFinished(const GameInfo& gameInfo, int32_t myScore, int32_t enemyScore, bool autoModeEnabled,
                                       const TeamEntity* team) {
  using Type = Define::MissionType;
  TotalBattleRecordEntity& total = GetTotalBattleRecord(gameInfo);
  DailyMissionRecordEntity& today = GetDailyMissionRecord();
  const FormMatchType format = gameInfo.formMatchInfo.type;
  // The sign of the difference decides the result: 3 to 1 gives 2 and a win, 1 to 1 gives 0 and a
  // draw, and a negative value is a loss.
  const int32_t difference = myScore - enemyScore;
  const bool match = format == FormMatchType::Match, won = difference > 0;
  // The conditional expression yields the counter itself and not a copy, so the addition reaches
  // the record.
  if (match) (won ? total.numMatchWins : difference < 0 ? total.numMatchLoses : total.numMatchDraws) += 1;
  if (format == FormMatchType::SoccerBattle)
    (won ? total.numSoccerBattleWins : difference < 0 ? total.numSoccerBattleLoses : total.numSoccerBattleDraws) += 1;
  if (won && (match || format == FormMatchType::SoccerBattle)) today.numWins += 1;
  switch (gameInfo.stageInfo()->category) {
    case Category::Stadium: today.numStadiumBattles += 1; break;
    case Category::TrainingGround: today.numTrainingGroundBattles += 1; break;
    case Category::DayOfWeek: today.numWinsOfDailyStage += 1; break;
    case Category::Ranking:
    case Category::RankingBoss: RecordRankingMatch(gameInfo, won); break;
    default: break;
  }
  // These flags depend on the win alone and not on the format, unlike the daily wins above and the
  // clean sheet below.
  if (won) RecordOneTime(autoModeEnabled ? Type::WinOfAutoControl : Type::WinOfManualControl);
  if (won && match && enemyScore == 0) RecordOneTime(Type::CleanSheetWinInMatch);
  // The mission's first parameter is the least lead that it asks for: with 3, a result of 5 to 1
  // passes and 2 to 0 does not. No separate test for a win is made; a defeat has a negative
  // difference and fails any threshold of zero or more.
  if (match)
    RecordOneTime(Type::WinOfScoreDifferenceInMatch,
                  [difference](const MissionInfo& mission) { return difference >= mission.typeParams[0]; });
  // The selected team is used only when the caller passed none. If that is not found either, the
  // empty team below stands in, so that plays by area and by stage are still counted.
  if (const auto* selected = PlayerSave().teamDictionary.Find(PlayerSave().GetSelectedTeamNo());
      team == nullptr && selected != nullptr)
    team = selected->get();
  const TeamEntity nobody(0);
  RecordLimitedTimeOfGame(gameInfo, won && (match || format == FormMatchType::SoccerBattle), team != nullptr ? *team : nobody);
  // This comes last, and f_best must be complete by now: what is added to it afterwards would not
  // reach the stored record.
  GetBestBattleRecord(ToBattleRecordID(gameInfo)).Compare(f_best);
}

void RecordManager::RecordResultResumed(const GameInfo& gameInfo, int32_t myScore, int32_t enemyScore) {
  const StageInfo& stage = *gameInfo.stageInfo();
  const bool ranked = stage.category == Category::Ranking || stage.category == Category::RankingBoss;
  // The exchange clears the flag as it reads it, so a second call cannot count the same match
  // again. It stands before the test for a ranking so that the flag is cleared for other stages
  // too. Ranking counts need this step because the snapshot written by Store does not carry them,
  // whereas totals, daily counts, flags and events come back in Restore.
  if (std::exchange(f_gameRestored, false) && ranked)
    RecordRankingMatch(gameInfo, myScore > enemyScore);
  GetBestBattleRecord(ToBattleRecordID(gameInfo)).Compare(f_best);
}

void RecordManager::RecordLimitedTimeOfGame(const GameInfo& gameInfo, bool won, const TeamEntity& team) {
  const StageInfo& stage = *gameInfo.stageInfo();
  // The first option names the character, the second a stage or -1 for any. The character must be
  // in the team; whether he was on the field is not asked.
  const auto played = [&](std::span<const int32_t> options) {
    return (options[1] == -1 || options[1] == stage.ID) && std::ranges::count(team.memberIDs, options[0]) > 0;
  };
  // Here won is narrower than a positive score: RecordGameFinished passes it as true only for
  // matches and soccer battles. The uses in the next line count whatever the result.
  if (won) RecordLimitedTime(LimitedTime::NumTimesCharacterWins, gameInfo, played);
  RecordLimitedTime(LimitedTime::NumTimesCharacterUses, gameInfo, played);
  RecordLimitedTime(LimitedTime::NumAreaPlays, gameInfo,
                    [&](std::span<const int32_t> options) { return options[0] == stage.areaID; });
  switch (stage.category) {
    case Category::Normal:
    case Category::Tutorial: return RecordLimitedTime(LimitedTime::NumStoryPlays, gameInfo);
    case Category::Stadium: return RecordLimitedTime(LimitedTime::NumStadiumBattlePlays, gameInfo);
    case Category::Pickup: return RecordLimitedTime(LimitedTime::NumTeamStoryPlays, gameInfo);
    case Category::TrainingGround: return RecordLimitedTime(LimitedTime::NumTrainingGroundPlays, gameInfo);
    default: return;
  }
}

void RecordManager::RecordLimitedTime(LimitedTime type, const GameInfo& gameInfo,
                                      const std::function<bool(std::span<const int32_t>)>& filter) {
  // The start time of the match chooses the records, so an event that closes during play still
  // gets its count. If several records match, each gets one more. An empty filter accepts every
  // record; a given one reads the options by position and relies on the record having that many.
  for (const LimitedTimeRecordInfo* record : Data::GetLimitedTimeRecordInfoList(type, gameInfo.startUnixTime))
    if (!filter || filter(record->limitedTimeRecordOptions)) GetLimitedTimeRecord(record->ID).count += 1;
}

void RecordManager::RecordGameRetired(const GameInfo& gameInfo) {
  // What the match has brought so far does not count.
  Reset();
  TotalBattleRecordEntity& total = GetTotalBattleRecord(gameInfo);
  if (gameInfo.formMatchInfo.type == FormMatchType::Match) total.numMatchRetires += 1;
  if (gameInfo.formMatchInfo.type == FormMatchType::SoccerBattle) total.numSoccerBattleRetires += 1;
}

void RecordManager::RecordCharacterChangedInGame(Define::FieldPosition fieldPosition) {
  RecordOneTime(Define::MissionType::CharacterChangedInGame, [fieldPosition](const MissionInfo& mission) {
    // A parameter of -1 accepts a change in any position.
    return mission.typeParams[0] == -1 || mission.typeParams[0] == +fieldPosition;
  });
}

void RecordManager::Store(const GameInfo& gameInfo, GameSnapshot& snapshot) const {
  // Although the method is const, the getters may add a new record to the player's save when none
  // exists yet.
  snapshot.bestBattleRecord.Store(f_best);
  snapshot.totalBattleRecord.Store(GetTotalBattleRecord(gameInfo));
  snapshot.dailyMissionRecord.Store(GetDailyMissionRecord());
  // Flags are kept only where no save has taken them along: the snapshot has room for some, not for all of a long career.
  snapshot.storeOneTimeRecordInfoList.clear();
  // Flags are packed 32 to a number, and the change since the last save is known only for the
  // whole number. If flag 33 is new and flag 40 was saved before, both lie in number 1 and both
  // are listed. That does no harm, since setting a flag again changes nothing. The base is taken
  // off the key to get back the category.
  for (const auto& [ID, record] : PlayerSave().oneTimeRecordDictionary) {
    for (int32_t flag = 0; flag < 32 * static_cast<int32_t>(record->flags.size()); ++flag)
      if (record->flags[static_cast<size_t>(flag / 32)].GetDifference() != 0 && record->IsFlagSet(flag))
        snapshot.storeOneTimeRecordInfoList.push_back({ID - ONE_TIME_RECORD_BASE_ID_MISSION, flag});
  }
  snapshot.storeLimitedTimeRecordInfoList.clear();
  // The full count is written rather than the increase, which lets Restore take the greater of two
  // values instead of adding.
  for (const auto& [ID, record] : PlayerSave().limitedTimeRecordDictionary)
    if (record->GetNumDiffrences() > 0) snapshot.storeLimitedTimeRecordInfoList.push_back({ID, record->count});
}

void RecordManager::Restore(const GameInfo& gameInfo, const GameSnapshot& snapshot) {
  CatchUp(f_best, snapshot.bestBattleRecord);
  TotalBattleRecordEntity& total = GetTotalBattleRecord(gameInfo);
  // Must be read before CatchUp changes the same record. With 12 plays in the save and 13 in the
  // snapshot the number rises, and the flag tells RecordResultResumed that the match is still to
  // be counted for its ranking. With 13 in both it stays false.
  const int32_t savedPlays = total.numGamePlays();
  CatchUp(total, snapshot.totalBattleRecord);
  f_gameRestored = total.numGamePlays() > savedPlays;
  CatchUp(GetDailyMissionRecord(), snapshot.dailyMissionRecord);
  for (const GameSnapshot::OneTimeRecord& record : snapshot.storeOneTimeRecordInfoList)
    GetOneTimeRecord(static_cast<Define::MissionFlagCategory>(record.missionFlagCategory)).SetFlag(record.flagNo);
  for (const GameSnapshot::LimitedTimeRecord& record : snapshot.storeLimitedTimeRecordInfoList) {
    TrackedInt& count = GetLimitedTimeRecord(record.limitedTimeRecordID).count;
    // Taking the maximum keeps counts that were saved after the snapshot, and restoring twice does
    // not count twice.
    count = std::max(count.value(), record.limitedTimeRecordCount);
  }
}

// Growth

void RecordManager::RecordLevelUPCharacter(int32_t level) {
  // Only the highest level among the characters is kept; a lower one leaves it as it was.
  TrackedInt& most = PlayerSave().characterRecord->maxLevels;
  most = std::max(most.value(), level);
}

void RecordManager::RecordStrengthen(int32_t characterID, Define::CharacterParameterType paramType, int32_t num) {
  CharacterRecordEntity& record = *PlayerSave().characterRecord;
  // Experience has a counter of its own; the other parameters use their enum value as the index
  // into the array.
  if (paramType == Define::CharacterParameterType::Exp) record.numExpItemUses += num;
  else record.numStrengthenParams[static_cast<size_t>(paramType)] += num;
  RecordOneTimeOf(Define::MissionType::CharacterStrengthenOnce, characterID);
}

void RecordManager::RecordCharacterLevelCapBreak() { PlayerSave().characterRecord->numLevelCapBreaks += 1; }

void RecordManager::RecordLevelUpSpecialMovePower(Define::SpecialMoveType type, int32_t level) {
  CharacterRecordEntity& record = *PlayerSave().characterRecord;
  const auto index = static_cast<size_t>(type);
  // The number of increases and the highest level are kept for each type of move, so a rise to a
  // level reached before adds to the first and leaves the second.
  record.numLevelUpSpecialMoves[index] += 1;
  record.maxSpecialMoveLevels[index] = std::max(record.maxSpecialMoveLevels[index].value(), level);
}

void RecordManager::RecordRankUpCharacter(int32_t characterID, Define::Rarity rarity) {
  PlayerSave().characterRecord->numRankUps[static_cast<size_t>(rarity)] += 1;
  RecordOneTimeOf(Define::MissionType::CharacterRankUpOnce, characterID);
}

void RecordManager::RecordSetTeam(const TeamEntity& team) {
  // Replaces a best value together with the members who reached it, so the two always describe the
  // same team. A tie keeps the earlier team. The loop runs over the slots of the record, so the
  // team must have at least as many.
  const auto keep = [&team](TrackedInt& most, auto& memberIDs, int32_t value) {
    if (value <= most) return;
    most = value;
    for (size_t member = 0; member < memberIDs.size(); ++member) memberIDs[member] = team.memberIDs[member].value();
  };
  // The values are worked out from the team's number, while the members are copied from the object
  // passed in. Both must stand for the same team, or the record would name the wrong members.
  const TeamParam teamParam(team.teamNo);
  TeamRecordEntity& record = *PlayerSave().teamRecord;
  keep(record.maxPowers, record.maxPowerMemberIDs, teamParam.CalcTeamPower(TeamParam::MemberCategory::All, true));
  keep(record.maxFans, record.maxFanMemberIDs, teamParam.GetTotalFan());
}

void RecordManager::RecordLinkedBoard(int32_t ID) {
  // In each category with such missions a flag of its own tells that any board was filled.
  constexpr int32_t FLAG_ANY_BOARD = 3;
  constexpr Define::MissionType type = Define::MissionType::LinkedBoard;
  // This filter also does work: it sets the general flag before it compares the board.
  // RecordOneTime calls it only for missions that have a flag category, so the getter is not asked
  // for None. Setting the flag again for a further mission in the same category has no effect.
  RecordOneTime(type, [ID](const MissionInfo& mission) {
    GetOneTimeRecord(mission.missionFlagCategory).SetFlag(FLAG_ANY_BOARD);
    return mission.typeParams[0] == ID;
  });
}

void RecordManager::RecordEquippedItem(int32_t itemID) {
  RecordOneTime(Define::MissionType::ItemEquipped,
                [itemID](const MissionInfo& mission) { return mission.typeParams[0] == itemID || mission.typeParams[0] == -1; });
}

// A match that is won

void RecordManager::RecordGameCleared(int32_t stageID, const TeamEntity& team) {
  // Takes a pointer to a member, so that one check serves both attribute and affiliation; the cast
  // makes either comparable with the mission's number. A member ID without character data, such as
  // an unfilled place, counts as fitting and does not spoil the condition.
  const auto all = [&team](auto value, int32_t wanted) {
    return std::ranges::all_of(team.memberIDs, [&](int32_t memberID) {
      const CharacterInfo* member = Data::GetCharacterInfo(memberID);
      return member == nullptr || static_cast<int32_t>(member->*value) == wanted;
    });
  };
  RecordOneTime(Define::MissionType::WinOfSameAttributeCharacterOnly,
                [&](const MissionInfo& mission) { return all(&CharacterInfo::attribute, mission.typeParams[0]); });
  // The first parameter is the affiliation and the second the stage, with -1 for any: 4 and -1 ask
  // for a win anywhere with members of affiliation 4 only.
  RecordOneTime(Define::MissionType::WinOfSameAffiliationCharacterOnly, [&](const MissionInfo& mission) {
    return (mission.typeParams[1] == -1 || mission.typeParams[1] == stageID) &&
           all(&CharacterInfo::affiliationNo, mission.typeParams[0]);
  });
}

// Home

void RecordManager::RecordLogin(int32_t recordID) {
  // The day is not checked here; each call counts as a login, so the caller must see to it that
  // only the first of a day arrives. With -1 every login record gets one more.
  for (const LimitedTimeRecordInfo* record : Data::GetLimitedTimeRecordInfoList(Define::LimitedTimeRecordType::NumLogins, 0))
    if (recordID == -1 || recordID == record->ID) GetLimitedTimeRecord(record->ID).count += 1;
}

void RecordManager::RecordSendBallToFriend() {
  // The same event is kept twice: in a lasting count and in one for today.
  GetCountUpRecord(CountUpRecordType::NumSendBall).count += 1;
  GetDailyMissionRecord().numBallPresents += 1;
}

void RecordManager::RecordBattleWithFriend() {
  GetCountUpRecord(CountUpRecordType::NumBattleWithFriend).count += 1;
}

void RecordManager::RecordPlayedChanceGame() {
  GetDailyMissionRecord().numChanceGamePlays += 1;
}

void RecordManager::RecordPurchase(int32_t shopID, const ShopItemInfo& shopItemInfo, int32_t num) {
  // What is sold over the counter of other screens, such as more room for friends, is no visit to a shop.
  if (shopID != Define::SHOP_ID_OTHER) GetDailyMissionRecord().numShopPurchases += 1;
  const ShopInfo* shop = Data::GetShopInfo(shopID);
  // A shop that belongs to a ranking also counts for that ranking, again once for each call.
  if (shop != nullptr && Data::GetRankingInfo(shop->eventID) != nullptr)
    GetRankingRecord(shop->eventID).numEventShopItemPurchases += 1;
  // Points are money, not goods.
  if (const DataInfo::Item& goods = shopItemInfo.items.front(); goods.ID != Define::ITEM_ID_POINT) {
    // The three counts use different units. If an offer holds 5 pieces and is bought 3 times, the
    // lasting count grows by 15, a limited-time record of that shop by 3 and the purchases of the
    // day by 1.
    if (const std::optional<CountUpRecordType> kind = PurchaseKindOf(goods.ID)) GetCountUpRecord(*kind).count += goods.num * num;
    for (const LimitedTimeRecordInfo* record : Data::GetLimitedTimeRecordInfoList(Define::LimitedTimeRecordType::NumBuyOnShop, 0))
      if (record->limitedTimeRecordOptions[0] == shopID) GetLimitedTimeRecord(record->ID).count += num;
  }
}

void RecordManager::RecordRolledGacha(bool single) {
  // One roll adds one, also when it brings several characters.
  GetCountUpRecord(single ? CountUpRecordType::NumGachaPlaySingles : CountUpRecordType::NumGachaPlayMultiples).count += 1;
}

void RecordManager::RecordCaptured() { GetCountUpRecord(CountUpRecordType::NumCaptures).count += 1; }

void RecordManager::RecordReceivedPresentFromFan() {
  GetCountUpRecord(CountUpRecordType::NumReceivePresentFromFan).count += 1;
}

void RecordManager::RecordOneTimeOf(Define::MissionType missionType, int32_t ID) {
  // Relies on missions of the given type holding the wanted ID in their first parameter.
  RecordOneTime(missionType, [ID](const MissionInfo& mission) { return mission.typeParams[0] == ID; });
}

void RecordManager::RecordOneTime(Define::MissionType missionType, const std::function<bool(const MissionInfo&)>& filter) {
  // The type is passed as a list of one that points to the parameter, which lives until the loop
  // is done.
  for (const MissionInfo* mission : Data::GetMissionInfoList({&missionType, 1})) {
    // Missions without a flag category are skipped before the filter runs; otherwise the getter
    // would make a record under the key for None. Setting a flag is repeatable, so callers need
    // not know whether the mission was fulfilled before.
    if (mission->missionFlagCategory != Define::MissionFlagCategory::None && (!filter || filter(*mission)))
      GetOneTimeRecord(mission->missionFlagCategory).SetFlag(mission->flagNo);
  }
}

}  // namespace Orvane

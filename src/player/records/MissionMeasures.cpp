// How far the player is with a mission, by its kind. A kind that nothing in the game counts stays where it is.
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Items.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "masterdata/Shops.h"
#include "masterdata/Stages.h"
#include "match/play/Playing.h"
#include "player/AccountSaveData.h"
#include "player/BoardEntity.h"
#include "player/CharacterEntity.h"
#include "player/ItemEntities.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamEntity.h"
#include "player/TeamPossessions.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "rules/Flags.h"
#include "rules/StageProgress.h"

#include <algorithm>
#include <functional>
#include <set>

namespace Orvane {

using Define::DifficultyLevel;
using Define::StageType;
using Kind = Define::MissionType;
using Counts = RecordManager::CountUpRecordType;

namespace {

// Narrows the range's own difference type to the 32 bits in which measures are reckoned. The
// predicate is called through std::invoke, so a pointer to member works here as well as a lambda.
template <class Range, class F>
int32_t Count(const Range& range, F fits) {
  return static_cast<int32_t>(std::ranges::count_if(range, fits));
}
// Adds in 64 bits and cuts the total off at the largest int32_t, so a huge sum stays at the
// ceiling instead of wrapping to a negative number. There is no such limit downwards. Unlike in
// Count, the function is called directly, so a pointer to member has to be wrapped in std::mem_fn.
template <class Range, class F>
int32_t Sum(const Range& range, F value) {
  int64_t sum = 0;
  for (const auto& entry : range) sum += value(entry);
  return static_cast<int32_t>(std::min<int64_t>(sum, std::numeric_limits<int32_t>::max()));
}
/// The best of what the player owns.
template <class Dictionary, class F>
int32_t Best(const Dictionary& dictionary, F value) {
  // Starting from 0 means that an empty dictionary gives 0 and that a negative value never comes
  // out.
  int32_t best = 0;
  // Each entry is dereferenced without a check, so the dictionary must not hold null entities.
  for (const auto& [ID, entity] : dictionary) best = std::max<int32_t>(best, value(*entity));
  return best;
}

int32_t CountOf(Counts type) { return RecordManager::GetCountUpRecord(type).count; }

// Stages

bool IsMatch(StageType type) { return type == StageType::Match || type == StageType::Boss || type == StageType::Secret; }

/// Counts the stages of one area, or with -1 of the story, at which a match is played, at every difficulty.
template <class F>
int32_t SumOfStages(int32_t areaID, F count) {
  // The dictionary has two levels, stages outside and difficulties inside, and each level found is
  // counted by itself. A stage won at three difficulties therefore adds 3, not 1.
  return Sum(PlayerSave().stageDictionary, [&](const auto& levels) {
    return Sum(levels.second, [&](const auto& level) {
      const StageInfo* info = level.second->info();
      // A stage without master data adds nothing. With -1 the category decides and the area is
      // ignored; with any other value the area alone decides, whatever the category.
      const bool counts = info != nullptr && IsMatch(info->type) &&
                          (areaID == -1 ? info->category == StageCategory::Normal : info->areaID == areaID);
      // The cast lets callers pass a yes-or-no test too: true adds 1 and false adds 0.
      return counts ? static_cast<int32_t>(count(*level.second)) : 0;
    });
  });
}

// Reads just the first row of the dates. A feat counts as reached once its date is above 0, so
// dates of 10, 0 and 25 make 2.
int32_t CountFeats(const StageEntity& stage) {
  return Count(stage.clearAchievementDates[0], [](int64_t date) { return date > 0; });
}

/// Every match of it is won, and everything else has been reached.
bool IsCompleted(const AreaInfo& area) {
  // The list of the lowest difficulty stands for the area. Without a list the area is not
  // completed, but an empty list would pass, since all_of holds for no elements.
  const auto* stages = area.GetStageInfoList(DifficultyLevel::Lv1);
  return stages != nullptr && std::ranges::all_of(*stages, [](const StageInfo* info) {
    const auto stage = StageEntity::Find(info->ID);
    // An entity must exist for each stage, also for squares without a match. A match needs a first
    // clear date as well, unless StageProgress::IsToFind exempts it. One stage that fails is
    // enough to leave the area open.
    return stage != nullptr && (!IsMatch(info->type) || stage->firstClearDate > 0 || StageProgress::IsToFind(*info));
  });
}

/// In the stadium: in those whose IDs lie between two, or in all.
template <class F>
int32_t SumOfStadiums(int32_t first, int32_t last, F count) {
  return Sum(PlayerSave().totalBattleRecordDictionary, [&](const auto& record) {
    // The key of the record is the stage ID, from which the category is taken. Records of other
    // categories add nothing even if their ID lies within the bounds.
    const bool counts = StageInfo::GetCategory(record.first) == StageCategory::Stadium &&
                        (first == -1 || (record.first >= first && record.first <= last));
    // Both bounds belong to the range: with 10 and 20 the stadiums 10 and 20 count and 21 does
    // not. A first of -1 switches the check off, and last is then not looked at.
    return counts ? count(*record.second) : 0;
  });
}

// Rankings

/// A mission names one, or three that lie the same distance apart, one for each difficulty. Otherwise all count that are open.
bool NamesThree(const MissionInfo& mission) { return mission.typeParams[2] != -1 && mission.typeParams[1] != -1; }

/// Its final points are those of the season before.
bool IsLeague(int32_t rankingID) {
  // A ranking that master data does not know is no league, so NumHighPointOfRanking still takes
  // its record into account.
  const RankingInfo* ranking = Data::GetRankingInfo(rankingID);
  return ranking != nullptr && ranking->parent != RankingInfo::Parent::ScoreAttack;
}

// Collects the player's records for the rankings that a mission means. The pointers lead into the
// player's saved data, so use them at once and do not keep them across a change of that
// dictionary.
std::vector<const RankingRecordEntity*> FindRankings(const MissionInfo& mission) {
  std::vector<const RankingRecordEntity*> records;
  const auto add = [&records](int32_t rankingID) {
    // A ranking in which the player has no record is left out, so the result can be shorter than
    // the list of IDs, or empty. Sums over it are then 0.
    if (const auto* record = PlayerSave().rankingRecordDictionary.Find(rankingID)) records.push_back(record->get());
  };
  const int32_t distance = mission.typeParams[1], first = mission.typeParams[2];
  // With a first ID of 1000 and a distance of 10 the IDs are 1000, 1010 and 1020. With a distance
  // of -1 the loop runs once, and 0 times the distance leaves 1000 itself.
  if (first == -1) for (const auto& ranking : Ranking::List()) add(ranking->ID);
  else for (int32_t i = 0; i < (NamesThree(mission) ? 3 : 1); ++i) add(first + i * distance);
  return records;
}

// Characters

int32_t CountSkills(const CharacterEntity& character) {
  // Goes through the skills that master data lists for the character and asks the character for
  // the flag of each. Missing character or skill data gives 0.
  const CharacterSkillInfo* skills = character.info() == nullptr ? nullptr : character.info()->skillInfo;
  return skills == nullptr ? 0 : Count(skills->skillList, [&](const CharacterSkillInfo::Skill& skill) {
    return character.IsSkllEnabled(skill.flagIndex);
  });
}

/// Limit breaks of the special moves that the character has chosen.
std::array<int32_t, SPECIAL_MOVE_SLOT_NUM> GetMoveLimitBreaks(const CharacterEntity& character) {
  // Starts out as zeros, so a slot without a move, or with a move whose ID is -1, counts as no
  // limit break. Callers can then take the sum or the maximum over all slots without checks.
  std::array<int32_t, SPECIAL_MOVE_SLOT_NUM> counts{};
  for (size_t slot = 0; slot < counts.size(); ++slot)
    if (const auto& move = character.specialMoves()[slot]; move != nullptr && move->ID() != -1)
      counts[slot] = move->limitBreakCount();
  return counts;
}

int32_t GetStepPoint(const CharacterEntity& character, int32_t parameter) {
  const CharacterParam& total = character.status().totalParam();
  // The order must follow the enumerators from Kick onwards, because the parameter number is
  // turned into an index by subtracting FIRST. Kick gives index 0, and FIRST + 2 gives the points
  // for blocking.
  const int32_t points[] = {total.stepPointKick(), total.stepPointDribble(), total.stepPointBlock(), total.stepPointCatch()};
  constexpr int32_t FIRST = +Define::CharacterParameterType::Kick;
  // -1 asks for no particular parameter and takes the highest of the four.
  if (parameter == -1) return *std::ranges::max_element(points);
  // The range is checked before indexing, so a number outside the four parameters gives 0 instead
  // of reading past the array.
  return parameter >= FIRST && parameter < FIRST + std::ssize(points) ? points[parameter - FIRST] : 0;
}

/// Flags that tell of a character's rank. Whoever has the character at that rank already need not raise it again.
struct RankFlag {
  // The flag is looked up by its number alone, within the TeamEdit category. The rarity is the
  // lowest that will do, and onlyGuide limits the rule to missions of the beginner's guide.
  int32_t flagNo, characterID;
  Define::Rarity rarity;
  bool onlyGuide;
};
// Flag 200 is met by rank C, though only in the beginner's guide. Flag 201 is met by rank S in a
// mission of any type.
constexpr RankFlag RANK_FLAGS[] = {{200, Define::CHARACTER_ID_SELIK, Define::Rarity::C, true},
                                   {201, 490014100, Define::Rarity::S, false}};

// A higher rank passes as well. A character that the player does not own fails at any rank.
bool HasRank(int32_t characterID, Define::Rarity rarity) {
  const auto character = PlayerSave().GetCharacterEntity(characterID);
  return character != nullptr && character->rarity() >= rarity;
}

// Answers missions that hang on a one-time flag. The recorded flag is asked first; the character's
// present rank is a second way to meet two of the categories.
bool IsFlagMet(const MissionInfo& mission) {
  using Define::MissionFlagCategory;
  if (RecordManager::GetOneTimeRecord(mission.missionFlagCategory).IsFlagSet(mission.flagNo)) return true;
  // Here typeParams[0] is a character ID, and rank S or above counts as having ranked up.
  if (mission.missionFlagCategory == MissionFlagCategory::Rankup) return HasRank(mission.typeParams[0], Define::Rarity::S);
  return mission.missionFlagCategory == MissionFlagCategory::TeamEdit &&
         std::ranges::any_of(RANK_FLAGS, [&mission](const RankFlag& flag) {
           // Flag number, mission type and owned rank must all agree in the same row of the table.
           return flag.flagNo == mission.flagNo && (!flag.onlyGuide || mission.missionType == DataMissionType::BeginnersGuide) &&
                  HasRank(flag.characterID, flag.rarity);
         });
}

// Events

/// Money and stamina are no goods.
int32_t CountExchanges(int32_t shopID) {
  // Adds up how often the player has bought each item of the shop. A shop without an item list
  // gives 0.
  const RecordList<ShopItemInfo>* items = Data::GetShopItemInfoList(shopID);
  return items == nullptr ? 0 : Sum(*items, [](const ShopItemInfo* item) {
    // The first of the goods decides for the whole item, so each shop item must contain at least
    // one.
    const int32_t goods = item->items.front().ID;
    // Purchases are stored under the ID of the shop item, not of the shop or the goods. For money
    // and stamina the search is skipped, and the null pointer then counts as nothing bought.
    const auto* bought =
        goods == Define::ITEM_ID_POINT || goods == Define::ITEM_ID_STAMINA ? nullptr : PlayerSave().shopDictionary.Find(item->ID);
    return bought == nullptr ? 0 : (*bought)->total.value();
  });
}

/// Whoever has the bonus has come at least once.
int32_t CountLogins(int32_t eventID, int32_t loginBonusID) {
  const auto* days = PlayerSave().loginBonusLogDictionary.Find(loginBonusID);
  if (days == nullptr) return 0;
  const EventInfo* event = Data::GetEventInfo(eventID);
  // A known event lets through only the days on which it was open; without one, each logged day
  // counts. The lower bound of 1 applies when a log exists but none of its days fits: 0 fitting
  // days give 1, 4 give 4.
  return std::max(Count(*days, [event](const auto& day) { return event == nullptr || event->IsOpening(day->createDate); }), 1);
}

// Measuring can change the player's data here: if no record exists yet and the conditions below
// hold, a login is recorded on the spot.
int32_t CountLimitedTime(int32_t recordID) {
  // An existing record is returned as it is, so asking repeatedly does not record further logins.
  if (const auto* record = PlayerSave().limitedTimeRecordDictionary.Find(recordID)) return (*record)->count;
  // It has opened since the player came.
  const LimitedTimeRecordInfo* info = Data::GetLimitedTimeRecordInfo(recordID);
  // Only records of logins may be started this way, and only while the flag allows it. For
  // anything else a missing record simply means 0.
  if (!Flags().enableCheckLoginMission || info == nullptr ||
      info->limitedTimeRecordType != Define::LimitedTimeRecordType::NumLogins)
    return 0;
  RecordManager::RecordLogin(recordID);
  // The earlier search found nothing, so the dictionary has to be searched again after the login
  // was recorded.
  const auto* record = PlayerSave().limitedTimeRecordDictionary.Find(recordID);
  return record == nullptr ? 0 : (*record)->count.value();
}

}  // namespace

// Feats are added up over the matches of the story, and the same stage counts again at each
// further difficulty.
int32_t MissionChecker::CountStageGoals() { return SumOfStages(-1, CountFeats); }

int32_t MissionChecker::CountCompletedAreas() {
  using enum Define::Series;
  // Only areas that already have an entry in the player's dictionary are examined, and each counts
  // once, whatever the difficulty.
  return Count(PlayerSave().areaDictionary, [](const auto& entry) {
    const AreaInfo* area = entry.second->info();
    // The squares of a training ground are no matches here: it would count at the first visit.
    return area != nullptr && area->series != Test && area->series != PickUp && area->series != Tutorial &&
           area->series != TrainingGround && IsCompleted(*area);
  });
}

// Gives a pair: how much has been reached, and how much is needed. Yes-or-no missions use 0 or 1
// out of 1. The order of the tests matters, since daily missions read their type as another
// enumeration and missions with a flag category are not measured by type at all.
MissionChecker::Measure MissionChecker::MeasureMission(const MissionInfo& missionInfo) const {
  if (missionInfo.missionType == DataMissionType::Daily) return MeasureDaily(missionInfo);
  if (missionInfo.missionFlagCategory != Define::MissionFlagCategory::None) return {IsFlagMet(missionInfo), 1};
  // From here on the order of the enumerators decides: each method gets the kinds from one
  // boundary up to, but not including, the next. A new kind must stand within the right section
  // and get a case there, or it ends in a default branch that returns an empty measure.
  if (missionInfo.type < Kind::AreaCleared) return MeasureMatches(missionInfo);
  if (missionInfo.type < Kind::NumCaptures) return MeasureStages(missionInfo);
  if (missionInfo.type < Kind::StrengtheningItemUseCount) return MeasureTeam(missionInfo);
  return missionInfo.type < Kind::NumSecretBookTypes ? MeasureCharacters(missionInfo) : MeasureOthers(missionInfo);
}

// Measures what was done in matches, mostly from battle totals that the checker holds as members.
// The other values come straight from the player's stage, stadium and ranking records.
MissionChecker::Measure MissionChecker::MeasureMatches(const MissionInfo& missionInfo) const {
  const TotalBattleRecordEntity& all = f_allTotalBattleRecordEntity;
  // What the three parameters mean depends on the kind. The needed number is often p0, but where
  // p0 selects what to count, as with special moves or recovery items, it is p1.
  const auto& [p0, p1, p2] = missionInfo.typeParams;
  switch (missionInfo.type) {
    case Kind::NumScores: return {all.numScoresTotal(), p0};
    case Kind::NumUsedSpecialMoves: return {all.CountSpecialMoves(p0), p1};
    case Kind::NumUsedSpcialMovesOfIncarnation: return {all.numUsedSpecialMovesOfIncarnationTotal(), p1};
    case Kind::NumUsedSpcialMovesOfSoul: return {all.numUsedSpecialMovesOfSoulTotal(), p1};
    case Kind::NumUsedTactics: return {all.numUsedTactics, p0};
    case Kind::NumUsedRecoveryItems:
      // 0 to 7 select one sort of recovery item. Any other value, such as -1, takes the total,
      // which also keeps the index inside the array.
      return {p0 < 0 || p0 > 7 ? all.numUsedRecoveryItemsTotal() : int32_t{all.numUsedRecoveryItems[p0]}, p1};
    case Kind::NumComboShoots: return {all.numPassCombos, p0};
    case Kind::NumShootChains: return {all.numShootChains, p0};
    case Kind::NumOverrides: return {all.numUsedSpecialMovesOfOverrideTotal(), p0};
    case Kind::NumScoresOfNormalShoot: return {all.numScores[0], p0};
    case Kind::NumScoresOfSpecialMoveShoot: return {all.numScores[1], p0};
    case Kind::NumBattlesOfSoccerBattle: return {all.numSoccerBattles(), p0};
    case Kind::NumWinsOfSoccerBatltle: return {all.numSoccerBattleWins, p0};
    case Kind::NumBattlesOfMatch: return {all.numMatches(), p0};
    case Kind::NumWinsOfMatch: return {all.numMatchWins, p0};
    case Kind::NunmBattles: return {f_normalTotalBattleRecordEntity.numGamePlays(), p0};
    case Kind::TotalWins: return {all.numWins(), p0};
    case Kind::NumPlayedTrainingGround: return {f_trainingGroundBattleRecordEntity.numGamePlays(), p0};
    // p1 and p2 are the first and last stadium ID, while p0 stays the needed number. A p1 of -1
    // takes all stadiums.
    case Kind::NumPlayedStadium: return {SumOfStadiums(p1, p2, std::mem_fn(&TotalBattleRecordEntity::numGamePlays)), p0};
    case Kind::NumWinsOfStadium: return {SumOfStadiums(p1, p2, std::mem_fn(&TotalBattleRecordEntity::numWins)), p0};
    case Kind::AchievementAllCleared:
      // Counts stages with all three feats, separately for each difficulty. A stage with two feats
      // adds nothing here, though it adds 2 to NumTotalAchievementClears.
      return {SumOfStages(-1, [](const StageEntity& stage) { return CountFeats(stage) == 3; }), p0};
    case Kind::NumTotalAchievementClears: return {CountStageGoals(), p0};
    case Kind::NumPlayedRanking:
      // The form of the parameters chooses the field too: a mission that names three rankings
      // counts boss battles, any other counts ranking matches.
      return {Sum(FindRankings(missionInfo), [three = NamesThree(missionInfo)](const auto* record) { return three ? record->numBossBattlePlays : record->numRankingMatchPlayesTotal(); }), p0};
    case Kind::NumWinsOfRanking:
      // The same choice as for the plays, here between wins in boss battles and wins in random
      // matches.
      return {Sum(FindRankings(missionInfo), [three = NamesThree(missionInfo)](const auto* record) { return three ? record->numBossBattleWins : record->numRandomMatchWinsTotal(); }), p0};
    case Kind::NumTotalPointOfRanking:
      return {Sum(FindRankings(missionInfo), [](const auto* record) { return record->numAcquiredPoints.value(); }), p0};
    case Kind::NumHighPointOfRanking: {
      // Leagues are passed over because their final points do not belong to the current season.
      const auto reached = [least = p0](const auto* record) { return !IsLeague(record->ID) && record->numFinalPoints >= least; };
      // One ranking at or above the mark is enough. With a mark of 5000, records of 3000 and 5200
      // give a count of 1 and the mission is met; points are not added together.
      return {Count(FindRankings(missionInfo), reached) > 0, 1};
    }
    case Kind::NumExchangeAtRankingShop:
      return {Sum(FindRankings(missionInfo), [](const auto* record) { return record->numEventShopItemPurchases.value(); }), p0};
    case Kind::BestScores:
      return {Best(PlayerSave().bestBattleRecordDictionary, [](const auto& record) { return record.numScores.value(); }), p0};
    case Kind::PlayedWithCharacter: {
      const auto* team = PlayerSave().teamDictionary.Find(PlayerSave().GetSelectedTeamNo());
      // Holds only while a game exists and the character is in the selected team, so it must be
      // asked during play. Before or after, the answer is 0 of 1.
      return {Playing().game != nullptr && team != nullptr && std::ranges::count((*team)->memberIDs, p0) > 0, 1};
    }
    default: return {};
  }
}

// Measures progress through stages and areas. It uses none of the checker's own totals, just saved
// stage data and master data.
MissionChecker::Measure MissionChecker::MeasureStages(const MissionInfo& missionInfo) {
  const auto& [p0, p1, p2] = missionInfo.typeParams;
  switch (missionInfo.type) {
    case Kind::AreaCleared: {
      const AreaInfo* area = Data::GetAreaInfo(p0);
      const auto* stages = area == nullptr ? nullptr : area->GetStageInfoList(DifficultyLevel::Lv1);
      // An unknown area, or one without stages, gives 0 of 0 rather than a need that was never
      // determined.
      if (stages == nullptr) return {0, 0};
      // Missions number the difficulties from 1. A p1 of 3 becomes the level with the value 2, and
      // anything below 1 falls back to the lowest.
      const DifficultyLevel level = p1 < 1 ? DifficultyLevel::Lv1 : static_cast<DifficultyLevel>(p1 - 1);
      // Narrower than IsMatch: secret stages neither help to clear an area nor are needed for it.
      const auto isStep = [](const StageInfo* stage) {
        return stage->type == StageType::Match || stage->type == StageType::Boss;
      };
      const auto isWon = [&](const StageInfo* stage) {
        const auto entity = StageEntity::Find(stage->ID, level);
        return isStep(stage) && entity != nullptr && entity->firstClearDate > 0;
      };
      // The stages come from the list of the lowest difficulty, but the wins are looked up at the
      // level asked for. With six matches, two secret stages and four matches won, the result is 4
      // of 6.
      return {Count(*stages, isWon), Count(*stages, isStep)};
    }
    case Kind::SecretStageOpened: {
      const auto stage = StageEntity::Find(p0);
      return {stage != nullptr && stage->releaseDate > 0, 1};
    }
    case Kind::NumAcquiredCharactersInTrekkal:
      return {SumOfStages(-1, [](const StageEntity& stage) { return stage.numGetCharacters.value(); }), p0};
    case Kind::NumClearedAreas: return {CountCompletedAreas(), p0};
    // p0 is an area, or -1 for the whole story, and p1 the needed number. Winning a stage at a
    // second difficulty counts once more.
    case Kind::NumClearedStages: return {SumOfStages(p0, [](const StageEntity& stage) { return stage.firstClearDate > 0; }), p1};
    case Kind::NumAchievementClearsByArea: return {SumOfStages(p0, CountFeats), p1};
    case Kind::StageCleared: {
      const auto stage = StageEntity::Find(p0);
      return {stage != nullptr && stage->firstClearDate > 0, 1};
    }
    default: return {};
  }
}

// Measures what the team owns and has done, from counters and collections in the saved data.
MissionChecker::Measure MissionChecker::MeasureTeam(const MissionInfo& missionInfo) {
  const ServerSaveData& player = PlayerSave();
  const auto& [p0, p1, p2] = missionInfo.typeParams;
  const auto limitBreaks = [](const auto& staff) { return staff.limitBreakCount(); };
  // Looks up one member of staff by the ID in p0. Staff that the player does not own have 0 uses.
  const auto uses = [ID = p0](const auto& dictionary) {
    const auto* staff = dictionary.Find(ID);
    return staff == nullptr ? 0 : (*staff)->numUses.value();
  };
  switch (missionInfo.type) {
    case Kind::NumCaptures: return {CountOf(Counts::NumCaptures), p0};
    case Kind::NumAcquiredGifts: return {CountOf(Counts::NumReceivePresentFromFan), p0};
    case Kind::MaxTeamPower: return {player.teamRecord->maxPowers, p0};
    case Kind::NumTactics: return {static_cast<int32_t>(player.tacticsDictionary.size()), p0};
    case Kind::NumFormations: return {static_cast<int32_t>(player.formationDictionary.size()), p0};
    case Kind::NumCoaches: return {static_cast<int32_t>(player.coachDictionaey.size()), p0};
    case Kind::NumManagers: return {static_cast<int32_t>(player.managerDictionaey.size()), p0};
    case Kind::NumFansOfTeamMember: return {player.teamRecord->maxFans, p0};
    // Levels of staff and special moves begin at 1, without a limit break.
    case Kind::CoachLevel: return {Best(player.coachDictionaey, limitBreaks), p1 - 1};
    // Level 5 needs 4 limit breaks. The best of all managers is taken, so p0 plays no part.
    case Kind::ManagerLevel: return {Best(player.managerDictionaey, limitBreaks), p1 - 1};
    case Kind::CoachUsedCount: return {uses(player.coachDictionaey), p1};
    case Kind::ManagerUsedCount: return {uses(player.managerDictionaey), p1};
    default: return {};
  }
}

// Measures what was done to characters, either over the whole collection or for the one character
// named in p0.
MissionChecker::Measure MissionChecker::MeasureCharacters(const MissionInfo& missionInfo) {
  const ServerSaveData& player = PlayerSave();
  const CharacterRecordEntity& record = *player.characterRecord;
  const auto& [p0, p1, p2] = missionInfo.typeParams;
  // Stays null both when the mission names nobody and when the player does not own the character,
  // so the cases below need not tell these apart.
  const auto character = p0 > 0 ? player.GetCharacterEntity(p0) : nullptr;
  // What the character has that the mission names.
  const auto own = [&character](auto value) { return character == nullptr ? 0 : static_cast<int32_t>(value(*character)); };
  // Turns each stored counter into a plain number, so that Sum can add it.
  const auto plain = [](int32_t num) { return num; };
  switch (missionInfo.type) {
    case Kind::StrengtheningItemUseCount:
      // -1 adds all strengthening items together, those for experience included, though these are
      // kept in a counter of their own.
      if (p0 == -1) return {Sum(record.numStrengthenParams, plain) + record.numExpItemUses, p1};
      // 0 to 7 pick one parameter and 8 picks the experience items. The range is tested before the
      // array is read, and any other number gives 0.
      return {p0 == 8 ? record.numExpItemUses.value() : p0 >= 0 && p0 < 8 ? record.numStrengthenParams[p0].value() : 0, p1};
    case Kind::MaxCharacterParam: return {Best(player.characterDictionary, [parameter = p0](const CharacterEntity& each) { return GetStepPoint(each, parameter); }), p1};
    case Kind::MaxSpecialMoveLevel: {
      constexpr int32_t LAST_TYPE = 100;
      // A p0 above 100 is taken as a character ID, and the best move in that character's slots
      // counts. Up to 100 the highest level in the player's record is used instead.
      if (p0 > LAST_TYPE)
        return {own([](const CharacterEntity& each) { return std::ranges::max(GetMoveLimitBreaks(each)); }), p1 - 1};
      // Both branches compare limit breaks with p1 - 1: level 3 needs 2.
      return {*std::ranges::max_element(record.maxSpecialMoveLevels, {}, [](int32_t level) { return level; }), p1 - 1};
    }
    case Kind::NumSpecialMoveLimitBreaks:
      // Adds the slots instead of taking the best: limit breaks of 2, 0 and 1 make 3.
      return {own([&plain](const CharacterEntity& each) { return Sum(GetMoveLimitBreaks(each), plain); }), p1};
    // Below 1 no character is named, and the one with the most enabled skills counts. Skills of
    // different characters are not added together.
    case Kind::NumMasterCharacterSkills: return {p0 < 1 ? Best(player.characterDictionary, CountSkills) : own(CountSkills), p1};
    // 0 to 7 pick one entry of the rank-up counters; anything else adds them all.
    case Kind::NumCharacterRankUps: return {p0 < 0 || p0 > 7 ? Sum(record.numRankUps, plain) : record.numRankUps[p0].value(), p1};
    case Kind::NumCharacterLimitBreaks: {
      const auto limitBreaks = std::mem_fn(&CharacterEntity::limitBreakCount);
      // -1 takes the best of all characters. Otherwise only the named one counts, with 0 if the
      // player does not own it.
      const int32_t count = p0 == -1 ? Best(player.characterDictionary, limitBreaks) : own(limitBreaks);
      // A beginner who owns somebody of a high rank needs no limit break.
      if (missionInfo.missionType == DataMissionType::BeginnersGuide && character != nullptr &&
          character->rarity() >= Define::Rarity::S)
        return {1, 1};
      // Missions call a character without a limit break the first.
      return p1 == 1 ? Measure{count > 1, 1} : Measure{count, p1 - 1};
    }
    case Kind::NumCharacterLevelCapBreaks: return {record.numLevelCapBreaks, p0};
    case Kind::MaxCharacterLevel: return {Best(player.characterDictionary, std::mem_fn(&CharacterEntity::level)), p0};
    // Who is on trial does not count yet.
    case Kind::NumCharacters:
      return {Count(player.characterDictionary, [](const auto& entry) { return entry.second->provisionalContractEventID < 1; }),
              p0};
    case Kind::CharacterLevel: return {own(std::mem_fn(&CharacterEntity::level)), p1};
    case Kind::CharacterRarity: return {own([](const CharacterEntity& each) { return +each.rarity(); }), p1};
    case Kind::NumCharacterInArea: {
      // p1 is looked up as a stage. One difficulty at which a character was gained there is
      // enough.
      const auto* levels = player.stageDictionary.Find(p1);
      return {levels != nullptr && Count(*levels, [](const auto& level) { return level.second->numGetCharacters > 0; }) > 0, 1};
    }
    case Kind::NumCharacterOfAffiliation: {
      const auto belongs = [affiliationNo = p0](const auto& entry) {
        // Characters without master data are passed over before their affiliation is read.
        return entry.second->info() != nullptr && entry.second->info()->affiliationNo == affiliationNo;
      };
      return {Count(player.characterDictionary, belongs), p1};
    }
    // Owning the character is not enough by itself: its rarity, taken as a number, must be at
    // least p1.
    case Kind::CharacterGet: return {character != nullptr && +character->rarity() >= p1, 1};
    default: return {};
  }
}

// Measures everything that lies outside matches, stages, team and characters. It also reads the
// checker's own lists, for missions that depend on other missions.
MissionChecker::Measure MissionChecker::MeasureOthers(const MissionInfo& missionInfo) const {
  const ServerSaveData& player = PlayerSave();
  const auto& [p0, p1, p2] = missionInfo.typeParams;
  switch (missionInfo.type) {
    // Counts different books, not copies: five of one book and one of another make 2.
    case Kind::NumSecretBookTypes: return {Count(Data::GetSecretBookInfoList(), [](const SecretBookInfo* book) { return Reward::GetNumPossessions(book->ID) > 0; }), p0};
    case Kind::NumAcquiredItems: return {Reward::GetNumPossessions(p0), p1};
    case Kind::NumAcquiredEquipmentTypes: {
      // The list holds single pieces, and several can share an ID. The set keeps each ID once, so
      // three equal pieces and one other make 2. A negative p0 accepts all types of equipment.
      std::set<int32_t> kinds;
      for (const auto& piece : player.equipmentList)
        if (piece->info() != nullptr && (p0 < 0 || +piece->info()->equipmentType == p0)) kinds.insert(piece->ID());
      return {static_cast<int32_t>(kinds.size()), p1};
    }
    case Kind::FilledPowerUpBoard: {
      // Below this p0 is a number of boards to fill; from it on the mission means one board, whose
      // ID is in p1.
      constexpr int32_t FIRST_ID = 100;
      if (p0 < FIRST_ID)
        return {Count(*player.boardDictionary, [](const auto& board) { return board.second->IsDiskFullHole(); }), p0};
      const auto* board = player.boardDictionary->Find(p1);
      return {board != nullptr && (*board)->IsDiskFullHole(), 1};
    }
    case Kind::NumFriendSentBalls: return {CountOf(Counts::NumSendBall), p0};
    case Kind::NumFriendBattles: return {CountOf(Counts::NumBattleWithFriend), p0};
    case Kind::NumExchangeAtEventShop: return {CountExchanges(p1), p0};
    case Kind::NumStrengthenInPeriod: return {Flags().strengthenDone, 1};
    case Kind::NumSkillReleaseInPeriod: return {Flags().skillReleaseDone, 1};
    case Kind::NumSpecialMoveStrengthenInPeriod: return {Flags().specialMoveStrengthenDone, 1};
    case Kind::NumLimitBreakInPeriod: return {Flags().limitBreakDone, 1};
    case Kind::NumLoginInPeriod: return {CountLogins(p1, p2), p0};
    case Kind::NumLogins: return {player.login->total, p0};
    case Kind::ConsecutiveLogin: return {player.login->maxDurations, p0};
    case Kind::NumStickers: return {static_cast<int32_t>(player.stickerDictionary.size()), p0};
    case Kind::ChanceGamePlayCount:
      return {Sum(player.chanceGameDictionary, [](const auto& game) { return game.second->totalPlayCount.value(); }), p0};
    case Kind::DailyMissionAllCleared: {
      const Missions& today = GetMissionDatas(Type::Daily);
      // The need is the length of today's list, so it follows however many daily missions there
      // are.
      return {Count(today, std::mem_fn(&MissionData::IsDone)), static_cast<int32_t>(today.size())};
    }
    case Kind::NumEventMissionCleared:
    case Kind::AllSpecifiedMissionCleared:
    case Kind::NumSpecifiedMissionCleared: return MeasureMissions(missionInfo);
    case Kind::NumTrophy: {
      const auto* trophy = player.trophyDictionary.Find(TrophyEntity::STADIUM_COMMON_ID);
      // Trophies start at TROPHY_MIN, not at 0, so the start is taken off both sides. A player 30
      // above it who needs 50 above it stands at 30 of 50, and one without an entry at 0.
      return {(trophy == nullptr ? Define::TROPHY_MIN : (*trophy)->num.value()) - Define::TROPHY_MIN, p0 - Define::TROPHY_MIN};
    }
    case Kind::LimitedTimeRecord: return {CountLimitedTime(p0), p1};
    default: return {};
  }
}

/// Those of the same kind that stand before it in the table.
MissionChecker::Measure MissionChecker::MeasureMissions(const MissionInfo& missionInfo) const {
  // Measures missions that ask for other missions to be done. The mission's type chooses the list
  // to search, and its kind chooses which missions in that list count.
  const int32_t p0 = missionInfo.typeParams[0], p1 = missionInfo.typeParams[1];
  if (missionInfo.missionType == DataMissionType::EventCard) return {CountDoneOnCards(missionInfo.beginnersGuideSheetID), p0};
  const Missions& missions = missionInfo.missionType == DataMissionType::Event         ? GetMissionDatas(Type::Event)
                             : missionInfo.missionType == DataMissionType::Provisional ? f_contractMissions
                                                                                       : GetMissionDatas(Type::Normal);
  // An event is compared by ID and a group by p0. The group test therefore makes sense only for
  // kinds whose p0 is a group, not for NumEventMissionCleared, where p0 is the needed number.
  const auto ofEvent = [&](const MissionData& mission) { return mission.missionInfo->eventID == missionInfo.eventID; };
  const auto ofGroup = [&](const MissionData& mission) { return mission.missionInfo->group == p0; };
  if (missionInfo.type == Kind::NumEventMissionCleared)
    return {Count(missions, [&](const MissionData& mission) { return ofEvent(mission) && mission.IsDone(); }), p0};
  if (missionInfo.type == Kind::NumSpecifiedMissionCleared)
    return {Count(missions, [&](const MissionData& mission) { return ofGroup(mission) && mission.IsDone(); }), p1};
  // For the remaining kind the group must belong to the same event, and its size is the need:
  // three done in a group of five give 3 of 5.
  const auto counts = [&](const MissionData& mission) { return ofEvent(mission) && ofGroup(mission); };
  return {Count(missions, [&](const MissionData& mission) { return counts(mission) && mission.IsDone(); }),
          Count(missions, counts)};
}

// Measures daily missions against the counters of the daily record. The needed number is the first
// parameter, except for the mission that waits for the others.
MissionChecker::Measure MissionChecker::MeasureDaily(const MissionInfo& missionInfo) const {
  using Daily = Define::DailyMissionType;
  const DailyMissionRecordEntity& today = RecordManager::GetDailyMissionRecord();
  const int32_t needed = missionInfo.typeParams[0];
  // The stored type is only a number here and is read as a DailyMissionType. The same number means
  // something else for other missions, so it must not reach their switches.
  switch (static_cast<Daily>(+missionInfo.type)) {
    case Daily::MissionAllClear: {
      // The mission leaves itself out, or it would wait for its own completion: among ten daily
      // missions it needs nine. It is recognised by address, so the argument must be the very
      // object that the list points to.
      const auto isOther = [&missionInfo](const MissionData& mission) { return mission.missionInfo != &missionInfo; };
      const Missions& missions = GetMissionDatas(Type::Daily);
      return {Count(missions, [&](const MissionData& mission) { return isOther(mission) && mission.IsDone(); }),
              Count(missions, isOther)};
    }
    case Daily::NumScores: return {today.numScores, needed};
    case Daily::NumUsedSpecialMoves: return {today.numUsedSpecialMoves, needed};
    case Daily::NumUsedTactics: return {today.numUsedTactics, needed};
    case Daily::NumWins: return {today.numWins, needed};
    case Daily::NumLeagueBattles:
    case Daily::NumStadiumBattles: return {today.numStadiumBattles, needed};
    case Daily::NumPlayTrainingGround: return {today.numTrainingGroundBattles, needed};
    case Daily::NumPresentBall: return {today.numBallPresents, needed};
    case Daily::NumPlayedChanceGame: return {today.numChanceGamePlays, needed};
    case Daily::NumShopPurchased: return {today.numShopPurchases, needed};
    case Daily::NumWinsOfDailyStage: return {today.numWinsOfDailyStage, needed};
    // The division drops the remainder: a login time of 179 counts as 2.
    case Daily::LoginTimeElapsed: return {Work().loginTimeSaveData->loginTime / 60, needed};
    default: return {};
  }
}

}  // namespace Orvane

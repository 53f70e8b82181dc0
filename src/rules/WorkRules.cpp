/*
 * Answers the shared questions about teams, substitutions, play mode, map progress, events and
 * item limits. The functions keep no state of their own: they work on the save through Work() and
 * on the running match through Playing(). The map part is built in layers, with area progress
 * folded from the stage entities and series progress folded from the areas. Counts decides for
 * these layers which stages matter, and difficulty is held per series in the local save, even when
 * it is asked or set by stage.
 */
#include "framework/WorkRules.h"
#include "match/play/GameChanges.h"
#include "match/play/Playing.h"
#include "rules/Flags.h"
#include "rules/StageProgress.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Gachas.h"
#include "masterdata/Items.h"
#include "masterdata/Stages.h"
#include "player/ItemEntities.h"
#include "player/LocalSaveData.h"
#include "player/Ranking.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "screens/home/Config.h"
#include "ui/Footer.h"

#include <algorithm>
#include <bit>

namespace Orvane {

using Difficulty = Define::DifficultyLevel;
using Progress = Define::MapProgress;

// ---- Sides ----

GameTeam WorkRules::GetMyTeam() { return Playing().myTeam; }

Define::Direction WorkRules::ReverseDirection(Define::Direction direction) {
  return direction == Define::Direction::BottomToTop ? Define::Direction::TopToBottom : Define::Direction::BottomToTop;
}

Define::TeamMenuDirection WorkRules::ToTeamMenuDirection(GameTeam team) {
  return team == GetMyTeam() ? Define::TeamMenuDirection::Left : Define::TeamMenuDirection::Right;
}

// ---- Changes of players ----

namespace {
// Index of the first slot after the main members. The functions below look at this one bench slot
// only.
constexpr size_t BENCH = Define::TEAM_MEMBER_NUM_MAIN;
}

// False while no earlier line-up is recorded. An empty bench holds -1, and the check for it keeps
// a question about -1 from being answered with true.
bool WorkRules::WasBenchCharacter(int32_t characterID, GameTeam team) {
  const auto& before = ChangeOf(team).old;
  return before.has_value() && (*before)[BENCH] != -1 && (*before)[BENCH] == characterID;
}

// Gives the character who went from a main slot to the bench, or -1. If 13 sat on the bench and 11
// sits there now, asking with 13 and index 0 finds 11 among the old main slots. The index is
// counted down only on a match, so a higher one finds something only if that ID stood in several
// main slots.
int32_t WorkRules::GetExchangedCharacter(int32_t oldBenchCharacterID, int32_t changeIndex, GameTeam team) {
  const TeamChange change = ChangeOf(team);
  if (!change.exists()) return -1;
  const int32_t nowOnBench = (*change.changed)[BENCH];
  if (nowOnBench == oldBenchCharacterID) return -1;
  for (size_t i = 0; i < BENCH; ++i)
    if ((*change.old)[i] == nowOnBench && changeIndex-- == 0) return (*change.old)[i];
  return -1;
}

// ---- The player's teams ----

void WorkRules::SelectTeam(int32_t teamNo) {
  // Leaves the chosen team with the latest date of all: at time 1000 another team's 1000 or 1200
  // becomes 900, while 999 stays. For an unknown number no team gets the current time.
  const int64_t now = Work().GetUnixTime();
  for (const auto& [no, team] : Work().serverSaveData->teamDictionary) {
    if (no == teamNo) team->selectedDate = now;
    else if (team->selectedDate >= now) team->selectedDate = now - 100;  // chosen in this very second, or the clock had run ahead
  }
}

bool WorkRules::ExistsCharacterInTeams(int32_t characterID) {
  return std::ranges::any_of(Work().serverSaveData->teamDictionary, [characterID](const auto& entry) {
    return std::ranges::any_of(entry.second->memberIDs, [characterID](int32_t ID) { return ID == characterID; });
  });
}

namespace {
// Compares by character ID and not by pointer, because the lists also hold entities made just for
// them.
bool IsListed(const WorkRules::CharacterEntityList& list, std::span<const int32_t> removed, int32_t characterID) {
  return std::ranges::find(removed, characterID) != removed.end() ||
         std::ranges::any_of(list, [characterID](const auto& entry) { return entry->ID() == characterID; });
}
}  // namespace

void WorkRules::AddTeamCharacterEntityToList(CharacterEntityList& teamCharacterEntityList,
                                             std::span<const int32_t> removeCharacterIDList, int32_t teamNo) {
  const auto* team = Work().serverSaveData->teamDictionary.Find(teamNo);
  if (team == nullptr) return;
  // The list grows while it is checked, so a character who is already in it, or twice in the team,
  // is added once.
  for (const int32_t ID : (*team)->memberIDs) {
    if (ID == -1 || IsListed(teamCharacterEntityList, removeCharacterIDList, ID)) continue;
    const auto* own = Work().serverSaveData->characterDictionary.Find(ID);
    // An owned character is shared with the save, so changes made through the list reach it. For
    // one that is not owned a new entity is made, which is not entered in the save.
    teamCharacterEntityList.push_back(own != nullptr ? *own : std::make_shared<CharacterEntity>(ID));
  }
}

void WorkRules::AddDefaultCharacterEntityToList(CharacterEntityList& teamCharacterEntityList,
                                                std::span<const int32_t> removeCharacterIDList, bool hasCharacter) {
  for (const int32_t ID : Define::DefaultCharacterIDs) {
    if (IsListed(teamCharacterEntityList, removeCharacterIDList, ID)) continue;
    const auto* own = hasCharacter ? Work().serverSaveData->characterDictionary.Find(ID) : nullptr;
    // The player's own entity is used only when the character also stands in one of the teams.
    // Otherwise a new one takes its place, which carries over nothing but the rarity, or 0 when
    // the character is not owned or hasCharacter is false.
    if (own != nullptr && ExistsCharacterInTeams(ID)) teamCharacterEntityList.push_back(*own);
    else teamCharacterEntityList.push_back(
        std::make_shared<CharacterEntity>(ID, CharacterGrowth{.rarity = own == nullptr ? 0 : +(*own)->rarity()}));
  }
}

int32_t WorkRules::GetTotalFanNum() {
  int32_t fans = 0;
  // Many large fan counts could exceed int32_t, and a plain signed sum would then be undefined, so
  // the addition saturates.
  for (const auto& [ID, character] : Work().serverSaveData->characterDictionary)
    fans = engine::Wrap::Saturated(fans, character->numFans.value());
  return fans;
}

// ---- Who plays, and how fast ----

void WorkRules::SetGamePlayMode(GamePlayMode playMode) {
  if (playMode < GamePlayMode::AutoPlayOff || playMode >= GamePlayMode::Num) return;
  Playing().autoModeEnabled = playMode != GamePlayMode::AutoPlayOff;
  // Off and AutoPlayOn both give speed 0; each mode after AutoPlayOn is one step faster. The max
  // keeps Off from becoming negative.
  Playing().gameSpeed = static_cast<GameSpeed>(std::max(+playMode - +GamePlayMode::AutoPlayOn, 0));
}

// Steps to the next mode and from the last one back to Off. Without double play the last is
// AutoPlayOn, and a stored faster mode also goes back to Off because of the >=. The setting is
// saved in any case, but reaches the match only while one is running.
void WorkRules::ChangePlayMode(bool doublePlayEnabled) {
  GamePlayMode& playMode = Work().localSaveData->systemSetting.playMode;
  const GamePlayMode last = doublePlayEnabled ? GamePlayMode::DoubleSpeed : GamePlayMode::AutoPlayOn;
  playMode = playMode >= last ? GamePlayMode::AutoPlayOff : static_cast<GamePlayMode>(+playMode + 1);
  Work().localSaveData->Save(true);
  if (Footer* footer = Work().footer) footer->SetAutoMode(playMode);
  if (Playing().game) SetGamePlayMode(playMode);
}

// ---- The map ----

namespace {

bool IsCleared(int32_t stageID) {
  const auto stage = StageEntity::Find(stageID);
  return stage != nullptr && stage->firstClearDate > 0;
}

/// The boss of the area opens its hard mode.
bool IsOpenedByBoss(int32_t stageID) { return stageID % 10000000 >= 2000000 && stageID % 10000000 <= 2999999; }

// A secret begins to count once it has been found, so the progress of an area can drop at that
// moment.
bool Counts(const StageInfo& stage) { return StageProgress::IsPlayed(stage) && !StageProgress::IsToFind(stage); }

/// Null without a stage.
const AreaInfo* AreaOf(const StageInfo* stage) { return stage == nullptr ? nullptr : Data::GetAreaInfo(stage->areaID); }

// The check for areas also guards IsSeriesPlayed, which takes the front of the list without asking
// again.
bool IsOpen(const SeriesInfo* series) {
  return series != nullptr && !series->areaInfoList.empty() && series->CanUse(Work().GetUnixTime());
}

// Lv1 has to stay first: GetSeriesProgress takes just the first entry when a single pass is
// enough.
constexpr Difficulty DIFFICULTIES[] = {Difficulty::Lv1, Difficulty::Lv2, Difficulty::Lv3};

}  // namespace

// Tells whether winning this stage can open a harder difficulty. In the ID range of the boss rule
// that is the boss alone; elsewhere it is a stage that another one of the same area names as its
// key.
bool WorkRules::IsDifficultyReleaseConditionStage(int32_t stageID) {
  const StageInfo* stage = Data::GetStageInfo(stageID, Difficulty::Lv1);
  if (IsOpenedByBoss(stageID)) return stage != nullptr && stage->type == Define::StageType::Boss;
  constexpr int32_t OPENS_WITHOUT_BEING_NAMED = 290071116;
  const AreaInfo* area = AreaOf(stage);
  return stageID == OPENS_WITHOUT_BEING_NAMED ||
         (area != nullptr && std::ranges::any_of(StageProgress::GetStages(*area), [stageID](const StageInfo* other) {
            return other->difficultyReleaseStageID == stageID;
          }));
}

// Needs two victories: the key stage and the stage itself. An unknown stage outside the boss range
// has the key -1.
bool WorkRules::CanPlayHardMode(int32_t stageID) {
  const StageInfo* stage = Data::GetStageInfo(stageID, Difficulty::Lv1);
  int32_t key = stage == nullptr ? -1 : stage->difficultyReleaseStageID;
  if (IsOpenedByBoss(stageID)) {
    // Stands in when the area has no boss: 52000031 gives 52000030 + 6 = 52000036. A boss found
    // below replaces it, the last one if there are several.
    key = stageID / 10 * 10 + 6;
    if (const AreaInfo* area = AreaOf(stage))
      for (const StageInfo* other : StageProgress::GetStages(*area))
        if (other->type == Define::StageType::Boss) key = other->ID;
  }
  return IsCleared(key) && IsCleared(stageID);
}

void WorkRules::CheckStadiumUnlock() {
  // The flag is only raised here; a stage not yet won leaves it as it is.
  if (IsCleared(Define::STADIUM_UNLOCK_STAGE_ID)) Flags().stadiumUnlocked = true;
}

// The level is stored for the whole series, so setting it through one stage changes it for all
// stages of that series. An unknown stage changes nothing.
void WorkRules::SetDifficultyLevel(int32_t stageID, Difficulty difficultyLevel) {
  if (const AreaInfo* area = AreaOf(Data::GetStageInfo(stageID, Difficulty::Lv1)))
    SetDifficultyLevel(area->series, difficultyLevel);
}

void WorkRules::SetDifficultyLevel(Define::Series series, Difficulty difficultyLevel) {
  auto& levels = Work().localSaveData->seriesDifficulty;
  // std::ssize keeps the comparison signed, so that a negative series fails the range check
  // instead of becoming a huge index.
  if (+series >= 0 && +series < std::ssize(levels)) levels[static_cast<size_t>(series)] = difficultyLevel;
}

Difficulty WorkRules::GetDifficultyLevel(int32_t stageID) {
  // Stages of the categories named here follow the level of their series; those of any other
  // category are played at Lv1.
  switch (StageInfo::GetCategory(stageID)) {
    case StageCategory::Normal:
    case StageCategory::Tutorial:
    case StageCategory::Pickup:
    case StageCategory::DayOfWeek: {
      const AreaInfo* area = AreaOf(Data::GetStageInfo(stageID, Difficulty::Lv1));
      return area == nullptr ? Difficulty::Lv1 : GetDifficultyLevel(area->series);
    }
    default: return Difficulty::Lv1;
  }
}

Difficulty WorkRules::GetDifficultyLevel(Define::Series series) {
  const auto& levels = Work().localSaveData->seriesDifficulty;
  return +series >= 0 && +series < std::ssize(levels) ? levels[static_cast<size_t>(series)] : Difficulty::Lv1;
}

Progress WorkRules::GetAreaProgress(const AreaInfo& areaInfo, Difficulty difficulty) {
  if (difficulty == Difficulty::None) {
    // Folds the difficulties into one answer: it begins with Completed, Cleared lowers it, and
    // Playing ends the search at once.
    Progress all = Progress::Completed;
    for (const Difficulty level : DIFFICULTIES) {
      const Progress progress = GetAreaProgress(areaInfo, level);
      if (progress == Progress::Playing) return progress;
      if (progress == Progress::Cleared) all = progress;
    }
    return all;
  }
  // The first stage that is not won decides the result, so the order of the stages matters. Past
  // the loop every counting stage is won, and what is left to tell is whether something remains to
  // be collected.
  bool complete = true;
  for (const StageInfo* info : StageProgress::GetStages(areaInfo, difficulty)) {
    if (!Counts(*info)) continue;
    // Asks by stage ID alone, so an entry at any difficulty passes. If just the entity of this
    // difficulty is missing, the next check gives Playing instead of None.
    if (!Work().serverSaveData->stageDictionary.Contains(info->ID)) return Progress::None;
    const auto stage = StageEntity::Find(*info);
    if (stage == nullptr || stage->firstClearDate <= 0) return Progress::Playing;
    // Completed asks for more than the victory: a character obtained wherever the stage sets a
    // limit for them, and a date for each achievement in the first set.
    complete = complete && (info->numLimitGetCharacters <= 0 || stage->numGetCharacters > 0) &&
               std::ranges::all_of(stage->clearAchievementDates[0], [](int64_t date) { return date > 0; });
  }
  return complete ? Progress::Completed : Progress::Cleared;
}

Progress WorkRules::GetSeriesProgress(const SeriesInfo& seriesInfo, Difficulty difficulty) {
  // A given difficulty needs one pass, and so does the tutorial, which is then judged at Lv1. For
  // Lv2 the loop runs once with level Lv1, but the areas are asked with Lv2.
  const bool once = difficulty != Difficulty::None || seriesInfo.series == Define::Series::Tutorial;
  bool complete = true;
  for (const Difficulty level : std::span(DIFFICULTIES).first(once ? 1 : std::size(DIFFICULTIES))) {
    for (const AreaInfo* area : seriesInfo.areaInfoList) {
      const Progress progress = GetAreaProgress(*area, difficulty == Difficulty::None ? level : difficulty);
      if (progress == Progress::None || progress == Progress::Playing) return progress;
      complete = complete && progress != Progress::Cleared;
      // A way onward with the target -1 marks the end of the series. This area has already been
      // counted above; the areas after it are not looked at.
      const bool last = std::ranges::any_of(StageProgress::GetStages(*area), [](const StageInfo* stage) {
        return stage->type == Define::StageType::AreaMovementNext && stage->areaMovementID == -1;
      });
      if (last) break;
    }
  }
  return complete ? Progress::Completed : Progress::Cleared;
}

// A series counts as played once the first stage of its first area has an entry in the save. In
// the tutorial any area will do except the first one, which says nothing here.
bool WorkRules::IsSeriesPlayed(const SeriesInfo* seriesInfo) {
  if (!IsOpen(seriesInfo)) return false;
  const auto isPlayed = [](const AreaInfo* area) {
    const auto& stages = StageProgress::GetStages(*area);
    return !stages.empty() && Work().serverSaveData->stageDictionary.Contains(stages.front()->ID);
  };
  if (seriesInfo->series != Define::Series::Tutorial) return isPlayed(seriesInfo->areaInfoList.front());
  return std::ranges::any_of(seriesInfo->areaInfoList, [&](const AreaInfo* area) {
    return area->ID != Define::TUTORIAL_1_AREA_ID && isPlayed(area);
  });
}

bool WorkRules::IsSeriesPlaying(const SeriesInfo* seriesInfo) {
  const int32_t selected = Work().localSaveData->area.selectedAreaID();
  return seriesInfo != nullptr &&
         std::ranges::any_of(seriesInfo->areaInfoList, [selected](const AreaInfo* area) { return area->ID == selected; });
}

// None asks for all three difficulties. The stages are taken from the Lv1 list, and their entities
// are looked up at the difficulty asked for.
bool WorkRules::IsSeriesCharacterCompleted(const SeriesInfo* seriesInfo, Difficulty difficultyLevel) {
  if (difficultyLevel == Difficulty::None)
    return std::ranges::all_of(DIFFICULTIES, [&](Difficulty level) { return IsSeriesCharacterCompleted(seriesInfo, level); });
  if (!IsOpen(seriesInfo)) return false;
  bool any = false;
  for (const AreaInfo* area : seriesInfo->areaInfoList) {
    for (const StageInfo* info : StageProgress::GetStages(*area)) {
      if (!Counts(*info)) continue;
      const auto stage = StageEntity::Find(info->ID, difficultyLevel);
      if (stage == nullptr || stage->numGetCharacters < 1) return false;
      // Keeps a series without any counting stage from passing as completed.
      any = true;
    }
  }
  return any;
}

// ---- Events ----

bool WorkRules::IsEventOpening(int32_t eventID) {
  // The backend says when a ranking is open.
  if (const auto ranking = Ranking::Find(eventID)) return ranking->IsOpening();
  // Reached only for events without a ranking entry; for these the master data and the current
  // time decide.
  const EventInfo* event = Data::GetEventInfo(eventID);
  return event != nullptr && event->IsOpening(Work().GetUnixTime());
}

Define::EventType WorkRules::GetEventType(int32_t eventID) {
  // The type lies in the digits above the last seven: 280012345 / 10000000 is 28, a PickUp.
  switch (eventID / 10000000) {
    case 28: return Define::EventType::PickUp;
    case 50: return Define::EventType::Ranking;
    case 55: return Define::EventType::StrongEnemy;
    default: return Define::EventType::None;
  }
}

std::string_view WorkRules::GetEventTypeSortImageName(Define::EventTypeSort eventTypeSort) {
  // As an unsigned number a negative value becomes very large, so one check catches both ends, and
  // Interval lends its image.
  const auto index = static_cast<size_t>(eventTypeSort);
  return Define::EventTypeSortImageNames[index < std::size(Define::EventTypeSortImageNames) ? index
                                                                                            : +Define::EventTypeSort::Interval];
}

// A time of 0 stands for now. Two dates of 0 mean no limit; otherwise both ends belong to the
// period, so with 100 and 200 it is open at exactly 200 and closed at 201.
bool WorkRules::CanUse(int64_t unixTime, int64_t openDate, int64_t closeDate) {
  if (unixTime == 0) unixTime = Work().GetUnixTime();
  return (openDate == 0 && closeDate == 0) || (openDate <= unixTime && unixTime <= closeDate);
}

// ---- Items ----

int32_t WorkRules::GetMaxItem(int32_t itemID) {
  constexpr int32_t COINS = 99999999;
  // These IDs are settled before the master data is asked, so their limits hold whatever type the
  // item has there.
  switch (itemID) {
    case Define::ITEM_ID_POINT:
    case Define::ITEM_ID_FREE_GAME_MONEY:
    case Define::ITEM_ID_CHAGED_GAME_MONEY: return COINS;
    case Define::ITEM_ID_STAMINA: return 1004;
    default: break;
  }
  const ItemInfo* item = Data::GetItemInfo(itemID);
  if (item != nullptr && item->type == Define::ItemType::Ranking) {
    if (item->itemEffectType == Define::ItemEffectType::RankingMoney) return 999999999;
    if (item->itemEffectType == Define::ItemEffectType::RankingStamina) return 104;
  }
  if (item != nullptr && item->type == Define::ItemType::TrainingGround)
    return Data::GetDefineParam(Define::ParamType::TrainingGroundChallengeMaxPurchases);
  // Ranking items with another effect also end up here. The || binds before the ?, so either test
  // alone gives 1.
  return IsItemOnlyHaveOne(itemID) || IsManager(itemID) ? 1 : 999;
}

bool WorkRules::IsDioramaItem(int32_t itemID) { return Reward::GetType(itemID) == RewardType::Diorama; }
bool WorkRules::IsHomeBgItem(int32_t itemID) { return Reward::GetType(itemID) == RewardType::HomeBackGround; }
bool WorkRules::IsManager(int32_t itemID) { return Reward::GetType(itemID) == RewardType::Manager; }

// Counts for the first open game only, and gives 0 until the player has an entry for it. With 1
// free and 3 paid plays, of which 1 each are used, and 5 tickets, paid is min(5, 3 - 1) = 2 and
// the result is 1 + 2 - 1 = 2.
int32_t WorkRules::GetPlayableCountOfChanceGame() {
  const ServerSaveData& player = *Work().serverSaveData;
  const auto& games = Data::GetChanceGameInfoList(false, Work().GetUnixTime());
  const auto* played = games.empty() ? nullptr : player.chanceGameDictionary.Find(games.front()->ID);
  if (played == nullptr) return 0;
  const auto* tickets = player.itemDictionary.Find(Define::ITEM_ID_CHANCE_GAME_TICKET);
  const int32_t paid =
      std::min(tickets == nullptr ? 0 : (*tickets)->num.value(), games.front()->payPlayCount - (*played)->payPlayCount);
  return games.front()->freePlayCount + paid - (*played)->freePlayCount;
}

int32_t WorkRules::GetAddedItemsOfConfig() {
  // One bit per item; the mask drops bits above ITEM_MAX, which would make the result too small.
  // With 4 items and the bits 0101 set, 2 are still new. ITEM_MAX has to stay below 32 for the
  // shift to be defined.
  const uint32_t seen = Work().localSaveData->config.configAddedItemsNotify & ((1u << Config::ITEM_MAX) - 1);
  return Config::ITEM_MAX - std::popcount(seen);
}

}  // namespace Orvane

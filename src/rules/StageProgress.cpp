/*
 * Keeps the player's progress over the map of an area: which squares are released, unlocked and
 * cleared, and which news the map has still to tell. Enter leads through it: it creates missing
 * records, opens the first squares of a new area or repairs those of a known one, and then settles
 * the selected square and the difficulty. News travels through Choices() and Flags(). The
 * RememberUntold functions also put it into the local save, where Enter finds it after a restart,
 * until ForgetUntold clears it. A date above 0 in a StageEntity means that the state has been
 * reached.
 */
#include "rules/StageProgress.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Stages.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Choices.h"
#include "rules/Flags.h"

#include <algorithm>
#include <set>

namespace Orvane::StageProgress {

using Define::Series;
using Define::StageType;

namespace {

constexpr std::array HARDER{Difficulty::Lv2, Difficulty::Lv3};

/// The stage on the same square at another difficulty.
const StageInfo* At(const AreaInfo& area, Difficulty difficulty, size_t index) {
  // The index is the position in the list, not the stage's number. A harder list may be shorter or
  // absent, which gives null.
  const RecordList<StageInfo>& stages = GetStages(area, difficulty);
  return index < stages.size() ? stages[index] : nullptr;
}

// Needs at least one entry in the list; a type of -1 stands for no condition.
bool NeedsNoUnlock(const StageInfo& stage) { return +stage.unlockConditionInfos[0].type == -1; }

bool IsOpenedBySecret(const StageInfo& stage) {
  return std::ranges::any_of(stage.releaseConditionInfos, [](const StageReleaseConditionInfo& condition) {
    return condition.releaseStageID != -1 && condition.secretAchievementInfo != nullptr;
  });
}

/// Squares that lead somewhere are done as soon as they are reached.
bool IsPassage(StageType type) {
  using enum StageType;
  return type == Start || type == AreaMovementBack || type == AreaMovementNext || type == SecretEntrance || type == SecretExit;
}

void SetCleared(StageEntity& entity, int64_t now) {
  entity.firstClearDate = now;
  // The dates of the feats are filled as well, so a square that is cleared this way has none left
  // open.
  for (auto& dates : entity.clearAchievementDates)
    for (size_t i = 0; i < dates.size(); ++i) dates[static_cast<int32_t>(i)] = now;
}

bool IsStoryKnown(int32_t scriptID) { return PlayerSave().eventScriptDictionary.Contains(scriptID); }

/// Harder than the first, won, though the stage itself is still open.
bool IsWonHarder(const AreaInfo& area, size_t index) {
  return std::ranges::any_of(HARDER, [&](Difficulty difficulty) {
    // The harder lists are matched by position, so they have to keep the order of the first one.
    const StageInfo* stage = At(area, difficulty, index);
    return stage != nullptr && !stage->hide && IsCleared(*stage);
  });
}
bool IsOpenButWonHarder(const AreaInfo& area, size_t index) {
  // The index is not checked here: it has to lie within the list that GetStages returns without a
  // difficulty.
  const StageInfo& stage = *GetStages(area)[index];
  return !stage.hide && IsReleased(stage) && !IsCleared(stage) && IsWonHarder(area, index);
}

void Present(const StageInfo& stage) {
  // RepairVictory and RepairEventStory stop when this is set, so news that is already waiting is
  // not replaced by theirs.
  Choices().stageFirstCleared = true;
  Choices().selectedTrekkalStageID = stage.ID;
}

/// A stage that was added after the one before it had been won.
void RepairRelease(const AreaInfo& area, const StageInfo& stage, StageEntity& entity, int64_t now) {
  // A release date that is already there is left alone, and so are squares that a secret opens:
  // those must be found, not repaired.
  if (!Flags().tutorialFinished || entity.releaseDate != 0 || stage.type == StageType::Secret || stage.hide ||
      IsOpenedBySecret(stage))
    return;
  // One won stage among the conditions is enough; the first one found is the square that the map
  // returns to.
  for (const StageReleaseConditionInfo& condition : stage.releaseConditionInfos) {
    const StageInfo* before = FindStage(area, condition.releaseStageID);
    if (before == nullptr || !IsCleared(*before)) continue;
    entity.releaseDate = now;
    // A 0 leaves the square released but locked, which Enter reports through unlockWaits.
    entity.unlockDate = NeedsNoUnlock(stage) ? now : 0;
    entity.firstClearDate = 0;
    // Enter walks the list in order, so a square further on can find this passage cleared and be
    // released during the same visit.
    if (entity.unlockDate > 0 && IsPassage(stage.type)) SetCleared(entity, now);
    return Present(*before);
  }
}

/// The same for a hidden way, which a later victory may find as well.
void RepairWay(const AreaInfo& area) {
  const LocalSettings::Area& known = Work().localSaveData->area;
  const StageInfo* way = FindStage(area, known.untoldWayID);
  // An unlock that is already waiting goes first. The hidden way must really have been released,
  // as the remembered ID alone doesn't prove that.
  if (way == nullptr || Choices().unlockConditionSatisfiedStageID != 0 || !IsReleased(*way)) return;
  Choices().unlockConditionSatisfiedStageID = way->ID;
  // The map starts at the square from which the way was found, not at the way itself.
  Choices().selectedTrekkalStageID = known.untoldWayFromID;
}

/// A victory after which the game ended before the map could tell of it.
void RepairVictory(const AreaInfo& area) {
  const StageInfo* won = FindStage(area, Work().localSaveData->area.untoldStageID);
  // When stageFirstCleared is already set, the map is about to tell of a victory anyway. The check
  // of the record drops a remembered ID whose victory was not saved.
  if (won == nullptr || Choices().stageFirstCleared || !IsCleared(*won)) return;
  AnnounceUnlocks(*won);
  Present(*won);
}

/// The story of an event that broke off is told again.
void RepairEventStory(const AreaInfo& area, const StageInfo& stage, const StageEntity& entity) {
  // One piece of news at a time: once a square has been presented, the later squares of the walk
  // return here.
  if (Choices().stageFirstCleared || !IsEventSeries(area.series)) return;
  // First choice is the stage's own story after its victory, if it has one that hasn't been seen
  // and clearFlag is set.
  if (stage.clearFlag && stage.storyIdOfstageClear >= 0 && entity.firstClearDate >= 1 &&
      !IsStoryKnown(stage.storyIdOfstageClear)) {
    Flags().announceDifficultyUnlock = true;
    return Present(stage);
  }
  const StageInfo* before = nullptr;
  // Next come the stories of the stages that lead here. The first visible one is kept in `before`,
  // even if its story is known, as the place from which a release story is told.
  for (const StageReleaseConditionInfo& condition : stage.releaseConditionInfos) {
    const StageInfo* released = FindStage(area, condition.releaseStageID);
    if (released == nullptr || released->hide) continue;
    if (before == nullptr) before = released;
    if (!IsCleared(*released) || released->storyIdOfstageClear < 0 || IsStoryKnown(released->storyIdOfstageClear)) continue;
    Flags().announceDifficultyUnlock = released->clearFlag;
    return Present(*released);
  }
  // Last comes the story of the release itself, for which -1 means none.
  if (entity.releaseDate < 1 || stage.storyIdOfstageRelease == -1 || IsStoryKnown(stage.storyIdOfstageRelease)) return;
  Choices().stageFirstCleared = true;
  // Without a visible stage before it, the news is still flagged but the selection stays as it
  // was.
  if (before == nullptr) return;
  Flags().announceDifficultyUnlock = before->clearFlag;
  Choices().selectedTrekkalStageID = before->ID;
}

/// The character that an event lends to whoever enters it.
bool AddTrialCharacter(const AreaInfo& area) {
  if (area.series != Series::EventNoDifficulty) return false;
  const auto& contracts = Data::GetProvisionalContractInfoList();
  const auto contract = std::ranges::find(contracts, area.ID, &ProvisionalContractInfo::areaID);
  // Nothing is lent to a player who already has the character, so the caller's answer is true just
  // when one has been added.
  if (contract == contracts.end() || PlayerSave().GetCharacterEntity((*contract)->characterID) != nullptr) return false;
  Reward::Add(Reward::Route::ProvisionalContract, (*contract)->characterID, 1, (*contract)->eventID);
  return true;
}

}  // namespace

const RecordList<StageInfo>& GetStages(const AreaInfo& area, Difficulty difficulty) {
  // An empty list that lives as long as the program, so the returned reference stays valid and
  // callers can loop without a null check.
  static const RecordList<StageInfo> NONE;
  const RecordList<StageInfo>* stages = area.GetStageInfoList(difficulty);
  return stages != nullptr ? *stages : NONE;
}

StageInfo* FindStage(const AreaInfo& area, int32_t stageID) {
  // Looks in the list that GetStages returns without a difficulty. An ID from another area, or a 0
  // that stands for nothing, gives null, and callers rely on that to ignore it.
  const RecordList<StageInfo>& stages = GetStages(area);
  const auto stage = std::ranges::find(stages, stageID, &StageInfo::ID);
  return stage != stages.end() ? *stage : nullptr;
}

bool IsReleased(const StageInfo& stage) {
  const auto entity = StageEntity::Find(stage);
  // A stage without a record counts as not released; IsUnlocked and IsCleared treat theirs in the
  // same way.
  return entity != nullptr && entity->releaseDate > 0;
}
bool IsUnlocked(const StageInfo& stage) {
  const auto entity = StageEntity::Find(stage);
  return entity != nullptr && entity->unlockDate > 0;
}
bool IsCleared(const StageInfo& stage) {
  const auto entity = StageEntity::Find(stage);
  return entity != nullptr && entity->firstClearDate > 0;
}
bool IsStoryNext() {
  const StageInfo* firstMatch = Data::GetStageInfo(Define::TUTORIAL_1_LAST_STAGE_ID, Difficulty::Lv1);
  const auto isBegun = [](const SeriesInfo* series) {
    return series->series != Series::Tutorial && WorkArea::IsSeriesPlayed(series);
  };
  // True between the last match of the first tutorial and the first play of another series.
  return firstMatch != nullptr && IsCleared(*firstMatch) &&
         std::ranges::none_of(RecordList<SeriesInfo>(Data::GetSeriesInfoList(Define::Series::None, false, 0)), isBegun);
}
bool IsAnyStoryWon() {
  return std::ranges::any_of(RecordList<SeriesInfo>(Data::GetSeriesInfoList(Define::Series::None, false, 0)),
                             [](const SeriesInfo* series) {
                               // Looks at the first area of each series alone; the check for an
                               // empty list has to come before front().
                               return series->series != Series::Tutorial && !series->areaInfoList.empty() &&
                                      std::ranges::any_of(GetStages(*series->areaInfoList.front()), [](const StageInfo* stage) {
                                        return IsPlayed(*stage) && IsCleared(*stage);
                                      });
                             });
}
bool IsPlayed(const StageInfo& stage) {
  return !stage.hide && (stage.type == StageType::Match || stage.type == StageType::Boss || stage.type == StageType::Secret);
}
bool IsToFind(const StageInfo& stage) {
  // The harder matches are released from the start: the first decides for all.
  const auto first = stage.type == StageType::Secret ? StageEntity::Find(stage.ID) : nullptr;
  // A secret square without a record has not been found either.
  return stage.type == StageType::Secret && (first == nullptr || first->releaseDate < 1);
}

bool IsEventSeries(Series series) {
  return series == Series::PickUp || series == Series::Collabo || series == Series::EventNoDifficulty;
}
bool IsFullyOpen(const AreaInfo& area) {
  // OpenFirst releases every square of such an area at once, instead of the first two.
  return area.series == Series::Test || (area.series == Series::Tutorial && area.sort > 1);
}

void AnnounceUnlocks(const StageInfo& stage) {
  // Sets the flags and leaves the others as they are; Enter may take them back before the map
  // shows them.
  if (stage.ID == Define::STADIUM_UNLOCK_STAGE_ID) Flags().announceStadiumUnlock = true;
  if (WorkArea::IsDifficultyReleaseConditionStage(stage.ID)) Flags().announceDifficultyUnlock = true;
}

void RememberUntold(const StageInfo& stage) {
  // Harder victories are not kept, since RepairVictory tells of the first difficulty. There is one
  // place for the ID, so a newer victory replaces an older one, and it is saved at once in case
  // the game ends before the map is shown.
  if (stage.difficultyLevel != Difficulty::Lv1) return;
  Work().localSaveData->area.untoldStageID = stage.ID;
  Work().localSaveData->Save(true);
}

void RememberUntoldWay(int32_t wayID, const StageInfo& from) {
  Work().localSaveData->area.untoldWayID = wayID;
  // Both IDs are needed: RepairWay opens the one and selects the other.
  Work().localSaveData->area.untoldWayFromID = from.ID;
  Work().localSaveData->Save(true);
}

void ForgetUntold(const AreaInfo& area) {
  // Clears just the IDs that belong to this area, so news of another area waits until that one is
  // entered. The local save is not written here.
  for (int32_t* untold : {&Work().localSaveData->area.untoldStageID, &Work().localSaveData->area.untoldWayID})
    if (FindStage(area, *untold) != nullptr) *untold = 0;
}

void RememberStories(const std::deque<int32_t>& scriptIDs) {
  auto& known = PlayerSave().eventScriptDictionary;
  for (const int32_t scriptID : scriptIDs) {
    // Known stories keep their first date, and an ID that occurs twice in the queue is added once.
    if (known.Contains(scriptID)) continue;
    const auto entity = std::make_shared<EventScriptEntity>(scriptID);
    entity->createDate = Work().GetUnixTime();
    known.Add(scriptID, entity);
  }
}

bool IsOnlyWonHarder(const AreaInfo& area) {
  for (size_t i = 0; i < GetStages(area).size(); ++i)
    if (IsOpenButWonHarder(area, i)) return true;
  return false;
}
bool CleaerdDifficulyLevel(const StageInfo& selectedStageInfo) {
  const AreaInfo* area = Data::GetAreaInfo(selectedStageInfo.areaID);
  if (area == nullptr) return false;
  for (size_t i = 0; i < GetStages(*area).size(); ++i)
    if (GetStages(*area)[i]->number < selectedStageInfo.number && IsOpenButWonHarder(*area, i)) return true;
  return false;
}

int32_t GetStageID(const AreaInfo& area, int32_t number) {
  const RecordList<StageInfo>& stages = GetStages(area);
  const auto stage = std::ranges::find(stages, number, &StageInfo::number);
  return stage != stages.end() ? (*stage)->ID : -1;
}

int32_t GetLatestStageID(const AreaInfo& area, Difficulty difficulty) {
  if (difficulty != Difficulty::Lv1 && area.series == Series::StrongEnemy) {
    // This also changes the stored difficulty, so asking for the latest stage is not a mere query
    // for this series.
    Work().SetDifficultyLevel(area.series, Difficulty::Lv1);
    difficulty = Difficulty::Lv1;
  }
  using enum StageType;
  const auto counts = [&](const StageInfo& stage) {
    // Item squares count as a goal until the tutorial is finished, and no longer after it.
    const bool place =
        IsPassage(stage.type) || stage.type == Match || stage.type == Boss || (stage.type == Item && !Flags().tutorialFinished);
    if (stage.hide || !place || !IsReleased(stage) || IsCleared(stage)) return false;
    // In Series1 a square must also follow a visible stage that has been won, and no earlier
    // square may be open while won just at a harder level.
    if (area.series != Series::Series1) return true;
    return !CleaerdDifficulyLevel(stage) &&
           std::ranges::any_of(stage.releaseConditionInfos, [&](const StageReleaseConditionInfo& condition) {
             const StageInfo* before = FindStage(area, condition.releaseStageID);
             return before != nullptr && !before->hide && IsCleared(*before);
           });
  };
  int32_t latest = -1, last = -1;
  for (size_t i = 0; i < GetStages(area).size(); ++i) {
    // Whether a square is hidden is read from the first difficulty, even when a harder list is
    // searched.
    const StageInfo* stage = GetStages(area)[i]->hide ? nullptr : At(area, difficulty, i);
    if (stage == nullptr || IsToFind(*stage)) continue;
    last = stage->ID;
    if (!counts(*stage)) continue;
    latest = stage->ID;
    // At Lv1 the last open square wins, at harder levels the first: with squares 3 and 5 open, Lv1
    // gives 5 and Lv2 gives 3.
    if (difficulty != Difficulty::Lv1) break;
  }
  // With nothing left to win, the last visible square is taken; -1 means that there is none.
  return latest != -1 ? latest : last;
}

AreaInfo* FindEarlierArea(const AreaInfo& area) {
  const SeriesInfo* series = area.series == Series::Series1 ? Data::GetSeriesInfo(area.seriesID) : nullptr;
  if (series == nullptr) return nullptr;
  for (AreaInfo* earlier : series->areaInfoList) {
    // The first match in the order of the series list is returned, so areas that come later in it
    // are not compared.
    if (earlier->CanUse(Work().GetUnixTime()) && earlier->sort < area.sort && earlier->type != Define::AreaType::Secret &&
        IsOnlyWonHarder(*earlier))
      return earlier;
  }
  return nullptr;
}

namespace {

/// At the first visit. Answers whether a character has come along.
bool Remember(const AreaInfo& area, int64_t now) {
  const auto entity = std::make_shared<AreaEntity>(area.ID);
  entity->createDate = now;
  PlayerSave().areaDictionary.Add(area.ID, entity);
  // A new area starts at the first difficulty, whatever was chosen for the series before.
  Work().SetDifficultyLevel(area.series, Difficulty::Lv1);
  Work().localSaveData->Save(true);
  return AddTrialCharacter(area);
}

/// Of a new area the square from which the player comes is open, and the next one.
void OpenFirst(const AreaInfo& area, const StageInfo& stage, size_t index, StageEntity& entity, int64_t now) {
  // In an ordinary area indexes 0 and 1 are released and the rest wait with a date of 0 for a
  // victory.
  const bool all = IsFullyOpen(area), open = all || index < 2;
  entity.releaseDate = open ? now : 0;
  entity.unlockDate = open && NeedsNoUnlock(stage) ? now : 0;
  entity.firstClearDate = 0;
  // The entrance has nothing to play, so it is cleared here; otherwise it would stay open as a
  // goal. A first square with a match must be won.
  if (!all && index == 0 && !IsPlayed(stage)) SetCleared(entity, now);
}

void OpenHarder(size_t index, StageEntity& entity, int64_t now) {
  // Dates that are already there are kept; just the missing ones are filled.
  if (entity.releaseDate < 1) entity.releaseDate = now;
  if (entity.unlockDate < 1) entity.unlockDate = now;
  if (index == 0) SetCleared(entity, now);
}

void SelectStage(const AreaInfo& area, bool fresh) {
  int32_t& selected = Choices().selectedTrekkalStageID;
  // A square chosen before is kept if it belongs to this area. Otherwise GetLatestStageID decides,
  // which reads the release dates, so Enter calls this after it has set them.
  if (fresh && !GetStages(area).empty()) selected = GetStages(area).front()->ID;
  else if (FindStage(area, selected) == nullptr) selected = GetLatestStageID(area, Work().GetDifficultyLevel(area.series));
}

/// A harder level that was chosen elsewhere may still be closed here.
void CheckDifficulty(const AreaInfo& area) {
  const RecordList<StageInfo>& stages = GetStages(area);
  const auto first = std::ranges::find_if(
      stages, [](const StageInfo* stage) { return stage->type == StageType::Match || stage->type == StageType::Boss; });
  // The first match of the area decides for the whole of it; an area without a match goes back to
  // Lv1. The tutorial keeps its level.
  if (area.series != Series::Tutorial && (first == stages.end() || !Work().CanPlayHardMode((*first)->ID)))
    Work().SetDifficultyLevel(area.series, Difficulty::Lv1);
}

}  // namespace

Entry Enter(const AreaInfo& area) {
  using enum Series;
  ServerSaveData& player = PlayerSave();
  const int64_t now = Work().GetUnixTime();
  const std::shared_ptr<AreaEntity>* known = player.areaDictionary.Find(area.ID);
  // Decided before Remember adds the record. A known area whose release date is still 0 is also
  // set up as new.
  const bool fresh = known == nullptr || (*known)->releaseDate < 1;
  Entry entry;
  if (known == nullptr) entry.characterAdded = Remember(area, now);

  // For these series just the first difficulty is walked, so no harder records are made.
  const bool once = area.series == None || area.series == Test || area.series == Tutorial || area.series == StrongEnemy ||
                    area.series == EventNoDifficulty;
  // These two come before the walk, so a victory that was not told yet goes ahead of the event
  // stories found there.
  RepairVictory(area);
  RepairWay(area);
  // Stays set for the rest of the walk once a record was missing, so harder records that come
  // after it go through OpenHarder too.
  bool created = false;
  for (size_t i = 0; i < GetStages(area).size(); ++i) {
    for (int32_t level = 0; level < (once ? 1 : 3); ++level) {
      const StageInfo* stage = At(area, static_cast<Difficulty>(level), i);
      if (stage == nullptr) continue;
      // A reference into the save's dictionary: assigning to it stores the new record.
      std::shared_ptr<StageEntity>& entity = player.stageDictionary[stage->ID][stage->difficultyLevel];
      if (entity == nullptr) {
        entity = std::make_shared<StageEntity>(stage->ID, stage->difficultyLevel);
        created = true;
      }
      // The steps after this one, unlockWaits included, concern the first difficulty alone.
      if (level > 0) {
        if (created) OpenHarder(i, *entity, now);
        continue;
      }
      if (fresh) {
        OpenFirst(area, *stage, i, *entity, now);
      } else {
        // The release is repaired first, as the story of a release needs its date.
        RepairRelease(area, *stage, *entity, now);
        RepairEventStory(area, *stage, *entity);
      }
      entry.unlockWaits |= !stage->hide && entity->releaseDate != 0 && entity->unlockDate == 0;
    }
  }

  // Unlocks are announced at the first difficulty; at a harder one the victory is shown without
  // them.
  if (Choices().stageFirstCleared && Work().GetDifficultyLevel(area.series) != Difficulty::Lv1)
    Flags().announceDifficultyUnlock = Flags().announceStadiumUnlock = false;
  // There are no harder matches to tell of.
  if (area.series == Series::EventNoDifficulty) Flags().announceDifficultyUnlock = false;
  // Once the tutorial is finished, a visit to its areas shows no first victory, even if the steps
  // above have flagged one.
  if (Flags().tutorialFinished && area.series == Tutorial) Choices().stageFirstCleared = false;
  SelectStage(area, fresh);
  CheckDifficulty(area);
  int32_t& shown = Work().localSaveData->area.showInfoType;
  if (shown == -1) shown = 1;
  return entry;
}

}  // namespace Orvane::StageProgress

/*
 * Turns a finished match into what the player keeps: experience, progress on the map, items,
 * perhaps a character, and the counts of coach and manager. The constructor notes whether the
 * stage was already cleared and which achievements were already held, and the later steps judge by
 * that, so a first win still counts as one after its date is written. GrantExperience must run
 * before CountUpExperience, which replays the gain on copies of the members. Drops drawn here end
 * in AddDropItem, which stores them or marks them for the mail and lists them in getItemList.
 */
#include "rules/MatchRewards.h"

#include "analytics/GameLog.h"
#include "backend/requests/GameEnd.h"
#include "framework/Mathf.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Items.h"
#include "match/play/AchievementChecker.h"
#include "player/FriendEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "rules/GameInfo.h"
#include "rules/StageProgress.h"

#include <algorithm>
#include <utility>

namespace Orvane {

using ValueType = CharacterParam::ValueType;
using Define::StageType;
using Route = RewardRoute;

namespace {

// The bench is slot 5, the last of six. It earns at a rate of its own, without the flat points of
// the stage, and does not set the pace of the counting.
constexpr int32_t BENCH = 5;

int32_t Param(Define::ParamType type) { return Data::GetDefineParam(type); }

/// These kinds of stages keep no record of the player.
bool IsRecorded(StageCategory category) {
  // This lists the exceptions, so a category added later is recorded unless it is named here.
  return category != StageCategory::Training && category != StageCategory::Ranking && category != StageCategory::RankingBoss &&
         category != StageCategory::Friend;
}

// The result is never null. For a stage that keeps no record, a new entity stays out of the save
// data, and what is written to it goes when its last holder lets go.
std::shared_ptr<StageEntity> EntityOf(const StageInfo& stage) {
  if (const auto known = StageEntity::Find(stage)) return known;
  const auto entity = std::make_shared<StageEntity>(stage.ID, stage.difficultyLevel);
  if (IsRecorded(stage.category)) Work().serverSaveData->stageDictionary[stage.ID][stage.difficultyLevel] = entity;
  return entity;
}

}  // namespace

// f_first reads f_stageEntity, so that member must be declared, and thereby initialised, before
// it. It is taken here because SaveFirstClear and GetStageItems later write the very date it is
// judged by.
MatchRewards::MatchRewards(const Match& match)
    : f_match(match), f_stageEntity(EntityOf(match.stage)), f_first(f_stageEntity->firstClearDate < 1) {
  for (int32_t i = 0; i < ACHIEVEMENT_NUM; ++i) {
    const auto index = static_cast<size_t>(i);
    achieved[index] = f_stageEntity->clearAchievementDates[0][i] > 0;
    // This may also be true for an achievement held before, so the two arrays have to be read
    // together. A skipped match achieves nothing.
    newAchieved[index] = !match.skipped && match.achievements.IsAchievementCleared(StageInfo::AchievementCategory::Normal, i);
  }
}

// Experience

void MatchRewards::GrantExperience() {
  const TeamParam& team = f_match.myTeam;
  const int32_t boost =
      TeamParam::CalcBoostItemEffectValueTotal(Define::ItemEffectType::BoostEXPGetRate, Choices().selectedEventID);
  // The 100 is the normal gain: a boost of 20 and a team rate of 30 give a factor of 1.5.
  const auto teamRate = static_cast<float>(boost + team.CalcCaracterTotalParamValueTotal(ValueType::TeamEXPGetRate) + 100) / 100;
  int32_t most = 0;
  for (int32_t slot = 0; slot < Define::TEAM_MEMBER_NUM; ++slot) {
    const auto i = static_cast<size_t>(slot);
    const auto& member = team.characterEntities[i];
    if (member == nullptr) continue;
    // The copy is made before AddExp, so it keeps the old experience. CountUpExperience raises
    // this copy step by step while the real member already has everything.
    characterEntities[i] = member->CreateCopy();
    int32_t gain = CalcExperience(slot, *member, teamRate);
    // The highest gain is taken before a lost match halves it, so the counting then runs at the
    // pace of a victory and ends sooner.
    if (slot != BENCH) most = std::max(most, gain);
    if (!f_match.cleared) gain /= 2;
    member->AddExp(std::max(gain, 0), Route::GameResult, true);
    // Whoever is full takes in no more.
    getExperiences[i] = member->exp() - characterEntities[i]->exp();
    RecordManager::RecordLevelUPCharacter(member->level());
  }
  // This is what one call of CountUpExperience adds, chosen to bring the highest main gain home in
  // about LEVEL_UP_TIME calls. At least 1 keeps small gains moving.
  f_levelupAddValue = std::max(1.0f, static_cast<float>(most) / LEVEL_UP_TIME);
}

// The result is a percentage that CalcExperience puts on top of a gain. One fitting member is
// enough, more of them do not add up, and the whole team profits, not just that member.
int32_t MatchRewards::GetAffiliationBonus() const {
  const StageInfo& stage = f_match.stage;
  if (stage.category != Category::Pickup || stage.expAddAffiliationNo < 1 || f_match.skipped) return 0;
  const bool favoured = std::ranges::any_of(f_match.myTeam.characterEntities, [&stage](const auto& member) {
    return member != nullptr && member->info() != nullptr && member->info()->affiliationNo == stage.expAddAffiliationNo;
  });
  return favoured ? stage.addExp : 0;
}

int32_t MatchRewards::CalcExperience(int32_t slot, const CharacterEntity& member, float teamRate) const {
  using Type = Define::ParamType;
  const StageInfo& stage = f_match.stage;
  const bool main = slot != BENCH;
  // The changed mark is asked first, so a changed member gets that rate on the bench as well.
  const int32_t rate = Param(member.memberChanged ? Type::ChangedPlayerLevelRate
                             : main               ? Type::ContinuousPlayerLevelRate
                                                  : Type::BenchPlayerLevelRate) +
                       member.status().param()[ValueType::EXPGetRate];
  // The product is made in 64 bits before it becomes a float. A rate of 50 against a power of 3000
  // gives 1500 points.
  float points = static_cast<float>(int64_t{stage.expRateForEnemyTeamPower} * f_match.enemyPower) / 100;
  if (main) points += static_cast<float>(std::max(stage.getCharacterExperiencePoint, 0));
  // With a team factor of 1.5, a rate of 80 and 1500 points this is 1800; an affiliation bonus of
  // 10 percent then makes it 1980.
  int32_t gain = Mathf::RoundToInt(teamRate * (static_cast<float>(rate) / 100 * points));
  gain += static_cast<int32_t>(int64_t{GetAffiliationBonus()} * gain / 100);
  // The cap of MaxGetExperience is applied last, after every bonus. A Stadium gain goes through
  // AddStadiumExperience instead and is not capped here.
  return stage.category == Category::Stadium ? AddStadiumExperience(gain) : std::min(gain, Param(Type::MaxGetExperience));
}

// One step of the counting, to be called again until it returns true. The call that counts the
// last points still returns false, as only a call that finds nothing left reports the end.
bool MatchRewards::CountUpExperience() {
  const int32_t before = static_cast<int32_t>(f_levelupAddSums);
  f_levelupAddSums += f_levelupAddValue;
  // The sum keeps its fraction between calls, and only whole points are handed out: from 0, an add
  // value of 2.5 gives steps of 2, 3, 2, 3.
  const int32_t step = static_cast<int32_t>(f_levelupAddSums) - before;
  bool ended = true;
  for (size_t i = 0; i < getExperiences.size(); ++i) {
    if (getExperiences[i] < 1) continue;
    ended = false;
    const int32_t counted = std::min(step, getExperiences[i]);
    CharacterEntity& member = *characterEntities[i];
    member.SetExp(member.exp() + counted);
    // A copy that has reached its maximum forgets the rest; otherwise the counting would go on for
    // points it cannot take.
    getExperiences[i] = member.exp() >= member.maxExp() ? 0 : getExperiences[i] - counted;
  }
  return ended;
}

// This looks at the copies, so it tells the state after the match only once CountUpExperience has
// finished. A member counts when it is full but its level cap can still rise.
bool MatchRewards::ExistLevelcapCharacter() const {
  return std::ranges::any_of(characterEntities, [](const auto& member) {
    return member != nullptr && member->exp() == member->maxExp() && member->levelCap() < Define::CHARACTER_LEVEL_CAP_MAX;
  });
}

// What the map knows

void MatchRewards::SaveClearData() {
  // Those of a weekday are the same every week.
  if (f_match.stage.category == Category::DayOfWeek) return;
  const int64_t now = Work().GetUnixTime();
  // The order matters: ClearTrainingGround needs the mark that SaveFirstClear sets and the release
  // dates that ReleaseStages writes.
  if (f_match.cleared) {
    for (int32_t i = 0; i < ACHIEVEMENT_NUM; ++i) {
      // An achievement held before keeps its first date.
      if (newAchieved[static_cast<size_t>(i)] && !achieved[static_cast<size_t>(i)])
        f_stageEntity->clearAchievementDates[0][i] = now;
    }
    if (f_first) SaveFirstClear(now);
    ReleaseStages(now);
    ClearTrainingGround(now);
  }
  // This and the trophies are saved after a match that was not won, too.
  if (f_match.stage.category == Category::Stadium) SaveWinChain(now);
  if (f_match.stage.category == Category::Stadium || f_match.stage.category == Category::Ranking) SaveTrophies();
}

void MatchRewards::SaveFirstClear(int64_t now) {
  f_stageEntity->firstClearDate = now;
  switch (f_match.stage.category) {
    case Category::Normal:
    // These two also have their news remembered, then fall through to the common mark. Categories
    // not named here get only the date.
    case Category::StrongEnemy: StageProgress::RememberUntold(f_match.stage); [[fallthrough]];
    case Category::Pickup:
    case Category::EventNoDifficulty:
    case Category::Tutorial:
    case Category::TrainingGround: Choices().stageFirstCleared = true; break;
    default: break;
  }
}

// A stage has two dates: released means that it is known, unlocked that it can be played. Neither
// is overwritten once it is set.
void MatchRewards::ReleaseStages(int64_t now) {
  const bool trainingGround = f_match.stage.category == Category::TrainingGround;
  for (const StageInfo* opened : f_match.stage.unlockStageInfoList) {
    const auto stage = StageEntity::Find(opened->ID);
    // A ticket finds nothing new.
    if (stage == nullptr || (f_match.skipped && stage->releaseDate < 1)) continue;
    // Hidden stages need more than a victory, so they leave the common path here.
    if (opened->type == StageType::Secret || opened->type == StageType::SecretEntrance) {
      ReleaseSecretStage(*stage, now);
      continue;
    }
    const bool released = stage->releaseDate > 0;
    if (!released) stage->releaseDate = now;
    // An ordinary stage gets its chance to unlock only in the match that releases it. After a
    // TrainingGround victory a released stage is tried again, because the weekday may have kept it
    // locked before.
    if (stage->unlockDate > 0 || (released && !trainingGround)) continue;
    const bool openToday = trainingGround && !opened->LockStage(Work().GetDayOfWeekToToday());
    // Only the first condition is looked at: None unlocks the stage at once, and with any other it
    // stays released but locked.
    if (openToday || opened->unlockConditionInfos[0].type == Define::UnlockCondition::None) stage->unlockDate = now;
  }
}

/// One in a match, by what was done in it: the first that was still hidden.
void MatchRewards::ReleaseSecretStage(StageEntity& stage, int64_t now) {
  const std::vector<int32_t> found = f_match.achievements.GetSecretAchivementClearStageIDList();
  const bool earned = std::ranges::find(found, stage.ID()) != found.end();
  // The exchange stands last on purpose: it runs only for a stage that was earned and still
  // hidden, so others do not use up the one find of the match.
  if (!earned || stage.releaseDate > 0 || std::exchange(f_wayFound, true)) return;
  stage.releaseDate = stage.unlockDate = now;
  Choices().unlockConditionSatisfiedStageID = stage.ID();
  StageProgress::RememberUntoldWay(stage.ID(), f_match.stage);
  auto& slots = f_stageEntity->clearSecretAchievementStageIDs;
  // There is room for two IDs, and the first free slot is taken. With both full the stage is still
  // released, just not noted here.
  for (int32_t i = 0; i < 2; ++i) {
    if (slots[i] > 0) continue;
    slots[i] = stage.ID();
    return;
  }
}

/// Its area is won when all its item stages have opened.
void MatchRewards::ClearTrainingGround(int64_t now) {
  if (f_match.stage.category != Category::TrainingGround || !Choices().stageFirstCleared) return;
  auto& areas = Work().serverSaveData->areaDictionary;
  const auto* area = areas.Find(f_match.stage.areaID);
  const AreaInfo* info = Data::GetAreaInfo(f_match.stage.areaID);
  const auto* stages = info == nullptr ? nullptr : info->GetStageInfoList(Define::DifficultyLevel::Lv1);
  if (area == nullptr || (*area)->clearDate > 0 || stages == nullptr) return;
  // An item stage without an entity counts as closed, so an area is not won on incomplete records.
  const auto closed = [](const StageInfo* stage) {
    const auto entity = stage->type == StageType::Item ? StageEntity::Find(stage->ID) : nullptr;
    return stage->type == StageType::Item && (entity == nullptr || entity->releaseDate < 1);
  };
  // The second check is needed because an area without item stages has no closed one either and
  // would pass as won.
  if (std::ranges::any_of(*stages, closed) ||
      std::ranges::none_of(*stages, [](const StageInfo* stage) { return stage->type == StageType::Item; }))
    return;
  Choices().areaFirstCleared = true;
  (*area)->clearDate = now;
}

// Items

void MatchRewards::GrantItems() {
  ServerSaveData& save = *Work().serverSaveData;
  const bool stadium = f_match.stage.category == Category::Stadium;
  if (stadium && !f_match.skipped) AdjustNumOfFans();
  if (f_match.cleared) {
    // Only a first victory on the lowest difficulty, Lv1, can raise the limit of the friends.
    if (f_first && f_match.stage.difficultyLevel == Define::DifficultyLevel::Lv1 && save.friend_ != nullptr) {
      save.friend_->ReleaseLimitLevelByStageClear(f_match.stage.ID);
    }
    GetGlobalDropItems();
    GetAddedDropItems();
    stadium ? GetStadiumItems() : GetStageItems();
    // CanGetCharacter draws at random and sets the character IDs, so it must be asked only once
    // for each match.
    if (CanGetCharacter()) AddCharacterToSaveData();
    if (stadium) EntryGift();
  } else {
    GetLoseDropItems();
  }
  // Staff are counted after a defeat as well; CountStaff itself keeps the wins apart.
  CountStaff();
  const bool counts = f_match.stage.category != Category::Tutorial && f_match.stage.category != Category::Friend;
  if (counts && Work().missionChecker != nullptr) Work().missionChecker->CheckMission();
  // The log gets the full numbers, skill bonus included, also for items that were mailed or did
  // not fit.
  for (const ResultReward& reward : getItemList)
    GameLog::Current().gotItemInfoList.emplace_back(reward.itemID, reward.numItems + reward.addItems);
}

/// A hundred percent always drop.
bool MatchRewards::DrawDrop(int32_t itemID, int32_t probability) const {
  const TeamParam& team = f_match.myTeam;
  // The rates are added, not multiplied: 5 from the team, 10 for this item and a probability of 30
  // make 45, which wins on any draw up to 45.
  const int32_t rate = team.CalcCaracterTotalParamValueTotal(ValueType::VictoryItemGetRate) +
                       team.CalcCharacterTotalItemGetRate(itemID) + probability;
  return rate >= Random::NextInt(100, 0);
}

void MatchRewards::AddDrop(int32_t itemID, int32_t num) {
  // What the skills add is a fixed number for each successful drop, whatever the drop's own number
  // is, and it marks the reward for the bonus display.
  const int32_t fixed = f_match.myTeam.CalcCharacterTotalItemGetFixed(itemID);
  AddDropItem(Route::StageDrop, {.itemID = itemID, .numItems = fixed + num, .forceBonus = fixed > 0});
}

void MatchRewards::GetGlobalDropItems() {
  const StageInfo& stage = f_match.stage;
  const AreaInfo* area = Data::GetAreaInfo(stage.areaID);
  const int32_t series = area == nullptr ? -1 : +area->series;
  const auto applies = [&](const GlobalDropInfo& drop) {
    switch (stage.category) {
      case Category::Normal: {
        // The series from 0 to 8 fall into three groups of three: series 4 gives index 1 and so
        // asks exceptSelik. The range is checked first, which keeps the index inside the array; a
        // series outside it, or no area at all, excludes nothing.
        const bool excepted[] = {drop.exceptVaro, drop.exceptSelik, drop.exceptDrovan};
        return series < 0 || series > 8 || !excepted[series / 3];
      }
      // The Tutorial must be allowed explicitly, whereas the other flags exclude.
      case Category::Tutorial: return drop.dropTutorial;
      case Category::Stadium: return !drop.exceptStadium;
      case Category::Pickup:
      case Category::EventNoDifficulty: return !drop.exceptTeamStory;
      case Category::Ranking: return !drop.exceptRanking;
      case Category::RankingBoss: return !drop.exceptRankingBoss;
      case Category::Friend: return false;
      case Category::TrainingGround: return !drop.exceptTrainingGround;
      case Category::StrongEnemy: return !drop.exceptStrongEnemy;
      default: return true;
    }
  };
  const int64_t now = Work().GetUnixTime();
  for (const GlobalDropInfo* drop : Data::GetGlobalDropInfoList()) {
    // The draw comes last, so no random number is spent on a drop that is out of its time or does
    // not apply.
    if (drop->CanUse(now) && applies(*drop) && DrawDrop(drop->itemID, drop->dropProbability))
      AddDrop(drop->itemID, drop->itemNum);
  }
}

void MatchRewards::GetAddedDropItems() {
  // The gimmick's first parameter is the ID of the item to give. These were gained in the match,
  // so they are neither drawn nor raised by AddDrop.
  for (const auto& item : f_match.fixedItems) {
    const GimmickInfo* info = Data::GetGimmickInfo(item.itemID);
    if (info != nullptr && item.gainCount > 0 && info->parameters[0] > 0)
      AddDropItem(Route::StageDrop, {.itemID = info->parameters[0], .numItems = item.gainCount});
  }
}

/// Some stages console those who lose.
void MatchRewards::GetLoseDropItems() {
  // GetLeagueItems picks the list for a draw or a defeat by itself. A lost RankingBoss match is
  // not among the consoling ones and gives nothing here.
  if (f_match.stage.category == Category::Ranking) return GetLeagueItems();
  constexpr Category CONSOLING[] = {Category::Stadium, Category::StrongEnemy, Category::TrainingGround};
  if (std::ranges::find(CONSOLING, f_match.stage.category) == std::end(CONSOLING)) return;
  const int64_t now = Work().GetUnixTime();
  for (const StageInfo::DropItem& item : f_match.stage.loseDropItems) {
    // Both ends of the period belong to it, and an end of 0 means that it stays open.
    const bool early = item.dropStartUnixTime() > now, late = item.dropEndUnixTime() > 0 && item.dropEndUnixTime() < now;
    if (item.ID > 0 && !early && !late && DrawDrop(item.ID, item.probability)) AddDrop(item.ID, item.num);
  }
}

void MatchRewards::GetStageItems() {
  const StageInfo& stage = f_match.stage;
  if (f_first) {
    for (const StageInfo::FirstClearItem& item : stage.firstClearItems) {
      // More than these are there only to be drawn from.
      if (item.ID < 1 || earned.firstClearItems.size() >= StageInfo::FIRST_CLEAR_ITEM_NUM) continue;
      // Items of a first clear are not added to the save data by AddDropItem, only listed; the
      // copy in earned records which ones they were.
      AddDropItem(Route::StageFirstClear, {.itemID = item.ID, .numItems = item.num});
      earned.firstClearItems.push_back(item);
    }
    // Neither a ticket nor a weekday's victory has told the map, and this comes once.
    if (!earned.firstClearItems.empty()) f_stageEntity->firstClearDate = Work().GetUnixTime();
    // Unlocks are announced on a first victory even if the stage has no items for it.
    StageProgress::AnnounceUnlocks(stage);
  }
  if (CanGetCompleteReward()) {
    for (const StageInfo::AchievementCompleteItem& item : stage.achievementCompleteItems) {
      if (item.ID < 1) continue;
      AddDropItem(Route::StageAchivementComplate, {.itemID = item.ID, .numItems = item.num});
      earned.achievementCompleteItems.push_back(item);
    }
  }
  for (const StageInfo::VictoryItem& item : stage.victoryRewardInfos) {
    if (item.ID > 0 && item.num > 0) AddDropItem(Route::StageVictiory, {.itemID = item.ID, .numItems = item.num});
  }
  // Leagues return here because their pieces follow rules of their own; the plain loop below would
  // draw them like any other item.
  if (stage.category == Category::Ranking || stage.category == Category::RankingBoss) return GetLeagueItems();
  for (const StageInfo::DropItem& item : stage.dropItems) {
    if (item.ID > 0 && DrawDrop(item.ID, item.probability)) AddDrop(item.ID, item.num);
  }
}

// Every reward is listed, whether it fits or not. A drop that fits is stored at once; one that
// does not goes to exceededDropItemList and is marked as mailed if the mail can take it.
void MatchRewards::AddDropItem(RewardRoute route, ResultReward reward) {
  // The backend hands these out, or a mail does, and knows of no skills.
  const bool handedOut = route == Route::StageFirstClear || route == Route::StageAchivementComplate;
  // The bonus must be known before the check for room, which has to be made for the whole number.
  if (!handedOut) reward.addItems = CalcSkillAdditionalPoint(reward);
  const int32_t num = reward.numItems + reward.addItems;
  const bool added = !handedOut && Reward::CanAdd(reward.itemID, num);
  reward.mailed = !added && (handedOut || Network::Connector::GameEnd::CanMailReceive(reward.itemID));
  getItemList.push_back(reward);
  if (added) Reward::Add(route, reward.itemID, num);
  else if (!handedOut) earned.exceededDropItemList.push_back({reward.itemID, num});
}

int32_t MatchRewards::CalcSkillAdditionalPoint(const ResultReward& reward) const {
  if (reward.itemID != Define::ITEM_ID_POINT) return 0;
  const int32_t rate =
      f_match.myTeam.CalcCaracterTotalParamValueTotal(ValueType::MoneyGetRate) +
      TeamParam::CalcBoostItemEffectValueTotal(Define::ItemEffectType::BoostMoneyGetRate, Choices().selectedEventID);
  // A rate of 25 on 130 points adds 32. Any positive rate adds at least 1, so 1 percent of 10
  // still gives 1 and not 0.
  return rate < 1 ? 0 : static_cast<int32_t>(std::max<int64_t>(int64_t{rate} * reward.numItems / 100, 1));
}

/// With this match the player has done all three.
bool MatchRewards::CanGetCompleteReward() const {
  bool before = true, now = true;
  for (size_t i = 0; i < achieved.size(); ++i) {
    // The reward needs one achievement to have been missing before, so repeating a completed stage
    // does not give it again.
    before &= achieved[i];
    now &= achieved[i] || newAchieved[i];
  }
  return now && !before;
}

// A character of the stage

bool MatchRewards::CanGetCharacter() {
  const StageInfo& stage = f_match.stage;
  if (stage.category == Category::Stadium) return false;
  if (stage.category == Category::StrongEnemy) return DrawStrongEnemy();
  // The limit is kept in the stage's entity, which AddCharacterToSaveData counts up.
  if (stage.getCharacterID < 1 || f_stageEntity->numGetCharacters >= stage.numLimitGetCharacters) return false;
  int32_t rate = stage.getCharacterProbability + f_match.myTeam.CalcCaracterTotalParamValueTotal(ValueType::CharacterGatRate);
  // Each listed character in the team raises the chance by the value at its own place in the
  // stage's list.
  for (int32_t i = 0; i < StageInfo::PROBABILITY_INCREASE_CHARACTER_NUM; ++i)
    rate += GetIncreaseRate(stage.probabilityIncreaseCharacterIDs[static_cast<size_t>(i)], i);
  if (rate < Random::NextInt(100, 0)) {
    // This remembers which character was in reach but not won; it stays unset when there was none
    // to win.
    missedCharacterID = stage.getCharacterID;
    return false;
  }
  getCharacterID = stage.getCharacterID;
  return true;
}

/// One of five, by weight; what the team adds to the chance is spread over them.
bool MatchRewards::DrawStrongEnemy() {
  const StageInfo& stage = f_match.stage;
  const int32_t bonus = f_match.myTeam.CalcCaracterTotalParamValueTotal(ValueType::CharacterGatRate);
  const auto& IDs = stage.dropCharacterIDs;
  int32_t weights = 0;
  for (size_t i = 0; i < IDs.size(); ++i) weights += IDs[i] == -1 ? 0 : stage.dropCharacterWeights[i];
  // Whether there is a character at all is drawn first, and only then which one. The team's bonus
  // counts in both draws.
  if (stage.dropCharacterRate + bonus < Random::NextInt(100, 0)) return false;
  const int32_t drawn = Random::NextInt(bonus + weights, 0);
  int32_t sum = 0;
  // The shares of the bonus are rounded down, so the sum may end just below the number drawn. The
  // first character then stays chosen.
  getCharacterID = IDs[0];
  for (size_t i = 0; i < IDs.size(); ++i) {
    const int32_t weight = stage.dropCharacterWeights[i];
    // With weights of 10, 30 and 60 and a bonus of 20 the limits are 12, 48 and 120, so a draw of
    // 40 takes the second. The check for zero weights avoids a division by zero.
    sum += weight + (weights == 0 ? 0 : bonus * weight / weights);
    if (sum < drawn) continue;
    getCharacterID = IDs[i];
    break;
  }
  return getCharacterID > 0;
}

int32_t MatchRewards::GetIncreaseRate(int32_t characterID, int32_t index) const {
  if (characterID < 1) return 0;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
    const int32_t member = f_match.myTeam.teamEntity->memberIDs[i];
    const CharacterInfo* info = Data::GetCharacterInfo(member);
    // A character may be listed by its full or its short ID. The first match returns, so two
    // fitting members do not count twice.
    if (member == characterID || (info != nullptr && info->shortID == characterID))
      return f_match.stage.probabilityIncreaseValues[static_cast<size_t>(index)];
  }
  return 0;
}

void MatchRewards::AddCharacterToSaveData() {
  // An ID that the master data does not know is reset to -1, so nobody takes it for a character
  // won.
  if (Data::GetCharacterInfo(getCharacterID) == nullptr) {
    getCharacterID = -1;
    return;
  }
  const AfterAcquisitionInfo::Entry entry{getCharacterID, 1};
  afterAcquisitionInfo.SetInfoAndRewardAdd(Route::StageDropCharacter, {&entry, 1});
  // The character is listed directly, as the skills and the check for room in AddDropItem are not
  // meant for it.
  getItemList.push_back({.itemID = getCharacterID, .numItems = 1});
  f_stageEntity->numGetCharacters += 1;
}

/// Coach and manager grow by the matches that they lead.
void MatchRewards::CountStaff() const {
  if (f_match.stage.category == Category::Tutorial) return;
  ServerSaveData& save = *Work().serverSaveData;
  const TeamEntity& team = *f_match.myTeam.teamEntity;
  // The setting is read for Lv1, whatever difficulty was played.
  const StageSettingInfo* setting = Data::GetStageSettingInfo(f_match.stage.ID, Define::DifficultyLevel::Lv1);
  const bool match =
      setting != nullptr && setting->formMatchInfo != nullptr && setting->formMatchInfo->type == Define::FormMatchType::Match;
  // A manager is counted only in a full Match, a coach in every form of match. Either may be
  // missing in the save data and is then left out.
  if (const auto* manager = save.managerDictionaey.Find(team.managerID); manager != nullptr && match) (*manager)->numUses += 1;
  if (const auto* coach = save.coachDictionaey.Find(team.coachID)) (*coach)->numUses += 1;
  // Uses count for every result, the records below only for victories.
  if (!f_match.cleared) return;
  RecordManager::RecordBattleWinWithCoach(team.coachID);
  RecordManager::RecordBattleWinWithManager(team.managerID);
}

}  // namespace Orvane

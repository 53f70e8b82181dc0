/*
 * Loads stages and their match settings from the same sheets, links them to other master data and
 * fills in the texts for achievements, prohibitions, participation and victory conditions. A
 * Create function reads rows into lists and dictionaries, with the category and level deciding
 * which columns count. The SetReference functions run afterwards, since they look up achievements,
 * areas and modes by the IDs read before. For stages with three levels, the level 1 record is
 * completed first and then lends shared fields to the higher levels. Some texts are filled once
 * and kept, others are built anew on each call.
 */
#include "masterdata/Stages.h"

#include "engine/Numbers.h"
#include "engine/Wrap.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"

using engine::ToText;
namespace Wrap = engine::Wrap;

namespace Orvane {

using Level = Define::DifficultyLevel;

// The sheets with their levels. Stage 00 exists at level 1 only. StageSettingInfo goes through the
// same table, so an entry added here feeds both the stages and their settings.
const std::array<StageInfo::NormaStagelInfo, 10> StageInfo::NormalStageInfos = {{
    {DataType::NormalStage00Lv1Info, Level::Lv1},
    {DataType::NormalStage01Lv1Info, Level::Lv1},
    {DataType::NormalStage01Lv2Info, Level::Lv2},
    {DataType::NormalStage01Lv3Info, Level::Lv3},
    {DataType::NormalStage02Lv1Info, Level::Lv1},
    {DataType::NormalStage02Lv2Info, Level::Lv2},
    {DataType::NormalStage02Lv3Info, Level::Lv3},
    {DataType::NormalStage03Lv1Info, Level::Lv1},
    {DataType::NormalStage03Lv2Info, Level::Lv2},
    {DataType::NormalStage03Lv3Info, Level::Lv3},
}};
const std::array<StageInfo::NormaStagelInfo, 3> StageInfo::PickupStageInfos = {{
    {DataType::PickupStageLv1Info, Level::Lv1},
    {DataType::PickupStageLv2Info, Level::Lv2},
    {DataType::PickupStageLv3Info, Level::Lv3},
}};
const std::array<StageInfo::NormaStagelInfo, 1> StageInfo::EventNoDifficultyStageInfos = {{
    {DataType::EventNoDifficultyInfo, Level::Lv1},
}};

// Reads the category from the leading digits of a nine-digit ID. For 292'000'101 the kind is 29
// and the subkind 2, which gives Pickup; 319'000'001 gives 31 and 9, which is Friend.
StageCategory StageInfo::GetCategory(int32_t stageID) {
  const int32_t kind = stageID / 10'000'000, subkind = stageID / 1'000'000 % 10;
  // Has to come before the switch, because a boss ID is a small number without these digits. Zero
  // and negative IDs end here too.
  if (stageID < 100'000'000) return Category::RankingBoss;  // the level of the boss
  switch (kind) {
    case 26: return Category::DayOfWeek;
    case 29:
      switch (subkind) {
        case 0:
        case 9: return Category::Normal;
        case 2: return Category::Pickup;
        case 3: return Category::Tutorial;
        case 5: return Category::EventNoDifficulty;
        default: return Category::None;
      }
    // For kind 31 a subkind other than 9 counts as Stadium.
    case 31: return subkind == 9 ? Category::Friend : Category::Stadium;
    case 51: return Category::Ranking;
    case 54: return Category::TrainingGround;
    case 56: return Category::StrongEnemy;
    default: return Category::None;
  }
}

bool StageInfo::IsNetworkBattle(Category stageCategory) {
  return stageCategory == Category::Stadium || stageCategory == Category::Ranking || stageCategory == Category::Friend;
}

// The list holds the days on which the stage is open: with Monday and Friday in it, Tuesday is
// locked. An empty list locks nothing.
bool StageInfo::LockStage(Define::DayOfWeek dayOfWeek) const {
  return !lockDayOfWeekList.empty() && std::ranges::find(lockDayOfWeekList, dayOfWeek) == lockDayOfWeekList.end();
}

// Keeps 64 flags in two words. Kind 37 is bit 5 of the second word. A kind outside 0 to 63 is
// ignored, which also keeps the index within the array.
void StageInfo::SetFlag(std::array<uint32_t, 2>& flags, int32_t kind, bool enabled) {
  if (kind < 0 || kind >= 64) return;
  const uint32_t bit = 1u << kind % 32;
  if (enabled) flags[kind / 32] |= bit;
  else flags[kind / 32] &= ~bit;
}

// A kind outside 0 to 63 reads as not set, in line with SetFlag, which never stores one.
bool StageInfo::HasFlag(const std::array<uint32_t, 2>& flags, int32_t kind) {
  return kind >= 0 && kind < 64 && (flags[kind / 32] >> kind % 32 & 1) != 0;
}

// Reading

namespace {
// Gives the mask of columns that a sheet of this category has. Normal, pickup and event sheets get
// a further bit at level 1, for columns that higher levels take from the level 1 stage later. An
// unknown category gives 0.
uint32_t KindsOf(StageCategory category, Level level) {
  const bool first = level == Level::Lv1;
  switch (category) {
    case StageCategory::Normal: return StageInfo::NORMAL | (first ? StageInfo::NORMAL_1 : 0);
    case StageCategory::Pickup:
    case StageCategory::EventNoDifficulty: return StageInfo::PICKUP | (first ? StageInfo::PICKUP_1 : 0);
    case StageCategory::Tutorial: return StageInfo::TUTORIAL;
    case StageCategory::Stadium: return StageInfo::STADIUM;
    case StageCategory::Ranking: return StageInfo::RANKING;
    case StageCategory::RankingBoss: return StageInfo::BOSS;
    case StageCategory::DayOfWeek: return StageInfo::DAY;
    case StageCategory::Friend: return StageInfo::FRIEND;
    case StageCategory::TrainingGround: return StageInfo::TRAINING;
    case StageCategory::StrongEnemy: return StageInfo::ENEMY;
    default: return 0;
  }
}
}  // namespace

// Works in a fixed order: choose the mask, size the lists, read the row, then correct the values
// that depend on what was read.
void StageInfo::SetData(Rows& row, Category kind, Level level) {
  category = kind;
  difficultyLevel = level;
  const uint32_t kinds = KindsOf(kind, level);
  // True if at least one of the given bits is set, so a union such as STORY | DAY asks for either.
  const auto is = [kinds](uint32_t which) { return (kinds & which) != 0; };
  // A category without columns leaves the record with nothing but its category and level.
  if (kinds == 0) return;

  // The lists get their length before the row is read, because the number of item columns differs
  // by category.
  if (is(STORY | DAY | TRAINING))
    firstClearItems.resize(is(TRAINING) ? FIRST_CLEAR_ITEM_TRAINING_GROUND_NUM : FIRST_CLEAR_ITEM_NUM);
  if (!is(FRIEND)) dropItems.resize(is(STADIUM) ? STADIUM_DROP_ITEM_NUM : DROP_ITEM_NUM);
  // Ranking and training grounds have lengths of their own; the other losable kinds use the
  // stadium's.
  if (is(LOSABLE))
    loseDropItems.resize(is(RANKING)    ? RANKING_LOSE_DROP_ITEM_NUM
                         : is(TRAINING) ? TRAINING_GROUND_LOSE_DROP_ITEM_NUM
                                        : STADIUM_DROP_ITEM_NUM);
  if (is(RANKING)) drawDropItems.resize(RANKING_LOSE_DROP_ITEM_NUM);
  if (is(STADIUM)) stadiumPopup_L.resize(STADIUM_POPUP_SETTING_NUM), stadiumPopup_R.resize(STADIUM_POPUP_SETTING_NUM);
  // Must stand before the corrections below, which start from the values read. A normal stage
  // 290'010'203 drops its last two digits and 10'000'000, which gives area 280'010'200.
  row.Read(this, kinds);

  // A rate of -1 means that none was given and becomes 10. Tutorials and friend matches are left
  // out.
  if (is(~(TUTORIAL | FRIEND)) && expRateForEnemyTeamPower == -1) expRateForEnemyTeamPower = 10;
  // The area follows from the stage, or from the number that the sheet gives it.
  if (is(NORMAL | PICKUP)) areaID = Wrap::Sub(ID - ID % 100, 10'000'000);
  // The sheet gives a short area number here: 3 becomes 530'000'300 for a training ground, and
  // 550'000'300 for a strong enemy below.
  if (is(TRAINING)) areaID = Wrap::Add(Wrap::Mul(areaID, 100), 530'000'000);
  if (is(ENEMY)) areaID = Wrap::Add(Wrap::Mul(areaID, 100), 550'000'000);
  // The category decides these costs, whatever the row says.
  if (is(RANKING | BOSS)) costType = Define::CostType::RankingStamina;
  if (is(TRAINING)) costType = Define::CostType::TrainingGroundStamina;
  // An empty name gets no folder, so it can still be told from a real texture.
  if (!getCharacterIconTextureName.empty())
    getCharacterIconTextureName.insert(0, is(TUTORIAL) ? "Textures/Tutorials/" : "Textures/");

  if (is(TUTORIAL)) {
    // Tutorials are tied to no story and no other stage; -1 is the value for no ID.
    storyIdOfstageClear = storyIdOfstageRelease = difficultyReleaseStageID = -1;
    // Asks the load in progress to fetch the position files as well, so this must run while a
    // table load is current. Layout 12 adds "Texts/Tutorials/12".
    for (int32_t layout : layoutIDs)
      if (layout != -1) TableLoad::Current().positionFiles.push_back("Texts/Tutorials/" + ToText(layout));
  }
  // Read by hand so that only real days enter the list. Were the -1 entries kept, LockStage would
  // no longer see an empty list and would lock the stage on days it should be open.
  if (is(TRAINING)) {
    for (int32_t n = 0; n < LOCK_DAY_OF_WEEK_NUM; ++n)
      if (const int32_t day = row.Integer("LOCK_WEEK", n); day != -1)
        lockDayOfWeekList.push_back(static_cast<Define::DayOfWeek>(day));
  }
}

namespace {
// Appends to whatever containers it is given, a list alone or a list with a dictionary. It does
// not clear them, so several sheets can go into the same ones.
template <class... Containers>
void ReadStages(std::string_view sheetName, StageCategory category, Level level, Containers&... containers) {
  ReadTable(sheetName, StageInfo::Columns(), [&](Rows& row) {
    auto* stage = MakeRecord<StageInfo>();
    stage->SetData(row, category, level);
    Enter(row, stage, containers...);
  });
}

// For categories with a single sheet and no levels: empties the containers and reads the rows as
// level 1.
template <class... Containers>
void CreateStages(DataType dataType, StageCategory category, Containers&... containers) {
  (containers.clear(), ...);
  ReadStages(GetSheetName(dataType), category, Level::Lv1, containers...);
}

void CreateByLevel(std::span<const StageInfo::NormaStagelInfo> sheets, StageCategory category, StageInfo::Lists& lists,
                   StageInfo::Dictionaries& dictionaries) {
  // All levels are emptied before the first sheet is read. Several sheets share a level, so
  // clearing inside the loop would leave only the last of them.
  for (auto& list : lists) list.clear();
  for (auto& dictionary : dictionaries) dictionary.clear();
  for (const auto& sheet : sheets)
    ReadStages(GetSheetName(sheet.dataType), category, sheet.difficultyLevel, lists[+sheet.difficultyLevel],
               dictionaries[+sheet.difficultyLevel]);
}
}  // namespace

void StageInfo::CreateCommon(Lists& lists, Dictionaries& dictionaries) {
  CreateByLevel(NormalStageInfos, Category::Normal, lists, dictionaries);
}
void StageInfo::CreatePickup(Lists& lists, Dictionaries& dictionaries) {
  CreateByLevel(PickupStageInfos, Category::Pickup, lists, dictionaries);
}
void StageInfo::CreateTutorial(RecordList<StageInfo>& list) {
  CreateStages(DataType::TutorialStageInfo, Category::Tutorial, list);
}
void StageInfo::CreateEventNoDifficulty(RecordList<StageInfo>& list) {
  CreateStages(DataType::EventNoDifficultyInfo, Category::EventNoDifficulty, list);
}
void StageInfo::CreateDayOfWeek(RecordList<StageInfo>& list, RecordMap<StageInfo>& dictionary) {
  CreateStages(DataType::DayOfWeekStageInfo, Category::DayOfWeek, list, dictionary);
}
void StageInfo::CreateTrainingGround(RecordList<StageInfo>& list) {
  CreateStages(DataType::TrainingGroundStageInfo, Category::TrainingGround, list);
}
void StageInfo::CreateStrongEnemy(RecordList<StageInfo>& list) {
  CreateStages(DataType::StrongEnemyStageInfo, Category::StrongEnemy, list);
}
void StageInfo::CreateRanking(RecordList<StageInfo>& list, RecordMap<StageInfo>& dictionary) {
  CreateStages(DataType::RankingStageInfo, Category::Ranking, list, dictionary);
}
void StageInfo::CreateStadium(RecordList<StageInfo>& list, RecordMap<StageInfo>& dictionary) {
  // Goes straight to ReadStages, so the containers are not emptied and records already in them
  // stay. The same holds for CreateFriend.
  ReadStages(GetSheetName(DataType::StadiumStageInfo), Category::Stadium, Level::Lv1, list, dictionary);
}
void StageInfo::CreateFriend(RecordList<StageInfo>& list, RecordMap<StageInfo>& dictionary) {
  ReadStages(GetSheetName(DataType::FriendStageInfo), Category::Friend, Level::Lv1, list, dictionary);
}
// Reads the file named by the caller. In it the ID of a stage is the level of the boss, which is
// how the wanted one is found.
void StageInfo::CreateRankingBoss(int32_t bossLevel, std::string_view fileName, StageInfo*& rankingBossStageInfo,
                                  RecordList<StageInfo>& list) {
  // Reset first, so that a level missing from the file gives null and not a pointer from an
  // earlier load.
  rankingBossStageInfo = nullptr;
  list.clear();
  ReadStages(fileName, Category::RankingBoss, Level::Lv1, list);
  for (StageInfo* stage : list)
    if (stage->ID == bossLevel) rankingBossStageInfo = stage;
}

// Linking

void StageInfo::SetReference(const RecordList<StageInfo>& list) {
  for (StageInfo* stage : list) {
    // Both run ahead of the loops, which only switch kinds on and never off.
    stage->InitAchievement();
    stage->InitProhibition();
    for (size_t category = 0; category < stage->achievementIDs.size(); ++category) {
      for (size_t n = 0; n < ACHIEVEMENT_NORMAL_NUM; ++n) {
        // The infos mirror the IDs slot by slot. An ID that finds nothing leaves null in its slot
        // and enables no kind.
        const AchievementInfo* info = stage->achievementInfos[category][n] =
            Data::GetAchievementInfo(stage->achievementIDs[category][n]);
        if (info != nullptr) stage->EnableAchievement(info->type);
      }
    }
    // The same for prohibitions, which have one row of slots and no categories.
    for (size_t n = 0; n < stage->prohibitionIDs.size(); ++n) {
      const ProhibitionInfo* info = stage->prohibitionInfos[n] = Data::GetProhibitionInfo(stage->prohibitionIDs[n]);
      if (info != nullptr) stage->EnableProhibition(info->type);
    }
  }
}

namespace {
// Turns the release conditions round: a stage names those it depends on, and this gathers for one
// stage the others that name it. It appends without clearing, so a second run over the same
// records would enter them twice.
void CollectReleasedStages(StageInfo& released, const RecordList<StageInfo>& list) {
  for (StageInfo* stage : list)
    if (std::ranges::find(stage->releaseConditionInfos, released.ID, &StageReleaseConditionInfo::releaseStageID) !=
        stage->releaseConditionInfos.end())
      released.unlockStageInfoList.push_back(stage);
}

/// Only stages of the same area release each other.
const RecordList<StageInfo>* StagesOfArea(const StageInfo& stage) {
  // An unknown area gives null, which SetReleaseCondition takes as having no stages to gather. The
  // list is that of level 1 for whichever stage is asked about.
  const AreaInfo* area = Data::GetAreaInfo(stage.areaID);
  return area == nullptr ? nullptr : area->GetStageInfoList(Level::Lv1);
}
}  // namespace

// The list may be null; the secret achievements are still looked up then. A condition with -1 has
// none.
void StageInfo::SetReleaseCondition(StageInfo& releasedStageInfo, const RecordList<StageInfo>* stageInfoList) {
  if (stageInfoList != nullptr) CollectReleasedStages(releasedStageInfo, *stageInfoList);
  for (StageReleaseConditionInfo& condition : releasedStageInfo.releaseConditionInfos)
    if (condition.secretAchievementID != -1)
      condition.secretAchievementInfo = Data::GetAchievementInfo(condition.secretAchievementID);
}

// Fills a higher level with what only the level 1 sheet supplies. The level 1 stage must have its
// release conditions linked by then, since the lists are copied as they stand. A stage without a
// level 1 counterpart is left as read.
void StageInfo::CopyDifficultyLevel1StageInfo(const RecordList<StageInfo>& list) {
  for (StageInfo* stage : list) {
    const StageInfo* first = Data::GetStageInfo(stage->ID, Level::Lv1);
    if (first == nullptr) continue;
    stage->name = first->name;
    stage->number = first->number;
    stage->drawNumber = first->drawNumber;
    stage->type = first->type;
    stage->areaMovementID = first->areaMovementID;
    stage->hide = first->hide;
    // Pickup stages share the icon of level 1; stages of other categories keep their own.
    if (stage->category == Category::Pickup) stage->getCharacterIconTextureName = first->getCharacterIconTextureName;
    stage->releaseConditionInfos = first->releaseConditionInfos;
    stage->unlockConditionInfos = first->unlockConditionInfos;
    // The stages in this list are those of level 1, also when a higher level holds it.
    stage->unlockStageInfoList = first->unlockStageInfoList;
    stage->clearFlag = first->clearFlag;
    stage->storyIdOfstageClear = first->storyIdOfstageClear;
    stage->storyIdOfstageRelease = first->storyIdOfstageRelease;
    stage->scriptID = first->scriptID;
    stage->fieldBGMID = first->fieldBGMID;
  }
}

void StageInfo::SetReferenceCommon(const Lists& lists) {
  // Links level 1 completely before the two copies below, which would otherwise hand on empty
  // unlock lists and unresolved achievements.
  for (StageInfo* stage : lists[0]) SetReleaseCondition(*stage, StagesOfArea(*stage));
  CopyDifficultyLevel1StageInfo(lists[1]);
  CopyDifficultyLevel1StageInfo(lists[2]);
  // Runs for the three levels separately, because achievement and prohibition IDs are not among
  // the copied fields.
  for (const auto& list : lists) SetReference(list);
}

// Links achievements and prohibitions first and release conditions second. No level is copied, so
// the order of the two does not matter here.
void StageInfo::SetReferenceTutorial(const RecordList<StageInfo>& list) {
  SetReference(list);
  for (StageInfo* stage : list) SetReleaseCondition(*stage, StagesOfArea(*stage));
}

void StageInfo::SetReferenceEventNoDifficulty(const RecordList<StageInfo>& list) { SetReferenceTutorial(list); }

// Ranking stages only need their search settings, found by the hash of the search name.
void StageInfo::SetReferenceRanking(const RecordList<StageInfo>& list) {
  for (StageInfo* stage : list) stage->dataBattleSearchInfo = Data::GetDataBattleSearchInfo(stage->searchNameHashCode);
}

// Accepts a list that mixes stadium and friend stages. Both get achievements and prohibitions, and
// the rest is for stadiums only.
void StageInfo::SetReferenceMulti(const RecordList<StageInfo>& list) {
  SetReference(list);
  for (StageInfo* stage : list) {
    if (stage->category != Category::Stadium) continue;
    stage->dataBattleSearchInfo = Data::GetDataBattleSearchInfo(stage->searchNameHashCode);
    for (size_t n = 0; n < stage->participationIDs.size(); ++n)
      stage->participationInfos[n] = Data::GetParticipationInfo(stage->participationIDs[n]);
    // Adds the stage to its mode, so the modes must be loaded by now. Running this twice on the
    // same modes would list the stage twice. A stage with an unknown mode is skipped.
    if (MultiModeInfo* mode = records::Find(Data::tables().f_multiModeInfoList, stage->modeID))
      mode->stageInfoList.push_back(stage);
  }
}

// Searches the whole list for dependent stages, not just those of an area, and compares each stage
// with all of them.
void StageInfo::SetReferenceTrainingGround(const RecordList<StageInfo>& list) {
  for (StageInfo* stage : list) CollectReleasedStages(*stage, list);
}

void StageInfo::SetReferenceStrongEnemy(const RecordList<StageInfo>& list) {
  SetReference(list);
  SetReferenceTrainingGround(list);
}

// Handles the period of the stage itself first and then that of the items dropped on a win or a
// loss.
void StageInfo::SetEventInfoTimeMulti(const RecordList<StageInfo>& list) {
  for (StageInfo* stage : list) {
    BorrowEventPeriod(*stage, stage->eventID);
    SetEventInfoToDropItems(stage->dropItems);
    SetEventInfoToDropItems(stage->loseDropItems);
  }
}

void StageInfo::SetEventInfoToDropItems(std::vector<DropItem>& dropItems) {
  for (DropItem& item : dropItems) {
    // One time of its own is enough for an item to keep both: with only an end given, the start
    // stays open and the event is not asked. An item whose event is unknown also stays as it is.
    if (item.dropStartUnixTime() != 0 || item.dropEndUnixTime() != 0) continue;
    if (const EventInfo* event = Data::GetEventInfo(item.eventID)) {
      item.dropStartTimeText = event->openTimeText;
      item.dropEndTimeText = event->closeTimeText;
    }
  }
}

// Settings of the match

void StageSettingInfo::SetData(Rows& row, Level level) {
  // The sheets of higher levels are read with a smaller task in mind: field and form of match come
  // from level 1 in SetReferenceDifficulty.
  difficultyLevel = level;
  row.Read(this, level == Level::Lv1 ? LV1 : HIGHER);
}

namespace {
// Goes through a stage sheet again, this time for the settings in it, and adds to the dictionary
// without clearing.
void ReadSettings(std::string_view sheetName, Level level, StageSettingInfo::Dictionary& dictionary) {
  ReadTable(sheetName, StageSettingInfo::Columns(), [&](Rows& row) {
    auto* setting = MakeRecord<StageSettingInfo>();
    setting->SetData(row, level);
    Enter(row, setting, dictionary);
  });
}

void CreateSettings(std::span<const StageInfo::NormaStagelInfo> sheets,
                    StageSettingInfo::DifficultyDictionaries& dictionaries) {
  // Emptied once before the loop, for sheets of the same level are gathered in one dictionary.
  for (auto& dictionary : dictionaries) dictionary.clear();
  for (const auto& sheet : sheets)
    ReadSettings(GetSheetName(sheet.dataType), sheet.difficultyLevel, dictionaries[+sheet.difficultyLevel]);
}

// The variant for a category with one sheet, which is treated as level 1.
void CreateSettings(DataType dataType, StageSettingInfo::Dictionary& dictionary) {
  dictionary.clear();
  ReadSettings(GetSheetName(dataType), Level::Lv1, dictionary);
}
}  // namespace

void StageSettingInfo::CreateCommon(DifficultyDictionaries& dictionaries) {
  CreateSettings(StageInfo::NormalStageInfos, dictionaries);
}
void StageSettingInfo::CreatePickup(DifficultyDictionaries& dictionaries) {
  CreateSettings(StageInfo::PickupStageInfos, dictionaries);
}
void StageSettingInfo::CreateTutorial(CategoryDictionaries& dictionaries) {
  CreateSettings(DataType::TutorialStageInfo, dictionaries[StageCategory::Tutorial]);
}
void StageSettingInfo::CreateEventNoDifficulty(CategoryDictionaries& dictionaries) {
  CreateSettings(DataType::EventNoDifficultyInfo, dictionaries[StageCategory::EventNoDifficulty]);
}
void StageSettingInfo::CreateDayOfWeek(CategoryDictionaries& dictionaries) {
  CreateSettings(DataType::DayOfWeekStageInfo, dictionaries[StageCategory::DayOfWeek]);
}
void StageSettingInfo::CreateRanking(CategoryDictionaries& dictionaries) {
  CreateSettings(DataType::RankingStageInfo, dictionaries[StageCategory::Ranking]);
}
void StageSettingInfo::CreateStadium(CategoryDictionaries& dictionaries) {
  CreateSettings(DataType::StadiumStageInfo, dictionaries[StageCategory::Stadium]);
}
void StageSettingInfo::CreateFriend(CategoryDictionaries& dictionaries) {
  CreateSettings(DataType::FriendStageInfo, dictionaries[StageCategory::Friend]);
}
void StageSettingInfo::CreateTrainingGround(CategoryDictionaries& dictionaries) {
  CreateSettings(DataType::TrainingGroundStageInfo, dictionaries[StageCategory::TrainingGround]);
}
void StageSettingInfo::CreateStrongEnemy(CategoryDictionaries& dictionaries) {
  CreateSettings(DataType::StrongEnemyStageInfo, dictionaries[StageCategory::StrongEnemy]);
}
// Enters the rows of the whole file, whichever level is asked for; the wanted one is found later
// by its ID.
void StageSettingInfo::CreateRankingBoss(int32_t, std::string_view fileName, Dictionary& dictionary) {
  dictionary.clear();
  ReadSettings(fileName, Level::Lv1, dictionary);
}

// Matches the levels by ID, so a stage carries the same ID at every level. An ID missing at level
// 1 keeps its own values.
void StageSettingInfo::SetReferenceDifficulty(const DifficultyDictionaries& dictionaries) {
  for (Level level : {Level::Lv2, Level::Lv3}) {
    for (const auto& [ID, setting] : dictionaries[+level]) {
      StageSettingInfo* const* first = dictionaries[0].Find(ID);
      if (first == nullptr) continue;
      setting->fieldID = (*first)->fieldID;
      setting->formMatch = (*first)->formMatch;
    }
  }
  // Must follow the copying above, because SetReference looks up the match form by the formMatch
  // that was just taken from level 1.
  for (const Dictionary& dictionary : dictionaries) SetReference(dictionary);
}

void StageSettingInfo::SetReferenceOther(const CategoryDictionaries& dictionaries, StageCategory stageCategory) {
  SetReference(dictionaries[stageCategory]);
}

// Can be repeated without harm, as it only sets the pointer anew from formMatch.
void StageSettingInfo::SetReference(const Dictionary& dictionary) {
  for (const auto& [ID, setting] : dictionary) setting->formMatchInfo = Data::GetFormMatchInfo(setting->formMatch);
}

std::string StageSettingInfo::GetVictoryConditionText() const {
  return GetVictoryConditionText(formMatchInfo, victoryConditionInfo);
}

std::string StageSettingInfo::GetVictoryConditionText(const FormMatchInfo* formMatchInfo,
                                                      const VictoryConditionInfo& victoryConditionInfo) {
  // Without a match form the time counts as 0, so the text can still be made.
  const int32_t time = formMatchInfo == nullptr ? 0 : formMatchInfo->firstHalfRealTime;
  const auto& param = victoryConditionInfo.param;
  // Puts the numbers into placeholders 0, 1, 2 in the order given. With {time, 3, 1} the time goes
  // to 0, the 3 to 1 and the 1 to 2, so the order in the calls below has to fit the texts.
  const auto fill = [](std::string_view key, std::initializer_list<int32_t> numbers) {
    std::string text = Data::GetText(key, true);
    int32_t n = 0;
    for (int32_t number : numbers) text = Data::ReplaceText(text, n++, ToText(number));
    return text;
  };
  switch (victoryConditionInfo.type) {
    case Define::VictoryCondition::PreemptScore:
      return fill("GAME_VICTORY_CONDITION_PREEMPT_SCORE", {time, param[0], param[1]});
    case Define::VictoryCondition::ScoreDifference:
      return fill("GAME_VICTORY_CONDITION_SCORE_DIFFERENCE", {time, param[0], param[1]});
    case Define::VictoryCondition::PreemptScoreInTurn:
      // The only score condition here without the time, so its parameters start at placeholder 0
      // and not at 1.
      return fill("GAME_VICTORY_CONDITION_PREEMPT_SCORE_IN_TURN", {param[0], param[1]});
    case Define::VictoryCondition::ManyScoresAtEnd: return fill("GAME_VICTORY_CONDITION_MANY_SCORES_AT_END", {time});
    case Define::VictoryCondition::NotScored: return fill("GAME_VICTORY_CONDITION_NOT_SCORED", {param[0]});
    case Define::VictoryCondition::None: {
      // Without a special condition the form of the match decides, and a null form gives the
      // default text.
      const bool stars = formMatchInfo != nullptr && formMatchInfo->type == Define::FormMatchType::ItemCollect;
      return fill(stars ? "GAME_VICTORY_CONDITION_STARS" : "GAME_VICTORY_CONDITION_DEFAULT", {});
    }
  }
  // Reached only by a type that none of the cases names.
  return "";
}

// Copies by assignment and then sets name to 0, so an object constructed from another does not
// carry its name.
FormMatchInfo::FormMatchInfo(const FormMatchInfo& other) { *this = other, name = 0; }

// Texts with their numbers and names filled in

namespace {
// Number n goes to placeholder n. Callers put names in first, so that a number does not take a
// name's place.
std::string FillNumbers(std::string text, std::span<const int32_t> numbers) {
  for (size_t n = 0; n < numbers.size(); ++n)
    text = Data::ReplaceText(text, static_cast<int32_t>(n), ToText(numbers[n]));
  return text;
}
}  // namespace

// Fills the stored text itself on the first call and returns it unchanged after that. The
// reference stays tied to this record, and the unfilled text is gone afterwards.
const std::string& AchievementInfo::GetReplacedText() {
  if (textReplaced) return text;
  const auto list = [this](DataListType type) { text = Data::ReplaceText(text, 0, type, typeParams[0]); };
  const auto name = [this](const char* define) { text = Data::ReplaceText(text, 0, define, typeParams[0]); };
  using enum Define::Achievement;
  // -1 means that there is nothing to name. The step with the plain numbers still follows.
  if (typeParams[0] != -1) {
    switch (type) {
      case SucceedTheSpecialMove:
      case NotUseSpecialMove: list(DataListType::SpecialMoveType); break;
      // The three rank conditions differ in how they compare, but name the same kind of thing.
      case ClearByGreaterThanOrEqualToRankCharactersInTeam:
      case ClearByEqualToRankCharactersInTeam:
      case ClearByLessThanOrEqualToRankCharactersInTeam: list(DataListType::Rarity); break;
      case ActivateTacticsOfOffenseOfDefense:
      case ClearWithoutUsingTacticsOfOffenseOfDiffense: name("TACTICS_TYPE"); break;
      case ActivateTacticsFixedID: name("TACTICS_NAME"); break;
      case ClearByIncludingCharactersInTeam:
      case EarnScoresWithCharacters: name("CHARACTER_FORMAL_NAME"); break;
      case ClearByFormation: name("FORMATION_NAME"); break;
      case ClearByCoach: name("COACH_NAME"); break;
      case ClearbyManager: name("MANAGER_NAME"); break;
      case ClearByIncludingCharactersOfAffiliation: name("AFFILIATION_NAME"); break;
      default: break;
    }
  }
  // Comes after the names: done earlier, placeholder 0 would already show the bare ID and the name
  // would have nowhere to go.
  text = FillNumbers(text, typeParams);
  textReplaced = true;
  return text;
}

// Unlike the achievement's version, fills a copy, so the stored text keeps its placeholders and
// the work is repeated on each call.
std::string ProhibitionInfo::GetReplacedText() const {
  std::string filled = text;
  const auto list = [&](DataListType type) { filled = Data::ReplaceText(filled, 0, type, typeParams[0]); };
  const auto name = [&](const char* define) { filled = Data::ReplaceText(filled, 0, define, typeParams[0]); };
  using enum Define::Prohibition;
  if (typeParams[0] != -1) {
    switch (type) {
      case SpecialMove: list(DataListType::SpecialMoveType); break;
      case Position: list(DataListType::FieldPosition); break;
      case CharacterAttribute:
      case SpecialMoveAttribute: list(DataListType::Attribute); break;
      case OnlySeries: list(DataListType::Series); break;
      case Sex: list(DataListType::Sex); break;
      case CharactersOverTheRarityOfNumberOfPeople:
      case CharactersBelowTheRarity: list(DataListType::Rarity); break;
      case CharacterOnly: name("CHARACTER_NAME"); break;
      case Affiliation:
      case OnlyAffiliation: name("AFFILIATION_NAME"); break;
      default: break;
    }
  }
  return FillNumbers(filled, typeParams);
}

// Here names can stand at several placeholders, not just the first, and the type decides slot by
// slot between name and number. The result is stored once, as for achievements.
const std::string& ParticipationInfo::GetReplacedText() {
  if (textReplaced) return text;
  // Parameter n goes to placeholder n. A -1 is passed over and its placeholder stays, unless
  // always is set.
  const auto list = [this](int32_t n, DataListType type, bool always = false) {
    if (always || typeParams[n] != -1) text = Data::ReplaceText(text, n, type, typeParams[n]);
  };
  const auto number = [this](int32_t n) { text = Data::ReplaceText(text, n, ToText(typeParams[n], "N0")); };
  using enum Define::Participation;
  switch (type) {
    // Sets always, so that a slot with -1 is handed to the replacement too.
    case AvaliableRarity:
      for (int32_t n = 0; n < PARAM_NUM; ++n) list(n, DataListType::Rarity, true);
      break;
    // Parameters 0 and 1 are the two ends of the range, and parameter 2 is a plain number.
    case AvailableRarityRange:
      list(0, DataListType::Rarity);
      list(1, DataListType::Rarity);
      number(2);
      break;
    // Only the first parameter names a rarity; the other two are plain numbers.
    case IncludeSpecifiedRarity:
    case RestrictSpecifiedRarity:
      list(0, DataListType::Rarity);
      number(1);
      number(2);
      break;
    case AvaliableAttribute:
      for (int32_t n = 0; n < PARAM_NUM; ++n) list(n, DataListType::Attribute);
      break;
    // Types without names show their parameters as numbers, a -1 included.
    default:
      for (int32_t n = 0; n < PARAM_NUM; ++n) number(n);
      break;
  }
  // Set last, once the text is complete; without it a second call would go over the filled text
  // again.
  textReplaced = true;
  return text;
}

}  // namespace Orvane

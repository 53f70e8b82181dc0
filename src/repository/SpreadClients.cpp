/*
 * Carries stages and characters between the player's tables and the save data of the running game,
 * each kind being spread over several tables. OnSync turns rows into entities and rebuilds the
 * dictionary in serverSaveData, EnterData lists the entities that may be saved, and OnUpdate
 * writes one entity back to its row and registers that row with the transaction. In each client
 * TableOf picks the table to save to, so its names have to agree with those that OnSync reads.
 * Rows are found through the one context that the network's player data holds.
 */
#include "analytics/HadoopLog.h"
#include "backend/requests/NetworkManager.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/CharacterStatus.h"
#include "repository/Columns.h"
#include "repository/Departures.h"
#include "repository/PlayerClients.h"
#include "repository/PlayerTables.h"

namespace Orvane::Network {

using KvSystem::OptionalList;
using KvSystem::OptionalText;
using KvSystem::StorableDaoTransaction;
using T3K::PlayerData::CharacterEntry;
using T3K::PlayerData::StageEntry;

namespace {

PlayerDataClient::Context& Tables() { return *Work().network->playerData().context; }

/// The row of an entity, in the table of that name. `added` when it is new.
template <class Row>
std::shared_ptr<Row> RowOf(std::string_view tableName, int32_t ID, bool& added) {
  // Null means that the table is not loaded, and `added` is then left as it was. A new row gets
  // its ID before it goes into the table and is otherwise still at its defaults, so the caller has
  // to fill it.
  auto* table = Tables().Rows<Row>(tableName);
  if (table == nullptr) return nullptr;
  auto row = table->GetEntry(static_cast<uint32_t>(ID));
  added = row == nullptr;
  if (!added) return row;
  row = std::make_shared<Row>();
  row->SetID(static_cast<uint32_t>(ID));
  table->InsertEntry(row, false);
  return row;
}

using Difficulty = Define::DifficultyLevel;

/// Story stages have a table for each series and level, other kinds one of their own.
class StageClient final : public PlayerDataClient {
 public:
  StageClient() : PlayerDataClient("Stage") {}
  const void* Topic() const override { return &Work().serverSaveData->stageDictionary; }
  void EnterData() override {
    entityList.clear();
    for (const auto& [ID, levels] : Work().serverSaveData->stageDictionary)
      for (const auto& [level, stage] : levels) entityList.push_back(stage);
  }
  void OnSync(Context& context) override {
    // The dictionary is built anew from 27 story tables, three for pickups and six without a
    // choice of level. A table that is not loaded adds nothing.
    entityList.clear();
    Work().serverSaveData->stageDictionary.clear();
    for (int32_t series = 1; series <= STORY_TABLES; series++)
      for (int32_t level = 0; level < LEVELS; level++) Read(context, StoryTable(series, level), static_cast<Difficulty>(level));
    for (int32_t level = 0; level < LEVELS; level++)
      Read(context, WithLevel("StagePickup", level), static_cast<Difficulty>(level));
    // These kinds have a single table each, so their stages are filed under Lv1.
    for (const std::string_view table : {"StageTutorial", "StageDayOfWeek", "StageMulti", "StageTrainingGroundLv1",
                                         "StageStrongEnemyLv1", "StageEventNoDifficultyLv1"})
      Read(context, table, Difficulty::Lv1);
  }

 private:
  static constexpr int32_t STORY_TABLES = 9, LEVELS = 3;

  // Levels count from 0 in the code and from 1 in the names: "StagePickup" with level 2 gives
  // "StagePickupLv3".
  static std::string WithLevel(std::string_view name, int32_t level) {
    return std::string(name) + "Lv" + std::to_string(level + 1);
  }
  // The "0" is part of the name, so this holds for series of one digit only: series 2 with level 0
  // gives "StageVQ02Lv1".
  static std::string StoryTable(int32_t series, int32_t level) { return WithLevel("StageVQ0" + std::to_string(series), level); }

  /// Empty for stages whose progress nobody keeps.
  static std::string TableOf(const StageEntity& stage) {
    // A new category needs its table here and in OnSync as well, or its stages would be saved and
    // not read again.
    if (stage.info() == nullptr) return {};
    const auto level = static_cast<int32_t>(stage.info()->difficultyLevel);
    const bool levelKnown = level >= 0 && level < LEVELS;
    switch (stage.info()->category) {
      case StageCategory::Normal: {
        // Series 1 to 8 go to tables 2 to 9, and whatever is outside that range, or has no area,
        // goes to table 1. Series 3 with level 1 is therefore "StageVQ04Lv2", and series 9 with
        // level 0 is "StageVQ01Lv1".
        const int32_t series = stage.areaInfo() == nullptr ? 0 : static_cast<int32_t>(stage.areaInfo()->series);
        return levelKnown ? StoryTable(series > 0 && series < STORY_TABLES ? series + 1 : 1, level) : "";
      }
      case StageCategory::Pickup: return levelKnown ? WithLevel("StagePickup", level) : "";
      case StageCategory::Tutorial: return "StageTutorial";
      case StageCategory::Stadium: return "StageMulti";
      case StageCategory::DayOfWeek: return "StageDayOfWeek";
      case StageCategory::TrainingGround: return "StageTrainingGroundLv1";
      case StageCategory::StrongEnemy: return "StageStrongEnemyLv1";
      case StageCategory::EventNoDifficulty: return "StageEventNoDifficultyLv1";
      default: return {};
    }
  }

  static void Read(Context& context, std::string_view tableName, Difficulty difficulty) {
    const auto* table = context.Rows<StageEntry>(tableName);
    if (table == nullptr) return;
    for (const auto& row : table->GetAllEntries()) {
      const auto stage = std::make_shared<StageEntity>(static_cast<int32_t>(row->ID()), difficulty);
      Link(Columns(true, false), *row, *stage);
      stage->Store();
      // The first row read takes the empty place, and a later one replaces it only if it comes
      // from the table that the stage is saved in. With rows in StageVQ01Lv1 and StageVQ04Lv1, a
      // stage of series 3 at Lv1 keeps the one from StageVQ04Lv1, whichever is read first.
      auto& place = Work().serverSaveData->stageDictionary[stage->ID()][difficulty];
      // A stage that has changed its series since lies in two tables, and is saved in one.
      if (place == nullptr || TableOf(*stage) == tableName) place = stage;
    }
  }

  // One list of columns serves both ways: with `link.reads` values go from the row to the stage,
  // otherwise from the stage to the row. What follows the return near the end is for saving only.
  static void Link(const Columns& link, StageEntry& row, StageEntity& stage) {
    link.DateOrNone(row.firstClearDate, row.firstClearDateText, stage.firstClearDate);
    link.DateOrNone(row.releaseDate, row.releaseDateText, stage.releaseDate);
    link.DateOrNone(row.unlockDate, row.unlockDateText, stage.unlockDate);
    link(row.numGetCharacters, stage.numGetCharacters);
    auto& dates = stage.clearAchievementDates[0];
    // The column is a list of lists, of which only the first is used. For saving it is made anew
    // with one empty inner list, so that `front()` below has something to refer to.
    if (!link.reads) row.clearAchievementDates.emplace(1);
    OptionalList<int64_t> missing;
    // `missing` stands in when a row without dates is read. Both branches are variables of the
    // same type, so the link gets the row's own list and can write into it.
    link(row.clearAchievementDates && !row.clearAchievementDates->empty() ? row.clearAchievementDates->front() : missing, dates);
    link(row.clearSecretAchievementStageIDs, stage.clearSecretAchievementStageIDs, -1);
    link(row.specialRewardID, stage.specialRewardID);
    link(row.specialRewardCount, stage.specialRewardCount);
    link.DateOrNone(row.specialRewardReceiveDate, row.specialRewardReceiveDateText, stage.specialRewardReceiveDate);
    link(row.numWins, stage.numWins);
    link.DateOrNone(row.boostDate, row.boostDateText, stage.boostDate);
    if (link.reads) return;

    link.Now(row.lastUpdateDateText);
    // Each character has the moment of the save that it came with.
    if (!row.characterGetDateTexts) row.characterGetDateTexts.emplace();
    // Texts already there stay, and only new places get the text of this save, which is why `Now`
    // has to come first. With three texts and five characters, the last two get it.
    row.characterGetDateTexts->resize(static_cast<size_t>(row.numGetCharacters), row.lastUpdateDateText);
    std::vector<OptionalText> texts;
    for (const int64_t date : dates) texts.push_back(WorkArea::UnixTimeToText(date));
    row.clearAchievementDateTexts.emplace(1, texts);
  }

  // True without a registered row means that there is nothing to save; false means that the stage
  // has no loaded table to go to.
  bool OnUpdate(StorableDaoTransaction& transaction, Entity& entity) override {
    auto& stage = static_cast<StageEntity&>(entity);
    // The game has taken it out since: that must not hold up the rest.
    if (stage.info() == nullptr) return stage.Store(), true;
    bool added = false;
    const auto row = RowOf<StageEntry>(TableOf(stage), stage.ID(), added);
    if (row == nullptr) return false;
    Link(Columns(false, added), *row, stage);
    stage.Store();
    transaction.Register(row);
    return true;
  }
};

/// Eight tables share the characters among them.
class CharacterClient final : public PlayerDataClient {
 public:
  CharacterClient() : PlayerDataClient("Character") {}
  const void* Topic() const override { return &Work().serverSaveData->characterDictionary; }
  void EnterData() override {
    entityList.clear();
    // Whom a friend battle has made weaker, or as strong as all others, is saved once he is himself again.
    for (const auto& [ID, character] : Work().serverSaveData->characterDictionary)
      if (!character->IsUsedCharacterPowerLimit() && !character->IsUsedCharacterLevelForce()) entityList.push_back(character);
  }
  void OnSync(Context& context) override {
    entityList.clear();
    std::vector<std::shared_ptr<CharacterEntity>> characters;
    // This switch is static and so holds for all characters. It is off while they are put together
    // from their rows, and the totals are then worked out once for each, after the switch is on
    // again.
    CharacterStatus::totalParamAutoCalculated = false;
    for (int32_t group = 0; group < GROUP_MAX; group++) {
      const auto* table = context.Rows<CharacterEntry>("Character0" + std::to_string(group));
      if (table == nullptr) continue;
      // Who is not in this version of the game keeps his row as it is.
      for (const auto& row : table->GetAllEntries())
        if (Data::GetCharacterInfo(static_cast<int32_t>(row->ID())) != nullptr) characters.push_back(Read(*row));
    }
    CharacterStatus::totalParamAutoCalculated = true;
    for (const auto& character : characters) character->status().CalcTotalParam();

    // Cleared only after all rows have been read, unlike the stages, whose dictionary is filled
    // during the reading.
    Work().serverSaveData->characterDictionary.clear();
    // Those whose contract has run out stay in the tables, and away.
    for (const auto& character : characters)
      if (!IsAway(*character)) Work().serverSaveData->AddCharacter(character);
  }

  // Asks the table and not the dictionary, because OnSync leaves those who are away out of the
  // latter. Someone without a row, or whose table is not loaded, has not left.
  static bool HasLeft(int32_t ID) {
    const auto* table = Tables().Rows<CharacterEntry>(TableOf(ID));
    const auto row = table != nullptr ? table->GetEntry(static_cast<uint32_t>(ID)) : nullptr;
    return row != nullptr && IsAway(*Read(*row));
  }

 private:
  static constexpr int32_t GROUP_MAX = 8, FIRST_GROUPED = 1'000'000;

  // Both are needed: an event other than -1 and the flag. Either alone keeps the character with
  // the player.
  static bool IsAway(const CharacterEntity& character) {
    return character.provisionalContractEventID != -1 && character.IsFlagEnabled(CharacterEntity::FlagType::ProvisionalContract);
  }

  // The last two digits do not count, so IDs that differ only there share a table. 100001234
  // becomes 1000012, then 12, and 12 % 8 gives "Character04". Below 100000000 the remainder is
  // negative or 0, and `max` sends all of those to "Character00".
  static std::string TableOf(int32_t ID) {
    return "Character0" + std::to_string(std::max((ID / 100 - FIRST_GROUPED) % GROUP_MAX, 0));
  }

  /// So many values whatever the row holds.
  template <class List>
  static List Fill(const OptionalList<int32_t>& column, int32_t missing) {
    // A column that is absent or too short is filled up with `missing`, and values beyond the size
    // of the list are dropped. For three places and -1, a column of 7 and 8 gives 7, 8, -1.
    List list{};
    size_t i = 0;
    for (auto& value : list) {
      value = column && i < column->size() ? (*column)[i] : missing;
      i++;
    }
    return list;
  }

  static std::shared_ptr<CharacterEntity> Read(const CharacterEntry& row) {
    using Slots = std::array<int32_t, SPECIAL_MOVE_SLOT_NUM>;
    // The growth has to be complete before the entity is made from it. The row's level and limit
    // break counts are written by OnUpdate but not read here; the entity gets the experience
    // values instead.
    CharacterGrowth growth{.rarity = row.rarity, .exp = row.exp, .levelCap = row.levelCap, .limitBreakExp = row.limitBreakExp, .numFans = row.numFans};
    growth.skillFlags = Fill<SkillFlags>(row.skillFlags, 0);
    growth.strengtheningExps = Fill<StrengtheningExps>(row.strengtheningExps, 0);
    growth.specialMoveIDs = Fill<Slots>(row.specialMoveIDs, -1);
    growth.specialMoveLimitBreakExps = Fill<Slots>(row.specialMoveLimitBreakExps, 0);
    growth.specialMoveGrades = Fill<Slots>(row.specialMoveGrades, 0);
    const auto character =
        std::make_shared<CharacterEntity>(static_cast<int32_t>(row.ID()), growth, CharacterEntity::PlayerDataType::Mine);
    // The two columns belong together by position. An ID without a number beside it counts as 0.
    for (size_t i = 0; row.stockIDs && i < row.stockIDs->size(); i++)
      character->AddStock((*row.stockIDs)[i], row.numStocks && i < row.numStocks->size() ? (*row.numStocks)[i] : 0);
    // The link takes the row's side as something it may write to, and this row is const, so the
    // flags go through a copy.
    CharacterEntry copy;
    copy.flags = row.flags;
    Columns(true, false)(copy.flags, character->flags);
    character->favorite = row.favorite;
    character->brandNew = row.brandNew;
    character->createDate = row.createDate;
    character->latestAcquisitionDate = row.latestAcquisitionDate;
    character->provisionalContractEventID = row.provisionalContractEventID;
    character->Store();
    return character;
  }

  bool OnUpdate(StorableDaoTransaction& transaction, Entity& entity) override {
    auto& character = static_cast<CharacterEntity&>(entity);
    bool added = false;
    const auto row = RowOf<CharacterEntry>(TableOf(character.ID()), character.ID(), added);
    if (row == nullptr) return false;
    const Columns link(false, added);
    link.Created(row->createDate, row->createDateText, character.createDate);
    // Nobody forgets what he has learned: something is wrong.
    if (!added && row->rarity == static_cast<int32_t>(character.rarity()) && character.exp() < row->exp)
      HadoopLog::AddBugInvestigate(Define::BugInvestigateType::CharacterLevelDown, 30);
    // The comparison above needs the row's old values, so it must stay ahead of these lines. It
    // only reports: if the row has 500 and the character 450 at the same rarity, 450 is saved all
    // the same. After a change of rarity less experience is not reported.
    row->exp = character.exp();
    row->level = character.level();
    row->limitBreakExp = character.limitBreakExp();
    row->limitBreakCount = character.limitBreakCount();
    row->levelCap = character.levelCap();
    row->rarity = static_cast<int32_t>(character.rarity());
    link(row->numFans, character.numFans);
    link(row->brandNew, character.brandNew);
    link(row->skillFlags, character.skillFlags);
    link(row->flags, character.flags);
    link(row->favorite, character.favorite);
    link(row->latestAcquisitionDate, character.latestAcquisitionDate);
    link(row->provisionalContractEventID, character.provisionalContractEventID);
    link.Now(row->lastUpdateDateText);

    // Each list is replaced by an empty one, or the moves would be appended to those of the last
    // save. All four are then filled in step, so the same position means the same move in each.
    for (auto* list :
         {&row->specialMoveIDs, &row->specialMoveLimitBreakExps, &row->specialMoveLimitBreakCounts, &row->specialMoveGrades})
      list->emplace();
    for (const auto& move : character.specialMoves()) {
      row->specialMoveIDs->push_back(move->ID());
      row->specialMoveLimitBreakExps->push_back(move->limitBreakExp());
      row->specialMoveLimitBreakCounts->push_back(move->limitBreakCount());
      row->specialMoveGrades->push_back(move->grade);
    }
    row->strengtheningExps.emplace();
    for (const int32_t exp : character.GetStrengtheningExps()) row->strengtheningExps->push_back(exp);
    // Only what strengthening has added goes into this column, not the character's whole values.
    // The eight have no names in the row, so their order must stay. Read does not use them; it
    // starts from strengtheningExps.
    CharacterParam gained;
    character.status().CopyToCharacterParamOfFixedCorrection(gained, CharacterStatus::CorrectionType::Strengthening);
    row->strengtheningValues = {gained.GP(), gained.TP(), gained.KP(), gained.SP(), gained.stepPointKick(), gained.stepPointDribble(),
                                gained.stepPointBlock(), gained.stepPointCatch()};
    // Filled in pairs, as Read expects them: the number at a position belongs to the ID at the
    // same position.
    row->stockIDs.emplace();
    row->numStocks.emplace();
    for (const auto& [ID, stock] : character.GetStockDictionary()) {
      row->stockIDs->push_back(ID);
      row->numStocks->push_back(stock->num);
    }
    character.Store();
    transaction.Register(row);
    return true;
  }
};

}  // namespace

// The classes are local to this source, so these functions are the only way to them from outside.
// HasCharacterLeft needs no client, but it does need the player's context.
std::unique_ptr<PlayerDataClient> MakeStageClient() { return std::make_unique<StageClient>(); }
std::unique_ptr<PlayerDataClient> MakeCharacterClient() { return std::make_unique<CharacterClient>(); }
bool HasCharacterLeft(int32_t ID) { return CharacterClient::HasLeft(ID); }

}  // namespace Orvane::Network

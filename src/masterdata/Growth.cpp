/*
 * Turns the growth sheets into records and adds up running totals, so that a lookup for a level,
 * count or step need not sum the rows before it. Levels take two passes over different sheets and
 * a later summing step, in that order. The other tables add up while they read, which makes the
 * order of their rows matter. Whether a total includes its own row differs from table to table.
 */
#include "masterdata/Growth.h"

#include "engine/Wrap.h"

namespace Orvane {

// Replaces the plain read because the totals are no columns. They are running sums over the
// rarities: 10, 5 and 8 in param become 10, 15 and 23 in totalParam.
void GrowthBaseInfo::SetData(Rows& row) {
  row.Read(this);
  CharacterParamInfo total;
  for (size_t rarity = 0; rarity < param.size(); ++rarity) {
    total.Add(param[rarity]);
    totalParam[rarity] = total;
  }
}

// Levels

namespace {
constexpr struct {
  DataType dataType;
  Define::GrowthType growthType;
} GROWTH_SHEETS[] = {
    {DataType::LevelUpParamFWNormalInfo, Define::GrowthType::FWNormal},
    {DataType::LevelUpParamFWDribbleInfo, Define::GrowthType::FWDribble},
    {DataType::LevelUpParamMFNormalInfo, Define::GrowthType::MFNormal},
    {DataType::LevelUpParamMFKickInfo, Define::GrowthType::MFKick},
    {DataType::LevelUpParamMFBlockInfo, Define::GrowthType::MFBlock},
    {DataType::LevelUpParamDFNormalInfo, Define::GrowthType::DFNormal},
    {DataType::LevelUpParamDFDribbleInfo, Define::GrowthType::DFDribble},
    {DataType::LevelUpParamGKNormalInfo, Define::GrowthType::GKNormal},
    {DataType::LevelUpParamFWBlockInfo, Define::GrowthType::FWBlock},
    {DataType::LevelUpParamDFKickInfo, Define::GrowthType::DFKick},
};
constexpr struct {
  DataType dataType;
  // Says into which field the VALUE column of this sheet goes, so one loop can serve the four
  // sheets.
  int32_t CharacterParamInfo::*value;
} PARAM_SHEETS[] = {
    {DataType::LevelUpParamGPInfo, &CharacterParamInfo::GP},
    {DataType::LevelUpParamTPInfo, &CharacterParamInfo::TP},
    {DataType::LevelUpParamKPInfo, &CharacterParamInfo::KP},
    {DataType::LevelUpParamSPInfo, &CharacterParamInfo::SP},
};
// The values serve as indexes into an array of this length and as factors in CellOf, so they have
// to be 0, 1 and 2.
constexpr Define::GrowthSpeed SPEEDS[] = {Define::GrowthSpeed::Early, Define::GrowthSpeed::Normal,
                                          Define::GrowthSpeed::Slow};
constexpr int32_t RARITIES = +Define::Rarity::Num;

/// The columns of one speed lie together, by rarity.
int32_t CellOf(Define::GrowthSpeed speed, int32_t rarity) { return +speed * RARITIES + rarity; }
}  // namespace

// Makes one record for each pair of growth type and speed. The first loop creates the level
// entries and the second merely looks them up, so the loops can't change places.
void LevelUpInfo::Create(RecordMap<LevelUpInfo>& dictionary) {
  dictionary.clear();
  for (const auto& sheet : GROWTH_SHEETS) {
    std::array<LevelUpInfo*, std::size(SPEEDS)> records;
    for (Define::GrowthSpeed speed : SPEEDS) {
      LevelUpInfo* record = records[+speed] = MakeRecord<LevelUpInfo>();
      record->growthType = sheet.growthType;
      record->growthSpeed = speed;
      // Type 3 at speed 2 gets key 32. Keys stay distinct while a speed is below 10, and whoever
      // looks a record up must build the key the same way.
      dictionary.Add(+sheet.growthType * 10 + +speed, record);
    }
    ReadTable(GetSheetName(sheet.dataType), Columns(), [&](Rows& row) {
      const int32_t level = row.Integer("LEVEL");
      for (LevelUpInfo* record : records) {
        LevelUpParamInfo& entry = record->paramInfoDictionary[level];
        entry.level = level;
        for (int32_t rarity = 0; rarity < RARITIES; ++rarity) {
          CharacterParamInfo& param = entry.param.values[rarity];
          // One row holds the values of all three speeds side by side. With eight rarities, speed
          // 1 and rarity 2 lead to cell 1 * 8 + 2 = 10.
          const int32_t cell = CellOf(record->growthSpeed, rarity);
          param.stepPointKick = row.Integer("STEP_POINT_KICK", cell);
          param.stepPointDribble = row.Integer("STEP_POINT_DRIBBLE", cell);
          param.stepPointBlock = row.Integer("STEP_POINT_BLOCK", cell);
          param.stepPointCatch = row.Integer("STEP_POINT_CATCH", cell);
        }
      }
    });
  }
  for (const auto& sheet : PARAM_SHEETS) {
    // These sheets don't know the growth type, so every row is spread over all the records, each
    // taking the cells of its own speed. A level that a record lacks is passed over and no entry
    // is made for it.
    ReadTable(GetSheetName(sheet.dataType), Columns(), [&](Rows& row) {
      const int32_t level = row.Integer("LEVEL");
      for (auto& [key, record] : dictionary)
        if (LevelUpParamInfo* entry = record->paramInfoDictionary.Find(level))
          for (int32_t rarity = 0; rarity < RARITIES; ++rarity)
            entry->param.values[rarity].*sheet.value = row.Integer("VALUE", CellOf(record->growthSpeed, rarity));
    });
  }
}

void LevelUpInfo::SetReference(const RecordMap<LevelUpInfo>& dictionary) {
  for (const auto& [key, record] : dictionary) {
    engine::EnumArray<Define::Rarity, CharacterParamInfo> total;
    const auto levels = static_cast<int32_t>(record->paramInfoDictionary.size());
    for (int32_t level = 0; level < levels; ++level) {
      LevelUpParamInfo* entry = record->paramInfoDictionary.Find(level);
      if (entry == nullptr) continue;
      // Added before the copy below, so a total includes its own level: gains of 2 and 3 give
      // totals of 2 and 5.
      for (int32_t rarity = 0; rarity < RARITIES; ++rarity) total.values[rarity].Add(entry->param.values[rarity]);
      entry->totalParam = total;
    }
  }
}

// Limit breaks

namespace {
constexpr int32_t LIMIT_BREAK_COUNTS = 10;
constexpr struct {
  DataType dataType;
  Define::FieldPosition fieldPosition;
} LIMIT_BREAK_SHEETS[] = {
    {DataType::LimitBreakUpFWInfo, Define::FieldPosition::FW},
    {DataType::LimitBreakUpMFInfo, Define::FieldPosition::MF},
    {DataType::LimitBreakUpDFInfo, Define::FieldPosition::DF},
    {DataType::LimitBreakUpGKInfo, Define::FieldPosition::GK},
};
}  // namespace

void LimitBreakExpTableInfo::Create(RecordList<LimitBreakExpTableInfo>& list,
                                    RecordMap<LimitBreakExpTableInfo>& dictionary) {
  list.clear();
  dictionary.clear();
  engine::EnumArray<Define::Rarity, int32_t> exp;
  ReadTable(GetSheetName(DataType::LimitBreakExpTableInfo), Columns(), [&](Rows& row) {
    // At gives null for a number outside the enum. The write at the end relies on Fail not
    // returning in that case.
    int32_t* value = exp.At(static_cast<Define::Rarity>(row.Integer("RARITY")));
    if (value == nullptr) row.Fail("RARITY", "no such rarity");
    *value = row.Integer("EXP");
  });
  for (int32_t count = 0; count < LIMIT_BREAK_COUNTS; ++count) {
    auto* record = MakeRecord<LimitBreakExpTableInfo>();
    record->count = count;
    // The cost of one more limit break is the same at every count, so the total is a product: 50
    // at count 3 makes 150, and count 0 makes 0.
    record->requiredExp = exp;
    for (int32_t rarity = 0; rarity < RARITIES; ++rarity)
      record->totalExp.values[rarity] = engine::Wrap::Mul(exp.values[rarity], count);
    list.push_back(record);
    dictionary.Add(count, record);
  }
}

void LimitBreakUpInfo::Create(RecordList<LimitBreakUpInfo>& list,
                              engine::OrderedMap<Define::FieldPosition, LimitBreakUpInfo*>& dictionary) {
  list.clear();
  dictionary.clear();
  for (const auto& sheet : LIMIT_BREAK_SHEETS) {
    auto* record = MakeRecord<LimitBreakUpInfo>();
    record->type = sheet.fieldPosition;
    // Declared inside the loop so that the sums of one position don't run on into the next.
    CharacterParamInfo total;
    ReadTable(GetSheetName(sheet.dataType), LimitBreakUpParamInfo::Columns(), [&](Rows& row) {
      LimitBreakUpParamInfo entry;
      row.Read(&entry);
      // Sums in the order of the rows, not of COUNT, so the sheet has to list its counts in
      // ascending order for the totals to fit them.
      total.Add(entry.param);
      entry.totalParam = total;
      if (!record->paramInfoDictionary.Add(entry.count, entry)) row.Fail("COUNT", "another row has the same count");
    });
    list.push_back(record);
    dictionary.Add(record->type, record);
  }
}

// Strengthening, step points and ranges

void StrengtheningExpInfo::Create(RecordList<StrengtheningExpInfo>& list) {
  list.clear();
  ReadTable(GetSheetName(DataType::StrengtheningExpInfo), Columns(), [&](Rows& row) {
    auto* record = MakeRecord<StrengtheningExpInfo>();
    row.Read(record);
    // The total leaves out the record's own requirement. Requirements of 10, 20 and 30 give 10 for
    // the second record and 30 for the third, while the first keeps its initial value.
    if (!list.empty()) {
      record->totalParamExp = list.back()->totalParamExp;
      record->totalParamExp.Add(list.back()->requiredParamExp);
    }
    list.push_back(record);
  });
}

void StepPointInfo::Create(RecordList<StepPointInfo>& list) {
  list.clear();
  ReadTable(GetSheetName(DataType::StepPointInfo), Columns(), [&](Rows& row) {
    auto* record = MakeRecord<StepPointInfo>();
    row.Read(record);
    // Starts from the previous total and then adds this row's own powers, so 5 and 7 give 5 and
    // 12. The push has to come last, because back() must still be the previous record.
    if (!list.empty()) record->totalParam = list.back()->totalParam;
    for (auto power : {&CharacterParamInfo::powerKick, &CharacterParamInfo::powerDribble, &CharacterParamInfo::powerBlock,
                       &CharacterParamInfo::powerCatch})
      record->totalParam.*power = engine::Wrap::Add(record->totalParam.*power, record->param.*power);
    list.push_back(record);
  });
}

RangeInfo* RangeInfo::Create() {
  auto* record = MakeRecord<RangeInfo>();
  Percentages* const tables[] = {&record->arrowPullRangePercentages, &record->ballKeepRangePercentages,
                                 &record->dribbleRangePercentages,   &record->ballThrowRangePercentages,
                                 &record->specialMoveRangesOfShoot,  &record->specialMoveRangesOfDribble,
                                 &record->specialMoveRangesOfBlock,  &record->specialMoveRangesOfKeeper};
  // Entry n names the column for entry n of tables above, so both lists must be extended at the
  // same place.
  constexpr SheetEx::ColumnInfo COLUMNS[] = {"ALLOW_PULL_RANGE_RATE",    "BALL_KEEP_RANGE_RATE",
                                             "DROBBLE_RANGE_RATE",       "BALL_THROW_RANGE_RATE",
                                             "SPECIAL_MOVE_RANGE_SHOOT", "SPESIAL_MOVE_RANGE_DRIBBLE",
                                             "SPECIAL_MOVE_RANGE_BLOCK", "SPECIAL_MOVE_RANGE_KEEPER"};
  // Marks the steps for which the sheet has no row, so that they differ from a real 0 percent.
  for (Percentages* table : tables) table->fill(-1);
  // The number of the row is the step.
  ReadTable(GetSheetName(DataType::RangeInfo), Columns(), [&](Rows& row) {
    // The arrays end at CHARACTER_STEP_MAX - 1, so further rows of a longer sheet are dropped
    // without an error.
    if (row.no >= Define::CHARACTER_STEP_MAX) return;
    for (size_t n = 0; n < std::size(tables); ++n) (*tables[n])[row.no] = row.Integer(COLUMNS[n]);
  });
  return record;
}

}  // namespace Orvane

/*
 * Holds the records for how characters grow: by rarity, level, limit break and strengthening.
 * Column marks bind sheet cells to fields, and CharacterParamInfo is the common shape for gains,
 * so the same sums work on different tables. Types whose records don't match single rows, or which
 * need running totals, bring a Create or SetData of their own. Fields without a column mark get
 * their values from that code.
 */
#pragma once

#include "framework/Color.h"
#include "masterdata/Characters.h"
#include "masterdata/Rewards.h"

namespace Orvane {

/// What sheets and the backend call each `Define::Rarity`.
inline constexpr std::string_view RARITY_NAMES[] = {"E", "D", "C", "B", "A", "S", "SS", "SSS"};

struct GrowthBaseInfo : Table<GrowthBaseInfo> {
  TABLE(43, GrowthBaseInfo, Common2, "growth_base_info", GetGrowthBaseInfo(name))
  void SetData(Rows& row);

  COLUMN(NAME) std::string name;
  // The second argument is the member of CharacterParamInfo that a column fills. Each of the eight
  // columns has seven values, one for each entry of the array.
  COLUMN(GP, GP) COLUMN(TP, TP) COLUMN(KP, KP) COLUMN(SP, SP) COLUMN(STEP_POINT_KICK, stepPointKick)
  COLUMN(STEP_POINT_DRIBBLE, stepPointDribble) COLUMN(STEP_POINT_BLOCK, stepPointBlock)
  COLUMN(STEP_POINT_CATCH, stepPointCatch) std::array<CharacterParamInfo, 7> param;
  std::array<CharacterParamInfo, 7> totalParam;  // what the rarities up to this one add together
};

/// What a level adds, by rarity.
struct LevelUpParamInfo {
  int32_t level = 0;
  engine::EnumArray<Define::Rarity, CharacterParamInfo> param;
  // Filled by LevelUpInfo::SetReference and not by Create, so it is of no use before that call.
  engine::EnumArray<Define::Rarity, CharacterParamInfo> totalParam;
};

/// The growth of one type at one speed. GP, TP, KP and SP depend on the speed alone and come from sheets of their own.
struct LevelUpInfo {
  // The first four sheets have one VALUE for each speed and rarity, and the ten after them the
  // step points. Create needs both groups to complete an entry.
  SHEET(55, LevelUpParamGPInfo, Common, "level_up_param_gp_info")
  SHEET(56, LevelUpParamTPInfo, Common, "level_up_param_tp_info")
  SHEET(57, LevelUpParamKPInfo, Common, "level_up_param_kp_info")
  SHEET(58, LevelUpParamSPInfo, Common, "level_up_param_sp_info")
  SHEET(59, LevelUpParamFWNormalInfo, Common, "level_up_param_fw_normal_info")
  SHEET(60, LevelUpParamFWDribbleInfo, Common, "level_up_param_fw_dribble_info")
  SHEET(61, LevelUpParamMFNormalInfo, Common, "level_up_param_mf_normal_info")
  SHEET(62, LevelUpParamMFKickInfo, Common, "level_up_param_mf_kick_info")
  SHEET(63, LevelUpParamMFBlockInfo, Common, "level_up_param_mf_block_info")
  SHEET(64, LevelUpParamDFNormalInfo, Common, "level_up_param_df_normal_info")
  SHEET(65, LevelUpParamDFDribbleInfo, Common, "level_up_param_df_dribble_info")
  SHEET(66, LevelUpParamGKNormalInfo, Common, "level_up_param_gk_normal_info")
  SHEET(67, LevelUpParamFWBlockInfo, Common, "level_up_param_fw_block_info")
  SHEET(68, LevelUpParamDFKickInfo, Common, "level_up_param_df_kick_info")
  static std::span<const Column> Columns();
  // Bound to no field, because one row feeds several records. Create asks for these columns by
  // name and cell.
  RULE_COLUMNS(LEVEL, VALUE, STEP_POINT_KICK, STEP_POINT_DRIBBLE, STEP_POINT_BLOCK, STEP_POINT_CATCH)
  static void Create(RecordMap<LevelUpInfo>& dictionary);
  // Has to run after Create, whose level entries it adds up. It changes the records although the
  // dictionary is const, as the map holds pointers.
  static void SetReference(const RecordMap<LevelUpInfo>& dictionary);

  Define::GrowthType growthType{};
  Define::GrowthSpeed growthSpeed{};
  // Keeps the entries themselves and not pointers, so they live as long as this record.
  engine::OrderedMap<int32_t, LevelUpParamInfo> paramInfoDictionary;  // by level
};

struct ExpTableInfo : Table<ExpTableInfo> {
  TABLE(54, ExpTableInfo, Common2, "exp_table_info", GetExpTableInfo(level), GetExpTableInfoList)

  COLUMN(LEVEL) int32_t level = 0;
  COLUMN(REQUIRED_EXP) std::array<int32_t, 8> requiredExp{};  // by rarity
  // Comes from the sheet, unlike the totals of the other records here, which are computed. A
  // change to requiredExp doesn't carry over to it.
  COLUMN(TOTAL_EXP) std::array<int32_t, 8> totaldExp{};
};

/// Experience for one limit break more, by rarity. Every record is made of the whole sheet.
struct LimitBreakExpTableInfo {
  TABLE(69, LimitBreakExpTableInfo, Common2, "limit_break_exp_table_info", GetLimitBreakExpTableInfo[count],
        GetLimitBreakExpTableInfoList)
  RULE_COLUMNS(RARITY, EXP)
  static void Create(RecordList<LimitBreakExpTableInfo>& list, RecordMap<LimitBreakExpTableInfo>& dictionary);
  // The same number under which Create adds the record to the dictionary.
  int32_t Key() const { return count; }

  int32_t count = 0;
  // Equal in all the records, as each gets a copy of the whole sheet. Only totalExp grows with the
  // count.
  engine::EnumArray<Define::Rarity, int32_t> requiredExp;
  engine::EnumArray<Define::Rarity, int32_t> totalExp;
};

struct LimitBreakUpParamInfo {
  SHEET(70, LimitBreakUpFWInfo, Common, "limit_break_up_fw_info")
  SHEET(71, LimitBreakUpMFInfo, Common, "limit_break_up_mf_info")
  SHEET(72, LimitBreakUpDFInfo, Common, "limit_break_up_df_info")
  SHEET(73, LimitBreakUpGKInfo, Common, "limit_break_up_gk_info")
  static std::span<const Column> Columns();

  COLUMN(COUNT) int32_t count = 0;
  COLUMN(GP, GP) COLUMN(TP, TP) COLUMN(KP, KP) COLUMN(SP, SP) COLUMN(STEP_POINT_KICK, stepPointKick)
  COLUMN(STEP_POINT_DRIBBLE, stepPointDribble) COLUMN(STEP_POINT_BLOCK, stepPointBlock)
  COLUMN(STEP_POINT_CATCH, stepPointCatch) CharacterParamInfo param;
  // No column: LimitBreakUpInfo::Create sums the rows up to and including this one.
  CharacterParamInfo totalParam;
};

struct LimitBreakUpInfo {
  static void Create(RecordList<LimitBreakUpInfo>& list,
                     engine::OrderedMap<Define::FieldPosition, LimitBreakUpInfo*>& dictionary);
  Define::FieldPosition Key() const { return type; }

  Define::FieldPosition type{};
  // A count that occurs twice in a sheet makes the load fail, so no row replaces another
  // unnoticed.
  engine::OrderedMap<int32_t, LimitBreakUpParamInfo> paramInfoDictionary;  // by count
};

/// One step by which a character's highest level can be raised.
struct LevelCapInfo {
  int32_t conditionLevel = 0;
  int32_t releaseLevel = 0;
  // Filled from LEVEL_CAP_CONSUME_POINT of the rarity sheet, so a "point" in that column is money
  // here.
  int32_t money = 0;
  int32_t itemID = 0;
  int32_t itemNum = 0;
};

struct RarityInfo : Table<RarityInfo> {
  TABLE(44, RarityInfo, Common2, "rarity_info", GetRarityInfo(rarity), GetRarityInfoList)
  static constexpr int LIMIT_BREAK_MAX_REWARD_NUM = 2;
  using LimitBreakMaxConvertItem = DataInfo::Item;

  static void SetReference(const RecordList<RarityInfo>&) {}

  COLUMN(RARITY) Define::Rarity rarity{};
  // Place n of the five columns makes up step n, and each rarity has three steps.
  COLUMN(CONDITION_LEVEL, conditionLevel) COLUMN(RELEASE_LEVEL, releaseLevel) COLUMN(LEVEL_CAP_CONSUME_POINT, money)
  COLUMN(LEVEL_CAP_CONSUME_ITEM_ID, itemID) COLUMN(LEVEL_CAP_CONSUME_ITEM_NUM, itemNum)
  std::array<LevelCapInfo, 3> levelCapInfos;
  // CharacterParamInfo serves as a set of limits here, one for each parameter, and not as a gain.
  COLUMN(GP, GP) COLUMN(TP, TP) COLUMN(KP, KP) COLUMN(SP, SP) COLUMN(STEP_POINT_KICK, stepPointKick)
  COLUMN(STEP_POINT_DRIBBLE, stepPointDribble) COLUMN(STEP_POINT_BLOCK, stepPointBlock)
  COLUMN(STEP_POINT_CATCH, stepPointCatch) CharacterParamInfo numLimitStrengthenings;
  COLUMN(EVOLUTION_CONSUME_POINT) int32_t evolutionMoney = 0;
  COLUMN(SPECIAL_MOVE_SLOT_NUM) int32_t numSpecialMoveSlot = 0;
  COLUMN(LIMIT_BREAK_MAX_REWAR_ID, ID) COLUMN(LIMIT_BREAK_MAX_REWAR_NUM, num)
  std::array<LimitBreakMaxConvertItem, LIMIT_BREAK_MAX_REWARD_NUM> limitBreakMaxConvertItems;
  COLUMN(EFFECT_TYPE) Define::RarityEffectType raityEffectType{};
  COLUMN(BASE_FILE_NAME) std::string pedestalFileName;
  COLUMN(MAIN_COLOR) Color pedestalMainColor = Color::white();
  // COLOR_R to COLOR_A are four whole colours, not the channels of one. Each stays white when
  // nothing is read into it.
  COLUMN(COLOR_R) Color pedestalEditColor0 = Color::white();
  COLUMN(COLOR_G) Color pedestalEditColor1 = Color::white();
  COLUMN(COLOR_B) Color pedestalEditColor2 = Color::white();
  COLUMN(COLOR_A) Color pedestalEditColor3 = Color::white();
  COLUMN(UV_OFFSET) float pedestalUVOffset = 0;
};

/// Experience that strengthening a step point takes from one count to the next.
struct StrengtheningExpInfo {
  TABLE(49, StrengtheningExpInfo, Common2, "strengthening_exp_info", GetStrengtheningExpInfo(count),
        GetStrengtheningExpInfoList)
  static void Create(RecordList<StrengtheningExpInfo>& list);

  COLUMN(COUNT) int32_t count = 0;
  // The amounts are experience, though they sit in the step point fields. The columns KICK to
  // CATCH have the same names in StepPointInfo, where they go to the power fields instead.
  COLUMN(KICK, stepPointKick) COLUMN(DRIBBLE, stepPointDribble) COLUMN(BLOCK, stepPointBlock)
  COLUMN(CATCH, stepPointCatch) CharacterParamInfo requiredParamExp;
  // Leaves out requiredParamExp of this record, which is still to be paid to get to the next
  // count.
  CharacterParamInfo totalParamExp;  // up to this count
};

/// The power that a step point adds.
struct StepPointInfo {
  TABLE(48, StepPointInfo, Common2, "step_point", GetStepPointInfo(step))
  static void Create(RecordList<StepPointInfo>& list);

  COLUMN(STEP_POINT) int32_t step = 0;
  // Only these four powers are read and summed, so the other fields of param and totalParam carry
  // no meaning here.
  COLUMN(KICK, powerKick) COLUMN(DRIBBLE, powerDribble) COLUMN(BLOCK, powerBlock) COLUMN(CATCH, powerCatch)
  CharacterParamInfo param;
  CharacterParamInfo totalParam;  // this step included
};

/// Reach on the pitch in percent, by step value: one record made of the whole sheet.
struct RangeInfo {
  SHEET(224, RangeInfo, Common, "range_info")
  static std::span<const Column> Columns();
  // RangeInfo::Create asks for the range columns by these very spellings. A letter changed on one
  // side alone would part the two.
  RULE_COLUMNS(STEP_POINT, ALLOW_PULL_RANGE_RATE, BALL_KEEP_RANGE_RATE, DROBBLE_RANGE_RATE, BALL_THROW_RANGE_RATE)
  RULE_COLUMNS(SPECIAL_MOVE_RANGE_SHOOT, SPESIAL_MOVE_RANGE_DRIBBLE, SPECIAL_MOVE_RANGE_BLOCK)
  RULE_COLUMNS(SPECIAL_MOVE_RANGE_KEEPER)
  using Percentages = std::array<int32_t, Define::CHARACTER_STEP_MAX>;

  static RangeInfo* Create();

  // The index is the number of the row, not the value in STEP_POINT. The arrays have no initial
  // value of their own; Create fills them with -1 before it reads.
  Percentages arrowPullRangePercentages;
  Percentages ballKeepRangePercentages;
  Percentages dribbleRangePercentages;
  Percentages ballThrowRangePercentages;
  Percentages specialMoveRangesOfShoot;
  Percentages specialMoveRangesOfDribble;
  Percentages specialMoveRangesOfBlock;
  Percentages specialMoveRangesOfKeeper;
};

}  // namespace Orvane

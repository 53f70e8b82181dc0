/*
 * Declares the records of power-up boards: a board has gears, a gear has holes for characters and
 * names an effect, and lines join holes of different gears. The sheets refer to each other by ID.
 * After loading, gears have to be linked to effects and boards to gears before the pointers are of
 * use. The board's period can be moved separately, without touching its gears.
 */
#pragma once

#include "masterdata/Record.h"

namespace Orvane {

struct PowerUpBoardEffectInfo : Table<PowerUpBoardEffectInfo> {
  TABLE(248, PowerUpBoardEffectInfo, Common2, "powerup_board_effect_info", GetPowerUpBoardEffectInfo(ID))
  static constexpr int EFFECT_NUM = 2;

  struct Effect {
    static constexpr int ARGUMENT_NUM = 2;
    Define::PowerUpBoardEffectType type{};
    std::array<int32_t, ARGUMENT_NUM> arguments{};
  };


  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(ACTIVATE_CONDITION) Define::PowerUpBoardEffectActivateCondition activateCondition{};
  COLUMN(ACTIVATE_CONDITION_ARGUMENT) int32_t activateConditionArgument = 0;
  // Each effect takes one type and two arguments, so a row has two EFFECT_TYPE and four
  // EFFECT_ARGUMENT values.
  COLUMN(EFFECT_TYPE, type) COLUMN(EFFECT_ARGUMENT, arguments) std::array<Effect, EFFECT_NUM> effects;
};

/// One of the four wheels of a board, with five holes for characters.
struct PowerUpBoardGearInfo : Table<PowerUpBoardGearInfo> {
  TABLE(247, PowerUpBoardGearInfo, Common2, "powerup_board_gear_info")
  static constexpr int HOLE_NUM = 5;
  using EffectValue = engine::EnumArray<Define::Rarity, int32_t>;

  /// Who fits in.
  struct Hole {
    Define::CharacterFeatureType characterFeatureType{};
    int32_t characterFeatureArgument = 0;
  };

  static void SetReference(const RecordList<PowerUpBoardGearInfo>& list);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(BOARD_ID) int32_t boardID = 0;
  COLUMN(GEAR_NO) int32_t gearNo = 0;
  COLUMN(EFFECT_ID) int32_t effectID = 0;
  // The size 2 has to agree with EFFECT_NUM: one set of values for each effect of the linked
  // record, and within it one value for each rarity.
  COLUMN(EFFECT_PARAM) std::array<EffectValue, 2> effectValues;
  COLUMN(LINK_EFFECT_PARAM) std::array<EffectValue, 2> linkEffectValues;
  COLUMN(CHARACTER_FEATURE_TYPE, characterFeatureType) COLUMN(CHARACTER_FEATURE_ARGUMENT, characterFeatureArgument)
  std::array<Hole, HOLE_NUM> holes;
  // Null until SetReference has run, and the gear does not own it.
  const PowerUpBoardEffectInfo* effectInfo = nullptr;
};

struct PowerUpBoardInfo : Period, Table<PowerUpBoardInfo> {
  TABLE(246, PowerUpBoardInfo, Common2, "powerup_board_info", GetPowerUpBoardInfo(ID))
  static constexpr int GEAR_NUM = 4;
  static constexpr int LINE_NUM = 4;

  /// Joins holes of two gears when both characters fit it.
  struct Line {
    static constexpr int CONNECT_NUM = 2;
    // Read in pairs: gearIDs[0] with holeNos[0] is one end of the line, gearIDs[1] with holeNos[1]
    // the other. The gears are given by ID, so ToGearNo is needed to get their places on the
    // board.
    std::array<int32_t, CONNECT_NUM> gearIDs{};
    std::array<int32_t, CONNECT_NUM> holeNos{};
    Define::CharacterFeatureType characterFeatureType{};
    int32_t characterFeatureArgument = 0;
  };
  struct ReleaseCondition {
    int32_t boardID = 0;  // -1: open from the start
    int32_t gearID = 0;
    Define::Rarity characterRarity{};
    int32_t numCharacterPuts = 0;
  };

  static void SetReference(const RecordList<PowerUpBoardInfo>& list);
  // Moves boards only; gears and effects have no period of their own.
  static void SetEventTime(const RecordList<PowerUpBoardInfo>& list) {
    OverridePeriods(list, Define::PeriodType::PowerUpBoard);
  }
  /// The place of a gear on the board, -1 for a gear of another one.
  int32_t ToGearNo(int32_t gearID) const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(POWERUP_BOARD_NAME) std::string name;
  COLUMN(RELEASE_CONDITION_BOARD_ID, boardID) COLUMN(RELEASE_CONDITION_GEAR_ID, gearID)
  COLUMN(RELEASE_CONDITION_CHARACTER_RANK, characterRarity)
  COLUMN(RELEASE_CONDITION_CHARACTER_PUT_NUM, numCharacterPuts) ReleaseCondition releaseCondition;
  // Four lines with two ends each take eight GEAR_ID and eight HOLE_NO values from a row, but only
  // four feature types and arguments.
  COLUMN(GEAR_ID, gearIDs) COLUMN(HOLE_NO, holeNos) COLUMN(CHARACTER_FEATURE_TYPE, characterFeatureType)
  COLUMN(CHARACTER_FEATURE_ARGUMENT, characterFeatureArgument) std::array<Line, LINE_NUM> lines;
  COLUMN(FIELD_OF_VIEW_DEFAULT) float fieldOfView = 0;
  COLUMN(FIELD_OF_VIEW_MIN) float filedOfViewMin = 0;
  COLUMN(FIELD_OF_VIEW_MAX) float filedOfViewMax = 0;
  // Indexed by gearNo, not by gear ID. An entry is null before linking, so readers have to test
  // it.
  std::array<const PowerUpBoardGearInfo*, GEAR_NUM> gearInfos{};
};

/// The picture that marks a hole.
struct PowerUpBoardIconInfo : Table<PowerUpBoardIconInfo> {
  TABLE(249, PowerUpBoardIconInfo, Common2, "powerup_board_icon_info", GetPowerUpBoardIconInfoList)

  COLUMN(CHARACTER_FEATURE_TYPE) Define::CharacterFeatureType characterFeatureType{};
  // Type and argument form the same pair as in a gear's Hole, and both have to agree for the icon
  // to fit.
  COLUMN(CHARACTER_FEATURE_ARGUMENT) int32_t characterFeatureArgument = 0;
  COLUMN(ICON_NAME) std::string iconName;
};

}  // namespace Orvane

#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/Enum.h"
#include "engine/OrderedMap.h"

namespace Orvane {

struct Column;

template <class T>
using RecordList = std::vector<T*>;
/// Records by their key, in the order of the rows.
template <class T>
using RecordMap = engine::OrderedMap<int32_t, T*>;

/// Every table, by the number that its mark gives it.
enum class DataType : int32_t {
#define DATA_TYPE(name, group, file, Record) name,
#include "masterdata/DataTypes.inc"
#undef DATA_TYPE
};

/// Tables that are loaded together.
enum class DataGroup : int32_t {
  None = -1, Important, Common,
  Common2,  // the second pass over the files of Common
  Team00, Team10, Team20, TeamTest, TeamTutorial, TeamPickup, TeamEventNoDifficulty, TeamDayOfWeek, TeamMulti,
  TeamRanking, TeamRankingBoss, TeamTrainingGround, TeamStrongEnemy, EventMission, ProvisionalMission, ShopItem,
  LeagueSupportReward, Num
};

enum class DataItemType : int32_t {
  EvolutionMaterial, StrengtheningMaterial, GachaTicket, BoostItem, Ranking, Trophy, OtherItem, Num
};

enum class DataMissionType : int32_t {
  Normal, NormalCharacterLevel, NormalCharacterRarity, NormalCharacterBook, Daily, BeginnersGuide, Event, EventCard,
  Provisional, Num
};

// Kinds of records that other headers name.
enum class CharacterInfoType : int32_t { None = -1, Base, Definition, Fixation };
enum class CoachInfoType : int32_t { None = -1, Base, Fixation };
enum class ManagerInfoType : int32_t { None = -1, Base, Fixation };
enum class SoundCueType : int32_t { BGM, CommonSE, SpecialMoveSE, TacticsSE, Jingle, Voice, Num };
enum class TipsType : int32_t { Normal, Proverb, Victory, WorldView };
enum class StageCategory : int32_t {
  None = -1, Normal, Tutorial, Training, Stadium, Pickup, Ranking, RankingBoss, DayOfWeek, Friend, TrainingGround,
  StrongEnemy, EventNoDifficulty, Num
};

/// Short texts by number. The file may hold other lists too.
enum class DataListType : int32_t {
  Attribute = 0, FieldPosition = 1, Rarity = 2, GrowthType = 6, CharacterParameterType = 7, Sex = 10, Series = 14,
  GimmickSkill = 20, SpecialMoveType = 30, FormMatchType = 36, SchoolYear = 64, CharacterSizeType = 75, MainSeries = 82,
  EquipmentType = 88, CharacterFeatureType = 96, CharacterBodyType, HairStyle, HairColor, Uniform, SkinColor, EyeColor,
  Accessory, DifficultyLevel = 107, BodyHeight = 125, BodyShape
};

inline constexpr std::string_view REPLACE_LABEL_SERIES_NAME = "{series_name}";
inline constexpr std::string_view REPLACE_LABEL_RANKING_ID = "{ranking_id}";
inline constexpr std::string_view REPLACE_LABEL_SHOP_ID = "{shop_id}";
inline constexpr std::string_view REPLACE_LABEL_ENEMY_ID = "{enemy_id}";

/// What stands for "{series_name}", in the order in which the sheets of a table follow each other.
inline constexpr std::array<std::string_view, 10> SERIES_NAMES = {
    "varo_1", "varo_2", "varo_3", "selik_1", "selik_2", "selik_3", "drovan_1", "drovan_2", "drovan_3", "other"};

/// The columns that the table's file may have.
std::span<const Column> GetColumns(DataType dataType);
/// The file that holds the table, with its placeholders; empty for a table that no group loads.
std::string_view GetSheetName(DataType dataType);
/// The table that a file belongs to, or nothing.
std::optional<DataType> FindDataType(std::string_view sheetName);
/// In the order of their numbers.
std::vector<DataType> GetDataTypes(DataGroup group);

}  // namespace Orvane

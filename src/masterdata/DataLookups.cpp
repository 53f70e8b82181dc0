/*
 * Answers look-ups on the loaded tables: a whole table, a record by its key, one table out of a
 * family, or a record whose ID tells which table to search. The getters go through `tables()` and
 * hand out references and pointers to what is stored there, so their results share the life of the
 * tables. A search that finds nothing gives null, or -1 in the case of `GetScoreAttackID`. The
 * small helpers `AtLevel` and `FindIn` pass null along, which lets a choice of table and a search
 * in it be written as one expression.
 */
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"

/// Look-ups of records that share a sheet, or have several. All others are made of the marks in the records' headers.
namespace Orvane {

// Whole tables

#define ALL(Getter, field) \
  auto Data::Getter()->const decltype(DataTables::field)& { return tables().field; }
// The return type is taken from the field by `decltype`, so a getter follows when the type of its
// table changes, whether that is a list or a dictionary. The name does not settle which it is:
// `GetStatusConditionInfoList` returns a dictionary. What comes back is the table itself and not a
// copy.
ALL(GetEventNoDifficultyStageInfoList, f_eventNoDifficultyStageInfoList)
ALL(GetTutorialStageInfoList, f_tutorialStageInfoList)
ALL(GetRankingBossStageInfoList, f_rankingBossStageInfoList)
ALL(GetScoreAttackInfoList, f_scoreAttackInfoList)
ALL(GetFixedCharacterDifficultyParamInfoList, f_fixedCharacterDifficultyParamInfoList)
ALL(GetFixedCharacterRankingBossParamInfoList, f_fixedCharacterRankingBossParamInfoList)
ALL(GetEquipmentInfoList, f_equipmentInfoList)
ALL(GetSecretBookInfoList, f_secretBookInfoList)
ALL(GetItemInfoList, f_itemInfoList)
ALL(GetTipsInfoList, f_tipsNormalInfoList)
ALL(GetTacticsPositionInfoList, f_tacticsPositionInfoList)
ALL(GetFormationPositionInfoList, f_formationPositionInfoList)
ALL(GetStageGimmickPositionInfoList, f_stageGimmickPositionInfoList)
ALL(GetTutorialPositionInfoList, f_tutorialPositionInfoList)
ALL(GetTrainingPositionInfoList, f_trainingPositionInfoList)
ALL(GetStatusConditionInfoList, f_statusConditionInfoDictionary)
ALL(GetHomeCharacterInfoDictionary, f_homeCharacterInfoDictionary)
ALL(GetEventInfoDictionary, f_eventInfoDictionary)
ALL(GetEventDateTimeInfoDictionary, f_eventDateTimeInfoDictionary)
#undef ALL

// Records by their key

#define BY_KEY(Record, Getter, Key, field) \
  Record* Data::Getter(Key key) { return records::Find(tables().field, key); }
BY_KEY(ItemInfo, GetItemInfo, int32_t, f_itemInfoDictionary)
BY_KEY(AreaInfo, GetAreaInfo, int32_t, f_areaInfoDictionary)
BY_KEY(const CharacterFeatureInfo, GetCharacterFeatureInfo, int32_t, f_characterFeatureInfoDictionary)
BY_KEY(const LimitBreakUpInfo, GetLimitBreakUpInfo, Define::FieldPosition, f_limitBreakUpInfoDictionary)
BY_KEY(const ScoreAttackInfo, GetScoreAttackInfo, int32_t, f_scoreAttackInfoDictionary)
BY_KEY(GachaInfo, GetGachaInfo, int32_t, f_gachaInfoDictionary)
BY_KEY(const GachaEffectInfo, GetGachaEffectInfo, int32_t, f_gachaEffectInfoListDictionary)
BY_KEY(EquipmentInfo, GetEquipmentInfo, int32_t, f_equipmentInfoDictionary)
BY_KEY(SecretBookInfo, GetSecretBookInfo, int32_t, f_secretBookInfoDictionary)
BY_KEY(const StickerInfo, GetStickerInfo, int32_t, f_stickerInfoDictionary)
BY_KEY(const TacticsPositionInfo, GetTacticsPositionInfo, int32_t, f_tacticsPositionInfoList)
BY_KEY(const FormationPositionInfo, GetFormationPositionInfo, int32_t, f_formationPositionInfoList)
BY_KEY(StageGimmickPositionInfo, GetStageGimmickPositionInfo, int32_t, f_stageGimmickPositionInfoList)
BY_KEY(TutorialPositionInfo, GetTutorialPositionInfo, int32_t, f_tutorialPositionInfoList)
BY_KEY(TrainingPositionInfo, GetTrainingPositionInfo, int32_t, f_trainingPositionInfoList)
#undef BY_KEY

const FixedCharacterDifficultyParamInfo* Data::GetFixedCharacterDifficultyParamInfo(Define::DifficultyLevel difficultyLevel) {
  // One record type serves two tables with different keys, so the member to compare is named: the
  // difficulty here, the boss's level in the look-up below.
  return records::Find(tables().f_fixedCharacterDifficultyParamInfoList, difficultyLevel,
                       &FixedCharacterDifficultyParamInfo::difficultyLevel);
}
const FixedCharacterDifficultyParamInfo* Data::GetFixedCharacterRankingBossParamInfo(int32_t bossLevel) {
  return records::Find(tables().f_fixedCharacterRankingBossParamInfoList, bossLevel,
                       &FixedCharacterDifficultyParamInfo::bossLevel);
}
const FineSaveProbabilityInfo* Data::GetFineSaveProbabilityInfo(int32_t diffPower) {
  // Both bounds belong to the range, and the first row that fits is taken. With rows for 0 to 10
  // and 10 to 20, a difference of 10 gets the first. A value in a gap between rows gives null.
  return First(tables().f_fineSaveProbabilityInfoList,
               [&](const auto& record) { return record.powerMin <= diffPower && diffPower <= record.powerMax; });
}
const PowerUpBoardGearInfo* Data::GetPowerUpBoardGearInfo(int32_t powerUpBoardID, int32_t gearNo) {
  // Board and gear have to match together, as the gear number alone does not name a record.
  return First(tables().f_powerUpBoardGearInfoList,
               [&](const auto& record) { return record.boardID == powerUpBoardID && record.gearNo == gearNo; });
}
const PowerUpBoardIconInfo* Data::GetPowerUpBoardIconInfo(Define::CharacterFeatureType characterFeatureType,
                                                    int32_t characterFeatureArgument) {
  // The argument is compared exactly. There is no row that stands for any argument, unlike in
  // `GetSpecialMoveSuccessProbabilityInfo`.
  return First(tables().f_powerUpBoardIconInfoList, [&](const auto& record) {
    return record.characterFeatureType == characterFeatureType &&
           record.characterFeatureArgument == characterFeatureArgument;
  });
}

// One table or record of a family

namespace {
/// Null outside the levels, and for one that has no sheet.
template <class T>
T* AtLevel(std::array<T, 3>& levels, Define::DifficultyLevel level) {
  // The cast turns a negative level into a very large index, so the one comparison below rejects
  // it together with levels above 2.
  const auto index = static_cast<size_t>(+level);
  return index < levels.size() ? &levels[index] : nullptr;
}
// Chosen for arrays of optionals because it is the more specialised of the two. It looks inside
// the optional, so callers get a pointer to the table in both cases and need not know which levels
// may lack one.
template <class T>
T* AtLevel(std::array<std::optional<T>, 3>& levels, Define::DifficultyLevel level) {
  const auto index = static_cast<size_t>(+level);
  return index < levels.size() && levels[index] ? &*levels[index] : nullptr;
}
// Accepts the null that `AtLevel` or a `Find` gives for a missing table, so callers can nest the
// two without a check in between.
template <class Map>
auto FindIn(Map* map, int32_t key) {
  return map != nullptr ? records::Find(*map, key) : nullptr;
}
}  // namespace

// `list` is an expression that is pasted into the body of the getter, where `key` is the name of
// its parameter. That is why the uses below write `key` without declaring it. The expression must
// yield a pointer, which is null when the family has no table for the key.
#define ONE_OF(Record, Getter, Key, list) \
  const RecordList<Record>* Data::Getter(Key key) { return list; }
ONE_OF(StageInfo, GetNormalStageInfoList, Define::DifficultyLevel, AtLevel(tables().f_normalStageInfoLists, key))
ONE_OF(StageInfo, GetPickupStageInfoList, Define::DifficultyLevel, AtLevel(tables().f_pickupStageInfoLists, key))
ONE_OF(TeamInfo, GetTeamInfoList, Define::DifficultyLevel, AtLevel(tables().f_teamInfoList, key))
ONE_OF(GachaEffectInfo, GetGachaEffectInfoList, Define::GachaDrawCount, tables().f_gachaEffectInfoLists.At(key))
ONE_OF(SoundCueInfo, GetSoundCueInfoList, SoundCueType, tables().f_soundCueInfoLists.At(key))
ONE_OF(AreaInfo, GetDayOfWeekAreaInfoList, Define::DayOfWeek, tables().f_dayOfWeekAreaInfoDictionary.Find(key))
ONE_OF(StickerInfo, GetStickerInfoList, Define::StickerType, tables().f_stickerInfoListDictionary.Find(key))
ONE_OF(ShopItemInfo, GetShopItemInfoList, int32_t, tables().f_shopItemInfoList.Find(key))
#undef ONE_OF

#define ITEMS(Type) \
  const RecordList<ItemInfo>* Data::Get##Type##InfoList() { return &tables().f_itemInfoLists[ItemType::Type]; }
ITEMS(EvolutionMaterial)
ITEMS(StrengtheningMaterial)
ITEMS(GachaTicket)
ITEMS(BoostItem)
ITEMS(OtherItem)
#undef ITEMS

const RecordList<MissionInfo>* Data::GetEventCardMissionInfoList() {
  // The address of a slot is never null, so a caller sees an empty list when there are no such
  // missions.
  return &tables().f_missionInfoLists[MissionType::EventCard];
}
MissionInfo* Data::GetMissionInfo(MissionType missionType, int32_t missionID) {
  // Searches the missions of one type. The overload that takes an ID alone goes through all types.
  const auto* missions = tables().f_missionInfoLists.At(missionType);
  return missions != nullptr ? records::Find(*missions, missionID) : nullptr;
}
const SoundCueInfo* Data::GetSoundCueInfo(SoundCueType soundType, int32_t cueID) {
  const auto* cues = tables().f_soundCueInfoLists.At(soundType);
  // The member is named so that the search compares the cue's own number.
  return cues != nullptr ? records::Find(*cues, cueID, &SoundCueInfo::cueID) : nullptr;
}
TeamInfo* Data::GetTeamInfo(int32_t teamID, Define::DifficultyLevel difficultyLevel) {
  // Teams are kept per difficulty, so the same team ID can lead to a different record at each
  // level. A level without teams gives null, not the team of another level.
  return FindIn(AtLevel(tables().f_teamInfoDictionary, difficultyLevel), teamID);
}
ShopItemInfo* Data::GetShopItemInfo(int32_t shopID, int32_t shopItemID) {
  // Items are stored by shop first and by item second. A shop with no entry, such as one whose
  // items have not been loaded yet, gives null just like an unknown item.
  return FindIn(tables().f_shopItemInfoDictionary.Find(shopID), shopItemID);
}
int32_t Data::GetScoreAttackID(int32_t rankingID) {
  // The dictionary holds plain numbers, so `Find` points at the stored ID and null is the sign
  // that the ranking has no score attack. Callers have to test for -1.
  const int32_t* ID = tables().f_scoreAttackConvertRankingIDDictionary.Find(rankingID);
  return ID != nullptr ? *ID : -1;
}
StageInfo* Data::GetRankingBossStageInfo() { return tables().f_rankingBossStageInfo; }
const BelongingsInfo* Data::GetBelongingsInfo() { return tables().f_belongingsInfo; }
const RangeInfo* Data::GetRangeInfo() { return tables().f_rangeInfo; }
// No table stands behind this getter and the next: the list is empty and the look-up gives null
// for any ID.
RecordList<MonetizeInfo> Data::GetMonetizeInfoList() { return {}; }
MonetizeInfo* Data::GetMonetizeInfo(int32_t) { return nullptr; }

// Stages and characters, whose ID tells where they stand

StageInfo* Data::GetStageInfo(int32_t stageID, Define::DifficultyLevel difficultyLevel) {
  DataTables& t = tables();
  // The category that is derived from the ID selects the table. The difficulty matters for normal
  // and pickup stages alone and is ignored by the other cases, so a caller that knows its stage to
  // be of another kind may pass any level. An ID without a known category gives null.
  switch (StageInfo::GetCategory(stageID)) {
    case StageCategory::Normal: return FindIn(AtLevel(t.f_normalStageInfoDictionaries, difficultyLevel), stageID);
    case StageCategory::Pickup: return FindIn(AtLevel(t.f_pickupStageInfoDictionaries, difficultyLevel), stageID);
    case StageCategory::Tutorial: return records::Find(t.f_tutorialStageInfoList, stageID);
    case StageCategory::Stadium:
    // Both kinds were read into one dictionary by `ReadCommon`, so they share this search.
    case StageCategory::Friend: return records::Find(t.f_multiStageInfoDictionary, stageID);
    case StageCategory::Ranking: return records::Find(t.f_rankingStageInfoDictionary, stageID);
    case StageCategory::RankingBoss: return records::Find(t.f_rankingBossStageInfoList, stageID);
    case StageCategory::DayOfWeek: return records::Find(t.f_dayOfWeekStageInfoDictionary, stageID);
    case StageCategory::TrainingGround: return records::Find(t.f_trainingGroundStageInfoList, stageID);
    case StageCategory::StrongEnemy: return records::Find(t.f_strongEnemyStageInfoList, stageID);
    case StageCategory::EventNoDifficulty: return records::Find(t.f_eventNoDifficultyStageInfoList, stageID);
    default: return nullptr;
  }
}

StageSettingInfo* Data::GetStageSettingInfo(int32_t stageID, Define::DifficultyLevel difficultyLevel) {
  DataTables& t = tables();
  const StageCategory category = StageInfo::GetCategory(stageID);
  // Has fewer cases than `GetStageInfo`, since the settings of the remaining categories lie in one
  // family that is indexed by category.
  switch (category) {
    case StageCategory::RankingBoss: return records::Find(t.f_rankingBossStageSettingDictionary, stageID);
    case StageCategory::Normal:
      return FindIn(AtLevel(t.f_normalStageSettingInfoDictionaries, difficultyLevel), stageID);
    case StageCategory::Pickup:
      return FindIn(AtLevel(t.f_pickupStageSettingInfoDictionaries, difficultyLevel), stageID);
    // A category without a slot makes `At` return null, which `FindIn` passes on.
    default: return FindIn(t.f_stageSettingInfoDictionaries.At(category), stageID);
  }
}

CharacterInfo* Data::GetCharacterInfo(int32_t characterID, CharacterInfoType type,
                                      Define::DifficultyLevel difficultyLevel) {
  using enum CharacterInfoType;
  // Without a type, the leading digits of the ID decide: 130'000'045 divided by 10'000'000 is 13,
  // a fixed character. Any other leading number stays `None` and ends in null. A type that the
  // caller names is used as it is and not compared with the ID.
  if (type == None) {
    const int32_t kind = characterID / 10'000'000;
    type = kind == 10 ? Definition : kind == 13 ? Fixation : kind == 49 ? Base : None;
  }
  DataTables& t = tables();
  switch (type) {
    case Base: return records::Find(t.f_characterBaseInfoDictionary, characterID);
    case Definition: return records::Find(t.f_characterInfoDictionary, characterID);
    case Fixation:
      // Fixed characters are stored once in common and once per difficulty. `None` asks for the
      // common dictionary; a given level searches its own and does not fall back to the common
      // one.
      if (difficultyLevel == Define::DifficultyLevel::None) return records::Find(t.f_fixedCharacterInfoDictionary, characterID);
      return FindIn(AtLevel(t.f_fixedCharacterInfoDictionaries, difficultyLevel), characterID);
    default: return nullptr;
  }
}

const RecordList<CharacterInfo>* Data::GetCharacterInfoList(CharacterInfoType type, Define::DifficultyLevel difficultyLevel) {
  DataTables& t = tables();
  // There is no ID to derive a type from, so `None` gives null here, while `GetCharacterInfo`
  // would work it out.
  switch (type) {
    case CharacterInfoType::Base: return &t.f_characterBaseInfoList;
    case CharacterInfoType::Definition: return &t.f_characterInfoList;
    case CharacterInfoType::Fixation:
      // Makes the same choice as `GetCharacterInfo`, so a list and a single record for the same
      // level come from matching tables.
      return difficultyLevel == Define::DifficultyLevel::None ? &t.f_fixedCharacterInfoList
                                                              : AtLevel(t.f_fixedCharacterInfoLists, difficultyLevel);
    default: return nullptr;
  }
}

}  // namespace Orvane

/*
 * Turns character sheets into linked records in two stages. The Create functions read rows into
 * lists and dictionaries; the SetReference functions then add pointers for IDs and names and
 * complete records from one another. Base characters have to be linked first, because variants and
 * members of the computer's teams copy the whole base person, pointers included. The higher levels
 * of a team member follow last, since they build on the finished first level. Describe does the
 * copying for both, and FROM_SOURCE marks values that are to come from the copied record.
 */
#include "masterdata/Characters.h"

#include "engine/Numbers.h"
#include "engine/Wrap.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"

namespace Orvane {

namespace Wrap = engine::Wrap;

namespace {
// Pointers to members let Add run over the values in one loop. The array has a fixed length, so a
// forgotten entry would still compile and leave a null member pointer for the loop to use.
constexpr int32_t CharacterParamInfo::*VALUES[CharacterParamInfo::CELL_NUM] = {&CharacterParamInfo::GP,
                                                                               &CharacterParamInfo::TP,
                                                                               &CharacterParamInfo::KP,
                                                                               &CharacterParamInfo::SP,
                                                                               &CharacterParamInfo::stepPointKick,
                                                                               &CharacterParamInfo::stepPointDribble,
                                                                               &CharacterParamInfo::stepPointBlock,
                                                                               &CharacterParamInfo::stepPointCatch};
}  // namespace

void CharacterParamInfo::Add(const CharacterParamInfo& other) {
  for (auto value : VALUES) this->*value = Wrap::Add(this->*value, other.*value);
}

// Read fills the fields bound to columns. The items are then fetched by column name and number,
// each pair in the field order of NeedItem: the item ID first, then the count.
void CharacterEvolutionInfo::SetData(Rows& row) {
  row.Read(this);
  for (int32_t n = 0; n < EvolutionInfo::NEED_ITEM_NUM; ++n)
    evolutionInfo.needItems[n] = {row.Integer("ITEM_ID", n), row.Integer("NUM", n)};
}

engine::Vector3 CharacterPositionInfo::GetPosition() const {
  return {static_cast<float>(positionX), static_cast<float>(positionY), static_cast<float>(positionZ)};
}

// Hidden bonds are blanked as soon as they are read. SetReferenceBase later looks up the target to
// note the partner, and with -1 here a hidden bond does not enter the real partner's list.
void CharacterKizunaInfo::SetData(Rows& row) {
  row.Read(this);
  for (KizunaTargetInfo& target : kizunaTarget) {
    if (!target.kizunaHide) continue;
    target.targetCharacterID = -1;
    target.effectIDs.fill(-1);
    target.effectParams.fill(-1);
  }
}

// Packs the filled slots of a row into skillList. It appends, so it expects a new record; a second
// call would list the skills twice.
void CharacterSkillInfo::SetData(Rows& row) {
  row.Read(this);
  for (int32_t slot = 0; slot < SKILL_NUM; ++slot) {
    const int32_t effectID = row.Integer("SKILL_ID", slot);
    // Zero and negative IDs mark an empty slot. Skipping them closes the gaps, which is why a
    // skill carries its slot: with slots 0 and 2 filled, the second entry has index 1 but
    // flagIndex 2.
    if (effectID <= 0) continue;
    // Whole-number division puts ten slots on each rarity: slots 0 to 9 give 1, slot 23 gives 23 /
    // 10 + 1 = 3, and the last slot, 69, gives 7.
    skillList.push_back({slot,
                         effectID,
                         static_cast<Define::Rarity>(slot / SKILL_RARITY_NUM + 1),
                         {{{row.Integer("ITEM_ID", slot), row.Integer("ITEM_NUM", slot)}}}});
  }
}

// Joins the name on first use and keeps it, so a later change to fullName or subtitle does not
// show. The returned reference lasts no longer than the record.
const std::string& CharacterBaseInfo::formalName() {
  if (f_formalName.empty()) f_formalName = fullName + subtitle;
  return f_formalName;
}

// Both ends belong to the period: one from 100 to 200 holds at 100 and at 200 but not at 201. Two
// zero times count as no period.
bool CharacterBaseInfo::IsOtherInPeriod(int64_t unixTime) const {
  const int64_t open = openTimeOther.unixTime(), close = closeTimeOther.unixTime();
  return (open != 0 || close != 0) && open <= unixTime && unixTime <= close;
}

// Clears the containers first, so a reload replaces the earlier contents. The new records have no
// links until SetReferenceBase runs.
void CharacterInfo::CreateBase(RecordList<CharacterInfo>& list, RecordMap<CharacterInfo>& dictionary) {
  list.clear();
  dictionary.clear();
  ReadTable(GetSheetName(DataType::CharacterBaseInfo), Columns(), [&](Rows& row) {
    auto* record = MakeRecord<CharacterInfo>();
    record->SetData(row, Type::Base);
    Enter(row, record, list, dictionary);
  });
}

void CharacterInfo::CreateCommon(RecordList<CharacterInfo>& list, RecordMap<CharacterInfo>& dictionary) {
  list.clear();
  dictionary.clear();
  ReadTable(GetSheetName(DataType::CharacterInfo), Columns(), [&](Rows& row) {
    auto* record = MakeRecord<CharacterInfo>();
    record->SetData(row, Type::Definition);
    Enter(row, record, list, dictionary);
  });
}

// The mask given to Read must match the kind of row. A kind without a branch here gets its type
// set and nothing else.
void CharacterInfo::SetData(Rows& row, Type kind) {
  type = kind;
  if (kind == Type::Fixation) {
    SetDataOfFixation(row, Define::DifficultyLevel::Lv1);
  } else if (kind == Type::Definition) {
    row.Read(this, DEFINITION);
    // In a variant's row -1 means the move of the base character. Writing it as FROM_SOURCE tells
    // Describe to keep that move.
    for (int32_t& move : specialMoveIDs) move = move == -1 ? FROM_SOURCE : move;
  } else if (kind == Type::Base) {
    row.Read(this, BASE);
    // This has to follow Read, because the default is worked out from the field position and
    // attribute of the same row.
    for (size_t rarity = 0; rarity < evolutionMaterialIDs.size(); ++rarity) {
      int32_t& material = evolutionMaterialIDs[rarity];
      if (material == -1)
        material = GetDefaultEvolutionMaterialID(fieldPosition, attribute, static_cast<int32_t>(rarity));
    }
  }
}

// Builds the ID from decimal places: thousands for the field position, hundreds for the attribute,
// then the rarity counted from one. A position numbered 2 and an attribute numbered 3 at rarity 4
// give 3000 + 300 + 4 + 1 = 3305.
int32_t CharacterInfo::GetDefaultEvolutionMaterialID(Define::FieldPosition fieldPosition, Define::Attribute attribute,
                                                     int32_t rarity) {
  const bool hasPosition = fieldPosition >= Define::FieldPosition::FW && fieldPosition <= Define::FieldPosition::GK;
  const bool hasTable = attribute >= Define::Attribute::Forest && attribute <= Define::Attribute::Mountain;
  if (!hasPosition && !hasTable) return -1;
  return (hasPosition ? 1000 * (+fieldPosition + 1) : -1) + (hasTable ? 100 * +attribute : 0) + rarity + 1;
}

// Returns the first match in list order. The list comes from SetReferenceBase, so before that the
// answer is null for any clothes.
const PuppetInfo* CharacterInfo::GetPuppetInfo(Define::Clothes clothes) const {
  for (PuppetInfo* puppet : puppetInfoList)
    if (puppet->clothes == clothes) return puppet;
  return nullptr;
}

// Needs the tables it looks into to be read already. It adds to the partner lists without clearing
// them, so it should see each record once.
void CharacterInfo::SetReferenceBase(const RecordList<CharacterInfo>& list) {
  std::unordered_map<int32_t, RecordList<PuppetInfo>> puppets;
  for (PuppetInfo* puppet : Data::GetPuppetInfoList()) puppets[puppet->baseID].push_back(puppet);
  for (CharacterInfo* record : list) {
    record->growthBaseInfo = Data::GetGrowthBaseInfo(record->growthBase);
    record->weightInfo = Data::GetCharacterWeightInfo(record->weight);
    record->physicsInfo = Data::GetCharacterPhysicsInfo(record->physics);
    record->skillInfo = Data::GetCharacterSkillInfo(record->ID);
    record->specialSkillInfo = Data::GetCharacterSpecialSkillInfo(record->ID);
    record->kizunaInfo = Data::GetCharacterKizunaInfo(record->ID);
    record->figureInfo = Data::GetCharacterFigureInfo(record->ID);
    if (record->figureInfo != nullptr) record->figureInfo->characterBaseInfo = record;
    record->voiceInfo = Data::GetCharacterVoiceInfo(record->voiceSetID);
    record->featureInfo = Data::GetCharacterFeatureInfo(record->ID);
    record->affiliationInfo = Data::GetAffiliationInfo(record->affiliationNo);
    // The puppets are read beside the characters, so only now is their table complete.
    if (record->puppetBaseID != -1) record->puppetInfoList = puppets[record->puppetBaseID];

    CharacterParamInfo& param = record->characterParamInfo;
    // The aura decides which values count; the others become zero whatever the sheet says. With GP
    // 1200 and KP 900 in the row, an Armed character keeps the 900 and loses the 1200, and an
    // Incarnation the other way round. Variants and enemies copy the result.
    switch (record->aura) {
      case Define::Aura::Armed: param.GP = param.TP = param.SP = 0; break;
      case Define::Aura::Soul: param.GP = param.TP = param.KP = 0; break;
      case Define::Aura::None:
      case Define::Aura::Incarnation:
      case Define::Aura::Blendor: param.KP = param.SP = 0; break;
      default: break;
    }

    // This leaves the rest of the loop body, so a step that characters without bonds need as well
    // has to stand above it.
    if (record->kizunaInfo == nullptr) continue;
    // Turns the bonds round: if character 10 names 20 as a target, 10 is added to the list of 20,
    // while the list of 10 is untouched.
    for (const KizunaTargetInfo& target : record->kizunaInfo->kizunaTarget)
      if (CharacterInfo* partner = Data::GetCharacterInfo(target.targetCharacterID, Type::Base))
        partner->kizunaPartnerIDList.push_back(record->ID);
  }
}

namespace {
/// Gives the same person under another ID, with the special moves that the row names itself.
CharacterBaseInfo Describe(const CharacterBaseInfo& source, const CharacterBaseInfo& own) {
  // Only the person is copied, so fields such as rarity stay with their own record. The copied
  // pointers lead to the same growth, skill and figure records as those of the source.
  CharacterBaseInfo person = source;
  person.ID = own.ID;
  for (size_t n = 0; n < own.specialMoveIDs.size(); ++n)
    if (own.specialMoveIDs[n] != CharacterInfo::FROM_SOURCE) person.specialMoveIDs[n] = own.specialMoveIDs[n];
  // These are told of the base character alone.
  person.romanName.clear();
  person.schoolNo = 0;
  person.openTimeOther = person.closeTimeOther = {};
  person.featureInfo = nullptr;
  person.kizunaPartnerIDList.clear();
  return person;
}
}  // namespace

// Describe returns a finished copy before the assignment begins, so it can still read the
// variant's own moves. A variant whose base is not found stays as its row gave it.
void CharacterInfo::SetReferenceCommon(const RecordList<CharacterInfo>& list) {
  for (CharacterInfo* record : list)
    if (const CharacterInfo* base = Data::GetCharacterInfo(record->baseID, Type::Base))
      static_cast<CharacterBaseInfo&>(*record) = Describe(*base, *record);
}

// Gathers characters under the name that their shortID points to and passes over those without
// one. Entries are appended, so the name records have to be new.
void CharacterNameInfo::SetReference(const RecordList<CharacterNameInfo>& list,
                                     const RecordList<CharacterInfo>& characterBaseInfoList) {
  for (CharacterInfo* character : characterBaseInfoList)
    if (CharacterNameInfo* name = records::Find(Data::tables().f_characterNameInfoDictionary, character->shortID))
      name->characterInfoList.push_back(character);
  for (CharacterNameInfo* name : list) std::ranges::stable_sort(name->characterInfoList, {}, &CharacterInfo::ID);
}

// Members of the computer's teams

namespace {
struct FixedSheet {
  DataGroup group;
  DataType dataType;
  Define::DifficultyLevel difficultyLevel;
};
using Level = Define::DifficultyLevel;
// CreateFixed takes the rows of one group from this table. Groups with a single sheet use Lv1, and
// their other levels stay without a list. The ranking boss is absent because the name of its sheet
// depends on the rival team.
constexpr FixedSheet FIXED_SHEETS[] = {
    {DataGroup::Team00, DataType::FixedCharacter00Lv1Info, Level::Lv1},
    {DataGroup::Team00, DataType::FixedCharacter00Lv2Info, Level::Lv2},
    {DataGroup::Team00, DataType::FixedCharacter00Lv3Info, Level::Lv3},
    {DataGroup::Team10, DataType::FixedCharacter10Lv1Info, Level::Lv1},
    {DataGroup::Team10, DataType::FixedCharacter10Lv2Info, Level::Lv2},
    {DataGroup::Team10, DataType::FixedCharacter10Lv3Info, Level::Lv3},
    {DataGroup::Team20, DataType::FixedCharacter20Lv1Info, Level::Lv1},
    {DataGroup::Team20, DataType::FixedCharacter20Lv2Info, Level::Lv2},
    {DataGroup::Team20, DataType::FixedCharacter20Lv3Info, Level::Lv3},
    {DataGroup::TeamTest, DataType::FixedCharacterTestInfo, Level::Lv1},
    {DataGroup::TeamTutorial, DataType::FixedCharacterTutorialInfo, Level::Lv1},
    {DataGroup::TeamPickup, DataType::FixedCharacterPickupLv1Info, Level::Lv1},
    {DataGroup::TeamPickup, DataType::FixedCharacterPickupLv2Info, Level::Lv2},
    {DataGroup::TeamPickup, DataType::FixedCharacterPickupLv3Info, Level::Lv3},
    {DataGroup::TeamEventNoDifficulty, DataType::FixedCharacterPickupLv1Info, Level::Lv1},
    {DataGroup::TeamDayOfWeek, DataType::FixedCharacterDayOfWeekInfo, Level::Lv1},
    {DataGroup::TeamMulti, DataType::FixedCharacterMultiInfo, Level::Lv1},
    {DataGroup::TeamRanking, DataType::FixedCharacterRankingInfo, Level::Lv1},
    {DataGroup::TeamTrainingGround, DataType::FixedCharacterTrainingGroundInfo, Level::Lv1},
    {DataGroup::TeamStrongEnemy, DataType::FixedCharacterStrongEnemyInfo, Level::Lv1},
};

// Creates the value on first use and otherwise returns what is there. CreateFixedRankingBoss
// relies on the second case to keep members already entered.
template <class T>
T& Have(std::optional<T>& slot) {
  if (!slot) slot.emplace();
  return *slot;
}
}  // namespace

// Features that are fields of the record are answered from it, without a look at the feature
// sheet. The plus sign turns an enumeration into its number for the comparison.
bool CharacterInfo::HasFeature(Define::CharacterFeatureType featureType, int32_t argument) const {
  using enum Define::CharacterFeatureType;
  switch (featureType) {
    case FieldPosition: return +fieldPosition == argument;
    case Sex: return +sex == argument;
    case Series: return +series == argument;
    case Affiliation: return affiliationNo == argument;
    case School: return schoolNo == argument;
    case UniFormNumber: return uniformNumber == argument;
    case Attribute: return +attribute == argument;
    case SchoolYear: return +schoolYear == argument;
    case BodyHeight: return figureInfo != nullptr && +figureInfo->sizeType == argument;
    default: break;
  }
  // The lookup uses the record's own ID, so a variant has the features listed under that ID and
  // not those of its base.
  const CharacterFeatureInfo* listed = Data::GetCharacterFeatureInfo(ID);
  return listed != nullptr && std::ranges::any_of(listed->features, [&](const CharacterFeatureInfo::Feature& feature) {
           return feature.type == featureType && feature.argument == argument;
         });
}

void CharacterInfo::SetDataOfFixation(Rows& row, Define::DifficultyLevel level) {
  type = Type::Fixation;
  difficultyLevel = level;
  const bool first = level == Level::Lv1;
  row.Read(this, first ? FIXED | FIXED_1 : FIXED);
  for (int32_t& move : specialMoveIDs) move = move == -1 ? FROM_SOURCE : move;
  if (first) {
    // The sheet counts limit breaks from 1; higher levels hold what they add.
    limitBreakCount = Wrap::Sub(limitBreakCount, 1);
    for (int32_t& count : numSpecialMoveLimitBreaks) count = Wrap::Sub(count, 1);
  } else {
    // The levels share one dictionary, so the level's number is added to keep their IDs apart. If
    // Lv2 is numbered 1, row 500 becomes 501, and Complete takes the 1 off again to find enemy
    // 500.
    baseID = ID;
    ID = Wrap::Add(ID, +level);
    // None tells Complete that the row names no attribute or position, so those of the first level
    // are kept.
    attribute = Define::Attribute::None;
    fieldPosition = Define::FieldPosition::None;
  }
}

// The same records go into the common containers and into those of their level. The ranking boss
// takes another path, which skips the clearing because it removes only earlier bosses.
void CharacterInfo::CreateFixed(DataGroup group, RecordList<CharacterInfo>& list, RecordMap<CharacterInfo>& dictionary,
                                FixedLists& lists, FixedDictionaries& dictionaries) {
  if (group == DataGroup::TeamRankingBoss) return CreateFixedRankingBoss(0, 0, list, dictionary, lists, dictionaries);
  list.clear();
  dictionary.clear();
  lists = {};
  dictionaries = {};
  for (const FixedSheet& sheet : FIXED_SHEETS) {
    if (sheet.group != group) continue;
    auto& levelList = Have(lists[+sheet.difficultyLevel]);
    auto& levelDictionary = Have(dictionaries[+sheet.difficultyLevel]);
    ReadTable(GetSheetName(sheet.dataType), Columns(), [&](Rows& row) {
      auto* record = MakeRecord<CharacterInfo>();
      record->SetDataOfFixation(row, sheet.difficultyLevel);
      Enter(row, record, list, dictionary, levelList, levelDictionary);
    });
  }
}

// Swaps one boss team for another while the other members stay. The next call finds these records
// by their bossLevel, so it must not be -1.
void CharacterInfo::CreateFixedRankingBoss(int32_t bossLevel, int32_t rivalTeamID, RecordList<CharacterInfo>& list,
                                           RecordMap<CharacterInfo>& dictionary, FixedLists& lists,
                                           FixedDictionaries& dictionaries) {
  auto& levelList = Have(lists[0]);
  auto& levelDictionary = Have(dictionaries[0]);
  const auto isBoss = [](const CharacterInfo* record) { return record->bossLevel != -1; };
  // Old bosses have to leave all four containers before the new rows come in, or lookups could
  // still reach them. Remove returns the position to go on from, so the loop steps forward only
  // past entries it keeps.
  for (auto* map : {&dictionary, &levelDictionary})
    for (auto entry = map->begin(); entry != map->end();)
      entry = isBoss(entry->second) ? map->Remove(entry) : std::next(entry);
  std::erase_if(list, isBoss);
  std::erase_if(levelList, isBoss);

  const std::string sheetName = engine::Replace(GetSheetName(DataType::FixedCharacterRankingBossInfo),
                                                REPLACE_LABEL_ENEMY_ID, engine::ToText(rivalTeamID));
  ReadTable(sheetName, Columns(), [&](Rows& row) {
    auto* record = MakeRecord<CharacterInfo>();
    record->SetDataOfFixation(row, Level::Lv1);
    record->bossLevel = bossLevel;
    Enter(row, record, list, dictionary, levelList, levelDictionary);
  });
}

namespace {
// Applies to counts from zero: SetDataOfFixation takes one off at the first level, so 9 here is a
// 10 in that sheet.
constexpr int32_t SPECIAL_MOVE_LIMIT_BREAK_MAX = 9;
constexpr int32_t EQUIPMENT_LIMIT_BREAK_MAX = 3;

/// Completes an enemy from the record it builds on: the base character, or for the higher levels the enemy of the first
/// level, which is finished by then. So the additions of the levels add up.
void Complete(CharacterInfo& record, Define::DifficultyLevel level, const FixedCharacterDifficultyParamInfo& added) {
  const bool first = level == Level::Lv1;
  if (!first && record.ID == -1) return;
  // The higher levels do not build on each other: Lv3 starts from the enemy of Lv1, not from that
  // of Lv2.
  const CharacterInfo* source =
      first ? Data::GetCharacterInfo(record.baseID, CharacterInfo::Type::Base)
            : Data::GetCharacterInfo(Wrap::Sub(record.ID, +level), CharacterInfo::Type::Fixation, Level::Lv1);
  // Without a growth table the source has not been linked or completed, and the record stays as it
  // was read. A first-level enemy left like this holds back its higher levels too.
  if (source == nullptr || source->growthBaseInfo == nullptr) return;

  // The copy is made aside because the record's own attribute, position and growth table must
  // still override it. Assigning it wipes those fields, so the overrides come first.
  CharacterBaseInfo person = Describe(*source, record);
  person.gachaBalloon.clear();
  person.stageDetailText.clear();
  person.rankingWinTexts = person.rankingDrawTexts = person.rankingLoseTexts = {};
  person.evolutionMaterialIDs = {};
  if (record.attribute != Define::Attribute::None) person.attribute = record.attribute;
  if (record.fieldPosition != Define::FieldPosition::None) person.fieldPosition = record.fieldPosition;
  if (!record.growthBase.empty()) {
    person.growthBase = record.growthBase;
    person.growthBaseInfo = Data::GetGrowthBaseInfo(record.growthBase);
  }
  static_cast<CharacterBaseInfo&>(record) = std::move(person);

  if (!first) {
    record.baseID = source->baseID;
    record.captain = source->captain;
    record.teamID = source->teamID;
    record.bench = source->bench;
  }
  const auto sum = [](int32_t a, int32_t b, int32_t c = 0) { return Wrap::Add(Wrap::Add(a, b), c); };
  // Row, source and addition are summed. A first-level row of 20 with an addition of 3 gives 23; a
  // second-level row of 5 with an addition of 4 then gives 5 + 23 + 4 = 32.
  record.level = sum(record.level, source->level, added.level);
  record.limitBreakCount = sum(record.limitBreakCount, source->limitBreakCount, added.limitBreakCount);
  // Only an open value takes the source and the addition. With a source of 4 and an addition of 1,
  // an open rarity becomes 5, while a row that says 6 keeps 6.
  const auto isOpen = [](int32_t value) { return value == -1 || value == CharacterInfo::FROM_SOURCE; };
  if (isOpen(record.rarity)) record.rarity = sum(source->rarity, added.rarity);
  if (isOpen(record.kizunaRank)) record.kizunaRank = sum(source->kizunaRank, added.kizunaRank);

  // Rows of the first level say how far their moves and equipment are; only bosses get more.
  const auto addTo = [&](int32_t& count, int32_t sourceCount, int32_t addedCount, int32_t max) {
    if (first && record.bossLevel < 0) return;
    // At a higher level, a move count of 4 on a source of 3 with an addition of 4 makes 11 and is
    // cut to 9.
    count = std::clamp(sum(count, first ? 0 : sourceCount, addedCount), 0, max);
  };
  // One index serves moves and equipment, so the arrays for both must keep the same length, now
  // two.
  for (size_t n = 0; n < record.equipments.size(); ++n) {
    addTo(record.numSpecialMoveLimitBreaks[n], source->numSpecialMoveLimitBreaks[n], added.numSpecialMoveLimitBreaks[n],
          SPECIAL_MOVE_LIMIT_BREAK_MAX);
    CharacterInfo::Equipment& equipment = record.equipments[n];
    if (equipment.ID == CharacterInfo::FROM_SOURCE) equipment.ID = source->equipments[n].ID;
    addTo(equipment.limitBreakCount, source->equipments[n].limitBreakCount, added.numEquipmentLimitBreaks[n],
          EQUIPMENT_LIMIT_BREAK_MAX);
  }
}

/// Without `added` the rows stay as they are, but an enemy needs its person all the same.
void Complete(std::span<CharacterInfo* const> records, Level level, const FixedCharacterDifficultyParamInfo* added) {
  static const FixedCharacterDifficultyParamInfo NOTHING_ADDED;
  for (CharacterInfo* record : records)
    if (record != nullptr) Complete(*record, level, added != nullptr ? *added : NOTHING_ADDED);
}
}  // namespace

// Lv1 must come first, since the other levels read its finished records. A level without a sheet
// is skipped.
void CharacterInfo::SetReferenceFixed(const FixedLists& lists) {
  for (Level level : {Level::Lv1, Level::Lv2, Level::Lv3})
    if (lists[+level]) Complete(*lists[+level], level, Data::GetFixedCharacterDifficultyParamInfo(level));
}

// Here bossLevel only chooses the row of additions. Whether the move and equipment counts are
// raised depends on the bossLevel stored in each member.
void CharacterInfo::SetReferenceFixedRankingBoss(std::span<CharacterInfo* const> members, int32_t bossLevel) {
  Complete(members, Level::Lv1, Data::GetFixedCharacterRankingBossParamInfo(bossLevel));
}

void FixedCharacterDifficultyParamInfo::Create(RecordList<FixedCharacterDifficultyParamInfo>& list) {
  list.clear();
  ReadTable(GetSheetName(DataType::FixedCharacterDifficultyParamInfo), Columns(), [&](Rows& row) {
    auto* record = MakeRecord<FixedCharacterDifficultyParamInfo>();
    record->type = Type::Normal;
    row.Read(record, NORMAL);
    list.push_back(record);
  });
}

// Replaces the boss rows alone, so the rows of the difficulty levels survive a change of ranking.
void FixedCharacterDifficultyParamInfo::CreateRankingBoss(int32_t rankingID,
                                                          RecordList<FixedCharacterDifficultyParamInfo>& list) {
  std::erase_if(list, [](const auto* record) { return record->type == Type::RankingBoss; });
  const std::string sheetName = engine::Replace(GetSheetName(DataType::FixedCharacterRankingBossParamInfo),
                                                REPLACE_LABEL_RANKING_ID, engine::ToText(rankingID));
  ReadTable(sheetName, Columns(), [&](Rows& row) {
    auto* record = MakeRecord<FixedCharacterDifficultyParamInfo>();
    record->type = Type::RankingBoss;
    row.Read(record, RANKING_BOSS);
    list.push_back(record);
  });
}

}  // namespace Orvane

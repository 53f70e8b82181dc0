/*
 * Builds a character from its record and growth and keeps its status in step with later changes.
 * Setters store a value and have f_status recalculate the correction that depends on it. They lean
 * on one another: the rank sets the bound for limit breaks and picks the table columns, the level
 * cap sets the highest level and experience, and only then does experience give the level. The Add
 * and Increase methods for growth act on the player's own characters alone. Rank changes also
 * reach the bonds of partners and the boards in the save data.
 */
#include "player/CharacterEntity.h"

#include "analytics/CharacterJson.h"
#include "engine/Wrap.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"
#include "player/Strengthening.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

namespace {

constexpr int32_t LIMIT_BREAK_COUNT_MAX = Define::CHARACTER_LIMIT_BREAK_MAX - 1;
constexpr int32_t LEVEL_MAX = 999;

/// The last row whose total the experience reaches. Rows are in order, and the first one's total is 0.
template <class Row, class TotalOf>
const Row* FindReached(const RecordList<Row>& rows, int32_t exp, TotalOf totalOf) {
  const Row* reached = nullptr;
  for (const Row* row : rows) {
    // A total may be met exactly: with totals 0, 100 and 300, 299 stops at the second row and 300
    // reaches the third. An empty list gives null.
    if (totalOf(*row) > exp) break;
    reached = row;
  }
  return reached;
}

}  // namespace

// The type of the record decides how much of the growth counts. A Fixation takes rank, level and
// equipment from its record, a Definition only its rank, and a Base takes them from the growth.
// Special move IDs, their growth and strengthening are applied to any type when given, and an
// unknown ID is treated as type None.
CharacterEntity::CharacterEntity(int32_t ID, const CharacterGrowth& growth, PlayerDataType playerDataType)
    : playerDataType(playerDataType), f_status(std::make_unique<CharacterStatus>()) {
  for (auto& specialMove : f_specialMoves) specialMove = std::make_shared<SpecialMove>(this, true);
  brandNew = true;
  SetID(ID);

  const auto type = f_info == nullptr ? CharacterInfo::Type::None : f_info->type;
  for (int32_t i = 0; i < SPECIAL_MOVE_SLOT_NUM; ++i) {
    const int32_t ownMove = type == CharacterInfo::Type::None ? -1 : f_info->specialMoveIDs[i];
    f_specialMoves[i]->Init(growth.specialMoveIDs ? (*growth.specialMoveIDs)[i] : ownMove);
  }
  if (type == CharacterInfo::Type::Fixation) {
    InitFixation();
    for (int32_t part = 0; part < +Define::EquipmentPart::Num; ++part) {
      const CharacterInfo::Equipment& worn = f_info->equipments[part];
      if (const EquipmentInfo* equipment = Data::GetEquipmentInfo(worn.ID)) {
        const int32_t exp = EquipmentEntity::CalcLimitBreakFromLimitBreakExp(worn.limitBreakCount, equipment->equipmentType,
                                                                             equipment->rarity);
        SetEquipmentEntity(part, std::make_shared<EquipmentEntity>(worn.ID, exp, -1));
      }
    }
  } else if (type == CharacterInfo::Type::Definition) {
    SetRarity(static_cast<Define::Rarity>(f_info->rarity));
  } else if (type == CharacterInfo::Type::Base) {
    // Order matters: SetExp reads the column of this rank and cuts the level to what the cap
    // allows, and the limit break experience is measured against the rank's maximum.
    SetRarity(static_cast<Define::Rarity>(growth.rarity));
    SetLevelCap(growth.levelCap);
    SetExp(growth.exp);
    SetLimitBreakExp(growth.limitBreakExp);
    numFans = growth.numFans;
    if (growth.skillFlags)
      for (size_t i = 0; i < skillFlags.size(); ++i) skillFlags[i] = (*growth.skillFlags)[i];
    f_status->CalcCorrectionSkill();
    // The bonds of these come with the growth; the other branch looks the partners up in the save
    // data.
    if (playerDataType == PlayerDataType::MultiBattle || playerDataType == PlayerDataType::Enemy) {
      UpdateKizunaCorrection(growth.kizunaRanks);
      for (int32_t part = 0; part < +Define::EquipmentPart::Num; ++part)
        if (growth.equipmentEntities[part] != nullptr) SetEquipmentEntity(part, growth.equipmentEntities[part]);
    } else {
      UpdateKizunaCorrection();
    }
  }
  // Comes after the rank, which sets how much strengthening each type may hold.
  if (growth.strengtheningExps)
    for (size_t i = 0; i < growth.strengtheningExps->size(); ++i)
      SetStrengtheningExps(static_cast<StrengtheningEXPType>(i), growth.strengtheningExps->values[i]);
  for (int32_t i = 0; i < SPECIAL_MOVE_SLOT_NUM; ++i) {
    if (growth.specialMoveLimitBreakExps) f_specialMoves[i]->SetLimitBreakExp((*growth.specialMoveLimitBreakExps)[i]);
    if (growth.specialMoveGrades) f_specialMoves[i]->grade = (*growth.specialMoveGrades)[i];
  }
}

CharacterEntity::~CharacterEntity() {
  for (const auto& specialMove : f_specialMoves) specialMove->Unregister();
  *f_self = nullptr;
}

/// A member of the computer's teams is what its record says.
void CharacterEntity::InitFixation() {
  const auto rarity = static_cast<Define::Rarity>(f_info->rarity);
  SetRarity(rarity);
  SetLevelCap(GetMinimumLevelCap(rarity, f_info->level));
  // The record names a level and a limit break count, but the setters take experience; both are
  // converted, and the setters work the level and the count out again.
  SetExp(ToExp(rarity, f_info->level));
  SetLimitBreakExp(ToLimitBreakExp(rarity, f_info->limitBreakCount));
  for (int32_t i = 0; i < SPECIAL_MOVE_SLOT_NUM; ++i)
    if (f_info->specialMoveIDs[i] != -1) f_specialMoves[i]->SetNumLimitBreaks(f_info->numSpecialMoveLimitBreaks[i]);
  EnableSkillsOfRarity(false);
  UpdateKizunaCorrection(f_info->kizunaRank);
}

void CharacterEntity::SetupFixationCharacterInfo() {
  // Serves a character whose record was not there when it was made; once it has one, a further
  // call changes nothing.
  if (f_info != nullptr) return;
  SetID(f_ID);
  if (f_info != nullptr && f_info->type == CharacterInfo::Type::Fixation) InitFixation();
}

// Goes through the constructor, so the status is worked out anew. The copy counts as the player's
// own whatever this one is, and stock and equipment put on later do not come along.
std::shared_ptr<CharacterEntity> CharacterEntity::CreateCopy() const {
  CharacterGrowth growth{.rarity = f_rarity, .exp = f_exp, .levelCap = f_levelCap, .limitBreakExp = f_limitBreakExp,
                         .numFans = numFans, .skillFlags = SkillFlagsToArray(), .strengtheningExps = GetStrengtheningExps()};
  growth.specialMoveIDs.emplace();
  growth.specialMoveLimitBreakExps.emplace();
  growth.specialMoveGrades.emplace();
  for (int32_t i = 0; i < SPECIAL_MOVE_SLOT_NUM; ++i) {
    (*growth.specialMoveIDs)[i] = f_specialMoves[i]->ID();
    (*growth.specialMoveLimitBreakExps)[i] = f_specialMoves[i]->limitBreakExp();
    (*growth.specialMoveGrades)[i] = f_specialMoves[i]->grade;
  }
  return std::make_shared<CharacterEntity>(f_ID, growth, PlayerDataType::Mine);
}

void CharacterEntity::SetID(int32_t ID) {
  f_ID = ID;
  f_info = Data::GetCharacterInfo(ID);
  f_status->Init(this);
}

// ---- Rarity, level, limit breaks ----

/// Bonds and boards of other characters look at the player's own ones.
bool CharacterEntity::HasOwnerTable() const {
  return playerDataType == PlayerDataType::Mine && f_info != nullptr && f_info->type == CharacterInfo::Type::Base;
}

void CharacterEntity::SetRarity(Define::Rarity rarity) {
  f_rarity = +rarity;
  if (f_info == nullptr) return;
  // Rank 0 has no row, so rank 1 reads row 0, and rank 0 clears the correction instead.
  if (f_rarity > 0 && f_info->growthBaseInfo != nullptr)
    f_status->CalcCorrectionRarity(f_info->growthBaseInfo->totalParam[static_cast<size_t>(f_rarity - 1)]);
  else if (f_rarity == 0)
    f_status->ResetCorrectionRarity();
  UpdateEquipmentCorrection();
  // Has to be set before SetLimitBreakExp, which takes this maximum as the sign that all limit
  // breaks are done.
  if (const auto* table = Data::GetLimitBreakExpTableInfo(LIMIT_BREAK_COUNT_MAX))
    f_limitBreakExp.maxValue = table->totalExp[this->rarity()];
  // Others need not hear of one that is only being made, or of a rank that a friend battle lends: the opponent's device
  // knows their bonds and boards as they were published.
  if (!HasOwnerTable() || f_levelForceUsed || weak_from_this().expired()) return;
  UpdateKizunaCorrectionOfKizunaPartner();
  if (Work().serverSaveData->IsPlacedCharacterOnPowerUpBoard(f_ID)) Work().serverSaveData->UpdatePowerUpBoardCorrection();
}

void CharacterEntity::SetLevelCap(int32_t levelCap) {
  f_levelCap = levelCap;
  if (f_info != nullptr && f_info->type == CharacterInfo::Type::Fixation) {
    f_maxLevel = LEVEL_MAX;
    f_exp.maxValue = Define::CHARACTER_EXP_MAX;
  }
  const RarityInfo* rarityInfo = Data::GetRarityInfo(rarity());
  if (rarityInfo == nullptr) return;
  const auto& steps = rarityInfo->levelCapInfos;
  // Cap 0 means that no step is released, and cap n takes step n - 1. With a first step from 30 to
  // 40, cap 0 allows level 30 and cap 1 level 40.
  f_maxLevel = f_levelCap == 0 ? steps[0].conditionLevel : steps[static_cast<size_t>(f_levelCap - 1)].releaseLevel;
  if (const ExpTableInfo* table = Data::GetExpTableInfo(f_maxLevel))
    f_exp.maxValue = table->totaldExp[static_cast<size_t>(f_rarity.value())];
}

// Looks from the last step down for one whose condition the level meets. With conditions at 30, 40
// and 50, level 45 gives cap 2, level 30 cap 1 and level 29 cap 0.
int32_t CharacterEntity::GetMinimumLevelCap(Define::Rarity rarity, int32_t level) {
  const RarityInfo* rarityInfo = Data::GetRarityInfo(rarity);
  if (rarityInfo == nullptr) return 0;
  for (int32_t step = static_cast<int32_t>(rarityInfo->levelCapInfos.size()); step > 0; --step)
    if (rarityInfo->levelCapInfos[step - 1].conditionLevel <= level) return std::min(step, Define::CHARACTER_LEVEL_CAP_MAX);
  return 0;
}

void CharacterEntity::SetExp(int32_t exp) {
  f_exp = exp;
  // Reads the stored value rather than the argument, because the field has bounds of its own.
  const ExpTableInfo* row = FindReached(Data::GetExpTableInfoList(), f_exp, [this](const ExpTableInfo& row) {
    return row.totaldExp[static_cast<size_t>(f_rarity.value())];
  });
  if (row != nullptr) SetLevel(row->level);
}

void CharacterEntity::SetLevel(int32_t level) {
  f_level = std::min(level, f_maxLevel);
  if (f_info == nullptr) return;
  if (const auto* row = Data::GetLevelUpParamInfo(f_info->growthType, f_info->growthSpeed, f_level))
    f_status->CalcCorrectionLevel(row->totalParam[rarity()]);
  UpdateEquipmentCorrection();
}

// The opposite way to SetExp: the total at which a level begins in this rank. An unknown level or
// rank gives 0.
int32_t CharacterEntity::ToExp(Define::Rarity rarity, int32_t level) {
  const ExpTableInfo* row = Data::GetExpTableInfo(level);
  return row == nullptr || rarity < Define::Rarity::E || rarity > Define::Rarity::SSS
             ? 0
             : row->totaldExp[static_cast<size_t>(rarity)];
}

void CharacterEntity::SetLimitBreakExp(int32_t limitBreakExp) {
  f_limitBreakExp = limitBreakExp;
  // Whoever has all the experience gets the highest count directly and does not depend on the
  // lookup, which gives 0 beyond the last row.
  const bool complete = f_limitBreakExp == f_limitBreakExp.maxValue;
  SetLimitBreakCount(complete ? LIMIT_BREAK_COUNT_MAX : ToNumLimitBreaks(rarity(), f_limitBreakExp));
}

void CharacterEntity::SetLimitBreakCount(int32_t limitBreakCount) {
  f_limitBreakCount = std::min(limitBreakCount, LIMIT_BREAK_COUNT_MAX);
  // The table is not asked for count 0; the correction is taken away instead, so a count that
  // falls back to 0 loses it.
  if (f_limitBreakCount == 0) {
    f_status->ResetCorrectionLimitBreak();
    return;
  }
  const LimitBreakUpInfo* table = f_info == nullptr ? nullptr : Data::GetLimitBreakUpInfo(f_info->fieldPosition);
  const auto* row = table == nullptr ? nullptr : table->paramInfoDictionary.Find(f_limitBreakCount);
  if (row != nullptr) f_status->CalcCorrectionLimitBreak(row->totalParam);
}

int32_t CharacterEntity::ToLimitBreakExp(Define::Rarity rarity, int32_t limitBreakCount) {
  const auto* row = Data::GetLimitBreakExpTableInfo(limitBreakCount);
  const int32_t* total = row == nullptr ? nullptr : row->totalExp.At(rarity);
  return total == nullptr ? 0 : *total;
}

// With totals 0, 10 and 30 for the rank, 15 gives the count of the second row, 30 that of the
// last, and 31 gives 0.
int32_t CharacterEntity::ToNumLimitBreaks(Define::Rarity rarity, int32_t limitBreakExp) {
  const auto& rows = Data::GetLimitBreakExpTableInfoList();
  const auto* row =
      FindReached(rows, limitBreakExp, [rarity](const LimitBreakExpTableInfo& row) { return row.totalExp[rarity]; });
  // Beyond the table there is nothing to count: whoever has all of it stands at the maximum already.
  const bool beyond = row != nullptr && row == rows.back() && row->totalExp[rarity] < limitBreakExp;
  return row == nullptr || beyond ? 0 : row->count;
}

// ---- Strengthening ----

int32_t CharacterEntity::ToStrengtheningExp(StrengtheningEXPType type, int32_t strengtheningValue) {
  // For types before Kick the value is the experience itself. From Kick on, the table row for the
  // value gives the total experience of that parameter, or 0 without a row.
  if (type < StrengtheningEXPType::Kick) return strengtheningValue;
  const StrengtheningExpInfo* row = Data::GetStrengtheningExpInfo(strengtheningValue);
  return row == nullptr ? 0 : row->totalParamExp.*CHARACTER_PARAM_CELLS[static_cast<size_t>(type)];
}

StrengtheningExps CharacterEntity::GetStrengtheningExps() const {
  StrengtheningExps exps;
  std::ranges::copy(f_strengtheningExps, exps.begin());
  return exps;
}

// For a single type. To change several, call SetStrengtheningExpValue for each and
// CalcStrengthening once at the end.
void CharacterEntity::SetStrengtheningExps(StrengtheningEXPType type, int32_t exp) {
  SetStrengtheningExpValue(type, exp);
  CalcStrengthening();
}

void CharacterEntity::SetStrengtheningExpValue(StrengtheningEXPType type, int32_t exp) {
  // Held between 0 and what the rank allows: with a limit of 100, 130 becomes 100 and -5 becomes
  // 0.
  f_strengtheningExps[static_cast<size_t>(type)] = std::min(std::max(exp, 0), GetStrengtheningLimit(rarity(), type));
}

void CharacterEntity::CalcStrengthening() { f_status->CalcCorrectionStrengtheningExp(rarity(), GetStrengtheningExps()); }

// ---- Growth of the player's own ----

void CharacterEntity::AddExp(int32_t exp, RewardRoute route, bool logSendEnabled) {
  if (playerDataType != PlayerDataType::Mine) return;
  // Made from the character before the change, while its Add is called after it, so this line must
  // stay above SetExp.
  const auto log = logSendEnabled ? std::optional<GrowthLog>(*this) : std::nullopt;
  // A plain sum could overflow; this one stops at the end of the integer range before the field
  // applies its own maximum.
  SetExp(engine::Wrap::Saturated(f_exp.value(), exp));
  if (log) log->Add(HadoopLogType::CharacterLevelUp, {ID(), nullptr, static_cast<int32_t>(route)});
}

void CharacterEntity::AddLimitBreakExp(int32_t limitBreakExp, RewardRoute, bool logSendEnabled) {
  if (playerDataType != PlayerDataType::Mine) return;
  const auto log = logSendEnabled ? std::optional<GrowthLog>(*this) : std::nullopt;
  SetLimitBreakExp(engine::Wrap::Saturated(f_limitBreakExp.value(), limitBreakExp));
  if (log) log->Add(HadoopLogType::CharacterLimitBreak, {ID(), nullptr});
}

void CharacterEntity::IncreaseRarity(Define::Rarity rarity, RewardRoute, bool) {
  if (playerDataType != PlayerDataType::Mine || rarity <= this->rarity()) return;
  // The new rank comes first because it picks the column of the experience table; the level and
  // the cap then start over from 0 experience and no released step.
  SetRarity(rarity);
  SetExp(0);
  SetLevelCap(0);
}

void CharacterEntity::IncreaseLevelCap(int32_t levelCap, RewardRoute, bool) {
  // Raises what the level may reach, not the level itself, which waits for the next SetExp.
  if (playerDataType == PlayerDataType::Mine && levelCap > f_levelCap) SetLevelCap(levelCap);
}

void CharacterEntity::AddStrengtheningExps(StrengtheningEXPType type, int32_t exp, RewardRoute, bool) {
  if (playerDataType == PlayerDataType::Mine)
    SetStrengtheningExps(type, engine::Wrap::Saturated(GetStrengtheningExps(type), exp));
}

// ---- Skills ----

void CharacterEntity::EnableSkill(int32_t index) {
  skillFlags.Set(index, true);
  f_status->CalcCorrectionSkill();
}

void CharacterEntity::DisableSkill(int32_t index) {
  skillFlags.Set(index, false);
  f_status->CalcCorrectionSkill();
}

bool CharacterEntity::IsSkllEnabledByID(int32_t ID) const {
  return f_info != nullptr && f_info->skillInfo != nullptr &&
         std::ranges::any_of(f_info->skillInfo->skillList, [&](const CharacterSkillInfo::Skill& skill) {
           return skill.effectID == ID && IsSkllEnabled(skill.flagIndex);
         });
}

SkillFlags CharacterEntity::SkillFlagsToArray() const {
  SkillFlags words{};
  std::ranges::copy(skillFlags, words.begin());
  return words;
}

void CharacterEntity::EnableSkillsOfRarity(bool othersDisabled) {
  if (f_info == nullptr || f_info->skillInfo == nullptr) return;
  for (const CharacterSkillInfo::Skill& skill : f_info->skillInfo->skillList) {
    const bool open = skill.rarity <= rarity();
    // Without othersDisabled, a skill above the rank keeps its flag as it is, open or not; with
    // it, the flag is cleared.
    if (open || othersDisabled) skillFlags.Set(skill.flagIndex, open);
  }
  f_status->CalcCorrectionSkill();
}

// ---- Further copies, ranking up ----

void CharacterEntity::AddStock(int32_t characterID, int32_t num) {
  const CharacterInfo* copy = Data::GetCharacterInfo(characterID);
  // Only records of type Definition stand for copies; other IDs are ignored without a word.
  if (copy == nullptr || copy->type != CharacterInfo::Type::Definition) return;
  auto& stock = f_stockDictionary[characterID];
  if (stock == nullptr) {
    stock = std::make_shared<Stock>(this);
    stock->ID = characterID;
  }
  stock->num += num;
}

void CharacterEntity::ConsumeStock(int32_t characterID, int32_t num) {
  AddStock(characterID, 0);
  const auto* stock = f_stockDictionary.Find(characterID);
  // Still missing only when the ID is no Definition, which AddStock turned away.
  if (stock == nullptr) return;
  (*stock)->num = (*stock)->num - num;
  // From 3 copies, taking 2 keeps the entry with 1, while taking 3 or more removes it, and its
  // tracked fields are destroyed before that.
  if ((*stock)->num >= 1) return;
  (*stock)->EachField([](auto& field) { field.Destroy(); });
  f_stockDictionary.Remove(characterID);
}

std::shared_ptr<CharacterEntity::Stock> CharacterEntity::GetStock(Define::Rarity rarity) const {
  for (const auto& [characterID, stock] : f_stockDictionary) {
    const CharacterInfo* copy = Data::GetCharacterInfo(characterID);
    if (copy != nullptr && copy->rarity == +rarity) return stock;
  }
  return nullptr;
}

bool CharacterEntity::CanEvolution() const {
  // A stocked copy of a higher rank, up to S, is enough by itself: level, items and points are not
  // looked at. A character of rank A looks for S alone.
  for (int32_t rarity = f_rarity + 1; rarity <= +Define::Rarity::S; ++rarity)
    if (GetStock(static_cast<Define::Rarity>(rarity)) != nullptr) return true;
  if (f_info == nullptr || rarity() > Define::Rarity::A || f_level < Define::RANKUP_ENABLE_LEVEL) return false;
  const auto* evolution = Data::GetCharacterEvolutionInfo(f_info->evolutionMaterialIDs[static_cast<size_t>(f_rarity.value())]);
  if (evolution == nullptr) return false;
  const ServerSaveData& player = *Work().serverSaveData;
  for (const NeedItem& need : evolution->evolutionInfo.needItems) {
    const auto* item = player.itemDictionary.Find(need.itemID);
    if (item == nullptr || (*item)->num < need.count) return false;
  }
  return player.home != nullptr && player.home->point >= evolution->evolutionInfo.needPoint;
}

// ---- Equipment ----

bool CharacterEntity::CanEquip(int32_t equipmentID) const {
  const EquipmentInfo* equipment = Data::GetEquipmentInfo(equipmentID);
  if (equipment == nullptr || f_info == nullptr) return false;
  // The conditions are checked one after another, and all must hold. A condition level or rank of
  // -1 asks nothing.
  if (equipment->conditionLevel != -1 && f_level < equipment->conditionLevel) return false;
  if (equipment->conditionSex != Define::Sex::None && f_info->sex != equipment->conditionSex) return false;
  const bool attributes[] = {equipment->conditionAttributeWind, equipment->conditionAttributeForest,
                             equipment->conditionAttributeFire, equipment->conditionAttributeMountain};
  // An attribute outside the four listed gives an index past the array and is not restricted; a
  // position below likewise.
  if (const size_t attribute = static_cast<size_t>(f_info->attribute);
      attribute < std::size(attributes) && !attributes[attribute])
    return false;
  const bool positions[] = {equipment->conditionPositionFW, equipment->conditionPositionMF, equipment->conditionPositionDF,
                            equipment->conditionPositionGK};
  if (const size_t position = static_cast<size_t>(f_info->fieldPosition); position < std::size(positions) && !positions[position])
    return false;
  if (equipment->conditionRank != -1 && f_rarity < equipment->conditionRank) return false;

  const auto names = [&](int32_t own) {
    // An unused cell holds -1, so a character whose own number is -1 must not match it.
    return std::ranges::any_of(equipment->conditionOtherParams, [own](int32_t param) { return param != -1 && param == own; });
  };
  switch (equipment->conditionOhterType) {
    case Define::EquipmentConditionOhterType::None: return true;
    case Define::EquipmentConditionOhterType::Affiliation: return names(f_info->affiliationNo);
    case Define::EquipmentConditionOhterType::CharacterID: return names(f_info->ID);
  }
  return false;
}

void CharacterEntity::SetEquipmentEntity(int32_t part, std::shared_ptr<EquipmentEntity> equipment) {
  // Does not ask CanEquip: the piece stays in its part either way, and its effects count only
  // while the conditions hold. Null takes it off.
  f_equipmentEntities.at(part) = std::move(equipment);
  f_status->CalcCorrectionEquipment();
}

/// The rank and the level decide what he can use of it.
void CharacterEntity::UpdateEquipmentCorrection() {
  if (f_equipmentEntities[0] != nullptr || f_equipmentEntities[1] != nullptr) f_status->CalcCorrectionEquipment();
}

EquipmentEffects CharacterEntity::GetEquipmentEffects() const {
  EquipmentEffects effects;
  // The fixed size covers every part with all its effects, which is why num needs no check below.
  static_assert(effects.size() == +Define::EquipmentPart::Num * EquipmentInfo::EQUIPMENT_EFFECT_NUM);
  size_t num = 0;
  for (const auto& equipment : f_equipmentEntities) {
    if (equipment == nullptr || equipment->info() == nullptr || !CanEquip(equipment->ID())) continue;
    for (const EquipmentInfo::Effect& effect : equipment->info()->effects)
      if (effect.type != Define::EquipmentEffectType::None)
        effects[num++] = {effect.type, effect.typeArgument, f_status->GetEquipmentValue(effect, equipment->limitBreakCount())};
  }
  return effects;
}

int32_t CharacterEntity::GetEquipmentValue(Define::EquipmentEffectType effectType, int32_t typeArgument) const {
  int32_t sum = 0;
  // Effects of the same type and argument add up across the pieces, 10 and 5 to 15; asking for
  // None gives 0.
  for (const EquipmentEffect& effect : GetEquipmentEffects())
    if (effectType != Define::EquipmentEffectType::None && effect.type == effectType && effect.argument == typeArgument)
      sum += effect.value;
  return sum;
}

// ---- Bonds and boards ----

void CharacterEntity::UpdateKizunaCorrection() {
  if (!HasOwnerTable() || f_info->kizunaInfo == nullptr) return;
  KizunaRanks ranks;
  for (size_t i = 0; i < ranks.size(); ++i) {
    const auto* partner = Work().serverSaveData->characterDictionary.Find(f_info->kizunaInfo->kizunaTarget[i].targetCharacterID);
    // A rank of -1 stands for a partner the player does not have.
    ranks[i] = partner == nullptr ? -1 : +(*partner)->rarity();
  }
  UpdateKizunaCorrection(ranks);
}

void CharacterEntity::UpdateKizunaCorrection(int32_t fiexedKizunaRank) {
  KizunaRanks ranks;
  ranks.fill(fiexedKizunaRank);
  UpdateKizunaCorrection(ranks);
}

void CharacterEntity::UpdateKizunaCorrection(const KizunaRanks& kizunaRanks) {
  f_kizunaRanks = kizunaRanks;
  f_status->CalcCorrectionKizuna(f_kizunaRanks);
}

// Goes to those on the partner list, whose bonds depend on this character. Their update does not
// call this again, so two partners of each other cause no endless round.
void CharacterEntity::UpdateKizunaCorrectionOfKizunaPartner() const {
  if (!HasOwnerTable()) return;
  for (const int32_t partnerID : f_info->kizunaPartnerIDList)
    if (const auto* partner = Work().serverSaveData->characterDictionary.Find(partnerID)) (*partner)->UpdateKizunaCorrection();
}

void CharacterEntity::ResetKizunaStatus() {
  f_kizunaRanks.fill(-1);
  // Clears the correction directly instead of calculating it from ranks, so the total has to be
  // renewed here as well.
  f_status->InitParamCorrection(CharacterStatus::CorrectionType::Kizuna);
  f_status->CalcTotalParam();
}

void CharacterEntity::UpdatePowerUpBoardCorrection() {
  // Kept in a variable so that the dictionary is held until the calculation is done; without one
  // the correction stays as it is.
  if (const auto boards = GetPowerUpBoardDictionary()) f_status->CalcCorrectionPowerUpBoard(boards.get());
}

// ---- What the team gives ----

void CharacterEntity::SetPlacementFieldPosition(Define::FieldPosition placementFieldPosition) {
  f_placementFieldPosition = placementFieldPosition;
  f_status->CalcCorrectionFieldPosition(f_info != nullptr && f_info->fieldPosition == placementFieldPosition, true);
}

void CharacterEntity::CopyTeamCorrection(const CharacterEntity& srcCharacter) {
  using enum CharacterStatus::ParamCorrection::Type;
  // Takes over just these three corrections from the other; level, bonds and boards keep their own
  // values.
  for (const auto type : {Coach, SuitableFieldPosition, Captain}) f_status->CopyStatus(srcCharacter.status(), type, true);
}

void CharacterEntity::ResetTeamCorrection() {
  // The pieces go before the correction is reset, so that a later change of rank or level does not
  // bring their values back.
  f_equipmentEntities = {};
  f_status->ResetCorrectionEquipment();
  f_status->ResetCorrectionCoach();
  f_status->ResetCorrectionFieldPosition();
  f_status->CalcCorrectionCaptain(false);
  UpdateTeamCorrection({});
}

void CharacterEntity::EnableSpecialSkill(int32_t eventID, const StageInfo* stageInfo, bool initParamCorrection) {
  f_status->CalcCorrectionSpecialSkill(eventID, stageInfo, initParamCorrection);
}

void CharacterEntity::DisableSpecialSkill() { f_status->CalcCorrectionSpecialSkill(-1, nullptr, true); }

}  // namespace Orvane

/*
 * Spends a player's items or points on one character and saves the result. OnStartConnect looks
 * the character up and passes it to the Grow of the concrete request, which checks, takes the
 * cost, changes the character, logs it and ends in Save. Errors in Grow are set before anything is
 * taken, so a refusal leaves the player's data as it was. Requests paid with materials run them
 * through CheckMaterials with their own test of what fits. Success is set in the callback of the
 * save.
 */
#include "backend/requests/GrowthRequests.h"

#include "analytics/CharacterJson.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/SpecialMoveLearning.h"
#include "player/records/MissionChecker.h"
#include "player/records/RecordManager.h"
#include "rules/Flags.h"

#include <functional>
#include <map>

namespace Orvane::Network::Connector {

namespace {

/// What is wrong with using these up now. Nothing is, when the player has them all and each of them `fits`.
std::optional<ErrorCode> CheckMaterials(const StrengtheningMaterials& materials, int64_t time,
                                        const std::function<bool(const ItemInfo&)>& fits) {
  // An empty list is refused, so a caller that gets past this check knows that `fits` has accepted
  // at least one item.
  if (materials.empty()) return TalliskErrorId::ILLEGAL_ARGUMENT;
  // Counts what earlier entries of the same list claim, since an item may be listed twice. With 5
  // owned and entries of 3 and 3, the first passes, while the second finds 5 - 3 = 2 left and is a
  // shortage.
  std::map<int32_t, int64_t> taken;
  for (const auto& [itemID, num] : materials) {
    const ItemInfo* item = Data::GetItemInfo(itemID);
    // The null test comes first because `fits` takes a reference. Without the test for counts
    // below 1, a negative one would pass the comparison with the possessions.
    if (item == nullptr || num < 1 || !fits(*item)) return TalliskErrorId::ILLEGAL_ARGUMENT;
    if (!item->CanUse(time) || num > Reward::GetNumPossessions(itemID) - taken[itemID])
      return ErrorCode::Custom(ServerConnector::CUSTOM_ERROR_ID_SHORTAGE_ITEM);
    taken[itemID] += num;
  }
  return std::nullopt;
}

void Consume(int32_t itemID, int64_t num) {
  Reward::Consume(Reward::Route::CharacterStrengthening, itemID, static_cast<int32_t>(num));
}

}  // namespace

void GrowthRequest::OnStartConnect() {
  const std::shared_ptr<CharacterEntity> character = Work().serverSaveData->GetCharacterEntity(f_characterID);
  character != nullptr ? Grow(*character) : SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
}

void GrowthRequest::Save() {
  // What this has fulfilled is saved along with it.
  if (Work().missionChecker != nullptr) Work().missionChecker->CheckMission();
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
}

void CharacterStrengthen::Grow(CharacterEntity& character) {
  const StrengtheningAmounts reached = GetStrengthening(character), limits = GetStrengtheningLimits(character);
  const auto fits = [&](const ItemInfo& item) {
    // The number becomes an array index only after CanStrengthen has accepted the item, so that
    // test must stay on the left of the &&.
    const auto type = static_cast<size_t>(GetStrengthenType(item.itemEffectType));
    // Without room it would be thrown away.
    return CanStrengthen(character, item) && reached[type] < limits[type];
  };
  if (const auto error = CheckMaterials(f_materials, startConnectTime, fits)) return SetError(*error);
  // Made before the character changes and added to afterwards. Keep that order when moving steps.
  const GrowthLog log(character);
  StrengtheningMaterials forLevel, forValues;
  StrengtheningAmounts gains{};
  for (const auto& [itemID, num] : f_materials) {
    const ItemInfo& item = *Data::GetItemInfo(itemID);
    // Type 0 is experience. The recorded parameter types have the others one place lower, so type
    // 3 is recorded as parameter 2.
    const auto type = static_cast<int32_t>(GetStrengthenType(item.itemEffectType));
    // Gains add up per type: 3 items worth 100 and 2 worth 500 of the same type make 1300.
    gains[static_cast<size_t>(type)] += num * item.itemEffectTypeParam[0];
    Consume(itemID, num);
    // The same order, but for experience, which comes last.
    RecordManager::RecordStrengthen(
        f_characterID, type == 0 ? Define::CharacterParameterType::Exp : static_cast<Define::CharacterParameterType>(type - 1),
        static_cast<int32_t>(num));
    if (type == 0) Flags().strengthenDone = true;
    (type == 0 ? forLevel : forValues).push_back({itemID, num});
  }
  AddStrengthening(character, gains);
  if (!forLevel.empty()) {
    log.Add(HadoopLogType::CharacterLevelUp,
            {f_characterID, SpentJson(forLevel), static_cast<int32_t>(Reward::Route::CharacterStrengthening)});
    RecordManager::RecordLevelUPCharacter(character.level());
  }
  if (!forValues.empty()) log.Add(HadoopLogType::CharacterParameterLevelUp, {f_characterID, SpentJson(forValues)});
  Save();
}

void LevelCapRelease::Grow(CharacterEntity& character) {
  const LevelCapInfo* step = GetLevelCapRelease(character);
  // A step whose item ID is -1 skips the item test below and asks for points only.
  if (step == nullptr) return SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  // The item has to be there, and stays.
  if (step->itemID != -1 && Reward::GetNumPossessions(step->itemID) < step->itemNum)
    return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_ITEM));
  if (Reward::GetNumPossessions(Define::ITEM_ID_POINT) < step->money)
    return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_POINT));
  const GrowthLog log(character);
  Reward::Consume(Reward::Route::GameResult, Define::ITEM_ID_POINT, step->money);
  character.IncreaseLevelCap(character.levelCap() + 1, Reward::Route::GameResult, false);
  log.Add(HadoopLogType::CharacterLevelCapRelease, {f_characterID, SpentJson({{Define::ITEM_ID_POINT, step->money}})});
  RecordManager::RecordCharacterLevelCapBreak();
  Save();
}

void LimitBreak::Grow(CharacterEntity& character) {
  if (character.limitBreakExp() >= character.maxLimitBreakExp()) return SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  const auto fits = [&](const ItemInfo& item) { return CanBreakLimit(character, item); };
  if (const auto error = CheckMaterials(f_materials, startConnectTime, fits)) return SetError(*error);
  int64_t gain = 0;
  for (const auto& [itemID, num] : f_materials) {
    gain += num * Data::GetItemInfo(itemID)->itemEffectTypeParam[0];
    Consume(itemID, num);
  }
  // Read before the experience is added: materials may bring a break nearer without completing
  // one, and the flag below is set only when the count has moved.
  const int32_t count = character.limitBreakCount();
  const GrowthLog log(character);
  AddLimitBreakExp(character, gain);
  log.Add(HadoopLogType::CharacterLimitBreak, {f_characterID, SpentJson(f_materials)});
  if (character.limitBreakCount() != count) Flags().limitBreakDone = true;
  Save();
}

void SkillRelease::Grow(CharacterEntity& character) {
  const CharacterSkills skills = GetReleasableSkills(character);
  // An index past the end is treated like a released skill, so it ends as an illegal argument
  // without reading outside the list.
  const SkillObstacle obstacle = f_index < skills.size() ? GetSkillObstacle(character, skills, f_index) : SkillObstacle::Released;
  if (obstacle == SkillObstacle::Item) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_ITEM));
  if (obstacle != SkillObstacle::None) return SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  const auto& [itemID, count] = skills[f_index]->needItems.front();
  Consume(itemID, count);
  const GrowthLog log(character);
  character.EnableSkill(skills[f_index]->flagIndex);
  log.Add(HadoopLogType::CharacterSkillRelease,
          {f_characterID, skills[f_index]->effectID, SpentJson({{itemID, count}}), f_index});
  Flags().skillReleaseDone = true;
  Save();
}

void SpecialMoveStrengthen::Grow(CharacterEntity& character) {
  const auto fits = [&](const ItemInfo& item) { return CanStrengthenSpecialMove(character, f_slot, item); };
  if (const auto error = CheckMaterials(f_materials, startConnectTime, fits)) return SetError(*error);
  // CheckMaterials refuses an empty list, so CanStrengthenSpecialMove has accepted f_slot at least
  // once before it is used as an index here.
  CharacterEntity::SpecialMove& move = *character.specialMoves()[static_cast<size_t>(f_slot)];
  if (move.limitBreakExp() >= move.maxLimitBreakExp()) return SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  int64_t exp = move.limitBreakExp();
  for (const auto& [itemID, num] : f_materials) {
    exp += num * GetSpecialMoveExp(*Data::GetItemInfo(itemID));
    Consume(itemID, num);
  }
  const int32_t count = move.limitBreakCount();
  const GrowthLog log(character);
  // Summed in 64 bits and cut at the maximum before narrowing: 90 + 3 * 20 = 150 with a maximum of
  // 100 sets 100, and the 50 above it are lost.
  move.SetLimitBreakExp(static_cast<int32_t>(std::min<int64_t>(exp, move.maxLimitBreakExp())));
  log.Add(HadoopLogType::SpecialMoveLimitBreak, {f_characterID, SpentJson(f_materials), move.ID()});
  if (move.limitBreakCount() != count) RecordManager::RecordLevelUpSpecialMovePower(move.info->type, move.limitBreakCount());
  Flags().specialMoveStrengthenDone = true;
  Save();
}

void SpecialMoveLearn::Grow(CharacterEntity& character) {
  // May be null. The lambda tests for that, and CheckMaterials has to accept the one book through
  // it, so `book` can be dereferenced afterwards.
  const SecretBookInfo* book = Data::GetSecretBookInfo(f_bookID);
  const auto fits = [&](const ItemInfo&) {
    return book != nullptr && IsBookForLearning(character, *book) && CanSetSpecialMove(character, book->specialMoveInfo);
  };
  if (const auto error = CheckMaterials({{f_bookID, 1}}, startConnectTime, fits)) return SetError(*error);
  Consume(f_bookID, 1);
  // Read before learning replaces the move in this slot. A negative ID is logged as 0.
  const int32_t before = character.specialMoves()[LEARNING_SLOT]->ID();
  character.LearnSpecialMove(book->specialMoveID, LEARNING_SLOT, Reward::Route::CharacterStrengthening, false);
  HadoopLog::Add(HadoopLogType::SpecialMoveGet,
                 {book->specialMoveID, f_characterID, SpentJson({{f_bookID, 1}}), std::max(before, 0),
                  HadoopLog::List(std::array{character.specialMoves()[0]->ID(), character.specialMoves()[1]->ID()})});
  Save();
}

}  // namespace Orvane::Network::Connector

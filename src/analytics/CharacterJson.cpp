/*
 * Turns a character into the JSON that growth records carry. CharacterJson takes a snapshot of it,
 * from experience and parameters to equipment and skills. GrowthLog takes one when it is built and
 * another in Add, so the change to the character has to come between the two. SpentJson writes the
 * cost for such records.
 */
#include "analytics/CharacterJson.h"

#include "player/CharacterEntity.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

using engine::Json;

namespace {

Json ParamsJson(const CharacterParam& param) {
  // Not static, since it holds the values of the one param passed in.
  const std::pair<std::string_view, int32_t> VALUES[] = {{"gp", param.GP()},
                                                         {"tp", param.TP()},
                                                         {"kp", param.KP()},
                                                         {"sp", param.SP()},
                                                         {"kick", param.stepPointKick()},
                                                         {"dribble", param.stepPointDribble()},
                                                         {"block", param.stepPointBlock()},
                                                         {"catch", param.stepPointCatch()}};
  Json json;
  for (const auto& [name, value] : VALUES) json.Set(name, value);
  return json;
}

}  // namespace

Json CharacterJson(const CharacterEntity& character) {
  Json json;
  json.Set("id", character.ID());
  json.Set("exp", character.exp());
  json.Set("level", character.level());
  json.Set("level_cap", character.levelCap());
  json.Set("limit_break_exp", character.limitBreakExp());
  json.Set("limit_break_count", character.limitBreakCount());
  json.Set("rarity", static_cast<int32_t>(character.rarity()));
  json.Set("fan", character.numFans.value());
  // Receives the corrections of type Strengthening, while total_params comes from the status's own
  // total.
  CharacterParam strengthening;
  character.status().CopyToCharacterParamOfFixedCorrection(strengthening, CharacterStatus::CorrectionType::Strengthening);
  json.Set("total_params", ParamsJson(character.status().totalParam()));
  json.Set("strengthening_params", ParamsJson(strengthening));
  for (size_t slot = 0; slot < character.specialMoves().size(); ++slot) {
    const CharacterEntity::SpecialMove& move = *character.specialMoves()[slot];
    // Slots count from 0 and names from 1, so slot 0 gives special_move_1_id.
    const std::string name = "special_move_" + std::to_string(slot + 1);
    json.Set(name + "_id", move.ID());
    json.Set(name + "_limit_break_count", move.limitBreakCount());
    json.Set(name + "_grade", move.grade.value());
  }
  for (const auto& [part, name] : {std::pair<int32_t, std::string>{0, "equipment_id_upper"}, {1, "equipment_id_lower"}}) {
    const auto& equipment = character.GetEquipmentEntity(part);
    // A part without equipment still writes its three members, as 0, so the set of equipment
    // members does not vary.
    json.Set(name, equipment == nullptr ? 0 : equipment->ID());
    json.Set(name + "_primarykey", equipment == nullptr ? 0 : equipment->uniqueID.value());
    json.Set(name + "_limit_break_count", equipment == nullptr ? 0 : equipment->limitBreakCount());
  }
  // Set hands back the list stored in json, so the loop fills it in place. The list is flat: 2
  // under ID 5, then 1 under ID 7, give 5, 2, 7, 1.
  Json& stocks = json.Set("stock", Json::List());
  // The cast is for the call alone; the loop does not change the character.
  for (const auto& [ID, stock] : const_cast<CharacterEntity&>(character).GetStockDictionary()) {
    stocks.Append(ID);
    stocks.Append(stock->num.value());
  }
  json.Set("kizuna_ranks", HadoopLog::List(character.kizunaRanks()));
  json.Set("skill_flags", HadoopLog::List(character.SkillFlagsToArray()));
  return json;
}

Json SpentJson(const StrengtheningMaterials& materials) {
  Json spent = Json::List();
  for (const auto& [itemID, num] : materials) {
    spent.Append(itemID);
    spent.Append(num);
  }
  return spent;
}

void GrowthLog::Add(HadoopLog::LogType logType, std::vector<Json> values) const {
  // Without a log, the second snapshot would be wasted work.
  if (HadoopLog::Current() == nullptr) return;
  // The order counts, because HadoopLog::Add matches values to the event's members by position:
  // the caller's values first, then before, then after. f_before is copied, so Add can be called
  // again.
  values.push_back(f_before);
  // Read through a reference at this moment, so the character must still exist.
  values.push_back(CharacterJson(f_character));
  HadoopLog::Add(logType, std::move(values));
}

}  // namespace Orvane

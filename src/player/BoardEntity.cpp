/*
 * Holds who sits on a power-up board and works out what its gears give. Setting a character fills
 * in the hole's rarity from the player's characters, and UpdateEffect turns the rarities into gear
 * effects: first which gears are full, then whether the board is linked, then the values. Effects
 * are a cached result, so a change made without the update shows only after the next UpdateEffect.
 */
#include "player/BoardEntity.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr int32_t GEAR_HOLE_NUM = PowerUpBoardGearInfo::HOLE_NUM;
}

BoardEntity::BoardEntity(int32_t ID) : BoardEntity(ID, std::make_index_sequence<HOLE_NUM>()) {}

template <size_t... hole>
BoardEntity::BoardEntity(int32_t ID, std::index_sequence<hole...>)
    : ID(this, {.start = ID}), info(Data::GetPowerUpBoardInfo(ID)), f_characters{((void)hole, Character(this))...} {
  // A gear without a record keeps a null effect info and cannot become enabled.
  for (size_t gear = 0; info != nullptr && gear < f_gearEffects.size(); ++gear)
    if (info->gearInfos[gear] != nullptr) f_gearEffects[gear].info = info->gearInfos[gear]->effectInfo;
}

void BoardEntity::SetCharacterID(int32_t holeNo, int32_t characterID, bool effectUpdated) {
  f_characters.at(holeNo).ID = characterID;
  // Without the update even the hole's rarity stays that of the former occupant, until
  // UpdateEffectAllByCharacterEntity reads it anew.
  if (!effectUpdated) return;
  SetCharacterEntity(holeNo, characterID);
  UpdateEffect();
}

void BoardEntity::SetCharacterEntity(int32_t holeNo, int32_t characterID) {
  Character& hole = f_characters.at(holeNo);
  const auto* character = characterID == -1 ? nullptr : Work().serverSaveData->characterDictionary.Find(characterID);
  hole.rarity = character == nullptr ? -1 : +(*character)->rarity();
}

void BoardEntity::SetCharacterRarity(int32_t holeNo, int32_t rarity) {
  f_characters.at(holeNo).rarity = rarity;
  UpdateEffect();
}

void BoardEntity::UpdateEffectAllByCharacterEntity() {
  for (int32_t hole = 0; hole < HOLE_NUM; ++hole) SetCharacterEntity(hole, f_characters[hole].ID);
  UpdateEffect();
}

void BoardEntity::UpdateEffect() {
  if (info == nullptr) return;
  std::array<int32_t, PowerUpBoardInfo::GEAR_NUM> rarities;
  for (size_t gear = 0; gear < rarities.size(); ++gear) {
    // An empty hole has rarity -1, which wins the minimum and leaves the gear disabled: 4, 2 and 3
    // give 2, but 4, -1 and 3 give -1.
    rarities[gear] = +Define::Rarity::SSS;
    for (int32_t hole = 0; hole < GEAR_HOLE_NUM; ++hole)
      rarities[gear] = std::min(rarities[gear], f_characters[gear * GEAR_HOLE_NUM + hole].rarity.value());
    f_gearEffects[gear].enabled = rarities[gear] >= 0 && info->gearInfos[gear] != nullptr;
  }
  f_fullHole = std::ranges::all_of(f_gearEffects, &Effect::enabled);
  // Needs the enabled flags set above, and decides which value table is read below.
  f_linked = std::ranges::all_of(info->lines, [this](const PowerUpBoardInfo::Line& line) { return IsLineLinked(line); });
  for (size_t gear = 0; gear < rarities.size(); ++gear) {
    // A disabled gear keeps its old values, so readers must look at enabled first.
    if (!f_gearEffects[gear].enabled) continue;
    const auto& values = f_linked ? info->gearInfos[gear]->linkEffectValues : info->gearInfos[gear]->effectValues;
    for (size_t i = 0; i < values.size(); ++i)
      f_gearEffects[gear].values[i] = values[i][static_cast<Define::Rarity>(rarities[gear])];
  }
}

bool BoardEntity::IsLineLinked(const PowerUpBoardInfo::Line& line) const {
  for (size_t i = 0; i < line.gearIDs.size(); ++i) {
    const int32_t gear = info->ToGearNo(line.gearIDs[i]);
    const int32_t hole = gear * GEAR_HOLE_NUM + line.holeNos[i];
    // An unknown gear ID gives a negative gear, which has to be caught before it indexes the
    // effects.
    if (gear < 0 || hole < 0 || hole >= HOLE_NUM || !f_gearEffects[gear].enabled) return false;
    const CharacterInfo* character = Data::GetCharacterInfo(f_characters[hole].ID);
    if (character == nullptr || !character->HasFeature(line.characterFeatureType, line.characterFeatureArgument)) return false;
  }
  return true;
}

}  // namespace Orvane

/*
 * Works out how strong an action is before the match acts on it. CalcBasePower takes the live or
 * the total values of the character, CalcStepPowers settles which step points count, and
 * StepPointToPower looks up a main and a second power for them. The constexpr overload in the
 * header joins these with GP, level and the move's own power. Nothing is stored between calls.
 */
#include "player/strength/BasePower.h"

#include "framework/Mathf.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/SpecialMoves.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

StepPowers StepPointToPower(Define::SpecialMoveType specialMoveType, int32_t stepPointKick, int32_t stepPointDribble,
                            int32_t stepPointBlock, int32_t stepPointCatch) {
  // A step point without a row in the table counts as power 0.
  const auto power = [](int32_t stepPoint, int32_t CharacterParamInfo::* cell) {
    const StepPointInfo* step = Data::GetStepPointInfo(stepPoint);
    return step == nullptr ? 0 : step->param.*cell;
  };
  using Param = CharacterParamInfo;
  switch (specialMoveType) {
    // For example, a main power of 40 and a second power of 20 make a rate of 40 / 20 + 20 / 40 =
    // 2.5.
    case Define::SpecialMoveType::Shoot:
      return {power(stepPointKick, &Param::powerKick), power(stepPointDribble, &Param::powerDribble)};
    // The second power is the kick column in the row of the block step point.
    case Define::SpecialMoveType::Dribble:
      return {power(stepPointDribble, &Param::powerDribble), power(stepPointBlock, &Param::powerKick)};
    case Define::SpecialMoveType::Block:
      return {power(stepPointBlock, &Param::powerBlock), power(stepPointDribble, &Param::powerDribble)};
    case Define::SpecialMoveType::Keeper:
      return {power(stepPointCatch, &Param::powerCatch), power(stepPointBlock, &Param::powerBlock)};
    default: return {};
  }
}

StepPowers CalcStepPowers(const CharacterEntity::SpecialMove& specialMove, const CharacterParam& param) {
  const SpecialMoveInfo* info = specialMove.info;
  int32_t stepPoints[] = {param.stepPointKick(), param.stepPointDribble(), param.stepPointBlock(), param.stepPointCatch()};
  // The move type is the index, so the order of stepPoints must match the numbers of the types.
  // Only the main step point is replaced; the second stays the character's own.
  if (info->category == Define::SpecialMoveCategory::Override && info->type != Define::SpecialMoveType::None)
    stepPoints[+info->type] = specialMove.CalcTotalStepPointMainOfOverrideCharacter();
  return StepPointToPower(info->type, stepPoints[0], stepPoints[1], stepPoints[2], stepPoints[3]);
}

float CalcBasePower(const CharacterEntity::SpecialMove& specialMove, const CharacterEntity& characterEntity,
                    bool totalParamUsed, int32_t limitBreakCount) {
  // CalcStepPowers reads info without a check, so a move without a record has to end here.
  if (specialMove.info == nullptr) return 0;
  const CharacterParam& param = totalParamUsed ? characterEntity.status().totalParam() : characterEntity.status().param();
  return CalcBasePower(static_cast<float>(specialMove.CalcPower(limitBreakCount)), characterEntity.level(), param.GP(),
                       CalcStepPowers(specialMove, param));
}

int32_t CalcBasePowerToInt(const CharacterEntity::SpecialMove& specialMove, const CharacterEntity& characterEntity,
                           bool totalParamUsed) {
  return Mathf::RoundToInt(CalcBasePower(specialMove, characterEntity, totalParamUsed));
}

}  // namespace Orvane

/*
 * Measures a character's growth as parts of a whole, one helper for each share that takes more
 * than a division. The result is a snapshot that does not follow later changes, and the character
 * is left as he is, since the training for comparison happens on copies.
 */
#include "screens/profile/GrowthRates.h"

#include "framework/Define.h"
#include "masterdata/Characters.h"
#include "player/CharacterEntity.h"
#include "player/KizunaPartners.h"
#include "player/strength/CharacterStatus.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr int32_t LIMIT_BREAK_MAX = 9;

// A whole of 0 gives 0 instead of a division by zero. Nothing is cut off above, so a part larger
// than the whole gives more than 1.
float Share(int32_t part, int32_t whole) { return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0; }

int32_t SumOf(const CharacterEntity& character) {
  const CharacterParam& total = character.status().totalParam();
  return total.GP() + total.TP() + total.stepPointKick() + total.stepPointDribble() + total.stepPointBlock() +
         total.stepPointCatch();
}

/// Levels and values together, between a beginner and the best that the rank allows.
float GetPowerRate(const CharacterEntity& character) {
  using enum StrengtheningEXPType;
  constexpr int32_t MORE_THAN_ANY_LIMIT = 100000;
  // The cap is set before the experience, so that maxExp() is asked of a copy that already has the
  // new cap.
  const auto train = [&](int32_t levelCap, bool best) {
    const std::shared_ptr<CharacterEntity> copy = character.CreateCopy();
    copy->SetLevelCap(levelCap);
    copy->SetExp(best ? copy->maxExp() : 0);
    for (const StrengtheningEXPType type : {GP, TP, Kick, Dribble, Block, Catch})
      copy->SetStrengtheningExps(type, best ? MORE_THAN_ANY_LIMIT : 0);
    return copy;
  };
  // What the team adds to the character itself is on no copy.
  const int32_t beginner = SumOf(*train(character.levelCap(), false));
  // At level 11 with a sum of 300, a beginner's sum of 200 and a best of level 101 with 700, the
  // share is (10 + 100) / (100 + 500), about 0.18. The beginner's sum is taken off both sides, so
  // an untrained character at level 1 starts at 0.
  const std::shared_ptr<CharacterEntity> best = train(Define::CHARACTER_LEVEL_CAP_MAX, true);
  return Share(character.level() - 1 + SumOf(*character.CreateCopy()) - beginner, best->maxLevel() - 1 + SumOf(*best) - beginner);
}

float GetSkillRate(const CharacterEntity& character) {
  int32_t released = 0, all = 0;
  if (const CharacterSkillInfo* skills = character.info()->skillInfo)
    for (const CharacterSkillInfo::Skill& skill : skills->skillList) {
      // Skills above S count neither as released nor in the whole: of eight with two above S,
      // three released give 3 / 6. Without any skill info the share is 0.
      if (skill.rarity > Define::Rarity::S) continue;
      ++all;
      released += character.IsSkllEnabled(skill.flagIndex);
    }
  return Share(released, all);
}

float GetSpecialMoveRate(const CharacterEntity& character) {
  int32_t limitBreaks = 0;
  // An empty slot adds nothing, but the whole still covers all slots, so it holds the share down.
  for (const auto& move : character.specialMoves())
    if (move != nullptr && move->ID() != -1) limitBreaks += move->limitBreakCount();
  return Share(limitBreaks, LIMIT_BREAK_MAX * SPECIAL_MOVE_SLOT_NUM);
}

float GetKizunaRate(const CharacterEntity& character) {
  const KizunaEffects effects(GetKizunaPartners(*character.info()));
  // The -1 keeps a character without such effects apart from one whose effects are all still idle,
  // who gets 0.
  return effects.all > 0 ? Share(effects.acting, effects.all) : -1;
}

}  // namespace

GrowthRates::GrowthRates(const CharacterEntity& character)
    : power(GetPowerRate(character)), limitBreak(Share(character.limitBreakCount(), LIMIT_BREAK_MAX)),
      skill(GetSkillRate(character)), specialMove(GetSpecialMoveRate(character)),
      rank(Share(+character.rarity(), +Define::Rarity::S)), kizuna(GetKizunaRate(character)) {}

}  // namespace Orvane

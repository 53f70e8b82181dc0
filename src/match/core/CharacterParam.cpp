/*
 * Fills a character's numbers from master data and locks the pools that its aura does not use. Set
 * obeys the locks, so the mask has to be updated before the copy for locked pools to come out as
 * 0.
 */
#include "match/core/CharacterParam.h"

#include "masterdata/Characters.h"

namespace Orvane {

void CharacterParam::UpdateValueMask(const CharacterInfo* characterInfo) {
  if (characterInfo == nullptr) return;
  const auto lock = [this](auto... pools) { (DisableUpdateValue(pools), ...); };
  using enum ValueType;
  switch (characterInfo->aura) {
    case Define::Aura::None:
    case Define::Aura::Incarnation:
    case Define::Aura::Blendor: return lock(KP, SP);
    case Define::Aura::Armed: return lock(GP, TP, SP);
    case Define::Aura::Soul: return lock(GP, TP, KP);
  }
}

void CharacterParam::CopyBaseParamFromCharacterParamInfo(const CharacterParamInfo& characterParamInfo) {
  // The cells follow the order of ValueType from GP on; both must change together.
  for (size_t i = 0; i < CHARACTER_PARAM_CELLS.size(); ++i)
    Set(static_cast<ValueType>(i), characterParamInfo.*CHARACTER_PARAM_CELLS[i]);
}

int32_t CharacterParam::SearchMinimumStepPoint() const {
  return std::max(0, std::min({stepPointKick(), stepPointDribble(), stepPointBlock(), stepPointCatch()}));
}

}  // namespace Orvane

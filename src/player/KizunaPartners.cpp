/*
 * Pairs a character with his bond partners and sums up what the bonds do. GetKizunaPartners fills
 * a fixed array, in which hidden bonds stay empty, and KizunaEffects merges its entries into one
 * sorted list.
 */
#include "player/KizunaPartners.h"

#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"

#include <algorithm>

namespace Orvane {

// The test of info comes first because an empty partner has a null bond too.
bool KizunaPartner::HasEffect(int32_t rank) const { return info != nullptr && bond->effectIDs[static_cast<size_t>(rank)] > 0; }
bool KizunaPartner::IsActing(int32_t rank) const { return entity != nullptr && +entity->rarity() >= rank; }

KizunaPartners GetKizunaPartners(const CharacterInfo& info) {
  KizunaPartners partners;
  if (info.kizunaInfo == nullptr) return partners;
  for (size_t i = 0; i < partners.size(); ++i) {
    const KizunaTargetInfo& bond = info.kizunaInfo->kizunaTarget[i];
    if (!bond.kizunaHide)
      partners[i] = {&bond, Data::GetCharacterInfo(bond.targetCharacterID),
                     Work().serverSaveData->GetCharacterEntity(bond.targetCharacterID)};
  }
  return partners;
}

KizunaEffects::KizunaEffects(const KizunaPartners& partners) {
  for (const KizunaPartner& partner : partners) {
    for (int32_t rank = 0; rank < KizunaTargetInfo::EFFECT_NUM; ++rank) {
      const KizunaInfo* info =
          partner.HasEffect(rank) ? Data::GetKizunaInfo(partner.bond->effectIDs[static_cast<size_t>(rank)]) : nullptr;
      if (info == nullptr) continue;
      // Counts effects that do not act yet as well, so acting never exceeds all.
      ++all;
      auto effect = std::ranges::find_if(list, [info](const Effect& other) {
        return other.kizunaInfo->effectType == info->effectType && other.kizunaInfo->effectArgument == info->effectArgument;
      });
      // Inserting may move the list, so the returned iterator is used. An effect that nobody sets
      // off stays listed with count 0.
      if (effect == list.end()) effect = list.insert(effect, {info});
      if (!partner.IsActing(rank)) continue;
      ++acting;
      // Adds amounts, not partners: two acting effects of one kind with 5 and 3 give count 8 and
      // acting 2.
      effect->count += partner.bond->effectParams[static_cast<size_t>(rank)];
    }
  }
  // Stable, so effects with equal sort values stay in the order they were found.
  std::ranges::stable_sort(list, {}, [](const Effect& effect) { return effect.kizunaInfo->sort; });
}

std::string GetKizunaDescription(const KizunaInfo& info, int32_t count) {
  return engine::Replace(info.description, "{0}", engine::ToText(count));
}

}  // namespace Orvane

#pragma once

#include "framework/Define.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Orvane {

class CharacterEntity;
struct CharacterInfo;
struct KizunaInfo;
struct KizunaTargetInfo;

/// Somebody whom a character has a bond with. The bond acts once the player has him, and does more with each of his ranks.
struct KizunaPartner {
  const KizunaTargetInfo* bond = nullptr;
  /// Null where the character has nobody.
  CharacterInfo* info = nullptr;
  /// Null until the player has him.
  std::shared_ptr<CharacterEntity> entity;

  bool HasEffect(int32_t rank) const;
  bool IsActing(int32_t rank) const;
};

using KizunaPartners = std::array<KizunaPartner, Define::KIZUNA_CHARACTER_NUM>;
KizunaPartners GetKizunaPartners(const CharacterInfo& info);

/// What all bonds of a character do for him together.
struct KizunaEffects {
  struct Effect {
    const KizunaInfo* kizunaInfo;
    /// How many of them act.
    int32_t count = 0;
  };

  explicit KizunaEffects(const KizunaPartners& partners);

  /// One for each thing that grows.
  std::vector<Effect> list;
  int32_t acting = 0, all = 0;
};

/// "{0}" is how much.
std::string GetKizunaDescription(const KizunaInfo& info, int32_t count);

}  // namespace Orvane

#pragma once

#include "framework/DefineTypes.h"
#include "masterdata/Characters.h"
#include "player/Strengthening.h"

#include <array>
#include <cstdint>
#include <vector>

namespace Orvane {

/// What it takes to raise a character by one rank, and which of the player's materials are to go for it. There are three
/// needs: a material for the rank, one for the position and one for the element.
class RankupPlan {
 public:
  static constexpr size_t NEED_NUM = EvolutionInfo::NEED_ITEM_NUM;
  /// Further materials stay out of it.
  static constexpr size_t MATERIAL_MAX = 7;

  struct Material {
    const ItemInfo* item = nullptr;
    /// Which of the needs it counts for.
    size_t need = 0;
    int32_t num = 0, numSelects = 0;
  };

  /// As many as are needed are chosen already, what comes first before the rest.
  explicit RankupPlan(const CharacterEntity& character);

  /// Null when materials cannot raise the character any more.
  const EvolutionInfo* cost() const { return f_cost; }
  const std::vector<Material>& materials() const { return f_materials; }
  int32_t GetNeed(size_t need) const { return f_cost->needItems[need].count; }
  int32_t GetNumSelects(size_t need) const;
  StrengtheningMaterials GetSelection() const;
  /// Since `SelectMax`, by the sums.
  bool IsChanged() const;

  bool IsLevelReached() const { return f_levelReached; }
  bool HasPoints() const;
  bool IsSatisfied(size_t need) const { return GetNumSelects(need) == GetNeed(need); }
  bool CanRankup() const;

  // One more or less of a material. Beyond the last comes none, and below none as many as are missing.
  void Add(size_t index);
  void Remove(size_t index);
  void SelectMax();
  /// False when something is not there, is of no use, or is more than needed.
  bool Select(const StrengtheningMaterials& selection);

 private:
  void FindMaterials(const CharacterEntity& character);
  int32_t GetMissing(size_t need) const { return GetNeed(need) - GetNumSelects(need); }

  const EvolutionInfo* f_cost = nullptr;
  bool f_levelReached = false;
  std::vector<Material> f_materials;
  std::array<int32_t, NEED_NUM> f_maxSelects{};
};

/// The ranks to which a character can rise at once, because the player has got it again with a better one.
std::vector<Define::Rarity> GetStockedRarities(const CharacterEntity& character);
/// What a rise adds to the limit breaks: the rank that is left, and all spare copies on the way.
int32_t GetRankupLimitBreakExp(CharacterEntity& character, Define::Rarity rarity);
/// The character begins anew at the first level.
void Rankup(CharacterEntity& character, Define::Rarity rarity, int32_t limitBreakExp);

}  // namespace Orvane

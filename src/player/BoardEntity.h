#pragma once

#include "masterdata/PowerUpBoards.h"
#include "player/Entity.h"

#include <array>
#include <cstdint>
#include <memory>

namespace Orvane {

class CharacterEntity;

/// What a full gear of a power-up board gives to characters.
struct BoardEffect {
  const PowerUpBoardEffectInfo* info = nullptr;
  std::array<int32_t, PowerUpBoardEffectInfo::EFFECT_NUM> values{};
  bool enabled = false;
};

/// A power-up board of the player: characters fill the holes of its four gears. The weakest of a full gear decides how
/// much it gives; a linked board gives more.
class BoardEntity final : public TrackedEntity<BoardEntity> {
 public:
  using Effect = BoardEffect;
  static constexpr int32_t HOLE_NUM = PowerUpBoardInfo::GEAR_NUM * PowerUpBoardGearInfo::HOLE_NUM;

  /// A hole; -1 where nobody sits.
  struct Character {
    explicit Character(Entity* parentEntity) : ID(parentEntity, {.start = -1}), rarity(parentEntity, {.start = -1}) {}
    TRACKED_FIELDS(ID, rarity)

    TrackedInt ID;
    TrackedInt rarity;
  };

  explicit BoardEntity(int32_t ID);
  TRACKED_FIELDS(ID, f_characters, f_rewardItemIDs)

  /// With `effectUpdated` the player's character takes the seat and the effects follow.
  void SetCharacterID(int32_t holeNo, int32_t characterID, bool effectUpdated);
  void SetCharacterEntity(int32_t holeNo, int32_t characterID);
  void SetCharacterRarity(int32_t holeNo, int32_t rarity);
  int32_t GetCharacterID(int32_t holeNo) const { return f_characters.at(holeNo).ID; }
  int32_t GetCharactaerRarity(int32_t holeNo) const { return f_characters.at(holeNo).rarity; }
  void SetRewardItemID(int32_t gearNo, int32_t itemID) { f_rewardItemIDs[gearNo] = itemID; }
  int32_t GetRewardItemID(int32_t gearNo) const { return f_rewardItemIDs[gearNo]; }

  const std::array<Effect, PowerUpBoardInfo::GEAR_NUM>& gearEffects() const { return f_gearEffects; }
  const Effect& GetGearEffect(int32_t gearNo) const { return f_gearEffects.at(gearNo); }
  bool IsGearFullHole(int32_t gearNo) const { return GetGearEffect(gearNo).enabled; }
  bool IsDiskFullHole() const { return f_fullHole; }
  bool IsLinked() const { return f_linked; }
  /// Both its gears are full, and who sits at its ends fits.
  bool IsLineLinked(const PowerUpBoardInfo::Line& line) const;
  void UpdateEffectAllByCharacterEntity();
  /// Until this runs, the effects are those of the last time.
  void UpdateEffect();

  TrackedInt ID;
  const PowerUpBoardInfo* const info;

 private:
  template <size_t... hole>
  BoardEntity(int32_t ID, std::index_sequence<hole...>);

  std::array<Character, HOLE_NUM> f_characters;
  TrackedIntArray<PowerUpBoardInfo::GEAR_NUM> f_rewardItemIDs{this, {.start = -1}};
  std::array<Effect, PowerUpBoardInfo::GEAR_NUM> f_gearEffects;
  bool f_linked = false, f_fullHole = false;
};

}  // namespace Orvane

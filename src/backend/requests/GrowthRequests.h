#pragma once

#include "backend/requests/ServerConnector.h"
#include "player/Strengthening.h"

namespace Orvane::Network::Connector {

/// Makes one of the player's characters better: each checks everything, takes what it costs and saves, all in one step.
class GrowthRequest : public ServerConnector {
 protected:
  GrowthRequest(std::string_view name, int32_t characterID) : ServerConnector(name, ApiType::None), f_characterID(characterID) {}

  void OnStartConnect() final;
  virtual void Grow(CharacterEntity& character) = 0;
  /// The last step of what has succeeded.
  void Save();

  const int32_t f_characterID;
};

/// Materials raise the level and the values.
class CharacterStrengthen final : public GrowthRequest {
 public:
  CharacterStrengthen(int32_t characterID, StrengtheningMaterials materials)
      : GrowthRequest("CharacterStrengthen", characterID), f_materials(std::move(materials)) {}

 private:
  void Grow(CharacterEntity& character) override;

  const StrengtheningMaterials f_materials;
};

/// A character at the highest level of his cap can grow further.
class LevelCapRelease final : public GrowthRequest {
 public:
  explicit LevelCapRelease(int32_t characterID) : GrowthRequest("LevelCapRelease", characterID) {}

 private:
  void Grow(CharacterEntity& character) override;
};

/// Materials bring limit breaks nearer.
class LimitBreak final : public GrowthRequest {
 public:
  LimitBreak(int32_t characterID, StrengtheningMaterials materials)
      : GrowthRequest("LimitBreak", characterID), f_materials(std::move(materials)) {}

 private:
  void Grow(CharacterEntity& character) override;

  const StrengtheningMaterials f_materials;
};

/// The next skill is released for its item. `index` is its place among the releasable ones.
class SkillRelease final : public GrowthRequest {
 public:
  SkillRelease(int32_t characterID, size_t index) : GrowthRequest("SkillRelease", characterID), f_index(index) {}

 private:
  void Grow(CharacterEntity& character) override;

  const size_t f_index;
};

/// Lessons and further books make the special move in one of a character's slots better.
class SpecialMoveStrengthen final : public GrowthRequest {
 public:
  SpecialMoveStrengthen(int32_t characterID, int32_t slot, StrengtheningMaterials materials)
      : GrowthRequest("SpecialMoveStrengthen", characterID), f_slot(slot), f_materials(std::move(materials)) {}

 private:
  void Grow(CharacterEntity& character) override;

  const int32_t f_slot;
  const StrengtheningMaterials f_materials;
};

/// A book teaches its special move. The one that was in its place is forgotten.
class SpecialMoveLearn final : public GrowthRequest {
 public:
  SpecialMoveLearn(int32_t characterID, int32_t bookID) : GrowthRequest("SpecialMoveLearn", characterID), f_bookID(bookID) {}

 private:
  void Grow(CharacterEntity& character) override;

  const int32_t f_bookID;
};

}  // namespace Orvane::Network::Connector

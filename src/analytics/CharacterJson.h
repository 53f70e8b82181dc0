#pragma once

#include "analytics/HadoopLog.h"
#include "player/Strengthening.h"

namespace Orvane {

class CharacterEntity;

/// All that a character has grown to, as the log tells it.
engine::Json CharacterJson(const CharacterEntity& character);
/// What growth has cost: pairs of an item and how many.
engine::Json SpentJson(const StrengtheningMaterials& materials);

/// Growth is told by what the character was before and is after it:
///
///   GrowthLog log(character);
///   character.SetLimitBreakExp(…);
///   log.Add(HadoopLog::LogType::CharacterLimitBreak, {character.ID(), spent});
class GrowthLog {
 public:
  explicit GrowthLog(const CharacterEntity& character)
      : f_character(character), f_before(HadoopLog::Current() == nullptr ? engine::Json() : CharacterJson(character)) {}

  void Add(HadoopLog::LogType logType, std::vector<engine::Json> values) const;

 private:
  const CharacterEntity& f_character;
  const engine::Json f_before;
};

}  // namespace Orvane

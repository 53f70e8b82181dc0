#pragma once

#include "engine/EnumArray.h"
#include "framework/DefineTypes.h"
#include "player/BattleRecords.h"

#include <array>
#include <string>

namespace Orvane {

class CharacterEntity;
struct RecordInfo;

/// Everything that is counted of the player, as the lines of the book of records.
class RecordTexts {
 public:
  RecordTexts();

  /// Lines that nothing counts stay as their table has them.
  std::string Describe(const RecordInfo& recordInfo) const;

  // The player's characters.
  engine::EnumArray<Define::Rarity, int32_t> numByRarity;
  engine::EnumArray<Define::FieldPosition, int32_t> numByPosition;

 private:
  struct Best {
    int32_t characterID = -1, value = 0;
  };
  static constexpr size_t BEST_NUM = 10;

  std::string DescribeBestMove(const std::string& format) const;
  static std::string DescribeBest(const std::string& format, const Best& best);

  TotalBattleRecordEntity f_all{0}, f_story{0}, f_stadium{0};
  BestBattleRecordEntity f_best{0};
  /// One for each line that names a character.
  std::array<Best, BEST_NUM> f_bestCharacters;
};

}  // namespace Orvane

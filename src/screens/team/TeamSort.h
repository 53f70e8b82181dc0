#pragma once

#include "player/LocalSaveData.h"
#include "screens/team/SortDialog.h"

namespace Orvane {

struct SpecialMoveInfo;

/// Which characters a list shows, and in which order.
struct CharacterCriteria {
  CharacterSort sort;
  SpecialMoveSort specialMoveSort;
};

/// How the player wants to see lists of characters. Its settings are those of this device.
class TeamSort final : public SortDialog {
 public:
  TeamSort();
  /// For the book of all characters, which has its own settings and starts with `first`.
  TeamSort(CharacterCriteria& book, const CharacterSort& first);

  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void AddChoices() override;
  void ToggleFilter(size_t word, int32_t value) override;
  bool IsFilterOn(size_t word, int32_t value) const override;
  void UpdateImages() override;
  void Reset() override;
  void ResetPage() override;
  void Save() override;

  void SetSort(const CharacterSort& sort);
  /// Those of the chosen series, with somebody whom the player has.
  void ListAffiliations();
  void ListSkills();
  /// Those that the buttons above them let through.
  void ListSpecialMoves();
  bool IsOffered(const SpecialMoveInfo& move) const;

  CharacterCriteria* const f_book = nullptr;
  const CharacterSort f_first;
  CharacterSort f_characterSort;
  SpecialMoveSort f_specialMoveSort;
};

}  // namespace Orvane

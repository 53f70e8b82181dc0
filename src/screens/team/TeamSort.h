#pragma once

#include "player/LocalSaveData.h"
#include "ui/Dialog.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace Orvane {

/// How the player wants to see lists of characters: in which order, and who of them. Its settings are those of this device.
class TeamSort final : public Dialog {
 public:
  enum class Mode : int32_t { Sort, Filtering1, Num };
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_CHANGE = 1;

  TeamSort();

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  /// A key to sort by, or a value that a filter lets through.
  struct Choice {
    std::string text;
    int32_t number = 0;
    /// Of `CharacterSort::filter1`; without it `number` is a key.
    std::optional<size_t> filter;
  };
  /// Two choices side by side, or a heading above them.
  struct Row {
    std::string heading;
    std::vector<Choice> choices;
  };

  void AddChoices(Mode mode, std::vector<Choice> choices);
  void AddFilters();
  void SetUpRows(Mode mode);
  bool IsChosen(const Choice& choice) const;
  void UpdateImages();

  CharacterSort f_sort;
  Mode f_mode = Mode::Sort;
  std::array<std::vector<Row>, static_cast<size_t>(Mode::Num)> f_rows;
};

}  // namespace Orvane

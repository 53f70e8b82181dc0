#pragma once

#include "player/LocalSaveData.h"
#include "ui/Dialog.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace Orvane {

enum class DataListType : int32_t;

/// Which entries of a list are shown, and in which order.
struct ListSort {
  SortOrder order = SortOrder::Ascend;
  int32_t sortType = 0;
  /// A bit for each value that a kind of filter lets through. Nothing is filtered by a kind without any.
  std::array<int32_t, 7> filter1{};

  bool operator==(const ListSort&) const = default;
};

/// How the player wants to see a list: a page of keys to sort by, and pages of filters. What is chosen is a copy until OK.
class SortDialog : public Dialog {
 public:
  enum class Mode : int32_t { Sort, Filtering1, Filtering2, Filtering3, Filtering4, Num };
  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_CHANGE = 1;

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 protected:
  /// Its values are named by a list of the master data, then by texts of their own.
  struct FilterKind {
    size_t word;
    const char* heading;
    int32_t count = 0;
    std::optional<DataListType> list{};
    std::array<const char*, 4> texts{};
    /// The bits of those of the list that there are.
    uint32_t offered = ~0u;
  };
  /// A key to sort by, or a value that a filter lets through.
  struct Choice {
    std::string text;
    int32_t number = 0;
    /// The word of the filter; without it `number` is a key.
    std::optional<size_t> filter{};
    /// Signs of a special move: its kind and its attribute.
    std::array<std::string_view, 2> signs{};
  };

  SortDialog(const ListSort& sort, Mode mode, int32_t numPages = 2);

  virtual void AddChoices() = 0;
  virtual void Reset() = 0;
  /// Only what the page in front holds.
  virtual void ResetPage();
  virtual void Save() = 0;
  virtual void ToggleFilter(size_t word, int32_t value) { f_sort.filter1[word] ^= 1 << value; }
  virtual bool IsFilterOn(size_t word, int32_t value) const { return (f_sort.filter1[word] >> value & 1) != 0; }
  virtual void UpdateImages();
  /// In the order of their numbers.
  void AddKeys(const std::vector<std::string>& names);
  template <class Key, class NameOf>
  void AddKeys(const std::vector<Key>& keys, NameOf nameOf) {
    std::vector<Choice> choices;
    for (const Key key : keys) choices.push_back({nameOf(key), static_cast<int32_t>(key), {}});
    AddRows(Mode::Sort, std::move(choices));
  }
  void AddFilter(const FilterKind& kind);
  /// A page of its own. It can get others while the dialog is open.
  void SetChoices(Mode mode, std::vector<Choice> choices);
  Mode GetMode() const { return f_mode; }
  static std::string Page(Mode mode);

  ListSort f_sort;

 private:
  /// Two choices side by side, or a heading above them.
  struct Row {
    std::string heading;
    std::vector<Choice> choices;
  };

  void AddRows(Mode mode, std::vector<Choice> choices);
  void SetUpRows(Mode mode);
  void SetUpTabs();
  bool IsChosen(const Choice& choice) const;

  Mode f_mode;
  const int32_t f_numPages;
  std::array<std::vector<Row>, static_cast<size_t>(Mode::Num)> f_rows;
};

}  // namespace Orvane

#pragma once

#include "player/CharacterEntity.h"
#include "screens/growth/StrengtheningMode.h"
#include "screens/items/SpecialMoveSort.h"

#include <array>

namespace Orvane {

class SpecialMoveCard;
struct SecretBookInfo;

/// The two special moves of a character. The player chooses one, to make it stronger or to have another learnt in its place,
/// and the list shows the books and lessons for that.
class SpecialMoveMode final : public MaterialMode {
 public:
  explicit SpecialMoveMode(CharacterStrengthening& screen);

  void OnLoad() override;
  void OnMenuSpriteSet(MenuSprite& panel) override;
  void Refresh() override;
  void Restock() override;
  void OnUpdate() override;
  bool IsBusy() const override { return f_growingCard != nullptr; }
  void OnScrolling(MenuSprite& row, int32_t index) override;
  void OnButton(std::string_view buttonName) override;
  void OnRowButton(int32_t index, std::string_view buttonName) override;
  void Decide() override;
  std::string_view GetDecideLabel() const override;

 private:
  enum class SpecialMoveStrengthenType : int32_t { None, Add, Change };

  bool HasRoom(const ScrollItemInfo& item) const override;
  void OnFull(const ScrollItemInfo& item) override;
  void UpdateSelection() override;

  void Choose(int32_t slot, SpecialMoveStrengthenType type);
  void OpenSort();
  /// The one in the chosen slot.
  CharacterEntity::SpecialMove& move() const { return *character().specialMoves()[static_cast<size_t>(f_slot)]; }

  // The list
  void ShowList();
  void AddBooks(const std::function<bool(const SecretBookInfo&)>& fits);
  void ListMoves();
  void ListLessons();
  void TouchBook(ScrollItemInfo& item);
  const ScrollItemInfo* GetChosenBook() const;
  /// With what the move has already. It may be more than the move can take.
  int64_t GetChosenExp() const;
  int32_t GetNewCost() const;

  // What becomes of it
  void Strengthen();
  void Learn();

  SpecialMoveSortDialog::Sort f_sort;
  std::array<engine::Ref<SpecialMoveCard>, 2> f_specialMoveCards;
  /// A touch tells all about a move, while the screen waits for one.
  bool f_cardsEnabled = false;
  /// -1: none.
  int32_t f_slot = -1;
  SpecialMoveStrengthenType f_specialMoveStrengthenType = SpecialMoveStrengthenType::None;
  /// It counts up.
  engine::Ref<SpecialMoveCard> f_growingCard;
};

}  // namespace Orvane

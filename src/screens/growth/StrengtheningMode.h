#pragma once

#include "player/Strengthening.h"
#include "ui/MenuSprite.h"

#include <functional>
#include <vector>

namespace Orvane {

class CharacterStrengthening;
struct SpecialMoveInfo;

/// One of the things that a character gets better at: a panel about it, and a list of what helps. The screen has one of
/// each, shows one at a time, and tells it of the player's presses.
class StrengtheningMode {
 public:
  StrengtheningMode(CharacterStrengthening& screen, std::string_view panelName) : f_screen(screen), panelName(panelName) {}
  virtual ~StrengtheningMode() = default;

  /// The screen loads the panel; rows and whatever else is needed are asked for here.
  virtual void OnLoad() = 0;
  virtual void OnMenuSpriteSet(MenuSprite& panel) { f_panel = &panel; }
  virtual void SetShown(bool shown) { f_panel->SetShown(shown); }
  /// The mode is entered, the character is another one, or has changed: everything is shown anew, and nothing is chosen.
  virtual void Refresh() = 0;
  /// The player has been to a shop, and goes on where he was.
  virtual void Restock() { Refresh(); }
  /// Nothing stays chosen, and the panel shows it.
  virtual void Reset() = 0;
  virtual void OnUpdate() {}
  /// It shows what has come of something; no button wakes meanwhile.
  virtual bool IsBusy() const { return false; }
  virtual void OnScrolling(MenuSprite& row, int32_t index) = 0;
  virtual void OnButton(std::string_view buttonName) {}
  virtual void OnRowButton(int32_t index, std::string_view buttonName) {}
  /// At the first touch, and again and again while the finger stays.
  virtual void OnRowButtonRepeat(int32_t index, std::string_view buttonName) {}
  /// What is chosen can be used, or put back, by the bar's buttons.
  virtual bool IsChosen() const { return false; }
  virtual void Decide() {}
  /// The name of its text.
  virtual std::string_view GetDecideLabel() const { return "TEAM_STRENGTHEN_FOOTER_BUTTON"; }

 protected:
  CharacterEntity& character() const;
  /// Who does not want to wait touches the screen.
  bool IsSkipped() const;

  CharacterStrengthening& f_screen;
  engine::Ref<MenuSprite> f_panel;

 public:
  const std::string_view panelName;
};

/// The list offers things that are used up, each with a plus and a minus.
class MaterialMode : public StrengtheningMode {
 public:
  using StrengtheningMode::StrengtheningMode;

  void Reset() override;
  void OnScrolling(MenuSprite& row, int32_t index) override;
  void OnRowButton(int32_t index, std::string_view buttonName) override;
  void OnRowButtonRepeat(int32_t index, std::string_view buttonName) override;
  bool IsChosen() const override;

 protected:
  struct ScrollItemInfo {
    const ItemInfo* itemInfo = nullptr;
    int64_t num = 0, numSelects = 0;
    /// What a secret book teaches.
    const SpecialMoveInfo* specialMoveInfo = nullptr;
  };

  /// Null past the end of the list.
  virtual ScrollItemInfo* FindItem(int32_t index) {
    return static_cast<size_t>(index) < f_items.size() ? &f_items[static_cast<size_t>(index)] : nullptr;
  }
  /// One more of it would still do something.
  virtual bool HasRoom(const ScrollItemInfo& item) const = 0;
  /// The player wants one more where there is no room.
  virtual void OnFull(const ScrollItemInfo& item);
  /// Shows what the chosen ones would do.
  virtual void UpdateSelection() = 0;

  /// Those of the player's that can be used now, in the order of their table.
  void ListMaterials(const std::function<bool(const ItemInfo&)>& fits);
  StrengtheningMaterials GetSelection() const;
  /// Experience that the chosen ones give.
  int64_t GetSelectedExp() const;

  std::vector<ScrollItemInfo> f_items;
};

}  // namespace Orvane

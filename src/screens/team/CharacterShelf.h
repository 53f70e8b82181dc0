#pragma once

#include "player/LocalSaveData.h"
#include "screens/team/CharacterList.h"
#include "screens/team/FigureThumbnail.h"
#include "screens/team/TeamSort.h"
#include "ui/Dialog.h"

#include <array>
#include <functional>
#include <span>

namespace Orvane {

/// A board of the shelf with the four figures that stand on it.
class ChildShelf final : public Menu {
 public:
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Systems/child_scroll_shelf";
  static constexpr int32_t FIGURE_MAX = 4;

  /// The number that figures show in place of their level.
  enum class PowerMode : int32_t { Power, Fan };
  /// -1 is a free place.
  using CharacterIDs = std::array<int32_t, FIGURE_MAX>;

  ChildShelf(std::string_view name, std::vector<int32_t> memberIDs) : f_name(name), f_memberIDs(std::move(memberIDs)) {}

  void UpdateInfo(int32_t scrollIndex, const CharacterIDs& characterIDs);
  /// `remake` loads the pictures anew.
  void RefreshParameters(bool remake);
  /// Who is chosen already.
  void SetMemberIDs(std::vector<int32_t> memberIDs);
  void UpdateFigureColor(int32_t selectedCharacterID);
  void ShowBoardSigns() {
    for (const engine::Ref<FigureThumbnail>& figure : f_figure2Ds) figure->ShowBoardSign();
  }
  void SetPowerMode(PowerMode mode) { f_powerMode = mode; }
  void ShowPower() { SetPowerShown(true); }
  void ShowFan() { SetPowerShown(true); }
  void HidePower() { SetPowerShown(false); }

  using Menu::Show;
  using Menu::Hide;
  void Show(int32_t groupNo = -1) override;
  void Hide(int32_t groupNo = -1) override;
  void EnableHitTest();
  void DisableHitTest();
  void DisableHitTestExceptCharacter(int32_t characterID);
  bool IsFigureTouched(int32_t index) const { return f_touched[static_cast<size_t>(index)]; }
  bool IsFigureDecided(int32_t index) const { return f_decided[static_cast<size_t>(index)]; }

  int32_t GetCharacterID(int32_t index) const { return index < 0 ? -1 : f_characterIDs[static_cast<size_t>(index)]; }
  FigureThumbnail* GetFigureThumbnail(int32_t index) const { return f_figure2Ds[static_cast<size_t>(index)]; }
  engine::Vector3 GetPosition(int32_t index) const;
  /// Zero when the character does not stand here.
  engine::Vector3 GetPositionOfCharacter(int32_t characterID) const;
  MenuSprite* GetShelfMenuSprite() const { return f_shelfMenuSprite; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void AddFigure(int32_t index);
  void ShowCharacter(FigureThumbnail& figure, const CharacterEntity& character, bool remake);
  void SetPowerShown(bool shown);
  void OnFigureDowned(int32_t index);
  void OnFigureTouched(int32_t index);
  void OnFigureDecided(int32_t index);
  void OnFigureCanceled(int32_t index);
  void Shrink();

  const std::string f_name;
  engine::Ref<MenuSprite> f_shelfMenuSprite;
  std::array<engine::Ref<FigureThumbnail>, FIGURE_MAX> f_figure2Ds;
  CharacterIDs f_characterIDs{-1, -1, -1, -1};
  std::vector<int32_t> f_memberIDs;
  std::array<bool, FIGURE_MAX> f_touched{}, f_decided{};
  bool f_hitTestEnabled = false, f_powerShown = false;
  PowerMode f_powerMode = PowerMode::Power;
  bool f_scaled = false;
  int32_t f_scaleCount = 0;
};

/// The player's characters on shelves, four side by side, in the order and with the filters that the player likes. Its
/// owner asks which of them is touched or tapped.
class CharacterShelf final : public Menu {
 public:
  static constexpr int32_t SPRITE_SHELF = 0, SPRITE_INFOTEXT = 1;
  /// Rows that exist; longer lists use them again and again.
  static constexpr int32_t SHELF_MAX = 9;
  /// Free places after the last character, so that it can be scrolled up from behind the buttons.
  static constexpr int32_t DUMMY_MAX = 12;

  using CharacterSortInfo = Orvane::CharacterSortInfo;
  /// With the team editor's buttons, or the shelf alone.
  enum class Mode : int32_t { TeamEdit, Common };
  enum class Button : int32_t { None = -1, Reset, Sort, Equipment, Strategy, Strongest, Board };
  using SortEvent = engine::Delegate<void(const CharacterSort& sort)>;

  explicit CharacterShelf(Mode mode) : f_mode(mode) {}

  // Who stands there
  /// Everybody whom the player has.
  void SetCharacterData() { SetCharacterData(GetOwnedCharacters()); }
  void SetCharacterData(CharacterSortInfoList characterList) { f_baseCharacterSortInfoList = std::move(characterList); }
  /// Filters and orders them anew. `zeroWarning` tells the player when nobody is left.
  void Refresh(const CharacterSort& sort, const SpecialMoveSort& specialMoveSort, bool zeroWarning);
  const CharacterSortInfoList& GetCharacterSortInfoList() const { return f_characterSortInfoList; }
  const CharacterSortInfoList& GetCharacterAllInfoList() const { return f_baseCharacterSortInfoList; }
  void RefreshFigureParameters(bool remake);
  /// Hears of each new order.
  void SetSortEvent(SortEvent sortEvent) { f_sortEventFunc = std::move(sortEvent); }

  // Who is chosen. The character in the player's hand is dark as well.
  void ResetSelectedMemberIDList() { f_selectedMemberIDList.clear(); }
  void AddSelectedMemberID(int32_t memberID) { f_selectedMemberIDList.push_back(memberID); }
  void UpdateFigureColors(int32_t selectedCharacterID);

  // Touches. A figure under a finger that scrolls is never meant.
  bool HitTest() { return FindFigure([](const ChildShelf& row, int32_t index) { return row.IsFigureTouched(index); }); }
  bool IsFigureDecided() { return FindFigure([](const ChildShelf& row, int32_t index) { return row.IsFigureDecided(index); }); }
  /// The figure at a point of the screen, where a finger comes down or somebody is dropped. Nothing lies over it.
  bool HitTest(const engine::Vector2& screenPosition);
  void EnableHitTest();
  void DisableHitTest();
  void DisableHitTestExceptCharacter(int32_t characterID);
  // The figure that was found last: -1 and a place far outside for none.
  int32_t GetHitCharacterID() const;
  engine::Vector3 GetHitCharacterPosition() const;
  bool IsSelectedCharacter() const;
  /// Scrolls it to where all of it is seen.
  void MoveCenter();

  // Places in the world
  engine::Vector3 GetPositionOfCharacter(int32_t characterID) const;
  float GetShelfTop() const;
  engine::Vector3 GetHeadlinePosition() const;
  engine::Vector3 GetPositionButton(Button button) const;
  float GetShelfScrollValue() const;
  void SetShelfScrollValue(float value);

  // As a part of a screen. Place and priority can be set before it has loaded.
  /// Ready for `Refresh`.
  bool IsShelfEnable() const { return f_shelfEnable; }
  void SetPosition(const engine::Vector3& position);
  void SetDrawPriority(int32_t drawPriority);
  void EnableOperation();
  void DisableOperation();
  using Menu::EnableButton;
  using Menu::DisableButton;
  void EnableButton(Button button);
  void DisableButton(Button button);
  void InvelidateButton(Button button, bool invalidate);
  /// The ways to a team's other pages are grey while they do not answer, and as long as they are not open yet.
  void SetResting(bool resting);
  void ShowButton(Button button);
  void HideButton(Button button);
  bool IsButtonDecided(std::string_view buttonName) const;
  bool IsButtonDecidedEnd(std::string_view buttonName) const;

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnUpdate() override;
  using Menu::OnScrolling;
  void OnScrolling(MenuSprite* menuSprite, int32_t index) override;

 private:
  MenuSprite* shelf() const { return f_menuSprites.empty() ? nullptr : f_menuSprites[SPRITE_SHELF].get(); }
  std::span<const engine::Ref<ChildShelf>> rows() const {
    return std::span(f_childShelfSprites).first(static_cast<size_t>(f_numShelfs));
  }
  ChildShelf::CharacterIDs CharactersOfRow(int32_t row) const;
  void AddRows();
  void LayOutRows();
  bool FindFigure(const std::function<bool(const ChildShelf& row, int32_t index)>& test);
  void UpdateMoveCenter();
  void Warn();
  void OpenSort();
  void UpdateDialogs();

  const Mode f_mode;
  MenuSprites f_menuSprites;
  int32_t f_drawPriority = 0;
  engine::Vector3 f_position;
  CharacterSortInfoList f_characterSortInfoList, f_baseCharacterSortInfoList;
  std::array<engine::Ref<ChildShelf>, SHELF_MAX> f_childShelfSprites;
  int32_t f_numShelfs = 0;
  int32_t f_hitShelfIndex = -1, f_hitCharacterIndex = -1;
  std::vector<int32_t> f_selectedMemberIDList;
  bool f_moveCenter = false;
  float f_addMoveCenterPosition = 0, f_moveCenterScrollValue = 0;
  bool f_shelfEnable = false;
  float f_lastScrollValue = 0, f_scrollMoveDistance = 0;
  engine::Own<OKDialog> f_OKDialog;
  engine::Own<TeamSort> f_sortWindow;
  bool f_enableTouch = true;
  SortEvent f_sortEventFunc;
  bool f_noFigure = false;
};

}  // namespace Orvane

#pragma once

#include "engine/Delegate.h"
#include "engine/Vector.h"
#include "screens/team/CharacterList.h"
#include "ui/Swipe.h"

#include <string_view>

namespace Orvane {

class FigureThumbnail;
class Menu;
class MenuSprite;

/// One character after the other, as a large figure: it goes to one side, and the next comes from the other. The layout has
/// "null_figure", "null_swipe" in the middle of the figure, and two arrows.
class FigurePager final {
 public:
  using Turned = engine::Delegate<void()>;

  /// Without a list it is those whom the shelf shows. `turned` is called for each new character.
  FigurePager(Menu& owner, CharacterSortInfoList characters, int32_t characterID, Turned turned);

  const std::shared_ptr<CharacterEntity>& character() const { return f_characters[f_pageNo]->characterSaveData; }
  const CharacterSortInfoList& characters() const { return f_characters; }
  size_t GetPageNo() const { return f_pageNo; }
  void SetPageNo(size_t pageNo);
  /// Nothing happens when he is not among them.
  void TurnTo(int32_t characterID);

  void CreateFigure(MenuSprite& display, float scale);
  FigureThumbnail& figure() const { return *f_figure; }
  /// He may have changed.
  void UpdateFigure();

  /// Missions measure whole teams, and what these give stays on their members until then.
  void ForgetTeams() const;

  void Turn(int32_t step);
  /// Whoever is pressed for now may be gone in a moment.
  bool IsTurning() const;
  /// False for any other button.
  bool OnButton(std::string_view buttonName);
  /// A finger that wipes over the figure turns the page, and over the `button` that lies across it. One that comes at a wrong moment is
  /// given as not `idle`.
  void OnTouchBegan(const engine::Vector3& touchPosition, bool idle, std::string_view button = "button_figure");
  void OnTouching(const engine::Vector3& touchPosition);
  /// The last finger has turned the page, so it has pressed nothing.
  bool IsSwiped() const { return f_swipe.HasTurned(); }

 private:
  /// As many as there are when he is not among them.
  size_t FindPage(int32_t characterID) const;

  Menu& f_owner;
  size_t f_pageNo = 0;
  CharacterSortInfoList f_characters;
  Turned f_turned;
  engine::Ref<MenuSprite> f_display;
  engine::Ref<FigureThumbnail> f_figure;
  Swipe f_swipe;
};

}  // namespace Orvane

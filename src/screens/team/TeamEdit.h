#pragma once

#include "engine/Vector.h"
#include "screens/items/SpecialMoveSort.h"
#include "screens/team/CharacterList.h"
#include "ui/SubScreen.h"

namespace Orvane {

class BalloonMenu;
class CharacterShelf;
class FigureThumbnail;
class PlayerTeamCard;
class TeamEntity;
class TeamOverEffect;

/// The first screen of the team scene: characters are dragged from the shelf onto the card of a team, from place to place, and
/// away. A touch opens a balloon over them with what else can be done.
class TeamEdit final : public BackSubScreen {
 public:
  enum : int32_t { CHILD_MENU_SHELF = 0, CHILD_MENU_BALLOON = 2, CHILD_MENU_LOCKED = 3 };
  /// Where the player wants to go. The scene leads there, and takes up editing again afterwards.
  enum class Transition : int32_t { None, Profile, Strength, Equipment, Formation, PowerUpBoard };

  Transition GetTransition() const { return f_transition; }
  void GoTo(Transition transition);
  /// Nothing lies over it but cards.
  bool IsInFront() const { return f_ready && f_shown && f_enabled && f_transition == Transition::None; }
  void SetEditMode();
  /// The character whose balloon was opened last.
  int32_t GetSelectedCharacterID() const { return f_selected.characterID; }
  /// The team whose member he was chosen as, or -1 for one of the shelf.
  int32_t GetSelectedTeamNo() const;
  bool IsMenuOpen() const;
  /// The back key closes a balloon and turns the card to its front before it leads home. False when there is nothing to do.
  bool StepBack();
  /// Among whom the player leafs then: those of the shelf, or the members.
  CharacterSortInfoList GetCharacterAllInfoList() const;
  /// All of it, for a screen that takes its place and back.
  void SetShown(bool shown);

  // What the card tells
  /// Whether its front is seen.
  void SetSurface(bool front);
  void PageMoveOutStartCallback();
  void PageMoveInEndedCallback();

  /// Into the player's data, which home sends when the player leaves.
  void Save();
  /// The best of those whom the shelf shows, each where the formation wants somebody like that.
  void SetStrongestTeam();
  /// Somebody has become stronger.
  void ShowGrowth();

  /// How the player wants to see the books from which members learn, as long as he works on his teams.
  SpecialMoveSortDialog::Sort specialMoveSort =
      SpecialMoveSortDialog::GetDefaultSort(SpecialMoveSortDialog::DisplayMode::Strengthen);

  CharacterShelf* GetShelf() const { return f_characterShelf; }
  // Whether members can be taken from the card.
  void EnableGrabTeamCard() { f_enableGrabTeamCard = true; }
  void DisableGrabTeamCard() { f_enableGrabTeamCard = false; }
  bool IsBusy() const override { return !f_ready; }
  void EnableAllButton() override;
  void DisableAllButton(bool invalidated = false) override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnSignal(int32_t signalCode) override;
  void OnBackKey() override {}
  void OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                     int32_t childMenuNo) override;

 private:
  void ShowLayouts(bool shown);
  /// What a finger has taken hold of.
  struct Touch {
    int32_t characterID = -1;
    /// Its place in the team, or -1 for a figure of the shelf.
    int32_t memberNo = -1;
    int32_t counter = 0;
    /// The finger scrolls or turns pages instead.
    bool givenUp = false;
    /// It presses a button of the balloon.
    bool onBalloon = false;
    /// Over whom a balloon was open when it came. A second touch only closes that.
    int32_t closedCharacterID = -1;
    /// Whoever is in the team already stays on the shelf.
    bool selected = false;
    /// The figure follows it.
    bool edit = false;
    engine::Vector3 began;
  };

  void Refresh();
  /// After a change: the card, and who is dark on the shelf.
  void ShowTeam();
  void UpdateTouch();
  /// Farther than a finger slips while it presses.
  bool HasMoved(const engine::Vector3& position) const;
  /// Once, where the finger comes down: whoever slides off a button means nobody whom he passes.
  void FindTouched(const engine::Vector2& screenPosition);
  void GrabFigure();
  void MoveFigure(const engine::Vector3& position);
  void Drop(const engine::Vector3& position);
  void ShowMenu(const Touch& touch);
  void HideMenu();
  /// The balloon stays with the figure while the shelf scrolls.
  void FollowFigure();
  void PlayCharacterScript();
  /// Tells the player when it is not open yet.
  void GoIfReleased(Transition transition, bool released, std::string_view lockText);
  void ReleaseFigure();
  void SetOver(int32_t memberNo);
  /// The place of the team on which a figure is put; a member that stood there takes the old place.
  void Put(int32_t memberNo, int32_t characterID, int32_t from);
  void Remove(int32_t memberNo);

  engine::Ref<PlayerTeamCard> f_card;
  engine::Ref<CharacterShelf> f_characterShelf;
  engine::Ref<FigureThumbnail> f_selectedFigureSprite;
  engine::Ref<BalloonMenu> f_balloonMenu;
  Transition f_transition = Transition::None;
  bool f_ready = false, f_shown = true;
  /// The card shows its front, and does not slide.
  bool f_teamCardSurface = true, f_teamMoving = false;
  bool f_enableGrabTeamCard = true;
  /// The one now, and the one that opened the balloon.
  Touch f_touch, f_selected;
  /// The place under the figure that is carried.
  int32_t f_teamOverIndex = -1;
  engine::Ref<TeamOverEffect> f_teamOverEffect;
};

/// The captain plays on the pitch: somebody else takes over when that is no longer so.
void RepairCaptain(TeamEntity& team);

}  // namespace Orvane

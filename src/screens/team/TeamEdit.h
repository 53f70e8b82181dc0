#pragma once

#include "engine/Vector.h"
#include "screens/team/TeamCard.h"
#include "ui/SubScreen.h"

namespace Orvane {

class CharacterShelf;
class FigureThumbnail;
class HomeFormationEdit;
class PlayerTeamCard;
class PowerUpBoardMenu;
class TeamEquipment;

/// Home's team scene: characters are dragged from the shelf onto the card of a team, from place to place, and away.
class TeamEdit final : public BackSubScreen {
 public:
  /// Into the player's data, which home sends when the player leaves.
  void Save();
  /// The best of those whom the shelf shows, each where the formation wants somebody like that.
  void SetStrongestTeam();
  /// Somebody has become stronger.
  void ShowGrowth();

  CharacterShelf* GetShelf() const { return f_characterShelf; }
  bool IsBusy() const override { return !f_ready; }
  void EnableAllButton() override;
  void DisableAllButton(bool invalidated = false) override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnBackKey() override {}
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  /// What a finger has taken hold of.
  struct Touch {
    int32_t characterID = -1;
    /// Its place in the team, or -1 for a figure of the shelf.
    int32_t memberNo = -1;
    int32_t counter = 0;
    /// The finger scrolls or turns pages instead.
    bool givenUp = false;
    /// Whoever is in the team already stays on the shelf.
    bool selected = false;
    /// The figure follows it.
    bool edit = false;
    engine::Vector3 began;
  };

  void SetUpCard();
  void SetSurface(bool front);
  void Refresh();
  /// After a change: the card, and who is dark on the shelf.
  void ShowTeam();
  void UpdateTouch();
  void FindTouched();
  void GrabFigure();
  void MoveFigure(const engine::Vector3& position);
  void Drop(const engine::Vector3& position);
  void OpenDetail(const Touch& touch);
  /// Another screen comes over the shelf, and shares the card.
  void ShareCard();
  void OpenFormationEdit();
  void OpenEquipment();
  void OpenPowerUpBoard();
  /// All of it, for a screen that takes its place and back.
  void SetShown(bool shown);
  /// Tells the player when it is not open yet.
  bool CheckReleased(bool released, std::string_view lockText);
  void ReleaseFigure();
  /// The place of the team on which a figure is put; a member that stood there takes the old place.
  void Put(int32_t memberNo, int32_t characterID, int32_t from);
  void Remove(int32_t memberNo);

  engine::Ref<PlayerTeamCard> f_card;
  engine::Ref<CharacterShelf> f_characterShelf;
  engine::Ref<FigureThumbnail> f_selectedFigureSprite;
  engine::Ref<HomeFormationEdit> f_formationEdit;
  engine::Ref<TeamEquipment> f_teamEquipment;
  engine::Ref<PowerUpBoardMenu> f_powerUpBoardMenu;
  bool f_ready = false, f_shown = true;
  /// The card shows its front, and does not slide.
  bool f_teamCardSurface = true, f_teamMoving = false;
  Touch f_touch;
  /// The place under the figure that is carried.
  int32_t f_teamOverIndex = -1;
};

/// The captain plays on the pitch: somebody else takes over when that is no longer so.
void RepairCaptain(TeamEntity& team);

}  // namespace Orvane

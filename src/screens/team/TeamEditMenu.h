#pragma once

#include "ui/SubScreen.h"

namespace Orvane {

class CharacterProfile;
class HomeFormationEdit;
class PowerUpBoardMenu;
class TeamEdit;

/// Home's team scene. The player chooses the members on one screen, which stays behind all others and says where to go next:
/// one more screen at a time works on the team. They share the card of the team.
class TeamEditMenu final : public SubScreen {
 public:
  enum : int32_t {
    CHILD_MENU_TEAM_EDIT = 0, CHILD_MENU_PROFILE = 1, CHILD_MENU_FORMATION = 5, CHILD_MENU_EQUIPMENT = 6,
    CHILD_MENU_POWERUPBOARD = 8
  };

  /// With the formation in front the player is led there first.
  explicit TeamEditMenu(bool formationFirst = false) : f_formationFirst(formationFirst) {}

  using SubScreen::IsOpened;
  bool IsOpened() const override;
  bool IsBusy() const override;
  /// The one in front of the members; null while they are chosen.
  Menu* GetFrontMenu() const { return f_screen; }

  void OnAwake() override;
  void OnUpdate() override;
  void OnBackKey() override;
  void OnDestroy() override;
  void OnClosedOfChildMenu(int32_t groupNo, int32_t childMenuNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  void SetUpCard();
  /// The card has turned.
  void SetSurface(bool front);
  /// Another screen uses the card, and the bars.
  void LendCard();
  void OpenProfile();
  void OpenStrengthening();
  void OpenFormationEdit();
  void OpenEquipment();
  void OpenPowerUpBoard();

  engine::Ref<TeamEdit> f_teamEdit;
  engine::Ref<Menu> f_screen;
  engine::Ref<CharacterProfile> f_characterProfile;
  engine::Ref<HomeFormationEdit> f_homeFormationEdit;
  engine::Ref<PowerUpBoardMenu> f_powerUpBoardMenu;
  bool f_formationFirst;
};

}  // namespace Orvane

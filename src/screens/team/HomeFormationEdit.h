#pragma once

#include "screens/team/FormationEdit.h"

namespace Orvane {

/// In home, how the team on the card plays: places, captain, formation, tactics, coach and manager. Everything is the team's at
/// once, and is saved on the way out.
class HomeFormationEdit final : public SubScreen {
 public:
  using Mode = FormationEdit::Mode;

  /// The card has another one.
  void ShowTeam();
  /// While it turns to that, the pitch rests: whoever stands there still belongs to the last one.
  void SetTurning(bool turning);
  void SetMode(Mode mode);
  /// While the card shows its back, which lies over the pitch, the pitch rests.
  void SetSurface(bool front);
  FormationEdit* GetFormationEdit() const { return f_formationEdit; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  /// The team plays otherwise now.
  void OnChanged();
  void UpdateRest();
  void Save();

  engine::Ref<FormationEdit> f_formationEdit;
  bool f_turning = false, f_covered = false;
};

}  // namespace Orvane

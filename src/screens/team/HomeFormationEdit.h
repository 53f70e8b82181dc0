#pragma once

#include "screens/team/FormationEdit.h"

namespace Orvane {

/// In home, how the team on the card plays: places, captain, formation, tactics, coach and manager. Everything is the team's at
/// once; whoever called saves it.
class HomeFormationEdit final : public SubScreen {
 public:
  using Mode = FormationEdit::Mode;

  /// The card has another one.
  void ShowTeam();
  void SetMode(Mode mode);
  FormationEdit* GetFormationEdit() const { return f_formationEdit; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  engine::Ref<FormationEdit> f_formationEdit;
};

}  // namespace Orvane

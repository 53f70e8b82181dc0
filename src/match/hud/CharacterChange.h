#pragma once

#include "framework/GameTypes.h"
#include "ui/SubScreen.h"

#include <array>
#include <memory>

namespace Orvane {

class FadeBase;
class FormationEdit;
class TeamEntity;

/// On it the player rearranges the own side while the match goes on: members, their places, the formation and the captain. It
/// changes nothing on the pitch; what has been decided waits in the work area until the match can play it out.
class CharacterChange final : public SubScreen {
 public:
  using MemberIDs = std::array<int32_t, 6>;

  static constexpr int32_t EXIT_CODE_BACK = 0, EXIT_CODE_CHANGED = 1;
  static constexpr int32_t PHASE_IDLE = 0, PHASE_WAIT = 1, PHASE_LOAD = 2, PHASE_CLOSE = 7;

  /// Five on the pitch and one on the bench, and what the player was arranging when the page closed by itself.
  explicit CharacterChange(const MemberIDs& oldCharacterIDs, std::shared_ptr<TeamEntity> unfinishedTeam = nullptr)
      : f_oldCharacterIDs(oldCharacterIDs), f_team(std::move(unfinishedTeam)) {}

  /// The match plays a change while the screen still stands: it goes at once, and saves nothing.
  void QuickClose();
  bool CanQuickClose() const { return f_canQuickClose; }
  /// Null once it has been decided, and where nobody may change.
  std::shared_ptr<TeamEntity> GetUnfinishedTeam() const { return f_isProhibition ? nullptr : f_team; }
  FormationEdit* GetFormationEdit() const { return f_formationEdit; }

  void OnAwake() override;
  void OnUpdate() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  enum ChildMenu : int32_t { FORMATION_EDIT, PROHIBITION, NOTICE, OVERRIDES };

  /// As it stands once all has been played out that is decided already.
  std::shared_ptr<TeamEntity> MakeTeam() const;
  void SetTeam(std::shared_ptr<TeamEntity> team);
  void Back();
  void Save();
  void ShowDialog(ChildMenu childMenu, std::string_view textName);

  const MemberIDs f_oldCharacterIDs;
  std::shared_ptr<TeamEntity> f_team;
  engine::Ref<FormationEdit> f_formationEdit;
  engine::Ref<FadeBase> f_fadeBase;
  engine::Ref<MenuSprite> f_base;
  bool f_helpShown = true;
  bool f_isProhibition = false, f_canQuickClose = false, f_changed = false;
};

}  // namespace Orvane

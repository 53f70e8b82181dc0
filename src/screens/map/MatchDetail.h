#pragma once

#include "screens/map/MatchScreen.h"
#include "screens/team/TeamChoice.h"

#include <memory>
#include <string>
#include <vector>

namespace Orvane {

class TeamParam;
struct StageInfo;

/// One match before it is played: a panel with what it asks and gives, the team that the player takes along, and the button
/// "Play". It ends with the exit code for a match once that has begun, and the curtain has fallen.
class MatchDetail : public MatchScreen {
 public:
  static constexpr int32_t EXIT_CODE_CLOSE = 0;

  /// The player may choose: nothing lies over it, and no match begins.
  bool IsFree() const { return f_free; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnDestroy() override;
  using MatchScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 protected:
  enum : int32_t { CHILD_MENU_CHARACTER_DETAIL = 4, CHILD_MENU_NOTICE = 95, CHILD_MENU_REWARD = 99, CHILD_MENU_OWN = 100 };

  struct DropItem {
    int32_t ID = -1;
    /// How many more than usual fall; below 2 it is not told.
    int32_t magnitude = -1;
  };

  MatchDetail(const StageInfo& stage, std::string_view layout, int32_t gameExitCode);
  ~MatchDetail() override;

  // Each kind's own
  /// Makes the match that `gameInfo` tells of.
  virtual void SelectStage();
  /// Before the panel opens.
  virtual void SetPanel() = 0;
  virtual void OnTeamChanged() {}
  /// With the team that is chosen. Whoever cannot play is told why.
  virtual void Play() = 0;

  /// For a panel with a back.
  void PrepareTurn();
  /// At most one entry for each.
  void SetDrops(std::vector<DropItem> drops);
  /// The members of the stage's team, who can be looked at.
  void SetOpponents();
  /// `option`: as the dialog takes it.
  void OpenReward(int32_t itemID, int32_t option = 0);
  void Refuse(std::string_view text, Define::SE openSound);
  void SetControl(bool enabled);
  void Rest() override { SetControl(false); }
  void OnGameStartRefused(Network::ErrorType errorType) override { SetControl(true); }

  const StageInfo& f_stage;
  engine::Ref<MenuSprite> f_panel;
  TeamChoice f_team;
  std::unique_ptr<TeamParam> f_opponents;

 private:
  void OpenOpponent(std::string_view buttonName);

  const std::string f_layout;
  std::vector<DropItem> f_drops;
  /// The front is seen, not what stands behind it.
  bool f_surface = true;
  bool f_free = false;
};

}  // namespace Orvane

#pragma once

#include "screens/league/BonusMembers.h"
#include "screens/league/EventBoard.h"
#include "screens/team/TeamChoice.h"

#include <optional>
#include <string>

namespace Orvane {

struct StageInfo;

/// The board of an event with one match, which costs nothing. The team that shall play stands on it.
class TeamBoard : public EventBoard {
 public:
  void OnAwake() override;
  void OnOpen(int32_t groupNo) override;
  void OnDestroy() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

  /// What to tell a player whose team may not play.
  virtual std::optional<std::string> CheckError() const;

 protected:
  enum : int32_t { CHILD_MENU_NOTICE = CHILD_MENU_OWN, CHILD_MENU_BONUS_MEMBER, CHILD_MENU_OF_EVENT };
  static constexpr std::string_view BUTTON_PLAY = "button_play";

  TeamBoard(std::string_view layout, std::string_view background) : EventBoard(layout, background, false) {}

  /// The match. Null when there is none.
  const StageInfo* FindStage() const;
  /// While the board itself is seen.
  virtual bool IsTeamShown() const { return true; }
  bool LoadTeams(int32_t step) override { return false; }
  int32_t TakeScene() override;
  /// After the event there is the reward in place of a match.
  void UpdateBoard() override;
  void ShowBoard(bool shown) override;
  void SetControl(bool enabled) override;

  TeamChoice f_team;

 private:
  void ShowBonusMembers() { f_bonusMembers.Show(*this, board(), f_team.teamNo()); }
  void OnReturned(int32_t stageID) override { SetControl(true); }
  void Play();
  void OnGameStarted() override;
  bool ShowCost(PointConsumptionEffect::CallbackMethodExit ended) override { return false; }
  void OnGameStartRefused(Network::ErrorType errorType) override { SetControl(true); }

  BonusMembers f_bonusMembers;
};

}  // namespace Orvane

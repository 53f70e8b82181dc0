#pragma once

#include "framework/Define.h"
#include "ui/Dialog.h"

#include <memory>
#include <vector>

/// What both sides of a match between friends share: its rules, and its beginning.
namespace Orvane::FriendBattle {

inline constexpr int32_t STAGE_ID = 319900101;
/// Teams play as they are, or all players with the same strength.
inline constexpr int32_t RULE_ID_NORMAL = Define::GAME_RULE_ID_DEFAULT, RULE_ID_LEVEL_SYNC = Define::GAME_RULE_ID_LEVEL_SYNC;

/// A match between friends cannot run faster than the other one sees it.
void PrepareAutoPlay();
/// All six places are taken.
bool IsTeamComplete();
/// The curtain falls, and home makes room for the match. The opponent is `Playing().opponent`.
void Start(Menu& screen);

}  // namespace Orvane::FriendBattle

namespace Orvane {

class CharacterEntity;
class TeamParam;

class FriendBattleRuleDialog final : public Dialog {
 public:
  FriendBattleRuleDialog();

  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
};

/// Asks by which rule to play a friend.
class FriendBattleSyncRuleDialog final : public Dialog {
 public:
  static constexpr Button NORMAL = Button::Item_0, LEVEL_SYNC = Button::Item_1;

  FriendBattleSyncRuleDialog();

  void OnMenuSpriteSet() override;
};

/// Some rules let nobody be much stronger than the weakest of the team. Who plays weaker by that is shown before the match, and a
/// touch tells how much.
class PowerSyncDialog final : public Dialog {
 public:
  PowerSyncDialog();
  ~PowerSyncDialog() override;

  /// For the team that the player has chosen.
  static bool IsNeeded(int32_t ruleID);

  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  const std::unique_ptr<TeamParam> f_team;
  std::vector<std::shared_ptr<CharacterEntity>> f_members;
};

/// The rules of a match find the team too weak for it: its power before and after, and what the match asks of the team or of those
/// on the pitch.
class PowerSyncErrorDialog final : public Dialog {
 public:
  PowerSyncErrorDialog(std::string_view message, int32_t beforePower, int32_t afterPower, int32_t stagePower, bool mainOnly);

  void OnMenuSpriteSet() override;

 private:
  const int32_t f_beforePower, f_afterPower, f_stagePower;
  const bool f_mainOnly;
};

}  // namespace Orvane

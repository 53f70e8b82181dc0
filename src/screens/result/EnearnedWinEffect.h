#pragma once

#include "backend/requests/GameEnd.h"
#include "screens/result/ResultPages.h"

namespace Orvane {

class AchievementChecker;
class TeamParam;
class Telop;

/// A ticket wins the stage in `Work().gameInfo` without a match, and the player sees what that brings. Over whatever screen has
/// opened it.
class EnearnedWinEffect final : public ResultPages {
 public:
  static constexpr int32_t EXIT_CODE_REFUSED = 0, EXIT_CODE_WON = 1;
  enum : int32_t { PHASE_ITEM_CHECK = 0, PHASE_TELOP = 1 };

  EnearnedWinEffect();
  ~EnearnedWinEffect() override;

  /// Once the screen below is awake again: whoever lacked what the match costs may have asked for the shop.
  void LeadToShop() const;

  void OnAwake() override;

 private:
  void RunPhase() override;
  void ItemCheck();
  /// Only once nothing can refuse it any more.
  Network::Connector::GameEnd::Earned Win();
  void ShowVictory();
  void ClosePages();
  void End(int32_t exitCode) override;

  std::unique_ptr<TeamParam> f_team;
  std::unique_ptr<AchievementChecker> f_achievements;
  engine::Ref<Telop> f_telop;
  bool f_forShop = false;
};

}  // namespace Orvane

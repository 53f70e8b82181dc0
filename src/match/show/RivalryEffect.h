#pragma once

#include "framework/Color.h"
#include "graphics/Effect.h"

#include <array>
#include <string>

namespace Orvane {

class Character;
class MenuSprite;
struct SpecialMoveInfo;

/// A dribble and a block, both special: the names of the moves, whose they are, and who wins. It stays until the match
/// cancels it.
class RivalryEffect final : public EffectObject {
 public:
  struct Side {
    const Character* character = nullptr;
    const SpecialMoveInfo* specialInfo = nullptr;
  };

  static constexpr int32_t PHASE_LOAD = 0, PHASE_OPEN = 1, PHASE_CLOSE = 2, PHASE_WAIT = 3, PHASE_DECIDE = 4;

  RivalryEffect(const Side& enemy, const Side& player, bool win);

  /// Once it is ready.
  void Decide() { SetPhase(PHASE_DECIDE); }
  bool IsReady() const { return GetPhase() > PHASE_OPEN; }
  bool IsPlaying() const { return GetPhase() != PHASE_DECIDE && GetPhase() != PHASE_CLOSE; }
  bool IsClosed() const { return GetPhase() == PHASE_CLOSE; }
  /// The winner has been shown.
  bool IsReceivedParam() const;

  void OnAwake() override { SetName("RivalryEffect"); }
  void OnUpdate() override;

 private:
  enum Team : size_t { TEAM_ENEMY, TEAM_PLAYER, TEAM_NUM };
  struct TeamInfo {
    int32_t characterID = -1;
    Color teamColor;
    std::string moveName, telop;
  };

  void Load();
  void CreateSprites();
  MenuSprite& AddSprite(std::string_view layout);

  std::array<TeamInfo, TEAM_NUM> f_teamInfos;
  const bool f_win;
  engine::Ref<MenuSprite> f_panel;
  bool f_playedSEDecided = false;
};

}  // namespace Orvane

#pragma once

#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"

#include <string>
#include <vector>

namespace Orvane {

class Character;
class CharacterFigure;
class Player;
class TacticsClipDirector;
class TacticsMovedGuideEffect;
struct TacticsInfo;

/// Plays a tactic, a move of the whole side: its clip, what it costs those who have acted in it, and the ball that hops away.
class Tactics final : public Task {
 public:
  using ActivationConditionResult = TacticsActivation;
  enum class EffectType : int32_t { MovedGuide, BallBalloon, All };

  static constexpr int32_t PHASE_IDLE = 0, PHASE_PLAY = 1, PHASE_RESULT_REFLECT = 2;

  void Play(int32_t tacticsID, GameTeam playTeam, Player* activePlayer);
  bool IsPlaying() const { return GetPhase() != PHASE_IDLE; }
  /// Marks on the pitch outlast the tactic.
  void ResetTacticsEffect(EffectType effectType);

  /// Whether the side could play it now. Asking draws no luck.
  static ActivationConditionResult DoActivationConditionOfTactics(int32_t tacticsID, GameTeam team);
  /// Empty for a missing record.
  static std::string GetTelopEffectPrefabName(const TacticsInfo* tacticsInfo);

  void OnAwake() override { SetName("Tactics"); }
  void OnUpdate() override;

 private:
  using Figures = std::vector<engine::Ref<CharacterFigure>>;

  void PlayClip();
  void OnClipStarted();
  void OnClipEnded();
  void ReflectResult();
  /// What the clip's actor of that row pays and suffers.
  void ReflectActor(size_t row, Character& character);
  void BlowOff(Character& character);
  /// True once the ball rests.
  bool UpdateBallRepel();

  int32_t f_tacticsID = -1;
  GameTeam f_playTeam = GameTeam::None;
  engine::Ref<Player> f_activePlayer;
  const TacticsInfo* f_tacticsInfo = nullptr;
  engine::Ref<TacticsClipDirector> f_tacticsClipDirector;
  Figures f_mainCharacterFigureList, f_subCharacterFigureList;
  std::vector<engine::Ref<TacticsMovedGuideEffect>> f_tacticsEffectList;
  int32_t f_ballRepelTime = 0;
};

}  // namespace Orvane

#pragma once

#include "figures/CharacterFigure.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"

#include <vector>

namespace Orvane {

class Character;
class GoalClipDirector;

/// What follows a goal in a match: a clip, for which the pitch is cleared, and afterwards set again.
class GoalScene : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_PLAY = 1;

  bool IsPlaying() const { return GetPhase() != PHASE_IDLE; }

  void OnUpdate() override;

 protected:
  using Figures = std::vector<engine::Ref<CharacterFigure>>;

  void Begin(const Character& scoredCharacter, GameTeam scoredTeam, int32_t goalClipID);
  void Prepare(GameClipType clipType) const;
  virtual Figures GetActors() const = 0;
  /// The present picture stays until the clip begins.
  virtual bool IsCovered() const = 0;
  virtual void OnGoalPerformanceClipStarted() = 0;
  virtual void OnGoalPerformanceClipEnded() = 0;

  GameTeam f_scoredTeam = GameTeam::None;
  engine::Ref<const Character> f_scoredCharacter;
  int32_t f_goalClipID = -1;

 private:
  engine::Ref<GoalClipDirector> f_goalClipDirector;
};

/// The ball goes in.
class GoalMoment final : public GoalScene {
 public:
  enum class ShootType : int32_t { Normal, SpecialMove, Ohajiki, Num };

  void Play(const Character& scoredCharacter, GameTeam scoredTeam, ShootType shootType);

  void OnAwake() override { SetName("GoalMoment"); }

 protected:
  Figures GetActors() const override { return {}; }
  bool IsCovered() const override { return false; }
  void OnGoalPerformanceClipStarted() override { Prepare(GameClipType::GoalMoment); }
  void OnGoalPerformanceClipEnded() override;
};

/// The scorer's joy, or the keeper's sorrow. Then everybody stands ready for the next kick-off.
class GoalPerformance final : public GoalScene {
 public:
  static constexpr int32_t GOAL_CLIP_ID_SCORED_MY_CHARA_SIZE_SMALL = 101, GOAL_CLIP_ID_SCORED_MY_CHARA_SIZE_MIDIUM = 102,
                           GOAL_CLIP_ID_SCORED_MY_CHARA_SIZE_LARGE = 103, GOAL_CLIP_ID_SCORED_MY_ONWGOAL = 201,
                           GOAL_CLIP_ID_SCORED_ENEMY_NORMAL_1 = 301;

  void Play(const Character& scoredCharacter, GameTeam scoredTeam);

  void OnAwake() override { SetName("GoalPerformance"); }
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  Figures GetActors() const override;
  bool IsCovered() const override { return true; }
  void OnGoalPerformanceClipStarted() override;
  void OnGoalPerformanceClipEnded() override;

 private:
  int32_t ChooseClip(const Character& scorer) const;
  bool IsOwnGoal() const;
  /// Until the match goes on, or is left.
  void MuteMusic(bool muted);

  /// -1: none sounds.
  int32_t f_goalJingleChannel = -1;
  bool f_musicMuted = false;
};

}  // namespace Orvane

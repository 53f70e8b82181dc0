#pragma once

#include "engine/Ref.h"
#include "framework/NameList.h"
#include "graphics/GraphicInfo.h"

#include <array>
#include <span>
#include <string>
#include <vector>

namespace engine {
class AnimationController;
class Animator;
}  // namespace engine

namespace Orvane {

class AnimationListener;

/// The animator of one part: what it can play, what it plays and what comes next, and why it stands still.
struct GraphicAnimatorInfo {
  /// Names beyond these are dropped.
  static constexpr int32_t DEFAULT_ANIMATION_CONTINUOUS_PLAY_MAX = 4;

  engine::Ref<engine::SceneObject> gameObject;
  engine::Ref<engine::Animator> animator;
  /// Paused by the game; `systemPaused` by the owner's pause. It stands still (`stoped`) while either holds.
  bool animationPaused = false;
  engine::Ref<AnimationListener> animationListener;
  std::shared_ptr<engine::AnimationController> runtimeAnimatorController;
  std::string lastPlayedAmimationName;
  /// 0 or less means from the animation's start.
  int32_t startFrame = -1;
  /// Asked for and not yet entered; -1 for none.
  int32_t nextAnimationHashCode = -1;
  std::vector<std::string> animationNameList;
  /// Starts as soon as the part can play.
  bool playWaiting = false;
  float restoreTime = 0;
  int32_t restoreAnimationHashCode = -1;
  bool requiadRestore = false;
  float pauseKeepSpeed = 1;
  bool systemPaused = false;
  bool stoped = false;
  int32_t playAnimationIndex = 0;
  std::shared_ptr<GraphicPartsInfo> graphicPartsInfo;
  /// Numbers that the game gives to the animator by name. No animation is chosen by them.
  std::vector<std::pair<std::string, float>> conditions;

  std::span<const std::string> playAnimationNames() const { return f_playAnimationNames; }
  int32_t maxPlayAnimationIndex() const { return f_maxPlayAnimationIndex; }

  void PrepareToPlay(const NameList& animationNames, int32_t startFrame);
  bool HasAnimationName(std::string_view parameterName) const;
  void ClearAnimationNames() { animationNameList.clear(); }
  /// Reads the names from the controller, once; only while the part is active.
  void AnalysisAnimationNames();
  /// Keeps and returns to a place in an animation.
  void Save();
  void Restore();
  bool IsActive() const;

 private:
  int32_t f_maxPlayAnimationIndex = 0;
  std::array<std::string, DEFAULT_ANIMATION_CONTINUOUS_PLAY_MAX> f_playAnimationNames;
};

}  // namespace Orvane

#pragma once

#include "engine/Delegate.h"
#include "framework/NameList.h"
#include "graphics/GraphicAnimatorInfo.h"
#include "graphics/PartAddress.h"

namespace Orvane {

/// Plays the animations of a drawable's parts by name: sprites, models and menus do it alike. A play that comes while the
/// drawable cannot animate waits until it can. Up to four names follow one another; one that loops ends the row. Times
/// are frames of the game's own rate. Setters reach all selected parts, getters give the first answer that says anything.
class AnimatedParts {
 public:
  using AnimatorList = PartRegistry<GraphicAnimatorInfo>::Selection;

  virtual const AnimatorList& GetAnimatorList(const PartAddress& address) const = 0;

  void PlayAnimation(const NameList& animationNames, const PartAddress& address = {}) {
    PlayAnimation(animationNames, 0, true, address);
  }
  void PlayAnimation(const NameList& animationNames, int32_t startFrame, Switch forced, const PartAddress& address = {});
  void PlayAnimation(const NameList& animationNames, int32_t startFrame, bool forced, GraphicAnimatorInfo& info);

  bool HasAnimationName(std::string_view animationName, const PartAddress& address = {}) const;
  /// A stop is a pause: the animation stays where it is.
  void StopAnimation(const PartAddress& address = {}) { PauseAnimation(true, address); }
  void PauseAnimation(Switch paused, const PartAddress& address = {});
  void PauseAnimation(bool paused, GraphicAnimatorInfo& info);
  bool IsAnimationLooping(const PartAddress& address = {}) const;
  /// From the play call on, until a one-shot animation has run.
  bool IsAnimating(const PartAddress& address = {}) const;
  bool IsAnimatingByName(std::string_view animationName, const PartAddress& address = {}) const;
  bool IsAnimatingByHashCode(int32_t animationHashCode, const GraphicAnimatorInfo& info) const;
  std::string GetAnimationName(const PartAddress& address = {}) const;
  void SetAnimationFrame(int32_t frame, const PartAddress& address = {});
  int32_t GetAnimationFrame(const PartAddress& address = {}) const;
  int32_t GetAnimationFrameMax(const PartAddress& address = {}) const;
  /// While paused it counts from the resume on.
  void SetAnimationSpeed(float speed, const PartAddress& address = {});
  /// The first below 1, else the last.
  float GetAnimationSpeed(const PartAddress& address = {}) const;

  bool ExistsAnimationController(const PartAddress& address = {}) const;
  /// Takes the name of a loaded resource; nothing happens when it is not loaded.
  void SetAnimationController(std::string_view animationControllerName, const PartAddress& address = {});
  void SetAnimationController(const std::shared_ptr<engine::AnimationController>& controller, const PartAddress& address = {});
  std::shared_ptr<engine::AnimationController> GetAnimationController(const PartAddress& address = {}) const;

  /// What the animation has reported; -1 for nothing.
  void ResetAnimationReceiveParam(const PartAddress& address = {});
  int32_t GetAnimationReceiveParam(const PartAddress& address = {}) const;
  void SetAnimationParamReceivedCallback(const engine::Delegate<void(int32_t)>& callback, const PartAddress& address = {});
  void EnableAnimation(const PartAddress& address = {});
  void DisableAnimation(const PartAddress& address = {});

 protected:
  /// Where the drawables differ.
  struct Rules {
    /// A looping animation counts as animating for ever, not only in its first pass.
    bool loopsAnimate = true;
    /// Every play by name starts anew; otherwise one that is not forced leaves the same animation alone.
    bool alwaysForced = true;
    /// A new controller on a running animator does not change the names that can be played.
    bool keepsNames = false;
  };

  explicit AnimatedParts(const Rules& rules) : f_rules(rules) {}
  ~AnimatedParts() = default;

  /// Its layout has stood for a frame, and it is shown.
  virtual bool IsReadyToAnimate() const = 0;
  /// In the frame in which its layout was set, frames are only noted.
  virtual bool IsDataSetting() const = 0;

  /// The record of a part with an animator, or null.
  std::shared_ptr<GraphicAnimatorInfo> MakeAnimatorInfo(const std::shared_ptr<GraphicPartsInfo>& part) const;
  /// Once a frame, while the drawable is shown.
  void UpdateAnimations();
  /// Follows the pause of the owner: what the game itself has paused stays so afterwards.
  void PauseAnimationsBySystem(bool paused);

 private:
  void Start(std::string_view animationName, bool forced, GraphicAnimatorInfo& info);
  void UpdateAnimation(GraphicAnimatorInfo& info, bool forceUpdated);
  void SetController(const std::shared_ptr<engine::AnimationController>& controller, GraphicAnimatorInfo& info) const;
  template <class F>
  void ForAnimators(const PartAddress& address, F f) const;
  template <class F>
  bool AnyAnimator(const PartAddress& address, F f) const;

  Rules f_rules;
};

}  // namespace Orvane

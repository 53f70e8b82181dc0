#pragma once

#include "engine/Animator.h"
#include "engine/Delegate.h"
#include "framework/Object.h"

namespace Orvane {

/// Sits beside every animator of a drawable: animations tell it when they begin and end, hand numbers to the code and
/// start the animations of parts below.
class AnimationListener final : public Object, public engine::AnimationEventReceiver {
 public:
  DECLARE_CLASS()
  using ProcessCallback = engine::Delegate<void(int32_t param)>;

  // Called by the animations, by these names.
  void OnAnimationStart() { f_playing = true; }
  void OnAnimationFinish() { f_playing = false; }
  void OnAnimationReceiver(int32_t param);
  /// "part:trigger,part:trigger"; what is malformed or missing is passed over.
  void OnTriggerToTarget(std::string_view target);

  bool IsPlaying() const { return f_playing; }
  /// The last number, or -1.
  int32_t GetReceiveParam() const { return f_receiveParam; }
  void InitReceiveParam() { f_receiveParam = -1; }
  void SetParamReceivedCallback(ProcessCallback callback) { f_paramReceivedCallback = std::move(callback); }
  /// The animator keeps its state while the object is hidden.
  void SetAnimator(engine::Animator* animator);

  void HandleEnable() override { SetAnimator(f_animator); }
  void OnAnimationEvent(const engine::AnimationEvent& event) override;

 private:
  bool f_playing = false;
  int32_t f_receiveParam = -1;
  ProcessCallback f_paramReceivedCallback;
  engine::Ref<engine::Animator> f_animator;
};

/// Only carries a controller, so that it can be loaded as an object.
class AnimationController final : public engine::Component {
 public:
  DECLARE_CLASS()

  std::shared_ptr<engine::AnimationController> animatorController;
};

}  // namespace Orvane

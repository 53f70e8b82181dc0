#pragma once

#include "engine/Asset.h"
#include "engine/Scene.h"

#include <memory>
#include <optional>

namespace engine {

/// Signed 32 bits, never -1: how states and parameters are named in questions that repeat.
int32_t AnimationHash(std::string_view name);

/// Values over time with a slope on each side of a key; infinite slopes make steps.
struct Curve {
  static std::span<const Field> Fields();
  struct Key {
    static std::span<const Field> Fields();
    float time = 0, value = 0, inTangent = 0, outTangent = 0;
  };
  std::vector<Key> keys;

  float Evaluate(float time) const;
  static Curve Linear(float startTime, float startValue, float endTime, float endValue);
};

struct AnimationEvent {
  float time = 0;
  /// A method of the `AnimationEventReceiver` on the same object.
  std::string method;
  int32_t number = 0;
  std::string text;
};

/// One thing that an animation moves: an object by its path, and what of it.
struct AnimationTrack {
  enum class Target : int32_t { Position, EulerAngles, Scale, Active, Color, Alpha, Image, Field, AnchoredPosition, Size };

  std::string path;
  Target target = Target::Position;
  /// What a field target moves: component class and field, such as "MaterialAnimationHelper" and "color_0.color".
  std::string component, field;
  /// One for each number of the value; an empty curve leaves that number alone.
  std::vector<Curve> curves;
  /// What an image target shows: each image from its second on.
  std::vector<std::pair<float, std::shared_ptr<Asset>>> assets;
};

struct AnimationState {
  std::string name;
  float length = 1;
  bool loop = false;
  float speed = 1;
  std::vector<AnimationTrack> tracks;
  /// In order of time.
  std::vector<AnimationEvent> events;
};

/// A table of states; an animation's name is a trigger parameter and a state at once.
class AnimationController : public Asset {
 public:
  using Asset::Asset;
  std::string_view kind() const override { return "AnimationController"; }

  std::vector<AnimationState> states;
  /// Parameters besides the states' own triggers, in order.
  std::vector<std::string> otherParameters;
  /// Played when the animator starts; -1 for none.
  int32_t defaultState = -1;

  /// Index of a state; -1 when there is none. States are not renamed after this.
  int32_t Find(int32_t nameHash) const;
  int32_t HashOf(int32_t state) const;

 private:
  mutable std::vector<int32_t> f_hashes;
};

/// Another controller with some of its states replaced; `states` holds them all.
class OverrideController final : public AnimationController {
 public:
  std::string_view kind() const override { return "OverrideController"; }

  std::shared_ptr<AnimationController> original;
};

/// A component that hears the events of the animator on the same object.
class AnimationEventReceiver {
 public:
  virtual void OnAnimationEvent(const AnimationEvent& event) = 0;

 protected:
  ~AnimationEventReceiver() = default;
};

struct AnimationStateInfo {
  int32_t shortNameHash = 0;
  /// Equal to the short one: states do not nest.
  int32_t fullPathHash = 0;
  float length = 0;
  /// Passes 1 and goes on. Whole frames come out whole when it is cut.
  float normalizedTime = 0;
  bool loop = false;
};

enum class AnimatorCulling : int32_t { AlwaysAnimate = 0, CullUpdateTransforms = 1, CullCompletely = 2 };

class AnimationPose;

/// Plays the states of a controller on the objects below it. An advance on an inactive object or a switched-off
/// component does nothing; a finished state holds its last pose.
class Animator final : public Component {
 public:
  DECLARE_CLASS()
  Animator();
  ~Animator() override;

  float speed = 1;
  AnimatorCulling cullingMode = AnimatorCulling::AlwaysAnimate;
  /// Otherwise the state is lost when the object is hidden.
  bool keepStateOnDisable = false;

  const std::shared_ptr<AnimationController>& controller() const { return f_controller; }
  void SetController(std::shared_ptr<AnimationController> controller);
  bool initialized() const { return f_controller != nullptr; }
  void Rebind();

  /// The states' triggers, then the other parameters.
  int32_t parameterCount() const;
  const std::string& parameterName(int32_t index) const;
  void SetTrigger(std::string_view name) { SetTrigger(AnimationHash(name)); }
  void SetTrigger(int32_t nameHash);
  bool HasState(int32_t nameHash) const { return f_controller != nullptr && f_controller->Find(nameHash) >= 0; }

  /// The pose is applied at once; no event fires inside the call.
  void Play(int32_t fullPathHash, int32_t layer = 0, float normalizedTime = 0);
  /// Plays a state by its short name, on any layer; minus infinity means the state's start.
  void PlayInFixedTime(int32_t shortNameHash, int32_t layer, float seconds);
  /// Advancing by 0 makes the state of a set trigger current at once.
  void Advance(float seconds);

  AnimationStateInfo currentState() const;
  /// None without blends: all zero.
  AnimationStateInfo nextState() const { return {}; }

  void HandleAnimate() override;
  void HandleDisable() override;

 private:
  const AnimationState& state() const { return f_controller->states[f_state]; }
  void Enter(int32_t state, double time);
  void ApplyPose();
  void FireEvents();
  const AnimationEvent* NextEvent();

  std::shared_ptr<AnimationController> f_controller;
  /// One for each state, made when it is first entered.
  std::vector<std::unique_ptr<AnimationPose>> f_poses;
  int32_t f_state = -1;
  std::optional<int32_t> f_trigger;
  /// Seconds in the state; grows past its length.
  double f_time = 0;
  /// The event that fires next, in which pass of a loop.
  size_t f_nextEvent = 0;
  int64_t f_pass = 0;
  /// The methods called since the last tick.
  std::array<int32_t, 8> f_fired;
  size_t f_numFired = 0;
  int64_t f_firedTick = -1;
  /// Tells an event that plays another state.
  uint32_t f_entries = 0;
};

}  // namespace engine

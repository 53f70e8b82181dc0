/*
 * Plays one state of a controller at a time and turns the time spent in it into a pose and events.
 * Advance takes a waiting trigger or the default state through Enter, moves f_time, applies the
 * pose and then fires what has come due. Play and PlayInFixedTime share Enter but stop after the
 * pose. Enter sets f_nextEvent and f_pass to match the start time, and NextEvent moves them on
 * from there. Names are compared as hashes, which the controller works out once and keeps.
 */
#include "engine/Animator.h"

#include "engine/AnimationPose.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(Animator, Component, "engine.Animator", FIELD_NAMED(Animator, f_controller, "controller"), FIELD(Animator, speed),
             FIELD(Animator, cullingMode), FIELD(Animator, keepStateOnDisable))

int32_t AnimationHash(std::string_view name) {
  uint32_t hash = 2166136261u;
  for (char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  // All bits set would read as -1 when signed, so that one result becomes 0.
  return hash == 0xFFFFFFFFu ? 0 : static_cast<int32_t>(hash);
}

std::span<const Field> Curve::Key::Fields() {
  static const Field FIELDS[] = {FIELD(Key, time), FIELD(Key, value), FIELD(Key, inTangent), FIELD(Key, outTangent)};
  return FIELDS;
}
std::span<const Field> Curve::Fields() {
  static const Field FIELDS[] = {FIELD(Curve, keys)};
  return FIELDS;
}

// Cubic Hermite between the neighbouring keys, which must be in ascending time; outside them the
// nearest value holds. With keys (0, 0) and (1, 1) and flat tangents, time 0.25 gives 3 * 0.0625 -
// 2 * 0.015625 = 0.15625. Tangents are slopes per unit of time, hence the factor `span`.
float Curve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  // Strictly later: a time exactly on a key takes that key as the left one, so a step already
  // shows its new value there.
  const auto right = std::ranges::find_if(keys, [&](const Key& key) { return key.time > time; });
  if (right == keys.begin()) return right->value;
  const Key& a = *std::prev(right);
  if (right == keys.end() || std::isinf(a.outTangent) || std::isinf(right->inTangent)) return a.value;
  const float span = right->time - a.time;
  const float t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * a.outTangent * span + (3 * t2 - 2 * t3) * right->value +
         (t3 - t2) * right->inTangent * span;
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
  const float slope = endTime > startTime ? (endValue - startValue) / (endTime - startTime) : 0;
  return {{{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}}};
}

// Hashes are added up to the number of states and then kept, so a state renamed later is still
// found under its old name.
int32_t AnimationController::HashOf(int32_t state) const {
  while (f_hashes.size() < states.size()) f_hashes.push_back(AnimationHash(states[f_hashes.size()].name));
  return f_hashes[state];
}

int32_t AnimationController::Find(int32_t nameHash) const {
  // HashOf(0) below fills the cache but also reads entry 0, which an empty table lacks.
  if (states.empty()) return -1;
  HashOf(0);
  const auto found = std::ranges::find(f_hashes, nameHash);
  return found != f_hashes.end() ? static_cast<int32_t>(found - f_hashes.begin()) : -1;
}

namespace {

/// Sums of frame deltas may fall short of a round time by less than this share.
constexpr double TOUCH = 1 + 5e-7;

}  // namespace

Animator::Animator() = default;
// Defined here, where AnimationPose is complete; the header only declares it, and f_poses has to
// delete it.
Animator::~Animator() = default;

void Animator::SetController(std::shared_ptr<AnimationController> controller) {
  if (controller == f_controller) return;
  f_controller = std::move(controller);
  Rebind();
}

// The poses were built from the old controller's tracks, so they go too. Counting an entry stops a
// FireEvents that is still running.
void Animator::Rebind() {
  f_poses.clear();
  f_state = -1;
  f_trigger.reset();
  f_time = 0;
  ++f_entries;
}

int32_t Animator::parameterCount() const {
  return f_controller == nullptr ? 0 : static_cast<int32_t>(f_controller->states.size() + f_controller->otherParameters.size());
}

// Needs a controller and an index below parameterCount(). With 2 states, index 3 is
// otherParameters[1].
const std::string& Animator::parameterName(int32_t index) const {
  const auto state = static_cast<size_t>(index);
  const size_t count = f_controller->states.size();
  return state < count ? f_controller->states[state].name : f_controller->otherParameters[state - count];
}

void Animator::SetTrigger(int32_t nameHash) { f_trigger = nameHash; }

void Animator::Enter(int32_t state, double time) {
  f_state = state;
  // Turns minus infinity into the start of the state.
  f_time = std::max(time, 0.0);
  ++f_entries;
  f_poses.resize(f_controller->states.size());
  if (f_poses[state] == nullptr) f_poses[state] = std::make_unique<AnimationPose>(*sceneObject(), this->state().tracks);
  else f_poses[state]->FindMissing();

  const AnimationState& entered = this->state();
  // With length 1 and time 2.5 this is pass 2 and the start is 0.5. Events before 0.5 count as
  // done; one at exactly 0.5 is still to come.
  f_pass = entered.loop && entered.length > 0 ? static_cast<int64_t>(f_time / entered.length) : 0;
  const double start = f_time - static_cast<double>(f_pass) * entered.length;
  f_nextEvent = 0;
  while (f_nextEvent < entered.events.size() && entered.events[f_nextEvent].time * TOUCH < start) ++f_nextEvent;
}

void Animator::Play(int32_t fullPathHash, int32_t layer, float normalizedTime) {
  if (!isActiveAndEnabled() || !HasState(fullPathHash)) return;
  const int32_t state = f_controller->Find(fullPathHash);
  Enter(state, double{normalizedTime} * f_controller->states[state].length);
  ApplyPose();
}

void Animator::PlayInFixedTime(int32_t shortNameHash, int32_t layer, float seconds) {
  if (!isActiveAndEnabled() || !HasState(shortNameHash)) return;
  Enter(f_controller->Find(shortNameHash), seconds);
  ApplyPose();
}

void Animator::HandleAnimate() { Advance(World::Current().clock().deltaTime()); }

void Animator::Advance(float seconds) {
  if (f_controller == nullptr || !isActiveAndEnabled()) return;
  // The trigger is taken even when no state has its hash. On an inactive animator the return above
  // leaves it waiting.
  if (const std::optional<int32_t> trigger = std::exchange(f_trigger, std::nullopt); trigger && HasState(*trigger))
    Enter(f_controller->Find(*trigger), 0);
  if (f_state < 0) {
    if (f_controller->defaultState < 0) return;
    Enter(f_controller->defaultState, 0);
  }
  f_time = std::max(f_time + double{seconds} * speed * state().speed, 0.0);
  ApplyPose();
  // NextEvent relies on the list not being empty: in a loop it would wrap round to an entry 0 that
  // does not exist.
  if (seconds > 0 && !state().events.empty()) FireEvents();
}

void Animator::ApplyPose() {
  const AnimationState& s = state();
  const double length = s.length;
  // A loop starts over at exactly its length. A length of 0 must not reach fmod, which would give
  // NaN.
  f_poses[f_state]->Apply(static_cast<float>(s.loop && length > 0 ? std::fmod(f_time, length) : std::min(f_time, length)));
}

const AnimationEvent* Animator::NextEvent() {
  const AnimationState& s = state();
  if (f_nextEvent == s.events.size()) {
    if (!s.loop || s.length <= 0) return nullptr;
    f_nextEvent = 0;
    ++f_pass;
  }
  const AnimationEvent& event = s.events[f_nextEvent];
  // An event written past the end fires at the end. In a loop of length 1, an event at 0.25 is due
  // at 2.25 in pass 2.
  const double due = std::min(event.time, s.length) + static_cast<double>(f_pass) * s.length;
  return due <= f_time * TOUCH ? &event : nullptr;
}

void Animator::FireEvents() {
  // A receiver may set another controller while `event` still points into this one.
  const std::shared_ptr<AnimationController> kept = f_controller;
  const uint32_t entry = f_entries;
  if (const int64_t tick = World::Current().clock().tickCount(); std::exchange(f_firedTick, tick) != tick) f_numFired = 0;
  while (const AnimationEvent* event = NextEvent()) {
    // Who polls does so in ticks and keeps only the last number, so a second one waits for the next tick, however many
    // frames this one has and however long they are.
    const int32_t method = AnimationHash(event->method);
    const auto fired = std::span(f_fired).first(f_numFired);
    // Returning without moving f_nextEvent only postpones the event to a later advance. Events
    // with a text may repeat within a tick, up to the limit of f_fired.
    if (fired.size() == f_fired.size() || (event->text.empty() && std::ranges::find(fired, method) != fired.end())) return;
    f_fired[f_numFired++] = method;
    // Moved on before the call: a receiver that plays another state sets the index anew, and
    // adding to it afterwards would skip an event there.
    ++f_nextEvent;
    for (Component* component : sceneObject()->components()) {
      if (auto* receiver = dynamic_cast<AnimationEventReceiver*>(component)) {
        receiver->OnAnimationEvent(*event);
        break;
      }
    }
    // After Enter or Rebind the index belongs to other events, so this round ends.
    if (!alive() || entry != f_entries) return;
  }
}

AnimationStateInfo Animator::currentState() const {
  if (f_controller == nullptr || f_state < 0) return {};
  const AnimationState& s = state();
  const int32_t hash = f_controller->HashOf(f_state);
  return {hash, hash, s.length, s.length > 0 ? static_cast<float>(f_time * TOUCH / s.length) : 1, s.loop};
}

void Animator::HandleDisable() {
  // Switching off only the component keeps the state; hiding the object drops it, and the next
  // Advance begins with the default state.
  if (keepStateOnDisable || sceneObject()->activeInHierarchy()) return;
  f_state = -1;
  f_trigger.reset();
}

}  // namespace engine

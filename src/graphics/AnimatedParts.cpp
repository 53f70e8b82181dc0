/*
 * Turns plays, pauses and questions by part address into work on the animator record of each
 * selected part. A play stores its row of names in the record and goes through Start, which
 * triggers the animation at once or leaves it waiting there. UpdateAnimations, called once a
 * frame, begins what waited and steps each row to its next name. The pauses of the game and of the
 * owner share one stored speed, so a change of speed has to go through the record.
 */
#include "graphics/AnimatedParts.h"

#include "assets/Resource.h"
#include "engine/Animator.h"
#include "engine/Wrap.h"
#include "framework/SystemConfig.h"
#include "graphics/AnimationListener.h"
#include "graphics/TransformableObject.h"

namespace Orvane {

using engine::AnimationHash;
using engine::AnimationStateInfo;

namespace {
// Falls back to the rate of a default-made SystemConfig while there is no config, so the frame
// arithmetic below works without one.
float FramesPerSecond() {
  const SystemConfig* config = Object::systemConfig();
  return static_cast<float>(config != nullptr ? config->fps : SystemConfig().fps);
}
}  // namespace

template <class F>
void AnimatedParts::ForAnimators(const PartAddress& address, F f) const {
  // Taken by value, unlike in AnyAnimator, so that the loop does not hang on a reference into the
  // drawable while f changes animators.
  const AnimatorList list = GetAnimatorList(address);
  // The cast is reached only when missing parts are noted. As a cast to a reference it throws
  // std::bad_cast for an object that is no TransformableObject.
  if (list->empty() && MissingParts::IsEnabled())
    MissingParts::Note(dynamic_cast<const TransformableObject&>(*this).GetFileName(), address);
  for (const auto& info : *list)
    if (info->animator) f(*info);
}

// Stops at the first record for which f answers true. The getters write to a captured variable
// inside f: it ends up with the first accepted value, or with the last one read when none was
// accepted.
template <class F>
bool AnimatedParts::AnyAnimator(const PartAddress& address, F f) const {
  const AnimatorList& list = GetAnimatorList(address);
  return std::any_of(list->begin(), list->end(), [&](const auto& info) { return info->animator && f(*info); });
}

std::shared_ptr<GraphicAnimatorInfo> AnimatedParts::MakeAnimatorInfo(const std::shared_ptr<GraphicPartsInfo>& part) const {
  auto* animator = part->gameObject ? part->gameObject->GetComponent<engine::Animator>() : nullptr;
  if (animator == nullptr) return nullptr;
  const auto info = std::make_shared<GraphicAnimatorInfo>();
  info->gameObject = part->gameObject;
  info->graphicPartsInfo = part;
  info->animator = animator;
  info->runtimeAnimatorController = animator->controller();
  // A pause is applied as speed 0, so an animator found at 0 would stand still although nothing
  // has paused it.
  if (animator->speed == 0) animator->speed = 1;
  info->AnalysisAnimationNames();
  auto* listener = part->gameObject->GetComponent<AnimationListener>();
  // A listener that is already on the object is used again, so a second record for it does not add
  // another.
  if (listener == nullptr) listener = part->gameObject->AddComponent<AnimationListener>();
  info->animationListener = listener;
  listener->SetAnimator(animator);
  return info;
}

// Playing

void AnimatedParts::PlayAnimation(const NameList& animationNames, int32_t startFrame, Switch forced, const PartAddress& address) {
  ForAnimators(address, [&](GraphicAnimatorInfo& info) { PlayAnimation(animationNames, startFrame, forced, info); });
}

void AnimatedParts::PlayAnimation(const NameList& animationNames, int32_t startFrame, bool forced, GraphicAnimatorInfo& info) {
  if (animationNames.empty()) return;
  forced |= f_rules.alwaysForced;
  // An unforced play of the single name that heads the current row keeps that row and its start
  // frame. With walk running, an unforced walk changes nothing, while walk and idle together are
  // prepared as a new row: Start leaves walk running, and idle can follow it.
  const bool goesOn = !forced && animationNames.size() == 1 && info.playAnimationNames()[0] == animationNames[0];
  if (!goesOn) info.PrepareToPlay(animationNames, startFrame);
  Start(animationNames[0], forced, info);
}

void AnimatedParts::Start(std::string_view animationName, bool forced, GraphicAnimatorInfo& info) {
  if (animationName.empty() || !info.animator) return;
  info.AnalysisAnimationNames();
  // An unknown name ends here without a report, and the animator is left as it was.
  if (!info.HasAnimationName(animationName)) return;
  // A play lifts the game's pause before it may have to wait. UpdateAnimations relies on this: a
  // pause it finds on a waiting play must have come after that play.
  if (info.animationPaused) PauseAnimation(false, info);
  info.animator->SetEnabled(true);
  const int32_t hash = AnimationHash(animationName);
  // Name and hash are kept for UpdateAnimations. Since the hash is now the pending one, an active
  // part already counts as animating.
  if (!IsReadyToAnimate() || !info.IsActive()) {
    info.lastPlayedAmimationName = animationName;
    info.nextAnimationHashCode = hash;
    info.playWaiting = true;
    return;
  }
  // The name played last, or one whose hash is still pending, is nothing new and is triggered
  // again only when forced.
  const bool other = animationName != info.lastPlayedAmimationName && hash != info.nextAnimationHashCode;
  if (!forced && !other) return;
  info.lastPlayedAmimationName = animationName;
  info.animator->SetTrigger(hash);
  // A step of no time lets the animator act on the trigger before UpdateAnimation reads its state.
  info.animator->Advance(0);
  info.nextAnimationHashCode = hash;
  UpdateAnimation(info, true);
  info.playWaiting = false;
}

// Settles the pending hash, where -1 means that none is pending, then moves the row on once its
// animation has run. Forced, it plays the pending state directly; unforced, it waits until the
// animator has entered that state by itself.
void AnimatedParts::UpdateAnimation(GraphicAnimatorInfo& info, bool forceUpdated) {
  engine::Animator* animator = info.animator;
  if (animator == nullptr || !animator->isActiveAndEnabled() || info.runtimeAnimatorController == nullptr) return;
  const AnimationStateInfo state = animator->currentState();
  if (info.nextAnimationHashCode != -1 && (forceUpdated || state.shortNameHash == info.nextAnimationHashCode)) {
    // Frames become seconds: start frame 15 at 30 frames a second gives 0.5. A start of 0 or below
    // is handed on as minus infinity.
    const float start = static_cast<float>(info.startFrame) / FramesPerSecond();
    animator->PlayInFixedTime(forceUpdated ? info.nextAnimationHashCode : state.shortNameHash, -1,
                              start > 0 ? start : -std::numeric_limits<float>::infinity());
    info.nextAnimationHashCode = -1;
    animator->Advance(0);
  }
  // With maxPlayAnimationIndex() at 3, index 0 goes on to 1 and 1 to 2; at 2 the row is over.
  if (info.playAnimationIndex + 1 >= info.maxPlayAnimationIndex()) return;
  // The loop is asked for separately because IsAnimatingByHashCode counts later passes only under
  // loopsAnimate. Without this, a looping animation would give way to the next name where that
  // rule is off.
  if (IsAnimatingByHashCode(state.shortNameHash, info) || animator->currentState().loop) return;
  const std::string next = info.playAnimationNames()[static_cast<size_t>(++info.playAnimationIndex)];
  // Forced, so that a row with the same name twice in succession starts it again.
  Start(next, true, info);
}

void AnimatedParts::UpdateAnimations() {
  ForAnimators({}, [this](GraphicAnimatorInfo& info) {
    // A hidden part returns before its flag is taken, so its play goes on waiting.
    if (!info.IsActive()) return;
    // The flag is cleared first because Start sets it again when the drawable is still not ready.
    if (!std::exchange(info.playWaiting, false)) return UpdateAnimation(info, false);
    // Of a row that had to wait only the first name is played.
    const std::string name = info.lastPlayedAmimationName;
    // A stop that came after the play holds its first frame.
    const bool stopped = info.animationPaused;
    // Forced, because Start has already noted this name as the last played and would otherwise
    // pass it over.
    PlayAnimation(name, info.startFrame, true, info);
    if (stopped) PauseAnimation(true, info);
  });
}

// Pauses

void AnimatedParts::PauseAnimation(Switch paused, const PartAddress& address) {
  ForAnimators(address, [&](GraphicAnimatorInfo& info) { PauseAnimation(paused, info); });
}

// animationPaused holds what the game wants, stoped what has been applied to the animator. During
// a pause by the owner only the wish is noted. A speed of 1.5 moves to pauseKeepSpeed while the
// animator gets 0, and moves back on resume; without the test of stoped, a second pause would save
// 0 as the speed to return to.
void AnimatedParts::PauseAnimation(bool paused, GraphicAnimatorInfo& info) {
  if (!info.animator) return;
  info.animationPaused = paused;
  if (info.systemPaused || info.stoped == paused) return;
  info.stoped = paused;
  if (paused) info.pauseKeepSpeed = std::exchange(info.animator->speed, 0.0f);
  else info.animator->speed = std::exchange(info.pauseKeepSpeed, 0.0f);
}

void AnimatedParts::PauseAnimationsBySystem(bool paused) {
  ForAnimators({}, [&](GraphicAnimatorInfo& info) {
    if (info.systemPaused == paused) return;
    const bool byGame = info.animationPaused;
    // PauseAnimation does nothing to the speed while systemPaused is set. The flag must therefore
    // fall before a resume and, below, rise only after a pause.
    if (!paused) info.systemPaused = false;
    if (!byGame) PauseAnimation(paused, info);
    info.systemPaused = paused;
    // PauseAnimation has overwritten the game's own wish, so it is put back.
    info.animationPaused = byGame;
  });
}

// Questions

bool AnimatedParts::HasAnimationName(std::string_view animationName, const PartAddress& address) const {
  return AnyAnimator(address, [&](GraphicAnimatorInfo& info) {
    // SetController may have cleared the names, so they are read before the question.
    info.AnalysisAnimationNames();
    return info.HasAnimationName(animationName);
  });
}

bool AnimatedParts::IsAnimationLooping(const PartAddress& address) const {
  return AnyAnimator(address, [](const GraphicAnimatorInfo& info) {
    return info.IsActive() && info.runtimeAnimatorController != nullptr && info.animator->currentState().loop;
  });
}

// For the state that runs, a one-shot counts until its normalized time reaches 1. For another hash
// the answer is true only while a pending play concerns that hash or the running state.
bool AnimatedParts::IsAnimatingByHashCode(int32_t animationHashCode, const GraphicAnimatorInfo& info) const {
  if (!info.IsActive() || !info.animator || info.runtimeAnimatorController == nullptr) return false;
  const AnimationStateInfo state = info.animator->currentState();
  if (state.shortNameHash == animationHashCode) return state.normalizedTime < 1 || (state.loop && f_rules.loopsAnimate);
  return state.shortNameHash == info.nextAnimationHashCode || animationHashCode == info.nextAnimationHashCode;
}

bool AnimatedParts::IsAnimating(const PartAddress& address) const {
  return AnyAnimator(address, [this](const GraphicAnimatorInfo& info) {
    return IsAnimatingByHashCode(AnimationHash(info.lastPlayedAmimationName), info);
  });
}

bool AnimatedParts::IsAnimatingByName(std::string_view animationName, const PartAddress& address) const {
  const int32_t hash = AnimationHash(animationName);
  return AnyAnimator(address, [&](const GraphicAnimatorInfo& info) { return IsAnimatingByHashCode(hash, info); });
}

std::string AnimatedParts::GetAnimationName(const PartAddress& address) const {
  std::string name;
  AnyAnimator(address, [&](const GraphicAnimatorInfo& info) { return !(name = info.lastPlayedAmimationName).empty(); });
  return name;
}

// Frames and speed

void AnimatedParts::SetAnimationFrame(int32_t frame, const PartAddress& address) {
  ForAnimators(address, [&](GraphicAnimatorInfo& info) {
    // The noted frame is used when the pending play is settled.
    if (IsDataSetting()) {
      info.startFrame = frame;
      return;
    }
    const AnimationStateInfo state = info.animator->currentState();
    const float frames = state.length * FramesPerSecond();
    // Play takes a share of the length: a state of 2 seconds at 30 frames a second has 60 frames,
    // so frame 15 becomes 0.25. A state without length gets 0 instead of a division by zero.
    info.animator->Play(state.fullPathHash, 0, frames > 0 ? static_cast<float>(frame) / frames : 0);
  });
}

int32_t AnimatedParts::GetAnimationFrame(const PartAddress& address) const {
  int32_t frame = 0;
  AnyAnimator(address, [&](const GraphicAnimatorInfo& info) {
    const AnimationStateInfo state = info.animator->currentState();
    frame = IsDataSetting() ? info.startFrame : engine::Wrap::To(state.normalizedTime * (state.length * FramesPerSecond()));
    return frame != 0;
  });
  return frame;
}

namespace {
/// How long the state lasts that runs, or the one that will: new and hidden parts have entered none yet.
float StateLength(const GraphicAnimatorInfo& info) {
  const auto& controller = info.animator->controller();
  if (controller == nullptr || controller->states.empty()) return 0;
  const AnimationStateInfo state = info.animator->currentState();
  // While a play waits, the animator's current state is not yet the wanted one, so its length
  // would be the wrong answer.
  if (!info.playWaiting && state.shortNameHash != 0) return state.length;
  const int32_t next = info.playWaiting ? controller->Find(info.nextAnimationHashCode) : controller->defaultState;
  // A negative index, as for a state that was not found, falls back to the first state; the list
  // is known not to be empty here.
  return controller->states[static_cast<size_t>(std::max(next, 0))].length;
}
}  // namespace

int32_t AnimatedParts::GetAnimationFrameMax(const PartAddress& address) const {
  int32_t frames = 0;
  AnyAnimator(address, [&](const GraphicAnimatorInfo& info) {
    return (frames = engine::Wrap::To(StateLength(info) * FramesPerSecond())) != 0;
  });
  return frames;
}

void AnimatedParts::SetAnimationSpeed(float speed, const PartAddress& address) {
  // Written to the animator, the speed would set a stopped animation moving, and the resume would
  // then replace it with the old one.
  ForAnimators(address, [&](GraphicAnimatorInfo& info) { (info.stoped ? info.pauseKeepSpeed : info.animator->speed) = speed; });
}

float AnimatedParts::GetAnimationSpeed(const PartAddress& address) const {
  float speed = 1;
  AnyAnimator(address, [&](const GraphicAnimatorInfo& info) {
    speed = info.stoped ? info.pauseKeepSpeed : info.animator->speed;
    return speed < 1;
  });
  return speed;
}

// Controllers

bool AnimatedParts::ExistsAnimationController(const PartAddress& address) const {
  return AnyAnimator(address, [](const GraphicAnimatorInfo& info) { return info.runtimeAnimatorController != nullptr; });
}

std::shared_ptr<engine::AnimationController> AnimatedParts::GetAnimationController(const PartAddress& address) const {
  std::shared_ptr<engine::AnimationController> controller;
  AnyAnimator(address, [&](const GraphicAnimatorInfo& info) { return (controller = info.animator->controller()) != nullptr; });
  return controller;
}

void AnimatedParts::SetAnimationController(std::string_view animationControllerName, const PartAddress& address) {
  const auto resource = Resource::GetInstance()->GetRsAnimationController(animationControllerName);
  if (resource != nullptr) SetAnimationController(resource->GetAnimatorController(), address);
}

void AnimatedParts::SetAnimationController(const std::shared_ptr<engine::AnimationController>& controller,
                                           const PartAddress& address) {
  ForAnimators(address, [&](GraphicAnimatorInfo& info) { SetController(controller, info); });
}

void AnimatedParts::SetController(const std::shared_ptr<engine::AnimationController>& controller,
                                  GraphicAnimatorInfo& info) const {
  // Asked before the new controller is set, so that it tells how the animator stood under the old
  // one.
  const bool running = info.animator->initialized();
  info.animator->SetController(controller);
  info.runtimeAnimatorController = controller;
  if (controller == nullptr) return info.ClearAnimationNames();
  if (running && f_rules.keepsNames) return;
  if (!running) {
    info.animator->Rebind();
    info.animator->Advance(0);
  }
  // Without parameters the names read earlier are kept.
  if (info.animator->parameterCount() == 0) return;
  info.ClearAnimationNames();
  info.AnalysisAnimationNames();
}

// Reports and switches

void AnimatedParts::ResetAnimationReceiveParam(const PartAddress& address) {
  ForAnimators(address, [](GraphicAnimatorInfo& info) {
    if (info.animationListener) info.animationListener->InitReceiveParam();
  });
}

int32_t AnimatedParts::GetAnimationReceiveParam(const PartAddress& address) const {
  int32_t param = -1;
  // Parts without a listener, or whose listener has nothing to report, are passed over.
  AnyAnimator(address, [&](const GraphicAnimatorInfo& info) {
    return info.animationListener && (param = info.animationListener->GetReceiveParam()) != -1;
  });
  return param;
}

void AnimatedParts::SetAnimationParamReceivedCallback(const engine::Delegate<void(int32_t)>& callback,
                                                      const PartAddress& address) {
  ForAnimators(address, [&](GraphicAnimatorInfo& info) {
    if (info.animationListener) info.animationListener->SetParamReceivedCallback(callback);
  });
}

void AnimatedParts::EnableAnimation(const PartAddress& address) {
  ForAnimators(address, [](GraphicAnimatorInfo& info) { info.animator->SetEnabled(true); });
}
// This lasts until EnableAnimation or the next play of a known name, since Start enables the
// animator itself.
void AnimatedParts::DisableAnimation(const PartAddress& address) {
  ForAnimators(address, [](GraphicAnimatorInfo& info) { info.animator->SetEnabled(false); });
}

}  // namespace Orvane

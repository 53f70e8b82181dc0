/*
 * Supplies the kinds of clip that a game timeline can contain, and the names of the enums their
 * fields use. Each kind is a pair: an asset with the stored fields, and a behaviour that passes
 * them to a receiver as the playhead enters, crosses or leaves the clip. Clip::MakeBehaviour joins
 * the two and finds the receiver on the owner. Some kinds speak once on entering, loops and skips
 * can also move the director's time, and sweeps report a changing value until they are left.
 * GameClipKinds gathers them in one list.
 */
#include "match/clips/TimelineClips.h"

#include "match/clips/TimelinePlayer.h"

#include <algorithm>

namespace Orvane {

using engine::Field;
using PoseCategory = CharacterFigure::PoseCategory;
using HookPoint = CharacterFigure::HookPoint;
using SoundType = TimelinePlayer::SoundType;

namespace {

// The numbers have gaps, so a place in the table is not a value: SpecialKeeper stands fourth but
// has the number 60.
constexpr engine::EnumName POSE_CATEGORIES[] = {{"Default", 0},        {"Game", 10},       {"SpecialCommon", 50},
                                                {"SpecialKeeper", 60}, {"SpecialKick", 70}, {"SpecialRun", 80}};
constexpr engine::EnumName SOUND_TYPES[] = {{"Bgm", 0}, {"Se", 1}, {"Voice", 2}};
constexpr engine::EnumName HOOK_POINTS[] = {
    {"None", -1}, {"Top", 0},    {"EyeLeft", 1},  {"EyeRight", 2}, {"Mouth", 3}, {"Forehead", 4},  {"EarLeft", 5},    {"EarRight", 6}, {"Neck", 7},
    {"Back", 10}, {"NeeLeft", 11}, {"NeeRight", 12}, {"Hip", 13},    {"HandLeft", 14}, {"HandRight", 15}, {"LegLeft", 16}, {"LegRight", 17}};

}  // namespace

// The argument serves only to select the overload by its type; its value is not looked at.
std::span<const engine::EnumName> NamesOf(PoseCategory) { return POSE_CATEGORIES; }
std::span<const engine::EnumName> NamesOf(HookPoint) { return HOOK_POINTS; }
std::span<const engine::EnumName> NamesOf(SoundType) { return SOUND_TYPES; }

namespace {

using engine::Color;

/// A clip as it is played: the words of its asset, and who hears them. Without a hearer of the right kind it does nothing.
template <class Asset>
struct Behaviour : engine::ClipBehaviour {
  // Shared, so the asset lives at least as long as the behaviour that reads it.
  std::shared_ptr<const Asset> asset;
  engine::Ref<typename Asset::Receiver> receiver;
};

// The common part of the assets; Self is the deriving asset. Its behaviour is only declared at
// that point, because the behaviour in turn needs the finished asset for Behaviour<Asset>. Kinds
// that address figures name GamePlayableAssetReceiver as the third argument, the others keep the
// default.
template <class Self, class BehaviourOfSelf, class ReceiverOfSelf = PlayableAssetReceiver>
struct Clip : engine::ClipAsset, std::enable_shared_from_this<Self> {
  using Receiver = ReceiverOfSelf;
  std::string_view kind() const override { return Self::NAME; }
  std::shared_ptr<engine::ClipBehaviour> MakeBehaviour(engine::SceneObject* owner) const override {
    Receiver* receiver = owner != nullptr ? owner->GetComponent<Receiver>() : nullptr;
    if (receiver == nullptr) return nullptr;
    const auto behaviour = std::make_shared<BehaviourOfSelf>();
    // Needs an asset that is already owned by a shared_ptr; otherwise shared_from_this throws
    // std::bad_weak_ptr.
    behaviour->asset = this->shared_from_this();
    behaviour->receiver = receiver;
    return behaviour;
  }
};

// The vector is built at the first call and lives until the program ends, so the span stays valid.
// A member left out of the list is not among the fields.
#define CLIP_FIELDS(...)                                         \
  static std::span<const Field> Fields() {                       \
    static const std::vector<Field> fields{__VA_ARGS__};         \
    return fields;                                               \
  }

// One word as the playhead comes in

struct ParamPlayableBehaviour;
struct ParamPlayableAsset final : Clip<ParamPlayableAsset, ParamPlayableBehaviour> {
  static constexpr std::string_view NAME = "ParamPlayableAsset";
  CLIP_FIELDS(FIELD(ParamPlayableAsset, label), FIELD(ParamPlayableAsset, value))
  std::string label;
  int32_t value = 0;
};
struct ParamPlayableBehaviour final : Behaviour<ParamPlayableAsset> {
  void OnEnter() override { receiver->OnReceiveParam(asset->label, asset->value); }
};

struct AnimationPlayableBehaviour;
struct AnimationPlayableAsset final : Clip<AnimationPlayableAsset, AnimationPlayableBehaviour> {
  static constexpr std::string_view NAME = "AnimationPlayableAsset";
  CLIP_FIELDS(FIELD(AnimationPlayableAsset, label), FIELD(AnimationPlayableAsset, animationClip))
  std::string label;
  TimelinePlayer::AnimationClip animationClip{};
};
struct AnimationPlayableBehaviour final : Behaviour<AnimationPlayableAsset> {
  void OnEnter() override { receiver->OnPlayAnimation(asset->label, asset->animationClip); }
};

struct SoundPlayableBehaviour;
struct SoundPlayableAsset final : Clip<SoundPlayableAsset, SoundPlayableBehaviour> {
  static constexpr std::string_view NAME = "SoundPlayableAsset";
  CLIP_FIELDS(FIELD(SoundPlayableAsset, soundType), FIELD(SoundPlayableAsset, soundClip))
  SoundType soundType = SoundType::Se;
  TimelinePlayer::SoundClip soundClip{};
};
struct SoundPlayableBehaviour final : Behaviour<SoundPlayableAsset> {
  void OnEnter() override { receiver->OnPlaySound(asset->soundType, asset->soundClip); }
};

struct CharacterFigureAnimationPlayableBehaviour;
struct CharacterFigureAnimationPlayableAsset final
    : Clip<CharacterFigureAnimationPlayableAsset, CharacterFigureAnimationPlayableBehaviour, GamePlayableAssetReceiver> {
  static constexpr std::string_view NAME = "CharacterFigureAnimationPlayableAsset";
  CLIP_FIELDS(FIELD(CharacterFigureAnimationPlayableAsset, label), FIELD(CharacterFigureAnimationPlayableAsset, poseCategory),
              FIELD(CharacterFigureAnimationPlayableAsset, poseNo))
  std::string label;
  PoseCategory poseCategory = PoseCategory::Default;
  int32_t poseNo = 0;
};
struct CharacterFigureAnimationPlayableBehaviour final : Behaviour<CharacterFigureAnimationPlayableAsset> {
  void OnEnter() override { receiver->OnPlayCharacterFigureAnimation(asset->label, asset->poseCategory, asset->poseNo); }
};

struct CharacterFigureAnchorPlayableBehaviour;
struct CharacterFigureAnchorPlayableAsset final
    : Clip<CharacterFigureAnchorPlayableAsset, CharacterFigureAnchorPlayableBehaviour, GamePlayableAssetReceiver> {
  static constexpr std::string_view NAME = "CharacterFigureAnchorPlayableAsset";
  CLIP_FIELDS(FIELD(CharacterFigureAnchorPlayableAsset, label), FIELD(CharacterFigureAnchorPlayableAsset, anchorPoint))
  std::string label;
  HookPoint anchorPoint = HookPoint::None;
};
struct CharacterFigureAnchorPlayableBehaviour final : Behaviour<CharacterFigureAnchorPlayableAsset> {
  void OnEnter() override { receiver->OnSetCharacterFigureAnchor(asset->label, asset->anchorPoint); }
};

// Stretches that can be repeated or left out. A new time holds from the next frame on.

struct LoopPlayableBehaviour;
struct LoopPlayableAsset final : Clip<LoopPlayableAsset, LoopPlayableBehaviour> {
  static constexpr std::string_view NAME = "LoopPlayableAsset";
  CLIP_FIELDS(FIELD(LoopPlayableAsset, label))
  std::string label;
};
struct LoopPlayableBehaviour final : Behaviour<LoopPlayableAsset> {
  void OnEnter() override {
    receiver->OnLoopStart(asset->label);
    startTime = director->time();
  }
  void OnFrame() override {
    // A yes jumps to the end of the stretch: entered at 2.0 with a duration of 1.5, the director
    // goes on at 3.5. If OnLeave follows, it still asks OnLoopPoint, so a receiver that wants out
    // must answer no there.
    if (receiver->OnLooping(asset->label)) director->SetTime(startTime + duration);
  }
  void OnLeave() override {
    // A yes goes back by one length, counted from the present time: leaving at 3.52 with a
    // duration of 1.5 leads to 2.02. The overshoot is kept, so no time is lost between repeats.
    if (receiver->OnLoopPoint(asset->label)) director->SetTime(director->time() - duration);
  }
  double startTime = 0;
};

struct SkipPlayableBehaviour;
struct SkipPlayableAsset final : Clip<SkipPlayableAsset, SkipPlayableBehaviour> {
  static constexpr std::string_view NAME = "SkipPlayableAsset";
  CLIP_FIELDS(FIELD(SkipPlayableAsset, label))
  std::string label;
};
struct SkipPlayableBehaviour final : Behaviour<SkipPlayableAsset> {
  void OnEnter() override {
    // Counted from the present time, not from the clip's beginning: entered at 4.1 with a duration
    // of 2, it goes on at 6.1.
    if (receiver->OnSkipPoint(asset->label)) director->SetTime(director->time() + duration);
  }
};

// Changes from one value to another, told in every frame

/// Red, green and blue go in whole steps of 255, alpha does not.
Orvane::Color Mix(const Color& from, const Color& to, float share) {
  // The cast cuts off the fraction: halfway from 0 to 1 gives 127.5, which becomes 127.
  const auto step = [=](float a, float b) { return static_cast<int32_t>((a + (b - a) * share) * 255); };
  return {step(from.r, to.r), step(from.g, to.g), step(from.b, to.b), from.a + (to.a - from.a) * share};
}

struct Colors {
  CLIP_FIELDS(FIELD(Colors, enabled), FIELD(Colors, fromColor), FIELD(Colors, toColor))
  bool enabled = false;
  Color fromColor{1, 1, 1, 1}, toColor{1, 1, 1, 1};
};
struct Sizes {
  CLIP_FIELDS(FIELD(Sizes, enabled), FIELD(Sizes, fromSize), FIELD(Sizes, toSize))
  bool enabled = false;
  float fromSize = 0.3f, toSize = 0.3f;
};

template <class Asset>
struct Sweep : Behaviour<Asset> {
  // The first and last values are told outright, so the receiver gets exactly 0 and 1 even when no
  // frame falls on the ends of the clip.
  void OnEnter() override { Tell(0); }
  void OnFrame() override {
    // After 0.5 of a duration of 2 the share is 0.25. A clip without length goes straight to 1,
    // which also avoids dividing by zero; the clamp catches times beyond the ends.
    Tell(this->duration > 0 ? std::clamp(static_cast<float>(this->time / this->duration), 0.0f, 1.0f) : 1);
  }
  void OnLeave() override { Tell(1); }
  virtual void Tell(float share) = 0;
};

struct CharacterFigureColorPlayableBehaviour;
struct CharacterFigureColorPlayableAsset final
    : Clip<CharacterFigureColorPlayableAsset, CharacterFigureColorPlayableBehaviour, GamePlayableAssetReceiver> {
  static constexpr std::string_view NAME = "CharacterFigureColorPlayableAsset";
  CLIP_FIELDS(FIELD(CharacterFigureColorPlayableAsset, label), FIELD(CharacterFigureColorPlayableAsset, color))
  std::string label;
  Colors color;
};
struct CharacterFigureColorPlayableBehaviour final : Sweep<CharacterFigureColorPlayableAsset> {
  void Tell(float share) override {
    receiver->OnSetCharacterFigureColor(asset->label, Mix(asset->color.fromColor, asset->color.toColor, share));
  }
};

struct CharacterFigureRimLightPlayableBehaviour;
struct CharacterFigureRimLightPlayableAsset final
    : Clip<CharacterFigureRimLightPlayableAsset, CharacterFigureRimLightPlayableBehaviour, GamePlayableAssetReceiver> {
  static constexpr std::string_view NAME = "CharacterFigureRimLightPlayableAsset";
  CLIP_FIELDS(FIELD(CharacterFigureRimLightPlayableAsset, label), FIELD(CharacterFigureRimLightPlayableAsset, color),
              FIELD(CharacterFigureRimLightPlayableAsset, size))
  std::string label;
  Colors color;
  Sizes size;
};
struct CharacterFigureRimLightPlayableBehaviour final : Sweep<CharacterFigureRimLightPlayableAsset> {
  void Tell(float share) override {
    // The tie holds references, so neither label nor colours are copied in each frame.
    const auto& [label, color, size] = std::tie(asset->label, asset->color, asset->size);
    CharacterFigure::RimLight rimLight;
    // A part that is not enabled keeps what a new RimLight starts with. A size going from 0.3 to
    // 0.5 is 0.4 at a share of one half.
    if (color.enabled) rimLight.color = Mix(color.fromColor, color.toColor, share);
    if (size.enabled) rimLight.size = size.fromSize + (size.toSize - size.fromSize) * share;
    receiver->OnSetCharacterFigureRimLight(label, rimLight);
  }
};

template <class... Assets>
std::span<const engine::ClipKind> KindsOf() {
  // One array for each list of assets, built once; the returned span points into it and stays
  // valid.
  static const engine::ClipKind kinds[] = {engine::ClipKind::Of<Assets>(Assets::NAME)...};
  return kinds;
}

}  // namespace

std::span<const engine::ClipKind> GameClipKinds() {
  // A new kind has to be named here as well, or the returned list does not contain it.
  return KindsOf<ParamPlayableAsset, AnimationPlayableAsset, SoundPlayableAsset, CharacterFigureAnimationPlayableAsset,
                 CharacterFigureAnchorPlayableAsset, LoopPlayableAsset, SkipPlayableAsset, CharacterFigureColorPlayableAsset,
                 CharacterFigureRimLightPlayableAsset>();
}

}  // namespace Orvane

/*
 * Puts paper puppets on a story's stage and hangs signs of feeling on their heads. A puppet is two
 * sprites: a base that carries place, sway, motion and turning, and, hooked into it, the art with
 * its face. OnUpdate runs the current phase; at phase time 0 a phase starts its work, and later
 * updates wait for that to end. Setters store their values and pass them on only to sprites that
 * exist, and Build applies the stored ones, so a puppet can be set up before its art is loaded.
 * The sign is a task of its own, which the puppet replaces or ends through f_effect.
 */
#include "script/story/Puppet.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Define::SE;

namespace {

constexpr std::string_view PREFAB_NAME_BASE = "MenuPrefabs/Stickpuppets/stickpuppet_talk_animation";
constexpr std::string_view PREFAB_NAME_EFFECT = "MenuPrefabs/Effects/effect_emotion_{0}";
// PUPPET_IDS is the base that FormatName takes off an ID. The dummies count down from FIRST_DUMMY
// by body size.
constexpr int32_t PUPPET_IDS = 140000000, FIRST_DUMMY = 149999000, DUMMY_STEP = 1000;
constexpr int32_t ADD_PRIORITY_EFFECT = 5;
constexpr int32_t MOVE_TIME_IN = 10, MOVE_TIME_OUT_TOP = 3, MOVE_TIME_OUT_DOWN = 10, MOVE_TIME_SWITCH = 3;
constexpr int32_t SWAY_TIME = 96;
constexpr float SWAY_WIDTH = 4, VALUE_GRID = 34;
constexpr float POSITION_Y_IN = -228, ADD_POSITION_Y_OUT = 70, MOVE_POSITION_Y_OUT = -1200;
// Turned by 90 degrees about y, the flat puppet is seen from its edge, which hides the change of
// face.
constexpr engine::Vector3 SCALE_BASE{0.9f, 0.9f, 0.9f}, EDGE_ON{0, 90, 0};

// The index is the value of PuppetMotions, so order and length must match that enum. Odd entries
// play once and even ones from 2 on keep going; PlayMotion relies on this pattern.
constexpr std::string_view MOTIONS[] = {"static",        "talk_1_short", "talk_1_long", "talk_2_short", "talk_2_long",
                                        "cradle_short",  "cradle_long",  "scare_short", "scare_long",   "sidejump_short",
                                        "sidejump_long", "kick_short",   "kick_long"};
constexpr SE TALK_SOUNDS[] = {SE::MessageBoy, SE::MessageMan, SE::MessageManDandy, SE::MessageGirl, SE::MessageWoman};

// Marks a feeling without a sound, and is tested before playing.
constexpr SE NO_SOUND{-1};
// In the order of PuppetEffect::Type. SetEmotion also uses it to tell whether a type is valid, so
// a new type needs an entry here.
constexpr engine::EnumArray<PuppetEffect::Type, SE> EMOTION_SOUNDS{
    {SE::EmotionExclamationMark, SE::EmotionQuestionMark, SE::EmotionSweat, SE::EmotionSad, SE::EmotionUpset, SE::EmotionSurprise,
     NO_SOUND, SE::EmotionHappy, SE::EmotionInspiration, SE::EmotionWorry, SE::EmotionImpact, SE::EmotionAngry,
     SE::EmotionNoteMark, SE::EmotionAngrier, SE::EmotionAngriest}};

}  // namespace

// The sign of a feeling

void PuppetEffect::OnAwake() {
  EffectObject::OnAwake();
  SetName("PuppetEffect");
  SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
  SetPhase(PHASE_LOAD);
}

void PuppetEffect::Build() {
  // Runs once the prefab is loaded and applies the layer and priority stored until then.
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetData(f_prefabName);
  f_sprite->SetName("PuppetEffect");
  f_sprite->Hook(f_hookObject);
  f_sprite->SetRenderLayer(f_renderLayer);
  f_sprite->SetDrawPriority(f_drawPriority);
  SetPhase(PHASE_PLAY);
}

void PuppetEffect::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) {
    if (GetPhaseTime() == 0) {
      // Two digits at least: a type of value 3 loads the prefab ending in "03".
      f_prefabName = engine::FormatText(PREFAB_NAME_EFFECT, engine::ToText(+f_type, "D2"));
      resourceLoader()->LoadRsPrefab(f_prefabName, this);
    } else if (f_hookObject == nullptr) {
      // With no head to hang on, the sign ends without being shown.
      Exit();
    } else if (!resourceLoader()->IsLoading(this)) {
      Build();
    }
  } else if (GetPhase() == PHASE_PLAY) {
    if (GetPhaseTime() == 0) {
      f_sprite->PlayAnimation("open");
      if (const SE sound = EMOTION_SOUNDS[f_type]; sound != NO_SOUND) SOUND::SE().PLAY(sound);
    } else if (!f_sprite->IsAnimating()) {
      // Reached when an animation is over. "open" leads to "wait"; a looping "wait" rests in
      // PHASE_IDLE until Close is called, while one that does not loop goes on to "close". After
      // "close" the task ends.
      const std::string name = f_sprite->GetAnimationName();
      if (name == "open") f_sprite->PlayAnimation("wait");
      else if (name != "wait") Exit();
      else if (f_sprite->IsAnimationLooping()) SetPhase(PHASE_IDLE);
      else f_sprite->PlayAnimation("close");
    }
  }
}

void PuppetEffect::Close() {
  // Still loading, so there is nothing to animate and the task ends at once.
  if (f_sprite == nullptr) return Exit();
  f_sprite->PlayAnimation("close");
  // Time 0 would open it anew.
  SetPhase(PHASE_PLAY);
  SetPhaseTime(1);
}

void PuppetEffect::SetRenderLayer(int32_t renderLayer) {
  // Kept for Build, in case the sprite is not there yet.
  f_renderLayer = renderLayer;
  if (f_sprite != nullptr) f_sprite->SetRenderLayer(renderLayer);
}

void PuppetEffect::SetDrawPriority(int32_t drawPriority) {
  f_drawPriority = drawPriority;
  if (f_sprite != nullptr) f_sprite->SetDrawPriority(drawPriority);
}

// Who it is

Puppet::Puppet(int32_t ID, int32_t renderLayer, int32_t drawPriority, bool enabledSway)
    : f_info(FindInfo(ID)), f_enabledSway(enabledSway), f_renderLayer(renderLayer), f_drawPriority(drawPriority) {}

const PuppetInfo* Puppet::FindInfo(int32_t ID) { return Data::GetPuppetInfo(ID); }

// Stands in for art that does not exist: body size 2 looks up 149999000 - 2 * 1000 = 149997000. If
// that entry is missing too, the puppet's own info is used. Loading, building and unloading must
// all go through here, or they would name different prefabs.
const PuppetInfo& Puppet::GetArt(const PuppetInfo& info) {
  const PuppetInfo* dummy = info.exist ? nullptr : FindInfo(FIRST_DUMMY - DUMMY_STEP * info.bodySize);
  return dummy != nullptr ? *dummy : info;
}

std::string Puppet::FormatName(std::string_view format, int32_t ID) {
  // ID 140000123 leaves 123 and becomes "0000123".
  return engine::FormatText(format, engine::ToText(ID % PUPPET_IDS, "D7"));
}

SE Puppet::GetTalkSound(const PuppetInfo& info) {
  // A type outside the table falls back to MessageBoy, so the index is never out of range.
  return info.talkSoundType >= 0 && info.talkSoundType < std::ssize(TALK_SOUNDS) ? TALK_SOUNDS[info.talkSoundType]
                                                                                 : SE::MessageBoy;
}

void Puppet::SetData(int32_t ID, bool unloadPrefab) {
  const PuppetInfo* info = FindInfo(ID);
  // An unknown ID keeps the present puppet, and asking for the same one again changes nothing.
  if (info == nullptr || info == f_info) return;
  // Only the art is removed. The base stays, and with it the place and the hook.
  if (f_puppet != nullptr) graphic()->RemoveMenuSprite(f_puppet);
  f_puppet = nullptr;
  if (unloadPrefab && f_info != nullptr) {
    // Must run while f_info is still the old puppet, since the names to unload come from it.
    resourceLoader()->UnloadRsPrefab(GetArt(*f_info).GetPrefabName(), this);
    resourceLoader()->UnloadRsSpriteCollection(GetArt(*f_info).GetCollectionName(), this);
    // Taken off the list, so that a later return to this puppet loads it again instead of building
    // from art that is gone.
    std::erase(f_loadPuppetIDList, f_info->ID);
  }
  f_info = info;
  // An ID on the list has been asked for before and is built at once; any other goes through
  // PHASE_LOAD.
  if (std::ranges::find(f_loadPuppetIDList, ID) != f_loadPuppetIDList.end()) Build();
  else SetPhase(PHASE_LOAD, true);
}

// Life

void Puppet::OnAwake() {
  SetName("Puppet");
  // Without info there is nothing to load; the puppet stays empty until SetData brings a known ID.
  if (f_info != nullptr) SetPhase(PHASE_LOAD);
}

void Puppet::Exit() {
  // The sign runs as a separate task under Work().effect and would otherwise outlive its puppet.
  DeleteEffectEmotion();
  Task::Exit();
}

void Puppet::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: Load(); break;
    case PHASE_IN: ComeIn(); break;
    case PHASE_OUT: GoOut(); break;
    case PHASE_SWITCH: Turn(); break;
    default: break;
  }
  // The base is missing until the first Build, and Idle uses it without a test.
  if (IsIdle() && f_base != nullptr) Idle();
}

void Puppet::Load() {
  if (GetPhaseTime() == 0) {
    // Noted when loading starts, so the list holds what was asked for.
    f_loadPuppetIDList.push_back(f_info->ID);
    resourceLoader()->LoadRsPrefab({PREFAB_NAME_BASE, GetArt(*f_info).GetPrefabName()}, this);
    resourceLoader()->LoadRsSpriteCollection(GetArt(*f_info).GetCollectionName(), this);
  } else if (!resourceLoader()->IsLoading(this)) {
    Build();
    SetPhase(PHASE_IDLE);
  }
}

void Puppet::Build() {
  // Made once and kept when SetData changes the art, so a new puppet turns up where the old one
  // stood.
  if (f_base == nullptr) {
    f_base = graphic()->AddMenuSprite(this);
    f_base->SetData(PREFAB_NAME_BASE);
    f_base->SetName("PuppetBase");
  }
  f_puppet = graphic()->AddMenuSprite(this);
  f_puppet->SetData(GetArt(*f_info).GetPrefabName());
  f_puppet->SetName("Puppet");
  f_puppet->SetCollection(GetArt(*f_info).GetCollectionName(), "face");
  // Hanging on the base, the art follows its moves, sway and turns.
  f_puppet->Hook(f_base->GetGameObject("null_puppet"));
  // The art has no sorting of its own, which is why SetDrawPriority goes to the base and not to
  // f_puppet.
  f_puppet->DisableCanvasOverrideSorting();
  ShowFace();

  // From here on, values set before the sprites existed are applied.
  Hook(f_hookObject, f_enabledOverrideSorting);
  SetPosition(f_position);
  SetRenderLayer(f_renderLayer);
  SetDrawPriority(f_drawPriority);
  // A motion asked for before the base existed was only stored, and starts now.
  if (f_motion > Define::PuppetMotions::Stop) PlayMotion(f_motion);
}

void Puppet::Idle() {
  // A motion that plays once is left to finish, then the puppet goes back to "static". Sway
  // resumes on a later update.
  if (f_updateMotion) {
    if (f_base->IsAnimating()) return;
    f_base->PlayAnimation(MOTIONS[0]);
    f_updateMotion = false;
  } else if (f_enabledSway) {
    // Uses the present time and moves it on, from 95 back to 0.
    const int32_t half = SWAY_TIME / 2, time = std::exchange(f_time, (f_time + 1) % SWAY_TIME);
    // Rises and falls in one round: time 24 gives 0.5, 48 gives 1 and 72 gives 0.5 again. The
    // offset thus swings between -4 and 4 without a jump at the wrap.
    const float share = static_cast<float>(time <= half ? time : SWAY_TIME - time) / static_cast<float>(half);
    f_base->SetPositionOffset({0, Interpolation::Calc(-SWAY_WIDTH, SWAY_WIDTH, share, Interpolation::Mode::InOutBack), 0});
  }
}

void Puppet::ComeIn() {
  if (GetPhaseTime() == 0) {
    f_isIn = true;
    // Keeps x and z and brings the puppet to its standing height, wherever it was before.
    MovePosition({f_position.x, POSITION_Y_IN, f_position.z}, MOVE_TIME_IN, Interpolation::Mode::Sub);
  } else if (!IsPositionMoving()) {
    SetPhase(PHASE_IDLE);
  }
}

void Puppet::Out() {
  // The sign goes first, so it does not travel off the stage with the puppet.
  DeleteEffectEmotion();
  SetPhase(PHASE_OUT, true);
}

void Puppet::GoOut() {
  if (GetPhaseTime() == 0) {
    f_isIn = false;
    // A short hop up before the drop.
    MovePosition({f_position.x, f_position.y + ADD_POSITION_Y_OUT, f_position.z}, MOVE_TIME_OUT_TOP, Interpolation::Mode::Sub);
  } else if (IsPositionMoving()) {
    return;
  } else if (f_position.y > MOVE_POSITION_Y_OUT) {
    // f_position holds the goal of the move, not the place on the way, and so tells the two legs
    // apart. From -228 the hop ends at -158, still above -1200, so the drop starts; once that is
    // over, the goal is -1200 and the phase ends.
    MovePosition({f_position.x, MOVE_POSITION_Y_OUT, f_position.z}, MOVE_TIME_OUT_DOWN, Interpolation::Mode::Sub);
  } else {
    SetPhase(PHASE_IDLE);
  }
}

// Look

void Puppet::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  if (f_base != nullptr) f_base->SetRenderLayer(renderLayer);
  if (f_puppet != nullptr) f_puppet->SetRenderLayer(renderLayer);
  if (f_effect != nullptr) f_effect->SetRenderLayer(renderLayer);
}

void Puppet::SetDrawPriority(int32_t drawPriority) {
  f_drawPriority = drawPriority;
  if (f_base != nullptr) f_base->SetDrawPriority(drawPriority);
  // The sign is kept 5 above its puppet, the same distance SetEmotion gives it.
  if (f_effect != nullptr) f_effect->SetDrawPriority(drawPriority + ADD_PRIORITY_EFFECT);
}

void Puppet::Hook(engine::SceneObject* gameObject, bool enabledOverrideSorting) {
  // Stored even without a base, because Build hooks with these values.
  f_hookObject = gameObject;
  f_enabledOverrideSorting = enabledOverrideSorting;
  if (f_base == nullptr) return;
  if (gameObject != nullptr) f_base->Hook(gameObject);
  if (enabledOverrideSorting) f_base->EnableCanvasOverrideSorting();
  else f_base->DisableCanvasOverrideSorting();
  f_base->SetScale(SCALE_BASE);
}

// Face 7 becomes animation "07".
void Puppet::SetFace(int32_t faceNumber, bool move) { SetFace(engine::ToText(faceNumber, "D2"), move); }

void Puppet::SetFace(std::string_view animationName, bool move) {
  f_animationName = animationName;
  // Without art the name is only stored, and Build shows it. A face already shown is not turned to
  // again.
  if (f_puppet == nullptr || f_puppet->GetAnimationName("face") == f_animationName) return;
  if (move) SetPhase(PHASE_SWITCH, true);
  else ShowFace();
}

// Needs f_puppet; callers make sure of it.
void Puppet::ShowFace() { f_puppet->PlayAnimation(f_animationName, "face"); }

// Comes here twice when the face changes. First the puppet turns edge on; then the face is swapped
// and it turns back. When that is over the names match and the phase ends. A face the art lacks is
// never swapped in, so the puppet just snaps back to the front instead of turning for ever.
void Puppet::Turn() {
  const auto turn = [this](const Vector3& rotation, Interpolation::Mode mode) {
    f_base->MoveRotation(rotation, {.time = MOVE_TIME_SWITCH, .mode = mode});
  };
  if (GetPhaseTime() == 0) return turn(EDGE_ON, Interpolation::Mode::Linear);
  if (f_base->IsRotationMoving()) return;
  if (f_puppet->GetAnimationName("face") != f_animationName && f_puppet->HasAnimationName(f_animationName, "face")) {
    ShowFace();
    return turn({}, Interpolation::Mode::Sub);
  }
  f_base->SetRotation({});
  SetPhase(PHASE_IDLE);
}

void Puppet::PlayMotion(Define::PuppetMotions motion) {
  // Values outside the enum would read past MOTIONS, so they are ignored and the present motion
  // goes on.
  if (motion < Define::PuppetMotions::Stop || motion > Define::PuppetMotions::KickLoop) return;
  f_motion = motion;
  if (f_base == nullptr) return;
  f_base->PlayAnimation(MOTIONS[+motion]);
  // Every second motion goes on until another one is asked for.
  f_updateMotion = motion != Define::PuppetMotions::Stop && +motion % 2 == 1;
}

void Puppet::SetEmotion(PuppetEffect::Type type) {
  // The old sign goes even if the new type is refused, so an invalid type simply clears it.
  DeleteEffectEmotion();
  if (!EMOTION_SOUNDS.Contains(type) || f_puppet == nullptr || Work().effect == nullptr) return;
  f_effect = Work().effect->Entry(MakeTask<PuppetEffect>(type, GetHead(), f_renderLayer, f_drawPriority + ADD_PRIORITY_EFFECT));
}

void Puppet::DeleteEffectEmotion() {
  // The pointer is emptied before the task ends, so a second call finds nothing to end.
  if (PuppetEffect* effect = std::exchange(f_effect, nullptr)) effect->Exit();
}

// Place

void Puppet::SetPosition(const Vector3& position) {
  f_position = position;
  if (f_base != nullptr) f_base->SetPosition(position);
}

// Height and depth stay; grid 3 puts x at 3 * 34 = 102.
void Puppet::SetPosition(int32_t grid) { SetPosition({VALUE_GRID * static_cast<float>(grid), f_position.y, f_position.z}); }

// Drops the fraction towards zero, so x = 50 gives 1 and x = -50 gives -1. During a move it
// already answers with the goal.
int32_t Puppet::GetPositionGrid() const { return static_cast<int32_t>(f_position.x / VALUE_GRID); }

void Puppet::MovePosition(const Vector3& position, int32_t time, Interpolation::Mode mode) {
  // The goal is stored at once. With no base there is no movement, and Build places the puppet
  // straight at the goal.
  f_position = position;
  if (f_base != nullptr) f_base->MovePosition(position, {.time = time, .mode = mode});
}

void Puppet::MovePosition(int32_t grid, int32_t time, Interpolation::Mode mode) {
  MovePosition({VALUE_GRID * static_cast<float>(grid), f_position.y, f_position.z}, time, mode);
}

// No base counts as standing still, so a phase waiting for a move does not hang.
bool Puppet::IsPositionMoving() const { return f_base != nullptr && f_base->IsPositionMoving(); }
// Null until the art is built; SetEmotion tests f_puppet before asking for the head.
engine::SceneObject* Puppet::GetHead() const { return f_puppet != nullptr ? f_puppet->GetGameObject("null_head") : nullptr; }

}  // namespace Orvane

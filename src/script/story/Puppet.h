#pragma once

#include "framework/DefineTypes.h"
#include "graphics/Effect.h"
#include "graphics/TransformableObject.h"

#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

class MenuSprite;
struct PuppetInfo;

/// A sign over a puppet's head of how it feels. It opens with a sound, waits, and closes.
class PuppetEffect final : public EffectObject {
 public:
  enum class Type : int32_t {
    None = -1, Exclamation, Question, Sweat, Dissapointed, Upset, Surprise, Sleepy, Happy, Inspiration, Worry, Shock, Angry,
    Note, Angrier, Angriest, Num
  };

  PuppetEffect(Type type, engine::SceneObject* hookObject, int32_t renderLayer, int32_t drawPriority)
      : f_type(type), f_hookObject(hookObject), f_renderLayer(renderLayer), f_drawPriority(drawPriority) {}

  void Close();
  void SetRenderLayer(int32_t renderLayer);
  void SetDrawPriority(int32_t drawPriority);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_PLAY };

  void Build();

  const Type f_type;
  engine::Ref<engine::SceneObject> f_hookObject;
  engine::Ref<MenuSprite> f_sprite;
  int32_t f_renderLayer, f_drawPriority;
  std::string f_prefabName;
};

/// A character of stories, flat as if cut out of paper. It slides up onto the stage, sways there, turns to change its face,
/// and hops and drops away.
class Puppet final : public Task {
 public:
  using Vector3 = engine::Vector3;
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_IN, PHASE_OUT = 4, PHASE_SWITCH };

  Puppet(int32_t ID, int32_t renderLayer, int32_t drawPriority, bool enabledSway);

  /// Null for a number that no puppet has.
  static const PuppetInfo* FindInfo(int32_t ID);
  /// Whose pictures show it: its own, or those of a nameless one of its size.
  static const PuppetInfo& GetArt(const PuppetInfo& info);
  static std::string FormatName(std::string_view format, int32_t ID);
  static Define::SE GetTalkSound(const PuppetInfo& info);

  const PuppetInfo* GetInfo() const { return f_info; }
  /// Another one takes its place. Its pictures stay loaded, unless they are to go.
  void SetData(int32_t ID, bool unloadPrefab);
  void SetRenderLayer(int32_t renderLayer);
  void SetDrawPriority(int32_t drawPriority);
  void Hook(engine::SceneObject* gameObject, bool enabledOverrideSorting);

  // Its place; a grid is a step to the side.
  void SetPosition(const Vector3& position);
  void SetPosition(int32_t grid);
  const Vector3& GetPosition() const { return f_position; }
  int32_t GetPositionGrid() const;
  void MovePosition(const Vector3& position, int32_t time, Interpolation::Mode mode);
  void MovePosition(int32_t grid, int32_t time, Interpolation::Mode mode);
  bool IsPositionMoving() const;
  /// Where its words and feelings hang; null before it is there.
  engine::SceneObject* GetHead() const;

  void SetFace(std::string_view animationName, bool move);
  void SetFace(int32_t faceNumber, bool move);
  void PlayMotion(Define::PuppetMotions motion);
  Define::PuppetMotions GetMotion() const { return f_motion; }
  void SetEmotion(PuppetEffect::Type type);
  void DeleteEffectEmotion();

  void In() { SetPhase(PHASE_IN, true); }
  void Out();
  bool IsIn() const { return f_isIn; }
  bool IsIdle() const { return GetPhase() == PHASE_IDLE; }
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }

  void OnAwake() override;
  void OnUpdate() override;
  using Task::Exit;
  void Exit() override;

 private:
  void Load();
  void Build();
  void ComeIn();
  void GoOut();
  void Turn();
  void Idle();
  void ShowFace();

  const PuppetInfo* f_info;
  engine::Ref<PuppetEffect> f_effect;
  /// What moves, and the body on it.
  engine::Ref<MenuSprite> f_base, f_puppet;
  std::vector<int32_t> f_loadPuppetIDList;
  Define::PuppetMotions f_motion = Define::PuppetMotions::Stop;
  const bool f_enabledSway;
  bool f_updateMotion = false, f_isIn = false;
  int32_t f_time = 0;
  std::string f_animationName = "00";

  engine::Ref<engine::SceneObject> f_hookObject;
  bool f_enabledOverrideSorting = true;
  int32_t f_renderLayer, f_drawPriority;
  Vector3 f_position;
};

}  // namespace Orvane

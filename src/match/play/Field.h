/*
 * Gives the match one task through which it asks about the pitch and changes it. SetData starts
 * the loading, and whatever reaches into the bodies or the world has to wait until the build is
 * through. Wishes about visibility, the audience and the dither mask may come earlier: they are
 * kept in fields and applied at the end of the build, while a mask mode is reset to None.
 * Questions about areas are answered mainly from the state in Match(), not from members.
 */
#pragma once

#include "framework/Color.h"
#include "framework/Define.h"
#include "framework/Task.h"
#include "framework/Tween.h"
#include "match/core/PitchAreas.h"
#include "match/play/ZqRigidBody.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace Orvane {

class Ball;
class Camera;
class FieldObject;
class Light;
class Model;
class OhajikiGroundEffect;
class Sprite;
class ZqDynamicWorld;
struct FieldInfo;

/// The pitch: its models, its own bodies in the world it owns, and the register of what plays on it.
class Field final : public Task {
 public:
  using Vector3 = engine::Vector3;
  using Vector2 = engine::Vector2;
  using Goal = FieldGoal;
  using PenaltyArea = FieldPenaltyArea;
  using GoalArea = FieldGoalArea;
  using Coat = FieldCoat;
  // Normal shows one of the two crowd parts, Excitement both and Silent neither.
  enum class AudienceStatus : int32_t { Normal, Silent, Excitement };
  // The value is the row in the table of mask looks, so a new mode needs a row at the same place.
  enum class MaskMode : int32_t {
    None, PlayerMovement, KeeperMovement, KeeperSpecialMove, BallThrow, Dribble, Tactics, Pass, Num
  };
  // From 0 on the value is the place in the list of line parts; -1 stands for the whole list.
  enum class LineEffect : int32_t { All = -1, CoatTop, CoatBottom, CoatOut, PenaltyAreaTop, PenaltyAreaBottom, Num };
  // The value picks the animation. None plays one as well, but without a sound.
  enum class GoalShakeType : int32_t { None, Small, Midium };

  // OnUpdate calls Load for as long as the phase is PHASE_LOAD.
  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1;

  // Returns at once. An unknown ID shows itself only later, as an exception out of OnUpdate.
  void SetData(int32_t ID);
  int32_t GetID() const { return f_ID; }
  // True from SetData until the build is nearly done. IsReady already turns true when the build
  // begins, so both hold for a while during it.
  bool IsLoading() const { return f_loading; }
  bool IsReady() const { return f_ready; }
  /// Empty for an unknown field.
  static std::vector<std::string> GetResourceNames(int32_t fieldID);

  void Show();
  void Hide();
  Vector3 GetPosition() const;
  void SetPosition(const Vector3& position);
  Vector3 GetRotation() const;
  void SetRotation(const Vector3& rotation);
  Model* GetFieldModel() const;
  // Null until the build has made the world.
  ZqDynamicWorld* GetDynamicWorld() const;

  // The register
  void AddFieldObject(FieldObject* fieldObject);
  void RemoveFieldObject(FieldObject* fieldObject);
  bool IsFieldObjectMoving() const;
  void ResetFieldObjectFirstHitRigidBodyType();
  void StoreCharacterAndBallPosition();
  void RestoreCharacterAndBallPosition(bool moved);

  // Its bodies
  void SetDynamicFrictionOfGround(float friction);
  // These setters use the bodies without a check and so need a finished build. They replace the
  // values taken from the field data.
  void SetRestitutionOfGround(float restitution);
  void SetDynamicFrictionOfWall(float friction);
  void SetRestitutionOfWall(float restitution);
  void SetDynamicFrictionOfCorner(float friction);
  void SetRestitutionOfCorner(float restitution);
  ZqRigidBody* GetRigidBodyOfGoal(GameTeam team) const;
  bool IsRigidBodyOfLine(const ZqRigidBody* rigidBody) const;
  bool IsRigidBodyOfPenaltyArea(const ZqRigidBody* rigidBody) const;
  void SetPhysicsSimulateOfPenaltyArea(PenaltyArea area, bool enabled);
  /// Lets the ball through a goal's barrier.
  void EnableBallInGoal(Goal goal) { SetBallInGoal(goal, true); }
  // The team becomes a goal at the moment of the call, by the current turn. Opening and closing by
  // team therefore meet the same goal only if that answer has not changed in between.
  void EnableBallInGoal(GameTeam team) { SetBallInGoal(GetGoal(team), true); }
  void DisableBallInGoal(Goal goal) { SetBallInGoal(goal, false); }
  void DisableBallInGoal(GameTeam team) { SetBallInGoal(GetGoal(team), false); }

  // Areas of the running match; `Areas` answers for any state.
  Goal GetGoal(GameTeam team) const;
  // This and the two casts below hold only while the enums for goals, penalty areas, goal areas
  // and coats number their sides alike.
  PenaltyArea GetPenaltyArea(GameTeam team) const { return static_cast<PenaltyArea>(+GetGoal(team)); }
  GoalArea GetGoalArea(GameTeam team) const { return static_cast<GoalArea>(+GetGoal(team)); }
  Coat GetCoat(GameTeam team) const { return static_cast<Coat>(+GetGoal(team)); }
  bool IsInRange(const Vector3& position) const;
  bool IsInTouchLimitRange(const Vector3& position) const;
  bool IsInPenaltyArea(const Vector3& position, PenaltyArea area) const;
  bool IsInPenaltyArea(const Ball& ball, PenaltyArea area) const;
  bool IsInPenaltyAreaByCircle(const Vector3& position, float radius, PenaltyArea area) const;
  bool IsInGoalArea(const Vector3& position, GoalArea area) const;
  bool IsInCoat(const Vector3& position, GameTeam team) const;
  Vector3 GetCoatCenterPosition(GameTeam team) const;
  bool IsInGoal(const Vector3& position, bool checkCollision) const;
  bool IsGoal(const Vector3& position, GameTeam team) const;
  bool IsGameGoalCheck(const Vector3& position, GameTeam playingTeam) const;
  Vector3 CalcPositionOfGoal(GameTeam team) const;
  float CalcDistanceToGoal(GameTeam team, const Vector3& position) const;
  float CalcAngleToGoal(GameTeam team, const Vector3& position) const;
  Vector3 GetGoalPositionOfBottom() const;
  Vector3 GetGoalPositionOfTop() const;
  bool IsHitGoalLine(const Vector3& start, const Vector3& end, GoalArea area) const;

  // Touches. Zero where the ground is missed.
  Vector3 TouchPointToGroundTouchPosition(const Vector2& touchPoint) const;
  bool IsPutBall(const Vector3& worldPosition) const;
  bool IsPutBall(const Vector2& touchPoint) const { return IsPutBall(TouchPointToGroundTouchPosition(touchPoint)); }
  /// Where a screen sprite stands over a point of the pitch.
  Vector3 ToWorldPosition2D(const Vector3& worldPosition3D) const;

  // Presentation. A goal of `All` means both.
  void SetMaskMode(MaskMode maskMode, PenaltyArea penaltyArea = PenaltyArea::All);
  MaskMode GetMaskMode() const { return f_maskMode; }
  void SetAudienceStatus(AudienceStatus audienceStatus);
  AudienceStatus GetAudienceStatus() const { return f_audienceStatus; }
  void EnableFieldDitherMask();
  void DisableFieldDitherMask();
  void SetGoalDitherMask(Goal goal, bool enabled);
  void ShowGoal(Goal goal);
  void HideGoal(Goal goal);
  void SetAlphaGoal(Goal goal, float alpha);
  void ShakeGoal(Goal goal, GoalShakeType type);
  void SetColorOfGoal(const Color& color);
  void SetColorOfField(const Color& color);
  void MoveColorOfField(const Color& color, const MoveTiming& timing);
  void ShowLineEffect(LineEffect lineEffect);
  void HideLineEffect(LineEffect lineEffect);
  void ShowCoatNameEffect(Coat coat);
  void HideCoatNameEffect(Coat coat);
  void ShowOhajikiGroundEffect();
  void HideOhajikiGroundEffect();
  // Negative sizes count as 0. Before the build there is no mask and the call has no effect, since
  // the build sets the size from the field data.
  void SetFieldDitherMaskSize(float size);
  void SetFieldDitherMaskNear(float near);
  // Null if the model of the field has no "light" node; GetLightRotation then gives zero.
  Light* GetLight() const;
  Vector3 GetLightRotation() const;

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  // Places in f_goalModels. A root carries the whole goal and is shown or hidden; the figure hangs
  // on it and takes the animation, alpha and dithering.
  enum GoalModel { ROOT_BOTTOM, ROOT_TOP, FIGURE_BOTTOM, FIGURE_TOP };
  /// Where a camera outside of the area looks in, things close to it become see-through.
  struct DitherMask {
    bool enabled = false;
    // The last values written to the materials. The setters clamp to 0 or more, so -1 never equals
    // a new value and the first write always happens.
    float near = -1, size = -1;
    // Lowest corner and size, where y stands for z of the pitch.
    engine::Rect area;
    // Kept until it is gone or hidden; then another shown camera is looked for.
    engine::Ref<Camera> camera;
    // While neither changes, the distance is not worked out again. A real forward direction is
    // never zero, so the first update gets through.
    Vector3 lastCameraPosition, lastForward;
  };

  void Load();
  void Build();
  void BuildModels();
  void BuildBodies();
  void CalcRect();
  ZqRigidBody* AddBody(const char* part, int32_t group);
  void InitLight();
  void ApplyRenderQuality(Define::RenderQuality renderQuality);
  void UpdateFieldDitherMask();
  void WriteDitherMask(const char* property, float value);
  /// The figures of the chosen goals.
  template <class F>
  void ForGoals(Goal goal, F f) const;
  void SetBallInGoal(Goal goal, bool enabled);
  void OnCollisionStay(const Contact& collision);

  // Looked up when loading starts and never freed here.
  const FieldInfo* f_fieldInfo = nullptr;
  int32_t f_ID = -1;
  // f_showed starts as true, so a field appears after loading unless Hide was called.
  bool f_loading = false, f_ready = false, f_showed = true;
  /// The light of the screens around the match.
  Color f_outerAmbientColor;
  // Same order and length as the list of part names in the build; the named places in that list
  // index this array too.
  std::array<engine::Ref<ZqRigidBody>, 11> f_fieldRigidBodies;
  std::array<engine::Ref<ZqRigidBody>, 4> f_cornerRigidBodies;
  // Six barriers, then the bottom sensor and the top sensor.
  std::array<engine::Ref<ZqRigidBody>, 8> f_penaltyAreaRigidBodies;
  std::vector<engine::Ref<FieldObject>> f_fieldObjectList;
  engine::Ref<Model> f_fieldModel, f_fieldMaskModel, f_collisionModel, f_lineEffectModel;
  // Indexed by GoalModel.
  std::array<engine::Ref<Model>, 4> f_goalModels;
  engine::Ref<Sprite> f_coatNameEffectSprite;
  engine::Ref<ZqDynamicWorld> f_dynamicWorld;
  // Made once and used again if another field is loaded.
  engine::Ref<Light> f_light;
  engine::Ref<OhajikiGroundEffect> f_ohajikiGroundEffect;
  AudienceStatus f_audienceStatus = AudienceStatus::Normal;
  MaskMode f_maskMode = MaskMode::None;
  // What was asked for, also before a mask exists. The flag inside the mask tells what was last
  // written to the materials.
  bool f_fieldDitherMaskEnabled = false;
  // Empty until the build; the functions for the mask return early without it.
  std::optional<DitherMask> f_ditherMask;
};

}  // namespace Orvane

/*
 * Declares the ball both as a thing to look at and as a body that the match's rules ask about.
 * What rules ask, such as the pass flag, the holder and the shot position, goes through state(),
 * while models, sprites and range circles hang on this object itself. The small setters just store
 * a value, and the larger ones are defined elsewhere. Circles are kept per side and type, and
 * questions about them go to the side for which one was last shown.
 */
#pragma once

#include "framework/Color.h"
#include "match/play/FieldObject.h"

namespace engine {
class SphereCollider;
}

namespace Orvane {

// Named without their headers, because this class holds them just by pointer, reference or Ref.
// Code that calls into them has to include their own headers.
class BallBalloon;
class EffectRange;
class Model;
class ParticleSprite;
class Sprite;
struct BallInfo;

/// The ball, and a ghost of it that marks where it was: only the first has a body.
class Ball final : public FieldObject {
 public:
  enum class Type : int32_t { Normal, Alpha };
  // Num closes the list and gives the count, so a new kind goes before it. The sprite array below
  // has to grow with it.
  enum class TrailType : int32_t { Normal, Ohajiki, Num };
  enum class SpecialShootEffectType : int32_t { Wind, Weed, Fire, Mountain, Normal, Num };
  enum class GuideEffectType : int32_t { Default, Player, Enemy, Num };
  using Mode = BallMode;
  using FrictionMode = BallFrictionMode;

  static constexpr float PASS_RECIEVED_MARGIN = 0.5f;

  explicit Ball(Type type);

  /// What rules ask of it. The ghost has its own.
  BallState& state();
  // Const getters such as GetRadius and IsPassed read through this overload, while setters take
  // the writable one. Both have to pick the same record, or a value just set would not be read
  // back.
  const BallState& state() const;

  // Look
  void SetMode(Mode mode);
  Mode GetMode() const { return f_mode; }
  void ShowMesh();
  void HideMesh();
  void ShowTrailSprite();
  void HideTrailSprite();
  void SetTrailType(TrailType trailType);
  void ShowSpecialShootEffect();
  void HideSpecialShootEffect();
  // Stores the kind and nothing more; no sprite is touched by this call itself.
  void SetSpecialShootEffectType(SpecialShootEffectType type) { f_effectType = type; }
  void SetRotationOfSpecialShootEffect(float y);
  void SetScaleOfSpecialShootEffect(float scale);
  void PauseSpecialShootEffect(bool paused);
  void ShowGuideEffect();
  void HideGuideEffect();
  void SetGuideEffectType(GuideEffectType type);
  void PlayAttentionToGuideEffect();
  void Select(bool selected);
  void Emphasize(bool emphasized);
  void SetColor(const Color& color);
  void SetPositionOffsetOfModel(const Vector3& offset);
  void RemoveEffect();
  Model* GetBallModel() const;
  BallBalloon* GetBallBalloon() const;
  bool HaveCollider(const engine::Component* collider) const;

  // Body
  float GetRadius() const { return state().radius; }
  float GetSpeed() const;
  /// While positions are corrected it is half a unit thicker.
  void EnableMerginSize();
  void DisableMerginSize();
  void SetCaught();
  void ResetCaught();
  void AddForceByThrow(float angle, float distance);
  /// Hangs it on a node; null lets it go.
  void Hook(engine::SceneObject* target);

  // Places where ball and character touch
  void SetPositionToAroundCharacter(const Character& character, float angle, bool rigidBodyOnly, float margin);
  Vector3 GetPositionToAroundCharacter(const Character& character, float angle) const;
  Vector3 GetPositionToAroundBall(const Character& character, float angle) const;
  void SetPositionToCharacterFront(const Character& character, GameHalf half, GamePlayTurn playTurn);
  Vector3 GetPositionToBallFront(const Character& character, GameHalf half, GamePlayTurn playTurn) const;
  Vector3 CalcClosestPositionToCharacter(const Character& character, float margin) const;

  // What belongs to this turn
  void SetPass(bool passed) { state().passed = passed; }
  bool IsPassed() const { return state().passed; }
  void SetLastHitCharacter(const Character* character);
  Character* GetLastHitCharacter() const;
  void SetHoldingBallCharacter(const Character* character);
  Character* GetHoldingBallCharacter() const;
  // The flag stays set after the hit, so a second hit in the same turn changes nothing.
  void OnHitPenguin() { state().hitPenguin = true; }
  void ResetHitPenguin() { state().hitPenguin = false; }
  bool IsHitPenguin() const { return state().hitPenguin; }
  void SetPositionTurnStart(const Vector3& position) { state().positionTurnStart = position; }
  // Drops the height, so (3, 2, 5) is kept as (3, 0, 5). The turn's start position above keeps its
  // height.
  void SetPositionShoot(const Vector3& position) { state().positionShoot = {position.x, 0, position.z}; }
  float GetDistanceFromPositionShoot() const;
  void AddHitList(const Character& character);
  bool ExistHitList(const Character& character) const;
  void ResetHitInfo() { state().ResetHitInfo(); }

  // Circles that tell how far a special move reaches
  void ShowEffectRange(EffectRangeType type, const Character& character);
  // Takes the size as given and leaves the gaps in the circle alone. The overload with a character
  // works out the size and cuts the gaps anew.
  void ShowEffectRange(EffectRangeType type, float size, GameTeam team);
  void HideEffectRange(EffectRangeType type);
  void HideEffectRangeExceptOverride();
  // Looks at the side last passed to ShowEffectRange, not at both.
  bool IsEffectRangeShown(EffectRangeType type) const;
  bool IsEffectRangeCircleLacked(EffectRangeType type, const Character& character) const;

  void OnAwake() override;
  void Show() override;
  void Hide() override;
  void OnLoad() override;
  void OnLoading() override;
  void OnHitGimmick(GimmickObject& gimmickObject, const Contact& collision) override;
  void OnHitGimmickAsync(GimmickObject& gimmickObject, const Contact& collision) override;
  void OnHitLine(ZqRigidBody& lineRigidBody, const Contact& collision) override;
  void OnHitLineAsync(ZqRigidBody& lineRigidBody, const Contact& collision) override;
  void OnUpdatePosition() override;
  void OnUpdatePositionPhysics() override;
  void OnUpdateRotation() override;
  void OnUpdateRotationPhysics() override;
  void OnRotateCamera(Define::Direction direction) override;

 private:
  void BuildBody();
  void CreateRanges();
  // The body stands in BallRanges.cpp, so calls from another source file would find no instance to
  // link with.
  template <class F>
  void ForRanges(EffectRangeType type, F f) const;
  EffectRange* GetShownRange(EffectRangeType type) const;
  void CutEffectRange(EffectRangeType type, float size);
  void PlaceRanges(const Vector3& position);

  // Fixed for life: a ball never turns into a ghost or back.
  const Type f_type;
  BallState f_ghostState;
  const BallInfo* f_ballInfo = nullptr;
  Mode f_mode = Mode::Normal;
  TrailType f_trailType = TrailType::Normal;
  SpecialShootEffectType f_effectType = SpecialShootEffectType::Normal;
  GuideEffectType f_guideEffectType = GuideEffectType::Default;
  // Set by ShowEffectRange, and picks the row of f_effectRanges that questions are answered from.
  GameTeam f_rangeEffectTeam = GameTeam::Left;
  bool f_shownGuideEffect = false, f_shownTrailSprite = true, f_shownSpecialShootSprite = false;
  bool f_selectedEffectShown = false;
  Color f_color = Color::white();
  engine::Ref<Model> f_ballModel, f_effect;
  engine::Ref<engine::SphereCollider> f_collider;
  engine::Ref<BallBalloon> f_ballBalloon;
  engine::Ref<Sprite> f_guideEffect, f_selectedEffect;
  // One place for each TrailType: two, as Num says.
  std::array<engine::Ref<ParticleSprite>, 2> f_trailSprites;
  // One place for each SpecialShootEffectType: five, as Num says.
  std::array<engine::Ref<ParticleSprite>, 5> f_specialShootSprites;
  // Indexed first by side, then by the number of the EffectRangeType, which has to stay below 10.
  // Readers test for null, as a place may not be filled yet.
  std::array<std::array<engine::Ref<EffectRange>, 10>, 2> f_effectRanges;
};

}  // namespace Orvane

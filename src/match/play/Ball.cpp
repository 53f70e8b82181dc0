/*
 * Keeps the ball's model, effects and rigid body in step with its BallState and reacts to what the
 * ball hits. OnLoading waits for the prefabs, builds the sprites and, for a normal ball, the body,
 * and then applies the looks that were asked for earlier. Positions come in from physics through
 * OnUpdatePositionPhysics, and OnUpdatePosition spreads them over model, effects, balloon and
 * ranges. The middle part computes places where ball and character just touch, and the last part
 * records hits and holders in the state and passes a shot against a closed goal on to its keeper.
 */
#include "match/play/Ball.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "match/core/BallSearches.h"
#include "match/core/Ground.h"
#include "match/core/Hits.h"
#include "match/core/Turns.h"
#include "match/hud/Balloons.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GamePools.h"
#include "match/gimmicks/GimmickObject.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "match/show/CollisionEffects.h"
#include "ui/ParticleSprite.h"

#include <cmath>

namespace Orvane {

using engine::Vector3;

namespace {

constexpr const char* PREFAB_NAME_GUIDE_EFFECT = "SpritePrefabs/Effects/Games/effect_game_guide_ball";
constexpr const char* PREFAB_NAME_SELECTED_EFFECT = "SpritePrefabs/Effects/Games/effect_game_arrow_3";
constexpr std::array BallPreafabNames{"ModelPrefabs/Games/Objects/ball_00", "ModelPrefabs/Games/Objects/ball_00_a"};
constexpr std::array TrailPreafabNames{"SpritePrefabs/Effects/Trails/effect_trail_normal_0",
                                       "SpritePrefabs/Effects/Trails/effect_trail_ohajiki_0"};
// ShowOnly picks a sprite by the numeric value of the effect type, so the order here is binding.
// The sprites are named by position, which is why the prefab ending in 0_ becomes number 5.
constexpr std::array SpecialShootSprites{
    "SpritePrefabs/Effects/Trails/effect_trail_special_1_", "SpritePrefabs/Effects/Trails/effect_trail_special_2_",
    "SpritePrefabs/Effects/Trails/effect_trail_special_3_", "SpritePrefabs/Effects/Trails/effect_trail_special_4_",
    "SpritePrefabs/Effects/Trails/effect_trail_special_0_"};
constexpr std::array GuideEffectPartsName{"default", "player", "enemy"};

constexpr float EMPHASIZE_SIZE_RATE = 1.2f, GK_POSITION_MOVE_MARGIN = 0.5f;

float BallScale() { return Match().rules.ballScale; }
Vector3 Uniform(float scale) { return {scale, scale, scale}; }

// Reads the collision shape of the body, so a margin added by EnableMerginSize counts in the
// distances computed from it.
float RadiusOf(const FieldObject& fieldObject) { return fieldObject.body().shape.radius; }

/// Only one of them plays, from nothing.
template <size_t N>
void ShowOnly(std::array<engine::Ref<ParticleSprite>, N>& sprites, int32_t index) {
  // An index of -1 matches no sprite and so turns them all off. With index 2, only the third one
  // is shown and played.
  for (size_t i = 0; i < N; ++i) {
    ParticleSprite* sprite = sprites[i];
    // The slots are empty until OnLoading has filled them, and effects may be asked for before
    // that.
    if (sprite == nullptr) continue;
    const bool shown = static_cast<int32_t>(i) == index;
    sprite->SetShown(shown);
    // Cleared for the hidden sprites as well, so none of them keeps old particles or a trail from
    // where the ball was before.
    sprite->ClearParticle();
    sprite->ClearTrail();
    if (shown) sprite->PlayParticle();
  }
}

}  // namespace

Ball::Ball(Type type) : f_type(type) {}

// A normal ball works directly on the match's own state, so a change made through it is a change
// of the match. Other types keep theirs in f_ghostState and leave the match alone.
BallState& Ball::state() { return f_type == Type::Normal ? Match().ball : f_ghostState; }
const BallState& Ball::state() const { return f_type == Type::Normal ? Match().ball : f_ghostState; }

void Ball::OnAwake() {
  FieldObject::OnAwake();
  SetName("Ball");
  SetPriority(Define::PRIORITY_BALL);
}

// Loading

void Ball::OnLoad() {
  resourceLoader()->LoadRsPrefab(TrailPreafabNames, this);
  resourceLoader()->LoadRsPrefab(SpecialShootSprites, this);
  resourceLoader()->LoadRsPrefab({BallPreafabNames[static_cast<size_t>(+f_type)], PREFAB_NAME_GUIDE_EFFECT,
                                  PREFAB_NAME_SELECTED_EFFECT, BallBalloon::PREFAB_NAME},
                                 this);
}

void Ball::OnLoading() {
  // Until the loader is done nothing is built, and the phase change at the end is what leaves this
  // step.
  if (resourceLoader()->IsLoading(this)) return;
  f_ballInfo = Data::GetBallInfo(GetID());
  // Thrown before any object is created, so an unknown ball leaves nothing half built.
  if (f_ballInfo == nullptr) throw std::invalid_argument("there is no ball " + std::to_string(GetID()));
  const Vector3 scale = Uniform(BallScale());
  // Model and body both hang under this object, so Hook can move the whole ball by giving it
  // another parent.
  f_parentObject = graphic()->scene().Create("Ball");
  f_parentObject->SetParent(graphic()->sceneObject(), false);
  f_ballModel = graphic()->AddModel(this);
  f_ballModel->SetData(BallPreafabNames[static_cast<size_t>(+f_type)]);
  f_ballModel->SetParentGameObject(f_parentObject);
  f_ballModel->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  f_ballModel->SetScale(scale);
  f_effect = graphic()->AddModel(this);
  f_effect->Hook(f_ballModel->GetGameObject("model"));
  f_ballBalloon = AddTask(MakeTask<BallBalloon>());
  CreateRanges();

  f_guideEffect = graphic()->AddSprite(this);
  f_guideEffect->SetData(PREFAB_NAME_GUIDE_EFFECT);
  f_guideEffect->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  f_guideEffect->SetScale(scale);
  f_selectedEffect = graphic()->AddSprite(this);
  f_selectedEffect->SetName("SelectedEffect");
  f_selectedEffect->SetData(PREFAB_NAME_SELECTED_EFFECT);
  f_selectedEffect->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  for (const char* part : {"pass", "dribble"}) f_selectedEffect->Hide(part);
  f_selectedEffect->SetScale(scale * 0.6f);
  f_selectedEffect->SetDrawPriority(Define::DRAW_PRIORITY_GAME_MEDAL_SELECT);
  const auto addParticles = [this](const char* prefabName, std::string_view name) {
    auto* sprite = graphic()->AddSprite<ParticleSprite>(this);
    sprite->SetName(name);
    sprite->SetData(prefabName);
    sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
    sprite->Hide();
    return sprite;
  };
  for (size_t i = 0; i < f_trailSprites.size(); ++i)
    f_trailSprites[i] = addParticles(TrailPreafabNames[i], "BallTrailSprite_Normal");
  for (size_t i = 0; i < f_specialShootSprites.size(); ++i)
    f_specialShootSprites[i] = addParticles(SpecialShootSprites[i], "BallTrailSprite_Special_" + std::to_string(i + 1));

  // Scaled by the same factor as the model, so the rules and the picture agree: a radius of 2 at a
  // scale of 1.5 gives 3. It is set before BuildBody, which needs the radius for the collision
  // shape.
  state().radius = f_ballInfo->radius * BallScale();
  // Only the normal ball builds a body and joins the match as BALL_NO here.
  f_type == Type::Normal ? BuildBody() : SyncToRigidBody(false);
  // Color, guide type and position may have been set while there was no model; those setters
  // stored the value and returned, so it is applied now.
  SetColor(f_color);
  SetGuideEffectType(f_guideEffectType);
  OnUpdatePosition();
  Show();
  SetPhase(PHASE_WAIT);
}

void Ball::BuildBody() {
  f_collider = f_ballModel->GetComponent<engine::SphereCollider>("collision");
  engine::SceneObject* object = f_parentObject->scene().Create("RigidBody");
  object->SetParent(f_parentObject, false);
  f_rigidBody = object->AddComponent<ZqRigidBody>();
  f_rigidBody->SetCollisionStayCallBack([this](const Contact& collision) { OnCollisionStay(collision); });
  RigidBody& body = f_rigidBody->body();
  body.gameType = RigidBodyGameType::Ball;
  body.shape.kind = CollisionShapeKind::Sphere;
  body.shape.radius = GetRadius();
  // The collider of the prefab is optional. Without it the shape keeps its default centre, and
  // HaveCollider is false for any collider.
  if (f_collider != nullptr) {
    f_collider->radius = GetRadius();
    body.shape.center = f_collider->center;
  }
  body.mass = f_ballInfo->weight;
  body.dynamicFriction = f_ballInfo->dynamicFriction;
  body.restitution = f_ballInfo->restitution;
  body.groupNo = BodyGroups::BALL;
  // The ball does not collide with the keeper area.
  body.SetNotAffectGroup(BodyGroups::KEEPER_AREA);
  body.position = GetPosition();
  // Comes last, so the body enters the match with its shape, mass and position already set.
  JoinMatch(BALL_NO);
}

// Look

void Ball::Show() {
  FieldObject::Show();
  if (f_ballModel == nullptr) return;
  f_ballModel->Show();
  // The effects return as the flags remember them: Hide turns the sprites off but leaves the flags
  // alone. The balloon is different, since Hide closes it and nothing here opens it again.
  f_guideEffect->SetShown(f_shownGuideEffect);
  f_selectedEffect->SetShown(f_selectedEffectShown);
  if (f_shownTrailSprite) ShowTrailSprite();
  if (f_shownSpecialShootSprite) ShowSpecialShootEffect();
}
void Ball::Hide() {
  FieldObject::Hide();
  if (f_ballModel == nullptr) return;
  f_ballModel->Hide();
  f_guideEffect->Hide();
  f_selectedEffect->Hide();
  for (const engine::Ref<ParticleSprite>& sprite : f_trailSprites) sprite->Hide();
  for (const engine::Ref<ParticleSprite>& sprite : f_specialShootSprites) sprite->Hide();
  f_ballBalloon->Close();
}

void Ball::SetMode(Mode mode) {
  f_mode = mode;
  // A mode outside this range is stored but changes nothing in the look.
  if (mode < Mode::Normal || mode > Mode::Dribble) return;
  // In a special shot the effect takes the place of the mesh, and the trail belongs to Roll alone,
  // so each mode change sets all three.
  mode == Mode::SpecialShoot ? HideMesh() : ShowMesh();
  mode == Mode::Roll ? ShowTrailSprite() : HideTrailSprite();
  mode == Mode::SpecialShoot ? ShowSpecialShootEffect() : HideSpecialShootEffect();
}
void Ball::ShowMesh() { if (f_ballModel != nullptr) f_ballModel->Show("model"); }
void Ball::HideMesh() { if (f_ballModel != nullptr) f_ballModel->Hide("model"); }

void Ball::ShowTrailSprite() {
  // The flag is kept even if the sprites do not exist yet; Show reads it at the end of loading and
  // starts the trail then.
  f_shownTrailSprite = true;
  ShowOnly(f_trailSprites, +f_trailType);
}
void Ball::HideTrailSprite() {
  f_shownTrailSprite = false;
  ShowOnly(f_trailSprites, -1);
}
void Ball::SetTrailType(TrailType trailType) {
  f_trailType = trailType;
  // A trail that is off only remembers the new type, while a running one is restarted with it.
  if (f_shownTrailSprite) ShowTrailSprite();
}
void Ball::ShowSpecialShootEffect() {
  f_shownSpecialShootSprite = true;
  ShowOnly(f_specialShootSprites, +f_effectType);
}
void Ball::HideSpecialShootEffect() {
  f_shownSpecialShootSprite = false;
  ShowOnly(f_specialShootSprites, -1);
}
// Turns all the effects, not just the visible one, so a later change of effect type keeps the
// direction. The scale and the pause below work the same way.
void Ball::SetRotationOfSpecialShootEffect(float y) {
  for (const engine::Ref<ParticleSprite>& sprite : f_specialShootSprites) sprite->SetRotation({0, y, 0});
}
void Ball::SetScaleOfSpecialShootEffect(float scale) {
  for (const engine::Ref<ParticleSprite>& sprite : f_specialShootSprites) sprite->SetScale(Uniform(scale));
}
void Ball::PauseSpecialShootEffect(bool paused) {
  for (const engine::Ref<ParticleSprite>& sprite : f_specialShootSprites) {
    // Particles, trail and tween run separately, so each has to be paused or the effect would keep
    // moving in part.
    sprite->PauseParticleSystem(paused);
    sprite->PauseTrail(paused);
    sprite->PauseTweenAnimation(paused);
  }
}

void Ball::ShowGuideEffect() {
  // Asked for while the ball is hidden, the guide waits until Show reads this flag.
  f_shownGuideEffect = true;
  if (IsShown() && f_guideEffect != nullptr) f_guideEffect->Show();
}
void Ball::HideGuideEffect() {
  f_shownGuideEffect = false;
  if (f_guideEffect != nullptr) f_guideEffect->Hide();
}
void Ball::SetGuideEffectType(GuideEffectType type) {
  f_guideEffectType = type;
  if (f_guideEffect == nullptr) return;
  for (size_t i = 0; i < GuideEffectPartsName.size(); ++i)
    f_guideEffect->SetShown(static_cast<int32_t>(i) == +type, GuideEffectPartsName[i]);
}
void Ball::PlayAttentionToGuideEffect() { f_guideEffect->PlayAnimation("animation_00"); }
void Ball::Select(bool selected) {
  // The wish is stored apart from what is visible, so a selected ball that is hidden gets its mark
  // back in Show.
  f_selectedEffectShown = selected;
  f_selectedEffect->SetShown(selected && IsShown());
}
/// It only looks larger: rules read its radius, on the other device, too.
void Ball::Emphasize(bool emphasized) { f_ballModel->SetScale(Uniform(BallScale() * (emphasized ? EMPHASIZE_SIZE_RATE : 1))); }
void Ball::SetColor(const Color& color) {
  f_color = color;
  if (f_ballModel != nullptr) f_ballModel->SetColor(color);
}
// Lasts only until the next OnUpdatePosition, which writes GetPositionOffset() over it.
void Ball::SetPositionOffsetOfModel(const Vector3& offset) { f_ballModel->SetPositionOffset(offset); }
void Ball::RemoveEffect() { f_effect->Hide(); }
Model* Ball::GetBallModel() const { return f_ballModel; }
BallBalloon* Ball::GetBallBalloon() const { return f_ballBalloon; }
bool Ball::HaveCollider(const engine::Component* collider) const {
  // Without the null test, a null argument would count as a match on a ball that has no collider.
  return collider != nullptr && collider == f_collider.get();
}

void Ball::OnUpdatePosition() {
  if (f_ballModel == nullptr) return;
  // The offset is for display. Trails, balloon and ranges follow the offset place, while the guide
  // and the selection mark stay at the real position, at fixed heights of 0 and 1, even when the
  // ball is in the air.
  const Vector3 &position = GetPosition(), shown = position + GetPositionOffset();
  f_ballModel->SetPosition(position);
  f_ballModel->SetPositionOffset(GetPositionOffset());
  f_guideEffect->SetPosition({position.x, 0, position.z});
  f_selectedEffect->SetPosition({position.x, 1, position.z});
  for (const engine::Ref<ParticleSprite>& sprite : f_trailSprites) sprite->SetPosition(shown);
  for (const engine::Ref<ParticleSprite>& sprite : f_specialShootSprites) sprite->SetPosition(shown);
  f_ballBalloon->SetPosition(shown);
  PlaceRanges(shown);
}
// Physics leads here: the body's position is copied to the ball, not the other way round.
void Ball::OnUpdatePositionPhysics() { SetPosition(f_rigidBody->body().position); }
void Ball::OnUpdateRotation() {
  const Vector3 rotation = GetRotation() + GetRotationOffset();
  if (f_ballModel != nullptr) f_ballModel->SetRotation(rotation);
  if (f_rigidBody != nullptr) f_rigidBody->body().SetRotation(rotation);
}
void Ball::OnUpdateRotationPhysics() { SetRotation(f_rigidBody->body().rotation); }

// Body

float Ball::GetSpeed() const {
  if (f_rigidBody == nullptr) return 0;
  const Vector3& velocity = f_rigidBody->body().velocity;
  // Height is left out, so a velocity of (3, 10, 4) gives a speed of 5. A ball without a body has
  // speed 0.
  return std::hypot(velocity.x, velocity.z);
}
// Enlarges only the collision shape; GetRadius stays the same, which lets DisableMerginSize
// restore the old size from it.
void Ball::EnableMerginSize() { f_rigidBody->body().shape.radius = GetRadius() + GK_POSITION_MOVE_MARGIN; }
void Ball::DisableMerginSize() { f_rigidBody->body().shape.radius = GetRadius(); }
// The reduce mode stays at Caught until ResetCaught is called.
void Ball::SetCaught() { f_rigidBody->body().reduceMode = ReduceMode::Caught; }
void Ball::ResetCaught() { f_rigidBody->body().ResetReduceMode(); }
void Ball::AddForceByThrow(float angle, float distance) {
  // The force lies flat on the ground plane with a length of a twentieth of the distance, so a
  // distance of 100 gives a force of 5.
  f_rigidBody->AddForce(Ground::Point({}, angle, distance * 0.05f, 0));
}

// Hangs the ball on another object, or sets it free when target is null. While it hangs, its body
// is static and not simulated, so physics cannot pull it away from its holder.
void Ball::Hook(engine::SceneObject* target) {
  RigidBody& body = f_rigidBody->body();
  // Left at zero for a target, which puts the ball at the origin of its new parent.
  Vector3 position, rotation;
  if (target == nullptr) {
    // The place in the world has to be read before the parent changes below, or the ball would
    // jump when it is let go.
    position = f_ballModel->GetPositionByAbsolute();
    rotation = f_ballModel->GetRotationByAbsolute();
  }
  f_parentObject->SetParent(target != nullptr ? target : graphic()->sceneObject(), false);
  body.simulated = target == nullptr;
  SetPosition(position);
  SetRotation(rotation);
  body.type = target == nullptr ? RigidBodyType::Dynamic : RigidBodyType::Static;
}

// Places where ball and character touch

void Ball::SetPositionToAroundCharacter(const Character& character, float angle, bool rigidBodyOnly, float margin) {
  // The centres end up apart by both radii plus the margin: 3 + 1 + 0.5 puts the ball 4.5 away, at
  // the height of its own radius.
  const Vector3 position =
      Ground::Point(character.GetBodyPosition(), angle, RadiusOf(character) + RadiusOf(*this) + margin, GetRadius());
  // Moves the body alone; the model stays behind until the position is taken over from physics.
  if (rigidBodyOnly) f_rigidBody->body().position = position;
  else SetPosition(position);
}
Vector3 Ball::GetPositionToAroundCharacter(const Character& character, float angle) const {
  return Ground::Point(character.GetBodyPosition(), angle, RadiusOf(character) + RadiusOf(*this), GetRadius());
}
// The reverse of GetPositionToAroundCharacter: the ball stays and the result is a place for the
// character, at the height the character already has.
Vector3 Ball::GetPositionToAroundBall(const Character& character, float angle) const {
  return Ground::Point(GetBodyPosition(), angle, RadiusOf(character) + RadiusOf(*this), character.GetBodyPosition().y);
}
void Ball::SetPositionToCharacterFront(const Character& character, GameHalf half, GamePlayTurn playTurn) {
  // The direction of play turns with the half: if half and turn have the same value the ball goes
  // to angle 0, otherwise to 180. The margin leaves a gap of 0.5 between the two.
  SetPositionToAroundCharacter(character, +half == +playTurn ? 0 : 180, false, GK_POSITION_MOVE_MARGIN);
}
Vector3 Ball::GetPositionToBallFront(const Character& character, GameHalf half, GamePlayTurn playTurn) const {
  // The angles are swapped compared with SetPositionToCharacterFront because this one starts from
  // the ball: a character at 180 from the ball has the ball at 0.
  return GetPositionToAroundBall(character, +half == +playTurn ? 180 : 0);
}
// Finds the point on the line from ball to character where the two just touch, plus the margin.
// With the ball at x 0, the character at x 10, radii of 2 and 1 and a margin of 1, way is (10 - 4)
// / 10 = 0.6 and the ball goes to x 6.
Vector3 Ball::CalcClosestPositionToCharacter(const Character& character, float margin) const {
  const Vector3 &from = GetBodyPosition(), &to = character.GetBodyPosition();
  const float distance = Ground::Distance(from, to);
  // With both centres on one spot there is no direction to move in and the division below would
  // fail, so the ball keeps its place on the ground.
  if (distance == 0) return {from.x, GetRadius(), from.z};
  // Turns negative when the two are too close, which moves the ball backwards: at a distance of 2
  // with 4 needed, way is -1 and the ball goes from x 0 to x -2, now 4 away.
  const float way = (distance - (RadiusOf(character) + RadiusOf(*this) + margin)) / distance;
  return {from.x + (to.x - from.x) * way, GetRadius(), from.z + (to.z - from.z) * way};
}

// What belongs to this turn

void Ball::SetLastHitCharacter(const Character* character) { state().lastHitCharacter = ToNo(character); }
Character* Ball::GetLastHitCharacter() const { return ToCharacter(state().lastHitCharacter); }
void Ball::SetHoldingBallCharacter(const Character* character) { state().holdingCharacter = ToNo(character); }
Character* Ball::GetHoldingBallCharacter() const { return ToCharacter(state().holdingCharacter); }
float Ball::GetDistanceFromPositionShoot() const {
  // The ball's own height is set to zero, so being in the air does not add to the distance.
  return Vector3::Distance({GetPosition().x, 0, GetPosition().z}, state().positionShoot);
}
void Ball::AddHitList(const Character& character) { state().AddHitList(character.no()); }
bool Ball::ExistHitList(const Character& character) const { return state().ExistHitList(character.no()); }

void Ball::OnHitGimmick(GimmickObject& gimmickObject, const Contact&) { Hits::UpdateHitGimmick(Match(), gimmickObject.no()); }
// Does the same as the direct call, since a gimmick hit only updates the match and plays nothing
// here.
void Ball::OnHitGimmickAsync(GimmickObject& gimmickObject, const Contact& collision) { OnHitGimmick(gimmickObject, collision); }
void Ball::OnHitLine(ZqRigidBody& lineRigidBody, const Contact& collision) {
  // The count goes up for each line contact, before the test for a new hit, which only concerns
  // effect and sound.
  OnHitLineAsync(lineRigidBody, collision);
  // A ball that hangs on something through Hook is static, so it makes neither spark nor sound.
  // IsNewHit keeps one touch from sounding again and again.
  if (const RigidBody& body = f_rigidBody->body(); body.type == RigidBodyType::Dynamic && IsNewHit(collision)) {
    const Vector3 rotation(0, CalcAngleTo(collision.position), 0);
    if (Work().effect != nullptr)
      Work().effect->Entry(MakeTask<WallCollisionEffect>(ToSizeOfWallHit(body.velocity.Length()), collision.position, rotation));
    SOUND::SE().PLAY(Define::SE::BallCatch);
  }
  // Who stands in a closed goal feels the shot.
  const GameTeam attackers = Turns::PlayingTeam(Match().turn), defenders = Turns::Opponent(attackers);
  // Goes on only for the goal body of the defending team, and only once: the flag set below turns
  // away later contacts until the state is cleared.
  if (Playing().game == nullptr || state().goalLineHit || Playing().field->GetRigidBodyOfGoal(defenders) != &lineRigidBody)
    return;
  state().goalLineHit = true;
  Character *played = ToCharacter(Match().turn.played), *keeper = ToCharacter(Rules::GetGoalKeeper(Match(), defenders));
  // The keeper takes damage only from a shot with at most two reflections, so a third one ends it,
  // and only if the character played this turn belongs to the attacking team.
  if (GetReflectCount() <= 2 && played != nullptr && keeper != nullptr && played->GetTeam() == attackers) {
    Playing().game->pools->AddDamageOfCharacter(played, keeper, collision.relativeVelocity, CharacterDamageType::HitLine,
                                                Define::StatusCondition::None);
  }
}
// Only counts, without sound, effect or damage; OnHitLine builds on it and adds those.
void Ball::OnHitLineAsync(ZqRigidBody&, const Contact&) { ++state().numHitLines; }

}  // namespace Orvane

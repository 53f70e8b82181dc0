/*
 * Builds a pitch in steps and then keeps its physics and its register. SetData only sets the load
 * phase; OnUpdate then calls Load, which requests the prefabs, waits for the loader and calls
 * Build. Build makes the models, then the world, then the bodies out of the colliders in the
 * collision model, and last reads the measures of Match().pitch from those bodies, so each step
 * needs the one before. From then on field objects join and leave the world through the register,
 * and contacts from the world are handed to the objects on both sides.
 */
#include "match/play/Field.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "match/core/Hits.h"
#include "match/play/FieldObject.h"
#include "match/play/Match.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/GroundEffects.h"
#include "match/show/Place.h"
#include "player/LocalSaveData.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::Vector3;

namespace {

constexpr const char* MASK_ROOT_PREFAB_NAME = "ModelPrefabs/Games/Fields/field_mask";
constexpr const char* GOAL_ROOT_PREFAB_NAME = "ModelPrefabs/Games/Commons/root_goal";
constexpr const char* GOAL_FIGURE_PREFAB_NAME = "ModelPrefabs/Games/Objects/goal_figure_00";
constexpr const char* COLLISION_PREFAB_NAME = "ModelPrefabs/Games/Fields/field_collision";
constexpr const char* LINE_EFFECT_PREFAB_NAME = "ModelPrefabs/Games/Fields/field_line_effect";
constexpr const char* COAT_NAME_EFFECT_PREFAB_NAME = "SpritePrefabs/Effects/Tutorials/effect_tutorial_coat";
constexpr int32_t LOAD_PRIORITY = -10;

// Parts of the collision layout: top is +z, left is -x. Their colliders say where the lines run.
constexpr std::array FieldCollisionNames{"field_g",  "field_t",  "field_b",  "field_l", "field_r", "goal_b_l",
                                         "goal_b_r", "goal_t_l", "goal_t_r", "goal_t",  "goal_b"};
constexpr std::array CornerCollisionNames{"corner_t_l", "corner_t_r", "corner_b_l", "corner_b_r"};
// One for each corner name, in the same order, pointing from the corner towards the middle: the
// top left corner lies at -x and +z, so it gets (1, 0, -1). They are diagonals of length 1.41, not
// unit vectors.
constexpr std::array CornerForceVectors{Vector3{1, 0, -1}, Vector3{-1, 0, -1}, Vector3{1, 0, 1}, Vector3{-1, 0, 1}};
// The first six are barriers and the last two are sensors that cover a whole area. SENSOR_BOTTOM
// and SENSOR_TOP depend on this order.
constexpr std::array PenaltyAreaCollisionNames{"penalty_b",   "penalty_b_l", "penalty_b_r",       "penalty_t",
                                               "penalty_t_l", "penalty_t_r", "penalty_area_b_c", "penalty_area_t_c"};
// Top comes first, since CalcRect writes pitch.goalAreas with the same index.
constexpr std::array GoalAreaCollisionNames{"goal_area_t_c", "goal_area_b_c"};

// Places in the lists above.
constexpr size_t GROUND = 0, WALL_TOP = 1, WALL_BOTTOM = 2, FIRST_LINE = 3, GOAL_LINE_WALL = 5, GOAL_TOP = 9, GOAL_BOTTOM = 10;
constexpr size_t SENSOR_BOTTOM = 6, SENSOR_TOP = 7;

// The footprint of a box seen from above, as centre and size on x and z. It suits boxes only,
// because AddBody fills in no size for a capsule.
PitchRect GroundOf(const CollisionShape& shape) { return {shape.center.x, shape.center.z, shape.size.x, shape.size.z}; }

// Storing and restoring positions both choose their objects with this, so what was stored is also
// what is put back. An object without a body does not count.
bool IsCharacterOrBall(const FieldObject& fieldObject) {
  const ZqRigidBody* rigidBody = fieldObject.GetRigidBody();
  if (rigidBody == nullptr) return false;
  const RigidBodyGameType type = rigidBody->body().gameType;
  return type == RigidBodyGameType::Ball || type == RigidBodyGameType::LeftTeamCharacter ||
         type == RigidBodyGameType::RightTeamCharacter;
}

}  // namespace

// Makes the models and the sprite once, still without data and hidden. BuildModels fills them when
// a field has been loaded.
void Field::OnAwake() {
  SetName("Field");
  // Must be read before Build sets its own grey, or OnDestroy would have nothing to give back to
  // the screens around.
  f_outerAmbientColor = graphic()->GetAmbientColor();
  const auto addModel = [this](std::string_view name, int32_t layer) {
    Model* model = graphic()->AddModel(this);
    model->SetName(name);
    model->SetRenderLayer(layer);
    model->Hide();
    return model;
  };
  f_fieldModel = addModel("Field", Define::RENDER_LAYER_BG);
  // Covers changes of quality during play; BuildModels applies the saved setting once by hand.
  f_fieldModel->SetRenderQualityChangedCallback([this](Model*, Define::RenderQuality quality) { ApplyRenderQuality(quality); });
  f_fieldMaskModel = addModel("FieldMask", Define::RENDER_LAYER_BG);
  for (engine::Ref<Model>& goal : f_goalModels) goal = addModel("Goal", Define::RENDER_LAYER_OBJECT);
  f_collisionModel = addModel("CollisionModel", Define::RENDER_LAYER_BG);
  f_ohajikiGroundEffect = AddTask(MakeTask<OhajikiGroundEffect>());
  f_collisionModel->Show();
  f_lineEffectModel = addModel("LineEffectModel", Define::RENDER_LAYER_BG);
  f_coatNameEffectSprite = graphic()->AddSprite(this);
  f_coatNameEffectSprite->SetName("CoatNameEffectSprite");
  f_coatNameEffectSprite->SetRenderLayer(Define::RENDER_LAYER_BG);
  f_coatNameEffectSprite->Hide();
}

void Field::OnUpdate() {
  // Load may finish the build within this call, in which case the dither mask already gets its
  // first update in the same frame.
  if (GetPhase() == PHASE_LOAD) Load();
  if (f_ready) UpdateFieldDitherMask();
}

void Field::OnDestroy() {
  // The qualified call is needed: inside its own initializer the plain name graphic already means
  // the new variable and not the method.
  if (Graphic* graphic = Field::graphic()) graphic->SetAmbientColor(f_outerAmbientColor);
  // A pitch without bodies has no lines.
  if (f_ready) Match().pitch = {};
}

// Building

void Field::SetData(int32_t ID) {
  // Nothing is requested yet. With f_ready down, OnUpdate leaves the dither mask alone and
  // SetAudienceStatus only remembers its value until Build applies it.
  f_ID = ID;
  f_loading = true;
  f_ready = false;
  SetPhase(PHASE_LOAD);
}

std::vector<std::string> Field::GetResourceNames(int32_t fieldID) {
  const FieldInfo* info = Data::GetFieldInfo(fieldID);
  if (info == nullptr) return {};
  // BuildModels takes entry 0 as the prefab of the field itself, so it has to stay first. The name
  // uses fileID and not the ID of the field: a fileID of 3 gives "field_3" at the end of the path.
  return {"ModelPrefabs/Games/Fields/field_" + std::to_string(info->fileID),
          MASK_ROOT_PREFAB_NAME,
          GOAL_ROOT_PREFAB_NAME,
          GOAL_FIGURE_PREFAB_NAME,
          COLLISION_PREFAB_NAME,
          LINE_EFFECT_PREFAB_NAME,
          COAT_NAME_EFFECT_PREFAB_NAME};
}

void Field::Load() {
  // A phase time of 0 marks the first call after SetData. The request goes out once, and the
  // loader is asked about it from the next call on.
  if (GetPhaseTime() == 0) {
    f_fieldInfo = Data::GetFieldInfo(f_ID);
    resourceLoader()->LoadRsPrefab(GetResourceNames(f_ID), this, LOAD_PRIORITY);
    return;
  }
  if (resourceLoader()->IsLoading(this)) return;
  // An unknown field has requested an empty list and gets this far. Build reads f_fieldInfo
  // without a check, so it must not be reached.
  if (f_fieldInfo == nullptr) throw std::invalid_argument("there is no field " + std::to_string(f_ID));
  Build();
}

void Field::Build() {
  // Raised at the start, because SetAudienceStatus further down does nothing while it is false.
  f_ready = true;
  BuildModels();
  // The world has to exist before BuildBodies, where bodies join and the ground friction is also
  // passed to f_dynamicWorld.
  f_dynamicWorld = AddTask(MakeTask<ZqDynamicWorld>());
  f_dynamicWorld->SetCollisionStayCallBack([this](const Contact& collision) { OnCollisionStay(collision); });
  BuildBodies();
  SetMaskMode(MaskMode::None);
  // Reads the shapes of the bodies and adds to the pitch that BuildBodies has just reset, so it
  // cannot run earlier.
  CalcRect();

  const float width = static_cast<float>(f_fieldInfo->ditherWidth), height = static_cast<float>(f_fieldInfo->ditherHeight);
  // A new mask starts with near and size at -1, which makes the first write of each go through.
  f_ditherMask = DitherMask();
  // This rect is a lowest corner and a size, with z in the place of y. A width of 60 runs from -30
  // to 30.
  f_ditherMask->area = {-width / 2, -height / 2, width, height};
  SetFieldDitherMaskSize(static_cast<float>(f_fieldInfo->ditherSize));
  // Repeats a choice made before the mask existed. The disabling branch also writes a 0 into the
  // newly loaded materials.
  f_fieldDitherMaskEnabled ? EnableFieldDitherMask() : DisableFieldDitherMask();
  SetAudienceStatus(f_audienceStatus);
  graphic()->SetAmbientColor({204, 204, 204});
  f_loading = false;
  // BuildModels has shown the field model in any case, so a Hide that came during loading takes
  // effect here.
  f_showed ? Show() : Hide();
  SetPhase(PHASE_IDLE);
}

void Field::BuildModels() {
  f_fieldModel->Show();
  f_fieldModel->SetData(GetResourceNames(f_ID)[0]);
  f_fieldModel->SetRenderLayer(Define::RENDER_LAYER_GROUND, false, "ground");
  ApplyRenderQuality(Work().localSaveData->config.renderQuality);
  f_fieldMaskModel->Show();
  f_fieldMaskModel->SetData(MASK_ROOT_PREFAB_NAME);
  // Looks for the "light" node of the field model, which therefore needs its data first.
  InitLight();

  for (const auto& [root, figure, hook] :
       {std::tuple{ROOT_BOTTOM, FIGURE_BOTTOM, "null_b_goal"}, std::tuple{ROOT_TOP, FIGURE_TOP, "null_t_goal"}}) {
    // Both models need their data before hooking, since the nodes they hang on come out of the
    // prefabs: the root hangs on the field and the figure on "null_figure" of the root.
    f_goalModels[root]->SetData(GOAL_ROOT_PREFAB_NAME);
    f_goalModels[figure]->SetData(GOAL_FIGURE_PREFAB_NAME);
    f_goalModels[root]->Hook(f_fieldModel->GetGameObject(hook));
    f_goalModels[figure]->Hook(f_goalModels[root]->GetGameObject("null_figure"));
    f_goalModels[root]->Show();
    f_goalModels[figure]->Show();
  }
  f_collisionModel->SetData(COLLISION_PREFAB_NAME);
  // Touches are found by a ray that tests this layer alone, so the part with the ground collider
  // has to be on it.
  f_collisionModel->SetRenderLayer(Define::RENDER_LAYER_GROUND, true, FieldCollisionNames[GROUND]);
  f_lineEffectModel->SetData(LINE_EFFECT_PREFAB_NAME);
  f_lineEffectModel->Show();
  // The model itself stays shown from here on. ShowLineEffect and HideLineEffect switch its single
  // parts, and the coat names below work in the same way.
  HideLineEffect(LineEffect::All);
  f_coatNameEffectSprite->SetData(COAT_NAME_EFFECT_PREFAB_NAME);
  f_coatNameEffectSprite->Show();
  HideCoatNameEffect(Coat::All);
}

/// A wall as large as the collider of the part, which is no longer needed.
ZqRigidBody* Field::AddBody(const char* part, int32_t group) {
  // A part that is not found stops the build. The arrays of bodies are used later without null
  // checks, so no gap may remain in them.
  engine::SceneObject* object = f_collisionModel->GetGameObject(part);
  if (object == nullptr) throw std::invalid_argument(std::string(COLLISION_PREFAB_NAME) + " has no part " + part);
  auto* rigidBody = object->AddComponent<ZqRigidBody>();
  RigidBody& body = rigidBody->body();
  body.type = RigidBodyType::Static;
  body.gameType = RigidBodyGameType::Wall;
  body.groupNo = group;
  // A box is preferred if a part has both colliders. With neither, the body keeps its default
  // shape.
  if (auto* box = object->GetComponent<engine::BoxCollider>()) {
    body.shape.kind = CollisionShapeKind::Box;
    body.shape.center = box->center;
    body.shape.size = box->size;
    box->SetEnabled(false);
  } else if (auto* capsule = object->GetComponent<engine::CapsuleCollider>()) {
    body.shape.kind = CollisionShapeKind::Capsule;
    body.shape.center = capsule->center;
    body.shape.radius = capsule->radius;
    body.shape.height = capsule->height;
    capsule->SetEnabled(false);
  }
  rigidBody->JoinWorld();
  return rigidBody;
}

void Field::BuildBodies() {
  // The assignment yields the pitch itself, so this clears what an earlier field left there and
  // binds the reference in one go.
  Pitch& pitch = Match().pitch = {};
  for (size_t i = 0; i < FieldCollisionNames.size(); ++i) {
    // Places 9 and 10 are the barriers across the goals and get their own group. Places 3 to 10
    // count as lines, which leaves out the ground and the walls "field_t" and "field_b".
    f_fieldRigidBodies[i] = AddBody(FieldCollisionNames[i], i >= GOAL_TOP ? BodyGroups::GOAL : BodyGroups::WALL);
    if (i >= FIRST_LINE) Pitch::Add(pitch.lines, f_fieldRigidBodies[i]->no());
  }
  // Touches fall on the ground.
  f_fieldRigidBodies[GROUND]->GetComponent<engine::BoxCollider>()->SetEnabled(true);
  // These two walls give no bounce. The value lasts because SetRestitutionOfWall, called below,
  // starts at FIRST_LINE.
  for (const size_t wall : {WALL_TOP, WALL_BOTTOM}) f_fieldRigidBodies[wall]->body().restitution = 0;
  pitch.ground = f_fieldRigidBodies[GROUND]->no();
  pitch.goals = {f_fieldRigidBodies[GOAL_TOP]->no(), f_fieldRigidBodies[GOAL_BOTTOM]->no()};

  for (size_t i = 0; i < CornerCollisionNames.size(); ++i) {
    f_cornerRigidBodies[i] = AddBody(CornerCollisionNames[i], BodyGroups::WALL);
    RigidBody& body = f_cornerRigidBodies[i]->body();
    body.forceNormalVector = CornerForceVectors[i];
    // Corners stand in this group themselves, next to walls that are in it too.
    body.SetNotAffectGroup(BodyGroups::WALL);
  }
  for (size_t i = 0; i < PenaltyAreaCollisionNames.size(); ++i) {
    // Places 6 and 7 are the sensors. Their numbers let IsRigidBodyOfPenaltyArea recognise them,
    // and CalcRect takes the penalty areas from their shapes. The six barriers keep a little
    // bounce and friction, the sensors none.
    const bool sensor = i >= SENSOR_BOTTOM;
    f_penaltyAreaRigidBodies[i] = AddBody(PenaltyAreaCollisionNames[i], sensor ? BodyGroups::KEEPER_AREA_SENSOR : BodyGroups::KEEPER_AREA);
    RigidBody& body = f_penaltyAreaRigidBodies[i]->body();
    body.affected = !sensor;
    body.restitution = sensor ? 0 : 0.2f;
    body.dynamicFriction = sensor ? 0 : 0.1f;
    // Both lists have five entries because the conditional needs one common std::array type. A
    // list of another length would not compile unless the other grew with it.
    for (const int32_t group : sensor ? std::array{0, 1, 2, 8, 9} : std::array{0, 2, 6, 7, 8}) body.SetNotAffectGroup(group);
    if (sensor) Pitch::Add(pitch.penaltySensors, f_penaltyAreaRigidBodies[i]->no());
  }

  // The field data holds whole hundredths: 35 becomes 0.35. The cast comes before the division,
  // which would otherwise cut the fraction off.
  const auto toHundredth = [](int32_t value) { return static_cast<float>(value) / 100; };
  SetDynamicFrictionOfGround(toHundredth(f_fieldInfo->floorDynamicFriction));
  SetRestitutionOfGround(toHundredth(f_fieldInfo->floorRestitution));
  SetDynamicFrictionOfWall(toHundredth(f_fieldInfo->wallDynamicFriction));
  SetRestitutionOfWall(toHundredth(f_fieldInfo->wallRestitution));
  SetDynamicFrictionOfCorner(toHundredth(f_fieldInfo->cornerDynamicFriction));
  SetRestitutionOfCorner(toHundredth(f_fieldInfo->cornerRestitution));
}

void Field::CalcRect() {
  Pitch& pitch = Match().pitch;
  // The left side wall stands for both sides and the left wall beside the bottom goal for both
  // ends, so the layout has to be symmetrical about the origin.
  const CollisionShape& side = f_fieldRigidBodies[FIRST_LINE]->body().shape;
  const CollisionShape& end = f_fieldRigidBodies[GOAL_LINE_WALL]->body().shape;
  // Measures to the inner faces of the walls. A side wall centred at x = -20 and 2 thick has its
  // inner face 19 from the middle, which gives a width of 38. The length follows in the same way
  // from z.
  pitch.rect = {0, 0, 2 * (std::fabs(side.center.x) - side.size.x / 2), 2 * (std::fabs(end.center.z) - end.size.z / 2)};
  // Runs from the middle to the inner edge of the wall beside the goal, which is half of the
  // opening. A wall centred at x = -10 and 12 wide gives 4.
  pitch.goalWidth = std::fabs(end.center.x) - end.size.x / 2;
  // Top first, although the list of names has the bottom sensor first.
  pitch.penaltyAreas = {GroundOf(f_penaltyAreaRigidBodies[SENSOR_TOP]->body().shape),
                        GroundOf(f_penaltyAreaRigidBodies[SENSOR_BOTTOM]->body().shape)};
  for (size_t i = 0; i < GoalAreaCollisionNames.size(); ++i) {
    // Goal areas get no body, only a rect. Without a box the rect keeps the value from the reset
    // in BuildBodies.
    if (auto* box = f_collisionModel->GetComponent<engine::BoxCollider>(GoalAreaCollisionNames[i])) {
      pitch.goalAreas[i] = {box->center.x, box->center.z, box->size.x, box->size.z};
      box->SetEnabled(false);
    }
  }
  // Top first here as well: GetCoatCenterPosition uses the number of the coat as the index.
  pitch.coatCenters = {f_collisionModel->GetPosition("null_court_center_t"),
                       f_collisionModel->GetPosition("null_court_center_b")};
  pitch.goalPositions = {GetGoalPositionOfTop(), GetGoalPositionOfBottom()};
}

void Field::ApplyRenderQuality(Define::RenderQuality renderQuality) {
  Place::OnRenderQualityChanged(f_fieldModel, renderQuality);
}

// Place

void Field::Show() {
  f_showed = true;
  f_fieldModel->Show();
}
void Field::Hide() {
  f_showed = false;
  f_fieldModel->Hide();
}
Vector3 Field::GetPosition() const { return f_fieldModel->GetPosition(); }
void Field::SetPosition(const Vector3& position) { f_fieldModel->SetPosition(position); }
Vector3 Field::GetRotation() const { return f_fieldModel->GetRotation(); }
void Field::SetRotation(const Vector3& rotation) { f_fieldModel->SetRotation(rotation); }
Model* Field::GetFieldModel() const { return f_fieldModel; }
ZqDynamicWorld* Field::GetDynamicWorld() const { return f_dynamicWorld; }

// The register

void Field::AddFieldObject(FieldObject* fieldObject) {
  // A second registration returns here, before the body is told to join the world again.
  if (std::ranges::count(f_fieldObjectList, fieldObject, &engine::Ref<FieldObject>::get) != 0) return;
  f_fieldObjectList.emplace_back(fieldObject);
  if (ZqRigidBody* rigidBody = fieldObject->GetRigidBody()) rigidBody->JoinWorld();
}
void Field::RemoveFieldObject(FieldObject* fieldObject) {
  // If nothing was erased, the object was not registered and its body is left as it is.
  if (std::erase_if(f_fieldObjectList, [=](const engine::Ref<FieldObject>& entry) { return entry.get() == fieldObject; }) == 0)
    return;
  if (ZqRigidBody* rigidBody = fieldObject->GetRigidBody()) rigidBody->LeaveWorld();
}

bool Field::IsFieldObjectMoving() const {
  return std::ranges::any_of(f_fieldObjectList, [](const engine::Ref<FieldObject>& fieldObject) {
    // Entries can be null, so the loops over the register check before they use one.
    return fieldObject != nullptr && (fieldObject->IsPositionMoving() || fieldObject->IsRotationMoving());
  });
}
void Field::ResetFieldObjectFirstHitRigidBodyType() {
  for (const engine::Ref<FieldObject>& fieldObject : f_fieldObjectList)
    if (fieldObject != nullptr) fieldObject->ResetFirstHitRigidBodyType();
}

void Field::StoreCharacterAndBallPosition() {
  for (const engine::Ref<FieldObject>& fieldObject : f_fieldObjectList) {
    if (fieldObject == nullptr || !IsCharacterOrBall(*fieldObject)) continue;
    // Kept in the object itself, one position and one rotation. Storing again overwrites the
    // earlier values.
    fieldObject->positionTemp = fieldObject->GetPosition();
    fieldObject->rotationTemp = fieldObject->GetRotation();
  }
}
void Field::RestoreCharacterAndBallPosition(bool moved) {
  // Expects an earlier StoreCharacterAndBallPosition. An object registered after it goes to
  // whatever its temporary fields hold.
  const MoveTiming timing{moved ? 10 : 0};
  for (const engine::Ref<FieldObject>& fieldObject : f_fieldObjectList) {
    if (fieldObject == nullptr || !IsCharacterOrBall(*fieldObject)) continue;
    fieldObject->MovePosition(fieldObject->positionTemp, timing);
    fieldObject->MoveRotation(fieldObject->rotationTemp, timing);
  }
}

void Field::OnCollisionStay(const Contact& collision) {
  MatchState& match = Match();
  // Hits decides whether this contact counts. If not, neither object hears of it.
  if (!Hits::Count(match, collision)) return;
  // The contact names its two bodies by their places in match.physics. An owner may turn out to be
  // no field object; the other side is then told of the hit with null as its partner.
  FieldObject* first = ToFieldObject(match.physics[collision.opponent].owner);
  FieldObject* second = ToFieldObject(match.physics[collision.myself].owner);
  if (first != nullptr) first->OnHitFieldObjectBefore(second);
  if (second != nullptr) second->OnHitFieldObjectBefore(first);
}

// Its bodies

void Field::SetDynamicFrictionOfGround(float friction) {
  // The floor friction is held both by the ground body and by the world, so the two have to change
  // together.
  f_fieldRigidBodies[GROUND]->body().dynamicFriction = friction;
  f_dynamicWorld->SetFloorFriction(friction);
}
void Field::SetRestitutionOfGround(float restitution) { f_fieldRigidBodies[GROUND]->body().restitution = restitution; }
void Field::SetDynamicFrictionOfWall(float friction) {
  // Starts at FIRST_LINE and so includes both goal barriers, but not "field_t" and "field_b".
  for (size_t i = FIRST_LINE; i < f_fieldRigidBodies.size(); ++i) f_fieldRigidBodies[i]->body().dynamicFriction = friction;
}
void Field::SetRestitutionOfWall(float restitution) {
  for (size_t i = FIRST_LINE; i < f_fieldRigidBodies.size(); ++i) f_fieldRigidBodies[i]->body().restitution = restitution;
}
void Field::SetDynamicFrictionOfCorner(float friction) {
  for (const engine::Ref<ZqRigidBody>& corner : f_cornerRigidBodies) corner->body().dynamicFriction = friction;
}
void Field::SetRestitutionOfCorner(float restitution) {
  for (const engine::Ref<ZqRigidBody>& corner : f_cornerRigidBodies) corner->body().restitution = restitution;
}

ZqRigidBody* Field::GetRigidBodyOfGoal(GameTeam team) const {
  // The goal of a team is worked out from the current turn, so ask again instead of keeping the
  // pointer across turns.
  return f_fieldRigidBodies[GetGoal(team) == Goal::Top ? GOAL_TOP : GOAL_BOTTOM];
}
bool Field::IsRigidBodyOfLine(const ZqRigidBody* rigidBody) const {
  // Compares body numbers with those gathered in BuildBodies. The goal barriers count as lines
  // here.
  return rigidBody != nullptr && Pitch::Has(Match().pitch.lines, rigidBody->no());
}
bool Field::IsRigidBodyOfPenaltyArea(const ZqRigidBody* rigidBody) const {
  // True for the two sensors only; the barriers around the area are not in this list.
  return rigidBody != nullptr && Pitch::Has(Match().pitch.penaltySensors, rigidBody->no());
}
void Field::SetPhysicsSimulateOfPenaltyArea(PenaltyArea area, bool enabled) {
  // Each test leaves out the opposite side alone, so `All` passes both.
  if (area != PenaltyArea::Top) f_penaltyAreaRigidBodies[SENSOR_BOTTOM]->body().simulated = enabled;
  if (area != PenaltyArea::Bottom) f_penaltyAreaRigidBodies[SENSOR_TOP]->body().simulated = enabled;
}
void Field::SetBallInGoal(Goal goal, bool enabled) { Areas::SetBallInGoal(Match(), goal, enabled); }

}  // namespace Orvane

/*
 * Carries a gimmick from joining the match through loading to its end. Joining gives it a state
 * slot under its number. Once its resources are there, OnLoading builds model and body and hands
 * over to the derived class through OnReady. When killed it leaves field and match at once, while
 * its model can stay for a closing animation.
 */
#include "match/gimmicks/GimmickObject.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "masterdata/Fields.h"
#include "match/play/Field.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"

namespace Orvane {

std::string GimmickObject::GetModelFileName(int32_t gimmickID) {
  // Drops the last two digits and keeps the next five: 240010601 gives 2400106 and then 106. IDs
  // that differ only in the last two share a model.
  return "ModelPrefabs/Games/Gimmicks/gimmick_" + engine::ToText(gimmickID / 100 % 100'000, "00000");
}

void GimmickObject::JoinMatch(ObjectNo no) {
  FieldObject::JoinMatch(no);
  f_state.LendTo(Match().gimmick(no));
  // Items are counted by these fields in the states of the match, so one counts from here on,
  // before its model has loaded.
  state().ID = f_info.ID;
  state().info = &f_info;
  state().type = f_info.type;
  state().skill = f_info.skill;
}

void GimmickObject::LeaveMatch() {
  // Entry and OnKill may both call this for one object; without a number there is nothing to give
  // back.
  if (no() == NO_OBJECT) return;
  f_state.TakeBack();
  Match().gimmick(no()) = {};
  FieldObject::LeaveMatch();
}

void GimmickObject::OnLoad() { resourceLoader()->LoadRsPrefab(GetModelFileName(GetFigureID()), this); }

void GimmickObject::OnLoading() {
  if (resourceLoader()->IsLoading(this)) return;
  f_parentObject = graphic()->scene().Create("GimmickObject");
  f_parentObject->SetParent(graphic()->sceneObject(), false);
  f_model = graphic()->AddModel(this);
  f_model->SetData(GetModelFileName(GetFigureID()));
  f_model->SetParentGameObject(f_parentObject);
  f_model->SetRenderLayer(Define::RENDER_LAYER_CHARACTER);
  BuildBody();
  // Entry set position and rotation before there was a model, so they are passed on to it now.
  OnUpdatePosition();
  OnUpdateRotation();
  // Set before OnReady, so that a derived class already finds IsReady true there and may choose
  // another phase.
  SetPhase(PHASE_WAIT);
  OnReady();
  Show();
}

/// The first outline counts.
void GimmickObject::BuildBody() {
  const auto shapes = f_model->GetGameObject()->GetComponentsInChildren<ZqCollisionShape>();
  // Without an outline there is no body, and the field is not told of the object; the model is
  // shown all the same.
  if (shapes.empty()) return;
  engine::SceneObject* object = f_parentObject->scene().Create("RigidBody");
  object->SetParent(f_parentObject, false);
  f_rigidBody = object->AddComponent<ZqRigidBody>();
  f_rigidBody->SetCollisionStayCallBack([this](const Contact& collision) { OnCollisionStay(collision); });
  f_rigidBody->SetShape(*shapes.front());
  RigidBody& body = f_rigidBody->body();
  body.gameType = RigidBodyGameType::Gimmick;
  body.type = RigidBodyType::Static;
  body.mass = static_cast<float>(f_info.weight);
  // The data holds percent: 35 becomes 0.35.
  body.dynamicFriction = static_cast<float>(f_info.dynamicFriction) / 100;
  body.restitution = static_cast<float>(f_info.restitution) / 100;
  body.freezePositionY = true;
  body.position = GetPosition();
  body.SetRotation(GetRotation());
  // The number has to be known by now, which is why joining the match comes before loading.
  body.owner = no();
  Playing().field->AddFieldObject(this);
}

void GimmickObject::OnKill() {
  Playing().field->RemoveFieldObject(this);
  LeaveMatch();
}

void GimmickObject::Show() {
  FieldObject::Show();
  if (f_model != nullptr) f_model->Show();
}

void GimmickObject::Hide() {
  FieldObject::Hide();
  if (f_model != nullptr) f_model->Hide();
}

void GimmickObject::OnUpdatePosition() {
  if (f_model != nullptr) f_model->SetPosition(GetPosition() + GetPositionOffset());
}

void GimmickObject::OnUpdateRotation() {
  if (f_model != nullptr) f_model->SetRotation(GetRotation() + GetRotationOffset());
}

void GimmickObject::AddShadow(FieldShadow::Type type, float size) {
  Playing().fieldShadow->AddShadow(f_model.get(), type, Define::RENDER_LAYER_GROUND, size);
}

void GimmickObject::OnDestroy() {
  if (Playing().fieldShadow != nullptr && f_model != nullptr) Playing().fieldShadow->RemoveShadow(f_model.get());
  if (Playing().field != nullptr) Playing().field->RemoveFieldObject(this);
  FieldObject::OnDestroy();
}

}  // namespace Orvane

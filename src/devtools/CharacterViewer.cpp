#include "devtools/CharacterViewer.h"

#include "engine/Animator.h"
#include "engine/Material.h"
#include "engine/Renderers.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "framework/Object.h"

#include <cmath>

namespace Orvane {

using engine::SceneObject;

namespace {

constexpr const char *ROOT_TEMPLATE = "ModelPrefabs/Players/Commons/root_player",
                     *PEDESTAL_TEMPLATE = "ModelPrefabs/Players/Pedestals/pedestal_game_00";
/// Those without a name hang on the body itself.
constexpr std::array<std::string_view, CharacterViewer::ACCESSORY_NUM> ACCESSORY_HOOKS{
    "Head", "Neck", "Spine", "Spine1", "L_UpperArm", "L_ForeArm", "L_Hand", "R_UpperArm", "R_ForeArm", "R_Hand", "L_Calf",
    "L_Foot", "R_Calf", "R_Foot", "", "", "", "", "", "", "null_ball"};

SceneObject* InstantiateByName(const char* name, SceneObject* parent) {
  const auto prefab = engine::Resources::Get().Load<engine::Template>(name);
  return prefab != nullptr ? prefab->Instantiate(parent) : nullptr;
}

/// The alpha is the material's own.
void TintMaterial(engine::Material& material, const char* property, engine::Color color) {
  color.a = material.GetColor(property).a;
  material.SetColor(property, color);
}

}  // namespace

DEFINE_CLASS(CharacterViewer, engine::Component, "CharacterViewer", FIELD(CharacterViewer, pose), FIELD(CharacterViewer, viewSpeed),
             FIELD(CharacterViewer, colorEditA), FIELD(CharacterViewer, colorEditB), FIELD(CharacterViewer, colorEditC),
             FIELD(CharacterViewer, uniformNumberColor), FIELD(CharacterViewer, shownPedestal), FIELD(CharacterViewer, bodyPrefab),
             FIELD(CharacterViewer, headPrefab), FIELD(CharacterViewer, auraPrefab), FIELD(CharacterViewer, accessoriesPrefabs),
             FIELD(CharacterViewer, clothesTexture), FIELD(CharacterViewer, clothesTextureNormal), FIELD(CharacterViewer, clothesTextureMask),
             FIELD(CharacterViewer, uniformNumberTexture), FIELD(CharacterViewer, animationController))

void CharacterViewer::HandleFrame() {
  Stand();
  if (f_root == nullptr) return;

  // What hangs on a body outlives it.
  if (f_body.prefab != bodyPrefab) {
    for (const Part* part : {&f_head, &f_aura})
      if (part->object) part->object->SetParent(f_root, false);
    for (const Part& part : f_accessories)
      if (part.object) part.object->SetParent(f_root, false);
  }
  const bool bodyChanged = Renew(f_body, bodyPrefab);
  if (bodyChanged && f_body.object) f_body.object->SetParent(f_hookFigureObject, false);
  if (Renew(f_head, headPrefab) || bodyChanged) HangOnBody(f_head, "Head");
  for (size_t i = 0; i < f_accessories.size(); ++i)
    if (Renew(f_accessories[i], accessoriesPrefabs[i]) || bodyChanged) HangOnBody(f_accessories[i], ACCESSORY_HOOKS[i]);
  if ((Renew(f_aura, auraPrefab) || bodyChanged) && f_aura.object) f_aura.object->SetParent(f_hookFigureObject, false);

  const Looks looks{{clothesTexture, clothesTextureNormal, clothesTextureMask, uniformNumberTexture},
                    {colorEditA, colorEditB, colorEditC, uniformNumberColor}};
  if (bodyChanged || looks != f_looks) Dress(looks);
  f_looks = looks;
  Animate(bodyChanged);
}

void CharacterViewer::Stand() {
  if (f_root == nullptr) {
    f_root = InstantiateByName(ROOT_TEMPLATE, sceneObject());
    if (f_root == nullptr) return;
    f_hookFigureObject = Orvane::Object::FindChildObject("null_figure", f_root);
    f_hookFigurePosition = f_hookFigureObject->localPosition();
    f_pedestal = InstantiateByName(PEDESTAL_TEMPLATE, Orvane::Object::FindChildObject("null_pedestal", f_root));
  }
  f_root->SetLocalEulerAngles({0, f_rotation, 0});
  f_rotation = std::fmod(f_rotation + engine::World::Current().clock().deltaTime() * viewSpeed + 360, 360.0f);
  if (f_pedestal) f_pedestal->SetActive(shownPedestal);
  f_hookFigureObject->SetLocalPosition(shownPedestal ? f_hookFigurePosition : engine::Vector3());
}

bool CharacterViewer::Renew(Part& part, const Prefab& prefab) {
  if (part.prefab == prefab) return false;
  if (part.object) {
    part.object->SetActive(false);
    scene().Destroy(part.object);
  }
  part.prefab = prefab;
  part.object = prefab != nullptr ? prefab->Instantiate(f_root) : nullptr;
  return true;
}

void CharacterViewer::HangOnBody(const Part& part, std::string_view hookName) const {
  if (part.object == nullptr || f_body.object == nullptr) return;
  SceneObject* hook = hookName.empty() ? f_body.object.get() : Orvane::Object::FindChildObject(hookName, f_body.object);
  if (hook != nullptr) part.object->SetParent(hook, false);
}

void CharacterViewer::Dress(const Looks& looks) const {
  if (f_body.object == nullptr) return;
  for (engine::MeshRenderer* renderer : f_body.object->GetComponentsInChildren<engine::MeshRenderer>()) {
    for (const auto& material : renderer->materials()) {
      if (material == nullptr) continue;
      const auto paint = [&](const char* property, const Picture& texture) {
        if (texture != nullptr) material->SetTexture(property, texture);
      };
      if (material->name.find("body_00") != std::string::npos) {
        paint("_MainTex", looks.textures[0]);
        paint("_NormalTex", looks.textures[1]);
        paint("_MaskTex", looks.textures[2]);
        paint("_EditMaskTex", looks.textures[2]);
        TintMaterial(*material, "_EditColor0", looks.colors[0]);
        TintMaterial(*material, "_EditColor1", looks.colors[1]);
        TintMaterial(*material, "_EditColor2", looks.colors[2]);
      } else if (material->name.find("num_00") != std::string::npos) {
        paint("_MainTex", looks.textures[3]);
        TintMaterial(*material, "_Color", looks.colors[3]);
      }
    }
  }
}

void CharacterViewer::Animate(bool bodyChanged) {
  auto* animator = f_body.object ? f_body.object->GetComponent<engine::Animator>() : nullptr;
  const bool controllerChanged = bodyChanged || f_controller != animationController;
  f_controller = animationController;
  if (animator == nullptr || (!controllerChanged && f_pose == pose)) return;
  if (controllerChanged) animator->SetController(animationController);
  f_pose = pose;
  if (pose >= 0 && pose <= static_cast<int32_t>(Pose::Animation_4)) animator->SetTrigger("animation_" + std::to_string(pose));
}

}  // namespace Orvane

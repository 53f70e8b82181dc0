/*
 * Plays poses on a figure, hangs the figure or other models onto scene objects, and dresses its
 * pedestal. A pose asked for while the figure loads is stored but not played, and a hook asked for
 * before f_ready is likewise just remembered, for HookOnRoot to apply later. Hook points are found
 * by name in the head or the body model, and both the attaching of models and the anchor offset
 * rely on that lookup.
 */
#include "engine/Numbers.h"
#include "figures/CharacterFigure.h"
#include "figures/TransformSynchronizer.h"
#include "graphics/TextureScroller.h"
#include "masterdata/Growth.h"

namespace Orvane {

using engine::SceneObject;
using engine::ToText;
using engine::Vector3;

namespace {

constexpr const char* PEDESTAL_GAME_PREFAB_NAME = "ModelPrefabs/Players/Pedestals/pedestal_game_00";
// CreatePedestal uses the rarity's numeric value as the index here, so 0 is "e" and 6 is "ss". The
// order must follow the enum.
constexpr std::array RariryNames{"e", "d", "c", "b", "a", "s", "ss", "sss"};
/// The first eight are parts of the head, the others of the body.
constexpr std::array HookPartsNames{"null_top",      "null_eye_l", "null_eye_r", "null_mouth", "null_forehead", "null_ear_l",
                                    "null_ear_r",    "null",       "null_xxx",   "null_xxx",   "null_back",     "null_nee_l",
                                    "null_nee_r",    "null_hip",   "null_hand_l", "null_hand_r", "null_foot_l", "null_foot_r"};

// Rotation and scale are reset, so the object takes both from its new parent; just the position is
// the caller's choice.
void PutUnder(SceneObject& object, SceneObject* parent, const Vector3& localPosition) {
  object.SetParent(parent, false);
  object.SetLocalPosition(localPosition);
  object.SetLocalEulerAngles({});
  object.SetLocalScale(Vector3::One());
}

}  // namespace

// Poses

void CharacterFigure::SetPose(PoseCategory poseCategory, int32_t poseNo) {
  // Stored before the early return, so that a pose requested during loading is not lost.
  f_poseCategory = poseCategory;
  f_poseNo = poseNo;
  if (f_loading || f_characterFigureInfo == nullptr) return;
  // The category fills two digits and the number three: category 1 with pose 7 gives
  // "animation_01007".
  const std::string animationName = "animation_" + ToText(+poseCategory, "D2") + ToText(poseNo, "D3");
  f_bodyModel->PlayAnimation(animationName);
  if (HasHeadAnimation()) f_headModel->PlayAnimation(animationName);
  // In the default pose a cape or a tail may have a movement of its own.
  const std::string ownAnimation = "animation_" + f_characterFigureInfo->fileID;
  // Accessories and synchronizers share their slot numbers, so the two containers must stay in
  // step; a slot may hold a null synchronizer.
  for (size_t slot = 0; slot < f_accessoriesModels.size(); ++slot) {
    Model& accessory = *f_accessoriesModels[slot];
    const bool playsOwn = poseCategory == PoseCategory::Default && accessory.HasAnimationName(ownAnimation);
    // The synchronizer and the accessory's own animation exclude each other. It is switched back
    // on as soon as a pose without an own animation is set.
    if (TransformSynchronizer* synchronizer = f_accessorySynchronizers[slot]) synchronizer->SetEnabled(!playsOwn);
    if (!playsOwn) {
      accessory.DisableAnimation();
      continue;
    }
    accessory.EnableAnimation();
    accessory.PlayAnimation(ownAnimation);
  }
}

// Looks up the pose number for this in-game situation in the character's table. A character
// without a table gets pose 0.
void CharacterFigure::SetPose(PoseTypeInGame poseType) {
  const CharacterAnimationInfo* poses = f_characterFigureInfo->characterAnimationInfo;
  SetPose(PoseCategory::Game, poses != nullptr ? poses->animations[static_cast<size_t>(+poseType)].poseNo : 0);
}

void CharacterFigure::RemoveAnimationController() {
  const auto remove = [](Model& model, std::shared_ptr<engine::AnimationController>& kept) {
    // A kept controller is replaced only by a real one, so a second removal in a row does not
    // overwrite it with null.
    if (auto controller = model.GetAnimationController()) kept = std::move(controller);
    model.SetAnimationController(std::shared_ptr<engine::AnimationController>());
  };
  remove(*f_bodyModel, f_bodyAnimatorController);
  if (HasHeadAnimation()) remove(*f_headModel, f_headAnimatorController);
}
void CharacterFigure::RestoreAnimationController() {
  // The kept pointers are not cleared here, so removing and restoring can be repeated.
  f_bodyModel->SetAnimationController(f_bodyAnimatorController);
  if (HasHeadAnimation()) f_headModel->SetAnimationController(f_headAnimatorController);
}

// Hooks

SceneObject* CharacterFigure::GetHookObject(HookPoint hookPoint) const {
  // The enum value is the index into HookPartsNames, for example 10 for "null_back". A negative
  // value turns into a huge index and is caught by the range check as well.
  const auto index = static_cast<size_t>(+hookPoint);
  if (index >= HookPartsNames.size()) return nullptr;
  return (IsHeadHookPoint(hookPoint) ? f_headModel : f_bodyModel)->GetGameObject(HookPartsNames[index]);
}

// Moves the whole figure under hookObject. Passing null has the effect of OffHook, and before the
// figure is ready the target is just remembered.
void CharacterFigure::Hook(SceneObject* hookObject, bool positionZero) {
  // Leaving the old hook puts the figure at the zero position under its root. Hooking to the same
  // object again skips that, so its current offset can survive when positionZero is false.
  if (hookObject != f_hookObject.get()) OffHook();
  f_hookObject = hookObject;
  SceneObject* figure = f_ready ? f_rootModel->GetGameObject() : nullptr;
  if (figure != nullptr && hookObject != nullptr)
    PutUnder(*figure, hookObject, positionZero ? Vector3() : figure->localPosition());
}

void CharacterFigure::HookOnRoot() {
  // Repeats the remembered hook, which takes effect once there is a figure object to move.
  if (f_hookObject != nullptr) Hook(f_hookObject);
}

void CharacterFigure::OffHook() {
  // f_hookObject is tested before it is cleared below: a figure that was not hooked keeps its
  // place.
  SceneObject* figure = f_ready && f_hookObject != nullptr ? f_rootModel->GetGameObject() : nullptr;
  if (figure != nullptr) PutUnder(*figure, f_rootModel->sceneObject(), {});
  f_hookObject = nullptr;
}

// Attaches another model to a hook point of this figure and records it there, in an entry made on
// first use.
void CharacterFigure::HookOnModel(HookPoint hookPoint, Model* hookModel, std::string_view hookPartsName) {
  SceneObject* object = GetHookObject(hookPoint);
  if (object == nullptr) return;
  auto info = std::ranges::find(f_hookInfos, hookPoint, &HookInfo::hookPoint);
  if (info == f_hookInfos.end()) info = f_hookInfos.insert(info, {.hookPoint = hookPoint});
  // A model already listed at this point is left as it is, even if the parts name differs this
  // time.
  if (std::ranges::find(info->hookModels, hookModel, &engine::Ref<Model>::get) != info->hookModels.end()) return;
  hookModel->Hook(object, PartAddress(hookPartsName));
  info->hookModels.emplace_back(hookModel);
}

void CharacterFigure::OffHookOnModel(HookPoint hookPoint, Model* hookModel, std::string_view hookPartsName) {
  const auto info = std::ranges::find(f_hookInfos, hookPoint, &HookInfo::hookPoint);
  if (info == f_hookInfos.end()) return;
  hookModel->Hook(nullptr, PartAddress(hookPartsName));
  // References that have become null are swept out along with the model that leaves.
  std::erase_if(info->hookModels, [=](const engine::Ref<Model>& model) { return model == nullptr || model.get() == hookModel; });
}

Vector3 CharacterFigure::GetPositionToRootModel(SceneObject* findObject) const {
  const SceneObject* figure = f_rootModel->GetGameObject();
  if (figure == nullptr || findObject == nullptr) return {};
  const SceneObject* parent = figure->parent();
  // Both positions are taken in the space of the figure's parent before subtracting. With an
  // unrotated, unscaled parent at the origin, a figure at (1, 0, 0) and an object at (1, 2, 0)
  // give (0, 2, 0).
  return (parent != nullptr ? parent->InverseTransformPoint(findObject->position()) : findObject->position()) -
         figure->localPosition();
}

void CharacterFigure::SetAnchorPoint(HookPoint hookPoint) {
  SceneObject* object = GetHookObject(hookPoint);
  // The negated offset brings the hook point to where the figure's origin was: (0, 2, 0) becomes
  // (0, -2, 0). A missing hook point resets the offset to zero.
  f_rootModel->SetPositionOffset(object != nullptr ? GetPositionToRootModel(object) * -1 : Vector3(), ROOT_PREFAB_NAME);
}

// Pedestal

const std::string& CharacterFigure::GetPedestalFileName() {
  // The first name found is kept and returned from then on. While there is none, the result is
  // empty and the next call tries again.
  if (!f_pedestalFileName.empty()) return f_pedestalFileName;
  const bool ofTeam = f_pedestalType == PedestalType::GameTeamColor || f_pedestalType == PedestalType::StandardTeamColor;
  if (ofTeam) f_pedestalFileName = PEDESTAL_GAME_PREFAB_NAME;
  else if (f_rarityInfo != nullptr) f_pedestalFileName = f_rarityInfo->pedestalFileName;
  return f_pedestalFileName;
}

void CharacterFigure::CreatePedestal() {
  f_pedestalModel->Show();
  f_pedestalModel->SetData(GetPedestalFileName());
  const bool ofRarity = f_pedestalType == PedestalType::Standard || f_pedestalType == PedestalType::GameRarityColor;
  // Team-coloured pedestals skip this block and keep the prefab's own colours and parts.
  if (ofRarity && f_rarityInfo != nullptr) {
    f_pedestalModel->SetMaterialPropertyOfColor("_Color", f_rarityInfo->pedestalMainColor, "pedestal");
    using enum EditColorType;
    SetPedestalEditColor(EditColor0, f_rarityInfo->pedestalEditColor0);
    SetPedestalEditColor(EditColor1, f_rarityInfo->pedestalEditColor1);
    SetPedestalEditColor(EditColor2, f_rarityInfo->pedestalEditColor2);
    SetPedestalEditColor(EditColor3, f_rarityInfo->pedestalEditColor3);
    // Shows the part that matches the rarity and hides the other seven.
    for (size_t i = 0; i < RariryNames.size(); ++i)
      f_pedestalModel->SetShown(static_cast<int32_t>(i) == +f_rarityInfo->rarity, RariryNames[i]);
    if (auto* scroller = f_pedestalModel->GetComponent<TextureScroller>("line");
        scroller != nullptr && !scroller->scrollInfos.empty())
      scroller->scrollInfos[0].offsetUV.y = f_rarityInfo->pedestalUVOffset;
  }
  // The sign part is hidden for characters without sign info, so that the prefab's placeholder
  // does not appear.
  const bool signShown = f_characterFigureInfo->signInfo != nullptr;
  if (signShown)
    f_pedestalModel->SetMaterialPropertyOfTexture("_MainTex", f_characterFigureInfo->GetSignTextureName(), 0, "sign");
  f_pedestalModel->SetShown(signShown, "sign");
}

}  // namespace Orvane

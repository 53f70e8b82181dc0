/*
 * Builds a 3D figure out of several models and takes it apart again for the next one. SetData
 * empties the figure and starts the load phase; the first OnUpdate of that phase requests the
 * files, and a later one, when the loader has nothing left to do for this owner, runs Assemble.
 * Pose, colour and light set in between are kept in fields and applied by Assemble. Body, head and
 * pedestal hang on hooks of the root model, and the head follows the body's head bone through a
 * position synchronizer.
 */
#include "figures/CharacterFigure.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/Animator.h"
#include "engine/Material.h"
#include "engine/Renderers.h"
#include "figures/TransformSynchronizer.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/ObjectHelpers.h"
#include "graphics/Sprite.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector3;

namespace {
constexpr const char* TRAIL_PREFAB_NAME = "SpritePrefabs/Effects/Trails/effect_trail_player_0";
constexpr const char* HEAD_BONE = "Head";
/// The trunk of what is worn hangs on its hook.
constexpr std::array<std::string_view, 2> BONES_NOT_FOLLOWED{"Spine", "Spine1"};
/// Where an accessory sits; 14 to 19 are free.
constexpr std::array<std::string_view, 21> BodyPartsBoneNames{
    "Head", "Neck", "Spine", "Spine1", "L_UpperArm", "L_ForeArm", "L_Hand", "R_UpperArm", "R_ForeArm", "R_Hand", "L_Calf",
    "L_Foot", "R_Calf", "R_Foot", "", "", "", "", "", "", "null_ball"};
constexpr std::array SHADOW_SIZES{28.0f, 29.0f, 30.0f, 30.0f};
}  // namespace

CharacterFigure::~CharacterFigure() = default;

CharacterFigureInfo* CharacterFigure::FindFigureInfo(int32_t ID) { return Data::GetCharacterFigureInfo(ID); }

void CharacterFigure::OnAwake() {
  SetName("CharacterFigure");
  const auto addModel = [this] {
    Model* model = graphic()->AddModel(this);
    model->Hide();
    return model;
  };
  f_rootModel = addModel();
  f_rootModel->SetRenderQualityChangedCallback(
      [this](Model* model, Define::RenderQuality renderQuality) { OnRenderQualityChanged(model, renderQuality); });
  f_headModel = addModel();
  f_bodyModel = addModel();
  f_pedestalModel = addModel();
  f_trailSprite = graphic()->AddSprite(this);
  f_trailSprite->Hide();
  for (engine::Ref<Model>& accessory : f_accessoriesModels) accessory = addModel();
  // Has to come last, since it goes through all models and the trail, which must exist by then.
  SetRenderLayer(Define::RENDER_LAYER_CHARACTER);
}

void CharacterFigure::OnDestroy() {
  f_accessoryShaderParamInfos.clear();
  f_character = nullptr;
  f_characterEntity = nullptr;
  f_bodyAnimatorController = f_headAnimatorController = nullptr;
}

void CharacterFigure::SetCharacter(Character* character) { f_character = character; }
Character* CharacterFigure::GetCharacter() const { return f_character; }

// Root and pedestal are not among them. Body and head take places 0 and 1, so the accessories are
// copied from place 2 on, unused slots included.
std::array<Model*, 2 + Define::MOUNTING_ACCESSORIES_NUM> CharacterFigure::ShownModels() const {
  std::array<Model*, 2 + Define::MOUNTING_ACCESSORIES_NUM> models{f_bodyModel, f_headModel};
  std::ranges::copy(f_accessoriesModels, models.begin() + 2);
  return models;
}

// Set-up

void CharacterFigure::SetData(CharacterFigureInfo* figureInfo, CallbackMethodLoadEnded callbackMethodLoadEnded) {
  f_onLoadEnded = std::move(callbackMethodLoadEnded);
  if (figureInfo == f_characterFigureInfo) return;
  // Clear puts the pedestal type back to Standard, which is why the longer overloads set theirs
  // only after this method has returned.
  Clear();
  f_characterFigureInfo = figureInfo;
  f_characterUniformInfo = figureInfo != nullptr ? figureInfo->characterUniformInfo : nullptr;
  f_loading = figureInfo != nullptr;
  SetPhase(f_loading ? PHASE_LOAD : PHASE_IDLE, true);
  if (figureInfo == nullptr) return;
  // The record decides about the captain's mark first, so a SetCaptain meant to override it has to
  // follow SetData.
  f_captain = figureInfo->shownCaptainMark;
  f_ready = false;
}

void CharacterFigure::SetData(CharacterFigureInfo* figureInfo, PoseCategory poseCategory, int32_t poseNo,
                              PedestalType pedestalType, CallbackMethodLoadEnded callbackMethodLoadEnded) {
  SetData(figureInfo, std::move(callbackMethodLoadEnded));
  if (f_characterFigureInfo == nullptr) return;
  f_pedestalType = pedestalType;
  SetPose(poseCategory, poseNo);
}

void CharacterFigure::SetData(CharacterFigureInfo* figureInfo, PoseTypeInGame poseType, PedestalType pedestalType,
                              CallbackMethodLoadEnded callbackMethodLoadEnded) {
  SetData(figureInfo, std::move(callbackMethodLoadEnded));
  if (f_characterFigureInfo == nullptr) return;
  f_pedestalType = pedestalType;
  SetPose(poseType);
}

void CharacterFigure::SetDataLike(const CharacterFigure& source, PoseCategory poseCategory, int32_t poseNo) {
  // Must come first: with a new record it empties the figure and takes the captain's mark from
  // that record, and the setters below then replace it. Kit and rarity still count, because
  // RequestFiles reads them only on the next tick.
  SetData(source.GetID(), poseCategory, poseNo, source.GetPedestalType());
  SetCaptain(source.IsCaptain());
  SetTeam(source.GetTeam());
  SetTeamColor(source.GetTeamColor());
  SetRarity(source.GetRarity());
  SetKit(source.f_kit);
  SetAttribute(source.GetAttribute());
  SetShaderParamGroup(ShaderParamGroup::Game);
}

// Leaves kit, rarity, colours and light values alone, so they carry over to the next record. The
// pedestal type and the hook infos belong to the old one and go.
void CharacterFigure::Clear() {
  RemoveAnimationController();
  f_accessoryShaderParamInfos.clear();
  const auto clear = [](Model& model) {
    model.Hook(nullptr);
    model.SetData({});
    model.Hide();
  };
  // Accessories can be hooked to bones of the body, so they are unhooked before the body loses its
  // data.
  for (Model* accessory : f_accessoriesModels) clear(*accessory);
  f_accessorySynchronizers = {};
  f_trailSprite->SetData({});
  f_trailSprite->Hide();
  for (Model* model : {f_pedestalModel.get(), f_bodyModel.get(), f_headModel.get()}) clear(*model);
  f_rootModel->SetData({});
  f_rootModel->Hide();
  f_hookInfos.clear();
  f_pedestalType = PedestalType::Standard;
  f_pedestalFileName.clear();
  // Uses the same owner that RequestFiles gave to the loader, and waits until the models have let
  // go of their data.
  resourceLoader()->RemoveTaskOwned(this);
  resource()->UnloadTaskOwned(this);
}

// Loading

void CharacterFigure::OnUpdate() {
  if (GetPhase() != PHASE_LOAD) return;
  // A phase time of 0 marks the first tick after SetData. The return keeps IsLoading from being
  // asked in the same tick that makes the requests.
  if (GetPhaseTime() == 0) return RequestFiles();
  if (!resourceLoader()->IsLoading(this)) Assemble();
}

// RequestFiles and PutOnAccessories both ask this, so a model is set only if its file was
// requested, as long as the pedestal type stays the same in between. Needs a record.
bool CharacterFigure::IsAccessoryUsed(size_t slot) const {
  const AccessoriesInfo* accessory = f_characterFigureInfo->accessoriesInfos[slot];
  return accessory != nullptr && !accessory->fileName.empty() &&
         (!accessory->hiddenInGame || IsPedestalTypeStandard(f_pedestalType));
}

bool CharacterFigure::IsNumberShown() const {
  return f_characterUniformInfo != nullptr && f_characterUniformInfo->shownUniformNumber &&
         f_characterFigureInfo->uniformNumber > 0;
}

const std::string& CharacterFigure::GetUniformTextureName(Define::TextureType type) const {
  return type == Define::TextureType::Main && !f_kit.empty() ? f_kit : f_characterFigureInfo->GetUniformTextureName(type);
}

// Reads kit, rarity, pedestal type and load priority now, so a later change comes too late for
// this load. Each request names this figure as the owner, which OnUpdate and Clear rely on.
void CharacterFigure::RequestFiles() {
  CharacterFigureInfo& figure = *f_characterFigureInfo;
  ResourceLoader& loader = *resourceLoader();
  if (Playing().game != nullptr) loader.LoadRsPrefab(TRAIL_PREFAB_NAME, this, f_loadPriority);
  loader.LoadRsPrefab({ROOT_PREFAB_NAME, figure.GetBodyModelName(), figure.GetHeadModelName()}, this, f_loadPriority);
  loader.LoadRsAnimationController({figure.GetBodyPoseAnimationControllerName(), figure.GetHeadPoseAnimationControllerName()},
                                   this, f_loadPriority);
  using enum Define::TextureType;
  for (const Define::TextureType type : {Main, Mask, Normal, Specular})
    loader.LoadRsTexture(GetUniformTextureName(type), this, f_loadPriority);
  loader.LoadRsTexture(figure.GetUniformNumberTextureName(), this, f_loadPriority);
  for (size_t slot = 0; slot < f_accessoriesModels.size(); ++slot)
    if (IsAccessoryUsed(slot))
      loader.LoadRsPrefab(figure.GetAccessoryModelName(static_cast<int32_t>(slot)), this, f_loadPriority);
  f_rarityInfo = Data::GetRarityInfo(f_rarity);
  if (f_rarityInfo != nullptr) loader.LoadRsPrefab(GetPedestalFileName(), this, f_loadPriority);
  loader.LoadRsTexture(figure.GetSignTextureName(), this, f_loadPriority);
}

// The order matters: parts are built and shown before their shaders are chosen, accessories are
// put on before the light is set, and the callback comes last.
void CharacterFigure::Assemble() {
  CharacterFigureInfo& figure = *f_characterFigureInfo;
  const Define::RenderQuality renderQuality = Work().localSaveData->config.renderQuality;
  const auto build = [&](Model& model, std::string_view fileName) {
    model.Show();
    model.SetData(fileName);
  };
  // Has to be dropped before the setters below, because UpdateColor and the UpdateMaterialProperty
  // methods return at once while it is true.
  f_loading = false;
  f_ready = true;
  if (Playing().game != nullptr) {
    f_trailSprite->SetData(TRAIL_PREFAB_NAME);
    f_trailSprite->SetName("CharacterTrail");
    f_trailSprite->SetShown(f_shownTrailSprite);
  }
  build(*f_rootModel, ROOT_PREFAB_NAME);
  f_rootModel->SetName("CharacterFigure");
  // The size of the last pitch means nothing elsewhere.
  const float medalScale = Playing().game != nullptr ? Match().rules.medalScale : 1;
  f_rootModel->SetScale({medalScale, medalScale, medalScale});

  build(*f_bodyModel, figure.GetBodyModelName());
  OnRenderQualityChanged(f_bodyModel, renderQuality);
  DressBody();
  build(*f_headModel, figure.GetHeadModelName());
  OnRenderQualityChanged(f_headModel, renderQuality);
  if (HasHeadAnimation()) {
    f_headModel->SetAnimationController(figure.GetHeadPoseAnimationControllerName());
    f_headAnimatorController = f_headModel->GetAnimationController();
  }
  FollowHead(f_bodyModel->GetGameObject(HEAD_BONE));
  PutOnAccessories();
  // The size is an index: 1 gives 29. One past the end leaves f_shadowSize as it was, and a
  // negative one becomes a huge size_t and fails the same test.
  if (const auto size = static_cast<size_t>(+figure.sizeType); size < SHADOW_SIZES.size()) f_shadowSize = SHADOW_SIZES[size];
  CreatePedestal();

  f_figureHookPosition = f_rootModel->GetPosition(FIGURE_HOOK_PREFAB_NAME);
  SceneObject* figureHook = f_rootModel->GetGameObject(FIGURE_HOOK_PREFAB_NAME);
  f_headModel->Hook(figureHook);
  f_bodyModel->Hook(figureHook);
  f_pedestalModel->Hook(f_rootModel->GetGameObject(PEDESTAL_HOOK_PREFAB_NAME));
  // A figure one and a half times as wide as the default gets 1.5, which stretches the pedestal
  // along x and z but not in height.
  const float width = figure.sizeInfo != nullptr ? static_cast<float>(figure.sizeInfo->width) / Define::MEDAL_WIDTH_DEFAULT : 1;
  f_pedestalModel->SetScale({width, 1, width});

  f_bodyModel->SetAnimationController(figure.GetBodyPoseAnimationControllerName());
  f_bodyModel->SetAnimationCullingMode(Model::AnimatorCullingMode::AlwaysAnimate);
  f_bodyAnimatorController = f_bodyModel->GetAnimationController();
  using enum EditColorType;
  SetBodyEditColor(EditColor0, figure.bodyEditColor0);
  SetBodyEditColor(EditColor1, figure.bodyEditColor1);
  SetBodyEditColor(EditColor2, figure.bodyEditColor2);
  SetBodyEditColor(EditColor3, figure.bodyEditColor3);

  SetPose(f_poseCategory, f_poseNo);
  UpdateColor();
  SetCaptain(f_captain);
  SetShadowIntensity(f_shadowIntensity);
  SetAmbientIntensity(f_ambientIntensity);
  SetAmbientIntensityOfPedestal(f_pedestalAmbientIntensity);
  SetSpecularIntensity(f_specularIntensity);
  ResetRimLightParam();
  EnableColorFilter();
  // Comes before the pedestal can be hidden, because OnRenderQualityChanged passes over inactive
  // renderers.
  OnRenderQualityChanged(f_pedestalModel, renderQuality);
  f_shownPedestal ? ShowPedestal() : HidePedestal();
  if (const SceneObject* head = f_bodyModel->GetGameObject(HEAD_BONE)) f_headHeight = head->position().y;
  HookOnRoot();
  // Repeats the caller's last wish, since Show or Hide may have been called before there was
  // anything to show.
  f_shown ? Show() : Hide();
  SetPhase(PHASE_IDLE);
  // Emptied before it is called, so it runs once and may set a new callback or start another load
  // from inside. The phase is already idle by then, so a load started there is not overwritten.
  std::exchange(f_onLoadEnded, {})(this);
}

void CharacterFigure::DressBody() {
  CharacterFigureInfo& figure = *f_characterFigureInfo;
  const auto dress = [&](const char* part) {
    using enum Define::TextureType;
    // Mask serves two properties, _MaskTex and _EditMaskTex. A kit changes only _MainTex, through
    // GetUniformTextureName.
    for (const auto& [property, type] : {std::pair{"_MainTex", Main}, {"_NormalTex", Normal}, {"_MaskTex", Mask}, {"_EditMaskTex", Mask},
                                         {"_SpecularTex", Specular}})
      f_bodyModel->SetMaterialPropertyOfTexture(property, GetUniformTextureName(type), "body_00", part);
  };
  dress("body");
  if (f_characterUniformInfo != nullptr && f_characterUniformInfo->canCaptainMarkShown) dress("mark");
  f_bodyModel->SetMaterialPropertyOfTexture("_MainTex", figure.GetUniformNumberTextureName(), "num_00", "body");
  // Scales are stored as whole thousandths: 1050 becomes 1.05.
  const auto thousandth = [](int32_t value) { return static_cast<float>(value) / 1000; };
  f_bodyModel->SetScale({thousandth(figure.modelScaleX), thousandth(figure.modelScaleY), thousandth(figure.modelScaleZ)},
                        "joint_set");
}

void CharacterFigure::PutOnAccessories() {
  for (size_t slot = 0; slot < f_accessoriesModels.size(); ++slot) {
    Model& model = *f_accessoriesModels[slot];
    if (!IsAccessoryUsed(slot)) {
      model.Hide();
      continue;
    }
    model.SetData(f_characterFigureInfo->GetAccessoryModelName(static_cast<int32_t>(slot)));
    const AccessoriesInfo& accessory = *f_characterFigureInfo->accessoriesInfos[slot];
    const auto bone = static_cast<size_t>(+accessory.bodyPartsType);
    // With None the hook point decides. Otherwise the type is an index into the bone names: 6
    // gives L_Hand, while 14 has an empty name and 21 lies outside, so both give no hook and the
    // model is not shown here.
    SceneObject* hook = accessory.bodyPartsType == Define::BodyPartsType::None ? GetHookObject(accessory.hookPoint)
                        : bone < BodyPartsBoneNames.size() && !BodyPartsBoneNames[bone].empty()
                            ? f_bodyModel->GetGameObject(BodyPartsBoneNames[bone])
                            : nullptr;
    if (SceneObject* object = model.GetGameObject(); object != nullptr && hook != nullptr) {
      auto* synchronizer = object->AddComponent<TransformSynchronizer>();
      synchronizer->AddSynchroObjectInChildren();
      // Each child gets the body's object of the same name as its source, so the piece moves with
      // the body. Spine and Spine1 get none.
      for (int32_t i = 0; i < synchronizer->GetNumOfSynchroObjects(); ++i) {
        const std::string& name = synchronizer->GetSynchroObjectName(i);
        if (std::ranges::find(BONES_NOT_FOLLOWED, name) == BONES_NOT_FOLLOWED.end())
          synchronizer->SetSourceObject(i, f_bodyModel->GetGameObject(name));
      }
      synchronizer->RemoveEmpty();
      model.Hook(hook);
      model.Show();
      f_accessorySynchronizers[slot] = synchronizer;
    }
    for (const Model::MaterialInfo& info : model.GetMaterialInfoList()) {
      const engine::Material& material = *info.material;
      // Materials without a rim colour are not recorded. For the others the values are read now,
      // before SetSpecularIntensity and ResetRimLightParam write over them and then restore them
      // from this list.
      if (!material.HasProperty("_RimColor")) continue;
      f_accessoryShaderParamInfos.push_back(
          {.material = info.material, .rimColor = Color(material.GetColor("_RimColor")), .rimSize = material.GetFloat("_RimSize"),
           .rimIntensity = material.GetFloat("_RimIntensity"), .rimSoftness = material.GetFloat("_RimSoftness"),
           .specularIntensity = material.GetFloat("_SpecularIntensity")});
    }
  }
}

// Visibility

void CharacterFigure::Show() {
  f_shown = true;
  f_rootModel->Show(ROOT_PREFAB_NAME);
  ShowBody();
  SetPose(f_poseCategory, f_poseNo);
}
void CharacterFigure::Hide() {
  f_shown = false;
  HideBody();
  f_rootModel->Hide(ROOT_PREFAB_NAME);
}
void CharacterFigure::ShowBody() {
  if (f_bodyModel->IsShown()) return;
  f_bodyModel->Show();
  FollowHead(f_bodyModel->GetGameObject(HEAD_BONE));
}
void CharacterFigure::HideBody() {
  if (!f_bodyModel->IsShown()) return;
  f_bodyModel->Hide();
  // With the body hidden the head can't go by its bone, so it takes the root's figure hook until
  // ShowBody leads it back.
  FollowHead(f_rootModel->GetGameObject(FIGURE_HOOK_PREFAB_NAME));
}

void CharacterFigure::FollowHead(SceneObject* target) {
  // Added once and kept, since it sits on the head model's own scene object; later calls change
  // only the target. Rotation is copied as well as position.
  if (f_headPositionSynchronizer == nullptr) {
    f_headPositionSynchronizer = f_headModel->sceneObject()->AddComponent<PositionSynchronizer>();
    f_headPositionSynchronizer->synchronizedRotation = true;
  }
  f_headPositionSynchronizer->targetObject = target;
}

void CharacterFigure::ShowTrailSprite() {
  // Remembered because Assemble sets the trail's data later and then shows or hides it by this
  // flag.
  f_shownTrailSprite = true;
  f_trailSprite->Show();
}
void CharacterFigure::HideTrailSprite() {
  f_shownTrailSprite = false;
  f_trailSprite->Hide();
}

void CharacterFigure::SetPosition(const Vector3& position) {
  f_trailSprite->SetPosition(position);
  BaseFigure::SetPosition(position);
}

void CharacterFigure::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  for (Model* model : {f_rootModel.get(), f_pedestalModel.get()}) model->SetRenderLayer(renderLayer);
  for (Model* model : ShownModels()) model->SetRenderLayer(renderLayer);
  f_trailSprite->SetRenderLayer(renderLayer);
}

}  // namespace Orvane

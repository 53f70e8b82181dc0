#pragma once

#include "engine/Delegate.h"
#include "engine/EnumArray.h"
#include "figures/BaseFigure.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "masterdata/Figures.h"

#include <array>
#include <memory>
#include <optional>

namespace Orvane {

class Character;
class CharacterEntity;
class PositionSynchronizer;
class Sprite;
class TransformSynchronizer;
struct RarityInfo;

/// A character in 3D: body, head, uniform with its number, what it wears, and the pedestal. It loads what its record
/// names, puts it together in one tick, and is ready then. What is set earlier is kept until it stands.
class CharacterFigure final : public BaseFigure {
 public:
  using CallbackMethodLoadEnded = engine::Delegate<void(CharacterFigure*)>;
  using HookPoint = FigureHookPoint;

  enum class PoseCategory : int32_t {
    Default = 0, Game = 10, SpecialCommon = 50, SpecialKeeper = 60, SpecialKick = 70, SpecialRun = 80
  };
  /// Each character has a pose of its own for these.
  enum class PoseTypeInGame : int32_t { IdleFP, BeforeShoot, AfterShoot, Run, IdleGK, Catch, Punching, Num };
  /// Chosen by rarity, its colours kept or taken from the figure; or a plain one in the colour of the team. What a character
  /// takes off for a match is missing on the two of the match.
  enum class PedestalType : int32_t { Standard, GameTeamColor, GameRarityColor, StandardTeamColor };
  enum class EditColorType : int32_t { EditColor0, EditColor1, EditColor2, EditColor3 };
  /// How it is lit in menus and on the pitch.
  enum class ShaderParamGroup : int32_t { Default, Game };

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1;
  static constexpr const char* ROOT_PREFAB_NAME = "ModelPrefabs/Players/Commons/root_player";
  static constexpr float RIM_INTENSITY_DEFAULT = 0.5f, RIM_SIZE_DEFAULT = 0.45f, RIM_SOFTNESS_DEFAULT = 0.4f;

  /// What is left out stays as it is.
  struct RimLight {
    std::optional<Color> color;
    std::optional<float> size, intensity, softness;
  };
  struct ColorFilterInfo {
    bool enabled = false;
    float hue = 0, satutarion = 1, brightness = 1, contrastLevel = 1.25f, contrastMidPoint = 0.9f;
  };

  ~CharacterFigure() override;

  // Set-up. The same record again changes only the callback; none empties the figure. Rarity, kit and load priority may be
  // given until the next tick.
  void SetData(CharacterFigureInfo* figureInfo, CallbackMethodLoadEnded callbackMethodLoadEnded = {});
  void SetData(CharacterFigureInfo* figureInfo, PoseCategory poseCategory, int32_t poseNo,
               PedestalType pedestalType = PedestalType::Standard, CallbackMethodLoadEnded callbackMethodLoadEnded = {});
  void SetData(CharacterFigureInfo* figureInfo, PoseTypeInGame poseType, PedestalType pedestalType = PedestalType::Standard,
               CallbackMethodLoadEnded callbackMethodLoadEnded = {});
  /// Shows the same character, dressed as that one is.
  void SetDataLike(const CharacterFigure& source, PoseCategory poseCategory, int32_t poseNo);
  /// Finds the record by its ID.
  template <class... Args>
  void SetData(int32_t ID, Args&&... args) {
    SetData(FindFigureInfo(ID), std::forward<Args>(args)...);
  }
  void SetLoadPriority(int32_t loadPriority) { f_loadPriority = loadPriority; }
  void SetCallbackMethodLoadEnded(CallbackMethodLoadEnded onLoadEnded) { f_onLoadEnded = std::move(onLoadEnded); }
  void SetRarity(Define::Rarity rarity) { f_rarity = rarity; }
  Define::Rarity GetRarity() const { return f_rarity; }
  /// The texture of the shirt that its team wears; without one it keeps its own.
  void SetKit(std::string textureName) { f_kit = std::move(textureName); }
  bool IsLoading() const { return f_loading; }
  bool IsReady() const { return f_ready; }

  /// -1 without a record.
  int32_t GetID() const { return f_characterFigureInfo != nullptr ? f_characterFigureInfo->ID : -1; }
  CharacterFigureInfo* GetCharacterFigureInfo() const { return f_characterFigureInfo; }
  Model* GetBodyModel() const { return f_bodyModel; }
  Model* GetHeadModel() const { return f_headModel; }
  /// How high the head's bone was above the ground when the figure was put together.
  float GetHeadHeight() const { return f_headHeight; }
  float GetShadowSize() const { return f_shadowSize; }

  // Kept for whoever owns it; clips choose their actors by these.
  void SetCharacter(Character* character);
  Character* GetCharacter() const;
  void SetCharacterEntity(std::shared_ptr<CharacterEntity> characterEntity) { f_characterEntity = std::move(characterEntity); }
  const std::shared_ptr<CharacterEntity>& GetCharacterEntity() const { return f_characterEntity; }
  void SetFieldPosition(Define::FieldPosition fieldPosition) { f_fieldPosition = fieldPosition; }
  Define::FieldPosition GetFieldPosition() const { return f_fieldPosition; }
  void SetTeam(GameTeam team) { f_team = team; }
  GameTeam GetTeam() const { return f_team; }
  void SetAttribute(Define::Attribute attribute) { f_attribute = attribute; }
  Define::Attribute GetAttribute() const { return f_attribute; }

  // Whether it is seen
  void Show();
  void Hide();
  /// Whether there is a figure at all: `Show` and `Hide` do not change it.
  bool IsShown() const { return f_rootModel->IsShown(); }
  void ShowBody();
  /// The head alone then stands where the figure does.
  void HideBody();
  void ShowTrailSprite();
  void HideTrailSprite();
  void SetRenderLayer(int32_t renderLayer);
  int32_t GetRenderLayer() const { return f_renderLayer; }
  using BaseFigure::SetPosition;
  void SetPosition(const Vector3& position) override;

  // Colours
  void SetColor(const Color& color);
  void ResetColor() { SetColor(Color::white()); }
  /// Shows on the pedestals that take it.
  void SetTeamColor(const Color& teamColor);
  const Color& GetTeamColor() const { return f_teamColor; }
  void UpdateColor();
  /// Colours the present uniform and pedestal only; the next record brings its own.
  void SetBodyEditColor(EditColorType editColorType, const Color& color);
  void SetPedestalEditColor(EditColorType editColorType, const Color& color);
  void SetCaptain(bool captain);
  bool IsCaptain() const { return f_captain; }

  // Light
  void SetShaderParamGroup(ShaderParamGroup shaderParamGroup);
  void SetShadowIntensity(float intensity);
  float GetShadowIntensity() const { return f_shadowIntensity; }
  void SetShadowColor(const Color& color);
  const Color& GetShadowColor() const { return f_shadowColor; }
  void EnableShadowModule() { SetShadowModule(true); }
  void DisableShadowModule() { SetShadowModule(false); }
  bool IsEnableShadowModule() const { return f_enabledShadowModule; }
  void SetAmbientIntensity(float intensity);
  void SetAmbientIntensityOfPedestal(float intensity);
  void SetSpecularIntensity(float intensity);
  /// Seen from the next `ResetRimLightParam` on.
  void SetRimLightColor(const Color& color) { f_rimLightColor = color; }
  void SetRimLightParam(const RimLight& rimLight);
  void ResetRimLightParam();
  void EnableColorFilter();
  void DisableColorFilter();
  bool IsEnableColorFilter() const { return f_colorFilterInfo.enabled; }
  const ColorFilterInfo& GetColorFilter() const { return f_colorFilterInfo; }
  void SetColorFilterHue(float hue);
  void SetColorFilterSaturation(float satutarion);
  void SetColorFilterBrightness(float brightness);
  void SetColorFilterContrastLevel(float contrastLevel);
  void SetColorFilterContrastMidPoint(float contrastMidPoint);

  // Any property of the materials. Nothing is written or read while it loads; 0 counts as no answer.
  void UpdateMaterialPropertyOfFloat(std::string_view propertyName, float value);
  void UpdateMaterialPropertyOfColor(std::string_view propertyName, const Color& color);
  void UpdatePedestalMaterialPropertyOfFloat(std::string_view propertyName, float value);
  float GetMaterialPropertyOfFloat(std::string_view propertyName) const;
  float GetPedestalMaterialPropertyOfFloat(std::string_view propertyName) const;

  // Poses
  void SetPose(PoseCategory poseCategory, int32_t poseNo);
  /// Needs a record.
  void SetPose(PoseTypeInGame poseType);
  PoseCategory GetPoseCategory() const { return f_poseCategory; }
  int32_t GetPoseNo() const { return f_poseNo; }
  /// While another animation leads the figure.
  void RemoveAnimationController();
  void RestoreAnimationController();

  // What hangs on it, and on what it hangs
  static bool IsHeadHookPoint(HookPoint hookPoint) { return hookPoint >= HookPoint::Top && hookPoint <= HookPoint::Neck; }
  engine::SceneObject* GetHookObject(HookPoint hookPoint) const;
  /// Puts the whole figure under an object, now or as soon as it stands; `positionZero` off keeps its local place.
  void Hook(engine::SceneObject* hookObject, bool positionZero = true);
  void OffHook();
  void HookOnModel(HookPoint hookPoint, Model* hookModel, std::string_view hookPartsName);
  void OffHookOnModel(HookPoint hookPoint, Model* hookModel, std::string_view hookPartsName);
  Vector3 GetPositionToRootModel(engine::SceneObject* findObject) const;
  /// The figure turns and scales about that point; `None` is its foot again.
  void SetAnchorPoint(HookPoint hookPoint);

  PedestalType GetPedestalType() const { return f_pedestalType; }
  static bool IsPedestalTypeStandard(PedestalType type) {
    return type == PedestalType::Standard || type == PedestalType::StandardTeamColor;
  }
  const std::string& GetPedestalFileName();

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  /// A material of something worn: it keeps the light that it was made with.
  struct ShaderParamInfo {
    std::shared_ptr<engine::Material> material;
    Color rimColor;
    float rimSize = 0, rimIntensity = 0, rimSoftness = 0, specularIntensity = 0;
  };
  struct HookInfo {
    HookPoint hookPoint = HookPoint::None;
    std::vector<engine::Ref<Model>> hookModels;
  };

  static CharacterFigureInfo* FindFigureInfo(int32_t ID);
  void Clear();
  void RequestFiles();
  void Assemble();
  void DressBody();
  void PutOnAccessories();
  void CreatePedestal();
  void HookOnRoot();
  bool IsAccessoryUsed(size_t slot) const;
  bool IsNumberShown() const;
  const std::string& GetUniformTextureName(Define::TextureType type) const;
  bool HasHeadAnimation() const { return f_characterFigureInfo != nullptr && f_characterFigureInfo->existsHeadAnimation; }
  void OnRenderQualityChanged(Model* model, Define::RenderQuality renderQuality) const;
  void FollowHead(engine::SceneObject* target);
  void SetShadowModule(bool enabled);
  float ShownSpecularIntensity(Define::RenderQuality renderQuality) const;
  void SetFilter(float& value, float newValue, std::string_view propertyName);
  /// Body, head, and all slots of what it wears.
  std::array<Model*, 2 + Define::MOUNTING_ACCESSORIES_NUM> ShownModels() const;

  CharacterFigureInfo* f_characterFigureInfo = nullptr;
  const CharacterUniformInfo* f_characterUniformInfo = nullptr;
  const RarityInfo* f_rarityInfo = nullptr;
  engine::Ref<Model> f_headModel, f_bodyModel;
  std::array<engine::Ref<Model>, Define::MOUNTING_ACCESSORIES_NUM> f_accessoriesModels;
  std::array<engine::Ref<TransformSynchronizer>, Define::MOUNTING_ACCESSORIES_NUM> f_accessorySynchronizers;
  std::vector<ShaderParamInfo> f_accessoryShaderParamInfos;
  engine::Ref<Sprite> f_trailSprite;
  engine::Ref<PositionSynchronizer> f_headPositionSynchronizer;
  std::shared_ptr<engine::AnimationController> f_bodyAnimatorController, f_headAnimatorController;
  std::vector<HookInfo> f_hookInfos;
  engine::Ref<engine::SceneObject> f_hookObject;
  CallbackMethodLoadEnded f_onLoadEnded;

  bool f_loading = false, f_ready = false, f_shown = true, f_shownTrailSprite = false;
  int32_t f_loadPriority = 10, f_renderLayer = 11;
  float f_headHeight = 0, f_shadowSize = 30;
  PoseCategory f_poseCategory = PoseCategory::Default;
  int32_t f_poseNo = 0;
  PedestalType f_pedestalType = PedestalType::Standard;
  std::string f_pedestalFileName;

  Color f_color = Color::white(), f_teamColor = Color::white();
  Color f_rimLightColor{100, 100, 100}, f_shadowColor{50, 50, 50};
  float f_specularIntensity = 0.4f, f_shadowIntensity = 1, f_ambientIntensity = 0, f_pedestalAmbientIntensity = 0;
  bool f_captain = false, f_enabledShadowModule = false;
  std::string f_kit;
  ColorFilterInfo f_colorFilterInfo;

  engine::Ref<Character> f_character;
  std::shared_ptr<CharacterEntity> f_characterEntity;
  Define::FieldPosition f_fieldPosition = Define::FieldPosition::None;
  GameTeam f_team = GameTeam::Left;
  Define::Rarity f_rarity = Define::Rarity::E;
  Define::Attribute f_attribute = Define::Attribute::None;
};

}  // namespace Orvane

#pragma once

#include "engine/Shader.h"
#include "graphics/AnimatedParts.h"
#include "graphics/GraphicObject.h"
#include "graphics/ParticleParts.h"

#include <functional>

namespace engine {
enum class AnimatorCulling : int32_t;
}

namespace Orvane {

class DecalRenderer;

/// A part of a model, with what draws it.
struct ModelPartsInfo : GraphicPartsInfo {
  int32_t defaultLayer = 0;
  /// Its own copies, one for each slot of its renderer.
  std::vector<std::shared_ptr<engine::Material>> materials;
  engine::Ref<DecalRenderer> decalRenderer;
};

/// Means one material of a part: the one in a slot, or the first whose name contains a text.
struct MaterialKey {
  MaterialKey(int32_t index = 0) : index(index) {}
  MaterialKey(std::string_view name) : named(true), name(name) {}
  MaterialKey(const char* name) : MaterialKey(std::string_view(name)) {}
  MaterialKey(const std::string& name) : MaterialKey(std::string_view(name)) {}

  bool named = false;
  int32_t index = 0;
  std::string_view name;
};

/// Something built of meshes: the pitch, a goal, the ball, a figure. Its parts are placed, moved, tinted and animated by
/// name. Their moves count frames, not time. A loaded file is set up by `SetData`, which every later one replaces.
class Model final : public GraphicObject, public AnimatedParts, public ParticleParts {
 public:
  DECLARE_CLASS()
  Model();

  using AnimatorCullingMode = engine::AnimatorCulling;
  using ProcessCallback = std::function<void(Model* model, Define::RenderQuality renderQuality)>;
  struct MaterialInfo {
    std::shared_ptr<ModelPartsInfo> partsInfo;
    int32_t index = 0;
    std::shared_ptr<engine::Material> material;
  };

  /// The owner has loaded the file. The same name changes nothing, an empty one takes the model away.
  void SetData(std::string_view fileName);

  const PartsList& GetPartsList(const PartAddress& address = {}) const override;
  const AnimatorList& GetAnimatorList(const PartAddress& address = {}) const override;

  /// What the animators still do while no camera sees the model.
  void SetAnimationCullingMode(AnimatorCullingMode cullingMode, const PartAddress& address = {});

  // Places
  void SetRotationByAxis(float angle, const Vector3& axis, const PartAddress& address = {});
  using GraphicObject::LookAtPosition;
  using GraphicObject::LookAtGraphicObject;
  /// An empty address turns the whole model.
  void LookAtPosition(const Vector3& target, const Vector3& worldUp, const PartAddress& address);
  void LookAtGraphicObject(TransformableObject* target, const Vector3& worldUp, const PartAddress& address);

  // Colours. An empty address means the whole model, whose colour is multiplied into those of its parts.
  using GraphicObject::SetColor;
  using GraphicObject::GetColor;
  using GraphicObject::SetAlpha;
  using GraphicObject::GetAlpha;
  void SetColor(const Color& color, const PartAddress& address) override;
  Color GetColor(const PartAddress& address) const { return address.all() ? f_color : GraphicObject::GetColor(address); }
  void SetAlpha(float alpha, const PartAddress& address) override;
  float GetAlpha(const PartAddress& address) const { return address.all() ? f_color.a() : GraphicObject::GetAlpha(address); }
  void CalculationColor(Part& part) override;
  void ReflectColorToObject(const Color& color, Part& part) override;

  // Materials. Each part has its own copies.
  std::shared_ptr<engine::Material> GetMaterial(const MaterialKey& key, const PartAddress& address = {}) const;
  /// So that a plain 0 is a slot and no null part.
  std::shared_ptr<engine::Material> GetMaterial(int32_t materialIndex, const PartAddress& address = {}) const {
    return GetMaterial(MaterialKey(materialIndex), address);
  }
  std::shared_ptr<engine::Material> GetMaterial(Part& part) const override { return Find({}, part); }
  /// How many materials the first part has that draws anything.
  int32_t GetMaterialNum(const PartAddress& address = {}) const;
  std::vector<MaterialInfo> GetMaterialInfoList(const PartAddress& address = {}) const;
  /// The material in the slot takes over all properties.
  void SetMaterial(std::string_view materialName, int32_t materialIndex, const PartAddress& address = {});
  void SetMaterial(const std::shared_ptr<engine::Material>& material, int32_t materialIndex, const PartAddress& address = {});
  void SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) override;
  void SetShader(std::string_view shaderName, int32_t materialIndex, const PartAddress& address = {});
  /// An empty property name means the main texture.
  void SetMaterialPropertyOfTexture(std::string_view propertyName, const std::shared_ptr<engine::Texture>& texture,
                                    const MaterialKey& key, const PartAddress& address = {});
  void SetMaterialPropertyOfTexture(std::string_view propertyName, std::string_view textureName, const MaterialKey& key,
                                    const PartAddress& address = {});
  void SetMaterialPropertyOfInteger(engine::PropertyId property, int32_t value, const MaterialKey& key,
                                    const PartAddress& address = {});
  void SetMaterialPropertyOfFloat(engine::PropertyId property, float value, const MaterialKey& key,
                                  const PartAddress& address = {});
  /// The first other than 0.
  float GetMaterialPropertyOfFloat(engine::PropertyId property, const MaterialKey& key, const PartAddress& address = {}) const;
  void SetMaterialPropertyOfAlpha(std::string_view propertyName, float alpha, const MaterialKey& key,
                                  const PartAddress& address = {});
  void SetMaterialPropertyOfColor(std::string_view propertyName, const Color& color, const MaterialKey& key,
                                  const PartAddress& address = {});

  // Decals
  void SetDecalTexture(std::string_view textureName, const PartAddress& address = {});
  void SetDecalTexture(const std::shared_ptr<engine::Texture>& texture, const PartAddress& address = {});
  std::shared_ptr<engine::Texture> GetDecalTexture(const PartAddress& address = {}) const;
  void SetDecalUV(const engine::Vector2& uv, const PartAddress& address = {});
  engine::Vector2 GetDecalUV(const PartAddress& address = {}) const;
  void SetDecalScale(float scale, const PartAddress& address = {});
  float GetDecalScale(const PartAddress& address = {}) const;
  void SetDecalAlpha(float alpha, const PartAddress& address = {});
  float GetDecalAlpha(const PartAddress& address = {}) const;

  /// Shown by itself, whatever is above it.
  bool IsShown(const PartAddress& address = {}) const override;
  /// Parts go back to the layers of the file.
  void ResetRenderLayer(const PartAddress& address = {});

  /// The owner rebuilds what depends on the quality.
  void SetRenderQualityChangedCallback(ProcessCallback callback) { f_onRenderQualityChanged = std::move(callback); }
  void OnRenderQualityChanged(Define::RenderQuality renderQuality) override;

  void OnRegistered() override;
  void OnPause(bool paused) override;
  void OnRemoveInfoAll() override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 protected:
  std::shared_ptr<Part> MakePart() const override;
  void OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) override;
  PartAddress MovedParts(const PartAddress& address) const override;
  bool IsReadyToAnimate() const override { return !f_dataSetting && f_visible; }
  bool IsDataSetting() const override { return f_dataSetting; }

 private:
  static ModelPartsInfo& Of(Part& part) { return static_cast<ModelPartsInfo&>(part); }
  static const ModelPartsInfo& Of(const Part& part) { return static_cast<const ModelPartsInfo&>(part); }
  static std::shared_ptr<engine::Material> Find(const MaterialKey& key, Part& part);
  template <class F>
  void ForMaterials(const MaterialKey& key, const PartAddress& address, F f) const;
  template <class F>
  void ForDecals(const PartAddress& address, F f) const;
  void UpdateBillBoard();
  void LookAtPosition(const Vector3& target, const Vector3& worldUp, Part& part);

  PartRegistry<GraphicAnimatorInfo> f_graphicAnimatorList;
  /// Until the first frame after the file was set.
  bool f_dataSetting = false;
  ProcessCallback f_onRenderQualityChanged;
};

}  // namespace Orvane

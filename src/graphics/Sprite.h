#pragma once

#include "graphics/AnimatedParts.h"
#include "graphics/GraphicObject.h"
#include "graphics/SpriteCollection.h"

namespace Orvane {

/// Flat pictures in the world: a layout of images and trails, loaded by name, whose parts change images and play
/// animations.
class Sprite : public GraphicObject, public AnimatedParts {
 public:
  DECLARE_CLASS()
  Sprite();

  /// The names and the axes are crossed: `MirrorH` flips upside down.
  enum class FlipMode : int32_t { None, MirrorH, MirrorV, Rotate };
  using Record = GraphicRendererInfo;

  /// Builds the layout, which the owner has loaded. The same name changes nothing, an empty one takes the layout away.
  virtual void SetData(std::string_view fileName);

  /// Rebuilds the image sets of the parts from another texture. They stay as large as they were, adjusted or not.
  void SetTexture(std::string_view textureName, const PartAddress& address = {}) { SetTexture(textureName, false, address); }
  void SetTexture(const std::shared_ptr<engine::Texture>& texture, const PartAddress& address = {}) {
    SetTexture(texture, false, address);
  }
  void SetTexture(std::string_view textureName, Switch sizeAdjust, const PartAddress& address = {});
  void SetTexture(const std::shared_ptr<engine::Texture>& texture, Switch sizeAdjust, const PartAddress& address = {});
  void SetCollection(std::string_view collectionName, const PartAddress& address = {});
  void SetCollection(SpriteCollection* collection, const PartAddress& address = {});
  /// The image of that name in the part's set; none when it holds none.
  void SetImage(std::string_view imageName, const PartAddress& address = {});
  void SetImageToGameObject(std::string_view imageName, int32_t instanceID);
  void SetImageToGameObject(uint32_t imageHashCode, int32_t instanceID);

  /// Parts are drawn by their own priority plus that of the whole sprite, which an empty address means.
  virtual void SetDrawPriority(int32_t priority, const PartAddress& address = {});
  virtual int32_t GetDrawPriority(const PartAddress& address = {}) const;
  void SetFlipMode(FlipMode mode, const PartAddress& address = {});
  FlipMode GetFlipMode(const PartAddress& address = {}) const;
  void SetSize(const engine::Vector2& size, const PartAddress& address = {});
  engine::Vector2 GetSize(const PartAddress& address = {}) const;

  // Numbers for the animators, by name.
  void SetAnimationConditionsOfInteger(std::string_view name, int32_t value, const PartAddress& address = {});
  int32_t GetAnimationConditionsOfInteger(std::string_view name, const PartAddress& address = {}) const;
  void SetAnimationConditionsOfFloat(std::string_view name, float value, const PartAddress& address = {});
  float GetAnimationConditionsOfFloat(std::string_view name, const PartAddress& address = {}) const;
  void SetAnimationConditionsOfBool(std::string_view name, Switch value, const PartAddress& address = {});
  bool GetAnimationConditionsOfBool(std::string_view name, const PartAddress& address = {}) const;

  const PartRegistry<Record>::Selection& GetRendererList(const PartAddress& address) const;
  const AnimatorList& GetAnimatorList(const PartAddress& address) const override;

  using GraphicObject::SetMaterial;
  using GraphicObject::GetMaterial;
  void SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) override;
  std::shared_ptr<engine::Material> GetMaterial(Part& part) const override;
  void ReflectColorToObject(const Color& color, Part& part) override;

  void OnPause(bool paused) override;
  void OnRemoveInfoAll() override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 protected:
  bool IsReadyToAnimate() const override { return !f_dataSetting && f_visible; }
  bool IsDataSetting() const override { return f_dataSetting; }
  void OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) override;
  virtual void SetDrawPriority(int32_t priority, Record& record);

 private:
  template <class F>
  void ForRenderers(const PartAddress& address, F f) const;
  /// The first answer other than a new `T`.
  template <class T, class F>
  T FirstAnswer(const PartAddress& address, F f) const;
  Record* RecordOf(Part& part) const;
  void ShowImage(uint32_t imageHashCode, Record& record);
  void UseCollection(SpriteCollection* collection, Record& record);
  void KeepImages();
  void UpdateBillBoard();

  PartRegistry<Record> f_graphicRendererList;
  PartRegistry<GraphicAnimatorInfo> f_graphicAnimatorList;
  int32_t f_drawPriority = 0;
  FlipMode f_flipMode = FlipMode::None;
  /// Until the first frame after the layout was set.
  bool f_dataSetting = false;
};

}  // namespace Orvane

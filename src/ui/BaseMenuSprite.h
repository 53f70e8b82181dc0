#pragma once

#include "graphics/AnimatedParts.h"
#include "graphics/GraphicObject.h"
#include "graphics/ParticleParts.h"
#include "graphics/SpriteCollection.h"
#include "ui/MenuLists.h"
#include "ui/MenuTexts.h"
#include "ui/MenuWidgets.h"

namespace engine {
class Camera;
class Template;
}

namespace Orvane {

/// One screen layout as a living tree of parts that screens move, colour, fill and animate by name. It holds one layout
/// at a time, whose parts go with it.
class BaseMenuSprite : public GraphicObject,
                       public AnimatedParts,
                       public ParticleParts,
                       public MenuWidgets,
                       public MenuLists,
                       public MenuTexts {
 public:
  DECLARE_CLASS()
  BaseMenuSprite();

  using ButtonStatus = Orvane::ButtonStatus;
  using ToggleStatus = Orvane::ToggleStatus;
  using WidgetType = Orvane::WidgetType;
  using OperationMode = Orvane::OperationMode;
  using AlignmentType = Orvane::AlignmentType;
  using TextAlignmentType = Orvane::TextAlignmentType;
  using TextHorizontalWrapMode = Orvane::TextHorizontalWrapMode;
  using PinHoleShapeType = Orvane::PinHoleShapeType;
  using EventInfo = ButtonEventInfo;
  using TextureLoadInfo = Orvane::TextureLoadInfo;
  using OnScrollItemCallBack = Orvane::OnScrollItemCallBack;
  using Record = GraphicRendererInfo;
  template <class T>
  using Selection = typename PartRegistry<T>::Selection;

  /// Layout pixels for each unit of an image.
  static constexpr float PIXEL_TO_UNITS = 100;

  // Layout
  /// The owner has loaded it. The same name changes nothing, an empty one takes the layout away.
  virtual void SetData(std::string_view fileName);
  /// A copy of a layout that stands in the scene already, such as the item of a list.
  virtual void SetDataByMenuSpriteInfo(MenuSpriteInfo* menuSpriteInfo);
  virtual void AddMenuSpriteInfo(engine::SceneObject* layoutRoot);
  void RemoveMenuSpriteInfo() { f_menuSpriteInfo = nullptr; }
  MenuSpriteInfo* GetMenuSpriteInfo() const override;

  const Selection<GraphicCanvasInfo>& GetCanvasList(const PartAddress& address = {}) const;
  const Selection<Record>& GetRendererList(const PartAddress& address = {}) const;
  const AnimatorList& GetAnimatorList(const PartAddress& address = {}) const override;
  const ParticleList& GetParticleList(const PartAddress& address = {}) const override;
  Record* GetGraphicRendererInfo(Part& part) const;

  // Order and place
  /// Added to the sorting order that the layout gives to each canvas. With an address: the place among the siblings.
  virtual void SetDrawPriority(int32_t drawPriority, const PartAddress& address = {});
  virtual void SetDrawPriority(int32_t drawPriority, Record& record);
  virtual int32_t GetDrawPriority(const PartAddress& address = {}) const;
  virtual int32_t GetDrawPriority(const Record& record) const { return record.drawPriority; }
  void EnableCanvasOverrideSorting(const PartAddress& address = {}) { SetOverrideSorting(true, address); }
  void DisableCanvasOverrideSorting(const PartAddress& address = {}) { SetOverrideSorting(false, address); }
  /// Percents of the way from the middle to the edges of the area that layouts use.
  void SetPositionByRatio(const engine::Vector2& ratio);
  engine::Vector2 GetPositionByRatio() const;
  void MovePositionByRatio(const engine::Vector2& ratio, const MoveTiming& timing);
  void SetSize(const engine::Vector2& size, const PartAddress& address = {});
  engine::Vector2 GetSize(const PartAddress& address = {}) const;
  void SetPivot(const engine::Vector2& pivot, const PartAddress& address = {});
  engine::Vector2 GetPivot(const PartAddress& address = {}) const;
  using GraphicObject::HitTest;
  /// Whether a point of the screen falls on the sprite, or on one of the parts.
  bool HitTest(const engine::Vector2& point, const PartAddress& address = {}) const;
  void EnableRaycastTarget(const PartAddress& address = {}) { SetRaycastTarget(true, address); }
  void DisableRaycastTarget(const PartAddress& address = {}) { SetRaycastTarget(false, address); }

  // Images and textures
  /// The image of that name in the part's set; none when it holds none.
  void SetImage(std::string_view imageName, const PartAddress& address = {});
  void SetImageToGameObject(std::string_view imageName, int32_t instanceID);
  void SetImageToGameObject(uint32_t imageHashCode, int32_t instanceID);
  bool IsInCamera(const PartAddress& address = {}) const;
  /// A texture that has not loaded yet is waited for; the part stays unseen until then. A name with "://" is a picture
  /// from the web. The owner starts the load.
  void SetTexture(std::string_view textureName, const PartAddress& address = {});
  void SetTexture(const std::shared_ptr<engine::Texture>& texture, const PartAddress& address = {});
  std::shared_ptr<engine::Texture> GetTexture(const PartAddress& address = {}) const;
  /// No selected part waits for its texture.
  bool IsTextureSet(const PartAddress& address = {}) const;
  void SetCollection(std::string_view spriteCollectionName, const PartAddress& address = {});
  void SetCollection(SpriteCollection* spriteCollection, const PartAddress& address = {});
  void SetFillAmount(float fillAmount, const PartAddress& address = {});
  float GetFillAmount(const PartAddress& address = {}) const;
  void MoveFillAmount(float fillAmount, const MoveTiming& timing, const PartAddress& address = {});
  void CancelMoveFillAmount(const PartAddress& address = {});
  bool IsFillAmountMoving(const PartAddress& address = {}) const;
  void SetUVRect(const engine::Rect& rect, const PartAddress& address = {});
  void PauseRenderer(Switch paused, const PartAddress& address = {});

  using GraphicObject::SetMaterial;
  using GraphicObject::GetMaterial;
  /// The materials of a layout's parts stay as they are.
  void SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) override {}
  std::shared_ptr<engine::Material> GetMaterial(Part& part) const override;
  void ReflectColorToObject(const Color& color, Part& part) override;

  void Show(const PartAddress& address = {}) override;
  void Hide(const PartAddress& address = {}) override;
  using GraphicObject::SetRenderLayer;
  void SetRenderLayer(int32_t renderLayer, bool inChild, engine::SceneObject& gameObject) override;
  using GraphicObject::Hook;
  /// Hooked, its canvases keep their own order.
  void Hook(engine::SceneObject* targetGameObject, Switch changedScale = true) override;

  void Exit() override;
  void OnPause(bool paused) override;
  void OnRemoveInfoAll() override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnGraphicUpdate() override;
  void OnLateUpdate() override;

 protected:
  bool IsReadyToAnimate() const override { return !f_dataSetting && f_visible; }
  bool IsDataSetting() const override { return f_dataSetting; }
  void OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) override;
  int32_t f_drawPriority = 0;

 private:
  template <class F>
  void ForRenderers(const PartAddress& address, F f) const;
  template <class F>
  void ForImages(const PartAddress& address, F f) const;
  /// Takes the present layout away, and builds the new one as a copy that `instantiate` makes.
  template <class F>
  void Rebuild(std::string_view name, F instantiate);
  void RemoveLayout();
  void AddCanvasInfo(const std::shared_ptr<Part>& part);
  void AddRendererInfo(const std::shared_ptr<Part>& part);
  engine::Camera* CameraOfLayer() const;
  void SetOverrideSorting(Switch enabled, const PartAddress& address);
  void SetRaycastTarget(Switch enabled, const PartAddress& address);

  void ShowImage(uint32_t imageHashCode, Record& record);
  void UseCollection(SpriteCollection* collection, Record& record);
  void PutTexture(const std::shared_ptr<engine::Texture>& texture, const std::shared_ptr<Record>& record);
  void AddTextureLoadInfo(const std::shared_ptr<Record>& record, std::string_view fileName, bool loading,
                          TextureLoadInfo::LoadType loadType);
  void ReflectTextureToGraphicObject();
  void RemoveRenderTextureAll();
  void KeepImages();

  engine::Ref<engine::Component> f_menuSpriteInfo;
  /// Until the first frame after the layout was set.
  bool f_dataSetting = false;
  PartRegistry<GraphicCanvasInfo> f_graphicCanvasList;
  PartRegistry<Record> f_graphicRendererList;
  PartRegistry<GraphicAnimatorInfo> f_graphicAnimatorList;
  std::vector<TextureLoadInfo> f_textureLoadList;
  bool f_textureLoading = false;
};

}  // namespace Orvane

#pragma once

#include "framework/Task.h"
#include "graphics/GraphicInfo.h"
#include "graphics/PartAddress.h"
#include "graphics/TransformableObject.h"

namespace engine {
class Material;
class Texture;
}  // namespace engine

namespace Orvane {

class AnimationListener;
class Camera;

/// Base of every drawable that is built from a loaded layout. Each scene object of the layout is a part, and nearly every
/// operation takes the address of the parts that it means. Setters reach all selected parts; getters answer for the first.
class GraphicObject : public TransformableObject {
 public:
  DECLARE_CLASS()
  using BillBoardType = Orvane::BillBoardType;
  using Part = GraphicPartsInfo;
  using PartsList = PartRegistry<Part>::Selection;

  enum class CenterPoint : int32_t { None, LeftTop, Top, RightTop, Left, Center, Right, LeftBottom, Bottom, RightBottom };

  static constexpr const char* COLOR_PROPERTY_DEFAULT_COLOR = "_Color";
  static constexpr const char* TEXTURE_PROPERTY_DEFAULT_MASK = "_MaskTex";

  void Exit() override;
  void OnRegistered() override;

  // Parts
  /// The parts that an address selects. The same list each time, until the parts go.
  virtual const PartsList& GetPartsList(const PartAddress& address) const;
  Part* GetGraphicPartsInfo(const engine::SceneObject* partsObject) const;
  Part* FindGraphicPartsInfo(int32_t instanceID) const;
  bool HasPart(int32_t instanceID) const override { return FindGraphicPartsInfo(instanceID) != nullptr; }
  static std::string FindObjectPath(const Part* part) { return PathOf(part); }
  static engine::SceneObject* FindParentObject(std::string_view name, const Part* part);
  /// Takes in an object, with all below it when `inChild`. Answers the first part of the list.
  virtual Part* AddGraphicPartsInfo(engine::SceneObject* gameObject, bool inChild);
  /// Subclasses drop their own records first.
  virtual void OnRemoveInfoAll();
  void RemoveGraphicPartsInfoAll();

  // Placement of parts
  using TransformableObject::SetPosition;
  using TransformableObject::GetPosition;
  using TransformableObject::SetPositionOffset;
  using TransformableObject::GetPositionOffset;
  using TransformableObject::GetPositionAttachment;
  using TransformableObject::SetPositionByAbsolute;
  using TransformableObject::GetPositionByAbsolute;
  using TransformableObject::SetAttachMode;
  using TransformableObject::UpdatePosition;
  using TransformableObject::MovePosition;
  using TransformableObject::IsPositionMoving;
  using TransformableObject::CancelMovePosition;
  void SetPosition(const Vector3& position, const PartAddress& address);
  virtual void SetPosition(const Vector3& position, Part& part);
  Vector3 GetPosition(const PartAddress& address) const;
  void SetPositionByAbsolute(const Vector3& position, const PartAddress& address);
  virtual void SetPositionByAbsolute(const Vector3& position, Part& part);
  Vector3 GetPositionByAbsolute(const PartAddress& address) const;
  virtual Vector3 GetPositionByAbsolute(Part& part) const;
  void SetPositionOffset(const Vector3& offset, const PartAddress& address);
  virtual void SetPositionOffset(const Vector3& offset, Part& part);
  Vector3 GetPositionOffset(const PartAddress& address) const;
  /// An empty address means the first part, and the whole object then reports its anchor as well.
  virtual void SetAttachMode(AttachMode attachMode, AttachScreenSize attachScreenSize, Switch force, const PartAddress& address);
  Vector3 GetPositionAttachment(const PartAddress& address) const;
  virtual void UpdatePosition(Part& part);
  void MovePosition(const Vector3& position, const MoveTiming& timing, const PartAddress& address);
  bool IsPositionMoving(const PartAddress& address) const { return IsMoving(TWEEN_POSITION, address); }
  void CancelMovePosition(const PartAddress& address) { CancelMove(TWEEN_POSITION, address); }

  using TransformableObject::SetRotation;
  using TransformableObject::GetRotation;
  using TransformableObject::SetRotationOffset;
  using TransformableObject::GetRotationOffset;
  using TransformableObject::SetRotationByAbsolute;
  using TransformableObject::GetRotationByAbsolute;
  using TransformableObject::UpdateRotation;
  using TransformableObject::LookAtGraphicObject;
  using TransformableObject::LookAtPosition;
  using TransformableObject::MoveRotation;
  using TransformableObject::IsRotationMoving;
  using TransformableObject::CancelMoveRotation;
  void SetRotation(const Vector3& rotation, const PartAddress& address);
  virtual void SetRotation(const Vector3& rotation, Part& part);
  Vector3 GetRotation(const PartAddress& address) const;
  void SetRotationByAbsolute(const Vector3& rotation, const PartAddress& address);
  Vector3 GetRotationByAbsolute(const PartAddress& address) const;
  void SetRotationOffset(const Vector3& offset, const PartAddress& address);
  Vector3 GetRotationOffset(const PartAddress& address) const;
  virtual void UpdateRotation(Part& part);
  void LookAtGraphicObject(TransformableObject* targetObject, const Vector3& worldUp, const PartAddress& address);
  /// An empty address means the first part.
  void LookAtPosition(const Vector3& target, const Vector3& worldUp, const PartAddress& address);
  void MoveRotation(const Vector3& rotation, const MoveTiming& timing, const PartAddress& address);
  bool IsRotationMoving(const PartAddress& address) const { return IsMoving(TWEEN_ROTATION, address); }
  void CancelMoveRotation(const PartAddress& address) { CancelMove(TWEEN_ROTATION, address); }

  using TransformableObject::SetScale;
  using TransformableObject::GetScale;
  using TransformableObject::SetScaleOffset;
  using TransformableObject::GetScaleOffset;
  using TransformableObject::UpdateScale;
  using TransformableObject::MoveScale;
  using TransformableObject::IsScaleMoving;
  using TransformableObject::CancelMoveScale;
  void SetScale(const Vector3& scale, const PartAddress& address);
  virtual void SetScale(const Vector3& scale, Part& part);
  Vector3 GetScale(const PartAddress& address) const;
  void SetScaleOffset(const Vector3& offset, const PartAddress& address);
  Vector3 GetScaleOffset(const PartAddress& address) const;
  virtual void UpdateScale(Part& part);
  void MoveScale(const Vector3& scale, const MoveTiming& timing, const PartAddress& address);
  bool IsScaleMoving(const PartAddress& address) const { return IsMoving(TWEEN_SCALE, address); }
  void CancelMoveScale(const PartAddress& address) { CancelMove(TWEEN_SCALE, address); }

  /// The drawable's own scene object: what belongs to it is put there.
  engine::SceneObject* GetParentGameObject() const override { return sceneObject(); }
  using Object::SetParentGameObject;
  virtual void SetParentGameObject(engine::SceneObject* parent, Part& part);
  virtual engine::SceneObject* GetParentGameObject(Part& part) const;
  using TransformableObject::Hook;
  void Hook(engine::SceneObject* targetGameObject, const PartAddress& address);
  /// The part always takes the target's scale.
  virtual void Hook(engine::SceneObject* targetGameObject, Part& part);

  // Colours. What shows is the part's own colour times its mix colour times the whole object's. Colour operations leave
  // alpha alone.
  virtual void SetColor(const Color& color);
  const Color& GetColor() const { return f_color; }
  virtual void SetAlpha(float alpha);
  float GetAlpha() const { return f_color.a(); }
  virtual void SetMixColor(const Color& color);
  Color GetMixColor() const { return GetMixColor({}); }
  virtual void MoveColor(const Color& color, const MoveTiming& timing);
  bool IsColorMoving() const { return f_tweens[TWEEN_COLOR].IsRunning(); }
  void CancelMoveColor() { f_tweens[TWEEN_COLOR].CancelMove(); }
  virtual void MoveAlpha(float alpha, const MoveTiming& timing);
  bool IsAlphaMoving() const { return f_tweens[TWEEN_ALPHA].IsRunning(); }
  void CancelMoveAlpha() { f_tweens[TWEEN_ALPHA].CancelMove(); }

  virtual void SetColor(const Color& color, const PartAddress& address);
  Color GetColor(const PartAddress& address) const;
  virtual void SetMixColor(const Color& color, const PartAddress& address);
  Color GetMixColor(const PartAddress& address) const;
  virtual void SetAlpha(float alpha, const PartAddress& address);
  virtual void SetAlpha(float alpha, Part& part);
  float GetAlpha(const PartAddress& address) const;
  void MoveColor(const Color& color, const MoveTiming& timing, const PartAddress& address);
  bool IsColorMoving(const PartAddress& address) const { return IsMoving(TWEEN_COLOR, address); }
  void CancelMoveColor(const PartAddress& address) { CancelMove(TWEEN_COLOR, address); }
  void MoveAlpha(float alpha, const MoveTiming& timing, const PartAddress& address);
  bool IsAlphaMoving(const PartAddress& address) const { return IsMoving(TWEEN_ALPHA, address); }
  void CancelMoveAlpha(const PartAddress& address) { CancelMove(TWEEN_ALPHA, address); }
  void SetColorPropertyName(std::string_view propertyName, const PartAddress& address = {});
  /// Works out what a part shows, and shows it.
  virtual void CalculationColor(Part& part);
  virtual void ReflectColorToObject(const Color& color, Part& part);

  // Materials. A missing material, property or resource is passed over.
  void SetMaterial(std::string_view materialName, const PartAddress& address = {});
  void SetMaterial(const std::shared_ptr<engine::Material>& material, const PartAddress& address = {});
  virtual void SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) = 0;
  virtual std::shared_ptr<engine::Material> GetMaterial(Part& part) const = 0;
  std::shared_ptr<engine::Material> GetMaterial(const PartAddress& address = {}) const;
  /// An empty property name means the main texture.
  void SetMaterialPropertyOfTexture(std::string_view propertyName, std::string_view textureName, const PartAddress& address = {});
  void SetMaterialPropertyOfTexture(std::string_view propertyName, const std::shared_ptr<engine::Texture>& texture,
                                    const PartAddress& address = {});
  void SetMaterialPropertyOfInteger(std::string_view propertyName, int32_t value, const PartAddress& address = {});
  void SetMaterialPropertyOfFloat(std::string_view propertyName, float value, const PartAddress& address = {});
  void SetMaterialPropertyOfColor(std::string_view propertyName, const Color& color, const PartAddress& address = {});
  void SetMaterialPropertyOfAlpha(std::string_view propertyName, float alpha, const PartAddress& address = {});
  void SetMaterialPropertyOfVector4(std::string_view propertyName, const engine::Vector4& vector,
                                    const PartAddress& address = {});

  // Tween animations that the layout brought along
  void PlayTweenAnimation(const PartAddress& address = {});
  virtual void PlayTweenAnimation(Part& part);
  void CancelTweenAnimation(const PartAddress& address = {});
  virtual void CancelTweenAnimation(Part& part);
  void PauseTweenAnimation(Switch paused, const PartAddress& address = {});
  virtual void PauseTweenAnimation(bool paused, Part& part);
  bool IsTweenAnimating(const PartAddress& address = {}) const;

  // Colliders and hit tests. A part answers only after `EnableHitTest`.
  void EnableCollider(const PartAddress& address = {});
  virtual void EnableCollider(Part& part);
  void DisableCollider(const PartAddress& address = {});
  virtual void DisableCollider(Part& part);
  void EnableHitTest(const PartAddress& address = {});
  virtual void EnableHitTest(Part& part);
  void DisableHitTest(const PartAddress& address = {});
  virtual void DisableHitTest(Part& part);
  /// Whether a selected part touches any part of the other object.
  bool HitTest(const GraphicObject* targetObject, const PartAddress& address = {}) const;
  bool HitTest(const Vector3& screenPosition, const Camera* camera, const PartAddress& address = {}) const;
  virtual bool HitTest(const engine::Ray& ray, Part& part) const;

  /// Turns towards a target, by default towards the camera of its layer.
  void EnableBillBoard(const PartAddress& address = {});
  void DisableBillBoard(const PartAddress& address = {});
  void SetBillBoardType(BillBoardType type, const PartAddress& address = {});
  void SetBillBoardTarget(TransformableObject* target, const PartAddress& address = {});

  // Visibility, layers, tags, components. An empty address means the object as a whole.
  virtual void Show(const PartAddress& address = {});
  virtual void Hide(const PartAddress& address = {});
  void SetShown(Switch shown, const PartAddress& address = {}) { shown ? Show(address) : Hide(address); }
  virtual bool IsShown(const PartAddress& address = {}) const;
  virtual engine::SceneObject* GetGameObject(const PartAddress& address = {}) const;
  virtual void SetRenderLayer(int32_t renderLayer, Switch inChild = true, const PartAddress& address = {});
  virtual void SetRenderLayer(int32_t renderLayer, bool inChild, engine::SceneObject& gameObject);
  virtual int32_t GetRenderLayer(const PartAddress& address = {}) const;
  void SetTag(std::string_view tag, const PartAddress& address = {});
  std::string GetTag(const PartAddress& address = {}) const;
  engine::Component* GetComponent(const engine::ClassInfo& componentType, const PartAddress& address = {}) const;
  template <class T>
  T* GetComponent(const PartAddress& address = {}) const {
    return static_cast<T*>(GetComponent(T::Class(), address));
  }
  engine::Component* AddComponent(const engine::ClassInfo& componentType, const PartAddress& address = {});

  void UpdateMove() override;
  void OnUpdateOfMoveColor(const Vector3& progress) override;
  void OnUpdateOfMoveAlpha(const Vector3& progress) override { SetAlpha(progress.x); }
  void OnAwake() override;

 protected:
  /// Just before a new part joins the list: subclasses register its renderers and the like.
  virtual void OnGraphicPartsInfoToListAdded(const std::shared_ptr<Part>& part) {}
  std::shared_ptr<Part> AddPart(engine::SceneObject* gameObject);
  virtual std::shared_ptr<Part> MakePart() const { return std::make_shared<Part>(); }
  /// Puts a copy of a loaded layout in the place of the present one, awake at once when `activated`. False when there is
  /// nothing new to be set up.
  bool SetLayout(std::string_view fileName, bool activated);
  /// Tints by the part's colour property, or by the main colour of a material without it.
  void TintMaterial(const Color& color, Part& part) const;

  template <class F>
  void ForParts(const PartAddress& address, F f) const {
    // Kept for the walk: a callback may replace the layout.
    const PartsList list = GetPartsList(address);
    if (list->empty()) MissingParts::Note(f_fileName, address);
    for (const std::shared_ptr<Part>& part : *list) f(*part);
  }
  Part* FirstPart(const PartAddress& address) const;
  /// The move goes on in the frame's move pass.
  void JoinMoves(Part& part);
  void MoveParts(int32_t slot, const Vector3& end, const MoveTiming& timing, const PartAddress& address,
                 Vector3 (*start)(const Part&));
  /// Which parts a move means.
  virtual PartAddress MovedParts(const PartAddress& address) const { return address; }
  bool IsMoving(int32_t slot, const PartAddress& address) const;
  void CancelMove(int32_t slot, const PartAddress& address);

  bool f_visible = true;
  int32_t f_renderLayer = 0;
  /// The root of the loaded layout.
  engine::Ref<engine::SceneObject> f_object;
  Color f_color = Color::white();
  /// The whole object's colour was set: a new layout takes it over.
  bool f_colorChanged = false;
  bool f_billBoardEnabled = false;
  engine::Ref<TransformableObject> f_billBoardTarget;
  BillBoardType f_billBoardType = BillBoardType::All;
  int32_t f_numOfBillBoardObjects = 0;
  mutable PartRegistry<Part> f_partsList;

 private:
  void ApplyMove(Part& part, int32_t slot, const Vector3& progress);
  void LinkParents();

  /// Parts whose own moves may be running.
  std::vector<std::shared_ptr<Part>> f_moveGraphicPartsInfoList;
};

/// Where a billboard looks: at the target's place on the axes of its type, straight ahead on the others.
engine::Vector3 ConvertBillBoardPosition(const TransformableObject* target, const engine::Vector3& currentPosition,
                                         BillBoardType type);

/// Red, green and blue, or alpha alone, of a colour property. A material without it stays as it is.
void SetColorProperty(engine::Material& material, std::string_view propertyName, const Color& color);
void SetAlphaProperty(engine::Material& material, std::string_view propertyName, float alpha);

}  // namespace Orvane

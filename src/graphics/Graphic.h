#pragma once

#include "engine/Enum.h"
#include "framework/Object.h"
#include "graphics/Camera.h"
#include "graphics/PartAddress.h"
#include "graphics/TransformableObject.h"

#include <array>
#include <vector>

namespace engine {
class Camera;
class EventSystem;
class Material;
class Texture2D;
struct RaycastHit2;
}  // namespace engine

namespace Orvane {

class BaseMenuSprite;
class Light;
class MenuSprite;
class Model;
class PlaneSprite;
class PrimitiveShape;
class Sprite;
class TouchPanel;
struct ButtonEventInfo;
enum class ButtonStatus : int32_t;
enum class WidgetType : int32_t;

/// The registry of everything that is drawn. Each entry belongs to a task and ends with it. An ended entry stays listed,
/// and counted, until its kind is swept.
class Graphic final : public Object {
 public:
  DECLARE_CLASS()

  enum class Type : int32_t { Camera, Sprite, PlaneSprite, MenuSprite, Model, Text, Light, PrimitiveShape, Num };
  using List = std::vector<engine::Ref<TransformableObject>>;

  static Graphic* GetInstance() { return &Single<Graphic>("Graphic"); }

  /// The start state; every start of the system calls it.
  void Reset();
  /// All menu sprites hang under it.
  void SetMenuCamera(engine::Camera* camera);
  engine::Camera* GetMenuCamera() const { return f_menuCamera; }

  // Creation. Without an owner a drawable belongs to the task that is called at the moment.
  template <class T = Sprite>
  T* AddSprite(Task* owner = nullptr) { return Make<T, Sprite>(Type::Sprite, owner); }
  template <class T = PlaneSprite>
  T* AddPlaneSprite(Task* owner = nullptr) { return Make<T, PlaneSprite>(Type::PlaneSprite, owner); }
  template <class T = BaseMenuSprite>
  T* AddBaseMenuSprite(Task* owner = nullptr) { return Make<T, BaseMenuSprite>(Type::MenuSprite, owner); }
  template <class T = MenuSprite>
  T* AddMenuSprite(Task* owner = nullptr) { return Make<T, MenuSprite>(Type::MenuSprite, owner); }
  template <class T = PrimitiveShape>
  T* AddPrimitiveShape(Task* owner = nullptr) { return Make<T, PrimitiveShape>(Type::PrimitiveShape, owner); }
  template <class T = Model>
  T* AddModel(Task* owner = nullptr) { return Make<T, Model>(Type::Model, owner); }
  /// On the given object, or on a new one.
  template <class T = Light>
  T* AddLight(Task* owner = nullptr, engine::SceneObject* lightGameObject = nullptr) {
    return static_cast<T*>(AddLight(T::Class(), owner, lightGameObject));
  }
  template <class T = Camera>
  T* AddCamera(engine::SceneObject* cameraObject, bool usedDefaultSetting, Task* owner, Camera::TargetMode targetMode) {
    return static_cast<T*>(AddCamera(T::Class(), cameraObject, usedDefaultSetting, owner, targetMode));
  }
  template <class T = Camera>
  T* Add2DCamera(engine::SceneObject* cameraObject = nullptr, bool usedDefaultSetting = true, Task* owner = nullptr) {
    return AddCamera<T>(cameraObject, usedDefaultSetting, owner, Camera::TargetMode::Target2D);
  }
  template <class T = Camera>
  T* Add3DCamera(engine::SceneObject* cameraObject = nullptr, bool usedDefaultSetting = true, Task* owner = nullptr) {
    return AddCamera<T>(cameraObject, usedDefaultSetting, owner, Camera::TargetMode::Target3D);
  }
  template <class T = Camera>
  T* AddUICamera(engine::SceneObject* cameraObject = nullptr, bool usedDefaultSetting = true, Task* owner = nullptr) {
    return AddCamera<T>(cameraObject, usedDefaultSetting, owner, Camera::TargetMode::Target2D);
  }

  // Each kind by its names.
  int32_t GetNumOfCameras() const { return Count(Type::Camera); }
  int32_t GetNumOfLight() const { return Count(Type::Light); }
  int32_t GetNumOfSprites() const { return Count(Type::Sprite); }
  int32_t GetNumOfPlaneSprites() const { return Count(Type::PlaneSprite); }
  int32_t GetNumOfMenuSprites() const { return Count(Type::MenuSprite); }
  int32_t GetNumOfPrimitiveShape() const { return Count(Type::PrimitiveShape); }
  int32_t GetNumOfModel() const { return Count(Type::Model); }
  const List& GetMenuSpriteList() const { return ListOf(Type::MenuSprite); }

  void RemoveCamera(Camera* camera) { Remove(Type::Camera, camera); }
  void RemoveLight(TransformableObject* light) { Remove(Type::Light, light); }
  void RemoveSprite(TransformableObject* sprite) { Remove(Type::Sprite, sprite); }
  void RemovePlaneSprite(TransformableObject* planeSprite) { Remove(Type::PlaneSprite, planeSprite); }
  void RemoveMenuSprite(TransformableObject* menuSprite) { Remove(Type::MenuSprite, menuSprite); }
  void RemovePrimitiveShape(TransformableObject* primitiveShape) { Remove(Type::PrimitiveShape, primitiveShape); }
  void RemoveModel(TransformableObject* model) { Remove(Type::Model, model); }

  void RemoveCamera(Task* owner) { RemoveOwned(Type::Camera, owner); }
  void RemoveLight(Task* owner) { RemoveOwned(Type::Light, owner); }
  void RemoveSprite(Task* owner) { RemoveOwned(Type::Sprite, owner); }
  void RemovePlaneSprite(Task* owner) { RemoveOwned(Type::PlaneSprite, owner); }
  void RemoveMenuSprite(Task* owner) { RemoveOwned(Type::MenuSprite, owner); }
  void RemovePrimitiveShape(Task* owner) { RemoveOwned(Type::PrimitiveShape, owner); }
  void RemoveModel(Task* owner) { RemoveOwned(Type::Model, owner); }
  void RemoveRendererTaskOwned(Task* owner);

  void UpdateCamera() { Update(Type::Camera); }
  void UpdateLight() { Update(Type::Light); }
  void UpdateSprite() { Update(Type::Sprite); }
  void UpdatePlaneSprite() { Update(Type::PlaneSprite); }
  void UpdateMenuSprite() { Update(Type::MenuSprite); }
  void UpdatePrimitiveShape() { Update(Type::PrimitiveShape); }
  void UpdateModel() { Update(Type::Model); }

  void RefleshCamera() { Reflesh(Type::Camera); }
  void RefleshLight() { Reflesh(Type::Light); }
  void RefleshSprite() { Reflesh(Type::Sprite); }
  void RefleshPlaneSprite() { Reflesh(Type::PlaneSprite); }
  void RefleshMenuSprite() { Reflesh(Type::MenuSprite); }
  void RefleshPrimitiveShape() { Reflesh(Type::PrimitiveShape); }
  void RefleshModel() { Reflesh(Type::Model); }
  /// Sweeps the kinds that lost an entry, or all of them.
  void Reflesh(bool force);

  /// All of a kind, or those of an owner.
  void PauseOfCamera(bool paused) { PauseAll(Type::Camera, paused); }
  void PauseOfLight(bool paused) { PauseAll(Type::Light, paused); }
  void PauseOfSprite(bool paused) { PauseAll(Type::Sprite, paused); }
  void PauseOfPlaneSprite(bool paused) { PauseAll(Type::PlaneSprite, paused); }
  void PauseOfMenuSprite(bool paused) { PauseAll(Type::MenuSprite, paused); }
  void PauseOfModel(bool paused) { PauseAll(Type::Model, paused); }
  void PauseOfCamera(bool paused, Task* owner) { PauseOwned(Type::Camera, paused, owner); }
  void PauseOfLight(bool paused, Task* owner) { PauseOwned(Type::Light, paused, owner); }
  void PauseOfSprite(bool paused, Task* owner) { PauseOwned(Type::Sprite, paused, owner); }
  void PauseOfPlaneSprite(bool paused, Task* owner) { PauseOwned(Type::PlaneSprite, paused, owner); }
  void PauseOfMenuSprite(bool paused, Task* owner) { PauseOwned(Type::MenuSprite, paused, owner); }
  void PauseOfPrimitiveShape(bool paused, Task* owner) { PauseOwned(Type::PrimitiveShape, paused, owner); }
  void PauseOfModel(bool paused, Task* owner) { PauseOwned(Type::Model, paused, owner); }
  void Pause(bool paused, Task* owner);

  /// The drawable that holds a scene object as a part; by the object or by its instance id.
  template <class Key>
  Sprite* FindParentSprite(Key key) const { return FindAs<Sprite>(Type::Sprite, key); }
  template <class Key>
  PlaneSprite* FindParentPlaneSprite(Key key) const { return FindAs<PlaneSprite>(Type::PlaneSprite, key); }
  template <class Key>
  MenuSprite* FindParentMenuSprite(Key key) const { return FindAs<MenuSprite>(Type::MenuSprite, key); }
  template <class Key>
  PrimitiveShape* FindParentPrimitiveShape(Key key) const { return FindAs<PrimitiveShape>(Type::PrimitiveShape, key); }
  template <class Key>
  Model* FindParentModel(Key key) const { return FindAs<Model>(Type::Model, key); }

  /// The first camera that draws the layer.
  Camera* GetCamera(int32_t renderLayer) const;
  std::vector<Camera*> GetCameraList(int32_t renderLayer) const;
  void ChangeRenderLayer(bool changed) { f_renderLayerChanged = changed; }
  bool IsRenderLayerChanged() const { return f_renderLayerChanged; }

  // The look of the whole scene.
  /// A loaded material; none for an empty name.
  void SetSkybox(std::string_view fileName);
  void SetAmbientColor(const Color& color);
  Color GetAmbientColor() const;
  /// Below high quality a camera does without depth of field and antialiasing, whoever wants them. Each camera remembers
  /// what is wanted of it.
  void EnableCameraEffect(Camera* camera);
  void DisableCameraEffect(Camera* camera, Define::RenderQuality renderQuality);
  bool IsDisabledCameraEffect(Camera::EffectType effectType) const;
  /// Tells all models; `Unset` stands for the quality that the player has chosen.
  void ChangeRenderQuality(Define::RenderQuality renderQuality);
  /// Whoever keeps the player's settings answers with the chosen quality. Until then it is `Unset`.
  void SetRenderQualitySource(std::function<Define::RenderQuality()> source) { f_renderQualitySource = std::move(source); }

  // Pictures that are worked on before they are stored. What has changed still has to be applied.
  /// Turns the picture by quarter turns against the clock; other angles leave it alone.
  static void Rotate(engine::Texture2D& texture, int32_t angle);
  /// Cuts out a rectangle, held to the picture.
  static void Trimming(engine::Texture2D& texture, const engine::Rect& size);
  /// Cuts away clear borders.
  static void AlphaTrimming(engine::Texture2D& texture);
  /// To 16 steps a colour, scattered so that areas keep their tone. Alpha stays.
  static void ConvertToDither4444(engine::Texture2D& texture);
  /// Downloaded materials take the shader that this program knows by the same name.
  static void ReassignShader(engine::Material* material);

  void ClearTimeFinishedForSetting();
  /// For developers: what took long to set up, the slowest first.
  std::string DumpGraphicObjectList(bool shownDetail) const;

  // Widgets: switches for all of a kind, with exceptions.
  static constexpr uint32_t CONTROL_MASK_DEFAULT = 1;
  void EnableButton();
  /// `statusInvalidated` also shows the buttons greyed that are no exception.
  void DisableButton(bool statusInvalidated);
  bool IsButtonEnabled() const;
  bool IsButtonStatusInvalidated() const { return f_buttonStatusInvalidated; }
  void EnableScroll();
  void DisableScroll();
  bool IsScrollEnabled() const;
  void EnableSlider();
  void DisableSlider();
  bool IsSliderEnabled() const;
  void EnableInputField();
  void DisableInputField();
  bool IsInputFieldEnabled() const;
  /// Buttons, sliders and scroll views.
  void EnableWidget();
  void DisableWidget(bool invalidate);
  bool IsWidgetEnabled() const;

  void AddButtonNotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address = {});
  void AddButtonNotToDisable(int32_t eventID);
  void RemoveButtonNotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address = {});
  void RemoveButtonNotToDisable(int32_t eventID);
  void RemoveButtonNotToDisableAll();
  bool IsButtonNotDisabled(int32_t instanceID) const;
  void AddScrollNotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address = {});
  void RemoveScrollNotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address = {});
  void RemoveScrollNotToDisableAll();
  bool IsScrollNotDisabled(int32_t instanceID) const;
  void AddSliderNotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address = {});
  void RemoveSliderNotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address = {});
  void RemoveSliderNotToDisableAll();
  bool IsSliderNotDisabled(int32_t instanceID) const;
  void AddInputFieldNotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address = {});
  void RemoveInputFieldNotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address = {});
  void RemoveInputFieldNotToDisableAll();
  bool IsInputFieldNotDisabled(int32_t instanceID) const;

  std::vector<ButtonEventInfo*> FindMenuSpriteButtonEventInfos(int32_t eventID) const;
  void EnableControl(uint32_t controlMask);
  void DisableControl(uint32_t controlMask, bool statusInvalidated);

  // Which widgets are held down: one at a time, unless multi-touch allows more.
  bool CanInstanceIDAddToSelectingInstanceIDList(int32_t instanceID, uint32_t controlMask) const;
  void AddInstanceIDToSelectingInstanceIDList(int32_t instanceID);
  void RemoveInstanceIDFromSelectingInstanceIDList(int32_t instanceID);
  const std::vector<int32_t>& GetSelectingInstanceIDList() const { return f_selectingInstanceIDs; }
  void EnableMultiTouch(int32_t maxSelectableInstanceIDs);
  void DisableMultiTouch() { f_allowMultiTouch = false; }
  bool IsMultiTouch() const { return f_allowMultiTouch; }

  /// No button can be pressed for a moment after one has decided.
  bool IsButtonReloaded();
  void ReloadButton();

  void SetDragThreshold(int32_t pixel);
  int32_t GetDragThreshold() const;

  struct ButtonSoundInfo {
    void SetSoundName(std::string_view soundName);
    const std::string& GetSoundName() const { return f_soundName; }
    /// -1 when the name is no number.
    int32_t GetSoundNo() const { return f_soundNo; }

   private:
    std::string f_soundName;
    int32_t f_soundNo = -1;
  };
  void SetValidatedButtonSoundDefaultFileName(std::string_view soundName, ButtonStatus status);
  const std::string& GetValidatedButtonSoundDefaultFileName(ButtonStatus status) const;
  int32_t GetValidatedButtonSoundDefaultFileNo(ButtonStatus status) const;
  void SetInvalidatedButtonSoundDefaultFileName(std::string_view soundName, ButtonStatus status);
  const std::string& GetInvalidatedButtonSoundDefaultFileName(ButtonStatus status) const;
  int32_t GetInvalidatedButtonSoundDefaultFileNo(ButtonStatus status) const;

  /// The panel that widgets follow. A script may put its own in place.
  void SetTouchPanel(TouchPanel* touchPanel);
  TouchPanel* GetTouchPanel() const { return f_touchPanel; }
  engine::EventSystem* GetEventSystem() const { return f_eventSystem; }
  /// Whether any widget lies under a point of the screen.
  bool IsHitMenuSprite(const engine::Vector2& screenPosition);
  /// Whether a control would answer a finger that comes down there. One that sleeps, or lies behind something else, does not.
  bool IsOnControl(const engine::Vector2& screenPosition);
  /// Switches the canvases of one camera within a range of draw priorities.
  void ShowMenuSprite(Camera* camera, int32_t minDrawPriority, int32_t maxDrawPriority);
  void HideMenuSprite(Camera* camera, int32_t minDrawPriority, int32_t maxDrawPriority);

  void OnAwake() override;
  void OnUpdate() override;
  void OnLateUpdate() override { f_eventInstanceIDRemoved = false; }

 private:
  static constexpr size_t WIDGET_KINDS = 11;
  static constexpr size_t BUTTON_STATES = 8;
  using KeepMap = std::unordered_map<int32_t, engine::Ref<TransformableObject>>;

  template <class T, class Base>
  T* Make(Type type, Task* owner) {
    static_assert(std::is_base_of_v<Base, T>);
    return static_cast<T*>(Add(type, T::Class(), owner));
  }
  template <class T>
  T* FindAs(Type type, int32_t instanceID) const { return engine::Cast<T>(FindParent(type, instanceID)); }
  template <class T>
  T* FindAs(Type type, const engine::SceneObject* object) const {
    return object != nullptr ? FindAs<T>(type, object->instanceID()) : nullptr;
  }

  TransformableObject* Add(Type type, const engine::ClassInfo& componentType, Task* owner);
  TransformableObject* AddLight(const engine::ClassInfo& componentType, Task* owner, engine::SceneObject* lightGameObject);
  Camera* AddCamera(const engine::ClassInfo& componentType, engine::SceneObject* cameraObject, bool usedDefaultSetting,
                    Task* owner, Camera::TargetMode targetMode);
  List& ListOf(Type type) { return f_lists[static_cast<size_t>(type)]; }
  const List& ListOf(Type type) const { return f_lists[static_cast<size_t>(type)]; }
  int32_t Count(Type type) const { return static_cast<int32_t>(ListOf(type).size()); }
  void Sweep(Type type);
  void Reflesh(Type type);
  void End(Type type, TransformableObject* entry);
  void Remove(Type type, TransformableObject* entry);
  void RemoveOwned(Type type, Task* owner);
  void Update(Type type);
  void PauseAll(Type type, bool paused);
  void PauseOwned(Type type, bool paused, Task* owner);
  TransformableObject* FindParent(Type type, int32_t instanceID) const;
  /// The part of `Reset` that concerns widgets.
  void ResetWidgets();
  /// Buttons of a menu sprite that goes are no exceptions any more.
  void ForgetButtons(TransformableObject* menuSprite);
  void Keep(WidgetType type, BaseMenuSprite* menuSprite, const PartAddress& address, bool kept);
  bool IsKept(WidgetType type, int32_t instanceID) const;
  /// Menu sprites with anything that answers touches.
  template <class F>
  void ForControls(F f);
  void SwitchCanvases(Camera* camera, int32_t minDrawPriority, int32_t maxDrawPriority, bool shown);

  engine::Ref<engine::Camera> f_menuCamera;
  std::array<List, static_cast<size_t>(Type::Num)> f_lists;
  std::array<bool, static_cast<size_t>(Type::Num)> f_removed{};
  engine::Ref<engine::EventSystem> f_eventSystem;
  std::vector<int32_t> f_selectingInstanceIDs;
  bool f_allowMultiTouch = false;
  /// -1 for no limit.
  int32_t f_maxSelectableInstanceIDs = -1;
  std::vector<engine::RaycastHit2> f_raycastResults;
  std::array<ButtonSoundInfo, BUTTON_STATES> f_validatedButtonSoundInfos, f_invalidatedButtonSoundInfos;
  engine::Ref<TouchPanel> f_touchPanel;
  std::array<bool, WIDGET_KINDS> f_widgetsEnabled{};
  bool f_buttonStatusInvalidated = false;
  std::array<KeepMap, WIDGET_KINDS> f_notDisabledInstanceIDDictionaries;
  bool f_renderLayerChanged = false;
  bool f_buttonReladed = false;
  /// 100 ns units; the earliest date before any button has decided.
  int64_t f_lastEventDateTime = 0;
  bool f_eventInstanceIDRemoved = false;
  std::function<Define::RenderQuality()> f_renderQualitySource;
};

}  // namespace Orvane

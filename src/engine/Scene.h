#pragma once

#include "engine/Object.h"
#include "engine/Routine.h"
#include "engine/Vector.h"

#include <array>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Component;
class RectTransform;
class Scene;

/// A named thing in the scene with a place, children and components. The scene owns it; everybody else holds a `Ref`.
class SceneObject final : public Object {
 public:
  static const ClassInfo& Class();
  const ClassInfo& classInfo() const override { return Class(); }

  const std::string& name() const { return f_name; }
  void SetName(std::string_view name) { f_name = name; }
  Scene& scene() const { return *f_scene; }

  /// Free text for the game.
  std::string tag;
  /// 0 to 31: which cameras see it and which lights light it.
  int32_t layer = 0;
  /// A change of scene leaves it alone.
  bool survivesSceneChange = false;

  bool activeSelf() const { return f_activeSelf; }
  bool activeInHierarchy() const { return f_active; }
  void SetActive(bool active);

  // Hierarchy
  SceneObject* parent() const { return f_parent; }
  /// Null puts it at the scene's root. `keepWorldPose` keeps where it stands, otherwise its local values stay.
  void SetParent(SceneObject* parent, bool keepWorldPose = true);
  int32_t childCount() const { return static_cast<int32_t>(f_children.size()); }
  SceneObject* child(int32_t index) const;
  std::span<SceneObject* const> children() const { return f_children; }
  int32_t siblingIndex() const;
  /// Held to the number of siblings; menus hand over values in the thousands.
  void SetSiblingIndex(int32_t index);
  bool IsChildOf(const SceneObject* ancestor) const;
  /// "a/b" below this object, itself excluded; null when nothing lies there.
  SceneObject* FindPath(std::string_view path) const;

  // Place. Euler angles are degrees and read back as they were written.
  const Vector3& localPosition() const { return f_localPosition; }
  void SetLocalPosition(const Vector3& position);
  const Quaternion& localRotation() const { return f_localRotation; }
  void SetLocalRotation(const Quaternion& rotation);
  Vector3 localEulerAngles() const { return f_localEuler; }
  void SetLocalEulerAngles(const Vector3& degrees);
  const Vector3& localScale() const { return f_localScale; }
  void SetLocalScale(const Vector3& scale);
  Vector3 position() const;
  void SetPosition(const Vector3& position);
  Quaternion rotation() const;
  void SetRotation(const Quaternion& rotation);
  Vector3 eulerAngles() const;
  void SetEulerAngles(const Vector3& degrees);
  /// World scale, exact while no parent is turned under an uneven scale.
  Vector3 lossyScale() const;
  Vector3 forward() const { return rotation() * Vector3::Forward(); }
  Vector3 up() const { return rotation() * Vector3::Up(); }
  Vector3 right() const { return rotation() * Vector3::Right(); }
  void LookAt(const Vector3& target, const Vector3& up = Vector3::Up());
  /// Turns about an axis of the world on top of the present rotation.
  void Rotate(const Vector3& worldAxis, float degrees);
  const Matrix4& localToWorld() const;
  Vector3 TransformPoint(const Vector3& local) const { return localToWorld().MultiplyPoint(local); }
  Vector3 InverseTransformPoint(const Vector3& world) const;
  /// Null when the object is not laid out in a canvas.
  RectTransform* rectTransform() const { return f_rect; }

  // Components, in the order in which they were attached.
  std::span<Component* const> components() const { return f_components; }
  /// Its awake hook has run when this returns. Null for abstract classes.
  Component* AddComponent(const ClassInfo& info);
  template <class T>
  T* AddComponent() {
    return static_cast<T*>(AddComponent(T::Class()));
  }
  /// The first of that class or of one derived from it.
  Component* GetComponent(const ClassInfo& info) const;
  template <class T>
  T* GetComponent() const {
    return static_cast<T*>(GetComponent(T::Class()));
  }
  /// Nearest at or above.
  Component* GetComponentInParent(const ClassInfo& info) const;
  template <class T>
  T* GetComponentInParent() const {
    return static_cast<T*>(GetComponentInParent(T::Class()));
  }
  /// First at or below, children before siblings, passing over what is inactive below this object.
  Component* GetComponentInChildren(const ClassInfo& info) const;
  template <class T>
  T* GetComponentInChildren() const {
    return static_cast<T*>(GetComponentInChildren(T::Class()));
  }
  /// Appends all at or below, this object first, children before siblings, inactive ones too.
  template <class T>
  void GetComponentsInChildren(std::vector<T*>& result) const {
    CollectComponents(T::Class(), [](void* to, Component* c) {
      static_cast<std::vector<T*>*>(to)->push_back(static_cast<T*>(c));
    }, &result);
  }
  template <class T>
  std::vector<T*> GetComponentsInChildren() const {
    std::vector<T*> result;
    GetComponentsInChildren(result);
    return result;
  }

 private:
  friend class Scene;
  friend class Component;
  friend class RectTransform;
  friend class Cloner;

  explicit SceneObject(Scene& scene) : f_scene(&scene) {}
  ~SceneObject() override;
  void CollectComponents(const ClassInfo& info, void (*add)(void* to, Component*), void* to) const;
  void UpdateActive();
  void MoveChanged();
  void Detach();

  Scene* f_scene;
  SceneObject* f_parent = nullptr;
  std::vector<SceneObject*> f_children;
  std::vector<Component*> f_components;
  RectTransform* f_rect = nullptr;
  std::string f_name;
  Vector3 f_localPosition;
  Quaternion f_localRotation;
  Vector3 f_localEuler;
  Vector3 f_localScale = Vector3::One();
  mutable Matrix4 f_localToWorld;
  mutable bool f_poseChanged = true;
  bool f_activeSelf = true;
  bool f_active = true;
  bool f_destroyQueued = false;
  bool f_template = false;
};

/// Base of everything that gives a scene object behaviour. Content and `AddComponent` make components; constructors
/// start nothing and call no virtual function.
class Component : public Object {
 public:
  static const ClassInfo& Class();
  const ClassInfo& classInfo() const override { return Class(); }

  SceneObject* sceneObject() const { return f_object; }
  Scene& scene() const { return f_object->scene(); }
  const std::string& name() const { return f_object->name(); }
  bool enabled() const { return f_enabled; }
  void SetEnabled(bool enabled);
  /// Enabled, on an object that is active with all its ancestors.
  bool isActiveAndEnabled() const { return f_enabled && f_object->activeInHierarchy(); }
  template <class T>
  T* GetComponent() const {
    return f_object->GetComponent<T>();
  }

  /// Runs the first step at once. The routines of a component end silently with it.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutines();

  // Hooks. Tick, frame, animate and late reach only active, enabled components.
  virtual void HandleAwake() {}
  virtual void HandleEnable() {}
  /// Once, before the first tick, frame or late hook.
  virtual void HandleStart() {}
  virtual void HandleTick() {}
  virtual void HandleFrame() {}
  /// Between the frame and the late hooks, in every rendered frame: what plays by itself moves on by the clock's delta.
  virtual void HandleAnimate() {}
  virtual void HandleLate() {}
  virtual void HandleDisable() {}
  virtual void HandleDestroy() {}
  /// The application goes to the background or returns; reaches switched-off components too.
  virtual void HandlePause(bool paused) {}
  virtual void HandleQuit() {}
  /// A text sent to this object by name.
  virtual void HandleText(std::string_view method, std::string_view text) {}
  /// Some camera begins or ceases to draw the object; reaches switched-off components too.
  virtual void HandleVisible(bool visible) {}
  /// A field was written by content or by an animation curve.
  virtual void HandleFieldsChanged() {}

 private:
  friend class Scene;
  friend class SceneObject;
  friend class Cloner;

  SceneObject* f_object = nullptr;
  /// What `classInfo` answers.
  const ClassInfo* f_class = nullptr;
  bool f_enabled = true;
  bool f_awake = false;
  bool f_started = false;
  bool f_enableTold = false;
};

/// All objects, and the passes over their components. Passes run up to the count at their start and skip what has
/// died; what is added waits for the next pass.
class Scene {
 public:
  Scene();
  ~Scene();

  SceneObject* Create(std::string_view name = "", SceneObject* parent = nullptr);
  /// The whole subtree with its fields; references inside it point into the copy, assets are shared, names unchanged.
  SceneObject* Clone(const SceneObject& source, SceneObject* parent = nullptr);
  /// The root of a tree that is never updated, found or drawn, only cloned. Its components get no hooks.
  SceneObject* CreateTemplate(std::string_view name);
  /// At the end of the frame; it reads as alive until then.
  void Destroy(Object* object);
  /// Now: handles read null when this returns.
  void DestroyNow(Object* object);

  std::span<SceneObject* const> roots() const { return f_roots; }
  /// First of that name, children before siblings; inactive objects are passed over.
  SceneObject* Find(std::string_view name) const;
  Object* FindByInstanceID(int32_t id) const;
  /// The first active component of the class.
  template <class T>
  T* FindComponent() const {
    return static_cast<T*>(FindComponent(T::Class()));
  }
  Component* FindComponent(const ClassInfo& info) const;
  /// All live components of exactly this class or derived from it, in order of creation.
  template <class T>
  void CollectAll(std::vector<T*>& result) const {
    for (Component* c : AllOf(T::Class())) result.push_back(static_cast<T*>(c));
  }

  /// From any thread; delivered in the next frame update to the active object of that name.
  void SendText(std::string object, std::string method, std::string text);

  // The steps of a rendered frame, called by `World` in this order.
  void RunStarts();
  void RunTick();
  void RunFrame();
  void RunRoutines(float deltaTime);
  void RunAnimate();
  void RunLate();
  void RunDestructions();
  void TellPause(bool paused);
  void TellQuit();

  int32_t objectCount() const { return f_objectCount; }

  /// For whoever goes through the scene by plain pointers and calls hooks on the way: what dies meanwhile keeps its
  /// memory until the walk is over.
  class Walk {
   public:
    explicit Walk(Scene& scene) : f_scene(scene) { ++scene.f_depth; }
    ~Walk() {
      if (--f_scene.f_depth == 0) f_scene.FreeDead();
    }
    Walk(const Walk&) = delete;

   private:
    Scene& f_scene;
  };

 private:
  friend class SceneObject;
  friend class Component;
  friend class Cloner;

  enum Pass { Tick, Frame, Animate, Late, PassCount };
  struct Entry {
    Component* component;
    int order;
  };
  struct PassList {
    std::vector<Entry> entries;
    std::vector<Entry> added;
    bool holes = false;
    /// Where in `entries` those stand that are switched on, and whether that may have changed.
    std::vector<uint32_t> live;
    bool stale = true;
  };
  /// The live components of one class, in order of creation.
  struct ClassMembers {
    const ClassInfo* info = nullptr;
    std::vector<Component*> components;
    bool holes = false;
  };
  struct Running {
    Ref<Component> owner;
    std::shared_ptr<Routine> routine;
    /// Began in a frame hook, and goes on in the next frame.
    bool fresh = false;
  };
  struct Message {
    std::string object, method, text;
  };

  void Attach(Component* component);
  void WakeUp(Component* component);
  /// The passes of that class look anew at who is switched on.
  void MarkPasses(const ClassInfo& info);
  void TellEnabled(Component* component);
  void RunPass(Pass pass, void (Component::*hook)());
  template <class F>
  void Guard(Component* component, F hook);
  void Remove(Component* component);
  void DestroyTree(SceneObject* object);
  void FreeDead();
  /// Valid until the next call.
  std::span<Component* const> AllOf(const ClassInfo& info) const;
  /// Calls the hook of every component there is at present, switched-off ones too.
  template <class F>
  void TellAll(F hook);

  std::vector<SceneObject*> f_roots;
  std::vector<SceneObject*> f_templates;
  /// One for each class, by its number.
  std::vector<ClassMembers> f_classes;
  mutable std::vector<Component*> f_found;
  std::array<PassList, PassCount> f_passes;
  /// Those that have become active and not started yet.
  std::vector<Ref<Component>> f_starts;
  std::vector<Running> f_routines;
  /// The frame hooks run.
  bool f_inFrame = false;
  std::vector<Ref<Object>> f_queued;
  std::vector<std::unique_ptr<Object>> f_dead;
  std::mutex f_messageLock;
  std::vector<Message> f_messages;
  int32_t f_objectCount = 0;
  int32_t f_depth = 0;
};

}  // namespace engine

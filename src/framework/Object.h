#pragma once

#include <string>
#include <string_view>

#include "engine/Scene.h"
#include "engine/World.h"
#include "framework/Services.h"

namespace Orvane {

/// Base of the game's own components, above all of its singletons: the engine's calls become hooks with short names.
class Object : public engine::Component, public Services {
 public:
  DECLARE_CLASS()

  virtual void OnAwake() {}
  virtual void OnStart() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnSuspend() {}
  virtual void OnResume() {}

  void HandleAwake() override { OnAwake(); }
  void HandleStart() override { OnStart(); }
  void HandleFrame() override { OnUpdate(); }
  void HandleLate() override { OnLateUpdate(); }
  void HandlePause(bool paused) override { paused ? OnSuspend() : OnResume(); }

  void SetName(std::string_view name) { sceneObject()->SetName(name); }
  const std::string& GetName() const { return name(); }
  void SetParentGameObject(Object* parent) { SetParentGameObject(parent->sceneObject()); }
  /// Nothing happens for null.
  void SetParentGameObject(engine::SceneObject* parent);
  void ResetParentGameObject();
  virtual engine::SceneObject* GetParentGameObject() const { return sceneObject()->parent(); }

  /// Below `root`, each child's own tree before the next child. A depth of 1 looks at the children only.
  static engine::Component* FindChildObject(const engine::ClassInfo& type, engine::SceneObject* root);
  template <class T>
  static T* FindChildObject(engine::SceneObject* root) {
    return static_cast<T*>(FindChildObject(T::Class(), root));
  }
  static engine::SceneObject* FindChildObject(std::string_view name, engine::SceneObject* root,
                                              int32_t depth = INT32_MAX);
  /// Above `start`, the nearest first.
  static engine::SceneObject* FindParentObject(std::string_view name, engine::SceneObject* start);
  static engine::Component* FindParentObject(const engine::ClassInfo& type, engine::SceneObject* start);
  template <class T>
  static T* FindParentObject(engine::SceneObject* start) {
    return static_cast<T*>(FindParentObject(T::Class(), start));
  }
  /// The names from the root down, each with a "/" behind it.
  static std::string FindObjectPath(const engine::SceneObject* object);

 protected:
  /// The one `T` of this world, made on first access on a scene object of that name.
  template <class T>
  static T& Single(std::string_view name) {
    engine::World& world = engine::World::Current();
    engine::Ref<T>& instance = world.State<engine::Ref<T>>();
    if (instance == nullptr) instance = world.scene().Create(name)->template AddComponent<T>();
    return *instance;
  }
};

}  // namespace Orvane

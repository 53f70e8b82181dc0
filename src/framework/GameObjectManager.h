#pragma once

#include "framework/Object.h"

#include <string_view>
#include <vector>

namespace Orvane {

class Task;

/// The scene objects that were made for a task. They go with it.
class GameObjectManager final : public Object {
 public:
  DECLARE_CLASS()

  struct GameObjectInfo {
    engine::Ref<engine::SceneObject> gameObject;
    int32_t instanceID = 0;
    engine::Ref<Task> owner;

    GameObjectInfo(engine::SceneObject* gameObject, Task* owner);
    void Delete();
  };

  static GameObjectManager* GetInstance() { return &Single<GameObjectManager>("GameObjectManager"); }

  /// Without an owner it belongs to the task that is being called now.
  engine::SceneObject* CreateGameObject(std::string_view name, Task* owner = nullptr);
  void DeleteGameObject(engine::SceneObject* gameObject);
  void DeleteGameObject(Task* owner);
  int32_t GetNumGameObjects() const { return static_cast<int32_t>(f_gameObjectList.size()); }

  void OnAwake() override;

 private:
  std::vector<GameObjectInfo> f_gameObjectList;
};

}  // namespace Orvane

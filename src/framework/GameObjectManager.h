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

  /// Empty once its object has ended.
  struct GameObjectInfo {
    engine::Ref<engine::SceneObject> gameObject;
    engine::Ref<Task> owner;
  };

  static GameObjectManager* GetInstance() { return &Single<GameObjectManager>("GameObjectManager"); }

  /// Without an owner it belongs to the task that is being called now.
  engine::SceneObject* CreateGameObject(std::string_view name, Task* owner = nullptr);
  /// Only what was made here.
  void DeleteGameObject(engine::SceneObject* gameObject);
  void DeleteGameObject(Task* owner);
  /// Drops empty records, if a deletion has left any or when `force`.
  void Reflesh(bool force);
  int32_t GetNumOfGameObject() const { return static_cast<int32_t>(f_gameObjectInfoList.size()); }

  void OnAwake() override;
  void OnUpdate() override { Reflesh(false); }

 private:
  std::vector<GameObjectInfo> f_gameObjectInfoList;
  bool f_removed = false;
};

}  // namespace Orvane

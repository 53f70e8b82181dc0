/*
 * Ties each scene object made here to a task. When TaskManager releases a task's scene objects,
 * the callback set in OnAwake destroys those still recorded for it. Records turn empty as their
 * objects end, and Reflesh sweeps them out, at once or on the next update.
 */
#include "framework/GameObjectManager.h"

#include "framework/TaskManager.h"

namespace Orvane {

using engine::SceneObject;

DEFINE_CLASS(GameObjectManager, Object, "GameObjectManager")

void GameObjectManager::OnAwake() {
  TaskManager::GetInstance()->SetReleaser(TaskManager::Owned::SceneObjects,
                                          [](Task* owner) { GetInstance()->DeleteGameObject(owner); });
}

SceneObject* GameObjectManager::CreateGameObject(std::string_view name, Task* owner) {
  SceneObject* object = scene().Create(name);
  Reflesh(true);
  f_gameObjectInfoList.push_back({object, owner != nullptr ? owner : TaskManager::GetInstance()->GetCurrentTask()});
  return object;
}

void GameObjectManager::DeleteGameObject(SceneObject* gameObject) {
  Reflesh(true);
  if (gameObject == nullptr) return;
  f_removed = true;
  if (std::ranges::any_of(f_gameObjectInfoList,
                          [gameObject](const GameObjectInfo& info) { return info.gameObject == gameObject; }))
    scene().DestroyNow(gameObject);
}

void GameObjectManager::DeleteGameObject(Task* owner) {
  if (owner == nullptr) owner = TaskManager::GetInstance()->GetCurrentTask();
  // What ends may make or end others.
  std::vector<engine::Ref<SceneObject>> going;
  // Only gathers: a record added or erased by a destroy would invalidate this loop's iterators.
  for (const GameObjectInfo& info : f_gameObjectInfoList)
    if (info.owner == owner) going.push_back(info.gameObject);
  for (const auto& object : going)
    if (object) scene().DestroyNow(object);
  Reflesh(true);
}

void GameObjectManager::Reflesh(bool force) {
  // The exchange stands first so that a forced sweep clears the flag too; behind `force` it would
  // be skipped.
  if (std::exchange(f_removed, false) || force)
    std::erase_if(f_gameObjectInfoList, [](const GameObjectInfo& info) { return !info.gameObject; });
}

}  // namespace Orvane

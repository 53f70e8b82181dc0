#include "framework/GameObjectManager.h"

#include "framework/TaskManager.h"

namespace Orvane {

using engine::SceneObject;

DEFINE_CLASS(GameObjectManager, Object, "GameObjectManager")

GameObjectManager::GameObjectInfo::GameObjectInfo(SceneObject* gameObject, Task* owner)
    : gameObject(gameObject), instanceID(gameObject->instanceID()), owner(owner) {}

void GameObjectManager::GameObjectInfo::Delete() {
  if (gameObject) gameObject->scene().DestroyNow(gameObject);
  gameObject = nullptr;
  instanceID = 0;
  owner = nullptr;
}

void GameObjectManager::OnAwake() {
  TaskManager::GetInstance()->SetReleaser(TaskManager::Owned::SceneObjects,
                                          [](Task* owner) { GetInstance()->DeleteGameObject(owner); });
}

SceneObject* GameObjectManager::CreateGameObject(std::string_view name, Task* owner) {
  SceneObject* object = scene().Create(name);
  f_gameObjectList.emplace_back(object, owner != nullptr ? owner : TaskManager::GetInstance()->GetCurrentTask());
  return object;
}

void GameObjectManager::DeleteGameObject(SceneObject* gameObject) {
  if (gameObject == nullptr) return;
  // Records of objects that ended with their parents leave at the same time.
  const int32_t id = gameObject->instanceID();
  std::erase_if(f_gameObjectList, [&](const GameObjectInfo& i) { return !i.gameObject || i.instanceID == id; });
  scene().DestroyNow(gameObject);
}

void GameObjectManager::DeleteGameObject(Task* owner) {
  if (owner == nullptr) owner = TaskManager::GetInstance()->GetCurrentTask();
  std::vector<GameObjectInfo> going;
  std::erase_if(f_gameObjectList, [&](const GameObjectInfo& i) {
    if (i.gameObject && i.owner == owner) going.push_back(i);
    return !i.gameObject || i.owner == owner;
  });
  for (GameObjectInfo& info : going) info.Delete();
}

}  // namespace Orvane

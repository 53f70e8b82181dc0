/*
 * Finds or creates singleton components, gathers their scene objects under one manager object, and
 * takes them down in order. InstanceOf relies on HandleAwake to enter a new component in its slot.
 * DestroySingletons starts a routine that spreads the work over frames: it prepares the singletons
 * that ask for it, and destroys only after these have succeeded.
 */
#include "partner/Singleton.h"

#include "partner/Exceptions.h"

namespace KvSystem {

DEFINE_CLASS(GameBehaviour, engine::Component, "GameBehaviour")
DEFINE_CLASS(SingletonManager, GameBehaviour, SingletonManager::ObjName)

engine::Component& SingletonBase::InstanceOf(const engine::ClassInfo& info, Slot& slot) {
  if (!slot) slot = engine::World::Current().scene().FindComponent(info);
  // The new component is not stored here: its HandleAwake fills the slot, and the check below
  // throws if that did not happen.
  if (!slot) engine::World::Current().scene().Create(info.name)->AddComponent(info);
  if (!slot) throw InvalidOperationException("There is no " + std::string(info.name) + ".");
  return *slot;
}

void SingletonBase::BindParent() {
  const auto* parent = sceneObject()->parent();
  if (parent && parent->name() == SingletonManager::ObjName) return;
  auto* manager = scene().Find(SingletonManager::ObjName);
  if (!manager) {
    manager = scene().Create(SingletonManager::ObjName);
    manager->AddComponent<SingletonManager>();
    manager->survivesSceneChange = true;
  }
  sceneObject()->SetParent(manager);
}

void SingletonBase::HandleAwake() {
  BindParent();
  // Fails when the class named as T is neither the component's own class nor a base of it, as when
  // B derives from Singleton<A>.
  if (!IsA(SingletonClass())) {
    throw std::runtime_error(std::string(classInfo().name) + "はSingleton<T>を不正な形で継承しています");
  }
  if (sceneObject()->GetComponentsInChildren<engine::Component>().size() != 1) {
    throw std::runtime_error(name() + "に" + std::string(classInfo().name) + "以外のコンポーネントがアタッチされています");
  }
  auto& slot = InstanceSlot();
  // The first component keeps the slot, and a later one destroys its own scene object. The slot
  // may hold this component already if InstanceOf found it in the scene before it awoke.
  if (!slot) slot = this;
  if (slot == this) sceneObject()->survivesSceneChange = true;
  else scene().Destroy(sceneObject());
}

std::shared_ptr<IWaitObject<>> SingletonManager::DestroySingletons(bool isReboot) {
  auto request = std::make_shared<PrepareDestroyRequest>();
  StartRoutine(Destroy(isReboot, request));
  return request;
}

engine::Routine SingletonManager::Destroy(bool isReboot, std::shared_ptr<PrepareDestroyRequest> request) {
  // A copy, because the children may change during the frames that pass below. The Refs serve the
  // same end: they turn null when a singleton is destroyed meanwhile.
  const std::vector<engine::SceneObject*> children(sceneObject()->children().begin(), sceneObject()->children().end());
  std::vector<engine::Ref<GameBehaviour>> singletons;
  for (auto* child : children) {
    if (auto* singleton = child->GetComponent<GameBehaviour>()) singletons.emplace_back(singleton);
  }
  co_yield engine::Wait::Frame();

  const auto prepareable = [](GameBehaviour* singleton) { return dynamic_cast<IDestroyPrepareable*>(singleton); };
  std::vector<engine::Ref<GameBehaviour>> preparing;
  for (const auto& singleton : singletons) {
    if (prepareable(singleton)) preparing.push_back(singleton);
  }
  // Priorities 5, 1, 1 become 1, 1, 5, and equal ones keep the order of the children. The
  // comparison does not check for null, so no frame may pass between the gathering above and this
  // sort.
  std::ranges::stable_sort(preparing, [&](const auto& a, const auto& b) {
    return prepareable(a)->PrepareDestroyPriority() < prepareable(b)->PrepareDestroyPriority();
  });
  co_yield engine::Wait::Frame();

  for (const auto& singleton : preparing) {
    if (!singleton) continue;
    const auto prepared = prepareable(singleton)->PrepareDestroy(isReboot);
    while (!prepared->IsDone()) co_yield engine::Wait::Frame();
    if (!prepared->IsSuccess()) {
      // Nothing has been destroyed by now, so the singletons stay, though earlier ones in the
      // order have already been prepared.
      request->Finalized(prepared->ErrorObj());
      co_return;
    }
    co_yield engine::Wait::Frame();
  }

  for (const auto& singleton : singletons) {
    const auto* prepared = prepareable(singleton);
    if (singleton && !(isReboot && prepared && prepared->IsIgnoredReBootDestroy())) scene().Destroy(singleton->sceneObject());
  }
  // A reboot keeps the manager, since the singletons it spares are still its children.
  if (!isReboot) scene().Destroy(sceneObject());
  request->Finalized(nullptr);
}

}  // namespace KvSystem

/*
 * Keeps a list for each kind of drawable and ties every entry to an owning task. Creation puts a
 * component on a scene object, gives it an owner, lets it register and then lists it. Ending takes
 * two steps: the entry exits and its kind is marked, then a later Reflesh, or the next creation of
 * that kind, sweeps out the references that have gone empty. OnAwake hands the task manager
 * callbacks through which a task takes its drawables along when it ends or pauses. Hooks may call
 * back in here, so the loops that end, update or pause entries go by index.
 */
#include "graphics/Graphic.h"

#include "engine/Camera.h"
#include "engine/Events.h"
#include "engine/Numbers.h"
#include "framework/GameState.h"
#include "framework/Input.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"

#include <unordered_set>

namespace Orvane {

using engine::ClassInfo;
using engine::SceneObject;

DEFINE_CLASS(Graphic, Object, "Graphic")

namespace {

/// In this order an exiting task's drawables end, and a task's pause reaches them.
constexpr Graphic::Type REMOVAL_ORDER[] = {Graphic::Type::Camera,         Graphic::Type::Sprite, Graphic::Type::PlaneSprite,
                                           Graphic::Type::MenuSprite,     Graphic::Type::PrimitiveShape,
                                           Graphic::Type::Model,          Graphic::Type::Light};

/// Whoever may own a drawable. Most tasks never do, and each one that ends or pauses asks.
struct DrawableOwners {
  // A task in here may own nothing any more, since removing a single drawable does not take its
  // owner out. The pointers serve only as keys and are not followed.
  std::unordered_set<const Task*> tasks;

  static auto& Get() { return ProgramState<DrawableOwners>().tasks; }
};

// Every way of creation has to pass through here: RemoveRendererTaskOwned and Pause return early
// for a task that is not in the set, and would miss its drawables.
void GiveTo(Task* owner, TransformableObject& entry) {
  owner = TaskManager::OwnerOr(owner);
  entry.SetOwner(owner);
  DrawableOwners::Get().insert(owner);
}

}  // namespace

void Graphic::OnAwake() {
  SetName("Graphic");
  f_eventSystem = sceneObject()->AddComponent<engine::EventSystem>();
  TaskManager* manager = TaskManager::GetInstance();
  manager->SetReleaser(TaskManager::Owned::Renderers, [](Task* owner) { GetInstance()->RemoveRendererTaskOwned(owner); });
  manager->SetRendererPauser([](bool paused, Task* owner) { GetInstance()->Pause(paused, owner); });
  // Comes last because it switches on the event system created above.
  Reset();
}

// Leaves the lists and their owners alone: drawables that exist outlast a reset.
void Graphic::Reset() {
  f_removed.fill(false);
  f_eventSystem->SetEnabled(true);
  SetTouchPanel(Input::GetInstance()->touchPanel());
  ResetWidgets();
}

void Graphic::SetMenuCamera(engine::Camera* camera) { f_menuCamera = camera; }

void Graphic::OnUpdate() {
  // Sweeps before the update, and only the kinds that are marked. Of all kinds just the menu
  // sprites are updated from here; the others depend on calls to their own Update methods.
  Reflesh(false);
  UpdateMenuSprite();
}

void Graphic::SetTouchPanel(TouchPanel* touchPanel) {
  f_touchPanel = touchPanel;
  // The task manager keeps its own setting of the panel, so both have to change together.
  TaskManager::GetInstance()->SetRendererTouchPanel(touchPanel);
}

// Creation

TransformableObject* Graphic::Add(Type type, const ClassInfo& componentType, Task* owner) {
  // Menu sprites stand in the space of the menu camera.
  SceneObject* parent = type == Type::MenuSprite && f_menuCamera ? f_menuCamera->sceneObject() : sceneObject();
  auto* entry = static_cast<TransformableObject*>(scene().Create("", parent)->AddComponent(componentType));
  if (entry == nullptr) return nullptr;
  // The owner is set before OnRegistered, so that the hook can ask for it. The entry is listed
  // only afterwards, so drawables of the same kind that the hook makes stand ahead of it.
  GiveTo(owner, *entry);
  entry->OnRegistered();
  Sweep(type);
  ListOf(type).emplace_back(entry);
  return entry;
}

TransformableObject* Graphic::AddLight(const ClassInfo& componentType, Task* owner, SceneObject* lightGameObject) {
  SceneObject* object = lightGameObject != nullptr ? lightGameObject : scene().Create("", sceneObject());
  // Read before the component is added and put back after it has registered, so that a light on a
  // given object stays where the scene placed it, whatever those steps do to the transform.
  const engine::Vector3 position = object->localPosition(), rotation = object->localEulerAngles(), scale = object->localScale();
  auto* light = static_cast<TransformableObject*>(object->AddComponent(componentType));
  if (light == nullptr) return nullptr;
  GiveTo(owner, *light);
  light->OnRegistered();
  light->SetPosition(position);
  light->SetRotation(rotation);
  light->SetScale(scale);
  Sweep(Type::Light);
  ListOf(Type::Light).emplace_back(light);
  return light;
}

Camera* Graphic::AddCamera(const ClassInfo& componentType, SceneObject* cameraObject, bool usedDefaultSetting, Task* owner,
                           Camera::TargetMode targetMode) {
  Sweep(Type::Camera);
  SceneObject* object = cameraObject != nullptr ? cameraObject : scene().Create();
  const List& cameras = ListOf(Type::Camera);
  // Asks for an enabled listener rather than for an empty list: once the camera that hears is
  // gone, the next new one keeps its listener.
  const bool heard = std::ranges::any_of(cameras, [](const auto& c) {
    return c && static_cast<Camera*>(c.get())->IsAudioListenerEnabled();
  });
  auto* camera = static_cast<Camera*>(object->GetComponent(componentType));
  // A camera already on the object keeps its settings and its place; `usedDefaultSetting` counts
  // only for one that is added here.
  if (camera == nullptr) {
    const engine::Vector3 position = object->localPosition(), rotation = object->localEulerAngles();
    camera = static_cast<Camera*>(object->AddComponent(componentType));
    if (camera == nullptr) return nullptr;
    if (usedDefaultSetting) camera->SetDefaultSetting(targetMode, false);
    camera->SetPosition(usedDefaultSetting ? engine::Vector3() : position);
    camera->SetRotation(usedDefaultSetting ? engine::Vector3() : rotation);
  }
  GiveTo(owner, *camera);
  // Only an object made here moves under this one. A given object keeps its parent.
  if (cameraObject == nullptr) object->SetParent(sceneObject());
  // Only the first camera hears.
  if (heard) camera->DisableAudioListener();
  ListOf(Type::Camera).emplace_back(camera);
  return camera;
}

// The lists

void Graphic::Sweep(Type type) {
  // Later entries move down, so an index into the list does not hold across a sweep.
  std::erase_if(ListOf(type), [](const auto& entry) { return !entry; });
}

void Graphic::Reflesh(Type type) {
  // Clears the mark as it reads it, so a second call without a new removal does nothing.
  if (std::exchange(f_removed[static_cast<size_t>(type)], false)) Sweep(type);
}

void Graphic::Reflesh(bool force) {
  if (force) f_removed.fill(true);
  // A kind has to stand in REMOVAL_ORDER to be swept here, and also to end or pause with its
  // owner.
  for (const Type type : REMOVAL_ORDER) Reflesh(type);
}

// Does not mark the kind. The callers do that, or the next Reflesh would pass it over.
void Graphic::End(Type type, TransformableObject* entry) {
  if (type == Type::MenuSprite) ForgetButtons(entry);
  entry->Exit();
}

void Graphic::Remove(Type type, TransformableObject* entry) {
  Sweep(type);
  const List& list = ListOf(type);
  // Null and pointers that are not listed under this kind are ignored, so an entry must be removed
  // by its own kind.
  if (entry != nullptr && std::find(list.begin(), list.end(), entry) != list.end()) End(type, entry);
  f_removed[static_cast<size_t>(type)] = true;
}

void Graphic::RemoveOwned(Type type, Task* owner) {
  owner = TaskManager::OwnerOr(owner);
  // An ending drawable may end others, or make some.
  for (size_t i = 0; i < ListOf(type).size(); i++) {
    // Looked up anew each round, because a hook may make the list grow and move in memory. Entries
    // that the hooks add for the same owner land at the end and are ended by this loop too.
    TransformableObject* entry = ListOf(type)[i];
    if (entry == nullptr || entry->GetOwner() != owner) continue;
    End(type, entry);
    f_removed[static_cast<size_t>(type)] = true;
  }
}

void Graphic::RemoveRendererTaskOwned(Task* owner) {
  owner = TaskManager::OwnerOr(owner);
  // Most tasks leave here without a walk through the lists. Erasing comes before the removal, so a
  // drawable made for this owner by an ending one enters it into the set again.
  if (DrawableOwners::Get().erase(owner) == 0) return;
  for (const Type type : REMOVAL_ORDER) RemoveOwned(type, owner);
}

void Graphic::Update(Type type) {
  const List& list = ListOf(type);
  // The count is taken once, so with 5 entries a sixth added by a hook waits for the next update.
  // The second test stops the loop if a hook's sweep has shortened the list.
  for (size_t i = 0, count = list.size(); i < count && i < list.size(); i++)
    if (TransformableObject* entry = list[i]) entry->OnGraphicUpdate();
}

void Graphic::PauseAll(Type type, bool paused) {
  const List& list = ListOf(type);
  // Bounded as in Update: entries made by a hook during the loop do not get this call.
  for (size_t i = 0, count = list.size(); i < count && i < list.size(); i++)
    if (TransformableObject* entry = list[i]) entry->OnPause(paused);
}

void Graphic::PauseOwned(Type type, bool paused, Task* owner) {
  owner = TaskManager::OwnerOr(owner);
  const List& list = ListOf(type);
  for (size_t i = 0, count = list.size(); i < count && i < list.size(); i++)
    if (TransformableObject* entry = list[i]; entry != nullptr && entry->GetOwner() == owner) entry->OnPause(paused);
}

void Graphic::Pause(bool paused, Task* owner) {
  owner = TaskManager::OwnerOr(owner);
  if (!DrawableOwners::Get().contains(owner)) return;
  for (const Type type : REMOVAL_ORDER) PauseOwned(type, paused, owner);
}

TransformableObject* Graphic::FindParent(Type type, int32_t instanceID) const {
  // Asks the entries one by one, in the order of their creation, and the first that holds the part
  // wins.
  for (const auto& entry : ListOf(type))
    if (entry && entry->HasPart(instanceID)) return entry;
  return nullptr;
}

Camera* Graphic::GetCamera(int32_t renderLayer) const {
  for (const auto& entry : ListOf(Type::Camera))
    if (auto* camera = static_cast<Camera*>(entry.get()); camera != nullptr && camera->CheckRenderLayer(renderLayer))
      return camera;
  return nullptr;
}

std::vector<Camera*> Graphic::GetCameraList(int32_t renderLayer) const {
  std::vector<Camera*> cameras;
  for (const auto& entry : ListOf(Type::Camera))
    if (auto* camera = static_cast<Camera*>(entry.get()); camera != nullptr && camera->CheckRenderLayer(renderLayer))
      cameras.push_back(camera);
  return cameras;
}

void Graphic::ClearTimeFinishedForSetting() {
  for (const List& list : f_lists)
    for (const auto& entry : list)
      if (entry) entry->ClearTimeFinishedForSetting();
}

std::string Graphic::DumpGraphicObjectList(bool shownDetail) const {
  std::string text;
  std::string_view lastClass;
  // Cameras and lights are left out. Sorting happens within a kind, so the slowest entry of all
  // need not come first in the text.
  for (const Type type : {Type::Model, Type::MenuSprite, Type::Sprite, Type::PlaneSprite, Type::PrimitiveShape}) {
    std::vector<const TransformableObject*> entries;
    // Without detail, entries whose recorded time is 0 are dropped.
    for (const auto& entry : ListOf(type))
      if (entry && (shownDetail || entry->GetTimeFinishedForSetting() != 0)) entries.push_back(entry);
    std::ranges::stable_sort(entries, [](const auto* a, const auto* b) {
      return static_cast<int32_t>((a->GetTimeFinishedForSetting() - b->GetTimeFinishedForSetting()) * 1000) > 0;
    });
    for (const TransformableObject* entry : entries) {
      const std::string_view name = entry->classInfo().name;
      // Entries are sorted by time and not by class, so a class gets its heading again whenever
      // another one stood in between.
      if (name != lastClass) text += "\n【" + std::string(lastClass = name) + "】\n";
      const Task* owner = entry->GetOwner();
      // Times are kept in seconds and shown in milliseconds: 0.0125 is written as 12.5.
      text += "[" + engine::ToText(entry->GetTimeFinishedForSetting() * 1000, "000.00") + "ms]" +
              (entry->GetFileName().empty() ? "None" : entry->GetFileName()) + " (" +
              (owner != nullptr ? owner->GetName() : "None") + ")\n";
    }
  }
  return text;
}

}  // namespace Orvane

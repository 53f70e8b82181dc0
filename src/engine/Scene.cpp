/*
 * Carries components from attachment through awake, enable, start and the per-frame passes to
 * their end, and keeps the lists that look-ups and passes read. Death has two stages: DestroyTree
 * and Remove run the last hooks, end the references and move the object to f_dead; FreeDead later
 * clears the lists and releases the memory. f_depth counts the hooks and walks in progress, and
 * memory is released while it is zero, so a plain pointer held across a hook stays readable.
 */
#include "engine/Scene.h"

#include "engine/RectTransform.h"
#include "engine/World.h"

namespace engine {

const ClassInfo& Component::Class() {
  static const ClassInfo info{.name = "engine.Component", .base = &Object::Class()};
  return info;
}

void Component::SetEnabled(bool enabled) {
  if (f_enabled == enabled) return;
  f_enabled = enabled;
  // Without an object there is no scene to tell yet; WakeUp reads the flag later.
  if (f_object != nullptr) scene().TellEnabled(this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
  const auto started = std::make_shared<Routine>(std::move(routine));
  // Listed before its first step, which may stop it.
  scene().f_routines.push_back({Ref<Component>(this), started, scene().f_inFrame});
  // An exception in the first step is reported by Guard and does not reach the caller. The local
  // shared pointer keeps the coroutine alive even if its list entry goes.
  scene().Guard(this, [&] { started->Resume(); });
  return {started};
}

void Component::StopRoutines() {
  // Clears owners without erasing, because RunRoutines may be walking this list by index. It skips
  // entries without an owner and erases them after its walk.
  for (auto& running : scene().f_routines)
    if (running.owner == this) running.owner = nullptr;
}

Scene::Scene() = default;

Scene::~Scene() {
  // What the hooks of the end create goes as well.
  ++f_depth;
  while (!f_roots.empty()) DestroyNow(f_roots.back());
  while (!f_templates.empty()) DestroyNow(f_templates.back());
  // The dead still have their memory here, so destructors of a coroutine's locals can read them.
  f_routines.clear();
  --f_depth;
  FreeDead();
}

SceneObject* Scene::Create(std::string_view name, SceneObject* parent) {
  auto* object = new SceneObject(*this);
  object->f_name = name;
  (parent != nullptr ? parent->f_children : f_roots).push_back(object);
  object->f_parent = parent;
  // Below an inactive parent the object starts inactive although its own flag is true.
  object->f_active = parent == nullptr || parent->f_active;
  object->f_template = parent != nullptr && parent->f_template;
  ++f_objectCount;
  return object;
}

SceneObject* Scene::CreateTemplate(std::string_view name) {
  SceneObject* object = Create(name);
  // Create has just put it last among the roots. Among the templates, Find and FindByInstanceID do
  // not reach it.
  f_roots.pop_back();
  f_templates.push_back(object);
  object->f_template = true;
  object->f_active = false;
  return object;
}

// Life of components

void Scene::Attach(Component* component) {
  if (component->f_object->f_template) return;
  static int32_t numClasses = 0;
  const ClassInfo& info = *component->f_class;
  // Numbers are shared by all scenes and given once per class. A new scene may therefore meet
  // number 7 first, with 12 given out, and makes 12 slots at once.
  if (info.number < 0) info.number = numClasses++;
  if (static_cast<size_t>(info.number) >= f_classes.size()) f_classes.resize(numClasses);
  f_classes[info.number].info = &info;
  f_classes[info.number].components.push_back(component);
  // Each pass is one bit of `hooks`: 0b1010 joins Frame and Late. Newcomers wait in `added`, since
  // growing `entries` would disturb a pass that is walking it.
  for (int pass = 0; pass < PassCount; pass++)
    if (info.hooks & (1u << pass)) f_passes[pass].added.push_back({component, info.order});
}

void Scene::WakeUp(Component* component) {
  if (component->f_object->f_template || component->f_awake) return;
  component->f_awake = true;
  Guard(component, [&] { component->HandleAwake(); });
  TellEnabled(component);
}

// f_enableTold is the state last reported, so enable and disable hooks alternate. Switching off a
// component whose object is already inactive changes nothing here and calls no hook. The flag is
// set before the hook, so that a nested call compares with the new state.
void Scene::TellEnabled(Component* component) {
  if (!component->f_awake || !component->alive()) return;
  const bool enabled = component->isActiveAndEnabled();
  if (component->f_enableTold == enabled) return;
  component->f_enableTold = enabled;
  MarkPasses(*component->f_class);
  // Switched off and on again before its start, a component is listed twice; f_started makes
  // RunStarts pass over the second entry.
  if (enabled && !component->f_started) f_starts.emplace_back(component);
  Guard(component, [&] { enabled ? component->HandleEnable() : component->HandleDisable(); });
}

void Scene::MarkPasses(const ClassInfo& info) {
  for (int pass = 0; pass < PassCount; pass++)
    if (info.hooks & (1u << pass)) f_passes[pass].stale = true;
}

template <class F>
void Scene::Guard(Component* component, F hook) {
  ++f_depth;
  try {
    hook();
  } catch (const std::exception& error) {
    // One broken hook must not take the others of this pass with it.
    World::Current().ReportHookError(component->classInfo().name, error.what());
  }
  // Nothing is freed here even at zero, because callers go on using the pointer: WakeUp hands it
  // to TellEnabled after the awake hook.
  --f_depth;
}

void Scene::Destroy(Object* object) {
  if (object == nullptr || !object->alive()) return;
  if (SceneObject* o = Cast<SceneObject>(object)) o->f_destroyQueued = true;
  // The queue holds references, so an object that ends before the sweep reads as null there and is
  // passed over.
  f_queued.emplace_back(object);
}

void Scene::DestroyNow(Object* object) {
  if (object == nullptr || !object->alive()) return;
  if (SceneObject* o = Cast<SceneObject>(object)) {
    // Hidden first, as one: every hook of the end sees the others still alive.
    o->f_activeSelf = false;
    o->UpdateActive();
    DestroyTree(o);
  } else {
    auto* component = static_cast<Component*>(object);
    // Remove leaves the memory in f_dead, so the component's fields can still be read below.
    Remove(component);
    if (SceneObject* o = component->f_object) {
      std::erase(o->f_components, component);
      if (component->f_class == &RectTransform::Class()) o->f_rect = nullptr;
    }
  }
  if (f_depth == 0) FreeDead();
}

void Scene::DestroyTree(SceneObject* object) {
  if (!object->alive()) return;
  while (!object->f_children.empty()) {
    SceneObject* child = object->f_children.back();
    DestroyTree(child);
    // If the child is still last, for instance because the call returned at once for a dead one,
    // it has to go or this loop would not end.
    if (!object->f_children.empty() && object->f_children.back() == child) object->f_children.pop_back();
  }
  while (!object->f_components.empty()) {
    Component* component = object->f_components.back();
    Remove(component);
    // Hooks may change the list, hence the test. With A, B, C, if C's destroy hook adds D, C is
    // not last and stays for now. D is removed next, then C comes up again, Remove returns at once
    // because it is dead, and it is popped.
    if (!object->f_components.empty() && object->f_components.back() == component) object->f_components.pop_back();
  }
  // A hook of the end may have ended it itself.
  if (!object->alive()) return;
  object->Detach();
  std::erase(f_templates, object);
  object->EndRefs();
  f_dead.emplace_back(object);
  --f_objectCount;
}

// The hooks mirror what the component was told: disable if its last report was enabled, destroy if
// it was awakened. One that never woke ends silently.
void Scene::Remove(Component* component) {
  if (!component->alive()) return;
  if (component->f_enableTold) {
    component->f_enableTold = false;
    Guard(component, [&] { component->HandleDisable(); });
  }
  if (component->f_awake) Guard(component, [&] { component->HandleDestroy(); });
  // If a hook has ended it already, a second entry in f_dead would delete it twice.
  if (!component->alive()) return;
  component->EndRefs();
  f_dead.emplace_back(component);
  const ClassInfo& info = *component->f_class;
  // Components of templates were not attached, so their class may have no number or no slot here.
  if (info.number >= 0 && static_cast<size_t>(info.number) < f_classes.size()) f_classes[info.number].holes = true;
  for (int pass = 0; pass < PassCount; pass++)
    if (info.hooks & (1u << pass)) f_passes[pass].holes = f_passes[pass].stale = true;
}

// Call it while no pass is running: erasing shifts the positions that a pass walks by. The lists
// are cleared before the memory goes, because the test for dead entries reads the components
// themselves.
void Scene::FreeDead() {
  if (f_dead.empty()) return;
  for (ClassMembers& members : f_classes)
    if (std::exchange(members.holes, false)) std::erase_if(members.components, [](Component* c) { return !c->alive(); });
  for (PassList& pass : f_passes) {
    if (!std::exchange(pass.holes, false)) continue;
    // `live` holds positions in `entries`, which are wrong after the erase.
    pass.stale = true;
    std::erase_if(pass.entries, [](const Entry& e) { return !e.component->alive(); });
    std::erase_if(pass.added, [](const Entry& e) { return !e.component->alive(); });
  }
  // Destructors may end further objects.
  const auto dead = std::exchange(f_dead, {});
}

// The frame

void Scene::RunStarts() {
  // A start may make others active: they start in the same sweep.
  for (size_t i = 0; i < f_starts.size(); i++) {
    Component* component = f_starts[i];
    // One that is switched off now loses its place when the list is cleared; TellEnabled lists it
    // again once it is switched on.
    if (component == nullptr || component->f_started || !component->isActiveAndEnabled()) continue;
    component->f_started = true;
    Guard(component, [&] { component->HandleStart(); });
  }
  f_starts.clear();
}

void Scene::RunPass(Pass pass, void (Component::*hook)()) {
  PassList& list = f_passes[pass];
  if (!list.added.empty()) {
    const auto before = [](const Entry& a, const Entry& b) { return a.order < b.order; };
    // Both steps are stable, so equal orders run in order of attachment. Entries A0, B5 and
    // newcomers C5, D0 become A0, D0, B5, C5. The merge relies on `entries` being sorted already.
    std::ranges::stable_sort(list.added, before);
    const auto middle = static_cast<std::ptrdiff_t>(list.entries.size());
    list.entries.insert(list.entries.end(), list.added.begin(), list.added.end());
    std::inplace_merge(list.entries.begin(), list.entries.begin() + middle, list.entries.end(), before);
    list.added.clear();
    list.stale = true;
  }
  // Most of a match's components are switched off, and which of them are changes only every few ticks.
  if (std::exchange(list.stale, false)) {
    list.live.clear();
    for (uint32_t i = 0; i < list.entries.size(); ++i)
      if (const Component* c = list.entries[i].component; c->alive() && c->isActiveAndEnabled()) list.live.push_back(i);
  }
  ++f_depth;
  // Nothing joins or leaves `entries` while hooks run. Once a hook has switched something on or off, the rest of the pass
  // looks at everybody.
  const uint32_t count = static_cast<uint32_t>(list.entries.size());
  // With live positions 1, 4, 7 of 9 entries, a hook at 4 that switches something on or off makes
  // the walk go on with 5, 6, 7, 8. What was switched on at 3 waits for the next pass.
  for (size_t next = 0, i = 0;; ++i) {
    if (!list.stale) {
      if (next == list.live.size()) break;
      i = list.live[next++];
    } else if (i >= count) {
      break;
    }
    Component* component = list.entries[i].component;
    if (!component->alive() || !component->isActiveAndEnabled()) continue;
    try {
      // Catches components that became active after RunStarts, so their start still comes before
      // their first hook.
      if (!component->f_started) {
        component->f_started = true;
        component->HandleStart();
        // Its own start may have ended it or switched it off.
        if (!component->alive() || !component->isActiveAndEnabled()) continue;
      }
      (component->*hook)();
    } catch (const std::exception& error) {
      World::Current().ReportHookError(component->classInfo().name, error.what());
    }
  }
  if (--f_depth == 0) FreeDead();
}

void Scene::RunTick() { RunPass(Tick, &Component::HandleTick); }
void Scene::RunAnimate() { RunPass(Animate, &Component::HandleAnimate); }
void Scene::RunLate() { RunPass(Late, &Component::HandleLate); }

void Scene::RunFrame() {
  f_inFrame = true;
  std::vector<Message> messages;
  {
    const std::lock_guard lock(f_messageLock);
    // Taken out in one go so that the lock is free while hooks run: a hook that calls SendText
    // would otherwise block on it. Its text arrives in the next frame.
    messages.swap(f_messages);
  }
  for (const Message& message : messages) {
    SceneObject* object = Find(message.object);
    if (object == nullptr) continue;
    // A copy, since a text hook may add or remove components. Those that die keep their memory at
    // least until the pass below ends.
    const std::vector<Component*> components = object->f_components;
    for (Component* c : components)
      if (c->alive()) Guard(c, [&] { c->HandleText(message.method, message.text); });
  }
  RunPass(Frame, &Component::HandleFrame);
  f_inFrame = false;
}

void Scene::RunRoutines(float deltaTime) {
  // Routines started on the way have had their first step and wait for the next frame.
  ++f_depth;
  for (size_t i = 0, count = f_routines.size(); i < count; i++) {
    // Held by value, because a step may start routines and so move the list's storage.
    const std::shared_ptr<Routine> routine = f_routines[i].routine;
    Component* owner = f_routines[i].owner;
    // The exchange stands first so that the mark is cleared in any case. A routine begun in a
    // frame hook thus skips one round, and its seconds do not count down in the frame it began.
    if (std::exchange(f_routines[i].fresh, false) || owner == nullptr || routine->done()) continue;
    Guard(owner, [&] { routine->Advance(deltaTime); });
  }
  std::erase_if(f_routines, [](const Running& r) { return !r.owner || r.routine->done(); });
  if (--f_depth == 0) FreeDead();
}

void Scene::RunDestructions() {
  // What is queued by the hooks of the end goes in the same sweep.
  ++f_depth;
  for (size_t i = 0; i < f_queued.size(); i++) {
    // Copied out before the call, as a hook that queues more may move the vector's storage.
    Object* object = f_queued[i];
    DestroyNow(object);
  }
  f_queued.clear();
  // A hook may ask for this, too: the pass that it runs in still walks over the dead.
  if (--f_depth == 0) FreeDead();
}

template <class F>
void Scene::TellAll(F hook) {
  const auto all = AllOf(Component::Class());
  // AllOf answers with a view of f_found, which any look-up inside a hook overwrites.
  const std::vector<Component*> components(all.begin(), all.end());
  ++f_depth;
  for (Component* c : components)
    if (c->alive()) Guard(c, [&] { hook(*c); });
  --f_depth;
}

void Scene::TellPause(bool paused) {
  TellAll([&](Component& c) { c.HandlePause(paused); });
}

void Scene::TellQuit() {
  TellAll([](Component& c) { c.HandleQuit(); });
}

// Look-ups

namespace {
SceneObject* FindIn(std::span<SceneObject* const> objects, std::string_view name) {
  for (SceneObject* o : objects) {
    // Leaves out the whole subtree. The object's own flag is enough, since the search comes down
    // through active parents.
    if (!o->activeSelf()) continue;
    if (o->name() == name) return o;
    if (SceneObject* found = FindIn(o->children(), name)) return found;
  }
  return nullptr;
}

// Unlike the search by name, this one also goes through inactive objects. An object is tested
// before its components, and those before its children.
Object* FindIDIn(std::span<SceneObject* const> objects, int32_t id) {
  for (SceneObject* o : objects) {
    if (o->instanceID() == id) return o;
    for (Component* c : o->components())
      if (c->instanceID() == id) return c;
    if (Object* found = FindIDIn(o->children(), id)) return found;
  }
  return nullptr;
}
}  // namespace

SceneObject* Scene::Find(std::string_view name) const { return FindIn(f_roots, name); }
Object* Scene::FindByInstanceID(int32_t id) const { return FindIDIn(f_roots, id); }

Component* Scene::FindComponent(const ClassInfo& info) const {
  // This refills f_found, so a span from an earlier AllOf is no longer valid.
  const auto all = AllOf(info);
  const auto found = std::ranges::find_if(all, [](Component* c) { return c->isActiveAndEnabled(); });
  return found != all.end() ? *found : nullptr;
}

std::span<Component* const> Scene::AllOf(const ClassInfo& info) const {
  f_found.clear();
  int classes = 0;
  for (const ClassMembers& members : f_classes) {
    // The test for empty must come first: slots of classes that this scene has not met have a null
    // `info`.
    if (members.components.empty() || !members.info->IsA(info)) continue;
    ++classes;
    for (Component* c : members.components)
      if (c->alive()) f_found.push_back(c);
  }
  // One class is in order already. With several, ids 3, 9 of one and 5 of another are gathered as
  // 3, 9, 5 and need sorting.
  if (classes > 1)
    std::ranges::sort(f_found, [](Component* a, Component* b) { return a->instanceID() < b->instanceID(); });
  return f_found;
}

// The name is looked up at delivery, so the object need not exist yet. If no active object bears
// it then, the text is dropped.
void Scene::SendText(std::string object, std::string method, std::string text) {
  const std::lock_guard lock(f_messageLock);
  f_messages.push_back({std::move(object), std::move(method), std::move(text)});
}

}  // namespace engine

#pragma once

#include "engine/World.h"
#include "partner/Disposable.h"

#include <algorithm>
#include <map>
#include <typeindex>
#include <vector>

/// Tells what has happened to whoever wants to know, without either knowing the other. Events are records, and each kind has
/// listeners of its own: a base is another kind. Main thread only.
///
///   f_handle = DomainEvents::RegisterCallback<MasterVersionChangedEvent>([](const auto& event) { … event.Version … });
///   DomainEvents::Raise(MasterVersionChangedEvent{"17"});
namespace T3K::DomainEvents {

/// Who listens, in the order of registration.
class CallbackContainer : public std::enable_shared_from_this<CallbackContainer> {
 public:
  /// Disposing the answer takes the callback off again.
  template <class TEvent>
  std::shared_ptr<KvSystem::IDisposable> Add(std::function<void(const TEvent&)> callback) {
    auto held = std::make_shared<const Callback>([callback = std::move(callback)](const void* event) {
      callback(*static_cast<const TEvent*>(event));
    });
    f_callbacks[typeid(TEvent)].push_back(held);
    return KvSystem::SimpleDisposable::Create([container = weak_from_this(), held] {
      if (const auto self = container.lock()) std::erase(self->f_callbacks[typeid(TEvent)], held);
    });
  }

  /// Calls those that were there when it began. The first that throws is the last that is called.
  template <class TEvent>
  void Raise(const TEvent& event) const {
    const auto found = f_callbacks.find(typeid(TEvent));
    if (found == f_callbacks.end()) return;
    for (const auto& callback : std::vector(found->second)) (*callback)(&event);
  }

 private:
  using Callback = std::function<void(const void* event)>;

  std::map<std::type_index, std::vector<std::shared_ptr<const Callback>>> f_callbacks;
};

/// The one of this world. Another one may take its place, and then hears alone.
inline std::shared_ptr<CallbackContainer>& Container() {
  struct Held {
    std::shared_ptr<CallbackContainer> container = std::make_shared<CallbackContainer>();
  };
  return engine::World::Current().State<Held>().container;
}

template <class TEvent>
std::shared_ptr<KvSystem::IDisposable> RegisterCallback(std::function<void(const TEvent&)> callback) {
  return Container()->Add<TEvent>(std::move(callback));
}
template <class TEvent>
void Raise(const TEvent& event) {
  std::shared_ptr(Container())->Raise(event);
}

}  // namespace T3K::DomainEvents

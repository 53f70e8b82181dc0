#pragma once
#include "engine/Scene.h"
#include "engine/World.h"
#include "partner/Event.h"
#include "partner/WaitObject.h"

namespace KvSystem {

/// One object for the whole program, made on first use from any thread.
template <class T> class AssemblySingleton {
 public:
  static T& Instance() {
    static T instance;
    return instance;
  }
  static bool IsInstanceExist() { return f_exists; }

 protected:
  AssemblySingleton() { f_exists = true; }

 private:
  inline static std::atomic<bool> f_exists = false;
};

/// A component that tells of its end, once.
class GameBehaviour : public engine::Component {
 public:
  DECLARE_CLASS()

  Event<GameBehaviour&> DestroyEvent;

  void HandleDestroy() override { DestroyEvent.RaiseOnce(*this); }
};

/// What the singletons below share: a scene object of their own, named after the class, under that of the manager.
class SingletonBase : public GameBehaviour {
 public:
  virtual void BindParent();
  /// Throws when the class or its scene object is not as a singleton must be. Subclasses call it first.
  void HandleAwake() override;

 protected:
  /// The one component of a class in this world; null once it has been destroyed.
  using Slot = engine::Ref<engine::Component>;

  static engine::Component& InstanceOf(const engine::ClassInfo& info, Slot& slot);
  virtual const engine::ClassInfo& SingletonClass() const = 0;
  virtual Slot& InstanceSlot() const = 0;
};

/// A service that lives on a scene object of its own and survives changes of scene. Made on first use; main thread only.
/// T is the class itself, with DECLARE_CLASS and GameBehaviour as the base in its class record.
template <class T> class Singleton : public SingletonBase {
 public:
  static T& Instance() { return static_cast<T&>(InstanceOf(T::Class(), CurrentSlot())); }
  static bool IsInstanceExist() { return engine::World::exists() && CurrentSlot(); }

 protected:
  const engine::ClassInfo& SingletonClass() const final { return T::Class(); }
  Slot& InstanceSlot() const final { return CurrentSlot(); }

 private:
  struct State {
    Slot slot;
  };
  static Slot& CurrentSlot() { return engine::World::Current().State<State>().slot; }
};

/// A singleton that has work to finish before it may be destroyed.
class IDestroyPrepareable {
 public:
  virtual ~IDestroyPrepareable() = default;
  virtual int32_t PrepareDestroyPriority() const = 0;  ///< lower ones prepare first
  virtual std::shared_ptr<IWaitObject<>> PrepareDestroy(bool isReboot) = 0;
  virtual bool IsIgnoredReBootDestroy() const = 0;  ///< a reboot prepares it, but leaves it alive
};

using PrepareDestroyRequest = AsyncResult<>;

/// The parent of all singletons, and their orderly end.
class SingletonManager : public GameBehaviour {
 public:
  DECLARE_CLASS()
  static constexpr std::string_view ObjName = "SingletonManager";

  /// Prepares the singletons one after the other, then destroys them all. If one cannot prepare, all stay.
  std::shared_ptr<IWaitObject<>> DestroySingletons(bool isReboot);

 private:
  engine::Routine Destroy(bool isReboot, std::shared_ptr<PrepareDestroyRequest> request);
};

}  // namespace KvSystem

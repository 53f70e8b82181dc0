#pragma once

#include "framework/Task.h"

#include <typeinfo>
#include <vector>

namespace Orvane {

/// A short visual effect. It runs in a slot of `Effect`, ends by itself or with it, and is known by its class.
class EffectObject : public Task {
 public:
  void OnAwake() override { SetName("EffectObject"); }
  /// Something else than the pitch is seen from now on: nothing hangs over its places any more.
  virtual void OnClipBegan() {}
};

/// Runs the effects, of which no more live at once than it has slots. A question for a class does not mean its subclasses.
class Effect final : public Task {
 public:
  static constexpr int32_t DEFAULT_EFFECT_OBJECT_MAX = 50;

  /// `Entry(MakeTask<Telop>(...))`; null when every slot is taken, and the effect then never starts.
  template <class T>
  T* Entry(const engine::Own<T>& effectObject) {
    return Enter(effectObject.get()) ? effectObject.get() : nullptr;
  }
  /// Ends all that run.
  void SetEffectObjectMax(int32_t max);
  void CancelAll();
  template <class T>
  void CancelAllBut() {
    const auto running = f_effectObjects;
    for (const auto& effect : running)
      if (!Is<T>(effect)) Cancel(effect.get());
  }
  void OnClipBegan();
  template <class T>
  void Cancel() {
    for (T* effect : GetEffectObjects<T>()) effect->Exit();
  }
  /// `Cancel(GetEffectObjects<Telop>())`.
  template <class T>
  void Cancel(const std::vector<T*>& effectObjects) {
    for (T* effect : effectObjects) Cancel(effect);
  }
  void Cancel(EffectObject* effectObject);
  int32_t GetNumOfPlayingEffects() const { return f_numOfPlayingEffects; }

  template <class T>
  T* GetEffectObject() const {
    const auto found =
        std::ranges::find_if(f_effectObjects, [](const auto& effect) { return Is<T>(effect) && !effect->IsExited(); });
    return found != f_effectObjects.end() ? static_cast<T*>(found->get()) : nullptr;
  }
  /// Those that have not ended.
  template <class T>
  std::vector<T*> GetEffectObjects() const {
    std::vector<T*> found;
    for (const auto& effect : f_effectObjects)
      if (Is<T>(effect) && !effect->IsExited()) found.push_back(static_cast<T*>(effect.get()));
    return found;
  }
  /// One that has ended counts until its slot is free.
  template <class T>
  bool IsPlaying() const { return std::ranges::any_of(f_effectObjects, [](const auto& effect) { return Is<T>(effect); }); }

  void OnAwake() override;
  void OnLateUpdate() override;

 private:
  template <class T>
  static bool Is(const engine::Own<EffectObject>& effect) {
    const EffectObject* object = effect.get();
    return object != nullptr && typeid(*object) == typeid(T);
  }
  bool Enter(EffectObject* effectObject);

  std::vector<engine::Own<EffectObject>> f_effectObjects;
  int32_t f_numOfPlayingEffects = 0;
};

}  // namespace Orvane

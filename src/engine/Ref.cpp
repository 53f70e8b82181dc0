/*
 * Gives each target a slot whose generation its handles compare with their own. Ending a target
 * raises the generation; its destructor puts the slot back for the next one.
 */
#include "engine/Ref.h"

namespace engine {

RefTarget::Life* RefTarget::f_freeLives = nullptr;

RefTarget::Life* RefTarget::TakeLife() {
  if (f_freeLives == nullptr) {
    static std::vector<std::unique_ptr<Life[]>> chunks;
    constexpr int CHUNK = 1024;
    Life* chunk = chunks.emplace_back(std::make_unique<Life[]>(CHUNK)).get();
    for (int i = 0; i < CHUNK; i++) chunk[i].next = i + 1 < CHUNK ? &chunk[i + 1] : nullptr;
    f_freeLives = chunk;
  }
  return std::exchange(f_freeLives, f_freeLives->next);
}

RefTarget::RefTarget() : f_life(TakeLife()), f_generation(f_life->generation) {}

RefTarget::~RefTarget() {
  EndRefs();
  f_life->next = std::exchange(f_freeLives, f_life);
}

// A second call changes nothing, so the destructor may follow an earlier end.
void RefTarget::EndRefs() {
  if (alive()) ++f_life->generation;
}

}  // namespace engine

#include "framework/GameState.h"

#include <utility>
#include <vector>

namespace Orvane {

namespace {
struct States {
  std::vector<std::function<void()>> forget;
};
States& Known() { return engine::World::Current().State<States>(); }
}  // namespace

void Details::AddGameState(std::function<void()> forget) { Known().forget.push_back(std::move(forget)); }

void ForgetGameStates() {
  // The youngest may lean on the older ones.
  for (auto& known = Known().forget; !known.empty();) {
    const auto forget = std::move(known.back());
    known.pop_back();
    forget();
  }
}

}  // namespace Orvane

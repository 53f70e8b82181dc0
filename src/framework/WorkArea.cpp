#include "framework/WorkArea.h"

#include "engine/World.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
struct Holder {
  std::unique_ptr<WorkArea> work = std::make_unique<WorkArea>();
};
}  // namespace

WorkArea& Work() { return *engine::World::Current().State<Holder>().work; }
void RenewWork() { engine::World::Current().State<Holder>().work = std::make_unique<WorkArea>(); }

}  // namespace Orvane

#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "scenes/Menus.h"
#include "scenes/Scenes.h"

using namespace Orvane;

namespace {

struct ShownLayout {
  std::string name;
};

class LayoutMain final : public TrialMain {
  void Begin() override { AddTask(MakeTask<TrialScreen>(engine::World::Current().State<ShownLayout>().name, 0)); }
};

}  // namespace

bool BuildLayout(engine::Scene& scene, const std::string& name) {
  if (engine::Resources::Get().Load<engine::Template>(name) == nullptr) return false;
  engine::World::Current().State<ShownLayout>().name = name;
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<LayoutMain>(); });
  return true;
}

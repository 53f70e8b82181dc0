#include "screens/startup/K4.h"

#include "framework/TaskManager.h"
#include "screens/startup/Main.h"

namespace Orvane {

DEFINE_CLASS(K4, StartingObject, "K4")

void K4::OnUpdate() {
  if (!f_systemInitalized && !engine::World::Current().splashFinished) return;
  // The next game waits for a frame: at the end of this one goes what the last has left.
  if (f_systemInitalized) {
    f_systemInitalized = f_main && !f_main->IsExited();
    return;
  }
  f_systemInitalized = true;
  InitSystem();
  f_main = taskManager()->Add(MakeTask<Main>());
}

}  // namespace Orvane

#pragma once

#include "engine/Ref.h"

#include <string>
#include <string_view>

namespace engine {
class World;
}

namespace Orvane {

class PerformanceViewer;

/// What those who make the game lay over it while it runs, named by a list such as "shapes,taps=7".
class DevTools {
 public:
  ~DevTools();
  /// Empty when every name was understood, else what there is.
  std::string Start(engine::World& world, std::string_view names);

  void BeginFrame();
  void EndFrame();

 private:
  engine::Ref<PerformanceViewer> f_performance;
  /// The player is written down at the end.
  bool f_player = false;
};

}  // namespace Orvane

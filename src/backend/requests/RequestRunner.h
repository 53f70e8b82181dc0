#pragma once

#include "engine/Scene.h"

namespace Orvane::Network {

/// Carries what requests wait for. It ends with the tasks of a run, so that a restarted game hears no answers of the one
/// before.
class RequestRunner final : public engine::Component {
 public:
  DECLARE_CLASS()

  /// On the object that `NetworkManager` has made, else on one of its own.
  static void Run(engine::Routine routine);
};

}  // namespace Orvane::Network

#pragma once

#include "framework/Object.h"

namespace Orvane {

/// On the first scene's object, beside the system configuration: brings up the singletons that all tasks need.
class StartingObject : public Object {
 public:
  DECLARE_CLASS()

  /// May be called again: a soft restart keeps the singletons and begins their state anew.
  void InitSystem();

  /// A game that wants to start later does not call the base here, but `InitSystem` when it is ready.
  void OnAwake() override { InitSystem(); }
  void HandleAwake() override;
};

}  // namespace Orvane

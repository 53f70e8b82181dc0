#pragma once

#include "framework/StartingObject.h"

namespace Orvane {

class Main;

/// Brings up the game, and again whenever the main task has ended: that is the soft restart.
class K4 final : public StartingObject {
 public:
  DECLARE_CLASS()

  void OnAwake() override { SetName("K4"); }
  void OnUpdate() override;

 private:
  bool f_systemInitalized = false;
  engine::Ref<Main> f_main;
};

}  // namespace Orvane

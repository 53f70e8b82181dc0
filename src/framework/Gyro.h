#pragma once

#include "engine/Vector.h"

namespace Orvane {

/// The device's motion sensors, turned to the way the game is held.
struct Gyro {
  static bool IsSupported();
  static void Enable();
  static void Disable();

  /// Smoothed: 1 takes the newest value alone.
  static engine::Vector3 GetAcceleration(float kFilteringFactor);
  static engine::Vector3 GetUserAcceleration();
  static engine::Vector3 GetRotation();
  static engine::Vector3 GetGravity();
  static engine::Quaternion GetAttitude();
};

}  // namespace Orvane

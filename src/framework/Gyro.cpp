/*
 * Reads the engine's motion sensors and turns some of their vectors about the z axis. The smoothed
 * acceleration lives in the world's state and moves on one step with every GetAcceleration call,
 * so a second call in a frame smooths twice. Enable and Disable both set it back to zero.
 */
#include "framework/Gyro.h"

#include "engine/Device.h"
#include "engine/World.h"
#include "framework/Mathf.h"

namespace Orvane {

using engine::Vector3;

namespace {

struct FilteredAcceleration {
  Vector3 value;
};

engine::MotionSensors& Sensors() { return engine::Device::Current().sensors; }
Vector3& Filtered() { return engine::World::Current().State<FilteredAcceleration>().value; }

void Switch(bool enabled) {
  Sensors().enabled = enabled;
  Filtered() = {};
}

Vector3 Turned(const Vector3& v) {
  const float sine = Mathf::Sin(90), cosine = Mathf::Cos(90);
  return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine, v.z};
}

}  // namespace

bool Gyro::IsSupported() { return Sensors().supported; }
void Gyro::Enable() { Switch(true); }
void Gyro::Disable() { Switch(false); }

Vector3 Gyro::GetAcceleration(float kFilteringFactor) {
  const Vector3 a = Sensors().acceleration;
  const float k = kFilteringFactor;
  Vector3& f = Filtered();
  // x takes -y and y takes x, a quarter turn. With k at 0.25 and a steady a.y of -1, x goes from 0
  // to 0.25, then 0.4375.
  f = {(1 - k) * f.x - k * a.y, (1 - k) * f.y + k * a.x, (1 - k) * f.z + k * a.z};
  return f;
}

Vector3 Gyro::GetUserAcceleration() { return Turned(Sensors().userAcceleration); }
Vector3 Gyro::GetRotation() { return Turned(Sensors().rotationRate); }
Vector3 Gyro::GetGravity() { return Sensors().gravity; }
engine::Quaternion Gyro::GetAttitude() { return Sensors().attitude; }

}  // namespace Orvane

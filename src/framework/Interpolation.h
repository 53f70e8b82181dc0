#pragma once

#include <cstdint>

#include "engine/Enum.h"
#include "engine/Field.h"
#include "engine/Vector.h"

namespace Orvane {

/// The easing curves of every timed move, and of the aiming arrow's strength: peers must compute the same floats.
struct Interpolation {
  enum class Mode : int32_t {
    Linear, Add, Sub, Spring, InSine, OutSine, InOutSine, InBounce, OutBounce, InOutBounce, InBack, OutBack, InOutBack,
    InQuad, OutQuad, InOutQuad, Switch, InElastic, OutElastic, InOutElastic, InQuart, OutQuart, InOutQuart, InExpo,
    OutExpo, InOutExpo,
  };

  /// What a move does at its end: stop; begin anew; go back and forth for ever; go back once and stop.
  enum class LoopType : int32_t { None, Loop, PingPong, PingPongSingle };

  /// `v` runs from 0 to 1; beyond, most curves go on. An unknown mode answers the end.
  static float Calc(float start, float end, float v, Mode mode);
  static engine::Vector2 Calc(const engine::Vector2& start, const engine::Vector2& end, float v, Mode mode);
  static engine::Vector3 Calc(const engine::Vector3& start, const engine::Vector3& end, float v, Mode mode);
  static engine::Matrix4 Calc(const engine::Matrix4& start, const engine::Matrix4& end, float v, Mode mode);

  static float CalcLinear(float start, float end, float v);
  static float CalcAdd(float start, float end, float v);
  static float CalcSub(float start, float end, float v);
  static float CalcSpring(float start, float end, float v);
  static float CalcInSine(float start, float end, float v);
  static float CalcOutSine(float start, float end, float v);
  static float CalcInOutSine(float start, float end, float v);
  static float CalcInBounce(float start, float end, float v);
  static float CalcOutBounce(float start, float end, float v);
  static float CalcInOutBounce(float start, float end, float v);
  static float CalcInBack(float start, float end, float v);
  static float CalcOutBack(float start, float end, float v);
  static float CalcInOutBack(float start, float end, float v);
  static float CalcInQuad(float start, float end, float v);
  static float CalcOutQuad(float start, float end, float v);
  static float CalcInOutQuad(float start, float end, float v);
  static float CalcSwitch(float start, float end, float v);
  static float CalcInElastic(float start, float end, float v);
  static float CalcOutElastic(float start, float end, float v);
  static float CalcInOutElastic(float start, float end, float v);
  static float CalcInQuart(float start, float end, float v);
  static float CalcOutQuart(float start, float end, float v);
  static float CalcInOutQuart(float start, float end, float v);
  static float CalcInExpo(float start, float end, float v);
  static float CalcOutExpo(float start, float end, float v);
  static float CalcInOutExpo(float start, float end, float v);
};

std::span<const engine::EnumName> NamesOf(Interpolation::Mode);
std::span<const engine::EnumName> NamesOf(Interpolation::LoopType);

}  // namespace Orvane

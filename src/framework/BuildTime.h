#pragma once

#include <cstdint>

namespace Orvane {

/// Screens, figures and effects are read and built a few at a time, so that no frame takes long: once a frame has given its
/// share, whatever still wants to be built counts as loading.
class BuildTime {
 public:
  /// Counts until it ends. One within another is part of it.
  BuildTime();
  ~BuildTime();
  BuildTime(const BuildTime&) = delete;

  /// False once the frame's share is used up, until the next frame. Whoever builds already may go on.
  static bool IsLeft();
  /// In microseconds of a frame; with none of them each frame builds one thing.
  static void SetShare(int64_t share);

 private:
  const int64_t f_began;
};

}  // namespace Orvane

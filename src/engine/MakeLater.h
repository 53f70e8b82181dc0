#pragma once

#include <functional>

namespace engine {

/// What takes long to make for an asset, such as a landscape's mesh: while `DrawPicturesLater` lives, `make` runs on a worker
/// and counts as a picture at work; otherwise both run at once. `show` always runs on the main thread.
void MakeLater(std::function<void()> make, std::function<void()> show);

}  // namespace engine

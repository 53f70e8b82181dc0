#pragma once

#include <string>
#include <vector>

namespace Orvane {

struct GameSource {
  /// From the sources' folder on, and without it.
  std::string path, file, text;
};
/// What asks for content, to be read beside it. Only those who make the game have them.
const std::vector<GameSource>& GameSources();

}  // namespace Orvane

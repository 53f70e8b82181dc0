#include "devtools/GameSources.h"

#include "engine/ContentFolder.h"
#include "engine/Files.h"

namespace Orvane {

const std::vector<GameSource>& GameSources() {
  static const std::vector<GameSource> sources = [] {
    std::vector<GameSource> found;
    for (const std::string& file : engine::Files::List(engine::ContentFolder() + "../src"))
      found.push_back({file.substr(file.rfind('/') + 1), engine::Files::ReadText(file).value_or("")});
    return found;
  }();
  return sources;
}

}  // namespace Orvane

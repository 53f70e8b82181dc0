/*
 * Reads the files listed under the src folder beside the content into memory, and reads them anew
 * when the content folder changes.
 */
#include "devtools/GameSources.h"

#include "engine/ContentFolder.h"
#include "engine/Files.h"

namespace Orvane {

// The same vector is refilled after such a change, so references to its elements end there.
const std::vector<GameSource>& GameSources() {
  static std::string folder;
  static std::vector<GameSource> sources;
  // Tests have content of their own.
  if (const std::string beside = engine::ContentFolder() + "../src"; beside != folder) {
    folder = beside;
    sources.clear();
    for (const std::string& file : engine::Files::List(folder))
      sources.push_back({file.substr(folder.size() + 1), file.substr(file.rfind('/') + 1), engine::Files::ReadText(file).value_or("")});
  }
  return sources;
}

}  // namespace Orvane

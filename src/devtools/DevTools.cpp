/*
 * Starts the development tools that a comma-separated list names, and passes the beginning and end
 * of each frame on to the performance viewer if it was started. The player's data is the
 * exception: asking for it only sets a flag, and the work is done in the destructor.
 */
#include "devtools/DevTools.h"

#include "devtools/CollisionView.h"
#include "devtools/DebugTapper.h"
#include "devtools/LogViewer.h"
#include "devtools/MockSaveData.h"
#include "devtools/PerformanceViewer.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "player/File.h"

#include <iostream>

namespace Orvane {

// Reads the server save data from the work area, which must therefore still exist when this object
// goes.
DevTools::~DevTools() {
  if (!f_player) return;
  MockSaveData player;
  player.Set(*Work().serverSaveData);
  std::cerr << (player.Save() ? "the player is in " : "cannot write ")
            << File::GetFilePath(MockSaveData::JSON_FILE_NAME, File::DOCUMENT_DIRECTORY_NAME) << std::endl;
}

std::string DevTools::Start(engine::World& world, std::string_view names) {
  // With "taps=7,log" the first round takes "taps=7" and removes seven characters, comma included.
  // The last word has no comma, so the minimum keeps the cut within the text.
  while (!names.empty()) {
    const std::string_view word = names.substr(0, names.find(','));
    names.remove_prefix(std::min(word.size() + 1, names.size()));
    const std::string_view name = word.substr(0, word.find('='));
    const auto number = engine::ParseNumber<uint32_t>(word.substr(std::min(name.size() + 1, word.size())));
    // Plain "taps" runs with 1, while "taps=x" falls through to the refusal.
    if (name == "taps" && (number || name == word)) {
      DebugTapper::Show(world.scene(), number.value_or(1), std::cout);
    } else if (word == "shapes") {
      CollisionView::Show(world.scene());
    } else if (word == "performance") {
      f_performance = PerformanceViewer::Show(world.scene());
    } else if (word == "log") {
      LogViewer::Show(world.scene());
    } else if (word == "player") {
      f_player = true;
    } else {
      // Tools named before the unknown word have started already and stay; words after it are not
      // looked at.
      return "no tool " + std::string(word) +
             "; there are\n  shapes       what can collide, drawn over a match"
             "\n  performance  where the time of a picture goes"
             "\n  log          what the engine reports"
             "\n  player       what the player has at the end, as a text beside the saves"
             "\n  taps=N       eight fingers that touch the screen at random, the same way for the same N";
    }
  }
  return {};
}

void DevTools::BeginFrame() {
  if (f_performance) f_performance->BeginFrame();
}

void DevTools::EndFrame() {
  if (f_performance) f_performance->EndFrame();
}

}  // namespace Orvane

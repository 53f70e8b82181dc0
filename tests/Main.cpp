#include <gtest/gtest.h>

#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "engine/Files.h"
#include "framework/Classes.h"

int main(int argc, char** argv) {
  // Tests open no window and play no sound, whatever machine they run on.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  setenv("ALSOFT_DRIVERS", "null", 0);
  testing::InitGoogleTest(&argc, argv);
  engine::classes::Add(Orvane::GameClasses());
  // Several shards run at the same time, and none may touch the player's own saves.
  const auto root = std::filesystem::temp_directory_path() / ("soccer-tests-" + std::to_string(getpid()));
  engine::Files::SetRootFolder(root);
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(root);
  return result;
}

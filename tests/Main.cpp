#include <gtest/gtest.h>

#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "classes/GameClasses.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "match/clips/TimelineClips.h"

#ifdef __SANITIZE_ADDRESS__
/// GCC 12's sanitizer guesses the extent of thread-local blocks of loaded libraries, and about one in 256 wrongly: the
/// leak check then crashes. Without the guess it finds these blocks by their pointers.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif

namespace {
void TellWhatHangs(int) {
  const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
  if (test != nullptr) std::fprintf(stderr, "%s.%s does not end\n", test->test_suite_name(), test->name());
  std::_Exit(1);
}
}  // namespace

int main(int argc, char** argv) {
  // Shortly before ctest ends a shard that hangs, and would not say where.
  if (std::getenv("GTEST_TOTAL_SHARDS") != nullptr) {
    std::signal(SIGALRM, TellWhatHangs);
    alarm(1'700);
  }
  // Tests open no window and play no sound, whatever machine they run on.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  setenv("ALSOFT_DRIVERS", "null", 0);
  testing::InitGoogleTest(&argc, argv);
  engine::classes::Add(Orvane::GameClasses());
  engine::ClipKind::Add(Orvane::GameClipKinds());
  // A test that expects an error takes the reports of its world itself.
  engine::World::defaultReport = [](std::string_view error) { ADD_FAILURE() << error; };
  // Several shards run at the same time, and none may touch the player's own saves.
  const auto root = std::filesystem::temp_directory_path() / ("soccer-tests-" + std::to_string(getpid()));
  engine::Files::SetRootFolder(root);
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(root);
  return result;
}

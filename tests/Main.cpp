#include <gtest/gtest.h>

#include <cstdlib>

int main(int argc, char** argv) {
  // Tests open no window and play no sound, whatever machine they run on.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  setenv("ALSOFT_DRIVERS", "null", 0);
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}

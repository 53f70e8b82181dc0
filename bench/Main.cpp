/*
 * Registers the game's classes and timeline clips before any benchmark runs, and returns 1 if an
 * argument is not recognized.
 */
#include <benchmark/benchmark.h>

#include "classes/GameClasses.h"
#include "engine/Classes.h"
#include "match/clips/TimelineClips.h"

int main(int argc, char** argv) {
  engine::classes::Add(Orvane::GameClasses());
  engine::ClipKind::Add(Orvane::GameClipKinds());
  benchmark::Initialize(&argc, argv);
  if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}

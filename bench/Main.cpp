#include <benchmark/benchmark.h>

#include "engine/Classes.h"
#include "framework/Classes.h"

int main(int argc, char** argv) {
  engine::classes::Add(Orvane::GameClasses());
  benchmark::Initialize(&argc, argv);
  if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}

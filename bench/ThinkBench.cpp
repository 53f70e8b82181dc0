/*
 * Measures the computer's search for its next action on a full pitch. Decision sets up one fixed
 * moment of a match: bodies, characters with points and special moves, the ball, and whose turn it
 * is. WholeDecision lets an ActionSearch go through all characters of the left side and reports
 * the time per simulated sub-step, with a checksum over where the ball ends up.
 */
#include <benchmark/benchmark.h>

#include "masterdata/SpecialMoves.h"
#include "match/Pitches.h"
#include "match/com/ActionSearch.h"

namespace Orvane {
namespace {

/// Two sides around a ball that the computer's striker keeps. Everybody has a special move of each kind.
struct Decision : TestPitch {
  Decision() {
    using Define::ParamType;
    // Walls, characters and ball are added in this order, and the left side before the right, so
    // the left has the numbers 0 to 4 and the right 5 to 9.
    AddWalls();
    while (state->physics.count < 23) AddWall({0, 0, 60 + static_cast<float>(state->physics.count)}, {4, 10, 1});
    constexpr std::array<engine::Vector3, 5> PLACES{{{0, 0, -32}, {0, 0, -21}, {14, 0, -10}, {-14, 0, -10}, {0, 0, -6}}};
    for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
      // The right side mirrors the left across z = 0: a place at (14, 0, -10) becomes (14, 0, 10).
      for (const engine::Vector3& place : PLACES)
        AddCharacter(team, team == GameTeam::Left ? place : engine::Vector3(place.x, 0, -place.z));
      // The first of each side, numbers 0 and 5, stands furthest back and keeps the goal.
      state->character(static_cast<CharacterNo>(5 * +team)).fieldPosition = Define::FieldPosition::GK;
    }
    AddBall({0, 1.6f, 0});
    for (size_t type = 0; type < infos.size(); ++type) infos[type].type = static_cast<Define::SpecialMoveType>(type);
    for (CharacterState& character : state->characters) {
      character.maxGP = character.maxTP = 500;
      character.medalScale = 1;
      character.arrowPullRange = 11;
      character.distancePass = 30'000;
      character.distancePassSuccess = 25'000;
      character.param.SetGP(500);
      character.param.SetTP(500);
      character.param.SetDribbleSpeedRatePercentage(100);
      character.param.SetGKShotSpeedDownRatePercentage(100);
      for (size_t type = 0; type < infos.size(); ++type) {
        // The moves point into this object's own infos, so the state must not be used after the
        // Decision is gone, and a copy of it would still point here.
        character.moves[type] = {
            .ID = static_cast<int32_t>(type), .info = &infos[type], .power = 50, .TPCost = 50, .stepPower = 1};
        // The ranges of the four kinds lie one after another, beginning with the shot, so the kind
        // serves as offset.
        character.param.values[static_cast<size_t>(+CharacterParam::ValueType::SpecialMoveRangeShoot) + type] = 800;
      }
      character.moveNum = 4;
    }
    // The character's flag, the side's record of who has the ball and the active team have to
    // agree. Number 4 is the one placed nearest to the ball.
    state->character(4).ballKept = true;
    state->side(GameTeam::Left).ballKeptCharacter = 4;
    state->turn.activeTeam = GameTeam::Left;
    state->turn.playCount = 2;
    for (const auto& [type, value] : {std::pair{ParamType::ArrowPullForceRate, 250}, {ParamType::ArrowShotDistanceMin, 150},
                                      {ParamType::ArrowDistanceGKRate, 100}, {ParamType::ArrowDistanceMax, 1200},
                                      {ParamType::PassCatchRange, 350}, {ParamType::PassCatchableSpeed, 1000},
                                      {ParamType::SpecialMoveRangeUsableDribbleAndBlock, 600}}) {
      defines.Set(type, value);
    }
  }

  std::array<SpecialMoveInfo, 4> infos;
};

/// All that a side could do, played through: what the computer does before it moves.
void WholeDecision(benchmark::State& state) {
  const Decision decision;
  int64_t steps = 0;
  float checksum = 0;
  for (auto _ : state) {
    std::vector<COMCharacterInfo> infos;
    // The list is filled before the search begins, because each search is given the whole of it
    // along with its own entry.
    for (CharacterNo no = 0; no < SIDE_CHARACTER_NUM; ++no) infos.push_back({.character = no});
    // The same seed every round makes the rounds alike, so the step count and checksum of the last
    // one speak for all.
    ActionSearch search(*decision.state, GameTeam::Left, RouteSearchMode::Normal, XorShift(5), {});
    for (COMCharacterInfo& info : infos) search.SearchMovedPosition(info, infos);
    steps = search.GetStepCount();
    checksum = 0;
    for (const COMCharacterInfo& info : infos) {
      for (const auto& results : info.actionResults.values) {
        for (const ActionResult& result : results) checksum += result.afterMoveBallPosition.x + result.afterMoveBallPosition.z;
      }
    }
  }
  state.counters["checksum"] = checksum;
  state.counters["subSteps"] = static_cast<double>(steps);
  // Inverted rate, which is time per sub-step: a round of 50 ms with 10'000 sub-steps shows as 5
  // microseconds.
  state.counters["subStep"] =
      benchmark::Counter(static_cast<double>(steps), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(WholeDecision)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Orvane

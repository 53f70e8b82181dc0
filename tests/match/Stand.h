/*
 * Takes the running match down to plain values, so that two moments of it can be compared with ==.
 * Now() reads the match through Match() and flattens it into vectors in a fixed order, which makes
 * position within a vector part of the comparison.
 */
#pragma once

#include "match/core/Turns.h"
#include "match/play/Match.h"

#include <utility>
#include <vector>

/// How a match stands when a side may act: all that a resumed one must have again.
struct Stand {
  Orvane::GameTeam playing = Orvane::GameTeam::None;
  int32_t half = 0, playCount = 0, turnChangeCount = 0;
  std::vector<int32_t> numbers;
  std::vector<engine::Vector3> places;
  /// Kind and cell.
  std::vector<std::pair<int32_t, int32_t>> gimmicks;
  Orvane::XorShift::Seeds seeds{};
  bool operator==(const Stand&) const = default;

  static Stand Now() {
    using namespace Orvane;
    const MatchState& match = Match();
    Stand stand{Turns::PlayingTeam(match.turn), +match.turn.half, match.turn.playCount, match.turn.turnChangeCount, {}, {}, {},
                match.random.GetSeed()};
    for (const SideState& side : match.sides) {
      stand.numbers.insert(stand.numbers.end(),
                           {side.points.score(), side.points.TTP(), side.points.ohajikiPoint(), side.remainingPlayCount});
    }
    for (const CharacterState& character : match.characters) {
      stand.numbers.insert(stand.numbers.end(), {character.ID, character.param.GP(), character.param.TP(), character.restCount,
                                                 +character.fieldPosition, character.captain});
    }
    // The bound is inclusive because the ball is an object too and takes the last place.
    for (ObjectNo no = 0; no <= BALL_NO; ++no) stand.places.push_back(match.object(no).position);
    for (const GimmickState& gimmick : match.gimmicks) {
      // An ID of -1 marks an empty slot. The slot's index is not kept, so equal gimmicks in the
      // same order compare equal whichever slots they fill.
      if (gimmick.ID != -1) stand.gimmicks.emplace_back(gimmick.ID, gimmick.gridNo);
    }
    return stand;
  }
};

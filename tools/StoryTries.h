#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <vector>

/// Looks for walls in the story: matches that hardly anybody wins. Each of them is tried until it is clear whether at least
/// half of all who try it win, or only one in five.
class StoryTries {
 public:
  struct Match {
    /// Among how many it is tried; 0 while none has begun.
    size_t numMatches = 0;
    int32_t level = 0;
    /// As a player reads them.
    std::array<char, 64> place{}, name{};
  };

  /// Tries take the matches in turn.
  void Add(int32_t number, const Match& match, const std::array<int32_t, 2>& powers, bool won) {
    if (match.numMatches == 0) return;
    f_tries.resize(match.numMatches);
    Tries& tries = f_tries[static_cast<size_t>(number - 1) % match.numMatches];
    tries.match = match, tries.powers = powers;
    ++tries.num, tries.won += won;
    // Wald's test: whoever has seen enough stops there, and later luck changes nothing.
    if (tries.IsClear()) return;
    tries.evidence += won ? std::log(WON_OF_WALL / WON_BY_MOST) : std::log((1 - WON_OF_WALL) / (1 - WON_BY_MOST));
  }
  bool IsClear(int32_t number) const {
    return !f_tries.empty() && f_tries[static_cast<size_t>(number - 1) % f_tries.size()].IsClear();
  }
  bool AreAllClear() const { return !f_tries.empty() && std::ranges::all_of(f_tries, &Tries::IsClear); }

  /// Answers how many walls there are.
  int32_t Print() const {
    for (const Tries& tries : f_tries) {
      if (tries.num == 0) continue;
      std::printf("%s, level %d, \"%s\": power %d against %d, %d of %d won%s\n", tries.match.place.data(), tries.match.level,
                  tries.match.name.data(), tries.powers[0], tries.powers[1], tries.won, tries.num,
                  tries.IsClear() ? "" : ", not clear yet");
    }
    const auto unclear = std::ranges::count(f_tries, false, &Tries::IsClear);
    const auto walls = std::ranges::count_if(f_tries, &Tries::IsWall);
    for (const Tries& tries : f_tries)
      if (tries.IsWall())
        std::printf("A WALL: \"%s\" (%s, level %d), won by %d of %d\n", tries.match.name.data(), tries.match.place.data(),
                    tries.match.level, tries.won, tries.num);
    if (unclear > 0 || f_tries.empty()) std::printf("%td matches of the story are not clear yet\n", unclear);
    else if (walls == 0) std::puts("No match of the story is a wall");
    return static_cast<int32_t>(walls);
  }

 private:
  /// How many win a match of either kind.
  static constexpr double WON_BY_MOST = 0.5, WON_OF_WALL = 0.2;
  struct Tries {
    Match match;
    std::array<int32_t, 2> powers{};
    int32_t num = 0, won = 0;
    /// That it is a wall, and below 0 that it is none.
    double evidence = 0;

    /// Wrong about one in a hundred.
    bool IsClear() const { return std::abs(evidence) > std::log(99.0); }
    bool IsWall() const { return IsClear() && evidence > 0; }
  };
  std::vector<Tries> f_tries;
};

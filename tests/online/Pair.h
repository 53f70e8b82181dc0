#pragma once

#include "match/RandomTeams.h"

#include <array>
#include <atomic>
#include <functional>
#include <string>
#include <vector>

/// What troubles one of two games that play each other, or both.
enum class Trouble : int32_t {
  None,
  LineBreaks,
  GivesUp,
  Vanishes,
  /// Nothing comes through for seconds, again and again.
  Stutters,
  /// Nothing comes through for longer than anybody waits.
  FallsSilent,
  /// The phone is put away, for some seconds or for good long.
  Naps,
  Sleeps,
  /// The relay ends, and another one begins in its place.
  RelayEnds,
  /// The phone takes it for another year.
  DateJumps,
  Num
};

/// Two games that meet at a relay, each in a process of its own. They go in step, so that a match repeats exactly, however busy
/// the machine is: what one has said, the other one hears before the next round.
class Pair {
 public:
  /// What the number of a match decides about its trouble.
  struct Plan {
    Plan(int32_t number, Trouble trouble);
    /// Whether the match ends as one between two people.
    bool IsWhole() const {
      using enum Trouble;
      return trouble == None || trouble == Stutters || trouble == Naps || trouble == DateJumps;
    }

    int32_t number;
    Trouble trouble;
    /// Who has it, and when, in ticks of the match.
    int32_t leaver, leavingTick;
    /// It comes while the match loads.
    bool loads;
    /// People play, and not the computer for them.
    bool byHand;
  };

  /// Shared by the three processes.
  struct Pace {
    std::atomic<int32_t> port;
    std::array<std::atomic<int32_t>, 2> playerIDs;
    std::array<std::atomic<int64_t>, 2> meetings;
    std::array<std::atomic<bool>, 2> finished, gone;
    std::atomic<bool> relayEnds;
  };

  /// One side's end of the line.
  class Line {
   public:
    Line(size_t side, const Plan& plan, Pace& pace);

    /// A tick of the game, and its frames. From the start on both go in step, and phones are not equally fast.
    void Step();
    void Start();
    /// Until the other one has finished, too. Who has left only sees to it that the last words arrive.
    void Finish(bool leaves);
    void Suffer();

    const size_t side;
    int32_t ticks() const { return f_ticks; }
    int32_t playerIDOfOther() const { return f_pace.playerIDs[1 - side]; }
    void TellPlayerID(int32_t playerID) { f_pace.playerIDs[side] = playerID; }
    int32_t port() const { return f_pace.port; }

   private:
    void Exchange();
    void Meet(bool waits);
    void FallSilent(int32_t seconds) { f_silentRounds = seconds * 30 / TICKS_A_ROUND; }
    void Sleep(int32_t seconds);

    /// On average, between two exchanges over the relay; and by how much a game may be ahead of that.
    static constexpr int32_t TICKS_A_ROUND = 5, TICKS_AHEAD = 12;

    const Plan& f_plan;
    Pace& f_pace;
    Luck f_luck;
    const int32_t f_framesInTwoTicks;
    int32_t f_rounds = 0, f_ticks = 0, f_started = 0, f_goal = 0, f_silentRounds = 0;
    bool f_inStep = false, f_suffers = false;
  };

  /// `play` is called in both processes, with a save folder of its own each and a file for what it sees.
  using Play = std::function<void(Line& line, const Plan& plan, const std::string& folder, const std::string& seen)>;
  Pair(const Plan& plan, const Play& play);

  /// What each has seen: a line for each play, and more.
  std::array<std::vector<std::string>, 2> seen;
  /// And what each owned after that.
  std::array<std::vector<std::string>, 2> owned;
  /// Where both have not seen the same, or not what they should.
  std::vector<std::string> faults;

  static constexpr const char* BROKEN = "told that the line is broken";

 private:
  void ComparePlays(const Plan& plan);
  void CheckEnds(const Plan& plan);
};

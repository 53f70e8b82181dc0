#pragma once

#include "engine/Vector.h"
#include "online/Pair.h"

#include <fstream>
#include <string>

namespace Orvane {
class FormationEdit;
class SpecialMoveMenu;
}

/// Who sits at one of two screens during a match, and tells what is seen there. Somebody there rearranges the own team, takes that
/// back, lets the time of a play pass; and some play by hand.
class Seat {
 public:
  Seat(Pair::Line& line, const Pair::Plan& plan, const std::string& file);

  /// After each tick, until it has ended.
  void Look();
  /// The match is over here, or nothing happens any more.
  bool ended() const { return f_ended; }
  /// The trouble is this side's.
  bool leaves() const { return f_leaves; }
  void Tell(const std::string& line) { f_seen << line << std::endl; }

 private:
  void End(const std::string& line);
  void BeginPlay();
  void Suffer();
  void Touch();
  void Choose(Orvane::SpecialMoveMenu& menu);
  void Rearrange();
  void Decide(Orvane::FormationEdit& edit);
  static std::string DescribeTeams();
  static std::string DescribeStand();
  static std::string DescribeResult();

  Pair::Line& f_line;
  const Pair::Plan& f_plan;
  const bool f_leaves;
  std::ofstream f_seen;
  Luck f_luck;
  bool f_ended = false, f_began = false;
  int32_t f_gameTicks = 0, f_phase = -1, f_idleTicks = 0, f_thinkingTicks = -1;
  /// Where a finger has come down and will go up; -1 for none.
  engine::Vector3 f_touched, f_lifted;
  int32_t f_touchTicks = -1, f_touchLength = 1;
};

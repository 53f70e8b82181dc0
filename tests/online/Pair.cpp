/*
 * Plays one match between two games over a relay and collects where they disagree. The constructor
 * forks both games, runs the relay in the parent and shares a block of atomics with them. In each
 * game a Line steps the world and meets the other side at counters in that block, so that a busy
 * machine does not change who hears what when. The games write lines to files, and after both have
 * ended the parent compares these and checks the last ones against the plan.
 */
#include "online/Pair.h"

#include "TemporaryFolder.h"
#include "engine/Clock.h"
#include "engine/SceneDrawing.h"
#include "engine/World.h"
#include "framework/WorkArea.h"
#include "match/play/Playing.h"
#include "online/KeloManager.h"
#include "partner/PluginBundler.h"
#include "relay/client/Client.h"
#include "relay/client/KELODispatcher.h"
#include "relay/server/RelayServer.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <sstream>

using namespace Orvane;
using KvSystem::Native::PluginBundler;

namespace {

/// Real time that one process may take. Only a game that hangs needs so long.
constexpr uint32_t SECONDS_MAX = 3'000;
/// In seconds. The relay gives up a silent game after 30, which are real ones.
constexpr int32_t SHORT_SILENCE = 5, LONG_SILENCE = 40;
constexpr int64_t TICK = 33'333;
/// Of the device's date.
constexpr int64_t YEAR = 365 * 864'000'000'000;

Kelo::Client* FindClient() {
  return Work().network && Work().network->kelo ? Work().network->kelo->keloParts().GetClient() : nullptr;
}

void Carry() {
  if (!PluginBundler::IsInstanceExist()) return;
  PluginBundler::Instance().HandleLate();
  PluginBundler::Instance().HandleFrame();
  KELODispatcher::Settle();
}

/// Of two people.
bool IsPlay(const std::string& line) { return line.starts_with("half"); }

/// The words that two lines do not share.
std::string TellApart(const std::string& a, const std::string& b) {
  // Goes word by word until the shorter line ends. The last shared word that begins with a letter
  // names the place: "turn 3 play 5" against "turn 3 play 6" gives " play 5/6".
  std::istringstream first(a), second(b);
  std::string text, topic;
  for (std::string x, y; first >> x && second >> y;) {
    if (x != y) text += " " + topic + " " + x + "/" + y;
    else if (std::isalpha(static_cast<unsigned char>(x[0])) != 0) topic = x;
  }
  return text;
}

}  // namespace

Pair::Plan::Plan(int32_t number, Trouble trouble) : number(number), trouble(trouble) {
  Luck luck(number * 7 + 3);
  leaver = luck.Below(2);
  // Some go while the match loads.
  loads = luck.OneIn(3);
  // While loading, a tick from 0 to 599; otherwise one from 600 to 8599. The draws depend on their
  // order, so another one put in between would change the later ones for the same number.
  leavingTick = loads ? luck.Below(600) : 600 + luck.Below(8'000);
  byHand = luck.OneIn(3);
}

// The line

Pair::Line::Line(size_t side, const Plan& plan, Pace& pace)
    : side(side), f_plan(plan), f_pace(pace), f_luck(plan.number * 31 + static_cast<int32_t>(side)),
      f_framesInTwoTicks(std::array{1, 2, 2, 4}[static_cast<size_t>(f_luck.Below(4))]) {}

void Pair::Line::Start() {
  f_inStep = true;
  f_goal = f_started = f_ticks;
}

void Pair::Line::Step() {
  // Clips need a picture now and then.
  engine::SetSceneSeen(f_ticks % 20 < 2);
  const bool even = ++f_ticks % 2 == 0;
  if (!f_inStep) return engine::World::Current().Step(1, 1);
  // A game with one frame in two ticks draws it on the even tick, and one with four draws two in
  // each.
  engine::World::Current().Step(1, even ? (f_framesInTwoTicks + 1) / 2 : f_framesInTwoTicks / 2);
  if (f_suffers && f_plan.trouble == Trouble::Stutters && f_silentRounds == 0 && f_luck.OneIn(400)) FallSilent(1 + f_luck.Below(SHORT_SILENCE));
  // Neither phone is always ahead, and records come in bursts.
  for (; f_ticks >= f_goal; f_goal = f_started + f_rounds * TICKS_A_ROUND + f_luck.Below(TICKS_AHEAD)) {
    // Goals count from the start and not from the last exchange, so lateness does not add up:
    // after round 3 the next goal is 15 to 26 ticks past the start. A goal that already lies
    // behind makes the loop exchange again at once.
    ++f_rounds;
    Exchange();
  }
}

void Pair::Line::Finish(bool leaves) {
  // Set before the loop, or two sides that wait for each other would step for ever.
  f_pace.finished[side] = true;
  constexpr int32_t LAST_WORDS = 100;
  for (int32_t i = 0; leaves ? i < LAST_WORDS : !f_pace.finished[1 - side] && !f_pace.gone[1 - side]; ++i) Step();
}

/// Whatever has been said before, the other one hears now.
void Pair::Line::Exchange() {
  const bool silent = f_silentRounds > 0;
  if (silent) --f_silentRounds;
  // This silence takes real time, for the relay's own clock: 40 seconds are 240 rounds, each with
  // two meetings of 83 milliseconds.
  const bool waits = silent && f_plan.trouble == Trouble::FallsSilent;
  // A silent side keeps both meetings, or the other one would wait for it. After the first, both
  // have come as far as this round; after the second, the other has handed over what it had to
  // say, unless it is silent.
  Meet(waits);
  if (!silent) Carry();
  Meet(waits);
  if (silent) return;
  // Its answer comes after all that the relay had for this game.
  Kelo::Client* client = FindClient();
  if (client != nullptr && client->IsConnected()) client->Ping();
  Carry();
  if (PluginBundler::IsInstanceExist()) PluginBundler::Instance().HandleFrame();
}

void Pair::Line::Meet(bool waits) {
  // Raised before the wait, so whoever comes second releases the first. A side that is gone raises
  // its count no more, and must not hold this one up.
  const int64_t meeting = ++f_pace.meetings[side];
  while (f_pace.meetings[1 - side] < meeting && !f_pace.gone[1 - side]) usleep(20);
  // The relay misses a game that has vanished after seconds by the wall clock, in which this one must not play for minutes.
  if (waits || (f_pace.gone[1 - side] && Playing().networkPlayed)) usleep(TICKS_A_ROUND * TICK / 2);
}

void Pair::Line::Sleep(int32_t seconds) {
  engine::World& world = engine::World::Current();
  world.SetPaused(true);
  // The other side plays on meanwhile and needs two meetings for each of its rounds: 3 seconds are
  // 18 rounds and 36 meetings.
  for (int32_t round = 0; round < seconds * 30 / TICKS_A_ROUND; ++round)
    for (int32_t meeting = 0; meeting < 2; ++meeting) Meet(f_plan.trouble == Trouble::Sleeps);
  world.virtualClock()->Advance(seconds * 30 * TICK);
  world.SetPaused(false);
}

void Pair::Line::Suffer() {
  f_suffers = true;
  switch (f_plan.trouble) {
    case Trouble::LineBreaks: return FindClient()->Dispose();
    // Ends the process without destructors and with status 0, which the parent does not count as a
    // fault.
    case Trouble::Vanishes: _exit(0);
    case Trouble::FallsSilent: return FallSilent(LONG_SILENCE);
    case Trouble::Naps: return Sleep(1 + f_luck.Below(SHORT_SILENCE));
    case Trouble::Sleeps: return Sleep(LONG_SILENCE);
    case Trouble::RelayEnds: f_pace.relayEnds = true; return;
    case Trouble::DateJumps: {
      engine::VirtualClock& clock = *engine::World::Current().virtualClock();
      return clock.SetUtcTicks(clock.UtcTicks() + (f_luck.OneIn(2) ? YEAR : -YEAR));
    }
    default: return;
  }
}

// Both

Pair::Pair(const Plan& plan, const Play& play) {
  const TemporaryFolder folder;
  // Mapped before the forks, so that the three processes share it. Port 0 means that the relay is
  // not open yet.
  auto* pace = new (mmap(nullptr, sizeof(Pace), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Pace{};
  std::array<pid_t, 2> games{};
  const auto fileOf = [&](size_t side) { return folder.path + "seen" + std::to_string(side); };
  for (size_t side = 0; side < 2; ++side) {
    games[side] = fork();
    if (games[side] != 0) continue;
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    alarm(SECONDS_MAX);
    while (pace->port == 0) usleep(100);
    Line line(side, plan, *pace);
    play(line, plan, folder.path + std::to_string(side), fileOf(side));
    // Skips the destructors of what fork has copied, such as that of the folder, which the parent
    // still reads from. Streams are not flushed here either, so play has to close its file before
    // it returns.
    _exit(0);
  }
  auto server = Kelo::RelayServer::Open(0);
  pace->port = server->port();
  while (!pace->gone[0] || !pace->gone[1]) {
    for (size_t side = 0; side < 2; ++side) {
      int status = 0;
      if (pace->gone[side] || waitpid(games[side], &status, WNOHANG) == 0) continue;
      // The other one does not wait for it any more.
      pace->gone[side] = true;
      if (status != 0) faults.push_back("side " + std::to_string(side) + " ended with status " + std::to_string(status));
    }
    if (pace->relayEnds.exchange(false)) {
      // The old relay has to let go of the port before the new one can take it.
      server = nullptr;
      server = Kelo::RelayServer::Open(static_cast<uint16_t>(pace->port));
      if (server == nullptr) faults.emplace_back("the relay does not come back");
    }
    usleep(1000);
  }
  munmap(pace, sizeof(Pace));
  for (size_t side = 0; side < 2; ++side) {
    std::ifstream file(fileOf(side));
    for (std::string line; std::getline(file, line);) {
      const auto is = [&line](const char* kind) { return line.starts_with(kind); };
      (is("owns") ? owned : seen)[side].push_back(line);
      if (is("error") || is("hangs") || is("never")) faults.push_back("side " + std::to_string(side) + " " + line);
    }
    // CheckEnds reads the last line, so there must be one.
    if (seen[side].empty()) seen[side].emplace_back("nothing");
  }
  ComparePlays(plan);
  CheckEnds(plan);
}

void Pair::ComparePlays(const Plan& plan) {
  // A whole match is compared up to the end of the shorter list. In the others the comparison
  // stops at the first pair of lines that are not both plays of two people. One difference is
  // enough, since later ones may just follow from it.
  for (size_t i = 0; i < std::min(seen[0].size(), seen[1].size()); ++i) {
    const std::string &a = seen[0][i], &b = seen[1][i];
    // From here on only one of them plays against somebody.
    if (!plan.IsWhole() && !(IsPlay(a) && IsPlay(b))) return;
    if (a == b) continue;
    faults.push_back("differ at line " + std::to_string(i) + " of " + std::to_string(seen[0].size()) + " and " +
                     std::to_string(seen[1].size()) + ":" + TellApart(a, b) + "\n    " + a + "\n    " + b);
    return;
  }
}

void Pair::CheckEnds(const Plan& plan) {
  for (size_t side = 0; side < 2; ++side) {
    const std::string& last = seen[side].back();
    const bool leaves = !plan.IsWhole() && static_cast<size_t>(plan.leaver) == side;
    // With LineBreaks and leaver 0, side 0 must end with BROKEN and side 1 with a result, which it
    // may have reached alone. A leaver that gives up or vanishes is held to neither.
    const bool loses = plan.trouble == Trouble::RelayEnds ||
                       (leaves && plan.trouble != Trouble::GivesUp && plan.trouble != Trouble::Vanishes);
    const auto expect = [&](bool right, const char* what) {
      if (!right) faults.push_back("side " + std::to_string(side) + " " + what + ": " + last);
    };
    if (loses && !plan.loads) expect(last == BROKEN, "lost the line and was not told");
    if (!leaves && !loses) expect(last.find("result") != last.npos, "has no result");
    if (plan.IsWhole()) expect(!last.starts_with("alone"), "ended alone");
  }
}

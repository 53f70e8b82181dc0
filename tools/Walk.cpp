// Random ways through the screens of the real game. Each way is a copy of the game that stands at home, and wherever it comes
// for the first time another copy looks for what is wrong there, so that nothing of that stays. What is found is told once, with
// the steps that lead there: `Play` takes them as commands.
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/service/LocalService.h"
#include "classes/GameClasses.h"
#include "engine/ContentFolder.h"
#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/Files.h"
#include "engine/SceneDrawing.h"
#include "framework/Random.h"
#include "masterdata/Data.h"
#include "match/Stand.h"
#include "match/clips/TimelineClips.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "relay/client/KELODispatcher.h"
#include "relay/server/RelayServer.h"
#include "repository/PlayerData.h"
#include "rules/Choices.h"
#include "scenes/Account.h"
#include "scenes/Clashes.h"
#include "scenes/Ears.h"
#include "scenes/Walker.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Screens.h"

#include <execinfo.h>
#include <sqlite3.h>
#include <sys/mman.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <random>
#include <regex>
#include <set>
#include <span>
#include <sstream>
#include <tuple>

using namespace Orvane;

#ifdef __SANITIZE_ADDRESS__
/// GCC 12's sanitizer guesses the extent of thread-local blocks of loaded libraries, and about one in 256 wrongly.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0:detect_leaks=0"; }
#endif

namespace {

struct Options {
  int32_t from = 1, seconds = 600, steps = 12, processes = 1;
  int32_t width = 640, height = 1136;
  /// The player owns all there is, and has won each match that he has met.
  bool grown = false;
  /// He has the longest names, and as much of everything as there is room for.
  bool full = false;
  /// He has nothing left to spend.
  bool lacking = false;
  /// He begins at the very title, and has to be taught everything.
  bool taught = false;
  /// He presses two things at a time or too soon after each other, or has no connection.
  bool rough = false;
  /// A file with the steps of one way, as they were told: nothing else is looked at.
  std::string way;
  /// He begins where the steps in this file lead.
  std::string after;
};

constexpr const char* HELP = R"(Walk [OPTIONS]    random ways through all screens, and what is wrong on them, with the steps that lead there

--seconds N       how long he walks (600)
--processes N     how many walk at a time (1)
--size WxH        of the screen (640x1136)
--steps N         how far from home (12)
--from N          another number walks another way
--after FILE      he begins where these steps lead, one a line
--way FILE        he takes these steps, and looks at nothing else

What he has; all of these go together, and so `Play` does it: "grow", "fill", "lack", in this order.
--grown           he owns whatever there is, and has won everywhere
--full            the longest names, and as much of everything as there is room for
--lacking         nothing to spend: no stamina, points, coins, tickets or materials

How he goes:
--new             from the title on, through the first lessons; what he has, he gets when he stands at home
--rough           in haste, with pauses, and with a bad connection
)";

constexpr std::string_view HAND = "hand ", FIGURE = "child_figure/";
/// Frames until the signs over the figures hang.
constexpr int32_t SIGNS = 30;
/// In frames: a show that takes longer waits for a touch.
constexpr int32_t SHOW = 300;
/// Ten boxes of a draw, and the ball before them.
constexpr int32_t TOUCHES_MAX = 24;
/// Processor time that a copy of the game may take. One that is still busy then will never end.
constexpr itimerval WORK_MAX{{}, {120, 0}};

/// What all copies know. Memory that they share stays when one of them dies.
class Notes {
 public:
  /// True the first time.
  bool Add(std::string_view text) {
    const uint64_t value = ValueOf(text);
    for (size_t i = value % std::size(f_known), tries = 0; tries < std::size(f_known);
         i = (i + 1) % std::size(f_known), ++tries) {
      uint64_t was = 0;
      if (f_known[i].compare_exchange_strong(was, value)) return true;
      if (was == value) return false;
    }
    return false;
  }
  bool Has(std::string_view text) const {
    const uint64_t value = ValueOf(text);
    for (size_t i = value % std::size(f_known), tries = 0; tries < std::size(f_known) && f_known[i] != 0; i = (i + 1) % std::size(f_known), ++tries)
      if (f_known[i] == value) return true;
    return false;
  }

  std::atomic<uint32_t> screens{0}, closings{0}, findings{0};
  /// On the pitch, and how many of them did what no finger means by them.
  std::atomic<uint32_t> touches{0}, misses{0};
  /// Somebody ends him before his time is over.
  std::atomic<bool> stopped{false};

 private:
  static uint64_t ValueOf(std::string_view text) { return std::max<uint64_t>(std::hash<std::string_view>()(text), 1); }
  std::atomic<uint64_t> f_known[1 << 18]{};
};

/// The backend of this copy of the game, which lies in memory.
sqlite3* backend = nullptr;
int KeepBackend(sqlite3* opened, const char**, const sqlite3_api_routines*) {
  backend = opened;
  return SQLITE_OK;
}

/// Places in the program, for `addr2line -Cfie build/release/Walk`, beside the way that will be told.
void TellWhere(int signal) {
  void* places[40];
  backtrace_symbols_fd(places, backtrace(places, std::size(places)), STDOUT_FILENO);
  std::signal(signal, SIG_DFL);
  std::raise(signal);
}

class RandomWalker final : public Walker {
 public:
  explicit RandomWalker(const Options& options) : f_options(options) {
    void* shared = mmap(nullptr, sizeof(Notes), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    f_notes = new (shared) Notes;
  }

  void Step() override {
    // Wherever he is: a look at one screen may take minutes.
    if (IsOver()) _exit(0);
    // Nobody looks, but some shows want to be seen.
    engine::SetSceneSeen(f_frames++ % 20 == 0);
    Walker::Step();
    f_ears.Listen(*world);
  }

  /// Answers how much was found.
  uint32_t Run() {
    // Copies of the game would all write to one open file. What lies in memory is copied with them.
    KvSystem::LocalService::SetFile(":memory:");
    // A copy has none of the threads, so the relay is a program of its own, as in the game that players have.
    Kelo::RelayServer::SetProgram("/proc/self/exe");
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(KeepBackend));
    if (f_options.taught) {
      Launch();
      ReachTitle();
      engine::Device::Current().typed = "Nell";
    } else {
      Start();
    }
    if (!f_options.taught) Equip();
    if (!f_options.way.empty()) return FollowWay();
    std::istringstream steps(engine::Files::ReadText(f_options.after).value_or(""));
    for (std::string step; std::getline(steps >> std::ws, step);) {
      f_steps.push_back(step);
      if (!Follow(step)) return std::fprintf(stderr, "There is nothing to %s.\n", step.c_str()), 1;
    }
    const std::time_t begin = std::time(nullptr);
    f_end = begin + f_options.seconds;
    // What he has found so far is told all the same.
    for (const int ended : {SIGINT, SIGTERM}) std::signal(ended, [](int) { f_notes->stopped = true; });
    std::vector<pid_t> walkers;
    for (int32_t i = 0; i < f_options.processes; ++i)
      if (walkers.emplace_back(fork()) == 0) {
        // All of them know what the others have pressed.
        f_random.seed(static_cast<uint32_t>(f_options.from + i));
        // Every second one has no time to stray before he is home.
        if (f_options.taught) ChangeHand(), BeTaught(i % 2 == 0);
        else if (i == 0) CheckTitle();
        for (const size_t home = f_steps.size(); !IsOver(); f_steps.resize(home)) {
          ChangeHand();
          Explore();
        }
        _exit(0);
      }
    // The relay is a child as well, and stays as long as anybody plays on this machine.
    for (const pid_t walker : walkers) waitpid(walker, nullptr, 0);
    TellUnseen();
    TellMisses();
    std::printf("%u screens, %u ways back, %u findings in %.1f minutes\n", f_notes->screens.load(), f_notes->closings.load(),
                f_notes->findings.load(), static_cast<double>(std::time(nullptr) - begin) / 60);
    return f_notes->findings;
  }

 private:
  /// At home: he has what the options say.
  void Equip() {
    if (f_options.grown) Grow();
    if (f_options.full) Fill();
    if (f_options.lacking) Lack();
    if (f_options.full || f_options.lacking) Save(), Settle();
    f_choices = Choices();
  }

  /// Only those who walk have an end.
  bool IsOver() const { return f_end != 0 && (f_notes->stopped || std::time(nullptr) >= f_end); }

  uint32_t FollowWay() {
    Steps steps;
    std::istringstream lines(engine::Files::ReadText(f_options.way).value_or(""));
    for (std::string step; std::getline(lines >> std::ws, step);) steps.push_back(step);
    for (size_t i = 0; i < steps.size(); ++i) {
      const std::string& step = steps[i];
      const bool isLast = i + 1 == steps.size(), isPlaying = Playing().game && !Playing().result && !Playing().game->IsTutorial();
      const bool isHand = step.starts_with(HAND), isSlide = step.starts_with(SLIDE);
      if (isSlide) {
        if (isPlaying && !ReachKick()) break;
        Usual usual;
        if (CompareSlide(Look(), {step}, usual) && !isLast) CompareSlide(Look(), {step, steps[i + 1]}, usual);
      } else if (!f_options.taught && !isHand && IsInMenus()) {
        CheckClosing(Look(), step);
      }
      f_steps.push_back(step);
      if (isPlaying) {
        PlayStep(step, isLast);
      } else if (isHand) {
        Do(step);
      } else if (isSlide) {
        // It leads nowhere.
        Do(step);
        Settle();
      } else if ((f_options.taught && f_home == 0) || !IsInMenus()) {
        Do(step);
        Settle();
        if (f_home == 0 && f_options.taught && HasLearnt()) f_home = std::ssize(f_steps), Equip();
      } else if (!Go(Look(), isLast) && (isLast || IsInMenus())) {
        std::printf("the way ends after %s\n", step.c_str());
      }
    }
    TellMisses();
    return f_notes->findings;
  }
  /// One of a match that `PlayMatch` has told of.
  void PlayStep(const std::string& step, bool isLast) {
    if (step == "win") return void(EndMatch(step));
    if (!ReachKick()) return;
    if (step.starts_with(HAND)) Wait(SIGNS), Do(step);
    else if (isLast && step.find(" own ") != step.npos) JudgeTouch(step);
    else PlayOn(step);
  }
  void TellMisses() const {
    if (f_notes->touches > 0) std::printf("\n%u of %u touches of figures do what nobody means by them\n", f_notes->misses.load(), f_notes->touches.load());
  }

  void OnLaunched() override {
    Walker::OnLaunched();
    world->reportError = [this](std::string_view error) { Tell("reported: " + std::string(error)); };
  }

  // Findings

  /// Once for each `what`, whatever ways lead there.
  void Tell(const std::string& what, const std::string& more = {}) {
    if (!f_notes->Add(what)) return;
    ++f_notes->findings;
    std::string text = "\n" + what + "\n" + more;
    for (const std::string& step : f_steps) text += "    " + step + "\n";
    // At once: other copies write as well.
    if (write(STDOUT_FILENO, text.data(), text.size()) < 0) std::perror("the report");
  }

  /// Runs it in a copy of the game, with saves of its own. False when that has died, which is told.
  template <class F>
  bool Try(const char* what, F f) {
    const TemporaryFolder saves;
    std::filesystem::copy(std::filesystem::path(engine::Files::PersistentFolder()).parent_path(), saves.path,
                          std::filesystem::copy_options::recursive);
    const pid_t copy = fork();
    if (copy == 0) {
      std::signal(SIGSEGV, TellWhere);
      engine::Files::SetRootFolder(saves.path);
      KELODispatcher::LeaveConnections();
      setitimer(ITIMER_VIRTUAL, &WORK_MAX, nullptr);
      try {
        f();
      } catch (const std::exception& error) {
        Tell("thrown: " + std::string(error.what()));
      }
      _exit(0);
    }
    int status = 0;
    waitpid(copy, &status, 0);
    if (status == 0) return true;
    const std::string end = !WIFSIGNALED(status)            ? "ends by itself"
                            : WTERMSIG(status) == SIGVTALRM ? "is busy for ever"
                                                            : "dies of signal " + std::to_string(WTERMSIG(status));
    Tell("the game " + end + " " + what + " " + f_steps.back());
    return false;
  }

  /// What `f` finds out in a copy of the game.
  template <class F>
  std::string Read(const char* what, F f) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> answer(std::tmpfile(), std::fclose);
    Try(what, [&] {
      std::fputs(f().c_str(), answer.get());
      std::fflush(answer.get());
    });
    std::rewind(answer.get());
    std::string text;
    for (int letter; (letter = std::fgetc(answer.get())) != EOF;) text += static_cast<char>(letter);
    return text;
  }

  // Layouts: where he has never been

  void NoteLayouts(const engine::SceneObject& object) {
    constexpr std::string_view FOLDER = "MenuPrefabs/";
    if (!object.activeSelf()) return;
    if (const size_t folder = object.name().find(FOLDER); folder != std::string::npos) f_notes->Add(object.name().substr(folder));
    for (const engine::SceneObject* child : object.children()) NoteLayouts(*child);
  }
  void NoteLayouts() {
    for (const engine::SceneObject* root : world->scene().roots()) NoteLayouts(*root);
  }
  void TellUnseen() const {
    uint32_t seen = 0;
    std::string unseen;
    for (const std::string kind : {"Dialogs", "Subs"}) {
      for (const auto& file : std::filesystem::directory_iterator(engine::ContentFolder() + "MenuPrefabs/" + kind)) {
        const std::string name = file.path().stem().string();
        if (f_notes->Has("MenuPrefabs/" + kind + "/" + name)) ++seen;
        else unseen += " " + name;
      }
    }
    // In the first lessons he only strays.
    if (seen > 0) std::printf("\n%u layouts seen, and never these:%s\n", seen, unseen.c_str());
  }

  // First lessons

  /// From the title to home. Wherever he comes, copies of him do something else than he is told, and have to come home all the same.
  void BeTaught(bool strays) {
    while (!HasLearnt() && std::ssize(f_steps) < LESSONS_MAX && !IsOver()) {
      const Sight sight = Look();
      CheckTeacher(sight);
      if (strays) CheckSliding(sight);
      if (strays)
        for (const std::string& step : ChooseOthers(sight)) Stray(step);
      f_steps.push_back(FindStepOn());
      Do(f_steps.back());
      Settle();
    }
    if (HasLearnt()) Equip();
    else if (!IsOver()) Tell("the first lessons lead nowhere");
    f_home = std::ssize(f_steps);
  }

  /// Whatever nobody has done in that lesson on such a screen.
  std::vector<std::string> ChooseOthers(const Sight& sight) {
    std::vector<std::string> steps{"killed", "back", DrawTap(sight)};
    for (const Sight::Button& button : sight.buttons)
      if (button.name.find('#') == button.name.npos) steps.push_back("press " + button.name);
    if (f_options.rough && !sight.buttons.empty())
      for (const std::string& step : std::vector(steps))
        if (step != "killed") std::ranges::copy(Roughen(step, sight), std::back_inserter(steps));
    const TutorialPlayer* lessons = Screens().tutorialPlayer;
    const std::string place = " on " + KindOf(sight) + std::to_string(Phase()) + " " +
                              std::to_string(lessons != nullptr && lessons->GetInfo() != nullptr ? lessons->GetInfo()->ID : 0);
    std::erase_if(steps, [&](const std::string& step) { return !f_notes->Add(step.substr(0, step.find_first_of("0123456789")) + place); });
    std::ranges::shuffle(steps, f_random);
    return steps;
  }

  /// In a copy, which does something else now and then once more. In the second half of his time he only wants to come home: on
  /// a busy machine he would never see it.
  void Stray(const std::string& step) {
    if (LooksAtClosing()) return;
    const size_t before = f_steps.size();
    f_steps.push_back(step);
    Try("after", [&] {
      SetLuck(step);
      Do(step);
      Settle();
      for (int32_t more = 0; more < 3 && f_random() % 2 == 0 && !world->quitting(); ++more) {
        const Sight sight = Look();
        CheckTeacher(sight);
        f_steps.push_back(f_random() % 4 == 0 || sight.buttons.empty() ? "back" : "press " + sight.buttons[f_random() % sight.buttons.size()].name);
        Do(f_steps.back());
        Settle();
      }
      // Whoever has left the game comes back.
      if (world->quitting()) Do("killed");
      if (Learn() < 0) Tell("no way on after " + step.substr(0, step.find('#')), "  it ends at " + KindOf(Look()) + "\n");
    });
    f_steps.resize(before);
  }

  void CheckTeacher(const Sight& sight) {
    if (!IsSpokenTo(sight)) return;
    for (const Sight::Button& button : sight.buttons)
      if (button.name.find("/Dialogs/") != button.name.npos) Tell("somebody explains the game over " + LayoutOf(button.name));
  }

  // Ways

  using Steps = std::vector<std::string>;

  /// The layout that a button lies in.
  static std::string LayoutOf(const std::string& name) {
    constexpr std::string_view FOLDER = "MenuPrefabs/";
    const size_t folder = name.find(FOLDER), file = folder == name.npos ? 0 : name.find('/', folder + FOLDER.size()) + 1;
    return name.substr(file, name.find('/', file) - file);
  }
  /// The kind of screen, whatever stands in its rows: the layouts that can be touched.
  static std::string KindOf(const Sight& sight) {
    std::set<std::string> layouts;
    for (const Sight::Button& button : sight.buttons) layouts.insert(LayoutOf(button.name));
    std::string kind;
    for (const std::string& layout : layouts) kind += layout + " ";
    return kind;
  }
  /// Of the bar at the bottom.
  static bool IsOfBar(const std::string& button) { return button.find("MenuPrefabs/Systems/button") != button.npos && !button.starts_with("viewport/"); }
  /// That step without a connection, or without an answer, and with another one right after it, or a pause of the phone.
  std::vector<std::string> Roughen(const std::string& step, const Sight& sight) {
    constexpr int32_t HASTE[]{0, 1, 3, 5, 8, 12, 18, 26, 40};
    const std::string next[]{"back", step, "aside 60", "press " + sight.buttons[f_random() % sight.buttons.size()].name};
    return {(f_random() % 2 == 0 ? "lost " : "unheard ") + step, (f_random() % 2 == 0 ? "far " : "") + step + " + " + std::to_string(HASTE[f_random() % std::size(HASTE)]) + " " + next[f_random() % std::size(next)]};
  }
  /// Whatever was never pressed on such a screen; else anything, or any place.
  std::vector<std::string> Choose(const Sight& sight) {
    const std::string kind = KindOf(sight);
    std::vector<std::string> steps;
    for (const Sight::Button& button : sight.buttons)
      // The rows of a list are all alike.
      if (f_notes->Add((LooksAtClosing() ? "close " : button.grey ? "grey " : "press ") + button.name.substr(0, button.name.find('#')) + " on " + kind)) steps.push_back("press " + button.name);
    for (const int32_t stageID : ListSquares())
      if (const std::string square = "square " + std::to_string(stageID); f_notes->Add((LooksAtClosing() ? "close " : "press ") + square)) steps.push_back(square);
    if (f_options.rough)
      for (const std::string& step : std::vector(steps)) std::ranges::copy(Roughen(step, sight), std::back_inserter(steps));
    std::ranges::shuffle(steps, f_random);
    // What is closed is pressed least, and has led to dead ends.
    std::ranges::stable_partition(steps, [&sight](const std::string& step) {
      const Sight::Button* button = sight.Find(step.substr(step.find(' ') + 1));
      return button != nullptr && button->grey;
    });
    if (!steps.empty()) return steps;
    if (IsSpokenTo(sight)) return {"listen"};
    if (sight.buttons.empty() || f_random() % 6 == 0) return {DrawTap(sight)};
    return {"press " + sight.buttons[f_random() % sight.buttons.size()].name};
  }
  std::string DrawTap(const Sight& sight) {
    const auto x = static_cast<int32_t>(f_random() % static_cast<uint32_t>(f_options.width)), y = static_cast<int32_t>(f_random() % static_cast<uint32_t>(f_options.height));
    const engine::Vector2 point(static_cast<float>(x), static_cast<float>(f_options.height - y));
    // That is told by its name: at another time something else lies there.
    for (const Sight::Button& button : sight.buttons)
      if (IsRestless(button.name) && button.range.Contains(point)) return "press " + button.name;
    return "tap " + std::to_string(x) + " " + std::to_string(y);
  }

  /// And at what sliding off leaves. That takes long: in the first half of his time he goes wherever he can, and then everywhere once more.
  bool LooksAtClosing() const { return f_end - std::time(nullptr) < f_options.seconds / 2; }

  /// From now on he presses all things elsewhere.
  void ChangeHand() {
    f_steps.push_back(HAND.data() + std::to_string(f_random() % 1000));
    Do(f_steps.back());
  }

  /// From where the steps so far have led.
  void Explore() {
    const Sight sight = Look();
    for (const std::string& step : Choose(sight)) {
      if (IsOver()) return;
      if (!f_options.rough && LooksAtClosing()) CheckSliding(sight), CheckClosing(sight, step);
      f_steps.push_back(step);
      Try("after", [&] {
        if (Go(sight) && std::ssize(f_steps) - f_home < f_options.steps) Explore();
      });
      f_steps.pop_back();
    }
  }

  // What was opened and closed again leaves everything as it was, also for whatever is done next

  void CheckClosing(const Sight& sight, const std::string& step) {
    const std::string kind = KindOf(sight);
    std::map<Steps, Description> outcomes;
    for (const Steps& next : {Steps(), Steps{ChooseNext(sight, step)}, Steps{ChooseNext(sight, step)}, Steps{MovesPlaces(step) ? ChooseNext(sight, step) : DrawDrag(sight)}}) outcomes[next];
    for (const std::string_view way : {"bar", "key", "beside"}) {
      if (!f_notes->Add("closed by " + std::string(way) + " " + step.substr(0, step.find_first_of("#0123456789")) + " on " + kind)) continue;
      Steps closed;
      std::istringstream steps(Read("on the way back after", [&] { return Close(sight, step, way); }));
      for (std::string each; std::getline(steps, each);) closed.push_back(each);
      if (closed.empty()) continue;
      ++f_notes->closings;
      for (auto& [next, usual] : outcomes)
        // What turns by itself leads somewhere else a moment later.
        if (std::ranges::none_of(next, IsRestless)) CompareOutcomes(next, closed, usual);
    }
  }
  static std::string TitleOf(const Sight& sight) {
    const auto title = std::ranges::find_if(sight.things, [](const auto& each) {
      return each.first.ends_with("/text_subtitle") || each.first.ends_with("/text_stage_detail");
    });
    return title != sight.things.end() ? title->second.shows : std::string();
  }
  /// All that he has set, as the phone keeps it; which of it he has seen is no part of that.
  static engine::Bytes ReadSettings() {
    constexpr size_t FILE_SIZE = 4096;
    LocalSettings settings;
    settings.config = Work().localSaveData->config;
    settings.config.configAddedItemsNotify = 0;
    engine::Bytes file(FILE_SIZE);
    const SaveArchive::Secret secret{};
    SaveArchive archive(std::span<uint8_t>(file), secret);
    settings.Fields(archive);
    return file;
  }
  /// The step, and those that bring the screen back which it was taken on. Nothing where it opens nothing, leads away, has set
  /// something, begun a story, or chosen who stands at home: that is to be seen afterwards.
  std::string Close(const Sight& sight, const std::string& step, std::string_view way) {
    const auto read = [] {
      const ServerSaveData& player = *Work().serverSaveData;
      return std::tuple(ReadSettings(), player.stageDictionary.size(), player.homeCharacter->characterID.value(), player.homeCharacter->nextCharacterID.value());
    };
    const auto before = read();
    const std::string steps = FindStepsBack(sight, step, way);
    return read() == before ? steps : std::string();
  }
  std::string FindStepsBack(const Sight& sight, const std::string& step, std::string_view way) {
    constexpr int32_t LEVELS = 3;
    if (!IsInMenus()) return {};
    // It is the same screen as well when some of its buttons are dead. Many dialogs share a layout, and the list of draws opens
    // over home as well as over a draw.
    const auto screenOf = [](Sight seen) {
      std::ranges::move(seen.asleep, std::back_inserter(seen.buttons));
      std::string found = std::to_string(+Screens().home->GetCurrentScene()) + " " + KindOf(seen);
      for (const auto& [name, thing] : seen.things)
        if (name.ends_with("window/text_title")) found += thing.shows;
      return found;
    };
    const std::string screen = screenOf(sight);
    // The pages of one screen share their bars and have a title each. Where nothing else differs, that one is wrong.
    const auto isPage = [&sight](const Sight& now) {
      return TitleOf(now) == TitleOf(sight) || Compare(sight.things, now.things).empty();
    };
    std::string steps = step + "\n";
    const bool fromHome = IsHome();
    Take(step);
    for (int32_t i = 0; i < LEVELS && IsInMenus() && !world->quitting(); ++i) {
      // Whatever opens from there is another one, though it may look alike.
      if (IsHome() && !fromHome) return {};
      const Sight now = Look();
      if (screenOf(now) == screen && isPage(now)) return i > 0 ? steps : std::string();
      const Sight::Button* button = way == "bar" ? FindWayOut(now) : nullptr;
      if (way == "bar" && (button == nullptr || button->name.find("sub_home_footer/") != button->name.npos)) return {};
      // A prize is taken, or at home the key asks something new.
      if (now.Find("/dialog_reward_get/") != nullptr || (way == "key" && IsHome())) return {};
      const std::string back = button != nullptr ? "press " + button->name : way == "key" ? "back" : DrawFreePlace(now);
      steps += back + "\n";
      Take(back);
    }
    return IsInMenus() && screenOf(Look()) == screen && isPage(Look()) ? steps : std::string();
  }
  void Take(const std::string& step) {
    SetLuck(step);
    Do(step);
    Settle();
    LeaveNews();
  }
  /// Shops tell only once what is new in them.
  void LeaveNews() {
    constexpr std::string_view NEWS = "dialog_new_item_add/window/button_ok";
    if (Look().Find(NEWS) != nullptr) Follow("press " + std::string(NEWS));
  }
  using Description = std::set<std::string>;
  /// From here, in a copy, what `describe` sees then.
  template <class F>
  Description FindOutcome(F describe, const Steps& steps, int32_t pause = 0) {
    constexpr int32_t GLIDE = 40;
    std::istringstream lines(Read("after", [&]() -> std::string {
      Wait(pause);
      for (const std::string& step : steps) {
        SetLuck(step);
        // A show waits for a touch.
        if (!Follow(step) && !IsOnlySeen()) return "nothing to " + step;
        LeaveNews();
      }
      // A list that makes room for a balloon glides on for a while.
      Wait(GLIDE);
      std::string text;
      for (const std::string& line : describe()) text += line + "\n";
      return text;
    }));
    Description outcome;
    for (std::string line; std::getline(lines, line);)
      if (!IsClock(line)) outcome.insert(line);
    return outcome;
  }
  /// What other steps leave that the straight ones do not, a line each. `usual`: after those, once that is known.
  template <class F>
  std::vector<std::string> FindChanges(F describe, const Steps& straight, const Steps& others, Description& usual) {
    // Signs over figures take turns, half of 36 frames each.
    constexpr int32_t LATER = 400, MOMENT = 18;
    if (usual.empty()) usual = FindOutcome(describe, straight);
    const Description after = FindOutcome(describe, others);
    if (usual == after || usual.empty() || after.empty()) return {};
    // Some things change by themselves, and what pulses is not seen for a moment.
    const Description later = FindOutcome(describe, straight, LATER), again = FindOutcome(describe, others, MOMENT);
    std::vector<std::string> changes;
    for (const std::string& line : usual)
      if (!after.contains(line) && !again.contains(line) && later.contains(line)) changes.push_back("gone:  " + line);
    for (const std::string& line : after)
      if (!usual.contains(line) && !later.contains(line) && again.contains(line)) changes.push_back("there: " + line);
    return changes;
  }
  /// Told for the thing that is first among them, whatever it shows, with the steps that leave them.
  void TellChanges(const std::string& what, const std::vector<std::string>& changes, const Steps& steps) {
    constexpr size_t MOST = 30;
    if (changes.empty()) return;
    std::string more;
    for (size_t i = 0; i < std::min(changes.size(), MOST); ++i) more += "  " + changes[i] + "\n";
    if (changes.size() > MOST) more += "  and " + std::to_string(changes.size() - MOST) + " more\n";
    const size_t before = f_steps.size();
    f_steps.insert(f_steps.end(), steps.begin(), steps.end());
    Tell(what + ": " + changes.front().substr(0, changes.front().find(" \"")), more);
    f_steps.resize(before);
  }
  static Steps Join(Steps first, const Steps& then) {
    first.insert(first.end(), then.begin(), then.end());
    return first;
  }

  void CompareOutcomes(const Steps& next, const Steps& closed, Description& usual) {
    const Steps all = Join(closed, next);
    // A shelf makes room for the balloon over a figure, and shows others afterwards.
    const bool lists = closed.front().find(FIGURE) == closed.front().npos;
    const std::vector<std::string> changes = FindChanges([this, lists] { return IsInMenus() ? Describe(lists) : Description(); }, Join(ChoiceBy(closed.front()), next), all, usual);
    // Whoever looks at a thing for sale has chosen it, and gives it up if he does not buy it. A star's words go with the page.
    static constexpr std::string_view CHOSEN[] = {"/anim_cursor frame", "/sub_shop_card/card panel", "/text_stars_detail "};
    const auto isChosen = [](const std::string& line) { return std::ranges::any_of(CHOSEN, [&line](std::string_view thing) { return line.find(thing) != line.npos; }); };
    if (std::ranges::none_of(changes, isChosen)) TellChanges("what was closed leaves a change", changes, all);
  }
  /// Whoever looks closer at a thing for sale has chosen its row.
  static Steps ChoiceBy(const std::string& step) {
    constexpr std::string_view ROWS = "/child_scroll_shop_", LOOK = "/button_item", ROW = "/button_card";
    const size_t rows = step.find(ROWS), at = rows != step.npos ? step.find(LOOK, rows) : step.npos;
    return at != step.npos ? Steps{std::string(step).replace(at, LOOK.size(), ROW)} : Steps();
  }
  /// A map moves to the square that was looked at, and a shelf makes room for the balloon over a figure: the same place is another
  /// one afterwards.
  static bool MovesPlaces(const std::string& step) { return FindBoard() != nullptr || step.find(FIGURE) != step.npos; }
  std::string ChooseNext(const Sight& sight, const std::string& step) {
    if (sight.buttons.empty() || (!MovesPlaces(step) && f_random() % 3 == 0)) return DrawTap(sight);
    const std::string next = "press " + sight.buttons[f_random() % sight.buttons.size()].name;
    const bool isOther = step.find(FIGURE) != step.npos && next.find(FIGURE) != next.npos;
    return next == step || isOther ? "back" : next;
  }
  /// From one thing to another, beside the buttons.
  std::string DrawDrag(const Sight& sight) {
    std::vector<engine::Vector2> places;
    for (const auto& [name, thing] : sight.things)
      if (IsFree(sight, thing.place)) places.push_back(thing.place);
    if (places.empty()) return DrawTap(sight);
    const auto draw = [&] {
      const engine::Vector2& place = places[f_random() % places.size()];
      return " " + std::to_string(static_cast<int32_t>(place.x)) + " " + std::to_string(f_options.height - static_cast<int32_t>(place.y));
    };
    const std::string from = draw();
    return "drag" + from + draw();
  }
  static bool IsFree(const Sight& sight, const engine::Vector2& point) {
    return std::ranges::none_of(sight.buttons, [&point](const Sight::Button& button) { return button.range.Contains(point); });
  }
  std::string DrawFreePlace(const Sight& sight) {
    constexpr int32_t TRIES = 20;
    int32_t x = 0, y = 0;
    for (int32_t i = 0; i < TRIES; ++i) {
      x = static_cast<int32_t>(f_random() % static_cast<uint32_t>(f_options.width)), y = static_cast<int32_t>(f_random() % static_cast<uint32_t>(f_options.height));
      if (IsFree(sight, {static_cast<float>(x), static_cast<float>(f_options.height - y)})) break;
    }
    return "tap " + std::to_string(x) + " " + std::to_string(y);
  }

  // A finger that comes down on one thing and goes up on another does nothing to either

  static constexpr std::string_view SLIDE = "slide ", TO = " to ";
  /// After which steps, and whether lists count.
  using Usual = std::map<std::pair<Steps, bool>, Description>;

  /// From each button of a kind of screen, once: to another one, and to any place, in haste and after a rest, as one takes things up.
  /// Where somebody explains, or a show runs, a touch anywhere leads on.
  void CheckSliding(const Sight& sight) {
    constexpr int32_t HASTE = 2, REST = 12;
    if (IsSpokenTo(sight) || IsOnlySeen()) return;
    const std::string kind = KindOf(sight);
    Usual usual;
    const std::string next = DrawFixed(sight);
    // The card of a team is there to be pulled with all that lies on it, and figures and equipment beside it are taken there.
    constexpr std::string_view CARD = "/sub_team_card_main/", EQUIPMENT = "/child_scroll_item_equipment/";
    const auto isMember = [hasCard = sight.Find(CARD) != nullptr, CARD, EQUIPMENT](const std::string& name) {
      return name.find(CARD) != name.npos || (hasCard && (name.find(FIGURE) != name.npos || name.find(EQUIPMENT) != name.npos));
    };
    // A balloon and the back of that card close as soon as a finger comes down beside them.
    const auto closes = [&sight](const std::string& name) {
      return std::ranges::any_of(std::array{"window/buttons_", "header_input/button_team_name", "/sub_team_card_extend/"},
                                 [&](const char* part) { return sight.Find(part) != nullptr && name.find(part) == name.npos; });
    };
    // These count as soon as they are touched, and go on as long as they are held.
    const auto counts = [](const std::string& name) {
      return std::ranges::any_of(std::array{"/button_plus", "/button_minus", "/button_volume_"}, [&name](const char* part) { return name.find(part) != name.npos; });
    };
    // A page turns with a finger, also with one that comes down on what lies there.
    static constexpr std::pair<std::string_view, std::string_view> PAGES[] = {
        {"/sub_team_character_detail/", "/button_special"}, {"/sub_character_strengthening_board/", "/button_level"}, {"_display/", "/button_figure"},
        {"/sub_shop_30001_item_guide/", "/button_member_"}, {"/sub_beginner_detail/", "/button_panel_"}, {"/button_arrow_", "_card/button_card"},
        {"/sub_diorama_select_list/", "/sub_diorama_select_list/"}};
    const auto turns = [&sight](const std::string& name) {
      return std::ranges::any_of(PAGES, [&](const auto& page) { return sight.Find(page.first) != nullptr && name.find(page.second) != name.npos; });
    };
    for (const Sight::Button& button : sight.buttons) {
      if (IsOver()) return;
      if (closes(button.name) || counts(button.name) || turns(button.name)) continue;
      // Sliders are there to be pulled as well.
      if (IsRestless(button.name) || isMember(button.name) || Sight::FindPulled(button.object) == button.object) continue;
      if (!f_notes->Add("slid off " + button.name.substr(0, button.name.find('#')) + " on " + kind)) continue;
      const std::string from = " " + button.name + std::string(TO), other = DrawFixed(sight);
      const auto slide = [&](int32_t rest, const std::string& to) { return SLIDE.data() + std::to_string(rest) + from + to; };
      if (!other.empty() && other != button.name) CompareSlide(sight, {slide(HASTE, other)}, usual);
      for (const int32_t rest : {HASTE, REST}) {
        const std::string place = DrawPlaceBeside(button), slid = slide(rest, place);
        if (!place.empty() && CompareSlide(sight, {slid}, usual) && rest == REST && !next.empty()) CompareSlide(sight, {slid, "press " + next}, usual);
      }
    }
  }
  /// A button that stays where it is, whatever a finger pulls; empty without one.
  std::string DrawFixed(const Sight& sight) {
    std::vector<std::string> names;
    for (const Sight::Button& button : sight.buttons)
      if (!IsRestless(button.name) && Sight::FindPulled(button.object) == nullptr) names.push_back(button.name);
    return names.empty() ? std::string() : names[f_random() % names.size()];
  }
  /// Empty where it fills the whole screen.
  std::string DrawPlaceBeside(const Sight::Button& button) {
    constexpr int32_t TRIES = 40;
    for (int32_t i = 0; i < TRIES; ++i) {
      const auto x = static_cast<int32_t>(f_random() % static_cast<uint32_t>(f_options.width)), y = static_cast<int32_t>(f_random() % static_cast<uint32_t>(f_options.height));
      const engine::Vector2 point(static_cast<float>(x), static_cast<float>(f_options.height - y));
      if (!button.range.Contains(point) && !button.IsAt(point)) return std::to_string(x) + " " + std::to_string(y);
    }
    return {};
  }
  /// The first of the steps slides, and the others have to do what they do without it. False when they do not.
  bool CompareSlide(const Sight& sight, const Steps& steps, Usual& usual) {
    const std::string& slide = steps.front();
    const size_t from = slide.find(' ', SLIDE.size()) + 1;
    const Sight::Button* button = sight.Find(slide.substr(from, slide.find(TO) - from));
    // A list goes along, and shows other rows afterwards.
    const bool lists = button == nullptr || Sight::FindPulled(button->object) == nullptr;
    const Steps next(steps.begin() + 1, steps.end());
    const std::vector<std::string> changes = FindChanges([this, lists] { return DescribeAll(lists); }, next, steps, usual[{next, lists}]);
    TellChanges("a finger that slides off a thing leaves a change", changes, steps);
    return changes.empty();
  }
  /// Beside the screen: where he is, what he owns and has set, and how a match stands.
  Description DescribeAll(bool lists) {
    Description lines = Describe(lists);
    lines.insert("phase " + std::to_string(Phase()));
    if (Screens().home) lines.insert("scene " + std::to_string(+Screens().home->GetCurrentScene()));
    for (const auto& [name, value] : ListBelongings())
      if (!name.ends_with("Date")) lines.insert("owns " + name + " " + value);
    const engine::Bytes settings = ReadSettings();
    lines.insert("settings " + std::to_string(std::hash<std::string_view>()({reinterpret_cast<const char*>(settings.data()), settings.size()})));
    if (!Playing().game) return lines;
    const Stand stand = Stand::Now();
    lines.insert("turn " + std::to_string(stand.turnChangeCount) + ", play " + std::to_string(stand.playCount));
    for (size_t i = 0; i < stand.places.size(); ++i)
      lines.insert("number " + std::to_string(i) + " at " + std::to_string(std::lround(stand.places[i].x)) + " " + std::to_string(std::lround(stand.places[i].z)));
    return lines;
  }
  /// Whoever begins the game passes it.
  void CheckTitle() {
    f_steps.push_back("killed");
    Try("after", [&] {
      Do("killed");
      Settle();
      CheckSliding(Look());
    });
    f_steps.pop_back();
  }

  /// Whatever was lost on the way, the game and the backend agree on what he owns.
  void CheckBelongings(const std::string& step, const std::string& kind) {
    const Account before = Account::Now();
    StartAnew();
    ReachTitle();
    Tap(f_options.width / 2, f_options.height / 2);
    if (!ReachHome()) return Tell("no way home from a new start after " + step.substr(0, step.find('#')) + " on " + kind);
    const Account after = Account::Now();
    for (size_t i = 0; i < std::size(Account::NAMES); ++i) {
      if (before.numbers[i] == after.numbers[i]) continue;
      Tell("a new start changes his " + std::string(Account::NAMES[i]) + " after " + step.substr(0, step.find('#')) + " on " + kind,
           "  " + std::to_string(before.numbers[i]) + ", then " + std::to_string(after.numbers[i]) + "\n");
    }
  }

  /// Clocks run.
  static bool IsClock(const std::string& text) {
    static const std::regex CLOCK("[0-9]:[0-9][0-9]");
    return std::regex_search(text, CLOCK);
  }

  /// All that is seen, but what comes and goes by itself.
  static std::string ListCalm(Sight sight) {
    std::erase_if(sight.things, [](const auto& each) { return IsRestless(each.first) || IsClock(each.second.shows); });
    return sight.ListThings();
  }

  /// There is nothing that leads on or away.
  bool IsOnlySeen() const { return IsInMenus() && !IsHome() && FindWayOut(Look()) == nullptr; }

  /// During a match: whatever opens there closes again, and the match goes on. A lesson goes on by itself, and has its bars asleep.
  void LookAround(const Sight& sight) {
    if (Screens().tutorialPlayer != nullptr) return;
    constexpr std::string_view PITCH = "sub_game_footer/transform/button_1";
    constexpr int32_t PRESSES_MAX = 8;
    const std::string kind = KindOf(sight);
    for (const Sight::Button& button : sight.buttons) {
      // The cards of a team are all alike.
      if (!f_notes->Add("press " + button.name.substr(0, button.name.find('#')) + " on " + kind)) continue;
      f_steps.push_back("press " + button.name);
      Try("after", [&] {
        Do(f_steps.back());
        Settle();
        const Sight now = Look();
        if (!Playing().game || Playing().result || now.ListButtons() == sight.ListButtons()) return;
        CheckTexts();
        LookAround(now);
        for (int32_t presses = 0; presses < PRESSES_MAX; ++presses) {
          // Meanwhile the computer may play, or the match end.
          const auto isOver = [] { return !Playing().game || Playing().result; };
          StepUntil([&] { return isOver() || !Look().buttons.empty(); });
          const Sight seen = Look();
          if (isOver() || seen.Find(PITCH) != nullptr) return;
          const Sight::Button* way = FindWayOut(seen);
          Do(way != nullptr ? "press " + way->name : "back");
          Settle();
        }
        Tell("no way back to the match from " + KindOf(now), "  it ends at " + KindOf(Look()) + "\n");
      });
      f_steps.pop_back();
    }
  }

  /// False when the match has ended before. Somebody may have something to say first.
  bool ReachKick() {
    constexpr int32_t PAUSES = 10, PAUSE = 300;
    for (int32_t i = 0; i < PAUSES && !StepUntil([] { return IsKickAwaited() || IsInMenus() || Playing().result; }, PAUSE); ++i) {
      if (!IsSpokenTo(Look())) continue;
      f_steps.push_back("listen");
      Listen();
    }
    return IsKickAwaited();
  }

  /// A match by hand, at some moments of it. Between them he passes, or lets the computer play. Lessons want something else of a finger.
  void TouchFigures() {
    constexpr int32_t MOMENTS = 5;
    if (Playing().game->IsTutorial()) return;
    const size_t before = f_steps.size();
    for (int32_t moment = 0; moment < MOMENTS && ReachKick(); ++moment) {
      Wait(SIGNS);
      ChangeHand();
      for (const std::string& step : ListFigureSteps()) {
        f_steps.push_back(step);
        Try("after", [&] { JudgeTouch(step); });
        f_steps.pop_back();
      }
      const std::string pass = moment % 2 == 0 ? FindPass() : std::string();
      f_steps.push_back(pass.empty() ? "match 10" : pass);
      PlayOn(f_steps.back());
    }
    f_steps.resize(before);
  }
  void JudgeTouch(const std::string& step) {
    ++f_notes->touches;
    const std::string fault = TouchFigure(step);
    f_notes->misses += !fault.empty();
    if (!fault.empty()) Tell(fault);
  }
  void PlayOn(const std::string& step) {
    SetLuck(step);
    Do(step);
    StepUntil([] { return !IsKickAwaited(); }, 30);
  }

  /// Whoever has begun one wins it at once, reads its result, and wants to go home.
  void PlayMatch(const std::string& from) {
    constexpr int32_t PAGES_MAX = 60;
    if (!ReachKick()) return;
    CheckTexts();
    LookAround(Look());
    CheckSliding(Look());
    TouchFigures();
    f_steps.push_back("win");
    EndMatch("win");
    for (int32_t pages = 0; pages < PAGES_MAX && !IsInMenus(); ++pages) {
      CheckTexts();
      f_steps.push_back(FindStepOn());
      Do(f_steps.back());
      Settle();
    }
    if (!IsInMenus()) Tell("no way on from the result of a match that began on " + from, "  it ends at " + KindOf(Look()) + "\n");
    else if (GoHomeByBar() < 0) Tell("no way home by the bar after a match that began on " + from, "  it ends at " + KindOf(Look()) + "\n");
  }

  /// The last step. False where the way ends. A match that it begins is played, unless the way goes on in there.
  bool Go(const Sight& before, bool plays = true) {
    const std::string step = f_steps.back();
    SetLuck(step);
    f_ears.Take();
    const bool done = Do(step);
    auto heard = f_ears.Take();
    const int64_t touched = f_ears.frame();
    bool calm = Settle();
    // Some buttons are heard only when what they lead to begins.
    constexpr int64_t LATE = 15;
    for (Ears::Begun& sound : f_ears.Take())
      if (sound.frame <= touched + LATE) heard.push_back(std::move(sound));
    // A show runs, or a match begins. Some shows wait for a touch.
    for (int32_t frames = 0; frames < SHOW && IsOnlySeen(); frames += 25) Wait(25);
    // That of a draw waits until the ball is kicked, which lies further down, and then for a touch on each box, or on "Open all".
    constexpr std::string_view OPEN_ALL = "button_box_center/transform/button_box";
    for (int32_t touches = 0; touches < TOUCHES_MAX && IsInMenus() && (!calm || IsOnlySeen()); ++touches) {
      // Out of step with what the game asks the backend each minute, and hears no touch meanwhile.
      Wait(touches * 7);
      if (touches % 2 == 1 && Look().Find(OPEN_ALL) != nullptr) Do("press " + std::string(OPEN_ALL));
      else Tap(f_options.width / 2, touches % 2 == 0 ? f_options.height / 2 : f_options.height / 5);
      calm = Settle();
    }
    if (plays && !IsInMenus() && !world->quitting() && f_notes->Add("match from " + KindOf(before))) PlayMatch(KindOf(before));
    if (!IsInMenus() || world->quitting()) return false;
    if (!calm) {
      Do("back");
      Tell((Settle() ? "only the back key still answers after " : "nothing answers any more after ") + step);
      return false;
    }
    const Sight now = Look();
    NoteLayouts();
    CheckResting(now);
    if (IsAsleep(now, step)) f_spent.insert(step);
    if (now.ListButtons() == before.ListButtons() && ListCalm(before) == ListCalm(now)) {
      // Elsewhere it may be a sound, or a tab that is lit already.
      const auto* button = before.Find(step.substr(step.find(' ') + 1));
      // A grey one of the bar either rests or says why it is closed.
      const bool ofHeader = step.find("sub_common_header_main/") != step.npos;
      if (button != nullptr && (ofHeader ? !button->grey : IsOfBar(button->name) && (button->grey || step.find("button_box_left") != step.npos)))
        Tell("nothing follows " + step.substr(0, step.find('#')) + " on " + KindOf(before));
      CheckAlive(before, step);
      return false;
    }
    if (done && step.starts_with("press ") && step.find(" + ") == step.npos) CheckSounds(before, now, step, heard);
    if (f_options.rough && (step.starts_with("lost ") || step.starts_with("unheard ") || step.find(" + ") != step.npos)) {
      const std::string kind = KindOf(now);
      if (GoHomeByKey() < 0) Tell("no way home by the back key from " + kind + "after " + step);
      else CheckBelongings(step, kind);
      return false;
    }
    if (IsHome() || !f_notes->Add("screen " + now.ListButtons())) return true;
    ++f_notes->screens;
    Check(now);
    return true;
  }

  /// What is grey on a screen always rests there, or always says why it is closed. Whoever wakes a whole bar wakes too much.
  void CheckResting(const Sight& now) {
    // Whoever cannot rise any further sees no materials, and a button that rests: another state of the same layouts.
    std::set<std::string> others;
    for (const Sight::Button& button : now.buttons)
      if (!IsOfBar(button.name)) others.insert(button.name.substr(0, button.name.find('#')) + " ");
    std::string state;
    for (const std::string& other : others) state += other;
    const auto check = [&](const std::vector<Sight::Button>& buttons, const char* does, const char* otherwise) {
      for (const Sight::Button& button : buttons) {
        if (!button.grey || !IsOfBar(button.name)) continue;
        const std::string name = button.name.substr(0, button.name.find('#')) + " on ";
        f_notes->Add(does + name + state);
        if (f_notes->Has(otherwise + name + state)) Tell("it is grey, and sometimes answers and sometimes does not: " + name + KindOf(now));
      }
    };
    check(now.asleep, "rests ", "answers ");
    check(now.buttons, "answers ", "rests ");
  }

  /// Nothing has followed, though all buttons look as they did. The screen may have stopped to listen.
  void CheckAlive(const Sight& before, const std::string& step) {
    const std::string kind = KindOf(before);
    if (!f_notes->Add("alive after " + step.substr(0, step.find_first_of("#0123456789")) + " on " + kind)) return;
    Try("on the way home after", [&] {
      if (GoHomeByKey() < 0) Tell("nothing answers any more after " + step + " on " + kind, "  it ends at " + KindOf(Look()) + "\n");
    });
  }

  /// A button that leads on is heard, and once. Voices and shows sound beside it.
  void CheckSounds(const Sight& before, const Sight& now, const std::string& step, const std::vector<Ears::Begun>& heard) {
    constexpr std::string_view SYSTEM = "SE_000 ", BALLOON = "balloon";
    const std::string button = step.substr(0, step.find('#'));
    // A banner may turn away under the finger. A card that is chosen there is heard, and so is its page, which turns to itself.
    if (IsRestless(button) || button.find("sub_diorama_select_list") != button.npos || button.find("sub_homebg_select_list") != button.npos) return;
    const Sight::Button* pressed = before.Find(step.substr(step.find(' ') + 1));
    // What is closed says nothing, and a touch beside a balloon only takes that away.
    const bool isQuiet = (pressed != nullptr && pressed->grey) || (button.find(BALLOON) == button.npos && std::ranges::any_of(before.things, [&](const auto& each) {
      return each.first.find(BALLOON) != each.first.npos && !now.things.contains(each.first);
    }));
    if (heard.empty() && !isQuiet && !button.ends_with("scrollbar")) Tell("nothing is heard of " + button, Compare(before.things, now.things));
    for (size_t i = 1; i < heard.size(); ++i)
      if (heard[i].frame == heard[i - 1].frame && heard[i].cue.starts_with(SYSTEM) && heard[i - 1].cue.starts_with(SYSTEM))
        Tell("two sounds at once: " + button, "  " + heard[i - 1].cue + " and " + heard[i].cue + "\n");
  }

  /// Large numbers have commas, but for years, the player's ID, and the values of one character.
  void CheckNumbers(const Sight& now) {
    // A day may be "2020/09/01" or "2020 9/1". What is still being written ends in a colour, "<color=#00000000>".
    static const std::regex LARGE("^\".*[0-9]{4}(?![0-9./>]| [0-9]+/)"), PLAIN("text_user_id|text_power|_character_|/gp/|_special_move_");
    for (const auto& [name, thing] : now.things)
      if (std::regex_search(thing.shows, LARGE) && !std::regex_search(name, PLAIN))
        Tell("a large number without commas: " + name.substr(0, name.find('#')), "  " + thing.shows + "\n");
  }

  /// Nothing behind an open dialog can be touched: neither a screen nor another dialog.
  void CheckDialog(const Sight& now) {
    std::set<std::string> dialogs, screens;
    for (const Sight::Button& button : now.buttons)
      if (button.name.find("/Dialogs/") != button.name.npos) dialogs.insert(LayoutOf(button.name));
      else if (button.name.find("MenuPrefabs/Subs/") != button.name.npos) screens.insert(LayoutOf(button.name));
    if (dialogs.size() > 1 || (!dialogs.empty() && !screens.empty()))
      Tell("a finger reaches " + *dialogs.begin() + " as well as " + (screens.empty() ? *dialogs.rbegin() : *screens.begin()));
  }

  /// What stands still.
  std::map<std::string, Sight::Thing> CheckTexts() {
    NoteLayouts();
    const std::vector<std::string> clashes = FindClashes(world->scene());
    auto things = LookTwice();
    if (clashes.empty()) return things;
    const std::vector<std::string> later = FindClashes(world->scene());
    for (const std::string& clash : clashes)
      if (std::ranges::find(later, clash) != later.end()) Tell(clash);
    return things;
  }

  void Check(const Sight& now) {
    const std::string kind = KindOf(now);
    for (const std::string& name : now.dead) Tell("drawn, and no touch comes to it: " + name);
    if (FindWayOut(now) == nullptr) Tell("no bar, and no button that leads away: " + kind);
    CheckNumbers(now);
    CheckDialog(now);
    const auto first = CheckTexts();
    // The ways home from a few such screens tell of all, and whoever goes on sees more.
    constexpr int32_t ALIKE_MAX = 3;
    int32_t alike = 0;
    while (alike < ALIKE_MAX && !f_notes->Add("home from " + std::to_string(alike) + " " + kind)) ++alike;
    if (alike == ALIKE_MAX) return;
    Try("on the way home after", [&] {
      if (GoHomeByBar() < 0) Tell("no way home by the bar from " + kind, "  it ends at " + KindOf(Look()) + "\n");
    });
    Try("on the way home and back after", [&] {
      if (GoHomeByKey() < 0) return Tell("no way home by the back key from " + kind, "  it ends at " + KindOf(Look()) + "\n");
      std::string changes = Read("on the way back after", [&] {
        const std::string changed = ComeBack(first);
        // Switches are back each second time.
        return changed.empty() || GoHomeByKey() < 0 ? changed : ChooseLines(changed, ComeBack(first), true);
      });
      if (changes.empty()) return;
      // What the player has taken, learnt or read at the first visit is gone for a game as well that has just started.
      StartAgain();
      const std::string others = ComeBack(first);
      changes = ChooseLines(changes, others, false);
      if (changes.empty()) return;
      if (others.starts_with("nothing to")) changes += "  after a new start " + others;
      // Told for what has changed, so that one cause is not told for each screen that it shows on.
      Tell("a second visit differs: " + changes.substr(0, changes.find_first_of("#\n")), changes);
    });
  }

  /// Whom one meets by chance is there again when the same is done.
  static void SetLuck(const std::string& step) { Random::SetSeed(static_cast<int64_t>(std::hash<std::string>()(step) >> 1)); }

  /// The button of that step does not answer: the tab is lit, or the map as large as it gets.
  static bool IsAsleep(const Sight& sight, const std::string& step) {
    return sight.FindAsleep(step.substr(step.find(' ') + 1)) != nullptr;
  }

  /// From home. What has changed there since the first visit, a line each.
  std::string ComeBack(const std::map<std::string, Sight::Thing>& first) {
    const auto steps = std::span(f_steps).subspan(static_cast<size_t>(f_home));
    // What turns by itself leads somewhere else the next time.
    if (std::ranges::any_of(steps, IsRestless)) return {};
    // Screens return to the page that was left last.
    Choices() = f_choices;
    for (const std::string& step : steps) {
      // Nothing is explained twice.
      if (step.find("guide_tutorial_balloon") != step.npos && !IsSpokenTo(Look())) continue;
      SetLuck(step);
      if (!Follow(step) && !(f_spent.contains(step) && IsAsleep(Look(), step))) return "nothing to " + step + "\n";
    }
    return Compare(first, LookTwice());
  }

  /// Those that are among the others as well, or those that are not.
  static std::string ChooseLines(const std::string& text, const std::string& others, bool shared) {
    std::set<std::string> known;
    std::istringstream lines(others);
    for (std::string line; std::getline(lines, line);) known.insert(line);
    std::string chosen;
    lines = std::istringstream(text);
    for (std::string line; std::getline(lines, line);)
      if (known.contains(line) == shared) chosen += line + "\n";
    return chosen;
  }

  /// Whatever the player has done is at the backend.
  void Save() {
    Work().network->playerData().highSavePriorityUpdated = true;
    const auto request = Work().network->RequestToServer(Network::MakeRequest<Network::Connector::PlayerDataUpdate>(),
                                                         Network::IconType::None, false);
    StepUntil([&] { return !request->IsConnecting(); });
  }
  /// Ends the game at home and starts it again.
  void StartAgain() {
    Save();
    Work().localSaveData->Save(true);
    Restart();
    Tap(f_options.width / 2, f_options.height / 2);
    if (!ReachHome()) throw std::runtime_error("home does not come after a new start");
    Settle();
    f_choices = Choices();
  }
  /// It lies in memory, until the game has started again.
  void ChangeBackend(const std::string& statement) override {
    if (*sqlite3_db_filename(backend, "main") != 0) Walker::ChangeBackend(statement);
    else if (sqlite3_exec(backend, statement.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) throw std::runtime_error(sqlite3_errmsg(backend));
  }
  /// The backend goes on in a file.
  void Restart() override {
    if (backend != nullptr && *sqlite3_db_filename(backend, "main") == 0) {
      const std::string file = engine::Files::PersistentFolder() + "/backend.db";
      if (sqlite3_exec(backend, ("VACUUM INTO '" + file + "'").c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(backend));
      KvSystem::LocalService::SetFile("");
    }
    Walker::Restart();
  }

  Options f_options;
  /// Signals know of nothing else.
  static inline Notes* f_notes = nullptr;
  std::time_t f_end = 0;
  /// At home, before the first step.
  PlayerChoices f_choices;
  std::vector<std::string> f_steps;
  /// How many of them have led home first.
  std::ptrdiff_t f_home = 0;
  /// Those whose buttons have been asleep since.
  std::set<std::string> f_spent;
  uint32_t f_frames = 0;
  std::minstd_rand f_random;
  Ears f_ears;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc == 3 && std::string_view(argv[1]) == "--relay") return Kelo::RelayServer::Serve(static_cast<uint16_t>(std::atoi(argv[2]))) ? 0 : 1;
  Options options;
  const auto read = [&](int& i, int32_t& value) {
    return i + 1 < argc && std::from_chars(argv[i + 1], argv[i + 1] + std::strlen(argv[i + 1]), value).ec == std::errc() && ++i;
  };
  for (int i = 1; i < argc; ++i) {
    const std::string_view option = argv[i];
    if (option == "--grown") options.grown = true;
    else if (option == "--full") options.full = true;
    else if (option == "--lacking") options.lacking = true;
    else if (option == "--new") options.taught = true;
    else if (option == "--rough") options.rough = true;
    else if (option == "--way" && i + 1 < argc) options.way = argv[++i];
    else if (option == "--after" && i + 1 < argc) options.after = argv[++i];
    else if (option == "--size" && i + 1 < argc && std::sscanf(argv[i + 1], "%dx%d", &options.width, &options.height) == 2) ++i;
    else if (!(option == "--from"      ? read(i, options.from)
               : option == "--seconds" ? read(i, options.seconds)
               : option == "--steps"   ? read(i, options.steps)
                                       : option == "--processes" && read(i, options.processes))) {
      std::fputs(HELP, stderr);
      return 1;
    }
  }
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  if (!engine::IsContentThere()) return 1;
  engine::classes::Add(GameClasses());
  engine::ClipKind::Add(GameClipKinds());
  engine::NullDrawing drawing(options.width, options.height);
  return RandomWalker(options).Run() == 0 ? 0 : 1;
}

// A player's round through the game without a picture: how long each frame holds the main thread, how much it would draw, and
// what memory stays when the same is done again and again. Or whether all that he owns is there again after he was killed on it.
#include "../bench/Allocations.h"
#include "backend/requests/GachaRequests.h"
#include "backend/requests/MailRequests.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/ShopRequests.h"
#include "classes/GameClasses.h"
#include "engine/ContentFolder.h"
#include "engine/Drawing.h"
#include "graphics/Camera.h"
#include "masterdata/Data.h"
#include "match/clips/TimelineClips.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/HomeEntities.h"
#include "player/LocalSaveData.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "rules/StageProgress.h"
#include "scenes/Account.h"
#include "scenes/Walker.h"
#include "screens/map/Map.h"
#include "screens/map/MapSelect.h"
#include "screens/map/StageBoard.h"
#include "screens/result/GameResult.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

#include <linux/perf_event.h>
#include <malloc.h>
#include <poll.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <random>
#include <thread>

using namespace Orvane;

namespace {

/// No frame may hold the main thread longer, in milliseconds.
constexpr double LONG = 8;

/// Each frame begins 1/30 s after the last one, and time runs while it is made: so builds know when to wait for the next.
class FrameClock final : public engine::ClockSource {
 public:
  void BeginFrame() { f_uptime += 33'333, f_began = std::chrono::steady_clock::now(); }
  int64_t UptimeMicroseconds() override {
    return f_uptime + std::chrono::duration_cast<std::chrono::microseconds>(std::chrono::steady_clock::now() - f_began).count();
  }
  int64_t UtcTicks() override { return engine::VirtualClock::START_UTC_TICKS + f_uptime * 10; }
  int32_t UtcOffsetSeconds() override { return 9 * 3600; }

 private:
  int64_t f_uptime = 100'000'000;
  std::chrono::steady_clock::time_point f_began = std::chrono::steady_clock::now();
};

struct Frame {
  /// In which the main thread has worked.
  double milliseconds = 0;
  int32_t drawCalls = 0;
  int64_t allocations = 0;
};

/// How long the thread that makes it has worked. A virtual machine that lends a processor to others adds their time to the
/// thread's own, up to 20 ms at once. So work is counted in samples: none are taken while the machine stands still.
class WorkClock {
 public:
  WorkClock() {
    perf_event_attr each{};
    each.size = sizeof(each);
    each.type = PERF_TYPE_SOFTWARE;
    each.config = PERF_COUNT_SW_TASK_CLOCK;
    each.sample_period = SAMPLE_NANOSECONDS;
    each.sample_type = PERF_SAMPLE_TID;
    const auto file = static_cast<int>(syscall(SYS_perf_event_open, &each, 0, -1, -1, 0));
    void* samples =
        file < 0 ? MAP_FAILED : mmap(nullptr, static_cast<size_t>(sysconf(_SC_PAGESIZE)) * 9, PROT_READ, MAP_SHARED, file, 0);
    if (samples != MAP_FAILED) f_samples = static_cast<const perf_event_mmap_page*>(samples);
    else std::puts("This system takes no samples: pauses of the machine count as work.");
  }
  double Milliseconds() const {
    if (f_samples != nullptr)
      return static_cast<double>(__atomic_load_n(&f_samples->data_head, __ATOMIC_ACQUIRE) / SAMPLE_SIZE * SAMPLE_NANOSECONDS) /
             1e6;
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
  }

 private:
  static constexpr uint64_t SAMPLE_NANOSECONDS = 50'000;
  /// The process and the thread follow.
  static constexpr uint64_t SAMPLE_SIZE = sizeof(perf_event_header) + 2 * sizeof(uint32_t);
  const perf_event_mmap_page* f_samples = nullptr;
};

int64_t NewPages() {
  rusage usage{};
  getrusage(RUSAGE_THREAD, &usage);
  return usage.ru_minflt;
}

class TimedPlayer : public Walker {
 public:
  void Step() override {
    // Time for what is done beside the main thread, as a phone has it until the next picture.
    std::this_thread::sleep_for(std::chrono::milliseconds(4));
    f_clock->BeginFrame();
    const int64_t allocations = Allocations(), pages = NewPages();
    const double began = f_work->Milliseconds();
    world->Step(1, 1);
    const Frame frame{f_work->Milliseconds() - began, engine::Drawing::Current().counts().drawCalls, Allocations() - allocations};
    f_frames[f_place].push_back(frame);
    if (frame.milliseconds > LONG)
      std::printf("  %s, frame %zu: %.1f ms; %lld new pages, %lld allocations\n", f_place.c_str(), f_frames[f_place].size(),
                  frame.milliseconds, static_cast<long long>(NewPages() - pages), static_cast<long long>(frame.allocations));
  }

  void Start() {
    f_place = "title";
    Launch();
    ReachTitle();
    Begin();
    TypeName("Nell");
    LeaveCard();
    f_place = "preparation";
    Await("home", [] { return Phase() == Main::PHASE_HOME; });
    GoHome();
  }

  void Play() {
    Reward::Add(RewardRoute::Debug, Define::ITEM_ID_STAMINA, 20);
    using enum Home::Scene;
    for (const auto& [name, scene] :
         {std::pair{"team", Team}, {"draws", Gacha}, {"shop", Shop}, {"friends", Friend}, {"stadium", Multi}}) {
      f_place = name;
      Screens().home->OpenScene(scene);
      Wait(150);
      GoHome();
    }
    for (const auto& [name, function] : {std::pair{"missions", Home::Function::Mission}, {"mails", Home::Function::Mail}, {"profile", Home::Function::Profile},
                                         {"settings", Home::Function::Config}, {"belongings", Home::Function::Belongings}, {"book", Home::Function::CharacterBook}}) {
      f_place = name;
      Screens().home->CallFunction(function);
      Wait(120);
      Await("the way back", [] { return Work().footer->ChangeButtonStatusToDecided(Footer::Button::Back); });
      Await("home", [] { return Screens().home->CanBackKeyReaction() && !Screens().home->IsSubMenuRunning(); });
      Wait(20);
    }
    PlayMatch();
    GoHome();
  }

  /// What the frames' own list takes, in megabytes.
  double NotesSize() const {
    size_t size = 0;
    for (const auto& [place, frames] : f_frames) size += frames.capacity() * sizeof(Frame);
    return static_cast<double>(size) / 1e6;
  }

  void Report() const {
    std::printf("%-16s %7s %7s %7s %6s %10s %11s\n", "", "frames", "median", "worst", "long", "draw calls", "allocations");
    std::vector<Frame> all;
    for (const auto& [place, frames] : f_frames) {
      Print(place, frames);
      all.insert(all.end(), frames.begin(), frames.end());
    }
    Print("all", all);
  }

 private:
  std::unique_ptr<engine::ClockSource> MakeClock() override {
    auto clock = std::make_unique<FrameClock>();
    f_clock = clock.get();
    return clock;
  }

  void OnLaunched() override {
    Walker::OnLaunched();
    if (f_work == nullptr) f_work = std::make_unique<WorkClock>();
  }

 protected:
  void GoHome() {
    f_place = "home";
    if (Screens().home && Screens().home->GetCurrentScene() != Home::Scene::Diorama)
      Screens().home->OpenScene(Home::Scene::Diorama);
    if (!ReachHome()) throw std::runtime_error("home does not come");
    Wait(60);
  }

  static bool IsMap() {
    return Screens().home && Screens().home->GetCurrentScene() == Home::Scene::Story && Screens().map &&
           !Screens().map->IsBusy() && !Work().tips && Work().wipe->GetPlayMode() == Wipe::PlayMode::None;
  }
  static bool IsPlaying() { return Playing().game && Playing().game->GetPhase() == Game::PHASE_PLAY; }

  /// Always the same stage, between computers, for a while; then it is won.
  void PlayMatch() {
    f_place = "map";
    Screens().home->OpenScene(Home::Scene::Story);
    Await("the map", IsMap);
    Wait(60);
    MapSelect& map = *Screens().map->GetMapSelect();
    if (f_stageID == -1)
      f_stageID = StageProgress::GetLatestStageID(*Data::GetAreaInfo(Screens().map->GetAreaID()), Define::DifficultyLevel::Lv1);
    map.MoveCamera(f_stageID);
    Wait(60);
    const engine::Vector3 square = map.board()->GetCamera()->WorldToScreenPosition(map.board()->GetPositionStage(f_stageID));
    Tap(static_cast<int>(square.x), static_cast<int>(square.y));
    Await("the stage", [] {
      const Menu* detail = Screens().map->GetMapSelect()->child();
      return detail != nullptr && detail->IsOpened() && Work().footer->ChangeButtonStatusToDecided(Footer::Button::Play);
    });
    f_place = "before a match";
    FinishMatch();
  }
  void FinishMatch() {
    // One that was cut off may stand in its result.
    Await("the match", [] { return IsPlaying() || Playing().result; });
    f_place = "match, waiting";
    Wait(60);
    f_place = "match";
    for (int32_t tick = 0; tick < 1500 && Playing().game && !Playing().result; ++tick) {
      Playing().autoModeEnabled = true;
      Step();
    }
    Playing().autoModeEnabled = false;
    f_place = "result";
    if (Playing().game && !Playing().result) {
      Await("the next play", IsPlaying);
      Playing().game->TransitionToGameClear();
    }
    Await("the result", [] { return Playing().result != nullptr; });
    Await("the map", [&] {
      Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
      return IsMap();
    });
    Wait(60);
  }

 private:
  static void Print(const std::string& place, std::vector<Frame> frames) {
    const auto middle = [&](auto member) {
      std::ranges::nth_element(frames, frames.begin() + std::ssize(frames) / 2, {}, member);
      return frames[frames.size() / 2].*member;
    };
    const double median = middle(&Frame::milliseconds);
    const int64_t allocations = middle(&Frame::allocations);
    std::printf("%-16s %7zu %7.2f %7.1f %6td %10d %11lld\n", place.c_str(), frames.size(), median,
                std::ranges::max(frames, {}, &Frame::milliseconds).milliseconds,
                std::ranges::count_if(frames, [](const Frame& frame) { return frame.milliseconds > LONG; }),
                std::ranges::max(frames, {}, &Frame::drawCalls).drawCalls, static_cast<long long>(allocations));
  }

  /// Made by the thread that plays: a process that is born of another does not share its samples.
  std::unique_ptr<const WorkClock> f_work;
  FrameClock* f_clock = nullptr;
  std::map<std::string, std::vector<Frame>> f_frames;
  /// Where the player is, as the frames are listed.
  std::string f_place;
  int32_t f_stageID = -1;
};

// Kills

/// How he who is hunted spends his days.
enum class Life : int32_t {
  Round,      ///< the round that is measured, and trades
  Anywhere,   ///< whatever a finger finds on any screen, and the matches it leads to, where all are open
  Beginning,  ///< the first start of the game and the lessons after it
};

/// What the player who is about to be killed tells of himself.
struct Word {
  /// Before it is found what he owns is not there yet.
  enum class Kind : int32_t { Starting, Found, Changed, Saved } kind{};
  /// He is asked for his name, or to agree to the terms; or has been, and the game knows.
  std::array<bool, 2> asked{}, answered{};
  /// The backend has been asked for something.
  bool asking = false;
  Account account;
};

/// Lives in a process of its own, until it is killed. The saves are those of whoever has started it.
class HuntedPlayer final : public TimedPlayer {
 public:
  /// However busy the machine is, a start that lasts is no loss.
  HuntedPlayer() { patience = 100'000; }

  /// Makes a player who stands at home.
  void BeBorn(Life life) {
    Start();
    if (life == Life::Anywhere) Grow();
    Save();
  }
  [[noreturn]] void Live(int pipe, uint32_t seed, Life life) {
    f_random.seed(seed);
    Launch();
    f_pipe = life == Life::Beginning ? pipe : 0;
    ReachGame();
    f_pipe = pipe;
    Tell(Word::Kind::Found);
    if (Phase() == Main::PHASE_GAME_RESTART_CONFIRM) ReturnToMatch(f_random() % 2 == 0);
    for (;;) {
      if (life != Life::Round) {
        for (int step = 0; step < 10; ++step) Wander();
        if (IsInMenus()) Save();
        continue;
      }
      GoHome();
      for (int deal = 0; deal < 4; ++deal) Trade(f_random() % 3);
      Play();
      Save();
    }
  }

  void Step() override {
    TimedPlayer::Step();
    const bool starting = f_told.kind == Word::Kind::Starting;
    // A finger may have led back to the title, where he owns nothing yet.
    if (f_pipe == 0 || (!starting && !Work().serverSaveData->home)) return;
    const Word now = Speak(starting ? Word::Kind::Starting : Word::Kind::Changed);
    if (!(now.account == f_told.account) || now.asking != f_told.asking || now.asked != f_told.asked ||
        now.answered != f_told.answered)
      Tell(now.kind);
  }

 private:
  static bool IsShown(std::string_view sprite) {
    return std::ranges::any_of(Work().menuSpriteList,
                               [&](const auto& each) { return each && each->GetName() == sprite && each->IsShown(); });
  }
  Word Speak(Word::Kind kind) const {
    // On his card he may take another name.
    const bool unnamed = Phase() == Main::PHASE_INTIAL_SET_UP && IsShown("UserNameInput");
    Word word{.kind = kind, .asked = {IsShown("TermsOfServiceConfirmDialog"), unnamed}, .asking = IsAsking()};
    word.answered[0] = Work().localSaveData->systemSetting.CheckSaveFlag(1);
    // The backend has it as well.
    const auto& profile = Work().serverSaveData->profile;
    word.answered[1] = !word.asked[1] && !word.asking && profile && !profile->name.value().empty();
    if (kind != Word::Kind::Starting) word.account = Account::Now();
    return word;
  }

  /// Whatever the first starts ask on the way.
  void ReachGame() {
    static constexpr std::pair<std::string_view, std::string_view> ANSWERS[] = {
        {"TermsOfServiceConfirmDialog", "button_yes"}, {"LargeOKDialog", "button_ok"}, {"Q7iDLinkConfirmDialog", "button_no"},
        {"UserNameInput", "button_user_name"}, {"UserNameInput", "button_ok"}, {"SetupRenderQualityDialog", "button_ok"}};
    engine::Device::Current().typed = "Nell";
    for (int32_t tries = 0; Phase() != Main::PHASE_HOME && Phase() != Main::PHASE_GAME_RESTART_CONFIRM; ++tries) {
      if (tries > patience / 40) throw std::runtime_error("the game does not come");
      for (const auto& [name, button] : ANSWERS) {
        for (const auto& sprite : Work().menuSpriteList) {
          if (!sprite || sprite->GetName() != name || !sprite->IsShown() || !sprite->IsButtonEnabled(button)) continue;
          sprite->SetButtonStatus(ButtonStatus::Decided, button);
          Wait(15);
          break;  // the list has changed meanwhile
        }
      }
      if (Phase() == Main::PHASE_TITLE && Screens().title && Screens().title->IsOpened(1)) Tap(320, 500);
      if (Phase() == Main::PHASE_INTIAL_SET_UP && Work().footer)
        Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
      Wait(40);
    }
  }

  void Wander() {
    if (Playing().game && !Playing().result) {
      for (int32_t ticks = static_cast<int32_t>(f_random() % 400); ticks > 0 && Playing().game && !Playing().result; --ticks) {
        Playing().autoModeEnabled = true;
        Step();
      }
      if (IsPlaying()) Playing().game->TransitionToGameClear();
      Wait(60);
    } else if (const Sight sight = Walker::Look(); sight.buttons.empty() || f_random() % 6 == 0) {
      TouchAnywhere();
    } else {
      Do("press " + sight.buttons[f_random() % sight.buttons.size()].name);
    }
    Settle();
  }

  bool IsAsking() const { return f_asks || (Work().network && Work().network->IsConnecting()); }
  void Tell(Word::Kind kind) {
    f_told = Speak(kind);
    if (write(f_pipe, &f_told, sizeof(f_told)) != sizeof(f_told)) _exit(1);
  }
  /// Answers the question about a match that the last kill has cut off.
  void ReturnToMatch(bool goesOn) {
    Await("what comes after the question", [&, tick = 0]() mutable {
      if (++tick % 40 == 0)
        for (const auto& sprite : Work().menuSpriteList)
          if (sprite && sprite->GetName() == "Dialog" && sprite->IsShown())
            sprite->SetButtonStatus(ButtonStatus::Decided, !sprite->GetMenuSpriteInfo()->GetButtonList("button_ok")->empty() ? "button_ok" : goesOn ? "button_yes" : "button_no");
      return Phase() != Main::PHASE_GAME_RESTART_CONFIRM;
    });
    if (Phase() == Main::PHASE_GAME) FinishMatch();
  }
  template <class Request, class... Args>
  engine::Own<Request> Ask(Args&&... args) {
    // The backend may have done it before the frame is over.
    f_asks = true;
    if (f_pipe != 0) Tell(Word::Kind::Changed);
    const auto request = Work().network->RequestToServer(Network::MakeRequest<Request>(std::forward<Args>(args)...),
                                                         Network::IconType::None, false);
    StepUntil([&] { return !request->IsConnecting() || request->GetFailure() != nullptr; });
    if (request->GetFailure() != nullptr) Work().network->CancelConnect();
    f_asks = false;
    return request;
  }
  void Save() {
    const Account before = Account::Now();
    if (Ask<Network::Connector::PlayerDataUpdate>()->IsSuccess() && f_pipe != 0 && before == Account::Now())
      Tell(Word::Kind::Saved);
  }
  void Trade(uint32_t deal) {
    using namespace Network::Connector;
    constexpr int32_t SCOUTS_ROUND = 1100011, TRAINING_PLAN = 20010004;
    if (deal == 0) {
      const auto shop = Ask<ShopItemGet>(Define::SHOP_ID_VELQUINMART);
      if (const auto item = shop->response.Find(TRAINING_PLAN))
        Ask<ShopItemPurchase>(Define::SHOP_ID_VELQUINMART, item, 1, Define::MoneyType::None);
    } else if (deal == 1) {
      const auto offer = Ask<GachaGet>(SCOUTS_ROUND, GachaGet::Type::GachaGet);
      if (offer->IsSuccess()) Ask<GachaDraw>(offer, GachaInfo::DrawType::Once);
    } else {
      const auto box = Ask<MailGet>(MailGet::Type::MailListGet);
      if (!box->mailList.empty()) Ask<MailReceive>(box->mailList.front());
    }
    Save();
  }

  std::minstd_rand f_random;
  int f_pipe = 0;
  bool f_asks = false;
  Word f_told;
};

/// Kills a player at any moment of his round, again and again, and compares what he owns then with what he owned before.
class Hunter {
 public:
  explicit Hunter(Life life) : f_life(life) {}

  /// Answers how often something was missing.
  int32_t Hunt(int32_t kills) {
    const TemporaryFolder nothing;
    std::filesystem::create_directory(nothing.path + "persistent");
    if (f_life != Life::Beginning && !LetBeBorn()) return std::puts("the first start failed"), 1;
    for (f_kill = 1; f_kill <= kills; ++f_kill) {
      // After some days he knows the game.
      constexpr int32_t DAYS = 12;
      if (f_life == Life::Beginning && f_kill % DAYS == 1) {
        f_player.TakeSaves(nothing.path);
        f_possible.clear();
        f_answered = {};
      }
      HuntOnce();
      if (f_kill % 20 == 0)
        std::printf("%d kills, %d starts compared, %d of them after an open request, %d losses\n", f_kill, f_starts, f_cutOff,
                    f_losses);
    }
    return f_losses;
  }

 private:
  using Clock = std::chrono::steady_clock;

  bool LetBeBorn() {
    const pid_t child = fork();
    if (child == 0) f_player.BeBorn(f_life), _exit(0);
    int status = 0;
    waitpid(child, &status, 0);
    return status == 0;
  }

  Clock::time_point Soon() { return Clock::now() + std::chrono::milliseconds(f_random() % 20'000); }

  void HuntOnce() {
    int ends[2];
    if (pipe(ends) != 0) std::perror("pipe"), std::exit(1);
    const pid_t child = fork();
    if (child == 0) f_player.Live(ends[1], static_cast<uint32_t>(f_random()), f_life);
    close(ends[1]);
    // One in four may not live to see the game.
    const bool early = f_random() % 4 < (f_life == Life::Beginning ? 3 : 1);
    Clock::time_point until = early ? Soon() : Clock::now() + std::chrono::hours(1);
    bool killed = false;
    for (;;) {
      const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(until - Clock::now()).count();
      pollfd waiting{ends[0], POLLIN, 0};
      if (!killed && (left <= 0 || poll(&waiting, 1, static_cast<int>(left)) == 0)) {
        killed = true;
        kill(child, SIGKILL);
      }
      // What was told before the end is still there.
      Word word;
      if (read(ends[0], &word, sizeof(word)) != sizeof(word)) break;
      if (word.kind == Word::Kind::Found && !early) until = Soon();
      Hear(word);
    }
    close(ends[0]);
    int status = 0;
    waitpid(child, &status, 0);
    if (!killed) f_losses++, std::printf("start %d has ended by itself, %d\n", f_kill, status);
  }

  void Hear(const Word& word) {
    static constexpr const char* QUESTIONS[] = {"to agree to the terms", "for his name"};
    for (size_t i = 0; i < std::size(QUESTIONS); ++i) {
      if (!word.asked[i] || !f_answered[i]) continue;
      f_losses++;
      std::printf("before kill %d: he is asked again %s\n", f_kill, QUESTIONS[i]);
    }
    f_answered = word.answered;
    if (word.kind == Word::Kind::Starting) return;
    if (word.kind == Word::Kind::Found) {
      f_starts++;
      f_cutOff += f_asking;
      f_losses += !IsAllThere(word.account);
    }
    if (word.kind != Word::Kind::Changed) f_possible.clear();
    f_possible.push_back(word.account);
    f_asking = word.asking;
  }

  bool IsAllThere(const Account& found) const {
    bool all = true;
    for (size_t i = 0; i < std::size(Account::NAMES) && !f_possible.empty(); ++i) {
      const auto number = [i](const Account& each) { return each.numbers[i]; };
      // Whoever was paid may still owe the goods, which come by mail. What is nobody's price can only grow.
      const bool right = f_asking ? !Account::ONLY_GROWS[i] || number(found) >= number(std::ranges::min(f_possible, {}, number))
                                  : std::ranges::find(f_possible, number(found), number) != f_possible.end();
      if (right) continue;
      all = false;
      std::printf("before kill %d: %lld %s, then %lld\n", f_kill, static_cast<long long>(number(f_possible.back())),
                  Account::NAMES[i], static_cast<long long>(number(found)));
    }
    return all;
  }

  const Life f_life;
  HuntedPlayer f_player;
  std::minstd_rand f_random{std::random_device{}()};
  /// What the player may own: all that he told since the last save that was confirmed.
  std::vector<Account> f_possible;
  /// He was asked once, and the game knows.
  std::array<bool, 2> f_answered{};
  /// The last word came while the backend was asked for something.
  bool f_asking = false;
  int32_t f_kill = 0, f_losses = 0, f_cutOff = 0, f_starts = 0;
};

/// A virtual machine may take 40 us for each new page, a phone far less than one: so all pages are there before the game begins.
void ReadyHeap() {
  constexpr size_t PIECE = 16 << 20;
  mallopt(M_MMAP_THRESHOLD, PIECE * 2);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  std::array<void*, 24> pieces;
  for (void*& piece : pieces) std::memset(piece = std::malloc(PIECE), 1, PIECE);
  for (void* piece : pieces) std::free(piece);
}

double Megabytes() {
  const auto memory = mallinfo2();
  return static_cast<double>(memory.uordblks + memory.hblkhd) / 1e6;
}

}  // namespace

int main(int argc, char** argv) {
  int32_t rounds = 1;
  static constexpr std::pair<std::string_view, Life> LIVES[] = {
      {"--kills", Life::Round}, {"--kills-anywhere", Life::Anywhere}, {"--kills-beginning", Life::Beginning}};
  const auto life = std::ranges::find(LIVES, argc == 3 ? std::string_view(argv[1]) : "", &std::pair<std::string_view, Life>::first);
  const bool hunted = life != std::end(LIVES);
  const char* number = argc > 1 ? argv[argc - 1] : nullptr;
  if (argc > 2 + hunted ||
      (number != nullptr && std::from_chars(number, number + std::strlen(number), rounds).ec != std::errc())) {
    std::fputs("Round [how often]\nRound --kills N\nRound --kills-anywhere N\nRound --kills-beginning N\n", stderr);
    return 1;
  }
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  ReadyHeap();
  if (!engine::IsContentThere()) return 1;
  engine::classes::Add(GameClasses());
  engine::ClipKind::Add(GameClipKinds());
  engine::NullDrawing drawing(640, 1136);
  if (hunted) return Hunter(life->second).Hunt(rounds) == 0 ? 0 : 1;
  TimedPlayer player;
  player.Start();
  for (int32_t round = 1; round <= rounds; ++round) {
    player.Play();
    std::printf("after round %d: %.2f MB\n", round, Megabytes() - player.NotesSize());
  }
  player.Report();
  player.End();
  for (const std::string& part : player.missingParts) std::printf("no such part in %s\n", part.c_str());
  return 0;
}

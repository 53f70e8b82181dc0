// The real game, played by commands from the standard input: for whoever wants to see a way through the screens, or to try one
// again that `Walk` has told of.
#include "../bench/GrownContent.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/service/LocalService.h"
#include "backend/service/ServerRoad.h"
#include "classes/GameClasses.h"
#include "engine/Canvas.h"
#include "engine/Clock.h"
#include "engine/ContentFolder.h"
#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/SceneDrawing.h"
#include "engine/Texture.h"
#include "framework/Define.h"
#include "framework/HashCode.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Quality.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Skills.h"
#include "match/clips/TimelineClips.h"
#include "match/core/Clocks.h"
#include "match/gimmicks/Gimmick.h"
#include "match/Stand.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GamePools.h"
#include "match/play/GameView.h"
#include "match/play/Match.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "online/KeloManager.h"
#include "player/Mail.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/RewardHoldings.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/records/MissionChecker.h"
#include "player/strength/TeamParam.h"
#include "relay/client/Client.h"
#include "relay/server/RelayServer.h"
#include "repository/PlayerData.h"
#include "scenes/Clashes.h"
#include "scenes/Ears.h"
#include "scenes/Scenes.h"
#include "scenes/Walker.h"
#include "screens/home/Header.h"
#include "ui/Wipe.h"

#include <poll.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <map>
#include <optional>
#include <sstream>
#include <thread>
#include <utility>

using namespace engine;
using namespace Orvane::Network;
using Orvane::Define::SpecialMoveType;
using Orvane::Playing;
using Orvane::Wipe;
using Orvane::Work;
using Orvane::WorkArea;

namespace {

// What Obey understands, told command by command. main prints it and ends with 1 when more
// arguments are left than a size and a scene, or when one still begins with "-" after the options
// have been taken, as "--backend" without a file does.
constexpr const char* HELP = R"(Play [--vast] [--sparing] [--backend FILE | --server ADDRESS] [WIDTHxHEIGHT] [SCENE]    640x1136; without a scene the game itself, as a new player

--vast            there are ten times as many characters, items and stickers as the game has
--sparing         it is drawn as in a window on a machine without a graphics card
--backend FILE    what the game's server keeps of its players; two that share it can be friends, and play each other: then it is
                  today, and the game goes on while it waits for a command, as from a named pipe
--server ADDRESS  the same at a server for many, which "./run --serve" keeps: 192.168.1.20/WORD

home              through the first start, until he stands at home
press PART        somewhere on the first button whose name holds that part, and until the screen stands again; in a match also a
                  figure, as "own 0" to "rival 4", the keepers first
tap X Y           the same at just this place of the picture: pixels, y down
hand N            from now on his finger comes down elsewhere on all things, and slips another way
pull WHO X Y ...  a figure by a finger somewhere on it, over these places, also beyond the picture, and lets go at the last one, or
                  with "back" after them on the figure
drag X Y U V N    from X Y to U V in N frames; "!" after it: lets go while it still moves; "+ M A": before it ends, another finger
                  does A, M frames later
slide N A to B    a finger comes down on A, rests there for N frames, and goes up on B: each a PART as for "press", or X Y
pinch U V N       two fingers around the middle, U pixels apart, and V after N frames
back              the back key
return            the same until he stands at home
square [ID]       the next match on a map, or that one, also on a training ground (the tables of stages in content/Excels)
kick              the figure behind the ball is pulled and let go
listen            until nobody explains anything any more
killed            the game ends in the middle, and starts again up to its title
aside SECONDS     the phone rests for so long, and is taken up again
A + N B           two of these in haste, the second N frames after the first, where it was seen before
soon A            one of these, without waiting until the screen stands again; also "soon win", while the banner still tells it
lost A            one of these while no call comes to the backend, and "no" to trying again
unheard A         the same, but they come there: only the answers are lost
far A             one of these while the backend is far away, and answers late
buttons           all that a finger reaches, with its place
texts             all that can be read
owns              whatever he owns and has done that is not as it was when this was asked last
clashes           texts that something else lies over, or that leave the screen
sounds            what sounds now, and what has begun since the last time, with how many frames ago
record FILE       from now on all that a loudspeaker would play goes there, as WAV, until "record" ends it, or the game
shot FILE         a picture, as PNG
longest           how long a frame has held the main thread since the last time, at most, without drawing it, and without
                  what workers do in the game
cost [N]          the next N frames are drawn, 30 without a number: how long a processor works for one, whatever else the machine
                  does, and how many calls draw it
rate [N]          the next N frames as fast as they come, 90 without a number: how many pictures a second. Only a quiet machine
                  tells; without a graphics card LP_NUM_THREADS says how many processors draw, as all do for a window
film NAME N       from now on one every N frames: NAME00001.png and so on; "film" ends it
step N            frames go by, 30 a second
time              how long he has played, by the game's clock
stand             who has the turn in a match, how it stands, who stands where on the pitch, the left side first, and whether a
                  person still plays against him: two who play each other read the same between two moves
pitch             where everybody stands in a match, as places to drag from
match [SECONDS]   the computer plays the own side, as with "Auto", until the match is over, or for so long and until it is that
                  side's turn again
win               the match is over at once, and won; "lose" loses it; two who play each other have to say both, one each
whistle           the same as it stands: before a goal, drawn
goal, conceded    the ball of a match lies in the rivals' goal, or in the own one; as "lay" not against another person. "goal slip",
                  "conceded slip": whoever guards that goal has shot it there himself
left N            the half ends after so many more turns, or seconds of its clock; not against another person
duel              somebody with the ball meets a rival, each with a special move; of two who play each other, whoever has the turn
                  kicks, and then both choose; not in the first turn
lay ID X Z ANGLE  a thing of this number (content/Excels/gimmick_info.csv) lies on the pitch
shoot N MOVE      number N of the side in turn has the ball, and shoots with his special move, or with that one of several; two who
                  play each other as above
put WHO X Z       "ball", or somebody as "own 0" to "rival 4", the keepers first, stands elsewhere on the pitch
teach WHO MOVE N  from now on this is his special move (content/Excels/special_move_info.csv), with N percent more power; of two who
                  play each other, both have to learn it before a turn: "own 1" here is "rival 1" there
ail WHO ID TURNS  somebody comes into that condition (content/Excels/status_condition_info.csv); not against another person
charge            everybody can play his special moves, and the side its tactics; against another person only in one's own turn,
                  until the kick, as "put", "duel" and "shoot": he hears of it with the kick
flick             the next turn is a flick, and the other side has saved a penguin guard for it; not against another person
tactics ID        before a match: he owns these tactics, and his teams have them (content/Excels/tactics_info.csv)
stories           from now on they are there to be read; before, they are passed over
type TEXT         what the phone's keyboard answers the next time
keys              from now on it stays open for "type", until "enter" agrees to the text, or "back"
later SECONDS     so much time goes by at once, for the backend as well, which believes in eight days at most
date DAYS         the phone takes it for so many days later, or with "-" earlier, though no time goes by
offline [CALL]    from now on no call comes to the backend, or none whose name holds that part
deaf [CALL]       the same, but they come there: only the answers are lost
maintenance TEXT  the backend is looked after: until "online" it refuses every call, and says that, also after "killed"
online            all do again
calls             the calls to the backend since the last time, lost ones as well
slow FRAMES       from now on each call is so long on its way: time for another touch before it is answered; "slow 0" ends it
cut               the line to whom he plays breaks
learn             the first start by finger, with its lessons; those that explain one screen each are still to come
know              once he stands at home: no lessons any more, and a first team
grow              he owns whatever there is, and has won everywhere
fill              he has the longest names, and as much of everything as there is room for
lack              he has nothing left to spend: no stamina, points, coins, tickets or materials
have ID NUMBER    he owns so many of that item (content/Excels/item_info.csv and its kin), or so many more of what nobody counts:
                  of a player, ten are enough for all of his limits
mail ID NUMBER    so many of it, or of whatever else can be won, wait in his present box, as if the wheel had given them; no coins
achieve           he has done whatever the missions and their cards ask for now, and has taken no more of their rewards than before
save              whatever he has done is at the backend, not only what may not wait
anew              the game starts anew without ending its program, as after midnight, up to home
store FOLDER      his saves as they are now
take FOLDER       the game starts again with those; "anew" leads him home
quit
)";

/// What changes the player has to find him at home.
constexpr std::string_view AT_HOME[] = {"know", "grow", "fill", "lack", "have", "mail", "achieve", "save"};
/// What any walker can do.
constexpr std::string_view STEPS[] = {"press", "tap", "hand", "pull", "drag", "slide", "pinch", "back", "lost", "unheard", "far", "square", "kick", "listen", "killed", "aside"};

// A walker that does what Obey reads from a line of text. Whatever lets frames go by ends in Step,
// which decides whether the frame is drawn, puts the clock right, steps the world and listens to
// its sounds. A state is kept here rather than in the world if it has to outlast a new launch: the
// date moved ahead, the delay of calls, the maintenance text and the count of frames.
class CommandedPlayer final : public Walker {
 public:
  /// Whoever meets others lives by the machine's date, as they do.
  CommandedPlayer(Drawing& drawing, const std::string& backend, bool meetsOthers)
      : f_drawing(drawing), f_date(meetsOthers ? MakeDeviceClock() : nullptr) {
    // Only a backend file brings a relay on this machine with it. At a server for many f_relay
    // stays empty, and Step leaves the directory address as it is.
    backendFile = backend;
    if (!backend.empty()) f_relay = "enet://127.0.0.1:" + std::to_string(RelayPortOf(backend));
  }

  // f_date is made only for games that meet others, so it answers this as well: null means that
  // the world's virtual clock is all there is.
  bool meetsOthers() const { return f_date != nullptr; }

  /// Without a graphics card a picture takes long, so few of them are drawn.
  void Step() override {
    // f_frame is still the number of the frame to come: with "film x 30" the frames 0, 30, 60 and
    // so on are filmed. They have to be known here, as they must be drawn to be filmed.
    const bool filmed = f_filmPause > 0 && f_frame % f_filmPause == 0;
    // Clips begin and end with a still, and wait until it is drawn.
    const Wipe* wipe = Work().wipe;
    // Only a wipe of the kind ScreenCapture waits for a drawn still. If its frame were left out
    // like others, the wipe would stand until the next frame that is drawn by the count.
    const bool awaited = wipe != nullptr && wipe->IsPlaying() && wipe->GetWipeType() == Wipe::Type::ScreenCapture;
    SetSceneSeen(f_watched || filmed || awaited || f_frame % f_pause == 0);
    ++f_frame;
    // Before the world steps, so that this frame already sees the machine's time with whatever
    // "later" and "date" have added.
    if (f_date) FollowTheMachine();
    // Neither the network nor its `kelo` need be there yet, and a new launch may bring others.
    // Setting the address again at each frame reaches them whenever they come.
    if (const auto network = Work().network; !f_relay.empty() && network && network->kelo)
      network->kelo->keloParts().serverDirectoryURL = f_relay;
    // The waiting stands before the time is taken, so it does not count as work in f_longest.
    if (IsMeeting()) KeepPace();
    const double before = MainThreadMilliseconds();
    world->Step(1, 1);
    f_ears.Listen(*world);
    // Stays true from the first play phase until there is no game any more. "win", "lose" and
    // "whistle" are refused before that.
    f_matchBegun = Playing().game && (f_matchBegun || Playing().game->GetPhase() == Orvane::Game::PHASE_PLAY);
    // f_frame has been counted up by now: the frame drawn as number 20 is 21 here, and 21 % 20 is
    // 1, so that drawn frames are left out. Drawing would otherwise hide what the game itself
    // takes.
    if (!f_watched && !filmed && !awaited && f_frame % f_pause != 1) f_longest = std::max(f_longest, MainThreadMilliseconds() - before);
    // Adding 100000 and cutting off the first digit fills up with zeros: the 7th picture gives
    // 100007, and so "00007". f_filmed does not begin again with a new film, so a second one under
    // the same name goes on counting.
    if (filmed) Files::Replace(f_film + std::to_string(100000 + ++f_filmed).substr(1) + ".png", f_drawing.TakePicture()->EncodeToPng());
    f_drawing.Present();
  }

  // Without a name the whole game is launched. A trial scene is built into an empty world instead,
  // without Launch, which is why commands about the backend test `line` for null first.
  bool Open(const std::string& scene) {
    if (scene.empty()) return Launch(), true;
    const TrialScene* trial = FindTrialScene(scene);
    if (trial == nullptr) return false;
    world = std::make_unique<World>();
    trial->build(world->scene());
    return true;
  }

  /// False for what is no command, or cannot be done now.
  bool Obey(const std::string& command) {
    // std::ws passes over the blanks after the first word, so that a later getline gets "Hello
    // you" out of "type  Hello you". The numbers that follow are read from the same stream by
    // whichever method the command leads to, each taking up where the last one stopped.
    std::istringstream words(command);
    std::string word, rest;
    words >> word >> std::ws;
    // Has to come before STEPS, which holds "back" as well: while the keyboard is open, "back"
    // closes it and is no back key for the screen.
    if (const auto& keyboard = Device::Current().keyboard(); keyboard && keyboard->visible && (word == "enter" || word == "back")) {
      (word == "enter" ? keyboard->done : keyboard->cancelled) = true;
      keyboard->Deactivate();
      return Settle();
    }
    // The whole command goes on, not just the rest, as Do looks at the first word itself. This is
    // also the way of "press A + 5 back", which is found by its "press".
    if (std::ranges::find(STEPS, word) != std::end(STEPS)) return Do(command) && Settle();
    // Here nothing waits with Settle, which is the point of it: the next command meets the game
    // while it still moves.
    if (word == "soon") return std::getline(words, rest), rest == "win" ? WinSoon() : Do(rest);
    if (word == "home") return Start(), true;
    // The key would only open and close the question whether he gives up.
    if (word == "return" && Playing().game && !Playing().result)
      return std::printf("He plays: \"win\", \"lose\" or \"whistle\" ends the match.\n"), false;
    // GoHomeByKey and Learn tell of failure by a number below zero; zero is a success too.
    if (word == "return") return GoHomeByKey() >= 0;
    if (word == "learn") return Learn() >= 0;
    // None of it can be done for somebody whom the game does not know yet. What he has done can be kept in a match as well.
    if (std::ranges::find(AT_HOME, word) != std::end(AT_HOME) && !IsInMenus() && !(word == "save" && Playing().game))
      return std::printf("He is not at home: \"home\" leads there, or \"anew\" after \"take\".\n"), false;
    if (word == "know") return TrialPlayer::KnowTheGame(), true;
    if (word == "grow") return Grow(), true;
    // The comma binds weakest: Fill or Lack is done first, and the answer is that of Save. It is
    // "NOT DONE" when the backend has not taken it, though he has everything already.
    if (word == "fill" || word == "lack") return word == "fill" ? Fill() : Lack(), Save();
    if (word == "buttons") return TellButtons(), true;
    if (word == "texts") return TellTexts(), true;
    if (word == "clashes") {
      for (const std::string& clash : FindClashes(world->scene())) std::printf("%s\n", clash.c_str());
      return true;
    }
    if (word == "owns") return TellBelongings(), true;
    if (word == "calls") return TellCalls();
    if (word == "sounds") return TellSounds(), true;
    if (word == "pitch") return TellPitch();
    if (word == "stand") return TellStand();
    if (word == "match") return PlayMatch(command);
    // exchange puts zero in its place, so the next "longest" begins anew from here.
    if (word == "longest") return std::printf("%.1f ms\n", std::exchange(f_longest, 0)), true;
    // What is not a number becomes 0 with atoi. No frame is watched then, and the command fails.
    if (word == "cost") return TellCost(words >> rest ? std::atoi(rest.c_str()) : 30);
    if (word == "rate") return TellRate(words >> rest ? std::atoi(rest.c_str()) : 90);
    // 1800 frames are a minute and 30 a second: frame 5430 gives 5430 / 1800 = 3 and 181 % 60 = 1,
    // so "3:01". It counts frames, so "later" does not add to it, and a new launch does not set it
    // back.
    if (word == "time") return std::printf("%lld:%02lld\n", static_cast<long long>(f_frame / 1800), static_cast<long long>(f_frame / 30 % 60)), true;
    if (word == "win" || word == "lose" || word == "whistle") return f_matchBegun && EndMatch(word);
    // The order matters: against another person nothing may be stepped or moved at all, and Score
    // needs the play phase that ReachPlay waits for. What is left in `words` may be "slip".
    if (word == "goal" || word == "conceded") return !Playing().networkPlayed && ReachPlay() && Score(word == "goal", words);
    if (word == "left") return !Playing().networkPlayed && EndHalfIn(words);
    if (word == "duel") return ReachPlay() && Meet();
    if (word == "charge") return MayArrange() && Charge();
    if (word == "flick") return !Playing().networkPlayed && PrepareFlick();
    if (word == "tactics") return SetTactics(words);
    if (word == "cut") return Cut();
    if (word == "shoot") return ReachPlay() && ShootSpecially(words);
    if (word == "put") return MayArrange() && Put(words);
    if (word == "teach") return Teach(words);
    if (word == "ail") return !Playing().networkPlayed && Ail(words);
    if (word == "lay") return !Playing().networkPlayed && Lay(words);
    if (word == "have") return Have(words);
    if (word == "mail") return SendMail(words);
    if (word == "achieve") return Achieve();
    if (word == "stories") return readsStories = true;
    // The pause is set to 0 before anything is read. A bare "film" reads nothing, leaves it at 0
    // and so ends the film; a pause below 1 films nothing either.
    if (word == "film") return f_filmPause = 0, words >> f_film >> f_filmPause, true;
    if (word == "save") return Save();
    // The tap in the middle of the picture leads on from the title. Only ReachHome and Settle
    // decide whether it has worked.
    if (word == "anew") return StartAnew(), ReachTitle(), Tap(160, Height() / 2), ReachHome() && Settle();
    // From here on the commands take all that is left as one text, blanks within it included.
    // Numbers are made of it by atoi, so a missing one counts as 0.
    std::getline(words, rest);
    // Whatever matches none of these ends in the last else and is no command. The same happens to
    // those that need `line` while there is none, as in a trial scene.
    if (word == "type") Type(rest);
    else if (word == "keys") Device::Current().hasKeys = true;
    else if (word == "step") Wait(std::atoi(rest.c_str()));
    else if (word == "later") Jump(std::atoll(rest.c_str()), true);
    else if (word == "date") Jump(std::atoll(rest.c_str()) * 86'400, false);
    else if ((word == "offline" || word == "deaf") && line != nullptr) line->lost = rest, line->arrives = word == "deaf";
    else if (word == "slow" && line != nullptr) line->delay = f_delay = std::atoi(rest.c_str());
    else if (word == "maintenance" && line != nullptr) line->maintenance = f_maintenance = rest;
    else if (word == "online" && line != nullptr) line->lost.reset(), line->maintenance.reset(), f_maintenance.reset();
    else if (word == "shot") return Shoot(rest);
    else if (word == "record") return Record(rest);
    else if (word == "store") StoreSaves(rest);
    else if (word == "take") return Take(rest);
    else return false;
    // Reached from the branches that cannot fail. Those that can have returned their own answer.
    return true;
  }

 private:
  // Comes with each launch, also after "killed" and "take". Maintenance and delay are kept in this
  // class and put on `line` again, so they outlast the end of a game; what "offline" or "deaf" has
  // set is not kept here.
  void OnLaunched() override {
    Walker::OnLaunched();
    line->maintenance = f_maintenance;
    line->delay = f_delay;
  }
  int32_t Height() const { return f_drawing.screen()->height(); }
  /// On this clock the main thread does the workers' jobs as well: they do not count.
  double MainThreadMilliseconds() const { return (ThreadSeconds() - world->executor().jobSeconds()) * 1000; }
  /// False when nothing had to be drawn anew.
  bool TellCost(int32_t frames) {
    // Each frame is drawn while f_watched is set, but a frame in which the picture was only
    // repeated says nothing of the cost of drawing and is left out. That is why fewer may be
    // counted than were asked for.
    std::vector<double> costs;
    f_watched = true;
    for (int32_t i = 0; i < frames; ++i) {
      const double before = MainThreadMilliseconds();
      Step();
      if (!f_drawing.repeated()) costs.push_back(MainThreadMilliseconds() - before);
    }
    f_watched = false;
    if (costs.empty()) return false;
    // Sorted, the first is the least and the one at half the size stands in the middle: of 30
    // costs that is index 15, the 16th. The middle is told rather than the mean, which one slow
    // frame would pull up.
    std::ranges::sort(costs);
    std::printf("%zu of %d frames drawn: %.1f ms at least, %.1f in the middle, %d calls\n", costs.size(), frames, costs.front(),
                costs[costs.size() / 2], f_drawing.counts().drawCalls);
    return true;
  }

  bool TellRate(int32_t frames) {
    using Time = std::chrono::steady_clock;
    f_watched = true;
    // One frame goes ahead, and the picture taken after it waits until it is done. Otherwise work
    // left over from before would fall into the measured time.
    Step();
    // Whoever takes a picture waits until it is drawn.
    f_drawing.TakePicture();
    const auto began = Time::now();
    int32_t drawn = 0;
    for (int32_t i = 0; i < frames; ++i) {
      Step();
      // Adds one for a frame drawn anew and none for a repeated one. The time runs on through
      // both, so a screen that often stands still shows a lower rate.
      drawn += !f_drawing.repeated();
    }
    // Drawing may still be under way when Step returns. Waiting for the last picture before the
    // clock is read puts all the frames' work inside the measured time.
    f_drawing.TakePicture();
    f_watched = false;
    if (drawn == 0) return false;
    const double seconds = std::chrono::duration<double>(Time::now() - began).count();
    return std::printf("%d of %d frames drawn: %.1f a second\n", drawn, frames, drawn / seconds), true;
  }

  /// A relay for each backend. Otherwise all who play on this machine would lose their lines with the game that has begun.
  static uint16_t RelayPortOf(const std::string& backend) {
    // Two games may name the same file in different ways, as "a/../b" and "b", and must still come
    // to the same port. The weak form also takes a path that does not exist yet. A hash of 1234567
    // gives 20000 + 4567 = 24567.
    const std::string path = std::filesystem::weakly_canonical(backend);
    return static_cast<uint16_t>(20000 + Orvane::HashCode::Make(path) % 10000);
  }

  /// Somebody else is searched for, or waited for, in ticks: whoever made his as fast as he can would give him up after a moment.
  bool IsMeeting() const {
    // True from the search until the line is gone, and only in games that live by the machine's
    // date. All other steps go as fast as they can.
    const auto network = Work().network;
    return f_date && network && (network->IsConnecting() || (network->kelo && network->kelo->CanPlay()));
  }
  void KeepPace() {
    using Time = std::chrono::steady_clock;
    // Sleeps until the tick is due and then sets the next one. Ten milliseconds late still keeps
    // the beat: due at 0, now 10, the next is due at 33. A whole second late does not lead to
    // thirty hurried steps: the next is due at 1000 - 33 + 33, that is at once, and the one after
    // it 33 milliseconds later. The first call, with a due time long past, goes the same way.
    constexpr std::chrono::microseconds TICK(33'333);
    std::this_thread::sleep_until(f_nextTick);
    f_nextTick = std::max(f_nextTick, Time::now() - TICK) + TICK;
  }
  /// However fast it steps: two games would drift minutes apart.
  void FollowTheMachine() {
    // Microseconds, about a thirtieth of a second. The clock is left one tick behind the machine,
    // because Step lets the world go on by a frame right after this.
    constexpr int64_t TICK = 33'333;
    VirtualClock& clock = *world->virtualClock();
    // Advance wants a difference, so the time that the clock already shows is taken off again.
    clock.Advance(f_date->UptimeMicroseconds() + f_uptimeAhead - TICK - clock.UptimeMicroseconds());
    // The date counts in tenths of a microsecond, hence ten times TICK. It is set apart from the
    // uptime, since "date" moves the one without the other.
    clock.SetUtcTicks(f_date->UtcTicks() + f_dateAhead - TICK * 10);
    clock.utcOffsetSeconds = f_date->UtcOffsetSeconds();
  }
  /// Whoever plays him goes on, and waits.
  void LetTimePass(int32_t seconds) override {
    // Moving the virtual clock would be of no use here: FollowTheMachine sets it by the machine
    // again at the next frame. So the time really goes by, and no frame is stepped meanwhile.
    if (f_date) std::this_thread::sleep_for(std::chrono::seconds(seconds));
    else Walker::LetTimePass(seconds);
  }
  void Jump(int64_t seconds, bool timePasses) {
    // "later 60" adds 600,000,000 to the date and 60,000,000 microseconds to the uptime; "date -1"
    // takes 86,400 seconds from the date alone. The clock is moved at once, and the sums are kept
    // besides, as FollowTheMachine would undo the jump without them. Two frames let the game see
    // it.
    VirtualClock& clock = *world->virtualClock();
    f_dateAhead += seconds * 10'000'000;
    if (timePasses) f_uptimeAhead += seconds * 1'000'000;
    if (timePasses) clock.Advance(seconds * 1'000'000);
    else clock.SetUtcTicks(clock.UtcTicks() + seconds * 10'000'000);
    Wait(2);
  }

  void Type(const std::string& text) {
    Device& device = Device::Current();
    // Remembered for the keyboard that opens next. If "keys" holds one open already, the text goes
    // into that one as well, which stays open until "enter" or "back".
    device.typed = text;
    if (!device.hasKeys || !device.keyboard()) return;
    device.keyboard()->text = text;
    Wait(2);
  }

  void TellButtons() const {
    // Three kinds out of a single look: buttons that a finger reaches, those that do not answer,
    // and those that are drawn but get no touch. In a Sight y goes up from the lower edge, and the
    // commands count down from the upper one: in a picture 1136 high, 136 becomes 1000, which
    // "tap" can take as it stands.
    const Sight sight = Look();
    for (const Sight::Button& button : sight.buttons)
      std::printf("%s  at %.0f %.0f%s\n", button.name.c_str(), button.point.x, static_cast<float>(Height()) - button.point.y, button.grey ? "  grey" : "");
    for (const Sight::Button& button : sight.asleep) std::printf("%s  does not answer%s\n", button.name.c_str(), button.grey ? ", grey" : "");
    for (const std::string& name : sight.dead) std::printf("%s  is drawn, and no touch comes to it\n", name.c_str());
  }
  void TellTexts() const {
    // Look describes all things; those that show a text have a description beginning with a
    // quotation mark, and the others are passed over.
    for (const auto& [name, thing] : Look().things)
      if (thing.shows.front() == '"') std::printf("%s: %s\n", name.c_str(), thing.shows.c_str());
  }
  void TellBelongings() {
    // Compares the list of now with the one kept from the last time, first for what is new or
    // different, then for what is gone. The very first time there is nothing to compare with, so
    // nothing is printed and the list is only kept.
    std::map<std::string, std::string> now = ListBelongings();
    for (const auto& [name, value] : now)
      if (const auto before = f_belongings.find(name); !f_belongings.empty() && (before == f_belongings.end() || before->second != value))
        std::printf("%s: %s, was %s\n", name.c_str(), value.c_str(), before == f_belongings.end() ? "nothing" : before->second.c_str());
    for (const auto& [name, value] : f_belongings)
      if (!now.contains(name)) std::printf("%s: gone, was %s\n", name.c_str(), value.c_str());
    f_belongings = std::move(now);
  }
  bool TellCalls() {
    if (line == nullptr) return false;
    // Takes the list and leaves an empty one behind, so that each call is told once.
    for (const std::string& call : std::exchange(line->calls, {})) std::printf("%s\n", call.c_str());
    return true;
  }
  bool Record(const std::string& file) {
    // The recording before ends first: it may be the same file.
    Sounds().SetDevice(nullptr);
    // When no recording can be made, the command fails and no device is left: the one before has
    // already ended by then.
    std::unique_ptr<SoundDevice> recording = file.empty() ? nullptr : RecordSound(file);
    const bool done = file.empty() || recording != nullptr;
    Sounds().SetDevice(std::move(recording));
    return done;
  }
  void TellSounds() {
    // First what sounds at this moment, channel by channel, then what has begun since the last
    // time, which Take hands over.
    for (const CueSource* channel : f_ears.Hear(*world))
      std::printf("%s %s  for %.1f s at %.0f%%%s%s\n", channel->cueSheet.c_str(), channel->cueName.c_str(), static_cast<double>(channel->time()) / 1000,
                  static_cast<double>(channel->volume()) * 100, channel->loop() ? ", for ever" : "", channel->IsPaused() ? ", paused" : "");
    // Whoever types a text is heard at each letter.
    const auto begun = f_ears.Take();
    // Equal cues in a row become one line with their number: A A A B gives "A  3 times" and then
    // B. The search begins at `first`, which fits itself, so `next` moves on by at least one each
    // time. Frames are told from now backwards, so 12 frames ago reads -12, and for a row it is
    // the frame of its first cue.
    for (auto first = begun.begin(), next = first; first != begun.end(); first = next) {
      next = std::ranges::find_if(first, begun.end(), [first](const auto& each) { return each.cue != first->cue; });
      std::printf("%5lld  %s", static_cast<long long>(first->frame - f_ears.frame()), first->cue.c_str());
      next - first > 1 ? std::printf("  %td times\n", next - first) : std::printf("\n");
    }
  }
  bool TellPitch() const {
    // Nothing can be told without a match and the camera that looks at it. The places are turned
    // to y down, so they can go straight into "drag" or "pull".
    const Orvane::Camera* camera = Orvane::Work().cameras[Orvane::Define::CAMERA_OBJECT];
    if (!Playing().game || camera == nullptr) return false;
    const auto tell = [&](std::string_view who, const Orvane::FieldObject& object) {
      const Vector3 point = camera->WorldToScreenPosition(object.GetPosition());
      std::printf("%s  at %.0f %.0f\n", std::string(who).c_str(), point.x, static_cast<float>(Height()) - point.y);
    };
    for (const bool own : {true, false})
      for (const auto& character : Playing().game->GetCharacters(own ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam()))
        tell((own ? "own " : "rival ") + character->GetCharacterInfo()->formalName(), *character);
    tell("ball", *Playing().ball);
    return true;
  }
  /// Of two who play each other both should read the same here.
  static bool TellStand() {
    if (!Playing().game) return false;
    // Sides are called left and right here, as own and rival would be the other way round on the
    // second phone. The half is counted from 1, and "luck" is the first of the seeds: if it
    // differs between the two, their games have gone apart.
    const Stand stand = Stand::Now();
    std::printf("%s, phase %d, half %d, turn %d, play %d, %s in turn, clock %.1f, luck %llx\n",
                Playing().networkPlayed ? "against a person" : "against the computer", static_cast<int>(Playing().game->GetPhase()), stand.half + 1,
                stand.turnChangeCount, stand.playCount, stand.playing == Orvane::GameTeam::Left ? "left" : "right",
                static_cast<double>(Orvane::Match().clock.gameTimeMicroseconds) / 1e6, static_cast<unsigned long long>(stand.seeds[0]));
    std::printf("goals %d:%d, places", Orvane::Match().side(Orvane::GameTeam::Left).points.score(), Orvane::Match().side(Orvane::GameTeam::Right).points.score());
    for (const Vector3& place : stand.places) std::printf(" %.2f %.2f", place.x, place.z);
    return std::printf("\n"), true;
  }
  /// False as well when it waits for something that only a finger can do.
  bool PlayMatch(const std::string& command) {
    // A match takes thousands of frames, so one in 200 is drawn instead of one in 20 until it is
    // set back below. The bare word plays to the end and is done when there is a result; with
    // seconds after it, Do takes over.
    f_pause = 10 * PAUSE;
    const bool whole = command == "match";
    if (whole) LetComputerPlay(0);
    const bool done = whole ? Playing().result != nullptr : Do(command);
    f_pause = PAUSE;
    return done && Settle();
  }
  bool Save() {
    // Marked as urgent before the request is made. Afterwards frames go by until the request is
    // answered, and only a success counts: an answer that never came and a refusal both give
    // false.
    Work().network->playerData().highSavePriorityUpdated = true;
    const auto request = Work().network->RequestToServer(MakeRequest<Connector::PlayerDataUpdate>(), IconType::None, false);
    return StepUntil([&] { return !request->IsConnecting(); }) && request->IsSuccess();
  }
  static bool Cut() {
    const auto network = Work().network;
    // Each link may be missing outside a match against a person. Without a client that is
    // connected there is no line to cut.
    Kelo::Client* client = network && network->kelo ? network->kelo->keloParts().GetClient() : nullptr;
    return client != nullptr && client->IsConnected() && client->Logout() != nullptr;
  }
  /// Right after a kick-off or between two turns, the next play comes by itself. Of two who play each other, nobody keeps the other
  /// waiting.
  bool ReachPlay() {
    // In frames: 40 seconds of the game at 30 a second. True does not mean that play has been
    // reached: without a match, after its result or against another person it answers at once, and
    // the next step, as TakePlay or MayArrange, has to look for itself.
    constexpr int32_t PATIENCE = 1200;
    if (!Playing().game || Playing().result || Playing().networkPlayed) return true;
    const auto reached = [] { return !Playing().game || Playing().result || Playing().game->GetPhase() == Orvane::Game::PHASE_PLAY; };
    if (!StepUntil(reached, PATIENCE)) return false;
    // The first ticks find out who can do what.
    return Wait(10), true;
  }
  /// Nobody thinks about his turn any more.
  static bool TakePlay() {
    // Asked for by whatever puts a contest or a goal in place of the turn. Outside the play phase
    // it changes nothing and says false, so callers ask it before they touch ball or turn.
    if (!Playing().game || Playing().result || Playing().game->GetPhase() != Orvane::Game::PHASE_PLAY) return false;
    // Both sides, not just the one in turn: arrows, balloons and timers of either would otherwise
    // stay over what comes next.
    for (const auto& player : Playing().game->players) {
      player->ChangeScene(Orvane::PlayerScene::Wait, false);
      player->HideArrow(true);
      player->HideGuideBalloon();
      player->StopPlayTimer();
      player->ClosePlayTimer();
    }
    Orvane::Hud().OnAimed(false);
    Playing().game->view->HideEffectRangeAll();
    Playing().game->view->SetViewMode(Orvane::GameViewMode::Figure, false);
    // Nothing of it stands over the contest: the word that somebody is to move, the ring of his time, the last seconds.
    Orvane::Hud().OnPlayEnded();
    Orvane::Hud().OnPlaying(false);
    Orvane::Match().clock.started = false;
    return true;
  }
  // The first in the order of the team, keepers left out. Null when nobody can play such a move
  // now, for instance because he lacks the points.
  static Orvane::Character* FindFieldPlayer(Orvane::GameTeam team, SpecialMoveType type) {
    for (const auto& character : Playing().game->GetCharacters(team))
      if (!Orvane::IsKeeper(*character) && character->CanUseSpecialMove(type)) return character.get();
    return nullptr;
  }
  /// The banner is still to come.
  static bool WinSoon() {
    if (!Playing().game || Playing().result) return false;
    Orvane::ScoreBoard& board = *Playing().scoreBoard;
    // One more than the rivals have, whatever the own score was: at 0:2 it becomes 3:2.
    board.SetScore(WorkArea::GetMyTeam(), board.GetScore(WorkArea::GetEnemyTeam()) + 1);
    Playing().game->TransitionToGameClear();
    return true;
  }
  bool Score(bool own, std::istream& words) {
    // `own` says for whom the goal counts. With "slip" the shooter comes from the other team, the
    // one that concedes it.
    constexpr float BEHIND_LINE = 36;
    const Orvane::GameTeam team = own ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam();
    std::string how;
    const bool slip = words >> how && how == "slip";
    const auto& shooters = Playing().game->GetCharacters(slip ? Orvane::Turns::Opponent(team) : team);
    const auto shooter = std::ranges::find_if(shooters, [](const auto& character) { return !Orvane::IsKeeper(*character); });
    // The shooter is looked for before TakePlay, so that a team without a field player does not
    // lose its turn for nothing.
    if (shooter == shooters.end() || !TakePlay()) return false;
    Orvane::TurnState& turn = Orvane::Match().turn;
    turn.shooted = turn.played = (*shooter)->no();
    Orvane::Ball& ball = *Playing().ball;
    // The teams change ends, so the half decides into which goal it goes: z is 36 for a team that
    // plays upwards and -36 for one that plays downwards.
    const bool up = Orvane::Game::GetDirectionOfTeam(turn.half, team) == Orvane::Define::Direction::BottomToTop;
    ball.SetPosition(0, ball.GetPosition().y, up ? BEHIND_LINE : -BEHIND_LINE);
    Playing().game->SetPhase(Orvane::Game::PHASE_GOAL);
    return true;
  }
  static bool EndHalfIn(std::istream& words) {
    int32_t number = 0;
    if (!Playing().game || Playing().result || !(words >> number)) return false;
    Orvane::MatchClock& clock = Orvane::Match().clock;
    // Matches end by turns or by time. Of 20 turns, "left 3" sets the count to 17, and "left 25"
    // stops at 0 rather than below it. By time the number means seconds, and the clock counts
    // microseconds.
    if (Orvane::Clocks::CountsTurns(clock)) clock.gameTurn = std::max(clock.maxGameTurn - number, 0);
    else Orvane::Clocks::SetGameTime(clock, Orvane::Clocks::TimeLimit(clock, true) - number * 1'000'000);
    return true;
  }
  /// Another person's game hears of it with the next kick, and of nothing that comes after that.
  static bool MayArrange() { return !Playing().networkPlayed || IsKickAwaited(); }
  bool Meet() {
    if (!MayArrange()) return false;
    // Without points nobody has a special move to play.
    if (Playing().networkPlayed) Charge();
    const Orvane::GameTeam team = Playing().game ? Playing().game->GetPlayingTeam() : Orvane::GameTeam::Left;
    // The dribbler is of the side in turn, the blocker of the other. Both have to be there before
    // anything on the pitch is changed.
    Orvane::Character *dribbler = FindFieldPlayer(team, SpecialMoveType::Dribble),
                      *blocker = FindFieldPlayer(Orvane::Turns::Opponent(team), SpecialMoveType::Block);
    if (dribbler == nullptr || blocker == nullptr) return false;
    // Against a person the question may not be asked here, as the other phone would know nothing
    // of it. The two are placed so that the kick itself leads to their meeting.
    if (Playing().networkPlayed) return KickFrom(*dribbler, blocker);
    if (!TakePlay()) return false;
    // Who plays and whom he meets is entered in the turn before anybody is asked for a move.
    Orvane::Match().turn.played = dribbler->no();
    Orvane::Match().turn.tempHit = blocker->no();
    Playing().game->contests->AskForSpecialMove(dribbler->no(), Orvane::PlayerScene::Dribble);
    return ChooseMovesUntil(Orvane::Game::PHASE_RIVALRY);
  }
  /// Two phones agree on places and kicks, and each finds by itself what comes of them. Whoever is met stands in the way.
  bool KickFrom(Orvane::Character& kicker, Orvane::Character* met) {
    // Distances from the ball: the kicker stands 4.5 behind it, whoever is met 7 ahead, and the
    // lane between is kept free to 14 on the side. Ahead means the direction in which the kicker's
    // team plays in this half. Only a figure of the own team can be kicked from this phone.
    constexpr float BEHIND = 4.5f, AHEAD = 7, ASIDE = 14;
    if (kicker.GetTeam() != WorkArea::GetMyTeam()) return false;
    const Vector3 ball = Playing().ball->GetPosition();
    const bool up = Orvane::Game::GetDirectionOfTeam(Orvane::Match().turn.half, kicker.GetTeam()) == Orvane::Define::Direction::BottomToTop;
    const auto stand = [&](Orvane::Character& character, float x, float ahead) {
      character.SetPosition(x, character.GetPosition().y, ball.z + (up ? ahead : -ahead));
    };
    // Clears the lane of all field players, on either team, towards the middle: with the ball at x
    // 6 they go to x -8. The number spreads them along the pitch: number 7 gives 7 % 5 = 2, and so
    // 10 ahead.
    for (const Orvane::GameTeam team : {Orvane::GameTeam::Left, Orvane::GameTeam::Right})
      for (const auto& character : Playing().game->GetCharacters(team))
        if (!Orvane::IsKeeper(*character) && std::abs(character->GetPosition().x - ball.x) < ASIDE)
          stand(*character, ball.x > 0 ? ball.x - ASIDE : ball.x + ASIDE, 5 * static_cast<float>(character->no() % 5));
    // After the clearing, which may have moved these two as well.
    stand(kicker, ball.x, -BEHIND);
    if (met != nullptr) stand(*met, ball.x, AHEAD);
    return Do("kick");
  }
  /// Of whoever is asked, on either side, the first move that can be chosen, or the wanted one. False when the match goes on with
  /// something else.
  bool ChooseMovesUntil(Orvane::Game::Phase phase, int32_t wanted = -1) {
    // The computer would otherwise choose for its own side while the menu is answered here. What
    // was set before comes back below, also when StepUntil has given up.
    const bool thinks = std::exchange(Playing().enemyCOMEnabled, false);
    StepUntil([wanted] {
      // A dribbler without a move may still meet somebody who has one.
      const int32_t now = Playing().game->GetPhase();
      // Goes on while somebody is asked or still dribbles, and stops at any other phase. Whether
      // that is the one hoped for is decided at the end.
      if (now != Orvane::Game::PHASE_SPECIAL_MOVE_SELECT) return now != Orvane::Game::PHASE_BALL_DRIBBLE;
      if (Orvane::SpecialMoveMenu* menu = Playing().specialMoveMenu; menu != nullptr && menu->IsOpened() && !menu->IsSelected()) {
        const auto& moves = menu->GetUsableSpecialMoveList();
        const auto first = [&](auto fits) {
          int32_t place = 0;
          while (place < menu->GetNumUsableSpecialMoves() && !fits(moves[static_cast<size_t>(place)])) ++place;
          return place;
        };
        // Looks for the wanted move among those that can be pressed. If it is not there, `first`
        // gives the number of moves, and the first that can be pressed is taken. That is also the
        // way without a wish, as -1 fits no move.
        int32_t place = first([=](const auto& move) { return move.buttonEnabled && move.specialMove && move.specialMove->ID() == wanted; });
        if (place == menu->GetNumUsableSpecialMoves()) place = first([](const auto& move) { return move.buttonEnabled; });
        menu->SelectSpecialMoveBySpecialMoveIndex(place);
      }
      return false;
    });
    Playing().enemyCOMEnabled = thinks;
    return Playing().game->GetPhase() == phase;
  }
  static bool Lay(std::istream& words) {
    // Whatever is left out keeps these values: without an angle it lies unturned, and without a
    // place in the middle. The height is 0, and the angle turns it around the upright axis.
    int32_t ID = -1;
    float x = 0, z = 0, angle = 0;
    words >> ID >> x >> z >> angle;
    return Playing().gimmick && Playing().gimmick->Entry(ID, engine::Vector3(x, 0, z), engine::Vector3(0, angle, 0)) != nullptr;
  }
  bool Have(std::istream& words) {
    int32_t ID = -1, number = 1;
    words >> ID >> number;
    // What can be counted is set to exactly this number, and the header shows it at once. What has
    // no such setter is added further down instead, so asking twice gives twice as many. Without a
    // number it is one.
    if (const auto holding = Orvane::FindHolding(ID); holding && holding->set) return holding->set(number), Work().header->Update(), true;
    if (Orvane::Reward::GetType(ID) == Orvane::RewardType::None) return false;
    // Pieces of equipment have their numbers from the backend, and cannot be put on without.
    return Orvane::Reward::Add(Orvane::RewardRoute::Debug, ID, number), Save();
  }
  bool SendMail(std::istream& words) {
    int32_t ID = -1, number = 1;
    words >> ID >> number;
    // What the backend itself holds cannot go through the present box from here and is refused,
    // like a number that is no reward at all.
    if (Orvane::Reward::GetType(ID) == Orvane::RewardType::None || Orvane::Reward::IsHeldByBackend(ID)) return false;
    Orvane::Mail::CreateChanceGame("", ID, number);
    return Save();
  }
  static bool Achieve() {
    // The regular check goes first, then all the rest is marked by hand. Only `achieved` is set:
    // nothing here touches whether a reward has been taken.
    Work().missionChecker->CheckMission();
    Orvane::ServerSaveData& player = *Work().serverSaveData;
    for (const auto& [ID, mission] : player.normalMissionDictionaey) mission->achieved = true;
    for (const auto& [ID, mission] : player.eventMissionDictionaey) mission->achieved = true;
    const auto fill = [](auto& sheets) {
      for (const auto& [ID, sheet] : sheets)
        for (Orvane::MissionProgress& mission : sheet->missions) mission.achieved = true;
    };
    fill(player.dailyMissionDictionaey), fill(player.beginnerGuideDictionary), fill(player.eventCardMissionDictionaey);
    return true;
  }
  bool ShootSpecially(std::istream& words) {
    // Asked before Charge, which changes the points of both sides.
    if (!Playing().game || !MayArrange()) return false;
    if (Playing().networkPlayed) Charge();
    const bool own = Playing().game->GetPlayingTeam() == WorkArea::GetMyTeam();
    Orvane::Character* shooter = FindFigure(words, own ? "own" : "rival");
    if (shooter == nullptr || !shooter->CanUseSpecialMove(SpecialMoveType::Shoot)) return false;
    // Here the wanted move is not read: the kick leads to the shot, and each player chooses on his
    // own phone.
    if (Playing().networkPlayed) return KickFrom(*shooter, nullptr);
    if (!TakePlay()) return false;
    Orvane::Ball& ball = *Playing().ball;
    // The ball goes to the shooter rather than he to the ball, and the shot is then told to start
    // from there.
    ball.SetPosition(ball.CalcClosestPositionToCharacter(*shooter, 0));
    ball.SetPositionShoot(ball.GetPosition());
    Orvane::Match().turn.played = shooter->no();
    Playing().game->contests->AskForSpecialMove(shooter->no(), Orvane::PlayerScene::Shoot);
    int32_t wanted = -1;
    // A failed reading may leave a 0 behind, which could be taken for a wish. -1 stands for none.
    if (!(words >> wanted)) wanted = -1;
    return ChooseMovesUntil(Orvane::Game::PHASE_BALL_SHOOT, wanted);
  }
  static bool Put(std::istream& words) {
    std::string who;
    float x = 0, z = 0;
    // For a figure the number is still in the stream: FindFigure reads it, and x and z come after
    // it. If either is missing nothing moves. The height stays as it was, for ball and figures
    // alike.
    words >> who;
    Orvane::FieldObject* object = who == "ball" ? static_cast<Orvane::FieldObject*>(Playing().ball) : FindFigure(words, who);
    if (object == nullptr || !(words >> x >> z)) return false;
    object->SetPosition(x, object->GetPosition().y, z);
    return true;
  }
  static bool Teach(std::istream& words) {
    std::string side;
    int32_t ID = -1;
    words >> side;
    const Orvane::Character* character = FindFigure(words, side);
    // The character has to be found first, since FindFigure takes his number out of the stream
    // before the move's. An unknown move is refused before anything is changed.
    if (character == nullptr || !(words >> ID) || Orvane::Data::GetSpecialMoveInfo(ID) == nullptr) return false;
    auto& specialMove = *character->GetCharacterEntity()->specialMoves().front();
    specialMove.Init(ID);
    int32_t percent = 0;
    // Without a percentage, what Init has set stays. It has to come after Init for that reason.
    if (words >> percent) specialMove.totalPowerRates[Orvane::CharacterEntity::SpecialMove::CorrectionType::Skill] = percent;
    // Others may now play a move together with him, or no longer.
    const auto& members = Playing().game->GetTeamParam(character->GetTeam())->characterEntities;
    for (const auto& member : members)
      if (member != nullptr) member->UpdateOverrideSpecialMove(members);
    Orvane::UpdateContestsOfMatch();
    return true;
  }
  static bool Ail(std::istream& words) {
    std::string side;
    int32_t ID = -1, turns = -1;
    words >> side;
    Orvane::Character* character = FindFigure(words, side);
    // Read after FindFigure, which takes the figure's number from the same stream.
    const auto* info = words >> ID ? Orvane::Data::GetStatusConditionInfo(ID) : nullptr;
    if (character == nullptr || info == nullptr) return false;
    // Without a number of turns it lasts as long as the table says.
    if (!(words >> turns)) turns = info->turnCount;
    // To be stunned is kept as a count of turns to rest, not among the conditions.
    if (info->effectType == Orvane::Define::StatusCondition::Stun) character->SetRestCount(turns);
    else character->GetStatusCondition().SetStatusCondition(ID, turns);
    return true;
  }
  static bool SetTactics(std::istream& words) {
    int32_t ID = -1;
    // Refused once a match is there, as its teams have been made by then. All of his teams get the
    // tactics, so it does not matter which one he plays with.
    if (Playing().game || !(words >> ID) || Orvane::Data::GetTacticsInfo(ID) == nullptr) return false;
    if (!Work().serverSaveData->tacticsDictionary.Contains(ID)) Orvane::Reward::Add(Orvane::RewardRoute::Debug, ID, 1);
    for (const auto& [no, team] : Work().serverSaveData->teamDictionary) team->tacticsID = ID;
    return true;
  }
  static bool Charge() {
    if (!Playing().game) return false;
    for (const Orvane::GameTeam team : {Orvane::GameTeam::Left, Orvane::GameTeam::Right}) {
      // Both sides get everything, each figure up to his own maximum and each team up to its own.
      for (const auto& character : Playing().game->GetCharacters(team))
        character->state().param.SetTP(character->state().maxTP);
      Playing().game->pools->SetTTP(team, Orvane::Match().side(team).points.maxTTP, false);
    }
    // Whoever has the turn already learns it at once.
    Orvane::Player* active = Playing().game->GetActivePlayer();
    if (active != nullptr && Playing().game->GetPhase() == Orvane::Game::PHASE_PLAY) active->EnableTacticsButton();
    return true;
  }
  static bool PrepareFlick() {
    const auto& game = Playing().game;
    if (!game || game->GetActivePlayer() == nullptr) return false;
    // The next turn belongs to the side that is not in turn now, so that side gets the full points
    // for a flick. The guard goes to the side in turn now, which will be the one defending then.
    Orvane::TeamPoints& points = Orvane::Match().side(game->GetNotPlayingTeam()).points;
    points.SetOhajikiPoint(points.maxOhajikiPoint);
    game->GetPlayer(game->GetPlayingTeam())->AddPenguinGuardCount();
    return true;
  }
  bool Take(const std::string& folder) {
    // He goes on with his own until there are others.
    if (!std::filesystem::is_directory(folder)) return std::printf("There is no folder \"%s\".\n", folder.c_str()), false;
    // The order is needed: the running game must have ended before its saves are replaced, and the
    // new one has to find them when it starts.
    return End(), TakeSaves(folder), Launch(), true;
  }
  bool Shoot(const std::string& file) {
    // Usually one frame in 20 is drawn, so the last picture may be old. Four drawn frames bring it
    // up to date before it is taken.
    f_watched = true;
    Wait(4);
    f_watched = false;
    return Files::Replace(file, f_drawing.TakePicture()->EncodeToPng());
  }

  // Not owned: it has to live longer than the player, as it does in main.
  Drawing& f_drawing;
  /// Frames from one that is drawn to the next.
  static constexpr int64_t PAUSE = 20;
  // f_pause is PAUSE but for the time of a match played by "match".
  int64_t f_pause = PAUSE, f_frame = 0;
  bool f_watched = false;
  double f_longest = 0;
  std::string f_film;
  // Frames from one picture of the film to the next; 0 while there is no film.
  int64_t f_filmPause = 0;
  int32_t f_filmed = 0;
  // The machine's real clock, or null in a game that meets nobody.
  const std::unique_ptr<ClockSource> f_date;
  std::string f_relay;
  std::optional<std::string> f_maintenance;
  int32_t f_delay = 0;
  // How far "later" and "date" have led ahead of the machine: the date in tenths of a microsecond,
  // the uptime in microseconds.
  int64_t f_dateAhead = 0, f_uptimeAhead = 0;
  std::chrono::steady_clock::time_point f_nextTick;
  bool f_matchBegun = false;
  std::map<std::string, std::string> f_belongings;
  Ears f_ears;
};

/// From the standard input, a line each.
class Commands {
 public:
  /// Meanwhile the game may go on, as fast as on a phone. Nothing at the end.
  std::optional<std::string> Next(CommandedPlayer* goesOn) {
    using Time = std::chrono::steady_clock;
    // Goes round until a whole line has been read. One reading may bring several lines or a part
    // of one; what is over stays in f_read for the next call.
    for (size_t end; (end = f_read.find('\n')) == f_read.npos;) {
      // Taken before the step, so that the work of the frame counts as part of its 33
      // milliseconds.
      const auto due = Time::now() + std::chrono::milliseconds(33);
      pollfd input{STDIN_FILENO, POLLIN, 0};
      // Asks without waiting whether there is input, and lets a frame go by if not. Without a game
      // that goes on, read itself waits, and the world stands still until the next command.
      if (goesOn != nullptr && poll(&input, 1, 0) == 0) {
        goesOn->Step();
        std::this_thread::sleep_until(due);
        continue;
      }
      char text[4096];
      const ssize_t size = read(STDIN_FILENO, text, sizeof text);
      // At the end of the input a last line without a line break gets one and is still obeyed. The
      // call after that finds nothing left and tells that it is over.
      if (size > 0) f_read.append(text, static_cast<size_t>(size));
      else if (f_read.empty()) return std::nullopt;
      else f_read += '\n';
    }
    const size_t end = f_read.find('\n');
    std::string line = f_read.substr(0, end);
    f_read.erase(0, end + 1);
    return line;
  }

 private:
  std::string f_read;
};

}  // namespace

// Takes the options off the front one after the other, then a size and a scene, builds drawing and
// player, and obeys line by line until "quit", the end of the input or the end of the game.
// Options count only in the order of the help, as each is looked for just once in the first place.
// Wrong arguments end it with 1, failed commands do not.
int main(int argc, char** argv) {
  // The relay of such games, in a process of its own: each of them may end first.
  if (argc == 3 && std::string_view(argv[1]) == "--relay") return Kelo::RelayServer::Serve(static_cast<uint16_t>(std::atoi(argv[2]))) ? 0 : 1;
  constexpr int VAST = 9;
  const bool vast = argc > 1 && std::string_view(argv[1]) == "--vast";
  const Orvane::GrownContent content(vast ? VAST : 0, true);
  // True counts as 1 here: the option is dropped by moving on, and what came after it is the first
  // argument now.
  argc -= vast, argv += vast;
  const bool sparing = argc > 1 && std::string_view(argv[1]) == "--sparing";
  argc -= sparing, argv += sparing;
  // Returns the value of an option and moves past both. With "--backend f 640x1136", argv[0] is
  // "f" afterwards and argv[1] the size. An option without a value is not taken and leads to the
  // help. The cast gives both returns the same type, which a lambda without a declared one needs.
  const auto read = [&](std::string_view option) {
    if (argc <= 2 || argv[1] != option) return "";
    argc -= 2, argv += 2;
    return static_cast<const char*>(argv[0]);
  };
  const char *const backend = read("--backend"), *const server = read("--server");
  int width = 640, height = 1136;
  const bool sized = argc > 1 && std::sscanf(argv[1], "%dx%d", &width, &height) == 2;
  // `sized` counts as 1, so a scene may follow a size, but nothing may follow a scene.
  if (argc > 2 + sized || (argc > 1 && argv[1][0] == '-')) return std::fputs(HELP, stderr), 1;
  // Through a pipe the output would otherwise be held back in large pieces, and whoever waits for
  // "done" would not see it.
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  if (!IsContentThere()) return 1;
  // The game's classes and clip kinds are made known before the player opens any scene.
  classes::Add(Orvane::GameClasses());
  ClipKind::Add(Orvane::GameClipKinds());
  const auto drawing = MakeDrawing({"Soccer", width, height, true, 1, true});
  if (drawing == nullptr) return 1;
  Orvane::Quality::SetSparing(sparing);
  CommandedPlayer player(*drawing, backend, *backend != '\0' || *server != '\0');
  // The backend is settled before Open, which may launch the game at once.
  KvSystem::LocalService::SetFile(backend);
  if (*server != '\0')
    if (const std::string trouble = KvSystem::PlayAtServer(server); !trouble.empty()) return std::fprintf(stderr, "%s\n", trouble.c_str()), 1;
  // The relay is this program itself, which main serves at its very beginning when it is called
  // with "--relay" and a port.
  if (*backend != '\0') Kelo::RelayServer::SetProgram("/proc/self/exe");
  if (!player.Open(argc > 1 + sized ? argv[1 + sized] : "")) return std::fputs("No scene has that name.\n", stderr), 1;
  Commands commands;
  while (!player.world->quitting()) {
    // Only a game that meets others goes on between commands. Any other waits in its frame, so the
    // same commands do not depend on how fast they are typed.
    const auto next = commands.Next(player.meetsOthers() ? &player : nullptr);
    if (!next || *next == "quit") break;
    const std::string& line = *next;
    // Empty lines and remarks in a file of commands get no answer.
    if (line.empty() || line[0] == '#') continue;
    bool done = false;
    try {
      // A command that throws is told of and counts as not done, and the next one is still obeyed.
      done = player.Obey(line);
    } catch (const std::exception& error) {
      std::printf("%s\n", error.what());
    }
    // Comes after all that the command itself has printed, one such line for each command, so that
    // a script can tell where its answer ends.
    std::printf("%s: %s\n", done ? "done" : "NOT DONE", line.c_str());
  }
  player.End();
  for (const std::string& part : player.missingParts) std::printf("no such part in %s\n", part.c_str());
  return 0;
}

#pragma once

#include "scenes/Newcomer.h"
#include "scenes/PhoneLine.h"
#include "scenes/Sight.h"

#include <functional>
#include <istream>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {
class Character;
class StageBoard;
}

/// Goes from screen to screen with his finger, knows by which buttons he came, and wants to be able to come home from anywhere.
class Walker : public Newcomer {
 public:
  /// No screen is further from home.
  static constexpr int32_t PRESSES_HOME_MAX = 12;
  /// Steps of the first lessons, which take about forty.
  static constexpr int32_t LESSONS_MAX = 150;

  /// Otherwise he passes over all stories.
  bool readsStories = false;

  /// The first start, up to home.
  void Start();
  /// The first start as well, by finger alone, and with all lessons. How many steps it took; -1 when home does not come.
  int32_t Learn();
  /// What somebody does now who only wants to go on: he answers, types a name, listens, touches the square that an arrow points
  /// at, or kicks the ball. Where that has not helped, something else.
  std::string FindStepOn();
  /// Home is all his own.
  static bool HasLearnt();
  /// What changes by itself: home's news, who stands there or in a shop, and what he says, balloons over the bar, who is online,
  /// marks of what nobody has seen yet, and pictures that sway.
  static bool IsRestless(const std::string& name);
  /// Somebody explains the game.
  static bool IsSpokenTo(const Sight& sight);
  /// At home: he owns whatever there is, and has won everywhere. Secrets are still to be found.
  void Grow();
  /// He has the longest names, and as much of everything as there is room for.
  void Fill();
  /// He has nothing left to spend: no stamina, points, coins, tickets or materials.
  void Lack();
  /// Until nothing opens, closes, loads or is asked of the backend any more. False when the screen stays blocked.
  bool Settle();
  Sight Look() const { return Sight::Look(world->scene()); }
  static bool IsHome();
  /// At home or on a screen that is reached from there: neither in a match nor at the title.
  static bool IsInMenus();

  /// "press PART": the first button whose name holds that part, or a figure in a match: "press own 0" to "press rival 4", the
  /// keepers first. "tap X Y": a place on the picture, in pixels, y down. "back": the back key. "drag X Y TO_X TO_Y [FRAMES]": a
  /// finger that lets go there. "pinch APART THEN [FRAMES]": two, around the middle. "pull own 2 X Y ...": that figure is pulled over
  /// these places, also beyond the picture, and let go at the last one; with "back" after them on itself. "slide REST A to B": a
  /// finger comes down on A, rests there for so many frames, and goes up on B: each is a PART as for "press", or X Y. "square": the
  /// next match on a map; "square ID": that one, there or on a training ground. "kick": the figure behind the ball is pulled and let go.
  /// "match SECONDS": the computer plays the own side for so long, and until it is its turn again. "listen": until nobody explains
  /// anything any more. "hand NUMBER": from now on he touches all things at other places. "killed": the game ends, and starts again
  /// up to its title. "aside SECONDS": the phone rests for so long. In haste "press A + 3 back": the next one so many frames later,
  /// wherever things are by then. "lost press A": no call of it comes to the backend, and he gives up. "unheard press A": they come
  /// there, but no answer does. "far press A + 20 back": each is on its way for more than a second. False when there is no such thing.
  bool Do(const std::string& step);
  /// As soon as it can be done, and until the screen stands again.
  bool Follow(const std::string& step);
  /// "win", "lose", or as it stands: the match is over at once. Two who play each other both have to end it.
  bool EndMatch(std::string_view how);
  /// As one does who has been told something, or watches a show.
  void TouchAnywhere();
  /// A button that leads back or away: of the bars, of a dialog, of a page.
  static const Sight::Button* FindWayOut(const Sight& sight, const std::set<std::string>& tried = {});
  /// The squares that a finger can touch now.
  static const Orvane::StageBoard* FindBoard();
  // How many presses it took; -1 when home does not come.
  /// Where the key does nothing, home's tab leads on, as on the great scenes, or the only button, or a touch anywhere.
  int32_t GoHomeByKey();
  int32_t GoHomeByBar();

  /// What stands still on the screen.
  std::map<std::string, Sight::Thing> LookTwice();
  /// What stands still, which buttons answer, and which menus hear a finger beside them, a line each; without what lies in lists,
  /// when they may have been pulled.
  std::set<std::string> Describe(bool lists = true);
  /// Whatever he owns and has done, a value each.
  static std::map<std::string, std::string> ListBelongings();
  /// What is there, or stands elsewhere, at one of two visits only, a line each.
  static std::string Compare(const std::map<std::string, Sight::Thing>& first, const std::map<std::string, Sight::Thing>& second);

 protected:
  void OnLaunched() override;
  /// Whatever he did ends in the middle.
  virtual void Restart() { Launch(), ReachTitle(); }
  /// Nothing moves meanwhile.
  virtual void LetTimePass(int32_t seconds);
  /// Frames that a finger rests before it lets go: nothing is thrown then.
  static constexpr int32_t REST = 6;
  /// Pixels, y up.
  void Drag(const engine::Vector2& from, const engine::Vector2& to, int32_t frames, const std::function<void()>& meanwhile = {},
            int32_t rest = REST);
  void Listen();
  /// Somebody of his can still be pulled.
  static bool IsKickAwaited();
  /// That number of a side, "own" or "rival", the keepers first; null for anything else.
  static Orvane::Character* FindFigure(std::istream& words, std::string_view side);
  /// The side stands before the number.
  static Orvane::Character* FindFigure(std::istream& words);
  /// For so many frames, or until the match is over, or waits for something that only a finger can do.
  void LetComputerPlay(int32_t frames);
  /// What can be done to his figures now: each is tapped, pulled far out of the picture, and pulled and let go on itself.
  std::vector<std::string> ListFigureSteps() const;
  /// The step by which a mate gets the ball at whom the sign "Pass here" hangs; empty without one.
  static std::string FindPass();
  /// Takes one of those. What has come of it that a finger does not mean by it; nothing when all is well.
  std::string TouchFigure(const std::string& step);
  /// One of each kind that can be touched, on a map or a training ground.
  static std::vector<int32_t> ListSquares();

  /// What only the backend gives and takes.
  virtual void ChangeBackend(const std::string& statement);

  /// To the backend of the game that runs.
  PhoneLine* line = nullptr;
  /// Where that keeps what players own, if not with the saves.
  std::string backendFile;

 private:
  struct Finger {
    /// Without one it is the back key.
    std::optional<Hand::Press> press;
    int32_t frame = 0;
    /// Or he puts the phone aside, for so many seconds.
    int32_t aside = 0;
  };

  std::optional<Finger> Aim(const Sight& sight, std::istream& words);
  /// Where a match is to be touched, once it can be; without an ID the next one on the map.
  static std::optional<engine::Vector2> FindSquare(int32_t stageID = -1);
  void Touch(const std::vector<Finger>& fingers);
  void PutAside(int32_t seconds);
  void PostFinger(engine::TouchPhase phase, const engine::Vector2& point);
  /// Comes down, rests for a moment, and goes from place to place in so many frames each.
  void MoveFinger(const std::vector<engine::Vector2>& way, int32_t frames, int32_t rest = 3);
  bool Kick();
  bool PullFigure(std::istream& words);
  bool DragFromTo(std::istream& words);
  bool Slide(std::istream& words);
  bool Pinch(std::istream& words);
  /// As much of all that is counted as there is room for, or nothing.
  void SetHoldings(bool full);
  void GiveUp();

  /// Where the first one was last.
  engine::Vector2 f_finger;
  /// How often each step on was taken, by what could be touched then.
  std::map<std::string, std::map<std::string, int32_t>> f_stepsOn;
};

#pragma once

#include "framework/Color.h"
#include "framework/Task.h"
#include "script/Script.h"
#include "script/ScriptCommands.h"
#include "script/ScriptTexts.h"
#include "script/ScriptedTouch.h"
#include "script/story/PuppetStage.h"

#include <array>
#include <functional>
#include <unordered_map>
#include <vector>

namespace Orvane {

class BalloonWindow;
class CharacterFigure;
class ImageBalloonWindow;
class InformationBar;
class Menu;
class PageWindow;
class TouchModeSelectDialog;
class TouchPanel;
class TutorialArrow;
class TutorialBalloonWindow;
class TutorialFinger;
class TutorialWindow;

namespace TUTORIAL {
enum class BUTTON : int32_t;
enum class EVENT : int32_t;
}  // namespace TUTORIAL

/// Runs a script: one command after the other, many in a tick, until one has to be waited for. At the end of the script
/// it rests, and whoever plays it ends it. Its commands are written in script/commands/.
class ScriptPlayer final : public Task {
 public:
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_WAIT, PHASE_PLAY };
  /// How deep scripts call one another.
  static constexpr int32_t SCRIPT_MAX = 10;
  static constexpr int32_t RECIEVE_ARGUMENT_MAX = 3;
  /// Ticks in which taps do not count after a menu of the system.
  static constexpr int32_t TIME_RESUME_WAIT = 40;

  /// A script that runs, or waits for the one that it has called.
  struct Slot {
    Script script;
    ScriptTexts texts;
    int32_t addressCursor = 0;
    std::vector<int32_t> labelStack;
    std::unordered_map<int32_t, int32_t> variableDictionary;
    /// Branches that are being run, one in the other.
    int32_t openIfs = 0;
    /// A branch has been taken in the innermost chain of ifs.
    bool ifCommandThrough = false;
  };

  explicit ScriptPlayer(int32_t scriptID);

  bool IsPlaying() const { return GetPhase() != PHASE_IDLE; }
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  bool IsWaiting() const { return GetPhase() == PHASE_WAIT; }

  // What screens report, and which of their buttons have been decided.
  void RecievedEventTypes(TUTORIAL::EVENT eventType) { Recieve(f_eventType, eventType); }
  void RecievedDecidedButton(TUTORIAL::BUTTON button) { Recieve(f_button, button); }
  /// The player does not want to read on. In a match only a lesson's balloon can be skipped.
  void SkipMessage(bool inMatch);
  /// Nobody taps a lesson's words away while the computer plays for him. Whoever touches a full gauge of tactics has understood, too.
  static bool IsLessonUnread();
  /// Its last press was meant for something else.
  void ForgetBackKey() { f_backKeyPressed = false; }

  // For commands: how they hold the script.
  /// The next command runs in the next tick.
  void EndTick() { f_loopEnded = true; }
  /// This one runs once more in the next tick, and is told the same.
  void RunAgain();
  void WaitTicks(int32_t ticks) { f_waitTime = ticks; }
  /// Asked once a tick. No command runs before it has answered true.
  void HoldUntil(std::function<bool()> done) { f_holds.push_back(std::move(done)); }
  /// Until the player has tapped what there is to read; sooner when `done` answers true.
  void WaitForPlayer(std::function<bool()> done = {});
  void WaitFor(TUTORIAL::EVENT eventType);
  void WaitFor(TUTORIAL::BUTTON button);
  /// Whether it has come in this tick. It counts once.
  bool Take(TUTORIAL::EVENT eventType) { return Take(f_eventType, eventType); }
  bool Take(TUTORIAL::BUTTON button) { return Take(f_button, button); }
  /// The script is over, as behind its last command.
  void Finish();

  // For commands: the way through the script.
  Slot& slot() { return f_slots[static_cast<size_t>(f_scriptIndex)]; }
  /// In the place of the one that runs.
  void Play(int32_t scriptID);
  void Call(int32_t scriptID);
  void Back();
  /// To a command by its number; a place that the script has not is its end.
  void Jump(int32_t address);
  /// A variable that nobody has set is 0.
  int32_t GetVariableValue(int32_t variableNo);
  void SetVariableValue(int32_t variableNo, int32_t value) { slot().variableDictionary[variableNo] = value; }
  /// A word that names a variable stands for its value.
  int32_t ReplaceVariable(int32_t word);
  /// Empty for a line that the script's debug texts have not.
  std::string ReplaceDebugText(int32_t textID);
  /// The colours of scripts by their numbers; black for any other.
  static Color GetColor(int32_t colorIndex);
  static bool SuitableCondition(int32_t lhs, int32_t sign, int32_t rhs);

  // For commands: what is said. Taps turn the pages, and the script goes on behind the last one.
  void PlayText(PageWindow* window, int32_t textID);
  /// To whatever comes behind a lesson's words.
  void PassOverLesson() { Jump(slot().script.SkipTutorialBalloonWindow()); }
  /// Null for a page that the text has not.
  const ScriptTexts::Page* FindPage(int32_t textID, int32_t pageNumber) { return slot().texts.Find(textID, pageNumber); }
  /// Whoever speaks stands still again.
  void StopTalk();
  TouchPanel* touchPanel() const { return f_touchPanel; }

  // What speaks and points in scripts.
  engine::Ref<TutorialArrow> arrow;
  engine::Ref<TutorialFinger> finger;
  engine::Ref<TutorialWindow> tutorialWindow;
  engine::Ref<TutorialBalloonWindow> tutorialBalloonWindow;
  engine::Ref<InformationBar> informationBar;
  engine::Ref<BalloonWindow> messageWindow;
  engine::Ref<ImageBalloonWindow> imageBalloonWindow;
  engine::Ref<TouchModeSelectDialog> touchModeSelectDialog;
  PuppetStage puppets;
  std::vector<engine::Ref<CharacterFigure>> figures;
  /// The skip button goes on to the place where this ends.
  bool enabledSkip = false;

  std::array<int32_t, RECIEVE_ARGUMENT_MAX> recieveArguments{};
  ScriptedTouch touch;
  /// One of the player's own settings is different until the script ends.
  void Borrow(bool& setting, bool value);
  /// The player has chosen it in the midst of the script.
  void Keep(bool& setting, bool value);
  /// What played before the first music of the script.
  int32_t restoreSoundID = -1;
  bool timerStoped = false;

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnBackKey() override { f_backKeyPressed = true; }
  using Task::Exit;
  void Exit() override;

 private:
  void Load();
  void Wait();
  void Run();
  void RunCommand();
  bool NextCommand();
  bool AreWindowsReady();
  void UpdateWindow();
  void ShowPage(const ScriptTexts::Page* page);
  void ShowSpeaker(const ScriptTexts::Page& page);
  /// Whether the player asks to go on. Taps do not count while something of the system lies over the script.
  bool IsTapped();
  /// Whoever pulls on the pitch while a teacher speaks has understood.
  bool IsPulled() const;
  void Resume() { SetPhase(PHASE_PLAY); }
  template <class T>
  void Recieve(T& expected, T recieved);
  template <class T>
  static bool Take(T& remembered, T value);

  const int32_t f_scriptID;
  std::array<Slot, SCRIPT_MAX> f_slots;
  int32_t f_scriptIndex = 0;

  ScriptCommand f_command = ScriptCommand::None;
  ScriptArguments::Words f_arguments{};
  bool f_commandRunning = true, f_loopEnded = false;
  int32_t f_waitTime = 0, f_resumeWaitTime = 0;
  std::vector<std::function<bool()>> f_holds;
  std::function<bool()> f_waitEnded;
  /// Expected while the script waits, otherwise what has come in this tick.
  TUTORIAL::EVENT f_eventType{-1};
  TUTORIAL::BUTTON f_button{-1};

  // The text that is shown, and who speaks.
  engine::Ref<PageWindow> f_window;
  int32_t f_textID = -1, f_page = -1;
  /// It has been read to its end.
  bool f_touched = true;
  engine::Ref<Puppet> f_talkPuppet;
  std::vector<engine::Ref<Menu>> f_menus;
  bool f_informationPlaced = false;

  struct Borrowed {
    bool* setting;
    bool before;
  };
  std::vector<Borrowed> f_borrowed;

  engine::Ref<TouchPanel> f_touchPanel, f_coveredTouchPanel;
  bool f_backKeyPressed = false;
};

}  // namespace Orvane

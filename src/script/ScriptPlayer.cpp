/*
 * Plays scripts as a task of phases: a script loads, runs its commands, and goes into the wait
 * phase when a command asks for a tap, an event or a button. A called script gets a slot of its
 * own, with its own cursor and variables, and the caller's slot stays as it is. Run asks
 * NextCommand before each command, so ticks, holds, windows and puppets can keep it back. In the
 * wait phase f_eventType and f_button name what is expected, otherwise what has come in.
 */
#include "script/ScriptPlayer.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "rules/Flags.h"
#include "script/story/BalloonWindow.h"
#include "script/story/Puppet.h"
#include "script/story/SubBalloonWindow.h"
#include "script/tutorial/TutorialArrow.h"
#include "script/tutorial/TutorialBalloonWindow.h"
#include "script/tutorial/TutorialFinger.h"
#include "script/tutorial/TutorialWindow.h"
#include "ui/InformationBar.h"
#include "ui/Menu.h"
#include "ui/TapEffect.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr int32_t PRIORITY = Task::DEFAULT_PRIORITY - 2;
/// A script that goes round in a circle lets the game go on.
constexpr int32_t COMMANDS_PER_TICK = 10'000;
constexpr TUTORIAL::EVENT NO_EVENT{-1};
constexpr TUTORIAL::BUTTON NO_BUTTON{-1};
}  // namespace

ScriptPlayer::ScriptPlayer(int32_t scriptID) : f_scriptID(scriptID) {}

void ScriptPlayer::OnAwake() {
  SetName("ScriptPlayer");
  SetPriority(PRIORITY);
  SetPhase(PHASE_LOAD);
  f_touchPanel = CreateGameObject("TutorialTouchPanel")->AddComponent<TouchPanel>();
  if (const Camera* camera = Work().cameras[Define::CAMERA_UI]) f_touchPanel->SetTargetCamera(camera->GetEngineCamera());
  else f_touchPanel->SetTargetCamera(input()->touchPanel()->GetTargetCamera());
  f_coveredTouchPanel = graphic()->GetTouchPanel();
  graphic()->SetTouchPanel(f_touchPanel);
  if (TapEffect* tapEffect = Work().tapEffect) tapEffect->SetTouchPanel(f_touchPanel);
}

void ScriptPlayer::OnStart() {
  const auto add = [this](auto& place, auto menu) {
    place = AddTask(menu);
    f_menus.emplace_back(place.get());
  };
  add(arrow, MakeTask<TutorialArrow>());
  finger = AddTask(MakeTask<TutorialFinger>());
  add(tutorialWindow, MakeTask<TutorialWindow>());
  add(tutorialBalloonWindow, MakeTask<TutorialBalloonWindow>());
  add(informationBar, MakeTask<InformationBar>());
  add(messageWindow, MakeTask<BalloonWindow>());
  add(imageBalloonWindow, MakeTask<ImageBalloonWindow>(engine::Delegate<void()>::Weak(this, [this] {
        if (IsWaiting()) Finish();
      })));
  for (SpeechBalloon* balloon : std::initializer_list<SpeechBalloon*>{messageWindow, imageBalloonWindow, tutorialBalloonWindow})
    balloon->SetTouchPanel(f_touchPanel);
  tutorialBalloonWindow->SetPauseMask(GetPauseMask());
  Play(f_scriptID);
}

void ScriptPlayer::Exit() {
  if (IsExited()) return;
  // Only what the script has changed: while somebody says the line of the day, the player may be in his settings.
  for (const Borrowed& borrowed : f_borrowed) *borrowed.setting = borrowed.before;
  // Comes after the loop, so that no borrowed value is still in place when the data is saved.
  Work().localSaveData->Save(true);

  // A talk over a tutorial leaves the touches to the tutorial, whose panel it has covered.
  if (graphic()->GetTouchPanel() == f_touchPanel) {
    TouchPanel* main = input()->touchPanel();
    TouchPanel* next = f_coveredTouchPanel != nullptr ? f_coveredTouchPanel.get() : main;
    graphic()->SetTouchPanel(next);
    if (TapEffect* tapEffect = Work().tapEffect) tapEffect->SetTouchPanel(next);
    if (next == main) main->Enable();
  }
  Playing().characterBlowoffEnabled = true;
  if (Flags().tutorialFinished) taskManager()->EnableBackKey();
  if (timerStoped) Playing().gameTimerStopped = Playing().playTimerStopped = false;
  Task::Exit();
}

// Only the first call notes the old value: a setting that is true, borrowed as false and then as
// true, goes back to true. It is noted by its address, which has to stay valid until Exit.
void ScriptPlayer::Borrow(bool& setting, bool value) {
  if (std::ranges::find(f_borrowed, &setting, &Borrowed::setting) == f_borrowed.end()) f_borrowed.push_back({&setting, setting});
  setting = value;
}

void ScriptPlayer::Keep(bool& setting, bool value) {
  std::erase_if(f_borrowed, [&setting](const Borrowed& borrowed) { return borrowed.setting == &setting; });
  setting = value;
}

// Phases

void ScriptPlayer::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: Load(); break;
    case PHASE_WAIT: Wait(); break;
    case PHASE_PLAY: Run(); break;
    default: break;
  }
  f_backKeyPressed = false;
}

void ScriptPlayer::OnLateUpdate() {
  // What is expected in the wait phase has to outlast the tick; in the play phase both fields are
  // emptied, so Take finds only what is fresh.
  if (GetPhase() != PHASE_PLAY) return;
  f_eventType = NO_EVENT;
  f_button = NO_BUTTON;
}

// Empties the slot, variables and cursor included. The type is the number without its last five
// digits: 229900012 / 100000 gives 2299, which is Test.
void ScriptPlayer::Play(int32_t scriptID) {
  slot() = {};
  slot().script.LoadData(scriptID);
  // Scripts that try something out tell on the console how they run.
  if (Script::ScriptType(scriptID / 100000) == Script::ScriptType::Test)
    slot().script.SetDebugTextFileName(Script::GetFileName(scriptID, Script::FileType::Script) + "_debug");
  slot().texts.Load(scriptID, this);
  SetPhase(PHASE_LOAD);
}

void ScriptPlayer::Load() {
  if (resourceLoader()->IsLoading()) return;
  slot().script.ConversionBinaryData();
  slot().script.SetDebugTextDictionary();
  slot().texts.Read();
  SetPhase(PHASE_PLAY);
}

void ScriptPlayer::Run() {
  f_loopEnded = false;
  touch.Update();
  // f_loopEnded is looked at before NextCommand, so a tick that a command has ended does not also
  // count down f_waitTime.
  for (int32_t i = 0; i < COMMANDS_PER_TICK && !f_loopEnded && NextCommand(); ++i) RunCommand();
}

void ScriptPlayer::RunCommand() {
  // False only after RunAgain: then f_command and f_arguments stay as they are, and the cursor
  // does not move.
  if (f_commandRunning) {
    f_arguments = {};
    f_command = slot().script.ReadCommand(slot().addressCursor, f_arguments);
    if (f_command == ScriptCommand::None) return Finish();
  }
  f_commandRunning = true;
  if (const ScriptAction* action = FindScriptAction(f_command)) {
    const Game* game = Playing().game;
    if (action->inMatch && game == nullptr) return;
    if (action->inMatch && !game->IsReady()) return RunAgain();
    return action->run(*this, {*this, f_arguments});
  }
  engine::World::Current().ReportHookError(GetName(), "nobody has written " + std::string(Script::GetCommand(+f_command)->name));
}

bool ScriptPlayer::NextCommand() {
  if (GetPhase() != PHASE_PLAY) return false;
  if (f_waitTime > 0) {
    // After WaitTicks(3) the tick of the command itself counts down to 2, the next two to 1 and 0,
    // and the following command can run in the third tick after it.
    --f_waitTime;
    return false;
  }
  // Holds that answer true are dropped for good; the others are asked again in the next tick.
  std::erase_if(f_holds, [](const auto& done) { return done(); });
  return f_holds.empty() && AreWindowsReady() && puppets.IsIdle();
}

void ScriptPlayer::Wait() {
  if (f_eventType != NO_EVENT || f_button != NO_BUTTON) return;
  if (f_waitEnded && f_waitEnded()) return Resume();
  const bool taught = f_window.get() == tutorialBalloonWindow.get();
  if (IsPulled() || (taught && IsLessonUnread())) return SkipMessage(true);
  if (IsTapped()) UpdateWindow();
}

bool ScriptPlayer::IsLessonUnread() {
  const Game* game = Playing().game;
  const Player* active = game != nullptr ? game->GetActivePlayer() : nullptr;
  return game != nullptr && (Playing().autoModeEnabled || (active != nullptr && active->GetParam()->tacticsAsked));
}

// Measured from where the touch began: from (100, 50) to (120, 65) is a length of 25 and counts,
// while exactly 24 does not.
bool ScriptPlayer::IsPulled() const {
  constexpr float PULL = 24;
  using enum TouchPanel::PositionType;
  return Playing().game != nullptr && f_window.get() == tutorialBalloonWindow.get() &&
         f_touchPanel->GetTouchStatus() == TouchPanel::TouchStatus::Moved && f_touchPanel->IsFree() &&
         (f_touchPanel->GetTouchPosition(View) - f_touchPanel->GetBeganTouchPosition(View)).Length() > PULL;
}

bool ScriptPlayer::IsTapped() {
  const NetworkManager* network = Work().network;
  if (Menu::ExistsMenuOnTop(Menu::MenuType::TopDialog) || (network != nullptr && network->IsConnecting())) {
    // Set anew as long as something lies on top, so the 40 ticks begin when it has gone. They run
    // down only while taps are asked for.
    f_resumeWaitTime = TIME_RESUME_WAIT;
    return false;
  }
  if (f_resumeWaitTime > 0) return --f_resumeWaitTime, false;
  return f_backKeyPressed || f_touchPanel->IsTapped();
}

// Holding

void ScriptPlayer::RunAgain() {
  f_commandRunning = false;
  f_loopEnded = true;
}

// Both fields are cleared because the wait phase reads them as expected: an event that has already
// come in this tick would otherwise have to come again.
void ScriptPlayer::WaitForPlayer(std::function<bool()> done) {
  f_waitEnded = std::move(done);
  f_eventType = NO_EVENT;
  f_button = NO_BUTTON;
  f_loopEnded = true;
  SetPhase(PHASE_WAIT);
}

void ScriptPlayer::WaitFor(TUTORIAL::EVENT eventType) {
  WaitForPlayer();
  // Has to stand behind WaitForPlayer, which clears the field.
  f_eventType = eventType;
}

void ScriptPlayer::WaitFor(TUTORIAL::BUTTON button) {
  WaitForPlayer();
  f_button = button;
}

// Outside the wait phase the value is stored for Take, in place of an earlier one. In the wait
// phase only the expected value resumes the script; it is then cleared, so that Take does not find
// it afterwards. Others are ignored, and -1 matches nothing.
template <class T>
void ScriptPlayer::Recieve(T& expected, T recieved) {
  if (GetPhase() != PHASE_WAIT) {
    expected = recieved;
  } else if (expected == recieved && expected != T{-1}) {
    expected = T{-1};
    Resume();
  }
}
// Inline methods of the header call the template, so other files need these instances to link.
template void ScriptPlayer::Recieve(TUTORIAL::EVENT&, TUTORIAL::EVENT);
template void ScriptPlayer::Recieve(TUTORIAL::BUTTON&, TUTORIAL::BUTTON);

template <class T>
bool ScriptPlayer::Take(T& remembered, T value) {
  if (remembered != value) return false;
  remembered = T{-1};
  return true;
}
template bool ScriptPlayer::Take(TUTORIAL::EVENT&, TUTORIAL::EVENT);
template bool ScriptPlayer::Take(TUTORIAL::BUTTON&, TUTORIAL::BUTTON);

void ScriptPlayer::Finish() {
  f_loopEnded = true;
  SetPhase(PHASE_IDLE);
}

// The way through the script

void ScriptPlayer::Call(int32_t scriptID) {
  // Slots go from 0 to 9: a script in slot 8 can still call another, but a call from slot 9 ends
  // the whole play.
  if (f_scriptIndex + 1 == SCRIPT_MAX) return Finish();
  ++f_scriptIndex;
  Play(scriptID);
}

// The caller goes on from the cursor that its slot has kept. A called script that simply runs out
// does not come here: RunCommand finishes the whole play.
void ScriptPlayer::Back() {
  if (f_scriptIndex == 0) return Finish();
  --f_scriptIndex;
}

// A negative address, such as -1 for an unknown label, becomes the number of commands, where
// ReadCommand gives None and RunCommand finishes.
void ScriptPlayer::Jump(int32_t address) {
  slot().addressCursor = address >= 0 ? address : slot().script.GetNumCommands();
}

int32_t ScriptPlayer::GetVariableValue(int32_t variableNo) {
  const auto& variables = slot().variableDictionary;
  const auto found = variables.find(variableNo);
  return found != variables.end() ? found->second : 0;
}

// Both ends of the range count as variables. If 1600000005 holds 7, that word gives 7, while 25
// stays 25. The value found is not looked up again.
int32_t ScriptPlayer::ReplaceVariable(int32_t word) {
  return word >= Script::TEXT_VARIABLE_START && word <= Script::TEXT_VARIABLE_END ? GetVariableValue(word) : word;
}

std::string ScriptPlayer::ReplaceDebugText(int32_t textID) {
  const auto& texts = slot().script.GetDebugTextDictionary();
  const auto found = texts.find(textID);
  return found != texts.end() ? found->second : std::string();
}

Color ScriptPlayer::GetColor(int32_t colorIndex) {
  switch (colorIndex) {
    case 0: return Color::white();
    case 2: return Color::yellow();
    case 3: return Color::red();
    case 4: return Color::blue();
    case 5: return Color::green();
    case 6: return Color::orange();
    case 7: return Color::cyan();
    case 8: return Color::magenta();
    case 9: return Color::gray();
    default: return Color::black();
  }
}

bool ScriptPlayer::SuitableCondition(int32_t lhs, int32_t sign, int32_t rhs) {
  switch (sign) {
    case 0: return lhs == rhs;
    case 1: return lhs > rhs;
    case 2: return lhs >= rhs;
    case 3: return lhs < rhs;
    case 4: return lhs <= rhs;
    case 5: return lhs != rhs;
    default: return false;
  }
}

}  // namespace Orvane

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <thread>
#include <unistd.h>

#include "app/Options.h"
#include "app/Serve.h"
#include "backend/service/LocalService.h"
#include "backend/service/ServerRoad.h"
#include "classes/GameClasses.h"
#include "devtools/ContentChecks.h"
#include "devtools/DevTools.h"
#include "engine/ContentFolder.h"
#include "engine/Drawing.h"
#include "engine/FileClaim.h"
#include "engine/Files.h"
#include "engine/Picture.h"
#include "engine/Resources.h"
#include "engine/Scene.h"
#include "engine/SceneDrawing.h"
#include "engine/Template.h"
#include "engine/TouchReplay.h"
#include "engine/TypingBox.h"
#include "engine/WindowEvents.h"
#include "engine/World.h"
#include "graphics/PartAddress.h"
#include "graphics/Quality.h"
#include "match/clips/TimelineClips.h"
#include "player/File.h"
#include "relay/server/RelayServer.h"
#include "scenes/Scenes.h"

using namespace engine;

namespace {

/// Samples a pixel.
constexpr int SMOOTH = 4;

int Fail(const std::string& message) {
  std::cerr << message << std::endl;
  return 1;
}

int ListContentFaults() {
  // Shaders are compiled where there is a device for it.
  const auto drawing = MakeDrawing({"Soccer", 8, 8, true, 1});
  World world;
  auto faults = CheckContent();
  std::ranges::move(Orvane::ContentChecks::All(), std::back_inserter(faults));
  for (const std::string& fault : faults) std::cout << fault << "\n";
  std::cout << "content: " << faults.size() << (faults.size() == 1 ? " fault" : " faults") << std::endl;
  return faults.empty() ? 0 : 1;
}

/// Saves of a run that nobody plays: they begin empty, so that the run repeats, and go with it.
struct TemporaryRoot {
  TemporaryRoot() {
    std::string name = std::filesystem::temp_directory_path() / "soccer-XXXXXX";
    if (!mkdtemp(name.data())) return;
    path = name;
    Files::SetRootFolder(path);
  }
  ~TemporaryRoot() {
    if (!path.empty()) Files::DeleteFolder(path);
  }
  std::string path;
};

/// What a player owns must last, and two games at once would overwrite each other's. Answers what is wrong.
std::string ClaimSaves() {
  const FileClaim claim = ClaimFile(Files::PersistentFolder() + "/running");
  if (claim == FileClaim::Taken) return "The game runs already. A second player needs a folder of his own: ./run --save FOLDER";
  const std::string settings = Orvane::File::GetFilePath({}, Orvane::File::DOCUMENT_DIRECTORY_NAME);
  Files::CreateFolder(settings);
  const bool writable = access(settings.c_str(), W_OK | X_OK) == 0;
  if (claim == FileClaim::Mine && writable) return {};
  return "Cannot write to " + (claim == FileClaim::Mine ? settings : Files::PersistentFolder()) + ", where the game keeps what a player owns.";
}

/// Holds the loop to the frame rate that the game asks for, and tells how long each frame really took.
class FrameTimer {
  using Time = std::chrono::steady_clock;

 public:
  float Next(int framesPerSecond) {
    const auto due = f_last + std::chrono::nanoseconds(1'000'000'000 / std::max(framesPerSecond, 1));
    // The display's own rhythm is slightly off the wanted one: do not wait for a hair's breadth.
    if (due - Time::now() > std::chrono::milliseconds(2)) std::this_thread::sleep_until(due - std::chrono::milliseconds(1));
    const auto now = Time::now();
    return std::chrono::duration<float>(now - std::exchange(f_last, now)).count();
  }
  void Restart() { f_last = Time::now(); }

 private:
  Time::time_point f_last = Time::now();
};

/// Without a name it is the game itself.
bool Start(World& world, const std::string& name) {
  if (name.empty()) {
    const auto game = Resources::Get().Load<Template>("Scenes/splash");
    return game != nullptr && game->Instantiate() != nullptr;
  }
  // Only layouts lie in folders.
  if (name.find('/') != name.npos) return BuildLayout(world.scene(), name);
  const TrialScene* scene = FindTrialScene(name);
  if (scene) scene->build(world.scene());
  return scene != nullptr;
}

int Play(const Options& options) {
  TouchReplay touches;
  if (!options.touchFile.empty()) {
    const auto text = Files::ReadText(options.touchFile);
    if (!text) return Fail("cannot read " + options.touchFile);
    std::string error;
    auto replay = TouchReplay::Parse(*text, &error);
    if (!replay) return Fail(options.touchFile + ", " + error);
    touches = std::move(*replay);
  }

  if (options.missingParts) Orvane::MissingParts::Enable();
  std::unique_ptr<TemporaryRoot> root;
  if (!options.saveFolder.empty()) Files::SetRootFolder(options.saveFolder);
  else if (options.headless) root = std::make_unique<TemporaryRoot>();
  if (!options.server.empty())
    if (const std::string trouble = KvSystem::PlayAtServer(options.server); !trouble.empty()) return Fail(trouble);
  if (const std::string trouble = ClaimSaves(); !trouble.empty()) return Fail(trouble);
  KvSystem::LocalService::SetFile(options.backendFile);
  // A run that nobody watches leaves nothing behind.
  if (!options.headless) Kelo::RelayServer::SetProgram("/proc/self/exe");
  std::unique_ptr<Drawing> drawing;
  if (options.headless && options.screenshot.empty()) {
    drawing = std::make_unique<NullDrawing>(options.width, options.height);
  } else {
    drawing = MakeDrawing({"Soccer", options.width, options.height, options.headless, options.headless ? 1 : SMOOTH,
                           options.headless || options.exactSize});
    if (!drawing) return 1;
  }

  // Recorded touches fit their frames only on a clock that moves with the frames.
  const bool wholeFrames = options.headless || !options.touchFile.empty();
  World world(wholeFrames ? std::make_unique<VirtualClock>() : MakeDeviceClock());
  if (!options.headless) {
    Orvane::Quality::SetSparing(Orvane::Quality::IsSoftware(drawing->deviceName()));
    ConnectDesktop(world);
    TypingBox::Show(world.scene());
  }
  if (options.headless && options.screenshot.empty()) LeavePicturesClear();
  if (!Start(world, options.scene)) {
    std::string names;
    for (const TrialScene& scene : TrialScenes()) names.append("\n  ").append(scene.name).append("  ").append(scene.shows);
    return Fail("no scene " + options.scene + "; there are" + names);
  }

  Orvane::DevTools tools;
  if constexpr (GAME_DEVTOOLS)
    if (const std::string trouble = tools.Start(world, options.tools); !trouble.empty()) return Fail(trouble);

  FrameTimer timer;
  for (int64_t frame = 0; !world.quitting() && (options.frames == 0 || frame < options.frames); frame++) {
    if (!options.headless && HandleWindowEvents(world)) timer.Restart();
    touches.Post(frame, world.touches());
    float seconds = Clock::TICK_SECONDS;
    if (!options.headless) seconds = timer.Next(wholeFrames ? 30 : world.clock().targetFrameRate);
    if (wholeFrames) {
      seconds = Clock::TICK_SECONDS;
      world.virtualClock()->Advance(33'333);
    }
    // Without a graphics card a picture takes longer than all the rest. Only the last is looked at, but blurred backgrounds and
    // wipes show what was drawn a little earlier.
    if (options.headless) SetSceneSeen(frame % 20 == 0 || frame + 4 >= options.frames);
    if (frame + 1 == options.frames) drawing->screen()->antiAliasing = SMOOTH;
    if constexpr (GAME_DEVTOOLS) tools.BeginFrame();
    world.RunFrame(seconds);
    drawing->Present();
    if constexpr (GAME_DEVTOOLS) tools.EndFrame();
  }

  // As a phone does before it ends a game.
  world.SetPaused(true);
  for (const std::string& address : Orvane::MissingParts::Get()) std::cout << "no such part in " << address << std::endl;
  if (options.screenshot.empty()) return 0;
  const auto file = drawing->TakePicture()->EncodeToPng();
  return !file.empty() && Files::Replace(options.screenshot, file) ? 0 : Fail("cannot write " + options.screenshot);
}

}  // namespace

int main(int argc, char** argv) {
  Options options;
  const std::string error = options.Read({argv + 1, argv + argc});
  if (!error.empty()) return Fail(error + "; ./run --help lists the options");
  if (options.relayPort != 0) return Kelo::RelayServer::Serve(options.relayPort) ? 0 : Fail("another relay has the port");
  if (!IsContentThere()) return 1;
  classes::Add(Orvane::GameClasses());
  engine::ClipKind::Add(Orvane::GameClipKinds());
  if (options.servePort != 0) return Serve(options);
  return options.checkContent ? ListContentFaults() : Play(options);
}

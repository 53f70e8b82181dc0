#pragma once

#include "backend/service/LocalService.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/PartAddress.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "scenes/Hand.h"
#include "scenes/TrialPlayer.h"
#include "screens/home/Home.h"
#include "screens/home/HomeFooter.h"
#include "screens/startup/Main.h"
#include "screens/title/Title.h"
#include "script/story/StoryPlayer.h"
#include "TemporaryFolder.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <filesystem>
#include <memory>
#include <set>
#include <stdexcept>
#include <string>

/// Somebody who has just installed the game and plays it from its first picture on. The saves are his own, and go with him.
class Newcomer {
 public:
  Newcomer() : f_rootBefore(engine::Files::PersistentFolder()) {
    engine::Files::SetRootFolder(f_folder.path);
    KvSystem::LocalService::SetFile("");
    Orvane::MissingParts::Enable();
  }
  virtual ~Newcomer() {
    End();
    engine::Files::SetRootFolder(std::filesystem::path(f_rootBefore).parent_path());
  }

  /// Whatever ran before ends in the middle of what it did.
  void Launch() {
    End();
    world = std::make_unique<engine::World>(MakeClock());
    OnLaunched();
    engine::Resources::Get().Load<engine::Template>("Scenes/splash")->Instantiate();
  }
  /// In the same program, as after midnight or an error.
  void StartAnew() {
    Orvane::TaskManager::GetInstance()->ForceExitAll();
    Await("the new game", [] { return Phase() == Orvane::Main::PHASE_BOOT; });
  }
  void End() {
    if (!world) return;
    missingParts.insert(Orvane::MissingParts::Get().begin(), Orvane::MissingParts::Get().end());
    if (const engine::VirtualClock* clock = world->virtualClock()) f_clock = *clock;
    world = nullptr;
  }
  // Between two runs: the saves as they are now, for whoever goes on from there.
  void StoreSaves(const std::string& folder) const { CopySaves(f_folder.path, folder); }
  void TakeSaves(const std::string& folder) { CopySaves(folder, f_folder.path); }
  /// A tick and its frame.
  virtual void Step() { world->Step(1, 1); }
  void Wait(int frames) {
    while (frames-- > 0) Step();
  }
  template <class F>
  bool StepUntil(F done, int frames = 0) {
    for (int i = 0; i < (frames != 0 ? frames : patience) && !done(); ++i) {
      // Whoever plays here has no time for stories.
      if (Orvane::StoryPlayer* story = Orvane::Screens().storyPlayer; story != nullptr && story->IsPlaying()) story->Stop();
      Step();
    }
    return done();
  }
  /// In frames, where nobody says how many.
  int patience = 3000;

  /// The phase of the main task, -1 before there is one.
  static int32_t Phase() { return Orvane::Work().main ? Orvane::Work().main->GetPhase() : -1; }

  /// Pixels, y up.
  void Tap(int x, int y) {
    constexpr int BEFORE = 6;
    Wait(BEFORE);
    const Hand::Press press = hand.PressAt({static_cast<float>(x), static_cast<float>(y)});
    for (int32_t frame = 0; frame <= press.frames; ++frame) {
      world->touches().Post(*press.At(frame));
      Step();
    }
  }
  /// The sprite of that name, once it can be touched.
  Orvane::MenuSprite* Find(std::string_view name) {
    Orvane::MenuSprite* found = nullptr;
    Await(name, [&] {
      for (const auto& sprite : Orvane::Work().menuSpriteList)
        if (sprite && sprite->GetName() == name && sprite->IsShown()) found = sprite;
      return found != nullptr;
    });
    Wait(30);
    return found;
  }
  void Press(std::string_view sprite, std::string_view button) {
    Find(sprite)->SetButtonStatus(Orvane::ButtonStatus::Decided, button);
  }

  /// To the moment in which the title waits for a touch.
  void ReachTitle() {
    using namespace Orvane;
    Await("the title", [] {
      return Phase() == Main::PHASE_TITLE && Work().serverSaveData->playerID > 0 && Screens().title &&
             Screens().title->IsOpened(1);
    });
    Wait(30);
  }
  /// Agrees to the terms, and has no account to link.
  void Begin() {
    Tap(160, 400);
    Press("TermsOfServiceConfirmDialog", "button_yes");
    Press("LargeOKDialog", "button_ok");
    Press("Q7iDLinkConfirmDialog", "button_no");
    Wait(60);
    Tap(160, 400);
  }
  /// Types a name, which stands on a card then.
  void TypeName(const std::string& name) {
    engine::Device::Current().typed = name;
    Press("UserNameInput", "button_user_name");
    Press("UserNameInput", "button_ok");
    Await("the card", [] { return Orvane::Work().footer->IsOpened(Orvane::Footer::Button::Center); });
    Wait(30);
  }
  /// To the choice of pictures and on.
  void LeaveCard() {
    Orvane::Work().footer->ChangeButtonStatusToDecided(Orvane::Footer::Button::Center);
    Press("SetupRenderQualityDialog", "button_ok");
  }
  /// Has played before, stands at home, and has taken what the day has brought.
  bool ReachHome() {
    using namespace Orvane;
    return StepUntil([this, tick = 0]() mutable {
      // Something was published.
      if (Screens().home == nullptr)
        for (const auto& sprite : Work().menuSpriteList)
          if (sprite && sprite->GetName() == "DownloadConfirmDialog" && sprite->IsShown())
            sprite->SetButtonStatus(ButtonStatus::Decided, "button_yes");
      const Home* home = Screens().home;
      if (home == nullptr || home->GetCurrentScene() != Home::Scene::Diorama) return false;
      if (!Flags().tutorialFinished) TrialPlayer::KnowTheGame();
      // What is pressed needs time to answer.
      if (++tick % 40 == 0) {
        bool shown = false;
        for (const auto& sprite : Work().menuSpriteList) {
          if (!sprite || !sprite->IsShown()) continue;
          if (sprite->GetName() == "ItemGetDialog") sprite->SetButtonStatus(ButtonStatus::Decided, "button_ok");
          if (sprite->GetFileName() == "MenuPrefabs/Subs/sub_webview")
            sprite->SetButtonStatus(ButtonStatus::Decided, "button_close");
          // Whoever stays after a trial waits for a touch.
          shown |= sprite->GetFileName() == "MenuPrefabs/Subs/sub_common_figureget_";
        }
        if (shown) Tap(160, 400);
        Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
      }
      return home->CanBackKeyReaction() && Work().homeFooter->IsOpened(0);
    });
  }

  std::unique_ptr<engine::World> world;
  Hand hand;
  /// Names that no layout had, of all runs that have ended.
  std::set<std::string> missingParts;

 protected:
  /// The phone's goes on when a game has ended.
  virtual std::unique_ptr<engine::ClockSource> MakeClock() { return std::make_unique<engine::VirtualClock>(f_clock); }
  virtual void OnLaunched() {}
  template <class F>
  void Await(std::string_view what, F done) {
    if (!StepUntil(done)) throw std::runtime_error(std::string(what) + " does not come");
  }

 private:
  static void CopySaves(const std::string& from, const std::string& to) {
    std::filesystem::remove_all(to);
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
  }

  engine::VirtualClock f_clock;
  const TemporaryFolder f_folder;
  const std::string f_rootBefore;
};

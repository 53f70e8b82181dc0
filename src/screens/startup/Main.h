#pragma once

#include "framework/Task.h"
#include "screens/home/Home.h"

#include <optional>
#include <span>

namespace engine {
class SceneObject;
}

namespace Orvane {

class Camera;
class SplashCanvas;
class SystemOKDialog;

/// The task above all others. It brings up what the whole game shares, and leads from one great part of it to the next: the
/// exit code of each chooses the one that follows. When it ends, the game starts anew.
class Main final : public Task {
 public:
  enum : int32_t {
    PHASE_BOOT = 0, PHASE_VERSION_CHECK = 1, PHASE_LOAD_DATA = 2, PHASE_LOCAL_SAVE_DATA = 3, PHASE_DATA_LOAD_WAIT = 4,
    PHASE_TITLE = 5, PHASE_HOME = 6, PHASE_MULTI = 7, PHASE_GAME = 8, PHASE_DATA_PREPARATION = 11, PHASE_INTIAL_SET_UP = 12,
    PHASE_GAME_RESTART_CONFIRM = 13, PHASE_TEST_RENDER_QUALITY = 14, PHASE_LOW_STORAGE = 15,
  };
  /// Megabytes that must be free.
  static constexpr float STORAGE_MIN = 50;

  // What all screens use, owned by this task. Data preparation loads the sounds anew after a download.
  static const std::span<const std::string_view> CommonPrefabNames, InternalSoundNames, CommonSoundNames, GeneralSoundNames;

  Main();

  /// There is no room left to play with: a word about it, and a new start.
  void OpenFreeSpaceWarningDialog() { SetPhase(PHASE_LOW_STORAGE); }
  /// Master data cannot be read: a new start that begins with a word about it. All that was downloaded is looked through then, and
  /// loaded again where it is damaged.
  void TellOfDamage();

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnSuspend() override;
  void OnResume() override;

 private:
  Camera* CreateCamera3D(std::string_view cameraName, int32_t depth);
  Camera* CreateCamera2D(std::string_view cameraName, int32_t depth, engine::SceneObject* cameraObject = nullptr);
  void CreateCamera();
  void CreateBaseSet();

  void Boot();
  void VersionCheck();
  void CheckAssetVersion();
  void LoadData();
  void LoadLocalSaveData();
  void DataLoadWait();
  void LowStorage();
  /// The great part that belongs to the phase: made in its first tick, and an exit code once it has ended.
  template <class Make>
  std::optional<int32_t> Play(Make make);
  void Title();
  void IniticalSetUp();
  void DataPreparation();
  /// Asks about a match that the last run has left.
  void ConfirmGameRestart();
  void Home();
  void ExitHomeFooter();
  /// Whether somebody is looked for who plays against the player, now that home has ended with that code.
  static bool IsEnemyChosen(int32_t homeExitCode);
  void EnemyChoice();
  void StartGame();
  void Game();
  /// Lets go of the first picture once it is over. False while it plays.
  bool EndSplash();

  /// The game's clock follows that of the device from the moment on that the backend has set it.
  void UpdateTime();
  void UpdateLoginTime(int32_t elapsedTime);

  engine::Own<Task> f_part;
  /// What home shows first when it comes the next time.
  Orvane::Home::Place f_homeOpenPlace{Orvane::Home::Scene::Diorama};
  engine::Ref<SystemOKDialog> f_systemOKDialog;
  engine::Ref<SplashCanvas> f_splashCanvas;
  /// The storage was found large enough at the start, so the master data can be loaded.
  bool f_firstStorageChecked = false;
  /// Until the first title: it follows the first picture, not a restart.
  bool f_appLaunchd = false;
};

}  // namespace Orvane

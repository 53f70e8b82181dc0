#pragma once

#include "framework/Task.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSpriteTypes.h"

namespace Orvane {

class MenuSprite;
class ScriptPlayer;
class Wipe;
namespace Network {
class ServerConnector;
}

/// Gives lessons, one at a time, and remembers which the player has had. While one is given over a screen, only the buttons
/// that its script allows can be pressed. `Home` leads a new player from one required lesson to the next.
class TutorialPlayer final : public Task {
 public:
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_PLAY, PHASE_NETWORK };

  /// In the place of the one that is given. Nothing happens without a script, nor for a lesson over screens that is known.
  void Play(const TUTORIAL::INFO* info);
  void Play(TUTORIAL::TYPE type) { Play(TUTORIAL::INFO_GET(type)); }
  void Play(int32_t ID) { Play(TUTORIAL::INFO_GET(ID)); }
  void Stop(bool enabledControl);
  /// Also while it loads, and while its end is saved.
  bool IsPlaying() const { return GetPhase() != PHASE_IDLE; }
  bool IsLoading() const;
  /// The lesson that is given, or was last.
  const TUTORIAL::INFO* GetInfo() const { return f_info; }

  static bool PlayedTutorial(TUTORIAL::TYPE type);
  /// `updateData`: it goes with the next save. `saveData`: lessons of high priority are saved at once.
  void ClearTutorial(TUTORIAL::TYPE type, bool saveData);
  /// For players who know the game: none of its lessons is given any more but those of matches.
  static void ClearAll();

  // What happens around a lesson
  void OnEventRecieved(TUTORIAL::EVENT eventType);
  void OnRecievedButtonStatus(const ButtonEventInfo& eventInfo, ButtonStatus buttonStatus);
  /// The backend knows of the end of a match.
  void OnGameEndConnect();
  /// Something of the match lies over its lesson.
  void OnGameDialogOpen();
  void OnGameDialogClose();

  // For scripts: a dark cover with a hole, and a frame with a button to skip what is said.
  void OpenBackSprite();
  void CloseBackSprite();
  void ShowBackSprite();
  void HideBackSprite();
  Wipe* backGround() const { return f_backGround; }
  void ShowLetterBox();
  void HideLetterBox();
  void OpenSkipButton();
  void CloseSkipButton();

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void Load();
  void UpdatePlay();
  void UpdateNetwork();
  void OnSaved();
  void UpdateSkipButton();
  void UpdateBackGround();
  void OnEventOfHome(TUTORIAL::EVENT eventType);
  void EndScript();
  void SkipMessage();
  void EnableControl();
  void DisableControl(bool invalidate);

  const TUTORIAL::INFO* f_info = nullptr;
  engine::Ref<ScriptPlayer> f_scriptPlayer;
  engine::Ref<Wipe> f_backGround;
  engine::Ref<MenuSprite> f_letterBox, f_skipButton;
  engine::Own<Network::ServerConnector> f_serverConnector;
  bool f_updateSkipButton = false;
  /// It fades out, and is hidden then.
  bool f_updateBackGround = false;
  bool f_hideOverMenuSprite = false;
};

}  // namespace Orvane

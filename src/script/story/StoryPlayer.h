#pragma once

#include "engine/Delegate.h"
#include "framework/Color.h"
#include "framework/Task.h"

#include <deque>

namespace Orvane {

class MenuSprite;
class ScriptPlayer;

/// Plays stories in a frame of their own: bars above and below, a button to skip them, and everything else stands still.
/// The screen that wants one keeps it in `Screens().storyPlayer` and ends it when it hears of the story's end.
class StoryPlayer final : public Task {
 public:
  using CallbackMethodLoaded = engine::Delegate<void()>;
  using CallbackMethodPlayEnded = engine::Delegate<void()>;
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_PLAY, PHASE_WAIT };

  /// Whoever hears that it has loaded says what to play.
  explicit StoryPlayer(CallbackMethodLoaded callbackMethodLoaded) : f_callbackMethodLoaded(std::move(callbackMethodLoaded)) {}
  /// One after the other. The button skips the one that plays.
  StoryPlayer(std::deque<int32_t> scriptIDQueue, CallbackMethodPlayEnded callbackMethodPlayEnded)
      : f_callbackMethodPlayEnded(std::move(callbackMethodPlayEnded)), f_queued(true), f_scriptIDQueue(std::move(scriptIDQueue)) {}

  /// Who waits for an end already goes on waiting.
  void Play(int32_t scriptID, CallbackMethodPlayEnded callbackMethodPlayEnded = {});
  void Stop();
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  bool IsPlaying() const { return GetPhase() == PHASE_PLAY; }
  int32_t GetID() const { return f_scriptID; }

  // A plane before the stage. Times are thirtieths of a second.
  void FadeIn(int32_t time) { Fade(1, 0, time); }
  void FadeOut(int32_t time) { Fade(0, 1, time); }
  void Blank(const Color& color);
  void BlankDelete();
  bool IsMovingPlaneSprite() const;

  /// After so many ticks; -1 for at once.
  void ShowLetterBox(int32_t delayTime = -1) { f_letterBox.ShowLater(delayTime); }
  void HideLetterBox() { f_letterBox.Hide(); }
  void ShowSkipButton(int32_t delayTime = -1) { f_skipButton.ShowLater(delayTime); }
  void HideSkipButton() { f_skipButton.Hide(); }

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  /// A part of the frame that may come a little later.
  struct FramePart {
    void ShowLater(int32_t delayTime);
    void Hide();
    void Update();

    engine::Ref<MenuSprite> sprite;
    int32_t waitCounter = -1;
  };

  void Load();
  void Build();
  void UpdatePlay();
  void UpdateWait();
  void ShowFrame();
  void HideFrame();
  void ResumeOthers();
  void PlayNext();
  void Fade(float from, float to, int32_t time);

  CallbackMethodLoaded f_callbackMethodLoaded;
  CallbackMethodPlayEnded f_callbackMethodPlayEnded;
  const bool f_queued = false;
  std::deque<int32_t> f_scriptIDQueue;
  int32_t f_scriptID = -1;
  engine::Ref<ScriptPlayer> f_scriptPlayer;
  engine::Ref<MenuSprite> f_plane;
  FramePart f_letterBox, f_skipButton;
  bool f_showSprites = false, f_othersPaused = false;
  int32_t f_saveShowBaseFlags = 0;
  uint32_t f_saveWipePauseMask = 0;
};

}  // namespace Orvane

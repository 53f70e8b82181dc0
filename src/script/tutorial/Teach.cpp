/*
 * Starts the lesson unless it has been played, or waits out a running one first, looking again by
 * a timer on the screen, and calls `ended` once none is playing.
 */
#include "script/tutorial/Teach.h"

#include "framework/WorkArea.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Menu.h"
#include "ui/Screens.h"

namespace Orvane {

void TUTORIAL::TEACH(Menu& screen, TYPE type, std::function<void()> ended) {
  TutorialPlayer* player = Screens().tutorialPlayer;
  if (player != nullptr && !player->IsPlaying() && !TutorialPlayer::PlayedTutorial(type)) player->Play(type);
  if (player == nullptr || !player->IsPlaying()) return ended();
  screen.EntryTimerEvent([&screen, type, ended = std::move(ended)] { TEACH(screen, type, ended); }, 1);
}

}  // namespace Orvane

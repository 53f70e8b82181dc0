/*
 * Plays stories inside a frame of bars and a skip button, with a blur, while other tasks are
 * paused. OnAwake puts the menus away and the first load phase fetches the frame; after that a
 * story goes through load, play and wait. Stop ends it, and PlayNext then takes the next number of
 * the queue or closes the frame and reports the end. OnDestroy gives back what was changed in the
 * menus, the wipe and the pausing.
 */
#include "script/story/StoryPlayer.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "script/ScriptPlayer.h"
#include "script/ScriptSprites.h"
#include "ui/BlurBase.h"
#include "ui/Menu.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

#include <utility>

namespace Orvane {

namespace {
constexpr std::string_view PLANE = "MenuPrefabs/Effects/effect_pinholemask_0";
/// Stories themselves, requests and system dialogs go on.
constexpr uint32_t NOT_PAUSED = Define::PAUSE_MASK_DIALOG | Define::PAUSE_MASK_STORY_TALK | Define::PAUSE_MASK_NETWORK;
constexpr int32_t BLUR_TIME = 5;
}  // namespace

// The frame

void StoryPlayer::FramePart::ShowLater(int32_t delayTime) {
  if (delayTime >= 0) waitCounter = delayTime;
  else if (sprite != nullptr) sprite->Show();
}

void StoryPlayer::FramePart::Hide() {
  waitCounter = -1;
  if (sprite != nullptr) sprite->Hide();
}

void StoryPlayer::FramePart::Update() {
  // A delay of 3 shows the sprite on the third Update; 0 and 1 both show it on the first.
  if (waitCounter < 0 || --waitCounter > 0) return;
  waitCounter = -1;
  sprite->Show();
}

void StoryPlayer::OnAwake() {
  SetName("StoryPlayer");
  SetPriority(DEFAULT_PRIORITY - 1);
  SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
  // Taken before HideBaseAll, as OnDestroy decides from these bits which bases to show again.
  f_saveShowBaseFlags = Work().baseShownFlags;
  // The bars as well: a title below the header would look out from under the frame.
  Menu::EvacuateOtherMenuSprite(this, true);
  Menu::HideBaseAll();
  SetPhase(PHASE_LOAD);
}

void StoryPlayer::OnDestroy() {
  ResumeOthers();
  // The mask is saved right after Build, so without a plane there is nothing to put back.
  if (Wipe* wipe = Work().wipe; wipe != nullptr && f_plane != nullptr) wipe->SetPauseMask(f_saveWipePauseMask);
  Menu::RevertOtherMenuSprite(this, true);
  Menu::HideBaseAll();
  // Bit n stands for menu type n: flags of 5 bring back types 0 and 2, if they are still wanted.
  for (int32_t type = 0; type < +Menu::MenuType::Num; ++type)
    if ((f_saveShowBaseFlags & 1 << type) != 0 && Menu::IsBaseWanted(Menu::MenuType(type))) Menu::ShowBase(Menu::MenuType(type));
}

void StoryPlayer::Build() {
  f_plane = ScriptSprites::Add(*this, PLANE, "PlaneSprite", Define::DRAW_PRIORITY_SCRIPT_PLANE_SPRITE);
  f_plane->SetSize(display()->GetScreenSize());
  f_plane->SetPinHoleSize(0);
  BlankDelete();
  f_letterBox.sprite = ScriptSprites::AddLetterBox(*this, "LetterBox");
  f_skipButton.sprite = ScriptSprites::AddSkipButton(*this, "ButtonSkip");
}

void StoryPlayer::ShowFrame() {
  if (BlurBase* blur = Work().blurBase) blur->Show(BLUR_TIME);
  PauseOthers(NOT_PAUSED, true);
  f_othersPaused = true;
  ShowLetterBox();
  ShowSkipButton();
  f_skipButton.sprite->EnableButton();
  f_skipButton.sprite->PlayAnimation("open");
}

void StoryPlayer::HideFrame() {
  HideLetterBox();
  HideSkipButton();
  if (BlurBase* blur = Work().blurBase) blur->Hide();
}

void StoryPlayer::ResumeOthers() {
  // The flag pairs a pause with one resume, though both PlayNext and OnDestroy come here.
  if (std::exchange(f_othersPaused, false)) PauseOthers(NOT_PAUSED, false);
}

// The plane

void StoryPlayer::Fade(float from, float to, int32_t time) {
  if (f_plane == nullptr) return;
  f_plane->Show();
  f_plane->SetAlpha(from);
  f_plane->MoveAlpha(to, {.time = time, .mode = Interpolation::Mode::Sub});
}

void StoryPlayer::Blank(const Color& color) {
  if (f_plane == nullptr) return;
  // The colour stays for later fades until BlankDelete makes the plane black again.
  f_plane->SetColor(color);
  f_plane->SetAlpha(1);
  f_plane->Show();
}

void StoryPlayer::BlankDelete() {
  if (f_plane == nullptr) return;
  f_plane->SetAlpha(0);
  f_plane->SetColor(Color::black());
  f_plane->Hide();
}

bool StoryPlayer::IsMovingPlaneSprite() const { return f_plane != nullptr && f_plane->IsAlphaMoving(); }

// Playing

void StoryPlayer::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: Load(); break;
    case PHASE_PLAY: UpdatePlay(); break;
    case PHASE_WAIT: UpdateWait(); break;
    default: break;
  }
}

void StoryPlayer::Load() {
  // The plane exists once the frame is built; from then on this phase waits for a story's script
  // instead.
  if (f_plane != nullptr) {
    if (!f_scriptPlayer->IsLoading()) SetPhase(PHASE_PLAY);
    return;
  }
  if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab({PLANE, ScriptSprites::LETTER_BOX, ScriptSprites::SKIP}, this);
  if (resourceLoader()->IsLoading(this)) return;
  Build();
  if (Wipe* wipe = Work().wipe) {
    f_saveWipePauseMask = wipe->GetPauseMask();
    wipe->SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
  }
  // Idle comes first, because PlayNext and the callback may start a story, which sets the phase
  // again.
  SetPhase(PHASE_IDLE);
  if (f_queued) PlayNext();
  std::exchange(f_callbackMethodLoaded, {})();
}

void StoryPlayer::Play(int32_t scriptID, CallbackMethodPlayEnded callbackMethodPlayEnded) {
  Stop();
  // Stop leaves the callback in place, since only PlayNext uses it up, so replacing a running
  // story does not report an end.
  if (!f_callbackMethodPlayEnded) f_callbackMethodPlayEnded = std::move(callbackMethodPlayEnded);
  f_scriptID = scriptID;
  f_scriptPlayer = AddTask(MakeTask<ScriptPlayer>(scriptID));
  f_scriptPlayer->SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
  SetPhase(PHASE_LOAD, true);
}

void StoryPlayer::Stop() {
  ScriptPlayer* player = std::exchange(f_scriptPlayer, nullptr);
  if (player == nullptr) return SetPhase(PHASE_IDLE);
  player->Exit();
  f_letterBox.waitCounter = f_skipButton.waitCounter = -1;
  // In a queue the frame stays up between stories; PlayNext hides it after the last.
  if (!f_queued) HideFrame();
  SetPhase(PHASE_WAIT);
}

void StoryPlayer::UpdatePlay() {
  if (GetPhaseTime() == 0) {
    Menu::ShowBase(Menu::MenuType::FrontSubScreen);
    // The first story brings the whole frame, with blur and pause. Later ones of a queue only ask
    // for the bars and the button again.
    if (!std::exchange(f_showSprites, true)) return ShowFrame();
    if (!f_queued) return;
    ShowLetterBox();
    ShowSkipButton();
    return;
  }
  if (f_scriptPlayer == nullptr || !f_scriptPlayer->IsPlaying()) return Stop();
  if (f_skipButton.sprite->IsShown() && f_skipButton.sprite->IsButtonDecided()) return Stop();
  f_letterBox.Update();
  f_skipButton.Update();
}

void StoryPlayer::UpdateWait() {
  if (const BlurBase* blur = Work().blurBase; blur != nullptr && blur->IsBusy()) return;
  PlayNext();
}

void StoryPlayer::PlayNext() {
  if (!f_scriptIDQueue.empty()) {
    const int32_t scriptID = f_scriptIDQueue.front();
    f_scriptIDQueue.pop_front();
    return Play(scriptID);
  }
  HideFrame();
  ResumeOthers();
  SetPhase(PHASE_IDLE);
  // Emptied before the call, so that a Play from inside it can set a callback of its own; Play
  // keeps one that is already there.
  std::exchange(f_callbackMethodPlayEnded, {})();
}

}  // namespace Orvane

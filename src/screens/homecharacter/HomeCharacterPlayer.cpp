/*
 * Plays one line of a character as a chain of phases: load, puppet in, script, puppet out, exit.
 * The player adds the puppet, the script player and, if wanted, the balloon as tasks, and asks
 * them on its updates whether they are done. The balloon is worked through the player's own
 * methods, which do nothing when there is none. A skip button, present only where lines are
 * chosen, cuts from the script straight to the exit.
 */
#include "screens/homecharacter/HomeCharacterPlayer.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Home.h"
#include "player/LocalSaveData.h"
#include "script/ScriptPlayer.h"
#include "script/ScriptSprites.h"
#include "script/story/Puppet.h"

namespace Orvane {

namespace {
constexpr std::string_view BALLOON = "MenuPrefabs/Effects/effect_kizuna_balloon_talk_normal";
// The player listens to VOICE_CHANNEL to learn whether the line is still being spoken. A voice on
// another channel would be neither waited for nor stopped.
constexpr int32_t PRIORITY_PUPPET = 500, PRIORITY_BALLOON = 1020, VOICE_CHANNEL = 15;
/// Before the page on which somebody tries his lines.
constexpr Menu::MenuType BASE = Menu::MenuType::Dialog;
}  // namespace

// The balloon

HomeCharacterBalloonWindow::HomeCharacterBalloonWindow(engine::SceneObject* hookObject, int32_t renderLayer, Define::SE talkSound)
    : SpeechBalloon("text_talk"), f_hookObject(hookObject), f_renderLayer(renderLayer), f_talkSound(talkSound) {}

void HomeCharacterBalloonWindow::OnAwake() {
  SpeechBalloon::OnAwake();
  SetName("HomeCharacterBalloonWindow");
}

void HomeCharacterBalloonWindow::OnLoad() { resourceLoader()->LoadRsPrefab(BALLOON, this); }

void HomeCharacterBalloonWindow::OnMenuSpriteSet() {
  f_sprite = SetData(BALLOON);
  f_sprite->SetName("HomeCharacterBalloon");
  if (f_hookObject != nullptr) f_sprite->Hook(f_hookObject);
  f_sprite->SetRenderLayer(f_renderLayer);
  f_sprite->SetDrawPriority(PRIORITY_BALLOON);
  // Starts empty and hidden. OnOpen shows it and OnClosed brings it back to this state, so the
  // next opening does not begin with the words of the last line.
  ClearText();
  f_sprite->Hide();
}

// Text may be played without opening the balloon first. One that was opened beforehand, or is
// still opening, is not opened a second time.
void HomeCharacterBalloonWindow::Begin() {
  SpeechBalloon::Begin();
  if (!IsOpened() && !IsOpening()) Open();
}

void HomeCharacterBalloonWindow::OnOpen(int32_t groupNo) {
  SpeechBalloon::OnOpen(groupNo);
  f_sprite->Show();
}

void HomeCharacterBalloonWindow::OnClosed(int32_t groupNo) {
  SpeechBalloon::OnClosed(groupNo);
  ClearText();
  f_sprite->Hide();
}

// The talk

HomeCharacterPlayer::HomeCharacterPlayer(const HomeCharacterVoiceInfo& homeCharacterVoiceInfo, SceneType sceneType,
                                         engine::SceneObject* hookObjectPuppet, engine::SceneObject* hookObjectBalloonWindow)
    : f_homeCharacterVoiceInfo(homeCharacterVoiceInfo), f_sceneType(sceneType), f_hookObjectPuppet(hookObjectPuppet),
      f_hookObjectBalloonWindow(hookObjectBalloonWindow) {}

void HomeCharacterPlayer::OnAwake() {
  SetName("HomeCharacterPlayer");
  // At home behind the signs and buttons among which it comes up: they stay at hand.
  const int32_t layer = f_sceneType == SceneType::Home ? Define::RENDER_LAYER_UI : Define::RENDER_LAYER_SCRIPT;
  f_puppet = AddTask(MakeTask<Puppet>(f_homeCharacterVoiceInfo.homeCharacterInfo->puppetID, layer, PRIORITY_PUPPET, true));
  // Waits one screen height down: with a height of 1000 it stands at y = -1000 until its phase
  // calls it in.
  f_puppet->SetPosition({0, -Display::GetInstance()->GetScreenSize().y, 0});
  // A negative number means that the line asks for no face of its own.
  if (f_homeCharacterVoiceInfo.scriptFaceNumber >= 0) f_puppet->SetFace(f_homeCharacterVoiceInfo.scriptFaceNumber, false);
  if (f_hookObjectPuppet != nullptr) f_puppet->Hook(f_hookObjectPuppet, true);
  // A puppet without info cannot be asked for its sound, so MessageBoy stands in.
  const Define::SE sound = f_puppet->GetInfo() != nullptr ? Puppet::GetTalkSound(*f_puppet->GetInfo()) : Define::SE::MessageBoy;
  // With balloons switched off f_balloonWindow stays null, and each use of it below has to test
  // for that.
  if (Work().localSaveData->homeCharacter.balloonEnabled)
    f_balloonWindow = AddTask(MakeTask<HomeCharacterBalloonWindow>(f_hookObjectBalloonWindow, layer, sound));
  // The base shown here is hidden again in Exit under the same condition; keep the two in step.
  if (f_sceneType == SceneType::CharacterSetting) {
    resourceLoader()->LoadRsPrefab({ScriptSprites::LETTER_BOX, ScriptSprites::SKIP}, this);
    Menu::ShowBase(BASE);
  }
  SOUND::VOICE_CHARACTER_HOME_GROUP_SET(f_homeCharacterVoiceInfo.homeCharacterID);
  SetPhase(PHASE_LOAD);
}

// A phase gives its order in the tick with time 0 and waits for the result from then on. Asked in
// that first tick, the puppet could still be idle from before, and its move would be passed over.
void HomeCharacterPlayer::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: return Load();
    case PHASE_PUPPET_IN:
      if (GetPhaseTime() == 0) f_puppet->In();
      else if (f_puppet->IsIdle()) SetPhase(PHASE_SCRIPT_PLAY);
      return;
    case PHASE_SCRIPT_PLAY: return PlayScript();
    case PHASE_PUPPET_OUT:
      if (GetPhaseTime() == 0) f_puppet->Out();
      else if (f_puppet->IsIdle()) Exit();
      return;
    default: return;
  }
}

void HomeCharacterPlayer::Load() {
  // The sprites below are made from prefabs requested in OnAwake, so nothing is added until the
  // player, the puppet and the balloon, if there is one, have loaded.
  if (resourceLoader()->IsLoading(this) || f_puppet->IsLoading() || (f_balloonWindow != nullptr && f_balloonWindow->IsLoading()))
    return;
  if (f_sceneType == SceneType::CharacterSetting) {
    ScriptSprites::AddLetterBox(*this, "HomeCharacterPlayerLetterBox")->Show();
    f_skipButton = ScriptSprites::AddSkipButton(*this, "HomeCharacterPlayerSkipButton");
    f_skipButton->Show();
    f_skipButton->PlayAnimation("open");
  }
  SetPhase(PHASE_PUPPET_IN);
}

// The first tick starts the script and hands it the puppet. After that the line is over only when
// the script has ended and the voice is silent too: a script of 60 ticks with a voice of 90 lasts
// 90.
void HomeCharacterPlayer::PlayScript() {
  if (GetPhaseTime() == 0) {
    f_scriptPlayer = AddTask(MakeTask<ScriptPlayer>(f_homeCharacterVoiceInfo.scriptID));
    f_scriptPlayer->puppets.Add(f_puppet, -1);
  } else if (f_skipButton != nullptr && f_skipButton->IsButtonDecided()) {
    // Skipping leaves out PHASE_PUPPET_OUT; Exit stops the voice.
    Exit();
  } else if (!f_scriptPlayer->IsPlaying() && !SOUND::VOICE().IS_PLAYING(VOICE_CHANNEL)) {
    f_scriptPlayer->Exit();
    CloseBalloonWindow();
    SetPhase(PHASE_PUPPET_OUT);
  }
}

// May be called again, by the skip button, at the end of the line or by a screen that starts
// another one. The first test keeps HideBase from running twice for one ShowBase. The voice is
// stopped only if a script was started here, since until then the channel may be sounding for
// somebody else.
void HomeCharacterPlayer::Exit() {
  if (IsExited()) return;
  if (f_scriptPlayer != nullptr && SOUND::VOICE().IS_PLAYING(VOICE_CHANNEL)) SOUND::VOICE().STOP(VOICE_CHANNEL, 0);
  if (f_sceneType == SceneType::CharacterSetting) Menu::HideBase(BASE);
  Task::Exit();
}

// For its script

int32_t HomeCharacterPlayer::GetVoiceID() const { return f_homeCharacterVoiceInfo.cueID; }

void HomeCharacterPlayer::OpenBalloonWindow() {
  if (f_balloonWindow != nullptr) f_balloonWindow->Open();
}

void HomeCharacterPlayer::CloseBalloonWindow() {
  if (f_balloonWindow != nullptr && f_balloonWindow->IsOpened()) f_balloonWindow->Stop();
}

void HomeCharacterPlayer::PlayBalloonWindow(std::string_view text) {
  if (f_balloonWindow != nullptr) f_balloonWindow->Play(text.empty() ? std::string_view(f_homeCharacterVoiceInfo.message) : text);
}

// Without a balloon the answer is no, so whoever waits for it is not held up. An open balloon
// still counts as moving while letters are to come.
bool HomeCharacterPlayer::IsAnimatingBalloon() const {
  return f_balloonWindow != nullptr &&
         (f_balloonWindow->IsOpening() || f_balloonWindow->IsClosing() || !f_balloonWindow->OutputtedMessage());
}

}  // namespace Orvane

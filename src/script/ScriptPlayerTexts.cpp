/*
 * Shows what a script says, page by page, and lets the player skip it. PlayText shows the first
 * page and makes the script wait; taps then reach UpdateWindow, which turns the pages and resumes
 * the script behind the last one. SkipMessage ends such a wait early. AreWindowsReady keeps
 * commands back while windows load or move.
 */
#include "masterdata/Home.h"
#include "script/ScriptPlayer.h"
#include "script/story/BalloonWindow.h"
#include "script/story/Puppet.h"
#include "script/story/SubBalloonWindow.h"
#include "script/tutorial/TutorialArrow.h"
#include "script/tutorial/TutorialBalloonWindow.h"
#include "script/tutorial/TutorialFinger.h"
#include "script/tutorial/TutorialWindow.h"
#include "ui/InformationBar.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr float INFORMATION_POSITION = 30;
constexpr int32_t INFORMATION_DRAW_PRIORITY = 30;
}  // namespace

bool ScriptPlayer::AreWindowsReady() {
  const auto isLoading = [](const engine::Ref<Menu>& menu) { return menu != nullptr && menu->IsLoading(); };
  if (std::ranges::any_of(f_menus, isLoading) || finger->IsLoading() || tutorialWindow->IsLoading()) return false;
  // Done once, and only when the loading asked about above is over.
  if (!std::exchange(f_informationPlaced, true)) {
    informationBar->SetPositionByRatio(INFORMATION_POSITION, AttachMode::Bottom);
    informationBar->SetDrawPriority(INFORMATION_DRAW_PRIORITY);
  }
  // What is said first may begin while its balloon opens.
  return !tutorialWindow->IsAnimating() && !tutorialBalloonWindow->IsAnimated() && !imageBalloonWindow->IsAnimated() &&
         (!messageWindow->IsAnimated() || messageWindow->IsOpening());
}

// Pages

void ScriptPlayer::PlayText(PageWindow* window, int32_t textID) {
  f_window = window;
  f_textID = textID;
  f_page = 1;
  f_touched = false;
  ShowPage(FindPage(f_textID, f_page));
  WaitForPlayer();
}

void ScriptPlayer::UpdateWindow() {
  PageWindow* window = f_window;
  if (window == nullptr || !window->IsOpened() || !window->OutputtedMessage()) return;
  window->CloseFeedPageIcon();
  // With three pages f_page goes from 1 to 3; the next tap looks for page 4, finds none and lets
  // the script go on.
  if (const ScriptTexts::Page* page = FindPage(f_textID, ++f_page)) return ShowPage(page);
  f_touched = true;
  Resume();
}

void ScriptPlayer::ShowPage(const ScriptTexts::Page* page) {
  static const ScriptTexts::Page NOTHING;
  // A missing page is played as an empty one, so the window still gets a text and PlayText still
  // waits.
  if (page == nullptr) page = &NOTHING;
  if (f_window == messageWindow) ShowSpeaker(*page);
  if (f_window == imageBalloonWindow) imageBalloonWindow->SetTexture(page->textureName);
  f_window->Play(page->text);
}

void ScriptPlayer::ShowSpeaker(const ScriptTexts::Page& page) {
  if (puppets.GetPuppets().empty()) return;
  // The first speaker gives the text its voice and its place.
  const bool first = f_page == 1;
  Puppet* speaker = puppets.FindCharacter(page.characterID);
  const PuppetInfo* info = speaker != nullptr ? speaker->GetInfo() : nullptr;
  messageWindow->SetCharacterName(info != nullptr ? info->name : std::string());
  if (first) {
    messageWindow->SetTalkSound(info != nullptr ? Puppet::GetTalkSound(*info) : Define::SE::MessageBoy);
    messageWindow->SetPositionTail(speaker != nullptr ? speaker->GetPositionGrid() : 0);
  }
  if (speaker == nullptr) {
    // Without a puppet for the first page, whoever spoke before stands still; a later page leaves
    // him as he is.
    if (first) StopTalk();
    return;
  }
  puppets.PutInFront(speaker);
  if (f_talkPuppet != nullptr && f_talkPuppet != speaker) f_talkPuppet->PlayMotion(Define::PuppetMotions::Stop);
  if (first) f_talkPuppet = speaker;
  speaker->PlayMotion(page.motion);
}

void ScriptPlayer::StopTalk() {
  if (Puppet* speaker = std::exchange(f_talkPuppet, nullptr)) speaker->PlayMotion(Define::PuppetMotions::Stop);
}

// The skip button

void ScriptPlayer::SkipMessage(bool inMatch) {
  if (!IsWaiting()) return;
  Script& script = slot().script;
  if (tutorialBalloonWindow->IsOpened()) {
    // The cursor has to move before Resume, so that the next command is read from behind the
    // lesson.
    PassOverLesson();
    if (inMatch) tutorialBalloonWindow->InitVariable();
    if (script.IsClosedBaloonWindow()) tutorialBalloonWindow->Stop();
    return Resume();
  }
  // Beyond a lesson's balloon nothing is skipped in a match. Without enabledSkip there must be a
  // text not yet read to its end: PlayText clears f_touched, and the last page sets it.
  if (inMatch || (!enabledSkip && f_touched)) return;
  if (enabledSkip) script.SkipCommand();
  else script.SkipStickPuppetCommand();
  for (Puppet* puppet : puppets.GetPuppets())
    if (puppet->IsIn()) puppet->Out();
  if (messageWindow->IsShown()) messageWindow->Stop();
  f_touched = true;
  Resume();
}

}  // namespace Orvane

/*
 * Types a page into a speech balloon, letter by letter. Play stores the message and calls Begin,
 * which by default sets f_updateMessage; from then on OnUpdate drives UpdateText until the page is
 * complete. f_timer leads through measuring, emptying and typing, and ResetTyping puts everything
 * back for the next page.
 */
#include "script/PageWindow.h"

#include "assets/SoundPlayers.h"
#include "engine/Text.h"
#include "framework/Input.h"

namespace Orvane {

namespace {
constexpr engine::Vector3 OUT_OF_SIGHT{5000, 5000, 5000};
const std::string OPEN_ANIMATIONS[]{"open", "wait"}, CLOSE_ANIMATIONS[]{"close", "idle"};
}  // namespace

SpeechBalloon::SpeechBalloon(std::string_view textPart) : f_textPart(textPart), f_touchPanel(input()->touchPanel()) {}

void SpeechBalloon::Play(std::string_view message) {
  SetMessage(message);
  Begin();
}

void SpeechBalloon::Stop() {
  ResetTyping();
  Close();
}

void SpeechBalloon::InitVariable() {
  MessageWindow::InitVariable();
  ResetTyping();
}

void SpeechBalloon::ResetTyping() {
  f_timer = f_counter = 0;
  f_count = 0;
  f_updateMessage = false;
}

void SpeechBalloon::ClearText(std::string_view text) {
  if (MenuSprite* balloon = GetBalloon()) balloon->SetText(text, f_textPart);
}

// The sign that there is more

void SpeechBalloon::SetFeedPageIcon(MenuSprite& icon) {
  f_feedPageIcon = &icon;
  icon.SetDrawPriority(Define::DRAW_PRIORITY_SCRIPT_PAGE_FEED_ICON);
  icon.Hide();
}

void SpeechBalloon::OpenFeedPageIcon() {
  if (f_feedPageIcon != nullptr) f_feedPageIcon->PlayAnimation(OPEN_ANIMATIONS);
}

void SpeechBalloon::CloseFeedPageIcon() {
  if (f_feedPageIcon != nullptr) f_feedPageIcon->PlayAnimation(CLOSE_ANIMATIONS);
}

// Typing

void SpeechBalloon::OnUpdate() {
  PageWindow::OnUpdate();
  MenuSprite* balloon = GetBalloon();
  if (f_updateMessage && balloon != nullptr && CanUpdate()) UpdateText(*balloon);
}

void SpeechBalloon::UpdateText(MenuSprite& balloon) {
  // The balloon takes the size of the whole page before the first letter is seen.
  if (f_timer == 0) {
    balloon.SetText(f_message, f_textPart);
    balloon.EnableTextAreaAutoFitting(f_textPart);
    balloon.SetPositionOffset(OUT_OF_SIGHT, f_textPart);
  } else if (f_timer == 2) {
    // Fitting ends before the text is emptied, so that the balloon keeps the size of the full
    // page. The text has stood out of sight since tick 0.
    balloon.DisableTextAreaAutoFitting(f_textPart);
    balloon.SetText({}, f_textPart);
    balloon.SetPositionOffset({}, f_textPart);
  } else if (f_timer > 2) {
    if (!CanType()) return;
    if (OutPuttedMessage()) {
      balloon.SetText(f_message, f_textPart);
      if (f_feedPageIcon != nullptr) f_feedPageIcon->Show();
      OpenFeedPageIcon();
      // Clears f_updateMessage, by which OutputtedMessage starts to report a finished page. The
      // return skips the increment below, so the next page starts at tick 0 and is measured again.
      ResetTyping();
      return;
    }
    UpdateOutputMessage();
    balloon.SetText(GetOutputMessage(), f_textPart);
    UpdateTouchStatus();
    // Sounds on the first, third and fifth typing tick, and so on.
    if (f_counter++ % 2 == 0) SOUND::SE().PLAY(GetTalkSound());
  }
  ++f_timer;
}

void SpeechBalloon::UpdateTouchStatus() {
  // Moves the count to the end of the text, so that the page can finish without typing the rest.
  if (f_touchPanel != nullptr && f_touchPanel->IsTapped()) f_count = static_cast<float>(engine::CountUnits(f_message));
}

}  // namespace Orvane

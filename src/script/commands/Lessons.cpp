// What a lesson shows and points at.
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "script/MatchTerms.h"
#include "script/ScriptPlayer.h"
#include "script/story/StoryPlayer.h"
#include "script/story/SubBalloonWindow.h"
#include "script/tutorial/TutorialArrow.h"
#include "script/tutorial/TutorialBalloonWindow.h"
#include "script/tutorial/TutorialFinger.h"
#include "script/tutorial/TutorialWindow.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

// Given to both the letter box and the skip button when they come back after an image balloon, so
// that the two return together.
constexpr int32_t WAIT_TIME_LETTER_BOX = 15;
// Enabling and disabling have to use the same mask, or a script could lock controls that it does
// not unlock again.
constexpr uint32_t CONTROL_MASK = 1;

// Takes two arguments in a row, starting at the index, and leaves depth at 0. With index 8 it
// reads arguments 8 and 9.
engine::Vector3 PositionAt(Arguments arguments, int32_t index) {
  return {static_cast<float>(arguments[index]), static_cast<float>(arguments[index + 1]), 0};
}

// Turns about the z axis alone, which is a turn within the plane of the screen.
engine::Vector3 TurnAt(Arguments arguments, int32_t index) { return {0, 0, static_cast<float>(arguments[index])}; }

/// The finger follows a member of a side.
void FollowMedal(ScriptPlayer& player, Arguments arguments) {
  // Argument 0 is the member and argument 1 the side. If nobody is found, the finger keeps
  // whatever it followed before, and the command that called this still plays its gesture.
  if (Character* character = MatchTerms::FindCharacter(MatchTerms::ToTeam(arguments[1]), arguments[0]))
    player.finger->SetCharacter(character);
}

// The view points into the page and holds no copy of its own. An unknown text gives an empty view,
// so FINGER_MESSAGE_SET then clears the words and does not keep the old ones.
std::string_view TextOf(ScriptPlayer& player, int32_t textID) {
  const ScriptTexts::Page* page = player.FindPage(textID, 1);
  return page != nullptr ? std::string_view(page->text) : std::string_view();
}

// Speaker and picture come from the first page of the text. An unknown text leaves both as they
// were.
void ShowSpeakerOfImage(ScriptPlayer& player, int32_t textID) {
  const ScriptTexts::Page* page = player.FindPage(textID, 1);
  if (page == nullptr) return;
  player.imageBalloonWindow->SetCharacter(page->characterID);
  player.imageBalloonWindow->SetTexture(page->textureName);
}

constexpr ScriptAction ACTIONS[] = {
    // Counts for the kick-off, so it comes before anybody is on the pitch.
    {GAME_TURN_FITST_SET,
     [](ScriptPlayer& player, Arguments arguments) {
       // A match that is not there yet is passed over, but the touch is settled in either case.
       if (Game* game = Playing().game) game->ForceFirstTeam(MatchTerms::ToTeam(arguments[0]));
       player.touch.Settle();
     }},

    // All that can be pressed, on any screen
    {GAME_BUTTON_CONTROL_ENABLE, [](ScriptPlayer&, Arguments) { Graphic::GetInstance()->EnableControl(CONTROL_MASK); }},
    {GAME_BUTTON_CONTROL_DISABLE, [](ScriptPlayer&, Arguments) { Graphic::GetInstance()->DisableControl(CONTROL_MASK, true); }},

    {TUTORIAL_MESSAGE_OPEN,
     [](ScriptPlayer& player, Arguments arguments) { player.tutorialWindow->Open(TutorialWindow::WindowType(arguments[0])); }},
    {TUTORIAL_MESSAGE_PLAY, [](ScriptPlayer& player, Arguments arguments) { player.PlayText(player.tutorialWindow, arguments[0]); }},
    {TUTORIAL_MESSAGE_CLOSE, [](ScriptPlayer& player, Arguments) { player.tutorialWindow->Close(); }},

    {TUTORIAL_ARROW_CREATE, [](ScriptPlayer& player, Arguments) { player.arrow->Open(); }},
    {TUTORIAL_ARROW_DELETE, [](ScriptPlayer& player, Arguments) { player.arrow->Close(); }},
    {TUTORIAL_ARROW_POSITION_SET, [](ScriptPlayer& player, Arguments arguments) { player.arrow->SetPosition(PositionAt(arguments, 0)); }},
    {TUTORIAL_ARROW_ROTATION_SET, [](ScriptPlayer& player, Arguments arguments) { player.arrow->SetRotation(TurnAt(arguments, 0)); }},

    {FINGER_DELETE, [](ScriptPlayer& player, Arguments) { player.finger->Hide(true); }},
    {FINGER_POSITION_SET, [](ScriptPlayer& player, Arguments arguments) { player.finger->SetPosition(PositionAt(arguments, 0)); }},
    {FINGER_ROTATION_SET, [](ScriptPlayer& player, Arguments arguments) { player.finger->SetRotation(TurnAt(arguments, 0)); }},
    {FINGER_MESSAGE_SET, [](ScriptPlayer& player, Arguments arguments) { player.finger->SetText(TextOf(player, arguments[0])); }},
    {FINGER_TAP,
     [](ScriptPlayer& player, Arguments arguments) {
       // The place is set before the tap starts, so that the gesture does not begin where the
       // finger last was. Arguments 0 and 1 are the place, 2 and 3 the switches of the tap. The
       // last switch is fixed to false here, while FINGER_MEDAL_TAP takes it from the script.
       player.finger->SetPosition(PositionAt(arguments, 0));
       player.finger->PlayTap(arguments.IsTrue(2), arguments.IsTrue(3), false);
     }},
    {FINGER_MOVE,
     [](ScriptPlayer& player, Arguments arguments) { player.finger->PlayPull(PositionAt(arguments, 0), arguments.IsTrue(2), false, false); }},
    {FINGER_MOVE_CHECK, [](ScriptPlayer& player, Arguments arguments) { arguments.Set(0, !player.finger->IsPlaying()); }},
    {FINGER_MEDAL_TAP,
     [](ScriptPlayer& player, Arguments arguments) {
       // Arguments 0 and 1 name the medal here and not a place, so the finger has to be tied to
       // the character before the tap is played.
       FollowMedal(player, arguments);
       player.finger->PlayTap(arguments.IsTrue(2), arguments.IsTrue(3), arguments.IsTrue(4));
     }},
    {FINGER_MEDAL_PULL,
     [](ScriptPlayer& player, Arguments arguments) {
       // The layout is member, side, two coordinates, then three switches. FollowMedal reads the
       // first two, PlayPull the rest.
       FollowMedal(player, arguments);
       player.finger->PlayPull(PositionAt(arguments, 2), arguments.IsTrue(4), arguments.IsTrue(5), arguments.IsTrue(6));
     }},
    {FINGER_MEDAL_PULL_AND_SWING,
     [](ScriptPlayer& player, Arguments arguments) {
       // Arguments 8 and 9 mean something only if switch 7 is on, so they are not read otherwise.
       // The position is handed over before the gesture starts, because PlayPullAndSwing receives
       // the same switch and is to find it already set.
       if (arguments.IsTrue(7)) player.finger->SetAllTouchModePosition(PositionAt(arguments, 8));
       FollowMedal(player, arguments);
       // Arguments 2 and 3 are the place and 4 is a plain number passed on as a float. Arguments 5
       // to 7 are switches.
       player.finger->PlayPullAndSwing(PositionAt(arguments, 2), static_cast<float>(arguments[4]), arguments.IsTrue(5), arguments.IsTrue(6),
                                       arguments.IsTrue(7));
     }},

    // An empty balloon would only flash up.
    {TUTORIAL_BALLOON_OPEN,
     [](ScriptPlayer& player, Arguments) { ScriptPlayer::IsLessonUnread() ? player.PassOverLesson() : player.tutorialBalloonWindow->Open(); }},
    {TUTORIAL_BALLOON_CLOSE, [](ScriptPlayer& player, Arguments) { player.tutorialBalloonWindow->Close(); }},
    {TUTORIAL_BALLOON_PLAY, [](ScriptPlayer& player, Arguments arguments) { player.PlayText(player.tutorialBalloonWindow, arguments[0]); }},
    {TUTORIAL_BALLOON_CHARACTER_SET,
     [](ScriptPlayer& player, Arguments arguments) { player.tutorialBalloonWindow->SetCharacterIcon(TutorialBalloonWindow::Character(arguments[0])); }},
    {TUTORIAL_BALLOON_POSITION_SET,
     [](ScriptPlayer& player, Arguments arguments) { player.tutorialBalloonWindow->SetPosition(TutorialBalloonWindow::PositionType(arguments[0])); }},

    {MENU_IMAGE_BALLOON_OPEN,
     [](ScriptPlayer& player, Arguments arguments) {
       // Letter box and skip button make room for the image balloon. Outside of a story there is
       // nothing to hide, and the balloon is prepared all the same.
       if (StoryPlayer* story = Screens().storyPlayer) {
         story->HideLetterBox();
         story->HideSkipButton();
       }
       // Only the speaker and the picture are set at this point. The text follows with
       // MENU_IMAGE_BALLOON_PLAY.
       ShowSpeakerOfImage(player, arguments[0]);
     }},
    {MENU_IMAGE_BALLOON_CLOSE,
     [](ScriptPlayer& player, Arguments) {
       // The counterpart of the opening: what was hidden there is shown again here. A script that
       // opens an image balloon and never closes it leaves the story without its letter box and
       // skip button.
       if (StoryPlayer* story = Screens().storyPlayer) {
         story->ShowLetterBox(WAIT_TIME_LETTER_BOX);
         story->ShowSkipButton(WAIT_TIME_LETTER_BOX);
       }
       // Stands outside the test for a story, so the balloon closes on other screens too.
       player.imageBalloonWindow->Close();
     }},
    {MENU_IMAGE_BALLOON_PLAY,
     [](ScriptPlayer& player, Arguments arguments) {
       // Done anew for each text, as the next one may have another speaker or picture. It comes
       // before PlayText so that the words do not appear beside the previous speaker.
       ShowSpeakerOfImage(player, arguments[0]);
       player.PlayText(player.imageBalloonWindow, arguments[0]);
     }},
    {MENU_IMAGE_BALLOON_TITLE_SET,
     [](ScriptPlayer& player, Arguments arguments) { player.imageBalloonWindow->SetTitle(TextOf(player, arguments[0])); }},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Lessons() { return ACTIONS; }

}  // namespace Orvane

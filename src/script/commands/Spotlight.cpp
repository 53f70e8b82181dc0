// The cover behind a lesson, with a hole over what it is about, and the frame around it.
#include "framework/WorkArea.h"
#include "script/ScriptPlayer.h"
#include "script/tutorial/TutorialPlayer.h"
#include "screens/home/HomeFooter.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

namespace Orvane {

namespace {

using enum ScriptCommand;
using Arguments = const ScriptArguments&;

/// A round hole, or a square one when it has a height.
struct Hole {
  float width, height = 0;
};
// Picked by the script's argument 2, from 0 to 19. Round holes are given as small fractions,
// square ones in far larger numbers, so the two kinds can't be mixed. Entry 4 is left empty
// because FindHole measures the banner for it.
constexpr Hole HOLES[] = {{0.085f}, {0.048f}, {0.06f}, {0.072f}, {}, {0.04f}, {0.1f}, {0.22f}, {0.085f}, {110, 610},
                          {470, 110}, {0.06f}, {0.068f}, {560, 260}, {0.043f}, {0.12f}, {0.04f}, {0.085f}, {0.07f}, {0.13f}};
constexpr int32_t BANNER_HOLE = 4;
constexpr float LINES[] = {0.007f, 0.01f, 0.005f};

Hole FindHole(int32_t size) {
  // Does not check the range; CreatePinhole has to do so first. Without a home footer the banner's
  // entry comes back empty, which gives a hole of size 0.
  if (size != BANNER_HOLE || Work().homeFooter == nullptr) return HOLES[size];
  const engine::Vector2 banner = Work().homeFooter->GetBannerSize();
  // A banner of 600 by 200 gets a hole of 550 by 140.
  return {banner.x - 50, banner.y - 60};
}

// Arguments 0 and 1 are the position, 2 the size, 3 the shape, 4 the colour of the line and 5 its
// thickness.
void CreatePinhole(Wipe& cover, Arguments arguments) {
  cover.SetFocusHoleShapeType(PinHoleShapeType(arguments[3]));
  cover.SetFocusPosition({static_cast<float>(arguments[0]), static_cast<float>(arguments[1])});
  // A size outside the table keeps the hole's former size, while shape and position still change.
  if (const int32_t size = arguments[2]; size >= 0 && size < std::ssize(HOLES)) {
    const Hole hole = FindHole(size);
    // A square hole needs both calls: size 9 sets 0.5 and then 110 by 610, size 0 just 0.085.
    cover.SetFocusHoleSize(hole.height > 0 ? 0.5f : hole.width);
    if (hole.height > 0) cover.SetFocusHoleSquareSize(hole.width, hole.height);
  }
  const int32_t line = arguments[5];
  // Draws no line, but does not take away one shown earlier; DeletePinhole does that.
  if (line < 1) return;
  cover.ShowFocusHoleLine();
  cover.SetFocusHoleLineColor(ScriptPlayer::GetColor(arguments[4]));
  // Counts from 1: 1 gives 0.007, 2 gives 0.01 and 3 gives 0.005. From 4 on, the line is shown
  // with the thickness it had.
  if (line <= std::ssize(LINES)) cover.SetFocusHoleLineSize(LINES[line - 1]);
}

// The shape stays as last set, which does no harm, since CreatePinhole sets it each time.
void DeletePinhole(Wipe& cover) {
  cover.HideFocusHoleLine();
  cover.SetFocusPosition(engine::Vector2());
  cover.SetFocusHoleSize(0);
}

/// Stories have no lesson behind them.
template <void (TutorialPlayer::*F)()>
void Call(ScriptPlayer&, Arguments) {
  if (TutorialPlayer* tutorial = Screens().tutorialPlayer) (tutorial->*F)();
}

constexpr ScriptAction ACTIONS[] = {
    {TUTORIAL_BACK_GROUND_OPEN, Call<&TutorialPlayer::OpenBackSprite>},
    {TUTORIAL_BACK_GROUND_CLOSE, Call<&TutorialPlayer::CloseBackSprite>},
    {TUTORIAL_BACK_GROUND_SHOW, Call<&TutorialPlayer::ShowBackSprite>},
    {TUTORIAL_BACK_GROUND_HIDE, Call<&TutorialPlayer::HideBackSprite>},
    {TUTORIAL_BACK_GROUND_PINHOLE_CREATE,
     [](ScriptPlayer&, Arguments arguments) {
       if (TutorialPlayer* tutorial = Screens().tutorialPlayer) CreatePinhole(*tutorial->backGround(), arguments);
     }},
    {TUTORIAL_BACK_GROUND_PINHOLE_DELETE,
     [](ScriptPlayer&, Arguments) {
       if (TutorialPlayer* tutorial = Screens().tutorialPlayer) DeletePinhole(*tutorial->backGround());
     }},
    {TUTORIAL_LETTER_BOX_SHOW, Call<&TutorialPlayer::ShowLetterBox>},
    {TUTORIAL_LETTER_BOX_HIDE, Call<&TutorialPlayer::HideLetterBox>},
    {SKIP_BUTTON_OPEN, Call<&TutorialPlayer::OpenSkipButton>},
    {SKIP_BUTTON_CLOSE, Call<&TutorialPlayer::CloseSkipButton>},
};

}  // namespace

std::span<const ScriptAction> ScriptGroups::Spotlight() { return ACTIONS; }

}  // namespace Orvane

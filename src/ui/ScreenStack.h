#pragma once

#include <cstddef>

namespace Orvane {

class MenuSprite;
class SubScreen;
class Task;

/// Who is in front. A screen that opens over whatever is shown takes a place on this stack, and everything below gives way
/// until it ends: layouts, cards, the bar with its buttons, the title, touches and the back key. Then all of it is there
/// again as it was. Screens take their place by `SubScreen::StandInFront`, and the rest follows by itself.
namespace ScreenStack {

/// It has a bar of its own from now on.
void Enter(SubScreen& screen);
/// It opens: the others go.
void Arrive(const SubScreen& screen);
/// False for one that did not stand there.
bool Leave(const SubScreen& screen);
/// A scene ends with all that stands over it. Nothing comes back.
void Clear();

/// Screens in front.
size_t GetSize();
/// Place 0 is the scene's. What belongs to no screen, such as a notice, counts to the topmost.
size_t PlaceOf(const Task* task);
bool IsBehind(const Task* task);
/// A screen hides what belongs to those below. One on the header's layer lets it be seen through the blur that it lies on.
bool Hides(const MenuSprite& sprite);
/// The bases that menus of the task's place want, while another screen has them; null when they are the present ones.
int32_t* FindStoredBases(const Task* task);

/// A film takes the whole picture: until it ends, nothing is seen of any menu but what its task has made.
void BeginFilm(const Task& film);
/// Again, or of a film that has not begun: nothing.
void EndFilm(const Task& film);

}  // namespace ScreenStack
}  // namespace Orvane

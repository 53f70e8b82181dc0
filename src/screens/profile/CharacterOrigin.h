#pragma once

namespace Orvane {

class MenuSprite;
class Task;
struct CharacterInfo;

/// Where a character comes from: the name in large letters behind the figure and how it is read, the club with its badge, the story.
void ShowOrigin(MenuSprite& sprite, const CharacterInfo& info, Task* owner);

}  // namespace Orvane

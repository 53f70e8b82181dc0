#pragma once

namespace engine {

class World;

/// Hands what happens to the window on to the world: fingers, the mouse as finger 0, the back key, typed text, the way to
/// the background and back, and its closing. Once before each frame. Waits while the game lies in the background, and
/// answers whether it has been there: that time is not caught up.
bool HandleWindowEvents(World& world);

/// Lets the device of this world act on the desktop: loudspeaker, clipboard, browser, screen saver, keys for typing.
void ConnectDesktop(World& world);

}  // namespace engine

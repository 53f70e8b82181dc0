#include "engine/WindowEvents.h"

#include <SDL.h>

#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/Keys.h"
#include "engine/SoundComponents.h"
#include "engine/Text.h"
#include "engine/Touch.h"
#include "engine/TypingBox.h"
#include "engine/World.h"

namespace engine {

namespace {

struct KeyRange {
  SDL_Scancode first;
  int count;
  Key key;
};
constexpr KeyRange KEYS[] = {
    {SDL_SCANCODE_UP, 1, Key::Up},           {SDL_SCANCODE_DOWN, 1, Key::Down},
    {SDL_SCANCODE_LEFT, 1, Key::Left},       {SDL_SCANCODE_RIGHT, 1, Key::Right},
    {SDL_SCANCODE_SPACE, 1, Key::Space},     {SDL_SCANCODE_ESCAPE, 1, Key::Escape},
    {SDL_SCANCODE_RETURN, 1, Key::Return},   {SDL_SCANCODE_HOME, 1, Key::Home},
    {SDL_SCANCODE_DELETE, 1, Key::Delete},   {SDL_SCANCODE_LSHIFT, 1, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, 1, Key::RightShift}, {SDL_SCANCODE_A, 26, Key::A},
    {SDL_SCANCODE_1, 10, Key::Digit1},       {SDL_SCANCODE_LCTRL, 1, Key::LeftControl},
    {SDL_SCANCODE_RCTRL, 1, Key::RightControl}, {SDL_SCANCODE_PAGEUP, 1, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, 1, Key::PageDown}, {SDL_SCANCODE_F1, 11, Key::F1},
    {SDL_SCANCODE_KP_1, 10, Key::Keypad1},
};

void HoldKey(Keys& keys, SDL_Scancode code, bool held) {
  for (const auto& range : KEYS)
    if (code >= range.first && code < range.first + range.count)
      keys.held[static_cast<size_t>(range.key) + static_cast<size_t>(code - range.first)] = held;
}

/// In pixels of the picture, y up, from shares of the window from its top left corner.
Vector2 PlaceAt(float x, float y) {
  const Drawing& drawing = Drawing::Current();
  const Rect area = drawing.shownArea();
  return {(x - area.x) / area.width * static_cast<float>(drawing.screen()->width()),
          (1 - y - area.y) / area.height * static_cast<float>(drawing.screen()->height())};
}

/// On the bands beside the picture no finger comes down, nor where the game cannot be touched.
bool CanComeDown(Vector2 place) {
  const auto& screen = Drawing::Current().screen();
  return place.x >= 0 && place.y >= 0 && place.x <= static_cast<float>(screen->width()) &&
         place.y <= static_cast<float>(screen->height()) && TypingBox::LetsThrough(place);
}

Vector2 MousePlace(Uint32 windowId, int x, int y) {
  int width = 1, height = 1;
  if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
  return PlaceAt(static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
                 static_cast<float>(y) / static_cast<float>(std::max(height, 1)));
}

/// What no event tells when another window had the press or the release.
bool IsMouseDown() { return (SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK) != 0; }

/// The mouse is finger 0. After a release that another window had, the next press is told only by its movements and its end.
void PostMouse(World& world, TouchPhase phase, Vector2 place) {
  bool& held = world.State<Keys>().held[static_cast<size_t>(Key::MouseLeft)];
  const bool begins = phase == TouchPhase::Began || (!held && (phase == TouchPhase::Ended || IsMouseDown()));
  if (begins && CanComeDown(place)) world.touches().Post({0, TouchPhase::Began, place});
  if (phase != TouchPhase::Began) world.touches().Post({0, phase, place});
  held = phase != TouchPhase::Ended && (held || begins);
}

void Type(ScreenKeyboard& keyboard, std::string_view text) {
  for (const char c : text)
    if (keyboard.numberPad ? c >= '0' && c <= '9' : keyboard.multiline || static_cast<uint8_t>(c) >= ' ') keyboard.text += c;
}

/// True when the key went into the text that is being written.
bool TypeKey(ScreenKeyboard& keyboard, const SDL_Keysym& key) {
  const auto end = [&](bool& how) { how = true, keyboard.visible = false; };
  switch (key.sym) {
    case SDLK_v:
      if (!(key.mod & KMOD_CTRL)) return false;
      if (char* copied = SDL_GetClipboardText()) {
        Type(keyboard, copied);
        SDL_free(copied);
      }
      return true;
    case SDLK_BACKSPACE:
      while (!keyboard.text.empty()) {
        const char last = keyboard.text.back();
        keyboard.text.pop_back();
        if ((last & 0xC0) != 0x80) break;
      }
      return true;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      if (keyboard.multiline) keyboard.text += '\n';
      else end(keyboard.done);
      return true;
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      end(keyboard.multiline ? keyboard.done : keyboard.cancelled);
      return true;
    default:
      return false;
  }
}

void Handle(World& world, const SDL_Event& event) {
  ScreenKeyboard* keyboard = Device::Current().keyboard().get();
  if (keyboard && !keyboard->visible) keyboard = nullptr;
  switch (event.type) {
    case SDL_QUIT:
      world.Quit();
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      const bool down = event.type == SDL_MOUSEBUTTONDOWN;
      if (event.button.which == SDL_TOUCH_MOUSEID) break;
      if (event.button.button == SDL_BUTTON_RIGHT) world.State<Keys>().held[static_cast<size_t>(Key::MouseRight)] = down;
      if (event.button.button == SDL_BUTTON_LEFT)
        PostMouse(world, down ? TouchPhase::Began : TouchPhase::Ended, MousePlace(event.button.windowID, event.button.x, event.button.y));
      break;
    }
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID && (event.motion.state & SDL_BUTTON_LMASK))
        PostMouse(world, TouchPhase::Moved, MousePlace(event.motion.windowID, event.motion.x, event.motion.y));
      break;
    case SDL_MOUSEWHEEL: {
      int x, y;
      SDL_GetMouseState(&x, &y);
      world.touches().PostWheel(event.wheel.preciseY, MousePlace(event.wheel.windowID, x, y));
      break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
      const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                               : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                            : TouchPhase::Moved;
      const Vector2 place = PlaceAt(event.tfinger.x, event.tfinger.y);
      if (phase != TouchPhase::Began || CanComeDown(place)) world.touches().PostFinger(event.tfinger.fingerId, phase, place);
      break;
    }
    case SDL_KEYDOWN:
      if (keyboard && TypeKey(*keyboard, event.key.keysym)) break;
      HoldKey(world.State<Keys>(), event.key.keysym.scancode, true);
      if (!event.key.repeat && (event.key.keysym.sym == SDLK_ESCAPE || event.key.keysym.sym == SDLK_AC_BACK))
        world.touches().PostBackKey();
      break;
    case SDL_KEYUP:
      HoldKey(world.State<Keys>(), event.key.keysym.scancode, false);
      break;
    case SDL_TEXTINPUT:
      if (keyboard) Type(*keyboard, event.text.text);
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) world.SetPaused(true);
      if (event.window.event == SDL_WINDOWEVENT_RESTORED) world.SetPaused(false);
      // Whoever loses the window in the midst of a press has given it up, even if he comes back with the button held.
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) world.touches().CancelAll();
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
        world.State<Keys>().held[static_cast<size_t>(Key::MouseLeft)] = IsMouseDown();
      // Moved, resized, uncovered: whatever happened, the picture may have to be shown again.
      Drawing::Current().exposed = true;
      break;
  }
}

/// Of the picture, which the window may stretch. Displays that say nothing sensible about their size keep the usual.
float DotsPerInch(float usual) {
  constexpr float FINEST = 640;
  float dpi = 0;
  SDL_Window* window = SDL_GL_GetCurrentWindow();
  if (window == nullptr || SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dpi, nullptr, nullptr) != 0) return usual;
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  const Drawing& drawing = Drawing::Current();
  dpi *= static_cast<float>(drawing.screen()->height()) / (drawing.shownArea().height * static_cast<float>(std::max(height, 1)));
  return dpi > 0 && dpi <= FINEST ? dpi : usual;
}

}  // namespace

bool HandleWindowEvents(World& world) {
  SDL_Event event;
  while (SDL_PollEvent(&event)) Handle(world, event);
  const bool away = world.paused();
  while (world.paused() && !world.quitting() && SDL_WaitEvent(&event)) Handle(world, event);
  return away;
}

void ConnectDesktop(World& world) {
  Sounds().SetDevice(OpenSoundDevice());
  Device& device = Device::Current();
  device.hasKeys = true;
  device.dpi = DotsPerInch(device.dpi);
  device.onAction = [](Device::Action action, const std::string& text) {
    switch (action) {
      // A desktop has nothing to share with: the player pastes it where others read it.
      case Device::Action::Share:
      case Device::Action::CopyText: SDL_SetClipboardText(text.c_str()); break;
      case Device::Action::KeepAwake: SDL_DisableScreenSaver(); break;
      case Device::Action::AllowSleep: SDL_EnableScreenSaver(); break;
      case Device::Action::OpenAddress:
        // The address may come from a server: only pages, never a file or a program.
        if (text.starts_with("https://") || text.starts_with("http://")) SDL_OpenURL(text.c_str());
        break;
      default: break;
    }
  };
}

}  // namespace engine

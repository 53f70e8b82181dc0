/*
 * Draws a text box that mirrors the device's on-screen keyboard, and decides what a touch does
 * while one is typing. Show builds the box once, and HandleLate then shows, hides and refreshes it
 * from the keyboard's state. LetsThrough uses the same rectangle as the drawing, so what is seen
 * and what can be touched agree.
 */
#include "engine/TypingBox.h"

#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/Drawing.h"
#include "engine/Overlay.h"
#include "engine/Text.h"
#include "engine/Touch.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(TypingBox, Component, "engine.TypingBox")

namespace {

constexpr float MOST_WIDTH = 624, HEIGHT = 76, MARGIN = 8, FRAME = 4, INDENT = 24;
/// In seconds. The keyboard closes, and a tick later the buttons wake, or the screen begins to ask the backend about the name.
constexpr float TIME_TO_WAKE = 0.2f;

/// In units of the overlay, from the middle: along the upper edge, where it hides nothing that one presses next.
Rect Place() {
  const auto& screen = Drawing::Current().screen();
  // The screen's width in overlay units, whose height is fixed. A room of 400 gives a box 384
  // wide; from 640 on it stays at 624.
  const float room = Overlay::HEIGHT * static_cast<float>(screen->width()) / static_cast<float>(screen->height());
  const float width = std::min(room - MARGIN * 2, MOST_WIDTH);
  return {-width / 2, Overlay::HEIGHT / 2 - MARGIN - HEIGHT, width, HEIGHT};
}

bool IsOnBox(Vector2 place) {
  const auto& screen = Drawing::Current().screen();
  const Vector2 size{static_cast<float>(screen->width()), static_cast<float>(screen->height())};
  // Pixels count from a corner and the overlay from its middle, so half the screen is taken off
  // before scaling by the height.
  return Place().Contains((place - size * 0.5f) * (Overlay::HEIGHT / size.y));
}

}  // namespace

void TypingBox::Show(Scene& scene) {
  const Rect place = Place();
  const Vector2 size{place.width, place.height};
  SceneObject* box = Overlay::Add(scene, "TypingBox", 1);
  box->SetLocalPosition(place.center());
  Overlay::AddPart<RawImageGraphic>(box, size, {0.25f, 0.55f, 1, 1});
  // Smaller by the frame on each side, 616 by 68 in a box of 624 by 76, so the blue behind it
  // shows as a border. Its mask cuts off text that is too long.
  SceneObject* ground =
      Overlay::AddPart<RawImageGraphic>(box, size - Vector2{FRAME, FRAME} * 2, {0.97f, 0.98f, 1, 1})->sceneObject();
  ground->AddComponent<Mask>();
  auto* text = Overlay::AddPart<TextGraphic>(ground, size - Vector2{INDENT * 2, 0}, {0.08f, 0.1f, 0.2f, 1});
  text->fontSize = 34;
  text->alignment = TextAnchor::MiddleLeft;
  text->wrap = false;
  text->richText = false;

  // Sits on the parent, not on the box, because HandleLate switches the box off and must be able
  // to switch it on again.
  auto* typing = box->parent()->AddComponent<TypingBox>();
  typing->f_box = box;
  typing->f_text = text;
}

bool TypingBox::LetsThrough(Vector2 place) {
  ScreenKeyboard* keyboard = Device::Current().keyboard().get();
  if (keyboard == nullptr || !keyboard->visible) return true;
  // A keyboard that hides its line has no box on the screen, so then a touch anywhere ends the
  // typing.
  if (!keyboard->hidesLine && IsOnBox(place)) return false;
  keyboard->done = true;
  keyboard->Deactivate();
  World& world = World::Current();
  // The hold applies to touches not yet taken into a frame, so the finger that ended the typing
  // waits too.
  world.touches().HoldUntil(world.clock().realtimeSinceStartup() + TIME_TO_WAKE);
  return true;
}

void TypingBox::HandleLate() {
  const ScreenKeyboard* keyboard = Device::Current().keyboard().get();
  const bool shown = keyboard && keyboard->visible && !keyboard->hidesLine;
  f_box->SetActive(shown);
  if (!shown) return;
  f_text->caret = std::fmod(World::Current().clock().realtimeSinceStartup(), 1.0f) < 0.5f;
  // One star for each UTF-16 unit, so a character outside the basic plane, such as an emoji, shows
  // as two.
  const std::string typed = keyboard->masked ? std::string(ToUtf16(keyboard->text).size(), '*') : keyboard->text;
  const std::string line = keyboard->asked + typed;
  if (f_text->text() == line) return;
  // Must come before the width is measured, which depends on the new text.
  f_text->SetText(line);
  // Of a long text its end is seen, where one writes.
  const bool fits = f_text->preferredSize().x <= f_text->sceneObject()->rectTransform()->size().x;
  f_text->alignment = fits ? TextAnchor::MiddleLeft : TextAnchor::MiddleRight;
}

}  // namespace engine

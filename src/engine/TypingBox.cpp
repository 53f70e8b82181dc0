#include "engine/TypingBox.h"

#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/Overlay.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(TypingBox, Component, "engine.TypingBox")

void TypingBox::Show(Scene& scene) {
  constexpr float WIDTH = 560, HEIGHT = 96, BORDER = 24;
  SceneObject* box = Overlay::Add(scene, "TypingBox", 1);
  box->SetLocalPosition({0, 260, 0});
  Overlay::AddPart<RawImageGraphic>(box, {WIDTH + 8, HEIGHT + 8}, {0.25f, 0.55f, 1, 1});
  Overlay::AddPart<RawImageGraphic>(box, {WIDTH, HEIGHT}, {0.97f, 0.98f, 1, 1});
  auto* text = Overlay::AddPart<TextGraphic>(box, {WIDTH - BORDER * 2, HEIGHT}, {0.08f, 0.1f, 0.2f, 1});
  text->fontSize = 34;
  text->alignment = TextAnchor::MiddleLeft;
  text->richText = false;

  auto* typing = box->parent()->AddComponent<TypingBox>();
  typing->f_box = box;
  typing->f_text = text;
}

void TypingBox::HandleLate() {
  const ScreenKeyboard* keyboard = Device::Current().keyboard().get();
  const bool shown = keyboard && keyboard->visible && !keyboard->hidesLine;
  f_box->SetActive(shown);
  if (!shown) return;
  const bool blink = std::fmod(World::Current().clock().realtimeSinceStartup(), 1.0f) < 0.5f;
  const std::string text = keyboard->text + (blink ? "|" : "");
  if (f_text->text() != text) f_text->SetText(text);
}

}  // namespace engine

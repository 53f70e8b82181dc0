#include "engine/TypingBox.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Device.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(TypingBox, Component, "engine.TypingBox")

namespace {

constexpr float WIDTH = 560, HEIGHT = 96, BORDER = 24;
/// Cameras that see every layer look at the scene, not up here.
constexpr Vector3 PLACE{0, 50'000, 0};
constexpr int32_t LAYER = 31;

template <class T>
T* AddPart(SceneObject* parent, Vector2 size, const Color& color) {
  SceneObject* part = parent->scene().Create("part", parent);
  part->layer = LAYER;
  part->AddComponent<RectTransform>()->SetSizeDelta(size);
  T* graphic = part->AddComponent<T>();
  graphic->SetColor(color);
  return graphic;
}

}  // namespace

void TypingBox::Show(Scene& scene) {
  SceneObject* top = scene.Create("TypingBox");
  top->survivesSceneChange = true;
  top->SetPosition(PLACE);
  auto* camera = top->AddComponent<Camera>();
  camera->orthographic = true;
  camera->orthographicSize = 568;
  camera->nearClipPlane = -10;
  camera->farClipPlane = 10;
  camera->depth = 1000;
  camera->cullingMask = 1u << LAYER;
  camera->clearFlag = ClearFlag::Nothing;

  SceneObject* box = scene.Create("box", top);
  box->SetParent(top, false);
  box->layer = LAYER;
  box->SetLocalPosition({0, 260, 0});
  box->AddComponent<Canvas>();
  AddPart<RawImageGraphic>(box, {WIDTH + 8, HEIGHT + 8}, {0.25f, 0.55f, 1, 1});
  AddPart<RawImageGraphic>(box, {WIDTH, HEIGHT}, {0.97f, 0.98f, 1, 1});
  auto* text = AddPart<TextGraphic>(box, {WIDTH - BORDER * 2, HEIGHT}, {0.08f, 0.1f, 0.2f, 1});
  text->fontSize = 34;
  text->alignment = TextAnchor::MiddleLeft;
  text->richText = false;

  auto* typing = top->AddComponent<TypingBox>();
  typing->f_box = box;
  typing->f_text = text;
  box->SetActive(false);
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

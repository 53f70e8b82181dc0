/*
 * Builds buttons and a full-screen text page for tools on the engine's overlay. Add lays out the
 * ground, the text and a footer with two buttons; SetText fills the page, and Show and Hide switch
 * it together with the pause of the game's tasks. Drags reach the viewer on the ground and go
 * through Scroll, which keeps the text within its range.
 */
#include "devtools/DebugTextViewer.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Overlay.h"
#include "engine/RectTransform.h"
#include "framework/Device.h"
#include "framework/TaskManager.h"

#include <algorithm>

namespace Orvane {

using engine::Overlay;
using engine::SceneObject;
using engine::Vector2;

namespace {
constexpr float FOOTER_HEIGHT = 90, TEXT_BORDER = 16;
constexpr std::string_view BUTTON_TEXT_CLOSE = "閉じる", BUTTON_TEXT_COPY = "コピー";

void TakeTouches(SceneObject* canvas) {
  // The raycaster tells that the canvas has been prepared, so further buttons on it change nothing
  // here.
  if (canvas->GetComponent<engine::GraphicRaycaster>() != nullptr) return;
  canvas->GetComponent<engine::Canvas>()->worldCamera = canvas->parent()->GetComponent<engine::Camera>();
  canvas->AddComponent<engine::GraphicRaycaster>();
  // Random touches leave what is called so alone.
  canvas->SetName("debug_canvas");
}

/// On the overlay's own scale.
Vector2 ScreenSize(const SceneObject* canvas) {
  const engine::Rect pixels = canvas->parent()->GetComponent<engine::Camera>()->pixelRect();
  return {Overlay::HEIGHT * pixels.width / pixels.height, Overlay::HEIGHT};
}
}  // namespace

DEFINE_CLASS(DebugButton, engine::Component, "DebugButton")
DEFINE_CLASS(DebugTextViewer, engine::Component, "DebugTextViewer")

DebugButton* DebugButton::Add(SceneObject* parent, const engine::Vector3& position, Vector2 size, std::string_view text,
                              std::function<void()> onClick) {
  TakeTouches(parent->GetComponentInParent<engine::Canvas>()->sceneObject());
  SceneObject* ground = Overlay::AddPart<engine::RawImageGraphic>(parent, size, {0.4f, 0, 0, 0.9f})->sceneObject();
  ground->SetLocalPosition(position);
  auto* label = Overlay::AddPart<engine::TextGraphic>(ground, size, {1, 1, 1, 1});
  label->fontSize = 22;
  label->alignment = engine::TextAnchor::MiddleCenter;
  // Touches must go through to the ground, which carries the button.
  label->raycastTarget = false;
  auto* button = ground->AddComponent<DebugButton>();
  button->f_label = label;
  button->f_onClick = std::move(onClick);
  button->SetText(text);
  return button;
}

void DebugButton::SetText(std::string_view text) {
  if (f_label->text() != text) f_label->SetText(text);
}

DebugTextViewer* DebugTextViewer::Add(engine::Scene& scene) {
  SceneObject* canvas = Overlay::Add(scene, "DebugTextViewer", 5);
  TakeTouches(canvas);
  const Vector2 screen = ScreenSize(canvas);
  SceneObject* ground = Overlay::AddPart<engine::RawImageGraphic>(canvas, screen, {0, 0, 0, 0.85f})->sceneObject();
  auto* text = Overlay::AddPart<engine::TextGraphic>(ground, {screen.x - TEXT_BORDER * 2, screen.y - FOOTER_HEIGHT - TEXT_BORDER},
                                                     {1, 1, 1, 1});
  // Tags are shown as they stand.
  text->richText = false;
  text->raycastTarget = false;
  auto* viewer = ground->AddComponent<DebugTextViewer>();
  viewer->f_text = text;
  const Vector2 size{screen.x / 2, FOOTER_HEIGHT};
  // The origin is the centre: on a height of 720 this is -315, half a footer above the lower edge
  // at -360.
  const float y = (FOOTER_HEIGHT - screen.y) / 2;
  DebugButton::Add(canvas, {-size.x / 2, y, 0}, size, BUTTON_TEXT_CLOSE, [viewer] { viewer->Hide(); });
  DebugButton::Add(canvas, {size.x / 2, y, 0}, size, BUTTON_TEXT_COPY, [viewer] { Device::CopyClipboard(viewer->f_copied); });
  viewer->Scroll(0);
  return viewer;
}

void DebugTextViewer::SetText(std::string_view text, int32_t textFontSize, float lineSpace) {
  f_copied = text;
  f_text->fontSize = textFontSize;
  f_text->lineSpacing = lineSpace;
  f_text->SetText(text);
  // Comes last, since the range depends on the new text, its size and its spacing.
  Scroll(0);
}

void DebugTextViewer::Show() {
  // A second call must not store the status again, or the pause made here would be what Hide
  // restores.
  if (std::exchange(f_shown, true)) return;
  TaskManager::GetInstance()->StorePauseStatus();
  TaskManager::GetInstance()->Pause(~0u, true);
  canvas()->SetActive(true);
}

void DebugTextViewer::Hide() {
  if (!std::exchange(f_shown, false)) return;
  // Brings back the stored status, so what was paused before Show stays paused.
  TaskManager::GetInstance()->RestorePauseStatus();
  canvas()->SetActive(false);
}

void DebugTextViewer::OnDrag(const engine::PointerEvent& event) {
  const float pixels = canvas()->parent()->GetComponent<engine::Camera>()->pixelRect().height;
  // From pixels to overlay units; a pull upwards raises the text and shows what lies further down.
  Scroll(f_top + event.delta.y * Overlay::HEIGHT / pixels);
}

void DebugTextViewer::Scroll(float top) {
  const Vector2 seen = f_text->rectTransform()->sizeDelta();
  // A text 1000 high in a part of 600 scrolls from 0 to 400. The inner max keeps a shorter text at
  // 0, as std::clamp needs an upper bound not below the lower.
  f_top = std::clamp(top, 0.0f, std::max(f_text->preferredSize(seen.x).y - seen.y, 0.0f));
  // With the border above and the footer below, the middle of the part lies (90 - 16) / 2 = 37
  // above the centre.
  f_text->sceneObject()->SetLocalPosition({0, (FOOTER_HEIGHT - TEXT_BORDER) / 2 + f_top, 0});
}

}  // namespace Orvane

#include "engine/WebPage.h"

#include "engine/Canvas.h"
#include "engine/Drawing.h"
#include "engine/Overlay.h"
#include "engine/Touch.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(WebPage, Component, "engine.WebPage")

namespace {
/// Before the text of a page that is its own address.
constexpr std::string_view WRITTEN = "data:,";
/// Pages are written for a screen of this width, as high as the overlay.
constexpr float WIDTH = 640;
}  // namespace

WebPage* WebPage::Open(Scene& scene, std::string receiver) {
  SceneObject* panel = Overlay::Add(scene, "WebPage", 0);
  auto* page = panel->parent()->AddComponent<WebPage>();
  page->f_receiver = std::move(receiver);
  page->f_panel = panel;
  page->f_ground = Overlay::AddPart<RawImageGraphic>(panel, {}, {1, 1, 1, 1});
  page->f_ground->sceneObject()->AddComponent<Mask>();
  auto* text = Overlay::AddPart<TextGraphic>(page->f_ground->sceneObject(), {}, {0.08f, 0.14f, 0.25f, 1});
  text->fontSize = 26;
  text->richText = false;
  page->f_text = text;
  return page;
}

void WebPage::Load(std::string address) {
  f_history.resize(static_cast<size_t>(f_at + 1));
  f_history.push_back(std::move(address));
  f_at++;
  Begin();
}

void WebPage::Go(int steps) {
  if (f_at + steps < 0 || f_at + steps >= static_cast<int>(f_history.size())) return;
  f_at += steps;
  Begin();
}

void WebPage::Begin() {
  f_loading = true;
  f_scrolled = f_width = 0;
  const std::string_view address = f_history[static_cast<size_t>(f_at)];
  const bool written = address.starts_with(WRITTEN);
  // What follows a "?" is the player's ticket to the page: nobody else's business.
  f_text->SetText(std::string(written ? address.substr(WRITTEN.size()) : address.substr(0, address.find('?'))));
  f_text->alignment = written ? TextAnchor::UpperLeft : TextAnchor::MiddleCenter;
  sceneObject()->scene().SendText(f_receiver, "OnLoadStart", "");
}

void WebPage::HandleFrame() {
  if (std::exchange(f_loading, false)) sceneObject()->scene().SendText(f_receiver, "OnLoadFinish", "");
}

void WebPage::HandleLate() {
  f_panel->SetActive(visible);
  if (!visible) return;
  const auto& screen = Drawing::Current().screen();
  const float high = Overlay::HEIGHT / static_cast<float>(screen->height());
  // Tall phones would have letters too large for their width.
  const float unit = std::max(high, WIDTH / static_cast<float>(screen->width()));
  f_panel->SetLocalPosition({middle.x * high, -middle.y * high, 0});
  f_panel->SetLocalScale({high / unit, high / unit, 1});
  f_ground->rectTransform()->SetSizeDelta(size * unit);
  const Vector2 room = size * unit - Vector2(40, 40);
  if (std::exchange(f_width, room.x) != room.x) f_height = f_text->preferredSize(room.x).y;
  const float height = std::max(room.y, f_height);
  Scroll(unit, height - room.y);
  f_text->rectTransform()->SetSizeDelta({room.x, height});
  f_text->rectTransform()->SetAnchoredPosition({0, (room.y - height) / 2 + f_scrolled});
}

void WebPage::Scroll(float unit, float beyond) {
  constexpr float WHEEL = 60;
  const TouchInput& input = World::Current().touches();
  for (const Touch& touch : input.touches()) {
    if (touch.fingerId != 0) continue;
    if (touch.phase != TouchPhase::Began) f_scrolled += (touch.position.y - f_finger) * unit;
    f_finger = touch.position.y;
  }
  f_scrolled = std::clamp(f_scrolled - input.wheel() * WHEEL, 0.0f, beyond);
}

}  // namespace engine

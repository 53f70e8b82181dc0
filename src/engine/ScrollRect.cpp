#include "engine/Controls.h"

#include "engine/Camera.h"
#include "engine/Trigonometry.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(ScrollRect, Component, "engine.ScrollRect", FIELD(ScrollRect, content), FIELD(ScrollRect, viewport),
             FIELD(ScrollRect, horizontal), FIELD(ScrollRect, vertical), FIELD(ScrollRect, movementType),
             FIELD(ScrollRect, elasticity), FIELD(ScrollRect, inertia), FIELD(ScrollRect, decelerationRate),
             FIELD(ScrollRect, scrollSensitivity), FIELD(ScrollRect, horizontalScrollbar),
             FIELD(ScrollRect, verticalScrollbar), FIELD(ScrollRect, horizontalScrollbarVisibility),
             FIELD(ScrollRect, verticalScrollbarVisibility))

namespace {

/// Below this speed, in units a second, the content stands still.
constexpr float REST_SPEED = 1;

float& Axis(Vector2& v, int axis) { return axis == 0 ? v.x : v.y; }
float Axis(const Vector2& v, int axis) { return axis == 0 ? v.x : v.y; }

/// Pulled beyond its end, content follows the finger ever less.
float RubberBand(float stretch, float size) {
  if (size <= 0) return 0;
  const float pulled = (1 - 1 / (std::abs(stretch) * 0.55f / size + 1)) * size;
  return stretch < 0 ? -pulled : pulled;
}

/// The content's rectangle in the space of the viewport.
Rect ContentIn(const RectTransform& view, const RectTransform& content) {
  const auto corners = content.worldCorners();
  const Matrix4 inverse = view.sceneObject()->localToWorld().Inverse();
  const Vector3 low = inverse.MultiplyPoint(corners[0]), high = inverse.MultiplyPoint(corners[2]);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

std::optional<Vector2> FingerOn(const RectTransform& rect, Vector2 screen) {
  for (const SceneObject* o = rect.sceneObject(); o != nullptr; o = o->parent()) {
    const auto* canvas = o->GetComponent<Canvas>();
    if (canvas == nullptr || !canvas->worldCamera) continue;
    const Vector3 world = canvas->worldCamera->ScreenToWorldPoint(
        {screen.x, screen.y, canvas->worldCamera->WorldToViewportPoint(rect.sceneObject()->position()).z});
    return static_cast<Vector2>(rect.sceneObject()->InverseTransformPoint(world));
  }
  return std::nullopt;
}

}  // namespace

RectTransform* ScrollRect::view() const { return viewport ? viewport.get() : sceneObject()->rectTransform(); }

Vector2 ScrollRect::Excess(Vector2 delta) const {
  Vector2 excess;
  if (!content || view() == nullptr || movementType == ScrollMovement::Unrestricted) return excess;
  const Rect around = view()->rect(), inner = ContentIn(*view(), *content);
  if (horizontal) {
    const float low = inner.x + delta.x, high = inner.xMax() + delta.x;
    // Content that is shorter than the view rests at the left and at the top.
    if (low > around.x || inner.width <= around.width) excess.x = around.x - low;
    else if (high < around.xMax()) excess.x = around.xMax() - high;
  }
  if (vertical) {
    const float low = inner.y + delta.y, high = inner.yMax() + delta.y;
    if (high < around.yMax() || inner.height <= around.height) excess.y = around.yMax() - high;
    else if (low > around.y) excess.y = around.y - low;
  }
  return excess;
}

void ScrollRect::SetContentAnchoredPosition(Vector2 position) {
  if (!content) return;
  const Vector2 now = content->anchoredPosition();
  if (!horizontal) position.x = now.x;
  if (!vertical) position.y = now.y;
  content->SetAnchoredPosition(position);
}

Vector2 ScrollRect::normalizedPosition() const {
  if (!content || view() == nullptr) return {};
  const Rect around = view()->rect(), inner = ContentIn(*view(), *content);
  const auto share = [](float hidden, float before) { return hidden <= 0 ? (before > 0 ? 1.0f : 0.0f) : before / hidden; };
  return {share(inner.width - around.width, around.x - inner.x), share(inner.height - around.height, around.y - inner.y)};
}

void ScrollRect::SetNormalizedPosition(float value, int axis) {
  if (!content || view() == nullptr) return;
  const Rect around = view()->rect(), inner = ContentIn(*view(), *content);
  const float hidden = axis == 0 ? inner.width - around.width : inner.height - around.height;
  const float wanted = (axis == 0 ? around.x : around.y) - value * hidden;
  Vector2 position = content->anchoredPosition();
  const float move = wanted - (axis == 0 ? inner.x : inner.y);
  if (std::abs(move) < 0.01f) return;
  Axis(position, axis) += move;
  content->SetAnchoredPosition(position);
  Axis(velocity, axis) = 0;
  f_lastPosition = position;
}

void ScrollRect::OnInitializePotentialDrag(PointerEvent&) { velocity = {}; }

void ScrollRect::OnBeginDrag(const PointerEvent& event) {
  if (!isActiveAndEnabled() || !content || view() == nullptr) return;
  const auto at = FingerOn(*view(), event.position);
  if (!at) return;
  f_pointerStart = *at;
  f_contentStart = content->anchoredPosition();
  f_dragging = true;
}

void ScrollRect::OnDrag(const PointerEvent& event) {
  if (!f_dragging || !isActiveAndEnabled() || !content || view() == nullptr) return;
  const auto at = FingerOn(*view(), event.position);
  if (!at) return;
  Vector2 position = f_contentStart + (*at - f_pointerStart);
  const Vector2 excess = Excess(position - content->anchoredPosition());
  position += excess;
  if (movementType == ScrollMovement::Elastic) {
    const Vector2 size = view()->size();
    if (excess.x != 0) position.x -= RubberBand(excess.x, size.x);
    if (excess.y != 0) position.y -= RubberBand(excess.y, size.y);
  }
  SetContentAnchoredPosition(position);
}

void ScrollRect::OnEndDrag(const PointerEvent&) { f_dragging = false; }

void ScrollRect::OnScroll(const PointerEvent& event) {
  if (!isActiveAndEnabled() || !content) return;
  const float turn = event.scrollDelta.y * scrollSensitivity;
  Vector2 position = content->anchoredPosition();
  if (vertical) position.y -= turn;
  else position.x += turn;
  if (movementType == ScrollMovement::Clamped) position += Excess(position - content->anchoredPosition());
  SetContentAnchoredPosition(position);
}

void ScrollRect::HandleEnable() {
  if (content) f_lastPosition = content->anchoredPosition();
  const auto follow = [this](int axis) {
    return Delegate<void(float)>::Weak(this, [this, axis](float value) {
      if (!f_updatingBars) SetNormalizedPosition(value, axis);
    });
  };
  if (horizontalScrollbar) horizontalScrollbar->onValueChanged = follow(0);
  if (verticalScrollbar) verticalScrollbar->onValueChanged = follow(1);
}

void ScrollRect::HandleDisable() {
  f_dragging = false;
  velocity = {};
}

void ScrollRect::HandleLate() {
  if (!content || view() == nullptr) return;
  const float seconds = World::Current().clock().unscaledDeltaTime();
  const Vector2 excess = Excess({});
  if (!f_dragging && seconds > 0 && (!(excess == Vector2()) || !(velocity == Vector2()))) {
    Vector2 position = content->anchoredPosition();
    for (int axis = 0; axis < 2; axis++) {
      float& speed = Axis(velocity, axis);
      const float beyond = Axis(excess, axis);
      if (movementType == ScrollMovement::Elastic && beyond != 0) {
        // A critically damped spring pulls it back to its end.
        const float omega = 2 / std::max(0.0001f, elasticity), x = omega * seconds;
        const float fade = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        const float pull = (speed - omega * beyond) * seconds;
        speed = (speed - omega * pull) * fade;
        Axis(position, axis) += beyond + (-beyond + pull) * fade;
        if (std::abs(speed) < REST_SPEED && std::abs(beyond) < 0.5f) {
          Axis(position, axis) = Axis(content->anchoredPosition(), axis) + beyond;
          speed = 0;
        }
      } else if (inertia) {
        speed *= trigonometry::Pow(decelerationRate, seconds);
        if (std::abs(speed) < REST_SPEED) speed = 0;
        Axis(position, axis) += speed * seconds;
      } else {
        speed = 0;
      }
    }
    if (movementType == ScrollMovement::Clamped) position += Excess(position - content->anchoredPosition());
    SetContentAnchoredPosition(position);
  }
  if (f_dragging && inertia && seconds > 0) {
    const Vector2 speed = (content->anchoredPosition() - f_lastPosition) / seconds;
    const float follow = std::min(1.0f, seconds * 10);
    velocity += (speed - velocity) * follow;
  }
  if (!(content->anchoredPosition() == f_lastPosition)) {
    f_lastPosition = content->anchoredPosition();
    onValueChanged(normalizedPosition());
  }
  UpdateScrollbars();
}

void ScrollRect::UpdateScrollbars() {
  if (!horizontalScrollbar && !verticalScrollbar) return;
  f_updatingBars = true;
  const Rect around = view()->rect(), inner = ContentIn(*view(), *content);
  const Vector2 at = normalizedPosition();
  const auto show = [](Scrollbar& bar, ScrollbarVisibility visibility, float seen, float whole, float value) {
    bar.SetSize(whole > 0 ? seen / whole : 1);
    bar.SetValue(std::clamp(value, 0.0f, 1.0f));
    if (visibility != ScrollbarVisibility::Permanent) bar.sceneObject()->SetActive(whole > seen + 0.01f);
  };
  if (horizontalScrollbar) show(*horizontalScrollbar, horizontalScrollbarVisibility, around.width, inner.width, at.x);
  if (verticalScrollbar) show(*verticalScrollbar, verticalScrollbarVisibility, around.height, inner.height, at.y);
  f_updatingBars = false;
}

}  // namespace engine

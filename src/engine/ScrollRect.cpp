/*
 * Moves a content rectangle behind a viewport by finger, wheel, glide and scrollbars. Dragging
 * places the content directly, measured from where the drag began. `HandleLate` turns the distance
 * pulled into a velocity while the finger is down, lets `Glide` use it up afterwards, then reports
 * a changed position and brings the bars up to date. `Excess` is the common measure for the ends:
 * the shift that would bring the content back to them.
 */
#include "engine/Controls.h"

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
  // Without a size there is nothing to stretch against, and the division below would fail.
  if (size <= 0) return 0;
  // For a size of 100, a stretch of 100 gives about 35.5. However far the pull goes, the result
  // stays below the size.
  const float pulled = (1 - 1 / (std::abs(stretch) * 0.55f / size + 1)) * size;
  return stretch < 0 ? -pulled : pulled;
}

/// The content's rectangle in the space of the viewport.
Rect ContentIn(const RectTransform& view, const RectTransform& content) {
  const auto corners = content.worldCorners();
  const Matrix4 inverse = view.sceneObject()->localToWorld().Inverse();
  // Two opposite corners are enough only while the content is not turned against the viewport.
  const Vector3 low = inverse.MultiplyPoint(corners[0]), high = inverse.MultiplyPoint(corners[2]);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace

RectTransform* ScrollRect::view() const { return viewport ? viewport.get() : sceneObject()->rectTransform(); }

// What must be added, after a move by `delta`, to bring the content back to its ends. It is zero
// within them, for unrestricted movement, and when there is nothing to measure.
Vector2 ScrollRect::Excess(Vector2 delta) const {
  Vector2 excess;
  if (!content || view() == nullptr || movementType == ScrollMovement::Unrestricted) return excess;
  // Lists open from nothing. Until then nobody can tell where their content lies.
  if (const Vector3 scale = view()->sceneObject()->lossyScale(); scale.x == 0 || scale.y == 0) return excess;
  const Rect around = view()->rect(), inner = ContentIn(*view(), *content);
  if (horizontal) {
    // With a view from 0 to 100 and content 300 wide, a left edge at 20 gives -20; one at -250
    // puts the right edge at 50 and gives 50.
    const float low = inner.x + delta.x, high = inner.xMax() + delta.x;
    // Content that is shorter than the view rests at the left and at the top.
    if (low > around.x || inner.width <= around.width) excess.x = around.x - low;
    else if (high < around.xMax()) excess.x = around.xMax() - high;
  }
  if (vertical) {
    const float low = inner.y + delta.y, high = inner.yMax() + delta.y;
    // The top is tested first, so short content hangs from it: 50 high with its top at 60 in a
    // view up to 100, it gives 40.
    if (high < around.yMax() || inner.height <= around.height) excess.y = around.yMax() - high;
    else if (low > around.y) excess.y = around.y - low;
  }
  // Nearer than this it is at its end.
  if (std::abs(excess.x) < 0.01f) excess.x = 0;
  if (std::abs(excess.y) < 0.01f) excess.y = 0;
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
  // Content 300 wide that starts 50 before a view of 100 hides 200 and gives 0.25. While it is
  // pulled beyond an end, the share leaves the range from 0 to 1.
  const auto share = [](float hidden, float before) { return hidden <= 0 ? (before > 0 ? 1.0f : 0.0f) : before / hidden; };
  return {share(inner.width - around.width, around.x - inner.x), share(inner.height - around.height, around.y - inner.y)};
}

void ScrollRect::SetNormalizedPosition(float value, int axis) {
  if (!content || view() == nullptr) return;
  const Rect around = view()->rect(), inner = ContentIn(*view(), *content);
  const float hidden = axis == 0 ? inner.width - around.width : inner.height - around.height;
  // The reverse of `normalizedPosition`: 0.25 of 200 hidden units puts the low edge 50 before that
  // of the view.
  const float wanted = (axis == 0 ? around.x : around.y) - value * hidden;
  Vector2 position = content->anchoredPosition();
  const float move = wanted - (axis == 0 ? inner.x : inner.y);
  if (std::abs(move) < 0.01f) return;
  Axis(position, axis) += move;
  content->SetAnchoredPosition(position);
  // A glide still under way would carry the content off from the place just set.
  Axis(velocity, axis) = 0;
}

void ScrollRect::OnInitializePotentialDrag(PointerEvent&) { velocity = {}; }

void ScrollRect::OnBeginDrag(const PointerEvent& event) {
  if (!isActiveAndEnabled() || !content || view() == nullptr) return;
  const auto at = FingerOn(*view()->sceneObject(), event.position);
  if (!at) return;
  // `OnDrag` reckons from these two starting points and not from the event before, so the damping
  // at the ends does not add up.
  f_pointerStart = *at;
  f_contentStart = content->anchoredPosition();
  f_pulled = {};
  f_dragging = true;
}

void ScrollRect::OnDrag(const PointerEvent& event) {
  if (!f_dragging || !isActiveAndEnabled() || !content || view() == nullptr) return;
  const auto at = FingerOn(*view()->sceneObject(), event.position);
  if (!at) return;
  Vector2 position = f_contentStart + (*at - f_pointerStart);
  // `Excess` expects a move from where the content is now, not from where the drag began.
  const Vector2 excess = Excess(position - content->anchoredPosition());
  position += excess;
  if (movementType == ScrollMovement::Elastic) {
    const Vector2 size = view()->size();
    // The content was just put at its end, and now goes beyond it by the damped distance. The
    // excess points back inwards, hence the minus.
    if (excess.x != 0) position.x -= RubberBand(excess.x, size.x);
    if (excess.y != 0) position.y -= RubberBand(excess.y, size.y);
  }
  const Vector2 before = content->anchoredPosition();
  SetContentAnchoredPosition(position);
  // Counts the way the content really went, after locked axes and ends, summed over the events
  // until the next `HandleLate`.
  f_pulled += content->anchoredPosition() - before;
}

void ScrollRect::OnEndDrag(const PointerEvent&) { f_dragging = false; }

void ScrollRect::OnScroll(const PointerEvent& event) {
  if (!isActiveAndEnabled() || !content) return;
  const float turn = event.scrollDelta.y * scrollSensitivity;
  Vector2 position = content->anchoredPosition();
  if (vertical) position.y -= turn;
  else position.x += turn;
  // Elastic content may go past its end here, as `Glide` pulls it back later.
  if (movementType == ScrollMovement::Clamped) position += Excess(position - content->anchoredPosition());
  SetContentAnchoredPosition(position);
}

void ScrollRect::HandleEnable() {
  // Otherwise the first `HandleLate` could report a move made while this was disabled.
  if (content) f_lastPosition = content->anchoredPosition();
}

void ScrollRect::HandleDisable() {
  f_dragging = false;
  velocity = {};
}

void ScrollRect::HandleLate() {
  if (!content || view() == nullptr) return StopMovement();
  const float seconds = World::Current().clock().unscaledDeltaTime();
  if (seconds > 0 && !f_dragging) {
    Glide(seconds);
  } else if (seconds > 0 && inertia) {
    const Vector2 speed = f_pulled / seconds;
    // Closes in on the measured speed, by a fifth of the difference in 0.02 seconds. A finger that
    // rests before it lifts lets the velocity die away, so the content is not flung.
    velocity += (speed - velocity) * std::min(1.0f, seconds * 10);
  }
  f_pulled = {};
  if (!(content->anchoredPosition() == f_lastPosition)) {
    // Stored before the call, so that a move made by a listener is noticed the next time.
    f_lastPosition = content->anchoredPosition();
    onValueChanged(normalizedPosition());
  }
  UpdateScrollbars();
}

void ScrollRect::Glide(float seconds) {
  const Vector2 excess = Excess({});
  if (excess == Vector2() && velocity == Vector2()) return;
  const Vector2 start = content->anchoredPosition();
  Vector2 position = start;
  for (int axis = 0; axis < 2; axis++) {
    float& speed = Axis(velocity, axis);
    float& at = Axis(position, axis);
    const float beyond = Axis(excess, axis);
    if (movementType == ScrollMovement::Elastic && beyond != 0) {
      // A critically damped spring pulls it back to its end, and never past it.
      const float end = at + beyond, omega = 2 / std::max(0.0001f, elasticity), x = omega * seconds;
      // Stands in for e to the power of -x without calling it: for x = 1 it gives 0.3683 instead
      // of 0.3679. It stays between 0 and 1 even for long frames.
      const float fade = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
      // The content stands at `-beyond` from its end, so this is the spring's motion over the step
      // before it fades.
      const float pull = (speed - omega * beyond) * seconds;
      speed = (speed - omega * pull) * fade;
      at = end + (pull - beyond) * fade;
      // Coming from below, past means above the end; coming from above, it means at or below it.
      const bool past = (beyond > 0) == (at > end);
      if (past || (std::abs(speed) < REST_SPEED && std::abs(beyond) < 0.5f)) at = end, speed = 0;
    } else if (inertia) {
      // The rate is the share of speed left after one second, so 0.1 leaves a tenth, however many
      // frames that second has.
      speed *= trigonometry::Pow(decelerationRate, seconds);
      if (std::abs(speed) < REST_SPEED) speed = 0;
      at += speed * seconds;
    } else {
      speed = 0;
    }
  }
  if (movementType == ScrollMovement::Clamped) {
    // The content itself has not moved yet, so the distance from `start` is the right move to
    // test.
    const Vector2 over = Excess(position - start);
    position += over;
    if (over.x != 0) velocity.x = 0;
    if (over.y != 0) velocity.y = 0;
  }
  SetContentAnchoredPosition(position);
}

void ScrollRect::FollowScrollbar(const Scrollbar& bar) {
  // While `UpdateScrollbars` writes values to the bars, they must not move the content in turn.
  if (!f_updatingBars) SetNormalizedPosition(bar.value(), &bar == horizontalScrollbar ? 0 : 1);
}

void ScrollRect::UpdateScrollbars() {
  if (!horizontalScrollbar && !verticalScrollbar) return;
  f_updatingBars = true;
  const Vector2 at = normalizedPosition();
  const auto update = [&](Scrollbar* bar, ScrollbarVisibility visibility, int axis) {
    if (bar == nullptr) return;
    // Measured anew for each bar, since the horizontal one may just have resized the viewport.
    const Rect around = view()->rect(), inner = ContentIn(*view(), *content);
    const float seen = axis == 0 ? around.width : around.height, whole = axis == 0 ? inner.width : inner.height;
    bar->f_scrolled = this;
    // A view of 100 over content of 400 gives a handle of a quarter.
    bar->SetSize(whole > 0 ? seen / whole : 1);
    if (std::abs(bar->value() - Axis(at, axis)) > 0.0001f) bar->SetValue(Axis(at, axis));
    if (visibility == ScrollbarVisibility::Permanent) return;
    const bool needed = whole > seen + 0.01f;
    bar->sceneObject()->SetActive(needed);
    // Past this line `viewport` is set, because without it `view()` is the object's own rectangle.
    if (visibility != ScrollbarVisibility::AutoHideAndExpandViewport || view() == sceneObject()->rectTransform()) return;
    // The viewport takes all that the bar leaves, from the upper left corner on.
    const RectTransform* track = bar->sceneObject()->rectTransform();
    Vector2 low = viewport->anchorMin(), high = viewport->anchorMax(), size = viewport->sizeDelta();
    Vector2 place = viewport->anchoredPosition();
    const Vector2 pivot = viewport->pivot();
    // A horizontal bar takes away height, a vertical one width.
    const int across = 1 - axis;
    Axis(low, across) = 0, Axis(high, across) = 1;
    // With the anchors at 0 and 1, this is the difference from the parent's size, so a negative
    // value makes room for the bar.
    Axis(size, across) = needed && track != nullptr ? -Axis(track->size(), across) : 0;
    // For a bar of 20 and a pivot in the middle, the place is -10 across the width and 10 across
    // the height, which keeps the left and the upper edge where they are.
    Axis(place, across) = Axis(size, across) * (across == 0 ? pivot.x : pivot.y - 1);
    viewport->SetAnchors(low, high);
    viewport->SetSizeDelta(size);
    viewport->SetAnchoredPosition(place);
  };
  update(horizontalScrollbar, horizontalScrollbarVisibility, 0);
  update(verticalScrollbar, verticalScrollbarVisibility, 1);
  f_updatingBars = false;
}

}  // namespace engine

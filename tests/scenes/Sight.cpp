/*
 * Works out what a person could see and touch on the current screen. Look lets an Onlooker walk
 * the tree of active objects and project them through their canvas's camera. Whatever takes a
 * press is then probed with the raycasts that the event system uses, and sorted into buttons that
 * answer, ones that are asleep and ones that are dead; drawn texts and pictures are noted as
 * things. The result is a snapshot, so Button::IsAt casts again to learn whether a place still
 * reaches its button.
 */
#include "scenes/Sight.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Events.h"
#include "engine/Image.h"
#include "engine/RectTransform.h"
#include "engine/Scene.h"
#include "engine/Texture.h"
#include "ui/UIButton.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace {

// Visit, LookAtButton and IsAt all use this same mask. With different ones, a hit could lead to
// another object than the one that was listed as a button.
constexpr uint32_t PRESS = PointerHandler::Press | PointerHandler::Click;
/// Places on a button, in shares of its size: a part of it may lie behind another one.
constexpr std::array<Vector2, 9> PLACES{{{0.5f, 0.5f}, {0.25f, 0.5f}, {0.75f, 0.5f}, {0.5f, 0.25f}, {0.5f, 0.75f}, {0.1f, 0.1f}, {0.9f, 0.1f}, {0.1f, 0.9f}, {0.9f, 0.9f}}};

/// In pixels.
constexpr float SIZE_MIN = 4;

// The constructor does the whole walk, and afterwards only sight is of interest. Without an
// EventSystem it stays empty, things included.
class Onlooker {
 public:
  explicit Onlooker(const Scene& scene) : f_events(scene.FindComponent<EventSystem>()) {
    if (f_events == nullptr) return;
    for (SceneObject* root : scene.roots()) Visit(*root);
  }

  Sight sight;

 private:
  using Numbers = std::map<std::string, int32_t>;
  // Puts up to three parents in front: a "Buy" in "Row" in "List" in "Shop" in "Root" becomes
  // "Shop/List/Row/Buy", and the next of that name "Shop/List/Row/Buy#2". Buttons and things are
  // counted apart, so the same object may bear different numbers in the two.
  static std::string NameOf(const SceneObject& object, Numbers& numbers) {
    std::string name = object.name();
    const SceneObject* above = object.parent();
    for (int i = 0; above != nullptr && i < 3; above = above->parent(), ++i) name = above->name() + "/" + name;
    const int32_t number = ++numbers[name];
    return number == 1 ? name : name + "#" + std::to_string(number);
  }

  // An inactive object hides all that lies below it, so the walk ends there. Where only the canvas
  // or the camera is off, the children are still visited, since each looks up its own canvas.
  void Visit(SceneObject& object) {
    if (!object.activeSelf()) return;
    const auto* canvas = object.rectTransform() != nullptr ? object.GetComponentInParent<Canvas>() : nullptr;
    const Camera* camera = EventCamera(canvas);
    if (camera != nullptr && camera->isActiveAndEnabled() && canvas->enabled()) {
      // Has to be set before the two calls below, as IsOnScreen reads it. Canvases may have
      // different cameras, so it is set anew for each object.
      f_screen = camera->pixelRect();
      // Only the object that takes the press itself is a button. A label inside it leads to its
      // parent and is not listed a second time.
      if (FindPointerTarget(&object, PRESS) == &object) LookAtButton(object, *canvas, *camera);
      if (const auto* graphic = object.GetComponent<Graphic>(); graphic != nullptr && IsDrawn(*graphic))
        LookAtThing(*graphic, *camera);
    }
    for (SceneObject* child : object.children()) Visit(*child);
  }

  // Both alphas are multiplied: 0.5 and 0.03 make 0.015, which counts as not drawn.
  static bool IsDrawn(const Graphic& graphic) { return graphic.enabled() && graphic.color().a * graphic.tint().a > 0.02f; }
  static bool IsAnythingDrawn(const SceneObject& object) {
    if (!object.activeSelf()) return false;
    const auto* graphic = object.GetComponent<Graphic>();
    return (graphic != nullptr && IsDrawn(*graphic)) ||
           std::ranges::any_of(object.children(), [](const SceneObject* child) { return IsAnythingDrawn(*child); });
  }
  bool IsOnScreen(const Vector2& point) const {
    return point.x > f_screen.x && point.y > f_screen.y && point.x < f_screen.x + f_screen.width &&
           point.y < f_screen.y + f_screen.height;
  }
  /// A list shows its rows through a hole.
  static bool IsCutOff(const SceneObject& object, const Vector2& point) {
    // Begins at the parent, so a mask on the object itself does not count. A single mask that
    // leaves the point out is enough, and so is one on which the point cannot be placed.
    for (const SceneObject* above = object.parent(); above != nullptr; above = above->parent()) {
      if (above->GetComponent<Mask>() == nullptr || above->rectTransform() == nullptr) continue;
      const Rect rect = above->rectTransform()->rect();
      const auto own = FingerOn(*above, point);
      if (!own || own->x < rect.x || own->y < rect.y || own->x > rect.x + rect.width || own->y > rect.y + rect.height)
        return true;
    }
    return false;
  }

  void LookAtButton(SceneObject& object, const Canvas& canvas, const Camera& camera) {
    // Taken before any return, so that buttons which are shrunk or covered use up their number too
    // and the others keep theirs.
    std::string name = NameOf(object, f_buttons);
    const auto corners = object.rectTransform()->worldCorners();
    // Two opposite corners. A mirrored button has them the other way round, hence the absolute
    // values and minima further down.
    const Vector3 from = camera.WorldToScreenPoint(corners[0]), to = camera.WorldToScreenPoint(corners[2]);
    // What is closed has often shrunk to a point.
    if (std::abs(to.x - from.x) < SIZE_MIN || std::abs(to.y - from.y) < SIZE_MIN) return;
    const auto* button = object.GetComponent<Orvane::UIButton>();
    // Scroll bars, sliders and the like.
    const auto* control = button == nullptr ? object.GetComponent<Selectable>() : nullptr;
    bool silent = false;
    // Tries the middle first and stops at the first place where the button is the foremost hit.
    // With edges at 100 and 300, a share of 0.25 gives x = 150.
    for (const Vector2& place : PLACES) {
      const Vector2 point{from.x + (to.x - from.x) * place.x, from.y + (to.y - from.y) * place.y};
      if (!IsOnScreen(point)) continue;
      f_events->RaycastAll(point, f_hits);
      const auto takes = [&object](const RaycastHit2& hit) {
        return hit.object && FindPointerTarget(hit.object.get(), PRESS) == &object;
      };
      if (!f_hits.empty() && takes(f_hits.front())) {
        const bool asleep = (button != nullptr && !button->IsEnabledEvent()) || (control != nullptr && !control->interactable());
        (asleep ? sight.asleep : sight.buttons)
            .push_back({std::move(name), point, button != nullptr && !button->IsEnabled(),
                        {std::min(from.x, to.x), std::min(from.y, to.y), std::abs(to.x - from.x), std::abs(to.y - from.y)}, &object});
        return;
      }
      // Only the middle decides whether the button is silent: no hit there leads to it, nothing
      // lies in front, and no mask cuts it off. If the middle is off the screen, silent stays
      // false and the button is not called dead.
      if (&place == PLACES.data())
        silent = std::ranges::none_of(f_hits, takes) && (f_hits.empty() || LiesBefore(object, canvas, camera, f_hits.front())) &&
                 !IsCutOff(object, point);
    }
    if (silent && button != nullptr && button->enabled() && IsAnythingDrawn(object)) sight.dead.push_back(std::move(name));
  }
  // Compares camera depth first, then sorting order, and only when both are equal the tree, where
  // a child is drawn over what it lies in.
  static bool LiesBefore(const SceneObject& object, const Canvas& canvas, const Camera& camera, const RaycastHit2& hit) {
    if (camera.depth != hit.cameraDepth) return camera.depth > hit.cameraDepth;
    const int32_t order = canvas.sorting()->sortingOrder;
    return order != hit.sortingOrder ? order > hit.sortingOrder : object.IsChildOf(hit.object.get());
  }

  void LookAtThing(const Graphic& graphic, const Camera& camera) {
    std::string shows;
    if (graphic.IsA(TextGraphic::Class())) shows = "\"" + static_cast<const TextGraphic&>(graphic).text() + "\"";
    else if (graphic.IsA(TextMesh::Class())) shows = "\"" + static_cast<const TextMesh&>(graphic).text() + "\"";
    else if (graphic.IsA(ImageGraphic::Class())) shows = NameOfPicture(static_cast<const ImageGraphic&>(graphic).image);
    else if (graphic.IsA(RawImageGraphic::Class())) shows = NameOfPicture(static_cast<const RawImageGraphic&>(graphic).texture);
    else return;
    const auto corners = graphic.rectTransform()->worldCorners();
    const Vector3 middle = camera.WorldToScreenPoint((corners[0] + corners[2]) * 0.5f);
    // An empty text has become just its two quotes by now. NameOf is called after this test, so
    // only things that are kept use up a number.
    if (shows == "\"\"" || (corners[2] - corners[0]).Length() < 1e-3f || !IsOnScreen({middle.x, middle.y})) return;
    sight.things.emplace(NameOf(*graphic.sceneObject(), f_things), Sight::Thing{std::move(shows), {middle.x, middle.y}, graphic.sceneObject()});
  }
  template <class Picture>
  static std::string NameOfPicture(const std::shared_ptr<Picture>& picture) {
    return picture == nullptr ? "nothing" : picture->destroyed() ? std::string(Sight::ENDED) : picture->name;
  }

  const EventSystem* f_events;
  std::vector<RaycastHit2> f_hits;
  Numbers f_buttons, f_things;
  Rect f_screen;
};

}  // namespace

Sight Sight::Look(const Scene& scene) { return std::move(Onlooker(scene).sight); }

SceneObject* Sight::FindPulled(const Ref<SceneObject>& object) {
  return object ? FindPointerTarget(object.get(), PointerHandler::Drag) : nullptr;
}

// The button may have gone since Look, in which case its reference is empty.
bool Sight::Button::IsAt(const Vector2& place) const {
  if (!object) return false;
  std::vector<RaycastHit2> hits;
  object->scene().FindComponent<EventSystem>()->RaycastAll(place, hits);
  return !hits.empty() && hits.front().object && FindPointerTarget(hits.front().object.get(), PRESS) == object;
}

// With "Top/CloseAll" listed before "Close", asking for "Close" gives the second, as the first
// round accepts whole names only. The pointer leads into buttons and is lost with this Sight.
const Sight::Button* Sight::Find(std::string_view part) const {
  // A whole name before parts of others.
  for (const bool whole : {true, false})
    for (const Button& button : buttons)
      if (whole ? button.name == part : button.name.find(part) != button.name.npos) return &button;
  return nullptr;
}

const Sight::Button* Sight::FindAsleep(std::string_view name) const {
  const auto found = std::ranges::find(asleep, name, &Button::name);
  return found != asleep.end() ? &*found : nullptr;
}

std::string Sight::ListButtons() const {
  std::string list;
  for (const Button& button : buttons) list += button.name + "\n";
  return list;
}

// The map sorts by name, so the lines do not depend on the order of the walk, as those of
// ListButtons do.
std::string Sight::ListThings() const {
  std::string list;
  for (const auto& [name, thing] : things) list += name + " " + thing.shows + "\n";
  return list;
}

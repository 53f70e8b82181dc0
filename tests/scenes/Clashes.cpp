/*
 * Finds texts on the screen that are covered or cut off, and describes each case in a line. The
 * constructor of Reader walks the scene and notes every visible graphic as a rectangle in pixels,
 * then sorts them into drawing order. Tell compares each text with whatever is drawn after it. All
 * later steps rest on that order: a higher index lies in front.
 */
#include "scenes/Clashes.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Events.h"
#include "engine/Image.h"
#include "engine/RectTransform.h"
#include "engine/Scene.h"
#include "engine/Texture.h"

#include <algorithm>
#include <tuple>

using namespace engine;

namespace {

// The common part of two rectangles. Sides are held at zero or more, as two negative ones would
// multiply to a positive area: squares of 10 at 0 and at 20 would otherwise share 100.
Rect Cut(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(std::min(a.xMax(), b.xMax()) - x, 0.0f), std::max(std::min(a.yMax(), b.yMax()) - y, 0.0f)};
}
float Area(const Rect& rect) { return rect.width * rect.height; }

class Reader {
 public:
  explicit Reader(const Scene& scene) {
    // The first hole is wide enough to hold everything, until a mask on the way down narrows it.
    for (SceneObject* root : scene.roots()) Visit(*root, {-1e6f, -1e6f, 2e6f, 2e6f});
    // Stable, because graphics of equal depth and order must keep the order of the walk, with
    // parents before their children.
    std::ranges::stable_sort(f_drawn, {}, [](const Drawn& each) { return std::tuple(each.cameraDepth, each.order); });
  }

  std::vector<std::string> Tell() const {
    std::vector<std::string> clashes;
    for (size_t i = 0; i < f_drawn.size(); ++i) {
      const Drawn& text = f_drawn[i];
      if (!text.text || Area(text.all) <= 0) continue;
      if (const Drawn* over = FindOverList(i)) clashes.push_back(NameOf(*over) + " lies over a list, on " + NameOf(text));
      // A text that is covered altogether belongs to something below and is not meant to be read
      // now.
      if (IsHidden(i, text.place)) continue;
      const Rect seen = Cut(text.all, f_screen);
      // With the middle on the screen and less than 95% of the area to be seen, the text runs over
      // the edge. One with its middle outside is taken as waiting there, and one cut by a mask as
      // scrolled.
      if (Area(seen) < Area(text.all) * 0.95f && f_screen.Contains(text.all.center()) && !text.cut) clashes.push_back("the screen ends in " + NameOf(text));
      for (size_t j = i + 1; j < f_drawn.size(); ++j) {
        const Drawn& over = f_drawn[j];
        // Whatever opens over a screen lies before it, sharp or not, and may end in the midst of its texts.
        if (!IsOfOneLayout(text, over)) break;
        const Rect both = Cut(text.place, over.place);
        // Measured against the whole text and multiplied by its lines below: 5% of three lines
        // counts as 0.15 and is told, while 5% of a single line is not.
        const float share = Area(both) / Area(text.all);
        // Touching edges of less than 3 pixels do not count, nor does an overlap that something
        // further in front hides anyway.
        if (over.curtain || both.width < 3 || both.height < 3 || IsHidden(j, both)) continue;
        if (over.text) clashes.push_back(NameOf(over) + " lies over " + NameOf(text));
        else if (over.solid && share * static_cast<float>(text.lines) > 0.1f && share < 0.95f) clashes.push_back(NameOf(over) + " hides a part of " + NameOf(text));
      }
    }
    return clashes;
  }

 private:
  struct Drawn {
    const Graphic* graphic;
    float cameraDepth;
    int32_t order;
    /// In pixels, y up: what is seen of it, and the whole.
    Rect place, all;
    bool text, solid, cut;
    /// What hides a word of one line hides little of a long text.
    int32_t lines;
    /// Through which it is seen: that of a list, or the screen.
    Rect hole;
    /// No touch comes to whatever lies below.
    bool curtain = false;
  };

  static std::string NameOf(const Drawn& drawn) {
    const SceneObject* object = drawn.graphic->sceneObject();
    std::string name = object->name();
    for (int32_t i = 0; i < 3 && object->parent() != nullptr; ++i) object = object->parent(), name = object->name() + "/" + name;
    if (!drawn.text) return name;
    // Only Add sets text, and only for these two classes, so whatever is no TextMesh here is a
    // TextGraphic.
    const bool mesh = drawn.graphic->IsA(TextMesh::Class());
    return name + " \"" + (mesh ? static_cast<const TextMesh*>(drawn.graphic)->text() : static_cast<const TextGraphic*>(drawn.graphic)->text()) + "\"";
  }
  // Exact comparison of the depths works, as both are copied from their cameras.
  static bool IsOfOneLayout(const Drawn& a, const Drawn& b) { return a.order == b.order && a.cameraDepth == b.cameraDepth; }
  /// A bar on the rows of a list that can be touched: it spans them, and leaves most of them to be seen. No balloon, no page and no
  /// panel in their place.
  const Drawn* FindOverList(size_t i) const {
    const Drawn& text = f_drawn[i];
    const Drawn* first = nullptr;
    // A hole equal to the screen means that no mask narrows the text, so it stands in no list.
    for (size_t j = i + 1; j < f_drawn.size() && text.hole != f_screen; ++j) {
      const Drawn& over = f_drawn[j];
      if (IsOfOneLayout(text, over) || over.hole == text.hole) continue;
      // A curtain in front keeps touches from the list, so even a bar found before it no longer
      // matters.
      if (over.curtain) return nullptr;
      if (first == nullptr && over.solid && Cut(text.hole, over.place).width > text.hole.width * 0.8f &&
          Area(Cut(text.place, over.place)) > Area(text.place) * 0.1f && !IsHidden(j, over.place))
        first = &over;
    }
    // In a list 100 high, a bar over its full width that is 30 high is told, a page that is 60
    // high is not.
    return first != nullptr && Area(Cut(text.hole, first->place)) < Area(text.hole) * 0.5f ? first : nullptr;
  }
  /// Something solid lies before the whole place.
  bool IsHidden(size_t i, const Rect& place) const {
    // One graphic alone has to cover 95% of the place. Two halves side by side do not add up.
    return std::any_of(f_drawn.begin() + static_cast<std::ptrdiff_t>(i) + 1, f_drawn.end(), [&place](const Drawn& over) {
      return over.solid && Area(Cut(place, over.place)) > Area(place) * 0.95f;
    });
  }

  // The hole is passed by value, so what narrows it holds for this object and its children, but
  // not for its siblings.
  void Visit(SceneObject& object, Rect hole) {
    constexpr std::string_view CARD = "/child_";
    if (!object.activeSelf()) return;
    const auto* canvas = object.rectTransform() != nullptr ? object.GetComponentInParent<Canvas>() : nullptr;
    const Camera* camera = EventCamera(canvas);
    if (camera != nullptr && camera->isActiveAndEnabled() && canvas->enabled()) {
      f_screen = camera->pixelRect();
      // The next card waits beside the screen, and looks in.
      if (object.name().find(CARD) != std::string::npos)
        if (const Rect card = PlaceOf(object, object.rectTransform()->rect(), *camera); Area(Cut(card, f_screen)) < Area(card) * 0.95f) hole = Cut(hole, f_screen);
      if (auto* graphic = object.GetComponent<Graphic>(); graphic != nullptr && graphic->enabled()) {
        const Rect place = PlaceOf(object, object.rectTransform()->rect(), *camera);
        // Noted before the opacity is looked at, since even an invisible graphic catches touches.
        if (graphic->raycastTarget && canvas->GetComponent<GraphicRaycaster>() != nullptr && Area(Cut(place, f_screen)) > Area(f_screen) * 0.95f)
          f_drawn.push_back({graphic, camera->depth, canvas->sorting()->sortingOrder, place, place, false, false, false, 1, f_screen, true});
        if (graphic->color().a * graphic->tint().a > 0.3f) Add(*graphic, *canvas, *camera, hole);
      }
      // Comes after the object's own graphic, so that a mask cuts only its children.
      if (object.GetComponent<Mask>() != nullptr) hole = Cut(hole, PlaceOf(object, object.rectTransform()->rect(), *camera));
    }
    for (SceneObject* child : object.children()) Visit(*child, hole);
  }
  static Rect PlaceOf(const SceneObject& object, const Rect& part, const Camera& camera) {
    const Vector3 from = camera.WorldToScreenPoint(object.TransformPoint({part.x, part.y})), to = camera.WorldToScreenPoint(object.TransformPoint({part.xMax(), part.yMax()}));
    // What leans or is turned away stands in no rectangle.
    return to.x <= from.x || to.y <= from.y ? Rect() : Rect{from.x, from.y, to.x - from.x, to.y - from.y};
  }
  void Add(Graphic& graphic, const Canvas& canvas, const Camera& camera, const Rect& hole) {
    Rect part = graphic.rectTransform()->rect();
    bool text = true, solid = false;
    int32_t lines = 1;
    if (graphic.IsA(TextGraphic::Class())) {
      const auto& letters = static_cast<const TextGraphic&>(graphic);
      if (letters.text().empty()) return;
      const Vector2 size = letters.preferredSize(letters.wrap ? part.width : 0);
      const auto anchor = static_cast<int32_t>(letters.alignment);
      // The alignment counts from the top left in rows of three. With y up, the row is turned
      // round: 0 moves the text up by all the free height, 4 by half of it.
      part = {part.x + (part.width - size.x) * static_cast<float>(anchor % 3) / 2, part.y + (part.height - size.y) * static_cast<float>(2 - anchor / 3) / 2, size.x, size.y};
    } else if (graphic.IsA(TextMesh::Class())) {
      auto& letters = static_cast<TextMesh&>(graphic);
      // Otherwise the bounds and lines could still be those of the text before.
      if (letters.havePropertiesChanged()) letters.ForceMeshUpdate();
      part = letters.textBounds();
      if (!letters.characters().empty()) lines += letters.characters().back().line;
    } else {
      const auto* image = graphic.IsA(ImageGraphic::Class()) ? &static_cast<const ImageGraphic&>(graphic) : nullptr;
      text = false;
      const auto* raw = graphic.IsA(RawImageGraphic::Class()) ? &static_cast<const RawImageGraphic&>(graphic) : nullptr;
      // Only a nearly opaque graphic with a picture in it can hide something. Filled images are
      // left out, as they may show just a part.
      solid = graphic.color().a * graphic.tint().a > 0.9f &&
              (image != nullptr ? image->image != nullptr && image->type != ImageType::Filled : raw != nullptr && raw->texture != nullptr && raw->texture->name != "empty");
    }
    Rect all = PlaceOf(*graphic.sceneObject(), part, camera);
    // Letters leave air above and below them.
    if (text) all.y += all.height * 0.2f, all.height *= 0.6f;
    const Rect seen = Cut(Cut(all, hole), f_screen);
    if (Area(seen) <= 0) return;
    f_drawn.push_back({&graphic, camera.depth, canvas.sorting()->sortingOrder, seen, all, text, solid, Area(Cut(all, hole)) < Area(all) * 0.99f, lines, Cut(hole, f_screen)});
  }

  std::vector<Drawn> f_drawn;
  Rect f_screen;
};

}  // namespace

std::vector<std::string> FindClashes(const Scene& scene) { return Reader(scene).Tell(); }

/*
 * Builds a tree of scene objects from JSON and keeps it as a Template, from which Instantiate
 * makes clones. A reader walks the JSON from the root down: a part is created or copied from
 * another template, placed, given its components and then its children, and after these come the
 * words by which later users reach into it. Fields that hold references wait in a queue until the
 * whole tree stands, since they may name parts further on. Then the components hear that their
 * fields have changed. What cannot be read is reported through Expected, and reading goes on.
 */
#include "engine/Template.h"

#include "engine/ContentReader.h"
#include "engine/RectTransform.h"
#include "engine/Resources.h"
#include "engine/Text.h"
#include "engine/Theme.h"
#include "engine/World.h"

namespace engine {

namespace {

/// Parent of all templates in the scene.
struct TemplateShelf {
  Ref<SceneObject> object = World::Current().scene().CreateTemplate("templates");
};

/// What may be said of any part, in the order in which it takes effect.
constexpr std::string_view PLACE_WORDS[] = {"anchor", "pivot", "size", "margin", "at", "turn", "scale", "active", "layer", "tag"};

// A capital at the start or a dot anywhere marks a class. Describe looks for defined words first,
// so a word called "Title" still counts as a word.
bool IsComponentName(std::string_view name) {
  return !name.empty() && ((name[0] >= 'A' && name[0] <= 'Z') || name.find('.') != name.npos);
}

// Looks through lists and records for a reference at any place within. The limit on depth ends the
// search in records that contain lists of their own kind; a record more than four levels down
// counts as holding none.
bool HoldsReference(const FieldKind& kind, int depth = 0) {
  if (kind.type == FieldKind::Type::Reference) return true;
  if (kind.type == FieldKind::Type::List) return HoldsReference(*kind.element(), depth + 1);
  if (kind.type != FieldKind::Type::Record || depth > 4) return false;
  return std::ranges::any_of(kind.fields(), [&](const Field& field) { return HoldsReference(*field.kind, depth + 1); });
}

// The result points into the list of FieldsOf, and Later keeps it until the tree is complete. Null
// when the class has no such field.
const Field* FindField(const ClassInfo& info, std::string_view name) {
  for (const Field& field : classes::FieldsOf(info))
    if (field.name == name) return &field;
  return nullptr;
}

/// "top left", "wide", "bottom wide", "fill": the middle where nothing is said.
bool ParseAnchor(std::string_view text, Vector2& min, Vector2& max) {
  // Words change only their own axis, and later ones win: "bottom wide" gives min {0, 0} and max
  // {1, 0}, "top left" gives {0, 1} for both. An empty text or two blanks in a row leave an empty
  // piece, which is refused as an unknown word.
  min = max = {0.5f, 0.5f};
  for (std::string_view word : Split(text, " ")) {
    if (word == "left") min.x = max.x = 0;
    else if (word == "right") min.x = max.x = 1;
    else if (word == "bottom") min.y = max.y = 0;
    else if (word == "top") min.y = max.y = 1;
    else if (word == "wide") min.x = 0, max.x = 1;
    else if (word == "tall") min.y = 0, max.y = 1;
    else if (word == "fill") min = {0, 0}, max = {1, 1};
    else if (word != "center") return false;
  }
  return true;
}

}  // namespace

class TemplateReader final : public ContentReader {
 public:
  TemplateReader(Template& result, const std::string& file) : ContentReader(file), f_template(result) {}

  void ReadTree(const Json& json) {
    SceneObject* shelf = World::Current().State<TemplateShelf>().object;
    // While this runs f_root is still null; it is set before the first reference is read, because
    // ReadReference stops its climb there.
    f_root = MakePart(json, f_template.name, shelf);
    f_template.f_object = f_root;
    f_template.f_inside = f_insides[f_root];
    // Read in the order in which they were queued, so of two values for one field the later is
    // read last.
    for (const Later& later : std::exchange(f_later, {})) {
      f_owner = later.component->sceneObject();
      Read(*later.field->kind, later.field->In(later.component), later.json);
    }
    // Comes after the references, so that HandleFieldsChanged finds them set. It covers copied
    // parts too, and a part's components hear it before those of its children.
    TellFieldsChanged(*f_root);
  }

 private:
  static void TellFieldsChanged(SceneObject& part) {
    for (Component* component : part.components()) component->HandleFieldsChanged();
    for (SceneObject* child : part.children()) TellFieldsChanged(*child);
  }

  /// A field with references, filled once all parts are there.
  struct Later {
    Component* component;
    const Field* field;
    Json json;
  };

  // A "use" that cannot be found still gives a new, plain part, so the rest of the description has
  // something to go to. Describe is then told that the template is lost and does not report words
  // which that template may have defined.
  SceneObject* MakePart(const Json& json, const std::string& name, SceneObject* parent) {
    SceneObject* part = nullptr;
    if (!json.IsObject()) Expected(json, "a part in { }");
    if (const Json* use = json.Find("use")) part = Use(*use, parent);
    const bool used = part != nullptr;
    if (used) part->SetName(name);
    else part = World::Current().scene().Create(name, parent);
    Describe(json, *part, json.Find("use") && !used);
    return part;
  }

  // Copies another template below `parent`, along with its words and its "inside", both redirected
  // from the original parts to their twins in the copy. A style of the theme comes before a
  // template of the same name.
  SceneObject* Use(const Json& json, SceneObject* parent) {
    const std::string& name = json.AsText();
    std::shared_ptr<Template> used = Theme::Get().FindStyle(name);
    if (!used) used = Resources::Get().Load<Template>(name);
    if (!used || !used->object()) {
      Expected(json, "a style of the theme or the path of another template, not \"" + name + "\"");
      return nullptr;
    }
    SceneObject* copy = World::Current().scene().Clone(*used->object(), parent);
    std::unordered_map<const SceneObject*, SceneObject*> twins;
    Pair(*used->object(), *copy, twins);
    // Taking the words over lets this description say them, and also those who use the finished
    // template. A target that is null stays null, as the map has no twin for it.
    for (Template::Word word : used->f_words) {
      word.owner = twins[word.owner];
      word.target = twins[word.target];
      f_template.f_words.push_back(std::move(word));
    }
    // The copies go on pointing to what the used template refers to, also when nobody else holds that any longer.
    f_template.f_referred.insert(f_template.f_referred.end(), used->f_referred.begin(), used->f_referred.end());
    f_insides[copy] = used->f_inside ? twins[used->f_inside] : nullptr;
    return copy;
  }
  // Walks both trees in step by child index, so it needs a copy with the same shape and order as
  // its source, and must run before anything is added to the copy.
  static void Pair(const SceneObject& source, SceneObject& copy, std::unordered_map<const SceneObject*, SceneObject*>& twins) {
    twins[&source] = &copy;
    for (int32_t i = 0; i < source.childCount(); ++i) Pair(*source.child(i), *copy.child(i), twins);
  }

  /// `lost`: the template that may know further words was not found, which has been told already.
  void Describe(const Json& json, SceneObject& part, bool lost = false) {
    // The order of steps matters. The rectangle comes first because placing works on it; parts
    // come before "words" and "inside" because these name parts by path.
    if (!part.rectTransform()) LayOut(json, part);
    // Goes by the order of PLACE_WORDS and not by that of the JSON: a margin is worked out from
    // the pivot, and "at" has the last word on the position. Where a template has defined a word
    // of the same name, that one is said in the loop below instead.
    for (std::string_view word : PLACE_WORDS)
      if (const Json* value = json.Find(word); value && !FindWord(part, word)) Place(part, word, *value);
    for (const JsonMember& member : json.Members()) {
      const std::string& name = member.name;
      if (name == "use" || name == "parts" || name == "words" || name == "inside") continue;
      if (FindWord(part, name)) {
        Say(part, name, member.value);
      } else if (IsComponentName(name)) {
        AddComponents(part, name, member.value);
      } else if (!lost && std::ranges::find(PLACE_WORDS, name) == std::end(PLACE_WORDS)) {
        Expected(member.value, Known(part) + ", not \"" + name + "\"");
      }
    }
    if (const Json* parts = json.Find("parts")) AddParts(*parts, part);
    if (const Json* words = json.Find("words")) DefineWords(*words, part);
    // Set after AddParts, so the parts listed beside it still go to the part itself or to the
    // "inside" of the used template. The new place holds for those who add parts later.
    if (const Json* inside = json.Find("inside")) {
      f_insides[&part] = part.FindPath(inside->AsText());
      if (!f_insides[&part]) Expected(*inside, "the path of a part");
    }
  }

  /// A part below a rectangle is a rectangle too, and fills it as long as nothing else is said.
  void LayOut(const Json& json, SceneObject& part) {
    const bool below = part.parent() && part.parent()->rectTransform();
    const bool sized = json.Find("size"), anchored = json.Find("anchor");
    // Without a rectangle above and without a word that needs one, the part keeps its plain
    // transform.
    if (!below && !sized && !anchored && !json.Find("pivot")) return;
    RectTransform* rect = part.AddComponent<RectTransform>();
    rect->SetSizeDelta({});
    rect->SetAnchoredPosition({});
    // With anchors at the corners and a size delta of zero the rectangle matches its parent. A
    // given size or anchor rules this out, since a size would otherwise be added to that of the
    // parent.
    if (below && !sized && !anchored) rect->SetAnchors({0, 0}, {1, 1});
  }

  // Carries out one of the PLACE_WORDS, either for the part described or for the target of a
  // defined word. Both lambdas start from the current value, so what Read does not write stays as
  // it was.
  bool Place(SceneObject& part, std::string_view word, const Json& json) {
    RectTransform* rect = part.rectTransform();
    const auto vector = [&](Vector3 value) {
      Read(*KindOf<Vector3>(), &value, json);
      return value;
    };
    const auto pair = [&](Vector2 value) {
      Read(*KindOf<Vector2>(), &value, json);
      return value;
    };
    // LayOut has not provided for a margin alone outside a rectangle, nor for a defined word that
    // sends a size to a plain target.
    if (!rect && (word == "anchor" || word == "pivot" || word == "size" || word == "margin"))
      rect = part.AddComponent<RectTransform>();
    if (word == "anchor") {
      Vector2 min, max;
      // Four numbers give both corners: [0, 0.5, 1, 1] is the upper half, with min {0, 0.5} and
      // max {1, 1}.
      if (json.IsList() && json.Size() == 4) {
        Vector4 sides;
        Read(*KindOf<Vector4>(), &sides, json);
        min = {sides.x, sides.y}, max = {sides.z, sides.w};
      } else if (!ParseAnchor(json.AsText(), min, max)) {
        Expected(json, "an anchor such as \"top left\", \"bottom wide\" or \"fill\"");
        return true;
      }
      rect->SetAnchors(min, max);
    } else if (word == "pivot") {
      rect->SetPivot(pair(rect->pivot()));
    } else if (word == "size") {
      rect->SetSizeDelta(pair(rect->sizeDelta()));
    } else if (word == "margin") {
      SetMargin(*rect, json);
    } else if (word == "at") {
      if (rect) {
        // In a rectangle x and y count from the anchors, while z remains part of the local
        // position. The anchored position is set last, so x and y hold whatever the call before
        // does to them.
        const Vector3 place = vector({rect->anchoredPosition().x, rect->anchoredPosition().y, part.localPosition().z});
        part.SetLocalPosition({part.localPosition().x, part.localPosition().y, place.z});
        rect->SetAnchoredPosition({place.x, place.y});
      } else {
        part.SetLocalPosition(vector(part.localPosition()));
      }
    } else if (word == "turn") {
      // A single number turns in the plane: 90 becomes {0, 0, 90}.
      part.SetLocalEulerAngles(json.IsNumber() ? Vector3(0, 0, json.AsFloat()) : vector(part.localEulerAngles()));
    } else if (word == "scale") {
      part.SetLocalScale(vector(part.localScale()));
    } else if (word == "active") {
      bool active = part.activeSelf();
      Read(*KindOf<bool>(), &active, json);
      part.SetActive(active);
    } else if (word == "layer") {
      Read(*KindOf<int32_t>(), &part.layer, json);
    } else if (word == "tag") {
      Read(*KindOf<std::string>(), &part.tag, json);
    } else {
      return false;
    }
    return true;
  }

  /// Distances from the left, bottom, right and top of the anchors.
  void SetMargin(RectTransform& rect, const Json& json) {
    Vector4 sides;
    Read(*KindOf<Vector4>(), &sides, json);
    // Margins of 10, 20, 30 and 40 give a size delta of {-40, -60}. With the pivot in the middle
    // the position is {10 - 20, 20 - 30} = {-10, -10}. This replaces an earlier "size", and the
    // pivot has to be final by now.
    const Vector2 size{-sides.x - sides.z, -sides.y - sides.w};
    rect.SetSizeDelta(size);
    rect.SetAnchoredPosition({sides.x + size.x * rect.pivot().x, sides.y + size.y * rect.pivot().y});
  }

  // Changes parts that are there already and makes the others, which go below "inside" if the used
  // template named such a place, or else below the part itself.
  void AddParts(const Json& json, SceneObject& part) {
    if (!json.IsObject()) return Expected(json, "parts by name in { }");
    SceneObject* inside = f_insides[&part];
    if (!inside) inside = &part;
    // Parts that the used template brought are changed in place, each once.
    std::vector<SceneObject*> inherited(inside->children().begin(), inside->children().end());
    // Children of the part itself can be changed as well, but of two with the same name the one
    // below "inside" is found first.
    if (inside != &part) inherited.insert(inherited.end(), part.children().begin(), part.children().end());
    for (const JsonMember& member : json.Members()) {
      const auto known = std::ranges::find_if(inherited, [&](SceneObject* p) { return p && p->name() == member.name; });
      if (known == inherited.end()) {
        MakePart(member.value, member.name, inside);
      } else {
        if (const Json* use = member.value.Find("use")) Expected(*use, "no \"use\" in a part that the used template has already");
        Describe(member.value, *std::exchange(*known, nullptr));
      }
    }
  }

  // A list describes several components of one class. Where a copied part has one already, the
  // first item changes it and the second adds another; a single object changes the first or adds
  // it.
  void AddComponents(SceneObject& part, const std::string& name, const Json& json) {
    const ClassInfo* info = classes::Find(name);
    if (!info || !info->make) return Expected(json, "a known component class, not \"" + name + "\"");
    size_t count = 0;
    const auto next = [&] {
      size_t place = 0;
      // Counts components of exactly this class. One added for an earlier item is counted too, so
      // `count` leads on to the next.
      for (Component* component : part.components())
        if (&component->classInfo() == info && place++ == count) return component;
      return part.AddComponent(*info);
    };
    if (!json.IsList()) return FillComponent(*next(), json);
    for (const Json& item : json.Items()) FillComponent(*next(), item), ++count;
  }

  void FillComponent(Component& component, const Json& json) {
    if (!json.IsObject()) return Expected(json, "fields in { }");
    for (const JsonMember& member : json.Members()) {
      // A field of the class called "enabled" goes before the switch of the component.
      if (const Field* field = FindField(component.classInfo(), member.name)) {
        Fill(component, *field, member.value);
      } else if (member.name == "enabled" && member.value.kind() == Json::Kind::Bool) {
        component.SetEnabled(member.value.AsBool());
      } else {
        UnknownMember(member, classes::FieldsOf(component.classInfo()));
      }
    }
  }

  // One reference anywhere inside puts off the whole field, including the plain values beside it.
  void Fill(Component& component, const Field& field, const Json& json) {
    if (HoldsReference(*field.kind)) f_later.push_back({&component, &field, json});
    else Read(*field.kind, field.In(&component), json);
  }

  // Words

  const Template::Word* FindWord(const SceneObject& part, std::string_view name) const {
    // Words belong to the part at which they are said, so two copies of one template keep theirs
    // apart.
    for (const Template::Word& word : f_template.f_words)
      if (word.owner == &part && word.name == name) return &word;
    return nullptr;
  }

  // One name may have several targets, and the value goes to each that still exists.
  void Say(const SceneObject& part, const std::string& name, const Json& json) {
    // A copy: the value may describe something that brings words of its own.
    const std::vector<Template::Word> words = f_template.f_words;
    for (const Template::Word& word : words) {
      if (word.owner != &part || word.name != name || !word.target) continue;
      if (!word.component) {
        Place(*word.target, word.field, json);
      } else if (Component* component = word.target->GetComponent(*word.component)) {
        // The field is there: DefineWords keeps a word with a component only after finding that
        // field.
        Fill(*component, *FindField(*word.component, word.field), json);
      }
    }
  }

  /// "text": "label:UIText.text", or a list of such targets; "width": "bar:size" stands for a word of the part itself.
  void DefineWords(const Json& json, SceneObject& part) {
    // These words serve those who use the template. Describe calls this after it has handled the
    // members of the same object, so they have no effect on that object itself.
    if (!json.IsObject()) return Expected(json, "words with their targets in { }");
    for (const JsonMember& member : json.Members()) {
      // Entries from here on are the new ones, and the removal below must spare them.
      const size_t before = f_template.f_words.size();
      const std::vector<Json> one{member.value};
      for (const Json& target : member.value.IsList() ? member.value.Items() : one) {
        const std::string& text = target.AsText();
        const size_t colon = text.find(':');
        SceneObject* object = colon == text.npos ? &part : part.FindPath(text.substr(0, colon));
        const std::string rest = colon == text.npos ? text : text.substr(colon + 1);
        Template::Word word{member.name, &part, object, nullptr, rest};
        bool known = object && std::ranges::find(PLACE_WORDS, rest) != std::end(PLACE_WORDS);
        // The last point separates the field, so a class name may have points of its own:
        // "label:game.Title.text" is the field "text" of "game.Title" at the part "label".
        if (const size_t point = rest.rfind('.'); object && point != rest.npos) {
          word.component = classes::Find(rest.substr(0, point));
          word.field = rest.substr(point + 1);
          known = word.component && object->GetComponent(*word.component) && FindField(*word.component, word.field);
        }
        if (known) f_template.f_words.push_back(std::move(word));
        else Expected(target, "the field of a part, such as \"label:UIText.text\"");
      }
      // A word said anew replaces the one that the used template brought.
      const auto old =
          std::remove_if(f_template.f_words.begin(), f_template.f_words.begin() + before,
                         [&](const Template::Word& word) { return word.owner == &part && word.name == member.name; });
      f_template.f_words.erase(old, f_template.f_words.begin() + before);
    }
  }

  std::string Known(const SceneObject& part) const {
    std::string known = "use, parts, words, inside";
    for (std::string_view word : PLACE_WORDS) known += ", " + std::string(word);
    for (const Template::Word& word : f_template.f_words)
      if (word.owner == &part) known += ", " + word.name;
    return "a component or one of " + known;
  }

  /// A path below the part itself, below one of those above it, "." for itself, or another template.
  void ReadReference(const FieldKind& kind, void* value, const Json& json) override {
    // An explicit null clears the reference. Otherwise the nearest match wins: the path is tried
    // from the owner, then from its parent, and so on up to the root.
    if (json.IsNull()) return kind.setReference(value, nullptr);
    SceneObject* found = json.AsText() == "." ? f_owner : nullptr;
    for (SceneObject* from = f_owner; !found && json.IsText(); from = from->parent()) {
      found = from->FindPath(json.AsText());
      // Going further would lead to the shelf, where a path could find parts of other templates.
      if (from == f_root) break;
    }
    if (!found) {
      if (auto other = Resources::Get().Load<Template>(json.AsText())) {
        found = other->object();
        // Must be held: a Template destroys its object when it goes, and the reference would lose
        // its target.
        f_template.f_referred.push_back(std::move(other));
      }
    }
    const ClassInfo& info = *kind.classInfo();
    Object* target = found;
    // A reference to a SceneObject takes the part itself, one to a component class looks for that
    // component on it.
    if (found && &info != &SceneObject::Class()) target = found->GetComponent(info);
    if (target) kind.setReference(value, target);
    else
      Expected(json, "the path of a part or template" +
                         (&info == &SceneObject::Class() ? "" : " with a component " + std::string(info.name)));
  }

  Template& f_template;
  SceneObject* f_root = nullptr;
  SceneObject* f_owner = nullptr;  // of the component whose references are being read
  std::vector<Later> f_later;
  // Where children added to a part go; a null or missing entry means the part itself.
  std::unordered_map<const SceneObject*, SceneObject*> f_insides;
};

std::shared_ptr<Template> Template::Read(const Json& json, const std::string& file, std::string name) {
  auto result = std::make_shared<Template>();
  // Has to come before ReadTree, which names the root after it.
  result->name = std::move(name);
  TemplateReader(*result, file).ReadTree(json);
  return result;
}

Template::~Template() { OnDestroy(); }

// Runs again from the destructor; by then f_object is null if the object was destroyed before, and
// nothing happens.
void Template::OnDestroy() {
  if (f_object) f_object->scene().DestroyNow(f_object);
}

SceneObject* Template::Instantiate(SceneObject* parent) const {
  return f_object ? f_object->scene().Clone(*f_object, parent) : nullptr;
}

}  // namespace engine

/*
 * Checks how content files become assets and objects. Each fixture test writes JSON into a
 * temporary content folder, loads it through Resources by name and type, and looks at the objects
 * a Template makes or at the animation, mesh or text that was read. Faults reach the world's
 * reportError and are gathered in a list, so tests compare their exact places and wording. The
 * shared theme supplies the colours, sizes, pictures and styles that the layouts name. The last
 * test needs no folder and asks for the skins and font of plain widgets.
 */
#include "engine/Animator.h"
#include "engine/ContentFolder.h"
#include "engine/Font.h"
#include "engine/Image.h"
#include "engine/Mesh.h"
#include "engine/RectTransform.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/World.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using namespace engine;

namespace {

// Stands in for a real component with one field of each kind a template can fill: a text, a
// colour, an asset, a reference and a list of references.
class Badge final : public Component {
 public:
  DECLARE_CLASS()
  std::string text = "?";
  Color color;
  std::shared_ptr<Image> image;
  Ref<SceneObject> frame;
  std::vector<Ref<Badge>> friends;
  // Counts the calls of HandleAwake. It is not among the registered fields, so content cannot set
  // it.
  int awakened = 0;

  void HandleAwake() override { ++awakened; }
};
// The names given here are the keys that JSON may use, and a message about an unknown field lists
// them in this order.
DEFINE_CLASS(Badge, Component, "Badge", FIELD(Badge, text), FIELD(Badge, color), FIELD(Badge, image), FIELD(Badge, frame),
             FIELD(Badge, friends))

/// A world whose content is a folder of the test's own.
class TemplateTest : public testing::Test {
 protected:
  // Runs anew for each test. The content folder is set before the theme is written and before
  // anything is loaded from it.
  TemplateTest() {
    static const ClassInfo* const CLASSES[] = {&Badge::Class(), &RectTransform::Class()};
    classes::Add(CLASSES);
    folder = std::filesystem::temp_directory_path() / ("content-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    SetContentFolder(folder.string());
    // Faults are collected instead of printed, so a test can demand that there are none.
    world.reportError = [this](std::string_view text) { errors.emplace_back(text); };
    // The words of a style are shorthands that lead to a field of one of its parts, or to several:
    // "color" of a button sets both the ground and the label.
    Write("Theme.json", R"({
      "colors": {"accent": "#FF8000"}, "sizes": {"big": 40},
      "pictures": {"dot": {"size": [10, 10], "shapes": [{"shape": "circle"}]}},
      "styles": {
        "plain": {"Badge": {}},
        "label": {"size": [100, "big"], "Badge": {"text": "label"}, "words": {"text": "Badge.text"}},
        "button": {
          "size": [200, 80],
          "parts": {"ground": {"Badge": {"image": "dot"}}, "label": {"use": "label"}},
          "words": {"text": "label:Badge.text", "color": ["ground:Badge.color", "label:Badge.color"], "icon": "ground:active"}
        },
        "window": {"size": [300, 300], "parts": {"shade": {}, "panel": {}}, "inside": "panel"}
      }})");
  }
  ~TemplateTest() override {
    SetContentFolder("");
    std::filesystem::remove_all(folder);
  }

  // Makes the folders in between as needed. The stream closes at the end of the statement, so the
  // file can be loaded straight after.
  void Write(const std::string& name, std::string_view text) {
    std::filesystem::create_directories((folder / name).parent_path());
    std::ofstream(folder / name) << text;
  }
  // Writes the layout, loads it by its name without the ending and makes one copy. Gives null if
  // the file cannot be read as a template.
  SceneObject* Make(const std::string& name, std::string_view text) {
    Write(name + ".json", text);
    const auto made = Resources::Get().Load<Template>(name);
    return made ? made->Instantiate() : nullptr;
  }
  // The path must lead to an object, since the result of FindPath is used unchecked.
  Badge* BadgeAt(SceneObject* object, std::string_view path) { return object->FindPath(path)->GetComponent<Badge>(); }

  std::filesystem::path folder;
  World world;
  std::vector<std::string> errors;
};

TEST_F(TemplateTest, ALayoutTakesStylesAndChangesThemInPlace) {
  // The window puts new parts inside its panel, but "shade" names a part it already has, so that
  // one is changed where it stands. The root therefore keeps two children.
  SceneObject* menu = Make("Menus/ask", R"({
    "use": "window",
    "parts": {
      "plain": {"use": "plain"},
      "button_yes": {"use": "button", "text": "Yes", "color": "accent 50%", "at": [70, -100]},
      "button_no": {"use": "button", "parts": {"label": {"text": "No", "at": [0, 5]}, "mark": {"size": [8, 8]}}},
      "shade": {"active": false}
    }})");
  EXPECT_EQ(errors, std::vector<std::string>());
  EXPECT_EQ(menu->name(), "ask");
  EXPECT_FALSE(menu->FindPath("shade")->activeSelf());
  EXPECT_EQ(menu->childCount(), 2);
  EXPECT_EQ(BadgeAt(menu, "panel/button_yes/label")->text, "Yes");
  // The accent is #FF8000, so green is 0x80 = 128 of 255, and "50%" sets the alpha.
  EXPECT_EQ(BadgeAt(menu, "panel/button_yes/ground")->color, (Color{1, 128 / 255.f, 0, 0.5f}));
  EXPECT_EQ(BadgeAt(menu, "panel/button_no/label")->text, "No");
  // A part put together from a style and its changes must still wake only once.
  EXPECT_EQ(BadgeAt(menu, "panel/button_no/label")->awakened, 1);
  // The ground and label come from the style and the mark is added to them.
  EXPECT_EQ(menu->FindPath("panel/button_no")->childCount(), 3);

  const RectTransform* yes = menu->FindPath("panel/button_yes")->rectTransform();
  EXPECT_EQ(yes->size(), Vector2(200, 80));
  EXPECT_EQ(yes->anchoredPosition(), Vector2(70, -100));
  EXPECT_EQ(menu->FindPath("panel")->rectTransform()->size(), Vector2(300, 300));
  ASSERT_TRUE(menu->FindPath("panel/plain")->rectTransform());
  // This style gives no size, so the part fills the panel around it.
  EXPECT_EQ(menu->FindPath("panel/plain")->rectTransform()->size(), Vector2(300, 300));
  // The height is the theme's "big", 40. Moving the label in the layout leaves the size from the
  // style alone.
  EXPECT_EQ(menu->FindPath("panel/button_no/label")->rectTransform()->size(), Vector2(100, 40));

  const auto& image = BadgeAt(menu, "panel/button_yes/ground")->image;
  ASSERT_TRUE(image);
  // Both buttons name the same picture and must share one image instead of each drawing its own.
  EXPECT_EQ(image, BadgeAt(menu, "panel/button_no/ground")->image);
  EXPECT_EQ(image->name, "dot");
  // Bounds are in units of 100 pixels, so the 10 pixels of the dot are 0.1 wide.
  EXPECT_FLOAT_EQ(image->bounds().width * 100, 10);
}

TEST_F(TemplateTest, ReferencesPointIntoEachCopy) {
  // The paths are looked up from the part outwards: "c" is a sibling of b, "z" lies one level
  // further up, and "." is the part itself.
  const auto made = [&](SceneObject* root) {
    const Badge* badge = BadgeAt(root, "a/b");
    EXPECT_EQ(badge->frame, root->FindPath("a/c"));
    ASSERT_EQ(badge->friends.size(), 2u);
    EXPECT_EQ(badge->friends[0], BadgeAt(root, "z"));
    EXPECT_EQ(badge->friends[1], badge);
  };
  SceneObject* first = Make("Models/pair", R"({
    "parts": {"a": {"parts": {"b": {"Badge": {"frame": "c", "friends": ["z", "."]}}, "c": {"at": [1, 2, 3], "turn": 90}}},
              "z": {"Badge": {}}}})");
  EXPECT_EQ(errors, std::vector<std::string>());
  made(first);
  // The second copy is placed inside the first, where a careless lookup could find the parts of
  // the outer one. Its references must still lead to its own.
  made(Resources::Get().Load<Template>("Models/pair")->Instantiate(first));
  EXPECT_EQ(first->FindPath("a/c")->localPosition(), Vector3(1, 2, 3));
  // A turn of one number is about the z axis.
  EXPECT_EQ(first->FindPath("a/c")->localEulerAngles(), Vector3(0, 0, 90));
  EXPECT_EQ(first->rectTransform(), nullptr);
}

TEST_F(TemplateTest, WhatAUsedTemplateRefersToStaysWithItsUsers) {
  Write("Images/digits.json", R"({"Badge": {"text": "digits"}})");
  Write("Menus/tile.json", R"({"Badge": {"friends": ["Images/digits"]}})");
  Write("Menus/square.json", R"({"use": "Menus/tile"})");
  Write("Menus/area.json", R"({"parts": {"square": {"use": "Menus/square"}}})");
  const auto area = Resources::Get().Load<Template>("Menus/area");
  // Only the area is held here. The digits hang on it through square and tile, and dropping them
  // would leave the reference in the new copy empty.
  Resources::Get().UnloadUnused();
  const Badge* badge = BadgeAt(area->Instantiate(), "square");
  ASSERT_TRUE(badge->friends.front());
  EXPECT_EQ(badge->friends.front()->text, "digits");
  EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(TemplateTest, WhatIsWrongIsNamedAndLeftOut) {
  // Each fault costs only the value it is in: the text keeps its default and the part "kept" is
  // made, although its style and a number of its size are wrong.
  SceneObject* object = Make("wrong", "{\n"
                                      "  \"Badge\": {\"text\": 5, \"colour\": \"accent\",\n"
                                      "    \"color\": \"pink\", \"image\": \"dog\", \"frame\": \"nowhere\"},\n"
                                      "  \"Budge\": {},\n"
                                      "  \"place\": 1,\n"
                                      "  \"parts\": {\"kept\": {\"use\": \"wrong\", \"size\": [5, \"huge\"]}}\n}");
  ASSERT_TRUE(object);
  ASSERT_TRUE(object->FindPath("kept"));
  EXPECT_EQ(object->GetComponent<Badge>()->text, "?");
  const char* starts[] = {"wrong.json:2:21: expected a text", "wrong.json:2:34: expected one of the fields text, color",
                          "wrong.json:3:14: expected a colour", "wrong.json:3:31: expected the name of a fitting asset, not \"dog\"",
                          "wrong.json:4:12: expected a known component class, not \"Budge\"", "wrong.json:5:12: expected a component or one of",
                          "wrong.json:6:29: expected a style", "wrong.json:6:50: expected a number",
                          "wrong.json:3:47: expected the path of a part or template"};
  // Stops the test on a different count, since the loop below uses the same index for both lists.
  ASSERT_EQ(errors.size(), std::size(starts)) << testing::PrintToString(errors);
  for (size_t i = 0; i < errors.size(); ++i) EXPECT_TRUE(errors[i].starts_with(starts[i])) << errors[i];

  errors.clear();
  // Broken JSON, unlike a wrong value, gives no template at all. The column is that of the brace
  // where a comma or bracket was due.
  EXPECT_EQ(Make("broken", "{\"size\": [1, 2}"), nullptr);
  EXPECT_EQ(errors, std::vector<std::string>{"broken.json:1:15: expected \",\" or \"]\" after a value"});
}

TEST_F(TemplateTest, ResourcesAreFoundByTypeAndMissesAreSilent) {
  Write("Texts/hello.txt", "one\ntwo");
  Write("Texts/hello.json", "{}");
  Write("Models/post.mesh.json",
        R"({"primitives": [{"shape": "cylinder", "size": [1, 2, 1]}, {"at": [0, 3, 0], "color": "accent"}]})");
  Resources& resources = Resources::Get();
  EXPECT_EQ(resources.Load<TextAsset>("Texts/hello")->text, "one\ntwo");
  // The text and the layout share a name, and the type asked for decides which file is read.
  // Asking twice gives the same asset.
  EXPECT_EQ(resources.Load<Template>("Texts/hello"), resources.Load<Template>("Texts/hello"));
  EXPECT_EQ(resources.Load<Image>("Texts/hello"), nullptr);
  // The path leads back to a file that exists, but a name that climbs out of the content folder
  // finds nothing.
  EXPECT_EQ(resources.Load<TextAsset>("../" + folder.filename().string() + "/Texts/hello"), nullptr);
  const auto post = resources.Load<Mesh>("Models/post");
  // The second primitive has its centre at 3 and the default height of 1, so its top is at 3 +
  // 0.5. The cylinder only reaches 1.
  EXPECT_EQ(post->bounds.max().y, 3.5f);
  EXPECT_NE(post->colors.front(), post->colors.back()) << "each primitive has its own colour";
  EXPECT_EQ(resources.Load<Mesh>("torus")->bounds.extents.x, 0.5f);
  EXPECT_EQ(resources.Load<Mesh>("sphere"), Mesh::Get(Mesh::Primitive::Sphere));
  const auto missing = resources.LoadAsync<Template>("Texts/gone");
  // A miss is finished at once, with no asset and no error.
  EXPECT_TRUE(missing.isDone);
  EXPECT_EQ(missing.asset, nullptr);
  EXPECT_EQ(errors, std::vector<std::string>());

  // A weak pointer does not keep the text, so it shows whether unloading let it go. The mesh is
  // held and must come back as the same object.
  std::weak_ptr<TextAsset> text = resources.Load<TextAsset>("Texts/hello");
  const auto kept = resources.Load<Mesh>("Models/post");
  resources.UnloadUnused();
  EXPECT_TRUE(text.expired());
  EXPECT_EQ(resources.Load<Mesh>("Models/post"), kept);
}

TEST_F(TemplateTest, AnimationsAreReadWithTheirCurvesAndEvents) {
  Write("swing.animation.json", R"({"states": {
    "open": {"tracks": {"door": {"turn": [[0, 0, "linear"], [0.5, 90], [1, 0]], "active": true, "Badge.color": [[0, "accent", "step"], [0.4, "#000000"]]},
                        "bell": {"active": [[0, false], [0.8, true]]}},
             "events": [[0.8, "OnAnimationReceiver", 3], [0.2, "OnTriggerToTarget", "door"]]},
    "wait": {"tracks": {".": {"at": [3, 4]}}, "loop": true}}})");
  const auto controller = Resources::Get().Load<AnimationController>("swing");
  ASSERT_TRUE(controller);
  ASSERT_EQ(controller->states.size(), 2u);
  const AnimationState& open = controller->states[0];
  // The latest key sets the length, here the one at 1 in the turn of the door.
  EXPECT_EQ(open.length, 1);
  ASSERT_EQ(open.tracks.size(), 4u);
  // Tracks keep the order of the file, and the third curve of a turn is its z. Halfway to the key
  // of 90 at 0.5 the linear curve is at 45.
  EXPECT_FLOAT_EQ(open.tracks[0].curves[2].Evaluate(0.25f), 45);
  EXPECT_FLOAT_EQ(open.tracks[0].curves[2].Evaluate(0.5f), 90);
  // A step holds its value up to the next key: red stays at the accent's 1 until 0.4, where black
  // begins.
  EXPECT_FLOAT_EQ(open.tracks[2].curves[0].Evaluate(0.39f), 1);
  EXPECT_FLOAT_EQ(open.tracks[2].curves[0].Evaluate(0.4f), 0);
  EXPECT_EQ(open.tracks[3].curves[0].Evaluate(0.79f), 0) << "a truth holds until the next one";
  EXPECT_EQ(open.tracks[3].curves[0].Evaluate(0.8f), 1);
  ASSERT_EQ(open.events.size(), 2u);
  // Events are sorted by time, so the one at 0.2 comes first although the file names it second.
  EXPECT_EQ(open.events[0].text, "door");
  EXPECT_EQ(open.events[1].number, 3);
  // This state has no key after time zero, yet its length must not be zero.
  EXPECT_GT(controller->states[1].length, 0);
  EXPECT_TRUE(errors.empty()) << "a sign may rest in a loop";
  // The loop in "wait" was accepted above, but this set of states is taken for a screen, where a
  // wait without an end is a fault.
  Write("screen.animation.json", R"({"states": {"open": {}, "close": {}, "idle": {}, "wait": {"loop": true}}})");
  Resources::Get().Load<AnimationController>("screen");
  ASSERT_EQ(errors.size(), 1u);
  EXPECT_EQ(errors[0], "screen.animation.json:1:58: expected no loop in \"wait\", since screens wait for its end");

  Write("slow.override.json", R"({"original": "swing", "states": {"wait": {"length": 2}}})");
  const auto slow = Resources::Get().Load<OverrideController>("slow");
  ASSERT_TRUE(slow);
  // An override changes only the states it names: "open" keeps the length of the original and
  // "wait" gets its own.
  EXPECT_EQ(slow->states[0].length, 1);
  EXPECT_EQ(slow->states[1].length, 2);
  EXPECT_EQ(slow->kind(), "OverrideController");
}

TEST_F(TemplateTest, TheCheckListsAllFaultsOfTheContentFolder) {
  Write("good.json", R"({"Badge": {}})");
  Write("Deep/bad.json", R"({"Badge": 3})");
  Write("Deep/cut.picture.json", R"({"shapes": [)");
  Write("note.png", "no picture");
  // Two parts named "a" clash only within the same braces. The one inside "b" is allowed, and the
  // column is that of the second value.
  Write("twice.json", R"({"parts": {"a": {}, "b": {"parts": {"a": {}}}, "a": {}}})");
  const std::vector<std::string> wrong = CheckContent();
  ASSERT_EQ(wrong.size(), 4u) << testing::PrintToString(wrong);
  // Files of the folder itself come before those in folders below it.
  EXPECT_EQ(wrong[0], "note.png: expected a file that can be read");
  EXPECT_EQ(wrong[1], "twice.json:1:53: expected no second \"a\" in the same { }");
  EXPECT_EQ(wrong[2], "Deep/bad.json:1:11: expected fields in { }");
  EXPECT_TRUE(wrong[3].starts_with("Deep/cut.picture.json:1:13: expected")) << wrong[3];
  // The check hands its findings back and does not report them to the world as well.
  EXPECT_EQ(errors, std::vector<std::string>());
}

}  // namespace

TEST(ResourcesTest, PlainWidgetsFindTheirSkins) {
  World world;
  for (const char* name : {"Background", "UISprite", "Knob", "UIMask", "Checkmark", "InputFieldBackground"})
    EXPECT_NE(Resources::Get().Load<Image>("UI/Skin/" + std::string(name) + ".psd"), nullptr) << name;
  EXPECT_NE(Resources::Get().Load<Font>("Arial.ttf"), nullptr);
}

#include "devtools/ContentChecks.h"
#include "devtools/ContentTable.h"
#include "devtools/GameSources.h"
#include "engine/Canvas.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Image.h"
#include "engine/Numbers.h"
#include "engine/RectTransform.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/Text.h"
#include "engine/Texture.h"
#include "engine/World.h"
#include "engine/Wrap.h"
#include "ui/TallLayout.h"
#include "ui/UITextPro.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>

namespace Orvane::ContentChecks {

using Faults = std::vector<std::string>;

namespace {

std::map<std::string, std::string> ReadTexts(Faults* twice = nullptr) {
  std::map<std::string, std::string> texts;
  for (const ContentTable& table : ContentTable::All()) {
    if (std::ranges::find(table.columns(), "DEFINE") == table.columns().end()) continue;
    for (size_t row = 0; row < table.size(); ++row)
      if (!texts.emplace(table.Get(row, "DEFINE"), table.Get(row, "TEXT")).second && twice != nullptr)
        twice->push_back(table.name() + ": " + table.Get(row, "DEFINE") + " stands there already");
  }
  return texts;
}

/// In capitals, with a line between its words.
bool LooksLikeKey(std::string_view word) {
  return word.find('_', 1) != word.npos && word.front() >= 'A' && word.front() <= 'Z' &&
         std::ranges::all_of(word, [](char c) { return c == '_' || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); });
}

}  // namespace

Faults TextsExist() {
  Faults faults;
  const auto texts = ReadTexts();
  // Columns of tables look alike.
  std::set<std::string, std::less<>> kinds, columns;
  for (const auto& [key, text] : texts) kinds.insert(key.substr(0, key.find('_')));
  for (const ContentTable& table : ContentTable::All())
    for (const std::string& column : table.columns()) columns.insert(column.substr(0, column.find('[')));
  // So do the words that stand for names within other texts.
  const ContentTable names("replace_text");
  for (size_t row = 0; row < names.size(); ++row) columns.insert(names.Get(row, "CATEGORY"));
  for (const GameSource& source : GameSources()) {
    if (source.file.ends_with(".inc") || source.text.find("masterdata/Column.h") != source.text.npos) continue;
    const auto pieces = engine::Split(source.text, "\"");
    for (size_t i = 1; i < pieces.size(); i += 2) {
      const std::string_view key = pieces[i];
      if (!LooksLikeKey(key) || columns.contains(key) || !kinds.contains(key.substr(0, key.find('_')))) continue;
      // Some are put together: "MAP_WIN_RATE_" and a number.
      const auto known = texts.lower_bound(std::string(key));
      if (known == texts.end() || !known->first.starts_with(key))
        faults.push_back(source.file + ": nobody has written " + std::string(key));
    }
  }
  return faults;
}

Faults TextsOnce() {
  Faults faults;
  ReadTexts(&faults);
  return faults;
}

Faults TextsWhole() {
  constexpr std::string_view NOTE = "#JAPANESE";
  constexpr char16_t FIRST_JAPANESE = 0x3000;
  Faults faults;
  for (const ContentTable& table : ContentTable::All())
    for (size_t row = 0; row < table.size(); ++row) {
      const std::string& note = table.Get(row, NOTE);
      if (!note.empty() && std::ranges::all_of(engine::ToUtf16(note), [](char16_t c) { return c < FIRST_JAPANESE; }))
        faults.push_back(engine::FormatText("{0}: {1} ends at a comma, and stands without quotation marks", table.name(), table.Get(row, "DEFINE")));
    }
  return faults;
}

Faults TextsFilled() {
  constexpr std::string_view ASKED = "Data::GetText(\"";
  Faults faults;
  const auto texts = ReadTexts();
  for (const GameSource& source : GameSources())
    for (size_t at = source.text.find(ASKED); at != std::string::npos; at = source.text.find(ASKED, at + 1)) {
      const std::string_view before = std::string_view(source.text).substr(0, at),
                             after = std::string_view(source.text).substr(at + ASKED.size());
      const std::string key(after.substr(0, after.find('"')));
      const auto text = texts.find(key);
      if (text == texts.end()) continue;
      const bool dollar = text->second.find("${") != std::string::npos;
      const bool plain = engine::Replace(text->second, "${", "").find('{') != std::string::npos;
      if ((before.ends_with("FormatText(") && dollar) || (before.ends_with("ReplaceText(") && plain))
        faults.push_back(source.file + " does not fill " + key + ": " + text->second);
    }
  return faults;
}

// Room

namespace {

/// What stands in tables, and the part that shows it.
struct Place {
  const char *table, *column, *layout, *part;
};
constexpr Place PLACES[] = {
    {"area_info", "NAME", "MenuPrefabs/Systems/child_scroll_trekkal_area", "text_area"},
    {"area_info", "DETAIL", "MenuPrefabs/Systems/child_scroll_trekkal_area", "text_edit"},
    {"Gachas/gacha_normal_info", "PICK_UP_TEXT", "MenuPrefabs/Subs/sub_gacha_top_detail", "text_catch_copy"},
    {"Gachas/gacha_step_up_info", "PICK_UP_TEXT", "MenuPrefabs/Subs/sub_gacha_top_detail", "text_catch_copy"},
    {"Gachas/gacha_ticket_info", "PICK_UP_TEXT", "MenuPrefabs/Subs/sub_gacha_top_detail", "text_catch_copy"},
    {"Gachas/gacha_tutorial_info", "PICK_UP_TEXT", "MenuPrefabs/Subs/sub_gacha_top_detail", "text_catch_copy"},
    {"tactics_info", "DETAIL", "MenuPrefabs/Subs/sub_card_tactics_detail", "text_detail"},
    {"tactics_info", "CONDITION_EFFECT", "MenuPrefabs/Subs/sub_card_tactics_detail", "text_condition"},
    {"special_move_info", "DETAIL", "MenuPrefabs/Subs/sub_card_special_move_detail", "text_detail"},
    {"skill_info", "DETAIL", "MenuPrefabs/Systems/child_scroll_strengthening_skill", "text_skill_message"},
    {"item_info", "DETAIL", "MenuPrefabs/Subs/sub_item_detail", "text_item_detail"},
    {"item_info", "DETAIL", "MenuPrefabs/Subs/sub_card_item_detail", "text_detail"},
    {"coach_info", "DETAIL", "MenuPrefabs/Subs/sub_card_coach_detail", "text_detail"},
    {"manager_info", "DETAIL", "MenuPrefabs/Subs/sub_card_manager_detail", "text_detail"},
    {"normal_mission_info", "TEXT", "MenuPrefabs/Systems/child_scroll_mission", "text_mission_detail"},
    {"daily_mission_info", "TEXT", "MenuPrefabs/Systems/child_scroll_mission", "text_mission_detail"},
    {"beginners_guide_mission_info", "TEXT", "MenuPrefabs/Subs/sub_beginner_detail", "text_message"},
    {"event_card_mission_info", "TEXT", "MenuPrefabs/Subs/sub_beginner_detail", "text_message"},
    {"event_mission_info_282010100", "TEXT", "MenuPrefabs/Systems/child_scroll_mission", "text_mission_detail"},
    {"event_mission_info_285010100", "TEXT", "MenuPrefabs/Systems/child_scroll_mission", "text_mission_detail"},
    {"tutorial_stage_info", "TUTORIAL_TELOP", "MenuPrefabs/Subs/sub_trekkal_tutorial_detail", "text_conditions_detail"},
    {"achievement_info", "TEXT", "MenuPrefabs/Subs/sub_trekkal_stage_detail", "text_stars_detail"},
    {"equipment_info", "DETAIL", "MenuPrefabs/Subs/sub_item_detail", "text_item_detail"},
    {"character_base_drovan_1_info", "GACHA_LINE", "MenuPrefabs/Effects/effect_figureget_balloon_talk_normal", "text_talk_center"},
    {"character_base_varo_1_info", "GACHA_LINE", "MenuPrefabs/Effects/effect_figureget_balloon_talk_normal", "text_talk_center"},
    {"character_base_drovan_1_info", "FULL_NAME", "MenuPrefabs/Subs/sub_common_figureget_", "text_name"},
    {"character_base_varo_1_info", "FULL_NAME", "MenuPrefabs/Subs/sub_common_figureget_", "text_name"},
    {"character_base_drovan_1_info", "DETAIL", "MenuPrefabs/Subs/sub_team_character_display", "text_detail"},
    {"character_base_varo_1_info", "DETAIL", "MenuPrefabs/Subs/sub_team_character_display", "text_detail"},
    {"character_home_voice_drovan_1_info", "MESSAGE", "MenuPrefabs/Effects/effect_kizuna_balloon_talk_normal", "text_talk"},
    {"character_home_voice_varo_1_info", "MESSAGE", "MenuPrefabs/Effects/effect_kizuna_balloon_talk_normal", "text_talk"},
    {"shop_info", "MESSAGE_GREETING", "MenuPrefabs/Subs/sub_shop_board", "text_talk_right"},
    {"shop_info", "MESSAGE_THANKYOU", "MenuPrefabs/Subs/sub_shop_board", "text_talk_right"},
    {"shop_info", "MESSAGE_PAGE_INTRODUCTION", "MenuPrefabs/Subs/sub_shop_board", "text_talk_right"},
    {"tips_normal_info", "DETAIL", "MenuPrefabs/Subs/sub_loading_tips_window", "text_message"},
    {"tips_victory_info", "DETAIL", "MenuPrefabs/Subs/sub_loading_tips_window", "text_message"},
    {"tips_worldview_info", "DETAIL", "MenuPrefabs/Subs/sub_loading_tips_window", "text_message"},
};

/// Who speaks in scripts, and where it can be read.
struct Speech {
  const char *command, *layout, *part;
};
constexpr Speech SPEECHES[] = {
    {"@TUTORIAL_BALLOON_PLAY", "MenuPrefabs/Systems/guide_tutorial_balloon", "text_talk"},
    {"@MESSAGE_WINDOW_PLAY", "MenuPrefabs/Effects/effect_trekkal_balloon_talk_normal", "text_talk_center"},
    {"@INFORMATION_BAR_MESSAGE_SET", "MenuPrefabs/Systems/guide_information_bar", "text_guide"},
};

/// Where a usual screen ends, a long one and a wide one, in layout pixels.
constexpr engine::Vector2 SCREEN{640, 1136}, SCREENS[] = {SCREEN, {640, 1422}, {852, 1136}};
/// A share of a letter: the first and the last line may reach a little beyond their part, since few letters do.
constexpr float SLACK = 0.5f;

/// Empty when the text fits.
std::string FindOverflow(UITextPro& part, std::string_view text) {
  const engine::RectTransform* rect = part.rectTransform();
  if (text.empty() || part.autoSize || rect == nullptr || part.GetComponent<engine::ContentSizeFitter>() != nullptr) return {};
  const engine::Vector2 room = rect->size();
  // A part without an area of its own takes any text.
  if (room.x <= 0 || room.y <= 0) return {};
  part.SetText(text);
  const engine::Vector2 size = part.preferredSize(part.wrap ? room.x : 0);
  // One line always has its place.
  if (size.x <= room.x + 1 && (size.y <= room.y + part.fontSize * SLACK || size.y < part.fontSize * 2)) return {};
  return engine::FormatText("\"{0}\" takes {1} x {2} of {3} x {4}", text, engine::Wrap::To(size.x), engine::Wrap::To(size.y),
                            engine::Wrap::To(room.x), engine::Wrap::To(room.y));
}

std::vector<std::string> ListLayouts() {
  std::vector<std::string> layouts;
  const std::string& folder = engine::ContentFolder();
  for (const std::string& file : engine::Files::List(folder + "MenuPrefabs")) {
    const std::string_view ending = std::string_view(file).substr(file.find('.', file.rfind('/')));
    if (ending == ".json" && file.find("/Trials/") == file.npos)
      layouts.push_back(file.substr(folder.size(), file.size() - folder.size() - ending.size()));
  }
  return layouts;
}

/// Layouts as they lie on a screen, without anything that moves or listens.
class LaidOut {
 public:
  explicit LaidOut(engine::Vector2 size = SCREEN) : f_screen(engine::World::Current().scene().CreateTemplate("screen")) {
    f_screen->AddComponent<engine::RectTransform>()->SetSize(size);
  }
  ~LaidOut() { engine::World::Current().scene().DestroyNow(f_screen); }
  LaidOut(const LaidOut&) = delete;

  std::vector<UITextPro*> Find(const std::string& layout) {
    if (f_layout != nullptr) engine::World::Current().scene().DestroyNow(f_layout);
    const auto found = engine::Resources::Get().Load<engine::Template>(layout);
    f_layout = found != nullptr && found->object() != nullptr ? engine::World::Current().scene().Clone(*found->object(), f_screen)
                                                              : nullptr;
    if (auto* tall = f_layout != nullptr ? f_layout->GetComponent<TallLayout>() : nullptr; tall != nullptr)
      tall->Grow(f_screen->rectTransform()->size().y - SCREEN.y);
    return f_layout != nullptr ? f_layout->GetComponentsInChildren<UITextPro>() : std::vector<UITextPro*>();
  }

  const engine::SceneObject* layout() const { return f_layout.get(); }

 private:
  engine::SceneObject* const f_screen;
  engine::Ref<engine::SceneObject> f_layout;
};

}  // namespace

Faults TextsFit() {
  Faults faults;
  LaidOut screen;
  const std::string& folder = engine::ContentFolder();
  for (const std::string& layout : ListLayouts())
    for (UITextPro* part : screen.Find(layout))
      if (const std::string trouble = FindOverflow(*part, part->text()); !trouble.empty())
        faults.push_back(layout + ", " + part->sceneObject()->name() + ": " + trouble);
  const auto findPart = [&](const char* layout, std::string_view name) -> UITextPro* {
    const std::vector<UITextPro*> parts = screen.Find(layout);
    const auto part = std::ranges::find(parts, name, [](const UITextPro* each) { return each->sceneObject()->name(); });
    if (part == parts.end()) faults.push_back(std::string(layout) + " has no part " + std::string(name));
    return part == parts.end() ? nullptr : *part;
  };
  const auto tryText = [&](UITextPro* part, std::string_view text, const std::string& where) {
    if (const std::string trouble = part == nullptr ? std::string() : FindOverflow(*part, text); !trouble.empty())
      faults.push_back(where + ": " + trouble);
  };
  for (const Place& place : PLACES) {
    UITextPro* part = findPart(place.layout, place.part);
    const ContentTable table(place.table);
    for (const std::string& column : table.columns())
      for (size_t row = 0; column.substr(0, column.find('[')) == place.column && row < table.size(); ++row)
        tryText(part, table.Get(row, column), table.name() + " " + table.Get(row, "ID"));
  }
  // What scripts say.
  for (const Speech& speech : SPEECHES) {
    UITextPro* part = findPart(speech.layout, speech.part);
    for (const std::string& file : engine::Files::List(folder + "Binaries/Scripts")) {
      bool said = false;
      const std::string script = engine::Files::ReadText(file).value_or("");
      for (const std::string_view line : engine::Split(script, "\n")) {
        if (!line.starts_with("  ")) said = line.starts_with(speech.command);
        else if (const size_t text = line.find(": "); said && text != line.npos)
          tryText(part, line.substr(text + 2), file.substr(file.rfind('/') + 1));
      }
    }
  }
  // Dialogs ask and tell.
  for (const char* name : {"text_title", "text_message"}) {
    UITextPro* part = findPart("MenuPrefabs/Dialogs/dialog_1_yesno", name);
    const std::string tag = std::string(name).substr(5);
    for (const auto& [key, text] : ReadTexts()) {
      const size_t begin = text.find("<" + tag + ">"), end = text.find("</" + tag + ">");
      if (begin != text.npos && end != text.npos)
        tryText(part, text.substr(begin + tag.size() + 2, end - begin - tag.size() - 2), key);
    }
  }
  return faults;
}

// What lies on what

namespace {

/// A text or a picture, in layout pixels.
struct Drawn {
  const engine::SceneObject* object;
  engine::Rect rect;
  const UITextPro* text;
};

/// What is nearly clear covers nothing.
constexpr float CLEAR = 0.3f;
/// So much of a text may lie on an edge: pixels across, and a share of its height.
constexpr float EDGE = 4, EDGE_HEIGHT = 0.5f;

/// Where its letters are, not its whole room. Empty when there are none.
engine::Rect FindInk(UITextPro& text, const engine::Rect& part) {
  if (text.text().empty()) return {};
  text.ForceMeshUpdate();
  const engine::Rect own = text.rectTransform()->rect(), ink = text.textBounds();
  const float scale = own.width > 0 ? part.width / own.width : 1;
  return {part.x + (ink.x - own.x) * scale, part.y + (ink.y - own.y) * scale, ink.width * scale, ink.height * scale};
}

/// In the order in which they are drawn. Parts that a layout hides count as well: some screen shows them.
void Collect(const engine::SceneObject& object, std::vector<Drawn>& drawn) {
  const auto* graphic = object.GetComponent<engine::Graphic>();
  if (graphic != nullptr && object.rectTransform() != nullptr && graphic->color().a > CLEAR) {
    const auto corners = object.rectTransform()->worldCorners();
    const engine::Rect part{corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
    auto* text = object.GetComponent<UITextPro>();
    const engine::Rect rect = text != nullptr ? FindInk(*text, part) : part;
    if (rect.width > 0 && rect.height > 0) drawn.push_back({&object, rect, text});
  }
  for (const engine::SceneObject* child : object.children()) Collect(*child, drawn);
}

/// Parts that a screen fills with a number get one as long as their room is made for, up to what a player can own of a thing.
void FillNumber(UITextPro& part) {
  const std::string& name = part.sceneObject()->name();
  if (!part.text().empty() || !name.starts_with("text_") ||
      std::ranges::none_of(std::initializer_list<const char*>{"value", "price", "count", "power", "point"},
                           [&name](const char* word) { return name.find(word) != name.npos; }))
    return;
  for (const char* number : {"999", "99", "9"}) {
    part.SetText(number);
    if (part.preferredSize().x <= part.rectTransform()->size().x) return;
  }
}

bool Holds(const engine::Rect& outer, const engine::Rect& inner) {
  const float high = inner.height * EDGE_HEIGHT;
  return inner.x > outer.x - EDGE && inner.x + inner.width < outer.x + outer.width + EDGE && inner.y > outer.y - high &&
         inner.y + inner.height < outer.y + outer.height + high;
}
bool HoldsMiddle(const engine::Rect& outer, const engine::Rect& inner) {
  const float x = inner.x + inner.width / 2 - outer.x, y = inner.y + inner.height / 2 - outer.y;
  return x > 0 && y > 0 && x < outer.width && y < outer.height;
}

/// A text half on something else cannot be read there, whichever of them is in front.
bool IsBroken(const Drawn& text, const Drawn& other, const std::vector<Drawn>& drawn) {
  const engine::Rect &a = text.rect, &b = other.rect;
  const float x = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x);
  const float y = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
  if (x < EDGE || y < a.height * EDGE_HEIGHT || Holds(b, a)) return false;
  // Two that stand at one place take turns.
  if (HoldsMiddle(a, b) && HoldsMiddle(b, a)) return false;
  // Behind the ground on which the text stands.
  return &other > &text || std::none_of(&other + 1, &text, [&a](const Drawn& ground) { return ground.text == nullptr && Holds(ground.rect, a); });
}

/// Parts of which a screen never shows two at once, by layout: `TakingTurns.txt` beside the layouts says why.
class Turns {
 public:
  Turns() {
    const std::string list = engine::Files::ReadText(engine::ContentFolder() + "MenuPrefabs/TakingTurns.txt").value_or("");
    for (const std::string_view line : engine::Split(list, "\n")) {
      std::vector<std::string> words;
      for (const std::string_view word : engine::Split(line.substr(0, line.find('#')), " "))
        if (!word.empty()) words.emplace_back(word);
      if (words.size() > 2) f_groups.push_back(std::move(words));
    }
  }

  bool Take(std::string_view layout, const engine::SceneObject& one, const engine::SceneObject& other) const {
    return std::ranges::any_of(f_groups, [&](const std::vector<std::string>& group) {
      if (group.front() != "*" && !layout.ends_with("/" + group.front())) return false;
      const size_t first = FindAbove(one, group), second = FindAbove(other, group);
      return first != second && first < group.size() && second < group.size();
    });
  }

 private:
  static size_t FindAbove(const engine::SceneObject& object, const std::vector<std::string>& group) {
    for (const engine::SceneObject* part = &object; part != nullptr; part = part->parent())
      if (const auto found = std::find(group.begin() + 1, group.end(), part->name()); found != group.end())
        return static_cast<size_t>(found - group.begin());
    return group.size();
  }

  /// A layout, or "*" for all, and its parts.
  std::vector<std::vector<std::string>> f_groups;
};

/// From the part of the layout that does not hold both.
std::string PathBeside(const engine::SceneObject& object, const engine::SceneObject& other) {
  std::string path = object.name();
  for (const engine::SceneObject* above = object.parent(); above != nullptr && !other.IsChildOf(above); above = above->parent())
    path = above->name() + "/" + path;
  return path;
}

}  // namespace

Faults TextsStandFree() {
  // What tables say is as long as it ever gets.
  std::map<std::string, std::map<std::string, std::string>, std::less<>> longest;
  for (const Place& place : PLACES) {
    const ContentTable table(place.table);
    std::string& text = longest[std::string(place.layout)][std::string(place.part)];
    for (const std::string& column : table.columns())
      for (size_t row = 0; column.substr(0, column.find('[')) == place.column && row < table.size(); ++row)
        if (table.Get(row, column).size() > text.size()) text = table.Get(row, column);
  }
  const Turns turns;
  // Most of them look the same on each screen.
  std::set<std::string> faults;
  for (const engine::Vector2& size : SCREENS) {
    LaidOut screen(size);
    for (const std::string& layout : ListLayouts()) {
      for (UITextPro* part : screen.Find(layout))
        if (const auto& texts = longest[layout]; texts.contains(part->sceneObject()->name()))
          part->SetText(texts.at(part->sceneObject()->name()));
        else FillNumber(*part);
      if (screen.layout() == nullptr) continue;
      std::vector<Drawn> drawn;
      Collect(*screen.layout(), drawn);
      for (const Drawn& text : drawn)
        for (const Drawn& other : drawn) {
          // Two texts meet once.
          if (text.text == nullptr || &other == &text || (other.text != nullptr && &other > &text)) continue;
          if (IsBroken(text, other, drawn) && !turns.Take(layout, *text.object, *other.object))
            faults.insert(layout + ": " + PathBeside(*text.object, *other.object) + " \"" + text.text->text() + "\" lies half on " +
                          PathBeside(*other.object, *text.object));
        }
    }
  }
  return {faults.begin(), faults.end()};
}

// Light letters on a light ground

namespace {

/// Two colours that differ by less can hardly be told apart: 1 for the same, 21 for black and white.
constexpr float LEAST_CONTRAST = 2.2f;

float LuminanceOf(const engine::Color& color) {
  const auto light = [](float channel) {
    return channel <= 0.03928f ? channel / 12.92f : std::pow((channel + 0.055f) / 1.055f, 2.4f);
  };
  return 0.2126f * light(color.r) + 0.7152f * light(color.g) + 0.0722f * light(color.b);
}
float ContrastOf(const engine::Color& one, const engine::Color& other) {
  const float a = LuminanceOf(one), b = LuminanceOf(other);
  return (std::max(a, b) + 0.05f) / (std::min(a, b) + 0.05f);
}

/// As it is drawn in the middle of that rectangle.
engine::Color ColorAt(const Drawn& ground, const engine::Rect& rect) {
  if (const auto* mask = ground.object->GetComponent<engine::Mask>(); mask != nullptr && !mask->showMaskGraphic)
    return engine::Color::Clear();
  const auto* graphic = ground.object->GetComponent<engine::Graphic>();
  if (const auto* raw = ground.object->GetComponent<engine::RawImageGraphic>()) {
    const auto* texture = dynamic_cast<const engine::Texture2D*>(raw->texture.get());
    return texture == nullptr ? engine::Color::Clear()
                              : graphic->color() * texture->GetPixel(texture->width() / 2, texture->height() / 2);
  }
  const auto* picture = ground.object->GetComponent<engine::ImageGraphic>();
  if (picture == nullptr || picture->image == nullptr) return graphic->color();
  const engine::Image& image = *picture->image;
  const auto* texture = dynamic_cast<const engine::Texture2D*>(image.texture.get());
  if (texture == nullptr) return graphic->color();
  // The middle of a sliced one reaches nearly everywhere.
  const engine::Vector2 at = picture->type == engine::ImageType::Sliced
                                 ? engine::Vector2(0.5f, 0.5f)
                                 : engine::Vector2((rect.center().x - ground.rect.x) / ground.rect.width,
                                                   (rect.center().y - ground.rect.y) / ground.rect.height);
  return graphic->color() * texture->GetPixel(engine::Wrap::To(image.rect.x + at.x * image.rect.width),
                                              engine::Wrap::To(image.rect.y + at.y * image.rect.height));
}

/// What is drawn there above is mixed in as far as it is not solid.
engine::Color GroundOf(const Drawn& text, const std::vector<Drawn>& drawn, const std::function<bool(const Drawn&)>& counts) {
  engine::Color color = engine::Color::Clear();
  for (const Drawn* ground = drawn.data(); ground != &text; ++ground) {
    if (!counts(*ground)) continue;
    const engine::Color each = ColorAt(*ground, text.rect);
    const float alpha = std::max(color.a, each.a);
    color = color.a == 0 ? each : engine::Color::Lerp(color, each, each.a);
    color.a = alpha;
  }
  return color;
}

/// Whatever hides it hides the other, too.
bool StandsWith(const engine::SceneObject& object, const engine::SceneObject& other) {
  for (const engine::SceneObject* part = &object; part != nullptr && !other.IsChildOf(part); part = part->parent())
    if (!part->activeSelf()) return false;
  return true;
}

}  // namespace

Faults TextsCanBeSeen() {
  constexpr float SOLID = 0.75f;
  // White on white: code gives one of them its colour.
  constexpr float SAME = 1.15f;
  // They are there to be seen: letters behind others.
  constexpr std::string_view ORNAMENTS[]{"shadow", "text_first_name", "text_last_name"};
  const Turns turns;
  std::set<std::string> faults;
  LaidOut screen;
  for (const std::string& layout : ListLayouts()) {
    for (UITextPro* part : screen.Find(layout))
      if (part->text().empty() && part->sceneObject()->activeSelf()) {
        part->SetText("Text");
        if (part->preferredSize().x > part->rectTransform()->size().x) part->SetText("1");
      }
    if (screen.layout() == nullptr) continue;
    std::vector<Drawn> drawn;
    Collect(*screen.layout(), drawn);
    for (const Drawn& text : drawn) {
      if (text.text == nullptr || std::ranges::find(ORNAMENTS, text.object->name()) != std::end(ORNAMENTS)) continue;
      const engine::Color ground = GroundOf(text, drawn, [&](const Drawn& other) {
        return other.text == nullptr && Holds(other.rect, text.rect) && StandsWith(*other.object, *text.object) &&
               !turns.Take(layout, *text.object, *other.object);
      });
      const float contrast = ContrastOf(text.text->color(), ground);
      if (ground.a > SOLID && contrast > SAME && contrast < LEAST_CONTRAST)
        faults.insert(engine::FormatText("{0}: {1} \"{2}\" cannot be read, {3:F1}:1", layout, text.object->name(),
                                         text.text->text(), contrast));
    }
  }
  return {faults.begin(), faults.end()};
}

}  // namespace Orvane::ContentChecks

#include "devtools/ContentChecks.h"
#include "devtools/ContentTable.h"
#include "engine/Canvas.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "engine/RectTransform.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "engine/Wrap.h"
#include "ui/UITextPro.h"

#include <algorithm>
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

struct Source {
  std::string file, text;
};
/// Only those who make the game have them.
const std::vector<Source>& Sources() {
  static const std::vector<Source> sources = [] {
    std::vector<Source> found;
    for (const std::string& file : engine::Files::List(engine::ContentFolder() + "../src"))
      found.push_back({file.substr(file.rfind('/') + 1), engine::Files::ReadText(file).value_or("")});
    return found;
  }();
  return sources;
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
  for (const Source& source : Sources()) {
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

Faults TextsFilled() {
  constexpr std::string_view ASKED = "Data::GetText(\"";
  Faults faults;
  const auto texts = ReadTexts();
  for (const Source& source : Sources())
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

/// Where the screen ends, in layout pixels.
constexpr engine::Vector2 SCREEN{640, 1136};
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

/// Layouts as they lie on a screen, without anything that moves or listens.
class LaidOut {
 public:
  LaidOut() : f_screen(engine::World::Current().scene().CreateTemplate("screen")) {
    f_screen->AddComponent<engine::RectTransform>()->SetSize(SCREEN);
  }
  ~LaidOut() { engine::World::Current().scene().DestroyNow(f_screen); }
  LaidOut(const LaidOut&) = delete;

  std::vector<UITextPro*> Find(const std::string& layout) {
    if (f_layout != nullptr) engine::World::Current().scene().DestroyNow(f_layout);
    const auto found = engine::Resources::Get().Load<engine::Template>(layout);
    f_layout = found != nullptr && found->object() != nullptr ? engine::World::Current().scene().Clone(*found->object(), f_screen)
                                                              : nullptr;
    return f_layout != nullptr ? f_layout->GetComponentsInChildren<UITextPro>() : std::vector<UITextPro*>();
  }

 private:
  engine::SceneObject* const f_screen;
  engine::Ref<engine::SceneObject> f_layout;
};

}  // namespace

Faults TextsFit() {
  Faults faults;
  LaidOut screen;
  const std::string& folder = engine::ContentFolder();
  for (const std::string& file : engine::Files::List(folder + "MenuPrefabs")) {
    const std::string_view ending = std::string_view(file).substr(file.find('.', file.rfind('/')));
    if (ending != ".json" || file.find("/Trials/") != file.npos) continue;
    const std::string layout = file.substr(folder.size(), file.size() - folder.size() - 5);
    for (UITextPro* part : screen.Find(layout))
      if (const std::string trouble = FindOverflow(*part, part->text()); !trouble.empty())
        faults.push_back(layout + ", " + part->sceneObject()->name() + ": " + trouble);
  }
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

}  // namespace Orvane::ContentChecks

// What the sources of screens name, against what there is.
#include "devtools/ContentChecks.h"
#include "devtools/ContentTable.h"
#include "devtools/GameSources.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "engine/Text.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>

namespace Orvane::ContentChecks {

using Faults = std::vector<std::string>;

namespace {

using Words = std::set<std::string, std::less<>>;

/// What stands between quotation marks, without comments.
Words FindQuoted(std::string_view text) {
  Words words;
  for (std::string_view line : engine::Split(text, "\n")) {
    if (const std::string_view code = engine::Trim(line); code.starts_with("//") || code.starts_with("#include")) continue;
    const auto pieces = engine::Split(line, "\"");
    for (size_t i = 1; i < pieces.size(); i += 2) words.emplace(pieces[i]);
  }
  return words;
}

std::string_view NameOf(std::string_view path) { return path.substr(path.rfind('/') + 1); }

/// Layouts by name, with all that they say, and those that they are built of.
class Layouts {
 public:
  Layouts() {
    const std::string& folder = engine::ContentFolder();
    for (const std::string& file : engine::Files::List(folder + "MenuPrefabs"))
      if (file.ends_with(".json")) Read(file);
    for (const std::string& file : engine::Files::List(folder + "ModelPrefabs"))
      if (file.ends_with(".json")) Read(file);
  }

  /// Adds what the layouts say whose names begin with the word; a whole name means one.
  void Add(std::string_view word, Words& seen, Words& said) const {
    const std::string_view name = NameOf(word);
    const bool half = name.ends_with('_');
    for (auto layout = f_layouts.lower_bound(name); layout != f_layouts.end() && (half ? layout->first.starts_with(name) : layout->first == name); ++layout) {
      if (!seen.insert(layout->first).second) continue;
      for (const std::string& inner : layout->second) {
        said.insert(inner);
        if (inner.find('/') != inner.npos) Add(inner, seen, said);
      }
    }
  }

 private:
  void Read(const std::string& file) {
    const std::string_view name = NameOf(file);
    f_layouts[std::string(name.substr(0, name.find('.')))].merge(FindQuoted(engine::Files::ReadText(file).value_or("")));
  }

  std::map<std::string, Words, std::less<>> f_layouts;
};

bool IsControl(std::string_view word) {
  return word.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_") == word.npos &&
         std::ranges::any_of(std::initializer_list<std::string_view>{"button_", "slider_", "scroll_"},
                             [word](std::string_view kind) { return word.starts_with(kind) && word.size() > kind.size(); });
}

/// What screens name, and need not have.
constexpr std::string_view WITHOUT_CONTROL[] = {
    "button_switching",                  // a match's sheet shows its stars and its prizes at once
    "button_open",                       // a padlock that has opened is gone
    "button_item_6", "button_item_7", "button_item_8", "button_item_9", "button_item_c", "button_item_d", "button_item_e",
    "button_item_f",                     // no dialog has so many
    "button_text",                       // a table
};
/// What no screen has to send.
constexpr std::string_view UNSENT[] = {
    // What they look up for themselves when they open.
    "STADIUM_OPENED", "FRIEND_OPENED", "STRENGTHENING_AWAKE", "SPECIAL_MOVE_AWAKE", "SKILL_AWAKE", "BEGGINER_GUIDE_OPENED",
    "LIMIT_BREAK_OPENED", "HOME_OPENED", "STORY_MAP_OPENED", "RANKING_OPENED", "SCORE_ATTACK_OPENED",
    // Places and buttons that no lesson has shown so far.
    "HEADER_OPENED", "HEADER_CLOSED", "MENU_EXITED", "HEADER_CHARGE", "HOME_FOOTER_RANKING", "HOME_FOOTER_DAY_OF_WEEK", "DIALOG_ICON",
    "TEAM_SUB_USE", "TEAM_SELECTED_CHARACTER", "STRATEGY_MEDAL", "RANKUP_ITEM", "GACHA_BANNER",
    // A card over a screen is told to it by its base, and the back of the team card has the moves of several.
    "SIGNAL_TEAMCARD_CHANGED", "SIGNAL_TEAMCARD_DETAIL_END", "SIGNAL_OVERRIDE_START", "SIGNAL_OVERRIDE_END", "SIGNAL_OVERRIDE_OPEN",
    "SIGNAL_OVERRIDE_CLOSE"};

template <size_t N>
bool IsOneOf(const std::string_view (&list)[N], std::string_view word) { return std::ranges::find(list, word) != std::end(list); }

}  // namespace

Faults LayoutsExist() {
  Faults faults;
  for (const GameSource& source : GameSources())
    for (const std::string& word : FindQuoted(source.text)) {
      // Half a name gets its end from a table or a number, and folders have none.
      const bool whole = std::ranges::count(word, '/') > 1 && word.find_first_of("{.") == word.npos && !word.ends_with('_') && !word.ends_with('/');
      if (whole && word.find("Prefabs/") != word.npos && !engine::ExistsContentFile(word + ".json"))
        faults.push_back(source.path + ": there is no layout " + word);
    }
  return faults;
}

Faults ControlsExist() {
  if (GameSources().empty()) return {};
  const Layouts layouts;
  Words common, seenInCommon;
  // Any layout may use the theme's styles, and pictures have such names too.
  common.merge(FindQuoted(engine::ReadContentFile("Theme.json").value_or("")));
  for (const std::string& file : engine::Files::List(engine::ContentFolder() + "Spritecollections"))
    common.merge(FindQuoted(engine::Files::ReadText(file).value_or("")));
  for (const ContentTable& table : ContentTable::All())
    for (size_t row = 0; row < table.size(); ++row)
      for (size_t column = 0; column < table.columns().size(); ++column)
        if (const std::string& cell = table.Get(row, column); cell.find('_') != cell.npos) layouts.Add(cell, seenInCommon, common);
  // A class and its header have one name. It speaks of the layouts of those that it uses, and of those that are made of it,
  // whose headers include its own.
  struct Screen {
    Words quoted, uses, bases;
    std::string folder;
    bool names = false;
  };
  std::map<std::string, Screen, std::less<>> screens;
  for (const GameSource& source : GameSources()) {
    Screen& screen = screens[source.path.substr(0, source.path.rfind('.'))];
    screen.folder = source.path.substr(0, source.path.rfind('/'));
    screen.quoted.merge(FindQuoted(source.text));
    // These call their rows as they like.
    screen.names |= source.text.find(".SetButtonName(") != source.text.npos || source.text.find(".SetSliderName(") != source.text.npos;
    const auto pieces = engine::Split(source.text, "#include \"");
    for (size_t i = 1; i < pieces.size(); ++i)
      (source.file.ends_with(".h") ? screen.bases : screen.uses).emplace(pieces[i].substr(0, pieces[i].find('.')));
  }
  // Any class may be a dialog, and their looks stand in one list.
  for (const std::string& word : screens["ui/DialogLooks"].quoted) layouts.Add(word, seenInCommon, common);
  const std::function<void(const Screen&, Words&)> addBases = [&](const Screen& screen, Words& paths) {
    for (const std::string& base : screen.bases)
      if (const auto found = screens.find(base); found != screens.end() && paths.insert(base).second) addBases(found->second, paths);
  };
  Faults faults;
  Words excused;
  for (const auto& [path, screen] : screens) {
    Words missing;
    if (!screen.names) std::ranges::copy_if(screen.quoted, std::inserter(missing, missing.end()), IsControl);
    if (missing.empty()) continue;
    Words seen, said = common, lending = screen.uses;
    addBases(screen, lending);
    for (const auto& [otherPath, other] : screens)
      if (other.folder == screen.folder || lending.contains(otherPath) || other.bases.contains(path))
        for (const std::string& word : other.quoted) layouts.Add(word, seen, said);
    for (const std::string& name : missing) {
      const auto found = said.lower_bound(name);
      const bool exists = found != said.end() && (name.ends_with('_') ? found->starts_with(name) : *found == name);
      if (exists) continue;
      if (IsOneOf(WITHOUT_CONTROL, name)) excused.insert(name);
      else faults.push_back(path + ": none of its layouts has " + name);
    }
  }
  for (const std::string_view name : WITHOUT_CONTROL)
    if (!excused.contains(name)) faults.push_back(engine::FormatText("{0} needs no excuse for being without a control", name));
  return faults;
}

Faults SignalsAreSent() {
  Words sent, heard, sentNumbers;
  std::map<std::string, std::string> numbers;  // of what lessons know; some have several names
  const auto forWords = [](std::string_view line, const auto& act) {
    constexpr std::string_view CAPITALS = "ABCDEFGHIJKLMNOPQRSTUVWXYZ_0123456789";
    for (size_t at = line.find_first_of(CAPITALS); at != line.npos; at = line.find_first_of(CAPITALS, at)) {
      const size_t end = std::min(line.find_first_not_of(CAPITALS, at), line.size());
      act(line.substr(at, end - at));
      at = end;
    }
  };
  for (const GameSource& source : GameSources()) {
    // These only name them.
    if (source.file == "Tutorials.cpp" || source.file == "Define.h") continue;
    const auto sends = [](std::string_view text) { return text.find("EVENT_SEND(") != text.npos || text.find("BUTTON_SET(") != text.npos; };
    const bool tags = sends(source.text);
    for (const std::string_view line : engine::Split(source.text, "\n")) {
      if (source.file == "TutorialSignals.inc") {
        const size_t open = line.find('('), comma = line.find(',');
        if (line.starts_with("EVENT(") || line.starts_with("BUTTON(")) numbers.emplace(line.substr(open + 1, comma - open - 1), line.substr(comma));
        continue;
      }
      const bool listens = line.find("ignalCode") != line.npos || line.find("case ") != line.npos;
      // The player of lessons hears what the others send.
      const bool tells = tags && (source.file != "TutorialPlayer.cpp" || sends(line));
      forWords(line, [&](std::string_view word) {
        if (word.starts_with("SIGNAL_")) (listens ? heard : sent).emplace(word);
        else if (tells) sent.emplace(word);
      });
    }
  }
  for (const auto& [name, number] : numbers)
    if (sent.contains(name)) sentNumbers.insert(number);
  Faults faults;
  for (const auto& [name, number] : numbers)
    if (!sentNumbers.contains(number) && !IsOneOf(UNSENT, name)) faults.push_back("TutorialSignals.inc: no screen sends " + name);
  for (const std::string& name : heard)
    if (!sent.contains(name) && !IsOneOf(UNSENT, name)) faults.push_back("A screen listens to " + name + ", and nobody sends it");
  return faults;
}

}  // namespace Orvane::ContentChecks

/*
 * Turns the text of a script into a scrambled stream of big-endian 32-bit words and a table of its
 * texts. The compiler goes through the lines once: a line at the margin is a command or a label,
 * an indented one is a page for the text that the command above has opened. Labels, variables and
 * texts get their numbers at first mention, so a jump may name a label that comes further down.
 * Mistakes are collected and reading goes on, so output comes back even then, and the caller has
 * to look at the list of mistakes.
 */
#include "script/ScriptText.h"

#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Scramble.h"
#include "script/Script.h"

#include <algorithm>
#include <map>
#include <optional>

namespace Orvane {

namespace {

struct ArgumentName {
  std::string_view name;
  int32_t value;
};
// The prefixes are put on here: an entry EVENT(X, 3) is written EVENT_X in a script and gives 3. A
// search takes the first match, so the order counts if two names are equal.
constexpr ArgumentName NAMES[] = {
#define NAME(WORD, VALUE) {#WORD, VALUE},
#include "script/ArgumentNames.inc"
#undef NAME
#define EVENT(WORD, VALUE) {"EVENT_" #WORD, VALUE},
#define BUTTON(WORD, VALUE) {"BUTTON_" #WORD, VALUE},
#include "script/tutorial/TutorialSignals.inc"
#undef EVENT
#undef BUTTON
};

// Doubles quotation marks inside, as comma-separated values need it: say "hi" becomes "say
// ""hi""".
std::string Quoted(std::string_view text) {
  std::string quoted = "\"";
  for (const char c : text) quoted.append(c == '"' ? 2 : 1, c);
  return quoted + "\"";
}

// The words are views into the line. Runs of spaces count as one gap, and as callers pass lines
// without leading blanks, no word is empty, which ReadArgument relies on when it looks at the
// first character.
std::vector<std::string_view> Words(std::string_view line) {
  std::vector<std::string_view> words;
  for (size_t at = 0; at != line.npos && at < line.size();) {
    const size_t stop = std::min(line.find(' ', at), line.size());
    words.push_back(line.substr(at, stop - at));
    at = line.find_first_not_of(' ', stop);
  }
  return words;
}

class ScriptCompiler {
 public:
  explicit ScriptCompiler(std::vector<std::string>& wrong) : f_wrong(wrong) {}

  CompiledScript Compile(std::string_view text) {
    for (std::string_view rest = text; !rest.empty();) {
      const size_t end = std::min(rest.find('\n'), rest.size());
      ++f_line;
      ReadLine(rest.substr(0, end));
      // The last line may lack its line break; then end + 1 would lie behind the text, and
      // remove_prefix must not go that far.
      rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    // This has to wait for the last line, as a label may stand below its use. The mistake is
    // reported with the line that first named the label.
    for (const auto& [name, label] : f_labels)
      if (!label.placed) f_line = label.line, Expected("a line \"" + name + ":\" somewhere");
    engine::ByteWriter writer(std::endian::big);
    for (const int32_t word : f_words) writer.Write(word);
    engine::Bytes bytes = writer.Take();
    Scramble::Encode(std::span(bytes));
    return {std::move(bytes), std::move(f_texts)};
  }

 private:
  struct Label {
    int32_t number = 0, line = 0;
    bool placed = false;
  };

  void Expected(std::string_view what) { f_wrong.push_back(engine::ToText(f_line) + ": expected " + std::string(what)); }

  void ReadLine(std::string_view line) {
    const size_t start = line.find_first_not_of(" \r"), end = line.find_last_not_of(" \r");
    // Leaves f_open and f_pages alone, so blank lines and remarks may stand between the pages of a
    // text.
    if (start == line.npos || line[start] == '#') return;
    line = line.substr(0, end + 1);
    if (start > 0) return ReadPage(line.substr(start));
    f_pages = 0;
    if (line.front() == '@') return ReadCommand(line.substr(0, line.find(" #")));
    if (line.back() != ':')
      return Expected("a command such as \"@MESSAGE_WINDOW_OPEN\", a label \"name:\", or a text further in");
    Label& label = FindLabel(line.substr(0, line.size() - 1));
    // A second "name:" is reported, but still writes its number.
    if (std::exchange(label.placed, true)) Expected("each label once");
    f_words.push_back(label.number);
  }

  /// "140003101 MOTION_NORMAL: What a day!", below a command with the word "text".
  void ReadPage(std::string_view line) {
    // Only the first ": " divides, so later ones stay in the text. Blanks at the line's end are
    // gone by now, so a page without text has no ": " and is reported.
    const size_t colon = line.find(": ");
    if (!f_open) return Expected("a text only below a command with the word \"text\"");
    int32_t speaker = -1, motion = -1;
    std::string_view picture;
    bool readable = colon != line.npos;
    // The words may come in any order. What is neither a number nor a MOTION_ name is the picture,
    // and a second picture makes the line unreadable.
    for (const std::string_view word : Words(line.substr(0, readable ? colon : 0))) {
      const auto name = std::ranges::find(NAMES, word, &ArgumentName::name);
      if (const auto number = engine::ParseNumber<int32_t>(word)) speaker = *number;
      else if (name != std::end(NAMES) && word.starts_with("MOTION_")) motion = name->value;
      else readable &= std::exchange(picture, word).empty();
    }
    if (!readable) return Expected("who speaks, how he moves and a picture, or some of these, and \": \" before the text");
    // The list is evaluated from left to right, in the order of the columns in f_texts. The first
    // page of a script with speaker 140003101 begins "1,", then the text's ID, then
    // "1,140003101,".
    for (const int32_t number : {++f_rows, f_textID, ++f_pages, speaker}) f_texts += engine::ToText(number) + ",";
    f_texts += Quoted(line.substr(colon + 2)) + "," + engine::ToText(motion) + "," + Quoted(picture) + "\n";
  }

  void ReadCommand(std::string_view line) {
    f_open = false;
    const std::vector<std::string_view> words = Words(line);
    const auto commands = Script::Commands();
    const auto command = std::ranges::find(commands, words[0], &Script::Command::name);
    if (command == commands.end()) return Expected("a command, not \"" + std::string(words[0]) + "\"");
    const auto given = static_cast<int32_t>(words.size()) - 1;
    if (given < command->required() || given > std::ssize(command->arguments))
      return Expected("arguments like " + (command->arguments.empty() ? "none" : std::string(command->arguments)) + " for " +
                      std::string(words[0]));
    // Behind another command it would pass for a variable.
    if (command->ID >= Script::TEXT_VARIABLE_START && !f_words.empty() && f_words.back() < Script::TEXT_LABEL_START)
      return Expected("a label right before " + std::string(words[0]));
    f_words.push_back(command->ID);
    for (int32_t i = 0; i < given; ++i) {
      const std::string_view word = words[static_cast<size_t>(i) + 1];
      // There is one letter for each argument; the check of the number given above keeps this
      // index in range.
      const char type = command->arguments[static_cast<size_t>(i)];
      if (const auto value = ReadArgument(word, type)) f_words.push_back(*value);
      else Expected("a number, a name or a $variable, not \"" + std::string(word) + "\"");
    }
  }

  // The order of the checks matters: a label may have any name, even a number, and the names in
  // NAMES come before plain numbers.
  std::optional<int32_t> ReadArgument(std::string_view word, char type) {
    if (type == 'L' || type == 'l') return FindLabel(word).number;
    // Opens the text for the pages below. Each "text" takes the next ID; with two in one command,
    // the pages go to the later one.
    if (word == "text" && type >= 'A' && type <= 'Z') return f_open = true, f_textID = Script::TEXT_MESSAGE_START + f_numTexts++;
    // The size is taken before the insertion, and a known name keeps its number: $a, $b, $a give
    // the start plus 0, 1 and 0.
    if (word.front() == '$')
      return f_variables.try_emplace(std::string(word), Script::TEXT_VARIABLE_START + static_cast<int32_t>(f_variables.size()))
          .first->second;
    const auto name = std::ranges::find(NAMES, word, &ArgumentName::name);
    if (name != std::end(NAMES)) return name->value;
    const auto number = engine::ParseNumber<int32_t>(word);
    // Counted from 1 in the script: 1 gives TEXT_DEBUGTEXT_START itself, 3 gives two more.
    if (type == 'D' && number > 0) return Script::TEXT_DEBUGTEXT_START - 1 + *number;
    // Larger numbers would be mistaken for commands, labels or the like, so they are refused;
    // negative ones pass.
    return number && *number < Script::TEXT_COMMAND_START ? number : std::nullopt;
  }

  Label& FindLabel(std::string_view name) {
    const auto number = Script::TEXT_LABEL_START + static_cast<int32_t>(f_labels.size());
    return f_labels.try_emplace(std::string(name), Label{number, f_line}).first->second;
  }

  std::vector<std::string>& f_wrong;
  std::vector<int32_t> f_words;
  std::string f_texts = "ID,TEXT_ID,PAGE_NUM,CHARACTER_ID,TEXT,MOTIONS,TEXTURE_NAME\n";
  std::map<std::string, Label, std::less<>> f_labels;
  std::map<std::string, int32_t, std::less<>> f_variables;
  // f_rows runs through the whole table, while f_pages begins again at each line at the margin.
  int32_t f_line = 0, f_rows = 0, f_numTexts = 0, f_textID = -1, f_pages = 0;
  bool f_open = false;
};

}  // namespace

CompiledScript CompileScript(std::string_view text, std::vector<std::string>& wrong) {
  return ScriptCompiler(wrong).Compile(text);
}

}  // namespace Orvane

/*
 * Holds the content tables against what the game's code knows, and returns each mismatch as a line
 * of text. One include file is expanded twice at compile time, into a list of columns and a list
 * of enumeration values. The checks of examples and kinds use both lists, those of sounds and
 * missions only the second. The mission check also searches the text of the game's sources for the
 * names that the code handles.
 */
#include "devtools/ContentChecks.h"
#include "devtools/ContentTable.h"
#include "devtools/GameSources.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "masterdata/DataTables.h"

#include <algorithm>
#include <map>
#include <set>

namespace Orvane::ContentChecks {

using Faults = std::vector<std::string>;

namespace {

// Indexed by the number of a data type, so the order has to be that of the enumeration which
// FindDataType answers with.
constexpr std::string_view RECORDS[] = {
#define DATA_TYPE(name, group, file, Record) #Record,
#include "masterdata/DataTypes.inc"
#undef DATA_TYPE
};

/// Stands for an enumeration, by its address.
template <class X> constexpr char ENUMERATION = 0;

// A column that content can fill in a record. The enumeration is compared as a pointer, which lets
// columns of different enumeration types stand in one array.
struct Sayable {
  std::string_view record, column;
  const char* enumeration;  // null where no kind can stand
  bool mark;                // whatever stands there means yes
};
// Looks at the member's type alone: an enumeration gives its address, bool sets the mark, and a
// plain number gets neither, so that a 0 in it counts as nothing said.
template <class Member>
constexpr Sayable Fill(std::string_view record, std::string_view column) {
  using Value = typename columns::Run<Member>::Value;
  return {record, column, std::is_enum_v<Value> ? &ENUMERATION<Value> : nullptr, std::is_same_v<Value, bool>};
}
// The include file is expanded here for its columns and below for its kinds, and each pass empties
// the macros it has no use for. A new macro in that file needs a definition in both places.
constexpr Sayable COLUMNS[] = {
#define MEMBER(Record, key, member) Fill<decltype(Record::member)>(#Record, #key),
#define ENTRY(Record, key, member, value) Fill<decltype(columns::Entry<decltype(Record::member)>::value)>(#Record, #key),
#define BY_RULE(Record, key) {#Record, #key, nullptr, false},
#define KIND(X, name)
#include "masterdata/Sayable.inc"
#undef MEMBER
#undef ENTRY
#undef BY_RULE
#undef KIND
};

struct Kind {
  const char* enumeration;
  std::string_view of, name;
  int32_t value;
};
constexpr Kind KINDS[] = {
#define MEMBER(Record, key, member)
#define ENTRY(Record, key, member, value)
#define BY_RULE(Record, key)
#define KIND(X, name) {&ENUMERATION<Define::X>, #X, #name, +Define::X::name},
#include "masterdata/Sayable.inc"
#undef MEMBER
#undef ENTRY
#undef BY_RULE
#undef KIND
};

/// What content can say: columns by their record, kinds by their enumeration; and whether it does.
using Words = std::map<std::string_view, std::map<std::string_view, bool>>;

/// The settings of a stage's match stand in the stage's own table.
std::string_view FindRecord(std::string_view record) { return record == "StageSettingInfo" ? "StageInfo" : record; }

// Works in three passes: it gathers the different cells of each column, marks the columns that say
// something while collecting the numbers used for each enumeration, then marks the kinds whose
// number turned up. The keys of the result are views of string literals, so it may outlive the
// tables.
Words CollectWords() {
  // Cells by record and column.
  std::map<std::pair<std::string_view, std::string>, std::set<std::string>> cells;
  for (const ContentTable& table : ContentTable::All())
    if (const auto type = FindDataType("Excels/" + table.name()))
      for (size_t column = 0; column < table.columns().size(); ++column) {
        // The name is cut at the bracket, so "X[0]" and "X[1]" fill one set, and an example in
        // either is enough.
        auto& said = cells[{RECORDS[+*type], table.columns()[column].substr(0, table.columns()[column].find('['))}];
        for (size_t row = 0; row < table.size(); ++row) said.insert(table.Get(row, column));
      }
  Words words;
  std::map<const char*, std::set<int32_t>> kinds;
  for (const Sayable& sayable : COLUMNS) {
    // No table can fill a record that has no data type, so its columns are not asked for.
    const std::string_view record = FindRecord(sayable.record);
    if (std::ranges::find(RECORDS, record) == std::end(RECORDS)) continue;
    // Creates the entry even if no cell follows, since a false entry is how a missing example
    // shows. Two records can share an entry through FindRecord, so a later column must not reset
    // it.
    bool& filled = words[record][sayable.column];
    for (const std::string& cell : cells[{record, std::string(sayable.column)}]) {
      // 0 and -1 mean nothing, but where 0 is a kind like others.
      filled |= !cell.empty() && cell != "-1" && (cell != "0" || sayable.mark || sayable.enumeration != nullptr);
      if (sayable.enumeration != nullptr) kinds[sayable.enumeration].insert(engine::ParseNumber<int32_t>(cell).value_or(-1));
    }
    // Makes an empty set if the column had no cells, so that the kinds of its enumeration are
    // still listed below, as unsaid.
    if (sayable.enumeration != nullptr) kinds[sayable.enumeration];
  }
  // Kinds of an enumeration that none of the columns above uses stay out of the result.
  for (const Kind& kind : KINDS)
    if (const auto found = kinds.find(kind.enumeration); found != kinds.end())
      words[kind.of][kind.name] |= found->second.contains(kind.value);
  return words;
}

}  // namespace

// A line of the list holds a record, the names excused in it, and after a '#' whatever remark
// follows. The check goes both ways: what is unsaid needs an excuse, and an excuse must name
// something that exists and is still unsaid. A list that cannot be read counts as empty.
Faults FeaturesHaveExamples() {
  constexpr std::string_view LIST = "Excels/WithoutExample.txt", ALL = "*", SOON = "# An example is being made";
  Faults faults;
  const Words words = CollectWords();
  std::set<std::pair<std::string_view, std::string_view>> excused;
  const std::string list = engine::Files::ReadText(engine::ContentFolder() + std::string(LIST)).value_or("");
  // What somebody works at may be there already.
  bool soon = false;
  for (const std::string_view line : engine::Split(list, "\n")) {
    // Only a line that begins with '#' changes this, so the remark holds for the lines below it
    // until the next such line.
    if (line.starts_with('#')) soon = line.starts_with(SOON);
    std::vector<std::string_view> excepted;
    for (const std::string_view word : engine::Split(line.substr(0, line.find('#')), " "))
      if (!word.empty()) excepted.push_back(word);
    // The first word is the record, so a line of one word excuses nothing.
    for (size_t n = 1; n < excepted.size(); ++n) {
      bool known = false, needed = soon;
      for (const auto& [of, names] : words)
        for (const auto& [name, said] : names) {
          if ((excepted[0] != ALL && excepted[0] != of) || (excepted[n] != ALL && excepted[n] != name)) continue;
          known = true;
          // One unsaid match is enough to justify a word: "* X" stays valid as long as a single
          // record lacks X.
          needed |= !said;
          excused.emplace(of, name);
        }
      if (!known) faults.push_back(engine::FormatText("{0}: there is no {1} {2}", LIST, excepted[0], excepted[n]));
      else if (!needed) faults.push_back(engine::FormatText("{0}: {1} {2} has an example now, and needs no excuse", LIST, excepted[0], excepted[n]));
    }
  }
  for (const auto& [of, names] : words)
    for (const auto& [name, said] : names)
      if (!said && !excused.contains({of, name})) faults.push_back(engine::FormatText("{0} {1} has no example, and {2} does not say why", of, name, LIST));
  return faults;
}

// Here the cells are tested against the kinds, not the kinds against the cells as in the check for
// examples.
Faults KindsExist() {
  std::map<const char*, std::set<int32_t>> kinds;
  for (const Kind& kind : KINDS) kinds[kind.enumeration].insert(kind.value);
  Faults faults;
  for (const ContentTable& table : ContentTable::All()) {
    const auto type = FindDataType("Excels/" + table.name());
    if (!type) continue;
    const std::string_view record = RECORDS[+*type];
    for (const std::string& column : table.columns()) {
      const std::string_view name = std::string_view(column).substr(0, column.find('['));
      const auto isColumn = [&](const Sayable& sayable) {
        return FindRecord(sayable.record) == record && sayable.column == name;
      };
      const auto sayable = std::ranges::find_if(COLUMNS, isColumn);
      // Only the enumerations of the whole game are known here. Special skills have conditions of their own.
      if (sayable == std::end(COLUMNS) || !kinds.contains(sayable->enumeration)) continue;
      if (record == "SpecialSkillInfo" && name == "ACTIVATE_CONDITION") continue;
      for (size_t row = 0; row < table.size(); ++row) {
        const std::string& cell = table.Get(row, column);
        // A cell that is no number becomes -1 and passes as unfilled. Where the kinds are 0 to 3,
        // a cell "7" is a fault.
        const int32_t kind = engine::ParseNumber<int32_t>(cell).value_or(-1);
        if (kind != -1 && !kinds[sayable->enumeration].contains(kind))
          faults.push_back(engine::FormatText("{0}: {1} has the {2} {3}, which does not exist", table.name(),
                                              table.Get(row, "ID"), column, cell));
      }
    }
  }
  return faults;
}

// A sound effect needs two halves: a cue in a sheet under Sounds, and a row in a table whose name
// ends in "cue_info".
Faults SoundsExist() {
  std::set<int32_t> played, listed;
  for (const std::string& file : engine::Files::List(engine::ContentFolder() + "Sounds"))
    if (const auto sheet = engine::Json::ReadFile(file))
      for (const engine::Json& cue : (*sheet)["cues"].Items()) played.insert(static_cast<int32_t>(cue["id"].AsInteger()));
  for (const ContentTable& table : ContentTable::All())
    for (size_t row = 0; table.name().ends_with("cue_info") && row < table.size(); ++row) listed.insert(table.Number(row, "CUE_ID"));
  Faults faults;
  for (const Kind& kind : KINDS) {
    if (kind.of != "SE" || (played.contains(kind.value) && listed.contains(kind.value))) continue;
    // If both halves are missing, only the sheet is reported; the table is told once the sheet is
    // there.
    const char* missing = played.contains(kind.value) ? "no table of cues lists" : "no sheet plays";
    faults.push_back(engine::FormatText("SE::{0} is silent: {1} {2}", kind.name, missing, kind.value));
  }
  return faults;
}

// A kind counts as handled if its name stands in the sources in the expected form. The file names
// and prefixes below must therefore follow the code: after a renaming there, missions and stars
// that work would be reported.
Faults MissionsAreCounted() {
  // What is measured, and what is reported once it has happened.
  using Names = std::set<std::string, std::less<>>;
  Names counted, awarded;
  // Takes what stands between the prefix and the next stop character: "case Kind::Goal:" searched
  // for "case Kind::" gives "Goal".
  const auto collect = [](std::string_view source, std::string_view before, Names& names) {
    for (size_t at = source.find(before); at != source.npos; at = source.find(before, at + 1)) {
      const std::string_view name = source.substr(at + before.size());
      names.emplace(name.substr(0, name.find_first_of(" :?,;)")));
    }
  };
  for (const GameSource& source : GameSources()) {
    if (source.file == "MissionMeasures.cpp") collect(source.text, "case Kind::", counted), collect(source.text, "case Daily::", counted);
    // The prefix also matches the end of a longer name such as "MissionType::", so both spellings
    // are collected.
    if (source.text.find("RecordOneTime") != source.text.npos) collect(source.text, "Type::", counted);
    if (source.file == "AchievementChecker.cpp") collect(source.text, "Kind::", awarded);
  }
  Faults faults;
  // Without the sources each mission would look uncounted, so neither missions nor stars are
  // judged.
  if (counted.empty()) return faults;
  for (const ContentTable& table : ContentTable::All()) {
    // No match awards some kinds of stars: whoever wants all of a stage would never have them.
    for (size_t row = 0; table.name() == "achievement_info" && row < table.size(); ++row) {
      const int32_t type = table.Number(row, "TYPE");
      const auto isKind = [type](const Kind& kind) { return kind.value == type && kind.of == "Achievement"; };
      const auto kind = std::ranges::find_if(KINDS, isKind);
      if (kind == std::end(KINDS) || !awarded.contains(kind->name))
        faults.push_back(engine::FormatText("{0}: nobody earns the star {1}, since no match awards {2}", table.name(), table.Get(row, "ID"), type));
    }
    if (table.name().find("mission") == std::string::npos) continue;
    for (size_t row = 0; row < table.size(); ++row) {
      // The larger number is the filled one when the other is -1: 12 and -1 give 12. If both are
      // -1 the row has no type and is passed over.
      const int32_t type = std::max(table.Number(row, "TYPE_ID"), table.Number(row, "FLAG_TYPE_ID"));
      const auto isKind = [type](const Kind& kind) { return kind.value == type && (kind.of == "MissionType" || kind.of == "DailyMissionType"); };
      // If both enumerations hold the number, the one that comes first in KINDS decides.
      const auto kind = std::ranges::find_if(KINDS, isKind);
      if (type != -1 && (kind == std::end(KINDS) || !counted.contains(kind->name)))
        faults.push_back(engine::FormatText("{0}: {1} has no end, since nothing counts {2}", table.name(), table.Get(row, "ID"), type));
    }
  }
  return faults;
}

}  // namespace Orvane::ContentChecks

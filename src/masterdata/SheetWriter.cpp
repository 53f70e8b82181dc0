/*
 * Compiles comma-separated text into the scrambled binary that SheetEx reads. CompileTable looks
 * up the table's type by its sheet name, which decides the column list or the separate layout for
 * list texts. CompileSheet then picks the heads that are no notes, writes counts, names and cells
 * in the order SheetEx::ReadData expects, and parses the result once as a test. Last come checks
 * on the rows themselves. Faults surface as SheetError, so no bytes are returned for a faulty
 * table.
 */
#include "masterdata/SheetWriter.h"

#include <cmath>
#include <map>

#include "engine/Bytes.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Scramble.h"
#include "masterdata/DataTypes.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"

using engine::FormatText;
using engine::ParseNumber;

namespace Orvane {

namespace {
class Writer : public engine::ByteWriter {
 public:
  Writer() : ByteWriter(std::endian::big) {}
  // The filler must match what SheetEx::ReadCellValue skips, 8 bytes for a hash and 4 otherwise. A
  // hash above the int32_t range keeps its 32 bits in the cast and is read back as unsigned, so
  // 4000000000 survives.
  void Cell(SheetEx::CellType type, int64_t value) {
    Write(type);
    Fill(type == SheetEx::CellType::Hash ? 8 : 4);
    if (type == SheetEx::CellType::Long) Write(value);
    else Write(static_cast<int32_t>(value));
  }
  void TextCell(std::string_view text) {
    Write(SheetEx::CellType::Text);
    WriteText(text);
  }
  // Has to be the last call: it takes the bytes out of the writer and scrambles them as a whole.
  SheetEx::Bytes Finish() {
    SheetEx::Bytes bytes = Take();
    Scramble::Encode(bytes);
    return bytes;
  }
};

/// A column of the file and what its cells must be.
struct Head {
  std::string name;  // as written, with the index
  // The position in the row of the text file. It can be larger than the position among the heads,
  // because notes are left out there.
  size_t field = 0;
  // Null when no column list was given. Otherwise it points into the caller's list, which must
  // outlive the head.
  const Column* column = nullptr;
};

std::optional<int64_t> Thousandths(std::string_view text) {
  const auto value = ParseNumber<double>(text);
  // The limit is 2147483, so that the thousandths still fit the 32 bits a fraction cell has.
  if (!value || std::abs(*value) > std::numeric_limits<int32_t>::max() / 1000) return std::nullopt;
  return std::llround(*value * 1000);
}

/// Null when the cell has been written, else what it should have been.
const char* WriteCell(Writer& out, std::string_view text, const Column* column) {
  using Cell = Column::Cell;
  using Type = SheetEx::CellType;
  // Passes a missing value on as the description of what was expected, which CompileSheet puts
  // into its message.
  const auto write = [&](Type type, std::optional<int64_t> value, const char* expected) {
    if (value) out.Cell(type, *value);
    return value ? nullptr : expected;
  };
  const auto integer = ParseNumber<int32_t>(text);
  switch (column ? column->cell : Cell::Any) {
    case Cell::Integer: return write(Type::Integer, integer, "a whole number");
    case Cell::Long: return write(Type::Long, ParseNumber<int64_t>(text), "a whole number");
    case Cell::Fraction: return write(Type::Fraction, Thousandths(text), "a number");
    // A number is taken as the hash itself and other text is hashed, so this case cannot fail.
    case Cell::Hash: return write(Type::Hash, ParseNumber<uint32_t>(text).value_or(HashCode::Make(text)), "");
    // Times and colours are only checked here; the cell keeps them as text.
    case Cell::Time:
      if (!TimeText::IsValid(text)) return "a time such as 2021/01/31 12:00:00";
      break;
    case Cell::Colour:
      if (text.size() != 7 || text[0] != '#' || !ParseNumber<uint32_t>(text.substr(1), 16))
        return "a colour such as #ffa500";
      break;
    case Cell::Any:
      // "007" and "1.50" are no numbers, or their text could not be read back.
      if (integer && engine::ToText(*integer) == text) return write(Type::Integer, integer, "");
      // Divides just as Cell::ToFloat does, so the comparison shows what a reader would get.
      // "0.1234" becomes 123 thousandths, comes back as 0.123 and therefore stays text. So does
      // 3000000000, which is too large for both number forms.
      if (const auto fraction = Thousandths(text); fraction && engine::ToText(*fraction / 1000.0f) == text)
        return write(Type::Fraction, fraction, "");
      break;
    case Cell::Flag:
    case Cell::Text: break;
  }
  out.TextCell(text);
  return nullptr;
}

/// What stands below such a head is for those who edit the table.
bool IsNote(std::string_view head) { return head.empty() || head.front() == '#'; }

std::vector<Head> ReadHeads(const std::vector<std::string>& names, std::span<const Column> columns) {
  std::vector<Head> heads;
  for (size_t field = 0; field < names.size(); ++field) {
    const std::string name(engine::Trim(names[field]));
    if (IsNote(name)) continue;
    const auto fail = [&](std::string_view fault) {
      throw SheetError(FormatText("row 1, column {0}: {1}", name, fault));
    };
    const std::string_view key = std::string_view(name).substr(0, name.find('['));
    // With a column list an unknown name throws, so the iterator may be dereferenced further down.
    // Without a list it must not be.
    const auto column = std::ranges::find(columns, key, &Column::name);
    if (!columns.empty() && column == columns.end()) fail("the table has no such column");
    if (key.size() < name.size()) {
      const auto index =
          ParseNumber<int32_t>(std::string_view(name).substr(key.size() + 1, name.size() - key.size() - 2));
      if (!name.ends_with(']') || !index || *index < 0) fail("no index in brackets");
      // With 5 entries and a run of 2, the indexes 0 to 9 are allowed. An entry count of 0 sets no
      // limit.
      if (!columns.empty() && column->entries > 0 && *index >= column->entries * column->run)
        fail(FormatText("there are only {0} of them", column->entries * column->run));
    }
    // The name keeps its index, since the reader splits it off again.
    heads.push_back({name, field, columns.empty() ? nullptr : &*column});
  }
  return heads;
}

/// Lists of short texts have a layout of their own.
SheetEx::Bytes CompileListTexts(std::string_view csv) {
  // Sorted maps make the output independent of the order of rows in the text.
  std::map<int32_t, std::map<int32_t, std::string>> lists;
  const auto rows = ReadCsv(csv);
  // The first row holds the heads and is skipped unread.
  for (size_t row = 1; row < rows.size(); ++row) {
    const auto type = ParseNumber<int32_t>(rows[row][0]);
    const auto no = rows[row].size() == 3 ? ParseNumber<int32_t>(rows[row][1]) : std::nullopt;
    if (!type || !no) throw SheetError(FormatText("row {0}: expected list, number and text", row + 1));
    if (!lists[*type].emplace(*no, rows[row][2]).second)
      throw SheetError(FormatText("row {0}: the entry is there already", row + 1));
  }
  Writer out;
  // The number of lists comes first, then for each list its key, its number of texts, and each
  // text behind its own number.
  out.Write(static_cast<int32_t>(lists.size()));
  for (const auto& [type, texts] : lists) {
    out.Write(type);
    out.Write(static_cast<int32_t>(texts.size()));
    for (const auto& [no, text] : texts) out.Write(no), out.WriteText(text);
  }
  return out.Finish();
}
}  // namespace

std::vector<std::vector<std::string>> ReadCsv(std::string_view csv) {
  // Drops a UTF-8 byte order mark, which would otherwise become part of the first column's name.
  if (csv.starts_with("\xEF\xBB\xBF")) csv.remove_prefix(3);
  std::vector<std::vector<std::string>> rows;
  bool quoted = false, newRow = true;
  for (size_t i = 0; i < csv.size(); ++i) {
    const char c = csv[i];
    // A row begins only when another character follows, so a final line break adds none. A blank
    // line in between does become a row with one empty field, which keeps the row numbers in
    // messages right.
    if (newRow) rows.push_back({""}), newRow = false;
    std::string& field = rows.back().back();
    if (quoted) {
      // Inside quotation marks commas and line breaks are plain text. A doubled mark gives one, so
      // "a ""b""" reads as a "b".
      if (c != '"') field += c;
      else if (i + 1 < csv.size() && csv[i + 1] == '"') field += csv[++i];
      else quoted = false;
    } else if (c == '"' && field.empty()) {
      // Only a mark at the start of a field opens a quotation; one further in is kept as a
      // character.
      quoted = true;
    } else if (c == ',') {
      rows.back().emplace_back();
    } else if (c == '\n') {
      newRow = true;
    } else if (c != '\r') {
      field += c;
    }
  }
  // An open quotation swallows everything after it, so the last row is the one in which it began.
  if (quoted) throw SheetError(FormatText("row {0}: a quotation mark is not closed", rows.size()));
  const auto blank = [](const auto& row) { return std::ranges::all_of(row, &std::string::empty); };
  while (!rows.empty() && blank(rows.back())) rows.pop_back();
  return rows;
}

SheetEx::Bytes CompileSheet(std::string_view csv, std::span<const Column> columns) {
  const auto rows = ReadCsv(csv);
  const std::vector<Head> heads = rows.empty() ? std::vector<Head>() : ReadHeads(rows.front(), columns);
  Writer out;
  out.Write(static_cast<int32_t>(heads.size()));
  // Without columns the rows are not announced either, as no cells would follow.
  out.Write(static_cast<int32_t>(heads.empty() ? 0 : rows.size() - 1));
  for (const Head& head : heads) out.WriteText(head.name);
  for (size_t row = 1; row < rows.size() && !heads.empty(); ++row) {
    if (rows[row].size() > rows.front().size())
      throw SheetError(FormatText("row {0}: more cells than the first row has columns", row + 1));
    for (const Head& head : heads) {
      // A row may be shorter than the first; its absent cells are written as empty ones.
      const std::string_view text = head.field < rows[row].size() ? rows[row][head.field] : std::string_view();
      if (text.empty()) out.Write(SheetEx::CellType::Empty);
      else if (const char* expected = WriteCell(out, text, head.column))
        throw SheetError(FormatText("row {0}, column {1}: \"{2}\" is not {3}", row + 1, head.name, text, expected));
    }
  }
  // The test below decodes its own copy, so the bytes returned stay scrambled.
  SheetEx::Bytes bytes = out.Finish();
  SheetEx check(bytes);  // reads what the game will read: two columns of one name fail here
  return bytes;
}

namespace {
constexpr std::string_view RANKING_SCORES = "Excels/ranking_score_reward_info_";
/// Sheets beside the store's tables, which screens read by themselves. An ending "_" stands before an ID.
constexpr std::string_view SCREEN_SHEETS[] = {
    RANKING_SCORES,
    "Excels/Gachas/gacha_info_",
    "Excels/Match/Common/talk_",
    "Excels/Match/Special/talk_",
    "Excels/team_story_talk_info",
    "Excels/collabo_talk_info",
    "Binaries/",
};

/// What a spreadsheet lets pass, and a game only notices when somebody meets the row.
void CheckRows(std::string_view csv, bool ofStore) {
  const auto rows = ReadCsv(csv);
  if (rows.size() < 2) throw SheetError("the table has no rows");
  const bool hasIDs = ofStore && rows.front().front() == "ID";
  // Trailing notes need no cells: with the heads ID, NAME and #memo, a row must have two.
  size_t columns = rows.front().size();
  while (columns > 0 && IsNote(rows.front()[columns - 1])) --columns;
  std::map<std::string_view, size_t> rowOfID;
  for (size_t row = 0; row < rows.size(); ++row) {
    const std::vector<std::string>& cells = rows[row];
    // Broken bytes turn into replacement characters on the way through UTF-16, so the text no
    // longer equals itself.
    for (const std::string& cell : cells)
      if (engine::ToUtf8(engine::ToUtf16(cell)) != cell)
        throw SheetError(FormatText("row {0}: a text is not written in UTF-8", row + 1));
    if (cells.size() < columns) throw SheetError(FormatText("row {0}: fewer cells than the first row has columns", row + 1));
    if (!hasIDs || row == 0) continue;
    // The keys are views into the rows, which stay unchanged during the loop. A failed insertion
    // returns the earlier row for the message.
    const auto [first, fresh] = rowOfID.emplace(cells.front(), row);
    if (!fresh)
      throw SheetError(FormatText("row {0}: row {1} has the ID {2} already", row + 1, first->second + 1, cells.front()));
  }
}

SheetEx::Bytes Compile(std::string_view csv, std::string_view sheetName, std::optional<DataType> type) {
  if (!type) {
    const auto own = std::ranges::find_if(SCREEN_SHEETS, [&](std::string_view start) { return sheetName.starts_with(start); });
    if (own == std::end(SCREEN_SHEETS)) throw SheetError("no table has this name");
    return CompileSheet(csv, *own == RANKING_SCORES ? RankingScoreRewardInfo::Columns() : std::span<const Column>());
  }
  if (*type == DataType::ListText) return CompileListTexts(csv);
  const std::span<const Column> own = GetColumns(*type);
  // A copy, because the list may be extended below. The heads point into it, so it has to last
  // until CompileSheet returns.
  std::vector<Column> columns(own.begin(), own.end());
  // The settings of a stage's match stand in the same sheet.
  if (own.data() == StageInfo::Columns().data()) {
    const auto settings = StageSettingInfo::Columns();
    columns.insert(columns.end(), settings.begin(), settings.end());
  }
  return CompileSheet(csv, columns);
}
}  // namespace

SheetEx::Bytes CompileTable(std::string_view csv, std::string_view sheetName) {
  const auto type = FindDataType(sheetName);
  // Compiling first means that an unknown table or column is reported before any fault that only
  // the row checks find.
  SheetEx::Bytes bytes = Compile(csv, sheetName, type);
  CheckRows(csv, type.has_value());
  return bytes;
}

}  // namespace Orvane

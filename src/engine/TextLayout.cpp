/*
 * Sets a text with tags into letters and lines for a given style. Update does nothing for an
 * unchanged text; otherwise SetLines walks the text, ReadTag changes the running state, Add places
 * a letter and breaks a full line, and EndLine measures it. A small reading set above a word can
 * show that the word was torn by a line break; the word is then noted in f_joined and SetLines
 * starts over. Until Update adds the baselines at the end, the height of a letter holds its raise
 * alone.
 */
#include "engine/TextLayout.h"

#include "engine/Font.h"
#include "engine/Numbers.h"
#include "engine/Text.h"

namespace engine {

namespace {

// These may not open a line and those in NOT_AT_END may not close one, as far as MayBreak would
// part them beside an ideographic character.
constexpr std::u32string_view NOT_AT_START =
    U"、。，．・：；？！ー）」』】〕〉》…‥ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々ゝゞヽヾ,.!?:;)]}%";
constexpr std::u32string_view STOPS = U"、。，．";
constexpr std::u32string_view NOT_AT_END = U"（「『【〔〈《([{¥$";
/// Breaks a line where a table has no room for a real break.
constexpr std::string_view LINE_BREAK = "<br>";

constexpr std::pair<std::string_view, uint32_t> COLOR_NAMES[] = {
    {"white", 0xFFFFFFFF}, {"black", 0x000000FF}, {"red", 0xFF0000FF},    {"green", 0x008000FF},  {"lime", 0x00FF00FF},
    {"blue", 0x0000FFFF},  {"cyan", 0x00FFFFFF},  {"yellow", 0xFFFF00FF}, {"orange", 0xFFA500FF}, {"purple", 0x800080FF},
    {"grey", 0x808080FF},  {"gray", 0x808080FF}};

bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

/// Japanese and Chinese text breaks between any two letters.
bool IsIdeographic(char32_t c) { return (c >= 0x2E80 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFEF) || c >= 0x20000; }

// No break comes before a blank, so blanks hang at the end of the full line rather than open the
// next.
bool MayBreak(char32_t before, char32_t after) {
  if (IsBlank(after)) return false;
  // A minus stays with its number.
  if (IsBlank(before) || (before == '-' && !(after >= '0' && after <= '9'))) return true;
  return (IsIdeographic(before) || IsIdeographic(after)) && NOT_AT_START.find(after) == NOT_AT_START.npos &&
         NOT_AT_END.find(before) == NOT_AT_END.npos;
}

std::optional<Color> ReadColor(std::string_view text) {
  uint32_t value = 0;
  if (text.starts_with('#')) {
    text.remove_prefix(1);
    const auto number = ParseNumber<uint32_t>(text, 16);
    if (!number || (text.size() != 6 && text.size() != 8)) return std::nullopt;
    // Six digits get full opacity: "FF0000" becomes 0xFF0000FF.
    value = text.size() == 6 ? *number << 8 | 0xFF : *number;
  } else {
    const auto found = std::ranges::find(COLOR_NAMES, text, &std::pair<std::string_view, uint32_t>::first);
    if (found == std::end(COLOR_NAMES)) return std::nullopt;
    value = found->second;
  }
  return Color{(value >> 24) / 255.0f, (value >> 16 & 0xFF) / 255.0f, (value >> 8 & 0xFF) / 255.0f, (value & 0xFF) / 255.0f};
}

/// "1.5em", "20" or "50%" of `whole`.
std::optional<float> ReadLength(std::string_view text, float em, float whole) {
  // For 20 as `whole`, "50%" is 10; "1.5em" at a size of 16 is 24.
  float unit = 1;
  if (text.ends_with("em")) unit = em, text.remove_suffix(2);
  else if (text.ends_with('%')) unit = whole / 100, text.remove_suffix(1);
  else if (text.ends_with("px")) text.remove_suffix(2);
  const auto number = ParseNumber<float>(text);
  return number ? std::optional(*number * unit) : std::nullopt;
}

}  // namespace

// Returns false for an unknown tag, an unreadable value or an end of color or size without a
// start. SetLines then shows the tag as plain text.
bool TextLayout::ReadTag(std::string_view tag, State& state, float& pen) {
  const size_t equals = std::min(tag.find('='), tag.size());
  const std::string_view name = tag.substr(0, equals);
  std::string_view value = tag.substr(std::min(equals + 1, tag.size()));
  if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
  if (name == "b" || name == "/b") {
    // Bold has no stack: one end tag returns to the style, however many were opened.
    state.bold = name == "b" || f_style.bold;
  } else if (name == "color") {
    const auto color = ReadColor(value);
    if (!color) return false;
    f_colors.emplace_back(state.colored, state.color);
    state.colored = true, state.color = *color;
  } else if (name == "/color") {
    if (f_colors.empty()) return false;
    std::tie(state.colored, state.color) = f_colors.back();
    f_colors.pop_back();
  } else if (name == "size") {
    const auto size = ReadLength(value, state.size, f_style.size);
    if (!size || *size <= 0) return false;
    f_sizes.push_back(state.size);
    state.size = *size;
  } else if (name == "/size") {
    if (f_sizes.empty()) return false;
    state.size = f_sizes.back();
    f_sizes.pop_back();
  } else if (name == "voffset" || name == "space" || name == "mspace") {
    const auto length = ReadLength(value, state.size, f_style.size);
    if (!length) return false;
    if (name == "space") StepAside(pen, *length);
    else (name == "voffset" ? state.raise : state.cell) = *length;
  } else if (name == "/space") {
    // Nothing to end. Texts that are typed out close every tag.
  } else if (name == "/voffset") {
    state.raise = 0;
  } else if (name == "/mspace") {
    state.cell = 0;
  } else {
    return false;
  }
  return true;
}

// Moves the pen. A step back starts a reading and notes where the word ended; the next step,
// whatever its direction, closes it and checks whether the word began on the line above.
void TextLayout::StepAside(float& pen, float length) {
  if (!f_reading) {
    if (length < 0) f_reading = {f_letters.size(), pen, pen + length};
  } else {
    // The reading stands over the middle of its word, which tells where the word begins.
    const auto [end, endX, start] = *std::exchange(f_reading, std::nullopt);
    // A word from 20 to 60 with a reading from 30 to 50: 30 + 50 - 60 = 20. A negative result
    // means that the word starts that far before this line.
    const float wordStart = start + pen - endX;
    float before = -wordStart;
    size_t first = f_lineStart;
    const size_t lineAbove = f_lines.empty() ? 0 : f_lines.back().first;
    while (first > lineAbove && before > 0.01f) before -= f_letters[--first].advance;
    const std::pair word{first, end};
    // A word that opens the line above is left torn, since a break before it would gain nothing.
    // One that is joined already is not noted again, which keeps the passes finite.
    if (first < f_lineStart && first > lineAbove && std::ranges::find(f_joined, word) == f_joined.end()) {
      f_joined.push_back(word);
      f_torn = true;
    }
  }
  pen += length;
}

void TextLayout::Add(char32_t character, const State& state, float& pen) {
  static const std::shared_ptr<Font> fonts[] = {Font::BuiltIn(false), Font::BuiltIn(true)};
  // Only the built-in font has a bold face here; another font is used as it is.
  const bool builtIn = f_style.font == nullptr || f_style.font == fonts[0];
  Font& font = builtIn ? *fonts[state.bold] : *f_style.font;
  const Font::Measure& measure = font.Get(character);
  Letter letter{character, measure.box.width > 0, state.colored, static_cast<int32_t>(f_lines.size()), state.size};
  const float own = measure.advance * state.size;
  // Cells of fixed width leave out the letter spacing.
  letter.advance = state.cell != 0 ? state.cell : own + f_style.letterSpacing * state.size;
  letter.font = &font;
  letter.color = state.color;
  letter.pen = {pen, state.raise};
  // In a row of equal cells each letter stands in the middle of its own, but stops stay at the letter before them.
  const bool centered = state.cell != 0 && STOPS.find(character) == STOPS.npos;
  // A letter 12 wide in a cell of 20 moves right by 4.
  const float shift = centered ? (state.cell - own) * 0.5f : 0;
  const Rect& box = measure.box;
  letter.box = {box.x * state.size + shift, box.y * state.size, box.width * state.size, box.height * state.size};

  // Readings above a word stay with it, however far they reach.
  const bool stays = IsBlank(character) || state.raise != 0;
  const size_t index = f_letters.size();
  // Breaks before the first letter of a joined word and behind its last one remain possible.
  const auto tears = [&](const std::pair<size_t, size_t>& word) { return index > word.first && index < word.second; };
  if (!stays && index > f_lineStart && MayBreak(f_letters.back().character, character) && std::ranges::none_of(f_joined, tears))
    f_breakAt = index;
  f_letters.push_back(letter);
  pen += letter.advance;
  // Blanks and raised letters may stick out. A line with a single letter is not broken, so even a
  // very narrow width leaves one on each line.
  if (f_style.width <= 0 || stays || pen <= f_style.width + 0.01f || f_letters.size() - f_lineStart < 2) return;

  // The line is full: what stands behind the latest place to break opens the next one.
  size_t start = f_breakAt > f_lineStart ? f_breakAt : f_letters.size() - 1;
  const float left = f_letters[start].pen.x;
  // Must come before the loop, which takes the count of finished lines as the number of the new
  // one.
  EndLine(start);
  for (; start < f_letters.size(); ++start)
    f_letters[start].pen.x -= left, f_letters[start].line = static_cast<int32_t>(f_lines.size());
  pen -= left;
}

void TextLayout::EndLine(size_t end) {
  Line line{f_lineStart, end, 0, 0, 0, 0};
  for (size_t i = f_lineStart; i < end; ++i) {
    const Letter& letter = f_letters[i];
    line.ascent = std::max(line.ascent, letter.font->ascent() * letter.size + letter.pen.y);
    // Descents are negative. A lowered letter deepens the line, while a raised one does not make
    // it shallower.
    line.descent = std::min(line.descent, letter.font->descent() * letter.size + std::min(letter.pen.y, 0.0f));
    // Blanks at the end do not count towards the width.
    if (!IsBlank(letter.character) && letter.character != '\n') line.width = std::max(line.width, letter.pen.x + letter.advance);
  }
  const Font& font = f_style.font != nullptr ? *f_style.font : *Font::BuiltIn();
  // An empty line has no letters to measure and takes its height from the style.
  if (f_lineStart == end) line.ascent = font.ascent() * f_style.size, line.descent = font.descent() * f_style.size;
  line.baseline = -line.ascent;
  if (!f_lines.empty()) {
    const Line& above = f_lines.back();
    // With an ascent of 8, a descent of -2 and no gap, the first baseline is at -8 and the second
    // at -8 - (8 + 2) = -18.
    line.baseline = above.baseline - (line.ascent - above.descent + font.lineGap() * f_style.size) * f_style.lineSpacing;
  }
  f_lines.push_back(line);
  f_lineStart = f_breakAt = end;
}

// One pass over the text. False when a torn word was found; f_joined then holds it and must
// survive until the next pass.
bool TextLayout::SetLines() {
  f_letters.clear(), f_lines.clear(), f_sizes.clear(), f_colors.clear();
  f_lineStart = f_breakAt = 0;
  f_reading.reset(), f_torn = false;

  State state{.size = f_style.size, .bold = f_style.bold};
  float pen = 0;
  for (size_t position = 0; position < f_text.size();) {
    if (f_style.tags && f_text[position] == '<') {
      const size_t end = f_text.find('>', position);
      if (end != f_text.npos && ReadTag(std::string_view(f_text).substr(position + 1, end - position - 1), state, pen)) {
        position = end + 1;
        continue;
      }
    }
    // The rest would be laid out in vain, as the pass is repeated.
    if (f_torn) return false;
    char32_t character = '\n';
    // ReadTag does not know this tag, so it arrives here and ends the line like a real break.
    if (f_style.tags && f_text.compare(position, LINE_BREAK.size(), LINE_BREAK) == 0) position += LINE_BREAK.size();
    else character = NextCharacter(f_text, position);
    if (character == '\r') continue;
    Add(character, state, pen);
    if (character == '\n') EndLine(f_letters.size()), pen = 0;
  }
  // Ends a line even for an empty text; Update relies on there being one.
  EndLine(f_letters.size());
  return !f_torn;
}

const std::vector<const Font::Picture*>& TextLayout::Pictures(float pixelsPerUnit) {
  // Pictures depend on the scale, so a new one collects them again. Update resets the kept scale
  // to -1 because the letters have changed.
  if (std::exchange(f_picturesScale, pixelsPerUnit) != pixelsPerUnit) {
    f_pictures.clear();
    for (const Letter& letter : f_letters)
      f_pictures.push_back(&letter.font->GetPicture(letter.character, letter.size * pixelsPerUnit));
  }
  return f_pictures;
}

bool TextLayout::Update(std::string_view text, const TextStyle& style) {
  if (f_set && f_text == text && f_style == style) return false;
  f_set = true, f_text = text, f_style = style, f_picturesScale = -1;
  f_joined.clear();
  // Each failed pass has added a new pair to f_joined, so this comes to an end.
  while (!SetLines()) {
  }
  f_size = {0, -(f_lines.back().baseline + f_lines.back().descent)};
  for (const Line& line : f_lines) {
    f_size.x = std::max(f_size.x, line.width);
    // Turns the raise into the final height. EndLine needs the raise alone, so this waits until
    // the last pass is done.
    for (size_t i = line.first; i < line.end; ++i) f_letters[i].pen.y += line.baseline;
  }
  return true;
}

}  // namespace engine

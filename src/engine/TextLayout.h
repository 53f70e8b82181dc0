#pragma once

#include "engine/Font.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextStyle {
  /// Null takes the game's typeface.
  std::shared_ptr<Font> font;
  /// Units an em.
  float size = 14;
  bool bold = false;
  /// Where lines break; 0 for nowhere.
  float width = 0;
  /// Times the height of a line.
  float lineSpacing = 1;
  /// In em, after each letter.
  float letterSpacing = 0;
  /// Reads the tags br, color, b, size (number or %), space, voffset and mspace; others stand as they are.
  bool tags = true;

  bool operator==(const TextStyle&) const = default;
};

/// A text set in lines. Lines break between words, and between Japanese letters where their rules allow it.
class TextLayout {
 public:
  struct Letter {
    char32_t character;
    /// Line breaks, blanks and others without ink are not.
    bool visible;
    /// Tagged with a colour of its own.
    bool colored;
    int32_t line;
    float size;
    float advance;
    /// On the baseline: from the start of the line, and from the top of the text (negative).
    Vector2 pen;
    Font* font;
    Color color;
    /// Where the ink and its soft edge lie, around the pen.
    Rect box;
  };
  struct Line {
    size_t first, end;
    /// Without the blanks at its end.
    float width;
    float ascent, descent, baseline;
  };

  /// True when the text or its style differs from the last time, and everything was set anew.
  bool Update(std::string_view text, const TextStyle& style);
  const TextStyle& style() const { return f_style; }

  const std::vector<Letter>& letters() const { return f_letters; }
  const std::vector<Line>& lines() const { return f_lines; }
  Vector2 size() const { return f_size; }
  /// A picture for each letter, for so many pixels a unit; looked up anew only when text or scale change.
  const std::vector<const Font::Picture*>& Pictures(float pixelsPerUnit);
  /// What to add to the pens of a line so that the text stands in the rectangle: 0 is left or top, 1 right or bottom.
  Vector2 Offset(const Line& line, const Rect& rect, Vector2 alignment) const {
    return {rect.x + (rect.width - line.width) * alignment.x, rect.yMax() - (rect.height - f_size.y) * alignment.y};
  }

 private:
  struct State {
    float size, raise = 0, cell = 0;
    bool bold, colored = false;
    Color color;
  };
  /// Where the pen stepped back to write above a word.
  struct Reading {
    size_t wordEnd;
    float wordEndX, start;
  };
  /// False when a word with a reading was torn: its letters are joined now, and the lines must be set once more.
  bool SetLines();
  bool ReadTag(std::string_view tag, State& state, float& pen);
  void StepAside(float& pen, float length);
  void Add(char32_t character, const State& state, float& pen);
  void EndLine(size_t end);

  std::string f_text;
  TextStyle f_style;
  bool f_set = false;
  std::vector<Letter> f_letters;
  std::vector<Line> f_lines;
  std::vector<const Font::Picture*> f_pictures;
  float f_picturesScale = -1;
  std::vector<float> f_sizes;
  std::vector<std::pair<bool, Color>> f_colors;
  Vector2 f_size;
  size_t f_lineStart = 0;
  /// The latest letter before which the line may break.
  size_t f_breakAt = 0;
  std::optional<Reading> f_reading;
  /// First letter and end of the words that no line may tear.
  std::vector<std::pair<size_t, size_t>> f_joined;
  bool f_torn = false;
};

}  // namespace engine

#pragma once

#include "engine/Texture.h"

#include <unordered_map>

namespace engine {

/// Letters of one typeface, drawn into a shared picture as texts need them. Measures are in em: multiply by the text size.
class Font : public Asset {
 public:
  /// The game's typeface with Latin and Japanese letters. Letters that are missing everywhere read as a box.
  static const std::shared_ptr<Font>& BuiltIn(bool bold = false);
  /// Null when the file is no font.
  static std::shared_ptr<Font> FromFile(const std::string& path);
  ~Font() override;

  std::string_view kind() const override { return "Font"; }

  float ascent() const { return f_ascent; }
  /// Below the baseline: negative.
  float descent() const { return f_descent; }
  float lineHeight() const { return f_ascent - f_descent + f_lineGap; }
  float Advance(char32_t character);
  bool Has(char32_t character) const;

  struct Glyph {
    /// From the pen's place on the baseline.
    Rect box;
    /// Minimum u, minimum v, maximum u, maximum v.
    Vector4 uv;
    /// Null for letters without ink.
    Texture2D* texture = nullptr;
  };
  /// A picture of at least `pixels` pixels an em, fit to be drawn at that size.
  const Glyph& Get(char32_t character, float pixels);

 private:
  struct Face;

  explicit Font(std::unique_ptr<Face> face);
  Glyph Render(char32_t character, int pixels);

  std::unique_ptr<Face> f_face;
  float f_ascent = 0, f_descent = 0, f_lineGap = 0;
  std::unordered_map<char32_t, float> f_advances;
  std::unordered_map<uint64_t, Glyph> f_glyphs;
};

}  // namespace engine

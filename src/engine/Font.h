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
  /// Between the lowest place of a line and the highest of the next.
  float lineGap() const { return f_lineGap; }
  bool Has(char32_t character) const;

  struct Measure {
    /// How far the pen moves on.
    float advance = 0;
    /// Around the ink and its soft edge, from the pen's place on the baseline. Empty for letters without ink.
    Rect box;
  };
  const Measure& Get(char32_t character);

  /// A letter's box in a picture that is shared by all fonts.
  struct Picture {
    /// Minimum u, minimum v, maximum u, maximum v.
    Vector4 uv;
    Texture2D* texture = nullptr;
  };
  /// Drawn for an em of so many pixels or a little more.
  const Picture& GetPicture(char32_t character, float pixels);

 private:
  struct Face;

  explicit Font(std::unique_ptr<Face> face);
  Picture Render(char32_t character, int pixels);

  std::unique_ptr<Face> f_face;
  float f_ascent = 0, f_descent = 0, f_lineGap = 0;
  std::unordered_map<char32_t, Measure> f_measures;
  std::unordered_map<uint64_t, Picture> f_pictures;
};

}  // namespace engine

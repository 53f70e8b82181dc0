#include "engine/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <iostream>

namespace engine {

namespace {

constexpr char REGULAR[] = "/usr/share/fonts/opentype/mplus/Mplus1-Medium.otf";
constexpr char BOLD[] = "/usr/share/fonts/opentype/mplus/Mplus1-ExtraBold.otf";
constexpr char SIGNS[] = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";

/// In em: what a letter's box has around its ink for the soft edge.
constexpr float MARGIN = 0.04f;

/// Sizes at which letters are kept, in pixels an em. A text takes the next larger one.
constexpr int SIZES[] = {10, 12, 14, 16, 18, 20, 22, 24, 27, 30, 34, 38, 43, 48, 54, 60, 68, 76, 86, 96, 112, 128, 160};

/// Pictures of letters from all fonts stand together, so that texts of any size and weight are drawn in one go.
class LetterSheet {
 public:
  static constexpr int SIDE = 2048;

  /// Finds room, with its own gap on all sides: a large letter's box reaches far beyond its ink, also towards a small
  /// neighbour. Answers the bottom left corner.
  Texture2D& Take(int width, int height, int gap, int& x, int& y) {
    if (f_x + width + 2 * gap > SIDE) f_x = 0, f_y += f_rowHeight, f_rowHeight = 0;
    if (f_pages.empty() || f_y + height + 2 * gap > SIDE) {
      f_pages.push_back(std::make_shared<Texture2D>(SIDE, SIDE, TextureFormat::Alpha8));
      f_pages.back()->name = "Letters";
      f_x = 0, f_y = 0, f_rowHeight = 0;
    }
    x = f_x + gap, y = f_y + gap;
    f_x += width + 2 * gap;
    f_rowHeight = std::max(f_rowHeight, height + 2 * gap);
    return *f_pages.back();
  }

 private:
  std::vector<std::shared_ptr<Texture2D>> f_pages;
  int f_x = 0, f_y = 0, f_rowHeight = 0;
};

LetterSheet& Letters() {
  static LetterSheet letters;
  return letters;
}

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    return FT_Init_FreeType(&made) == 0 ? made : nullptr;
  }();
  return library;
}

/// Arrows and other signs come from a second typeface where the first lacks them. Wide forms that both lack, such as "＜",
/// become the usual ones.
FT_Face FaceWith(char32_t& character, FT_Face face) {
  static const FT_Face signs = [] {
    FT_Face made = nullptr;
    return Library() != nullptr && FT_New_Face(Library(), SIGNS, 0, &made) == 0 ? made : nullptr;
  }();
  if (face == nullptr || signs == nullptr || FT_Get_Char_Index(face, character) != 0) return face;
  if (FT_Get_Char_Index(signs, character) != 0) return signs;
  constexpr char32_t FIRST_WIDE = 0xFF01, LAST_WIDE = 0xFF5E;
  if (character >= FIRST_WIDE && character <= LAST_WIDE) character -= FIRST_WIDE - U'!';
  return face;
}

}  // namespace

struct Font::Face {
  ~Face() {
    if (face != nullptr) FT_Done_Face(face);
  }
  FT_Face face = nullptr;
};

Font::Font(std::unique_ptr<Face> face) : f_face(std::move(face)) {
  if (f_face->face == nullptr) {
    f_ascent = 0.88f, f_descent = -0.12f;
    return;
  }
  const float em = f_face->face->units_per_EM;
  f_ascent = f_face->face->ascender / em;
  f_descent = f_face->face->descender / em;
  // Japanese lines run into each other without some air between them.
  f_lineGap = std::max(0.2f, f_face->face->height / em - (f_ascent - f_descent));
}

Font::~Font() = default;

const std::shared_ptr<Font>& Font::BuiltIn(bool bold) {
  static const auto load = [](const char* path) {
    if (auto font = FromFile(path)) return font;
    std::cerr << "No letters are drawn without " << path << std::endl;
    return std::shared_ptr<Font>(new Font(std::make_unique<Face>()));
  };
  if (bold) {
    static const std::shared_ptr<Font> font = load(BOLD);
    return font;
  }
  static const std::shared_ptr<Font> font = load(REGULAR);
  return font;
}

std::shared_ptr<Font> Font::FromFile(const std::string& path) {
  auto face = std::make_unique<Face>();
  if (Library() == nullptr || FT_New_Face(Library(), path.c_str(), 0, &face->face) != 0) return nullptr;
  if (!FT_IS_SCALABLE(face->face)) return nullptr;
  return std::shared_ptr<Font>(new Font(std::move(face)));
}

bool Font::Has(char32_t character) const {
  return f_face->face != nullptr && FT_Get_Char_Index(f_face->face, character) != 0;
}

const Font::Measure& Font::Get(char32_t character) {
  const auto [place, isNew] = f_measures.try_emplace(character);
  Measure& measure = place->second;
  if (!isNew) return measure;
  if (character < ' ') return measure;
  FT_Face face = FaceWith(character, f_face->face);
  if (face == nullptr || FT_Load_Char(face, character, FT_LOAD_NO_SCALE) != 0) {
    measure.advance = character < 0x2000 ? 0.5f : 1;
    return measure;
  }
  const FT_Glyph_Metrics& m = face->glyph->metrics;
  const float em = face->units_per_EM;
  measure.advance = m.horiAdvance / em;
  if (m.width > 0 && m.height > 0)
    measure.box = {m.horiBearingX / em - MARGIN, (m.horiBearingY - m.height) / em - MARGIN, m.width / em + 2 * MARGIN,
                   m.height / em + 2 * MARGIN};
  return measure;
}

const Font::Picture& Font::GetPicture(char32_t character, float pixels) {
  const int* size = std::ranges::lower_bound(SIZES, pixels);
  if (size == std::end(SIZES)) --size;
  const auto [place, isNew] = f_pictures.try_emplace(static_cast<uint64_t>(character) << 8 | static_cast<uint64_t>(*size));
  if (isNew) place->second = Render(character, *size);
  return place->second;
}

Font::Picture Font::Render(char32_t character, int pixels) {
  const Rect box = Get(character).box;
  FT_Face face = FaceWith(character, f_face->face);
  if (face == nullptr || FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixels)) != 0 ||
      FT_Load_Char(face, character, FT_LOAD_RENDER | FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0)
    return {};
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  if (bitmap.width == 0 || bitmap.rows == 0 || static_cast<int>(bitmap.width) > LetterSheet::SIDE / 2) return {};
  const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
  int x, y;
  Texture2D& sheet = Letters().Take(width, height, static_cast<int>(MARGIN * pixels) + 2, x, y);
  for (int row = 0; row < height; ++row)
    std::copy_n(bitmap.buffer + static_cast<ptrdiff_t>(row) * bitmap.pitch, width,
                sheet.bytes().data() + static_cast<size_t>(y + height - 1 - row) * LetterSheet::SIDE + x);
  sheet.ApplyRows(y, y + height);
  // Where the letter's box lies in the sheet.
  const float left = x + box.x * pixels - face->glyph->bitmap_left;
  const float bottom = y + box.y * pixels - (face->glyph->bitmap_top - height);
  constexpr float side = LetterSheet::SIDE;
  return {{left / side, bottom / side, (left + box.width * pixels) / side, (bottom + box.height * pixels) / side}, &sheet};
}

}  // namespace engine

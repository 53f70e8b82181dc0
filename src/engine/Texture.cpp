/*
 * Keeps pictures in main memory as rows from the bottom up and raises a version number when the
 * back end should take them. Pixel access goes through BytesToRead, which brings dropped bytes
 * back by calling f_redraw, or BytesToChange, which then forgets f_redraw because it would draw
 * the old picture. SetPixel, Resize, RescaleBilinear and ReadPixels leave the version alone, so
 * Apply must follow them; TakeBytes and LoadImage call it themselves. Render textures hold no
 * pixels here and pass their work to the current Drawing, while Image turns a pixel rectangle into
 * units and texture coordinates.
 */
#include "engine/Texture.h"

#include "engine/Drawing.h"
#include "engine/Executor.h"
#include "engine/Image.h"
#include "engine/World.h"

#include <mutex>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>

namespace engine {

namespace {

/// Also for values that are no numbers, which read as 0.
uint8_t ToByte(float channel) {
  // The range is checked before the cast, since casting a float that does not fit a byte is
  // undefined. Adding 0.5 rounds: 0.5 gives 127.5 + 0.5 = 128.
  return channel > 0 ? channel < 1 ? static_cast<uint8_t>(channel * 255 + 0.5f) : 255 : 0;
}

/// Pictures whose memory goes back beside the game.
struct Waste {
  // Guards `pictures`, which the job empties while other threads may be adding to it.
  std::mutex lock;
  std::vector<std::vector<uint8_t>> pictures;
};

/// To give a large picture's memory back takes longer than a frame has time for, and so does a job for each of the hundreds that a
/// screen leaves behind.
void Free(std::vector<uint8_t> bytes) {
  constexpr size_t LARGE = 128 << 10;
  // Smaller buffers, and all buffers once there is no world whose executor could run the job, are
  // freed right here when `bytes` goes out of scope.
  if (bytes.size() < LARGE || !World::exists()) return;
  static Waste waste;
  {
    const std::lock_guard lock(waste.lock);
    waste.pictures.push_back(std::move(bytes));
    // More than one entry means that an earlier call has already asked for a job which has not
    // collected yet; it will take this picture along.
    if (waste.pictures.size() > 1) return;
  }
  World::Current().executor().Run([] {
    // Declared before the lock, so it is destroyed after it: the slow freeing happens with the
    // lock already released, and nobody who calls Free waits for it.
    std::vector<std::vector<uint8_t>> pictures;
    const std::lock_guard lock(waste.lock);
    pictures.swap(waste.pictures);
  });
}

}  // namespace

Texture::Texture(int width, int height)
    : f_width(std::clamp(width, 1, LARGEST_SIDE)), f_height(std::clamp(height, 1, LARGEST_SIDE)) {}

// The format must be set before Resize runs, which asks bytesPerPixel how much to allocate.
Texture2D::Texture2D(int width, int height, TextureFormat format) : Texture(width, height), f_format(format) {
  Resize(width, height);
}

std::shared_ptr<Texture2D> Texture2D::FromFile(std::span<const uint8_t> file) {
  auto texture = std::make_shared<Texture2D>(1, 1);
  return texture->LoadImage(file) ? texture : nullptr;
}

// Built as 1 by 1 so that the constructor allocates next to nothing; the real size is then written
// directly, because Resize would allocate all the pixels. The deleter hands the bytes to Free,
// which make_shared would leave no room for.
std::shared_ptr<Texture2D> Texture2D::WithoutPixels(int width, int height) {
  const std::shared_ptr<Texture2D> texture(new Texture2D(1, 1), [](Texture2D* ended) {
    Free(std::move(ended->f_bytes));
    delete ended;
  });
  texture->f_width = std::clamp(width, 1, LARGEST_SIDE), texture->f_height = std::clamp(height, 1, LARGEST_SIDE);
  texture->f_bytes = {};
  return texture;
}

void Texture2D::TakeBytes(std::vector<uint8_t> bytes, Redraw redraw) {
  if (destroyed() || bytes.size() != static_cast<size_t>(f_width) * f_height * bytesPerPixel()) return;
  f_bytes = std::move(bytes);
  f_redraw = std::move(redraw);
  // No noted rows stands for the whole picture; a range left from an earlier ApplyRows would hide
  // the other new rows from the back end.
  f_changedRows = {};
  Apply();
}

void Texture2D::DropBytes() {
  // Without f_redraw these bytes cannot be made again, so they stay.
  if (f_redraw) Free(std::exchange(f_bytes, {}));
}

// Const, yet it may fill the mutable f_bytes. Callers index the result by width and height, so
// f_redraw must return exactly as many bytes as the picture wants. Without f_redraw a blank
// picture gets zeros and is no longer blank afterwards; a destroyed one stays empty.
std::vector<uint8_t>& Texture2D::BytesToRead() const {
  if (f_bytes.empty() && !destroyed()) {
    if (f_redraw) f_bytes = f_redraw();
    else f_bytes.resize(static_cast<size_t>(f_width) * f_height * bytesPerPixel());
  }
  return f_bytes;
}

std::vector<uint8_t>& Texture2D::BytesToChange() {
  // Must come before f_redraw is cleared, or dropped pixels would come back as zeros. Once it is
  // cleared, DropBytes can no longer throw the changes away.
  BytesToRead();
  f_redraw = nullptr;
  return f_bytes;
}

const std::shared_ptr<Texture2D>& Texture2D::White() {
  static const std::shared_ptr<Texture2D> white = [] {
    auto texture = std::make_shared<Texture2D>(1, 1);
    texture->name = "White";
    std::ranges::fill(texture->bytes(), uint8_t{255});
    return texture;
  }();
  return white;
}

Color Texture2D::GetPixel(int x, int y) const {
  // Answers for a blank picture without BytesToRead, which would allocate it and end its being
  // blank.
  if (destroyed() || blank()) return Color::Clear();
  x = std::clamp(x, 0, f_width - 1), y = std::clamp(y, 0, f_height - 1);
  const uint8_t* p = &BytesToRead()[(static_cast<size_t>(y) * f_width + x) * bytesPerPixel()];
  if (f_format == TextureFormat::Alpha8) return {1, 1, 1, p[0] / 255.0f};
  return {p[0] / 255.0f, p[1] / 255.0f, p[2] / 255.0f, p[3] / 255.0f};
}

void Texture2D::SetPixel(int x, int y, const Color& color) {
  // Positions outside are ignored here, whereas GetPixel moves them to the nearest edge.
  if (destroyed() || x < 0 || y < 0 || x >= f_width || y >= f_height) return;
  uint8_t* p = &BytesToChange()[(static_cast<size_t>(y) * f_width + x) * bytesPerPixel()];
  if (f_format == TextureFormat::Alpha8) {
    p[0] = ToByte(color.a);
  } else {
    p[0] = ToByte(color.r), p[1] = ToByte(color.g), p[2] = ToByte(color.b);
    // RGB24 is stored with four bytes too, and its fourth stays 255 whatever alpha the colour has.
    p[3] = f_format == TextureFormat::RGB24 ? 255 : ToByte(color.a);
  }
}

std::vector<Color> Texture2D::GetPixels() const {
  std::vector<Color> pixels;
  pixels.reserve(static_cast<size_t>(f_width) * f_height);
  for (int y = 0; y < f_height; ++y)
    for (int x = 0; x < f_width; ++x) pixels.push_back(GetPixel(x, y));
  return pixels;
}

void Texture2D::SetPixels(std::span<const Color> pixels) {
  if (pixels.size() != static_cast<size_t>(f_width) * f_height) return;
  for (int y = 0; y < f_height; ++y)
    for (int x = 0; x < f_width; ++x) SetPixel(x, y, pixels[static_cast<size_t>(y) * f_width + x]);
}

void Texture2D::Resize(int width, int height) {
  f_width = std::clamp(width, 1, LARGEST_SIDE), f_height = std::clamp(height, 1, LARGEST_SIDE);
  f_redraw = nullptr;
  f_bytes.assign(static_cast<size_t>(f_width) * f_height * bytesPerPixel(), 0);
  // The zeros just written would make an RGB24 picture transparent; with every fourth byte at 255
  // it is opaque black instead.
  if (f_format == TextureFormat::RGB24)
    for (size_t i = 3; i < f_bytes.size(); i += 4) f_bytes[i] = 255;
}

void Texture2D::RescaleBilinear(int width, int height) {
  if (destroyed() || (width == f_width && height == f_height)) return;
  // Takes the buffer and the old size away before Resize overwrites both.
  const std::vector<uint8_t> old = std::move(BytesToChange());
  const int oldWidth = f_width, oldHeight = f_height, step = bytesPerPixel();
  Resize(width, height);
  // Pixels are compared at their middles, so that the picture does not shift.
  const auto place = [](int at, int size, int oldSize, int& first, int& second) {
    // Halving 4 pixels to 2 puts pixel 0 at 0.5 * 4 / 2 - 0.5 = 0.5, an even mix of old pixels 0
    // and 1. Doubling 2 to 4 gives -0.25 for pixel 0, which is held to 0, and 1.25 for pixel 3,
    // held to 1, where `second` is held to the last pixel as well.
    const float p = std::clamp((at + 0.5f) * oldSize / size - 0.5f, 0.0f, oldSize - 1.0f);
    first = static_cast<int>(p), second = std::min(first + 1, oldSize - 1);
    return p - first;
  };
  for (int y = 0; y < f_height; ++y) {
    int y0, y1;
    const float fy = place(y, f_height, oldHeight, y0, y1);
    for (int x = 0; x < f_width; ++x) {
      int x0, x1;
      const float fx = place(x, f_width, oldWidth, x0, x1);
      const auto at = [&](int px, int py, int c) { return old[(static_cast<size_t>(py) * oldWidth + px) * step + c]; };
      for (int c = 0; c < step; ++c) {
        // Mixes along x in the two old rows first, then between the rows by fy.
        const float low = at(x0, y0, c) * (1 - fx) + at(x1, y0, c) * fx;
        const float high = at(x0, y1, c) * (1 - fx) + at(x1, y1, c) * fx;
        f_bytes[(static_cast<size_t>(y) * f_width + x) * step + c] = static_cast<uint8_t>(low * (1 - fy) + high * fy + 0.5f);
      }
    }
  }
}

// An end of 0 means that nothing is noted yet; joining with it would stretch the range down to row
// 0. Two calls are kept as one span: 10 to 20 and 40 to 50 become 10 to 50.
void Texture2D::ApplyRows(int first, int end) {
  // Rows that the back end has not taken yet stay noted.
  if (f_changedRows.end == 0)
    f_changedRows = {first, end};
  else
    f_changedRows = {std::min(f_changedRows.first, first), std::max(f_changedRows.end, end)};
  ++f_version;
}

void Texture2D::ReadPixels(const Rect& source, int x, int y) {
  int left = static_cast<int>(std::clamp(source.x, 0.0f, float{LARGEST_SIDE}));
  int bottom = static_cast<int>(std::clamp(source.y, 0.0f, float{LARGEST_SIDE}));
  int width = static_cast<int>(std::clamp(source.width, 0.0f, float{LARGEST_SIDE}));
  int height = static_cast<int>(std::clamp(source.height, 0.0f, float{LARGEST_SIDE}));
  // What would land left of the picture is cut off the source: x = -3 with left 5 and width 10
  // becomes left 8, width 7, x 0. x is set to 0 last because both others need it.
  if (x < 0) left -= x, width += x, x = 0;
  if (y < 0) bottom -= y, height += y, y = 0;
  // Cuts the far sides; a target wholly outside leaves zero or less and returns below.
  width = std::min(width, f_width - x), height = std::min(height, f_height - y);
  if (width <= 0 || height <= 0 || destroyed()) return;
  // Asked for only after the checks, so that a call with nothing to copy keeps f_redraw.
  std::vector<uint8_t>& bytes = BytesToChange();
  std::vector<uint8_t> read(static_cast<size_t>(width) * height * 4);
  Drawing& drawing = Drawing::Current();
  drawing.Read(drawing.active.get(), left, bottom, width, height, read);
  for (int row = 0; row < height; ++row)
    for (int column = 0; column < width; ++column) {
      const uint8_t* from = &read[(static_cast<size_t>(row) * width + column) * 4];
      uint8_t* to = &bytes[(static_cast<size_t>(y + row) * f_width + x + column) * bytesPerPixel()];
      if (f_format == TextureFormat::Alpha8) {
        to[0] = from[3];
      } else {
        std::copy_n(from, 3, to);
        // RGB24 keeps the 255 it already has.
        if (f_format == TextureFormat::RGBA32) to[3] = from[3];
      }
    }
}

bool Texture2D::LoadImage(std::span<const uint8_t> file) {
  int width = 0, height = 0, channels = 0;
  // Reads just the header first, so that a picture with too long a side is refused before its
  // pixels are decoded. The size check keeps the casts to int from overflowing.
  if (file.size() > INT32_MAX || !stbi_info_from_memory(file.data(), static_cast<int>(file.size()), &width, &height, &channels) ||
      width > LARGEST_SIDE || height > LARGEST_SIDE)
    return false;
  const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
      stbi_load_from_memory(file.data(), static_cast<int>(file.size()), &width, &height, &channels, 4), stbi_image_free);
  if (pixels == nullptr) return false;
  // `channels` is the file's own number although four were asked for: 2 is grey with alpha and 4
  // is colour with alpha, the rest has no alpha. Nothing of the texture is changed before this
  // line, so a failed load leaves it whole.
  f_format = channels == 2 || channels == 4 ? TextureFormat::RGBA32 : TextureFormat::RGB24;
  f_width = width, f_height = height;
  const size_t row = static_cast<size_t>(width) * 4;
  f_redraw = nullptr;
  f_bytes.resize(row * height);
  // The decoder delivers the top row first and rows are stored from the bottom, so with a height
  // of 3 row 0 goes to row 2.
  for (int y = 0; y < height; ++y) std::copy_n(pixels.get() + row * y, row, f_bytes.data() + row * (height - 1 - y));
  f_changedRows = {};
  Apply();
  return true;
}

std::vector<uint8_t> Texture2D::EncodeToPng() const {
  std::vector<uint8_t> file;
  if (destroyed()) return file;
  const std::vector<uint8_t>& bytes = BytesToRead();
  // Files begin with the top row.
  const int channels = f_format == TextureFormat::RGBA32 ? 4 : f_format == TextureFormat::RGB24 ? 3 : 1;
  std::vector<uint8_t> rows;
  rows.reserve(static_cast<size_t>(f_width) * f_height * channels);
  for (int y = f_height - 1; y >= 0; --y)
    for (int x = 0; x < f_width; ++x) {
      // Steps by stored bytes but copies by channels, which leaves out the fourth byte of RGB24.
      // Alpha8 becomes a grey picture of its alpha.
      const uint8_t* p = &bytes[(static_cast<size_t>(y) * f_width + x) * bytesPerPixel()];
      rows.insert(rows.end(), p, p + channels);
    }
  // The writer hands over the finished PNG in one call, so the callback can assign instead of
  // append. If it fails, `file` stays empty.
  stbi_write_png_to_func(
      [](void* to, void* data, int size) {
        const auto* bytes = static_cast<const uint8_t*>(data);
        static_cast<std::vector<uint8_t>*>(to)->assign(bytes, bytes + size);
      },
      &file, f_width, f_height, channels, rows.data(), f_width * channels);
  return file;
}

void SpreadColors(std::span<uint8_t> pixels, int width, int height) {
  const auto at = [&](int x, int y) { return &pixels[(static_cast<size_t>(y) * width + x) * 4]; };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      uint8_t* pixel = at(x, y);
      // Works in place in any order: alpha stays 0 for the pixels that get a colour, so they never
      // count as a source for others, and colour reaches just one pixel outward.
      if (pixel[3] != 0) continue;
      int sum[3] = {}, count = 0;
      for (int ny = std::max(y - 1, 0); ny <= std::min(y + 1, height - 1); ++ny)
        for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, width - 1); ++nx)
          if (const uint8_t* next = at(nx, ny); next[3] != 0) {
            for (int c = 0; c < 3; ++c) sum[c] += next[c];
            ++count;
          }
      // The average of the visible neighbours: reds of 200 and 100 give 150. With none the pixel
      // keeps its colour, and nothing is divided by zero.
      for (int c = 0; c < 3 && count > 0; ++c) pixel[c] = static_cast<uint8_t>(sum[c] / count);
    }
}

// With bytes and f_redraw both gone, BytesToRead returns an empty buffer, which is why callers
// that index it check destroyed() first.
void Texture2D::OnDestroy() {
  Texture::OnDestroy();
  f_bytes = {};
  f_redraw = nullptr;
}

RenderTexture::RenderTexture(int width, int height, int depth, RenderTextureFormat format,
                             RenderTextureReadWrite readWrite)
    : Texture(width, height), depth(depth), format(format), readWrite(readWrite) {}

// Changes the numbers alone; the device memory is not touched here.
void RenderTexture::SetSize(int width, int height) {
  f_width = std::clamp(width, 1, LARGEST_SIDE), f_height = std::clamp(height, 1, LARGEST_SIDE);
}

bool RenderTexture::Create() { return Drawing::Current().Create(*this); }

std::shared_ptr<RenderTexture> RenderTexture::GetTemporary(int width, int height, int depth, RenderTextureFormat format,
                                                           RenderTextureReadWrite readWrite, int antiAliasing) {
  return Drawing::Current().GetTemporary(width, height, depth, format, readWrite, antiAliasing);
}

void RenderTexture::ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture) {
  Drawing::Current().ReleaseTemporary(texture);
}

std::shared_ptr<RenderTexture> RenderTexture::active() { return Drawing::Current().active; }
void RenderTexture::SetActive(std::shared_ptr<RenderTexture> texture) { Drawing::Current().active = std::move(texture); }

// The pivot comes as a fraction of the rectangle and is kept in pixels: 0.5, 0.5 in 64 by 32
// becomes 32, 16. Anything but a positive pixelsPerUnit becomes 100, since bounds() divides by it.
Image::Image(std::shared_ptr<Texture> texture, const Rect& rect, Vector2 pivot, float pixelsPerUnit)
    : texture(std::move(texture)),
      rect(rect),
      pivot(pivot.x * rect.width, pivot.y * rect.height),
      pixelsPerUnit(pixelsPerUnit > 0 ? pixelsPerUnit : 100) {}

// Relative to the pivot, which lies at 0, 0: 64 by 32 pixels with a centred pivot and 100 pixels a
// unit give -0.32, -0.16, 0.64, 0.32.
Rect Image::bounds() const {
  return {-pivot.x / pixelsPerUnit, -pivot.y / pixelsPerUnit, rect.width / pixelsPerUnit, rect.height / pixelsPerUnit};
}

// Takes pixel positions in the whole texture, not within rect: 64 in a width of 256 gives 0.25.
// Without a texture the result spans all of whatever is drawn instead.
Vector4 Image::ToUV(float left, float bottom, float right, float top) const {
  if (texture == nullptr) return {0, 0, 1, 1};
  const float w = static_cast<float>(texture->width()), h = static_cast<float>(texture->height());
  return {left / w, bottom / h, right / w, top / h};
}

}  // namespace engine

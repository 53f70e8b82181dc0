#pragma once

#include "engine/Asset.h"
#include "engine/Vector.h"

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

namespace engine {

enum class TextureFilter : int32_t { Point = 0, Bilinear = 1, Trilinear = 2 };
enum class TextureWrap : int32_t { Repeat = 0, Clamp = 1 };
enum class TextureFormat : int32_t { Alpha8 = 1, RGB24 = 3, RGBA32 = 4 };

class Texture : public Asset {
 public:
  int width() const { return f_width; }
  int height() const { return f_height; }
  /// Whether colours stand multiplied by their alpha.
  virtual bool premultiplied() const { return false; }

  TextureFilter filter = TextureFilter::Bilinear;
  TextureWrap wrap = TextureWrap::Clamp;

  std::unique_ptr<DeviceData> device;

 protected:
  static constexpr int LARGEST_SIDE = 8192;

  Texture(int width, int height);
  void OnDestroy() override { device.reset(); }

  int f_width, f_height;
};

/// A picture whose pixels stay readable. Changes show after `Apply`.
class Texture2D : public Texture {
 public:
  Texture2D(int width, int height, TextureFormat format = TextureFormat::RGBA32);
  /// The file's picture, or null when it is no PNG or JPEG.
  static std::shared_ptr<Texture2D> FromFile(std::span<const uint8_t> file);
  /// It is blank until `TakeBytes` brings its pixels.
  static std::shared_ptr<Texture2D> WithoutPixels(int width, int height);
  /// One white pixel, shown wherever a texture is missing.
  static const std::shared_ptr<Texture2D>& White();

  std::string_view kind() const override { return "Texture2D"; }
  TextureFormat format() const { return f_format; }

  /// Drawn smaller than it is, a texture on the pitch flickers without them.
  bool mipMaps = false;
  /// Clear pixels have the colour of their neighbours already, see `SpreadColors`.
  bool colorsSpread = false;

  /// Row 0 is the bottom row, each row from left to right.
  std::vector<Color> GetPixels() const;
  /// Does nothing unless there is one colour for each pixel. Channels are held to 0..1.
  void SetPixels(std::span<const Color> pixels);
  /// Positions outside read the nearest pixel.
  Color GetPixel(int x, int y) const;
  void SetPixel(int x, int y, const Color& color);

  /// The stored rows from the bottom up: one byte a pixel for `Alpha8`, else red, green, blue, alpha.
  std::span<uint8_t> bytes() { return BytesToChange(); }
  std::span<const uint8_t> bytes() const { return BytesToRead(); }
  using Redraw = std::function<std::vector<uint8_t>()>;
  /// Replaces all of them, and shows them. Does nothing unless they are as many as the picture wants. What can draw them once
  /// more, until somebody changes them, keeps them from lying in memory twice.
  void TakeBytes(std::vector<uint8_t> bytes, Redraw redraw = nullptr);
  /// The back end has them: whoever asks for them from now on gets them drawn anew.
  void DropBytes();
  /// Clear all over and without pixels: they are still being drawn, or nobody will see them.
  bool blank() const { return f_bytes.empty() && !f_redraw; }
  int bytesPerPixel() const { return f_format == TextureFormat::Alpha8 ? 1 : 4; }

  /// All pixels become clear.
  void Resize(int width, int height);
  void RescaleBilinear(int width, int height);
  void Apply() { ++f_version; }
  /// Rows `first` to `end` alone have changed.
  void ApplyRows(int first, int end);

  /// Reads from the active render target, or from the screen when there is none; (x, y) is where the rectangle's
  /// bottom left corner goes.
  void ReadPixels(const Rect& source, int x, int y);

  /// Takes the file's size and shows it; false for bytes that are no PNG or JPEG, which leaves the texture as it was.
  bool LoadImage(std::span<const uint8_t> file);
  std::vector<uint8_t> EncodeToPng() const;

  /// Counts the calls of `Apply`. The back end takes the changed rows once.
  uint32_t version() const { return f_version; }
  struct Rows { int first = 0, end = 0; };
  /// The rows that `ApplyRows` named since the back end last asked; none stands for the whole picture.
  Rows TakeChangedRows() { return std::exchange(f_changedRows, Rows()); }

 private:
  void OnDestroy() override;
  std::vector<uint8_t>& BytesToRead() const;
  std::vector<uint8_t>& BytesToChange();

  TextureFormat f_format;
  /// Empty as long as nobody needs them.
  mutable std::vector<uint8_t> f_bytes;
  Redraw f_redraw;
  uint32_t f_version = 1;
  Rows f_changedRows;
};

/// Clear pixels take the colour of their neighbours: between two pixels the device mixes colours, whether they show or not,
/// and would draw a dark line around every shape. Four bytes a pixel.
void SpreadColors(std::span<uint8_t> pixels, int width, int height);

enum class RenderTextureFormat : int32_t { ARGB32 = 0, Depth = 1, ARGBHalf = 2, RGB565 = 4, Default = 7, R8 = 16 };
enum class RenderTextureReadWrite : int32_t { Default = 0, Linear = 1, sRGB = 2 };

/// A picture that cameras and copies draw into. Its settings may change at any time; the next use takes them, and the
/// picture starts anew. Colours stand multiplied by their alpha, as drawing over a clear ground leaves them.
class RenderTexture : public Texture {
 public:
  RenderTexture(int width, int height, int depth, RenderTextureFormat format = RenderTextureFormat::Default,
                RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default);

  std::string_view kind() const override { return "RenderTexture"; }
  bool premultiplied() const override { return true; }

  /// Depth bits: 0, 16, 24 or 32.
  int depth;
  RenderTextureFormat format;
  RenderTextureReadWrite readWrite;
  /// Samples a pixel.
  int antiAliasing = 1;
  /// Sides below 1 become 1.
  void SetSize(int width, int height);

  /// Takes device memory now instead of at first use.
  bool Create();
  void Release() { device.reset(); }
  bool IsCreated() const { return device != nullptr; }

  /// Borrows a cleared picture from the pool of the present back end; sizes below 1 become 1.
  static std::shared_ptr<RenderTexture> GetTemporary(int width, int height, int depth = 0,
                                                     RenderTextureFormat format = RenderTextureFormat::Default,
                                                     RenderTextureReadWrite readWrite = RenderTextureReadWrite::Default,
                                                     int antiAliasing = 1);
  /// Also for null and for textures that are not from the pool, which are then simply let go.
  static void ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture);

  /// What `Texture2D::ReadPixels` reads; null for the screen.
  static std::shared_ptr<RenderTexture> active();
  static void SetActive(std::shared_ptr<RenderTexture> texture);
};

}  // namespace engine

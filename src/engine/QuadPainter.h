#pragma once

#include "engine/Drawing.h"
#include "engine/Image.h"

namespace engine {

/// Gathers flat things for one picture and joins neighbours into as few batches as their textures allow.
class QuadPainter {
 public:
  std::vector<QuadVertex> corners;
  std::vector<QuadBatch> batches;
  /// As many as a batch may have.
  int mostTextures = QuadBatch::SLOTS;

  void Clear();
  /// What comes next is drawn apart from what came before.
  void EndBatch() { f_open = false; }

  /// How the next quads look. A null material draws with alpha; a null texture is white.
  void Use(const Material* material, Texture* texture);
  void SetMask(int depth, QuadBatch::MaskStep step = QuadBatch::MaskStep::None, bool hidden = false);

  /// Four corners from the bottom left on, clockwise; texture coordinates as minimum and maximum.
  void Add(const Vector3 (&places)[4], const Vector4& uv, uint32_t color);
  void Add(const Vector3 (&places)[4], const Vector2 (&uvs)[4], const uint32_t (&colors)[4]);
  void AddRect(const Matrix4& matrix, const Rect& rect, const Vector4& uv, uint32_t color);
  /// The image's edges keep `unitsPerPixel`, its middle stretches.
  void AddSliced(const Matrix4& matrix, const Rect& rect, const Image& image, float unitsPerPixel, uint32_t color);
  /// A share of a full turn around the middle. Origins: bottom 0, right 1, top 2, left 3.
  void AddTurn(const Matrix4& matrix, const Rect& rect, const Vector4& uv, uint32_t color, float amount, int origin,
               bool clockwise);

 private:
  const Material* f_material = nullptr;
  Texture* f_texture = nullptr;
  int f_maskDepth = 0;
  QuadBatch::MaskStep f_maskStep = QuadBatch::MaskStep::None;
  bool f_hidden = false;
  bool f_open = false;
  uint8_t f_slot = 0, f_flags = 0;
  bool f_chosen = false;

  void Choose();
};

}  // namespace engine

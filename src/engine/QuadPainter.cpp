/*
 * Turns flat shapes into quads of four corners and gathers them into batches, so that neighbours
 * of one look are drawn together. Use and SetMask only note the look; the next quad calls Choose,
 * which joins the open batch or begins another. AddRect, AddSliced and AddTurn work out corners
 * and end in one of the two Add methods. After Clear, Use must come before the first quad, because
 * Choose reads the texture it sets.
 */
#include "engine/QuadPainter.h"

#include "engine/Trigonometry.h"

namespace engine {

void QuadPainter::Clear() {
  corners.clear(), batches.clear();
  f_open = f_chosen = false;
  f_material = nullptr, f_texture = nullptr;
  f_maskDepth = 0, f_maskStep = QuadBatch::MaskStep::None, f_hidden = false;
}

// A destroyed material counts as none, and a destroyed or missing texture as white. The batch
// stays open: Choose decides whether the new look still fits.
void QuadPainter::Use(const Material* material, Texture* texture) {
  if (material != nullptr && material->destroyed()) material = nullptr;
  if (texture == nullptr || texture->destroyed()) texture = Texture2D::White().get();
  if (f_material == material && f_texture == texture) return;
  f_material = material, f_texture = texture;
  f_chosen = false;
}

// Mask values belong to a whole batch, so a change closes the open one; the same values again let
// neighbours join.
void QuadPainter::SetMask(int depth, QuadBatch::MaskStep step, bool hidden) {
  if (f_maskDepth == depth && f_maskStep == step && f_hidden == hidden) return;
  f_maskDepth = depth, f_maskStep = step, f_hidden = hidden;
  f_open = false;
}

void QuadPainter::Choose() {
  if (f_open && f_chosen) return;
  f_chosen = true;
  f_flags = (f_texture->premultiplied() ? QuadVertex::PREMULTIPLIED : 0) |
            (f_maskStep != QuadBatch::MaskStep::None ? QuadVertex::CUT_OUT : 0);
  if (f_open) {
    QuadBatch& batch = batches.back();
    if (batch.material == f_material) {
      // Only the first textureCount slots are filled. For a texture not among them f_slot already
      // names the next free one: with 3 in the batch it is 3.
      const auto end = batch.textures.begin() + batch.textureCount;
      const auto found = std::find(batch.textures.begin(), end, f_texture);
      f_slot = static_cast<uint8_t>(found - batch.textures.begin());
      if (found != end) return;
      // A material has one texture for its quads.
      if (f_material == nullptr && batch.textureCount < mostTextures) {
        batch.textures[batch.textureCount++] = f_texture;
        return;
      }
    }
  }
  // The batch begins at the next quad: 12 corners so far make firstQuad 3, as corners only grow by
  // fours.
  QuadBatch batch{
      .firstQuad = static_cast<uint32_t>(corners.size() / 4), .material = f_material, .textures = {f_texture}, .textureCount = 1};
  batch.maskDepth = static_cast<uint8_t>(f_maskDepth), batch.maskStep = f_maskStep, batch.hidden = f_hidden;
  batches.push_back(batch);
  f_slot = 0;
  f_open = true;
}

void QuadPainter::Add(const Vector3 (&places)[4], const Vector4& uv, uint32_t color) {
  // This opens the batch that back() needs and sets the slot and flags that the corners take.
  Choose();
  const QuadVertex quad[] = {{places[0], {uv.x, uv.y}, color, f_slot, f_flags}, {places[1], {uv.x, uv.w}, color, f_slot, f_flags},
                             {places[2], {uv.z, uv.w}, color, f_slot, f_flags}, {places[3], {uv.z, uv.y}, color, f_slot, f_flags}};
  corners.insert(corners.end(), std::begin(quad), std::end(quad));
  ++batches.back().quadCount;
}

void QuadPainter::Add(const Vector3 (&places)[4], const Vector2 (&uvs)[4], const uint32_t (&colors)[4]) {
  Choose();
  for (int i = 0; i < 4; ++i) corners.push_back({places[i], uvs[i], colors[i], f_slot, f_flags});
  ++batches.back().quadCount;
}

void QuadPainter::AddRect(const Matrix4& matrix, const Rect& rect, const Vector4& uv, uint32_t color) {
  // The matrix keeps straight lines straight and their lengths even, so two edges give all corners.
  const Vector3 corner = matrix.MultiplyPoint({rect.x, rect.y});
  // These are directions: the translation is already in the corner and must not be added again.
  const Vector3 right = matrix.MultiplyVector({rect.width, 0}), up = matrix.MultiplyVector({0, rect.height});
  Add({corner, corner + up, corner + up + right, corner + right}, uv, color);
}

void QuadPainter::AddSliced(const Matrix4& matrix, const Rect& rect, const Image& image, float unitsPerPixel, uint32_t color) {
  const Vector4 outer = image.outerUV(), inner = image.innerUV();
  float left = image.border.x * unitsPerPixel, bottom = image.border.y * unitsPerPixel;
  float right = image.border.z * unitsPerPixel, top = image.border.w * unitsPerPixel;
  // Edges that meet share the room; round corners stay round.
  const float shrink =
      std::min({1.0f, rect.width / std::max(left + right, 0.0001f), rect.height / std::max(bottom + top, 0.0001f)});
  // One factor serves both axes. Borders of 30 and 30 in a width of 40 give 40 / 60, so each
  // becomes 20 and the middle column has no width left.
  left *= shrink, right *= shrink, bottom *= shrink, top *= shrink;
  const float x[] = {rect.x, rect.x + left, rect.xMax() - right, rect.xMax()};
  const float y[] = {rect.y, rect.y + bottom, rect.yMax() - top, rect.yMax()};
  const float u[] = {outer.x, inner.x, inner.z, outer.z}, v[] = {outer.y, inner.y, inner.w, outer.w};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      if (x[column + 1] > x[column] && y[row + 1] > y[row])
        AddRect(matrix, {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                {u[column], v[row], u[column + 1], v[row + 1]}, color);
}

void QuadPainter::AddTurn(const Matrix4& matrix, const Rect& rect, const Vector4& uv, uint32_t color, float amount, int origin,
                          bool clockwise) {
  amount = std::clamp(amount, 0.0f, 1.0f);
  if (amount <= 0) return;
  if (amount >= 1) return AddRect(matrix, rect, uv, color);
  // The edge in eighths of a turn clockwise from the top, on a square from -1 to 1.
  constexpr Vector2 EDGE[] = {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};
  // All four starts are middles of sides, so one step from them lands on a corner.
  constexpr int START[] = {4, 2, 0, 6};
  const int start = START[origin & 3];
  const auto point = [&](float eighths) {
    const int whole = static_cast<int>(eighths);
    // Within an eighth the edge is straight, while the angle goes on evenly.
    const float tangent = trigonometry::Tan((eighths - whole) * 0.78539816f);
    const int at = clockwise ? start + whole : start - whole + 16;
    const Vector2 from = EDGE[at & 7], to = EDGE[(clockwise ? at + 1 : at + 7) & 7];
    // Leaving a corner the way is the other way round than towards one.
    const bool toCorner = to.x * to.y != 0;
    // Half an eighth has a tangent of 0.414. Towards a corner that is the share; away from one it
    // is 1 - 0.414 = 0.586, the mirror image.
    const float share = toCorner ? tangent : 1 - trigonometry::Tan((1 - (eighths - whole)) * 0.78539816f);
    return from + (to - from) * share;
  };
  const auto place = [&](Vector2 p) {
    return matrix.MultiplyPoint({rect.x + rect.width * (p.x * 0.5f + 0.5f), rect.y + rect.height * (p.y * 0.5f + 0.5f)});
  };
  const auto coordinate = [&](Vector2 p) {
    return Vector2{uv.x + (uv.z - uv.x) * (p.x * 0.5f + 0.5f), uv.y + (uv.w - uv.y) * (p.y * 0.5f + 0.5f)};
  };
  const float end = amount * 8;
  const Vector2 middle{0, 0};
  // Steps of two eighths put b on the corner between two middles. An amount of 0.3 ends at 2.4:
  // the second quad spans 2, 2.4, 2.4 and shrinks to a triangle.
  for (float at = 0; at < end; at += 2) {
    const Vector2 a = point(at), b = point(std::min(at + 1, end)), c = point(std::min(at + 2, end));
    Add({place(middle), place(a), place(b), place(c)}, {coordinate(middle), coordinate(a), coordinate(b), coordinate(c)},
        {color, color, color, color});
  }
}

}  // namespace engine

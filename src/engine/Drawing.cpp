#include "engine/Drawing.h"

namespace engine {

namespace {

Drawing* g_current = nullptr;
uint32_t g_made = 0;

/// Borrowed pictures that nobody has asked for again after so many frames give their memory back.
constexpr int IDLE_FRAMES = 30;

}  // namespace

uint32_t PackColor(const Color& color) {
  const auto byte = [](float c) { return c > 0 ? c < 1 ? uint32_t(c * 255 + 0.5f) : 255u : 0u; };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Drawing::Drawing(int width, int height, int antiAliasing)
    : f_number(++g_made), f_screen(std::make_shared<RenderTexture>(width, height, 24)), f_previous(g_current) {
  f_screen->name = "Screen";
  f_screen->antiAliasing = antiAliasing;
  f_target = f_screen.get();
  f_view.width = f_screen->width(), f_view.height = f_screen->height();
  g_current = this;
}

Drawing::~Drawing() {
  Drawing** link = &g_current;
  while (*link != this) link = &(*link)->f_previous;
  *link = f_previous;
}

Drawing& Drawing::Current() {
  if (g_current == nullptr) {
    static NullDrawing none(640, 1136);
    g_current = &none;
  }
  return *g_current;
}

void Drawing::BeginFrame() {
  f_counts = {};
  for (Temporary& temporary : f_temporaries) ++temporary.idleFrames;
  std::erase_if(f_temporaries, [](const Temporary& t) { return !t.lent && t.idleFrames > IDLE_FRAMES; });
  SetTarget(nullptr);
}

void Drawing::SetTarget(RenderTexture* target) {
  f_target = target != nullptr ? target : f_screen.get();
  OnSetTarget(*f_target);
  SetView({.width = f_target->width(), .height = f_target->height(), .time = f_view.time});
}

void Drawing::SetView(const View& view) {
  f_view = view;
  OnSetView(view);
}

void Drawing::Clear(uint32_t parts, const Color& color) {
  if (parts == 0) return;
  ++f_counts.clears;
  OnClear(parts, color);
}

void Drawing::DrawMesh(Mesh& mesh, size_t materialIndex, const Material& material, std::span<const Matrix4> matrices,
                       const LightSet& lights) {
  if (mesh.triangles.empty() || matrices.empty() || materialIndex >= mesh.materialCount()) return;
  ++f_counts.drawCalls;
  f_counts.triangles += int(mesh.triangles.size() / 3 * matrices.size());
  OnDrawMesh(mesh, materialIndex, material, matrices, lights);
}

void Drawing::DrawQuads(const QuadBatch& batch) {
  if (batch.quadCount == 0) return;
  ++f_counts.drawCalls;
  f_counts.triangles += int(batch.quadCount * 2);
  OnDrawQuads(batch);
}

void Drawing::Copy(Texture* source, RenderTexture* target, const Material* material, int pass) {
  RenderTexture& to = target != nullptr ? *target : *f_screen;
  std::shared_ptr<RenderTexture> between;
  if (source == &to) {
    if (material == nullptr) return;
    between = GetTemporary(to.width(), to.height(), 0, to.format, to.readWrite, 1);
    Copy(source, between.get());
    source = between.get();
  }
  RenderTexture* const oldTarget = f_target;
  const View oldView = f_view;
  ++f_counts.copies;
  SetTarget(&to);
  OnCopy(source, to, material, pass);
  SetTarget(oldTarget);
  SetView(oldView);
  ReleaseTemporary(between);
}

std::shared_ptr<Texture2D> Drawing::TakePicture() {
  auto picture = std::make_shared<Texture2D>(f_screen->width(), f_screen->height(), TextureFormat::RGB24);
  std::vector<uint8_t> pixels(picture->bytes().size());
  Read(nullptr, 0, 0, picture->width(), picture->height(), pixels);
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  std::ranges::copy(pixels, picture->bytes().begin());
  picture->Apply();
  return picture;
}

std::shared_ptr<RenderTexture> Drawing::GetTemporary(int width, int height, int depth, RenderTextureFormat format,
                                                     RenderTextureReadWrite readWrite, int antiAliasing) {
  width = std::max(width, 1), height = std::max(height, 1);
  Temporary* found = nullptr;
  for (Temporary& t : f_temporaries)
    if (!t.lent && t.texture->width() == width && t.texture->height() == height && t.texture->depth == depth &&
        t.texture->format == format && t.texture->readWrite == readWrite && t.texture->antiAliasing == antiAliasing) {
      found = &t;
      break;
    }
  if (found == nullptr) {
    found = &f_temporaries.emplace_back(
        Temporary{std::make_shared<RenderTexture>(width, height, depth, format, readWrite)});
    found->texture->name = "Temporary";
    found->texture->antiAliasing = antiAliasing;
  }
  found->lent = true;
  found->texture->filter = TextureFilter::Bilinear;
  found->texture->wrap = TextureWrap::Clamp;
  std::shared_ptr<RenderTexture> texture = found->texture;
  RenderTexture* const oldTarget = f_target;
  const View oldView = f_view;
  SetTarget(texture.get());
  OnClear(ClearColor | ClearDepth, Color::Clear());
  SetTarget(oldTarget);
  SetView(oldView);
  return texture;
}

void Drawing::ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture) {
  const auto found = std::ranges::find(f_temporaries, texture, &Temporary::texture);
  if (texture == nullptr || found == f_temporaries.end()) return;
  found->lent = false;
  found->idleFrames = 0;
  // Its borrower has destroyed it or changed its size.
  if (texture->destroyed()) f_temporaries.erase(found);
}

NullDrawing::NullDrawing(int width, int height) : Drawing(width, height, 1) {}

bool NullDrawing::Create(RenderTexture& texture) {
  if (texture.destroyed()) return false;
  if (texture.device == nullptr || texture.device->backEnd != f_number)
    texture.device = std::make_unique<DeviceData>(f_number);
  return true;
}

void NullDrawing::Read(RenderTexture*, int, int, int, int, std::span<uint8_t> pixels) {
  std::ranges::fill(pixels, uint8_t{0});
}

}  // namespace engine

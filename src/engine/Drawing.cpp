/*
 * Stands between the code that draws and the back end that does it: each drawing call updates the
 * counts and a running hash of its arguments, then hands the work to an On... hook through Step.
 * DrawFrame uses that hash to leave a picture alone that would only come out the same, by first
 * running the drawing with the hooks switched off. Living back ends form a chain from the newest
 * to the oldest, whose head Current() returns. Temporary render textures are pooled here, lent and
 * taken back, and dropped after idling for some frames.
 */
#include "engine/Drawing.h"

#include <cstring>

namespace engine {

namespace {

// Head of the chain that runs on through f_previous.
Drawing* g_current = nullptr;
uint32_t g_made = 0;

/// Borrowed pictures that nobody has asked for again after so many frames give their memory back.
constexpr int IDLE_FRAMES = 30;

}  // namespace

uint32_t PackColor(const Color& color) {
  // Adding 0.5 rounds to the nearest: 0.5 becomes 128. Values beyond 0 to 1 are clamped, and NaN
  // fails the first comparison and gives 0.
  const auto byte = [](float c) { return c > 0 ? c < 1 ? static_cast<uint32_t>(c * 255 + 0.5f) : 255u : 0u; };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

bool IsMirrored(const Matrix4& matrix) {
  const auto& m = matrix.m;
  // The triple product of the three axes is the determinant, negative when an odd number of them
  // is flipped: a scale of (-1, 1, 1) gives -1, while (-1, -1, 1) gives 1 and is no mirror.
  return Vector3::Dot(Vector3::Cross({m[0], m[1], m[2]}, {m[4], m[5], m[6]}), {m[8], m[9], m[10]}) < 0;
}

Drawing::Drawing(int width, int height, int antiAliasing)
    : f_number(++g_made), f_screen(std::make_shared<RenderTexture>(width, height, 24)), f_previous(g_current) {
  f_screen->name = "Screen";
  f_screen->antiAliasing = antiAliasing;
  // Target and view are set by hand, because SetTarget would call a pure virtual hook while the
  // derived back end is not yet constructed.
  f_target = f_screen.get();
  f_view.width = f_screen->width(), f_view.height = f_screen->height();
  g_current = this;
}

Drawing::~Drawing() {
  // Back ends may end in any order, so this one is cut out wherever it stands in the chain.
  Drawing** link = &g_current;
  while (*link != this) link = &(*link)->f_previous;
  *link = f_previous;
}

Drawing& Drawing::Current() {
  if (g_current == nullptr) {
    // Made at the first need, it then stays at the end of the chain and serves again when later
    // back ends have gone.
    static NullDrawing none(640, 1136);
    g_current = &none;
  }
  return *g_current;
}

void Drawing::BeginFrame() {
  f_counts = {};
  for (Temporary& temporary : f_temporaries) ++temporary.idleFrames;
  // Lent pictures stay however old they are. A returned one goes at the 31st BeginFrame after its
  // release.
  std::erase_if(f_temporaries, [](const Temporary& t) { return !t.lent && t.idleFrames > IDLE_FRAMES; });
  SetTarget(nullptr);
}

void Drawing::DrawFrame(bool mayRepeat, const std::function<void()>& draw) {
  BeginFrame();
  f_repeated = false;
  // A rehearsal is worth its time only after two equal pictures. With prints A, B, B the fourth
  // frame rehearses; if it yields C it is drawn in full, and so is the fifth, so steady motion
  // costs no second call of `draw`.
  if (f_still && mayRepeat && keepsPicture()) {
    f_rehearsing = true;
    DrawOnce(draw);
    f_rehearsing = false;
    f_repeated = f_print.value == f_lastPrint;
  }
  if (f_repeated) return;
  DrawOnce(draw);
  // The exchange stores the new print and compares the one before with it.
  f_still = std::exchange(f_lastPrint, f_print.value) == f_print.value;
}

void Drawing::DrawOnce(const std::function<void()>& draw) {
  f_inFrame = true;
  // Counts and print start afresh for the rehearsal and for the real drawing, so nothing counts
  // twice and the two prints can be compared.
  f_counts = {};
  f_print = {};
  SetTarget(nullptr);
  draw();
  f_inFrame = false;
}

// `draws` tells whether the command changes pixels. Each hook has to be called through here: one
// called directly would paint over the kept picture during a rehearsal.
template <class F>
void Drawing::Step(bool draws, F command) {
  // Pictures drawn between the frames may be shown by the next.
  if (draws && !f_inFrame) f_still = false;
  if (!f_rehearsing) command();
}

void Drawing::SetTarget(RenderTexture* target) {
  f_target = target != nullptr ? target : f_screen.get();
  f_print.AddTexture(f_target);
  f_print.Add(f_target->width(), f_target->height(), f_target->antiAliasing);
  Step(false, [&] { OnSetTarget(*f_target); });
  // Everything of the old view but its time is lost, shadows and ambient light included, so
  // SetView has to follow SetTarget and not precede it.
  SetView({.width = f_target->width(), .height = f_target->height(), .time = f_view.time});
}

void Drawing::SetView(const View& view) {
  f_view = view;
  // The time is left out, or no two pictures would ever match; AddMaterial adds it for shaders
  // that move by themselves.
  f_print.Add(view.view, view.projection, view.eye, view.x, view.y, view.width, view.height, view.ambient, view.worldToShadows,
              view.shadowStrength, view.shadowBias);
  f_print.AddTexture(view.shadows);
  Step(false, [&] { OnSetView(view); });
}

void Drawing::Clear(uint32_t parts, const Color& color) {
  if (parts == 0) return;
  ++f_counts.clears;
  f_print.Add(parts, color);
  Step(true, [&] { OnClear(parts, color); });
}

void Drawing::DrawMesh(Mesh& mesh, size_t materialIndex, const Material& material, std::span<const Matrix4> matrices,
                       const LightSet& lights) {
  if (mesh.triangles.empty() || matrices.empty() || materialIndex >= mesh.materialCount()) return;
  ++f_counts.drawCalls;
  // Three indices make a triangle: a mesh with 36 of them drawn by 10 matrices counts 120
  // triangles, but one draw call.
  f_counts.triangles += static_cast<int>(mesh.triangles.size() / 3 * matrices.size());
  // Add hashes the bytes of what it is given, so it gets the pointer and not the mesh itself; the
  // version tells of changes to the mesh behind it.
  const Mesh* const address = &mesh;
  f_print.Add(address, mesh.version(), materialIndex, lights.count, lights.shadowing);
  if (lights.picture != nullptr) {
    f_print.Add(lights.throwing, lights.worldToPicture);
    f_print.AddTexture(lights.picture);
  }
  f_print.AddBytes(matrices.data(), matrices.size_bytes());
  // Only the lights in use are hashed, so leftovers in the other places don't force a new picture.
  // The count must not exceed LightSet::MOST.
  f_print.AddBytes(lights.lights.data(), sizeof(SurfaceLight) * static_cast<size_t>(lights.count));
  f_print.AddMaterial(material, f_view.time);
  // A new mesh may stand where an old one stood.
  if (mesh.device == nullptr) f_still = false;
  Step(true, [&] { OnDrawMesh(mesh, materialIndex, material, matrices, lights); });
}

void Drawing::SetQuads(std::span<const QuadVertex> vertices) {
  // With the corners in the print, DrawQuads needs to add only which of them it draws.
  f_print.AddBytes(vertices.data(), vertices.size_bytes());
  Step(false, [&] { OnSetQuads(vertices); });
}

void Drawing::DrawQuads(const QuadBatch& batch) {
  if (batch.quadCount == 0) return;
  ++f_counts.drawCalls;
  f_counts.triangles += static_cast<int>(batch.quadCount * 2);
  f_print.Add(batch.firstQuad, batch.quadCount, batch.maskDepth, batch.maskStep, batch.hidden);
  for (int i = 0; i < batch.textureCount; ++i) f_print.AddTexture(batch.textures[static_cast<size_t>(i)]);
  if (batch.material != nullptr) f_print.AddMaterial(*batch.material, f_view.time);
  Step(true, [&] { OnDrawQuads(batch); });
}

void Drawing::Copy(Texture* source, RenderTexture* target, const Material* material, int pass) {
  RenderTexture& to = target != nullptr ? *target : *f_screen;
  std::shared_ptr<RenderTexture> between;
  // A picture can't be read while it is drawn into, so its content first goes to a temporary one.
  // The inner call has two different pictures and no material, so it goes no deeper.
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
  f_print.Add(pass);
  f_print.AddTexture(source);
  if (material != nullptr) f_print.AddMaterial(*material, f_view.time);
  Step(true, [&] { OnCopy(source, to, material, pass); });
  // Target first, then view, since SetTarget resets the view.
  SetTarget(oldTarget);
  SetView(oldView);
  ReleaseTemporary(between);
}

std::shared_ptr<Texture2D> Drawing::TakePicture() {
  auto picture = std::make_shared<Texture2D>(f_screen->width(), f_screen->height(), TextureFormat::RGB24);
  std::vector<uint8_t> pixels(picture->bytes().size());
  Read(nullptr, 0, 0, picture->width(), picture->height(), pixels);
  // Every fourth byte is alpha; full alpha makes the picture opaque whatever the screen held.
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  std::ranges::copy(pixels, picture->bytes().begin());
  picture->Apply();
  return picture;
}

std::shared_ptr<RenderTexture> Drawing::GetTemporary(int width, int height, int depth, RenderTextureFormat format,
                                                     RenderTextureReadWrite readWrite, int antiAliasing) {
  // Effects that keep halving a size may arrive at 0.
  width = std::max(width, 1), height = std::max(height, 1);
  Temporary* found = nullptr;
  // Taking the first that fits gives an unchanged frame the same pictures in the same order, which
  // its print depends on.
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
  // The last borrower may have changed these two.
  found->texture->filter = TextureFilter::Bilinear;
  found->texture->wrap = TextureWrap::Clamp;
  std::shared_ptr<RenderTexture> texture = found->texture;
  RenderTexture* const oldTarget = f_target;
  const View oldView = f_view;
  SetTarget(texture.get());
  // The hook is called without Clear, so that the counts leave it out. The new borrower sees
  // nothing of the last one's picture.
  Step(false, [&] { OnClear(ClearColor | ClearDepth, Color::Clear()); });
  SetTarget(oldTarget);
  SetView(oldView);
  return texture;
}

void Drawing::ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture) {
  const auto found = std::ranges::find(f_temporaries, texture, &Temporary::texture);
  // Null and pictures from elsewhere are ignored; Copy relies on this when it needed no temporary
  // one.
  if (texture == nullptr || found == f_temporaries.end()) return;
  found->lent = false;
  found->idleFrames = 0;
  // Its borrower has destroyed it or changed its size.
  if (texture->destroyed()) f_temporaries.erase(found);
}

void Drawing::Print::AddBytes(const void* bytes, size_t size) {
  constexpr uint64_t FACTOR = 0x9E3779B97F4A7C15;
  const auto* at = static_cast<const uint8_t*>(bytes);
  const auto mix = [this](uint64_t word) {
    // The odd factor loses no bits but carries changes only upwards; the shift below brings the
    // high half down again. The result depends on the order of the words.
    value = (value ^ word) * FACTOR;
    value ^= value >> 32;
  };
  for (; size >= 8; at += 8, size -= 8) {
    uint64_t word;
    // The bytes need not be aligned for a uint64_t, so they are copied.
    std::memcpy(&word, at, 8);
    mix(word);
  }
  if (size == 0) return;
  uint64_t word = 0;
  std::memcpy(&word, at, size);
  // The number of bytes left, 1 to 7, goes into the top bits, so that a single 5 differs from a 5
  // followed by a 0.
  mix(word ^ static_cast<uint64_t>(size) << 60);
}

void Drawing::Print::AddTexture(const Texture* texture) {
  Add(texture);
  if (texture == nullptr) return;
  // A picture that was never drawn may stand where an old one stood: the device has nothing of it yet.
  const bool known = texture->device != nullptr;
  // Render textures add 0 for a version: what is drawn into them during the frame is in the print
  // through its own steps.
  const auto* picture = dynamic_cast<const Texture2D*>(texture);
  Add(known, texture->filter, texture->wrap, picture != nullptr ? picture->version() : 0u);
}

void Drawing::Print::AddMaterial(const Material& material, float time) {
  const Shader* const shader = material.shader().get();
  // Effects set the same values in every frame, so the values count and not their changes.
  Add(shader, material.keywordBits());
  for (const Material::Value& v : material.values()) {
    Add(v.id.value, v.value, v.placement);
    AddTexture(v.texture.get());
  }
  if (shader != nullptr && shader->changesWithTime) Add(time);
}

NullDrawing::NullDrawing(int width, int height) : Drawing(width, height, 1) {}

bool NullDrawing::Create(RenderTexture& texture) {
  if (texture.destroyed()) return false;
  // Device data left by another back end is replaced. The number tells them apart where an address
  // might be used again.
  if (texture.device == nullptr || texture.device->backEnd != f_number)
    texture.device = std::make_unique<DeviceData>(f_number);
  return true;
}

void NullDrawing::Read(RenderTexture*, int, int, int, int, std::span<uint8_t> pixels) {
  // TakePicture therefore gives a black, opaque picture with this back end.
  std::ranges::fill(pixels, uint8_t{0});
}

}  // namespace engine

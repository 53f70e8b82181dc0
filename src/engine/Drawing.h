#pragma once

#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Texture.h"

#include <array>
#include <functional>
#include <span>

namespace engine {

/// A corner of what is gathered anew for every picture: layouts, images, texts, lines, trails and particles. Four
/// corners make a quad: bottom left, top left, top right, bottom right.
struct QuadVertex {
  Vector3 position;
  Vector2 uv;
  /// Red in the lowest byte, alpha in the highest.
  uint32_t color = 0xFFFFFFFF;
  /// Which of the batch's textures.
  uint8_t slot = 0;
  uint8_t flags = 0;
  uint16_t unused = 0;

  /// The texture's colours stand multiplied by their alpha, as render textures keep them.
  static constexpr uint8_t PREMULTIPLIED = 1;
  /// Pixels that are nearly clear are left out: the shape of a mask.
  static constexpr uint8_t CUT_OUT = 2;
};
uint32_t PackColor(const Color& color);

struct QuadBatch {
  static constexpr int SLOTS = 8;
  enum class MaskStep : uint8_t { None, Enter, Leave };

  uint32_t firstQuad = 0, quadCount = 0;
  /// Null draws with alpha and up to `SLOTS` textures; a material draws with `textures[0]` as its "_MainTex".
  const Material* material = nullptr;
  std::array<Texture*, SLOTS> textures{};
  uint8_t textureCount = 0;
  /// How many masks lie around the quads. `Enter` and `Leave` draw the shape of one more and take it away again.
  uint8_t maskDepth = 0;
  MaskStep maskStep = MaskStep::None;
  bool hidden = false;
};

/// A light as surfaces see it. Colours are multiplied by their intensity.
struct SurfaceLight {
  /// Directional lights have none.
  Vector3 position;
  float range = 0;
  /// Where the light goes.
  Vector3 direction;
  /// Cosines of half the cone's angle, where it begins to fade and where it ends; both -1 without a cone.
  float innerCone = -1, outerCone = -1;
  Color color;
};

struct LightSet {
  static constexpr int MOST = 8;

  int count = 0;
  /// The light that the view's shadows belong to; -1 for none.
  int shadowing = -1;
  /// The light that throws a picture, the picture, and from the world to it; -1 for none.
  int throwing = -1;
  Texture* picture = nullptr;
  Matrix4 worldToPicture;
  std::array<SurfaceLight, MOST> lights;
};

struct View {
  Matrix4 view, projection;
  Vector3 eye;
  /// In pixels of the target, bottom left first.
  int x = 0, y = 0, width = 0, height = 0;
  Color ambient{0.2f, 0.2f, 0.2f, 1};
  /// Seconds, for surfaces that move by themselves.
  float time = 0;
  /// What one light sees first, and from the world to its picture (0 to 1, depth too). Null without shadows.
  RenderTexture* shadows = nullptr;
  Matrix4 worldToShadows;
  float shadowStrength = 0;
  /// How far the surface is pushed towards the light before it is compared, in units.
  float shadowBias = 0;
};

enum ClearParts : uint32_t { ClearColor = 1, ClearDepth = 2 };

/// Whether what it places shows its back: triangles then go round the other way.
bool IsMirrored(const Matrix4& matrix);

/// Draws what it is told into the present target. It knows meshes, quads, materials and pictures, but no scene. Every
/// back end does every step; the one for tests only touches no device.
class Drawing {
 public:
  struct Counts {
    int drawCalls = 0, triangles = 0, copies = 0, clears = 0;
  };

  Drawing(int width, int height, int antiAliasing);
  virtual ~Drawing();
  Drawing(const Drawing&) = delete;

  /// The back end made last; without one, a back end that draws nothing.
  static Drawing& Current();

  /// What the player sees: all cameras without a target of their own draw into it.
  const std::shared_ptr<RenderTexture>& screen() const { return f_screen; }
  virtual std::string_view deviceName() const = 0;
  /// What image effects ask before they run.
  struct Abilities {
    bool halfFloat = true, depthTextures = true, imageEffects = true;
  };
  const Abilities& abilities() const { return f_abilities; }
  /// The processor draws, and each pixel is dear; calls are cheap.
  bool sparing = false;

  void BeginFrame();
  /// Draws the screen picture anew by `draw`. While the last one would only come again it stays as it is, and `draw` is
  /// called just to find that out: a menu that stands still costs next to nothing, also without a graphics card.
  /// `mayRepeat` says that `draw` may be called twice, or for nothing.
  void DrawFrame(bool mayRepeat, const std::function<void()>& draw);
  /// Whether `DrawFrame` left the last picture.
  bool repeated() const { return f_repeated; }
  /// Shows the screen picture.
  virtual void Present() {}
  /// The window has lost what it showed.
  bool exposed = true;
  /// Where in the window it stands, in shares from the bottom left: it keeps its shape whatever the window's.
  virtual Rect shownArea() const { return {0, 0, 1, 1}; }
  /// Since `BeginFrame`.
  const Counts& counts() const { return f_counts; }

  /// Null stands for the screen, here and below. The view becomes the whole target.
  void SetTarget(RenderTexture* target);
  RenderTexture& target() const { return *f_target; }
  void SetView(const View& view);
  /// Within the view's rectangle.
  void Clear(uint32_t parts, const Color& color);

  /// `materialIndex` chooses the triangles. Each matrix draws the mesh once.
  void DrawMesh(Mesh& mesh, size_t materialIndex, const Material& material, std::span<const Matrix4> matrices,
                const LightSet& lights);
  /// The corners that the following batches draw from.
  void SetQuads(std::span<const QuadVertex> vertices);
  void DrawQuads(const QuadBatch& batch);

  /// Fills the target with the source, through one pass of the material or through all of them (-1). The material sees
  /// the source as "_MainTex". Source and target may be the same. The target and view set before come back afterwards.
  void Copy(Texture* source, RenderTexture* target, const Material* material = nullptr, int pass = -1);

  /// Device memory for the picture; what it showed is lost when its settings have changed.
  virtual bool Create(RenderTexture& texture) = 0;
  /// Rows from the bottom up, four bytes a pixel. What lies outside the source stays as it was.
  virtual void Read(RenderTexture* source, int x, int y, int width, int height, std::span<uint8_t> pixels) = 0;
  /// What the screen shows, without alpha.
  std::shared_ptr<Texture2D> TakePicture();

  std::shared_ptr<RenderTexture> GetTemporary(int width, int height, int depth, RenderTextureFormat format,
                                              RenderTextureReadWrite readWrite, int antiAliasing);
  void ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture);

  /// What `Texture2D::ReadPixels` reads; null for the screen.
  std::shared_ptr<RenderTexture> active;

 protected:
  /// Whether the screen picture lasts until it is drawn anew.
  virtual bool keepsPicture() const { return false; }
  virtual void OnSetQuads(std::span<const QuadVertex> vertices) = 0;
  virtual void OnSetTarget(RenderTexture& target) = 0;
  virtual void OnSetView(const View& view) = 0;
  virtual void OnClear(uint32_t parts, const Color& color) = 0;
  virtual void OnDrawMesh(Mesh& mesh, size_t materialIndex, const Material& material, std::span<const Matrix4> matrices,
                          const LightSet& lights) = 0;
  virtual void OnDrawQuads(const QuadBatch& batch) = 0;
  virtual void OnCopy(Texture* source, RenderTexture& target, const Material* material, int pass) = 0;

  Abilities f_abilities;
  /// No two back ends of a run share it.
  const uint32_t f_number;
  std::shared_ptr<RenderTexture> f_screen;
  RenderTexture* f_target = nullptr;
  View f_view;
  Counts f_counts;

 private:
  struct Temporary {
    std::shared_ptr<RenderTexture> texture;
    int idleFrames = 0;
    bool lent = false;
  };

  /// All that decides what a picture shows, as one number.
  class Print {
   public:
    uint64_t value = 0;
    void AddBytes(const void* bytes, size_t size);
    template <class... T>
    void Add(const T&... values) {
      (AddBytes(&values, sizeof values), ...);
    }
    void AddTexture(const Texture* texture);
    void AddMaterial(const Material& material, float time);
  };

  template <class F>
  void Step(bool draws, F command);
  void DrawOnce(const std::function<void()>& draw);

  std::vector<Temporary> f_temporaries;
  Drawing* f_previous;
  Print f_print;
  uint64_t f_lastPrint = 0;
  /// The last two pictures were the same, so the next may be.
  bool f_still = false;
  bool f_inFrame = false, f_rehearsing = false, f_repeated = false;
};

/// Draws nothing: sizes, counts and pools are those of a real device, and pictures read as clear.
class NullDrawing : public Drawing {
 public:
  NullDrawing(int width, int height);
  std::string_view deviceName() const override { return "None"; }
  bool Create(RenderTexture& texture) override;
  void Read(RenderTexture* source, int x, int y, int width, int height, std::span<uint8_t> pixels) override;

 protected:
  void OnSetQuads(std::span<const QuadVertex>) override {}
  void OnSetTarget(RenderTexture& target) override { Create(target); }
  void OnSetView(const View&) override {}
  void OnClear(uint32_t, const Color&) override {}
  void OnDrawMesh(Mesh&, size_t, const Material&, std::span<const Matrix4>, const LightSet&) override {}
  void OnDrawQuads(const QuadBatch&) override {}
  void OnCopy(Texture*, RenderTexture&, const Material*, int) override {}
};

struct WindowSettings {
  std::string title;
  int width = 640, height = 1136;
  /// Draws into memory, without a display.
  bool offscreen = false;
  /// Samples a pixel of the screen picture.
  int antiAliasing = 4;
  /// The picture has just so many pixels even where the window has to be smaller.
  bool exact = true;
};
/// Null after a message when there is no device to draw with.
std::unique_ptr<Drawing> MakeDrawing(const WindowSettings& settings);

}  // namespace engine

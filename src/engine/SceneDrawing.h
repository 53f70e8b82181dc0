#pragma once

#include "engine/Canvas.h"
#include "engine/Light.h"
#include "engine/MaterialLooks.h"
#include "engine/QuadPainter.h"
#include "engine/Renderers.h"

namespace engine {

class Camera;
class CameraHook;
class ParticleSystem;

/// All cameras by depth, with their image hooks, into the present drawing back end.
void DrawScene(Scene& scene);
/// Whether anybody looks at the coming frames of this world. Unseen ones are not drawn.
void SetSceneSeen(bool seen);

/// Gathers once what is visible in a scene and draws it for each camera that sees its layer. Its lists keep their room
/// from picture to picture.
class SceneDrawer {
 public:
  /// What is inactive is passed over. `onFrame` also moves on the fades of layouts, by `seconds`.
  void Gather(Scene& scene, bool onFrame, float seconds = 0);
  /// Its own picture, then its image hooks.
  void Draw(Camera& camera);
  void DrawAll();
  /// Whether `DrawAll` can be called twice for one picture, or for nothing.
  bool repeats() const;
  /// Once after the picture: who has come into sight, and who has left it.
  void TellVisible();
  /// True while it draws: hooks may ask for a picture of their own.
  bool busy() const { return f_busy; }

 private:
  /// What a component is to this pass, found once for each class.
  enum class Kind : uint8_t {
    None, Camera, Light, Projector, Mesh, Image, Line, Trail, Particles, Canvas, Mask, Picture, RawPicture, Text, TextMesh
  };
  static Kind Classify(const ClassInfo& info);
  Kind KindOf(const ClassInfo& info);

  struct Shown {
    enum class Step : uint8_t { Draw, EnterMask, LeaveMask };
    Graphic* graphic;
    Kind kind;
    Step step;
    uint8_t maskDepth;
    bool hidden;
  };
  /// A canvas with all that is drawn in its place in the order.
  struct Layout {
    Canvas* canvas;
    std::vector<Shown> shown;
  };
  struct Visible {
    Renderer* renderer;
    Kind kind;
  };
  struct MeshDraw {
    Mesh* mesh;
    const Material* material;
    uint32_t slot;
    int32_t layer;
    bool mirrored;
    Matrix4 matrix;

    bool Joins(const MeshDraw& other) const {
      return mesh == other.mesh && material == other.material && slot == other.slot && layer == other.layer &&
             mirrored == other.mirrored;
    }
  };
  /// One thing in the order of drawing. Solid surfaces come first, by queue; all else by sorting order.
  struct Entry {
    int32_t order, queue, distance;
    uint32_t sequence;
    Kind kind;
    /// Its place in `f_meshes`, `f_layouts`, `f_visible` or `f_projectors`.
    uint32_t index;

    bool operator<(const Entry& b) const {
      return std::tie(order, queue, distance, sequence) < std::tie(b.order, b.queue, b.distance, b.sequence);
    }
  };

  void Visit(SceneObject& object, int layout, int maskDepth);
  // The passes of one camera, in their order.
  void LookFrom(const Camera& camera);
  /// What the sun sees around the place that the camera looks at.
  void DrawShadows(const Camera& camera);
  void DrawBackground(const Camera& camera);
  void AddAllSeenBy(const Camera& camera);
  void DrawSolid();
  void DrawCovering();
  void DrawEntries();
  void RunEffects(Camera& camera);

  void AddMeshes(MeshRenderer& renderer, const Material& fallback);
  void AddEntry(int32_t order, int32_t queue, const Vector3& place, Kind kind, size_t index);
  const LightSet& LightsOf(int32_t layer);
  void Run(std::span<const MeshDraw> meshes);
  void DrawDistances(Camera& camera);
  void MarkVisible(Renderer& renderer);

  void Paint(const Entry& entry);
  void PaintLayout(const Layout& layout);
  void PaintPicture(ImageGraphic& graphic, const Matrix4& matrix, const Rect& rect, uint32_t color);
  void PaintText(TextGraphic& graphic, const Matrix4& matrix, const Rect& rect, const Color& tint);
  void PaintTextMesh(TextMesh& graphic, const Matrix4& matrix, const Color& tint);
  void PaintImage(ImageRenderer& renderer);
  void PaintLine(const Material* material, bool loop, bool trail, float startWidth, float endWidth, const Color& startColor,
                 const Color& endColor);
  void PaintParticles(Renderer& renderer);
  void PaintShadow(Projector& projector);
  float PixelsPerUnit(const Matrix4& matrix) const;
  float PixelsPerUnit(const Bounds& bounds) const;
  /// The mesh with as many corners as one can see; as it was written for 0.
  static Mesh& FormOf(Mesh& mesh, const Matrix4& matrix, float pixelsPerUnit);
  bool Sees(const Bounds& bounds) const;

  struct KnownKind {
    const ClassInfo* info = nullptr;
    Kind kind = Kind::None;
  };
  std::array<KnownKind, 256> f_kinds;

  std::vector<Camera*> f_cameras;
  std::vector<Light*> f_lights;
  std::vector<Projector*> f_projectors;
  std::vector<Visible> f_visible;
  std::vector<Layout> f_layouts;
  size_t f_layoutCount = 0;
  bool f_onFrame = false;
  float f_seconds = 0;
  bool f_busy = false;

  // About the camera that is being drawn.
  View f_view;
  Matrix4 f_viewProjection;
  std::array<Vector4, 6> f_planes;
  Vector3 f_forward, f_right, f_up;
  std::vector<MeshDraw> f_solid, f_covering, f_meshes;
  MaterialLooks f_looks;
  std::vector<Entry> f_entries;
  std::vector<CameraHook*> f_hooks;
  struct Step {
    bool mesh;
    uint32_t index;
  };
  std::vector<Step> f_steps;
  std::vector<Matrix4> f_matrices;
  QuadPainter f_painter;
  std::vector<Vector3> f_points;
  const Light* f_shadowLight = nullptr;
  std::shared_ptr<RenderTexture> f_shadows;
  std::array<LightSet, 32> f_lightSets;
  uint32_t f_litLayers = 0;

  uint32_t f_frame = 1;
  std::vector<Ref<Renderer>> f_seen, f_seenBefore;
};

}  // namespace engine

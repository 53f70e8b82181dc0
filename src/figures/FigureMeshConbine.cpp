/*
 * Merges the meshes below an object into one mesh with one material, and then moves its vertices
 * along with the joints on the CPU. At the start the source textures are packed into an atlas,
 * texture coordinates are remapped to it, and the old renderers are retired as the flags demand.
 * Afterwards HandleLate recomputes the vertices of joints whose pose has changed. Rest vertices
 * and normals stay apart from the mesh, and each bone owns one consecutive run of them, so the
 * order of appending must be kept.
 */
#include "figures/FigureMeshConbine.h"

#include "engine/Animator.h"
#include "engine/Classes.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Renderers.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Orvane {

using engine::Matrix4;
using engine::MeshRenderer;
using engine::Rect;
using engine::SceneObject;
using engine::Texture2D;
using engine::Vector2;
using engine::Vector3;

namespace {

/// The joints move before.
constexpr int32_t ORDER_AFTER_JOINTS = 1000;
/// Smaller ones could not hold a figure's parts.
constexpr int32_t ATLAS_SIZE_MIN = 64;
// The colour of a normal that points straight out, so parts without a normal map look smooth.
const engine::Color FLAT{0.5f, 0.5f, 1, 1};

// Returns the first usable texture in the order of the names. The built-in white one counts as
// none, and null later becomes a plain colour.
std::shared_ptr<Texture2D> TextureOf(const MeshRenderer& source, std::initializer_list<const char*> properties) {
  const auto material = source.sharedMaterial();
  if (material == nullptr) return nullptr;
  for (const char* property : properties)
    if (auto texture = std::dynamic_pointer_cast<Texture2D>(material->GetTexture(property));
        texture != nullptr && texture != Texture2D::White())
      return texture;
  return nullptr;
}

/// What one source, or several, are painted with.
struct Paint {
  std::shared_ptr<Texture2D> colors, normals;
  int32_t x = 0, y = 0, width = 1, height = 1;

  // Place and size are left out of the comparison, so sources sharing the same textures share one
  // piece of the atlas.
  bool operator==(const Paint& other) const { return colors == other.colors && normals == other.normals; }
};

/// Pictures side by side on shelves, the high ones first.
class Atlas {
 public:
  /// Each paint once. Returns its number.
  size_t Add(const Paint& paint) {
    // The number is an index into f_paints. It stays valid because packing sorts a separate list
    // of indices and not the paints.
    const auto found = std::ranges::find(f_paints, paint);
    if (found != f_paints.end()) return static_cast<size_t>(found - f_paints.begin());
    f_paints.push_back(paint);
    return f_paints.size() - 1;
  }

  /// All of them smaller by halves, until they fit.
  void Pack(int32_t maxSize) {
    // Each round halves the pieces once more, down to one pixel at the least. With 64 as the
    // smallest limit, up to 4096 pieces fit at one pixel each, so the search ends.
    for (int32_t halved = 0;; ++halved) {
      int32_t widest = 1;
      for (Paint& paint : f_paints) {
        // The colour texture decides the size, and Draw rescales the normal map to match it.
        const Texture2D* texture = paint.colors ? paint.colors.get() : paint.normals.get();
        paint.width = std::max((texture ? texture->width() : 1) >> halved, 1);
        paint.height = std::max((texture ? texture->height() : 1) >> halved, 1);
        widest = std::max(widest, paint.width);
      }
      // Tries widths from the widest piece upwards by doubling; maxSize + 1 ends the loop. With a
      // limit of 1024, two pieces of 1024 by 1024 fail at full size. Halved, they stack 1024 high
      // at width 512, which is taller than wide, so width 1024 is tried and both fit on one shelf
      // of height 512.
      for (f_width = widest; f_width <= maxSize; f_width = f_width < maxSize ? std::min(f_width * 2, maxSize) : maxSize + 1) {
        PutOnShelves();
        if (f_height <= maxSize && (f_height <= f_width || f_width == maxSize)) return;
      }
    }
  }

  // Gives the piece as fractions of the atlas, so Pack must have run. A piece 512 wide at x 512 in
  // an atlas 1024 wide starts at 0.5 and is 0.5 wide.
  Rect PlaceOf(size_t number) const {
    const Paint& paint = f_paints[number];
    const auto width = static_cast<float>(f_width), height = static_cast<float>(f_height);
    return {static_cast<float>(paint.x) / width, static_cast<float>(paint.y) / height, static_cast<float>(paint.width) / width,
            static_cast<float>(paint.height) / height};
  }

  /// `plain` stands where there is none.
  std::shared_ptr<Texture2D> Draw(std::shared_ptr<Texture2D> Paint::* kind, const engine::Color& plain) const {
    auto atlas = std::make_shared<Texture2D>(f_width, f_height);
    for (const Paint& paint : f_paints) {
      const Texture2D* texture = (paint.*kind).get();
      Texture2D piece(texture ? texture->width() : 1, texture ? texture->height() : 1);
      // A missing texture becomes a single plain pixel, which is then stretched over the whole
      // piece.
      piece.SetPixels(texture ? texture->GetPixels() : std::vector{plain});
      if (piece.width() != paint.width || piece.height() != paint.height) piece.RescaleBilinear(paint.width, paint.height);
      // Four bytes per pixel. In an atlas 1024 wide, a row for x 512 and y 2 starts at byte (2 *
      // 1024 + 512) * 4 = 10240.
      const size_t row = static_cast<size_t>(paint.width) * 4;
      for (int32_t y = 0; y < paint.height; ++y)
        std::ranges::copy(piece.bytes().subspan(static_cast<size_t>(y) * row, row),
                          atlas->bytes().begin() + (static_cast<ptrdiff_t>(paint.y + y) * f_width + paint.x) * 4);
    }
    atlas->Apply();
    return atlas;
  }

 private:
  void PutOnShelves() {
    std::vector<size_t> order(f_paints.size());
    std::iota(order.begin(), order.end(), 0);
    // With falling heights the first piece on a shelf sets its height, and the later ones fit
    // beneath it.
    std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return f_paints[i].height; });
    int32_t x = 0, y = 0, shelf = 0;
    for (const size_t i : order) {
      Paint& paint = f_paints[i];
      // Starts a new shelf above the finished one. At width 1024, two pieces of 512 by 512 share
      // the first shelf, a third of 256 by 256 goes to (0, 512), and the total height is 768.
      if (x + paint.width > f_width) x = 0, y += std::exchange(shelf, 0);
      paint.x = x;
      paint.y = y;
      x += paint.width;
      shelf = std::max(shelf, paint.height);
    }
    f_height = std::max(y + shelf, 1);
  }

  std::vector<Paint> f_paints;
  int32_t f_width = 1, f_height = 1;
};

/// Whole repeats of a texture begin anew at its edge.
float ToPlace(float coordinate, float start, float size) {
  // Keeps the result inside the piece: 1.25 with start 0.5 and size 0.5 gives 0.625.
  return start + size * std::clamp(std::fmod(coordinate, 1.0f), 0.0f, 1.0f);
}

}  // namespace

DEFINE_CLASS_ORDERED(FigureMeshConbine, engine::Component, "FigureMeshConbine", ORDER_AFTER_JOINTS, FIELD(FigureMeshConbine, HasNormalMaps),
                     FIELD(FigureMeshConbine, InverseNormals), FIELD(FigureMeshConbine, DestroyOldSkinnedMeshRendererGameObject),
                     FIELD(FigureMeshConbine, DestroyOldSkinnedMeshRenderer), FIELD(FigureMeshConbine, DisableOldSkinnedMeshRenderer),
                     FIELD(FigureMeshConbine, maxAtlasSize))

void FigureMeshConbine::HandleStart() {
  std::vector<MeshRenderer*> sources = sceneObject()->GetComponentsInChildren<MeshRenderer>();
  // Inactive parts and renderers without a mesh are left out, and they are not disposed of either.
  std::erase_if(
      sources, [](const MeshRenderer* source) { return !source->sceneObject()->activeInHierarchy() || source->mesh == nullptr; });
  if (sources.empty()) return;

  Atlas atlas;
  // Runs parallel to sources and holds the number of each one's paint.
  std::vector<size_t> paints;
  for (const MeshRenderer* source : sources)
    paints.push_back(
        atlas.Add({TextureOf(*source, {"_MainTex"}), HasNormalMaps ? TextureOf(*source, {"_BumpMap", "_NormalTex"}) : nullptr}));
  // Sizes and places must be settled before PlaceOf is asked for them below.
  atlas.Pack(std::max(maxAtlasSize, ATLAS_SIZE_MIN));

  f_mesh = std::make_shared<engine::Mesh>();
  f_mesh->name = name();
  for (size_t i = 0; i < sources.size(); ++i) Append(*sources[i], atlas.PlaceOf(paints[i]));
  if (InverseNormals) {
    for (Vector3& normal : f_normals) normal = -normal;
    // Swapping two corners reverses the winding, so that the faces turn along with the normals: 0,
    // 1, 2 becomes 1, 0, 2.
    for (size_t i = 0; i + 2 < f_mesh->triangles.size(); i += 3) std::swap(f_mesh->triangles[i], f_mesh->triangles[i + 1]);
  }
  // Gives the mesh arrays their full size, because HandleLate writes to them by index.
  f_mesh->vertices = f_vertices;
  f_mesh->normals = f_normals;

  auto material = std::make_shared<engine::Material>(engine::Shader::Find("Custom/Standard/Standard"));
  material->SetMainTexture(atlas.Draw(&Paint::colors, {1, 1, 1, 1}));
  if (HasNormalMaps) {
    const auto normals = atlas.Draw(&Paint::normals, FLAT);
    for (const char* property : {"_BumpMap", "_NormalTex"}) material->SetTexture(property, normals);
    material->EnableKeyword("ENABLE_NORMALMAP");
  }
  // Disposal waits until every source has been appended, because appending reads their meshes,
  // materials and transforms.
  for (MeshRenderer* source : sources) Dispose(*source);
  auto* renderer = sceneObject()->AddComponent<MeshRenderer>();
  renderer->mesh = f_mesh;
  renderer->SetSharedMaterial(std::move(material));
  // Nobody moves the joints of a figure that no camera sees.
  if (auto* animator = GetComponent<engine::Animator>()) animator->cullingMode = engine::AnimatorCulling::CullUpdateTransforms;
}

/// A part that is nothing but its picture goes, and its joint moves the vertices.
bool FigureMeshConbine::LosesObject(const MeshRenderer& source) const {
  // The component's own object is spared, and so is a part with children, since they still hang on
  // its transform.
  return DestroyOldSkinnedMeshRendererGameObject && source.sceneObject() != sceneObject() &&
         source.sceneObject()->childCount() == 0;
}

void FigureMeshConbine::Append(const MeshRenderer& source, const Rect& place) {
  const engine::Mesh& mesh = *source.mesh;
  SceneObject* object = source.sceneObject();
  Matrix4 toBone;
  if (LosesObject(source)) {
    // The object will be gone, so its local transform is worked into the vertices and its parent
    // becomes the joint.
    toBone = Matrix4::Trs(object->localPosition(), object->localRotation(), object->localScale());
    object = object->parent();
  }
  const size_t first = f_vertices.size(), count = mesh.vertices.size();
  // Corners count from the start of their own mesh: if 100 vertices came before, corner 2 becomes
  // 102.
  for (const uint32_t corner : mesh.triangles) f_mesh->triangles.push_back(static_cast<uint32_t>(first) + corner);
  const auto material = source.sharedMaterial();
  // The shared material cannot hold a tint for each part, so every new vertex carries the colour
  // of its source's material.
  f_mesh->colors.resize(first + count, material ? material->color() : engine::Color(1, 1, 1, 1));
  for (size_t i = 0; i < count; ++i) {
    f_vertices.push_back(toBone.MultiplyPoint(mesh.vertices[i]));
    // Normalized because the transform may scale. Vertices without a normal get one that points
    // up.
    f_normals.push_back(i < mesh.normals.size() ? toBone.MultiplyVector(mesh.normals[i]).Normalized() : Vector3::Up());
    const Vector2 uv = i < mesh.uv.size() ? mesh.uv[i] : Vector2();
    f_mesh->uv.push_back({ToPlace(uv.x, place.x, place.width), ToPlace(uv.y, place.y, place.height)});
  }
  // A pose that no joint has, so that the first picture has all of them.
  f_bones.push_back({engine::Ref(object), first + count, Matrix4{{}}});
}

void FigureMeshConbine::Dispose(MeshRenderer& source) const {
  // With none of the flags set, the sources stay enabled beside the merged mesh.
  const bool any = DestroyOldSkinnedMeshRendererGameObject || DestroyOldSkinnedMeshRenderer || DisableOldSkinnedMeshRenderer;
  if (!any) return;
  source.SetEnabled(false);
  // If the object must stay, either destroy flag removes just the renderer; with the disable flag
  // alone the renderer remains, switched off.
  if (LosesObject(source)) scene().Destroy(source.sceneObject());
  else if (DestroyOldSkinnedMeshRendererGameObject || DestroyOldSkinnedMeshRenderer) scene().Destroy(&source);
}

void FigureMeshConbine::HandleLate() {
  // There is no mesh when the start found no sources.
  if (f_mesh == nullptr) return;
  // Poses are measured relative to this object, because the merged renderer sits on it and applies
  // its transform itself.
  const Matrix4 toRoot = sceneObject()->localToWorld().Inverse();
  bool moved = false;
  size_t vertex = 0;
  for (Bone& bone : f_bones) {
    // A joint that has been destroyed leaves its vertices in their last pose.
    const Matrix4 pose = bone.object ? toRoot * bone.object->localToWorld() : bone.pose;
    if (pose == bone.pose) {
      // The skipped run must still be passed over, or the next bone would write to the wrong
      // vertices. With ends at 100 and 250, an unmoved first bone makes the second start at 100.
      vertex = bone.end;
      continue;
    }
    bone.pose = pose;
    moved = true;
    for (; vertex < bone.end; ++vertex) {
      // Computed from the rest vertices rather than the previous result, so rounding errors do not
      // build up over frames.
      f_mesh->vertices[vertex] = pose.MultiplyPoint(f_vertices[vertex]);
      f_mesh->normals[vertex] = pose.MultiplyVector(f_normals[vertex]).Normalized();
    }
  }
  // While no joint has moved, the costly update of the bounds and the mesh is skipped.
  if (!moved) return;
  f_mesh->RecalculateBounds();
  f_mesh->Apply();
}

}  // namespace Orvane

/*
 * Draws the active objects of a scene once for each camera. A gathering pass walks the object tree
 * and sorts components into cameras, lights, projectors, renderers and canvas layouts. Each camera
 * then runs its hooks, draws shadows, background and solid meshes, then the sorted rest as quads
 * or single meshes, and lastly its image effects. The gathered lists serve all cameras of a pass,
 * while view, solids and entries are rebuilt for each one. Gathering must come first, and
 * reporting visibility last, since that reads what the drawing has marked.
 */
#include "engine/SceneDrawing.h"

#include "engine/Camera.h"
#include "engine/Font.h"
#include "engine/Particles.h"
#include "engine/Solids.h"
#include "engine/TextLayout.h"
#include "engine/Trigonometry.h"
#include "engine/World.h"

namespace engine {

namespace {

/// Surfaces up to this queue hide each other by depth alone.
constexpr int LAST_SOLID_QUEUE = 2500;
// Stands in for the queue of renderers without a usable material, and is the queue of all canvas
// layouts. It lies above LAST_SOLID_QUEUE, so it counts as see-through.
constexpr int CLEAR_QUEUE = 3000;

const PropertyId SHADOW_TEXTURE("_ShadowTex");

// Used for mesh slots that have no usable material. It is built on the first call, so the shader
// is looked up then and not at program start.
const Material& DefaultMaterial() {
  static const Material material(Shader::Find("Custom/Standard/Standard"));
  return material;
}

/// What particles without a picture look like.
Texture2D* SoftDot() {
  static const std::shared_ptr<Texture2D> dot = [] {
    constexpr int SIDE = 32;
    auto texture = std::make_shared<Texture2D>(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y)
      for (int x = 0; x < SIDE; ++x) {
        // Pixel centres are mapped to -1..1 on both axes: x = 0 gives 0.5 / 32 * 2 - 1 = -0.969.
        // Corners lie farther than 1 from the middle, so `inside` is clamped to 0 there.
        const float away = Vector2{(x + 0.5f) / SIDE * 2 - 1, (y + 0.5f) / SIDE * 2 - 1}.Length(),
                    inside = std::max(1 - away, 0.0f);
        // The colour stays white and just alpha falls off, so the colour of the quad tints the
        // dot. The curve is flat at both ends: inside = 0.5 gives 0.25 * 2 = 0.5, with no visible
        // rim or peak.
        texture->SetPixel(x, y, {1, 1, 1, inside * inside * (3 - 2 * inside)});
      }
    return texture;
  }();
  return dot.get();
}

/// Lights add up as light does; colours are what the eye sees.
Color ToLight(const Color& color, float intensity) {
  // Squaring approximates the step from screen colour to amount of light: 0.5 becomes 0.25.
  // Intensity is applied after squaring, so doubling it doubles the light.
  return {color.r * color.r * intensity, color.g * color.g * intensity, color.b * color.b * intensity, 1};
}

/// One broken hook must not take the whole picture with it.
template <class F>
void Call(Component& component, F hook) {
  // Catches what derives from std::exception; anything else thrown by a hook still leaves through
  // here.
  try {
    hook();
  } catch (const std::exception& error) {
    World::Current().ReportHookError(component.classInfo().name, error.what());
  }
}

/// The picture of the running world, and a second one for cameras that draw on demand.
struct SceneDrawers {
  // Two drawers, because a hook may ask for a picture while the frame is being drawn. With one,
  // that request would overwrite the lists the frame is still walking through.
  SceneDrawer frame, demand;
  bool seen = true;
  /// What has passed since the last frame that was drawn.
  float seconds = 0;
};

}  // namespace

void DrawScene(Scene& scene) {
  auto& [drawer, demand, seen, seconds] = World::Current().State<SceneDrawers>();
  // Summed up even while nothing is drawn, so fades don't lag behind: ten unseen frames of 0.016 s
  // reach the next drawn one as part of a single step.
  seconds += World::Current().clock().unscaledDeltaTime();
  if (!seen) return;
  Drawing& drawing = Drawing::Current();
  const Scene::Walk walk(scene);
  // Must precede DrawFrame, whose first argument is worked out from the gathered cameras. The
  // exchange hands over the time and starts the next sum at 0.
  drawer.Gather(scene, true, std::exchange(seconds, 0.0f));
  drawing.DrawFrame(drawer.repeats(), [&] {
    drawing.Clear(ClearColor | ClearDepth, Color::Black());
    drawer.DrawAll();
  });
  // After the drawing, because renderers are marked while each camera collects what it sees.
  drawer.TellVisible();
}

void SetSceneSeen(bool seen) { World::Current().State<SceneDrawers>().seen = seen; }

// Draws this camera at once, even if it isn't among the gathered ones. Gathering with `onFrame`
// false leaves fades and visibility marks untouched, so extra pictures don't speed up fades or
// cause visibility calls.
void Camera::Render() {
  SceneDrawer& drawer = World::Current().State<SceneDrawers>().demand;
  // A hook that draws its own camera again would never end.
  if (drawer.busy()) return;
  const Scene::Walk walk(scene());
  drawer.Gather(scene(), false);
  drawer.Draw(*this);
}

// The first entry that the class is or derives from decides, so a derived class placed after its
// base in the table would not be reached. Classes that match nothing give Kind::None and are
// skipped by Visit.
SceneDrawer::Kind SceneDrawer::Classify(const ClassInfo& info) {
  const std::pair<const ClassInfo*, Kind> kinds[] = {
      {&Camera::Class(), Kind::Camera},           {&Light::Class(), Kind::Light},
      {&Projector::Class(), Kind::Projector},     {&MeshRenderer::Class(), Kind::Mesh},
      {&ImageRenderer::Class(), Kind::Image},     {&LineRenderer::Class(), Kind::Line},
      {&TrailRenderer::Class(), Kind::Trail},     {&ParticleRenderer::Class(), Kind::Particles},
      {&Canvas::Class(), Kind::Canvas},           {&Mask::Class(), Kind::Mask},
      {&ImageGraphic::Class(), Kind::Picture},    {&RawImageGraphic::Class(), Kind::RawPicture},
      {&TextGraphic::Class(), Kind::Text},        {&TextMesh::Class(), Kind::TextMesh}};
  for (const auto& [base, kind] : kinds)
    if (info.IsA(*base)) return kind;
  return Kind::None;
}

// A small cache in front of Classify, indexed by the address of the class info. Two classes may
// share a place; the stored pointer is compared, so a clash costs a new lookup and doesn't give a
// wrong kind.
SceneDrawer::Kind SceneDrawer::KindOf(const ClassInfo& info) {
  KnownKind& known = f_kinds[reinterpret_cast<uintptr_t>(&info) / alignof(ClassInfo) * 31 % f_kinds.size()];
  if (known.info != &info) known = {&info, Classify(info)};
  return known.kind;
}

// Fills the lists from the whole tree. They hold plain pointers, and hooks that run later may
// destroy what these point to, which is why the drawing steps ask `alive()` again.
void SceneDrawer::Gather(Scene& scene, bool onFrame, float seconds) {
  f_onFrame = onFrame;
  f_seconds = seconds;
  f_cameras.clear(), f_lights.clear(), f_projectors.clear(), f_visible.clear();
  // Just the count is reset. The layouts beyond it stay in the vector, so their `shown` lists keep
  // their memory for the next pass; whoever walks the layouts must stop at the count.
  f_layoutCount = 0;
  // The light sets kept for each layer belong to the old list of lights.
  f_litLayers = 0;
  for (SceneObject* root : scene.roots()) Visit(*root, -1, 0);
}

// Goes depth first, parents before children, which sets the painting order within a layout.
// `layout` is an index into the layouts, or -1 outside any canvas. Both it and `maskDepth` are
// passed by value, so a change reaches this object and what lies below it, but not its siblings.
void SceneDrawer::Visit(SceneObject& object, int layout, int maskDepth) {
  if (!object.activeSelf()) return;
  Graphic* graphic = nullptr;
  Kind graphicKind = Kind::None;
  Mask* mask = nullptr;
  for (Component* component : object.components()) {
    const Kind kind = KindOf(component->classInfo());
    if (kind == Kind::None) continue;
    if (kind == Kind::Canvas) {
      auto* canvas = static_cast<Canvas*>(component);
      if (!canvas->enabled()) {
        // Graphics under a disabled canvas are dropped. An enabled canvas further down finds -1
        // and opens a layout of its own.
        layout = -1;
      } else if (layout < 0 || canvas->overrideSorting) {
        // The new layout is painted as an entry of its own, so masks around it don't count and the
        // depth starts again at 0. An index is kept and not a pointer, since `emplace_back` may
        // move the layouts.
        layout = static_cast<int>(f_layoutCount++), maskDepth = 0;
        if (f_layouts.size() < f_layoutCount) f_layouts.emplace_back();
        f_layouts[layout].canvas = canvas;
        f_layouts[layout].shown.clear();
      }
      continue;
    }
    // Comes after the canvas case, because a disabled canvas still has an effect, while other
    // disabled components have none.
    if (!component->enabled()) continue;
    switch (kind) {
      case Kind::Camera: {
        auto* camera = static_cast<Camera*>(component);
        // upper_bound places a camera behind those of equal depth, so ties keep scene order: with
        // depths 0 and 1 present, another 0 goes between them.
        f_cameras.insert(std::ranges::upper_bound(f_cameras, camera->depth, {}, &Camera::depth), camera);
        break;
      }
      case Kind::Light: f_lights.push_back(static_cast<Light*>(component)); break;
      case Kind::Projector: f_projectors.push_back(static_cast<Projector*>(component)); break;
      case Kind::Mask: mask = static_cast<Mask*>(component); break;
      case Kind::Picture: case Kind::RawPicture: case Kind::Text: case Kind::TextMesh:
        // If an object has several graphics, the last enabled one is shown.
        graphic = static_cast<Graphic*>(component), graphicKind = kind;
        // Fades move on even for graphics outside any canvas. The drawer for single cameras leaves
        // them alone, or they would advance twice in a frame.
        if (f_onFrame) graphic->AdvanceFade(f_seconds);
        break;
      default:
        // Meshes, images, lines, trails and particles are the kinds left here, and these are drawn
        // as renderers.
        f_visible.push_back({static_cast<Renderer*>(component), kind});
    }
  }
  // A mask needs a graphic for its shape and a layout to be painted in. Depth is stored in 8 bits,
  // so at 255 the graphic is drawn plainly and its children stay at the same depth.
  const bool masks = mask != nullptr && graphic != nullptr && layout >= 0 && maskDepth < 255;
  const auto show = [&](Shown::Step step, bool hidden) {
    f_layouts[layout].shown.push_back({graphic, graphicKind, step, static_cast<uint8_t>(maskDepth), hidden});
  };
  if (graphic != nullptr && layout >= 0)
    show(masks ? Shown::Step::EnterMask : Shown::Step::Draw, masks && !mask->showMaskGraphic);
  // `masks` adds 1 to the depth for the children when this object is a mask.
  for (SceneObject* child : object.children()) Visit(*child, layout, maskDepth + masks);
  // The same graphic is shown a second time to take its shape away again, at the depth it was
  // entered with. A mask M with a child A gives: enter M at 0, draw A at 1, leave M at 0. Without
  // the last step, siblings that follow would be cut by M too.
  if (masks) show(Shown::Step::LeaveMask, true);
}

// Checked right before each camera is drawn, since hooks of an earlier camera may have destroyed
// or switched off a later one.
void SceneDrawer::DrawAll() {
  for (size_t i = 0; i < f_cameras.size(); ++i)
    if (f_cameras[i]->alive() && f_cameras[i]->isActiveAndEnabled()) Draw(*f_cameras[i]);
}

// True if each enabled hook on the gathered cameras says that it repeats; one that doesn't is
// enough for false. Without cameras or hooks it is true.
bool SceneDrawer::repeats() const {
  return std::ranges::all_of(f_cameras, [](const Camera* camera) {
    return std::ranges::all_of(camera->sceneObject()->components(), [](const Component* component) {
      return !component->enabled() || !component->IsA(CameraHook::Class()) ||
             static_cast<const CameraHook*>(component)->repeats();
    });
  });
}

// One camera from start to end. LookFrom sets up the view that all later steps read; DrawShadows
// adds the shadow data to it, so SetView has to wait for that. The solids must stay in their list
// until RunEffects, which may draw them again for distances.
void SceneDrawer::Draw(Camera& camera) {
  f_busy = true;
  f_hooks.clear();
  for (Component* component : camera.sceneObject()->components())
    if (component->enabled() && component->IsA(CameraHook::Class())) f_hooks.push_back(static_cast<CameraHook*>(component));
  // Hooks run before the view is read, so a camera moved by one of them is drawn from its new
  // place.
  for (CameraHook* hook : f_hooks) Call(*hook, [&] { hook->HandlePreCull(); });

  LookFrom(camera);
  f_solid.clear(), f_meshes.clear(), f_entries.clear();
  f_looks.Clear();
  DrawShadows(camera);
  Drawing& drawing = Drawing::Current();
  drawing.SetTarget(Usable(camera.targetTexture));
  drawing.SetView(f_view);
  DrawBackground(camera);
  AddAllSeenBy(camera);
  DrawSolid();
  DrawEntries();
  drawing.SetTarget(nullptr);
  RunEffects(camera);
  f_busy = false;
}

void SceneDrawer::LookFrom(const Camera& camera) {
  const SceneObject& eye = *camera.sceneObject();
  const Rect pixels = camera.pixelRect();
  f_view.view = camera.worldToCamera();
  f_view.projection = camera.projectionMatrix();
  f_view.eye = eye.position();
  f_view.x = static_cast<int>(pixels.x), f_view.y = static_cast<int>(pixels.y);
  f_view.width = static_cast<int>(pixels.width), f_view.height = static_cast<int>(pixels.height);
  f_view.ambient = ToLight(SceneLook::Current().ambientLight, 1);
  f_view.time = static_cast<float>(World::Current().clock().time());
  f_viewProjection = f_view.projection * f_view.view;
  f_forward = eye.forward(), f_right = eye.right(), f_up = eye.up();
  const auto row = [&](int r) {
    const Matrix4& m = f_viewProjection;
    return Vector4{m.at(r, 0), m.at(r, 1), m.at(r, 2), m.at(r, 3)};
  };
  // A point is inside the view when -w <= x, y, z <= w after projection. Each bound gives one
  // plane as a sum or difference of matrix rows: i = 0 is w + x >= 0, i = 1 is w - x >= 0, then y
  // and z. The planes aren't normalized, so their values can be compared with each other but
  // aren't distances.
  const Vector4 w = row(3);
  for (int i = 0; i < 6; ++i) {
    const Vector4 r = row(i / 2);
    const float sign = i % 2 == 0 ? 1 : -1;
    f_planes[i] = {w.x + r.x * sign, w.y + r.y * sign, w.z + r.z * sign, w.w + r.w * sign};
  }
}

void SceneDrawer::DrawBackground(const Camera& camera) {
  Color color = camera.backgroundColor;
  // The common picture is never see-through.
  if (Usable(camera.targetTexture) == nullptr) color.a = 1;
  // Indexed by the clear flag; `& 3` keeps the index within the four entries. With the last one
  // nothing is cleared, and the camera draws over what is there, depth included.
  constexpr uint32_t PARTS[] = {ClearColor | ClearDepth, ClearColor | ClearDepth, ClearDepth, 0};
  Drawing::Current().Clear(PARTS[static_cast<size_t>(camera.clearFlag) & 3], color);
  const Material* sky = camera.clearFlag == ClearFlag::Skybox ? Usable(SceneLook::Current().skybox) : nullptr;
  if (sky == nullptr) return;
  // The sphere is centred on the eye, so moving the camera brings no part of the sky nearer. Its
  // size follows the far plane: with one at 100 it is scaled by 90. The empty light set leaves it
  // unlit.
  const float size = camera.farClipPlane * 0.9f;
  const Matrix4 around = Matrix4::Trs(f_view.eye, Quaternion(), {size, size, size});
  Drawing::Current().DrawMesh(*Mesh::Get(Mesh::Primitive::Sphere), 0, *sky, {&around, 1}, LightSet());
}

void SceneDrawer::AddAllSeenBy(const Camera& camera) {
  // `& 31` keeps the shift within the mask: layer 35 tests bit 3.
  const auto sees = [&](const SceneObject& object) { return camera.cullingMask >> (object.layer & 31) & 1; };
  for (size_t i = 0; i < f_visible.size(); ++i) {
    const auto [renderer, kind] = f_visible[i];
    if (!renderer->alive() || !sees(*renderer->sceneObject())) continue;
    // Meshes are tested against the view in AddMeshes. The other renderers count as visible as
    // soon as their layer is seen, wherever they are.
    if (kind == Kind::Mesh) {
      AddMeshes(static_cast<MeshRenderer&>(*renderer), DefaultMaterial());
      continue;
    }
    const Material* material = Usable(renderer->sharedMaterial());
    AddEntry(renderer->sortingOrder, material != nullptr ? material->renderQueue : CLEAR_QUEUE,
             renderer->sceneObject()->position(), kind, i);
    MarkVisible(*renderer);
  }
  for (size_t i = 0; i < f_projectors.size(); ++i) {
    const Projector& projector = *f_projectors[i];
    // Projectors without a usable material are left out here; PaintShadow relies on that and uses
    // the material unchecked.
    const Material* material = projector.alive() ? Usable(projector.material) : nullptr;
    if (material != nullptr && sees(*projector.sceneObject()))
      AddEntry(0, material->renderQueue, projector.sceneObject()->position(), Kind::Projector, i);
  }
  // Up to the count and not the size of the vector, which may hold layouts of an earlier pass.
  for (size_t i = 0; i < f_layoutCount; ++i) {
    const Canvas& canvas = *f_layouts[i].canvas;
    if (canvas.alive() && !f_layouts[i].shown.empty() && sees(*canvas.sceneObject()))
      AddEntry(canvas.sorting()->sortingOrder, CLEAR_QUEUE, canvas.sceneObject()->position(), Kind::Canvas, i);
  }
}

void SceneDrawer::DrawSolid() {
  // Equal surfaces side by side are drawn in one go.
  std::ranges::sort(f_solid, [](const MeshDraw& a, const MeshDraw& b) {
    // The queue comes first, as it sets the order of drawing. The pointers have no meaning as an
    // order; comparing them just puts equal draws next to each other, which Run needs to join
    // them.
    return std::tuple(a.material->renderQueue, a.material, a.mesh, a.slot, a.layer, a.mirrored) <
           std::tuple(b.material->renderQueue, b.material, b.mesh, b.slot, b.layer, b.mirrored);
  });
  if (Drawing::Current().sparing) DrawCovering();
  Run(f_solid);
}

/// A processor that draws works long on each pixel of a surface. So it first finds out, without any light, which one is seen.
void SceneDrawer::DrawCovering() {
  static const Material plain(Shader::Parse("Covering", "code\nvec4 Pixel() { return vec4(0.0); }", "Covering"));
  // The pixel is constant, so material and layer make no difference here. All draws get the same
  // ones, and surfaces that differ just in these can be joined.
  f_covering.clear();
  for (const MeshDraw& draw : f_solid)
    if (draw.material->Covers()) f_covering.push_back({draw.mesh, &plain, draw.slot, 0, draw.mirrored, draw.matrix});
  std::ranges::sort(f_covering, [](const MeshDraw& a, const MeshDraw& b) {
    return std::tie(a.mesh, a.slot, a.mirrored) < std::tie(b.mesh, b.slot, b.mirrored);
  });
  Run(f_covering);
}

// Works in two passes: first all entries are painted into one list of corners, then that list is
// handed over once and the steps are played in sorted order. A step is either one mesh or one
// batch of quads.
void SceneDrawer::DrawEntries() {
  std::sort(f_entries.begin(), f_entries.end());
  Drawing& drawing = Drawing::Current();
  f_painter.Clear();
  // A processor that draws looks into all textures of a batch for each pixel.
  f_painter.mostTextures = drawing.sparing ? 1 : QuadBatch::SLOTS;
  f_steps.clear();
  for (const Entry& entry : f_entries) {
    if (entry.kind == Kind::Mesh) {
      // Quads after the mesh must not join a batch from before it, or they would be drawn too
      // early.
      f_painter.EndBatch();
      f_steps.push_back({true, entry.index});
      continue;
    }
    // Painting an entry may open several batches or none. If its quads go into the batch that is
    // already open, the earlier step draws them, which is right because no mesh lies between.
    const size_t batches = f_painter.batches.size();
    Paint(entry);
    for (size_t i = batches; i < f_painter.batches.size(); ++i) f_steps.push_back({false, static_cast<uint32_t>(i)});
  }
  drawing.SetQuads(f_painter.corners);
  for (const Step& step : f_steps) {
    if (step.mesh) Run({&f_meshes[step.index], 1});
    else drawing.DrawQuads(f_painter.batches[step.index]);
  }
}

// Draws the shadow picture for this camera from the first directional light that throws shadows.
// Orthographic cameras and scenes without such a light leave `f_view.shadows` null.
void SceneDrawer::DrawShadows(const Camera& camera) {
  constexpr int SIDE = 2048;
  constexpr float DEPTH = 120;
  const auto throws = [](const Light* l) {
    return l->alive() && l->type == LightType::Directional && l->shadows != LightShadows::None && l->shadowStrength > 0;
  };
  const auto found = std::ranges::find_if(f_lights, throws);
  const Light* sun = found != f_lights.end() && !camera.orthographic ? *found : nullptr;
  // The sets in LightsOf remember which light throws the shadow. If that changes between cameras,
  // for example from a perspective to an orthographic one, they must be built again.
  if (std::exchange(f_shadowLight, sun) != sun) f_litLayers = 0;
  f_view.shadows = nullptr;
  if (sun == nullptr) return;

  // Around the place on the ground that the camera looks at. The reach grows in steps and the middle moves by whole
  // pixels, so that edges stand still while the camera moves.
  const float distance = std::clamp(f_forward.y < -0.05f ? f_view.eye.y / -f_forward.y : 12.0f, 4.0f, 60.0f);
  // m[5] is 1 / tan of half the field of view. For 60 degrees, distance 20 and a 16:9 picture this
  // is 20 * 1.9 / 1.732 * 1.78 = 39.
  const float wanted = distance * 1.9f / f_view.projection.m[5] * std::max(1.0f, camera.aspect());
  // Rounded up to the next quarter power of two: log2(39) = 5.29 becomes 5.5, so the reach is 45.3
  // and one pixel is 90.5 / 2048 = 0.044 units.
  const float reach = std::exp2(std::ceil(std::log2(wanted) * 4) / 4), pixel = reach * 2 / SIDE;
  const Quaternion turn = sun->sceneObject()->rotation();
  // In the axes of the light, x and y run along the rows and columns of the shadow picture, so
  // that is where rounding to whole pixels works. z is left as it is, as it moves nothing
  // sideways.
  Vector3 middle = turn.Inverse() * (f_view.eye + f_forward * distance);
  middle.x = std::floor(middle.x / pixel) * pixel, middle.y = std::floor(middle.y / pixel) * pixel;

  View view{.width = SIDE, .height = SIDE};
  view.view = Matrix4::Trs(turn * middle, turn, Vector3::One()).Inverse();
  view.projection = Matrix4::Orthographic(-reach, reach, -reach, reach, -DEPTH, DEPTH);
  // Moves -1..1 to 0..1, the range in which a texture is read.
  const Matrix4 half = Matrix4::Trs({0.5f, 0.5f, 0.5f}, Quaternion(), {0.5f, 0.5f, 0.5f});
  const Matrix4 seen = view.projection * view.view;
  f_view.worldToShadows = half * seen;
  f_view.shadowStrength = sun->shadowStrength;
  f_view.shadowBias = pixel * 1.5f + sun->shadowBias * 0.2f;

  static const Material material(
      Shader::Parse("Shadow caster", "cull off\ncode\nvec4 Pixel() { return vec4(1.0); }", "Shadow caster"));
  // Goes through all gathered renderers and not those in view, since something outside the picture
  // can throw its shadow into it.
  for (const auto& [renderer, kind] : f_visible) {
    if (kind != Kind::Mesh || !renderer->alive() || !renderer->castShadows) continue;
    const SceneObject& object = *renderer->sceneObject();
    Mesh* mesh = Usable(static_cast<MeshRenderer*>(renderer)->mesh);
    const Material* own = Usable(renderer->sharedMaterial());
    const uint32_t layer = 1u << (object.layer & 31);
    if (mesh == nullptr || !(layer & sun->cullingMask & camera.cullingMask) || (own != nullptr && own->renderQueue >= 2450))
      continue;
    // The bounds are taken into the picture of the light, which spans -1..1. A box with its centre
    // at 1.5 and extent 0.4 is skipped, since 1.5 > 1.4. Depth isn't tested here.
    const Bounds bounds = mesh->bounds.Transformed(seen * object.localToWorld());
    if (std::abs(bounds.center.x) > 1 + bounds.extents.x || std::abs(bounds.center.y) > 1 + bounds.extents.y) continue;
    // The detail is chosen by the pixels of the shadow picture, not by the size of the mesh on
    // screen.
    mesh = &FormOf(*mesh, object.localToWorld(), 1 / pixel);
    for (uint32_t slot = 0; slot < mesh->materialCount(); ++slot)
      f_solid.push_back({mesh, &material, slot, 0, false, object.localToWorld()});
  }
  // `f_solid` is borrowed for the casters. They share one material, so sorting by mesh and slot is
  // enough to join them. The list must be empty again before the camera adds its own meshes.
  std::ranges::sort(f_solid,
            [](const MeshDraw& a, const MeshDraw& b) { return std::tie(a.mesh, a.slot) < std::tie(b.mesh, b.slot); });
  // Made on first use and then kept. Each camera draws over it, so its content holds just for the
  // camera being drawn.
  if (f_shadows == nullptr) f_shadows = std::make_shared<RenderTexture>(SIDE, SIDE, 24, RenderTextureFormat::Depth);
  Drawing& drawing = Drawing::Current();
  drawing.SetTarget(f_shadows.get());
  drawing.SetView(view);
  drawing.Clear(ClearDepth, Color());
  Run(f_solid);
  f_solid.clear();
  f_view.shadows = f_shadows.get();
}

// Draws the solids again with a material that writes how far each point lies along the view, as a
// share of the far plane: 25 units ahead with a far plane at 100 gives 0.25. See-through things
// are not in it.
void SceneDrawer::DrawDistances(Camera& camera) {
  static Material material(Shader::Parse(
      "Distance", "property _Way vector 0 0 1 0\ncull off\ncode\nvec4 Pixel() { return vec4(dot(position - eye, _Way.xyz) * _Way.w); }",
      "Distance"));
  static const PropertyId WAY("_Way");
  Drawing& drawing = Drawing::Current();
  const RenderTexture& picture = Usable(camera.targetTexture) != nullptr ? *camera.targetTexture : *drawing.screen();
  if (Usable(camera.distances) == nullptr)
    camera.distances = std::make_shared<RenderTexture>(1, 1, 24, RenderTextureFormat::ARGBHalf);
  // Follows the size of the picture, which may have changed since the last time.
  camera.distances->SetSize(picture.width(), picture.height());
  material.SetVector(WAY, {f_forward.x, f_forward.y, f_forward.z, 1 / camera.farClipPlane});
  drawing.SetTarget(camera.distances.get());
  drawing.SetView(f_view);
  drawing.Clear(ClearColor | ClearDepth, Color());
  // Overwrites the materials in the list, so this has to come after the solids have been drawn
  // with their own.
  for (MeshDraw& draw : f_solid) draw.material = &material;
  Run(f_solid);
  drawing.SetTarget(nullptr);
}

// Runs the image effects in the order of the components, each on the result of the one before. The
// distances are drawn once beforehand, and just if some effect asks for them.
void SceneDrawer::RunEffects(Camera& camera) {
  Drawing& drawing = Drawing::Current();
  if (std::ranges::any_of(f_hooks, [](const CameraHook* hook) {
        return hook->alive() && hook->enabled() && hook->IsA(ImageEffect::Class()) &&
               static_cast<const ImageEffect*>(hook)->NeedsDistances();
      }))
    DrawDistances(camera);
  for (CameraHook* hook : f_hooks) {
    if (!hook->alive() || !hook->enabled() || !hook->IsA(ImageEffect::Class())) continue;
    if (!static_cast<ImageEffect*>(hook)->ChangesPicture()) continue;
    RenderTexture& picture = Usable(camera.targetTexture) != nullptr ? *camera.targetTexture : *drawing.screen();
    // The effect reads from this copy while it draws into the picture, as a texture can't be
    // reliably read and drawn to at once. A null target stands for the screen.
    const auto source = RenderTexture::GetTemporary(picture.width(), picture.height(), 0, picture.format, picture.readWrite);
    drawing.Copy(&picture, source.get());
    Call(*hook, [&] {
      static_cast<ImageEffect*>(hook)->HandleImage(source,
                                                   Usable(camera.targetTexture) != nullptr ? camera.targetTexture : nullptr);
    });
    // Reached even if the effect has thrown a std::exception, because Call catches it.
    RenderTexture::ReleaseTemporary(source);
  }
}

void SceneDrawer::AddEntry(int32_t order, int32_t queue, const Vector3& place, Kind kind, size_t index) {
  // In steps, so that what stands in one plane keeps its order in the scene.
  const float distance = Vector3::Dot(place - f_view.eye, f_forward) * 64;
  // Negated, so that farther things get the smaller number: 3 units ahead is -192, 2 units is
  // -128. Distances beyond 1e9, and those that are not a number, become 0, since converting them
  // to 32 bits wouldn't be defined. The running number records the order of adding.
  f_entries.push_back({order, queue, distance > -1e9f && distance < 1e9f ? -static_cast<int32_t>(std::lround(distance)) : 0,
                       static_cast<uint32_t>(f_entries.size()), kind, static_cast<uint32_t>(index)});
}

// One renderer can add to both lists, as each material slot is sorted by its own queue. A mesh
// outside the view is neither added nor marked visible.
void SceneDrawer::AddMeshes(MeshRenderer& renderer, const Material& fallback) {
  Mesh* mesh = Usable(renderer.mesh);
  if (mesh == nullptr) return;
  const Matrix4& matrix = renderer.sceneObject()->localToWorld();
  const Bounds bounds = mesh->bounds.Transformed(matrix);
  if (!Sees(bounds)) return;
  MarkVisible(renderer);
  const auto& materials = renderer.sharedMaterials();
  for (uint32_t slot = 0; slot < mesh->materialCount(); ++slot) {
    const Material* material = slot < materials.size() ? Usable(materials[slot]) : nullptr;
    if (material == nullptr) material = &fallback;
    const MeshDraw draw{mesh, &f_looks.FirstLike(*material), slot, renderer.sceneObject()->layer, IsMirrored(matrix), matrix};
    if (material->renderQueue <= LAST_SOLID_QUEUE) {
      f_solid.push_back(draw);
      // Solids take the form that suits their size on screen; see-through meshes below keep the
      // full one.
      f_solid.back().mesh = &FormOf(*mesh, matrix, PixelsPerUnit(bounds));
      continue;
    }
    // The index is the place that the next line fills, so the two calls must stay in this order.
    AddEntry(renderer.sortingOrder, material->renderQueue, renderer.sceneObject()->position(), Kind::Mesh, f_meshes.size());
    f_meshes.push_back(draw);
  }
}

/// Where the nearest of it may be; 0 for surroundings, in which the camera stands.
float SceneDrawer::PixelsPerUnit(const Bounds& bounds) const {
  // Pixels that one unit covers at distance 1: with m[5] = 1.732 and a height of 1080 it is 935.
  const float pixels = std::abs(f_view.projection.m[5]) * static_cast<float>(f_view.height) * 0.5f;
  // An orthographic projection has 0 here, and size then doesn't depend on distance.
  if (f_view.projection.m[11] == 0) return pixels;
  // Half the depth of the box along the view, so `distance` is that of its nearest side.
  const float reach = std::abs(f_forward.x) * bounds.extents.x + std::abs(f_forward.y) * bounds.extents.y +
                      std::abs(f_forward.z) * bounds.extents.z;
  const float distance = Vector3::Dot(bounds.center - f_view.eye, f_forward) - reach;
  // With the centre 10 ahead and a reach of 2, the nearest side is at 8, giving 935 / 8 = 117.
  // With the centre at 3 it is at 1, less than the reach, and the result is 0, for which FormOf
  // returns the full mesh.
  return distance > reach ? pixels / distance : 0;
}

Mesh& SceneDrawer::FormOf(Mesh& mesh, const Matrix4& matrix, float pixelsPerUnit) {
  if (mesh.solids == nullptr || pixelsPerUnit <= 0) return mesh;
  const auto length = [&](int column) {
    return Vector3{matrix.at(0, column), matrix.at(1, column), matrix.at(2, column)}.Length();
  };
  // The axis stretched most decides, so that no direction gets too little detail: scales of 1, 2
  // and 1 at 50 pixels per unit ask for 100.
  return mesh.solids->Seen(std::max({length(0), length(1), length(2)}) * pixelsPerUnit);
}

// A box is out of view if it lies wholly behind one plane. `reach` is how far the box extends
// towards that plane. Some boxes near a corner of the view pass although they can't be seen, which
// costs a draw but loses nothing. Both sides scale with the plane, so it needn't be normalized.
bool SceneDrawer::Sees(const Bounds& bounds) const {
  const Vector3 &c = bounds.center, &e = bounds.extents;
  return std::ranges::none_of(f_planes, [&](const Vector4& p) {
    const float reach = std::abs(p.x) * e.x + std::abs(p.y) * e.y + std::abs(p.z) * e.z;
    return p.x * c.x + p.y * c.y + p.z * c.z + p.w < -reach;
  });
}

// Draws neighbours that join in one call with many matrices. It looks no further than the next
// draw, so the caller has to sort. A draw must join itself, or `end` would stay at `first` and the
// loop would not advance.
void SceneDrawer::Run(std::span<const MeshDraw> meshes) {
  for (size_t first = 0, end; first < meshes.size(); first = end) {
    f_matrices.clear();
    for (end = first; end < meshes.size() && meshes[end].Joins(meshes[first]); ++end) f_matrices.push_back(meshes[end].matrix);
    const MeshDraw& draw = meshes[first];
    Drawing::Current().DrawMesh(*draw.mesh, draw.slot, *draw.material, f_matrices, LightsOf(draw.layer));
  }
}

namespace {

/// From the world to the picture that a light throws: once within its cone, or of its size from far away.
Matrix4 ToPicture(const Light& light, float halfCone) {
  const bool spot = light.type == LightType::Spot;
  // Scales so that the edge of the light falls on the edge of the picture. For a cone with a half
  // angle of 45 degrees the share is 0.5: a point 3 to the side and 3 ahead gives 0.5 * 3 + 0.5 *
  // 3 = 3, divided by the distance 3 this is 1. Other lights spread the picture over `cookieSize`
  // units.
  const float share = spot ? 0.5f / trigonometry::Tan(halfCone) : 1 / std::max(light.cookieSize, 0.001f);
  Matrix4 picture;
  picture.m[0] = picture.m[5] = share;
  // The middle of the picture; within a cone it grows with the distance.
  const size_t column = spot ? 8 : 12;
  picture.m[column] = picture.m[column + 1] = 0.5f;
  // Makes w the distance ahead of the light, so the division by w narrows the picture to a cone.
  if (spot) picture.m[11] = 1, picture.m[15] = 0;
  const SceneObject& object = *light.sceneObject();
  return picture * Matrix4::Trs(object.position(), object.rotation(), Vector3::One()).Inverse();
}

}  // namespace

// Builds the set for a layer on first request and returns the kept one until `f_litLayers` is
// cleared. That must happen whenever the lights or the shadow light change.
const LightSet& SceneDrawer::LightsOf(int32_t layer) {
  LightSet& set = f_lightSets[layer & 31];
  if (f_litLayers >> (layer & 31) & 1) return set;
  f_litLayers |= 1u << (layer & 31);
  set.count = 0, set.shadowing = set.throwing = -1;
  set.picture = nullptr;
  // Those that shine everywhere come first when there are too many.
  for (const bool everywhere : {true, false})
    for (const Light* light : f_lights) {
      if ((light->type == LightType::Directional) != everywhere || !light->alive() || !(light->cullingMask >> (layer & 31) & 1) ||
          set.count == LightSet::MOST)
        continue;
      // The count before it is raised is the index that this light gets.
      if (light == f_shadowLight) set.shadowing = set.count;
      SurfaceLight& surface = set.lights[set.count++];
      // Other lights have a range of at least 0.001, so 0 belongs to directional lights alone.
      surface = {.position = light->sceneObject()->position(), .range = everywhere ? 0 : std::max(light->range, 0.001f),
                 .direction = light->sceneObject()->forward(), .color = ToLight(light->color, light->intensity)};
      // Half the angle in radians; the clamp keeps the tangent in ToPicture finite. For 60 degrees
      // the outer cone is cos 30 = 0.866 and the inner one, at 70 percent, cos 21 = 0.934. The
      // inner value is the larger one, as cosines fall with the angle.
      const float half = std::clamp(light->spotAngle, 1.0f, 179.0f) * 0.5f * 0.017453292f;
      if (light->type == LightType::Spot) {
        surface.innerCone = trigonometry::Cos(half * 0.7f), surface.outerCone = trigonometry::Cos(half);
      }
      // One picture for each layer; a lamp that shines to all sides has none.
      if (set.picture != nullptr || !(everywhere || light->type == LightType::Spot)) continue;
      // A light without a usable picture leaves this null, so a later one may still supply it.
      set.picture = Usable(light->cookie);
      if (set.picture != nullptr) set.throwing = set.count - 1, set.worldToPicture = ToPicture(*light, half);
    }
  return set;
}

// Notes a renderer once per frame, however many cameras see it: the second call finds the current
// frame number already stored.
void SceneDrawer::MarkVisible(Renderer& renderer) {
  if (!f_onFrame || std::exchange(renderer.f_drawnFrame, f_frame) == f_frame) return;
  f_seen.emplace_back(&renderer);
}

// Compares this frame with the last drawn one and tells components just about changes. Those noted
// now become visible; those noted last time but without the current frame number become hidden.
void SceneDrawer::TellVisible() {
  const auto tell = [](Renderer& renderer, bool visible) {
    if (std::exchange(renderer.f_visible, visible) == visible) return;
    const SceneObject& object = *renderer.sceneObject();
    // By index with the size read anew each time, since a hook may add or remove components.
    for (size_t i = 0; i < object.components().size(); ++i) {
      Component& component = *object.components()[i];
      Call(component, [&] { component.HandleVisible(visible); });
    }
  };
  for (size_t i = 0; i < f_seen.size(); ++i)
    if (Renderer* renderer = f_seen[i]) tell(*renderer, true);
  for (size_t i = 0; i < f_seenBefore.size(); ++i)
    if (Renderer* renderer = f_seenBefore[i]; renderer != nullptr && renderer->f_drawnFrame != f_frame) tell(*renderer, false);
  std::swap(f_seen, f_seenBefore);
  f_seen.clear();
  // Must come last, because the comparison above needs the number that the drawing stored in the
  // renderers.
  ++f_frame;
}

// Pixels that one unit along the object's up axis covers at its origin, used to choose the size of
// letters. Behind the eye it is 0.
float SceneDrawer::PixelsPerUnit(const Matrix4& matrix) const {
  const Vector3 up{matrix.m[4], matrix.m[5], matrix.m[6]};
  const Vector4 at = f_viewProjection * Vector4{matrix.m[12], matrix.m[13], matrix.m[14], 1};
  return at.w > 0.0001f ? up.Length() * std::abs(f_view.projection.m[5]) * f_view.height * 0.5f / at.w : 0;
}

void SceneDrawer::Paint(const Entry& entry) {
  f_painter.SetMask(0);
  switch (entry.kind) {
    case Kind::Canvas: return PaintLayout(f_layouts[entry.index]);
    case Kind::Projector: return PaintShadow(*f_projectors[entry.index]);
    case Kind::Image: return PaintImage(static_cast<ImageRenderer&>(*f_visible[entry.index].renderer));
    case Kind::Particles: return PaintParticles(*f_visible[entry.index].renderer);
    case Kind::Line: {
      const auto& line = static_cast<LineRenderer&>(*f_visible[entry.index].renderer);
      // `f_points` is shared working space that PaintLine changes, so the points are copied and
      // the component keeps its own.
      f_points.assign(line.positions.begin(), line.positions.end());
      if (!line.useWorldSpace)
        for (Vector3& point : f_points) point = line.sceneObject()->TransformPoint(point);
      return PaintLine(Usable(line.sharedMaterial()), line.loop, false, line.startWidth, line.endWidth, line.startColor,
                       line.endColor);
    }
    case Kind::Trail: {
      const auto& trail = static_cast<TrailRenderer&>(*f_visible[entry.index].renderer);
      // The object's present place is the head, then the stored points follow from last to first.
      // The start width and colour therefore belong to the head.
      f_points.assign(1, trail.sceneObject()->position());
      for (size_t i = trail.points().size(); i-- > 0;) f_points.push_back(trail.points()[i].position);
      return PaintLine(Usable(trail.sharedMaterial()), false, true, trail.startWidth, trail.endWidth, trail.startColor, trail.endColor);
    }
    default: return;
  }
}

void SceneDrawer::PaintLayout(const Layout& layout) {
  for (const Shown& shown : layout.shown) {
    Graphic& graphic = *shown.graphic;
    // Asked again here, because a hook may have destroyed the graphic since it was gathered.
    const RectTransform* transform = graphic.alive() ? graphic.rectTransform() : nullptr;
    if (transform == nullptr) continue;
    const Color color = graphic.color() * graphic.tint();
    const bool masks = shown.step != Shown::Step::Draw;
    // Touch blockers are clear; a mask needs its shape all the same.
    if (color.a <= 0 && !masks) continue;
    f_painter.SetMask(shown.maskDepth,
                      shown.step == Shown::Step::EnterMask   ? QuadBatch::MaskStep::Enter
                      : shown.step == Shown::Step::LeaveMask ? QuadBatch::MaskStep::Leave
                                                             : QuadBatch::MaskStep::None,
                      shown.hidden);
    const Matrix4& matrix = graphic.sceneObject()->localToWorld();
    const Rect rect = transform->rect();
    switch (shown.kind) {
      case Kind::Picture:
        PaintPicture(static_cast<ImageGraphic&>(graphic), matrix, rect, PackColor(masks && shown.hidden ? Color() : color));
        break;
      case Kind::RawPicture: {
        const auto& raw = static_cast<RawImageGraphic&>(graphic);
        f_painter.Use(Usable(raw.material), Usable(raw.texture));
        f_painter.AddRect(matrix, rect, {raw.uvRect.x, raw.uvRect.y, raw.uvRect.xMax(), raw.uvRect.yMax()}, PackColor(color));
        break;
      }
      // Just the tint is passed on, since the text functions multiply by the graphic's own colour
      // themselves.
      case Kind::Text: PaintText(static_cast<TextGraphic&>(graphic), matrix, rect, graphic.tint()); break;
      case Kind::TextMesh: PaintTextMesh(static_cast<TextMesh&>(graphic), matrix, graphic.tint()); break;
      default: break;
    }
  }
  f_painter.SetMask(0);
}

void SceneDrawer::PaintPicture(ImageGraphic& graphic, const Matrix4& matrix, const Rect& rect, uint32_t color) {
  const Image* image = Usable(graphic.image);
  f_painter.Use(Usable(graphic.material), image != nullptr ? Usable(image->texture) : nullptr);
  // Fills the rectangle without a picture of its own. Returning here also keeps the divisions by
  // the image size below from meeting a 0.
  if (image == nullptr || image->rect.width <= 0 || image->rect.height <= 0) {
    constexpr Vector4 WHOLE{0, 0, 1, 1};
    if (graphic.type == ImageType::Filled)
      f_painter.AddTurn(matrix, rect, WHOLE, color, graphic.fillAmount, graphic.fillOrigin, graphic.fillClockwise);
    else
      f_painter.AddRect(matrix, rect, WHOLE, color);
    return;
  }
  Rect place = rect;
  if (graphic.preserveAspect) {
    // The smaller ratio fits the image inside: 50 x 50 in 200 x 100 gives min(4, 2) = 2, so 100 x
    // 100, moved in by 50 on the left.
    const float scale = std::min(rect.width / image->rect.width, rect.height / image->rect.height);
    place.width = image->rect.width * scale, place.height = image->rect.height * scale;
    place.x += (rect.width - place.width) * 0.5f, place.y += (rect.height - place.height) * 0.5f;
  }
  if (graphic.type == ImageType::Sliced && image->sliced())
    f_painter.AddSliced(matrix, place, *image, 100 / image->pixelsPerUnit, color);
  else if (graphic.type == ImageType::Filled)
    f_painter.AddTurn(matrix, place, image->outerUV(), color, graphic.fillAmount, graphic.fillOrigin, graphic.fillClockwise);
  else
    f_painter.AddRect(matrix, place, image->outerUV(), color);
}

void SceneDrawer::PaintText(TextGraphic& graphic, const Matrix4& matrix, const Rect& rect, const Color& tint) {
  TextLayout& layout = graphic.Layout();
  const auto& pictures = layout.Pictures(graphic.f_letterScale.Choose(PixelsPerUnit(matrix)));
  // Alignment counts in rows of three: 5 gives column 2 and row 1, so the place is (1, 0.5). Both
  // divisions are done in whole numbers before the half is applied.
  const Vector2 place{static_cast<int32_t>(graphic.alignment) % 3 * 0.5f, static_cast<int32_t>(graphic.alignment) / 3 * 0.5f};
  const Color base = graphic.color() * tint;
  const uint32_t packed = PackColor(base);
  // The edges of each letter are multiples of these two, so one corner is transformed per letter
  // and not four.
  const Vector3 right = matrix.MultiplyVector({1, 0}), up = matrix.MultiplyVector({0, 1});
  for (const TextLayout::Line& line : layout.lines()) {
    const Vector2 offset = layout.Offset(line, rect, place);
    // Stops at the first line that reaches below the rectangle, along with all after it. The 0.01
    // lets a line that fits exactly survive rounding.
    if (!graphic.verticalOverflow && line.baseline + line.descent + offset.y < rect.y - 0.01f) break;
    for (size_t i = line.first; i < line.end; ++i) {
      const TextLayout::Letter& letter = layout.letters()[i];
      if (!letter.visible) continue;
      const Font::Picture& picture = *pictures[i];
      f_painter.Use(Usable(graphic.material), picture.texture);
      const Vector2 pen = letter.pen + offset + Vector2{letter.box.x, letter.box.y};
      const Vector3 corner = matrix.MultiplyPoint(pen), width = right * letter.box.width, height = up * letter.box.height;
      const Color& own = letter.color;
      // A letter with its own colour ignores that of the graphic but takes the tint, and its alpha
      // is still multiplied, so it fades along with the rest.
      f_painter.Add({corner, corner + height, corner + height + width, corner + width}, picture.uv,
                    letter.colored ? PackColor({own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * base.a}) : packed);
    }
  }
  if (!graphic.caret || layout.lines().empty()) return;
  const TextLayout::Line& line = layout.lines().back();
  const Vector2 start = layout.Offset(line, rect, place);
  // The caret stands behind the last letter, or at the start if the last line is empty.
  const float end = line.first < line.end ? layout.letters()[line.end - 1].pen.x + layout.letters()[line.end - 1].advance : 0;
  f_painter.Use(nullptr, nullptr);
  f_painter.AddRect(matrix,
                    {start.x + end, start.y + line.baseline + line.descent, static_cast<float>(graphic.fontSize) * 0.08f,
                     line.ascent - line.descent},
                    {0, 0, 1, 1}, packed);
}

void SceneDrawer::PaintTextMesh(TextMesh& graphic, const Matrix4& matrix, const Color& tint) {
  // If nothing has changed, the vertices and colours already there are drawn as they are.
  if (graphic.havePropertiesChanged()) graphic.ForceMeshUpdate();
  const auto& letters = graphic.f_layout->letters();
  const auto& pictures = graphic.f_layout->Pictures(graphic.f_letterScale.Choose(PixelsPerUnit(matrix)));
  // The letters and the character list may differ in length, and the loop reads both.
  const size_t count = std::min(letters.size(), graphic.f_characters.size());
  const Color plain = graphic.color() * tint, tagged{tint.r, tint.g, tint.b, plain.a};
  for (size_t i = 0; i < count; ++i) {
    const size_t first = static_cast<size_t>(graphic.f_characters[i].vertexIndex);
    // A letter takes four vertices in a row, and all four need a place and a colour.
    if (!graphic.f_characters[i].visible || first + 4 > std::min(graphic.f_vertices.size(), graphic.f_colors.size())) continue;
    const Font::Picture& picture = *pictures[i];
    f_painter.Use(Usable(graphic.material), picture.texture);
    Vector3 places[4];
    uint32_t colors[4];
    for (size_t corner = 0; corner < 4; ++corner) {
      places[corner] = matrix.MultiplyPoint(graphic.f_vertices[first + corner]);
      colors[corner] = PackColor(graphic.f_colors[first + corner] * (letters[i].colored ? tagged : plain));
    }
    const Vector4& uv = picture.uv;
    f_painter.Add(places, {{uv.x, uv.y}, {uv.x, uv.w}, {uv.z, uv.w}, {uv.z, uv.y}}, colors);
  }
}

void SceneDrawer::PaintImage(ImageRenderer& renderer) {
  const Image* image = Usable(renderer.image);
  if (image == nullptr || renderer.color.a <= 0) return;
  Rect rect = image->bounds();
  if (renderer.size != Vector2() && rect.width > 0 && rect.height > 0) {
    // The offset is scaled along with the size, so the image stays put around its origin: x = -0.5
    // with width 1, drawn at size 3, becomes x = -1.5.
    const Vector2 scale{renderer.size.x / rect.width, renderer.size.y / rect.height};
    rect = {rect.x * scale.x, rect.y * scale.y, renderer.size.x, renderer.size.y};
  }
  Matrix4 matrix = renderer.sceneObject()->localToWorld();
  // Negating a column of the matrix mirrors that axis around the object's origin.
  for (int i = 0; i < 3; ++i) {
    if (renderer.flipX) matrix.m[i] = -matrix.m[i];
    if (renderer.flipY) matrix.m[4 + i] = -matrix.m[4 + i];
  }
  f_painter.Use(Usable(renderer.sharedMaterial()), Usable(image->texture));
  if (image->sliced() && renderer.size != Vector2())
    f_painter.AddSliced(matrix, rect, *image, 1 / image->pixelsPerUnit, PackColor(renderer.color));
  else
    f_painter.AddRect(matrix, rect, image->outerUV(), PackColor(renderer.color));
}

/// Through `f_points`, as a ribbon that faces the eye.
void SceneDrawer::PaintLine(const Material* material, bool loop, bool trail, float startWidth, float endWidth,
                            const Color& startColor, const Color& endColor) {
  // Equal neighbours would give a segment without direction. A loop whose last point repeats the
  // first has the same trouble, so that point goes too.
  f_points.erase(std::unique(f_points.begin(), f_points.end()), f_points.end());
  if (loop && f_points.size() > 1 && f_points.front() == f_points.back()) f_points.pop_back();
  const size_t count = f_points.size();
  if (count < 2) return;
  Texture* picture = material != nullptr ? Usable(material->mainTexture()) : nullptr;
  // Trails glow: without a picture their sides are soft, and two widths from their head they are in full light. Else they would
  // stick out of what leaves them like a blade.
  const bool soft = trail && picture == nullptr;
  f_painter.Use(material, soft ? SoftDot() : picture);
  // Four points make three segments, or four if the loop is closed.
  const size_t segments = count - 1 + loop;
  struct Edge {
    Vector3 side;
    uint32_t color;
    float u;
  };
  const auto point = [&](size_t i) { return f_points[i % count]; };
  float run = 0;
  // Adds to `run`, so it has to be called once for each point, in rising order.
  const auto edge = [&](size_t i) -> Edge {
    if (i > 0) run += Vector3::Distance(point(i), point(i - 1));
    // Square to the way at this point, half of it from each neighbour.
    const Vector3 before = i > 0 || loop ? (point(i) - point(i + count - 1)).Normalized() : Vector3();
    const Vector3 after = i + 1 < count || loop ? (point(i + 1) - point(i)).Normalized() : Vector3();
    const Vector3 way = (before + after).Normalized();
    // With perspective the ribbon turns towards the eye at each point; otherwise all of it faces
    // along the view.
    const Vector3 look = f_view.projection.m[11] != 0 ? (point(i) - f_view.eye).Normalized() : f_forward;
    const float share = static_cast<float>(i) / segments, width = startWidth + (endWidth - startWidth) * share;
    // Strokes keep their width up to the corner, unless they meet in less than 60 degrees. What turns back would grow spikes.
    const float corner = trail ? 1 : std::max({Vector3::Dot(way, before), Vector3::Dot(way, after), 0.5f});
    // At a right-angled corner the cosine is 0.707, so the side grows by 1.41; the lower limit of
    // 0.5 allows at most twice the width. For a soft trail u reaches 0.5, the middle of the dot,
    // after two start widths: 1 / (0.5 * 4) with a width of 0.5.
    return {Vector3::Cross(look, way).Normalized() * (width * 0.5f / corner),
            PackColor(Color::Lerp(startColor, endColor, share)), soft ? std::min(run / std::max(startWidth * 4, 0.001f), 0.5f) : share};
  };
  Edge last = edge(0);
  for (size_t i = 0; i < segments; ++i) {
    const Edge next = edge(i + 1);
    f_painter.Add({point(i) - last.side, point(i) + last.side, point(i + 1) + next.side, point(i + 1) - next.side},
                  {{last.u, 0}, {last.u, 1}, {next.u, 1}, {next.u, 0}}, {last.color, last.color, next.color, next.color});
    // Neighbouring quads share an edge, so no gaps open at the corners.
    last = next;
  }
}

void SceneDrawer::PaintParticles(Renderer& renderer) {
  const auto* system = renderer.GetComponent<ParticleSystem>();
  if (system == nullptr || system->particles().empty()) return;
  const Material* material = Usable(renderer.sharedMaterial());
  Texture* picture = material != nullptr ? Usable(material->mainTexture()) : nullptr;
  f_painter.Use(material, picture != nullptr ? picture : SoftDot());
  const Matrix4& matrix = renderer.sceneObject()->localToWorld();
  const float scale = system->worldSpace ? 1 : renderer.sceneObject()->lossyScale().x;
  for (const ParticleSystem::Particle& particle : system->particles()) {
    // A particle without a lifetime counts as fully aged, which avoids a division by 0.
    const float age = particle.lifetime > 0 ? std::min(particle.age / particle.lifetime, 1.0f) : 1;
    // Size runs from 1 to `endSize` times its own: size 2 with endSize 0 at half its age is 1, so
    // `half` is 0.5.
    const float half = particle.size * (1 + (system->endSize - 1) * age) * scale * 0.5f;
    const Vector3 place = system->worldSpace ? particle.position : matrix.MultiplyPoint(particle.position);
    const float c = trigonometry::Cos(particle.rotation.z) * half, s = trigonometry::Sin(particle.rotation.z) * half;
    // Turns the camera's own axes, so the quad faces the view and rotates within it.
    const Vector3 right = f_right * c + f_up * s, up = f_up * c - f_right * s;
    f_painter.Add({place - right - up, place - right + up, place + right + up, place + right - up}, Vector4{0, 0, 1, 1},
                  PackColor(Color::Lerp(system->startColor, system->endColor, age)));
  }
}

void SceneDrawer::PaintShadow(Projector& projector) {
  // What lies below is the ground at height 0.
  constexpr float ABOVE_GROUND = 0.012f;
  const SceneObject& object = *projector.sceneObject();
  const Vector3 place = object.position(), way = object.forward();
  // Needs a projector above the ground that points clearly down; nearly level, the division below
  // would throw the shadow out without end.
  if (way.y > -0.01f || place.y < 0) return;
  const float distance = place.y / -way.y;
  if (distance > projector.farClipPlane) return;
  const float half = projector.orthographic ? projector.orthographicSize
                                            : distance * trigonometry::Tan(projector.fieldOfView * 0.5f * 0.017453292f);
  // Slides a point along the light until its height is 0: (0, 1, 0) with way (0.6, -0.8, 0) lands
  // at (0.75, 0, 0). So a slanting projector stretches its shadow.
  const auto lay = [&](const Vector3& edge) { return edge - way * (edge.y / way.y); };
  const Vector3 right = lay(object.right()) * (half * projector.aspectRatio), up = lay(object.up()) * half;
  Vector3 middle = place + way * distance;
  // Lifted slightly, so that it doesn't flicker against a floor at the same height.
  middle.y = ABOVE_GROUND;
  f_painter.Use(projector.material.get(), Usable(projector.material->GetTexture(SHADOW_TEXTURE)));
  f_painter.Add({middle - right - up, middle - right + up, middle + right + up, middle + right - up}, Vector4{0, 0, 1, 1},
                0xFFFFFFFF);
}

}  // namespace engine

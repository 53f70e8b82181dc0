/*
 * Builds a small football pitch out of primitive shapes and two shaders written in the code:
 * goals, a figure on a pedestal, a ball, an arrow and a stadium with a crowd. BuildParts makes a
 * Builder, sets up camera and lights, then hands the Builder to one function after another. They
 * make groups that act as joints or anchors and hang shapes under them, so turning a group carries
 * its shapes along. The Builder shares materials between shapes. Afterwards only two components
 * change things by the frame: Circler moves the camera and Breather scales the figure's body.
 */
#include <random>

#include "engine/Camera.h"
#include "engine/Light.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Renderers.h"
#include "engine/World.h"

using namespace engine;
using Shape = Mesh::Primitive;

namespace {

constexpr float HALF_WIDTH = 11, HALF_LENGTH = 16;

/// Mown stripes, lines with soft edges, and a bright middle where the floodlights meet.
constexpr const char* PITCH_SHADER = R"(code
float Line(float distance) { return 1.0 - smoothstep(0.05, 0.05 + fwidth(distance) * 1.5, distance); }
float Box(vec2 p, vec2 half_) { vec2 d = abs(p) - half_; return abs(length(max(d, 0.0)) + min(max(d.x, d.y), 0.0)); }
vec4 Pixel() {
  vec2 p = position.xz;
  float stripe = smoothstep(-0.05, 0.05, sin(p.y * 3.14159 / 4.0));
  float blade = fract(sin(dot(floor(p * 24.0), vec2(12.99, 78.23))) * 43758.5);
  vec3 grass = mix(vec3(0.13, 0.43, 0.12), vec3(0.19, 0.54, 0.16), stripe) * (0.94 + 0.1 * blade);
  vec2 q = vec2(p.x, abs(p.y));
  float line = max(Line(Box(p, vec2(11.0, 16.0))), Line(abs(p.y)) * step(abs(p.x), 11.0));
  line = max(line, Line(abs(length(p) - 3.2)));
  line = max(line, Line(Box(q - vec2(0.0, 13.75), vec2(6.0, 2.25))));
  line = max(line, Line(Box(q - vec2(0.0, 15.1), vec2(3.2, 0.9))));
  line = max(line, Line(length(p) - 0.12));
  vec3 light = Ambient(normal), toLight;
  for (int i = 0; i < lightCount; i++) light += LightAt(i, toLight) * max(dot(normal, toLight), 0.0);
  return vec4(mix(grass, vec3(0.93, 0.97, 0.92), line * 0.9) * light, 1.0);
}
)";

// It reads nothing but uv, so the blob grows with its quad, and AddShadow sets its size by scale
// alone.
constexpr const char* SHADOW_SHADER = R"(queue 2450
blend alpha
depth test
code
vec4 Pixel() { return vec4(0.01, 0.05, 0.02, 0.55 * smoothstep(1.0, 0.15, length(uv - 0.5) * 2.0)); }
)";

/// Goes round the middle of the pitch and looks at it.
class Circler final : public Component {
 public:
  DECLARE_CLASS()
  void HandleFrame() override {
    // Nine degrees a second, whatever the frame rate, so a full round takes 40 seconds.
    f_angle += World::Current().clock().deltaTime() * 9;
    // The arm of 10.5 is turned about the upright axis. At the first angle of 165 it gives about x
    // -2.7 and z 10.1, which is on the side the figure faces.
    const Vector3 away = Quaternion::Euler({0, f_angle, 0}) * Vector3{0, 0, -10.5f};
    sceneObject()->SetPosition(away + Vector3{0, 4.6f, 0});
    // Must follow SetPosition, because the direction is worked out from where the object stands
    // now.
    sceneObject()->LookAt({0, 1.25f, 0});
  }

 private:
  float f_angle = 165;
};
DEFINE_CLASS(Circler, Component, "Circler")

/// Breathes, so that the figure waits instead of standing.
class Breather final : public Component {
 public:
  DECLARE_CLASS()
  void HandleFrame() override {
    // One breath takes 2π / 3.2, or about two seconds.
    const float breath = std::sin(static_cast<float>(World::Current().clock().time()) * 3.2f);
    // Height and girth go opposite ways: at the top of a breath the body is 1.8 percent taller and
    // 0.8 percent thinner. The scale is set outright and not multiplied, so nothing builds up over
    // the frames, but another scale set on this object would be lost.
    sceneObject()->SetLocalScale({1 - breath * 0.008f, 1 + breath * 0.018f, 1 - breath * 0.008f});
  }
};
DEFINE_CLASS(Breather, Component, "Breather")

class Builder {
 public:
  // The scene is held by reference and must outlive the Builder. The Builder itself may go once
  // building is done, as its materials are shared pointers that are handed on to the renderers.
  explicit Builder(Scene& scene) : f_scene(scene), f_standard(Shader::Find("Custom/Standard/Standard")) {}

  // Place and turn are relative to the parent. Groups keep their own scale untouched, so what
  // hangs under them is not stretched.
  SceneObject* AddGroup(std::string_view name, SceneObject* parent, Vector3 place, Vector3 turn = {}) {
    SceneObject* group = f_scene.Create(name, parent);
    group->SetLocalPosition(place);
    group->SetLocalEulerAngles(turn);
    return group;
  }

  // The short form for primitives in one plain colour: it finds mesh and material and leaves the
  // rest to the other Add.
  SceneObject* Add(SceneObject* parent, Shape shape, Vector3 place, Vector3 size, const Color& color, Vector3 turn = {}) {
    return Add(parent, Mesh::Get(shape), Paint(color), place, size, turn);
  }

  // The size is set on the new object alone, which has no children here. Hang further parts under
  // a group and not under a returned shape, or they take on its stretch.
  SceneObject* Add(SceneObject* parent, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, Vector3 place,
                   Vector3 size, Vector3 turn = {}) {
    SceneObject* object = AddGroup("shape", parent, place, turn);
    object->SetLocalScale(size);
    auto* renderer = object->AddComponent<MeshRenderer>();
    renderer->mesh = std::move(mesh);
    renderer->SetSharedMaterial(std::move(material));
    return object;
  }

  // The quad is turned by 90 degrees to lie flat, and lifted by 0.02 so that it does not flicker
  // against the grass at height 0. The material is made at the first call and shared by later
  // ones.
  void AddShadow(SceneObject* parent, float size) {
    if (!f_shadow) f_shadow = std::make_shared<Material>(Shader::Parse("Shadow", SHADOW_SHADER, "Parts.cpp"));
    Add(parent, Mesh::Get(Shape::Quad), f_shadow, {0, 0.02f, 0}, {size, size, 1}, {90, 0, 0});
  }

  /// Shapes of one colour share a material and are drawn together.
  std::shared_ptr<Material> Paint(const Color& color) {
    // Colours must match exactly, so a shade that differs by a hair gets a material of its own.
    // Changing a returned material recolours each shape that was painted with it.
    for (const auto& paint : f_paints)
      if (paint->color() == color) return paint;
    f_paints.push_back(std::make_shared<Material>(f_standard));
    f_paints.back()->SetColor(color);
    return f_paints.back();
  }

 private:
  Scene& f_scene;
  std::shared_ptr<Shader> f_standard;
  std::shared_ptr<Material> f_shadow;
  std::vector<std::shared_ptr<Material>> f_paints;
};

// Shapes that use these names end up with the same material, since Paint compares by value.
constexpr Color WHITE{0.96f, 0.97f, 1, 1}, SKIN{0.98f, 0.76f, 0.58f, 1}, SHIRT{0.1f, 0.32f, 0.88f, 1}, GOLD{1, 0.74f, 0.16f, 1},
    HAIR{0.9f, 0.28f, 0.1f, 1}, DARK{0.07f, 0.08f, 0.14f, 1}, ORANGE{1, 0.45f, 0.06f, 1};

void AddGoal(Builder& build, float z) {
  // The goal is modelled with its net towards positive z. At the other end it is turned by 180
  // degrees, so that the net again lies behind the goal line.
  SceneObject* goal = build.AddGroup("goal", nullptr, {0, 0, z}, {0, z > 0 ? 0.0f : 180.0f, 0});
  for (const float side : {-2.4f, 2.4f}) {
    // A cylinder is two units tall before scaling, so 1.1 gives a post of 2.2 that stands on the
    // ground when centred at 1.1.
    build.Add(goal, Shape::Cylinder, {side, 1.1f, 0}, {0.16f, 1.1f, 0.16f}, WHITE);
    // The stay leans by 43 degrees from the ground at z 1.5 up to the post at height 1.6.
    build.Add(goal, Shape::Cylinder, {side, 0.8f, 0.75f}, {0.07f, 1.1f, 0.07f}, WHITE, {-43, 0, 0});
  }
  // Laid on its side, the bar is 4.96 long: 4.8 between the middles of the posts and half a post's
  // thickness more at both ends.
  build.Add(goal, Shape::Cylinder, {0, 2.2f, 0}, {0.16f, 2.48f, 0.16f}, WHITE, {0, 0, 90});
  // The net is a lattice of threads that lean back from the bar.
  constexpr Color NET{0.75f, 0.8f, 0.86f, 1};
  // Seventeen threads, 0.3 apart, span the 4.8 of the goal. Length and lean follow from the bar at
  // height 2.2 and the foot at z 1.5: the root of 2.2² + 1.5² is 2.66, and the angle is about 34
  // degrees.
  for (int i = 0; i <= 16; i++)
    build.Add(goal, Shape::Cube, {-2.4f + 0.3f * static_cast<float>(i), 1.1f, 0.75f}, {0.02f, 2.66f, 0.02f}, NET, {-34, 0, 0});
  // The cross threads climb the same slope: share 0 lies on the ground at z 1.5, share 1 at the
  // bar at z 0.
  for (int i = 0; i <= 8; i++) {
    const float share = static_cast<float>(i) / 8;
    build.Add(goal, Shape::Cube, {0, 2.2f * share, 1.5f * (1 - share)}, {4.8f, 0.02f, 0.02f}, NET);
  }
}

void AddFigure(Builder& build) {
  SceneObject* stand = build.AddGroup("figure", nullptr, {-0.9f, 0, -0.6f}, {0, 38, 0});
  build.AddShadow(stand, 4.2f);
  build.Add(stand, Shape::Cylinder, {0, 0.07f, 0}, {2.4f, 0.07f, 2.4f}, GOLD);
  // Its top is at 0.2, which is where the body group begins; the wider gold disc below ends at
  // 0.14 and shows as a rim.
  build.Add(stand, Shape::Cylinder, {0, 0.1f, 0}, {2.15f, 0.1f, 2.15f}, DARK);
  SceneObject* body = build.AddGroup("body", stand, {0, 0.2f, 0});
  // It sits on the body and not on the stand, so pedestal and shadow keep still. The body's origin
  // is at the soles, so the feet stay down while the rest stretches.
  body->AddComponent<Breather>();
  // One leg stands, the other swings back for the shot.
  build.Add(body, Shape::Capsule, {-0.2f, 0.5f, 0.05f}, {0.3f, 0.42f, 0.3f}, SKIN);
  build.Add(body, Shape::Capsule, {-0.2f, 0.3f, 0.05f}, {0.33f, 0.28f, 0.33f}, WHITE);
  build.Add(body, Shape::Sphere, {-0.2f, 0.1f, 0.13f}, {0.34f, 0.22f, 0.54f}, ORANGE);
  // The origin is the hip and the leg's parts hang below it, so the turn of 48 degrees swings the
  // whole leg backwards.
  SceneObject* kick = build.AddGroup("kick", body, {0.2f, 0.95f, 0}, {48, 0, 0});
  build.Add(kick, Shape::Capsule, {0, -0.4f, 0}, {0.3f, 0.42f, 0.3f}, SKIN);
  build.Add(kick, Shape::Capsule, {0, -0.62f, 0}, {0.33f, 0.28f, 0.33f}, WHITE);
  build.Add(kick, Shape::Sphere, {0, -0.85f, 0.08f}, {0.34f, 0.22f, 0.54f}, ORANGE);
  build.Add(body, Shape::Sphere, {0, 0.98f, 0}, {0.82f, 0.55f, 0.62f}, WHITE);
  SceneObject* chest = build.AddGroup("chest", body, {0, 1.05f, 0}, {9, 0, 0});
  build.Add(chest, Shape::Capsule, {0, 0.4f, 0}, {0.78f, 0.5f, 0.58f}, SHIRT);
  build.Add(chest, Shape::Cube, {0, 0.42f, 0.28f}, {0.16f, 0.42f, 0.04f}, GOLD);
  for (const float side : {-1.0f, 1.0f}) {
    // The sign of side mirrors the turns: both arms spread outwards, but one swings forward and
    // the other back. The forward arm is on the side of the leg that is drawn back.
    SceneObject* arm = build.AddGroup("arm", chest, {side * 0.38f, 0.7f, 0}, {side * -38, 0, side * 52});
    build.Add(arm, Shape::Capsule, {0, -0.2f, 0}, {0.26f, 0.26f, 0.26f}, SHIRT);
    build.Add(arm, Shape::Capsule, {0, -0.48f, 0}, {0.18f, 0.3f, 0.18f}, SKIN);
    build.Add(arm, Shape::Sphere, {0, -0.78f, 0}, {0.25f, 0.25f, 0.25f}, SKIN);
  }
  SceneObject* head = build.AddGroup("head", chest, {0, 1.35f, 0.04f}, {-6, 0, 0});
  build.Add(head, Shape::Sphere, {0, 0, 0}, {0.98f, 0.92f, 0.92f}, SKIN);
  // Larger than the head but shifted up and back, so the skin still shows in front: the face
  // reaches z 0.46, the hair 0.42.
  build.Add(head, Shape::Sphere, {0, 0.12f, -0.07f}, {1.06f, 0.92f, 0.98f}, HAIR);
  for (int i = 0; i < 9; i++) {
    // Nine spikes, 40 degrees apart, close the ring. The same angle turns both the place and the
    // cone, so that each spike leans outwards.
    const float turn = static_cast<float>(i) * 40;
    build.Add(head, Shape::Cone, Quaternion::Euler({0, turn, 0}) * Vector3{0, 0.42f, -0.3f}, {0.4f, 0.62f, 0.4f}, HAIR,
              {-48, turn, 0});
  }
  build.Add(head, Shape::Cone, {0, 0.62f, -0.04f}, {0.44f, 0.6f, 0.44f}, HAIR, {-14, 0, 0});
  for (const float side : {-0.17f, 0.17f}) {
    build.Add(head, Shape::Sphere, {side, -0.04f, 0.41f}, {0.17f, 0.24f, 0.12f}, WHITE);
    // The pupil reaches z 0.495 and the white 0.47, so the pupil stands out by 0.025 and is not
    // swallowed.
    build.Add(head, Shape::Sphere, {side, -0.05f, 0.455f}, {0.1f, 0.16f, 0.08f}, DARK);
  }
}

void AddBall(Builder& build, Vector3 place) {
  SceneObject* ball = build.AddGroup("ball", nullptr, place);
  build.AddShadow(ball, 1.3f);
  build.Add(ball, Shape::Sphere, {0, 0.42f, 0}, {0.84f, 0.84f, 0.84f}, WHITE);
  // Twelve dark patches sit where an icosahedron has its corners.
  const float golden = 1.618f;
  for (int i = 0; i < 12; i++) {
    // Bit 0 of i picks the sign of the 1 and bit 1 that of the golden ratio; each run of four uses
    // another pair of axes. For i = 5 the corner is (1, -1.618, 0).
    const float a = i & 1 ? 1.0f : -1.0f, b = i & 2 ? golden : -golden;
    const Vector3 corner = i < 4 ? Vector3{0, a, b} : i < 8 ? Vector3{a, b, 0} : Vector3{b, 0, a};
    const Vector3 out = corner.Normalized();
    // The patch is flat along its own z. Its middle lies 0.385 from the ball's and it is 0.045
    // thick on either side, so it reaches 0.43 and rises just above the radius of 0.42.
    SceneObject* patch = build.Add(ball, Shape::Sphere, Vector3{0, 0.42f, 0} + out * 0.385f, {0.29f, 0.29f, 0.09f}, DARK);
    // The flat side is turned outwards. The second direction must not run along the first, or the
    // rotation is undefined, hence Right for patches near the poles.
    patch->SetLocalRotation(Quaternion::LookRotation(out, std::abs(out.y) > 0.9f ? Vector3::Right() : Vector3::Up()));
  }
}

/// The shot that waits to be let go: chevrons that grow towards the goal.
void AddArrow(Builder& build, Vector3 from, float turn) {
  SceneObject* arrow = build.AddGroup("arrow", nullptr, from, {0, turn, 0});
  for (int i = 0; i < 4; i++) {
    // The four sizes run from 0.42 to 0.78, while the colour goes from gold at i = 0 to orange at
    // i = 3.
    const float size = 0.42f + 0.12f * static_cast<float>(i);
    const Color color = Color::Lerp(GOLD, ORANGE, static_cast<float>(i) / 3);
    for (const float side : {-1.0f, 1.0f})
      build.Add(arrow, Shape::Cube, {side * size * 0.35f, 0.06f, 0.9f + 0.52f * static_cast<float>(i)}, {size, 0.06f, 0.2f},
                color, {0, side * 38, 0});
  }
}

/// Boards, and a crowd that is one mesh.
void AddStadium(Builder& build) {
  constexpr Color BOARDS[] = {{0.86f, 0.12f, 0.2f, 1}, {0.95f, 0.95f, 0.97f, 1}, {0.08f, 0.3f, 0.75f, 1}, GOLD};
  auto crowd = std::make_shared<Mesh>();
  std::vector<Color> colors;
  // The fixed seed gives the same crowd at each start. The draws are taken in order, so one more
  // or one less changes everybody who comes after it.
  std::minstd_rand random(7);
  const auto draw = [&] { return static_cast<float>(random() % 1000) / 1000; };
  for (int side = 0; side < 4; side++) {
    const bool end = side & 1;
    // For the long sides half is 18 and away 13, for the ends 13 and 18.6. Eight boards of a
    // quarter of half each fill the whole side, with gaps of 0.06.
    const float half = end ? HALF_WIDTH + 2 : HALF_LENGTH + 2, away = end ? HALF_LENGTH + 2.6f : HALF_WIDTH + 2;
    SceneObject* stand = build.AddGroup("stand", nullptr, {}, {0, static_cast<float>(side) * 90, 0});
    // Turned by a quarter, the stand's own x runs along the pitch's other side.
    for (int i = 0; i < 8; i++)
      build.Add(stand, Shape::Cube, {away, 0.45f, half * (static_cast<float>(i) / 4 - 0.875f)}, {0.15f, 0.9f, half / 4 - 0.06f},
                BOARDS[(i + side) % 4]);
    for (int row = 0; row < 7; row++) {
      // Rows are 1.1 apart and 1.1 deep, so the steps touch. Each block reaches from the ground to
      // y, which is 5.4 in the last row.
      const float x = away + 1.4f + 1.1f * static_cast<float>(row), y = 0.9f + 0.75f * static_cast<float>(row);
      build.Add(stand, Shape::Cube, {x, y * 0.5f, 0}, {1.1f, y, half * 2 + static_cast<float>(row) * 2.2f},
                {0.16f, 0.19f, 0.3f, 1});
      // The blocks hang under the turned stand, but the crowd's mesh does not, so its points have
      // to be turned here.
      const Quaternion turn = Quaternion::Euler({0, static_cast<float>(side) * 90, 0});
      for (float z = -half - static_cast<float>(row); z < half + static_cast<float>(row); z += 0.62f) {
        if (draw() < 0.12f) continue;
        // The draws are nested: 55 percent wear SHIRT, 22.5 WHITE, and 11.25 each GOLD and HAIR.
        const Color shirt = draw() < 0.55f ? SHIRT : draw() < 0.5f ? WHITE : draw() < 0.5f ? GOLD : HAIR;
        const float hop = draw() * 0.1f;
        const auto add = [&](float height, Vector3 size, const Color& color) {
          crowd->Append(*Mesh::Get(Shape::Cube), Matrix4::Trs(turn * Vector3{x, y + height + hop, z}, turn, size));
          // Resizing fills only the vertices just appended, so this must follow each Append before
          // the next colour comes.
          colors.resize(crowd->vertices.size(), color);
        };
        add(0.28f, {0.3f, 0.5f, 0.4f}, shirt * (0.7f + 0.3f * draw()));
        // The head begins at 0.53, just where the box below it ends.
        add(0.66f, {0.24f, 0.26f, 0.26f}, SKIN);
      }
    }
  }
  // By now there is one colour for each vertex. Bounds and Apply come last, when the mesh is
  // complete.
  crowd->colors = std::move(colors);
  crowd->RecalculateBounds();
  crowd->Apply();
  build.Add(nullptr, crowd, build.Paint({1, 1, 1, 1}), {}, Vector3::One());
}

}  // namespace

void BuildParts(Scene& scene) {
  Builder build(scene);
  SceneObject* eye = build.AddGroup("camera", nullptr, {});
  auto* camera = eye->AddComponent<Camera>();
  camera->fieldOfView = 42;
  camera->farClipPlane = 120;
  camera->backgroundColor = {0.05f, 0.09f, 0.24f, 1};
  // The camera needs no place of its own above, since Circler sets it in each frame.
  eye->AddComponent<Circler>();

  SceneLook::Current().ambientLight = {0.34f, 0.38f, 0.5f, 1};
  auto* sun = build.AddGroup("floodlight", nullptr, {}, {48, 190, 0})->AddComponent<Light>();
  sun->type = LightType::Directional;
  sun->color = {1, 0.95f, 0.84f, 1};
  sun->intensity = 0.85f;
  sun->shadows = LightShadows::Soft;
  sun->shadowStrength = 0.75f;
  auto* glow = build.AddGroup("glow", nullptr, {3, 9, -4})->AddComponent<Light>();
  glow->range = 24;
  glow->color = {0.8f, 0.9f, 1, 1};
  glow->intensity = 0.6f;

  const auto pitch = std::make_shared<Material>(Shader::Parse("Pitch", PITCH_SHADER, "Parts.cpp"));
  // The plane reaches 5 from its middle before scaling, hence the division. It ends at 13 and
  // 18.6, right where AddStadium puts the boards.
  build.Add(nullptr, Mesh::Get(Shape::Plane), pitch, {}, {(HALF_WIDTH + 2) / 5, 1, (HALF_LENGTH + 2.6f) / 5});
  AddGoal(build, HALF_LENGTH);
  AddGoal(build, -HALF_LENGTH);
  AddFigure(build);
  AddBall(build, {0.5f, 0, 0.9f});
  AddArrow(build, {0.5f, 0, 0.9f}, 38);
  AddStadium(build);
}

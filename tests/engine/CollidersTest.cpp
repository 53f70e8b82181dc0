/*
 * Checks ray queries and contact calls against shapes whose exact extents are known. A test adds
 * colliders to the scene of its own World and asks physics directly; ray queries see the present
 * position, scale and enabled state with no step in between. Contacts and falling bodies do need
 * world.Step: contacts reach the Toucher component as calls, which the test then takes out and
 * compares.
 */
#include "engine/Colliders.h"
#include "engine/World.h"

using namespace engine;

namespace {

// Records contact calls as pairs of the other object's instance ID and whether the contact began.
struct Toucher final : Component, ContactListener {
  DECLARE_CLASS()
  void OnContact(int32_t other, bool entered) override { calls.emplace_back(other, entered); }
  // Empties the list as it returns it, so an expectation sees just the calls since the previous
  // Take.
  std::vector<std::pair<int32_t, bool>> Take() { return std::exchange(calls, {}); }
  std::vector<std::pair<int32_t, bool>> calls;
};
DEFINE_CLASS(Toucher, Component, "Toucher")

class CollidersTest : public testing::Test {
 protected:
  template <class T>
  T* Add(const char* name, const Vector3& position) {
    SceneObject* object = scene.Create(name);
    object->SetPosition(position);
    return object->AddComponent<T>();
  }
  // A miss becomes an empty name, so hits and misses are compared in the same way.
  static std::string NameOf(const RaycastHit& hit) { return hit ? hit.object->name() : ""; }

  World world;
  Scene& scene = world.scene();
};

TEST_F(CollidersTest, TheNearestIsHitWhereItStandsNow) {
  auto* box = Add<BoxCollider>("box", {0, 0, 10});
  auto* ball = Add<SphereCollider>("ball", {0, 0, 5});
  auto* pill = Add<CapsuleCollider>("pill", {0, 0, 3});
  pill->sceneObject()->layer = 4;
  // The direction has length 2, yet the distances below come out in world units.
  const Ray ray{{0, 0.25f, 0}, {0, 0, 2}};
  EXPECT_EQ(NameOf(physics::Raycast(ray)), "pill");
  EXPECT_EQ(NameOf(physics::Raycast(ray, ~(1u << 4))), "ball");
  pill->SetEnabled(false);
  const RaycastHit hit = physics::Raycast(ray);
  EXPECT_EQ(hit.collider, ball);
  // The ray passes 0.25 above the centre of a ball of radius 0.5, so it enters sqrt(0.1875), about
  // 0.433, before the centre: at 4.567.
  EXPECT_NEAR(hit.distance, 5 - std::sqrt(0.25f - 0.0625f), 1e-5f);
  ball->sceneObject()->SetActive(false);
  EXPECT_EQ(NameOf(physics::Raycast(ray)), "box");
  // The front of the box is at 9.5, beyond the limit of 9.
  EXPECT_EQ(NameOf(physics::Raycast(ray, physics::ALL_LAYERS, 9)), "");
  box->sceneObject()->SetPosition({2, 0, 10});
  EXPECT_EQ(NameOf(physics::Raycast(ray)), "");
  // Six units wide around x = 2, the box reaches from -1 to 5 and is under the ray again. Turned
  // by 90 degrees, its long side lies along z and x spans just 1.5 to 2.5.
  box->sceneObject()->SetLocalScale({6, 1, 1});
  EXPECT_NEAR(physics::Raycast(ray).distance, 9.5f, 1e-5f);
  box->sceneObject()->SetEulerAngles({0, 90, 0});
  EXPECT_EQ(NameOf(physics::Raycast(ray)), "");
  EXPECT_EQ(NameOf(physics::Raycast({{0, 0, 20}, {0, 0, 1}})), "") << "nothing behind the origin";
}

TEST_F(CollidersTest, APillHasASideAndTwoEnds) {
  Add<CapsuleCollider>("pill", {0, 0, 5});
  struct {
    // The straight side reaches 0.5 up and down, the round ends reach 1. At 0.9 the ray is 0.4
    // above the centre of an end and enters sqrt(0.25 - 0.16) = 0.3 before z = 5, at 4.7. At 1.05
    // it misses, which leaves the distance 0.
    float height, distance;
  } cases[] = {{0, 4.5f}, {0.45f, 4.5f}, {0.9f, 4.7f}, {-0.9f, 4.7f}, {1.05f, 0}};
  for (const auto& c : cases)
    EXPECT_NEAR(physics::Raycast({{0, c.height, 0}, {0, 0, 1}}).distance, c.distance, 1e-4f) << c.height;
  EXPECT_NEAR(physics::Raycast({{0, 5, 5}, {0, -1, 0}}).distance, 4, 1e-4f);
}

TEST_F(CollidersTest, ARayIntoTheScreenHitsTheOutlineUnderIt) {
  auto* plane = Add<PolygonCollider2D>("plane", {10, 0, 7});
  plane->points = {{-2, 1}, {2, 1}, {2, -1}, {-2, -1}};
  Add<CircleCollider2D>("disc", {20, 0, 0});
  struct {
    // Depth is dropped, so a ray straight into the screen becomes a point test with distance 0.
    // {1, 0, 5} counts by its x part alone and meets the left edge of the plane at 10 - 2 = 8.
    Ray ray;
    const char* name;
    float distance;
  } cases[] = {
      {{{11.5f, 0.5f, -10}, {0, 0, 1}}, "plane", 0}, {{{12.5f, 0.5f, -10}, {0, 0, 1}}, "", 0},
      {{{0, 0, 0}, {1, 0, 5}}, "plane", 8},          {{{15, 0, 0}, {1, 0, 0}}, "disc", 4.5f},
      {{{0, 5, 0}, {1, 0, 0}}, "", 0},
  };
  for (const auto& c : cases) {
    const RaycastHit hit = physics::Raycast2D(c.ray);
    EXPECT_EQ(NameOf(hit), c.name);
    EXPECT_NEAR(hit.distance, c.distance, 1e-5f);
  }
}

TEST_F(CollidersTest, FlatThingsAreHitAndVanishedOnesAreNot) {
  SceneObject* disc = Add<CircleCollider2D>("disc", {20, 0, 0})->sceneObject();
  SceneObject* plate = Add<BoxCollider>("plate", {0, 0, 10})->sceneObject();
  for (SceneObject* object : {disc, plate}) object->SetLocalScale({4, 4, 0});
  EXPECT_EQ(NameOf(physics::Raycast2D({{21.5f, 0, -10}, {0, 0, 1}})), "disc");
  EXPECT_NEAR(physics::Raycast({{1.5f, 0, 0}, {0, 0, 1}}).distance, 10, 1e-3f);
  // The shapes above lost only their depth. Without extent in x and y there is nothing left to
  // hit, whether z is 0 or 1.
  for (const Vector3& scale : {Vector3(), Vector3(0, 0, 1)}) {
    for (SceneObject* object : {disc, plate}) object->SetLocalScale(scale);
    for (float x : {0.0f, 20.0f}) EXPECT_EQ(NameOf(physics::Raycast2D({{x, 0, -10}, {0, 0, 1}})), "") << x;
    EXPECT_EQ(NameOf(physics::Raycast({{0, 0, 0}, {0, 0, 1}})), "");
  }
}

TEST_F(CollidersTest, ContactsAreToldOnceAndEndWithTheCollider) {
  auto* wall = Add<BoxCollider>("wall", {0, 0, 0});
  auto* ball = Add<SphereCollider>("ball", {5, 0, 0});
  ball->sceneObject()->AddComponent<Rigidbody>();
  auto* toucher = ball->sceneObject()->AddComponent<Toucher>();
  // Taken now, because the wall no longer exists when the end of the contact is checked.
  const int32_t id = wall->sceneObject()->instanceID();
  using Calls = std::vector<std::pair<int32_t, bool>>;
  world.Step(1, 2);
  EXPECT_EQ(toucher->Take(), Calls());
  // Both shapes reach 0.5 from their centres, so they overlap at a distance of 0.6.
  ball->sceneObject()->SetPosition({0.6f, 0, 0});
  world.Step(1, 3);
  EXPECT_EQ(toucher->Take(), (Calls{{id, true}}));
  scene.DestroyNow(wall->sceneObject());
  world.Step(1, 3);
  EXPECT_EQ(toucher->Take(), (Calls{{id, false}}));
}

TEST_F(CollidersTest, ThingsFallIntoABoxAndLieThere) {
  auto* box = Add<PolygonCollider2D>("box", {0, 0, 3});
  box->points = {{-200, 300}, {-200, -100}, {200, -100}, {200, 300}};
  std::vector<SceneObject*> icons;
  for (int i = 0; i < 12; ++i) {
    // Columns 60 apart and rows 50 apart keep circles of radius 24 from touching at the start.
    // Their z of 5 differs from the 3 of the box, which still has to hold them.
    auto* icon = Add<CircleCollider2D>("icon", {static_cast<float>(i % 4) * 60 - 90, static_cast<float>(i / 4) * 50 + 100, 5});
    icon->radius = 24;
    icon->sceneObject()->AddComponent<Rigidbody2D>()->gravityScale = 60;
    icons.push_back(icon->sceneObject());
  }
  SceneObject* asleep = icons.back();
  const Vector3 bed = asleep->position();
  // A sleeping body keeps its place in the air until WakeUp, while the others fall.
  asleep->GetComponent<Rigidbody2D>()->Sleep();
  world.Step(10, 10);
  EXPECT_LT(icons[0]->position().y, 90);
  EXPECT_EQ(asleep->position(), bed);
  asleep->GetComponent<Rigidbody2D>()->WakeUp();
  world.Step(90, 90);
  for (const SceneObject* icon : icons) {
    const Vector3 place = icon->position();
    // A circle resting on the floor has its centre at -100 + 24 = -76, and one against a wall at
    // 176 from the middle, so the limits leave 4 units for sinking in.
    EXPECT_TRUE(std::abs(place.x) < 180 && place.y > -80 && place.y < 100) << place.x << " " << place.y;
    EXPECT_EQ(place.z, 5);
    EXPECT_LT(icon->GetComponent<Rigidbody2D>()->velocity.Length(), 20);
  }
}

}  // namespace

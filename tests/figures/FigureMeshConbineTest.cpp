/*
 * Merges the meshes of a small jointed figure into one and checks its geometry, its texture atlas
 * and how it follows the joints. The fixture hangs one triangle on each of two joints, 10 units
 * apart, the first red and the second blue, so that every merged vertex can be traced to its part.
 * Merging happens in the first step of the world, so a test sets the merger's options before it.
 */
#include "figures/FigureMeshConbine.h"

#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Renderers.h"
#include "engine/World.h"

#include <gtest/gtest.h>

using namespace Orvane;
using engine::MeshRenderer;
using engine::SceneObject;
using engine::Vector3;

namespace {

struct FigureMeshConbineTest : testing::Test {
  FigureMeshConbineTest() {
    for (int i = 0; i < 2; ++i) {
      joints[i] = world.scene().Create("joint", root);
      joints[i]->SetLocalPosition({i * 10.0f, 0, 0});
      auto* part = world.scene().Create("body", joints[i])->AddComponent<MeshRenderer>();
      part->mesh = std::make_shared<engine::Mesh>();
      part->mesh->vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
      part->mesh->normals = {{0, 0, -1}, {0, 0, -1}, {0, 0, -1}};
      // The coordinates reach the value 1 and go below 0 on purpose, to show how the atlas treats
      // a picture that repeats.
      part->mesh->uv = {{0, 0}, {0.5f, 1}, {-0.5f, 0.5f}};
      part->mesh->triangles = {0, 1, 2};
      auto texture = std::make_shared<engine::Texture2D>(8, 8);
      texture->SetPixels(std::vector(64, i == 0 ? engine::Color(1, 0, 0, 1) : engine::Color(0, 0, 1, 1)));
      auto material = std::make_shared<engine::Material>(engine::Shader::Plain());
      material->SetMainTexture(texture);
      part->SetSharedMaterial(material);
    }
    merger = root->AddComponent<FigureMeshConbine>();
  }

  engine::World world;
  SceneObject* root = world.scene().Create("figure");
  SceneObject* joints[2];
  FigureMeshConbine* merger;
};

TEST_F(FigureMeshConbineTest, OneMeshFollowsAllJoints) {
  world.Step(1, 1);
  // The parts' own renderers are gone by default, which leaves the merged one on the root.
  ASSERT_EQ(root->GetComponentsInChildren<MeshRenderer>().size(), 1u);
  const MeshRenderer& merged = *root->GetComponent<MeshRenderer>();
  const engine::Mesh& mesh = *merged.mesh;
  // The second part's indices are moved up by the 3 vertices before it. Its vertex 1, at (0, 1,
  // 0), becomes vertex 4 and is shifted by its joint to (10, 1, 0).
  EXPECT_EQ(mesh.triangles, (std::vector<uint32_t>{0, 1, 2, 3, 4, 5}));
  EXPECT_EQ(mesh.vertices[4], Vector3(10, 1, 0));

  // Each part has kept its picture, and whole repeats lie at its lower edge.
  const auto atlas = std::dynamic_pointer_cast<engine::Texture2D>(merged.sharedMaterial()->mainTexture());
  const auto colorAt = [&](size_t vertex) {
    return atlas->GetPixel(static_cast<int>(mesh.uv[vertex].x * static_cast<float>(atlas->width())),
                           static_cast<int>(mesh.uv[vertex].y * static_cast<float>(atlas->height())));
  };
  for (size_t vertex = 0; vertex < 6; ++vertex) EXPECT_EQ(colorAt(vertex).r, vertex < 3 ? 1 : 0) << vertex;
  // The v of 1 lands on the same edge as 0, and so does the u of -0.5 below.
  EXPECT_EQ(mesh.uv[1].y, mesh.uv[0].y);
  EXPECT_EQ(mesh.uv[2].x, mesh.uv[0].x);

  // A copy, because the mesh is changed in place when the joints move.
  const std::vector<Vector3> before = mesh.vertices;
  joints[1]->SetLocalEulerAngles({0, 0, 90});
  world.Step(1, 1);
  for (size_t vertex = 0; vertex < 3; ++vertex) EXPECT_EQ(mesh.vertices[vertex], before[vertex]);
  // Turned by 90 degrees about z, the corner at (1, 0, 0) points up to (0, 1, 0), so its height
  // becomes 1. The first joint's vertices must not move.
  EXPECT_NEAR(mesh.vertices[5].y, 1, 0.001f);
}

TEST_F(FigureMeshConbineTest, PartsStayBesideItWhereTheyShall) {
  // Has to be set before the first step, which does the merging. The two parts and the merged mesh
  // then make 3 renderers.
  merger->DestroyOldSkinnedMeshRendererGameObject = merger->DestroyOldSkinnedMeshRenderer =
      merger->DisableOldSkinnedMeshRenderer = false;
  merger->InverseNormals = true;
  world.Step(1, 1);
  const auto renderers = root->GetComponentsInChildren<MeshRenderer>();
  ASSERT_EQ(renderers.size(), 3u);
  for (const MeshRenderer* renderer : renderers) EXPECT_TRUE(renderer->isActiveAndEnabled());
  const engine::Mesh& mesh = *root->GetComponent<MeshRenderer>()->mesh;
  EXPECT_EQ(mesh.normals[0], Vector3(0, 0, 1));
  // Turning the normals round also reverses the winding, so the triangle no longer starts with
  // vertex 0.
  EXPECT_EQ(mesh.triangles[0], 1u);
}

}  // namespace

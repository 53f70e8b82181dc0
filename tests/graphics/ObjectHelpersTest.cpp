/*
 * Checks the small components and helpers that sit on scene objects around the drawables:
 * following, fixed size, decals, shared pictures, preloading, sprite moves, quality levels and
 * camera effects. Most tests build a world of their own, add the component to a fresh object and
 * set its public fields. Some then call the component directly, while others step the world so
 * that its update does the work. The results are read from transforms, materials and the camera.
 */
#include "graphics/ObjectHelpers.h"

#include "assets/Resource.h"
#include "engine/Camera.h"
#include "engine/Drawing.h"
#include "engine/Image.h"
#include "engine/Material.h"
#include "engine/Renderers.h"
#include "engine/World.h"
#include "framework/TaskManager.h"
#include "graphics/GameSprite.h"
#include "graphics/PostProcessingEffect.h"
#include "graphics/PrefabPreLoader.h"
#include "graphics/Quality.h"
#include "ui/DisplayWidgets.h"

#include <gtest/gtest.h>

using namespace Orvane;
using engine::SceneObject;
using engine::Vector3;

TEST(ObjectHelpersTest, FollowAndKeepSize) {
  engine::World world;
  SceneObject* head = world.scene().Create("head");
  // The parent's scale of (2, 2, 1) has to be undone by the label, giving (0.5, 0.5, 1).
  SceneObject* label = world.scene().Create("label", world.scene().Create("squashed"));
  label->parent()->SetLocalScale({2, 2, 1});
  auto* follower = label->AddComponent<PositionSynchronizer>();
  auto* size = label->AddComponent<FixScaling>();
  follower->targetObject = head;
  head->SetPosition({1, 2, 3});
  world.Step(0, 1);
  EXPECT_EQ(Vector3(1, 2, 3), label->position());
  EXPECT_EQ(Vector3(0.5f, 0.5f, 1), label->localScale());

  head->SetLocalScale({3, 3, 3});
  // With an object to trace, the wanted size is that object's scale divided by the parent's: 3 /
  // 2, 3 / 2 and 3 / 1.
  size->fixedScaleTraceObject = head;
  // Without a target the label stays where it was last put, although the head moves away.
  follower->targetObject = nullptr;
  head->SetPosition({});
  world.Step(0, 1);
  EXPECT_EQ(Vector3(1, 2, 3), label->position());
  EXPECT_EQ(Vector3(1.5f, 1.5f, 3), label->localScale());
}

TEST(ObjectHelpersTest, DecalsWriteIntoTheirOwnMaterial) {
  engine::World world;
  SceneObject* shirt = world.scene().Create("shirt");
  auto* renderer = shirt->AddComponent<engine::MeshRenderer>();
  const auto shared = std::make_shared<engine::Material>(engine::Shader::Find("Custom/Standard/Decal"));
  renderer->SetSharedMaterial(shared);
  auto* decal = shirt->AddComponent<DecalRenderer>();
  decal->decalUV = {0.25f, 0.5f};
  decal->decalAlpha = 0.5f;
  // The values go into the renderer's own copy of the material. The shared one keeps its alpha of
  // 1, since other objects may be drawn with it.
  decal->UpdateMaterial();
  EXPECT_EQ(0.5f, renderer->material()->GetFloat("_DecalAlpha"));
  EXPECT_EQ(engine::Vector4(0.25f, 0.5f, 0, 0), renderer->material()->GetVector("_DecalUV"));
  EXPECT_EQ(1, shared->GetFloat("_DecalAlpha"));
  // An object without a renderer has no material to write to, and the call has to pass without
  // one.
  world.scene().Create("bare")->AddComponent<DecalRenderer>()->UpdateMaterial();
}

TEST(ObjectHelpersTest, ManyPicturesShareAMaterial) {
  engine::World world;
  auto* many = world.scene().Create("many")->AddComponent<UIMultiTexture>();
  many->material = std::make_shared<engine::Material>(engine::Shader::Find("Custom/Standard/Decal"));
  many->rawImage = std::make_shared<engine::Texture2D>(8, 8);
  const auto atlas = std::make_shared<engine::Texture2D>(64, 64);
  // Slot 0 is left empty on purpose. Its rectangle is expected to be all zeros, while slot 1
  // passes on the part of the atlas that its image covers.
  many->image[1] = std::make_shared<engine::Image>(atlas, engine::Rect{16, 0, 32, 64});
  world.Step(0, 1);
  EXPECT_EQ(many->material->GetTexture("_RawImage0Tex"), many->rawImage);
  EXPECT_EQ(many->material->GetTexture("_ImageTex"), atlas);
  EXPECT_EQ(many->material->GetVector("_Image01Rect"), many->image[1]->outerUV());
  EXPECT_EQ(many->material->GetVector("_Image00Rect"), engine::Vector4());
}

TEST(ObjectHelpersTest, AnObjectIsDrawnOnceBeforeItAppears) {
  engine::World world;
  auto* loader = world.scene().Create("loader")->AddComponent<PrefabPreLoader>();
  SceneObject* thing = world.scene().Create("thing");
  thing->SetPosition({5, 0, 5});
  // The loader has no camera yet, and this call must get by without one. The second call has a
  // camera, which must come back with no target texture and no rotation left over.
  loader->PreLoad(*thing);
  loader->mainCamera = world.scene().Create("eye", loader->sceneObject())->AddComponent<engine::Camera>();
  loader->PreLoad(*thing);
  EXPECT_EQ(loader->mainCamera->targetTexture, nullptr) << "others may use it between two pictures";
  EXPECT_EQ(loader->mainCamera->sceneObject()->localRotation(), engine::Quaternion());
}

TEST(GameSpriteTest, MovesKeepTheirPaceInSlowMotion) {
  engine::World world;
  for (const auto& [scale, time, wanted] : {std::tuple{0.5f, 30, 15}, {0.25f, 30, 8}}) {
    world.clock().timeScale = scale;
    auto* sprite = world.scene().Create()->AddComponent<TransformableObject>();
    // The time is meant in real frames. At scale 0.5 the 30 frames become 15 scaled ones, and at
    // 0.25 they become 7.5, rounded to 8. Dividing by the scale again gives 30 and 32 real frames,
    // and the check allows 3 either way.
    GameSprite::MovePositionFixedSpeed(sprite, {1, 0, 0}, {.time = time});
    // A frame of 1/30 s moves scaled time on by `scale` of it.
    int32_t frames = 0;
    // The limit of 100 keeps a move that does not end from hanging the test.
    for (; sprite->IsPositionMoving() && frames < 100; frames++) world.Step(0, 1);
    EXPECT_NEAR(static_cast<float>(wanted) / scale, frames, 3);
  }
}

TEST(QualityTest, LevelsByName) {
  engine::NullDrawing drawing(64, 64);
  Quality::SetQualityLevel("Orvane_0.75");
  EXPECT_EQ(1, Quality::GetQualityLevel());
  // Names are compared with upper and lower case, so this one matches no level. Like the number 7
  // after it, it leaves the current level as it was.
  Quality::SetQualityLevel("orvane_0.5");
  Quality::SetQualityLevel(7);
  EXPECT_EQ("Orvane_0.75", Quality::GetQualityLevelName());
  Quality::SetQualityLevel(0);
  EXPECT_EQ("Orvane_0.5", Quality::GetQualityLevelName());
}

TEST(PostProcessingTest, WishesWaitForTheProfile) {
  using Type = PostProcessingEffect::Type;
  engine::World world;
  auto* camera = world.scene().Create()->AddComponent<Camera>();
  auto* effect = TaskManager::GetInstance()->Add(MakeTask<PostProcessingEffect>(camera));
  EXPECT_FALSE(effect->IsEnabled());
  // There is no profile to write to yet, so the effect notes the wish itself and answers from it.
  effect->EnableEffect(Type::Bloom);
  EXPECT_TRUE(effect->IsEffectEnabled(Type::Bloom));

  auto* profile = world.scene().Create()->AddComponent<PostProcessingProfile>();
  auto* stack = camera->GetComponent<PostProcessingStack>();
  stack->profile = profile;
  // The profile put in by hand knows nothing of the noted wish. From here on, enabling an effect
  // sets the flag in the profile.
  EXPECT_FALSE(effect->IsEffectEnabled(Type::Bloom)) << "now the profile answers";
  effect->EnableEffect(Type::Vignette);
  EXPECT_TRUE(profile->models[static_cast<size_t>(Type::Vignette)]);

  effect->SetData("");
  EXPECT_TRUE(effect->IsLoading());
  // Loading is spread over steps, and ten are enough for it to finish and take the old profile off
  // the stack.
  for (int i = 0; i < 10; i++) world.Step(1, 1);
  EXPECT_FALSE(effect->IsLoading());
  EXPECT_EQ(nullptr, stack->profile);
  effect->Exit();
  // The exit is carried out during a step, and the stack that the effect works with leaves the
  // camera then.
  world.Step(2, 2);
  EXPECT_EQ(nullptr, camera->GetComponent<PostProcessingStack>());
}

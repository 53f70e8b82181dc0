/*
 * Exercises Model, the drawable built from a prefab of named parts, through a small doll written
 * as JSON. The fixture serves that JSON as content, loads it for an owner task and hands it to a
 * model, so each test starts with the parts in place but no frame run since. Tests address parts
 * by name and parent, change them through the model, step the world where time matters, and then
 * read the scene objects, materials and components behind it. Frame counts carry much of the
 * meaning, since one step lasts 1/30 s and clips, moves and waiting plays are judged by it.
 */
#include "graphics/Model.h"

#include "ModelFixture.h"
#include "engine/Animator.h"
#include "engine/Colliders.h"
#include "engine/Material.h"
#include "engine/Particles.h"
#include "graphics/Camera.h"
#include "graphics/ObjectHelpers.h"

using namespace Orvane;
using engine::SceneObject;
using engine::Vector3;

namespace {

constexpr const char* DOLL = "ModelPrefabs/doll";
// The numbers are chosen to be read off in frames: "hop" lasts 0.2 s, which is 6 frames at 1/30 s,
// and lifts the foot by 6, so its height equals the frame. Its event at 0.1 s falls on frame 3.
// The two hands differ on purpose: the left one has a collider and a tag, the right one a mesh and
// a decal.
constexpr const char* DOLL_JSON = R"({
  "parts": {
    "chest": {
      "engine.MeshRenderer": {"mesh": "cube", "materials": [
        {"shader": "Custom/Standard/Standard", "_Color": "#FF8000"}, {"shader": "Custom/Standard/Standard", "_SpecularPower": 5}]},
      "DecalRenderer": {"decalUV": [0.5, 0.5]}
    },
    "arm.l": {"at": [-1, 0, 0], "layer": 6, "parts": {"hand": {"tag": "grip", "engine.SphereCollider": {}, "engine.Rigidbody": {"isKinematic": true}}}},
    "arm_r": {"at": [1, 0, 0], "parts": {"hand": {
      "engine.MeshRenderer": {"mesh": "cube", "materials": [{"shader": "Custom/Standard/Standard"}]},
      "DecalRenderer": {"decalUV": [0.25, 0], "decalScale": 0.4}}}},
    "legs": {"engine.Animator": {"controller": {"states": {
      "hop": {"length": 0.2, "tracks": {"foot": {"position": [[0, [0, 0, 0], "linear"], [0.2, [0, 6, 0]]]}}, "events": [[0.1, "OnAnimationReceiver", 7]]},
      "bow": {"length": 0.2}, "spin": {"length": 0.2, "loop": true}}}}, "parts": {"foot": {}}},
    "spark": {"engine.ParticleSystem": {"loop": true}},
    "tail": {"engine.TrailRenderer": {"time": 0.5}},
    "swing": {"TweenAnimation": {"position": {"play": true, "end": [4, 0, 0], "time": 4}, "alpha": {"play": true, "time": 4}}}
  }
})";

class ModelTest : public DrawablesTest {
 protected:
  // The order matters: the content has to be there before the prefabs are loaded from it, and both
  // prefabs are loaded before SetData names one. No step follows, so a test that needs running
  // animations calls Frames() first.
  ModelTest() {
    SetContent({{"ModelPrefabs/doll.json", DOLL_JSON}, {"ModelPrefabs/other.json", R"({"parts": {"head": {}}})"}});
    for (const char* name : {DOLL, "ModelPrefabs/other"}) Resource::GetInstance()->LoadRsPrefab(name, owner);
    model = graphic->AddModel(owner);
    model->SetData(DOLL);
  }
  void Frames(int count = 1) { world.Step(count, count); }
  /// Each part with the one above it.
  static std::string Names(const Model& model, const PartAddress& address) {
    std::string names;
    // The direct parent goes into the text because both hands have the same name and could not be
    // told apart without it.
    for (const auto& part : *model.GetPartsList(address))
      names += (names.empty() ? "" : " ") + part->gameObject->parent()->name() + "/" + part->name();
    return names;
  }

  Model* model;
};

}  // namespace

// A bare name has to match in full, so "ar" finds nothing, while a star at the end takes whatever
// begins alike. The dot is an ordinary character: "arm.*" finds "arm.l" but not "arm_r". The
// parent may be further up than one level, as "Model" stands for the root and still finds both
// hands, and it may be a piece of a path such as "doll/arm_r".
TEST_F(ModelTest, PartsAreFoundByNameAndParent) {
  const std::pair<PartAddress, const char*> cases[] = {
      {"hand", "arm.l/hand arm_r/hand"},
      {"arm*", "ModelPrefabs/doll/arm.l ModelPrefabs/doll/arm_r"},
      {"arm.*", "ModelPrefabs/doll/arm.l"},
      {"ar", ""},
      {{"hand", "arm_r"}, "arm_r/hand"},
      {{"hand", "Model"}, "arm.l/hand arm_r/hand"},
      {{"hand", "hand"}, ""},
      {{"hand", "doll/arm_r"}, "arm_r/hand"},
      {{"*", "arm_r/hand"}, "arm_r/hand"},
  };
  for (const auto& [address, names] : cases) EXPECT_EQ(Names(*model, address), names) << address.parts << " " << address.parent;
  EXPECT_EQ(model->GetPartsList()->front()->gameObject, model->GetGameObject());
  // The model keeps the list it made for an address, which is why this bare pointer outlives the
  // call. Renaming a hand afterwards neither rebuilds the list nor drops the part from it.
  const auto* hands = model->GetPartsList("hand").get();
  model->GetGameObject({"hand", "arm_r"})->SetName("glove");
  EXPECT_EQ(model->GetPartsList("hand").get(), hands) << "a selection stays as it was made";
  EXPECT_EQ(hands->size(), 2u);
}

TEST_F(ModelTest, AFileReplacesTheLastOne) {
  const engine::Ref<SceneObject> doll = model->GetGameObject();
  model->SetColor(Color(255, 0, 0));
  model->SetRenderLayer(9);
  // Setting the name that is already set keeps the objects. Another name destroys the old root at
  // once, with no step between, and the reference taken above turns false.
  model->SetData(DOLL);
  EXPECT_EQ(model->GetGameObject(), doll);
  model->SetData("ModelPrefabs/other");
  EXPECT_FALSE(doll);
  // The layer was set while the doll was shown and is applied to the new file's parts too.
  EXPECT_EQ(model->GetGameObject("head")->layer, 9);
  EXPECT_TRUE(model->GetPartsList("chest")->empty());
  model->SetData(DOLL);
  // The file gives the chest #FF8000. Multiplied by the model's red (255, 0, 0), its green of 128
  // becomes 0, which leaves pure red.
  EXPECT_EQ(model->GetMaterial(0, "chest")->color(), engine::Color(1, 0, 0, 1)) << "the whole model's colour stays";
  EXPECT_EQ(model->GetGameObject("arm.l")->layer, 9);
  // Taking the override back uncovers the layer from the file, 6 for "arm.l", so the model has to
  // remember it for parts created while the override was on.
  model->ResetRenderLayer();
  EXPECT_EQ(model->GetGameObject("arm.l")->layer, 6);

  // A file that cannot be found still removes the old parts. Asking for parts then gives an empty
  // list and not a null pointer, so callers can go on without a check.
  model->SetData("ModelPrefabs/lost");
  EXPECT_EQ(model->GetGameObject(), nullptr);
  EXPECT_TRUE(model->GetPartsList("chest")->empty());
  model->SetData(DOLL);
  model->SetData("");
  EXPECT_EQ(model->GetGameObject(), nullptr);
}

// A figure in a clip hangs on the clip's model, which may go first.
TEST_F(ModelTest, WhatWentWithItsHookIsForgotten) {
  SceneObject* stand = world.scene().Create("stand");
  model->Hook(stand, DOLL);
  ASSERT_EQ(model->GetGameObject()->parent(), stand);
  // The root hangs below the stand and is destroyed with it, behind the model's back. The next
  // SetData has to cope with parts that are already gone and build a fresh list, here the root and
  // "head".
  world.scene().DestroyNow(stand);
  model->SetData("ModelPrefabs/other");
  EXPECT_EQ(model->GetPartsList()->size(), 2u);
  EXPECT_EQ(model->GetPartsList()->front()->gameObject, model->GetGameObject());
  EXPECT_NE(model->GetGameObject("head"), nullptr);
}

// Removal and the end of the owner both reach the first model, while the second one ends through
// its owner alone. Weak references show that both are gone, and the count and the scene show that
// nothing was left behind.
TEST_F(ModelTest, AModelEndsOnceAloneOrWithItsOwner) {
  const engine::Ref<Model> alone = model, owned = graphic->AddModel(owner);
  owned->SetData(DOLL);
  graphic->RemoveModel(alone);
  // Still listed, and its owner ends too.
  owner->Exit();
  Frames(3);
  graphic->Reflesh(true);
  EXPECT_FALSE(alone);
  EXPECT_FALSE(owned);
  EXPECT_EQ(graphic->GetNumOfModel(), 0);
  EXPECT_EQ(world.scene().Find(DOLL), nullptr);
}

// Before its first frame the model can only note a play. The noted play already answers for name,
// frame and IsAnimating, though the foot has not moved yet.
TEST_F(ModelTest, APlayWaitsUntilTheModelIsReady) {
  const std::string row[] = {"hop", "bow", "spin", "hop", "bow"};
  model->SetAnimationFrame(3);
  EXPECT_EQ(model->GetAnimationFrame(), 3) << "of the play that waits";
  model->PlayAnimation(row);
  EXPECT_TRUE(model->IsAnimatingByName("hop"));
  EXPECT_EQ(model->GetGameObject("foot")->localPosition().y, 0);
  Frames();
  EXPECT_GT(model->GetGameObject("foot")->localPosition().y, 0);
  // With the step before, 13 frames have passed, more than twice the 6 of "hop". Had the row been
  // kept, "bow" would have been reached by now.
  Frames(12);
  EXPECT_EQ(model->GetAnimationName(), "hop") << "the rest of a row that waited is dropped";
  EXPECT_FALSE(model->IsAnimating());

  model->PlayAnimation(row);
  // The model is ready this time, so the row is kept: "hop" covers the first 6 frames and "bow"
  // the next 6, which puts frame 10 inside "bow". After 50 frames the looping "spin" still runs,
  // and the entries behind it are not reached.
  Frames(10);
  EXPECT_EQ(model->GetAnimationName(), "bow");
  Frames(40);
  EXPECT_EQ(model->GetAnimationName(), "spin") << "a loop ends the row";
  EXPECT_TRUE(model->IsAnimationLooping() && model->IsAnimating());

  // A hidden model holds the play back, even for 12 frames when "bow" needs just 6. Two frames
  // after Show it has begun and is not yet over.
  model->Hide();
  model->PlayAnimation("bow");
  Frames(12);
  EXPECT_TRUE(model->GetAnimatorList()->front()->playWaiting);
  model->Show();
  Frames(2);
  EXPECT_FALSE(model->GetAnimatorList()->front()->playWaiting);
  EXPECT_TRUE(model->IsAnimatingByName("bow"));
  // An unknown name and an empty row are both ignored, and the current animation keeps its name.
  model->PlayAnimation("unknown");
  model->PlayAnimation(std::span<const std::string>());
  EXPECT_EQ(model->GetAnimationName(), "bow");
}

// Code that waits for IsAnimating to become false must not hang. Taking the controller away ends
// even the looping "spin", and a play asked for without a controller does not count as running.
TEST_F(ModelTest, NobodyWaitsForAnAnimationWithoutAStateOrAController) {
  Frames();
  EXPECT_FALSE(model->IsAnimating());
  model->PlayAnimation("spin");
  EXPECT_TRUE(model->IsAnimating());
  model->SetAnimationController(std::shared_ptr<engine::AnimationController>());
  EXPECT_FALSE(model->IsAnimating());
  model->PlayAnimation("hop");
  Frames();
  EXPECT_FALSE(model->IsAnimating());
}

TEST_F(ModelTest, AnimationsReportAndTakeFrames) {
  int32_t heard = 0;
  // The callback is tied to the model by a weak delegate. Its sum would show 14 if the event were
  // reported twice.
  model->SetAnimationParamReceivedCallback(engine::Delegate<void(int32_t)>::Weak(model, [&](int32_t param) { heard += param; }));
  Frames();
  model->PlayAnimation("hop");
  EXPECT_EQ(model->GetAnimationFrameMax(), 6);
  // -1 means that no event has been received since the start or the last reset. The event lies on
  // frame 3, so 5 frames are enough to pass it.
  EXPECT_EQ(model->GetAnimationReceiveParam(), -1);
  Frames(5);
  EXPECT_EQ(model->GetAnimationReceiveParam(), 7);
  EXPECT_EQ(heard, 7);
  model->ResetAnimationReceiveParam();
  EXPECT_EQ(model->GetAnimationReceiveParam(), -1);
  model->PlayAnimation("hop", 2, false);
  // The start frame takes effect without a step: frame 2 of a rise of 6 over 6 frames puts the
  // foot at 2.
  EXPECT_NEAR(model->GetGameObject("foot")->localPosition().y, 2, 1e-4f);
  model->SetAnimationFrame(4);
  EXPECT_EQ(model->GetAnimationFrame(), 4);

  const auto other = std::make_shared<engine::AnimationController>();
  other->states.push_back({"wave"});
  model->SetAnimationController(other);
  EXPECT_EQ(model->GetAnimationController(), other);
  EXPECT_FALSE(model->HasAnimationName("wave")) << "names are those of the file";
  EXPECT_FALSE(model->HasAnimationName("hop", "chest"));
  model->SetAnimationCullingMode(engine::AnimatorCulling::CullCompletely);
  EXPECT_EQ(model->GetComponent<engine::Animator>("legs")->cullingMode, engine::AnimatorCulling::CullCompletely);
}

// A pause by the game and a pause by the owner are two separate holds, and things run again when
// both are released. The test lets go of them in either order.
TEST_F(ModelTest, WhatTheGamePausedOutlastsAPauseOfTheOwner) {
  Frames();
  model->PlayAnimation("spin");
  const auto* animator = model->GetComponent<engine::Animator>("legs");
  const auto* particles = model->GetComponent<engine::ParticleSystem>("spark");
  const auto* trail = model->GetComponent<engine::TrailRenderer>("tail");
  const auto runs = [&] {
    const bool moves = animator->speed == 2;
    EXPECT_EQ(particles->isPlaying(), moves);
    // A paused trail is given the longest possible time so that its points do not fade, and gets
    // its 0.5 from the file back afterwards.
    EXPECT_EQ(trail->time, moves ? 0.5f : std::numeric_limits<float>::max());
    return moves;
  };
  const auto pause = [&](bool paused) {
    model->PauseAnimation(paused);
    model->PauseParticleSystem(paused);
    model->PauseTrail(paused);
  };
  model->SetAnimationSpeed(2);
  EXPECT_TRUE(runs());
  pause(true);
  graphic->PauseOfModel(true, owner);
  graphic->PauseOfModel(false, owner);
  EXPECT_FALSE(runs());
  graphic->PauseOfModel(true, owner);
  pause(false);
  EXPECT_FALSE(runs()) << "the owner still holds it";
  // The speed that was asked for is reported even while the animator itself is held.
  EXPECT_EQ(model->GetAnimationSpeed(), 2);
  graphic->PauseOfModel(false, owner);
  EXPECT_TRUE(runs());
}

TEST_F(ModelTest, MovesCountFrames) {
  using Loop = Interpolation::LoopType;
  // Each place is read after one step. The first step shows the start, so a move of 2 frames reads
  // 0, 1, 2, and a delay of 2 puts two more zeros in front. Loop jumps from 2 back to 0 and keeps
  // moving, while PingPongSingle returns once and stops.
  const struct {
    Loop loop;
    int32_t delay;
    std::vector<float> places;
    bool moving;
  } cases[] = {{Loop::None, 0, {0, 1, 2, 2, 2, 2}, false},
               {Loop::None, 2, {0, 0, 0, 1, 2, 2}, false},
               {Loop::Loop, 0, {0, 1, 2, 0, 1, 2, 0}, true},
               {Loop::PingPongSingle, 0, {0, 1, 2, 2, 1, 0, 0}, false}};
  // In slow motion, too: a figure on the pitch moves by frames.
  world.clock().timeScale = 0.5f;
  for (const auto& c : cases) {
    model->SetPosition({}, "arm_r");
    model->MovePosition({2, 0, 0}, {2, Interpolation::Mode::Linear, c.loop, c.delay}, "arm_r");
    std::vector<float> places;
    for (size_t i = 0; i < c.places.size(); ++i) {
      world.Step(0, 1);
      places.push_back(model->GetGameObject("arm_r")->localPosition().x);
    }
    EXPECT_EQ(places, c.places);
    EXPECT_EQ(model->IsPositionMoving("arm_r"), c.moving);
    // The looping move would otherwise run on into the next case.
    model->CancelMovePosition("arm_r");
  }
  EXPECT_EQ(model->GetPosition("swing").x, 4) << "the file's own animation has run";
  EXPECT_EQ(model->GetAlpha("swing"), 1) << "without its colours";

  // Without a duration the move is done at once, before any step.
  model->MoveScale({3, 3, 3}, {}, "arm_r");
  EXPECT_EQ(model->GetScale("arm_r").x, 3);
  model->MoveRotation({0, 90, 0}, {}, PartAddress());
  EXPECT_EQ(model->GetRotation("chest").y, 0) << "without a name only the root moves";
  EXPECT_EQ(model->GetPartsList()->front()->rotation.y, 90);
  model->SetColor(Color::black(), "chest");
  model->MoveColor(Color(255, 0, 0), {2}, "chest");
  graphic->PauseOfModel(true, owner);
  // The owner's pause stops the count of the move. Of the 2 frames after it the first shows the
  // start and the second the middle, 255 / 2 cut to 127.
  Frames(3);
  EXPECT_EQ(model->GetColor("chest").r(), 0);
  graphic->PauseOfModel(false, owner);
  Frames(2);
  EXPECT_EQ(model->GetColor("chest").r(), 127);
}

// The shown colour is the model's times the part's: the chest's red of 255 under the model's 128
// gives 128, and its alpha of 0.5 under 1 stays 0.5. The second material is left untinted.
// GetColor gives the part's own value without the model's, and white for a name that nobody has.
TEST_F(ModelTest, ColoursReachTheFirstMaterial) {
  const auto shown = [&](int32_t slot) { return Color(model->GetMaterial(slot, "chest")->color()); };
  EXPECT_EQ(model->GetColor("chest").g(), 128) << "as the file has it";
  model->SetColor(Color(128, 255, 255));
  model->SetAlpha(0.5f, "chest");
  EXPECT_EQ(shown(0).r(), 128);
  EXPECT_EQ(shown(0).a(), 0.5f);
  EXPECT_EQ(shown(1).r(), 255);
  EXPECT_EQ(model->GetColor("chest").r(), 255) << "a part keeps its own";
  EXPECT_EQ(model->GetColor(PartAddress()).r(), 128);
  EXPECT_EQ(model->GetColor("nobody").r(), 255);
}

TEST_F(ModelTest, MaterialsAreMeantBySlotOrName) {
  // The number is that of the slots in one part, 2 for the chest, whereas the list has an entry
  // for each material of each part, 2 and 1.
  EXPECT_EQ(model->GetMaterialNum(), 2);
  EXPECT_EQ(model->GetMaterialInfoList().size(), 3u);
  EXPECT_EQ(model->GetMaterial(-1), nullptr);
  EXPECT_EQ(model->GetMaterial(2, "chest"), nullptr);
  // The ending " (Instance)" is ignored when a material is looked up by name. Name and slot 1
  // therefore mean the same material, and the later 0.5 wins.
  model->GetMaterial(1, "chest")->name = "shoe (Instance)";
  model->SetMaterialPropertyOfFloat("_RimSize", 0.75f, "shoe");
  model->SetMaterialPropertyOfFloat("_RimSize", 0.5f, 1);
  EXPECT_EQ(model->GetMaterialPropertyOfFloat("_RimSize", "shoe"), 0.5f);
  EXPECT_EQ(model->GetMaterialPropertyOfFloat("_RimSize", 0, "chest"), 0.3f) << "other slots stay";
  model->SetMaterialPropertyOfFloat("_Unknown", 1, 0);
  EXPECT_EQ(model->GetMaterialPropertyOfFloat("_Unknown", 0), 0);

  // Colour and alpha of a property are set apart: the colour's own alpha of 0.5 is dropped, and
  // the 0.25 set before it stays.
  model->SetMaterialPropertyOfAlpha("_RimColor", 0.25f, 0);
  model->SetMaterialPropertyOfColor("_RimColor", Color(255, 0, 0, 0.5f), 0);
  EXPECT_EQ(model->GetMaterial(0)->GetColor("_RimColor"), engine::Color(1, 0, 0, 0.25f));

  const auto gold = std::make_shared<engine::Material>(*model->GetMaterial(0));
  gold->SetFloat("_SpecularPower", 99);
  // Slots outside the part's two are passed over, so just slot 1 takes the new material.
  for (const int32_t slot : {-1, 1, 7}) model->SetMaterial(gold, slot, "chest");
  EXPECT_EQ(model->GetMaterialPropertyOfFloat("_SpecularPower", 1, "chest"), 99);
  EXPECT_EQ(model->GetMaterialPropertyOfFloat("_SpecularPower", 0, "chest"), 28);
  const auto shader = gold->shader();
  // A shader that is not found leaves the old one in place. The pointer from the copy serves as
  // the old one, as both materials share it.
  model->SetShader("Custom/None", 0);
  EXPECT_EQ(model->GetMaterial(0)->shader(), shader);
  model->SetShader("Unlit/Texture", 0);
  EXPECT_NE(model->GetMaterial(0)->shader(), shader);
}

TEST_F(ModelTest, DecalsAnswerForTheSelectedParts) {
  // A question about several parts is answered with the default as soon as one of them has no
  // decal, which is (0, 0) for the position and 1 for the scale. The chest has a decal without a
  // scale in the file, hence 0.1.
  EXPECT_EQ(model->GetDecalUV(), engine::Vector2()) << "some part has none";
  EXPECT_EQ(model->GetDecalUV("chest"), engine::Vector2(0.5f, 0.5f));
  EXPECT_EQ(model->GetDecalScale("chest"), 0.1f);
  EXPECT_EQ(model->GetDecalScale({"hand", "arm.l"}), 1);
  model->SetDecalAlpha(0.5f);
  model->SetDecalScale(0.25f, "chest");
  EXPECT_EQ(model->GetMaterial(0, "chest")->GetFloat("_DecalScale"), 0.25f);
  EXPECT_EQ(model->GetMaterial(0, {"hand", "arm_r"})->GetFloat("_DecalScale"), 0.4f);
  EXPECT_EQ(model->GetMaterial(0, {"hand", "arm_r"})->GetFloat("_DecalAlpha"), 0.5f);
  model->SetDecalTexture("Textures/lost");
  EXPECT_EQ(model->GetDecalTexture(), nullptr);
}

TEST_F(ModelTest, BillboardsTurnTowardsTheirTarget) {
  model->EnableBillBoard();
  Frames();
  EXPECT_EQ(model->GetRotation(), Vector3()) << "there is no camera yet";
  Camera* camera = graphic->Add3DCamera();
  camera->SetPosition({10, 5, 10});
  // XZ turns about the upright axis and ignores the height: from the origin to (10, 5, 10) the
  // angle is 45 degrees, with no tilt. X leaves out z as well, which makes it 90 further down.
  model->SetBillBoardType(BillBoardType::XZ);
  model->EnableBillBoard();
  Frames();
  EXPECT_NEAR(model->GetRotation().y, 45, 1e-3f);
  EXPECT_NEAR(model->GetRotation().x, 0, 1e-3f);
  model->DisableBillBoard();
  model->SetRotation({});

  model->EnableBillBoard("chest");
  // Enabling twice is not counted, so the single DisableBillBoard below is enough to stop it.
  model->EnableBillBoard("chest");
  model->SetBillBoardType(BillBoardType::X, "chest");
  Frames();
  EXPECT_NEAR(model->GetRotation("chest").y, 90, 1e-3f);
  EXPECT_EQ(model->GetRotation("arm_r"), Vector3());
  model->DisableBillBoard("chest");
  model->SetRotation({}, "chest");
  Frames();
  EXPECT_EQ(model->GetRotation("chest"), Vector3());

  const PartAddress hand{"hand", "arm.l"};
  model->SetRotation({0, 70, 0}, "arm.l");
  model->EnableBillBoard(hand);
  Frames();
  const SceneObject* turned = model->GetGameObject(hand);
  // The arm is turned by 70 degrees, so the hand's local rotation has to make up for it. The check
  // is therefore made on the forward direction in the world.
  const Vector3 wanted = (camera->sceneObject()->position() - turned->position()).Normalized();
  EXPECT_LT(Vector3::Distance(turned->rotation() * Vector3::Forward(), wanted), 1e-3f) << "whatever the arm does";
}

TEST_F(ModelTest, HitTestsAskTheOwnLayer) {
  const PartAddress hand{"hand", "arm.l"};
  // The ray runs along z through the left hand at x = -1. The wall at z = -5 stands between the
  // two, and it blocks the ray once it shares the hand's layer.
  const engine::Ray ray{{-1, 0, -10}, {0, 0, 1}};
  const auto hits = [&] { return model->HitTest(ray, *model->GetPartsList(hand)->front()); };
  EXPECT_FALSE(hits()) << "not asked for";
  model->EnableHitTest(hand);
  EXPECT_TRUE(hits());
  SceneObject* wall = world.scene().Create("wall");
  wall->SetPosition({-1, 0, -5});
  wall->AddComponent<engine::BoxCollider>();
  wall->layer = 5;
  EXPECT_TRUE(hits());
  wall->layer = model->GetGameObject(hand)->layer;
  EXPECT_FALSE(hits()) << "hidden behind the wall";

  Model* other = graphic->AddModel(owner);
  other->SetData(DOLL);
  other->EnableHitTest(hand);
  // Both dolls stand in the same place, so their hands overlap until the second is moved 3 aside.
  // The chest has no collider and cannot be hit.
  Frames(2);
  EXPECT_TRUE(model->HitTest(other, hand));
  EXPECT_FALSE(model->HitTest(other, "chest"));
  other->SetPosition({3, 0, 0});
  Frames(2);
  EXPECT_FALSE(model->HitTest(other, hand));
  // The wall goes first, so that the miss below can come from nothing but the disabled collider.
  wall->SetActive(false);
  model->DisableHitTest(hand);
  EXPECT_FALSE(hits());
  EXPECT_FALSE(model->GetComponent<engine::Collider>(hand)->enabled());
}

TEST_F(ModelTest, PartsHangElsewhereAndComeBack) {
  SceneObject* first = world.scene().Create("first");
  SceneObject* second = world.scene().Create("second");
  second->SetPosition({0, 8, 0});
  SceneObject* arm = model->GetGameObject("arm_r");
  model->SetPositionOffset({0, 1, 0}, "arm_r");
  model->Hook(first, "arm_r");
  model->Hook(second, "arm_r");
  // Hooking drops the arm's own place and leaves the offset: 8 from the second object and 1 from
  // the offset make 9.
  EXPECT_EQ(arm->position(), Vector3(0, 9, 0));
  // The arm returns to the parent it had in the file, not to the first hook, and keeps its place
  // in the world. GetPosition leaves the offset out, so it reads 8 and not 9.
  model->Hook(nullptr, "arm_r");
  EXPECT_EQ(arm->parent(), model->GetGameObject());
  EXPECT_EQ(arm->position(), Vector3(0, 9, 0));
  EXPECT_EQ(model->GetPosition("arm_r"), Vector3(0, 8, 0));

  EXPECT_EQ(model->GetTag(PartAddress()), "grip");
  model->Hide("arm*");
  // Several parts count as shown when one of them is, which is why showing "arm_r" alone is enough
  // below.
  EXPECT_TRUE(model->IsShown() && !model->IsShown("arm*"));
  model->Show("arm_r");
  EXPECT_TRUE(model->IsShown("arm*"));
}

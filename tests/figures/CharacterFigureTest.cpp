// Figures of the game's own content.
#include "figures/CharacterFigure.h"

#include "engine/Animator.h"
#include "engine/Material.h"
#include "figures/TransformSynchronizer.h"
#include "framework/SystemConfig.h"
#include "graphics/Graphic.h"
#include "masterdata/Store.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector3;
using Hook = CharacterFigure::HookPoint;
using Pedestal = CharacterFigure::PedestalType;
using Pose = CharacterFigure::PoseTypeInGame;

namespace {
// Two records of the master data; the second shows that a figure which was emptied can be filled
// anew.
constexpr int32_t FIRST = 490000100, SECOND = 490026000;
}

// Loads the master data through a store and adds one figure to it as a task. Tests set what they
// want on the figure, call Wait until its parts are loaded, and then look at the models and scene
// objects that came of it.
struct CharacterFigureTest : testing::Test {
  CharacterFigureTest() {
    // The configuration is set before any data is asked for, and the figure is added only when the
    // store has finished waiting for both groups.
    Object::SetSystemConfig(store.world.scene().Create("K4")->AddComponent<SystemConfig>());
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    store.Wait();
    figure = store.owner->AddTask(MakeTask<CharacterFigure>());
  }
  void Wait() {
    // Bounded, so that a figure which never gets ready fails with the store's errors instead of
    // hanging the run.
    for (int i = 0; i < 300 && figure->IsLoading(); ++i) store.Step();
    EXPECT_TRUE(figure->IsReady()) << store.errors;
    store.Step();
  }
  engine::Color ColorOf(const Model* model, const char* property, const MaterialKey& key, const char* part) const {
    const auto material = model->GetMaterial(key, part);
    // Without a material the answer is a colour that no real one equals, so the comparison fails
    // and nothing is dereferenced.
    return material != nullptr ? material->GetColor(property) : engine::Color(-1, -1, -1, -1);
  }
  const Model& pedestal() const {
    // Works only once the figure is ready and has a pedestal, which is the hook's first child.
    const SceneObject* hook = figure->GetRootModel()->GetGameObject(BaseFigure::PEDESTAL_HOOK_PREFAB_NAME);
    return *hook->child(0)->GetComponent<Model>();
  }

  // Declared before the figure, so it is built first and destroyed last.
  Store store;
  engine::Ref<CharacterFigure> figure;
};

TEST_F(CharacterFigureTest, StandsWithAllThatItsRecordNames) {
  int ended = 0;
  figure->SetData(FIRST, Pose::Run, Pedestal::GameTeamColor, [&](CharacterFigure*) { ++ended; });
  figure->SetShaderParamGroup(CharacterFigure::ShaderParamGroup::Game);
  figure->SetTeamColor({60, 140, 230});
  // The parameter group is already chosen, but there is no material to read from before loading,
  // so the answer is 0; the same question gives 0.2 afterwards.
  EXPECT_EQ(figure->GetMaterialPropertyOfFloat("_SpecularIntensity"), 0);
  Wait();
  EXPECT_EQ(ended, 1);
  // Points 8 and 9 are the ones for which this record has no object; all others below Num must
  // have one.
  for (int32_t point = 0; point < +Hook::Num; ++point)
    EXPECT_EQ(figure->GetHookObject(static_cast<Hook>(point)) == nullptr, point == 8 || point == 9) << point;
  EXPECT_EQ(figure->GetHookObject(Hook::None), nullptr);
  EXPECT_EQ(figure->GetBodyModel()->GetAnimationName(), "animation_10004");
  EXPECT_FLOAT_EQ(figure->GetMaterialPropertyOfFloat("_SpecularIntensity"), 0.2f);
  // The team colour was set before the pedestal existed and must reach it once it is loaded.
  EXPECT_EQ(ColorOf(&pedestal(), "_Color", 0, "pedestal"), Color(60, 140, 230).ToEngineColor());
  const CharacterFigureInfo& info = *figure->GetCharacterFigureInfo();
  EXPECT_EQ(ColorOf(figure->GetBodyModel(), "_EditColor0", "body_00", "body"), info.bodyEditColor0.ToEngineColor());

  // The head stands on the neck, wherever the figure goes.
  const Vector3 before = figure->GetHeadModel()->sceneObject()->position();
  figure->SetPosition({10, 0, 0});
  // The pose changes along with the place, which moves the head a little by itself; hence the
  // tolerance of 1 around the 10 units.
  figure->SetPose(Pose::IdleFP);
  store.Step();
  EXPECT_GT(figure->GetHeadHeight(), 3);
  EXPECT_NEAR(figure->GetHeadModel()->sceneObject()->position().x - before.x, 10, 1);

  // The same record again loads nothing; none at all leaves it empty.
  figure->SetData(FIRST);
  EXPECT_FALSE(figure->IsLoading());
  // An ID of -1 empties the figure. Show and SetPose must then do no harm, and hook points answer
  // null.
  figure->SetData(-1);
  figure->Show();
  figure->SetPose(CharacterFigure::PoseCategory::Default, 0);
  EXPECT_EQ(figure->GetID(), -1);
  EXPECT_EQ(figure->GetHookObject(Hook::Top), nullptr);
  figure->SetData(SECOND);
  Wait();
  EXPECT_EQ(figure->GetID(), SECOND);
}

TEST_F(CharacterFigureTest, KeepsWhatIsWishedWhileItLoads) {
  SceneObject* target = store.world.scene().Create("hand");
  target->SetPosition({3, 4, 5});
  figure->SetData(FIRST);
  // One step lets loading begin, so the calls below meet a figure that is neither empty nor ready
  // and must be remembered until it is.
  store.Step();
  figure->Hide();
  figure->HidePedestal();
  figure->Hook(target);
  figure->SetRarity(Define::Rarity::SS);
  Wait();
  const SceneObject* root = figure->GetRootModel()->GetGameObject();
  // Hide does not change what IsShown answers here; it shows in the root object's own active flag.
  EXPECT_TRUE(figure->IsShown());
  EXPECT_FALSE(root->activeSelf());
  EXPECT_EQ(root->position(), Vector3(3, 4, 5));
  // With its pedestal hidden the figure stands at the root's origin. Showing the pedestal lifts it
  // to the hook position again.
  EXPECT_EQ(figure->GetRootModel()->GetPosition(BaseFigure::FIGURE_HOOK_PREFAB_NAME), Vector3());
  figure->ShowPedestal();
  EXPECT_EQ(figure->GetRootModel()->GetPosition(BaseFigure::FIGURE_HOOK_PREFAB_NAME), figure->GetHookPositionOfFigure());
  figure->Show();
  figure->OffHook();
  EXPECT_TRUE(root->activeInHierarchy());
  EXPECT_EQ(root->position(), Vector3());

  // Turned about its head, the figure's head stays where the figure stands.
  figure->SetAnchorPoint(Hook::Top);
  // The anchor moves the root so that the top hook comes to lie near height 0. Taking the anchor
  // away must bring the root back exactly to the origin.
  const Vector3 top = figure->GetHookObject(Hook::Top)->position();
  EXPECT_LT(std::abs(top.y), 1) << top.y;
  figure->SetAnchorPoint(Hook::None);
  EXPECT_EQ(root->position(), Vector3());
}

TEST_F(CharacterFigureTest, RarityPedestalsShowTheirLetters) {
  figure->SetData(FIRST);
  // Asked for while the figure loads, so the pedestal must come up with the right letters from the
  // start. Compared as strings below, since comparing the literals would compare pointers.
  figure->SetRarity(Define::Rarity::SS);
  Wait();
  for (const char* mark : {"e", "d", "c", "b", "a", "s", "ss", "sss"})
    EXPECT_EQ(pedestal().IsShown(mark), mark == std::string("ss")) << mark;
}

TEST_F(CharacterFigureTest, WhatIsWornMovesWithTheBones) {
  SceneObject* body = store.world.scene().Create("body");
  SceneObject* worn = store.world.scene().Create("worn");
  for (SceneObject* top : {body, worn}) store.world.scene().Create("Tail", top);
  store.world.scene().Create("Buckle", worn);
  auto* synchronizer = worn->AddComponent<TransformSynchronizer>();
  synchronizer->AddSynchroObjectInChildren();
  // The object itself counts too: worn, Tail and Buckle make 3. Only Tail gets a source, so
  // RemoveEmpty drops the other two.
  ASSERT_EQ(synchronizer->GetNumOfSynchroObjects(), 3);
  for (int32_t i = 0; i < 3; ++i)
    if (synchronizer->GetSynchroObjectName(i) == "Tail") synchronizer->SetSourceObject(i, body->child(0));
  synchronizer->RemoveEmpty();
  ASSERT_EQ(synchronizer->GetNumOfSynchroObjects(), 1);
  body->child(0)->SetLocalPosition({1, 2, 3});
  store.Step();
  EXPECT_EQ(worn->child(0)->localPosition(), Vector3(1, 2, 3));
  // While disabled, the last copied position stays, although the source has gone back to the
  // origin.
  synchronizer->SetEnabled(false);
  body->child(0)->SetLocalPosition({});
  store.Step();
  EXPECT_EQ(worn->child(0)->localPosition(), Vector3(1, 2, 3));
  synchronizer->SetEnabled(true);
  // The source disappears while the synchronizer is enabled; the next step must get by without it.
  store.world.scene().DestroyNow(body);
  store.Step();
}

}  // namespace Orvane

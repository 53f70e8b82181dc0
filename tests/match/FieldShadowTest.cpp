/*
 * Follows one field shadow task from loading to the end of the object it belongs to. Shadows are
 * projectors in the scene that are brought up to date as the store steps, so each change to the
 * object is followed by a step before the lit projectors are counted.
 */
#include "match/show/FieldShadow.h"

#include "engine/Light.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "masterdata/Fields.h"
#include "masterdata/Store.h"

namespace Orvane {

using engine::Projector;
using engine::Vector3;

TEST(FieldShadowTest, FollowsItsObjectWhileThatIsSeen) {
  Store store;
  Data::LoadGroupOfImportant();
  Data::LoadGroupOfCommon({});
  store.Wait();
  FieldShadow& shadow = *store.owner->AddTask(MakeTask<FieldShadow>());
  const FieldInfo& field = *Data::GetFieldInfo(230000001);
  shadow.SetData(field.fieldShadowInfos, field.shadowColor);
  for (int i = 0; i < 100 && shadow.IsLoading(); ++i) store.Step();
  ASSERT_FALSE(shadow.IsLoading()) << store.errors;
  EXPECT_EQ(store.errors, "");

  engine::SceneObject* object = store.world.scene().Create("stone");
  object->SetPosition({5, 1, -7});
  // Collects afresh on each call, and drops projectors that are switched off, so an empty list
  // means that no shadow is seen.
  const auto lamps = [&] {
    std::vector<Projector*> all;
    store.world.scene().CollectAll(all);
    std::erase_if(all, [](const Projector* lamp) { return !lamp->isActiveAndEnabled(); });
    return all;
  };
  shadow.AddShadow(object, FieldShadow::Type::Figure, Define::RENDER_LAYER_GROUND, 28);
  // A second call for the same object replaces the first: one lamp remains, with 15 in place of 28
  // and the height of entry 2.
  shadow.AddShadow(object, FieldShadow::Type::Ball, Define::RENDER_LAYER_GROUND, 15);
  store.Step();
  ASSERT_EQ(lamps().size(), 1u);
  const Projector& lamp = *lamps()[0];
  const Vector3 above = lamp.sceneObject()->position() - object->position();
  EXPECT_EQ(above, Vector3(0, field.fieldShadowInfos[2]->height, 0));
  EXPECT_LT(lamp.sceneObject()->forward().y, -0.9f);
  EXPECT_EQ(lamp.fieldOfView, 15);
  ASSERT_NE(lamp.material, nullptr);

  object->SetPosition({});
  store.Step();
  // The object is at the origin now, so the lamp's position equals the offset measured before.
  EXPECT_EQ(lamp.sceneObject()->position(), above);
  object->SetActive(false);
  store.Step();
  EXPECT_TRUE(lamps().empty());
  object->SetActive(true);
  // Hiding is separate from the object being active: it is active again, yet stays without a
  // shadow until ShowShadow().
  shadow.HideShadow(object);
  store.Step();
  EXPECT_TRUE(lamps().empty());
  shadow.ShowShadow(object);
  store.Step();
  EXPECT_EQ(lamps().size(), 1u);
  // The shadow is not removed first; the next step has to cope with an object that is gone.
  store.world.scene().DestroyNow(object);
  store.Step();
  EXPECT_TRUE(lamps().empty());

  auto* figure = store.owner->AddTask(MakeTask<CharacterFigure>());
  figure->SetData(490000100);
  for (int i = 0; i < 300 && !figure->IsReady(); ++i) store.Step();
  shadow.AddShadow(figure->GetRootModel(), FieldShadow::Type::Figure, Define::RENDER_LAYER_GROUND, 28);
  store.Step();
  EXPECT_EQ(lamps().size(), 1u);
  figure->Hide();
  store.Step();
  EXPECT_TRUE(lamps().empty()) << "a hidden figure throws no shadow";
}

}  // namespace Orvane

/*
 * Runs two figure texturers side by side and checks that each has its own index, rotation and
 * camera, and that a figure can be exchanged while running.
 */
#include "figures/FigureTexturer.h"

#include "engine/Texture.h"
#include "framework/Define.h"
#include "framework/SystemConfig.h"
#include "graphics/Graphic.h"
#include "masterdata/Store.h"

namespace Orvane {

TEST(FigureTexturerTest, EachFigureHasAPlaceAndACameraOfItsOwn) {
  Store store;
  Object::SetSystemConfig(store.world.scene().Create("K4")->AddComponent<SystemConfig>());
  Data::LoadGroupOfImportant();
  Data::LoadGroupOfCommon({});
  store.Wait();
  const auto add = [&](int32_t characterID) { return store.owner->AddTask(MakeTask<FigureTexturer>(characterID)); };
  const auto wait = [&](const FigureTexturer* texturer) {
    // Bounded, so that a load that never ends fails with the store's errors.
    for (int i = 0; i < 300 && texturer->GetPhase() != FigureTexturer::PHASE_RUN; ++i) store.Step();
    EXPECT_EQ(texturer->GetPhase(), FigureTexturer::PHASE_RUN) << store.errors;
  };
  FigureTexturer *first = add(490000100), *second = add(490000200);
  EXPECT_EQ(first->GetIndex() + 1, second->GetIndex());
  // Set before loading is over, yet turning starts only in the running phase. From 356 at 2 a step
  // come 358 and 360, and then 362 wraps to 2.
  first->SetFigureRotation({0, 356, 0});
  first->SetRotationSpeed(2);
  first->PlayRotation();
  wait(first);
  for (const float angle : {358, 360, 2}) {
    store.Step();
    EXPECT_EQ(first->GetFigureRotation().y, angle);
  }
  for (const FigureTexturer* texturer : {first, second}) {
    const std::vector<Camera*> cameras = Graphic::GetInstance()->GetCameraList(Define::RENDER_LAYER_CHARACTER);
    // Exactly one camera of the layer may draw into each texture.
    EXPECT_EQ(std::ranges::count(cameras, texturer->GetTexture(), &Camera::GetRenderTexture), 1);
  }

  first->ChangeFigure(490000100, Define::Rarity::None);
  // Follows another change without a step between; the texturer must be loading again at once.
  first->ChangeFigure(490000300, Define::Rarity::A);
  EXPECT_EQ(first->GetPhase(), FigureTexturer::PHASE_LOAD);
  wait(first);
  first->Exit();
  second->Exit();
  store.Step();
}

}  // namespace Orvane

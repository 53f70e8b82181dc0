// What screens ask of their layouts: parts by name, long lists, and thousands of drawables of which some move.
#include "Allocations.h"
#include "Frames.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "framework/SystemConfig.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "graphics/PlaneSprite.h"
#include "ui/MenuSprite.h"
#include "ui/MenuSpriteInfo.h"

using namespace Orvane;

namespace {

// What a menu needs around it: a world, the system configuration and a camera that looks at the
// layouts from the front. Show turns a layout into a menu sprite.
struct Stage {
  Stage() {
    Object::SetSystemConfig(world.scene().Create("K4")->AddComponent<SystemConfig>());
    camera->orthographic = true;
    camera->orthographicSize = 568;
    camera->sceneObject()->SetPosition({0, 0, -100});
  }
  MenuSprite* Show(std::string_view layout) {
    // The instance only serves as a source: the sprite takes its data from the MenuSpriteInfo, and
    // the instance is destroyed at once. Only a sprite with a canvas of its own is given the
    // camera.
    engine::SceneObject* source = engine::Resources::Get().Load<engine::Template>(layout)->Instantiate();
    auto* sprite = Graphic::GetInstance()->AddMenuSprite();
    sprite->SetDataByMenuSpriteInfo(source->GetComponent<MenuSpriteInfo>());
    world.scene().DestroyNow(source);
    if (auto* canvas = sprite->GetGameObject()->GetComponent<engine::Canvas>()) canvas->worldCamera = camera;
    return sprite;
  }

  engine::World world;
  // Must stay below the world, as its initializer creates the camera in that scene.
  engine::Camera* camera = world.scene().Create("camera")->AddComponent<engine::Camera>();
};

/// A part that has been asked for before.
template <class F>
void AskPart(benchmark::State& state, F f) {
  Stage stage;
  MenuSprite* sprite = stage.Show("MenuPrefabs/Trials/training");
  double sum = 0;
  // The first question goes uncounted, so that anything set up on first use stays out of the
  // allocations.
  f(*sprite, 0);
  const int64_t before = Allocations();
  int count = 0;
  // The number runs from 1 to 63, then to 0 and round again, so two calls in a row never get the
  // same one.
  for (auto _ : state) sum += f(*sprite, ++count & 63);
  // A total, not an average: one allocation per round would show as the number of rounds.
  state.counters["allocations"] = double(Allocations() - before);
  state.counters["checksum"] = sum / double(state.iterations());
}

void FillOfPart(benchmark::State& state) {
  AskPart(state, [](MenuSprite& sprite, int i) {
    sprite.SetFillAmount(float(i) / 64, "ring");
    return 1;
  });
}
BENCHMARK(FillOfPart);
void PlaceOfPart(benchmark::State& state) {
  AskPart(state, [](MenuSprite& sprite, int) { return sprite.GetSize({"ball", "stage"}).x; });
}
BENCHMARK(PlaceOfPart);
void StateOfWidget(benchmark::State& state) {
  AskPart(state, [](MenuSprite& sprite, int) { return sprite.IsButtonDecided("button_attack") ? 1 : 0; });
}
BENCHMARK(StateOfWidget);

/// Five thousand rows on the move, 12 of them seen.
void ListFrame(benchmark::State& state) {
  Stage stage;
  MenuSprite* sprite = stage.Show("MenuPrefabs/Trials/training");
  // Hiding comes first, since the pattern also covers the page that is shown next.
  sprite->Hide("page_*");
  sprite->Show("page_lists");
  // Fills a row from its index alone, so any of the row sprites can stand for any place in the
  // list.
  sprite->SetScrollItemCallBack([](MenuSprite* row, int32_t index) {
    constexpr std::string_view NAMES[] = {"Goalkeeper", "Defender", "Midfielder", "Forward"};
    row->SetText(NAMES[index % 4], "text_name");
    row->SetToggle(index % 3 == 0);
  });
  // Sixteen sprites serve all 5000 rows; with 12 in sight, four are to spare.
  for (int i = 0; i < 16; i++) sprite->AddScrollItem(stage.Show("MenuPrefabs/Trials/row"), 32, "scroll_view");
  sprite->SetScrollItemMax(5000);
  stage.world.Step(5, 5);
  const int64_t before = Allocations();
  for (auto _ : state) {
    sprite->SetScrollVelocity(-600);
    // Back to the top before the list runs out, so that the timed frames keep scrolling. The jump
    // is not timed, but its allocations are counted.
    if (sprite->GetScrollIndexOfFirstItem() > 4900) {
      state.PauseTiming();
      sprite->SetScrollValue(0);
      stage.world.Step(1, 1);
      state.ResumeTiming();
    }
    stage.world.Step(1, 1);
  }
  state.counters["allocations"] = double(Allocations() - before) / double(state.iterations());
  // The checksum comes from a run of its own, 100 steps from the top, because the number of timed
  // rounds differs from run to run.
  sprite->SetScrollValue(0);
  stage.world.Step(1, 1);
  for (int i = 0; i < 100; i++) {
    sprite->SetScrollVelocity(-600);
    stage.world.Step(1, 1);
  }
  state.counters["checksum"] = sprite->GetScrollValue();
}
BENCHMARK(ListFrame)->Unit(benchmark::kMicrosecond);

/// Models, planes and menu sprites in equal numbers. Every fifteenth moves.
void DrawablesFrame(benchmark::State& state) {
  Stage stage;
  Graphic* graphic = Graphic::GetInstance();
  std::vector<TransformableObject*> drawables;
  for (int i = 0; i < 1000; i++) {
    drawables.push_back(graphic->AddModel());
    drawables.push_back(graphic->AddPlaneSprite());
    drawables.push_back(graphic->AddMenuSprite());
  }
  // Indices go model, plane, menu sprite, and 15 is a multiple of 3, so the ones that move are
  // models: 200 of the 3000 drawables.
  for (size_t i = 0; i < drawables.size(); i += 15)
    drawables[i]->MovePosition({100, 50, 0}, {60, Interpolation::Mode::Sub, Interpolation::LoopType::PingPong});
  RunFrames(state, stage.world);
  float sum = 0;
  // Counts what is still moving after the run: 200 if none has come to rest.
  for (const TransformableObject* drawable : drawables) sum += drawable->IsPositionMoving() ? 1.0f : 0.0f;
  state.counters["checksum"] = sum;
}
BENCHMARK(DrawablesFrame)->Unit(benchmark::kMicrosecond);

}  // namespace

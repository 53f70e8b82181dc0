/*
 * Swings a puppet sprite about the middle of the screen, with keys to tune the motion. TestSceneA
 * works in two phases: Load asks for prefab and sprite collection, waits and builds the sprite,
 * then Play reads the keys and places the sprite in each update.
 */
#include "assets/ResourceLoader.h"
#include "framework/HwKeyboard.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "graphics/Graphic.h"
#include "scenes/Menus.h"

using namespace Orvane;

namespace {

constexpr std::string_view PREFAB_NAME = "MenuPrefabs/Stickpuppets/stickpuppet_0000101",
                           COLLECTION_NAME = "Spritecollections/Stickpupets/stickpuppet_0000101";

/// The keys 2 to 9 change how fast and how far it swings, up and down or to the sides; space begins anew.
class TestSceneA final : public Task {
 public:
  void OnAwake() override {
    SetName("TestSceneA");
    SetPhase(PHASE_LOAD);
  }
  void OnUpdate() override { GetPhase() == PHASE_LOAD ? Load() : Play(); }

 private:
  enum : int32_t { PHASE_IDLE, PHASE_LOAD, PHASE_PLAY };

  void Load() {
    // Phase time is 0 only in the first update of the phase, so both files are asked for once;
    // later updates just wait for them.
    if (GetPhaseTime() == 0) {
      resourceLoader()->LoadRsPrefab(PREFAB_NAME, this);
      resourceLoader()->LoadRsSpriteCollection(COLLECTION_NAME, this);
    } else if (!resourceLoader()->IsLoading()) {
      f_sprite = graphic()->AddMenuSprite(this);
      f_sprite->SetData(PREFAB_NAME);
      f_sprite->SetName("Puppet");
      f_sprite->SetCollection(COLLECTION_NAME, "face");
      f_sprite->SetRenderLayer(8);
      SetPhase(PHASE_PLAY);
    }
  }

  void Play() {
    const HwKeyboard& keys = *input()->hwKeyboard;
    const struct {
      int64_t up, down;
      // A reference, so the loop below changes the fields themselves.
      float& value;
      float step;
    } controls[] = {{HwKeyboard::KEY_2, HwKeyboard::KEY_3, f_widthSpeed, 1}, {HwKeyboard::KEY_8, HwKeyboard::KEY_9, f_heigthSpeed, 1},
                    {HwKeyboard::KEY_4, HwKeyboard::KEY_5, f_width, 10}, {HwKeyboard::KEY_6, HwKeyboard::KEY_7, f_heigth, 10}};
    // Keys count when released. The first of a pair adds the step, the second takes it away, and
    // both at once cancel out: releasing 4 takes f_width from 100 to 110.
    for (const auto& control : controls)
      control.value += control.step * static_cast<float>(keys.IsKeyUp(control.up) - keys.IsKeyUp(control.down));
    if (keys.IsKeyUp(HwKeyboard::KEY_SPACE)) f_time = 30, f_widthSpeed = f_heigthSpeed = 5, f_width = 100, f_heigth = 0;
    const auto time = static_cast<float>(GetPhaseTime());
    // The place is computed from the phase time and not from the last place, so no error adds up.
    // With speed 5 and f_time 30, a full swing takes 2π · 6, about 38 units of phase time. A
    // height of 0 leaves a purely sideways motion.
    f_sprite->SetPosition({Mathf::Sin(f_widthSpeed / f_time * time) * f_width, Mathf::Cos(f_heigthSpeed / f_time * time) * f_heigth, 0});
  }

  engine::Ref<MenuSprite> f_sprite;
  float f_widthSpeed = 5, f_heigthSpeed = 5, f_width = 100, f_heigth = 0, f_time = 1;
};

class PuppetMain final : public TrialMain {
  void Begin() override { AddTask(MakeTask<TestSceneA>()); }
};

}  // namespace

void BuildPuppet(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<PuppetMain>(); });
}

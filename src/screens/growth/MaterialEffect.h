#pragma once

#include "engine/Delegate.h"
#include "framework/Task.h"
#include "player/Strengthening.h"
#include "ui/MenuSprite.h"

#include <vector>

namespace Orvane {

/// A character takes in what makes it stronger: the items fall onto its panel and burst, their light gathers at the figure
/// and flies to what grows. "places_character_strengthening" in the panel's layout says where the figure is.
/// It ends by itself, and everything that was played on it as well.
class MaterialEffect final : public Task {
 public:
  static constexpr size_t ICON_MAX = 20;
  /// For the screen to load.
  static constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Effects/effect_character_gimmick_collider",
                                                 "MenuPrefabs/Effects/effect_character_gimmick_icon",
                                                 "MenuPrefabs/Effects/effect_character_adsorp"};
  using Targets = std::vector<engine::Ref<engine::SceneObject>>;
  using Absorbed = engine::Delegate<void(MaterialEffect&)>;

  /// Without targets the light goes out at the figure. `absorbed` is called when it has arrived.
  MaterialEffect(MenuSprite& panel, const StrengtheningMaterials& materials, Targets targets, Absorbed absorbed);

  /// A layout that the screen has loaded opens at a place of the panel.
  void Play(std::string_view layout, const PartAddress& place) { Play(layout, f_panel->GetGameObject(place)); }
  void Play(std::string_view layout, engine::SceneObject* place);

  void OnAwake() override { SetName("MaterialEffect"); }
  void OnUpdate() override;

 private:
  MenuSprite* Add(std::string_view layout, engine::SceneObject* place);
  /// Where something stands, as seen from where the icons come together.
  engine::Vector3 PlaceOf(const engine::SceneObject* object) const;
  void Drop();
  void Burst();
  void Shine();
  void Swing();
  bool IsPlaying() const;

  const engine::Ref<MenuSprite> f_panel;
  std::vector<int32_t> f_itemIDs;
  const Targets f_targets;
  const Absorbed f_absorbed;
  engine::Ref<engine::SceneObject> f_center;
  std::vector<engine::Ref<MenuSprite>> f_icons, f_lights, f_played;
  int32_t f_time = 0;
};

}  // namespace Orvane

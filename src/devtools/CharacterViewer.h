#pragma once

#include "engine/Scene.h"
#include "engine/Vector.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class AnimationController;
class Template;
class Texture;
}  // namespace engine

namespace Orvane {

/// Puts a figure together from any parts and looks, without master data, and turns it about. Content sets the fields, and
/// whatever changes while it runs is put on at once.
class CharacterViewer final : public engine::Component {
 public:
  DECLARE_CLASS()
  using Prefab = std::shared_ptr<engine::Template>;
  using Picture = std::shared_ptr<engine::Texture>;

  enum class Pose : int32_t { Animation_0, Animation_1, Animation_2, Animation_3, Animation_4 };
  /// A place on the body for each.
  static constexpr size_t ACCESSORY_NUM = 21;

  int32_t pose = 0;
  /// Degrees per second.
  float viewSpeed = 8;
  engine::Color colorEditA{1, 1, 1, 1}, colorEditB{1, 1, 1, 1}, colorEditC{1, 1, 1, 1}, uniformNumberColor{1, 1, 1, 1};
  bool shownPedestal = true;
  Prefab bodyPrefab, headPrefab, auraPrefab;
  std::array<Prefab, ACCESSORY_NUM> accessoriesPrefabs;
  Picture clothesTexture, clothesTextureNormal, clothesTextureMask, uniformNumberTexture;
  std::shared_ptr<engine::AnimationController> animationController;

  void HandleFrame() override;

 private:
  struct Part {
    Prefab prefab;
    engine::Ref<engine::SceneObject> object;
  };
  struct Looks {
    std::array<Picture, 4> textures;
    std::array<engine::Color, 4> colors;

    bool operator==(const Looks&) const = default;
  };

  void Stand();
  /// True when something else is there now.
  bool Renew(Part& part, const Prefab& prefab);
  void HangOnBody(const Part& part, std::string_view hookName) const;
  void Dress(const Looks& looks) const;
  void Animate(bool bodyChanged);

  engine::Ref<engine::SceneObject> f_root, f_hookFigureObject, f_pedestal;
  engine::Vector3 f_hookFigurePosition;
  float f_rotation = 0;
  Part f_body, f_head, f_aura;
  std::array<Part, ACCESSORY_NUM> f_accessories;
  Looks f_looks;
  std::shared_ptr<engine::AnimationController> f_controller;
  int32_t f_pose = -1;
};

}  // namespace Orvane

#pragma once

#include "ui/Tips.h"

#include <vector>

namespace Orvane {

class CharacterFigure;
class Model;

/// The entrance to the pitch: the player's five wait there while the match is built.
class GameTips final : public Tips {
 public:
  static constexpr std::string_view MODEL_ENTRANCE = "ModelPrefabs/Games/Commons/field_entrance";

  void OnLoad() override;
  void OnLoaded() override;
  void OnUpdate() override;

 private:
  void AddFigures();
  /// Each steps in as soon as it stands.
  void PlaceFigure(CharacterFigure& figure, size_t place) const;

  engine::Ref<Model> f_entrance;
  std::string_view f_cameraAngle;
  /// Those who are still awaited are null no longer than they load.
  std::vector<engine::Ref<CharacterFigure>> f_figures;
  std::vector<bool> f_figureSets;
};

}  // namespace Orvane

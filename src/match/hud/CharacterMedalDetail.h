#pragma once

#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"

namespace engine {
class SceneObject;
}

namespace Orvane {

class CharacterEntity;
class MenuSprite;

/// A plate over a medal: what the character is, how strong it is, and what ails it for how many turns.
class CharacterMedalDetail final : public Task {
 public:
  using ViewMode = MedalDetailViewMode;
  using Vector3 = engine::Vector3;

  static constexpr const char* DETAIL_PREFAB_NAME = "MenuPrefabs/Systems/medal_detail";

  /// The layout has been loaded. The plate begins hidden.
  void CreateSprites();
  /// Strong enemies keep to themselves how strong they are.
  void SetCharacter(const CharacterEntity& characterEntity, bool strengthUnknown);
  // What has no sign leaves the last one.
  void SetFieldPosition(Define::FieldPosition fieldPosition);
  void SetAttribute(Define::Attribute attribute);
  void SetRarity(Define::Rarity rarity);
  void SetLevel(int32_t level);
  void SetLevelUnknown();
  void SetLimitBreakCount(int32_t limitBreakCount);
  void SetLimitBreakCountUnknown();
  void SetStatusCondition(Define::StatusCondition type, int32_t turnCount);
  bool IsStatusConditionVisibled() const { return f_statusIconVisibled; }
  void SetViewMode(ViewMode viewMode);
  ViewMode GetViewMode() const { return f_viewMode; }

  /// Over a place of the pitch.
  void SetPosition(const Vector3& position);
  /// On the screen.
  void SetPositionMenu(const Vector3& position);
  /// Whether it is seen over that place of the pitch.
  bool Covers(const Vector3& position) const;
  void SetDrawPriority(int32_t drawPriority);
  void Show();
  void Hide();
  void Hook(engine::SceneObject* hookObject);

  void OnAwake() override { SetName("CharacterMedalDetail"); }

 private:
  engine::Ref<MenuSprite> f_detailSprite;
  ViewMode f_viewMode = ViewMode::None;
  Vector3 f_position;
  bool f_statusIconVisibled = false;
};

}  // namespace Orvane

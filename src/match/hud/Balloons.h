#pragma once

#include "engine/EnumArray.h"
#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "framework/Task.h"

#include <span>
#include <vector>

namespace Orvane {

class MenuSprite;

/// Hangs over something on the pitch, or under it, for the whole match, and opens and closes many times. Closed, it costs
/// nothing.
class FieldObjectBalloon : public Task {
 public:
  enum class HookPosition : int32_t { Top, Bottom, Num };

  /// Where the thing is that it follows.
  virtual void SetPosition(const engine::Vector3& position) { f_rootPosition = position; }
  /// An open balloon shows its present data again only when forced.
  void Open(bool force);
  void Close();
  bool IsOpened() const { return f_opened; }
  /// The view looks from the other side.
  void Rotate(bool rotated);
  /// One that takes turns between words begins with the first of them.
  void ResetAnimationTime();
  HookPosition GetHookPosition() const { return f_hookPosition; }
  /// Whether it lies over words of that size there.
  bool Covers(const engine::Vector3& menuPosition, const engine::Vector2& size) const;

  void OnAwake() override { OnMenuSpriteCreate(); }
  void OnStart() override;
  void OnUpdate() override;
  void OnUpdateBeforeRender() override;

 protected:
  virtual void OnMenuSpriteCreate() {}
  virtual void OnAnimationUpdate(int32_t animationTime) {}
  virtual void OnOpen() {}
  virtual void OnClose() {}

  /// As the player sees it.
  HookPosition ToShown(HookPosition hookPosition) const;
  /// One for each layout, hidden.
  void CreateSprites(std::span<const char* const> layouts);
  /// Only that sprite, above or below; none for -1.
  void ShowSprite(int32_t index);
  /// A triangle wave of so many ticks, by which the balloon dances over and under its place.
  static void Bob(MenuSprite& sprite, int32_t time, int32_t step, float stepHeight);

  std::vector<engine::Ref<MenuSprite>> f_sprites;
  HookPosition f_hookPosition = HookPosition::Top;
  int32_t f_animationTime = 0;

 private:
  bool f_opened = false, f_rotated = false;
  engine::Vector3 f_rootPosition;
};

/// What the one who has the ball may do with it.
class BallBalloon final : public FieldObjectBalloon {
 public:
  enum class GuideType : int32_t { None = -1, Pass, Throw, Num };
  static constexpr const char* PREFAB_NAME = "MenuPrefabs/Effects/effect_game_balloon_ball_0";

  void SetData(GuideType guideType, HookPosition hookPosition);
  GuideType GetGuideType() const { return f_guideType; }

 protected:
  void OnMenuSpriteCreate() override;
  void OnAnimationUpdate(int32_t animationTime) override;
  void OnOpen() override { ShowSprite(+f_guideType); }
  void OnClose() override { ShowSprite(-1); }

 private:
  GuideType f_guideType = GuideType::None;
};

/// What a character could do, while the side that has the ball aims. The medal has loaded its layouts.
class MedalBalloon final : public FieldObjectBalloon {
 public:
  enum class GuideType : int32_t {
    None = -1, PassCombo, Pass, PassRecieve, PassComboAndPassRecieve, SpecialMove, OK, Throwing, ComboShoot, Num
  };
  /// Grey for the side that does not play.
  enum class Color : int32_t { Normal, Gray, Num };

  static std::span<const char* const> PrefabNames();

  /// True when it would look different from when it was opened last.
  bool SetData(GuideType guideType, HookPosition hookPosition, Color color);
  /// Kinds of special moves gather while it stays open, and take turns.
  void Open(Define::SpecialMoveType specialMoveType = Define::SpecialMoveType::None);
  GuideType GetGuideType() const { return f_guideType; }

 protected:
  void OnMenuSpriteCreate() override;
  void OnAnimationUpdate(int32_t animationTime) override;
  void OnOpen() override;
  void OnClose() override;

 private:
  void ShowMove(int32_t specialMoveType);
  /// Ticks of what takes turns.
  int32_t CalcAnimationTimeMax() const;

  GuideType f_guideType = GuideType::None;
  Color f_color = Color::Normal;
  bool f_changed = false;
  engine::EnumArray<Define::SpecialMoveType, bool> f_animationFlags;
  int32_t f_animationIndex = 0;
};

}  // namespace Orvane

/*
 * Declares the thumbnail figure that screens place, fill and switch on and off. A screen chooses a
 * character with one of the two data methods, then adjusts signs, position and animation, mostly
 * by calls passed straight to the one sprite. Laying out a character hides the optional signs, so
 * signs such as the lock have to be switched on after the data is set.
 */
#pragma once

#include "framework/DefineTypes.h"
#include "framework/Task.h"
#include "ui/MenuSprite.h"

#include <string>

namespace Orvane {

class CharacterEntity;
struct CharacterInfo;

/// A figure as a picture on a pedestal, with signs around it: rarity, attribute, place on the pitch, level.
class Figure2D final : public Task {
 public:
  using Vector3 = engine::Vector3;

  // Selected greys the character's picture; the pedestal and the signs keep their colours.
  enum class ColorType : int32_t { Default, Selected };
  // The order matches ImageNameGuides in the source file, so a new value needs its image name at
  // the same place there.
  enum class GuideType : int32_t { New, Rankup, LevelCap };

  /// Whoever adds a figure loads it before.
  static constexpr std::string_view FIGURE_MENU_SPRITE_NAME = "MenuPrefabs/Systems/child_figure";
  // OnUpdate leaves the loading phase by itself once the textures have arrived.
  static constexpr int32_t PHASE_WAIT = 0, PHASE_LOAD_CHARACTER = 1;

  /// One that the player has. Without `load` it is built at once, and its pictures come when they have loaded.
  void SetData(int32_t characterID, Define::Rarity rarity, bool load, bool open, bool largeTexture, bool isTeamEdit);
  /// Any character, as it is when it is new.
  void SetInitialData(int32_t characterID, Define::Rarity rarity, bool load, bool open, bool largeTexture);
  // For changes of rarity, level or limit break on the character already shown; nothing is loaded.
  void RefreshParameter(const CharacterEntity& characterEntity);
  // Uses the name that SetCharacter worked out last, so a character has to be set before.
  void SetPedestalTexture() { f_sprite->SetTexture(f_pedestalName, "pedestal"); }
  // Depends on f_rarity as well as on the arguments, so the same character can give different
  // names.
  std::string GetPedestalTextureName(const CharacterInfo& characterInfo, Define::TextureSize textureSize) const;
  static bool IsUsedCharacter(int32_t characterID);
  /// -1 for nobody.
  int32_t GetCharacterID() const { return f_characterID; }
  // Tells whether the loading phase is over, not whether a character has been set.
  bool IsReady() const { return GetPhase() == PHASE_WAIT; }

  void Show();
  void Hide();
  bool IsShown() const { return f_sprite->IsShown(); }
  void Open() { f_sprite->PlayAnimation("open", 0, true); }
  void Close() { f_sprite->PlayAnimation("close"); }
  std::string GetAnimationName() const { return f_sprite->GetAnimationName(); }
  bool IsAnimating() const { return f_sprite->IsAnimating(); }

  // Signs
  void ShowStatus();
  void HideStatus();
  // Works on the "guide" part, whose image SetGuideType selects; the "new" part belongs to
  // ShowStatus.
  void ShowStatusNew() { f_sprite->Show("guide"); }
  void HideStatusNew() { HideSign("guide"); }
  void ShowStatusAttribute() { f_sprite->Show("attribute"); }
  void HideStatusAttribute() { HideSign("attribute"); }
  void ShowStatusPosition() { f_sprite->Show("position"); }
  void HideStatusPosition() { HideSign("position"); }
  void ShowStatusRarity() { f_sprite->Show("rarity"); }
  void HideStatusRarity() { HideSign("rarity"); }
  void ShowStatusLebel();
  void HideStatusLevel();
  void ShowStatusLimit() { f_sprite->Show("limit_base"); }
  void HideStatusLimit() { HideSign("limit_base"); }
  void ShowStatusLocked() { f_sprite->Show("locked"); }
  void HideStatusLocked() { HideSign("locked"); }
  void SetGuideType(GuideType guideType);
  void SetEquipment(bool equip) { f_sprite->SetShown(equip, "guide_equipment"); }
  void SetColor(ColorType colorType);

  // As a part of a screen
  bool HitTest(const engine::Vector2& touchPoint) const { return f_sprite->HitTest(touchPoint); }
  // Switches touch testing and the button together, unlike Init, which leaves the button off.
  void EnableHitTest();
  void DisableHitTest();
  void Hook(engine::SceneObject* gameObject);
  void EnableCanvasOverrideSorting() { SetOverrideSorting(true); }
  void DisableCanvasOverrideSorting() { SetOverrideSorting(false); }
  void SetDrawPriority(int32_t drawPriority) { f_sprite->SetDrawPriority(drawPriority); }
  void SetRenderLayer(int32_t renderLayer) { f_sprite->SetRenderLayer(renderLayer); }
  void SetScale(const Vector3& scale) { f_sprite->SetScale(scale); }
  // Resets the scale alone; position, colour and signs stay.
  void Reset() { f_sprite->SetScale(Vector3::One()); }
  engine::SceneObject* GetGameObject(std::string_view objectName) const { return f_sprite->GetGameObject(objectName); }
  const Vector3& GetPosition() const { return f_sprite->GetPosition(); }
  Vector3 GetPositionByAbsolute() const { return f_sprite->GetPositionByAbsolute(); }
  void SetPosition(const Vector3& position);
  // Stops a running move of the addressed part only, before placing it.
  void SetPosition(const Vector3& position, const PartAddress& address);
  void MovePosition(const Vector3& position, const MoveTiming& timing, const PartAddress& address = {});
  bool IsPositionMoving(const PartAddress& address = {}) const;

  void OnAwake() override;
  void OnUpdate() override;

 private:
  /// What the signs tell.
  struct Values {
    // Has no default, so whoever builds the values must give a rarity.
    Define::Rarity rarity;
    // The defaults describe a new character; -1 means there is no limit break image to set.
    int32_t level = 1, limitBreakCount = -1;
  };

  void Init();
  void SetCharacter(const CharacterInfo& characterInfo, const Values& values, bool load, Define::TextureSize textureSize);
  void BuildLayout();
  void RequestTextures();
  void ShowPictures();
  void SetOverrideSorting(bool enabled);
  void ShowValues(const Values& values);
  // Addresses the sign by its own name and "view_1" together, as ShowStatus does when showing.
  void HideSign(std::string_view part) { f_sprite->Hide({part, "view_1"}); }

  // Created in Init and used everywhere else without a null check.
  engine::Ref<MenuSprite> f_sprite;
  // Selects the pedestal picture and may differ from the rarity on the sign.
  Define::Rarity f_rarity = Define::Rarity::E;
  // Both are requested in one call. An empty texture name means there is no earlier picture to
  // release.
  std::string f_textureName, f_pedestalName;
  int32_t f_characterID = -1;
  // f_open is kept because the pictures may appear frames after the request, and f_overrideSorting
  // because a rebuilt layout needs it again.
  bool f_open = false, f_overrideSorting = false;
};

}  // namespace Orvane

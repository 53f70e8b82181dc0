#pragma once

#include "engine/EnumArray.h"
#include "framework/DefineTypes.h"
#include "framework/Task.h"
#include "ui/MenuSprite.h"

#include <string>

namespace Orvane {

class CharacterEntity;
struct CharacterFigureInfo;
struct CharacterInfo;

/// One character in a list: a figure on its pedestal with signs around it. It hangs where its screen hooks it, and shows
/// a sign of loading until its pictures are there.
class FigureThumbnail final : public Task {
 public:
  using Vector3 = engine::Vector3;

  enum class Parts : int32_t {
    Attribute, FieldPosition, Rarity, Level, LevelBase, Limit, Mark, Selected, Favorite, Rankup, LevelCap, Silhouette,
    Power, Event, ProvisionalContract, Num
  };
  enum class Animation : int32_t { Wait, Open, Close, AlphaIn, AlphaOut, Fall, Num };
  enum class TextureSize : int32_t { Small, Large };
  enum class DisplayColor : int32_t { Normal, Selected };
  enum class MarkImage : int32_t { New, RankUp, LevelCap };

  /// What the owner hears of touches.
  struct Callbacks {
    ButtonCallback decided, downed, touched, canceled;
  };
  /// Who is shown, and as what.
  struct Look {
    int32_t characterID = -1;
    Define::Rarity rarity = Define::Rarity::E;
    int32_t level = 1, limitBreakCount = 0;

    static Look Of(const CharacterEntity& characterEntity);
  };

  /// The owner loads it before it adds a thumbnail.
  static constexpr std::string_view FigurePrefab = "MenuPrefabs/Systems/child_figure";

  explicit FigureThumbnail(const Look& look, Animation startAnimation = Animation::Wait,
                           TextureSize textureSize = TextureSize::Small, Callbacks callbacks = {});

  /// The same character gets its values alone, unless `loadForce` wants its pictures anew.
  void ChangeCharacter(const Look& look, Animation startAnimation, TextureSize textureSize, bool loadForce);
  int32_t GetCharacterID() const { return f_look.characterID; }
  Define::Rarity GetRarity() const { return f_look.rarity; }
  int32_t GetLevel() const { return f_look.level; }

  // Values
  void SetRarity(Define::Rarity rarity);
  /// The rank that the character could rise to takes turns with its own.
  void SetRankupRarity(Define::Rarity rarity) { f_rankupRarity = rarity; }
  void SetLevel(int32_t level);
  void SetLimitBreak(int32_t count);
  void SetFieldPosition(Define::FieldPosition fieldPosition);
  void SetAttribute(Define::Attribute attribute);
  void SetMarkImage(MarkImage markImage);
  /// Both stand at the same place.
  void SetPower(int32_t power);
  void SetFan(int32_t fan);
  void ChangeFavorite(bool hidden);
  void SetDisplayColor(DisplayColor displayColor);
  void SetEventType(Define::EventTypeSort eventType);

  // Parts. `Num` is all of them; the power stays away until it is asked for by name.
  void ShowParts(Parts parts);
  void HideParts(Parts parts);
  void SetPartsShown(Parts parts, bool shown) { shown ? ShowParts(parts) : HideParts(parts); }
  void ShowSilhouette() { f_menuSprite->Show("figure_silhouette"); }
  void HideSilhouette() { f_menuSprite->Hide("figure_silhouette"); }
  void SetSilhouetteColor(const Color& color) { f_menuSprite->SetColor(color, "figure_silhouette"); }
  /// Those who are chosen sit on a power-up board, not in the team.
  void ShowBoardSign() {
    f_menuSprite->Hide({"text", "guide_equipment"});
    f_menuSprite->Show({"text_board", "guide_equipment"});
  }
  void ShowPedestal() { f_menuSprite->Show("pedestal"); }
  void HidePedestal() { f_menuSprite->Hide("pedestal"); }
  /// In grey.
  void ShowFigureSaturation();
  void HideFigureSaturation();
  /// As its sheet has it, for where there is room for the whole picture.
  void PlaceFigure(const CharacterFigureInfo& info);

  // Touch
  void EnableHit() { SetHit(true); }
  void DisableHit() { SetHit(false); }
  bool HitTest(const engine::Vector2& screenPosition) const { return f_menuSprite->HitTest(screenPosition); }
  void EnableButton() { f_menuSprite->EnableButton(); }
  void DisableButton() { f_menuSprite->DisableButton(); }
  /// -1 for silence.
  void SetFigureButtonSound(int32_t no) { f_menuSprite->SetButtonSound(no, ButtonStatus::Decided, "button_figure"); }

  // Place and look as a whole
  void Show() { f_menuSprite->Show(); }
  void Hide() { f_menuSprite->Hide(); }
  bool IsShown() const { return f_menuSprite->IsShown(); }
  void PlayAnimation(Animation animation);
  bool IsAnimating() const { return f_menuSprite->IsAnimating(); }
  void SetPosition(const Vector3& position) { f_menuSprite->SetPosition(position); }
  const Vector3& GetPosition() const { return f_menuSprite->GetPosition(); }
  void MovePosition(const Vector3& position, const MoveTiming& timing) { f_menuSprite->MovePosition(position, timing); }
  bool IsPositionMoving() const { return f_menuSprite->IsPositionMoving(); }
  void CancelMovePosition() { f_menuSprite->CancelMovePosition(); }
  void SetScale(const Vector3& scale) { f_menuSprite->SetScale(scale); }
  void MoveScale(const Vector3& scale, int32_t time) { f_menuSprite->MoveScale(scale, {time}); }
  void SetAlpha(float alpha) { f_menuSprite->SetAlpha(alpha); }
  void SetRenderLayer(int32_t renderLayer) { f_menuSprite->SetRenderLayer(renderLayer); }
  int32_t GetRenderLayer() const { return f_menuSprite->GetRenderLayer(); }
  void SetDrawPriority(int32_t drawPriority) { f_menuSprite->SetDrawPriority(drawPriority); }
  int32_t GetDrawPriority() const { return f_menuSprite->GetDrawPriority(); }
  /// Hangs it under another object; null brings it back.
  void Hook(engine::SceneObject* sceneObject, bool canvasOverrideSortingEnabled);
  void EnableCanvasOverrideSorting() { f_menuSprite->EnableCanvasOverrideSorting(); }
  void DisableCanvasOverrideSorting() { f_menuSprite->DisableCanvasOverrideSorting(); }
  engine::SceneObject* GetSceneObject(std::string_view name) const { return f_menuSprite->GetGameObject(name); }
  /// Whose pictures the next ones are.
  void SetParent(Task* parent) { f_parent = parent; }

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void LoadPictures();
  void LoadPedestal();
  void ShowValues();
  void SetHit(bool enabled);
  void UpdateLoading();
  void UpdateMarks();

  engine::Ref<MenuSprite> f_menuSprite;
  Look f_look;
  Define::Rarity f_rankupRarity{};
  Animation f_startAnimation, f_animation = Animation::Wait;
  TextureSize f_textureSize;
  Callbacks f_callbacks;
  const CharacterInfo* f_characterInfo = nullptr;
  int32_t f_power = 0;
  DisplayColor f_displayColor = DisplayColor::Normal;
  MarkImage f_markImage = MarkImage::New;
  bool f_textureLoading = false;
  std::string f_figureTextureName, f_pedestalTextureName;
  /// Let go once the next one shows.
  std::string f_unloadFigureTextureName;
  engine::Ref<Task> f_parent;
};

}  // namespace Orvane

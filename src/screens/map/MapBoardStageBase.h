#pragma once

#include "engine/Vector.h"
#include "framework/Color.h"
#include "framework/DefineTypes.h"
#include "framework/Task.h"
#include "graphics/PartAddress.h"
#include "ui/MenuSpriteTypes.h"

#include <array>
#include <optional>
#include <span>

namespace Orvane {

class OpenItemEffect;
class Sprite;
class StageUnlockEffect;
struct StageInfo;

/// A stage on a board: a tile with its number, and what stands on it. It knows from the player's progress how it looks, and
/// plays how it opens.
class MapBoardStageBase : public Task {
 public:
  using Vector3 = engine::Vector3;
  /// What the tile tells: whether the stage was won, which of its three goals were reached, or how strong the opponent is.
  enum class Info : int32_t { Clear, Velquin, TeamPower };
  /// `OpenEffectWait`: open, but drawn closed until its effect is played.
  enum class Status : int32_t { None = -1, Open, Close, Lock, OpenEffectWait };
  enum class EffectType : int32_t { None = -1, Wait, UnlockStage, OpenStage, OpenSecretStage, OpenItem };
  /// The object and the tile, each open and closed; empty where a kind of stage has none.
  using PartsNames = std::array<std::string_view, 4>;
  static constexpr size_t INDEX_OBJECT_OPEN = 0, INDEX_OBJECT_CLOSE = 1, INDEX_SQUARE_OPEN = 2, INDEX_SQUARE_CLOSE = 3;
  struct Kind {
    Define::StageType type;
    PartsNames names;
  };

  /// Plays how it opens, by its status and kind.
  void Play(bool skipAnimation);
  void PlayEffect(EffectType effectType);
  /// Draws it anew from the player's progress.
  virtual void Update(bool setOpenEffectMode);
  void SetOpenAnimation() { Update(true); }
  virtual void UpdateInfo(Info info) = 0;

  void SetPosition(const Vector3& position);
  Vector3 GetPosition() const;
  /// Lays it on the board.
  void Hook(engine::SceneObject* node);
  void Show();
  void Hide();
  void ShowArrow();
  void HideArrow();
  /// How it answers a finger.
  void SetButtonStatus(ButtonStatus status);

  bool IsWaiting() const { return f_status == Status::OpenEffectWait; }
  bool IsPlaying() const { return GetPhase() == PHASE_PLAY; }
  const StageInfo& GetStageInfo() const { return f_stageInfo; }
  Status status() const { return f_status; }

  void OnAwake() override;
  void OnUpdate() override;

 protected:
  enum : int32_t { PHASE_IDLE, PHASE_PLAY };
  static constexpr int32_t PRIORITY_SHADOW = 20, PRIORITY_PEDESTAL = 30, PRIORITY_OBJECT = 35, PRIORITY_EFFECT = 40,
                           PRIORITY_ARROW = 45;
  /// What the animations of objects report: the sound is due, the end is reached.
  static constexpr int32_t PARAM_SE_PLAY = 0, PARAM_END = 1;

  /// `kinds`: those that its layout can show, in a list that stays.
  MapBoardStageBase(const StageInfo& stageInfo, Info info, std::span<const Kind> kinds)
      : f_stageInfo(stageInfo), f_info(info), f_kinds(kinds) {}

  /// One tick of the effect.
  virtual void _Play() = 0;
  void SkipAnimation();
  virtual void UpdatePartsName() = 0;
  virtual void UpdateStatus(bool setOpenEffectMode) = 0;
  virtual void UpdateAnimation(bool setOpenEffectMode) = 0;
  /// None for a kind that the layout does not have.
  PartsNames GetPartsNames() const;

  /// With the parts of all kinds hidden.
  void CreateSprite(std::string_view fileName);
  void InitNumber();
  /// The sorting order of a canvas, or the priority of a picture.
  void SetDrawPriority(int32_t drawPriority, const PartAddress& address);
  void SetText(std::string_view text, const PartAddress& address);
  // The tile, then what stands on it.
  void Show(std::string_view objectName, std::string_view squareName);
  void Hide(std::string_view objectName, std::string_view squareName);
  /// Takes off an object's last report, and answers it.
  int32_t TakeReport(std::string_view objectName);
  void EndEffect();
  /// One tick of a stage that opens: a burst, and it stands there.
  void PlayStageOpen(std::string_view effectName);
  void PlayItemOpen();
  /// A box that lies further on cannot be taken yet: it lies in the dark.
  void ShowItem(bool reached);

  const StageInfo& f_stageInfo;
  Info f_info;
  Status f_status = Status::None;
  EffectType f_effectType = EffectType::None;
  engine::Ref<Sprite> f_sprite;
  PartsNames f_partsNames;
  std::string_view f_objectPartsName, f_squarePartsName;

 private:
  const std::span<const Kind> f_kinds;
  engine::Ref<StageUnlockEffect> f_openEffect;
  engine::Ref<OpenItemEffect> f_itemEffect;
  /// Of a box's tile in the light.
  std::optional<Color> f_itemColor;
};

}  // namespace Orvane

#pragma once

#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "graphics/Effect.h"
#include "match/core/MovePower.h"

#include <optional>
#include <string>

namespace engine {
class SceneObject;
}

namespace Orvane {

class Character;
class MenuSprite;
class Sprite;
struct SpecialMoveClipInfo;
struct SpecialMoveInfo;

/// A layout over the match that opens, waits, closes, and ends with that. A layout that is missing plays nothing, so the
/// effect is soon over.
class BalloonEffect : public EffectObject {
 public:
  static constexpr int32_t PHASE_LOAD = 0, PHASE_OPEN = 1, PHASE_WAIT = 2, PHASE_CLOSE = 3;

  void Close();
  bool IsClosing() const { return GetPhase() == PHASE_CLOSE; }

  void OnStart() override;
  void OnUpdate() override;
  void OnClipBegan() override {
    if (GetPlace()) Exit();
  }

 protected:
  struct Look {
    const char* layout = nullptr;
    /// -1: as the layout has it.
    int32_t renderLayer = -1, drawPriority = -1;
    /// Asks for its layout itself; the others have been loaded with the match.
    bool loaded = false;
    /// Until somebody closes it.
    bool stays = false;
  };
  explicit BalloonEffect(const Look& look) : f_look(look) {}

  virtual void OnLoad() {}
  /// The layout stands.
  virtual void OnBuilt() {}
  /// The point of the pitch over which it hangs; nothing for one that keeps its place.
  virtual std::optional<engine::Vector3> GetPlace() const { return std::nullopt; }
  virtual bool IsWaitOver() const;
  void Follow();
  void ShowSide(const Character* character);

  const Look f_look;
  engine::Ref<MenuSprite> f_menuSprite;

 private:
  void Build();
};

template <class Balloon>
void CloseBalloons(Effect* effects) {
  if (effects == nullptr) return;
  for (Balloon* balloon : effects->GetEffectObjects<Balloon>()) balloon->Close();
}

// While special moves are chosen and played

/// What the player of this device may answer with.
class ChanceBalloonEffect final : public BalloonEffect {
 public:
  enum class Type : int32_t { None = -1, ShootBlock, PassCombo, ShootChain, EnemySelecting };

  /// `ratio`: the height on the screen, in percents from the middle.
  explicit ChanceBalloonEffect(Type type = Type::None, float ratio = 0);

 private:
  void OnBuilt() override;

  const float f_ratio;
};

class KeeperBalloonEffect final : public BalloonEffect {
 public:
  enum class BalloonType : int32_t { Normal, Special };

  KeeperBalloonEffect(BalloonType balloonType, Character* character);

 private:
  void OnBuilt() override;
  std::optional<engine::Vector3> GetPlace() const override;

  const BalloonType f_balloonType;
  const engine::Ref<Character> f_character;
};

class ShootBalloonEffect final : public BalloonEffect {
 public:
  ShootBalloonEffect(int32_t specialMoveID, Character* character);

 private:
  void OnBuilt() override;

  const engine::Ref<Character> f_character;
  const SpecialMoveInfo* const f_specialMoveInfo;
};

/// The arrow beside a side's power: what helps or hinders its move has changed it. Stays until it is closed.
class PowerFluctuationEffect final : public BalloonEffect {
 public:
  PowerFluctuationEffect(bool up, int32_t renderLayer, engine::SceneObject* target);

 private:
  void OnBuilt() override;

  const bool f_up;
  const engine::Ref<engine::SceneObject> f_target;
};

/// Slides in at a side's corner and names one thing that helps or hinders its move, in percent.
class PowerDetailEffect final : public EffectObject {
 public:
  static constexpr int32_t PHASE_OPEN = 0, PHASE_WAIT = 1, PHASE_CLOSE = 2;

  /// 0.2 stands for 20 percent.
  PowerDetailEffect(GameTeam team, MovePower::CorrectionType powerBonusType, float rate)
      : f_team(team), f_powerBonusType(powerBonusType), f_rate(rate) {}

  std::string GetText() const;
  static std::string ConvertToFullWidth(std::string_view text);
  static std::string ConvertToHalfWidth(std::string_view text);

  void OnStart() override;
  void OnUpdate() override;

 private:
  const GameTeam f_team;
  const MovePower::CorrectionType f_powerBonusType;
  const float f_rate;
  engine::Ref<MenuSprite> f_sprite;
};

/// With the name of the move below it.
class NamedMoveBalloonEffect : public BalloonEffect {
 protected:
  NamedMoveBalloonEffect(int32_t specialMoveID, Character* character);
  void OnLoad() override;
  void OnBuilt() override;

  const SpecialMoveInfo* const f_specialMoveInfo;

 private:
  const engine::Ref<Character> f_character;
  SpecialMoveClipInfo* f_specialMoveClipInfo = nullptr;
  std::string f_prefabNameTelopEffect;
  engine::Ref<MenuSprite> f_telop;
};

class DribbleBalloonEffect final : public NamedMoveBalloonEffect {
 public:
  DribbleBalloonEffect(int32_t specialMoveID, Character* character) : NamedMoveBalloonEffect(specialMoveID, character) {}

 private:
  void OnBuilt() override;
};

class BlockBalloonEffect final : public NamedMoveBalloonEffect {
 public:
  enum class BlockType : int32_t { None = -1, Dribble, Shoot };

  BlockBalloonEffect(int32_t specialMoveID, Character* character, BlockType blockType = BlockType::None)
      : NamedMoveBalloonEffect(specialMoveID, character), f_blockType(blockType) {}

 private:
  void OnBuilt() override;
  bool IsWaitOver() const override { return GetPhaseTime() > 9 && BalloonEffect::IsWaitOver(); }

  const BlockType f_blockType;
};

// What somebody has gained: a number over a card or the score board

class NumberBalloonEffect : public BalloonEffect {
 protected:
  NumberBalloonEffect(const Look& look, int32_t volume, const engine::Vector3& offsetPosition, engine::SceneObject* hookObject)
      : BalloonEffect(look), f_volume(volume), f_offsetPosition(offsetPosition), f_hookObject(hookObject) {}

 public:
  bool IsAt(const engine::SceneObject* hookObject, float height) const {
    return f_hookObject.get() == hookObject && f_offsetPosition.y == height;
  }

 private:
  void OnBuilt() override;

  const int32_t f_volume;
  const engine::Vector3 f_offsetPosition;
  const engine::Ref<engine::SceneObject> f_hookObject;
};

class GPRecoverBalloonEffect final : public NumberBalloonEffect {
 public:
  GPRecoverBalloonEffect(int32_t volume, const engine::Vector3& offsetPosition, engine::SceneObject* hookObject,
                         int32_t drawPriority);
};
class TPRecoverBalloonEffect final : public NumberBalloonEffect {
 public:
  TPRecoverBalloonEffect(int32_t volume, const engine::Vector3& offsetPosition, engine::SceneObject* hookObject,
                         int32_t drawPriority);
};
class TTPRecoverBalloonEffect final : public NumberBalloonEffect {
 public:
  TTPRecoverBalloonEffect(int32_t volume, const engine::Vector3& offsetPosition, engine::SceneObject* hookObject,
                          int32_t drawPriority);
};

/// Over the face of a member of the player's side, below the pitch. 0 for what it has not gained.
void ShowRecovery(const Character& character, int32_t GP, int32_t TP);

// Over figures and the ball

/// The GP that a hit has cost, and what it has given besides. Later ones cover earlier ones.
class DamagesNumberEffect final : public BalloonEffect {
 public:
  /// `damageVolume`: the change, below 0 for a loss.
  DamagesNumberEffect(const Character* character, int32_t damageVolume, Define::StatusCondition statusCondition);
  int32_t GetDrawPriority() const { return f_look.drawPriority; }

 private:
  void OnBuilt() override;
  std::optional<engine::Vector3> GetPlace() const override;

  const engine::Ref<const Character> f_character;
  const int32_t f_damageVolume;
  const Define::StatusCondition f_statusCondition;
};

/// A shout of who enters the penalty area, one of a few.
class KickBalloonEffect final : public BalloonEffect {
 public:
  static constexpr int32_t SHOUT_NUM = 3;

  KickBalloonEffect(Character* character, int32_t shout);

 private:
  void OnBuilt() override;
  std::optional<engine::Vector3> GetPlace() const override;

  const engine::Ref<Character> f_character;
  const int32_t f_shout;
};

/// What has come of an action, where it happened.
class CharacterActionEffect final : public BalloonEffect {
 public:
  enum class Type : int32_t { None = -1, Nice, Miss, Lucky, PassCut };

  CharacterActionEffect(Type type, const engine::Vector3& position);

 private:
  void OnBuilt() override;
  std::optional<engine::Vector3> GetPlace() const override { return f_position; }

  const engine::Vector3 f_position;
};

/// Points at the ball while a tactic plays.
class TacticsBallBalloonEffect final : public BalloonEffect {
 public:
  enum class BalloonPosition : int32_t { Top, Bottom };

  explicit TacticsBallBalloonEffect(BalloonPosition balloonPosition);

 private:
  void OnBuilt() override;
  std::optional<engine::Vector3> GetPlace() const override;

  const BalloonPosition f_balloonPosition;
};

/// Over who comes on or changes places, for a second.
class PositionChangeBalloonEffect final : public EffectObject {
 public:
  enum class BalloonType : int32_t { substitution, changePosition };

  PositionChangeBalloonEffect(BalloonType type, Character* character);
  void OnAwake() override;
  void OnUpdate() override;
  void OnUpdateBeforeRender() override { Follow(); }
  void OnClipBegan() override { Exit(); }

 private:
  void Follow();

  const BalloonType f_type;
  const engine::Ref<Character> f_targetCharacter;
  engine::Ref<MenuSprite> f_menuSprite;
};

}  // namespace Orvane

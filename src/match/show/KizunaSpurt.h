#pragma once

#include "engine/Vector.h"
#include "framework/Color.h"
#include "framework/GameTypes.h"
#include "graphics/Effect.h"

#include <array>

namespace Orvane {

class Character;
class ParticleSprite;
class Sprite;

/// While a side aims, shows who stands near a bond partner. It draws nothing itself: the characters begin and end the marks.
class KizunaSpurt final : public Task {
 public:
  static constexpr int32_t PHASE_HIDE = 0, PHASE_SHOW = 1;

  void Show() { SetPhase(PHASE_SHOW); }
  void Hide() { SetPhase(PHASE_HIDE); }

  void OnAwake() override { SetName("KizunaSpurt"); }
  void OnUpdate() override;
};

/// What the marks of a bond share: they open, pulse in step, and close. They end with their character.
class KizunaMark : public EffectObject {
 public:
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_OPEN = 0, PHASE_WAIT = 1, PHASE_CLOSE = 2;

  void Open();
  void Close();
  void SetColor(const Color& color);
  virtual void SetRotation(const Vector3& rotation);

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 protected:
  explicit KizunaMark(Character& character);

  virtual void Begin() = 0;
  virtual void Follow() = 0;
  Sprite* AddMark();
  void PlayAnimation(std::string_view animationName);
  /// The file of the player's own side comes first.
  const char* ChooseFile(const std::array<const char*, 2>& fileNames) const;

  const engine::Ref<Character> f_character;
  /// Pulses in step with all others.
  engine::Ref<Sprite> f_sprite;
  /// Goes along with it, by its own time.
  engine::Ref<Sprite> f_lineSprite;
  Color f_color = Color::white();
};

/// A ring under the medal.
class KizunaSpurtCircleEffect final : public KizunaMark {
 public:
  explicit KizunaSpurtCircleEffect(Character& character) : KizunaMark(character) {}

 private:
  void Begin() override;
  void Follow() override;
};

/// Over the head of the figure.
class KizunaSpurtHeadEffect final : public KizunaMark {
 public:
  explicit KizunaSpurtHeadEffect(Character& character) : KizunaMark(character) {}

 private:
  void Begin() override;
  void Follow() override;
};

/// A line to a partner with a ring under that one. Its direction and length stay as they are at the start.
class KizunaSpurtLineEffect final : public KizunaMark {
 public:
  KizunaSpurtLineEffect(Character& character, Character& targetCharacter)
      : KizunaMark(character), f_targetCharacter(&targetCharacter) {}

  Character* GetTargetCharacter() const { return f_targetCharacter; }

 private:
  void Begin() override;
  void Follow() override;

  const engine::Ref<Character> f_targetCharacter;
};

/// A burst over the head: once, or until it is closed.
class KizunaSpurtEffect final : public EffectObject {
 public:
  KizunaSpurtEffect(Character& character, bool autoCloseEnabled)
      : f_character(&character), f_autoCloseEnabled(autoCloseEnabled) {}

  void Close();
  bool IsOpened() const { return GetPhase() > KizunaMark::PHASE_OPEN; }

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  const engine::Ref<Character> f_character;
  const bool f_autoCloseEnabled;
  engine::Ref<ParticleSprite> f_sprite;
};

}  // namespace Orvane

#pragma once

#include "framework/Color.h"
#include "framework/Task.h"
#include "engine/Vector.h"

namespace Orvane {

class MedalBalloon;
class Model;
class Sprite;
struct CharacterInfo;

/// The round token that stands for a character on the pitch: its body has the side's colour, its face the character's
/// seal. A cursor marks the one that is being aimed with.
class Medal final : public Task {
 public:
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1;

  void SetData(int32_t ID);
  bool IsLoading() const { return f_loading; }
  Model* GetModel() const { return f_model; }
  /// Null until loaded.
  MedalBalloon* GetBalloon() const { return f_balloon; }

  void SetPosition(const Vector3& position);
  const Vector3& GetPosition() const;
  /// While it is pulled.
  void SetPositionOffset(const Vector3& offset);
  const Vector3& GetPositionOffset() const;
  void SetRotation(const Vector3& rotation);
  void SetTeamColor(const Color& teamColor);
  void SetColor(const Color& color);
  void Show();
  void Hide();
  bool IsShown() const;
  void Select(bool selected);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Load();
  void UpdateColor();
  void UpdateSelectedEffect();

  engine::Ref<Model> f_model;
  engine::Ref<Sprite> f_selectedEffect;
  engine::Ref<MedalBalloon> f_balloon;
  CharacterInfo* f_characterInfo = nullptr;
  bool f_loading = false;
  Color f_color = Color::white(), f_teamColor = Color::white();
  bool f_shown = true, f_selectedEffectShown = false;
};

}  // namespace Orvane

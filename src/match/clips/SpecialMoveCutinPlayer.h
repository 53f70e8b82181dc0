#pragma once

#include "framework/GameTypes.h"
#include "match/clips/SpecialMoveClip.h"

namespace engine {
class Camera;
class RenderTexture;
}  // namespace engine

namespace Orvane {

class Light;

/// A banner that slides in from the user's side over the match, which goes on behind it. A double of the user stands in a
/// small scene of its own, whose picture the banner shows.
class SpecialMoveCutinPlayer final : public SpecialMovePlayer {
 public:
  static constexpr float SPECIAL_MOVE_SOUND_BPM_SPEED = 1.2f;

  void SetData(SpecialMoveClipInfo& specialMoveClipInfo, GameTeam team, const Telop& telop, CharacterFigure& characterFigure,
               Define::Direction direction);

  void OnAwake() override;
  void OnUpdateBeforeRender() override;
  void OnDestroy() override { DeleteRenderTexture(); }

 protected:
  void _FadeOut() override { SetPhase(PHASE_CLEAN_UP); }
  void CreateRootEffect() override;
  void CreatePlayCamera() override;
  void CreateEffectTelop() override;
  void CreatePlaneSprite() override {}
  void OnLoaded() override { CreateLight(); }
  void CreateSubSprite() override;
  void OnCleanUp() override;
  void HookCharacters() override;
  void CreateCopyFigure(Figures& figures, Figures& copies) override;
  void OnPlayTimeline() override;
  void OnSetCharacterFigureAnchor(Label label, HookPoint anchorPoint) override {}

 private:
  void DeleteRenderTexture();
  void CreateLight();

  std::shared_ptr<engine::RenderTexture> f_renderTexture;
  engine::Ref<engine::Camera> f_cutinCamera;
  engine::Ref<Light> f_light;
  /// The own side comes in from the left, in its colour, whichever team it is.
  bool f_mine = true;
};

}  // namespace Orvane

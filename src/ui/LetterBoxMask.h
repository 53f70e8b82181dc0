#pragma once

#include "engine/EnumArray.h"
#include "framework/Color.h"
#include "framework/Task.h"

#include <optional>

namespace engine {
class Texture;
}

namespace Orvane {

class Camera;
class PlaneSprite;

/// Black bars around the area that the game lays out, in front of every camera. They catch touches.
class LetterBoxMask final : public Task {
 public:
  enum class Direction : int32_t { None = -1, Top, Bottom, Left, Right, Num };

  /// A bar, or all of them.
  using Bars = std::optional<Direction>;
  void Show(Bars bars = {});
  void Hide(Bars bars = {});
  void SetColor(const Color& color, Bars bars = {});
  /// A texture that is not loaded changes nothing.
  void SetTexture(std::string_view textureName, Bars bars = {});
  void SetTexture(const std::shared_ptr<engine::Texture>& texture, Bars bars = {});
  void SetTextureUVPosition(const engine::Vector2& position, const engine::Vector2& size, Bars bars = {});
  /// A smaller bar stays at the edge of the area.
  void SetSize(const engine::Vector2& size, Bars bars = {});
  engine::Vector2 GetSize(Direction direction) const;

  void SetDepth(int32_t depth);
  /// Counts for the camera and all bars.
  void SetRenderLayer(int32_t renderLayer);
  void SetRenderLayer(int32_t renderLayer, Direction direction);
  Camera* GetCamera() const { return f_camera; }
  /// The game is laid out for another resolution from now on.
  void Adjust(float baseWidth, float baseHeight);

  void OnAwake() override;

 private:
  template <class F>
  void ForBars(Bars bars, F f) const;
  void FitCamera();
  void UpdatePosition(Bars bars);

  engine::Ref<Camera> f_camera;
  engine::EnumArray<Direction, engine::Ref<PlaneSprite>> f_planeSprites;
  engine::Vector2 f_cameraSize;
  int32_t f_renderLayer = 0;
  int32_t f_depth = INT32_MAX;
};

/// A curtain of one colour that fades in and out in front of a camera.
class Transition final : public Task {
 public:
  // Thirtieths of a second.
  static constexpr int32_t WAIT_TIME_FAST = 5, WAIT_TIME_NORMAL = 15, WAIT_TIME_SLOW = 30;
  static constexpr float DEFAULT_LAYER = -500;

  /// Opens the curtain, or closes it. One that is open or closed already stays so.
  void FadeIn(int32_t playTime, const Color& color = Color::black());
  void FadeOut(int32_t playTime, const Color& color = Color::black());
  /// Closed at once.
  void Blank() { Blank(f_color); }
  void Blank(const Color& color);
  bool IsBlank() const;
  void Hide();
  bool IsPlaying() const { return GetPhase() != PHASE_IDLE; }
  void SetSize(float width, float height);
  void SetPosition(const engine::Vector3& position);
  void SetLayer(float layer) { SetPosition({0, 0, layer}); }
  void SetRenderLayer(int32_t targetLayer);
  /// Shown while the curtain moves or is closed.
  void SetCamera(Camera* camera) { f_camera = camera; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_FADE_IN = 1, PHASE_FADE_OUT = 2;
  void Fade(const Color& color, float from, float to, int32_t playTime, int32_t phase);

  engine::Ref<PlaneSprite> f_sprite;
  Color f_color = Color::black();
  engine::Vector2 f_size;
  engine::Vector3 f_position;
  engine::Ref<Camera> f_camera;
};

}  // namespace Orvane

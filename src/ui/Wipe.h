#pragma once

#include "engine/Delegate.h"
#include "engine/EnumArray.h"
#include "engine/Vector.h"
#include "framework/Color.h"
#include "framework/Task.h"
#include "ui/MenuSpriteTypes.h"

namespace engine {
class Texture;
}

namespace Orvane {

class Camera;
class CaptureCameraEffect;

/// Covers and uncovers the whole screen between two screens: a colour that fades or closes around a hole, an animated
/// layout, or a still of the picture before. While it plays and covers, nothing below can be touched.
class Wipe : public Task {
 public:
  /// `Blank`: the screen is covered.
  enum class PlayMode : int32_t { None, FadeIn, FadeOut, Blank, WipeIn, WipeOut, Num };
  enum class Type : int32_t { Normal, Trekkal, GameStart, Gacha, ScreenCapture, Num };
  /// Thirtieths of a second.
  enum class PlayTime : int32_t {
    None = 0, Moment = 1, EvenFast = 2, Fast = 4, LittleFast = 8, Normal = 10, LittleSlow = 15, Slow = 20
  };
  using CallbackMethod = engine::Delegate<void()>;

  Wipe(int32_t initRenderLayer, int32_t initDrawPriority, bool raycastEnabled)
      : f_renderLayer(initRenderLayer), f_initRenderLayer(initRenderLayer), f_initDrawPriority(initDrawPriority),
        f_raycastEnabled(raycastEnabled) {}

  virtual bool IsPlaying() const { return GetPhase() != PHASE_IDLE; }
  PlayMode GetPlayMode() const { return f_playMode; }
  PlayMode GetLastPlayMode() const { return f_lastPlayMode; }
  Type GetWipeType() const { return f_type; }

  // "In" uncovers a covered screen, "out" covers a free one. Asked for the other way round, the callback comes at once
  // and nothing moves. Stills are tinted white, all else is black where no colour is given.
  void FadeIn(PlayTime playTime, const Color& color, Type type = Type::Normal, CallbackMethod callbackMethod = {});
  void FadeIn(PlayTime playTime, Type type = Type::Normal, CallbackMethod callbackMethod = {});
  /// From a still of what the camera draws now.
  void FadeIn(PlayTime playTime, Camera* captureCamera, CallbackMethod callbackMethod = {});
  void FadeOut(PlayTime playTime, const Color& color, Type type = Type::Normal, CallbackMethod callbackMethod = {});
  void FadeOut(PlayTime playTime, Type type = Type::Normal, CallbackMethod callbackMethod = {});
  void FadeOut(PlayTime playTime, Camera* captureCamera, CallbackMethod callbackMethod = {});
  void Blank(const Color& color = Color::black(), Type type = Type::Normal);
  void Blank(Camera* captureCamera);
  void WipeIn(PlayTime playTime, const Color& color, const engine::Vector2& focusPosition, Type type = Type::Normal,
              CallbackMethod callbackMethod = {});
  void WipeIn(PlayTime playTime, Type type = Type::Normal, CallbackMethod callbackMethod = {});
  void WipeIn(const engine::Vector2& focusPosition, Type type = Type::Normal, CallbackMethod callbackMethod = {});
  void WipeOut(PlayTime playTime, const Color& color, const engine::Vector2& focusPosition, Type type = Type::Normal,
               bool showLoadingIcon = false, CallbackMethod callbackMethod = {});
  void WipeOut(PlayTime playTime, Type type = Type::Normal, bool showLoadingIcon = false, CallbackMethod callbackMethod = {});
  void WipeOut(const engine::Vector2& focusPosition, Type type = Type::Normal, bool showLoadingIcon = false,
               CallbackMethod callbackMethod = {});
  /// Neither touches the play mode's callback.
  void Show(Type type);
  void Hide(Type type);
  void SetCallbackMethod(PlayMode playMode, CallbackMethod callbackMethod) { f_callbacks[playMode] = std::move(callbackMethod); }
  void ProcessCallbackMethod(PlayMode playMode);

  // The sprites of the types; without one, of all.
  void SetColor(const Color& color, Type type = Type::Num);
  const Color& GetColor() const { return f_color; }
  void SetAlpha(float alpha, Type type = Type::Num);
  void MoveAlpha(float alpha, int32_t moveTime, Type type = Type::Normal);
  float GetAlpha(Type type) const;
  bool IsAlphaMoving(Type type) const;
  void SetRenderLayer(int32_t renderLayer, Type type = Type::Num);
  void ResetRenderLayer(Type type = Type::Num);
  int32_t GetRenderLayer() const { return f_renderLayer; }
  int32_t GetInitRenderLayer() const { return f_initRenderLayer; }
  virtual void SetDrawPriority(int32_t drawPriority, Type type = Type::Num);
  void ResetDrawPriority(Type type = Type::Num) { SetDrawPriority(f_initDrawPriority, type); }
  int32_t GetInitDrawPriority() const { return f_initDrawPriority; }
  void EnableRaycastTarget(Type type = Type::Num);
  void DisableRaycastTarget(Type type = Type::Num);
  void SetTexture(const std::shared_ptr<engine::Texture>& texture, Type type = Type::Normal);
  /// Puts another layout in the place of the type's own.
  void SetData(std::string_view fileName, Type type);
  engine::SceneObject* GetGameObject(Type type) const;
  int32_t GetWipeInFrame(Type type) const;
  int32_t GetWipeOutFrame(Type type) const;

  // The hole of the plain cover, in layout units.
  void SetFocusPosition(const engine::Vector2& focusPosition);
  void SetFocusPosition(engine::SceneObject* focusObject) { SetFocusPosition(ConvertToFocusPosition(focusObject)); }
  static engine::Vector2 ConvertToFocusPosition(const engine::SceneObject* focusObject);
  void SetFocusHoleSize(float holeSize);
  void SetFocusHoleShapeType(PinHoleShapeType shapeType);
  void SetFocusHoleSquareSize(float holeSquareSizeWidth, float holeSquareSizeHeight);
  void SetFocusHoleBlurThick(float blurThick);
  void SetFocusHoleLineSize(float holeLineSize);
  void SetFocusHoleLineAntialiasing(float holeLineAntialiasing);
  void SetFocusHoleLineColor(const Color& holeLineColor);
  void ShowFocusHoleLine();
  void HideFocusHoleLine();

  void SetTutorialPauseMask();
  void SetDefaultPauseMask() { SetPauseMask(PAUSE_MASK_DEFAULT); }
  /// For plays that begin later.
  void EnableRaycast() { f_raycastEnabled = true; }
  void DisableRaycast() { f_raycastEnabled = false; }

  void OnAwake() override;
  void OnUpdate() override;

 protected:
  static constexpr int32_t PHASE_IDLE = 0, PHASE_PLAY = 1, PHASE_CAPTURE = 2;

  /// A hidden sprite for each type, and what takes the touches. One without a layout stays empty until it gets its own.
  void CreateSprites(const engine::EnumArray<Type, std::string_view>& layouts);
  MenuSprite& SpriteOf(Type type) const { return *f_menuSprites[type]; }

 private:
  template <class F>
  void ForTypes(Type type, F f) const;
  /// False when the screen is not in the state that the play starts from; the callback has come then.
  bool Begin(PlayMode playMode, Type type, CallbackMethod callbackMethod);
  void BeginCapture(PlayMode playMode, PlayTime playTime, Camera* captureCamera);
  void ShowRaycast();
  void CloseLoadingIcon();

  void Play();
  void PlayPlain();
  void PlayTrekkal();
  void PlayGameStart();
  void PlayGacha();
  void UpdateCapture();
  void Finish(PlayMode playMode);
  /// The screen is covered.
  void FinishCovering();
  void PutAway(Type type);

  engine::EnumArray<Type, engine::Ref<MenuSprite>> f_menuSprites;
  engine::Ref<MenuSprite> f_raycastSprite;
  PlayMode f_playMode = PlayMode::None, f_lastPlayMode = PlayMode::None;
  Color f_color = Color::white();
  engine::Vector2 f_focusPosition;
  Type f_type = Type::Normal;
  /// The size of the square that the plain cover is.
  float f_viewPortSize = 1;
  /// Layout units in the units of the hole.
  float f_holeSizeMagnification = 1;
  bool f_showLoadingIcon = false;
  engine::EnumArray<PlayMode, CallbackMethod> f_callbacks;
  int32_t f_renderLayer;
  const int32_t f_initRenderLayer, f_initDrawPriority;
  engine::Ref<CaptureCameraEffect> f_captureCameraEffect;
  PlayTime f_playTime = PlayTime::Normal;
  bool f_raycastEnabled;
};

}  // namespace Orvane

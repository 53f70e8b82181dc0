/*
 * Covers the screen and uncovers it again, by fades, a closing or opening hole, layout animations
 * or a captured still. Begin admits a play only from the fitting state: covering starts from None
 * and ends in Blank, uncovering starts from Blank and ends in None. OnUpdate then drives the play
 * for the current type until Finish runs the callback and stores the new state. Camera variants
 * first wait in a capture phase and then go on as an ordinary fade with the still as cover.
 * Alongside the cover of each type, an invisible raycast sprite is shown during plays.
 */
#include "ui/Wipe.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/SystemConfig.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/CaptureCameraEffect.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "ui/Loading.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr std::string_view RAYCAST_LAYOUT = "MenuPrefabs/Subs/sub_common_raycast";
constexpr engine::EnumArray<Wipe::Type, std::string_view> PrefabNames{
    {"MenuPrefabs/Effects/effect_pinholemask_0", "MenuPrefabs/Effects/effect_area_wipe_0",
     "MenuPrefabs/Effects/effect_area_wipe_1", "MenuPrefabs/Effects/effect_gacha_wipe_0",
     "MenuPrefabs/Effects/effect_capture_wipe"}};

/// As wide as it must be to leave the whole screen free.
constexpr float OPEN_HOLE = 2.5f;

/// A hole that went on growing would open the next cover.
void Stop(MenuSprite& sprite) {
  sprite.CancelMoveAlpha();
  sprite.CancelMovePinHoleSize();
}

// White as a tint leaves the colours of the captured picture as they are; black would darken it.
Color DefaultColor(Wipe::Type type) { return type == Wipe::Type::ScreenCapture ? Color::white() : Color::black(); }

void Fade(MenuSprite& cover, const Color& color, float fromAlpha, float toAlpha, Wipe::PlayTime playTime) {
  cover.SetColor(color);
  // Set after the colour, so that this is the alpha the move starts from, whatever alpha the
  // colour carries.
  cover.SetAlpha(fromAlpha);
  cover.SetPinHoleSize(0);
  cover.MoveAlpha(toAlpha, {+playTime});
}

}  // namespace

void Wipe::OnAwake() {
  SetName("Wipe");
  CreateSprites(PrefabNames);
}

void Wipe::CreateSprites(const engine::EnumArray<Type, std::string_view>& layouts) {
  // An empty name loads nothing, but its type still gets a sprite below.
  for (const std::string_view name : layouts)
    if (!name.empty()) resource()->LoadRsPrefab(name, this);
  resource()->LoadRsPrefab(RAYCAST_LAYOUT, this);

  const engine::Vector2 screen = display()->GetScreenSize();
  // The longer side is used as the side of a square that covers the screen in both directions.
  // Hole positions are measured against it too.
  f_viewPortSize = std::max(screen.x, screen.y);
  // Corrects hole sizes for that square. With a configured and a viewport height of 1080 on a 1920
  // by 1080 screen this is 1 / (1920 / 1080) = 0.5625, so an OPEN_HOLE of 2.5 becomes about 1.41;
  // on a 1080 by 1920 screen with both heights at 1920 it is 1.
  f_holeSizeMagnification = systemConfig()->display.resolution.y / display()->GetViewportSize().y /
                            (f_viewPortSize / screen.y);

  const auto make = [this](std::string_view layout, int32_t renderLayer, int32_t drawPriority) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    sprite->SetData(layout);
    sprite->Hide();
    sprite->SetRenderLayer(renderLayer);
    sprite->SetDrawPriority(drawPriority);
    return sprite;
  };
  for (int32_t i = 0; i < +Type::Num; ++i)
    f_menuSprites[Type(i)] = make(layouts[Type(i)], f_initRenderLayer, f_initDrawPriority);
  SpriteOf(Type::ScreenCapture).SetSize(screen, "texture");
  MenuSprite& plain = SpriteOf(Type::Normal);
  plain.SetPinHoleSize(0);
  const engine::Vector2 size = plain.GetSize({});
  // A layout of 100 by 100 on a screen with a longer side of 1920 is scaled by 19.2. The check
  // avoids a division by zero when the layout reports no size.
  if (size.x > 0 && size.y > 0) plain.SetScale({f_viewPortSize / size.x, f_viewPortSize / size.y, 1});

  // Kept outside f_menuSprites, so the calls that change all types at once, such as SetAlpha,
  // never touch it and it stays invisible.
  f_raycastSprite = make(RAYCAST_LAYOUT, Define::RENDER_LAYER_DIALOG_ON_DIALOG, MenuSprite::DRAW_PRIORITY_MAX);
  f_raycastSprite->SetName(GetName() + " raycast");
  f_raycastSprite->SetAlpha(0);
}

// Plays

bool Wipe::Begin(PlayMode playMode, Type type, CallbackMethod callbackMethod) {
  // Stored before the state is checked, because a refused play runs its callback too.
  SetCallbackMethod(playMode, std::move(callbackMethod));
  // A play of another type has no use for the last still, so its texture is let go.
  if (type != Type::ScreenCapture) SetTexture(nullptr, Type::ScreenCapture);
  const bool uncovers = playMode == PlayMode::FadeIn || playMode == PlayMode::WipeIn;
  // A FadeIn on a screen that isn't covered, or a FadeOut on one that already is, has nothing to
  // play. The callback runs at once, so the caller isn't left waiting, and false tells the caller
  // to set up no moves.
  if (f_playMode != (uncovers ? PlayMode::Blank : PlayMode::None)) {
    ProcessCallbackMethod(playMode);
    return false;
  }
  f_type = type;
  f_playMode = playMode;
  SpriteOf(type).Show();
  if (uncovers) CloseLoadingIcon();
  ShowRaycast();
  SetPhase(PHASE_PLAY, true);
  return true;
}

void Wipe::FadeIn(PlayTime playTime, const Color& color, Type type, CallbackMethod callbackMethod) {
  if (Begin(PlayMode::FadeIn, type, std::move(callbackMethod))) Fade(SpriteOf(type), color, 1, 0, playTime);
}

void Wipe::FadeIn(PlayTime playTime, Type type, CallbackMethod callbackMethod) {
  FadeIn(playTime, DefaultColor(type), type, std::move(callbackMethod));
}

// Fades a still of the camera from opaque to clear, so the captured picture blends into what is
// live below it. The callback is stored now and handed to the fade by UpdateCapture.
void Wipe::FadeIn(PlayTime playTime, Camera* captureCamera, CallbackMethod callbackMethod) {
  SetCallbackMethod(PlayMode::FadeIn, std::move(callbackMethod));
  BeginCapture(PlayMode::FadeIn, playTime, captureCamera);
  // Begin shows it only when the fade starts, which is after the wait for the still.
  ShowRaycast();
}

void Wipe::FadeOut(PlayTime playTime, const Color& color, Type type, CallbackMethod callbackMethod) {
  if (Begin(PlayMode::FadeOut, type, std::move(callbackMethod))) Fade(SpriteOf(type), color, 0, 1, playTime);
}

void Wipe::FadeOut(PlayTime playTime, Type type, CallbackMethod callbackMethod) {
  FadeOut(playTime, DefaultColor(type), type, std::move(callbackMethod));
}

void Wipe::FadeOut(PlayTime playTime, Camera* captureCamera, CallbackMethod callbackMethod) {
  SetCallbackMethod(PlayMode::FadeOut, std::move(callbackMethod));
  BeginCapture(PlayMode::FadeOut, playTime, captureCamera);
}

// Jumps to the covered state from any other, without a check and without a callback. Afterwards
// FadeIn and WipeIn are accepted.
void Wipe::Blank(const Color& color, Type type) {
  f_type = type;
  f_playMode = PlayMode::Blank;
  if (type != Type::ScreenCapture) SetTexture(nullptr, Type::ScreenCapture);
  MenuSprite& sprite = SpriteOf(type);
  // Moves left over from an earlier play would change the alpha and the hole that are set here.
  Stop(sprite);
  sprite.SetColor(color);
  sprite.SetAlpha(1);
  sprite.SetPinHoleSize(0);
  sprite.Show();
  ShowRaycast();
  SetPhase(PHASE_IDLE);
}

void Wipe::Blank(Camera* captureCamera) { BeginCapture(PlayMode::Blank, f_playTime, captureCamera); }

void Wipe::WipeIn(PlayTime playTime, const Color& color, const engine::Vector2& focusPosition, Type type,
                  CallbackMethod callbackMethod) {
  // Only the Normal cover has a hole to move. The other types need nothing beyond Begin; OnUpdate
  // plays them.
  if (!Begin(PlayMode::WipeIn, type, std::move(callbackMethod)) || type != Type::Normal) return;
  f_color = color;
  MenuSprite& sprite = SpriteOf(type);
  sprite.SetColor(color);
  sprite.SetAlpha(1);
  // The cover stays opaque while the hole is still small.
  const int32_t half = +playTime / 2;
  // Delay and time add up to the whole play: 31 frames give a delay of 15 and a fade of 16, so the
  // alpha ends together with the hole.
  sprite.MoveAlpha(0, {.time = +playTime - half, .delayTime = half});
  sprite.SetPinHoleSize(0);
  // InQuart starts slowly, so the hole lingers around the focus before it opens up.
  sprite.MovePinHoleSize(OPEN_HOLE * f_holeSizeMagnification, {+playTime, Interpolation::Mode::InQuart});
  SetFocusPosition(focusPosition);
}

void Wipe::WipeIn(PlayTime playTime, Type type, CallbackMethod callbackMethod) {
  // Colour and focus come from the last play that set them, so a WipeIn opens where the WipeOut
  // before it closed.
  WipeIn(playTime, f_color, f_focusPosition, type, std::move(callbackMethod));
}

void Wipe::WipeIn(const engine::Vector2& focusPosition, Type type, CallbackMethod callbackMethod) {
  WipeIn(PlayTime::LittleSlow, f_color, focusPosition, type, std::move(callbackMethod));
}

void Wipe::WipeOut(PlayTime playTime, const Color& color, const engine::Vector2& focusPosition, Type type,
                   bool showLoadingIcon, CallbackMethod callbackMethod) {
  // Only remembered here; FinishCovering reads it when the screen is covered.
  f_showLoadingIcon = showLoadingIcon;
  if (!Begin(PlayMode::WipeOut, type, std::move(callbackMethod)) || type != Type::Normal) return;
  f_color = color;
  MenuSprite& sprite = SpriteOf(type);
  sprite.SetColor(color);
  sprite.SetAlpha(0);
  // The cover is opaque after the first half, rounded up: 16 of 31 frames. The hole takes the full
  // time to close, so the second half shows only the shrinking hole.
  sprite.MoveAlpha(1, {+playTime - +playTime / 2});
  sprite.SetPinHoleSize(OPEN_HOLE * f_holeSizeMagnification);
  sprite.MovePinHoleSize(0, {+playTime, Interpolation::Mode::OutExpo});
  SetFocusPosition(focusPosition);
}

void Wipe::WipeOut(PlayTime playTime, Type type, bool showLoadingIcon, CallbackMethod callbackMethod) {
  WipeOut(playTime, f_color, f_focusPosition, type, showLoadingIcon, std::move(callbackMethod));
}

void Wipe::WipeOut(const engine::Vector2& focusPosition, Type type, bool showLoadingIcon, CallbackMethod callbackMethod) {
  WipeOut(PlayTime::LittleSlow, f_color, focusPosition, type, showLoadingIcon, std::move(callbackMethod));
}

// Leaves f_playMode as it is, so a cover shown this way doesn't count as Blank for Begin.
void Wipe::Show(Type type) {
  f_type = type;
  SpriteOf(type).Show();
  SetPhase(PHASE_IDLE);
}

// Ends the cover at once and returns to None. A play that was running is dropped without its
// callback, since the idle phase no longer reaches Finish.
void Wipe::Hide(Type type) {
  f_type = type;
  f_playMode = PlayMode::None;
  Stop(SpriteOf(type));
  SpriteOf(type).Hide();
  SetPhase(PHASE_IDLE);
}

void Wipe::ProcessCallbackMethod(PlayMode playMode) {
  // Whatever it asks for in its own place goes with it.
  f_callbacks[playMode]();
  // Dropping it keeps a callback from running again at the end of a later play of the same mode.
  f_callbacks[playMode] = nullptr;
}

void Wipe::ShowRaycast() {
  if (f_raycastEnabled) f_raycastSprite->Show();
}

void Wipe::CloseLoadingIcon() {
  if (Loading* loading = Work().loading) loading->Close();
}

// Ticks

void Wipe::OnUpdate() {
  if (GetPhase() == PHASE_PLAY) Play();
  // Checked after Play with its own condition, so a capture that a finished play has set off is
  // looked at in the same tick. A fade started from here gets its first Play on the next tick.
  if (GetPhase() == PHASE_CAPTURE) UpdateCapture();
}

void Wipe::Play() {
  switch (f_type) {
    case Type::Normal:
    case Type::ScreenCapture: PlayPlain(); break;
    case Type::Trekkal: PlayTrekkal(); break;
    case Type::GameStart: PlayGameStart(); break;
    case Type::Gacha: PlayGacha(); break;
    case Type::Num: break;
  }
}

void Wipe::Finish(PlayMode playMode) {
  // The callback runs while f_playMode still names the play that ends. Begin therefore refuses a
  // play asked for inside it, and a state set there is overwritten by the next line.
  ProcessCallbackMethod(f_playMode);
  f_lastPlayMode = std::exchange(f_playMode, playMode);
  SetPhase(PHASE_IDLE);
}

// Shared by the plain covers and Trekkal. The icon opens after the state has become Blank, and
// Begin closes it when the uncovering starts.
void Wipe::FinishCovering() {
  Finish(PlayMode::Blank);
  if (!f_showLoadingIcon) return;
  if (Loading* loading = Work().loading) loading->Open(Loading::Type::Resource, Loading::Size::Large);
}

void Wipe::PutAway(Type type) {
  // PlayTrekkal takes "idle" as the sign to start with "open", so the animation has to be set back
  // before the next cover.
  SpriteOf(type).PlayAnimation("idle");
  SpriteOf(type).Hide();
  f_raycastSprite->Hide();
}

void Wipe::PlayPlain() {
  MenuSprite& sprite = SpriteOf(f_type);
  // Alpha and hole move separately, and the play is over only when both have come to rest.
  if (sprite.IsAlphaMoving() || sprite.IsPinHoleSizeMoving()) return;
  if (f_playMode == PlayMode::FadeOut || f_playMode == PlayMode::WipeOut) {
    // The curve of its move ends a little short of that.
    if (f_playMode == PlayMode::WipeOut) sprite.SetPinHoleSize(0);
    FinishCovering();
  } else if (f_playMode == PlayMode::FadeIn || f_playMode == PlayMode::WipeIn) {
    // Kept aside because the callback in Finish may change f_type, for example through Show or
    // Hide.
    const Type type = f_type;
    Finish(PlayMode::None);
    sprite.Hide();
    f_raycastSprite->Hide();
    if (type == Type::ScreenCapture) SetTexture(nullptr, type);
  } else {
    SetPhase(PHASE_IDLE);
  }
}

// The name of the current animation serves as the state: none or "idle" leads to "open", then
// "wait" while the screen is covered, then "close", and back to "idle". Each step is taken only
// when the animation before it has ended.
void Wipe::PlayTrekkal() {
  MenuSprite& sprite = SpriteOf(Type::Trekkal);
  const bool first = GetPhaseTime() == 0;
  if (f_playMode == PlayMode::WipeOut) {
    if (first) {
      SOUND::SE().PLAY(Define::SE::WipeComical);
      sprite.Show();
      return;
    }
    // The opening doesn't start while resources are still loading.
    if (resourceLoader()->IsLoading() || sprite.IsAnimating()) return;
    const std::string name = sprite.GetAnimationName();
    if (name.empty() || name == "idle") {
      sprite.PlayAnimation("open");
    } else if (name == "open") {
      sprite.PlayAnimation("wait");
      // The screen counts as covered as soon as "open" has ended, while "wait" begins to play.
      FinishCovering();
    }
  } else if (f_playMode == PlayMode::WipeIn) {
    if (first) CloseLoadingIcon();
    if (sprite.IsAnimating()) return;
    const std::string name = sprite.GetAnimationName();
    if (name == "wait") {
      sprite.PlayAnimation("close");
    } else if (name == "close") {
      // The sprite is put away first, so the callback finds the screen already free.
      PutAway(Type::Trekkal);
      Finish(PlayMode::None);
    }
  }
}

void Wipe::PlayGameStart() {
  // This type only covers; it has no animation for uncovering.
  if (f_playMode != PlayMode::WipeOut) return;
  MenuSprite& sprite = SpriteOf(Type::GameStart);
  if (GetPhaseTime() == 0) {
    sprite.PlayAnimation("open");
    ShowRaycast();
    SOUND::SE().PLAY(Define::SE::PointOut);
  }
  if (sprite.IsAnimating()) return;
  Finish(PlayMode::Blank);
  PutAway(Type::GameStart);
  // Hands the covered state to the default cover of Blank, since this type's own sprite has just
  // been hidden. It also brings back the raycast sprite that PutAway took away, and a later FadeIn
  // or WipeIn of the default type finds a cover to remove.
  Blank();
}

void Wipe::PlayGacha() {
  MenuSprite& sprite = SpriteOf(Type::Gacha);
  const bool first = GetPhaseTime() == 0;
  if (f_playMode == PlayMode::WipeIn) {
    if (first) sprite.PlayAnimation("close");
    if (sprite.IsAnimating()) return;
    Finish(PlayMode::None);
    PutAway(Type::Gacha);
  } else if (f_playMode == PlayMode::WipeOut) {
    if (first) {
      sprite.PlayAnimation("open");
      sprite.Show();
      ShowRaycast();
    }
    if (sprite.IsAnimating()) return;
    // Unlike Trekkal, the play ends only after "wait" has run as well: the first stop after "open"
    // starts it, the next one finishes. It calls Finish directly, so no loading icon is opened.
    if (sprite.GetAnimationName() == "open") {
      sprite.PlayAnimation("wait");
    } else {
      Finish(PlayMode::Blank);
    }
  }
}

// Stills

void Wipe::BeginCapture(PlayMode playMode, PlayTime playTime, Camera* captureCamera) {
  // The camera must not be null. An effect that it already has is used again, so repeated captures
  // don't pile up effects.
  auto* effect = captureCamera->GetEffect<CaptureCameraEffect>();
  if (effect == nullptr) effect = captureCamera->AddEffect<CaptureCameraEffect>();
  effect->Capture();
  f_captureCameraEffect = effect;
  f_playTime = playTime;
  // Holds the wanted play only for the wait; the state before it isn't checked. UpdateCapture
  // reads it to choose the fade.
  f_playMode = playMode;
  f_type = Type::ScreenCapture;
  SetPhase(PHASE_CAPTURE, true);
}

void Wipe::UpdateCapture() {
  // If the effect is gone by now, the play goes on without a new texture instead of waiting for
  // one.
  if (f_captureCameraEffect != nullptr) {
    if (!f_captureCameraEffect->IsCaptured()) return;
    SetTexture(f_captureCameraEffect->GetCaptureTexture(), Type::ScreenCapture);
  }
  // The callback that came with the request goes on to the fade.
  const PlayMode playMode = f_playMode;
  const CallbackMethod callback = f_callbacks[playMode];
  if (playMode == PlayMode::FadeIn) {
    // Begin accepts a FadeIn only from Blank and a FadeOut only from None. The mode still names
    // the request, so it has to be set to the expected state first, or the fade would be refused
    // and its callback run at once.
    f_playMode = PlayMode::Blank;
    FadeIn(f_playTime, Type::ScreenCapture, callback);
  } else if (playMode == PlayMode::FadeOut) {
    f_playMode = PlayMode::None;
    FadeOut(f_playTime, Type::ScreenCapture, callback);
  } else {
    Blank(Color::white(), Type::ScreenCapture);
  }
}

// Looks

template <class F>
void Wipe::ForTypes(Type type, F f) const {
  // Num stands for all types here, and any other value for that one sprite.
  if (type != Type::Num) {
    f(SpriteOf(type));
    return;
  }
  for (const auto& sprite : f_menuSprites) f(*sprite);
}

void Wipe::SetColor(const Color& color, Type type) {
  // Remembered even when a single type is meant; the WipeIn and WipeOut variants without a colour
  // use it.
  f_color = color;
  ForTypes(type, [&color](MenuSprite& sprite) { sprite.SetColor(color); });
}

void Wipe::SetAlpha(float alpha, Type type) {
  ForTypes(type, [alpha](MenuSprite& sprite) { sprite.SetAlpha(alpha); });
}

// This call and the two queries below go straight to one sprite, so they need a real type; Num
// doesn't mean all of them here.
void Wipe::MoveAlpha(float alpha, int32_t moveTime, Type type) { SpriteOf(type).MoveAlpha(alpha, {moveTime}); }
float Wipe::GetAlpha(Type type) const { return SpriteOf(type).GetAlpha(); }
bool Wipe::IsAlphaMoving(Type type) const { return SpriteOf(type).IsAlphaMoving(); }

void Wipe::SetRenderLayer(int32_t renderLayer, Type type) {
  f_renderLayer = renderLayer;
  ForTypes(type, [renderLayer](MenuSprite& sprite) { sprite.SetRenderLayer(renderLayer); });
}

void Wipe::ResetRenderLayer(Type type) {
  // Returns to the layer that the sprites were given in CreateSprites.
  ForTypes(type, [this](MenuSprite& sprite) { sprite.SetRenderLayer(f_initRenderLayer); });
}

void Wipe::SetDrawPriority(int32_t drawPriority, Type type) {
  ForTypes(type, [drawPriority](MenuSprite& sprite) { sprite.SetDrawPriority(drawPriority); });
}

void Wipe::EnableRaycastTarget(Type type) {
  ForTypes(type, [](MenuSprite& sprite) { sprite.EnableRaycastTarget(); });
}

void Wipe::DisableRaycastTarget(Type type) {
  ForTypes(type, [](MenuSprite& sprite) { sprite.DisableRaycastTarget(); });
}

void Wipe::SetTexture(const std::shared_ptr<engine::Texture>& texture, Type type) { SpriteOf(type).SetTexture(texture); }
void Wipe::SetData(std::string_view fileName, Type type) { SpriteOf(type).SetData(fileName); }

engine::SceneObject* Wipe::GetGameObject(Type type) const {
  // Normal and Num both give null; only the types between them hand out their object.
  return type > Type::Normal && type < Type::Num ? SpriteOf(type).GetGameObject() : nullptr;
}

int32_t Wipe::GetWipeInFrame(Type type) const {
  // Only these two have a "close" animation that PlayTrekkal and PlayGacha run. The length of
  // fades and hole wipes is set by the caller's PlayTime, so they report 0.
  return type == Type::Trekkal || type == Type::Gacha ? SpriteOf(type).GetAnimationFrame("close") : 0;
}

int32_t Wipe::GetWipeOutFrame(Type type) const {
  return type == Type::Trekkal || type == Type::GameStart || type == Type::Gacha ? SpriteOf(type).GetAnimationFrame() : 0;
}

// The hole

void Wipe::SetFocusPosition(const engine::Vector2& focusPosition) {
  f_focusPosition = focusPosition;
  // The cover is a square with the longer side of the screen, so one divisor fits both axes: with
  // a side of 1920, (480, -240) becomes (0.25, -0.125).
  SpriteOf(Type::Normal).SetPinHolePosition(focusPosition / f_viewPortSize);
}

// Adds up the local positions from the object to its topmost parent: (10, 20) inside a parent at
// (100, 50) gives (110, 70). Scale and rotation of the parents are left out, so the result fits
// only where they have none.
engine::Vector2 Wipe::ConvertToFocusPosition(const engine::SceneObject* focusObject) {
  engine::Vector2 sum;
  for (const engine::SceneObject* object = focusObject; object != nullptr; object = object->parent()) {
    sum.x += object->localPosition().x;
    sum.y += object->localPosition().y;
  }
  return sum;
}

// Takes sizes in the same measure as OPEN_HOLE, so 2.5 leaves the whole screen free.
void Wipe::SetFocusHoleSize(float holeSize) { SpriteOf(Type::Normal).SetPinHoleSize(f_holeSizeMagnification * holeSize); }
void Wipe::SetFocusHoleShapeType(PinHoleShapeType shapeType) { SpriteOf(Type::Normal).SetPinHoleShapeType(shapeType); }

// Takes lengths on the screen and turns them into parts of the square cover: with a side of 1920
// and a magnification of 1, 960 by 480 becomes 0.5 by 0.25. The magnification divides here,
// whereas SetFocusHoleSize multiplies by it.
void Wipe::SetFocusHoleSquareSize(float holeSquareSizeWidth, float holeSquareSizeHeight) {
  SpriteOf(Type::Normal)
      .SetPinHoleSquareSize(engine::Vector2(holeSquareSizeWidth, holeSquareSizeHeight) / f_holeSizeMagnification /
                            f_viewPortSize);
}

void Wipe::SetFocusHoleBlurThick(float blurThick) { SpriteOf(Type::Normal).SetPinHoleBlurThick(blurThick); }
void Wipe::SetFocusHoleLineSize(float holeLineSize) { SpriteOf(Type::Normal).SetPinHoleLineSize(holeLineSize); }

void Wipe::SetFocusHoleLineAntialiasing(float holeLineAntialiasing) {
  SpriteOf(Type::Normal).SetPinHoleLineAntialiasing(holeLineAntialiasing);
}

void Wipe::SetFocusHoleLineColor(const Color& holeLineColor) { SpriteOf(Type::Normal).SetPinHoleLineColor(holeLineColor); }
void Wipe::ShowFocusHoleLine() { SpriteOf(Type::Normal).ShowPinHoleLine(); }
void Wipe::HideFocusHoleLine() { SpriteOf(Type::Normal).HidePinHoleLine(); }

void Wipe::SetTutorialPauseMask() { SetPauseMask(Define::PAUSE_MASK_TUTORIAL); }

}  // namespace Orvane

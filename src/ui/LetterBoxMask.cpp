/*
 * Covers the picture in two ways: LetterBoxMask frames the laid-out area with four bars seen by a
 * 2D camera of its own, and Transition fades a sprite of one colour. The bars take their first
 * size and their places from the camera's rectangle, so FitCamera runs before they are made or
 * fitted again. Transition keeps a phase: Fade starts it, and OnUpdate waits for the alpha to
 * settle, steers the optional camera and returns to idle.
 */
#include "ui/LetterBoxMask.h"

#include "assets/Resource.h"
#include "engine/Camera.h"
#include "engine/Events.h"
#include "engine/Material.h"
#include "framework/SystemConfig.h"
#include "graphics/Camera.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "graphics/PlaneSprite.h"

namespace Orvane {

using engine::Vector2;
using engine::Vector3;

namespace {

// `away` is the unit step from the middle of the area towards the bar, with y pointing up. The
// entries below follow the order of Direction.
struct Side {
  std::string_view name;
  Vector2 away;
};
constexpr engine::EnumArray<LetterBoxMask::Direction, Side> SIDES{
    Side{"MaskTop", {0, 1}}, Side{"MaskBottom", {0, -1}}, Side{"MaskLeft", {-1, 0}}, Side{"MaskRight", {1, 0}}};

}  // namespace

// An empty `bars` means all four. Bars that do not exist yet are passed over, which lets OnAwake
// set the render layer before it makes them.
template <class F>
void LetterBoxMask::ForBars(Bars bars, F f) const {
  for (int32_t i = 0; i < +Direction::Num; ++i)
    if (!bars || *bars == Direction(i))
      if (PlaneSprite* bar = f_planeSprites[Direction(i)]) f(*bar, Direction(i));
}

void LetterBoxMask::OnAwake() {
  SetName("LetterBoxMask");
  f_renderLayer = Object::systemConfig()->layer.defaultLetterBoxMask;
  f_camera = graphic()->Add2DCamera(nullptr, true, this);
  f_camera->SetName("LetterBoxMaskCamera");
  f_camera->GetEngineCamera()->sceneObject()->AddComponent<engine::PhysicsRaycaster>();
  SetDepth(f_depth);
  SetRenderLayer(f_renderLayer);
  FitCamera();
  for (int32_t i = 0; i < +Direction::Num; ++i) {
    const auto direction = Direction(i);
    PlaneSprite* bar = f_planeSprites[direction] = graphic()->AddPlaneSprite(this);
    bar->DisableAutoAdjustSize();
    bar->SetRenderLayer(f_renderLayer);
    bar->SetName(SIDES[direction].name);
    bar->SetParentGameObject(f_camera);
    // Each bar starts as large as the whole area and lies entirely outside it.
    bar->SetSize(f_cameraSize);
    bar->SetColor(Color::black());
    bar->EnableCollider(PartAddress());
    if (const auto material = bar->GetMaterial(PartAddress())) material->SetOverrideTag("RenderType", "Opaque");
    // Follows SetSize, because the place depends on the size of the bar.
    UpdatePosition(direction);
  }
}

// Reads the resolution from the system configuration, so a change there has no effect on the mask
// until this runs again.
void LetterBoxMask::FitCamera() {
  const Vector2& resolution = Object::systemConfig()->display.resolution;
  display()->Adjust(f_camera, resolution.x, resolution.y);
  const engine::Rect area = f_camera->GetRect();
  f_cameraSize = {area.width, area.height};
}

void LetterBoxMask::UpdatePosition(Bars bars) {
  ForBars(bars, [this](PlaneSprite& bar, Direction side) {
    // Centres lie half the area plus half the bar apart. For an area 720 high and a top bar 100
    // high, y is 360 + 50 = 410, so the bar's inner edge meets the area's edge at 360.
    const Vector2 distance = (f_cameraSize + bar.GetSize()) * 0.5f, away = SIDES[side].away;
    bar.SetPosition({away.x * distance.x, away.y * distance.y, 0});
  });
}

void LetterBoxMask::Show(Bars bars) {
  ForBars(bars, [](PlaneSprite& bar, Direction) { bar.Show(); });
}
void LetterBoxMask::Hide(Bars bars) {
  ForBars(bars, [](PlaneSprite& bar, Direction) { bar.Hide(); });
}
void LetterBoxMask::SetColor(const Color& color, Bars bars) {
  ForBars(bars, [&](PlaneSprite& bar, Direction) { bar.SetColor(color); });
}
void LetterBoxMask::SetTexture(std::string_view textureName, Bars bars) {
  if (const auto loaded = resource()->GetRsTexture(textureName)) SetTexture(loaded->GetTexture(), bars);
}
void LetterBoxMask::SetTexture(const std::shared_ptr<engine::Texture>& texture, Bars bars) {
  ForBars(bars, [&](PlaneSprite& bar, Direction) { bar.SetTexture(texture); });
}
void LetterBoxMask::SetTextureUVPosition(const Vector2& position, const Vector2& size, Bars bars) {
  ForBars(bars, [&](PlaneSprite& bar, Direction) { bar.SetUVPosition(position, size); });
}
// A new size moves the centre, so the same bars are placed again; otherwise they would overlap the
// area or leave a gap.
void LetterBoxMask::SetSize(const Vector2& size, Bars bars) {
  ForBars(bars, [&](PlaneSprite& bar, Direction) { bar.SetSize(size); });
  UpdatePosition(bars);
}
// A direction without a bar gives a zero size.
Vector2 LetterBoxMask::GetSize(Direction direction) const {
  const auto* bar = f_planeSprites.At(direction);
  return bar != nullptr && *bar ? (*bar)->GetSize() : Vector2();
}

void LetterBoxMask::SetDepth(int32_t depth) {
  f_depth = depth;
  f_camera->SetDepth(static_cast<float>(depth));
}
// The camera is left with this one layer, so the bars have to move along with it to stay in its
// picture.
void LetterBoxMask::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  f_camera->ClearRenderLayer();
  f_camera->AddRenderLayer(renderLayer);
  ForBars({}, [&](PlaneSprite& bar, Direction) { bar.SetRenderLayer(renderLayer); });
}
// Changes the bar alone; the camera keeps its layer.
void LetterBoxMask::SetRenderLayer(int32_t renderLayer, Direction direction) {
  ForBars(direction, [&](PlaneSprite& bar, Direction) { bar.SetRenderLayer(renderLayer); });
}

// Writes the resolution into the shared configuration, where FitCamera then reads it. All bars
// return to the full size of the area, so sizes set earlier are lost.
void LetterBoxMask::Adjust(float baseWidth, float baseHeight) {
  Object::systemConfig()->display.resolution = {baseWidth, baseHeight};
  FitCamera();
  SetSize(f_cameraSize);
}

// Transition

void Transition::OnAwake() {
  SetName("Transition");
  f_sprite = graphic()->AddPlaneSprite();
  f_sprite->SetName("transition_sprite");
  const float scale = display()->GetScreenScale();
  // The ranges count from the middle, hence the doubling. A right range of 640 at a screen scale
  // of 2 gives a width of 640.
  SetSize(2 * display()->GetRangeRight() / scale, 2 * display()->GetRangeTop() / scale);
  f_sprite->SetColor(f_color);
  f_sprite->SetAlpha(0);
  SetLayer(DEFAULT_LAYER);
}

// The fade starts at `from` and not at the present alpha, so a curtain that is half open jumps to
// the starting value first.
void Transition::Fade(const Color& color, float from, float to, int32_t playTime, int32_t phase) {
  f_color = color;
  f_sprite->SetColor(color);
  f_sprite->SetAlpha(from);
  f_sprite->MoveAlpha(to, {playTime});
  SetPhase(phase, true);
}
// At alpha 0 nothing starts, and colour and phase stay as they are. At 0.4 the curtain closes
// fully and then opens.
void Transition::FadeIn(int32_t playTime, const Color& color) {
  if (f_sprite->GetAlpha() > 0) Fade(color, 1, 0, playTime, PHASE_FADE_IN);
}
// The counterpart: only an alpha of 1 leaves the curtain alone.
void Transition::FadeOut(int32_t playTime, const Color& color) {
  if (f_sprite->GetAlpha() < 1) Fade(color, 0, 1, playTime, PHASE_FADE_OUT);
}

void Transition::Blank(const Color& color) {
  if (f_camera && GetPhaseTime() == 0) f_camera->Show();
  f_color = color;
  f_sprite->SetColor(color);
  f_sprite->SetAlpha(1);
}
bool Transition::IsBlank() const { return f_sprite->GetAlpha() == 1; }

// The movement is cancelled first, so that it cannot write over the zero alpha. Going idle also
// keeps OnUpdate from acting on the broken-off fade.
void Transition::Hide() {
  f_sprite->CancelMoveAlpha();
  f_sprite->SetAlpha(0);
  SetPhase(PHASE_IDLE);
}

void Transition::SetSize(float width, float height) {
  f_size = {width, height};
  f_sprite->SetSize(f_size);
}
void Transition::SetPosition(const Vector3& position) {
  f_position = position;
  f_sprite->SetPosition(position);
}
void Transition::SetRenderLayer(int32_t targetLayer) { f_sprite->SetRenderLayer(targetLayer); }

void Transition::OnUpdate() {
  if (!IsPlaying()) return;
  // A phase time of zero marks the start of a fade, so the camera is shown once for each.
  if (f_camera && GetPhaseTime() == 0) f_camera->Show();
  if (f_sprite->IsAlphaMoving()) return;
  // The closed curtain stays in front of the camera.
  if (f_camera && GetPhase() == PHASE_FADE_IN) f_camera->Hide();
  // Comes last because the test above still needs to know which fade has ended.
  SetPhase(PHASE_IDLE);
}

}  // namespace Orvane

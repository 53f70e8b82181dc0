/*
 * Manages the effects attached to a camera, the picture it draws into and the stills taken from
 * it. Effects are components of the camera's object, listed with their type, while two flags
 * remember whether antialiasing and depth of field are wanted. Render textures, low resolution and
 * stills all work by changing the engine camera's targetTexture; only Draw puts the earlier value
 * back. In low resolution a child camera copies the small picture onward. Stills go through a
 * temporary texture that is read into a Texture2D and then released.
 */
#include "engine/Camera.h"
#include "engine/Drawing.h"
#include "graphics/Camera.h"
#include "graphics/CameraEffects.h"
#include "graphics/CaptureCameraEffect.h"
#include "graphics/DepthOfFieldLegacyCameraEffect.h"
#include "graphics/Graphic.h"
#include "graphics/Quality.h"

// What happens to the picture of a camera after it has been drawn, and where it goes.

namespace Orvane {

using engine::ClassInfo;
using engine::Drawing;
using engine::RenderTexture;
using engine::Texture2D;
using engine::TextureFormat;

namespace {

/// Stretches a camera's small picture over the screen, right after that camera has drawn it.
class LowResolutionCamera final : public engine::CameraHook {
 public:
  DECLARE_CLASS()

  /// The camera that shows it draws between this one and the next.
  static constexpr float DEPTH_BEHIND = 0.125f;
  // Set by EnableLowResolution just after the component is added, so it is empty until then.
  std::shared_ptr<RenderTexture> lowResolutionRenderTexture;

  bool repeats() const override { return true; }
  void HandlePreCull() override {
    // While something covers all that the camera sees, there is no picture of it.
    const auto* camera = sceneObject()->parent()->GetComponent<engine::Camera>();
    if (camera == nullptr || !camera->enabled()) return;
    // The copy goes to the target of the camera on this hook's own object, not to that of the
    // parent, which is the small picture itself.
    if (RenderTexture* picture = engine::Usable(lowResolutionRenderTexture))
      Drawing::Current().Copy(picture, engine::Usable(GetComponent<engine::Camera>()->targetTexture));
  }
};
DEFINE_CLASS(LowResolutionCamera, CameraHook, "LowResolutionCamera")

Camera::PicturePtr Read(const Camera::RenderTexturePtr& from, TextureFormat format) {
  auto picture = std::make_shared<Texture2D>(from->width(), from->height(), format);
  // ReadPixels reads from the active texture, so `from` is active only for the read and the
  // earlier one is put back for whoever was using it.
  const auto before = RenderTexture::active();
  RenderTexture::SetActive(from);
  picture->ReadPixels({0, 0, static_cast<float>(from->width()), static_cast<float>(from->height())}, 0, 0);
  RenderTexture::SetActive(before);
  picture->Apply();
  return picture;
}

}  // namespace

// Effects

const ClassInfo* Camera::ClassOf(EffectType effectType) {
  // Indexed by the value of EffectType, so the entries must stand in the order of the enumerators.
  static const ClassInfo* const CLASSES[] = {
      &BlurCameraEffect::Class(),               &BloomCameraEffect::Class(),
      &MosaicCameraEffect::Class(),             &RasterScrollCameraEffect::Class(),
      &OutlineCameraEffect::Class(),            &TiltShiftCameraEffect::Class(),
      &DepthOfFieldLegacyCameraEffect::Class(), &DepthOfFieldCameraEffect::Class(),
      &BlendCameraEffect::Class(),              &MotionBlurCameraEffect::Class(),
      &MonoToneCameraEffect::Class(),           &AntialiasingCameraEffect::Class(),
      &CaptureCameraEffect::Class(),            &ColorCorrectionCameraEffect::Class(),
  };
  // This catches a missing or extra entry, but not two entries that have changed places.
  static_assert(std::size(CLASSES) == static_cast<size_t>(EffectType::Num));
  // Unsigned, so that one comparison turns away values on both sides: -1 becomes 4294967295 and
  // gives null.
  const auto index = static_cast<uint32_t>(effectType);
  return index < std::size(CLASSES) ? CLASSES[index] : nullptr;
}

// Searches the table of ClassOf for the same ClassInfo object. A class that is not in it gives
// EffectType::Num, which callers must not take for an effect.
Camera::EffectType Camera::TypeOf(const ClassInfo& componentType) {
  int32_t type = 0;
  while (type < +EffectType::Num && ClassOf(EffectType(type)) != &componentType) type++;
  return EffectType(type);
}

// Lists the effect components that the object already carries and takes their enabled state as the
// wanted flag. It only appends, so calling it again would list the same components twice.
void Camera::FindEffects() {
  for (int32_t i = 0; i < +EffectType::Num; i++) {
    const auto type = EffectType(i);
    auto* effect = static_cast<BaseCameraEffect*>(f_object->GetComponent(*ClassOf(type)));
    if (effect == nullptr) continue;
    f_effectList.push_back({type, effect});
    SetCameraEffectFlag(type, effect->enabled());
  }
}

// The first entry of the type wins, which is why AddEffect clears out empty entries before it
// appends.
BaseCameraEffect* Camera::GetEffect(EffectType effectType) const {
  for (const EffectInfo& info : f_effectList)
    if (info.effectType == effectType) return info.component;
  return nullptr;
}

// Returns the effect already listed, or else takes the component from the object, or else adds a
// new one. Gives null for a type outside the table or when there is no object.
BaseCameraEffect* Camera::AddEffect(EffectType effectType) {
  if (BaseCameraEffect* effect = GetEffect(effectType)) return effect;
  const ClassInfo* componentType = ClassOf(effectType);
  if (componentType == nullptr || !f_object) return nullptr;
  engine::Component* component = f_object->GetComponent(*componentType);
  if (component == nullptr) component = f_object->AddComponent(*componentType);
  // An empty entry of this type would stand before the new one, and GetEffect would keep finding
  // it instead.
  std::erase_if(f_effectList, [](const EffectInfo& info) { return !info.component; });
  return f_effectList.emplace_back(EffectInfo{effectType, static_cast<BaseCameraEffect*>(component)}).component;
}

// Drops the entry before the component is destroyed, so the list does not keep pointing at it.
// Empty entries of other types go in the same pass, even if this type has no effect.
void Camera::RemoveEffect(EffectType effectType) {
  BaseCameraEffect* effect = GetEffect(effectType);
  std::erase_if(f_effectList, [&](const EffectInfo& info) { return !info.component || info.component == effect; });
  // At once, so that the next one of its type is a new one.
  if (effect != nullptr) scene().DestroyNow(effect);
}

void Camera::SetEffectVolume(EffectType effectType, float volume) {
  if (BaseCameraEffect* effect = GetEffect(effectType)) effect->SetVolume(volume);
}

// Just two types have a flag of their own; the others give null, which SetCameraEffectFlag ignores
// and GetCameraEffectFlag reads as wanted.
bool* Camera::WantedFlag(EffectType effectType) {
  if (effectType == EffectType::Antialiasing) return &f_lowResolutionAntiAliasing;
  return effectType == EffectType::DepthOfField ? &f_lowResolutionDepthOfField : nullptr;
}

void Camera::SetCameraEffectFlag(EffectType effectType, bool flag) {
  if (bool* wanted = WantedFlag(effectType)) *wanted = flag;
}

bool Camera::GetCameraEffectFlag(EffectType effectType) const {
  const bool* wanted = const_cast<Camera*>(this)->WantedFlag(effectType);
  return wanted == nullptr || *wanted;
}

// With updateFlag the wish is recorded, and the effect starts unless Graphic has that type
// disabled. Without it the recorded wish decides: after DisableEffect(DepthOfField, true) a call
// with false leaves the effect off, but after DisableEffect(DepthOfField, false) it comes back if
// it was wanted before.
void Camera::EnableEffect(EffectType effectType, bool updateFlag) {
  BaseCameraEffect* effect = GetEffect(effectType);
  if (effect == nullptr) return;
  if (updateFlag) SetCameraEffectFlag(effectType, true);
  if (updateFlag ? !Graphic::GetInstance()->IsDisabledCameraEffect(effectType) : GetCameraEffectFlag(effectType))
    effect->SetEnabled(true);
}

// With updateFlag false the effect only pauses, since the wish stays for a later EnableEffect.
void Camera::DisableEffect(EffectType effectType, bool updateFlag) {
  BaseCameraEffect* effect = GetEffect(effectType);
  if (effect == nullptr) return;
  if (updateFlag) SetCameraEffectFlag(effectType, false);
  effect->SetEnabled(false);
}

// Where it draws

Camera::RenderTexturePtr Camera::CreateRenderTexture(int32_t width, int32_t height, int32_t antiAliasing, int32_t depth,
                                                     RenderTextureFormat format, RenderTextureReadWrite readWrite) {
  // Later calls change the same object, so whoever holds the pointer keeps the current picture.
  // `readWrite` counts only when the object is first made.
  if (f_renderTexture == nullptr) f_renderTexture = std::make_shared<RenderTexture>(width, height, depth, format, readWrite);
  f_renderTexture->SetSize(width, height);
  f_renderTexture->antiAliasing = antiAliasing;
  f_renderTexture->depth = depth;
  f_renderTexture->format = format;
  f_renderTexture->Create();
  f_engineCamera->targetTexture = f_renderTexture;
  return f_renderTexture;
}

// Takes the target from the camera before destroying the texture, so the camera is not left
// drawing into it. A target set through SetRenderTexture is detached but not destroyed, because
// f_renderTexture does not hold it.
void Camera::DeleteRenderTexture() {
  if (f_engineCamera) f_engineCamera->targetTexture = nullptr;
  if (f_renderTexture != nullptr) std::exchange(f_renderTexture, nullptr)->Destroy();
}

// The given texture stays with the caller: it is not kept in f_renderTexture, so
// DeleteRenderTexture will not destroy it. Null leaves the camera without a target of its own.
void Camera::SetRenderTexture(RenderTexturePtr renderTexture) {
  DeleteRenderTexture();
  if (f_engineCamera) f_engineCamera->targetTexture = std::move(renderTexture);
}

// Whatever the camera draws into now, which can also be the low resolution picture or a texture
// from outside.
Camera::RenderTexturePtr Camera::GetRenderTexture() const { return f_engineCamera ? f_engineCamera->targetTexture : nullptr; }

void Camera::EnableLowResolution(int32_t lowHeight, engine::TextureFilter filterMode) {
  if (IsLowResolution() || !f_engineCamera) return;
  const RenderTexture& screen = *Drawing::Current().screen();
  // -1 stands for half the height of the screen: on 1920x1080 that is 540, a scale of 0.5 and a
  // picture of 960x540.
  if (lowHeight == -1) lowHeight = screen.height() / 2;
  // Capped at 1, so a lowHeight above that of the screen gives a picture as large as the screen
  // and no larger.
  const float scale = std::min(static_cast<float>(lowHeight) / static_cast<float>(screen.height()), 1.0f);
  const auto scaled = [scale](int32_t side) { return static_cast<int32_t>(scale * static_cast<float>(side)); };
  f_lowResolutionRenderTexture = std::make_shared<RenderTexture>(scaled(screen.width()), scaled(screen.height()), 24);
  f_lowResolutionRenderTexture->filter = filterMode;
  f_lowResolutionRenderTexture->antiAliasing = Quality::IsSparing() ? 1 : 8;
  f_engineCamera->targetTexture = f_lowResolutionRenderTexture;

  // A child of the camera's object, because LowResolutionCamera looks for the main camera on its
  // parent.
  f_lowResolutionCameraObject = scene().Create("LowResolutionCamera", f_object);
  auto* camera = f_lowResolutionCameraObject->AddComponent<engine::Camera>();
  // This camera draws no objects and clears nothing; it is there only so that its hook runs at the
  // right place in the order.
  camera->cullingMask = 0;
  camera->allowHDR = false;
  camera->allowMSAA = false;
  camera->clearFlag = engine::ClearFlag::Nothing;
  // For a camera at depth 3 this is 3.125: after it, but before a camera at 4.
  camera->depth = f_engineCamera->depth + LowResolutionCamera::DEPTH_BEHIND;
  f_lowResolutionCameraObject->AddComponent<LowResolutionCamera>()->lowResolutionRenderTexture = f_lowResolutionRenderTexture;
}

// Does nothing unless low resolution is on. The camera loses its target before the small picture
// is destroyed.
void Camera::DisableLowResolution() {
  if (!IsLowResolution()) return;
  if (f_engineCamera) f_engineCamera->targetTexture = nullptr;
  std::exchange(f_lowResolutionRenderTexture, nullptr)->Destroy();
  if (f_lowResolutionCameraObject) scene().Destroy(f_lowResolutionCameraObject);
  f_lowResolutionCameraObject = nullptr;
}

// Moves the low resolution camera along, as it must stay just behind this one to show a finished
// picture.
void Camera::SetDepth(float depth) {
  if (!f_engineCamera) return;
  f_engineCamera->depth = depth;
  if (f_lowResolutionCameraObject)
    f_lowResolutionCameraObject->GetComponent<engine::Camera>()->depth = depth + LowResolutionCamera::DEPTH_BEHIND;
}

// Stills

Camera::RenderTexturePtr Camera::Draw(int32_t width, int32_t height, int32_t antiAliasing, int32_t depth) {
  // The caller must give this texture back with ReleaseTemporary. Without an engine camera it is
  // returned undrawn, so its content is not to be relied on.
  auto picture = RenderTexture::GetTemporary(width, height, depth, RenderTextureFormat::ARGB32, RenderTextureReadWrite::Default,
                                             antiAliasing);
  if (!f_engineCamera) return picture;
  // Render draws at once into the swapped target, and the camera then goes on with the one it had.
  const RenderTexturePtr before = std::exchange(f_engineCamera->targetTexture, picture);
  f_engineCamera->Render();
  f_engineCamera->targetTexture = before;
  return picture;
}

// Read as RGBA32, so the alpha of the drawn picture is kept for the longer overload below.
Camera::PicturePtr Camera::Capture(int32_t resolutionWidth, int32_t resolutionHeight, int32_t antiAliasing) {
  const RenderTexturePtr drawn = Draw(resolutionWidth, resolutionHeight, antiAliasing, 32);
  PicturePtr picture = Read(drawn, TextureFormat::RGBA32);
  RenderTexture::ReleaseTemporary(drawn);
  return picture;
}

Camera::PicturePtr Camera::Capture(int32_t resolutionWidth, int32_t resolutionHeight, int32_t pixelWidth, int32_t pixelHeight,
                                   int32_t antiAliasing, bool dither4444, bool alphaTrimming, int32_t rotateAngle) {
  PicturePtr picture = Capture(resolutionWidth, resolutionHeight, antiAliasing);
  if (alphaTrimming) Graphic::AlphaTrimming(*picture);
  // The picture is drawn at one size and scaled to another, so a larger resolution than pixel size
  // gives smoother edges. Equal sizes skip the step.
  if (resolutionWidth != pixelWidth || resolutionHeight != pixelHeight) picture->RescaleBilinear(pixelWidth, pixelHeight);
  if (dither4444) Graphic::ConvertToDither4444(*picture);
  if (rotateAngle != 0) Graphic::Rotate(*picture, rotateAngle);
  // Drawn over a clear ground, colours stand multiplied by their alpha.
  std::vector<engine::Color> pixels = picture->GetPixels();
  // A red of 0.25 at alpha 0.5 becomes 0.5. Pixels with alpha 0 are left alone, which avoids
  // dividing by zero.
  for (engine::Color& c : pixels)
    if (c.a > 0) c = {c.r / c.a, c.g / c.a, c.b / c.a, c.a};
  picture->SetPixels(pixels);
  picture->Apply();
  return picture;
}

// Without a texture it takes the screen. The picture passes through logoMaterial into a copy, so
// the source is not changed, and it is read as RGB24, without alpha.
Camera::PicturePtr Camera::Capture(const RenderTexturePtr& renderTexture, const MaterialPtr& logoMaterial) {
  const RenderTexturePtr from = renderTexture != nullptr ? renderTexture : Drawing::Current().screen();
  const RenderTexturePtr copy = RenderTexture::GetTemporary(from->width(), from->height(), 0, RenderTextureFormat::ARGB32);
  Drawing::Current().Copy(from.get(), copy.get(), logoMaterial.get());
  PicturePtr picture = Read(copy, TextureFormat::RGB24);
  RenderTexture::ReleaseTemporary(copy);
  return picture;
}

Camera::PicturePtr Camera::Capture(int32_t resolutionWidth, int32_t resolutionHeight, int32_t antiAliasing,
                                   const MaterialPtr& logoMaterial) {
  // Draw gives a texture even without an engine camera, so the call below does not fall back to
  // the screen.
  const RenderTexturePtr drawn = Draw(resolutionWidth, resolutionHeight, antiAliasing, 24);
  PicturePtr picture = Capture(drawn, logoMaterial);
  RenderTexture::ReleaseTemporary(drawn);
  return picture;
}

}  // namespace Orvane

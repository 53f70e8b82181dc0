/*
 * Sets the look of the whole scene, such as skybox, ambient light and camera effects, and edits
 * textures in memory. The scene functions write to the current SceneLook or go through a camera or
 * the listed models. The picture functions copy the pixels into an array, row after row with pixel
 * (x, y) at y * width + x, and write the result back at the end. Where the size changes, the
 * texture is resized before the pixels are set. AlphaTrimming only finds the rectangle and leaves
 * the cutting to Trimming.
 */
#include "assets/Resource.h"
#include "engine/Light.h"
#include "engine/Material.h"
#include "framework/DefineTypes.h"
#include "graphics/Graphic.h"
#include "graphics/Quality.h"

// What acts on the whole scene, and tools for single pictures.

namespace Orvane {

using engine::SceneLook;
using engine::Texture2D;
using Pixels = std::vector<engine::Color>;

// The scene

void Graphic::SetSkybox(std::string_view fileName) {
  // An empty name takes the skybox away, while a name without a resource or material leaves the
  // present one.
  if (fileName.empty()) {
    SceneLook::Current().skybox = nullptr;
  } else if (const auto resource = Resource::GetInstance()->GetRsMaterial(fileName)) {
    if (auto material = resource->GetMaterial()) SceneLook::Current().skybox = std::move(material);
  }
}

void Graphic::SetAmbientColor(const Color& color) { SceneLook::Current().ambientLight = color.ToEngineColor(); }
Color Graphic::GetAmbientColor() const { return Color(SceneLook::Current().ambientLight); }

void Graphic::EnableCameraEffect(Camera* camera) {
  camera->EnableEffect(Camera::EffectType::DepthOfField, false);
  camera->EnableEffect(Camera::EffectType::Antialiasing, false);
}

void Graphic::DisableCameraEffect(Camera* camera, Define::RenderQuality renderQuality) {
  // Middle gives up antialiasing but keeps depth of field; any other quality, Unset included,
  // gives up both.
  if (renderQuality == Define::RenderQuality::Middle)
    camera->EnableEffect(Camera::EffectType::DepthOfField, false);
  else
    camera->DisableEffect(Camera::EffectType::DepthOfField, false);
  camera->DisableEffect(Camera::EffectType::Antialiasing, false);
}

bool Graphic::IsDisabledCameraEffect(Camera::EffectType effectType) const {
  if (effectType != Camera::EffectType::Antialiasing && effectType != Camera::EffectType::DepthOfField) return false;
  if (Quality::IsSparing()) return true;
  // Without a source the quality counts as Unset, and then only Quality::IsSparing can disable an
  // effect.
  const auto quality = f_renderQualitySource ? f_renderQualitySource() : Define::RenderQuality::Unset;
  return quality == Define::RenderQuality::Low || quality == Define::RenderQuality::Middle;
}

void Graphic::ChangeRenderQuality(Define::RenderQuality renderQuality) {
  // Unset asks for the current quality. Without a source, Unset itself is passed on to the models.
  if (renderQuality == Define::RenderQuality::Unset && f_renderQualitySource) renderQuality = f_renderQualitySource();
  const List& models = ListOf(Type::Model);
  // The list may change while models react, so the size is tested at each step; the count taken at
  // the start keeps the pass from running on into models added meanwhile.
  for (size_t i = 0, count = models.size(); i < count && i < models.size(); i++)
    if (TransformableObject* model = models[i]) model->OnRenderQualityChanged(renderQuality);
}

// Pictures

void Graphic::Rotate(Texture2D& texture, int32_t angle) {
  if (angle != 90 && angle != 180 && angle != 270) return;
  const int32_t width = texture.width(), height = texture.height();
  const Pixels from = texture.GetPixels();
  Pixels to(from.size());
  for (int32_t y = 0; y < height; y++)
    for (int32_t x = 0; x < width; x++) {
      // For a quarter turn the rows of the result are as long as the old height. In a picture 3
      // wide and 2 high, pixel (2, 0) goes to place 5 at 90, which is (1, 2) in the turned
      // picture, to 3 at 180 and to 0 at 270.
      const int32_t place = angle == 90    ? x * height + height - 1 - y
                            : angle == 180 ? (height - 1 - y) * width + width - 1 - x
                                           : (width - 1 - x) * height + y;
      to[static_cast<size_t>(place)] = from[static_cast<size_t>(y * width + x)];
    }
  // Width and height change places in a quarter turn, and the array is already laid out for the
  // new width.
  if (angle != 180) texture.Resize(height, width);
  texture.SetPixels(to);
}

void Graphic::Trimming(Texture2D& texture, const engine::Rect& size) {
  // Edges are rounded down and held inside the picture: in one 8 wide, a left edge of -1.5 becomes
  // 0 and a right edge of 2.5 becomes 2.
  const auto hold = [](float value, int32_t end) {
    return static_cast<int32_t>(std::clamp(std::floor(value), 0.0f, static_cast<float>(end)));
  };
  const int32_t left = hold(size.x, texture.width()), right = hold(size.xMax(), texture.width());
  const int32_t bottom = hold(size.y, texture.height()), top = hold(size.yMax(), texture.height());
  if (left >= right || bottom >= top) return;
  const int32_t width = texture.width();
  const Pixels from = texture.GetPixels();
  Pixels to;
  for (int32_t y = bottom; y < top; y++) to.insert(to.end(), from.begin() + y * width + left, from.begin() + y * width + right);
  texture.Resize(right - left, top - bottom);
  texture.SetPixels(to);
}

void Graphic::AlphaTrimming(Texture2D& texture) {
  const int32_t width = texture.width(), height = texture.height();
  const Pixels pixels = texture.GetPixels();
  // The box starts inside out, so the first visible pixel sets all four sides. Right and top lie
  // one past the last pixel: a single pixel at (3, 2) gives 3 to 4 and 2 to 3. With none found,
  // left stays at the width and right at 0, which Trimming turns away.
  int32_t left = width, right = 0, bottom = height, top = 0;
  for (int32_t y = 0; y < height; y++)
    for (int32_t x = 0; x < width; x++) {
      if (pixels[static_cast<size_t>(y * width + x)].a == 0) continue;
      left = std::min(left, x), right = std::max(right, x + 1);
      bottom = std::min(bottom, y), top = y + 1;
    }
  // A picture that is clear all over stays.
  Trimming(texture, {static_cast<float>(left), static_cast<float>(bottom), static_cast<float>(right - left),
                     static_cast<float>(top - bottom)});
}

void Graphic::ConvertToDither4444(Texture2D& texture) {
  const int32_t width = texture.width(), height = texture.height();
  Pixels pixels = texture.GetPixels();
  // What rounding takes from a pixel goes to its neighbours that are still to come.
  for (float engine::Color::*channel : {&engine::Color::r, &engine::Color::g, &engine::Color::b})
    for (int32_t y = 0; y < height; y++)
      for (int32_t x = 0; x < width; x++) {
        const auto at = [&](int32_t dx, int32_t dy) -> float& {
          return pixels[static_cast<size_t>((y + dy) * width + x + dx)].*channel;
        };
        // Each channel gets one of 16 levels, from 0 to 1 in steps of 1/15. A value of 0.5 becomes
        // 8/15, about 0.533, and the error of about -0.033 is handed on. The clamp is needed
        // because 1.0 gives 16/15.
        const float value = at(0, 0), rounded = std::clamp(std::floor(value * 16) * 0.06666667f, 0.0f, 1.0f);
        const float error = value - rounded;
        at(0, 0) = rounded;
        if (x < width - 1) at(1, 0) += error * (7.0f / 16);
        // The four shares add up to the whole error. At the side edges and in the last row, the
        // shares that would fall outside the picture are dropped.
        if (y == height - 1) continue;
        at(0, 1) += error * (5.0f / 16);
        if (x > 0) at(-1, 1) += error * (3.0f / 16);
        if (x < width - 1) at(1, 1) += error * (1.0f / 16);
      }
  texture.SetPixels(pixels);
}

void Graphic::ReassignShader(engine::Material* material) {
  if (material == nullptr || material->shader() == nullptr) return;
  // The shader is looked up anew under its own name; if none is found, the material stays as it
  // is.
  auto shader = engine::Shader::Find(material->shader()->name);
  if (shader == nullptr) return;
  // Read before the change and written back after it, so that the material keeps its place in the
  // drawing order whatever SetShader does to it.
  const int renderQueue = material->renderQueue;
  material->SetShader(std::move(shader));
  material->renderQueue = renderQueue;
}

}  // namespace Orvane

#pragma once

#include "engine/Camera.h"
#include "engine/Material.h"

namespace Orvane {

/// Base of the image effects that a camera carries: a shader, fields, and passes. A field such as `blurSize` is the
/// shader's property "_BlurSize". Without its shader an effect switches itself off, and the picture stays as it was.
class BaseCameraEffect : public engine::ImageEffect {
 public:
  DECLARE_CLASS()
  using Picture = std::shared_ptr<engine::RenderTexture>;

  /// Working pictures are halved so many times.
  enum class Resolution : int32_t { Full, Half, Quarter, Eighth };

  /// The one strength control.
  virtual void SetVolume(float volume) {
    if (f_volume != nullptr) *f_volume = volume;
  }
  /// Null while the effect is switched off.
  const std::shared_ptr<engine::Material>& GetMaterial() const { return f_material; }

  void HandleAwake() override { CheckResources(); }
  void HandleDisable() override { f_material = nullptr; }
  void HandleImage(const Picture& source, const Picture& target) override;
  bool repeats() const override { return true; }

 protected:
  BaseCameraEffect() = default;
  explicit BaseCameraEffect(std::string_view shaderName, float* volume = nullptr) : f_shaderName(shaderName), f_volume(volume) {}

  /// Whether the effect can run. Makes what it needs for that.
  virtual bool CheckResources();
  /// Null when the shader is missing or the device has refused it.
  static std::shared_ptr<engine::Material> MakeMaterial(std::string_view shaderName);
  /// Hands the fields to the material.
  virtual void UpdateMaterial();
  /// With everything ready. A null target is the common picture.
  virtual void Draw(const Picture& source, const Picture& target);

  void Copy(const Picture& source, const Picture& target, int32_t pass) const;
  static void Copy(const Picture& source, const Picture& target);
  /// For this frame; it goes back by itself.
  class Temporary {
   public:
    Temporary(int32_t width, int32_t height, engine::RenderTextureFormat format)
        : f_picture(engine::RenderTexture::GetTemporary(width, height, 0, format)) {}
    ~Temporary() { engine::RenderTexture::ReleaseTemporary(f_picture); }
    Temporary(Temporary&& other) noexcept = default;
    Temporary& operator=(Temporary&& other) noexcept { return std::swap(f_picture, other.f_picture), *this; }
    operator const Picture&() const { return f_picture; }
    const Picture& operator*() const { return f_picture; }
    /// It stays with the caller, who gives it back.
    Picture Keep() { return std::exchange(f_picture, nullptr); }

   private:
    Picture f_picture;
  };
  /// A picture of the source's shape and format.
  static Temporary Reduced(const Picture& source, Resolution resolution) {
    return {source->width() >> static_cast<int32_t>(resolution), source->height() >> static_cast<int32_t>(resolution),
            source->format};
  }

  std::shared_ptr<engine::Material> f_material;

 private:
  struct Property {
    engine::PropertyId id;
    const engine::Field* field;
  };

  std::string_view f_shaderName;
  float* f_volume = nullptr;
  std::vector<Property> f_properties;
};

}  // namespace Orvane

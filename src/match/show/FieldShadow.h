#pragma once

#include "framework/Color.h"
#include "framework/Task.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace engine {
class Material;
class Projector;
}  // namespace engine

namespace Orvane {

class Model;
struct FieldShadowInfo;

/// The shadows on the pitch: a lamp above each object that was added, which follows it, and is out while the object is hidden.
class FieldShadow final : public Task {
 public:
  using Vector3 = engine::Vector3;

  enum class Type : int32_t { Figure, ItemGimmick, Ball, Medal, Clip, Num };

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1;
  static constexpr float LIGHT_ROTATION_OFFSET_Y = 134.7f;

  /// Whose shadow is meant.
  struct Target {
    Target(const Model* model);
    Target(engine::SceneObject* object) : object(object) {}
    engine::SceneObject* object;
  };

  /// A row for each type. Objects can be added once it has loaded.
  void SetData(std::span<const FieldShadowInfo* const> fieldShadowInfos, const Color& color);
  bool IsLoading() const { return f_loading; }

  /// Where an object has one already, only type and size change. The size is an angle.
  void AddShadow(Target target, Type type, int32_t renderLayer, float size);
  void RemoveShadow(Target target);
  void ShowShadow(Target target) { SetShown(target, true); }
  void HideShadow(Target target) { SetShown(target, false); }
  void SetShadowSize(float size, Target target);
  void SetShadowPositionOffset(const Vector3& offset, Target target);
  void SetShadowRotationOffset(const Vector3& offset, Target target);
  void SetLightRotation(const Vector3& rotation);
  /// What is drawn stays where it is.
  void Clear() { f_shadowInfos.clear(); }

  void OnAwake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;

 private:
  struct ShadowInfo {
    engine::Ref<engine::SceneObject> target;
    /// The target's, if it has one: a figure may hide within it, or be led away by a clip.
    engine::Ref<Model> model;
    engine::Ref<Model> shadow;
    engine::Ref<engine::Projector> projector;
    float height = 0;
    bool shown = true, modelShowned = true;
    Vector3 rotation, position;
  };

  ShadowInfo* Find(Target target);
  void SetShown(Target target, bool shown);
  void MakeMaterials();
  void Turn(const ShadowInfo& info) const;

  std::vector<ShadowInfo> f_shadowInfos;
  /// Above all shadows.
  engine::Ref<engine::SceneObject> f_fieldShadow;
  Color f_shadowColor = Color::black();
  float f_lightRotation = 0;
  std::array<const FieldShadowInfo*, static_cast<size_t>(Type::Num)> f_fieldShadowInfos{};
  std::array<std::shared_ptr<engine::Material>, static_cast<size_t>(Type::Num)> f_shadowMaterials;
  bool f_loading = false;
};

}  // namespace Orvane

/*
 * Declares the task that holds the model around the pitch, from the choice of a place by ID to
 * moving, turning and colouring it.
 */
#pragma once

#include "framework/Color.h"
#include "framework/Task.h"
#include "framework/Tween.h"

#include <string>

namespace Orvane {

namespace Define {
// Declared with its underlying type, the enum can be passed by value below without including its
// definition. The type has to match the one there.
enum class RenderQuality : int32_t;
}
class Model;

/// What lies around the pitch: a harbour, a school.
class Place final : public Task {
 public:
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_IDLE = 0, PHASE_LOAD = 1;

  void SetData(int32_t ID);
  int32_t GetID() const { return f_ID; }
  bool IsLoading() const { return f_loading; }
  bool IsReady() const { return f_ready; }
  Model* GetPlaceModel() const { return f_placeModel; }
  void Show();
  void Hide();

  void SetPosition(const Vector3& position);
  const Vector3& GetPosition() const;
  void SetRotation(const Vector3& rotation);
  const Vector3& GetRotation() const;
  void SetColorOfPlace(const Color& color);
  void MoveColorOfPlace(const Color& color, const MoveTiming& timing);

  static std::string GetResourceName(int32_t placeID);
  /// Models that only stand there need no costly shader.
  static void OnRenderQualityChanged(const Model* model, Define::RenderQuality renderQuality);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  engine::Ref<Model> f_placeModel;
  int32_t f_ID = -1;
  // Before the first SetData both f_loading and f_ready are false, so "not loading" alone does not
  // mean that a place is there.
  bool f_loading = false, f_ready = false, f_shown = true;
};

}  // namespace Orvane

#pragma once

#include "graphics/GraphicObject.h"

namespace engine {
class LineRenderer;
}

namespace Orvane {

/// Lines in the world. They are seen from the first drawing on, and a change of width or colour shows at once.
class PrimitiveShape : public GraphicObject {
 public:
  DECLARE_CLASS()

  void Show(const PartAddress& address = {}) override { SetShown(true); }
  void Hide(const PartAddress& address = {}) override { SetShown(false); }
  using GraphicObject::SetColor;
  /// With its alpha.
  void SetColor(const Color& color) override;
  virtual void SetWidth(float width);
  void SetLoop(bool flag);
  virtual void SetDrawPriority(int32_t drawPriority);
  using GraphicObject::SetRenderLayer;
  void SetRenderLayer(int32_t renderLayer, bool inChild = true, const PartAddress& address = {}) override;
  /// It has none.
  void SetMaterial(const std::shared_ptr<engine::Material>& material, Part* part) override {}
  std::shared_ptr<engine::Material> GetMaterial(const Part* part) const override { return nullptr; }

  void OnRegistered() override;
  void OnAwake() override;
  void OnUpdate() override {}
  void HandleDestroy() override;

 protected:
  /// On an object of its own at the top of the scene, unseen.
  engine::LineRenderer* MakeLine(std::string_view name);
  void SetNames(std::string_view name);
  void DrawLine(std::vector<Vector3> points);
  void SetShown(bool shown);

  engine::Ref<engine::LineRenderer> f_lineRenderer;
  std::vector<Vector3> f_vertexs;
  float f_width = 5;
};

class PrimitiveLine : public PrimitiveShape {
 public:
  DECLARE_CLASS()

  virtual void Draw(const Vector3& startPos, const Vector3& endPos) { DrawLine({startPos, endPos}); }
  void Draw(std::vector<Vector3> vertexs) { DrawLine(std::move(vertexs)); }
  void OnAwake() override;
};

/// With an open head. The head ends where the line is told to end.
class PrimitiveArrow final : public PrimitiveLine {
 public:
  DECLARE_CLASS()

  using PrimitiveLine::Draw;
  void Draw(const Vector3& startPos, const Vector3& endPos) override;
  void SetHeadSize(float headSize);
  /// About the shaft, in degrees.
  void SetHeadRotation(float angle);

  using PrimitiveLine::SetColor;
  void SetColor(const Color& color) override;
  void SetWidth(float width) override;
  void SetDrawPriority(int32_t drawPriority) override;
  using PrimitiveLine::SetRenderLayer;
  void SetRenderLayer(int32_t renderLayer, bool inChild = true, const PartAddress& address = {}) override;
  void OnAwake() override;
  void HandleDestroy() override;

 private:
  engine::Ref<engine::LineRenderer> f_headRenderer;
  float f_headLength = 10, f_headAngle = 0;
  Vector3 f_startPos, f_endPos;
};

class PrimitiveCircle final : public PrimitiveShape {
 public:
  DECLARE_CLASS()
  static constexpr int32_t VERTEX_MIN = 4;

  void Draw(const Vector3& center, float radius);
  /// Facing the screen.
  void Draw2D(const Vector3& center, float radius);
  // Both count from the next drawing on.
  void SetNormal(const Vector3& normal) { f_normal = normal; }
  void SetVertexNum(int32_t vertexNum) { f_vertexNum = std::max(vertexNum, VERTEX_MIN); }
  void SetRadius(float radius) { Draw(f_center, radius); }
  float GetRadius() const { return f_radius; }
  void SetCenter(const Vector3& center) { Draw(center, f_radius); }
  const Vector3& GetCenter() const { return f_center; }
  void OnAwake() override;

 private:
  float f_radius = 0;
  Vector3 f_normal{0, 1, 0}, f_center;
  int32_t f_vertexNum = 18;
};

}  // namespace Orvane

#pragma once

#include "graphics/GraphicObject.h"

namespace engine {
class LineRenderer;
}

namespace Orvane {

/// Lines in the world. The first drawing shows them. From then on a change of colour or width draws them anew, which also
/// shows what was hidden.
class PrimitiveShape : public GraphicObject {
 public:
  DECLARE_CLASS()

  void Show(const PartAddress& address = {}) override { ShowLines(true); }
  void Hide(const PartAddress& address = {}) override { ShowLines(false); }
  using GraphicObject::SetColor;
  /// The alpha counts as well.
  void SetColor(const Color& color) override;
  void SetWidth(float width);
  /// Joins the last point to the first.
  void SetLoop(bool flag);
  void SetDrawPriority(int32_t drawPriority);
  using GraphicObject::SetRenderLayer;
  void SetRenderLayer(int32_t renderLayer, Switch inChild = true, const PartAddress& address = {}) override;
  /// Lines have no material.
  using GraphicObject::SetMaterial;
  using GraphicObject::GetMaterial;
  void SetMaterial(const std::shared_ptr<engine::Material>& material, Part& part) override {}
  std::shared_ptr<engine::Material> GetMaterial(Part& part) const override { return nullptr; }

  void OnRegistered() override;
  void OnAwake() override;
  void OnUpdate() override {}
  void HandleDestroy() override;

 protected:
  /// On an object of its own at the top of the scene, unseen.
  void AddLine(std::string_view name);
  void SetNames(std::string_view name);
  std::vector<Vector3>& PointsOf(size_t line);
  bool IsDrawn() const;
  virtual void Redraw() { Show(); }

  float f_width = 5;

 private:
  void ShowLines(bool shown);

  /// The shape itself, then what belongs to it.
  std::vector<engine::Ref<engine::LineRenderer>> f_lines;
};

class PrimitiveLine : public PrimitiveShape {
 public:
  DECLARE_CLASS()

  virtual void Draw(const Vector3& startPos, const Vector3& endPos);
  void Draw(const std::vector<Vector3>& vertexs);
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
  void OnAwake() override;

 protected:
  void Redraw() override;

 private:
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

 protected:
  void Redraw() override { Draw(f_center, f_radius); }

 private:
  float f_radius = 0;
  Vector3 f_normal{0, 1, 0}, f_center;
  int32_t f_vertexNum = 18;
};

}  // namespace Orvane

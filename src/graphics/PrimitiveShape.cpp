#include "graphics/PrimitiveShape.h"

#include "engine/Material.h"
#include "engine/Renderers.h"
#include "framework/SystemConfig.h"

namespace Orvane {

using engine::Quaternion;
using engine::Vector3;

DEFINE_CLASS(PrimitiveShape, GraphicObject, "PrimitiveShape")
DEFINE_CLASS(PrimitiveLine, PrimitiveShape, "PrimitiveLine")
DEFINE_CLASS(PrimitiveArrow, PrimitiveLine, "PrimitiveArrow")
DEFINE_CLASS(PrimitiveCircle, PrimitiveShape, "PrimitiveCircle")

// Shape

void PrimitiveShape::AddLine(std::string_view name) {
  auto* line = scene().Create(name)->AddComponent<engine::LineRenderer>();
  line->SetMaterials({std::make_shared<engine::Material>(engine::Shader::Find("Particles/Additive"))});
  line->SetEnabled(false);
  line->useWorldSpace = true;
  line->startWidth = line->endWidth = f_width;
  f_lines.emplace_back(line);
}

void PrimitiveShape::OnAwake() { AddLine("PrimitiveShape"); }

void PrimitiveShape::OnRegistered() {
  if (const SystemConfig* config = systemConfig()) SetRenderLayer(config->layer.default3D);
}

// The lines stand on objects created apart from this one, so they are destroyed by hand.
void PrimitiveShape::HandleDestroy() {
  for (const auto& line : f_lines)
    if (line) scene().Destroy(line->sceneObject());
}

void PrimitiveShape::SetNames(std::string_view name) {
  SetName(name);
  f_lines[0]->sceneObject()->SetName(name);
}

std::vector<Vector3>& PrimitiveShape::PointsOf(size_t line) { return f_lines[line]->positions; }
bool PrimitiveShape::IsDrawn() const { return !f_lines[0]->positions.empty(); }

void PrimitiveShape::ShowLines(bool shown) {
  for (const auto& line : f_lines) line->SetEnabled(shown);
}
void PrimitiveShape::SetLoop(bool flag) { f_lines[0]->loop = flag; }
void PrimitiveShape::SetDrawPriority(int32_t drawPriority) {
  for (const auto& line : f_lines) line->sortingOrder = drawPriority;
}
void PrimitiveShape::SetRenderLayer(int32_t renderLayer, Switch, const PartAddress&) {
  f_renderLayer = renderLayer;
  for (const auto& line : f_lines) line->sceneObject()->layer = renderLayer;
}

void PrimitiveShape::SetColor(const Color& color) {
  f_color = color;
  for (const auto& line : f_lines) line->startColor = line->endColor = color.ToEngineColor();
  if (IsDrawn()) Redraw();
}
// `f_width` must be set before `Redraw`, since an arrow places its tip by it.
void PrimitiveShape::SetWidth(float width) {
  f_width = width;
  for (const auto& line : f_lines) line->startWidth = line->endWidth = width;
  if (IsDrawn()) Redraw();
}

// Line and arrow

void PrimitiveLine::OnAwake() {
  PrimitiveShape::OnAwake();
  SetNames("PrimitiveLine");
}

void PrimitiveLine::Draw(const Vector3& startPos, const Vector3& endPos) {
  PointsOf(0).assign({startPos, endPos});
  Show();
}
void PrimitiveLine::Draw(const std::vector<Vector3>& vertexs) {
  PointsOf(0) = vertexs;
  Show();
}

void PrimitiveArrow::OnAwake() {
  PrimitiveLine::OnAwake();
  SetNames("PrimitiveArrow");
  AddLine("ArrowHead");
}

void PrimitiveArrow::Draw(const Vector3& startPos, const Vector3& endPos) {
  f_startPos = startPos, f_endPos = endPos;
  const Vector3 axis = endPos - startPos;
  // The right-hand turn comes first: forward goes onto the shaft, then the head rolls about it.
  const Quaternion turn = Quaternion::AngleAxis(f_headAngle, axis) * Quaternion::FromTo(Vector3::Forward(), axis);
  // Thick strokes that meet at 60 degrees reach beyond their corner by their width.
  const Vector3 tip = endPos - axis.Normalized() * f_width;
  // Each wing leaves the shaft at 30 degrees, whose tangent is 1/√3. With width 5, head length 10
  // and a shaft from z = 0 to z = 100, the tip is at z = 95 and the wings are at x = ±5.77, z =
  // 85.
  const float halfSpread = f_headLength / std::sqrt(3.0f);
  const auto wing = [&](float side) { return tip + turn * Vector3{side * halfSpread, 0, -f_headLength}; };
  PointsOf(1).assign({wing(1), tip, wing(-1)});
  PrimitiveLine::Draw(startPos, tip);
}

// Starts from the end as it was asked for. The stored shaft is already cut back to the tip and
// would shrink with each redraw.
void PrimitiveArrow::Redraw() { Draw(f_startPos, f_endPos); }

void PrimitiveArrow::SetHeadSize(float headSize) {
  f_headLength = headSize;
  if (IsDrawn()) Redraw();
}
void PrimitiveArrow::SetHeadRotation(float angle) {
  f_headAngle = angle;
  if (IsDrawn()) Redraw();
}

// Circle

void PrimitiveCircle::OnAwake() {
  PrimitiveShape::OnAwake();
  SetNames("PrimitiveCircle");
  SetLoop(true);
}

void PrimitiveCircle::Draw(const Vector3& center, float radius) {
  f_center = center, f_radius = radius;
  // A radius along X is perpendicular to up, so after this turn it is perpendicular to the normal.
  const Vector3 first = Quaternion::FromTo(Vector3::Up(), f_normal) * Vector3{radius, 0, 0};
  const float step = 360.0f / static_cast<float>(f_vertexNum);
  std::vector<Vector3>& corners = PointsOf(0);
  corners.clear();
  // With 18 corners the step is 20 degrees and the last corner lies at 340; the loop flag closes
  // the gap to the first.
  for (int32_t i = 0; i < f_vertexNum; ++i)
    corners.push_back(center + Quaternion::AngleAxis(step * static_cast<float>(i), f_normal) * first);
  Show();
}

void PrimitiveCircle::Draw2D(const Vector3& center, float radius) {
  // The normal stays, so later calls of `Draw`, `SetRadius` or `SetCenter` face the same way.
  f_normal = Vector3::Forward();
  Draw(center, radius);
}

}  // namespace Orvane

#include "graphics/PrimitiveShape.h"

#include "engine/Material.h"
#include "engine/Renderers.h"
#include "framework/SystemConfig.h"

namespace Orvane {

using engine::LineRenderer;
using engine::Quaternion;
using engine::Vector3;

DEFINE_CLASS(PrimitiveShape, GraphicObject, "PrimitiveShape")
DEFINE_CLASS(PrimitiveLine, PrimitiveShape, "PrimitiveLine")
DEFINE_CLASS(PrimitiveArrow, PrimitiveLine, "PrimitiveArrow")
DEFINE_CLASS(PrimitiveCircle, PrimitiveShape, "PrimitiveCircle")

namespace {

void Tint(LineRenderer* line, const Color& color) {
  if (line != nullptr) line->startColor = line->endColor = color.ToEngineColor();
}
void Widen(LineRenderer* line, float width) {
  if (line != nullptr) line->startWidth = line->endWidth = width;
}

}  // namespace

// Shape

LineRenderer* PrimitiveShape::MakeLine(std::string_view name) {
  auto* line = scene().Create(name)->AddComponent<LineRenderer>();
  line->SetMaterials({std::make_shared<engine::Material>(engine::Shader::Find("Particles/Additive"))});
  line->SetEnabled(false);
  line->useWorldSpace = true;
  Widen(line, f_width);
  return line;
}

void PrimitiveShape::OnAwake() { f_lineRenderer = MakeLine("PrimitiveShape"); }

void PrimitiveShape::OnRegistered() {
  if (const SystemConfig* config = systemConfig()) SetRenderLayer(config->layer.default3D);
}

void PrimitiveShape::HandleDestroy() {
  if (f_lineRenderer) scene().Destroy(f_lineRenderer->sceneObject());
}

void PrimitiveShape::SetNames(std::string_view name) {
  SetName(name);
  f_lineRenderer->sceneObject()->SetName(name);
}

void PrimitiveShape::SetShown(bool shown) { f_lineRenderer->SetEnabled(shown); }
void PrimitiveShape::SetLoop(bool flag) { f_lineRenderer->loop = flag; }
void PrimitiveShape::SetDrawPriority(int32_t drawPriority) { f_lineRenderer->sortingOrder = drawPriority; }

void PrimitiveShape::SetColor(const Color& color) {
  f_color = color;
  Tint(f_lineRenderer, color);
}
void PrimitiveShape::SetWidth(float width) {
  f_width = width;
  Widen(f_lineRenderer, width);
}
void PrimitiveShape::SetRenderLayer(int32_t renderLayer, bool, const PartAddress&) {
  f_renderLayer = renderLayer;
  f_lineRenderer->sceneObject()->layer = renderLayer;
}

void PrimitiveShape::DrawLine(std::vector<Vector3> points) {
  f_vertexs = std::move(points);
  f_lineRenderer->positions = f_vertexs;
  Show();
}

// Line and arrow

void PrimitiveLine::OnAwake() {
  PrimitiveShape::OnAwake();
  SetNames("PrimitiveLine");
}

void PrimitiveArrow::OnAwake() {
  PrimitiveLine::OnAwake();
  SetNames("PrimitiveArrow");
  f_headRenderer = MakeLine("ArrowHead");
}

void PrimitiveArrow::HandleDestroy() {
  PrimitiveLine::HandleDestroy();
  if (f_headRenderer) scene().Destroy(f_headRenderer->sceneObject());
}

void PrimitiveArrow::Draw(const Vector3& startPos, const Vector3& endPos) {
  f_startPos = startPos, f_endPos = endPos;
  const Vector3 axis = endPos - startPos;
  const Quaternion turn = Quaternion::AngleAxis(f_headAngle, axis) * Quaternion::FromTo(Vector3::Forward(), axis);
  // Thick strokes that meet at 60 degrees reach beyond their corner by their width.
  const Vector3 tip = endPos - axis.Normalized() * f_width;
  const float halfSpread = f_headLength / std::sqrt(3.0f);
  const auto wing = [&](float side) { return tip + turn * Vector3{side * halfSpread, 0, -f_headLength}; };
  f_headRenderer->positions = {wing(1), tip, wing(-1)};
  f_headRenderer->SetEnabled(true);
  DrawLine({startPos, tip});
}

void PrimitiveArrow::SetHeadSize(float headSize) {
  f_headLength = headSize;
  Draw(f_startPos, f_endPos);
}
void PrimitiveArrow::SetHeadRotation(float angle) {
  f_headAngle = angle;
  Draw(f_startPos, f_endPos);
}
void PrimitiveArrow::SetColor(const Color& color) {
  PrimitiveLine::SetColor(color);
  Tint(f_headRenderer, color);
}
void PrimitiveArrow::SetWidth(float width) {
  PrimitiveLine::SetWidth(width);
  Widen(f_headRenderer, width);
  Draw(f_startPos, f_endPos);
}
void PrimitiveArrow::SetDrawPriority(int32_t drawPriority) {
  PrimitiveLine::SetDrawPriority(drawPriority);
  f_headRenderer->sortingOrder = drawPriority;
}
void PrimitiveArrow::SetRenderLayer(int32_t renderLayer, bool inChild, const PartAddress& address) {
  PrimitiveLine::SetRenderLayer(renderLayer, inChild, address);
  f_headRenderer->sceneObject()->layer = renderLayer;
}

// Circle

void PrimitiveCircle::OnAwake() {
  PrimitiveShape::OnAwake();
  SetNames("PrimitiveCircle");
  SetLoop(true);
}

void PrimitiveCircle::Draw(const Vector3& center, float radius) {
  f_center = center, f_radius = radius;
  const Vector3 first = Quaternion::FromTo(Vector3::Up(), f_normal) * Vector3{radius, 0, 0};
  std::vector<Vector3> corners;
  for (int32_t i = 0; i < f_vertexNum; ++i)
    corners.push_back(center + Quaternion::AngleAxis(360.0f / static_cast<float>(f_vertexNum) * static_cast<float>(i), f_normal) * first);
  DrawLine(std::move(corners));
}

void PrimitiveCircle::Draw2D(const Vector3& center, float radius) {
  f_normal = Vector3::Forward();
  Draw(center, radius);
}

}  // namespace Orvane

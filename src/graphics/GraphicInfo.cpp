/*
 * Fills in the data of parts on demand: a name is fetched from the scene object and a tween is
 * made when first asked for.
 */
#include "graphics/GraphicInfo.h"

#include "engine/Canvas.h"
#include "engine/Colliders.h"
#include "engine/Image.h"
#include "engine/Particles.h"
#include "engine/Renderers.h"
#include "graphics/PartAddress.h"

namespace Orvane {

const std::string& NameOf(const engine::SceneObject* object) { return object->name(); }
const engine::SceneObject* ParentOf(const engine::SceneObject* object) { return object->parent(); }

const std::string& GraphicPartsInfo::name() const {
  // An empty name is fetched again at each call. Once kept, it follows SetName but not a renaming
  // of the scene object itself.
  if (f_name.empty() && gameObject) f_name = gameObject->name();
  return f_name;
}

void GraphicPartsInfo::SetName(std::string_view name) {
  f_name = name;
  if (gameObject) gameObject->SetName(name);
}

Tween* GraphicPartsInfo::GetTween(int32_t index) {
  if (index < 0 || index >= TWEEN_NUM) return nullptr;
  auto& tween = f_tweens[static_cast<size_t>(index)];
  // moveRhythm is read at this moment, so it has to be set before the slot is first used.
  if (tween == nullptr) tween = std::make_unique<Tween>(moveRhythm);
  return tween.get();
}

bool GraphicPartsInfo::IsMoving() const {
  // A slot that was never asked for counts as resting.
  return std::ranges::any_of(f_tweens, [](const auto& t) { return t != nullptr && t->IsRunning(); });
}

void GraphicRendererInfo::Init() {
  const float alpha = defaultAlpha;
  *this = GraphicRendererInfo();
  defaultAlpha = alpha;
}

}  // namespace Orvane

/*
 * Gives content its vocabulary: tables that pair the written names of enumerators with their
 * numbers, and the list of component classes that the engine offers by name. The NamesOf overloads
 * are told apart by the type of their argument alone; its value is ignored. The tables are static,
 * so the spans handed out stay valid after the call.
 */
#include "engine/Classes.h"

#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/Colliders.h"
#include "engine/Controls.h"
#include "engine/Light.h"
#include "engine/Particles.h"
#include "engine/SoundComponents.h"
#include "engine/Timeline.h"

namespace engine {

// The names by which content writes enumerations.

std::span<const EnumName> NamesOf(SlideDirection) {
  // The numbers are written by hand, so they must be kept equal to the enumerators of
  // SlideDirection.
  static constexpr EnumName NAMES[] = {{"LeftToRight", 0}, {"RightToLeft", 1}, {"BottomToTop", 2}, {"TopToBottom", 3}};
  return NAMES;
}
std::span<const EnumName> NamesOf(ScrollMovement) {
  static constexpr EnumName NAMES[] = {{"Unrestricted", 0}, {"Elastic", 1}, {"Clamped", 2}};
  return NAMES;
}
std::span<const EnumName> NamesOf(LightType) {
  static constexpr EnumName NAMES[] = {{"Spot", 0}, {"Directional", 1}, {"Point", 2}, {"Area", 3}};
  return NAMES;
}
std::span<const EnumName> NamesOf(ClearFlag) {
  static constexpr EnumName NAMES[] = {{"Skybox", 0}, {"SolidColor", 1}, {"Depth", 2}, {"Nothing", 3}};
  return NAMES;
}

std::span<const ClassInfo* const> EngineClasses() {
  // Abstract classes such as Collider stand here too: their make is null, so they serve look-ups
  // and IsA but cannot be created. The first call also makes sure that each listed ClassInfo
  // exists and, through base, those above it; field lists wait until fields is called.
  static const ClassInfo* const CLASSES[] = {
      &Animator::Class(), &AudioListener::Class(), &AudioSource::Class(), &BoxCollider::Class(),
      &BoxCollider2D::Class(), &Camera::Class(), &CameraHook::Class(), &Canvas::Class(), &CanvasScaler::Class(), &CapsuleCollider::Class(),
      &CircleCollider2D::Class(), &Collider::Class(), &Collider2D::Class(), &ContentSizeFitter::Class(),
      &CueErrorHandler::Class(), &CueInitializer::Class(), &CueListener::Class(), &CueServer::Class(),
      &CueSource::Class(), &EventSystem::Class(), &Graphic::Class(), &GraphicRaycaster::Class(),
      &ImageEffect::Class(), &ImageGraphic::Class(), &ImageRenderer::Class(), &InputField::Class(), &Light::Class(),
      &LineRenderer::Class(), &Mask::Class(), &MeshRenderer::Class(), &ParticleRenderer::Class(),
      &ParticleSystem::Class(), &PhysicsRaycaster::Class(), &PolygonCollider2D::Class(), &Projector::Class(),
      &RawImageGraphic::Class(), &RectTransform::Class(), &Renderer::Class(), &Rigidbody::Class(),
      &Rigidbody2D::Class(), &ScrollRect::Class(), &Scrollbar::Class(), &Selectable::Class(), &Slider::Class(),
      &SphereCollider::Class(), &TextGraphic::Class(), &TextMesh::Class(), &TimelineDirector::Class(),
      &Toggle::Class(), &ToggleGroup::Class(), &TrailRenderer::Class(),
  };
  return CLASSES;
}

}  // namespace engine

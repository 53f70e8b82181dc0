/*
 * Hands the fields of lights and projectors to DEFINE_CLASS, each class under its engine name, and
 * fetches the scene's own light and sky from the running world. That look is part of the world's
 * state, so it belongs to a world and not to the program.
 */
#include "engine/Light.h"

#include "engine/Material.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(Light, Component, "engine.Light", FIELD(Light, type), FIELD(Light, color), FIELD(Light, intensity),
             FIELD(Light, bounceIntensity), FIELD(Light, range), FIELD(Light, spotAngle), FIELD(Light, shadows),
             FIELD(Light, shadowStrength), FIELD(Light, shadowBias), FIELD(Light, renderMode), FIELD(Light, cookie),
             FIELD(Light, cookieSize), FIELD(Light, cullingMask))

DEFINE_CLASS(Projector, Component, "engine.Projector", FIELD(Projector, nearClipPlane), FIELD(Projector, farClipPlane),
             FIELD(Projector, fieldOfView), FIELD(Projector, aspectRatio), FIELD(Projector, orthographic),
             FIELD(Projector, orthographicSize), FIELD(Projector, ignoreLayers), FIELD(Projector, material))

SceneLook& SceneLook::Current() { return World::Current().State<SceneLook>(); }

}  // namespace engine

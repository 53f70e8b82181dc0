#pragma once

#include "engine/Animator.h"
#include "engine/ContentReader.h"

namespace engine {

/// "states" with their curves and events; docs/Content.md tells how they are written.
std::shared_ptr<AnimationController> ReadAnimations(ContentReader& reader, const Json& json);
/// "original" with some states of its own.
std::shared_ptr<OverrideController> ReadOverride(ContentReader& reader, const Json& json);
/// The curves of one state, by the path of the moved part.
std::vector<AnimationTrack> ReadTracks(ContentReader& reader, const Json& json, float& lastTime);

}  // namespace engine

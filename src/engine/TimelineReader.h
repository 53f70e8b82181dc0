#pragma once

#include "engine/ContentReader.h"
#include "engine/Timeline.h"

namespace engine {

/// {"duration": 2.5, "outputs": [
///   {"name": "camera_3d", "binds": "Animator", "tracks": {".": {"position": [[0, [0, 1, 0]], [2, [0, 4, 0]]]}}},
///   {"name": "events", "clips": [{"at": 0.5, "length": 0.1, "ParamPlayableAsset": {"label": "kick", "value": 3}}]}
/// ]}
/// Tracks are written as those of animations. Without a duration the last key or clip ends the timeline.
std::shared_ptr<TimelineAsset> ReadTimeline(ContentReader& reader, const Json& json);

}  // namespace engine

#pragma once

#include <string>
#include <vector>

namespace engine {
class Scene;
}

/// Texts that cannot be read: another one lies over them, a picture hides a part of them, or the screen ends in their midst. A line
/// each, with the names of both and how much of the text is gone. What moves has to stand still first.
std::vector<std::string> FindClashes(const engine::Scene& scene);

#pragma once

#include <algorithm>
#include <limits>
#include <optional>
#include <stdexcept>
#include <unordered_map>
#include <vector>

namespace T3K::Domain {

template <class T>
struct RouteResult {
  T Source, Destination;
  /// Infinite when no way leads there.
  float TotalDistance = 0;
  /// From the source to the destination; of the source alone when no way leads there.
  std::vector<T> Path;
};

namespace Dijkstra {

/// The shortest way between two nodes. Of equal ones that through the node which comes first in `all` counts. A node can be
/// hashed, and knows its `Neighbors()`, all of them in `all`, and how far each is: `DistanceTo(node)`, never below 0.
template <class T>
RouteResult<T> Search(const std::vector<T>& all, const T& source, const T& destination) {
  struct Found {
    float distance = std::numeric_limits<float>::infinity();
    std::optional<T> before;
  };
  std::unordered_map<T, Found> found;
  for (const T& node : all)
    if (!found.emplace(node, Found()).second) throw std::invalid_argument("a node comes twice");
  found[source].distance = 0;
  const auto distanceOf = [&](const T& node) { return found.at(node).distance; };

  for (std::vector<T> unvisited = all; !unvisited.empty();) {
    const auto nearest = std::ranges::min_element(unvisited, {}, distanceOf);
    const T node = *nearest;
    unvisited.erase(nearest);
    for (const T& neighbor : node.Neighbors()) {
      const float distance = distanceOf(node) + node.DistanceTo(neighbor);
      if (distance < distanceOf(neighbor)) found.at(neighbor) = {distance, node};
    }
    if (node == destination) break;
  }

  RouteResult<T> result{source, destination, distanceOf(destination), {}};
  for (std::optional<T> node = destination; node && found.at(*node).before; node = found.at(*node).before)
    result.Path.push_back(*node);
  result.Path.push_back(source);
  std::ranges::reverse(result.Path);
  return result;
}

}  // namespace Dijkstra
}  // namespace T3K::Domain

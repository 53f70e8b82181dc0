// Layouts of boards as people write them.
#include "engine/Numbers.h"
#include "screens/map/MapLayout.h"

#include <sstream>

namespace Orvane {

using engine::Vector3;

namespace {

/// Between two dots, and between a dot and the middle of the square beside it.
constexpr float STEP = 2.4f, CLEAR = 6.4f;

/// A curve through all points, in short pieces.
std::vector<Vector3> Smooth(const std::vector<Vector3>& points) {
  // Each stretch between two points becomes 24 pieces, so 3 points give 1 + 2 × 24 = 49 points of
  // curve. There must be at least one point, since `front()` is read unasked.
  constexpr int FINE = 24;
  std::vector<Vector3> curve{points.front()};
  for (size_t i = 0; i + 1 < points.size(); ++i) {
    // The curve needs a neighbour on each side; at both ends the end point itself stands in for
    // it.
    const Vector3 b = points[i], c = points[i + 1], a = i > 0 ? points[i - 1] : b, d = i + 2 < points.size() ? points[i + 2] : c;
    for (int k = 1; k <= FINE; ++k) {
      const float t = static_cast<float>(k) / FINE;
      // Catmull-Rom: at t = 0 this is b and at t = 1 it is c, so the curve runs through the given
      // points themselves.
      curve.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
                      0.5f);
    }
  }
  return curve;
}

// Walks along the curve and takes off each piece until the rest lies within one. Pieces without
// length, as between equal points, are passed over, or the share would divide by zero. Past the
// end it is the last point.
Vector3 PointAt(const std::vector<Vector3>& curve, float distance) {
  for (size_t i = 1; i < curve.size(); ++i) {
    const float piece = Vector3::Distance(curve[i - 1], curve[i]);
    if (distance <= piece && piece > 0) return curve[i - 1] + (curve[i] - curve[i - 1]) * (distance / piece);
    distance -= piece;
  }
  return curve.back();
}

/// In equal steps, clear of the squares at both ends.
std::vector<MapLayout::Place> Dots(const std::vector<Vector3>& points) {
  const std::vector<Vector3> curve = Smooth(points);
  float length = 0;
  for (size_t i = 1; i < curve.size(); ++i) length += Vector3::Distance(curve[i - 1], curve[i]);
  const float room = std::max(0.0f, length - 2 * CLEAR);
  // Rounded down, so that dots stand no closer than `STEP`. A length of 22 leaves room for 9.2,
  // hence 3 steps and 4 dots, from 6.4 to 15.6.
  const int steps = static_cast<int>(room / STEP);
  std::vector<MapLayout::Place> dots;
  for (int i = 0; i <= steps; ++i) {
    // With less room than one step, a single dot stands halfway.
    const float share = steps > 0 ? static_cast<float>(i) / static_cast<float>(steps) : 0.5f;
    dots.push_back({"point_" + engine::ToText(i), PointAt(curve, (length - room) / 2 + room * share)});
  }
  return dots;
}

}  // namespace

// A line that fails is reported in `wrong` with its number and left out, while the others still
// count.
MapLayout MapLayout::Parse(std::string_view text, std::vector<std::string>& wrong) {
  MapLayout layout;
  std::istringstream lines{std::string(text)};
  std::string line;
  for (int number = 1; std::getline(lines, line); ++number) {
    const auto fail = [&](std::string_view what) { wrong.push_back(engine::ToText(number) + ": " + std::string(what)); };
    std::istringstream words(line.substr(0, line.find('#')));
    std::string kind, name;
    if (!(words >> kind)) continue;
    words >> name;
    std::string other;
    if (kind == "route" || kind == "cut") words >> other;
    std::vector<Vector3> points;
    for (Vector3 point; words >> point.x >> point.z;) points.push_back(point);
    const auto placeOf = [&](std::string_view stage) {
      const auto found = std::ranges::find(layout.stages, stage, &Place::name);
      return found != layout.stages.end() ? &*found : nullptr;
    };
    if (!words.eof()) {
      fail("numbers come in pairs, x and z");
    } else if (kind == "stage") {
      if (points.size() != 1) fail("a stage has a number, x and z");
      else layout.stages.push_back({name, points[0]});
    } else if (kind == "route") {
      const Place *from = placeOf(name), *to = placeOf(other);
      if (from == nullptr || to == nullptr) {
        fail("a route leads between two stages that stand above it");
        continue;
      }
      // The text gives just the bends; the two stages become the ends, which `Dots` then keeps
      // clear of.
      points.insert(points.begin(), from->position);
      points.push_back(to->position);
      layout.points.push_back({name + "_" + other, Dots(points)});
    } else if (kind == "cut") {
      if (points.size() != 1) {
        fail("a cut has a stage, a picture, x and z");
        continue;
      }
      // Cuts of one stage share a group, in the order of their lines.
      auto group = std::ranges::find(layout.cuts, name, &Group::name);
      if (group == layout.cuts.end()) group = layout.cuts.insert(group, {name, {}});
      group->places.push_back({other, points[0]});
    } else {
      fail("stage, route or cut expected");
    }
  }
  return layout;
}

}  // namespace Orvane

#pragma once

#include "engine/Bytes.h"
#include "engine/Vector.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

/// What stands where on a board: its squares, the dots of the routes between them, and the pictures that lie beside them.
struct MapLayout {
  struct Place {
    std::string name;
    engine::Vector3 position;
  };
  struct Group {
    std::string name;
    std::vector<Place> places;
  };

  /// One for each stage number.
  std::vector<Place> stages;
  /// Dots, by the numbers of both stages: "2_5".
  std::vector<Group> points;
  /// Pictures, by stage number.
  std::vector<Group> cuts;

  /// Reads a file from `Binaries/Maps/`. What a damaged one holds before its first fault counts.
  static MapLayout Read(std::span<const uint8_t> file);
  engine::Bytes Write() const;

  /// From a text that people write:
  ///
  ///     stage 1  -8 20                number, x and z
  ///     route 1 2  -4 26              from, to, and what it passes; its dots stand in a smooth row
  ///     cut 2 boat  30 -12            stage, picture, x and z
  static MapLayout Parse(std::string_view text, std::vector<std::string>& wrong);
};

}  // namespace Orvane

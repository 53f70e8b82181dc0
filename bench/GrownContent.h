/*
 * Enlarges the game's tables in memory and offers them through a content layer, so that loading
 * code meets them under their usual names. The constructor reads each CSV, repeats its rows with
 * shifted numbers, compiles the result and only then adds the layer. Pictures are not copied: a
 * request for a copy's figure is answered with the original's. The layer lives as long as the
 * object.
 */
#pragma once

#include "engine/ContentFolder.h"
#include "engine/Numbers.h"
#include "masterdata/SheetWriter.h"

#include <algorithm>
#include <array>
#include <map>
#include <string>

namespace Orvane {

/// The game's own tables, with `copies` more of every character before the real ones, and of every thing that can be owned.
class GrownContent {
 public:
  explicit GrownContent(int copies, bool things = false) {
    // Without copies no table is grown and no layer added; the destructor tells this by the empty
    // map.
    if (copies == 0) return;
    for (std::string_view side : {"drovan", "varo"})
      for (std::string_view part : {"", "base_", "book_", "feature_", "figure_", "kizuna_", "skill_"})
        Grow(engine::FormatText("Excels/character_{0}{1}_1_info", part, side), copies, PEOPLE);
    Grow("Excels/story_character_info", copies, PEOPLE);
    if (things)
      for (std::string_view table : {"item", "equipment", "secret_book", "sticker_character", "sticker_emblem"})
        Grow(engine::FormatText("Excels/{0}_info", table), copies, THINGS);
    // The layer holds this object's address, which is why it cannot be copied. A null content only
    // asks whether the name exists.
    f_layer = engine::AddContentLayer([this](std::string_view name, std::string* content) {
      const auto file = f_files.find(name);
      if (file != f_files.end() && content != nullptr) *content = file->second;
      return file != f_files.end() || ReadPicture(name, content);
    });
  }
  ~GrownContent() {
    if (!f_files.empty()) engine::RemoveContentLayer(f_layer);
  }
  GrownContent(const GrownContent&) = delete;

 private:
  /// The first digits of numbers that a copy has for itself, and how far they lie from those of the next copy.
  struct Kind {
    std::array<std::string_view, 3> begins;
    int32_t step;
  };
  static constexpr Kind PEOPLE{{"10", "14", "49"}, 30'000}, THINGS{{"35", "36"}, 1'000};

  /// What the rows refer to besides stays.
  static std::string Renumber(std::string_view rows, const Kind& kind, int32_t added) {
    // Only runs of exactly nine digits with a known beginning change. With 60'000 added, 490000101
    // becomes 490060101. The length must stay nine, as the scan goes on from the old end.
    std::string text(rows);
    for (size_t begin = 0; begin < text.size();) {
      size_t end = begin;
      while (end < text.size() && text[end] >= '0' && text[end] <= '9') ++end;
      if (end - begin == 9)
        if (std::ranges::find(kind.begins, std::string_view(text).substr(begin, 2)) != kind.begins.end())
          text.replace(begin, 9, engine::ToText(*engine::ParseNumber<int32_t>(text.substr(begin, 9)) + added));
      begin = end + 1;
    }
    return text;
  }

  /// All copies of a character look like him.
  static bool ReadPicture(std::string_view name, std::string* content) {
    constexpr std::string_view FIGURE = "figure_";
    constexpr int32_t FIRST = 490'000'000;
    const size_t place = name.find(FIGURE);
    const auto number = place != name.npos ? engine::ParseNumber<int32_t>(name.substr(place + FIGURE.size(), 9)) : std::nullopt;
    // Originals are turned down here. This also ends the matter if the read below comes back
    // through this layer, since the number it asks for is always under this bound.
    if (!number || *number < FIRST + PEOPLE.step) return false;
    // The remainder leads back to the original: 490060101 lies 60101 above FIRST, which modulo
    // 30'000 leaves 101, so 490000101 is read.
    const auto picture = engine::ReadContentFile(std::string(name.substr(0, place + FIGURE.size())) +
                                                 engine::ToText(FIRST + (*number - FIRST) % PEOPLE.step) +
                                                 std::string(name.substr(place + FIGURE.size() + 9)));
    if (picture && content != nullptr) *content = *picture;
    return picture.has_value();
  }

  void Grow(const std::string& name, int copies, const Kind& kind) {
    const std::string csv = engine::ReadContentFile(name + ".csv").value();
    const size_t head = csv.find('\n') + 1;
    std::string grown = csv.substr(0, head);
    // Counts down to 0, so the unchanged rows come last. Two copies of people add 60'000, 30'000
    // and 0.
    for (int copy = copies; copy >= 0; --copy) grown += Renumber(std::string_view(csv).substr(head), kind, copy * kind.step);
    const SheetEx::Bytes bytes = CompileTable(grown, name);
    f_files[name + ".bytes"].assign(bytes.begin(), bytes.end());
  }

  std::map<std::string, std::string, std::less<>> f_files;
  int f_layer = 0;
};

}  // namespace Orvane

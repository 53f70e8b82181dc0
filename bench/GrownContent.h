#pragma once

#include "engine/ContentFolder.h"
#include "engine/Numbers.h"
#include "masterdata/SheetWriter.h"

#include <map>
#include <string>

namespace Orvane {

/// The game's own tables, with `copies` more of every character before the real ones.
class GrownContent {
 public:
  explicit GrownContent(int copies) {
    if (copies == 0) return;
    for (std::string_view side : {"drovan", "varo"})
      for (std::string_view part : {"", "base_", "book_", "feature_", "figure_", "kizuna_", "skill_"})
        Grow(engine::FormatText("Excels/character_{0}{1}_1_info", part, side), copies);
    Grow("Excels/story_character_info", copies);
    f_layer = engine::AddContentLayer([this](std::string_view name, std::string* content) {
      const auto file = f_files.find(name);
      if (file != f_files.end() && content != nullptr) *content = file->second;
      return file != f_files.end();
    });
  }
  ~GrownContent() {
    if (!f_files.empty()) engine::RemoveContentLayer(f_layer);
  }
  GrownContent(const GrownContent&) = delete;

 private:
  static constexpr int32_t STEP = 30'000;  // wider than the numbers of the characters that the game comes with

  /// Characters, their definitions and their puppets get other numbers; what they refer to stays.
  static std::string Renumber(std::string_view rows, int32_t added) {
    std::string text(rows);
    for (size_t begin = 0; begin < text.size();) {
      size_t end = begin;
      while (end < text.size() && text[end] >= '0' && text[end] <= '9') ++end;
      if (end - begin == 9)
        if (const auto kind = text.substr(begin, 2); kind == "10" || kind == "14" || kind == "49")
          text.replace(begin, 9, engine::ToText(*engine::ParseNumber<int32_t>(text.substr(begin, 9)) + added));
      begin = end + 1;
    }
    return text;
  }

  void Grow(const std::string& name, int copies) {
    const std::string csv = engine::ReadContentFile(name + ".csv").value();
    const size_t head = csv.find('\n') + 1;
    std::string grown = csv.substr(0, head);
    for (int copy = copies; copy >= 0; --copy) grown += Renumber(std::string_view(csv).substr(head), copy * STEP);
    const SheetEx::Bytes bytes = CompileTable(grown, name);
    f_files[name + ".bytes"].assign(bytes.begin(), bytes.end());
  }

  std::map<std::string, std::string, std::less<>> f_files;
  int f_layer = 0;
};

}  // namespace Orvane

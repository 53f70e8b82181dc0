#pragma once

#include "framework/DefineTypes.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Orvane {

class SheetEx;
class Task;

/// What is said in a script, page by page: the table that lies beside it.
class ScriptTexts {
 public:
  struct Page {
    int32_t textID = -1;
    /// From 1.
    int32_t pageNumber = -1;
    /// The puppet that speaks; -1 for nobody.
    int32_t characterID = -1;
    std::string text;
    Define::PuppetMotions motion = Define::PuppetMotions::None;
    /// The picture beside the text.
    std::string textureName;
  };

  /// Its owner waits until everything has loaded, and then has it read.
  void Load(int32_t scriptID, Task* owner);
  void Read();
  void Read(const SheetEx& sheet);
  /// Null behind the last page.
  const Page* Find(int32_t textID, int32_t pageNumber) const;

 private:
  std::string f_fileName;
  std::vector<Page> f_pages;
};

}  // namespace Orvane

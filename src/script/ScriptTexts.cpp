/*
 * Loads the table of a script's texts and keeps its rows as pages in memory, where they are found
 * by text and page number.
 */
#include "script/ScriptTexts.h"

#include "assets/ResourceLoader.h"
#include "masterdata/SheetEx.h"
#include "script/Script.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr SheetEx::ColumnInfo TEXT_ID = "TEXT_ID", PAGE_NUM = "PAGE_NUM", CHARACTER_ID = "CHARACTER_ID", TEXT = "TEXT",
                              MOTIONS = "MOTIONS", TEXTURE_NAME = "TEXTURE_NAME";
}

void ScriptTexts::Load(int32_t scriptID, Task* owner) {
  f_fileName = Script::GetFileName(scriptID, Script::FileType::Text);
  if (!f_fileName.empty()) ResourceLoader::GetInstance()->LoadRsBinary(f_fileName, owner);
}

// The file that Load has asked for must have arrived by now.
void ScriptTexts::Read() { Read(SheetEx(f_fileName)); }

void ScriptTexts::Read(const SheetEx& sheet) {
  f_pages.clear();
  for (int32_t row = 0; row < sheet.GetMaxRows(); ++row) {
    const int32_t motion = sheet.GetInteger(row, MOTIONS);
    // A motion outside the range, such as the -1 that the compiler writes when none is named,
    // becomes None instead of an invalid enum value.
    f_pages.push_back({.textID = sheet.GetInteger(row, TEXT_ID), .pageNumber = sheet.GetInteger(row, PAGE_NUM),
                       .characterID = sheet.GetInteger(row, CHARACTER_ID), .text = sheet.GetString(row, TEXT),
                       .motion = motion >= 0 && motion <= +Define::PuppetMotions::KickLoop ? Define::PuppetMotions(motion) : Define::PuppetMotions::None,
                       .textureName = sheet.GetString(row, TEXTURE_NAME)});
  }
}

// Goes through the pages in order and takes the first match. The pointer is good until the next
// Read, which clears the pages.
const ScriptTexts::Page* ScriptTexts::Find(int32_t textID, int32_t pageNumber) const {
  const auto found =
      std::ranges::find_if(f_pages, [&](const Page& page) { return page.textID == textID && page.pageNumber == pageNumber; });
  return found != f_pages.end() ? &*found : nullptr;
}

}  // namespace Orvane

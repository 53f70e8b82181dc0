/*
 * Reads talk pages by file name, and fills the fields of two text records that need more than a
 * plain column read.
 */
#include "masterdata/Texts.h"

namespace Orvane {

std::vector<TextInfo> TextInfo::GetTextInfoList(std::string_view fileName) {
  return ReadRows<TextInfo>(SheetEx(fileName));
}

void ReplaceTextInfo::SetData(Rows& row) {
  row.Read(this);
  // Tested after Read, which sets type.
  if (type != Define::ReplaceType::Text) return;
  const std::string all = row.Text("TEXTS");
  for (std::string_view text : engine::Split(all, TEXT_SEPARATE_STRINGS[0])) texts.emplace_back(text);
}

void SpecialMatchTalkInfo::SetData(Rows& row) {
  row.Read(this);
  characterAid = row.Integer("CHARACTER_ID", 0);
  characterBid = row.Integer("CHARACTER_ID", 1);
}

}  // namespace Orvane

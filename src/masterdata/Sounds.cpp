/*
 * Loads the cue lists and links announcers to their voices. The linking looks records up in Data,
 * so the voice sets must be there before it runs.
 */
#include "masterdata/Sounds.h"

#include "masterdata/Data.h"

namespace Orvane {

void AnnouncerInfo::SetReference(const RecordList<AnnouncerInfo>& list) {
  for (AnnouncerInfo* announcer : list) announcer->voiceInfo = Data::GetAnnouncerVoiceInfo(announcer->voiceSetID);
}

std::array<std::string, 14> SoundGroupInfo::GetSheetNames() const {
  // The size in the return type must keep step with this list: with one name too few it would
  // still compile and end in an empty string.
  return {trekkalBGMSheetName,
          battleBGMSheetName,
          battleWinJingleSheetName,
          battleLoseJingleSheetName,
          matchFirstHalfBGMSheetName,
          matchSecondHalfBGMSheetName,
          winBGMSheetName,
          loseBGMSheetName,
          vsJingleSheetName,
          goalJingleSheetName,
          storyMapClearJingleSheetName,
          rankingTopBGMSheetName,
          rankingRivalBGMSheetName,
          rankingRivalBattleBGMSheetName};
}

void SoundCueInfo::Create(DataType dataType, RecordList<SoundCueInfo>& list) {
  // Starts afresh, so a repeated load replaces the entries and does not double them.
  list.clear();
  ReadTable(GetSheetName(dataType), Columns(), [&](Rows& row) {
    auto* cue = MakeRecord<SoundCueInfo>();
    row.Read(cue);
    list.push_back(cue);
  });
}

}  // namespace Orvane

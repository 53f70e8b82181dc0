/*
 * Links the records of the home screen, fans and tips after their sheets are read, and builds the
 * resource names of puppets. The characters must already be in Data's tables when the voices are
 * linked, since a voice that finds none keeps a null pointer.
 */
#include "masterdata/Home.h"

#include "engine/Numbers.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"

namespace Orvane {

const HomeCharacterVoiceInfo* HomeCharacterInfo::GetHomeCharacterVoiceInfo(int32_t voiceID) const {
  return records::Find(voiceInfoList, voiceID);
}

void HomeCharacterVoiceInfo::SetReference(const RecordList<HomeCharacterVoiceInfo>& list) {
  for (HomeCharacterVoiceInfo* voice : list) {
    HomeCharacterInfo* character = records::Find(Data::tables().f_homeCharacterInfoDictionary, voice->homeCharacterID);
    voice->homeCharacterInfo = character;
    if (character != nullptr) character->voiceInfoList.push_back(voice);
  }
}

namespace {
// Cuts the ID down to its remainder and pads it to seven digits: 140000123 leaves 123, which
// becomes 0000123 in the name.
std::string MakePuppetName(std::string_view format, int32_t puppetID) {
  constexpr int32_t PUPPET_IDS = 140000000;
  return engine::FormatText(format, engine::ToText(puppetID % PUPPET_IDS, "D7"));
}
}  // namespace

std::string PuppetInfo::GetPrefabName() const { return MakePuppetName(FORMAT_NAME_PREFAB, ID); }
std::string PuppetInfo::GetCollectionName() const { return MakePuppetName(FORMAT_NAME_COLLECTION, ID); }

void ClubGiftInfo::SetReference(const RecordList<ClubGiftInfo>& list, const RecordList<ClubFanInfo>& clubFanInfoList) {
  // Weights are matched to fan levels by position, so the shorter of the two sides sets the limit.
  const size_t levels = std::min(clubFanInfoList.size(), size_t{ClubFanInfo::TYPE_NUM});
  for (const ClubGiftInfo* gift : list)
    for (size_t level = 0; level < levels; ++level)
      if (gift->weights[level] > 0) clubFanInfoList[level]->giftList.push_back({gift->ID, gift->weights[level]});
}

void TipsInfo::Create(RecordList<TipsInfo>& list, DataType dataType, TipsType tipsType) {
  list.clear();
  ReadTable(GetSheetName(dataType), Columns(), [&](Rows& row) {
    auto* tip = MakeRecord<TipsInfo>();
    row.Read(tip, 1u << +tipsType);
    list.push_back(tip);
  });
}

}  // namespace Orvane

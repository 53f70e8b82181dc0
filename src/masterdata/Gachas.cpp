/*
 * Loads the gachas from one sheet per type into lists by type and a shared dictionary, and the
 * effects into lists by number of draws. Step-up gachas come in two parts: a group row and its
 * steps. SetReference copies the shared settings from the group to each step, so both must be
 * loaded first.
 */
#include "masterdata/Gachas.h"

namespace Orvane {

bool GachaInfo::PickupInfo::CanUse(int32_t index, int64_t unixTime) const {
  const TimeText &open = openDates[index], &close = closeDates[index];
  // A pickup with either date missing is never open, and its times are not even read.
  return !open.empty() && !close.empty() && IsInPeriod(unixTime, open.unixTime(), close.unixTime());
}

void GachaInfo::PickupInfo::FillTextures() {
  // Entries without a texture of their own take the common one.
  for (std::string& texture : moveTextures)
    if (texture.empty()) texture = moveTexture;
}

void GachaInfo::Create(Lists& lists, RecordMap<GachaInfo>& dictionary) {
  constexpr std::pair<DataType, Define::GachaType> SHEETS[] = {
      {DataType::GachaNoarmalInfo, Define::GachaType::Normal},
      {DataType::GachaEventInfo, Define::GachaType::Event},
      {DataType::GachaStepUpDetailInfo, Define::GachaType::StepUpDetail},
      {DataType::GachaTicketInfo, Define::GachaType::Ticket},
      {DataType::GachaTutorialInfo, Define::GachaType::Tutorial},
      {DataType::GachaWeeklyInfo, Define::GachaType::Weekly},
  };
  // Emptied first, so loading again does not mix old records with new ones.
  for (auto& list : lists) list.clear();
  dictionary.clear();
  for (const auto& [dataType, type] : SHEETS) {
    ReadTable(GetSheetName(dataType), Columns(), [&, type = type](Rows& row) {
      auto* gacha = MakeRecord<GachaInfo>();
      gacha->SetData(row, type);
      Enter(row, gacha, lists[type], dictionary);
    });
  }
}

void GachaInfo::SetData(Rows& row, Define::GachaType kind) {
  type = kind;
  // Each type has its own bit, which selects the columns its sheet is read with.
  row.Read(this, 1u << +kind);
  for (PickupInfo& pickup : pickupInfos) pickup.FillTextures();
}

void GachaInfo::SetEventTime(const RecordMap<GachaInfo>& dictionary) {
  OverridePeriods(dictionary, Define::PeriodType::Gacha);
}

void GachaEffectInfo::Create(Lists& lists, RecordMap<GachaEffectInfo>& dictionary) {
  for (auto& list : lists) list.clear();
  dictionary.clear();
  ReadTable(GetSheetName(DataType::GachaEffectInfo), Columns(), [&](Rows& row) {
    auto* effect = MakeRecord<GachaEffectInfo>();
    row.Read(effect);
    RecordList<GachaEffectInfo>* list = lists.At(effect->drawCount);
    // The list is dereferenced next, so this relies on Fail not returning.
    if (list == nullptr) row.Fail("DRAW_COUNT", "no such number of draws");
    Enter(row, effect, *list, dictionary);
  });
}

void GachaStepUpInfo::SetData(Rows& row) {
  row.Read(this);
  for (GachaInfo::PickupInfo& pickup : pickupInfos) pickup.FillTextures();
}

void GachaStepUpInfo::SetReference(const RecordList<GachaStepUpInfo>& list, const GachaInfo::Lists& gachaInfoLists) {
  for (GachaStepUpInfo* group : list) {
    // Without this, linking a second time would enter every step twice.
    group->stepUpGachaInfoList.clear();
    for (GachaInfo* step : gachaInfoLists[Define::GachaType::StepUpDetail]) {
      if (step->parentID != group->ID) continue;
      // Assigns the Period part alone and leaves the step's other fields as they are. It is a
      // copy, so the group's times must be final by now.
      static_cast<Period&>(*step) = *group;
      step->sort = group->sort;
      step->banner = group->banner;
      step->attention = group->attention;
      // The textures were already filled in by the group's SetData.
      step->pickupInfos = group->pickupInfos;
      step->costID = group->costID;
      step->boxID = group->boxID;
      step->bgmID = group->bgmID;
      step->bgmSheetName = group->bgmSheetName;
      step->wipeName = group->wipeName;
      step->textureFolderID = group->textureFolderID;
      group->stepUpGachaInfoList.push_back(step);
    }
  }
}

}  // namespace Orvane

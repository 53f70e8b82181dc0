#include "repository/MasterData.h"

#include "masterdata/Data.h"
#include "masterdata/Record.h"
#include "repository/MasterTables.h"

namespace Orvane::Network {

void MasterData::SyncData() {
  std::vector<EventTimeEntity> eventTimes;
  if (const auto* table = eventTime ? eventTime->Find<T3K::MasterData::EventTime>() : nullptr)
    for (const auto& row : table->GetAllEntries())
      eventTimes.push_back({static_cast<int32_t>(row->ID()), static_cast<Define::PeriodType>(row->type), row->beginTime.value_or(""), row->endTime.value_or("")});
  Data::SetEventTimeList(std::move(eventTimes));

  externalDefineParamDictionary.clear();
  if (const auto* table = externalDefineParam ? externalDefineParam->Find<T3K::MasterData::ExternalDefineParam>() : nullptr)
    for (const auto& row : table->GetAllEntries()) {
      const auto type = static_cast<Define::ExternalDefineParamType>(row->ID());
      externalDefineParamDictionary.Add(type, {type, row->numberValue, row->stringValue.value_or("")});
    }
}

int32_t MasterData::GetNumber(Define::ExternalDefineParamType type) const {
  const auto* param = externalDefineParamDictionary.Find(type);
  return param == nullptr ? 0 : param->numberValue;
}

}  // namespace Orvane::Network

/*
 * Copies two loaded tables of the backend into what the game asks. Periods of events go to `Data`,
 * and numbers and texts into a dictionary by type. A table that is not there gives an empty list
 * or dictionary, not an error.
 */
#include "repository/MasterData.h"

#include "masterdata/Data.h"
#include "masterdata/Record.h"
#include "repository/MasterTables.h"

namespace Orvane::Network {

template <class Table>
std::vector<EventTimeEntity> MasterData::ReadEventTimes(const Context& context) {
  std::vector<EventTimeEntity> eventTimes;
  const auto* rows = context.Find<Table>();
  if (rows == nullptr) return eventTimes;
  for (const auto& row : rows->GetAllEntries())
    eventTimes.push_back({static_cast<int32_t>(row->ID()), static_cast<Define::PeriodType>(row->type),
                          row->beginTime.value_or(""), row->endTime.value_or("")});
  return eventTimes;
}
// The body is seen only in this source file, so the instance that others link to has to be made
// here.
template std::vector<EventTimeEntity> MasterData::ReadEventTimes<T3K::MasterData::DebugEventTime>(const Context& context);

void MasterData::SyncData() {
  Data::SetEventTimeList(eventTime ? ReadEventTimes<T3K::MasterData::EventTime>(*eventTime) : std::vector<EventTimeEntity>());

  // Cleared even when no table follows, so `GetNumber` falls back to 0 for what is gone.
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

/*
 * Loads the queued position files and hands their decoded contents to the master data. Load
 * requests the paths and enters the load phase; OnUpdate waits until the loader has finished for
 * this task, then registers what arrived, empties the queue and goes idle.
 */
#include "match/play/PositionInfoData.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/RsKinds.h"
#include "framework/Scramble.h"
#include "masterdata/Data.h"

namespace Orvane {

void PositionInfoData::Load() {
  for (std::string& file : Data::TakePositionFiles()) AddData(std::move(file));
  for (const std::string& path : dataList) ResourceLoader::GetInstance()->LoadRsBinary(path, this);
  SetPhase(PHASE_LOAD);
}

void PositionInfoData::OnUpdate() {
  if (!IsLoading() || ResourceLoader::GetInstance()->IsLoading(this)) return;
  for (const std::string& path : dataList) {
    const auto file = Resource::GetInstance()->GetRsBinary(path);
    if (file == nullptr) continue;
    std::vector<uint8_t> bytes = file->CopyBuffer();
    // Decoding changes the bytes in place, so it is done on a copy of the loaded buffer.
    Scramble::Decode(bytes);
    Data::AddPositionFile(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    ResourceLoader::GetInstance()->UnloadRsBinary(path, this);
  }
  dataList.clear();
  SetPhase(PHASE_IDLE);
}

}  // namespace Orvane

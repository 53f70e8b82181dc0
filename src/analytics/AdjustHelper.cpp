/*
 * Records milestones as events in the attribution service, which is one object for the whole
 * program. Setup copies the token into it and marks it as started; SendEvent adds to its list only
 * after that. SendStoryMapClear picks an event type and passes it on to SendEvent.
 */
#include "analytics/AdjustHelper.h"

#include "backend/sdk/TalliskManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"

namespace Orvane {

namespace {
constexpr std::string_view CURRENCY = "JPY";
// SendStoryMapClear compares area IDs with these two for equality, so the areas between them lead
// to no event there.
constexpr int32_t FIRST_STORY_MAP = 280070100, LAST_STORY_MAP = 280071100;
}  // namespace

std::span<const engine::Field> AttributionSetting::Fields() {
  // Static, because the returned span points into this array.
  static const engine::Field FIELDS[] = {FIELD(AttributionSetting, appToken), FIELD(AttributionSetting, eventTokens)};
  return FIELDS;
}

AttributionService& AttributionService::Current() { return ProgramState<AttributionService>(); }

void AdjustHelper::Setup() {
  AttributionService& service = AttributionService::Current();
  // The exchange sets the flag and yields its old value, so a second call leaves the token and the
  // sandbox flag as they are.
  if (std::exchange(service.started, true)) return;
  service.appToken = AttributionSetting::Instance().appToken;
  const auto& login = KvSystem::TalliskLoginSetting::Instance();
  // Only a product game ID other than the staging one turns the sandbox off.
  service.sandbox = !login.IsProductGameID() || engine::ParseNumber<int32_t>(login.talliskGameId) == Define::GAME_ID_STAGING;
}

void AdjustHelper::SendEvent(EventType eventType, double amount, bool isEvery) {
  const std::vector<std::string>& tokens = AttributionSetting::Instance().eventTokens;
  const auto type = static_cast<int32_t>(eventType);
  // Keeps None, which is -1, and types beyond the end of the token list from being used as an
  // index.
  if (type < 0 || static_cast<size_t>(type) >= tokens.size()) return;
  LocalSaveData& settings = *Work().localSaveData;
  if (!isEvery && settings.systemSetting.CheckAdjustEventFlag(type)) return;
  AttributionService& service = AttributionService::Current();
  if (service.started)
    service.events.push_back({tokens[static_cast<size_t>(type)], amount, std::string(amount != 0 ? CURRENCY : "")});
  settings.systemSetting.SetAdjustEventFlag(type);
  settings.Save(true);
}

void AdjustHelper::SendStoryMapClear(int32_t areaID, int32_t stageID) {
  // Other areas give null here and end at the return below.
  const AreaInfo* area = areaID == FIRST_STORY_MAP || areaID == LAST_STORY_MAP ? Data::GetAreaInfo(areaID) : nullptr;
  const auto* stages = area == nullptr ? nullptr : area->GetStageInfoList(Define::DifficultyLevel::Lv1);
  if (stages == nullptr) return;
  int32_t last = -1;
  for (const StageInfo* stage : *stages)
    if (stage->clearFlag) last = stage->ID;
  if (last == stageID) SendEvent(areaID == FIRST_STORY_MAP ? EventType::FirstStoryMapClear : EventType::LastStoryMapClear);
}

}  // namespace Orvane

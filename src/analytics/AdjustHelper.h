#pragma once

#include "partner/Setting.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Orvane {

/// How the attribution service knows the game and its events.
struct AttributionSetting : KvSystem::Setting<AttributionSetting> {
  static constexpr const char* NAME = "AttributionSetting";
  static std::span<const engine::Field> Fields();

  std::string appToken;
  /// A token for each `AdjustHelper::EventType`.
  std::vector<std::string> eventTokens;
};

/// The attribution service, as far as the game calls it. None stands outside: what it would hear stays here.
struct AttributionService {
  struct Event {
    std::string token;
    /// 0 is none.
    double revenue = 0;
    std::string currency;
  };

  static AttributionService& Current();

  bool started = false;
  std::string appToken;
  bool sandbox = true;
  std::vector<Event> events;
};

/// Tells the attribution service of the milestones in a player's life.
struct AdjustHelper {
  enum class EventType : int32_t {
    None = -1, TutorialFinish, BeginnersGuideComplete, FirstStoryMapClear, LastStoryMapClear, StadiumBattlePlay,
    RankingBattlePlay, GachaFirstDraw, InitialCharge, EveryCharge
  };

  /// Once the device's settings are there.
  static void Setup();
  /// Once on this device, or `isEvery` time. The amount is in yen.
  static void SendEvent(EventType eventType, double amount = 0, bool isEvery = false);
  /// The first and the last map of the story are milestones when their last stage is won.
  static void SendStoryMapClear(int32_t areaID, int32_t stageID);
};

}  // namespace Orvane

#pragma once

#include "ui/Menu.h"

#include <span>

namespace Orvane {

/// The name of an event over the whole screen, for whoever comes to it for the first time. The event has sounds of its own, and
/// its layout tells when each of them is due.
class EventTelopEffect final : public Menu {
 public:
  EventTelopEffect(int32_t eventID, std::span<const int32_t> appearSECueIDs, int32_t appearJingleCueID)
      : f_layout("MenuPrefabs/Events/effect_multi_telop_" + std::to_string(eventID)), f_appearSECueIDs(appearSECueIDs.begin(), appearSECueIDs.end()),
        f_appearJingleCueID(appearJingleCueID) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;

 private:
  void PlaySound(int32_t param) const;

  const std::string f_layout;
  const std::vector<int32_t> f_appearSECueIDs;
  const int32_t f_appearJingleCueID;
};

}  // namespace Orvane

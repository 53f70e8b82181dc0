#pragma once

#include "ui/Menu.h"

#include <span>

namespace Orvane {

/// What an event shows over the whole screen: its name, for whoever comes to it for the first time, or rivals who come and go. The
/// layout tells when each of the sounds is due.
class EventTelopEffect final : public Menu {
 public:
  EventTelopEffect(int32_t eventID, std::span<const int32_t> appearSECueIDs, int32_t appearJingleCueID)
      : EventTelopEffect("MenuPrefabs/Events/effect_multi_telop_" + std::to_string(eventID), ANIMATION_NAME_OPEN, {},
                         appearSECueIDs, appearJingleCueID) {}
  /// `textureName`: the rivals. `burst`: comes before them, such as what has called them.
  EventTelopEffect(std::string layout, std::string_view animationName, std::string textureName,
                   std::span<const int32_t> appearSECueIDs, int32_t appearJingleCueID = -1, std::string burst = {})
      : f_layout(std::move(layout)), f_animationName(animationName), f_textureName(std::move(textureName)),
        f_burst(std::move(burst)), f_appearSECueIDs(appearSECueIDs.begin(), appearSECueIDs.end()),
        f_appearJingleCueID(appearJingleCueID) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;

 private:
  enum : int32_t { GROUP_MAIN, GROUP_BURST };

  void SetUp(std::string_view layout, int32_t groupNo);
  void PlaySound(int32_t param) const;

  const std::string f_layout, f_animationName, f_textureName, f_burst;
  const std::vector<int32_t> f_appearSECueIDs;
  const int32_t f_appearJingleCueID;
};

}  // namespace Orvane

#pragma once

#include "match/hud/GameGuide.h"

namespace Orvane {

/// Why a match against another person stands still.
class NetworkInformation final : public GameGuide {
 public:
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_game_header_guide";

  /// Empty: it goes on.
  void Tell(std::string_view textID);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Place();

  std::string f_textID;
};

}  // namespace Orvane

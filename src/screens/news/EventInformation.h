#pragma once

#include "ui/Menu.h"

namespace Orvane {

/// Short scenes that tell of what is on, when the player comes home. Each is played once, and this ends after the last.
class EventInformation final : public Menu {
 public:
  static constexpr std::string_view FILE_NAME = "Binaries/Scripts/Informations/information_schedule";

  /// Below 1 is now.
  explicit EventInformation(int64_t unixTime = -1);
  /// The scripts of that schedule that are on, and that the player has not seen, in their order.
  static std::vector<int32_t> GetInfoList(std::string_view fileName, int64_t unixTime);

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  using Menu::Exit;
  void Exit() override;

 private:
  /// What has become of a character on trial comes first.
  void TellOfContract();
  void PlayInformation();
  /// So that it is told once.
  static void Remember(const std::vector<int32_t>& scripts);
  void OnPlayEndedScript();

  const int64_t f_unixTime;
  std::vector<int32_t> f_informationList;
  /// That played before.
  int32_t f_soundID = -1;
  /// The player could not touch anything, and cannot again.
  bool f_resetRayCast = false;
};

}  // namespace Orvane

#pragma once

#include "screens/missions/ScratchCards.h"

namespace Orvane {

/// Leads a new player through the first days: what there is to do, and a way to the place where it is done.
class BeginnerGuide final : public ScratchCards {
 public:
  void OnAwake() override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  static constexpr int32_t CHILD_MENU_LOCKED_DIALOG = 102;

  void OnShown() override;
  std::vector<Card> FindCards() const override;
  engine::Own<Network::Connector::MissionSheetClear> MakeRequest(Prizes prizes) const override;
  std::string GetHeaderText() const override;
  void OnMissionChosen(const MissionInfo* mission) override;
  void OnLastCardFilled() override;

  const MissionInfo* f_mission = nullptr;
};

}  // namespace Orvane

#pragma once

#include "screens/team/PlayerTeamCard.h"

namespace Orvane {

/// The team that the player takes along, on the shared card below a match. The one that it shows is the selected one.
class TeamChoice {
 public:
  using Changed = engine::Delegate<void()>;

  /// Before the owner loads. Its buttons rest while the card shows its back.
  void Prepare(Menu& owner, Changed changed = {});
  /// `height`: as a share of the screen, from its middle.
  void Open(float height = -0.3f);
  void Close();
  void SetControl(bool enabled);
  void SetShown(bool shown);
  /// Its members have risen.
  void Update() { f_card->UpdateContent(); }
  int32_t teamNo() const { return f_card->GetCurrentTeamNo(); }
  /// With its back turned.
  void TurnToFront() { f_card->ChangeDisplayMode(TeamCard::DisplayMode::Normal); }

 private:
  engine::Ref<PlayerTeamCard> f_card;
};

}  // namespace Orvane

#pragma once

#include "screens/team/PlayerTeamCard.h"
#include "ui/SubScreen.h"

namespace Orvane {

namespace Network {
class Player;
}

/// Two sides that are about to meet: the player's team below, the opponent above. Until somebody has come the player can
/// call it off, once.
class MatchingScreen : public HeaderSubScreen {
 public:
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnDestroy() override;
  void OnBackKey() override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;

 protected:
  static constexpr int32_t DRAW_PRIORITY_TEAM_CARD = 100, DRAW_PRIORITY_PROFILE = 101;
  static constexpr std::string_view HOST = "host", GUEST = "guest";

  /// Ten profiles above pass by as long as somebody is looked for.
  explicit MatchingScreen(int32_t numGuests) : f_numGuests(numGuests) {}

  virtual void OnCanceled() = 0;
  void CallOff();

  void ShowProfile(MenuSprite& card, const std::string& userName, int32_t numTrophies, int32_t stickerID);
  void ShowProfile(MenuSprite& card, const Network::Player& player);
  /// Where a team card stands.
  engine::Vector3 PlaceOfTeamCard(std::string_view side) const;
  void SetCancelEnabled(bool enabled);
  void StopWaitingSound();
  /// The two stand face to face.
  void Announce(const Network::Player& opponent);

  engine::Ref<MenuSprite> f_base;
  /// The first one becomes the opponent's.
  MenuSprites f_guests;
  engine::Ref<PlayerTeamCard> f_teamCard;
  bool f_canceled = false;

 private:
  const int32_t f_numGuests;
  int32_t f_waitingSound = -1;
};

}  // namespace Orvane

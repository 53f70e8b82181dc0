#pragma once

#include "screens/missions/ScratchCards.h"

namespace Orvane {

namespace Network::Connector {
class FriendInvitationMessageSend;
}

/// The cards of events. Whoever was invited by a friend has one more, and tells him when it is full.
class EventCardMissionMenu final : public ScratchCards {
 public:
  /// `leadsToMissions`: home has a button for those without a card.
  explicit EventCardMissionMenu(bool leadsToMissions = true);
  ~EventCardMissionMenu() override;

  void OnAwake() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CHILD_MENU_DIALOG = 103, EXIT_CODE_MISSION = 1;

  std::vector<Card> FindCards() const override;
  engine::Own<Network::Connector::MissionSheetClear> MakeRequest(Prizes prizes) const override;
  std::string GetHeaderText() const override;
  void OnRested() override;
  void OnMissionChosen(const MissionInfo* mission) override;

  /// A card is gone meanwhile.
  bool IsOutdated() const;
  const Card* FindCardOfInvited() const;
  bool CanSend() const;
  void Send();
  /// The screen ends with it.
  void OpenNotice(std::string_view textName);

  const bool f_leadsToMissions;
  engine::Own<Network::Connector::FriendInvitationMessageSend> f_friendComplete;
};

}  // namespace Orvane

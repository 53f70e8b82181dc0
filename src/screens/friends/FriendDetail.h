#pragma once

#include "screens/team/TeamCard.h"

namespace Orvane {

class Dialog;

namespace Network {
class Player;
}

/// The team of another player, to look at.
class FriendTeamCard : public TeamCard {
 public:
  explicit FriendTeamCard(std::shared_ptr<Network::Player> player);

  void ChangeTeam(std::shared_ptr<Network::Player> player);
  std::unique_ptr<TeamParam> GetTeamParam() const override;
  int32_t GetTotalFan() const override;
  void UpdateExtendContent(int32_t teamNo) override;
  void OnAwake() override;

 protected:
  std::shared_ptr<Network::Player> f_networkPlayer;

 private:
  void TakeTeam();
};

/// All about another player: name, class and team. The player can end a friendship here, or block the other; whoever opened
/// the screen does so once it has gone, by its exit code.
class FriendDetail final : public FriendTeamCard {
 public:
  enum : int32_t { EXIT_CODE_NONE__, EXIT_CODE_RELEASE, EXIT_CODE_BLOCK__ };
  /// Which buttons there are: both, a grey one to end the friendship, none, or the grey one beside that to block.
  enum class ButtonDispKind : int32_t { FriendDetail, PlayerDetail, AllHide, BlockShow };

  FriendDetail(std::shared_ptr<Network::Player> player, ButtonDispKind buttonDispKind)
      : FriendTeamCard(std::move(player)), f_buttonDispKind(buttonDispKind) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void UpdateNormalContent(int32_t teamNo) override;
  void OnDestroy() override;
  void OnBackKey() override;
  void OnClosed(int32_t groupNo) override;
  using FriendTeamCard::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t GROUP_DETAIL = 10, CHILD_MENU_QUESTION = 400;

  void ShowProfile();
  void Ask(int32_t exitCode, std::string_view textID);
  void Leave(int32_t exitCode);

  const ButtonDispKind f_buttonDispKind;
  engine::Ref<MenuSprite> f_profileSprite;
  engine::Ref<Dialog> f_question;
  /// What the question is about.
  int32_t f_askedExitCode = EXIT_CODE_NONE__;
  bool f_left = false;
};

}  // namespace Orvane

#pragma once

#include "player/Ranking.h"
#include "screens/map/MatchScreen.h"
#include "screens/team/TeamChoice.h"
#include "ui/Dialog.h"

#include <memory>
#include <vector>

namespace Orvane {

struct PartAddress;
struct StageInfo;

/// Against the rivals a team can play with one ticket, or at full power with three.
class RankingTicketDialog final : public Dialog {
 public:
  static constexpr Button ONE = Button::Item_1, FULL = Button::Item_2;

  /// `teamNo`: the player's team, whose power it shows for both.
  RankingTicketDialog(int32_t teamNo, int32_t staminaID, int32_t numTickets);

  void OnLoad() override;
  void OnMenuSpriteSet() override;

 private:
  const int32_t f_teamNo, f_staminaID, f_numTickets;
};

/// A match of a league before it is played, or the one against the rivals. It ends with `EXIT_CODE_GAME` when the match has
/// begun.
class RankingStageDetail final : public MatchScreen {
 public:
  static constexpr int32_t EXIT_CODE_CLOSE = 0, EXIT_CODE_GAME = 1;

  /// `ticketPosition`: from where the tickets fly to the button.
  RankingStageDetail(std::shared_ptr<Ranking> ranking, const StageInfo& stage, const engine::Vector3& ticketPosition);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnDestroy() override;
  using MatchScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { CHILD_MENU_CHARACTER_DETAIL = 4, CHILD_MENU_REWARD = 6, CHILD_MENU_OK_DIALOG = 95, CHILD_MENU_TICKETS };

  bool IsBoss() const;
  const char* Layout() const;
  void SetPicture(const std::string& textureName, const PartAddress& part);
  void SetStage();
  void SetBoss();
  void SetDrops();

  // The way to the match
  void SetControl(bool enabled);
  void Play();
  void ConnectRankingGameStart(int32_t numTickets);
  void Rest() override { SetControl(false); }
  bool ShowCost(PointConsumptionEffect::CallbackMethodExit ended) override;
  void OnGameStartRefused(Network::ErrorType errorType) override { SetControl(true); }

  const std::shared_ptr<Ranking> f_ranking;
  const StageInfo& f_stageInfo;
  const engine::Vector3 f_ticketPosition;
  engine::Ref<MenuSprite> f_panel;
  TeamChoice f_team;
  engine::Ref<RankingTicketDialog> f_ticketDialog;
  std::vector<int32_t> f_dropItems;
};

}  // namespace Orvane

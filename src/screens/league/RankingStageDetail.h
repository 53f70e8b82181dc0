#pragma once

#include "player/Ranking.h"
#include "rules/LeagueProgress.h"
#include "screens/league/BonusMembers.h"
#include "screens/map/MatchDetail.h"
#include "ui/Dialog.h"

#include <functional>

namespace Orvane {

/// Against a strong team one can play with one ticket, or at full power with three.
class RankingTicketDialog final : public Dialog {
 public:
  static constexpr Button ONE = Button::Item_1, FULL = Button::Item_2;

  /// `teamNo`: the player's team, whose power in that ranking it shows for both, below that of the rivals. `tickets` tells who
  /// has them. `liftsClass`: three of them may lead into a higher class; a league keeps the team in its own.
  RankingTicketDialog(int32_t rankingID, int32_t teamNo, std::function<RankingEntity*()> tickets, int32_t staminaID,
                      int32_t rivalPower, bool liftsClass);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;

 private:
  void ShowTickets();
  void ShowPower(std::string_view part, int32_t power, int32_t classNumber);

  const int32_t f_rankingID, f_teamNo, f_staminaID, f_rivalPower;
  const bool f_liftsClass;
  const std::function<RankingEntity*()> f_tickets;
};

/// A match of a league before it is played, or the one against the rivals. It costs tickets of the ranking.
class RankingStageDetail : public MatchDetail {
 public:
  static constexpr int32_t EXIT_CODE_GAME = 1;

  /// `ticketPosition`: from where the tickets fly to the button.
  RankingStageDetail(std::shared_ptr<Ranking> ranking, const StageInfo& stage, const engine::Vector3& ticketPosition);

  void OnAwake() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 protected:
  enum : int32_t { CHILD_MENU_TICKETS = CHILD_MENU_OWN, CHILD_MENU_SHORTAGE, CHILD_MENU_QUESTION, CHILD_MENU_NO_SHOP };

  RankingStageDetail(std::shared_ptr<Ranking> ranking, const StageInfo& stage, const engine::Vector3& ticketPosition,
                     std::string_view layout);

  void SelectStage() override;
  void SetPanel() override;
  /// Whom one meets, and where.
  virtual void SetMatch();
  /// For whom it is. No bound holds where it is below 1. `event`: its texts tell which power counts.
  std::string SetTeamPower(int32_t min, int32_t max, std::string_view event = "RANKING_BATTLE");
  void Play() override;
  virtual LeagueProgress::PlayError CheckError() const;
  /// Who counts the player's tickets. Null for somebody who has not spent any.
  virtual RankingEntity* GetTicketOwner() const;
  /// Without tickets the event's shop is offered. `event`: see `GetErrorText`.
  void Refuse(LeagueProgress::PlayError error, std::string_view event = "RANKING_BATTLE");
  void ChooseTickets();

  const std::shared_ptr<Ranking> f_ranking;

 private:
  bool IsBoss() const;
  void OnTeamChanged() override;
  void SetStage();
  void SetBoss();
  /// In each second.
  void UpdateTime();
  void ConnectRankingGameStart(int32_t numTickets);
  bool ShowCost(PointConsumptionEffect::CallbackMethodExit ended) override;

  const engine::Vector3 f_ticketPosition;
  BonusMembers f_bonusMembers;
  int64_t f_shownTime = -1;
  engine::Ref<RankingTicketDialog> f_ticketDialog;
  engine::Ref<YesNoDialog> f_shortageDialog;
  /// More tickets than there are.
  bool f_choseTooMany = false;
};

}  // namespace Orvane

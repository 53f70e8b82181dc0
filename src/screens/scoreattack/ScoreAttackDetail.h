#pragma once

#include "screens/league/RankingStageDetail.h"

namespace Orvane {

class ScoreAttackEntity;
class YesNoDialog;

namespace Network::Connector {
class RankingParticipation;
}

/// One level of a score attack before it is played: what it asks and counts in front, the team that waits there behind. The
/// player takes part in one level at a time, and is asked before the first match of another.
class ScoreAttackDetail final : public RankingStageDetail {
 public:
  /// `ranking`: that of the level. `stage`: its match, whose team has been loaded.
  ScoreAttackDetail(std::shared_ptr<ScoreAttackEntity> scoreAttack, int32_t level, std::shared_ptr<Ranking> ranking,
                    const StageInfo& stage, const engine::Vector3& ticketPosition);
  ~ScoreAttackDetail() override;

  void OnAwake() override;
  void OnOpen(int32_t groupNo) override;
  void OnDestroy() override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  // The panel
  void SelectStage() override;
  void SetMatch() override;

  // The way to the match
  bool IsJoined() const;
  /// All levels share the tickets.
  RankingEntity* GetTicketOwner() const override;
  void SetPlayButton();
  LeagueProgress::PlayError CheckError() const override;
  void Play() override;
  void ConnectRankingParticipation();

  const std::shared_ptr<ScoreAttackEntity> f_scoreAttackEntity;
  const int32_t f_level;
  engine::Own<Network::Connector::RankingParticipation> f_rankingParticipation;
  engine::Ref<YesNoDialog> f_yesNoDialog;
};

}  // namespace Orvane

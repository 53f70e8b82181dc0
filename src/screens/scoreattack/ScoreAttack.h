#pragma once

#include "screens/league/EventBoard.h"

namespace Orvane {

class ScoreAttackDetail;
class ScoreAttackEntity;

/// The board of a score attack. Each of its levels is a ranking of its own, in which only the best match counts, and one team
/// waits for all.
class ScoreAttack final : public EventBoard {
 public:
  explicit ScoreAttack(int32_t scoreAttackID);
  ~ScoreAttack() override;

  void OnAwake() override;
  void OnUpdate() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  engine::Own<Network::Connector::RankingReadyUp> MakeReadyUp() override;
  std::shared_ptr<Ranking> FindRanking() override;
  bool LoadTeams(int32_t step) override { return false; }
  int32_t TakeScene() override;
  TUTORIAL::TYPE lesson() const override { return TUTORIAL::TYPE::SCORE_ATTACK; }
  int32_t soundSetID() const override;
  void SetBoard() override;
  void UpdateBoard() override;
  void OnReturned(int32_t stageID) override;
  engine::Own<SubScreen> MakeRanking() override;
  engine::Own<SubScreen> MakeRewards() override;

  /// Its team is loaded before it is shown.
  void ChooseLevel(int32_t level);
  void OpenLevel();

  std::shared_ptr<ScoreAttackEntity> f_scoreAttackEntity;
  /// -1 while none is being loaded.
  int32_t f_chosenLevel = -1;
  /// In which the board has found the player.
  int32_t f_shownRankingID = -1;
};

}  // namespace Orvane

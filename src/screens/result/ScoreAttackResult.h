#pragma once

#include "ui/Menu.h"
#include "ui/UpDownValue.h"

#include <optional>
#include <string>
#include <vector>

namespace Orvane {

namespace Network::Connector {
class GameEnd;
}
class GameScoreAttack;
struct RankingInfo;

/// What a match of a score attack was worth, feat by feat, next to the best one so far. Whoever opens it closes it.
class ScoreAttackResult final : public Menu {
 public:
  /// `gameEnd` has succeeded, and lives as long.
  ScoreAttackResult(const GameScoreAttack& score, const RankingInfo& ranking, const Network::Connector::GameEnd& gameEnd);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnClosed(int32_t groupNo) override { Exit(); }

 private:
  /// An empty one parts two groups.
  struct Row {
    std::string title, detail, value;
  };

  void AddRules(const GameScoreAttack& score, int32_t ruleSetID);
  void AddBonuses(const GameScoreAttack& score);

  const Network::Connector::GameEnd& f_gameEnd;
  const int32_t f_total;
  std::vector<Row> f_rows;
  std::optional<UpDownValue> f_score, f_best;
};

}  // namespace Orvane

#pragma once

#include <vector>

namespace Orvane {

/// A player's rating by the Glicko-2 system: how strong, how sure that is, and how steady. Results are gathered over a
/// rating period and then reckoned at once.
class Glicko2Player {
 public:
  static constexpr double SCALING_FACTOR = 173.7178, CONVERGENCE_TOLERANCE = 1e-6;
  static constexpr double DEFAULT_RATING = 1500, DEFAULT_RD = 350, DEFAULT_VOLATILITY = 0.06, DEFAULT_SYSTEM_PARAM = 0.5;
  /// The deviation of a settled player, and the periods without a match after which nothing is known of one any more.
  static constexpr double RD_STANDARD_VALUE = 100, RD_RETURN_INIT_TIME = 100;
  static constexpr double SCORE_WIN = 1, SCORE_DRAW = 0.5, SCORE_LOSE = 0;

  /// `elapsedTime`: rating periods since the last match.
  explicit Glicko2Player(double rating = DEFAULT_RATING, double RD = DEFAULT_RD, double volatility = DEFAULT_VOLATILITY,
                         double elapsedTime = 0);

  void UpdateRating(double rating, double RD, double volatility) { this->rating = rating, this->RD = RD, sigma = volatility; }

  void AddWin(const Glicko2Player& opponent) { AddOpponent(opponent, SCORE_WIN); }
  void AddDraw(const Glicko2Player& opponent) { AddOpponent(opponent, SCORE_DRAW); }
  void AddLose(const Glicko2Player& opponent) { AddOpponent(opponent, SCORE_LOSE); }
  void AddOpponent(const Glicko2Player& opponent, double score);
  /// Without a match the rating only gets less sure.
  void CalcNewRating();

  static double CalcNewRD(double oldRD, double elapsedTime);

  // Rating and deviation on the scale of the system's formulas.
  double mu() const { return (rating - DEFAULT_RATING) / SCALING_FACTOR; }
  double phi() const { return RD / SCALING_FACTOR; }

  double rating, RD;
  /// The volatility, and how fast it may change.
  double sigma, tau = DEFAULT_SYSTEM_PARAM;
  /// What an opponent's result was worth.
  double score = 0;

 private:
  double CalcVolatility(double variance, double delta) const;

  std::vector<Glicko2Player> f_results;
};

}  // namespace Orvane

/*
 * Reckons Glicko-2 ratings for one rating period at a time. AddOpponent gathers results, and
 * CalcNewRating works them all into a new volatility, deviation and rating, then empties the list.
 * The order of that work matters: the new deviation is built from the new volatility, and the new
 * rating from the new deviation.
 */
#include "online/Glicko2Player.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

namespace {

constexpr double PI_SQUARED = 9.869604401089358;

/// How much a result counts against somebody whose rating is so unsure.
double G(double phi) { return 1 / std::sqrt(1 + 3 * phi * phi / PI_SQUARED); }
/// The expected score.
double E(double mu, double opponentMu, double opponentPhi) { return 1 / (1 + std::exp(-G(opponentPhi) * (mu - opponentMu))); }

}  // namespace

Glicko2Player::Glicko2Player(double rating, double RD, double volatility, double elapsedTime)
    : rating(rating), RD(elapsedTime > 0 ? CalcNewRD(RD, elapsedTime) : RD), sigma(volatility) {}

void Glicko2Player::AddOpponent(const Glicko2Player& opponent, double score) {
  // Copies the opponent's figures as they are now, so a later change to the opponent does not
  // reach a result that still waits.
  f_results.emplace_back(opponent.rating, opponent.RD, opponent.sigma).score = score;
}

double Glicko2Player::CalcNewRD(double oldRD, double elapsedTime) {
  // With these constants c * c is (122500 - 10000) / 100 = 1125, so a deviation of 100 grows to
  // sqrt(10000 + 112500) = 350 in 100 periods.
  const double c = std::sqrt((DEFAULT_RD * DEFAULT_RD - RD_STANDARD_VALUE * RD_STANDARD_VALUE) / RD_RETURN_INIT_TIME);
  return std::min(std::sqrt(oldRD * oldRD + c * c * elapsedTime), DEFAULT_RD);
}

void Glicko2Player::CalcNewRating() {
  const double mu = this->mu(), phi = this->phi();
  if (f_results.empty()) {
    RD = std::sqrt(phi * phi + sigma * sigma) * SCALING_FACTOR;
    return;
  }
  double information = 0, surprise = 0;
  for (const Glicko2Player& result : f_results) {
    const double g = G(result.phi()), expected = E(mu, result.mu(), result.phi());
    information += g * g * expected * (1 - expected);
    surprise += g * (result.score - expected);
  }
  f_results.clear();
  const double variance = 1 / information;
  sigma = CalcVolatility(variance, variance * surprise);
  // When one new player beats another, 1500 rises to about 1662 and the deviation falls from 350
  // to about 290.
  const double newPhi = 1 / std::sqrt(information + 1 / (phi * phi + sigma * sigma));
  rating = SCALING_FACTOR * (mu + newPhi * newPhi * surprise) + DEFAULT_RATING;
  RD = SCALING_FACTOR * newPhi;
}

/// Looks for the root between two bounds that it draws together.
double Glicko2Player::CalcVolatility(double variance, double delta) const {
  const double phiSquared = phi() * phi(), a = std::log(sigma * sigma), tau = this->tau;
  const auto f = [=](double x) {
    const double e = std::exp(x), sum = phiSquared + variance + e;
    return e * (delta * delta - sum) / (2 * sum * sum) - (x - a) / (tau * tau);
  };
  double A = a, B = a - tau;
  // A and B must enclose the root. The logarithm makes the first term of f vanish; otherwise B
  // steps down by tau until f is no longer negative.
  if (delta * delta > phiSquared + variance) B = std::log(delta * delta - phiSquared - variance);
  else
    while (f(B) < 0) B -= tau;
  double fA = f(A), fB = f(B);
  while (std::abs(B - A) > CONVERGENCE_TOLERANCE) {
    const double C = A + (A - B) * fA / (fB - fA), fC = f(C);
    if (fC * fB < 0) {
      A = B;
      fA = fB;
    } else {
      // A stays where it is, and halving its value pulls the next C towards it, so the bracket
      // does not creep in from one side.
      fA /= 2;
    }
    B = C;
    fB = fC;
  }
  return std::exp(A / 2);
}

}  // namespace Orvane

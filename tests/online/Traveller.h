#pragma once

#include "scenes/Walker.h"

/// A walker who knows where matches are played.
class Traveller : public Walker {
 public:
  /// From home to the scene, and on by whatever button leads to a match there.
  void GoToMatch(Orvane::Home::Scene scene);
  /// From wherever he is: a result, a board, a question.
  void ComeHome();

  /// What each match gives and takes.
  static std::string DescribePossessions();
  /// What luck adds.
  static std::string DescribeFinds();
};

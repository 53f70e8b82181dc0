#pragma once

#include "match/show/MatchTalk.h"

namespace Orvane {

/// Any talk before a match, with its number in place of the teams' power and the speakers' names in place of the teams'.
class DebugMatchTalk final : public MatchTalk {
 public:
  using Figures = MatchTalkFigure::Figures;

  /// One ID is a talk for both captains; two are what the right captain says, and the left one.
  DebugMatchTalk(Figures leftTeamFigureList, int32_t leftTeamCaptainID, Figures rightTeamFigureList, int32_t rightTeamCaptainID,
                 std::vector<int32_t> talkIDs)
      : MatchTalk(leftTeamCaptainID, rightTeamCaptainID), f_leftTeamFigureList(std::move(leftTeamFigureList)),
        f_rightTeamFigureList(std::move(rightTeamFigureList)), f_talkIDs(std::move(talkIDs)) {}

  /// Which of his lines each captain says.
  void SetTalkLabelIndex(int32_t leftTalkLabelIndex, int32_t rightTalkLabelIndex) {
    SetTalkLabelIndexes(leftTalkLabelIndex, rightTalkLabelIndex);
  }

 private:
  bool CheckShowBalloon() const override { return true; }
  std::vector<int32_t> GetTalkIDs() const override { return f_talkIDs; }
  void CreateFigure() override;

  Figures f_leftTeamFigureList, f_rightTeamFigureList;
  std::vector<int32_t> f_talkIDs;
};

}  // namespace Orvane

#pragma once

#include "match/show/MatchTalkFigure.h"
#include "ui/SubScreen.h"

#include <string>
#include <vector>

namespace Orvane {

/// Both teams before the kick-off. In an ordinary match the captains have a word with each other: lines written for the two
/// of them, or one of their own each.
class MatchTalk : public SubScreen {
 public:
  /// Takes the records of their base characters.
  MatchTalk(int32_t leftTeamCaptainID, int32_t rightTeamCaptainID) : f_captainIDs{leftTeamCaptainID, rightTeamCaptainID} {}

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;

 protected:
  using Team = MatchTalkFigure::Team;

  // For a screen that plays any talk
  virtual bool CheckShowBalloon() const;
  /// One that was written for both captains; or the rival's, then the own one's.
  virtual std::vector<int32_t> GetTalkIDs() const;
  virtual void CreateFigure();
  MatchTalkFigure& LoadFigures(std::array<MatchTalkFigure::Figures, MatchTalkFigure::Num> figures, bool copied);
  /// Which of his lines each captain says in place of any; -1 for any.
  void SetTalkLabelIndexes(int32_t left, int32_t right) { f_talkLabelIndexes = {left, right}; }

 private:
  struct Line {
    std::string speaker, text;
    bool shouted = false;
  };

  /// The entry of the file's arrays.
  Line ReadLine(Team team, int32_t speaker, int32_t entry) const;

  const std::array<int32_t, MatchTalkFigure::Num> f_captainIDs;
  bool f_showBalloonWindow = false, f_special = false, f_ready = false, f_begun = false, f_ended = false;
  /// One for each side; a dialogue has one for both.
  std::array<std::string, MatchTalkFigure::Num> f_binaryNames;
  std::array<int32_t, MatchTalkFigure::Num> f_talkLabelIndexes{-1, -1};
  std::array<Line, MatchTalkFigure::Num> f_lines;
  std::array<engine::Ref<MenuSprite>, MatchTalkFigure::Num> f_sprites;
  engine::Ref<MatchTalkFigure> f_matchTalkFigure;
};

}  // namespace Orvane

#pragma once

#include "match/show/MatchTalkFigure.h"
#include "ui/SubScreen.h"

#include <string>

namespace Orvane {

/// Both teams before the kick-off. In an ordinary match the captains have a word with each other: lines written for the two
/// of them, or one of their own each.
class MatchTalk final : public SubScreen {
 public:
  /// By the records of their base characters.
  MatchTalk(int32_t leftTeamCaptainID, int32_t rightTeamCaptainID) : f_captainIDs{leftTeamCaptainID, rightTeamCaptainID} {}

  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;

 private:
  using Team = MatchTalkFigure::Team;
  struct Line {
    std::string speaker, text;
    bool shouted = false;
  };

  static bool CheckShowBalloon();
  void ChooseTalk();
  void CreateFigures();
  /// The entry of the file's arrays.
  static Line ReadLine(const std::string& fileName, int32_t speaker, int32_t entry);

  const std::array<int32_t, MatchTalkFigure::Num> f_captainIDs;
  bool f_showBalloonWindow = false, f_special = false, f_ready = false, f_begun = false, f_ended = false;
  /// By side; a dialogue has one for both.
  std::array<std::string, MatchTalkFigure::Num> f_binaryNames;
  std::array<Line, MatchTalkFigure::Num> f_lines;
  std::array<engine::Ref<MenuSprite>, MatchTalkFigure::Num> f_sprites;
  engine::Ref<MatchTalkFigure> f_matchTalkFigure;
};

}  // namespace Orvane

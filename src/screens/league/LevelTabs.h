#pragma once

#include <cstdint>
#include <string_view>

namespace Orvane {

class MenuSprite;
struct ScoreAttackInfo;

/// Which ranking a list is about: the levels of a score attack have one each, and tabs lead from one to another.
class LevelTabs {
 public:
  static constexpr std::string_view BUTTONS[]{"button_tab_easy", "button_tab_normal", "button_tab_hard"};

  /// Without `levels` there is one ranking, and no tab.
  LevelTabs(int32_t rankingID, const ScoreAttackInfo* levels) : f_rankingID(rankingID), f_levels(levels) {}

  int32_t rankingID() const { return f_rankingID; }
  bool exist() const { return f_levels != nullptr; }
  /// True when another ranking is shown now.
  bool Press(std::string_view buttonName);
  /// Whoever takes part in a level is shown that one alone, in lists about what he has.
  void PressJoined();
  void Show(MenuSprite& list, bool joinedOnly = false) const;

 private:
  /// -1 while the player takes part in none.
  int32_t GetJoinedID() const;

  int32_t f_rankingID;
  const ScoreAttackInfo* f_levels;
};

}  // namespace Orvane

#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Orvane {

class Menu;
class MenuSprite;
struct CharacterInfo;

/// Who brings more points in an event, on the buttons of its panel. They are grey while the player's team lacks them.
class BonusMembers {
 public:
  void Find(int32_t rankingID);
  /// `menu` loads the pictures.
  void Show(Menu& menu, MenuSprite& panel, int32_t teamNo) const;
  /// The character behind the button, or -1.
  int32_t GetCharacterID(std::string_view buttonName) const;

 private:
  std::vector<const CharacterInfo*> f_members;
};

}  // namespace Orvane

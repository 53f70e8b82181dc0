#pragma once

#include "ui/Dialog.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace Orvane {

struct CharacterInfo;

/// Who brings more points in an event, on the buttons of its panel. They are grey while the player's team lacks them.
class BonusMembers {
 public:
  void Find(int32_t rankingID);
  /// `menu` loads the pictures.
  void Show(Menu& menu, MenuSprite& panel, int32_t teamNo) const;
  /// What a press on the panel leads to: the card of one, or the list where there are more of them than buttons. Null for other buttons.
  engine::Own<Dialog> MakeDialog(std::string_view buttonName, int32_t teamNo) const;

 private:
  int32_t f_rankingID = -1;
  std::vector<const CharacterInfo*> f_members;
};

/// All of them, each to be looked at.
class BonusMemberList final : public TopDialog {
 public:
  BonusMemberList(std::vector<const CharacterInfo*> members, int32_t rankingID, int32_t teamNo);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  using TopDialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  /// Null past the last one.
  const CharacterInfo* FindMember(int32_t row, int32_t place) const;

  const std::vector<const CharacterInfo*> f_members;
  const int32_t f_rankingID, f_teamNo;
};

}  // namespace Orvane

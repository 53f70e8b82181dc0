#pragma once

#include "ui/SubScreen.h"

namespace Orvane {

class PowerUpBoardMenu;
struct PowerUpBoardInfo;

/// The boards that there are now, and how many characters sit on each. One that is still locked tells what opens it.
class PowerUpBoardSelect final : public FrontSubScreen {
 public:
  static constexpr int32_t SCROLL_PARTS_MAX = 8;

  PowerUpBoardSelect(int32_t boardId, PowerUpBoardMenu& powerUpBoardMenu)
      : f_selectedDiskId(boardId), f_boardMenu(powerUpBoardMenu) {}

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  using FrontSubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void MarkFooter(bool shown);
  void ReleaseConditionDialog(const PowerUpBoardInfo& board);

  const int32_t f_selectedDiskId;
  PowerUpBoardMenu& f_boardMenu;
  std::vector<const PowerUpBoardInfo*> f_boards;
};

}  // namespace Orvane

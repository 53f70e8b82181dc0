/*
 * Declares the ranking list in which the player picks whom to cheer for, working on a
 * CheeredPlayers object that it shares with its opener.
 */
#pragma once

#include "screens/league/RankingBoard.h"

#include <memory>

namespace Orvane {

class CheeredPlayers;

/// The players of a tournament, and for whom of them the player cheers.
class CheerSetting final : public RankingBoard {
 public:
  CheerSetting(int32_t rankingID, std::shared_ptr<CheeredPlayers> cheered);

  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  using RankingBoard::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  // Repaints the card and the rows; needed after each change to f_cheered.
  void ShowCheered();

  const int32_t f_rankingID;
  // Shared, so the opener sees the changes without any copying back.
  const std::shared_ptr<CheeredPlayers> f_cheered;
};

}  // namespace Orvane

#pragma once

#include "framework/DefineTypes.h"

#include <cstdint>
#include <memory>
#include <set>
#include <vector>

namespace Orvane {

class BoardEntity;
class CharacterEntity;
struct PowerUpBoardInfo;

// Power-up boards as the player fills them. A hole is counted over all gears of its board. What changes goes along with the
// next save: a prize and the note that it was given always together.

/// The story opens them with its first victory.
bool ArePowerUpBoardsReleased();
/// The player's board; an empty one from now on when there was none.
BoardEntity& GetPowerUpBoard(int32_t boardID);

/// Whom the player has in a hole, or null.
std::shared_ptr<CharacterEntity> GetCharacterInHole(const BoardEntity& board, int32_t hole);
int32_t CountCharactersOnBoard(const BoardEntity& board);
/// The lowest of a gear, which decides how much it gives; the lowest of all while a hole is free.
Define::Rarity GetGearRank(const BoardEntity& board, int32_t gear);
/// On any board: nobody sits twice.
std::set<int32_t> GetCharactersOnBoards();

/// The character leaves its old place. False when it has sat in that very hole: then it is free now.
bool PutOnBoard(BoardEntity& board, int32_t hole, int32_t characterID);
/// Fills free holes with whoever sits nowhere yet, the best first, and holes that link gears before others. Answers which.
std::vector<int32_t> FillBoard(BoardEntity& board);

/// What its characters have brought about since the last look.
struct BoardProgress {
  struct Prize {
    int32_t itemID = -1, num = 0;
    /// Otherwise it waits in the present box.
    bool received = false;
  };
  /// What gears give that are full for the first time.
  std::vector<Prize> prizes;
  /// Boards that strong gears have opened.
  std::vector<const PowerUpBoardInfo*> opened;
};
BoardProgress UpdateBoardProgress(BoardEntity& board);

}  // namespace Orvane

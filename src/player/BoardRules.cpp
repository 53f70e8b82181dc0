/*
 * Carries out the rules by which the player fills power-up boards: who may sit where, which boards
 * open and which gears pay a prize. PutOnBoard and FillBoard move characters through
 * BoardEntity::SetCharacterID, which refreshes the effects of that board, and then have the
 * player's board correction updated. UpdateBoardProgress reads those refreshed effects, so it
 * belongs after the seating. Everything works on the boards and characters in the shared save
 * data.
 */
#include "player/BoardRules.h"

#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "player/BattleRecords.h"
#include "player/BoardEntity.h"
#include "player/CharacterEntity.h"
#include "player/Mail.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr int32_t GEAR_HOLE_NUM = PowerUpBoardGearInfo::HOLE_NUM;
/// Whom a hole, or a line between two of them, asks for.
using Wish = PowerUpBoardGearInfo::Hole;

struct Seat {
  int32_t hole = 0;
  std::vector<Wish> wishes;

  bool Fits(const CharacterInfo& character) const {
    return std::ranges::all_of(
        wishes, [&](const Wish& wish) { return character.HasFeature(wish.characterFeatureType, wish.characterFeatureArgument); });
  }
};

void ApplyBoards() {
  ServerSaveData& player = *Work().serverSaveData;
  player.UpdatePowerUpBoardCorrection();
}

// Hole numbers run on over all gears: with 3 holes a gear, hole 7 is hole 1 of gear 2. A missing
// gear has no wish.
Wish WishOf(const PowerUpBoardInfo& board, int32_t hole) {
  const PowerUpBoardGearInfo* gear = board.gearInfos[static_cast<size_t>(hole / GEAR_HOLE_NUM)];
  return gear != nullptr ? gear->holes[static_cast<size_t>(hole % GEAR_HOLE_NUM)] : Wish{};
}

// Each end of a line becomes a seat that asks for the hole's own feature and the line's as well.
// Ends that name an unknown gear or hole are left out.
std::vector<Seat> FindLineEnds(const PowerUpBoardInfo& board) {
  std::vector<Seat> seats;
  for (const PowerUpBoardInfo::Line& line : board.lines) {
    for (size_t end = 0; end < line.gearIDs.size(); ++end) {
      const int32_t gear = board.ToGearNo(line.gearIDs[end]), no = line.holeNos[end];
      if (gear == -1 || no < 0 || no >= GEAR_HOLE_NUM) continue;
      const int32_t hole = gear * GEAR_HOLE_NUM + no;
      seats.push_back({hole, {WishOf(board, hole), {line.characterFeatureType, line.characterFeatureArgument}}});
    }
  }
  return seats;
}

BoardProgress::Prize GivePrize(int32_t itemID, int32_t num) {
  // Asked before anything is added, so that a prize goes whole either to the player or into the
  // mail.
  const bool fits = Reward::CanAdd(itemID, num);
  if (fits) Reward::Add(RewardRoute::PowerUpBoard, itemID, num);
  else Mail::CreatePowerUpBoard(itemID, num);
  return {itemID, num, fits};
}

}  // namespace

bool ArePowerUpBoardsReleased() {
  TotalBattleRecordEntity story(0);
  RecordManager::CalcTotalBattleRecord(story, RecordManager::BattleRecordCategory::Trekkal);
  return story.numWins() > 0;
}

BoardEntity& GetPowerUpBoard(int32_t boardID) {
  // The subscript adds an empty entry for an unknown ID, and the reference lets the new board land
  // in it.
  std::shared_ptr<BoardEntity>& board = (*Work().serverSaveData->boardDictionary)[boardID];
  if (board == nullptr) board = std::make_shared<BoardEntity>(boardID);
  return *board;
}

std::shared_ptr<CharacterEntity> GetCharacterInHole(const BoardEntity& board, int32_t hole) {
  const int32_t ID = board.GetCharacterID(hole);
  // An ID that is not among the player's characters counts as an empty hole.
  const auto* character = ID == -1 ? nullptr : Work().serverSaveData->characterDictionary.Find(ID);
  return character != nullptr ? *character : nullptr;
}

int32_t CountCharactersOnBoard(const BoardEntity& board) {
  int32_t count = 0;
  for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) count += GetCharacterInHole(board, hole) != nullptr ? 1 : 0;
  return count;
}

Define::Rarity GetGearRank(const BoardEntity& board, int32_t gear) {
  Define::Rarity lowest = Define::Rarity::SSS;
  for (int32_t hole = gear * GEAR_HOLE_NUM; hole < (gear + 1) * GEAR_HOLE_NUM; ++hole) {
    const auto character = GetCharacterInHole(board, hole);
    // A free hole counts as E, so a gear with two SSS and one free hole ranks E.
    lowest = std::min(lowest, character != nullptr ? character->rarity() : Define::Rarity::E);
  }
  return lowest;
}

std::set<int32_t> GetCharactersOnBoards() {
  std::set<int32_t> IDs;
  for (const auto& [ID, board] : *Work().serverSaveData->boardDictionary)
    for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole)
      if (board->GetCharacterID(hole) != -1) IDs.insert(board->GetCharacterID(hole));
  return IDs;
}

bool PutOnBoard(BoardEntity& board, int32_t hole, int32_t characterID) {
  // Has to be read first, because the loop below empties this hole too when the character sits in
  // it.
  const bool seated = board.GetCharacterID(hole) == characterID;
  for (const auto& [ID, other] : *Work().serverSaveData->boardDictionary)
    for (int32_t old = 0; old < BoardEntity::HOLE_NUM; ++old)
      if (other->GetCharacterID(old) == characterID) other->SetCharacterID(old, -1, true);
  if (!seated) board.SetCharacterID(hole, characterID, true);
  ApplyBoards();
  return !seated;
}

std::vector<int32_t> FillBoard(BoardEntity& board) {
  if (board.info == nullptr) return {};
  const std::set<int32_t> seated = GetCharactersOnBoards();
  std::vector<std::shared_ptr<CharacterEntity>> candidates;
  for (const auto& [ID, character] : Work().serverSaveData->characterDictionary)
    if (!seated.contains(ID) && character->info() != nullptr) candidates.push_back(character);
  std::ranges::stable_sort(candidates, std::greater(), [](const auto& character) { return +character->rarity(); });

  std::vector<int32_t> filled;
  const auto isFree = [&](int32_t hole) { return GetCharacterInHole(board, hole) == nullptr; };
  const auto fill = [&](const std::vector<Seat>& seats) {
    // The predicate seats people as it goes: from the best down, each takes the first free seat
    // that fits and drops out of the candidates, so a later pass cannot seat him again. Whoever
    // finds none stays for the next pass.
    std::erase_if(candidates, [&](const auto& character) {
      const auto seat =
          std::ranges::find_if(seats, [&](const Seat& seat) { return isFree(seat.hole) && seat.Fits(*character->info()); });
      if (seat == seats.end()) return false;
      board.SetCharacterID(seat->hole, character->ID(), true);
      filled.push_back(seat->hole);
      return true;
    });
  };
  fill(FindLineEnds(*board.info));
  // Holes with a wish come before open ones, or strong characters who fit a wish would be spent on
  // seats that take anyone.
  std::vector<Seat> particular, open;
  for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) {
    const Wish wish = WishOf(*board.info, hole);
    if (wish.characterFeatureType == Define::CharacterFeatureType::None) open.push_back({hole, {}});
    else particular.push_back({hole, {wish}});
  }
  fill(particular);
  fill(open);
  ApplyBoards();
  return filled;
}

BoardProgress UpdateBoardProgress(BoardEntity& board) {
  BoardProgress progress;
  if (board.info == nullptr) return progress;
  const RecordList<PowerUpBoardInfo> present = Data::GetPowerUpBoardInfoList(false, 0);
  for (int32_t gear = 0; gear < PowerUpBoardInfo::GEAR_NUM; ++gear) {
    const PowerUpBoardGearInfo* gearInfo = board.info->gearInfos[static_cast<size_t>(gear)];
    if (gearInfo == nullptr) continue;
    int32_t num = 0;
    Define::Rarity lowest = Define::Rarity::SSS;
    // Only occupied holes count here, so the lowest rank is that of those seated and says nothing
    // about a free hole.
    for (int32_t hole = gear * GEAR_HOLE_NUM; hole < (gear + 1) * GEAR_HOLE_NUM; ++hole) {
      const auto character = GetCharacterInHole(board, hole);
      if (character == nullptr) continue;
      ++num;
      lowest = std::min(lowest, character->rarity());
    }
    for (const PowerUpBoardInfo* other : present) {
      // A board the player has is passed over, so each opens once.
      if (Work().serverSaveData->boardDictionary->Contains(other->ID)) continue;
      const PowerUpBoardInfo::ReleaseCondition& condition = other->releaseCondition;
      const bool free = condition.boardID == -1;
      // All parts must hold for this very gear: if two characters of rank S are asked for, an S
      // and an A reach the number but fail on the lowest rank.
      if (!free && (condition.boardID != board.info->ID || condition.gearID != gearInfo->ID || num < condition.numCharacterPuts ||
                    lowest < condition.characterRarity))
        continue;
      // Called for its effect: the lookup creates the board. Boards without a condition open
      // silently and are not reported.
      GetPowerUpBoard(other->ID);
      if (!free) progress.opened.push_back(other);
    }
    if (!board.IsGearFullHole(gear)) continue;
    RecordManager::RecordSetBoardGear();
    // The reward item stored for the gear doubles as the mark that it has paid, so a stronger set
    // of characters later brings no second prize.
    if (gearInfo->effectInfo == nullptr || gearInfo->effectInfo->effects[0].type != Define::PowerUpBoardEffectType::ItemGet ||
        board.GetRewardItemID(gear) != -1)
      continue;
    const auto& [items, counts] = board.IsLinked() ? gearInfo->linkEffectValues : gearInfo->effectValues;
    // An unknown item leaves no mark, so the gear can still pay later.
    if (Data::GetItemInfo(items[lowest]) == nullptr) continue;
    board.SetRewardItemID(gear, items[lowest]);
    // A count below 1 in the table still gives one piece.
    progress.prizes.push_back(GivePrize(items[lowest], std::max(counts[lowest], 1)));
  }
  if (board.IsDiskFullHole()) RecordManager::RecordLinkedBoard(board.ID);
  if (board.IsDiskFullHole() && board.IsLinked()) RecordManager::RecordFullLinkedBoard();
  ApplyBoards();
  return progress;
}

}  // namespace Orvane

/*
 * Plays through the life of power-up boards on a real session: filling a board, the strength it
 * gives, its prize, saving and loading, and characters that move away or leave. The steps build on
 * each other, as later expectations compare with the strength and possessions noted earlier.
 */
#include "player/BoardRules.h"

#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "masterdata/Characters.h"
#include "player/BoardEntity.h"
#include "player/Reward.h"

using namespace Orvane;

TEST(BoardRulesTest, FullGearsMakeStrongerOpenBoardsAndGiveTheirPrizeOnce) {
  constexpr int32_t FORWARD = 100000500, FIRST = 1, SECOND = 2, KICK_GEAR = 0, PRIZE_GEAR = 3;
  // Declared outside the inner block, so the session and its database are closed before the folder
  // goes.
  const TemporaryFolder folder;
  {
    Network::Session session(folder.path + "backend.db");
    session.Begin();
    EXPECT_FALSE(ArePowerUpBoardsReleased());
    // One of each defined character, so that there are enough to fill the holes.
    for (const CharacterInfo* info : *Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None))
      Reward::Add(RewardRoute::Init, info->ID, 1);
    const auto kick = [&] { return session.player.GetCharacterEntity(FORWARD)->status().totalParam().stepPointKick(); };
    const int32_t weakKick = kick();

    BoardEntity* board = &GetPowerUpBoard(FIRST);
    EXPECT_EQ(FillBoard(*board).size(), size_t{BoardEntity::HOLE_NUM});
    EXPECT_EQ(GetCharactersOnBoards().size(), size_t{BoardEntity::HOLE_NUM});
    EXPECT_TRUE(FillBoard(*board).empty());
    EXPECT_TRUE(board->IsLinked());
    const int32_t strongKick = kick();
    EXPECT_GT(strongKick, weakKick);

    const BoardProgress progress = UpdateBoardProgress(*board);
    ASSERT_EQ(progress.prizes.size(), 1u);
    const auto [prize, num, received] = progress.prizes[0];
    EXPECT_TRUE(received);
    const int32_t owned = Reward::GetNumPossessions(prize);
    EXPECT_GE(owned, num);
    ASSERT_EQ(progress.opened.size(), 1u);
    EXPECT_EQ(progress.opened[0]->ID, SECOND);

    // The prize and the note that it was given are in one save, whoever asks for it.
    session.Save();
    session.Load();
    // Fetched again because loading may replace the entities the old pointer led to.
    board = &GetPowerUpBoard(FIRST);
    EXPECT_EQ(CountCharactersOnBoard(*board), BoardEntity::HOLE_NUM);
    EXPECT_EQ(kick(), strongKick);
    EXPECT_EQ(board->GetRewardItemID(PRIZE_GEAR), prize);
    const BoardProgress again = UpdateBoardProgress(*board);
    EXPECT_TRUE(again.prizes.empty() && again.opened.empty());
    EXPECT_EQ(Reward::GetNumPossessions(prize), owned);

    // Nobody sits on two boards, and a gear without one of its five gives nothing.
    BoardEntity& second = GetPowerUpBoard(SECOND);
    // Holes are numbered through the gears, so this is the first hole of the gear.
    const int32_t moved = board->GetCharacterID(KICK_GEAR * PowerUpBoardGearInfo::HOLE_NUM);
    EXPECT_TRUE(PutOnBoard(second, 3, moved));
    EXPECT_EQ(board->GetCharacterID(KICK_GEAR * PowerUpBoardGearInfo::HOLE_NUM), -1);
    EXPECT_FALSE(board->IsGearFullHole(KICK_GEAR) || board->IsLinked());
    EXPECT_EQ(kick(), weakKick);
    // Putting the same character on the same hole again takes it off, which leaves the second
    // board empty.
    EXPECT_FALSE(PutOnBoard(second, 3, moved));
    EXPECT_EQ(CountCharactersOnBoard(second), 0);

    // Who has left the player leaves the hole as well.
    const int32_t gone = board->GetCharacterID(PRIZE_GEAR * PowerUpBoardGearInfo::HOLE_NUM);
    // Removing the character does not by itself clear the hole; the correction that follows does.
    session.player.characterDictionary.Remove(gone);
    session.player.UpdatePowerUpBoardCorrection();
    EXPECT_FALSE(board->IsGearFullHole(PRIZE_GEAR));
    EXPECT_EQ(GetGearRank(*board, PRIZE_GEAR), Define::Rarity::E);
    // Two holes are open by now: that of the moved character and that of the one who left.
    EXPECT_EQ(FillBoard(*board).size(), 2u);
  }
}

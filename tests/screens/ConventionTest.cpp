// A mini convention: which teams may play, and how often.
#include "EventFixture.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/RankingRequests.h"
#include "masterdata/Rankings.h"
#include "match/play/PositionInfoData.h"
#include "player/CharacterEntity.h"
#include "player/RankingEntities.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "screens/convention/EntryConditions.h"
#include "screens/convention/MiniConvention.h"
#include "script/story/StoryPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

using namespace Network::Connector;
using Type = Define::MiniConventionType;

// Adds one event and one of its matches to the player of the eleventh day. COURTYARD serves as the
// ID of the event, of its ranking and of the player's record alike.
struct ConventionTest : EventTest {
  static constexpr int32_t COURTYARD = 500040100, MATCH = 510000401;

  /// Jonas in goal, Ruth, Mika, Nora, Varo, and Theo on the bench.
  TeamEntity& Team() { return *session.player.teamDictionary[0]; }
  RankingRecordEntity& Record() { return RecordManager::GetRankingRecord(COURTYARD); }
  // Asks the backend for a match and returns whether it agrees. The ranking ID has to be set
  // before the request is built, since team and request are both taken from the game. The game
  // stays in Work() for the test to finish.
  bool Start() {
    const auto game = Work().gameInfo = std::make_shared<GameInfo>(MATCH, Define::DifficultyLevel::Lv1);
    game->rankingID = COURTYARD;
    return session.Send<GameStartRanking>(game, GameStartRanking::TeamOf(*game))->IsSuccess();
  }
  // Waits until the board is no longer busy, so that a test can press its buttons or question it
  // right away.
  MiniConvention* OpenBoard() {
    auto* board = session.Add<MiniConvention>(COURTYARD);
    EXPECT_TRUE(session.StepUntil([&] { return !board->IsBusy(); }));
    return board;
  }
};

// Asks EntryConditions directly, without a board, and tries kinds of conditions on both sides of
// their limits.
TEST_F(ConventionTest, ATeamHasToMeetTheConditions) {
  // Where a member stands depends on the formations, so they are loaded before a position is asked
  // for.
  auto* formations = session.Add<PositionInfoData>();
  formations->Load();
  ASSERT_TRUE(session.StepUntil([&] { return !formations->IsLoading(); }));
  // MAIN and ALL are handed in as the powers of the team, so the power cases do not depend on the
  // members' real strength. WREN is not in the team.
  constexpr int32_t JONAS = 490000300, THEO = 490014100, WREN = 490026700, MAIN = 1000, ALL = 1200;
  // Makes him the one member of the rank asked for below: one of rank 7 is met, two are not.
  session.player.GetCharacterEntity(JONAS)->SetRarity(Define::Rarity::SSS);
  // value and number become the first two parameters of a condition. Limits of power include the
  // limit itself: 1200 meets both Under 1200 and Over 1200, while 1199 and 1201 just miss.
  // Somebody who is not in the team fails PositionId and PositionIdNG alike, so the NG kind is not
  // a plain negation.
  const struct {
    Type type;
    std::string value, number;
    bool met;
  } cases[] = {
      {Type::Sex, "1", "3", true}, {Type::Sex, "1", "4", false}, {Type::Sex, "2", "", true}, {Type::SexNG, "2", "", true}, {Type::SexNG, "1", "", false},
      {Type::UniformNumber, "7", "3", true}, {Type::UniformNumber, "99", "", false}, {Type::UniformNumberNG, "7", "", false},
      {Type::PositionId, "3", std::to_string(JONAS), true}, {Type::PositionIdNG, "3", std::to_string(JONAS), false}, {Type::PositionIdNG, "0", std::to_string(JONAS), true},
      {Type::PositionId, "0", std::to_string(THEO), false}, {Type::PositionId, "3", std::to_string(WREN), false}, {Type::PositionIdNG, "3", std::to_string(WREN), false},
      {Type::TeamPowerUnder, "1200", "", true}, {Type::TeamPowerUnder, "1199", "", false}, {Type::TeamPowerOver, "1200", "", true}, {Type::TeamPowerOver, "1201", "", false},
      {Type::MainPowerUnder, "1000", "", true}, {Type::MainPowerOver, "1001", "", false},
      {Type::Rank, "7", "1", true}, {Type::Rank, "7", "2", false}, {Type::RankNG, "7", "", false}, {Type::RankNG, "6", "", true},
      {Type::Subtitle, "", "6", true}, {Type::SubtitleNG, "The captain", "", true},
      {Type::Coach, std::to_string(Team().coachID), "", true}, {Type::CoachNG, std::to_string(Team().coachID), "", false},
      {Type::SchoolYear, "9", "6", true}, {Type::TacticsNG, "0", "", true}, {Type::None, "", "", true},
  };
  for (const auto& [type, value, number, met] : cases) {
    MiniConventionEntryInfo condition;
    condition.type = type;
    condition.typeParams = {value, number, ""};
    // The plus turns the kind into a number that can be printed, so a failure tells which row it
    // was.
    EXPECT_EQ(EntryConditions::IsMet(condition, Team(), MAIN, ALL), met) << "kind " << +type << ", " << value << ", " << number;
  }
  // Members that have changed places play where they stand now.
  MiniConventionEntryInfo keeper;
  keeper.type = Type::PositionId;
  keeper.typeParams = {"3", std::to_string(JONAS), ""};
  Team().fieldPositionIndexs[0] = 4;
  Team().fieldPositionIndexs[4] = 0;
  EXPECT_TRUE(EntryConditions::IsMet(keeper, Team(), MAIN, ALL));
}

TEST_F(ConventionTest, TheBoardTellsWhyATeamMayNotPlay) {
  MiniConvention* board = OpenBoard();
  EXPECT_EQ(board->CheckError(), std::nullopt);
  // Kept to be put back, so that the bench is later the one thing wrong with the team.
  const int32_t ruth = Team().memberIDs[1], mika = Team().memberIDs[2];
  constexpr int32_t ABEL = 490000600, VARO = 490000100;
  Team().memberIDs[1] = ABEL;
  Team().memberIDs[2] = VARO;
  // Has to stop the test when there is no error, since the next line reads the text.
  ASSERT_TRUE(board->CheckError());
  EXPECT_NE(board->CheckError()->find("At least two girls"), std::string::npos) << *board->CheckError();
  Team().memberIDs[1] = ruth;
  Team().memberIDs[2] = mika;
  // -1 empties the place on the bench. The five on the field are complete again.
  Team().memberIDs[5] = -1;
  EXPECT_TRUE(board->CheckError()) << "the bench counts as well";
}

TEST_F(ConventionTest, TheEventCountsOnceItsMatchHasBegun) {
  // The press creates the game at once, but the event is selected only in a later step. No step
  // runs between the press and the check for -1.
  OpenBoard()->OnButtonDecidedEnd("button_play", 0, 0);
  ASSERT_NE(Work().gameInfo, nullptr);
  EXPECT_EQ(Choices().selectedEventID, -1) << "the backend may refuse it, and the next match be one of the story";
  EXPECT_TRUE(session.StepUntil([] { return Choices().selectedEventID == COURTYARD; }));
}

TEST_F(ConventionTest, TwoMatchesADayAreAllowedAndStay) {
  // Readies the event on the backend before the player's record of it is changed and a match is
  // asked for.
  ASSERT_TRUE(session.Send<RankingReadyUp>(COURTYARD)->IsSuccess());
  Data::LoadGroupOfTeam(StageCategory::Ranking, -1);
  StepUntilLoaded();
  // On the eleventh day.
  Record().numRandomMatchPlays[0] = 21;
  // Two matches a day make 11 * 2 = 22 by now. With 21 played, one is left, though none was played
  // today: what is not used stays.
  ASSERT_TRUE(Start());
  RecordManager().RecordGameFinished(*Work().gameInfo, 1, 0, false);
  EXPECT_EQ(Record().numRankingMatchPlayesTotal(), 22);
  EXPECT_EQ(Record().numRandomMatchWinsTotal(), 1);
  MenuSprite& sprite = *OpenBoard()->GetMenuSprites().front();
  // 22 allowed less 22 played. The board and the backend have to agree, so the next Start() is
  // refused.
  EXPECT_EQ(sprite.GetText({"text_count", "button_play"}), "0 left");
  EXPECT_FALSE(Start());
}

TEST_F(ConventionTest, TheFirstVisitBeginsWithTheNameOfTheEventAndItsStory) {
  // OpenBoard() would wait past what is to be seen here. The name comes first as a child menu,
  // with no story player yet; then the menu is gone and the story plays; once that is stopped, the
  // board is free.
  auto* board = session.Add<MiniConvention>(COURTYARD);
  ASSERT_TRUE(session.StepUntil([&] { return board->GetNumChildMenus() == 1; }));
  EXPECT_EQ(Screens().storyPlayer, nullptr);
  ASSERT_TRUE(session.StepUntil([] { return Screens().storyPlayer != nullptr && Screens().storyPlayer->IsPlaying(); }));
  EXPECT_EQ(board->GetNumChildMenus(), 0);
  Screens().storyPlayer->Stop();
  ASSERT_TRUE(session.StepUntil([] { return Screens().storyPlayer == nullptr; }));
  EXPECT_FALSE(board->IsBusy()) << "each is told once";
}

}  // namespace Orvane

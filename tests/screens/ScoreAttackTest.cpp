// A score attack: the player takes part in one level at a time, and the best match counts.
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/RankingRequests.h"
#include "backend/service/Backend.h"
#include "masterdata/Stages.h"
#include "match/play/CharacterStatus.h"
#include "match/play/GameInfo.h"
#include "player/NewPlayer.h"
#include "player/RankingEntities.h"
#include "player/TeamEntity.h"
#include "screens/league/LeagueProgress.h"

namespace Orvane {

using namespace Network::Connector;
using LeagueProgress::PlayError;

struct ScoreAttackTest : testing::Test {
  static constexpr int32_t KITES = 500020100, BREEZE = 500020101, STORM = 500020103;
  static constexpr int64_t DAY = 86400, NOW = KvSystem::Backend::FIRST_DAY + 10 * DAY;

  ScoreAttackTest() {
    session.player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    Work().SetUnixTime(NOW);
    CreateNewPlayer(NOW);
    GiveFirstTeam();
    session.player.playerID = 1;
  }
  ~ScoreAttackTest() override { CharacterStatus::totalParamAutoCalculated = false; }

  int32_t joined() {
    const auto* entity = session.player.scoreAttackDictionary.Find(KITES);
    return entity == nullptr ? -1 : (*entity)->participatedRankingID.value();
  }
  engine::Own<RankingReadyUp> ReadyUp() {
    const auto request = session.Send<RankingReadyUp>(joined(), BREEZE);
    EXPECT_TRUE(request->IsSuccess());
    return request;
  }
  void Join(int32_t rankingID) {
    EXPECT_TRUE(session.Send<RankingParticipation>(KITES, rankingID, RankingParticipation::Type::Normal)->IsSuccess());
    EXPECT_EQ(joined(), rankingID);
  }
  void Play(int32_t rankingID, int32_t score) {
    Data::LoadGroupOfRankingBossTeam(rankingID, 0);
    for (int i = 0; i < 900 && Data::IsLoading(); ++i) session.world.Step(1, 1);
    const StageInfo* stage = Data::GetRankingBossStageInfo();
    ASSERT_TRUE(stage != nullptr && stage->enemyTeamInfo != nullptr);
    const auto game = Work().gameInfo = std::make_shared<GameInfo>(stage->ID, Define::DifficultyLevel::Lv1);
    game->rankingID = rankingID;
    game->cost = 1;
    ASSERT_TRUE(session.Send<GameStartRanking>(game, GameStartRanking::TeamOf(*game))->IsSuccess());
    game->rankingAcquiredScore = score;
    EXPECT_TRUE(session.Send<GameEnd>(game, GameEnd::Earned())->IsSuccess());
  }

  const TemporaryFolder folder;
  Network::Session session{folder.path + "backend.db"};
};

TEST_F(ScoreAttackTest, TheBestMatchCountsUntilTheLevelChanges) {
  EXPECT_FALSE(ReadyUp()->rank) << "nobody has to enter a level to look at it";
  ASSERT_NE(Ranking::Find(BREEZE), nullptr);
  EXPECT_EQ(Ranking::Find(BREEZE)->rankingEntity, nullptr);

  Join(BREEZE);
  for (const int32_t score : {1500, 900}) Play(BREEZE, score);
  const auto first = ReadyUp();
  ASSERT_TRUE(first->rank);
  EXPECT_EQ(first->rank->score, 1500);
  EXPECT_EQ(first->totalScore, 2400);
  EXPECT_EQ(first->scoreRewardList.size(), 1u) << "all matches together earn the rewards";

  const int32_t tickets = Ranking::Find(BREEZE)->rankingEntity->GetStamina(true);
  EXPECT_EQ(tickets, 3);
  Join(STORM);
  EXPECT_EQ(Ranking::Find(STORM)->rankingEntity->GetStamina(true), tickets) << "the levels share them";
  const auto changed = ReadyUp();
  EXPECT_TRUE(!changed->rank || changed->rank->score == 0);
  EXPECT_EQ(changed->totalScore, 2400);
}

TEST_F(ScoreAttackTest, ATeamHasToFitTheLevel) {
  TeamEntity& team = *session.player.teamDictionary[0];
  EXPECT_EQ(LeagueProgress::CheckTeam(team, 14999, 15000, 0), PlayError::ProhibitionUnder);
  EXPECT_EQ(LeagueProgress::CheckTeam(team, 15000, 15000, 15000), PlayError::None);
  EXPECT_EQ(LeagueProgress::CheckTeam(team, 15001, 0, 15000), PlayError::ProhibitionOver);
  team.memberIDs[5] = -1;
  EXPECT_EQ(LeagueProgress::CheckTeam(team, 15000, 0, 0), PlayError::ShortageMainTeam) << "the bench counts as well";
}

}  // namespace Orvane

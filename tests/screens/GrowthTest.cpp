#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/GrowthRequests.h"
#include "masterdata/Growth.h"
#include "match/play/CharacterStatus.h"
#include "player/HomeEntities.h"
#include "player/NewPlayer.h"

#include <limits>

using namespace Orvane;
using Network::Connector::CharacterStrengthen;
using Network::Connector::LevelCapRelease;

TEST(GrowthTest, MaterialsAreTakenForWhatTheyGive) {
  constexpr int32_t FORWARD = 100000500, TRAINING = 360500013, SHOOTING = 360500023, MOVE_LESSON = 360500261;
  const TemporaryFolder folder;
  {
    Network::Session session(folder.path + "backend.db");
    session.player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    CreateNewPlayer(Work().GetUnixTime());
    GiveFirstTeam();
    session.Save();
    const auto character = [&] { return session.player.GetCharacterEntity(FORWARD); };
    const int32_t level = character()->level(), exp = character()->exp(), kick = character()->status().totalParam().stepPointKick();
    ASSERT_EQ(Reward::GetNumPossessions(TRAINING), 1);

    // Nothing is taken for what cannot be.
    const StrengtheningMaterials wrong[] = {{}, {{TRAINING, 0}}, {{TRAINING, -1}}, {{TRAINING, 2}}, {{TRAINING, 1}, {TRAINING, 1}}, {{MOVE_LESSON, 1}},
                                            {{TRAINING, 1}, {-1, 1}}, {{TRAINING, std::numeric_limits<int64_t>::max()}}, {{TRAINING, (int64_t{1} << 32) + 1}}};
    for (const StrengtheningMaterials& materials : wrong) {
      const auto refused = session.Send<CharacterStrengthen>(FORWARD, materials);
      EXPECT_FALSE(refused->IsSuccess());
      session.network->CancelConnect();
    }
    EXPECT_EQ(character()->exp(), exp);
    EXPECT_EQ(Reward::GetNumPossessions(TRAINING), 1);

    ASSERT_TRUE(session.Send<CharacterStrengthen>(FORWARD, StrengtheningMaterials{{TRAINING, 1}, {SHOOTING, 1}})->IsSuccess());
    // What the backend has kept is what a killed game finds again.
    session.Load();
    EXPECT_EQ(character()->exp(), exp + 1000);
    EXPECT_GT(character()->level(), level);
    EXPECT_GT(character()->status().totalParam().stepPointKick(), kick);
    EXPECT_EQ(Reward::GetNumPossessions(TRAINING), 0);
    EXPECT_EQ(Reward::GetNumPossessions(SHOOTING), 0);

    // A higher cap has its price, and is for who has reached the old one.
    const auto release = [&](int32_t characterID, int32_t points) {
      session.player.home->point = points;
      const auto request = session.Send<LevelCapRelease>(characterID);
      if (!request->IsSuccess()) session.network->CancelConnect();
      return request->IsSuccess();
    };
    const int32_t maxLevel = character()->maxLevel(), price = Data::GetRarityInfo(character()->rarity())->levelCapInfos[0].money;
    EXPECT_FALSE(release(-1, price));
    EXPECT_FALSE(release(FORWARD, price));
    character()->SetExp(character()->maxExp());
    EXPECT_FALSE(release(FORWARD, price - 1));
    EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_POINT), price - 1);
    EXPECT_EQ(character()->maxLevel(), maxLevel);

    EXPECT_TRUE(release(FORWARD, price));
    EXPECT_FALSE(release(FORWARD, price));
    session.Load();
    EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_POINT), 0);
    EXPECT_EQ(character()->level(), maxLevel);
    EXPECT_GT(character()->maxLevel(), maxLevel);
    EXPECT_GT(character()->maxExp(), character()->exp());
  }
  CharacterStatus::totalParamAutoCalculated = false;
}

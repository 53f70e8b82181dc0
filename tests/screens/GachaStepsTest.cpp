// Draws that are sold in steps.
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/GachaRequests.h"
#include "player/NewPlayer.h"
#include "player/strength/CharacterStatus.h"

namespace Orvane {

TEST(GachaStepsTest, APurchaseLeadsToTheNextStep) {
  using namespace Network::Connector;
  constexpr int32_t LADDER = 130000, FIRST_STEP = 1300001;
  const TemporaryFolder folder;
  Network::Session session{folder.path + "backend.db"};
  // Later nothing is sold any more.
  Work().SetUnixTime(1'600'000'000);
  CharacterStatus::totalParamAutoCalculated = true;
  session.player.EndLoad();
  CreateNewPlayer(Work().GetUnixTime());
  const auto count = [&] {
    EXPECT_TRUE(session.Send<GachaPurchasedCountGet>(std::vector{LADDER, LADDER + 1})->IsSuccess());
    return GachaPurchasedCountGet::GetGachaPurchasedCount(LADDER);
  };
  EXPECT_EQ(count(), 0);
  session.player.SetItemInfoList(Data::GetItemInfoList());
  ASSERT_TRUE(session.Send<GameMoneyGet>()->IsSuccess());
  const auto offer = session.Send<GachaGet>(FIRST_STEP, GachaGet::Type::GachaGet);
  ASSERT_TRUE(offer->IsSuccess());
  const auto draw = session.Send<GachaDraw>(offer, GachaInfo::DrawType::Multiple, 1);
  ASSERT_TRUE(draw->IsSuccess());
  EXPECT_EQ(draw->prizes.itemList.size(), 3u);
  EXPECT_EQ(GachaPurchasedCountGet::GetGachaPurchasedCount(LADDER), 1) << "the window turns to the next step at once";
  EXPECT_EQ(count(), 1) << "and the backend knows it too";
  CharacterStatus::totalParamAutoCalculated = false;
}

}  // namespace Orvane

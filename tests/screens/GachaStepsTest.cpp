// Draws that are sold in steps, and their lights.
#include "../TemporaryFolder.h"
#include "../repository/BadRoad.h"
#include "../repository/Session.h"
#include "backend/requests/GachaRequests.h"
#include "player/MissionEntities.h"
#include "player/Reward.h"
#include "player/StarterScreens.h"
#include "player/records/RecordManager.h"
#include "screens/character/FigureGetEffect.h"
#include "screens/gacha/GachaEffects.h"
#include "screens/gacha/GachaProbability.h"
#include "ui/MenuSprite.h"

namespace Orvane {

TEST(GachaStepsTest, APurchaseLeadsToTheNextStep) {
  using namespace Network::Connector;
  // Steps are numbered upwards from FIRST_STEP, so the second draw below asks for FIRST_STEP + 1.
  // The purchases are counted under LADDER, whichever step was bought.
  constexpr int32_t LADDER = 130000, FIRST_STEP = 1300001;
  const TemporaryFolder folder;
  Network::Session session{folder.path + "backend.db"};
  // Later nothing is sold any more.
  Work().SetUnixTime(1'600'000'000);
  session.Begin();
  // Asks the backend first and then reads the count that the client holds. The bare
  // GetGachaPurchasedCount further down sends no request, so it shows what the draw by itself has
  // changed.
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

  // The answer to the next one gets lost, and its prizes are found again.
  auto road = std::make_unique<BadRoad>("TalliskPaymentPurchase");
  // What is to be lost has to be set before the move, because the pointer must not be used after
  // it.
  road->lost = {BadRoad::Lost::Answer};
  KvSystem::TalliskLibrary::SetCurrent(std::move(road));
  // Read after the first draw, so that the later comparison shows the second one being paid for.
  const int32_t coins = Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY);
  const auto next = session.Send<GachaGet>(FIRST_STEP + 1, GachaGet::Type::GachaGet);
  ASSERT_TRUE(next->IsSuccess());
  ASSERT_TRUE(session.Send<GachaDraw>(next, GachaInfo::DrawType::Multiple, 1)->IsSuccess());
  EXPECT_EQ(count(), 2);
  EXPECT_LT(Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY), coins);
  // Two draws give exactly 2: the one whose answer was lost is counted too, and not twice.
  EXPECT_EQ(RecordManager::GetCountUpRecord(RecordManager::CountUpRecordType::NumGachaPlayMultiples).count, 2);
}

struct GachaLightsTest : StarterScreens {};

TEST_F(GachaLightsTest, SparksEndByThemselvesAndANewPlayerWhenTold) {
  for (const GachaDrawType type : {GachaDrawType::OnceWithMoney, GachaDrawType::MultipleWithMoney, GachaDrawType::Tutorial}) {
    const engine::Own<GachaTapLightEffect> sparks = MakeTask<GachaTapLightEffect>(type, engine::Vector3());
    store.owner->AddTask(sparks);
    EXPECT_TRUE(StepUntil([&] { return sparks->IsExited(); })) << +type << store.errors;
  }
  const engine::Own<FigureGetEffect> somebody = MakeTask<FigureGetEffect>(100000100, 8);
  store.owner->AddTask(somebody);
  ASSERT_TRUE(StepUntil([&] { return somebody->CanClose(); })) << store.errors;
  // Being closable is not a passing state: after 60 further steps without a call to Close, the
  // effect still waits for it.
  for (int i = 0; i < 60; ++i) store.Step();
  EXPECT_TRUE(somebody->CanClose());
  somebody->Close();
  EXPECT_TRUE(StepUntil([&] { return somebody->IsExited(); }));
  EXPECT_EQ(store.errors, "");
}

struct GachaChancesTest : StarterScreens {
  // Gives the first shown sprite on which the button is enabled, or nullptr. The list may hold
  // null entries, hence the test before the call. The result is a plain pointer into the list, so
  // look it up again after each step rather than keep it.
  MenuSprite* FindButton(std::string_view button) {
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite && sprite->IsShown() && sprite->IsButtonEnabled(button)) return sprite;
    return nullptr;
  }
};

TEST_F(GachaChancesTest, ARankLeadsToThoseWhoBelongToIt) {
  constexpr int32_t LAST_STEP = 1300003;
  Network::Connector::GachaGet::Response offer{.ID = LAST_STEP};
  // The offer is filled by hand, without a request. Only category S gets an entry here, with two
  // characters, so button_s is the one to wait for.
  offer.probabilityList[+Define::Category::S] = {.probability = 3, .itemList = {{.ID = 100000100, .num = 1}, {.ID = 100001500, .num = 1}}};
  const engine::Own<GachaProbability> chances = MakeTask<GachaProbability>(GachaLineup(offer));
  store.owner->AddTask(chances);
  ASSERT_TRUE(StepUntil([&] { return FindButton("button_s") != nullptr; })) << store.errors;
  // The first page has no way back, which makes the appearance of button_back the sign that the
  // second page is there.
  EXPECT_EQ(FindButton("button_back"), nullptr);
  // Setting the status stands for a tap. The assertion above has made sure that the button exists,
  // so the result can be used without a test.
  FindButton("button_s")->SetButtonStatus(ButtonStatus::Decided, "button_s");
  EXPECT_TRUE(StepUntil([&] { return FindButton("button_back") != nullptr; })) << "the page of ranks stays";
  EXPECT_EQ(store.errors, "");
}

}  // namespace Orvane

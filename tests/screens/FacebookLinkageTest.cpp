/*
 * Runs the linkage through a login and a connection that fall idle without a network, and checks
 * that it then names no user, ranking or friend.
 */
#include "screens/startup/FacebookLinkage.h"

#include "../ui/MenuFixture.h"

namespace {

struct FacebookLinkageTest : MenuTest {};

TEST_F(FacebookLinkageTest, AnswersAsForSomebodyWithoutFriends) {
  auto* linkage = Add<FacebookLinkage>();
  linkage->Login();
  linkage->SetPhase(FacebookLinkage::PHASE_CONNECT);
  EXPECT_TRUE(StepUntil([&] { return linkage->GetPhase() == FacebookLinkage::PHASE_IDLE; }))
      << "nobody has asked the network for anything";
  EXPECT_FALSE(linkage->IsLogin() || linkage->GetUserID());
  EXPECT_EQ(linkage->GetUserName("7"), nullptr);
  EXPECT_EQ(linkage->GetRankingList(FacebookLinkage::ScoreType::Type1), nullptr);
  EXPECT_TRUE(linkage->GetPlayingFriendList().empty() && linkage->GetNoPlayFriendList().empty());
  // Falling idle does not end the wait: the result stays Connecting and the linkage busy until
  // InitEndCallback() is called.
  EXPECT_EQ(linkage->GetResult(), FacebookLinkage::Result::Connecting);
  EXPECT_TRUE(linkage->IsBusy());
  linkage->InitEndCallback(true);
  EXPECT_FALSE(linkage->IsBusy());
}

}  // namespace

/*
 * Logs in again and again against a backend kept in a temporary folder and checks what each login
 * gives: daily stamps, the gift for registering early, and the welcome after a long absence.
 * Session::Load stands for a game that was killed, since it brings back what was saved. Time
 * passes either by moving the stored dates back or by moving the clock. Info records made by a
 * test are put into the shared tables as pointers, and the test has to take them out again before
 * they go out of scope.
 */
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/LoginRequests.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"
#include "player/MailEntities.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/records/RecordManager.h"

using namespace Orvane;
using Network::Connector::Login;

TEST(LoginTest, EachDayGivesItsBonusOnceWhateverHappensToTheGameAndItsClock) {
  const TemporaryFolder folder;
  {
    Network::Session session(folder.path + "backend.db");
    session.Begin();
    session.Save();
    ServerSaveData& player = session.player;
    /// The stamp that a login brings, 0 for none.
    const auto logIn = [&session] {
      const auto login = session.Send<Login>();
      EXPECT_TRUE(login->IsSuccess());
      EXPECT_EQ(Login::GetLoginBonusesOfToday().size(), 1u) << "today's can be looked at again";
      return login->response.loginBonusList.empty() ? 0 : login->response.loginBonusList.front().day;
    };
    // This record counts days with a login. It is a local object, and the table gets its address.
    LimitedTimeRecordInfo festival;
    festival.ID = 7;
    festival.limitedTimeRecordType = Define::LimitedTimeRecordType::NumLogins;
    Data::tables().f_limitedTimeRecordInfoList.push_back(&festival);
    const auto countedDays = [] { return RecordManager::GetLimitedTimeRecord(7).count.value(); };
    const size_t mails = player.mailList.size();
    // The first login of the day brings stamp 1 and one mail, the second brings neither.
    EXPECT_EQ(logIn(), 1);
    EXPECT_EQ(logIn(), 0);
    EXPECT_EQ(player.mailList.size(), mails + 1);
    EXPECT_GT(session.network->GetNetxtDayDateTime(), Work().GetUnixTime());

    // Killed: the stamp, its gift and its date have been kept together.
    session.Load();
    EXPECT_EQ(player.mailList.size(), mails + 1);
    EXPECT_EQ(player.mailList.back()->mailType, +Define::MailType::LoginBonus);
    EXPECT_EQ(logIn(), 0);
    EXPECT_EQ(countedDays(), 1);
    EXPECT_EQ(Login::GetLoginBonusesOfToday().front().historyList.size(), 1u);

    // As if the last login had been on another day.
    constexpr int64_t DAY = 86400;
    const auto& bonus = player.loginBonusDictionary.begin()->second;
    // Both dates are moved together, the bonus sheet's and the login's. A negative number puts the
    // last login into the future, as after a clock set back.
    const auto moveBack = [&](int64_t days) {
      bonus->lastUpdateDate = player.login->lastUpdateDate = Work().GetUnixTime() - days * DAY;
    };
    moveBack(-3);
    EXPECT_EQ(logIn(), 0) << "the clock went back";
    moveBack(1);
    EXPECT_EQ(Login::GetLoginBonusesOfToday().size(), 1u) << "after midnight, until the next login";
    EXPECT_EQ(logIn(), 2);
    EXPECT_EQ(player.login->duration, 2);
    // After a missed day the stamps go on, from 2 to 3, but the run of days in a row starts again
    // at 1. The longest run stays at 2.
    moveBack(2);
    EXPECT_EQ(logIn(), 3);
    EXPECT_EQ(player.login->duration, 1);
    EXPECT_EQ(player.login->maxDurations, 2);

    // A full sheet is followed by a new one.
    bonus->num = 7;
    moveBack(1);
    EXPECT_EQ(logIn(), 1);
    EXPECT_EQ(bonus->numLaps, 1);
    // Four logins brought a stamp, 1, 2, 3 and 1 again, so there are four mails and four counted
    // days.
    EXPECT_EQ(player.mailList.size(), mails + 4);
    EXPECT_EQ(countedDays(), 4);
    // Takes the local record out of the shared table. Nothing above returns early, as the checks
    // are all EXPECT.
    Data::tables().f_limitedTimeRecordInfoList.pop_back();
  }
}

TEST(LoginTest, WhoRegisteredBeforeTheGameOpenedGetsHisGiftOnce) {
  const TemporaryFolder folder;
  Network::Session session(folder.path + "backend.db");
  session.Begin();
  session.Save();
  PreregisterRewardInfo gift, late;
  gift.item.ID = late.item.ID = Define::ITEM_ID_FREE_GAME_MONEY;
  gift.item.num = late.item.num = 5;
  // One gift has no opening time and the other opens far in the future, so exactly one mail is
  // due.
  late.openTimeText = "2099/01/01 00:00:00";
  auto& gifts = Data::tables().f_preregisterRewardInfoList;
  for (PreregisterRewardInfo* info : {&gift, &late}) gifts.push_back(info);
  const auto given = [&session] {
    return std::ranges::count_if(session.player.mailList,
                                 [](const auto& mail) { return mail->mailType == +Define::MailType::PreregisterReward; });
  };
  for (int32_t login = 0; login < 2; ++login) {
    EXPECT_TRUE(session.Send<Login>()->IsSuccess());
    EXPECT_EQ(given(), 1);
    // Loading between the logins shows that the gift is remembered in what was saved.
    session.Load();
  }
  EXPECT_EQ(given(), 1);
  // Both pointers lead to locals of this test and must leave the table with it.
  gifts.resize(gifts.size() - 2);
}

TEST(LoginTest, WhoeverWasAwayForAMonthIsWelcomedBackOnce) {
  constexpr int64_t DAY = 86400;
  const TemporaryFolder folder;
  Network::Session session(folder.path + "backend.db");
  session.Begin();
  session.Save();
  // The game's own clock leaps eight days at most.
  const auto isWelcomed = [&session](int64_t daysLater) {
    auto& clock = static_cast<engine::VirtualClock&>(session.world.clock().source());
    if (daysLater > 0) clock.Advance(daysLater * DAY * 1'000'000);
    else clock.SetUtcTicks(clock.UtcTicks() + daysLater * DAY * 10'000'000);
    // As after the title, to which midnight leads.
    session.network->UpdateNetxtDayDateTime(0);
    const auto login = session.Send<Login>();
    EXPECT_TRUE(login->IsSuccess());
    return std::ranges::count(login->response.loginBonusList, Define::LoginBonusType::Comeback,
                              [](const auto& bonus) { return bonus.info->type; }) > 0;
  };
  EXPECT_FALSE(isWelcomed(0));
  EXPECT_FALSE(isWelcomed(20));
  EXPECT_TRUE(isWelcomed(31));
  EXPECT_FALSE(isWelcomed(0)) << "once a day";
  // The welcome is a sheet of seven stamps: day 1 came after the absence, days 2 to 7 follow
  // daily, and an eighth is not given.
  for (int32_t day = 2; day <= 7; ++day) EXPECT_TRUE(isWelcomed(1)) << day;
  EXPECT_FALSE(isWelcomed(1)) << "the sheet is full";
  EXPECT_FALSE(isWelcomed(-40)) << "the device's clock was set back";
  // Forty days back and forty on end at the time of the last full-sheet login, so no absence has
  // really passed.
  EXPECT_FALSE(isWelcomed(40)) << "and on again";
}

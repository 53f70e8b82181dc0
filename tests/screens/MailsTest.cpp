/*
 * Puts gifts into the present box, fetches it from the backend and takes its mails, one alone and
 * then the whole list. Points are compared with the number at the start, and a Load in between
 * shows that what was taken stays taken.
 */
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/MailRequests.h"
#include "player/HomeEntities.h"
#include "player/Mail.h"
#include "screens/home/Badge.h"

using namespace Orvane;
using Network::Connector::MailGet;
using Network::Connector::MailReceive;

TEST(MailsTest, WhatWaitsInThePresentBoxIsTakenOnce) {
  const TemporaryFolder folder;
  {
    Network::Session session(folder.path + "backend.db");
    session.Begin();
    const int32_t points = session.player.home->point;
    Work().badge = session.Add<Badge>();
    for (const int32_t num : {100, 20, 3}) Mail::CreateClubGift(Define::ITEM_ID_POINT, num);
    EXPECT_EQ(Work().badge->GetNumUnreadMails(), 3) << "home tells of them at once";
    Mail::CreateClubGift(Define::ITEM_ID_POINT, 5000);
    // A date of 1 is long past. The mail must stay out of the box even though its expiry is not
    // marked as enabled.
    session.player.mailList.back()->expirationDate = 1;
    session.player.mailList.back()->expirationDateEnabled = false;

    auto box = session.Send<MailGet>(MailGet::Type::MailListGet);
    ASSERT_TRUE(box->IsSuccess());
    ASSERT_EQ(box->mailList.size(), 3u) << "the last one came too late";
    EXPECT_FALSE(box->mailList.front()->title.empty());
    EXPECT_FALSE(box->mailList.front()->detail.empty());
    EXPECT_GT(box->mailList.front()->expirationDate, Work().GetUnixTime());

    ASSERT_TRUE(session.Send<MailReceive>(box->mailList.front())->IsSuccess());
    EXPECT_EQ(session.player.home->point, points + 100);
    // The list still holds the mail of 100 already taken. The sum is 123 and not 223, so it is not
    // paid twice.
    ASSERT_TRUE(session.Send<MailReceive>(box->mailList)->IsSuccess());
    EXPECT_EQ(session.player.home->point, points + 123);

    session.Load();
    EXPECT_EQ(session.player.home->point, points + 123);
    box = session.Send<MailGet>(MailGet::Type::BadgeGet);
    EXPECT_TRUE(box->mailList.empty());
    ASSERT_EQ(box->receivedMailList.size(), 3u);
    // A received mail is refused.
    EXPECT_FALSE(session.Send<MailReceive>(box->receivedMailList.front())->IsSuccess());
    EXPECT_EQ(session.player.home->point, points + 123);
  }
}

/*
 * Plays friendship, presents, blocking and invitations against a backend whose database lies in
 * the test's folder. A test prepares its state with direct requests or changed entities, then
 * works the screen as a player would: it turns to a page, presses a button in the first row and
 * answers the dialogs that follow. Other players act while session.Later() moves the clock, so a
 * wait often stands between asking and the answer. Each press runs the world long enough for
 * requests to be answered before rows are counted.
 */
#include "../repository/NewGame.h"
#include "backend/requests/AccountRequests.h"
#include "backend/requests/FriendInvitation.h"
#include "backend/requests/FriendRequests.h"
#include "backend/requests/MailRequests.h"
#include "backend/service/Backend.h"
#include "backend/service/Database.h"
#include "engine/Touch.h"
#include "engine/World.h"
#include "masterdata/Friends.h"
#include "player/FriendEntities.h"
#include "player/HomeEntities.h"
#include "player/NewPlayer.h"
#include "player/Reward.h"
#include "player/TeamEntity.h"
#include "player/records/MissionChecker.h"
#include "rules/Flags.h"
#include "screens/friends/Friend.h"
#include "screens/friends/FriendInvitationMenu.h"
#include "screens/home/Badge.h"
#include "screens/online/FriendBattle.h"

#include <ranges>

using namespace Orvane;
using namespace Network::Connector;

namespace {

/// A player in front of the screen of friends.
class FriendsTest : public NewGame {
 protected:
  // For the test's device, on a Friday at nine, the service begins on its first Friday at nine.
  FriendsTest() : NewGame(KvSystem::Backend::FIRST_DAY + 3 * 86400 + 9 * 3600) {
    GiveFirstTeam();
    session.Save();
  }

  void Open() {
    screen = session.Add<Friend>();
    ASSERT_TRUE(session.StepUntil([this] { return screen->IsOpened(); }));
    Settle();
  }
  /// Until all requests have been answered.
  void Settle() {
    // A fixed number of steps instead of a condition, so it also serves presses that send no
    // request.
    for (int i = 0; i < 120; ++i) session.world.Step(1, 1);
  }
  // Decides the button directly, without a touch, and returns once its consequences have settled.
  void Press(MenuSprite& sprite, std::string_view button) {
    sprite.SetButtonStatus(ButtonStatus::Decided, button);
    Settle();
  }
  // The first page is reached by the back button, the others by custom buttons counted from 0:
  // page 3 is custom button 2.
  void TurnTo(int32_t pageNo) {
    screen->OnButtonDecidedEndOfFooter(pageNo == 0 ? Footer::Button::Back : Footer::Button::Custom, pageNo - 1);
    Settle();
  }
  // Counts the rows on display, not the players in the list. A long list shows no more than 8
  // rows.
  size_t CountRows() const { return screen->GetMenuSprites(Menu::GROUP_LIST).size(); }
  void PressRow(std::string_view button) {
    // On an empty list this ends PressRow() alone; the test goes on with the failure noted.
    ASSERT_GT(CountRows(), 0u);
    Press(*screen->GetMenuSprites(Menu::GROUP_LIST).front(), button);
  }
  /// In the dialog that lies in front.
  void Answer(std::string_view button) {
    // Searches from the end, where the newest sprites are. When two dialogs have the same button,
    // the one in front gets the press.
    for (const auto& sprite : Work().menuSpriteList | std::views::reverse) {
      if (sprite == nullptr || !sprite->IsShown() || !sprite->IsButtonEnabled(button)) continue;
      return Press(*sprite, button);
    }
    FAIL() << "no dialog has " << button;
  }

  Friend* screen = nullptr;
};

TEST_F(FriendsTest, SomebodyIsFoundAskedAndBecomesAFriend) {
  Open();
  EXPECT_EQ(CountRows(), 0u);
  TurnTo(Friend::PAGE_FRIRND_SEARCH);
  MenuSprite& search = *screen->GetMenuSprites()[2];
  // Searching by number with no number entered must not bring up the whole list.
  Press(search, "button_id");
  EXPECT_EQ(CountRows(), 0u) << "without a number nobody is looked for";
  Press(search, "button_recommend");
  ASSERT_EQ(CountRows(), 8u) << "the list has no more rows than fit";
  // Asking takes a confirmation and a notice, and each has to be answered before the page can be
  // turned.
  PressRow("button_request");
  Answer("button_yes");
  Answer("button_ok");
  TurnTo(Friend::PAGE_FRIEND_REQUEST);
  ASSERT_EQ(CountRows(), 1u);

  // Two hours on, whoever was asked has agreed and two others have sent requests of their own.
  session.Later(7200);
  TurnTo(Friend::PAGE_FRIEND_LIST);
  EXPECT_EQ(CountRows(), 1u);
  TurnTo(Friend::PAGE_FRIEND_RECEIVE);
  ASSERT_EQ(CountRows(), 2u);
  // Accepting needs one more press, refusing two, as it is confirmed first.
  PressRow("button_ok");
  Answer("button_ok");
  PressRow("button_no");
  Answer("button_yes");
  Answer("button_ok");
  EXPECT_EQ(CountRows(), 0u);
  TurnTo(Friend::PAGE_FRIEND_LIST);
  // One friend from the player's own request and one from the request accepted. The refused one
  // adds nobody.
  EXPECT_EQ(CountRows(), 2u);
}

TEST_F(FriendsTest, WhoeverHasAgreedMeanwhileIsAFriendAtOnce) {
  constexpr int32_t FIRST = 900000001, SECOND = 900000002;
  Open();
  // The same surprise met in two ways: the first request is cancelled after it was accepted, the
  // second finds out by reloading.
  for (const int32_t asked : {FIRST, SECOND}) {
    ASSERT_TRUE(session.Send<FriendRequestSend>(asked)->IsSuccess());
    const size_t friends = asked == FIRST ? 0 : 1;
    // In the first round the screen is already on the list, so it goes by another page to enter
    // the list anew.
    TurnTo(Friend::PAGE_FRIEND_BLOCK);
    TurnTo(Friend::PAGE_FRIEND_LIST);
    EXPECT_EQ(CountRows(), friends);
    TurnTo(Friend::PAGE_FRIEND_REQUEST);
    ASSERT_EQ(CountRows(), 1u);
    // Two minutes are enough for the other side to agree, while the page still shows the open
    // request.
    session.Later(120);
    if (asked == FIRST) {
      // The cancellation comes too late. It has to end in a friendship, not in an error or a
      // request withdrawn.
      PressRow("button_cancel");
      Answer("button_yes");
      Answer("button_ok");
    } else {
      Press(*screen->GetMenuSprites()[4], "button_reload");
    }
    EXPECT_EQ(CountRows(), 0u) << asked;
    TurnTo(Friend::PAGE_FRIEND_LIST);
    EXPECT_EQ(CountRows(), friends + 1);
  }
}

TEST_F(FriendsTest, FriendsGetStaminaAndCanBeBlocked) {
  for (int32_t i = 1; i <= 3; ++i) ASSERT_TRUE(session.Send<FriendRequestSend>(900000000 + i)->IsSuccess());
  // The three have to agree before the screen is opened, as the rows are counted right after.
  session.Later(120);
  Open();
  ASSERT_EQ(CountRows(), 3u);
  const int32_t left = FriendStaminaPresent::GetSendPresentLimitCount();
  PressRow("button_send");
  Answer("button_ok");
  EXPECT_EQ(FriendStaminaPresent::GetSendPresentLimitCount(), left - 1);
  Press(*screen->GetMenuSprites()[1], "button_send_all");
  Answer("button_yes");
  Answer("button_ok");
  // One present was sent singly and the same friend gets no second, so sending to all uses 2 more:
  // 1 + 2 = 3.
  EXPECT_EQ(FriendStaminaPresent::GetSendPresentLimitCount(), left - 3);

  PressRow("button_detail");
  Answer("button_block");
  Answer("button_yes");
  Answer("button_ok");
  // Blocking a friend also removes them from the list: 3 - 1 = 2.
  EXPECT_EQ(CountRows(), 2u);
  TurnTo(Friend::PAGE_FRIEND_BLOCK);
  ASSERT_EQ(CountRows(), 1u);
  PressRow("button_release");
  Answer("button_yes");
  Answer("button_ok");
  EXPECT_EQ(CountRows(), 0u);

  constexpr int32_t STRANGER = 900000005;
  ASSERT_TRUE(session.Send<BlackListRegister>(STRANGER)->IsSuccess());
  // The backend itself refuses a request to somebody the player has blocked, whatever the screen
  // offers.
  EXPECT_EQ(session.Send<FriendRequestSend>(STRANGER)->GetFailure()->info.textID, "NETWORK_ERROR_ALREADY_BLOCKED_FRIEND_REQUEST");
}

TEST_F(FriendsTest, ReloadLeadsToNoPartWhoseLastPlayerHasGone) {
  constexpr int32_t PART = FriendRequestPage::PAGE_ITEM_NUM;
  // Opened beside the backend on the same file, to change what the requests alone could not.
  KvSystem::Database database(folder.path + "backend.db");
  // Both ends are included, which makes PART + 1 players: one full part and a second with a single
  // player.
  for (int32_t twin = 100; twin <= 100 + PART; ++twin) {
    // Each twin copies a player who exists, with all rows, so the block list has something to show
    // for it.
    database.Run(
        "INSERT INTO player(id, created_at, updated_at) SELECT ?, created_at, updated_at FROM player WHERE id = 900000001", twin);
    database.Run("INSERT INTO player_row SELECT ?, name, id, json FROM player_row WHERE player = 900000001", twin);
    ASSERT_TRUE(session.Send<BlackListRegister>(twin)->IsSuccess());
  }
  Open();
  TurnTo(Friend::PAGE_FRIEND_BLOCK);
  // Removed behind the screen's back, this leaves exactly one full part. A reload that still asked
  // for the second would show nothing.
  database.Run("DELETE FROM blacklist WHERE blocked = 100");
  Press(*screen->GetMenuSprites()[4], "button_reload");
  EXPECT_EQ(CountRows(), 8u);
}

// Presents of twelve days go untaken. The day's own must still arrive, one from each of the three
// friends, and the old ones do not add up to more.
TEST_F(FriendsTest, OldPresentsDoNotHideNewOnes) {
  for (int32_t i = 1; i <= 3; ++i) ASSERT_TRUE(session.Send<FriendRequestSend>(900000000 + i)->IsSuccess());
  for (int32_t day = 0; day < 12; ++day) {
    session.Later(86400);
    ASSERT_TRUE(session.Send<FriendGet>(false, false)->IsSuccess());
  }
  const auto ready = session.Send<FriendReadyUp>();
  ASSERT_TRUE(ready->IsSuccess());
  EXPECT_EQ(ready->stamina, 3);
}

TEST_F(FriendsTest, PresentsComeEachDayAtWhateverHour) {
  constexpr int64_t HOUR = 3600;
  for (int32_t i = 1; i <= 3; ++i) ASSERT_TRUE(session.Send<FriendRequestSend>(900000000 + i)->IsSuccess());
  session.Later(HOUR);
  ASSERT_TRUE(session.Send<FriendGet>(false, false)->IsSuccess());
  // At eight and at ten o'clock, and at eight again.
  for (const auto& [later, stamina] : {std::pair(31 * HOUR, 3), std::pair(2 * HOUR, 0), std::pair(22 * HOUR, 3)}) {
    session.Later(later);
    EXPECT_EQ(session.Send<FriendReadyUp>()->stamina, stamina);
  }
}

TEST_F(FriendsTest, PresentsWithoutRoomWaitInTheBox) {
  for (int32_t i = 1; i <= 3; ++i) ASSERT_TRUE(session.Send<FriendRequestSend>(900000000 + i)->IsSuccess());
  session.Later(86400);
  ASSERT_TRUE(session.Send<FriendGet>(false, false)->IsSuccess());
  session.Later(86400);
  ServerSaveData& player = *Work().serverSaveData;
  // Leaves room for a single point, so of three presents one is taken and 3 - 1 = 2 have to wait.
  player.home->SetStamina(Define::HOME_STAMINA_MAX - 1);
  // The answer tells what was really added, not what was sent.
  EXPECT_EQ(session.Send<FriendReadyUp>()->stamina, 1);
  EXPECT_EQ(player.home->stamina(), Define::HOME_STAMINA_MAX);
  const auto box = session.Send<MailGet>(MailGet::Type::MailListGet);
  const auto mail = std::ranges::find(box->mailList, Define::ITEM_ID_STAMINA, [](const auto& each) { return each->itemID; });
  ASSERT_NE(mail, box->mailList.end());
  EXPECT_EQ((*mail)->numItems, 2);
  EXPECT_FALSE((*mail)->detail.empty());
}

// The invited friend accepts and finishes while nobody is asking, so the status has to pass over
// MissionChallenging in one request.
TEST_F(FriendsTest, AllAnswersCountForWhoeverWasAway) {
  constexpr int32_t INVITED = 900000003;
  Flags().friendInviteReleased = true;
  ASSERT_TRUE(session.Send<FriendRequestSend>(INVITED)->IsSuccess());
  session.Later(120);
  ASSERT_TRUE(session.Send<FriendGet>(false, false)->IsSuccess());
  ASSERT_TRUE(session.Send<FriendInvitationMessageSend>(FriendInvitationMessageSend::MessageType::Send, std::vector{INVITED})->IsSuccess());
  session.Later(2 * 86400);
  // The friends are refreshed twice before the invitations are asked for. This must not use up the
  // answers that wait there.
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(session.Send<FriendGet>(true, false)->IsSuccess());
  ASSERT_TRUE(session.Send<FriendInvitationMessageGet>()->IsSuccess());
  EXPECT_EQ((*session.player.invitedFriendDictionary.Find(INVITED))->status, +InvitedFriendEntity::Status::MissionCompleted);
}

TEST_F(FriendsTest, WhoeverIsInvitedComesAndEarnsTheInviterAReward) {
  using Status = InvitedFriendEntity::Status;
  using MessageType = FriendInvitationMessageSend::MessageType;
  constexpr int32_t INVITED = 900000003;
  Flags().friendInviteReleased = true;
  for (int32_t i = 1; i <= 3; ++i) ASSERT_TRUE(session.Send<FriendRequestSend>(900000000 + i)->IsSuccess());
  session.Later(120);
  ASSERT_TRUE(session.Send<FriendGet>(false, false)->IsSuccess());
  ASSERT_TRUE(session.Send<FriendInvitationMessageSend>(MessageType::Send, std::vector{INVITED})->IsSuccess());
  // Looks the entity up at each call, so it stays right if a request replaces the entity.
  const auto status = [&] { return Status((*session.player.invitedFriendDictionary.Find(INVITED))->status.value()); };
  EXPECT_EQ(status(), Status::InvitationReceived);
  const size_t mails = session.player.mailList.size();
  // Two minutes after the invitation the friend has begun, and two days after that is done. The
  // statuses are asked for one at a time here, unlike in the test above.
  for (const auto& [later, expected] :
       {std::pair(120, Status::MissionChallenging), std::pair(2 * 86400, Status::MissionCompleted)}) {
    session.Later(later);
    ASSERT_TRUE(session.Send<FriendInvitationMessageGet>()->IsSuccess());
    EXPECT_EQ(status(), expected);
  }
  // Loaded without saving first, so the reward's mail has to have been saved together with the
  // answer.
  session.Load();
  EXPECT_EQ(session.player.mailList.size(), mails + 1) << "saved with what it is for";
  EXPECT_TRUE(Work().badge == nullptr || Work().badge->IsFriendInvitationUpdated());

  // A friend has invited the player meanwhile.
  const auto& messages = session.player.friendInvitationMessageList;
  ASSERT_EQ(messages.size(), 1u);
  // Copied now, because accepting the invitation empties the list this is read from.
  const int32_t inviter = messages.front()->playerID;
  auto* menu = session.Add<FriendInvitationMenu>();
  ASSERT_TRUE(session.StepUntil([menu] { return menu->IsOpened(); }));
  Settle();
  EXPECT_EQ(menu->GetMenuSprites(Menu::GROUP_LIST).size(), 1u);
  // Opening this tab counts the received rewards as shown.
  Press(*menu->GetMenuSprites().front(), "button_tab_1");
  EXPECT_FALSE(session.player.friendInvitation->numShownReceivedRewards == 0);
  ASSERT_TRUE(session.Send<FriendInvitationMessageSend>(MessageType::Accept, std::vector{inviter})->IsSuccess());
  EXPECT_EQ(session.player.friendInvitation->supportPlayerID, inviter);
  EXPECT_TRUE(messages.empty());
}

TEST_F(FriendsTest, AFriendWhoWasFoundHereCanBeInvited) {
  // Invitations are held back until this flag is set, so it precedes the screen that offers them.
  Flags().friendInviteReleased = true;
  ASSERT_TRUE(session.Send<FriendRequestSend>(900000001)->IsSuccess());
  session.Later(120);
  Open();
  // The search page comes first, so that the friend's row is shown after players were looked for
  // on the same screen.
  TurnTo(Friend::PAGE_FRIRND_SEARCH);
  TurnTo(Friend::PAGE_FRIEND_LIST);
  PressRow("button_send_mission");
  Answer("button_ok");
  // Fetched after the press, since the row may have been built anew. The invitation gives way to
  // its status, while the button for a match stays.
  const MenuSprite& row = *screen->GetMenuSprites(Menu::GROUP_LIST).front();
  EXPECT_FALSE(row.IsShown("button_send_mission"));
  EXPECT_TRUE(row.IsShown("status"));
  EXPECT_TRUE(row.IsShown("button_vs"));
}

TEST_F(FriendsTest, WhoeverWasInvitedFindsTheCardHere) {
  Work().missionChecker = std::make_shared<MissionChecker>();
  Flags().friendInviteReleased = true;
  Open();
  MenuSprite& profile = *screen->GetMenuSprites()[3];
  EXPECT_FALSE(profile.IsShown("button_event_mission"));
  // Set by hand, as if an invitation had been accepted. The page has to be entered anew for the
  // profile to notice.
  session.player.friendInvitation->supportPlayerID = 900000001;
  TurnTo(Friend::PAGE_FRIEND_BLOCK);
  TurnTo(Friend::PAGE_FRIEND_LIST);
  ASSERT_TRUE(profile.IsShown("button_event_mission"));
  Press(profile, "button_event_mission");
  ASSERT_EQ(screen->GetNumChildMenus(), 1);
  EXPECT_FALSE(profile.IsShown()) << "nothing shines through the card";
}

TEST_F(FriendsTest, StrongMembersHoldBackWhereTheRuleSaysSo) {
  constexpr int32_t RULE = FriendBattle::RULE_ID_NORMAL;
  CharacterEntity& strong = *session.player.GetCharacterEntity(session.player.teamDictionary[0]->memberIDs[2]);
  // Raises each kind of experience, so that the member is surely above what the rule allows.
  for (int32_t type = 0; type < +StrengtheningEXPType::Num; ++type)
    strong.SetStrengtheningExps(static_cast<StrengtheningEXPType>(type), 50000);
  const int32_t power = CharacterEntity::CalcTotalPower(strong);
  EXPECT_FALSE(PowerSyncDialog::IsNeeded(RULE));
  FriendBattleRuleInfo& rule = *Data::GetFriendBattleRuleInfo(RULE);
  // The rule is shared master data, so its old values are kept and put back right after the one
  // question. No ASSERT stands between, which could leave the change behind.
  const auto category = std::exchange(rule.category, Define::FriendBattleRuleCategory::PowerAdjustment);
  const auto kind = std::exchange(rule.rule, Define::FriendBattleRule::PowerSync);
  EXPECT_TRUE(PowerSyncDialog::IsNeeded(RULE));
  rule.category = category;
  rule.rule = kind;

  const engine::Ref<PowerSyncDialog> dialog = session.Add<PowerSyncDialog>();
  ASSERT_TRUE(session.StepUntil([&] { return dialog->IsOpened(); }));
  // The members are held back while the dialog is open, not first when the match begins.
  EXPECT_LT(CharacterEntity::CalcTotalPower(strong), power);
  MenuSprite& sprite = *dialog->GetMenuSprites().front();
  EXPECT_TRUE(sprite.IsShown("button_character_0"));
  Press(sprite, "button_character_0");
  ASSERT_EQ(dialog->GetNumChildMenus(), 1);
  engine::World::Current().touches().PostBackKey();
  // Also ends if the back key has closed the whole dialog. Answer() would then find no button and
  // fail.
  ASSERT_TRUE(session.StepUntil([&] { return dialog == nullptr || dialog->GetNumChildMenus() == 0; }));
  Answer("button_yes");
  EXPECT_EQ(dialog, nullptr);
  // Closing the dialog gives the member back the full power, so the limit leaves no trace on the
  // player.
  EXPECT_EQ(CharacterEntity::CalcTotalPower(strong), power);
}

TEST_F(FriendsTest, ARefusalMayHaveATitleOfItsOwn) {
  // Builds the text from an error as a refused request would, without having to provoke each
  // refusal.
  const auto text = [this](const Network::ErrorInfo& info) { return session.network->GetErrorDialogText({.info = info}); };
  EXPECT_TRUE(text(FriendInvitationMessageSend::CustomErrorInfos().front()).starts_with("<title>It is over</title>"));
  EXPECT_TRUE(text(FriendStaminaPresent::CustomErrorInfos().front()).starts_with("<title>Notice</title>"));
  EXPECT_TRUE(text(VintPlayerKeyLink::CustomErrorInfos().back()).starts_with("<title>SORELL ID</title>"));
}

TEST_F(FriendsTest, CoinsMakeRoomForMoreFriends) {
  Open();
  session.player.SetItemInfoList(Data::GetItemInfoList());
  // Fetches the player's money from the backend, so the coins are counted from a known state
  // before one purchase.
  ASSERT_TRUE(session.Send<GameMoneyGet>()->IsSuccess());
  const int32_t level = session.player.friend_->limitLevel, coins = Reward::GetNumPossessions(360300031);
  Press(*screen->GetMenuSprites()[1], "button_limit_add");
  Answer("button_item_a");
  EXPECT_EQ(session.player.friend_->limitLevel, level + 1);
  // A set mark would mean a change still to be sent, but the backend has made this one itself.
  EXPECT_FALSE(session.player.friend_->update) << "the backend knows";
  EXPECT_EQ(Reward::GetNumPossessions(360300031), coins - 10);
  Answer("button_ok");
  // Not saved by the test, so the new level has to have been stored with the purchase.
  session.Load();
  EXPECT_EQ(session.player.friend_->limitLevel, level + 1);
}

TEST_F(FriendsTest, TimesSinceTheLastLoginAreWhole) {
  // Read once, so that the differences below stay exact at the limits.
  const int64_t now = Work().GetUnixTime();
  const struct {
    int64_t ago;
    const char* text;
  } cases[] = {{-5, "Here now"},  {179, "Here now"},   {180, "3 min ago"},     {3599, "59 min ago"},
               {3600, "1 h ago"}, {86399, "23 h ago"}, {6 * 86400, "6 d ago"}, {30 * 86400, "7+ days ago"}};
  // Parts of a unit are dropped: 3599 / 60 gives 59 minutes and 86399 / 3600 gives 23 hours. Under
  // 180 seconds somebody counts as present, and so does a login that lies slightly ahead of the
  // clock.
  for (const auto& [ago, text] : cases) EXPECT_EQ(Friend::GetLoginTimeText(now - ago), text) << ago;
  // This text has a narrower limit: it changes at 60 seconds instead of 180.
  EXPECT_EQ(Friend::GetLastLoginText(now - 59), "Just now");
  EXPECT_EQ(Friend::GetLastLoginText(now - 60), "1 min ago");
}

}  // namespace

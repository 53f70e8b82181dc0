/*
 * Carries out what the player does with another player from the friend screen: requests and
 * answers, blocking, challenges, invitations, gifts of stamina, and the purchase of a higher
 * friend limit. A press on a row stores the player in f_selectFriend, and the later steps and
 * server callbacks read him from there. For the actions in the table, Start either opens a
 * question or goes straight to Act; OnActed then mends the page lists and shows the notice.
 * Stamina leaves that path at Act and ends in SendPresents. Challenges and invitations first ask
 * the server whether the friendship still stands.
 */
#include "backend/requests/FriendInvitation.h"
#include "backend/requests/FriendRequests.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "player/FriendEntities.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "rules/Flags.h"
#include "screens/friends/Friend.h"
#include "screens/friends/FriendDetail.h"
#include "screens/friends/FriendDialogs.h"
#include "screens/friends/FriendInvitationMenu.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/online/FriendBattle.h"
#include "screens/online/FriendBattleHost.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"

#include <algorithm>

// What the player does with others: asks them to be friends, answers, blocks them, sends them stamina.

namespace Orvane {

using namespace Network::Connector;
using Kind = FriendDetail::ButtonDispKind;
using Network::ErrorType;
using Network::MakeRequest;
using SE = Define::SE;

// Start uses the number of the kind as the index, so the rows must stand in the order of the
// FriendButtonKind values. A press on a row is matched by button name instead; Block, Delete and
// SendAll have no name and are reached by their kind.
constexpr std::array<Friend::Action, 9> Friend::ACTIONS{{
    {FriendButtonKind::Request, "button_request", PAGE_FRIRND_SEARCH, "FRIEND_REQUEST_QUESTION", "FRIEND_REQUEST_FINISH", SE::EmotionHappyGlitter},
    {FriendButtonKind::Cancel, "button_cancel", PAGE_FRIEND_REQUEST, "FRIEND_CANCEL_QUESTION", "FRIEND_CANCEL_FINISH", SE::EmotionSad},
    {FriendButtonKind::Accept, "button_ok", PAGE_FRIEND_RECEIVE, {}, "FRIEND_OK_FINISH", SE::EmotionHappyGlitter},
    {FriendButtonKind::Reject, "button_no", PAGE_FRIEND_RECEIVE, "FRIEND_REJECT_QUESTION", "FRIEND_REJECT_FINISH", SE::EmotionSad},
    {FriendButtonKind::Release, "button_release", PAGE_FRIEND_BLOCK, "FRIEND_BLOCK_QUESTION", "FRIEND_BLOCK_RELEASE_FINISH", SE::EmotionHappy},
    {FriendButtonKind::Block, {}, -1, {}, "FRIEND_BLOCK_ADD_FINISH", SE::EmotionSad},
    {FriendButtonKind::Delete, {}, -1, {}, "FRIEND_RELEASE_FINISH", SE::EmotionSad},
    {FriendButtonKind::Send, "button_send", PAGE_FRIEND_LIST, {}, "FRIEND_SEND_ONE_FINISH", SE::BallIsKicked03},
    {FriendButtonKind::SendAll, {}, -1, "FRIEND_SEND_ALL_QUESTION", "FRIEND_SEND_ALL_FINISH", SE::BallIsKicked03},
}};

namespace {

std::string Text(std::string_view textID) { return Data::GetText(textID, false); }

// Depends on the limit level in the save data; a level without master data counts as 0 presents.
int32_t PresentsPerDay() {
  const FriendLimitInfo* limit = Data::GetFriendLimitInfo(Work().serverSaveData->friend_->limitLevel);
  return limit != nullptr ? limit->numPresents : 0;
}

// The predicate holds the ID itself, not the player it came from, so it stays valid while the
// matching entry is being erased in OnActed.
auto IsPlayer(int32_t playerID) {
  return [playerID](const Friend::Player& player) { return player->playerID == playerID; };
}

}  // namespace

// Presses are ignored while a child menu is open or text is being typed, and so are row numbers
// outside the list: with 5 players only 0 to 4 pass.
void Friend::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (GetNumChildMenus() > 0 || f_typing || itemIndex < 0 || itemIndex >= std::ssize(page().players)) return;
  // Stored before the button is looked at, because the detail screen, the challenge, the
  // invitation and the table actions all work on f_selectFriend.
  f_selectFriend = page().players[static_cast<size_t>(itemIndex)];
  if (buttonName == "button_detail") return OpenDetail();
  if (buttonName == "button_vs") return Challenge();
  if (buttonName == "button_send_mission") return Invite();
  const auto action = std::ranges::find(ACTIONS, buttonName, &Action::button);
  if (action == ACTIONS.end()) return;
  // A grey button says why it is grey, unless the friend has been away for too long.
  if (action->kind == FriendButtonKind::Send && !IsPresentTimeSpan(f_selectFriend->loginDate)) return;
  Start(action->kind);
}

// f_action has to be set first: the question text, Act and OnActed are all taken from it.
void Friend::Start(FriendButtonKind kind) {
  f_action = &ACTIONS[static_cast<size_t>(kind)];
  if (f_action->question.empty()) return Act();
  const std::string text = Text(f_action->question);
  // SendAll concerns no single player, so its question shows only the two present counts. The
  // other questions show a profile and need f_selectFriend.
  if (kind == FriendButtonKind::SendAll)
    f_question = AddTask(
        MakeTask<YesNoDialog>(engine::FormatText(text, FriendStaminaPresent::GetSendPresentLimitCount(), PresentsPerDay())));
  else
    f_question = AddTask(MakeTask<FriendYesNoDialog>(f_selectFriend, engine::FormatText(text, f_selectFriend->playerName)));
  CreateChildMenu(f_question.get(), CHILD_QUESTION);
}

// Simple kinds send one request with OnActed as the listener. Accept and Block need two and give
// acted only to the second, so the lists are not changed halfway through. Presents do not use
// acted; they report in SendPresents.
void Friend::Act() {
  const auto acted =
      CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) { OnActed(success, errorType); });
  // SendAll can come here with nobody selected. The 0 then goes nowhere, as that kind never reads
  // playerID.
  const int32_t playerID = f_selectFriend != nullptr ? f_selectFriend->playerID : 0;
  switch (f_action->kind) {
    case FriendButtonKind::Request: return ConnectServer(MakeRequest<FriendRequestSend>(playerID), acted);
    case FriendButtonKind::Cancel: return ConnectServer(MakeRequest<FriendRequestDelete>(playerID), acted);
    case FriendButtonKind::Reject: return ConnectServer(MakeRequest<FriendRequestRefuse>(playerID), acted);
    case FriendButtonKind::Release: return ConnectServer(MakeRequest<BlackListRemove>(playerID), acted);
    case FriendButtonKind::Delete: return ConnectServer(MakeRequest<FriendDelete>(playerID), acted);
    case FriendButtonKind::Accept:
      // Old requests end when the list is read.
      return Connect(MakeRequest<FriendReceivedRequestGet>(page().partNo, true), [this, playerID, acted](FriendReceivedRequestGet& now) {
        // The list just read decides. A request that still stands is accepted and OnActed follows;
        // for an expired one nothing more is sent, and the page takes over the new list.
        if (!now.isFriendExpired(playerID)) return ConnectServer(MakeRequest<FriendRequestAccept>(playerID), acted);
        SetPlayers(PAGE_FRIEND_RECEIVE, now.friendRequestList);
        ShowNotice(AddTask(MakeTask<OKDialog>(Text("NETWORK_ERROR_FRIEND_REQUEST_EXPIRED"))), SE::EmotionSad);
      });
    case FriendButtonKind::Block:
      // OnActed adds nobody to the block page, so its loaded mark is cleared here to have it read
      // anew.
      return Connect(MakeRequest<BlackListRegister>(playerID), [this, playerID, acted](BlackListRegister&) {
        // He is blocked from now on, whatever becomes of the rest.
        page(PAGE_FRIEND_BLOCK).loaded = false;
        // What else must end depends on where he was found: a request on the page of received
        // ones, otherwise a friendship. OpenDetail offers the block button only on that page and
        // on the friend list.
        if (f_pageNo == PAGE_FRIEND_RECEIVE) ConnectServer(MakeRequest<FriendRequestRefuse>(playerID), acted);
        else ConnectServer(MakeRequest<FriendDelete>(playerID), acted);
      });
    case FriendButtonKind::Send:
    case FriendButtonKind::SendAll: return SendPresents();
  }
}

// Brings the local pages in line with what the server has done, without reading them all again.
// The player is first taken out of every page and then added where he now belongs, so he cannot
// stand in two lists.
void Friend::OnActed(bool success, ErrorType errorType) {
  // An Update error means reading the open page again, the friend list by its own request. Other
  // errors leave the lists as they are.
  if (!success && errorType == ErrorType::Update)
    f_pageNo == PAGE_FRIEND_LIST ? ConnectFriendReadyUp(true) : ConnectPage(f_pageNo);
  if (!success) return;
  for (Page& from : f_pages) {
    // num counts the whole list, while players holds only the part that was read. With num 21 and
    // one player on part 2, erasing him leaves num 20 and an empty part, so the page goes back to
    // part 1 and is marked unread. With num 1 it falls to 0, and there is nothing left to read.
    from.num -= static_cast<int32_t>(std::erase_if(from.players, IsPlayer(f_selectFriend->playerID)));
    if (!from.players.empty() || from.num < 1) continue;
    // All of this part are gone, and others still wait.
    from.partNo = 1;
    from.loaded = false;
  }
  const auto moveTo = [this](int32_t pageNo) {
    // A page that has not been read yet will have the player.
    if (!page(pageNo).loaded) return;
    page(pageNo).players.push_back(f_selectFriend);
    ++page(pageNo).num;
  };
  // Only sending and accepting a request give the player a new place. After the other kinds he
  // stays out of these lists.
  if (f_action->kind == FriendButtonKind::Request) moveTo(PAGE_FRIEND_REQUEST);
  if (f_action->kind == FriendButtonKind::Accept) moveTo(PAGE_FRIEND_LIST);
  f_alreadyFriend = true;
  UpdateList(true);
  // Covers the open page having just lost the last player of its part while num says that others
  // remain.
  if (!page().loaded && page().num > 0) ConnectPage(f_pageNo);
  ShowNotice(
      AddTask(MakeTask<FriendOkDialog>(f_selectFriend, engine::FormatText(Text(f_action->finish), f_selectFriend->playerName))),
      f_action->sound);
}

void Friend::ShowNotice(Dialog* dialog, SE sound) {
  dialog->SetOpenSound(sound);
  CreateChildMenu(dialog, CHILD_NOTICE);
}

// All about one of them

void Friend::OpenDetail() {
  // The friend list allows ending the friendship and blocking, received requests only blocking,
  // the other pages neither.
  const Kind kind = f_pageNo == PAGE_FRIEND_LIST      ? Kind::FriendDetail
                    : f_pageNo == PAGE_FRIEND_RECEIVE ? Kind::BlockShow
                                                      : Kind::PlayerDetail;
  const std::vector<int32_t> playerIDs{f_selectFriend->playerID};
  // The screen is built from data fetched now, not from the row. If the answer names no player,
  // nothing opens.
  Connect(MakeRequest<PlayerDataGet>(PlayerDataGet::Type::Friend, Define::PRIMARY_KEY_LATEST, playerIDs),
          [this, kind](PlayerDataGet& got) {
            if (!got.playerList.empty())
              f_friendDetail = CreateChildMenu(AddTask(MakeTask<FriendDetail>(got.playerList.front(), kind)), CHILD_DETAIL);
          });
}

// The detail screen only asks; the request goes out from here once it has closed. Neither kind has
// a question in ACTIONS, so the player is not asked twice. EXIT_CODE_NONE__ starts nothing.
void Friend::OnDetailExited() {
  if (f_friendDetail->GetExitCode() == FriendDetail::EXIT_CODE_RELEASE) Start(FriendButtonKind::Delete);
  if (f_friendDetail->GetExitCode() == FriendDetail::EXIT_CODE_BLOCK__) Start(FriendButtonKind::Block);
}

/// The list may be old, and the other one have ended the friendship since.
void Friend::ConnectIfFriend(const std::function<void()>& then) {
  // The function is copied into the callback, because the caller has long returned when the answer
  // arrives. If the friendship is over it is not called; the player is told and the friend list is
  // read again.
  Connect(MakeRequest<FriendGet>(true, false), [this, then](FriendGet& now) {
    if (now.IsFriend(f_selectFriend->playerID)) return then();
    ShowNotice(AddTask(MakeTask<OKDialog>(engine::FormatText(Text("FRIEND_RELEASE_FINISH"), f_selectFriend->playerName))), SE::EmotionSad);
    ConnectFriendReadyUp(true);
  });
}

// Matches

void Friend::Challenge() {
  // Checked before the first request, since it needs nothing from the server.
  if (!FriendBattle::IsTeamComplete())
    return ShowNotice(AddTask(MakeTask<OKDialog>(Text("FRIEND_ERROR_SHORTAGE_TEAM"))), SE::Error);
  ConnectIfFriend([this] {
    const std::vector<int32_t> playerIDs{f_selectFriend->playerID};
    Connect(MakeRequest<PlayerDataGet>(PlayerDataGet::Type::Friend, Define::PRIMARY_KEY_LATEST, playerIDs), [this](PlayerDataGet& got) {
      if (got.playerList.empty()) return;
      // The fresh data replaces that of the row, so the login check below and the battle host
      // later see the friend as he is now.
      f_selectFriend = got.playerList.front();
      if (!IsLoginTime(f_selectFriend->loginDate)) {
        ShowNotice(AddTask(MakeTask<OKDialog>(Text("FRIEND_VS_LOGIN_TIMEOUT"))), SE::Error);
        return ConnectFriendReadyUp(true);
      }
      f_question = CreateChildMenu(AddTask(MakeTask<FriendBattleSyncRuleDialog>()), CHILD_BATTLE_RULE);
    });
  });
}

void Friend::OnRuleChosen() {
  const Dialog::Button rule = f_question->GetSelectedButton();
  // Any other way out of the dialog chooses no rule, and the challenge ends here.
  if (rule != FriendBattleSyncRuleDialog::NORMAL && rule != FriendBattleSyncRuleDialog::LEVEL_SYNC) return;
  // Kept in a field of its own, because f_question may be overwritten by the next dialog before
  // OpenBattle needs the rule.
  f_battleRuleID = rule == FriendBattleSyncRuleDialog::NORMAL ? FriendBattle::RULE_ID_NORMAL : FriendBattle::RULE_ID_LEVEL_SYNC;
  if (PowerSyncDialog::IsNeeded(f_battleRuleID))
    f_question = CreateChildMenu(AddTask(MakeTask<PowerSyncDialog>()), CHILD_POWER_SYNC);
  else OpenBattle();
}

void Friend::OpenBattle() {
  OpenScreen(MakeTask<FriendBattleHost>(f_selectFriend, f_battleRuleID == FriendBattle::RULE_ID_LEVEL_SYNC), CHILD_BATTLE_HOST);
}

// The campaign

/// Whoever was invited has a card to fill.
void Friend::ShowEventCards() {
  constexpr std::string_view BUTTON = "button_event_mission";
  // A supportPlayerID of -1 stands for no inviter; the button then stays hidden even while the
  // event is open.
  const bool invited = Work().serverSaveData->friendInvitation->supportPlayerID != -1;
  sprite(SPRITE_PROFILE).SetShown(invited && Flags().friendInviteReleased && WorkArea::IsEventOpening(Define::FRIEND_INVITATION_EVENT_ID_RECEIVE_REWARDS), BUTTON);
  Badge::SetMark(sprite(SPRITE_PROFILE), BUTTON, MissionChecker::GetClearedEventCardNum());
}

void Friend::ShowInvitation(MenuSprite& row, const Network::Player& player) const {
  const ServerSaveData& own = *Work().serverSaveData;
  const auto* invited = own.invitedFriendDictionary.Find(player.playerID);
  // Either the player has invited this friend, or this friend is the player's own supporter. Both
  // replace the invitation button with the status text; if both hold, the text for an invited
  // friend wins.
  const bool asked = invited != nullptr && (*invited)->status != +InvitedFriendEntity::Status::None,
             supporter = own.friendInvitation->supportPlayerID == player.playerID;
  const bool open = f_pageNo == PAGE_FRIEND_LIST && FriendInvitationMenu::IsOpen();
  row.SetShown(open && !asked && !supporter, "button_send_mission");
  row.SetShown(open && (asked || supporter), "status");
  // Both parts are hidden by now, so the row needs no text and its other buttons are left alone.
  if (!open) return;
  row.SetText(Text(asked ? "FRIEND_INVITED" : "FRIEND_SUPPORTER"), "text_status");
  // The other buttons make room.
  constexpr float HEIGHT = 60, RAISED = 30;
  for (const std::string_view button : {"button_vs", "button_send"}) {
    row.SetSize({row.GetSize(button).x, HEIGHT}, button);
    row.SetPositionOffset({0, RAISED, 0}, button);
  }
}

void Friend::Invite() {
  using MessageType = FriendInvitationMessageSend::MessageType;
  ConnectIfFriend([this] {
    ConnectServer(MakeRequest<FriendInvitationMessageSend>(MessageType::Send, std::vector{f_selectFriend->playerID}),
                  CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType, int32_t) {
                    // The list is updated after a failure too; only the notice depends on success.
                    UpdateList(true);
                    if (!success) return;
                    ShowNotice(AddTask(MakeTask<FriendOkDialog>(f_selectFriend, engine::FormatText(Text("FRIEND_SEND_CARD_MISSION_FINISH_DIALOG"), f_selectFriend->playerName))), SE::BallIsKicked03);
                  }));
  });
}

// Stamina

void Friend::SendPresents() {
  // FriendReadyUp may show other friends than an earlier FriendGet did, so the cached answers are
  // dropped first.
  FriendGet::ClearCache();
  Connect(MakeRequest<FriendReadyUp>(), [this](FriendReadyUp& now) {
    // Added up, so that stamina from an earlier answer is not lost.
    f_gotStamina += now.stamina;
    const auto isFriend = [&now](const Player& player) {
      return std::ranges::any_of(now.friendList, IsPlayer(player->playerID));
    };
    if (f_action->kind == FriendButtonKind::Send) {
      if (isFriend(f_selectFriend)) return SendPresents(MakeRequest<FriendStaminaPresent>(f_selectFriend->playerID), false);
      SetPlayers(PAGE_FRIEND_LIST, now.friendList);
      return ShowNotice(AddTask(MakeTask<OKDialog>(Text("NETWORK_ERROR_PRESENT_DENIED_SINGLE"))), SE::EmotionSad);
    }
    // Has to be worked out before SetPlayers replaces the old list. If the page showed 1, 2 and 3
    // and the server now names 1 and 3, then 2 is missing and denied is true. An empty page gives
    // false.
    const bool denied = !std::ranges::all_of(page(PAGE_FRIEND_LIST).players, isFriend);
    SetPlayers(PAGE_FRIEND_LIST, now.friendList);
    Players receivers;
    std::ranges::copy_if(now.friendList, std::back_inserter(receivers),
                         [](const Player& player) { return CanStaminaPresent(*player); });
    SendPresents(MakeRequest<FriendStaminaPresent>(receivers), denied);
  });
}

// Last step for one present and for many. denied changes only the text and the sound: the friends
// who remain have been sent theirs all the same.
void Friend::SendPresents(const engine::Own<FriendStaminaPresent>& present, bool denied) {
  Connect(present, [this, denied](FriendStaminaPresent& sent) {
    UpdateList(true);
    const std::string text = Text(denied ? "NETWORK_ERROR_PRESENT_DENIED_MULTI" : f_action->finish);
    const int32_t left = FriendStaminaPresent::GetSendPresentLimitCount();
    if (f_action->kind == FriendButtonKind::Send)
      ShowNotice(AddTask(MakeTask<FriendOkDialog>(f_selectFriend,
                                                  engine::FormatText(text, f_selectFriend->playerName, left, PresentsPerDay()))),
                 f_action->sound);
    else
      ShowNotice(AddTask(MakeTask<OKDialog>(engine::FormatText(text, sent.numSents, left, PresentsPerDay()))),
                 denied ? SE::EmotionSad : f_action->sound);
  });
}

// Room for more friends

void Friend::OfferFriendLimit() {
  Connect(MakeRequest<ShopItemGet>(Define::SHOP_ID_OTHER), [this](ShopItemGet& shop) {
    const auto raise = shop.response.FirstOf(Define::ShopItemCategory::FriendLimitRelease);
    if (raise == nullptr) return;
    // BuyFriendLimit needs the item after the coin question, when this answer is gone.
    f_friendLimitItem = raise;
    const FriendEntity& friends = *Work().serverSaveData->friend_;
    const FriendLimitInfo *now = Data::GetFriendLimitInfo(friends.limitLevel),
                          *next = Data::GetFriendLimitInfo(friends.limitLevel + 1);
    // At the highest level there is no entry for the next one. At level 3, for example, the
    // question below compares the room of levels 3 and 4.
    if (now == nullptr || next == nullptr || !friends.CanFriendMaxLimitReleaseByPurchase(raise->numTotalPurchases))
      return ShowNotice(AddTask(MakeTask<OKDialog>(Text("FRIEND_LIMIT_RELEASE_MAX"))), SE::Error);
    const std::string text = engine::FormatText(Text("FRIEND_COIN_SELECT_DIALOG_TEXT"),
                                                raise->PriceIn(Define::MoneyType::FreeGameMoney), now->num, next->num);
    f_coinQuestion = CreateChildMenu(AddTask(MakeTask<CoinSelectDialog>(text, *raise)), CHILD_COINS);
  });
}

void Friend::BuyFriendLimit(Define::MoneyType moneyType) {
  ConnectServer(MakeRequest<FriendLimitRelease>(f_friendLimitItem, moneyType),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) {
                  // On an Update error the offer is read and shown again, so the player decides
                  // anew instead of the purchase being repeated unasked.
                  if (errorType == ErrorType::Update) return OfferFriendLimit();
                  if (Network::IsForShop(errorType) && Work().header) return Work().header->CallRealMoneyShop(true);
                  if (!success) return;
                  UpdateList(true);
                  ShowNotice(AddTask(MakeTask<FriendNumUpDialog>(-1)), SE::Information);
                }));
}

}  // namespace Orvane

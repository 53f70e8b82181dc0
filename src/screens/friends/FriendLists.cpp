/*
 * Fills the pages of the friends screen with players from the backend and runs the search for new
 * ones. Answers end in SetPlayers, which sorts and stores the list for its page and redraws only
 * if that page is open; UpdateList then rebuilds the rows, OnScrolling fills them, and
 * UpdateCounts refreshes the texts and buttons around them. Search results first pass ShowFound,
 * which drops players who can't be asked. It judges that by what the friend and sent-request pages
 * hold at that moment, so a page that has not arrived rules nobody out.
 */
#include "backend/requests/FriendRequests.h"
#include "engine/Numbers.h"
#include "engine/Random.h"
#include "engine/Text.h"
#include "framework/Input.h"
#include "framework/SwKeyboard.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "player/FriendEntities.h"
#include "player/ServerSaveData.h"
#include "screens/friends/Friend.h"
#include "screens/friends/FriendInvitationMenu.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/missions/EventCardMissionMenu.h"
#include "script/tutorial/Teach.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

#include <algorithm>

// Who is on the pages, and the search for others.

namespace Orvane {

using namespace Network::Connector;
using Network::MakeRequest;

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_fc_friend";
constexpr std::string_view SHORT_LIST = "scroll_view", LONG_LIST = "scroll_view_long";
constexpr int32_t SCROLL_ITEM_MAX = 8;
/// What an empty page says.
constexpr std::array<std::string_view, Friend::PAGE_FRIEND_NUM> FriendNothing{
    "FRIEND_NOTHING_LIST", "FRIEND_NOTHING_SEARCH", "FRIEND_NOTHING_RECEIVE", "FRIEND_NOTHING_REQUEST", "FRIEND_NOTHING_BLOCK"};
/// One for each kind of search.
constexpr std::array<std::string_view, 4> SearchButtonNames{"button_recommend", "button_id", "button_name", "button_login"};
/// What stands beside the list, and on which pages.
constexpr struct {
  std::string_view part;
  int32_t pageNo;
} PAGE_PARTS[] = {
    {"button_send_all", Friend::PAGE_FRIEND_LIST},
    {"button_invit", Friend::PAGE_FRIRND_SEARCH},
    {"guide_message_request_get", Friend::PAGE_FRIEND_RECEIVE},
    {"guide_message_request_send", Friend::PAGE_FRIEND_REQUEST},
    {"guide_message_block", Friend::PAGE_FRIEND_BLOCK},
};
constexpr int32_t SEARCH_LENGTH = 10;
constexpr int32_t RECOMMEND_NUM = 3;
constexpr int64_t MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
// PRESENT_LIMIT and RECOMMEND_LIMIT are both 259200 seconds but are tested differently: at exactly
// that age a player can still be recommended, yet can't be sent a present.
constexpr int64_t LOGIN_TIME = 3 * MINUTE, RECOMMEND_LIMIT = 3 * DAY, PRESENT_LIMIT = 72 * HOUR;

// A time ahead of the work clock counts as 0 seconds ago, so such a player appears online instead
// of having a negative age.
int64_t SecondsSince(int64_t time) { return std::max<int64_t>(Work().GetUnixTime() - time, 0); }

/// Players of one group were here about equally long ago.
int64_t LoginGroupOf(const Friend::Player& player) {
  // Rounds the age down to whole minutes, hours or days: 150 seconds gives 0, 400 gives 360, 9000
  // gives 7200, and ten days give the same 604800 as seven. The results never fall as the age
  // grows, so they serve as a sort key.
  const int64_t ago = SecondsSince(player->loginDate);
  if (ago < LOGIN_TIME) return 0;
  return ago < HOUR ? ago / MINUTE * MINUTE : ago < DAY ? ago / HOUR * HOUR : std::min(ago / DAY, int64_t{7}) * DAY;
}

/// Whoever was here last comes first, and nobody is always above another.
void ShuffleWithinGroups(Friend::Players& players) {
  // Swaps each place with a random one from there to the end, which mixes the whole list. The sort
  // afterwards has to be stable: it restores the groups and keeps the mixed order inside each.
  for (size_t i = 0; i < players.size(); ++i)
    std::swap(players[i], players[static_cast<size_t>(
                              engine::Random::Get().Integer(static_cast<int32_t>(i), static_cast<int32_t>(players.size()) - 1))]);
  std::ranges::stable_sort(players, {}, LoginGroupOf);
}

/// Whoever was asked may have answered since, and is on another list.
void ForgetLists() {
  FriendGet::ClearCache();
  FriendSentRequestGet::ClearCache();
}

/// Some keyboards write wide digits.
std::optional<int32_t> ReadPlayerID(std::string text) {
  // A wide digit takes several bytes, so whole strings are replaced, not single characters. A mix
  // such as １２3 becomes 123. Callers must be ready for text that gives no number.
  constexpr std::string_view WIDE_DIGITS[] = {"０", "１", "２", "３", "４", "５", "６", "７", "８", "９"};
  for (size_t digit = 0; digit < std::size(WIDE_DIGITS); ++digit)
    text = engine::Replace(text, WIDE_DIGITS[digit], engine::ToText(digit));
  return engine::ParseNumber<int32_t>(text);
}

}  // namespace

// When somebody was here

bool Friend::IsLoginTime(int64_t loginTime) { return SecondsSince(loginTime) < LOGIN_TIME; }

std::string Friend::GetLoginTimeText(int64_t loginTime) {
  return IsLoginTime(loginTime) ? Data::GetText("FRIEND_ONLINE", false) : GetLastLoginText(loginTime);
}

// Units are cut, not rounded: 59 seconds gives the now text, 150 seconds gives 2 minutes, 200000
// seconds gives 2 days. From seven days on the number stays 7, with a unit text of its own.
std::string Friend::GetLastLoginText(int64_t time) {
  const int64_t ago = SecondsSince(time);
  const auto text = [](int64_t number, std::string_view unit) { return engine::ToText(number) + Data::GetText(unit, false); };
  if (ago < MINUTE) return Data::GetText("FRIEND_NOW", false);
  if (ago < HOUR) return text(ago / MINUTE, "FRIEND_MINITES_AGO");
  if (ago < DAY) return text(ago / HOUR, "FRIEND_HOUR_AGO");
  return ago < 7 * DAY ? text(ago / DAY, "FRIEND_DAY_AGO") : text(7, "FRIEND_DAY_OVER_AGO");
}

bool Friend::IsPresentTimeSpan(int64_t loginTime) { return SecondsSince(loginTime) < PRESENT_LIMIT; }

bool Friend::CanStaminaPresent(const Network::Player& player) {
  // A player without an entry passes this test, while an entry can refuse. After that a present
  // must still be left to send, and the player must have logged in less than 72 hours ago.
  const auto* present = Work().serverSaveData->friendPresentDictionary.Find(player.playerID);
  if (present != nullptr && !(*present)->CanSend()) return false;
  return FriendStaminaPresent::GetSendPresentLimitCount() > 0 && IsPresentTimeSpan(player.loginDate);
}

// From the backend

void Friend::ConnectFriendReadyUp(bool forced) {
  // Cleared before the requests go out, so that the sent-request page fetched below is not
  // answered from its cache.
  if (forced) ForgetLists();
  ConnectList(PAGE_FRIEND_LIST, MakeRequest<FriendReadyUp>(), [this](FriendReadyUp& now) {
    // Added, not assigned: ShowNews may have left an earlier amount waiting because another menu
    // was open.
    f_gotStamina += now.stamina;
    SetPlayers(PAGE_FRIEND_LIST, now.friendList);
    // Some who were asked may have become friends.
    ConnectPage(PAGE_FRIEND_REQUEST);
    TUTORIAL::TEACH(*this, TUTORIAL::TYPE::FRIEND, [this] { ShowNews(); });
  });
}

// Shows at most one thing per call. With a child menu open nothing is used up, and the invitation
// notice goes before the stamina, which stays in f_gotStamina for a later call. The exchanges
// clear what is being shown, so it does not appear twice.
void Friend::ShowNews() {
  if (GetNumChildMenus() > 0) return;
  if (std::exchange(f_inviting, false))
    return ShowNotice(AddTask(MakeTask<OKDialog>(Data::GetText("FRIEND_SEND_CARD_MISSION_DIALOG", true))),
                      Define::SE::Information);
  if (f_gotStamina == 0) return;
  const std::vector<ItemGetDialog::GotItemInfo> stamina{{Define::ITEM_ID_STAMINA, std::exchange(f_gotStamina, 0)}};
  CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(stamina, Data::GetText("FRIEND_GET_PRESENT", false),
                                                  Data::GetText("FRIEND_GET_PRESENT_TITLE", false))),
                  CHILD_GOT_PRESENT);
}

void Friend::ConnectPage(int32_t pageNo) {
  // The number covers the whole list, the players only one part of it. If part 3 comes back empty
  // while num is 12, part 1 is fetched instead. An empty part 1 ends the matter, so this can't go
  // round in circles.
  const auto take = [this, pageNo](int32_t num, const Players& players) {
    page(pageNo).num = num;
    SetPlayers(pageNo, players);
    if (!players.empty() || num < 1 || page(pageNo).partNo == 1) return;
    // All of this part are gone, and others still wait.
    page(pageNo).partNo = 1;
    ConnectPage(pageNo);
  };
  const auto takeRequests = [take](FriendRequestPage& got) { take(got.num, got.friendRequestList); };
  const int32_t partNo = page(pageNo).partNo;
  switch (pageNo) {
    case PAGE_FRIEND_RECEIVE: return ConnectList(pageNo, MakeRequest<FriendReceivedRequestGet>(partNo, true), takeRequests);
    case PAGE_FRIEND_REQUEST:
      return ConnectList(pageNo, MakeRequest<FriendSentRequestGet>(partNo), [this, takeRequests](FriendRequestPage& got) {
        // Must be worked out before takeRequests overwrites the stored num. With 5 stored and 4
        // received, somebody has answered and the friends are fetched again.
        const bool answered = f_pageNo == PAGE_FRIEND_REQUEST && got.num < page(PAGE_FRIEND_REQUEST).num;
        takeRequests(got);
        if (answered) CountFriends();
      });
    case PAGE_FRIEND_BLOCK:
      return ConnectList(pageNo, MakeRequest<BlackListGet>(partNo, BlackListGet::Type::Default),
                         [take](BlackListGet& got) { take(got.num, got.playerList); });
    default: return;
  }
}

/// Somebody who was asked has answered, and may be a friend now.
void Friend::CountFriends() {
  const auto request = MakeRequest<FriendGet>(true, true, FriendGet::Type::PartialFriend);
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, Network::ErrorType, int32_t) {
    if (!success) return;
    SetPlayers(PAGE_FRIEND_LIST, request->friendList);
    // SetPlayers redraws only the open page, so the friend count beside another page needs this
    // call.
    UpdateCounts();
  }));
}

void Friend::Reload() {
  if (f_pageNo == PAGE_FRIEND_LIST) return ConnectFriendReadyUp(true);
  if (f_pageNo == PAGE_FRIRND_SEARCH) return f_searchKind == FriendSearchKind::Reset ? void() : Search(f_searchKind);
  // Moves on while players lie beyond this part, otherwise asks for the same part again. If
  // PAGE_ITEM_NUM were 10 and num 25, parts 1 and 2 would move on and part 3 would be repeated.
  if (page().partNo * FriendRequestPage::PAGE_ITEM_NUM < page().num) ++page().partNo;
  if (f_pageNo == PAGE_FRIEND_REQUEST) ForgetLists();
  ConnectPage(f_pageNo);
}

// The list

void Friend::SetPlayers(int32_t pageNo, Players players) {
  // The latest login comes first. Search results are mixed afterwards, so there the exact time no
  // longer decides inside a group.
  std::ranges::stable_sort(players, std::greater(), [](const Player& player) { return player->loginDate; });
  if (pageNo == PAGE_FRIRND_SEARCH) ShuffleWithinGroups(players);
  // Friends come all at once.
  if (pageNo == PAGE_FRIEND_LIST) page(pageNo).num = static_cast<int32_t>(players.size());
  page(pageNo).players = std::move(players);
  page(pageNo).loaded = true;
  if (pageNo == f_pageNo) UpdateList(false);
}

void Friend::UpdateList(bool keepPlace) {
  MenuSprite& base = sprite(SPRITE_FRIEND_BASE);
  const bool top = f_pageNo == PAGE_FRIEND_LIST || f_pageNo == PAGE_FRIRND_SEARCH;
  const std::string_view list = top ? SHORT_LIST : LONG_LIST;
  // Read before the old rows are removed and put back once the new ones exist, since the
  // rebuilding would lose it.
  const float place = keepPlace ? base.GetScrollValue(list) : 0;
  for (const std::string_view view : {SHORT_LIST, LONG_LIST}) {
    base.RemoveScrollItems(view);
    base.SetShown(view == list, view);
  }
  for (const engine::Ref<MenuSprite>& row :
       SetList(base, ROW, SCROLL_ITEM_MAX, static_cast<int32_t>(page().players.size()), list)) {
    row->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
    row->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, "button_detail");
  }
  if (keepPlace) base.SetScrollValue(place, list);
  UpdateCounts();
}

void Friend::UpdateCounts() {
  MenuSprite& base = sprite(SPRITE_FRIEND_BASE);
  for (const auto& [part, pageNo] : PAGE_PARTS) base.SetShown(pageNo == f_pageNo, part);
  base.SetShown(f_pageNo != PAGE_FRIEND_BLOCK, "button_limit_add");
  const Page& friends = page(PAGE_FRIEND_LIST);
  const FriendLimitInfo* limit = Data::GetFriendLimitInfo(Work().serverSaveData->friend_->limitLevel);
  base.SetText(
      (friends.loaded ? engine::ToText(friends.players.size()) : "-") + " / " + engine::ToText(limit != nullptr ? limit->num : 0),
      "text_count");
  // none_of is true for an empty list, so the button is also off before the friends have arrived.
  base.InvalidateButton(std::ranges::none_of(friends.players, [](const Player& player) { return CanStaminaPresent(*player); }),
                        "button_send_all");
  base.SetText(engine::FormatText(Data::GetText("FRIEND_BLOCK_NOW_NUM", false), page(PAGE_FRIEND_BLOCK).num), "text_message_1");
  base.SetText(Data::GetText("FRIEND_BLOCK_LIMIT_NUM", false), "text_message_2");

  // Other pages wait for an answer before they claim to be empty. The search page speaks at once,
  // since it has a text for when nobody has searched.
  const bool search = f_pageNo == PAGE_FRIRND_SEARCH, empty = page().players.empty() && (search || page().loaded);
  std::string_view nothing = FriendNothing[static_cast<size_t>(f_pageNo)];
  if (search && f_searchKind == FriendSearchKind::Reset) nothing = "FRIEND_NOTHING_RESET";
  else if (search && f_alreadyFriend) nothing = "FRIEND_NOTHING_ALREADY";
  base.SetShown(empty, "text_empty");
  if (empty) base.SetText(Data::GetText(nothing, false), "text_empty");
  SetFooterReceiveNotice();
}

void Friend::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(page().players)) return;
  const Network::Player& player = *page().players[static_cast<size_t>(index)];
  ShowPlayer(*row, player, this);
  // Only the first three results of a Login search qualify, and SetPlayers has put the groups of
  // recent logins first. Each also needs a login no more than three days old.
  const bool recommended = f_pageNo == PAGE_FRIRND_SEARCH && f_searchKind == FriendSearchKind::Login && index < RECOMMEND_NUM;
  row->SetShown(recommended && SecondsSince(player.loginDate) <= RECOMMEND_LIMIT, "recommended");
  for (const Action& action : ACTIONS)
    if (!action.button.empty()) row->SetShown(action.pageNo == f_pageNo, action.button);
  row->SetShown(f_pageNo == PAGE_FRIEND_LIST, "button_vs");
  ShowInvitation(*row, player);
  if (f_pageNo != PAGE_FRIEND_LIST) return;
  row->InvalidateButton(!IsLoginTime(player.loginDate), "button_vs");
  row->InvalidateButton(!CanStaminaPresent(player), "button_send");
}

// Search

void Friend::UpdateSearch() {
  MenuSprite& panel = sprite(SPRITE_SEARCH_BASE);
  panel.SetText(f_searchString, "text_user_input");
  panel.SetShown(f_searchString.empty(), "text_guide");
  // The index doubles as the kind, so the button names must keep the order of the enum. An empty
  // text leaves Login open and invalidates the rest; with text typed it is the other way round.
  for (size_t i = 0; i < SearchButtonNames.size(); ++i) {
    const auto kind = static_cast<FriendSearchKind>(i);
    // Only the first one needs no text.
    panel.InvalidateButton((kind == FriendSearchKind::Login) != f_searchString.empty(), SearchButtonNames[i]);
    panel.SetShown(kind == f_searchKind && kind != FriendSearchKind::Reset, {"anim_cursor", SearchButtonNames[i]});
  }
}

void Friend::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (GetNumChildMenus() > 0 || f_typing) return;
  if (buttonName == "button_reload") return Reload();
  if (buttonName == "button_send_all" && !sprite(SPRITE_FRIEND_BASE).IsButtonInvalidated(buttonName))
    return Start(FriendButtonKind::SendAll);
  if (buttonName == "button_limit_add") return OfferFriendLimit();
  if (buttonName == "button_event_mission") return OpenScreen(MakeTask<EventCardMissionMenu>(false), CHILD_EVENT_CARDS);
  if (buttonName == "button_invit") {
    FriendInvitationMenu::Share("FRIEND_INVITE_MESSAGE");
    return ShowNotice(AddTask(MakeTask<OKDialog>(Data::GetText("FRIEND_INVITE_SHARED", true))), Define::SE::Information);
  }
  if (buttonName == "button_input") {
    // Set before the keyboard opens, so that button events are ignored while the player types.
    f_typing = true;
    DisableAllButton();
    return input()->swKeyboard->Open(f_searchString, SEARCH_LENGTH);
  }
  const auto kind = std::ranges::find(SearchButtonNames, buttonName);
  if (kind != SearchButtonNames.end() && !sprite(SPRITE_SEARCH_BASE).IsButtonInvalidated(buttonName))
    Search(static_cast<FriendSearchKind>(kind - SearchButtonNames.begin()));
}

void Friend::Search(FriendSearchKind kind) {
  f_searchKind = kind;
  // Cleared before UpdateSearch, which draws the text and decides from it which buttons are open.
  if (kind == FriendSearchKind::Reset) f_searchString.clear();
  UpdateSearch();
  const auto find = [this](const engine::Own<FriendSearch>& search) {
    ConnectServer(search, CallbackMethodConnectEnded::Weak(this, [this, search](bool success, Network::ErrorType, int32_t) {
      if (success) return ShowFound(search->playerList);
      // Nobody has looked: the list does not say that there is nobody.
      f_searchKind = FriendSearchKind::Reset;
      UpdateSearch();
      ShowFound({});
    }));
  };
  switch (kind) {
    case FriendSearchKind::Login: return find(MakeRequest<FriendSearchRecommendation>());
    case FriendSearchKind::ID: return find(MakeRequest<FriendSearchID>(ReadPlayerID(f_searchString).value_or(0)));
    case FriendSearchKind::Name: return find(MakeRequest<FriendSearchName>(f_searchString));
    default: return ShowFound({});
  }
}

void Friend::ShowFound(const Players& found) {
  Players players;
  std::ranges::copy_if(found, std::back_inserter(players), [this](const Player& player) { return IsAddList(player->playerID); });
  const std::optional<int32_t> playerID = f_searchKind == FriendSearchKind::ID ? ReadPlayerID(f_searchString) : std::nullopt;
  // Tells two kinds of nothing apart. Either players were found and all were dropped, or an ID
  // search named the player, a friend or somebody already asked. It must be set before SetPlayers,
  // because UpdateCounts picks the empty text by it.
  f_alreadyFriend = players.empty() && (!found.empty() || (playerID && !IsAddList(*playerID)));
  SetPlayers(PAGE_FRIRND_SEARCH, std::move(players));
}

bool Friend::IsAddList(int32_t playerID) {
  const auto isOn = [&](int32_t pageNo) {
    return std::ranges::any_of(page(pageNo).players, [playerID](const Player& player) { return player->playerID == playerID; });
  };
  return playerID != Work().serverSaveData->playerID && !isOn(PAGE_FRIEND_LIST) && !isOn(PAGE_FRIEND_REQUEST);
}

}  // namespace Orvane

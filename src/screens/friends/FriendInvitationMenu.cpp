/*
 * Drives a sub-screen with two tabs, one listing the invited friends who have come and one listing
 * what they earn. Setup asks the backend for those friends' data, and the answer redraws the page
 * that is then open. ChangePage does the redrawing: tabs, texts, buttons, list and notice marks
 * follow from f_pageNo, f_friends and f_friendsKnown, and OnScrolling fills the rows from the same
 * state. Which news and rewards have been seen is noted in the shared save data, not in the
 * screen.
 */
#include "screens/friends/FriendInvitationMenu.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/OtherPlayers.h"
#include "engine/Device.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "player/FriendEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/friends/Friend.h"
#include "screens/home/Home.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <array>

namespace Orvane {

using Status = InvitedFriendEntity::Status;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_invitation_bg";
struct Page {
  std::string_view tab, part, row, list;
  int32_t rowMax;
};
// The index is PAGE_FRIEND or PAGE_REWARD, so the order here must follow that enum. A button named
// like a tab opens the page at the same index.
constexpr std::array<Page, FriendInvitationMenu::PAGE_MAX> PAGES{{{"button_tab_0", "page_0", "MenuPrefabs/Systems/child_scroll_invitation_page_0", "scroll_view_0", 6},
                                                                  {"button_tab_1", "page_1", "MenuPrefabs/Systems/child_scroll_invitation_page_1", "scroll_view_1", 8}}};
constexpr std::string_view BUTTON_INVITE = "button_a", BUTTON_SHARE = "button_b";

std::string Text(std::string_view name) { return Data::GetText(name, true); }
// Returns a reference, because ChangePage writes the seen count straight into the save data. The
// entity must exist before the screen draws.
FriendInvitationEntity& Campaign() { return *Work().serverSaveData->friendInvitation; }

}  // namespace

bool FriendInvitationMenu::IsOpen() {
  return Flags().friendInviteReleased && Work().IsEventOpening(Define::FRIEND_INVITATION_EVENT_ID_MISSION_ENABLED);
}

void FriendInvitationMenu::OnAwake() {
  SubScreen::OnAwake();
  SetName("FriendInvitationMenu");
  SetPlayGuide(Define::URLType::PlayGuide_FriendInvitation);
  SetFooterButtons({Footer::Button::Back});
  TakeBars(Text("HOME_FRIEND_INVITATION_SUBHEADER"));
}

void FriendInvitationMenu::OnLoad() {
  resourceLoader()->LoadRsPrefab({LAYOUT, PAGES[PAGE_FRIEND].row, PAGES[PAGE_REWARD].row}, this);
}

void FriendInvitationMenu::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  f_sprite->SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided);
  // The sprite must be set first, as ChangePage draws on it. ConnectFriends comes before the first
  // ChangePage because it settles f_friendsKnown: with nobody to ask about, the first drawing
  // already shows a count of 0.
  ConnectFriends();
  ChangePage(PAGE_FRIEND);
  Open();
}

void FriendInvitationMenu::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo == 0) f_sprite->DisableButton(PAGES[static_cast<size_t>(f_pageNo)].tab);
}

/// What the player has seen here is no longer new.
void FriendInvitationMenu::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo != 0) return;
  SavePlayerData({}, -1, Network::IconType::Small);
}

void FriendInvitationMenu::ConnectFriends() {
  std::vector<int32_t> playerIDs;
  // Statuses are ordered, so this takes MissionChallenging and whatever ranks above it.
  for (const auto& [playerID, invited] : Work().serverSaveData->invitedFriendDictionary)
    if (invited->status >= +Status::MissionChallenging) playerIDs.push_back(playerID);
  f_friendsKnown = playerIDs.empty();
  if (f_friendsKnown) return;
  using Network::Connector::PlayerDataGet;
  const auto request =
      Network::MakeRequest<PlayerDataGet>(PlayerDataGet::Type::PartialFriend, Define::PRIMARY_KEY_LATEST, std::move(playerIDs));
  // The lambda holds the request so that playerList can be read when the answer comes. A Return
  // error closes the screen; after another failure f_friendsKnown stays false, so neither the
  // count nor the empty text claims that nobody came. On success the flag is set before
  // ChangePage, which reads it.
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, Network::ErrorType errorType, int32_t) {
    if (errorType == Network::ErrorType::Return) return Leave(0);
    if (!success) return;
    f_friends = request->playerList;
    f_friendsKnown = true;
    ChangePage(f_pageNo);
  }));
}

// Pages

void FriendInvitationMenu::ChangePage(int32_t pageNo) {
  f_pageNo = pageNo;
  const Page& page = PAGES[static_cast<size_t>(pageNo)];
  // The loop variable must stay a reference: pages are told apart by address, and a copy would
  // match none.
  for (const Page& each : PAGES) {
    const bool shown = &each == &page;
    f_sprite->SetSwitchImageNo(shown, each.tab);
    shown ? f_sprite->DisableButton(each.tab) : f_sprite->EnableButton(each.tab);
    f_sprite->SetShown(shown, each.part);
  }
  // Until the backend has answered, nobody knows whether somebody has come.
  f_sprite->SetShown(f_friendsKnown, "text_count");
  f_sprite->SetText(engine::FormatText(Text("HOME_FRIEND_INVITATION_COUNT"), f_friends.size()), "text_count");
  f_sprite->SetText(Text(IsOpen() ? "HOME_FRIEND_INVITATION_EMPTY" : "HOME_FRIEND_INVITATION_EMPTY_OVER"), "text_empty");
  f_sprite->SetShown(f_friendsKnown && f_friends.empty(), "text_empty");
  for (const std::string_view button : {BUTTON_INVITE, BUTTON_SHARE}) f_sprite->InvalidateButton(!IsOpen(), button);
  const size_t num = pageNo == PAGE_FRIEND ? f_friends.size() : Data::GetFriendSupportRewardInfoList().size();
  SetList(*f_sprite, page.row, page.rowMax, static_cast<int32_t>(num), page.list);
  // Opening the reward page counts as seeing it. This runs before UpdateNotice, which compares the
  // same two numbers and so takes the mark off this tab.
  if (pageNo == PAGE_REWARD) Campaign().numShownReceivedRewards = Campaign().numRewardReceivedFriends.value();
  UpdateNotice();
}

// Reports a friend's status change once: the flags are cleared as they are read, so the next call
// hides the mark unless new ones are set. Until the backend answers, f_friends is empty and the
// flags stay untouched. The reward mark instead stays while the two counts differ.
void FriendInvitationMenu::UpdateNotice() {
  bool news = false;
  for (const auto& player : f_friends) {
    const auto* invited = Work().serverSaveData->invitedFriendDictionary.Find(player->playerID);
    if (invited == nullptr || !(*invited)->statusUpdated) continue;
    (*invited)->statusUpdated = false;
    news = true;
  }
  f_sprite->SetShown(news, {"notice", PAGES[PAGE_FRIEND].tab});
  f_sprite->SetShown(Campaign().numShownReceivedRewards != Campaign().numRewardReceivedFriends,
                     {"notice", PAGES[PAGE_REWARD].tab});
}

void FriendInvitationMenu::OnScrolling(MenuSprite* row, int32_t index) {
  const auto place = static_cast<size_t>(index);
  if (f_pageNo == PAGE_FRIEND) {
    if (index < 0 || place >= f_friends.size()) return;
    const Network::Player& player = *f_friends[place];
    Friend::ShowPlayer(*row, player, this);
    row->SetText(engine::ToText(player.playerID), "text_user_id");
    const auto* invited = Work().serverSaveData->invitedFriendDictionary.Find(player.playerID);
    return row->SetShown(invited != nullptr && (*invited)->status == +Status::MissionCompleted, "status");
  }
  const RecordList<FriendSupportRewardInfo>& rewards = Data::GetFriendSupportRewardInfoList();
  if (index < 0 || place >= rewards.size()) return;
  const FriendSupportRewardInfo& reward = *rewards[place];
  // Only the first item is shown, and a reward must have at least one, since front() on an empty
  // list is undefined.
  const auto& item = reward.rewardItems.front();
  const std::string icon = IconOf(item.ID);
  if (!icon.empty()) {
    SetPicture(*row, icon, "texture_item");
  }
  row->SetText(engine::FormatText(Text("HOME_FRIEND_INVITATION_REWARD_ITEM_TEXT"), Reward::GetName(item.ID), item.num),
               "text_reward");
  row->SetText(engine::FormatText(Text("HOME_FRIEND_INVITATION_REWARD_RECEIVED_COUNT_TEXT"), reward.supportNum), "text_count");
  // With a supportNum of 5, the mark appears at 5 received friends and not at 4.
  row->SetShown(Campaign().numRewardReceivedFriends >= reward.supportNum, "status");
}

// Buttons

void FriendInvitationMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (GetNumChildMenus() > 0) return;
  for (int32_t pageNo = 0; pageNo < PAGE_MAX; ++pageNo)
    if (PAGES[static_cast<size_t>(pageNo)].tab == buttonName) return ChangePage(pageNo);
  if (buttonName != BUTTON_INVITE && buttonName != BUTTON_SHARE) return;
  // The campaign may have ended meanwhile.
  if (!IsOpen()) {
    ChangePage(f_pageNo);
    return ShowNotice("HOME_FRIEND_INVITATION_ERROR_EXPIRED");
  }
  if (buttonName == BUTTON_SHARE) {
    Share("FRIEND_SUPPORT_CAMPAIGN_MESSAGE");
    return ShowNotice("FRIEND_INVITE_SHARED");
  }
  if (Screens().home) Screens().home->OpenScene(Home::Scene::Friend, Friend::OPTION_INVITE, true, true);
}

// The {0} in the text becomes the player's own number. The text leaves the game, so its break tags
// are turned into real newlines.
void FriendInvitationMenu::Share(std::string_view textName) {
  const std::string text = engine::Replace(Text(textName), "{0}", engine::ToText(Work().serverSaveData->playerID));
  engine::Device::Current().Do(engine::Device::Action::Share, engine::Replace(text, "<br>", "\n"));
}

void FriendInvitationMenu::ShowNotice(std::string_view textName) {
  Dialog* notice = CreateChildMenu(AddTask(MakeTask<OKDialog>(Text(textName))), CHILD_MENU_NOTICE);
  notice->SetOpenSound(Define::SE::Information);
}

void FriendInvitationMenu::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button == Footer::Button::Back && GetNumChildMenus() == 0) Leave(0);
}

void FriendInvitationMenu::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
  // EnableAllButton has also revived the tab of the open page, which must stay disabled while its
  // page is shown.
  f_sprite->DisableButton(PAGES[static_cast<size_t>(f_pageNo)].tab);
}

}  // namespace Orvane

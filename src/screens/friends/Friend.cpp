/*
 * Runs the frame of the friends screen: it loads the layouts, switches between the five pages,
 * routes the footer buttons and reacts when a child menu closes. Control meets in ChangePage,
 * which stores f_pageNo and from it picks the visible sprites, the title and the list to fetch;
 * the footer reads the same number. OnMenuSpriteSet has to bind the layouts before anything calls
 * sprite(). Questions and further screens open as numbered child menus, and their answers come
 * back through OnChildMenuExited.
 */
#include "screens/friends/Friend.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/BlankText.h"
#include "framework/Input.h"
#include "framework/SwKeyboard.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "screens/friends/FriendDetail.h"
#include "screens/friends/FriendInvitationMenu.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/home/Home.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {

// In the order of the SPRITE_ values, since sprite() uses those as indices into what SetData makes
// of this list. A new layout needs its value at the same place.
constexpr std::array<std::string_view, 5> LAYOUTS{"MenuPrefabs/Subs/sub_fc_friend_background", "MenuPrefabs/Subs/sub_fc_friend",
                                                  "MenuPrefabs/Subs/sub_fc_friend_search", "MenuPrefabs/Subs/sub_profile",
                                                  "MenuPrefabs/Systems/button_simple_reload"};
constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_fc_friend",
                           FOOTER_BUTTONS = "MenuPrefabs/Systems/buttons_footer_friend";
// Indexed by page number, so the order must stay that of the PAGE_ values.
constexpr std::array<std::string_view, Friend::PAGE_FRIEND_NUM> FriendTileNames{
    "FRIEND_FRIEND", "FRIEND_TITLE_SEARCH", "FRIEND_TITLE_RECEIVE", "FRIEND_TITLE_REQUEST", "FRIEND_TITLE_BLOCK"};
/// One for each page behind the first one.
constexpr std::array<std::string_view, Friend::PAGE_FRIEND_NUM - 1> DownButtonNames{"button_1", "button_2", "button_3",
                                                                                    "button_4"};
// Footer buttons count from 0 and stand one below their page: button 1 opens page 2,
// PAGE_FRIEND_RECEIVE.
constexpr int32_t BUTTON_RECEIVE = 1;
constexpr int32_t DRAW_PRIORITY_SEARCH = 1;

}  // namespace

// Without a sticker it returns early and the card keeps the picture it already had.
void Friend::ShowPlayer(MenuSprite& card, const Network::Player& player, Task* owner) {
  const bool online = IsLoginTime(player.loginDate);
  card.SetNameText(player.playerName, "text_user_name");
  card.SetText(GetLoginTimeText(player.loginDate), "text_login");
  card.SetShown(online, "lamp_on");
  card.SetShown(!online, "lamp_off");
  const std::string sticker = IconOf(player.stickerID);
  if (sticker.empty()) return;
  owner->resourceLoader()->LoadRsTexture(sticker, owner);
  card.SetTexture(sticker, "texture_sticker");
}

// Life

void Friend::OnAwake() {
  SubScreen::OnAwake();
  SetName("Friend");
  SetPlayGuide(Define::URLType::PlayGuide_Friend);
  DisableBase();
  SetFooterButtons({Footer::Button::Back, Footer::Button::Custom});
  f_inviting = Screens().home && Screens().home->GetCurrentOption() == OPTION_INVITE && FriendInvitationMenu::IsOpen();
}

void Friend::OnLoad() {
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
  resourceLoader()->LoadRsPrefab({ROW, FOOTER_BUTTONS}, this);
}

void Friend::OnMenuSpriteSet() {
  f_menuSprites = SetData(LAYOUTS);
  sprite(SPRITE_SEARCH_BASE).SetDrawPriority(DRAW_PRIORITY_SEARCH);
  // The header gets a pointer to a sprite of this screen, which is why OnDestroy resets the
  // button.
  if (Work().header) Work().header->SetLeftButton(&sprite(SPRITE_RELOAD));
  if (Work().footer) Work().footer->SetCustomButtonPrefab(FOOTER_BUTTONS);
  ShowProfile();
  ChangePage(PAGE_FRIEND_LIST);
  Open();
}

void Friend::ShowProfile() {
  const ServerSaveData& player = *Work().serverSaveData;
  MenuSprite& card = sprite(SPRITE_PROFILE);
  card.SetNameText(player.profile->name.value(), "text_user_name");
  card.SetText(engine::ToText(player.playerID), "text_user_id");
  const std::string sticker = IconOf(player.profile->selectedStickerID);
  if (sticker.empty()) return;
  SetPicture(card, sticker, "texture_sticker");
}

void Friend::OnUpdate() {
  SubScreen::OnUpdate();
  // Does nothing until the keyboard has closed. Clearing f_typing next makes the text be taken
  // over just once.
  if (!f_typing || input()->swKeyboard->IsOpen()) return;
  f_typing = false;
  // Names are written so: what they cannot hold finds nobody.
  f_searchString = TrimBlanks(WorkArea::StringPermission(input()->swKeyboard->GetText()));
  // New text makes the earlier result void, so the kind goes back to the one that finds nobody.
  f_searchKind = FriendSearchKind::Reset;
  UpdateSearch();
  // Nobody has been looked for with it yet.
  UpdateCounts();
  EnableAllButton();
}

void Friend::OnDestroy() {
  SubScreen::OnDestroy();
  if (Work().header) Work().header->ResetLeftButton();
}

void Friend::ReturnPrevScene() {
  DisableAllButton();
  if (Screens().home) Screens().home->OpenPrevScene();
  else Leave(0);
}

// The counterpart is OnScreenExited, which shows the base again but leaves the profile to
// ChangePage, as that belongs to the friend list alone.
void Friend::OpenScreen(const engine::Own<SubScreen>& screen, int32_t childMenuNo) {
  DisableAllButton();
  if (Work().footer) Work().footer->Close();
  if (Header* header = Work().header) header->HideLeftButton();
  for (const int32_t index : {SPRITE_FRIEND_BASE, SPRITE_PROFILE}) sprite(index).Hide();
  CreateChildMenu(AddTask(screen), childMenuNo);
}

void Friend::OnScreenExited() {
  if (Header* header = Work().header) header->ShowLeftButton();
  sprite(SPRITE_FRIEND_BASE).Show();
  ChangePage(PAGE_FRIEND_LIST);
}

// Pages

void Friend::ChangePage(int32_t pageNo) {
  // Set first, because page() without a number means this page in the steps below.
  f_pageNo = pageNo;
  const bool search = pageNo == PAGE_FRIRND_SEARCH;
  sprite(SPRITE_PROFILE).SetShown(pageNo == PAGE_FRIEND_LIST);
  sprite(SPRITE_SEARCH_BASE).SetShown(search);
  ShowEventCards();
  TakeBars(Data::GetText(FriendTileNames[static_cast<size_t>(pageNo)], false));
  if (search) {
    // Nobody has been looked for yet.
    page().players.clear();
    f_searchKind = FriendSearchKind::Reset;
    f_searchString.clear();
    UpdateSearch();
  }
  UpdateList(false);
  // The search page fetches nothing on entry; it waits for the player to look for somebody.
  if (pageNo == PAGE_FRIEND_LIST) ConnectFriendReadyUp(false);
  else if (!search) ConnectPage(pageNo);
}

void Friend::SetFooterReceiveNotice() {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  // Highlights the button of the shown page. On page 2 that is i = 1, "button_2"; on the friend
  // list, page 0, none matches.
  for (size_t i = 0; i < DownButtonNames.size(); ++i)
    footer->SetCustomButtonImage(static_cast<int32_t>(i) + 1 == f_pageNo, DownButtonNames[i]);
  const int32_t requests = Work().badge != nullptr ? Work().badge->GetNumReceivedFriendRequests() : 0;
  // The badge's count matters only until the received requests are loaded; from then on the mark
  // stays hidden.
  if (requests > 0 && !page(PAGE_FRIEND_RECEIVE).loaded) footer->ShowNoticeMark(Footer::Button::Custom, BUTTON_RECEIVE, requests);
  else footer->HideNoticeMark(Footer::Button::Custom, BUTTON_RECEIVE);
}

void Friend::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // Changing the page under an open child menu or during typing would pull it away from whoever is
  // waiting for the answer.
  if (GetNumChildMenus() > 0 || f_typing) return;
  // The button of the page that is shown leads back, as the other one does.
  if (button == Footer::Button::Custom) ChangePage(buttonIndex + 1 == f_pageNo ? PAGE_FRIEND_LIST : buttonIndex + 1);
  // From another page Back leads to the friend list first, and only from there out of the screen.
  if (button == Footer::Button::Back) f_pageNo == PAGE_FRIEND_LIST ? ReturnPrevScene() : ChangePage(PAGE_FRIEND_LIST);
}

void Friend::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // Comes before the reactions below, since one that opens a screen through OpenScreen disables
  // the buttons again.
  EnableAllButton();
  if ((childMenuNo == CHILD_GOT_PRESENT || childMenuNo == CHILD_NOTICE) && Work().header) Work().header->Update();
  if (childMenuNo == CHILD_DETAIL) OnDetailExited();
  if (childMenuNo == CHILD_NOTICE) ShowNews();
  if (childMenuNo == CHILD_BATTLE_RULE) OnRuleChosen();
  // f_question serves this dialog and CHILD_QUESTION alike; the child number tells what "Yes"
  // agrees to.
  if (childMenuNo == CHILD_POWER_SYNC && f_question->GetSelectedButton() == Dialog::Button::Yes) OpenBattle();
  if (childMenuNo == CHILD_BATTLE_HOST || childMenuNo == CHILD_EVENT_CARDS) OnScreenExited();
  // MoneyType::None means that no means of payment was chosen, so nothing is bought.
  if (childMenuNo == CHILD_COINS && f_coinQuestion->GetSelectedMoney() != Define::MoneyType::None)
    BuyFriendLimit(f_coinQuestion->GetSelectedMoney());
  if (childMenuNo == CHILD_QUESTION && f_question->GetSelectedButton() == Dialog::Button::Yes) Act();
}

}  // namespace Orvane

/*
 * Runs the information window around a web view, in one of three ways set by f_type. Home lists
 * the entries and opens one on a press, Title goes straight to the top page, and HomeBanner to the
 * entry named by f_keyName. Fetch and FetchTopURL bring the list and the address behind the
 * show-more button. At Home, f_page tells whether the list, an entry or the top page is up, and
 * the handlers for scrolling, buttons and going back decide by it. Leave saves a changed switch
 * before it closes.
 */
#include "screens/news/Information.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/World.h"
#include "framework/Date.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/HomeEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "ui/MenuSprite.h"
#include "ui/WebView.h"

#include <algorithm>

namespace Orvane {

using Network::ErrorType;
using Network::IconType;

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_webview_banner";
/// Images of the switch.
constexpr int32_t ON = 0, OFF = 1;

struct Category {
  std::string_view textName, color;
};
// Indexed by InformationType, so the rows must keep the order of that enum.
constexpr engine::EnumArray<Define::InformationType, Category, 9> CATEGORIES{{{{"INFORMATION_CATEGORY_NEWS", "#00bfff"},
                                                                               {"INFORMATION_CATEGORY_IMPORTANT", "#ff0000"},
                                                                               {"INFORMATION_CATEGORY_GACHA", "#ff1493"},
                                                                               {"INFORMATION_CATEGORY_EVENT", "#ffa500"},
                                                                               {"INFORMATION_CATEGORY_UPDATE", "#ff6347"},
                                                                               {"INFORMATION_CATEGORY_CAMPAIGN", "#448fff"},
                                                                               {"INFORMATION_CATEGORY_MAINTENANCE", "#00cca3"},
                                                                               {"INFORMATION_CATEGORY_TROUBLE", "#ba55d3"},
                                                                               {"INFORMATION_CATEGORY_MISTAKE", "#7b68ee"}}}};

}  // namespace

Information::Information(Mode mode, Type type, std::string keyName) : f_mode(mode), f_type(type), f_keyName(std::move(keyName)) {}

bool Information::IsWanted() { return !Flags().informationViewed && Work().serverSaveData->home->informationEnabled; }

void Information::OnAwake() {
  WebViewMenu::OnAwake();
  SetName("Information");
  DisableAutoClose();
  // A viewing at the title does not count, so IsWanted can still ask for the window afterwards.
  if (f_type != Type::Title) Flags().informationViewed = true;
}

void Information::OnLoad() {
  WebViewMenu::OnLoad();
  if (f_type != Type::Home) return;
  resourceLoader()->LoadRsPrefab(ROW, this);
  Fetch(false);
}

void Information::OnMenuSpriteSet() {
  WebViewMenu::OnMenuSpriteSet();
  sprite().SetText(Data::GetText("WEBVIEW_TITLE_TEXT_INFORMATION", true), PARTS_NAME_TEXT_TITLE);
  if (f_type == Type::Home) {
    sprite().SetSwitchImageNo(Work().serverSaveData->home->informationEnabled ? ON : OFF, BUTTON_NAME_CHECK);
    sprite().Show(BUTTON_NAME_CHECK);
    sprite().Show(PARTS_NAME_SCROLL_VIEW);
    // The entries may have arrived before the sprites or may still be on their way. Fetch calls
    // Update only once there are sprites, so whichever comes second fills the list.
    Update();
  }
  Open();
}

void Information::OnOpen(int32_t groupNo) {
  WebViewMenu::OnOpen(groupNo);
  if (groupNo != 0) return;
  // OnOpened releases the buttons directly for Home alone, as the other types still have a page to
  // fetch.
  LockButtons();
  if (f_mode != Mode::First) return;
  SetButtonLabel(Button::Close, "OK");
  sprite().Show({"text_label", "button_close"});
  sprite().Hide({"sign", "button_close"});
  SOUND::SE().PLAY(Define::SE::Information);
}

void Information::OnOpened(int32_t groupNo) {
  WebViewMenu::OnOpened(groupNo);
  if (groupNo != 0) return;
  if (f_type == Type::Home) UnlockButtons();
  if (f_type == Type::Title) FetchTopURL(false);
  if (f_type == Type::HomeBanner) OpenDetail(Network::MakeRequest<InformationDetailURLGet>(f_keyName));
}

// The list

void Information::Fetch(bool forceUpdated) {
  const auto request = Network::MakeRequest<InformationGet>(InformationGet::Type::Normal, forceUpdated);
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, ErrorType errorType, int32_t) {
    // ErrorType::Return ends the window, while other failures leave it open with the list as it
    // was.
    if (!success) return errorType == ErrorType::Return ? Exit() : void();
    f_informationList = request->informationList;
    // Takes the smaller size, since a plain resize would pad a short list with empty entries,
    // which OnScrolling would then dereference.
    f_informationList.resize(std::min<size_t>(f_informationList.size(), BANNER_MAX));
    if (!f_menuSprites.empty()) Update();
  }));
  FetchTopURL(forceUpdated);
}

void Information::FetchTopURL(bool forceUpdated) {
  const auto request = Network::MakeRequest<InformationGet>(InformationGet::Type::TopURLOnly, forceUpdated);
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, auto...) {
    if (success) f_informationTopURL = request->topURL;
    // Home only keeps the address for later. Title has nothing else to show, so it opens the page
    // or closes.
    if (f_type == Type::Title) success ? OpenURL(f_informationTopURL) : Close();
  }), -1, IconType::None);
}

void Information::Update() {
  if (f_page == Page::Top)
    SetList(sprite(), ROW, BANNER_NUM, static_cast<int32_t>(f_informationList.size()), PARTS_NAME_SCROLL_VIEW);
}

void Information::OnScrolling(MenuSprite* row, int32_t index) {
  // Rows outside the list are left as they are: with 3 entries, only 0 to 2 are drawn.
  if (index < 0 || index >= std::ssize(f_informationList)) return;
  const InformationGet::Information& information = *f_informationList[static_cast<size_t>(index)];
  SetPicture(*row, information.textureURL, "texture_banner");
  row->SetColor(Color(CATEGORIES[information.type].color), "info");
  row->SetText(Data::GetText(CATEGORIES[information.type].textName, true), "text_info");
  row->SetText(information.title, "text_title");
  row->SetText(Date::UnixTimeToString(information.openUnixTime, "yyyy/MM/dd　HH:mm"), "text_date");
  row->SetShown(!information.read, "new");
}

void Information::OnUpdate() {
  WebViewMenu::OnUpdate();
  if (!IsOpened() || f_type != Type::Home || f_page != Page::Top) return;
  const bool pulled = sprite().GetScrollValue(PARTS_NAME_SCROLL_VIEW) <= PAGE_UPDATE_SCROLL_VALUE;
  // Reloads once, when the list springs back after a pull. f_pageUpdate holds the state of the
  // last tick: as long as the pull lasts, old and new are both true and nothing happens. When the
  // new one turns false with no finger down, the fetch is forced. A list pushed back by a finger
  // that is still touching does not reload.
  if (std::exchange(f_pageUpdate, pulled) && !pulled && !input()->touchPanel()->IsTouching()) Fetch(true);
}

// Pages

void Information::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // f_page changes further down, so a second press finds the list already left and does not open
  // another entry.
  if (f_page != Page::Top || itemIndex < 0 || itemIndex >= std::ssize(f_informationList)) return;
  const auto& information = f_informationList[static_cast<size_t>(itemIndex)];
  auto request = Network::MakeRequest<InformationDetailURLGet>(information);
  f_page = Page::Information;
  sprite().Hide(PARTS_NAME_SCROLL_VIEW);
  OpenDetail(std::move(request));
}

void Information::OpenDetail(engine::Own<InformationDetailURLGet> request) {
  LockButtons();
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, auto...) {
    if (success) return OpenURL(request->URL);
    // Home can fall back on its list. The other types have none and close.
    f_type == Type::Home ? ShowTop() : Close();
  }), -1, IconType::None);
}

void Information::OnPageLoaded() {
  WebViewMenu::OnPageLoaded();
  // Offered only on an entry, and only once FetchTopURL has brought an address.
  sprite().SetShown(f_page == Page::Information && !f_informationTopURL.empty(), BUTTON_NAME_SHOWMORE);
}

void Information::GoBack() {
  const int32_t links = WebView::GetInstance()->GetLinkClickCount();
  // The link count tells whether the player has followed a link since the top page was asked for.
  // If it was 2 at that press and is still 2, going back leads to the entry; at 3 the ordinary
  // history is used instead.
  if (f_page == Page::ShowMore && links <= f_linksBeforeMore) {
    // Set before the view moves, because OnPageLoaded decides by it whether to show the button
    // again.
    f_page = Page::Information;
    WebView::GetInstance()->BackToPrevPage();
  } else if (HasHistory()) {
    WebViewMenu::GoBack();
  } else if (f_type == Type::Home) {
    ShowTop();
  }
}

void Information::ShowTop() {
  f_page = Page::Top;
  HidePage();
  UnlockButtons();
  sprite().Hide(BUTTON_NAME_SHOWMORE);
  sprite().Show(PARTS_NAME_SCROLL_VIEW);
  // Draws the rows anew, so that an entry whose read flag has changed loses its mark without a new
  // fetch.
  for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, sprite().GetScrollIndexOfItem(row, PARTS_NAME_SCROLL_VIEW));
}

void Information::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  WebViewMenu::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (GetSelectedButton() == Button::Close) Leave();
  if (buttonName != BUTTON_NAME_SHOWMORE || f_page != Page::Information) return;
  f_page = Page::ShowMore;
  // Taken before the top page opens, as the starting count that GoBack compares with.
  f_linksBeforeMore = WebView::GetInstance()->GetLinkClickCount();
  sprite().Hide(BUTTON_NAME_SHOWMORE);
  OpenURL(f_informationTopURL);
}

/// Not before the switch is kept.
void Information::Leave() {
  const auto& home = Work().serverSaveData->home;
  const bool enabled = sprite().GetSwitchImageNo(BUTTON_NAME_CHECK) == ON;
  // Only Home uses the switch, and a save is needed only when it differs from the stored value.
  // After a failed save the callback flips the stored value back, so the two differ again and
  // Leave does not simply close.
  if (f_type != Type::Home || home->informationEnabled == enabled) return Close();
  if (f_page != Page::Top) ShowTop();
  home->informationEnabled = enabled;
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](bool success, auto...) {
    if (success) return Close();
    // The next press tries again.
    Work().serverSaveData->home->informationEnabled = !Work().serverSaveData->home->informationEnabled;
  }));
}

}  // namespace Orvane

#pragma once

#include "backend/requests/ErrorInfo.h"
#include "player/NetworkPlayer.h"
#include "player/ShopListing.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

namespace Network::Connector {
class FriendStaminaPresent;
}
class CoinSelectDialog;
class Dialog;
class FriendDetail;

/// The player's friends: who they are, when they were last here, and the stamina that friends send each other. Pages beside
/// that list find new friends, answer requests, take back the player's own, and keep those whom the player has blocked.
class Friend final : public SubScreen {
 public:
  enum : int32_t {
    PAGE_FRIEND_LIST, PAGE_FRIRND_SEARCH, PAGE_FRIEND_RECEIVE, PAGE_FRIEND_REQUEST, PAGE_FRIEND_BLOCK, PAGE_FRIEND_NUM
  };
  /// Comes from home's scene: the player wants to invite friends to the campaign.
  static constexpr int32_t OPTION_INVITE = 0;
  /// How to find others. `Reset` finds nobody.
  enum class FriendSearchKind : int32_t { Login, ID, Name, Reset, Num };
  using Player = std::shared_ptr<Network::Player>;
  using Players = std::vector<Player>;

  /// How long ago that was, in Unix seconds.
  static std::string GetLoginTimeText(int64_t loginTime);
  /// How long ago somebody has done something. It does not tell whether he is still here.
  static std::string GetLastLoginText(int64_t time);
  /// The player is here right now.
  static bool IsLoginTime(int64_t loginTime);
  /// Name, picture and last login, wherever a layout shows a player. `owner` loads the picture.
  static void ShowPlayer(MenuSprite& card, const Network::Player& player, Task* owner);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnDestroy() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { SPRITE_FRIEND_BG, SPRITE_FRIEND_BASE, SPRITE_SEARCH_BASE, SPRITE_PROFILE, SPRITE_RELOAD, SPRITE_MAX };
  enum : int32_t {
    CHILD_DETAIL = 1000, CHILD_QUESTION = 1010, CHILD_NOTICE = 1011, CHILD_GOT_PRESENT = 1012, CHILD_COINS = 1013,
    CHILD_BATTLE_RULE = 1014, CHILD_BATTLE_HOST = 1015, CHILD_POWER_SYNC = 1016, CHILD_EVENT_CARDS = 1017
  };
  /// What can be done with another player.
  enum class FriendButtonKind : int32_t { Request, Cancel, Accept, Reject, Release, Block, Delete, Send, SendAll };
  struct Action {
    FriendButtonKind kind;
    /// On the rows of a page.
    std::string_view button;
    int32_t pageNo;
    /// Without a question it is done at once.
    std::string_view question, finish;
    Define::SE sound;
  };
  static const std::array<Action, 9> ACTIONS;

  struct Page {
    Players players;
    bool loaded = false;
    /// The backend gives long lists in parts, and how many there are in all.
    int32_t partNo = 1, num = 0;
  };

  MenuSprite& sprite(int32_t index) const { return *f_menuSprites[static_cast<size_t>(index)]; }
  Page& page(int32_t pageNo) { return f_pages[static_cast<size_t>(pageNo)]; }
  Page& page() { return page(f_pageNo); }

  void ShowProfile();
  void ChangePage(int32_t pageNo);
  void ReturnPrevScene();
  /// In place of all this.
  void OpenScreen(const engine::Own<SubScreen>& screen, int32_t childMenuNo);
  void OnScreenExited();
  void SetFooterReceiveNotice();
  void Reload();

  // Lists
  /// `f` gets the request once it has succeeded. Whoever gives up what he wanted to do still has the list before him.
  template <class Request, class F>
  void Connect(const engine::Own<Request>& request, F f) {
    ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [request, f](bool success, Network::ErrorType, int32_t) {
                    if (success) f(*request);
                  }));
  }
  /// The same for the list of a page. Without that of the page he is on there is nothing to show.
  template <class Request, class F>
  void ConnectList(int32_t pageNo, const engine::Own<Request>& request, F f) {
    ConnectServer(request, CallbackMethodConnectEnded::Weak(
                               this, [this, pageNo, request, f](bool success, Network::ErrorType errorType, int32_t) {
                                 if (success) f(*request);
                                 else if (errorType == Network::ErrorType::Return && pageNo == f_pageNo) ReturnPrevScene();
                               }));
  }
  void ConnectFriendReadyUp(bool forced);
  void ConnectIfFriend(const std::function<void()>& then);
  void ConnectPage(int32_t pageNo);
  void CountFriends();
  /// What the player is told here, one after the other.
  void ShowNews();
  void SetPlayers(int32_t pageNo, Players players);
  void UpdateList(bool keepPlace);
  void UpdateCounts();

  // Search
  void UpdateSearch();
  void Search(FriendSearchKind kind);
  void ShowFound(const Players& found);
  bool IsAddList(int32_t playerID);

  // What is done with one of them
  void Start(FriendButtonKind kind);
  void Act();
  void OnActed(bool success, Network::ErrorType errorType);
  void OpenDetail();
  void OnDetailExited();
  void ShowNotice(Dialog* dialog, Define::SE sound);

  // A match against one who is here right now
  void Challenge();
  /// Asks the team to keep the rule that the player has chosen. Some rules make members weaker, who are shown first.
  void OnRuleChosen();
  void OpenBattle();
  // The campaign
  void ShowEventCards();
  void ShowInvitation(MenuSprite& row, const Network::Player& player) const;
  void Invite();

  // Stamina
  static bool IsPresentTimeSpan(int64_t loginTime);
  static bool CanStaminaPresent(const Network::Player& player);
  void SendPresents();
  void SendPresents(const engine::Own<Network::Connector::FriendStaminaPresent>& present, bool denied);

  // Room for more friends
  void OfferFriendLimit();
  void BuyFriendLimit(Define::MoneyType moneyType);

  MenuSprites f_menuSprites;
  std::array<Page, PAGE_FRIEND_NUM> f_pages;
  int32_t f_pageNo = PAGE_FRIEND_LIST;
  FriendSearchKind f_searchKind = FriendSearchKind::Reset;
  std::string f_searchString;
  /// The player has come to invite friends to the campaign, and has not been told how.
  bool f_inviting = false;
  /// The player types it.
  bool f_typing = false;
  /// Somebody was found, but everybody is a friend or has been asked.
  bool f_alreadyFriend = false;
  /// Stamina from friends that the player has not been told of.
  int32_t f_gotStamina = 0;
  const Action* f_action = nullptr;
  Player f_selectFriend;
  engine::Ref<Dialog> f_question;
  engine::Ref<CoinSelectDialog> f_coinQuestion;
  int32_t f_battleRuleID = -1;
  std::shared_ptr<ShopListing::ShopItem> f_friendLimitItem;
  engine::Ref<FriendDetail> f_friendDetail;
};

}  // namespace Orvane

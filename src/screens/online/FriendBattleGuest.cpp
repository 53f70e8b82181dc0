/*
 * Lists the invitations from friends and takes the player into the match he accepts. `OnUpdate`
 * compares the manager's list with the copy in `f_battleMessages`, and `UpdatePlayerList` renews
 * the copy together with the rows; drawing and touches go by the copy, so an index means what the
 * player sees. Accepting sets `f_accepted`, which stops the refresh and makes further touches
 * count for nothing until the answer comes. Success starts the match, and failure clears it again.
 */
#include "screens/online/FriendBattleGuest.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/play/Playing.h"
#include "online/KeloMeetings.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "rules/GameInfo.h"
#include "screens/friends/Friend.h"
#include "screens/friends/FriendDetail.h"
#include "screens/online/FriendBattle.h"

#include <algorithm>

namespace Orvane {

using namespace Network::Connector;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_vs_friends_request_list",
                           ROW = "MenuPrefabs/Systems/child_scroll_fc_friend";
constexpr int32_t SPRITE_LIST_NUM = 6;
/// Seconds for which an invitation is marked as new.
constexpr int64_t NEW_TIME = 300;
/// For how long the rows tell the truth about the time.
constexpr int64_t SHOWN_TIME = 30;
constexpr engine::Vector2 TEAM_CARD_PLACE{0, -60};

}  // namespace

void FriendBattleGuest::OnAwake() {
  SubScreen::OnAwake();
  SetName("FriendBattleGuest");
  DisableBase();
  SetFooterButtons({Footer::Button::Close, Footer::Button::Auto});
  TakeBars(Data::GetText("FRIEND_VS_GUEST_HEADER_OPEN_SUB_TEXT", false));
  FriendBattle::PrepareAutoPlay();
}

void FriendBattleGuest::OnLoad() {
  resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this);
  f_teamCard = CreatePlayerTeamCard(Work().serverSaveData->GetSelectedTeamNo(), MenuType::SubScreen);
  // The card only shows the team with which the player would accept; it cannot be changed or
  // opened further from here.
  f_teamCard->DisableTeamChange();
  f_teamCard->DisableExtendContent();
  f_teamCard->DisableCharacterDetail();
  f_teamCard->HidePageGuide(true);
  f_teamCard->HideCursor(true);
  f_teamCard->SetPositionByRatio(TEAM_CARD_PLACE);
}

void FriendBattleGuest::OnMenuSpriteSet() {
  f_base = SetData(LAYOUT);
  UpdatePlayerList();
  f_teamCard->Open();
  Open();
}

void FriendBattleGuest::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  // The buttons stay off if an invitation was accepted before the opening had ended.
  if (f_accepted) DisableAllButton();
}

void FriendBattleGuest::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo == 0) f_teamCard->Close();
}

void FriendBattleGuest::OnDestroy() {
  SubScreen::OnDestroy();
  // The card is a menu of its own and would stay behind if this screen went without closing. It is
  // null when `OnLoad` never ran.
  if (f_teamCard != nullptr) f_teamCard->Close();
}

// The list

void FriendBattleGuest::OnUpdate() {
  SubScreen::OnUpdate();
  // An invitation is known by its player and the date of its room, so a new one from the same
  // friend counts as a change. The order counts as well.
  const auto created = [](const BattleMessage& message) { return std::pair(message.playerID(), message.room.createDate); };
  if (f_base == nullptr || f_accepted) return;
  // Rows drawn at second 1000 are drawn anew at 1030, as their times have grown old. That waits
  // while a child menu is open; a changed list does not.
  const bool old = GetNumChildMenus() == 0 && Work().GetUnixTime() - f_shownDate >= SHOWN_TIME;
  if (old || !std::ranges::equal(Work().network->kelo->battleMessageList(), f_battleMessages, {}, created, created))
    UpdatePlayerList();
}

void FriendBattleGuest::UpdatePlayerList() {
  f_battleMessages = Work().network->kelo->battleMessageList();
  f_shownDate = Work().GetUnixTime();
  // The place is read before the rows are removed and put back when the new ones are there.
  // Otherwise each refresh would lose the player's place in the list.
  const float place = f_base->GetScrollValue("scroll_view");
  f_base->SetShown(f_battleMessages.empty(), "guide_empty");
  f_base->SetText(Data::GetText("FRIEND_VS_GUEST_EMPTY", true), "text_empty");
  f_base->RemoveScrollItems("scroll_view");
  for (const engine::Ref<MenuSprite>& row :
       SetList(*f_base, ROW, SPRITE_LIST_NUM, static_cast<int32_t>(f_battleMessages.size()))) {
    row->SetButtonSound(+Define::SE::Decide, ButtonStatus::Decided);
    row->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, "button_detail");
  }
  f_base->SetScrollValue(place, "scroll_view");
}

void FriendBattleGuest::OnScrolling(MenuSprite* row, int32_t index) {
  // Indexes outside the copy are ignored, as there may be fewer invitations than row sprites.
  if (index < 0 || index >= std::ssize(f_battleMessages)) return;
  const BattleMessage& message = f_battleMessages[static_cast<size_t>(index)];
  Friend::ShowPlayer(*row, *message.player, this);
  row->SetText(Friend::GetLastLoginText(message.room.createDate), "text_login");
  row->Show("button_vs");
  // A room made at second 1000 is marked as new up to 1299. The mark is only worked out when the
  // row is drawn.
  row->SetShown(Work().GetUnixTime() - message.room.createDate < NEW_TIME, "notice");
  // The rule is the first in the list, so an invitation must carry at least one.
  row->SetShown(message.room.gameInfo->ruleIDs[0] == FriendBattle::RULE_ID_LEVEL_SYNC, "sync_icon");
}

void FriendBattleGuest::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t) {
  if (f_accepted || GetNumChildMenus() > 0 || itemIndex < 0 || itemIndex >= std::ssize(f_battleMessages)) return;
  const BattleMessage& message = f_battleMessages[static_cast<size_t>(itemIndex)];
  // Whatever is touched in a row other than the button for the match opens the friend's details.
  // The match itself needs a full team; without one an error is shown and nothing is sent.
  if (buttonName != "button_vs") {
    CreateChildMenu(AddTask(MakeTask<FriendDetail>(message.player, FriendDetail::ButtonDispKind::PlayerDetail)),
                    CHILD_MENU_FRIEND_DETAIL);
  } else if (FriendBattle::IsTeamComplete()) {
    ConnectStageEnter(message);
  } else {
    CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText("FRIEND_ERROR_SHORTAGE_TEAM", false))), CHILD_MENU_OK_DIALOG)
        ->SetOpenSound(Define::SE::Error);
  }
}

void FriendBattleGuest::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
}

void FriendBattleGuest::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  // The footer is held back too, so nobody can leave while the answer to an accepted invitation is
  // awaited.
  if (f_accepted || GetNumChildMenus() > 0) return;
  if (button == Footer::Button::Auto) WorkArea::ChangePlayMode(false);
  if (button == Footer::Button::Close) Leave(0);
}

// The match

void FriendBattleGuest::ConnectStageEnter(const BattleMessage& battleMessage) {
  DisableAllButton();
  // `battleMessage` is an element of `f_battleMessages`. Setting this keeps `OnUpdate` from
  // replacing that list, and the copy is what the answer is handled with.
  f_accepted = battleMessage;
  Work().gameInfo = battleMessage.room.gameInfo;
  const ServerSaveData& player = *Work().serverSaveData;
  // The message and the team are copied, as the request can be made after this method has
  // returned. The team surely exists: `IsTeamComplete` has just found it under the same number.
  const auto make = [battleMessage, team = *player.teamDictionary.Find(player.GetSelectedTeamNo())] {
    return Network::MakeRequest<KeloPrivateStageEnter>(battleMessage, team);
  };
  const auto ended = CallbackMethodConnectEnded::Weak(
      this, [this](bool success, Network::ErrorType errorType, int32_t) { OnConnectedStageEnter(success, errorType); });
  Work().network->kelo->Request<KeloPrivateStageEnter>(
      make, {}, {.foreground = true, .ended = ended, .iconType = Network::IconType::Small});
}

void FriendBattleGuest::OnConnectedStageEnter(bool success, Network::ErrorType errorType) {
  // `f_accepted` stays set on success, so the list remains locked while the curtain falls.
  if (success) {
    Playing().opponent = f_accepted->player;
    return FriendBattle::Start(*this);
  }
  // From here on the list is refreshed again. `Return` also ends this screen; after other errors
  // the player stays and can choose another invitation.
  f_accepted.reset();
  if (errorType == Network::ErrorType::Return) return Leave(0);
  EnableAllButton();
}

}  // namespace Orvane

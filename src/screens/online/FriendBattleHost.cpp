/*
 * Invites a friend to a match and shows the time left until the friend comes, the player calls off
 * or the time runs out. OnOpened starts ConnectApplyForMatch, which sends the request and begins
 * the repeated look at the clock in OnStageEnterWait. The friend arrives by OnStatusUpdated, or
 * the player goes over by JoinWhoAsksToo when both have invited each other; both ways end in
 * OnMatchingAnnounce. f_friendEntered and the base's f_canceled decide which callbacks and presses
 * still count. Work().gameInfo and Playing().opponent carry the result to the match.
 */
#include "screens/online/FriendBattleHost.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "match/play/Playing.h"
#include "online/KeloMeetings.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "rules/GameInfo.h"
#include "screens/friends/FriendDetail.h"
#include "screens/home/HomeFooter.h"
#include "screens/online/FriendBattle.h"

#include <algorithm>

namespace Orvane {

using namespace Network::Connector;

namespace {

/// Seconds for which an invitation is good.
constexpr int64_t TIME_FRIEND_BATTLE_STAGE_ENTER_TIME_OUT = 600;
// Ticks: between two looks at the clock, and until a screen that was called off closes.
constexpr int32_t TIME_STAGE_ENTER_WAIT_INTERVAL = 10, TIME_CANCEL = 30;

}  // namespace

FriendBattleHost::FriendBattleHost(std::shared_ptr<Network::Player> friend_, bool teamLevelFixedEnabled)
    : MatchingScreen(1), f_friend(std::move(friend_)),
      f_ruleID(teamLevelFixedEnabled ? FriendBattle::RULE_ID_LEVEL_SYNC : FriendBattle::RULE_ID_NORMAL) {}

void FriendBattleHost::OnAwake() {
  MatchingScreen::OnAwake();
  SetName("FriendBattleHost");
  SetFooterButtons({Footer::Button::Center, Footer::Button::Auto, Footer::Button::Rule});
  FriendBattle::PrepareAutoPlay();
  // An earlier match may have left its opponent and game info here. The rule put in slot 0 is the
  // one that JoinWhoAsksToo compares with the friend's.
  Playing().opponent = nullptr;
  Work().gameInfo = std::make_shared<GameInfo>(FriendBattle::STAGE_ID, Define::DifficultyLevel::Lv1);
  Work().gameInfo->ruleIDs[0] = f_ruleID;
}

void FriendBattleHost::OnLoad() {
  MatchingScreen::OnLoad();
  f_friendTeamCard = CreateChildMenu(AddTask(MakeTask<FriendTeamCard>(f_friend)), CHILD_MENU_TEAM_CARD_FRIEND);
  f_friendTeamCard->ChangeMenuType(MenuType::HeaderSubScreen);
  f_friendTeamCard->SetRenderLayer(f_renderLayer);
  f_friendTeamCard->SetDrawPriority(DRAW_PRIORITY_TEAM_CARD);
  f_friendTeamCard->DisableTeamChange();
  f_friendTeamCard->DisableExtendContent();
  f_friendTeamCard->DisableCharacterDetail();
  f_friendTeamCard->HidePageGuide(true);
  for (TeamCard* card : {static_cast<TeamCard*>(f_teamCard), static_cast<TeamCard*>(f_friendTeamCard)})
    card->SetFriendBattleRule(f_ruleID);
}

void FriendBattleHost::OnMenuSpriteSet() {
  MatchingScreen::OnMenuSpriteSet();
  ShowProfile(*f_guests.front(), *f_friend);
  f_friendTeamCard->SetPosition(PlaceOfTeamCard(GUEST));
  f_friendTeamCard->Open();
  // The shared card shows the next screen its teams as they are.
  f_teamCard->UpdateContent();
  // Cleared only after UpdateContent, which runs while the rule from OnLoad is still set.
  f_teamCard->SetFriendBattleRule(0);
  Open();
}

void FriendBattleHost::OnOpened(int32_t groupNo) {
  MatchingScreen::OnOpened(groupNo);
  if (groupNo != 0) return;
  f_base->PlayAnimation("response");
  ConnectApplyForMatch();
}

// The invitation

void FriendBattleHost::ConnectApplyForMatch() {
  // Runs again when joining the friend has failed, so it turns on what JoinWhoAsksToo turned off
  // and starts the ten minutes afresh.
  SetCancelEnabled(true);
  for (const Footer::Button button : {Footer::Button::Auto, Footer::Button::Rule}) Work().footer->EnableButton(button);
  f_waitStartTime = Work().GetUnixTime();
  // An old invitation may lead nowhere. A friend who waits repeats it.
  Work().network->kelo->RemoveBattleMessage(f_friend->playerID);
  // The old invitation has to be gone before this first look, which could otherwise join by it at
  // once.
  OnStageEnterWait();
  const auto updated = KeloApplyForMatch::CallbackMethodStatusUpdated::Weak(
      this, [this](Status status, std::shared_ptr<Network::Player> player) { OnStatusUpdated(status, std::move(player)); });
  const auto& player = *Work().serverSaveData;
  // The builder keeps its own pointer to the game info, so a later swap of Work().gameInfo does
  // not reach this request. The selected team must exist, as the result of Find is dereferenced.
  const auto make = [friendID = f_friend->playerID, gameInfo = Work().gameInfo,
                     team = *player.teamDictionary.Find(player.GetSelectedTeamNo()),
                     updated] { return Network::MakeRequest<KeloApplyForMatch>(friendID, gameInfo, team, updated); };
  // The player has been told why.
  const auto ended = CallbackMethodConnectEnded::Weak(this, [this](bool success, Network::ErrorType, int32_t) {
    // After a cancel OnCanceled has planned its own Leave, and this must not leave a second time.
    if (!success && !f_canceled) Leave(EXIT_CODE_CANCEL);
  });
  Work().network->kelo->Request<KeloApplyForMatch>(make, {}, {.foreground = true, .ended = ended});
}

void FriendBattleHost::JoinWhoAsksToo() {
  Network::KeloManager& kelo = *Work().network->kelo;
  const ServerSaveData& player = *Work().serverSaveData;
  const auto& invitations = kelo.battleMessageList();
  // Of two who invite each other, the one with the lower ID goes: with 17 and 42, 17 joins and 42
  // goes on waiting. If both went, nobody would be there to meet. The friend's team card is itself
  // a child menu, so only a count above one means that something more, such as the rule dialog, is
  // open.
  const auto found = std::ranges::find(invitations, f_friend->playerID, &Network::KeloManager::BattleMessage::playerID);
  // Both know which of them goes to the other.
  if (found == invitations.end() || found->room.gameInfo->ruleIDs[0] != f_ruleID || player.playerID > f_friend->playerID ||
      !kelo.keloPrivateRoomMessage().IsRuninng() || GetNumChildMenus() > 1)
    return;
  // Set first: from here on OnStatusUpdated ignores an arrival and the footer's presses are
  // dropped.
  f_friendEntered = true;
  DisableAllButton();
  SetCancelEnabled(false);
  kelo.ConnectStageLeave();
  // The friend's game info takes over for the match. The callback keeps the player's own and puts
  // it back if joining fails.
  const std::shared_ptr<GameInfo> own = std::exchange(Work().gameInfo, found->room.gameInfo);
  const auto make = [invitation = *found, team = *player.teamDictionary.Find(player.GetSelectedTeamNo())] {
    return Network::MakeRequest<KeloPrivateStageEnter>(invitation, team);
  };
  const auto ended = CallbackMethodConnectEnded::Weak(this, [this, own, friend_ = found->player](bool success, Network::ErrorType, int32_t) {
    if (!success) {
      // The friend has called off meanwhile, and can still come here.
      f_friendEntered = false;
      Work().gameInfo = own;
      return ConnectApplyForMatch();
    }
    Playing().opponent = friend_;
    OnMatchingAnnounce();
  });
  kelo.Request<KeloPrivateStageEnter>(make, {}, {.foreground = true, .ended = ended});
}

void FriendBattleHost::OnStageEnterWait() {
  // Each look plans the next, so the chain ends once the friend has come or the wait is called
  // off. The flags are tested again below because JoinWhoAsksToo may have set f_friendEntered.
  if (!f_friendEntered && !f_canceled) JoinWhoAsksToo();
  if (f_friendEntered || f_canceled) return;
  // With a start at 1000 and the clock at 1075, 600 + 1000 - 1075 leaves 525 seconds, shown as
  // 08:45. A clock past the end gives 0 and calls off.
  const auto left = static_cast<int32_t>(
      std::max<int64_t>(TIME_FRIEND_BATTLE_STAGE_ENTER_TIME_OUT + f_waitStartTime - Work().GetUnixTime(), 0));
  f_base->SetText(engine::FormatText("{0:D2}:{1:D2}", left / 60, left % 60), "text_time");
  if (left > 0) EntryTimerEvent([this] { OnStageEnterWait(); }, TIME_STAGE_ENTER_WAIT_INTERVAL);
  else CallOff();
}

// CallOff has already set f_canceled, so the request that is cancelled here does not leave the
// screen from its own callback. The delay gives the cancel animation time to be seen.
void FriendBattleHost::OnCanceled() {
  if (f_ruleDialog != nullptr) f_ruleDialog->Close(true);
  Network::KeloManager& kelo = *Work().network->kelo;
  kelo.CancelConnect();
  kelo.ConnectStageLeave();
  EntryTimerEvent([this] { Leave(EXIT_CODE_CANCEL); }, TIME_CANCEL);
}

// The friend is there

void FriendBattleHost::OnStatusUpdated(Status status, std::shared_ptr<Network::Player> player) {
  // The exchange comes last, so another status or a cancelled wait does not touch the flag, and a
  // second arrival is dropped.
  if (status != Status::OpponentStageEnter || f_canceled || std::exchange(f_friendEntered, true)) return;
  DisableAllButton();
  SetCancelEnabled(false);
  // The ID is read before the player is moved away.
  Work().network->kelo->StartGame(player->playerID);
  Playing().opponent = std::move(player);
  // An open rule dialog has to go first; OnChildMenuExited then makes the announcement.
  if (f_ruleDialog != nullptr) f_ruleDialog->Close(true);
  else OnMatchingAnnounce();
}

void FriendBattleHost::OnMatchingAnnounce() {
  // Playing().opponent must be set by now, whichever side went to the other.
  Announce(*Playing().opponent);
  // The friend may have chosen another team meanwhile.
  f_friendTeamCard->ChangeTeam(Playing().opponent);
  FriendBattle::Start(*this);
}

void FriendBattleHost::OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {
  // Once the friend has come, a late press on Center must not call off the match.
  if (!f_friendEntered && GetNumChildMenus() <= 1) MatchingScreen::OnButtonDecidedOfFooter(button, buttonIndex);
}

void FriendBattleHost::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (f_friendEntered || f_canceled || GetNumChildMenus() > 1) return;
  if (button == Footer::Button::Auto) WorkArea::ChangePlayMode(false);
  if (button != Footer::Button::Rule) return;
  f_ruleDialog = CreateChildMenu(AddTask(MakeTask<FriendBattleRuleDialog>()), CHILD_MENU_FRIEND_BATTLE_RULE_DIALOG);
}

void FriendBattleHost::OnChildMenuExited(int32_t childMenuNo) {
  MatchingScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_FRIEND_BATTLE_RULE_DIALOG && f_friendEntered) OnMatchingAnnounce();
}

}  // namespace Orvane

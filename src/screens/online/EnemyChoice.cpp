/*
 * Searches for an opponent and ends with an exit code for the match or for home. When group 0 has
 * opened, the search begins; its result leads either through fetching the opponent's team and
 * saving, or straight to the announcement. There `Playing().opponent` decides: with a team in it
 * the match goes on, without one the game is cancelled. `f_canceled` makes sure that a result and
 * a cancel are not both acted upon.
 */
#include "screens/online/EnemyChoice.h"

#include "analytics/GameLog.h"
#include "analytics/HadoopLog.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/OtherPlayers.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Rankings.h"
#include "match/play/Playing.h"
#include "online/DefaultUserNames.h"
#include "online/KeloMeetings.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "repository/PublishedTeams.h"
#include "rules/GameInfo.h"

namespace Orvane {

using namespace Network::Connector;
using Network::IconType;
using Network::KeloManager;
using Network::MakeRequest;

namespace {

// In ticks: at 30 a second, the opponent is on show for two seconds.
constexpr int32_t ANNOUNCE_TIME = 60;

// `NextInt` takes the upper bound first. The list must not be empty, as its size less one is that
// bound.
template <class List>
const auto& Draw(const List& list) {
  return list[static_cast<size_t>(Random::NextInt(static_cast<int32_t>(list.size()) - 1, 0))];
}

}  // namespace

void EnemyChoice::OnAwake() {
  MatchingScreen::OnAwake();
  SetName("EnemyChoice");
}

void EnemyChoice::OnMenuSpriteSet() {
  MatchingScreen::OnMenuSpriteSet();
  const bool stadium = Work().gameInfo->stageInfo()->category == StageInfo::Category::Stadium;
  const auto trophy = TrophyOf(*Work().gameInfo);
  const auto& stickers = Data::GetMatchingStickerInfo();
  // The guests are made up, to have faces to show during the search. In a stadium their trophies
  // come from the player's own search range, elsewhere from the range of a class drawn for each.
  // Stickers go round: with three of them, guest 4 gets number 1. Without any, -1 is passed and
  // the division by zero is avoided.
  for (size_t i = 0; i < f_guests.size(); ++i) {
    const ClassInfo& other = *Draw(Data::GetClassInfoList());
    const int32_t numTrophies =
        stadium ? trophy->GetTrophiesInMatchingSearchRange() : Random::NextInt(other.trophyNumMax, other.trophyNumMin);
    ShowProfile(*f_guests[i], std::string(Draw(Network::DefaultUserNamesForDebug)), numTrophies,
                stickers.empty() ? -1 : stickers[i % stickers.size()]->ID);
  }
  ChangeWaitAnimationName(0, "search");
  Open();
}

void EnemyChoice::OnOpen(int32_t groupNo) {
  MatchingScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  Work().wipe->FadeIn(Wipe::PlayTime::LittleFast);
}

void EnemyChoice::OnOpened(int32_t groupNo) {
  MatchingScreen::OnOpened(groupNo);
  if (groupNo != 0) return;
  Search();
}

void EnemyChoice::OnClose(int32_t groupNo) {
  MatchingScreen::OnClose(groupNo);
  if (groupNo == 0) Work().wipe->FadeOut(Wipe::PlayTime::LittleFast);
}

// The search

void EnemyChoice::Search() {
  const auto gameInfo = Work().gameInfo;
  // In a soccer battle only the main members count towards the power by which the search is made,
  // otherwise the whole team.
  const bool battle = gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  const int32_t teamPower = TeamParam(Work().serverSaveData->GetSelectedTeamNo())
                                .CalcTeamPower(battle ? TeamParam::MemberCategory::Main : TeamParam::MemberCategory::All, true);
  // The request may report this late. Once `f_canceled` is set, the button must not come back to
  // life.
  const auto cancelEnabled = KeloRandomMatch::CallbackMethodCancelEnabled::Weak(this, [this](bool enabled) {
    if (!f_canceled) SetCancelEnabled(enabled);
  });
  const auto matched =
      engine::Delegate<void(KeloRandomMatch&)>::Weak(this, [this](KeloRandomMatch& search) { OnMatched(search); });
  Work().network->kelo->Request<KeloRandomMatch>([=] { return MakeRequest<KeloRandomMatch>(gameInfo, teamPower, cancelEnabled); },
                                                 matched, {.foreground = true, .iconType = IconType::Small});
}

// A result that arrives after a cancel is dropped. The first result sets the flag itself, so a
// second one is dropped too.
void EnemyChoice::OnMatched(const KeloRandomMatch& search) {
  // From now on nobody can call it off.
  if (std::exchange(f_canceled, true)) return;
  if (search.matched) MeetOpponent(search.opponentPlayerID);
  else OnMatchingAnnounce();
}

void EnemyChoice::MeetOpponent(int32_t playerID) {
  // The way out of each failure below: leave the shared stage, then go on with whatever opponent
  // is set. After a failed fetch that is the one from before; after a failed save it is already
  // the player just found.
  const auto playAlone = [this] {
    Work().network->kelo->ConnectStageLeave();
    OnMatchingAnnounce();
  };
  const auto get =
      MakeRequest<PlayerDataGet>(PlayerDataGet::Type::MultiBattle, Define::PRIMARY_KEY_LATEST, std::vector{playerID});
  ConnectServer(get, CallbackMethodConnectEnded::Weak(this, [this, get, playerID, playAlone](bool success, Network::ErrorType, int32_t) {
    if (!success || get->playerList.empty()) return playAlone();
    Playing().opponent = get->playerList.front();
    Network::UpdateEnemySaveData(*Playing().opponent);
    // The shared game starts only after the save has succeeded, so a failure here can still turn
    // to playing alone.
    SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this, playerID, playAlone](bool saved, Network::ErrorType, int32_t) {
      if (!saved) return playAlone();
      Work().network->kelo->StartGame(playerID);
      OnMatchingAnnounce();
    }));
  }), -1, IconType::Small);
}

namespace {
constexpr int32_t TICKS_A_SECOND = 30;

// The choice of log type below relies on this filter, as it treats whatever is not Ranking as
// Stadium. The time is in whole seconds: 95 ticks give 3.
void TellOfOpponent(int32_t matchingTime) {
  const StageCategory category = Work().gameInfo->stageInfo()->category;
  if (category != StageCategory::Ranking && category != StageCategory::Stadium) return;
  HadoopLog::AddMatch(
      category == StageCategory::Ranking ? HadoopLogType::StageRankingMatched : HadoopLogType::StageStadiumMatched,
      {.opponent = Playing().opponent.get(), .matchingTime = matchingTime});
}
}  // namespace

void EnemyChoice::OnMatchingAnnounce() {
  // Nobody is there, and no team that would play in somebody's place.
  if (Playing().opponent == nullptr) return GiveUp();
  // Nobody may cancel between the announcement and the exit that the timer brings.
  SetCancelEnabled(false);
  Announce(*Playing().opponent);
  TellOfOpponent(GetAliveTime() / TICKS_A_SECOND);
  EntryTimerEvent([this] { Leave(EXIT_CODE_GAME); }, ANNOUNCE_TIME);
}

void EnemyChoice::OnCanceled() {
  KeloManager& kelo = *Work().network->kelo;
  // The running connection is dropped before the backend hears of the cancel. Whether that request
  // succeeds makes no difference: `GiveUp` follows either way.
  kelo.CancelConnect();
  kelo.Request<KeloRandomMatchCancel>(MakeRequest<KeloRandomMatchCancel>, {},
                                      {.foreground = true, .ended = CallbackMethodConnectEnded::Weak(this, [this](bool, Network::ErrorType, int32_t) { GiveUp(); }), .iconType = IconType::Small});
}

void EnemyChoice::GiveUp() {
  // The result is ignored here as well, so that a failed request cannot keep the player on this
  // screen.
  ConnectServer(MakeRequest<GameCancel>(Work().gameInfo),
                CallbackMethodConnectEnded::Weak(this, [this](bool, Network::ErrorType, int32_t) { Leave(EXIT_CODE_HOME); }), -1,
                IconType::Small);
}

}  // namespace Orvane

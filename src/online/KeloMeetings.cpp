/*
 * Brings two players together in a relay stage by chaining KeloParts steps, each started from the
 * success handler of the one before. A random match goes from login to search, stage and greeting;
 * its failures end in leaving the stage and succeeding without a match. In a friend battle both
 * sides first check and publish a team. The inviter then enters a stage and sends its key and
 * server to the friend, who looks up that server, enters the stage and waits for the match to
 * begin.
 */
#include "online/KeloMeetings.h"

#include "analytics/GameLog.h"
#include "analytics/HadoopLog.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/OtherPlayers.h"
#include "backend/requests/PlayerDataRequests.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "partner/TimeFutures.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "repository/MasterData.h"
#include "repository/PublishedTeams.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using Code = KeloParts::ErrorCode;
using engine::FormatText;

namespace {

/// Games of different versions do not meet.
constexpr int32_t VERSION_BATTLE = 310'000;
// Form type and search number share one number as separate digit groups: type 2 with search number
// 3 gives 200300000. The search number has to stay below 1000 to keep out of the form's digits,
// and a type above 42 would overflow 32 bits.
constexpr uint32_t MATCH_TYPE_FORM = 100'000'000, MATCH_TYPE_CLASS = 100'000;
constexpr uint16_t NUM_PLAYERS = 2;
constexpr std::string_view STAGE_NAME_RANDOM_MACTH = "RamdomMatching/{0}_{1}",
                           STAGE_NAME_PRIVATE_MACTH = "PrivateRoom/{0}_{1}/{2}";
/// How long a guest waits for the host to begin.
constexpr double INTERVAL_TIME = 30;

// A negative power becomes 0, as the bare cast would turn -1 into 4294967295.
uint32_t ToAffinity(int32_t teamPower) { return static_cast<uint32_t>(std::max(teamPower, 0)); }

}  // namespace

// Somebody by chance

void KeloRandomMatch::OnStartConnect() {
  matched = false;
  // A failed login also goes through Connect_StageLeave and ends in success, so the caller has to
  // read `matched` to learn the outcome.
  TryChild<KeloLogin>([this](KeloLogin&) { Connect_MatchMakeStart(); }, [this](Failure&) { Connect_StageLeave(); });
}

Kelo::MatchRequest KeloRandomMatch::MakeWish() const {
  const StageInfo& stage = *f_gameInfo->stageInfo();
  const auto trophy = TrophyOf(*f_gameInfo);
  Kelo::MatchRequest wish;
  wish.Version = static_cast<uint32_t>(
      Work().network->masterData().GetNumber(Define::ExternalDefineParamType::SearchVersionBattle) + VERSION_BATTLE);
  wish.MatchType = static_cast<uint32_t>(+f_gameInfo->formMatchInfo.type) * MATCH_TYPE_FORM +
                   static_cast<uint32_t>(trophy->GetMatchingSearchNumber()) * MATCH_TYPE_CLASS;
  wish.MatchMinPlayers = wish.MatchMaxPlayers = NUM_PLAYERS;
  wish.PlayerAffinity = ToAffinity(f_teamPower);
  // A ranking stage is its own group, with a window relative to the team: power 5000 with offsets
  // -500 and 800 searches from 4500 to 5800.
  if (stage.category == StageInfo::Category::Ranking) {
    wish.PlayerGroup = static_cast<uint32_t>(stage.ID);
    wish.MatchMinPlayerAffinity = ToAffinity(f_teamPower + stage.minRealSearchTeamPowers);
    wish.MatchMaxPlayerAffinity = ToAffinity(f_teamPower + stage.maxRealSearchTeamPowers);
    return wish;
  }
  wish.PlayerGroup = static_cast<uint32_t>(stage.category);
  const auto& groups = Data::GetMultiTeamPowerGroupInfoList(f_teamPower, trophy->CanTeamPowerGroupDown());
  if (groups.empty()) return wish;
  // The window spans all groups, whatever their order: 2000 to 3500 and 1000 to 2000 together give
  // 1000 to 3500.
  wish.MatchMinPlayerAffinity = ToAffinity(std::ranges::min(groups, {}, &TeamPowerGroupInfo::minTeamPowers)->minTeamPowers);
  wish.MatchMaxPlayerAffinity = ToAffinity(std::ranges::max(groups, {}, &TeamPowerGroupInfo::maxTeamPowers)->maxTeamPowers);
  return wish;
}

void KeloRandomMatch::Connect_MatchMakeStart() {
  Await([this] { return Parts().ConnectRandomMatch(MakeWish()); },
        [this](const KeloParts::Opponent& found) {
          f_callbackMethodCancelEnabled(false);
          // Set as soon as somebody is found, so it can name a player who never came; only
          // `matched` tells that the two have met.
          opponentPlayerID = found.playerID;
          Connect_StageEnter(found);
        },
        [this](Failure&) {
          f_callbackMethodCancelEnabled(false);
          Connect_StageLeave();
        });
  // The search ends in a later KeloParts::OnUpdate, so this comes before the handlers above switch
  // cancelling off again.
  f_callbackMethodCancelEnabled(true);
}

void KeloRandomMatch::Connect_StageEnter(const KeloParts::Opponent& found) {
  // Both know the two in the same order.
  TryChild<KeloStageEnter>(
      [this, host = found.host](KeloStageEnter&) {
        // `host` is a copy because `found` is a reference that may be gone by the time the stage
        // is entered.
        Await([host] { return Parts().ConnectMatchRoomEnterCheck(host); },
              [this](auto&) {
                matched = true;
                SetSuccess();
              },
              [this](Failure&) { Connect_StageLeave(); });
      },
      [this](Failure&) { Connect_StageLeave(); }, FormatText(STAGE_NAME_RANDOM_MACTH, found.hostPlayerID, found.guestPlayerID),
      true, found.server);
}

void KeloRandomMatch::Connect_StageLeave() {
  TryChild<KeloStageLeave>([this](KeloStageLeave&) { SetSuccess(); }, [this](Failure&) { SetSuccess(); });
}

void KeloRandomMatchCancel::OnStartConnect() {
  // Makes the running search fail; KeloRandomMatch then takes its failure handler and succeeds
  // with `matched` false, so two requests end for one cancelled search.
  Await([] { return Parts().ConnectRandomMatchCancel(); }, [this](auto&) { SetSuccess(); },
        &KeloRandomMatchCancel::SetSuccessUnlessTimeOut);
}

// Friends

void FriendBattleConnector::OnStartConnect() {
  if (const auto fault = FindTeamFault(*f_teamEntity)) return SetError(*fault);
  f_teamEntity->selectedDate = startConnectTime;
  constexpr int32_t LATEST[] = {Define::PRIMARY_KEY_LATEST};
  UpdateMultiBattleDataAll(*f_teamEntity, LATEST, false);
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { OnTeamPublished(); });
}

void KeloApplyForMatch::OnTeamPublished() {
  // Both fields are set before the log entries below, which are given this same game info.
  f_gameInfo->host = true;
  f_gameInfo->requestKey = MatchRecord::MakeRequestKey();
  HadoopLog::AddMatch(HadoopLogType::StageFriendBattleRequestSent,
                      {.gameInfo = f_gameInfo.get(), .opponentPlayerID = f_playerID});
  HadoopLog::AddMatch(
      HadoopLogType::StageFriendBattleStart,
      {.gameInfo = f_gameInfo.get(), .team = GameStart::TeamOf(*f_gameInfo).get(), .opponentPlayerID = f_playerID});
  // The start time in the key gives a second invitation to the same friend a stage of its own.
  StartChild<KeloStageEnter>([this](KeloStageEnter&) { Invite(); },
                             FormatText(STAGE_NAME_PRIVATE_MACTH, Work().serverSaveData->playerID, f_playerID, startConnectTime),
                             true);
}

void KeloApplyForMatch::Invite() {
  KeloManager& manager = *Work().network->kelo;
  // Server and stage key are read here and not earlier, as KeloParts fills them in only when login
  // and stage entry have succeeded.
  const KeloPrivateRoomAdmin::Room room{f_playerID, Parts().GetCurrentServer(), Parts().GetCurrentStageKey(), f_gameInfo,
                                        startConnectTime};
  // The room starts to run only after the relay has taken the message, so a failed invitation
  // leaves no room to finish.
  Await([this, message = manager.WriteBattleMessage(room).Write()] { return Parts().ConnectUnicast(f_playerID, message, MessageEventType::BattleMessageSend); },
        [this, room](auto&) {
          Work().network->kelo->keloPrivateRoomMessage().Run(f_updated, room);
          SetSuccess();
        },
        [this](Failure& failure) {
          if (Is(failure, Code::NotFound)) SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_NOT_THERE));
          else SetError(failure);
        });
}

ErrorInfo::Table KeloApplyForMatch::CustomErrorInfos() {
  static const ErrorInfo ROWS[] = {{.apiType = ApiType::KeloApplyForMatch,
                                    .code = ErrorCode::Custom(CUSTOM_ERROR_ID_NOT_THERE),
                                    .textID = "FRIEND_VS_LOGIN_TIMEOUT"}};
  return ROWS;
}

ErrorInfo::Table KeloPrivateStageEnter::CustomErrorInfos() {
  static const ErrorInfo ROWS[] = {{.apiType = ApiType::KeloStageEnter,
                                    .code = ErrorCode::Custom(CUSTOM_ERROR_ID_STAGE_NOT_FOUND_UPDATE),
                                    .errorType = ErrorType::Update,
                                    .textID = "NETWORK_ERROR_STAGE_NOT_FOUND"}};
  return ROWS;
}

void KeloPrivateStageEnter::OnTeamPublished() {
  // Also of an invitation that leads nowhere.
  const KeloPrivateRoomAdmin::Room& room = f_battleMessage.room;
  HadoopLog::AddMatch(HadoopLogType::StageFriendBattleRequestStatus, {.gameInfo = room.gameInfo.get(),
                                                                      .opponentPlayerID = f_battleMessage.playerID(),
                                                                      .reply = MatchRecord::Reply::Accept,
                                                                      .createDate = room.createDate});
  HadoopLog::AddMatch(HadoopLogType::StageFriendBattleStart,
                      {.gameInfo = room.gameInfo.get(), .team = GameStart::TeamOf(*room.gameInfo).get(), .opponentPlayerID = f_battleMessage.playerID()});
  // The player's login goes to no server but the game's own, whatever the invitation says.
  Await([this] { return Parts().ConnectServerSearch(f_battleMessage.room.server); }, [this](auto&) { Connect_StageEnter(); },
        [this](Failure& failure) {
          // Only a server that is not listed proves the invitation dead and removes it; after a
          // timeout, say, it is kept.
          if (Is(failure, Code::NotFound)) SetErrorOfStageNotFound();
          else SetError(failure);
        });
}

void KeloPrivateStageEnter::Connect_StageEnter() {
  TryChild<KeloStageEnter>([this](KeloStageEnter&) { Connect_MatchCheck(); },
                           [this](Failure& failure) {
                             if (Is(failure, Code::NotFound)) SetErrorOfStageNotFound();
                             else SetError(failure);
                           },
                           f_battleMessage.room.stageKey, false, f_battleMessage.room.server);
}

void KeloPrivateStageEnter::Connect_MatchCheck() {
  // The future is completed by the room's status: GamePlay fulfils it, OpponentStageLeave fails
  // it, and other states leave it waiting until 30 seconds are over. With TrySet the first of
  // several states counts.
  const auto begin = [this] {
    const KvSystem::FutureCompletionSource<bool> begun;
    KeloPrivateRoomAdmin& room = Work().network->kelo->keloPrivateRoomMessage();
    room.Run(KeloPrivateRoomAdmin::CallbackMethodStatusUpdated([begun](KeloPrivateRoomAdmin::Status status, std::shared_ptr<Player>) {
               using enum KeloPrivateRoomAdmin::Status;
               if (status == GamePlay) begun.TrySetResult(true);
               if (status == OpponentStageLeave)
                 begun.TrySetException(std::make_exception_ptr(KeloParts::Error(Code::NotFound, 0)));
             }),
             f_battleMessage.room);
    // Sent after Run, so that the callback is already in place when the friend answers.
    room.SendMessageOfStageEnter();
    return KvSystem::Futures::Timeout(begun.Future, engine::TimeSpan::FromSeconds(INTERVAL_TIME))->Start();
  };
  Await(begin,
        [this](bool) {
          KeloManager& manager = *Work().network->kelo;
          manager.StartGame(f_battleMessage.playerID());
          manager.RemoveBattleMessage(f_battleMessage.playerID());
          SetSuccess();
        },
        [this](Failure&) { SetErrorOfStageNotFound(); });
}

void KeloPrivateStageEnter::SetErrorOfStageNotFound() {
  KeloManager& manager = *Work().network->kelo;
  // Server search, stage entry and match check all end here when the invitation leads nowhere, so
  // the cleanup also covers the case where this request has not run the room yet.
  manager.keloPrivateRoomMessage().Finish();
  manager.RemoveBattleMessage(f_battleMessage.playerID());
  SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_STAGE_NOT_FOUND_UPDATE));
}

}  // namespace Orvane::Network::Connector

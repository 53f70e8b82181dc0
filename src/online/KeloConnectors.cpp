/*
 * Talks to the relay in chains of asynchronous steps that end in SetSuccess or SetError. Larger
 * requests run smaller ones as children: entering a stage first logs in and then leaves the
 * present stage, and coming back after a lost connection takes either a login or a whole stage
 * entry. A timeout is kept apart from other failures throughout, because silence does not tell
 * what has become of the connection or the match.
 */
#include "online/KeloConnectors.h"

#include "backend/data/Reply.h"
#include "backend/requests/NetworkManager.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskLibrary.h"
#include "framework/WorkArea.h"
#include "online/KeloManager.h"
#include "relay/client/Client.h"
#include "relay/LoginToken.h"

#include <ctime>

namespace Orvane::Network::Connector {

using Code = KeloParts::ErrorCode;

KeloParts& KeloConnector::Parts() { return Work().network->kelo->keloParts(); }

bool KeloConnector::Is(const Failure& failure, Code code) { return failure.info.code == ErrorCode::Kelo(+code); }

void KeloConnector::SetSuccessUnlessTimeOut(Failure& failure) {
  // After a timeout nobody knows whether the step took effect, so it stays an error. Any other
  // failure counts as done.
  if (Is(failure, Code::TimeOut)) SetError(failure);
  else SetSuccess();
}

// Login

void KeloLogin::OnStartConnect() {
  const Kelo::Client* client = Parts().GetClient();
  if (client != nullptr && client->IsCreated()) return Connect_PingCheck();
  Await([] { return Parts().ConnectClientCreate(); }, &KeloLogin::Connect_StageServerSearch);
}

void KeloLogin::Connect_PingCheck() {
  Await([] { return Parts().ConnectPingCheck(); }, [this](auto&) { UpdateLogin(true); },
        [this](Failure& failure) {
          if (Is(failure, Code::TimeOut)) SetError(failure);
          else UpdateLogin(false);
        });
}

void KeloLogin::UpdateLogin(bool serverConnecting) {
  // Without a wanted server any live connection will do; with one, it has to be that very server.
  // Otherwise a login that still stands is given up before the next is made.
  if (serverConnecting && (!f_manual || Parts().GetCurrentServer() == f_server)) return SetSuccess();
  if (!Parts().IsConnected()) return Connect_StageServerSearch();
  StartChild<KeloLogout>([this](KeloLogout&) { Connect_StageServerSearch(); });
}

void KeloLogin::Connect_StageServerSearch() {
  // f_manual was settled by the address given at construction. Storing a found server in f_server
  // does not change it.
  if (f_manual) return Connect_StageSetverLogin();
  Await([] { return Parts().ConnectServerSearch(); }, [this](const Server& found) {
    f_server = found;
    Connect_StageSetverLogin();
  });
}

void KeloLogin::Connect_StageSetverLogin() {
  // What travels over a network is good for one login.
  const bool isHere = KvSystem::TalliskLibrary::Current().GetRelayUrl().empty();
  // A kept token is used again only while the relay URL is empty and the token has not ended. In
  // all other cases a new one is fetched and stored before the login goes on.
  if (isHere && !Kelo::LoginToken::HasEnded(Work().network->userToken, std::time(nullptr))) return Connect_Login();
  Call(KvSystem::TalliskGameServerLinkage::GetLinkagePlayerToken(), [this](const engine::Json& reply) {
    Work().network->userToken = KvSystem::ReplyText(reply["tallisk_player_game_linkage_token"]);
    Connect_Login();
  });
}

void KeloLogin::Connect_Login() {
  Await([this] { return Parts().ConnectServerLogin(f_server); }, [this](auto&) { SetSuccess(); });
}

void KeloLogout::OnStartConnect() {
  if (!Parts().IsConnected()) return SetSuccess();
  Await([] { return Parts().ConnectServerLogout(); }, [this](auto&) { SetSuccess(); }, &KeloLogout::SetSuccessUnlessTimeOut);
}

// Stages

void KeloStageEnter::OnStartConnect() {
  // Leaving comes after the login, as KeloStageLeave does nothing without a connection. An empty
  // f_server leaves the choice of server to the login.
  StartChild<KeloLogin>([this](KeloLogin&) { StartChild<KeloStageLeave>([this](KeloStageLeave&) { Connect_StageEnter(); }); },
                        f_server);
}

void KeloStageEnter::Connect_StageEnter() {
  // RejectedByClient sends the request back to its first step, so login and leaving are gone
  // through again with the same stage key. Other failures end it.
  Await([this] { return Parts().ConnectStageEnter(f_stageKey, f_stageAutoCreate); }, [this](auto&) { SetSuccess(); },
        [this](Failure& failure) {
          // The connection broke meanwhile.
          if (Is(failure, Code::RejectedByClient)) OnStartConnect();
          else SetError(failure);
        });
}

void KeloStageLeave::OnStartConnect() {
  if (!Parts().IsConnected()) return SetSuccess();
  Await([] { return Parts().ConnectStageLeave(); }, [this](auto&) { SetSuccess(); }, &KeloStageLeave::SetSuccessUnlessTimeOut);
}

// Checks

void KeloStageMemberCheck::OnStartConnect() {
  Await([] { return Parts().ConnectStageGetInWorld(Parts().GetCurrentStageKey()); }, &KeloStageMemberCheck::OnListed,
        [this](Failure& failure) {
          // A timeout proves nothing about the match, which goes on until a later check gets an
          // answer.
          if (!Is(failure, Code::TimeOut)) Work().network->kelo->EndGame(false);
          SetError(failure);
        });
}

void KeloStageMemberCheck::OnListed(const Kelo::StageWithServerSet& stages) {
  KeloManager& manager = *Work().network->kelo;
  const auto& list = stages.StageWithServers;
  // No listed stage counts as 0 players, and a stage without a number as 2. So 0 ends the match
  // without putting it down to the opponent, 1 calls for a ping first, and 2 or more change
  // nothing.
  const uint32_t players = list.empty() ? 0 : list[0].Stage.NumPlayers.value_or(2);
  if (players == 0) manager.EndGame(false);
  if (players != 1) return SetSuccess();
  // Alone in the stage. The opponent has gone, unless the list is older than a broken line of our own.
  Await([] { return Parts().ConnectPingCheck(); },
        [this](auto&) {
          Work().network->kelo->EndGame(true);
          SetSuccess();
        },
        [this](Failure& failure) {
          // The broken line is our own, so the match ends without the opponent being marked as
          // gone.
          if (!Is(failure, Code::TimeOut)) Work().network->kelo->EndGame(false);
          SetError(failure);
        });
}

void KeloReturnProcessing::OnStartConnect() {
  Await([] { return Parts().ConnectPingCheck(); }, [this](auto&) { SetSuccess(); },
        [this](Failure& failure) {
          KeloManager& manager = *Work().network->kelo;
          // During a match no new login is tried, and after a timeout the connection may still
          // stand.
          if (manager.CanPlay() || Is(failure, Code::TimeOut)) return SetError(failure);
          // Taken before the login starts, so that the game returns to the server it was at. An
          // invitation names this address together with the stage key, so a waiting room has to
          // come back under both.
          const Server server = Parts().GetCurrentServer();
          if (manager.keloPrivateRoomMessage().IsRuninng())
            StartChild<KeloStageEnter>([this](KeloStageEnter&) { SetSuccess(); }, Parts().GetCurrentStageKey(), true, server);
          else StartChild<KeloLogin>([this](KeloLogin&) { SetSuccess(); }, server);
        });
}

}  // namespace Orvane::Network::Connector

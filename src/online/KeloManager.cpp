/*
 * Runs matches against other players: a queue of relay requests, the messages of other games, and
 * the start and end of play. A tick first moves the queue on, then takes in messages, has new
 * invitations checked against the list of friends, and now and then asks whether both players are
 * still in the stage. While f_serverConnector is set, it belongs to the first entry of the queue,
 * and Finish and CancelConnect remove the two together. The end of a match can be noticed in
 * several places, and the first to call EndGame decides how it is remembered.
 */
#include "online/KeloManager.h"

#include "backend/requests/FriendRequests.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "online/KeloConnectors.h"
#include "player/NetworkPlayer.h"
#include "player/ServerSaveData.h"
#include "relay/client/Client.h"
#include "repository/PlayerData.h"
#include "repository/PlayerTables.h"
#include "rules/GameInfo.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane::Network {

using engine::Json;
using Members = std::vector<engine::JsonMember>;

namespace {

// Ticks between two checks.
constexpr int32_t MEMBER_CHECK_INTERVAL = 150, RETURN_PROCESSING_INTERVAL = 450;
/// Seconds for which an invitation is good.
constexpr int64_t BATTLE_MESSAGE_LIFETIME = 600;
/// The longest half, in seconds.
constexpr int32_t LONGEST_TIME = 3600;

/// Only what lies between 0 and `last`.
template <class T>
void Take(T& value, const Json& json, T last) {
  // What is missing or no number reads as -1 and leaves the value alone, as does anything beyond
  // the limit: with a limit of 3600, 3600 is taken and 3601 is not. The comparison uses 64 bits,
  // before the cast could cut a large number down to one that seems to fit.
  const int64_t number = json.AsInteger(-1);
  if (number >= 0 && number <= static_cast<int64_t>(last)) value = static_cast<T>(number);
}

}  // namespace

// Defined here and not in the header, which only declares FriendGet although it is held as a
// member.
KeloManager::KeloManager() = default;
KeloManager::~KeloManager() = default;

void KeloManager::OnAwake() {
  SetName("KeloManager");
  SetPauseMask(64);
  f_keloParts = MakeTask<KeloParts>();
  f_keloPrivateRoomAdmin = MakeTask<KeloPrivateRoomAdmin>();
  // The callback reads the opponent's ID at each sending, so the same object serves one match
  // after another. Its second callback ends the match without marking the opponent as gone.
  f_multiBattleDataAdmin = MakeTask<MultiBattleDataAdmin>(
      [this](const std::string& record) {
        return f_keloParts->Unicast(f_currentOpponentPlayerID, record, MessageEventType::BattleData);
      },
      [this] { EndGame(false); });
  AddTask(f_keloParts, this);
  AddTask(f_keloPrivateRoomAdmin, this);
  AddTask(f_multiBattleDataAdmin, this);
}

void KeloManager::OnUpdate() {
  // Messages are taken in before CheckInvitations, so an invitation can set off the request for
  // friends in the tick in which it arrives. The queue comes first, so what the later steps add to
  // it starts in the next tick at the earliest.
  UpdateConnect();
  ReceiveEvents();
  CheckInvitations();
  CheckMembers();
  // The counter stands still while there is no home screen and goes on from where it was, so the
  // 450 ticks need not follow one another.
  if (Screens().home && ++f_regularlyReturnProcessingIntervalCounter >= RETURN_PROCESSING_INTERVAL) {
    f_regularlyReturnProcessingIntervalCounter = 0;
    ConnectReturnProcessing();
  }
}

// Requests

void KeloManager::Login(Manner manner) { Login(Server(), std::move(manner)); }

void KeloManager::Login(const Server& server, Manner manner) {
  // The factory holds its own copy of the server, because it is called only when the entry's turn
  // comes and the caller's object may be gone by then.
  Request<Connector::KeloLogin>([server] { return MakeRequest<Connector::KeloLogin>(server); }, {}, std::move(manner));
}

void KeloManager::Logout(Manner manner) {
  Request<Connector::KeloLogout>(MakeRequest<Connector::KeloLogout>, {}, std::move(manner));
  f_keloPrivateRoomAdmin->Finish();
}

void KeloManager::ConnectStageLeave(Manner manner) {
  // The guest need not come any more.
  if (f_keloPrivateRoomAdmin->IsRuninng()) {
    // The guest's ID is read from the room and the message sent before Finish closes the room. The
    // leave request is queued only after that.
    f_keloParts->Unicast(f_keloPrivateRoomAdmin->GetRoom().opponentPlayerID, "{}", MessageEventType::BattleMessageCancel);
    f_keloPrivateRoomAdmin->SendMessage(KeloPrivateRoomAdmin::SendStatus::StageLeave);
    f_keloPrivateRoomAdmin->Finish();
  }
  Request<Connector::KeloStageLeave>(MakeRequest<Connector::KeloStageLeave>, {}, std::move(manner));
}

void KeloManager::ConnectReturnProcessing(Manner manner) {
  // A running request keeps its place at the front of the list, so this finds one that is under
  // way as well as one that waits. Repeated calls therefore do not pile up.
  if (f_gamePlaying || std::ranges::any_of(f_connectionInfoList, &ConnectionInfo::returnProcessing)) return;
  Request<Connector::KeloReturnProcessing>(MakeRequest<Connector::KeloReturnProcessing>, {}, std::move(manner));
  // Request appends its entry, so the last one is the one just made.
  f_connectionInfoList.back().returnProcessing = true;
}

void KeloManager::Queue(ConnectionInfo info) { f_connectionInfoList.push_back(std::move(info)); }

void KeloManager::CancelConnect() {
  const auto isAsked = [](const ConnectionInfo& info) { return info.manner.foreground; };
  // Has to be known before the erasing, which may take away the front entry. If a background
  // request is running, it stays in front and only the foreground entries behind it go. The
  // callbacks of dropped entries are not called.
  const bool running = f_serverConnector != nullptr && isAsked(f_connectionInfoList.front());
  std::erase_if(f_connectionInfoList, isAsked);
  if (!running) return;
  // The member is emptied before the request is cancelled, so an end that is reported meanwhile
  // finds no connector in Finish and cannot remove the next entry.
  const engine::Own<ServerConnector> request = std::exchange(f_serverConnector, nullptr);
  request->Cancel();
  Work().network->CancelConnect(*request);
}

void KeloManager::UpdateConnect() {
  if (f_connectionInfoList.empty()) return;
  // An entry without a connector has not been started. Starting it is all that happens in this
  // tick.
  if (!f_serverConnector) return Start();
  ServerConnector& request = *f_serverConnector;
  if (f_connectionInfoList.front().manner.foreground) {
    // A failure of another request may have emptied that queue.
    if (!Work().network->IsQueued(request)) Finish(false, ErrorType::None);
    return;
  }
  if (request.IsRunning()) return;
  const Failure* failure = request.GetFailure();
  const bool again = failure != nullptr && failure->info.YesBehavior().type == BehaviorType::Retry;
  // Nobody is asked about a background request, so it takes an offered retry by itself, but only
  // while nothing waits behind it. With a second entry in the queue it ends as failed and makes
  // room.
  if (again && f_connectionInfoList.size() == 1) request.Retry();
  else Finish(request.IsSuccess(), ErrorType::None);
}

void KeloManager::Start() {
  const ConnectionInfo& info = f_connectionInfoList.front();
  // A copy, because Finish removes the queue entry that info refers to.
  const Manner manner = info.manner;
  f_serverConnector = info.make();
  if (!manner.foreground) return f_serverConnector->StartConnect(Work().GetUnixTime(), false);
  const auto ended = [this](bool success, ErrorType errorType, int32_t) { Finish(success, errorType); };
  Work().network->RequestToServer(NetworkManager::CallbackMethodConnectEnded::Weak(this, ended), manner.connectionNumber,
                                  f_serverConnector, manner.iconType, manner.pause);
}

void KeloManager::Finish(bool success, ErrorType errorType) {
  // None is left when the request was dropped.
  if (f_connectionInfoList.empty() || !f_serverConnector) return;
  // The entry and the connector are taken out before any callback runs, so a callback can queue
  // another request or cancel without touching this one. The local request keeps the connector
  // alive until both callbacks are through.
  const ConnectionInfo ended = std::move(f_connectionInfoList.front());
  f_connectionInfoList.pop_front();
  const engine::Own<ServerConnector> request = std::exchange(f_serverConnector, nullptr);
  if (success) ended.succeeded(*request);
  ended.manner.ended(success, errorType, ended.manner.connectionNumber);
}

// The match

void KeloManager::StartGame(int32_t opponentPlayerID) {
  // Set before Run, since the sending callback made in OnAwake reads it.
  f_currentOpponentPlayerID = opponentPlayerID;
  f_multiBattleDataAdmin->Run();
  f_keloPrivateRoomAdmin->Finish();
  f_gamePlaying = true;
  f_opponentDisconnected = false;
  // Counting from zero puts the first member check 150 ticks after the start.
  f_keloStageMemberCheckIntervalCounter = 0;
  if (Work().gameInfo) Work().gameInfo->battleMatchedType = Define::BattleMatchedType::Reality;
}

void KeloManager::EndGame(bool opponentDisconnected) {
  // Later calls for the same match end here. If the opponent's leaving has called EndGame(true), a
  // failing data line that then calls EndGame(false) no longer changes what
  // IsDisconnectedByOpponent tells.
  if (!f_gamePlaying) return;
  f_multiBattleDataAdmin->Stop();
  f_gamePlaying = false;
  f_opponentDisconnected = opponentDisconnected;
  // From here on battle data and departures of the old opponent no longer count.
  f_currentOpponentPlayerID = -1;
  // What it finds out belongs to this match.
  if (f_keloStageMemberCheck) f_keloStageMemberCheck->Cancel();
  f_keloStageMemberCheck = nullptr;
  ConnectStageLeave();
}

void KeloManager::OnPlayerLeftStage(const Kelo::StagePlayer& player) {
  // The relay names players by text, so the number is turned into text for the comparison.
  if (player.PlayerId == engine::ToText(f_currentOpponentPlayerID)) EndGame(true);
}

void KeloManager::CheckMembers() {
  if (!f_gamePlaying || ++f_keloStageMemberCheckIntervalCounter < MEMBER_CHECK_INTERVAL) return;
  // Reset even when the last check is still running: that turn is skipped, and the next comes
  // after another 150 ticks. The check is started directly and not through the queue, so waiting
  // requests do not hold it up.
  f_keloStageMemberCheckIntervalCounter = 0;
  if (f_keloStageMemberCheck && f_keloStageMemberCheck->IsRunning()) return;
  f_keloStageMemberCheck = MakeRequest<Connector::KeloStageMemberCheck>();
  f_keloStageMemberCheck->StartConnect(Work().GetUnixTime(), false);
}

// What other games say

void KeloManager::ReceiveEvents() {
  std::erase_if(f_receivedBattleMessageList, [now = Work().GetUnixTime()](const BattleMessage& message) {
    // An invitation made at 1000 is kept up to and including 1600 and goes at 1601. This runs in
    // each tick, even when the receive interval is not over or there is no connection.
    return message.room.createDate + BATTLE_MESSAGE_LIFETIME < now;
  });
  if (!f_receiveInterval.IsOver()) return;
  // Greetings last from one reception to the next. They are cleared before the connection is
  // looked at, so none are left over from a lost one.
  f_keloParts->greetings.clear();
  if (!f_keloParts->IsConnected()) return;
  // Stage keys called off during this reception. An invitation to the same stage that is read
  // later in the same loop is ignored, while the next reception starts with an empty list.
  std::vector<std::string> canceledStageKeys;
  Kelo::Client& client = *f_keloParts->GetClient();
  while (client.CanReceive()) {
    const Kelo::Event event = client.Receive();
    const auto senderID = engine::ParseNumber<int32_t>(event.SenderId);
    // Passes over senders whose ID is no number, and whatever this player has sent.
    if (!senderID || *senderID == Work().serverSaveData->playerID) continue;
    const auto envelope = Json::Parse({reinterpret_cast<const char*>(event.Body.data()), event.Body.size()});
    if (!envelope) continue;
    // A missing type becomes -1 and falls through to the default case of OnMessage.
    OnMessage(*senderID, static_cast<MessageEventType>((*envelope)["eventType"].AsInteger(-1)), (*envelope)["body"].AsText(""),
              canceledStageKeys);
  }
  f_multiBattleDataAdmin->SendBackRoundTripTime();
}

void KeloManager::OnMessage(int32_t senderID, MessageEventType type, const std::string& body,
                            std::vector<std::string>& canceledStageKeys) {
  switch (type) {
    case MessageEventType::RandomMatch: return f_keloParts->greetings.push_back(body);
    case MessageEventType::PrivateRoom:
      if (const auto message = Json::Parse(body)) f_keloPrivateRoomAdmin->AnalyzeMessage(senderID, *message);
      return;
    case MessageEventType::BattleData:
      // Data from an earlier opponent, or from anybody else in the stage, must not get into the
      // running match.
      if (f_gamePlaying && senderID == f_currentOpponentPlayerID) f_multiBattleDataAdmin->Receive(body);
      return;
    case MessageEventType::BattleMessageCancel:
      // The keys have to be noted before RemoveBattleMessage erases the entries that hold them.
      for (const auto* list : {&f_receivedBattleMessageList, &f_uncheckedBattleMessageList})
        for (const BattleMessage& listed : *list)
          if (listed.playerID() == senderID) canceledStageKeys.push_back(listed.room.stageKey);
      return RemoveBattleMessage(senderID);
    case MessageEventType::BattleMessageSend:
    case MessageEventType::BattleMessageUpdate: {
      auto message = ReadBattleMessage(body, senderID);
      if (!message || std::ranges::find(canceledStageKeys, message->room.stageKey) != canceledStageKeys.end()) return;
      // An update only fills a gap, for a game that has no invitation from this sender. It is
      // refused from the very second in which the 600 seconds are full, while a listed invitation
      // lasts one second longer. A newly sent invitation replaces the listed one.
      if (type == MessageEventType::BattleMessageUpdate) {
        const auto isListed = [senderID](const std::vector<BattleMessage>& list) {
          return std::ranges::count(list, senderID, &BattleMessage::playerID) > 0;
        };
        if (isListed(f_receivedBattleMessageList) || isListed(f_uncheckedBattleMessageList) ||
            message->room.createDate + BATTLE_MESSAGE_LIFETIME <= Work().GetUnixTime())
          return;
      } else {
        // Whoever has just become a friend is not on a list that was kept.
        Connector::FriendGet::ClearCache();
      }
      // Keeps the lists at one invitation for each sender. The new one goes to the end and has to
      // pass the check of friends again, even if its forerunner had passed.
      RemoveBattleMessage(senderID);
      // It came through the relay at which he waits, and he may reach that by another address.
      message->room.server = f_keloParts->GetCurrentServer();
      f_uncheckedBattleMessageList.push_back(std::move(*message));
      return;
    }
    default: return;
  }
}

/// Only friends are heard: nobody who has been blocked, and no stranger.
void KeloManager::CheckInvitations() {
  // One request serves all that waits. Invitations that arrive while it runs join the unchecked
  // list and are judged by the same answer.
  if (f_friendGet == nullptr && !f_uncheckedBattleMessageList.empty()) {
    f_friendGet = MakeRequest<Connector::FriendGet>(false, false);
    f_friendGet->StartConnect(Work().GetUnixTime(), false);
  }
  if (f_friendGet == nullptr || f_friendGet->IsRunning()) return;
  // Emptying the member lets the next invitation start a new request, whether this one succeeded
  // or not.
  const engine::Own<Connector::FriendGet> friends = std::exchange(f_friendGet, nullptr);
  // Without an answer it is dropped. The friend who waits repeats it.
  for (BattleMessage& message : std::exchange(f_uncheckedBattleMessageList, {}))
    if (friends->IsSuccess() && friends->IsFriend(message.playerID())) f_receivedBattleMessageList.push_back(std::move(message));
}

void KeloManager::RemoveBattleMessage(int32_t playerID) {
  for (auto* list : {&f_receivedBattleMessageList, &f_uncheckedBattleMessageList})
    std::erase_if(*list, [playerID](const BattleMessage& message) { return message.playerID() == playerID; });
}

// The counterpart of ReadBattleMessage, so keys and nesting have to agree in both. Note that
// requestKey stands beside gameInfo and not within it. The room must have its gameInfo, which is
// used without a check.
Json KeloManager::WriteBattleMessage(const KeloPrivateRoomAdmin::Room& room) const {
  const Server& server = f_keloParts->GetCurrentServer();
  const GameInfo& gameInfo = *room.gameInfo;
  const FormMatchInfo& form = gameInfo.formMatchInfo;
  const VictoryConditionInfo& victory = gameInfo.victoryConditionInfo;
  const auto toList = [](const auto& numbers) { return std::vector<Json>(numbers.begin(), numbers.end()); };
  const Members formMatchInfo{{"type", +form.type},
                              {"firstHalfDisplayTime", form.firstHalfDisplayTime},
                              {"firstHalfRealTime", form.firstHalfRealTime},
                              {"secondHalfDisplayTime", form.secondHalfDisplayTime},
                              {"secondHalfRealTime", form.secondHalfRealTime}};
  const Members match{{"stageID", gameInfo.stageInfo()->ID},
                      {"fieldID", gameInfo.fieldID},
                      {"formMatchInfo", formMatchInfo},
                      {"victoryConditionInfo", Members{{"type", +victory.type}, {"params", toList(victory.param)}}},
                      {"ruleIDs", toList(gameInfo.ruleIDs)}};
  Json message = Members{{"sentPlayerID", Work().serverSaveData->playerID},
                         {"port", server.port},
                         {"address", server.address},
                         {"stageKey", room.stageKey},
                         {"createDate", room.createDate},
                         {"requestKey", gameInfo.requestKey},
                         {"gameInfo", match}};
  WriteBattleTeam(message);
  return message;
}

void KeloManager::WriteBattleTeam(Json& message) const {
  namespace Tables = T3K::PlayerData;
  const auto& context = Work().network->playerData().context;
  const auto write = [&]<class Table>(const char* name) {
    Json rows = Json::Object();
    // Without published data the table still appears under its name, as an empty object. A row
    // that exists is stored under the key "0".
    if (const auto row = context ? context->template Table<Table>().GetEntry(Define::PRIMARY_KEY_LATEST) : nullptr)
      rows.Set("0", row->ToDict());
    message.Set(name, std::move(rows));
  };
  // The table type appears in no argument, so it cannot be deduced and has to be given by calling
  // the operator by name.
  write.template operator()<Tables::MultiBattle>("MultiBattle");
  write.template operator()<Tables::MultiBattleCharacter>("MultiBattleCharacter");
  write.template operator()<Tables::MultiBattleBoard>("MultiBattleBoard");
}

std::optional<KeloManager::BattleMessage> KeloManager::ReadBattleMessage(const std::string& text, int32_t sentPlayerID) {
  const auto parsed = Json::Parse(text);
  // The ID in the text must be the one that the relay gave for the sender, so a message cannot
  // invite in the name of another player.
  if (!parsed || (*parsed)["sentPlayerID"].AsInteger(-1) != sentPlayerID) return std::nullopt;
  const Json& message = *parsed;
  const Json& match = message["gameInfo"];
  const auto stageID = static_cast<int32_t>(match["stageID"].AsInteger(-1));
  // Only a stage that this game knows and that belongs to the Friend category is accepted. The
  // lookup comes before GameInfo is built from the ID.
  if (Data::GetStageInfo(stageID, Define::DifficultyLevel::Lv1) == nullptr ||
      StageInfo::GetCategory(stageID) != StageInfo::Category::Friend)
    return std::nullopt;

  // Starts with the values of the stage and then lays the message over them, so fields that are
  // missing or out of range keep a usable value.
  const auto gameInfo = std::make_shared<GameInfo>(stageID, Define::DifficultyLevel::Lv1);
  // What another version of the game may not know stays as the stage has it.
  const auto fieldID = static_cast<int32_t>(match["fieldID"].AsInteger(-1));
  if (Data::GetFieldInfo(fieldID) != nullptr) gameInfo->fieldID = fieldID;
  gameInfo->requestKey = message["requestKey"].AsText("");
  const Json& form = match["formMatchInfo"];
  // The named enumerator is the highest value taken. If the enumeration grows beyond it, this
  // limit has to follow, or the new types are passed over.
  Take(gameInfo->formMatchInfo.type, form["type"], Define::FormMatchType::ItemCollect);
  Take(gameInfo->formMatchInfo.firstHalfDisplayTime, form["firstHalfDisplayTime"], LONGEST_TIME);
  Take(gameInfo->formMatchInfo.firstHalfRealTime, form["firstHalfRealTime"], LONGEST_TIME);
  Take(gameInfo->formMatchInfo.secondHalfDisplayTime, form["secondHalfDisplayTime"], LONGEST_TIME);
  Take(gameInfo->formMatchInfo.secondHalfRealTime, form["secondHalfRealTime"], LONGEST_TIME);
  Take(gameInfo->victoryConditionInfo.type, match["victoryConditionInfo"]["type"], Define::VictoryCondition::NotScored);
  // The loop is bound by the size of our own array, so a longer list in the message is cut off and
  // cannot write past the end.
  for (size_t i = 0; i < gameInfo->victoryConditionInfo.param.size(); ++i)
    gameInfo->victoryConditionInfo.param[i] = static_cast<int32_t>(match["victoryConditionInfo"]["params"][i].AsInteger());
  for (size_t i = 0; i < gameInfo->ruleIDs.size(); ++i)
    gameInfo->ruleIDs[i] = static_cast<int32_t>(match["ruleIDs"][i].AsInteger(-1));

  // The sender's time is kept, so a repeated invitation does not gain a new lifetime by arriving
  // late. Its age is measured against the receiver's GetUnixTime.
  const int64_t createDate = message["createDate"].AsInteger();
  const Server server{message["address"].AsText(""), static_cast<int32_t>(message["port"].AsInteger(-1))};
  // The player is built from the whole message, because the tables of WriteBattleTeam lie at its
  // top level. OnMessage later replaces the server given here with the current one.
  return BattleMessage{{sentPlayerID, server, message["stageKey"].AsText(""), gameInfo, createDate},
                       std::make_shared<Player>(sentPlayerID, Define::PRIMARY_KEY_LATEST, createDate, message)};
}

}  // namespace Orvane::Network

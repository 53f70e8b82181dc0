/*
 * Runs the game's relay calls as a queue of steps, one at a time. The Connect methods push an
 * entry and return its future; OnUpdate polls the front entry once per tick until it returns true
 * or throws, and only then turns to the next. Steps that are a single client request go through
 * Call, and Check turns a failed status into an Error. The client has to be created before login,
 * and the login and stage steps record the server and key that others read. Broadcast and Unicast
 * bypass the queue.
 */
#include "online/KeloParts.h"

#include "backend/requests/NetworkManager.h"
#include "backend/sdk/TalliskLibrary.h"
#include "engine/Json.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "online/KeloManager.h"
#include "player/ServerSaveData.h"
#include "relay/client/Client.h"
#include "relay/client/ServerDirectory.h"

#include <algorithm>

namespace Orvane::Network {

using Kelo::Status;

namespace {

constexpr uint64_t DIRECTORY_TIME_OUT = 30'000;  // milliseconds
constexpr uint32_t TIME_OUT_MATCHING = 5;
constexpr uint32_t AVATAR_EVENT_PUBLISH_CYCLE = 1000;
// Ticks.
constexpr int32_t MATCH_NOTICE_TIME_OUT = 450, TIME_OUT_MATCH_ROOM_ENTER_CHECK = 300;
// How two games greet each other in the stage of their match.
constexpr std::string_view IN_STAGE_HOST = "IN_STAGE_HOST", IN_STAGE_GUEST = "IN_STAGE_GUEST";

std::string OwnID() { return engine::ToText(Orvane::Work().serverSaveData->playerID); }

std::string Envelope(const std::string& message, MessageEventType type) {
  return engine::Json(std::vector<engine::JsonMember>{{"eventType", +type}, {"body", message}}).Write();
}

std::optional<KeloParts::Server> ToServer(std::string_view hostAndPort) {
  const size_t colon = hostAndPort.find(':');
  if (colon == std::string_view::npos) return std::nullopt;
  const auto port = engine::ParseNumber<int32_t>(hostAndPort.substr(colon + 1));
  if (!port) return std::nullopt;
  return KeloParts::Server{std::string(hostAndPort.substr(0, colon)), *port};
}

}  // namespace

KeloParts::Error::Error(ErrorCode code, int32_t number) : runtime_error(engine::ToText(number)), code(code) {}

KeloParts::KeloParts() = default;
KeloParts::~KeloParts() = default;

void KeloParts::OnAwake() {
  SetName("KeloParts");
  SetPauseMask(64);
}

// Steps

void KeloParts::OnUpdate() {
  if (f_steps.empty()) return;
  // Whoever hears of the end may ask for more.
  const Entry& step = f_steps.front();
  // Takes the step off the queue and resets the clock before its callback runs, so that whatever
  // comes next starts at time 0. After that `step` refers to a removed entry and must not be used.
  const auto end = [this] {
    const Entry ended = std::move(f_steps.front());
    f_steps.pop_front();
    f_time = 0;
    return ended;
  };
  try {
    // The first call gets 0, which the steps take as the sign to start their request; an
    // unfinished step stays in front and holds up the rest.
    if (!step.work(f_time++)) return;
  } catch (const Error&) {
    return end().failed(std::current_exception());
  }
  end().succeeded();
}

template <class T>
KeloParts::Step<T> KeloParts::Queue(std::shared_ptr<T> result, Work work) {
  const KvSystem::FutureCompletionSource<T> source;
  f_steps.push_back({std::move(work), [source, result] { source.TrySetResult(std::move(*result)); },
                     [source](std::exception_ptr error) { source.TrySetException(error); }});
  return source.Future;
}

template <class T>
KeloParts::Step<T> KeloParts::Call(Mode mode, std::function<std::shared_ptr<Kelo::Request<T>>()> start,
                                   std::function<void()> succeeded) {
  const auto result = std::make_shared<T>();
  // `request` lives in the lambda between ticks: tick 0 sets it, later ticks poll it. Without a
  // response the result stays default-constructed. `succeeded` runs before the future completes,
  // so the stage key, for one, is up to date when the caller hears of it.
  return Queue<T>(result, [=, this, request = std::shared_ptr<Kelo::Request<T>>()](int32_t time) mutable {
    Client(mode);
    if (time == 0) request = start();
    if (!request->IsDone()) return false;
    Check(mode, request->StatusCode);
    if (request->Response) *result = std::move(*request->Response);
    if (succeeded) succeeded();
    return true;
  });
}

Kelo::Client& KeloParts::Client(Mode mode) const {
  if (!f_client) Check(mode, Status::UnknownError);
  return *f_client;
}

void KeloParts::Check(Mode mode, Status status) {
  if (status == Status::Success) return;
  // Leaving a stage counts as done whatever the relay answers, short of a timeout; a logout that
  // the client itself rejects passes too.
  if (mode == Mode::StageLeave && status != Status::Timeout) return;
  if (mode == Mode::ServerLogout && status == Status::RejectedByClient) return;
  ErrorCode code = ErrorCode::None;
  if (status == Status::Timeout) code = ErrorCode::TimeOut;
  else if ((mode == Mode::StageEnter || mode == Mode::Unicast) && status == Status::NotFound) code = ErrorCode::NotFound;
  else if (mode == Mode::StageEnter && status == Status::RejectedByClient) code = ErrorCode::RejectedByClient;
  // The numbers of the client's own answers would not fit behind the step's.
  const uint32_t number = status < Status::ClientFlag ? +status : +status - +Status::ClientFlag + 108;
  // Each mode has a block of a thousand numbers: Unicast, which counts as 11, with status 5 gives
  // 211005, and StageEnter with the client's flag plus 2 gives 204110. A new mode put between the
  // others would shift the numbers of those after it.
  throw Error(code, 200'000 + 1000 * +mode + static_cast<int32_t>(number));
}

KeloParts::Done KeloParts::ConnectClientCreate() {
  return Queue(std::make_shared<Kelo::EmptyResponse>(), [this](int32_t time) {
    // With a client already there the step only waits for it, so the handlers below are added once
    // however often this is called.
    if (f_client) return f_client->IsCreated();
    f_client = std::make_unique<Kelo::Client>();
    f_client->Matchmaked.Add([this](const Kelo::MatchingNotification& notice) { f_matchingNotification = notice; });
    const auto left = [](const Kelo::StagePlayer& player) {
      if (const auto network = Orvane::Work().network; network && network->kelo) network->kelo->OnPlayerLeftStage(player);
    };
    f_client->PlayerLeftStage.Add(left);
    f_client->PlayerLogout.Add(left);
    return false;
  });
}

KeloParts::Step<KeloParts::Server> KeloParts::ConnectServerSearch(const std::optional<Server>& wanted) {
  using Servers = Kelo::ServerDirectory::Servers;
  const auto found = std::make_shared<Server>();
  return Queue<Server>(found, [this, found, wanted,
                               request = std::shared_ptr<Kelo::ServerDirectoryRequest<Servers>>()](int32_t time) mutable {
    if (time == 0) {
      if (const std::string told = KvSystem::TalliskLibrary::Current().GetRelayUrl(); !told.empty()) serverDirectoryURL = told;
      request = Kelo::ServerDirectory({serverDirectoryURL, Orvane::Work().network->gameID, DIRECTORY_TIME_OUT}).StageServers();
    }
    if (!request->IsDone()) return false;
    const int32_t status = request->StatusCode, number = 100'000 + 1000 * +Mode::ServerSearch - status;
    if (status == +Kelo::ServerDirectoryError::Timeout) throw Error(ErrorCode::TimeOut, number);
    // A directory without servers is of no use either.
    if (!request->Result || request->Result->empty()) throw Error(ErrorCode::None, number);
    const auto toServer = [](const Kelo::StageServer& listed) { return Server{listed.Host, static_cast<int32_t>(listed.Port)}; };
    // Address and port both have to match a listed server. Without a wanted one the least used is
    // taken, the first of equals: user counts 12, 7 and 7 pick the second.
    if (wanted && std::ranges::find(*request->Result, *wanted, toServer) == request->Result->end())
      throw Error(ErrorCode::NotFound, number);
    *found = wanted.value_or(toServer(*std::ranges::min_element(*request->Result, {}, &Kelo::StageServer::UsersCount)));
    return true;
  });
}

KeloParts::Step<Kelo::LoginResult> KeloParts::ConnectServerLogin(const Server& server) {
  return Call<Kelo::LoginResult>(
      Mode::ServerLogin,
      [=, this] {
        const NetworkManager& network = *Orvane::Work().network;
        return f_client->Login({server.address, server.port}, {OwnID(), network.gameID}, Kelo::AuthProvider::Tallisk,
                               network.userToken);
      },
      [=, this] { f_latestServer = server; });
}

KeloParts::Done KeloParts::ConnectServerLogout() {
  return Call<Kelo::EmptyResponse>(Mode::ServerLogout, [this] { return f_client->Logout(); });
}

KeloParts::Step<Kelo::Stage> KeloParts::ConnectStageEnter(const std::string& stageKey, bool stageAutoCreate) {
  return Call<Kelo::Stage>(
      Mode::StageEnter,
      [=, this] {
        Kelo::StageOption option;
        option.NotifyPlayerLeave = option.FindableInWorld = true;
        option.AvatarEventPublishCycle = AVATAR_EVENT_PUBLISH_CYCLE;
        return f_client->EnterStage(stageKey, option, {}, stageAutoCreate);
      },
      [=, this] { f_currentStageKey = stageKey; });
}

KeloParts::Done KeloParts::ConnectStageLeave() {
  return Call<Kelo::EmptyResponse>(Mode::StageLeave, [this] {
    // Cleared when leaving starts, so the key is empty even if the relay then fails or times out.
    f_currentStageKey.clear();
    return f_client->LeaveStage();
  });
}

KeloParts::Step<Kelo::StageWithServerSet> KeloParts::ConnectStageGetInWorld(const std::string& stageKey) {
  return Call<Kelo::StageWithServerSet>(Mode::StageGetInWorld, [=, this] {
    return f_client->GetStagesInWorld({stageKey}, {}, Kelo::ClientDefaults::GetStagesDefaultLimit);
  });
}

KeloParts::Done KeloParts::ConnectPingCheck() {
  return Call<Kelo::EmptyResponse>(Mode::PingCheck, [this] { return f_client->Ping(); });
}

KeloParts::Done KeloParts::ConnectUnicast(int32_t sendPlayerID, const std::string& message, MessageEventType messageEventType) {
  return Call<Kelo::EmptyResponse>(Mode::Unicast, [=, this] {
    return f_client->Unicast(engine::ToText(sendPlayerID), engine::AsBytes(Envelope(message, messageEventType)), 0);
  });
}

// Finding an opponent

KeloParts::Step<KeloParts::Opponent> KeloParts::ConnectRandomMatch(const Kelo::MatchRequest& wish) {
  constexpr Mode MODE = Mode::RandomMatch;
  const auto found = std::make_shared<Opponent>();
  return Queue(found, [=, this, waited = 0](int32_t time) mutable {
    // Comes before the start, so a search still waiting in the queue when the cancel is asked for
    // is not sent. `f_matchResult` is left in place for the cancel step.
    if (f_matchCanceled) Check(MODE, Status::CanceledByClient);
    if (time == 0) {
      // An old notice would otherwise be taken for the answer to this search.
      f_matchingNotification.reset();
      f_matchResult = Client(MODE).StartMatchmaking(wish, TIME_OUT_MATCHING);
    }
    if (!f_matchResult->IsDone()) return false;
    Check(MODE, f_matchResult->StatusCode);
    // The relay first answers the request and names the opponent in a separate notice. `waited`
    // counts only the ticks after that answer and fails the step on the 451st.
    if (!f_matchingNotification) {
      if (++waited > MATCH_NOTICE_TIME_OUT) Check(MODE, Status::Timeout);
      return false;
    }
    f_matchResult = nullptr;
    const Kelo::MatchingNotification& notice = *f_matchingNotification;
    const auto server = ToServer(notice.MatchServerHostport);
    if (notice.TimeoutSec != 0 || !server || !notice.Match || notice.Match->PlayerIds.size() != 2) Check(MODE, Status::Timeout);
    const auto number = [&](size_t i) { return engine::ParseNumber<int32_t>(notice.Match->PlayerIds[i]).value_or(-1); };
    *found = {.server = *server, .hostPlayerID = number(0), .guestPlayerID = number(1)};
    // The order in the notice decides the host: with players 12 and 34, the game of 34 is the
    // guest and has 12 as its opponent. Ids that are not numbers become -1.
    found->host = found->hostPlayerID == Orvane::Work().serverSaveData->playerID;
    found->playerID = found->host ? found->guestPlayerID : found->hostPlayerID;
    return true;
  });
}

KeloParts::Done KeloParts::ConnectRandomMatchCancel() {
  // Raised at once, outside the queue, since the cancel step cannot run while the search is in
  // front. The search sees it on its next tick and fails.
  f_matchCanceled = true;
  return Queue(std::make_shared<Kelo::EmptyResponse>(), [this, request = std::shared_ptr<Kelo::Request<Kelo::EmptyResponse>>()](int32_t) mutable {
    // By this step's turn the search before it has ended, and the flag must be down before a
    // search queued later starts.
    f_matchCanceled = false;
    if (!request) {
      // The id needed to withdraw the search is known only from the answer to its start, so that
      // has to come first. With no search or no response there is nothing to withdraw.
      if (f_matchResult && !f_matchResult->IsDone()) return false;
      const auto search = std::exchange(f_matchResult, nullptr);
      if (!search || !search->Response) return true;
      request = f_client->CancelMatchmaking(search->Response->MatchRequestId);
    }
    if (!request->IsDone()) return false;
    Check(Mode::RandomMatchCancel, request->StatusCode);
    return true;
  });
}

KeloParts::Done KeloParts::ConnectMatchRoomEnterCheck(bool host) {
  return Queue(std::make_shared<Kelo::EmptyResponse>(), [=, this](int32_t time) {
    // The guest calls each tick, the host answers once on hearing it and is done, and the guest is
    // done on hearing the host. Greetings present on tick 0 are ignored, as they came before this
    // step began its work.
    const bool greeted = time > 0 && std::ranges::find(greetings, host ? IN_STAGE_GUEST : IN_STAGE_HOST) != greetings.end();
    // The guest calls until it is heard, for the host may not be there yet.
    if (host ? greeted : !greeted)
      Broadcast(f_currentStageKey, std::string(host ? IN_STAGE_HOST : IN_STAGE_GUEST), MessageEventType::RandomMatch);
    if (!greeted && time > TIME_OUT_MATCH_ROOM_ENTER_CHECK) Check(Mode::MatchRoomEnterCheck, Status::Timeout);
    return greeted;
  });
}

// Messages

bool KeloParts::IsConnected() const { return f_client && f_client->IsConnected(); }

void KeloParts::Broadcast(const std::string& stageKey, const std::string& message, MessageEventType messageEventType) {
  if (!IsConnected()) return;
  f_client->Broadcast(stageKey, Kelo::BroadcastAreaType::StageCurrent, engine::AsBytes(Envelope(message, messageEventType)), 0);
}

// Goes out at once, even while a step is running, and leaves it to the caller to watch the
// returned object; ConnectUnicast waits its turn and turns a failure into an Error.
std::shared_ptr<Kelo::IWaitObject> KeloParts::Unicast(int32_t sendPlayerID, const std::string& message,
                                                      MessageEventType messageEventType) {
  if (!IsConnected()) return nullptr;
  return f_client->Unicast(engine::ToText(sendPlayerID), engine::AsBytes(Envelope(message, messageEventType)), 0);
}

}  // namespace Orvane::Network

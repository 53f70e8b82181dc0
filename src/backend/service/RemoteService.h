#pragma once

#include "backend/sdk/TalliskLibrary.h"
#include "backend/service/ServerRoad.h"
#include "engine/WebRequest.h"

#include <deque>
#include <memory>
#include <optional>
#include <vector>

namespace KvSystem {

/// The backend on another machine. Saves are differences, so what changes something goes alone and in order, with a number by which
/// the server does it once however often it comes. Questions go side by side. A call without an answer fails after a while and is
/// given up for good: the next one begins with a greeting, after which the server takes nothing of before.
class RemoteService final : public TalliskLibrary {
 public:
  /// Before the first call. Nothing: there is none.
  static void SetServer(std::optional<ServerAddress> address);
  static const std::optional<ServerAddress>& Server();

  bool Initialize(const TalliskLogin& login) override {
    f_gameId = login.talliskGameId;
    return true;
  }
  void SetCallbackReceiverName(std::string name) override { f_receiver = std::move(name); }
  int32_t Call(std::string_view entry, int32_t callbackId, const std::string& json) override;
  void CancelAPICall(int32_t callId) override;
  std::string GetConnectingGameId() const override { return f_gameId + f_gameKey; }
  void SetActiveGameId(std::string gameId) override { f_gameId = std::move(gameId); }
  void Begin() override;
  void Advance() override;
  std::string GetRelayUrl() const override;
  /// A phone that rests may be ended without a word.
  void Pause() override { Finish(); }
  void Finish() override;

 private:
  struct Request {
    std::string entry, json;
    int32_t callbackId, callId;
    /// When nobody waits for it any longer.
    double deadline;
    /// With which the game began that asks; empty until the server has told it.
    std::string state;
    /// Of the session in which it was sent. 0 for questions and before that.
    int64_t number = 0;
    std::string session;
    /// It was sent and not answered: perhaps it was done.
    bool uncertain = false;
  };
  struct Flight {
    std::unique_ptr<engine::WebRequest> web;
    /// None: it greets.
    std::optional<Request> call;
    /// When something came or went last, and how much that was.
    double movedAt;
    float progress = 0;
  };

  void Start();
  void Greet();
  /// False when it has to wait for others.
  bool SendNext();
  std::unique_ptr<engine::WebRequest> Post(std::string_view entry, const std::string& body) const;
  bool IsSilent(Flight& flight) const;
  void Take(Flight flight);
  void TakeGreeting(const engine::WebRequest& answer);
  void TakeAnswer(const engine::WebRequest& answer, Request call);
  /// It goes again, in its old place.
  void PutBack(Request call);
  void EndLateCalls();
  void Answer(const Request& call, bool success, const std::string& json);
  void Fail(const Request& call);
  /// Nothing will come of it by itself: the player reads why.
  void FailAll(std::string_view reason);

  std::string f_receiver, f_gameId, f_gameKey, f_device, f_session, f_state;
  /// Empty before the first contact.
  std::string f_serverKey;
  /// The relay has the same port number.
  std::string f_relayHost;
  std::deque<Request> f_waiting;
  std::vector<Flight> f_flights;
  int32_t f_lastCallId = 0;
  int64_t f_lastNumber = 0;
  /// After a failure nobody calls before that.
  double f_pauseEnd = 0;
  /// Nothing has been asked since.
  bool f_finishedInVain = false;
};

}  // namespace KvSystem

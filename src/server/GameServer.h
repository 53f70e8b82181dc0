#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

/// One machine for many games: it keeps what their players own, answers their calls, and lets them meet. Calls come over HTTPS, and
/// the relay beside them has the same port number.
class GameServer {
 public:
  /// Hears of whoever comes, goes and meets another one, a line each; from any thread.
  using Report = std::function<void(const std::string& line)>;

  /// Port 0 takes any free one. Null when the port is taken. Throws `KvSystem::DatabaseError` when the players' file cannot be used.
  static std::unique_ptr<GameServer> Open(const std::string& file, uint16_t port, Report report = {});
  ~GameServer();

  uint16_t port() const;
  /// What a game has to bring.
  const std::string& word() const;

 private:
  struct State;
  explicit GameServer(std::unique_ptr<State> state);

  const std::unique_ptr<State> f_state;
};

#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <thread>

namespace Kelo {

/// A relay that other machines reach.
struct RelayHouse {
  /// What the ID of the game ends with whose players may come. Each of their logins is good once.
  std::string gameKey;
  /// Hears who has come, has gone, or stands in a stage with whom.
  enum class News { Came, Went, Met };
  std::function<void(News news, const std::string& player, const std::string& other)> tell;
};

/// Where the games of this machine meet: it keeps the stages they stand in, hands their messages on and pairs those who
/// look for an opponent. It works on a thread of its own, so that a game that loads keeps nobody waiting.
class RelayServer {
 public:
  static constexpr uint16_t DEFAULT_PORT = 47000;

  /// Port 0 takes any free one. Null when the port is taken: another game keeps the place then.
  /// With a house other machines reach it, too.
  static std::unique_ptr<RelayServer> Open(uint16_t port = DEFAULT_PORT, const std::optional<RelayHouse>& house = {});
  /// Whoever is connected notices it.
  ~RelayServer();

  /// In a process of its own, which stays as long as somebody is connected: the others play on when the game that has
  /// started it ends. False when this program cannot do so.
  static bool Launch(uint16_t port);
  /// What such a process does. False when the port is taken.
  static bool Serve(uint16_t port);
  /// The program that calls `Serve` when it is started with "--relay" and a port.
  static void SetProgram(std::string path);
  /// Games that have a server meet there, and would only take its place while it is away.
  static void OpenNone();

  uint16_t port() const { return f_port; }

 private:
  RelayServer() = default;

  uint16_t f_port = 0;
  std::jthread f_thread;
};

}  // namespace Kelo

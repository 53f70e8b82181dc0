#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace KvSystem {

/// How games and a server for many of them speak: each call is a POST to https://HOST:PORT/WORD/ENTRY, with its parameters as
/// the body. An error's body is the payload that the game reads.
namespace ServerRoad {

/// For calls and for the relay beside them.
constexpr uint16_t DEFAULT_PORT = 47100;
/// Goes up with each change after which older games and servers would no longer understand this one.
constexpr int32_t VERSION = 2;

/// Answers the server's "key" to whoever has never been there.
constexpr std::string_view KEY = "key";
/// Answers "session", "state", and the game's "gameKey".
constexpr std::string_view HELLO = "hello";

/// What a call tells of itself.
namespace Header {
constexpr const char *VERSION = "Version", *DEVICE = "Device", *SESSION = "Session", *STATE = "State", *NUMBER = "Number";
}

namespace Status {
constexpr int32_t OK = 200, ERROR = 400, UNKNOWN_WORD = 403, TOO_LATE = 409, OUT_OF_DATE = 410, TOO_LONG = 413, OTHER_VERSION = 426;
}

}  // namespace ServerRoad

/// As people tell it to each other: "192.168.1.20/WORD", or "example.org:47200/WORD".
struct ServerAddress {
  /// The word may be missing. Nothing for what can be no address.
  static std::optional<ServerAddress> Read(std::string_view text);
  /// "192.168.1.20:47100"
  std::string place() const;
  std::string Write() const;

  std::string host;
  uint16_t port = ServerRoad::DEFAULT_PORT;
  std::string word;
};

/// From now on this game plays at that server, with saves of its own for each word. Without one it takes the last one that was
/// good for the place. Before anything is saved. Answers what is wrong.
std::string PlayAtServer(std::string_view address);
/// Its server has let this game in.
void RememberWord(const ServerAddress& address);

}  // namespace KvSystem

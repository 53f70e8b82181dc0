#pragma once

#include <cstdint>
#include <string>

/// How a relay knows that player 7 is player 7, without asking the game's service: that signs what its players may say of
/// themselves, and the ID of its game ends with the key to check it by. Who has another key plays another game.
namespace Kelo::LoginToken {

/// The service's own, never told to anybody. As hexadecimal digits, like all else here.
std::string MakeSecret();
/// What the ID of the game ends with.
std::string ToGameKey(const std::string& secret);

/// Until then, in Unix seconds.
std::string Make(const std::string& secret, const std::string& playerId, int64_t expiredAt);

/// Before the key, which everybody may know, goes what only players are told.
std::string AddGreeting(const std::string& gameKey, const std::string& secret);
/// With which a line to a relay begins. One that is for a certain game does not listen to who cannot say it. 0 for an ID without one.
uint32_t ToGreeting(const std::string& appId);

/// For who holds one: a date that was put right since may have ended it.
bool HasEnded(const std::string& token, int64_t now);

/// A game without a key, such as one on trial, has nothing to check by.
bool IsNeeded(const std::string& appId);
bool IsValid(const std::string& token, const std::string& appId, const std::string& playerId, int64_t now);

}  // namespace Kelo::LoginToken

#pragma once

#include "backend/service/Backend.h"

#include <string>

namespace KvSystem {

/// Whether a call asks and changes nothing that matters: it may come in any order, twice or not at all.
bool IsQuestion(std::string_view entry);

/// Many devices at one backend, over lines that break. Whatever a game sends again is done once, and what it has given up is done
/// by then or never.
class Sessions {
 public:
  /// Its players' file becomes one of many devices.
  explicit Sessions(Backend& backend);

  /// By which people tell each other of this server. Whoever brings it is let in.
  const std::string& word() const { return f_word; }

  /// What a game is told when it greets.
  struct Greeting {
    std::string session;
    /// Another one after what players own was brought back from a copy.
    std::string state;
  };
  /// Ends this device's last session.
  Greeting Greet(const std::string& device);

  /// As each call names itself.
  struct Caller {
    /// The secret by which the device is known.
    std::string device;
    std::string session;
    /// With which its game began.
    std::string state;
    /// Goes up with each call of a session; 0 for a mere question.
    int64_t number = 0;
  };
  enum class Outcome {
    Answered,  ///< also with an error
    /// It was given up, or comes from a session that has ended. Nothing was done.
    TooLate,
    /// What the game knows of its player is not what lies here. Nothing was done.
    OutOfDate,
  };
  /// `prepared` as for `Backend::Call`.
  Outcome Call(const Caller& caller, std::string_view entry, const std::string& json, int64_t unixTime, Backend::Hashes prepared,
               Backend::Answer& answer);

 private:
  std::string State();

  Backend& f_backend;
  std::string f_word;
};

}  // namespace KvSystem

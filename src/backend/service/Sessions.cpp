/*
 * Keeps one row for each device: its session key, the number of its last changing call and the
 * reply to it. Greet writes a new key and starts the numbers again; Call checks what the caller
 * brings against the row before the backend runs anything. While it runs, the backend reports
 * through `note`, which stores number and reply, so that a repeated call gets the stored reply
 * instead of being done again.
 */
#include "backend/service/Sessions.h"

#include "backend/sdk/TalliskLibrary.h"
#include "engine/Encoding.h"

#include <openssl/rand.h>

#include <algorithm>

namespace KvSystem {

namespace {

constexpr std::string_view STATUS = "TalliskUserTokenGetPlayerStatus";
/// Seconds. A login travels in the clear, and the game asks for one each time it goes to the relay.
constexpr int64_t LOGIN_LIFETIME = 60;

engine::Bytes MakeRandom(size_t size) {
  engine::Bytes bytes(size);
  if (RAND_bytes(bytes.data(), static_cast<int>(size)) != 1) throw std::runtime_error("no random numbers");
  return bytes;
}

/// People type it: no letter looks like another.
std::string MakeWord() {
  constexpr std::string_view LETTERS = "abcdefghjkmnpqrstuvwxyz23456789";
  constexpr size_t LENGTH = 12;
  std::string word;
  // 31 letters: a byte of 200 gives 200 % 31 = 14, an "r". All of them pass ServerAddress::Read.
  for (const uint8_t byte : MakeRandom(LENGTH)) word += LETTERS[byte % LETTERS.size()];
  return word;
}

}  // namespace

bool IsQuestion(std::string_view entry) {
  // These only sound like questions: an older passphrase ends with each new one, and a day begins with the status.
  if (entry == "TalliskPassphraseGetPassphrase" || entry == STATUS) return false;
  constexpr std::string_view WORDS[] = {"Get", "LoadPlayerData", "Search", "Judge", "Validate", "IsOnBlacklistOf", "Q7iDStatus"};
  // A match anywhere in the name is enough, so the exceptions above must come first. RemoteService
  // numbers its calls by this same function, and Call refuses a question with a number: both sides
  // have to agree.
  return std::ranges::any_of(WORDS, [entry](std::string_view word) { return entry.find(word) != entry.npos; });
}

Sessions::Sessions(Backend& backend) : f_backend(backend) {
  Database& database = backend.database;
  backend.loginLifetime = LOGIN_LIFETIME;
  Database::Transaction transaction(database);
  database.Run("CREATE TABLE IF NOT EXISTS server(word TEXT)");
  // The last call that has changed something. What is paid and not delivered has no answer yet.
  database.Run("CREATE TABLE IF NOT EXISTS session(device TEXT PRIMARY KEY, key TEXT, number INTEGER, answer TEXT, told_state INTEGER)"
               " WITHOUT ROWID");
  database.Run("INSERT OR IGNORE INTO meta VALUES('state', random())");
  // Made once and then kept, so that addresses people have passed on stay good after a restart.
  if (database.Number("SELECT COUNT(*) FROM server") == 0) database.Run("INSERT INTO server VALUES(?)", MakeWord());
  if (auto word = database.Ask("SELECT word FROM server"); word.Next()) f_word = word.Text(0);
  transaction.Commit();
}

std::string Sessions::State() {
  return std::to_string(f_backend.database.Number("SELECT value FROM meta WHERE name = 'state'"));
}

Sessions::Greeting Sessions::Greet(const std::string& device) {
  f_backend.SetDevice(device);
  const Greeting greeting{engine::ToHex(MakeRandom(16)), State()};
  // A known device keeps its old told_state; that is how its next status call notices that the
  // state has changed.
  f_backend.database.Run("INSERT INTO session VALUES(?1, ?2, 0, NULL, ?3) ON CONFLICT DO UPDATE SET key = ?2, number = 0, answer = NULL",
                         f_backend.device(), greeting.session, greeting.state);
  return greeting;
}

Sessions::Outcome Sessions::Call(const Caller& caller, std::string_view entry, const std::string& json, int64_t unixTime,
                                 Backend::Hashes prepared, Backend::Answer& answer) {
  f_backend.SetDevice(caller.device);
  const std::string state = State();
  if (caller.state != state) return Outcome::OutOfDate;
  // Its half of a purchase is nobody else's to ask for.
  if (entry == STORE_PAY) return Outcome::TooLate;
  Database& database = f_backend.database;
  bool paid = false;
  {
    auto session = database.Ask("SELECT number, answer, told_state FROM session WHERE device = ? AND key = ?", f_backend.device(),
                                caller.session);
    if (!session.Next()) return Outcome::TooLate;
    const int64_t last = session.Integer(0);
    // After number 7, 6 is too late, 7 is a repetition and 8 is new. In a fresh session the 1
    // keeps out a changing call that comes with 0.
    if (IsQuestion(entry) ? caller.number != 0 : caller.number < std::max<int64_t>(last, 1)) return Outcome::TooLate;
    if (caller.number == last && !session.IsNull(1)) {
      answer = {true, session.Text(1)};
      return Outcome::Answered;
    }
    // Noted but without a reply: the payment went through and the delivery did not. The backend is
    // told, so that the same number can finish the purchase.
    paid = caller.number != 0 && caller.number == last;
    f_backend.restored = entry == STATUS && session.Text(2) != state;
  }
  const auto note = [&](std::string_view done, const std::string& reply) {
    // A payment leaves the answer NULL, which the check for repetitions above does not take for a
    // reply.
    database.Run("UPDATE session SET number = ?, answer = ? WHERE device = ?", caller.number,
                 done == STORE_PAY ? std::optional<std::string>() : reply, f_backend.device());
  };
  // A question gets no witness, so the reply kept for the last changing call survives it.
  answer = f_backend.Call(entry, json, unixTime, std::move(prepared), caller.number == 0 ? Backend::Witness() : note, paid);
  // Only after success: a status call that failed finds `restored` set again next time.
  if (entry == STATUS && answer.success)
    database.Run("UPDATE session SET told_state = ?1 WHERE device = ?2 AND told_state <> ?1", state, f_backend.device());
  return Outcome::Answered;
}

}  // namespace KvSystem

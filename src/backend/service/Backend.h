#pragma once

#include "backend/sdk/TalliskError.h"
#include "backend/service/Database.h"

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace KvSystem {

/// Ends a call with an error of the backend. Nothing that the call has changed stays.
struct Refusal {
  TalliskErrorId id;
  engine::Json detail;
};

/// What the service gives away, sells and counts, and who else plays. People edit it: content/Backend/Catalogue.data.json
/// and, as `neighbours`, Neighbours.data.json.
struct Catalogue {
  explicit Catalogue(engine::Json json) : json(std::move(json)) {}
  const engine::Json* Find(std::string_view list, std::string_view key, const engine::Json& value) const;

  engine::Json json;
};

/// The service that keeps what players own, without the road that leads to it. A call is one transaction.
class Backend {
 public:
  /// After the end, which comes when the catalogue says so, nothing but refunds is left.
  static constexpr int64_t FIRST_DAY = 1598886000, SERVICE_END = 1606748399;
  /// More does not pass between two calls, whatever the device's clock says.
  static constexpr int64_t LONGEST_LEAP = 8 * 86400;
  /// Whoever stayed away for so long by his device's clock has come back.
  static constexpr int64_t LONG_ABSENCE = 30 * 86400;

  /// `device` is the secret by which this device's player is known.
  Backend(const std::string& file, const std::string& device, Catalogue catalogue);
  /// Another device calls from now on.
  void SetDevice(std::string_view secret);
  /// Stands for the device's secret wherever it is kept.
  const std::string& device() const { return f_device; }

  /// Never throws: what fails answers an error payload. `unixTime` is the device's clock.
  struct Answer {
    bool success;
    std::string json;
  };
  using Hashes = std::map<std::string, std::string>;  ///< of a password, by salt
  /// Hears of each change before it is kept: what is written then stays with it, or goes with it.
  using Witness = std::function<void(std::string_view entry, const std::string& answer)>;
  /// `prepared` is what `Prepare` has led to; without it the call does that itself. A purchase that is `paid` only has to be
  /// delivered.
  Answer Call(std::string_view entry, const std::string& json, int64_t unixTime, Hashes prepared = {}, const Witness& witness = {},
              bool paid = false);
  /// What takes long in a sign-in and needs no file: who answers many players lets another thread do it before the call. Empty for
  /// all other calls. Neither this nor what it answers throws.
  std::function<Hashes()> Prepare(std::string_view entry, const std::string& json);

  // For the handlers, during a call.
  Database database;
  const Catalogue catalogue;
  /// The clock of the service, in Unix seconds.
  int64_t now = 0;
  /// The device's, as it stands there.
  int64_t deviceTime = 0;
  /// Of the password that it brings.
  Hashes hashes;
  /// The player of this device; refuses when there is none, and while he plays on another one.
  int64_t Player();
  std::optional<int64_t> FindPlayer();
  int64_t CreatePlayer();
  /// Makes this device play that player, and no other one.
  void SwitchPlayer(int64_t player);
  void ForgetDevice();
  /// Where just one device has ever played, this is that one, though its secret is lost.
  void AdoptOnlyDevice();
  /// What players own was damaged, and is as old as its copy. The game is told once.
  bool restored = false;
  /// When all wrong passwords are forgiven, by account.
  std::map<int64_t, int64_t> guesses;
  /// Letters that came for a player's tables since their size was seen last.
  std::map<int64_t, int64_t> saved;
  /// How long a login for a relay is good, in seconds, and until when the last one of each player is.
  int64_t loginLifetime = 7 * 86400;
  std::map<int64_t, int64_t> logins;
  /// The key by which other servers know what this one has said.
  const std::string& signingKey() const { return f_signingKey; }

 private:
  void UpdateClock(int64_t unixTime);
  engine::Json Run(std::string_view entry, const engine::Json& parameters, int64_t unixTime, const Witness& witness);

  std::string f_device;
  std::string f_signingKey;
};

using Handler = engine::Json (*)(Backend& backend, const engine::Json& parameters);
struct HandlerEntry {
  std::string_view name;
  Handler handler;
};
// The handlers, by topic. An entry that none of them knows is refused as unsupported.
std::span<const HandlerEntry> AccountHandlers();
std::span<const HandlerEntry> PlayerDataHandlers();
std::span<const HandlerEntry> ShopHandlers();
std::span<const HandlerEntry> GiftHandlers();
std::span<const HandlerEntry> StoreHandlers();
std::span<const HandlerEntry> SocialHandlers();
std::span<const HandlerEntry> RankingHandlers();
std::span<const HandlerEntry> SiteHandlers();
std::span<const HandlerEntry> Q7iDHandlers();

/// The first half of a purchase in the store, which is kept whatever becomes of the second.
inline constexpr std::string_view STORE_PAY = "StorePay";

inline constexpr std::string_view SIGN_IN = "Q7iDLinkDevice";
/// Made while nobody waits for the file: that takes as long as a hundred calls.
std::function<Backend::Hashes()> HashPassword(Backend& backend, const engine::Json& parameters);

/// Players that the backend itself brings have the numbers above this one; people who play get those below.
inline constexpr int64_t FIRST_NEIGHBOUR = 900'000'000;
/// Gives them what the catalogue says of them.
void SettleNeighbours(Backend& backend);
/// Before anything that has to do with friends: they answer, ask, and send presents.
void LetNeighboursAct(Backend& backend);
/// As long as a ranking lasts they earn points in it.
void LetNeighboursCompete(Backend& backend, const engine::Json& ranking);

/// What the game is told of a failure that nobody has foreseen.
engine::Json FailureDetail(const std::exception& error);

// What several topics need.
/// Stands for a text that is too long to be kept, or that nobody may read.
std::string Digest(std::string_view text);
/// What others are to read. In their answers it lies deeper than it came, and has to be readable there as well.
std::string WriteForOthers(const engine::Json& json, size_t longest);
/// Whether the account service has given that device that key for its game.
bool IsKeyPair(Backend& backend, const engine::Json& udkey, const engine::Json& zqkey);
/// Applies the tables of a save, in whichever form they come. The same text again changes nothing more.
void SaveTables(Backend& backend, const engine::Json& names, const std::string& tables, bool replace);
/// "data_status", "created_at" and "updated_at".
engine::Json SaveReply(Backend& backend);
/// Marks gifts as received; currencies among them go to the balance.
void ReceiveInventories(Backend& backend, const engine::Json& ids);
/// Puts the items of a catalogue entry into the player's gifts; answers them as the game reads them.
engine::Json GiveItems(Backend& backend, const engine::Json& items, std::string_view message, int32_t type,
                       std::string_view itemSet = {});
/// What the player has of these currencies, or of all.
engine::Json Balances(Backend& backend, const engine::Json& ids = nullptr);

/// How often the ranking of that name has begun anew.
int64_t GetRankingSeason(const Backend& backend, const engine::Json& name);

/// Answers "friends" and the like page by page: `read` makes one entry out of a row.
engine::Json Page(const engine::Json& parameters, std::string_view listName, const std::vector<engine::Json>& all);

}  // namespace KvSystem

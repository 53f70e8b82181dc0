// Many players at once at a server on this machine, each with a line of his own. Their games ask what a real one has asked in half an hour
// (Crowd.txt), each at another place of it, and this tells how long they wait for answers.
#include "backend/service/BackendFile.h"
#include "backend/service/ServerRoad.h"
#include "backend/service/Sessions.h"
#include "engine/Clock.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "server/GameServer.h"

#include <curl/curl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>
#include <iostream>
#include <map>
#include <random>
#include <sstream>

namespace {

using namespace KvSystem;
using engine::Json;
using engine::ToText;

/// 99 of 100 answers come within so many seconds, or the server is too slow.
constexpr double LONGEST_WAIT = 0.15;
/// After which a game gives a call up.
constexpr long PATIENCE = 15;

// The number options are replaced only by values above 0, and main raises known to at least
// players, because each game signs in as a player whom the file already holds.
struct Options {
  int64_t players = 2000, known = 10000, seconds = 60;
  std::string file = engine::ContentFolder() + "../build/crowd.db";
};

// The steady clock does not jump when the time of day is set, so differences between two calls are
// true waits.
double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

/// The secret by which the server knows a player's phone.
std::string DeviceOf(int64_t player) {
  // Pads the number with zeros to 64 characters: player 42 gets 62 zeros and "42". FillFile and
  // Game must both go through here, or the server would not recognize the games as the players it
  // was filled with.
  const std::string number = ToText(player);
  return std::string(64 - number.size(), '0') + number;
}

// What they ask

struct Call {
  double second;
  std::string entry, text;
};

// Read once and then shared: the server's process fills its file with the belongings, and the
// crowd keeps a reference to the calls, so a Round has to outlive both.
struct Round {
  Round();

  /// All that a player owns, in one save.
  std::string belongings;
  // In the order of the file, which must already be by time: Crowd::Play looks for the first call
  // at or after a moment and takes the last one's second as the length.
  std::vector<Call> calls;
};

/// As the game sends it: what it saves is a text within the text.
std::string WriteCall(Json call) {
  if (Json* tables = call.Find("playerData")) *tables = tables->Write();
  std::string text = call.Write();
  // A text such as "@5" stands for five characters, and becomes "xxxxx" between the same quotes.
  // What follows the @ without being a number stays as it is; since the search goes on one
  // character further, it ends either way.
  for (size_t at = 0; (at = text.find("\"@", at)) != text.npos; ++at) {
    const size_t end = text.find('"', at + 1);
    if (const auto length = engine::ParseNumber<size_t>(std::string_view(text).substr(at + 2, end - at - 2)))
      text.replace(at + 1, end - at - 1, *length, 'x');
  }
  return text;
}

// Each line has three cells between tabs. With a number in the first it is a call: second, entry,
// content. Otherwise it is a table of the save: name, number of rows, and a model row. A missing
// file or a line with fewer cells throws, which main reports.
Round::Round() {
  Json tables = Json::Object(), names = Json::List();
  std::istringstream lines(engine::Files::ReadText(engine::ContentFolder() + "../tools/Crowd.txt").value());
  for (std::string line; std::getline(lines, line);) {
    if (line.starts_with('#')) continue;
    const std::vector<std::string_view> cells = engine::Split(line, "\t");
    Json content = Json::Parse(cells.at(2)).value_or(nullptr);
    if (const auto second = engine::ParseNumber<double>(cells[0])) {
      calls.push_back({*second, std::string(cells[1]), content.IsNull() ? "" : WriteCall(std::move(content))});
      continue;
    }
    Json rows = Json::List();
    // The model row is repeated with rising IDs: an ID of 100 and a count of 3 give the rows 100,
    // 101 and 102, each wrapped as an "add" at its own path, such as "/100".
    const int64_t first = content["ID"].AsInteger(), count = engine::ParseNumber<int64_t>(cells[1]).value();
    for (int64_t ID = first; ID < first + count; ++ID) {
      content.Set("ID", ID);
      Json change;
      change.Set("op", "add");
      change.Set("path", "/" + ToText(ID));
      change.Set("value", content);
      rows.Append(std::move(change));
    }
    names.Append(cells[0]);
    tables.Set(cells[0], std::move(rows));
  }
  Json save;
  save.Set("names", std::move(names));
  save.Set("playerData", std::move(tables));
  // Goes through WriteCall as well, because playerData has to become a text here just as in a
  // recorded save.
  belongings = WriteCall(std::move(save));
}

// Whom the server knows

/// Each owns a lot, has friends, and is asked by others.
void FillFile(const Options& options, const Round& round) {
  Backend backend(options.file, "", ReadCatalogue());
  // SQLite then no longer waits for the disk at each commit, which counts with thousands of saves.
  // The price is that a power cut may damage the file.
  backend.database.Run("PRAGMA synchronous = OFF");
  const auto count = [&] { return backend.database.Number("SELECT COUNT(*) FROM player WHERE id < ?", FIRST_NEIGHBOUR); };
  // The first refusal ends the filling: Serve catches the exception, and no address reaches the
  // parent.
  const auto call = [&](const char* entry, const std::string& text) {
    const auto answer = backend.Call(entry, text, std::time(nullptr));
    if (!answer.success) throw std::runtime_error(std::string(entry) + ": " + answer.json);
  };
  const auto callOf = [&](const char* entry, int64_t other) { call(entry, "{\"id\":" + ToText(other) + "}"); };
  // Goes on where an earlier run stopped: with 2000 players in the file the next is 2001. This
  // relies on the server numbering new players one after the other from 1, since devices and
  // friends are named by these numbers.
  for (int64_t player = count() + 1; player <= options.known; ++player) {
    if (player % 1000 == 0) std::cout << "The server learns to know player " << player << std::endl;
    // The device decides who is calling, so it has to be set before the calls below. The loop of
    // acceptances changes it to others, and the next round sets it anew.
    backend.SetDevice(DeviceOf(player));
    call("TalliskUserTokenCreatePlayer", "");
    call("TalliskPlayerDataSavePlayerData", round.belongings);
    call("TalliskFriendSetFriendsLimit", R"({"friendLimit":30})");
    // Player 10 asks 9 down to 3, and below 9 down to 5 accept. So friendships as well as two open
    // requests remain; the lower bound of 0 keeps the first players from asking somebody who does
    // not exist.
    for (int64_t other = player - 1; other > std::max<int64_t>(player - 8, 0); --other) callOf("TalliskFriendSendFriendRequest", other);
    for (int64_t other = player - 1; other > std::max<int64_t>(player - 6, 0); --other) {
      backend.SetDevice(DeviceOf(other));
      callOf("TalliskFriendAcceptFriendRequest", player);
    }
  }
}

/// In a process of its own, as long as this stands.
class Server {
 public:
  // Forks, then waits at the pipe until the child has filled its file and opened the server, which
  // may take long the first time. If the child ends before that, the read gives 0 bytes and the
  // address stays empty.
  Server(const Options& options, const Round& round) {
    int news[2], end[2];
    if (pipe(news) != 0 || pipe(end) != 0) throw std::runtime_error("no pipes");
    f_process = fork();
    if (f_process == 0) {
      // Each side closes the ends it does not use. If the child kept the writing end of the second
      // pipe, it would never notice the parent closing it; if the parent kept that of the first,
      // it would wait forever for a child that failed.
      close(news[0]), close(end[1]);
      Serve(options, round, news[1], end[0]);
      // Leaves without running the destructors and exit handlers that were copied from the parent.
      _exit(0);
    }
    close(news[1]), close(end[0]);
    f_end = end[1];
    char text[100];
    const ssize_t size = read(news[0], text, sizeof text);
    close(news[0]);
    address = ServerAddress::Read({text, static_cast<size_t>(std::max<ssize_t>(size, 0))});
  }
  // Closing the pipe is the sign to stop, so it must come before the wait; the other way round
  // both would wait for each other.
  ~Server() {
    close(f_end);
    waitpid(f_process, nullptr, 0);
  }
  Server(const Server&) = delete;

  /// Nothing when it could not begin.
  std::optional<ServerAddress> address;

 private:
  static void Serve(const Options& options, const Round& round, int news, int end) try {
    engine::World world(engine::MakeDeviceClock());
    FillFile(options, round);
    const auto server = GameServer::Open(options.file, 0);
    if (server == nullptr) return;
    const std::string text = ServerAddress{"127.0.0.1", server->port(), server->word()}.Write();
    char nothing;
    // The read blocks until the parent closes its end or dies, and so keeps the server, a local
    // object, alive for that time. What it returns does not matter.
    if (write(news, text.data(), text.size()) > 0) static_cast<void>(!read(end, &nothing, 1));
  } catch (const std::exception& error) {
    std::cerr << options.file << ": " << error.what() << std::endl;
  }

  pid_t f_process;
  int f_end;
};

// Who plays

/// A game on a phone of its own.
class Game {
 public:
  Game(CURLM* network, const std::string& server, int64_t player) : f_network(network), f_server(server), f_device(DeviceOf(player)) {
    // All would share their lines otherwise.
    curl_share_setopt(f_line, CURLSHOPT_SHARE, CURL_LOCK_DATA_CONNECT);
    // libcurl takes the value through a variable argument list, which converts nothing: numbers
    // have to be long, hence 0L, and the plus turns the lambda into a plain function pointer.
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(f_call, option, value); };
    set(CURLOPT_SHARE, f_line);
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_SSL_VERIFYPEER, 0L);
    set(CURLOPT_SSL_VERIFYHOST, 0L);
    set(CURLOPT_CAINFO, nullptr);
    set(CURLOPT_CAPATH, nullptr);
    set(CURLOPT_TIMEOUT, PATIENCE);
    set(CURLOPT_WRITEDATA, &f_answer);
    set(CURLOPT_WRITEFUNCTION, +[](const char* data, size_t size, size_t count, std::string* answer) {
      // An answer may come in several pieces, so they are appended. Returning less than was
      // received would make libcurl break off the transfer.
      answer->append(data, size * count);
      return size * count;
    });
  }
  // The call leaves the network before it is freed, and the share and the headers go last because
  // the call uses them.
  ~Game() {
    curl_multi_remove_handle(f_network, f_call);
    curl_easy_cleanup(f_call);
    curl_share_cleanup(f_line);
    curl_slist_free_all(f_headers);
  }
  Game(const Game&) = delete;

  // One call at a time: libcurl does not copy the body or the header list, so f_text and f_headers
  // must stay untouched until TakeAnswer has taken the call out of the network.
  void Ask(std::string_view entry, std::string_view text) {
    namespace Header = ServerRoad::Header;
    f_entry = entry;
    f_text = text;
    f_answer.clear();
    curl_slist_free_all(std::exchange(f_headers, nullptr));
    // Only calls that are not questions are numbered, 1, 2, 3 and so on since the greeting; a
    // question carries 0 and uses up no number.
    const int64_t number = IsQuestion(entry) ? 0 : ++f_lastNumber;
    // libcurl leaves out a header without a value, so before the greeting is answered no session
    // and no state are sent.
    for (const auto& [name, value] : {std::pair<const char*, std::string>{Header::VERSION, ToText(ServerRoad::VERSION)}, {Header::DEVICE, f_device},
                                      {Header::SESSION, f_session}, {Header::STATE, f_state}, {Header::NUMBER, ToText(number)}})
      f_headers = curl_slist_append(f_headers, (std::string(name) + ": " + value).c_str());
    curl_easy_setopt(f_call, CURLOPT_URL, (f_server + f_entry).c_str());
    curl_easy_setopt(f_call, CURLOPT_HTTPHEADER, f_headers);
    curl_easy_setopt(f_call, CURLOPT_POSTFIELDSIZE, static_cast<long>(f_text.size()));
    curl_easy_setopt(f_call, CURLOPT_POSTFIELDS, f_text.c_str());
    f_askedAt = Now();
    curl_multi_add_handle(f_network, f_call);
  }
  /// Its status; 0 when none has come.
  int32_t TakeAnswer() {
    long status = 0;
    curl_easy_getinfo(f_call, CURLINFO_RESPONSE_CODE, &status);
    curl_multi_remove_handle(f_network, f_call);
    return static_cast<int32_t>(status);
  }
  const std::string& entry() const { return f_entry; }
  double waited() const { return Now() - f_askedAt; }
  const std::string& answer() const { return f_answer; }

  /// It has greeted the server, which answers as whom it may go on.
  void Come() {
    const Json told = Json::Parse(f_answer).value_or(nullptr);
    f_session = told["session"].AsText();
    f_state = told["state"].AsText();
    f_lastNumber = 0;
  }

  /// Which call of the round comes next, and when.
  size_t place = 0;
  double due = 0;

 private:
  CURLM* const f_network;
  // Only the first of the two is a reference, to the string in Crowd; f_device is a copy of its
  // own.
  const std::string &f_server, f_device;
  CURL* const f_call = curl_easy_init();
  CURLSH* const f_line = curl_share_init();
  curl_slist* f_headers = nullptr;
  std::string f_session, f_state, f_entry, f_text, f_answer;
  int64_t f_lastNumber = 0;
  double f_askedAt = 0;
};

// One thread drives all games over one libcurl multi handle. Come has to precede Play, because it
// fetches the sessions; Tell sums up afterwards, also when Come has failed.
class Crowd {
 public:
  Crowd(const ServerAddress& server, const Options& options, const Round& round)
      : f_server("https://" + server.place() + "/" + server.word + "/"), f_calls(round.calls) {
    for (int64_t i = 0; i < options.players; ++i) f_games.push_back(std::make_unique<Game>(f_network, f_server, 1 + i));
  }
  ~Crowd() {
    // Each game takes its call out of f_network when it goes, so the games must be gone before the
    // network is.
    f_games.clear();
    curl_multi_cleanup(f_network);
  }

  /// As fast as the server lets them in. False when somebody could not.
  bool Come() {
    // One machine has to do here what many phones do, and a line that stays silent for long is closed.
    constexpr size_t MOST_AT_THE_DOOR = 50;
    const double start = Now();
    for (size_t coming = 0, here = 0; here < f_games.size();) {
      // At most 50 greetings are open: with 10 answered, up to 60 have been sent. Failed ones
      // count as answered too, so the loop ends, and f_lost tells of them afterwards.
      for (; coming < std::min(here + MOST_AT_THE_DOOR, f_games.size()); ++coming) f_games[coming]->Ask(ServerRoad::HELLO, "");
      TakeAnswers([&](Game& game) { game.Come(), ++here; });
    }
    if (!f_lost.empty()) return false;
    std::cout << f_games.size() << " players have come within " << ToText(Now() - start, "0.0") << " s" << std::endl;
    return true;
  }

  void Play(double seconds) {
    const double start = Now(), length = f_calls.back().second + PAUSE;
    std::mt19937 luck(7);
    for (const auto& game : f_games) {
      // Spreads the players over the round, in the same way in each run because the seed is fixed.
      // With calls at 0, 4 and 20 the length is 30: who starts at 12 asks the last call after 8
      // seconds, and who starts at 25 is past it and asks the first after 5.
      const double place = std::uniform_real_distribution(0.0, length)(luck);
      const auto call = std::ranges::find_if(f_calls, [&](const Call& each) { return each.second >= place; });
      game->place = static_cast<size_t>(call - f_calls.begin()) % f_calls.size();
      game->due = start + (game->place == 0 ? length : call->second) - place;
    }
    // When the time is up nobody asks anew, but calls under way are still awaited, so that the
    // slowest are not missing from the result.
    for (size_t asking = 0; Now() < start + seconds || asking > 0;) {
      for (const auto& game : f_games) {
        if (game->due > Now() || Now() >= start + seconds) continue;
        // Keeps the game from asking again until its answer sets the next moment.
        game->due = INFINITY;
        game->Ask(f_calls[game->place].entry, f_calls[game->place].text);
        ++asking;
      }
      TakeAnswers([&](Game& game) {
        f_waits.push_back(game.waited());
        const double before = f_calls[game.place].second;
        game.place = (game.place + 1) % f_calls.size();
        // The recorded gap counts from the answer, not from the question: between calls at 4 and
        // 20 the game waits 16 seconds after it was answered, so a slow server is also asked less
        // often.
        game.due = Now() + (game.place == 0 ? PAUSE : f_calls[game.place].second - before);
        --asking;
      });
    }
  }

  /// Whether the server was good enough.
  bool Tell() {
    for (const auto& [call, count] : f_lost) std::cout << "Lost " << count << " times: " << call << "\n";
    // Without a single wait there is nothing to judge, and size() - 1 below would wrap around.
    if (f_waits.empty()) return false;
    std::ranges::sort(f_waits);
    // Takes the wait at a share of the sorted list, in milliseconds: of 201 waits, 0.5 gives index
    // 100, 0.99 gives 198 and 1 the last.
    const auto wait = [this](double part) { return ToText(1000 * f_waits[static_cast<size_t>(part * static_cast<double>(f_waits.size() - 1))], "0.0"); };
    std::cout << f_waits.size() << " calls: half of them took " << wait(0.5) << " ms, 99 of 100 at most " << wait(0.99) << " ms, the longest "
              << wait(1) << " ms" << std::endl;
    return f_lost.empty() && f_waits[f_waits.size() * 99 / 100] <= LONGEST_WAIT;
  }

 private:
  /// Seconds between a round and the next.
  static constexpr double PAUSE = 10;

  template <class Take>
  void TakeAnswers(Take take) {
    int running = 0;
    // Sleeps until something arrives, but 5 ms at most, so that Play comes back in time for games
    // that are due without running hot.
    curl_multi_poll(f_network, nullptr, 0, 5, nullptr);
    curl_multi_perform(f_network, &running);
    while (const CURLMsg* message = curl_multi_info_read(f_network, &running)) {
      Game* game = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &game);
      // Has to be read before TakeAnswer, since libcurl discards the message when its call is
      // removed from the network.
      const CURLcode result = message->data.result;
      // Equal failures add up under one key. A lost call is handed to take like any other, or the
      // loops that count open calls would never end.
      if (const int32_t status = game->TakeAnswer(); result != CURLE_OK || status != ServerRoad::Status::OK)
        ++f_lost[game->entry() + ": " + (result == CURLE_OK ? ToText(status) + " " + game->answer().substr(0, 200) : curl_easy_strerror(result))];
      take(*game);
    }
  }

  CURLM* const f_network = curl_multi_init();
  const std::string f_server;
  const std::vector<Call>& f_calls;
  std::vector<std::unique_ptr<Game>> f_games;
  std::vector<double> f_waits;
  std::map<std::string, int64_t> f_lost;
};

}  // namespace

int main(int argc, char** argv) {
  Options options;
  const std::map<std::string_view, int64_t*> numbers{{"--players", &options.players}, {"--known", &options.known}, {"--seconds", &options.seconds}};
  for (int i = 1; i < argc; i += 2) {
    const auto found = numbers.find(argv[i]);
    const auto value = i + 1 < argc ? engine::ParseNumber<int64_t>(argv[i + 1]) : std::nullopt;
    // A missing, unreadable, zero or negative number falls through to the usage text and exit code
    // 2.
    if (found != numbers.end() && value.value_or(0) > 0) *found->second = *value;
    else if (std::string_view(argv[i]) == "--file" && i + 1 < argc) options.file = argv[i + 1];
    else return std::cerr << "Crowd [--players 2000] [--known 10000] [--seconds 60] [--file FILE]\n"
                             "So many players play at once, of those whom a server knows. That file keeps them for the next time.\n", 2;
  }
  options.known = std::max(options.known, options.players);
  try {
    const Round round;
    // Stands before the crowd and therefore goes after it: the games hang up first, then the
    // server is told to stop. The fork also happens before this process uses libcurl.
    const Server server(options, round);
    if (!server.address) return 1;
    // Each game has a line.
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    // The usual soft limit on Linux is 1024 open files, too few for 2000 lines; a process may
    // raise it up to the hard limit by itself.
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    Crowd crowd(*server.address, options, round);
    if (crowd.Come()) crowd.Play(static_cast<double>(options.seconds));
    return crowd.Tell() ? 0 : 1;
  } catch (const std::exception& error) {
    return std::cerr << error.what() << std::endl, 1;
  }
}

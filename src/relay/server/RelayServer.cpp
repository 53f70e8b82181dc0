/*
 * Brings up a relay in one of three forms. Open runs a Relay::Service on a thread of the calling
 * process, Serve runs one on the calling thread until nobody has been connected for a while, and
 * Launch starts a separate process meant to end up in Serve. The path for Launch has to be given
 * to SetProgram beforehand; it is kept for the whole process, as is the mark that OpenNone sets.
 */
#include "relay/server/RelayServer.h"

#include "relay/server/Service.h"

#include <fcntl.h>
#include <spawn.h>
#include <unistd.h>

namespace Kelo {

namespace {

/// Without anybody. A game that lets go of the relay for a moment finds it again.
constexpr std::chrono::seconds LONGEST_REST{30};

/// Null when the port is taken.
Packets::Host Listen(uint16_t port, bool everywhere = false) {
  ENetAddress address{};
  if (everywhere) address.host = ENET_HOST_ANY;
  else enet_address_set_host_ip(&address, "127.0.0.1");
  address.port = port;
  constexpr size_t MOST = Relay::Service::MOST_PLAYERS;
  auto host = Packets::Open(&address, everywhere ? 2 * MOST : MOST);
  // Whoever only takes places, from one address, leaves as many to all others.
  if (host && everywhere) host->duplicatePeers = MOST;
  return host;
}

std::string& Program() {
  static std::string path;
  return path;
}

bool& IsElsewhere() {
  static bool elsewhere = false;
  return elsewhere;
}

}  // namespace

std::unique_ptr<RelayServer> RelayServer::Open(uint16_t port, const std::optional<RelayHouse>& house) {
  auto host = Listen(port, house.has_value());
  if (!host) return nullptr;
  std::unique_ptr<RelayServer> server(new RelayServer());
  // ENet reads this back from the bound socket, so after a request for port 0 it holds the port
  // that the system chose.
  server->f_port = host->address.port;
  // Only this thread touches the service once it runs, so the house's `tell` is called from here
  // and not from the thread that called Open.
  server->f_thread = std::jthread([service = std::make_shared<Relay::Service>(std::move(host), house.value_or(RelayHouse()))](std::stop_token stop) {
    while (!stop.stop_requested()) service->Step();
  });
  return server;
}

// The jthread asks for a stop and joins, which waits for the Step at work to end.
RelayServer::~RelayServer() = default;

void RelayServer::SetProgram(std::string path) { Program() = std::move(path); }
void RelayServer::OpenNone() { IsElsewhere() = true; }

bool RelayServer::Launch(uint16_t port) {
  if (IsElsewhere()) return true;
  if (Program().empty()) return false;
  // The host opened for this test is closed again at the end of the condition, which leaves the
  // port free for the child.
  if (!Listen(port)) return true;  // it is there already
  std::string name = "relay", option = "--relay", number = std::to_string(port);
  char* const arguments[] = {name.data(), option.data(), number.data(), nullptr};
  posix_spawn_file_actions_t files;
  posix_spawnattr_t manner;
  posix_spawn_file_actions_init(&files);
  posix_spawnattr_init(&manner);
  // It keeps neither the terminal nor anything else of the game.
  for (const int file : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
    posix_spawn_file_actions_addopen(&files, file, "/dev/null", O_RDWR, 0);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  posix_spawnattr_setflags(&manner, POSIX_SPAWN_SETSID);
  pid_t process;
  const bool started = posix_spawn(&process, Program().c_str(), &files, &manner, arguments, environ) == 0;
  posix_spawnattr_destroy(&manner);
  posix_spawn_file_actions_destroy(&files);
  return started;
}

bool RelayServer::Serve(uint16_t port) {
  auto host = Listen(port);
  if (!host) return false;
  using Clock = std::chrono::steady_clock;
  Relay::Service service(std::move(host));
  for (auto last = Clock::now(); Clock::now() - last < LONGEST_REST; service.Step())
    if (service.IsConnected()) last = Clock::now();
  return true;
}

}  // namespace Kelo

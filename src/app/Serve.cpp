#include "app/Serve.h"

#include "backend/service/ServerRoad.h"
#include "engine/Clock.h"
#include "engine/FileClaim.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "server/GameServer.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <poll.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <iostream>

namespace {

/// The network through which this machine reaches all others; empty when it has none.
std::string FindWayOut() {
  std::ifstream routes("/proc/net/route");
  std::string line, name, destination;
  for (std::getline(routes, line); routes >> name >> destination; std::getline(routes, line))
    if (destination == "00000000") return name;
  return {};
}

/// By which others in the same house reach this machine.
std::string FindOwnAddress() {
  const std::string wayOut = FindWayOut();
  std::string found = "127.0.0.1";
  ifaddrs* list = nullptr;
  if (getifaddrs(&list) != 0) return found;
  for (const ifaddrs* each = list; each != nullptr; each = each->ifa_next) {
    if (each->ifa_addr == nullptr || each->ifa_addr->sa_family != AF_INET || (each->ifa_flags & IFF_LOOPBACK) != 0) continue;
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(each->ifa_addr)->sin_addr, text, sizeof text);
    found = text;
    if (each->ifa_name == wayOut) break;
  }
  freeifaddrs(list);
  return found;
}

/// Players do not wait for a terminal that rests (Ctrl+S), or for whoever reads slowly: he misses a line.
void Tell(const std::string& line) {
  pollfd out{STDOUT_FILENO, POLLOUT, 0};
  if (poll(&out, 1, 0) > 0) std::cout << line + "\n" << std::flush;
}

int Fail(const std::string& message) {
  std::cerr << message << std::endl;
  return 1;
}

}  // namespace

int Serve(const Options& options) {
  // All threads leave them to this one.
  sigset_t signals;
  sigemptyset(&signals);
  for (const int signal : {SIGINT, SIGTERM}) sigaddset(&signals, signal);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
  std::signal(SIGPIPE, SIG_IGN);

  if (!options.saveFolder.empty()) engine::Files::SetRootFolder(options.saveFolder);
  const std::filesystem::path saves = engine::Files::PersistentFolder();
  const std::string file = options.backendFile.empty() ? (saves.parent_path() / "players.db").string() : options.backendFile;
  switch (engine::ClaimFile(file + ".running")) {
    case engine::FileClaim::Taken: return Fail("Another server has " + file + " open already.");
    case engine::FileClaim::Unwritable: return Fail("Cannot write to " + file + ", where the server keeps what its players own.");
    case engine::FileClaim::Mine: break;
  }
  // What a password takes for a moment (16 MB) goes back at once, or each thread would keep as much.
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  engine::World world(engine::MakeDeviceClock());
  try {
    const auto server = GameServer::Open(file, options.servePort, Tell);
    if (server == nullptr) return Fail("Port " + std::to_string(options.servePort) + " is taken. Another one: ./run --serve PORT");
    const KvSystem::ServerAddress address{FindOwnAddress(), server->port(), server->word()};
    std::cout << "What the players own lies in " << std::filesystem::absolute(file).string() << "\n"
              << "Whoever is to play here:  ./run --server " << address.Write() << std::endl;
    int signal = 0;
    sigwait(&signals, &signal);
  } catch (const std::exception& error) {
    return Fail(file + " cannot be used: " + error.what());
  }
  return 0;
}

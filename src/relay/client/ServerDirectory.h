#pragma once
#include "relay/Requests.h"

namespace Kelo {

/// Asks which relays there are, and how busy. It may be dropped right after the question: the answer comes all the same.
class ServerDirectory {
 public:
  using Servers = std::vector<StageServer>;

  explicit ServerDirectory(ServerDirectoryConfig config);

  const ServerDirectoryConfig& Config() const;
  std::shared_ptr<ServerDirectoryRequest<Servers>> StageServers();

 private:
  struct State;
  std::shared_ptr<State> f_state;
};

}  // namespace Kelo
